#pragma once

#include "charts/axis/CqChartSettings.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqColor.h"
#include "foundation/CqTextProperty.h"

#include <string>
#include <utility>
#include <vector>

enum class CqChartResetType : int;

/// The settings of one axis of a chart.
class CQ_API CqAxisProperty : public CqChartSettings
{
public:
    CqAxisProperty();
    /// Copies have the values, and tell nobody of changes.
    CqAxisProperty(const CqAxisProperty& other);
    /// Keeps telling whom it told. Not of this change.
    CqAxisProperty& operator=(const CqAxisProperty& other);

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    /// Goes through the setters. Always true.
    bool customDeserialize() override;

    /// Tells the keys that the axis, its labels and its scroll bar follow, without a
    /// change.
    virtual void triggerAllPropertiesEvents();
    /// Takes over the looks of another axis, and range, ticks, title text and labelling
    /// too with `CqChartResetType::All`. Tells every key that it sets. Null changes nothing.
    virtual void customResetProperties(CqChartResetType type, CqAxisProperty* other);

    // Range and ticks.

    /// On, the axis has the range of the data. Off, it has the custom one: where the host has set one end, in
    /// whichever way, the other one follows the data; where it has set none, the range stays as it was. Ends
    /// that are no range leave the axis to the data. Those that follow the data are written at each load,
    /// without an event. On a value axis, the range of the data always holds 0: for data far from it, such as
    /// the level of a lake, set both ends. An axis of names or dates shows all of them, unless it is continuous.
    bool getAutoAxisRange() const { return m_autoAxisRange; }
    void setAutoAxisRange(bool autoRange);
    double getCustomMinAxisValue() const { return m_customMinAxisValue; }
    void setCustomMinAxisValue(double value);
    double getCustomMaxAxisValue() const { return m_customMaxAxisValue; }
    void setCustomMaxAxisValue(double value);
    /// Off, the custom intervals hold as far as they are above 0.0.
    bool getAutoAxisTicks() const { return m_autoAxisTicks; }
    void setAutoAxisTicks(bool autoTicks);
    double getCustomAxisTickInterval() const { return m_customAxisTickInterval; }
    void setCustomAxisTickInterval(double interval);
    double getCustomAxisTickIntervalFor100PercentStacked() const
    {
        return m_customAxisTickIntervalFor100PercentStacked;
    }
    void setCustomAxisTickIntervalFor100PercentStacked(double interval);
    /// How many ticks automatic intervals aim at.
    int getAxisPossibleTickCount() const { return m_axisPossibleTickCount; }
    void setAxisPossibleTickCount(int count);
    /// Only stored: the data format of the axis makes the labels' texts.
    std::string getAxisTickFormat() const { return m_axisTickFormat; }
    void setAxisTickFormat(const std::string& format);

    // Values.

    bool getIsStacked() const { return m_isStacked; }
    void setIsStacked(bool isStacked);
    /// Counts only for stacked values. Their figures stay amounts until `CqAxisChartProperty::setLabelContains`
    /// asks for percentages.
    bool getIs100PercentStacked() const { return m_is100PercentStacked; }
    void setIs100PercentStacked(bool is100PercentStacked);
    bool getIsContinuous() const { return m_isContinuous; }
    void setIsContinuous(bool isContinuous);
    bool getIsCustomizedIsContinuous() const { return m_isCustomizedIsContinuous; }
    void setIsCustomizedIsContinuous(bool isCustomized);

    // Line.

    bool getShowAxis() const { return m_showAxis; }
    void setShowAxis(bool show);
    bool getShowGridLine() const { return m_showGridLine; }
    void setShowGridLine(bool show);
    /// Holds for axis and grid lines as soon as it isn't transparent black, the default.
    CqColor getAxisColor() const { return m_axisColor; }
    void setAxisColor(CqColor color);
    /// Only stored; -1: none.
    int getAxisLength() const { return m_axisLength; }
    void setAxisLength(int length);

    // Tick labels.

    bool getShowTickLabels() const { return m_showTickLabels; }
    void setShowTickLabels(bool show);
    /// Holds for the labels as soon as it isn't the default.
    CqColor getTickLabelFontColor() const { return m_tickLabelFontColor; }
    void setTickLabelFontColor(CqColor color);
    /// For labels, axis and grid lines that have no colour of their own.
    CqColor getAxisAndTickLabelColor() const { return m_axisAndTickLabelColor; }
    void setAxisAndTickLabelColor(CqColor color);
    /// Below or above the data. `Auto` turns labels that have no room side by side, where that tells more than it
    /// takes from the data. `Horizontal` leaves labels out in place of turning them.
    CqAxisTickLabelRotationType getTickLabelRotationType() const { return m_tickLabelRotationType; }
    void setTickLabelRotationType(CqAxisTickLabelRotationType type);
    CqAxisTickLabelIntervalMode getTickLabelIntervalMode() const { return m_tickLabelIntervalMode; }
    void setTickLabelIntervalMode(CqAxisTickLabelIntervalMode mode);
    bool getUseFixedTickLabelIntervalForAutoIntervalMode() const
    {
        return m_useFixedTickLabelIntervalForAutoIntervalMode;
    }
    void setUseFixedTickLabelIntervalForAutoIntervalMode(bool useFixed);
    /// For the mode `Custom`, counted from the first name: of the months of many years, 12 names each January
    /// where they begin with one.
    double getTickLabelInterval() const { return m_tickLabelInterval; }
    void setTickLabelInterval(double interval);

    // Title.

    std::string getTitleValue() const { return m_titleValue; }
    void setTitleValue(const std::string& title);
    /// The chart's own title, for as long as the host has set none.
    std::string getDefaultTitleValue() const { return m_defaultTitleValue; }
    void setDefaultTitleValue(const std::string& title);
    CqTextProperty getTitleProperty() const { return m_titleProperty; }
    void setTitleProperty(CqTextProperty property);
    bool getShowTitle() const { return m_showTitle; }
    void setShowTitle(bool show);
    /// Beside the axis otherwise.
    bool getShowTitleAtEndOfAxis() const { return m_showTitleAtEndOfAxis; }
    void setShowTitleAtEndOfAxis(bool show);

    // Scroll bar. The text of a chart has no colours of it.

    CqColor getScrollBarColor() const { return m_scrollBarColor; }
    void setScrollBarColor(CqColor color);
    CqColor getScrollBarSliderColor() const { return m_scrollBarSliderColor; }
    void setScrollBarSliderColor(CqColor color);

    // For the chart.

    /// Counts up with each one that is made.
    long long getSerialNumber() const { return m_serialNumber; }
    /// What labels are drawn in.
    CqColor obtainTickLabelColor() const;
    /// What lines are drawn in; `opacity` is for the colour that they share with the labels.
    CqColor obtainLineColor(double opacity) const;
    /// The range that holds with such data. Ends that follow them are written.
    std::pair<double, double> updateRange(double dataMin, double dataMax);
    /// Range and ticks of an axis that has other data. Ends that were set while its range is automatic are for those.
    void takeOverScale(const CqAxisProperty& other);
    /// The same of one beside this, with these ends.
    void shareScale(const CqAxisProperty& other);
    void shareRange(const CqAxisProperty& other);
    /// Whether range and ticks are as there. Ends that follow the data don't count.
    bool hasScaleOf(const CqAxisProperty& other) const;
    bool hasRangeOf(const CqAxisProperty& other) const;
    /// From here on, both ends follow the data.
    void releaseCustomRange();
    /// Whether the lower and the upper end are the host's.
    std::vector<bool> getHostEnds() const { return {m_isCustomMinSet, m_isCustomMaxSet}; }
    /// Texts only have it where a new axis differs: those without defaults leave out what it has, too.
    bool hasHostEndsInTexts() const { return !m_autoAxisRange || m_isCustomMinSet || m_isCustomMaxSet; }
    /// After a text has brought the ends themselves: that alone makes both the host's.
    void restoreHostEnds(const std::vector<bool>& areHosts);
    static constexpr const char* hostEndsKey = "m_hostAxisEnds";

private:
    static constexpr CqColor defaultLabelColor = cqCaptionColor;

    static const CqFields<CqAxisProperty>& fields();

    static long long nextSerialNumber();
    void copySettings(const CqAxisProperty& other);
    std::pair<double, double> obtainStandingRange(double dataMin, double dataMax) const;
    void setCustomEnd(double& end, bool& isHosts, double value, const char* key);

    bool m_autoAxisRange = true;
    double m_customMinAxisValue = 0.0;
    double m_customMaxAxisValue = 0.0;
    bool m_autoAxisTicks = true;
    double m_customAxisTickInterval = 0.0;
    double m_customAxisTickIntervalFor100PercentStacked = 0.0;
    int m_axisPossibleTickCount = 5;
    std::string m_axisTickFormat = "%.10g";
    bool m_isStacked = false;
    bool m_is100PercentStacked = false;
    bool m_isContinuous = false;
    bool m_isCustomizedIsContinuous = false;
    bool m_showAxis = true;
    bool m_showGridLine = false;
    CqColor m_axisColor;
    int m_axisLength = -1;
    bool m_showTickLabels = true;
    CqColor m_tickLabelFontColor = defaultLabelColor;
    CqColor m_axisAndTickLabelColor = defaultLabelColor;
    CqAxisTickLabelRotationType m_tickLabelRotationType = CqAxisTickLabelRotationType::Auto;
    CqAxisTickLabelIntervalMode m_tickLabelIntervalMode = CqAxisTickLabelIntervalMode::Auto;
    bool m_useFixedTickLabelIntervalForAutoIntervalMode = true;
    double m_tickLabelInterval = 10.0;
    std::string m_titleValue;
    std::string m_defaultTitleValue;
    CqTextProperty m_titleProperty;
    bool m_showTitle = true;
    bool m_showTitleAtEndOfAxis = false;
    CqColor m_scrollBarColor = cqTrackColor;
    CqColor m_scrollBarSliderColor{209, 209, 214, 1.0};
    bool m_isCustomMinSet = false; ///< it is the host's
    bool m_isCustomMaxSet = false;
    const long long m_serialNumber = nextSerialNumber();
};

#pragma once

#include "chart/CqChartFormatMember.h"
#include "charts/axis/CqAxisChartBase.h"
#include "foundation/CqHintInfo.h"
#include "properties/CqPropertyAccessor.h"
#include "widgets/CqHintDelegate.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

class CqAxisProperty;
struct CqAxisChartAxisCacheData;

/// Joins the skeleton of a chart with its settings and its data.
///
/// A chart has logical axes, such as X and Y: each one has settings, a format for its texts and
/// a record of what the data say; the skeleton may show it as several `CqAxis`. A chart kind
/// lists them (`obtainAxisPropertiesWithLinkedDataFormats`), works out a record that is out of
/// date (`updateAxisCacheData`), and hands it to an axis (`updateAxesAndTickLabelViews`).
///
/// Each changed setting comes back to the chart, which answers by its key, mostly by marking
/// for the next layout. While data are prepared and parts made anew, nobody listens; settings
/// are only stored then, and told again afterwards.
class CQ_API CqAxisChart : public CqAxisChartBase, public CqPropertyAccessor, public CqHintDelegate
{
public:
    explicit CqAxisChart(CqChartDataUser* dataUser);
    ~CqAxisChart() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;

    // Without prepared data, the chart hides all but title and legend.

    void init() override;
    void beforePrepareData() override;
    void afterReloadData() override;
    void reloadChartColors() override;
    void requestUpdateStructure() override;
    void customLayout() override;
    void _customLayout(CqRect rect) override;

    virtual bool isDataUserPrepared();

    // Linked scrolling.

    bool shouldLinkScrolling(CqVirtualScrollView* view) override;
    void linkedScrollingRequested(CqVirtualScrollView* view, double ratio, CqEvent event,
                                  bool isVertical) override;
    /// A hidden chart goes there once it shows, unless it is scrolled meanwhile.
    void linkedScroll(double ratio, bool vertical) override;

    /// The tooltip's looks, and the rows of the present one.
    CqHintInfo getHintInfo() const { return m_hintInfo; }
    void setHintInfo(CqHintInfo info) { m_hintInfo = std::move(info); }
    /// Title and rows alone: how they look is the host's business.
    void setHintContent(const CqHintInfo& content);
    /// Those of the parts that were made last.
    std::vector<CqAxisProperty*> getAxisProperties() const;
    CqChartDataFormat* getColorDataFormat() const { return m_colorDataFormat; }
    CqChartDataFormat* getGroupDataFormat() const { return m_groupDataFormat; }
    /// Of lines that take their colour from the tick labels.
    double getGridLineOpacity() const { return m_gridLineOpacity; }
    void setGridLineOpacity(double opacity);
    /// The format of the axis's texts, or null.
    CqChartDataFormat* obtainAxisDataFormats(CqAxisProperty* property) const;
    /// What the data say of an axis; null for one that the chart doesn't have. Ends when the
    /// parts are made anew.
    CqAxisChartAxisCacheData* obtainAxisCacheData(CqAxisProperty* property) const;

    /// Three digits and "%". `format` is the one that the value itself is shown in.
    std::string formatPercentage(double value, const CqChartDataFormat* format = nullptr) const;

protected:
    using AxisFormats = std::map<CqAxisProperty*, CqChartDataFormat*>;

    void _customResetProperties(CqChartResetType type, CqChart* other) override;
    void beforeCreateAxisComponents() override;
    void afterUpdateStructure() override;
    void afterScroll(CqVirtualScrollView* scrollView, CqEvent event) override;

    /// The logical axes with the formats of their texts. Both stay the chart's; a format may be
    /// null, or serve several axes. The chart goes through them in the order in which their settings
    /// were made: X, Y, second Y.
    virtual AxisFormats obtainAxisPropertiesWithLinkedDataFormats() = 0;

    // Listening to settings. For those of a chart kind see `CqXYAxisChart::listenTo`.

    virtual void setUpPropertyUpdatedEvents();
    virtual void resetPropertyUpdatedEvents();
    virtual void axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key);
    virtual void setUpAxisDataFormatUpdatedEvents();
    virtual void setUpColorAxisDataFormatUpdatedEvent();
    virtual void setUpGroupAxisDataFormatUpdatedEvent();
    virtual void groupAxisDataFormatUpdated();

    /// Works out range and ticks where the record asks for that. True when it did.
    virtual bool updateAxisCacheData(CqAxisProperty* property, CqAxisChartAxisCacheData* cache) = 0;
    /// Shows the record on one axis and, unless null, on its tick labels.
    virtual void updateAxesAndTickLabelViews(CqAxis* axis, CqAxisTickLabelView* view,
                                             CqAxisProperty* property, CqAxisChartAxisCacheData* cache) = 0;
    /// Fills the records from what the data user has prepared.
    virtual void reloadChartCacheData();

    void setUpAxisPropertyEvents();
    /// Every data format that belongs to the chart reports here, and gets the answer that was
    /// set for it: `CqChartFormatMember m_format{this, [this] { dataFormatUpdated(m_format); }};`
    void dataFormatUpdated(CqChartDataFormat* format);
    /// Empty: none. `resetPropertyUpdatedEvents` removes them all.
    void setDataFormatReaction(CqChartDataFormat* format, std::function<void()> reaction);

    /// What a changed format of groups or sizes asks for: legend, labels and tooltips have new texts.
    void groupOrColorFormatUpdated();

    /// Categories get the room that the data views need for them.
    void updateAxisMinSpacing();
    void spaceCategories(CqAxis& axis) const;
    /// The most that a data view asks for; at least 0.0.
    double obtainMinXAxisValueSpacing() const;
    void updateAxisColorByTickLabelColor();
    void updateAxisColorByTickLabelColor(CqAxisTickLabelView* view, CqAxis* axis);
    void _reloadAxesAndTickLabelViews();
    void _updateAxesAndTickLabelViews();
    /// Entries may have other names or another number.
    void reloadLegend();
    void requestDataViewLayout();

    /// For reactions of a text's keys: whether it has all of the chart. Key paths name a single setting.
    bool readsWholeText();

    // An axis's settings in the chart's own text, under keys with a suffix that names the axis.

    void customSerializeAxisProperty(CqAxisProperty* property, const std::string& suffix);
    /// True when the text has them all; those that it has are set. False for null.
    bool customDeserializeAxisProperty(CqAxisProperty* property, const std::string& suffix);
    /// All of them, for a chart whose axes share some.
    static const CqFields<CqAxisProperty>& axisFields(const std::string& suffix);

    CqHintInfo m_hintInfo{true};

private:
    struct LogicalAxis
    {
        CqAxisProperty* property;
        CqChartDataFormat* format;
        std::unique_ptr<CqAxisChartAxisCacheData> cache;
    };
    struct Reaction;

    static const CqFields<CqAxisChart>& fields();

    const LogicalAxis* findLogicalAxis(CqAxisProperty* property) const;
    template<class Action>
    void forTickLabelViews(CqAxisProperty& property, Action action);
    void axisDataFormatUpdated(CqChartDataFormat* format);

    // Answers to changed settings of an axis.
    void changeScale(CqAxisProperty& property);
    void changeStacking(CqAxisProperty& property);
    void changeLayout(CqAxisProperty& property);
    void changeGridLines(CqAxisProperty& property);
    void changeAxisLine(CqAxisProperty& property);
    void changeColors(CqAxisProperty& property);
    void changeTickLabels(CqAxisProperty& property);
    void changeTickLabelPlaces(CqAxisProperty& property);
    void changeScrollBar(CqAxisProperty& property);
    void replayAxisProperties();
    void tellScaleChanged();

    void catchUpWithLinkedCharts();
    void scrollTo(double ratio, bool isVertical);

    double m_gridLineOpacity = 0.6;
    CqChartFormatMember m_colorDataFormat{this, [this] { dataFormatUpdated(m_colorDataFormat); }};
    CqChartFormatMember m_groupDataFormat{this, [this] { dataFormatUpdated(m_groupDataFormat); }};
    std::map<CqChartDataFormat*, std::function<void()>> m_formatReactions;

    std::vector<LogicalAxis> m_logicalAxes;
    /// Of the parts before these. Data views that an event has replaced may still run.
    std::vector<LogicalAxis> m_formerLogicalAxes;

    bool m_isReplaying = false; ///< all settings are told again, though none has changed
    /// How far linked charts were scrolled while this one was hidden.
    std::optional<double> m_missedRatioX, m_missedRatioY;
};

#pragma once

#include "charts/strip/CqAxisType.h"
#include "foundation/CqEnums.h"
#include "scene/CqObject.h"

#include <string>

class CqLabel;
class CqTimestampChartAxis;

/// An x and a y axis around one plot.
///
/// Most functions hand a setting of one axis through; see `CqTimestampChartAxis`. A type
/// that is no axis changes nothing and gives 0, false or null.
class CQ_API CqTimestampChartAxes : public CqObject
{
public:
    CqTimestampChartAxes();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    bool inRect(CqRect rect) override;
    bool ptInRect(CqPoint point) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    CqTimestampChartAxis* getXAxis() const { return m_xAxis; }
    CqTimestampChartAxis* getYAxis() const { return m_yAxis; }

    // Both.

    /// Each axis stands where the other one has the value 0.
    bool getShowAxisAtOrigin() const { return m_showAxisAtOrigin; }
    void setShowAxisAtOrigin(bool show) { m_showAxisAtOrigin = show; }
    /// Above 0: that of the plot, however wide this node is. Marks layout.
    int getContentWidth() const { return m_contentWidth; }
    void setContentWidth(int width);
    /// Puts the x axis at the left and the y axis at the bottom, or back.
    void reverseXYAxes(bool reversed);
    void update();
    /// The plot, in the parent's coordinates, as of the last layout or update.
    CqRect obtainRectWithoutLabel();
    /// Whether labels at the left stand within the plot, and take no room from it. For whoever lays out the axes.
    void setHasLabelsInPlot(bool hasLabelsInPlot) { m_hasLabelsInPlot = hasLabelsInPlot; }
    /// What the labels below the plot need in a node of this width. From then on they get no
    /// more than `most`: longer ones end in an ellipsis.
    int obtainLengthBelow(int most);

    // One of them.

    CqLabel* addLabel(CqAxisType type, const std::string& text);
    void addValue(CqAxisType type, double value);
    void clearValuesAndLabels(CqAxisType type);
    int calcMaxLabelLengthWithAxisLength(CqAxisType type, int axisLength);
    int calcMaxLabelLengthWithValueSpacing(CqAxisType type, double spacing);
    double getMaxValue(CqAxisType type) const;
    void setMaxValue(CqAxisType type, double value);
    double getMinValue(CqAxisType type) const;
    void setMinValue(CqAxisType type, double value);
    double getValueSpacing(CqAxisType type) const;
    void setValueSpacing(CqAxisType type, double spacing);
    int getCustomLabelLength(CqAxisType type) const;
    void setCustomLabelLength(CqAxisType type, int length);
    bool getShowAxis(CqAxisType type) const;
    void setShowAxis(CqAxisType type, bool show);
    bool getShowGridLine(CqAxisType type) const;
    void setShowGridLine(CqAxisType type, bool show);
    bool getDrawLabelInBound(CqAxisType type) const;
    void setDrawLabelInBound(CqAxisType type, bool inBound);
    int getOffset(CqAxisType type) const;
    void setOffset(CqAxisType type, int offset);

protected:
    CqTimestampChartAxis* getAxis(CqAxisType type) const;
    /// The plot within `rect`, without regard to the labels of the axes that are skipped.
    CqRect obtainRect(CqRect rect, bool skipX, bool skipY);

private:
    static const CqFields<CqTimestampChartAxes>& fields();

    template<class Function, class... Arguments>
    auto tell(CqAxisType type, Function function, Arguments... arguments) const;

    bool isReversed() const;
    CqTimestampChartAxis& axisBelow() const { return isReversed() ? *m_yAxis : *m_xAxis; }
    CqTimestampChartAxis& axisAtLeft() const { return isReversed() ? *m_xAxis : *m_yAxis; }
    int obtainRoomAtLeft() const;
    void placeAxisBelow();

    CqTimestampChartAxis* m_xAxis; ///< a child, like the next one
    CqTimestampChartAxis* m_yAxis;
    bool m_showAxisAtOrigin = false;
    int m_contentWidth = 0;
    bool m_hasLabelsInPlot = false;
};

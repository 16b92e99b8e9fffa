#pragma once

#include "charts/axis/CqAxisChartBaseLayer.h"
#include "charts/axis/CqHighlightResult.h"
#include "foundation/CqPoint.h"

#include <cstddef>
#include <optional>

class CqAxis;
class CqAxisChartProperty;
class CqAxisProperty;
class CqAxisTickLabelView;
class CqChartDataFormat;
class CqChartDataPath;
class CqVirtualScrollView;
class CqXYAxisChart;
struct CqAxisChartAxisCacheData;
struct CqHintInfo;
struct CqHintRowInfo;

/// A category that a data view has at a place of the plot.
struct CqCategoryAtPoint
{
    /// Of a bar that stands there: it goes before all lines.
    static constexpr int under = -1;

    std::size_t category = 0;
    int distance = under; ///< pixels, along the categories
    /// By how many pixels it stands out. Of those that share a pixel, the one that does most is seen.
    double height = 0.0;

    bool isBefore(const CqCategoryAtPoint& other) const
    {
        return distance < other.distance || (distance == other.distance && height > other.height);
    }
};

/// Base of what draws the data of a chart with axes: bars, lines, bubbles.
///
/// A view stands in a cell of the chart's grid. It knows the cell's axes, their labels,
/// settings and data; the chart sets them, and keeps them alive as long as the view. It
/// keeps nothing over a rebuild of the chart's parts, which makes a new view. Category 0 stands
/// at 1.0 on the X axis. Texts hold the view, so the factory must know its type when they are read.
class CQ_API CqAxisChartDataView : public CqAxisChartBaseLayer
{
public:
    CqAxisChartDataView() = default;
    ~CqAxisChartDataView() override;

    /// Only what every node has.
    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    /// Cuts off what leaves the view while its X axis scrolls.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // What the chart tells the view.

    /// After it was made.
    virtual void init();
    /// The data it knows are no longer true.
    virtual void reset();
    virtual void reloadData();
    virtual void reloadColors();
    virtual void dataFormatChanged();
    /// Range, ticks or stacking.
    virtual void axisScaleChanged();
    /// The least room along X that a category needs for its data.
    virtual double obtainMinXAxisValueSpacing();

    // Highlights. What is found goes into the chart's hint info.

    /// The event's point is in the view's coordinates. Each item that becomes highlighted
    /// in place of another one is added to the chart (`addDataPath`), and by this the chart
    /// knows that linked charts have to follow.
    virtual CqHighlightResult highlight(CqEvent event);
    virtual CqHighlightResult linkedHighLight(CqChartDataPath* path);
    virtual CqHighlightResult clearHighlights();
    /// Where the highlighted items are, in the view's coordinates; empty without any. The
    /// tooltip of a linked highlight stands there.
    virtual CqDoubleRect obtainHighlightRect();

    /// Whether items begin at their category's place instead of standing around it: then the X axis keeps
    /// room for the last one.
    virtual bool beginsAtPlaces();

    /// What the view would tell of at a point in its coordinates. The chart asks all of its views, and has them
    /// tell of the same category (`CqXYAxisChart::obtainCategoryAt`). By default none: the view goes its own
    /// way.
    virtual std::optional<CqCategoryAtPoint> findCategory(CqPoint point);
    /// Gives the tooltip of what is highlighted its own looks, but for those that the host has changed.
    virtual void styleHint(CqHintInfo& hint);
    /// A node that stands where the highlighted items do: the tooltip of a linked highlight goes when that moves
    /// or dies. Null: there is none.
    virtual CqObject* obtainHighlightedNode();
    /// What the view has in view of a linked element: the last category with this text, or only that at `place`. The
    /// chart has all of its views tell of the same one (`CqXYAxisChart::obtainLinkedCategory`).
    virtual std::optional<std::size_t> findLinkedCategory(const std::string& rawValue,
                                                          std::optional<std::size_t> place);

    /// Beneath the view; shown while something is highlighted. Null: the view shows its
    /// highlights itself.
    CqAxisChartBaseLayer* getHighlightLayer() const { return m_highlightLayer; }
    void setHighlightLayer(CqAxisChartBaseLayer* layer) { m_highlightLayer = layer; }
    CqXYAxisChart* getXYAxisChart() const { return m_xyAxisChart; }
    void setXYAxisChart(CqXYAxisChart* chart) { m_xyAxisChart = chart; }

    CqAxis* getYAxis() const { return m_yAxis; }
    void setYAxis(CqAxis* axis) { m_yAxis = axis; }
    CqAxisTickLabelView* getYAxisTickLabelView() const { return m_yAxisTickLabelView; }
    void setYAxisTickLabelView(CqAxisTickLabelView* view) { m_yAxisTickLabelView = view; }
    CqAxisProperty* getYAxisProperty() const { return m_yAxisProperty; }
    void setYAxisProperty(CqAxisProperty* property) { m_yAxisProperty = property; }
    CqAxisChartAxisCacheData* getYAxisCacheData() const { return m_yAxisCacheData; }
    void setYAxisCacheData(CqAxisChartAxisCacheData* data) { m_yAxisCacheData = data; }
    CqChartDataFormat* getYAxisDataFormat() const { return m_yAxisDataFormat; }
    void setYAxisDataFormat(CqChartDataFormat* format) { m_yAxisDataFormat = format; }
    /// For the host's own use; -1: none.
    int getYAxisDataValueIndex() const { return m_yAxisDataValueIndex; }
    void setYAxisDataValueIndex(int index) { m_yAxisDataValueIndex = index; }

    CqAxis* getXAxis() const { return m_xAxis; }
    void setXAxis(CqAxis* axis) { m_xAxis = axis; }
    CqAxisTickLabelView* getXAxisTickLabelView() const { return m_xAxisTickLabelView; }
    void setXAxisTickLabelView(CqAxisTickLabelView* view) { m_xAxisTickLabelView = view; }
    CqAxisProperty* getXAxisProperty() const { return m_xAxisProperty; }
    void setXAxisProperty(CqAxisProperty* property) { m_xAxisProperty = property; }
    CqAxisChartAxisCacheData* getXAxisCacheData() const { return m_xAxisCacheData; }
    void setXAxisCacheData(CqAxisChartAxisCacheData* data) { m_xAxisCacheData = data; }
    CqChartDataFormat* getXAxisDataFormat() const { return m_xAxisDataFormat; }
    void setXAxisDataFormat(CqChartDataFormat* format) { m_xAxisDataFormat = format; }
    /// A value as the ticks of its axis are written: with as many decimals where they need more than two.
    /// Empty without a format.
    std::string formatValue(double value) const;
    /// Of the X axis; null where that doesn't scroll.
    CqVirtualScrollView* getScrollView() const { return m_scrollView; }
    void setScrollView(CqVirtualScrollView* view) { m_scrollView = view; }

protected:
    // Where a value lies on an axis, in the view's coordinates. The origin without an axis.

    CqPoint obtainValuePositionOnAxis(CqAxis* axis, double value);
    /// Not rounded. For many values, ask `obtainAxisOffset` once and add it to the axis's own
    /// positions.
    CqDoublePoint obtainDoubleValuePositionOnAxis(CqAxis* axis, double value);
    /// The axis's origin in the view's coordinates.
    CqPoint obtainAxisOffset(CqAxis* axis);

    /// In the colours that the property keeps for positive and negative values, if it is
    /// there and wants them.
    void updateHintRowInfoValueColor(CqAxisChartProperty* property, double value, CqHintRowInfo& row);

    CqAxisChartBaseLayer* m_highlightLayer = nullptr;
    CqXYAxisChart* m_xyAxisChart = nullptr;
    CqAxis* m_yAxis = nullptr;
    CqAxisTickLabelView* m_yAxisTickLabelView = nullptr;
    CqAxisProperty* m_yAxisProperty = nullptr;
    CqAxisChartAxisCacheData* m_yAxisCacheData = nullptr;
    CqChartDataFormat* m_yAxisDataFormat = nullptr;
    int m_yAxisDataValueIndex = -1;
    CqAxis* m_xAxis = nullptr;
    CqAxisTickLabelView* m_xAxisTickLabelView = nullptr;
    CqAxisProperty* m_xAxisProperty = nullptr;
    CqAxisChartAxisCacheData* m_xAxisCacheData = nullptr;
    CqChartDataFormat* m_xAxisDataFormat = nullptr;
    CqVirtualScrollView* m_scrollView = nullptr;
};

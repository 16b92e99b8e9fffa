/*
 * Lists the classes that can be made from a type id. Each entry of the table pairs the name of a
 * class with a function that makes a default object of it, and `cqObjectTypes` hands out the table
 * as a span. One macro writes both halves of an entry from the same word, so that name and class
 * cannot drift apart. The long list of includes is needed because `new` takes a complete class,
 * and because the compiler must see that it derives from `CqJsonObject`.
 */
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartLayer.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/bar/CqTornadoChart.h"
#include "charts/bar/CqTornadoChartDataView.h"
#include "charts/bar/CqTornadoChartProperty.h"
#include "charts/bar/CqTornadoChartStackedBar.h"
#include "charts/bar/CqWaterfallChart.h"
#include "charts/bar/CqWaterfallChartDataView.h"
#include "charts/filter/CqControlChart.h"
#include "charts/filter/CqControlChartComboBox.h"
#include "charts/filter/CqControlChartComboBoxScrollView.h"
#include "charts/filter/CqControlChartRow.h"
#include "charts/indicator/CqGaugeChart.h"
#include "charts/indicator/CqHorizontalBar.h"
#include "charts/indicator/CqHorizontalSegmentBarChart.h"
#include "charts/indicator/CqKpiChart.h"
#include "charts/indicator/CqKpiPanel.h"
#include "charts/indicator/CqTrendChart.h"
#include "charts/indicator/CqValueChart.h"
#include "charts/line/CqAreaChart.h"
#include "charts/line/CqLineBarChart.h"
#include "charts/line/CqLineChart.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "charts/map/CqHeatMapChart.h"
#include "charts/map/CqHeatMapColumnHeaderPanel.h"
#include "charts/map/CqHeatMapContentPanel.h"
#include "charts/map/CqHeatMapLabel.h"
#include "charts/map/CqHeatMapLegend.h"
#include "charts/map/CqTile.h"
#include "charts/map/CqTreeMapChart.h"
#include "charts/pie/CqPie.h"
#include "charts/pie/CqPieChart.h"
#include "charts/pie/CqPieSegmentInfo.h"
#include "charts/scatter/CqScatterChart.h"
#include "charts/scatter/CqScatterChartDataView.h"
#include "charts/scatter/CqScatterChartProperty.h"
#include "charts/scatter/CqScatterPlotArea.h"
#include "charts/strip/CqDensityChart.h"
#include "charts/strip/CqTimestampChart.h"
#include "charts/strip/CqTimestampChartAxes.h"
#include "charts/strip/CqTimestampChartAxis.h"
#include "charts/strip/CqTimestampChartPanel.h"
#include "charts/strip/CqUniquenessChart.h"
#include "charts/table/CqTableChart.h"
#include "charts/table/CqTablePanel.h"
#include "host/CqContext.h"
#include "host/CqDiagram.h"
#include "output/CqPaper.h"
#include "scene/CqLayout.h"
#include "scene/CqPanel.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqChartSlider.h"
#include "widgets/CqChartToolbox.h"
#include "widgets/CqCheckBox.h"
#include "widgets/CqCircle.h"
#include "widgets/CqHint.h"
#include "widgets/CqHintFrame.h"
#include "widgets/CqLabel.h"
#include "widgets/CqLegend.h"
#include "widgets/CqLegendCell.h"
#include "widgets/CqMenu.h"
#include "widgets/CqMenuItem.h"
#include "widgets/CqRectangle.h"
#include "widgets/CqScrollBarSlider.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqScrollView.h"
#include "widgets/CqSymbol.h"
#include "widgets/CqToolbox.h"
#include "widgets/CqToolboxItem.h"
#include "widgets/CqVerticalBar.h"
#include "widgets/CqVirtualScrollView.h"

namespace
{

// A constructor has no address, so each class gets its own instance of this function, and all of
// them share one signature that fits the table. A class that is abstract, has no default
// constructor or does not convert to `CqJsonObject*` stops the build at its line in the table.
template<class T>
CqJsonObject* create()
{
    // The caller owns the new object; no pointer to it is kept here.
    return new T;
}

} // namespace

// One class a line.
// clang-format off

/// A type id is the name of its class.
#define CQ_OBJECT_TYPE(Class) {#Class, create<Class>}

// To add a class, include its header and give it a line in the table. `CQ_OBJECT_TYPE(CqPie)`
// becomes `{"CqPie", create<CqPie>}`. The id is the word exactly as written there, so renaming a
// class changes its id too, and a text that still holds the old id no longer matches. Some
// classes, such as `CqScatterPoint` and `CqHeatMapPanel`, come from a header that is named after
// another class.
std::span<const CqObjectType> cqObjectTypes()
{
    // `static` keeps the table alive after the return, which the span needs, as it only points to
    // the entries. `constexpr` has it built by the compiler, so it can be read even while other
    // globals are still being constructed. The order is only nearly alphabetical: `CqTreeMapChart`
    // stands before `CqTornadoChart`, and `CqValueChart` before `CqUniquenessChart`. A binary
    // search by name could therefore miss entries. Nothing here would notice a class that is
    // listed twice.
    static constexpr CqObjectType types[] = {
        CQ_OBJECT_TYPE(CqAreaChart),
        CQ_OBJECT_TYPE(CqAxis),
        CQ_OBJECT_TYPE(CqAxisChartBaseLayer),
        CQ_OBJECT_TYPE(CqAxisChartLayer),
        CQ_OBJECT_TYPE(CqAxisTickLabelView),
        CQ_OBJECT_TYPE(CqBarChart),
        CQ_OBJECT_TYPE(CqBarChartDataView),
        CQ_OBJECT_TYPE(CqBarChartProperty),
        CQ_OBJECT_TYPE(CqChartDataFormat),
        CQ_OBJECT_TYPE(CqChartLabel),
        CQ_OBJECT_TYPE(CqChartSlider),
        CQ_OBJECT_TYPE(CqChartToolbox),
        CQ_OBJECT_TYPE(CqCheckBox),
        CQ_OBJECT_TYPE(CqCircle),
        CQ_OBJECT_TYPE(CqContext),
        CQ_OBJECT_TYPE(CqControlChart),
        CQ_OBJECT_TYPE(CqControlChartComboBox),
        CQ_OBJECT_TYPE(CqControlChartComboBoxScrollView),
        CQ_OBJECT_TYPE(CqControlChartRow),
        CQ_OBJECT_TYPE(CqDensityChart),
        CQ_OBJECT_TYPE(CqDiagram),
        CQ_OBJECT_TYPE(CqGaugeChart),
        CQ_OBJECT_TYPE(CqHeatMapChart),
        CQ_OBJECT_TYPE(CqHeatMapColumnHeaderPanel),
        CQ_OBJECT_TYPE(CqHeatMapContentPanel),
        CQ_OBJECT_TYPE(CqHeatMapLabel),
        CQ_OBJECT_TYPE(CqHeatMapLegend),
        CQ_OBJECT_TYPE(CqHeatMapPanel),
        CQ_OBJECT_TYPE(CqHint),
        CQ_OBJECT_TYPE(CqHintFrame),
        CQ_OBJECT_TYPE(CqHorizontalBar),
        CQ_OBJECT_TYPE(CqHorizontalSegmentBarChart),
        CQ_OBJECT_TYPE(CqKpiChart),
        CQ_OBJECT_TYPE(CqKpiPanel),
        CQ_OBJECT_TYPE(CqLabel),
        CQ_OBJECT_TYPE(CqLayout),
        CQ_OBJECT_TYPE(CqLegend),
        CQ_OBJECT_TYPE(CqLegendCell),
        CQ_OBJECT_TYPE(CqLineBarChart),
        CQ_OBJECT_TYPE(CqLineChart),
        CQ_OBJECT_TYPE(CqLineChartDataView),
        CQ_OBJECT_TYPE(CqLineChartProperty),
        CQ_OBJECT_TYPE(CqLinePoint),
        CQ_OBJECT_TYPE(CqLineSegment),
        CQ_OBJECT_TYPE(CqLines),
        CQ_OBJECT_TYPE(CqMenu),
        CQ_OBJECT_TYPE(CqMenuItem),
        CQ_OBJECT_TYPE(CqPanel),
        CQ_OBJECT_TYPE(CqPaper),
        CQ_OBJECT_TYPE(CqPie),
        CQ_OBJECT_TYPE(CqPieChart),
        CQ_OBJECT_TYPE(CqPieSegmentInfo),
        CQ_OBJECT_TYPE(CqRectangle),
        CQ_OBJECT_TYPE(CqScatterChart),
        CQ_OBJECT_TYPE(CqScatterChartDataView),
        CQ_OBJECT_TYPE(CqScatterChartProperty),
        CQ_OBJECT_TYPE(CqScatterPlotArea),
        CQ_OBJECT_TYPE(CqScatterPlotData),
        CQ_OBJECT_TYPE(CqScatterPoint),
        CQ_OBJECT_TYPE(CqScrollBarSlider),
        CQ_OBJECT_TYPE(CqScrollContentView),
        CQ_OBJECT_TYPE(CqScrollView),
        CQ_OBJECT_TYPE(CqStackedBar),
        CQ_OBJECT_TYPE(CqStackedBarSegment),
        CQ_OBJECT_TYPE(CqSymbol),
        CQ_OBJECT_TYPE(CqTableChart),
        CQ_OBJECT_TYPE(CqTableDatabarInfo),
        CQ_OBJECT_TYPE(CqTablePanel),
        CQ_OBJECT_TYPE(CqTile),
        CQ_OBJECT_TYPE(CqTimestampChart),
        CQ_OBJECT_TYPE(CqTimestampChartAxes),
        CQ_OBJECT_TYPE(CqTimestampChartAxis),
        CQ_OBJECT_TYPE(CqTimestampChartPanel),
        CQ_OBJECT_TYPE(CqToolbox),
        CQ_OBJECT_TYPE(CqToolboxItem),
        CQ_OBJECT_TYPE(CqTreeMapChart),
        CQ_OBJECT_TYPE(CqTornadoChart),
        CQ_OBJECT_TYPE(CqTornadoChartDataView),
        CQ_OBJECT_TYPE(CqTornadoChartProperty),
        CQ_OBJECT_TYPE(CqTornadoChartStackedBar),
        CQ_OBJECT_TYPE(CqTrendChart),
        CQ_OBJECT_TYPE(CqValueChart),
        CQ_OBJECT_TYPE(CqUniquenessChart),
        CQ_OBJECT_TYPE(CqVerticalBar),
        CQ_OBJECT_TYPE(CqVirtualScrollView),
        CQ_OBJECT_TYPE(CqWaterfallChart),
        CQ_OBJECT_TYPE(CqWaterfallChartDataView),
    };
    // The span takes its length from the type of the array, so there is no count to keep up when a
    // line is added or removed. Callers share the one table and cannot change it, since its
    // entries are constant.
    return types;
}

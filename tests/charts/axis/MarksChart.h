/*
 * Provides the smallest chart that works as a whole, for tests of what axis charts have in common.
 * MarksChart is chart and data user in one: load() takes a provider, prepares its data and
 * reloads, and createDataViewLayer() makes the MarksView. The view works out a point for each
 * category at layout, and pointer and linked highlights are matched against these. MarksPage puts
 * such a chart into a diagram of its own and lays it out, ready for checks.
 */
#pragma once

#include "SampleAxisProvider.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/axis/CqAxisChartDataUser.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/axis/CqXYAxisChart.h"
#include "foundation/CqGeometry.h"
#include "host/CqContext.h"
#include "host/CqDiagram.h"
#include "scene/CqParts.h"
#include "widgets/CqVirtualScrollView.h"

/// The smallest data view: a place for each category, and a highlight for the one under the
/// pointer.
class MarksView : public CqAxisChartDataView
{
public:
    double obtainMinXAxisValueSpacing() override { return minSpacing; }
    void customLayout() override
    {
        places.clear();
        // Category i stands at the axis value i + 1, so the first one is at 1. Its height is that
        // of the value 0 on the y axis.
        for (std::size_t i = 0; i < getXAxisCacheData()->m_categoryCount; ++i)
            places.push_back({obtainValuePositionOnAxis(getXAxis(), i + 1.0).x,
                              obtainValuePositionOnAxis(getYAxis(), 0.0).y});
        ++layouts;
    }
    void axisScaleChanged() override { ++scaleChanges; }

    CqHighlightResult highlight(CqEvent event) override
    {
        const int found = static_cast<int>(obtainCategory(event.getMousePoint()));
        if (found < 0)
            return clearHighlights();
        // The path is what linked charts learn of the highlight. It is added only for another
        // category, while the hint is renewed each time.
        if (found != highlighted) {
            auto* const path = new CqAxisChartDataPath;
            path->m_rawValue = obtainRawValue(found);
            getXYAxisChart()->addDataPath(path);
        }
        return showHighlight(found);
    }
    // Finds the category by its raw value and not by its index, so charts with another order can
    // be linked. The path must hold at least one item. Where no category has that value, the
    // highlight stays as it is.
    CqHighlightResult linkedHighLight(CqChartDataPath* path) override
    {
        const auto* const items = dynamic_cast<CqAxisChartDataPath*>(path);
        const auto* const item = dynamic_cast<CqAxisChartDataPath*>(items->m_subPaths.at(0));
        for (std::size_t i = 0; i < places.size(); ++i) {
            if (obtainRawValue(i) == item->m_rawValue)
                return showHighlight(static_cast<int>(i));
        }
        return CqHighlightResult::Highlighted;
    }
    CqHighlightResult clearHighlights() override
    {
        // Reports Cleared only if there was a highlight, so a second call in a row gives
        // Unchanged.
        return std::exchange(highlighted, -1) < 0 ? CqHighlightResult::Unchanged : CqHighlightResult::Cleared;
    }

    // Tests can change it to make the scale longer or shorter: at 20, thirty categories need about
    // 600 pixels, more than a chart 400 wide has.
    double minSpacing = 20.0;
    std::vector<CqPoint> places;
    int highlighted = -1;
    int layouts = 0;
    int scaleChanges = 0;

private:
    CqHighlightResult showHighlight(int category)
    {
        highlighted = category;
        CqHintInfo hint(true);
        hint.addRow(obtainRawValue(category), {});
        getXYAxisChart()->setHintContent(hint);
        return CqHighlightResult::Highlighted;
    }
    std::string obtainRawValue(std::size_t category)
    {
        std::string value;
        getXYAxisChart()->obtainXAxisRawValue({0, category}, value);
        return value;
    }
    int obtainCategory(CqPoint point) const
    {
        for (std::size_t i = 0; i < places.size(); ++i) {
            // Only x counts, so the pointer may be at any height. Within less than 5 pixels the
            // first match is taken; -1 means none.
            if (std::abs(places[i].x - point.x) < 5)
                return static_cast<int>(i);
        }
        return -1;
    }
};

/// A chart of these marks with what tests want to see of its parts.
class MarksChart : public CqXYAxisChart, public CqAxisChartDataUser
{
public:
    // The chart base is constructed first and is handed the address of the data user base, whose
    // own constructor runs after it.
    MarksChart() : CqXYAxisChart(static_cast<CqAxisChartDataUser*>(this)), CqAxisChartDataUser(this)
    {
        parts().wired([this] { view = nullptr; });
    }

    std::string customSerializeTypeID() override { return "MarksChart"; }

    /// Shows what the provider has.
    void load(SampleAxisProvider& provider)
    {
        // The order matters: preparing reads from the provider, and reloading shows what was
        // prepared.
        setDataProvider(&provider);
        prepareData();
        reloadData();
    }

    CqAxisChartBaseLayer* createDataViewLayer(std::size_t, std::size_t) override
    {
        view = new MarksView;
        // Gives the view its axes, without which customLayout() could not place anything.
        updateAxisChartDataViewAxisRelatedPointers(view);
        return view;
    }

    using CqAxisChart::customDeserializeAxisProperty;
    using CqAxisChartBase::getAxisChartDataViews;
    using CqAxisChartBase::getAxisLayer;
    using CqAxisChartBase::getContentLayer;
    using CqAxisChartBase::getDataViewLayer;
    using CqAxisChartBase::getTitleLayer;
    using CqAxisChartBase::obtainAxesByAxisProperty;
    using CqAxisChartBase::obtainAxisTickLabelViewByAxis;
    using CqAxisChartBase::obtainScrollView;
    using CqXYAxisChart::m_valueDisplayNameList;
    using CqXYAxisChart::m_valueIDList;
    using CqXYAxisChart::m_valueNameList;
    using CqXYAxisChart::m_valueShownList;
    using CqXYAxisChart::m_xAxis;
    using CqXYAxisChart::m_yAxis;

    // Null until createDataViewLayer() has run. Read it anew after a load and don't keep a copy,
    // since a new layer replaces it.
    MarksView* view = nullptr;
};

/// Such a chart in a page, 400 by 300.
struct MarksPage
{
    // Loading comes after the chart has its place in the diagram and its size, and the layout
    // last, so `places` is filled when the constructor returns.
    explicit MarksPage(SampleAxisTable table) : provider(std::move(table))
    {
        context.addDiagram(diagram);
        diagram->addChild(chart);
        chart->setRect({0, 0, 400, 300});
        chart->load(provider);
        layout();
    }
    /// Twice: an axis that scrolls tells the data after they were placed.
    void layout()
    {
        chart->layout();
        chart->layout();
    }

    // Declared before the context and therefore destroyed after it, as the chart reads from it.
    SampleAxisProvider provider;
    CqContext context;
    CqDiagram* diagram = new CqDiagram;
    MarksChart* chart = new MarksChart;
};

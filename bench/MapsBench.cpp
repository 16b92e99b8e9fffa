/*
 * Times tree maps and heat maps on loading, painting and pointer moves, each with about ten times
 * as much data as its smaller twin. The two providers compute names and values from the index path
 * or cell number and store only a size. Map ties a provider to its chart, and measureMaps() runs
 * the same three pairs for either kind. No window takes part: the charts are painted and get their
 * events directly.
 */
#include "Bench.h"

#include "charts/map/CqHeatMapChart.h"
#include "charts/map/CqHeatMapChartDataProvider.h"
#include "charts/map/CqTreeMapChart.h"
#include "charts/map/CqTreeMapChartDataProvider.h"
#include "render/PixelCanvas.h"

#include <string>

namespace
{

constexpr CqRect frame(0, 0, 1200, 800);

/// Groups of a hundred leaves each.
class Groups : public CqTreeMapChartDataProvider
{
public:
    // 10,000 leaves make 100 groups. The division drops a remainder, and fewer than 100 leaves
    // make no group.
    explicit Groups(std::uint64_t leafCount) : m_groupCount(leafCount / 100) {}

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    std::uint64_t obtainDimensionDataCount(CqChartDataUser*, CqIndexPath) override { return m_groupCount; }
    std::uint64_t obtainDimensionDetailDataCount(CqChartDataUser*, CqIndexPath path) override
    {
        // A path of one index names a group, with 100 leaves; a longer one names a leaf, where the
        // tree ends.
        return path.size() == 1 ? 100 : 0;
    }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override { return nameOf(path); }
    std::string obtainDimensionDetailData(CqChartDataUser*, CqIndexPath path) override
    {
        return nameOf(path);
    }
    std::size_t obtainValueCount(CqChartDataUser*) override { return 1; }
    double obtainValueData(CqChartDataUser*, CqIndexPath path) override
    {
        // The length of the path picks the level: {3, 7} is a leaf with 57, {3} a group with
        // 10,000, and an empty path the whole, 1,000,000 for 100 groups. Leaves range from 50 to
        // 149.
        return path.size() == 2 ? path[1] + 50 : path.size() == 1 ? 10'000 : m_groupCount * 10'000;
    }

private:
    // Uses the last index only, so leaf 7 has the same name in each group. The path must not be
    // empty.
    static std::string nameOf(const CqIndexPath& path) { return "Item " + std::to_string(path.back()); }

    std::uint64_t m_groupCount;
};

/// As many rows as columns, with a value in each cell.
class Grid : public CqHeatMapChartDataProvider
{
public:
    explicit Grid(std::size_t size) : m_size(size) {}

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override { return m_size; }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override { return nameOf(path); }
    std::string obtainRowTitle() override { return "Row"; }
    std::string obtainColumnTitle() override { return "Column"; }
    std::string obtainValueTitle() override { return "Value"; }
    std::size_t obtainDimensionDetailCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainDimensionDetailDataCount(CqChartDataUser*, std::size_t) override { return m_size; }
    std::string obtainDimensionDetailData(CqChartDataUser*, CqIndexPath path) override
    {
        return nameOf(path);
    }
    double obtainDimensionDetailDataNumber(CqChartDataUser*, CqIndexPath) override { return 0.0; }
    CqChartDataType obtainDimensionDetailDataType(CqChartDataUser*, CqIndexPath) override { return {}; }
    CqChartAggregateType obtainDimensionDetailAggregateType(CqChartDataUser*, CqIndexPath) override
    {
        return {};
    }
    std::size_t obtainValueCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainValueDataCount(CqChartDataUser*, std::size_t) override { return m_size * m_size; }
    void obtainValueDataAtIndex(CqChartDataUser*, std::size_t index, std::size_t& x, std::size_t& y,
                                double& value) override
    {
        // Cells are numbered along y first: with a size of 100, index 205 is x = 2, y = 5 and has
        // the value 2 * 1.5 + 5 = 8.
        x = index / m_size;
        y = index % m_size;
        value = x * 1.5 + y;
    }
    std::size_t obtainLegendDataCount(CqChartDataUser*) override { return 0; }
    std::string obtainLegendDataLabel(CqChartDataUser*, std::size_t) override { return {}; }

private:
    static std::string nameOf(const CqIndexPath& path) { return "Item " + std::to_string(path.back()); }

    std::size_t m_size;
};

template<class Chart, class Provider>
struct Map
{
    // Rect and provider must be set before load(), which asks the provider for data and lays out
    // within the rect.
    explicit Map(std::size_t size) : provider(size)
    {
        chart.setRect(frame);
        chart.setDataProvider(&provider);
        load();
    }

    void load()
    {
        chart.prepareData();
        chart.reloadData();
        chart.layout();
    }
    void paint(PixelCanvas& canvas) { chart.paint(canvas.config(), chart.getBoundingRect()); }
    // Moves down the diagonal, from (0, 0) to (1188, 792). Multiplying before dividing keeps the
    // steps even in whole numbers.
    void hover()
    {
        CqEvent event;
        event.type = CqEventType::MouseMove;
        for (int i = 0; i < 100; ++i) {
            event.setMousePoint({frame.width * i / 100, frame.height * i / 100});
            chart.mouseMove(event);
        }
    }

    // Before the chart, which holds a pointer to it: members are destroyed in reverse order, so
    // the provider outlives the chart.
    Provider provider;
    Chart chart;
};

// Sizes are in the provider's own unit, leaves for Groups but cells along one side for Grid. Only
// the aim for hovering differs between the maps, so it is a parameter.
template<class Chart, class Provider>
void measureMaps(const std::string& name, std::size_t size, std::size_t smallSize, double hoverAim)
{
    Map<Chart, Provider> large(size);
    Map<Chart, Provider> small(smallSize);
    PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, frame.width, frame.height));
    measure({"load " + name + ", beside a tenth", [&] { large.load(); }, [&] { small.load(); }, 11.0});
    measure({"paint it, beside the same", [&] { large.paint(canvas); }, [&] { small.paint(canvas); }, 11.0});
    measure({"move the pointer over it, beside the same", [&] { large.hover(); }, [&] { small.hover(); },
             hoverAim});
}

} // namespace

void benchMaps()
{
    measureMaps<CqTreeMapChart, Groups>("a tree map of 10,000 leaves", 10'000, 1000, 11.0);
    // 32 by 32 are 1,024 cells, about a tenth of 10,000. Hovering should hardly depend on their
    // number, hence 1.1.
    measureMaps<CqHeatMapChart, Grid>("a heat map of 100 by 100 cells", 100, 32, 1.1);
}

#include "Bench.h"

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
    explicit Groups(std::uint64_t leafCount) : m_groupCount(leafCount / 100) {}

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    std::uint64_t obtainDimensionDataCount(CqChartDataUser*, CqIndexPath) override { return m_groupCount; }
    std::uint64_t obtainDimensionDetailDataCount(CqChartDataUser*, CqIndexPath path) override
    {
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
        return path.size() == 2 ? path[1] + 50 : path.size() == 1 ? 10'000 : m_groupCount * 10'000;
    }

private:
    static std::string nameOf(const CqIndexPath& path) { return "Item " + std::to_string(path.back()); }

    std::uint64_t m_groupCount;
};

template<class Chart, class Provider>
struct Map
{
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
    void hover()
    {
        CqEvent event;
        event.type = CqEventType::MouseMove;
        for (int i = 0; i < 100; ++i) {
            event.setMousePoint({frame.width * i / 100, frame.height * i / 100});
            chart.mouseMove(event);
        }
    }

    Provider provider;
    Chart chart;
};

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
}

/*
 * Times loading and hovering of a scatter chart with 20,000 bubbles beside 2,000, where cost
 * should grow about linearly.
 */
#include "Bench.h"
#include "ChartWindow.h"

#include "charts/scatter/CqScatterChart.h"
#include "charts/scatter/CqScatterChartProperty.h"

namespace
{

class Bubbles : public ChartWindow<CqScatterChart>
{
public:
    explicit Bubbles(std::size_t count)
        : ChartWindow(bubblesOfOrders(count), {900, 600}, [count](CqScatterChart& chart) {
              // Set in the callback, as the base constructor loads right after it.
              chart.getScatterChartProperty()->setDataVolume(count);
          })
    {
    }
};

} // namespace

void benchBubbles()
{
    Bubbles many(20000), few(2000);
    measure({"load 20,000 bubbles / 2,000", [&] { many.load(); }, [&] { few.load(); }, 11.0});
    measure({"hover 20,000 bubbles / 2,000", [&] { many.hover(); }, [&] { few.hover(); }, 11.0});
}

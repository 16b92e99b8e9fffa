/*
 * Scrolls two legends, of 100,000 and 1,000 entries, near their ends and compares the times, then
 * prints how many cells are alive in each. ProductLegend is the delegate of the legend it contains
 * and makes up labels from the index, so nothing is stored per entry.
 */
#include "Bench.h"

#include "widgets/CqLegend.h"
#include "widgets/CqLegendDelegate.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqVirtualScrollView.h"

#include <cstdio>

namespace
{

/// A legend over products without end, 600 pixels high.
class ProductLegend : public CqLegendDelegate
{
public:
    explicit ProductLegend(std::size_t count) : m_count(count)
    {
        m_legend.setRect({0, 0, 200, 600});
        m_legend.setDelegate(this);
        // Laid out here because `view` expects the legend's first child to be its scroll view; the
        // cast throws if it is another type.
        m_legend.layout();
    }

    std::size_t obtainLegendCellSize() override { return m_count; }
    std::string obtainLegendLabel(std::size_t index) override { return "Product " + std::to_string(index); }
    CqSymbolStyle obtainLegendSymbolStyle(std::size_t) override { return CqSymbolStyle::Rectangle; }

    /// By some notches of the wheel, near the end.
    void scroll()
    {
        const long long end = view().getContentHeight();
        for (int i = 100; i > 0; --i) {
            // With a height of 600, this runs from 6,300 to 657 pixels above the end of the
            // content, in steps of 57.
            view().setContentOffsetY(end - 600 - 57 * i);
            m_legend.layout();
        }
    }
    std::size_t countCells() { return view().getContentView()->getChildrenCount(); }

private:
    CqVirtualScrollView& view() { return dynamic_cast<CqVirtualScrollView&>(*m_legend.getChild(0)); }

    std::size_t m_count;
    CqLegend m_legend;
};

} // namespace

void benchWidgets()
{
    ProductLegend many(100'000);
    ProductLegend few(1'000);
    measure({"scroll a legend of 100,000 entries, beside one of 1,000", [&] { many.scroll(); },
             [&] { few.scroll(); }, 1.1});
    // Printed after the measurement, so the counts show what scrolling has left behind.
    std::printf("%-62s %10zu    %10zu\n", "  cells alive", many.countCells(), few.countCells());
}

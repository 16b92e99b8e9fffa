/*
 * Draws one gallery page of legends, in columns and in rows, with three entries, with long labels
 * and with 100,000 entries. Each legend asks a delegate for its entries, so the delegates are
 * locals of showLegends() that still exist when the page is saved. The scrolled legends are laid
 * out first, and then the scroll view inside them is moved.
 */
#include "Gallery.h"

namespace
{

const std::vector<CqColor> series{
    {90, 160, 215}, {240, 160, 70}, {120, 185, 110}, {205, 100, 100}, {150, 125, 190}};

/// As many products as asked for, or as the names say.
class Products : public CqLegendDelegate
{
public:
    explicit Products(std::size_t count) : m_count(count) {}

    std::size_t obtainLegendCellSize() override { return m_count; }
    std::string obtainLegendLabel(std::size_t index) override
    {
        return "Product " + std::to_string(index + 1);
    }
    CqSymbolStyle obtainLegendSymbolStyle(std::size_t index) override
    {
        // Four styles in turn: index 5 gives 5 % 4 = 1, the same symbol as index 1.
        return static_cast<CqSymbolStyle>(index % 4);
    }

private:
    std::size_t m_count;
};

CqLegend& addLegend(Page& page, CqLegendDelegate& entries, CqRect rect)
{
    CqLegend& legend = page.add(new CqLegend, rect);
    legend.setDelegate(&entries);
    legend.setColorSeries(series);
    legend.setShowBorder(true);
    return legend;
}

CqVirtualScrollView& viewOf(CqLegend& legend)
{
    // Relies on the scroll view being the legend's first child. A cast to a reference throws
    // std::bad_cast for a child of another type, so there is no null to check.
    auto& view = dynamic_cast<CqVirtualScrollView&>(*legend.getChild(0));
    view.setAlwaysShowScrollBar(true);
    return view;
}

} // namespace

/// Columns and rows, at each side, with room to spare and without.
void showLegends()
{
    Page page("legends", {1000, 430});
    Products three(3);
    Products many(100000);
    CqLegendEntries answers;
    answers.assign({{"Yes", {120, 185, 110}},
                    {"No", {205, 100, 100}},
                    {"Neither of them, for reasons that need a whole sentence to tell", {200, 200, 200}}});

    page.caption("columns", 15, 10);
    int x = 15;
    for (const CqPosition align : {CqPosition::Top, CqPosition::Center, CqPosition::Bottom}) {
        addLegend(page, three, {x, 30, 120, 180}).setVerticalAlign(align);
        x += 135;
    }
    page.caption("long labels", 420, 10);
    addLegend(page, answers, {420, 30, 220, 180});
    addLegend(page, answers, {655, 30, 100, 180});
    page.caption("100,000 entries, scrolled", 770, 10);
    for (const long long offset : {1000LL, 100000LL * 31}) {
        // The offset also picks the place: 1000 goes to x = 770, and the other, 3,100,000, to x =
        // 885.
        CqLegend& legend = addLegend(page, many, {offset == 1000 ? 770 : 885, 30, 105, 180});
        legend.layout();
        viewOf(legend).setContentOffsetY(offset);
    }

    page.caption("rows", 15, 225);
    int y = 245;
    for (const CqPosition align : {CqPosition::Left, CqPosition::Center, CqPosition::Right}) {
        CqLegend& legend = addLegend(page, three, {15, y, 625, 40});
        legend.setArrangement(CqArrangement::Horizontal);
        legend.setHorizontalAlign(align);
        y += 55;
    }
    CqLegend& row = addLegend(page, many, {655, 245, 335, 40});
    row.setArrangement(CqArrangement::Horizontal);
    row.layout();
    viewOf(row).setContentOffsetX(150);
    page.saveInAllFormats();
}

/*
 * Draws one page of small marks: the symbol styles in three variants, three labels and a gradient
 * legend. Each function fills its own part of the page with fixed coordinates, so a wider part can
 * run into its neighbour.
 */
#include "Gallery.h"

namespace
{

void addSymbols(Page& page)
{
    int x = 130;
    // Counts through the enum by number, so the styles must run from 0 without holes and
    // ThreeVerticalDots must stay the last. A style added after it wouldn't be drawn. Columns are
    // 95 apart: style 3 starts at 130 + 3 * 95 = 415.
    for (int style = 0; style <= static_cast<int>(CqSymbolStyle::ThreeVerticalDots); ++style) {
        page.caption(CqEnum::toString(static_cast<CqSymbolStyle>(style)), x, 15, 90);
        const struct
        {
            int y;
            int size;
            bool hasBorder;
        } rows[] = {{45, 14, false}, {70, 40, false}, {125, 40, true}};
        for (const auto& row : rows) {
            CqSymbol& symbol = page.add(new CqSymbol, {x, row.y, row.size, row.size});
            symbol.setSymbolStyle(static_cast<CqSymbolStyle>(style));
            symbol.setColor({70, 150, 210});
            symbol.setBorderColor({20, 60, 110});
            symbol.setShowBorder(row.hasBorder);
        }
        x += 95;
    }
    page.caption("also with a border", 15, 80, 110);
}

void addLabels(Page& page)
{
    const struct
    {
        const char* text;
        bool isPill;
        bool hasBorder;
    } labels[] = {{"plain", false, false}, {"bordered", false, true}, {"a pill", true, true}};
    int x = 130;
    for (const auto& row : labels) {
        CqTextProperty property;
        property.textAlign = CqTextAlign::Center;
        property.textOption = CqTextOption::SingleLine;
        CqLabel& label = page.add(new CqLabel, {x, 190, 100, 24});
        label.setText(row.text);
        label.setTextProperty(property);
        label.setBackgroundColor({225, 238, 250});
        label.setDrawRoundRect(row.isPill);
        label.setShowBorder(row.hasBorder);
        x += 120;
    }
    page.caption("labels", 15, 193, 110);
}

void addGradientLegend(Page& page)
{
    // The last label ends at 130 + 2 * 120 + 100 = 470, so a fourth one would reach into this
    // legend at 500.
    CqLineGradientLegend& legend = page.add(new CqLineGradientLegend, {500, 180, 250, 40});
    legend.setMinLabelValue("0%");
    legend.setMaxLabelValue("100%");
}

} // namespace

void showMarks()
{
    Page page("marks", {1000, 240});
    addSymbols(page);
    addLabels(page);
    addGradientLegend(page);
    page.saveInAllFormats();
}

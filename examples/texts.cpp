/*
 * Shows how labels lay out text: each wrapping option with each alignment, eight angles, and a row
 * of scripts. The three helpers each fill a band of the page from the top down, and make their
 * labels through addText. Its border marks the label's frame, so it can be seen where text stays
 * inside or runs over.
 */
#include "Gallery.h"

namespace
{

// Takes the property by value and moves it into the label, so callers build a new one for each
// text. The label is returned for settings that a property does not cover.
CqLabel& addText(Page& page, CqRect rect, const std::string& text, CqTextProperty property)
{
    CqLabel& label = page.add(new CqLabel, rect);
    label.setText(text);
    label.setTextProperty(std::move(property));
    label.setShowBorder(true);
    return label;
}

void addOptions(Page& page)
{
    // Has a line break and is too long for 130 pixels, so that breaking, wrapping and shortening
    // can be told apart.
    const std::string text = "Foxes jump over lazy dogs\nand rest.";
    const struct
    {
        const char* name;
        CqTextOption option;
    } columns[] = {{"SingleLine", CqTextOption::SingleLine},
                   {"SingleLineWordWrap", CqTextOption::SingleLineWordWrap},
                   {"SingleLineEllipsis", CqTextOption::SingleLineEllipsis},
                   {"MultiLine", CqTextOption::MultiLine},
                   {"MultiLineWordWrap", CqTextOption::MultiLineWordWrap}};
    // Centred and right-aligned text can run over to the left too. There are 90 pixels before the
    // first column and 85 between columns to take it.
    int x = 90;
    for (const auto& column : columns) {
        page.caption(column.name, x, 15);
        int y = 35;
        for (const CqTextAlign align : {CqTextAlign::Left, CqTextAlign::Center, CqTextAlign::Right}) {
            CqTextProperty property;
            property.textOption = column.option;
            property.textAlign = align;
            addText(page, {x, y, 130, 66}, text, property);
            y += 76;
        }
        x += 215; // texts that don't wrap leave their labels
    }
}

void addAngles(Page& page)
{
    int x = 20;
    // Besides the quarter turns there are slanted angles, where the text needs both width and
    // height of its square label.
    for (const double degree : {0.0, 30.0, 90.0, 135.0, 180.0, 225.0, 270.0, 330.0}) {
        CqTextProperty property;
        property.textOption = CqTextOption::SingleLine;
        property.font.degree = degree;
        addText(page, {x, 300, 90, 90}, "Angle " + cqToString(static_cast<int>(degree)), property)
            .setRotateByTopLeft(false);
        x += 131;
    }
    page.caption("turned texts stay inside their labels", 20, 395);
}

void addScripts(Page& page)
{
    int x = 20;
    // Plain char literals with letters beyond ASCII, so the bytes that reach the label depend on
    // the encoding the compiler uses.
    for (const char* text : {"Agpx", "Éàç", "漢字", "ひらがな", "한국어", "12.5%", "Ωλ"}) {
        CqTextProperty property;
        // Arial has no Chinese, Japanese or Korean letters, so other fonts must step in for those
        // labels. Different fonts have different heights, which makes a shared baseline worth a
        // look.
        property.font = CqFont("Arial", 22);
        property.textOption = CqTextOption::SingleLine;
        addText(page, {x, 425, 110, 40}, text, property);
        x += 150;
    }
    page.caption("one baseline for every script", 20, 470);
}

} // namespace

void showTexts()
{
    Page page("texts", {1100, 500});
    addOptions(page);
    addAngles(page);
    addScripts(page);
    page.saveInAllFormats();
}

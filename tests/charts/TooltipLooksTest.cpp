/*
 * Moves the mouse over charts until a tooltip has rows, and compares its colors, title size and
 * footer alignment with the expected ones: first the usual values, some of which depend on the
 * kind of chart, then those set by setHintInfo. lookAround reads them from the parts of the
 * tooltip itself, so a setting counts only when it has got that far. Kinds that aren't axis charts
 * are skipped.
 */
#include "charts/ShownChart.h"

#include <gtest/gtest.h>

namespace
{

/// What a tooltip shows, apart from its rows.
struct Looks
{
    CqColor background, border, titleColor;
    int titleSize;
    CqTextAlign footerAlign;
    bool operator==(const Looks&) const = default;
    // GoogleTest calls this for a failed comparison. Of each color it shows only R, while the
    // comparison covers all of it.
    friend void PrintTo(const Looks& looks, std::ostream* stream)
    {
        *stream << "background " << looks.background.R << ", border " << looks.border.R << ", title "
                << looks.titleColor.R << " " << looks.titleSize << ", footer "
                << static_cast<int>(looks.footerAlign);
    }
};

/// Of the tooltip at the first element that the chart tells of.
std::optional<Looks> lookAround(ShownChart& shown)
{
    // Starts outside the grid below, so that a second call comes to its element from elsewhere
    // instead of finding the mouse already on it.
    shown.hover(1, 1);
    for (int y = 60; y < 250; y += 10)
        for (int x = 60; x < 340; x += 10) {
            shown.hover(x, y);
            if (dynamic_cast<CqAxisChart&>(shown.chart()).getHintInfo().rowInfos.empty())
                continue;
            // The order of the parts matters: 0 has the background and border, 2 is the title and
            // 3 the footer. A missing part or one that isn't a label makes at() or the cast throw.
            const std::vector<CqObject*>& parts = cqGlobalHint.getHint()->getChildren();
            const CqTextProperty title = dynamic_cast<CqLabel&>(*parts.at(2)).getTextProperty();
            const CqTextProperty footer = dynamic_cast<CqLabel&>(*parts.at(3)).getTextProperty();
            return Looks{parts.at(0)->getBackgroundColor(), parts.at(0)->getBorderColor(), title.color,
                         title.font.fontSize, footer.textAlign};
        }
    return {};
}

} // namespace

TEST(TooltipLooks, areTheHostsWhereItHasChosen)
{
    CqHostWindow::reset();
    const CqHintInfo usual(true);
    for (const Kind& kind : kinds()) {
        ShownChart shown(kind);
        auto* const chart = dynamic_cast<CqAxisChart*>(&shown.chart());
        if (!chart)
            continue;
        const auto provider = kind.provide();
        shown.load(*provider);
        const std::string name = kind.name;
        // A name that begins with "Line" and ends with "Bar" is both, and expects the title size
        // 14 as well as a footer on the right.
        const bool hasLines = name.starts_with("Line") || name == "Area";
        const bool hasBars = name.ends_with("Bar") || name == "Tornado";
        EXPECT_EQ(lookAround(shown),
                  Looks(usual.backgroundColor, usual.borderColor, usual.titleProperty.color,
                        hasLines ? 14 : usual.titleProperty.font.fontSize,
                        hasBars ? CqTextAlign::Right : CqTextAlign::Left))
            << name;

        CqHintInfo chosen = chart->getHintInfo();
        chosen.backgroundColor = {1, 2, 3};
        chosen.borderColor = {4, 5, 6};
        chosen.titleProperty.color = {7, 8, 9};
        chosen.titleProperty.font.fontSize = 20;
        chosen.footerProperty.textAlign = CqTextAlign::Center;
        chart->setHintInfo(chosen);
        EXPECT_EQ(lookAround(shown), Looks({1, 2, 3}, {4, 5, 6}, {7, 8, 9}, 20, CqTextAlign::Center)) << name;

        // It may read what the tooltip tells.
        CqHintInfo told = chart->getHintInfo();
        EXPECT_FALSE(told.rowInfos.empty()) << name;
        // These three tell of the element under the mouse and may differ after the second hover.
        // Once they're made equal, the comparison covers the rest of what was set.
        told.title = chosen.title;
        told.rowInfos = chosen.rowInfos;
        told.highlightedRow = chosen.highlightedRow;
        EXPECT_TRUE(told == chosen) << name;
    }
}

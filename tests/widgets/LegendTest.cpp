/*
 * Checks where a legend places its cells, which names it shortens or hides, how much room it asks
 * for and which colours it uses. A delegate supplies the number, names and colours of the entries;
 * on layout the legend measures them and places cells in the content of a virtual scroll view.
 * Cells exist only for entries in view and are reused while scrolling, so tests read the visible
 * ones through cellsAlong. Rectangle, delegate and arrangement are set first, then comes the
 * layout, and only then a scroll offset.
 */
#include "widgets/CqLegend.h"

#include "foundation/CqGeometry.h"
#include "foundation/showValues.h"
#include "host/ViewWindow.h"
#include "render/CqLayoutHelper.h"
#include "render/PixelCanvas.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqLabel.h"
#include "widgets/CqLegendCell.h"
#include "widgets/CqLegendEntries.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqSymbol.h"
#include "widgets/CqVirtualScrollView.h"

#include <gtest/gtest.h>

namespace
{

const CqColor red{255, 0, 0};
const CqColor green{0, 255, 0};
const CqColor blue{0, 0, 255};

/// Entries with the names of their places.
class Numbers : public CqLegendDelegate
{
public:
    explicit Numbers(std::size_t count) : count(count) {}
    // Asked anew by the legend, so a test can change the public count between two layouts.
    std::size_t obtainLegendCellSize() override { return count; }
    std::string obtainLegendLabel(std::size_t index) override
    {
        // The legend must never ask for an entry beyond the count.
        EXPECT_LT(index, count);
        return std::to_string(index);
    }
    CqSymbolStyle obtainLegendSymbolStyle(std::size_t) override { return CqSymbolStyle::Circle; }
    bool obtainLegendSymbolColor(std::size_t index, CqColor& color) override
    {
        // Written for every entry, although only entry 1 returns true. A legend that ignored the
        // result would paint all of them green.
        color = green;
        return index == 1;
    }

    std::size_t count;
};

// The scroll view is the legend's first child. The cast to a reference throws if something else is
// there, instead of yielding null.
CqVirtualScrollView& viewOf(const CqLegend& legend)
{
    return dynamic_cast<CqVirtualScrollView&>(*legend.getChildren().front());
}

// Includes hidden cells that wait for reuse. The reference follows later changes, so a test that
// compares before and after has to copy the list.
const std::vector<CqObject*>& cellsOf(const CqLegend& legend)
{
    return viewOf(legend).getContentView()->getChildren();
}

/// The cells that show, each with its label and its place along the legend.
std::string cellsAlong(const CqLegend& legend)
{
    // Gives texts such as "0@1 1@32". Places are relative to the view, so a cell that is partly
    // scrolled out has a negative one.
    std::string cells;
    for (CqObject* child : cellsOf(legend)) {
        auto& cell = dynamic_cast<CqLegendCell&>(*child);
        const CqRect rect = cell.getRect();
        const int place = legend.getArrangement() == CqArrangement::Vertical ? rect.y : rect.x;
        if (cell.getVisible())
            cells += (cells.empty() ? "" : " ") + cell.getLabel()->getText() + "@" + std::to_string(place);
    }
    return cells;
}

} // namespace

TEST(Legend, placesWhatFitsAndScrollsTheRest)
{
    // A cell is 18 high, with 13 between two cells and 1 at either end: three take 2 + 54 + 26 =
    // 82. Four would take 113, so the gaps shrink to 8 and the total to 98. For five that isn't
    // enough, and the legend scrolls with its full gaps. In a row, a cell of 27 and a gap of 20
    // put the second one at 48.
    const struct
    {
        CqArrangement arrangement;
        CqPosition align;
        std::size_t count;
        long long offset;
        const char* view;
        const char* cells;
    } cases[] = {
        {CqArrangement::Vertical, CqPosition::Top, 3, 0, "0 0 100 82", "0@1 1@32 2@63"},
        {CqArrangement::Vertical, CqPosition::Center, 3, 0, "0 9 100 82", "0@1 1@32 2@63"},
        {CqArrangement::Vertical, CqPosition::Bottom, 3, 0, "0 18 100 82", "0@1 1@32 2@63"},
        {CqArrangement::Vertical, CqPosition::Center, 0, 0, "0 49 100 2", ""},
        {CqArrangement::Vertical, CqPosition::Center, 4, 0, "0 1 100 98", "0@1 1@27 2@53 3@79"},
        {CqArrangement::Vertical, CqPosition::Center, 5, 0, "0 0 100 100", "0@1 1@32 2@63 3@94"},
        {CqArrangement::Vertical, CqPosition::Bottom, 1000, 13, "0 0 100 100", "0@-12 1@19 2@50 3@81"},
        {CqArrangement::Vertical, CqPosition::Top, 1000, 1 << 30, "0 0 100 100",
         "996@-12 997@19 998@50 999@81"},
        {CqArrangement::Horizontal, CqPosition::Left, 2, 0, "0 0 76 100", "0@1 1@48"},
        {CqArrangement::Horizontal, CqPosition::Center, 2, 0, "12 0 76 100", "0@1 1@48"},
        {CqArrangement::Horizontal, CqPosition::Right, 2, 0, "24 0 76 100", "0@1 1@48"},
        {CqArrangement::Horizontal, CqPosition::Right, 9, 29, "0 0 100 100", "1@19 2@66"},
        {CqArrangement::Horizontal, CqPosition::Right, 9, 1 << 30, "0 0 100 100", "6@-22 7@25 8@72"},
    };
    for (const auto& c : cases) {
        // The legend keeps only a pointer to its delegate, which is therefore declared first and
        // outlives it.
        Numbers numbers(c.count);
        CqLegend legend;
        legend.setRect({0, 0, 100, 100});
        legend.setDelegate(&numbers);
        legend.setArrangement(c.arrangement);
        // Both alignments get the same value, so a row needs just one; only the one along the
        // arrangement shows in the expected view.
        legend.setHorizontalAlign(c.align);
        legend.setVerticalAlign(c.align);
        // Has to precede the offset, which is limited by the size of the content. A thousand
        // entries are 30989 high, so 1 << 30 ends at 30889, and entry 996 at 30877 shows at -12.
        legend.layout();
        if (c.arrangement == CqArrangement::Vertical)
            viewOf(legend).setContentOffsetY(c.offset);
        else
            viewOf(legend).setContentOffsetX(c.offset);
        EXPECT_EQ(show(viewOf(legend).getRect()), c.view) << c.cells;
        EXPECT_EQ(cellsAlong(legend), c.cells) << c.view;
    }
}

// Cut by an edge of the view, "-0.25" would read "-0.2" or "0.25".
TEST(Legend, shortensNamesOnlyWhereARowCutsThem)
{
    CqLegendEntries entries;
    entries.assign({{"-0.25", red}, {"0.25", red}, {"8", red}, {"Northern regions", red}, {"-0.25", red}});
    CqLegend legend;
    legend.setRect({0, 0, 100, 40});
    legend.setDelegate(&entries);
    legend.setArrangement(CqArrangement::Horizontal);
    legend.layout();
    const CqTextProperty property = legend.getTextProperty();
    const double dots = cqSharedLayoutHelper().getTextSize("…", property).width;
    const auto isInView = [](CqRect place) { return place.x >= 0 && cqMaxX(place) <= 100; };
    // The furthest the row can scroll in a view 100 wide. The loop visits each offset up to there,
    // so each name meets both edges at each possible pixel.
    const int end = cqFloorToInt(legend.obtainRowWidth()) - 100;
    int shortened = 0;
    for (int offset = 0; offset <= end; ++offset) {
        viewOf(legend).setContentOffsetX(offset);
        for (CqObject* const child : cellsOf(legend)) {
            if (!child->getVisible())
                continue;
            CqLabel& label = *dynamic_cast<CqLegendCell&>(*child).getLabel();
            // The label's rectangle is relative to its cell, and the cell's to the view; the sum
            // can be compared with the edges 0 and 100.
            const CqRect cell = child->getRect(), name = cqOffsetRect(label.getRect(), cell.x, cell.y);
            // A label narrower than its text shows it shortened.
            const bool isWhole = label.getVisible() && label.obtainTextSize().width <= name.width;
            const CqRect ink = cqInkOf(label.getText(), property);
            // Holds in both directions: a name is shown whole exactly when all of its ink is in
            // view. The ink counts and not the text's width, and a name starts 20 from the left of
            // its cell.
            EXPECT_EQ(isWhole, isInView(cqOffsetRect(ink, cell.x + 20, 0))) << label.getText() << offset;
            if (isWhole || !label.getVisible())
                continue;
            ++shortened;
            // What is left of a shortened name lies in view and has room at least for the dots;
            // with less room the label is hidden, which was passed over above.
            EXPECT_TRUE(isInView(name) && name.width >= dots) << label.getText() << offset;
        }
    }
    // Makes sure that the check for shortened names has really run.
    EXPECT_GT(shortened, 100);
}

TEST(Legend, endsARowWithANameOrNothing)
{
    CqLegendEntries entries;
    entries.assign({{"Inland", red}, {"Abroad", blue}});
    CqLegend legend;
    legend.setDelegate(&entries);
    legend.setArrangement(CqArrangement::Horizontal);
    // The least that is worth showing: the first letter and the dots.
    const auto widthOf = [&](char letter) {
        return cqSharedLayoutHelper().getTextSize(letter + std::string("…"), legend.getTextProperty()).width;
    };
    bool wasHidden = false, wasShown = false;
    // Narrows the view at each width from 60 to 199, so the end of the row falls on different
    // parts of the second entry.
    for (int width = 60; width < 200; ++width) {
        legend.setRect({0, 0, width, 40});
        legend.layout();
        for (CqObject* const child : cellsOf(legend))
            if (auto& cell = dynamic_cast<CqLegendCell&>(*child); cell.getVisible()) {
                CqLabel& label = *cell.getLabel();
                // A symbol without its name would say nothing, so both show or neither does.
                EXPECT_EQ(cell.getSymbol()->getVisible(), label.getVisible()) << width;
                EXPECT_TRUE(!label.getVisible() || label.getRect().width >= widthOf(label.getText()[0]))
                    << width;
                (label.getVisible() ? wasShown : wasHidden) = true;
            }
    }
    // Both outcomes must have come up, or the loop would have tested only one of them.
    EXPECT_TRUE(wasShown && wasHidden);
}

// In a window, whoever sees a part of a name scrolls to it.
TEST(Legend, showsOnPaperOnlyWholeNames)
{
    Numbers numbers(1000);
    CqLegend legend;
    legend.setDelegate(&numbers);
    // Looks for any ink in one line of pixels, on a new canvas for each call.
    const auto isPainted = [&](CqPaintDestination destination, int y) {
        PixelCanvas canvas;
        canvas.config()->destination = destination;
        legend.paint(canvas.config(), {0, 0, 100, 100});
        for (int x = 0; x < 100; ++x)
            if (canvas.at(x, y) != ".")
                return true;
        return false;
    };
    // The fourth entry begins at 94.
    for (const auto& [height, isWhole] : {std::pair(100, false), {104, false}, {112, true}}) {
        // A cell is 18 high, so the fourth one ends at 94 + 18 = 112. At heights of 100 and 104 it
        // is cut: the window shows it, the PDF leaves it out. The line at 70 belongs to the third
        // entry, from 63 to 81, which is whole each time.
        legend.setRect({0, 0, 100, height});
        // Without a colour series the symbols would be transparent, as the default colour has an
        // opacity of 0.
        legend.setColorSeries({red});
        legend.layout();
        EXPECT_TRUE(isPainted(CqPaintDestination::Window, 98)) << height;
        EXPECT_EQ(isPainted(CqPaintDestination::Pdf, 98), isWhole) << height;
        EXPECT_TRUE(isPainted(CqPaintDestination::Pdf, 70)) << height;
    }
}

TEST(Legend, movesNoLabelOverAnotherOne)
{
    const CqLegendEntries::Entry twoLines{"Sales\nAbroad", red};
    CqLegendEntries entries;
    entries.assign({twoLines, twoLines, twoLines, twoLines});
    // Four entries in a height of 100 normally move closer together, which puts the second at 1 +
    // 18 + 8 = 27. Labels with two lines are higher than their cells and would then overlap, so
    // the gap of 13 stays and the second is at 32.
    for (const auto& [option, second] : {std::pair(CqTextOption::SingleLineEllipsis, 27),
                                         {CqTextOption::MultiLine, 32},
                                         {CqTextOption::MultiLineWordWrap, 32}}) {
        CqLegend legend;
        CqTextProperty property = legend.getTextProperty();
        property.textOption = option;
        legend.setTextProperty(property);
        legend.setRect({0, 0, 100, 100});
        legend.setDelegate(&entries);
        legend.layout();
        EXPECT_EQ(cellsOf(legend)[1]->getRect().y, second) << static_cast<int>(option);
    }
}

// Up to 13 pixels stay free above the row, and they are given up first when height is short: 25 -
// 18 leaves 7. Nine entries need a scroll bar, which takes another 10, so at 31 only 3 remain. The
// place never becomes negative.
TEST(Legend, takesTheRoomForItsWordsFromThatAboveThem)
{
    const struct
    {
        int height;
        std::size_t count; ///< two fit
        int top;
    } cases[] = {{100, 2, 13}, {31, 2, 13}, {25, 2, 7}, {18, 2, 0}, {41, 9, 13}, {31, 9, 3}, {20, 9, 0}};
    for (const auto& c : cases) {
        Numbers numbers(c.count);
        CqLegend legend;
        legend.setRect({0, 0, 100, c.height});
        legend.setDelegate(&numbers);
        legend.setArrangement(CqArrangement::Horizontal);
        legend.layout();
        EXPECT_EQ(cellsOf(legend).front()->getRect().y, c.top) << c.count << " in " << c.height;
        // How many entries fit whole depends on the width alone: the third would begin at 95 and
        // end beyond 100.
        EXPECT_EQ(legend.obtainWholeCount(CqArrangement::Horizontal), 2) << c.count << " in " << c.height;
    }
}

TEST(Legend, isAsHighAsItsTallestWords)
{
    CqLegendEntries entries;
    entries.assign(
        {{"8", red}, {"\ufb00", red}}); // the ligature comes from a font with higher lines than Arial
    CqLegend legend;
    legend.setDelegate(&entries);
    legend.setArrangement(CqArrangement::Horizontal);
    // The height is that of the tallest of words and symbol, plus the first two paddings: 18 + 3 +
    // 4 = 25. In the last row the sideways paddings leave only 30 of the 100 pixels, so the
    // entries scroll and the bar adds 10.
    const struct
    {
        CqFont font;
        double symbolLength;
        CqPadding padding;
        int height;
        int overhang; ///< of the ligature
    } cases[] = {
        {{"Arial", 13}, 14, {}, 18, 2},
        {{"Arial", 30}, 14, {}, 42, 4},
        {{"Arial", 13}, 25, {}, 25, 0},
        {{"Arial", 13}, 14, {3, 4, 0, 0}, 25, 2},
        {{"Arial", 13}, 14, {3, 4, 30, 40}, 35, 2}, // with a scroll bar
    };
    for (const auto& c : cases) {
        CqTextProperty property = legend.getTextProperty();
        property.font = c.font;
        legend.setTextProperty(property);
        legend.setSymbolLength(c.symbolLength);
        legend.setPadding(c.padding);
        const int height = legend.obtainLeastRowHeight(100);
        EXPECT_EQ(height, c.height);
        legend.setRect({0, 0, 100, height});
        legend.layout();
        // The first cell moves down by what the ligature needs above its own cell, so all cells
        // stay on one line. A symbol of 25 makes the cells high enough, and nothing stands out.
        // The place doesn't include the padding, as the fifth row shows.
        EXPECT_EQ(cellsOf(legend).front()->getRect().y, c.overhang) << c.height;
    }
    legend.setArrangement(CqArrangement::Vertical);
    legend.layout();
    // In a column, the usual 1 at the start comes on top of the overhang of 2.
    EXPECT_EQ(cellsOf(legend).front()->getRect().y, 1 + 2);
}

TEST(Legend, comesAsNearToAChartAboveItAsItsLineNeeds)
{
    // A line needs 18. The distance of 10 gives way first: with a room of 21 only 3 of it remain.
    // Below 18 the content gets no height at all rather than a cut line, and a negative room is
    // treated the same.
    for (const auto& [room, content] : {std::pair(60, "0 10 100 50"),
                                        {28, "0 10 100 18"},
                                        {21, "0 3 100 18"},
                                        {18, "0 0 100 18"},
                                        {17, "0 0 100 0"},
                                        {-5, "0 0 100 0"}}) {
        CqLegend legend;
        legend.placeBelow({0, 0, 100, room}, 10);
        EXPECT_EQ(show(legend.getContentRect()), content) << room;
    }
}

TEST(Legend, keepsAsManyCellsAsItEverShowed)
{
    Numbers numbers(100000);
    CqLegend legend;
    legend.setRect({0, 0, 100, 300});
    legend.setDelegate(&numbers);
    legend.layout();
    // A copy, since the list itself may change while the view scrolls.
    const std::vector<CqObject*> cells = cellsOf(legend);
    // The offsets lead through the start, the middle and past the end, which is limited to
    // 3099689, and back again.
    for (const long long offset : {13, 100, 1700000, 3099999, 5})
        viewOf(legend).setContentOffsetY(offset);
    // At offset 0 ten cells are in view. At 13 the first still shows at -12 and the eleventh
    // already at 298, and more than that never fit into 300.
    EXPECT_EQ(cellsOf(legend).size(), 11);
    EXPECT_EQ(cellsOf(legend).front(), cells.front());

    // Entries that have come since the labels were measured wait for the next time.
    numbers.count = 2;
    // Asks for a new layout without saying that the data has changed, so the names aren't measured
    // again.
    legend.setRequireToVerifyLayout(true);
    legend.layout();
    EXPECT_EQ(cellsAlong(legend), "0@1 1@32");
    numbers.count = 200000;
    legend.setRequireToVerifyLayout(true);
    legend.layout();
    viewOf(legend).setContentOffsetY(1LL << 40);
    // Of the 200000 entries, only the 100000 that were measured can be reached. The last one ends
    // 1 above the lower edge: 300 - 1 - 18 = 281.
    EXPECT_TRUE(cellsAlong(legend).ends_with("99999@281")) << cellsAlong(legend);

    // A legend without a delegate has no entries, and the cells it has kept must not show.
    legend.setDelegate(nullptr);
    legend.setRequireToVerifyLayout(true);
    legend.layout();
    EXPECT_EQ(cellsAlong(legend), "");
}

TEST(Legend, asksForRoomForItsWidestLabel)
{
    CqLegendEntries entries;
    CqLegend legend;
    EXPECT_EQ(legend.obtainLegendWidth(), 12.0);
    legend.setDelegate(&entries);
    // An empty legend takes 12, and the widest cell adds to that: 27 for "8" makes 39. A very long
    // name adds no more than 200, so the width stops at 212. The height doesn't depend on the
    // length of the names.
    const struct
    {
        std::string label;
        int fontSize;
        double width;
        double height;
    } cases[] = {
        {"8", 13, 39.0, 41.0},
        {"8", 30, 49.0, 65.0},
        {std::string(100, 'W'), 13, 212.0, 41.0},
    };
    for (const auto& c : cases) {
        entries.assign({{"", red}, {c.label, red}});
        legend.setTextProperty([&] {
            CqTextProperty property = legend.getTextProperty();
            property.font.fontSize = c.fontSize;
            return property;
        }());
        // Needed after new entries, or the legend would go on with the measures of the former
        // ones.
        legend.setDataUpdated(true);
        EXPECT_EQ(legend.obtainLegendWidth(), c.width) << c.label;
        EXPECT_EQ(legend.obtainLegendHeight(), c.height) << c.label;
    }
    legend.setPadding({0, 0, 3, 4});
    // The last two paddings lie at the sides and come on top of the limit: 212 + 3 + 4.
    EXPECT_EQ(legend.obtainLegendWidth(), 219.0);
}

TEST(Legend, colorsEachEntryByTheMostSpecificRule)
{
    Numbers numbers(5);
    CqLegend legend;
    legend.setDelegate(&numbers);
    // With no rule at all, the colour is transparent.
    EXPECT_EQ(legend.obtainLegendCellColor(0), CqColor(0, 0, 0, 0.0));
    legend.setColorSeries({red, red, blue});
    legend.setColorSeries(red, 3);
    legend.setContainOthers(true);
    legend.setOthersColor({9, 9, 9});
    // The delegate's green for entry 1 wins over the series, and the last of the five entries
    // takes the colour for the others. Place 5 lies past the end, where the series of three simply
    // repeats: 5 mod 3 is 2, which is blue.
    const CqColor expected[] = {red, green, blue, red, {9, 9, 9}, blue};
    for (std::size_t i = 0; i < std::size(expected); ++i)
        EXPECT_EQ(legend.obtainLegendCellColor(i), expected[i]) << i;
}

TEST(Legend, comesBackFromATextWithItsCells)
{
    Numbers numbers(4);
    CqLegend saved;
    saved.setRect({0, 0, 100, 100});
    saved.setDelegate(&numbers);
    saved.setLabelColor(blue);
    saved.layout();

    // The second legend differs in size and in the number of its entries, so whatever remains of
    // its former state would show below.
    Numbers others(900);
    CqLegend legend;
    legend.setRect({0, 0, 50, 500});
    legend.setDelegate(&others);
    legend.layout();
    CqVirtualScrollView* const view = &viewOf(legend);
    CqJsonObjectFactory factory;
    // The delegate isn't part of the text: the legend keeps its own, with 900 entries.
    EXPECT_TRUE(legend.loadJsonString(saved.obtainJsonString(), &factory));
    // The view is filled anew and not replaced, so pointers to it stay valid.
    EXPECT_EQ(&viewOf(legend), view);
    // These places come from the text alone, before any layout: four entries, moved closer
    // together to fit into 100.
    EXPECT_EQ(cellsAlong(legend), "0@1 1@27 2@53 3@79");
    for (CqObject* cell : cellsOf(legend))
        EXPECT_EQ(dynamic_cast<CqLegendCell&>(*cell).getLegend(), &legend);
    EXPECT_EQ(legend.getLabelColor(), blue);

    legend.layout(); // for 900 entries, which scroll
    EXPECT_EQ(cellsAlong(legend), "0@1 1@32 2@63 3@94");
    // The size came with the text too, so four cells are enough, and none are left over from the
    // height of 500.
    EXPECT_EQ(cellsOf(legend).size(), 4);
}

TEST(Legend, explainsTheEntryUnderThePointer)
{
    // Declared outside the inner block, so the entries outlive the diagram and the window that use
    // them.
    Numbers numbers(1000);
    {
        CqContext context;
        CqView view;
        const ViewWindow host(&view, 200, 200);
        auto* const page = new CqDiagram;
        page->setRect({0, 0, 200, 200});
        context.addDiagram(page);
        auto* const legend = new CqLegend;
        legend->setRect({0, 0, 100, 100});
        legend->setDelegate(&numbers);
        // Without gaps the entries follow one another every 18 pixels, and the pointer at a height
        // of 40 is over one of them.
        legend->setRowSpacing(0);
        legend->setShowHint(true);
        page->addChild(legend);
        context.addControl(&view);
        context.setActiveDiagram(&view, page);
        // Lets the window lay out and show the page before the pointer comes.
        CqDesktop::run();

        CqDesktop::movePointer(10, 40);
        CqDesktop::movePointer(11, 40);
        EXPECT_EQ(cqGlobalHint.getLastShowingControl(), &view);
        CqDesktop::turnWheel(-120); // another entry comes there
        // The pointer hasn't moved, but the entry below it has changed, so the old hint must go.
        // It comes back only with the next move.
        EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr);
        CqDesktop::movePointer(12, 40);
        EXPECT_EQ(cqGlobalHint.getLastShowingControl(), &view);
        // Still on the page but outside the legend, which ends at 100.
        CqDesktop::movePointer(150, 150);
        EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr);
    }
    // Comes after the block, when the view and its window are already gone.
    CqHostWindow::reset();
}

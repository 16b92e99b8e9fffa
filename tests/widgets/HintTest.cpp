/*
 * Checks how a hint picks its side of a spot, measures and places its parts, shortens itself when
 * room is scarce, and takes new content or JSON over old. The flow is the same in most tests: an
 * info goes in, a layout follows, and the resulting rectangles are compared as text. A derived
 * hint opens the protected parts, and the tests of single rows use a measurer with simple numbers
 * instead of real fonts. The view and the spot must be set before the layout, since the room
 * around the spot decides direction, width and the rows that are left out.
 */
#include "foundation/CqReadableColor.h"
#include "render/CqLayoutHelper.h"
#include "render/PixelCanvas.h"
#include "scene/SceneTestTools.h"
#include "widgets/CqHint.h"
#include "widgets/CqHintDetailsRow.h"
#include "widgets/CqHintFrame.h"
#include "widgets/CqLabel.h"
#include "widgets/CqSymbol.h"

#include <gtest/gtest.h>

#include <cmath>

using enum CqPosition;

namespace
{

/// Opens what derived hints may use.
class TestHint : public CqHint
{
public:
    using CqHint::computeDirectionAndShowAtPoint;
    using CqHint::m_dotRows;
    using CqHint::m_footer;
    using CqHint::m_frame;
    using CqHint::m_offset;
    using CqHint::m_rows;
    using CqHint::m_title;
    using CqHint::m_titleSymbol;
    using CqHint::obtainAvailableDirections;

    // The spot starts in the middle of the view, so each side has half of the view to offer.
    explicit TestHint(CqRect view = {0, 0, 1000, 1000})
    {
        setViewRect(view);
        setShowAt({view.width / 2, view.height / 2});
    }
    // The info is taken by value and is gone when this returns, although some tests call layout
    // again later.
    void show(CqHintInfo info)
    {
        setHintInfo(&info);
        layout();
    }
};

/// Each character is 10 wide; the font's size is the height.
class PlainMeasurer : public CqLayoutHelper
{
public:
    using CqLayoutHelper::getTextSize;
    // An empty text measures 0 x 0 here, so a row without texts cannot get its height from them.
    // "abc" in a font of 12 is 30 x 12.
    CqDoubleSize getTextSize(const std::string& text, const CqFont& font, CqTextOption, int, double) override
    {
        return text.empty() ? CqDoubleSize() : CqDoubleSize(10.0 * text.size(), font.fontSize);
    }
    CqDoubleSize getTextSize(const std::string& text, const CqFont& font, CqTextOption option,
                             int lineMargin) override
    {
        return getTextSize(text, font, option, lineMargin, 0.0);
    }
};

CqTextProperty textOfHeight(int height)
{
    CqTextProperty property;
    property.font.fontSize = height;
    return property;
}

// Skippable rows are those that the hint may replace by dots when it is too high. The flag is set
// on the very row that addRow has put into the info.
CqHintInfo rowsOf(int count, bool isSkippable = false)
{
    CqHintInfo info;
    for (int i = 0; i < count; ++i)
        info.addRow("Category " + std::to_string(i), "1,234").isSkippable = isSkippable;
    return info;
}

/// Where the parts are, and the size of all; "..." stands behind a text that is cut. Of
/// the rows, the last one tells enough.
std::string placesOf(const TestHint& hint)
{
    std::string places;
    const auto add = [&](const char* name, CqObject* part) {
        if (!part->getVisible())
            return;
        const auto* const label = dynamic_cast<CqLabel*>(part);
        // Only labels can be cut, which shows in their text option; for a symbol or a row the cast
        // gives null and no dots are added.
        const bool isCut = label && label->getTextProperty().textOption == CqTextOption::SingleLineEllipsis;
        places += name + show(part->getRect()) + (isCut ? "...; " : "; ");
    };
    add("S ", hint.m_titleSymbol);
    add("T ", hint.m_title);
    if (!hint.m_rows.empty())
        add("R ", hint.m_rows.back());
    for (CqSymbol* dots : hint.m_dotRows)
        add("D ", dots);
    add("F ", hint.m_footer);
    return places + show(CqSize(hint.m_frame->getRect().width, hint.m_frame->getRect().height));
}

} // namespace

// 41 x 21, with a tail of 10 x 5.
TEST(HintFrame, hasItsTailOnTheSideThatItFaces)
{
    // The middle of the frame is 20, 10. With the tail at the top, 20, 1 lies in the tail, while
    // 2, 1 lies beside it in the strip of 5 that the body leaves free.
    const struct
    {
        CqPosition position;
        CqPoint tip, besideTip;
    } cases[] = {{Top, {20, 1}, {2, 1}},
                 {Bottom, {20, 19}, {2, 19}},
                 {Left, {1, 10}, {1, 2}},
                 {Right, {39, 10}, {39, 2}}};
    for (const auto& c : cases)
        for (const bool isRound : {false, true}) {
            CqHintFrame frame;
            frame.setRect({0, 0, 41, 21});
            frame.setTailPosition(c.position);
            frame.setShowTail(true);
            frame.setRoundCorner(isRound);
            PixelCanvas canvas;
            frame.paint(canvas.config(), frame.getRect());
            EXPECT_NE(canvas.at(c.tip.x, c.tip.y), ".") << show(c.tip) << isRound;
            EXPECT_EQ(canvas.at(c.besideTip.x, c.besideTip.y), ".") << show(c.besideTip) << isRound;
            EXPECT_NE(canvas.at(20, 10), ".");
            EXPECT_EQ(canvas.at(42, 10), ".");
        }
    CqHintFrame plain; // Center has no tail, and leaves no room for one
    plain.setRect({0, 0, 41, 21});
    plain.setTailPosition(Center);
    plain.setShowTail(true);
    PixelCanvas canvas;
    plain.paint(canvas.config(), plain.getRect());
    // Without a tail the body fills the whole rectangle, so even the corners have the colour of
    // the middle.
    for (const CqPoint corner : {CqPoint(0, 0), CqPoint(40, 0), CqPoint(40, 20), CqPoint(0, 20)})
        EXPECT_EQ(canvas.at(corner.x, corner.y), canvas.at(20, 10));
}

TEST(HintDetailsRow, isOneLineHighWithoutTexts)
{
    PlainMeasurer measurer;
    CqHintDetailsRow row;
    row.updateCategoryLabel("", textOfHeight(19));
    row.updateValueLabel("", textOfHeight(12));
    row.updateLabelSize(&measurer);
    // Two empty texts give the row a fixed height of 0; a custom height of -1 lifts that, and the
    // taller font counts: 19, with 3 above and 3 below.
    EXPECT_EQ(row.obtainRowHeight(), 0); // fixed
    row.setCustomHeight(-1);
    EXPECT_EQ(row.obtainRowHeight(), 19 + 6);
}

TEST(HintDetailsRow, centresTheShorterText)
{
    // In the first case the taller text of 19 starts at 3, and the one of 12 at 3 + 7 / 2 = 6. The
    // symbol takes 13 and a gap of 6 from the category's 60, which leaves 41 from x = 19. The
    // value follows 8 behind the category, at 68; a category of width 0 has no gap either, and the
    // value starts at 0.
    const struct
    {
        int categoryHeight, valueHeight, categoryWidth;
        bool hasSymbol;
        const char* places;
    } cases[] = {
        {12, 19, 60, true, "0 6 13 13; 19 6 41 12; 68 3 30 19"},
        {19, 12, 60, false, "0 3 60 19; 68 6 30 12"},
        {12, 12, 0, false, "0 3 0 12; 0 3 30 12"},
    };
    for (const auto& c : cases) {
        CqHintDetailsRow row;
        PlainMeasurer measurer;
        row.updateCategoryLabel("abc", textOfHeight(c.categoryHeight));
        row.updateValueLabel("123", textOfHeight(c.valueHeight));
        row.updateSymbol({}, {}, CqSymbolStyle::Circle, c.hasSymbol, false);
        row.updateLabelSize(&measurer);
        row.setCategoryWidth(c.categoryWidth);
        row.setValueWidth(30);
        row.layout();
        std::string places = c.hasSymbol ? show(row.getSymbol()->getRect()) + "; " : "";
        places += show(row.getCategoryLabel()->getRect()) + "; " + show(row.getValueLabel()->getRect());
        EXPECT_EQ(places, c.places);
    }
}

// A bubble of 100 x 40 with a tail of 5, 2 away from the spot, in a view of 400 x 300.
TEST(Hint, standsOnTheFirstSideWhereItFits)
{
    const struct
    {
        CqPosition preferred;
        CqPoint spot;
        // The room is checked with the scaled size: at 1.5 the bubble and its tail are 45 * 1.5 =
        // 67.5 high, and with the offset of 2 they need 69.5. That fits above a spot at y = 70,
        // but not at y = 60.
        double scalingFactor;
        int width;
        CqPosition direction;
        // The unscaled place, tail included. Above 200, 150 it is 40 + 5 high, and y = 150 - 2 -
        // 45 = 103. Below a spot the pointer's height of 20 is added to the offset, and to the
        // right of it the pointer's width of 12: 100 + 2 + 12 = 114.
        const char* rect;
        // The corner when the bubble is drawn at its scaled size: 100 wide at 1.5 around x = 200
        // starts at 200 - 75 = 125.
        const char* scaledCorner;
    } cases[] = {
        {Top, {200, 150}, 1.0, 100, Top, "150 103 100 45", "150 103"},
        {Top, {200, 10}, 1.0, 100, Bottom, "150 32 100 45", "150 32"},
        {Left, {200, 150}, 1.0, 100, Left, "93 130 105 40", "93 130"},
        {Left, {100, 150}, 1.0, 100, Right, "114 130 105 40", "114 130"},
        {Top, {10, 150}, 1.0, 100, Right, "24 130 105 40", "24 130"},
        // Nowhere: as much as possible is seen, and of equals the first one. It moves into the view,
        // and shows its left end when it is wider.
        {Top, {200, 150}, 1.0, 500, Top, "0 103 500 45", "0 103"},
        {Top, {200, 30}, 1.0, 500, Bottom, "0 52 500 45", "0 52"},
        {Right, {390, 290}, 1.0, 200, Left, "183 260 205 40", "183 260"},
        {Top, {300, 40}, 2.0, 150, Left, "143 20 155 40", "0 0"},
        // Beside the pointer, pushed back into the view.
        {BottomRight, {100, 100}, 1.0, 100, BottomRight, "112 122 100 45", "112 122"},
        {BottomRight, {390, 100}, 1.0, 100, BottomRight, "300 122 100 45", "295 122"},
        {BottomRight, {100, 290}, 1.0, 100, TopRight, "112 243 100 45", "112 243"},
        {TopRight, {100, 30}, 1.0, 100, BottomRight, "112 52 100 45", "112 52"},
        // What counts is the size on the screen, but the plain offset.
        {Top, {200, 60}, 1.5, 100, Bottom, "150 82 100 45", "125 83"},
        {Top, {200, 70}, 1.5, 100, Top, "150 23 100 45", "125 0"},
        {Center, {200, 150}, 1.0, 100, Center, "0 0 100 40", "0 0"},
    };
    for (const auto& c : cases) {
        TestHint hint({0, 0, 400, 300});
        hint.setScalingFactor(c.scalingFactor);
        hint.m_offset = 2;
        CqRect rect(0, 0, c.width, 40);
        int contentX = 7;
        CqPosition direction = c.preferred;
        CqPoint point;
        // The height goes before the width. Both come back with the tail added on its side, and
        // contentX, direction and point are results too; direction goes in as the preferred one.
        hint.computeDirectionAndShowAtPoint(5, hint.obtainAvailableDirections(c.preferred), c.spot, 20, 12,
                                            rect.height, rect.width, contentX, direction, point);
        const std::string name = CqEnum::toString(c.preferred) + " of " + show(c.spot);
        EXPECT_EQ(CqEnum::toString(direction), CqEnum::toString(c.direction)) << name;
        EXPECT_EQ(show(CqRect(point.x, point.y, rect.width, rect.height)), c.rect) << name;
        EXPECT_EQ(show(hint.getScaledShowAt()), c.scaledCorner) << name;
        // Only a hint to the right of its spot has the tail at its left end, which moves the
        // content by the tail's 5.
        EXPECT_EQ(contentX, direction == Right ? 12 : 7) << name;
    }
}

TEST(Hint, placesWhatItsInfoHolds)
{
    const struct
    {
        int viewWidth;
        double scalingFactor;
        CqPosition direction;
        // With the hint's own fonts each W is 11 wide and a line is 14 high, so 5 of them take 55
        // x 14 and 71 take 781.
        int titleLength;
        bool hasSymbol;
        // One plain and three skippable rows with a footer are 114 high, which fits into 125, half
        // of the view. A title of 14 and its spacing of 5 make it 133, and dots take the place of
        // the three.
        int rowCount, skippableCount;
        int footerLength;
        const char* places;
    } cases[] = {
        {240, 1, Top, 0, false, 0, 0, 0, "20 25"},
        {240, 1, Top, 0, true, 0, 0, 0, "S 7 7 13 13; 27 31"},
        {240, 1, Top, 5, false, 0, 0, 0, "T 7 6 55 14; 69 31"},
        {240, 1, Left, 5, true, 0, 0, 5, "S 7 7 13 13; T 26 6 56 14; F 7 25 75 14; 94 45"},
        {240, 1, Top, 5, true, 2, 0, 5, "S 7 7 13 13; T 26 6 80 14; R 7 45 99 20; F 7 65 99 14; 113 93"},
        {240, 1, Top, 0, false, 1, 3, 5, "R 7 66 99 20; F 7 86 99 14; 113 114"},
        {240, 1, Top, 5, false, 1, 3, 5,
         "T 7 6 99 14; D 7 48 99 20; F 7 71 99 14; 113 99"}, // higher than half of the view
        {240, 1, Top, 15, true, 1, 0, 15,
         "S 7 7 13 13; T 26 6 122 28; R 7 39 99 20; F 7 59 141 14...; 155 87"},
        {240, 1, Top, 200, false, 1, 0, 0,
         "T 7 6 221 154; R 7 165 99 20; 235 196"}, // too high unless it is as wide as the view
        {380, 1, Top, 19, false, 0, 0, 0, "T 7 6 209 14; 223 31"},
        {380, 1, Left, 19, false, 0, 0, 0, "T 7 6 209 14; 223 31"}, // the name is all that it has
        {380, 1, Top, 40, false, 0, 0, 0, "T 7 6 361 28; 375 45"},
        {380, 1, Top, 1000, false, 0, 0, 0, "T 7 6 361 14...; 375 31"}, // higher than the view
        {500, 2, Top, 19, false, 0, 0, 0, "T 7 6 209 14; 223 31"},
        {1000, 1, Top, 71, false, 1, 0, 0, "T 7 6 781 14; R 7 25 99 20; 795 56"}, // just fits
        {1000, 1, Top, 72, false, 1, 0, 0, "T 7 6 781 28; R 7 39 99 20; 795 70"},
    };
    for (const auto& c : cases) {
        TestHint hint({0, 0, c.viewWidth, 250});
        hint.setScalingFactor(c.scalingFactor);
        CqHintInfo info = rowsOf(c.rowCount);
        // The skippable rows come after the plain ones, so the dots stand directly behind the last
        // plain row.
        for (const CqHintRowInfo& row : rowsOf(c.skippableCount, true).rowInfos)
            info.addRow(row);
        info.defaultDirection = c.direction;
        info.title = std::string(c.titleLength, 'W');
        info.titleSpacing = 5;
        info.showTitleSymbol = c.hasSymbol;
        info.footer = std::string(c.footerLength, 'W');
        hint.show(info);
        EXPECT_EQ(placesOf(hint), c.places);
    }
}

TEST(Hint, looksAsItsInfoSays)
{
    CqHintInfo info;
    info.backgroundColor = {0, 255, 0};
    info.borderColor = {255, 0, 0};
    TestHint hint;
    hint.show(info);
    // A small rectangle puts the edge and the middle at known pixels, whatever size the layout
    // gave the hint.
    hint.setRect({0, 0, 20, 25});
    PixelCanvas canvas;
    hint.m_frame->paint(canvas.config(), {});
    EXPECT_EQ(canvas.at(0, 0), "."); // round
    EXPECT_EQ(canvas.at(0, 10), "ff0000");
    EXPECT_EQ(canvas.at(10, 10), "00ff00");
}

TEST(Hint, canBeReadWhereOnlyItsBackgroundWasChosen)
{
    for (const bool isOfChart : {true, false})
        for (const CqColor background :
             {CqColor(0, 0, 0), CqColor(32, 34, 40), CqColor(60, 60, 60), CqColor(240, 240, 200)}) {
            CqHintInfo info(isOfChart);
            info.title = "North";
            info.footer = "2024";
            info.backgroundColor = background;
            info.addRow("Sales", "67");
            // This colour is one step of blue away from the background 60, 60, 60 and could hardly
            // be read there. It must still stay as it is, because it was set explicitly.
            info.addRow("Profit", "-5").valueProperty.color = {60, 60, 61}; // the host's own choice
            TestHint hint;
            hint.show(info);
            // Only the first row is checked for contrast, since its colours were left to the hint.
            for (CqLabel* label : {hint.m_title, hint.m_footer, hint.m_rows[0]->getCategoryLabel(),
                                   hint.m_rows[0]->getValueLabel()})
                EXPECT_GE(cqContrast(label->obtainPaintedColor(), background), 3.5) << label->getText();
            EXPECT_EQ(hint.m_rows[1]->getValueLabel()->obtainPaintedColor(), CqColor(60, 60, 61));
        }
}

// The tail points at the spot and so sits opposite to the hint's direction. The content keeps 7 at
// the sides and 6 above and below, with 5 more on the side of the tail: 12 at the left for Right,
// 11 at the top for Bottom.
TEST(Hint, keepsItsContentClearOfTheTail)
{
    const struct
    {
        CqPosition direction, tail;
        CqPoint content;
    } cases[] = {
        {Top, Bottom, {7, 6}}, {Bottom, Top, {7, 11}}, {Left, Right, {7, 6}}, {Right, Left, {12, 6}}};
    for (const auto& c : cases) {
        TestHint hint;
        CqHintInfo info = rowsOf(2);
        info.defaultDirection = c.direction;
        hint.show(info);
        EXPECT_EQ(hint.m_frame->getTailPosition(), c.tail);
        const CqRect row = hint.m_rows[0]->getRect();
        EXPECT_EQ(show(CqPoint(row.x, row.y)), show(c.content));
        const CqRect last = hint.m_rows[1]->getRect(), all = hint.getRect();
        EXPECT_EQ(all.width - last.x - last.width, c.direction == Left ? 12 : 7);
        EXPECT_EQ(all.height - last.y - last.height, c.direction == Top ? 11 : 6);
    }
}

TEST(Hint, leavesOutRowsWhenItIsTooHigh)
{
    TestHint hint({0, 0, 1000, 300});
    // With the last one this makes 13 rows, of which the ten in the middle may go. All of them
    // would need far more than the 150 above the spot.
    CqHintInfo info = rowsOf(2);
    for (const CqHintRowInfo& row : rowsOf(10, true).rowInfos)
        info.addRow(row);
    info.addRow("Last", "1");
    hint.show(info);

    ASSERT_EQ(hint.m_dotRows.size(), 1u);
    const int rowHeight = hint.m_rows[0]->obtainRowHeight();
    // The dots stand 3 below the second row, and with the 3 below them they take 26 in all, which
    // is where the last row begins.
    EXPECT_EQ(hint.m_dotRows[0]->getRect().y, 6 + 2 * rowHeight + 3);
    EXPECT_FALSE(hint.m_rows[2]->getVisible());
    EXPECT_EQ(hint.m_rows[12]->getRect().y, 6 + 2 * rowHeight + 26);
    // The margins above and below make 12, three rows are left, the dots take 26 and the tail 5.
    EXPECT_EQ(hint.getRect().height, 12 + 3 * rowHeight + 26 + 5);

    // The next content finds the rows as new ones.
    CqHintDetailsRow* const third = hint.m_rows[2];
    CqHintInfo next = rowsOf(3);
    next.highlightedRow = 1;
    hint.show(next);
    ASSERT_EQ(hint.m_rows.size(), 3u);
    EXPECT_EQ(hint.m_rows[2], third);
    EXPECT_TRUE(third->getVisible());
    EXPECT_FALSE(hint.m_dotRows[0]->getVisible());
    EXPECT_TRUE(hint.m_rows[1]->getCategoryLabel()->getTextProperty().font.isBold);
    EXPECT_FALSE(third->getCategoryLabel()->getTextProperty().font.isBold);
    hint.show(info);
    // The symbol for the dots was hidden and is used again; a second one would mean that they pile
    // up with each change of content.
    EXPECT_EQ(hint.m_dotRows.size(), 1u);
}

TEST(Hint, cutsTextsThatAreTooWideUntilTheNextLayout)
{
    TestHint hint({0, 0, 300, 1000});
    CqHintInfo info;
    info.addRow("A category with a name that goes on and on", "1,234,567,890");
    hint.show(info);
    // The spot is in the middle of a view of 300. The content's 181 are what is left of the hint's
    // 195 after 7 at each side.
    EXPECT_EQ(hint.getRect().width, 200 - 5);
    EXPECT_EQ(hint.m_rows[0]->getRect().width, 200 - 5 - 14);
    // When the two texts do not fit, the category gives way and the value keeps its full width.
    EXPECT_EQ(hint.m_rows[0]->getValueWidth(), std::ceil(hint.m_rows[0]->getValueLabelSize().width));
    CqLabel& category = *hint.m_rows[0]->getCategoryLabel();
    EXPECT_EQ(category.getTextProperty().textOption, CqTextOption::SingleLineEllipsis);

    hint.setViewRect({0, 0, 1000, 1000});
    hint.setShowAt({500, 500});
    hint.layout();
    EXPECT_GT(hint.getRect().width, 200);
    // Cutting changes the label's text option only for one layout, so with enough room the option
    // from the info is back.
    EXPECT_EQ(category.getTextProperty().textOption, info.rowInfos[0].categoryProperty.textOption);

    // In a small view it grows for the sake of a value.
    for (const auto& [view, categoryWidth] : {std::pair(190, 80), {180, 74}}) {
        hint.setViewRect({0, 0, view, 1000});
        hint.setShowAt({view / 2, 500});
        hint.layout();
        EXPECT_EQ(hint.m_rows[0]->getCategoryWidth(), categoryWidth);
        EXPECT_EQ(hint.m_rows[0]->getValueWidth(), std::ceil(hint.m_rows[0]->getValueLabelSize().width));
        EXPECT_LE(hint.getRect().width, view);
    }

    // One that is cut all the same takes no more than half of the view.
    info.addRow("Remarks", std::string(300, 'x'));
    hint.setViewRect({0, 0, 300, 1000});
    hint.setShowAt({150, 500});
    hint.show(info);
    EXPECT_EQ(hint.getRect().width, 300 - 5);
    // The content is 300 - 5 - 14 = 281 wide, and half of it, rounded down, is 140.
    EXPECT_EQ(hint.m_rows[0]->getCategoryWidth(), (300 - 5 - 14) / 2);
}

TEST(Hint, showsATitleInAsManyLinesAsItsViewAsksFor)
{
    CqHintInfo info = rowsOf(1);
    info.title = std::string(150, 'W');
    TestHint hint;
    hint.setHintInfo(&info);
    // The content is set once and only the view changes. Coming back to 2000 at the end shows that
    // the line breaks of the narrow views are not kept.
    for (const auto& [view, lines] : {std::pair(2000, 1), {900, 3}, {400, 7}, {2000, 1}}) {
        hint.setViewRect({0, 0, view, 1000});
        hint.setShowAt({view / 2, 500});
        hint.layout();
        EXPECT_EQ(hint.m_title->getRect().height, lines * 14) << view;
        // The rows move down with the title: three lines put the first one at 6 + 42 plus the
        // spacing.
        EXPECT_EQ(hint.m_rows[0]->getRect().y, 6 + lines * 14 + info.titleSpacing) << view;
    }
}

// A row that only keeps others apart must not remember the texts that it had before.
TEST(Hint, isAsLargeAsItsContentWhateverItShowedBefore)
{
    CqHintInfo wide;
    wide.addRow("A", "A value that makes the hint wide");
    CqHintInfo narrow;
    // The spacer comes first and so takes the place of the row that held the long value; if that
    // text were still measured, the used hint would stay wide.
    narrow.addRow(4);
    narrow.addRow("A", "1");
    TestHint used, fresh;
    used.show(wide);
    used.show(narrow);
    fresh.show(narrow);
    EXPECT_EQ(show(used.getRect()), show(fresh.getRect()));
}

TEST(Hint, takesItsRowsFromATextAndOwnsThemOnce)
{
    TestHint source({0, 0, 1000, 300});
    CqHintInfo info = rowsOf(2);
    for (const CqHintRowInfo& row : rowsOf(10, true).rowInfos)
        info.addRow(row);
    info.title = "Title";
    source.show(info);
    // The text holds 12 rows, 10 of them skippable, with a symbol for the dots because the view is
    // only 300 high.
    const std::string text = source.obtainJsonString();

    // With other numbers of rows, and ids that mean other objects.
    for (const int count : {0, 3, 20}) {
        // The targets have no rows, fewer rows and more rows than the 12 in the text, so loading
        // has to add some as well as remove some.
        TestHint target({0, 0, 1000, 300});
        target.show(rowsOf(count));
        const CqRect rect = target.getRect();
        // Writing the footer before the whole hint gives the target's objects their ids in another
        // order than in the source.
        target.m_footer->obtainJsonString();
        target.obtainJsonString();
        CqLabel* const title = target.m_title;
        CqJsonObjectFactory factory;
        EXPECT_TRUE(target.loadJsonString(text, &factory));
        // Equal counts show that no former row is left among the children and that no loaded one
        // was added twice.
        EXPECT_EQ(target.getChildrenCount(), source.getChildrenCount());
        ASSERT_EQ(target.m_rows.size(), 12u);
        EXPECT_EQ(target.m_rows[1]->getCategoryLabel()->getText(), "Category 1");
        EXPECT_EQ(target.m_dotRows.size(), 1u);
        // The title is filled in place, so pointers to it stay valid after loading.
        EXPECT_EQ(target.m_title, title);
        EXPECT_EQ(title->getText(), "Title");
        // Sizes measured for the loaded texts must not survive: the same content has to give the
        // same rectangle as before loading.
        target.show(rowsOf(count)); // has to measure them again
        EXPECT_EQ(show(target.getRect()), show(rect));
    }
}

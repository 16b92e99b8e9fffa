/*
 * Checks what a table is drawn from: cell backgrounds, the places of header cells and data bars,
 * and the JSON text that panels are written to. Nothing is painted; the tests set properties and
 * ask for the computed colour or position. Round trips compare the text of a reloaded panel with
 * the original one, and a getter or count guards against values that both texts lack.
 */
#include "charts/table/CqTableColumnHeaderPanel.h"
#include "charts/table/CqTablePainter.h"
#include "charts/table/CqTablePanel.h"

#include <gtest/gtest.h>

using Region = CqTablePanelType;
using RowType = CqTableColumnHeaderInfoType;

// Lets gtest print the channels when a comparison fails. It is looked up in the namespace of
// CqColor, so it must stay outside the unnamed namespace below.
void PrintTo(const CqColor& color, std::ostream* stream)
{
    *stream << color.R << ',' << color.G << ',' << color.B << ',' << color.A;
}

namespace
{

CqColor backgroundOf(Region region, CqColor base, bool isHovered, bool isShaded = false)
{
    CqTablePanel panel;
    panel.setPanelType(region);
    panel.addColumnBackgroundColor(0, base);
    panel.setPaintAsAlternateRowColor(isShaded);
    panel.setMouseOver(isHovered, 1);
    return panel.obtainBackground(0, 1);
}

CqTableColumnHeaderInfo headerCell(RowType type, std::uint64_t level)
{
    CqTableColumnHeaderInfo info;
    info.infoType = type;
    info.levelFromBelow = level;
    return info;
}

} // namespace

TEST(TablePanel, coloursCells)
{
    EXPECT_EQ(backgroundOf(Region::Background, {}, false, true), CqColor(20, 20, 20, 0.0));
    // Shading adds 20 to a channel up to 128 and takes 10 from one above: 128, 129 and 255 become
    // 148, 119 and 245.
    EXPECT_EQ(backgroundOf(Region::Left, {128, 129, 255}, false, true), CqColor(148, 119, 245));
    // Hovering replaces the colour by a dark or a light blue. This base and the next differ by one
    // in red and lie on either side of the limit. The bottom region keeps its own colour.
    EXPECT_EQ(backgroundOf(Region::Left, {128, 128, 128}, true), CqColor(0, 105, 191));
    EXPECT_EQ(backgroundOf(Region::Right, {129, 128, 128}, true), CqColor(205, 232, 255));
    EXPECT_EQ(backgroundOf(Region::Bottom, {1, 2, 3}, true), CqColor(1, 2, 3));

    CqTablePanel content;
    content.setPanelType(Region::Content);
    content.setRowSubTotalBackgroundColor({1, 1, 1});
    content.setColumnSubTotalBackgroundColor({2, 2, 2});
    content.addIsSubTotal(0, true);
    content.addIsGroupRow(5, 0, RowType::SubTotal);
    // Column 0, marked by addIsSubTotal, takes the colour for row subtotals, and row 5, a subtotal
    // row, takes the one for column subtotals. Where they cross, as here, the former wins.
    EXPECT_EQ(content.obtainBackground(0, 5), CqColor(1, 1, 1));
    EXPECT_EQ(content.obtainBackground(1, 5), CqColor(2, 2, 2));
}

TEST(TablePanel, knowsWhetherRowsStandInGroups)
{
    CqTablePanel panel;
    EXPECT_FALSE(panel.hasGroupRow());
    // A row that names itself stands in no group. Row 1 naming row 0 is what makes the difference
    // below.
    panel.addIsGroupRow(0, 0, RowType::Normal);
    panel.addIsGroupRow(1, 1, RowType::Normal);
    EXPECT_FALSE(panel.hasGroupRow());
    panel.addIsGroupRow(1, 0, RowType::Normal);
    EXPECT_TRUE(panel.hasGroupRow());
}

TEST(TablePanel, comesBackFromItsText)
{
    CqTablePanel panel;
    panel.initCell(3, 4, 5, 6);
    panel.setPanelType(Region::Content);
    panel.setShowTopEdge(true);
    panel.setShowRightEdge(true);
    panel.setShowHorizontialGridLine(true);
    panel.setPaintAsAlternateRowColor(true);
    panel.setGroupBorderColor({9, 9, 9});
    panel.setRowSubTotalBackgroundColor({8, 8, 8});
    panel.getRowSubtotalTextProperty().font.isBold = true;
    panel.setLeftHeader("Region");
    panel.addValueHeader("Sales");
    panel.addHintSubtopInfo(3, "Q1");
    panel.addValueInfo(3, 5, "1,000", 1000.0, true);
    panel.addValueInfo(4, 6, "", cqTableNoNumber, false);
    panel.addColumnBackgroundColor(3, {1, 2, 3});
    panel.addColumnDataType(3, CqChartDataType::Number);
    panel.addColumnDatabarInfo(3, true, false, -5.0, 7.0, {4, 5, 6}, {7, 8, 9}, {1, 1, 1});
    panel.addIsGroupRow(6, 2, RowType::SubTotal);
    panel.addGridLineXPosition(-20, true);
    panel.addGridLineYPosition(30, false);
    CqTablePanel other;
    const std::string text = panel.obtainJsonString();
    EXPECT_FALSE(other.loadJsonString(text, nullptr)) << "the node's own colour has no key";
    EXPECT_EQ(other.obtainJsonString(), text);
    EXPECT_EQ(other.obtainTableData(3, 5).displayString, "1,000");

    // Lists that don't fit together change nothing.
    other.loadJsonString(R"({"m_tableDataXIndex":[3],"m_tableDataYIndex":[5],"m_tableData":["x"],
                             "m_tableDataNum":[],"m_showHint":[true]})",
                         nullptr);
    EXPECT_EQ(other.obtainTableData(3, 5).displayString, "1,000");
    // Grid lines don't occur in this text, and loading it leaves none, unlike the cell, which
    // stays.
    EXPECT_EQ(other.getGridLineXPositionCount(), 0);
}

TEST(TableColumnHeaderPanel, placesItsCellsFromTheBottom)
{
    const struct
    {
        RowType type;
        std::uint64_t level;
        bool hasValueHeader;
        int top, height;
    } cases[] = {
        {RowType::Normal, 2, true, 0, 20},    {RowType::Normal, 0, true, 40, 20},
        {RowType::SubTotal, 0, true, 0, 40},  {RowType::SubTotal, 1, true, 20, 20},
        {RowType::SubTotal, 0, false, 0, 60},
    };
    for (const auto& c : cases) {
        CqTableColumnHeaderPanel panel;
        panel.init(3, 0, 0, c.hasValueHeader);
        // Three levels of 20 pixels. A normal cell counts from the bottom: level 2 begins at 60 -
        // 3 * 20 = 0. A subtotal's level counts from the top, and its cell reaches down to the
        // value header or, without one, to the bottom: level 1 covers 20 to 40.
        const auto span = panel.obtainSpan(headerCell(c.type, c.level), 60);
        EXPECT_EQ(span.top, c.top) << c.level;
        EXPECT_EQ(span.height, c.height) << c.level;
    }
    CqTableColumnHeaderPanel panel;
    panel.init(3, 0, 0, true);
    // 62 / 3 is cut to 20, and the 2 pixels left over stay at the top.
    EXPECT_EQ(panel.obtainSpan(headerCell(RowType::Normal, 2), 62).top, 2);
    panel.addTableColumnInfo(
        {"2021", RowType::SubTotal, 1, 7, CqChartDataType::Date, -5, 90, {1, 2, 3}, true, true});
    panel.addTableColumnInfo(headerCell(RowType::ValueHeader, 0));
    CqTableColumnHeaderPanel other;
    other.loadJsonString(panel.obtainJsonString(), nullptr);
    EXPECT_EQ(other.obtainJsonString(), panel.obtainJsonString());
    EXPECT_EQ(other.getTableColumnInfo().size(), 2);
}

TEST(TableBarArea, standsBesideItsZeroLine)
{
    // A column from 10 to 114 has 100 pixels for its bars.
    const struct
    {
        double first, last, value;
        double zero, start, width;
    } cases[] = {
        {0, 100, 25, 12, 12, 25},
        {0, 100, -5, 12, 12, 0},
        {-50, 150, 100, 37, 37, 50},
        {-50, 150, -20, 37, 27, 10},
        {100, 0, 25, 112, 87, 25},
        {-100, 0, -30, 112, 82, 30},
        {150, -50, 100, 87, 37, 50},
        {5, 5, 5, 62, 62, 0},
        {-1.7e308, 1.7e308, 1.7e308, 62, 62, 50},
        {cqTableNoNumber, cqTableNoNumber, 1, 62, 62, 0},
    };
    for (const auto& c : cases) {
        const CqTableColumnDataBarInfo info{true, false, c.first, c.last, {}, {}, {}};
        // Bars have the pixels from 12 to 112. For -50 to 150 the zero line is at 12 + 50 / 200 *
        // 100 = 37; the value 100 is 50 wide, and -20 runs from 27 to the line. If first exceeds
        // last, the axis is mirrored. Without a usable range the line lies in the middle, at 62.
        // The difference of -1.7e308 and 1.7e308 overflows a double and must not spoil the result.
        const CqTableBarArea area(info, 10, 114);
        EXPECT_EQ(area.zero, c.zero) << c.first;
        const auto [start, width] = area.barOf(info, c.value);
        EXPECT_DOUBLE_EQ(width, c.width) << c.first;
        // The start of a bar without width doesn't matter, so the expected one is put in its
        // place.
        EXPECT_DOUBLE_EQ(width > 0.0 ? start : c.start, c.start) << c.first;
    }
}

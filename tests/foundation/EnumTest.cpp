/*
 * Checks that enum values turn into names and back without loss, and that comma-separated text is
 * cut into the right pieces. A table pairs a walk over each enum's values with the names it should
 * yield in order, so a renamed, moved, added or removed value shows up as a different list. The
 * other tests cover names that the conversion refuses and the edge cases of splitting.
 */
#include "foundation/CqEnums.h"

#include <gtest/gtest.h>

namespace
{

/// The names that values 0, 1, 2, ... convert to, up to the first without one.
/// Each must convert back to its value.
template<class E>
std::string walkNames()
{
    // The walk ends at the first value without a name, so a gap in the numbering cuts the list
    // short even if later values have names.
    std::string names;
    for (int i = 0;; ++i) {
        const std::string name = CqEnum::toString(static_cast<E>(i));
        if (name.empty())
            return names;
        // The counter never reaches -1, so a conversion that reports success without writing the
        // value still fails the comparison below.
        E value = static_cast<E>(-1);
        EXPECT_TRUE(CqEnum::fromString(name, value)) << name;
        EXPECT_EQ(static_cast<int>(value), i) << name;
        names += (i ? " " : "") + name;
    }
}

} // namespace

// The place in a list is the number: "Client Center Custom" stands for 0, 1 and 2. Appending a
// name leaves the others alone, while inserting one shifts the numbers of those behind it.
TEST(CqEnum, storedNamesKeepTheirValues)
{
    // Texts of all hosts hold these names, and hosts pass these numbers.
    const struct
    {
        // The instantiations of the walk share one signature whatever their enum is, which lets a
        // single table hold them all.
        std::string (*walk)();
        const char* names;
    } cases[] = {
        {walkNames<CqAlign>, "Client Center Custom"},
        {walkNames<CqArrangement>, "Horizontal Vertical"},
        {walkNames<CqAxisChartLabelDisplayOption>, "ValueOnly PercentageOnly ValueAndPercentage"},
        {walkNames<CqAxisChartLineStyle>, "None Dot Dash"},
        {walkNames<CqAxisChartType>, "Unknown Bar Line SecondaryLine Area SecondaryArea Scatter"},
        {walkNames<CqAxisChartValueOption>,
         "All LineEnds MinOnly MaxOnly MinMax PositiveOnly NegativeOnly TurningPoint"},
        {walkNames<CqAxisTickLabelIntervalMode>, "Auto All Custom"},
        {walkNames<CqAxisTickLabelRotationType>, "Auto Horizontal Vertical Degrees45"},
        {walkNames<CqChartDataDensity>, "Loose Medium Compact"},
        {walkNames<CqChartDataFormatDateTimeMode>, "Preset Custom"},
        {walkNames<CqChartDataFormatDecimalSeparator>, "Dot Comma"},
        {walkNames<CqChartDataFormatNegative>, "Dash RoundBrackets"},
        {walkNames<CqChartDataFormatThousandsSeparator>, "None Comma Dot Space"},
        {walkNames<CqChartDataStyle>, "Discrete Continuous"},
        {walkNames<CqChartDataType>, "String Number Date Time DateTime"},
        {walkNames<CqChartSliderType>, "Val Min Max Range"},
        {walkNames<CqControlChartStyle>, "Default List Range Combo"},
        {walkNames<CqGaugeChartLabelDisplay>, "None Actual Comparison Both"},
        {walkNames<CqGaugeChartPartitionStyle>, "EvenlyDistributed Custom"},
        {walkNames<CqHintPosition>, "AboveValue Top"},
        {walkNames<CqHintRowType>, "Default Details"},
        {walkNames<CqKpiChartMainDisplay>, "Actual Comparison Both"},
        {walkNames<CqLineOrientation>, "Horizontal Vertical"},
        {walkNames<CqPaperOrientation>, "Portrait Landscape"},
        {walkNames<CqPieChartSliceStyle>, "Default NumOfSliceDisplay GroupValueLessThan"},
        {walkNames<CqPosition>, "Top Bottom Left Right Center TopRight BottomRight"},
        {walkNames<CqRectEdge>, "MinXEdge MinYEdge MaxXEdge MaxYEdge"},
        {walkNames<CqSymbolStyle>,
         "Rectangle Circle Line LineLeft LineRight Area AreaLeft AreaRight ThreeVerticalDots"},
        {walkNames<CqTableColumnHeaderInfoType>, "Normal ValueHeader SubTotal SubTotalValueHeader"},
        {walkNames<CqTableDatabarStyle>, "None LeftToRight RightToLeft"},
        {walkNames<CqTablePanelType>,
         "Background LeftTop Top RightTop Left Content Right LeftBottom Bottom RightBottom"},
        {walkNames<CqTextAlign>, "Left Center Right"},
        {walkNames<CqTextOption>,
         "SingleLine SingleLineWordWrap SingleLineEllipsis MultiLine MultiLineWordWrap"},
        {walkNames<CqTornadoChartStackStyle>, "StackedBar Difference"},
        {walkNames<CqTreeMapChartTileStyle>, "Default GroupValueLessThan"},
        {walkNames<CqTrendChartDiffDisplay>, "Value Percentage"},
        {walkNames<CqUniquenessChartMode>, "Unique Diverse"},
        {walkNames<CqWaterfallChartGroupValueSortOrder>, "None IncreaseToDecrease DecreaseToIncrease"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.walk(), c.names);
}

TEST(CqEnum, unknownNamesLeaveTheValue)
{
    // In turn: no text, wrong case, a space before, a space after, and a name that CqPosition has
    // but CqTextAlign does not. Names are thus matched exactly, without trimming.
    for (const char* name : {"", "left", " Left", "Left ", "Top"}) {
        // Right has the value 2, so a failed conversion that resets its output to 0 would be
        // noticed.
        CqTextAlign align = CqTextAlign::Right;
        EXPECT_FALSE(CqEnum::fromString(name, align)) << '"' << name << '"';
        EXPECT_EQ(align, CqTextAlign::Right);
    }
}

TEST(CqEnum, splitStringTrimsPiecesAndIgnoresALastComma)
{
    using Pieces = std::vector<std::string>;
    const struct
    {
        const char* text;
        // Trimming takes tabs and line ends too, but keeps inner spaces, as in "B C". A comma with
        // nothing behind it adds no piece, whereas a comma followed by a space adds an empty one.
        Pieces pieces;
    } cases[] = {
        {"", {}},
        {"A", {"A"}},
        {"A,\tB C\r\n, D", {"A", "B C", "D"}},
        {"A, B,", {"A", "B"}},
        {"A, B, ", {"A", "B", ""}},
        {",A", {"", "A"}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(CqEnum::splitString(c.text), c.pieces) << '"' << c.text << '"';
}

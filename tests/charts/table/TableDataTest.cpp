/*
 * Follows table data from a provider into the data user and back out through its getters. A test
 * fills the lists of a ScriptedProvider, passes it to DataUser::prepare and compares the table as
 * one text from read(). Record numbers tie the parts together: headers are built record by record,
 * and the mappings name the record whose value a cell shows. Without row and column metrics the
 * value matrix is the table itself; otherwise header trees lay it out as a pivot.
 */
#include "charts/table/CqTableChartDataUser.h"

#include <gtest/gtest.h>

#include <limits>

namespace
{

/// Hands out what a test has put into it.
class ScriptedProvider : public CqTableChartDataProvider
{
public:
    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return rowMetrics.size(); }
    CqTableMetricInfo obtainRowMetric(CqChartDataUser*, std::uint64_t index) override
    {
        return rowMetrics[index];
    }
    // Walks down from the root once per record, one value per level, so that records with equal
    // beginnings share their outer nodes. The last argument asks for a subtotal beside the node:
    // {"Asia", "India"} gets one beside Asia but none beside India, since the innermost level has
    // nothing to add up.
    void obtainRowHeaderData(CqChartDataUser*, CqTableChartData* root) override
    {
        for (std::uint64_t record = 0; record < rows.size(); ++record) {
            CqTableChartData* node = root;
            for (std::size_t i = 0; i < rows[record].size(); ++i)
                node = node->rowHeaderSearchAndAddChild(static_cast<long long>(i), rows[record][i], 0.0,
                                                        record, false, false, i + 1 < rows[record].size());
        }
    }
    std::uint64_t obtainColumnMetricCount(CqChartDataUser*) override { return columnMetrics.size(); }
    CqTableMetricInfo obtainColumnMetric(CqChartDataUser*, std::uint64_t index) override
    {
        return columnMetrics[index];
    }
    void obtainColumnHeaderData(CqChartDataUser*, CqTableChartData* root) override
    {
        for (std::uint64_t record = 0; record < columns.size(); ++record) {
            CqTableChartData* node = root;
            for (std::size_t i = 0; i < columns[record].size(); ++i)
                node =
                    node->columnHeaderSearchAndAddChild(static_cast<long long>(i), columns[record][i], 0.0,
                                                        record, false, false, columns[record].size(), 0, i);
        }
    }
    std::uint64_t obtainValueMetricCount(CqChartDataUser*) override { return valueMetrics.size(); }
    CqTableMetricInfo obtainValueMetric(CqChartDataUser*, std::uint64_t index) override
    {
        return valueMetrics[index];
    }
    // Rows, then columns. The first record's length stands for that of the others, so the lists in
    // values must be equally long: obtainValueDatas reads them for the size given here.
    std::pair<std::uint64_t, std::uint64_t> obtainValueDataSize(CqChartDataUser*) override
    {
        return {values.size(), values.empty() ? 0 : values[0].size()};
    }
    void obtainValueDatas(CqChartDataUser*, std::vector<std::vector<CqTableChartData*>>& datas) override
    {
        for (std::size_t row = 0; row < datas.size(); ++row)
            for (std::size_t column = 0; column < datas[row].size(); ++column) {
                CqTableChartData& cell = *datas[row][column];
                cell.setValueStr(values[row][column]);
                // Emptiness is kept apart from the number. An empty text gets 0.0 as well, so a
                // getter that went by valueNum alone would report 0 for a cell without a value.
                cell.isEmpty = cell.valueStr.empty();
                cell.valueNum = 0.0;
            }
    }
    // The outer index is the column, the inner one the row, both counted with the subtotals. An
    // entry holds the record, the column in values and a ready total for cells without a record.
    void obtainCellMappings(CqChartDataUser*, std::vector<std::vector<CqTableCellMapping>>& list) override
    {
        list = mappings;
    }
    void obtainRowTotals(CqChartDataUser*, std::vector<std::vector<double>>&) override {}
    void obtainColumnTotals(CqChartDataUser*, std::vector<double>&) override {}
    void obtainTotalOfTotals(CqChartDataUser*, std::vector<double>&) override {}

    using Lists = std::vector<std::vector<std::string>>;
    std::vector<CqTableMetricInfo> rowMetrics, columnMetrics, valueMetrics;
    Lists rows, columns, values; ///< by record; by matrix row
    std::vector<std::vector<CqTableCellMapping>> mappings;
};

class DataUser : public CqTableChartDataUser
{
public:
    DataUser() : CqTableChartDataUser(nullptr) {}
    void customReloadData() override {}
    std::string obtainFormattedDataForColorSeries(std::string text, bool isNullOrBlank) override
    {
        return isNullOrBlank ? "blank" : text;
    }
    // Resets before it loads, since a test may prepare the same user again. It takes the general
    // provider type, so that one which isn't for tables can be passed too.
    void prepare(CqChartDataProvider& provider)
    {
        resetData();
        customPrepareData(&provider);
    }
    void showSubTotals(bool show) { m_showRowSubTotal = m_showColumnSubTotal = show; }
    using CqTableChartDataUser::obtainHeaderSpan;

    /// The raw texts, cells between bars.
    std::string read()
    {
        std::string text;
        // Level 0 is the innermost, so counting down prints the outermost dimension first.
        // Comparing before the decrement lets the unsigned counter stop at 0.
        for (std::uint64_t level = obtainColumnLevelCount(); level-- > 0; text += "|\n")
            for (std::uint64_t column = 0; column < getColumnsCount(); ++column)
                text += '|' + obtainColumnHeaderValueStr(column, level);
        for (std::uint64_t row = 0; row < getRowCount(); ++row, text += "|\n") {
            text += obtainRowHeaderValueStr(row);
            for (std::uint64_t column = 0; column < getColumnsCount(); ++column)
                text += '|' + obtainValueDataValueStr(column, row, -1, false);
        }
        return text;
    }
};

CqTableMetricInfo metric(const std::string& name, CqChartDataType type = CqChartDataType::String)
{
    // Name, display name and id differ, so that an expected text tells which of the three a getter
    // has used.
    return {name, name + "!", "id " + name, type, CqChartAggregateType::None, 9.0, 5.0};
}

} // namespace

TEST(TableData, ofAListAreTheMatrixItself)
{
    ScriptedProvider provider;
    provider.valueMetrics = {metric("a"), metric("n", CqChartDataType::Number)};
    provider.values = {{"x", "1"}, {"", ""}, {"z", "3"}};
    DataUser user;
    user.prepare(provider);
    EXPECT_FALSE(user.isPrivotTable());
    EXPECT_EQ(user.read(), "|a!|n!|\n|x|1|\n|||\n|z|3|\n");
    EXPECT_EQ(user.obtainValueDataValueNum(1, 0, -1, false), 0.0);
    EXPECT_EQ(user.obtainValueDataValueNum(1, 1, -1, false), cqTableNoNumber) << "it is empty";
    EXPECT_EQ(user.obtainColumnUUID(1, 0), "\"id n\"");
    EXPECT_EQ(user.obtainValueMetricMinValue(0), 0.0);
    EXPECT_EQ(user.obtainColorSeriesIndex(1), 1);
}

TEST(TableData, ofAPivotTakeTheirCellsFromTheMappings)
{
    ScriptedProvider provider;
    provider.rowMetrics = {metric("region"), metric("country")};
    provider.columnMetrics = {metric("year"), metric("quarter"), metric("month")};
    provider.valueMetrics = {metric("sum", CqChartDataType::Number), metric("who")};
    // Records 0 and 1 share one column path and meet under 2021 Q1 May. Record 2 has an empty
    // quarter, which must still form a group, and empty values, which must not look like missing
    // ones.
    provider.rows = {{"Asia", "India"}, {"Asia", "Japan"}, {"Europe", "France"}};
    provider.columns = {{"2021", "Q1", "May"}, {"2021", "Q1", "May"}, {"2022", "", "June"}};
    provider.values = {{"10", "Ann"}, {"20", "Bob"}, {"", ""}};
    // Columns: 2021 Q1 May, its two subtotals, then those of 2022; twice, for two values.
    // Rows: Asia, India, Japan, Total, Europe, France, Total.
    provider.mappings.assign(12, std::vector<CqTableCellMapping>(7));
    // A leaf of the column tree takes two table columns: column = 2 * leaf + value. June 2022 is
    // leaf 3, hence 6 + value. France is row 5, as Asia, its two countries, its Total and Europe
    // come first.
    for (std::uint64_t value : {0, 1}) {
        provider.mappings[value][1] = {0, value, 0.0};
        provider.mappings[value][2] = {1, value, 0.0};
        provider.mappings[6 + value][5] = {2, value, 0.0};
    }
    // Subtotal cells have no record and show the entry's own value: 10 + 20 for Asia becomes
    // "30.00". NaN and default entries leave a subtotal cell blank, whereas a default entry in an
    // ordinary row and column shows "0.00" or, for the text metric, "(N/A)".
    provider.mappings[0][3].value = 30.0;
    provider.mappings[2][1].value = 10.0;
    provider.mappings[4][6].value = std::numeric_limits<double>::quiet_NaN();
    DataUser user;
    EXPECT_EQ(user._obtainColumnCount(), 0);
    user.prepare(provider);
    // Counts with the hidden subtotals, 6 leaves * 2 values, which is the size the mappings need.
    // read() goes by what is visible, here 4 columns and 5 rows.
    EXPECT_EQ(user._obtainColumnCount(), 12);
    EXPECT_EQ(user._obtainRowCount(), 7);
    EXPECT_EQ(user._obtainValueDataType(std::int64_t(0)), CqChartDataType::Number);
    EXPECT_EQ(user.read(),
              "|2021|2021|2022|2022|\n"
              "|Q1|Q1|||\n"
              "|May|May|June|June|\n"
              "|sum|who|sum|who|\n"
              "Asia|||||\n"
              "India|10|Ann|0.00|(N/A)|\n"
              "Japan|20|Bob|0.00|(N/A)|\n"
              "Europe|||||\n"
              "France|0.00|(N/A)|||\n")
        << "an empty value is told from one without a record";
    EXPECT_EQ(user.obtainRowGroupHeaderIndex(4), 3);
    EXPECT_EQ(user.obtainColumnUUID(2, 0), R"("2022".""."June"."sum")");

    user.showSubTotals(true);
    EXPECT_EQ(user.read(),
              "|2021|2021|2021|2021|2021|2021|2022|2022|2022|2022|2022|2022|\n"
              "|Q1|Q1|Q1|Q1|Subtotal|Subtotal|||||Subtotal|Subtotal|\n"
              "|May|May|Subtotal|Subtotal|Subtotal|Subtotal|June|June|Subtotal|Subtotal|Subtotal|"
              "Subtotal|\n"
              "|sum|who|sum|who|sum|who|sum|who|sum|who|sum|who|\n"
              "Asia|||||||||||||\n"
              "India|10|Ann|10.00||||0.00|(N/A)|||||\n"
              "Japan|20|Bob|||||0.00|(N/A)|||||\n"
              "Total|30.00||||||||||||\n"
              "Europe|||||||||||||\n"
              "France|0.00|(N/A)|||||||||||\n"
              "Total|||||||||||||\n");
    EXPECT_EQ(user.obtainRowGroupHeaderIndex(5), 4);
    EXPECT_EQ(user.obtainColumnUUID(4, 1), R"("2021"."Total"."sum")") << "an outer group's path is shorter";
    using Span = std::pair<std::uint64_t, std::uint64_t>;
    // Levels from below are metric, month, quarter and year. Column 3 is May's subtotal for "who":
    // its year covers columns 0 to 5, both ends included, and its quarter 0 to 3. Column 5 belongs
    // at the quarter level to the subtotal of 2021, columns 4 to 5.
    EXPECT_EQ(user.obtainHeaderSpan(3, 3), Span(0, 5));
    EXPECT_EQ(user.obtainHeaderSpan(3, 2), Span(0, 3));
    EXPECT_EQ(user.obtainHeaderSpan(5, 2), Span(4, 5));
    EXPECT_EQ(user.obtainColorSeriesIndex(6), 1);
    std::string text;
    EXPECT_TRUE(user.obtainFormattedDataWithSortedIndexPath({1}, text));
    EXPECT_EQ(text, "2022");
    EXPECT_FALSE(user.obtainFormattedDataWithSortedIndexPath({2}, text));
}

/// Allocated anew each time, they would come to lie all over the memory.
// Official tables have men, women and the total.
TEST(TableData, tellAValueThatIsNamedTotalFromTheSubtotalBesideIt)
{
    ScriptedProvider provider;
    provider.columnMetrics = {metric("year"), metric("sex"), metric("age")};
    provider.valueMetrics = {metric("count", CqChartDataType::Number)};
    provider.values = {{"1"}, {"2"}, {"3"}, {"4"}};
    // The leaves are Men old, its subtotal, Total old, Total Total, the subtotal of the sex
    // "Total" and that of the year. The real ones, 0, 2 and 3, get records below; the others keep
    // noRow and show 9.0.
    provider.columns = {{"Total", "Men", "old"}, {"Total", "Total", "old"}, {"Total", "Total", "Total"}};
    provider.mappings.assign(6, {{CqTableCellMapping::noRow, 0, 9.0}});
    provider.mappings[0] = {{0, 0, 0.0}};
    provider.mappings[2] = {{1, 0, 0.0}};
    provider.mappings[3] = {{2, 0, 0.0}};
    DataUser user;
    user.prepare(provider);
    EXPECT_EQ(user.read(),
              "|Total|Total|Total|\n"
              "|Men|Total|Total|\n"
              "|old|old|Total|\n"
              "|1|2|3|\n");
    user.showSubTotals(true);
    EXPECT_EQ(user.read(),
              "|Total|Total|Total|Total|Total|Total|\n"
              "|Men|Men|Total|Total|Total|Subtotal|\n"
              "|old|Subtotal|old|Total|Subtotal|Subtotal|\n"
              "|1|9.00|2|3|9.00|9.00|\n");
    // The sex "Total" spans columns 2 to 4, its own subtotal included. The year's subtotal in
    // column 5 must not be merged with it.
    EXPECT_EQ(user.obtainHeaderSpan(3, 1), std::pair(std::uint64_t(2), std::uint64_t(4)));
    EXPECT_EQ(user.obtainHeaderSpan(5, 1), std::pair(std::uint64_t(5), std::uint64_t(5)));
}

TEST(TableData, liveInTheCellsOfTheFormerLoad)
{
    // Notes the addresses of its cells, then leaves the first one dirty and the last one deleted,
    // so that the next load has something to clean and something to replace.
    class KeepingProvider : public ScriptedProvider
    {
    public:
        void obtainValueDatas(CqChartDataUser* user,
                              std::vector<std::vector<CqTableChartData*>>& datas) override
        {
            cells.clear();
            for (const auto& row : datas)
                for (CqTableChartData* cell : row) {
                    // A cell taken over from the former load must look like a new one, which
                    // starts with one database index, not with none.
                    EXPECT_TRUE(cell->valueStr.empty() && cell->valueNum == cqTableNoNumber && !cell->isNull
                                && cell->childDatas.empty() && cell->databaseIndex.size() == 1);
                    cells.push_back(cell);
                }
            ScriptedProvider::obtainValueDatas(user, datas);
            datas[0][0]->isNull = true;
            datas[0][0]->addDatabaseIndex(7);
            datas[0][0]->childAddValueHeader({{"a", "b", CqChartDataType::String, {}}});
            // The pointer in the matrix becomes null along with the deletion, so that the user can
            // see the gap and doesn't free the cell again. The base class has to fill the cells
            // before, as it dereferences this one too.
            delete std::exchange(datas.back().back(), nullptr);
        }
        std::vector<CqTableChartData*> cells;
    } provider;
    provider.valueMetrics = {metric("a"), metric("b")};
    DataUser user;
    std::vector<CqTableChartData*> before;
    for (const std::size_t rowCount : {3, 3, 4, 2}) {
        provider.values.assign(rowCount, {"1", "2"});
        user.prepare(provider);
        // Leaves out the last compared cell. After a load of equal or smaller size it is the one
        // that was deleted, and its successor may lie elsewhere.
        for (std::size_t i = 0; i + 1 < std::min(before.size(), provider.cells.size()); ++i)
            EXPECT_EQ(provider.cells[i], before[i]) << i;
        before = provider.cells;
        EXPECT_EQ(user.read().substr(0, 11), "|a!|b!|\n|1|");
    }
}

TEST(TableData, thatDontFitAreMissing)
{
    ScriptedProvider provider;
    provider.rowMetrics = {metric("region")};
    provider.columnMetrics = {metric("year")};
    provider.valueMetrics = {metric("sum", CqChartDataType::Number)};
    provider.rows = {{"Asia"}};
    provider.columns = {{"2021"}, {"2022"}};
    provider.values = {{"1"}};
    // Record 7 and value column 7 lie outside the 1 by 1 matrix, and the second table column has
    // no entry. Both cells must fall back to 0.00 instead of reading beyond the lists.
    provider.mappings = {{{7, 7, 0.0}}};
    DataUser user;
    user.prepare(provider);
    EXPECT_EQ(user.read(), "|2021|2022|\nAsia|0.00|0.00|\n");
    EXPECT_EQ(user.obtainRowTotal(0, 3), cqTableNoNumber);
    EXPECT_EQ(user.obtainColumnUUID(9, 9), "");

    provider.values.clear();
    user.prepare(provider);
    EXPECT_EQ(user.getColumnsCount(), 0);

    // Has no calls for headers or values, so the user must notice the type and stay empty, even
    // after earlier loads from a table provider.
    class OtherProvider : public CqChartDataProvider
    {
        void beforePrepareData(CqChartDataUser*) override {}
        void afterPrepareData(CqChartDataUser*) override {}
        std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    } other;
    user.prepare(other);
    EXPECT_FALSE(user.hasValueData());
}

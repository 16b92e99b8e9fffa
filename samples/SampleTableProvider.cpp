/*
 * Answers a table's questions from records grouped by the row and column dimensions together. A
 * position in m_records serves as the database index throughout: the header questions build their
 * trees with it and keep, for each row and column, the positions it covers. Cell mappings and
 * totals are sums over these member lists, so the headers have to be asked for first. Without rows
 * and columns the table is a plain list, whose texts are served as values ahead of the figures.
 */
#include "SampleTableProvider.h"

#include "foundation/CqText.h"

#include <algorithm>
#include <numeric>

namespace
{

/// What a plain list shows of each record, before its figures.
const std::vector<SalesColumn> listedColumns{SalesColumn::Order, SalesColumn::Region, SalesColumn::Country,
                                             SalesColumn::Product, SalesColumn::Day};

} // namespace

SampleTableProvider::SampleTableProvider(const std::vector<SalesColumn>& rows,
                                         const std::vector<SalesColumn>& columns,
                                         const std::vector<SalesMeasure>& values, std::size_t recordCount)
{
    showTable(rows, columns, values, salesRecords(recordCount));
}

// Rows and columns become one list of dimensions, with m_rowDimensions as the border. For rows
// {Region} and columns {Product, Year}, dimension 0 is a row and 1 and 2 are columns.
void SampleTableProvider::showTable(const std::vector<SalesColumn>& rows,
                                    const std::vector<SalesColumn>& columns,
                                    const std::vector<SalesMeasure>& values,
                                    const std::vector<SalesRecord>& records)
{
    std::vector<SalesColumn> dimensions = rows;
    dimensions.insert(dimensions.end(), columns.begin(), columns.end());
    // Has to be asked before the listed columns are filled in, after which dimensions is no longer
    // empty.
    m_isList = dimensions.empty();
    if (m_isList)
        dimensions = listedColumns;
    // Stays 0 for a list, whose columns are value metrics and not row headers.
    m_rowDimensions = rows.size();
    // Done before dimensions is moved into show(), which prepares the labels and types from the
    // same records.
    m_records = groupSales(records, dimensions);
    show(std::move(dimensions), values, records);
}

SampleTableProvider::Members SampleTableProvider::allRecords() const
{
    Members all(m_records.size());
    std::iota(all.begin(), all.end(), 0);
    return all;
}

// Members must be positions in m_records, and value an index into values(). No members sum up to
// 0.
double SampleTableProvider::sum(const Members& members, std::size_t value) const
{
    double sum = 0.0;
    for (const std::uint64_t member : members)
        sum += m_records[member].total(values()[value]);
    return sum;
}

// Dimensions

CqTableMetricInfo SampleTableProvider::dimension(std::size_t index)
{
    const std::string label = obtainDimensionLabel(nullptr, index);
    return {label,
            label,
            "field " + label,
            obtainDimensionDataType(nullptr, index),
            obtainDimensionAggregateType(nullptr, index),
            0.0,
            0.0};
}

// Rows only, while dimensions() also holds the columns, or the listed ones.
std::size_t SampleTableProvider::obtainDimensionCount(CqChartDataUser*)
{
    return m_rowDimensions;
}

CqTableMetricInfo SampleTableProvider::obtainRowMetric(CqChartDataUser*, std::uint64_t index)
{
    return dimension(index);
}

// A list needs its own answer: dimensions() holds the five listed columns then, and the difference
// would be 5.
std::uint64_t SampleTableProvider::obtainColumnMetricCount(CqChartDataUser*)
{
    return m_isList ? 0 : dimensions().size() - m_rowDimensions;
}

// Columns follow the rows: after two row dimensions, index 0 is dimension 2.
CqTableMetricInfo SampleTableProvider::obtainColumnMetric(CqChartDataUser*, std::uint64_t index)
{
    return dimension(m_rowDimensions + index);
}

void SampleTableProvider::obtainRowHeaderData(CqChartDataUser*, CqTableChartData* root)
{
    for (std::uint64_t record = 0; record < m_records.size(); ++record) {
        // Each record starts at the root and goes down one level for each row dimension, with the
        // returned child as the next parent.
        CqTableChartData* node = root;
        for (std::size_t i = 0; i < m_rowDimensions; ++i) {
            const SalesValue& value = m_records[record].values[i];
            // The innermost level has nothing below it to sum up. With Region and Country, only
            // Region gets a subtotal.
            const bool hasSubTotal = i + 1 < m_rowDimensions;
            node = node->rowHeaderSearchAndAddChild(static_cast<long long>(i), value.text, value.number,
                                                    record, false, false, hasSubTotal);
        }
    }
    m_rowMembers = root->getRowDatabaseIndex(1);
    // Without row dimensions nothing was added to the tree, so a single row stands for all
    // records.
    if (m_rowDimensions == 0)
        m_rowMembers = {allRecords()};
}

void SampleTableProvider::obtainColumnHeaderData(CqChartDataUser* user, CqTableChartData* root)
{
    const std::size_t count = obtainColumnMetricCount(user);
    for (std::uint64_t record = 0; record < m_records.size(); ++record) {
        CqTableChartData* node = root;
        for (std::size_t i = 0; i < count; ++i) {
            // The record's values start with the rows, hence the offset, while the levels of the
            // column tree count from 0.
            const SalesValue& value = m_records[record].values[m_rowDimensions + i];
            node = node->columnHeaderSearchAndAddChild(static_cast<long long>(i), value.text, value.number,
                                                       record, false, false, count, 0, i);
        }
    }
    m_columnMembers = root->getColumnDatabaseIndex();
    // Keeps at least one column. Without records it has no members, and its total is 0.
    if (count == 0 || m_records.empty())
        m_columnMembers = {allRecords()};
}

// Values

std::uint64_t SampleTableProvider::obtainValueMetricCount(CqChartDataUser*)
{
    return values().size() + listedCount();
}

CqTableMetricInfo SampleTableProvider::obtainValueMetric(CqChartDataUser* user, std::uint64_t index)
{
    if (index < listedCount())
        return dimension(index);
    // From here on the index counts measures only, as values() and the labels expect.
    index -= listedCount();
    const std::string label = obtainValueLabel(user, index);
    CqTableMetricInfo info{
        label, label, "field " + label, CqChartDataType::Number, CqChartAggregateType::Number5, 0.0, 0.0};
    // The range starts at 0 and so includes it: sums of 40 and 70 give 0 to 70.
    for (const SalesGroup& record : m_records) {
        const double value = record.total(values()[index]);
        info.maxValue = std::max(info.maxValue, value);
        info.minValue = std::min(info.minValue, value);
    }
    return info;
}

std::pair<std::uint64_t, std::uint64_t> SampleTableProvider::obtainValueDataSize(CqChartDataUser* user)
{
    return {m_records.size(), obtainValueMetricCount(user)};
}

void SampleTableProvider::obtainValueDatas(CqChartDataUser*,
                                           std::vector<std::vector<CqTableChartData*>>& datas)
{
    // datas has to have the shape told by obtainValueDataSize(): no more rows than records, and a
    // cell for each metric, listed texts first.
    for (std::size_t row = 0; row < datas.size(); ++row) {
        auto cell = datas[row].begin();
        for (std::size_t i = 0; i < listedCount(); ++i) {
            (*cell)->setValueStr(m_records[row].values[i].text);
            (*cell++)->valueNum = m_records[row].values[i].number;
        }
        for (const SalesMeasure measure : values()) {
            const double value = m_records[row].total(measure);
            (*cell)->setValueStr(cqDoubleToString(value, 2));
            (*cell++)->valueNum = value;
        }
    }
}

/// A record stands in one column, and in the subtotals of its groups.
void SampleTableProvider::obtainCellMappings(CqChartDataUser*,
                                             std::vector<std::vector<CqTableCellMapping>>& mappings)
{
    const std::size_t valueCount = values().size();
    if (m_isList)
        return;
    // Turns m_columnMembers round, from the records of a column to the columns of a record, so
    // that the loops below needn't search.
    std::vector<Members> columnsOf(m_records.size());
    for (std::uint64_t column = 0; column < m_columnMembers.size(); ++column)
        for (const std::uint64_t record : m_columnMembers[column])
            columnsOf[record].push_back(column);
    // The values of a column stand side by side: with two values, value 1 of column 3 is at 3 * 2
    // + 1 = 7. The inner index is the row.
    mappings.assign(m_columnMembers.size() * valueCount,
                    std::vector<CqTableCellMapping>(m_rowMembers.size()));
    for (std::size_t row = 0; row < m_rowMembers.size(); ++row)
        for (const std::uint64_t record : m_rowMembers[row])
            for (const std::uint64_t column : columnsOf[record])
                for (std::size_t value = 0; value < valueCount; ++value) {
                    const double number = m_records[record].total(values()[value]);
                    CqTableCellMapping& cell = mappings[column * valueCount + value][row];
                    // cqTableNoNumber marks a cell without a sum so far and counts as 0. Records
                    // of 10 and 5 in one subtotal make it 10, then 15.
                    const double before = cell.value == cqTableNoNumber ? 0.0 : cell.value;
                    // The sum grows, but the record index is that of the last one added.
                    cell = {record, value, before + number};
                }
}

// Totals

void SampleTableProvider::obtainRowTotals(CqChartDataUser*, std::vector<std::vector<double>>& totals)
{
    // Appends a list for each value, with one sum for each row in the order of m_rowMembers.
    for (std::size_t value = 0; value < values().size(); ++value) {
        auto& rows = totals.emplace_back();
        for (const Members& members : m_rowMembers)
            rows.push_back(sum(members, value));
    }
}

void SampleTableProvider::obtainColumnTotals(CqChartDataUser*, std::vector<double>& totals)
{
    totals.assign(listedCount(), cqTableNoNumber); // texts have no sum
    // Goes column by column with the values inside, the same order as the outer index of the cell
    // mappings.
    for (const Members& members : m_columnMembers)
        for (std::size_t value = 0; value < values().size(); ++value)
            totals.push_back(sum(members, value));
}

void SampleTableProvider::obtainTotalOfTotals(CqChartDataUser*, std::vector<double>& totals)
{
    // Sums the records themselves: adding up rows would count those in subtotals more than once.
    for (std::size_t value = 0; value < values().size(); ++value)
        totals.push_back(sum(allRecords(), value));
}

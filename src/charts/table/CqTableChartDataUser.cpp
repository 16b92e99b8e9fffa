/*
 * Takes a table's headers and values from its provider and lays them out as flat lists of rows,
 * columns and column groups. resetData empties the lists and sets the former cells aside;
 * customPrepareData appends to those lists, so it needs that call first. It has the provider grow
 * two header trees that last only as long as the call, then fill a matrix of cells, and derives
 * the lists from the trees. The matrix holds raw pointers that this class owns.
 */
#include "charts/table/CqTableChartDataUser.h"

#include "chart/CqDataCount.h"
#include "foundation/CqDecimals.h"

#include <cmath>

namespace
{

/// The rows stay, empty: they keep their places in the memory.
std::vector<std::unique_ptr<CqTableChartData>> takeCells(std::vector<std::vector<CqTableChartData*>>& rows)
{
    // The result owns the cells, so a caller that ignores it deletes them, as the destructor does.
    // Null entries do no harm.
    std::vector<std::unique_ptr<CqTableChartData>> cells;
    for (auto& row : rows) {
        for (CqTableChartData* cell : row)
            cells.emplace_back(cell);
        row.clear();
    }
    return cells;
}

} // namespace

CqTableChartDataUser::CqTableChartDataUser(CqChart* chart)
    : CqChartDataUser(chart), m_rowSubtotalLabel("Subtotal"), m_columnSubtotalLabel(m_rowSubtotalLabel)
{
}

CqTableChartDataUser::~CqTableChartDataUser()
{
    takeCells(m_valueDatas);
    takeCells(m_formerDatas);
}

// Preparing

void CqTableChartDataUser::resetData()
{
    ++m_preparation;
    m_rowMetrics.clear();
    m_columnMetrics.clear();
    m_valueMetrics.clear();
    m_valueMetricIndexes.clear();
    m_columnInfos.clear();
    m_columnCount = 0;
    m_subtotalColumnIndexes.clear();
    m_nonSubtotalColumnIndexes.clear();
    m_columnGroups.clear();
    m_rowInfos.clear();
    m_subtotalRowIndexes.clear();
    m_nonSubtotalRowIndexes.clear();
    // Cells still set aside from an earlier load are deleted first; otherwise the next line would
    // overwrite the only pointers to them.
    takeCells(m_formerDatas);
    m_formerDatas = std::exchange(m_valueDatas, {});
    m_cellMappings.clear();
    m_totalOfTotals.clear();
    m_columnTotals.clear();
    m_rowTotals.clear();
    m_headerSpans.clear();
}

void CqTableChartDataUser::customPrepareData(CqChartDataProvider* provider)
{
    // Pointers handed out by _obtainSubTotalCacheFromPool end here.
    m_subTotalCachePool.clear();
    auto* const tableProvider = dynamic_cast<CqTableChartDataProvider*>(provider);
    if (!tableProvider) {
        // Without a table provider makeCells won't run, so nothing would reuse these cells.
        takeCells(m_formerDatas);
        return;
    }
    CqTableChartData rowRoot;
    CqTableChartData columnRoot;
    readMetrics(*tableProvider, rowRoot, columnRoot);
    readValues(*tableProvider);
    if (m_valueMetrics.empty() || m_valueDatas.empty())
        return;
    buildRows(rowRoot);
    buildColumns(columnRoot);
    buildColumnGroups(columnRoot);
}

/// The host relies on this order.
void CqTableChartDataUser::readMetrics(CqTableChartDataProvider& provider, CqTableChartData& rowRoot,
                                       CqTableChartData& columnRoot)
{
    const std::uint64_t columnCount = cqDataCount(provider.obtainColumnMetricCount(this));
    for (std::uint64_t i = 0; i < columnCount; ++i)
        m_columnMetrics.push_back(provider.obtainColumnMetric(this, i));
    provider.obtainColumnHeaderData(this, &columnRoot);
    const std::uint64_t rowCount = cqDataCount(provider.obtainDimensionCount(this));
    for (std::uint64_t i = 0; i < rowCount; ++i)
        m_rowMetrics.push_back(provider.obtainRowMetric(this, i));
    provider.obtainRowHeaderData(this, &rowRoot);
    const std::uint64_t valueCount = cqDataCount(provider.obtainValueMetricCount(this));
    for (std::uint64_t i = 0; i < valueCount; ++i) {
        m_valueMetrics.push_back(provider.obtainValueMetric(this, i));
        // When two values have the same chartFieldUUID, the first keeps its index, since
        // try_emplace doesn't replace an entry.
        m_valueMetricIndexes.try_emplace(m_valueMetrics.back().chartFieldUUID, i);
    }
}

void CqTableChartDataUser::readValues(CqTableChartDataProvider& provider)
{
    const auto [rows, columns] = provider.obtainValueDataSize(this);
    makeCells(cqDataCount(rows), cqDataCount(columns));
    provider.obtainValueDatas(this, m_valueDatas);
    provider.obtainCellMappings(this, m_cellMappings);
    provider.obtainRowTotals(this, m_rowTotals);
    provider.obtainColumnTotals(this, m_columnTotals);
    provider.obtainTotalOfTotals(this, m_totalOfTotals);
}

/// In the place of those of the former load: cells that are allocated anew each time come to lie all over the
/// memory.
void CqTableChartDataUser::makeCells(std::uint64_t rowCount, std::uint64_t columnCount)
{
    const CqTableChartData fresh;
    std::vector<std::unique_ptr<CqTableChartData>> cells = takeCells(m_formerDatas);
    auto next = cells.begin();
    // With 12 former cells and 20 wanted, 12 are reset to the state of `fresh` and 8 are
    // allocated. Former cells that are left over are deleted with `cells` at the end.
    const auto nextCell = [&] {
        // The host may have set some to null.
        CqTableChartData* const cell = next == cells.end() ? nullptr : next++->release();
        if (!cell)
            return new CqTableChartData;
        *cell = fresh;
        return cell;
    };
    m_valueDatas = std::exchange(m_formerDatas, {});
    m_valueDatas.resize(rowCount);
    for (auto& row : m_valueDatas) {
        row.reserve(columnCount);
        for (std::uint64_t i = 0; i < columnCount; ++i)
            row.push_back(nextCell());
    }
}

void CqTableChartDataUser::buildRows(CqTableChartData& root)
{
    if (m_rowMetrics.empty())
        return;
    const std::vector<CqTableChartData*> nodes = root.getRowHeader_ALL(1);
    m_rowInfos.reserve(nodes.size());
    std::vector<std::uint64_t> headers; // of the groups around a row, the outermost first
    for (CqTableChartData* node : nodes) {
        const std::uint64_t row = m_rowInfos.size();
        // Groups of the same or a deeper dimension end at this row. For metricIndex 0, 1, 1, 0 in
        // rows 0 to 3, the headers are rows 0, 0, 0 and 3: a row with no group around it names
        // itself.
        while (!headers.empty() && m_rowInfos[headers.back()].metricIndex >= node->metricIndex)
            headers.pop_back();
        // The tree is about to go: its texts move over.
        m_rowInfos.push_back(
            {std::move(node->valueStr), node->metricIndex, m_subtotalRowIndexes.size(),
             headers.empty() ? row : headers.back(),
             node->databaseIndex.empty() ? CqTableCellMapping::noRow : node->databaseIndex.front(),
             node->isSubTotal});
        (node->isSubTotal ? m_subtotalRowIndexes : m_nonSubtotalRowIndexes).push_back(row);
        // A subtotal has no rows below it, so it never becomes the header of others.
        if (!node->isSubTotal)
            headers.push_back(row);
    }
}

void CqTableChartDataUser::buildColumns(CqTableChartData& root)
{
    const std::size_t valueCount = m_valueMetrics.size();
    m_columnCount = valueCount;
    if (!m_columnMetrics.empty()) {
        std::vector<std::vector<std::string>> texts, keys;
        std::vector<bool> isSubTotal;
        std::vector<std::uint64_t> fromMetric;
        root.getColumnInfo_ALL(texts, keys, isSubTotal, fromMetric, 1);
        // The values of a leaf stand side by side: with 3 leaves and 2 values there are 6 columns,
        // and the second value of the last leaf is column 2 * 2 + 1 = 5.
        m_columnCount *= texts.size();
        m_columnInfos.reserve(m_columnCount);
        for (std::size_t leaf = 0; leaf < texts.size(); ++leaf)
            for (const CqTableMetricInfo& value : m_valueMetrics) {
                std::vector<std::string> path = texts[leaf];
                if (valueCount > 1)
                    path.push_back(value.name);
                m_columnInfos.push_back({std::move(path), fromMetric[leaf], isSubTotal[leaf]});
            }
    }
    for (std::uint64_t i = 0; i < m_columnCount; ++i) {
        // Without column dimensions `m_columnInfos` is empty, so the bounds check comes first and
        // no column counts as a subtotal.
        const bool isSubTotal = i < m_columnInfos.size() && m_columnInfos[i].isSubTotal;
        (isSubTotal ? m_subtotalColumnIndexes : m_nonSubtotalColumnIndexes).push_back(i);
    }
}

void CqTableChartDataUser::buildColumnGroups(CqTableChartData& root)
{
    std::uint64_t end = 0;
    if (m_columnMetrics.empty()) {
        for (const CqTableMetricInfo& value : m_valueMetrics)
            m_columnGroups.push_back({value.name, false, ++end});
        return;
    }
    for (CqTableChartData* group : root.childDatas) {
        // `end` is the column after the group's last one, summed up over the groups: 3 and 2
        // leaves with 2 values each give 6 and 10.
        end += group->getColumnCount() * m_valueMetrics.size();
        m_columnGroups.push_back({group->valueStr, group->isNull || group->valueStr.empty(), end});
    }
}

/// Many cells show the same number, so they share one that is made here.
CqTableChartData* CqTableChartDataUser::_obtainSubTotalCacheFromPool(double value)
{
    if (std::isnan(value))
        value = cqTableNoNumber; // it would break the order of the pool
    auto& cell = m_subTotalCachePool[value];
    // The pool keeps ownership, and equal values get the same cell, so a change to it shows
    // wherever that number stands. A missing number gets an empty text.
    if (!cell)
        cell = std::make_unique<CqTableChartData>(
            -1, value == cqTableNoNumber ? std::string() : cqFigureText(value, 2), value, 0, false, false);
    return cell.get();
}

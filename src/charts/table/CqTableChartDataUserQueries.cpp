/*
 * Answers what the drawing of a table asks about its prepared data: shape, header texts, merged
 * headers, cells, totals and colour series. Callers mostly name rows and columns as the user
 * counts them; these numbers are first turned into the provider's count and then looked up in the
 * row and column records or the cell mappings. A cell comes either from the provider's value
 * matrix or, for subtotals and gaps, from a pool of cells made for a number. A missing entry gives
 * a neutral answer such as null, an empty text or the no-number marker. The lists must have been
 * filled by the preparation; the header spans alone are found here, on demand.
 */
#include "charts/table/CqTableChartDataUser.h"
#include "foundation/CqText.h"

#include <algorithm>
#include <cmath>

using Column = CqTableInnerColumn;
using Row = CqTableInnerRow;

namespace
{

// Shown for a cell that isn't there when its value has no aggregation; an aggregated value shows
// an empty text instead.
constexpr char missingText[] = "(N/A)";

std::uint64_t numberOf(Column column)
{
    return static_cast<std::uint64_t>(column);
}

std::uint64_t numberOf(Row row)
{
    return static_cast<std::uint64_t>(row);
}

/// The entry, or what stands for one that is missing.
template<class T>
const T& entryOf(const std::vector<T>& list, std::uint64_t index, const T& missing)
{
    // The result may refer to `missing` itself, so a temporary passed for it lasts just to the end
    // of the calling expression. Callers copy the entry or keep `missing` alive longer.
    return index < list.size() ? list[index] : missing;
}

const CqTableMetricInfo& metricOf(const std::vector<CqTableMetricInfo>& metrics, std::uint64_t index)
{
    // Built on the first call and deliberately not destroyed, so that references to it stay valid
    // even while the program shuts down.
    static const auto& missing = *new CqTableMetricInfo;
    return entryOf(metrics, index, missing);
}

std::uint64_t notNegative(long long index)
{
    // The level -1, which means "work it out", ends up here as 0 and so asks for the first value.
    return static_cast<std::uint64_t>(std::max(index, 0LL));
}

/// Databases hand out a missing number as 0: the flags count.
double numberIn(const CqTableChartData& cell)
{
    return cell.isNull || cell.isEmpty ? cqTableNoNumber : cell.valueNum;
}

/// For names in keys, whatever the texts hold.
std::string quoted(const std::string& text)
{
    // The quotes keep a dot inside a text apart from the dots that join a key: the texts a.b and c
    // give "a.b"."c", while a and b.c give "a"."b.c".
    return '"' + text + '"';
}

} // namespace

// From what the user sees to what the provider counts

Column CqTableChartDataUser::_obtainColumnIndex(std::uint64_t column) const
{
    // With the subtotals shown, both counts agree. Otherwise the list skips them: if the inner
    // columns 2 and 5 of six are subtotals, it holds 0, 1, 3, 4, and the user's column 2 is the
    // inner column 3. A number that has no entry in the list comes back unchanged.
    if (!isPrivotTable() || m_showRowSubTotal)
        return Column(column);
    return Column(entryOf(m_nonSubtotalColumnIndexes, column, column));
}

Row CqTableChartDataUser::_obtainRowIndex(std::uint64_t row) const
{
    // Works like the columns, but depends on the other switch: subtotal rows are the "column
    // subtotals".
    if (!isPrivotTable() || m_showColumnSubTotal)
        return Row(row);
    return Row(entryOf(m_nonSubtotalRowIndexes, row, row));
}

// Shape

std::uint64_t CqTableChartDataUser::_obtainRowCount() const
{
    // A table that has column dimensions alone has no row records, yet its values still fill one
    // row.
    return isPrivotTable() ? std::max<std::uint64_t>(m_rowInfos.size(), 1) : m_valueDatas.size();
}

std::uint64_t CqTableChartDataUser::getRowCount() const
{
    // Subtotal rows exist only along row dimensions; without these there is nothing to take off.
    const bool hidesSubTotals = hasDimensionLeft() && !m_showColumnSubTotal;
    return _obtainRowCount() - (hidesSubTotals ? m_subtotalRowIndexes.size() : 0);
}

std::uint64_t CqTableChartDataUser::getColumnsCount() const
{
    return m_columnCount - (m_showRowSubTotal ? 0 : m_subtotalColumnIndexes.size());
}

std::uint64_t CqTableChartDataUser::obtainColumnLevelCount() const
{
    if (!isPrivotTable())
        return 1;
    // One header row for each column dimension, and one more for the captions when there are
    // several values. Two dimensions with two values make 3 rows, with a single value 2. Row
    // dimensions alone give 1, whatever the number of values.
    return std::max<std::uint64_t>(m_columnMetrics.size() + (m_valueMetrics.size() > 1), 1);
}

bool CqTableChartDataUser::isColumnHeaderHasValueMetric() const
{
    // A single value under column dimensions gets no caption row of its own, so the bottom header
    // row then belongs to the innermost dimension.
    return !hasDimensionTop() || m_valueMetrics.size() != 1;
}

// Dimensions and values

std::string CqTableChartDataUser::obtainRowMetricChartFieldUUIDAtIndex(std::uint64_t index) const
{
    return metricOf(m_rowMetrics, index).chartFieldUUID;
}

std::string CqTableChartDataUser::obtainColumnMetricChartFieldUUIDAtIndex(std::uint64_t index) const
{
    return metricOf(m_columnMetrics, index).chartFieldUUID;
}

std::string CqTableChartDataUser::obtainValueMetricChartFieldUUIDAtIndex(std::uint64_t index) const
{
    return metricOf(m_valueMetrics, index).chartFieldUUID;
}

std::string CqTableChartDataUser::obtainRowMetricDisplayName(std::uint64_t index) const
{
    return metricOf(m_rowMetrics, index).displayName;
}

std::string CqTableChartDataUser::obtainColumnMetricDisplayName(std::uint64_t index) const
{
    return metricOf(m_columnMetrics, index).displayName;
}

std::string CqTableChartDataUser::obtainValueMetricDisplayName(std::uint64_t index) const
{
    return metricOf(m_valueMetrics, index).displayName;
}

CqChartDataType CqTableChartDataUser::obtainRowMetricDataType(std::uint64_t index) const
{
    return metricOf(m_rowMetrics, index).dataType;
}

CqChartDataType CqTableChartDataUser::obtainColumnMetricDataType(std::uint64_t index) const
{
    return metricOf(m_columnMetrics, index).dataType;
}

CqChartAggregateType CqTableChartDataUser::obtainRowMetricAggregateType(std::uint64_t index) const
{
    return metricOf(m_rowMetrics, index).aggregateType;
}

CqChartAggregateType CqTableChartDataUser::obtainColumnMetricAggregateType(std::uint64_t index) const
{
    return metricOf(m_columnMetrics, index).aggregateType;
}

CqChartDataType CqTableChartDataUser::obtainValueDataType(long long index) const
{
    return metricOf(m_valueMetrics, notNegative(index)).dataType;
}

CqChartAggregateType CqTableChartDataUser::obtainValueAggregateType(long long index) const
{
    return metricOf(m_valueMetrics, notNegative(index)).aggregateType;
}

std::uint64_t CqTableChartDataUser::obtainValueMetricIndexFromFieldUUID(const std::string& uuid) const
{
    // Look up with find, since operator[] would add unknown fields to the map and isn't available
    // in a const method.
    const auto found = m_valueMetricIndexes.find(uuid);
    return found == m_valueMetricIndexes.end() ? 0 : found->second;
}

double CqTableChartDataUser::obtainValueMetricMaxValue(std::uint64_t index) const
{
    const CqTableMetricInfo& value = metricOf(m_valueMetrics, index);
    // A range of -8 to -3 gets the maximum 0, so that bars can start at zero; -3 to 8 already
    // contains it and keeps its 8.
    return value.maxValue < 0.0 && value.minValue < 0.0 ? 0.0 : value.maxValue;
}

double CqTableChartDataUser::obtainValueMetricMinValue(std::uint64_t index) const
{
    const CqTableMetricInfo& value = metricOf(m_valueMetrics, index);
    // The mirror case: 3 to 8 gets the minimum 0.
    return value.maxValue > 0.0 && value.minValue > 0.0 ? 0.0 : value.minValue;
}

// Column headers

const CqTableChartDataUser::ColumnInfo* CqTableChartDataUser::columnInfo(Column column) const
{
    // Null past the end, and for all columns of a table without column dimensions, because the
    // records are kept only with these. Callers have to test for it.
    return numberOf(column) < m_columnInfos.size() ? &m_columnInfos[numberOf(column)] : nullptr;
}

std::string CqTableChartDataUser::obtainColumnUUID(std::uint64_t column, std::uint64_t level) const
{
    return _obtainColumnUUID(_obtainColumnIndex(column), level);
}

/// Users' column widths are stored under these.
std::string CqTableChartDataUser::_obtainColumnUUID(Column column, std::uint64_t level) const
{
    // Without column dimensions a column is a value, so its field is name enough and the level
    // plays no part.
    if (!hasDimensionTop())
        return quoted(obtainValueMetricChartFieldUUIDAtIndex(numberOf(column)));
    const ColumnInfo* const info = columnInfo(column);
    const std::uint64_t levelCount = obtainColumnLevelCount();
    // Each level drops one entry from the end. With three header rows and the path A, X, Sales,
    // level 0 gives "A"."X"."Sales", level 1 "A"."X" and level 2 "A". An unknown column gives an
    // empty key. As stored widths depend on these keys, a change of their form loses the link to
    // them.
    std::string key;
    // Counted from the top: the path of an outer group's subtotal is shorter.
    for (std::uint64_t i = 0; info && i < info->path.size() && i + level < levelCount; ++i)
        key += (i > 0 ? "." : "") + quoted(info->path[i]);
    return key;
}

std::string CqTableChartDataUser::obtainColumnHeaderValueStr(std::uint64_t column, std::uint64_t level) const
{
    return _obtainColumnHeaderValueStr(_obtainColumnIndex(column), level);
}

std::string CqTableChartDataUser::_obtainColumnHeaderValueStr(Column column, std::uint64_t level) const
{
    if (!hasDimensionTop())
        return obtainValueMetricDisplayName(numberOf(column));
    const ColumnInfo* const info = columnInfo(column);
    const std::uint64_t levelCount = obtainColumnLevelCount();
    // The check of the level also protects the subtraction below: the numbers are unsigned and
    // would wrap round.
    if (!info || info->path.empty() || level >= levelCount)
        return {};
    if (_isSubTotalCaption(column, level))
        return m_rowSubtotalLabel;
    // The caption is taken from the end of the path, not by position, because a subtotal's path
    // can be shorter than the number of header rows. The other headers count from the top: of
    // three header rows, level 1 reads entry 1.
    const bool isValueCaption = level == 0 && isColumnHeaderHasValueMetric();
    return isValueCaption ? info->path.back() : entryOf(info->path, levelCount - 1 - level, {});
}

bool CqTableChartDataUser::_isSubTotalCaption(Column column, std::uint64_t level) const
{
    // A subtotal keeps the headers of the groups around it and says "Subtotal" from its own
    // dimension downwards. With three header rows, two values and a subtotal of dimension 1, level
    // 2 gives 1 > 1, so the outer group's text stays; level 1 gives 2 > 1 and is the caption;
    // level 0 names the value. Testing _isSubTotal first makes sure that there is a column record,
    // and the level must not exceed the number of header rows.
    const bool isValueCaption = level == 0 && isColumnHeaderHasValueMetric();
    return _isSubTotal(column) && !isValueCaption
        && obtainColumnLevelCount() - level > columnInfo(column)->subTotalFromMetric;
}

std::uint64_t CqTableChartDataUser::obtainSubTotalFromMetric(std::uint64_t innerColumn) const
{
    // The parameter is already in the provider's count, so it must not be translated again.
    const ColumnInfo* const info = columnInfo(Column(innerColumn));
    return info ? info->subTotalFromMetric : 0;
}

bool CqTableChartDataUser::isSubTotal(std::uint64_t column) const
{
    return _isSubTotal(_obtainColumnIndex(column));
}

bool CqTableChartDataUser::_isSubTotal(Column column) const
{
    // While subtotal columns are hidden the answer is false even for the inner index of one.
    const ColumnInfo* const info = columnInfo(column);
    return m_showRowSubTotal && info && info->isSubTotal;
}

std::pair<std::uint64_t, std::uint64_t> CqTableChartDataUser::obtainHeaderSpan(std::uint64_t column,
                                                                               std::uint64_t level)
{
    // The bottom header row isn't merged: there each column stands for itself.
    if (level == 0)
        return {column, column};
    // The spans are found again only if they are empty or the subtotal switch has changed.
    // Whatever else changes the columns has to empty m_headerSpans, or old groups would remain.
    if (m_headerSpans.empty() || m_spansShowSubTotals != m_showRowSubTotal)
        findHeaderSpans();
    if (level > m_headerSpans.size() || column >= getColumnsCount())
        return {column, column};
    // The starts are ascending, so the last one that isn't beyond the column opens its group, and
    // the next one ends it. With the starts 0, 3, 5 and seven columns, column 4 lies in 3 to 4 and
    // column 6 in 5 to 6.
    const std::vector<std::uint64_t>& starts = m_headerSpans[level - 1];
    const auto next = std::ranges::upper_bound(starts, column);
    // No start was recorded, as in a table without column dimensions: the header stands alone.
    if (next == starts.begin())
        return {column, column};
    return {*std::prev(next), (next == starts.end() ? getColumnsCount() : *next) - 1};
}

/// Once for all headers: scrolling asks for them again and again.
void CqTableChartDataUser::findHeaderSpans()
{
    const std::uint64_t levelCount = obtainColumnLevelCount();
    m_spansShowSubTotals = m_showRowSubTotal;
    // There is at least one header row, so the subtraction can't wrap. Entry 0 is for level 1.
    m_headerSpans.assign(levelCount - 1, {});
    const ColumnInfo* before = nullptr;
    // A value "Total" may stand beside the subtotal.
    const auto isShared = [](const ColumnInfo& a, const ColumnInfo& b, std::size_t i) {
        return a.path[i] == b.path[i] && a.isSubTotalAt(i) == b.isSubTotalAt(i);
    };
    // Compares each shown column with its left neighbour; hidden subtotals don't take part, which
    // is why the spans depend on the switch.
    for (std::uint64_t column = 0; column < getColumnsCount(); ++column) {
        const ColumnInfo* const info = columnInfo(_obtainColumnIndex(column));
        if (!info)
            return;
        const std::size_t size = info->path.size(), sizeBefore = before ? before->path.size() : 0;
        // Counts the entries that both paths share from the outermost on. The first difference
        // ends it, so equal texts under different outer groups aren't merged.
        std::size_t shared = 0;
        while (shared < std::min(size, sizeBefore) && isShared(*info, *before, shared))
            ++shared;
        for (std::uint64_t level = 1; level < levelCount; ++level) {
            // On this level a header stands for the first levelCount - level entries. After A, X,
            // Sales the column A, Y, Sales shares one entry: with three header rows, level 1 needs
            // two and starts a new group, while level 2 needs one and goes on. The lengths must
            // agree as well, since a shorter subtotal path may match the beginning of its
            // neighbour completely.
            const std::size_t length = std::min<std::size_t>(size, levelCount - level);
            if (!before || shared < length || std::min<std::size_t>(sizeBefore, levelCount - level) != length)
                m_headerSpans[level - 1].push_back(column);
        }
        before = info;
    }
}

// Rows

const CqTableChartDataUser::RowInfo* CqTableChartDataUser::rowInfo(Row row) const
{
    // Null past the end, and for all rows of a table without row dimensions.
    return numberOf(row) < m_rowInfos.size() ? &m_rowInfos[numberOf(row)] : nullptr;
}

std::string CqTableChartDataUser::obtainRowHeaderValueStr(std::uint64_t row) const
{
    return _obtainRowHeaderValueStr(_obtainRowIndex(row));
}

std::string CqTableChartDataUser::_obtainRowHeaderValueStr(Row row) const
{
    const RowInfo* const info = rowInfo(row);
    return info ? info->text : std::string();
}

bool CqTableChartDataUser::isBaseRow(std::uint64_t row) const
{
    return _isBaseRow(_obtainRowIndex(row));
}

bool CqTableChartDataUser::_isBaseRow(Row row) const
{
    const RowInfo* const info = rowInfo(row);
    // A row without a record counts as a base row, so tables without row headers show their values
    // as ordinary cells.
    return !info || info->metricIndex + 1 == static_cast<long long>(m_rowMetrics.size());
}

bool CqTableChartDataUser::isRowTotal(std::uint64_t row) const
{
    return _isRowTotal(_obtainRowIndex(row));
}

bool CqTableChartDataUser::_isRowTotal(Row row) const
{
    const RowInfo* const info = rowInfo(row);
    return info && info->isSubTotal;
}

std::uint64_t CqTableChartDataUser::obtainRowMetricIndex(std::uint64_t row) const
{
    const RowInfo* const info = rowInfo(_obtainRowIndex(row));
    return info ? notNegative(info->metricIndex) : 0;
}

long long CqTableChartDataUser::rowGroupIndex(std::uint64_t row) const
{
    const RowInfo* const info = rowInfo(_obtainRowIndex(row));
    return info ? static_cast<long long>(info->subtotalsBefore) : -1;
}

std::uint64_t CqTableChartDataUser::obtainRowGroupHeaderIndex(std::uint64_t row,
                                                              std::uint64_t dimension) const
{
    // The climb uses the provider's count, because groupHeader refers to positions in m_rowInfos.
    auto innerRow = numberOf(_obtainRowIndex(row));
    if (innerRow >= m_rowInfos.size())
        return row;
    // Climbs from header to header until the row belongs to the wanted dimension or one further
    // out. The outermost header names itself, and this test keeps the loop from running forever.
    while (m_rowInfos[innerRow].groupHeader != innerRow
           && notNegative(m_rowInfos[innerRow].metricIndex) > dimension)
        innerRow = m_rowInfos[innerRow].groupHeader;
    const RowInfo& header = m_rowInfos[innerRow];
    // Back to the user's count, by taking off the hidden subtotals above the header. Take the
    // inner rows A, A1, subtotal, B, B1, subtotal: the user's row 3 is the inner row 4, its header
    // is the inner row 3 with one subtotal before it, and the result is 2.
    return innerRow - (m_showColumnSubTotal || header.isSubTotal ? 0 : header.subtotalsBefore);
}

// Values

long long CqTableChartDataUser::obtainValueMetricLevel(std::uint64_t column, std::uint64_t) const
{
    return _obtainValueMetricLevel(_obtainColumnIndex(column));
}

long long CqTableChartDataUser::_obtainValueMetricLevel(Column column) const
{
    // Also keeps the remainder below from dividing by zero.
    if (m_valueMetrics.empty())
        return 0;
    // Under column dimensions the values take turns: with three values, the inner column 7 holds
    // value 1. This needs the provider's count, and one column per value in every group, subtotals
    // included. Without column dimensions the column number is the value.
    return static_cast<long long>(hasDimensionTop() ? numberOf(column) % m_valueMetrics.size()
                                                    : numberOf(column));
}

CqChartDataType CqTableChartDataUser::obtainValueDataType(std::uint64_t column, std::uint64_t row) const
{
    return obtainValueDataType(obtainValueMetricLevel(column, row));
}

CqChartAggregateType CqTableChartDataUser::obtainValueAggregateType(std::uint64_t column,
                                                                    std::uint64_t row) const
{
    return obtainValueAggregateType(obtainValueMetricLevel(column, row));
}

std::string CqTableChartDataUser::obtainValueChartFieldUUIDAtIndex(std::uint64_t column, std::uint64_t) const
{
    return _obtainValueChartFieldUUIDAtIndex(_obtainColumnIndex(column));
}

std::string CqTableChartDataUser::_obtainValueChartFieldUUIDAtIndex(Column column) const
{
    const bool isOnlyValue = isPrivotTable() && !_isSubTotal(column) && m_valueMetrics.size() < 2;
    return obtainValueMetricChartFieldUUIDAtIndex(isOnlyValue ? 0
                                                              : notNegative(_obtainValueMetricLevel(column)));
}

const CqTableCellMapping* CqTableChartDataUser::cellMapping(Column column, Row row) const
{
    if (numberOf(column) >= m_cellMappings.size())
        return nullptr;
    // Rows are checked separately for each column, as a column's list may be shorter than the
    // table.
    const std::vector<CqTableCellMapping>& rows = m_cellMappings[numberOf(column)];
    return numberOf(row) < rows.size() ? &rows[numberOf(row)] : nullptr;
}

CqTableChartData* CqTableChartDataUser::matrixCell(std::uint64_t row, std::uint64_t column) const
{
    // Null for a position outside the matrix; an entry inside it may be null too.
    return row < m_valueDatas.size() ? entryOf(m_valueDatas[row], column, {}) : nullptr;
}

/// What the provider has delivered for the cell.
CqTableChartData* CqTableChartDataUser::matrixCellAt(Column column, Row row, long long level) const
{
    // The place in the matrix depends on the shape. Without dimensions, row and column are used
    // directly; with column dimensions, the mapping names both; with row dimensions alone, the
    // record gives the matrix row and the level is the matrix column. No cell is made here, so
    // gaps stay null.
    if (!isPrivotTable())
        return matrixCell(numberOf(row), numberOf(column));
    if (hasDimensionTop()) {
        const CqTableCellMapping* const mapping = cellMapping(column, row);
        return mapping ? matrixCell(mapping->dataRow, mapping->dataColumn) : nullptr;
    }
    const RowInfo* const info = rowInfo(row);
    return info ? matrixCell(info->dataRow, notNegative(level)) : nullptr;
}

CqTableChartData* CqTableChartDataUser::obtainValueData(std::uint64_t column, std::uint64_t row,
                                                        long long level, bool isNumber)
{
    return _obtainValueData(_obtainColumnIndex(column), _obtainRowIndex(row), level, isNumber);
}

CqTableChartData* CqTableChartDataUser::_obtainValueData(Column column, Row row, long long level,
                                                         bool isNumber)
{
    // In this case the caller's `isNumber` is ignored and replaced, since it follows from the type
    // and aggregation of the value found.
    if (level == -1) {
        level = _obtainValueMetricLevel(column);
        isNumber = CqTableChartDataProvider::dataIsNumber(obtainValueDataType(level),
                                                          obtainValueAggregateType(level));
    }
    // Gives a cell for the mapped number, or one for the no-number marker if there is no number to
    // show or no mapping.
    const auto computedCell = [&](bool hasNumber) {
        const CqTableCellMapping* const mapping = hasNumber ? cellMapping(column, row) : nullptr;
        return _obtainSubTotalCacheFromPool(mapping ? mapping->value : cqTableNoNumber);
    };
    // This comes before the row is looked at, so the crossing of a subtotal column and a subtotal
    // row is computed as well.
    if (_isSubTotal(column))
        return computedCell(isNumber);
    if (!isPrivotTable())
        return matrixCellAt(column, row, level);
    if (!_isBaseRow(row)) {
        // With a single row dimension the steps below decide: numbers are computed, and other
        // values are read from the matrix.
        if (m_rowMetrics.size() > 1)
            return computedCell(isNumber && _isRowTotal(row)); // headers of groups are empty
        if (isNumber)
            return computedCell(true);
    }
    // No record adds up to 0; one without a value says so itself.
    CqTableChartData* const cell = matrixCellAt(column, row, level);
    return cell || !isNumber ? cell : _obtainSubTotalCacheFromPool(0.0);
}

bool CqTableChartDataUser::isValueDataValid(std::uint64_t column, std::uint64_t row, long long level,
                                            bool isNumber)
{
    // A cell that holds no number is valid too; only a null cell isn't.
    return obtainValueData(column, row, level, isNumber) != nullptr;
}

bool CqTableChartDataUser::isValueEmptyOrNullOrInvalid(std::uint64_t column, std::uint64_t row,
                                                       long long level, bool isNumber)
{
    const CqTableChartData* const cell = obtainValueData(column, row, level, isNumber);
    return cell && !cell->isEmpty && !cell->isNull;
}

std::string CqTableChartDataUser::obtainValueDataValueStr(std::uint64_t column, std::uint64_t row,
                                                          long long level, bool isNumber)
{
    if (const CqTableChartData* const cell = obtainValueData(column, row, level, isNumber))
        return cell->valueStr;
    // Reached for a cell missing from a table without dimensions, or for a missing value that
    // isn't a number. The aggregation is that of the column's own value, whatever level was
    // passed.
    const bool isAggregated = obtainValueAggregateType(column, row) != CqChartAggregateType::None;
    return isAggregated ? std::string() : missingText;
}

double CqTableChartDataUser::obtainValueDataValueNum(std::uint64_t column, std::uint64_t row, long long level,
                                                     bool isNumber)
{
    const CqTableChartData* const cell = obtainValueData(column, row, level, isNumber);
    // A missing cell and one flagged null or empty give the same marker, so callers have one case
    // to test.
    return cell ? numberIn(*cell) : cqTableNoNumber;
}

void CqTableChartDataUser::obtainValueDataValueStr_ColumnResizeOnly(std::uint64_t column,
                                                                    std::vector<std::string>& texts,
                                                                    long long level, bool isNumber,
                                                                    bool isSubtotalColumn) const
{
    const Column innerColumn = _obtainColumnIndex(column);
    if (isSubtotalColumn) {
        // Subtotals exist for numbers alone, so other values leave nothing to measure.
        if (!isNumber || numberOf(innerColumn) >= m_cellMappings.size())
            return;
        // Goes through the mappings of all rows, whether their subtotals show or not. The
        // comparison relies on the marker being negative: it drops the marker itself, and infinity
        // and NaN with it. The two decimals match the text of computed cells, which the width has
        // to fit.
        for (const CqTableCellMapping& mapping : m_cellMappings[numberOf(innerColumn)])
            if (std::abs(mapping.value) < -cqTableNoNumber)
                texts.push_back(cqDoubleToString(mapping.value, 2));
        return;
    }
    // These are inner rows already and need no translation. Headers of groups and subtotal rows
    // outside the innermost dimension are passed over, and so are gaps, for which matrixCellAt
    // gives null. The level is used as passed: -1 isn't worked out here.
    const std::uint64_t rowCount = _obtainRowCount();
    for (std::uint64_t row = 0; row < rowCount; ++row)
        if (_isBaseRow(Row(row)))
            if (const CqTableChartData* const cell = matrixCellAt(innerColumn, Row(row), level))
                texts.push_back(cell->valueStr);
}

void CqTableChartDataUser::visitShownCells(
    std::uint64_t column, const std::function<bool(const std::string& text, double number)>& visit) const
{
    // Reads mappings and matrix directly instead of asking _obtainValueData, which takes cells
    // from the pool and therefore can't be const.
    const Column innerColumn = _obtainColumnIndex(column);
    const long long level = _obtainValueMetricLevel(innerColumn);
    const bool isSubTotalColumn = _isSubTotal(innerColumn);
    const std::uint64_t rowCount = _obtainRowCount();
    const std::string noText;
    for (std::uint64_t i = 0; i < rowCount; ++i) {
        const auto row = Row(i);
        const bool isTotal = _isRowTotal(row);
        // A subtotal row counts when the switch shows it; among the others, just base rows do, so
        // headers of groups are skipped.
        if (isTotal ? !m_showColumnSubTotal : !_isBaseRow(row))
            continue;
        // Computed cells are passed with an empty text and the mapped number; delivered ones below
        // bring their own text.
        if (isTotal || isSubTotalColumn) {
            const CqTableCellMapping* const mapping = cellMapping(innerColumn, row);
            if (mapping && !visit(noText, mapping->value))
                return;
        } else if (const CqTableChartData* const cell = matrixCellAt(innerColumn, row, level)) {
            // A cell flagged null or empty still passes its text, but with the no-number marker
            // instead of the 0 it may hold.
            if (!visit(cell->valueStr, numberIn(*cell)))
                return;
        }
    }
}

// Totals

double CqTableChartDataUser::obtainColumnTotal(std::uint64_t column) const
{
    return _obtainColumnTotal(_obtainColumnIndex(column));
}

double CqTableChartDataUser::_obtainColumnTotal(Column column) const
{
    // Totals are kept by the provider's count, so a hidden subtotal doesn't shift them.
    return entryOf(m_columnTotals, numberOf(column), cqTableNoNumber);
}

double CqTableChartDataUser::obtainRowTotal(std::uint64_t row, std::uint64_t valueMetric) const
{
    // The value has to be checked before its list is taken; entryOf then checks the row.
    if (valueMetric >= m_rowTotals.size())
        return cqTableNoNumber;
    return entryOf(m_rowTotals[valueMetric], numberOf(_obtainRowIndex(row)), cqTableNoNumber);
}

double CqTableChartDataUser::obtainTotalOfTotal(std::uint64_t valueMetric) const
{
    return entryOf(m_totalOfTotals, valueMetric, cqTableNoNumber);
}

// Colour series

std::uint64_t CqTableChartDataUser::obtainColorSeriesIndex(std::uint64_t column) const
{
    if (!isPrivotTable())
        return column;
    const std::uint64_t innerColumn = numberOf(_obtainColumnIndex(column));
    // With one column to a group, the column's number is the group's number, and the search can be
    // spared.
    if (m_columnGroups.size() == m_columnCount)
        return innerColumn;
    // The groups stand in ascending order, and columnEnd lies behind the last column, so the first
    // end greater than the column marks its group. With the ends 3 and 6, column 2 belongs to
    // group 0 and column 3 to group 1.
    const auto group = std::ranges::upper_bound(m_columnGroups, innerColumn, {}, &ColumnGroup::columnEnd);
    return group == m_columnGroups.end() ? column
                                         : static_cast<std::uint64_t>(group - m_columnGroups.begin());
}

bool CqTableChartDataUser::obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths)
{
    paths.clear();
    // One path per group, in the order of the groups; obtainFormattedDataWithSortedIndexPath takes
    // the same index back. Without groups the list is empty and the call still succeeds.
    for (std::uint64_t i = 0; i < m_columnGroups.size(); ++i)
        paths.push_back({i});
    return true;
}

bool CqTableChartDataUser::obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text)
{
    // Only the first entry of the path counts. On failure `text` is left as it was.
    if (path.empty() || path.front() >= m_columnGroups.size())
        return false;
    const ColumnGroup& group = m_columnGroups[path.front()];
    text = obtainFormattedDataForColorSeries(group.text, group.isNullOrBlank);
    return true;
}

#pragma once

#include "chart/CqChartDataUser.h"
#include "charts/table/CqTableChartDataProvider.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

/// A column or row as the provider counts them, subtotals included. Plain numbers count
/// what the user sees: without the subtotals that are switched off.
enum class CqTableInnerColumn : std::uint64_t
{
};
enum class CqTableInnerRow : std::uint64_t
{
};

/// The data of a table: read once from the provider, then asked by whatever draws them.
///
/// A subtotal column adds up the columns of a group ("row subtotal", because it is taken
/// along the row), a subtotal row its rows ("column subtotal"). Row and column totals are
/// named the same way. What the provider hasn't delivered is missing: no text, no number.
///
/// Its code stands in CqTableChartDataUser.cpp (preparing) and CqTableChartDataUserQueries.cpp.
class CQ_API CqTableChartDataUser : public CqChartDataUser
{
public:
    explicit CqTableChartDataUser(CqChart* chart);
    CqTableChartDataUser(const CqTableChartDataUser&) = delete;
    CqTableChartDataUser& operator=(const CqTableChartDataUser&) = delete;
    ~CqTableChartDataUser() override;

    void resetData() override;
    void customPrepareData(CqChartDataProvider* provider) override;

    /// The colour series are the outermost column groups.
    bool obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths) override;
    bool obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text) override;
    virtual std::string obtainFormattedDataForColorSeries(std::string text, bool isNullOrBlank) = 0;

    // Shape.

    /// Whether there is any dimension.
    bool isPrivotTable() const { return hasDimensionLeft() || hasDimensionTop(); }
    bool hasDimensionLeft() const { return !m_rowMetrics.empty(); }
    bool hasDimensionTop() const { return !m_columnMetrics.empty(); }
    bool hasValueData() const { return !m_valueMetrics.empty(); }
    std::uint64_t getRowCount() const;
    std::uint64_t getColumnsCount() const;
    // With all subtotals, whether they show or not.
    std::uint64_t _obtainRowCount() const;
    std::uint64_t _obtainColumnCount() const { return m_columnCount; }
    /// Rows of the provider's value matrix.
    std::uint64_t getValueDataCount() const { return m_valueDatas.size(); }
    /// Header rows above the columns.
    std::uint64_t obtainColumnLevelCount() const;
    /// Whether the last of them holds the captions of the values.
    bool isColumnHeaderHasValueMetric() const;
    bool hasColumnTotal() const { return !m_columnTotals.empty(); }
    bool hasRowTotal() const { return isPrivotTable() && !m_rowTotals.empty(); }

    // Dimensions and values. Those that aren't there have no text and the type String.

    std::uint64_t obtainRowMetricSize() const { return m_rowMetrics.size(); }
    std::uint64_t obtainColumnMetricSize() const { return m_columnMetrics.size(); }
    std::uint64_t obtainValueMetricSize() const { return m_valueMetrics.size(); }
    std::string obtainRowMetricChartFieldUUIDAtIndex(std::uint64_t index) const;
    std::string obtainColumnMetricChartFieldUUIDAtIndex(std::uint64_t index) const;
    std::string obtainValueMetricChartFieldUUIDAtIndex(std::uint64_t index) const;
    std::string obtainRowMetricDisplayName(std::uint64_t index) const;
    std::string obtainColumnMetricDisplayName(std::uint64_t index) const;
    std::string obtainValueMetricDisplayName(std::uint64_t index) const;
    CqChartDataType obtainRowMetricDataType(std::uint64_t index) const;
    CqChartDataType obtainColumnMetricDataType(std::uint64_t index) const;
    CqChartAggregateType obtainRowMetricAggregateType(std::uint64_t index) const;
    CqChartAggregateType obtainColumnMetricAggregateType(std::uint64_t index) const;
    CqChartDataType obtainValueDataType(long long index) const;
    CqChartAggregateType obtainValueAggregateType(long long index) const;
    CqChartDataType _obtainValueDataType(long long index) const { return obtainValueDataType(index); }
    CqChartAggregateType _obtainValueAggregateType(long long index) const
    {
        return obtainValueAggregateType(index);
    }
    /// 0 also when there is none.
    std::uint64_t obtainValueMetricIndexFromFieldUUID(const std::string& uuid) const;
    // The range of a value, widened to reach 0.
    double obtainValueMetricMaxValue(std::uint64_t index) const;
    double obtainValueMetricMinValue(std::uint64_t index) const;
    static bool aggregateIsNumber(CqChartAggregateType aggregateType)
    {
        return CqTableChartDataProvider::aggregateIsNumber(aggregateType);
    }

    // Headers. `level` counts the header rows from the bottom.

    /// Names the column, or with a `level` the group in which it stands there.
    std::string obtainColumnUUID(std::uint64_t column, std::uint64_t level) const;
    std::string obtainColumnHeaderValueStr(std::uint64_t column, std::uint64_t level) const;
    /// The dimension of which the column, counted with all subtotals, is a subtotal.
    std::uint64_t obtainSubTotalFromMetric(std::uint64_t innerColumn) const;
    /// Whether it is a subtotal column, and these are shown.
    bool isSubTotal(std::uint64_t column) const;
    std::string obtainRowHeaderValueStr(std::uint64_t row) const;
    /// Whether it belongs to the innermost dimension.
    bool isBaseRow(std::uint64_t row) const;
    bool isRowTotal(std::uint64_t row) const;
    /// The dimension whose value heads it; 0 in a table without row headers.
    std::uint64_t obtainRowMetricIndex(std::uint64_t row) const;
    /// How many subtotal rows stand above it; -1 in a table without row headers.
    long long rowGroupIndex(std::uint64_t row) const;
    /// The row that heads its outermost group.
    std::uint64_t obtainRowGroupHeaderIndex(std::uint64_t row) const
    {
        return obtainRowGroupHeaderIndex(row, 0);
    }
    /// The row that heads its group in this dimension.
    std::uint64_t obtainRowGroupHeaderIndex(std::uint64_t row, std::uint64_t dimension) const;

    // Values. `level` is the index of a value, and `isNumber` says what it holds; with the
    // level -1 both are worked out.

    long long obtainValueMetricLevel(std::uint64_t column, std::uint64_t row) const;
    CqChartDataType obtainValueDataType(std::uint64_t column, std::uint64_t row) const;
    CqChartAggregateType obtainValueAggregateType(std::uint64_t column, std::uint64_t row) const;
    std::string obtainValueChartFieldUUIDAtIndex(std::uint64_t column, std::uint64_t row) const;
    /// The cell to show, or null. It holds until the next preparation, and may show in other places too.
    CqTableChartData* obtainValueData(std::uint64_t column, std::uint64_t row, long long level,
                                      bool isNumber);
    bool isValueDataValid(std::uint64_t column, std::uint64_t row, long long level, bool isNumber);
    /// True for a cell that is none of the three.
    bool isValueEmptyOrNullOrInvalid(std::uint64_t column, std::uint64_t row, long long level, bool isNumber);
    /// As the provider has delivered it; numbers that were computed have two decimals.
    std::string obtainValueDataValueStr(std::uint64_t column, std::uint64_t row, long long level,
                                        bool isNumber);
    double obtainValueDataValueNum(std::uint64_t column, std::uint64_t row, long long level, bool isNumber);
    /// Appends every text of the column, for measuring it.
    void obtainValueDataValueStr_ColumnResizeOnly(std::uint64_t column, std::vector<std::string>& texts,
                                                  long long level, bool isNumber,
                                                  bool isSubtotalColumn) const;

    /// Calls `visit` with the text and the number of each cell that shows either, until it returns false.
    void visitShownCells(std::uint64_t column,
                         const std::function<bool(const std::string& text, double number)>& visit) const;

    // Totals.

    double obtainColumnTotal(std::uint64_t column) const;
    double obtainRowTotal(std::uint64_t row, std::uint64_t valueMetric) const;
    double obtainTotalOfTotal(std::uint64_t valueMetric) const;

    std::uint64_t obtainColorSeriesIndex(std::uint64_t column) const;

protected:
    // The same by the provider's count.

    CqTableInnerColumn _obtainColumnIndex(std::uint64_t column) const;
    CqTableInnerRow _obtainRowIndex(std::uint64_t row) const;

    std::string _obtainColumnUUID(CqTableInnerColumn column, std::uint64_t level) const;
    std::string _obtainColumnHeaderValueStr(CqTableInnerColumn column, std::uint64_t level) const;
    bool _isSubTotal(CqTableInnerColumn column) const;
    /// Whether the header says "Subtotal", in place of a value of its dimension.
    bool _isSubTotalCaption(CqTableInnerColumn column, std::uint64_t level) const;
    std::string _obtainRowHeaderValueStr(CqTableInnerRow row) const;
    bool _isBaseRow(CqTableInnerRow row) const;
    bool _isRowTotal(CqTableInnerRow row) const;
    long long _obtainValueMetricLevel(CqTableInnerColumn column) const;
    std::string _obtainValueChartFieldUUIDAtIndex(CqTableInnerColumn column) const;
    CqTableChartData* _obtainValueData(CqTableInnerColumn column, CqTableInnerRow row, long long level,
                                       bool isNumber);
    double _obtainColumnTotal(CqTableInnerColumn column) const;
    /// The first and last of the neighbours that share a header on this level, 1 or higher.
    std::pair<std::uint64_t, std::uint64_t> obtainHeaderSpan(std::uint64_t column, std::uint64_t level);

    unsigned m_preparation = 0; ///< counts up with each new set of data

    bool m_showRowSubTotal = false; ///< subtotal columns
    std::string m_rowSubtotalLabel;
    bool m_showColumnSubTotal = false; ///< subtotal rows
    std::string m_columnSubtotalLabel;

private:
    struct RowInfo
    {
        std::string text;
        long long metricIndex;
        std::uint64_t subtotalsBefore;
        std::uint64_t groupHeader; ///< the row that heads the group it stands in; itself in the outermost
        std::uint64_t dataRow;     ///< of the value matrix
        bool isSubTotal;
    };
    struct ColumnInfo
    {
        std::vector<std::string> path; ///< the texts above it, from the outermost; last the value's name
        std::uint64_t subTotalFromMetric;
        bool isSubTotal;

        bool isSubTotalAt(std::size_t entry) const { return isSubTotal && entry >= subTotalFromMetric; }
    };
    struct ColumnGroup
    {
        std::string text;
        bool isNullOrBlank;      ///< shown as it is, without a format
        std::uint64_t columnEnd; ///< behind its last column
    };

    void readMetrics(CqTableChartDataProvider& provider, CqTableChartData& rowRoot,
                     CqTableChartData& columnRoot);
    void readValues(CqTableChartDataProvider& provider);
    void buildRows(CqTableChartData& root);
    void buildColumns(CqTableChartData& root);
    void buildColumnGroups(CqTableChartData& root);
    void makeCells(std::uint64_t rowCount, std::uint64_t columnCount);
    void findHeaderSpans();

    const RowInfo* rowInfo(CqTableInnerRow row) const;
    const ColumnInfo* columnInfo(CqTableInnerColumn column) const;
    const CqTableCellMapping* cellMapping(CqTableInnerColumn column, CqTableInnerRow row) const;
    CqTableChartData* matrixCell(std::uint64_t row, std::uint64_t column) const;
    CqTableChartData* matrixCellAt(CqTableInnerColumn column, CqTableInnerRow row, long long level) const;
    CqTableChartData* _obtainSubTotalCacheFromPool(double value);

    std::vector<CqTableMetricInfo> m_rowMetrics; ///< the outermost first, like the next
    std::vector<CqTableMetricInfo> m_columnMetrics;
    std::vector<CqTableMetricInfo> m_valueMetrics;
    std::map<std::string, std::uint64_t> m_valueMetricIndexes; ///< by field

    std::vector<ColumnInfo> m_columnInfos; ///< only with column dimensions
    std::uint64_t m_columnCount = 0;
    std::vector<std::uint64_t> m_subtotalColumnIndexes;
    std::vector<std::uint64_t> m_nonSubtotalColumnIndexes;
    std::vector<ColumnGroup> m_columnGroups;

    std::vector<RowInfo> m_rowInfos; ///< only with row dimensions
    std::vector<std::uint64_t> m_subtotalRowIndexes;
    std::vector<std::uint64_t> m_nonSubtotalRowIndexes;

    std::vector<std::vector<CqTableChartData*>> m_valueDatas;    ///< owned
    std::vector<std::vector<CqTableCellMapping>> m_cellMappings; ///< by column, then row
    std::vector<double> m_totalOfTotals;
    std::vector<double> m_columnTotals;
    std::vector<std::vector<double>> m_rowTotals; ///< by value, then row

    /// Cells for numbers that the provider has no cell for.
    std::map<double, std::unique_ptr<CqTableChartData>> m_subTotalCachePool;

    /// For each header row above the last: where its groups of columns start.
    std::vector<std::vector<std::uint64_t>> m_headerSpans;
    bool m_spansShowSubTotals = false; ///< what they were found for

    std::vector<std::vector<CqTableChartData*>> m_formerDatas; ///< of the last load, owned
};

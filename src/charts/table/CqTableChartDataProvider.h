#pragma once

#include "chart/CqChartDataProvider.h"
#include "charts/table/CqTableCellMapping.h"
#include "charts/table/CqTableMetricInfo.h"

#include <utility>

/// Through this interface a table gets its data. All is asked within one preparation, in
/// the order of the functions below, except that the row dimensions come between the
/// column headers and the row headers.
///
/// A table has a column for each leaf of the column headers and each value, in this
/// order, subtotals included; without column dimensions it has one for each value. It has
/// a row for each node of the row headers; without row dimensions there is one row, and
/// without any dimension there is one for each row of the value matrix. Lists that are too
/// short have missing entries. The count of row dimensions is `obtainDimensionCount`.
///
/// The chart needs the row headers, the values with their metrics, and the size of the value
/// matrix; with column dimensions also the column headers and the cell mappings. The rest may
/// stay empty.
class CQ_API CqTableChartDataProvider : public virtual CqChartDataProvider
{
public:
    ~CqTableChartDataProvider() override;

    /// Row dimensions, the outermost first.
    virtual CqTableMetricInfo obtainRowMetric(CqChartDataUser* user, std::uint64_t index) = 0;
    /// Grow the tree with `rowHeaderSearchAndAddChild`. Without column dimensions, the first
    /// record of a node of the last dimension names its row in the value matrix.
    virtual void obtainRowHeaderData(CqChartDataUser* user, CqTableChartData* root) = 0;

    virtual std::uint64_t obtainColumnMetricCount(CqChartDataUser* user) = 0;
    virtual CqTableMetricInfo obtainColumnMetric(CqChartDataUser* user, std::uint64_t index) = 0;
    /// Never called; keeps its place in the interface.
    virtual void reserved(CqChartDataUser* user);
    /// Grow the tree with `columnHeaderSearchAndAddChild`.
    virtual void obtainColumnHeaderData(CqChartDataUser* user, CqTableChartData* root) = 0;

    virtual std::uint64_t obtainValueMetricCount(CqChartDataUser* user) = 0;
    virtual CqTableMetricInfo obtainValueMetric(CqChartDataUser* user, std::uint64_t index) = 0;

    /// Rows and columns of the value matrix.
    virtual std::pair<std::uint64_t, std::uint64_t> obtainValueDataSize(CqChartDataUser* user) = 0;
    /// The cells are there: fill in their texts, numbers and flags.
    virtual void obtainValueDatas(CqChartDataUser* user,
                                  std::vector<std::vector<CqTableChartData*>>& datas) = 0;
    /// A list for each column of the table, with an entry for each row. Needed with column
    /// dimensions, and for subtotal rows. Records that share a cell are yours to sum up: one value
    /// shows there, and totals that count them all would stand beside it.
    virtual void obtainCellMappings(CqChartDataUser* user,
                                    std::vector<std::vector<CqTableCellMapping>>& mappings) = 0;

    // Totals. A table whose lists stay empty has none.

    /// A list for each value, with an entry for each row of the table. Without column dimensions, these totals
    /// repeat the values beside them: leave the list empty then.
    virtual void obtainRowTotals(CqChartDataUser* user, std::vector<std::vector<double>>& totals) = 0;
    /// An entry for each column of the table.
    virtual void obtainColumnTotals(CqChartDataUser* user, std::vector<double>& totals) = 0;
    /// An entry for each value.
    virtual void obtainTotalOfTotals(CqChartDataUser* user, std::vector<double>& totals) = 0;

    /// For hosts: tables describe their cells themselves.
    virtual CqChartDataProviderHintData obtainHintData(CqChartDataUser* user, CqIndexPath path);

    /// Whether the result of the aggregation is a number, whatever the field holds.
    static bool aggregateIsNumber(CqChartAggregateType aggregateType);
    static bool dataIsNumber(CqChartDataType dataType, CqChartAggregateType aggregateType);
};

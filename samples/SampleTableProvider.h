#pragma once

#include "SampleProvider.h"

#include "charts/table/CqTableChartDataProvider.h"

/// Hands the sample records to a table: row dimensions, column dimensions, and what is
/// summed up for each combination. Without any dimension, the table lists the records.
class SampleTableProvider : public CqTableChartDataProvider, public SampleProvider
{
public:
    SampleTableProvider(const std::vector<SalesColumn>& rows, const std::vector<SalesColumn>& columns,
                        const std::vector<SalesMeasure>& values, std::size_t recordCount = 1000);

    /// Other data from now on.
    void showTable(const std::vector<SalesColumn>& rows, const std::vector<SalesColumn>& columns,
                   const std::vector<SalesMeasure>& values, const std::vector<SalesRecord>& records);

    std::size_t obtainDimensionCount(CqChartDataUser* user) override;
    CqTableMetricInfo obtainRowMetric(CqChartDataUser* user, std::uint64_t index) override;
    void obtainRowHeaderData(CqChartDataUser* user, CqTableChartData* root) override;
    std::uint64_t obtainColumnMetricCount(CqChartDataUser* user) override;
    CqTableMetricInfo obtainColumnMetric(CqChartDataUser* user, std::uint64_t index) override;
    void obtainColumnHeaderData(CqChartDataUser* user, CqTableChartData* root) override;
    std::uint64_t obtainValueMetricCount(CqChartDataUser* user) override;
    CqTableMetricInfo obtainValueMetric(CqChartDataUser* user, std::uint64_t index) override;
    std::pair<std::uint64_t, std::uint64_t> obtainValueDataSize(CqChartDataUser* user) override;
    void obtainValueDatas(CqChartDataUser* user, std::vector<std::vector<CqTableChartData*>>& datas) override;
    void obtainCellMappings(CqChartDataUser* user,
                            std::vector<std::vector<CqTableCellMapping>>& mappings) override;
    void obtainRowTotals(CqChartDataUser* user, std::vector<std::vector<double>>& totals) override;
    void obtainColumnTotals(CqChartDataUser* user, std::vector<double>& totals) override;
    void obtainTotalOfTotals(CqChartDataUser* user, std::vector<double>& totals) override;

private:
    /// Which groups of records stand behind a row or column.
    using Members = std::vector<std::uint64_t>;

    CqTableMetricInfo dimension(std::size_t index);
    Members allRecords() const;
    double sum(const Members& members, std::size_t value) const;
    /// In a list, the dimensions are its first columns.
    std::size_t listedCount() const { return m_isList ? dimensions().size() : 0; }

    bool m_isList = false;
    std::size_t m_rowDimensions = 0; ///< those of the columns follow
    std::vector<SalesGroup> m_records;
    std::vector<Members> m_rowMembers;
    std::vector<Members> m_columnMembers;
};

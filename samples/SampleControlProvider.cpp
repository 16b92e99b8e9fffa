/*
 * Connects a filter chart to the sample entries and puts the user's choices into words. Chosen
 * entries travel as indices in a data path and chosen ranges as ready text, and `describe` reads
 * both. Dates pass between day numbers and text, cut to the precision of the first column.
 */
#include "SampleControlProvider.h"

#include "charts/filter/CqControlChart.h"

namespace
{

/// How much of "2024-03-05" a column shows.
std::size_t dateLength(SalesColumn column)
{
    return column == SalesColumn::Year ? 4 : column == SalesColumn::Month ? 7 : 10;
}

} // namespace

void SampleControlProvider::connect(CqControlChart& chart)
{
    // The handler and the provider are in place before the data load. The handler keeps `this`, so
    // the provider must outlive its use by the chart.
    chart.setPresentationUseCaseType(0);
    chart.setCreateDataPathHandler(
        [this](const std::set<std::int64_t>& entries, const std::set<std::pair<double, double>>& ranges) {
            auto* const path = new CqChartDataPath;
            // The set is sorted, so the indices ascend in whatever order the user chose.
            path->m_indexPath.assign(entries.begin(), entries.end());
            for (const auto& [from, to] : ranges)
                path->m_identifier = dateText(from) + " to " + dateText(to);
            return path;
        });
    chart.setDataProvider(this);
    chart.prepareData();
    chart.reloadData();
}

std::string SampleControlProvider::describe(const CqChartDataPath* path) const
{
    // The text of a range takes precedence over indices.
    if (!path || !path->m_identifier.empty())
        return path ? path->m_identifier : "the chart";
    std::string names;
    for (const std::uint64_t index : path->m_indexPath)
        names += (names.empty() ? "" : ", ") + entry(0, index).text;
    return names.empty() ? "everything" : names;
}

std::string SampleControlProvider::dateText(double value) const
{
    // Orders are plain numbers; other columns show a day's text, cut short: by month, 2024-03-05
    // becomes "2024-03".
    const SalesColumn column = dimensions().front();
    return column == SalesColumn::Order ? std::to_string(static_cast<std::int64_t>(value))
                                        : salesDayText(value).substr(0, dateLength(column));
}

bool SampleControlProvider::obtainDateTimeValueFromDateTimeStr(CqChartDataUser*, std::string text,
                                                               std::uint64_t, double& value)
{
    // A result of 0 counts as failure, and `value` then keeps what it held.
    const double day = salesDayNumber(text);
    if (day != 0.0)
        value = day;
    return day != 0.0;
}

std::string SampleControlProvider::obtainDateTimeStrFromDateTimeValue(CqChartDataUser*, double value,
                                                                      std::uint64_t)
{
    return dateText(value);
}

std::int64_t SampleControlProvider::obtainRoundTimestamp(CqChartDataUser*, std::int64_t value,
                                                         CqChartDataType, CqChartAggregateType)
{
    // Rounds by way of the text: what `dateText` cuts off is lost on the way back. The column sets
    // the precision, not the type or aggregate passed in.
    return static_cast<std::int64_t>(salesDayNumber(dateText(static_cast<double>(value))));
}

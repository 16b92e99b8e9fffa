/*
 * Asks the host for the size and type of the first dimension and, for numbers and dates, works out
 * the range that its entries span. customPrepareData() stores the type first, since supportRange()
 * and supportDateTimeRange() go by it, and prepareRange() then reads the ends and, for numbers,
 * the decimals. Where a step gives up early, the values of resetData() remain, so that has to run
 * before.
 */
#include "charts/filter/CqControlChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/filter/CqControlChartDataProvider.h"
#include "foundation/CqDecimals.h"

#include <algorithm>
#include <cmath>

void CqControlChartDataUser::resetData()
{
    m_dataCount = 0;
    m_dataMin = m_dataMax = 0.0;
    m_isAllNull = false;
    m_decimals = 0;
    m_inexactNumbers.clear();
}

void CqControlChartDataUser::customPrepareData(CqChartDataProvider* provider)
{
    // Set even if no usable provider comes: the chart then counts as prepared, with no entries.
    m_isPrepared = true;
    auto* const source = dynamic_cast<CqControlChartDataProvider*>(provider);
    if (!source || cqDataCount(source->obtainDimensionCount(this)) == 0)
        return;
    m_dataCount = cqDataCount(source->obtainDimensionDataCount(this, 0));
    m_dataType = source->obtainDimensionDataType(this, 0);
    m_aggregateType = source->obtainDimensionAggregateType(this, 0);
    // Without entries, prepareRange() would set m_isAllNull, as if there were some and all were
    // null.
    if (supportRange() && m_dataCount > 0)
        prepareRange(*source);
}

void CqControlChartDataUser::prepareRange(CqControlChartDataProvider& provider)
{
    std::uint64_t first = 0;
    while (first < m_dataCount && isMissing(provider, first))
        ++first;
    m_isAllNull = first == m_dataCount;
    if (m_isAllNull)
        return;
    std::uint64_t last = m_dataCount - 1;
    // Entries null, 3, 7, null give 1 and 2. A single one that is present is both ends, as the
    // search stops at first.
    while (last > first && isMissing(provider, last))
        --last;

    const std::optional<double> a = obtainNumber(provider, first);
    const std::optional<double> b = obtainNumber(provider, last);
    if (!a || !b)
        return;
    // Entries may be sorted down: 9 to 2 gives 2 and 9.
    m_dataMin = std::min(*a, *b);
    m_dataMax = std::max(*a, *b);
    if (!supportDateTimeRange())
        readDecimals(provider);
}

/// A date that can't be read is there: only the host knows what it means.
bool CqControlChartDataUser::isMissing(CqControlChartDataProvider& provider, std::uint64_t entry)
{
    if (provider.obtainDimensionDataIsNull(this, {entry})
        || provider.obtainDimensionDataIsEmpty(this, {entry}))
        return true;
    return supportDateTimeRange() ? provider.obtainDimensionData(this, {entry}).empty()
                                  : !std::isfinite(provider.obtainDimensionDataAsNumber(this, {entry}));
}

/// The ends alone don't tell: 1, 1.5, 2.
void CqControlChartDataUser::readDecimals(CqControlChartDataProvider& provider)
{
    const double trace = cqTraceOf(m_dataMin, m_dataMax);
    for (std::uint64_t entry = 0; entry < m_dataCount; ++entry) {
        const double value = provider.obtainDimensionDataAsNumber(this, {entry});
        if (!std::isfinite(value))
            continue;
        const int own = cqCountDecimals(value, trace);
        // isMissing() asks the host again, so it comes last: only an entry that would raise the
        // count is checked.
        if (own > m_decimals && !isMissing(provider, entry))
            m_decimals = own;
        // Where 3.8000000000000003 counts as one decimal, it differs from 3.8 and is kept for
        // CqControlChartRange::obtainChosen(), which widens the bounds to include it.
        if (value != cqRoundToDecimals(value, own))
            m_inexactNumbers.push_back(value);
    }
}

std::optional<double> CqControlChartDataUser::obtainNumber(CqControlChartDataProvider& provider,
                                                           std::uint64_t entry)
{
    if (!supportDateTimeRange())
        return provider.obtainDimensionDataAsNumber(this, {entry});
    double value = 0.0;
    const std::string text = provider.obtainDimensionData(this, {entry});
    const bool isKnown = provider.obtainDateTimeValueFromDateTimeStr(this, text, 0, value);
    // A value that the host can read but that isn't finite counts as unknown, too.
    return isKnown && std::isfinite(value) ? std::optional(value) : std::nullopt;
}

bool CqControlChartDataUser::supportDateTimeRange()
{
    return m_dataType == CqChartDataType::Date || m_dataType == CqChartDataType::Time
        || m_dataType == CqChartDataType::DateTime;
}

bool CqControlChartDataUser::supportRange()
{
    return m_dataType == CqChartDataType::Number || supportDateTimeRange();
}

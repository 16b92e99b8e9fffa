/*
 * Turns raw values, headers and totals into the texts that the table shows. Numbers go through
 * formatNumber and most dates and times through formatMoment; both ask getDataFormat for the
 * field's format and fall back on the raw text. An empty text means that the cell stays blank. The
 * two functions for resizing build on the display functions and pick out texts that are long
 * enough, and new enough, to be worth measuring.
 */
#include "chart/CqChartMoment.h"
#include "charts/table/CqTableChart.h"
#include "foundation/CqDecimals.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <string_view>

namespace
{

/// "-nan" or "inf", as programs write what a division by 0 gives.
bool spellsNoNumber(std::string_view text)
{
    // std::from_chars takes a minus sign but no plus sign, so "+inf" needs its first character
    // removed.
    text.remove_prefix(text.starts_with('+'));
    double number = 0.0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be read: "inf" counts, but "info" leaves an "o" over and stays a text. A
    // number too large for a double gives an error and doesn't count either.
    return read.ec == std::errc() && read.ptr == text.data() + text.size() && !std::isfinite(number);
}

/// Shorter texts fit into every column.
constexpr std::size_t longestUnmeasured = 8; // bytes
constexpr char baseRowIndent[] = "  ";

bool isMoment(CqChartDataType type)
{
    return type == CqChartDataType::Date || type == CqChartDataType::Time
        || type == CqChartDataType::DateTime;
}

bool isNumber(double value)
{
    // False for NaN, for both infinities and for the largest double itself, with either sign.
    return std::abs(value) < std::numeric_limits<double>::max();
}

bool readsAsMoment(const std::string& text, CqChartDataType type)
{
    const CqChartMoment moment = cqReadMoment(text, type, CqChartAggregateType::None);
    // One part is enough, so a time without a date counts, as does a date without a time.
    return moment.day || moment.hour;
}

long long lengthOf(const std::string& text)
{
    // Signed, because a format may make a text shorter and the difference of two lengths is then
    // negative.
    return static_cast<long long>(text.size());
}

} // namespace

// A field has no format between a preparation and the reload that follows: then its raw
// texts show.

std::string CqTableChart::formatNumber(double value, const std::string& raw, const std::string& uuid)
{
    const CqChartDataFormat* const format = getDataFormat(uuid);
    return format ? format->formatNumber(value) : raw;
}

/// An aggregate that gives a number leaves no moment to format.
std::string CqTableChart::formatMoment(const std::string& text, CqChartDataType type,
                                       CqChartAggregateType aggregate, const std::string& uuid)
{
    // A count of dates, for example, is a plain number, and its text comes back unchanged.
    if (!isMoment(type) || aggregateIsNumber(aggregate))
        return text;
    const CqChartDataFormat* const format = getDataFormat(uuid);
    return format ? format->formatDateTime(text, type, aggregate) : text;
}

std::string CqTableChart::obtainFormattedDataForColorSeries(std::string text, bool isNullOrBlank)
{
    if (isNullOrBlank || !hasDimensionTop())
        return text;
    return formatMoment(text, obtainColumnMetricDataType(0), obtainColumnMetricAggregateType(0),
                        obtainColumnMetricChartFieldUUIDAtIndex(0));
}

// Headers

std::string CqTableChart::obtainRowHeaderDisplayString(std::uint64_t row, std::uint64_t level)
{
    return obtainRowHeaderDisplayString(row, level, obtainRowHeaderValueStr(row));
}

std::string CqTableChart::obtainRowHeaderDisplayString(std::uint64_t row, std::uint64_t level,
                                                       std::string text)
{
    const CqTableInnerRow innerRow = _obtainRowIndex(row);
    const bool isTotal = _isRowTotal(innerRow); // its text is "Total", whatever the dimension holds
    if (!isTotal && isMoment(obtainRowMetricDataType(level)))
        text = formatMoment(text, obtainRowMetricDataType(level), obtainRowMetricAggregateType(level),
                            obtainRowMetricChartFieldUUIDAtIndex(level));
    // With a single row dimension there are no groups, so neither the indent nor the label of a
    // subtotal is needed.
    if (obtainRowMetricSize() < 2)
        return text;
    if (_isBaseRow(innerRow))
        return baseRowIndent + text;
    // With the label "Sum", a total row whose text is "Total" shows "Sum (Total)". The row that
    // heads a group keeps its plain text.
    return isTotal ? m_columnSubtotalLabel + " (" + text + ")" : text;
}

std::string CqTableChart::obtainRowGroupHeaderDisplayString(std::uint64_t row, std::uint64_t)
{
    return obtainRowHeaderDisplayString(obtainRowGroupHeaderIndex(row), 0);
}

std::string CqTableChart::obtainColumnHeaderDisplayString(std::uint64_t column, std::uint64_t level)
{
    const std::string text = obtainColumnHeaderValueStr(column, level);
    // When the names of the values are shown, they take level 0, the one next to the cells, and
    // push the dimensions up by one.
    const std::uint64_t captionRows = isColumnHeaderHasValueMetric() ? 1 : 0;
    if (!hasDimensionTop() || level < captionRows || _isSubTotalCaption(_obtainColumnIndex(column), level))
        return text;
    // The last dimension stands lowest.
    const std::uint64_t dimension = obtainColumnMetricSize() - 1 - (level - captionRows);
    // With 3 dimensions and names of values, level 1 gives 3 - 1 - (1 - 1) = 2, the last
    // dimension, and level 3 gives 0, the first.
    return formatMoment(text, obtainColumnMetricDataType(dimension),
                        obtainColumnMetricAggregateType(dimension),
                        obtainColumnMetricChartFieldUUIDAtIndex(dimension));
}

// Values

std::string CqTableChart::obtainValueDisplayString(std::uint64_t column, std::uint64_t row)
{
    const CqTableInnerRow innerRow = _obtainRowIndex(row);
    const bool isTotal = _isRowTotal(innerRow);
    // A row that heads a group has no values of its own and stays blank.
    if (!_isBaseRow(innerRow) && !isTotal)
        return {};
    const CqChartDataType type = obtainValueDataType(column, row);
    const CqChartAggregateType aggregate = obtainValueAggregateType(column, row);
    const bool isNumeric = CqTableChartDataProvider::dataIsNumber(type, aggregate);
    // Texts and moments can't be added up, so their totals stay blank, in subtotal columns as well
    // as in total rows.
    if ((isSubTotal(column) || isTotal) && !isNumeric)
        return {};

    const std::string uuid = obtainValueChartFieldUUIDAtIndex(column, row);
    const double number = obtainValueDataValueNum(column, row, -1, false);
    const std::string raw = obtainValueDataValueStr(column, row, -1, false);
    if (isNumeric && isNumber(number))
        return formatNumber(number, raw, uuid);
    // Reached by values without a usable number: a subtotal then shows nothing, nor does a cell
    // whose raw text is "nan" or "inf".
    if (isSubTotal(column) || (isNumeric && spellsNoNumber(raw)))
        return {};
    // A numeric aggregate may give a moment too, such as the latest one. What else has no number, the host
    // has put into words.
    const bool showsMoment = isMoment(type) && (!isNumeric || readsAsMoment(raw, type));
    const CqChartDataFormat* const format = showsMoment ? getDataFormat(uuid) : nullptr;
    return format ? format->formatDateTime(raw, type, aggregate) : raw;
}

// Totals

std::string CqTableChart::obtainTotalDisplayString(std::uint64_t column, double value)
{
    // Row 0 stands for the whole column here: its type and aggregate decide whether there is a
    // total to show.
    const bool isNumeric = CqTableChartDataProvider::dataIsNumber(obtainValueDataType(column, 0),
                                                                  obtainValueAggregateType(column, 0));
    if (!isNumeric || !isNumber(value))
        return {};
    // The figure text shows only if the field has no format at the moment.
    return formatNumber(value, cqFigureText(value, 2), obtainValueChartFieldUUIDAtIndex(column, 0));
}

std::string CqTableChart::obtainRowTotalDisplayString(std::uint64_t row, std::uint64_t valueMetric)
{
    // The index of the value is passed on as a column, whose row 0 then gives the type, the
    // aggregate and the field.
    return obtainTotalDisplayString(valueMetric, obtainRowTotal(row, valueMetric));
}

std::string CqTableChart::obtainColumnTotalDisplayString(std::uint64_t column)
{
    return obtainTotalDisplayString(column, obtainColumnTotal(column));
}

std::string CqTableChart::obtainTotalOfTotalDisplayString(std::uint64_t valueMetric)
{
    return obtainTotalDisplayString(valueMetric, obtainTotalOfTotal(valueMetric));
}

// Texts worth measuring

bool CqTableChart::obtainRowHeaderDisplayStringForResize(std::uint64_t row, std::uint64_t level,
                                                         std::set<std::string>& seen, long long& extra,
                                                         std::string& text)
{
    text.clear();
    const std::string raw = obtainRowHeaderValueStr(row);
    // -1 stands for unknown. The first row asked tells how much longer its shown text is, and
    // later rows reuse that: "East" shown with its indent of 2 gives 2, so a raw text of 7 bytes
    // counts as 9 and is measured.
    if (extra == -1)
        extra = lengthOf(obtainRowHeaderDisplayString(row, level)) - lengthOf(raw);
    long long length = lengthOf(raw) + extra;
    if (isRowTotal(row))
        length += lengthOf(m_columnSubtotalLabel) + 2;
    if (length <= static_cast<long long>(longestUnmeasured))
        return false;
    text = obtainRowHeaderDisplayString(row, level);
    // False for a text that was seen before, though text is filled even then. Equal headers are
    // thus measured once.
    return seen.insert(text).second;
}

bool CqTableChart::obtainValueDisplayStringForResize(std::uint64_t column, std::uint64_t row,
                                                     std::set<std::string>& seen, long long& extra,
                                                     std::string& text)
{
    text.clear();
    const std::string raw = obtainValueDataValueStr(column, row, -1, false);
    // Formatting one value stands in for the rest: "1234.5" shown as "$1,234.50" gives 3. After
    // that a raw text of 5 bytes counts as 8 and is skipped without being formatted, while one of
    // 6 bytes is measured.
    if (extra == -1)
        extra = lengthOf(obtainValueDisplayString(column, row)) - lengthOf(raw);
    if (lengthOf(raw) + extra <= static_cast<long long>(longestUnmeasured))
        return false;
    text = obtainValueDisplayString(column, row);
    return seen.insert(text).second;
}

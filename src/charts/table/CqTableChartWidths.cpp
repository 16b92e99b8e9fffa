/*
 * Finds the widths of row headers, columns and row totals from the texts they show. updateWidths
 * acts when describeWidths gives something new, and then takes the three regions in turn; for each
 * width, updateWidth decides whether it stays, grows or is measured afresh. The measuring ends in
 * widen, which gives back the same width or a larger one. autoResizeColumn fits a single width on
 * request and marks it as chosen, which updateWidth respects later. A column without a width, or
 * with a new look, also gets a roomier estimate from estimateColumn.
 */
#include "charts/table/CqTableChart.h"
#include "foundation/CqText.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

using Region = CqTablePanelType;

namespace
{

// Pixels.
constexpr int widthAroundText = 32;
constexpr int leastWidthAroundText = 9; // a margin and a line
constexpr int leastWidth = 100;
constexpr int greatestWidth = 1000;

constexpr char momentSample[] = "2000-01-01 01:01:01";
constexpr char widestMoment[] = "2027-09-22 22:22:22"; ///< a Wednesday in September
/// Shorter texts fit into every column, whatever their letters, as long as the font isn't large.
constexpr std::size_t longestUnmeasured = 8; // bytes
constexpr int largestUsualFont = 12;
/// Every column has room for these.
const std::vector<std::string> placeholders{"(Blank)", "(Null)", "(N/A)"};

/// Of many numbers, those with the widest texts: the largest of each kind, since all digits have one width.
class WidestNumbers
{
public:
    // Without a format, or with a divider of 0 or less, numbers are taken as they are, which also
    // keeps the division in add() sound.
    explicit WidestNumbers(const CqChartDataFormat* format)
        : m_divider(format && format->getDivider() > 0.0 ? format->getDivider() : 1.0)
    {
    }

    void add(double number)
    {
        // Written as a negation so that NaN, which fails every comparison, is dropped along with
        // numbers beyond the limit.
        if (!(std::abs(number) < -cqTableNoNumber))
            return;
        const double shown = number / m_divider;
        // Judged after dividing, as the reader sees it: with a divider of 1000, 2000 shows as the
        // whole number 2, while 2500 shows as 2.5.
        const bool isWhole = shown == std::trunc(shown); // mostly without decimals
        // Four kinds: 0 and 1 hold fractions, 2 and 3 whole numbers, the odd ones being negative.
        // They are kept apart because a sign or decimals can make a smaller number the wider one,
        // such as -1.25 beside 100.
        double& largest = m_largest[2 * isWhole + (number < 0.0)];
        if (std::abs(number) > std::abs(largest))
            largest = number;
    }
    const std::array<double, 4>& get() const { return m_largest; }

private:
    double m_divider;
    // A kind that doesn't occur stays 0 and is measured as 0.
    std::array<double, 4> m_largest{};
};

} // namespace

/// What a width leaves around its texts.
enum class CqTableChart::Room
{
    // Asks whether texts still fit, with just a margin and a line around them. Airy is for setting
    // a width and leaves long texts more room.
    Tight,
    Airy
};

// Keeping widths up to date

/// Changes with all that widths depend on, but for the formats, which tell of their changes.
std::string CqTableChart::describeWidths() const
{
    std::string text;
    for (const int number : {static_cast<int>(m_preparation), m_fontSize, static_cast<int>(m_showRowSubTotal),
                             static_cast<int>(m_showColumnSubTotal)})
        text += std::to_string(number) + ' ';
    // The line break keeps neighbours apart: "ab" and "c" would otherwise read the same as "a" and
    // "bc", and a change from one to the other would go unnoticed.
    for (const std::string* caption :
         {&m_fontName, &m_totalRowLabel, &m_totalColumnLabel, &m_rowSubtotalLabel, &m_columnSubtotalLabel})
        text += *caption + '\n';
    return text;
}

void CqTableChart::updateWidths()
{
    std::string description = describeWidths();
    // Saves measuring on each layout. A change in a format doesn't show here and has to be told in
    // another way.
    if (description == m_widthsDescription)
        return;
    m_widthsDescription = std::move(description);
    if (hasDimensionLeft())
        updateRowHeaderWidth();
    if (hasRowTotal())
        updateRowTotalWidths();
    updateColumnWidths();
}

/// Nothing shrinks but for another look: or a table that reloads each second would wobble.
void CqTableChart::updateWidth(int& width, WidthOrigin& origin, std::size_t look, int least,
                               const std::function<int(int, Room)>& widenFor)
{
    // The look is stored even when the width stays as it is, so that the next call compares with
    // this one.
    const std::size_t formerLook = std::exchange(origin.look, look);
    const bool hasNewLook = formerLook != look && formerLook != 0; // 0: never seen yet
    const bool isNew = width < 1;
    // A width that a user has dragged stays, even with another font or format. Only one that is
    // below 1, and so not set, is measured.
    if (!isNew && origin.kind == WidthOrigin::Dragged)
        return;
    // A chosen width stays as long as the texts fit tightly. Once one doesn't, it is measured like
    // the others and loses its special standing.
    if (!isNew && !hasNewLook && origin.kind == WidthOrigin::Chosen && widenFor(width, Room::Tight) == width)
        return;
    // With the same look, a width of 240 and a least of 100, measuring starts at 240 and can only
    // grow. A new look starts at 100, and the result may be narrower than before.
    width = widenFor(isNew || hasNewLook ? least : std::max(width, least), Room::Airy);
    origin.kind = WidthOrigin::Measured;
}

/// The font, and what the formats of these fields make of texts. Never 0.
std::size_t CqTableChart::obtainLook(const std::vector<std::string>& fields)
{
    static const auto& plain = *new CqChartDataFormat; // before the reload that makes the field's own
    // The formats are told apart by what they make of fixed samples. Two that give the same texts
    // have the same look, so exchanging them shrinks nothing.
    std::string samples = m_fontName + std::to_string(m_fontSize);
    for (const std::string& field : fields) {
        const CqChartDataFormat* const own = getDataFormat(field);
        const CqChartDataFormat& format = own ? *own : plain;
        samples += format.formatNumber(-1234567.125) + format.formatNumber(1.0)
            + format.formatDateTime(widestMoment, CqChartDataType::DateTime, CqChartAggregateType::None);
    }
    // The lowest bit is set because updateWidth takes 0 as "never seen".
    return std::hash<std::string>()(samples) | 1;
}

void CqTableChart::updateRowHeaderWidth()
{
    std::vector<std::string> fields;
    for (std::uint64_t i = 0; i < obtainRowMetricSize(); ++i)
        fields.push_back(obtainRowMetricChartFieldUUIDAtIndex(i));
    updateWidth(m_leftPanelWidth, m_leftOrigin, obtainLook(fields), leastColumnWidth(),
                [this](int width, Room room) { return widenForRowHeaders(width, room); });
}

void CqTableChart::updateRowTotalWidths()
{
    const std::uint64_t count = obtainValueMetricSize();
    // With another number of values the old edges fit no longer. 0 makes updateWidth treat each
    // width as new.
    if (m_rightPanelWidths.size() != count)
        m_rightPanelWidths.assign(count, 0);
    m_rightOrigins.resize(count);
    int end = 0, formerEnd = 0; // the list holds edges: those behind a column move along
    for (std::uint64_t i = 0; i < count; ++i) {
        // Edges of 100 and 250 give widths of 100 and 150. If the first grows to 130, the edges
        // become 130 and 280. formerEnd follows the old edges, because those before i have been
        // overwritten already.
        int width = m_rightPanelWidths[i] - std::exchange(formerEnd, m_rightPanelWidths[i]);
        updateWidth(width, m_rightOrigins[i], obtainLook({obtainValueMetricChartFieldUUIDAtIndex(i)}),
                    leastWidth, [&](int before, Room room) { return widenForRowTotals(i, before, room); });
        m_rightPanelWidths[i] = end += width;
    }
}

void CqTableChart::updateColumnWidths()
{
    std::vector<std::string> labels;
    for (std::uint64_t column = 0; column < getColumnsCount(); ++column)
        labels.push_back(obtainColumnUUID(column, 0));
    // Brought to the length of the old labels first: takeWidthsAlong reads labels, widths and
    // origins by the same index.
    m_columnOrigins.resize(m_columnLabels.size());
    if (labels != m_columnLabels)
        takeWidthsAlong(std::move(labels));

    // The last dimension stands right above the columns when there is one value.
    std::vector<std::size_t> looks;
    // One look for each value, shared by its columns; otherwise the samples would be formatted
    // again for each column.
    for (std::uint64_t i = 0; i < obtainValueMetricSize(); ++i) {
        std::vector<std::string> fields{obtainValueMetricChartFieldUUIDAtIndex(i)};
        if (hasDimensionTop() && !isColumnHeaderHasValueMetric())
            fields.push_back(obtainColumnMetricChartFieldUUIDAtIndex(obtainColumnMetricSize() - 1));
        looks.push_back(obtainLook(fields));
    }
    std::vector<ValueWidths> values;
    const int least = leastColumnWidth();
    for (std::uint64_t column = 0; column < m_columnWidths.size(); ++column)
        updateWidth(m_columnWidths[column], m_columnOrigins[column],
                    looks[static_cast<std::size_t>(obtainValueMetricLevel(column, 0))], least,
                    [&](int width, Room room) {
                        // The estimate is for setting a width. In the tight check it would widen a
                        // chosen column whose texts still fit.
                        if (room == Room::Airy)
                            width = std::max(width, estimateColumn(column, values, least));
                        return widenForColumn(column, width, room);
                    });
}

/// Users' widths stay with their columns, whatever comes between those. Of columns with the same label,
/// each has its own.
void CqTableChart::takeWidthsAlong(std::vector<std::string> labels)
{
    // Equal keys keep the order in which they came in, and lower_bound finds the first. Two
    // columns "A" with 120 and 200 thus get 120 and 200 again, in that order.
    std::multimap<std::string, std::pair<int, WidthOrigin>> known;
    for (std::size_t i = 0; i < m_columnLabels.size(); ++i)
        known.emplace(std::move(m_columnLabels[i]), std::pair(m_columnWidths[i], m_columnOrigins[i]));
    m_columnLabels = std::move(labels);
    // A column whose label wasn't there before keeps this 0, which makes updateWidth measure it as
    // new.
    m_columnWidths.assign(m_columnLabels.size(), 0);
    m_columnOrigins.assign(m_columnLabels.size(), {});
    for (std::size_t i = 0; i < m_columnLabels.size(); ++i)
        if (const auto found = known.lower_bound(m_columnLabels[i]);
            found != known.end() && found->first == m_columnLabels[i]) {
            std::tie(m_columnWidths[i], m_columnOrigins[i]) = found->second;
            // Taken out, so that the next column with the same label gets the next width.
            known.erase(found);
        }
}

// What texts need: the width comes back, larger where one doesn't fit

int CqTableChart::widen(int width, const std::string& text, const CqTextProperty& property, int around)
{
    if (!m_ruler.isWider(text, property, width - around))
        return width;
    // A text of 300 pixels with 32 around it turns a width of 100 into 332. The limit holds for
    // what a text asks for: a width already beyond 1000 comes back as it is.
    return std::max(width, std::min(m_ruler.width(text, property) + around, greatestWidth));
}

int CqTableChart::widen(int width, const std::string& text, bool isBold, Room room)
{
    CqTextProperty property = getTextProperty();
    // A short text gets the small margin even when the room is airy. One of 90 pixels fits into a
    // width of 100, since 90 + 9 is 99; a longer text of that size would ask for 90 + 32 = 122.
    const bool isShort = text.size() <= longestUnmeasured && m_fontSize <= largestUsualFont;
    if (room == Room::Airy && !isShort)
        return widen(width, text, property, widthAroundText);
    property.font.isBold = isBold;
    return widen(width, text, property, leastWidthAroundText);
}

int CqTableChart::leastColumnWidth()
{
    int width = leastWidth;
    // Makes sure that the placeholders fit with a large font too. estimateColumn skips them for
    // that reason.
    for (const std::string& text : placeholders)
        width = widen(width, text, false, Room::Airy);
    return width;
}

int CqTableChart::widenForRowHeaders(int width, Room room)
{
    // Both captions can stand above or below the row headers, and both are measured as bold.
    for (const std::string& text : {m_totalColumnLabel, obtainRowMetricDisplayName(0)})
        width = widen(width, text, true, room);
    // Stops at the greatest width, since no further text could widen it. Rows that aren't base
    // rows are measured as bold.
    for (std::uint64_t row = 0; row < getRowCount() && width < greatestWidth; ++row)
        width =
            widen(width, obtainRowHeaderDisplayString(row, obtainRowMetricIndex(row)), !isBaseRow(row), room);
    return width;
}

int CqTableChart::widenForRowTotals(std::uint64_t valueMetric, int width, Room room)
{
    width = widen(width,
                  obtainValueMetricSize() == 1 ? m_totalRowLabel : obtainValueMetricDisplayName(valueMetric),
                  true, room);
    // Each total of a row is looked at, but only the largest of the four kinds are formatted and
    // measured, which keeps long tables quick.
    WidestNumbers numbers(getDataFormat(obtainValueMetricChartFieldUUIDAtIndex(valueMetric)));
    numbers.add(obtainTotalOfTotal(valueMetric));
    for (std::uint64_t row = 0; row < getRowCount(); ++row)
        numbers.add(obtainRowTotal(row, valueMetric));
    for (const double number : numbers.get())
        width = widen(width, obtainTotalDisplayString(valueMetric, number), true, room);
    return width;
}

int CqTableChart::widenForColumn(std::uint64_t column, int width, Room room)
{
    for (const std::string& text :
         {obtainColumnHeaderDisplayString(column, 0), obtainColumnTotalDisplayString(column)})
        width = widen(width, text, true, room);

    // With subtotals shown, the cells of the column are measured as bold throughout, even the
    // plain ones.
    const bool isBold = isSubTotal(column) || m_showColumnSubTotal;
    const CqChartDataType type = obtainValueDataType(column, 0);
    const CqChartAggregateType aggregate = obtainValueAggregateType(column, 0);
    const bool isNumeric = CqTableChartDataProvider::dataIsNumber(type, aggregate);
    const std::string uuid = obtainValueChartFieldUUIDAtIndex(column, 0);
    const CqChartDataFormat* const format = getDataFormat(uuid);
    // One wide sample stands for all moments, so the cells needn't be visited. If the format
    // returns the sample unchanged, it says nothing about the real texts, and those are measured
    // below.
    if (format && !isNumeric && type != CqChartDataType::String)
        if (const std::string sample = format->formatDateTime(widestMoment, type, aggregate);
            sample != widestMoment)
            return widen(width, sample, isBold, room);

    WidestNumbers numbers(format);
    // Numbers are only collected here. What has no number, such as a placeholder, is measured at
    // once by its text.
    _visitShownCells(_obtainColumnIndex(column), [&](const std::string& text, double number) {
        if (isNumeric && std::abs(number) < -cqTableNoNumber)
            numbers.add(number);
        else
            width = widen(width, text, isBold, room);
    });
    for (const double number : numbers.get())
        width = widen(width, formatNumber(number, {}, uuid), isBold, room);
    return width;
}

// Fitting

void CqTableChart::autoResizeColumn(Region type, std::uint64_t index)
{
    if (type == Region::LeftTop) {
        // Starts from the least width rather than the present one, so fitting can also make the
        // headers narrower.
        m_leftPanelWidth = widenForRowHeaders(leastColumnWidth(), Room::Airy);
        m_leftOrigin.kind = WidthOrigin::Chosen;
    } else if (type == Region::Top && index < m_columnWidths.size()) {
        m_columnWidths[index] = widenForColumn(index, leastColumnWidth(), Room::Airy);
        m_columnOrigins[index].kind = WidthOrigin::Chosen;
    } else if (type == Region::RightTop && index < m_rightPanelWidths.size()) {
        const int start = index == 0 ? 0 : m_rightPanelWidths[index - 1];
        // With edges of 100, 250 and 400 and a need of 200 for index 1, the change is 100 + 200 -
        // 250 = 50, and the edges become 100, 300 and 450. The columns behind keep their widths.
        const int change =
            start + widenForRowTotals(index, leastWidth, Room::Airy) - m_rightPanelWidths[index];
        for (std::size_t i = index; i < m_rightPanelWidths.size(); ++i)
            m_rightPanelWidths[i] += change;
        m_rightOrigins[index].kind = WidthOrigin::Chosen;
    } else if (type != Region::Top && type != Region::RightTop) {
        // Other regions have no width to fit, so no layout is asked for.
        return;
    }
    setRequireToVerifyLayout(true);
}

// The first width of a column: with more room than its figures take, so that they may grow

/// What formatting adds to the raw texts of a value. It stands in for formatting them all.
struct CqTableChart::ValueWidths
{
    // May be negative, when a format shortens texts. Without a format both extras stay 0, and raw
    // texts count as they are.
    long long extraLength = 0;
    int extraWidth = 0;
    bool isNumeric = false;

    /// A format that shortens texts may still show wide letters.
    bool isLong(const std::string& text) const
    {
        // The sum is unsigned on purpose: with an extra of -9, a text of 17 bytes gives 8 and
        // isn't long, while one of 5 bytes wraps around to a huge number and counts as long.
        return static_cast<std::uint64_t>(extraLength) + text.size() > longestUnmeasured;
    }
};

/// `values` is filled when a column asks first: mostly, all widths are known.
int CqTableChart::estimateColumn(std::uint64_t column, std::vector<ValueWidths>& values, int least)
{
    const CqTextProperty property = getTextProperty();
    const auto cellWidth = [&](const std::string& text) {
        return m_ruler.width(text, property) + widthAroundText;
    };
    // Starts behind what is there, so the samples are formatted once, for the first column that
    // asks, and reused by the rest.
    for (std::uint64_t i = values.size(); i < obtainValueMetricSize(); ++i) {
        const auto index = static_cast<long long>(i);
        const CqChartDataType type = obtainValueDataType(index);
        const CqChartAggregateType aggregate = obtainValueAggregateType(index);
        const CqChartDataFormat* const format = getDataFormat(obtainValueMetricChartFieldUUIDAtIndex(i));
        ValueWidths& value = values.emplace_back();
        value.isNumeric = CqTableChartDataProvider::dataIsNumber(type, aggregate);
        if (!format)
            continue;
        if (value.isNumeric) {
            // The whole sample counts as an addition, not just what the format adds to the digit.
            // This is part of the room in which figures may grow.
            const std::string sample = format->formatNumber(0.0);
            value.extraLength = static_cast<long long>(sample.size());
            value.extraWidth = cellWidth(sample);
        } else if (type != CqChartDataType::String) {
            const std::string sample = format->formatDateTime(momentSample, type, aggregate);
            // The size of the array includes its closing zero, which the 1 makes up for: a sample
            // of 10 bytes gives 10 - 20 + 1 = -9, against the 19 characters of the raw text.
            value.extraLength = static_cast<long long>(sample.size()) - std::ssize(momentSample) + 1;
            // The room around the text is in both terms and cancels out, which leaves the
            // difference of the bare texts.
            value.extraWidth = cellWidth(sample) - cellWidth(momentSample);
        }
    }

    const long long valueIndex = obtainValueMetricLevel(column, 0);
    // An index outside the list, a negative one included since the cast makes it huge, gets the
    // defaults.
    const ValueWidths value =
        static_cast<std::size_t>(valueIndex) < values.size() ? values[valueIndex] : ValueWidths();
    int width = least;
    // Gives false once the greatest width is reached, when further texts can't change the result.
    // Short texts and placeholders are passed over because the least width has room for them.
    const auto fit = [&](const std::string& text) {
        if (value.isLong(text) && std::ranges::find(placeholders, text) == placeholders.end())
            width = widen(width, text, property, widthAroundText + value.extraWidth);
        return width < greatestWidth;
    };
    // The total is often the longest figure of its column, so it goes first and may spare the
    // visit to the cells.
    if (const double total = obtainColumnTotal(column); std::abs(total) < -cqTableNoNumber)
        fit(cqDoubleToString(total, 2));
    if (width < greatestWidth)
        _visitColumnTexts(_obtainColumnIndex(column), valueIndex, value.isNumeric, isSubTotal(column), fit);
    return width;
}

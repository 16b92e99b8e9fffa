#include "charts/table/CqTableWidths.h"

#include "charts/table/CqTableChart.h"
#include "foundation/CqText.h"
#include "render/CqTableTextRuler.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

namespace
{

// Pixels.
constexpr int widthAroundText = 32;
constexpr int leastWidthAroundText = 9; // a margin and a line
constexpr int leastWidth = 100;
constexpr int greatestWidth = 1000;
constexpr int leastDragged = 8;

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
    explicit WidestNumbers(const CqChartDataFormat* format)
        : m_divider(format && format->getDivider() > 0.0 ? format->getDivider() : 1.0)
    {
    }

    void add(double number)
    {
        if (!(std::abs(number) < -cqTableNoNumber))
            return;
        const double shown = number / m_divider;
        const bool isWhole = shown == std::trunc(shown); // mostly without decimals
        double& largest = m_largest[2 * isWhole + (number < 0.0)];
        if (std::abs(number) > std::abs(largest))
            largest = number;
    }
    const std::array<double, 4>& get() const { return m_largest; }

private:
    double m_divider;
    std::array<double, 4> m_largest{};
};

} // namespace

CqTableWidths::CqTableWidths(CqTableChart& table, CqTableTextRuler& ruler) : m_table(table), m_ruler(ruler) {}

// What they are

std::vector<int> CqTableWidths::columns() const
{
    std::vector<int> widths;
    std::ranges::transform(m_columns, std::back_inserter(widths), &Column::width);
    return widths;
}

std::vector<std::string> CqTableWidths::columnLabels() const
{
    std::vector<std::string> labels;
    std::ranges::transform(m_columns, std::back_inserter(labels), &Column::label);
    return labels;
}

std::vector<int> CqTableWidths::rowTotalEnds() const
{
    std::vector<int> ends;
    int end = 0;
    for (const Column& column : m_rowTotals)
        ends.push_back(end += column.width);
    return ends;
}

int CqTableWidths::rowTotals() const
{
    return m_rowTotals.empty() ? 0 : rowTotalEnds().back();
}

// What texts and users want

void CqTableWidths::restoreRowHeaders(int width)
{
    m_rowHeaders = {.width = width};
    forgetTexts();
}

void CqTableWidths::restoreRowTotals(const std::vector<int>& ends)
{
    m_rowTotals.clear();
    int start = 0;
    for (const int end : ends)
        m_rowTotals.push_back({.width = end - std::exchange(start, end)});
    forgetTexts();
}

void CqTableWidths::restoreColumns(std::vector<std::string> labels, const std::vector<int>& widths)
{
    m_columns.clear();
    for (std::size_t i = 0; i < labels.size() && i < widths.size(); ++i)
        m_columns.push_back({std::move(labels[i]), widths[i]});
    forgetTexts();
}

void CqTableWidths::dragRowHeaders(int width)
{
    m_rowHeaders.width = std::max(width, leastDragged);
    m_rowHeaders.origin = Origin::Dragged;
}

void CqTableWidths::dragColumn(std::uint64_t column, int width)
{
    if (column >= m_columns.size())
        return;
    m_columns[column].width = std::max(width, leastDragged);
    m_columns[column].origin = Origin::Dragged;
}

void CqTableWidths::dragRowTotal(std::uint64_t column, int width, int room)
{
    if (column >= m_rowTotals.size())
        return;
    Column& dragged = m_rowTotals[column];
    Column* const next = column + 1 < m_rowTotals.size() ? &m_rowTotals[column + 1] : nullptr;
    const int greatest =
        next ? dragged.width + next->width - leastDragged : room - (rowTotals() - dragged.width);
    width = std::max(std::min(width, greatest), leastDragged);
    if (next)
        next->width -= width - dragged.width;
    dragged.width = width;
    dragged.origin = Origin::Dragged;
}

void CqTableWidths::fit(CqTablePanelType type, std::uint64_t index)
{
    const auto choose = [](Column& column, int width) {
        column.width = width;
        column.origin = Origin::Chosen;
    };
    if (type == CqTablePanelType::LeftTop)
        choose(m_rowHeaders, widenForRowHeaders(leastColumn(), Room::Airy));
    else if (type == CqTablePanelType::Top && index < m_columns.size())
        choose(m_columns[index], widenForColumn(index, leastColumn(), Room::Airy));
    else if (type == CqTablePanelType::RightTop && index < m_rowTotals.size())
        choose(m_rowTotals[index], widenForRowTotals(index, leastWidth, Room::Airy));
}

// Keeping them up to date

/// Changes with all that widths depend on, but for the formats.
std::string CqTableWidths::describe(unsigned preparation) const
{
    std::string text;
    for (const int number :
         {static_cast<int>(preparation), m_table.getFontSize(),
          static_cast<int>(m_table.getShowRowSubTotal()), static_cast<int>(m_table.getShowColumnSubTotal())})
        text += std::to_string(number) + ' ';
    for (const std::string& caption :
         {m_table.getFontName(), m_table.getTotalRightLabel(), m_table.getTotalBottomLabel(),
          m_table.getRowSubtotalLabel(), m_table.getColumnSubtotalLabel()})
        text += caption + '\n';
    return text;
}

void CqTableWidths::update(unsigned preparation)
{
    std::string description = describe(preparation);
    if (description == m_description)
        return;
    m_description = std::move(description);
    if (m_table.hasDimensionLeft())
        updateRowHeaders();
    if (m_table.hasRowTotal())
        updateRowTotals();
    updateColumns();
}

/// Nothing shrinks but for another look: or a table that reloads each second would wobble.
void CqTableWidths::update(Column& column, std::size_t look, int least,
                           const std::function<int(int, Room)>& widenFor)
{
    const std::size_t formerLook = std::exchange(column.look, look);
    const bool hasNewLook = formerLook != look && formerLook != 0; // 0: never seen yet
    const bool isNew = column.width < 1;
    if (!isNew && column.origin == Origin::Dragged)
        return;
    if (!isNew && !hasNewLook && column.origin == Origin::Chosen
        && widenFor(column.width, Room::Tight) == column.width)
        return;
    column.width = widenFor(isNew || hasNewLook ? least : std::max(column.width, least), Room::Airy);
    column.origin = Origin::Measured;
}

/// The font, and what the formats of these fields make of texts. Never 0.
std::size_t CqTableWidths::obtainLook(const std::vector<std::string>& fields) const
{
    static const auto& plain = *new CqChartDataFormat; // before the reload that makes the field's own
    std::string samples = m_table.getFontName() + std::to_string(m_table.getFontSize());
    for (const std::string& field : fields) {
        const CqChartDataFormat* const own = m_table.getDataFormat(field);
        const CqChartDataFormat& format = own ? *own : plain;
        samples += format.formatNumber(-1234567.125) + format.formatNumber(1.0)
            + format.formatDateTime(widestMoment, CqChartDataType::DateTime, CqChartAggregateType::None);
    }
    return std::hash<std::string>()(samples) | 1;
}

void CqTableWidths::updateRowHeaders()
{
    std::vector<std::string> fields;
    for (std::uint64_t i = 0; i < m_table.obtainRowMetricSize(); ++i)
        fields.push_back(m_table.obtainRowMetricChartFieldUUIDAtIndex(i));
    update(m_rowHeaders, obtainLook(fields), leastColumn(),
           [this](int width, Room room) { return widenForRowHeaders(width, room); });
}

void CqTableWidths::updateRowTotals()
{
    const std::uint64_t count = m_table.obtainValueMetricSize();
    if (m_rowTotals.size() != count)
        m_rowTotals.assign(count, {});
    for (std::uint64_t i = 0; i < count; ++i)
        update(m_rowTotals[i], obtainLook({m_table.obtainValueMetricChartFieldUUIDAtIndex(i)}), leastWidth,
               [this, i](int width, Room room) { return widenForRowTotals(i, width, room); });
}

void CqTableWidths::updateColumns()
{
    std::vector<std::string> labels;
    for (std::uint64_t column = 0; column < m_table.getColumnsCount(); ++column)
        labels.push_back(m_table.obtainColumnUUID(column, 0));
    if (!std::ranges::equal(labels, m_columns, {}, {}, &Column::label))
        takeAlong(std::move(labels));

    // The last dimension stands right above the columns when there is one value.
    std::vector<std::size_t> looks;
    for (std::uint64_t i = 0; i < m_table.obtainValueMetricSize(); ++i) {
        std::vector<std::string> fields{m_table.obtainValueMetricChartFieldUUIDAtIndex(i)};
        if (m_table.hasDimensionTop() && !m_table.isColumnHeaderHasValueMetric())
            fields.push_back(
                m_table.obtainColumnMetricChartFieldUUIDAtIndex(m_table.obtainColumnMetricSize() - 1));
        looks.push_back(obtainLook(fields));
    }
    std::vector<Value> values;
    const int least = leastColumn();
    for (std::uint64_t column = 0; column < m_columns.size(); ++column)
        update(m_columns[column], looks[static_cast<std::size_t>(m_table.obtainValueMetricLevel(column, 0))],
               least, [&](int width, Room room) {
                   if (room == Room::Airy)
                       width = std::max(width, estimateColumn(column, values, least));
                   return widenForColumn(column, width, room);
               });
}

/// Users' widths stay with their columns, whatever comes between those. Of columns with the same label,
/// each has its own.
void CqTableWidths::takeAlong(std::vector<std::string> labels)
{
    std::multimap<std::string, Column> known;
    for (Column& column : m_columns)
        known.emplace(column.label, std::move(column));
    m_columns.clear();
    for (std::string& label : labels) {
        const auto found = known.lower_bound(label);
        const bool isKnown = found != known.end() && found->first == label;
        m_columns.push_back(isKnown ? std::move(found->second) : Column{std::move(label)});
        if (isKnown)
            known.erase(found);
    }
}

// What texts need: the width comes back, larger where one doesn't fit

int CqTableWidths::widen(int width, const std::string& text, const CqTextProperty& property, int around) const
{
    if (!m_ruler.isWider(text, property, width - around))
        return width;
    return std::max(width, std::min(m_ruler.width(text, property) + around, greatestWidth));
}

int CqTableWidths::widen(int width, const std::string& text, bool isBold, Room room) const
{
    CqTextProperty property = m_table.getTextProperty();
    const bool isShort = text.size() <= longestUnmeasured && m_table.getFontSize() <= largestUsualFont;
    if (room == Room::Airy && !isShort)
        return widen(width, text, property, widthAroundText);
    property.font.isBold = isBold;
    return widen(width, text, property, leastWidthAroundText);
}

int CqTableWidths::leastColumn() const
{
    int width = leastWidth;
    for (const std::string& text : placeholders)
        width = widen(width, text, false, Room::Airy);
    return width;
}

int CqTableWidths::widenForRowHeaders(int width, Room room) const
{
    for (const std::string& text : {m_table.getTotalBottomLabel(), m_table.obtainRowMetricDisplayName(0)})
        width = widen(width, text, true, room);
    for (std::uint64_t row = 0; row < m_table.getRowCount() && width < greatestWidth; ++row)
        width = widen(width, m_table.obtainRowHeaderDisplayString(row, m_table.obtainRowMetricIndex(row)),
                      !m_table.isBaseRow(row), room);
    return width;
}

int CqTableWidths::widenForRowTotals(std::uint64_t valueMetric, int width, Room room) const
{
    width = widen(width,
                  m_table.obtainValueMetricSize() == 1 ? m_table.getTotalRightLabel()
                                                       : m_table.obtainValueMetricDisplayName(valueMetric),
                  true, room);
    WidestNumbers numbers(m_table.getDataFormat(m_table.obtainValueMetricChartFieldUUIDAtIndex(valueMetric)));
    numbers.add(m_table.obtainTotalOfTotal(valueMetric));
    for (std::uint64_t row = 0; row < m_table.getRowCount(); ++row)
        numbers.add(m_table.obtainRowTotal(row, valueMetric));
    for (const double number : numbers.get())
        width = widen(width, m_table.obtainTotalDisplayString(valueMetric, number), true, room);
    return width;
}

int CqTableWidths::widenForColumn(std::uint64_t column, int width, Room room) const
{
    for (const std::string& text :
         {m_table.obtainColumnHeaderDisplayString(column, 0), m_table.obtainColumnTotalDisplayString(column)})
        width = widen(width, text, true, room);

    const bool isBold = m_table.isSubTotal(column) || m_table.getShowColumnSubTotal();
    const CqChartDataType type = m_table.obtainValueDataType(column, 0);
    const CqChartAggregateType aggregate = m_table.obtainValueAggregateType(column, 0);
    const bool isNumeric = CqTableChartDataProvider::dataIsNumber(type, aggregate);
    const std::string uuid = m_table.obtainValueChartFieldUUIDAtIndex(column, 0);
    const CqChartDataFormat* const format = m_table.getDataFormat(uuid);
    if (format && !isNumeric && type != CqChartDataType::String)
        if (const std::string sample = format->formatDateTime(widestMoment, type, aggregate);
            sample != widestMoment)
            return widen(width, sample, isBold, room);

    WidestNumbers numbers(format);
    m_table.visitShownCells(column, [&](const std::string& text, double number) {
        if (isNumeric && std::abs(number) < -cqTableNoNumber)
            numbers.add(number);
        else
            width = widen(width, text, isBold, room);
    });
    for (const double number : numbers.get())
        width = widen(width, m_table.obtainTotalDisplayString(column, number), isBold, room);
    return width;
}

// The first width of a column: with more room than its figures take, so that they may grow

/// What formatting adds to the raw texts of a value. It stands in for formatting them all.
struct CqTableWidths::Value
{
    long long extraLength = 0;
    int extraWidth = 0;
    bool isNumeric = false;

    /// A format that shortens texts may still show wide letters.
    bool isLong(const std::string& text) const
    {
        return static_cast<std::uint64_t>(extraLength) + text.size() > longestUnmeasured;
    }
};

/// `values` is filled when a column asks first: mostly, all widths are known.
int CqTableWidths::estimateColumn(std::uint64_t column, std::vector<Value>& values, int least) const
{
    const CqTextProperty property = m_table.getTextProperty();
    const auto cellWidth = [&](const std::string& text) {
        return m_ruler.width(text, property) + widthAroundText;
    };
    for (std::uint64_t i = values.size(); i < m_table.obtainValueMetricSize(); ++i) {
        const auto index = static_cast<long long>(i);
        const CqChartDataType type = m_table.obtainValueDataType(index);
        const CqChartAggregateType aggregate = m_table.obtainValueAggregateType(index);
        const CqChartDataFormat* const format =
            m_table.getDataFormat(m_table.obtainValueMetricChartFieldUUIDAtIndex(i));
        Value& value = values.emplace_back();
        value.isNumeric = CqTableChartDataProvider::dataIsNumber(type, aggregate);
        if (!format)
            continue;
        if (value.isNumeric) {
            const std::string sample = format->formatNumber(0.0);
            value.extraLength = static_cast<long long>(sample.size());
            value.extraWidth = cellWidth(sample);
        } else if (type != CqChartDataType::String) {
            const std::string sample = format->formatDateTime(momentSample, type, aggregate);
            value.extraLength = static_cast<long long>(sample.size()) - std::ssize(momentSample) + 1;
            value.extraWidth = cellWidth(sample) - cellWidth(momentSample);
        }
    }

    const long long valueIndex = m_table.obtainValueMetricLevel(column, 0);
    const Value value = static_cast<std::size_t>(valueIndex) < values.size() ? values[valueIndex] : Value();
    int width = least;
    const auto fit = [&](const std::string& text) {
        if (value.isLong(text) && std::ranges::find(placeholders, text) == placeholders.end())
            width = widen(width, text, property, widthAroundText + value.extraWidth);
        return width < greatestWidth;
    };
    if (const double total = m_table.obtainColumnTotal(column); std::abs(total) < -cqTableNoNumber)
        fit(cqDoubleToString(total, 2));
    if (width < greatestWidth)
        m_table.visitColumnTexts(column, valueIndex, value.isNumeric, m_table.isSubTotal(column), fit);
    return width;
}

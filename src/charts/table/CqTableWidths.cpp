/*
 * Measures how wide a table's row headers, columns and row totals must be, and reconciles that
 * with widths that users dragged or a text restored. `update` must run before widths are read or
 * fitted: unless its description of the table is unchanged, it reads the cells that may be widest,
 * measures them into `Needs` and lets `adapt` decide on each width. Hashes in `Column` tell which
 * of these steps can be skipped. Restoring widths clears `m_description`, so that the next
 * `update` measures again. Columns are matched by label and place, not by index, so a dragged
 * width survives while its column is away.
 */
#include "charts/table/CqTableWidths.h"

#include "chart/CqCalendarWords.h"
#include "charts/table/CqTableChart.h"
#include "foundation/CqDecimals.h"
#include "foundation/CqText.h"
#include "render/CqTableTextRuler.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <map>
#include <set>

namespace
{

// Pixels.
constexpr int widthAroundText = 32;
constexpr int leastWidthAroundText = 9; // a margin and a line
constexpr int leastWidth = 100;
// Caps what is measured, not what users drag or texts restore.
constexpr int greatestWidth = 1000;
constexpr int leastDragged = 8; // closed: nothing else makes a column so narrow

constexpr std::size_t mostAbsent = 200;

constexpr std::string_view widestMoment = "2027-09-22 22:22:22"; ///< a Wednesday in September
/// Shorter texts fit into every column, whatever their letters, as long as the font isn't large.
constexpr std::size_t longestUnmeasured = 8; // bytes
constexpr int largestUsualFont = 12;

// Names of widths, or their beginnings. The index of a row total follows, or the label of a column.
const std::string rowHeadersName = "m_leftPanelWidth";
// These beginnings are part of the names that `dragged` hands out and `restoreDragged` looks up:
// spelled otherwise, names from earlier texts would match no column.
const std::string rowTotalNames = "m_rightPanelWidths.";
const std::string columnNames = "m_columnWidths.";

/// Every column has room for these.
const std::vector<std::string> placeholders{"(Blank)", "(Null)", "(N/A)"};

/// Of all parts together. Never 0.
template<class... Parts>
std::size_t hashOf(const Parts&... parts)
{
    std::size_t hash = 0;
    ((hash = (hash ^ std::hash<Parts>()(parts)) * 0x9E3779B97F4A7C15), ...);
    // Columns keep 0 for "never seen yet", so the lowest bit is set whatever the parts were.
    return hash | 1;
}

/// Whether it is one as the provider delivers them, and no word in its place.
bool isMoment(const std::string& text, CqChartDataType type)
{
    const bool holdsMoments =
        type == CqChartDataType::Date || type == CqChartDataType::Time || type == CqChartDataType::DateTime;
    return holdsMoments && !text.empty() && '0' <= text[0] && text[0] <= '9';
}

/// That with the longest names of month and weekday.
std::string widestDay(const CqCalendarWords& words)
{
    // Gives an index, the first one among names of equal length. Length is in bytes, not in
    // pixels.
    const auto longest = [](const auto& names) {
        return std::ranges::max_element(names, {}, &std::string::size) - names.begin();
    };
    // `std::chrono` counts months from 1 but weekdays from 0, which is Sunday, so just the month's
    // index is shifted. `words.weekdays` has to begin with Sunday.
    const auto month = std::chrono::year(2027) / static_cast<int>(longest(words.months) + 1);
    const std::chrono::weekday weekday(static_cast<unsigned>(longest(words.weekdays)));
    const std::chrono::sys_days start(month / 20);
    // The difference of weekdays is 0 to 6, so the day lies between 20 and 26: it exists in every
    // month and has two digits. For September and Wednesday, the 20th is a Monday, 2 days are
    // added, and the result is "2027-09-22".
    const auto day = 20 + (weekday - std::chrono::weekday(start)).count();
    // Adding 100 and dropping the first digit keeps the leading zero: 9 becomes "109", then "09".
    return "2027-" + std::to_string(100 + static_cast<unsigned>(month.month())).substr(1) + "-"
        + std::to_string(day);
}

/// The widest one takes the place of any day or month, also of "2021-3-4". The time behind it stays.
void widenDay(std::string& text, const std::string& widestDay)
{
    constexpr std::size_t month = 5; // where it begins
    if (text.size() <= month || text[month - 1] != '-')
        return;
    const auto endOfNumber = [&text](std::size_t i) {
        while (i < text.size() && '0' <= text[i] && text[i] <= '9')
            ++i;
        return i;
    };
    // "2021-3-4 10:31" has its month end at 6 and its day at 8, and becomes "2027-09-22 10:31".
    // "2021-03" has no day and becomes "2027-09".
    const std::size_t monthEnd = endOfNumber(month);
    if (monthEnd == month || monthEnd > month + 2)
        return; // "2021-Q3", "1-12-2021"
    // The text may end with its month: a `std::string` may be read at its size and gives a null
    // character there.
    if (text[monthEnd] == '-')
        text.replace(0, endOfNumber(monthEnd + 1), widestDay);
    else
        text.replace(0, monthEnd, widestDay.substr(0, month + 2));
}

/// Of moments with texts of one length, one stands for all: that with the longest names of month and day. Only a
/// month or weekday alone, "9" or "12", has a name of its own. False where it is there already.
bool addMoment(std::vector<std::string>& moments, std::string text, const std::string& widestDay)
{
    // Widening comes before comparing, so that "2021-3-4" and "2021-11-30" become the same ten
    // characters and count as one.
    widenDay(text, widestDay);
    constexpr std::size_t longestNumber = 2;
    const auto standsForIt = [&text](const std::string& known) {
        return text.size() > longestNumber ? known.size() == text.size() : known == text;
    };
    if (std::ranges::any_of(moments, standsForIt))
        return false;
    moments.push_back(std::move(text));
    return true;
}

// No format, or a divider of 0 or below, counts as 1, so callers may divide by the result.
double dividerOf(const CqChartDataFormat* format)
{
    return format && format->getDivider() > 0.0 ? format->getDivider() : 1.0;
}

} // namespace

/// What the columns of one value have in common.
struct CqTableWidths::Value
{
    CqChartDataType type;
    bool isNumeric;
    CqChartAggregateType aggregate;
    const CqChartDataFormat* format; ///< null before the first reload
    std::size_t source;              ///< changes with what `readColumn` would find
    // Changes with the font and the formats, and tells `adapt` that a width may shrink.
    std::size_t look;
};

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
    // Adds up as it goes: widths of 100 and 120 give ends of 100 and 220. `restoreRowTotals`
    // undoes this.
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

std::pair<std::string, int> CqTableWidths::nameOf(std::uint64_t column) const
{
    // An index past the end gives an empty label and place 0.
    if (column >= m_columns.size())
        return {};
    return {m_columns[column].label, m_columns[column].place};
}

// Looks just at columns that are there: one that waits in `m_absent` has no index and isn't found.
std::optional<std::uint64_t> CqTableWidths::findColumn(const std::pair<std::string, int>& name) const
{
    for (std::uint64_t i = 0; i < m_columns.size(); ++i)
        if (m_columns[i].place == name.second && m_columns[i].label == name.first)
            return i;
    return std::nullopt;
}

int CqTableWidths::widestFigure() const
{
    int widest = 0;
    // A column dragged narrower than its figures counts with its own width: 60 wide with 90
    // needed, it adds 60.
    for (const Column& column : m_columns)
        widest = std::max(widest, std::min(column.width, column.needs.figures));
    return widest;
}

// What texts and users want

void CqTableWidths::restoreRowHeaders(int width)
{
    // Replaces the whole column, so its hashes return to 0, the next update reads and measures it
    // anew, and a former drag is forgotten.
    m_rowHeaders = {.width = width};
    m_description.clear();
}

void CqTableWidths::restoreRowTotals(const std::vector<int>& ends)
{
    m_rowTotals.clear();
    int start = 0;
    // `exchange` returns the former end and keeps the new one: ends of 100 and 220 give widths of
    // 100 and 120.
    for (const int end : ends)
        m_rowTotals.push_back({.width = end - std::exchange(start, end)});
    m_description.clear();
}

void CqTableWidths::restoreColumns(std::vector<std::string> labels, const std::vector<int>& widths)
{
    m_columns.clear();
    m_absent.clear();
    std::map<std::string, int> counts;
    for (std::size_t i = 0; i < labels.size() && i < widths.size(); ++i) {
        // Counted before the label is moved away below. Labels A, B, A get the places 0, 0, 1.
        const int place = counts[labels[i]]++;
        m_columns.push_back({.label = std::move(labels[i]), .width = widths[i], .place = place});
    }
    m_description.clear();
}

/// Calls `visit` with each column that is there, and with its name in two parts.
template<class Widths, class Visit>
void CqTableWidths::visitNamed(Widths& widths, Visit visit)
{
    // `Widths` is const for `dragged`, but not for the methods that restore, which change the
    // columns they visit. A row total has its index for a label, so its name holds as long as the
    // values keep their order.
    visit(rowHeadersName, std::string(), widths.m_rowHeaders);
    for (std::size_t i = 0; i < widths.m_rowTotals.size(); ++i)
        visit(rowTotalNames, std::to_string(i), widths.m_rowTotals[i]);
    for (auto& column : widths.m_columns)
        visit(columnNames, column.label, column);
}

std::vector<CqTableWidths::Dragged> CqTableWidths::dragged() const
{
    std::vector<Dragged> list;
    const auto add = [&list](const std::string& names, const std::string& label, const Column& column) {
        if (column.origin == Origin::Dragged)
            list.push_back({names + label, column.place, column.width, column.figures});
    };
    visitNamed(*this, add);
    // Without these, a text written while a filter hides a column would lose its width.
    for (const Column& column : m_absent)
        add(columnNames, column.label, column);
    return list;
}

void CqTableWidths::restoreDragged(const std::vector<Dragged>& columns)
{
    // Points into the list that was passed. Of two entries with the same name and place, the last
    // one counts.
    std::map<std::pair<std::string, int>, const Dragged*> known;
    for (const Dragged& dragged : columns)
        known[{dragged.name, dragged.place}] = &dragged;
    visitNamed(*this, [&known](const std::string& names, const std::string& label, Column& column) {
        const auto found = known.find({names + label, column.place});
        // Runs for columns without an entry too: those that were dragged until now become chosen.
        markDragged(column, found != known.end());
        if (found == known.end())
            return;
        // Must follow `markDragged`, which has set this to what was measured here, and that may
        // still be 0. The width isn't taken from the entry: it has to be restored before.
        column.figures = found->second->figures;
        known.erase(found);
    });
    if (m_rowHeaders.origin == Origin::Chosen) // texts that name all dragged ones have measured it
        m_rowHeaders.origin = Origin::Measured;
    m_absent.clear();
    // Entries still in `known` found no column. They wait in `m_absent`, with the beginning cut
    // off their names, until `takeAlong` meets their label and place. Row totals have no such
    // list, so theirs are dropped.
    for (const Dragged& dragged : columns)
        if (dragged.name.starts_with(columnNames) && known.contains({dragged.name, dragged.place}))
            m_absent.push_back({.label = dragged.name.substr(columnNames.size()),
                                .width = dragged.width,
                                .origin = Origin::Dragged,
                                .place = dragged.place,
                                .figures = dragged.figures});
}

void CqTableWidths::restoreDragged(const std::vector<std::string>& names)
{
    // Names alone don't tell what figures needed at the time of the drag. Right after
    // `restoreColumns` that counts as 0, so the next update widens a dragged column that cuts its
    // figures, unless it is closed.
    const std::set<std::string> known(names.begin(), names.end());
    visitNamed(*this, [&known](const std::string& names, const std::string& label, Column& column) {
        markDragged(column, known.contains(names + label));
    });
}

void CqTableWidths::markDragged(Column& column, bool isDragged)
{
    if (isDragged)
        column.origin = Origin::Dragged;
    else if (column.origin == Origin::Dragged)
        column.origin = Origin::Chosen;
    // `adapt` compares with this from now on: figures that are cut at present stay cut until wider
    // ones come.
    column.figures = column.needs.figures;
}

void CqTableWidths::drag(Column& column, int width)
{
    column.width = std::max(width, leastDragged);
    markDragged(column, true);
}

void CqTableWidths::dragRowHeaders(int width)
{
    drag(m_rowHeaders, width);
}

void CqTableWidths::dragColumn(std::uint64_t column, int width)
{
    if (column < m_columns.size())
        drag(m_columns[column], width);
}

void CqTableWidths::dragRowTotal(std::uint64_t column, int width, int room)
{
    if (column >= m_rowTotals.size())
        return;
    Column& dragged = m_rowTotals[column];
    Column* const next = column + 1 < m_rowTotals.size() ? &m_rowTotals[column + 1] : nullptr;
    // The neighbour may shrink to 8: with widths of 100 and 120, the first can reach 212. The last
    // one has no neighbour and gets what the others leave of `room`.
    const int greatest =
        next ? dragged.width + next->width - leastDragged : room - (rowTotals() - dragged.width);
    // The lower bound is applied last, so it wins where `room` is too small for both.
    width = std::max(std::min(width, greatest), leastDragged);
    // The neighbour goes first, as its new width is computed from the old `dragged.width`, which
    // the next call overwrites. Dragging 100 to 150 takes 50 from its 120 and leaves 70.
    if (next)
        drag(*next, next->width - (width - dragged.width)); // or it would take its room back
    drag(dragged, width);
}

void CqTableWidths::fit(CqTablePanelType type, std::uint64_t index)
{
    // Measures nothing: it uses the needs of the last update. Replacing the origin also ends a
    // drag.
    const auto choose = [](Column& column, int least, Origin origin) {
        column.width = std::max(least, column.needs.airy);
        column.origin = origin;
    };
    if (type == CqTablePanelType::LeftTop)
        choose(m_rowHeaders, m_leastColumn, Origin::Measured); // which gives the same width
    else if (type == CqTablePanelType::Top && index < m_columns.size())
        choose(m_columns[index], m_leastColumn, Origin::Chosen);
    else if (type == CqTablePanelType::RightTop && index < m_rowTotals.size())
        choose(m_rowTotals[index], leastWidth, Origin::Chosen);
}

// Keeping them up to date

/// Changes with all that widths depend on, but for the formats.
std::string CqTableWidths::describe(unsigned preparation) const
{
    // The separators keep neighbours apart: without them, 1 and 12 would read like 11 and 2. The
    // result is never empty, so it differs from a cleared `m_description`.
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
    m_preparation = preparation;
    m_plain = m_bold = m_table.getTextProperty();
    m_bold.font.isBold = true;
    // The fonts have to be set before this measures, and `m_leastColumn` before row headers and
    // columns take it as their least width.
    Needs placeholder;
    for (const std::string& text : placeholders)
        addText(placeholder, text, false);
    m_leastColumn = std::max(leastWidth, placeholder.airy);
    if (m_table.hasDimensionLeft())
        updateRowHeaders();
    if (m_table.hasRowTotal())
        updateRowTotals();
    updateColumns();
}

/// Nothing shrinks but for another look: or a table that reloads each second would wobble.
void CqTableWidths::adapt(Column& column, std::size_t look, int least)
{
    // Stored before any return, so that a closed or dragged column doesn't take an old change of
    // look for a new one later.
    const std::size_t formerLook = std::exchange(column.look, look);
    const bool hasNewLook = formerLook != look && formerLook != 0; // 0: never seen yet
    const bool isNew = column.width < 1;
    if (column.width == leastDragged)
        return;
    // Dragged to 60 while its figures needed 90, it stays at 60. When they need 110 later, both
    // `figures` and the width become 110. Had it been 200 wide, only `figures` would change.
    if (column.origin == Origin::Dragged && !isNew) {
        if (column.needs.figures > column.figures) { // or the user wants them cut
            column.figures = column.needs.figures;
            column.width = std::max(column.width, column.figures);
        }
        return;
    }
    // At 150, a chosen column stays while `tight` is 140. With a `tight` of 160 and an `airy` of
    // 183 it goes on to 183 and counts as measured from then on.
    if (!isNew && !hasNewLook && column.origin == Origin::Chosen && column.needs.tight <= column.width)
        return;
    // The former width takes part unless the column or its look is new: that keeps it from
    // shrinking. `first` leaves figures some room to grow.
    column.width = std::max({isNew || hasNewLook ? 0 : column.width, least, column.needs.airy, column.first});
    column.origin = Origin::Measured;
}

/// What another field has needed says nothing about this one. It is another only where its UUID and its caption are:
/// some hosts change one of them at each load, as in "Stock at 10:31".
void CqTableWidths::showField(Column& column, const std::string& field, const std::string& caption)
{
    const std::size_t newField = hashOf(field), newCaption = hashOf(caption);
    // Both hashes are stored even where just one differs. So a UUID that changes at one load and a
    // caption that changes at the next don't add up to another field.
    const std::size_t formerField = std::exchange(column.field, newField);
    const std::size_t formerCaption = std::exchange(column.caption, newCaption);
    const bool isNew = formerField == 0;
    const bool isOther = formerField != newField && formerCaption != newCaption;
    // Makes `adapt` treat the column as new, so this has to run before it. Chosen and dragged
    // widths survive another field.
    if (isOther && !isNew && column.origin == Origin::Measured)
        column.width = -1;
}

/// The font, and what the formats of these fields make of texts.
std::size_t CqTableWidths::obtainLook(const std::vector<std::string>& fields) const
{
    // Never destroyed, so it can't be gone while something still uses it as the program ends.
    static const auto& plain = *new CqChartDataFormat; // before the reload that makes the field's own
    const std::string moment(widestMoment);
    std::string samples = m_plain.font.fontName + std::to_string(m_plain.font.fontSize);
    for (const std::string& field : fields) {
        const CqChartDataFormat* const own = m_table.getDataFormat(field);
        const CqChartDataFormat& format = own ? *own : plain;
        // The samples have a sign, many digits, decimals, a small number and a whole moment: a
        // format that shows one of them differently gives another hash.
        samples += format.formatNumber(-1234567.125) + format.formatNumber(1.0)
            + format.formatDateTime(moment, CqChartDataType::DateTime, CqChartAggregateType::None);
    }
    return hashOf(samples);
}

void CqTableWidths::updateRowHeaders()
{
    std::vector<std::string> fields;
    std::string names, captions;
    for (std::uint64_t i = 0; i < m_table.obtainRowMetricSize(); ++i) {
        fields.push_back(m_table.obtainRowMetricChartFieldUUIDAtIndex(i));
        // All row dimensions share one width, so their names are joined and compared as one field.
        names += fields.back() + '\n';
        captions += m_table.obtainRowMetricDisplayName(i) + '\n';
    }
    showField(m_rowHeaders, names, captions);
    const std::size_t look = obtainLook(fields);
    const bool hasSubTotals = m_table.getShowColumnSubTotal();
    const bool hasFormats = std::ranges::all_of(
        fields, [this](const std::string& field) { return m_table.getDataFormat(field) != nullptr; });
    // Unlike for columns, the look is part of the source: the cells hold measured widths of
    // formatted texts, so another font or format means reading the rows again.
    const std::size_t source = hashOf(m_preparation, look, hasFormats, hasSubTotals,
                                      hasSubTotals ? m_table.getColumnSubtotalLabel() : std::string());
    if (std::exchange(m_rowHeaders.source, source) != source)
        m_rowHeaders.cells = readRowHeaders();
    // Starts from the cells each time. The total's label and the caption aren't part of `source`,
    // so they are added here and not kept with the cells.
    m_rowHeaders.needs = m_rowHeaders.cells.words;
    for (const std::string& text : {m_table.getTotalBottomLabel(), m_table.obtainRowMetricDisplayName(0)})
        addText(m_rowHeaders.needs, text, true);
    adapt(m_rowHeaders, look, m_leastColumn);
}

void CqTableWidths::updateRowTotals()
{
    const std::uint64_t count = m_table.obtainValueMetricSize();
    // Row totals have no labels to be matched by, so another number of values starts them all
    // anew, dragged ones too.
    if (m_rowTotals.size() != count)
        m_rowTotals.assign(count, {});
    for (std::uint64_t i = 0; i < count; ++i) {
        Column& column = m_rowTotals[i];
        const std::string field = m_table.obtainValueMetricChartFieldUUIDAtIndex(i);
        showField(column, field, m_table.obtainValueMetricDisplayName(i));
        const double divider = dividerOf(m_table.getDataFormat(field));
        // The divider belongs here because `addNumber` tells whole numbers from fractions by it. A
        // suffix doesn't: the kept numbers are formatted below at each update.
        const std::size_t source = hashOf(m_preparation, m_table.getShowColumnSubTotal(), divider);
        if (std::exchange(column.source, source) != source)
            column.cells = readRowTotals(i, divider);
        column.needs = {};
        addText(column.needs,
                count == 1 ? m_table.getTotalRightLabel() : m_table.obtainValueMetricDisplayName(i), true);
        for (const double number : column.cells.numbers)
            addFigure(column.needs, m_table.obtainTotalDisplayString(i, number), true);
        adapt(column, obtainLook({field}), leastWidth);
    }
}

void CqTableWidths::updateColumns()
{
    std::vector<std::string> labels;
    for (std::uint64_t column = 0; column < m_table.getColumnsCount(); ++column)
        labels.push_back(m_table.obtainColumnUUID(column, 0));
    if (!std::ranges::equal(labels, m_columns, {}, {}, &Column::label))
        takeAlong(std::move(labels));

    // Worked out once for each value, since several columns may share one and `obtainLook` formats
    // samples at each call.
    std::vector<Value> values;
    for (std::uint64_t i = 0; i < m_table.obtainValueMetricSize(); ++i)
        values.push_back(obtainValue(i));
    for (std::uint64_t i = 0; i < m_columns.size(); ++i) {
        Column& column = m_columns[i];
        const auto level = static_cast<std::uint64_t>(m_table.obtainValueMetricLevel(i, 0));
        showField(column, m_table.obtainValueMetricChartFieldUUIDAtIndex(level),
                  m_table.obtainValueMetricDisplayName(level));
        const Value& value = values[level];
        const std::string header = m_table.obtainColumnHeaderDisplayString(i, 0);
        // `source` decides whether cells are read again, `contents` whether the kept ones are
        // measured again. Another suffix changes `value.look` and so just `contents`: no cell is
        // visited, and a few texts are measured.
        const std::size_t source = hashOf(value.source, m_table.isSubTotal(i));
        const std::size_t contents = hashOf(source, value.look, value.format != nullptr, header);
        if (std::exchange(column.source, source) != source)
            column.cells = readColumn(i, value);
        if (std::exchange(column.contents, contents) != contents)
            measureColumn(i, value, header);
        // Not tied to the hashes above: `showField` may have reset the width although the contents
        // are the same.
        adapt(column, value.look, m_leastColumn);
    }
}

/// Users' widths stay with their columns, whatever comes between those, also while they are away. Of columns
/// with the same label, each has its own.
void CqTableWidths::takeAlong(std::vector<std::string> labels)
{
    // Absent ones come first, then those from the table. So the latter win in `known` if both have
    // the same name, and the latest to go end up last.
    std::vector<Column> former = std::exchange(m_absent, {});
    std::ranges::move(std::exchange(m_columns, {}), std::back_inserter(former));
    // Holds pointers into `former`, which mustn't change its size before the loop below has ended.
    std::map<std::pair<std::string, int>, Column*> known;
    for (Column& column : former)
        known[{column.label, column.place}] = &column;
    std::map<std::string, int> counts;
    for (std::string& label : labels) {
        const int place = counts[label]++;
        const auto found = known.find({label, place});
        if (found == known.end()) {
            m_columns.push_back({.label = std::move(label), .place = place});
        } else {
            // Brings the hashes and cells along, so that a column that merely moved needn't be
            // read again.
            m_columns.push_back(std::move(*found->second));
            found->second->origin = Origin::Measured; // what is left of it may go
        }
    }
    std::erase_if(former, [](const Column& column) { return column.origin != Origin::Dragged; });
    // Cuts from the front, where those stand that have been away longest.
    if (former.size() > mostAbsent)
        former.erase(former.begin(), former.end() - mostAbsent);
    m_absent = std::move(former);
}

// What the cells hold

CqTableWidths::Value CqTableWidths::obtainValue(std::uint64_t index) const
{
    const CqChartDataType type = m_table.obtainValueDataType(static_cast<long long>(index));
    const CqChartAggregateType aggregate = m_table.obtainValueAggregateType(static_cast<long long>(index));
    // The last dimension stands right above the columns when there is one value.
    std::vector<std::string> fields{m_table.obtainValueMetricChartFieldUUIDAtIndex(index)};
    const CqChartDataFormat* const format = m_table.getDataFormat(fields.front());
    // The headers show that dimension then, so a change of its format has to change the look as
    // well.
    if (m_table.hasDimensionTop() && !m_table.isColumnHeaderHasValueMetric())
        fields.push_back(
            m_table.obtainColumnMetricChartFieldUUIDAtIndex(m_table.obtainColumnMetricSize() - 1));
    // The font belongs to the source because words are kept as widths, which another font makes
    // wrong.
    const std::size_t source = hashOf(m_preparation, m_table.getShowColumnSubTotal(), dividerOf(format),
                                      m_plain.font.fontName, m_plain.font.fontSize);
    return {type,      CqTableChartDataProvider::dataIsNumber(type, aggregate),
            aggregate, format,
            source,    obtainLook(fields)};
}

CqTableWidths::Cells CqTableWidths::readRowHeaders()
{
    Cells cells;
    // Kept apart because each dimension may format its moments in its own way.
    std::map<std::uint64_t, std::vector<std::string>> moments; // by dimension
    const std::string widest = widestDay(*m_table.obtainCalendarWords());
    const std::uint64_t rowCount = m_table.getRowCount();
    // `addText` caps widths at `greatestWidth`, so once `tight` is there, further rows can't widen
    // the row headers.
    for (std::uint64_t row = 0; row < rowCount && cells.words.tight < greatestWidth; ++row) {
        const std::uint64_t dimension = m_table.obtainRowMetricIndex(row);
        std::string text = m_table.obtainRowHeaderValueStr(row);
        const CqChartDataType type = m_table.obtainRowMetricDataType(dimension);
        bool isFigure = type == CqChartDataType::Number && !m_table.isRowTotal(row);
        if (isMoment(text, type)) {
            if (!addMoment(moments[dimension], text, widest))
                continue;
            // The widened text is shown and measured in place of the row's own. Rows whose moment
            // it stands for have been skipped above, without any formatting.
            text = moments[dimension].back();
            isFigure = true;
        }
        text = m_table.obtainRowHeaderDisplayString(row, dimension, std::move(text));
        if (isFigure)
            addFigure(cells.words, text, !m_table.isBaseRow(row));
        else
            addText(cells.words, text, !m_table.isBaseRow(row));
    }
    return cells;
}

CqTableWidths::Cells CqTableWidths::readRowTotals(std::uint64_t valueMetric, double divider) const
{
    Cells cells;
    addNumber(cells, m_table.obtainTotalOfTotal(valueMetric), divider);
    for (std::uint64_t row = 0; row < m_table.getRowCount(); ++row)
        addNumber(cells, m_table.obtainRowTotal(row, valueMetric), divider);
    return cells;
}

CqTableWidths::Cells CqTableWidths::readColumn(std::uint64_t column, const Value& value)
{
    Cells cells;
    const double divider = dividerOf(value.format);
    const std::string widest = widestDay(*m_table.obtainCalendarWords());
    m_table.visitShownCells(column, [&](const std::string& text, double number) {
        // A magnitude that reaches that of `cqTableNoNumber` isn't a number here, nor is NaN: such
        // a cell falls through to its text.
        if (value.isNumeric && std::abs(number) < -cqTableNoNumber)
            addNumber(cells, number, divider);
        else if (isMoment(text, value.type))
            addMoment(cells.moments, text, widest);
        else
            addText(cells.words, text, false);
        // Becomes false when words have reached the cap. With numbers it stays true, as a later
        // figure may still count for `figures`.
        return value.isNumeric || cells.words.tight < greatestWidth;
    });
    return cells;
}

/// All digits have one width, so the largest number of each kind has the widest text.
void CqTableWidths::addNumber(Cells& cells, double number, double divider)
{
    const bool isNegative = number < 0.0;
    // Slots 0 and 1 hold the largest fraction, positive and negative, 2 and 3 the largest whole
    // number. They are apart because 900.25 may take more room than 1200.
    double& fraction = cells.numbers[isNegative];
    double& whole = cells.numbers[2 + isNegative]; // mostly without decimals
    const double size = std::abs(number);
    // A number that beats neither slot needn't be divided. The negated comparison also turns NaN
    // away. Zero is never stored, as the slots begin with it.
    if (!(size < -cqTableNoNumber) || size <= std::min(std::abs(fraction), std::abs(whole)))
        return;
    // The divided number decides: with a divider of 1000, 5000 becomes 5 and is whole, 5500
    // becomes 5.5 and isn't. It is stored undivided.
    double& largest = cqIsWhole(number / divider) ? whole : fraction;
    if (size > std::abs(largest))
        largest = number;
}

// What they need

void CqTableWidths::addText(Needs& needs, const std::string& text, bool isBold)
{
    const bool isShort = text.size() <= longestUnmeasured && m_plain.font.fontSize <= largestUsualFont;
    // `isWider` gets the room that is left for the text. A width of 150 with 32 around it leaves
    // 118, so a text of 130 makes it 162.
    const auto widen = [&](int& width, const CqTextProperty& property, int around) {
        if (m_ruler.isWider(text, property, width - around))
            width = std::min(m_ruler.measure(text, property) + around, greatestWidth);
    };
    if (!isShort) {
        const int before = needs.airy;
        widen(needs.airy, m_plain, widthAroundText);
        // If `airy` has room for this text and 32 more, `tight` already has room for it and 9
        // more. That doesn't hold for bold texts, as `airy` was compared in the plain font, nor at
        // the cap, which hides how wide the widest text is.
        if (!isBold && needs.airy == before && before < greatestWidth)
            return; // whatever has made it so wide is wider
    }
    widen(needs.tight, isBold ? m_bold : m_plain, leastWidthAroundText);
    needs.airy = std::max(needs.airy, needs.tight);
}

void CqTableWidths::addFigure(Needs& needs, const std::string& text, bool isBold)
{
    // Measured apart, from 0: on `needs` itself, `addText` may return without telling how wide
    // this figure is, and `figures` has to know.
    Needs figure;
    addText(figure, text, isBold);
    needs = {std::max(needs.tight, figure.tight), std::max(needs.airy, figure.airy),
             std::max(needs.figures, figure.tight)};
}

void CqTableWidths::measureColumn(std::uint64_t index, const Value& value, const std::string& header)
{
    Column& column = m_columns[index];
    const bool isBold = m_table.isSubTotal(index) || m_table.getShowColumnSubTotal();
    column.needs = column.cells.words;
    // Without a format, numbers aren't measured at all. Kinds that didn't occur are still 0 and
    // count as a formatted zero.
    if (value.format && value.isNumeric)
        for (const double number : column.cells.numbers)
            addFigure(column.needs, value.format->formatNumber(number), isBold);
    for (const std::string& moment : column.cells.moments)
        addFigure(column.needs,
                  value.format ? value.format->formatDateTime(moment, value.type, value.aggregate) : moment,
                  isBold);
    addText(column.needs, header, true);
    addFigure(column.needs, m_table.obtainColumnTotalDisplayString(index), true);
    if (!value.format)
        column.needs.figures = 0; // raw texts, which only show until the reload, widen no dragged column
    column.first = estimateFigures(value, column.cells, m_table.obtainColumnTotal(index));
}

/// The first width of a column: its figures, in their unit, may grow by as much as a formatted zero takes.
int CqTableWidths::estimateFigures(const Value& value, const Cells& cells, double total)
{
    if (!value.format || !value.isNumeric)
        return 0;
    const std::string zero = value.format->formatNumber(0.0);
    // With a zero of 28 and a figure of 60, the first width is 60 + 64 + 28 = 152.
    const int around = 2 * widthAroundText + m_ruler.measure(zero, m_plain);
    int width = 0;
    std::vector<double> numbers(cells.numbers.begin(), cells.numbers.end());
    if (std::abs(total) < -cqTableNoNumber)
        numbers.push_back(total);
    // A number whose text has at most 8 bytes together with the zero adds nothing, so a column of
    // small figures begins with its usual width.
    for (const double number : numbers)
        if (const std::string text = cqDoubleToString(number / dividerOf(value.format), 2);
            zero.size() + text.size() > longestUnmeasured)
            width = std::max(width, m_ruler.measure(text, m_plain) + around);
    return std::min(width, greatestWidth);
}

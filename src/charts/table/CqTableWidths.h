#pragma once

#include "charts/table/CqTablePanelTypes.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class CqTableChart;
class CqTableTextRuler;
struct CqTextProperty;

/// How wide a table's row headers, columns and row totals are: measures them, and keeps what users and texts
/// have chosen.
class CqTableWidths
{
public:
    /// Both outlive it.
    CqTableWidths(CqTableChart& table, CqTableTextRuler& ruler);

    /// Call it before anything else that depends on widths. `preparation` is the number of the table's data.
    void update(unsigned preparation);
    /// The next update looks at all texts again. Call it when a format has changed: nothing else tells of that.
    void forgetTexts() { m_description.clear(); }

    /// Below 1: not measured yet.
    int rowHeaders() const { return m_rowHeaders.width; }
    std::vector<int> columns() const;
    /// The columns that these widths belong to.
    std::vector<std::string> columnLabels() const;
    /// Where the columns of row totals end, from the start of the first one.
    std::vector<int> rowTotalEnds() const;
    /// Of all row totals together.
    int rowTotals() const;

    // From a text. They count as chosen: they stay as long as their texts fit.

    void restoreRowHeaders(int width);
    void restoreRowTotals(const std::vector<int>& ends);
    void restoreColumns(std::vector<std::string> labels, const std::vector<int>& widths);

    // By the user. What has been dragged stays. A column that isn't there is left alone.

    void dragRowHeaders(int width);
    void dragColumn(std::uint64_t column, int width);
    /// The next column gives or takes what it changes; all of them keep within `room`.
    void dragRowTotal(std::uint64_t column, int width, int room);
    /// To its texts: the row headers (LeftTop), a column (Top) or one of row totals (RightTop).
    void fit(CqTablePanelType type, std::uint64_t index);

private:
    enum class Origin
    {
        Measured, ///< follows its texts
        Chosen,   ///< by a text or a double click: as long as its texts fit
        Dragged   ///< by the user, since the chart was made: for ever
    };
    /// What a width leaves around its texts.
    enum class Room
    {
        Tight,
        Airy
    };
    struct Column
    {
        std::string label{}; ///< names it in texts; the row headers and totals need none
        int width = -1;      ///< below 1: to be measured
        Origin origin = Origin::Chosen;
        std::size_t look = 0; ///< what it was last seen with
    };
    struct Value;

    std::string describe(unsigned preparation) const;
    void update(Column& column, std::size_t look, int least, const std::function<int(int, Room)>& widenFor);
    std::size_t obtainLook(const std::vector<std::string>& fields) const;
    void updateRowHeaders();
    void updateRowTotals();
    void updateColumns();
    void takeAlong(std::vector<std::string> labels);

    int widen(int width, const std::string& text, const CqTextProperty& property, int around) const;
    int widen(int width, const std::string& text, bool isBold, Room room) const;
    int leastColumn() const;
    int widenForRowHeaders(int width, Room room) const;
    int widenForRowTotals(std::uint64_t valueMetric, int width, Room room) const;
    int widenForColumn(std::uint64_t column, int width, Room room) const;
    int estimateColumn(std::uint64_t column, std::vector<Value>& values, int least) const;

    CqTableChart& m_table;
    CqTableTextRuler& m_ruler;
    Column m_rowHeaders;
    std::vector<Column> m_rowTotals; ///< one for each value
    std::vector<Column> m_columns;
    std::string m_description; ///< of what they were measured for; empty: of something else
};

#pragma once

#include "charts/table/CqTablePanelTypes.h"
#include "foundation/CqTextProperty.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

class CqChartDataFormat;
class CqTableChart;
class CqTableTextRuler;

/// How wide a table's row headers, columns and row totals are: measures them, and keeps what users and texts
/// have chosen.
///
/// Of what a column holds it keeps only what may be widest, so that another suffix or caption is a matter of a
/// few texts, however many rows there are.
class CqTableWidths
{
public:
    /// Both outlive it.
    CqTableWidths(CqTableChart& table, CqTableTextRuler& ruler);

    /// Call it before anything else that depends on widths. `preparation` is the number of the table's data.
    void update(unsigned preparation);
    /// Call it when a format has changed: nothing else tells the next update of that.
    void formatHasChanged() { m_description.clear(); }

    /// Below 1: not measured yet.
    int rowHeaders() const { return m_rowHeaders.width; }
    std::vector<int> columns() const;
    /// The columns that these widths belong to.
    std::vector<std::string> columnLabels() const;
    /// Where the columns of row totals end, from the start of the first one.
    std::vector<int> rowTotalEnds() const;
    /// Of all row totals together.
    int rowTotals() const;
    /// A column's label and its place among those that have the same: they stay when others come before it.
    std::pair<std::string, int> nameOf(std::uint64_t column) const;
    std::optional<std::uint64_t> findColumn(const std::pair<std::string, int>& name) const;
    /// What the widest figure or date needs to show whole, as far as its column does.
    int widestFigure() const;

    // From a text. They count as chosen: they stay as long as their texts fit.

    void restoreRowHeaders(int width);
    void restoreRowTotals(const std::vector<int>& ends);
    void restoreColumns(std::vector<std::string> labels, const std::vector<int>& widths);

    /// One that users have dragged, as texts tell of it.
    struct Dragged
    {
        std::string name; ///< of its width; with the label of a column, which several may share
        int place = 0;    ///< among the columns with this label
        int width = 0;    ///< of one that isn't there at present
        int figures = 0;  ///< the widest since it was dragged
    };
    std::vector<Dragged> dragged() const;
    /// After the widths: reading one lets go of what was dragged.
    void restoreDragged(const std::vector<Dragged>& columns);
    /// From an older text: a name stands for all columns with its label.
    void restoreDragged(const std::vector<std::string>& names);

    // By the user. What has been dragged stays, and grows only for figures and dates that get wider than all
    // since then; not at all while it is closed, which is as narrow as it goes. A column that isn't there is
    // left alone.

    void dragRowHeaders(int width);
    void dragColumn(std::uint64_t column, int width);
    /// The next column gives or takes what it changes; all of them keep within `room`.
    void dragRowTotal(std::uint64_t column, int width, int room);
    /// To its texts: the row headers (LeftTop), a column (Top) or one of row totals (RightTop).
    void fit(CqTablePanelType type, std::uint64_t index);

private:
    enum class Origin
    {
        Measured, ///< follows its texts, and other fields
        Chosen,   ///< by a text or a double click: as long as its texts fit
        Dragged
    };
    /// Widths that texts take, with what is around them.
    struct Needs
    {
        int tight = 0;   ///< they fit
        int airy = 0;    ///< long ones have some room
        int figures = 0; ///< figures and dates fit, whatever becomes of words
    };
    /// What may be the widest of what a column holds.
    struct Cells
    {
        std::array<double, 4> numbers{};
        std::vector<std::string> moments{}; ///< as the provider has delivered them
        Needs words{};
    };
    struct Column
    {
        std::string label{}; ///< names it in texts; the row headers and totals need none
        int width = -1;      ///< below 1: to be measured
        Origin origin = Origin::Chosen;
        int place = 0;         ///< among the columns with this label
        int figures = 0;       ///< what the widest has needed since it was dragged
        std::size_t look = 0;  ///< what it was last seen with; 0: never seen yet
        std::size_t field = 0; ///< the same for what it shows
        std::size_t caption = 0;

        std::size_t source = 0; ///< what its cells were read from
        Cells cells{};
        std::size_t contents = 0; ///< what its needs were measured for
        Needs needs{};
        int first = 0; ///< its width while it is new: figures may grow
    };
    struct Value;

    std::string describe(unsigned preparation) const;
    static void showField(Column& column, const std::string& field, const std::string& caption);
    static void adapt(Column& column, std::size_t look, int least);
    static void markDragged(Column& column, bool isDragged);
    static void drag(Column& column, int width);
    template<class Widths, class Visit>
    static void visitNamed(Widths& widths, Visit visit);
    std::size_t obtainLook(const std::vector<std::string>& fields) const;
    void updateRowHeaders();
    void updateRowTotals();
    void updateColumns();
    void takeAlong(std::vector<std::string> labels);

    Value obtainValue(std::uint64_t index) const;
    Cells readRowHeaders();
    Cells readRowTotals(std::uint64_t valueMetric, double divider) const;
    Cells readColumn(std::uint64_t column, const Value& value);
    static void addNumber(Cells& cells, double number, double divider);

    void addText(Needs& needs, const std::string& text, bool isBold);
    void addFigure(Needs& needs, const std::string& text, bool isBold);
    void measureColumn(std::uint64_t index, const Value& value, const std::string& header);
    int estimateFigures(const Value& value, const Cells& cells, double total);

    CqTableChart& m_table;
    CqTableTextRuler& m_ruler;
    Column m_rowHeaders;
    std::vector<Column> m_rowTotals; ///< one for each value
    std::vector<Column> m_columns;
    std::vector<Column> m_absent; ///< dragged ones that a filter hides, say; the last to go comes last
    std::string m_description;    ///< of what they were measured for; empty: of something else

    // Of the update under way, or the last one.
    unsigned m_preparation = 0;
    CqTextProperty m_plain;
    CqTextProperty m_bold;
    int m_leastColumn = 0;
};

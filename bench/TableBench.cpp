/*
 * Measures a table chart while it prepares data, scrolls, changes a format, measures names,
 * follows the pointer and paints. Providers make up the data, `show` brings a chart to the point
 * where its scroll view can be found, and the steps then run on a large and a small table, mostly
 * to see whether the time depends on the row or column count. For painting there is also a
 * yardstick drawn by hand with pango and cairo. Charts hold a pointer to their provider, so
 * providers are declared before them throughout.
 */
#include "Bench.h"

#include "charts/table/CqTableBackgroundPanel.h"
#include "charts/table/CqTableChart.h"
#include "charts/table/CqTableColumnHeaderPanel.h"
#include "foundation/CqText.h"
#include "render/PixelCanvas.h"
#include "widgets/CqVirtualScrollView.h"

#include <pango/pangocairo.h>

#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <memory>

namespace
{

constexpr int columns = 12;
constexpr int rows = 30;

/// Any number of rows. With many columns they share a matrix of a thousand rows, which
/// would else need gigabytes.
class TallProvider : public CqTableChartDataProvider
{
public:
    TallProvider(std::uint64_t rowCount, std::uint64_t valueCount, std::uint64_t matrixRows)
        : m_rowCount(rowCount), m_valueCount(valueCount), m_matrixRows(matrixRows)
    {
    }

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    CqTableMetricInfo obtainRowMetric(CqChartDataUser*, std::uint64_t) override
    {
        return {"Item", "Item", "item", CqChartDataType::String, CqChartAggregateType::None, 0.0, 0.0};
    }
    void obtainRowHeaderData(CqChartDataUser*, CqTableChartData* root) override
    {
        // Rows beyond the matrix start again at its top: with a matrix of 1,000 rows, row 1,234 is
        // given matrix row 234.
        for (std::uint64_t row = 0; row < m_rowCount; ++row)
            root->rowHeaderSearchAndAddChild(0, "Item " + std::to_string(row), 0.0, row % m_matrixRows, false,
                                             false, false);
    }
    std::uint64_t obtainColumnMetricCount(CqChartDataUser*) override { return 0; }
    CqTableMetricInfo obtainColumnMetric(CqChartDataUser*, std::uint64_t) override { return {}; }
    void obtainColumnHeaderData(CqChartDataUser*, CqTableChartData*) override {}
    std::uint64_t obtainValueMetricCount(CqChartDataUser*) override { return m_valueCount; }
    CqTableMetricInfo obtainValueMetric(CqChartDataUser*, std::uint64_t index) override
    {
        const std::string name = "Value " + std::to_string(index);
        return {name, name, name, CqChartDataType::Number, CqChartAggregateType::Number5, 1e6, 0.0};
    }
    std::pair<std::uint64_t, std::uint64_t> obtainValueDataSize(CqChartDataUser*) override
    {
        return {m_matrixRows, m_valueCount};
    }
    void obtainValueDatas(CqChartDataUser*, std::vector<std::vector<CqTableChartData*>>& datas) override
    {
        double value = 0.0;
        // The sum runs on across cells and rows, so that neighbours differ: the first cells get
        // 1.25, 2.5 and 3.75. Number and text are set together from the same value.
        for (const auto& row : datas)
            for (CqTableChartData* cell : row) {
                cell->valueNum = value += 1.25;
                cell->setValueStr(cqDoubleToString(value, 2));
            }
    }
    void obtainCellMappings(CqChartDataUser*, std::vector<std::vector<CqTableCellMapping>>&) override {}
    void obtainRowTotals(CqChartDataUser*, std::vector<std::vector<double>>&) override {}
    void obtainColumnTotals(CqChartDataUser*, std::vector<double>&) override {}
    void obtainTotalOfTotals(CqChartDataUser*, std::vector<double>&) override {}

private:
    std::uint64_t m_rowCount;
    std::uint64_t m_valueCount;
    std::uint64_t m_matrixRows;
};

/// A column for each value of a dimension.
class WideProvider : public TallProvider
{
public:
    // The base class gets 30 rows, one value metric and a matrix row for each row. The width comes
    // only from the column headers added below.
    explicit WideProvider(std::uint64_t columnCount) : TallProvider(rows, 1, rows), m_columnCount(columnCount)
    {
    }

    std::uint64_t obtainColumnMetricCount(CqChartDataUser*) override { return 1; }
    void obtainColumnHeaderData(CqChartDataUser*, CqTableChartData* root) override
    {
        for (std::uint64_t column = 0; column < m_columnCount; ++column)
            root->columnHeaderSearchAndAddChild(0, "Column " + std::to_string(column), 0.0, column, false,
                                                false, 1, 0, 0);
    }

private:
    std::uint64_t m_columnCount;
};

// Connects, prepares and lays out the chart, then returns the first direct child that is a
// CqVirtualScrollView. The search comes after the layout and relies on finding one, since its
// result is dereferenced at once. The reference points into the chart and is good only as long as
// that child lives.
CqVirtualScrollView& show(CqTableChart& chart, CqChartDataProvider& provider)
{
    chart.setShowRightTotal(false);
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    // The height is (30 + 1) * 26 + 12 = 818 pixels: 30 rows, one more for the header, and a
    // margin of 12. At 1560 by 818 the chart fits the canvas of 1600 by 900 used for painting.
    chart.setRect({0, 0, 1560, (rows + 1) * 26 + 12});
    chart.layout();
    const auto isView = [](CqObject* child) { return dynamic_cast<CqVirtualScrollView*>(child) != nullptr; };
    return dynamic_cast<CqVirtualScrollView&>(**std::ranges::find_if(chart.getChildren(), isView));
}

/// A hundred steps to the right from the middle.
void scrollColumns(CqVirtualScrollView& view)
{
    // Starting at the middle keeps a wide table away from both ends. A run goes from `middle` to
    // `middle + 891`, and the next one jumps back to the start.
    const long long middle = view.getContentWidth() / 2;
    for (int i = 0; i < 100; ++i)
        view.setContentOffsetX(middle + 9 * i);
}

/// A table that shows 30 by 12 cells.
struct Table
{
    // The order of the members matters: `show` needs a finished provider and chart, so `view` has
    // to be declared after both. On destruction the chart goes before the provider it points to.
    explicit Table(std::uint64_t rowCount) : provider(rowCount, columns, 1000), view(show(chart, provider)) {}

    /// A hundred steps down from the middle.
    void scroll()
    {
        const long long middle = view.getContentHeight() / 2;
        for (int i = 0; i < 100; ++i)
            view.setContentOffsetY(middle + 9 * i);
    }
    void changeSuffix()
    {
        // The name has to match what obtainValueMetric makes for index 0.
        CqChartDataFormat& format = *chart.getDataFormat("Value 0");
        // Switches between the two suffixes, so that each call is a real change and the layout
        // after it has something to do.
        format.setSuffix(format.getSuffix().empty() ? " km" : "");
        chart.layout();
    }
    void hover()
    {
        // Goes through rows 0 to 29 over and over, so that successive calls name different rows.
        // The last call is for row 999 % 30 = 9, and the next run begins at 0 again.
        for (std::uint64_t i = 0; i < 1000; ++i)
            chart.contentCellMouseOver(CqTablePanelType::Content, i % rows, true);
    }
    void paint(PixelCanvas& canvas) { chart.paint(canvas.config(), chart.getBoundingRect()); }

    TallProvider provider;
    CqTableChart chart;
    CqVirtualScrollView& view;
};

/// A table whose rows have long names of one length, so that each may be the widest.
class NamesProvider : public TallProvider
{
public:
    explicit NamesProvider(std::string name) : TallProvider(20'000, 1, 20'000), m_name(std::move(name)) {}

    void obtainRowHeaderData(CqChartDataUser*, CqTableChartData* root) override
    {
        // Counting from 10,000 to 29,999 keeps the number at five digits, which is what gives the
        // names their one length.
        for (std::uint64_t row = 0; row < 20'000; ++row)
            root->rowHeaderSearchAndAddChild(0, m_name + std::to_string(10'000 + row), 0.0, row, false, false,
                                             false);
    }

private:
    std::string m_name;
};

/// With another font size each time, for which all texts are measured.
void layOutAnew(CqTableChart& chart)
{
    // Alternates between 12 and 13, since setting the same size again would be no change. Any
    // other size becomes 12 first.
    chart.setFontSize(chart.getFontSize() == 12 ? 13 : 12);
    chart.setRequireToVerifyLayout(true);
    chart.layout();
}

void prepare(std::uint64_t rowCount)
{
    // Here every record has a matrix row of its own. Provider and chart are made and destroyed
    // within the call, so a measured run includes freeing the data.
    TallProvider provider(rowCount, 1, rowCount);
    CqTableChart chart;
    chart.setDataProvider(&provider);
    chart.prepareData();
}

void printMemory()
{
    constexpr std::uint64_t rowCount = 100'000;
    TallProvider provider(rowCount, 1, rowCount);
    CqTableChart chart;
    chart.setDataProvider(&provider);
    // Read after the provider and chart exist, so that the difference covers only what prepareData
    // leaves allocated. The second reading is taken while the chart still holds it.
    const std::size_t before = mallinfo2().uordblks;
    chart.prepareData();
    std::printf("%-62s %10zu bytes\n", "a prepared record with one value takes",
                (mallinfo2().uordblks - before) / rowCount);
}

/// The same picture with its headers: fills, texts whose layouts were kept, and lines.
class CellsByHand
{
    // These hide the outer constants of the same names and add the header row and header column:
    // 31 by 13, or 403 cells.
    static constexpr int rows = ::rows + 1;
    static constexpr int columns = ::columns + 1;

public:
    explicit CellsByHand(cairo_t* drawing) : m_drawing(drawing)
    {
        PangoFontDescription* const font = pango_font_description_from_string("Arial 12px");
        for (int i = 0; i < rows * columns; ++i) {
            m_layouts.push_back(pango_cairo_create_layout(drawing));
            pango_layout_set_font_description(m_layouts.back(), font);
            // Only the first 7 bytes are taken. `std::to_string` writes six decimals, so there are
            // at least 8: cell 1 shows "1.25000" and cell 402 "502.500". Pango copies the text, so
            // the temporary string may go.
            pango_layout_set_text(m_layouts.back(), std::to_string(i * 1.25).c_str(), 7);
        }
        // The layouts keep their own copies of the font description, so this one can be freed
        // before they are used.
        pango_font_description_free(font);
    }
    ~CellsByHand()
    {
        for (PangoLayout* layout : m_layouts)
            g_object_unref(layout);
    }

    void paint()
    {
        constexpr double width = 119.0, height = 26.0;
        for (int column = 0; column < columns; ++column) {
            // cairo_clip can only narrow the clip, so without save and restore the second column
            // would be cut down to its overlap with the first.
            cairo_save(m_drawing);
            cairo_rectangle(m_drawing, column * width, 0, width + 2, rows * height);
            cairo_clip(m_drawing);
            for (int row = 0; row < rows; ++row) {
                cairo_set_source_rgb(m_drawing, 1, 1, row % 2 ? 0.95 : 1);
                // Two pixels more than the cell, so that no gap is left between neighbours; cells
                // painted later cover the overlap.
                cairo_rectangle(m_drawing, column * width + 0.5, row * height + 0.5, width + 2, height + 2);
                cairo_fill(m_drawing);
                cairo_set_source_rgb(m_drawing, 0.2, 0.2, 0.2);
                cairo_move_to(m_drawing, column * width + 40, row * height + 6);
                // Layouts are stored row by row, though painting goes column by column: row 2,
                // column 3 is layout 2 * 13 + 3 = 29.
                pango_cairo_show_layout(m_drawing, m_layouts[row * columns + column]);
            }
            cairo_restore(m_drawing);
        }
        cairo_set_line_width(m_drawing, 0.5);
        // The lines gather in one path and are stroked once at the end. `<=` adds the closing
        // edge, which makes 32 horizontal and 14 vertical lines, and the half pixel puts them on
        // pixel centres.
        for (int row = 0; row <= rows; ++row) {
            cairo_move_to(m_drawing, 0, row * height + 0.5);
            cairo_line_to(m_drawing, columns * width, row * height + 0.5);
        }
        for (int column = 0; column <= columns; ++column) {
            cairo_move_to(m_drawing, column * width + 0.5, 0);
            cairo_line_to(m_drawing, column * width + 0.5, rows * height);
        }
        cairo_stroke(m_drawing);
    }

private:
    cairo_t* m_drawing;
    std::vector<PangoLayout*> m_layouts;
};

} // namespace

void benchTables()
{
    printMemory();
    measure({"prepare a million records, beside 100,000", [] { prepare(1'000'000); },
             [] { prepare(100'000); }, 11.0});

    Table large(1'000'000);
    Table small(1000);
    measure({"scroll a table of a million rows, beside a thousand", [&] { large.scroll(); },
             [&] { small.scroll(); }, 1.1});
    WideProvider wideProvider(50'000), narrowProvider(500);
    CqTableChart wide, narrow;
    CqVirtualScrollView& wideView = show(wide, wideProvider);
    CqVirtualScrollView& narrowView = show(narrow, narrowProvider);
    measure({"scroll a table of 50,000 columns, beside 500", [&] { scrollColumns(wideView); },
             [&] { scrollColumns(narrowView); }, 1.1});
    measure({"give a million rows another suffix, beside a thousand", [&] { large.changeSuffix(); },
             [&] { small.changeSuffix(); }, 1.1});
    // Both names have 16 characters, so only the script differs in what is shown. In UTF-8 the
    // Cyrillic letters take two bytes each.
    NamesProvider cyrillicNames("ТАУТ Гута, Тула "), latinNames("TAVT Guta, Tula ");
    CqTableChart cyrillic, latin;
    show(cyrillic, cyrillicNames);
    show(latin, latinNames);
    measure({"measure 20,000 Cyrillic names, beside Latin ones", [&] { layOutAnew(cyrillic); },
             [&] { layOutAnew(latin); }, 1.5});
    measure({"move the pointer over the million rows, beside the thousand", [&] { large.hover(); },
             [&] { small.hover(); }, 1.1});
    PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 1600, 900));
    measure({"paint them, beside the same", [&] { large.paint(canvas); }, [&] { small.paint(canvas); }, 1.1});
    // Borrows the canvas's cairo context, so the canvas has to be declared first and outlive it.
    CellsByHand byHand(canvas.context());
    measure({"paint their 30 x 12 cells, beside pango and cairo", [&] { large.paint(canvas); },
             [&] { byHand.paint(); }, 1.3});
}

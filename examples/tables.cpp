/*
 * Shows table charts as a list, a pivot, with databars and with replaced words, then works one
 * with pointer and wheel. Each scene makes a page and a Table, whose constructor does the shared
 * work: it connects the provider, loads the data and formats the dates. The scene then changes the
 * chart through the reference that Table holds. The page is made first, since the chart is placed
 * on it and it has to outlast the Table.
 */
#include "Gallery.h"
#include "HostWindow.h"
#include "HostWords.h"
#include "SampleTableProvider.h"

#include <cstdio>

namespace
{

using Column = SalesColumn;
using Measure = SalesMeasure;

/// A table on a page, with its data.
struct Table
{
    // The provider is built before the chart, in the order of the members. The chart gets the
    // address of that member, so a Table has to stay where it was made.
    Table(Page& page, CqRect rect, const std::vector<Column>& rows, const std::vector<Column>& columns,
          const std::vector<Measure>& values, std::size_t recordCount = 2000)
        : provider(rows, columns, values, recordCount), chart(page.add(new CqTableChart, rect))
    {
        provider.m_listener = [](const std::string& what) { std::printf("table: %s\n", what.c_str()); };
        chart.setDataProvider(&provider);
        chart.prepareData();
        chart.reloadData();
        formatDates("field Year", "YYYY");
        formatDates("field Month", "MMM YYYY");
    }
    // Does nothing when the table lacks the field, as in the list without rows and columns. That
    // lets the constructor try year and month for each table.
    void formatDates(const char* field, const char* pattern)
    {
        if (CqChartDataFormat* const format = chart.getDataFormat(field))
            format->setDatePresetFormat(pattern);
    }

    SampleTableProvider provider;
    // A reference, so the scenes can change the chart even through a const Table.
    CqTableChart& chart;
};

void showList()
{
    Page page("table-list", {900, 360});
    // Without fields for rows and columns there is nothing to group by, and only the three
    // measures are left.
    const Table table(page, {10, 10, 880, 340}, {}, {}, {Measure::Sales, Measure::Cost, Measure::Profit});
    page.save();
}

void showPivot()
{
    Page page("table-pivot", {1300, 640});
    // Two fields on either side give each side an inner and an outer level, which the subtotals
    // below need.
    const Table table(page, {10, 10, 1280, 620}, {Column::Year, Column::Product},
                      {Column::Region, Column::Country}, {Measure::Sales, Measure::Profit});
    table.chart.getTitle()->setText("Sales and profit by product and country");
    table.chart.setShowRowSubTotal(true);
    table.chart.setShowColumnSubTotal(true);
    page.saveInAllFormats();
}

void showDatabars()
{
    Page page("table-databars", {860, 420});
    const Table table(page, {10, 10, 840, 400}, {Column::Country}, {},
                      {Measure::Sales, Measure::Profit, Measure::Cost, Measure::Target}, 70);
    table.chart.setShowRightTotal(false);
    // Finds the databar of a value by its field name and returns it for more settings. The result
    // is used unchecked, so the name has to be one of the measures given to the table above.
    const auto style = [&](const char* value, CqTableDatabarStyle style) -> CqTableDatabarInfo& {
        CqTableDatabarInfo& info = *table.chart.getDatabarInfo(std::string("field ") + value);
        info.setStyle(style);
        return info;
    };
    style("Sales", CqTableDatabarStyle::LeftToRight);
    style("Profit", CqTableDatabarStyle::LeftToRight);
    style("Cost", CqTableDatabarStyle::RightToLeft);
    CqTableDatabarInfo& target = style("Target", CqTableDatabarStyle::LeftToRight);
    // The target shows its bar without the number, and its colour sets it apart from the other
    // columns.
    target.setShowBarOnly(true);
    target.setPositiveBarColor({250, 200, 120});
    page.save();
}

/// With a host's own words.
void showWords()
{
    // Made before the page and the table, so the words are there when the table is built and stay
    // until both are gone.
    const HostWords words({{"Total", "Summe"}, {"Subtotal", "Zwischensumme"}});
    Page page("table-words", {700, 300});
    // The same two fields on both sides, in opposite order. With only five records, the words for
    // totals and subtotals stand close together.
    const Table table(page, {10, 10, 680, 280}, {Column::Region, Column::Year},
                      {Column::Year, Column::Region}, {Measure::Sales}, 5);
    table.chart.setShowRowSubTotal(true);
    table.chart.setShowColumnSubTotal(true);
    page.save();
}

/// What a user does with the pointer and the wheel.
void useTable()
{
    Page page("table-window", {900, 400});
    const Table table(page, {0, 0, 900, 400}, {Column::Region, Column::Country}, {Column::Month},
                      {Measure::Sales, Measure::Profit});
    // The steps below build on each other: scrolling and the dragged edge are still in effect in
    // the later pictures.
    HostWindow window(&page.context(), &page.diagram(), 900, 400);
    window.save("table");

    CqDesktop::movePointer(450, 200);
    // Wheels count 120 to a notch, so this is three notches down, and the tilt below five to the
    // side.
    CqDesktop::turnWheel(-360);
    CqDesktop::tiltWheel(600);
    window.save("table-scrolled");

    window.hover("table-hovered", 452, 215);

    CqDesktop::movePointer(126, 20); // the edge of the row headers
    // One pixel further, so the pointer moves while already at the edge, before the button goes
    // down.
    CqDesktop::movePointer(127, 20);
    CqDesktop::press();
    // Dragged in two moves, by 103 pixels in all, from 127 to 230. The picture is taken with the
    // button still held and shows the drag under way.
    CqDesktop::movePointer(190, 20);
    CqDesktop::movePointer(230, 20);
    window.save("table-dragged");
    CqDesktop::release();
    // Comes after the release, at 230,20, where the drag ended.
    CqDesktop::click(VK_RBUTTON);

    for (const double zoom : {0.5, 2.0}) {
        window.view()->setZoomRatio(zoom, false);
        // The pointer stays at the same window pixel, which is 600,300 of the page at 0.5 and
        // 150,75 at 2.0.
        window.hover(zoom < 1.0 ? "table-small" : "table-large", 300, 150);
    }
}

} // namespace

void showTables()
{
    showList();
    showPivot();
    showDatabars();
    showWords();
    useTable();
}

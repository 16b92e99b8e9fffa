/*
 * Draws tornado charts, which set two series against each other from a shared middle, in many
 * styles and sizes and in a window. The data functions each return a new provider, which goes
 * straight to the chart that is being added. Charts applies setAll to its charts, while at and
 * withStyle return functions that set up a single one. The axis titles in those follow the order
 * of the series, so data and settings have to be chosen to fit.
 */
#include "AxisCharts.h"
#include "HostWindow.h"
#include "HostWords.h"

#include <cstdio>

namespace
{

using enum SalesColumn;
using enum SalesMeasure;
using Charts = AxisCharts<CqTornadoChart>;

// Given to each Charts object here, and so the place for settings that should hold on all three
// pages.
void setAll(CqTornadoChart& chart)
{
    chart.setChartLegendPosition(CqPosition::Top);
    chart.getBarChartProperty()->setBarWidth(27);    // room for the name of each category
    chart.updateValue("m_useAllBarSelection", true); // the user's choice in the host's own menus
}

/// How many people of each age live in a town.
SampleAxisProvider* people()
{
    SampleAxisTable table;
    table.categories = {"80+", "65-79", "50-64", "35-49", "20-34", "10-19", "0-9"};
    // The first series belongs to the Y axis and the second to the secondary one. Each has seven
    // numbers, one for each category and in the same order.
    table.values = {
        {"Women", CqAxisChartType::Bar, {{19e3}, {41e3}, {67e3}, {59e3}, {63e3}, {34e3}, {30e3}}, {}},
        {"Men", CqAxisChartType::Bar, {{11e3}, {36e3}, {66e3}, {61e3}, {68e3}, {36e3}, {32e3}}, {}}};
    return new SampleAxisProvider(table);
}

/// Results of two years, made of what two shops and the web have brought or lost.
SampleAxisProvider* results()
{
    SampleAxisTable table;
    table.categories = {"Coffee", "Tea", "Spices", "Honey"};
    table.groups = {"Harbour", "Station", "Web"};
    // Each category gets the three groups by their index, so 0 is "Harbour". The inner lists below
    // have their numbers in this order.
    table.groupsOfCategories.assign(table.categories.size(), {0, 1, 2});
    table.values = {{"2024",
                     CqAxisChartType::Bar,
                     {{40e3, 22e3, 10e3}, {18e3, 25e3, 14e3}, {12e3, -9e3, 8e3}, {9e3, 6e3, 15e3}},
                     {}},
                    {"2025",
                     CqAxisChartType::Bar,
                     {{44e3, 18e3, 21e3}, {16e3, 22e3, 26e3}, {10e3, 3e3, 12e3}, {7e3, -4e3, 22e3}},
                     {}}};
    return new SampleAxisProvider(table);
}

SampleAxisProvider* losses()
{
    SampleAxisTable table;
    table.categories = {"Coffee", "Tea", "Spices", "Honey", "Rice"};
    // Losses occur on either side, but not on both for the same category: Tea and Rice lose in
    // 2025, Spices in 2024.
    table.values = {{"2024", CqAxisChartType::Bar, {{8e3}, {5e3}, {-4e3}, {6e3}, {2e3}}, {}},
                    {"2025", CqAxisChartType::Bar, {{12e3}, {-7e3}, {4e3}, {9e3}, {-3e3}}, {}}};
    return new SampleAxisProvider(table);
}

Charts::Set at(CqPosition position)
{
    // Captured by value, since the function runs after this call has returned.
    return [position](CqTornadoChart& chart) {
        chart.setShowChartLegend(false); // the titles say it all
        chart.getTornadoChartProperty()->setXAxisPosition(position);
        chart.getXAxisProperty()->setTitleValue("Age");
        // Fits people(), where women come first.
        chart.getYAxisProperty()->setTitleValue("Women");
        chart.getSecondaryYAxisProperty()->setTitleValue("Men");
    };
}

Charts::Set withStyle(CqTornadoChartStackStyle style)
{
    return [style](CqTornadoChart& chart) {
        chart.getTornadoChartProperty()->setStackedBarStyle(style);
        chart.getTornadoChartProperty()->setStackedGrayBarColor({225, 225, 225, 1.0});
        // Fits results(), whose series are 2024 and 2025 in this order.
        chart.getYAxisProperty()->setTitleValue("2024");
        chart.getSecondaryYAxisProperty()->setTitleValue("2025");
    };
}

// Has to be set for both axes, as each side has its own. Coffee in 2024, with 40, 22 and 10 of 72
// thousand, turns into 55.6, 30.6 and 13.9 percent.
void stackFully(CqTornadoChart& chart)
{
    chart.getYAxisProperty()->setIs100PercentStacked(true);
    chart.getSecondaryYAxisProperty()->setIs100PercentStacked(true);
}

void showStyles()
{
    using enum CqPosition;
    Page page("tornados", {1320, 960});
    Charts charts(page, setAll);
    charts.add("Names in the middle", {10, 10, 420, 300}, people(), at(Center));
    charts.add("To the left", {450, 10, 420, 300}, people(), at(Left));
    charts.add("To the right", {890, 10, 420, 300}, people(), at(Right));
    charts.add("Groups, each by how much it exceeds the least", {10, 330, 420, 300}, results(),
               withStyle(CqTornadoChartStackStyle::Difference));
    charts.add("Groups as they are, from a grey ground", {450, 330, 420, 300}, results(),
               withStyle(CqTornadoChartStackStyle::StackedBar));
    charts.add("Shares", {890, 330, 420, 300}, results(), stackFully);
    charts.add("One value of two groups", {10, 650, 420, 300},
               new SampleAxisProvider(Product, {Sales}, Year));
    charts.add("Losses", {450, 650, 420, 300}, losses());
    charts.add("Beside each other", {890, 650, 420, 300}, results(), [](CqTornadoChart& chart) {
        // Again both axes, or one side would stay stacked.
        chart.getYAxisProperty()->setIsStacked(false);
        chart.getSecondaryYAxisProperty()->setIsStacked(false);
    });
    page.saveInAllFormats();
}

void showSizes()
{
    Page page("tornado-sizes", {1840, 900});
    Charts charts(page, setAll);
    CqTornadoChart& saved =
        charts.add("People by age", {10, 10, 1200, 600}, people(), at(CqPosition::Center));
    // Seven bars of 27 pixels need 189, almost the whole height of 200. The next chart, 100 high,
    // can't hold them at that width.
    charts.add("Small", {1230, 10, 300, 200}, people());
    charts.add("", {1550, 10, 150, 100}, people());
    charts.add("One value", {1230, 230, 300, 200}, new SampleAxisProvider(Region, {Sales}));
    // An empty table, with neither categories nor series, for a chart that has only its title to
    // show.
    charts.add("No data", {1550, 230, 200, 200}, new SampleAxisProvider(SampleAxisTable()));
    charts.add("Sales and cost of many days", {10, 630, 1200, 260},
               new SampleAxisProvider(Day, {Sales, Cost}));
    // Starts with other data and no settings of its own, so what it takes over from the saved
    // chart stands out.
    CqTornadoChart& copy = charts.add("", {1230, 450, 600, 440}, results());
    CqJsonObjectFactory factory;
    copy.loadJsonString(saved.obtainJsonString(), &factory);
    // The loaded text describes a chart of 1200 by 600 at 10,10, so the frame is set once more to
    // keep the copy in its place.
    copy.setRect({1230, 450, 600, 440});
    page.save();
}

/// What the pointer finds, also closer, from afar and in a host's own words.
void showInWindow()
{
    // Made first, so that the words are in force while the charts are built and until they are
    // gone.
    const HostWords words(HostWords::Words{{"Total", "Summe"}});
    Page page("tornado-window", {900, 320});
    Charts charts(page, setAll);
    // Kept in a variable to set the listener before the chart takes the provider.
    SampleAxisProvider* const town = people();
    town->m_listener = [](const std::string& what) { std::printf("tornado: %s\n", what.c_str()); };
    charts.add("People by age", {10, 10, 430, 300}, town, at(CqPosition::Center));
    charts.add("Groups", {460, 10, 430, 300}, results(), withStyle(CqTornadoChartStackStyle::StackedBar));
    HostWindow window(&page.context(), &page.diagram(), 900, 320);
    // In the right chart, which starts at x 460. The next two points lie left and right of 225,
    // the middle of the first chart, and so on either side of it.
    window.hover("tornado-groups", 780, 200);
    window.hover("tornado-left", 150, 200);
    window.hover("tornado-right", 330, 200);
    CqDesktop::click(VK_RBUTTON);
    cq_viewSetZoomRatio(window.view(), 2.0);
    // The point 260,127.5 of the page, in the first chart. At 0.5 below, 165,100 is again 330,200,
    // where the right side was hovered before.
    window.hover("tornado-large", 520, 255);
    cq_viewSetZoomRatio(window.view(), 0.5);
    window.hover("tornado-small", 165, 100);
}

} // namespace

void showTornados()
{
    showStyles();
    showSizes();
    showInWindow();
}

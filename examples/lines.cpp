/*
 * Draws line and area charts on gallery pages, and then some in host windows where the pointer
 * moves over them. Small functions build providers on the heap, areas() turns lines into areas,
 * and Charts::add() takes each provider over, applies the options and loads the chart. The linked
 * example does without Charts: it keeps its providers in an array and joins three charts through a
 * global event diagram, which has to be unregistered before it goes out of scope.
 */
#include "Gallery.h"
#include "HostWindow.h"

#include "SampleAxisProvider.h"

#include <cstdio>
#include <memory>

namespace
{

using enum SalesColumn;
using enum SalesMeasure;

/// Line or area charts with the providers that serve them.
template<class Chart>
class Charts
{
public:
    // Keeps a reference, so the page has to outlive this object. The callers declare the page
    // first for that.
    explicit Charts(Page& page) : m_page(page) {}

    // Takes ownership of `provider`, which must come from new and be passed in only once. `set`
    // runs before the data is loaded, so density, stacking and the like are in place when
    // prepareData() and reloadData() work. The returned reference is for changes that need a
    // loaded chart, as in showLabels().
    Chart& add(const std::string& title, CqRect rect, SampleAxisProvider* provider,
               const std::function<void(Chart&)>& set = {})
    {
        // The chart gets the bare pointer, so the provider is owned here. When the vector grows it
        // moves the unique_ptrs and not the providers, and the pointers held by earlier charts
        // stay valid.
        m_providers.emplace_back(provider);
        Chart& chart = m_page.add(new Chart, rect);
        chart.getTitle()->setText(title);
        // Comes before `set`, so that a caller can still choose other decimals.
        for (CqChartDataFormat* format : {chart.getYAxisDataFormat(), chart.getSecondaryYAxisDataFormat()})
            format->setDecimals(0);
        // `set` is empty by default, and calling an empty std::function would throw
        // std::bad_function_call.
        if (set)
            set(chart);
        chart.setDataProvider(provider);
        chart.prepareData();
        chart.reloadData();
        return chart;
    }

private:
    Page& m_page;
    // Freed together with this object, which therefore has to live until the page is saved or the
    // window is done.
    std::vector<std::unique_ptr<SampleAxisProvider>> m_providers;
};

/// The values as lines. Those after the first `leftCount` are measured on the right.
SampleAxisProvider* lines(SalesColumn categories, const std::vector<SalesMeasure>& values,
                          std::optional<SalesColumn> groups = {}, std::size_t leftCount = 9,
                          std::size_t recordCount = 1000)
{
    // The caller owns the result, and usually hands it straight to Charts::add().
    auto* const provider = new SampleAxisProvider(categories, values, groups, recordCount);
    // With a `leftCount` of 1, value 0 becomes a Line and value 1 a SecondaryLine. The default of
    // 9 leaves the one or two values used here on the left.
    for (std::size_t i = 0; i < provider->m_table.values.size(); ++i)
        provider->m_table.values[i].type =
            i < leftCount ? CqAxisChartType::Line : CqAxisChartType::SecondaryLine;
    return provider;
}

/// Two years of temperatures, and the rain.
SampleAxisProvider* weather(CqAxisChartType rainType = CqAxisChartType::Line)
{
    SampleAxisTable table;
    const struct
    {
        const char* label;
        CqAxisChartType type;
        std::vector<double> data;
    } values[] = {{"2023", CqAxisChartType::Line, {-4, 1, 3, 9, 15, 19, 22, 21, 16, 10, 4, -1}},
                  {"2024", CqAxisChartType::Line, {-1, -1, 5, 12, 14, 21, 24, 20, 17, 9, 6, 2}},
                  {"Rain", rainType, {42, 38, 40, 55, 71, 88, 96, 90, 64, 52, 47, 45}}};
    for (const char* month :
         {"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"})
        table.categories.push_back(month);
    // The table holds a list of numbers for each category, one for each group. There are no groups
    // here, so 42 is stored as the list {42}.
    for (const auto& [label, type, data] : values) {
        SampleAxisTable::Value& value = table.values.emplace_back();
        value.label = label;
        value.type = type;
        for (const double number : data)
            value.data.push_back({number});
    }
    // The rain is the last value, so pop_back() removes just that. A plain weather() has the two
    // years only; the rain stays when it gets another type, such as SecondaryLine, and with it an
    // axis of its own.
    if (rainType == CqAxisChartType::Line)
        table.values.pop_back();
    return new SampleAxisProvider(table);
}

/// Missing months break the lines. Those that the host has filled don't.
SampleAxisProvider* weatherWithGaps()
{
    SampleAxisProvider* const provider = weather();
    // The pairs are {value, category}, both counted from 0: {0, 3} is April 2023, and {1, 8} is
    // September 2024.
    provider->m_table.nulls = {{0, 3}, {0, 5}, {0, 6}, {1, 8}, {1, 9}};
    // The two months of 2024 stand in both lists and are the ones that count as filled. Those of
    // 2023 are only in `nulls`, so they break the line.
    provider->m_table.gaps = {{1, 8}, {1, 9}};
    return provider;
}

/// The user's choice in the host's own menus.
void showLabels(CqLineChart& chart)
{
    // Builds one flag for each line, so two lines give {"m_valueShownList":[true,true]}. The
    // number comes from the chart itself, which is why this is called with charts that add() has
    // already loaded.
    std::string all;
    for (std::size_t i = 0; i < chart.obtainValueCount(CqAxisChartType::Line); ++i)
        all += all.empty() ? "true" : ",true";
    chart.loadJsonString("{\"m_valueShownList\":[" + all + "]}", nullptr);
}

void showStyles()
{
    Page page("lines", {1320, 960});
    Charts<CqLineChart> charts(page);
    // Returns a function that fits the `set` parameter of add(). The inner lambda copies both
    // styles, since it runs after the call that made it has returned.
    const auto style = [](CqAxisChartLineStyle style, CqSymbolStyle marker) {
        return [=](CqLineChart& chart) {
            chart.getLineChartProperty()->setLineStyle(style);
            chart.getLineChartProperty()->setMarkerStyle(marker);
        };
    };
    charts.add("Temperatures", {10, 10, 420, 300}, weather());
    charts.add("Dotted", {450, 10, 420, 300}, weather(),
               style(CqAxisChartLineStyle::Dot, CqSymbolStyle::Rectangle));
    // Capturing `style` by reference is enough, because add() calls the function at once and
    // doesn't keep it.
    charts.add("Dashed, without markers", {890, 10, 420, 300}, weather(), [&](CqLineChart& chart) {
        style(CqAxisChartLineStyle::Dash, CqSymbolStyle::Circle)(chart);
        chart.getLineChartProperty()->setShowMarker(false);
    });
    charts.add("With gaps", {10, 330, 420, 300}, weatherWithGaps());
    charts.add("Gaps without markers", {450, 330, 420, 300}, weatherWithGaps(),
               [](CqLineChart& chart) { chart.getLineChartProperty()->setShowMarker(false); });
    // SecondaryLine does two things here: weather() keeps the rain, and the rain is measured on
    // the right-hand axis, which gets its own title.
    charts.add("Two axes", {890, 330, 420, 300}, weather(CqAxisChartType::SecondaryLine),
               [](CqLineChart& chart) {
                   chart.getXAxisProperty()->setTitleValue("Month");
                   chart.getYAxisProperty()->setTitleValue("Temperature");
                   chart.getSecondaryYAxisProperty()->setTitleValue("Rain");
               });
    charts.add("A line for each product", {10, 650, 420, 300}, lines(Region, {Sales}, Product),
               [](CqLineChart& chart) {
                   // Thousands with a suffix: 25,000 reads 25K, as add() has already set the
                   // decimals to 0.
                   chart.getYAxisDataFormat()->setDivider(1000.0);
                   chart.getYAxisDataFormat()->setSuffix("K");
               });
    charts.add("Months, scrolled", {450, 650, 420, 300}, lines(Month, {Sales, Cost}), [](CqLineChart& chart) {
        chart.getLineChartProperty()->setDataDensity(CqChartDataDensity::Loose);
        chart.getLineChartProperty()->setValueSpacing(40.0);
        chart.getXAxisDataFormat()->setDatePresetFormat("YYYY-MM"); // there are no days
    });
    charts.add("Days", {890, 650, 420, 300}, lines(Day, {Sales}), [](CqLineChart& chart) {
        chart.getLineChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        chart.getLineChartProperty()->setShowMarker(false);
    });
    page.saveInAllFormats();
}

void showLabelOptions()
{
    Page page("line-labels", {1320, 960});
    Charts<CqLineChart> charts(page);
    const struct
    {
        const char* title;
        CqAxisChartValueOption option;
    } options[] = {{"All", CqAxisChartValueOption::All},
                   {"Ends", CqAxisChartValueOption::LineEnds},
                   {"Smallest", CqAxisChartValueOption::MinOnly},
                   {"Largest", CqAxisChartValueOption::MaxOnly},
                   {"Smallest and largest", CqAxisChartValueOption::MinMax},
                   {"Positive", CqAxisChartValueOption::PositiveOnly},
                   {"Negative", CqAxisChartValueOption::NegativeOnly},
                   {"Turning points", CqAxisChartValueOption::TurningPoint}};
    int place = 0;
    // Three places to a row: place 4 is {10 + 440 * 1, 10 + 320 * 1} = {450, 330}. Each call moves
    // on by one, so it has to be called exactly once for each chart. The eight options take places
    // 0 to 7, and the last chart gets place 8 at {890, 650}.
    const auto nextRect = [&place] {
        const CqRect rect{10 + 440 * (place % 3), 10 + 320 * (place / 3), 420, 300};
        ++place;
        return rect;
    };
    // The option goes in through `set`, before loading, while showLabels() works on the loaded
    // chart that add() returns. Writing `option = option` copies the structured binding into the
    // lambda.
    for (const auto& [title, option] : options)
        showLabels(charts.add(title, nextRect(), weatherWithGaps(), [option = option](CqLineChart& chart) {
            chart.getLineChartProperty()->setValueOption(option);
        }));
    showLabels(
        charts.add("Values and shares", nextRect(), lines(Region, {Sales, Cost}), [](CqLineChart& chart) {
            chart.getLineChartProperty()->setShowDataLabelPercentages(true);
            chart.getLineChartProperty()->setUseCustomizeDataLabelColor(true);
        }));
    page.save();
}

/// The same values as areas.
SampleAxisProvider* areas(SampleAxisProvider* provider)
{
    // Changes the provider in place and returns the same pointer, so the call can be wrapped
    // around lines() or weather() and ownership passes through to add(). Secondary lines stay on
    // the right-hand axis; each other type becomes a plain Area. Nulls and gaps are left as they
    // are.
    for (SampleAxisTable::Value& value : provider->m_table.values)
        value.type = value.type == CqAxisChartType::SecondaryLine ? CqAxisChartType::SecondaryArea
                                                                  : CqAxisChartType::Area;
    return provider;
}

void showAreaStyles()
{
    Page page("areas", {1320, 960});
    Charts<CqAreaChart> charts(page);
    const auto stack = [](CqAreaChart& chart) { chart.setIsStacked(true); };
    // Sets both the stacking of the chart and the 100 % option of its Y axis, which are separate
    // settings on separate objects.
    const auto stackFully = [](CqAreaChart& chart) {
        chart.setIsStacked(true);
        chart.getYAxisProperty()->setIs100PercentStacked(true);
    };
    charts.add("Side by side", {10, 10, 420, 300}, areas(lines(Region, {Sales}, Product)));
    charts.add("Stacked", {450, 10, 420, 300}, areas(lines(Region, {Sales}, Product)), stack);
    charts.add("Stacked to 100 %", {890, 10, 420, 300}, areas(lines(Region, {Sales}, Product)), stackFully);
    charts.add("Above and below zero, with gaps", {10, 330, 420, 300}, areas(weatherWithGaps()));
    charts.add("The same stacked", {450, 330, 420, 300}, areas(weatherWithGaps()), stack);
    charts.add("Two axes", {890, 330, 420, 300}, areas(weather(CqAxisChartType::SecondaryLine)));
    charts.add("Months, scrolled", {10, 650, 420, 300}, areas(lines(Month, {Sales, Cost})),
               [](CqAreaChart& chart) {
                   chart.getAreaChartProperty()->setDataDensity(CqChartDataDensity::Loose);
                   chart.getAreaChartProperty()->setValueSpacing(40.0);
                   chart.getXAxisDataFormat()->setDatePresetFormat("YYYY-MM");
               });
    charts.add("Days, stacked", {450, 650, 420, 300}, areas(lines(Day, {Sales, Cost})),
               [&](CqAreaChart& chart) {
                   stack(chart);
                   chart.getAreaChartProperty()->setDataDensity(CqChartDataDensity::Compact);
               });
    // The empty groups and the 9 only repeat the defaults in order to reach the last parameter: a
    // single record, and so a single category.
    charts.add("One category", {890, 650, 200, 300}, areas(lines(Region, {Sales, Cost}, {}, 9, 1)));
    charts.add("", {1110, 650, 200, 140}, areas(lines(Country, {Sales})));
    // An empty table, with neither categories nor values, shows what a chart draws without data.
    charts.add("No data", {1110, 810, 200, 140}, new SampleAxisProvider(SampleAxisTable()));
    page.saveInAllFormats();
}

/// What the pointer finds.
void showHover()
{
    Page page("line-hover", {900, 680});
    // Charts is made for one chart type, so lines and areas need an object each. Both add to the
    // same page.
    Charts<CqLineChart> charts(page);
    Charts<CqAreaChart> areaCharts(page);
    charts.add("Two axes", {10, 10, 430, 300}, weather(CqAxisChartType::SecondaryLine));
    charts.add("Two years", {460, 10, 430, 300}, weatherWithGaps());
    areaCharts.add("Side by side", {10, 340, 430, 300}, areas(weather()));
    areaCharts.add("Stacked", {460, 340, 430, 300}, areas(lines(Region, {Sales}, Product)),
                   [](CqAreaChart& chart) { chart.setIsStacked(true); });
    HostWindow window(&page.context(), &page.diagram(), 900, 680);
    int number = 0;
    // One point inside each of the four charts: {620, 500} lies in the one at {460, 340}. The
    // pictures are numbered from 1, since the counter is raised before use.
    for (const CqPoint point : {CqPoint(150, 150), CqPoint(620, 150), CqPoint(150, 500), CqPoint(620, 500)}) {
        window.hover("line-hover-" + std::to_string(++number), point.x, point.y);
    }
}

/// A line, an area and a bar chart follow each other, and tell the host what the user does.
void showLinked()
{
    // Declared before the page, so they are destroyed after it. The array has a fixed size, and
    // the addresses given to the charts don't change.
    SampleAxisProvider providers[] = {SampleAxisProvider(Country, {Sales}),
                                      SampleAxisProvider(Country, {Cost}),
                                      SampleAxisProvider(Country, {Sales, Cost})};
    // Only the first two get a type here. The third, for the bar chart, keeps what the provider
    // has set.
    providers[0].m_table.values[0].type = CqAxisChartType::Line;
    providers[1].m_table.values[0].type = CqAxisChartType::Area;
    CqXYAxisChart* const charts[] = {new CqLineChart, new CqAreaChart, new CqBarChart};
    Page page("line-links", {900, 660});
    int i = 0;
    for (CqXYAxisChart* chart : charts) {
        SampleAxisProvider& provider = providers[i];
        // `i` is captured by value because the listener runs later. By reference it would read 3
        // after the loop, and each chart would report itself as "bar".
        provider.m_listener = [i](const std::string& what) {
            std::printf("%s: %s\n", i == 0 ? "line" : i == 1 ? "area" : "bar", what.c_str());
        };
        // Two charts to a row: the third, with i = 2, is placed at {10, 335}.
        page.add(chart, {10 + 450 * (i % 2), 10 + 325 * (i / 2), 430, 315});
        // The charts are held as CqXYAxisChart here, so the provider is set and loaded through
        // getDataUser().
        chart->getDataUser()->setDataProvider(&provider);
        chart->getDataUser()->prepareData();
        chart->getDataUser()->reloadData();
        ++i;
    }

    CqChartLinkedActionGlobalEventDiagram link;
    // Gives the same answer whichever chart asks: all three belong together, the asking one
    // included. `showHint` is an output that the caller reads back. The handler refers to the
    // local `charts`, so it must not be called once this function has ended.
    link.registerObtainLinkedChartsHandler_Highlight([&](CqChartLinkedAction*, bool& showHint) {
        showHint = true;
        return std::set<CqChartLinkedAction*>(std::begin(charts), std::end(charts));
    });
    page.diagram().registerGlobalEventDiagram(&link);
    page.diagram().registerGlobalControlSpaceEventDiagram();
    HostWindow window(&page.context(), &page.diagram(), 900, 660);
    window.hover("line-links", 220, 200);
    CqDesktop::movePointer(207, 83); // the marker
    CqDesktop::click(VK_RBUTTON);
    cq_viewSetZoomRatio(window.view(), 2.0);
    window.hover("line-links-large", 440, 400);
    cq_viewSetZoomRatio(window.view(), 0.5);
    window.hover("line-links-small", 330, 100);
    // `link` is a local declared after the page, so it is destroyed before the page's diagram.
    // Without this call the diagram would be left with a pointer to a dead object.
    page.diagram().unregisterGlobalEventDiagram(&link);
}

} // namespace

void showLines()
{
    showStyles();
    showLabelOptions();
    showAreaStyles();
    showHover();
    showLinked();
}

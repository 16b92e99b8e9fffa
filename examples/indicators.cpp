/*
 * Builds the gallery pages for indicator charts, from single values, trends, gauges and KPI lists
 * to a dashboard that combines them. Most charts go through addIndicator, which places a chart on
 * a Page, connects it to a SampleIndicatorProvider and loads it; segment bars are filled directly
 * from grouped records instead. Providers are handed over by address, so each function keeps them
 * in scope until its page is saved or its window has been used. Sizes, fonts and formats are set
 * afterwards on the chart that comes back.
 */
#include "Gallery.h"
#include "HostWindow.h"
#include "HostWords.h"

#include "SampleIndicatorProvider.h"

#include <algorithm>
#include <cstdio>
#include <memory>

namespace
{

// The provider must be set before prepareData, which reads from it, and reloadData follows once
// the numbers are there. The chart is given the address of the provider, so the caller has to keep
// that object alive and in place as long as the chart is used. The returned reference is for
// settings that differ from chart to chart.
template<class Chart>
Chart& addIndicator(Page& page, CqRect rect, CqChartDataProvider& provider, const std::string& title = {})
{
    Chart& chart = page.add(new Chart, rect);
    chart.getTitle()->setText(title);
    chart.setShowBorder(true);
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    return chart;
}

// With these settings 48650 is divided to 48.65 and written without decimals, followed by k.
void writeInThousands(CqChartDataFormat& format)
{
    format.setDivider(1000);
    format.setDecimals(0);
    format.setSuffix("k");
}

/// The same numbers in frames of all shapes, and what has no number.
void showValues()
{
    Page page("values", {1000, 360});
    SampleIndicatorProvider sales({}, {SalesMeasure::Sales}), loss, regions({SalesColumn::Region});
    // Only the cost is filled in, so the one record given to the provider has an expense and no
    // sales to set against it.
    SalesRecord record{};
    record.cost = 750.5;
    loss.show({}, {SalesMeasure::Profit}, {record});
    const CqRect frames[] = {
        {20, 20, 400, 200}, {440, 20, 200, 100}, {660, 20, 100, 100}, {780, 20, 200, 40}, {780, 80, 60, 40}};
    for (const CqRect frame : frames) {
        CqValueChart& chart = addIndicator<CqValueChart>(page, frame, sales);
        // As high as the tallest frame and five times the height of the lowest ones, so the frame
        // and not this number has to limit the text.
        chart.setFontSize(200);
        chart.getDataFormat()->setPrefix("EUR ");
        chart.getDataFormat()->setDecimals(0);
    }
    int x = 20;
    for (const CqTextAlign align : {CqTextAlign::Left, CqTextAlign::Center, CqTextAlign::Right}) {
        addIndicator<CqValueChart>(page, {x, 240, 230, 100}, loss, "Loss").setMainLabelAlign(align);
        x += 240;
    }
    // The three aligned charts have moved x from 20 to 740, so this one ends at 980 and leaves the
    // same margin as on the left. Its provider has a column but was given no measure.
    addIndicator<CqValueChart>(page, {x, 240, 240, 100}, regions, "Without a value");
    page.save();
}

/// A provider of monthly sales, the last of which are as given.
std::unique_ptr<SampleIndicatorProvider> lastMonths(const std::vector<double>& sales)
{
    // The index becomes the month: the first value falls on 1 January 2024, the second on 1
    // February. More than twelve values would give months that do not exist, and an empty list
    // gives a provider without records.
    std::vector<SalesRecord> records(sales.size());
    for (std::size_t i = 0; i < sales.size(); ++i) {
        records[i].day = std::chrono::year(2024) / static_cast<int>(i + 1) / 1;
        records[i].sales = sales[i];
    }
    auto provider = std::make_unique<SampleIndicatorProvider>();
    provider->show({SalesColumn::Month}, {SalesMeasure::Sales}, records);
    return provider;
}

// Each row is one course of sales and each column leaves out another part of the chart. The rows
// include a single month, which has nothing before it to compare with, and no month at all.
void showTrends()
{
    Page page("trends", {1000, 560});
    const struct
    {
        const char* title;
        std::vector<double> months;
    } rows[] = {{"Rising", {41200, 48650}},
                {"Falling", {48650, 41200}},
                {"Level", {48650, 48650}},
                {"The first month", {48650}},
                {"Without a value", {}}};
    // The charts keep the addresses of the providers, not of the pointers. When the vector grows
    // it moves only the pointers, so the providers stay where they are until the page has been
    // saved.
    std::vector<std::unique_ptr<SampleIndicatorProvider>> providers;
    int y = 20;
    for (const auto& row : rows) {
        const auto& provider = providers.emplace_back(lastMonths(row.months));
        int x = 20;
        // At 3 all parts are shown and the difference is a percentage. Then 2 hides the previous
        // value, 1 the difference and 0 the indicator, with the difference set to a plain value in
        // these three.
        for (int parts = 3; parts >= 0; --parts) {
            CqTrendChart& chart = addIndicator<CqTrendChart>(page, {x, y, 230, 98}, *provider, row.title);
            chart.setPreviousCaption("Before: ");
            chart.setDiffDisplay(parts == 3 ? CqTrendChartDiffDisplay::Percentage
                                            : CqTrendChartDiffDisplay::Value);
            chart.setShowPreviousValue(parts != 2);
            chart.setShowDifference(parts != 1);
            chart.setShowIndicator(parts != 0);
            x += 242;
        }
        y += 106;
    }
    page.save();
}

/// Partitions and labels of each style, with needle and filled up to the value.
void showGauges()
{
    using Display = CqGaugeChartLabelDisplay;
    Page page("gauges", {1300, 1010});
    SampleIndicatorProvider sales({}, {SalesMeasure::Sales, SalesMeasure::Target}), nothing({}, {});
    // Gauges made here share one provider and the format in thousands, so they differ only in
    // frame, title and what is set on the returned chart.
    const auto add = [&](CqRect rect, const char* title) -> CqGaugeChart& {
        CqGaugeChart& chart = addIndicator<CqGaugeChart>(page, rect, sales, title);
        writeInThousands(*chart.getDataFormat());
        return chart;
    };
    int y = 20;
    // One row with the pointer and one without, and in each the same four partition counts, so
    // that charts below one another differ in the pointer alone.
    for (const bool hasPointer : {true, false}) {
        int x = 20;
        for (const int partitions : {1, 2, 5, 8}) {
            CqGaugeChart& chart = add({x, y, 300, 240}, "Evenly distributed");
            chart.setShowPointer(hasPointer);
            chart.setPipePartition(partitions);
            x += 320;
        }
        y += 250;
    }
    int x = 20;
    for (const Display display : {Display::None, Display::Actual, Display::Comparison, Display::Both}) {
        CqGaugeChart& chart = add({x, y, 300, 240}, "Custom partitions");
        chart.setPartitionStyle(CqGaugeChartPartitionStyle::Custom);
        chart.setPipePartition(4);
        // The count of four above, these four numbers and the four colours belong together: a
        // change to one needs the others changed too. The steps between the numbers are uneven on
        // purpose of the example: 50, 30 and 3.
        chart.setCustomPartitionColor({0, 50, 80, 83},
                                      {{205, 100, 100}, {240, 160, 70}, {250, 220, 90}, {120, 185, 110}});
        chart.setPartitionLabelDisplay(display);
        chart.setPartitionLabelFontSize(11);
        // The labels for minimum and maximum stay off in all four charts, while partitions, main
        // value and target follow the display of the column.
        chart.setMaxMinDisplay(Display::None);
        chart.setMainDisplay(display);
        chart.setTargetDisplay(display);
        chart.setTargetFontSize(13);
        chart.setFontSize(24);
        x += 320;
    }
    y += 250;
    // These frames start from y after three rows of 250, that is 770, so the array has to stand
    // below the last step of y.
    const CqRect frames[] = {{20, y, 420, 210},        {460, y, 200, 210},      {680, y, 200, 100},
                             {680, y + 110, 100, 100}, {800, y + 110, 80, 100}, {900, y, 380, 60}};
    for (const CqRect frame : frames) {
        CqGaugeChart& chart = add(frame, "");
        chart.setPipePartition(3);
        // Gauges do not get a font from their frame here, so it is derived from the height in
        // whole numbers: 210 gives 26 and 17, while 60 gives 7 and 5.
        chart.setFontSize(frame.height / 8);
        chart.setMaxMinFontSize(frame.height / 12);
        chart.setTargetFontSize(frame.height / 12);
    }
    addIndicator<CqGaugeChart>(page, {900, y + 70, 380, 140}, nothing, "Without a value");
    page.save();
}

/// Lists of all lengths, scrolled and not, and tiles alone.
void showKpis()
{
    using enum CqKpiChartMainDisplay;
    Page page("kpis", {1300, 780});
    const std::vector<SalesMeasure> salesAndTarget{SalesMeasure::Sales, SalesMeasure::Target};
    SampleIndicatorProvider regions({SalesColumn::Region}, salesAndTarget, 40),
        products({SalesColumn::Product}, {SalesMeasure::Profit, SalesMeasure::Target}, 60),
        orders({SalesColumn::Order}, salesAndTarget, 10'000), all({}, salesAndTarget), losses,
        nothing({}, {});
    // The names and profits are read by the index of the record, so both arrays need as many
    // entries as there are records. The values go into the sales field and are compared with a
    // target of 100, which covers results below zero, above the target and exactly zero.
    std::vector<SalesRecord> records(4);
    const char* const names[] = {"A shop", "A shop at the end of the road", "B", "C"};
    const double profits[] = {-300, 500, -80, 0};
    for (std::size_t i = 0; i < records.size(); ++i) {
        records[i].country = names[i];
        records[i].sales = profits[i];
        records[i].target = 100;
    }
    losses.show({SalesColumn::Country}, salesAndTarget, records);

    int x = 20;
    // Each call takes the current x and moves it on by 320, so the order of the calls is the order
    // of the lists from left to right.
    const auto addList = [&](const char* title, SampleIndicatorProvider& provider) -> CqKpiChart& {
        CqKpiChart& chart = addIndicator<CqKpiChart>(page, {x, 20, 300, 360}, provider, title);
        chart.getDataFormat()->setDecimals(0);
        chart.setFontSize(15);
        x += 320;
        return chart;
    };
    addList("Regions", regions).setMainDisplay(Both);
    // A braced list is evaluated from left to right, so products come before losses on the page.
    for (CqKpiChart* chart : {&addList("Profits of products", products), &addList("Losses", losses)})
        chart->setMainDisplay(Comparison);
    CqKpiChart& scrolled = addList("10,000 orders", orders);
    // The layout is done before the scrolling, so that the list has been arranged when it gets an
    // offset far down its content.
    page.diagram().layout();
    CqJsonObject* list = nullptr;
    // The scroll view is reached by the name of its property, and the pointer is used only if the
    // lookup succeeds. The cast to a reference throws if the object is of another type.
    if (scrolled.obtainObject("m_scrollView", &list))
        dynamic_cast<CqVirtualScrollView&>(*list).setContentOffsetY(700'000);

    // The lists have moved x to the right edge, so it goes back to the margin for the next row.
    x = 20;
    for (const CqKpiChartMainDisplay display : {Actual, Comparison, Both}) {
        CqKpiChart& chart = addIndicator<CqKpiChart>(page, {x, 400, 300, 180}, all, "Sales");
        chart.getDataFormat()->setDecimals(0);
        chart.setMainDisplay(display);
        x += 320;
    }
    addIndicator<CqKpiChart>(page, {x, 400, 300, 180}, nothing, "Without a value");
    x = 20;
    // The provider has a target measure as well, so the custom target is switched on before its
    // value is set. The last two cases are the awkward ones: zero allows no division by the
    // target, and a negative target turns the sign of a ratio.
    for (const double target : {500'000.0, 10'000.0, 0.0, -100'000.0}) {
        CqKpiChart& chart = addIndicator<CqKpiChart>(page, {x, 600, 300, 160}, all);
        chart.setCustomTargetValue(true);
        chart.setTargetValueCache(target);
        x += 320;
    }
    page.save();
}

/// Filled in code: a row for each column.
CqHorizontalSegmentBarChart& addSegmentBars(Page& page, CqRect rect, const std::vector<SalesColumn>& columns)
{
    CqHorizontalSegmentBarChart& chart = page.add(new CqHorizontalSegmentBarChart, rect);
    // Rows count from -1, so with two columns the regions are in row -1 and the years in row 0.
    for (int row = -1; const SalesColumn column : columns) {
        for (const SalesGroup& group : groupSales(salesRecords(1000), {column})) {
            // Records are grouped by one column, so a group has one value to name it. Label and
            // value are added in pairs to the same row, which keeps them in step.
            chart.addLabel(row, group.values.front().text);
            chart.addValue(row, group.sales);
        }
        ++row;
    }
    chart.setShowBorder(true);
    chart.setColorSeries(
        {{90, 160, 215}, {240, 160, 70}, {120, 185, 110}, {205, 100, 100}, {150, 125, 190}, {225, 190, 80}});
    chart.setBarHeight(20);
    return chart;
}

void showSegmentBars()
{
    Page page("segment-bars", {1000, 440});
    addSegmentBars(page, {20, 20, 300, 240}, {SalesColumn::Region}).getTitle()->setText("Sales by region");
    addSegmentBars(page, {340, 20, 300, 240}, {SalesColumn::Region, SalesColumn::Year})
        .getTitle()
        ->setText("And by year");
    // The function has already set a bar height of 20, which this call replaces on the returned
    // chart.
    addSegmentBars(page, {660, 20, 320, 240}, {SalesColumn::Country}).setBarHeight(60);
    addSegmentBars(page, {20, 280, 140, 140}, {SalesColumn::Region});
    addSegmentBars(page, {180, 280, 100, 40}, {SalesColumn::Region});

    int y = 280;
    // The scale runs from -50 to 50, so these are a value on each side of zero, zero itself and,
    // with 80, one beyond the maximum.
    const double values[] = {25, -40, 0, 80};
    for (const double value : values) {
        CqHorizontalBar& bar = page.add(new CqHorizontalBar, {340, y, 300, 20});
        bar.setMinValue(-50);
        bar.setMaxValue(50);
        bar.setColor({90, 160, 215});
        bar.setBackgroundColor({239, 239, 244});
        bar.addValue(value);
        // Without the cast, std::to_string would write 25.000000.
        page.caption(std::to_string(static_cast<int>(value)) + " from -50 to 50", 660, y + 2);
        y += 35;
    }
    page.save();
}

/// All kinds side by side, as on the wall of an office. All grows with the width; gauges leave
/// their fonts to the host.
class Dashboard
{
public:
    // The page is kept as a reference and has to outlive the dashboard. The listeners capture
    // nothing, so they do not depend on this object.
    explicit Dashboard(Page& page) : m_page(page)
    {
        m_reached.m_listener = [](const std::string& what) { std::printf("gauge: %s\n", what.c_str()); };
        m_products.m_listener = [](const std::string& what) { std::printf("KPIs: %s\n", what.c_str()); };
    }

    // Corner and width are stored first, since place and scaled read them for everything that
    // follows. All positions below are written for a width of 1000.
    void add(CqPoint corner, int width)
    {
        m_corner = corner;
        m_width = width;
        // The background is added before the cards. The callback copies the width, so a later call
        // with another width does not change this drawing.
        m_page.draw(place({0, 0, 1000, 680}), [this, width](CqPainter& painter) {
            painter.setColor({238, 241, 245});
            painter.addRectanglePath(0, 0, width, width * 68 / 100);
            painter.fill();
        });
        addValue(m_sales, "Sales", {15, 15, 235, 110});
        addValue(m_profit, "Profit", {265, 15, 235, 110});
        auto& trend = add<CqTrendChart>(m_months, "Last month", {515, 15, 470, 110});
        trend.setFontSize(scaled(36));
        trend.setDiffFontSize(scaled(18));
        trend.setShowPreviousValue(false);
        writeInThousands(*trend.getDataFormat());

        auto& gauge = add<CqGaugeChart>(m_reached, "This year's goal", {15, 140, 485, 295});
        // Three partitions, matching the three colours for minimum, middle and maximum that
        // follow.
        gauge.setPipePartition(3);
        gauge.setPipeValueMinColor({205, 100, 100});
        gauge.setPipeValueMiddleColor({240, 190, 80});
        gauge.setPipeValueMaxColor({120, 185, 110});
        gauge.setFontSize(scaled(44));
        gauge.setTargetFontSize(scaled(18));
        gauge.setMaxMinFontSize(scaled(15));
        writeInThousands(*gauge.getDataFormat());

        auto& products = add<CqKpiChart>(m_products, "Products", {515, 140, 470, 525});
        products.setFontSize(scaled(15));
        products.setIndicatorThickness(scaled(13));
        // The property is addressed by its name as text, so the compiler does not notice if the
        // name is misspelled.
        products.updateValue("m_targetFontSize", scaled(13));
        products.setMainDisplay(CqKpiChartMainDisplay::Both);
        writeInThousands(*products.getDataFormat());

        // These bars have no provider, so they bypass the add template and need place and setCard
        // called by hand.
        auto& shares = addSegmentBars(m_page, place({15, 450, 485, 215}), {SalesColumn::Region});
        CqTextProperty legend;
        legend.font = CqFont("Segoe UI", scaled(13));
        shares.setLegendTextProperty(legend);
        shares.setLegendSymbolLength(scaled(12));
        shares.setBarHeight(scaled(20));
        setCard(shares, "Sales by region");
    }

private:
    // Multiplying before dividing keeps the fraction from being lost too early: 13 at a width of
    // 500 gives 6. At a width of 50 it would give 0, and the lower limit makes that 1, so no font
    // or size vanishes.
    int scaled(int length) const { return std::max(1, length * m_width / 1000); }
    // At the corner 0, 0 and a width of 500, the frame 515, 140, 470, 525 becomes 257, 70, 235,
    // 262. Only width and height have the lower limit of 1; positions may be 0.
    CqRect place(CqRect rect) const
    {
        return {m_corner.x + rect.x * m_width / 1000, m_corner.y + rect.y * m_width / 1000,
                scaled(rect.width), scaled(rect.height)};
    }

    // Takes back the border that addIndicator and addSegmentBars switch on. The text property is
    // fetched, changed and set again, so what is not named here stays as it was.
    void setCard(CqChart& chart, const std::string& title) const
    {
        const int margin = scaled(12);
        chart.setPadding({margin, margin, margin, margin});
        chart.setBackgroundColor({255, 255, 255});
        chart.setShowBorder(false);
        CqTextProperty property = chart.getTitle()->getTextProperty();
        property.font.fontSize = scaled(15);
        property.color = {120, 120, 120};
        chart.getTitle()->setTextProperty(property);
        chart.getTitle()->setText(title);
    }

    // The title is left out of addIndicator because setCard sets it together with its font and
    // colour.
    template<class Chart>
    Chart& add(CqChartDataProvider& provider, const std::string& title, CqRect rect)
    {
        Chart& chart = addIndicator<Chart>(m_page, place(rect), provider);
        setCard(chart, title);
        return chart;
    }

    void addValue(CqChartDataProvider& provider, const std::string& title, CqRect rect)
    {
        auto& chart = add<CqValueChart>(provider, title, rect);
        chart.setFontSize(scaled(60));
        writeInThousands(*chart.getDataFormat());
    }

    Page& m_page;
    CqPoint m_corner;
    int m_width = 0;
    // The providers are members because the charts on the page refer to them after add has
    // returned; the dashboard must therefore live as long as those charts are used.
    SampleIndicatorProvider m_sales{{}, {SalesMeasure::Sales}};
    SampleIndicatorProvider m_profit{{}, {SalesMeasure::Profit}};
    SampleIndicatorProvider m_months{{SalesColumn::Month}, {SalesMeasure::Sales}};
    SampleIndicatorProvider m_reached{{}, {SalesMeasure::Sales, SalesMeasure::Target}};
    SampleIndicatorProvider m_products{{SalesColumn::Product}, {SalesMeasure::Sales, SalesMeasure::Target}};
};

void showDashboard()
{
    Page page("dashboard", {1000, 680});
    Dashboard dashboard(page);
    dashboard.add({0, 0}, 1000);
    // Saved before the window is opened, so these pictures show the dashboard untouched by the
    // pointer.
    page.saveInAllFormats();

    HostWindow window(&page.context(), &page.diagram(), 1000, 680);
    // This point lies in the gauge card, and 750, 215 further down lies in the card with the
    // products.
    window.hover("indicators-gauge", 170, 300);
    CqDesktop::click(VK_RBUTTON);
    window.hover("indicators-kpi", 750, 215);
    CqDesktop::click(VK_RBUTTON);
    cq_viewSetZoomRatio(window.view(), 2.0);
    // Positions are those of the zoomed window: at a ratio of 2, 320, 600 is 160, 300 on the page,
    // in the gauge again. At 0.5, 375, 107 is 750, 214, in the list of products.
    window.hover("indicators-large", 320, 600);
    CqDesktop::click(VK_RBUTTON);
    cq_viewSetZoomRatio(window.view(), 0.5);
    window.hover("indicators-small", 375, 107);
    CqDesktop::click(VK_RBUTTON);
}

/// From 100 pixels on. Gauges get their fonts from the host, the others find them.
void showSizes()
{
    Page page("indicator-sizes", {1740, 460});
    SampleIndicatorProvider sales({}, {SalesMeasure::Sales}), months({SalesColumn::Month}),
        reached({}, {SalesMeasure::Sales, SalesMeasure::Target});
    int y = 20;
    for (const int width : {100, 180, 330}) {
        int x = 20;
        // Each call returns a frame and moves x past it, so the charts stand in the order in which
        // they ask. The references to x, y and width hold only within this turn of the loop.
        const auto next = [&] {
            const CqRect frame(x, y, width, width * 6 / 10);
            x += width + 10;
            return frame;
        };
        // A font as large as the frame is wide exceeds its height, 100 against 60, so the chart
        // has to find the fitting size. The gauge below gets a tenth of the width instead.
        addIndicator<CqValueChart>(page, next(), sales).setFontSize(width);
        auto& trend = addIndicator<CqTrendChart>(page, next(), months);
        trend.setFontSize(width);
        trend.setDiffFontSize(width / 12);
        auto& gauge = addIndicator<CqGaugeChart>(page, next(), reached);
        gauge.setFontSize(width / 10);
        gauge.setTargetFontSize(width / 18);
        gauge.setMaxMinFontSize(width / 18);
        gauge.setPipePartition(3);
        writeInThousands(*gauge.getDataFormat());
        auto& kpi = addIndicator<CqKpiChart>(page, next(), reached);
        kpi.setFontSize(width);
        kpi.setIndicatorThickness(width / 10);
        kpi.updateValue("m_targetFontSize", width / 18);
        addSegmentBars(page, next(), {SalesColumn::Region}).setBarHeight(width / 10);
        y += width * 6 / 10 + 10;
    }
    page.save();
}

/// With a host's own words.
void showTranslated()
{
    // Made before the charts and kept to the end of the function, so it is there both while they
    // load and while the pointer rests on one.
    const HostWords words({{"Target", "Ziel"},
                           {"Value", "Wert"},
                           {"Value Target", "Zielwert"},
                           {"Group", "Gruppe"},
                           {"Minimum", "Kleinster Wert"},
                           {"Maximum", "Größter Wert"}});
    Page page("indicators-translated", {600, 300});
    SampleIndicatorProvider reached({}, {SalesMeasure::Sales, SalesMeasure::Target}),
        regions({SalesColumn::Region}, {SalesMeasure::Sales, SalesMeasure::Target});
    addIndicator<CqGaugeChart>(page, {10, 10, 285, 280}, reached).getDataFormat()->setDecimals(0);
    addIndicator<CqKpiChart>(page, {305, 10, 285, 280}, regions).setFontSize(14);
    HostWindow window(&page.context(), &page.diagram(), 600, 300);
    // The point lies within the gauge on the left. The page itself is not saved here, so this call
    // gives the example its name for the result.
    window.hover("indicators-translated", 100, 150);
}

} // namespace

// Each function makes its own page and providers and hands nothing on, so a new one can be added
// at any place in this list.
void showIndicators()
{
    showDashboard();
    showSizes();
    showTranslated();
    showValues();
    showTrends();
    showGauges();
    showKpis();
    showSegmentBars();
}

#include "Gallery.h"

#include "SampleIndicatorProvider.h"

#include <memory>

namespace
{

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

/// The same numbers in frames of all shapes, and what has no number.
void showValues()
{
    Page page("values", {1000, 360});
    SampleIndicatorProvider sales({}, {SalesMeasure::Sales}), loss, regions({SalesColumn::Region});
    SalesRecord record{};
    record.cost = 750.5;
    loss.show({}, {SalesMeasure::Profit}, {record});
    const CqRect frames[] = {
        {20, 20, 400, 200}, {440, 20, 200, 100}, {660, 20, 100, 100}, {780, 20, 200, 40}, {780, 80, 60, 40}};
    for (const CqRect frame : frames) {
        CqValueChart& chart = addIndicator<CqValueChart>(page, frame, sales);
        chart.setFontSize(200);
        chart.getDataFormat()->setPrefix("EUR ");
        chart.getDataFormat()->setDecimals(0);
    }
    int x = 20;
    for (const CqTextAlign align : {CqTextAlign::Left, CqTextAlign::Center, CqTextAlign::Right}) {
        addIndicator<CqValueChart>(page, {x, 240, 230, 100}, loss, "Loss").setMainLabelAlign(align);
        x += 240;
    }
    addIndicator<CqValueChart>(page, {x, 240, 240, 100}, regions, "Without a value");
    page.save();
}

/// A provider of monthly sales, the last of which are as given.
std::unique_ptr<SampleIndicatorProvider> lastMonths(const std::vector<double>& sales)
{
    std::vector<SalesRecord> records(sales.size());
    for (std::size_t i = 0; i < sales.size(); ++i) {
        records[i].day = std::chrono::year(2024) / static_cast<int>(i + 1) / 1;
        records[i].sales = sales[i];
    }
    auto provider = std::make_unique<SampleIndicatorProvider>();
    provider->show({SalesColumn::Month}, {SalesMeasure::Sales}, records);
    return provider;
}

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
    std::vector<std::unique_ptr<SampleIndicatorProvider>> providers;
    int y = 20;
    for (const auto& row : rows) {
        const auto& provider = providers.emplace_back(lastMonths(row.months));
        int x = 20;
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
    const auto add = [&](CqRect rect, const char* title) -> CqGaugeChart& {
        CqGaugeChart& chart = addIndicator<CqGaugeChart>(page, rect, sales, title);
        chart.getDataFormat()->setDivider(1000);
        chart.getDataFormat()->setDecimals(0);
        chart.getDataFormat()->setSuffix("k");
        return chart;
    };
    int y = 20;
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
        chart.setCustomPartitionColor({0, 50, 80, 83},
                                      {{205, 100, 100}, {240, 160, 70}, {250, 220, 90}, {120, 185, 110}});
        chart.setPartitionLabelDisplay(display);
        chart.setPartitionLabelFontSize(11);
        chart.setMaxMinDisplay(Display::None);
        chart.setMainDisplay(display);
        chart.setTargetDisplay(display);
        chart.setTargetFontSize(13);
        chart.setFontSize(24);
        x += 320;
    }
    y += 250;
    const CqRect frames[] = {{20, y, 420, 210},        {460, y, 200, 210},      {680, y, 200, 100},
                             {680, y + 110, 100, 100}, {800, y + 110, 80, 100}, {900, y, 380, 60}};
    for (const CqRect frame : frames) {
        CqGaugeChart& chart = add(frame, "");
        chart.setPipePartition(3);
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
    const auto addList = [&](const char* title, SampleIndicatorProvider& provider) -> CqKpiChart& {
        CqKpiChart& chart = addIndicator<CqKpiChart>(page, {x, 20, 300, 360}, provider, title);
        chart.getDataFormat()->setDecimals(0);
        chart.setFontSize(15);
        x += 320;
        return chart;
    };
    addList("Regions", regions).setMainDisplay(Both);
    for (CqKpiChart* chart : {&addList("Profits of products", products), &addList("Losses", losses)}) {
        chart->setMainDisplay(Comparison);
        chart->setSubFontColor({64, 64, 64}); // many texts stand beside their bar
    }
    CqKpiChart& scrolled = addList("10,000 orders", orders);
    page.diagram().layout();
    dynamic_cast<CqVirtualScrollView&>(*scrolled.getChild(3)).setContentOffsetY(700'000);

    x = 20;
    for (const CqKpiChartMainDisplay display : {Actual, Comparison, Both}) {
        CqKpiChart& chart = addIndicator<CqKpiChart>(page, {x, 400, 300, 180}, all, "Sales");
        chart.getDataFormat()->setDecimals(0);
        chart.setMainDisplay(display);
        x += 320;
    }
    addIndicator<CqKpiChart>(page, {x, 400, 300, 180}, nothing, "Without a value");
    x = 20;
    for (const double target : {500'000.0, 10'000.0, 0.0, -100'000.0}) {
        CqKpiChart& chart = addIndicator<CqKpiChart>(page, {x, 600, 300, 160}, all);
        chart.setCustomTargetValue(true);
        chart.setTargetValueCache(target);
        x += 320;
    }
    page.save();
}

} // namespace

void showIndicators()
{
    showValues();
    showTrends();
    showGauges();
    showKpis();
}

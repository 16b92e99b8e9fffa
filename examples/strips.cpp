/*
 * Draws three kinds of narrow charts: timestamps, densities and uniqueness, first on a page of
 * variants and then in a window at three zoom ratios. Timestamp charts pull their data from a
 * provider, while the other two are filled value by value from the sample records. Values of those
 * two get a handler that prints what was pressed, which the window scene tries out. The add
 * functions put one chart in a frame, so both scenes can share them.
 */
#include "Gallery.h"
#include "HostWindow.h"

#include "SampleProvider.h"

#include <algorithm>
#include <cstdio>

namespace
{

constexpr CqColor barColor{150, 200, 235};

// Lends the sample data to timestamp charts; the constructors are inherited as they are.
class SampleTimestampProvider : public CqTimestampChartDataProvider, public SampleProvider
{
public:
    using SampleProvider::SampleProvider;
};

/// How the amounts of all orders are spread.
CqTimestampChart& addTimestamps(Page& page, CqRect rect, SampleTimestampProvider& provider)
{
    CqTimestampChart& chart = page.add(new CqTimestampChart, rect);
    // Changes the provider itself, and so counts for each chart that shares it. It is done before
    // the chart gets to see the provider.
    provider.m_offers.toolbox = false;
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    chart.setColor(barColor);
    chart.setShowYLabels(true);
    return chart;
}

/// Where the orders with a loss lie between the others.
CqDensityChart& addDensity(Page& page, CqRect rect, std::size_t count)
{
    CqDensityChart& chart = page.add(new CqDensityChart, rect);
    for (const SalesRecord& order : salesRecords(count)) {
        // Serves both as the place on the strip and as the number in the message. The handler
        // keeps a copy, as it runs long after the loop.
        const double number = order.order;
        // Orders that break even are left out: only sales below the cost count as a loss.
        if (order.sales < order.cost)
            chart.addValue(number)->registerEventHandler(
                CqEventType::MouseDown, [number] { std::printf("strip: click order %g\n", number); });
    }
    // Runs over the chart's own values once they are all added, so the descriptions come in the
    // same number and order as the values.
    for (const double number : chart.getValues())
        chart.addValueDescription("Order " + cqToString(static_cast<int>(number)));
    // The range is that of all orders. Taken from the values alone, it would start at the first
    // loss, and the labels "Order 1" and "Order 300" would stand at the wrong places.
    chart.setMinValue(1.0);
    chart.setMaxValue(static_cast<double>(count));
    chart.setLeftLabel("Order 1");
    chart.setRightLabel("Order " + cqToString(static_cast<int>(count)));
    chart.setChartHeight(60);
    chart.setColor(barColor);
    chart.setHighlightable(true);
    return chart;
}

/// How often each entry of a column comes.
CqUniquenessChart& addUniqueness(Page& page, CqRect rect, SalesColumn column, std::size_t count,
                                 CqUniquenessChartMode mode)
{
    std::vector<SalesGroup> groups = groupSales(salesRecords(count), {column});
    // Most frequent first. A stable sort keeps entries with equal counts in the order in which the
    // grouping gave them.
    std::ranges::stable_sort(groups, std::greater<>(), &SalesGroup::count);
    CqUniquenessChart& chart = page.add(new CqUniquenessChart, rect);
    for (const SalesGroup& group : groups) {
        // Grouped by a single column, so the first value is the whole key. It is a copy, which the
        // handler takes along after the groups are gone.
        const std::string name = group.values[0].text;
        // Label and value are added in pairs, so the nth label belongs to the nth value.
        chart.addLabel(name);
        chart.addValue(static_cast<double>(group.count))
            ->registerEventHandler(CqEventType::MouseDown,
                                   [name] { std::printf("strip: click %s\n", name.c_str()); });
    }
    chart.setMode(mode);
    chart.setHighlightable(true);
    return chart;
}

void showKinds()
{
    using enum SalesColumn;
    using enum CqUniquenessChartMode;
    Page page("strips", {1260, 640});
    // Three of the five charts below share the first provider; the others need fewer orders or
    // another measure.
    SampleTimestampProvider orders({Order}), few({Order}, {SalesMeasure::Sales}, 12),
        profits({Order}, {SalesMeasure::Profit});

    // Captions stand 20 pixels above their frame, so frames start no higher than y 35 on this
    // page.
    const auto caption = [&page](const char* text, CqRect below) {
        page.caption(text, below.x, below.y - 20, 400);
    };
    const struct
    {
        const char* caption;
        SampleTimestampProvider& provider;
        CqRect frame;
    } timestamps[] = {{"The amounts of 1,000 orders", orders, {20, 35, 380, 120}},
                      {"Of 12", few, {20, 190, 180, 120}},
                      {"Profits, some below zero", profits, {220, 190, 180, 120}},
                      {"With x labels", orders, {20, 345, 380, 120}},
                      {"That have no room", orders, {20, 500, 180, 120}}};
    for (const auto& strip : timestamps) {
        caption(strip.caption, strip.frame);
        CqTimestampChart& chart = addTimestamps(page, strip.frame, strip.provider);
        // Picks the two lower frames, at y 345 and 500. Five labels have 76 pixels each in the
        // first, 380 wide, but only 36 in the second, 180 wide. A new frame below 300 gets labels
        // as well.
        if (strip.frame.y > 300)
            for (const char* name : {"least", "little", "some", "more", "most"})
                chart.addXLabel(name);
    }

    const struct
    {
        const char* caption;
        std::size_t count;
        CqRect frame;
    } densities[] = {{"Orders with a loss among 300", 300, {430, 35, 380, 120}},
                     {"among 20,000", 20'000, {430, 190, 380, 120}},
                     {"among 20", 20, {430, 345, 180, 120}}};
    for (const auto& strip : densities) {
        caption(strip.caption, strip.frame);
        addDensity(page, strip.frame, strip.count);
    }

    const struct
    {
        const char* caption;
        SalesColumn column;
        std::size_t count;
        CqUniquenessChartMode mode;
        CqRect frame;
    } uniqueness[] = {
        {"Orders are unique", Order, 1000, Unique, {840, 35, 400, 120}},
        {"Days nearly so", Day, 400, Unique, {840, 190, 400, 120}},
        {"Countries", Country, 1000, Unique, {840, 345, 400, 120}},
        {"Products, in the mode for diverse values", Product, 1000, Diverse, {840, 500, 400, 120}}};
    for (const auto& strip : uniqueness) {
        caption(strip.caption, strip.frame);
        addUniqueness(page, strip.frame, strip.column, strip.count, strip.mode);
    }
    page.saveInAllFormats();
}

/// Tooltips, and presses that reach the host.
void showInWindow()
{
    Page page("strip", {420, 350});
    SampleTimestampProvider orders({SalesColumn::Order});
    addTimestamps(page, {10, 60, 380, 60}, orders);
    addDensity(page, {10, 140, 380, 100}, 300);
    addUniqueness(page, {10, 230, 380, 110}, SalesColumn::Country, 1000, CqUniquenessChartMode::Unique);
    const struct
    {
        const char* name;
        int x, y;
    } places[] = {{"strip-timestamps", 60, 80}, {"strip-density", 11, 170}, {"strip-uniqueness", 80, 280}};
    const struct
    {
        const char* ending;
        double ratio;
    } zooms[] = {{"", 1.0}, {"-small", 0.5}, {"-large", 2.0}};
    // A new window for each ratio, while page and charts stay the same.
    for (const auto& zoom : zooms) {
        // Window and pointer grow with the zoom, so the same spot is hit each time: 60,80 becomes
        // 30,40 at 0.5 and 120,160 at 2.0. Fractions are cut off, so 11 becomes 5.
        const auto scaled = [&zoom](int length) { return static_cast<int>(length * zoom.ratio); };
        HostWindow window(&page.context(), &page.diagram(), scaled(420), scaled(350));
        cq_viewSetZoomRatio(window.view(), zoom.ratio);
        for (const auto& place : places) {
            CqDesktop::movePointer(scaled(place.x), scaled(place.y));
            CqDesktop::run();
            // A second, small move once the first has been handled. The one pixel is not scaled,
            // so the pointer moves at each ratio.
            CqDesktop::movePointer(scaled(place.x), scaled(place.y) + 1);
            window.save(place.name + std::string(zoom.ending));
        }
        // The pointer still rests on the last place, so the press goes to the strip of countries.
        CqDesktop::click(VK_LBUTTON);
        CqDesktop::run();
    }
}

} // namespace

void showStrips()
{
    showKinds();
    showInWindow();
}

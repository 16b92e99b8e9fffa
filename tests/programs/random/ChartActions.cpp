#include "AnyProvider.h"

#include "SampleAxisProvider.h"
#include "SampleControlProvider.h"
#include "SampleHeatMapProvider.h"
#include "SampleIndicatorProvider.h"
#include "SampleTableProvider.h"
#include "SampleTreeMapProvider.h"
#include "chart/CqChartLinkedActionGlobalEventDiagram.h"
#include "chart/CqChartResetType.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqTornadoChart.h"
#include "charts/bar/CqWaterfallChart.h"
#include "charts/filter/CqControlChart.h"
#include "charts/filter/CqControlChartComboBox.h"
#include "charts/indicator/CqGaugeChart.h"
#include "charts/indicator/CqHorizontalBar.h"
#include "charts/indicator/CqHorizontalSegmentBarChart.h"
#include "charts/indicator/CqKpiChart.h"
#include "charts/indicator/CqTrendChart.h"
#include "charts/indicator/CqValueChart.h"
#include "charts/line/CqAreaChart.h"
#include "charts/line/CqLineBarChart.h"
#include "charts/line/CqLineChart.h"
#include "charts/map/CqHeatMapChart.h"
#include "charts/map/CqTreeMapChart.h"
#include "charts/scatter/CqScatterChart.h"
#include "charts/strip/CqDensityChart.h"
#include "charts/strip/CqUniquenessChart.h"
#include "charts/table/CqTableChart.h"
#include "serialization/CqJsonObjectFactory.h"

#include <numeric>

namespace
{

/// The providers outlive all rounds.
template<class Chart, class Provider>
CqObject* makeChart()
{
    static auto& provider = *new Provider;
    auto* const chart = new Chart;
    chart->setDataProvider(&provider);
    chart->prepareData();
    chart->reloadData();
    return chart;
}

void addChart(World& world)
{
    constexpr CqObject* (*makes[])() = {makeChart<CqTreeMapChart, SampleTreeMapProvider>,
                                        makeChart<CqHeatMapChart, SampleHeatMapProvider>};
    std::unique_ptr<CqObject> chart(world.dice.pick(makes)());
    chart->setRect(world.dice.rect());
    addToPage(world, std::move(chart));
}

void reloadChart(World& world)
{
    CqObject* const node = world.anyNode();
    auto* const chart = dynamic_cast<CqChartDataUser*>(node);
    if (!chart)
        return;
    const CqAlive<CqObject> alive(node); // preparing asks the host for words
    if (world.dice.oneIn(2))
        chart->prepareData();
    if (alive)
        chart->reloadData();
}

void addTable(World& world)
{
    using Columns = std::vector<SalesColumn>;
    static auto& provider = *new SampleTableProvider({}, {}, {}, 0); // outlives every table
    const std::vector<Columns> dimensions{
        {}, {SalesColumn::Region}, {SalesColumn::Month}, {SalesColumn::Year, SalesColumn::Product}};
    provider.showTable(world.dice.pick(dimensions), world.dice.pick(dimensions),
                       {SalesMeasure::Sales, SalesMeasure::Profit}, salesRecords(world.dice.below(100)));
    auto table = std::make_unique<CqTableChart>();
    table->setRect(world.dice.rect());
    table->setShowRowSubTotal(world.dice.oneIn(2));
    table->setShowColumnSubTotal(world.dice.oneIn(2));
    table->setDataProvider(&provider);
    table->prepareData();
    if (!world.dice.oneIn(5))
        table->reloadData();
    addToPage(world, std::move(table));
}

template<class Chart>
std::unique_ptr<CqObject> prepared(std::unique_ptr<Chart> chart, SampleIndicatorProvider& provider)
{
    chart->setDataProvider(&provider);
    chart->prepareData();
    chart->reloadData();
    return chart;
}

std::unique_ptr<CqObject> makeSegmentBars(Dice& dice)
{
    auto chart = std::make_unique<CqHorizontalSegmentBarChart>();
    for (int i = dice.below(9); i > 0; --i) {
        chart->addLabel(dice.between(-2, 1), someText(dice));
        chart->addValue(dice.between(-2, 1), dice.between(-3, 9));
    }
    chart->setColorSeries({dice.color(), dice.color()});
    chart->setSelectable(dice.oneIn(2));
    return chart;
}

std::unique_ptr<CqObject> makeBar(Dice& dice)
{
    auto bar = std::make_unique<CqHorizontalBar>();
    for (int i = dice.below(4); i > 0; --i)
        bar->addValue(dice.between(-3, 9));
    if (dice.oneIn(2)) {
        bar->setMinValue(dice.between(-3, 3));
        bar->setMaxValue(dice.between(0, 9));
    }
    return bar;
}

void addIndicator(World& world)
{
    using Columns = std::vector<SalesColumn>;
    using Measures = std::vector<SalesMeasure>;
    static auto& provider = *new SampleIndicatorProvider; // outlives every chart
    Dice& dice = world.dice;
    const std::vector<Columns> dimensions{{}, {}, {SalesColumn::Region}, {SalesColumn::Day}};
    const std::vector<Measures> values{{SalesMeasure::Profit}, {SalesMeasure::Profit, SalesMeasure::Target}};
    provider.show(dice.pick(dimensions), dice.pick(values), salesRecords(dice.below(100)));
    provider.m_maximum = dice.between(-1, 2) * 10'000.0;

    std::unique_ptr<CqObject> chart;
    switch (dice.below(6)) {
    case 0:
        chart = prepared(std::make_unique<CqValueChart>(), provider);
        break;
    case 1:
        chart = prepared(std::make_unique<CqTrendChart>(), provider);
        break;
    case 2: {
        auto gauge = std::make_unique<CqGaugeChart>();
        gauge->setPipePartition(dice.between(0, 9));
        gauge->setPartitionStyle(dice.upTo(CqGaugeChartPartitionStyle::Custom));
        gauge->setPartitionLabelDisplay(dice.upTo(CqGaugeChartLabelDisplay::Both));
        gauge->setShowPointer(dice.oneIn(2));
        chart = prepared(std::move(gauge), provider);
        break;
    }
    case 3:
        chart = prepared(std::make_unique<CqKpiChart>(), provider);
        break;
    case 4:
        chart = makeBar(dice);
        break;
    default:
        chart = makeSegmentBars(dice);
        break;
    }
    chart->setRect(dice.rect());
    addToPage(world, std::move(chart));
}

/// A choice runs the host.
void fillFilter(CqControlChart& chart, Dice& dice)
{
    static auto& provider = *new SampleControlProvider; // outlives every filter
    constexpr SalesColumn columns[] = {SalesColumn::Country, SalesColumn::Month, SalesColumn::Order};
    provider.m_listener = [](const std::string&) { World::get().interrupt("in a filter's action", 1); };
    provider.show({dice.pick(columns)}, {SalesMeasure::Sales}, dice.below(100));
    provider.connect(chart);
}

void addFilter(World& world)
{
    auto chart = std::make_unique<CqControlChart>(); // asks the host for its words
    chart->setRect({world.dice.below(200), world.dice.below(200), 150, world.dice.between(20, 200)});
    chart->setStyle(world.dice.upTo(CqControlChartStyle::Combo));
    fillFilter(*chart, world.dice);
    CqDiagram* const diagram = world.anyDiagram();
    if (isContainer(diagram) && diagram->getChildrenCount() <= 30)
        diagram->addChild(chart.release());
}

void useFilter(World& world)
{
    Dice& dice = world.dice;
    auto* const chart = anyViewIn<CqControlChart>(world.anyDiagram(), dice);
    if (!chart)
        return;
    CqEvent event = someEvent(world);
    switch (dice.below(8)) {
    case 0:
        return chart->openPopup(dice.oneIn(2) ? &event : nullptr);
    case 1:
        return chart->closePopUp(dice.oneIn(2) ? &event : nullptr);
    case 2: {
        const CqRestored busy(world.isBusy, true); // the sample goes on with it after it has asked for words
        return fillFilter(*chart, world.dice);
    }
    case 3:
        return chart->setStyle(dice.upTo(CqControlChartStyle::Combo));
    case 4:
        return chart->setCustomSliderRange(dice.oneIn(2));
    default:
        auto* const box = anyViewIn<CqControlChartComboBox>(chart, dice);
        Window* const window = world.any<Window>();
        if (!box || !window)
            return;
        pointAt(*box, *window, dice);
        CqDesktop::click(VK_LBUTTON);
    }
}

/// A press on a value runs the host.
template<class Chart>
std::unique_ptr<Chart> newStrip(Dice& dice)
{
    auto chart = std::make_unique<Chart>();
    for (int i = dice.below(40); i > 0; --i)
        chart->addValue(dice.length())->registerEventHandler(CqEventType::MouseDown, [] {
            World::get().interrupt("in a value's handler", 1);
        });
    return chart;
}

void addStrip(World& world)
{
    Dice& dice = world.dice;
    std::unique_ptr<CqChart> chart;
    if (dice.oneIn(2)) {
        auto density = newStrip<CqDensityChart>(dice);
        density->setMaxValue(dice.length());
        density->setValueDescription(std::vector<std::string>(dice.below(40), someText(dice)));
        chart = std::move(density);
    } else {
        auto uniqueness = newStrip<CqUniquenessChart>(dice);
        uniqueness->setLabels(std::vector<std::string>(dice.below(40), someText(dice)));
        uniqueness->setMode(dice.upTo(CqUniquenessChartMode::Diverse));
        chart = std::move(uniqueness);
    }
    chart->setRect(dice.rect());
    chart->setHighlightable(true);
    CqObject* const parent = anyContainer(world);
    if (parent && parent->getChildrenCount() <= 30)
        parent->addChild(chart.release());
}

CqXYAxisChart* makeAxisChart(Dice& dice)
{
    switch (dice.below(7)) {
    case 0:
        return new CqBarChart;
    case 1:
        return new CqLineChart;
    case 2:
        return new CqScatterChart;
    case 3:
        return new CqTornadoChart;
    case 4:
        return new CqWaterfallChart;
    case 5:
        return new CqLineBarChart;
    default: {
        auto* const chart = new CqAreaChart;
        chart->setIsStacked(dice.oneIn(2));
        return chart;
    }
    }
}

/// Other data for all charts with axes, with gaps, groups and values of any type.
void changeAxisData(SampleAxisProvider& provider, Dice& dice)
{
    SampleAxisTable& table = provider.m_table;
    table = {};
    const int categories = dice.oneIn(5) ? dice.below(1000) : dice.below(20);
    const int groups = dice.oneIn(3) ? dice.below(4) : 0;
    for (int i = 0; i < groups; ++i)
        table.groups.push_back(someText(dice));
    for (int i = 0; i < categories; ++i) {
        table.categories.push_back(someText(dice) + std::to_string(i));
        table.numbers.push_back(dice.length());
        table.groupsOfCategories.emplace_back(dice.below(groups + 1));
        std::iota(table.groupsOfCategories.back().begin(), table.groupsOfCategories.back().end(), 0);
    }
    const std::size_t values = dice.below(5);
    for (std::size_t value = 0; value < values; ++value) {
        SampleAxisTable::Value& added = table.values.emplace_back();
        added.label = someText(dice);
        added.type = dice.upTo(CqAxisChartType::Scatter);
        for (std::size_t category = 0; category < table.categories.size(); ++category) {
            std::vector<double>& data = added.data.emplace_back();
            for (int i = std::max(groups, 1); i > 0; --i)
                data.push_back(dice.length() * dice.ratio());
            if (dice.oneIn(10))
                table.nulls.insert({value, category});
            if (dice.oneIn(20))
                table.gaps.insert({value, category});
        }
    }
    if (dice.oneIn(3))
        table.makeSteps(dice.upTo(CqChartValueOperation::ChangeFromPrevious));
}

/// Values may be missing or no numbers, and groups may not be there.
void addBubbles(SampleAxisTable& table, Dice& dice)
{
    const auto someValue = [&dice] {
        return dice.oneIn(10) ? someText(dice) : std::to_string(dice.length());
    };
    const auto someIndex = [&dice] { return static_cast<std::size_t>(dice.below(5)); };
    table.type = dice.oneIn(2) ? CqChartDataType::Number : CqChartDataType::String;
    table.xLabel = someText(dice);
    table.sizeLabel = someText(dice);
    table.subGroups.resize(someIndex(), someText(dice));
    for (int i = dice.below(200); i > 0; --i)
        table.records.push_back(
            {someValue(), someValue(), someValue(), someIndex(), someIndex(), someIndex()});
}

/// The provider outlives every chart. Charts that were made before keep what they know of it.
void addAxisChart(World& world)
{
    static auto& provider = *new SampleAxisProvider(SampleAxisTable());
    changeAxisData(provider, world.dice);
    if (world.dice.oneIn(3))
        addBubbles(provider.m_table, world.dice);
    std::unique_ptr<CqXYAxisChart> chart(makeAxisChart(world.dice));
    chart->setRect(world.dice.rect());
    chart->setHighlightable(world.dice.oneIn(2));
    chart->getDataUser()->setDataProvider(&provider);
    chart->getDataUser()->prepareData();
    if (!world.dice.oneIn(5))
        chart->getDataUser()->reloadData();
    addToPage(world, std::move(chart));
}

/// Those of all kinds that a text can create: pies and timestamp strips, too.
std::unique_ptr<CqChart> makeAnyChart(Dice& dice)
{
    const auto types = cqObjectTypes();
    for (;;) {
        std::unique_ptr<CqJsonObject> object(dice.pick(types).create());
        if (auto* const chart = dynamic_cast<CqChart*>(object.get())) {
            object.release();
            return std::unique_ptr<CqChart>(chart);
        }
    }
}

/// Both outlive every chart.
AnyProvider& anyProvider(Dice& dice)
{
    static AnyProvider* const providers = new AnyProvider[2];
    return providers[dice.below(2)];
}

void addAnyChart(World& world)
{
    std::unique_ptr<CqChart> chart = makeAnyChart(world.dice);
    chart->setRect(world.dice.rect());
    chart->setHighlightable(true);
    if (CqChartDataUser* const user = chart->getDataUser()) {
        AnyProvider& provider = anyProvider(world.dice);
        provider.change();
        user->setDataProvider(&provider);
        user->prepareData();
        user->reloadData();
    }
    addToPage(world, std::move(chart));
}

/// Charts that are shown ask again later.
void changeAnyData(World& world)
{
    anyProvider(world.dice).change();
}

CqChartLinkedActionGlobalEventDiagram::Charts chartsToLink(const CqAlive<CqDiagram>& page)
{
    World::get().interrupt("asked for linked charts", 10);
    std::vector<CqChart*> charts;
    if (page)
        collectViews(*page.get(), charts);
    return {charts.begin(), charts.end()};
}

void linkCharts(World& world)
{
    CqDiagram* const diagram = world.anyDiagram();
    if (!diagram)
        return;
    auto* const link = world.keep(new CqChartLinkedActionGlobalEventDiagram);
    const auto charts = [page = CqAlive<CqDiagram>(diagram)](auto&&...) { return chartsToLink(page); };
    link->registerObtainLinkedChartsHandler_Scroll(charts);
    link->registerObtainLinkedChartsHandler_HighlightClear(charts);
    link->registerObtainLinkedChartsHandler_Highlight([charts](CqChartLinkedAction*, bool& showsHints) {
        showsHints = World::get().dice.oneIn(2);
        return charts();
    });
    diagram->registerGlobalEventDiagram(link);
}

void takeSettingsOver(World& world)
{
    auto* const chart = anyViewIn<CqChart>(world.anyDiagram(), world.dice);
    auto* const other = anyViewIn<CqChart>(world.anyDiagram(), world.dice);
    if (chart)
        chart->customResetProperties(world.dice.upTo(CqChartResetType::Looks), other);
}

constexpr Action actions[] = {
    {"add a chart", 10, addChart},
    {"reload a chart", 10, reloadChart, NotBusy},
    {"add a table", 6, addTable},
    {"add a filter", 8, addFilter},
    {"use a filter", 30, useFilter, NotBusy},
    {"add a strip", 6, addStrip},
    {"add a chart with axes", 8, addAxisChart},
    {"add an indicator", 12, addIndicator},
    {"add any chart", 20, addAnyChart},
    {"change any data", 5, changeAnyData, NotBusy},
    {"link the charts of a page", 5, linkCharts, NotBusy},
    {"take a chart's settings over", 8, takeSettingsOver, NotBusy},
};

} // namespace

std::span<const Action> chartActions()
{
    return actions;
}

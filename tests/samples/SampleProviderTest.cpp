/*
 * Checks the sample sales data and the providers that hand it to charts. The first tests call the
 * record functions and a SampleProvider directly, with a null chart and index paths, and compare
 * the texts, numbers and messages that come back. The last test wraps seven providers so that one
 * of their counts is absurd, then drives them through the charts that can be created from the list
 * of object types. It holds no expectation of its own: it passes when the calls return without a
 * crash or an exception.
 */
#include "SampleAxisProvider.h"
#include "SampleControlProvider.h"
#include "SampleHeatMapProvider.h"
#include "SampleIndicatorProvider.h"
#include "SampleTableProvider.h"
#include "SampleTreeMapProvider.h"

#include "chart/CqChart.h"
#include "chart/CqChartDataUser.h"
#include "charts/pie/CqPieChartDataProvider.h"
#include "charts/strip/CqTimestampChartDataProvider.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqChartToolboxMenuContext.h"
#include "widgets/CqChartToolboxMenuContextAction.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

TEST(SalesRecords, areTheSameEachTimeAndSumUpByAnyColumns)
{
    const auto records = salesRecords(500);
    ASSERT_EQ(records.size(), 500u);
    // A second call has to begin with the same country. The tests below rely on such stability, as
    // they name Asia and Brazil by fixed indexes.
    EXPECT_EQ(records.front().country, salesRecords(500).front().country);
    EXPECT_EQ(salesDayText(salesDayNumber("2024-02-29")), "2024-02-29");
    // A text without a day counts as the first of its month, and one that is no date gives 0.0
    // instead of an error.
    EXPECT_EQ(salesDayText(salesDayNumber("2024-02")), "2024-02-01");
    EXPECT_EQ(salesDayNumber("soon"), 0.0);

    // Grouping by no column puts the records into one group, whose sales are the grand total. at()
    // throws if there is no group.
    const double total = groupSales(records, {}).at(0).sales;
    for (const auto& columns : std::vector<std::vector<SalesColumn>>{
             {SalesColumn::Region}, {SalesColumn::Month, SalesColumn::Product}, {SalesColumn::Order}}) {
        const auto groups = groupSales(records, columns);
        EXPECT_TRUE(std::ranges::is_sorted(groups, {}, &SalesGroup::values));
        // The groups add the same amounts in another order, so the floating point sums may differ
        // in their last digits.
        EXPECT_NEAR(std::accumulate(groups.begin(), groups.end(), 0.0,
                                    [](double sum, const SalesGroup& group) { return sum + group.sales; }),
                    total, 1e-6);
    }
}

TEST(SampleProvider, answersForEntriesCombinationsAndMissingOnes)
{
    SampleProvider provider({SalesColumn::Region, SalesColumn::Country},
                            {SalesMeasure::Sales, SalesMeasure::Profit});
    EXPECT_EQ(provider.obtainDimensionData(nullptr, {2}), "Asia");
    EXPECT_EQ(provider.obtainDimensionData(nullptr, {1, 0}), "Brazil");
    EXPECT_EQ(provider.obtainDimensionData(nullptr, {1, 99}), "");

    // The first index picks the measure, the others one entry per dimension: {0, 1} is the sales
    // of region 1, and {0, 1, 0} narrows them to Brazil, so it has to be less. A combination
    // without records is null, and measure 7 of two gives 0.0.
    EXPECT_GT(provider.obtainValueData(nullptr, {0, 1}), provider.obtainValueData(nullptr, {0, 1, 0}));
    EXPECT_FALSE(provider.obtainValueDataIsNull(nullptr, {0, 1, 0}));
    EXPECT_TRUE(provider.obtainValueDataIsNull(nullptr, {0, 0, 0})) << "Brazil isn't in Africa";
    EXPECT_EQ(provider.obtainValueData(nullptr, {7, 1}), 0.0);
}

TEST(SampleProvider, findsTheSameDataInAnotherChart)
{
    SampleProvider products({SalesColumn::Country, SalesColumn::Product});
    SampleProvider countries({SalesColumn::Country});
    SampleProvider months({SalesColumn::Month});
    CqChartDataPath path;
    // Country 3 and product 1. The countries share the first column with this provider, so their
    // path is {3}; the months share none, which gives null, as a null path does.
    path.m_indexPath = {3, 1};
    const std::unique_ptr<CqChartDataPath> target(
        products.obtainDataLinkedHighlightTargetPath(nullptr, &path, &countries));
    ASSERT_TRUE(target);
    EXPECT_EQ(target->m_indexPath, CqIndexPath{3});
    EXPECT_EQ(products.obtainDataLinkedHighlightTargetPath(nullptr, &path, &months), nullptr);
    EXPECT_EQ(products.obtainDataLinkedHighlightTargetPath(nullptr, nullptr, &countries), nullptr);
}

TEST(SampleProvider, keepsTheMenusThatChartsShowAndTellsOfClicks)
{
    SampleProvider provider;
    std::vector<std::string> heard;
    provider.m_listener = [&](const std::string& what) { heard.push_back(what); };

    const auto* const strip = provider.obtainDataToolboxContext(nullptr, nullptr);
    auto path = std::make_unique<CqChartDataPath>();
    path->m_indexPath = {2};
    const auto* const menu = provider.obtainDataDropDownMenuContext(nullptr, path.get());
    provider.obtainDataLeftClickAction(nullptr, path.get())();
    // The menu is used after this path is gone, so it must hold the index path itself. Otherwise
    // its action and getDataPath() below would read freed memory.
    path.reset();

    strip->getActions().at(0)->getAction()();
    menu->getActions().at(1)->getAction()();
    EXPECT_EQ(menu->getActions().at(1)->getDataPath()->m_indexPath, CqIndexPath{2});
    EXPECT_EQ(
        heard,
        (std::vector<std::string>{"click [2] Asia", "toolbox Export the chart", "menu Ascending [2] Asia"}));
}

namespace
{

/// For pies and for strips of timestamps.
class SeriesProvider : public CqPieChartDataProvider,
                       public CqTimestampChartDataProvider,
                       public SampleProvider
{
public:
    using SampleProvider::SampleProvider;
};

enum class Count
{
    Dimensions,
    Entries,
    Values,
};

/// One of its counts is -1.
template<class Provider>
class Miscounting : public Provider
{
public:
    template<class... Arguments>
    explicit Miscounting(Count wrong, Arguments&&... arguments)
        : Provider(std::forward<Arguments>(arguments)...), m_wrong(wrong)
    {
    }

    using Provider::obtainDimensionDataCount;
    std::size_t obtainDimensionCount(CqChartDataUser* user) override
    {
        // The other operand makes the result a std::size_t, so -1 turns into the largest count
        // there is. The two counts that aren't wrong still come from Provider.
        return m_wrong == Count::Dimensions ? -1 : Provider::obtainDimensionCount(user);
    }
    // This override hides the other overloads of its name in Provider; the using declaration above
    // keeps them callable.
    std::size_t obtainDimensionDataCount(CqChartDataUser* user, std::size_t dimension) override
    {
        return m_wrong == Count::Entries ? -1 : Provider::obtainDimensionDataCount(user, dimension);
    }
    std::size_t obtainValueCount(CqChartDataUser* user) override
    {
        return m_wrong == Count::Values ? -1 : Provider::obtainValueCount(user);
    }

private:
    Count m_wrong;
};

} // namespace

// A chart that believes it asks for ever.
TEST(Charts, takeACountThatNoMemoryCanHoldForNone)
{
    for (const Count wrong : {Count::Dimensions, Count::Entries, Count::Values}) {
        Miscounting<SampleAxisProvider> axes(wrong, SalesColumn::Month);
        Miscounting<SampleControlProvider> filters(wrong);
        Miscounting<SampleHeatMapProvider> cells(wrong);
        Miscounting<SampleIndicatorProvider> indicators(wrong);
        Miscounting<SampleTableProvider> tables(wrong, std::vector{SalesColumn::Region},
                                                std::vector{SalesColumn::Year},
                                                std::vector{SalesMeasure::Sales});
        Miscounting<SampleTreeMapProvider> tiles(wrong);
        Miscounting<SeriesProvider> series(wrong);
        // The providers are made outside this loop, so they outlive the charts, which get plain
        // pointers to them and are deleted at the end of each turn.
        for (const CqObjectType& type : cqObjectTypes()) {
            const std::unique_ptr<CqJsonObject> object(type.create());
            auto* const chart = dynamic_cast<CqChart*>(object.get());
            auto* const user = dynamic_cast<CqChartDataUser*>(object.get());
            if (!chart || !user)
                continue;
            chart->setRect({0, 0, 400, 300});
            for (CqChartDataProvider* provider : std::initializer_list<CqChartDataProvider*>{
                     &axes, &filters, &cells, &indicators, &tables, &tiles, &series}) {
                user->setDataProvider(provider); // those of other kinds have nothing for it
                user->prepareData();
                user->reloadData();
                chart->layout();
            }
        }
    }
}

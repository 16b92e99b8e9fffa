/*
 * Moves a pointer over live tree map and heat map charts and checks what the global hint then
 * says. The fixture lays a chart with its provider on the test desktop and lets it settle. A test
 * then asks for the text at a place, which runs the desktop and gathers the labels that show in
 * the hint. The hint is shared state, so an expectation depends on the pointer moves before it.
 */
#include "SampleHeatMapProvider.h"
#include "SampleTreeMapProvider.h"

#include "charts/map/CqHeatMapChart.h"
#include "charts/map/CqTreeMapChart.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqHint.h"
#include "widgets/CqLabel.h"
#include "widgets/LiveDiagramTest.h"

namespace
{

// Goes depth first and ends each text with "|". A hidden node ends its branch, so labels under a
// hidden parent don't count, whatever their own state.
void collectTexts(CqObject& node, std::string& texts)
{
    if (!node.getVisible())
        return;
    if (const auto* const label = dynamic_cast<CqLabel*>(&node); label && !label->getText().empty())
        texts += label->getText() + "|";
    for (CqObject* child : node.getChildren())
        collectTexts(*child, texts);
}

class MapHints : public LiveDiagramTest
{
protected:
    template<class Chart>
    Chart& show(CqChartDataProvider& provider)
    {
        auto& chart = add(new Chart, {0, 0, 400, 300});
        chart.setShowChartLegend(false);
        chart.setDataProvider(&provider);
        chart.prepareData();
        chart.reloadData();
        chart.getValueDataFormat()->setDecimals(0);
        settle();
        return chart;
    }
    /// What the tooltip says after a single move.
    std::string textAt(int x, int y)
    {
        CqDesktop::movePointer(x, y);
        CqDesktop::run();
        std::string texts;
        // Without a control that shows its hint the text stays empty, which is how the tests
        // recognise a place without a hint.
        if (cqGlobalHint.getLastShowingControl())
            collectTexts(*cqGlobalHint.getHint(), texts);
        return texts;
    }
};

} // namespace

TEST_F(MapHints, followThePointerOverATreeMap)
{
    SampleTreeMapProvider provider({SalesColumn::Region}, {SalesColumn::Country});
    auto& chart = show<CqTreeMapChart>(provider);
    const std::string first = textAt(10, 40);
    EXPECT_TRUE(first.starts_with("Americas, United States|")) << first;
    EXPECT_NE(textAt(390, 290), first);
    EXPECT_EQ(textAt(10, 40), first);
    // The pointer rests at 10, 40 from here on, so the hint has to go and come back by the reload
    // alone.
    chart.reloadData();
    EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr) << "its tile is gone";
    settle();
    EXPECT_NE(cqGlobalHint.getLastShowingControl(), nullptr) << "a new one lies there";
    EXPECT_EQ(textAt(1000, 1000), "");
}

TEST_F(MapHints, nameShortenedAndSlantedLabelsWhole)
{
    SampleHeatMapProvider provider(SalesColumn::Product, SalesColumn::Region);
    show<CqHeatMapChart>(provider).setRect({0, 0, 240, 300});
    settle();
    EXPECT_EQ(textAt(60, 162), "Dried fruit and nuts|");
    EXPECT_EQ(textAt(172, 80), "Americas|");
    EXPECT_EQ(textAt(196, 80), "") << "the next one, which shows whole: cells are narrower than their share";
}

TEST_F(MapHints, nameTheCellOrTheSlantedLabelOfAHeatMap)
{
    SampleHeatMapProvider provider(SalesColumn::Product, SalesColumn::Country);
    auto& chart = show<CqHeatMapChart>(provider);
    const std::string cell = textAt(380, 280);
    EXPECT_TRUE(cell.starts_with("Country|Vietnam|Product|")) << cell;
    EXPECT_EQ(textAt(350, 80), "South Africa|");
    EXPECT_EQ(textAt(5, 5), "");

    chart.setRect({0, 0, 42, 33}); // for cells without gaps, which share all of it
    settle();
    // Two pixels from the right and the lower edge: the last cell has to reach that far.
    const std::string last = textAt(40, 31);
    EXPECT_TRUE(last.starts_with("Country|Vietnam|Product|")) << last;
}

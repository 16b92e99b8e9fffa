/*
 * Draws scatter charts as bubbles: seven kinds on a page, then one in a window beside a linked bar
 * chart. Functions such as overCategories take a table by value, reshape their copy and return it,
 * so they can wrap a source like bubblesOfProducts. The result goes into a provider, which
 * addBubbles connects but does not own, so the caller has to keep it alive.
 */
#include "Gallery.h"
#include "HostWindow.h"

#include "SampleAxisProvider.h"

#include <cstdio>
#include <list>
#include <set>
#include <utility>

namespace
{

CqScatterChart& addBubbles(Page& page, CqRect rect, SampleAxisProvider& provider)
{
    CqScatterChart& chart = page.add(new CqScatterChart, rect);
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    chart.getXAxisProperty()->setShowGridLine(true);
    for (CqChartDataFormat* format :
         {chart.getXAxisDataFormat(), chart.getYAxisDataFormat(), chart.getSecondaryYAxisDataFormat()})
        format->setDecimals(0);
    return chart;
}

/// The sub groups stand along X.
SampleAxisTable overCategories(SampleAxisTable table)
{
    table.type = CqChartDataType::String;
    table.numbers.clear();
    // Copied before subGroups is cleared below, as the records still find their texts through it.
    table.categories = table.subGroups;
    table.xLabel = std::exchange(table.subGroupLabel, {});
    table.subGroups.clear();
    for (SampleAxisTable::Record& record : table.records) {
        // The categories are the former sub groups in the same order, so the index carries over:
        // sub group 2 becomes category 2, and x gets its text.
        record.category = record.subGroup;
        record.x = table.categories[record.category];
    }
    return table;
}

SampleAxisTable withoutSizes(SampleAxisTable table)
{
    // Only the label goes; the records stay as they are.
    table.sizeLabel.clear();
    return table;
}

/// Sales less their average: half of them are below 0.
SampleAxisTable aroundZero(SampleAxisTable table)
{
    // The sum is complete before a record changes, since all of them need the same average. The
    // values are texts, so they are parsed and written back: 10 and 30 become -10 and 10.
    double sum = 0.0;
    for (const SampleAxisTable::Record& record : table.records)
        sum += std::stod(record.y);
    for (SampleAxisTable::Record& record : table.records)
        record.y = std::to_string(std::stod(record.y) - sum / static_cast<double>(table.records.size()));
    return table;
}

SampleAxisTable onlyFirst(SampleAxisTable table)
{
    // The three lists are cut together, so that the positions along X match the one record left.
    // The table needs at least one record, as resize would fill an empty list with a blank one.
    table.records.resize(1);
    table.numbers.resize(1);
    table.categories.resize(1);
    return table;
}

void showKinds()
{
    // A list, because its elements stay put while more are added, and the charts are given their
    // addresses. It stands before the page and so outlives it.
    std::list<SampleAxisProvider> providers; // the charts ask them until the page is written
    Page page("bubbles", {1320, 1130});
    const struct
    {
        const char* caption;
        SampleAxisTable table;
        bool showValue = false;
    } charts[] = {{"By size and group", bubblesOfProducts(), false},
                  {"With their sizes as texts", bubblesOfProducts(), true},
                  {"Without sizes", withoutSizes(bubblesOfOrders(400)), false},
                  {"Over categories", overCategories(bubblesOfProducts()), false},
                  {"Above and below zero", aroundZero(bubblesOfOrders(60)), false},
                  {"Thousands", bubblesOfOrders(5000), false},
                  {"One", onlyFirst(bubblesOfProducts()), true}};
    int i = 0;
    for (const auto& row : charts) {
        // Two columns, with whole division for the row: i = 3 gives x = 20 + 650 = 670 and y = 10
        // + 280 = 290.
        const CqPoint corner{20 + i % 2 * 650, 10 + i / 2 * 280};
        page.caption(row.caption, corner.x, corner.y);
        addBubbles(page, {corner.x, corner.y + 20, 630, 250}, providers.emplace_back(row.table))
            .getScatterChartProperty()
            ->setShowValue(row.showValue);
        ++i;
    }
    page.saveInAllFormats();
}

/// In a window, with the pointer on a bubble. Beside them, the bar of the bubble's region stands out.
void showInWindow()
{
    Page page("bubbles-window", {1000, 420});
    SampleAxisProvider provider(bubblesOfProducts()), regions(SalesColumn::Region);
    provider.m_listener = [](const std::string& what) { std::printf("bubbles: %s\n", what.c_str()); };
    CqScatterChart& chart = addBubbles(page, {10, 10, 640, 400}, provider);
    chart.getTitle()->setText("Sales and cost");
    CqBarChart& bars = page.add(new CqBarChart, {670, 10, 320, 400});
    bars.setDataProvider(&regions);
    bars.prepareData();
    bars.reloadData();
    CqChartLinkedActionGlobalEventDiagram link;
    // Names both charts, whichever of them asks. The captured references hold because the link is
    // unregistered before these locals go.
    link.registerObtainLinkedChartsHandler_Highlight([&](CqChartLinkedAction*, bool& showHint) {
        showHint = true;
        return std::set<CqChartLinkedAction*>{&chart, &bars};
    });
    page.diagram().registerGlobalEventDiagram(&link);
    page.diagram().registerGlobalControlSpaceEventDiagram();
    HostWindow window(&page.context(), &page.diagram(), 1000, 420);
    CqDesktop::run();
    window.hover("bubbles-window", 270, 230);
    CqDesktop::click(VK_RBUTTON);
    cq_viewSetZoomRatio(window.view(), 2.0);
    window.hover("bubbles-window-large", 550, 370);
    // At half size the first spot lies at half its coordinates: 270, 230 becomes 135, 115.
    cq_viewSetZoomRatio(window.view(), 0.5);
    window.hover("bubbles-window-small", 135, 115);
    // The page outlives `link`, so its diagram has to let go of it first.
    page.diagram().unregisterGlobalEventDiagram(&link);
}

} // namespace

void showBubbles()
{
    showKinds();
    showInWindow();
}

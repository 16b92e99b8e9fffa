/*
 * Shows control charts, in which a user picks values from a list, a combo box or a range slider.
 * addFilter places one and connects it to a provider, which stays with the caller and may serve
 * several filters. showStyles and showWords write plain pages, while the other two steer the
 * pointer in a window. There each click or drag builds on the state left by the one before, such
 * as a scrolled list or an open popup, so the order of the steps matters.
 */
#include "Gallery.h"
#include "HostWindow.h"
#include "HostWords.h"

#include "SampleControlProvider.h"

#include <cstdio>
#include <string>

namespace
{

CqControlChart& addFilter(Page& page, CqRect rect, SampleControlProvider& provider, CqControlChartStyle style)
{
    CqControlChart& chart = page.add(new CqControlChart, rect);
    // Set before connecting, so that it holds from the chart's first contact with the provider.
    provider.m_offers.toolbox = false;
    provider.connect(chart);
    chart.getDataFormat()->setDatePresetFormat("YYYY-MM");
    chart.setStyle(style);
    return chart;
}

/// Each style over texts, numbers and dates, in frames of all sizes.
void showStyles()
{
    using enum CqControlChartStyle;
    Page page("filters", {1000, 560});
    // `single` and `none` are the edge cases: a range that starts and ends at the same number, and
    // one without values.
    SampleControlProvider countries({SalesColumn::Country}), orders({SalesColumn::Order}),
        months({SalesColumn::Month}), single({SalesColumn::Order}, {SalesMeasure::Sales}, 1),
        none({SalesColumn::Order}, {SalesMeasure::Sales}, 0);
    const struct
    {
        const char* caption;
        // A reference, as the filters connect to the providers above and several rows share one.
        SampleControlProvider& provider;
        CqControlChartStyle style;
        CqRect frame;
    } filters[] = {
        {"a list", countries, List, {20, 35, 220, 230}},
        {"of numbers", orders, List, {260, 35, 110, 230}},
        {"too narrow", countries, List, {390, 35, 70, 230}},
        {"of one", single, List, {480, 35, 110, 60}},
        {"a combo box", countries, Combo, {610, 35, 180, 35}},
        {"small ones", countries, Combo, {810, 35, 40, 35}},
        {"", countries, Combo, {860, 35, 20, 16}},
        {"a range of numbers", orders, Range, {20, 310, 300, 60}},
        {"of months", months, Range, {340, 310, 300, 60}},
        {"in a small frame", months, Range, {660, 310, 120, 60}},
        {"too small for a slider", months, Range, {800, 310, 150, 50}},
        {"of one number", single, Range, {20, 410, 300, 60}},
        {"of none", none, Range, {340, 410, 300, 60}},
        {"texts have no range", countries, Range, {660, 410, 320, 100}},
    };
    for (const auto& filter : filters) {
        page.caption(filter.caption, filter.frame.x, filter.frame.y - 20);
        addFilter(page, filter.frame, filter.provider, filter.style).setShowBorder(true);
    }
    // Fills the room below the combo boxes, which end at 70, while this frame starts at 110.
    CqControlChart& titled = addFilter(page, {610, 110, 370, 155}, countries, List);
    titled.getTitle()->setText("With a title, colours and a wide frame");
    titled.setTextColor({20, 90, 140});
    titled.setBackgroundColor({238, 245, 251});
    page.saveInAllFormats();
}

/// Choices reach the host as data paths: from a long list, from the popup of a combo box
/// and from a dragged slider.
void showInWindow()
{
    using enum CqControlChartStyle;
    Page page("filter", {640, 330});
    // So many orders give the list a scroll bar for the drag below.
    SampleControlProvider orders({SalesColumn::Order}, {SalesMeasure::Sales}, 100'000),
        countries({SalesColumn::Country}), months({SalesColumn::Month});
    for (SampleControlProvider* provider : {&orders, &countries, &months})
        provider->m_listener = [](const std::string& what) { std::printf("filter: %s\n", what.c_str()); };
    // The prefix makes the entries long for a frame of 140, which is the case for the hint at the
    // end.
    addFilter(page, {10, 10, 140, 300}, orders, List).getDataFormat()->setPrefix("An order with the number ");
    addFilter(page, {170, 10, 180, 35}, countries, Combo);
    addFilter(page, {370, 10, 250, 60}, months, Range);
    HostWindow window(&page.context(), &page.diagram(), 640, 330);
    // Runs the desktop after the click, so that its effect, such as an opened popup, is there
    // before the next step.
    const auto clickAt = [](int x, int y) {
        CqDesktop::movePointer(x, y);
        CqDesktop::click(VK_LBUTTON);
        CqDesktop::run();
    };
    const auto drag = [](POINT from, POINT to) {
        CqDesktop::movePointer(from.x, from.y);
        CqDesktop::press(VK_LBUTTON);
        // Ten small moves, each handled before the next, as in a real drag. Multiplying comes
        // before dividing, as step / 10 alone would be 0 until the end: from 384 to 430, step 1
        // adds 46 * 1 / 10 = 4, and step 10 lands on 430.
        for (int step = 1; step <= 10; ++step) {
            CqDesktop::movePointer(from.x + (to.x - from.x) * step / 10,
                                   from.y + (to.y - from.y) * step / 10);
            CqDesktop::run();
        }
        CqDesktop::release(VK_LBUTTON);
        CqDesktop::run();
    };

    clickAt(30, 70);
    // x = 140 is 10 inside the right edge of the order list, on its scroll bar. The click that
    // follows therefore meets other entries than the first one did.
    drag({140, 20}, {140, 160});
    clickAt(30, 120);
    // Opens the popup of the combo box. The next two clicks lie below its frame, which ends at 45,
    // and so land in the popup.
    clickAt(200, 25);
    // Held down for both picks, and released before the slider is dragged, or the later steps
    // would run with Ctrl down too.
    CqDesktop::pressKey(VK_CONTROL);
    clickAt(200, 60);
    clickAt(200, 110);
    CqDesktop::releaseKey(VK_CONTROL);
    drag({384, 50}, {430, 50});
    // Opened once more, so that the picture shows the popup with the pointer over an entry.
    clickAt(200, 25);
    CqDesktop::movePointer(200, 85);
    window.save("filter");
    // A click on an empty place closes the popup before the pointer returns to the order list.
    clickAt(400, 200);
    window.hover("filter-hint", 100, 150);
}

/// The open list at other zoom ratios, with a tooltip.
void showZoomed()
{
    Page page("filter-zoom", {220, 260});
    SampleControlProvider products({SalesColumn::Product});
    addFilter(page, {10, 10, 120, 35}, products, CqControlChartStyle::Combo)
        .setScrollBarColor({225, 238, 250});
    // Window and view are new for each ratio, while the page and its diagram are shared.
    for (const int percent : {50, 200}) {
        HostWindow window(&page.context(), &page.diagram(), 440, 520);
        // Divided by 100.0, as 50 / 100 in whole numbers would be 0.
        cq_viewSetZoomRatio(window.view(), percent / 100.0);
        // Places are given in the diagram's measure and scaled to the window: 40, 30 becomes 20,
        // 15 at 50 percent and 80, 60 at 200.
        CqDesktop::movePointer(40 * percent / 100, 30 * percent / 100);
        CqDesktop::click(VK_LBUTTON);
        CqDesktop::run();
        // Small moves within the popup, as of a hand that comes to rest, lead up to the tooltip.
        for (const int y : {100, 102, 104}) {
            CqDesktop::movePointer(60 * percent / 100, y * percent / 100);
            CqDesktop::run();
        }
        window.save("filter-at-" + std::to_string(percent));
        // The diagram is shared, so what is open in it is ended here, while its window still
        // exists, and the next round starts afresh.
        page.diagram().endGlobalEventDiagramActions();
    }
}

/// With a host's own words.
void showWords()
{
    // Needs a name, as a temporary would take its words back before the page is built. The keys
    // must match the library's texts letter for letter, because they are looked up in a map.
    const HostWords words(
        {{"All", "Alle"},
         {"Multiple", "Mehrere"},
         {"Control", "Filter"},
         {"Range Style supports Number and Date Time only", "Nur Zahlen und Zeiten haben einen Bereich"}});
    Page page("filter-words", {360, 160});
    SampleControlProvider countries({SalesColumn::Country});
    addFilter(page, {10, 10, 160, 35}, countries, CqControlChartStyle::Combo);
    // Country names have no range, so this filter calls for the last text above.
    addFilter(page, {10, 55, 340, 90}, countries, CqControlChartStyle::Range);
    page.save();
}

} // namespace

void showFilters()
{
    showStyles();
    showInWindow();
    showZoomed();
    showWords();
}

/*
 * Checks two scrolling views in a live diagram: a plain one, which moves a content panel of full
 * size, and a virtual one, which keeps an offset and lets a delegate place just the rows in view.
 * Wheel, pointer or a setter change the offset, the delegate is told, and it sets pooled panels at
 * tops relative to that offset. The tests compare rectangles, pixels and bar opacities, mostly
 * after settling so that layout has caught up. The row arithmetic is also tested by itself, and
 * one test scrolls the list inside a KPI chart.
 */
#include "widgets/CqScrollView.h"

#include "SampleIndicatorProvider.h"
#include "charts/indicator/CqKpiChart.h"
#include "platform/CqDesktopState.h"
#include "scene/CqPanel.h"
#include "scene/CqParts.h"
#include "widgets/CqEqualRows.h"
#include "widgets/CqScrollBar.h"
#include "widgets/CqScrollBarSlider.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqVirtualScrollView.h"
#include "widgets/CqVirtualScrollViewDelegate.h"
#include "widgets/LiveDiagramTest.h"

#include <cairo.h>

#include <cmath>
#include <random>

namespace
{

/// A list of rows 30 high, whose colours tell them apart.
class RowList : public CqVirtualScrollViewDelegate
{
public:
    explicit RowList(CqVirtualScrollView& view) { view.setDelegate(this); }

    // Turns the offset into a range of rows and gives each a panel of the pool. A panel may have
    // shown another row before, so colour and place are set anew each time. At offset 150, row 5
    // gets the top 0 and a red of 5. Rows 200 apart share a colour.
    void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, CqEvent) override
    {
        ++told;
        const long long offset = view->getContentOffsetY();
        const CqEqualRows::Range inView = rows.obtainInView(offset, view->getContentRect().height);
        // Has to come before the loop, which indexes the pool up to the number of rows in view.
        cqShowPooledNodes(pool, inView.size(), *view->getContentView());
        for (std::size_t i = 0; i < inView.size(); ++i) {
            const long long row = inView.first + i;
            pool[i]->setBackgroundColor({static_cast<int>(row % 200), 0, 0, 1.0});
            pool[i]->setRect({0, rows.obtainTop(row, offset), 100, rows.height});
        }
    }
    bool virtualScrollViewShouldTriggerScroll(CqVirtualScrollView*, bool) override { return mayScroll; }
    bool shouldLinkScrolling(CqVirtualScrollView*) override { return linked != nullptr; }
    // Uses linked unchecked, and so relies on being called only while shouldLinkScrolling answers
    // true.
    void linkedScrollingRequested(CqVirtualScrollView*, double ratio, CqEvent, bool isVertical) override
    {
        ++requests;
        linked->linkedScroll(ratio, isVertical);
    }

    CqEqualRows rows{.count = 100'000, .height = 30};
    // Points to children of the content view. Clear both together, or pointers to removed panels
    // stay behind.
    std::vector<CqPanel*> pool;
    CqVirtualScrollView* linked = nullptr;
    bool mayScroll = true;
    int told = 0;
    int requests = 0;
};

/// "(390 0 10 300)": those that exist at the moment.
std::string showBars(const CqVirtualScrollView& view)
{
    std::string bars;
    for (CqScrollBar* bar : {view.getHorizontalScrollBar(), view.getVerticalScrollBar()})
        if (bar->getVisible())
            bars += '(' + show(bar->getRect()) + ')';
    return bars;
}

// Moves first, because the wheel goes to what lies under the pointer, and holds the key just for
// the turn. A key of 0 means none.
void turnAt(int x, int y, int delta, int key = 0)
{
    CqDesktop::movePointer(x, y);
    if (key != 0)
        CqDesktop::pressKey(key);
    CqDesktop::turnWheel(delta);
    if (key != 0)
        CqDesktop::releaseKey(key);
}

class ScrollView : public LiveDiagramTest
{
protected:
    ScrollView() { view.setContentSize({900, 1000}); }

    // Settles before it reads, so that a change made just before is laid out. The first two
    // numbers are the offsets with their sign turned: "0 -105 900 1000" is scrolled down by 105.
    std::string place()
    {
        settle();
        return show(view.getContentView()->getRect());
    }

    CqScrollView& view = add(new CqScrollView, {0, 0, 400, 300});
};

class VirtualScrollView : public LiveDiagramTest
{
protected:
    VirtualScrollView()
    {
        view.setContentHeight(rows.rows.count * rows.rows.height);
        view.setContentWidth(400);
        settle();
    }

    std::string pixelAt(int x, int y)
    {
        CqDesktop::run();
        return host.pixelAt(x, y);
    }
    double opacity() { return view.getVerticalScrollBar()->getBackgroundColor().A; }

    // Has to be declared before rows, whose initializer makes itself the delegate of this view.
    CqVirtualScrollView& view = add(new CqVirtualScrollView, {0, 0, 400, 300});
    RowList rows{view};
};

/// A list that is its own delegate, and closes its content.
class OwnRowList : public CqVirtualScrollView
{
public:
    OwnRowList()
    {
        setContentHeight(rows.rows.count * rows.rows.height);
        parts().closed(m_content).wired([this] {
            rows.pool.clear();
            m_content->clearChildren();
        });
    }

    // Initialized before the constructor's body, which reads the row count and height from it.
    RowList rows{*this};

private:
    CqScrollContentView* m_content = getContentView();
};

} // namespace

TEST(EqualRows, findsThoseOfWhichSomethingShows)
{
    // A row counts when any part of it lies between offset and offset + viewLength, and end is one
    // past the last. With a margin of 5 and an offset of 36, row 1 starts at 35 and so has the top
    // -1, and row 11 starts at 335, just before 336, so end is 12. A row height of 0 has to give
    // an empty range and not a division by it.
    const struct
    {
        CqEqualRows rows;
        long long offset;
        int viewLength;
        long long first, end;
        int top; ///< of the first one
    } cases[] = {
        {{100, 30}, 0, 300, 0, 10, 0},
        {{100, 30}, 1, 300, 0, 11, -1},
        {{100, 30}, 30, 300, 1, 11, 0},
        {{100, 30, 5}, 4, 300, 0, 10, 1}, // the margin still shows
        {{100, 30, 5}, 36, 300, 1, 12, -1},
        {{100, 30}, 2950, 300, 98, 100, -10},
        {{3, 30}, 0, 300, 0, 3, 0},
        {{3, 30}, 900, 300, 3, 3, -810}, // beyond the end
        {{100, 30}, -400, 300, 0, 0, 400},
        {{100, 0}, 0, 300, 0, 0, 0},
        {{0, 30}, 0, 300, 0, 0, 0},
        {{400'000'000'000, 30}, 11'999'999'999'700, 300, 399'999'999'990, 400'000'000'000, 0},
    };
    for (const auto& c : cases) {
        const CqEqualRows::Range inView = c.rows.obtainInView(c.offset, c.viewLength);
        EXPECT_EQ(inView.first, c.first) << c.offset;
        EXPECT_EQ(inView.end, c.end) << c.offset;
        EXPECT_EQ(c.rows.obtainTop(inView.first, c.offset), c.top) << c.offset;
    }
}

TEST_F(ScrollView, movesItsContent)
{
    EXPECT_EQ(place(), "0 0 900 1000");
    turnAt(100, 100, -120);
    EXPECT_EQ(place(), "0 -105 900 1000");
    turnAt(100, 100, -120, VK_SHIFT);
    EXPECT_EQ(place(), "-83 -105 900 1000");
    // Far more than is left, so it stops at 1000 - 300 = 700.
    turnAt(100, 100, -12000);
    EXPECT_EQ(place(), "-83 -700 900 1000");

    // A content that has become shorter still shows its end, and one that fits its start.
    view.setContentSize({900, 500});
    EXPECT_EQ(place(), "-83 -200 900 500");
    view.setContentSize({300, 250});
    EXPECT_EQ(place(), "0 0 300 250");
    turnAt(100, 100, -120);
    EXPECT_EQ(place(), "0 0 300 250");
}

TEST_F(ScrollView, leavesTheWheelToOthersWhereItHasNoUseForIt)
{
    auto* const inner = new CqScrollView;
    inner->setRect({0, 0, 300, 300});
    // 200 fits into 300, so the inner view has nothing to scroll and the turn goes to the outer
    // one.
    inner->setContentSize({300, 200});
    view.getContentView()->addChild(inner);
    place();
    turnAt(100, 100, -120);
    EXPECT_EQ(place(), "0 -105 900 1000");
    // Now the inner view has 1700 to go and takes the turn, and the outer one stays at -105.
    inner->setContentSize({300, 2000});
    place();
    turnAt(100, 100, -120);
    EXPECT_EQ(place(), "0 -105 900 1000");
    EXPECT_LT(inner->getContentView()->getRect().y, 0);

    for (const int x : {100, 350, 395}) { // over the inner view, the outer one and its bar
        // The fixture's own view hides the diagram view of the same name, so the base has to be
        // named.
        LiveDiagramTest::view->setZoomRatio(1.0, false);
        turnAt(x, 100, 120, VK_CONTROL);
        EXPECT_EQ(LiveDiagramTest::view->getZoomRatio(), 1.25) << x;
        EXPECT_EQ(place(), "0 -105 900 1000") << x;
    }
}

TEST_F(ScrollView, showsItsBarsWhileTheWheelTurns)
{
    settle();
    const auto opacity = [this](int child) { return view.getChild(child)->getBackgroundColor().A; };
    EXPECT_EQ(show(view.getChild(1)->getRect()), "390 0 10 300");
    EXPECT_EQ(show(view.getChild(2)->getRect()), "0 290 400 10");
    turnAt(100, 100, -120);
    CqDesktop::run(400);
    // Starts the wait of 500 anew: 899 after the first turn the bar still shows fully. The bar
    // across was not turned and stays hidden.
    turnAt(100, 100, -120);
    CqDesktop::run(499);
    EXPECT_EQ(opacity(1), 1.0);
    EXPECT_EQ(opacity(2), 0.0);
    CqDesktop::run(500);
    EXPECT_EQ(opacity(1), 0.0);

    // All fits before they have gone.
    turnAt(100, 100, -120);
    // A bar that loses its use while it shows must not be found visible when the content grows
    // again.
    view.setContentSize({300, 250});
    settle();
    CqDesktop::run(1000);
    view.setContentSize({900, 1000});
    settle();
    EXPECT_EQ(opacity(1), 0.0);

    // Always, also one that only now has become needed.
    view.setContentSize({300, 1000});
    settle();
    view.setAlwaysShowScrollBar(true);
    view.setContentSize({900, 1000});
    turnAt(100, 100, -120);
    CqDesktop::run(1000);
    EXPECT_EQ(opacity(1), 1.0);
    EXPECT_EQ(opacity(2), 1.0);
}

TEST_F(VirtualScrollView, hasTheBarsThatItsContentNeeds)
{
    // A direction that scrolls is clipped by its paddings. With 5 on each side, 400 exceeds the
    // 390 left, so both bars exist, while 390 fits and leaves the width unclipped. In the last
    // case 200 above and 200 below exceed the height of 300: the bar down is missing, and the one
    // across ends at 300 - 200 = 100.
    const struct
    {
        long long width, height;
        CqPadding padding;
        const char* bars;
        const char* clip;
    } cases[] = {
        {400, 300, {}, "", "0 0 400 300"},
        {5000, 200, {}, "(0 290 400 10)", "0 0 400 300"},
        {400, 1000, {5, 5, 5, 5}, "(5 285 390 10)(385 5 10 290)", "5 5 390 290"},
        {390, 1000, {5, 5, 5, 5}, "(385 5 10 290)", "0 5 400 290"},
        {900, 900, {200, 200, 0, 0}, "(0 90 400 10)", "0 0 400 300"}, // no room between the paddings
    };
    for (const auto& c : cases) {
        view.setContentWidth(c.width);
        view.setContentHeight(c.height);
        view.setScrollPadding(c.padding);
        settle();
        EXPECT_EQ(showBars(view), c.bars) << c.width;
        EXPECT_EQ(show(view.obtainClipRect()), c.clip) << c.width;
    }
}

TEST_F(VirtualScrollView, asksForWhatIsInView)
{
    // y 45 lies in row 1, which covers 30 to 60.
    EXPECT_EQ(pixelAt(50, 45), "010000");
    turnAt(100, 100, -120);
    EXPECT_EQ(view.getContentOffsetY(), 150);
    EXPECT_EQ(pixelAt(50, 1), "050000");
    // Row 1005 has the colour 1005 % 200 = 5, the same as row 5 before, so the pixel alone would
    // not prove the move.
    view.setContentOffsetY(30 * 1005);
    EXPECT_EQ(rows.pool[0]->getRect().y, 0); // at once
    settle();
    EXPECT_EQ(pixelAt(50, 1), "050000");
    view.setContentOffsetY(1'000'000'000'000);
    EXPECT_EQ(view.getContentOffsetY(), 3'000'000 - 300);
    EXPECT_EQ(show(view.obtainScrollContentRect()), "0 -2999700 400 3000000");
    // As many rows as 300 can show: 17 pixels of row 0, nine whole rows and 13 pixels of row 10.
    // The long jumps have not made the pool any larger.
    view.setContentOffsetY(13);
    EXPECT_EQ(rows.pool.size(), 11u);
    view.setContentOffsetY(1'000'000'000'000);

    // What needs no bar stands at its start, unless it shall stay.
    view.setEnableVerticalScrollBar(false, false);
    settle();
    EXPECT_EQ(view.getContentOffsetY(), 3'000'000 - 300);
    view.setContentHeight(300);
    view.setEnableVerticalScrollBar(true, true);
    settle();
    EXPECT_EQ(view.getContentOffsetY(), 0);
}

TEST_F(VirtualScrollView, turnsTheBarThatIsMeant)
{
    // The view is 400 by 300, so 800 by 600 scrolls both ways. Shift swaps the direction, a plain
    // turn takes the bar across when there is no other, and a tilt without that bar does nothing.
    // Tilts are positive because they count the other way round, and from offset 0 only a move
    // forwards can be seen.
    const struct
    {
        long long width, height;
        int delta;
        bool isTilted;
        int key;
        bool movesX, movesY;
    } cases[] = {
        {800, 600, -120, false, 0, false, true},           {800, 600, -120, false, VK_SHIFT, true, false},
        {800, 600, -120, false, VK_CONTROL, false, false}, {800, 600, 120, true, 0, true, false},
        {800, 600, 120, true, VK_SHIFT, false, true},      {800, 300, -120, false, 0, true, false},
        {400, 600, -120, false, VK_SHIFT, false, true},    {400, 600, 120, true, 0, false, false},
    };
    CqDesktop::movePointer(100, 100);
    for (const auto& c : cases) {
        view.setContentWidth(c.width);
        view.setContentHeight(c.height);
        view.setContentOffsetX(0);
        view.setContentOffsetY(0);
        settle();
        const long long x = view.getContentOffsetX(), y = view.getContentOffsetY();
        if (c.key != 0)
            CqDesktop::pressKey(c.key);
        (c.isTilted ? CqDesktop::tiltWheel : CqDesktop::turnWheel)(c.delta);
        if (c.key != 0)
            CqDesktop::releaseKey(c.key);
        EXPECT_EQ(view.getContentOffsetX() != x, c.movesX) << &c - cases;
        EXPECT_EQ(view.getContentOffsetY() != y, c.movesY) << &c - cases;
    }
    // The last case left the offset at 0 with room below, so only the delegate's refusal can hold
    // the view here.
    rows.mayScroll = false;
    CqDesktop::turnWheel(-120);
    EXPECT_EQ(view.getContentOffsetY(), 0);
}

TEST_F(VirtualScrollView, showsItsBarsUnderThePointer)
{
    EXPECT_EQ(opacity(), 0.0);
    view.setScrollBarColor({1, 2, 3});
    view.setScrollBarSliderColor({4, 5, 6});
    EXPECT_EQ(opacity(), 0.0);
    CqDesktop::movePointer(100, 100);
    // The bar covers x 390 to 400. At offset 0 its slider is at the top, so y 5 hits the slider
    // and y 200 the track.
    EXPECT_EQ(pixelAt(395, 200), "010203");
    EXPECT_EQ(pixelAt(395, 5), "040506");
    CqDesktop::movePointer(1000, 1000);
    // The wait of 500 begins when the pointer leaves, and the fade that follows is over by 839.
    CqDesktop::run(499);
    EXPECT_EQ(opacity(), 1.0);
    CqDesktop::run(340);
    EXPECT_EQ(opacity(), 0.0);

    // Another page shows under the pointer, which rests and then leaves the window: neither enters the view.
    view.setVisible(false);
    settle();
    CqDesktop::movePointer(100, 100);
    CqDesktop::run();
    view.setVisible(true);
    settle();
    // The turn alone shows the bars here, so they fade although the pointer still rests over the
    // view.
    CqDesktop::turnWheel(-120);
    CqDesktop::run(499);
    EXPECT_EQ(opacity(), 1.0);
    CqDesktop::run(340);
    EXPECT_EQ(opacity(), 0.0);

    view.setAlwaysShowScrollBar(true);
    CqDesktop::turnWheel(-120);
    CqDesktop::movePointer(100, 100);
    CqDesktop::movePointer(1000, 1000);
    CqDesktop::run(2000);
    EXPECT_EQ(opacity(), 1.0);
}

// Each would answer the other for ever if following asked others to follow.
TEST_F(VirtualScrollView, scrollsOthersAlong)
{
    auto& other = add(new CqVirtualScrollView, {200, 0, 200, 300});
    RowList otherRows(other);
    other.setContentHeight(600);
    settle();
    rows.linked = &other;
    otherRows.linked = &view;
    // An offset set from code asks for no linked scrolling. The turn of the wheel below does.
    view.setContentOffsetY(30);
    EXPECT_EQ(rows.requests, 0);
    otherRows.told = 0;
    CqDesktop::movePointer(395, 150);
    // A turn of 120 goes 150 of 2,999,700, which is 0.015 of the other's range of 300 and vanishes
    // in whole pixels. It takes a large turn to see the other one move.
    turnAt(100, 100, -12000);
    EXPECT_EQ(rows.requests, 1);
    EXPECT_EQ(otherRows.requests, 0);
    EXPECT_GT(otherRows.told, 0);
    EXPECT_NEAR(other.getContentOffsetYPercentage(), view.getContentOffsetYPercentage(), 1e-9);
    EXPECT_GT(other.getContentOffsetY(), 0);
}

TEST_F(VirtualScrollView, leavesWhatIsOutsideItsClipAreaToOthers)
{
    int presses = 0;
    view.registerEventResponder(CqEventResponderType::MouseDown,
                                [&presses](CqEvent) { return ++presses > 0; });
    view.setScrollPadding({5, 5, 5, 5});
    view.setContentWidth(300);
    view.setRestrictMouseActionInClipArea(true);
    settle();
    // The clip area runs from y 5 to 295, so 2 and 298 lie outside it. The count runs on over the
    // cases, which is why 298 still expects 1.
    for (const auto& [y, expected] : {std::pair(2, 0), {100, 1}, {298, 1}}) {
        CqDesktop::movePointer(100, y);
        CqDesktop::click();
        EXPECT_EQ(presses, expected) << y;
    }
    // This is the track below the slider, which must still answer under the restriction.
    CqDesktop::movePointer(390, 250);
    CqDesktop::click();
    EXPECT_GT(view.getContentOffsetY(), 0);
    // The first row reaches into the padding, and is cut off there.
    view.setContentOffsetY(0);
    settle();
    EXPECT_NE(pixelAt(50, 4), pixelAt(50, 6));
}

// Such as a KPI list, which gives texts the room that they find.
TEST_F(VirtualScrollView, showsWhatItsHostScrollsToLikeNewData)
{
    std::vector<SalesRecord> orders = salesRecords(40);
    // Values from 1.25 to 1.25 * 10^9 give texts of very different lengths, so anything a reused
    // row kept from its former text would show.
    for (std::size_t i = 0; i < orders.size(); ++i)
        orders[i].sales = 1.25 * std::pow(10.0, i % 10);
    SampleIndicatorProvider provider({}, {});
    provider.show({SalesColumn::Order}, {SalesMeasure::Sales}, orders);
    auto& chart = add(new CqKpiChart, {0, 0, 180, 250});
    chart.setDataProvider(&provider);
    // Copies the 250 pixel rows of the chart's height, since they are compared after another
    // drawing.
    const auto copyPixels = [this] {
        settle();
        cairo_surface_t* const shown = CqDesktop::getPixels(host.window);
        const unsigned char* const data = cairo_image_surface_get_data(shown);
        return std::vector(data, data + 250 * cairo_image_surface_get_stride(shown));
    };
    const auto load = [&] {
        chart.prepareData();
        chart.reloadData();
        return copyPixels();
    };
    load();
    CqJsonObject* list = nullptr;
    // The list is reached by its member name. The cast to a reference below throws if it is of
    // another type.
    ASSERT_TRUE(chart.obtainObject("m_scrollView", &list));
    for (int offset = 100; offset < 2000; offset += 170) {
        dynamic_cast<CqVirtualScrollView&>(*list).setContentOffsetY(offset);
        // Taken before load(), which builds the rows anew. At the same offset both have to look
        // alike.
        const auto scrolled = copyPixels();
        EXPECT_TRUE(scrolled == load()) << offset;
    }
}

TEST_F(VirtualScrollView, comesToRest)
{
    view.setAutoJumpOut(true);
    view.setContentWidth(2000);
    add(new CqScrollView, {200, 150, 200, 150}).setContentSize({900, 1000});
    settle();
    // The fixed seed gives the same numbers in each run.
    std::mt19937 random(1);
    const std::function<void()> actions[] = {
        [&] { CqDesktop::turnWheel(random() % 2 == 0 ? 120 : -120); },
        [&] { CqDesktop::tiltWheel(random() % 2 == 0 ? 120 : -120); },
        [&] { CqDesktop::movePointer(random() % 450, random() % 350); },
        [&] { CqDesktop::movePointer(395, random() % 350); },
        [&] { CqDesktop::press(); },
        [&] { CqDesktop::release(); },
        [&] { CqDesktop::doubleClick(); },
    };
    // Makes 500 steps of 20. The pointer's range exceeds the view, so it also leaves it, at times
    // with the button held.
    for (int time = 0; time < 10'000; time += 20) {
        actions[random() % std::size(actions)]();
        CqDesktop::run(20);
    }
    // A held button could go on paging. 1500 outlasts the wait and fade of the bars, so a timer
    // still there would not be one of those.
    CqDesktop::release();
    CqDesktop::run(1500);
    EXPECT_TRUE(CqDesktopState::get().timers.empty());
    EXPECT_LE(rows.pool.size(), 11u);
}

// A text that was written with the pointer over the view, read into one in use.
TEST_F(VirtualScrollView, goesOnScrollingAfterARead)
{
    CqDesktop::movePointer(100, 100);
    view.setContentOffsetY(3000);
    settle();
    const std::string text = view.obtainJsonString();
    CqDesktop::movePointer(1000, 1000);
    CqDesktop::run(1500); // the bars fade
    EXPECT_EQ(view.obtainJsonString(), text) << "says whether the bars were shown";
    auto& other = add(new CqVirtualScrollView, {0, 0, 400, 300});
    RowList otherRows(other);
    // Knows when its bar is deleted, so a new bar at the same address could not pass for the old
    // one.
    const CqAlive<CqScrollBar> bar = other.getVerticalScrollBar();
    settle();
    CqJsonObjectFactory factory;
    ASSERT_TRUE(other.loadJsonString(text, &factory));
    settle();
    EXPECT_EQ(other.getVerticalScrollBar(), bar.get());
    EXPECT_EQ(bar->getBackgroundColor().A, 0.0);
    EXPECT_EQ(other.getContentOffsetY(), 3000);
    turnAt(100, 100, 120);
    EXPECT_LT(other.getContentOffsetY(), 3000);
    // The first row sticks out by the part of 30 that is scrolled past, which shows that the
    // delegate is still told after the read.
    EXPECT_EQ(otherRows.pool[0]->getRect().y, -(other.getContentOffsetY() % 30));
}

// Since it was written, more rows have come into view.
TEST_F(VirtualScrollView, readsAFormerTextWithRowsOfItsHost)
{
    // At 100 high a list shows four rows, the last one cut, and at 600 it shows twenty.
    auto& own = add(new OwnRowList, {0, 0, 100, 100});
    view.setRect({100, 0, 100, 100});
    settle();
    const std::string text = diagram->obtainJsonString();
    own.setRect({0, 0, 100, 600});
    view.setRect({100, 0, 100, 600});
    settle();
    // Does by hand for the fixture's list what OwnRowList does in its callback.
    const auto empty = [this] {
        rows.pool.clear();
        view.getContentView()->clearChildren();
    };
    empty();
    CqJsonObjectFactory factory;
    EXPECT_TRUE(diagram->loadJsonString(text, &factory));
    // Emptied again, so that the fixture's rows checked below are made by the delegate after the
    // read.
    empty();
    settle();
    for (const RowList* list : {&own.rows, &rows}) {
        ASSERT_GE(list->pool.size(), 4u);
        EXPECT_EQ(list->pool[3]->getRect().y, 90);
    }
    // More children than pooled rows would mean that panels from the text were left behind.
    EXPECT_EQ(view.getContentView()->getChildrenCount(), rows.pool.size());
}

/*
 * Drives a scroll bar through layout, mouse, wheel, fading and painting, and checks the offset it
 * then holds. The layout and painting tests build a bar by itself and call layout or paint
 * directly. The others put one into a live diagram, where pointer and wheel reach it. There,
 * geometry changes are settled before the next gesture, and waits are stepped through with
 * CqDesktop::run.
 */
#include "widgets/CqScrollBar.h"

#include "render/PixelCanvas.h"
#include "widgets/CqScrollBarSlider.h"
#include "widgets/LiveDiagramTest.h"

#include <cmath>
#include <limits>

namespace
{

/// 10 x 100, or 100 x 10.
std::unique_ptr<CqScrollBar> makeBar(long long contentSize, bool isVertical = true)
{
    auto bar = std::make_unique<CqScrollBar>();
    bar->setIsVertical(isVertical);
    bar->setRect(isVertical ? CqRect(0, 0, 10, 100) : CqRect(0, 0, 100, 10));
    bar->setContentSize(contentSize);
    bar->layout();
    return bar;
}

/// A vertical bar beside a pointer, with a content of 1000 behind its 100: the slider
/// is 10 long and goes 90, the content 900.
class ScrollBar : public LiveDiagramTest
{
protected:
    ScrollBar()
    {
        bar.setContentSize(1000);
        bar.registerScroll([this](double, CqEvent) { return ++reports > 0; });
        settle();
        reports = 0;
    }

    /// At that place along the bar.
    void point(int y) { CqDesktop::movePointer(25, 50 + y); }

    CqScrollBar& bar = add(new CqScrollBar, {20, 50, 10, 100});
    int reports = 0;
};

} // namespace

TEST(ScrollBarLayout, givesTheSliderTheShareThatShows)
{
    // The slider is 100 * 100 / contentSize long and stands at offset / (contentSize - 100) of its
    // travel: for 200 and 30 that is 50 long, at 30 / 100 * 50 = 15. The last case ends at 2^63
    // because doubles just below it are 1024 apart, which swallows the bar's 100.
    const struct
    {
        long long contentSize;
        double offset;
        const char* slider; ///< "" when all fits
        double stored;
    } cases[] = {
        {1000, 450, "0 45 10 10", 450},
        {1000, 5000, "0 90 10 10", 900},
        {1000, -3, "0 0 10 10", 0},
        {1000, std::nan(""), "0 0 10 10", 0},
        {200, 30, "0 15 10 50", 30},
        {20'000, 19'900, "0 90 10 10", 19'900}, // the slider keeps its least length
        {100, 7, "", 0},
        {0, 7, "", 0},
        {std::numeric_limits<long long>::max(), 1e30, "0 90 10 10", 0x1p63},
    };
    for (const auto& c : cases)
        for (const bool isVertical : {true, false}) {
            const auto bar = makeBar(c.contentSize, isVertical);
            bar->setContentOffset(c.offset);
            bar->layout();
            EXPECT_EQ(bar->getSlider()->getVisible(), *c.slider != '\0') << c.contentSize;
            EXPECT_EQ(bar->getContentOffset(), c.stored) << c.contentSize;
            if (!bar->getSlider()->getVisible())
                continue;
            CqDoubleRect slider = bar->getSlider()->getActualRect();
            // Swapping the axes lets one expected text serve both directions.
            if (!isVertical)
                slider = {slider.y, slider.x, slider.height, slider.width};
            EXPECT_EQ(show(slider), c.slider) << c.contentSize;
        }
}

// Counted back from the slider, an offset would drift by a pixel, which a scrolled list
// shows as a jump.
TEST(ScrollBarLayout, keepsWhatWasSet)
{
    const auto bar = makeBar(3001);
    // The slider is at its least length of 10 here, so its travel of 90 covers 2901, some 32 of
    // content to a pixel.
    for (int offset = 0; offset <= 2901; ++offset) {
        bar->setContentOffset(offset);
        bar->layout();
        ASSERT_EQ(bar->getContentOffset(), offset);
    }
    bar->setRect({0, 0, 10, 200}); // now the end shows earlier
    bar->layout();
    EXPECT_EQ(bar->getContentOffset(), 2801);
    EXPECT_EQ(bar->getContentOffsetPercentage(), 1.0);
    bar->setContentOffsetPercentage(0.5);
    EXPECT_EQ(bar->getContentOffset(), 1400.5);
    // The range is now 200 - 200 = 0, where the percentage has to be 0 and not the result of a
    // division.
    bar->setContentSize(200);
    EXPECT_EQ(bar->getContentOffsetPercentage(), 0.0);
}

// An undo, after the window has become higher.
TEST(ScrollBarLayout, staysWithinItsContentWhenItReadsATextOfAShorterBar)
{
    // The text holds 900, the end for a length of 100. At 200 the range is only 1000 - 200 = 800.
    const auto bar = makeBar(1000);
    bar->setContentOffset(900);
    bar->layout();
    const std::string text = bar->obtainJsonString();
    const auto layoutHigher = [&bar] {
        bar->setRect({0, 0, 10, 200});
        bar->layout();
    };
    layoutHigher();
    CqJsonObjectFactory factory;
    bar->loadJsonString(text, &factory);
    layoutHigher();
    EXPECT_EQ(bar->getContentOffset(), 800);
}

TEST_F(ScrollBar, scrollsByPagesWhileItsTrackIsPressed)
{
    // The slider covers 0 to 10, so this presses the track and goes one page of 100 at once. The
    // next page comes after 500 and the one after it 50 later, when the slider covers 30 to 40 and
    // has reached the pointer.
    point(35);
    CqDesktop::press();
    EXPECT_EQ(bar.getContentOffset(), 100);
    CqDesktop::run(499);
    EXPECT_EQ(bar.getContentOffset(), 100);
    CqDesktop::run(1);
    EXPECT_EQ(bar.getContentOffset(), 200);
    CqDesktop::run(50);
    EXPECT_EQ(bar.getContentOffset(), 300); // under the pointer
    CqDesktop::run(1000);
    EXPECT_EQ(bar.getContentOffset(), 300);
    EXPECT_EQ(reports, 3);
    CqDesktop::release();

    // Either end of a press ends the pages.
    for (const int clickCount : {1, 2}) {
        point(95);
        CqDesktop::press(VK_LBUTTON, clickCount);
        CqDesktop::release();
        const double offset = bar.getContentOffset();
        CqDesktop::run(1000);
        EXPECT_EQ(bar.getContentOffset(), offset) << clickCount;
    }
    // The two left presses made one page each, from 300 to 500. The right button must add none.
    CqDesktop::click(VK_RBUTTON);
    EXPECT_EQ(bar.getContentOffset(), 500);
}

TEST_F(ScrollBar, followsADragFromWhereItWasGrabbed)
{
    bar.setContentOffset(300);
    settle();
    // The slider covers 30 to 40, so it is grabbed 1 below its top, and a pixel is 900 / 90 = 10
    // of content: at 71 the pointer has gone 40, which gives 300 + 400. Overshooting to 500 and
    // -500 keeps the grabbed point, so 50 gives 300 + 190.
    point(31);
    CqDesktop::press();
    point(32); // ignored: a click may shake
    for (const auto& [pointer, offset] : {std::pair(71, 700), {41, 400}, {500, 900}, {-500, 0}, {50, 490}}) {
        point(pointer);
        EXPECT_EQ(bar.getContentOffset(), offset) << pointer;
    }
    CqDesktop::release();
    point(80);
    EXPECT_EQ(bar.getContentOffset(), 490);
}

TEST_F(ScrollBar, turnsWithTheWheelAndLetsItGoAtTheEnd)
{
    int heardAround = 0;
    diagram->registerEventResponder(CqEventResponderType::MouseWheel,
                                    [&heardAround](CqEvent) { return ++heardAround > 0; });
    point(50);
    CqDesktop::turnWheel(-120);
    EXPECT_EQ(bar.getContentOffset(), 135);
    // A tilt counts the other way round: -120 goes back, where a turn of -120 went on.
    CqDesktop::tiltWheel(-120);
    EXPECT_EQ(bar.getContentOffset(), 0);
    bar.setScrollStepFactor(2);
    CqDesktop::turnWheel(-120);
    EXPECT_EQ(bar.getContentOffset(), 270);
    bar.setContentOffset(900);
    settle();
    CqDesktop::turnWheel(-120);
    EXPECT_EQ(heardAround, 0);

    bar.setAutoJumpOut(true);
    CqDesktop::turnWheel(-120);
    EXPECT_EQ(heardAround, 1);
    // Goes back and reaches the end anew, which starts a wait of 600. The turn at 599 must not
    // restart it, or the one at 600 would be kept too.
    CqDesktop::turnWheel(120);
    CqDesktop::turnWheel(-120);
    CqDesktop::run(599);
    CqDesktop::turnWheel(-120); // stands at the end, but not for long enough
    EXPECT_EQ(heardAround, 1);
    CqDesktop::run(1);
    CqDesktop::turnWheel(-120);
    EXPECT_EQ(heardAround, 2);
}

TEST_F(ScrollBar, fadesAway)
{
    const auto track = [this] { return bar.getBackgroundColor().A; };
    bar.hideScrollBar(true); // nobody's window to fade on
    EXPECT_EQ(track(), 0.0);

    // With a window for its timer the bar fades in steps: the slider is gone by 300, the track by
    // 330.
    bar.setTimerOwner(view.get());
    bar.showScrollBar();
    bar.hideScrollBar(true);
    CqDesktop::run(300);
    EXPECT_GT(track(), 0.0);
    EXPECT_EQ(bar.getSlider()->getColor().A, 0.0);
    CqDesktop::run(30);
    EXPECT_EQ(track(), 0.0);

    bar.showScrollBar();
    bar.hideScrollBar(true);
    CqDesktop::run(100);
    // Has to end the running fade, which would otherwise still take the bar away.
    bar.showScrollBar();
    CqDesktop::run(1000);
    EXPECT_EQ(track(), 1.0);
    EXPECT_EQ(bar.getSlider()->getColor().A, 1.0);
}

// Any callback may do away with the bar that calls it.
TEST_F(ScrollBar, mayDieOfWhatItReports)
{
    const auto press = [this](int y) {
        point(y);
        CqDesktop::press();
        CqDesktop::run(600);
        CqDesktop::release();
    };
    // These reach the callback from the press, its repetition, the wheel and the drag. Later moves
    // and releases within a way run when the bar is already gone.
    const std::function<void()> ways[] = {[&] { press(15); }, [&] { press(35); },
                                          [&] { CqDesktop::turnWheel(-120); },
                                          [&] {
                                              point(5);
                                              CqDesktop::press();
                                              point(20); // from here on it drags
                                              point(30);
                                              point(40);
                                              CqDesktop::release();
                                          }};
    for (const auto& way : ways) {
        auto* const other = new CqScrollBar;
        add(other, {20, 50, 10, 100}).setContentSize(1000);
        other->setAutoJumpOut(true);
        settle();
        point(50);
        const CqAlive<CqScrollBar> life = other;
        // At 35 the press reports the first page and the repetition the second, which is the one
        // meant to delete.
        int countdown = &way == &ways[1] ? 2 : 1; // in a repetition
        other->registerScroll([&](double, CqEvent) {
            if (--countdown == 0)
                delete other;
            // Nothing captured is touched after the delete, since the closure may have gone with
            // the bar.
            return true;
        });
        way();
        EXPECT_FALSE(life) << &way - ways;
    }
}

TEST(ScrollBarPainting, drawsAPillOnAPill)
{
    // The slider is 50 long, so y 25 crosses it and y 75 only the track. At x 0 the track shows
    // beside the narrower slider, and the rounded corner stays unpainted.
    const auto bar = makeBar(200);
    PixelCanvas image(10, 100);
    bar->paint(image.config(), bar->getBoundingRect());
    EXPECT_EQ(image.at(0, 0), ".");
    EXPECT_EQ(image.at(0, 25), "efeff4");
    EXPECT_EQ(image.at(5, 25), "d1d1d6");
    EXPECT_EQ(image.at(5, 75), "efeff4");

    PixelCanvas empty(10, 100);
    makeBar(100)->paint(empty.config(), {0, 0, 10, 100});
    EXPECT_EQ(empty.at(5, 50), ".");
}

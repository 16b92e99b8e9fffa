/*
 * Checks that timers tick through the window of the control that owns them, and that actions
 * posted to a control run in order. Time is simulated: it passes in CqDesktop::run, so the tests
 * expect exact tick counts. The fixture holds one control and one timer, which tests delete or
 * replace at will. The tests of posted actions reuse the control and record letters in a string.
 */
#include "host/CqTimer.h"

#include "host/WindowControl.h"

#include <gtest/gtest.h>

#include <memory>

namespace
{

class TimerTest : public testing::Test
{
protected:
    TimerTest() { CqDesktop::setTime(1'000'000); }
    ~TimerTest() override
    {
        timer.reset();
        control.reset();
        CqHostWindow::reset();
    }

    void countTicks()
    {
        // Reads the member when the tick comes, so a tick counts only if it brings the timer that
        // the fixture holds at that moment.
        timer->setTimerFunc([this](CqTimer* which) { ticks += which == timer.get(); });
    }

    int ticksWithin(int milliseconds)
    {
        ticks = 0;
        CqDesktop::run(milliseconds);
        return ticks;
    }

    std::unique_ptr<WindowControl> control = std::make_unique<WindowControl>();
    std::unique_ptr<CqTimer> timer{cqCreateTimer()};
    int ticks = 0;
};

/// Runs all that was posted, and writes down the order.
class PostedActionsTest : public TimerTest
{
protected:
    std::function<void()> write(char letter)
    {
        return [this, letter] { order += letter; };
    }

    std::string order;
};

} // namespace

TEST_F(TimerTest, ticksOnTheWindowOfItsOwner)
{
    countTicks();
    timer->start(100); // nobody's
    EXPECT_EQ(ticksWithin(250), 0);

    timer->setTimerOwner(control.get());
    timer->start(100);
    // Ticks at 100 and 200 fit into 250. After the restart, those at 200 and 400 fit into 450.
    EXPECT_EQ(ticksWithin(250), 2);
    timer->start(200);
    EXPECT_EQ(ticksWithin(450), 2);
    timer->stop();
    EXPECT_EQ(ticksWithin(450), 0);

    const std::unique_ptr<CqTimer> next(cqCreateTimer());
    EXPECT_EQ(next->getId(), timer->getId() + 1);
}

TEST_F(TimerTest, leavesItsFormerOwner)
{
    countTicks();
    auto next = std::make_unique<WindowControl>();
    timer->start(100, control.get());
    timer->start(100, next.get());
    control.reset(); // stops its own timers only
    EXPECT_EQ(timer->getTimerOwner(), next.get());
    EXPECT_EQ(ticksWithin(100), 1);

    next.reset();
    EXPECT_EQ(timer->getTimerOwner(), nullptr);
    timer->stop();
    timer->start(100);
    EXPECT_EQ(ticksWithin(100), 0);
}

TEST_F(TimerTest, aTickMayDeleteTheTimerAndItsControl)
{
    timer->setTimerFunc([this](CqTimer*) {
        timer.reset();
        ++ticks;
    });
    timer->start(100, control.get());
    // One tick, not three: the first one deletes the timer.
    EXPECT_EQ(ticksWithin(300), 1);

    timer.reset(cqCreateTimer());
    timer->setTimerFunc([this](CqTimer*) {
        control.reset();
        ++ticks;
    });
    timer->start(100, control.get());
    EXPECT_EQ(ticksWithin(300), 1);
}

TEST_F(TimerTest, mayEndWhileItsHostIsAskedForTheWindow)
{
    // Static, so that the callback reaches it without a capture.
    static std::function<void()> react;
    control->registerCallback(nullptr, [](auto...) { react(); });
    // Each start asks the host for a window, and the reaction strikes in the middle of that start.
    react = [this] { timer->stop(); };
    timer->start(100, control.get());
    react = [this] { timer.reset(); };
    timer->start(100, control.get());
    timer.reset(cqCreateTimer());
    react = [this] { control.reset(); };
    timer->start(100, control.get());
    EXPECT_EQ(timer->getTimerOwner(), nullptr);
}

TEST_F(PostedActionsTest, runInOrderAfterTheCurrentMessage)
{
    control->postAction(write('a'));
    control->postAction({});
    control->postAction([this] {
        order += 'b';
        control->postAction(write('d'));
    });
    control->postAction(write('c'));
    EXPECT_EQ(order, "");
    control->customEvent();
    // The empty action is skipped, and d, posted during the run, waits for the next one.
    EXPECT_EQ(order, "abc");
    CqDesktop::run();
    EXPECT_EQ(order, "abcd");
}

TEST_F(PostedActionsTest, goOnWhileOneOfThemRunsADialog)
{
    control->postAction([this] {
        order += '(';
        control->postAction(write('c'));
        CqDesktop::run(); // the dialog's own message loop
        order += ')';
        control->postAction(write('d'));
    });
    control->postAction(write('a'));
    control->postAction(write('b'));
    control->customEvent();
    // The inner loop runs a, b and c before the bracket closes; d is posted after that.
    EXPECT_EQ(order, "(abc)");
    CqDesktop::run();
    EXPECT_EQ(order, "(abc)d");
}

TEST_F(PostedActionsTest, areDroppedWithTheirControl)
{
    control->postAction([this] { control.reset(); });
    control->postAction(write('a'));
    CqDesktop::run();
    EXPECT_FALSE(control);
    // The first action deletes the control, so the second one is never run.
    EXPECT_EQ(order, "");
}

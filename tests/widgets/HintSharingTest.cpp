#include "foundation/CqGeometry.h"
#include "foundation/showValues.h"
#include "host/CqContext.h"
#include "host/CqUseCaseDiagram.h"
#include "host/CqView.h"
#include "render/PixelCanvas.h"
#include "scene/CqObject.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqHint.h"
#include "widgets/CqHintDelegate.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <memory>

namespace
{

/// A view of 800 x 600 that notes what is to be painted, and when its window is
/// asked for.
class Window : public CqView
{
public:
    Window()
    {
        // The callback has no captures, so the window passes its own address as a number and gets
        // it back as the first argument.
        registerCallback(this,
                         [](std::uint64_t self, CqMessage message, std::uint64_t answer, std::uint64_t) {
                             auto& window = *reinterpret_cast<Window*>(self);
                             if (message == CqMessage::ControlSize) {
                                 *reinterpret_cast<CqControlSize*>(answer) = {800, 600};
                                 // The hook is moved out before it runs. It thus runs once, and
                                 // the function stays alive even when it destroys the window that
                                 // held it; nothing touches the window after that.
                                 if (window.onSize)
                                     std::exchange(window.onSize, {})();
                             } else if (message == CqMessage::Win32Handle && window.onUpdate)
                                 std::exchange(window.onUpdate, {})();
                         });
    }
    void notifyDirtyRect(CqControlRect rect) override { log += show(rect) + "; "; }
    // The prefix tells a rectangle in diagram coordinates from one in window coordinates, which
    // the overload above logs bare.
    void notifyDirtyRect(CqRect rect) override { log += "diagram " + show(rect) + "; "; }
    // Empties the log as it returns it, so each comparison sees only what came since the last
    // call.
    std::string takeLog() { return std::exchange(log, {}); }

    std::function<void()> onSize, onUpdate; ///< once, when the host is asked
    std::string log;
};

/// Shows its source at twice the size.
class Magnifier : public CqUseCaseDiagram
{
public:
    using CqUseCaseDiagram::CqUseCaseDiagram;
    using CqUseCaseDiagram::diagramSpaceToUseCaseDiagramSpace;
    using CqUseCaseDiagram::useCaseDiagramSpaceToDiagramSpace;
    // The ratio and the four conversions below must keep to the same factor of 2, with the origin
    // at 0, so that doubling and halving cancel out.
    double getUseCaseZoomRatio(CqControl*) override { return 2.0; }
    CqPoint getUseCaseOrigin(CqControl*) override { return {}; }
    CqPoint diagramSpaceToUseCaseDiagramSpace(CqControl*, CqPoint p) override { return {p.x * 2, p.y * 2}; }
    CqSize diagramSpaceToUseCaseDiagramSpace(CqControl*, CqSize s) override
    {
        return {s.width * 2, s.height * 2};
    }
    CqPoint useCaseDiagramSpaceToDiagramSpace(CqControl*, CqPoint p) override { return {p.x / 2, p.y / 2}; }
    CqSize useCaseDiagramSpaceToDiagramSpace(CqControl*, CqSize s) override
    {
        return {s.width / 2, s.height / 2};
    }
};

CqHintInfo someInfo()
{
    CqHintInfo info;
    info.title = "Sales";
    info.addRow("North", "1,234");
    return info;
}

class GlobalHint : public testing::Test
{
protected:
    GlobalHint() { holder->beginUse(); }
    // No fixed place is given, so the rectangle is empty. The fifth argument, true, lets the
    // window's update wait; tests that need it at once call show themselves with false.
    void showAt(CqPoint point, Window& window) { holder->show(point, &window, false, &info, true, {}); }
    // The hint's rectangle as the window sees it, scaling included, to be compared with the logged
    // rectangles.
    CqRect area() { return holder->extraTranslateRectToGlobal(holder->getHint()->getRect()); }

    // Held by pointer so that a test can destroy it from within a callback. As the first member it
    // is destroyed last, after both windows.
    std::unique_ptr<CqGlobalHint> holder = std::make_unique<CqGlobalHint>();
    Window first, second;
    CqHintInfo info = someInfo();
};

} // namespace

TEST_F(GlobalHint, marksWhereItWasAndWhereItIs)
{
    bool isUpdated = false;
    first.onUpdate = [&] { isUpdated = true; };
    showAt({400, 300}, first);
    const CqRect before = area();
    EXPECT_EQ(first.takeLog(), show(before) + "; ");
    EXPECT_FALSE(isUpdated); // which may wait

    showAt({410, 300}, first);
    // A move within one window is reported as a single rectangle around the old and the new place:
    // 10 further right means the same x and 10 more width.
    EXPECT_EQ(first.takeLog(), show(CqRect(before.x, before.y, before.width + 10, before.height)) + "; ");

    showAt({400, 300}, second); // and leaves the first one
    EXPECT_EQ(first.takeLog(), show(CqRect(before.x + 10, before.y, before.width, before.height)) + "; ");
    EXPECT_EQ(second.takeLog(), show(before) + "; ");
    EXPECT_TRUE(holder->shouldShowForControl(&second));

    // The hint has moved on to the second window, so hiding it for the first one must change
    // nothing.
    holder->hideForControl(&first);
    EXPECT_EQ(second.takeLog(), "");
    holder->hideForControl(&second);
    EXPECT_EQ(second.takeLog(), show(before) + "; ");
    EXPECT_EQ(holder->getLastShowingControl(), nullptr);
    holder->hide(false);
    EXPECT_EQ(second.takeLog(), "");
}

TEST_F(GlobalHint, growsWithTheScalingFactorOfTheWindow)
{
    showAt({400, 300}, first);
    const CqRect plain = area();
    second.setScalingFactor(1.5);
    // The offset grows with the window: 4 * 1.5 = 6 pixels, which is why the lower edge is
    // expected at 450 - 6.
    info.offset = 4;
    showAt({400, 300}, second); // 600, 450 in pixels
    const CqRect scaled = area();
    EXPECT_EQ(scaled.width, plain.width * 3 / 2);
    EXPECT_EQ(scaled.height, plain.height * 3 / 2);
    EXPECT_NEAR(scaled.x + scaled.width / 2, 600, 1);
    EXPECT_NEAR(scaled.y + scaled.height, 450 - 6, 2);

    // A strip at its right end is painted, though it lies beside the unscaled hint.
    PixelCanvas canvas(800, 600);
    const int right = scaled.x + scaled.width - 8, middle = scaled.y + scaled.height / 2;
    holder->paint(canvas.config(), {right, scaled.y, 8, scaled.height});
    EXPECT_NE(canvas.at(right, middle), ".");
    EXPECT_NE(canvas.at(scaled.x + 2, middle), ".");
    EXPECT_EQ(canvas.at(scaled.x - 2, middle), ".");

    // Drops what was logged for the scaled hint, so that only the change back to factor 1 is
    // compared below.
    second.takeLog();
    second.setScalingFactor(1.0);
    info.offset = 0;
    showAt({400, 300}, second);
    EXPECT_EQ(show(area()), show(plain));
    // The old area was larger than the new one. Marking only the new one would leave the rim of
    // the scaled hint on the screen.
    EXPECT_EQ(second.takeLog(), show(cqUnionRect(scaled, plain)) + "; ");
}

TEST_F(GlobalHint, staysInTheFixedPlaceThatItGets)
{
    // The fixed place starts at y = 0, so only 10 are left above the spot and the hint has to go
    // below it.
    holder->show({300, 10}, &first, true, &info, true, {200, 0, 200, 300});
    EXPECT_EQ(show(holder->getHint()->getViewRect()), "200 0 200 300");
    EXPECT_EQ(area().y, 10); // below, without room for a pointer
    // The place now begins at -300, outside of the window. The room counts all the same, and the
    // hint ends up above with a negative y.
    holder->show({300, 10}, &first, true, &info, true, {200, -300, 200, 600});
    EXPECT_LT(area().y, 0); // there is room above now
    holder->endUse();
    EXPECT_EQ(holder->getLastShowingControl(), nullptr);
}

TEST_F(GlobalHint, livesInTheDiagramWhenItIsAZoomedOne)
{
    CqContext context;
    auto* const diagram = new CqDiagram(&context);
    context.addDiagram(diagram);
    auto* const magnifier = new Magnifier(&context, diagram);
    context.addDiagram(magnifier);
    context.addControl(&first);
    context.setActiveDiagram(&first, magnifier);
    first.takeLog();

    holder->setIsDiagramZoomedHint(true);
    // The magnifier doubles the spot to 400, 300, and the hint is laid out there. The dirty
    // rectangle is halved again, since the window is told of it in the coordinates of the source
    // diagram.
    showAt({200, 150}, first);
    EXPECT_EQ(show(holder->getHint()->getShowAt()), "400 300");
    const CqRect rect = holder->getHint()->getRect();
    EXPECT_EQ(first.takeLog(),
              "diagram " + show(CqRect(rect.x / 2, rect.y / 2, rect.width / 2, rect.height / 2)) + "; ");
    // The window belongs to the fixture and outlives the local context, so it is taken out before
    // the context goes.
    context.removeControl(&first);
}

// The diagram is drawn larger already.
TEST_F(GlobalHint, staysInTheVisiblePartOfAScrolledDiagramWhenItIsAZoomedOne)
{
    CqContext context;
    auto* const diagram = new CqDiagram;
    diagram->setRect({0, 0, 2000, 300});
    context.addDiagram(diagram);
    context.addControl(&first);
    context.setActiveDiagram(&first, diagram);
    first.setScalingFactor(2.0);
    // At a factor of 2 the window's 800 pixels show 400 units of the diagram, and the origin moves
    // them to start at 1000.
    first.setDiagramOrigin({-1000, 0}); // 1000 to 1400 are seen
    first.takeLog();

    info.defaultDirection = CqPosition::BottomRight;
    holder->setIsDiagramZoomedHint(true);
    // Only 10 units are left to the right of 1390, so the hint is pushed back until its right edge
    // meets 1400, the end of the visible part and not that of the diagram.
    showAt({1390, 100}, first);
    const CqRect rect = holder->getHint()->getRect();
    EXPECT_EQ(rect.x + rect.width, 1400);
    EXPECT_EQ(first.takeLog(), "diagram " + show(rect) + "; ");
    context.removeControl(&first);
}

TEST_F(GlobalHint, survivesWhateverTheHostDoesWhenItIsAsked)
{
    auto window = std::make_unique<Window>();
    showAt({400, 300}, *window);
    window.reset(); // dies without a word to this holder
    EXPECT_EQ(holder->getLastShowingControl(), nullptr);
    holder->hide(false);

    showAt({400, 300}, first);
    // Moving the hint to the second window without delay makes the holder ask the first one for
    // its window, and the hook then destroys the holder in the middle of its own show.
    first.onUpdate = [this] { holder.reset(); };
    holder->show({100, 300}, &second, false, &info, false, {});
    EXPECT_EQ(holder, nullptr);

    holder = std::make_unique<CqGlobalHint>();
    holder->beginUse();
    window = std::make_unique<Window>();
    window->onUpdate = [&] { window.reset(); };
    holder->show({100, 300}, window.get(), false, &info, false, {});
    EXPECT_EQ(holder->getLastShowingControl(), nullptr);

    window = std::make_unique<Window>();
    // Here the window dies one question earlier or later than above: while it is asked for its
    // size, with a fixed place given.
    window->onSize = [&] { window.reset(); };
    holder->show({100, 300}, window.get(), true, &info, false, {0, 0, 200, 300});
    EXPECT_EQ(holder->getLastShowingControl(), nullptr);
}

TEST(HintDelegate, showsTheSharedHintForItsOwner)
{
    cqGlobalHint.beginUse();
    Window window;
    // The owner is on the heap because the test deletes it before its delegates and its parent go.
    CqObject parent, *const owner = new CqObject;
    parent.setRect({100, 100, 500, 400});
    owner->setRect({20, 10, 50, 50});
    parent.addChild(owner);
    CqHintDelegate delegate(owner), other(owner);
    CqHintInfo info = someInfo();
    CqEvent event;

    // The event has no control yet, so there is no window to show the hint in.
    delegate.showHint({1, 2}, &event, &info); // comes from no view
    EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr);
    event.control = &window;
    delegate.setHintVisible({1, 2}, &event, &info);
    // The spot is relative to the owner and the origins of its parents are added: 100 + 20 + 1 =
    // 121 and 100 + 10 + 2 = 112.
    EXPECT_EQ(show(cqGlobalHint.getHint()->getShowAt()), "121 112");

    other.setShowHint(false); // hides it for all
    EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr);
    delegate.setHintVisible({1, 2}, &event, &info);
    other.hideHint();
    EXPECT_EQ(cqGlobalHint.getLastShowingControl(), &window);
    delegate.hideHint();
    EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr);

    // As of a category without a name and figures: it would be an empty box, and the former one tells of another.
    CqHintInfo wordless;
    wordless.addRow(CqColor(1, 2, 3), CqSymbolStyle::Rectangle, "", "");
    // The first pass shows the hint, the second must hide it again; without the first one the
    // check below would prove nothing.
    for (CqHintInfo* next : {&info, &wordless})
        delegate.setHintVisible({1, 2}, &event, next);
    EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr);

    delete owner;
    // The delegate outlives its owner and must notice that it is gone instead of asking it for its
    // position.
    delegate.showHint({1, 2}, &event, &info);
    EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr);
    cqGlobalHint.endUse();
}

TEST(HintDelegate, leavesTheHintOfItsNeighbourAlone)
{
    cqGlobalHint.beginUse();
    Window window;
    CqHintInfo info = someInfo();
    CqEvent event;
    event.control = &window;
    CqObject chart, neighbour;
    CqHintDelegate delegate(&chart);
    // Held by pointer so that it can be destroyed while its hint is showing.
    auto other = std::make_unique<CqHintDelegate>(&neighbour);

    delegate.setHintVisible({1, 2}, &event, &info);
    EXPECT_TRUE(delegate.ownsHint());
    // Unlike setShowHint(false), which hides the hint for all, these two calls reach only a hint
    // that this delegate has shown itself.
    other->setOwnHintHidden();
    other->setShowOwnHint(false);
    EXPECT_TRUE(delegate.ownsHint());
    other->setShowOwnHint(true);
    // The last delegate to show the hint owns it, so the first one can no longer hide it.
    other->setHintVisible({1, 2}, &event, &info);
    EXPECT_FALSE(delegate.ownsHint());
    delegate.setOwnHintHidden();
    EXPECT_TRUE(other->ownsHint());
    other.reset(); // takes its hint along
    EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr);

    delegate.setHintVisible({1, 2}, &event, &info);
    cqGlobalHint.show({5, 5}, &window, false, &info, true, {}); // nobody's
    EXPECT_FALSE(delegate.ownsHint());
    cqGlobalHint.hide(true);
    cqGlobalHint.endUse();
}

TEST(HintDelegate, leavesNoPlaceToPaintAfterItsLastUser)
{
    cqGlobalHint.beginUse();
    Window window;
    CqHintInfo info = someInfo();
    CqEvent event;
    event.control = &window;
    CqObject owner;
    CqHintDelegate delegate(&owner);
    delegate.setHintVisible({1, 2}, &event, &info);
    owner.setVisible(false); // the window hears of it with the next layout
    window.takeLog();
    cqGlobalHint.endUse();
    // A layout is when a waiting notice would be delivered. The hint's use has ended by now, so
    // the window must not be told of an area.
    CqDiagram().layout();
    EXPECT_EQ(window.takeLog(), "");
}

// With a drawn text in it: what that needs must still be there.
TEST(HintDelegate, leavesTheHintBehindWhenTheLibraryUnloads)
{
    const auto unload = [] {
        Window window;
        CqHintInfo info = someInfo();
        cqGlobalHint.beginUse();
        cqGlobalHint.show({400, 300}, &window, false, &info, true, {});
        PixelCanvas canvas(800, 600);
        cqGlobalHint.paint(canvas.config(), {0, 0, 800, 600});
        // std::exit destroys static objects but no local ones: the global hint goes while it is
        // still in use and its window was never destroyed.
        std::exit(0);
    };
    // The lambda ends the process, so it runs in a child process whose exit code is checked.
    EXPECT_EXIT(unload(), testing::ExitedWithCode(0), "");
}

/*
 * Checks how a window control places, scrolls, scales and repaints the diagram it shows, and how
 * it exchanges messages and input values with the host. A fixture joins one context, one control
 * and one diagram for each test. The conversions between pixels and diagram units combine three
 * settings of the control: its scaling factor, its zoom ratio and the origin of the diagram. Many
 * results are compared as text from show(), where a rectangle reads as x, y, width and height.
 * Repaint requests are read back from the update region of the window, and calls to the host from
 * the log of the control or from a registered callback.
 */
#include "host/CqControl.h"

#include "foundation/CqMessageInputParam.h"
#include "foundation/CqSpace.h"
#include "host/CqContext.h"
#include "host/CqInputDelegate.h"
#include "host/CqSpaceConversions.h"
#include "host/DoubledDiagram.h"
#include "host/WindowControl.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

#include <limits>
#include <memory>
#include <new>

namespace
{

/// Belongs to no tree: it has a handle only as a `CqLiving`.
class Asker : public CqInputDelegate, public CqLiving
{
public:
    void receivedInputValue(std::vector<std::string> values, void* userData) override
    {
        for (const std::string& value : values)
            received += value + ' ';
        // Marks an answer that came with the asker's own address as user data, so the tests can
        // tell that this pointer went through unchanged.
        received += userData == this ? "(mine) " : "";
    }
    std::string received;
};

/// An 800 x 600 window that shows a diagram.
class ControlTest : public testing::Test
{
protected:
    ControlTest()
    {
        // Larger than the window both ways, so at zoom 1 the origin can go down to -200 across and
        // -400 down.
        diagram->setRect({0, 0, 1000, 1000});
        context->addDiagram(diagram);
        context->addControl(control.get());
        context->setActiveDiagram(control.get(), diagram);
    }
    ~ControlTest() override
    {
        // The control and the context go before the window layer is reset, so neither is left when
        // that happens. The diagram is not deleted here, because the context owns it once it has
        // been added.
        control.reset();
        context.reset();
        CqHostWindow::reset();
    }

    /// What the window has to repaint, as its corners. Nothing is left of it afterwards.
    std::string takeInvalid()
    {
        PAINTSTRUCT paint{};
        // BeginPaint puts the bounds of the update region into rcPaint and also validates that
        // region, which is why a second call finds "0 0 0 0".
        BeginPaint(control->window, &paint);
        EndPaint(control->window, &paint);
        const RECT& rect = paint.rcPaint;
        return show(CqRect(rect.left, rect.top, rect.right, rect.bottom));
    }

    std::unique_ptr<CqContext> context = std::make_unique<CqContext>();
    CqDiagram* diagram = new CqDiagram;
    std::unique_ptr<WindowControl> control = std::make_unique<WindowControl>(800, 600);
};

} // namespace

TEST_F(ControlTest, keepsTheDiagramInView)
{
    // With 800 pixels of width, a centred diagram of 500 goes to (800 - 500) / 2 = 150 whatever
    // was asked, and a custom one to 0. One of 1000 can move between 800 - 1000 = -200 and 0, so
    // -500 becomes -200 and 40 becomes 0. The vertical -10 lies within its range and stays.
    const struct
    {
        CqAlign align;
        int width;
        int asked;
        int stored;
    } cases[] = {
        {CqAlign::Center, 500, -70, 150},  {CqAlign::Custom, 500, -70, 0},
        {CqAlign::Center, 1000, -70, -70}, {CqAlign::Custom, 1000, -500, -200},
        {CqAlign::Custom, 1000, 40, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        diagram->setAlign(c.align);
        diagram->setRect({0, 0, c.width, 1000});
        control->setDiagramOrigin({c.asked, -10});
        EXPECT_EQ(control->getDiagramOrigin(), CqPoint(c.stored, -10));
        // Drops what the move itself marked. The same request is then repeated, not the stored
        // origin, so a request that ends at the current origin after limiting has to count as no
        // change.
        takeInvalid();
        EXPECT_FALSE(control->setDiagramOrigin({c.asked, -10}));
        EXPECT_EQ(takeInvalid(), "0 0 0 0");
    }
    context->removeControl(control.get());
    EXPECT_FALSE(control->setDiagramOrigin({-20, -20}));
}

TEST_F(ControlTest, convertsBetweenItsPixelsAndTheDiagram)
{
    // The factor 1.5 has to outlast the refused values below. Together with zoom 2 it makes 3
    // pixels per diagram unit, on which the expected numbers rest.
    control->setScalingFactor(1.5);
    for (const double refused :
         {0.0, -1.0, 1e-9, std::numeric_limits<double>::infinity(), std::numeric_limits<double>::quiet_NaN()})
        control->setScalingFactor(refused);
    control->setZoomRatio(2.0, false);
    control->setDiagramOrigin({-20, 0});
    // The origin counts in diagram units: (10 - 20) * 3 = -30 across and 10 * 3 = 30 down.
    EXPECT_EQ(show(control->diagramSpaceToControlSpace(CqRect(10, 10, 3, 5))), "-30 30 9 15");
    // Going back, a rectangle grows to whole units. Its top 31 / 3 = 10.3 goes down to 10 and its
    // bottom 35 / 3 = 11.7 up to 12, which gives the height 2.
    EXPECT_EQ(show(control->controlSpaceToDiagramSpace(CqControlRect(-30, 31, 1, 4))), "10 10 1 2");
    EXPECT_EQ(control->controlSpaceToDiagramSpace(1.5), 0.5);
    EXPECT_EQ(show(control->getDiagramRectInControlSpace()), "-60 0 3000 3000");

    // Through a use-case diagram there are two diagrams to convert to.
    auto* const doubling = new DoubledDiagram(context.get(), diagram);
    doubling->setRect({0, 0, 1000, 1000});
    context->addDiagram(doubling);
    control->setUseCase(7);
    context->setActiveDiagram(control.get(), doubling);
    control->setZoomRatio(2.0, false);
    control->setDiagramOrigin({-20, 0});
    // The use-case diagram doubles lengths, so one unit of the inner diagram takes 2 * 3 = 6
    // pixels. The x of 10 lies at 30 in the use-case diagram, and (30 - 20) * 3 = 30.
    EXPECT_EQ(show(control->diagramSpaceToControlSpace(CqRect(10, 10, 3, 5))), "30 60 18 30");
    EXPECT_EQ(show(control->controlSpaceToDiagramSpace(CqControlRect(30, 60, 18, 31))), "10 10 3 6");
    EXPECT_EQ(control->diagramSpaceToControlSpace(0.5), 3.0);
    EXPECT_EQ(control->controlSpaceToDiagramSpace(3.0), 0.5);
    EXPECT_EQ(show(control->useCaseDiagramSpaceToControlSpace(CqRect(10, 10, 3, 5))), "-30 30 9 15");
    EXPECT_EQ(show(control->controlSpaceToUseCaseDiagramSpace(CqControlRect(-30, 31, 1, 4))), "10 10 1 2");
    control->setDiagramOrigin({-2000, 0}); // of the use-case diagram, in its own units
    // The window shows 800 / 3 = 266.7 units, so the lowest origin is 266.7 - 1000, cut to -733.
    EXPECT_EQ(show(control->getDiagramOrigin()), "-733 0");
    control->setDiagramOrigin({-20, 0});
    control->resetUseCases(); // by default, the use-case diagram counts like any other
    EXPECT_EQ(show(control->diagramSpaceToControlSpace(CqRect(10, 10, 3, 5))), "-30 30 9 15");
}

TEST_F(ControlTest, convertsToObjectsAnywhereInADiagram)
{
    auto* const outer = new CqObject;
    auto* const inner = new CqObject;
    outer->setRect({100, 50, 400, 400});
    inner->setRect({10, 20, 100, 100});
    diagram->addChild(outer);
    outer->addChild(inner);
    control->setZoomRatio(2.0, false);
    // The positions of both parents add up before the zoom: (100 + 10 + 1) * 2 = 222 and (50 + 20
    // + 2) * 2 = 144.
    EXPECT_EQ(show(cqObjectToControlSpaceRect(inner, {1, 2, 3, 4}, control.get())), "222 144 6 8");
    EXPECT_EQ(show(cqObjectToControlSpacePoint(inner, {1, 2}, control.get())), "222 144");
    EXPECT_EQ(show(context->translatePointToControlSpace({1, 2}, inner, control.get())), "222 144");
    EXPECT_EQ(show(context->translateRectToControlSpace({1, 2, 3, 4}, inner, control.get())), "222 144 6 8");
    EXPECT_EQ(show(cqObjectToControlSpaceSize(inner, {3, 4}, control.get())), "6 8");
    EXPECT_EQ(cqObjectToControlSpaceDimension(inner, 1.5, control.get()), 3.0);
    EXPECT_EQ(show(cqControlSpaceToObjectRect(control.get(), {222, 144, 6, 8}, inner)), "1 2 3 4");
    EXPECT_EQ(show(cqControlSpaceToObjectPoint(control.get(), {222, 144}, inner)), "1 2");
    EXPECT_EQ(show(cqControlSpaceToObjectSize(control.get(), {6, 8}, inner)), "3 4");
    EXPECT_EQ(cqControlSpaceToObjectDimension(control.get(), 3.0, inner), 1.5);

    CqSpace space; // of the diagram itself
    space.setRelativeOrigin({10, 20});
    space.setXScale(0.5);
    space.setYScale(0.25);
    diagram->setSpace(&space);
    // The space turns x 111 into 10 + 55.5 and y 72 into 20 + 18. Fractions are dropped before the
    // zoom, so x is 65 * 2 = 130, and the width 1.5 becomes 1 * 2 = 2.
    EXPECT_EQ(show(cqObjectToControlSpaceRect(inner, {1, 2, 3, 4}, control.get())), "130 76 2 2");
    // The dropped halves do not come back: (65 - 10) / 0.5 = 110, which is 0 within the inner
    // object, and the width is 1 / 0.5 = 2 instead of 3.
    EXPECT_EQ(show(cqControlSpaceToObjectRect(control.get(), {130, 76, 2, 2}, inner)), "0 2 2 4");
    // The space is a local of this test, while the diagram lives on until the fixture is torn
    // down.
    diagram->setSpace(nullptr);

    CqObject stray;
    stray.setRect({100, 50, 400, 400});
    // Without a diagram above it, the object's own position of 100, 50 does not count; only the
    // zoom applies.
    EXPECT_EQ(show(cqObjectToControlSpacePoint(&stray, {1, 2}, control.get())), "2 4");
    EXPECT_EQ(show(cqControlSpaceToObjectPoint(control.get(), {2, 4}, &stray)), "1 2");
}

TEST_F(ControlTest, scrollsAsLittleAsNeeded)
{
    // From -100, -100 the window shows 100 to 900 across and 100 to 700 down. The rectangle behind
    // ends at 930 and 710, hence 800 - 930 = -130 and 600 - 710 = -110. One that is higher than
    // the window is aligned at its start. Centring 990 asks for 400 - 990 = -590, which is limited
    // to -200.
    const struct
    {
        CqRect rect;
        bool center;
        const char* origin;
    } cases[] = {
        {{150, 150, 20, 20}, false, "-100 -100"}, // in view
        {{50, 20, 20, 20}, false, "-50 -20"},     // before
        {{900, 690, 30, 20}, false, "-130 -110"}, // behind
        {{150, 100, 800, 700}, false, "-150 -100"}, {{490, 390, 20, 20}, true, "-100 -100"},
        {{980, 100, 20, 20}, true, "-200 0"}, // as far as the diagram goes
    };
    for (const auto& c : cases) {
        control->setDiagramOrigin({-100, -100});
        control->scrollToVisible(c.rect, c.center);
        EXPECT_EQ(show(control->getDiagramOrigin()), c.origin) << &c - cases;
    }
}

TEST_F(ControlTest, fitsADiagramThatFollowsTheWindow)
{
    control->setScalingFactor(1.5);
    diagram->setAlign(CqAlign::Client);
    control->resizeDiagramAlignClient();
    // The window is measured in diagram units: 800 / 1.5 = 533.3, cut to 533, and 600 / 1.5 = 400.
    EXPECT_EQ(show(diagram->getRect()), "0 0 533 400");
}

TEST_F(ControlTest, invalidatesMoreThanItIsTold)
{
    // The margin is three units on each side, scaled and rounded up: 3 at 1.0, 3.75 and so 4 at
    // 1.25, and 6 at 2.0. The texts hold corners, so 100 + 20 + 3 = 123.
    const struct
    {
        double scalingFactor;
        const char* invalid;
    } cases[] = {{1.0, "97 97 123 133"}, {1.25, "96 96 124 134"}, {2.0, "94 94 126 136"}};
    for (const auto& c : cases) {
        control->setScalingFactor(c.scalingFactor);
        takeInvalid();
        control->notifyDirtyRect(CqControlRect(100, 100, 20, 30));
        EXPECT_EQ(takeInvalid(), c.invalid);
    }
    control->repaint();
    // The log has not been emptied before, so this also shows that the dirty rectangles above
    // caused no paint.
    EXPECT_EQ(control->takeLog(), "paint; ");
}

TEST_F(ControlTest, isWhiteWithoutADiagram)
{
    PixelCanvas canvas;
    control->paint(canvas.config(), {10, 10, 20, 20});
    // A diagram without content leaves the canvas untouched; the white comes only once no diagram
    // is active.
    EXPECT_EQ(canvas.at(15, 15), ".");
    context->setActiveDiagram(control.get(), nullptr);
    control->paint(canvas.config(), {10, 10, 20, 20});
    // The last row inside the rectangle, which covers 10 to 29; x 30 is the first column outside.
    EXPECT_EQ(canvas.at(10, 29), "ffffff");
    EXPECT_EQ(canvas.at(30, 10), ".");
}

TEST_F(ControlTest, matchesUseCases)
{
    // With no use case set, 0 stands for the default, and an empty list means the same.
    EXPECT_TRUE(control->containUseCase(0));
    EXPECT_TRUE(control->containOnlyUseCases({}));
    EXPECT_TRUE(control->containOnlyUseCases({0}));
    EXPECT_FALSE(control->containOnlyUseCases({2}));

    control->setUseCase(1);
    control->activateUseCase(2);
    control->activateUseCase(2);
    EXPECT_EQ(control->getUseCases(), (std::vector{1, 2}));
    EXPECT_FALSE(control->containUseCase(0));
    // Although 1 is active too, this holds: every listed use case has to be active, but not every
    // active one has to be listed.
    EXPECT_TRUE(control->containOnlyUseCases({2}));
    EXPECT_FALSE(control->containOnlyUseCases({2, 3}));
    EXPECT_FALSE(control->containOnlyUseCases({}));

    control->deactivateUseCase(1);
    EXPECT_EQ(control->getUseCases(), std::vector{2});
    // Activating 0 gives up the others and returns to the default.
    control->activateUseCase(0);
    EXPECT_TRUE(control->isDefaultUseCase());
}

TEST_F(ControlTest, keepsTheSignOfACursor)
{
    control->notifyCursorChange(-2);
    EXPECT_EQ(control->takeLog(), "message 7 -2; ");
}

TEST_F(ControlTest, asksTheHostForValues)
{
    std::string request;
    // The host gets back the registered pointer as a number, and wParam holds the address of the
    // parameters. They are turned into text during the call, so no pointer into them is kept.
    control->registerCallback(&request, [](std::uint64_t request, CqMessage message, auto wParam, auto) {
        const auto& param = *reinterpret_cast<CqMessageInputParam*>(wParam);
        std::string& text = *reinterpret_cast<std::string*>(request);
        text = std::to_string(static_cast<int>(message)) + ' ' + param.title + ' ' + param.message + ' '
            + std::to_string(param.count) + ' ' + std::to_string(param.option);
        for (int i = 0; i < 4; ++i)
            text += std::string(" ") + (param.labels[i] ? param.labels[i] : "-") + '='
                + (param.values[i] ? param.values[i] : "-");
    });
    Asker asker;
    // The count follows the values, not the labels: the third value has a null label, and the
    // fourth entry has neither.
    control->notifyInputValue(&asker, "Range", "Enter:", {"min", "max"}, {"1", "2", "3"}, 9, &asker);
    EXPECT_EQ(request, "15 Range Enter: 3 9 min=1 max=2 -=3 -=-");
    // The count still says 5, while the loop above prints the first four entries.
    control->notifyInputValue(&asker, "Many", "", {}, {"1", "2", "3", "4", "5"}, 0, nullptr);
    EXPECT_EQ(request, "15 Many  5 0 -=1 -=2 -=3 -=4");
}

TEST_F(ControlTest, givesAnswersOnlyToWhoeverAsked)
{
    // Raw storage lets two askers live one after the other at the same address, so that the
    // pointer alone cannot tell them apart. Their destructors have to be called by hand.
    alignas(Asker) unsigned char place[sizeof(Asker)];
    auto* asker = new (place) Asker;
    // Before the first request, an answer reaches its receiver without having been asked for.
    // After a request, more than one answer gets through, as "a b" and "c" show.
    control->receiveInputValue(asker, {"unasked"}, nullptr);
    control->notifyInputValue(asker, "", "", {}, {}, 0, nullptr);
    control->receiveInputValue(asker, {"a", "b"}, asker);
    control->receiveInputValue(asker, {"c"}, nullptr);
    EXPECT_EQ(asker->received, "unasked a b (mine) c ");
    asker->~Asker();

    asker = new (place) Asker; // another one, where the host believes the first
    // The address matches, but the request belonged to the destroyed asker. The new one gets
    // answers only after its own request below.
    control->receiveInputValue(asker, {"late"}, nullptr);
    EXPECT_EQ(asker->received, "");
    control->notifyInputValue(asker, "", "", {}, {}, 0, nullptr);
    control->receiveInputValue(asker, {"new"}, nullptr);
    EXPECT_EQ(asker->received, "new ");
    asker->~Asker();
    control->receiveInputValue(nullptr, {"nobody"}, nullptr);
}

TEST_F(ControlTest, tellsEventsWhatItKnows)
{
    control->setZoomRatio(2.0, false);
    control->setDiagramOrigin({-20, -30});
    CqEvent event;
    event.control = control.get();
    event.point = {100, 200};
    // 100 / 2 + 20 = 70 and 200 / 2 + 30 = 130. The control size is divided by the zoom as well,
    // whereas the display size stays in pixels.
    EXPECT_EQ(show(event.getMousePoint()), "70 130");
    EXPECT_EQ(show(event.getControlSize()), "400 300");
    EXPECT_EQ(show(event.getControlDisplaySize()), "800 600");
    EXPECT_EQ(show(event.getControlDisplayRect()), "20 30 800 600");
    control->setUseCase(4);
    EXPECT_TRUE(event.containUseCase(4) && event.containOnlyUseCases({4}) && !event.isDefaultUseCase());
    bool hasRun = false;
    event.postAction([&hasRun] { hasRun = true; });
    // Carries out what was posted, while the captured local still exists.
    CqDesktop::run();
    EXPECT_TRUE(hasRun);
}

/*
 * Drives a control through its C functions and reads the results back, mostly as text. The first
 * test builds up state step by step: scale, then origin, then conversions that depend on both, so
 * its numbers hold only in this order. The second passes input values to a delegate that records
 * what arrives.
 */
#include "api/control.h"

#include "host/CqContext.h"
#include "host/CqInputDelegate.h"
#include "host/WindowControl.h"

#include <gtest/gtest.h>

namespace
{

// Joins the values of one answer and closes it with a semicolon: "a" and "b" in one call give
// "ab;", in two calls "a;b;".
class TextCollector : public CqInputDelegate
{
public:
    void receivedInputValue(std::vector<std::string> values, void*) override
    {
        for (const std::string& value : values)
            text += value;
        text += ';';
    }
    std::string text;
};

/// What a function writes through its last argument.
template<class Result, class Function, class... Arguments>
std::string resultOf(Function function, Arguments... arguments)
{
    // Only this type has to be named at the call; the function and its arguments are deduced.
    Result result;
    function(arguments..., &result);
    return show(result);
}

} // namespace

TEST(ControlFunctions, driveAControl)
{
    CqContext context;
    WindowControl window(800, 600);
    CqControl* const control = &window;
    auto* const diagram = new CqDiagram;
    diagram->setRect({0, 0, 1000, 1000});
    context.addDiagram(diagram);
    context.addControl(control);
    context.setActiveDiagram(control, diagram);
    EXPECT_EQ(cq_controlGetContext(control), &context);
    EXPECT_EQ(cq_controlGetActiveDiagram(control), diagram);

    // At scale 2 the origin (-10, -20) lies at pixel (-20, -40). Setting pixel (-60, -80) below
    // gives the origin (-30, -40), which the conversions use.
    cq_controlSetScalingFactor(control, 2.0);
    EXPECT_EQ(cq_controlGetScalingFactor(control), 2.0);
    EXPECT_TRUE(cq_controlSetDiagramOrigin(control, {-10, -20}));
    EXPECT_EQ(resultOf<CqPoint>(cq_controlGetDiagramOrigin, control), "-10 -20");
    EXPECT_EQ(resultOf<CqControlPoint>(cq_controlGetDiagramOriginInControlSpace, control), "-20 -40");
    EXPECT_TRUE(cq_controlSetDiagramOriginInControlSpace(control, {-60, -80}));
    EXPECT_EQ(resultOf<CqPoint>(cq_controlGetDiagramOrigin, control), "-30 -40");

    EXPECT_EQ(resultOf<CqControlSize>(cq_controlGetControlSize, control), "800 600");
    EXPECT_EQ(resultOf<CqControlRect>(cq_controlGetControlRect, control), "0 0 800 600");
    EXPECT_EQ(resultOf<CqControlRect>(cq_controlGetDiagramRectInControlSpace, control), "-60 -80 2000 2000");

    const CqControlRect pixels(10, 20, 30, 40);
    // Points are scaled and shifted: 10 / 2 + 30 = 35 and 20 / 2 + 40 = 50. Sizes are only scaled:
    // 30 becomes 15.
    EXPECT_EQ(resultOf<CqPoint>(cq_controlSpaceToDiagramSpacePoint, control, CqControlPoint(10, 20)),
              "35 50");
    EXPECT_EQ(resultOf<CqSize>(cq_controlSpaceToDiagramSpaceSize, control, CqControlSize(30, 40)), "15 20");
    EXPECT_EQ(resultOf<CqRect>(cq_controlSpaceToDiagramSpaceRect, control, pixels), "35 50 15 20");
    const CqRect rect(35, 50, 15, 20);
    // The way back: (35 - 30) * 2 = 10 and (50 - 40) * 2 = 20.
    EXPECT_EQ(resultOf<CqControlPoint>(cq_controlDiagramSpaceToControlSpacePoint, control, CqPoint(35, 50)),
              "10 20");
    EXPECT_EQ(resultOf<CqControlSize>(cq_controlDiagramSpaceToControlSpaceSize, control, CqSize(15, 20)),
              "30 40");
    EXPECT_EQ(resultOf<CqControlRect>(cq_controlDiagramSpaceToControlSpaceRect, control, rect),
              "10 20 30 40");

    // The view shows 800 / 2 = 400 by 600 / 2 = 300 units. The rectangle's center, (500, 500),
    // goes to the middle of that, so the view starts at 500 - 200 = 300 and 500 - 150 = 350.
    cq_controlScrollToVisible(control, {490, 490, 20, 20}, true);
    EXPECT_EQ(resultOf<CqPoint>(cq_controlGetDiagramOrigin, control), "-300 -350");

    cq_controlSetUseCase(control, 1);
    cq_controlActivateUseCase(control, 2);
    cq_controlDeactivateUseCase(control, 1);
    EXPECT_EQ(control->getUseCases(), std::vector{2});
    cq_controlResetUseCases(control);
    EXPECT_TRUE(control->isDefaultUseCase());

    // With a null callback the size comes back as 0 0, so the checks that need 800 x 600 have to
    // come before.
    EXPECT_EQ(cq_controlRegisterCallback(control, nullptr, nullptr), 1);
    EXPECT_EQ(resultOf<CqControlSize>(cq_controlGetControlSize, control), "0 0");
    // The window is declared after the context and so is destroyed first; it is taken out while
    // both still exist.
    context.removeControl(control);
}

TEST(ControlFunctions, handOnCompleteAnswersOnly)
{
    WindowControl control;
    TextCollector delegate;
    cq_controlReceiveInputValue(&control, &delegate, "a", nullptr);
    cq_controlReceiveInputValue2(&control, &delegate, "a", "b", nullptr);
    cq_controlReceiveInputValue3(&control, &delegate, "a", "b", "c", nullptr);
    cq_controlReceiveInputValue4(&control, &delegate, "a", "b", "c", "d", nullptr);
    // One null among the values drops the whole answer, so these three calls add not even a
    // semicolon. The last argument of each call is no value and may be null.
    cq_controlReceiveInputValue(&control, &delegate, nullptr, nullptr);
    cq_controlReceiveInputValue2(&control, &delegate, "a", nullptr, nullptr);
    cq_controlReceiveInputValue4(&control, &delegate, nullptr, "b", "c", "d", nullptr);
    EXPECT_EQ(delegate.text, "a;ab;abc;abcd;");
}

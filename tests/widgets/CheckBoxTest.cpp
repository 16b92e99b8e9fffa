/*
 * Drives a check box with made-up mouse events and checks what it reports, paints and reads from
 * JSON. A helper presses and releases at one point inside the box; the test of a press that is
 * taken back sends the two halves itself, through a parent object. Callbacks write to one log
 * string where the order matters, so a single comparison covers both what happened and when.
 */
#include "SampleProvider.h"

#include "chart/CqChartDataUser.h"
#include "host/WindowControl.h"
#include "render/PixelCanvas.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqCheckBox.h"

#include <gtest/gtest.h>

namespace
{

// The point 5, 5 lies inside the 20 x 14 box at the origin, so an event hits it unless a test
// moves the point.
CqEvent eventWith(CqEventKey key, CqControl* control = nullptr)
{
    CqEvent event;
    event.control = control;
    event.keys = static_cast<int>(key);
    event.setMousePoint({5, 5});
    return event;
}

void click(CqObject& node, CqEventKey key, CqControl* control = nullptr)
{
    node.mouseDown(eventWith(key, control));
    node.mouseUp(eventWith(key, control));
}

} // namespace

TEST(CheckBox, togglesByTheLeftButtonAndTellsOfItBeforeTheClickRuns)
{
    std::string log;
    SampleProvider provider;
    provider.m_listener = [&](const std::string& what) { log += what + "; "; };
    class User : public CqChartDataUser
    {
    public:
        User() : CqChartDataUser(nullptr) {}
        void resetData() override {}
        void customPrepareData(CqChartDataProvider*) override {}
        void customReloadData() override {}
    } user;
    user.setDataProvider(&provider);

    WindowControl control;
    CqCheckBox box;
    box.setRect({0, 0, 20, 14});
    box.setCheckStatusChangeCallback(
        [&](CqCheckBox* toggled, CqEvent&) { log += toggled->getChecked() ? "on; " : "off; "; });
    box.setupLeftClickAction(&user, [] {
        auto* const path = new CqChartDataPath;
        path->m_indexPath = {2};
        return path;
    });

    // The right button highlights the box but neither toggles it nor runs the click action, hence
    // the empty log.
    click(box, CqEventKey::RightButton);
    EXPECT_EQ(log, "");
    EXPECT_TRUE(box.getHighlighted());
    click(box, CqEventKey::LeftButton, &control);
    control.customEvent(); // the click is posted
    EXPECT_EQ(log, "on; click [2] Asia; ");
    log.clear();
    // The double click turns the box from on to off and calls back, which gives the one entry
    // expected below.
    box.mouseDoubleClick(eventWith(CqEventKey::LeftButton));
    box.setChecked(true); // silent
    EXPECT_EQ(log, "off; ");
}

TEST(CheckBox, letsAPressBeTakenBack)
{
    CqObject root;
    root.setRect({0, 0, 50, 50});
    auto* const box = new CqCheckBox;
    box->setRect({0, 0, 20, 14});
    root.addChild(box);
    CqEvent event = eventWith(CqEventKey::LeftButton);

    root.mouseDown(event);
    // x = 30 is beyond the box's width of 20 but within the root's 50, so the release happens off
    // the box.
    event.setMousePoint({30, 5});
    root.mouseUp(event);
    EXPECT_FALSE(box->getChecked());

    event.setMousePoint({5, 5});
    root.mouseEnter(event);
    root.mouseDown(event);
    root.mouseLeave(event); // which ends the press where it began
    EXPECT_FALSE(box->getChecked());
}

TEST(CheckBox, mayBeDeletedByItsCallback)
{
    CqObject root;
    root.setRect({0, 0, 50, 50});
    auto* const box = new CqCheckBox;
    box->setRect({0, 0, 20, 14});
    // The box goes while its own mouse handling and that of the root are still running, so neither
    // may touch it afterwards.
    box->setCheckStatusChangeCallback([](CqCheckBox* toggled, CqEvent&) { delete toggled; });
    root.addChild(box);
    click(root, CqEventKey::LeftButton);
    EXPECT_EQ(root.getChildrenCount(), 0u);
}

TEST(CheckBox, drawsItsMarkInASquareAtTheLeft)
{
    CqCheckBox box;
    box.setRect({0, 0, 60, 14});
    box.setChecked(true);
    box.layout();
    PixelCanvas image;
    box.paint(image.config(), {0, 0, 60, 14});
    EXPECT_EQ(image.at(3, 3), "707070");
    EXPECT_EQ(image.at(10, 10), "707070");
    EXPECT_EQ(image.at(11, 11), ".");
    EXPECT_EQ(image.at(20, 7), ".");
}

TEST(CheckBox, readsOnlyValuesOfItsTypes)
{
    CqJsonObjectFactory factory;
    CqCheckBox box;
    box.loadJsonStringProperties(R"({"m_checked": true, "m_index": 7})", &factory);
    EXPECT_TRUE(box.getChecked());
    EXPECT_EQ(box.getIndex(), 7);
    // A string is no boolean and 2.5 is no integer, so both fields keep what the first text gave
    // them.
    box.loadJsonStringProperties(R"({"m_checked": "false", "m_index": 2.5})", &factory);
    EXPECT_TRUE(box.getChecked());
    EXPECT_EQ(box.getIndex(), 7);
}

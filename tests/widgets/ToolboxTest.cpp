#include "widgets/CqToolbox.h"

#include "foundation/showValues.h"
#include "widgets/CqChartToolboxMenuContext.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqLabel.h"
#include "widgets/CqToolboxItem.h"

#include <gtest/gtest.h>

#include <memory>
#include <sstream>

namespace
{

/// Entries that show an icon's room.
CqChartToolboxMenuContextAction* newEntry(std::function<void()> action = {})
{
    auto* const entry = new CqChartToolboxMenuContextAction;
    entry->setShowIcon(true);
    entry->setAction(std::move(action));
    return entry;
}

/// The places of the buttons that show; a highlighted one has a star.
std::string buttonsOf(const CqToolbox& toolbox)
{
    std::string buttons;
    for (CqToolboxItem* item : toolbox.getItems())
        if (item->getVisible())
            buttons += (buttons.empty() ? "" : " ") + std::to_string(item->getRect().x)
                + (item->getIsSelecting() ? "*" : "");
    return buttons;
}

CqEvent eventAt(CqEventType type, CqPoint point)
{
    CqEvent event;
    event.type = type;
    event.setMousePoint(point);
    return event;
}

/// Counts what reaches it.
class Counter : public CqObject
{
public:
    bool customMouseDown(CqEvent, bool&) override { return ++downs; }
    bool customMouseUp(CqEvent, bool&) override { return ++ups; }
    int downs = 0;
    int ups = 0;
};

/// A toolbox over a counter, with three buttons of 26 pixels that end at 200.
class ToolboxTest : public testing::Test
{
protected:
    ToolboxTest()
    {
        root.setRect({0, 0, 200, 200});
        root.addChild(behind);
        root.addChild(toolbox);
        behind->setRect({0, 0, 200, 200});
        toolbox->setRect({0, 0, 200, 25});
        prepare(3);
    }
    void prepare(int count)
    {
        entries = std::make_unique<CqChartToolboxMenuContext>();
        for (int i = 0; i < count; ++i)
            entries->addAction(newEntry([this, i] {
                log += std::to_string(i);
                if (onAction)
                    onAction();
            }));
        toolbox->prepareToolbox(entries->getActions());
        root.layout();
    }
    void down(int x) { root.mouseDown(eventAt(CqEventType::MouseDown, {x, 10})); }
    void up(int x) { root.mouseUp(eventAt(CqEventType::MouseUp, {x, 10})); }
    void move(int x) { root.mouseMove(eventAt(CqEventType::MouseMove, {x, 10})); }

    CqObject root;
    Counter* behind = new Counter;
    CqToolbox* toolbox = new CqToolbox;
    std::unique_ptr<CqChartToolboxMenuContext> entries;
    std::function<void()> onAction;
    std::string log;
};

} // namespace

TEST_F(ToolboxTest, linesItsButtonsUpFromTheRight)
{
    EXPECT_EQ(buttonsOf(*toolbox), "122 148 174");
    toolbox->setRect({0, 0, 60, 25});
    root.layout();
    EXPECT_EQ(buttonsOf(*toolbox), "8 34");
    toolbox->getItems()[2]->setIconWidth(61);
    toolbox->setRequireToVerifyLayout(true);
    root.layout();
    EXPECT_EQ(buttonsOf(*toolbox), "");

    CqChartToolboxMenuContextAction entry;
    entry.setShowLabel(true);
    entry.setLabel("8");
    toolbox->setFontColor({1, 2, 3});
    toolbox->prepareToolbox({&entry, nullptr});
    EXPECT_EQ(show(toolbox->getItems()[0]->getRect()), "0 0 17 25");
    EXPECT_EQ(show(toolbox->getItems()[1]->getRect()), "0 0 0 25");
    EXPECT_EQ(toolbox->getItems()[0]->getLabel()->getTextProperty().color, CqColor(1, 2, 3));
}

TEST_F(ToolboxTest, followsThePointerAndRunsWhatIsPressed)
{
    move(130);
    EXPECT_EQ(buttonsOf(*toolbox), "122* 148 174");
    toolbox->setPinToolbox(true);
    move(50);
    EXPECT_EQ(buttonsOf(*toolbox), "122* 148 174");
    move(150);
    EXPECT_EQ(buttonsOf(*toolbox), "122 148* 174");
    toolbox->setPinToolbox(false);
    move(50);
    EXPECT_EQ(buttonsOf(*toolbox), "122 148 174");

    onAction = [this] { prepare(1); }; // while the button still handles the press
    down(150);
    EXPECT_EQ(log, "1");
    EXPECT_FALSE(toolbox->getVisible());
    EXPECT_EQ(toolbox->getItems().size(), 1);
}

TEST_F(ToolboxTest, keepsFromOthersOnlyWhatHitsAButton)
{
    down(150);
    EXPECT_EQ(behind->downs, 0);
    toolbox->setVisible(true);
    up(150);
    down(50);
    EXPECT_EQ(behind->downs, 1);
    up(150);
    EXPECT_EQ(behind->ups, 1);
}

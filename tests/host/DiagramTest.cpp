/*
 * Checks how a diagram sizes itself, routes events, lays out its nodes, reports changes and loads
 * saved text. The fixture shows one diagram in a recording control and registers an overlay, which
 * is offered events before the diagram is. Changes are gathered until a flush, which an event also
 * performs at its end, and then reach the control as a single rectangle; its log is what many
 * tests compare. The later tests cover lifetimes: context, control, diagram and overlay may go in
 * any order, even during an event, and those that remain must drop their links to what is gone.
 */
#include "host/CqDiagram.h"

#include "host/CqGlobalEventDiagram.h"
#include "host/ShowingControl.h"
#include "scene/CqLayout.h"
#include "scene/CqPanel.h"
#include "scene/CqTreePrinter.h"
#include "scene/SceneTestTools.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqLabel.h"
#include "widgets/CqRectangle.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqScrollView.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <limits>
#include <memory>
#include <regex>

using Type = CqEventResponderType;

namespace
{

/// A window that shows a diagram of 400 x 300, on which an overlay lies.
class DiagramTest : public testing::Test
{
protected:
    DiagramTest()
    {
        // The time stays put until a test moves it. A paint that falls due in the flush below is
        // therefore not due again, and logs show only "dirty" unless a test changes the time.
        CqDesktop::setTime(1'000'000);
        diagram->setRect({0, 0, 400, 300});
        context->addDiagram(diagram);
        context->addControl(control.get());
        context->setActiveDiagram(control.get(), diagram);
        diagram->registerGlobalEventDiagram(overlay.get());
        diagram->flushDirtyRect(); // the first layout
        // Forgets what the setup reported, so each test starts from an empty log.
        control->takeLog();
    }
    ~DiagramTest() override
    {
        // The overlay belongs to the fixture, not to the diagram it is registered with. The
        // diagram goes with the context that it was added to.
        overlay.reset();
        control.reset();
        context.reset();
        CqHostWindow::reset();
    }

    std::unique_ptr<CqContext> context = std::make_unique<CqContext>();
    std::unique_ptr<ShowingControl> control = std::make_unique<ShowingControl>();
    std::unique_ptr<CqGlobalEventDiagram> overlay = std::make_unique<CqGlobalEventDiagram>();
    CqDiagram* diagram = new CqDiagram(context.get());
};

} // namespace

TEST_F(DiagramTest, keepsItsMinimumSize)
{
    // Each side is raised on its own, so 80 by 60 becomes 100 by 60. A minimum of -1 sets no limit
    // for that side. In the last row, with a minimum of 0 by 0, the empty rectangle of 0 by 40 is
    // expected to lose its height too.
    const struct
    {
        CqSize minimum;
        CqRect rect;
        const char* expected;
    } cases[] = {
        {{100, 50}, {5, 6, 80, 60}, "5 6 100 60"}, {{100, 50}, {5, 6, 0, 0}, "5 6 100 50"},
        {{-1, -1}, {0, 0, 80, 0}, "0 0 80 0"},     {{-1, 50}, {0, 0, 80, 10}, "0 0 80 50"},
        {{0, 0}, {1, 2, 0, 40}, "1 2 0 0"},
    };
    for (const auto& row : cases) {
        CqDiagram page;
        page.setMinimumSize(row.minimum);
        page.setRect(row.rect);
        EXPECT_EQ(show(page.getRect()), row.expected);
    }
    CqDiagram page;
    // The minimum applies at once, without waiting for setRect.
    page.setMinimumSize({100, 50}); // of one that has no size yet
    EXPECT_EQ(show(page.getRect()), "0 0 100 50");
}

TEST_F(DiagramTest, knowsItsModes)
{
    const auto modes = [this] {
        std::string text;
        for (const int mode : diagram->getDiagramModes())
            text += std::to_string(mode) + ' ';
        return text;
    };
    // Activating 5 twice keeps one entry at its first place, and deactivating 0 changes nothing
    // while other modes are on.
    diagram->activateDiagramMode(5);
    diagram->activateDiagramMode(7);
    diagram->activateDiagramMode(5);
    diagram->deactivateDiagramMode(0);
    EXPECT_EQ(modes(), "5 7 ");
    EXPECT_FALSE(diagram->containDiagramMode(0));
    // Asks whether each listed mode is active; that 7 is active as well does not matter. An empty
    // list stands for the default and so fails here.
    EXPECT_TRUE(diagram->containOnlyDiagramModes({5}));
    for (const std::vector<int>& others : {std::vector{5, 9}, {0}, {}})
        EXPECT_FALSE(diagram->containOnlyDiagramModes(others));
    diagram->deactivateDiagramMode(5);
    EXPECT_EQ(modes(), "7 ");
    // Setting 0 clears the list, and from then on 0 and the empty list both match.
    diagram->setDiagramMode(0);
    EXPECT_EQ(modes(), "");
    EXPECT_TRUE(diagram->containDiagramMode(0));
    EXPECT_FALSE(diagram->containDiagramMode(5));
    for (const std::vector<int>& defaults : {std::vector{0}, {}})
        EXPECT_TRUE(diagram->containOnlyDiagramModes(defaults));
    EXPECT_FALSE(diagram->containOnlyDiagramModes({5}));
}

TEST_F(DiagramTest, offersEachEventToItsOverlaysFirst)
{
    // For the last three kinds an overlay cannot keep the event to itself: the diagram receives it
    // whatever the overlay answers.
    const struct
    {
        void (CqDiagram::*send)(CqEvent);
        Type type;
        bool canBeKept;
    } kinds[] = {
        {&CqDiagram::mouseDown, Type::MouseDown, true},
        {&CqDiagram::mouseMove, Type::MouseMove, true},
        {&CqDiagram::mouseUp, Type::MouseUp, true},
        {&CqDiagram::mouseEnter, Type::MouseEnter, true},
        {&CqDiagram::mouseLeave, Type::MouseLeave, true},
        {&CqDiagram::mouseWheel, Type::MouseWheel, true},
        {&CqDiagram::mouseDoubleClick, Type::MouseDoubleClick, true},
        {&CqDiagram::mouseDragging, Type::MouseDragging, true},
        {&CqDiagram::mouseDrop, Type::MouseDrop, true},
        {&CqDiagram::keyDown, Type::KeyDown, true},
        {&CqDiagram::keyUp, Type::KeyUp, true},
        {&CqDiagram::controlSize, Type::ControlSize, false},
        {&CqDiagram::externalDragging, Type::ExternalDragging, false},
        {&CqDiagram::externalDrop, Type::ExternalDrop, false},
    };
    std::string log;
    std::function<bool()> answer;
    for (const auto& kind : kinds) {
        SCOPED_TRACE(static_cast<int>(kind.type));
        overlay->registerEventResponder(kind.type, [&](CqEvent) {
            // The overlay's responder may run more than once for one event; such a run is logged
            // as a single entry, because only the order between overlay and diagram matters.
            if (!log.ends_with("overlay "))
                log += "overlay ";
            return answer();
        });
        diagram->registerEventResponder(kind.type, [&](CqEvent) {
            log += "diagram ";
            return true;
        });
        const auto logOf = [&](std::function<bool()> nextAnswer) {
            // The responders read this variable when they run, so one registration per kind serves
            // all three answers.
            answer = std::move(nextAnswer);
            (diagram->*kind.send)({});
            return std::exchange(log, {});
        };
        const std::string kept = kind.canBeKept ? "overlay " : "overlay diagram ";
        // An overlay keeps an event in two ways: by answering false, or by switching off
        // forwarding while it handles the event, even if it then answers true.
        EXPECT_EQ(logOf([] { return false; }), kept);
        EXPECT_EQ(logOf([this] {
                      overlay->setForwardToActiveDiagram(false);
                      return true;
                  }),
                  kept);
        // Nothing switches forwarding on again here, so the setting made during the previous event
        // must have lasted for that event only.
        EXPECT_EQ(logOf([] { return true; }), "overlay diagram ");
    }
}

TEST_F(DiagramTest, hidesTheHintUnderAnOverlay)
{
    CqObject* const button = newNamed("button");
    button->setRect({10, 10, 50, 50});
    // Refusing the enter event is what keeps the first move over the button from the diagram.
    button->registerEventResponder(Type::MouseEnter, [](CqEvent) { return false; });
    overlay->addChild(button);
    CqHintInfo info;
    info.title = "Sales";
    int moves = 0;
    diagram->registerEventResponder(Type::MouseMove, [&](CqEvent) { return ++moves > 0; });

    // The first move, at 5, 5, misses the button: the hint stays and the diagram counts one move.
    // The second, at 20, 20, enters the button: the hint goes and the count remains 1.
    for (const bool isCovered : {false, true}) {
        // Shown anew each time, so that both passes start with a visible hint.
        cqGlobalHint.show({5, 5}, control.get(), false, &info, true, {});
        diagram->mouseMove(
            control->eventAt(CqEventType::MouseMove, isCovered ? CqPoint(20, 20) : CqPoint(5, 5)));
        EXPECT_EQ(cqGlobalHint.getLastShowingControl(), isCovered ? nullptr : control.get());
        EXPECT_EQ(moves, 1);
    }
    // The button took one event only.
    diagram->mouseMove(control->eventAt(CqEventType::MouseMove, {20, 20}));
    // The pointer was already over the button, so there is no further enter event to refuse and
    // the move passes through.
    EXPECT_EQ(moves, 2);

    cqGlobalHint.show({5, 5}, control.get(), false, &info, true, {});
    diagram->endGlobalEventDiagramActions();
    EXPECT_EQ(cqGlobalHint.getLastShowingControl(), nullptr);
}

TEST_F(DiagramTest, fitsChildrenThatFillIt)
{
    addNamed(*diagram, "ab");
    diagram->getChild(0)->setRect({5, 6, 7, 8});
    diagram->getChild(0)->setAlign(CqAlign::Client);
    diagram->flushDirtyRect();
    // Filling takes over the size of the diagram but leaves the position at 5, 6. The child then
    // reaches to 405 by 306, yet the reported rectangle ends with the diagram.
    EXPECT_EQ(show(diagram->getChild(0)->getRect()), "5 6 400 300");
    EXPECT_EQ(show(diagram->getChild(1)->getRect()), "0 0 0 0");
    EXPECT_EQ(control->takeLog(), "size; dirty 0 0 400 300; ");
}

TEST_F(DiagramTest, turnsTheChangesOfAnEventIntoOneRectangle)
{
    addNamed(*diagram, "ab");
    addNamed(*overlay, "c");
    diagram->getChild(0)->setRect({10, 10, 20, 20});
    diagram->getChild(1)->setRect({50, 10, 10, 10});
    overlay->getChild(0)->setRect({10, 100, 10, 10});
    // Uses up the changes of the setup, so that the clicks below report only their own.
    diagram->flushDirtyRect();
    control->takeLog();
    const auto change = [this](const std::vector<CqObject*>& nodes) {
        for (CqObject* node : nodes)
            node->invalidate();
    };
    std::vector<CqObject*> changed;
    // The handler reads the list anew at each click. The changes thus happen within the event, and
    // its end flushes them without a call from the test.
    diagram->registerEventHandler(CqEventType::MouseDown, [&] { change(changed); });
    const auto logOfClick = [&](std::vector<CqObject*> nodes) {
        changed = std::move(nodes);
        diagram->mouseDown(control->eventAt(CqEventType::MouseDown, {200, 200}));
        return control->takeLog();
    };
    EXPECT_EQ(logOfClick({}), "");
    // The smallest rectangle around both: 10 to 60 across and 10 to 30 down.
    EXPECT_EQ(logOfClick({diagram->getChild(0), diagram->getChild(1)}), "dirty 10 10 50 20; ");
    // Nodes of an overlay join the same rectangle: 10 to 30 across and 10 to 110 down.
    EXPECT_EQ(logOfClick({diagram->getChild(0), overlay->getChild(0)}), "dirty 10 10 20 100; ");

    // Also what marks a datum far beyond its chart. Overlays may show something beside the page.
    const CqRect near = diagram->getChild(1)->getRect();
    for (const int far : {std::numeric_limits<int>::min(), std::numeric_limits<int>::max() - 5}) {
        // Near the upper limit, the top plus the height of 10 no longer fits an int. Such a node
        // must neither wrap around nor stretch the rectangle of the other one.
        diagram->getChild(1)->setRect({50, far, 10, 10});
        EXPECT_EQ(logOfClick({diagram->getChild(0), diagram->getChild(1)}), "dirty 10 10 20 20; ") << far;
    }
    diagram->getChild(1)->setRect(near);
    overlay->getChild(0)->setRect({500, 100, 10, 10});
    // At 500 this lies outside the page, which is 400 wide, and is still reported in full.
    EXPECT_EQ(logOfClick({overlay->getChild(0)}), "dirty 500 100 10 10; ");

    // What changes while the windows are told waits for the next event.
    control->onNote = [&] {
        // Taken off first, so that the change happens once and the next click has nothing new to
        // add.
        control->onNote = nullptr;
        diagram->getChild(1)->invalidate();
    };
    EXPECT_EQ(logOfClick({diagram->getChild(0)}), "dirty 10 10 20 20; ");
    // The click itself changes nothing; what it reports was left over from the notification during
    // the previous one.
    EXPECT_EQ(logOfClick({}), "dirty 50 10 10 10; ");
}

TEST_F(DiagramTest, makesWindowsPaintEverySixteenMilliseconds)
{
    // The 16 ms count from the last paint, not from the last flush: 915 is refused, and 916 is 16
    // after 900. At the full hour the count starts anew, so 3'600'005 paints although only 15 ms
    // have passed since 3'599'990.
    const struct
    {
        long long time; // within the hour
        bool isPainted;
    } flushes[] = {
        {3'599'900, true}, {3'599'915, false}, {3'599'916, true}, {3'599'990, true},
        {3'600'005, true}, {3'600'020, false}, {3'600'021, true},
    };
    for (const auto& flush : flushes) {
        CqDesktop::setTime(flush.time);
        diagram->invalidate();
        diagram->flushDirtyRect();
        // Only the paint is held back. The dirty rectangle is reported at each flush.
        EXPECT_EQ(control->takeLog(), flush.isPainted ? "dirty 0 0 400 300; paint; " : "dirty 0 0 400 300; ")
            << flush.time;
    }
}

TEST_F(DiagramTest, keepsWhatAnUpdateBracketHoldsBack)
{
    ShowingControl other;
    context->addControl(&other);
    context->setActiveDiagram(&other, diagram);
    // The bracket is opened for the other window, yet it holds back the diagram for both windows
    // that show it.
    context->beginUpdate(&other);
    diagram->invalidate();
    diagram->flushDirtyRect();
    EXPECT_EQ(control->takeLog().find("dirty"), std::string::npos);
    context->endUpdate(&other);
    // The rectangle was kept, so it arrives without another invalidate or flush. The log is
    // searched rather than compared, since it may hold other entries.
    EXPECT_NE(control->takeLog().find("dirty 0 0 400 300; "), std::string::npos);
    // The other window is a local and goes before the context does.
    context->removeControl(&other);
}

TEST_F(DiagramTest, laysOutWhatOverlaysShow)
{
    CqObject* const child = newNamed("a");
    child->setAlign(CqAlign::Client);
    overlay->setRect({0, 0, 30, 40});
    overlay->addChild(child);
    // Flushing the diagram also lays out its overlays, whose children fill the overlay and not the
    // page.
    diagram->flushDirtyRect();
    EXPECT_EQ(show(child->getRect()), "0 0 30 40");
    EXPECT_EQ(control->takeLog(), "dirty 0 0 30 40; ");
    // Unlike invalidate, this reports at once, with no flush by the test.
    child->repaint();
    EXPECT_EQ(control->takeLog(), "dirty 0 0 30 40; ");
}

TEST_F(DiagramTest, hasAnOverlayForItselfAlone)
{
    EXPECT_EQ(overlay->getContext(), context.get());
    CqDiagram next;
    // An overlay has one diagram at a time, so registering it here takes it away from the first.
    next.registerGlobalEventDiagram(overlay.get());
    EXPECT_TRUE(diagram->getGlobalEventDiagrams().empty());
    // Must leave the new link alone, since the overlay no longer belongs to this diagram.
    diagram->unregisterGlobalEventDiagram(overlay.get()); // not any more
    EXPECT_EQ(overlay->getActiveDiagram(), &next);
    // The overlay takes its context from its diagram, and the new one has none.
    EXPECT_EQ(overlay->getContext(), nullptr);
}

TEST_F(DiagramTest, survivesWhoeverDiesOverAnEvent)
{
    // What is destroyed, as the index end: 0 the diagram, 1 the overlay, 2 the control, 3 the
    // context and with it the diagram it owns.
    const std::function<void()> ends[] = {
        [this] { delete diagram; },
        [this] { overlay.reset(); },
        [this] { control.reset(); },
        [this] { context.reset(); },
    };
    // When it happens: while the overlay handles the click, while the diagram does, or while the
    // control is told about it.
    const std::function<void(std::function<void()>)> moments[] = {
        [this](auto end) { overlay->registerEventHandler(CqEventType::MouseDown, end); },
        [this](auto end) { diagram->registerEventHandler(CqEventType::MouseDown, end); },
        [this](auto end) { control->onNote = end; },
    };
    for (std::size_t end = 0; end < std::size(ends); ++end)
        for (std::size_t moment = 0; moment < std::size(moments); ++moment) {
            SCOPED_TRACE(std::to_string(end) + " at " + std::to_string(moment));
            // Everything is built anew for each of the twelve pairs, because the previous pair has
            // destroyed some of it.
            context = std::make_unique<CqContext>();
            control = std::make_unique<ShowingControl>();
            overlay = std::make_unique<CqGlobalEventDiagram>();
            diagram = new CqDiagram(context.get());
            diagram->setRect({0, 0, 400, 300});
            context->addDiagram(diagram);
            context->addControl(control.get());
            context->setActiveDiagram(control.get(), diagram);
            diagram->registerGlobalEventDiagram(overlay.get());
            // Tells whether the diagram still lives. The raw member cannot, as it keeps its old
            // value after the diagram is gone.
            const CqAlive<CqDiagram> page(diagram);

            int count = 0;
            // Only the first call destroys; later ones merely count, so nothing is deleted twice.
            moments[moment]([&] { ++count == 1 ? ends[end]() : void(); });
            diagram->mouseDown(control->eventAt(CqEventType::MouseDown, {20, 20}));
            // Without this, a moment that never came would let the pair pass untested.
            EXPECT_GE(count, 1);
            EXPECT_EQ(bool(page), end == 1 || end == 2);
            // An overlay that is left points to the diagram, or to nothing once that has gone.
            EXPECT_EQ(overlay ? overlay->getActiveDiagram() : page.get(), page.get());
            EXPECT_EQ(page ? page->getGlobalEventDiagrams().size() : 0, page && overlay ? 1u : 0u);
        }
}

TEST_F(DiagramTest, opensATextInPlaceOfWhatItHasNeverSaved)
{
    // Hands back the node with its own type, so that calls can be nested and results kept as
    // panels.
    const auto addTo = [](CqObject& holder, auto* node) { return holder.addChild(node), node; };
    const auto fill = [&](CqObject& holder) {
        addTo(holder, new CqLabel);
        addTo(holder, new CqRectangle);
    };
    // The saved page holds a label, a panel with a label, and a plain object with an empty panel.
    // The open page has the same shape plus rectangles, and its inner panel is filled.
    CqDiagram saved;
    addTo(saved, new CqLabel);
    addTo(*addTo(saved, new CqPanel), new CqLabel);
    addTo(*addTo(saved, new CqObject), new CqPanel);
    const std::string text = saved.obtainJsonString();

    fill(*diagram);
    auto* const panel = addTo(*diagram, new CqPanel);
    fill(*panel);
    auto* const other = addTo(*diagram, new CqObject);
    auto* const innerPanel = addTo(*other, new CqPanel);
    fill(*innerPanel);
    const CqAlive<CqObject> label = diagram->getChild(0), rectangle = diagram->getChild(1);
    for (int i = 0; i < 2; ++i) { // now by type, then by id
        CqJsonObjectFactory factory;
        EXPECT_TRUE(diagram->loadJsonString(text, &factory));
        // The very same nodes are expected, not equal copies: loading reuses what matches and
        // deletes the rectangle, which the text does not have.
        EXPECT_EQ(diagram->getChildren(), (std::vector<CqObject*>{label.get(), panel, other}));
        EXPECT_FALSE(rectangle);
        // The panel directly on the page is matched in the same way and loses its rectangle. The
        // one inside the plain object keeps both children, although the saved one was empty.
        EXPECT_EQ(panel->getChildrenCount(), 1u);
        EXPECT_EQ(innerPanel->getChildrenCount(), 2u) << "is no page's";
    }
}

TEST_F(DiagramTest, bringsBackWhatStandsInLayoutsAndScrollViews)
{
    CqDiagram saved;
    auto* const layout = new CqLayout;
    layout->setLayoutType(CqLayoutType::Stacked);
    auto* const scrollView = new CqScrollView;
    scrollView->setContentSize({300, 900});
    scrollView->setAlwaysShowScrollBar(true);
    for (CqObject* const holder : std::initializer_list<CqObject*>{layout, scrollView}) {
        saved.addChild(holder);
        holder->setRect({0, 0, 300, 200});
    }
    for (const char* text : {"a", "b"}) {
        // The labels go into the content view, not into the scroll view itself.
        for (CqObject* const holder :
             std::initializer_list<CqObject*>{layout, scrollView->getContentView()}) {
            auto* const label = new CqLabel;
            label->setText(text);
            holder->addChild(label);
        }
    }
    // Arranges the nodes before saving, so that the text holds their final places.
    saved.layout();
    const std::string text = saved.obtainJsonString();

    auto* const own = new CqScrollView;
    // The saved page has no rectangle, so the comparison of the trees fails if this one is left in
    // the content view.
    own->getContentView()->addChild(new CqRectangle);
    diagram->addChild(own);
    for (int i = 0; i < 2; ++i) { // into other nodes, then into the same ones
        CqJsonObjectFactory factory;
        EXPECT_TRUE(diagram->loadJsonString(text, &factory));
        diagram->layout();
        EXPECT_EQ(CqTreePrinter::print(*diagram), CqTreePrinter::print(saved));
        // Saving again must give the same text, which also covers what the printed tree may not
        // show.
        EXPECT_EQ(diagram->obtainJsonString(), text);
    }

    // Older texts name neither.
    std::string older = std::regex_replace(text, std::regex("\"CqLayout\""), "\"CqObject\"");
    // Each match takes its trailing comma along, so the text remains valid JSON. The diagram
    // already holds a layout and a scroll view from the passes above, and the tree must come out
    // the same without these entries.
    older = std::regex_replace(older, std::regex(R"re("m_(layoutType|alwaysShowScrollBar)":\w+,)re"), "");
    CqJsonObjectFactory factory;
    EXPECT_TRUE(diagram->loadJsonString(older, &factory));
    diagram->layout();
    EXPECT_EQ(CqTreePrinter::print(*diagram), CqTreePrinter::print(saved));
}

TEST_F(DiagramTest, letsTheHostFreeInAnyOrder)
{
    // Sorted to begin with, because next_permutation goes through the orders from there and stops
    // after the last one, 24 in all.
    std::vector<int> order{0, 1, 2, 3};
    do {
        auto page = std::make_unique<CqDiagram>(context.get()); // not added: it stays ours
        auto lying = std::make_unique<CqGlobalEventDiagram>();
        page->registerGlobalEventDiagram(lying.get());
        page->registerGlobalContextMenuEventDiagram();
        page->registerGlobalSmoothScrollingEventDiagram();
        page->registerGlobalControlSpaceEventDiagram();
        context->setActiveDiagram(control.get(), page.get());
        for (const int which : order) {
            if (which == 0)
                context.reset();
            else if (which == 1)
                control.reset();
            else if (which == 2)
                page.reset();
            else
                lying.reset();
            if (page) {
                EXPECT_EQ(page->getContext(), context.get());
                // Four overlays were registered, but this list counts three of them while the
                // test's own one lives, and two afterwards.
                EXPECT_EQ(page->getGlobalEventDiagrams().size(), lying ? 3u : 2u);
                // Has to work with whatever is left, even without a context or a control.
                page->repaint();
            }
            EXPECT_EQ(lying ? lying->getActiveDiagram() : page.get(), page.get());
            // Once the page is gone, the context must answer null for the control instead of the
            // old address.
            EXPECT_EQ(context && control ? context->getActiveDiagram(control.get()) : page.get(), page.get());
        }
        // Both were freed in the loop, and the next order needs them again. The page and its
        // overlay are created at the top.
        context = std::make_unique<CqContext>();
        control = std::make_unique<ShowingControl>();
        context->addControl(control.get());
    } while (std::ranges::next_permutation(order).found);
}

#include "host/CqContext.h"

#include "foundation/CqMessageInputParam.h"
#include "foundation/showValues.h"
#include "host/CqPreviewDiagram.h"
#include "host/DoubledDiagram.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <new>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace
{

/// A control without a window that writes down what it is told and keeps posted
/// actions until the test runs them.
class RecordingControl : public CqControl
{
public:
    using CqControl::notifyDirtyRect;
    void notifyDirtyRect(CqRect rect) override { note("dirty " + show(rect)); }
    void notifyFullScreenDirtyRect() override { note("all dirty"); }
    void notifyDiagramAlignChanged() override { note("align"); }
    void notifyDiagramSizeChanged() override { note("size"); }
    void notifyCursorChange(int cursor) override { note("cursor " + std::to_string(cursor)); }
    void notifyResetScroller() override { note("scroller"); }
    void screenDidResize() override { note("resize"); }
    void notifyRightClickMenu(CqMessageRightClickParam*, CqPoint point) override
    {
        note("menu " + show(point));
    }

    bool setDiagramOrigin(CqPoint origin) override { return change(m_diagramOrigin, origin); }
    bool setZoomRatio(double zoomRatio, bool) override { return change(m_zoomRatio, zoomRatio); }
    bool setZoomRatioWithScalingFactor(double, bool) override { return false; }
    double getMaxZoomRatio() override { return 5; }
    double getMaxZoomRatioWithScalingFactor() override { return 5; }
    double getMinZoomRatio() override { return 0.1; }
    double getMinZoomRatioWithScalingFactor() override { return 0.1; }
    double getZoomRatio() override { return m_zoomRatio; }

    void paintWin32(HWND, HDC) override {}
    void paintWin32(HWND) override {}
    void paint(CqPaintConfig*, CqControlRect) override {}
    void mouseDown(CqEvent) override {}
    void mouseMove(CqEvent) override {}
    void mouseUp(CqEvent) override {}
    void mouseEnter(CqEvent) override {}
    void mouseLeave(CqEvent) override {}
    void mouseWheel(CqEvent) override {}
    void mouseDoubleClick(CqEvent) override {}
    void mouseDragging(CqEvent) override {}
    void mouseDrop(CqEvent) override {}
    void keyDown(CqEvent) override {}
    void keyUp(CqEvent) override {}
    void controlSize(CqEvent) override {}
    void gainedFocus(CqEvent) override {}
    void lostFocus(CqEvent) override {}

    void postAction(std::function<void()> action) override { m_actions.push_back(std::move(action)); }
    void runPostedActions()
    {
        for (const auto& action : std::exchange(m_actions, {}))
            action();
    }

    /// What was told since the last call: "dirty {1,2,3,4}; size; ".
    std::string takeLog() { return std::exchange(m_log, {}); }

    /// Runs with each entry of the log, as a host would that answers.
    std::function<void()> onNote;

private:
    void note(const std::string& entry)
    {
        m_log += entry + "; ";
        if (const auto react = onNote)
            react();
    }

    template<class T>
    static bool change(T& value, T wanted)
    {
        return std::exchange(value, wanted) != wanted;
    }

    std::string m_log;
    std::vector<std::function<void()>> m_actions;
};

/// A context that owns two diagrams, `a` and `b`, and has a control that shows `a`.
class ContextTest : public testing::Test
{
protected:
    ContextTest()
    {
        context->addDiagram(a);
        context->addDiagram(b);
        context->addControl(control.get());
        context->setActiveDiagram(control.get(), a);
        context->registerCallback(this, [](std::uint64_t test, CqMessage message, auto, auto) {
            EXPECT_EQ(message, CqMessage::ActiveDiagramChanged);
            ++reinterpret_cast<ContextTest*>(test)->changes;
        });
        context->registerDiagramRemovedAction([this](CqDiagram*) { ++removals; });
        control->takeLog();
    }

    CqDiagram* shown(const std::unique_ptr<RecordingControl>& which)
    {
        return context->getActiveDiagram(which.get());
    }

    /// Activates use case 3 and shows `a`. Returns the preview.
    CqUseCaseDiagram* showPreview()
    {
        control->setUseCase(3);
        context->setActiveDiagram(control.get(), a);
        return dynamic_cast<CqPreviewDiagram*>(shown(control));
    }

    std::unique_ptr<CqContext> context = std::make_unique<CqContext>();
    std::unique_ptr<RecordingControl> control = std::make_unique<RecordingControl>();
    std::unique_ptr<RecordingControl> other = std::make_unique<RecordingControl>();
    CqDiagram* a = new CqDiagram;
    CqDiagram* b = new CqDiagram;
    int changes = 0;
    int removals = 0;
};

} // namespace

TEST_F(ContextTest, knowsEveryPairOfAControlAndADiagram)
{
    context->addControl(other.get());
    EXPECT_EQ(other->takeLog(), "scroller; resize; ");
    auto* const third = new CqDiagram;
    context->addDiagram(third, 1);
    EXPECT_EQ(context->indexOfDiagram(third), 1);
    for (CqControl* each : {control.get(), other.get()})
        for (CqDiagram* diagram : {a, b, third}) {
            const CqCoordinateMap* const map = context->getCoordinateMap(each, diagram);
            ASSERT_TRUE(map);
            EXPECT_EQ(show(map->diagramOrigin), "0 0");
            EXPECT_EQ(map->zoomRatio, 1.0);
        }
    context->removeControl(other.get());
    EXPECT_FALSE(context->getCoordinateMap(other.get(), a));
    EXPECT_FALSE(other->getContext());
}

TEST_F(ContextTest, takesControlsAndDiagramsFromTheirFormerContext)
{
    CqContext next;
    context->addDiagram(a); // listed twice, and leaves altogether
    next.addDiagram(a);
    EXPECT_EQ(context->numberOfDiagrams(), 1u);
    EXPECT_EQ(shown(control), nullptr);
    EXPECT_EQ(removals, 0);

    next.addControl(control.get());
    EXPECT_TRUE(context->getControls().empty());
    context.reset();
    EXPECT_EQ(control->getContext(), &next);
    EXPECT_EQ(a->getContext(), &next);
}

TEST_F(ContextTest, remembersWhereAControlWasOnEachDiagram)
{
    control->setZoomRatio(2.5, false);
    control->setDiagramOrigin({-30, -40});
    context->setActiveDiagram(control.get(), b);
    EXPECT_EQ(show(control->getDiagramOrigin()), "0 0");
    EXPECT_EQ(control->getZoomRatio(), 1.0);
    EXPECT_EQ(control->takeLog(), "resize; ");
    context->setActiveDiagram(control.get(), 0);
    EXPECT_EQ(show(control->getDiagramOrigin()), "-30 -40");
    EXPECT_EQ(control->getZoomRatio(), 2.5);
    EXPECT_EQ(changes, 2);
    control->setZoomRatio(1.0, false);
    context->setActiveDiagram(control.get(), b);
    EXPECT_EQ(control->takeLog(), "resize; resize; "); // another origin is change enough
}

TEST_F(ContextTest, tellsWhatAControlShows)
{
    int actions = 0;
    context->registerActiveDiagramAction(a, [&](CqControl* which) { actions += which == control.get(); });
    context->setActiveDiagram(control.get(), a); // again: no change, but the action
    EXPECT_EQ(changes, 0);
    EXPECT_EQ(actions, 1);

    context->setActiveDiagram(control.get(), 5); // there is none
    EXPECT_EQ(shown(control), nullptr);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(control->takeLog(), "scroller; all dirty; ");
}

TEST_F(ContextTest, makesAPreviewForUseCaseThree)
{
    CqUseCaseDiagram* const preview = showPreview();
    ASSERT_TRUE(preview);
    EXPECT_EQ(preview->getSourceDiagram(), a);
    EXPECT_TRUE(context->getCoordinateMap(control.get(), preview));

    // While the use case lasts it is reused; who names it means its source.
    context->setActiveDiagram(control.get(), b);
    EXPECT_EQ(shown(control), preview);
    context->setActiveDiagram(control.get(), preview);
    EXPECT_EQ(shown(control), preview);
    EXPECT_EQ(preview->getSourceDiagram(), b);
    EXPECT_EQ(context->numberOfDiagrams(), 3u);

    control->resetUseCases();
    context->setActiveDiagram(control.get(), b);
    EXPECT_EQ(shown(control), b);
    EXPECT_EQ(context->numberOfDiagrams(), 2u);
}

TEST_F(ContextTest, deletesItsPreviewsWithTheirSourceAndTheirControl)
{
    const std::function<void()> ends[] = {
        [this] {
            context->removeDiagram(a);
            delete a;
        },
        [this] { delete a; },
        [this] {
            context->addDiagram(shown(control)); // listed twice
            delete a;
        },
        [this] { context->setActiveDiagram(control.get(), nullptr); },
        [this] { context->removeControl(control.get()); },
        [this] { control.reset(); },
    };
    for (std::size_t i = 0; i < std::size(ends); ++i) {
        SCOPED_TRACE(i);
        control = std::make_unique<RecordingControl>();
        context->addControl(control.get());
        if (context->indexOfDiagram(a) < 0)
            context->addDiagram(a = new CqDiagram);
        removals = 0;
        const CqAlive<CqUseCaseDiagram> preview(showPreview());
        ASSERT_TRUE(preview);
        ends[i]();
        EXPECT_FALSE(preview);
        EXPECT_EQ(removals, i == 0);
        EXPECT_EQ(shown(control), nullptr);
    }

    control = std::make_unique<RecordingControl>();
    context->addControl(control.get());
    const std::unique_ptr<CqUseCaseDiagram> taken(showPreview());
    context->removeDiagram(taken.get()); // now it is the host's
    context->removeDiagram(b);
    delete b;
    EXPECT_EQ(taken->getSourceDiagram(), a);
}

TEST_F(ContextTest, showsUseCaseDiagramsOfTheHostAsTheyAre)
{
    auto* const doubled = new DoubledDiagram(context.get(), a);
    context->registerCreateUseCaseDiagramAction([&](CqDiagram*, std::vector<int> useCases) {
        return useCases == std::vector{7} ? doubled : nullptr;
    });
    std::string told;
    context->registerActiveUseCaseDiagramAction(
        [&](CqDiagram* source, CqUseCaseDiagram* diagram, std::vector<int> useCases) {
            const bool isRight = source == b && diagram == doubled && useCases == std::vector{7};
            told += isRight ? "b doubled; " : "wrong; ";
        });
    context->setActiveDiagram(control.get(), b);
    EXPECT_EQ(shown(control), b); // the action had none
    control->setUseCase(7);
    context->setActiveDiagram(control.get(), b);
    EXPECT_EQ(shown(control), doubled);
    EXPECT_EQ(doubled->getSourceDiagram(), b);
    EXPECT_EQ(told, "b doubled; ");

    // It stays when its source goes, and waits for a new one.
    context->removeDiagram(b);
    delete b;
    EXPECT_EQ(shown(control), nullptr);
    EXPECT_EQ(doubled->getSourceDiagram(), nullptr);
    context->setActiveDiagram(control.get(), doubled);
    EXPECT_EQ(shown(control), doubled);
    control->resetUseCases(); // no reason to stop using it
    context->setActiveDiagram(control.get(), a);
    EXPECT_EQ(doubled->getSourceDiagram(), a);
}

TEST_F(ContextTest, findsWhoeverShowsADiagram)
{
    using Controls = std::vector<CqControl*>;
    context->addControl(other.get());
    other->setUseCase(3);
    context->setActiveDiagram(other.get(), a);
    EXPECT_EQ(context->getControlsWithDiagram(a, 0), Controls{control.get()});
    EXPECT_EQ(context->getControlsWithDiagram(a, 3), (Controls{control.get(), other.get()}));
    EXPECT_EQ(context->getControlsWithDiagramWithAnyUseCases(a), (Controls{control.get(), other.get()}));
    EXPECT_EQ(context->getControlsWithDiagramWithOnlyUseCases(a, {0}), Controls{control.get()});
    EXPECT_EQ(context->getControlsWithDiagramWithOnlyUseCases(a, {3}), Controls{});
    EXPECT_EQ(context->getControlsWithDiagram(nullptr, 0), Controls{});

    control->setScalingFactor(1.5);
    EXPECT_EQ(context->getScalingFactor(), 1.5); // the first one's
    context->notifyDiagramMove(a, control.get(), {-3, -4});
    context->notifyDiagramMove(a, control.get(), {-3, -4});
    EXPECT_EQ(show(control->getDiagramOrigin()), "-6 -8");
}

TEST_F(ContextTest, tellsViewersAtOnceAndUseCaseViewersLater)
{
    const struct
    {
        std::function<void()> tell;
        std::string expected;
    } cases[] = {
        {[this] {
             context->setDirtyRect(a, {1, 2, 3, 4});
             context->notifyDirtyRect(a);
         },
         "dirty 1 2 3 4; "},
        {[this] {
             context->setDirtyRect(a, {1, 2, 0, 4});
             context->notifyDirtyRect(a);
         },
         ""},
        {[this] { context->notifyFullScreenDirtyRect(a); }, "all dirty; "},
        {[this] {
             a->setRect({0, 0, 50, 40});
             a->flushDirtyRect();
         },
         "size; dirty 0 0 50 40; "},
        {[this] { context->repaint(a); }, "all dirty; "},
        {[this] { context->notifyDiagramAlignChanged(a); }, "align; "},
        {[this] { context->notifyDiagramSizeChanged(a); }, "size; "},
        {[this] { context->notifyCursorChange(a, -5); }, "cursor -5; "},
    };
    RecordingControl stranger;
    context->addControl(&stranger);
    context->addControl(other.get());
    context->setActiveDiagram(&stranger, b);
    other->setUseCase(3);
    context->setActiveDiagram(other.get(), a);
    for (const auto& row : cases) {
        for (RecordingControl* each : {control.get(), other.get(), &stranger})
            each->takeLog();
        row.tell();
        EXPECT_EQ(control->takeLog(), row.expected);
        EXPECT_EQ(other->takeLog(), "");
        other->runPostedActions();
        EXPECT_EQ(other->takeLog(), row.expected);
        EXPECT_EQ(stranger.takeLog(), "");
        EXPECT_EQ(show(context->getDirtyRect(a)), "0 0 0 0");
    }

    // What is still posted when its subject dies is dropped.
    context->notifyFullScreenDirtyRect(a);
    delete a;
    other->runPostedActions();
    EXPECT_EQ(other->takeLog(), "");
}

TEST_F(ContextTest, asksOnlyWhereADiagramIsShownDirectly)
{
    showPreview(); // on the older control, which would be the first to ask
    context->addControl(other.get());
    context->setActiveDiagram(other.get(), a);
    std::string log;
    for (RecordingControl* each : {control.get(), other.get()})
        each->registerCallback(&log, [](std::uint64_t log, CqMessage, auto wParam, auto) {
            const auto& request = *reinterpret_cast<CqMessageInputParam*>(wParam);
            *reinterpret_cast<std::string*>(log) += std::string(request.title) + ' ' + request.message + ' '
                + request.labels[0] + ' ' + request.values[0] + ' ' + std::to_string(request.option);
        });
    context->notifyInputValue(a, nullptr, "Limits", "Change", {"Upper"}, {"5"}, 7, nullptr);
    EXPECT_EQ(std::exchange(log, {}), "Limits Change Upper 5 7");
    context->postAction(a, [&] { log += "done"; });
    control->runPostedActions();
    other->runPostedActions();
    EXPECT_EQ(log, "done");
}

TEST_F(ContextTest, holdsDirtyRectanglesBackInBrackets)
{
    context->beginUpdate(control.get());
    context->setDirtyRect(a, {1, 2, 3, 4});
    context->notifyDirtyRect(a);
    context->notifyDirtyRect(control.get());
    context->notifyFullScreenDirtyRect(control.get());
    EXPECT_EQ(control->takeLog(), "");
    EXPECT_EQ(show(context->getDirtyRect(a)), "1 2 3 4");
    context->endUpdate(control.get());
    EXPECT_EQ(control->takeLog(), "size; dirty 1 2 3 4; scroller; all dirty; ");
    context->setDirtyRect(a, {1, 2, 3, 4});
    context->notifyDirtyRect(control.get());
    context->notifyFullScreenDirtyRect(control.get());
    EXPECT_EQ(control->takeLog(), "dirty 1 2 3 4; all dirty; ");

    CqControl* const whole = nullptr;
    context->beginUpdate(whole);
    context->notifyDirtyRect();
    context->notifyFullScreenDirtyRect();
    context->repaint();
    EXPECT_EQ(control->takeLog(), "");
    EXPECT_FALSE(context->isUpdating(control.get()));
    context->endUpdate(whole);
    EXPECT_EQ(control->takeLog(), "dirty 1 2 3 4; ");
    context->setDirtyRect(a, {1, 2, 3, 4});
    context->notifyFullScreenDirtyRect();
    EXPECT_EQ(control->takeLog(), "all dirty; ");
    EXPECT_EQ(show(context->getDirtyRect(a)), "0 0 0 0");

    // An end too much is made up for by the next beginning.
    context->endUpdate(control.get());
    context->beginUpdate(control.get());
    EXPECT_FALSE(context->isUpdating(control.get()));
    context->beginUpdate(control.get());
    EXPECT_TRUE(context->isUpdating(control.get()));
    context->setActiveDiagram(control.get(), nullptr);
    control->takeLog();
    context->endUpdate(control.get());
    EXPECT_EQ(control->takeLog(), "scroller; all dirty; ");
}

// A window whose bracket stays open never paints again.
TEST_F(ContextTest, closesTheBracketsThatADiagramHasOpened)
{
    context->addControl(other.get());
    other->setUseCase(3);
    context->setActiveDiagram(other.get(), a);
    const std::function<void()> ends[] = {
        [this] { context->endUpdate(a); },
        [this] {
            context->setActiveDiagram(control.get(), b);
            context->endUpdate(a);
        },
        [this] { delete a; },
    };
    for (std::size_t i = 0; i < std::size(ends); ++i) {
        SCOPED_TRACE(i);
        context->setActiveDiagram(control.get(), a);
        context->beginUpdate(a);
        EXPECT_TRUE(context->isUpdating(control.get()));
        EXPECT_TRUE(context->isUpdating(a));
        EXPECT_FALSE(context->isUpdating(other.get()));
        other->runPostedActions();
        EXPECT_TRUE(context->isUpdating(other.get()));
        ends[i]();
        other->runPostedActions();
        EXPECT_FALSE(context->isUpdating(control.get()));
        EXPECT_FALSE(context->isUpdating(other.get()));
    }
}

TEST_F(ContextTest, closesBracketsAlsoWhenTheHostThrows)
{
    struct Failing : CqDiagram
    {
        void customLayout() override { throw std::runtime_error("no connection"); }
    };
    auto* const failing = new Failing;
    context->addDiagram(failing);
    context->addControl(other.get());
    for (RecordingControl* each : {control.get(), other.get()})
        context->setActiveDiagram(each, failing);
    context->beginUpdate(failing);
    control->takeLog();
    other->takeLog();
    EXPECT_THROW(context->endUpdate(failing), std::runtime_error);
    for (RecordingControl* each : {control.get(), other.get()}) {
        EXPECT_FALSE(context->isUpdating(each));
        EXPECT_EQ(each->takeLog(), "scroller; all dirty; ") << "what it has not painted since the beginning";
    }

    context->beginUpdate(other.get());
    other.reset(); // no exception may leave a destructor
}

TEST_F(ContextTest, survivesAHostThatDeletesWhileItIsTold)
{
    context->addControl(other.get());
    context->setActiveDiagram(other.get(), a);
    control->onNote = [this] { other.reset(); };
    context->notifyCursorChange(a, 1);
    context->notifyCursorChange(2);
    EXPECT_EQ(control->takeLog(), "cursor 1; cursor 2; ");

    changes = 0;
    control->onNote = [this] { context.reset(); };
    context->setActiveDiagram(control.get(), b);
    EXPECT_EQ(control->getContext(), nullptr);
    EXPECT_EQ(changes, 0);
}

TEST_F(ContextTest, isLeftByWhoeverDies)
{
    // Newcomers at old addresses inherit nothing.
    int actions = 0;
    context->beginUpdate(control.get());
    context->setDirtyRect(b, {1, 2, 3, 4});
    context->registerActiveDiagramAction(b, [&](CqControl*) { ++actions; });
    context->removeControl(control.get());
    context->removeDiagram(b);
    control->~RecordingControl();
    new (control.get()) RecordingControl;
    b->~CqDiagram();
    new (b) CqDiagram;
    context->addControl(control.get());
    context->addDiagram(b);
    context->setActiveDiagram(control.get(), b);
    EXPECT_FALSE(context->isUpdating(control.get()));
    EXPECT_EQ(show(context->getDirtyRect(b)), "0 0 0 0");
    EXPECT_EQ(actions, 0);

    showPreview();
    control.reset();
    EXPECT_TRUE(context->getControls().empty());
    delete b;
    EXPECT_EQ(context->numberOfDiagrams(), 1u);
    const CqDiagram unlisted(context.get());
    context.reset(); // with `a`
}

TEST_F(ContextTest, readsItsDiagramsAndLeavesPreviewsAlone)
{
    context->addControl(other.get());
    context->setActiveDiagram(other.get(), b);
    CqUseCaseDiagram* const preview = showPreview();
    const std::string both = context->obtainJsonString();

    CqContext copy;
    RecordingControl viewer;
    copy.addControl(&viewer);
    CqJsonObjectFactory factory;
    EXPECT_TRUE(copy.loadJsonString(both, &factory));
    ASSERT_EQ(copy.numberOfDiagrams(), 2u);
    EXPECT_EQ(copy.diagramAtIndex(0)->getContext(), &copy);
    EXPECT_TRUE(copy.getCoordinateMap(&viewer, copy.diagramAtIndex(1)));

    context->removeDiagram(b);
    const std::string onlyA = context->obtainJsonString();
    context->addDiagram(b);
    context->setActiveDiagram(other.get(), b);
    other->takeLog();
    removals = 0;
    const CqAlive<CqDiagram> gone(b);
    CqJsonObjectFactory second;
    EXPECT_TRUE(context->loadJsonString(onlyA, &second));
    EXPECT_FALSE(gone);
    EXPECT_EQ(*context->getDiagrams(), (std::vector<CqDiagram*>{a, preview}));
    EXPECT_EQ(shown(control), preview);
    EXPECT_EQ(shown(other), nullptr);
    EXPECT_EQ(other->takeLog(), "scroller; resize; all dirty; ");
    EXPECT_EQ(removals, 0);
}

TEST_F(ContextTest, mayBeDeletedByANodeThatItReads)
{
    struct Deleter : CqObject
    {
        explicit Deleter(std::unique_ptr<CqContext>& which) : context(which) { m_highlightable = true; }
        void highlightChanged() override { context.reset(); }
        std::unique_ptr<CqContext>& context;
    };
    a->addChild(new Deleter(context));
    CqJsonObjectFactory factory;
    EXPECT_FALSE(context->loadJsonString(context->obtainJsonString(), &factory));
    EXPECT_FALSE(context);
}

// Else both contexts would own it, and each delete it.
TEST_F(ContextTest, leavesPagesWhereTheHostPutsThemWhileItReads)
{
    struct Mover : CqObject
    {
        explicit Mover(std::function<void(CqObject*)> act) : act(std::move(act)) { m_highlightable = true; }
        void highlightChanged() override { act(this); }
        std::function<void(CqObject*)> act;
    };
    struct Factory : CqJsonObjectFactory
    {
        CqJsonObject* customCreate(const std::string& typeId) override
        {
            return typeId == "Mover" ? new Mover(act) : CqJsonObjectFactory::customCreate(typeId);
        }
        std::function<void(CqObject*)> act;
    };
    struct Named : CqObject
    {
        Named() { m_highlightable = true; }
        std::string customSerializeTypeID() override { return "Mover"; }
    };
    a->addChild(new Named);
    const std::string text = context->obtainJsonString();

    CqContext other;
    CqDiagram* moved = nullptr;
    const std::function<void(CqObject*)> cases[] = {
        [&](CqObject* node) {
            moved = dynamic_cast<CqDiagram*>(node->getParent());
            other.addDiagram(moved);
        },
        [](CqObject* node) { delete node->getParent(); },
    };
    for (const auto& act : cases) {
        CqContext reader;
        Factory factory;
        factory.act = act;
        reader.loadJsonString(text, &factory);
        EXPECT_EQ(reader.numberOfDiagrams(), 1u);
    }
    EXPECT_EQ(*other.getDiagrams(), std::vector{moved});
    EXPECT_EQ(moved->getContext(), &other);
}

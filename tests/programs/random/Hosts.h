/*
 * Plays the host's part towards the library with a window, a printer, a use-case diagram, a node
 * and a factory for such nodes. The library's calls arrive in overrides and registered functions,
 * which answer them and then call World::interrupt(), where other actions can take place in the
 * middle of the library's work. An interrupt may delete the very object that is being called, so
 * results are settled before it, and code that goes on after it uses locals or asks a CqAlive
 * first. Input requests that reach a window are stored in the World and answered by a later
 * action.
 */
#pragma once

#include "World.h"

#include "foundation/CqMessageInputParam.h"
#include "foundation/CqPrintConfig.h"
#include "foundation/CqRestored.h"
#include "host/CqHostWindow.h"
#include "host/CqInputDelegate.h"
#include "host/CqUseCaseDiagram.h"
#include "host/CqView.h"
#include "output/CqPrinter.h"
#include "render/CqScopedPainter.h"
#include "scene/CqChartSelectableObject.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqHintDelegate.h"
#include "widgets/CqMenuItemClickDelegate.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqVirtualScrollView.h"
#include "widgets/CqVirtualScrollViewDelegate.h"

// The host's side of the library. Whatever is called here may change and delete
// anything, itself included.

/// A view with its window.
class Window : public CqView, public CqHostWindow
{
public:
    // CqView comes first in the list of bases, so it is already built when CqHostWindow receives
    // it.
    Window()
        : CqHostWindow(this, dice().between(1, 400), dice().between(1, 300),
                       {dice().below(600), dice().below(400)})
    {
    }

    using CqHostWindow::listen;

    void paint(CqPaintConfig* config, CqControlRect rect) override
    {
        // Has to live until the base class has finished, so that it covers everything called back
        // from within the painting.
        const CqRestored busy(World::get().isBusy, false);
        CqView::paint(config, rect);
    }

    // Read once, after the bases are built. It does not follow what happens to the window later.
    const HWND handle = getHandle();

protected:
    bool answer(CqMessage message, std::uint64_t wParam, std::uint64_t lParam) override
    {
        World& world = World::get();
        // The base class answers first; only a message it leaves open can become an input request.
        if (CqHostWindow::answer(message, wParam, lParam)) {
            world.interrupt("asked by a view", 30);
            return true;
        }
        if (message == CqMessage::InputValue) {
            const auto& param = *reinterpret_cast<CqMessageInputParam*>(wParam);
            // Copies what a later answer needs, as the parameter belongs to the sender. It is
            // stored before the interrupt, which may already pick it up.
            world.inputRequests.push_back({this, param.delegate, param.userData});
        }
        world.interrupt("told by a view", 10);
        return false;
    }

private:
    static Dice& dice() { return World::get().dice; }
};

/// A printer whose host prints a job while it is told of it.
class Device : public CqPrinter
{
public:
    // The printer passes itself as the value that the static answer() gets back as self.
    Device() : CqPrinter(CqPaintDestination::Printer) { registerCallback(this, answer); }

    void paint(CqPaintConfig* config, CqControlRect rect) override
    {
        const CqRestored busy(World::get().isBusy, false);
        CqPrinter::paint(config, rect);
    }

private:
    static void answer(std::uint64_t self, CqMessage message, std::uint64_t wParam, std::uint64_t lParam)
    {
        // The two messages carry their data in different arguments: the settings come in wParam,
        // the diagram to print in lParam. Mixing them up would reinterpret the wrong number as a
        // pointer.
        if (message == CqMessage::PrintSettings)
            reinterpret_cast<Device*>(self)->describePage(*reinterpret_cast<CqPrintConfig_WIN*>(wParam));
        else if (message == CqMessage::PrintReady)
            reinterpret_cast<Device*>(self)->printPages(
                reinterpret_cast<CqPrintReadyParam*>(lParam)->diagram);
        else
            World::get().interrupt("told by a printer", 10);
    }

    void describePage(CqPrintConfig_WIN& settings) const
    {
        World& world = World::get();
        settings.dpi = 150;
        // Null unless printPages() is in the middle of a page.
        settings.hdc = m_paper;
        settings.printableWidth = world.dice.length();
        settings.printableHeight = world.dice.length();
        // One draw serves both margins, and it may be infinite or not a number. The other two
        // margins keep what they had.
        settings.horizontalMargins[0] = settings.verticalMargins[1] = world.dice.ratio();
        settings.page = m_page;
        world.interrupt("asked by a printer", 20);
    }

    void printPages(CqDiagram* diagram)
    {
        // Printing a page may delete this printer or the diagram, so the loop asks for both before
        // each round. It ends after four pages even if printNext() keeps reporting more.
        const CqAlive<CqControl> self(this);
        const CqAlive<CqDiagram> printed(diagram);
        bool hasMore = true;
        for (int page = 1; self && printed && hasMore && page < 5; ++page) {
            // The local copy is what gets deleted below, because m_paper cannot be read once the
            // printer is gone. Both members are set before printNext(), so that describePage()
            // finds them if it is asked for settings during the page.
            const HDC paper = CqDesktop::createPage(300, 400);
            m_paper = paper;
            m_page = page;
            printNext(diagram, hasMore);
            if (self)
                m_paper = nullptr;
            DeleteDC(paper);
        }
    }

    HDC m_paper = nullptr;
    int m_page = 0;
};

/// Answers what the library asks without a control.
inline void answerByName(const char* name, std::uint64_t first, std::uint64_t)
{
    World& world = World::get();
    // Only for this name is the first number taken as a context, so the cast must stay behind the
    // comparison. At most one Device is around at a time when this makes one.
    if (std::string(name) == "cqCreatePrinterControl" && !world.any<Device>())
        reinterpret_cast<CqContext*>(first)->addControl(world.keep(new Device));
    world.interrupt("asked by name", 50);
}

/// A use-case diagram of the host's own, which lets events through.
class Magnifier : public CqUseCaseDiagram
{
public:
    using CqUseCaseDiagram::CqUseCaseDiagram;
    double getUseCaseZoomRatio(CqControl*) override { return 1.5; }
    CqPoint getUseCaseOrigin(CqControl*) override { return {-10, 5}; }
};

/// A node of a host that uses every moment it gets.
class Imp : public CqChartSelectableObject,
            public CqHintDelegate,
            public CqInputDelegate,
            public CqMenuItemClickDelegate,
            public CqVirtualScrollViewDelegate
{
    using Base = CqChartSelectableObject;

public:
    Imp() : CqHintDelegate(this)
    {
        Dice& dice = World::get().dice;
        m_highlightable = dice.oneIn(2); // the setters would call the hooks
        m_selectable = dice.oneIn(2);
        setHighlightColor(dice.color());
        // Draws are independent, so a type can come up twice and an Imp may have fewer than four
        // different ones.
        for (int i = 0; i < 4; ++i) {
            registerEventHandler(dice.upTo(CqEventType::ExternalDrop),
                                 [] { World::get().interrupt("in a handler", 5); });
            // The limits are plain numbers and do not follow the enumeration when it changes.
            const auto type = static_cast<CqEventResponderType>(dice.between(1, 17));
            registerEventResponder(type, [](CqEvent) {
                // Drawn before the interrupt, which uses the same dice. Four times in five it is
                // true.
                const bool isOpen = !World::get().dice.oneIn(5);
                World::get().interrupt("in a responder", 5);
                return isOpen;
            });
        }
    }

    // Must be the same text that ImpFactory compares with, or a stored Imp would not come back as
    // one.
    std::string customSerializeTypeID() override { return "Imp"; }

    void customLayout() override { World::get().interrupt("in a layout", 50); }
    void highlightChanged() override
    {
        // The base class goes first, since the node may no longer exist after the interrupt.
        Base::highlightChanged();
        World::get().interrupt("in a highlight", 50);
    }
    void selectionChanged() override
    {
        Base::selectionChanged();
        World::get().interrupt("in a selection", 50);
    }
    void paint(CqPaintConfig* config, CqRect dirty) override
    {
        const CqRestored busy(World::get().isBusy, false);
        Base::paint(config, dirty);
        {
            // The inner block destroys the painter before the interrupt. Saving and restoring the
            // state keeps the scribbled colours, clips and rotations from leaking into what is
            // painted next.
            CqScopedPainter painter(config, this);
            painter->saveState();
            // Counts down so that the number, 0 to 4, is drawn once; a draw in the condition would
            // be repeated each round.
            for (int i = World::get().dice.below(5); i > 0; --i)
                scribble(*painter, World::get().dice);
            painter->restoreState();
        }
        World::get().interrupt("in a paint", 100);
    }

    void receivedInputValue(std::vector<std::string>, void*) override
    {
        World::get().interrupt("with an input", 2);
    }
    void menuItemClick(CqPoint) override { World::get().interrupt("in a menu's click", 2); }

    bool shouldClipInScrollArea(CqVirtualScrollView*, CqObject*) override
    {
        // Drawn anew on each call, so the answer for the same object can change from one question
        // to the next.
        return World::get().dice.oneIn(2);
    }
    bool virtualScrollViewShouldTriggerScroll(CqVirtualScrollView*, bool) override
    {
        World::get().interrupt("asked by a scroll view", 10);
        return true;
    }
    void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, std::int64_t x, std::int64_t y,
                                               CqEvent) override
    {
        for (CqObject* child : view->getContentView()->getChildren())
            child->setRect({static_cast<int>(x % 50), static_cast<int>(y % 50), 100, 50});
        World::get().interrupt("told by a scroll view", 10);
    }
    bool shouldLinkScrolling(CqVirtualScrollView*) override { return World::get().dice.oneIn(3); }
    void linkedScrollingRequested(CqVirtualScrollView*, double ratio, CqEvent, bool isVertical) override
    {
        // Null when there is no node or it is of another kind.
        if (auto* const other = dynamic_cast<CqVirtualScrollView*>(World::get().anyNode()))
            other->linkedScroll(ratio, isVertical);
        World::get().interrupt("asked to scroll along", 5);
    }

// The base class's answer is an argument of filter(), so it is complete before the interrupt in
// there begins. The hooks below work the same way.
#define CQ_FILTER(name)                   \
    bool name(CqEvent event) override     \
    {                                     \
        return filter(Base::name(event)); \
    }
    CQ_FILTER(shouldForwardEventToNeighbors)
    CQ_FILTER(shouldTriggerMouseDown)
    CQ_FILTER(shouldTriggerMouseMove)
    CQ_FILTER(shouldTriggerMouseUp)
    CQ_FILTER(shouldTriggerMouseEnter)
    CQ_FILTER(shouldTriggerMouseLeave)
    CQ_FILTER(shouldTriggerMouseWheel)
    CQ_FILTER(shouldTriggerMouseDragging)
    CQ_FILTER(shouldTriggerMouseDrop)
    CQ_FILTER(shouldTriggerKeyDown)
#undef CQ_FILTER

#define CQ_HOOK(name)                              \
    bool name(CqEvent event, bool& route) override \
    {                                              \
        return hook(Base::name(event, route));     \
    }
    CQ_HOOK(customMouseDown)
    CQ_HOOK(customMouseMove)
    CQ_HOOK(customMouseUp)
    CQ_HOOK(customMouseEnter)
    CQ_HOOK(customMouseLeave)
    CQ_HOOK(customMouseWheel)
    CQ_HOOK(customMouseDoubleClick)
    CQ_HOOK(customMouseDragging)
    CQ_HOOK(customMouseDrop)
    CQ_HOOK(customMouseDragOver)
    CQ_HOOK(customKeyDown)
#undef CQ_HOOK

private:
    static void scribble(CqPainter& painter, Dice& dice)
    {
        const CqRect rect = dice.rect();
        // Ten cases are numbered, so the default takes both 10 and 11 and filling is twice as
        // likely as any other scribble.
        switch (dice.below(12)) {
        case 0:
            return painter.setColor(dice.color());
        case 1:
            return painter.setLineWidth(dice.ratio());
        case 2:
            return painter.setLineDash({dice.ratio(), dice.ratio()}, dice.ratio());
        case 3:
            return painter.addCircleArcPath(rect.x, rect.y, rect.width, dice.length(), dice.length());
        case 4:
            return painter.addLinePath(rect.x, rect.y, rect.width, rect.height);
        case 5:
            return painter.rotate(dice.length());
        case 6:
            return painter.scale(dice.ratio(), dice.ratio());
        case 7:
            return painter.drawText("scribble", rect, CqTextProperty());
        case 8:
            return painter.stroke();
        case 9:
            painter.addRectanglePath(rect);
            return painter.clip();
        default:
            painter.addRectanglePath(rect);
            return painter.fill();
        }
    }
    // Static like hook(), so neither can reach into a node that the interrupt has deleted.
    static bool filter(bool result)
    {
        World::get().interrupt("in a filter", 200);
        return result;
    }
    static bool hook(bool result)
    {
        World::get().interrupt("in a hook", 50);
        return result;
    }
};

/// Texts can create imps, too.
class ImpFactory : public CqJsonObjectFactory
{
protected:
    CqJsonObject* customCreate(const std::string& typeId) override
    {
        // Unlike windows and diagrams, an Imp made here is not passed to World::keep().
        return typeId == "Imp" ? new Imp : CqJsonObjectFactory::customCreate(typeId);
    }
};

/*
 * Remembers the last pointer move with its window and page, and replays it to the page when a
 * layout may have changed what lies under the pointer. Events come in through `note` and
 * `noteEnd`; changed nodes ask with `requireLook`, and `look` answers once after the layout. The
 * tooltip's state runs beside this and decides whether a shown one is still right. When nodes,
 * pages or windows go away, the pointer leaves them either with an event that the host may hear
 * of, or silently.
 */
#include "host/CqRestingPointer.h"

#include "chart/CqChart.h"
#include "host/CqControl.h"
#include "host/CqDiagram.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "widgets/CqGlobalHint.h"

using Type = CqEventResponderType;

CqRestingPointer cqRestingPointer;

namespace
{

constexpr CqPoint farAway(-1'000'000, -1'000'000); // beside every node

// Starts with the node itself; null when no chart is around it.
CqObject* chartAround(CqObject* node)
{
    while (node && !CqRestingPointer::isChart(*node))
        node = node->getParent();
    return node;
}

} // namespace

CqRestingPointer::Quiet::Quiet() : CqRestored(cqRestingPointer.m_isQuiet, true) {}

void CqRestingPointer::note(Type type, CqDiagram& page, const CqEvent& event, bool isForwarded)
{
    switch (type) {
    case Type::MouseMove:
    case Type::MouseEnter:
        m_window = event.control;
        m_page = &page; // also when an overlay keeps the move: its objects show what they did
        m_lastMove = event;
        m_isWatching = isForwarded;
        // The layout still to come brings new data, so a tooltip shown by this move must be open
        // to doubt at once: see `hintShown`.
        m_awaitedLayout = isForwarded && page.needsLayout();
        m_mustLook = false; // the move itself finds what lies there
        return;
    case Type::MouseLeave:
        // An overlay that keeps the leave, or a leave from another window, doesn't take the page
        // away, but looking stops all the same.
        if (isForwarded && m_window.get() == event.control)
            m_page = nullptr;
        return stopLooking();
    case Type::MouseWheel:
    case Type::KeyDown:
    case Type::KeyUp:
    case Type::ControlSize:
    case Type::ExternalDragging:
    case Type::ExternalDrop:
        // These don't move the pointer to other objects by themselves, so watching goes on.
        return;
    case Type::MouseDown:
    case Type::MouseUp:
    case Type::MouseDoubleClick:
    case Type::MouseDragging:
    case Type::MouseDrop:
    case Type::MouseDragEnter:
    case Type::MouseDragOver:
    case Type::MouseDragLeave:
        return stopLooking();
    }
}

void CqRestingPointer::noteEnd(Type type, CqDiagram& page)
{
    m_awaitedLayout = false;
    const bool isHover = type == Type::MouseMove || type == Type::MouseEnter || type == Type::MouseLeave;
    // `m_seenPage` stays set until the page itself has passed on a real hover event, which then
    // replaces what the look has shown.
    if (!isHover || m_seenPage.get() != &page) // overlays get the event before their page
        return;
    m_seenPage = nullptr;
    page.endLook();
}

void CqRestingPointer::hintShown()
{
    // As `New`, the tooltip survives the changes that its own event causes; `look` makes it `True`
    // after their layout. From then on a change outdates it.
    m_hintState = m_isLooking || m_awaitedLayout ? HintState::True : HintState::New;
    noteHint();
}

void CqRestingPointer::noteHint()
{
    m_hasHint = cqGlobalHint.getLastShowingControl() != nullptr;
    m_hintedChart = m_hasHint ? chartAround(cqGlobalHint.getOwner().get()) : nullptr;
}

void CqRestingPointer::hintHidden()
{
    if (m_hasHint || cqGlobalHint.getLastShowingControl())
        stopLooking();
}

void CqRestingPointer::stopLooking()
{
    m_isWatching = false;
    m_hasHint = false;
}

void CqRestingPointer::forgetHint(const CqControl* window)
{
    m_hasHint &= m_window.get() != window;
}

// Looking.

bool CqRestingPointer::isChart(CqObject& node)
{
    return dynamic_cast<CqChart*>(&node) != nullptr;
}

void CqRestingPointer::requireLook(CqObject& node)
{
    // The look itself changes nodes. Without this, it would ask for the next one, over and over.
    if (m_isLooking)
        return;
    const bool hasHint = cqGlobalHint.isShownWithin(&node);
    if (hasHint && m_hintState == HintState::True)
        m_hintState = HintState::Outdated;
    // Adds to earlier requests, which a node away from the pointer must not cancel.
    m_mustLook |= hasHint || node.isPointedAt();
}

void CqRestingPointer::look(CqDiagram& page)
{
    if (m_page.get() != &page)
        return;
    // Comes before the early return: the layout has taken place, whether or not anybody needs a
    // look.
    if (m_hintState == HintState::New)
        m_hintState = HintState::True;
    // Taken back even if the look is refused below, so a refused request isn't made up for later.
    if (!std::exchange(m_mustLook, false))
        return;
    CqControl* const window = m_window.get();
    if (!m_isWatching || !window || window->getHasContextMenu()
        || CqGlobalContextMenuEventDiagram::isShowingAbove(&page, window)) {
        if (m_hintState == HintState::Outdated && cqGlobalHint.isShownWithin(&page))
            cqGlobalHint.withdraw(true); // nobody looks whether it is still right
        return;
    }
    const CqRestored looking(m_isLooking, true);
    m_seenPage = &page;
    // Meeting the pointer may delete the page, so it is laid out again only if it is still there.
    const CqAlive<CqDiagram> seen(&page);
    CqEvent move = m_lastMove;
    move.control = window;
    page.meetPointer(move);
    forgetLostHint();
    if (seen)
        page.layout(); // what has come up
    noteHint();
}

/// One whose owner has gone, or has changed and not shown it again: nobody is left to hide it.
void CqRestingPointer::forgetLostHint()
{
    // What shows it needn't lie under the pointer itself: slanted names reach beyond their nodes.
    if (!cqGlobalHint.isHosts() && (m_hintState == HintState::Outdated || !cqGlobalHint.getOwner()))
        cqGlobalHint.withdraw(true);
}

bool CqRestingPointer::mayShowHint(CqObject* owner, const CqControl* window) const
{
    if (CqGlobalContextMenuEventDiagram::isShowingAbove(owner, window)) // the menu's own stand on the overlay
        return false;
    // While quiet, a tooltip comes up only in the chart that had one. The test for null keeps an
    // owner outside of charts from matching a missing chart.
    return !m_isQuiet || (m_hasHint && m_hintedChart && m_hintedChart.get() == chartAround(owner));
}

// Leaving.

CqEvent CqRestingPointer::makeQuietLeave()
{
    CqEvent event;
    event.type = CqEventType::MouseMove;
    event.setMousePoint(farAway);
    return event;
}

void CqRestingPointer::postAction(std::function<void()> action)
{
    m_actions.push_back(std::move(action));
}

void CqRestingPointer::runActions()
{
    if (m_isQuiet || m_actions.empty())
        return;
    // The list is emptied before it runs, so an action may post another. That one waits for the
    // next call.
    for (const std::function<void()>& action : std::exchange(m_actions, {}))
        action();
}

CqEvent CqRestingPointer::makeLeave() const
{
    CqEvent event = m_lastMove;
    event.control = m_window.get();
    event.type = CqEventType::MouseMove;
    event.setMousePoint(farAway);
    return event;
}

void CqRestingPointer::leave(CqObject& node)
{
    // Only a node within the page under the pointer gets the event; others just drop their marks.
    if (m_window && m_page && node.hasParent(m_page.get()))
        node.mouseLeave(makeLeave());
    else
        node.forgetPointer();
}

void CqRestingPointer::leavePage(const CqControl* window, const CqDiagram* next)
{
    if (!m_page || m_page.get() == next || m_window.get() != window)
        return;
    stopLooking();
    const CqEvent event = makeLeave();
    // The page is forgotten before it hears of the leave, so whatever that calls finds no page
    // here and can't leave it twice.
    std::exchange(m_page, {})->mouseLeave(event);
}

CqDiagram* CqRestingPointer::forgetWindow(const CqControl* window)
{
    if (m_window.get() != window)
        return nullptr;
    // Read first, as `forgetPage` clears it.
    CqDiagram* const page = m_page.get();
    forgetPage(page);
    m_window = nullptr;
    return page;
}

void CqRestingPointer::forgetPage(CqDiagram* page)
{
    if (!page || m_page.get() != page)
        return;
    stopLooking();
    m_page = nullptr;
    page->m_mouseOvering = page->m_isPointedAt = true; // nobody has entered it: it is a root
    page->forgetPointer();
}

#include "host/CqDiagram.h"

#include "foundation/CqFinally.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRestored.h"
#include "foundation/CqTime.h"
#include "host/CqContext.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "host/CqGlobalSmoothScrollingEventDiagram.h"
#include "host/CqModes.h"
#include "host/CqRestingPointer.h"
#include "scene/CqChildWalk.h"
#include "scene/CqObjectExtras.h"
#include "scene/CqRetirement.h"
#include "serialization/CqFields.h"
#include "widgets/CqGlobalHint.h"

#include <algorithm>
#include <utility>

using Type = CqEventResponderType;

namespace
{

constexpr int updateInterval = 16; // milliseconds between forced window updates

/// An overlay that answers one of these shows what is under the pointer itself.
constexpr Type hoverTypes[] = {Type::MouseEnter,     Type::MouseLeave,    Type::MouseDragging,
                               Type::MouseDragEnter, Type::MouseDragOver, Type::MouseDragLeave};

bool isTimeToUpdate(long long lastTime, int interval)
{
    // Unsigned: after a full hour the clock starts again, and it is time.
    return lastTime == 0
        || static_cast<unsigned long long>(cqGetCurrentTime() - lastTime) >= static_cast<unsigned>(interval);
}

/// Without what no window shows. Any two of the rest fit into one rectangle: what marks a datum far beyond its chart
/// would make that wrap around, and with it all other marks would be lost. The page itself may be smaller than what
/// its overlays show.
CqRect cutToReach(CqRect rect)
{
    constexpr long long reach = 1 << 30;
    const auto cut = [](long long position) {
        return static_cast<int>(std::clamp(position, -reach, reach - 1));
    };
    const int left = cut(rect.x);
    const int top = cut(rect.y);
    return {left, top, cut(static_cast<long long>(rect.x) + rect.width) - left,
            cut(static_cast<long long>(rect.y) + rect.height) - top};
}

bool fillsWindow(CqDiagram& page)
{
    CqContext* const context = page.getContext();
    return page.getAlign() == CqAlign::Client && context
        && !context->getControlsWithDiagramWithAnyUseCases(&page).empty();
}

} // namespace

CqDiagram::CqDiagram() : CqDiagram(nullptr) {}

CqDiagram::CqDiagram(CqContext* context) : m_context(context)
{
    m_autoResize = true;
}

CqDiagram::~CqDiagram()
{
    // First, so that nothing below reaches a window.
    for (CqGlobalEventDiagram* overlay : std::exchange(m_globalEventDiagrams, {}))
        overlay->setActiveDiagram(nullptr);
    if (m_controlSpace)
        m_controlSpace->setActiveDiagram(nullptr);
    if (m_contextMenu)
        m_contextMenu->hide(); // the menu is somebody else's
    // One of them may be why the diagram goes, and still handle its click.
    for (CqObject* overlay :
         std::initializer_list<CqObject*>{m_smoothScrolling, m_contextMenu, m_controlSpace})
        CqRetirement::retire(overlay);
    if (CqContext* const context = m_context.get())
        context->forgetDiagram(this);
}

void CqDiagram::setContext(CqContext* context)
{
    m_context = context;
}

// Text.

const CqFields<CqDiagram>& CqDiagram::fields()
{
    static const CqFields<CqDiagram> rows{{"m_outerBackgroundColor", &CqDiagram::m_outerBackgroundColor}};
    return rows;
}

void CqDiagram::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqDiagram::customSerializeTypeID()
{
    return "CqDiagram";
}

bool CqDiagram::customDeserialize()
{
    const CqRect inWindow = fillsWindow(*this) ? m_rect : CqRect();
    const bool isComplete = CqObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    // The window may have another size than when the text was written.
    if (!cqIsEmptyRect(inWindow) && fillsWindow(*this))
        setRect({m_rect.x, m_rect.y, inWindow.width, inWindow.height});
    return fields().deserialize(*this, *this) && isComplete;
}

// Size and layout.

CqRect CqDiagram::getRect()
{
    if (m_rect.width > 0 && m_rect.height > 0)
        return m_rect;
    CqRect smallest = m_rect;
    if (m_minimumSize.width >= 0)
        smallest.width = m_minimumSize.width;
    if (m_minimumSize.height >= 0)
        smallest.height = m_minimumSize.height;
    CqDiagram::setRect(smallest); // not a derived one, which may ask for the rectangle
    return m_rect;
}

void CqDiagram::setRect(CqRect rect)
{
    if (m_minimumSize.width >= 0)
        rect.width = std::max(rect.width, m_minimumSize.width);
    if (m_minimumSize.height >= 0)
        rect.height = std::max(rect.height, m_minimumSize.height);
    CqObject::setRect(rect);
}

void CqDiagram::setAlign(CqAlign align)
{
    const CqAlign former = m_align;
    CqObject::setAlign(align);
    if (CqContext* const context = getContext(); context && m_align != former)
        context->notifyDiagramAlignChanged(this);
}

void CqDiagram::layout()
{
    const CqAlive<CqDiagram> self(this);
    const bool isDue = getVisible() && requireLayout();
    m_isLayoutPutOff = false;
    CqObject::layout();
    if (self && !m_isLayoutPutOff)
        cqRestingPointer.look(*this); // before any window paints
    cqGlobalHint.flush();
    cqRestingPointer.runActions();
    // Often for one window that resizes, or for a printer. The others must hear of it now, or they stay scrolled
    // to where nothing is any more: the next flush finds nothing to lay out.
    if (CqContext* const context = self && isDue && !requireLayout() ? getContext() : nullptr)
        context->notifyDiagramSizeChanged(this);
}

bool CqDiagram::s_isLayoutLimited = true;

void CqDiagram::layoutAtOnce()
{
    const CqRestored unlimited(s_isLayoutLimited, false);
    layout();
}

void CqDiagram::customLayout()
{
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next()) {
        if (child->getAlign() != CqAlign::Client)
            continue;
        const CqRect rect = getRect();
        const CqRect place = child->getRect();
        child->setRect({place.x, place.y, rect.width, rect.height});
    }
}

// Events.

struct CqDiagram::EventKind
{
    enum class Way
    {
        Offered, ///< an overlay may keep it from the diagram's objects
        Broadcast,
    };

    Type type;
    void (CqDiagram::*receive)(CqEvent);
    /// What a plain node does with it.
    void (*route)(CqObject& node, const CqEvent& event);
    Way way;

    static const EventKind& of(Type type);
};

const CqDiagram::EventKind& CqDiagram::EventKind::of(Type type)
{
#define CQ_KIND(name, handler, way)                                                               \
    {                                                                                             \
        Type::name, &CqDiagram::handler,                                                          \
            [](CqObject& node, const CqEvent& event) { node.CqObject::handler(event); }, Way::way \
    }
    // clang-format off
    static constexpr EventKind kinds[] = {
        CQ_KIND(MouseDown,        mouseDown,        Offered),
        CQ_KIND(MouseMove,        mouseMove,        Offered),
        CQ_KIND(MouseUp,          mouseUp,          Offered),
        CQ_KIND(MouseEnter,       mouseEnter,       Offered),
        CQ_KIND(MouseLeave,       mouseLeave,       Offered),
        CQ_KIND(MouseWheel,       mouseWheel,       Offered),
        CQ_KIND(MouseDoubleClick, mouseDoubleClick, Offered),
        CQ_KIND(MouseDragging,    mouseDragging,    Offered),
        CQ_KIND(MouseDrop,        mouseDrop,        Offered),
        CQ_KIND(KeyDown,          keyDown,          Offered),
        CQ_KIND(KeyUp,            keyUp,            Offered),
        CQ_KIND(ControlSize,      controlSize,      Broadcast),
        CQ_KIND(ExternalDragging, externalDragging, Broadcast),
        CQ_KIND(ExternalDrop,     externalDrop,     Broadcast),
    };
    // clang-format on
#undef CQ_KIND
    return *std::ranges::find(kinds, type, &EventKind::type);
}

/// An event that several get, one after the other. The first may close the window that
/// it came from; for the others it comes from none, but its point stays.
class CqDiagram::PassedEvent
{
public:
    explicit PassedEvent(const CqEvent& event)
        : m_event(event), m_control(event.control), m_hadMousePoint(event.hasMousePoint)
    {
        m_event.setMousePoint(event.getMousePoint());
    }
    operator CqEvent() const
    {
        CqEvent event = m_event;
        event.control = m_control.get();
        return event;
    }
    /// As it came: without a point of the page where that follows from the window's.
    CqEvent original() const
    {
        CqEvent event = *this;
        event.hasMousePoint = m_hadMousePoint;
        return event;
    }

private:
    CqEvent m_event;
    CqAlive<CqControl> m_control;
    bool m_hadMousePoint;
};

// clang-format off
void CqDiagram::mouseDown(CqEvent event)        { handleEvent(Type::MouseDown, event); }
void CqDiagram::mouseMove(CqEvent event)        { handleEvent(Type::MouseMove, event); }
void CqDiagram::mouseUp(CqEvent event)          { handleEvent(Type::MouseUp, event); }
void CqDiagram::mouseEnter(CqEvent event)       { handleEvent(Type::MouseEnter, event); }
void CqDiagram::mouseLeave(CqEvent event)       { handleEvent(Type::MouseLeave, event); }
void CqDiagram::mouseWheel(CqEvent event)       { handleEvent(Type::MouseWheel, event); }
void CqDiagram::mouseDoubleClick(CqEvent event) { handleEvent(Type::MouseDoubleClick, event); }
void CqDiagram::mouseDragging(CqEvent event)    { handleEvent(Type::MouseDragging, event); }
void CqDiagram::mouseDrop(CqEvent event)        { handleEvent(Type::MouseDrop, event); }
void CqDiagram::keyDown(CqEvent event)          { handleEvent(Type::KeyDown, event); }
void CqDiagram::keyUp(CqEvent event)            { handleEvent(Type::KeyUp, event); }
void CqDiagram::controlSize(CqEvent event)      { handleEvent(Type::ControlSize, event); }
void CqDiagram::externalDragging(CqEvent event) { handleEvent(Type::ExternalDragging, event); }
void CqDiagram::externalDrop(CqEvent event)     { handleEvent(Type::ExternalDrop, event); }
// clang-format on

void CqDiagram::handleEvent(Type type, const CqEvent& event)
{
    const CqRetirement::Scope scope;
    const CqAlive<CqDiagram> self(this);
    const EventKind& kind = EventKind::of(type);
    const PassedEvent passed(event); // may ask the host where the pointer is
    if (!self)
        return;
    if (kind.way == EventKind::Way::Offered)
        offerEvent(kind, passed);
    else
        broadcastEvent(kind, passed);
}

void CqDiagram::offerEvent(const EventKind& kind, const PassedEvent& event)
{
    const CqAlive<CqDiagram> self(this);
    const bool isForwarded = offerToOverlays(kind, event);
    if (self)
        cqRestingPointer.note(kind.type, *this, event.original(), isForwarded);
    if (self && isForwarded)
        kind.route(*this, event);
    if (self && isForwarded)
        cqRestingPointer.noteEnd(kind.type, *this);
    if (kind.type == Type::MouseMove)
        cqRestingPointer.noteHint();
    if (self)
        afterEvent(event, isForwarded);
    if (self && !m_isFlushedLater)
        flushDirtyRect();
}

/// Whether the diagram's own objects may have the event.
bool CqDiagram::offerToOverlays(const EventKind& kind, const PassedEvent& event)
{
    bool isForwarded = true;
    visitOverlays([&](CqGlobalEventDiagram& overlay) {
        const CqAlive<CqDiagram> visited(&overlay);
        {
            overlay.m_isFlushedLater = true;
            const CqFinally received([&visited, &overlay] {
                if (visited)
                    overlay.m_isFlushedLater = false;
            });
            (overlay.*kind.receive)(event);
        }
        if (!visited) {
            isForwarded = false; // what made it go was meant for it
            return;
        }
        const auto isOpen = [&](Type type) { return overlay.getShouldResponse(type); };
        isForwarded &= isOpen(kind.type) && overlay.getForwardToActiveDiagram();
        overlay.setForwardToActiveDiagram(true);
        if (kind.type == Type::MouseMove && !std::ranges::all_of(hoverTypes, isOpen)) {
            isForwarded = false;
            cqGlobalHint.withdraw(true);
        }
    });
    return isForwarded;
}

void CqDiagram::broadcastEvent(const EventKind& kind, const PassedEvent& event)
{
    const CqAlive<CqDiagram> self(this);
    const auto tell = [&](CqDiagram& diagram) {
        const CqAlive<CqDiagram> told(&diagram);
        diagram.triggerEventHandler(event);
        if (told)
            diagram.triggerEventResponder(kind.type, event);
    };
    kind.route(*this, event);
    visitOverlays([&](CqGlobalEventDiagram& overlay) {
        const CqAlive<CqDiagram> visited(&overlay);
        (overlay.*kind.receive)(event);
        if (!visited)
            return;
        overlay.setForwardToActiveDiagram(true);
        tell(overlay);
    });
    if (self)
        tell(*this);
    if (self)
        afterEvent(event, true);
}

void CqDiagram::afterEvent(CqEvent event, bool forwarded)
{
    const CqAlive<CqDiagram> self(this);
    const PassedEvent passed(event);
    visitOverlays([&](CqGlobalEventDiagram& overlay) {
        const CqAlive<CqDiagram> visited(&overlay);
        overlay.afterEvent(passed, forwarded);
        if (visited)
            overlay.setForwardToActiveDiagram(true);
    });
    if (self)
        customAfterEvent(passed);
    if (self && !forwarded)
        finalizeResponses();
}

/// Calls `visit` with each overlay that is still registered when its turn comes.
template<class Visit>
void CqDiagram::visitOverlays(Visit visit)
{
    if (m_globalEventDiagrams.empty())
        return;
    const CqAlive<CqDiagram> self(this);
    const std::vector<CqAlive<CqGlobalEventDiagram>> overlays(m_globalEventDiagrams.begin(),
                                                              m_globalEventDiagrams.end());
    for (const CqAlive<CqGlobalEventDiagram>& overlay : overlays)
        if (self && overlay && m_globalEventDiagrams.contains(overlay.get()))
            visit(*overlay.get());
}

// Repainting. The context keeps the dirty rectangle.

void CqDiagram::addDirtyRect(CqRect rect)
{
    if (CqContext* const context = getContext())
        context->setDirtyRect(this, cqUnionRect(context->getDirtyRect(this), cutToReach(rect)));
}

void CqDiagram::clearDirtyRect()
{
    if (CqContext* const context = getContext())
        context->clearDirtyRect(this);
}

void CqDiagram::invalidate()
{
    addDirtyRect(getRect());
}

void CqDiagram::invalidateChildren()
{
    addDirtyRect(getRect());
}

void CqDiagram::flushDirtyRect()
{
    if (cqRestingPointer.isQuiet()) // something under way has yet to end
        return;
    if (!getContext() || getContext()->getControlsWithDiagramWithAnyUseCases(this).empty())
        return;
    const CqAlive<CqDiagram> self(this);
    // Also when the host throws at one chart: the others have changed, too.
    const CqFinally updated([&] {
        if (self && !m_isLayoutPutOff)
            updateWindows();
    });
    const bool mayChangeSize = getVisible() && requireLayout();
    layout();
    // Charts with brackets of their own take turns, and would keep the page from being painted for ever.
    if (self && m_isLayoutPutOff && isTimeToUpdate(m_lastRepaintTime, cqLayoutInterval))
        layoutAtOnce();
    if (self)
        layoutOverlays();
    if (self && m_controlSpace)
        m_controlSpace->hideLostHints();
    if (self && mayChangeSize)
        addDirtyRect(getRect());
}

/// Nobody else does: no control shows them by themselves.
void CqDiagram::layoutOverlays()
{
    visitOverlays([](CqGlobalEventDiagram& overlay) {
        const CqAlive<CqDiagram> visited(&overlay);
        const bool isChanged = overlay.requireLayout();
        overlay.layout();
        if (visited && isChanged)
            overlay.addDirtyRect(overlay.getBoundingRectIncludeChildren());
    });
}

void CqDiagram::updateWindows()
{
    if (!getContext() || cqIsEmptyRect(getContext()->getDirtyRect(this)))
        return;
    const CqAlive<CqDiagram> self(this);
    // This also clears the rectangle, unless an update bracket holds it back. Afterwards
    // it would be too late: the host may have made something else dirty.
    getContext()->notifyDirtyRect(this);
    if (!self || !getContext() || !isTimeToUpdate(m_lastRepaintTime, updateInterval))
        return;
    getContext()->repaintDirtyRect(this);
    if (self)
        m_lastRepaintTime = cqGetCurrentTime();
}

// Modes.

void CqDiagram::setDiagramMode(int mode)
{
    resetDiagramModes();
    activateDiagramMode(mode);
}

void CqDiagram::activateDiagramMode(int mode)
{
    cqActivateMode(m_diagramModes, mode);
}

void CqDiagram::deactivateDiagramMode(int mode)
{
    std::erase(m_diagramModes, mode);
}

void CqDiagram::resetDiagramModes()
{
    m_diagramModes.clear();
}

bool CqDiagram::isDefaultDiagramMode() const
{
    return m_diagramModes.empty();
}

bool CqDiagram::containDiagramMode(int mode) const
{
    return cqContainsMode(m_diagramModes, mode);
}

bool CqDiagram::containOnlyDiagramModes(const std::vector<int>& modes) const
{
    return cqContainsModes(m_diagramModes, modes);
}

// Global event diagrams.

void CqDiagram::registerGlobalEventDiagram(CqGlobalEventDiagram* overlay)
{
    if (!overlay)
        return;
    if (overlay->getActiveDiagram() != this)
        overlay->leaveActiveDiagram(); // it can tell only one of its end
    overlay->setContext(getContext());
    overlay->setActiveDiagram(this);
    m_globalEventDiagrams.insert(overlay);
}

void CqDiagram::unregisterGlobalEventDiagram(CqGlobalEventDiagram* overlay)
{
    if (m_globalEventDiagrams.erase(overlay) > 0)
        overlay->setActiveDiagram(nullptr);
}

void CqDiagram::endGlobalEventDiagramActions()
{
    const CqAlive<CqDiagram> self(this);
    cqGlobalHint.hide(true);
    if (self)
        endOverlayActions();
}

void CqDiagram::endOverlayActions()
{
    visitOverlays([](CqGlobalEventDiagram& overlay) { overlay.endActions(); });
}

// The built-in ones retire: their own click may be what takes them away.

void CqDiagram::registerGlobalSmoothScrollingEventDiagram()
{
    if (m_smoothScrolling)
        return;
    m_smoothScrolling = new CqGlobalSmoothScrollingEventDiagram;
    registerGlobalEventDiagram(m_smoothScrolling);
}

void CqDiagram::unregisterGlobalSmoothScrollingEventDiagram()
{
    unregisterGlobalEventDiagram(m_smoothScrolling);
    CqRetirement::retire(std::exchange(m_smoothScrolling, nullptr));
}

void CqDiagram::registerGlobalContextMenuEventDiagram()
{
    if (m_contextMenu)
        return;
    m_contextMenu = new CqGlobalContextMenuEventDiagram;
    registerGlobalEventDiagram(m_contextMenu);
}

void CqDiagram::unregisterGlobalContextMenuEventDiagram()
{
    const CqAlive<CqDiagram> self(this);
    if (m_contextMenu)
        m_contextMenu->hide(); // while the place of its menu can still be marked
    if (!self)
        return;
    unregisterGlobalEventDiagram(m_contextMenu);
    CqRetirement::retire(std::exchange(m_contextMenu, nullptr));
}

void CqDiagram::registerGlobalControlSpaceEventDiagram()
{
    if (m_controlSpace)
        return;
    m_controlSpace = new CqGlobalControlSpaceEventDiagram;
    m_controlSpace->setContext(getContext());
    m_controlSpace->setActiveDiagram(this);
}

void CqDiagram::unregisterGlobalControlSpaceEventDiagram()
{
    CqGlobalControlSpaceEventDiagram* const overlay = std::exchange(m_controlSpace, nullptr);
    if (!overlay)
        return;
    overlay->setActiveDiagram(nullptr);
    overlay->endActions(); // or its hints would stay on the windows
    CqRetirement::retire(overlay);
}

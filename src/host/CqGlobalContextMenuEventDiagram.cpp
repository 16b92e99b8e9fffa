#include "host/CqGlobalContextMenuEventDiagram.h"

#include "foundation/CqGeometry.h"
#include "host/CqControl.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "host/CqKeyCode.h"
#include "host/CqRestingPointer.h"
#include "host/CqSpaceConversions.h"
#include "render/CqPaintConfig.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqMenu.h"

#include <utility>

CqGlobalContextMenuEventDiagram::CqGlobalContextMenuEventDiagram()
{
    registerEventResponder(CqEventResponderType::MouseDown, [this](const CqEvent& event) {
        if (!isShownIn(event.control) || !isPointObjectInRect(event.getMousePoint()))
            close(event);
        return true;
    });
    registerEventResponder(CqEventResponderType::MouseWheel, [this](const CqEvent& event) {
        close(event); // a menu under the pointer has answered before
        return true;
    });
    registerEventResponder(CqEventResponderType::MouseMove, [this](const CqEvent& event) {
        if (!isShownIn(event.control) && !m_window)
            close(event); // its window has gone, and nobody else sees it
        return true;
    });
    registerEventResponder(CqEventResponderType::KeyDown, [this](const CqEvent& event) {
        if (event.keyCode == static_cast<int>(CqKeyCode::Escape))
            close(event);
        return true;
    });
}

CqGlobalContextMenuEventDiagram::~CqGlobalContextMenuEventDiagram()
{
    leaveActiveDiagram();
    hide();           // or the menu would be deleted with the children
    removeChildren(); // one that is just being hidden
}

std::string CqGlobalContextMenuEventDiagram::customSerializeTypeID()
{
    return "CqGlobalContextMenuEventDiagram";
}

// Where it shows. At its place in other windows there is something else.

/// Whoever asks without a window gets the menu, too.
bool CqGlobalContextMenuEventDiagram::isShownIn(const CqControl* control) const
{
    return !control || m_window == CqAlive<CqControl>() || m_window.get() == control;
}

void CqGlobalContextMenuEventDiagram::paint(CqPaintConfig* config, CqRect dirty)
{
    if (isShownIn(config->control))
        CqGlobalEventDiagram::paint(config, dirty);
}

bool CqGlobalContextMenuEventDiagram::customMouseDown(CqEvent event, bool& route)
{
    route = isShownIn(event.control);
    return CqGlobalEventDiagram::customMouseDown(event, route);
}

bool CqGlobalContextMenuEventDiagram::customMouseMove(CqEvent event, bool& route)
{
    route = isShownIn(event.control);
    return CqGlobalEventDiagram::customMouseMove(event, route);
}

bool CqGlobalContextMenuEventDiagram::customMouseWheel(CqEvent event, bool& route)
{
    route = isShownIn(event.control);
    return CqGlobalEventDiagram::customMouseWheel(event, route);
}

// Showing and hiding. The host is asked for sizes and told what to repaint, and may delete anybody in that.

void CqGlobalContextMenuEventDiagram::show(CqPoint point, CqControl* control, CqMenu* menu, bool flip,
                                           Completion completion)
{
    const CqAlive<CqControl> window(control);
    if (const auto place = take(menu, {point.x, point.y, 0, 0}, window, std::move(completion)))
        menu->setShowAt({place->x, place->y}, false, window.get(), flip);
}

void CqGlobalContextMenuEventDiagram::showBelow(CqRect opener, CqControl* control, CqMenu* menu,
                                                Completion completion)
{
    const CqAlive<CqControl> window(control);
    if (const auto place = take(menu, opener, window, std::move(completion)))
        menu->setShowBelow(*place, window.get());
}

/// In place of the former menu, and of the tooltips, which would lie above it. Returns the place in this diagram's own
/// space, or nothing when there is no menu left to show.
std::optional<CqRect> CqGlobalContextMenuEventDiagram::take(CqMenu* menu, CqRect place,
                                                            const CqAlive<CqControl>& window,
                                                            Completion completion)
{
    const CqAlive<CqGlobalContextMenuEventDiagram> self(this);
    const CqAlive<CqMenu> taken(menu);
    hide();
    if (self)
        place = diagramSpaceToGlobalDiagramSpace(place, window.get());
    cqRestingPointer.stopLooking();
    cqGlobalHint.withdraw(true);
    if (CqGlobalControlSpaceEventDiagram* const hints =
            self && getActiveDiagram() ? getActiveDiagram()->getGlobalControlSpaceEventDiagram() : nullptr)
        hints->hideLinkedHints();
    if (!self || !taken)
        return {};
    m_menu = taken;
    m_window = window;
    m_completion = std::move(completion);
    ++m_showCount;
    addChild(menu);
    return place;
}

void CqGlobalContextMenuEventDiagram::hide()
{
    m_completion = nullptr;
    const CqAlive<CqMenu> menu = obtainMenu();
    m_menu = {};
    if (!menu)
        return;
    const CqAlive<CqGlobalContextMenuEventDiagram> self(this);
    menu->hide();
    if (self && menu)
        removeChild(menu.get());
}

/// Null once the host has taken it off the page: it may show elsewhere then.
CqMenu* CqGlobalContextMenuEventDiagram::obtainMenu() const
{
    return m_menu && m_menu->getParent() == this ? m_menu.get() : nullptr;
}

bool CqGlobalContextMenuEventDiagram::isShowing() const
{
    CqMenu* const menu = obtainMenu();
    return menu && menu->getVisible() && !menu->getChildren().empty();
}

bool CqGlobalContextMenuEventDiagram::isShowingAbove(CqObject* node, const CqControl* window)
{
    const CqDiagram* const page = cqDiagramAround(node);
    const auto* const overlay = page ? page->getGlobalContextMenuEventDiagram() : nullptr;
    return overlay && overlay->isShowing() && overlay->isShownIn(window);
}

void CqGlobalContextMenuEventDiagram::endActions()
{
    close({});
}

void CqGlobalContextMenuEventDiagram::endActionsIn(const CqControl* window)
{
    if (!obtainMenu() || !m_window || m_window.get() != window)
        return;
    const CqAlive<CqGlobalContextMenuEventDiagram> self(this);
    endActions();
    if (self)
        flushDirtyRect();
}

void CqGlobalContextMenuEventDiagram::close(const CqEvent& event)
{
    const CqAlive<CqGlobalContextMenuEventDiagram> self(this);
    const int showCount = m_showCount;
    // Taken out first: it may close the menu by itself, or show the next one.
    if (const Completion completion = std::exchange(m_completion, nullptr)) {
        const CqEvent converted = globalDiagramSpaceToDiagramSpace(event);
        if (self)
            completion(converted);
    }
    if (self && m_showCount == showCount)
        hide();
}

bool CqGlobalContextMenuEventDiagram::isPointObjectInRect(CqPoint point)
{
    CqMenu* const menu = obtainMenu();
    return menu
        && cqPointInRect(point, menu->translateRectToParent(menu->getBoundingRectIncludeChildren(), this));
}

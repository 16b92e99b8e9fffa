#include "widgets/CqChartToolbox.h"

#include "chart/CqProviderUse.h"
#include "host/CqControl.h"
#include "host/CqDiagram.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqRestingPointer.h"
#include "host/CqSpaceConversions.h"
#include "render/CqPaintConfig.h"
#include "scene/CqParts.h"
#include "scene/CqRetirement.h"
#include "widgets/CqChartToolboxMenuContext.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqMenu.h"
#include "widgets/CqToolboxItem.h"

namespace
{

/// A provider may have nothing to show after all.
std::vector<CqChartToolboxMenuContextAction*> actionsOf(const CqChartToolboxMenuContext* context)
{
    return context ? context->getActions() : std::vector<CqChartToolboxMenuContextAction*>();
}

} // namespace

CqChartToolbox::CqChartToolbox() : m_menu(new CqMenu)
{
    m_menu->setRootMenu(m_menu);
    m_menu->setDelegate(this);
    m_menu->setVisible(false); // as after each read, or texts to compare would differ
    parts().wired([this] { closeMenu(); });
}

CqChartToolbox::~CqChartToolbox()
{
    closeMenu();
    CqRetirement::retire(m_menu); // the click in it may have brought us here
}

// Text.

void CqChartToolbox::customSerialize()
{
    CqToolbox::customSerialize();
    serializeObject("m_menu", m_menu);
}

std::string CqChartToolbox::customSerializeTypeID()
{
    return "CqChartToolbox";
}

/// The menu keeps its looks only: what stands in it is the provider's to say.
bool CqChartToolbox::customDeserialize()
{
    const bool isComplete = CqToolbox::customDeserialize();
    if (hasDiedInRead() || !deserializeExistingObject("m_menu", m_menu) || hasDiedInRead())
        return false;
    closeMenu();
    buildMenu(m_menuItem.get());
    return isComplete;
}

void CqChartToolbox::paint(CqPaintConfig* config, CqRect dirty)
{
    if (config->isForWindow())
        CqToolbox::paint(config, dirty);
}

// What the provider says.

void CqChartToolbox::prepare()
{
    m_menuItem = {};
    const CqProviderUse provider(m_dataUser);
    if (!provider)
        return;
    m_buttons = Buttons::Providers;
    const CqAlive<CqChartToolbox> self = this;
    const auto actions = actionsOf(provider->obtainDataToolboxContext(m_dataUser, nullptr));
    if (self) // the host may have deleted the chart instead
        prepareToolbox(actions);
}

void CqChartToolbox::close()
{
    m_buttons = Buttons::Hosts;
    const CqAlive<CqChartToolbox> self = this; // a preview asks the host when something in it changes
    closeMenu();
    if (self)
        buildMenu(nullptr);
    if (self)
        setVisible(false);
    if (self && !getItems().empty())
        prepareToolbox({});
}

std::vector<CqChartToolboxMenuContextAction*> CqChartToolbox::obtainDropDownActions(const CqToolboxItem& item)
{
    const CqProviderUse provider(m_dataUser);
    if (!provider || !item.getAction())
        return {};
    CqChartDataPath* const path = item.getAction()->getDataPath();
    const CqAlive<const CqToolboxItem> asked = &item;
    if (!provider->obtainDataShouldDropDownMenu(m_dataUser, path) || !asked)
        return {};
    return actionsOf(provider->obtainDataDropDownMenuContext(m_dataUser, path));
}

// The menu.

void CqChartToolbox::buildMenu(CqToolboxItem* item)
{
    const CqAlive<CqMenu> menu = m_menu; // the host is asked twice, and may delete the toolbox
    m_menuItem = item;
    std::vector<CqChartToolboxMenuContextAction*> actions;
    if (item)
        actions = obtainDropDownActions(*item);
    const bool isEmpty = actions.empty();
    if (menu)
        menu->prepareMenu(actions); // repaints where the last one was
    if (menu && isEmpty)
        menu->setRect({}); // or it would show the frame of the last one
}

/// Builds it first, unless it is this button's already.
void CqChartToolbox::openMenu(CqToolboxItem* item, CqControl* control)
{
    const CqAlive<CqChartToolbox> self = this;
    const CqAlive<CqToolboxItem> opened = item;
    const CqAlive<CqControl> window = control;
    if (item != m_menuItem.get())
        buildMenu(item);
    if (opened && window.get() == control)
        showMenu(*item, control);
    else if (self)
        closeMenu();
}

/// At its button. Pins the toolbox for as long as it is open; one without entries only leaves it pinned, on the way to
/// the next button.
void CqChartToolbox::showMenu(CqToolboxItem& item, CqControl* control)
{
    const CqAlive<CqChartToolbox> self = this;
    updateMenuColorSetting();
    CqDiagram* const diagram = obtainRootDiagram();
    if (CqGlobalContextMenuEventDiagram* const overlay =
            diagram ? diagram->getGlobalContextMenuEventDiagram() : nullptr) {
        const CqRect button{item.getRect().x, 0, item.getRect().width, getBoundingRect().height};
        overlay->showBelow(translateRect(button, this, nullptr), control, m_menu,
                           [self](const CqEvent& event) {
                               if (self)
                                   self->menuClosed(event);
                           });
    }
    if (self) // the host may have been asked where the menu has room
        m_pinToolbox = m_menu->getParent() && (m_pinToolbox || !m_menu->getItems().empty());
}

/// Tells nobody.
void CqChartToolbox::closeMenu()
{
    m_pinToolbox = false;
    if (auto* const overlay = dynamic_cast<CqGlobalContextMenuEventDiagram*>(m_menu->getParent()))
        overlay->hide();
}

/// The event's point is in the outermost coordinates.
void CqChartToolbox::menuClosed(const CqEvent& event)
{
    // One that comes from no window has no place either.
    const CqEvent placed = event.control ? event : CqRestingPointer::makeQuietLeave();
    const CqPoint point = translatePoint(placed.getMousePoint(), nullptr, this);
    // A press on a button reaches that one next, which finds the toolbox still pinned.
    if (event.type != CqEventType::MouseDown || !isOverItem(point))
        leaveMenu(point);
}

void CqChartToolbox::menuItemClick(CqPoint point)
{
    m_menuItem = {};
    leaveMenu(translatePoint(m_menu->translatePointToParent(point, nullptr), nullptr, this));
}

void CqChartToolbox::leaveMenu(CqPoint point)
{
    m_pinToolbox = false;
    resetSelections();
    if (const auto afterClose = m_afterCloseMenuEvent) // a copy: it may delete the toolbox
        afterClose(point);
}

// From the buttons.

void CqChartToolbox::toolboxItemMouseDown(CqToolboxItem* item, CqEvent event)
{
    if (!isForItems(event))
        return closeMenu();
    const std::function<void()> action = item->obtainCallable();
    if (!action && !m_pinToolbox) {
        m_menuItem = {}; // the provider may have another menu by now
        return openMenu(item, event.control);
    }
    closeMenu();
    if (action)
        action();
}

void CqChartToolbox::toolboxItemMouseEnter(CqToolboxItem* item, CqEvent event)
{
    const CqAlive<CqToolboxItem> entered = item;
    if (m_pinToolbox)
        openMenu(item, event.control);
    if (entered)
        CqToolbox::toolboxItemMouseEnter(item, event);
}

// Surroundings.

void CqChartToolbox::updateMenuColorSetting()
{
    m_menu->applyColorSetting();
}

CqDiagram* CqChartToolbox::obtainRootDiagram()
{
    return cqDiagramAround(getParent());
}

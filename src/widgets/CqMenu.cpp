#include "widgets/CqMenu.h"

#include "chart/CqChartLabel.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "host/CqControl.h"
#include "render/CqBackEnd.h"
#include "render/CqImageHelper.h"
#include "scene/CqParts.h"
#include "scene/CqRetirement.h"
#include "serialization/CqFields.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqMenuItem.h"
#include "widgets/CqMenuItemClickDelegate.h"

#include <algorithm>
#include <set>

namespace
{

constexpr int itemHeight = 25;            // pixels
constexpr int wheelStep = 3 * itemHeight; // for each notch
constexpr double wheelNotch = 120.0;

template<class T>
std::vector<T*> childrenOf(const CqObject& node)
{
    std::vector<T*> found;
    for (CqObject* child : node.getChildren())
        if (auto* const typed = dynamic_cast<T*>(child))
            found.push_back(typed);
    return found;
}

/// Where a menu of this size starts along one axis, `gap` after the point. Start and
/// end are those of the visible area.
int placeAlong(int point, int gap, int size, int start, int end, bool flip)
{
    if (point + gap + size <= end)
        return point + gap;
    const int before = point - size - 1;
    return flip && before > start ? before : cqMoveInto(point, size, start, end);
}

/// What the user clicks next on the opener must not be a row.
CqRect placeBelow(CqRect opener, CqRect menu, CqRect visible)
{
    menu.x = placeAlong(opener.x, 1, menu.width, visible.x, cqMaxX(visible), false);
    menu.y = placeAlong(cqMaxY(opener), 0, menu.height, visible.y, cqMaxY(visible), false);
    if (menu.y >= cqMaxY(opener))
        return menu;
    if (opener.y - menu.height >= visible.y)
        menu.y = opener.y - menu.height;
    else if (cqMaxX(opener) + menu.width <= cqMaxX(visible))
        menu.x = cqMaxX(opener);
    else if (opener.x - menu.width >= visible.x)
        menu.x = opener.x - menu.width;
    return menu;
}

/// A sub menu opens to the side to which its menu has opened, so that a chain of
/// them doesn't turn back over itself, or else to the other. Where neither has room, it
/// covers its menu as little as it can.
int placeBeside(CqRect menu, int point, int width, CqRect visible)
{
    const bool opensRight = menu.x >= 0;
    const int right = opensRight ? point : menu.width;
    const int left = opensRight ? -width : point - width;
    const int roomOnRight = cqMaxX(visible) - right;
    const int roomOnLeft = left + width - visible.x;
    const bool fitsRight = width <= roomOnRight;
    const bool fitsLeft = width <= roomOnLeft;
    if (!fitsRight && !fitsLeft)
        return cqMoveInto(roomOnRight >= roomOnLeft ? right : left, width, visible.x, cqMaxX(visible));
    return fitsRight && (opensRight || !fitsLeft) ? right : left;
}

} // namespace

CqMenu::CqMenu()
{
    m_showBorder = true;
    m_borderColor = {199, 199, 204, 1.0};
    parts().derived([this] { return takeContents(); });
    registerEventResponder(CqEventResponderType::MouseWheel,
                           [this](const CqEvent& event) { return turnWheel(event); });
}

// Text.

const CqFields<CqMenu>& CqMenu::fields()
{
    static const CqFields<CqMenu> rows{
        {"m_items", &CqMenu::getItems, &CqMenu::takeItems},
        {"m_subMenus", [](const CqMenu& menu) { return childrenOf<CqMenu>(menu); }, &CqMenu::takeSubMenus},
        {"m_itemSelectingBackgroundColor", &CqMenu::m_itemSelectingBackgroundColor},
        {"m_itemOriginalBackgroundColor", &CqMenu::m_itemOriginalBackgroundColor},
        {"m_itemFontColor", &CqMenu::m_itemFontColor},
        {"m_itemArrowColor", &CqMenu::m_itemArrowColor},
        {"m_itemTickColor", &CqMenu::m_itemTickColor},
    };
    return rows;
}

void CqMenu::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqMenu::customSerializeTypeID()
{
    return "CqMenu";
}

bool CqMenu::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    return fields().deserialize(*this, *this) && isComplete;
}

/// A text may name anything, and more than once.
template<class T>
std::vector<T*> CqMenu::onlyChildren(const std::vector<T*>& nodes) const
{
    std::set<T*> seen;
    std::vector<T*> children;
    for (T* node : nodes)
        if (isChild(node) && seen.insert(node).second)
            children.push_back(node);
    return children;
}

void CqMenu::takeItems(const std::vector<CqMenuItem*>& named)
{
    const std::vector<CqMenuItem*> items = onlyChildren(named);
    setItems(items);
    for (CqMenuItem* item : items)
        item->setParentMenu(this);
}

/// The text doesn't tell whose they are: only when each row has one that is clear.
void CqMenu::takeSubMenus(const std::vector<CqMenu*>& named)
{
    const std::vector<CqMenu*> subMenus = onlyChildren(named);
    const std::vector<CqMenuItem*> items = getItems();
    if (items.size() == subMenus.size())
        for (std::size_t i = 0; i < items.size(); ++i)
            connectSubMenu(*items[i], *subMenus[i]);
}

// Building.

/// What one level of entries has in common.
struct CqMenu::Columns
{
    Columns(const Actions& actions, std::size_t first)
    {
        const int level = actions[first]->getIndent();
        for (std::size_t i = first; i < actions.size() && actions[i]->getIndent() >= level; ++i)
            if (actions[i]->getIndent() > level)
                hasSubMenu = true;
            else
                hasIcon |= actions[i]->getIncludeIcon() || actions[i]->getShowIcon();
    }

    bool hasIcon = false;
    bool hasSubMenu = false;
};

void CqMenu::prepareMenu(Actions& actions)
{
    std::erase(actions, nullptr);
    const CqAlive<CqMenu> self(this);
    hide(); // a preview asks the host for its size then, who may fill this menu, too, or delete it
    if (!self)
        return;
    for (CqObject* node : takeContents())
        CqRetirement::retire(node); // the click on a row may have brought us here
    actions.erase(actions.begin(), actions.begin() + build(actions, 0));
}

/// Uses the entries from `next` on, and returns the first that is left.
std::size_t CqMenu::build(const Actions& actions, std::size_t next)
{
    if (next == actions.size())
        return next;

    const int level = actions[next]->getIndent();
    const Columns columns(actions, next);
    double width = 0.0;
    while (next < actions.size() && actions[next]->getIndent() == level) {
        CqMenuItem* const item = addItem(*actions[next++], columns);
        width = std::max(width, item->obtainItemWidth());
        if (next < actions.size() && actions[next]->getIndent() > level) {
            auto* const subMenu = new CqMenu;
            subMenu->setVisible(false);
            addChild(subMenu);
            connectSubMenu(*item, *subMenu);
            item->setShowSubMenuIcon(true);
            next = subMenu->build(actions, next);
        }
    }
    arrangeItems(width);
    return next;
}

/// Rows and sub menus, for whoever deletes them. They are no longer listed.
std::vector<CqObject*> CqMenu::takeContents()
{
    m_items.clear();
    std::vector<CqObject*> contents;
    for (CqObject* child : getChildren())
        if (dynamic_cast<CqMenuItem*>(child) || dynamic_cast<CqMenu*>(child))
            contents.push_back(child);
    return contents;
}

CqMenuItem* CqMenu::addItem(CqChartToolboxMenuContextAction& action, const Columns& columns)
{
    auto* const item = new CqMenuItem;
    addChild(item, static_cast<int>(m_items.size())); // the sub menus stay in front
    m_items.push_back(item);
    item->setParentMenu(this);
    item->setAction(&action);
    item->setIncludeIcon(columns.hasIcon);
    item->setIncludeSubMenuIcon(columns.hasSubMenu);
    item->setShowIcon(action.getShowIcon());
    if (action.getShowIcon() && m_imageResourceProvider && !action.getResourceID().empty()) {
        const std::unique_ptr<CqImageHelper> images(cqCreateImageHelper());
        item->showProviderIcon(images->imageFromResource(m_imageResourceProvider, action.getResourceID()));
    }
    if (action.getShowLabel() && !action.getLabel().empty()) {
        auto* const label = new CqChartLabel;
        label->setText(action.getLabel());
        item->addChild(label);
        item->setLabel(label);
        item->setShowLabel(true);
    }
    return item;
}

void CqMenu::arrangeItems(double width)
{
    CqRect place{0, 0, cqCeilToInt(width), itemHeight};
    for (CqMenuItem* item : getItems()) {
        item->setRect(place);
        place.y += itemHeight;
    }
    setRect({0, 0, place.width, place.y});
}

/// A sub menu speaks for the same owner, and so do those below it.
void CqMenu::connectSubMenu(CqMenuItem& item, CqMenu& subMenu)
{
    item.setSubMenu(&subMenu);
    subMenu.m_rootMenu = m_rootMenu;
    subMenu.m_delegate = m_delegate;
    subMenu.m_imageResourceProvider = m_imageResourceProvider;
    for (CqMenuItem* below : subMenu.getItems())
        if (CqMenu* const menu = below->getSubMenu())
            subMenu.connectSubMenu(*below, *menu);
}

// Showing.

/// In the coordinates of the menu's parent.
CqRect CqMenu::obtainVisibleRect(CqControl* control)
{
    constexpr int farAway = 1 << 29;
    const CqAlive<CqMenu> self = this;
    const CqAlive<CqControl> window = control;
    const CqControlRect shown = control ? control->getControlRect() : CqControlRect();
    if (!self || !window) // the host has been asked, and may have deleted anybody
        return {-farAway, -farAway, 2 * farAway, 2 * farAway};
    const CqRect visible = control->controlSpaceToUseCaseDiagramSpace(shown);
    CqObject* const parent = getParent();
    if (!parent)
        return visible;
    CqObject* top = parent;
    while (CqObject* const above = top->getParent())
        top = above;
    return top->translateRectToChild(visible, parent);
}

void CqMenu::setShowAt(CqPoint point, bool isSubMenu, CqControl* control, bool flip)
{
    const CqAlive<CqMenu> self = this;
    const CqRect visible = obtainVisibleRect(control);
    if (!self)
        return;
    CqRect rect = getRect();
    if (isSubMenu) {
        const CqRect menu = getParent() ? getParent()->getRect() : CqRect();
        rect.x = placeBeside(menu, point.x, rect.width, visible);
        rect.y = cqMoveInto(point.y, rect.height, visible.y, cqMaxY(visible));
    } else {
        rect.x = placeAlong(point.x, 1, rect.width, visible.x, cqMaxX(visible), flip);
        rect.y = placeAlong(point.y, flip ? 1 : 0, rect.height, visible.y, cqMaxY(visible), flip);
    }
    appear(rect);
}

void CqMenu::setShowBelow(CqRect opener, CqControl* control)
{
    const CqAlive<CqMenu> self = this;
    const CqRect visible = obtainVisibleRect(control);
    if (self)
        appear(placeBelow(opener, getRect(), visible));
}

void CqMenu::appear(CqRect place)
{
    setRect(place);
    setVisible(true);
    invalidate();
}

void CqMenu::openSubMenu(CqMenuItem& item, CqControl* control)
{
    CqMenu* const subMenu = item.getSubMenu();
    if (!item.getShowSubMenuIcon() || !subMenu)
        return;
    subMenu->hideAllSubMenus();
    if (subMenu->getVisible())
        return;
    const CqRect menu = getRect();
    subMenu->setShowAt({menu.x >= 0 ? menu.width : 0, item.getRect().y}, true, control, false);
}

/// Moves the menu as far as its first and last row, where the window can't show both. True leaves the event to the
/// menu that this one may cover; it is never for what lies behind them all.
bool CqMenu::turnWheel(CqEvent event)
{
    const CqAlive<CqMenu> self = this;
    const CqAlive<CqControl> window = event.control;
    const CqRect visible = obtainVisibleRect(event.control);
    if (!self)
        return false;
    if (!CqObject::ptInRect(event.getMousePoint()) || getRect().height <= visible.height)
        return dynamic_cast<CqMenu*>(getParent()) != nullptr;
    const int step = std::min(wheelStep, visible.height); // or it would skip rows
    CqRect rect = getRect();
    rect.y = std::clamp(rect.y + cqRoundToInt(event.wheelDeltaY / wheelNotch * step),
                        cqMaxY(visible) - rect.height, visible.y);
    if (rect == getRect())
        return false;
    hideAllSubMenus(); // they open anew where they have room
    if (!self)
        return false;
    event.setMousePoint(event.getMousePoint() + CqPoint(0, getRect().y - rect.y));
    event.control = window.get();
    event.type = CqEventType::MouseMove;
    invalidate();
    setRect(rect);
    invalidate();
    mouseMove(event); // to the row that has come under the pointer
    return false;
}

// From the rows.

void CqMenu::menuItemMouseEnter(CqMenuItem* item, CqEvent event)
{
    // Copied: showing a sub menu asks the host, which may delete this menu.
    const std::vector<CqAlive<CqMenuItem>> rows = m_items;
    for (const CqAlive<CqMenuItem>& row : rows) {
        if (!row)
            continue;
        const bool isEntered = row.get() == item;
        row->select(isEntered);
        if (isEntered)
            openSubMenu(*item, event.control);
        else if (CqMenu* const subMenu = row->getSubMenu(); subMenu && subMenu->getVisible())
            subMenu->hide();
    }
}

CqMenu* CqMenu::obtainOutermostMenu()
{
    CqMenu* menu = this;
    while (auto* const above = dynamic_cast<CqMenu*>(menu->getParent()))
        menu = above;
    return menu;
}

void CqMenu::menuItemMouseDown(CqMenuItem* item, CqEvent event)
{
    CqMenu* const root = getRootMenu() ? getRootMenu() : obtainOutermostMenu();
    root->hide();

    // All that is needed, before anybody is told: they may rebuild the menu.
    const std::function<void()> action =
        item->getAction() ? item->getAction()->getAction() : std::function<void()>();
    if (CqMenuItemClickDelegate* const delegate = getDelegate())
        delegate->menuItemClick(item->translatePoint(event.getMousePoint(), root));
    if (action)
        action();
}

// Closing.

// Repainting a preview asks the host, who may delete this menu: the rows are copied.

void CqMenu::resetItemSelections()
{
    const std::vector<CqAlive<CqMenuItem>> rows = m_items;
    for (const CqAlive<CqMenuItem>& row : rows)
        if (row)
            row->select(false);
}

void CqMenu::hideAllSubMenus()
{
    const std::vector<CqAlive<CqMenuItem>> rows = m_items;
    resetItemSelections();
    for (const CqAlive<CqMenuItem>& row : rows)
        if (CqMenu* const subMenu = row ? row->getSubMenu() : nullptr; subMenu && subMenu->getVisible())
            subMenu->hide();
}

void CqMenu::hide()
{
    const CqAlive<CqMenu> self = this;
    hideAllSubMenus();
    if (self)
        setVisible(false);
}

void CqMenu::deleteAllSubMenus()
{
    for (CqMenu* subMenu : childrenOf<CqMenu>(*this)) {
        subMenu->hide();
        CqRetirement::retire(subMenu);
    }
}

// Colours.

void CqMenu::applyColorSetting()
{
    for (CqMenuItem* item : childrenOf<CqMenuItem>(*this))
        colorItem(*item);
    for (CqMenu* subMenu : childrenOf<CqMenu>(*this)) {
        fields().copy(*subMenu, *this);
        subMenu->setBorderColor(getBorderColor());
        subMenu->applyColorSetting();
    }
}

void CqMenu::colorItem(CqMenuItem& item)
{
    item.setOriginalBackgroundColor(m_itemOriginalBackgroundColor);
    item.setSelectingBackgroundColor(m_itemSelectingBackgroundColor);
    item.setArrowColor(m_itemArrowColor);
    item.setTickColor(m_itemTickColor);
    if (CqLabel* const label = item.getLabel()) {
        CqTextProperty property = label->getTextProperty();
        property.color = m_itemFontColor;
        label->setTextProperty(property);
    }
}

// What it belongs to.

void CqMenu::setRootMenu(CqMenu* menu)
{
    m_rootMenu = menu;
    for (CqMenuItem* item : getItems())
        if (CqMenu* const subMenu = item->getSubMenu())
            subMenu->setRootMenu(menu);
}

std::vector<CqMenuItem*> CqMenu::getItems() const
{
    std::vector<CqMenuItem*> items;
    for (const CqAlive<CqMenuItem>& item : m_items)
        if (item)
            items.push_back(item.get());
    return items;
}

void CqMenu::setItems(const std::vector<CqMenuItem*>& items)
{
    m_items.assign(items.begin(), items.end());
}

void CqMenu::setDelegate(CqMenuItemClickDelegate* delegate)
{
    m_delegate = delegate;
}

// Events.

bool CqMenu::shouldForwardEventToNeighbors(CqEvent)
{
    return false;
}

bool CqMenu::inRect(CqRect rect)
{
    return CqObject::inRect(rect) || cqHitsMenuChild(*this, rect);
}

bool CqMenu::ptInRect(CqPoint point)
{
    return CqObject::ptInRect(point) || cqHitsMenuChild(*this, point);
}

#pragma once

#include "foundation/CqAlive.h"
#include "scene/CqObject.h"

#include <string>
#include <vector>

class CqChartToolboxMenuContextAction;
class CqImageResourceProvider;
class CqMenuItem;
class CqMenuItemClickDelegate;

/// A popup menu that is drawn inside the diagram. A sub menu is a menu too, and a
/// child of the one that it opens from.
///
/// A row under the pointer is highlighted and opens its sub menu; a click closes
/// the whole tree, tells the delegate and runs the row's action. The wheel moves a menu
/// that is higher than its window. Colours take effect with `applyColorSetting`.
class CQ_API CqMenu : public CqObject
{
public:
    CqMenu();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    /// Never: a menu covers what is behind it.
    bool shouldForwardEventToNeighbors(CqEvent event) override;
    bool inRect(CqRect rect) override;
    bool ptInRect(CqPoint point) override;

    /// Builds the menu anew, and hides it. Larger indents make sub menus. Takes
    /// the entries that it uses off the list: those from the first one on that
    /// stands further out than the first one of all are left. The entries stay
    /// their owner's, who keeps them for as long as the menu has its rows.
    void prepareMenu(std::vector<CqChartToolboxMenuContextAction*>& actions);

    /// Shows the menu at `point`, in the coordinates of its parent, within what
    /// the control shows. Where there is no room to the right or below, a menu is
    /// moved back; with `flip` it opens to the other side if there is room. A sub
    /// menu opens beside its menu instead, and over it where neither side has room.
    /// Without a control there is room everywhere.
    void setShowAt(CqPoint point, bool isSubMenu, CqControl* control, bool flip);
    /// Shows the menu of a button that lies at `opener`: below it, or else above or beside it. It covers the button only
    /// where no side has room: a second click there would choose an entry.
    void setShowBelow(CqRect opener, CqControl* control);

    // From the rows. The event's point is in the row's coordinates.

    /// Anything may be deleted on return: the row, this menu, the delegate.
    void menuItemMouseDown(CqMenuItem* item, CqEvent event);
    void menuItemMouseEnter(CqMenuItem* item, CqEvent event);

    // Closing. All these only mark what to repaint: the screen shows it after the event, or with the next
    // `repaintDirtyRect` of the page.

    void resetItemSelections();
    /// The selections go, too.
    void hideAllSubMenus();
    void hide();
    void deleteAllSubMenus();

    /// Gives the colours to all rows and sub menus.
    void applyColorSetting();

    /// The top of the tree, which a click closes; null counts as the outermost menu.
    CqMenu* getRootMenu() const { return m_rootMenu.get(); }
    /// Also for all sub menus.
    void setRootMenu(CqMenu* menu);
    /// The rows, from top to bottom, without those that have died.
    std::vector<CqMenuItem*> getItems() const;
    /// Leaves the children alone, which own the rows.
    void setItems(const std::vector<CqMenuItem*>& items);
    /// Of the icons. Not owned, like the delegate.
    CqImageResourceProvider* getImageResourceProvider() const { return m_imageResourceProvider; }
    void setImageResourceProvider(CqImageResourceProvider* provider) { m_imageResourceProvider = provider; }
    CqMenuItemClickDelegate* getDelegate() const { return m_delegate.get(); }
    void setDelegate(CqMenuItemClickDelegate* delegate);

    CqColor getItemOriginalBackgroundColor() const { return m_itemOriginalBackgroundColor; }
    void setItemOriginalBackgroundColor(CqColor color) { m_itemOriginalBackgroundColor = color; }
    CqColor getItemSelectingBackgroundColor() const { return m_itemSelectingBackgroundColor; }
    void setItemSelectingBackgroundColor(CqColor color) { m_itemSelectingBackgroundColor = color; }
    CqColor getItemFontColor() const { return m_itemFontColor; }
    void setItemFontColor(CqColor color) { m_itemFontColor = color; }
    CqColor getItemArrowColor() const { return m_itemArrowColor; }
    void setItemArrowColor(CqColor color) { m_itemArrowColor = color; }
    CqColor getItemTickColor() const { return m_itemTickColor; }
    void setItemTickColor(CqColor color) { m_itemTickColor = color; }

private:
    using Actions = std::vector<CqChartToolboxMenuContextAction*>;
    struct Columns;

    static const CqFields<CqMenu>& fields();
    void takeItems(const std::vector<CqMenuItem*>& named);
    void takeSubMenus(const std::vector<CqMenu*>& named);
    template<class T>
    std::vector<T*> onlyChildren(const std::vector<T*>& nodes) const;

    std::vector<CqObject*> takeContents();
    std::size_t build(const Actions& actions, std::size_t next);
    CqMenuItem* addItem(CqChartToolboxMenuContextAction& action, const Columns& columns);
    void arrangeItems(double width);
    void connectSubMenu(CqMenuItem& item, CqMenu& subMenu);

    CqRect obtainVisibleRect(CqControl* control);
    void appear(CqRect place);
    void openSubMenu(CqMenuItem& item, CqControl* control);
    bool turnWheel(CqEvent event);
    CqMenu* obtainOutermostMenu();
    void colorItem(CqMenuItem& item);

    CqAlive<CqMenu> m_rootMenu;
    std::vector<CqAlive<CqMenuItem>> m_items;
    CqImageResourceProvider* m_imageResourceProvider = nullptr;
    CqAlive<CqMenuItemClickDelegate> m_delegate;
    CqColor m_itemOriginalBackgroundColor{255, 255, 255, 1.0};
    CqColor m_itemSelectingBackgroundColor{236, 236, 236, 1.0};
    CqColor m_itemFontColor{50, 50, 50, 1.0};
    CqColor m_itemArrowColor{172, 172, 172, 1.0};
    CqColor m_itemTickColor{153, 153, 153, 1.0};
};

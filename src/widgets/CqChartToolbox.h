#pragma once

#include "foundation/CqPoint.h"
#include "widgets/CqMenuItemClickDelegate.h"
#include "widgets/CqToolbox.h"

#include <functional>

class CqChartDataUser;
class CqControl;
class CqDiagram;
class CqMenu;

/// A chart's toolbox. The chart's data provider says what stands in it: a button runs its
/// action, or opens a menu with more.
///
/// While a menu is open the toolbox is pinned, and moving to another button opens that
/// one's menu. Menus show in the diagram's overlay for them; where there is none, they
/// don't.
class CQ_API CqChartToolbox : public CqToolbox, public CqMenuItemClickDelegate
{
public:
    CqChartToolbox();
    /// Closes its menu.
    ~CqChartToolbox() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    /// Closes the menu.
    bool customDeserialize() override;

    /// In windows only: who reads a page on paper has no pointer.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    void toolboxItemMouseDown(CqToolboxItem* item, CqEvent event) override;
    void toolboxItemMouseEnter(CqToolboxItem* item, CqEvent event) override;
    void menuItemClick(CqPoint point) override;

    /// Builds the buttons that the data provider asks for; without one, all stays as it is.
    void prepare();
    /// Whether its buttons may be for data that have gone since. The next move in the chart brings others, unless a
    /// menu is open. Buttons that the host has made itself stay.
    bool isOutdated() { return m_buttons == Buttons::Outdated && !m_pinToolbox && getVisible(); }
    void setOutdated()
    {
        if (m_buttons == Buttons::Providers)
            m_buttons = Buttons::Outdated;
    }
    /// Hides it, and drops its menu and its buttons: they are the provider's, who may go, and texts would keep them.
    void close();

    /// The way to the data provider. Not owned; it must outlive the toolbox or its use.
    CqChartDataUser* getDataUser() const { return m_dataUser; }
    void setDataUser(CqChartDataUser* dataUser) { m_dataUser = dataUser; }
    /// Owned. Its colours count from when it opens next.
    CqMenu* getMenu() const { return m_menu; }
    /// Hears where the pointer was when a menu closed, in the toolbox's coordinates. It may
    /// delete the toolbox.
    void setAfterCloseMenuEvent(std::function<void(CqPoint)> event)
    {
        m_afterCloseMenuEvent = std::move(event);
    }

protected:
    /// The menu takes on its own colours.
    void updateMenuColorSetting();
    /// The innermost diagram that holds the toolbox, or null.
    CqDiagram* obtainRootDiagram();

private:
    std::vector<CqChartToolboxMenuContextAction*> obtainDropDownActions(const CqToolboxItem& item);
    void buildMenu(CqToolboxItem* item);
    void openMenu(CqToolboxItem* item, CqControl* control);
    void showMenu(CqToolboxItem& item, CqControl* control);
    void closeMenu();
    void menuClosed(const CqEvent& event);
    void leaveMenu(CqPoint point);

    CqChartDataUser* m_dataUser = nullptr;
    CqAlive<CqToolboxItem> m_menuItem; ///< whose menu was built last
    CqMenu* m_menu;                    ///< a child of the overlay that shows it
    std::function<void(CqPoint)> m_afterCloseMenuEvent;
    enum class Buttons
    {
        Hosts, ///< or none
        Providers,
        Outdated
    } m_buttons = Buttons::Hosts;
};

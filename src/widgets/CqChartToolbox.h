#pragma once

#include "foundation/CqPoint.h"
#include "widgets/CqMenuItemClickDelegate.h"
#include "widgets/CqToolbox.h"

#include <functional>

class CqChartDataUser;
class CqDiagram;
class CqGlobalContextMenuEventDiagram;
class CqMenu;

/// A chart's toolbox. The chart's data provider says what stands in it: a button runs its
/// action, or opens a menu with more.
///
/// While a menu is open the toolbox is pinned, and moving to another button opens that
/// one's menu.
class CQ_API CqChartToolbox : public CqToolbox, public CqMenuItemClickDelegate
{
public:
    CqChartToolbox();
    /// Closes its menu.
    ~CqChartToolbox() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void toolboxItemMouseDown(CqToolboxItem* item, CqEvent event) override;
    void toolboxItemMouseEnter(CqToolboxItem* item, CqEvent event) override;
    void menuItemClick(CqPoint point) override;

    /// Builds the buttons that the data provider asks for.
    void prepare();

    /// The way to the data provider. Not owned; it must outlive the toolbox or its use.
    CqChartDataUser* getDataUser() const { return m_dataUser; }
    void setDataUser(CqChartDataUser* dataUser) { m_dataUser = dataUser; }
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
    CqChartDataUser* m_dataUser = nullptr;
    int m_selectedItemIndex = -1; ///< whose menu was built last; -1: none's
    CqMenu* m_menu;               ///< owned, though a child of the overlay that shows it
    std::function<void(CqPoint)> m_afterCloseMenuEvent;
};

#pragma once

#include "host/CqGlobalEventDiagram.h"

#include <functional>
#include <optional>

class CqMenu;

/// Shows one menu above the diagram, and closes it on Escape, and on a click or a turn of the
/// wheel elsewhere. These still reach the diagram's objects.
class CQ_API CqGlobalContextMenuEventDiagram : public CqGlobalEventDiagram
{
public:
    using Completion = std::function<void(CqEvent)>;

    CqGlobalContextMenuEventDiagram();
    ~CqGlobalContextMenuEventDiagram() override;

    std::string customSerializeTypeID() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;
    bool customMouseDown(CqEvent event, bool& route) override;
    bool customMouseMove(CqEvent event, bool& route) override;
    bool customMouseWheel(CqEvent event, bool& route) override;

    // Outside of an event, both reach the screen only with the next `repaintDirtyRect` of
    // the active diagram.

    /// Hides a former menu first, and the tooltip; none comes up over the menu while it shows.
    /// `point` is in the space of the active diagram; with `flip` the menu opens to the other
    /// side where there is no room. The menu stays the caller's, but is a child of this diagram
    /// until it is hidden.
    ///
    /// Of the windows that show the diagram, only `control` shows the menu; without one, all do.
    ///
    /// `completion` gets the event that closes the menu, in diagram space, or an empty
    /// one from `endActions`. It may show the next menu.
    void show(CqPoint point, CqControl* control, CqMenu* menu, bool flip, Completion completion);
    /// The same for the menu of a button, or of whatever else lies at `opener`: see `CqMenu::setShowBelow`.
    void showBelow(CqRect opener, CqControl* control, CqMenu* menu, Completion completion);
    /// Without a call of the completion.
    void hide();
    void endActions() override;
    /// Only for a menu that was opened in this window. Others repaint what has gone with it, such as a toolbox.
    void endActionsIn(const CqControl* window);
    /// A choice hides the menu, which stays a child until the next press. One without entries has nothing to show, and
    /// one that the host has taken away shows elsewhere, if at all.
    bool isShowing() const;
    /// Whether the page around `node` shows a menu in this window. Tooltips would cover it.
    static bool isShowingAbove(CqObject* node, const CqControl* window);

    /// Whether the point lies on the menu or beside it, where its sub menus are. In
    /// this diagram's coordinates.
    bool isPointObjectInRect(CqPoint point);

private:
    std::optional<CqRect> take(CqMenu* menu, CqRect place, const CqAlive<CqControl>& window,
                               Completion completion);
    void close(const CqEvent& event);
    bool isShownIn(const CqControl* control) const;
    CqMenu* obtainMenu() const;

    CqAlive<CqMenu> m_menu;
    CqAlive<CqControl> m_window; ///< none, which isn't the same as one that has closed: all windows
    Completion m_completion;
    int m_showCount = 0; ///< tells whether a menu is still the one that was open
};

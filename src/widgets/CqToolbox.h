#pragma once

#include "scene/CqObject.h"

#include <vector>

class CqChartToolboxMenuContextAction;
class CqImageResourceProvider;
class CqToolboxItem;

/// A strip of buttons that ends at the right edge. Where there is no room for all, the first
/// ones are hidden.
///
/// A left press runs the button's action and hides the toolbox; derived classes may have it do
/// something else. What hits a button reaches nothing behind the toolbox.
class CQ_API CqToolbox : public CqObject
{
public:
    CqToolbox();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    bool shouldForwardEventToNeighbors(CqEvent event) override;
    void customLayout() override;

    // From the buttons. Each event's point is in the button's coordinates.

    /// Anything may be deleted on return, this toolbox too.
    virtual void toolboxItemMouseDown(CqToolboxItem* item, CqEvent event);
    virtual void toolboxItemMouseEnter(CqToolboxItem* item, CqEvent event);
    virtual void toolboxItemMouseLeave(CqToolboxItem* item, CqEvent event);

    /// Builds all buttons anew, one for each entry. The entries stay their owner's, who keeps
    /// them for as long as the toolbox has its buttons.
    void prepareToolbox(std::vector<CqChartToolboxMenuContextAction*> actions);

    // These repaint, and do nothing while the toolbox is hidden.

    void hide(bool resetSelections);
    /// Ends the highlight.
    void resetSelections();

    /// In display order. Children.
    const std::vector<CqToolboxItem*>& getItems() const { return m_items; }
    /// Whether a button lies there. In the toolbox's coordinates.
    bool isOverItem(CqPoint point);

    /// While pinned, a button stays highlighted when the pointer leaves it.
    bool getPinToolbox() const { return m_pinToolbox; }
    void setPinToolbox(bool pin) { m_pinToolbox = pin; }
    /// Of the icons, for the next `prepareToolbox`. Not owned.
    CqImageResourceProvider* getImageResourceProvider() const { return m_imageResourceProvider; }
    void setImageResourceProvider(CqImageResourceProvider* provider) { m_imageResourceProvider = provider; }

    // Colours, for present buttons too. None of these repaints.

    CqColor getItemOriginalBackgroundColor() const { return m_itemOriginalBackgroundColor; }
    void setItemOriginalBackgroundColor(CqColor color);
    /// Of the highlighted one.
    CqColor getItemSelectingBackgroundColor() const { return m_itemSelectingBackgroundColor; }
    void setItemSelectingBackgroundColor(CqColor color);
    CqColor getFontColor() const { return m_fontColor; }
    void setFontColor(CqColor color);

protected:
    /// Whether buttons answer it: other mouse buttons bring menus of what lies there. Events that a host makes may
    /// tell of none.
    static bool isForItems(const CqEvent& press);

    bool m_pinToolbox = false;
    int m_toolboxItemIndex = -1; ///< for classes that keep one; -1: none

private:
    static const CqFields<CqToolbox>& fields();

    void addItem(CqChartToolboxMenuContextAction* action);

    std::vector<CqToolboxItem*> m_items;
    CqImageResourceProvider* m_imageResourceProvider = nullptr;
    CqColor m_itemOriginalBackgroundColor{255, 255, 255, 1.0};
    CqColor m_itemSelectingBackgroundColor{236, 236, 236, 1.0};
    CqColor m_fontColor{0, 0, 0, 1.0};
};

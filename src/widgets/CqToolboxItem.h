#pragma once

#include "foundation/CqAlive.h"
#include "render/CqImage.h"
#include "scene/CqChartSelectableObject.h"

#include <functional>

class CqChartToolboxMenuContextAction;
class CqLabel;
class CqPainter;
class CqToolbox;

/// A button of a toolbox: an icon, a label, or both. It tells its toolbox what the pointer
/// does and leaves the rest to it. Setters don't repaint.
class CQ_API CqToolboxItem : public CqChartSelectableObject
{
public:
    CqToolboxItem();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    bool customMouseDown(CqEvent event, bool& route) override;
    bool pointerCame(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void pointerLost() override;
    /// Places the label, too.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// What the button needs for all that it shows.
    double obtainItemWidth();

    // Whom the button belongs to, and what it stands for. Neither is owned.

    CqToolbox* getToolbox() const { return m_toolbox.get(); }
    void setToolbox(CqToolbox* toolbox);
    /// Says what the button shows. Without one it has no width.
    CqChartToolboxMenuContextAction* getAction() const { return m_action; }
    void setAction(CqChartToolboxMenuContextAction* action) { m_action = action; }
    /// A copy of what the action does, which may delete the action; empty when there is none.
    std::function<void()> obtainCallable() const;

    /// Of the icon's column. The icon itself has 16 pixels.
    int getIconWidth() const { return m_iconWidth; }
    void setIconWidth(int width) { m_iconWidth = width; }
    /// On both sides of the label.
    int getTextMargin() const { return m_textMargin; }
    void setTextMargin(int margin) { m_textMargin = margin; }
    /// Not owned.
    CqImage* getIcon() const { return m_icon; }
    void setIcon(CqImage* icon) { m_icon = icon; }
    /// A child of the button; add it there, too.
    CqLabel* getLabel() const { return m_label; }
    void setLabel(CqLabel* label) { m_label = label; }

    /// Highlighted.
    bool getIsSelecting() const { return m_isSelecting; }
    void setIsSelecting(bool isSelecting) { m_isSelecting = isSelecting; }
    CqColor getOriginalBackgroundColor() const { return m_originalBackgroundColor; }
    void setOriginalBackgroundColor(CqColor color) { m_originalBackgroundColor = color; }
    CqColor getSelectingBackgroundColor() const { return m_selectingBackgroundColor; }
    void setSelectingBackgroundColor(CqColor color) { m_selectingBackgroundColor = color; }

private:
    friend class CqToolbox;

    static const CqFields<CqToolboxItem>& fields();
    void takeLabel(CqLabel* label);

    /// A copy of an image that stays its provider's; null shows none.
    void showProviderIcon(const CqImage* icon);
    /// Repaints where that changes something.
    void select(bool isSelecting);
    bool hasIconColumn() const;
    bool hasLabel() const;
    int paintIcon(CqPainter& painter);
    void placeLabel(int left);

    CqAlive<CqToolbox> m_toolbox;
    int m_iconWidth = 26;
    int m_textMargin = 5;
    CqImage* m_icon = nullptr;
    CqLabel* m_label = nullptr;
    CqChartToolboxMenuContextAction* m_action = nullptr;
    bool m_isSelecting = false;
    CqColor m_originalBackgroundColor{255, 255, 255, 1.0};
    CqColor m_selectingBackgroundColor{236, 236, 236, 1.0};
    CqImage m_providerIcon; ///< shares the pixels: the provider may go before the button
};

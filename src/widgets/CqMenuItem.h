#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqSize.h"
#include "foundation/CqTextProperty.h"
#include "render/CqImage.h"
#include "scene/CqChartSelectableObject.h"

#include <string>

class CqChartToolboxMenuContextAction;
class CqLabel;
class CqMenu;
class CqPainter;

/// A row of a menu: an icon or a tick, a label, and an arrow where it opens a sub
/// menu. Each column has its room only where it is included.
///
/// A row tells its menu what the pointer does and leaves the rest to it. Setters
/// don't repaint.
class CQ_API CqMenuItem : public CqChartSelectableObject
{
public:
    CqMenuItem();
    ~CqMenuItem() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    /// A row with a sub menu stays highlighted while the pointer is in there.
    bool customMouseLeave(CqEvent event, bool& route) override;
    void pointerLost() override;

    bool inRect(CqRect rect) override;
    bool ptInRect(CqPoint point) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// What the row needs for all of its columns, or more.
    double obtainItemWidth();

    // Whom the row belongs to, and what it stands for. None of these is owned; a
    // menu that has died reads as null.

    CqMenu* getParentMenu() const { return m_parentMenu.get(); }
    void setParentMenu(CqMenu* menu);
    /// A child of the row's menu, not of the row.
    CqMenu* getSubMenu() const { return m_subMenu.get(); }
    void setSubMenu(CqMenu* menu);
    CqChartToolboxMenuContextAction* getAction() const { return m_action; }
    void setAction(CqChartToolboxMenuContextAction* action) { m_action = action; }

    // Columns: whether they have their room, and whether something stands there.

    bool getIncludeIcon() const { return m_includeIcon; }
    void setIncludeIcon(bool include) { m_includeIcon = include; }
    bool getIncludeSubMenuIcon() const { return m_includeSubMenuIcon; }
    void setIncludeSubMenuIcon(bool include) { m_includeSubMenuIcon = include; }
    bool getShowIcon() const { return m_showIcon; }
    void setShowIcon(bool show) { m_showIcon = show; }
    bool getShowLabel() const { return m_showLabel; }
    void setShowLabel(bool show) { m_showLabel = show; }
    bool getShowSubMenuIcon() const { return m_showSubMenuIcon; }
    void setShowSubMenuIcon(bool show) { m_showSubMenuIcon = show; }

    // Measures in pixels. A margin lies on both sides of its column.

    int getIconWidth() const { return m_iconWidth; }
    void setIconWidth(int width) { m_iconWidth = width; }
    int getIconMargin() const { return m_iconMargin; }
    void setIconMargin(int margin) { m_iconMargin = margin; }
    int getTextMargin() const { return m_textMargin; }
    void setTextMargin(int margin) { m_textMargin = margin; }
    int getSubMenuIconWidth() const { return m_subMenuIconWidth; }
    void setSubMenuIconWidth(int width) { m_subMenuIconWidth = width; }
    int getSubMenuIconMargin() const { return m_subMenuIconMargin; }
    void setSubMenuIconMargin(int margin) { m_subMenuIconMargin = margin; }

    // Images in place of the tick and of the arrow. The row owns what it is given;
    // the former image is the caller's again.

    CqImage* getIcon() const { return m_icon; }
    void setIcon(CqImage* icon);
    CqImage* getSubMenuIcon() const { return m_subMenuIcon; }
    void setSubMenuIcon(CqImage* icon) { m_subMenuIcon = icon; }

    /// A child of the row; add it there, too. The row places it, and hides it
    /// while it has no text.
    CqLabel* getLabel() const { return m_label; }
    void setLabel(CqLabel* label) { m_label = label; }

    /// Highlighted: the pointer is on the row or in its sub menu.
    bool getIsSelecting() const { return m_isSelecting; }
    void setIsSelecting(bool isSelecting) { m_isSelecting = isSelecting; }

    CqColor getOriginalBackgroundColor() const { return m_originalBackgroundColor; }
    void setOriginalBackgroundColor(CqColor color) { m_originalBackgroundColor = color; }
    CqColor getSelectingBackgroundColor() const { return m_selectingBackgroundColor; }
    void setSelectingBackgroundColor(CqColor color) { m_selectingBackgroundColor = color; }
    CqColor getArrowColor() const { return m_arrowColor; }
    void setArrowColor(CqColor color) { m_arrowColor = color; }
    CqColor getTickColor() const { return m_tickColor; }
    void setTickColor(CqColor color) { m_tickColor = color; }

private:
    friend class CqMenu;

    static const CqFields<CqMenuItem>& fields();
    void takeLabel(CqLabel* label);

    /// Repaints where that changes something.
    void select(bool isSelecting);
    /// A copy of an image that stays its provider's; null shows none.
    void showProviderIcon(const CqImage* icon);

    int obtainIconColumn() const;
    int obtainSubMenuIconColumn() const;
    CqDoubleSize measureLabel();
    void placeLabel();
    void paintIcon(CqPainter& painter);
    void paintSubMenuIcon(CqPainter& painter);

    CqAlive<CqMenu> m_parentMenu;
    bool m_includeIcon = false;
    bool m_includeSubMenuIcon = false;
    bool m_showIcon = false;
    bool m_showLabel = false;
    bool m_showSubMenuIcon = false;
    int m_iconWidth = 12;
    int m_iconMargin = 2;
    int m_textMargin = 14;
    int m_subMenuIconWidth = 5;
    int m_subMenuIconMargin = 13;
    CqImage* m_icon = nullptr;
    bool m_isIconOwned = false;
    CqLabel* m_label = nullptr;
    CqImage* m_subMenuIcon = nullptr;
    bool m_isSelecting = false;
    CqColor m_originalBackgroundColor{255, 255, 255, 1.0};
    CqColor m_selectingBackgroundColor{236, 236, 236, 1.0};
    CqColor m_arrowColor{172, 172, 172, 1.0};
    CqColor m_tickColor{153, 153, 153, 1.0};
    CqChartToolboxMenuContextAction* m_action = nullptr;
    CqAlive<CqMenu> m_subMenu;

    // The label's text as it was measured last: each painting asks for its size.
    std::string m_measuredText;
    CqTextProperty m_measuredProperty;
    CqDoubleSize m_measuredSize;

    CqImage m_providerIcon; ///< shares the pixels: the provider may go before the row
};

// Hit tests of menus and rows: open sub menus lie outside of their menus.

/// Whether a child of `node` is hit by a point or rectangle in the node's
/// coordinates. False for an invisible node.
bool cqHitsMenuChild(CqObject& node, CqPoint point);
bool cqHitsMenuChild(CqObject& node, CqRect rect);

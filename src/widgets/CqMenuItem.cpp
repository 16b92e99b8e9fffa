/*
 * Draws and measures a row of a menu and passes pointer events on to the menu that holds it.
 * Presses, moves and entries go to the parent menu, which may delete the row during the call. The
 * width is the sum of the included columns and the measured label, and the same columns place the
 * label at each painting, so the two calculations have to agree. The icon is either an image that
 * the row owns or the row's own copy of a provider's image; m_isIconOwned tells the destructor
 * which.
 */
#include "widgets/CqMenuItem.h"

#include "foundation/CqRounding.h"
#include "render/CqImage.h"
#include "render/CqLayoutHelper.h"
#include "render/CqScopedPainter.h"
#include "scene/CqOwnResponder.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqLabel.h"
#include "widgets/CqMenu.h"
#include "widgets/CqShape.h"

#include <algorithm>

namespace
{

constexpr double minimumWidth = 140.0;
constexpr double strokeWidth = 2.0; // of tick and arrow

void strokeMark(CqPainter& painter, CqColor color, const std::vector<CqDoublePoint>& points)
{
    cqAddLine(painter, points);
    painter.setColor(color);
    painter.setLineWidth(strokeWidth);
    painter.stroke();
}

} // namespace

CqMenuItem::CqMenuItem()
{
    parts().fixed(m_label, "m_label");

    // The menu may delete the row over it: nothing here touches the row afterwards.
    registerEventResponder(CqEventResponderType::MouseDown, [this](const CqEvent& event) {
        // A press on a row that opens a sub menu isn't reported, so it doesn't count as a click.
        if (CqMenu* const menu = getParentMenu(); menu && !getSubMenu())
            menu->menuItemMouseDown(this, event);
        return false;
    });
    const auto enter = [this](const CqEvent& event) {
        if (CqMenu* const menu = getParentMenu())
            menu->menuItemMouseEnter(this, event);
        return false;
    };
    // The menu hears the same call again with each move on the row, and has to bear repeats.
    cqRegisterOwnResponder(*this, CqEventResponderType::MouseMove, enter);
    cqRegisterOwnResponder(*this, CqEventResponderType::MouseEnter, enter);
}

CqMenuItem::~CqMenuItem()
{
    // A provider's icon is shown through m_providerIcon, a member, which delete must not reach.
    if (m_isIconOwned)
        delete m_icon;
    delete m_subMenuIcon;
}

// Text.

const CqFields<CqMenuItem>& CqMenuItem::fields()
{
    // Icons and action have no entry here, so a row that is read back lacks them until somebody
    // sets them.
    static const CqFields<CqMenuItem> rows{
        {"m_includeIcon", &CqMenuItem::m_includeIcon},
        {"m_includeSubMenuIcon", &CqMenuItem::m_includeSubMenuIcon},
        {"m_showIcon", &CqMenuItem::m_showIcon},
        {"m_showLabel", &CqMenuItem::m_showLabel},
        {"m_showSubMenuIcon", &CqMenuItem::m_showSubMenuIcon},
        {"m_iconWidth", &CqMenuItem::m_iconWidth},
        {"m_iconMargin", &CqMenuItem::m_iconMargin},
        {"m_textMargin", &CqMenuItem::m_textMargin},
        {"m_subMenuIconWidth", &CqMenuItem::m_subMenuIconWidth},
        {"m_subMenuIconMargin", &CqMenuItem::m_subMenuIconMargin},
        {"m_label", &CqMenuItem::m_label, &CqMenuItem::takeLabel},
        {"m_subMenu", &CqMenuItem::getSubMenu, &CqMenuItem::setSubMenu},
        {"m_isSelecting", &CqMenuItem::m_isSelecting},
        {"m_originalBackgroundColor", &CqMenuItem::m_originalBackgroundColor},
        {"m_selectingBackgroundColor", &CqMenuItem::m_selectingBackgroundColor},
        {"m_arrowColor", &CqMenuItem::m_arrowColor},
        {"m_tickColor", &CqMenuItem::m_tickColor},
    };
    return rows;
}

void CqMenuItem::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqMenuItem::customSerializeTypeID()
{
    return "CqMenuItem";
}

/// The sub menu comes with the menu's own text.
bool CqMenuItem::customDeserialize()
{
    static const CqFields<CqMenuItem> own = fields().without({"m_subMenu"});
    const bool isComplete = CqChartSelectableObject::customDeserialize();
    // The row's fields are read even where the base class found its part incomplete, as the call
    // stands first.
    return own.deserialize(*this, *this) && isComplete;
}

/// A label that is here already has read its part of the text and stays.
void CqMenuItem::takeLabel(CqLabel* label)
{
    // A label that isn't a child is refused: its life would not be tied to the row's, and m_label
    // is a plain pointer.
    if (!m_label && isChild(label))
        m_label = label;
}

// The menu, and what the pointer does.

void CqMenuItem::setParentMenu(CqMenu* menu)
{
    m_parentMenu = menu;
}

void CqMenuItem::setSubMenu(CqMenu* menu)
{
    m_subMenu = menu;
}

bool CqMenuItem::customMouseLeave(CqEvent, bool&)
{
    CqMenuItem::pointerLost();
    return true;
}

void CqMenuItem::pointerLost()
{
    // With a sub menu the highlight stays until select is called from elsewhere.
    if (!getSubMenu())
        select(false);
}

void CqMenuItem::select(bool isSelecting)
{
    if (m_isSelecting == isSelecting)
        return;
    m_isSelecting = isSelecting;
    invalidate();
}

// Images.

void CqMenuItem::setIcon(CqImage* icon)
{
    // Taking m_providerIcon for an owned image would make the destructor delete a member.
    if (icon == m_icon) // it may be the provider's
        return;
    m_icon = icon;
    m_isIconOwned = true;
}

void CqMenuItem::showProviderIcon(const CqImage* icon)
{
    // m_icon points at the copy, not at the caller's image, which may go at once. Null also
    // empties the copy.
    m_providerIcon = icon ? *icon : CqImage();
    m_icon = icon ? &m_providerIcon : nullptr;
    m_isIconOwned = false;
}

// Layout.

int CqMenuItem::obtainIconColumn() const
{
    // With the default measures this is 12 + 2 * 2 = 16; the arrow's column is 5 + 2 * 13 = 31.
    return m_includeIcon ? m_iconWidth + 2 * m_iconMargin : 0;
}

int CqMenuItem::obtainSubMenuIconColumn() const
{
    return m_includeSubMenuIcon ? m_subMenuIconWidth + 2 * m_subMenuIconMargin : 0;
}

double CqMenuItem::obtainItemWidth()
{
    // A label 80 wide with both columns needs 16 + 31 + 80 + 2 * 14 = 155. One of 40 comes to 115
    // and gets the minimum of 140.
    double width = obtainIconColumn() + obtainSubMenuIconColumn();
    if (m_showLabel && m_label && !m_label->getText().empty())
        width += measureLabel().width + 2 * m_textMargin;
    return std::max(minimumWidth, width);
}

// Measures anew only when the text or its settings have changed. The label must exist and have a
// text, which both callers check: the cache starts with an empty text and a size that nobody
// measured.
CqDoubleSize CqMenuItem::measureLabel()
{
    const std::string text = m_label->getText();
    CqTextProperty property = m_label->getTextProperty();
    property.color = {}; // makes no difference
    if (m_measuredText != text || m_measuredProperty != property) {
        m_measuredSize = cqSharedLayoutHelper().getTextSize(text, property);
        m_measuredText = text;
        m_measuredProperty = property;
    }
    return m_measuredSize;
}

void CqMenuItem::placeLabel()
{
    if (!m_label)
        return;
    const bool isShown = m_showLabel && !m_label->getText().empty();
    m_label->setVisible(isShown);
    if (!isShown)
        return;
    const CqRect content = getContentRect();
    const double height = measureLabel().height;
    // In a row 155 wide with both columns, left is 14 + 16 = 30 and right is 155 - 31 - 14 = 110,
    // which leaves the 80 that the label asked for.
    const int left = m_textMargin + obtainIconColumn();
    const int right = content.width - obtainSubMenuIconColumn() - m_textMargin;
    // A text 17.4 high in a row of 30 starts at 6, from 6.3, and gets 18 pixels.
    m_label->setRect({content.x + left, cqFloorToInt((content.height - height) * 0.5 + content.y),
                      right - left, cqCeilToInt(height)});
    m_label->layout();
}

// Hit tests.

bool cqHitsMenuChild(CqObject& node, CqPoint point)
{
    return node.getVisible() && std::ranges::any_of(node.getChildren(), [&](CqObject* child) {
               return child->ptInRect(node.translatePointToChild(point, child));
           });
}

bool cqHitsMenuChild(CqObject& node, CqRect rect)
{
    return node.getVisible() && std::ranges::any_of(node.getChildren(), [&](CqObject* child) {
               return child->inRect(node.translateRectToChild(rect, child));
           });
}

bool CqMenuItem::inRect(CqRect rect)
{
    return CqChartSelectableObject::inRect(rect) || cqHitsMenuChild(*this, rect);
}

bool CqMenuItem::ptInRect(CqPoint point)
{
    return CqChartSelectableObject::ptInRect(point) || cqHitsMenuChild(*this, point);
}

// Painting.

void CqMenuItem::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    painter->saveState();
    painter->addRectanglePath(getContentRect());
    painter->setColor(m_isSelecting ? m_selectingBackgroundColor : m_originalBackgroundColor);
    // Soft edges would let the diagram shine through between the rows of a zoomed menu.
    painter->setAntialias(CqAntialiasStyle::None);
    painter->fill();
    // The marks have slanted lines, which need the soft edges again.
    painter->setAntialias(CqAntialiasStyle::Default);
    if (m_includeIcon && m_showIcon)
        paintIcon(*painter);
    if (m_includeSubMenuIcon && m_showSubMenuIcon)
        paintSubMenuIcon(*painter);
    painter->restoreState();

    // Setters leave the label where it was, so it is placed here, before the base class paints.
    placeLabel();
    CqChartSelectableObject::paint(config, dirty);
}

void CqMenuItem::paintIcon(CqPainter& painter)
{
    const CqRect content = getContentRect();
    const int size = m_iconWidth;
    if (m_icon) {
        const int y = content.y + (content.height - size) / 2;
        painter.drawImage(m_icon, CqRect(content.x, y, size, size), 1.0);
        return;
    }
    // Whole pixels, all of them.
    const double x = m_textMargin / 2 + m_iconMargin;
    const double y = content.height / 2;
    const int third = size / 3;
    // With the default measures and a height of 30 the tick runs from (9, 15) down to (13, 19) and
    // up to (21, 11).
    strokeMark(painter, m_tickColor, {{x, y}, {x + third, y + third}, {x + size, y - third}});
}

void CqMenuItem::paintSubMenuIcon(CqPainter& painter)
{
    const CqRect content = getContentRect();
    const int size = m_subMenuIconWidth;
    if (m_subMenuIcon) {
        const int y = content.y + (content.height - size) / 2;
        painter.drawImage(m_subMenuIcon, CqRect(content.x + content.width - size, y, size, size), 1.0);
        return;
    }
    const double x = content.width - m_subMenuIconMargin - size;
    const double y = content.height / 2;
    // For a width of 5 this is 4.5: in a row 155 wide and 30 high the arrow goes from (137, 10.5)
    // to its tip at (142, 15) and back to (137, 19.5).
    const double half = (size + 4) * 0.5; // of the arrow's height
    strokeMark(painter, m_arrowColor, {{x, y - half}, {x + size, y}, {x, y + half}});
}

/*
 * Draws one button of a toolbox and hands what the pointer does to that toolbox, which decides
 * what follows. The action says whether there is an icon column and a label, and the width, the
 * painting and the label's place go by the same two tests, so that they agree. Painting fills the
 * background, draws the icon, places the label in the room that is left and only then calls the
 * base class. The toolbox is looked up afresh for each event, since the button may have none.
 */
#include "widgets/CqToolboxItem.h"

#include "foundation/CqRounding.h"
#include "render/CqImage.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqLabel.h"
#include "widgets/CqToolbox.h"

namespace
{

constexpr int iconSize = 16; // pixels

} // namespace

CqToolboxItem::CqToolboxItem()
{
    parts().fixed(m_label, "m_label");
    // The chart around may have a click action of its own.
    registerEventResponder(CqEventResponderType::MouseUp, {CqEventKey::LeftButton},
                           [](CqEvent) { return false; });
}

// Text.

const CqFields<CqToolboxItem>& CqToolboxItem::fields()
{
    static const CqFields<CqToolboxItem> rows{
        {"m_iconWidth", &CqToolboxItem::m_iconWidth},
        {"m_textMargin", &CqToolboxItem::m_textMargin},
        {"m_label", &CqToolboxItem::m_label, &CqToolboxItem::takeLabel},
        {"m_isSelecting", &CqToolboxItem::m_isSelecting},
        {"m_originalBackgroundColor", &CqToolboxItem::m_originalBackgroundColor},
        {"m_selectingBackgroundColor", &CqToolboxItem::m_selectingBackgroundColor},
    };
    return rows;
}

void CqToolboxItem::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqToolboxItem::customSerializeTypeID()
{
    return "CqToolboxItem";
}

bool CqToolboxItem::customDeserialize()
{
    const bool isComplete = CqChartSelectableObject::customDeserialize();
    // Reads the button's own fields before it looks at `isComplete`: the other way round, a gap in
    // the base class's part would leave them unread.
    return fields().deserialize(*this, *this) && isComplete;
}

/// A label that is here already has read its part of the text and stays.
void CqToolboxItem::takeLabel(CqLabel* label)
{
    if (!m_label && isChild(label))
        m_label = label;
}

// The toolbox, and what the pointer does. It may delete the button over it: nothing here
// touches the button afterwards.

void CqToolboxItem::setToolbox(CqToolbox* toolbox)
{
    m_toolbox = toolbox;
}

bool CqToolboxItem::customMouseDown(CqEvent event, bool&)
{
    if (CqToolbox* const toolbox = getToolbox())
        toolbox->toolboxItemMouseDown(this, event);
    return true;
}

bool CqToolboxItem::pointerCame(CqEvent event)
{
    if (CqToolbox* const toolbox = getToolbox())
        toolbox->toolboxItemMouseEnter(this, event);
    return true;
}

bool CqToolboxItem::customMouseLeave(CqEvent event, bool&)
{
    if (CqToolbox* const toolbox = getToolbox())
        toolbox->toolboxItemMouseLeave(this, event);
    return true;
}

void CqToolboxItem::pointerLost()
{
    // Drops the highlight without going through the toolbox, so the pin has to be checked here. A
    // button without a toolbox loses it in any case.
    const CqToolbox* const toolbox = getToolbox();
    if (!toolbox || !toolbox->getPinToolbox())
        select(false);
}

std::function<void()> CqToolboxItem::obtainCallable() const
{
    return m_action ? m_action->getAction() : std::function<void()>();
}

void CqToolboxItem::showProviderIcon(const CqImage* icon)
{
    // `m_icon` points at the button's own copy, which lives as long as the button does. For null
    // the copy is emptied, too, so that the former icon's pixels are no longer held.
    m_providerIcon = icon ? *icon : CqImage();
    m_icon = icon ? &m_providerIcon : nullptr;
}

void CqToolboxItem::select(bool isSelecting)
{
    if (m_isSelecting == isSelecting)
        return;
    m_isSelecting = isSelecting;
    invalidate();
}

// What it shows.

bool CqToolboxItem::hasIconColumn() const
{
    return m_action && m_action->getShowIcon();
}

bool CqToolboxItem::hasLabel() const
{
    return m_action && m_action->getShowLabel() && m_label && !m_label->getText().empty();
}

double CqToolboxItem::obtainItemWidth()
{
    // With the default column of 26 and margin of 5, a text 40 wide gives 26 + 40 + 10 = 76, or 50
    // without the column. The column counts even while its image is missing.
    double width = hasIconColumn() ? m_iconWidth : 0.0;
    if (hasLabel())
        width += m_label->obtainTextSize().width + 2 * m_textMargin;
    return width;
}

void CqToolboxItem::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    painter->saveState();
    painter->addRectanglePath(getContentRect());
    painter->setColor(m_isSelecting ? m_selectingBackgroundColor : m_originalBackgroundColor);
    // Soft edges would let the chart shine through between the buttons of a zoomed toolbox.
    painter->setAntialias(CqAntialiasStyle::None);
    painter->fill();
    painter->restoreState();

    placeLabel(paintIcon(*painter));
    CqChartSelectableObject::paint(config, dirty);
}

/// Returns where the label may start: an icon that is missing leaves its room to it.
int CqToolboxItem::paintIcon(CqPainter& painter)
{
    if (!hasIconColumn() || !m_icon)
        return 0;
    const CqRect content = getContentRect();
    const CqRect place{content.x + (m_iconWidth - iconSize) / 2, content.y + (content.height - iconSize) / 2,
                       iconSize, iconSize};
    painter.drawImage(m_icon, place, 1.0);
    return m_iconWidth;
}

void CqToolboxItem::placeLabel(int left)
{
    if (!m_label || !m_action || !m_action->getShowLabel())
        return;
    m_label->setVisible(hasLabel());
    if (!hasLabel())
        return;
    const CqRect content = getContentRect();
    const double height = m_label->obtainTextSize().height;
    // In a content rectangle 76 wide from x = 0, an icon column of 26 and a margin of 5 put the
    // label at 31 with 76 - 10 - 26 = 40 left for it, just what `obtainItemWidth` counted. The
    // height is rounded up so that a fraction of a row isn't lost.
    m_label->setRect({content.x + m_textMargin + left,
                      cqFloorToInt((content.height - height) * 0.5 + content.y),
                      content.width - 2 * m_textMargin - left, cqCeilToInt(height)});
    m_label->layout();
}

/*
 * Lines up items against the right edge and runs the action of the one that is pressed. The items
 * are children and are also listed in m_items, from left to right; both must be kept in step. The
 * mouse handlers take an item and work on the whole row: entering one selects it and deselects the
 * others, leaving deselects it unless the toolbox is pinned, and a press hides the toolbox before
 * the action runs.
 */
#include "widgets/CqToolbox.h"

#include "chart/CqChartLabel.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqBackEnd.h"
#include "render/CqImageHelper.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqToolboxItem.h"

#include <algorithm>
#include <memory>

namespace
{

constexpr int itemHeight = 25; // pixels

void colorLabel(CqLabel& label, CqColor color)
{
    CqTextProperty property = label.getTextProperty();
    property.color = color;
    label.setTextProperty(property);
}

/// Whether an event is about the place where it happens. The end of a press or drag, and
/// keys, are for whoever waits for them.
bool isAboutItsPlace(const CqEvent& event)
{
    switch (event.type) {
    case CqEventType::MouseDown:
    case CqEventType::MouseMove:
    case CqEventType::MouseWheel:
    case CqEventType::MouseDoubleClick:
    case CqEventType::MouseDragEnter:
    case CqEventType::MouseDragOver:
        return true;
    case CqEventType::None:
    case CqEventType::MouseUp:
    case CqEventType::MouseDragging:
    case CqEventType::MouseDrop:
    case CqEventType::MouseDragLeave:
    case CqEventType::KeyDown:
    case CqEventType::KeyUp:
    case CqEventType::ControlSize:
    case CqEventType::ExternalDragging:
    case CqEventType::ExternalDrop:
        break;
    }
    return false;
}

} // namespace

CqToolbox::CqToolbox()
{
    parts().pool(m_items, "m_items").wired([this] {
        // The same back pointer that addItem gives to a new item.
        for (CqToolboxItem* item : m_items)
            item->setToolbox(this);
    });
}

// Text.

const CqFields<CqToolbox>& CqToolbox::fields()
{
    static const CqFields<CqToolbox> rows{
        // Whatever was open when the text was written is closed now.
        {"m_pinToolbox", &CqToolbox::m_pinToolbox,
         [](CqToolbox& toolbox, bool) { toolbox.m_pinToolbox = false; }},
        {"m_toolboxItemIndex", &CqToolbox::m_toolboxItemIndex},
        {"m_items", &CqToolbox::m_items},
        {"m_itemOriginalBackgroundColor", &CqToolbox::m_itemOriginalBackgroundColor},
        {"m_itemSelectingBackgroundColor", &CqToolbox::m_itemSelectingBackgroundColor},
        {"m_fontColor", &CqToolbox::m_fontColor},
    };
    return rows;
}

void CqToolbox::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqToolbox::customSerializeTypeID()
{
    return "CqToolbox";
}

bool CqToolbox::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    return fields().deserialize(*this, *this) && isComplete;
}

// Building.

void CqToolbox::prepareToolbox(std::vector<CqChartToolboxMenuContextAction*> actions)
{
    // The list holds plain pointers to children, so it is emptied before the children are cleared.
    m_items.clear();
    clearChildren(); // the press on one of them may have brought us here
    for (CqChartToolboxMenuContextAction* action : actions)
        addItem(action);
}

void CqToolbox::addItem(CqChartToolboxMenuContextAction* action)
{
    auto* const item = new CqToolboxItem;
    item->setToolbox(this);
    item->setAction(action);
    item->setOriginalBackgroundColor(m_itemOriginalBackgroundColor);
    item->setSelectingBackgroundColor(m_itemSelectingBackgroundColor);
    // A null action still gets an item, but one without icon and label. An icon also needs a
    // provider and a resource ID.
    if (action && action->getShowIcon() && m_imageResourceProvider && !action->getResourceID().empty()) {
        const std::unique_ptr<CqImageHelper> images(cqCreateImageHelper());
        item->showProviderIcon(images->imageFromResource(m_imageResourceProvider, action->getResourceID()));
    }
    if (action && action->getShowLabel() && !action->getLabel().empty()) {
        auto* const label = new CqChartLabel;
        label->getTextProperty().textOption = CqTextOption::SingleLineEllipsis;
        colorLabel(*label, m_fontColor);
        label->setText(action->getLabel());
        item->addChild(label);
        item->setLabel(label);
    }
    // Measured after icon and label have been set. The position is 0 until customLayout places the
    // item.
    item->setRect({0, 0, cqCeilToInt(item->obtainItemWidth()), itemHeight});
    m_items.push_back(item);
    addChild(item);
}

/// From the right edge to the left.
void CqToolbox::customLayout()
{
    const CqRect content = getContentRect();
    double right = cqMaxX(content);
    for (auto item = m_items.rbegin(); item != m_items.rend(); ++item) {
        const double width = (*item)->obtainItemWidth();
        // With 100 pixels and widths of 40, 30 and 50, the last item goes to 50 and the middle one
        // to 20; the first would start at -20 and is hidden.
        const bool fits = right - width >= content.x;
        (*item)->setVisible(fits);
        // Rounding the start down and the width up keeps neighbours flush: a width of 40.5 ending
        // at 100 starts at 59 and is 41 wide.
        if (fits)
            (*item)->setRect({cqFloorToInt(right - width), content.y, cqCeilToInt(width), itemHeight});
        // Subtracted for a hidden item too. The edge is then left of the content, so a narrower
        // item further left can't show up beyond a gap.
        right -= cqCeilToInt(width);
    }
}

// Events.

bool CqToolbox::shouldForwardEventToNeighbors(CqEvent event)
{
    // Presses, moves and the like stop here when they are over an item; on the empty part of the
    // toolbox they go on. Releases, drops and keys go on wherever they happen.
    return !isAboutItsPlace(event) || !isOverItem(event.getMousePoint());
}

bool CqToolbox::isOverItem(CqPoint point)
{
    // The point is in the toolbox's coordinates and has to be translated for each item, whose test
    // expects its own.
    return std::ranges::any_of(
        m_items, [&](CqToolboxItem* item) { return item->ptInRect(translatePointToChild(point, item)); });
}

bool CqToolbox::isForItems(const CqEvent& press)
{
    // Asks for the absence of the other buttons, so a press that names no button counts as well.
    return !press.containsEventKey(CqEventKey::RightButton)
        && !press.containsEventKey(CqEventKey::MiddleButton);
}

void CqToolbox::toolboxItemMouseDown(CqToolboxItem* item, CqEvent event)
{
    if (!isForItems(event))
        return;
    // The toolbox is hidden and its state reset before the action runs, because the action may
    // call prepareToolbox and so clear the items.
    hide(true);
    m_pinToolbox = false;
    m_toolboxItemIndex = -1;
    // Held in a local, so the function doesn't depend on the item while it runs, and nothing of
    // the toolbox is used after it. An item without a callable just closes the toolbox.
    if (const std::function<void()> action = item->obtainCallable())
        action();
}

void CqToolbox::toolboxItemMouseEnter(CqToolboxItem* entered, CqEvent)
{
    for (CqToolboxItem* item : m_items)
        item->select(item == entered);
}

void CqToolbox::toolboxItemMouseLeave(CqToolboxItem* item, CqEvent)
{
    // While pinned, the item stays selected until the mouse enters another one or the selections
    // are reset.
    if (!m_pinToolbox)
        item->select(false);
}

void CqToolbox::hide(bool resetSelections)
{
    if (!getVisible())
        return;
    // Must come before setVisible, since resetSelections does nothing on an invisible toolbox. The
    // parameter hides the method's name, hence the explicit this.
    if (resetSelections)
        this->resetSelections();
    setVisible(false);
    invalidate();
}

void CqToolbox::resetSelections()
{
    if (!getVisible())
        return;
    for (CqToolboxItem* item : m_items)
        item->select(false);
}

// Colours.

void CqToolbox::setItemOriginalBackgroundColor(CqColor color)
{
    // Kept for items that addItem makes later; the loop brings the present ones up to date. The
    // other two colours work the same way.
    m_itemOriginalBackgroundColor = color;
    for (CqToolboxItem* item : m_items)
        item->setOriginalBackgroundColor(color);
}

void CqToolbox::setItemSelectingBackgroundColor(CqColor color)
{
    m_itemSelectingBackgroundColor = color;
    for (CqToolboxItem* item : m_items)
        item->setSelectingBackgroundColor(color);
}

void CqToolbox::setFontColor(CqColor color)
{
    m_fontColor = color;
    for (CqToolboxItem* item : m_items)
        if (CqLabel* const label = item->getLabel())
            colorLabel(*label, color);
}

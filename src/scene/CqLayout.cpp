/*
 * Divides the content area into equal slices, with one space for each child, and lays the children
 * out in them. Each division builds a fresh set of spaces, moves the children over and only then
 * frees the former set. A leaving child loses its slice's space, because the layout owns it.
 */
#include "scene/CqLayout.h"

#include "foundation/CqRounding.h"
#include "render/CqScopedPainter.h"
#include "scene/CqChildWalk.h"

CqLayout::CqLayout()
{
    CqObject::setAlign(CqAlign::Client);
}

CqLayout::~CqLayout()
{
    // Must happen here: the base destructor runs after `m_childSpaces` has gone, and the children
    // would still point into it.
    deleteChildren();
}

// Text.

/// The type as a number: it may be none of the named ones.
void CqLayout::customSerialize()
{
    CqObject::customSerialize();
    serializeInt64("m_layoutType", static_cast<int>(m_layoutType));
}

std::string CqLayout::customSerializeTypeID()
{
    return "CqLayout";
}

bool CqLayout::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    // The read may have ended this node, so no member may be touched before this check.
    if (hasDiedInRead())
        return false;
    int type = 0;
    if (deserializeInt64("m_layoutType", type)) // older texts lack it
        setLayoutType(CqLayoutType(type));
    return isComplete;
}

// Children.

void CqLayout::setLayoutType(CqLayoutType type)
{
    if (m_layoutType == type)
        return;
    m_layoutType = type;
    setRequireToVerifyLayout(true);
}

bool CqLayout::addChild(CqObject* child)
{
    // Index -1 puts a new child in front, and so into the last slice.
    if (!addChild(child, -1))
        return false;
    if (child)
        child->setAlign(CqAlign::Client);
    return true;
}

void CqLayout::takeSpace(CqObject* child)
{
    child->setAlign(CqAlign::Custom);
    const auto* const slice = dynamic_cast<CqContentSpace*>(child->getSpace());
    // Only a slice of this layout is cleared here; any other space is left to the base class.
    if (slice && &slice->getContainer() == this)
        child->setSpace(nullptr);
    else
        CqObject::takeSpace(child);
}

void CqLayout::customLayout()
{
    if (m_children.empty())
        return;
    const CqRect content = getRectExcludePadding();
    const double count = static_cast<double>(m_children.size());
    CqSize slice{content.width, content.height};
    CqPoint step;
    switch (m_layoutType) {
    case CqLayoutType::SideBySide:
        // Rounding down keeps the slices inside the area: a width of 100 for three children gives
        // 33 each, with corners at 0, 33 and 66.
        step.x = slice.width = cqFloorToInt(content.width / count);
        break;
    case CqLayoutType::Stacked:
        step.y = slice.height = cqFloorToInt(content.height / count);
        break;
    default:
        return;
    }

    divideSpace(step);
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next()) {
        const CqRect rect = child->getRect();
        const CqSize size = child->getAlign() == CqAlign::Client ? slice : CqSize(rect.width, rect.height);
        // The slice's offset is already in the child's space, so each child starts at (0, 0).
        child->setRect({0, 0, size.width, size.height});
        child->layout();
    }
}

/// Gives each child its slice's space. The former ones go when nobody is left in
/// them.
void CqLayout::divideSpace(CqPoint step)
{
    // The new spaces grow in a local list, so the former ones stay alive while `setSpace` moves
    // each child and its descendants out of them.
    std::vector<std::unique_ptr<CqContentSpace>> spaces;
    CqPoint corner;
    for (CqObject* child : m_children) {
        auto& space = spaces.emplace_back(std::make_unique<CqContentSpace>(*this));
        space->setParent(getSpace());
        space->setRelativeOrigin(corner);
        child->setSpace(space.get());
        corner += step;
    }
    m_childSpaces = std::move(spaces);
}

void CqLayout::paint(CqPaintConfig* config, CqRect dirty)
{
    const CqScopedPainter painter(config, this); // opens the space in which those of the children lie
    paintChildren(config, dirty);
}

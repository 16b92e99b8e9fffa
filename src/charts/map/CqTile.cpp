/*
 * Shows one node of the hierarchy as a tile: its layout, fill and border, its colour, its tooltip
 * and the drags over it. Layout makes tiles for the children of the node, and these do the same
 * with theirs. Another node drops whatever was made for the last one. Colours and tooltip texts
 * can change without a layout, and then go down through the tiles that exist.
 */
#include "charts/map/CqTile.h"

#include "chart/CqChartDataPath.h"
#include "charts/map/CqTreeMapChartDimensionInfo.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"

CqTile::CqTile() : CqHintDelegate(this), CqChartDataAction(this)
{
    // What a text brings here has no node: the next layout makes all anew.
    const auto clear = [this] { setDimensionInfo(m_dimensionInfo); };
    parts()
        .derived([clear] {
            clear();
            return std::vector<CqObject*>();
        })
        .wired(clear);
}

std::string CqTile::customSerializeTypeID()
{
    return "CqTile";
}

bool CqTile::isRoot() const
{
    return m_dimensionInfo && m_dimensionInfo->m_depth == 0;
}

bool CqTile::isLeaf() const
{
    return m_dimensionInfo && m_dimensionInfo->isLeaf() && !isRoot();
}

void CqTile::setDimensionInfo(CqTreeMapChartDimensionInfo* info)
{
    // Labels and child tiles are children of this one, so the pointers to them are reset together
    // with clearChildren. The tooltip goes too, as it holds texts of the node before.
    m_dimensionInfo = info;
    m_childTiles.clear();
    m_dimensionLabel = m_nameLabel = m_valueLabel = {};
    m_hintInfo.reset();
    clearChildren();
}

CqChartDataPath* CqTile::createDataPath()
{
    auto* const path = new CqChartDataPath;
    if (m_dimensionInfo)
        path->m_indexPath = m_dimensionInfo->m_indexPath;
    return path;
}

// Layout and painting.

/// The title comes last: it lies over the first child and takes some of its room.
void CqTile::customLayout()
{
    // The title needs the child tiles that the second step makes. They share the whole rectangle,
    // while texts keep to the content within the padding.
    const CqRect content = getContentRect();
    _layoutLabel(content);
    _layoutChildTile(getBoundingRect());
    _layoutDimensionLabel(content);
}

void CqTile::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    const CqDoubleRect bounds = getBoundingRect();
    // Tiles around others aren't filled, since the children, painted last, bring their own colour.
    if (m_dimensionInfo && m_dimensionInfo->isLeaf()) {
        painter->setColor(obtainPaintColor(*config));
        painter->addRectanglePath(bounds);
        painter->fill();
    }
    if (obtainPaintBorder(*config)) {
        painter->setColor(getBorderColor());
        painter->addRectanglePath(bounds);
        painter->stroke();
    }
    paintChildren(config, dirty);
}

void CqTile::setColorSeries(std::vector<CqColor> series)
{
    if (series.empty())
        return;
    // Colours start again when there are more tiles than colours: of three, the fourth tile gets
    // the first.
    for (std::size_t i = 0; i < m_childTiles.size(); ++i)
        m_childTiles[i]->_setColorDeep(series[i % series.size()]);
}

void CqTile::_setColorDeep(CqColor color)
{
    // Below the root, tiles are made with the colour of the tile around them, so where it is
    // unchanged, those within need no visit.
    if (color == m_originalColor)
        return;
    setColor(color);
    updateGrounds();
    if (m_hintInfo)
        m_hintInfo->titleSymbolColor = color;
    for (CqTile* tile : m_childTiles)
        tile->_setColorDeep(color);
}

// The tooltip.

void CqTile::_prepareHintInfo()
{
    // Needs a node, which pointerMoved makes sure of by asking isLeaf first.
    m_hintInfo = std::make_unique<CqHintInfo>(true);
    m_hintInfo->defaultDirection = CqPosition::BottomRight;
    m_hintInfo->showTitleSymbol = true;
    m_hintInfo->titleSymbolColor = m_originalColor;
    m_hintInfo->titleSymbolStyle = CqSymbolStyle::Rectangle;
    m_hintInfo->title = m_dimensionInfo->obtainFullName();
    m_hintInfo->addFigures(m_dimensionInfo->obtainValueAndPercentage());
}

void CqTile::refreshHintRowInfoDeep()
{
    // A tooltip that wasn't made yet takes the current texts when it first shows. The front row is
    // the one that addFigures made.
    if (m_hintInfo) {
        m_hintInfo->title = m_dimensionInfo->obtainFullName();
        m_hintInfo->rowInfos.front().value = m_dimensionInfo->obtainValueAndPercentage();
    }
    for (CqTile* tile : m_childTiles)
        tile->refreshHintRowInfoDeep();
}

/// The first move over a tile is an enter, and there the tooltip must follow already.
bool CqTile::pointerCame(CqEvent event)
{
    const bool mustRepaint = CqChartSelectableObject::pointerCame(event);
    return pointerMoved(event) || mustRepaint;
}

bool CqTile::pointerMoved(CqEvent event)
{
    if (!isLeaf())
        return false;
    if (!m_hintInfo)
        _prepareHintInfo();
    showHint(event.getMousePoint(), &event, m_hintInfo.get());
    return false; // the tile looks as before
}

/// Between two tiles the tooltip stays.
bool CqTile::customMouseLeave(CqEvent event, bool& route)
{
    // Asked before the base class handles the event. Leaving a tile within the root doesn't hide
    // the tooltip.
    const bool mustHide = isRoot();
    const bool mustRepaint = CqChartSelectableObject::customMouseLeave(event, route);
    if (mustHide)
        hideHint();
    return mustRepaint;
}

// Drags.

bool CqTile::shouldTriggerMouseDragging(CqEvent event)
{
    // Tiles within the root answer false here and in the next two, whatever the base class would
    // say.
    return isRoot() && CqChartSelectableObject::shouldTriggerMouseDragging(event);
}

bool CqTile::shouldTriggerMouseDragEnter(CqEvent event)
{
    return isRoot() && CqChartSelectableObject::shouldTriggerMouseDragEnter(event);
}

bool CqTile::shouldTriggerMouseDragOver(CqEvent event)
{
    return isRoot() && CqChartSelectableObject::shouldTriggerMouseDragOver(event);
}

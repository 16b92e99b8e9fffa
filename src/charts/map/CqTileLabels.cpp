#include "charts/map/CqTile.h"
#include "charts/map/CqTileText.h"
#include "charts/map/CqTreeMapChart.h"
#include "charts/map/CqTreeMapChartDimensionInfo.h"
#include "foundation/CqGeometry.h"
#include "render/CqDigits.h"
#include "render/CqLayoutHelper.h"
#include "render/CqLetterWidths.h"

#include <algorithm>

namespace
{

// Pixels.
constexpr int fontSize = 13;
constexpr int titleMargin = 4; // behind its last letter
constexpr int valueMargin = 8; // between a name and the value beside it

/// The least that says something.
std::string shorten(const std::string& name)
{
    const std::size_t first = CqLetterWidths::letterAt(name, 0).size();
    return name.substr(0, first + CqLetterWidths::letterAt(name, first).size()) + "…";
}

/// Where lines stand in a low tile, from the top of its content on: only their letters need the room. Nothing where there
/// is none.
std::optional<int> placeInLowTile(int room, int height, int lineHeight)
{
    const int free = room - height;
    if (free < -2 * cqSpareOfLine(lineHeight))
        return {};
    return std::min(0, free / 2);
}

} // namespace

/// Makes the label, and measures a text that is new. Names may be shortened, values may not.
void CqTile::updateCaption(Caption& caption, const std::string& text, bool isValue)
{
    if (!caption.label) {
        caption.label = new CqTileText;
        CqTextProperty& property = caption.label->getTextProperty();
        property.font.fontSize = fontSize;
        property.font.isBold = isValue;
        property.textOption = isValue ? CqTextOption::SingleLine : CqTextOption::SingleLineEllipsis;
        property.color = m_parentChart->getTextColor();
        addChild(caption.label);
        updateGrounds();
    }
    if (caption.label->getText() == text)
        return;
    CqLayoutHelper& helper = cqSharedLayoutHelper();
    const CqTextProperty& property = caption.label->getTextProperty();
    const CqDoubleSize size = helper.getTextSize(text, property);
    const double shortest = isValue ? size.width : helper.getTextSize(shorten(text), property).width;
    caption.textWidth = cqCeilToInt(size.width);
    caption.width = cqCeilToInt(std::min(size.width, shortest));
    caption.height = cqCeilToInt(size.height);
    caption.label->setText(text);
}

/// Labels lie on the tile, and a title on its first child, which has the same colour.
void CqTile::updateGrounds()
{
    for (const Caption& caption : {m_dimensionLabel, m_nameLabel, m_valueLabel})
        if (caption.label)
            caption.label->setGround(m_originalColor, CqTreeMapChart::defaultTextColor);
    if (!m_dimensionLabel.label)
        return;
    const bool isOverEdges = !m_childTiles.front()->isLeaf();
    m_dimensionLabel.label->setBackgroundColor(isOverEdges ? m_originalColor : CqColor(0, 0, 0, 0.0));
}

/// Titles of the tiles around this one may reach over several tiles.
bool CqTile::isUnderTitle(CqRect place)
{
    for (CqTile* tile = this; auto* const outer = dynamic_cast<CqTile*>(tile->getParent()); tile = outer) {
        place = cqOffsetRect(place, tile->getRect().x, tile->getRect().y);
        CqChartLabel* const title = outer->m_dimensionLabel.label;
        if (title && title->getVisible() && !cqIsEmptyRect(cqIntersectionRect(title->getRect(), place)))
            return true;
    }
    return false;
}

/// The first one with room shows: where value and percentage don't have it, the value comes first.
std::vector<std::string> CqTile::obtainFigures() const
{
    std::vector<std::string> figures;
    if (m_parentChart->getShowValue() && m_parentChart->getShowPercentage())
        figures.push_back(m_dimensionInfo->obtainValueAndPercentage());
    if (m_parentChart->getShowValue())
        figures.push_back(m_dimensionInfo->m_valueText);
    else if (m_parentChart->getShowPercentage())
        figures.push_back(m_dimensionInfo->m_percentageText);
    return figures;
}

void CqTile::_layoutLabel(CqRect rect)
{
    if (!isLeaf() || !m_parentChart)
        return;
    const bool hasRoom = rect.width > 0 && m_maxTextAreaHeight > 0;
    if (hasRoom && showTexts(rect)) // most tiles of a large map have none, and measure nothing
        return;
    for (const Caption& caption : {m_nameLabel, m_valueLabel})
        if (caption.label)
            caption.label->setVisible(false);
}

/// Names come first: a value shows with its name, or where names aren't wanted.
bool CqTile::showTexts(CqRect rect)
{
    const bool hasName = m_parentChart->getShowLabel();
    updateCaption(m_nameLabel, m_dimensionInfo->m_name, false);
    for (const std::string& figures : obtainFigures()) {
        updateCaption(m_valueLabel, figures, true);
        if (hasName ? showTexts(rect, Texts::Stacked) || showTexts(rect, Texts::SideBySide)
                    : showTexts(rect, Texts::Value))
            return true;
    }
    return hasName && showTexts(rect, Texts::Name);
}

/// False where they have no room.
bool CqTile::showTexts(CqRect rect, Texts texts)
{
    const bool hasName = texts != Texts::Value, hasValue = texts != Texts::Name;
    CqRect name(rect.x, 0, rect.width, hasName ? m_nameLabel.height : 0);
    CqRect value(rect.x, name.height, m_valueLabel.width, hasValue ? m_valueLabel.height : 0);
    if (texts == Texts::SideBySide) {
        name.width = m_nameLabel.textWidth + valueMargin;
        name.height = value.height = std::max(name.height, value.height);
        value.x += name.width;
        value.y = 0;
    }
    const std::optional<int> top = obtainTextTop(rect, std::max(cqMaxY(name), cqMaxY(value)));
    if (!top || (hasName && m_nameLabel.width > rect.width) || (hasValue && cqMaxX(value) > cqMaxX(rect)))
        return false;
    name.y += *top;
    value.y += *top;
    if (isUnderTitle(name) || isUnderTitle(value))
        return false;
    m_nameLabel.label->setRect(name);
    m_nameLabel.label->setVisible(hasName);
    if (m_valueLabel.label) { // not before figures are wanted
        m_valueLabel.label->setRect(value);
        m_valueLabel.label->setVisible(hasValue);
    }
    return true;
}

/// Of a leaf: at the top, or within a group at the bottom, where lines need all of their room below its title. Nothing
/// where there is none.
std::optional<int> CqTile::obtainTextTop(CqRect rect, int height) const
{
    const bool isInGroup = m_dimensionInfo->m_depth > 1;
    if (isInGroup && m_maxTextAreaHeight < height)
        return {};
    if (isInGroup)
        return rect.y + rect.height - height;
    const auto top = placeInLowTile(rect.height, height, std::max(m_nameLabel.height, m_valueLabel.height));
    return top ? std::optional(rect.y + *top) : top;
}

/// Over the first child, whose text area ends below it. That child may have a title, too, and so on.
void CqTile::_layoutDimensionLabel(CqRect rect)
{
    if (m_childTiles.empty() || isRoot() || !m_parentChart)
        return;
    CqTile& first = *m_childTiles.front();
    const int titlesAbove = rect.height - m_maxTextAreaHeight;
    const int width = first.getContentRect().width;
    const int room = first.getContentRect().height - titlesAbove;
    first.setMaxTextAreaHeight(room);
    if (width <= 0 || room <= 0) {
        if (m_dimensionLabel.label)
            m_dimensionLabel.label->setVisible(false);
        return;
    }
    updateCaption(m_dimensionLabel, m_dimensionInfo->m_name, false);
    const int height = m_dimensionLabel.height;
    const std::optional<int> top = placeInLowTile(room, height, height);
    const CqRect title(rect.x, rect.y + titlesAbove + top.value_or(0),
                       std::min(width, m_dimensionLabel.textWidth + titleMargin), height);
    const bool isShown =
        m_parentChart->getShowLabel() && width >= m_dimensionLabel.width && top && !isUnderTitle(title);
    m_dimensionLabel.label->setRect(title);
    m_dimensionLabel.label->setVisible(isShown);
    if (isShown)
        first.setMaxTextAreaHeight(room - height);
}

void CqTile::layoutLabelsDeep()
{
    const CqRect content = getContentRect();
    _layoutLabel(content);
    _layoutDimensionLabel(content);
    for (CqTile* tile : m_childTiles)
        tile->layoutLabelsDeep();
}

void CqTile::setTextColorDeep(const CqColor& color)
{
    for (const Caption& caption : {m_dimensionLabel, m_nameLabel, m_valueLabel}) {
        if (!caption.label)
            continue;
        caption.label->getTextProperty().color = color;
        caption.label->setRequireToVerifyLayout(true);
    }
    for (CqTile* tile : m_childTiles)
        tile->setTextColorDeep(color);
}

#include "chart/CqChartLabel.h"
#include "charts/map/CqTile.h"
#include "charts/map/CqTreeMapChart.h"
#include "charts/map/CqTreeMapChartDimensionInfo.h"
#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"

#include <algorithm>

namespace
{

constexpr int fontSize = 13; // pixels

} // namespace

/// Makes the label, and measures a text that is new. Names may be shortened, values may not.
void CqTile::updateCaption(Caption& caption, const std::string& text, bool isValue)
{
    if (!caption.label) {
        caption.label = new CqChartLabel;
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
    const double shortest = isValue ? size.width : helper.getTextSize("...", property).width;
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
}

std::string CqTile::obtainValueText() const
{
    const bool showValue = m_parentChart->getShowValue();
    const bool showPercentage = m_parentChart->getShowPercentage();
    if (showValue && showPercentage)
        return m_dimensionInfo->obtainValueAndPercentage();
    return showValue     ? m_dimensionInfo->m_valueText
        : showPercentage ? m_dimensionInfo->m_percentageText
                         : std::string();
}

/// Name and value of a leaf: at the top, and at the bottom in a tile with a title.
void CqTile::_layoutLabel(CqRect rect)
{
    if (!isLeaf() || !m_parentChart)
        return;
    if (rect.width <= 0 || m_maxTextAreaHeight <= 0) { // most of a large map: measures nothing
        for (const Caption& caption : {m_nameLabel, m_valueLabel})
            if (caption.label)
                caption.label->setVisible(false);
        return;
    }
    updateCaption(m_nameLabel, m_dimensionInfo->m_name, false);
    updateCaption(m_valueLabel, obtainValueText(), true);

    const int nameHeight = m_nameLabel.height;
    const int valueHeight = m_valueLabel.height;
    const bool showName =
        m_parentChart->getShowLabel() && rect.width >= m_nameLabel.width && m_maxTextAreaHeight >= nameHeight;
    const bool showValue = (m_parentChart->getShowValue() || m_parentChart->getShowPercentage())
        && rect.width >= m_valueLabel.width && m_maxTextAreaHeight >= valueHeight + nameHeight;

    int nameTop = rect.y;
    int valueTop = showName ? rect.y + nameHeight : rect.y;
    if (m_dimensionInfo->m_depth > 1) {
        valueTop = rect.y + rect.height - valueHeight;
        nameTop = (showValue ? valueTop : rect.y + rect.height) - nameHeight;
    }
    m_nameLabel.label->setRect({rect.x, nameTop, rect.width, nameHeight});
    m_nameLabel.label->setVisible(showName);
    m_valueLabel.label->setRect({rect.x, valueTop, m_valueLabel.width, valueHeight});
    m_valueLabel.label->setVisible(showValue);
}

/// Over the leaf in the corner, as its edges would strike it through, and above the titles of the tiles between.
/// What they and the leaf have for texts ends below it.
void CqTile::_layoutDimensionLabel(CqRect rect)
{
    if (m_childTiles.empty() || isRoot() || !m_parentChart)
        return;
    CqTile& first = *m_childTiles.front();
    const CqSize title = obtainTitleRoom();
    const int titlesAbove = rect.height - m_maxTextAreaHeight;
    const int room = first.getContentRect().height - titlesAbove;
    first.setMaxTextAreaHeight(room);
    if (title.width <= 0 || title.height <= titlesAbove) {
        if (m_dimensionLabel.label)
            m_dimensionLabel.label->setVisible(false);
        return;
    }
    updateCaption(m_dimensionLabel, m_dimensionInfo->m_name, false);
    const int height = m_dimensionLabel.height;
    const bool isShown = m_parentChart->getShowLabel() && title.width >= m_dimensionLabel.width
        && title.height >= titlesAbove + height;
    m_dimensionLabel.label->setRect({rect.x, rect.y + titlesAbove, title.width, height});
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

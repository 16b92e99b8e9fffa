/*
 * Shows one line of text in a bordered box, with an arrow at the right. The text is kept twice:
 * m_text is what gets saved, the child label is what gets drawn, and setText() keeps the two
 * alike, after reading, too. customLayout() divides the width between label and arrow and decides
 * whether paint() draws the arrow.
 */
#include "charts/filter/CqControlChartComboBox.h"

#include "chart/CqChartLabel.h"
#include "foundation/CqGeometry.h"
#include "render/CqLayoutHelper.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"

#include <algorithm>
#include <utility>

namespace
{

constexpr int margin = 5; // pixels around the content

} // namespace

CqControlChartComboBox::CqControlChartComboBox() : m_textLabel(new CqChartLabel)
{
    setPadding({margin, margin, margin, margin});
    CqTextProperty property;
    property.textOption = CqTextOption::SingleLineEllipsis;
    m_textLabel->setTextProperty(property);
    m_textLabel->setGround({}, property.color);
    addChild(m_textLabel);
    setShowBorder(true);
    parts().fixed(m_textLabel);
}

// Text.

void CqControlChartComboBox::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    serializeString("m_text", m_text);
}

std::string CqControlChartComboBox::customSerializeTypeID()
{
    return "CqControlChartComboBox";
}

bool CqControlChartComboBox::customDeserialize()
{
    const bool isComplete = CqChartSelectableObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    // Preset, so that a read which finds nothing and leaves the variable alone keeps the present
    // text.
    std::string text = m_text;
    const bool hasText = deserializeString("m_text", text);
    setText(std::move(text)); // in any case: the label has been read, too, and may say something else
    return isComplete && hasText;
}

void CqControlChartComboBox::setText(std::string text)
{
    m_text = std::move(text);
    m_textLabel->setText(m_text);
}

void CqControlChartComboBox::setTextColor(CqColor color)
{
    // Changed in a copy of the whole property, which keeps the ellipsis that the constructor has
    // set.
    CqTextProperty property = m_textLabel->getTextProperty();
    property.color = color;
    m_textLabel->setTextProperty(property);
}

// Looks.

int CqControlChartComboBox::obtainLeastHeight() const
{
    return cqCeilToInt(cqLineHeight(m_textLabel->getTextProperty()));
}

/// A low box gives up its margins above and below the text.
void CqControlChartComboBox::customLayout()
{
    const CqRect content = getContentRect();
    // With 10 pixels between the margins of a box 20 high and a line of 17, the label gets 17 and
    // starts at (20 - 17) / 2 = 1.
    const int textHeight = std::max(content.height, obtainLeastHeight());
    m_arrowRect.x = cqMaxX(content) - m_arrowRect.width;
    m_arrowRect.y = content.y + (content.height - m_arrowRect.height) / 2;
    m_showArrow = cqContainsRect(content, m_arrowRect);
    // Equal widths would leave the label none.
    m_textLabel->setVisible(content.width > m_arrowRect.width);
    m_textLabel->setRect(
        {content.x, (getRect().height - textHeight) / 2, content.width - m_arrowRect.width, textHeight});
}

void CqControlChartComboBox::paint(CqPaintConfig* config, CqRect dirty)
{
    CqChartSelectableObject::paint(config, dirty);
    if (!m_showArrow)
        return;
    const CqScopedPainter painter(config, this);
    const CqRect arrow = m_arrowRect;
    painter->setColor(m_arrowColor);
    // For an arrow at 0, 0 with its 6 by 6 pixels: from 0, 2 down to 3, 6 and up to 6, 2.
    painter->setStartPoint(arrow.x, arrow.y + 2);
    painter->addLinePath(arrow.x + arrow.width / 2, cqMaxY(arrow));
    painter->addLinePath(cqMaxX(arrow), arrow.y + 2);
    painter->stroke();
}

/*
 * Draws a gradient bar with a label for the value at each end. The labels are children placed by
 * customLayout, while paintBar draws the bar itself; both measure from the content rectangle with
 * the constants below, which keeps them aligned. Label styles pass through styleLabels, whose left
 * and right alignments are also the marks by which tellLabelsApart knows the labels after a read.
 */
#include "widgets/CqLineGradientLegend.h"

#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "widgets/CqLabel.h"

namespace
{

// Pixels.
constexpr int margin = 5; // around the bar, and beside the labels
constexpr int barHeight = 10;
// 5 + 10 + 5: the labels start 20 pixels below the content's top.
constexpr int labelTop = margin + barHeight + margin;
constexpr int labelHeight = 10;

} // namespace

CqLineGradientLegend::CqLineGradientLegend() : m_minLabel(new CqLabel), m_maxLabel(new CqLabel)
{
    addChild(m_minLabel);
    addChild(m_maxLabel);
    parts().fixed(m_minLabel).fixed(m_maxLabel).wired([this] { tellLabelsApart(); });

    // Styles the labels alone: m_textProperty keeps its defaults, and a later setTextProperty
    // replaces the ellipsis option, too.
    CqTextProperty property;
    property.textOption = CqTextOption::SingleLineEllipsis;
    styleLabels(property);
}

/// A text may have the labels in the other order. Their alignments say who is who.
void CqLineGradientLegend::tellLabelsApart()
{
    // Only a full reversal swaps the pointers; with two equal alignments the order stays.
    if (m_minLabel->getTextProperty().textAlign == CqTextAlign::Right
        && m_maxLabel->getTextProperty().textAlign == CqTextAlign::Left)
        std::swap(m_minLabel, m_maxLabel);
}

void CqLineGradientLegend::styleLabels(CqTextProperty property)
{
    property.textAlign = CqTextAlign::Left;
    m_minLabel->setTextProperty(property);
    property.textAlign = CqTextAlign::Right;
    m_maxLabel->setTextProperty(property);
}

void CqLineGradientLegend::setTextProperty(CqTextProperty property)
{
    m_textProperty = property;
    styleLabels(property);
}

void CqLineGradientLegend::setMinLabelValue(const std::string& value)
{
    m_minLabelValue = value;
    m_minLabel->setText(value);
}

void CqLineGradientLegend::setMaxLabelValue(const std::string& value)
{
    m_maxLabelValue = value;
    m_maxLabel->setText(value);
}

void CqLineGradientLegend::customLayout()
{
    const CqRect content = getContentRect();
    // Rounds down: a width of 101 gives 50, so the labels span 5 to 50 and 50 to 95.
    const int half = content.width / 2;
    m_minLabel->setRect({content.x + margin, content.y + labelTop, half - margin, labelHeight});
    m_maxLabel->setRect({content.x + half, content.y + labelTop, half - margin, labelHeight});
    for (CqLabel* label : {m_minLabel, m_maxLabel})
        label->setGround({}, CqTextProperty().color);
}

void CqLineGradientLegend::paint(CqPaintConfig* config, CqRect dirty)
{
    CqObject::paint(config, dirty);
    paintBar(config); // after the background, which would hide it
}

void CqLineGradientLegend::paintBar(CqPaintConfig* config)
{
    const CqRect content = getContentRect();
    const int width = content.width - 2 * margin;
    // A content width of 10 or less is all margin.
    if (width <= 0)
        return;
    CqScopedPainter painter(config, this);
    painter->beginLinearGradientPattern(0.0, 0.0, width, 0.0, CqSourceOperator::Over);
    painter->addGradientPatternColorStop(m_minColor, 0.0);
    painter->addGradientPatternColorStop(m_maxColor, 1.0);
    painter->addRectanglePath(content.x + margin, content.y + margin, width, barHeight);
    painter->usePattern();
    painter->fill();
    painter->endPattern();
}

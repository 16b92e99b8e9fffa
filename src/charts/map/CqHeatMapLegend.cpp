/*
 * Draws a colour bar with a text for each end, and works out how much room they need. The setters
 * here store values and texts, and a changed text asks for a new layout. customLayout then turns
 * the style and the content rectangle into m_barRect and the rectangles of both labels, and paint
 * fills m_barRect with a gradient of the stored colours. Texts must be set before obtainThickness,
 * hasRoomForBoth or the layout run, since these measure them.
 */
#include "charts/map/CqHeatMapLegend.h"

#include "chart/CqChartDataFormat.h"
#include "chart/CqChartLabel.h"
#include "charts/map/CqHeatMapChartDataUser.h"
#include "foundation/CqDecimals.h"
#include "foundation/CqGeometry.h"
#include "render/CqLayoutHelper.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"

#include <algorithm>

namespace
{

// Pixels.
constexpr int barThickness = 10;
constexpr int barMargin = 5; // on both sides
constexpr int textMargin = 5;

constexpr const char* missingText = "--";

bool isValue(double value)
{
    return CqHeatMapChartDataUser::isValue(value);
}

int widthOf(CqChartLabel& label)
{
    // Rounded up, as a rectangle narrower than its text by a fraction of a pixel could shorten it.
    return cqCeilToInt(label.obtainTextSize().width);
}

CqChartLabel* createLabel()
{
    auto* const label = new CqChartLabel;
    CqTextProperty property;
    property.textOption = CqTextOption::SingleLineEllipsis;
    label->setTextProperty(property);
    label->setGround({}, cqCaptionColor);
    return label;
}

} // namespace

CqHeatMapLegend::CqHeatMapLegend() : m_minLabel(createLabel()), m_maxLabel(createLabel())
{
    addChild(m_minLabel);
    addChild(m_maxLabel);
    // Needs both labels, so it can't come before they are created in the initialiser list.
    setLabelStyles(CqTextAlign::Left, CqTextAlign::Right);
    parts().fixed(m_minLabel, "m_minLabel").fixed(m_maxLabel, "m_maxLabel");
}

// Text.

const CqFields<CqHeatMapLegend>& CqHeatMapLegend::fields()
{
    static const CqFields<CqHeatMapLegend> rows{
        {"m_minLabel", &CqHeatMapLegend::m_minLabel},
        {"m_maxLabel", &CqHeatMapLegend::m_maxLabel},
        {"m_isDiverging", &CqHeatMapLegend::m_isDiverging},
        {"m_minColor", &CqHeatMapLegend::m_minColor},
        {"m_centerColor", &CqHeatMapLegend::m_centerColor},
        {"m_maxColor", &CqHeatMapLegend::m_maxColor},
        {"m_labelColor", &CqHeatMapLegend::m_labelColor},
        {"m_textProperty", &CqHeatMapLegend::m_textProperty},
        {"m_minLabelValue", &CqHeatMapLegend::m_minLabelValue},
        {"m_maxLabelValue", &CqHeatMapLegend::m_maxLabelValue},
        {"m_style", &CqHeatMapLegend::m_style},
        {"m_barRect", &CqHeatMapLegend::m_barRect},
    };
    return rows;
}

void CqHeatMapLegend::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqHeatMapLegend::customSerializeTypeID()
{
    return "CqHeatMapLegend";
}

/// The labels bring their own texts.
bool CqHeatMapLegend::customDeserialize()
{
    runAfterRead([this] {
        setRequireToVerifyLayout(true);
        invalidate();
    });
    const bool isComplete = CqObject::customDeserialize();
    return fields().deserialize(*this, *this) && isComplete;
}

// Labels.

void CqHeatMapLegend::setMinLabelValue(double value)
{
    m_minLabelValue = value;
    setText(*m_minLabel, isValue(value) ? cqFigureText(value, 2) : missingText);
}

void CqHeatMapLegend::setMaxLabelValue(double value)
{
    m_maxLabelValue = value;
    setText(*m_maxLabel, isValue(value) ? cqFigureText(value, 2) : missingText);
}

void CqHeatMapLegend::setLabelValues(double min, double max, const CqChartDataFormat& format)
{
    // Stored here rather than through the single setters, which would first write the texts with
    // two decimals. Calling one of those later replaces the caller's format for its label.
    m_minLabelValue = min;
    m_maxLabelValue = max;
    setText(*m_minLabel, isValue(min) ? format.formatNumber(min) : missingText);
    setText(*m_maxLabel, isValue(max) ? format.formatNumber(max) : missingText);
}

/// Each text has as much room as the other one leaves.
void CqHeatMapLegend::setText(CqChartLabel& label, const std::string& text)
{
    // The same text takes the same room, so an unchanged one costs no layout.
    if (label.getText() == text)
        return;
    label.setText(text);
    setRequireToVerifyLayout(true);
}

void CqHeatMapLegend::setLabelColor(CqColor color)
{
    m_labelColor = color;
    // Passes on the alignments that the labels have now, because they depend on the style of the
    // last layout.
    setLabelStyles(m_minLabel->getTextProperty().textAlign, m_maxLabel->getTextProperty().textAlign);
}

void CqHeatMapLegend::setLabelStyles(CqTextAlign minAlign, CqTextAlign maxAlign)
{
    const auto set = [this](CqChartLabel& label, CqTextAlign align) {
        // Changes a copy of the label's own property, so that its ellipsis option and the rest
        // survive.
        CqTextProperty property = label.getTextProperty();
        property.textAlign = align;
        property.color = m_labelColor;
        label.setTextProperty(property);
    };
    set(*m_minLabel, minAlign);
    set(*m_maxLabel, maxAlign);
}

// Layout and painting.

int CqHeatMapLegend::obtainTextHeight() const
{
    // One line of the minimum's label stands for both, which createLabel sets up alike.
    return cqCeilToInt(cqLineHeight(m_minLabel->getTextProperty()));
}

int CqHeatMapLegend::obtainThickness() const
{
    // Below a horizontal bar the texts share one line, beside a vertical one the wider text
    // counts. With a line of 14 pixels, the first needs 10 + 2 * 5 + 14 + 5 = 39; with texts of 30
    // and 24, the second needs 10 + 2 * 5 + 30 + 5 = 55.
    const int text = m_style == CqArrangement::Horizontal
        ? obtainTextHeight()
        : std::max(widthOf(*m_minLabel), widthOf(*m_maxLabel));
    return barThickness + 2 * barMargin + text + textMargin;
}

bool CqHeatMapLegend::hasRoomForBoth(int width) const
{
    // Texts of 30 and 40 pixels need 75, with the margin between them.
    return widthOf(*m_minLabel) + textMargin + widthOf(*m_maxLabel) <= width;
}

void CqHeatMapLegend::customLayout()
{
    const CqRect content = getContentRect();
    const int textHeight = obtainTextHeight();
    // Beside a vertical bar, each text needs its line within its own half: lines of 14 pixels fit
    // a height of 28, but not one of 27, whose half is 13. Both labels show or neither does.
    const bool hasRoom =
        m_style == CqArrangement::Vertical ? textHeight <= content.height / 2 : hasRoomForBoth(content.width);
    m_minLabel->setVisible(hasRoom); // a shortened or covered figure would be a wrong one
    m_maxLabel->setVisible(hasRoom);
    if (m_style == CqArrangement::Horizontal) {
        m_barRect = {content.x, content.y + barMargin, content.width, barThickness};
        CqRect minRect, maxRect;
        // The minimum gets just the width of its text, the maximum all the rest: of 200 pixels, 30
        // and 170. Right alignment then puts the maximum under the end of the bar.
        cqDivideRect({content.x, cqMaxY(m_barRect), content.width, textHeight}, widthOf(*m_minLabel),
                     CqRectEdge::MinXEdge, minRect, maxRect);
        m_minLabel->setRect(minRect);
        m_maxLabel->setRect(maxRect);
        setLabelStyles(CqTextAlign::Left, CqTextAlign::Right);
        return;
    }
    m_barRect = {content.x + barMargin, content.y, barThickness, content.height};
    // Takes off the same margins that obtainThickness adds: a width of 55 leaves 30 for the texts,
    // which is the wider one in the example there.
    const CqRect line(cqMaxX(m_barRect) + barMargin, content.y,
                      content.width - barThickness - 2 * barMargin - textMargin, textHeight);
    m_maxLabel->setRect(line);
    m_minLabel->setRect({line.x, cqMaxY(content) - textHeight, line.width, textHeight});
    // Set with each layout, since a legend that was horizontal before has its maximum aligned to
    // the right.
    setLabelStyles(CqTextAlign::Left, CqTextAlign::Left);
}

void CqHeatMapLegend::paint(CqPaintConfig* config, CqRect dirty)
{
    if (getVisible() && !cqIsEmptyRect(m_barRect))
        paintBar(config);
    CqObject::paint(config, dirty);
}

void CqHeatMapLegend::paintBar(CqPaintConfig* config)
{
    const bool isHorizontal = m_style == CqArrangement::Horizontal;
    // A scale without a span has one colour: both ends take that of the minimum, and the centre is
    // left out below.
    const bool isOneColor = m_minLabelValue == m_maxLabelValue;
    const CqColor maxColor = isOneColor ? m_minColor : m_maxColor;
    CqScopedPainter painter(config, this);
    // The gradient runs along the bar only, from left to right or from top to bottom. So offset
    // 0.0 is the minimum of a horizontal bar, but the maximum of a vertical one, matching the
    // labels.
    painter->beginLinearGradientPattern(
        m_barRect.x, m_barRect.y, isHorizontal ? cqMaxX(m_barRect) : m_barRect.x,
        isHorizontal ? m_barRect.y : cqMaxY(m_barRect), CqSourceOperator::Over);
    painter->addRectanglePath(m_barRect);
    painter->addGradientPatternColorStop(isHorizontal ? m_minColor : maxColor, 0.0);
    if (m_isDiverging && !isOneColor)
        painter->addGradientPatternColorStop(m_centerColor, 0.5);
    // The opposite end of the stop at 0.0; the centre at 0.5 is the same either way round.
    painter->addGradientPatternColorStop(isHorizontal ? maxColor : m_minColor, 1.0);
    painter->usePattern();
    painter->fill();
    painter->endPattern();
}

#include "charts/strip/CqDensityChartBottomLabels.h"

#include "foundation/CqGeometry.h"
#include "scene/CqParts.h"
#include "widgets/CqLabel.h"

namespace
{

constexpr int topPadding = 5; // pixels

CqTextProperty textProperty(CqTextAlign align)
{
    CqTextProperty property;
    property.color = {120, 120, 120, 1.0};
    property.textOption = CqTextOption::SingleLineEllipsis;
    property.textAlign = align;
    return property;
}

} // namespace

CqDensityChartBottomLabels::CqDensityChartBottomLabels()
    : m_leftLabel(new CqLabel),
      m_rightLabel(new CqLabel),
      m_leftTextProperty(textProperty(CqTextAlign::Left)),
      m_rightTextProperty(textProperty(CqTextAlign::Right))
{
    CqPadding padding = getPadding();
    padding.top = topPadding;
    setPadding(padding);
    addChild(m_leftLabel);
    addChild(m_rightLabel);
    parts().fixed(m_leftLabel).fixed(m_rightLabel);
}

void CqDensityChartBottomLabels::customLayout()
{
    const CqRect content = getContentRect();
    const auto place = [&](CqLabel& label, const std::string& text, const CqTextProperty& property) {
        label.setText(text);
        label.setTextProperty(property);
        label.setRect({content.x, content.y + getPadding().top, 0, 0});
        label.autoResize();
    };
    place(*m_leftLabel, m_leftText, m_leftTextProperty);
    place(*m_rightLabel, m_rightText, m_rightTextProperty);
    CqRect right = m_rightLabel->getRect();
    right.x = cqMaxX(content) - right.width;
    m_rightLabel->setRect(right);
}

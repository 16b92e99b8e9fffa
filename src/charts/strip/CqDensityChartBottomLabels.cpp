/*
 * Measures two texts for the chart and places them in labels at the left and right edges. The
 * setters only store the texts; the layout hands them to the labels, sizes these and then cuts
 * their widths to what is there. The height is measured from the stored texts, so it doesn't
 * depend on the labels having been laid out.
 */
#include "charts/strip/CqDensityChartBottomLabels.h"

#include "foundation/CqChartColors.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"
#include "scene/CqParts.h"
#include "widgets/CqLabel.h"

#include <algorithm>

namespace
{

// Pixels.
constexpr int topPadding = 5;
constexpr int gap = 10; // at least, between the texts

CqTextProperty textProperty(CqTextAlign align)
{
    CqTextProperty property;
    property.color = cqCaptionColor;
    property.textOption = CqTextOption::SingleLineEllipsis;
    property.textAlign = align;
    return property;
}

// Changes both widths in place. For a width of 200, 150 and 80 become 120 and 80, while 150 and
// 130 become 100 each.
void shareWidth(int& left, int& right, int width)
{
    if (left + right <= width)
        return;
    int& longer = left > right ? left : right;
    int& shorter = left > right ? right : left;
    shorter = std::min(shorter, width / 2);
    longer = width - shorter;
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
    for (CqLabel* label : {m_leftLabel, m_rightLabel}) {
        label->setGround({}, cqCaptionColor);
        addChild(label);
    }
    parts().fixed(m_leftLabel).fixed(m_rightLabel);
}

int CqDensityChartBottomLabels::obtainHeight()
{
    CqLayoutHelper& helper = cqSharedLayoutHelper();
    const double height = std::max(helper.getTextSize(m_leftText, m_leftTextProperty).height,
                                   helper.getTextSize(m_rightText, m_rightTextProperty).height);
    // The top padding counts only when there is text; 0 makes the chart hide the labels.
    return height > 0.0 ? getContentRect().y + getPadding().top + cqCeilToInt(height) : 0;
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
    CqPadding padding = m_leftLabel->getPadding();
    // The gap is padding of the left label, so it has to be set before that label is sized.
    padding.right = gap;
    m_leftLabel->setPadding(padding);
    place(*m_leftLabel, m_leftText, m_leftTextProperty);
    place(*m_rightLabel, m_rightText, m_rightTextProperty);
    CqRect left = m_leftLabel->getRect();
    CqRect right = m_rightLabel->getRect();
    shareWidth(left.width, right.width, content.width);
    // Comes after the sharing, since the right label has to end at the content's edge with its
    // final width.
    right.x = cqMaxX(content) - right.width;
    m_leftLabel->setRect(left);
    m_rightLabel->setRect(right);
}

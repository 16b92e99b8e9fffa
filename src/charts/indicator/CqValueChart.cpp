/*
 * Shows one value as a label in the room that the title leaves. Layout turns the prepared value
 * into text, shrinks the font to the room, shortens or drops what is still too wide, and then
 * places the label by the chosen alignment. Saving, reading and resetting share one table of
 * fields.
 */
#include "charts/indicator/CqValueChart.h"

#include "chart/CqChartLabel.h"
#include "chart/CqChartValueText.h"
#include "charts/indicator/CqFittingCaption.h"
#include "charts/indicator/CqFittingFont.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"

CqValueChart::CqValueChart()
    : CqValueChartDataUser(this),
      CqPropertyAccessor(this),
      CqHintDelegate(this),
      CqChartDataAction(this),
      m_valueLabel(new CqChartLabel),
      m_fontName(CqTextProperty().font.fontName),
      m_dataFormat(this, [this] { setRequireToVerifyLayout(true); })
{
    setDataUser(this);
    m_title->getTextProperty().color = cqCaptionColor;
    m_title->setGround({}, cqCaptionColor);
    addChild(m_valueLabel);
    parts().fixed(m_valueLabel, "m_valueLabel");
}

// Text.

const CqFields<CqValueChart>& CqValueChart::fields()
{
    // A new setting needs a row here to be saved and read, and `_customResetProperties` copies by
    // the same table.
    static const CqFields<CqValueChart> rows{
        {"m_valueLabel", &CqValueChart::m_valueLabel},
        {"m_dataFormat", &CqValueChart::m_dataFormat},
        {"m_fontColor", &CqValueChart::m_fontColor},
        {"m_fontName", &CqValueChart::m_fontName},
        {"m_fontSize", &CqValueChart::m_fontSize},
        {"m_mainLabelAlign", &CqValueChart::m_mainLabelAlign},
        {"m_negativeFontColor", &CqValueChart::m_negativeFontColor},
    };
    return rows;
}

void CqValueChart::customSerialize()
{
    CqChart::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqValueChart::customSerializeTypeID()
{
    return "CqValueChart";
}

std::string CqValueChart::customSerializeVersion()
{
    return "1.0";
}

bool CqValueChart::customDeserialize()
{
    bool isComplete = CqChart::customDeserialize();
    isComplete &= fields().deserialize(*this, *this);
    // A chart that has died during the read must not ask for a layout any more.
    if (hasDiedInRead())
        return false;
    setRequireToVerifyLayout(true, true);
    return isComplete;
}

void CqValueChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    const auto* const source = dynamic_cast<const CqValueChart*>(other);
    if (!source)
        return;
    // The label stays out because each chart has its own as a child; the format goes along only
    // with `All`, below.
    static const CqFields<CqValueChart> looks = fields().without({"m_valueLabel", "m_dataFormat"});
    looks.copy(*this, *source);
    if (type == CqChartResetType::All)
        m_dataFormat.copyFrom(source->m_dataFormat);
}

// Data.

void CqValueChart::customReloadData()
{
    setRequireToVerifyLayout(true, true);
}

// Layout.

void CqValueChart::_customLayout(CqRect rect)
{
    // Stands before the return, so that a former value disappears when the data no longer have
    // exactly one.
    m_valueLabel->setVisible(m_valueCount == 1);
    if (m_valueCount != 1)
        return;
    rect = takeRoomOfTitle(rect, cqLeastValueHeight(m_fontName, m_fontSize));
    std::string text = obtainValueText();
    const CqTextProperty property = obtainFittingProperty(text, rect);
    // The text shown for null counts as a text even if the type is a number, so it may be
    // shortened. A real figure may not: cut off, it would read as another number.
    const bool isFigure = m_valueDataType != CqChartDataType::String && !m_valueIsNull;
    text = isFigure ? cqFitCaption({}, text, property, rect.width)
                    : cqFitCaption(text, {}, property, rect.width);
    // Measured anew, because the caption may be shorter than the text for which the font was
    // chosen.
    const CqDoubleSize size = cqSharedLayoutHelper().getTextSize(text, property);
    const int width = cqCeilToInt(size.width);
    int x = rect.x;
    // In a room from x = 10 with a width of 200, a text 80 wide starts at 70 when centred and at
    // 130 on the right.
    if (m_mainLabelAlign == CqTextAlign::Center)
        x += (rect.width - width) / 2;
    else if (m_mainLabelAlign == CqTextAlign::Right)
        x += rect.width - width;
    m_valueLabel->setVisible(size.height <= rect.height);
    m_valueLabel->setText(text);
    m_valueLabel->setTextProperty(property);
    m_valueLabel->setGround({}, isNegative() ? cqNegativeFigureColor : cqFigureColor);
    m_valueLabel->setRect({x, rect.y, width, cqCeilToInt(size.height)});
    registerRightClickMenu(this, {});
}

std::string CqValueChart::obtainValueText() const
{
    // A number can be missing without being null. `customPrepareData` reads no string for it, so
    // it ends up as "--".
    const bool isMissing = m_valueDataType == CqChartDataType::Number && m_valueNumber == cqMissingNumber;
    if (m_valueIsNull || isMissing)
        return m_valueString.empty() ? "--" : m_valueString;
    return cqChartValueText(*m_dataFormat, m_valueString, m_valueDataType, m_valueAggregateType,
                            m_valueNumber);
}

bool CqValueChart::isNegative() const
{
    return m_valueDataType == CqChartDataType::Number && m_valueNumber < 0.0
        && !m_dataFormat->readsAsZero(m_valueNumber);
}

CqTextProperty CqValueChart::obtainFittingProperty(const std::string& text, CqRect rect) const
{
    CqTextProperty property = m_valueLabel->getTextProperty();
    property.textAlign = CqTextAlign::Center;
    property.color = isNegative() ? m_negativeFontColor : m_fontColor;
    property.font.fontName = m_fontName;
    property.font.fontSize = m_fontSize;
    // The lambda holds `property` by reference and so measures the size being tried. Both
    // comparisons are strict: a text 120 wide doesn't fit into 120.
    cqShrinkFont(property.font, rect.height, [&] {
        const CqDoubleSize size = cqSharedLayoutHelper().getTextSize(text, property);
        return size.width < rect.width && size.height < rect.height;
    });
    return property;
}

#include "chart/CqChartLabel.h"
#include "chart/CqChartValueText.h"
#include "chart/CqProviderUse.h"
#include "charts/filter/CqControlChart.h"
#include "charts/filter/CqControlChartDataProvider.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "host/CqControl.h"
#include "render/CqLayoutHelper.h"
#include "widgets/CqChartSlider.h"

#include <algorithm>
#include <cmath>
#include <optional>

using enum CqChartSliderThumbType;

namespace
{

constexpr CqColor emptyRangeColor{149, 149, 149, 1.0};

/// "12.5", "3": as short as six decimals allow.
std::string shortNumberText(double value)
{
    std::string text = cqDoubleToString(value, 6);
    if (text.find('.') != std::string::npos) {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.ends_with('.'))
            text.pop_back();
    }
    return text;
}

/// Two labels that overlap, with half of that each, and then as far as needed to leave
/// neither end.
void moveApart(CqRect& left, CqRect& right, int width)
{
    const int half = cqCeilToInt((cqMaxX(left) - right.x) * 0.5);
    left.x -= half;
    right.x += half;
    const int shift = std::max(std::min(0, width - cqMaxX(right)), -left.x);
    left.x += shift;
    right.x = std::min(right.x + shift, width - right.width);
}

} // namespace

// The slider.

void CqControlChart::applySliderRange()
{
    if (m_customSliderRange)
        m_slider->setRange(m_sliderMin, m_sliderMax, true);
    else
        m_slider->setRange(m_dataMin, m_dataMax, true);
}

void CqControlChart::takeOverThumbs()
{
    m_min = m_slider->getThumbVal(MinThumb);
    m_max = m_slider->getThumbVal(MaxThumb);
}

/// First the one that makes room for the other: neither passes the other.
void CqControlChart::moveThumbs(double min, double max, bool bringToFront)
{
    const bool isMinFirst = min <= m_slider->getThumbVal(MaxThumb);
    if (isMinFirst)
        m_slider->move(MinThumb, min, bringToFront);
    m_slider->move(MaxThumb, max, bringToFront);
    if (!isMinFirst)
        m_slider->move(MinThumb, min, bringToFront);
}

/// Whole numbers where the entries are, and what the host takes for a whole date or time.
double CqControlChart::adjustSliderValue(double value)
{
    if (!supportDateTimeRange())
        return m_isAllWhole ? std::round(value) : value;
    const CqProviderUse use(this);
    auto* const provider = use.as<CqControlChartDataProvider>();
    return provider ? static_cast<double>(
               provider->obtainRoundTimestamp(this, cqRoundToInt64(value), m_dataType, m_aggregateType))
                    : value;
}

void CqControlChart::sliderValUpdatedCallback(Thumb thumb, double value)
{
    if (thumb == ValThumb)
        return;
    (thumb == MinThumb ? m_min : m_max) = value;
    updateRangeLabelText(thumb == MinThumb ? *m_minLabel : *m_maxLabel, obtainRangeLabelText(value));
    layoutRangeLabels();
    invalidate();
}

// The labels above the thumbs.

std::string CqControlChart::obtainRangeLabelText(double value)
{
    const CqProviderUse use(this);
    auto* const provider = use.as<CqControlChartDataProvider>();
    if (!provider || !supportDateTimeRange())
        return m_dataFormat->formatNumber(value);
    return m_dataFormat->formatDateTime(provider->obtainDateTimeStrFromDateTimeValue(this, value, 0),
                                        m_dataType, m_aggregateType);
}

void CqControlChart::updateRangeLabelText(CqChartLabel& label, const std::string& text)
{
    label.setText(text);
    const CqDoubleSize size = cqSharedLayoutHelper().getTextSize(text, label.getTextProperty());
    const CqRect place = label.getRect();
    label.setRect({place.x, place.y, cqCeilToInt(size.width), cqCeilToInt(size.height)});
}

void CqControlChart::reloadRangeLabelText()
{
    const bool isEmpty = m_slider->getMin() == m_slider->getMax();
    for (CqChartLabel* label : {m_minLabel, m_maxLabel}) {
        CqTextProperty property = label->getTextProperty();
        property.color = isEmpty ? emptyRangeColor : m_textColor;
        label->setTextProperty(property);
        std::string text = obtainRangeLabelText(label == m_minLabel ? m_min : m_max);
        if (isEmpty && m_dataCount == 0)
            text = "(N/A)";
        else if (isEmpty && m_isAllNull)
            text = "(Null)";
        updateRangeLabelText(*label, text);
    }
    layoutRangeLabels();
    invalidate();
}

/// Each one over the middle of its thumb, as far as there is room.
void CqControlChart::layoutRangeLabels()
{
    const int width = getBoundingRect().width;
    const auto obtainPlace = [this](CqChartLabel& label, Thumb type) {
        const CqRect thumb = m_slider->translateRectToParent(m_slider->getThumbRect(type), this);
        CqRect place = label.getRect();
        place.x = thumb.x - (place.width - thumb.width) / 2;
        return place;
    };
    CqRect min = obtainPlace(*m_minLabel, MinThumb);
    CqRect max = obtainPlace(*m_maxLabel, MaxThumb);
    min.x = std::max(min.x, 0);
    max.x = std::min(max.x, width - max.width);

    bool showsMin = m_slider->getVisible();
    bool showsMax = showsMin;
    if (cqIntersectsRect(min, max)) {
        if (m_minLabel->getText() != m_maxLabel->getText())
            moveApart(min, max, width);
        else if (m_slider->getThumbZOrder(MaxThumb) > m_slider->getThumbZOrder(MinThumb))
            showsMin = false;
        else
            showsMax = false;
    }
    m_minLabel->setRect(min);
    m_maxLabel->setRect(max);
    m_minLabel->setVisible(showsMin);
    m_maxLabel->setVisible(showsMax);
}

// Typed bounds.

std::string CqControlChart::obtainInputText(double value)
{
    const CqProviderUse use(this);
    auto* const provider = use.as<CqControlChartDataProvider>();
    return provider && supportDateTimeRange() ? provider->obtainDateTimeStrFromDateTimeValue(this, value, 0)
                                              : shortNumberText(value);
}

void CqControlChart::requestInput(const CqEvent& event, int focusIndex)
{
    const CqAlive<CqControlChart> self(this);
    const CqAlive<CqControl> control(event.control);
    const std::vector<std::string> values{obtainInputText(m_min), obtainInputText(m_max)};
    const std::vector<std::string> labels{cqLocalizeString("Min"), cqLocalizeString("Max")};
    const std::string title = cqLocalizeString("Input");
    const std::string message = cqLocalizeString("Range");
    if (self && control) // the host has been asked for each of these
        control->notifyInputValue(this, title, message, labels, values, focusIndex, nullptr);
}

bool CqControlChart::readInput(const std::string& text, double& value)
{
    if (!supportDateTimeRange()) {
        const std::optional<double> number = cqLeadingNumber(text);
        value = number.value_or(0.0);
        return number.has_value();
    }
    const CqProviderUse use(this);
    auto* const provider = use.as<CqControlChartDataProvider>();
    return provider && provider->obtainDateTimeValueFromDateTimeStr(this, text, 0, value);
}

void CqControlChart::receivedInputValue(std::vector<std::string> values, void*)
{
    double min = 0.0, max = 0.0;
    if (values.size() < 2 || !readInput(values[0], min) || !readInput(values[1], max) || !(min <= max))
        return;
    if (min < m_slider->getMin())
        min = m_min;
    if (max > m_slider->getMax())
        max = m_max;
    moveThumbs(min, max, true);

    // No event is under way that would paint. In both calls the host may delete the chart.
    const CqAlive<CqControlChart> self(this);
    repaint();
    if (self)
        triggerLeftClickAction(this);
}

#include "charts/filter/CqControlChartRange.h"

#include "chart/CqChartLabel.h"
#include "chart/CqProviderUse.h"
#include "chart/CqTypedNumber.h"
#include "charts/filter/CqControlChart.h"
#include "charts/filter/CqControlChartDataProvider.h"
#include "charts/indicator/CqFittingFont.h"
#include "foundation/CqDecimals.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "host/CqControl.h"
#include "render/CqLayoutHelper.h"
#include "scene/CqOwnResponder.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqChartSlider.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

using enum CqChartSliderThumbType;

namespace
{

constexpr CqColor emptyRangeColor{149, 149, 149, 1.0};
constexpr int fontSize = 14;     // of the labels, where there is room
constexpr int usualDecimals = 2; // which formats show anyway

// Pixels.
constexpr int sliderHeight = 20;
constexpr int labelGap = 5;   // between the labels and the slider
constexpr int labelSpace = 8; // between one label and the other

/// To a multiple of it, without the traces that products leave behind.
double roundToStep(double value, double step)
{
    return cqRoundToDecimals(std::round(value / step) * step, cqCountDecimals(step, cqTraceOf(0.0, step)));
}

/// Two labels that have too little space between them, with half of what is missing each, and then as far
/// as needed to leave neither end.
void moveApart(CqRect& left, CqRect& right, int width)
{
    const int half = cqCeilToInt((cqMaxX(left) + labelSpace - right.x) * 0.5);
    left.x -= half;
    right.x += half;
    const int shift = std::max(std::min(0, width - cqMaxX(right)), -left.x);
    left.x += shift;
    right.x = std::min(right.x + shift, width - right.width);
}

} // namespace

CqControlChartRange::CqControlChartRange(CqControlChart& chart, CqParts& parts)
    : m_chart(chart), m_minLabel(createLabel(0)), m_maxLabel(createLabel(1)), m_slider(new CqChartSlider)
{
    m_slider->registerOnPositionUpdatedCallback([this](Thumb, CqRect) { layoutLabels(); });
    m_slider->setType(CqChartSliderType::Range);
    m_slider->setColor(m_lineColor);
    for (CqObject* node :
         {static_cast<CqObject*>(m_minLabel), static_cast<CqObject*>(m_maxLabel), getSlider()})
        chart.addChild(node);
    parts.fixed(m_minLabel).fixed(m_maxLabel).fixed(m_slider);
}

CqChartLabel* CqControlChartRange::createLabel(int focusIndex)
{
    constexpr int handCursor = 3, defaultCursor = 0;
    auto* const label = new CqChartLabel;
    CqTextProperty& property = label->getTextProperty();
    property.font.fontSize = fontSize;
    property.textOption = CqTextOption::SingleLine;
    property.textAlign = CqTextAlign::Center;
    label->registerEventResponder(CqEventResponderType::MouseDown, [this, focusIndex](CqEvent event) {
        requestInput(event, focusIndex);
        return false;
    });
    const auto showCursor = [&](CqEventResponderType type, int cursor) {
        cqRegisterOwnResponder(*label, type, [this, cursor](CqEvent event) {
            if (!event.control || !event.containUseCase(m_chart.getPresentationUseCaseType()))
                return true;
            event.control->notifyCursorChange(cursor);
            return false;
        });
    };
    showCursor(CqEventResponderType::MouseEnter, handCursor);
    showCursor(CqEventResponderType::MouseMove, handCursor);
    showCursor(CqEventResponderType::MouseLeave, defaultCursor);
    return label;
}

CqObject* CqControlChartRange::getSlider() const
{
    return m_slider;
}

// Text.

/// Two pairs of ends. What a text lacks is missing.
struct CqControlChartRange::Numbers
{
    static constexpr double missing = std::numeric_limits<double>::quiet_NaN();

    double ownMin = missing;
    double ownMax = missing;
    double min = missing;
    double max = missing;

    /// Fills in the missing end of a pair with the present one. False where both are missing. Whoever writes
    /// one end after the other may pass the former range: then the present end follows.
    static bool complete(double& min, double& max, double presentMin, double presentMax)
    {
        if (std::isnan(min) && std::isnan(max))
            return false;
        if (std::isnan(min))
            min = std::min(presentMin, max);
        else if (std::isnan(max))
            max = std::max(presentMax, min);
        return true;
    }

    static const CqFields<Numbers>& fields()
    {
        static const CqFields<Numbers> rows{
            {"m_sliderMin", &Numbers::ownMin},
            {"m_sliderMax", &Numbers::ownMax},
            {"m_min", &Numbers::min},
            {"m_max", &Numbers::max},
        };
        return rows;
    }
};

const CqFields<CqControlChartRange>& CqControlChartRange::fields()
{
    using Range = CqControlChartRange;
    static const CqFields<Range> rows{
        {"m_sliderLineColor", &Range::m_lineColor, &Range::setLineColor},
        {"m_customSliderRange", &Range::m_hasOwnEnds, &Range::setHasOwnEnds},
    };
    return rows;
}

/// With the choice as the host hears it, which may ask for it again before there are data.
void CqControlChartRange::serialize(CqJsonObject& writer) const
{
    fields().serialize(writer, *this);
    const auto [min, max] = obtainChosen();
    Numbers::fields().serialize(writer, {m_ownMin, m_ownMax, min, max});
}

bool CqControlChartRange::deserialize(CqJsonObject& reader)
{
    const CqAlive<CqControlChart> chart(&m_chart); // the host is asked for texts, and may delete it
    Numbers read;
    bool isComplete = fields().deserialize(reader, *this);
    isComplete &= Numbers::fields().deserialize(reader, read);
    if (chart && Numbers::complete(read.ownMin, read.ownMax, m_ownMin, m_ownMax))
        setOwnEnds(read.ownMin, read.ownMax);
    if (chart && Numbers::complete(read.min, read.max, m_min, m_max))
        choose(read.min, read.max);
    return isComplete;
}

// Settings.

void CqControlChartRange::setLineColor(CqColor color)
{
    m_lineColor = color;
    m_slider->setColor(color); // repaints
}

void CqControlChartRange::setHasOwnEnds(bool hasOwnEnds)
{
    m_hasOwnEnds = hasOwnEnds;
    applyEnds();
}

void CqControlChartRange::setOwnEnds(double min, double max)
{
    if (!(min <= max) || !std::isfinite(min) || !std::isfinite(max))
        return;
    m_ownMin = min;
    m_ownMax = max;
    if (m_hasOwnEnds)
        applyEnds();
}

// The slider.

bool CqControlChartRange::isEmpty() const
{
    return m_slider->getMin() == m_slider->getMax();
}

void CqControlChartRange::reload()
{
    m_slider->registerOnValueUpdatedCallback([this](Thumb thumb, double value) { thumbMoved(thumb, value); });
    m_slider->registerAdjustValueHandler([this](double value) { return adjust(value); });
    if (!m_hasOwnEnds)
        applyEnds();
    takeOverThumbs();
    reloadLabels();
    m_slider->setupLeftClickAction(&m_chart, [this] { return m_chart.createDataPath(); });
}

void CqControlChartRange::applyEnds()
{
    const CqAlive<CqControlChart> chart(&m_chart); // the host is asked for texts, and may delete it
    if (m_hasOwnEnds)
        m_slider->setRange(m_ownMin, m_ownMax, true);
    else
        m_slider->setRange(m_chart.m_dataMin, m_chart.m_dataMax, true);
    if (!chart)
        return;
    takeOverThumbs(); // which tell nobody before the first data
    reloadLabels();
}

void CqControlChartRange::choose(double min, double max)
{
    if (hasEnds()) {
        moveThumbs(min, max, false);
        takeOverThumbs();
    } else {
        m_min = min;
        m_max = max;
    }
    reloadLabels();
}

std::pair<double, double> CqControlChartRange::obtainChosen() const
{
    // A trace grows with the largest entry: beside billions, it would be a cent.
    const double trace =
        std::min(cqTraceOf(m_chart.m_dataMin, m_chart.m_dataMax), std::pow(10.0, -countDecimals() - 3));
    double min = m_min, max = m_max;
    for (const double number : m_chart.m_inexactNumbers) {
        if (std::fabs(number - m_min) <= trace)
            min = std::min(min, number);
        if (std::fabs(number - m_max) <= trace)
            max = std::max(max, number);
    }
    return {min, max};
}

/// Before the first data, nobody knows theirs. The host may want to know what a page was saved with.
bool CqControlChartRange::hasEnds() const
{
    return m_hasOwnEnds || m_chart.m_isPrepared;
}

void CqControlChartRange::takeOverThumbs()
{
    if (!hasEnds())
        return;
    m_min = m_slider->getThumbVal(MinThumb);
    m_max = m_slider->getThumbVal(MaxThumb);
}

/// As far as the slider reaches. False, and no change, where nothing is left between them. First goes the one that
/// makes room for the other: neither passes the other.
bool CqControlChartRange::moveThumbs(double min, double max, bool bringToFront)
{
    min = std::max(min, m_slider->getMin());
    max = std::min(max, m_slider->getMax());
    if (min > max)
        return false;
    const bool isMinFirst = min <= m_slider->getThumbVal(MaxThumb);
    if (isMinFirst)
        m_slider->move(MinThumb, min, bringToFront);
    m_slider->move(MaxThumb, max, bringToFront);
    if (!isMinFirst)
        m_slider->move(MinThumb, min, bringToFront);
    return true;
}

void CqControlChartRange::thumbMoved(Thumb thumb, double value)
{
    if (thumb == ValThumb || !hasEnds())
        return;
    (thumb == MinThumb ? m_min : m_max) = value;
    setText(thumb == MinThumb ? *m_minLabel : *m_maxLabel, obtainText(value));
    layoutLabels();
    m_chart.invalidate();
}

/// What the host takes for a whole date or time, and numbers with as many decimals as the entries have. Where the
/// labels tell enough of them apart, they show just the number that filters.
double CqControlChartRange::adjust(double value)
{
    if (!m_chart.supportDateTimeRange()) {
        constexpr double least = 10.0; // fewer labels would leave hardly a choice
        const double step = obtainLabelStep();
        const auto tellEnough = [&] {
            return std::round(m_slider->getMax() / step) - std::round(m_slider->getMin() / step) + 1.0
                >= least;
        };
        return step > std::pow(10.0, -countDecimals()) && tellEnough()
            ? roundToStep(value, step)
            : cqRoundToDecimals(value, countDecimals());
    }
    const CqProviderUse use(&m_chart);
    auto* const provider = use.as<CqControlChartDataProvider>();
    return provider ? static_cast<double>(provider->obtainRoundTimestamp(
               &m_chart, cqRoundToInt64(value), m_chart.m_dataType, m_chart.m_aggregateType))
                    : value;
}

/// Thirds have no last one. There, steps finer than a pixel do.
int CqControlChartRange::countDecimals() const
{
    constexpr int mostWithEnd = 6, usual = 2;
    int decimals = m_chart.m_decimals;
    if (m_hasOwnEnds)
        for (const double end : {m_ownMin, m_ownMax})
            decimals = std::max(decimals, cqCountDecimals(end, cqTraceOf(m_ownMin, m_ownMax)));
    if (decimals <= mostWithEnd)
        return decimals;
    const int fine = 3 - cqFloorToInt(std::log10(m_slider->getMax() - m_slider->getMin()));
    return std::min(decimals, std::max(fine, usual));
}

// The labels above the thumbs.

std::string CqControlChartRange::formatNumber(double value) const
{
    const CqChartDataFormat& format = *m_chart.getDataFormat();
    const int decimals = countDecimals();
    return decimals > usualDecimals ? format.formatNumberInSteps(value, std::pow(10.0, -decimals))
                                    : format.formatNumber(value);
}

/// How far apart two numbers have to be at least for their labels to differ; 0.0: as little as the entries.
double CqControlChartRange::obtainLabelStep() const
{
    const CqChartDataFormat& format = *m_chart.getDataFormat();
    const double smallest = format.obtainSmallestStep();
    if (smallest > 0.0 || countDecimals() > usualDecimals)
        return smallest;
    return std::pow(10.0, -usualDecimals) * (format.getDivider() > 0.0 ? format.getDivider() : 1.0);
}

std::string CqControlChartRange::obtainText(double value)
{
    const CqChartDataFormat& format = *m_chart.getDataFormat();
    const CqProviderUse use(&m_chart);
    auto* const provider = use.as<CqControlChartDataProvider>();
    if (!provider || !m_chart.supportDateTimeRange())
        return formatNumber(value);
    return format.formatDateTime(provider->obtainDateTimeStrFromDateTimeValue(&m_chart, value, 0),
                                 m_chart.m_dataType, m_chart.m_aggregateType);
}

void CqControlChartRange::setText(CqChartLabel& label, const std::string& text)
{
    label.setText(text);
    // The slider stays where it is when the text has to shrink.
    CqTextProperty property = label.getTextProperty();
    property.font.fontSize = fontSize;
    const CqRect place = label.getRect();
    label.setRect({place.x, place.y, place.width,
                   cqCeilToInt(cqSharedLayoutHelper().getTextSize(text, property).height)});
}

void CqControlChartRange::reloadLabels()
{
    for (CqChartLabel* label : {m_minLabel, m_maxLabel}) {
        CqTextProperty property = label->getTextProperty();
        property.color = isEmpty() ? emptyRangeColor : m_chart.getTextColor();
        label->setTextProperty(property);
        label->setGround({}, isEmpty() ? emptyRangeColor : CqTextProperty().color);
        std::string text = obtainText(label == m_minLabel ? m_min : m_max);
        if (isEmpty() && m_chart.m_dataCount == 0)
            text = "(N/A)";
        else if (isEmpty() && m_chart.m_isAllNull)
            text = "(Null)";
        setText(*label, text);
    }
    layoutLabels();
    m_chart.invalidate();
}

int CqControlChartRange::obtainHeight() const
{
    return std::max(m_minLabel->getRect().height, m_maxLabel->getRect().height) + labelGap + sliderHeight;
}

void CqControlChartRange::place(CqRect rect)
{
    for (CqChartLabel* label : {m_minLabel, m_maxLabel}) {
        const CqRect place = label->getRect();
        label->setRect({place.x, rect.y, place.width, place.height});
    }
    m_slider->setRect({rect.x, rect.y + obtainHeight() - sliderHeight, rect.width, sliderHeight});
}

/// Gives the labels the largest font in which they have room beside each other. False where the smallest
/// one is too large.
bool CqControlChartRange::fitLabels(const std::vector<CqChartLabel*>& labels, int room)
{
    CqTextProperty property = labels.front()->getTextProperty();
    property.font.fontSize = fontSize;
    const auto widthOf = [&property](CqChartLabel& label) {
        return cqCeilToInt(cqSharedLayoutHelper().getTextSize(label.getText(), property).width);
    };
    const auto fit = [&] {
        int sum = -labelSpace;
        for (CqChartLabel* label : labels)
            sum += widthOf(*label) + labelSpace;
        return sum <= room;
    };
    cqShrinkFont(property.font, fontSize, fit);
    for (CqChartLabel* label : labels) {
        const CqRect place = label->getRect();
        label->setTextProperty(property);
        label->setRect({place.x, place.y, widthOf(*label), place.height});
    }
    return fit();
}

/// Over the middle of its thumb, as far as there is room.
CqRect CqControlChartRange::obtainLabelPlace(Thumb type)
{
    const CqRect thumb = m_slider->translateRectToParent(m_slider->getThumbRect(type), &m_chart);
    CqRect place = (type == MinThumb ? m_minLabel : m_maxLabel)->getRect();
    place.x = thumb.x - (place.width - thumb.width) / 2;
    place.x = std::max(0, std::min(place.x, m_chart.getBoundingRect().width - place.width));
    return place;
}

/// Where they say the same, or can't both be read, the one whose thumb lies behind is hidden.
void CqControlChartRange::layoutLabels()
{
    const int width = m_chart.getBoundingRect().width;
    bool showsBoth = fitLabels({m_minLabel, m_maxLabel}, width);
    CqRect min = obtainLabelPlace(MinThumb);
    CqRect max = obtainLabelPlace(MaxThumb);
    if (cqMaxX(min) + labelSpace > max.x) {
        showsBoth &= m_minLabel->getText() != m_maxLabel->getText();
        moveApart(min, max, width);
    }
    m_minLabel->setRect(min);
    m_maxLabel->setRect(max);

    const Thumb front =
        m_slider->getThumbZOrder(MaxThumb) > m_slider->getThumbZOrder(MinThumb) ? MaxThumb : MinThumb;
    for (const Thumb type : {MinThumb, MaxThumb}) {
        CqChartLabel& label = type == MinThumb ? *m_minLabel : *m_maxLabel;
        bool isShown = m_slider->getVisible() && (showsBoth || type == front);
        if (isShown && !showsBoth) {
            isShown = fitLabels({&label}, width);
            label.setRect(obtainLabelPlace(type));
        }
        label.setVisible(isShown);
    }
}

// Typed bounds.

std::string CqControlChartRange::obtainInputText(double value)
{
    const CqProviderUse use(&m_chart);
    auto* const provider = use.as<CqControlChartDataProvider>();
    return provider && m_chart.supportDateTimeRange()
        ? provider->obtainDateTimeStrFromDateTimeValue(&m_chart, value, 0)
        : cqShortFigureText(value, 6);
}

void CqControlChartRange::requestInput(const CqEvent& event, int focusIndex)
{
    const CqAlive<CqControlChart> chart(&m_chart);
    const CqAlive<CqControl> control(event.control);
    const std::vector<std::string> values{obtainInputText(m_min), obtainInputText(m_max)};
    const std::vector<std::string> labels{cqLocalizeString("Min"), cqLocalizeString("Max")};
    const std::string title = cqLocalizeString("Input");
    const std::string message = cqLocalizeString("Range");
    if (chart && control) // the host has been asked for each of these
        control->notifyInputValue(chart.get(), title, message, labels, values, focusIndex, nullptr);
}

/// One that comes back as the dialog was filled in stays: its text may have lost digits, or mean another number
/// to whoever types it.
bool CqControlChartRange::readInput(const std::string& text, Thumb thumb, double& value)
{
    if (!m_chart.supportDateTimeRange()) {
        const std::optional<double> number =
            cqTypedNumber(text, *m_chart.getDataFormat(), m_slider->getMin(), m_slider->getMax());
        if (!number)
            return false;
        value = *number;
        // Labels are rounded: what reads like an end doesn't leave that out.
        for (const double end : {m_slider->getMin(), m_slider->getMax()})
            if (cqTrimAsString(text) == formatNumber(end))
                value = thumb == MinThumb ? std::min(value, end) : std::max(value, end);
    } else {
        const CqProviderUse use(&m_chart);
        auto* const provider = use.as<CqControlChartDataProvider>();
        if (!provider || !provider->obtainDateTimeValueFromDateTimeStr(&m_chart, text, 0, value))
            return false;
    }
    if (const double present = thumb == MinThumb ? m_min : m_max; text == obtainInputText(present))
        value = present;
    return true;
}

bool CqControlChartRange::takeInput(const std::vector<std::string>& values)
{
    double min = 0.0, max = 0.0;
    return values.size() >= 2 && readInput(values[0], MinThumb, min) && readInput(values[1], MaxThumb, max)
        && min <= max && moveThumbs(min, max, true);
}

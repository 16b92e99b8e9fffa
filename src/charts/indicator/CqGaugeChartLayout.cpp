#include "chart/CqChartLabel.h"
#include "chart/CqChartValueText.h"
#include "charts/indicator/CqFittingCaption.h"
#include "charts/indicator/CqFittingFont.h"
#include "charts/indicator/CqGaugeChart.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "foundation/CqAngle.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "render/CqLayoutHelper.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <ranges>
#include <utility>

namespace
{

using Display = CqGaugeChartLabelDisplay;

// Pixels.
constexpr int labelMargin = 8; // both sides together
constexpr int radiusForBoth = 80;
constexpr int smallestRadius = 40;

/// How far a point outside of the ring lies from its centre, across and up.
CqSize obtainReach(double radius, double gap, double angle)
{
    const double across = std::fabs(std::cos(angle)), up = std::fabs(std::sin(angle));
    return {cqCeilToInt(radius * across) + cqCeilToInt(gap * across),
            cqCeilToInt(radius * up) + cqCeilToInt(gap * up)};
}

/// Between the ring and the labels of its partitions.
int partitionLabelGap(int radius)
{
    return cqCeilToInt(radius * 0.03);
}

/// Of the ring that fills `pipe`.
CqPoint centerOf(CqRect pipe)
{
    return {pipe.x + pipe.width / 2, cqMaxY(pipe)};
}

/// Whether the target's label lies within the chart and beside the ring, where its margin may
/// touch it.
bool hasRoom(CqRect label, CqRect chart, CqRect pipe)
{
    constexpr int margin = labelMargin / 2;
    const CqPoint center = centerOf(pipe);
    const int across = std::max({0, label.x + margin - center.x, center.x - cqMaxX(label) + margin});
    const int up = center.y - cqMaxY(label) + margin;
    return !cqIsEmptyRect(pipe) && cqContainsRect(chart, label) && std::hypot(across, up) >= pipe.height;
}

/// A figure is shown whole or not at all.
void hideWithoutRoom(CqLabel& label, bool hasRoom)
{
    label.setVisible(label.getVisible() && hasRoom);
}

/// Of a place that holds each of them.
CqDoubleSize measureLargest(const std::vector<std::string>& texts, const CqTextProperty& property)
{
    CqDoubleSize largest;
    for (const std::string& text : texts) {
        const CqDoubleSize size = cqSharedLayoutHelper().getTextSize(text, property);
        largest = {std::max(largest.width, size.width), std::max(largest.height, size.height)};
    }
    return largest;
}

/// The largest one up to `most` at which `fits` is content; below 0 when none is.
template<class Fits>
int largestRadius(int most, Fits fits)
{
    if (fits(most))
        return most;
    const auto smaller = std::views::iota(0, std::max(0, most));
    return static_cast<int>(std::ranges::partition_point(smaller, fits) - smaller.begin()) - 1;
}

/// The first whole degree at which `fits` is content; 90 when none is.
template<class Fits>
double firstAngle(Fits fits)
{
    int degree = 0;
    while (degree < 90 && !fits(cqToRadians(degree)))
        ++degree;
    return cqToRadians(degree);
}

} // namespace

/// Of the texts around the ring, as far as they are shown.
struct CqGaugeChart::Sizes
{
    CqDoubleSize main;
    CqDoubleSize target;
    double minimumWidth = 0.0;
    double maximumWidth = 0.0;
    CqDoubleSize partition;      ///< that holds each end of the scale, as the host wants them
    CqDoubleSize shortPartition; ///< without percentages
    int mainHeight = 0;          ///< with its margin, like the next one
    int maxMinHeight = 0;
    std::vector<std::string> mainTexts; ///< the value has room for each of them
    bool isMainLow = false;             ///< the value stands below the labels of the ends
    bool isRingFree = false;            ///< the value keeps to the opening
};

void CqGaugeChart::_customLayout(CqRect rect)
{
    initParam();
    styleLabels();
    fillLabels(rect.width);
    m_pipeRect = {};
    if (!m_isEmpty) {
        rect = takeRoomOfTitle(rect, cqLeastValueHeight(m_fontName, m_fontSize) + labelMargin);
        placeLabels(rect, fitMainLabel(rect));
    }
    fillPartitionLabels();
    placePartitionLabels();
    fillHint();
    registerRightClickMenu(this, {});
}

// Texts.

void CqGaugeChart::styleLabels()
{
    const auto style = [](CqTextProperty property, CqTextAlign align, const std::string& name, int size,
                          CqColor color) {
        property.textAlign = align;
        property.font.fontName = name;
        property.font.fontSize = size;
        property.color = color;
        return property;
    };
    for (CqChartLabel* label : {m_maxLabel, m_minLabel})
        label->setTextProperty(style(label->getTextProperty(),
                                     label == m_maxLabel ? CqTextAlign::Right : CqTextAlign::Left,
                                     m_maxMinFontName, m_maxMinFontSize, m_maxMinFontColor));

    CqTextProperty target = style(m_targetLabel->getTextProperty(), CqTextAlign::Center, m_targetFontName,
                                  m_targetFontSize, m_targetFontColor);
    CqTextProperty main =
        style(m_mainLabel->getTextProperty(), CqTextAlign::Center, m_fontName, m_fontSize, m_fontColor);
    target.font.isBold = main.font.isBold = false;
    m_targetLabel->setTextProperty(target);
    m_mainLabel->setTextProperty(main);
    m_mainLabel->setGround({}, cqFigureColor);
    for (CqChartLabel* label : {m_maxLabel, m_minLabel, m_targetLabel})
        label->setGround({}, cqCaptionColor);

    m_partitionLabelTextProperty =
        style(m_partitionLabelTextProperty, CqTextAlign::Left, m_partitionLabelFontName,
              m_partitionLabelFontSize, m_partitionLabelFontColor);
}

void CqGaugeChart::fillLabels(int room)
{
    m_mainLabel->setText(obtainMainText(m_mainDisplay));
    m_targetLabel->setText(cqFitCaption(
        m_targetCaption, obtainLabelDisplayString(obtainTargetValueData(), m_targetRatio, m_targetDisplay),
        m_targetLabel->getTextProperty(), room - labelMargin));
    m_minLabel->setText(obtainLabelDisplayString(obtainMinValueData(), 0.0, m_maxMinDisplay));
    m_maxLabel->setText(obtainLabelDisplayString(obtainMaxValueData(), 1.0, m_maxMinDisplay));

    m_mainLabel->setVisible(!m_isEmpty && m_mainDisplay != Display::None);
    m_minLabel->setVisible(!m_isEmpty && m_maxMinDisplay != Display::None);
    m_maxLabel->setVisible(!m_isEmpty && m_maxMinDisplay != Display::None);
    m_targetLabel->setVisible(cqIsNumber(m_targetRatio) && m_targetDisplay != Display::None
                              && !m_targetLabel->getText().empty());
}

void CqGaugeChart::fillHint()
{
    m_hintInfo.title.clear();
    m_hintInfo.clearRows();
    m_hintInfo.addRow(m_valueWord, obtainMainText(Display::Both));
    const auto add = [this](const std::string& category, double number) {
        m_hintInfo.addRow(category, obtainLabelDisplayString(number, 0.0, Display::Actual));
    };
    add(m_targetWord, obtainTargetValueData());
    add(m_minimumWord, obtainMinValueData());
    add(m_maximumWord, obtainMaxValueData());
}

/// A missing value has no percentage either.
std::string CqGaugeChart::obtainMainText(Display display) const
{
    return obtainLabelDisplayString(
        m_value, m_valueRatio, cqIsNumber(m_value) || display == Display::None ? display : Display::Actual);
}

std::string CqGaugeChart::obtainLabelDisplayString(double value, double ratio, Display display) const
{
    const auto actual = [&] { return cqIsNumber(value) ? m_dataFormat->formatNumber(value) : "--"; };
    const double percentage = ratio * 100.0;
    const auto comparison = [&] {
        return cqIsNumber(percentage) ? cqPercentageText(percentage, 2, m_dataFormat) : "--%";
    };
    switch (display) {
    case Display::None:
        break;
    case Display::Actual:
        return actual();
    case Display::Comparison:
        return comparison();
    case Display::Both:
        return actual() + " (" + comparison() + ")";
    }
    return {};
}

// The ring is as large as the texts around it allow.

/// All but the value, whose font depends on the others.
CqGaugeChart::Sizes CqGaugeChart::measureLabels() const
{
    Sizes sizes;
    sizes.target = m_targetLabel->obtainTextSize();
    sizes.minimumWidth = m_minLabel->obtainTextSize().width;
    sizes.maximumWidth = m_maxLabel->obtainTextSize().width;
    sizes.partition = measurePartitionLabels(m_partitionLabelDisplay);
    if (m_partitionLabelDisplay == Display::Both)
        sizes.shortPartition = measurePartitionLabels(Display::Actual);
    if (m_maxMinDisplay != Display::None)
        sizes.maxMinHeight = cqCeilToInt(cqLineHeight(m_maxLabel->getTextProperty())) + labelMargin;
    return sizes;
}

std::vector<std::string> CqGaugeChart::obtainEndTexts(Display display) const
{
    return {obtainLabelDisplayString(obtainMinValueData(), 0.0, display),
            obtainLabelDisplayString(obtainMaxValueData(), 1.0, display)};
}

/// The widest ones stand at the two ends.
CqDoubleSize CqGaugeChart::measurePartitionLabels(Display display) const
{
    return display == Display::None ? CqDoubleSize()
                                    : measureLargest(obtainEndTexts(display), m_partitionLabelTextProperty);
}

/// Above a value of another length, the ring would jump: below a needle, there is room for the ends of the scale, too.
/// Where letters would get too small by that, or cover the ring, first the percentage gives way, then that room.
CqGaugeChart::Sizes CqGaugeChart::fitMainLabel(CqRect rect)
{
    const Sizes others = measureLabels();
    Sizes sizes;
    const auto fit = [&](Display display, bool hasRoomForEnds) {
        m_mainLabel->setText(obtainMainText(display));
        sizes = others;
        if (hasRoomForEnds)
            sizes.mainTexts = obtainEndTexts(display);
        sizes.mainTexts.push_back(m_mainLabel->getText());
        return fitMainLabel(rect, sizes);
    };
    Display display = m_mainDisplay;
    bool isReadable = fit(display, m_showPointer);
    if (!isReadable && display == Display::Both)
        isReadable = fit(display = Display::Actual, m_showPointer);
    if (!isReadable && m_showPointer)
        fit(display, false);
    return sizes;
}

/// Shrinks the value until it is clear of the labels of the ends, and of a ring that it stands in. Where its smallest
/// font is still too large, or they take more than a third of its size, those labels go: the value is what the chart is
/// for. Without them, too, it may cover the ring before it goes itself. False when it is hard to read.
bool CqGaugeChart::fitMainLabel(CqRect rect, Sizes& sizes)
{
    CqTextProperty property = m_mainLabel->getTextProperty();
    const auto fitsAt = [&](bool isLow) {
        sizes.isMainLow = isLow;
        placeRing(rect, sizes);
        return hasRoomForMainLabel(rect, sizes);
    };
    const auto fits = [&] {
        if (m_mainDisplay != Display::None) {
            sizes.main = measureLargest(sizes.mainTexts, property);
            sizes.mainHeight = cqCeilToInt(sizes.main.height) + labelMargin;
        }
        return fitsAt(false) || (m_showPointer && sizes.maxMinHeight > 0 && fitsAt(true));
    };
    const auto shrink = [&] {
        property.font.fontSize = m_fontSize;
        cqShrinkFont(property.font, rect.height, fits);
        return fits();
    };
    const int maxMinHeight = sizes.maxMinHeight;
    const auto shrinkAboveEnds = [&] {
        sizes.maxMinHeight = maxMinHeight;
        const bool hasRoom = shrink();
        const int sizeWithEnds = property.font.fontSize;
        if (maxMinHeight == 0 || (hasRoom && 3LL * sizeWithEnds >= 2LL * m_fontSize))
            return hasRoom;
        sizes.maxMinHeight = 0;
        const bool hasRoomAlone = shrink();
        if (!hasRoom || 3LL * sizeWithEnds < 2LL * property.font.fontSize)
            return hasRoomAlone;
        sizes.maxMinHeight = maxMinHeight;
        property.font.fontSize = sizeWithEnds;
        return fits();
    };
    sizes.isRingFree = !m_showPointer;
    bool hasRoom = shrinkAboveEnds();
    if (!hasRoom && std::exchange(sizes.isRingFree, false))
        hasRoom = shrinkAboveEnds();
    m_mainLabel->setTextProperty(property);
    const bool isOnRing = !m_showPointer && !sizes.isRingFree;
    return hasRoom && !isOnRing && property.font.fontSize >= std::min(m_fontSize, cqReadableFontSize);
}

bool CqGaugeChart::hasRoomForMainLabel(CqRect rect, const Sizes& sizes) const
{
    if (m_mainDisplay == Display::None)
        return true;
    const CqRect label = obtainMainLabelRect(rect, sizes);
    const std::vector<CqRect> ends = obtainMaxMinTextRects(sizes);
    CqRect text = label; // without the margin below it, which reaches out of a small ring
    text.height = std::min(label.height, cqCeilToInt(sizes.main.height));
    const auto touches = [text](CqRect end) { return cqIntersectsRect(text, end); };
    const double corner = std::hypot(sizes.main.width * 0.5, obtainPipeCenter().y - label.y);
    // The three rows below a needle must leave enough for its ring.
    const bool isTooLow = sizes.isMainLow && (ends.empty() || m_pipeRect.height < smallestRadius);
    return cqContainsRect(rect, label) && std::ranges::none_of(ends, touches) && !isTooLow
        && !(sizes.isRingFree && corner > obtainInnerRadius());
}

void CqGaugeChart::placeRing(CqRect rect, const Sizes& sizes)
{
    Display display = m_partitionLabelDisplay;
    int radius = obtainPipeRadius(display, rect, sizes);
    if (radius < radiusForBoth && display == Display::Both) {
        display = Display::Actual;
        radius = obtainPipeRadius(display, rect, sizes);
    }
    if (radius < smallestRadius) {
        display = Display::None;
        radius = obtainPipeRadius(display, rect, sizes);
    }
    m_effectivePartitionLabelDisplay = display;

    m_pipeRect = obtainPipeRect(rect, sizes, radius);
}

CqRect CqGaugeChart::obtainPipeRect(CqRect rect, const Sizes& sizes, int radius) const
{
    const int below = obtainRoomBelowPipe(sizes, radius, cqCeilToInt(radius * 0.028));
    return {rect.x + rect.width / 2 - radius, cqMaxY(rect) - radius - below, 2 * radius, radius};
}

/// The gaps grow with `length`.
int CqGaugeChart::obtainRoomBelowPipe(const Sizes& sizes, int length, int hubGap) const
{
    const int maxMinGap = sizes.maxMinHeight > 0 ? cqCeilToInt(length * 0.035) : 0;
    int below = maxMinGap + sizes.maxMinHeight;
    if (m_showPointer)
        below = std::max(below, cqCeilToInt(length * 0.04) + hubGap + sizes.mainHeight);
    return sizes.isMainLow ? maxMinGap + sizes.maxMinHeight - labelMargin + sizes.mainHeight : below;
}

int CqGaugeChart::obtainPipeRadius(Display display, CqRect rect, const Sizes& sizes) const
{
    const CqDoubleSize label = display == Display::None ? CqDoubleSize()
        : display == m_partitionLabelDisplay            ? sizes.partition
                                                        : sizes.shortPartition;
    const int width = cqCeilToInt(rect.width * 0.95);
    const int height = cqCeilToInt(rect.height * 0.95);
    const int hubGap = sizes.mainHeight > 0 ? cqCeilToInt(height * 0.028) : 0;
    int radius = std::min((width - cqCeilToInt(width * 0.06 + 2 * label.width)) / 2,
                          height - obtainRoomBelowPipe(sizes, height, hubGap));
    if (display != Display::None)
        radius = largestRadius(radius, [&](int radius) {
            const CqPoint center = centerOf(obtainPipeRect(rect, sizes, radius));
            return center.y - obtainPartitionLabelReach(radius) - label.height >= rect.y;
        });
    return std::max(0, leaveRoomForTarget(radius, rect, sizes));
}

/// Where that would take too much of the ring, the target gets no label.
int CqGaugeChart::leaveRoomForTarget(int radius, CqRect rect, const Sizes& sizes) const
{
    if (!m_targetLabel->getVisible())
        return radius;
    const int smaller = largestRadius(radius, [&](int radius) {
        const CqRect pipe = obtainPipeRect(rect, sizes, radius);
        return hasRoom(obtainTargetLabelRect(centerOf(pipe), rect, sizes.target, radius), rect, pipe);
    });
    return smaller < smallestRadius ? radius : smaller;
}

/// How far above the ring's centre the highest label of a partition begins.
int CqGaugeChart::obtainPartitionLabelReach(int radius) const
{
    int reach = 0;
    for (int i = 0; i < obtainPipePartition() - 1; ++i) {
        const double angle = cqToRadians(obtainPartitionAngle(i));
        reach = std::max(reach, obtainReach(radius, partitionLabelGap(radius), angle).height);
    }
    return reach;
}

CqPoint CqGaugeChart::obtainPipeCenter() const
{
    return centerOf(m_pipeRect);
}

// Labels.

void CqGaugeChart::placeLabels(CqRect rect, const Sizes& sizes)
{
    m_mainLabel->setRect(obtainMainLabelRect(rect, sizes));
    hideWithoutRoom(*m_mainLabel, hasRoomForMainLabel(rect, sizes));
    placeMaxMinLabels(sizes);

    const CqRect target = obtainTargetLabelRect(obtainPipeCenter(), rect, sizes.target, m_pipeRect.height);
    const bool touchesValue = m_mainLabel->getVisible() && cqIntersectsRect(target, m_mainLabel->getRect());
    m_targetLabel->setRect(target);
    hideWithoutRoom(*m_targetLabel, !touchesValue && hasRoom(target, rect, m_pipeRect));
}

/// Below the needle's hub, or within the ring.
CqRect CqGaugeChart::obtainMainLabelRect(CqRect rect, const Sizes& sizes) const
{
    const int radius = m_pipeRect.height;
    const int width = cqCeilToInt(sizes.main.width) + labelMargin;
    const int textHeight = cqCeilToInt(sizes.main.height);
    const int bottom = cqMaxY(rect);
    const int y = m_showPointer
        ? std::min(bottom - sizes.mainHeight + cqCeilToInt(radius * 0.028), bottom - textHeight)
        : cqMaxY(m_pipeRect) - cqCeilToInt(sizes.main.height - 8) - cqCeilToInt(radius * 0.13);
    return {rect.x + (rect.width - width) / 2, y, width, std::min(sizes.mainHeight, bottom - y)};
}

/// Of the minimum and the maximum, each below its end of the ring and in the middle of that where it is
/// narrower. None where they would lie on each other.
std::vector<CqRect> CqGaugeChart::obtainMaxMinTextRects(const Sizes& sizes) const
{
    const int radius = m_pipeRect.height;
    const int thickness = cqCeilToInt(radius * m_pipeWithPercentage);
    const int y = cqMaxY(m_pipeRect) + cqCeilToInt(radius * 0.035);
    const auto indentOf = [thickness](double width) {
        return std::max(0, cqCeilToInt((thickness - width) * 0.5));
    };
    const int left = m_pipeRect.x + indentOf(sizes.minimumWidth);
    const int right = cqMaxX(m_pipeRect) - indentOf(sizes.maximumWidth);
    if (sizes.maxMinHeight == 0 || sizes.minimumWidth + labelMargin + sizes.maximumWidth > right - left)
        return {};
    const int minimumWidth = cqCeilToInt(sizes.minimumWidth), maximumWidth = cqCeilToInt(sizes.maximumWidth);
    const int height = sizes.maxMinHeight - labelMargin;
    return {{left, y, minimumWidth, height}, {right - maximumWidth, y, maximumWidth, height}};
}

void CqGaugeChart::placeMaxMinLabels(const Sizes& sizes)
{
    const std::vector<CqRect> texts = obtainMaxMinTextRects(sizes);
    hideWithoutRoom(*m_minLabel, !texts.empty());
    hideWithoutRoom(*m_maxLabel, !texts.empty());
    if (texts.empty())
        return;
    const int left = m_pipeRect.x, right = cqMaxX(m_pipeRect);
    m_minLabel->setRect({texts[0].x, texts[0].y, right - texts[0].x, sizes.maxMinHeight});
    m_maxLabel->setRect({left, texts[1].y, cqMaxX(texts[1]) - left, sizes.maxMinHeight});
}

/// Outside of the ring, in the direction of the target. Where the chart ends before, the
/// label slides up along the edge.
CqRect CqGaugeChart::obtainTargetLabelRect(CqPoint center, CqRect rect, CqDoubleSize text, int radius) const
{
    if (!m_targetLabel->getVisible())
        return {};
    const int width = cqCeilToInt(text.width) + labelMargin;
    const int height = cqCeilToInt(text.height) + labelMargin;
    const double gap = radius * 0.06;
    const auto reach = [=](double angle) { return obtainReach(radius, gap, angle); };
    const auto at = [&](int x, double angle) -> CqRect {
        return {x, std::max(rect.y, center.y - height - reach(angle).height), width, height};
    };

    const double angle = std::min(m_targetRatio, 1.0 - m_targetRatio) * std::numbers::pi;
    if (m_targetRatio < 0.5) {
        const auto leftAt = [&](double angle) { return center.x - width - reach(angle).width; };
        if (leftAt(angle) >= rect.x)
            return at(leftAt(angle), angle);
        return at(rect.x, firstAngle([&](double angle) { return leftAt(angle) > rect.x; }));
    }
    if (m_targetRatio > 0.5) {
        const auto rightAt = [&](double angle) { return center.x + reach(angle).width + width; };
        if (rightAt(angle) <= cqMaxX(rect))
            return at(rightAt(angle) - width, angle);
        return at(cqMaxX(rect) - width,
                  firstAngle([&](double angle) { return rightAt(angle) < cqMaxX(rect); }));
    }
    return at(rect.x + (rect.width - width) / 2, angle);
}

// Labels of the partitions.

/// Shows a label for each boundary that lies above those before it.
void CqGaugeChart::fillPartitionLabels()
{
    for (CqChartLabel* label : m_partitionLabelsPool)
        label->setVisible(false);
    if (m_isEmpty || m_effectivePartitionLabelDisplay == Display::None)
        return;
    const std::size_t count = obtainPipePartition() + 1;
    while (m_partitionLabelsPool.size() < count) {
        m_partitionLabelsPool.push_back(new CqChartLabel);
        m_partitionLabelsPool.back()->setVisible(false);
        addChild(m_partitionLabelsPool.back());
    }
    double previous = -cqMissingNumber;
    for (std::size_t i = 0; i < count; ++i) {
        const double percentage = obtainPartitionLabelPercentage(static_cast<int>(i));
        if (!(percentage > previous))
            continue;
        previous = percentage;
        CqChartLabel& label = *m_partitionLabelsPool[i];
        label.setVisible(true);
        label.setText(obtainPartitionLabelString(static_cast<int>(i)));
        label.setTextProperty(m_partitionLabelTextProperty);
        label.setGround({}, cqCaptionColor);
    }
}

/// Value and target have their places already. Then come both ends and the middle, and the others last: a
/// label that would touch one before it goes.
void CqGaugeChart::placePartitionLabels()
{
    std::vector<CqRect> placed;
    for (CqLabel* label : {m_mainLabel, m_targetLabel})
        if (label->getVisible())
            placed.push_back(label->getRect());
    const auto place = [&](bool isFixed) {
        for (std::size_t i = 0; i < m_partitionLabelsPool.size(); ++i) {
            CqChartLabel& label = *m_partitionLabelsPool[i];
            if (!label.getVisible())
                continue;
            const double angle = i == 0 ? 0.0 : obtainPartitionAngle(static_cast<int>(i) - 1);
            if (isFixed != (i == 0 || angle == 90.0 || angle == 180.0))
                continue;
            const CqRect rect = obtainPartitionLabelRect(label, angle);
            const auto touches = [rect](CqRect other) { return cqIntersectsRect(rect, other); };
            if ((i > 0 && angle == 0.0) || std::ranges::any_of(placed, touches)) {
                label.setVisible(false);
                continue;
            }
            label.setRect(rect);
            placed.push_back(rect);
        }
    };
    place(true);
    place(false);
}

CqRect CqGaugeChart::obtainPartitionLabelRect(const CqLabel& label, double angle) const
{
    const int radius = m_pipeRect.height;
    const int gap = partitionLabelGap(radius);
    const CqPoint center = obtainPipeCenter();
    const CqDoubleSize text = label.obtainTextSize();
    const int width = cqCeilToInt(text.width), height = cqCeilToInt(text.height);
    if (angle == 90.0)
        return {center.x - cqCeilToInt(text.width * 0.5), center.y - height - gap - radius, width, height};
    const bool isLeft = angle < 90.0;
    const CqSize reach = obtainReach(radius, gap, cqToRadians(isLeft ? angle : 180.0 - angle));
    return {isLeft ? center.x - width - reach.width : center.x + reach.width,
            center.y - height - reach.height, width, height};
}

std::string CqGaugeChart::obtainPartitionLabelString(int boundary) const
{
    const double minimum = obtainMinValueData();
    const double range = obtainMaxValueData() - minimum;
    const double percentage = obtainPartitionLabelPercentage(boundary);
    // Two thirds of 120 by their percentage aren't quite 80.
    const double distance = percentage == obtainEvenPercentage(boundary)
        ? range * boundary / obtainPipePartition()
        : range * percentage / 100.0;
    const double value = range > 0.0 ? minimum + distance : cqMissingNumber;
    return obtainLabelDisplayString(value, percentage / 100.0, m_effectivePartitionLabelDisplay);
}

#include "charts/indicator/CqKpiPanel.h"

#include "chart/CqChartLabel.h"
#include "charts/indicator/CqFittingFont.h"
#include "charts/indicator/CqIndicatorColors.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "charts/indicator/CqKpiBarLabel.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "render/CqDigits.h"
#include "render/CqLayoutHelper.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"
#include "scene/CqGround.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "serialization/CqFiniteField.h"
#include "widgets/CqLineInView.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace
{

// Pixels.
constexpr int barMargin = 10;   // left of the bar in a list, and of the text within it
constexpr int targetMargin = 8; // between the target's mark and its text in a list
constexpr int cutMargin = 6;    // between what would run through the text in the bar and the text right of it
constexpr int leastMargin = 3;  // on both sides of a text that can stay

// Font sizes of the text in the bar.
constexpr int greatestThickness = 18; // up to which all grows with it
constexpr int leastThickness = 10;    // to which tiles of a list get lower by themselves

/// What follows from the font size of the text in the bar.
struct Lengths
{
    explicit constexpr Lengths(int fontSize)
        : bar(scale(fontSize, 35)), gap(scale(fontSize, 10)), lowGap(scale(fontSize, 5))
    {
    }

    int bar;    ///< its height
    int gap;    ///< between bar and target text; the marks reach so far above and below the bar
    int lowGap; ///< above the target text

private:
    static constexpr int scale(int fontSize, int length)
    {
        return std::clamp(fontSize, 0, greatestThickness) * length / greatestThickness;
    }
};

/// The font size that a bar of this height follows from.
constexpr int thicknessOf(int barHeight)
{
    int thickness = 0;
    while (thickness < greatestThickness && Lengths(thickness).bar < barHeight)
        ++thickness;
    return thickness;
}

int heightOfLine(const CqTextProperty& property)
{
    return cqCeilToInt(cqLineHeight(property));
}

/// What a line of that height takes above something: below its digits there is some to spare.
int roomOfLine(int height)
{
    return height - cqSpareOfLine(height);
}

/// The font size of a line that is no higher than the bar.
constexpr int largestTextIn(int barHeight)
{
    return barHeight * 6 / 7;
}

/// The height doesn't depend on the letters.
CqSize measure(const CqLabel& label, const CqTextProperty& property)
{
    return {cqCeilToInt(label.obtainTextSize(property).width), heightOfLine(property)};
}

CqSize measure(const CqLabel& label)
{
    return measure(label, label.getTextProperty());
}

/// A point on the bar: from its left end or, `backward`, from its right one. A number that
/// doesn't fit onto the bar stands at its end.
int stepOn(CqRect bar, bool backward, int length, double ratio)
{
    const int step = cqCeilToInt(length * std::clamp(ratio, -1.0, 1.0));
    return backward ? cqMaxX(bar) - step : bar.x + step;
}

} // namespace

CqKpiPanel::CqKpiPanel()
    : CqHintDelegate(this),
      m_mainLabel(new CqChartLabel),
      m_subLabel(new CqKpiBarLabel),
      m_targetLabel(new CqChartLabel),
      m_indicatorMaxValue(cqMissingNumber),
      m_indicatorMinValue(cqMissingNumber)
{
    for (CqChartLabel* label : std::initializer_list<CqChartLabel*>{m_mainLabel, m_subLabel, m_targetLabel})
        addChild(label);
    parts()
        .fixed(m_mainLabel, "m_mainLabel")
        .fixed(m_subLabel, "m_subLabel")
        .fixed(m_targetLabel, "m_targetLabel");
    m_hintInfo.defaultDirection = CqPosition::BottomRight;
}

void CqKpiPanel::giveSpace(CqObject* child)
{
    CqObject::giveSpace(child);
}

// Text.

const CqFields<CqKpiPanel>& CqKpiPanel::fields()
{
    using Panel = CqKpiPanel;
    static const CqFields<Panel> rows{
        {"m_valueData", &Panel::m_valueData, cqSetFinite(&Panel::m_valueData)},
        {"m_targetValueData", &Panel::m_targetValueData, cqSetFinite(&Panel::m_targetValueData)},
        {"m_mainLabel", &Panel::m_mainLabel},
        {"m_subLabel", &Panel::m_subLabel},
        {"m_targetLabel", &Panel::m_targetLabel},
        {"m_indicatorMinValue", &Panel::m_indicatorMinValue, cqSetFinite(&Panel::m_indicatorMinValue)},
        {"m_indicatorMaxValue", &Panel::m_indicatorMaxValue, cqSetFinite(&Panel::m_indicatorMaxValue)},
        {"m_increaseColor", &Panel::m_increaseColor},
        {"m_decreaseColor", &Panel::m_decreaseColor},
        {"m_bulletBackgroundColor", &Panel::m_bulletBackgroundColor},
        {"m_bulletTargetColor", &Panel::m_bulletTargetColor},
        {"m_bulletZeroColor", &Panel::m_bulletZeroColor},
        {"m_mainLabelPosition", &Panel::m_mainLabelPosition},
        {"m_leftMainLabelWidth", &Panel::m_leftMainLabelWidth},
        {"m_indicatorRect", &Panel::m_indicatorRect},
        {"m_hintInfo", &Panel::m_hintInfo},
    };
    return rows;
}

void CqKpiPanel::customSerialize()
{
    CqPanel::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqKpiPanel::customSerializeTypeID()
{
    return "CqKpiPanel";
}

std::string CqKpiPanel::customSerializeVersion()
{
    return "1.1";
}

bool CqKpiPanel::customDeserialize()
{
    bool isComplete = CqPanel::customDeserialize();
    isComplete &= fields().deserialize(*this, *this);
    if (hasDiedInRead())
        return false;
    setRequireToVerifyLayout(true, true);
    return isComplete;
}

// Texts.

void CqKpiPanel::setMainLabelText(const std::string& text, const CqTextProperty& property,
                                  CqPosition position, long long width)
{
    m_mainLabel->setText(text);
    m_mainLabel->setTextProperty(property);
    m_mainFont = {};
    m_mainLabelPosition = position;
    m_leftMainLabelWidth = width;
}

void CqKpiPanel::setSubLabelText(const std::string& text, const CqTextProperty& property)
{
    m_subLabel->setText(text);
    m_subLabel->setTextProperty(property);
    m_subFont = {};
}

void CqKpiPanel::setTargetLabelText(const std::string& text, const CqTextProperty& property)
{
    m_targetLabel->setText(text);
    m_targetLabel->setTextProperty(property);
}

// Layout.

int CqKpiPanel::obtainHeight(int thickness, int targetFontSize)
{
    const Lengths lengths(thickness);
    return cqClampToInt(lengths.bar + 2 * lengths.gap + lengths.lowGap + 2LL + targetFontSize);
}

int CqKpiPanel::obtainLeastHeight(int thickness, int targetFontSize)
{
    const int textSize = std::min(thickness, targetFontSize);
    int least = leastThickness;
    while (least < greatestThickness && largestTextIn(Lengths(least).bar) < textSize)
        ++least;
    return obtainHeight(least, targetFontSize);
}

int CqKpiPanel::obtainFigureRoom(int width)
{
    return barMargin + barMargin + width + leastMargin + cutMargin + width;
}

void CqKpiPanel::customLayout()
{
    const CqRect content = getContentRect();
    if (cqIsEmptyRect(content))
        return;
    m_mainFont.restore(*m_mainLabel);
    m_subFont.restore(*m_subLabel);
    placeBar();
    if (m_mainLabelPosition == CqPosition::Left)
        placeMainLabelBeside();
    else
        placeMainLabelAbove(content);
    placeSubLabel(content);
    m_mainFont.shown = m_mainLabel->getTextProperty().font.fontSize;
    m_subFont.shown = m_subLabel->getTextProperty().font.fontSize;
    placeTargetLabel(content, measure(*m_targetLabel));
    giveGrounds();
    invalidate();
}

/// Somebody else may have changed the label since the last layout.
void CqKpiPanel::FittedFont::restore(CqLabel& label)
{
    CqTextProperty property = label.getTextProperty();
    if (property.font.fontSize == shown)
        property.font.fontSize = set;
    set = property.font.fontSize;
    label.setTextProperty(property);
}

void CqKpiPanel::placeBar()
{
    const int thickness = std::min(m_subLabel->getTextProperty().font.fontSize, greatestThickness);
    if (m_mainLabelPosition == CqPosition::Left)
        placeBarInList(thickness);
    else
        placeBarAlone(thickness);
}

/// Above the target's text, which takes that height, or none. What is left above the bar is for the main text, and
/// beside it in a list.
void CqKpiPanel::setBar(int thickness, int textHeight)
{
    const CqRect content = getContentRect();
    const Lengths lengths(thickness);
    const int below = lengths.gap + (textHeight > 0 ? textHeight + lengths.lowGap : 0);
    const int beside = m_mainLabelPosition == CqPosition::Left ? obtainLeftWidth() + barMargin : 0;
    m_indicatorRect = {content.x + beside, cqMaxY(content) - below - lengths.bar,
                       std::max(content.width - beside, 0), lengths.bar};
}

/// Less thick where the tiles of a list are lower than the text in the bar wants.
void CqKpiPanel::placeBarInList(int thickness)
{
    const CqTextProperty& text = m_targetLabel->getTextProperty();
    while (thickness > 0 && obtainHeight(thickness, text.font.fontSize) > getContentRect().height)
        --thickness;
    setBar(thickness, heightOfLine(text));
}

/// In a low tile, first the bar gives way to the main text above it, and then the target's text. Where that doesn't
/// help, the bar has the tile for itself, and where it would get too low for its text, the main text has.
void CqKpiPanel::placeBarAlone(int thickness)
{
    const int usual = obtainMainTextRoom(greatestThickness), least = obtainMainTextRoom(cqReadableFontSize);
    for (const int textHeight : {heightOfLine(m_targetLabel->getTextProperty()), 0}) {
        int lower = thickness;
        setBar(lower, textHeight);
        while (lower > leastThickness && obtainRoomAboveBar() < usual)
            setBar(--lower, textHeight);
        if (obtainRoomAboveBar() >= least)
            return;
    }
    const int room = getContentRect().height;
    const auto hasRoom = [&] { return Lengths(thickness).bar + 2 * Lengths(thickness).gap <= room; };
    while (thickness > leastThickness && !hasRoom())
        --thickness;
    setBar(hasRoom() ? thickness : 0, 0);
}

/// Down to the marks on the bar.
int CqKpiPanel::obtainRoomAboveBar()
{
    return m_indicatorRect.y - Lengths(thicknessOf(m_indicatorRect.height)).gap - getContentRect().y;
}

/// What it needs above the bar in this font size, or in its own one if that is smaller.
int CqKpiPanel::obtainMainTextRoom(int fontSize) const
{
    CqTextProperty property = m_mainLabel->getTextProperty();
    property.font.fontSize = std::min(property.font.fontSize, fontSize);
    return roomOfLine(heightOfLine(property));
}

bool CqKpiPanel::hasRoomForFigure()
{
    placeBar();
    const bool isInList = m_mainLabelPosition == CqPosition::Left;
    const CqLabel& figure = isInList ? *m_subLabel : *m_mainLabel;
    CqTextProperty property = figure.getTextProperty();
    property.font.fontSize = std::min(property.font.fontSize, cqReadableFontSize);
    const int width = measure(figure, property).width;
    return isInList ? findFreePlace(width).has_value() : width <= m_indicatorRect.width;
}

bool CqKpiPanel::hasRoomForTwoFigures()
{
    placeBar();
    const bool wantsBar = m_subLabel->getTextProperty().font.fontSize > 0;
    return (m_indicatorRect.height > 0 || !wantsBar)
        && obtainRoomAboveBar() >= obtainMainTextRoom(cqReadableFontSize);
}

int CqKpiPanel::obtainLeftWidth()
{
    return static_cast<int>(std::clamp(m_leftMainLabelWidth, 0LL, getContentRect().width / 3LL));
}

void CqKpiPanel::placeMainLabelBeside()
{
    const int height = measure(*m_mainLabel).height;
    m_mainLabel->setVisible(true);
    m_mainLabel->setRect(
        {0, m_indicatorRect.y + (m_indicatorRect.height - height) / 2, obtainLeftWidth(), height});
}

void CqKpiPanel::placeMainLabelAbove(CqRect content)
{
    const int room = obtainRoomAboveBar();
    CqTextProperty property = m_mainLabel->getTextProperty();
    cqShrinkFont(property.font, content.height, [&] {
        const CqSize size = measure(*m_mainLabel, property);
        return size.width < content.width && roomOfLine(size.height) <= room;
    });
    m_mainLabel->setTextProperty(property);
    const CqSize size = measure(*m_mainLabel);
    const int least = m_indicatorRect.height > 0 ? obtainMainTextRoom(cqReadableFontSize) : 0;
    m_mainLabel->setVisible(size.width <= content.width && std::max(least, roomOfLine(size.height)) <= room);
    const int middle = (m_indicatorRect.y - size.height - content.y) / 2;
    m_mainLabel->setRect({content.x + (content.width - size.width) / 2,
                          content.y + std::min(middle, room - roomOfLine(size.height)), size.width,
                          size.height});
}

/// The text shrinks to the bar, and a little more where nothing runs through it then. A part of a figure would read as
/// another one.
void CqKpiPanel::placeSubLabel(CqRect content)
{
    const CqRect bar = m_indicatorRect;
    const int room = bar.width - barMargin;
    CqTextProperty property = m_subLabel->getTextProperty();
    if (bar.height < Lengths(property.font.fontSize).bar)
        property.font.fontSize = std::min(property.font.fontSize, largestTextIn(bar.height));
    cqShrinkFont(property.font, bar.height, [&] { return measure(*m_subLabel, property).width <= room; });

    // To one size only: the letters of a live list would change with each pixel of its bars else.
    CqTextProperty smaller = property;
    smaller.font.fontSize =
        std::min(property.font.fontSize, std::max(cqSmallestFontSize, property.font.fontSize * 3 / 4));
    const auto findPlace = [&](const CqTextProperty& property) {
        return findFreePlace(measure(*m_subLabel, property).width);
    };
    std::optional<int> place = findPlace(property);
    if (!place && (place = findPlace(smaller)))
        property = smaller;
    m_subLabel->setTextProperty(property);

    const CqSize size = measure(*m_subLabel);
    m_subLabel->setRect(
        {place.value_or(bar.x + barMargin), bar.y + (bar.height - size.height) / 2, size.width, size.height});
    m_subLabel->setVisible(bar.height > 0 && size.width <= room && m_subLabel->getRect().y >= content.y);
}

/// For a text on the bar: at its left, or else right of what would run through it. An 8 with a line in it reads as a 3.
std::optional<int> CqKpiPanel::findFreePlace(int width) const
{
    const CqRect bar = m_indicatorRect;
    const Places places = obtainPlaces();
    std::vector<int> cuts{places.zero, places.value};
    if (cqIsNumber(m_targetValueData))
        cuts.push_back(places.target);
    std::erase_if(cuts, [bar](int x) { return x <= bar.x || x >= cqMaxX(bar); });
    std::ranges::sort(cuts);
    int x = bar.x + barMargin;
    for (const int cut : cuts)
        if (cut > x - leastMargin && cut < x + width + leastMargin)
            x = cut + cutMargin;
    return x + width <= cqMaxX(bar) ? std::optional(x) : std::nullopt;
}

int CqKpiPanel::obtainTargetRoom()
{
    const CqRect content = getContentRect();
    if (m_mainLabelPosition != CqPosition::Left)
        return content.width;
    placeBar();
    const int target = obtainPlaces().target;
    return std::max(cqMaxX(m_indicatorRect) - target, target - content.x) - targetMargin;
}

/// The text over the bar is chosen for what it lies on.
void CqKpiPanel::giveGrounds()
{
    m_mainLabel->setGround({}, cqFigureColor);
    m_targetLabel->setGround({}, cqCaptionColor);
    const Places places = obtainPlaces();
    const auto [left, right] = std::minmax(places.zero, places.value);
    const int text = m_subLabel->getRect().x;
    const CqColor track = cqMixColors(m_bulletBackgroundColor, cqGroundOf(this));
    m_subLabel->setGrounds(left - text, right - text, cqMixColors(obtainValueColor(), track), track);
}

/// In a list beside the target's mark, else below it. Without the value, it would be taken for that.
void CqKpiPanel::placeTargetLabel(CqRect content, CqSize size)
{
    const CqRect bar = m_indicatorRect;
    const bool isInList = m_mainLabelPosition == CqPosition::Left;
    const bool hasValue = isInList ? m_subLabel->getVisible() : m_mainLabel->getVisible();
    const int target = obtainPlaces().target;
    CqRect label(0, 0, size.width, size.height);
    if (isInList) {
        const bool hasRoomAtRight = cqMaxX(bar) - target >= size.width + targetMargin;
        label.x = hasRoomAtRight ? target + targetMargin : target - size.width - targetMargin;
        label.y = cqMaxY(bar) + 2;
    } else {
        label.x = std::max(bar.x, std::min(target - size.width / 2, cqMaxX(bar)));
        label.x = std::max(0, std::min(label.x, cqMaxX(content) - size.width));
        label.y = cqMaxY(content) - size.height;
    }
    m_targetLabel->setRect(label);
    m_targetLabel->setVisible(hasValue && label.y >= std::max(content.y, cqMaxY(bar)));
}

// Places on the bar.

/// 0 where there is no scale.
double CqKpiPanel::obtainRange() const
{
    const double range = m_indicatorMaxValue - m_indicatorMinValue;
    const bool hasScale =
        cqIsNumber(m_indicatorMaxValue) && cqIsNumber(m_indicatorMinValue) && cqIsNumber(range);
    return hasScale ? range : 0.0;
}

CqKpiPanel::Places CqKpiPanel::obtainPlaces() const
{
    if (m_mainLabelPosition == CqPosition::Left)
        return obtainPlacesInList();
    if (m_mainLabelPosition != CqPosition::Top)
        return {};
    const bool isAcrossZero = m_indicatorMinValue < 0.0 && m_indicatorMaxValue > 0.0;
    if (!isAcrossZero)
        return obtainPlacesByTarget();
    const Places places = obtainPlacesAcrossZero();
    const bool hasTarget = m_targetValueData != 0.0 && cqIsNumber(m_targetValueData);
    return hasTarget && cqIsNumber(m_valueData) ? places : Places{places.zero, places.zero, places.zero};
}

/// The scale takes the middle of the bar, without a tenth at each end.
CqKpiPanel::Places CqKpiPanel::obtainPlacesAcrossZero() const
{
    const CqRect bar = m_indicatorRect;
    const double range = obtainRange();
    if (range <= 0.0)
        return {bar.x, bar.x, bar.x};
    const int margin = cqCeilToInt(0.1 * bar.width), length = cqCeilToInt(0.8 * bar.width);
    const auto at = [&](double value) {
        const double distance = (cqIsNumber(value) ? value : 0.0) - m_indicatorMinValue;
        return margin + stepOn(bar, false, length, std::fabs(distance) / range);
    };
    return {at(m_valueData), at(m_targetValueData), at(0.0)};
}

/// A tile alone has no scale to share: the target stands at four fifths of the bar, and
/// moves back where the value needs the rest.
CqKpiPanel::Places CqKpiPanel::obtainPlacesByTarget() const
{
    const CqRect bar = m_indicatorRect;
    const bool isNegative = m_indicatorMaxValue < 0.0 || m_indicatorMinValue < 0.0;
    const auto at = [&](int length, double ratio) { return stepOn(bar, isNegative, length, ratio); };
    const int start = at(0, 0.0), most = cqCeilToInt(0.8 * bar.width);
    const double value = m_valueData, target = m_targetValueData;
    if (target == 0.0 || !cqIsNumber(target))
        return {value == 0.0 || !cqIsNumber(value) ? start : at(bar.width, 1.0), start, start};
    if (!cqIsNumber(value))
        return {start, at(most, 1.0), start};
    const double ratio = value / target;
    if (std::fabs(ratio) < 1.0)
        return {at(most, ratio), at(most, 1.0), start};
    const double reached = ratio >= 1.0 && ratio < 2.0 ? 0.8 + 0.2 * (ratio - 1.0) : 1.0;
    return {at(bar.width, reached), at(bar.width, reached * target / value), start};
}

CqKpiPanel::Places CqKpiPanel::obtainPlacesInList() const
{
    const CqRect bar = m_indicatorRect;
    if (obtainRange() <= 0.0)
        return {bar.x, bar.x, bar.x};
    if (m_indicatorMinValue < 0.0 && m_indicatorMaxValue > 0.0)
        return obtainPlacesAcrossZero();
    const bool isNegative = m_indicatorMaxValue == 0.0;
    const double scale = std::fabs(isNegative ? m_indicatorMinValue : m_indicatorMaxValue);
    const int length = cqCeilToInt(0.9 * bar.width);
    const auto at = [&](double value) {
        return stepOn(bar, isNegative, length, cqIsNumber(value) ? std::fabs(value / scale) : 0.0);
    };
    return {at(m_valueData), at(m_targetValueData), at(0.0)};
}

// Painting.

/// The bar lies under the labels, one of which stands on it.
void CqKpiPanel::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    paintBackground(*painter);
    painter->saveState();
    paintIndicator(*painter);
    painter->restoreState();
    if (config->isForWindow() || m_mainLabelPosition != CqPosition::Left)
        return paintChildren(config, dirty);
    if (!cqIsLineInView(*m_mainLabel))
        return; // the figure without its name would be anybody's
    for (CqLabel* label : std::initializer_list<CqLabel*>{m_mainLabel, m_subLabel, m_targetLabel})
        if (label->getVisible() && cqIsLineInView(*label))
            label->paint(config, translateRectToChild(dirty, label));
}

CqColor CqKpiPanel::obtainValueColor() const
{
    const double value = m_valueData, target = m_targetValueData;
    const bool isReached = !cqIsNumber(target) || (target >= 0.0 ? value >= target : value <= target);
    return isReached ? m_increaseColor : m_decreaseColor;
}

void CqKpiPanel::paintIndicator(CqPainter& painter)
{
    const CqRect bar = m_indicatorRect;
    if (cqIsEmptyRect(bar))
        return;
    const Places places = obtainPlaces();
    const auto fill = [&](int x, int width, CqColor color) {
        painter.setColor(color);
        painter.addRectanglePath(x, bar.y, width, bar.height);
        painter.fill();
    };

    fill(bar.x, bar.width, m_bulletBackgroundColor);
    fill(std::min(places.zero, places.value), std::abs(places.value - places.zero), obtainValueColor());
    if (m_indicatorMinValue != 0.0 && m_indicatorMaxValue != 0.0)
        paintMark(painter, places.zero, CqLineDashStyle::Dash, m_bulletZeroColor);
    if (cqIsNumber(m_targetValueData))
        paintMark(painter, std::max(bar.x + 1, std::min(places.target, cqMaxX(bar) - 1)),
                  CqLineDashStyle::Solid, m_bulletTargetColor);
}

/// From above the bar to below it, but through no text.
void CqKpiPanel::paintMark(CqPainter& painter, int x, CqLineDashStyle dash, CqColor color)
{
    const int gap = Lengths(thicknessOf(m_indicatorRect.height)).gap;
    int start = m_indicatorRect.y - gap;
    const int end = cqMaxY(m_indicatorRect) + gap;
    painter.setColor(color);
    painter.setLineWidth(2.0); // first: the dashes take their length from it
    painter.setLineDash(dash);
    for (CqLabel* text : std::initializer_list<CqLabel*>{m_subLabel, m_targetLabel}) {
        const CqRect place = text->getRect();
        const bool isCrossed = x + 1 > place.x && x - 1 < cqMaxX(place) && place.y < end;
        if (!text->getVisible() || cqIsEmptyRect(place) || !isCrossed)
            continue;
        painter.addLinePath(x, start, x, place.y);
        start = cqMaxY(place);
    }
    if (start < end)
        painter.addLinePath(x, start, x, end);
    painter.stroke();
}

// The tooltip.

bool CqKpiPanel::pointerMoved(CqEvent event)
{
    const CqPoint point = event.getMousePoint();
    if (cqPointInRect(point, m_indicatorRect))
        showHint(point, &event, &m_hintInfo);
    else if (ownsHint())
        hideHint();
    return false;
}

bool CqKpiPanel::customMouseLeave(CqEvent, bool&)
{
    if (ownsHint())
        hideHint();
    return false;
}

/*
 * Turns the values of one category into rectangles along a value axis, finds the segment under a
 * pixel, and keeps a tooltip that is filled on demand. addValue and addGap set up the content,
 * setters such as setMaxValue mark layout, and customLayout then works out each segment's place
 * and hands it to placeSegment. A segment gets two rectangles: one in whole pixels, and an exact
 * one by which hits are tested.
 */
#include "charts/bar/CqStackedBar.h"

#include "chart/CqChartValueText.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "foundation/CqSide.h"
#include "foundation/CqTolerance.h"
#include "scene/CqOwnResponder.h"
#include "scene/CqParts.h"
#include "scene/CqRetirement.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

namespace
{

constexpr double thinWidth = 2.0; // pixels

/// How much of a pixel the rectangle fills.
double obtainCover(CqDoubleRect rect, CqPoint pixel)
{
    // The pixel is a square of side 1, so the common area lies between 0 and 1.
    const CqDoubleRect covered = cqIntersectionDoubleRect(
        rect, {static_cast<double>(pixel.x), static_cast<double>(pixel.y), 1.0, 1.0});
    return covered.width * covered.height;
}

CqHintInfo emptyHint()
{
    CqHintInfo hint(true);
    hint.defaultDirection = CqPosition::BottomRight;
    return hint;
}

} // namespace

CqStackedBar::CqStackedBar() : CqHintDelegate(this), m_hintInfo(emptyHint())
{
    parts().pool(m_segments, "m_segments");

    // The first move over a bar is an enter.
    for (const auto type : {CqEventResponderType::MouseEnter, CqEventResponderType::MouseMove})
        cqRegisterOwnResponder(*this, type, [this](CqEvent event) {
            m_highlightedSegmentIndex = findSegment(event.getMousePoint());
            return true;
        });
    cqRegisterOwnResponder(*this, CqEventResponderType::MouseLeave, [this](CqEvent) {
        m_highlightedSegmentIndex = -1;
        return true;
    });
}

// Text.

const CqFields<CqStackedBar>& CqStackedBar::fields()
{
    static const CqFields<CqStackedBar> rows{
        {"m_segments", &CqStackedBar::m_segments},
        {"m_totalValue", &CqStackedBar::m_totalValue},
        {"m_maxValue", &CqStackedBar::m_maxValue},
        {"m_minValue", &CqStackedBar::m_minValue},
        {"m_openValue", &CqStackedBar::m_openValue},
        {"m_customSegmentWidth", &CqStackedBar::m_customSegmentWidth},
        {"m_useCustomSegmentWidth", &CqStackedBar::m_useCustomSegmentWidth},
        {"m_isStacked", &CqStackedBar::m_isStacked},
        {"m_is100PercentStacked", &CqStackedBar::m_is100PercentStacked},
        {"m_position", &CqStackedBar::m_position},
        {"m_hintInfo", &CqStackedBar::m_hintInfo},
        {"m_hintRowValues", &CqStackedBar::m_hintRowValues},
    };
    return rows;
}

void CqStackedBar::customSerialize()
{
    // Without this, a bar that was never hovered would be written with an empty tooltip.
    fillHint();
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqStackedBar::customSerializeTypeID()
{
    return "CqStackedBar";
}

bool CqStackedBar::customDeserialize()
{
    // This also uses up the source, which could otherwise write over the tooltip read below.
    fillHint(); // the text may name only a part of it
    bool isComplete = CqObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    // The compound assignment doesn't cut short as a logical and would: the bar's own fields are
    // read even if the base class was incomplete.
    isComplete &= fields().deserialize(*this, *this);
    setRequireToVerifyLayout(true);
    return isComplete;
}

// Segments.

CqStackedBarSegment* CqStackedBar::addValue(double value)
{
    auto* const segment = new CqStackedBarSegment;
    segment->setValue(value);
    segment->setDisplayValue(value);
    // The bar's setHighlightable reaches only the segments present at the time, so a later one
    // takes over the state here.
    segment->setHighlightable(getHighlightable());
    m_segments.push_back(segment);
    addChild(segment);
    return segment;
}

CqStackedBarSegment* CqStackedBar::addValue(double value, CqIndexPath dimensionPath, CqIndexPath valuePath,
                                            CqColor color, std::size_t valueIndex)
{
    CqStackedBarSegment* const segment = addValue(value);
    segment->setDimensionPath(std::move(dimensionPath));
    segment->setValuePath(std::move(valuePath));
    segment->setColor(color);
    segment->setValueIndex(valueIndex);
    return segment;
}

// Gaps and the highlighted index refer to positions among the segments, so they go with them. The
// list is emptied before the first segment is retired: whatever runs meanwhile finds no segments
// rather than some already gone.
void CqStackedBar::clear()
{
    m_highlightedSegmentIndex = -1;
    m_gaps.clear();
    for (CqStackedBarSegment* segment : std::exchange(m_segments, {}))
        CqRetirement::retire(segment);
}

// Counts the gaps that come no later than the segment. With a gap added after the first of three
// segments, m_gaps holds 1: segment 0 stays at place 0, while 1 and 2 move to places 2 and 3.
std::size_t CqStackedBar::obtainPlace(std::size_t segmentIndex) const
{
    return segmentIndex + std::ranges::count_if(m_gaps, [=](std::size_t gap) { return gap <= segmentIndex; });
}

bool CqStackedBar::hasShares() const
{
    std::vector<double> amounts;
    std::ranges::transform(m_segments, std::back_inserter(amounts), &CqStackedBarSegment::getDisplayValue);
    return amounts.size() > 1 && (m_is100PercentStacked || cqHaveShares(amounts));
}

CqRect CqStackedBar::obtainRectInParent(CqStackedBarSegment& segment)
{
    return cqOffsetRect(segment.getRect(), getRect().x, getRect().y);
}

// Several thin segments can share a pixel: one that covers 0.3 of it loses to one that covers 0.7.
// Starting from the tolerance leaves out mere contact at an edge, and of equal covers the first
// wins. The point counts from the bar's corner, as the rectangles do.
int CqStackedBar::findSegment(CqPoint point) const
{
    int found = -1;
    double most = cqTolerance;
    for (std::size_t i = 0; i < m_segments.size(); ++i) {
        const double cover = obtainCover(m_segments[i]->getActualRect(), point);
        if (cover > most) {
            most = cover;
            found = static_cast<int>(i);
        }
    }
    return found;
}

bool CqStackedBar::ptInRect(CqPoint point)
{
    const CqRect rect = getBoundingRect();
    const CqRect reach(rect.x, rect.y, rect.width + 1, rect.height + 1); // most bars are elsewhere
    return getVisible() && cqPointInRect(point, reach)
        && obtainCover(obtainActualContentRect(), point) > cqTolerance;
}

void CqStackedBar::setHighlightable(bool highlightable)
{
    CqObject::setHighlightable(highlightable);
    for (CqStackedBarSegment* segment : m_segments)
        segment->setHighlightable(highlightable);
}

void CqStackedBar::setHighlighted(bool highlighted)
{
    CqObject::setHighlighted(highlighted);
    for (CqStackedBarSegment* segment : m_segments)
        segment->setHighlighted(highlighted);
}

// Settings.

template<class T>
void CqStackedBar::changeMeasure(T& measure, T value)
{
    // The comparison is exact, so even the smallest change of a limit leads to a new layout.
    if (measure == value)
        return;
    measure = value;
    setRequireToVerifyLayout(true);
}

void CqStackedBar::setMaxValue(double value)
{
    changeMeasure(m_maxValue, value);
}

void CqStackedBar::setMinValue(double value)
{
    changeMeasure(m_minValue, value);
}

void CqStackedBar::setIsStacked(bool isStacked)
{
    changeMeasure(m_isStacked, isStacked);
}

void CqStackedBar::setIs100PercentStacked(bool is100PercentStacked)
{
    changeMeasure(m_is100PercentStacked, is100PercentStacked);
}

void CqStackedBar::setPosition(CqPosition position)
{
    m_position = position;
    setRequireToVerifyLayout(true);
}

// The tooltip.

void CqStackedBar::setHintSource(std::function<void(CqStackedBar&)> fill)
{
    m_hintSource = std::move(fill);
    m_hintInfo = emptyHint();
    m_hintRowValues.clear();
}

void CqStackedBar::fillHint()
{
    // The source is taken out before it is called. So it runs once, and a getHintInfo from within
    // it returns the tooltip in the making instead of starting over.
    if (const auto fill = std::exchange(m_hintSource, {}))
        fill(*this);
}

CqHintInfo& CqStackedBar::getHintInfo()
{
    fillHint();
    return m_hintInfo;
}

std::vector<double>& CqStackedBar::getHintRowValues()
{
    fillHint();
    return m_hintRowValues;
}

// Layout.

CqDoubleRect CqStackedBar::obtainActualContentRect()
{
    return cqObtainActualContentRect(*this, m_actualRect);
}

// Calculates along the bar and across it, and turns to x and y only when a segment is placed, so
// one loop serves all four positions. Distances count from the side the bar grows from.
void CqStackedBar::customLayout()
{
    const CqDoubleRect content = obtainActualContentRect();
    const bool isVertical = cqIsAboveOrBelow(m_position);
    const bool growsBackward = m_position == CqPosition::Bottom || m_position == CqPosition::Right;
    const double length = isVertical ? content.height : content.width;
    const double start = isVertical ? content.y : content.x;
    const double thickness = isVertical ? content.width : content.height;
    const double count = static_cast<double>(obtainPlaceCount());
    // An empty range or sum gives 0 rather than an infinite or undefined length.
    const auto share = [](double part, double whole) { return std::fabs(whole) > 0.0 ? part / whole : 0.0; };

    double sum = 0.0;
    // Signs are left out: 3 and -1 sum up to 4, for shares of 75 and 25 percent.
    for (const CqStackedBarSegment* segment : m_segments)
        sum += std::fabs(segment->getValue());
    if (sum < cqTolerance) // all that rounding has left of settled accounts
        sum = 0.0;
    const double range = m_is100PercentStacked ? sum : m_maxValue - m_minValue;
    // With limits of -50 and 150, an open value of 0 and a length of 200, base is 50: a value of
    // 40 reaches from 50 to 90, and one of -40 from 10 to 50.
    const double base = m_is100PercentStacked ? 0.0 : share(m_openValue - m_minValue, range) * length;

    double across = isVertical ? content.x : content.y;
    double width = m_isStacked || count == 0.0 ? thickness : thickness / count;
    if (m_useCustomSegmentWidth) {
        width = m_customSegmentWidth;
        // Whole pixels would push thin ones out of the bar.
        across +=
            thickness * 0.5 - (width < thinWidth ? count * width * 0.5 : cqFloorToInt(count * width) / 2);
    }

    // Stacked segments pile up separately on each side of base: at one pixel per unit, 30, -10 and
    // 20 end at base + 30, base - 10 and base + 50.
    double positiveEnd = base;
    double negativeEnd = base;
    for (std::size_t i = 0; i < m_segments.size(); ++i) {
        CqStackedBarSegment* const segment = m_segments[i];
        const double value = m_is100PercentStacked ? std::fabs(segment->getValue()) : segment->getValue();
        const bool isNegative = value < 0.0;
        const double from = isNegative ? negativeEnd : positiveEnd;
        const double open = m_isStacked ? 0.0 : share(segment->getOpenOffset(), range) * length;
        // No longer than it takes to leave the bar: from the far end of 1e37, nobody finds the near one again.
        const double longest = std::fabs(from + open) + 2.0 * length;
        // For a start at 0 and a length of 200 the limit is 400; placeSegment cuts off the excess.
        const double extent = std::min(std::fabs(share(value, range) * length), longest);
        const double distance = (isNegative ? from - extent : from) + open;
        const double place = m_isStacked ? across : across + width * static_cast<double>(obtainPlace(i));
        // In a height of 200 that starts at 0, a segment with distance 50 and extent 30 begins at
        // 120 if the bar grows from the bottom.
        const double along = growsBackward ? start + length - distance - extent : start + distance;
        placeSegment(*segment,
                     isVertical ? CqDoubleRect(place, along, width, extent)
                                : CqDoubleRect(along, place, extent, width),
                     content);
        segment->setPercentage(share(std::fabs(value), sum) * 100.0);
        if (!m_isStacked)
            continue;
        if (isNegative)
            negativeEnd = distance;
        else
            positiveEnd += extent;
    }
}

void CqStackedBar::placeSegment(CqStackedBarSegment& segment, CqDoubleRect rect, CqDoubleRect content)
{
    const CqDoubleRect visible = cqIntersectionDoubleRect(content, rect);
    // Position and size are rounded separately, so this rectangle can end early: an x of 1.6 with
    // a width of 1.6 reaches 3.2, but becomes 1 with a width of 2 and ends at 3.
    segment.setRect({cqFloorToInt(visible.x), cqFloorToInt(visible.y), cqCeilToInt(visible.width),
                     cqCeilToInt(visible.height)});
    segment.setActualRect(visible);
}

#include "charts/bar/CqBarLabelPlaces.h"

#include "foundation/CqGeometry.h"
#include "render/CqDigits.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace
{

// Pixels.
constexpr int toleratedOverlap = 2;  // of lines, whose digits are lower
constexpr int gapOfNumbers = 2;      // at least, between lines of about one height
constexpr int stepOfNumbers = 5;     // more tells two numbers apart, however close they stand
constexpr int gapOfRows = 1;         // between digits that stand one above the other
constexpr int digitsBelowTop = 1;    // of the place that their line leaves them
constexpr int harmlessRim = 1;       // of digits, over the bar in the next row
constexpr int mostColumns = 100'000; // a host may make a chart of any size

} // namespace

// How far the bars reach.

CqBarLabelPlaces::Skyline::Skyline(CqRect view, bool areLying)
    : m_pixels(std::max(areLying ? view.height : view.width, 0) / mostColumns + 1),
      m_reaches(std::max(areLying ? view.height : view.width, 0) / m_pixels + 1),
      m_areLying(areLying)
{
}

void CqBarLabelPlaces::Skyline::add(CqRect segment)
{
    if (cqIsEmptyRect(segment))
        return;
    const Reach added = alongOf(segment);
    for (Reach& reach : columnsOf(segment)) {
        // Neighbours that share a column mostly grow from one level, or one from the other's end.
        if (added.start <= reach.end && reach.start <= added.end)
            reach = {std::min(reach.start, added.start), std::max(reach.end, added.end)};
        else if (added.end - added.start > reach.end - reach.start)
            reach = added;
    }
}

bool CqBarLabelPlaces::Skyline::isUnder(CqRect label)
{
    const Reach along = alongOf(label);
    return std::ranges::any_of(columnsOf(label), [along](Reach reach) {
        return reach.start < along.end && along.start < reach.end && reach.start < reach.end;
    });
}

std::optional<int> CqBarLabelPlaces::Skyline::findEndBehind(CqRect ground)
{
    const Reach along = alongOf(ground);
    for (const Reach& reach : columnsOf(ground))
        for (const int end : {reach.start, reach.end})
            if (along.start <= end && end <= along.end)
                return end;
    return std::nullopt;
}

CqBarLabelPlaces::Skyline::Reach CqBarLabelPlaces::Skyline::alongOf(CqRect rect) const
{
    return m_areLying ? Reach{rect.x, cqMaxX(rect)} : Reach{rect.y, cqMaxY(rect)};
}

std::span<CqBarLabelPlaces::Skyline::Reach> CqBarLabelPlaces::Skyline::columnsOf(CqRect rect)
{
    const auto count = static_cast<int>(m_reaches.size());
    const int first = std::clamp((m_areLying ? rect.y : rect.x) / m_pixels, 0, count);
    const int last = ((m_areLying ? cqMaxY(rect) : cqMaxX(rect)) - 1) / m_pixels;
    return std::span(m_reaches).subspan(first, std::clamp(last + 1, first, count) - first);
}

// Which places are free.

CqBarLabelPlaces::CqBarLabelPlaces(const View& view, ListBars listBars)
    : m_view(view), m_listBars(std::move(listBars))
{
}

bool CqBarLabelPlaces::find(CqRect& label, std::optional<CqColor> color) const
{
    const int spare = cqSpareOfLine(label.height);
    const CqRect moved = cqShiftAndBoundInRect(cqInflateRect(m_view.clip, 0, spare), label);
    if (moved.width < label.width || moved.height < label.height)
        return false;
    label = moved;
    const CqRect visible = cqInflateRect(m_view.bounds, 0, spare);
    return (!m_view.isScrolled || cqContainsRect(visible, label))
        && !m_taken.anyOf(cqInflateRect(label, gapOfNumbers, gapOfRows),
                          [&](const Taken* other) { return doMeet(label, color, *other); });
}

void CqBarLabelPlaces::take(CqRect label, std::optional<CqColor> color)
{
    m_taken.add(label, &m_labels.emplace_back(label, color));
}

void CqBarLabelPlaces::release(CqRect label)
{
    m_taken.anyOf(label, [label](Taken* taken) {
        taken->isReleased |= taken->rect == label;
        return false;
    });
}

bool CqBarLabelPlaces::doMeet(CqRect label, std::optional<CqColor> color, const Taken& other) const
{
    if (other.isReleased)
        return false;
    if (!color || !other.color) // grounds are as high as their lines
        return cqIntersectsRect(label, cqInsetRect(other.rect, toleratedOverlap, toleratedOverlap));
    int across = *color == *other.color ? 0 : toleratedOverlap;
    if (std::abs(label.y - other.rect.y) <= stepOfNumbers)
        across = -gapOfNumbers;
    return cqIntersectsRect(cqDigitsOf(label), cqInsetRect(cqDigitsOf(other.rect), across, 1 - gapOfRows));
}

CqBarLabelPlaces::Skyline& CqBarLabelPlaces::obtainSkyline()
{
    if (!m_skyline) {
        m_skyline.emplace(m_view.bounds, m_view.areLying);
        m_listBars([this](CqRect segment) { m_skyline->add(segment); });
    }
    return *m_skyline;
}

bool CqBarLabelPlaces::isOnBars(CqRect label)
{
    return obtainSkyline().isUnder(
        cqInflateRect(cqDigitsOf(label), -harmlessRim - digitsBelowTop, -harmlessRim, 0, 0));
}

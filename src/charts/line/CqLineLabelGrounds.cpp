/*
 * Finds the one colour that stands for all that lies behind the digits of a label. Colours are
 * sampled from the lines, then added or replaced by bar segments, then joined by those of markers
 * nearby. From that list comes the ground whose readable text does best on its worst neighbour,
 * and a contrast check decides whether this is enough. The chart, lists and markers are held by
 * reference, so they must outlive the object.
 */
#include "charts/line/CqLineLabelGrounds.h"

#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLines.h"
#include "foundation/CqReadableColor.h"
#include "render/CqDigits.h"
#include "scene/CqGround.h"

#include <algorithm>
#include <ranges>

namespace
{

// Pixels.
constexpr int edge = 2;         // on either side of the digits
constexpr int markerReach = 10; // around its middle, at most
constexpr int harmlessRim = 1;  // of a marker, under digits

/// Of several grounds on a page, the one whose readable text can be read best on all of them.
CqColor strictestGround(CqColor text, CqColor page, const std::vector<CqColor>& grounds)
{
    // Each ground is rated by the lowest contrast that its readable text has on any of them, and
    // the highest rating wins. If the text for A has contrasts 7 and 2, and that for B 5 and 4, B
    // wins with 4. The list must not be empty.
    return *std::ranges::max_element(grounds, {}, [&](CqColor ground) {
        const CqColor readable = cqReadableColor(text, cqMixColors(ground, page), page, true);
        const auto contrast = [&](CqColor other) { return cqContrast(readable, cqMixColors(other, page)); };
        return std::ranges::min(grounds | std::views::transform(contrast));
    });
}

/// On a page, with the grounds on it.
bool canBeReadOnAll(CqColor text, CqColor page, const std::vector<CqColor>& grounds)
{
    return std::ranges::all_of(grounds,
                               [=](CqColor ground) { return cqStandsOut(text, cqMixColors(ground, page)); });
}

/// Whether the marker covers a third of the digits: for less, the page counts.
bool isGround(const CqLineMarker& marker, CqRect label)
{
    const CqRect digits = cqDigitsOf(label);
    const CqRect covered = cqIntersectionRect(marker.rect, digits);
    // Multiplied out, so that no integer division rounds: of digits of 30 by 10, a marker must
    // cover 100 pixels, as 3 * 100 >= 300.
    return !marker.point->getAutoHideMarker()
        && 3 * covered.width * covered.height >= digits.width * digits.height;
}

} // namespace

CqLineLabelGround CqLineLabelGrounds::obtain(CqRect label, const CqLineMarker& marker) const
{
    const std::vector<CqColor> grounds = listColors(label, marker);
    // One colour throughout needs no comparison. The list has at least one entry, even after a bar
    // has replaced the others.
    if (std::ranges::count(grounds, grounds.front()) == std::ssize(grounds))
        return {grounds.front()};
    const CqColor own = marker.point->getColor(), text = marker.point->getLabelColor();
    const CqColor page = cqGroundOf(&m_chart);
    const CqColor strictest = strictestGround(own, page, grounds);
    // Only a label in the colour of its point is adapted to the ground; another colour is tested
    // as it is.
    const CqColor shown =
        text == own ? cqReadableColor(text, cqMixColors(strictest, page), page, true) : text;
    // Without bars, the strictest ground is the answer even if the text can't be read on all of
    // them.
    const bool needsPage = !m_bars.empty() && !canBeReadOnAll(shown, page, grounds);
    return needsPage ? CqLineLabelGround{{}, true} : CqLineLabelGround{strictest};
}

CqColor CqLineLabelGrounds::obtainBehind(CqRect label, CqColor text, CqColor ground) const
{
    const CqRect digits = cqInsetRect(cqDigitsOf(label), harmlessRim, harmlessRim);
    std::vector<CqColor> grounds{ground};
    m_markers.anyOf(cqInflateRect(digits, markerReach, markerReach),
                    [&grounds, digits](const CqLineMarker& marker) {
                        // Unlike in isGround, any overlap counts here, once the rim is taken off
                        // the digits.
                        if (!marker.point->getAutoHideMarker() && cqIntersectsRect(marker.rect, digits))
                            grounds.push_back(marker.point->getColor());
                        // Going on after each marker makes the search a loop over all that are
                        // near.
                        return false;
                    });
    const CqColor page = cqGroundOf(&m_chart), strictest = strictestGround(text, page, grounds);
    const CqColor shown = cqReadableColor(text, cqMixColors(strictest, page), page, true);
    return canBeReadOnAll(shown, page, grounds) ? strictest : ground;
}

std::vector<CqColor> CqLineLabelGrounds::listColors(CqRect label, const CqLineMarker& marker) const
{
    const CqRect digits = cqInsetRect(cqDigitsOf(label), edge, 0);
    // Areas may have their peak right at the point, and not be as high on either side.
    const int places[] = {digits.x, cqMidX(digits), cqMaxX(digits), cqMidX(marker.rect)};
    std::vector<CqColor> grounds(std::size(places));
    // Each of the lines gets the colour found so far at that place, so their order matters.
    for (CqLines* const lines : m_lines)
        for (std::size_t i = 0; i < grounds.size(); ++i)
            grounds[i] = lines->obtainColorAt(
                m_chart.translatePointToChild({places[i], cqMidY(digits)}, lines), grounds[i]);
    // Must come before the markers: a bar that holds all the digits discards what was collected,
    // and markers on it still have to count. A negative number would become a huge category, hence
    // the 0.
    addBars(digits, static_cast<std::size_t>(std::max(marker.point->getUUID(), 0LL)), grounds);
    m_markers.anyOf(cqInflateRect(digits, markerReach, markerReach),
                    [&grounds, label](const CqLineMarker& other) {
                        if (isGround(other, label))
                            grounds.push_back(other.point->getColor());
                        return false;
                    });
    return grounds;
}

void CqLineLabelGrounds::addBars(CqRect digits, std::size_t category, std::vector<CqColor>& grounds) const
{
    for (const CqBarChartDataView* const view : m_bars) {
        // Long figures reach the next bars.
        const auto end = view->getStackedBars().upper_bound(category + 1);
        // Category 4 looks at bars 3 to 5, category 0 at 0 and 1: unsigned, 0 - 1 would wrap
        // around.
        auto bar = view->getStackedBars().lower_bound(category > 0 ? category - 1 : 0);
        for (; bar != end; ++bar)
            for (CqStackedBarSegment* const segment : bar->second->getSegments()) {
                const CqRect place = m_chart.translateRectToChild(digits, segment);
                // Nothing else shows behind the digits then, so this also ends the search through
                // the remaining views.
                if (cqContainsRect(segment->getBoundingRect(), place))
                    return grounds.assign(1, segment->obtainColorWithoutPointer());
                if (segment->inRect(place))
                    grounds.push_back(segment->obtainColorWithoutPointer());
            }
    }
}

/*
 * Turns pointer events into a pressed slice, a hovered slice and a tooltip. A press stores the
 * slice under it, isClick compares that with the slice under the release, and createDataPath turns
 * it into an index path of the data. The hovered index also drives the highlight when the pie is
 * painted. In both indexes -1 stands for no slice.
 */
#include "chart/CqChartDataPath.h"
#include "charts/pie/CqPie.h"
#include "foundation/CqHintInfo.h"

#include <cmath>

namespace
{

constexpr int hintOffset = 10; // pixels beside the pointer

} // namespace

bool CqPie::shouldTriggerMouseMove(CqEvent event)
{
    const CqPoint point = event.getMousePoint();
    const double distance = std::hypot(point.x - m_centerX, point.y - m_centerY);
    // Both bounds are exclusive, so the hole and the rim itself don't count, nor does the exact
    // centre of a full pie.
    return m_radiusInner < distance && distance < m_radiusOuter;
}

bool CqPie::shouldTriggerMouseEnter(CqEvent event)
{
    return shouldTriggerMouseMove(event);
}

// The host may delete the pie whenever a tooltip comes or goes.

bool CqPie::customMouseDown(CqEvent event, bool& route)
{
    const CqAlive<CqPie> self = this;
    // Cleared first, so that a press beside the ring doesn't leave the slice of an earlier press
    // for isClick and createDataPath.
    m_currentMouseDownSegmentIndex = -1;
    if (event.containsEventKey(CqEventKey::RightButton)) {
        m_currentMouseOverSegmentIndex = -1;
        setHintHidden();
    }
    // The test of self must come first, as the other one reads members that may be gone once the
    // hint is hidden.
    if (!self || !shouldTriggerMouseMove(event))
        return false;
    CqPieSegmentInfo* slice = nullptr;
    const bool isHit = obtainSegmentAtPt(event.getMousePoint(), &slice, &m_currentMouseDownSegmentIndex);
    return CqChartSelectableObject::customMouseDown(event, route) || isHit;
}

bool CqPie::isClick(const CqEvent& release)
{
    CqPieSegmentInfo* slice = nullptr;
    // Stays -1 for a release beside the ring, which then matches only a press that hit no slice.
    int index = -1;
    if (shouldTriggerMouseMove(release))
        obtainSegmentAtPt(release.getMousePoint(), &slice, &index);
    return CqChartDataAction::isClick(release) && index == m_currentMouseDownSegmentIndex;
}

bool CqPie::pointerMoved(CqEvent event)
{
    m_currentMouseOverSegmentIndex = -1;
    if (event.containsEventKey(CqEventKey::RightButton))
        return false;
    CqPieSegmentInfo* slice = nullptr;
    // An index beyond m_data gets no tooltip but stays stored as hovered.
    if (!obtainSegmentAtPt(event.getMousePoint(), &slice, &m_currentMouseOverSegmentIndex)
        || m_currentMouseOverSegmentIndex >= static_cast<int>(m_data.size()))
        return false;

    CqHintInfo hint(true);
    hint.defaultDirection = CqPosition::Right;
    hint.offset = hintOffset;
    hint.showTitleSymbol = true;
    hint.titleSymbolColor = slice->getColor();
    hint.titleSymbolStyle = CqSymbolStyle::Circle;
    hint.title = slice->getLabel();
    hint.addFigures(slice->getValue() + " (" + slice->getPercentage() + ")");
    // Comes last, because neither the pie nor the slice may be used after it.
    showHint(event.getMousePoint(), &event, &hint);
    return true;
}

bool CqPie::customMouseLeave(CqEvent, bool&)
{
    // Read before the hint goes, since the pie may not exist afterwards.
    const bool mustRepaint = getHighlightable();
    CqPie::pointerLost();
    hideHint();
    return mustRepaint;
}

void CqPie::pointerLost()
{
    CqChartSelectableObject::pointerLost();
    m_currentMouseOverSegmentIndex = -1;
}

CqChartDataPath* CqPie::createDataPath()
{
    auto* const path = new CqChartDataPath;
    const auto pressed = static_cast<std::size_t>(m_currentMouseDownSegmentIndex);
    // The sign is tested first, as -1 turns into a huge number when it is cast. Without a slice of
    // its own data the path is returned with no indexes.
    if (m_currentMouseDownSegmentIndex < 0 || pressed >= m_slices.size() || pressed >= m_data.size()
        || isOthers(pressed))
        return path;
    path->m_indexPath = {static_cast<CqIndexPath::value_type>(m_data[pressed].groupIndex)};
    path->m_secondaryIndexPath = path->m_indexPath;
    return path;
}

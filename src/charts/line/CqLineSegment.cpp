/*
 * Keeps the points of a line in order, hands the common settings down to them, and decides which
 * of them show a label or a lasting marker. The list is the main state; two maps beside it find a
 * point by its id and the last index at an x, and have to change together with it. Most setters
 * store the value and pass it to the points already listed, but do nothing if it is unchanged.
 * Labels are chosen from values, neighbours and extremes, so updateValueOption has to run after
 * those are set. Layout then hands out the visible rectangle and keeps lone points from vanishing.
 */
#include "charts/line/CqLineSegment.h"

#include "charts/line/CqLinePoint.h"
#include "foundation/CqRounding.h"
#include "scene/CqParts.h"
#include "scene/CqRetirement.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <limits>

namespace
{

// Rounds down to whole pixels, so radii 5.0 and 5.2 both give 10.
int diameterOf(double radius)
{
    return cqFloorToInt(2.0 * radius);
}

} // namespace

CqLineSegment::CqLineSegment()
{
    parts().pool(m_line);
}

CqLineSegment::~CqLineSegment() = default;

// Text.

const CqFields<CqLineSegment>& CqLineSegment::fields()
{
    using P = CqLineSegment;
    // Built once, at the first call. A setting without a row here, such as m_lineStyle or
    // m_minValues, is neither written nor read by this class.
    static const CqFields<P> rows{
        {"m_lineWidth", &P::m_lineWidth},
        {"m_pointRadius", &P::m_pointRadius},
        {"m_zeroReference", &P::m_zeroReference},
        {"m_average", &P::m_average},
        {"m_orientation", &P::m_orientation},
        {"m_showMarkers", &P::m_showMarkers},
        {"m_autoHideMarkers", &P::m_autoHideMarkers},
        {"m_showPointLabel", &P::m_showPointLabel},
        {"m_drawLine", &P::m_drawLine},
        {"m_drawArea", &P::m_drawArea},
        {"m_valueOption", &P::m_valueOption},
    };
    return rows;
}

void CqLineSegment::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    serializeObjectList("m_line", m_line);
    fields().serialize(*this, *this);
}

std::string CqLineSegment::customSerializeTypeID()
{
    return "CqLineSegment";
}

/// The points stand in the text twice: as children, which the list has taken over by now, and
/// in the list, which finds them there by their ids.
bool CqLineSegment::customDeserialize()
{
    bool isComplete = CqChartSelectableObject::customDeserialize();
    // The base class reads the children first, and the node may not outlive that. Its members must
    // not be touched then.
    if (hasDiedInRead())
        return false;
    isComplete &= deserializeObjectList<CqLinePoint>("m_line", m_line, {}, &CqRetirement::retire);
    for (CqLinePoint* point : m_line)
        addChild(point);
    isComplete &= fields().deserialize(*this, *this);
    // The maps aren't in the text. They need the ids and centres of the points, so they are
    // rebuilt once the list is complete.
    mapPoints();
    setRequireToVerifyLayout(true);
    return isComplete;
}

// Points.

CqLinePoint* CqLineSegment::addPoint(CqPoint center, long long uuid)
{
    auto* const point = new CqLinePoint;
    const int diameter = diameterOf(m_pointRadius);
    point->setPointWithCenter(center, diameter, diameter);
    point->setHighlightable(true);
    point->setShowLabel(m_showPointLabel);
    point->setAutoHideMarker(m_autoHideMarkers);
    point->setMarkerSymbolStyle(m_markerStyle);
    point->setOrientation(m_orientation);
    point->setUUID(uuid);
    // Mostly they come in this order.
    m_uuidPointMap.insert_or_assign(m_uuidPointMap.end(), uuid, point);
    // The list hasn't grown yet, so its size is the index the new point is about to get. A second
    // point at the same x replaces the first one's index, as a repeated id replaces the point
    // above.
    m_lastIndexAtX.insert_or_assign(m_lastIndexAtX.end(), center.x, m_line.size());
    addChild(point);
    m_line.push_back(point);
    return point;
}

// Such a point becomes neither a child nor an entry in the maps: lookUpPoint doesn't find it,
// while index, name and label functions do.
void CqLineSegment::addPoint(CqLinePoint* point)
{
    if (point)
        m_line.push_back(point);
}

// Walks forward, so that of several points with one id or one x the last wins, just as in
// addPoint.
void CqLineSegment::mapPoints()
{
    m_uuidPointMap.clear();
    m_lastIndexAtX.clear();
    for (std::size_t i = 0; i < m_line.size(); ++i) {
        m_uuidPointMap[m_line[i]->getUUID()] = m_line[i];
        m_lastIndexAtX[m_line[i]->getCenter().x] = i;
    }
}

void CqLineSegment::clear()
{
    // Maps and list are emptied before the first point retires, so a lookup made meanwhile can't
    // return one that is going.
    m_uuidPointMap.clear();
    m_lastIndexAtX.clear();
    // From the end, where a child is found at once.
    const std::vector<CqLinePoint*> points = std::exchange(m_line, {});
    for (auto point = points.rbegin(); point != points.rend(); ++point)
        CqRetirement::retire(*point);
}

int CqLineSegment::getPointIndex(CqLinePoint* point) const
{
    const auto found = std::ranges::find(m_line, point);
    return found == m_line.end() ? -1 : static_cast<int>(found - m_line.begin());
}

CqLinePoint* CqLineSegment::getPointAtIndex(std::size_t index) const
{
    return index < m_line.size() ? m_line[index] : nullptr;
}

CqLinePoint* CqLineSegment::getPointByName(const std::string& name) const
{
    const auto found =
        std::ranges::find_if(m_line, [&name](CqLinePoint* point) { return point->getName() == name; });
    return found == m_line.end() ? nullptr : *found;
}

CqLinePoint* CqLineSegment::getLastValidPoint() const
{
    const auto found = std::ranges::find_if(m_line, &CqLinePoint::getIsValid);
    return found == m_line.end() ? nullptr : *found;
}

CqLinePoint* CqLineSegment::lookUpPoint(long long uuid) const
{
    const auto found = m_uuidPointMap.find(uuid);
    return found == m_uuidPointMap.end() ? nullptr : found->second;
}

CqLinePoint* CqLineSegment::setHighlightPointAtIndex(bool highlighted, std::size_t index)
{
    CqLinePoint* const point = getPointAtIndex(index);
    if (point)
        point->setHighlighted(highlighted);
    return point;
}

CqLinePoint* CqLineSegment::setSelectedPointAtIndex(bool selected, std::size_t index)
{
    CqLinePoint* const point = getPointAtIndex(index);
    if (point)
        point->setSelected(selected);
    return point;
}

// Exchanging twice gives the point back, so the same function serves both directions.
CqPoint CqLineSegment::exchanged(CqPoint point) const
{
    return m_orientation == CqLineOrientation::Horizontal ? CqPoint(point.y, point.x) : point;
}

// An index past the end counts as invalid. Callers may therefore ask for the neighbour after the
// last point.
bool CqLineSegment::isValidAt(std::size_t index) const
{
    return index < m_line.size() && m_line[index]->getIsValid();
}

// Settings.

void CqLineSegment::setShowMarkers(bool show)
{
    if (m_showMarkers == show)
        return;
    m_showMarkers = show;
    for (CqLinePoint* point : m_line)
        point->setVisible(show);
    invalidate();
}

void CqLineSegment::setAutoHideMarkers(bool autoHide)
{
    // Returning here leaves alone the points whose marker customLayout has made lasting. A real
    // change overwrites their flag too, until the next layout looks at them again.
    if (m_autoHideMarkers == autoHide)
        return;
    m_autoHideMarkers = autoHide;
    for (CqLinePoint* point : m_line)
        point->setAutoHideMarker(autoHide);
    invalidate();
}

void CqLineSegment::setPointRadius(double radius)
{
    if (m_pointRadius == radius)
        return;
    m_pointRadius = radius;
    // The centre is kept apart from the rectangle, so repeated resizing adds up no rounding errors
    // in the position.
    for (CqLinePoint* point : m_line)
        point->setPointWithCenter(point->getCenter(), diameterOf(radius), diameterOf(radius));
}

void CqLineSegment::setShowPointLabel(bool show)
{
    if (m_showPointLabel == show)
        return;
    // Switching on shows the label of every listed point, whatever the value option says.
    // updateValueOption has to follow to narrow them down.
    m_showPointLabel = show;
    for (CqLinePoint* point : m_line)
        point->setShowLabel(show);
}

void CqLineSegment::setMarkerStyle(CqSymbolStyle style)
{
    if (m_markerStyle == style)
        return;
    m_markerStyle = style;
    for (CqLinePoint* point : m_line)
        point->setMarkerSymbolStyle(style);
}

void CqLineSegment::setOrientation(CqLineOrientation orientation)
{
    if (m_orientation == orientation)
        return;
    m_orientation = orientation;
    for (CqLinePoint* point : m_line)
        point->setOrientation(orientation);
    // Centres don't change with the orientation. The points exchange x and y only when they are
    // placed, so they stay where they were until a layout runs.
    setRequireToVerifyLayout(true, true);
}

// Labels.

bool CqLineSegment::isLineEnd(std::size_t index) const
{
    // Points without a category only shape the area.
    const auto hasDatum = [this](std::size_t place) {
        return isValidAt(place) && m_line[place]->getUUID() >= 0;
    };
    // With five points and a gap at index 2, the ends are 0, 1, 3 and 4. The gap itself isn't one,
    // as it has a datum on both sides. Index 0 counts without a look at its neighbours.
    return index == 0 || !hasDatum(index - 1) || !hasDatum(index + 1);
}

void CqLineSegment::updateLabelAt(std::size_t index)
{
    CqLinePoint& point = *m_line[index];
    const double value = point.getValue();
    // Compares exactly, so the lists must hold the very doubles the points have, not rounded ones.
    const auto isIn = [value](const std::vector<double>& values) {
        return std::ranges::find(values, value) != values.end();
    };
    // Uses the neighbours stored in the point, not those in m_line; without both there is no turn.
    // The comparison is strict: in 3, 5, 5, 3 neither 5 is a turning point.
    const auto isTurningPoint = [&point, value] {
        const CqLinePoint* const before = point.getPreviousPoint();
        const CqLinePoint* const after = point.getNextPoint();
        return before && after
            && ((value > before->getValue() && value > after->getValue())
                || (value < before->getValue() && value < after->getValue()));
    };
    // An option without a case below leaves the label as it is. The cases for positive and
    // negative values both leave out 0.
    bool isWanted = point.getShowLabel();
    switch (m_valueOption) {
    case CqAxisChartValueOption::All:
        isWanted = true;
        break;
    case CqAxisChartValueOption::LineEnds:
        isWanted = isLineEnd(index);
        break;
    case CqAxisChartValueOption::MinOnly:
        isWanted = isIn(m_minValues);
        break;
    case CqAxisChartValueOption::MaxOnly:
        isWanted = isIn(m_maxValues);
        break;
    case CqAxisChartValueOption::MinMax:
        isWanted = isIn(m_minValues) || isIn(m_maxValues);
        break;
    case CqAxisChartValueOption::PositiveOnly:
        isWanted = value > 0.0;
        break;
    case CqAxisChartValueOption::NegativeOnly:
        isWanted = value < 0.0;
        break;
    case CqAxisChartValueOption::TurningPoint:
        isWanted = isTurningPoint();
        break;
    }
    // m_showPointLabel has the last word: while it is off, no option brings up a label.
    point.setShowLabel(m_showPointLabel && isWanted);
}

void CqLineSegment::updateValueOptionForPoint(CqLinePoint* point)
{
    const int index = getPointIndex(point);
    // Null and points of other lines end here too, since neither is in the list.
    if (index < 0)
        return;
    updateLabelAt(index);
    point->invalidate();
}

void CqLineSegment::updateValueOption()
{
    for (std::size_t i = 0; i < m_line.size(); ++i)
        updateLabelAt(i);
    invalidate();
}

// Layout.

void CqLineSegment::customLayout()
{
    for (std::size_t i = 0; i < m_line.size(); ++i) {
        // For a child, this node's coordinates are the parent's, so the rectangle needs no
        // conversion.
        m_line[i]->setScrollRect(m_scrollRect);
        // Nothing else would show that it is there, unless an area of one point stands as a stick.
        const bool isStick = m_drawArea && m_line.size() == 1;
        // A valid point with no valid neighbour has no piece of line to either side. If only index
        // 1 of four is invalid, point 0 is alone, while 2 and 3 have each other.
        const bool isAlone = !isStick && isValidAt(i) && (i == 0 || !isValidAt(i - 1)) && !isValidAt(i + 1);
        // This goes one way: layout doesn't turn hiding on again when the point gets a neighbour
        // later.
        if (isAlone && m_line[i]->getAutoHideMarker())
            m_line[i]->setAutoHideMarker(false);
    }
}

#include "charts/pie/CqPie.h"
#include "charts/pie/CqPieAngle.h"
#include "foundation/CqGeometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{

constexpr int sideMargin = 2; // pixels between a label and the edge of its slice

} // namespace

void CqPie::SliceLabels::hideValue()
{
    showValue = false;
    valueHeight = 0;
}

void CqPie::SliceLabels::hideAll()
{
    hideValue();
    showCategory = false;
    categoryHeight = 0;
}

/// The value below the category.
void CqPie::SliceLabels::stack(int x, int y, int width)
{
    categoryRect = {x, y, width, categoryHeight};
    valueRect = {x, y + categoryHeight, width, valueHeight};
}

/// Hides the value where only the category has room, and both where neither has.
void CqPie::placeInside(const CqPieSegmentInfo& slice, SliceLabels& labels) const
{
    const bool isWide = slice.getDegree() > 180.0;
    const double radius = (m_radiusOuter + m_radiusInner) * (m_isDonut || isWide ? 0.5 : 0.65);
    const CqPoint anchor = obtainPointOutward(radius, slice.getMidDegree());
    if (labels.showCategory && labels.showValue && !fitsVertically(slice, anchor, labels.height()))
        labels.hideValue();
    if (!fitsVertically(slice, anchor, labels.height()))
        labels.hideAll();

    while (labels.showCategory || labels.showValue) {
        const auto [left, right] = obtainRoom(slice, anchor, labels.height());
        if (labels.showValue && right - left < cqCeilToInt(labels.valueWidth)) {
            labels.hideValue(); // a shortened figure would be a wrong one
            continue;
        }
        const int wanted = std::max(labels.showCategory ? cqCeilToInt(labels.categoryWidth) : 0,
                                    labels.showValue ? cqCeilToInt(labels.valueWidth) : 0);
        const int width = std::min(wanted, right - left);
        if (width < wanted && width < cqCeilToInt(m_minLabelWidth)) {
            labels.hideAll();
            return;
        }
        int x = left + (right - left - width) / 2;
        if (isWide) // the middle of the room may lie far from that of the slice
            x = std::clamp(anchor.x - width / 2, left, right - width);
        labels.stack(x, anchor.y - cqCeilToInt(labels.height() * 0.5), width);
        return;
    }
}

bool CqPie::isInSlice(CqPoint point, const CqPieSegmentInfo& slice) const
{
    const double distance = std::hypot(point.x - m_centerX, point.y - m_centerY);
    const double degree = obtainDegreeAtPt(point);
    return m_radiusInner <= distance && distance <= m_radiusOuter && slice.getStartDegree() < degree
        && degree < slice.getStartDegree() + slice.getDegree();
}

/// Whether a column of that height around the anchor stays in the slice.
bool CqPie::fitsVertically(const CqPieSegmentInfo& slice, CqPoint anchor, int height) const
{
    const int half = cqCeilToInt(height * 0.5);
    const int top = anchor.y - half, bottom = anchor.y + half;
    if (!isInSlice({anchor.x, top}, slice) || !isInSlice({anchor.x, bottom}, slice))
        return false;
    const bool isBesideHole = reachAngel(top, bottom, 90.0, anchor) || reachAngel(top, bottom, 270.0, anchor);
    return !m_isDonut || !isBesideHole || m_radiusInner <= std::fabs(std::floor(anchor.x - m_centerX));
}

/// The first and the last column that a label of that height may take.
std::pair<int, int> CqPie::obtainRoom(const CqPieSegmentInfo& slice, CqPoint anchor, int height) const
{
    const int half = cqCeilToInt(height * 0.5);
    const int top = anchor.y - half, bottom = anchor.y + half;
    std::vector<int> rows{bottom, top};
    if (m_isDonut && (reachAngel(top, bottom, 90.0, anchor) || reachAngel(top, bottom, 270.0, anchor)))
        rows.push_back(anchor.y); // where the hole is widest
    std::vector<int> lefts, rights;
    for (const int row : rows)
        updateLeftAndRightX(anchor.x, row, lefts, rights, slice.getStartDegree(),
                            slice.getStartDegree() + slice.getDegree());
    const int left = lefts.empty() ? anchor.x : *std::max_element(lefts.begin(), lefts.end());
    const int right = rights.empty() ? anchor.x : *std::min_element(rights.begin(), rights.end());
    return {left + sideMargin, right - sideMargin};
}

// Points and rows in the pie.

double CqPie::obtainDegreeAtPt(CqPoint point) const
{
    double angle = std::atan2(m_centerY - point.y, point.x - m_centerX);
    if (angle <= 0.0)
        angle += 2.0 * std::numbers::pi;
    const double degree = angle * 180.0 / std::numbers::pi;
    return std::fmod(360.0 - (degree < 90.0 ? degree + 270.0 : degree - 90.0), 360.0);
}

bool CqPie::obtainSegmentAtPt(CqPoint point, CqPieSegmentInfo** segment, int* index)
{
    const auto found = std::ranges::find_if(
        m_slices, [&](const Slice& slice) { return slice.isShown() && isInSlice(point, slice); });
    if (found == m_slices.end())
        return false;
    *segment = &*found;
    if (index)
        *index = static_cast<int>(found - m_slices.begin());
    return true;
}

bool CqPie::reachAngel(double y1, double y2, double angle, CqPoint column) const
{
    const double start = obtainDegreeAtPt({column.x, cqFloorToInt(y1)});
    const double end = obtainDegreeAtPt({column.x, cqCeilToInt(y2)});
    return std::min(start, end) <= angle && angle <= std::max(start, end);
}

void CqPie::updateLeftAndRightX(int x, int y, std::vector<int>& lefts, std::vector<int>& rights,
                                double startDegree, double endDegree) const
{
    const double distance = std::fabs(m_centerY - y);
    const auto extentOf = [&](double radius) {
        return std::sqrt(std::max(radius * radius - distance * distance, 0.0));
    };
    const double rim = extentOf(m_radiusOuter), hole = extentOf(m_radiusInner);
    // Where the row meets the edge of a slice at `angle` from the vertical axis, measured
    // from the centre: an edge ends at the rim, and in a donut it starts at the hole.
    const auto edge = [&](double angle) { return std::tan(cqPieRadians(angle)) * distance; };
    const auto towardsRim = [&](double angle) {
        return std::cos(cqPieRadians(angle)) * m_radiusOuter > distance ? edge(angle) : rim;
    };
    const auto fromHole = [&](double angle) {
        const bool isBeyondHole = distance > std::cos(cqPieRadians(angle)) * m_radiusInner;
        return !m_isDonut || isBeyondHole ? edge(angle) : hole;
    };
    const bool isBesideHole = m_isDonut && m_radiusInner > distance;

    double left, right;
    const double degree = obtainDegreeAtPt({x, y});
    if (degree <= 90.0) {
        left = fromHole(startDegree);
        right = endDegree > 90.0 ? rim : towardsRim(endDegree);
    } else if (degree <= 180.0) {
        left = endDegree <= 180.0 ? fromHole(180.0 - endDegree)
            : isBesideHole        ? hole
            : endDegree <= 270.0  ? -towardsRim(endDegree - 180.0)
                                  : -rim;
        right = startDegree <= 90.0 ? rim : towardsRim(180.0 - startDegree);
    } else if (degree <= 270.0) {
        left = endDegree <= 270.0 ? -towardsRim(endDegree - 180.0) : -rim;
        right = startDegree > 180.0 ? -fromHole(startDegree - 180.0)
            : isBesideHole          ? -hole
            : startDegree > 90.0    ? towardsRim(180.0 - startDegree)
                                    : rim;
    } else {
        left = startDegree >= 270.0 ? -towardsRim(360.0 - startDegree) : -rim;
        right = -fromHole(360.0 - endDegree);
    }
    lefts.push_back(cqCeilToInt(m_centerX + left));
    rights.push_back(cqCeilToInt(m_centerX + right));
}

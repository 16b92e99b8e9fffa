#include "charts/pie/CqPieAngle.h"
#include "charts/pie/CqPieLabelPlacer.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqSide.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace
{

constexpr int stub = 8;           // pixels between a line and its label, and of its first leg beside the pie
constexpr double pieMargin = 4.0; // pixels that lines keep from the pie
constexpr double straightSlack =
    10; // pixels that a straight line may reach beyond the circle of moved labels

/// From the vertical axis, 0 to 90.
double angleFromVertical(double angle)
{
    switch (cqPieQuarter(angle)) {
    case 1:
        return angle;
    case 2:
        return 180.0 - angle;
    case 3:
        return angle - 180.0;
    default:
        return 360.0 - angle;
    }
}

/// Whether the line ax + by + c = 0 comes too close to the circle.
bool isTooClose(double a, double b, double c, double x, double y, double radius)
{
    return radius + pieMargin >= std::fabs(a * x + b * y + c) / std::sqrt(a * a + b * b);
}

/// Where on that line the point next to (x, y) lies.
double obtainNearestX(double a, double b, double c, double x, double y)
{
    return ((b * x - a * y) * b - a * c) / (a * a + b * b);
}

bool isUpperSection(int section)
{
    return section == 1 || section == 4;
}

} // namespace

void CqPieLabelPlacer::getPointAtPie(double radius, double angle, int& x, int& y) const
{
    const int section = cqPieQuarter(angle);
    const double fromVertical = cqPieRadians(angleFromVertical(angle));
    const double right = (section <= 2 ? 1.0 : -1.0) * std::sin(fromVertical) * radius;
    const double down = (isUpperSection(section) ? -1.0 : 1.0) * std::cos(fromVertical) * radius;
    const auto round = isUpperSection(section) ? cqCeilToInt : cqFloorToInt;
    x = round(m_setting.center.x + right);
    y = round(m_setting.center.y + down);
}

void CqPieLabelPlacer::updateXPosition(bool isRight, CqPosition reference, CqPosition fallback, double radius,
                                       std::size_t label, CqRect& rect) const
{
    const auto distanceOf = [&](CqPosition edge) {
        const double y = edge == CqPosition::Top ? cqMinY(rect)
            : edge == CqPosition::Bottom         ? cqMaxY(rect)
                                                 : cqMidDoubleY(rect);
        return std::fabs(y - m_setting.center.y);
    };
    double distance = distanceOf(reference);
    if (distance > radius + 1.0 && cqIsAboveOrBelow(fallback))
        distance = distanceOf(fallback);
    if (distance > radius)
        distance -= 1.0;
    const double extent = std::floor(std::sqrt(std::max(radius * radius - distance * distance, 0.0)));
    const double width = m_setting.labelWidths[label];
    if (isRight) {
        rect.x = cqFloorToInt(m_setting.center.x + extent);
        rect.width = std::min(m_setting.content.width - rect.x, cqCeilToInt(width));
        return;
    }
    const int right = cqFloorToInt(m_setting.center.x - extent);
    rect.x = std::max(right - cqCeilToInt(width), 0);
    rect.width = right - rect.x;
}

// Lines to labels.

/// What the ways to draw a line look at. "Outward" is away from the pie, towards the
/// label's side.
struct CqPieLabelPlacer::Leader
{
    int outward; ///< 1: to the right, -1: to the left
    CqRect rect;
    CqPoint start; ///< at the slice's edge
    CqPoint end;   ///< beside the label
    int nearX;     ///< the label's edge towards the pie
    double angle;  ///< of the slice's middle, from the vertical axis
    double slope;  ///< its tangent: how far the line from the centre goes outward for each row
    int section;
    bool isUpper;
    bool isLabelInSection;

    bool isOutward(int from, int to) const { return (to - from) * outward > 0; }
};

CqPieLabelPlacer::Line CqPieLabelPlacer::obtainLinePoints(bool isRight, std::size_t label, CqRect rect) const
{
    Line points;
    drawLine(isRight, label, rect, points, true, false, false, false);
    return points;
}

CqPieLabelPlacer::Line CqPieLabelPlacer::obtainLinePointsWithTurning(bool isRight, std::size_t label,
                                                                     CqRect rect) const
{
    Line points;
    drawLine(isRight, label, rect, points, true, true, false, false);
    return points;
}

bool CqPieLabelPlacer::isLabelVisibleByDrawingLine(bool isRight, std::size_t label, CqRect rect, Line& points,
                                                   bool checkVerticalDistance, bool checkSide) const
{
    return drawLine(isRight, label, rect, points, false, false, checkVerticalDistance, checkSide);
}

bool CqPieLabelPlacer::drawLine(bool isRight, std::size_t label, CqRect rect, Line& points, bool pointsOnly,
                                bool withTurning, bool checkVerticalDistance, bool checkSide) const
{
    points.clear();
    const double mid = m_setting.midDegrees[label];
    const int row = cqMidY(rect);
    const int nearX = isRight ? cqMinX(rect) : cqMaxX(rect);

    const double up = m_setting.center.y - row, right = nearX - m_setting.center.x;
    const double fromRight = std::atan2(up, right) / cqPieRadians(1.0);
    const double direction = isRight || fromRight < 90.0 ? 90.0 - fromRight : 450.0 - fromRight;
    if (std::fabs(direction - mid) > 90.0)
        return false; // the pie is in between

    Leader leader;
    leader.outward = isRight ? 1 : -1;
    leader.rect = rect;
    leader.nearX = nearX;
    leader.end = {nearX - leader.outward * stub, row};
    leader.angle = angleFromVertical(mid);
    leader.slope = std::tan(cqPieRadians(leader.angle));
    leader.section = cqPieQuarter(mid);
    leader.isUpper = isUpperSection(leader.section);
    leader.isLabelInSection = leader.section == cqPieQuarter(direction);
    getPointAtPie(m_setting.radius, mid, leader.start.x, leader.start.y);

    points.push_back(leader.start);
    return drawStraight(leader, points)
        || (!withTurning && leader.isLabelInSection && drawDirect(leader, points))
        || drawTurning(leader, points, pointsOnly, checkVerticalDistance, checkSide);
}

/// Away from the centre to the label's row, and along that.
bool CqPieLabelPlacer::drawStraight(const Leader& leader, Line& points) const
{
    const int row = leader.end.y;
    const bool isBeyondSlice = leader.isUpper ? row <= leader.start.y : row >= leader.start.y;
    if (!isBeyondSlice || leader.angle >= 89.5)
        return false;
    const double distance = std::fabs(row - m_setting.center.y);
    int x = cqFloorToInt(m_setting.center.x + leader.outward * leader.slope * distance);
    if (leader.isOutward(x, leader.start.x)) // nearly level: what the rows are rounded by is a long way here
        x = leader.start.x;
    const double length =
        std::floor(std::hypot(std::floor(std::fabs(x - m_setting.center.x)), std::floor(distance)));
    if (leader.isOutward(leader.end.x, x) || length > reach() + straightSlack)
        return false;
    points.push_back({x, row});
    points.push_back(leader.end);
    return true;
}

/// Away from the centre until it meets the label: its side, or the edge above or below.
bool CqPieLabelPlacer::drawDirect(const Leader& leader, Line& points) const
{
    const CqRect rect = leader.rect;
    const CqDoublePoint center = m_setting.center;
    const auto rowAt = [&](int x) {
        const double distance = std::fabs(x - center.x) / leader.slope;
        return leader.isUpper ? cqFloorToInt(center.y - distance) : cqCeilToInt(center.y + distance);
    };
    const auto columnAt = [&](int y) {
        const double distance = leader.slope * std::fabs(y - center.y);
        return leader.outward > 0 ? cqCeilToInt(center.x + distance) : cqFloorToInt(center.x - distance);
    };

    if (leader.slope > 0.0) { // else it never comes to the side
        // The part of the side that faces the slice.
        const double part = (0.75 + 0.25 * (90.0 - leader.angle) / 90.0) * rect.height;
        const double top = leader.isUpper ? cqMaxY(rect) - part : cqMinY(rect);
        const double bottom = leader.isUpper ? cqMaxY(rect) : cqMinY(rect) + part;
        const int row = rowAt(leader.nearX);
        if (top <= row && row <= bottom) {
            points.push_back({leader.end.x, rowAt(leader.end.x)});
            return true;
        }
    }

    const int edge = leader.isUpper ? cqMaxY(rect) : cqMinY(rect);
    const bool isEdgeFacing = leader.isUpper ? edge <= center.y : edge > center.y;
    if (leader.angle > 50.0 || !isEdgeFacing)
        return false;
    const int column = columnAt(edge);
    const double left = leader.outward > 0 ? rect.x : rect.x + 0.25 * rect.width;
    if (column < left || column > left + 0.75 * rect.width)
        return false;
    const int beside = leader.isUpper ? edge + stub : edge - stub;
    points.push_back({columnAt(beside), beside});
    return true;
}

/// Out of the slice, slanting to the label's row, and along that.
bool CqPieLabelPlacer::drawTurning(const Leader& leader, Line& points, bool pointsOnly,
                                   bool checkVerticalDistance, bool checkSide) const
{
    const int row = leader.end.y;
    const CqPoint start = leader.start;
    const CqPoint elbow(start.x + leader.outward * stub, start.y);
    if (!pointsOnly && checkSide
        && ((leader.section == 2 && row >= start.y) || (leader.section == 4 && row <= start.y)))
        return false;
    points.push_back(elbow);

    CqPoint bend = leader.end;
    bool hasBend = true;
    double distance = std::fabs(row - m_setting.center.y);
    if (distance > turnRadius())
        distance -= 1.0;
    if (distance <= turnRadius()) {
        const double extent = std::sqrt(turnRadius() * turnRadius() - distance * distance);
        bend = {cqFloorToInt(m_setting.center.x + leader.outward * extent), row};
        if (pointsOnly) {
            hasBend = (bend.x - elbow.x) * leader.outward >= stub;
        } else {
            const double farthest = 0.1 * (m_setting.radius + 2.0 * m_setting.pathLength);
            if (!leader.isOutward(elbow.x, bend.x)
                || (checkVerticalDistance && std::abs(start.y - row) > farthest))
                return false;
        }
    }

    const bool isFree = pointsOnly || !isPieBetween(elbow, bend);
    if (hasBend && isFree)
        points.push_back(bend);
    points.push_back(leader.end);
    return isFree;
}

bool CqPieLabelPlacer::isPieBetween(CqPoint start, CqPoint end) const
{
    const double a = start.y - end.y;
    const double b = end.x - start.x;
    const double c = static_cast<double>(start.x) * end.y - static_cast<double>(end.x) * start.y;
    const CqDoublePoint center = m_setting.center;
    if (!isTooClose(a, b, c, center.x, center.y, m_setting.radius))
        return false;
    const double nearest = obtainNearestX(a, b, c, center.x, center.y);
    const auto [left, right] = std::minmax(start.x, end.x);
    return left <= nearest && nearest <= right;
}

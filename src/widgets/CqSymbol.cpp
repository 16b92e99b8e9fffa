/*
 * Draws a small picture for a series, scaled to the content rectangle, and decides which points
 * belong to it. The paint method sets colour and line width, then branches by style: closed shapes
 * build a path that is filled and perhaps outlined, while lines and areas hand a list of points to
 * paintSeries. Hit testing is separate and works on the bounding rectangle.
 */
#include "widgets/CqSymbol.h"

#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"
#include "widgets/CqShape.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace
{

using enum CqSymbolStyle;

void addDisc(CqPainter& painter, double x, double y, double radius)
{
    // The circle style comes here with a radius of 0 when the content is 2 wide; nothing is added
    // then.
    if (radius > 0.0)
        painter.addCircleArcPath(x, y, radius, 0.0, 360.0);
}

void addDots(CqPainter& painter, CqRect content)
{
    constexpr double smallestRadius = 0.5;           // a pixel: in little room the dots stay visible
    // The 4 are single pixels above, between and below the three shares. A height of 16 gives 2
    // here, so the radius is 1 and the centres lie 3, 8 and 13 below the top. With a height of 4
    // or less there are no dots.
    const double third = (content.height - 4) / 6.0; // half of one dot's share
    if (third <= 0.0)
        return;
    const double radius = std::max(third - 1.0, smallestRadius);
    const int x = content.x + content.width / 2;
    addDisc(painter, x, content.y + third + 1.0, radius);
    addDisc(painter, x, content.y + 3.0 * third + 2.0, radius);
    addDisc(painter, x, content.y + 5.0 * third + 3.0, radius);
}

/// The points start at the lower end of the line, down to which an area reaches.
void paintSeries(CqPainter& painter, const std::vector<CqDoublePoint>& points, bool isArea)
{
    cqAddLine(painter, points);
    if (isArea) {
        // Goes straight down from the last point to the height of the first. The path stays open,
        // so the stroke draws this right edge but no line along the bottom.
        painter.addLinePath(points.back().x, points.front().y);
        painter.fillPreserve();
    }
    painter.stroke();
}

void paintPlainSeries(CqPainter& painter, CqRect content, bool isArea)
{
    const double x = content.x, y = content.y;
    // Both units come from the width, so but for its first point the curve keeps its shape
    // whatever the height. At a width of 45 they are 5 and 9, and the second point lies 15 to the
    // right and 22.5 down.
    const double a = content.width / 9.0, b = content.width / 5.0;
    paintSeries(painter,
                {{x, y + content.height},
                 {x + 3.0 * a, y + 2.5 * b},
                 {x + 5.2 * a, y + 3.8 * b},
                 {x + 7.5 * a, y + 1.5 * b},
                 {x + content.width, y + 2.5 * b}},
                isArea);
}

/// A series beside its axis, which stands on the left or on the right. The series
/// keeps off the axis, and may reach below it.
void paintSeriesWithAxis(CqPainter& painter, CqRect content, bool isLeft, bool isArea)
{
    const double x = content.x, y = content.y;
    const double u = content.width / 16.0, v = content.height / 15.0;
    // Multiplied before the division, which drops the fraction: a width of 30 gives 5, where
    // dividing first would give 3.
    const int axisWidth = content.width * 3 / 16, overhang = content.height * 3 / 15;

    painter.saveState();
    // Cuts off the start of the series next to the axis. At a width of 32 with the axis on the
    // left, the series begins at 4 but shows from 6 on.
    painter.addRectanglePath(isLeft ? x + axisWidth : x, y, content.width - axisWidth,
                             content.height + overhang);
    painter.clip();
    if (isLeft)
        paintSeries(painter,
                    {{x + content.width * 2 / 16, y + 13.0 * v},
                     {x + 6.0 * u, y + 8.0 * v},
                     {x + 9.0 * u, y + 10.5 * v},
                     {x + 13.0 * u, y + 5.0 * v},
                     {x + 16.0 * u, y + 8.0 * v}},
                    isArea);
    else
        paintSeries(painter,
                    {{x + 14.0 * u, y + 13.0 * v},
                     {x + 11.0 * u, y + 8.0 * v},
                     {x + 7.0 * u, y + 10.5 * v},
                     {x + 4.0 * u, y + 5.0 * v},
                     {x, y + 8.0 * v}},
                    isArea);
    // The clip must go before the axis is drawn, as it leaves out the strip where the axis stands.
    painter.restoreState();

    const double right = x + content.width, bottom = y + content.height;
    const double axis = isLeft ? x : right, end = isLeft ? right : x;
    cqAddLine(painter, {{axis, y}, {axis, bottom}, {end, bottom}});
    painter.stroke();
}

} // namespace

// Starts from a default-built base, so the copy takes over just what copySettings passes on.
CqSymbol::CqSymbol(const CqSymbol& other) : CqSymbol()
{
    copySettings(other);
}

CqSymbol& CqSymbol::operator=(const CqSymbol& other)
{
    copySettings(other);
    return *this;
}

// A new setting needs a line here as well as in customSerialize and customDeserialize, or copies
// and texts lose it.
void CqSymbol::copySettings(const CqSymbol& other)
{
    CqChartSelectableObject::copySettings(other);
    m_symbolStyle = other.m_symbolStyle;
}

void CqSymbol::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    serializeEnum("m_symbolStyle", m_symbolStyle);
}

std::string CqSymbol::customSerializeTypeID()
{
    return "CqSymbol";
}

bool CqSymbol::customDeserialize()
{
    const bool isComplete = CqChartSelectableObject::customDeserialize();
    // The order counts: the style isn't touched after hasDiedInRead, and it is still read when the
    // base was incomplete.
    return !hasDiedInRead() && deserializeEnum("m_symbolStyle", m_symbolStyle) && isComplete;
}

// A new style doesn't compile until it says where it answers the mouse and how it looks.
#pragma GCC diagnostic error "-Wswitch"

bool CqSymbol::ptInShape(CqPoint point)
{
    if (!ptInRect(point))
        return false;
    const CqRect bounds = getBoundingRect();
    switch (m_symbolStyle) {
    case Rectangle:
        return true;
    case Circle:
        // The edge counts as inside. In bounds of 20 by 20 the radius is 10: the point 3, 3 is
        // about 9.9 from the centre and hits, 2, 2 is about 11.3 away and misses.
        return std::hypot(point.x - cqMidX(bounds), point.y - cqMidY(bounds)) <= bounds.width / 2.0;

    // Pictures only.
    case Line:
    case LineLeft:
    case LineRight:
    case Area:
    case AreaLeft:
    case AreaRight:
    case ThreeVerticalDots:
        return false;
    }
    return false; // the host passes any int
}

void CqSymbol::paint(CqPaintConfig* config, CqRect)
{
    CqScopedPainter painter(config, this);
    painter->setColor(obtainPaintColor(*config));
    const bool isClosed =
        m_symbolStyle == Rectangle || m_symbolStyle == Circle || m_symbolStyle == ThreeVerticalDots;
    painter->setLineWidth(isClosed ? 1.0 : 2.0);

    const CqRect content = getContentRect();
    const double halfWidth = content.width * 0.5;
    switch (m_symbolStyle) {
    case Rectangle:
        painter->addRectanglePath(content);
        return cqPaintShape(*painter, *this);
    case Circle: // as wide as the content, whatever its height
        addDisc(*painter, content.x + halfWidth, content.y + halfWidth, halfWidth - 1.0);
        return cqPaintShape(*painter, *this);
    case ThreeVerticalDots:
        addDots(*painter, content);
        return cqPaintShape(*painter, *this);

    // Lines have no border to show.
    case Line:
    case Area:
        return paintPlainSeries(*painter, content, m_symbolStyle == Area);
    case LineLeft:
    case AreaLeft:
        return paintSeriesWithAxis(*painter, content, true, m_symbolStyle == AreaLeft);
    case LineRight:
    case AreaRight:
        return paintSeriesWithAxis(*painter, content, false, m_symbolStyle == AreaRight);
    }
}

/*
 * Turns runs of points into painter calls: a stroke, a filled area down to the base line, or one
 * thick stroke for a lone point. Drawing fills each run as one closed path, while addAreaPath cuts
 * the area where it meets the base line and only adds the pieces to the painter's path. Both go
 * through CqLinePath with the orientation, so the geometry stays in category and value
 * coordinates.
 */
#include "charts/line/CqLineDrawing.h"

#include "charts/line/CqLinePath.h"
#include "render/CqPainter.h"

#include <algorithm>

namespace
{

constexpr double stickWidth = 5.0; // pixels

std::vector<double> dashesOf(CqAxisChartLineStyle style, double lineWidth)
{
    switch (style) {
    case CqAxisChartLineStyle::Dot:
        return {lineWidth, lineWidth};
    case CqAxisChartLineStyle::Dash:
        return {5.0, 2.0};
    case CqAxisChartLineStyle::None:
        break;
    }
    return {};
}

/// Twice the area. Positive where the corners follow each other as those of a painter's rectangle.
double signedArea(const std::vector<CqDoublePoint>& corners)
{
    double area = 0.0;
    // Beginning with the last corner counts the closing edge too, so the list must not be empty.
    // For (0,10), (0,0), (5,0), (5,10) the sum is 100.
    CqDoublePoint last = corners.back();
    for (const CqDoublePoint corner : corners) {
        area += last.x * corner.y - corner.x * last.y;
        last = corner;
    }
    return area;
}

} // namespace

std::vector<CqPoint> cqThinnedLine(const std::vector<CqPoint>& line)
{
    std::vector<CqPoint> thinned;
    for (auto begin = line.begin(); begin != line.end();) {
        const auto end =
            std::find_if(begin, line.end(), [begin](CqPoint point) { return point.x != begin->x; });
        const auto [high, low] =
            std::minmax_element(begin, end, [](CqPoint a, CqPoint b) { return a.y < b.y; });
        // Ordered by position, not by height, so that the way through the column stays the same:
        // of y 5, 6, 9, 2, 4, 7 it keeps 5, 9, 2, 7. A lone point fills all four places and is
        // added once.
        for (const auto place : {begin, std::min(high, low), std::max(high, low), std::prev(end)})
            if (thinned.empty() || thinned.back() != *place)
                thinned.push_back(*place);
        begin = end;
    }
    return thinned;
}

std::vector<std::vector<CqDoublePoint>> cqAreaPieces(const std::vector<CqPoint>& line, int zero)
{
    std::vector<std::vector<CqDoublePoint>> pieces;
    std::vector<CqDoublePoint> piece;
    const auto add = [&](CqDoublePoint corner) {
        piece.push_back(corner);
        // The exact comparison works because a crossing gets zero itself as its y. Two corners, as
        // along the base line, enclose nothing. Either way the next piece starts here, so the
        // piece has a last corner for the loop below.
        if (corner.y != zero)
            return;
        if (piece.size() > 2)
            pieces.push_back(std::move(piece));
        piece = {corner};
    };
    if (line.empty())
        return pieces;
    add({static_cast<double>(line.front().x), static_cast<double>(zero)});
    for (const CqDoublePoint point : line) {
        const CqDoublePoint last = piece.back();
        // A point right on the base line closes the piece by itself. With zero at 10, the way from
        // (0, 4) to (10, 14) is cut at x = 6 / 10 * 10 = 6.
        if ((last.y - zero) * (point.y - zero) < 0.0)
            add({last.x + (zero - last.y) / (point.y - last.y) * (point.x - last.x),
                 static_cast<double>(zero)});
        add(point);
    }
    add({static_cast<double>(line.back().x), static_cast<double>(zero)});
    return pieces;
}

CqColor CqLineDrawing::areaColor() const
{
    return {color.R, color.G, color.B, areaOpacity};
}

void CqLineDrawing::draw(CqPainter& painter) const
{
    if (!hasLine && !hasArea)
        return;
    painter.setLineWidth(lineWidth);
    painter.setLineDash(dashesOf(lineStyle, lineWidth));
    if (isStick && hasArea)
        drawStick(painter);
    if (isStick)
        return;
    for (const std::vector<CqPoint>& run : runs)
        drawRun(painter, run);
}

void CqLineDrawing::drawStick(CqPainter& painter) const
{
    // Relies on a first run that has a point.
    const CqPoint point = runs.front().front();
    CqLinePath path(painter, orientation);
    path.addPoint(point);
    path.addPoint(CqPoint(point.x, zero));
    painter.setLineWidth(stickWidth);
    painter.setColor(areaColor());
    painter.stroke();
}

void CqLineDrawing::drawRun(CqPainter& painter, const std::vector<CqPoint>& run) const
{
    CqLinePath path(painter, orientation);
    for (const CqPoint point : run)
        path.addPoint(point);
    if (hasLine) {
        painter.setColor(color);
        // The area goes on with the same path, so the stroke must leave it. The corners on the
        // base line follow later: they are filled, but not outlined.
        hasArea ? painter.strokePreserve() : painter.stroke();
    }
    if (hasArea) {
        path.addPoint(CqPoint(run.back().x, zero));
        path.addPoint(CqPoint(run.front().x, zero));
        painter.closePath();
        painter.setColor(areaColor());
        painter.fill();
    }
}

void CqLineDrawing::addAreaPath(CqPainter& painter) const
{
    if (isStick) {
        const CqDoublePoint top = runs.front().front();
        const double left = top.x - stickWidth * 0.5, right = top.x + stickWidth * 0.5;
        const double bottom = zero;
        addPiece(painter, {{left, bottom}, {left, top.y}, {right, top.y}, {right, bottom}});
        return;
    }
    for (const std::vector<CqPoint>& run : runs)
        for (std::vector<CqDoublePoint>& piece : cqAreaPieces(run, zero))
            addPiece(painter, std::move(piece));
}

void CqLineDrawing::addPiece(CqPainter& painter, std::vector<CqDoublePoint> corners) const
{
    // Above and below the base line, on reversed axes and on lying ones, the corners turn differently.
    const bool isExchanged = orientation == CqLineOrientation::Horizontal;
    // Exchanging x and y mirrors the turn, so a lying area has to be positive here to end up
    // negative on the painter. A stick above its base line starts out positive and is reversed
    // when Vertical.
    if ((signedArea(corners) > 0.0) != isExchanged)
        std::ranges::reverse(corners);
    CqLinePath path(painter, orientation);
    for (const CqDoublePoint corner : corners)
        path.addPoint(corner);
    painter.closePath();
}

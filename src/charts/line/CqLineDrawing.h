#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"
#include "foundation/CqPoint.h"

#include <vector>

class CqPainter;

/// A line as it is drawn: as a stroke, as the area between it and its base line, or as both. Two that
/// are equal look the same.
///
/// Positions have x along the categories and y along the values, from the origin of the painter on;
/// the orientation `Horizontal` exchanges the two.
struct CqLineDrawing
{
    std::vector<std::vector<CqPoint>> runs; ///< unbroken, none of them empty
    CqPoint origin;                         ///< of the painter, in the space of all lines
    bool hasLine = false;
    bool hasArea = false;
    bool isStick = false; ///< an area of one point, which would have no width
    CqLineOrientation orientation = CqLineOrientation::Vertical;
    int zero = 0; ///< the y of the base line
    CqColor color;
    double areaOpacity = 1.0;
    double lineWidth = 1.0;
    CqAxisChartLineStyle lineStyle = CqAxisChartLineStyle::None;

    bool operator==(const CqLineDrawing&) const = default;

    void draw(CqPainter& painter) const;
    /// Adds the area to the path, in pieces that never overlap and that turn against a rectangle's
    /// corners. So it is a hole in a rectangle, whatever the fill rule.
    void addAreaPath(CqPainter& painter) const;

private:
    CqColor areaColor() const;
    void drawStick(CqPainter& painter) const;
    void drawRun(CqPainter& painter, const std::vector<CqPoint>& run) const;
    void addPiece(CqPainter& painter, std::vector<CqDoublePoint> corners) const;
};

/// Of the points in one column of pixels, the first, the lowest, the highest and the last: they draw
/// the same as all.
std::vector<CqPoint> cqThinnedLine(const std::vector<CqPoint>& line);

/// The area between a line and its base line. It falls into pieces where the two meet.
std::vector<std::vector<CqDoublePoint>> cqAreaPieces(const std::vector<CqPoint>& line, int zero);

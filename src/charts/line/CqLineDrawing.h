#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"
#include "foundation/CqPoint.h"

#include <vector>

class CqPainter;

/// A line as it is drawn: as a stroke, as the area between it and its base line, or as both.
///
/// Positions have x along the categories and y along the values, from the origin of the painter on;
/// the orientation `Horizontal` exchanges the two.
struct CqLineDrawing
{
    std::vector<std::vector<CqPoint>> runs; ///< unbroken, none of them empty
    bool isStick = false;                   ///< an area of one point, which would have no width
    CqLineOrientation orientation = CqLineOrientation::Vertical;
    int zero = 0; ///< the y of the base line
    CqColor color;
    double areaOpacity = 1.0;
    double lineWidth = 1.0;
    CqAxisChartLineStyle lineStyle = CqAxisChartLineStyle::None;

    void draw(CqPainter& painter, bool drawLine, bool drawArea) const;
    /// Adds the area to the path, in pieces that never overlap and that turn against a rectangle's
    /// corners. So it is a hole in a rectangle, whatever the fill rule.
    void addAreaPath(CqPainter& painter) const;

private:
    CqColor areaColor() const;
    void drawStick(CqPainter& painter) const;
    void drawRun(CqPainter& painter, const std::vector<CqPoint>& run, bool drawLine, bool drawArea) const;
    void addPiece(CqPainter& painter, std::vector<CqDoublePoint> corners) const;
};

/// The area between a line and its base line. It falls into pieces where the two meet.
std::vector<std::vector<CqDoublePoint>> cqAreaPieces(const std::vector<CqPoint>& line, int zero);

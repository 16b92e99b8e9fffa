#include "render/CqTurnedText.h"

#include "foundation/CqAngle.h"
#include "foundation/CqGeometry.h"
#include "render/CqLayoutHelper.h"

#include <algorithm>
#include <cmath>

double cqNormalizeDegree(double degree)
{
    const double rest = std::fmod(degree, 360.0);
    return rest < 0.0 ? rest + 360.0 : rest;
}

CqDoubleRect cqPlaceTurnedText(CqDoubleRect content, CqDoubleSize text, CqTextAlign align, double degree)
{
    const double angle = cqToRadians(degree);
    const double c = std::cos(angle), s = std::sin(angle);
    CqDoubleRect place = content;
    if (degree != 270.0)
        place.width -= std::fabs(s) * text.height;
    double length = text.width;
    if (align != CqTextAlign::Left) { // may lie anywhere on its line: all of that has to be inside
        place.height -= std::fabs(c) * text.height;
        length = cqLineRoom({place.width, place.height}, degree);
    }

    // What the turned text has to the left of its start, and above it.
    place.x += std::max(-c, 0.0) * length + std::max(s, 0.0) * text.height;
    place.y += std::max(-s, 0.0) * length + std::max(-c, 0.0) * text.height;
    // One that is too long leaves at its end, not with the height of its line.
    if (degree > 180.0 && degree <= 270.0)
        place.x = std::min(place.x, cqMaxDoubleX(content) + s * text.height);
    if (degree > 270.0)
        place.y = std::min(place.y, cqMaxDoubleY(content) - c * text.height);
    return place;
}

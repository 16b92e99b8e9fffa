#pragma once

#include <cmath>
#include <numbers>

/// Pies have their angles in degrees, clockwise from 12 o'clock, and round to whole
/// pixels from there. Pi is cut after eight decimals, so that points on the axes fall
/// on the same pixel as in every layout before: one digit more moves some by one.
constexpr double cqPieRadians(double degrees)
{
    return degrees * 3.14159265 / 180.0;
}

/// In which direction a point lies from the centre, from 0 to below 360.
inline double cqPieDegree(double right, double down)
{
    double angle = std::atan2(-down, right);
    if (angle <= 0.0)
        angle += 2.0 * std::numbers::pi;
    const double degree = angle * 180.0 / std::numbers::pi;
    return std::fmod(360.0 - (degree < 90.0 ? degree + 270.0 : degree - 90.0), 360.0);
}

#pragma once

/// Pies have their angles in degrees, clockwise from 12 o'clock, and round to whole
/// pixels from there. Pi is cut after eight decimals, so that points on the axes fall
/// on the same pixel as in every layout before: one digit more moves some by one.
constexpr double cqPieRadians(double degrees)
{
    return degrees * 3.14159265 / 180.0;
}

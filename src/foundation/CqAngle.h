#pragma once

#include <numbers>

/// Fonts and painters have their angles in degrees.
constexpr double cqToRadians(double degrees)
{
    return degrees / 180.0 * std::numbers::pi;
}

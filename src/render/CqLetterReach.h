#pragma once

#include "foundation/CqTextProperty.h"

#include <string>
#include <vector>

/// How far the letters of a text reach from the middle of its line, in pixels; 0 and 0 between letters. Most
/// leave room within the line: only marks above capitals and letters that hang down need all of it.
struct CqLetterReach
{
    double up = 0.0;
    double down = 0.0;
};

/// One for each column of pixels, from the left, of a level text that keeps to no width.
std::vector<CqLetterReach> cqLetterReaches(const std::string& text, const CqTextProperty& property);

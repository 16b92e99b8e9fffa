#pragma once

#include "foundation/CqTextProperty.h"

#include <string>

/// `caption` with `figure` behind it, in one line of at most `room` pixels. A caption that is
/// too long ends in an ellipsis; the figure stays whole. Empty where not even that has room.
/// Either may be empty.
std::string cqFitCaption(const std::string& caption, const std::string& figure,
                         const CqTextProperty& property, int room);

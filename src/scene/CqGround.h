#pragma once

#include "foundation/CqColor.h"

class CqObject;

/// What shows behind the children of `node`: its background, where that is translucent mixed with those of its
/// parents, and white below them all.
CqColor cqGroundOf(CqObject* node);

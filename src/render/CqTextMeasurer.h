#pragma once

#include "render/CqLayoutHelper_CAIRO.h"

extern CqLayoutHelper_CAIRO cqTextMeasurer; ///< behind `cqSharedLayoutHelper`, and of all painters

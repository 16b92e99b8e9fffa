#pragma once

#include "foundation/CqHintInfo.h"

/// A tooltip as the strips show it: dark, pointing at the strip from above.
CqHintInfo cqStripHint();
/// With one row.
CqHintInfo cqStripHint(const std::string& category, const std::string& value);

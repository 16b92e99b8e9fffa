#pragma once

#include "foundation/CqExport.h"

/// Milliseconds since the last full hour, for measuring short intervals. Take
/// the difference of two readings as an unsigned number: across a full hour it
/// is huge, which counts as long enough.
CQ_API long long cqGetCurrentTime();

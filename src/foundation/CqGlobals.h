#pragma once

#include "foundation/CqExport.h"

#include <cstdint>

/// The host's one process-wide callback: a request's name and two arguments
/// whose meaning follows from the name.
///
/// "cqLocalizeString": `first` is a `CqLocalizationInfo*` to fill.
/// "cqCreatePrinterControl": `first` is a `CqContext*` that has no printer to print
/// on; the host adds one to it.
using CqNamedCallback = void (*)(const char* name, std::uint64_t first, std::uint64_t second);

/// The library's lock, also for the host's use. Not recursive.
CQ_API void cqLock();
CQ_API void cqUnlock();

/// The host's debug flag. The library itself doesn't look at it, and nothing
/// switches it off.
CQ_API void cqDebugExActivate();
CQ_API bool cqDebugExIsActivated();

/// For hosts; accepts any condition and does nothing.
CQ_API void cqAssert(bool condition);

#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqGlobals.h"

extern "C" {

/// Replaces the callback through which the library asks for services by name,
/// such as localized texts. Null turns it off.
CQ_API void cq_registerCallback(CqNamedCallback callback);

/// The font of text properties made from now on. A null name keeps the name
/// that was set before; the size always changes.
CQ_API void cq_setDefaultFont(const char* name, int size);

/// Releases a text that the library returned to the host; null is fine.
CQ_API void cq_freeString(char* string);
}

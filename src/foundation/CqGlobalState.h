#pragma once

#include "foundation/CqGlobals.h"

#include <mutex>
#include <string>
#include <vector>

// What the functions that hosts call keep for the whole process. Every global of the
// library is defined in api/globals.cpp: load and unload run through one file in a known
// order.

extern std::string cqDefaultFontName; ///< taken by new text properties
extern int cqDefaultFontSize;
extern std::mutex cqGlobalMutex;       ///< behind `cqLock`; never held while the host is called
extern CqNamedCallback cqHostCallback; ///< null until the host registers one
extern bool cqDebugExActivated;

// Made when first asked for, under the mutex; never changed from then on.

extern std::vector<std::string> cqPaperNames;
extern std::vector<std::string> cqLocalizedPaperNames;

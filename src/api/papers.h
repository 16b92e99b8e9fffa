#pragma once

#include "foundation/CqExport.h"

#include <string>
#include <vector>

extern "C" {

/// The names from which a `CqPaper` can be made, "Letter" first. The list
/// belongs to the library and stays as long as it is loaded.
CQ_API const std::vector<std::string>* cq_getSupportedPapersNames();

/// The same list for users to read, in the language that the host has at the
/// first call.
CQ_API const std::vector<std::string>* cq_getSupportedPapersNamesLocalized();
}

#pragma once

#include <string>

/// Under which name older texts have objects of a type that wrote that of its base class once. Empty
/// for all others.
std::string cqFormerTypeId(const std::string& typeId);

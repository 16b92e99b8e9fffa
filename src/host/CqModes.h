#pragma once

#include <vector>

// Numbers that are active side by side: the use cases of a control, the modes of a
// diagram. 0 is the default, which holds while no other is active. It is never in a list
// that only `cqActivateMode` adds to.

/// 0 ends all others.
void cqActivateMode(std::vector<int>& active, int mode);
bool cqContainsMode(const std::vector<int>& active, int mode);
/// Whether all of `modes` are active. None, or just 0, asks for the default.
bool cqContainsModes(const std::vector<int>& active, const std::vector<int>& modes);

#pragma once

#include <cstdio>

/// How many bytes follow the file's position, which stays. 0 for what has no
/// contents to read, such as a directory.
long long cqGetRemainingLength(std::FILE* file);

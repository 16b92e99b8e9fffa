#pragma once

#include "foundation/CqExport.h"

#include <cstdio>
#include <string>

// Wide paths hold UTF-16 units.

/// The absolute form of `path`; `path` itself when there is none or it has 4096
/// characters or more.
CQ_API std::wstring cqGetFullPathName(const std::wstring& path);

/// The absolute form, from 248 characters on with the prefix that long paths
/// need: "\\?\", or "\\?\UNC\" in place of the two backslashes of a network
/// path. A path that has a prefix keeps it.
CQ_API std::wstring cqToLongPath(const std::wstring& path);

/// Opens a file of any path length. Both texts are UTF-8, `mode` as for
/// `fopen`. Null when either is empty or the file doesn't open; the caller
/// closes it.
CQ_API std::FILE* cqOpenFile(const std::string& path, const std::string& mode);

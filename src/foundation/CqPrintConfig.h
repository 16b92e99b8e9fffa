#pragma once

#include "platform/win32.h"

/// Asks the host for a printer page. The host fills it in place, so its layout
/// is fixed.
///
/// The page begins at the origin of the device context. The margins make it smaller, but don't
/// move it: a host that wants room on the left or above moves the origin itself.
struct CqPrintConfig_WIN
{
    int dpi = 0;                          ///< dots per inch
    HDC hdc = nullptr;                    ///< the printer's device context
    int printableWidth = 0;               ///< device pixels
    int printableHeight = 0;              ///< device pixels
    double horizontalMargins[2] = {0, 0}; ///< millimetres, both taken off the printable width
    double verticalMargins[2] = {0, 0};   ///< millimetres, both taken off the printable height
    int page = 0;                         ///< to print; the first is 1
};

// For hosts; the library reads neither.

struct CqPrintConfig
{
    int option = 0;
};

struct CqPrintInfo
{
};

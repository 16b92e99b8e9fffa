#pragma once

#include "foundation/CqSize.h"

#include <string>

/// The text of a tick and its measures, in whole pixels; -1 by -1 as long as nobody has
/// measured it.
struct CqVirtualAxisLabelInfo
{
    CqSize size{-1, -1};
    /// Of the box around the text when it lies at 45 degrees, where the labels' side
    /// knows such texts.
    CqSize rotatedSize{-1, -1};
    std::string text;

    CqVirtualAxisLabelInfo() = default;
    explicit CqVirtualAxisLabelInfo(CqSize size) : CqVirtualAxisLabelInfo(size, size) {}
    CqVirtualAxisLabelInfo(CqSize size, CqSize rotatedSize) : size(size), rotatedSize(rotatedSize) {}
};

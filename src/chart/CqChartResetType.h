#pragma once

/// How much a chart takes over from another one. Any other number means the looks, too.
enum class CqChartResetType : int
{
    All = 0, ///< also titles, captions and data formats
    Looks = 1,
};

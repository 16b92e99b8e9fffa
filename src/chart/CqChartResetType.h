#pragma once

/// How much a chart takes over from another one. Any other number means the looks, too.
enum class CqChartResetType : int
{
    /// Also titles and captions, and the data formats of a chart of the same family, such as those with axes; tables
    /// get new ones. `CqChartDataFormat::copyFrom` takes over those of any other chart.
    All = 0,
    Looks = 1,
};

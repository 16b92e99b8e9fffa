#pragma once

/// What the host's values are. The numbers are the provider's; any other int may come
/// too and counts as `Value`.
enum class CqChartValueOperation : int
{
    Value = 0,
    ChangeFromPrevious = 1, ///< from the category before
};

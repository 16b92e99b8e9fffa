#pragma once

/// What asking for a highlight has changed.
enum class CqHighlightResult : int
{
    Unchanged = 0,
    Highlighted = 1, ///< an item is highlighted, and the chart's hint tells of it
    Cleared = 2,     ///< an earlier highlight is gone
};

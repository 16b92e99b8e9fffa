#pragma once

#include <string_view>

/// What a chart with axes does when a setting of its chart kind has changed. Chart kinds list
/// their keys with one of these each.
enum class CqAxisChartReaction
{
    ResizeCategories, ///< they need more or less room along X
    LayoutChart,
    LayoutDataViews,
    RemeasureLabels, ///< their texts take another size
    ReloadDataViews, ///< they show other data of the present preparation
    ReloadColors,    ///< those of legend symbols, too
    ReloadData,
    RenameGroups, ///< or other names that are not the host's data
    Repaint,
    ChangeDataStyle,
    ChangeLegend, ///< other colours and other entries
};

struct CqAxisChartSettingReaction
{
    std::string_view key;
    CqAxisChartReaction reaction;
};

#pragma once

#include "charts/axis/CqAxisChartReaction.h"

/// What charts with lines do when one of the settings in `CqLineChartProperty` has changed.
inline constexpr CqAxisChartSettingReaction cqLineChartReactions[] = {
    {"m_valueSpacing", CqAxisChartReaction::ResizeCategories},
    {"m_valueSpacingForContinuous", CqAxisChartReaction::ResizeCategories},
    {"m_valueOption", CqAxisChartReaction::LayoutDataViews},
    {"m_showMarker", CqAxisChartReaction::LayoutDataViews},
    {"m_showPointLabel", CqAxisChartReaction::LayoutDataViews},
    {"m_showDataLabels", CqAxisChartReaction::LayoutDataViews},
    {"m_showDataLabelPercentages", CqAxisChartReaction::LayoutDataViews},
    {"m_useCustomizeDataLabelColor", CqAxisChartReaction::LayoutDataViews},
    {"m_dataLabelPositiveColor", CqAxisChartReaction::LayoutDataViews},
    {"m_dataLabelNegativeColor", CqAxisChartReaction::LayoutDataViews},
    {"m_markerStyle", CqAxisChartReaction::LayoutDataViews},
    {"m_lineStyle", CqAxisChartReaction::LayoutDataViews},
    {"m_lineColorSeries", CqAxisChartReaction::ChangeLegend},
};

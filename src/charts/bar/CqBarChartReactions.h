#pragma once

#include "charts/axis/CqAxisChartReaction.h"

/// What charts with bars do when one of the settings in `CqBarChartProperty` has changed.
inline constexpr CqAxisChartSettingReaction cqBarChartReactions[] = {
    {"m_barWidth", CqAxisChartReaction::ResizeCategories},
    {"m_barWidthForContinuous", CqAxisChartReaction::ResizeCategories},
    {"m_barSpacing", CqAxisChartReaction::ResizeCategories},
    {"m_barSpacingForContinuous", CqAxisChartReaction::ResizeCategories},
    {"m_barAlignToRight", CqAxisChartReaction::ResizeCategories},
    {"m_showDataLabels", CqAxisChartReaction::LayoutDataViews},
    {"m_showDataLabelPercentages", CqAxisChartReaction::LayoutDataViews},
    {"m_labelTextProperty", CqAxisChartReaction::RemeasureLabels},
    {"m_useCustomizeDataLabelColor", CqAxisChartReaction::LayoutDataViews},
    {"m_dataLabelPositiveColor", CqAxisChartReaction::LayoutDataViews},
    {"m_dataLabelNegativeColor", CqAxisChartReaction::LayoutDataViews},
    {"m_barColor", CqAxisChartReaction::Repaint},
    {"m_barColorForNegativeValue", CqAxisChartReaction::ReloadColors},
    {"m_barBackgroundColor", CqAxisChartReaction::ReloadColors},
    {"m_barColorSeries", CqAxisChartReaction::Repaint},
    {"m_dataStyle", CqAxisChartReaction::ChangeDataStyle},
    {"m_dataDensity", CqAxisChartReaction::ChangeDataStyle},
};

#pragma once

/// The font family of texts in charts, until the host sets another one. Tables, heat maps, KPIs,
/// values, trends and gauges have that of `cq_setDefaultFont` instead.
inline constexpr const char* cqChartFontName = "Segoe UI";

#pragma once

/// The font family of all texts in charts, until the host sets another one.
inline constexpr const char* cqChartFontName = "Segoe UI";

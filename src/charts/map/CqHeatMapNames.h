#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqFont.h"

#include <string>
#include <vector>

struct CqTextProperty;

/// The names of a heat map's rows or columns, as they were last measured.
struct CqHeatMapNames
{
    /// Measures them again only if something has changed: it is the dearest part of a layout.
    void measure(const std::vector<std::string>& newTexts, CqChartDataType type,
                 const CqTextProperty& property);

    CqFont font;
    bool areTyped = false; ///< figures or times, whatever letters they have
    std::vector<std::string> texts;
    std::vector<double> widths;
    int widest = 0;
    int widestFigure = 0; ///< which can't be shortened, as words can
    bool areAllFigures = true;
    int ellipsis = 0;
};

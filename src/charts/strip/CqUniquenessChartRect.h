#pragma once

#include "foundation/CqRect.h"

#include <string>

/// A value where a uniqueness chart shows it, with the texts of its tooltip.
struct CqUniquenessChartRect
{
    CqRect m_rect;
    std::string m_category;
    std::string m_value;
    int m_index = -1; ///< of the value in the chart
};

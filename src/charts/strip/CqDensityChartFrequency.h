#pragma once

#include <string>

/// One bin of a density chart: from the lower bound up to, but without, the upper one. Only the last bin
/// has that, too.
struct CqDensityChartFrequency
{
    double m_lowerBound = 0.0;
    double m_upperBound = 0.0;
    int m_frequency = 0;       ///< how many values it holds
    std::string m_description; ///< the first that there is
    int m_value = -1;          ///< index of the one with that description, else of the first one
};

#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"

#include <cstddef>
#include <map>
#include <utility>
#include <vector>

/// What a chart has read of its data along one axis, for each chart type apart.
///
/// Along Y, each vector has an element for each value of that type, in the provider's
/// order. Along X there is one element, for the categories, under the type of the first
/// value; texts have none.
struct CQ_API CqAxisChartDataUserAxisData
{
    template<class T>
    using PerType = std::map<CqAxisChartType, T>;

    /// Forgets everything but `m_settingValue`, which the next preparation sets anew.
    void reset();

    PerType<std::vector<std::size_t>> m_valueIndexes; ///< the provider's numbers of the values
    // 0.0 where there are no data.
    PerType<std::vector<double>> m_minValues;
    PerType<std::vector<double>> m_maxValues;
    /// The sum, divided by the number of categories.
    PerType<std::vector<double>> m_averageValues;

    // Y: shares of the categories' totals. They always span 0 to 100.

    PerType<std::vector<double>> m_minPercentages;
    PerType<std::vector<double>> m_maxPercentages;
    /// Y: the most data that one value has in one category.
    PerType<std::size_t> m_maxValueCounts;

    // All values together, and 0.0.

    PerType<double> m_minValue;
    PerType<double> m_maxValue;
    /// Y: the deepest and the highest pile of a category, negative data below 0.0.
    PerType<double> m_minStackedValue;
    PerType<double> m_maxStackedValue;

    // X: the dimension's type, and its setting.

    CqChartDataType m_dataType = CqChartDataType::String; ///< a text has no ranges
    bool m_hasFixedRange = false; ///< the setting gives the range, and categories are parts of it
    bool m_settingFlag2 = false;  ///< ticks of a continuous axis stand at the provider's own values
    bool m_settingFlag3 = false;  ///< bars run from the last category to the first
    double m_settingValue = 0.0;  ///< above 0.0: the distance of ticks on a continuous axis

    PerType<bool> m_isWithoutData; ///< Y: every datum of every value is missing
    /// Y: of each value, the categories of some data, from all over them.
    PerType<std::vector<std::vector<std::size_t>>> m_samples;
    /// Y: of each value, from where to where its groups add up to in a category, and 0.0.
    PerType<std::vector<std::pair<double, double>>> m_sumRanges;
};

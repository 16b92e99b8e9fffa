#pragma once

#include "foundation/CqExport.h"

#include <vector>

/// What axes, tick labels and data views know of one logical axis after the data
/// was prepared: the ranges of the data, and the range and ticks made of them.
///
/// A record of an X axis has only the members marked X and those that both share,
/// unless the chart kind fills in more; a record of a Y axis likewise.
struct CQ_API CqAxisChartAxisCacheData
{
    CqAxisChartAxisCacheData() = default;
    CqAxisChartAxisCacheData(const CqAxisChartAxisCacheData&) = default;
    CqAxisChartAxisCacheData& operator=(const CqAxisChartAxisCacheData&) = default;
    virtual ~CqAxisChartAxisCacheData();

    static constexpr double maxTickCount = 10000.0;

    /// How many ticks there are at equal distances, from `obtainFirstTick` on.
    int obtainEvenTickCount() const;
    double obtainEvenTick(int index) const;
    /// The beginning of the axis, or its first multiple of the interval.
    double obtainFirstTick() const;

    // Y: an element for each value of the chart type in use.

    std::vector<double> m_minValues;
    std::vector<double> m_maxValues;
    std::vector<double> m_minPercentages; ///< shares of the categories' totals
    std::vector<double> m_maxPercentages;
    std::vector<double> m_averageValues;

    bool m_needsUpdate = true;              ///< axis range and ticks are to be computed
    unsigned long long m_maxValueCount = 0; ///< Y: most data of one value in one category

    double m_minValue = 0.0;
    double m_maxValue = 0.0;
    double m_minStackedValue = 0.0;
    double m_maxStackedValue = 0.0;

    double m_axisMinValue = 0.0;
    double m_axisMaxValue = 0.0;
    double m_axisTickInterval = 1.0;  ///< in values
    double m_fixedTickInterval = 0.0; ///< X: above 0, a continuous axis takes it as it is

    bool m_hasFixedRange = false;    ///< X: the provider gives the range, each category is a part of it
    bool m_settingFlag2 = false;     ///< X: ticks of a continuous axis stand at the provider's own values
    bool m_isContinuousAxis = false; ///< a scale of values; false: of categories
    bool m_hasNumberData = false;    ///< numbers, dates or times
    bool m_settingFlag3 = false;     ///< X: bars run from the last category to the first

    unsigned long long m_categoryCount = 0; ///< X
    unsigned long long m_valueCount = 0;    ///< X: the provider's values

    bool m_isWithoutData = false; ///< Y: there are values, and every datum of them is missing
    std::vector<double> m_ticks;  ///< X: of dates, where categories begin; none: they have equal distances
    /// Y: how far apart ticks of the figures would be where the axis shows their shares; 0.0: it shows the
    /// figures themselves, and `m_axisTickInterval` holds.
    double m_figureInterval = 0.0;
    bool m_isRanking = false; ///< X: numbers or dates in any order, so that each is a name of its own
    /// X: every so many categories, one stands for those before it, as a year for its steps; and where the first one
    /// of these is.
    unsigned long long m_groupLength = 1;
    unsigned long long m_firstGroupEnd = 0;
    bool m_hasTickAtZero = false; ///< even ticks are multiples of their interval, wherever the axis begins
};

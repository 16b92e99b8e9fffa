#pragma once

#include "chart/CqCategoryDuration.h"

#include <vector>

class CqAxisChartDataSource;
class CqChartDataUser;
struct CqAxisChartAxisCacheData;

/// Where ticks stand on a scale of dates.
///
/// Within a category, a date reads as at its beginning. So each tick moves there, and of several there, one stays.
/// Where categories are about equally wide, ticks go on by a whole number of them: else one is left out here and
/// there. Together, these are a part of an hour, of a day or of a year, or else whole days or a round number of years.
class CqDateTicks
{
public:
    CqDateTicks(CqChartDataUser* user, const CqAxisChartAxisCacheData& axis);

    /// Empty when the host knows no categories in view: equal distances will do.
    std::vector<double> obtain();

private:
    struct Category
    {
        double start;
        double width;
    };

    void readCategories(const CqAxisChartDataSource& data);
    void measureCategories();
    void measureDuration(const CqAxisChartDataSource& data);
    double obtainStep() const;
    double findBeginning(double place) const;
    void addInSteps();
    void addAtEqualDistances();
    bool add(double tick);
    void moveFirstIntoView();

    const CqAxisChartAxisCacheData& m_axis;
    std::vector<Category> m_categories; ///< in their order
    double m_commonWidth = 0.0;         ///< the average of widths that are about equal; 0.0 for others
    double m_widest = 0.0;              ///< of those
    CqCategoryDuration m_duration;      ///< of such a category
    std::vector<double> m_ticks;
};

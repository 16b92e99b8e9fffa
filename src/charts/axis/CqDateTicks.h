#pragma once

#include <vector>

class CqChartDataUser;
struct CqAxisChartAxisCacheData;

/// Where ticks stand on a scale of dates.
///
/// Within a category, a date reads as at its beginning. So each tick moves there, and of several there, one stays.
/// Where categories are about equally wide, ticks go on by a whole number of them: else one is left out here and
/// there.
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

    void readCategories(CqChartDataUser* user);
    void measureCategories();
    double findBeginning(double place) const;
    void addInSteps();
    void addAtEqualDistances();
    bool add(double tick);
    void moveFirstIntoView();

    const CqAxisChartAxisCacheData& m_axis;
    std::vector<Category> m_categories; ///< in their order
    double m_commonWidth = 0.0;         ///< the average of widths that are about equal; 0.0 for others
    double m_widest = 0.0;              ///< of those
    std::vector<double> m_ticks;
};

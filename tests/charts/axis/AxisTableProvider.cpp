/*
 * Answers the provider's longer queries by looking them up in the table: categories by number,
 * dates and values.
 */
#include "charts/axis/AxisTableProvider.h"

#include <cstdio>

std::vector<std::size_t> AxisTableProvider::obtainDimensionDataAsIndexRange(CqChartDataUser*, double from,
                                                                            double to)
{
    std::vector<std::size_t> categories;
    for (std::size_t i = 0; i < table.numbers.size(); ++i) {
        // Both limits count, so a number on the border of two adjoining ranges is found in both.
        if (table.numbers[i] >= from && table.numbers[i] <= to)
            categories.push_back(i);
    }
    return categories;
}

std::string AxisTableProvider::obtainDimensionDataAsDateTime(CqChartDataUser*, double number)
{
    static constexpr int daysOfMonths[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    int day = static_cast<int>(number);
    int month = 0;
    // Takes off whole months: day 31 leaves 0 in month 1, hence 2021-02-01. The bound keeps the
    // index inside the array.
    while (month < 11 && day >= daysOfMonths[month])
        day -= daysOfMonths[month++];
    char text[16];
    std::snprintf(text, sizeof text, "2021-%02d-%02d", month + 1, day + 1);
    return text;
}

double AxisTableProvider::obtainValueData(CqChartDataUser*, CqIndexPath path)
{
    return table.values.at(path.at(0)).data.at(path.at(1)).at(path.size() > 2 ? path[2] : 0);
}

double AxisTableProvider::obtainValueDataOpen(CqChartDataUser*, CqIndexPath path)
{
    const std::vector<double>& openings = table.values.at(path.at(0)).openings;
    // Categories past the end of the openings begin at 0.
    return path.at(1) < openings.size() ? openings[path[1]] : 0.0;
}

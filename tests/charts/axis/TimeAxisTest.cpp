/*
 * Checks what a time axis writes below its categories, reading the visible texts as one string
 * joined by commas. Spans turns a row of edges into a data provider, one overload of labelsOf lays
 * out a bar chart with it, and the recursive labelsOf gathers the texts from the finished page.
 * Other tests hand categories to line charts as texts, and some of these scroll the chart through
 * its scroll view. Labels are read only after a load or a layout has followed the last change. The
 * unit of an edge depends on the aggregate: days since 1970, seconds, minutes, or the bare number
 * of a part such as a quarter.
 */
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartLabel.h"
#include "charts/axis/AxisChartPage.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/line/CqLineChart.h"
#include "widgets/CqVirtualScrollView.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

using Aggregate = CqChartAggregateType;

// 50 years of 365 days and the 12 leap days from 1972 to 2016 make 18262, so this is 1 January
// 2020. Sums such as year2020 + 366 are the starts of later years.
constexpr double year2020 = 18262; // days since 1970

/// Categories from one edge to the next, but for those without a datum.
class Spans : public SampleAxisProvider
{
public:
    // Two neighbouring edges make a category, and at least one edge must be given, since front()
    // and back() are read. The fixed range still runs from the first edge to the last when
    // categories are missing: edges {0, 1, 2, 3} without category 1 leave the numbers 0 and 2 on a
    // range from 0 to 3.
    Spans(Aggregate aggregate, std::vector<double> edges, const std::vector<std::size_t>& missing = {})
        : SampleAxisProvider(table({value("Sales", {})}))
    {
        const bool hasHours = aggregate == Aggregate::Hour || aggregate == Aggregate::Minute
            || aggregate == Aggregate::HourOfDay;
        m_table.type = hasHours ? CqChartDataType::DateTime : CqChartDataType::Date;
        m_table.aggregate = aggregate;
        m_table.setting.m_hasFixedRange = true;
        m_table.setting.m_minimum = edges.front();
        m_table.setting.m_maximum = edges.back();
        for (std::size_t i = 0; i + 1 < edges.size(); ++i) {
            // Number, width and datum are left out together, so that an index means the same
            // category in all three lists.
            if (std::ranges::count(missing, i))
                continue;
            m_table.numbers.push_back(edges[i]);
            m_widths.push_back(edges[i + 1] - edges[i]);
            m_table.values[0].data.push_back({1.0});
        }
    }

    // Finds the categories that overlap the asked range. A category ends just before its upper
    // edge, so one that ends at from is not found, while one that begins at to is. With edges 0, 1
    // and 2, asking from 1 to 1 gives the index 1 alone.
    std::vector<std::size_t> obtainDimensionDataAsIndexRange(CqChartDataUser*, double from,
                                                             double to) override
    {
        std::vector<std::size_t> found;
        for (std::size_t i = 0; i < m_widths.size(); ++i)
            if (m_table.numbers[i] <= to && m_table.numbers[i] + m_widths[i] > from)
                found.push_back(i);
        return found;
    }
    double obtainDimensionDataAsRangeDifference(CqChartDataUser*, CqIndexPath path) override
    {
        // The last step of the path is taken as the index of the category, and at() throws if
        // there is no such category.
        return m_widths.at(path.back());
    }
    /// The number of a part, such as a month, is its text. Hours come in seconds, minutes as they are.
    std::string obtainDimensionDataAsDateTime(CqChartDataUser* user, double number) override
    {
        // Both units are brought to whole minutes first. 90000 seconds are 1500 minutes, which is
        // day 1 and 60 minutes, so the text is the date of 2 January 2020 followed by 1:0:00,
        // without leading zeros.
        if (m_table.aggregate == Aggregate::Hour || m_table.aggregate == Aggregate::Minute) {
            const int minutes = static_cast<int>(number) / (m_table.aggregate == Aggregate::Hour ? 60 : 1);
            const int day = minutes / 1440;
            return SampleAxisProvider::obtainDimensionDataAsDateTime(user, year2020 + day) + " "
                + std::to_string(minutes % 1440 / 60) + ":" + std::to_string(minutes % 60) + ":00";
        }
        // This has to come before the general case, which would turn week 5 into a bare 5 instead
        // of 2021 W5. Weeks from 100 on are days since 1970 and get the text of a date.
        if (m_table.aggregate == Aggregate::Week && number < 100.0)
            return "2021 W" + std::to_string(static_cast<int>(number));
        return number < 100.0 ? std::to_string(static_cast<int>(number))
                              : SampleAxisProvider::obtainDimensionDataAsDateTime(user, number);
    }

private:
    // Runs parallel to m_table.numbers: category i reaches from numbers[i] to numbers[i] +
    // m_widths[i].
    std::vector<double> m_widths;
};

/// What stands below the bars.
std::string labelsOf(CqObject& node)
{
    std::string text;
    auto* const view = dynamic_cast<CqAxisTickLabelView*>(&node);
    // Labels of views at other positions stay out of the text. The search goes down through all
    // other objects but stops at a view at Top, whose children are cast to labels without a check.
    const bool isLevel = view && view->getPosition() == CqPosition::Top;
    for (CqObject* const child : node.getChildren())
        if (!isLevel)
            text += labelsOf(*child);
        else if (child->getVisible())
            text += (text.empty() ? "" : ", ") + static_cast<CqChartLabel*>(child)->getText();
    return text;
}

/// A host's own kind of chart.
class OwnScales : public CqBarChart
{
public:
    using CqAxisChartBase::getAxisChartDataViews;

protected:
    // Fills in the scales by itself: 731 days for the x axis, which are the years 2020 and 2021,
    // and 0 to 0.01 for any other axis. The interval of 100 days is no length of a year, so years
    // named correctly cannot come from counting in that interval.
    bool updateAxisCacheData(CqAxisProperty* property, CqAxisChartAxisCacheData* cache) override
    {
        const bool isX = property == getXAxisProperty();
        cache->m_axisMinValue = isX ? year2020 : 0.0;
        cache->m_axisMaxValue = isX ? year2020 + 731 : 0.01;
        cache->m_axisTickInterval = isX ? 100 : 0.001;
        // Tells whether the cache was out of date and marks it as up to date in the same step, so
        // a second call without a new request returns false.
        return std::exchange(cache->m_needsUpdate, false);
    }
};

// Makes the scroll views reachable for tests that set an offset themselves.
struct ScrolledLines : CqLineChart
{
    using CqAxisChartBase::obtainScrollViews;
};

// Builds the page with a plain table, then swaps in the provider and loads again. The chart is
// given only a pointer, so the provider has to outlive the page; a temporary in the caller's
// expression does, as the page is gone when this returns. The optional callback runs after the
// format has been set and can change the x axis further.
std::string labelsOf(Spans&& provider, const char* pattern, CqChartDataStyle style,
                     const std::function<void(CqAxisProperty&)>& set = {})
{
    AxisChartPage<CqBarChart> page(table({value("Sales", {1})}), [&](CqBarChart& chart) {
        chart.setRect({0, 0, 800, 300});
        chart.getBarChartProperty()->setDataStyle(style);
        chart.getXAxisDataFormat()->setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
        chart.getXAxisDataFormat()->setCustomDateTimeFormat(pattern);
        if (set)
            set(*chart.getXAxisProperty());
    });
    page.chart.setDataProvider(&provider);
    page.load();
    return labelsOf(page.chart);
}

// A row for expectLabels. The edges are one more than the categories, missing counts categories
// from 0, and labels is the whole expected text.
struct Scale
{
    Aggregate aggregate;
    std::vector<double> edges;
    std::vector<std::size_t> missing;
    const char* pattern;
    const char* labels;
};

void expectLabels(const std::vector<Scale>& scales)
{
    for (const Scale& scale : scales)
        EXPECT_EQ(labelsOf({scale.aggregate, scale.edges, scale.missing}, scale.pattern,
                           CqChartDataStyle::Continuous),
                  scale.labels);
}

} // namespace

TEST(TimeAxis, namesEachCategoryOnceWhereItBegins)
{
    // 2020 has 366 days and 2021 has 365, so these are the starts of 2020, 2021 and 2022. The last
    // one only closes the range and must not be named.
    const std::vector<double> years{year2020, year2020 + 366, year2020 + 731};
    // A label stands for the start of a category, even of one without a datum: the last row leaves
    // out 2021 and still expects its name between the others.
    expectLabels({
        {Aggregate::Year, years, {}, "YYYY", "2020, 2021"},
        {Aggregate::Day, years, {}, "YYYY-MM-DD", "2020-01-01, 2021-01-01"},
        {Aggregate::Day, {year2020, year2020 + 1, year2020 + 2}, {}, "DD.MM.", "01.01., 02.01."},
        {Aggregate::QuarterOfYear, {3, 4, 5}, {}, "QQ", "Q3, Q4"},
        {Aggregate::Year,
         {year2020, year2020 + 366, year2020 + 731, year2020 + 1096},
         {1},
         "YYYY",
         "2020, 2021, 2022"},
    });

    // An interval set by the host beats the categories. From 1 January 2020, steps of 183 days
    // reach 2 July, then 1 January 2021 at 366 and 3 July at 549; the next one, at 732, lies
    // beyond the range of 731.
    const auto everyHalfYear = [](CqAxisProperty& axis) {
        axis.setAutoAxisTicks(false);
        axis.setCustomAxisTickInterval(183);
    };
    EXPECT_EQ(labelsOf({Aggregate::Day, years}, "DD.MM.YY", CqChartDataStyle::Continuous, everyHalfYear),
              "01.01.20, 02.07.20, 01.01.21, 03.07.21")
        << "as the host wants it";
}

// A round number of seconds or days, as scales have it, would name 01, 06, 12, 17 and 23 of 24 hours.
TEST(TimeAxis, goesOnByWholeCategoriesWhereTheyAreEquallyWide)
{
    // Gives count + 1 edges and repeats the widths as often as needed: from 3600 with one width of
    // 3600 and a count of 7, the edges run from 3600 to 28800, which are the hours 1 to 8.
    const auto edges = [](double first, const std::vector<double>& widths, std::size_t count) {
        std::vector<double> places{first};
        for (std::size_t i = 0; i < count; ++i)
            places.push_back(places.back() + widths[i % widths.size()]);
        return places;
    };
    const std::vector<double> hour{3600}, week{7};
    // February has 28 days here, so the list fits only rows within ordinary years, such as the 36
    // months from January 2021.
    const std::vector<double> months{31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    // The distance between names is a whole number of categories: 6 of 23 hours, 3 of 13 weeks, 32
    // quarters of an hour for 8 hours. Missing data must not shift them. Without the categories 0,
    // 5, 6, 7 and 12, the hours 01, 07 and 13 have no datum, yet the names are the same as in the
    // full row.
    expectLabels({
        {Aggregate::Hour, edges(3600, hour, 7), {}, "HH", "01, 02, 03, 04, 05, 06, 07"},
        {Aggregate::Hour, edges(3600, hour, 23), {}, "HH", "01, 07, 13, 19"},
        {Aggregate::Hour, edges(3600, hour, 23), {0, 5, 6, 7, 12}, "HH", "01, 07, 13, 19"},
        {Aggregate::Week,
         edges(year2020 + 5, week, 13),
         {},
         "DD.MM.",
         "06.01., 27.01., 17.02., 09.03., 30.03."},
        {Aggregate::Day, edges(year2020, {1}, 4), {0, 1}, "DD.", "01., 02., 03., 04."},
        {Aggregate::Month, edges(year2020 + 456, {30, 31}, 2), {1}, "MM.YY", "04.21, 05.21"},
        {Aggregate::Month,
         edges(year2020 + 397, {28, 31, 30, 31}, 4),
         {1, 2},
         "MM.YY",
         "02.21, 03.21, 04.21, 05.21"},
        {Aggregate::Month,
         edges(year2020 + 366, months, 36),
         {},
         "MM.YY",
         "01.21, 07.21, 01.22, 07.22, 01.23, 07.23"},
        {Aggregate::Minute, edges(0, {15}, 96), {}, "HH:mm", "00:00, 08:00, 16:00"},
        {Aggregate::Minute,
         edges(0, {15}, 960),
         {},
         "DD. HH:mm",
         "01. 00:00, 04. 00:00, 07. 00:00, 10. 00:00"},
        {Aggregate::HourOfDay, edges(0, {1}, 24), {}, "HH", "00, 06, 12, 18"},
        {Aggregate::Year,
         edges(year2020 - 14610, {366, 365, 365, 365}, 70),
         {},
         "YYYY",
         "1980, 1990, 2000, 2010, 2020, 2030, 2040"},
    });
}

// Where not all of them have room.
TEST(TimeAxis, namesCategoriesInARowAtRoundDistances)
{
    // Adding 100 and cutting off the first digit pads to two digits: 5 becomes 105 and then 05.
    // Hours start again after 24, so 37 * 60 minutes give 13:00.
    const auto clock = [](int minutes) {
        return std::to_string(100 + minutes / 60 % 24).substr(1) + ":"
            + std::to_string(100 + minutes % 60).substr(1);
    };
    // Counts months from January 2023: 0 gives 2023-01 and 13 gives 2024-02.
    const auto month = [](int months) {
        return std::to_string(2023 + months / 12) + "-" + std::to_string(101 + months % 12).substr(1);
    };
    // With 24 quarters of an hour, each fourth is named, as each third would give steps of 45
    // minutes. The distance is counted in categories, not in time: after 17:00 the row goes on at
    // 08:00, and each sixth category is 17:00, 13:00, 19:00 and 01:00. With only 100 pixels, the
    // first and the last of 6 remain, 00:00 and 01:15.
    const struct
    {
        const char* what;
        CqChartDataType type;
        std::function<std::string(int)> nameOf;
        int count;
        int width;
        const char* labels;
    } cases[] = {
        {"not by 45 minutes", CqChartDataType::Time, [&](int i) { return clock(i * 15); }, 24, 380,
         "00:00, 01:00, 02:00, 03:00, 04:00, 05:00"},
        {"the same as texts", CqChartDataType::String, [&](int i) { return clock(i * 15); }, 24, 380,
         "00:00, 01:00, 02:00, 03:00, 04:00, 05:00"},
        {"two names stay", CqChartDataType::Time, [&](int i) { return clock(i * 15); }, 6, 100,
         "00:00, 01:15"},
        {"a night behind the first hour", CqChartDataType::Time,
         [&](int i) { return clock((17 + i + (i > 0) * 14) * 60); }, 24, 270, "17:00, 13:00, 19:00, 01:00"},
        {"opening hours", CqChartDataType::Time, [&](int i) { return clock((8 + i % 10) * 60); }, 30, 270,
         "08:00, 13:00, 08:00, 13:00, 08:00"},
        {"not by 9 months", CqChartDataType::Date, month, 24, 350, "January 2023, January 2024"},
    };
    for (const auto& c : cases) {
        SampleAxisTable data =
            table({value("Sales", std::vector<double>(c.count, 1.0), CqAxisChartType::Line)});
        data.type = c.type;
        data.aggregate = c.type == CqChartDataType::Date ? Aggregate::Month : Aggregate::None;
        for (int i = 0; i < c.count; ++i)
            data.categories[i] = c.nameOf(i);
        AxisChartPage<CqLineChart> page(data, [&c](CqLineChart& chart) {
            chart.setRect({0, 0, c.width, 200});
            // Level names take their full width along the axis, so the width of the chart decides
            // how many of them fit.
            chart.getXAxisProperty()->setTickLabelRotationType(CqAxisTickLabelRotationType::Horizontal);
            chart.getXAxisDataFormat()->setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
            chart.getXAxisDataFormat()->setCustomDateTimeFormat(c.type == CqChartDataType::Date ? "MMMM YYYY"
                                                                                                : "HH:mm");
        });
        EXPECT_EQ(labelsOf(page.chart), c.labels) << c.what;
    }
}

TEST(TimeAxis, hasTheTicksOfAChartThatWorksOutItsScalesItself)
{
    AxisChartPage<OwnScales> page(table({value("Sales", {1})}), [](OwnScales& chart) {
        chart.getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
        chart.getXAxisDataFormat()->setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
        chart.getXAxisDataFormat()->setCustomDateTimeFormat("YYYY");
    });
    // Two categories of a year each, whose numbers fit the range that OwnScales sets for the x
    // axis.
    Spans years(Aggregate::Year, {year2020, year2020 + 366, year2020 + 731});
    page.chart.setDataProvider(&years);
    page.load();
    EXPECT_EQ(labelsOf(page.chart), "2020, 2021");
    // The value axis has its own interval of 0.001 too, so 0.003 must keep all three decimals.
    EXPECT_EQ(page.chart.getAxisChartDataViews().at(0)->formatValue(0.003), "0.003");
}

TEST(TimeAxis, tellsNeighboursWithTheSameTextOnce)
{
    constexpr int all = 100;
    SampleAxisTable months = table({value("Sales", std::vector<double>(all, 1.0), CqAxisChartType::Line)});
    months.type = CqChartDataType::Date;
    for (int i = 0; i < all; ++i) {
        // Months count from January 1949 as 0: 10 is 1949-11 and 12 is 1950-01. The zero is added
        // for the remainders 0 to 8, which are January to September.
        const int month = i + 10; // from November on
        months.categories[i] = std::to_string(1949 + month / 12) + (month % 12 < 9 ? "-0" : "-")
            + std::to_string(month % 12 + 1) + "-01";
    }
    // The same text may repeat only while each month has room. Otherwise a year is named once, and
    // 1949 with its two months gives way to 1950. A year whose January has been scrolled away
    // keeps its name, as at offset 60.
    const struct
    {
        const char* what;
        int count;
        int offset;
        const char* labels;
    } cases[] = {
        {"room for all", 4, 0, "1949, 1949, 1950, 1950"},
        {"two months of 1949 beside all of 1950", all, 0, "1950, 1951, 1952, 1953"},
        {"January of 1950 is out of view", all, 60, "1950, 1951, 1952, 1953"},
        {"only its last months are in view", all, 100, "1951, 1952, 1953, 1954"},
    };
    for (const auto& c : cases) {
        SampleAxisTable data = months;
        // Categories and data are cut to the same length, since each category has one datum.
        data.categories.resize(c.count);
        data.values[0].data.resize(c.count);
        AxisChartPage<ScrolledLines> page(data, [](CqLineChart& chart) {
            chart.getXAxisDataFormat()->setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
            chart.getXAxisDataFormat()->setCustomDateTimeFormat("YYYY");
        });
        page.chart.obtainScrollViews().at(0)->setContentOffsetX(c.offset);
        page.layout();
        EXPECT_EQ(labelsOf(page.chart), c.labels) << c.what;
    }
}

TEST(TimeAxis, staysScrolledToItsEndWhenNewDataCome)
{
    SampleAxisTable days = table({value("Sales", std::vector<double>(30, 1.0), CqAxisChartType::Line)});
    days.type = CqChartDataType::Date;
    // The days 1 to 28 of January are followed by 1 and 2 February, so two names of months compete
    // at the end of the row.
    for (int i = 0; i < 30; ++i)
        days.categories[i] = (i < 28 ? "2025-01-" : "2025-02-") + std::to_string(i % 28 + 101).substr(1);
    AxisChartPage<ScrolledLines> page(days, [](CqLineChart& chart) {
        chart.setRect({0, 0, 240, 260});
        chart.getXAxisDataFormat()->setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
        chart.getXAxisDataFormat()->setCustomDateTimeFormat("MMMM YYYY");
    });
    CqVirtualScrollView& view = *page.chart.obtainScrollViews().at(0);
    // The content less the visible width is the farthest offset.
    view.setContentOffsetX(view.getContentWidth() - view.getRect().width);
    page.layout();
    const long long end = view.getContentOffsetX();
    // Without this, a chart that had nothing to scroll would pass the comparison below with 0 on
    // both sides.
    EXPECT_GT(end, 50);
    page.load();
    EXPECT_EQ(view.getContentOffsetX(), end);
}

TEST(TimeAxis, tellsADateWhereverItIsScrolled)
{
    constexpr int count = 60;
    // The 60 records cover 3, 15 or 60 days, so a day is much wider than a label or much narrower.
    for (const int recordsOfADay : {24, 4, 1}) {
        SampleAxisTable records =
            table({value("Sales", std::vector<double>(count, 1.0), CqAxisChartType::Line)});
        records.type = CqChartDataType::DateTime;
        for (int i = 0; i < count; ++i) {
            // Each month gets 28 days, which keeps all dates valid, February included. With one
            // record a day, record 59 falls on 2025-03-04.
            const int day = i / recordsOfADay;
            records.categories[i] = "2025-0" + std::to_string(day / 28 + 1) + "-"
                + std::to_string(day % 28 + 101).substr(1) + " "
                + std::to_string(i % recordsOfADay + 100).substr(1) + ":00:00";
        }
        AxisChartPage<ScrolledLines> page(records, [](CqLineChart& chart) {
            chart.setRect({0, 0, 240, 260});
            chart.getXAxisDataFormat()->setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
            chart.getXAxisDataFormat()->setCustomDateTimeFormat("WD, DD MMMM YYYY");
        });
        CqVirtualScrollView& view = *page.chart.obtainScrollViews().at(0);
        // Small steps of 5 pixels also stop where the start of a day has just left the view; some
        // label must be visible at each stop.
        for (int offset = 0; offset < view.getContentWidth() - view.getRect().width; offset += 5) {
            view.setContentOffsetX(offset);
            page.layout();
            EXPECT_NE(labelsOf(page.chart), "") << recordsOfADay << " records a day, scrolled by " << offset;
        }
    }
}

TEST(TimeAxis, namesARangeByBothEndsOrByTheOneNameThatItHas)
{
    // The second name is that of the upper edge, which no longer belongs to the range: February
    // and March 2020 read Feb 2020 - Apr 2020. One name is enough where the range is just what the
    // pattern names, such as a day of 86400 seconds with DD.MM., but with DD. HH the same day
    // needs both ends. Parts start again after their last one, so month 13 is Jan and hour 24 is
    // 00.
    const struct
    {
        Aggregate aggregate;
        std::vector<double> edges;
        const char* pattern;
        const char* labels;
    } cases[] = {
        {Aggregate::MonthOfYear, {11, 12, 13}, "MMM", "Nov, Dec"},
        {Aggregate::MonthOfYear, {9, 11, 13}, "MMM", "Sep - Nov, Nov - Jan"},
        {Aggregate::DayOfWeek, {5, 6, 7}, "WD", "Friday, Saturday"},
        {Aggregate::QuarterOfYear, {3, 4, 5}, "QQ", "Q3, Q4"},
        {Aggregate::HourOfDay, {22, 23, 24}, "HH", "22 - 23, 23 - 00"},
        {Aggregate::Hour, {0, 3600, 7200}, "HH", "00 - 01, 01 - 02"},
        {Aggregate::Hour, {0, 86400, 172800}, "DD.MM.", "01.01., 02.01."},
        {Aggregate::Hour, {0, 86400}, "DD. HH", "01. 00 - 02. 00"},
        {Aggregate::Day, {year2020, year2020 + 1, year2020 + 2}, "DD.MM.", "01.01., 02.01."},
        {Aggregate::Week, {year2020 + 5, year2020 + 12}, "DD.MM.", "06.01. - 13.01."},
        {Aggregate::Week, {year2020 + 5, year2020 + 12}, "WW", "W01"},
        {Aggregate::Week, {4, 5, 7}, "WW", "W04, W05 - W07"},
        {Aggregate::Month,
         {year2020, year2020 + 31, year2020 + 91},
         "MMM YYYY",
         "Jan 2020, Feb 2020 - Apr 2020"},
        {Aggregate::Day, {year2020, year2020 + 31}, "DD.MM.", "01.01. - 01.02."},
        {Aggregate::Year, {year2020, year2020 + 366, year2020 + 731}, "YYYY", "2020, 2021"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(labelsOf({c.aggregate, c.edges}, c.pattern, CqChartDataStyle::Discrete), c.labels);

    // With this flag, the labels stay in the order of the data and only the ends of a range change
    // places: the days from 2 to 4 January read 04.01. - 02.01.
    Spans newestFirst(Aggregate::Day, {year2020, year2020 + 1, year2020 + 3});
    newestFirst.m_table.setting.m_settingFlag3 = true;
    EXPECT_EQ(labelsOf(std::move(newestFirst), "DD.MM.", CqChartDataStyle::Discrete),
              "01.01., 04.01. - 02.01.");
}

TEST(TimeAxis, writesWeeksInTheDateFormat)
{
    // A week comes either as its number, with a width of 1, or as the day on which it begins, with
    // a width of 7. year2020 + 5 is Monday, 6 January 2020, and WW makes W02 of it, or W01, by its
    // place in the year, just as it makes W05 of the number 5.
    const struct
    {
        double first;
        double width;
        const char* pattern;
        const char* labels;
    } cases[] = {
        {5, 1, "WW", "W05, W06"},
        {5, 1, "DD.MM.", "2021 W5, 2021 W6"}, // made for days, it says nothing
        {year2020 + 5, 7, "WW", "W01, W02"},
        {year2020 + 5, 7, "DD.MM.", "06.01., 13.01."},
    };
    for (const auto& c : cases)
        EXPECT_EQ(labelsOf({Aggregate::Week, {c.first, c.first + c.width, c.first + 2 * c.width}}, c.pattern,
                           CqChartDataStyle::Continuous),
                  c.labels);
}

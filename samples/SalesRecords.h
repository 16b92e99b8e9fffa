#pragma once

#include <chrono>
#include <compare>
#include <cstddef>
#include <string>
#include <vector>

// What the charts of the demo, the tests and the benchmarks show: the sales of a small trading house.

struct SalesRecord
{
    int order; ///< counts up from 1
    std::string region;
    std::string country;
    std::string product;
    std::chrono::sys_days day;
    double sales;
    double cost;
    double target;
};

/// `count` orders of the years 2023 and 2024, in the order of their days. The
/// same count gives the same records everywhere.
std::vector<SalesRecord> salesRecords(std::size_t count);

/// What records can be grouped by. Each order is a group of its own: for charts
/// with thousands of categories.
enum class SalesColumn
{
    Region,
    Country,
    Product,
    Year,
    Month,
    Day,
    Order
};

/// What is summed up. Profit is sales less cost, and sometimes below zero.
enum class SalesMeasure
{
    Sales,
    Cost,
    Target,
    Profit
};

/// What a record holds in a column. Days, months and years count days since
/// 1970, up to their first one; plain texts have the number 0.
struct SalesValue
{
    double number;
    std::string text;

    auto operator<=>(const SalesValue&) const = default;
};

struct SalesGroup
{
    std::vector<SalesValue> values; ///< one for each column
    std::size_t count = 0;          ///< of its records
    double sales = 0.0;
    double cost = 0.0;
    double target = 0.0;

    double total(SalesMeasure measure) const;
};

/// A group for each combination that occurs, sorted by the first column, then by
/// the next. Without columns all records are one group.
std::vector<SalesGroup> groupSales(const std::vector<SalesRecord>& records,
                                   const std::vector<SalesColumn>& columns);

/// "2024-03-05" of a number that stands for a day, and back. The text may be cut
/// behind the year or the month; one that is no date gives 0.
std::string salesDayText(double number);
double salesDayNumber(const std::string& text);

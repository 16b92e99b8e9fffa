/*
 * Invents the orders of a small trading house and sums them up by chosen columns. salesRecords()
 * draws place, product and amounts from a Dice with a fixed seed, so the order of the draws is
 * part of the result: one more or one less changes all that follows. groupSales() turns each
 * record into a key of SalesValues and collects the sums in a map, whose order becomes that of the
 * result. Dates travel as text and as a number of days, and dateText() and salesDayNumber()
 * convert between the two.
 */
#include "SalesRecords.h"

#include "foundation/CqRounding.h"

#include <cmath>
#include <cstdio>
#include <map>
#include <random>

namespace
{

using namespace std::chrono;

constexpr struct
{
    const char* region;
    const char* country;
    int weight; ///< how much is sold there
} places[] = {
    {"Africa", "Egypt", 3},    {"Africa", "Kenya", 2},    {"Africa", "South Africa", 4},
    {"Americas", "Brazil", 6}, {"Americas", "Canada", 5}, {"Americas", "United States", 12},
    {"Asia", "India", 7},      {"Asia", "Japan", 8},      {"Asia", "Vietnam", 3},
    {"Europe", "France", 7},   {"Europe", "Germany", 9},  {"Europe", "United Kingdom", 6},
};

constexpr struct
{
    const char* name;
    int price;
} products[] = {
    {"Coffee", 18}, {"Tea", 12},   {"Cocoa", 15}, {"Olive oil", 24},
    {"Honey", 21},  {"Spices", 9}, {"Rice", 7},   {"Dried fruit and nuts", 14},
};

/// The same numbers on every machine, which the standard's distributions don't promise.
class Dice
{
public:
    // From 0 to limit - 1; the limit must be above 0.
    int below(int limit) { return static_cast<int>(m_engine() % static_cast<unsigned>(limit)); }
    // Both ends can occur, as the draw runs from 0 to 10000.
    double between(double low, double high) { return low + (high - low) * below(10001) / 10000.0; }

private:
    std::mt19937 m_engine{2023};
};

// Draws by weight. The weights add up to 72, so the United States with 12 get one order in six on
// average.
const auto& drawPlace(Dice& dice)
{
    int sum = 0;
    for (const auto& place : places)
        sum += place.weight;
    int left = dice.below(sum);
    const auto* place = places;
    // Needs no check for the end, as `left` is below the sum. A draw of 7 passes Egypt (3) and
    // Kenya (2), and the 2 left over fall within South Africa's 4.
    for (; left >= place->weight; ++place)
        left -= place->weight;
    return *place;
}

double cents(double amount)
{
    return std::round(amount * 100.0) / 100.0;
}

// `parts` goes from 1 for the year to 3 for the whole date. Each part less cuts three characters:
// 10 become 7 for "2024-03" and 4 for "2024".
std::string dateText(sys_days day, int parts)
{
    const year_month_day date{day};
    char text[32];
    const int length = std::snprintf(text, sizeof text, "%04d-%02u-%02u", static_cast<int>(date.year()),
                                     static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()));
    return {text, text + length - 3 * (3 - parts)};
}

// The number is made from the cut text, not from the day. So all days of March 2024 get 19783, its
// first day, and fall into one group.
SalesValue dateValue(sys_days day, int parts)
{
    const std::string text = dateText(day, parts);
    return {salesDayNumber(text), text};
}

SalesValue valueIn(SalesColumn column, const SalesRecord& record)
{
    switch (column) {
    case SalesColumn::Region:
        return {0.0, record.region};
    case SalesColumn::Country:
        return {0.0, record.country};
    case SalesColumn::Product:
        return {0.0, record.product};
    case SalesColumn::Year:
        return dateValue(record.day, 1);
    case SalesColumn::Month:
        return dateValue(record.day, 2);
    case SalesColumn::Day:
        return dateValue(record.day, 3);
    case SalesColumn::Order:
        // The number comes first in comparisons and keeps order 9 before order 10, which the texts
        // alone would swap.
        return {static_cast<double>(record.order), std::to_string(record.order)};
    }
    return {};
}

} // namespace

// Day and amounts depend on i / count, so a short list is not the beginning of a longer one. A
// count of 0 gives an empty list and never reaches the division.
std::vector<SalesRecord> salesRecords(std::size_t count)
{
    constexpr sys_days firstDay = year{2023} / 1 / 1;
    // 365 days and the 366 of 2024. Progress stays below 1, so the last day possible is
    // 2024-12-31.
    constexpr double days = 731.0;

    Dice dice;
    std::vector<SalesRecord> records;
    records.reserve(count);
    for (std::size_t i = 0; i < count; ++i) {
        const auto& place = drawPlace(dice);
        const auto& product = products[dice.below(std::size(products))];
        const double progress = static_cast<double>(i) / static_cast<double>(count);
        // Two full waves over the two years, one for each, between 0.7 and 1.3.
        const double season = 1.0 + 0.3 * std::sin(progress * 4.0 * 3.14159265358979);
        const double expected = product.price * 40.0 * (1.0 + 0.25 * progress) * season;
        // Coffee in the first record is expected to bring 18 * 40 = 720, so its sales lie between
        // 288 and 1224 and its cost between 360 and 792. That is how a loss can come about.
        const double sales = expected * dice.between(0.4, 1.7);
        records.push_back({static_cast<int>(i) + 1, place.region, place.country, product.name,
                           firstDay + std::chrono::days{static_cast<int>(progress * days)}, cents(sales),
                           cents(expected * dice.between(0.5, 1.1)), cents(expected)});
    }
    return records;
}

double SalesGroup::total(SalesMeasure measure) const
{
    switch (measure) {
    case SalesMeasure::Sales:
        return sales;
    case SalesMeasure::Cost:
        return cost;
    case SalesMeasure::Target:
        return target;
    case SalesMeasure::Profit:
        return sales - cost;
    }
    return 0.0;
}

std::vector<SalesGroup> groupSales(const std::vector<SalesRecord>& records,
                                   const std::vector<SalesColumn>& columns)
{
    std::map<std::vector<SalesValue>, SalesGroup> groups;
    for (const SalesRecord& record : records) {
        std::vector<SalesValue> values;
        for (const SalesColumn column : columns)
            values.push_back(valueIn(column, record));
        // A key met for the first time creates a group whose sums are zero.
        SalesGroup& group = groups[std::move(values)];
        ++group.count;
        group.sales += record.sales;
        group.cost += record.cost;
        group.target += record.target;
    }
    std::vector<SalesGroup> result;
    for (auto& [values, group] : groups) {
        // Copied, since the keys of a map can't be moved from; the group itself can.
        group.values = values;
        result.push_back(std::move(group));
    }
    return result;
}

std::string salesDayText(double number)
{
    return dateText(sys_days{days{cqFloorToInt(number)}}, 3);
}

// What the text lacks stays 1, so "2024-03" means its first day. A day that doesn't exist, such as
// 2024-02-30, gives 0, the same number as 1970-01-01.
double salesDayNumber(const std::string& text)
{
    int yearNumber = 0;
    unsigned monthNumber = 1;
    unsigned dayNumber = 1;
    std::sscanf(text.c_str(), "%d-%u-%u", &yearNumber, &monthNumber, &dayNumber);
    const year_month_day date{year{yearNumber}, month{monthNumber}, day{dayNumber}};
    return yearNumber && date.ok() ? sys_days{date}.time_since_epoch().count() : 0.0;
}

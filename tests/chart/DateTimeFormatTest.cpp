/*
 * Checks how CqChartDataFormat fills date and time patterns from a text, and when it gives the
 * text back as it was. Most tests are tables whose rows go through formatted(), which builds a
 * format, sets a custom pattern if there is one and calls formatDateTime. Others set preset
 * patterns, ask cqHasOneName about ranges, or let charts take month names from a host callback.
 * Data type and aggregate type together decide which parts can be filled. The callback is shared
 * by all charts, so the test that registers one removes it again.
 */
#include "api/general.h"
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartDateTimeFormatting.h"
#include "charts/indicator/CqValueChart.h"
#include "foundation/CqLocalizationInfo.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstring>
#include <map>
#include <memory>

namespace
{

constexpr auto String = CqChartDataType::String;
constexpr auto Date = CqChartDataType::Date;
constexpr auto Time = CqChartDataType::Time;
constexpr auto DateTime = CqChartDataType::DateTime;

/// With the preset patterns when there is no other.
std::string formatted(CqChartDataType dataType, int aggregateType, const std::string& text,
                      const char* pattern)
{
    // A new format for each call, so that no pattern of one row reaches the next.
    CqChartDataFormat format;
    // Null leaves the mode as the constructor set it, while an empty string would still switch to
    // Custom.
    if (pattern) {
        format.setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
        format.setCustomDateTimeFormat(pattern);
    }
    // The tables hold aggregate types as plain numbers. If the enumerators are renumbered, the
    // rows still compile but mean something else.
    return format.formatDateTime(text, dataType, static_cast<CqChartAggregateType>(aggregateType));
}

} // namespace

// A part that the aggregate or the text doesn't give shows as "--", and a text that can't be read
// as its type comes back unchanged. So a month (12) of "2021-03-04" in the preset pattern is
// "2021-03-" and then "--", which makes "2021-03---", and the lone month "11" becomes "---11---".
TEST(DateTimeFormat, fillsThePatternFromTheText)
{
    // Null and not "", because formatted() tells the two apart.
    constexpr const char* preset = nullptr;
    // Hours come in both clocks: 17 gives "05 5" for hh and h but "17 17" for HH and H. Seconds
    // keep their fraction without the zeros at its end, so 07.250 gives "07.25" and "7.25".
    constexpr const char* allTokens =
        "YYYY YY QQ q MMMM MMM MM M WD Wd wd ww w WW DD D|hh h HH H mm m SS S p";
    // Hours beyond a day depend on whether the pattern has p. Without it "36:15:00" stays 36 for
    // H, and h takes off 12 and gives 24. With it whole days go first: 37:30 is 37 - 24 = 13,
    // hence "13:30 PM", and the lone hour 25 is "1 AM". Negative durations keep their hours even
    // then, as "-24:30 AM" shows.
    const struct
    {
        // Picks the parts of a text that has both: "2021-03-04 17:06:07" gives "2021-03-04" as
        // Date and "17:06:07" as Time. For a String no part is filled, so "D/M" gives "--/--".
        CqChartDataType dataType;
        // In these rows, 10 to 16 cut the finer parts off a longer text, and 18 to 25 say which
        // part a lone number is: "7" is an hour with 24, and "11" is a month with 20.
        int aggregateType;
        // May have other text around it. A complete time wins over a shorter one before it: "on
        // 12:30 or 1-2:03:04:05" is read as -2:03:04, not as 12:30.
        std::string text;
        // A custom pattern, or null for the preset ones. Matters for what is readable, too:
        // "2016-12" lacks the day that the preset wants and stays as it is, while "MMM YYYY" makes
        // it "Dec 2016".
        const char* pattern;
        // Equals the text where nothing may be changed. That guards against half-read values, such
        // as "6:05 PM" shown as 06:05 in the morning.
        const char* result;
    } cases[] = {
        {Date, 0, "2021-03-04", preset, "2021-03-04"},
        {Time, 0, "10:20:30.000", preset, "10:20:30"},
        {DateTime, 0, "2021-03-04 17:06:07.250", preset, "2021-03-04 17:06:07.25"},
        {DateTime, 0, "2021-03-04 17:06:07.250", allTokens,
         "2021 21 Q1 1 March Mar 03 3 Thursday Thu T 09 9 W09 04 4|05 5 17 17 06 6 07.25 7.25 PM"},
        {String, 0, "2021-03-04", preset, ""},
        {String, 0, "2021-03-04", "D/M", "--/--"},

        // The aggregate decides which parts there are.
        {Date, 0, "2021-03-04", "D HH", "4 --"},
        {Date, 12, "2021-03-04", preset, "2021-03---"},
        {Date, 11, "2021 Q3", "QQ YYYY", "Q3 2021"},
        {Date, 13, "2021 W05", "YYYY WW MM", "2021 W05 --"},
        {Date, 11, "2021-07-04", "QQ YYYY", "Q3 2021"},
        {Date, 13, "2021-03-04", "WW YYYY", "W09 2021"},
        {DateTime, 16, "2021-03-04 17:06:07", "HH:mm:SS", "17:06:--"},
        {DateTime, 99, "2021-03-04 17:06:07", preset, "2021-03-04 17:06:07"},

        // One part alone is a number.
        {Date, 18, "2021", "YYYY", "2021"},
        {Date, 19, "3", "QQ", "Q3"},
        {Date, 19, "7", "<QQ>", "<>"},
        {Date, 20, "11", "MMMM", "November"},
        {Date, 21, "5", "WW", "W05"},
        {Date, 22, "6", "WD", "Saturday"},
        {Date, 23, " +31.", "D", "31"},
        {Date, 23, "99999999999", "D", "1"},
        {Time, 24, "7", "h p", "7 AM"},
        {Time, 25, "45", "mm", "45"},

        // The clock of half a day counts 0 and 12, and longer durations go on.
        {Time, 15, "0", "h hh p", "0 00 AM"},
        {Time, 15, "12", "h p", "12 PM"},
        {Time, 0, "36:15:00", "H h", "36 24"},
        {Time, 0, "-5:30:00", preset, "-05:30:00"},

        // The minus is that of the whole duration, whichever parts show.
        {Time, 0, "-00:30:00", preset, "-00:30:00"},
        {Time, 0, "-00:30:00.5", "m:SS", "-30:00.5"},
        {Time, 16, "-0:07", "SS H:mm", "-- -0:07"},
        {Time, 0, "-13:00:00", "h p", "-13 AM"},

        // With a half of the day, a night that is counted on has a new one.
        {Time, 0, "24:30:00", "h:mm p, HH", "0:30 AM, 00"},
        {Time, 0, "37:30:00", "H:mm p", "13:30 PM"},
        {Time, 24, "25", "h p", "1 AM"},
        {Time, 0, "24:30:00", "H:mm", "24:30"},
        {Time, 0, "-24:30:00", "H:mm p", "-24:30 AM"},

        // Without seconds, there are hours and minutes.
        {Time, 0, "14:07", preset, "14:07:00"},
        {Time, 0, "-5:30", preset, "-05:30:00"},
        {Time, 25, "14:07", "m", "7"},
        {DateTime, 0, "2021-03-04 14:07", preset, "2021-03-04 14:07:00"},
        {DateTime, 26, "2021-03-04 14:07", "S", "0"},

        // As other programs write it, with the time zone behind.
        {DateTime, 0, "2021-03-04T17:06:07.000Z", preset, "2021-03-04 17:06:07"},
        {DateTime, 0, "2021-03-04T17:06:07.250+01:00", preset, "2021-03-04 17:06:07.25"},
        {Time, 0, "17:06:07.250Z", preset, "17:06:07.25"},

        // The first match of the whole form counts.
        {Time, 0, "on 12:30 or 1-2:03:04:05", preset, "-02:03:04"},
        {Time, 16, "1:2x3:4", "H:m", "1:2"},
        {Time, 16, "1:x2:3", "H:m", "2:3"},

        // Words among dates and times stay as they are, and so does no text.
        {Date, 0, "Gesamt", preset, "Gesamt"},
        {Date, 11, "Q. total", "QQ YYYY", "Q. total"},
        {Time, 0, "n.a.", preset, "n.a."},
        {DateTime, 0, "", preset, ""},

        // So do dates and times in another form: what can be read of them is another one.
        {Date, 0, "31-12-2016", preset, "31-12-2016"},
        {Date, 0, "12/31/2016", preset, "12/31/2016"},
        {Date, 0, "20161231", preset, "20161231"},
        {Date, 10, "12/31/2016", "YYYY", "12/31/2016"},
        {Date, 12, "12/2016", "MMM YYYY", "12/2016"},
        {Date, 11, "2021-Q3", "QQ YYYY", "2021-Q3"},
        {DateTime, 0, "31-12-2016", preset, "31-12-2016"},
        {DateTime, 0, "2001/01/01 06:55", preset, "2001/01/01 06:55"},
        {DateTime, 0, "31.12.2016 06:55", preset, "31.12.2016 06:55"},
        {DateTime, 0, "2021-03-04, 17:06", preset, "2021-03-04, 17:06"},
        {DateTime, 0, "2021-03-04 17.06", preset, "2021-03-04 17.06"},
        {DateTime, 0, "2021-03-04 6:05 PM", preset, "2021-03-04 6:05 PM"},
        {DateTime, 0, "2021-03-04 6:05:07.250 p.m.", preset, "2021-03-04 6:05:07.250 p.m."},
        {DateTime, 15, "2021-03-04 6:05pm", "H", "2021-03-04 6:05pm"},
        {DateTime, 14, "2021-03-04 6:05 PM", "D MMM", "4 Mar"},
        {DateTime, 20, "2021-03-04 6:05 PM", "M", "3"},
        {Date, 0, "28-12-26", "DD.MM.YYYY", "28-12-26"},
        {Date, 12, "11", "MMM YYYY", "11"},
        {Date, 12, "2021", "MMM YYYY", "2021"},
        {Date, 11, "2021", "QQ YYYY", "2021"},
        {Date, 13, "2021-05", "WW YYYY", "2021-05"},
        {Date, 13, "2021", "WW YYYY", "2021"},
        {Date, 0, "2021-12-28 - 2022-01-03", preset, "2021-12-28 - 2022-01-03"},
        {Date, 12, "2021-12-28–2022-01-03", "MMM YYYY", "2021-12-28–2022-01-03"},
        {DateTime, 0, "2021-12-28 17:06:07.5/2022-01-03 18:00", preset,
         "2021-12-28 17:06:07.5/2022-01-03 18:00"},

        {Time, 0, "90", preset, "90"},
        {Time, 16, "90", preset, "90"},
        {Time, 0, "17.06", preset, "17.06"},
        {Time, 0, "5:06 PM", preset, "5:06 PM"},
        {Time, 0, "5:06:07.250 p.m.", preset, "5:06:07.250 p.m."},
        {Time, 0, "오후 5:06", preset, "오후 5:06"},
        {Time, 15, "5:06 PM", "H", "5:06 PM"},
        {Time, 24, "5 PM", "H", "5 PM"},
        {Time, 0, "1 day, 2:30:00", preset, "1 day, 2:30:00"},
        {Time, 0, "1.02:30:00.5", preset, "1.02:30:00.5"},
        {Time, 0, "1 02:30:00", preset, "1 02:30:00"},
        {Time, 0, " +365 02:30:00.5", preset, " +365 02:30:00.5"},
        {Time, 0, "1-02:30:00", preset, "1-02:30:00"},
        {Time, 0, "-0 02:30", preset, "-0 02:30"},
        {Time, 15, "1 02:30:00", "H", "1 02:30:00"},
        {Time, 0, "17:06-18:00", preset, "17:06-18:00"},
        {Time, 0, "17:06:00–18:00:00", preset, "17:06:00–18:00:00"},
        {Time, 0, "17:06:07-05:00", preset, "17:06:07"},

        // And where the pattern wants more of a date than the text has.
        {Date, 0, "2016", preset, "2016"},
        {Date, 0, "2016-12", preset, "2016-12"},
        {Date, 0, "2016-12", "MMM YYYY", "Dec 2016"},
        {DateTime, 0, "2016", preset, "2016"},

        // What comes beside a whole one doesn't count.
        {Date, 0, "2021-03-04 17:06:07", preset, "2021-03-04"},
        {Time, 0, "2021-03-04 17:06:07", preset, "17:06:07"},
        {Time, 0, "20210304 17:06:07", preset, "17:06:07"},
        {Time, 0, "Mar 4 17:06:07", preset, "17:06:07"},
        {Time, 0, "0 17:06:07", preset, "17:06:07"},
        {DateTime, 0, "2021-03-04 17:06-05:00", preset, "2021-03-04 17:06:00"},
        {DateTime, 0, "2021-03-04 17:06:07 -0500", preset, "2021-03-04 17:06:07"},
        {DateTime, 0, "2021-03-04 17:06:07 AMT", preset, "2021-03-04 17:06:07"},
        {Date, 0, "2021-03-04+01:00", preset, "2021-03-04"},
        {Date, 10, "2021.0", "YYYY", "2021"},
        {DateTime, 0, "2021-03-04T17:06+01:00", preset, "2021-03-04 17:06:00"},
        {DateTime, 0, "2021-03-04 17:06:07 UTC+1 ", preset, "2021-03-04 17:06:07"},
        {DateTime, 14, "2021-03-04 24:00:00", "D MMM", "4 Mar"},
        {DateTime, 12, "2021-03-04, 17.06", "MMM YYYY", "Mar 2021"},
        {DateTime, 0, "2021-03-04+01:00", preset, "2021-03-04 00:00:00"},

        // What the pattern doesn't tell apart keeps its name.
        {Date, 11, "2021 Q3", preset, "2021 Q3"},
        {DateTime, 13, "2021 W05", "D MMM YYYY", "2021 W05"},
        {Date, 11, "2021 Q3", "YYYY", "2021"},
        {Date, 22, "4", preset, "4"},
        {Date, 20, "11", preset, "---11---"},
        {Date, 14, "2021-03-04", "MMM YYYY", "Mar 2021"},

        // Years below 1900, and what no year can be read from.
        {Date, 0, "1898-03-04", preset, "1898-03-04"},
        {Date, 10, "99999 or so", "YYYY, YY", "9999, 99"},
        {Date, 12, "-未知年", "MM", "-未知年"},
        // A date alone is its midnight; an impossible one shows as it was read.
        {DateTime, 0, "2021-03-04", preset, "2021-03-04 00:00:00"},
        {Date, 0, "2021-02-30", "YYYY-MM-DD Wd", "2021-02-30 Tue"},

        // No token begins in what was filled in, but the pattern's own letters are tokens.
        {Date, 0, "2021-12-04", "MMMM Day D", "December 4ay 4"},
        {Date, 0, "2021-12-04", "DMMM", "04ec"},
        {Date, 0, "2021-03-04", "DD/DD", "04/04"},
    };
    // EXPECT_EQ goes on after a failure, so one run reports all rows that fail. The message has to
    // identify the row, as the loop has no index.
    for (const auto& c : cases)
        EXPECT_EQ(formatted(c.dataType, c.aggregateType, c.text, c.pattern), c.result)
            << c.text << ", aggregate " << c.aggregateType << ", pattern "
            << (c.pattern ? c.pattern : "preset");
}

// Formats one full moment with one token at a time, for each aggregate, and notes which tokens get
// a value. The moment has all parts, so a "--" can come from the aggregate alone.
TEST(DateTimeFormat, fillsThePartsThatTheAggregateLeaves)
{
    // The order is that of the marks in the table below. A token added here needs one more mark in
    // each row, at the same place.
    const char* const tokens[] = {"YYYY", "QQ", "MMM", "Wd", "ww", "DD", "HH", "mm", "SS"};
    // A week (13) is "x---x----": year and week number, but no quarter or month, since a week can
    // lie in two of them. A day (14) has everything down to DD, and from 18 on there is a single
    // part.
    const struct
    {
        int aggregateType;
        const char* filled; ///< a mark for each token
    } cases[] = {
        {0, "xxxxxxxxx"},  {5, "xxxxxxxxx"},  {10, "x--------"}, {11, "xx-------"}, {12, "xxx------"},
        {13, "x---x----"}, {14, "xxxxxx---"}, {15, "xxxxxxx--"}, {16, "xxxxxxxx-"}, {17, "xxxxxxxxx"},
        {18, "x--------"}, {19, "-x-------"}, {20, "--x------"}, {21, "----x----"}, {22, "---x-----"},
        {23, "-----x---"}, {24, "------x--"}, {25, "-------x-"}, {26, "--------x"},
    };
    for (const auto& c : cases) {
        std::string filled;
        // Anything other than exactly "--" counts as filled, even a text that came back unread.
        for (const char* token : tokens)
            filled += formatted(DateTime, c.aggregateType, "2021-03-04 17:06:07", token) == "--" ? '-' : 'x';
        EXPECT_EQ(filled, c.filled) << "aggregate " << c.aggregateType;
    }
}

// Date and time presets are joined by a space if both have a pattern. If one is empty, the other
// stands alone without the space, and with none the text stays as it is.
TEST(DateTimeFormat, joinsThePresetPatternsThatThereAre)
{
    // The ".0" at the end tells an untouched text from one that was written anew, which would lose
    // the zero.
    const std::string moment = "2021-03-04 17:06:07.0";
    const struct
    {
        const char* date;
        const char* time;
        CqChartDataType type;
        // Decides whether the remaining preset has anything to show. A day (14) has no time for
        // "H:mm", and a lone hour (24) has no date for "D.M.", so both texts come back unchanged.
        int aggregateType;
        std::string text;
        const char* result;
    } cases[] = {
        {"D.M.", "H:mm", DateTime, 0, moment, "4.3. 17:06"},
        {"", "H:mm", DateTime, 0, moment, "17:06"},
        {"D.M.", "", DateTime, 0, moment, "4.3."},
        {"", "", DateTime, 0, moment, "2021-03-04 17:06:07.0"},
        // One that has no pattern for the text leaves it alone.
        {"", "H:mm", Date, 0, "2021-03-04", "2021-03-04"},
        {"", "H:mm", DateTime, 14, "2021-03-04", "2021-03-04"},
        {"", "H:mm", DateTime, 12, "2021-03", "2021-03"},
        {"D.M.", "", Time, 0, "17:06:07", "17:06:07"},
        {"D.M.", "", DateTime, 24, "17", "17"},
    };
    for (const auto& c : cases) {
        // The mode isn't set here, as a custom pattern would take the place of both presets.
        CqChartDataFormat format;
        format.setDatePresetFormat(c.date);
        format.setTimePresetFormat(c.time);
        EXPECT_EQ(format.formatDateTime(c.text, c.type, static_cast<CqChartAggregateType>(c.aggregateType)),
                  c.result);
    }
}

// Each chart has the words of the host's last answer to itself: several pages may have several languages.
TEST(DateTimeFormat, namesMonthsAndWeekdaysInTheLanguageOfTheHost)
{
    // Plays the host: the request comes as an address in an integer, and the answer is written
    // into the same object. For an unknown word nothing is written, and the English one remains.
    const auto hostAnswers = [](const char* name, std::uint64_t info, std::uint64_t) {
        const std::map<std::string, std::string> words{
            {"March", "Март"}, {"Mar", "мар."}, {"Thursday", "Четверг"}, {"Thu", "чт"}};
        auto& request = *reinterpret_cast<CqLocalizationInfo*>(info);
        // The name is compared as a std::string, because comparing two char pointers would compare
        // addresses.
        if (const auto word = words.find(request.text);
            word != words.end() && name == std::string("cqLocalizeString"))
            std::strcpy(request.localizedText, word->second.c_str());
    };
    // Sets the pattern anew on whatever format the chart has at that moment, so it also works
    // after the format was replaced.
    const auto textIn = [](CqValueChart& chart, const char* day) {
        chart.getDataFormat()->setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
        chart.getDataFormat()->setCustomDateTimeFormat("MMMM MMM WD Wd wd");
        return chart.getDataFormat()->formatDateTime(day, Date, CqChartAggregateType::None);
    };
    const char* const english = "March Mar Thursday Thu T";
    // The host has no word for the single letter. "Ч" is the beginning of "Четверг", two bytes in
    // UTF-8, so it has to be cut by characters and not by bytes.
    const char* const russian = "Март мар. Четверг чт Ч";
    CqValueChart first, second;
    // Before the callback is there, so this chart gets the English words.
    first.prepareData();
    cq_registerCallback(hostAnswers);
    EXPECT_EQ(textIn(first, "2021-03-04"), english) << "no layout asks";
    // Here the second chart asks the host and keeps the answers.
    second.prepareData();
    // From here on no host can answer, so Russian words below must come from what the chart has
    // kept.
    cq_registerCallback(nullptr);
    EXPECT_EQ(textIn(first, "2021-03-04"), english);
    EXPECT_EQ(textIn(second, "2021-03-04"), russian);
    EXPECT_EQ(textIn(second, "2021-04-05"), "April Apr Monday Mon M") << "the host has no words for these";

    // Takes over the format that is about to be replaced and deletes it at the end of the test.
    std::unique_ptr<CqChartDataFormat> former(second.getDataFormat());
    second.setDataFormat(new CqChartDataFormat);
    // The words belong to the chart and not to its format, so a new format has them at once.
    EXPECT_EQ(textIn(second, "2021-03-04"), russian);
    *second.getDataFormat() = *first.getDataFormat();
    // Assigning the format of the English chart doesn't bring its words along either.
    EXPECT_EQ(textIn(second, "2021-03-04"), russian);
    // Asks again, now without a host, and thereby drops the Russian words.
    second.prepareData();
    EXPECT_EQ(textIn(second, "2021-03-04"), english);
}

// The week number is the count of Mondays in the year up to the day, so days before the first
// Monday have 00. In 2021 that is January 4: the 3rd gives "00" and the 4th "01". A leap year that
// begins with a Monday, like 2024, gets as far as 53.
TEST(DateTimeFormat, numbersWeeksFromTheFirstMonday)
{
    const std::pair<const char*, const char*> cases[] = {
        {"2018-01-01", "01"}, // a Monday
        {"2021-01-03", "00"}, {"2021-01-04", "01"}, {"2020-12-31", "52"},
        {"1600-02-29", "09"}, {"2024-12-30", "53"},
    };
    for (const auto& [date, week] : cases)
        EXPECT_EQ(formatted(Date, 0, date, "ww"), week) << date;
}

// A range has one name if it is exactly one unit of its aggregate long and the pattern can name
// that unit. The end is the start of the next unit: October 2027 ends at "2027-11-01".
TEST(DateTimeFormat, knowsRangesThatHaveOneName)
{
    // Weeks are measured by their length and not by their number. The one from 2020-12-28 to
    // 2021-01-04 counts as one, although its days have the numbers 52 and 00. Without days, both
    // W52 and W53 may come right before W01 of the next year.
    const struct
    {
        int aggregateType;
        const char* start;
        const char* end;
        // Must be able to name the unit: a week has one name as "WW" but not as "DD.MM.", which is
        // the name of a day.
        const char* pattern;
        bool hasOne;
    } cases[] = {
        {12, "2027-10-01", "2027-11-01", "MMM YYYY", true},
        {12, "2027-10-01", "2027-12-01", "MMM YYYY", false},
        {14, "2027-10-31 00:00:00", "2027-11-01 00:00:00", "DD.MM.", true},
        {15, "2027-10-31 22:00:00", "2027-10-31 23:00:00", "DD.MM.", false}, // hours have two
        {13, "2027-10-04", "2027-10-11", "WW", true},
        {13, "2020-12-28", "2021-01-04", "WW", true},
        {13, "2021-01-04", "2021-01-11", "WW", true},
        {13, "2020-12-21", "2021-01-04", "WW", false},
        {13, "2020-12-28", "2021-01-04", "DD.MM.", false},
        {14, "2020-12-28", "2021-01-04", "YYYY", false},
        // Without a day
        {13, "2021 W05", "2021 W06", "WW", true},
        {13, "2021 W05", "2021 W07", "WW", false},
        {13, "2021 W52", "2022 W01", "WW", true},
        {13, "2020 W53", "2021 W01", "WW", true},
        {11, "2021 Q4", "2022 Q1", "YYYY-MM-DD", true},
        {11, "2021 Q3", "2022 Q1", "YYYY-MM-DD", false},
        {12, "2021-12", "2022-01", "MMM", true},
        {10, "2021", "2022", "YYYY", true},
        {10, "2021", "2023", "YYYY", false},
        {14, "31-12-2021", "01-01-2022", "YYYY", false}, // read as neither
    };
    for (const auto& c : cases) {
        CqChartDataFormat format;
        format.setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
        format.setCustomDateTimeFormat(c.pattern);
        // Both types have to give the same answer, whether the texts have a time or not.
        for (const CqChartDataType type : {Date, DateTime})
            EXPECT_EQ(cqHasOneName(format, c.start, c.end, type,
                                   static_cast<CqChartAggregateType>(c.aggregateType)),
                      c.hasOne)
                << c.start << " to " << c.end << " as " << c.pattern;
    }
}

TEST(DateTimeFormat, readsLongTextsInLinearTime)
{
    // A search that tries each digit as the first one takes an hour.
    const std::string text(2000000, '7');
    // The steady clock doesn't jump when the time of the system is set.
    const auto start = std::chrono::steady_clock::now();
    // The result is of no interest here, just the time it takes. Without a colon the text can't
    // match anywhere, so the search has to go through to its end.
    formatted(Time, 0, text, "H");
    // Trying from each of the 2,000,000 digits to the end would be about 2,000,000² / 2 = 2·10¹²
    // steps, far beyond this limit on any machine.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
}

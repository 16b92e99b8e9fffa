/*
 * Checks the texts that CqChartDataFormat makes of numbers and dates, and whom it tells when it
 * changes. The first tests are tables: a row's settings go into a new format, so that rows cannot
 * affect each other, and its text is compared with the expected one. The later tests count calls
 * of the updated event, which serves the owner, and of the property handler, which serves the
 * host. They do so across setters, loaded JSON, copies, moves and assignments, including events
 * that change or delete the format while it is still at work.
 */
#include "chart/CqChartDataFormat.h"

#include "chart/CqCalendarWords.h"
#include "chart/CqChartValueText.h"

#include <gtest/gtest.h>

#include <limits>
#include <locale>
#include <memory>
#include <utility>
#include <vector>

namespace
{

constexpr double infinity = std::numeric_limits<double>::infinity();
constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();

using Change = void (*)(CqChartDataFormat&);

// Lambdas without captures convert to the function pointer Change, which lets them stand in the
// tables below.
constexpr auto defaults = [](CqChartDataFormat&) {};
constexpr auto inThousands = [](CqChartDataFormat& format) { format.setDivider(1000); };
// Dividing by a fraction multiplies: with a count of 100, 0.07 becomes 7. The count is a template
// parameter because a capture would rule out the conversion to Change.
template<int count>
constexpr auto inFractions = [](CqChartDataFormat& format) { format.setDivider(1.0 / count); };
constexpr auto inBrackets = [](CqChartDataFormat& format) {
    format.setNegative(CqChartDataFormatNegative::RoundBrackets);
};
template<int decimals>
constexpr auto withDecimals = [](CqChartDataFormat& format) { format.setDecimals(decimals); };

} // namespace

TEST(DataFormat, formatsNumbers)
{
    // Without set decimals a whole quotient gets none and any other gets two: 2000 in thousands is
    // "2", 1500 is "1.50". A trace of 1e-7 beside 1235 still counts as whole, while one of 1e-6
    // does not and gives "1,235.00". A negative count of decimals gives six, as a negative
    // precision does in printf. A divider that is negative or not a number leaves the value
    // undivided.
    const struct
    {
        Change change;
        double value;
        const char* text;
    } cases[] = {
        {defaults, 1234567, "1,234,567"},
        {defaults, 123456, "123,456"},
        {defaults, 1234.5, "1,234.50"},
        {defaults, 0.004, "0.00"},
        {defaults, -0.0, "0"},
        {defaults, 2.675, "2.67"}, // the stored double lies below
        {defaults, notANumber, "nan"},
        {defaults, -infinity, "-inf"},
        // Whole but for a trace that divisions and sums leave.
        {inFractions<100>, 0.07, "7"},
        {inFractions<100>, 0.0712, "7.12"},
        {defaults, -1234.9999999, "-1,235"},
        {defaults, 1234.999999, "1,235.00"},
        {defaults, 0.0000006, "0.00"},
        // A settled account, and small values of a small unit.
        {defaults, -2e-13, "0"},
        {inBrackets, -2e-13, "0"},
        {withDecimals<2>, -2e-13, "0.00"},
        {inThousands, -0.0004, "-0.00"},
        {inFractions<1000000000>, -3e-7, "-300"},
        {withDecimals<0>, 1234.56, "1,235"},
        {withDecimals<-2>, 1.5, "1.500000"},
        // The sign is the raw value's, automatic decimals are the quotient's.
        {defaults, -0.004, "-0.00"},
        {inThousands, 1500, "1.50"},
        {inThousands, 2000, "2"},
        {[](CqChartDataFormat& format) { format.setDivider(-1000); }, 1500, "1,500"},
        {[](CqChartDataFormat& format) { format.setDivider(notANumber); }, 1500, "1,500"},
        {[](CqChartDataFormat& format) { format.setDivider(infinity); }, infinity, "nan"},
        {[](CqChartDataFormat& format) {
             format.setThousandsSeparator(CqChartDataFormatThousandsSeparator::None);
             format.setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
         },
         1234.5, "1234,50"},
        {[](CqChartDataFormat& format) {
             format.setThousandsSeparator(CqChartDataFormatThousandsSeparator::Dot);
             format.setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
         },
         1234567.5, "1.234.567,50"},
        {[](CqChartDataFormat& format) {
             format.setThousandsSeparator(CqChartDataFormatThousandsSeparator::Space);
         },
         1234, "1 234"},
        {[](CqChartDataFormat& format) {
             format.setPrefix("$");
             format.setSuffix("K");
             // The brackets replace the minus sign and enclose prefix and suffix as well.
             inBrackets(format);
         },
         -5, "($5K)"},
        {[](CqChartDataFormat& format) {
             // Exactly two of these signs shrink to one in the prefix but not in the suffix; the
             // next row shows that three stay three.
             format.setPrefix("¥¥");
             format.setSuffix("¥¥");
         },
         -5, "-¥5¥¥"},
        {[](CqChartDataFormat& format) { format.setPrefix("¥¥¥"); }, 5, "¥¥¥5"},
    };
    for (const auto& c : cases) {
        CqChartDataFormat format;
        c.change(format);
        EXPECT_EQ(format.formatNumber(c.value), c.text) << c.value;
    }
}

TEST(DataFormat, roundsExactHalvesAwayFromZero)
{
    // Printf commonly rounds exact halves to even, which would turn 0.5 into "0" and 2.5 into "2";
    // here they become "1" and "3". Whether a value is a half is judged before the division: 1150
    // / 1000 has no exact double, yet counts as 1.15 and gives "1.2". 2.675 is already stored a
    // little lower, so it stays "2.67", also with a divider of 1.
    const struct
    {
        double value;
        // Zero leaves the value undivided.
        double divider;
        int decimals;
        const char* text;
    } cases[] = {
        {0.5, 0, 0, "1"},
        {1.5, 0, 0, "2"},
        {-2.5, 0, 0, "-3"},
        {-0.0, 0, 0, "0"},
        {0.25, 0, 1, "0.3"},
        {0.75, 0, 1, "0.8"},
        {9.96875, 0, 4, "9.9688"},
        {1e14 + 0.125, 0, 2, "100,000,000,000,000.13"},
        {-0.0078125, 0, -2, "-0.007813"},
        {500, 1e3, 0, "1"},
        {2500, 1e3, 0, "3"},
        {3500, 1e3, 0, "4"},
        {-1'150, 1e3, 1, "-1.2"}, // a double holds less than 1.15, and less than 0.95
        {950, 1e3, 1, "1.0"},
        {12'345'000, 1e6, 2, "12.35"},
        // No halves.
        {2.675, 0, 2, "2.67"},
        {2.675, 1, 2, "2.67"},
        {2'499.999999, 1e3, 0, "2"},
        {1'149.999999, 1e3, 1, "1.1"},
        {4, 0, 0, "4"},
    };
    for (const auto& c : cases) {
        CqChartDataFormat format;
        format.setDivider(c.divider);
        format.setDecimals(c.decimals);
        EXPECT_EQ(format.formatNumber(c.value), c.text) << c.value;
    }
    // The percentage text follows the same rule: -12.25 is an exact half, which rounding to even
    // would make "-12.2%".
    EXPECT_EQ(cqPercentageText(-12.25, 1, nullptr), "-12.3%");
}

TEST(DataFormat, tellsNumbersInStepsApart)
{
    const struct
    {
        Change change;
        double value;
        // Sets how many decimals are needed to tell neighbours apart: steps of 0.005 need three,
        // so 0.01 becomes "0.010". The divider applies first, so a step of 5 in thousands needs
        // three as well. Decimals set in the format win, even if neighbours then look alike.
        double step;
        const char* text;
        // The decimals of the first value count too: steps of 0.1 from 1.125 need three, which
        // makes 2 a "2.000". An infinite start has no influence.
        double start = 0.0;
    } cases[] = {
        {defaults, 0, 0.005, "0.000"},
        {defaults, 0.01, 0.015 - 0.01, "0.010"},
        {defaults, 1, 0.25, "1"}, // two decimals do, and whole numbers need none
        {defaults, 2.0 / 3, 1.0 / 3, "0.666667"},
        {defaults, 1.5, 0, "1.50"},
        {inThousands, 5, 5, "0.005"},
        {withDecimals<1>, 0.005, 0.005, "0.0"},
        {defaults, 0.995, 0.01, "0.995", 0.985},
        {defaults, 2, 0.1, "2.000", 1.125},
        {inThousands, 15, 10, "0.015", 5},
        // What nobody sees beside a step: a trace of rounding, and digits below a hundredth.
        {defaults, 0.4, 0.1, "0.40", 0.1 + 0.2},
        {defaults, 18.123456, 1, "18.12", 17.123456},
        {defaults, 1, 0.25, "1", infinity},
    };
    for (const auto& c : cases) {
        CqChartDataFormat format;
        c.change(format);
        EXPECT_EQ(format.formatNumberInSteps(c.value, c.step, c.start), c.text);
    }
}

TEST(DataFormat, writesNamesWithTheDecimalsThatTheyHave)
{
    // Here the value itself decides: whole numbers get no decimals, others at least two and at
    // most six. So 0.1 + 0.2 is "0.30", an eighth keeps its three digits and two thirds end at
    // "0.666667". Set decimals still win.
    const struct
    {
        Change change;
        double value;
        const char* text;
    } cases[] = {
        {defaults, 5, "5"},
        {defaults, 0.1 + 0.2, "0.30"},
        {defaults, -1234567.125, "-1,234,567.125"},
        {defaults, 2.0 / 3, "0.666667"},
        {defaults, 1e-9, "0.00"},
        {inThousands, 5, "0.005"},
        {withDecimals<1>, 0.125, "0.1"},
    };
    for (const auto& c : cases) {
        CqChartDataFormat format;
        c.change(format);
        EXPECT_EQ(format.formatNumberExactly(c.value), c.text);
    }
}

TEST(DataFormat, survivesAnyNumberOfDecimals)
{
    CqChartDataFormat format;
    format.setDecimals(std::numeric_limits<int>::max());
    const std::string text = format.formatNumber(std::numeric_limits<double>::max());
    // Counts the digits behind the point. The request is cut to 1100, which loses nothing, since
    // no double has more than 1074 decimals.
    EXPECT_EQ(text.size() - text.find('.') - 1, 1100u);
    EXPECT_TRUE(text.starts_with("179,769,313,"));
}

TEST(DataFormat, ignoresTheLocalesOfTheHost)
{
    class Punctuation : public std::numpunct<char>
    {
        char do_decimal_point() const override { return '#'; }
        char do_thousands_sep() const override { return '_'; }
        // Groups of a single digit: with this locale in use, 1234.5 would come out as "1_2_3_4#5".
        std::string do_grouping() const override { return "\1"; }
    };
    // The new locale owns the facet and deletes it. The former one must be put back for later
    // tests, and EXPECT_EQ, unlike ASSERT_EQ, goes on to that line after a failure.
    const std::locale former = std::locale::global(std::locale(std::locale(), new Punctuation));
    CqChartDataFormat format;
    EXPECT_EQ(format.formatNumber(1234.5), "1,234.50");
    EXPECT_EQ(format.formatDateTime("2021-03-04", CqChartDataType::Date, CqChartAggregateType::None),
              "2021-03-04");
    std::locale::global(former);
}

TEST(DataFormat, tellsItsOwnerOnceForEachChange)
{
    CqChartDataFormat format;
    int events = 0;
    format.setUpdatedEvent([&events] { ++events; });
    // Starts from zero for each action, so the results do not depend on the order of the checks.
    const auto eventsOf = [&events](const auto& action) {
        events = 0;
        action();
        return events;
    };

    // Setting the value that is already there tells the owner too.
    EXPECT_EQ(eventsOf([&] { format.setDecimals(format.getDecimals()); }), 1);
    EXPECT_EQ(eventsOf([&] { format.setUseCustomUnit(true); }), 0);
    EXPECT_EQ(eventsOf([&] { format.loadJsonString(R"({"m_useCustomUnit":false})", nullptr); }), 0);
    EXPECT_FALSE(format.getUseCustomUnit());
    // Two properties loaded from one text make one event, not two.
    EXPECT_EQ(eventsOf([&] { format.loadJsonString(R"({"m_prefix":"a","m_suffix":"b"})", nullptr); }), 1);
    // Neither value fits its property, so nothing changes and nobody is told.
    EXPECT_EQ(eventsOf([&] { format.loadJsonString(R"({"m_negative":"dash","m_decimals":1.5})", nullptr); }),
              0);
    // copyFrom takes the values over silently, whereas an assignment with operator= tells the
    // owner.
    EXPECT_EQ(eventsOf([&] {
                  CqChartDataFormat other;
                  other.setPrefix("c");
                  format.copyFrom(&other);
              }),
              0);
    EXPECT_EQ(format.getPrefix(), "c");

    // An owner may turn the event off while it runs.
    format.setUpdatedEvent([&] {
        // Clears the very function that is running, and the next line still uses its captures, so
        // the format has to keep it alive until it returns. The first setPrefix then counts one
        // event and the second finds none to call.
        format.setUpdatedEvent({});
        ++events;
    });
    EXPECT_EQ(eventsOf([&] {
                  format.setPrefix("d");
                  format.setPrefix("e");
              }),
              1);

    // Or lose the format in it.
    auto* const lost = new CqChartDataFormat;
    lost->setUpdatedEvent([&] {
        // After the event returns, updateValue must not touch the format any more.
        delete lost;
        ++events;
    });
    EXPECT_EQ(eventsOf([&] { lost->updateValue("m_prefix", std::string("f")); }), 1);
}

TEST(DataFormat, isItsOwnPropertyTargetAlsoAsACopy)
{
    auto source = std::make_unique<CqChartDataFormat>();
    source->updateValue("m_prefix", std::string("source"));
    CqChartDataFormat copy(*source);
    CqChartDataFormat assigned;
    assigned = *source;
    // The source goes before the updates: a copy whose properties still pointed into it would now
    // write to freed memory. The prefix in the results was copied; each suffix is the copy's own.
    source.reset();
    copy.updateValue("m_suffix", std::string("copy"));
    assigned.updateValue("m_suffix", std::string("assigned"));
    EXPECT_EQ(copy.formatNumber(1), "source1copy");
    EXPECT_EQ(assigned.formatNumber(1), "source1assigned");
}

namespace
{

/// Counts what it tells its owner and its host.
struct ToldFormat : CqChartDataFormat
{
    ToldFormat()
    {
        // Both handlers hold the address of this object, so the counts rise here even when a copy
        // calls them.
        setUpdatedEvent([this] { ++events; });
        registerPropertyChangedHandler([this](const auto&...) { ++writes; });
    }
    using CqChartDataFormat::operator=;

    int events = 0;
    int writes = 0;
};

} // namespace

TEST(DataFormat, copiesTellTheHostButNotTheOwnerOfTheirSource)
{
    ToldFormat source;
    source.setCalendarWords(std::make_shared<CqCalendarWords>(CqCalendarWords{{"Januar"}}));
    source.setCustomDateTimeFormat("MMMM");
    source.setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
    // The setters above have already told the owner; from here on only events caused by the copies
    // would count.
    source.events = 0;

    // The elements are plain CqChartDataFormat objects, so the counters stay behind with the
    // source. Appending the moved one may also make the vector move its elements, which must not
    // lose the calendar words.
    std::vector<CqChartDataFormat> copies(2, source);
    copies.push_back(std::move(source));
    for (CqChartDataFormat& copy : copies) {
        EXPECT_EQ(copy.formatDateTime("2021-01-04", CqChartDataType::Date, CqChartAggregateType::None),
                  "Januar");
        copy.setPrefix("a");
        copy.updateValue("m_suffix", "b");
        copy.propertyChanged(true);
        EXPECT_EQ(copy.formatNumber(1), "a1b");
    }
    EXPECT_EQ(source.events, 0);
    // The three copies share the source's property handler, and propertyChanged adds one call for
    // each. The updated event was not copied, hence the zero above.
    EXPECT_EQ(source.writes, 3) << "a host may put one in the place of its source, and goes on with its undo";
    EXPECT_EQ(source.formatNumber(1), "1");
    source.setPrefix("c");
    EXPECT_EQ(source.events, 1) << "also after it was moved from";
}

TEST(DataFormat, assignmentsTellOnceOfEachChange)
{
    // Each change is paired with the events expected when a format with it is assigned to one with
    // defaults. Several changed properties still make one event; the custom unit makes none.
    const std::pair<Change, int> cases[] = {
        {defaults, 0},
        {[](CqChartDataFormat& format) { format.setUseCustomUnit(true); }, 0},
        {[](CqChartDataFormat& format) { format.setPrefix("$"); }, 1},
        {[](CqChartDataFormat& format) { format.setSuffix("K"); }, 1},
        {inThousands, 1},
        {[](CqChartDataFormat& format) { format.setDivider(notANumber); }, 0},
        {[](CqChartDataFormat& format) {
             format.setThousandsSeparator(CqChartDataFormatThousandsSeparator::Dot);
         },
         1},
        {[](CqChartDataFormat& format) {
             format.setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
         },
         1},
        {withDecimals<1>, 1},
        {inBrackets, 1},
        {[](CqChartDataFormat& format) { format.setDateTimeMode(CqChartDataFormatDateTimeMode::Custom); }, 1},
        {[](CqChartDataFormat& format) { format.setDatePresetFormat("D"); }, 1},
        {[](CqChartDataFormat& format) { format.setTimePresetFormat("H"); }, 1},
        {[](CqChartDataFormat& format) { format.setCustomDateTimeFormat("D"); }, 1},
        {[](CqChartDataFormat& format) { inThousands(format), inBrackets(format); }, 1},
    };
    for (const auto& [change, events] : cases) {
        ToldFormat target;
        CqChartDataFormat source;
        change(source);
        target = source;
        EXPECT_EQ(target.events, events) << source.obtainJsonString();
        // Also checked for rows without an event: silence must not mean that a value was left
        // behind.
        EXPECT_EQ(target.obtainJsonStringProperties(), source.obtainJsonStringProperties());
        // Equal values and self-assignment tell nothing. Going back to the defaults below is a
        // change again, so a prefix counts 1 here and 2 there.
        target = source;
        target = target;
        EXPECT_EQ(target.events, events) << source.obtainJsonString();

        target = CqChartDataFormat();
        EXPECT_EQ(target.events, 2 * events) << source.obtainJsonString();
        target.propertyChanged(true);
        // The target keeps its own property handler through all the assignments, and none of them
        // calls it.
        EXPECT_EQ(target.writes, 1);
    }

    // A host that is asked in the event may assign another one each time.
    CqChartDataFormat target;
    int events = 0;
    CqChartDataFormat source;
    // The inner assignment changes the prefix again; if it raised the event too, this would never
    // end. So each outer assignment makes one event and the inner value stays: "1" in the first
    // round, "2" in the second.
    target.setUpdatedEvent([&] {
        source.setPrefix(std::to_string(++events));
        target = source;
    });
    CqChartDataFormat other;
    other.setPrefix("other");
    for (int i = 1; i <= 2; ++i) {
        target = other;
        EXPECT_EQ(events, i);
        EXPECT_EQ(target.getPrefix(), std::to_string(i));
    }

    // Or lose the format in it.
    auto* const lost = new CqChartDataFormat;
    // source has the prefix "2" by now and thus differs from the defaults, so the assignment
    // raises the event and the format is freed. The assignment must not use the object after that.
    lost->setUpdatedEvent([lost] { delete lost; });
    *lost = source;
}

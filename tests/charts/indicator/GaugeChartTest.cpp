/*
 * Feeds a gauge chart a few numbers through a small data provider, lays it out in a given
 * rectangle and checks what comes out: label texts, label rectangles, font sizes, child labels or
 * painted pixels. Most tests run through tables of cases: settings first, then layOut, then texts,
 * partitionTexts or draw to read the result, since these read what the layout left behind. The
 * tests at the end use a live window instead, move the pointer over a chart and watch the global
 * hint. They keep their own provider alive, because the chart may ask it again long after the
 * first layout.
 */
#include "charts/indicator/CqGaugeChart.h"

#include "IndicatorTestTools.h"
#include "charts/indicator/CqGaugeChartDataProvider.h"
#include "foundation/CqGeometry.h"
#include "render/CqLayoutHelper.h"
#include "render/PixelCanvas.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqHint.h"
#include "widgets/LiveDiagramTest.h"

#include <cmath>
#include <limits>
#include <numbers>
#include <optional>
#include <set>

namespace
{

using Display = CqGaugeChartLabelDisplay;
using Number = std::optional<double>;

struct Numbers
{
    std::vector<double> values; ///< the value, then its target
    // Empty means that the provider reports no such value at all, which is not the same as 0:
    // {{50}, 0, {}} has a minimum of 0 but no maximum.
    Number minimum, maximum;
};

// Answers the chart's questions from one Numbers. The count functions say whether a number exists,
// and the data functions hand it out.
class Measurement : public CqGaugeChartDataProvider
{
public:
    explicit Measurement(Numbers numbers) : m_numbers(std::move(numbers)) {}

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 0; }
    std::size_t obtainValueCount(CqChartDataUser*) override { return m_numbers.values.size(); }
    double obtainValueData(CqChartDataUser*, CqIndexPath path) override
    {
        // The first index of the path picks the value (0) or the target (1). at() throws for an
        // index beyond the count reported above, so a chart that asks too far fails its test.
        return m_numbers.values.at(path.at(0));
    }
    // The bool becomes a count of 0 or 1.
    std::size_t obtainMaximumValueCount(CqChartDataUser*) override { return m_numbers.maximum.has_value(); }
    // Needs a preceding count of 1: dereferencing an empty optional is undefined. The same holds
    // for the minimum.
    double obtainMaximumValueData(CqChartDataUser*, CqIndexPath) override { return *m_numbers.maximum; }
    std::size_t obtainMinimumValueCount(CqChartDataUser*) override { return m_numbers.minimum.has_value(); }
    double obtainMinimumValueData(CqChartDataUser*, CqIndexPath) override { return *m_numbers.minimum; }

private:
    Numbers m_numbers;
};

// Gives the chart its numbers and its place, then lays it out. The measurement dies when this
// returns, so a test that needs a provider for longer has to hold one itself.
void layOut(CqGaugeChart& chart, const Numbers& numbers, CqSize size = {600, 400})
{
    Measurement measurement(numbers);
    // Without padding the whole rectangle belongs to the chart, and the sizes in the tables below
    // are the room it really has.
    chart.setPadding({});
    chart.setRect({0, 0, size.width, size.height});
    reload(chart, &measurement);
    chart.layout();
}

// Joins value, target, minimum and maximum in this fixed order, with a bar after each. A label
// that isn't visible appears as "(hidden)", so a missing label can't be mistaken for an empty one.
std::string texts(CqGaugeChart& chart)
{
    std::string all;
    for (const char* key : {"m_mainLabel", "m_targetLabel", "m_minLabel", "m_maxLabel"})
        all += shownText(labelOf(chart, key)) + "|";
    return all;
}

/// Those that are shown: the children that come after the others.
std::vector<CqLabel*> partitionLabels(CqGaugeChart& chart)
{
    std::vector<CqLabel*> labels;
    // Relies on the order of the children: the target label has to be the last of the fixed
    // labels, with the partition labels after it.
    bool isBehindOthers = false;
    for (CqObject* child : chart.getChildren()) {
        auto* const label = dynamic_cast<CqLabel*>(child);
        if (isBehindOthers && label && label->getVisible())
            labels.push_back(label);
        // Set only after the check above, so the target label itself isn't collected.
        isBehindOthers |= child == &labelOf(chart, "m_targetLabel");
    }
    return labels;
}

// Unlike texts, this leaves no trace of hidden labels: an empty result means that no partition
// label is shown.
std::string partitionTexts(CqGaugeChart& chart)
{
    std::string all;
    for (CqLabel* label : partitionLabels(chart))
        all += label->getText() + "|";
    return all;
}

// Returns all pixels, so two charts can be compared as a whole. The canvas has a fixed size, and
// callers lay their chart out at 300 by 200 to fill it.
std::vector<unsigned char> draw(CqGaugeChart& chart)
{
    PixelCanvas canvas(300, 200);
    chart.paint(canvas.config(), chart.getBoundingRect());
    return canvas.pixels();
}

// The chart keeps eight colour slots however many partitions it has. This checks that number and
// then cuts the list to the slots a test cares about.
std::vector<CqColor> customColors(CqGaugeChart& chart, std::size_t count)
{
    std::vector<CqColor> colors = chart.getCustomPartititonColor();
    EXPECT_EQ(colors.size(), 8u);
    colors.resize(count);
    return colors;
}

} // namespace

// A percentage is (value - minimum) / (maximum - minimum). For 187 on a scale from 50 to 150 that
// is 137 / 100, so 137.00%.
TEST(GaugeChart, placesValueAndTargetOnItsScale)
{
    const double noNumber = std::numeric_limits<double>::quiet_NaN();
    // The value keeps a percentage outside 0 to 100, while that of the target is held within it:
    // 300 of 200 is still 100.00%. A third value hides the target. Without a maximum, or with both
    // ends equal, there is no scale, so the value gets "--%" and the target is hidden. A value
    // that is not a number becomes "--" as long as there is a scale, otherwise nothing is shown.
    const struct
    {
        Numbers numbers;
        const char* texts;
    } cases[] = {
        {{{50, 100}, 0, 200}, "50 (25.00%)|Target: 100 (50.00%)|0 (0.00%)|200 (100.00%)|"},
        {{{-1, 300}, 0, 200}, "-1 (-0.50%)|Target: 300 (100.00%)|0 (0.00%)|200 (100.00%)|"},
        {{{187, 40}, 50, 150}, "187 (137.00%)|Target: 40 (0.00%)|50 (0.00%)|150 (100.00%)|"},
        {{{50, 100, 7}, 0, 200}, "50 (25.00%)|(hidden)|0 (0.00%)|200 (100.00%)|"},
        {{{50, noNumber}, 0, 200}, "50 (25.00%)|(hidden)|0 (0.00%)|200 (100.00%)|"},
        {{{50, 100}, 0, {}}, "50 (--%)|(hidden)|0 (0.00%)|-- (100.00%)|"},
        {{{50, 100}, 200, 200}, "50 (--%)|(hidden)|200 (0.00%)|200 (100.00%)|"},
        {{{noNumber}, 0, 200}, "--|(hidden)|0 (0.00%)|200 (100.00%)|"},
        {{{noNumber, 100}, 0, 200}, "--|Target: 100 (50.00%)|0 (0.00%)|200 (100.00%)|"},
        {{{noNumber, 100}, 0, {}}, "(hidden)|(hidden)|(hidden)|(hidden)|"},
        {{{}, 0, 200}, "(hidden)|(hidden)|(hidden)|(hidden)|"},
    };
    for (const auto& c : cases) {
        CqGaugeChart chart;
        chart.setMainDisplay(Display::Both);
        chart.setTargetDisplay(Display::Both);
        chart.setMaxMinDisplay(Display::Both);
        layOut(chart, c.numbers);
        EXPECT_EQ(texts(chart), c.texts);
    }

    // With no target and no maximum in the data, the chart's own custom numbers step in. The test
    // sets neither, so 50 and 100 are what a new chart holds.
    CqGaugeChart chart;
    chart.setCustomMaxValue(true);
    chart.setCustomTargetValue(true);
    layOut(chart, {{50}, 0, {}});
    EXPECT_EQ(texts(chart), "50|Target: 50|0|100|");
    // Changes the same chart and lays it out again. The percentage gets the comma and keeps two
    // decimals, while whole numbers stay without any.
    chart.setMainDisplay(Display::Comparison);
    chart.getDataFormat()->setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    layOut(chart, {{50}, 0, {}});
    EXPECT_EQ(texts(chart), "50,00%|Target: 50|0|100|");
}

// Three partitions have up to four boundaries: their starts and the end at 100%. A boundary gets a
// label only if it lies above the one before. In {0, 30, 30} the second 30 is dropped. In {0, 150,
// 160} the 150 is held at 100, so 160 and the end add nothing.
TEST(GaugeChart, labelsBoundariesThatRise)
{
    const struct
    {
        std::vector<double> starts;
        const char* texts;
    } cases[] = {
        {{}, "0.00%|33.33%|66.67%|100.00%|"},   {{0, 30, 70}, "0.00%|30.00%|70.00%|100.00%|"},
        {{0, 30, 30}, "0.00%|30.00%|100.00%|"}, {{0, 150, 160}, "0.00%|100.00%|"},
        {{0, 50, 51}, "0.00%|50.00%|100.00%|"}, // 51 would lie over 50
    };
    for (const auto& c : cases) {
        CqGaugeChart chart;
        chart.setPipePartition(3);
        chart.setPartitionLabelDisplay(Display::Comparison);
        // Without starts the chart keeps its even partitions, which gives the thirds of the first
        // case.
        if (!c.starts.empty())
            chart.setPartitionStyle(CqGaugeChartPartitionStyle::Custom);
        chart.setCustomPartitionColor(c.starts, std::vector<CqColor>(8));
        // The starts are percentages, so the scale up to 200 must not change the texts.
        layOut(chart, {{50}, 0, 200});
        EXPECT_EQ(partitionTexts(chart), c.texts);
        // Going through the labels from left to right, each has to begin beyond the right edge of
        // its neighbour, with at least a pixel between them.
        const std::vector<CqLabel*> labels = partitionLabels(chart);
        for (std::size_t i = 1; i < labels.size(); ++i)
            EXPECT_GT(labels[i]->getRect().x, labels[i - 1]->getRect().x + labels[i - 1]->getRect().width);
    }
}

TEST(GaugeChart, labelsEvenPartsWithWholeNumbers)
{
    CqGaugeChart even, custom;
    for (CqGaugeChart* chart : {&even, &custom}) {
        chart->setPipePartition(3);
        chart->setPartitionLabelDisplay(Display::Actual);
    }
    // The number of partitions has to be set before this, since the custom starts are taken from
    // the even partitions at this moment.
    custom.updateValue("m_partitionStyle", std::string("Custom")); // has the percentages of the even ones
    // Both kinds have to give the same texts. A third of 120 is 40 and is written without
    // decimals, while a third of 7 is 2.333 and becomes 2.33. Starts taken over from the even
    // partitions must not turn the 40 into something like 39.99.
    for (CqGaugeChart* chart : {&even, &custom}) {
        layOut(*chart, {{50}, 0, 120});
        EXPECT_EQ(partitionTexts(*chart), "0|40|80|120|");
        layOut(*chart, {{50}, 0, 7});
        EXPECT_EQ(partitionTexts(*chart), "0|2.33|4.67|7|");
    }
}

// As the chart gets smaller, a partition label first loses its percentage and then disappears. An
// empty chart of 0 by 0 has to get through the layout too.
TEST(GaugeChart, saysLessWhereThereIsLessRoom)
{
    const struct
    {
        CqSize size;
        const char* first;
    } cases[] = {{{600, 400}, "0 (0.00%)|"}, {{330, 300}, "0|"}, {{150, 150}, ""}, {{0, 0}, ""}};
    for (const auto& c : cases) {
        CqGaugeChart chart;
        chart.setPartitionLabelDisplay(Display::Both);
        // The target is at 95% of the scale, close to the right end, where its label is most
        // likely to run out of the chart.
        layOut(chart, {{50, 190}, 0, 200}, c.size);
        const std::string texts = partitionTexts(chart);
        // Takes the first label with its bar. If there is none, find returns npos, and npos + 1
        // wraps to 0, so the result is the empty string that the table expects.
        EXPECT_EQ(texts.substr(0, texts.find('|') + 1), c.first) << c.size.width;
        const CqRect target = labelOf(chart, "m_targetLabel").getRect();
        if (c.size.width > 0) {
            EXPECT_LE(target.x + target.width, c.size.width);
        }
    }
}

TEST(GaugeChart, keepsTheLabelsAroundItsRingBelowTheTitle)
{
    // A caption that is too long is cut with dots in its middle, but the number behind it stays
    // whole. In the smallest chart the target label goes altogether.
    const char *const longCaption = "The target that was set for this year: ", *const none = "(hidden)";
    const struct
    {
        CqSize size;
        const char* caption;
        double target;
        const char* text;
    } cases[] = {
        {{900, 600}, longCaption, 50, "The target that was set for this year: 50"},
        {{300, 200}, longCaption, 50, "The target that was set fo... 50"},
        {{300, 200}, longCaption, 20, "The target that was set fo... 20"},
        {{300, 200}, "Target: ", 80, "Target: 80"},
        {{300, 200}, "Target: ", 100, "Target: 100"},
        {{150, 100}, "Target: ", 50, none},
    };
    // More partitions bring more labels that compete with the target for room, yet the text of the
    // target must be the same for 2, 3 and 8 of them.
    for (const auto& c : cases)
        for (const int partitions : {2, 3, 8}) {
            CqGaugeChart chart;
            chart.getTitle()->setText("Title");
            chart.setTargetCaption(c.caption);
            chart.setPipePartition(partitions);
            chart.setPartitionLabelDisplay(Display::Actual);
            layOut(chart, {{50, c.target}, 0, 100}, c.size);
            CqLabel& target = labelOf(chart, "m_targetLabel");
            EXPECT_EQ(shownText(target), c.text);

            const int top = cqMaxY(chart.getTitle()->getRect());
            // The area left below the title. Labels may touch its edges but not reach into the
            // title.
            const CqRect body(0, top, c.size.width, c.size.height - top);
            std::vector<CqLabel*> labels = partitionLabels(chart);
            EXPECT_EQ(labels.empty(), c.size.width == 150);
            for (CqLabel* label : labels)
                EXPECT_FALSE(target.getVisible() && cqIntersectsRect(label->getRect(), target.getRect()));
            // Joins the list only after the overlap check, or it would be compared with itself.
            // From here on it has to lie within the body like the others.
            if (target.getVisible())
                labels.push_back(&target);
            for (CqLabel* label : labels)
                EXPECT_TRUE(cqContainsRect(body, label->getRect())) << c.size.width << label->getText();
        }
}

TEST(GaugeChart, shrinksItsValueUntilItIsClearOfTheOtherLabels)
{
    const struct
    {
        CqSize size;
        bool showPointer;
        // Both bounds are included. Where they are equal the size has to be met exactly: 50 in the
        // largest chart, 9 in the smallest.
        int least, most; ///< font size of the value
        const char* texts;
    } cases[] = {
        {{900, 600}, true, 50, 50, "EUR 1,234,567.89|(hidden)|EUR 0.00|EUR 2,000,000.00|"},
        {{400, 300}, true, 30, 48, "EUR 1,234,567.89|(hidden)|EUR 0.00|EUR 2,000,000.00|"},
        {{400, 300}, false, 20, 40, "EUR 1,234,567.89|(hidden)|EUR 0.00|EUR 2,000,000.00|"},
        {{200, 150}, true, 15, 30, "EUR 1,234,567.89|(hidden)|(hidden)|(hidden)|"},
        {{70, 60}, true, 9, 9, "(hidden)|(hidden)|(hidden)|(hidden)|"},
    };
    for (const auto& c : cases) {
        CqGaugeChart chart;
        chart.getDataFormat()->setPrefix("EUR ");
        chart.getDataFormat()->setDecimals(2);
        chart.setShowPointer(c.showPointer);
        layOut(chart, {{1'234'567.89}, 0, 2e6}, c.size);
        EXPECT_EQ(texts(chart), c.texts) << c.size.width;
        CqLabel &value = labelOf(chart, "m_mainLabel"), &maximum = labelOf(chart, "m_maxLabel");
        // Read even if the label is hidden, as in the chart of 70 by 60, where the size still has
        // to be 9.
        const int size = value.getTextProperty().font.fontSize;
        EXPECT_TRUE(size >= c.least && size <= c.most) << size << " in " << c.size.width;
        if (value.getVisible()) {
            EXPECT_TRUE(cqContainsRect({0, 0, c.size.width, c.size.height}, value.getRect()));
        }
        if (maximum.getVisible()) {
            // The rectangle of the maximum may be wider than its text, which stands at the right.
            // Only the part under the letters counts: with a right edge at 160 and a text of 40,
            // that is 120 to 160. The value may reach into the empty rest.
            const CqDoubleSize size =
                cqSharedLayoutHelper().getTextSize(maximum.getText(), maximum.getTextProperty());
            const CqRect place = maximum.getRect();
            const CqDoubleRect text(cqMaxX(place) - size.width, place.y, size.width, size.height);
            EXPECT_FALSE(cqIntersectsDoubleRect(value.getRect(), text)) << c.size.width;
        }
    }
}

TEST(GaugeChart, leavesOutTheEndsOfItsScaleWhereTheyTakeMuchOfItsValue)
{
    // Gives the font size of the value, with the ends of the scale allowed or switched off, and
    // everything else equal.
    const auto sizeOf = [](double value, CqSize size, bool hasEnds) {
        CqGaugeChart chart;
        chart.getTitle()->setText("Title");
        if (!hasEnds)
            chart.setMaxMinDisplay(Display::None);
        layOut(chart, {{value}, 0, 120}, size);
        return labelOf(chart, "m_mainLabel").getTextProperty().font.fontSize;
    };
    for (const double value : {8.0, 99.0, 100.0, 12345.0})
        for (int width = 120; width <= 300; width += 20) {
            const CqSize size(width, width * 2 / 3);
            // Showing the ends may cost the value at most a third of its size: if it has 30
            // without them, it needs at least 20 with them. Multiplying both sides keeps this
            // exact in whole numbers.
            EXPECT_GE(3 * sizeOf(value, size, true), 2 * sizeOf(value, size, false)) << value << " " << width;
        }
}

TEST(GaugeChart, writesItsValueIntoARingWithoutAPointerBesideAllOtherLabels)
{
    const struct
    {
        double value;
        CqSize size;
        const char* texts;
    } cases[] = {
        {12.5, {374, 325}, "EUR 12.50|(hidden)|0.00%|100.00%|"},
        {1'234'567'891,
         {530, 300},
         "EUR 1,234,567,891.00|(hidden)|(hidden)|(hidden)|"}, // wider than its ring
    };
    for (const auto& c : cases) {
        CqGaugeChart chart;
        chart.getDataFormat()->setPrefix("EUR ");
        chart.getDataFormat()->setDecimals(2);
        chart.setShowPointer(false);
        chart.setMaxMinDisplay(Display::Comparison);
        chart.setPipePartition(4);
        chart.setPartitionLabelDisplay(Display::Actual);
        // The scale ends at twice the value, so the value is always in the middle and only the
        // length of its text differs.
        layOut(chart, {{c.value}, 0, 2 * c.value}, c.size);
        EXPECT_EQ(texts(chart), c.texts) << c.size.width;
        // Hidden partition labels aren't in this list, so a chart that leaves them out passes as
        // well.
        for (CqLabel* label : partitionLabels(chart))
            EXPECT_FALSE(cqIntersectsRect(label->getRect(), labelOf(chart, "m_mainLabel").getRect()))
                << label->getText() << " in " << c.size.width;
    }
}

TEST(GaugeChart, hasTheSamePartsAfterItWasSaved)
{
    for (const bool hasColors : {false, true}) {
        CqGaugeChart chart;
        chart.setPipePartition(3);
        chart.setPartitionStyle(CqGaugeChartPartitionStyle::Custom);
        // Equal starts give partitions without any width. Such starts must come back from the text
        // as they were and not be replaced by even ones.
        if (hasColors)
            chart.setCustomPartitionColor({0, 0, 0}, {{1, 2, 3}, {4, 5, 6}, {7, 8, 9}});
        layOut(chart, {{50}, 0, 100}, {300, 200});
        const std::vector<unsigned char> before = draw(chart);
        CqJsonObjectFactory factory;
        // The text is complete before loading begins, so the chart can safely be loaded from
        // itself. The new layout below is needed before it is painted again.
        chart.loadJsonString(chart.obtainJsonString(), &factory);
        layOut(chart, {{50}, 0, 100}, {300, 200});
        EXPECT_EQ(draw(chart), before) << hasColors;
    }
}

TEST(GaugeChart, isEmptyWithoutAValueOrWaitsForIt)
{
    const double noNumber = std::numeric_limits<double>::quiet_NaN();
    // Counts the pixels of exactly one colour. Blended pixels at the edges don't count, which is
    // why the checks below use thresholds and not exact numbers.
    const auto countOf = [](CqGaugeChart& chart, const std::string& color) {
        PixelCanvas canvas(300, 200);
        chart.paint(canvas.config(), chart.getBoundingRect());
        int count = 0;
        for (int y = 0; y < 200; ++y)
            for (int x = 0; x < 300; ++x)
                count += canvas.at(x, y) == color;
        return count;
    };
    const struct
    {
        Numbers numbers;
        // A ring needs a value entry, even one that is not a number. The needle also needs a real
        // number that has a place on the scale, so it is missing if either end is.
        bool hasRing, hasNeedle;
    } cases[] = {{{{50}, 0, 100}, true, true},
                 {{{noNumber}, 0, 100}, true, false},
                 {{{}, 0, 100}, false, false},
                 // Without a scale, only the minimum has its place.
                 {{{50}, 0, 0}, true, false},
                 {{{0}, 0, 0}, true, true},
                 {{{50}, 0, {}}, true, false},
                 {{{50}, {}, 100}, true, false},
                 {{{50, 60}, 0, 100}, true, true}};
    // Goes through all cases without being replaced, while each case also gets a fresh chart.
    // Equal pixels show that nothing of the previous case stays behind, such as a needle when the
    // value goes away.
    CqGaugeChart live;
    for (const auto& c : cases) {
        layOut(live, c.numbers, {300, 200});
        CqGaugeChart fresh;
        layOut(fresh, c.numbers, {300, 200});
        EXPECT_EQ(draw(live), draw(fresh));
        // The pointer difference is the index of the case, to find it in a failure message.
        EXPECT_EQ(countOf(live, "18c88c") > 1000, c.hasRing) << &c - cases;
        EXPECT_EQ(countOf(live, "838383") > 50, c.hasNeedle) << &c - cases;
    }
}

TEST(GaugeChart, keepsItsRingWhereItIsWhileItsValueChanges)
{
    for (const Display display : {Display::Actual, Display::Both})
        for (const CqSize size : {CqSize(300, 220), {380, 260}, {600, 400}}) {
            // Collects where the minimum stands and how large the value is written. One entry
            // after all values means that neither depends on the value, be it "--" or 100.
            std::set<std::string> places;
            for (const double value : {std::numeric_limits<double>::quiet_NaN(), 0.0, 9.0, 99.0, 100.0}) {
                CqGaugeChart chart;
                chart.setMainDisplay(display);
                layOut(chart, {{value}, 0, 100}, size);
                places.insert(show(labelOf(chart, "m_minLabel").getRect())
                              + show(labelOf(chart, "m_mainLabel").getTextProperty().font.fontSize));
            }
            EXPECT_EQ(places.size(), 1u) << size.width << *places.begin();
        }
}

// Else it would stand on the ring, or in letters that are hard to read.
TEST(GaugeChart, leavesOutThePercentageWhereItHasNoRoom)
{
    const struct
    {
        CqSize size;
        bool showPointer;
        const char* text;
    } cases[] = {
        {{380, 260}, true, "EUR 1,200 (60.00%)"},
        {{100, 80}, true, "EUR 1,200"},
        {{600, 400}, false, "EUR 1,200 (60.00%)"},
        {{180, 120}, false, "EUR 1,200"},
    };
    for (const auto& c : cases) {
        CqGaugeChart chart;
        chart.getDataFormat()->setPrefix("EUR ");
        chart.setMainDisplay(Display::Both);
        chart.setShowPointer(c.showPointer);
        layOut(chart, {{1200}, 0, 2000}, c.size);
        CqLabel& value = labelOf(chart, "m_mainLabel");
        EXPECT_EQ(shownText(value), c.text) << c.size.width;
        // Making the letters smaller is no way out: the percentage has to go before the size falls
        // below 13.
        EXPECT_GE(value.getTextProperty().font.fontSize, 13) << c.size.width;
    }
}

TEST(GaugeChart, startsCustomPartitionsFromTheEvenOnes)
{
    CqGaugeChart chart;
    chart.setPipePartition(5);
    chart.updateValue("m_partitionStyle", std::string("Custom"));
    // The colours run from the first over the middle one to the last. The second is halfway to the
    // middle: red (24 + 252) / 2 = 138, green 204.5 cut to 204, blue 112.
    EXPECT_EQ(customColors(chart, 5),
              (std::vector<CqColor>{
                  {24, 200, 140}, {138, 204, 112}, {252, 209, 84}, {253, 159, 97}, {255, 110, 110}}));
    // Five partitions start 20 apart, and the unused slots of the eight stay 0.
    EXPECT_EQ(chart.getCustomPartititonSegment(), (std::vector<double>{0, 20, 40, 60, 80, 0, 0, 0}));
    CqGaugeChart six;
    six.setPipePartition(6);
    six.updateValue("m_partitionStyle", std::string("Custom"));
    // The fifth colour is a third of the way from {252, 209, 84} to {255, 110, 110}: red 253,
    // green 176, blue 92.67 cut to 92. Because fractions are cut, a rounding error just below 253
    // would show up as 252.
    EXPECT_EQ(customColors(six, 6)[4], (CqColor{253, 176, 92})) << "a third of the way is exact";

    CqGaugeChart own;
    own.setPartitionStyle(CqGaugeChartPartitionStyle::Custom);
    own.setPipePartition(2);
    own.setCustomPartitionColor({0, 70, 90}, {{1, 2, 3}, {4, 5, 6}});
    // Changing another property must not fill in the even partitions again. The third slot got a
    // start but no colour, so it keeps the colour it had.
    own.updateValue("m_fontSize", 20);
    EXPECT_EQ(customColors(own, 3), (std::vector<CqColor>{{1, 2, 3}, {4, 5, 6}, {24, 200, 140}}));
    EXPECT_EQ(own.getCustomPartititonSegment()[1], 70);

    // A text brings starts and colours in pairs, or one of them alone.
    const struct
    {
        // How many entries the text has of each, then what the second slot should hold. It has
        // start 70 and red 4 before loading, and the text brings start 1 and red 9. With 3 starts
        // and 2 colours the counts don't match, so neither is taken. Ten starts are more than
        // there are slots, and the first ones still count.
        std::size_t starts, colors;
        double start;
        int red;
    } cases[] = {{2, 0, 1, 4}, {10, 0, 1, 4}, {0, 3, 70, 9}, {2, 2, 1, 9}, {3, 2, 70, 4}};
    for (const auto& c : cases) {
        CqGaugeChart read;
        read.setCustomPartitionColor({0, 70}, {{1, 2, 3}, {4, 5, 6}});
        std::string starts, colors;
        // Each start is its own index, so the second slot reads 1.0.
        for (std::size_t i = 0; i < c.starts; ++i)
            starts += (i ? "," : "") + ("{\"_VALUE_\":" + std::to_string(i)) + ".0}";
        for (std::size_t i = 0; i < c.colors; ++i)
            colors += std::string(i ? "," : "") + R"({"R":9,"G":9,"B":9,"A":1.0})";
        CqJsonObjectFactory factory;
        read.loadJsonString("{\"m_customParititonSegment\":[" + starts + "],\"m_customPartitionColor\":["
                                + colors + "]}",
                            &factory);
        EXPECT_EQ(read.getCustomPartititonSegment()[1], c.start) << c.starts << c.colors;
        EXPECT_EQ(customColors(read, 2)[1].R, c.red) << c.starts << c.colors;
    }
}

TEST(GaugeChart, comesBackFromAText)
{
    CqGaugeChart saved, live;
    saved.setPipePartition(2);
    saved.setPartitionLabelDisplay(Display::Actual);
    saved.setPartitionStyle(CqGaugeChartPartitionStyle::Custom);
    saved.setCustomPartitionColor({0, 70}, {{1, 2, 3}, {4, 5, 6}});
    saved.setTargetCaption("Wanted ");
    const Numbers numbers{{50, 60}, 0, 100};
    layOut(saved, numbers);
    live.setPartitionLabelDisplay(Display::Both);
    live.setPipePartition(8);
    layOut(live, numbers);
    // Loading has to fill the existing labels and not replace them, so the address is compared
    // afterwards.
    const CqLabel* const label = &labelOf(live, "m_mainLabel");

    CqJsonObjectFactory factory;
    EXPECT_TRUE(live.loadJsonString(saved.obtainJsonString(), &factory));
    EXPECT_EQ(live.getChildrenCount(), saved.getChildrenCount()) << "the labels of 8 partitions are gone";
    layOut(live, numbers);
    EXPECT_EQ(&labelOf(live, "m_mainLabel"), label);
    EXPECT_EQ(texts(live), "50|Wanted 60|0|100|");
    EXPECT_EQ(partitionTexts(live), "0|70|100|");

    CqGaugeChart looks;
    // Takes over only the looks of the other chart: the number of partitions comes along, but the
    // caption and the custom starts stay at their defaults.
    looks.customResetProperties(CqChartResetType::Looks, &saved);
    EXPECT_EQ(looks.getPipePartition(), 2);
    EXPECT_EQ(looks.getTargetCaption(), "Target: ");
    EXPECT_EQ(looks.getCustomPartititonSegment()[1], 0);
}

TEST(GaugeChart, fillsItsRingByPartitionOrUpToTheValue)
{
    // Looked at in the middle of each quarter of the ring, which has a colour for each half.
    const char *const low = "18c88c", *const high = "ff6e6e", *const empty = "efeff4";
    // The quarters are looked at 12.5, 37.5, 62.5 and 87.5 percent of the way. With a pointer the
    // whole ring is coloured. Without one, 75 covers the first three of these spots and 25 only
    // the first.
    const struct
    {
        bool showPointer;
        double value;
        const char* quarters[4];
    } cases[] = {{true, 0, {low, low, high, high}},
                 {false, 75, {low, low, high, empty}},
                 {false, 25, {low, empty, empty, empty}},
                 {false, 0, {empty, empty, empty, empty}}};
    for (const auto& c : cases) {
        CqGaugeChart chart;
        chart.setPipePartition(2);
        chart.setShowPointer(c.showPointer);
        // Without these labels the ring has all the room, and no letters can cover the pixels that
        // are looked at.
        chart.setMainDisplay(Display::None);
        chart.setMaxMinDisplay(Display::None);
        layOut(chart, {{c.value}, 0, 100}, {400, 200});
        PixelCanvas canvas(400, 200);
        chart.paint(canvas.config(), chart.getBoundingRect());
        // 188 is the radius that leaves a margin; without a pointer the ring stands at the bottom.
        int bottom = 199;
        // Climbs from the lowest row, in a column through the left foot of the ring, to the first
        // pixel that was painted. That row is the base line for the angles below.
        while (canvas.at(200 - 170, bottom) == ".")
            --bottom;
        for (int i = 0; i < 4; ++i) {
            // Angle 0 is the left end, as the cosine is subtracted from the centre. The first
            // quarter gives 22.5 degrees, so 147 pixels left of the centre and 61 above the base
            // line.
            const double angle = (i + 0.5) / 4.0 * std::numbers::pi;
            EXPECT_EQ(canvas.at(200 - static_cast<int>(160 * std::cos(angle)),
                                bottom - static_cast<int>(160 * std::sin(angle))),
                      c.quarters[i])
                << c.value << " in quarter " << i;
        }
    }
}

TEST(GaugeChart, stopsAtTheEndsOfItsScale)
{
    const auto ring = [](bool showPointer, double value) {
        CqGaugeChart chart;
        chart.setPipePartition(2);
        chart.setShowPointer(showPointer);
        // The text of the value would differ between 187 and 150, and only the ring is to be
        // compared.
        chart.setMainDisplay(Display::None);
        layOut(chart, {{value}, 50, 150}, {400, 200});
        PixelCanvas canvas(400, 200);
        chart.paint(canvas.config(), chart.getBoundingRect());
        return canvas.pixels();
    };
    for (const bool showPointer : {true, false}) {
        EXPECT_EQ(ring(showPointer, 187), ring(showPointer, 150));
        EXPECT_EQ(ring(showPointer, -20), ring(showPointer, 50));
    }
}

class GaugeChartHint : public LiveDiagramTest
{
};

TEST_F(GaugeChartHint, listsTheNumbersOverTheRing)
{
    auto& chart = add(new CqGaugeChart, {50, 50, 300, 200});
    Measurement measurement({{50, 60}, 0, 100});
    reload(chart, &measurement);
    settle();
    // The first move brings the pointer to the place, the second moves it by one pixel there. The
    // result tells whether a hint is showing.
    const auto isShownAt = [&](int x, int y) {
        CqDesktop::movePointer(x, y);
        CqDesktop::movePointer(x + 1, y);
        return cqGlobalHint.getLastShowingControl() != nullptr;
    };
    // This point is within the chart's rectangle, so it is the ring and not the rectangle that
    // decides.
    EXPECT_FALSE(isShownAt(55, 55)) << "beside the ring";
    ASSERT_TRUE(isShownAt(200, 150));
    chart.prepareData();
    chart.reloadData();
    EXPECT_FALSE(cqGlobalHint.getLastShowingControl()) << "its numbers are old";
    ASSERT_TRUE(isShownAt(200, 150));
    // The hint is showing for this chart, so it has to let go of it here. The reference is dead
    // afterwards, and only the hint may be looked at.
    delete &chart;
    EXPECT_FALSE(cqGlobalHint.getLastShowingControl());
}

TEST_F(GaugeChartHint, maySeeTheHostDeleteTheChartWhenItGoes)
{
    struct Host : CqHostWindow
    {
        using CqHostWindow::CqHostWindow;
        bool answer(CqMessage message, std::uint64_t wParam, std::uint64_t lParam) override
        {
            // Once armed, the first message deletes the chart. The CqAlive then turns empty, so
            // further messages delete a null pointer, which does nothing.
            if (deletes)
                delete chart.get();
            return CqHostWindow::answer(message, wParam, lParam);
        }
        CqAlive<CqGaugeChart> chart;
        bool deletes = false;
    } window(view.get(), 400, 300);
    Measurement measurement({{50, 60}, 0, 100});
    // Either call takes the hint away and so sends the host a message. The chart is then deleted
    // in the middle of its own member function, which must not touch any member after that.
    for (const auto change : {&CqChartDataUser::prepareData, &CqChartDataUser::reloadData}) {
        auto& chart = add(new CqGaugeChart, {50, 50, 300, 200});
        reload(chart, &measurement);
        settle();
        CqDesktop::movePointer(200, 150);
        CqDesktop::movePointer(201, 150);
        ASSERT_TRUE(cqGlobalHint.getLastShowingControl());
        // Armed only while the hint is showing, so that messages from the preparation can't delete
        // the chart too early.
        window.chart = &chart;
        window.deletes = true;
        (chart.*change)();
        // Proves that the host did delete the chart during the call. Otherwise the test would pass
        // without trying anything.
        EXPECT_FALSE(window.chart);
        window.deletes = false;
    }
}

TEST_F(GaugeChartHint, comesNoMoreWhenTheHostIsAskedForAToolboxAndClosesWindowOrChart)
{
    struct Asked : Measurement
    {
        using Measurement::Measurement;
        bool obtainDataShouldShowToolbox(CqChartDataUser*, CqChartDataPath*) override
        {
            // Taking the function out before calling it makes it run once, even if the question is
            // asked again meanwhile. The local copy also keeps it alive while it runs.
            if (const auto react = std::exchange(onQuestion, {}))
                react();
            return false;
        }
        std::function<void()> onQuestion;
    } measurement({{50, 60}, 0, 100});
    auto& chart = add(new CqGaugeChart, {50, 50, 300, 200});
    // Has the same place as the first chart and is added after it. The first chart is still there
    // for the pointer once this one is deleted.
    auto& doomed = add(new CqGaugeChart, {50, 50, 300, 200});
    for (CqGaugeChart* gauge : {&chart, &doomed})
        reload(*gauge, &measurement);
    settle();
    // The view has to go last, as the charts can't be used after it.
    const std::function<void()> ways[] = {[&] { delete &doomed; }, [&] { view.reset(); }};
    // x keeps growing over both rounds, so each move goes to a new place: 200 and 201, then 202
    // and 203.
    for (int x = 200; const auto& way : ways) {
        CqDesktop::movePointer(x++, 150);
        // Set between the two moves, so that the first passes quietly and the second one asks the
        // question that closes something.
        measurement.onQuestion = way;
        CqDesktop::movePointer(x++, 150);
        // Empty means that the question was asked and the reaction ran. Getting this far shows
        // that the chart came through it.
        EXPECT_FALSE(measurement.onQuestion);
    }
}

/*
 * Checks how the strip turns timestamps into a count for each pixel, and how the axes beside and
 * below it label the counts and the range. Values come either from a data provider, with
 * prepareData() followed by reloadData(), or straight from setValues(); bins() then lays out the
 * chart and reads the counts from the panel. Several tests repeat a layout or load JSON text, to
 * see that labels made by the chart neither pile up nor displace those that a caller added. Others
 * place labels with an axis that stands alone, and the last one moves the pointer over a live
 * chart to see when its hint appears.
 */
#include "charts/strip/CqTimestampChart.h"

#include "chart/CqChartLabel.h"
#include "charts/strip/CqTimestampChartAxes.h"
#include "charts/strip/CqTimestampChartAxis.h"
#include "charts/strip/CqTimestampChartDataProvider.h"
#include "charts/strip/CqTimestampChartPanel.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "render/PixelCanvas.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/LiveDiagramTest.h"

#include <cmath>
#include <limits>

namespace
{

constexpr double null = -1e300; ///< the host has no value there, and gives 0

class Values : public CqTimestampChartDataProvider
{
public:
    explicit Values(std::vector<std::vector<double>> rows) : m_rows(std::move(rows)) {}

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override
    {
        // Columns are counted in the first row, so there has to be one: "no values" is written
        // {{}}, as at(0) would throw on an empty outer list.
        return m_rows.at(0).size();
    }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override
    {
        // Entries after the first are named by their index, so a description in the results tells
        // which entry came first in its bin.
        return path.at(0) == 0 ? "" : std::to_string(path.at(0));
    }
    std::size_t obtainValueCount(CqChartDataUser*) override { return m_rows.size(); }
    double obtainValueData(CqChartDataUser*, CqIndexPath path) override
    {
        const double value = m_rows.at(path.at(0)).at(path.at(1));
        // A missing entry yields the same 0.0 as a real 0, so a caller has to ask
        // obtainValueDataIsNull() to tell them apart.
        return value == null ? 0.0 : value;
    }
    bool obtainValueDataIsNull(CqChartDataUser*, CqIndexPath path) override
    {
        return m_rows.at(path.at(0)).at(path.at(1)) == null;
    }

private:
    std::vector<std::vector<double>> m_rows;
};

/// A strip of 10 pixels.
struct Chart : CqTimestampChart
{
    Chart()
    {
        setPadding({});
        setRect({0, 0, 10, 100});
    }

    /// "0: 2 of 0 (1); ": each bin that holds something, with its first value and description.
    std::string bins()
    {
        layout();
        std::string text;
        const auto& data = getPanel()->getData();
        for (std::size_t i = 0; i < data.size(); ++i)
            if (data[i].m_accumulatedFrequency > 0.0)
                text += std::to_string(i) + ": "
                    + std::to_string(static_cast<int>(data[i].m_accumulatedFrequency)) + " of "
                    + std::to_string(data[i].m_timestamp) + " (" + data[i].m_description + "); ";
        return text;
    }
};

} // namespace

TEST(TimestampChart, countsTheValuesOfEachPixel)
{
    const double nan = std::numeric_limits<double>::quiet_NaN();
    // The range runs from the smallest to the largest value, in the first case from 1000.5 to 1100
    // on 10 pixels. 1050 gives (1050 - 1000.5) * 10 / 99.5 = 4.97, so pixel 4, and 1051 gives
    // 5.08, so pixel 5. 1100 would give 10 and is put into the last pixel, 9, together with 1099.
    const struct
    {
        const char* what;
        // Of several rows, the first one is counted. NaN and null are skipped without shifting the
        // other indexes, so 200 in the fourth place keeps the name 3.
        std::vector<std::vector<double>> rows;
        const char* bins;
    } cases[] = {
        {"from the first to the last",
         {{1050, 1100, 1099, 1000.5, 1051}},
         "0: 1 of 1000 (3); 4: 1 of 1050 (); 5: 1 of 1051 (4); 9: 2 of 1100 (1); "},
        {"below 0", {{-50, 50}}, "0: 1 of -50 (); 9: 1 of 50 (1); "},
        {"the field that shows", {{10, 20}, {100, 0}}, "0: 1 of 10 (); 9: 1 of 20 (1); "},
        {"missing ones", {{nan, 100, null, 200}}, "0: 1 of 100 (1); 9: 1 of 200 (3); "},
        {"one moment", {{100, 100}}, "9: 2 of 100 (1); "},
        {"all missing", {{null, nan}}, ""},
        {"none", {{}}, ""},
    };
    for (const auto& c : cases) {
        // The chart is given a pointer to this object, which is declared first and so outlives it.
        Values values(c.rows);
        Chart chart;
        chart.setDataProvider(&values);
        chart.prepareData();
        chart.reloadData();
        EXPECT_EQ(chart.bins(), c.bins) << c.what;
    }
    Chart chart;
    chart.setValues({-1, 5, 12, nan, 1e300});
    // With this maximum, 5 is the one value inside the range: -1 lies before it, 12 and 1e300 lie
    // beyond it, and NaN has no place.
    chart.getPanel()->setMaxX(10.0);
    EXPECT_EQ(chart.bins(), "5: 1 of 5 (); ");
    chart.setRect({0, 0, std::numeric_limits<int>::max(), 100});
    // The limit is on the length of the text, not on a number of bins. At the greatest width an
    // int can hold, the layout still has to finish.
    EXPECT_LE(chart.bins().size(), 100u);
}

TEST(TimestampChart, scalesItsLinesByTheLargestCount)
{
    const struct
    {
        // An entered range wins over the other two switches: 5 and 8 are set in each case but
        // count in the last one alone. Otherwise the counts 7 and 3 decide: 7 is rounded up to 10
        // on request, and 3 is the minimum unless 0 is asked for.
        bool useZeroMin, useRoundedMax, useInputted;
        double min, max;
    } cases[] = {{true, true, false, 0, 10},
                 {true, false, false, 0, 7},
                 {false, true, false, 3, 10},
                 {true, true, true, 5, 8}};
    for (const auto& c : cases) {
        CqTimestampChartPanel panel;
        EXPECT_EQ(panel.findMaxY(), 0.0);
        panel.setMinY(5);
        panel.setMaxY(8);
        for (const double count : {7.0, 3.0})
            panel.getData().emplace_back().m_accumulatedFrequency = count;
        panel.setUseZeroMin(c.useZeroMin);
        panel.setUseRoundedMax(c.useRoundedMax);
        panel.setUseInputtedYMinMax(c.useInputted);
        EXPECT_EQ(panel.findMinY(), c.min);
        EXPECT_EQ(panel.findMaxY(), c.max);
    }
}

TEST(TimestampChart, labelsItsCounts)
{
    Chart chart;
    chart.setRect({0, 0, 200, 100});
    chart.setValues({1, 1, 1, 2});
    chart.getPanel()->setMaxX(2.0);
    chart.setShowYLabels(true);
    for (const char* text : {"a", "b", "c"})
        chart.addXLabel(text);
    // The chart makes its count labels during layout, so a second pass must not add them again:
    // two are expected after both.
    for (int i = 0; i < 2; ++i) {
        chart.setRequireToVerifyLayout(true);
        chart.layout();
    }
    CqTimestampChartAxis& y = *chart.getXYAxes()->getYAxis();
    ASSERT_EQ(y.getLabelsSize(), 2u);
    // Three equal values share a pixel, and their count of 3 is rounded up to 10.
    EXPECT_EQ(y.getLabel(0) + " " + y.getLabel(1), "0 10");
    EXPECT_GT(y.getChild(0)->getRect().y, y.getChild(1)->getRect().y);
    CqTimestampChartAxis& x = *chart.getXYAxes()->getXAxis();
    // Added labels get the values 1, 2 and 3. The second is in the middle of them, at 200 / 2 =
    // 100, which is also where the value 1 of a range up to 2 has its bar.
    EXPECT_EQ(x.getValue(2), 3.0);
    const CqRect middle = x.getChild(1)->getRect();
    EXPECT_NEAR(cqMidX(x.translateRectToParent(middle, &chart)), 100, 1) << "beside the bars that it names";
    // Making labels during the layout must not leave the chart asking for yet another one.
    EXPECT_FALSE(chart.getRequireToVerifyLayout());

    chart.getPanel()->setUseInputtedYMinMax(true);
    // Exceeds the largest signed 32-bit integer, 2147483647, and has to be written out in digits,
    // without an exponent.
    chart.getPanel()->setMaxY(4.1e9);
    chart.setRequireToVerifyLayout(true);
    chart.layout();
    EXPECT_EQ(y.getLabel(1), "4100000000");
}

TEST(TimestampChart, writesItsCountsOnGroundWhereBarsStand)
{
    Chart chart;
    chart.setRect({0, 0, 100, 100});
    chart.setColor({255, 0, 0});
    chart.setValues(std::vector<double>(10, 0.0)); // a bar at the left edge, as high as the strip
    chart.getPanel()->setMaxX(100.0);
    chart.setShowYLabels(true);
    chart.layout();
    PixelCanvas canvas;
    chart.paint(canvas.config(), chart.getRect());
    // The label of the largest count sits at the top, over the bar at x 0. Just below the label
    // the bar has its full red; under the label's middle, the ground lightens it.
    CqObject& most = *chart.getXYAxes()->getYAxis()->getChild(1);
    const CqRect place = most.translateRectToParent(most.getBoundingRect(), &chart);
    EXPECT_EQ(canvas.at(0, cqMaxY(place)), "ff0000");
    EXPECT_EQ(canvas.at(0, cqMidY(place)), "f9c6c6") << "the bar shimmers through";
}

TEST(TimestampChart, hidesOnlyItsOwnCounts)
{
    Chart source, chart;
    // Taken once and used after each read below, so loading a text has to fill this axis and not
    // replace it.
    CqTimestampChartAxis& axis = *chart.getXYAxes()->getYAxis();
    const auto labels = [&] {
        chart.setRequireToVerifyLayout(true);
        chart.layout();
        std::string text;
        for (std::size_t i = 0; i < axis.getLabelsSize(); ++i)
            text += axis.getLabel(i) + " at " + cqDoubleToString(axis.getValue(i), 0) + "; ";
        EXPECT_EQ(axis.getChildrenCount(), axis.getLabelsSize());
        return text;
    };
    const auto read = [&](const std::string& text) {
        CqJsonObjectFactory factory;
        EXPECT_TRUE(chart.loadJsonString(text, &factory));
    };
    chart.addYLabel("few");
    EXPECT_EQ(labels(), "few at 1; ");
    // While the chart shows its own counts, they stand in place of the added labels. Without data
    // both ends are 0, hence two labels that read "0".
    chart.setShowYLabels(true);
    EXPECT_EQ(labels(), "0 at 0; 0 at 1; ");
    // Added while the counts show, this label has to wait with "few" until they are switched off,
    // and then follows it at 2.
    chart.addYLabel("many");
    chart.updateValue("m_showYLabels", false);
    EXPECT_EQ(labels(), "few at 1; many at 2; ");

    source.setShowYLabels(true);
    source.layout();
    // This text holds counts that another chart made. The reader has to take them for counts and
    // not for added labels, so that switching them off leaves nothing.
    read(source.obtainJsonString());
    chart.setShowYLabels(false);
    EXPECT_EQ(labels(), "");

    chart.setShowYLabels(true);
    labels();
    read(Chart().obtainJsonString());
    EXPECT_EQ(labels(), "");
    source.setShowYLabels(false); // until its next layout, they still show
    read(source.obtainJsonString());
    EXPECT_EQ(labels(), "");

    Chart other;
    other.addYLabel("some");
    chart.setShowYLabels(true);
    labels();
    read(other.obtainJsonString());
    EXPECT_EQ(labels(), "some at 1; ");
}

TEST(TimestampChart, namesItsRangeBelowTheStrip)
{
    const struct
    {
        CqSize size;
        const char* text;
        // The part of the height that the strip gets, as in 200 * 0.7 = 140. With 0 it is not
        // compared, but the strip still has to keep at least half.
        double stripShare;
    } cases[] = {{{300, 200}, "a", 0.7},       {{900, 600}, "a long name", 0.7},
                 {{150, 100}, "long name", 0}, {{150, 100}, "a name that has no room at all", 0.5},
                 {{150, 60}, "a", 0},          {{150, 30}, "a", 0.7}};
    for (const auto& c : cases) {
        Chart chart;
        chart.setRect({0, 0, c.size.width, c.size.height});
        for (int i = 0; i < 5; ++i)
            chart.addXLabel(c.text);
        chart.layout();
        const CqRect strip = chart.getPanel()->getRect();
        if (c.stripShare > 0) {
            EXPECT_EQ(strip.height, c.size.height * c.stripShare) << c.text;
        }
        EXPECT_GE(strip.height * 2, c.size.height);
        for (CqObject* label : chart.getXYAxes()->getXAxis()->getChildren()) {
            const CqRect place = label->translateRectToParent(label->getBoundingRect(), &chart);
            EXPECT_TRUE(!label->getVisible()
                        || (place.y >= strip.height && cqContainsRect(chart.getRect(), place)))
                << c.text << " " << show(place);
        }
    }
}

TEST(TimestampChart, showsOnlyTheLargestCountBesideALowStrip)
{
    Chart chart;
    chart.setValues({1, 1, 1, 2});
    chart.getPanel()->setMaxX(2.0);
    chart.setShowYLabels(true);
    // The low strip comes between two higher ones, so the hidden label also has to return once
    // there is room.
    for (const auto& [height, isShown] : {std::pair(100, true), {20, false}, {60, true}}) {
        chart.setRect({0, 0, 200, height});
        chart.layout();
        CqTimestampChartAxis& axis = *chart.getXYAxes()->getYAxis();
        EXPECT_EQ(axis.getChild(0)->getVisible(), isShown) << height;
        EXPECT_TRUE(axis.getChild(1)->getVisible()) << height;
    }
}

// Near the ends, labels move back to stay within the strip.
TEST(TimestampChart, drawsNoLabelOverAnother)
{
    Chart chart;
    for (const char* text : {"a long name", "little", "some", "more", "very much"})
        chart.addXLabel(text);
    for (int width = 60; width < 500; ++width) {
        chart.setRect({0, 0, width, 200});
        chart.layout();
        CqLabel* former = nullptr;
        for (CqObject* child : chart.getXYAxes()->getXAxis()->getChildren()) {
            auto* const label = dynamic_cast<CqLabel*>(child);
            if (!label->getVisible())
                continue;
            // Level labels must not overlap, so one may start where the former ends. Turned labels
            // may overlap in x, so their starts are compared instead and have to be a line apart.
            const bool isLevel = label->getTextProperty().font.degree == 0.0;
            const int lineDistance = 18; // of turned labels, along the axis
            if (former) {
                EXPECT_GE(label->getRect().x,
                          isLevel ? cqMaxX(former->getRect()) : former->getRect().x + lineDistance)
                    << label->getText() << " at a width of " << width;
            }
            former = label;
        }
        EXPECT_EQ(former, chart.getXYAxes()->getXAxis()->getChild(4)) << "names the end of the range";
    }
}

TEST(TimestampChart, showsWithoutAColour)
{
    Chart chart;
    chart.layout();
    // White is what getColor() returns while no colour is set. The panel then takes the first
    // colour of the default series, and the chart's own stays as it was.
    EXPECT_EQ(chart.getPanel()->getColor(), chart.getDefaultColorSeries().front());
    EXPECT_EQ(chart.getColor(), CqColor(255, 255, 255, 1.0));
    chart.setColor({1, 2, 3});
    chart.setRequireToVerifyLayout(true);
    chart.layout();
    EXPECT_EQ(chart.getPanel()->getColor(), CqColor(1, 2, 3));
}

TEST(TimestampChart, comesBackFromItsText)
{
    Chart source;
    source.setShowYLabels(true);
    source.setValues({5});
    source.getPanel()->setMaxX(10.0);
    source.addXLabel("a");
    source.layout();

    Chart chart;
    const CqTimestampChartPanel* const panel = chart.getPanel();
    CqJsonObjectFactory factory;
    EXPECT_TRUE(chart.loadJsonString(source.obtainJsonString(), &factory));
    EXPECT_EQ(chart.getPanel(), panel);
    EXPECT_EQ(panel->getMaxX(), 10.0);
    // Read before this chart has had any layout, so the count has to come from the text.
    EXPECT_EQ(chart.getPanel()->getData().at(5).m_accumulatedFrequency, 1.0);
    EXPECT_TRUE(chart.getShowYLabels());
    EXPECT_EQ(chart.getXYAxes()->getXAxis()->getLabel(0), "a");
    chart.layout();
    EXPECT_EQ(chart.getXYAxes()->getXAxis()->getChildrenCount(), 1u);
}

// As an undo does after new data.
TEST(TimestampChart, keepsTheRangeOfItsDataWhenItReadsAFormerText)
{
    Chart chart;
    const auto load = [&chart](Values& values) {
        chart.setDataProvider(&values);
        chart.prepareData();
        chart.reloadData();
        return chart.bins();
    };
    using Rows = std::vector<std::vector<double>>;
    Values former(Rows{{1000}}), present(Rows{{50, 100}});
    load(former);
    // Holds the range of the former data, around 1000. If loading it replaced the present range of
    // 50 to 100, the present values would no longer fall into the same bins.
    const std::string text = chart.obtainJsonString();
    const std::string bins = load(present);
    CqJsonObjectFactory factory;
    chart.loadJsonString(text, &factory);
    EXPECT_EQ(chart.bins(), bins);

    chart.getPanel()->setMaxX(200.0); // the host's own
    chart.loadJsonString(chart.obtainJsonString(), &factory);
    EXPECT_EQ(chart.getPanel()->getMaxX(), 200.0);
}

TEST(TimestampChartAxis, placesLabelsAtTheirValues)
{
    const struct
    {
        CqPosition position;
        double spacing, scale;
        // 3 * 20 = 60 pixels from the start; an axis at the left counts from the bottom, 300 - 60
        // = 240. A spacing of -1 spreads 0 to 3 over the whole 300 pixels. The scale moves the
        // label alone, to 3 * 2 * 20 = 120, while the coordinate stays at 60.
        int coordinate; ///< of the value 3
        int middle;     ///< of its label
    } cases[] = {{CqPosition::Bottom, 20, 1, 60, 60},
                 {CqPosition::Bottom, 20, 2, 60, 120},
                 {CqPosition::Top, 20, 1, 60, 60},
                 {CqPosition::Left, 20, 1, 240, 240},
                 {CqPosition::Bottom, -1, 1, 300, 300}};
    for (const auto& c : cases) {
        CqTimestampChartAxis axis;
        axis.setRect({0, 0, 300, 300});
        axis.setPosition(c.position);
        axis.setMinValue(0.0);
        axis.setValueSpacing(c.spacing);
        axis.setValueScale(c.scale);
        axis.setCustomLabelLength(0); // the plot is the whole node
        axis.addLabel("III");
        axis.addValue(3.0);
        axis.addValue(4.0); // has no label
        axis.setMaxValue(3.0);
        axis.layout();
        EXPECT_EQ(axis.obtainValueCoordinate(3.0), c.coordinate);
        const CqRect label = axis.getChild(0)->getRect();
        const bool isVertical = c.position == CqPosition::Left;
        EXPECT_NEAR(isVertical ? label.y + label.height / 2 : label.x + label.width / 2, c.middle, 1);
    }
}

TEST(TimestampChartAxis, turnsLabelsThatHaveNoRoom)
{
    CqTimestampChartAxis axis;
    axis.setPosition(CqPosition::Bottom);
    for (const char* text : {"a long label", "another one", "and a third"}) {
        axis.addLabel(text);
        axis.addValue(static_cast<double>(axis.getLabelsSize()));
    }
    // Called with a wide, a narrow and again a wide axis, so that both the turn and the greater
    // label length have to be undone.
    const auto layOut = [&axis](int width) {
        axis.setRect({0, 0, width, 200});
        axis.layout();
        return dynamic_cast<CqLabel&>(*axis.getChild(0)).getTextProperty().font.degree;
    };
    EXPECT_EQ(layOut(400), 0.0);
    const int level = axis.getLabelLength();
    EXPECT_EQ(layOut(60), 45.0);
    EXPECT_GT(axis.getLabelLength(), level);
    EXPECT_EQ(layOut(400), 0.0);
    EXPECT_EQ(axis.getLabelLength(), level);
}

class TimestampChartWindow : public LiveDiagramTest
{
};

TEST_F(TimestampChartWindow, tellsWhatAPixelHolds)
{
    Chart& chart = add(new Chart, {0, 100, 200, 100});
    chart.setValues({5});
    chart.getPanel()->setMaxX(10.0);
    settle();
    // The value 5 of a range up to 10 lies at x 100 of 200. The pixel beside it is empty, so one
    // step to the right has to take the hint away.
    const auto isShownAt = [](int x) {
        CqDesktop::movePointer(x, 130);
        CqDesktop::run();
        CqDesktop::movePointer(x, 131);
        CqDesktop::run();
        return cqGlobalHint.getLastShowingControl() != nullptr;
    };
    EXPECT_TRUE(isShownAt(100));
    EXPECT_FALSE(isShownAt(101));
    EXPECT_TRUE(isShownAt(100));
    CqDesktop::movePointer(300, 130);
    CqDesktop::run();
    EXPECT_FALSE(cqGlobalHint.getLastShowingControl());
}

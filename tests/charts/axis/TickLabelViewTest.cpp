/*
 * Tests for the tick labels of a chart axis: which labels are shown, how they are turned, how much
 * room the view asks for and how it behaves when scrolled. Most cases build a fixture axis from a
 * rect, a tick count and a function that gives the text for a value, change its view or axis, then
 * read back the shown texts or the labels' rects. Widths and heights are in pixels, and the
 * expected strings follow from the rect's length divided by the tick count. A layout has to come
 * before label children are read, so tests go through the fixture's layout or output first.
 */
#include "chart/CqChart.h"
#include "charts/axis/LabelledAxis.h"
#include "foundation/CqGeometry.h"
#include "render/CqLayoutHelper.h"

#include <gtest/gtest.h>

namespace
{

using Mode = CqAxisTickLabelIntervalMode;
using Rotation = CqAxisTickLabelRotationType;

// The 400 pixels of width are what the labels share: 10 ticks get 40 each, 100 ticks get 4.
constexpr CqRect below{50, 200, 400, 60};
// Here the labels share the 200 pixels of height, so 20 ticks stand 10 apart.
constexpr CqRect beside{0, 10, 60, 200};

std::string number(double value)
{
    // The cast drops the decimals that std::to_string would print for a double, so 3.0 becomes
    // "3".
    return std::to_string(static_cast<int>(value));
}
std::string longText(double value)
{
    return "Category " + number(value);
}
// Ignores its value so that labels of one axis have equal widths and can be compared with each
// other.
std::string wideText(double)
{
    return "WWWW";
}

/// Nothing but a frame around its children.
struct Frame : CqChart
{
    // Left empty so that the chart's own layout does not move the children from the rects a test
    // gave them.
    void _customLayout(CqRect) override {}
};

CqChartLabel& firstLabel(LabelledAxis& axis)
{
    // Laying out first brings the children up to date. The cast is unchecked, so the axis needs at
    // least one child, and that child must be a label.
    axis.layout();
    return static_cast<CqChartLabel&>(*axis.view.getChild(0));
}

} // namespace

TEST(CqAxisTickLabelView, showsTheLabelsThatItsModeWants)
{
    const struct
    {
        const char* what;
        const char* shown;
        std::function<void(LabelledAxis&)> change;
    } cases[] = {
        {"room for all", "1 2 3 4 5 6 7 8 9 10", {}},
        {"every third", "1 4 7 10",
         [](LabelledAxis& a) {
             a.view.setTickLabelIntervalMode(Mode::Custom);
             a.view.setTickLabelInterval(3.0);
         }},
        {"every fourth from the end", "2 6 10",
         [](LabelledAxis& a) {
             // Counted from the last of ten ticks, an interval of 4 gives 10, 6 and 2; counted
             // from the first it would give 1, 5 and 9.
             a.view.setTickLabelIntervalMode(Mode::Custom);
             a.view.setTickLabelInterval(4.0);
             a.axis.setApplyExtralengthToTheEnd(false);
         }},
        {"an interval below one", "1",
         [](LabelledAxis& a) {
             a.view.setTickLabelIntervalMode(Mode::Custom);
             a.view.setTickLabelInterval(0.5);
         }},
        {"hidden", "", [](LabelledAxis& a) { a.view.setShowTickLabels(false); }},
        {"scrolled", "5 6 7 8",
         [](LabelledAxis& a) {
             // With 100 pixels between ticks and an offset of 450, the 400 pixels of the view span
             // 4.5 to 8.5, which holds 5 to 8.
             a.axis.setValueSpacing(100.0);
             a.axis.setOffset(450);
         }},
    };
    for (const auto& c : cases) {
        LabelledAxis axis(below, 10, number);
        // Shown once before the change, so that the change has to reach labels that are already
        // laid out.
        axis.shown();
        // The first case has no change, and calling an empty std::function throws.
        if (c.change)
            c.change(axis);
        EXPECT_EQ(axis.shown(), c.shown) << c.what;
    }
}

TEST(CqAxisTickLabelView, thinsOutWhatWouldTouch)
{
    // Numbers of up to three digits are 22 pixels wide, and want 4 between them.
    LabelledAxis level(below, 100, number);
    // 100 ticks stand 4 pixels apart and a label needs 22 + 4 = 26, so 6 steps (24) are too few
    // and 7 (28) are enough.
    level.view.setTickLabelRotationType(Rotation::Horizontal);
    EXPECT_EQ(level.shown(), "1 8 15 22 29 36 43 50 57 64 71 78 85 92 99");

    // Lines are 18 pixels high, and may stand 16 apart, however long they are.
    const struct
    {
        int count;
        bool isOneByOne;
        int direction;
        const char* shown;
    } cases[] = {
        {12, false, 1, "1 2 3 4 5 6 7 8 9 10 11 12"}, {20, false, 1, "1 3 5 7 9 11 13 15 17 19"},
        {12, true, 1, "1 2 3 4 5 6 7 8 9 10 11 12"},  {20, true, 1, "1 3 5 7 9 11 13 15 17 19"},
        {20, false, -1, "1 3 5 7 9 11 13 15 17 19"},  {20, true, -1, "1 3 5 7 9 11 13 15 17 19"},
    };
    for (const auto& c : cases) {
        LabelledAxis upright(beside, c.count, number, 0, c.direction);
        upright.view.setUseFixedTickLabelIntervalForAutoIntervalMode(!c.isOneByOne);
        upright.axis.setApplyExtralengthToTheEnd(c.direction > 0); // as charts have it
        EXPECT_EQ(upright.shown(), c.shown) << c.count << (c.isOneByOne ? " one by one" : "");
    }

    // One by one, from the last label on: only neighbours count.
    LabelledAxis single(below, 20, [](double value) { return value == 20 ? "WWWWWWWW" : number(value); });
    single.view.setUseFixedTickLabelIntervalForAutoIntervalMode(false);
    single.view.setTickLabelRotationType(Rotation::Horizontal);
    single.axis.setApplyExtralengthToTheEnd(false);
    EXPECT_EQ(single.shown(), "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 WWWWWWWW");
}

// Counting from the first tick would give -3, -1, 1 and miss the zero, so the labels shift to
// start at -2. The last case is the exception: around zero no second label would fit, so -1 and 1
// are kept instead.
TEST(CqAxisTickLabelView, keepsTheZeroWhileItThinsOut)
{
    const struct
    {
        int first;
        int count;
        const char* shown;
    } cases[] = {
        {-3, 20, "-2 0 2 4 6 8 10 12 14 16"},
        {0, 20, "0 2 4 6 8 10 12 14 16 18"},
        {-1, 3, "-1 1"}, // it would be the only one
    };
    for (const auto& c : cases) {
        for (const bool isOneByOne : {false, true}) {
            // Three ticks in 24 pixels stand 8 apart, so two steps make just the 16 that lines
            // need.
            const int height = c.count == 3 ? 24 : 200;
            LabelledAxis axis({0, 10, 60, height}, c.count, number, 0, 1);
            axis.first = c.first;
            // The range has to move along with the first value: -3 with 20 ticks ends at 16. The
            // reload below comes after these settings.
            axis.axis.setMinValue(c.first);
            axis.axis.setMaxValue(c.first + c.count - 1);
            axis.view.setUseFixedTickLabelIntervalForAutoIntervalMode(!isOneByOne);
            axis.view.setMeaning(CqChartDataType::Number, true); // names might come closer
            axis.view.reloadData();
            EXPECT_EQ(axis.shown(), c.shown) << (isOneByOne ? "one by one" : "");
        }
    }
}

TEST(CqAxisTickLabelView, turnsLabelsThatTouch)
{
    const struct
    {
        const char* what;
        double degree;
        LabelledAxis::Text text;
        Rotation type;
        bool isUpright;
    } cases[] = {
        {"short", 0.0, number, Rotation::Auto, false},
        {"long", -45.0, longText, Rotation::Auto, false},
        {"long, but to stay level", 0.0, longText, Rotation::Horizontal, false},
        {"vertical", 270.0, number, Rotation::Vertical, false},
        {"beside an upright axis", 0.0, longText, Rotation::Vertical, true},
    };
    for (const auto& c : cases) {
        // An upright axis keeps its labels level even when vertical ones are asked for.
        LabelledAxis axis(c.isUpright ? beside : below, 10, c.text, !c.isUpright, c.isUpright);
        axis.view.setTickLabelRotationType(c.type);
        EXPECT_EQ(firstLabel(axis).getTextProperty().font.degree, c.degree) << c.what;
    }
}

// Also where it is the room for the last one that makes them touch.
TEST(CqAxisTickLabelView, turnsLabelsBeforeItLeavesSomeOut)
{
    const std::string names[] = {"Schools and nurseries", "Roads", "Culture", "Administration and pensions"};
    // Sweeps the widths in small steps, since a fault at the point where labels start to touch
    // could show at a few widths only.
    for (int width = 250; width < 900; width += 5) {
        LabelledAxis axis({50, 200, width, 200}, 4,
                          [&names](double value) { return names[static_cast<int>(value) - 1]; });
        const double degree = firstLabel(axis).getTextProperty().font.degree;
        // A label left out stays among the children but is invisible, so this checks that none was
        // dropped.
        const bool areAllShown = std::ranges::all_of(axis.view.getChildren(), &CqObject::getVisible);
        EXPECT_TRUE(areAllShown) << width << ", turned by " << degree;
    }
}

TEST(CqAxisTickLabelView, thinsOutFurtherWhatTheHostHasChosen)
{
    constexpr int enough = 200, little = 10; // to turn
    // The shown interval is the smallest multiple of the chosen one that gives room. With 60 ticks
    // 6.7 pixels apart, level labels fit at 80 pixels but not at 67, so 2 grows to 12 and 7 to 14,
    // while 20 already suffices. Turned labels need less: 90 ticks go from 2 to 4, which is 17.8
    // pixels.
    const struct
    {
        Mode mode;
        double interval;
        int count;
        int roomAcross;
        double degree;
        int shownInterval;
    } cases[] = {
        {Mode::All, 1.0, 20, enough, -45.0, 1},    {Mode::All, 1.0, 60, enough, -45.0, 3},
        {Mode::Custom, 2.0, 90, enough, -45.0, 4}, {Mode::All, 1.0, 20, little, 0.0, 4},
        {Mode::Custom, 2.0, 60, little, 0.0, 12},  {Mode::Custom, 7.0, 60, little, 0.0, 14},
        {Mode::Custom, 20.0, 60, little, 0.0, 20},
    };
    for (const auto& c : cases) {
        LabelledAxis axis(below, c.count, longText);
        axis.view.setTickLabelIntervalMode(c.mode);
        axis.view.setTickLabelInterval(c.interval);
        axis.view.setRoomAcross(c.roomAcross, false);
        std::string expected;
        for (int tick = 1; tick <= c.count; tick += c.shownInterval)
            expected += (tick > 1 ? " " : "") + longText(tick);
        EXPECT_GT(axis.view.obtainLabelLength(), 1) << c.interval;
        EXPECT_EQ(axis.shown(), expected) << c.interval;
        EXPECT_EQ(firstLabel(axis).getTextProperty().font.degree, c.degree) << c.interval;
    }
}

TEST(CqAxisTickLabelView, asksForTheRoomThatItsLabelsNeed)
{
    LabelledAxis axis(below, 10, number);
    // The padding counts on top of the labels: 4 + 4 = 8 is added to the text height, to the
    // custom length of 80, and is all that remains once the labels are hidden.
    axis.view.setPadding({4, 4, 0, 0});
    const int level = axis.view.obtainLabelLength();
    EXPECT_EQ(level, 8 + firstLabel(axis).getRect().height);

    // Also where the axis stays as it is.
    CqTextProperty larger = axis.view.getLabelTextProperty();
    larger.font.fontSize *= 2;
    axis.view.setLabelTextProperty(larger);
    EXPECT_GT(axis.view.obtainLabelLength(), level + 10);
    axis.view.setCustomLabelLength(80);
    EXPECT_EQ(axis.view.obtainLabelLength(), 88);
    axis.view.setShowTickLabels(false);
    EXPECT_EQ(axis.view.obtainLabelLength(), 8);

    LabelledAxis upright(beside, 10, number, 0, 1);
    EXPECT_EQ(upright.view.obtainLabelLength(), 50);

    // The last label would leave the axis by half of its width, and 10 pixels may.
    LabelledAxis wide(below, 4, wideText);
    wide.shown();
    // Child 3 is the last of the four labels.
    EXPECT_EQ(wide.axis.getExtraLength("AXIS_TICK_LABEL"), wide.view.getChild(3)->getRect().width / 2 - 10);
    wide.view.setShowTickLabels(false);
    wide.shown();
    EXPECT_EQ(wide.axis.getExtraLength("AXIS_TICK_LABEL"), 0.0);
}

// Live lines seemed to lack their last minutes.
TEST(CqAxisTickLabelView, asksForNoRoomForLabelsThatItLeavesOut)
{
    constexpr int spare = 10; // that a label may leave the view by
    for (int count = 10; count < 150; ++count) {
        LabelledAxis axis(below, count, longText);
        axis.view.setTickLabelRotationType(Rotation::Horizontal);
        axis.shown();
        // Ends up as the right edge of the last visible label, in the view's own coordinates.
        int end = 0;
        for (CqObject* const label : axis.view.getChildren())
            if (label->getVisible())
                end = cqMaxX(label->getRect());
        // Where the axis reserves extra length, the last shown label must use it up, ending at 400
        // + 10. Length reserved for a label that was left out would leave a gap here.
        if (axis.axis.getExtraLength("AXIS_TICK_LABEL") > 0.0) {
            ASSERT_NEAR(end, below.width + spare, 2) << count;
        }
    }
}

TEST(CqAxisTickLabelView, makesRoomForTheWidestText)
{
    // Neither the most bytes nor the most capitals.
    for (const char* const widest : {"Accounts", "Nordwest", "東京本社営業部"}) {
        // "IIIIIII" has the most capitals but is narrow, and "Süd-Öl" takes 8 bytes in UTF-8 for
        // its 6 characters, as many as "Nordwest".
        const std::string names[] = {widest, "Süd-Öl", "IIIIIII", "HR"};
        LabelledAxis axis(
            beside, 4, [&names](double value) { return names[static_cast<int>(value) - 1]; }, 0, 1);
        const CqTextProperty& property = axis.view.getLabelTextProperty();
        EXPECT_GE(axis.view.obtainLabelLength(), cqSharedLayoutHelper().getTextSize(widest, property).width)
            << widest;
    }
}

TEST(CqAxisTickLabelView, recoloursTheLabelsThatStandThere)
{
    constexpr CqColor red{255, 0, 0, 1.0};
    LabelledAxis axis(below, 10, number);
    axis.shown();
    axis.view.setLabelColor(red);
    EXPECT_EQ(firstLabel(axis).getTextProperty().color, red);
}

TEST(CqAxisTickLabelView, asksForTextsOnlyOnceWhereNobodySeesThem)
{
    constexpr int count = 5000;
    LabelledAxis axis(below, count, number);
    axis.axis.setMinValueSpacing(60.0);
    axis.view.reloadData();
    axis.view.reloadData();
    axis.shown();
    // Reloading twice must not ask for 5000 texts twice; the margin of 20 covers the few labels in
    // view.
    EXPECT_LT(axis.askedTexts, count + 20);
    axis.axis.setOffset(200000);
    axis.shown();
    EXPECT_LT(axis.askedTexts, count + 40);
    // At least 60 pixels apart, about 7 ticks fit into 400, so children exist for the visible part
    // and not for all 5000 ticks.
    EXPECT_LT(axis.view.getChildrenCount(), 10);
}

TEST(CqAxisTickLabelView, givesOneTickMoreBeyondEachEnd)
{
    LabelledAxis axis(below, 10, number);
    // The whole range is in view, so there is no further tick to add at either end.
    EXPECT_EQ(axis.view.obtainVisibleTicks().size(), 10);
    axis.axis.setValueSpacing(200.0);
    axis.axis.setOffset(700); // shows 3.5 to 5.5
    EXPECT_EQ(axis.view.obtainVisibleTicks(), (std::vector<double>{3, 4, 5, 6}));
    axis.axis.setValueSpacing(1000.0);
    axis.axis.setOffset(4100); // 4.1 to 4.5: bars of both may reach into that
    EXPECT_EQ(axis.view.obtainVisibleTicks(), (std::vector<double>{4, 5}));
}

TEST(CqAxisTickLabelView, keepsScrolledNamesInsideTheView)
{
    for (const double spacing : {20.0, 30.0}) {
        LabelledAxis axis(beside, 50, longText, 0, -1);
        axis.axis.setValueSpacing(spacing);
        // Goes pixel by pixel through one full spacing of 30, so that labels cross both edges at
        // each possible position.
        for (int offset = 400; offset < 430; ++offset) {
            axis.axis.setOffset(offset);
            axis.shown();
            int end = 0;
            for (CqObject* const label : axis.view.getChildren()) {
                if (!label->getVisible())
                    continue;
                EXPECT_GE(label->getRect().y, end - 4) << offset; // lines have some room of their own
                end = cqMaxY(label->getRect());
            }
            EXPECT_LE(end, beside.height + 4) << offset;
        }
    }
}

TEST(CqAxisTickLabelView, keepsLabelsInsideTheChart)
{
    Frame chart;
    // The chart ends 3 pixels right of the axis, less than the 10 a label may otherwise stick out
    // by, so the last label has to move inwards.
    chart.setRect({0, 0, cqMaxX(below) + 3, 300});
    auto& axis = *new LabelledAxis(below, 4, wideText);
    chart.addChild(&axis);
    // The chart's edges can only count once the axis is its child, so the reload follows addChild.
    axis.view.reloadData();
    axis.shown();
    const CqRect last = axis.view.getChild(3)->getRect();
    EXPECT_EQ(cqMaxX(last), below.width + 3);
    EXPECT_EQ(last.width, axis.view.getChild(2)->getRect().width); // moved, not cut

    for (const int count : {4, 1}) {
        auto& beginning = *new LabelledAxis({3, 200, 400, 60}, count, wideText);
        beginning.first = 0;
        chart.addChild(&beginning);
        beginning.view.reloadData();
        beginning.shown();
        const CqRect first = beginning.view.getChild(0)->getRect();
        // The axis starts at 3, so -3 in its coordinates is the chart's left edge. With a count of
        // 1 the same label is both first and last.
        EXPECT_EQ(first.x, -3) << count;
        EXPECT_EQ(first.width, last.width) << count;
    }
}

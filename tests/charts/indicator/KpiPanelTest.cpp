/*
 * Paints KPI panels onto a small canvas and reads the result back pixel by pixel, since bar, marks
 * and the ground of the texts show up there as colours. A panel is filled through its setters,
 * gets its rect and is then laid out; the places of its bar and labels are read through a property
 * accessor after layout(). The checks cover how value, target and zero fall on the scale, where
 * texts may stand, which font size and colour they take, and that a reused panel looks like a new
 * one.
 */
#include "charts/indicator/CqKpiPanel.h"

#include "IndicatorTestTools.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "charts/indicator/CqKpiChart.h"
#include "foundation/CqReadableColor.h"
#include "properties/CqPropertyAccessor.h"
#include "render/CqDigits.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

#include <set>

namespace
{

// Stands for a value or target that is not there, which differs from 0: a target of 0 still gets
// its mark, this one gets none.
constexpr double none = cqMissingNumber;
// Pure colours that differ from each other, so that the colour of a pixel tells which part painted
// it.
constexpr CqColor reached{0, 0, 255}, missed{255, 0, 0}, targetMark{0, 255, 0}, zeroMark{0, 0, 0};

/// From the first pixel of a colour to behind the last one: "20-80 ".
std::string extentOf(PixelCanvas& canvas, int y, const char* color)
{
    // Both stay -1 until a pixel matches, which gives an empty text. Gaps go unnoticed: a bar from
    // 0 to 180 with a mark painted across it still reads "0-180 ". The canvas has to be 200 pixels
    // wide.
    int first = -1, end = -1;
    for (int x = 0; x < 200; ++x)
        if (canvas.at(x, y) == color) {
            first = first < 0 ? x : first;
            end = x + 1;
        }
    return first < 0 ? "" : std::to_string(first) + "-" + std::to_string(end) + " ";
}

} // namespace

TEST(KpiPanel, drawsTheValueBesideItsTarget)
{
    const CqPosition alone = CqPosition::Top, inList = CqPosition::Left;
    // Of a bar of 200 pixels, whose scale runs from the second number to the third. Marks are
    // two pixels wide.
    const struct
    {
        CqPosition position;
        // In the first case the 200 pixels cover 125, so 50 ends at 50 / 125 * 200 = 80 and the
        // target of 100 is centred on 160. In a list, 20 pixels stay free at an end that lies away
        // from zero: from 0 to 200 the value 100 ends at 90, and from -100 to 100 zero is at 100
        // and 50 ends at 140.
        double minimum, maximum, value, target;
        // A target mark at the very edge is pushed inside the bar, to 0-2 instead of -1 to 1, and
        // covers the value there, hence "reached 2-200". With a negative target, going further
        // below zero counts as reached: -100 reaches -50, but -50 misses -100, and 50 misses -50.
        const char* drawn;
    } cases[] = {
        {alone, 0, 100, 50, 100, "missed 0-80 target 159-161 "},
        {alone, 0, 150, 150, 100, "reached 0-180 target 119-121 "},
        {alone, 0, 300, 300, 100, "reached 0-200 target 66-68 "},
        {alone, 0, 50, 50, 0, "reached 2-200 target 0-2 "},
        {alone, 0, 0, none, 0, "target 0-2 "},
        {alone, 0, 100, none, 100, "target 159-161 "},
        {alone, 0, 50, 50, none, "reached 0-200 "},
        {alone, -50, 0, -50, none, "reached 0-200 "},
        {alone, -100, 0, -50, -100, "missed 120-200 target 39-41 "},
        {alone, -50, 150, 150, -50, "missed 60-180 target 19-21 zero 59-61 "},
        {alone, -50, 150, 100, 0, "target 59-61 "},
        {inList, 0, 200, 100, 50, "reached 0-90 target 44-46 "},
        {inList, -200, 0, -100, -50, "reached 110-200 target 154-156 "},
        {inList, -100, 100, 50, -50, "missed 100-140 target 59-61 zero 99-101 "},
        {inList, 0, 0, 0, 0, "target 0-2 "},
        {inList, -100, 100, none, 50, "target 139-141 zero 99-101 "},
        {inList, -100, 100, 50, none, "reached 100-140 zero 99-101 "},
        {inList, 0, 100, 50, none, "reached 0-90 "},
        {inList, 0, none, 50, 100, "target 0-2 "},       // as only a host can set it
        {inList, 0, 100, none, 1000, "target 179-181 "}, // as only a host can set it
    };
    for (const auto& c : cases) {
        CqTextProperty property;
        property.font.fontSize = 18;
        CqKpiPanel panel;
        panel.setMainLabelText("", property, c.position, 0);
        panel.setSubLabelText("", property);
        panel.setTargetLabelText("", property);
        panel.setValueData(c.value);
        panel.setTargetValueData(c.target);
        panel.setIndicatorMinValue(c.minimum);
        panel.setIndicatorMaxValue(c.maximum);
        panel.setIncreaseColor(reached);
        panel.setDecreaseColor(missed);
        panel.setBulletTargetColor(targetMark);
        panel.setBulletZeroColor(zeroMark);
        // In a list the panel keeps 10 pixels to the left of its bar. Starting that much further
        // left and being that much wider puts the bar at 0 to 200 on the canvas in both positions.
        const int indent = c.position == inList ? 10 : 0;
        panel.setRect({-indent, 0, 200 + indent, 100});
        panel.layout();

        PixelCanvas canvas(200, 100);
        panel.paint(canvas.config(), {0, 0, 210, 100});
        CqRect bar;
        CqPropertyAccessor(&panel).obtainValue("m_indicatorRect", bar);
        // The expected pixel numbers hold for this width alone, so another one ends the test here.
        ASSERT_EQ(bar.width, 200);
        // Adds the name only if the colour was found. A part that should not be drawn thus shows
        // up as an extra word in the comparison.
        const auto named = [](const char* name, const std::string& extent) {
            return extent.empty() ? extent : name + extent;
        };
        // The value is looked for in the middle of the bar, the marks 3 pixels above it, where
        // they stick out and the value does not reach.
        const int inBar = bar.y + bar.height / 2, above = bar.y - 3;
        EXPECT_EQ(named("reached ", extentOf(canvas, inBar, "0000ff"))
                      + named("missed ", extentOf(canvas, inBar, "ff0000"))
                      + named("target ", extentOf(canvas, above, "00ff00"))
                      + named("zero ", extentOf(canvas, above, "000000")),
                  c.drawn)
            << c.value << " of " << c.target << " in " << c.minimum << " to " << c.maximum;
    }
}

// Tries 10 values against 10 targets in both positions, 200 panels in all. Below the digits of a
// visible text the ground must have a single colour; a second one would mean that an end of the
// bar or a mark runs through them.
TEST(KpiPanel, writesItsTextsWhereNothingRunsThroughThem)
{
    const double numbers[] = {-100, -60, -20, 0, 5, 8, 30, 55, 80, 100};
    CqTextProperty property;
    property.font.fontSize = 18;
    for (const CqPosition position : {CqPosition::Top, CqPosition::Left})
        for (const double value : numbers)
            for (const double target : numbers) {
                CqKpiPanel panel;
                panel.setMainLabelText("88888", property, position, 50);
                panel.setSubLabelText("88", property);
                panel.setTargetLabelText("Target", property);
                panel.setValueData(value);
                panel.setTargetValueData(target);
                // The scale has to hold value, target and zero: 30 with a target of -60 gives -60
                // to 30, and 55 with 80 gives 0 to 80.
                panel.setIndicatorMinValue(std::min({value, target, 0.0}));
                panel.setIndicatorMaxValue(std::max({value, target, 0.0}));
                panel.setRect({0, 0, 200, 80});
                panel.layout();

                CqPropertyAccessor properties(&panel);
                std::vector<CqLabel*> texts;
                for (const char* key : {"m_mainLabel", "m_subLabel", "m_targetLabel"})
                    if (CqLabel& text = labelOf(properties, key); text.getVisible())
                        texts.push_back(&text);
                // One of the three texts may be hidden, but not two.
                EXPECT_GE(texts.size(), 2u);
                // Done after layout(), so that the rects used below are the ones found for the
                // real texts.
                for (CqLabel* text : texts)
                    text->setText(""); // only what lies below them is painted
                PixelCanvas canvas(200, 80);
                panel.paint(canvas.config(), {0, 0, 200, 80});
                for (CqLabel* text : texts) {
                    const CqRect digits = cqDigitsOf(text->getRect());
                    std::set<std::string> grounds;
                    for (int y = digits.y; y < cqMaxY(digits); ++y)
                        for (int x = digits.x; x < cqMaxX(digits); ++x)
                            grounds.insert(canvas.at(x, y));
                    // An empty digits area would give 0 colours and fail as well.
                    EXPECT_EQ(grounds.size(), 1u) << value << " of " << target << ", at " << digits.x;
                }
            }
}

// A layout must not depend on the one before it. One panel goes through several sizes and has to
// match, at each of them, a panel that was never laid out before.
TEST(KpiPanel, looksTheSameInItsPlaceWhateverPlaceItHadBefore)
{
    CqTextProperty property;
    property.font.fontSize = 36;
    const auto fill = [&](CqKpiPanel& panel) {
        panel.setMainLabelText("12,345,678", property, CqPosition::Top, 0);
        panel.setSubLabelText("81.2%", property);
        panel.setTargetLabelText("Target", property);
    };
    const auto describe = [](CqKpiPanel& panel, CqSize size) {
        panel.setRect({0, 0, size.width, size.height});
        // Asks for a new check of the layout even where the rect stays the same, as when {120, 90}
        // comes twice.
        panel.setRequireToVerifyLayout(true);
        panel.layout();
        CqPropertyAccessor properties(&panel);
        CqRect bar;
        properties.obtainValue("m_indicatorRect", bar);
        return show(bar) + show(labelOf(properties, "m_mainLabel").getRect())
            + show(labelOf(properties, "m_subLabel").getRect());
    };
    CqKpiPanel live;
    fill(live);
    // Shrinks, repeats a size, shrinks again and returns to the first size: what was made smaller
    // for 60 by 40 has to grow back at 400 by 200.
    for (const CqSize size : {CqSize(400, 200), {120, 90}, {120, 90}, {60, 40}, {400, 200}}) {
        CqKpiPanel fresh;
        fill(fresh);
        EXPECT_EQ(describe(live, size), describe(fresh, size)) << size.width;
    }
}

// Lets the value run from 0 to 100 in steps of 1 and collects the font sizes met on the way. Both
// 13 and 18 have to occur and nothing else, so the text does not change its size gradually while
// the value moves.
TEST(KpiPanel, writesTheTextInItsBarInOneOfTwoSizes)
{
    CqTextProperty property;
    property.font.fontSize = 18;
    std::set<int> sizes;
    for (int value = 0; value <= 100; ++value) {
        CqKpiPanel panel;
        panel.setMainLabelText("", property, CqPosition::Left, 0);
        panel.setSubLabelText("1,234,567", property);
        panel.setTargetLabelText("", property);
        panel.setValueData(value);
        panel.setTargetValueData(100);
        panel.setIndicatorMinValue(0);
        panel.setIndicatorMaxValue(100);
        panel.setRect({0, 0, 190, 80});
        panel.layout();
        CqPropertyAccessor properties(&panel);
        sizes.insert(labelOf(properties, "m_subLabel").getTextProperty().font.fontSize);
    }
    EXPECT_EQ(sizes, (std::set{13, 18}));
}

// The text lies across both ends of the bar, so its colour has to change twice within one line:
// dark on the grey ground, white on the bar, then dark again.
TEST(KpiPanel, changesTheColourOfItsTextAtTheEndsOfTheBar)
{
    CqTextProperty property;
    property.font.fontSize = 36;
    property.color = CqKpiChart::defaultSubFontColor;
    CqKpiPanel panel;
    panel.setMainLabelText("", property, CqPosition::Left, 0);
    panel.setSubLabelText("IIIIIIIIIIIIII", property); // from 10 to 150
    panel.setTargetLabelText("", property);
    panel.setIndicatorMinValue(-100);
    panel.setIndicatorMaxValue(100);
    // Zero is at 100 and 20 pixels stay free at both ends, so 100 units take 80 pixels and -50
    // makes the bar run from 60 to 100.
    panel.setValueData(-50);
    // Without a target no mark gets into the row of pixels that is counted.
    panel.setTargetValueData(none);
    panel.setIncreaseColor({0, 0, 60});
    panel.setBulletBackgroundColor({230, 230, 230});
    panel.setRect({-10, 0, 210, 150});
    panel.layout();

    PixelCanvas canvas(200, 150);
    panel.paint(canvas.config(), {0, 0, 210, 150});
    CqRect bar;
    CqPropertyAccessor(&panel).obtainValue("m_indicatorRect", bar);
    // The text colour is adapted to its ground, so the expected one comes from the same function
    // and not straight from property.color.
    const CqColor grey = cqReadableColor(property.color, {230, 230, 230});
    char dark[8];
    std::snprintf(dark, sizeof dark, "%02x%02x%02x", grey.R, grey.G, grey.B);
    const int y = bar.y + bar.height / 2;
    EXPECT_EQ(extentOf(canvas, y, "00003c").substr(0, 3), "60-") << "the bar";
    int whiteOutside = 0, whiteInside = 0, darkOutside = 0, darkInside = 0;
    for (int x = 0; x < 200; ++x) {
        // Pixels at the smooth edge of a letter have a mixed colour and count neither as white nor
        // as dark. That is why a few full ones are enough below.
        const bool isInside = x >= 60 && x < 100;
        (isInside ? whiteInside : whiteOutside) += canvas.at(x, y) == "ffffff";
        (isInside ? darkInside : darkOutside) += canvas.at(x, y) == dark;
    }
    EXPECT_GT(whiteInside, 3);
    EXPECT_GT(darkOutside, 3);
    // Counts cannot be negative, so a sum of 0 means that both are 0.
    EXPECT_EQ(whiteOutside + darkInside, 0);
}

/*
 * Checks how a stacked bar turns numbers into pixel rects, follows the pointer and survives a trip
 * through JSON, and how bar settings tell of changes. barWith builds a bar whose axis runs from -4
 * to 4 over 80 pixels, so one unit is 10 pixels and zero lies 40 pixels from either end.
 * segmentsOf forces a layout and writes the rects as one text for the expectations. A test that
 * asks the bar for its segments needs such a layout first.
 */
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/showValues.h"
#include "scene/CqEvent.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

namespace
{

/// Of 20 x 80 pixels, or lying.
std::unique_ptr<CqStackedBar> barWith(const std::vector<double>& values, CqPosition position, bool isStacked,
                                      bool is100PercentStacked = false)
{
    auto bar = std::make_unique<CqStackedBar>();
    const bool isVertical = position == CqPosition::Top || position == CqPosition::Bottom;
    const CqSize size = isVertical ? CqSize(20, 80) : CqSize(80, 20);
    bar->setRect({0, 0, size.width, size.height});
    bar->setActualRect({0.0, 0.0, 1.0 * size.width, 1.0 * size.height});
    bar->setPosition(position);
    bar->setMinValue(-4.0);
    bar->setMaxValue(4.0);
    bar->setIsStacked(isStacked);
    bar->setIs100PercentStacked(is100PercentStacked);
    for (const double value : values)
        bar->addValue(value);
    return bar;
}

std::string segmentsOf(CqStackedBar& bar)
{
    // Asks for a fresh layout at each call, so a bar whose settings changed since the last one
    // gives its new rects.
    bar.setRequireToVerifyLayout(true);
    bar.layout();
    std::string text;
    for (CqStackedBarSegment* segment : bar.getSegments())
        text += show(segment->getRect()) + "; ";
    return text;
}

} // namespace

TEST(StackedBar, placesItsSegmentsAlongTheValueAxis)
{
    using enum CqPosition;
    // A rect reads x, y, width, height. With Bottom, 3 takes the 30 pixels above the zero line at
    // 40 and -1 the 10 below it; Top mirrors this. Positive and negative values pile up apart from
    // each other. Unstacked, two segments get half of the width each. With 100 percent, the range
    // doesn't matter and signs are dropped: 1 and -3 take 20 and 60 of 80 pixels.
    const struct
    {
        std::vector<double> values;
        CqPosition position;
        bool isStacked;
        bool is100PercentStacked;
        const char* segments;
    } cases[] = {
        {{3, -1}, Bottom, true, false, "0 10 20 30; 0 40 20 10; "},
        {{3, -1}, Top, true, false, "0 40 20 30; 0 30 20 10; "},
        {{1, 2, -1}, Left, true, false, "40 0 10 20; 50 0 20 20; 30 0 10 20; "},
        {{1, 2, -1}, Right, true, false, "30 0 10 20; 10 0 20 20; 40 0 10 20; "},
        {{3, -1}, Bottom, false, false, "0 10 10 30; 10 40 10 10; "},
        {{1, -3}, Bottom, true, true, "0 60 20 20; 0 0 20 60; "},
        {{100}, Bottom, true, false, "0 0 20 40; "}, // beyond the axis
        {{9.9e37}, Bottom, false, false, "0 0 20 40; "},
        {{-9.9e37}, Top, false, false, "0 0 20 40; "},
        {{1, 9.9e37, 1}, Right, true, false, "30 0 10 20; 0 0 30 20; 0 0 0 0; "},
        {{0, 0}, Bottom, true, true, "0 80 20 0; 0 80 20 0; "},
        {{2e-13}, Bottom, true, true, "0 80 20 0; "}, // nothing but what rounding has left
    };
    for (const auto& c : cases)
        EXPECT_EQ(segmentsOf(*barWith(c.values, c.position, c.isStacked, c.is100PercentStacked)), c.segments);
}

TEST(StackedBar, fillsItsPartAlsoOfTheSmallestRange)
{
    // One pico is a quarter of the range, so 20 of 80 pixels. A fixed threshold for empty ranges
    // would break this.
    constexpr double pico = 1e-12;
    const auto bar = barWith({pico, 2 * pico}, CqPosition::Bottom, true);
    bar->setMinValue(0.0);
    bar->setMaxValue(4 * pico);
    EXPECT_EQ(segmentsOf(*bar), "0 60 20 20; 0 20 20 40; ");
}

TEST(StackedBar, centresSegmentsOfAWidthOfTheirOwn)
{
    const auto bar = barWith({1, 2}, CqPosition::Bottom, false);
    bar->setUseCustomSegmentWidth(true);
    bar->setCustomSegmentWidth(6.0);
    // The segments are centred as a group: twice 6 leaves 8 of 20 pixels, 4 at either end, so they
    // begin at 4 and 10.
    EXPECT_EQ(segmentsOf(*bar), "4 30 6 10; 10 20 6 20; ");
    // Shares exist without stacking, too: 1 of 1 + 2.
    EXPECT_NEAR(bar->getSegments()[0]->getPercentage(), 100.0 / 3.0, 1e-9);
    // Half a pixel still has to give a segment one pixel wide.
    bar->setCustomSegmentWidth(0.5);
    bar->setRequireToVerifyLayout(true);
    EXPECT_EQ(segmentsOf(*bar), "9 30 1 10; 10 20 1 20; ");
}

TEST(StackedBar, knowsTheSegmentUnderThePointer)
{
    const auto bar = barWith({3, -1}, CqPosition::Bottom, true);
    // Called for its layout, the text is dropped. Segment 0 then covers y from 10 to 40, segment 1
    // from 40 to 50.
    segmentsOf(*bar);
    const auto moveTo = [&](int x, int y) {
        CqEvent event;
        event.type = CqEventType::MouseMove;
        event.setMousePoint({x, y});
        bar->mouseMove(event);
        return bar->getHighlightedSegmentIndex();
    };
    CqEvent enter;
    enter.type = CqEventType::MouseMove;
    enter.setMousePoint({5, 45});
    bar->mouseEnter(enter);
    EXPECT_EQ(bar->getHighlightedSegmentIndex(), 1) << "the first move";
    EXPECT_EQ(moveTo(5, 45), 1);
    EXPECT_EQ(moveTo(5, 20), 0);
    EXPECT_EQ(moveTo(5, 70), -1);
}

TEST(StackedBar, takesOverTheSegmentsOfAText)
{
    const auto saved = barWith({3, -1}, CqPosition::Bottom, true),
               live = barWith({5}, CqPosition::Top, false);
    CqJsonObjectFactory factory;
    EXPECT_TRUE(live->loadJsonString(saved->obtainJsonString(), &factory));
    EXPECT_EQ(live->getChildrenCount(), 2u);
    // The rect is set by hand, so that equal texts depend on values, position and stacking alone.
    live->setActualRect(saved->getActualRect());
    EXPECT_EQ(segmentsOf(*live), segmentsOf(*saved));
}

TEST(BarChartProperty, tellsWhatHasChanged)
{
    std::string log;
    CqBarChartProperty property, other;
    property.setUpdatedEvent([&](const std::string& key) { log += key + ' '; });
    property.setBarWidth(20);
    // An alpha that is off by 1e-9 counts as the same colour and tells nothing.
    property.setBarColor({26, 171, 64, 1.0 + 1e-9});
    EXPECT_EQ(log, "");
    property.setBarColor({26, 171, 64, 0.5});
    EXPECT_EQ(std::exchange(log, {}), "m_barColor ");
    property.customResetProperties(CqChartResetType{}, &other);
    // A reset tells of these keys whether or not the value differs: the width is told here, though
    // setting it to 20 was silent. Keys told before them are left open.
    EXPECT_TRUE(log.ends_with("m_barWidth m_barWidthForContinuous m_barSpacing m_barSpacingForContinuous "
                              "m_barAlignToRight m_barColor m_barColorForNegativeValue m_barBackgroundColor "
                              "m_barColorSeries m_labelTextProperty "))
        << log;
}

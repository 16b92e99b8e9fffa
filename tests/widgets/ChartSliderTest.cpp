/*
 * Drives the chart slider with made-up mouse events and layouts, then checks the thumbs' values,
 * positions, stacking and pixels. The Slider helper fixes a size at which a value's position is
 * its share of the range times 84, rounded, so a range of 84 makes one value one pixel. There are
 * three thumbs whatever the slider type, and since dragging changes their stacking, they are
 * looked up by type each time. Other tests cover callbacks that delete the slider and a selection
 * that returns from saved text.
 */
#include "foundation/showValues.h"
#include "render/PixelCanvas.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqChartSlider.h"

#include <gtest/gtest.h>

#include <cmath>

namespace
{

using enum CqChartSliderThumbType;

/// 100 x 16: a thumb travels 84 pixels.
class Slider : public CqChartSlider
{
public:
    explicit Slider(CqChartSliderType type = CqChartSliderType::Val, double max = 8.0)
    {
        setRect({0, 0, 100, 16});
        setRange(0.0, max, true);
        setType(type);
        layout();
    }

    int x(CqChartSliderThumbType type) { return getThumbRect(type).x; }
    CqChartSliderThumb& thumb(CqChartSliderThumbType type)
    {
        // A thumb's child index is its current place in the stack, so it is asked for anew on each
        // call. The cast throws if the child is something else.
        return dynamic_cast<CqChartSliderThumb&>(*getChild(getThumbZOrder(type)));
    }
    double value(CqChartSliderThumbType type) { return thumb(type).getVal(); }

    void press(int pressedX) { mouseDown(eventAt(pressedX)); }
    void release(int releasedX) { mouseUp(eventAt(releasedX)); }
    void drag(int from, int to) { drag(from, std::vector{to}); }
    void drag(int from, const std::vector<int>& places)
    {
        // The release happens at the last place, so the list of places must not be empty.
        press(from);
        for (const int x : places) {
            CqEvent event = eventAt(x);
            event.type = CqEventType::MouseDragging;
            mouseDragging(event);
        }
        release(places.back());
    }

private:
    static CqEvent eventAt(int x)
    {
        CqEvent event;
        event.keys = static_cast<int>(CqEventKey::LeftButton);
        // A y of 8 is half the height, so the events hit the slider.
        event.setMousePoint({x, 8});
        return event;
    }
};

} // namespace

TEST(ChartSlider, putsValuesAndPositionsInRelation)
{
    Slider slider;
    // With a range of 8, the value 1 lies at 10.5 and is rounded up to 11.
    const struct
    {
        double value;
        int x;
    } places[] = {{4.0, 42}, {1.0, 11}, {8.0, 84}, {0.0, 0}};
    for (const auto& place : places) {
        slider.move(ValThumb, place.value, false);
        EXPECT_EQ(slider.x(ValThumb), place.x) << place.value;
    }
    // A press beside the thumb brings its left edge there: 21 of 84 pixels is a quarter of 8.
    slider.press(21);
    EXPECT_EQ(slider.value(ValThumb), 2.0);
    slider.release(21);
    slider.press(95); // beyond the last position
    EXPECT_EQ(slider.value(ValThumb), 8.0);
    slider.release(95);

    slider.registerAdjustValueHandler([](double value) { return std::round(value); });
    // 30 pixels mean about 2.86, which the handler rounds to 3; the thumb then goes to 31.5,
    // rounded to 32, and not to the pressed place.
    slider.press(30);
    EXPECT_EQ(slider.value(ValThumb), 3.0);
    EXPECT_EQ(slider.x(ValThumb), 32);
    slider.registerAdjustValueHandler([](double) { return std::nan(""); });
    slider.press(70);
    // When the handler returns NaN, the value falls back to the lower end.
    EXPECT_EQ(slider.value(ValThumb), 0.0);

    // A range without extent must not divide by zero: the value thumb goes to the left end and the
    // greatest one to the right.
    slider.setRange(5.0, 5.0, true);
    slider.layout();
    EXPECT_EQ(slider.x(ValThumb), 0);
    EXPECT_EQ(slider.x(MaxThumb), 84);
}

TEST(ChartSlider, movesTheNearerThumbOfARange)
{
    const struct
    {
        // The thumbs stand at 10 and 50, and distance is measured from their left edges. At 30
        // both are 20 away and the greater one moves; at 29 the smaller one is nearer, 19 against
        // 21.
        int x;
        CqChartSliderThumbType moved;
    } presses[] = {{30, MaxThumb}, {29, MinThumb}, {3, MinThumb}, {75, MaxThumb}};
    for (const auto& press : presses) {
        Slider slider(CqChartSliderType::Range, 84.0);
        slider.move(MinThumb, 10.0, false);
        slider.move(MaxThumb, 50.0, false);
        slider.press(press.x);
        EXPECT_EQ(slider.x(press.moved), press.x);
        EXPECT_EQ(slider.x(press.moved == MinThumb ? MaxThumb : MinThumb), press.moved == MinThumb ? 50 : 10);
    }
}

TEST(ChartSlider, keepsTheThumbsOfARangeApartAndTellsOfThem)
{
    Slider slider(CqChartSliderType::Range);
    std::string log;
    slider.registerOnValueUpdatedCallback([&](CqChartSliderThumbType type, double value) {
        // Three characters are enough for values of one digit, such as 8.0.
        log += std::to_string(static_cast<int>(type)) + ": " + std::to_string(value).substr(0, 3) + "; ";
    });
    slider.setRequireToVerifyLayout(true);
    slider.layout();
    EXPECT_EQ(log, "0: 0.0; 1: 0.0; 2: 8.0; ");
    log.clear();

    slider.drag(90, 50); // the greatest value: grabbed at 90, 6 pixels from its left edge
    // The place within the thumb is kept while dragging: 50 less 6 is 44.
    EXPECT_EQ(slider.x(MaxThumb), 44);
    EXPECT_EQ(slider.getThumbZOrder(MaxThumb), 2u);
    slider.drag(8, 99);
    // Without the other thumb it would reach 91, but it stops at 44, where that one stands. The
    // dragged thumb ends on top of the three.
    EXPECT_EQ(slider.x(MinThumb), 44);
    EXPECT_EQ(slider.getThumbZOrder(MinThumb), 2u);

    slider.setRange(0.0, 100.0, false); // they still stop at each other
    slider.move(MaxThumb, 50.0, false);
    slider.layout();
    slider.drag(slider.x(MinThumb) + 8, 99);
    // Compares the values and not the pixels, since thumbs could share a pixel and still differ in
    // value.
    EXPECT_EQ(slider.value(MaxThumb), slider.value(MinThumb));
}

// The one in front could go only one way, and at an end, only one of them can go at all.
TEST(ChartSlider, letsTheFirstMoveChooseAmongThumbsThatHaveMet)
{
    const struct
    {
        int met; // grabbed 8 pixels from there
        // Places are 8 more than the left edge they aim at, and values snap to multiples of 20.
        // From 40, the place 48 or 50 snaps back to 40 and chooses nothing, so 28 can still take
        // the smaller thumb to 20. After 28 the choice is made: 68 then only brings that thumb
        // back to 40, where the other stops it.
        std::vector<int> places;
        int min, max;
    } drags[] = {
        {40, {28}, 20, 40},     {40, {68}, 40, 60},     {40, {48, 28}, 20, 40},
        {40, {28, 68}, 40, 40}, {40, {68, 28}, 40, 40}, {84, {93, 28}, 20, 84},
        {0, {7, 28}, 0, 20},    {40, {47, 68}, 40, 60}, {40, {50, 45, 28}, 20, 40},
    };
    // The results must be the same whichever thumb lies in front.
    for (const auto front : {MinThumb, MaxThumb}) {
        for (const auto& drag : drags) {
            Slider slider(CqChartSliderType::Range, 84.0);
            slider.registerOnValueUpdatedCallback([](CqChartSliderThumbType, double) {});
            slider.registerAdjustValueHandler([](double value) { return std::round(value / 20.0) * 20.0; });
            slider.move(MinThumb, drag.met, false);
            slider.move(MaxThumb, drag.met, false);
            slider.thumb(front).bringToFront();
            slider.drag(drag.met + 8, drag.places);
            EXPECT_EQ(slider.x(MinThumb), drag.min) << drag.places.front();
            EXPECT_EQ(slider.x(MaxThumb), drag.max) << drag.places.front();
        }
    }
}

TEST(ChartSlider, refusesRangesWithoutOrderAndMovesWhatLiesOutside)
{
    Slider slider;
    slider.setRange(5.0, 1.0, true);
    // NaN compares false with everything, so testing whether the ends are swapped would not catch
    // it.
    slider.setRange(std::nan(""), 1.0, true);
    slider.setRange(0.0, std::nan(""), true);
    EXPECT_EQ(slider.getMax(), 8.0);

    slider.setRange(0.0, 20.0, true);
    slider.move(ValThumb, 12.0, false);
    slider.move(MinThumb, 3.0, false);
    // The value 12 is now outside and goes to the lower end, not to the nearer one. The 3 still
    // fits and stays, and the greatest goes from 20 to the new end.
    slider.setRange(0.0, 10.0, false);
    EXPECT_EQ(slider.value(ValThumb), 0.0);
    EXPECT_EQ(slider.value(MinThumb), 3.0);
    EXPECT_EQ(slider.value(MaxThumb), 10.0);

    slider.move(MaxThumb, 2.0, false);
    // The swapped order does no harm while a single value is shown; as a range it is replaced by
    // the full one.
    slider.setType(CqChartSliderType::Range); // 3 to 2
    EXPECT_EQ(slider.value(MinThumb), 0.0);
    EXPECT_EQ(slider.value(MaxThumb), 10.0);
}

// A drag has brought the first thumb to the front: the text still tells them apart.
TEST(ChartSlider, comesBackWithTheSelectionOfItsText)
{
    const auto hear = [](CqChartSliderThumbType, double) {};
    Slider saved(CqChartSliderType::Range, 42.0);
    saved.registerOnValueUpdatedCallback(hear);
    saved.drag(90, 70);
    saved.drag(8, 28);
    // Without this order the test would not cover the case it is about, so it stops here.
    ASSERT_EQ(saved.getThumbZOrder(MinThumb), 2u);

    Slider slider;
    slider.registerOnValueUpdatedCallback(hear);
    // Kept to check below that loading fills the existing thumb and does not put a new one in its
    // place.
    CqChartSliderThumb* const minThumb = &slider.thumb(MinThumb);
    CqJsonObjectFactory factory;
    EXPECT_TRUE(slider.loadJsonString(saved.obtainJsonString(), &factory));
    slider.layout();
    for (const auto type : {MinThumb, MaxThumb}) {
        EXPECT_EQ(slider.value(type), saved.value(type));
        EXPECT_EQ(show(slider.getThumbRect(type)), show(saved.getThumbRect(type)));
    }
    EXPECT_EQ(&slider.thumb(MinThumb), minThumb);
    slider.drag(28, 99);
    EXPECT_EQ(slider.value(MinThumb), slider.value(MaxThumb)) << "the thumbs are still wired";
}

TEST(ChartSlider, showsAThumbAlsoWhereATextHasNoTypeThatIsKnown)
{
    std::string text = Slider(CqChartSliderType::Range, 42.0).obtainJsonString();
    const std::string type = R"("m_type":"Range")";
    // If the key were not found, replace would throw, so the test cannot pass with an unchanged
    // text.
    text.replace(text.find(type), type.size(), R"("m_type":"Other")");
    Slider slider(CqChartSliderType::Val, 42.0);
    CqJsonObjectFactory factory;
    EXPECT_FALSE(slider.loadJsonString(text, &factory));
    EXPECT_TRUE(slider.thumb(ValThumb).getVisible());
    EXPECT_FALSE(slider.thumb(MinThumb).getVisible());
}

TEST(ChartSlider, mayBeDeletedByItsCallbacks)
{
    for (const bool byLayout : {false, true}) {
        CqObject root;
        root.setRect({0, 0, 100, 16});
        auto* const slider = new Slider;
        root.addChild(slider);
        // The second parameter is auto so that the same lambda fits both callbacks. Once it
        // returns, neither the slider nor the layout under way may touch the deleted object.
        const auto deleteIt = [slider](CqChartSliderThumbType, auto) { delete slider; };
        if (byLayout)
            slider->registerOnPositionUpdatedCallback(deleteIt);
        else
            slider->registerOnValueUpdatedCallback(deleteIt);
        slider->setRect({0, 0, 100, 20});
        root.layout();
        EXPECT_EQ(root.getChildrenCount(), 0u);
    }
}

TEST(ChartSlider, paintsTheSelectedPartOfItsTrack)
{
    Slider slider(CqChartSliderType::Range, 84.0);
    slider.setColor({211, 211, 211});
    slider.move(MinThumb, 20.0, false);
    slider.move(MaxThumb, 60.0, false);
    slider.layout();
    PixelCanvas image;
    slider.paint(image.config(), {0, 0, 100, 16});
    // The thumbs cover 20 to 35 and 60 to 75. The points lie left of the selection, on the first
    // thumb, between the two and right of the second.
    EXPECT_EQ(image.at(10, 8), "d3d3d3");
    EXPECT_EQ(image.at(28, 8), "ffffff");
    EXPECT_EQ(image.at(50, 8), "00a2e8");
    EXPECT_EQ(image.at(90, 8), "d3d3d3");
}

TEST(ChartSlider, keepsItsThumbsWithinTheTrack)
{
    CqChartSlider slider;
    slider.setType(CqChartSliderType::Max);
    // These ends have no exact binary form, so the position is open to rounding; still, the
    // thumb's right edge must meet the slider's at every width.
    slider.setRange(99.95, 110.5, true);
    for (int width = 50; width < 400; ++width) {
        slider.setRect({0, 0, width, 20});
        slider.layout();
        const CqRect thumb = slider.getThumbRect(CqChartSliderThumbType::MaxThumb);
        EXPECT_EQ(thumb.x + thumb.width, width);
    }
}

/*
 * Checks a KPI chart by the tiles it makes from a small table: their texts, places, font sizes and
 * colours, how they scroll, and what survives saving and loading. Most tests build a provider,
 * hand it to layOut(), which sets the size, reloads the data and lays out, and then read the
 * tiles. Tiles and labels are reached through property keys, so renaming such a key breaks the
 * tests at run time, not when compiling. Tiles depend on the layout and the scroll offset, and are
 * therefore looked up again after each change.
 */
#include "charts/indicator/CqKpiChart.h"

#include "IndicatorTestTools.h"
#include "charts/indicator/CqKpiChartDataProvider.h"
#include "charts/indicator/CqKpiPanel.h"
#include "foundation/CqReadableColor.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqHint.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqVirtualScrollView.h"
#include "widgets/LiveDiagramTest.h"

namespace
{

/// Row i is called "Row i", and all have the same numbers.
class Rows : public CqKpiChartDataProvider
{
public:
    // Each entry of `values` is one measure: the first is the value, the second its target. {80}
    // thus means a chart without targets.
    Rows(std::size_t dimensions, std::size_t rows, std::vector<double> values)
        : m_dimensions(dimensions), m_rows(rows), m_values(std::move(values))
    {
    }
    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return m_dimensions; }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override { return m_rows; }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override
    {
        // For names the path begins with the row, so {3} gives "Row 3".
        return m_name + " " + std::to_string(path.at(0));
    }
    std::size_t obtainValueCount(CqChartDataUser*) override { return m_values.size(); }
    // For numbers the path begins with the measure. The row that follows is ignored, which makes
    // all rows alike.
    double obtainValueData(CqChartDataUser*, CqIndexPath path) override { return m_values.at(path.at(0)); }

    // Open to the tests, which set it before layOut() to try longer names.
    std::string m_name = "Row";

private:
    std::size_t m_dimensions, m_rows;
    std::vector<double> m_values;
};

// Throws if the object under the key is of another type, so the callers needn't check.
CqVirtualScrollView& viewOf(CqKpiChart& chart)
{
    CqJsonObject* view = nullptr;
    chart.obtainObject("m_scrollView", &view);
    return dynamic_cast<CqVirtualScrollView&>(*view);
}

// Empty if the list itself is hidden, even if there are still tiles in it. The pointers are
// borrowed, so ask again after a layout or a scroll step instead of keeping them.
std::vector<CqKpiPanel*> tilesOf(CqKpiChart& chart)
{
    std::vector<CqKpiPanel*> tiles;
    if (viewOf(chart).getVisible())
        for (CqObject* child : viewOf(chart).getContentView()->getChildren())
            if (auto* const tile = dynamic_cast<CqKpiPanel*>(child); tile && tile->getVisible())
                tiles.push_back(tile);
    return tiles;
}

// Without padding the tiles can use the whole size, so expected widths follow from `size` alone.
// The chart is given the address of `rows`, which the tests therefore declare before the chart.
void layOut(CqKpiChart& chart, CqChartDataProvider& rows, CqSize size = {400, 200})
{
    chart.setPadding({});
    chart.setRect({0, 0, size.width, size.height});
    reload(chart, &rows);
    chart.layout();
}

/// Of each tile the main text, that in the bar and that of the target.
std::string texts(CqKpiChart& chart)
{
    // Reads the labels whether they show or not. Where hiding matters, use shownText() instead.
    std::string all;
    for (CqKpiPanel* tile : tilesOf(chart)) {
        CqPropertyAccessor properties(tile);
        for (const char* key : {"m_mainLabel", "m_subLabel", "m_targetLabel"})
            all += labelOf(properties, key).getText() + "|";
    }
    return all;
}

// Coordinates are x, y, width and height, as in "0 75 400 75|" for the second of two tiles of
// height 75.
std::string places(CqKpiChart& chart)
{
    std::string all;
    for (CqKpiPanel* tile : tilesOf(chart))
        all += show(tile->getRect()) + "|";
    return all;
}

} // namespace

TEST(KpiChart, saysHowFarEachValueHasCome)
{
    using enum CqKpiChartMainDisplay;
    // Not a number stands for a missing one and has to appear as "--", in the percentage that
    // depends on it too.
    const double missing = std::numeric_limits<double>::quiet_NaN();
    // Without a dimension the main text is the figure, and the bar has the value or the
    // percentage. With one the name takes the main place and the figure moves into the bar. Three
    // measures count as no target, no rows give dashes, and no measures or two dimensions give no
    // tiles at all. In the case of -2e-13 the share of 5 is about -4e-14, which must not become
    // "-0.0%".
    const struct
    {
        std::size_t dimensions, rows;
        std::vector<double> values;
        CqKpiChartMainDisplay display;
        const char* texts;
    } cases[] = {
        {0, 1, {80, 100}, Actual, "80|80.0%|Target: 100|"},
        {0, 1, {80, 100}, Comparison, "80.0%|80|Target: 100|"},
        {0, 1, {80, 100}, Both, "80 (80.0%)|80.0%|Target: 100|"},
        {1, 1, {80, 100}, Actual, "Row 0|80|Target: 100|"},
        {1, 1, {80, 100}, Comparison, "Row 0|80.0%|Target: 100|"},
        {1, 2, {80, 100}, Both, "Row 0|80 (80.0%)|Target: 100|Row 1|80 (80.0%)|Target: 100|"},
        {0, 1, {-0.0, 5}, Comparison, "0.0%|0|Target: 5|"},
        {0, 1, {-2e-13, 5}, Comparison, "0.0%|0|Target: 5|"}, // a settled account
        {0, 1, {80}, Actual, "80|||"},                        // there are no targets
        {0, 1, {80, 100, 7}, Both, "80|||"},
        {1, 2, {80}, Comparison, "Row 0|80||Row 1|80||"},
        {0, 1, {missing, 100}, Both, "-- (--)|--|Target: 100|"},
        {0, 1, {80, missing}, Actual, "80|--|--|"},
        {0, 0, {80, 100}, Actual, "--|--|--|"},
        {1, 0, {80, 100}, Actual, "--|--|--|"},
        {0, 1, {}, Actual, ""},
        {2, 1, {80}, Actual, ""},
    };
    for (const auto& c : cases) {
        Rows rows(c.dimensions, c.rows, c.values);
        CqKpiChart chart;
        chart.setMainDisplay(c.display);
        layOut(chart, rows);
        EXPECT_EQ(texts(chart), c.texts);
    }
    Rows rows(0, 1, {80, 100});
    CqKpiChart chart;
    layOut(chart, rows);
    // Changed after the data was loaded: a layout alone must be enough to write the texts again.
    chart.getDataFormat()->setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    chart.layout();
    EXPECT_EQ(texts(chart), "80|80,0%|Target: 100|");
}

TEST(KpiChart, leavesMissingNumbersOutOfItsScale)
{
    struct Gaps : Rows
    {
        // The two zeros are never shown. They only make the base class report two measures.
        Gaps() : Rows(1, 3, {0, 0}) {}
        double obtainValueData(CqChartDataUser*, CqIndexPath path) override
        {
            const double missing = std::numeric_limits<double>::quiet_NaN();
            // First index the measure, second the row: row 0 has 80 of 100, row 1 only a target of
            // 120, row 2 only the value -10.
            const double numbers[2][3] = {{80, missing, -10}, {100, 120, missing}};
            return numbers[path.at(0)][path.at(1)];
        }
    } rows;
    CqKpiChart chart;
    layOut(chart, rows, {400, 400});
    EXPECT_EQ(texts(chart), "Row 0|80|Target: 100|Row 1|--|Target: 120|Row 2|-10|--|");
    for (CqKpiPanel* tile : tilesOf(chart)) {
        // Begin at 0, which is neither of the expected ends, so a key that sets nothing makes the
        // test fail.
        double minimum = 0, maximum = 0;
        CqPropertyAccessor properties(tile);
        properties.obtainValue("m_indicatorMinValue", minimum);
        properties.obtainValue("m_indicatorMaxValue", maximum);
        // All tiles share one scale, from the least to the greatest number of any row, values and
        // targets together. A missing number that got into it would spoil the bars of the other
        // rows.
        EXPECT_EQ(minimum, -10);
        EXPECT_EQ(maximum, 120);
    }
}

TEST(KpiChart, makesTilesOnlyForWhatIsInView)
{
    Rows three(1, 3, {80, 100}), ten(1, 10, {80, 100}), many(1, 100'000, {80, 100}), alone(0, 5, {80, 100});
    CqKpiChart chart;
    layOut(chart, three, {400, 400});
    // Three rows need 225 of 400, so nothing scrolls and the tiles have the full width.
    EXPECT_EQ(places(chart), "0 0 400 75|0 75 400 75|0 150 400 75|");
    layOut(chart, ten);
    // Ten rows of 75 are higher than the chart. The tiles then become 20 narrower, and only the
    // three that reach into the height of 200 exist.
    EXPECT_EQ(viewOf(chart).getContentHeight(), 750);
    EXPECT_EQ(places(chart), "0 0 380 75|0 75 380 75|0 150 380 75|");
    // Row 0 ends at 75 and is gone. Row 1 begins at 75 - 100 = -25 and is cut off above.
    viewOf(chart).setContentOffsetY(100);
    EXPECT_EQ(places(chart), "0 -25 380 75|0 50 380 75|0 125 380 75|");
    EXPECT_EQ(texts(chart).substr(0, 5), "Row 1");

    layOut(chart, many);
    // That is the height of the whole list, so the offset is held back to 7,500,000 - 200 =
    // 7,499,800. Divided by 75 this gives 99997 as the first row in view.
    viewOf(chart).setContentOffsetY(7'500'000);
    EXPECT_EQ(texts(chart).substr(0, 9), "Row 99997");
    // A height of 200 can touch four rows of 75 at most, as when one pixel of the first shows. The
    // number of tiles must not grow with the data.
    EXPECT_LE(viewOf(chart).getContentView()->getChildrenCount(), 4u);
    layOut(chart, three);
    EXPECT_EQ(texts(chart).substr(0, 5), "Row 0") << "the offset lies within the shorter list";
    // Without a dimension there is one tile for the whole chart, however many rows the data has.
    layOut(chart, alone);
    EXPECT_EQ(places(chart), "0 0 400 200|");

    chart.setIndicatorThickness(0);
    chart.updateValue("m_targetFontSize", -2);
    layOut(chart, ten);
    EXPECT_EQ(places(chart), "") << "no room for any tile";
    EXPECT_EQ(viewOf(chart).getContentHeight(), 0);
}

// Paper doesn't scroll.
TEST(KpiChart, lowersItsRowsWhereAllShowByThat)
{
    // The height is shared out in whole pixels: 299 / 4 gives 74. This goes down to a least
    // height, 46 with the first settings: 184 / 4 just reaches it, but 183 / 4 gives 45, so the
    // rows return to 75 and scroll. A larger target text raises both limits, here to 56 and 80.
    const struct
    {
        int height, thickness, targetSize;
        int row, bar; ///< heights
        int name, figure;
    } cases[] = {
        {300, 18, 13, 75, 35, 36, 18}, {299, 18, 13, 74, 33, 36, 18}, {184, 18, 13, 46, 19, 23, 16},
        {183, 18, 13, 75, 35, 36, 18}, {184, 30, 13, 46, 19, 23, 16}, {184, 12, 13, 46, 19, 23, 12},
        {160, 9, 13, 44, 17, 36, 9},   {224, 18, 18, 56, 21, 28, 18}, {223, 18, 18, 80, 35, 36, 18},
    };
    // Measures the first tile only, since all rows are alike: heights of row and bar, then font
    // sizes of name and figure.
    const auto describe = [](CqKpiChart& chart) {
        CqPropertyAccessor tile(tilesOf(chart).front());
        CqRect bar;
        tile.obtainValue("m_indicatorRect", bar);
        const auto sizeOf = [&](const char* key) {
            return labelOf(tile, key).getTextProperty().font.fontSize;
        };
        return std::vector{tilesOf(chart).front()->getRect().height, bar.height, sizeOf("m_mainLabel"),
                           sizeOf("m_subLabel")};
    };
    Rows rows(1, 4, {80, 100});
    // Goes through all cases one after the other, while `fresh` sees just one. Both must agree, or
    // sizes lowered for one layout have leaked into the next.
    CqKpiChart live;
    for (const auto& c : cases) {
        CqKpiChart fresh;
        for (CqKpiChart* chart : {&live, &fresh}) {
            chart->setIndicatorThickness(c.thickness);
            chart->updateValue("m_targetFontSize", c.targetSize);
            layOut(*chart, rows, {600, c.height});
            EXPECT_EQ(describe(*chart), (std::vector{c.row, c.bar, c.name, c.figure}))
                << c.height << " " << c.thickness << " " << c.targetSize;
            // The bar may be drawn with a smaller figure, but the setting itself must stay as it
            // was.
            EXPECT_EQ(chart->getIndicatorThickness(), c.thickness);
        }
    }
}

TEST(KpiChart, fitsItsTextsIntoTheTiles)
{
    // Names shrink from 36 down to 13 before anything else happens to them. In a target that is
    // too long the caption is cut and the number stays whole; if even the number has no room, as
    // with 1e20, the text is empty.
    const struct
    {
        int width;
        const char* name;
        double target;
        int least, most; ///< font size of the names
        const char* texts;
    } cases[] = {
        {600, "Row", 100, 36, 36, "Row 0|80|The target of this year: 100|"},
        {300, "Row", 100, 14, 35, "Row 0|80|The target of this year: 100|"},
        {300, "A name that is far too long", 100, 13, 13,
         "A name that is far too long 0|80|The target of this year: 100|"},
        {150, "Row", 123456789, 13, 20, "Row 0|80|The tar... 123,456,789|"},
        {150, "Row", 1e20, 13, 20, "Row 0|80||"},
    };
    for (const auto& c : cases) {
        Rows rows(1, 1, {80, c.target});
        rows.m_name = c.name;
        CqKpiChart chart;
        chart.setTargetCaption("The target of this year: ");
        layOut(chart, rows, {c.width, 200});
        EXPECT_EQ(texts(chart), c.texts);
        CqPropertyAccessor tile(tilesOf(chart).front());
        const int size = labelOf(tile, "m_mainLabel").getTextProperty().font.fontSize;
        // A range, as the exact size depends on how wide the letters are.
        EXPECT_TRUE(size >= c.least && size <= c.most) << c.width << c.name << size;
        const CqRect target = labelOf(tile, "m_targetLabel").getRect();
        EXPECT_TRUE(target.x >= 0 && target.x + target.width <= c.width) << c.texts;
    }
}

TEST(KpiChart, givesLongNamesWhatItsFiguresCanSpare)
{
    using enum CqKpiChartMainDisplay;
    // Long names get between a quarter and a third of the width here, according to what the figure
    // needs: at 150 that is 37 to 50, with 37.5 cut to 37. The decimals of 8,890.25 cost the name
    // 9 pixels at a width of 180. A name that needs less gets just its own width.
    const struct
    {
        const char* name;
        int width;
        std::vector<double> values;
        CqKpiChartMainDisplay display;
        int room; ///< of the names
    } cases[] = {
        {"A name that is far too long", 300, {80, 80}, Actual, 100},
        {"A name that is far too long", 300, {80, 80}, Comparison, 100},
        {"A name that is far too long", 300, {80, 80}, Both, 75},
        {"A name that is far too long", 150, {80, 80}, Actual, 50},
        {"A name that is far too long", 150, {1'234'567, 80}, Actual, 37},
        {"A name that is far too long", 180, {8'890, 15'020}, Actual, 60},
        {"A name that is far too long", 180, {8'890.25, 15'020}, Actual, 51},
        {"A name that is far too long", 150, {8, 8}, Actual, 50},
        {"A name that is far too long", 150, {8, 8}, Comparison, 37}, // 100.0%
        {"Second line", 300, {80, 80}, Actual, 79},                   // that is all of it
    };
    for (const auto& c : cases) {
        Rows rows(1, 2, c.values);
        rows.m_name = c.name;
        CqKpiChart chart;
        chart.setMainDisplay(c.display);
        layOut(chart, rows, {c.width, 200});
        CqPropertyAccessor tile(tilesOf(chart).front());
        EXPECT_EQ(labelOf(tile, "m_mainLabel").getRect().width, c.room) << c.name << c.width;
    }
}

TEST(KpiChart, showsItsFigureWholeOrNotAtAll)
{
    // Each size is too small in one direction or just enough in it. A cut number such as "1,23..."
    // would be misleading, so the label has to vanish instead. The first entry names the type for
    // the others.
    for (const auto& [size, text] : {std::pair(CqSize(80, 200), "1,234,567"),
                                     {{35, 200}, "(hidden)"},
                                     {{400, 90}, "1,234,567"},
                                     {{400, 40}, "(hidden)"}}) {
        Rows rows(0, 1, {1'234'567, 100});
        CqKpiChart chart;
        layOut(chart, rows, size);
        CqPropertyAccessor tile(tilesOf(chart).front());
        EXPECT_EQ(shownText(labelOf(tile, "m_mainLabel")), text) << size.width << " x " << size.height;
    }
}

// What shows in tiles of any height: nothing but the value in the lowest ones.
TEST(KpiChart, tellsTheValueFirst)
{
    using enum CqKpiChartMainDisplay;
    // 1,234,567 of 1,666,666 is 74.1%. As the height falls, the target goes first, then the main
    // text, and in the lowest tile the value takes the main place, even where the percentage was
    // asked for. As the width falls, "Both" loses its percentage and the caption of the target is
    // cut. With a dimension the name remains when the value no longer fits.
    const struct
    {
        std::size_t dimensions;
        CqKpiChartMainDisplay display;
        CqSize size;
        const char* texts;
    } cases[] = {
        {0, Actual, {180, 110}, "1,234,567|74.1%|Target: 1,666,666|"},
        {0, Actual, {180, 60}, "1,234,567|74.1%|Target: 1,666,666|"},
        {0, Actual, {180, 50}, "1,234,567|74.1%|(hidden)|"},
        {0, Comparison, {180, 50}, "74.1%|1,234,567|(hidden)|"},
        {0, Comparison, {180, 35}, "(hidden)|1,234,567|(hidden)|"},
        {0, Comparison, {180, 20}, "1,234,567|(hidden)|(hidden)|"},
        {0, Both, {180, 110}, "1,234,567 (74.1%)|74.1%|Target: 1,666,666|"},
        {0, Both, {100, 110}, "1,234,567|74.1%|Targ... 1,666,666|"},
        {1, Both, {400, 80}, "Row 0|1,234,567 (74.1%)|Target: 1,666,666|"},
        {1, Both, {150, 80}, "Row 0|1,234,567|Target: 1,666,666|"},
        {1, Actual, {100, 80}, "Row 0|1,234,567|T... 1,666,666|"},
        {1, Actual, {60, 80}, "Row 0|(hidden)|(hidden)|"},
    };
    for (const auto& c : cases) {
        Rows rows(c.dimensions, 1, {1'234'567, 1'666'666});
        CqKpiChart chart;
        chart.setMainDisplay(c.display);
        layOut(chart, rows, c.size);
        CqPropertyAccessor tile(tilesOf(chart).front());
        std::string shown;
        // Unlike texts(), this tells hidden labels from those that show.
        for (const char* key : {"m_mainLabel", "m_subLabel", "m_targetLabel"})
            shown += shownText(labelOf(tile, key)) + "|";
        EXPECT_EQ(shown, c.texts) << c.size.width << " x " << c.size.height;
    }
}

TEST(KpiChart, showsTheTextInABarInAColourThatCanBeRead)
{
    // White is the default and counts as not chosen, so it may be exchanged for a readable colour.
    // Blue is somebody's choice and has to be painted as it is.
    const CqColor white = CqKpiChart::defaultSubFontColor, own(0, 0, 255), night(20, 20, 40),
                  day(250, 240, 200);
    // At 80 of 100 the bar lies under the text, so its colour decides; at 2 the bar is too short
    // and the track decides. For -80 it is the bar again.
    const struct
    {
        double value;
        CqColor set, bar, track, ground; ///< the last one is what the text lies on
    } cases[] = {
        {80, white, night, day, night}, {80, white, day, night, day},    {2, white, night, day, day},
        {2, white, day, night, night},  {-80, white, night, day, night}, {2, own, night, night, own},
    };
    for (const auto& c : cases) {
        Rows rows(1, 1, {c.value, 100});
        CqKpiChart chart;
        chart.setSubFontColor(c.set);
        // Red would show up in the comparison below if the bar took its colour from the names.
        chart.setFontColor({255, 0, 0}); // of the names
        // The values lie below their target of 100, so this is the colour that their bars get.
        chart.setDecreaseColor(c.bar);
        chart.setBulletBackgroundColor(c.track);
        layOut(chart, rows);
        CqPropertyAccessor tile(tilesOf(chart).front());
        CqLabel& text = labelOf(tile, "m_subLabel");
        // The readable colour is used for painting only. The property keeps what was set, so it
        // isn't taken for a choice later.
        EXPECT_EQ(text.getTextProperty().color, c.set);
        EXPECT_EQ(text.obtainPaintedColor(), c.set == own ? own : cqReadableColor(white, c.ground))
            << c.value;
    }
}

TEST(KpiChart, comesBackFromAText)
{
    Rows rows(1, 10, {80, 100});
    CqKpiChart saved, live;
    saved.setMainDisplay(CqKpiChartMainDisplay::Comparison);
    saved.setCustomTargetValue(true);
    // Replaces the target of 100 from the data, so 80 becomes 50.0%.
    saved.setTargetValueCache(160);
    layOut(saved, rows);
    layOut(live, rows, {400, 700});
    // Kept across the loading to prove that the chart fills its existing view and doesn't make
    // another one.
    CqVirtualScrollView* const view = &viewOf(live);

    CqJsonObjectFactory factory;
    EXPECT_TRUE(live.loadJsonString(saved.obtainJsonString(), &factory));
    EXPECT_EQ(&viewOf(live), view);
    live.layout();
    EXPECT_EQ(texts(live), texts(saved));
    EXPECT_EQ(texts(live).substr(0, 24), "Row 0|50.0%|Target: 160|");
    // The chart was laid out at a height of 700 before. No surplus tiles may stay behind when it
    // takes over the state of the lower one.
    EXPECT_EQ(view->getContentView()->getChildrenCount(), 3u);

    // 300 / 75 = 4, so row 4 is at the top.
    viewOf(saved).setContentOffsetY(300);
    CqKpiChart later; // in another session, that gets its data after the text
    CqJsonObjectFactory laterFactory;
    later.loadJsonString(saved.obtainJsonString(), &laterFactory);
    // A layout without data in between, which must not reset the loaded offset although there is
    // nothing to scroll yet.
    later.layout();
    layOut(later, rows);
    EXPECT_EQ(texts(later), texts(saved));
    EXPECT_EQ(texts(later).substr(0, 5), "Row 4");

    CqKpiChart looks;
    // Looks take the display along but not the custom target, which belongs to the data.
    looks.customResetProperties(CqChartResetType::Looks, &saved);
    EXPECT_EQ(looks.getMainDisplay(), CqKpiChartMainDisplay::Comparison);
    EXPECT_FALSE(looks.getCustomTargetValue());
}

class KpiChartHint : public LiveDiagramTest
{
};

// The hint is global, so the test asks for it after each step. It has to go when the bar moves
// away beneath the pointer, by scrolling as well as by new data.
TEST_F(KpiChartHint, showsOverABarUntilTheListScrolls)
{
    Rows rows(1, 10, {80, 100});
    auto& chart = add(new CqKpiChart, {0, 0, 400, 200});
    reload(chart, &rows);
    settle();
    // Whether any control shows the hint, not which one.
    const auto isShown = [] { return cqGlobalHint.getLastShowingControl() != nullptr; };
    const auto point = [](int x, int y) {
        CqDesktop::movePointer(x, y);
        CqDesktop::movePointer(x + 1, y);
    };
    // Still within the first tile, which is 75 high, but under its bar.
    point(200, 65);
    EXPECT_FALSE(isShown()) << "below the first bar";
    point(200, 30);
    EXPECT_TRUE(isShown());
    // The pointer stays where it is. Scrolling alone must hide the hint.
    viewOf(chart).setContentOffsetY(20);
    EXPECT_FALSE(isShown());
    // With the offset of 20 this is 40 in the list, and still on the first bar.
    point(200, 20);
    EXPECT_TRUE(isShown());
    reload(chart, &rows);
    EXPECT_FALSE(isShown());
}

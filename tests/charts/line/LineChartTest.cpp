/*
 * Builds line and area charts from small tables, lays them out and reads back points, labels,
 * hints, menus or painted pixels. A page wrapper joins a chart to its provider and diagram, and
 * helpers turn its lines into short strings or into rectangles in the chart's coordinates. A
 * change to the table needs a load and a change of labels a layout before the points are looked up
 * again, since both may replace what was found before. Some pointer tests put the page into a view
 * in a window and go through CqDesktop, others call the chart's handlers directly. Where labels
 * may be left out, a count of those shown keeps an empty chart from passing.
 */
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartLabel.h"
#include "chart/CqChartResetType.h"
#include "charts/axis/AxisChartPage.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/line/CqAreaChart.h"
#include "charts/line/CqLineChart.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLineChartStructure.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "foundation/CqRounding.h"
#include "host/ViewWindow.h"
#include "render/CqDigits.h"
#include "render/PixelCanvas.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqHint.h"
#include "widgets/CqHintDetailsRow.h"
#include "widgets/CqLabel.h"
#include "widgets/CqSymbol.h"
#include "widgets/CqVirtualScrollView.h"

#include <cairo-svg.h>
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <random>
#include <set>
#include <sstream>

namespace
{

using enum CqAxisChartType;

// Using-declarations make parts of the chart public, so tests can reach its structure, titles,
// axes and scroll views without a change to the chart class. It has no state and overrides
// nothing.
template<class Chart>
class Open : public Chart
{
public:
    using Chart::getStructure;
    using Chart::getTitleLayer;
    using Chart::obtainAxesAndAxisTickLabelViews;
    using Chart::obtainScrollViews;
    // An index here is that of the chart's own list, since a view of another class leaves a null
    // pointer instead of being skipped. Tests take 0 for the left axis and 1 for the right one; a
    // stacked area chart has a single view, so the size tells whether there is a second axis.
    std::vector<CqLineChartDataView*> views()
    {
        std::vector<CqLineChartDataView*> views;
        for (CqAxisChartDataView* view : this->getAxisChartDataViews())
            views.push_back(dynamic_cast<CqLineChartDataView*>(view));
        return views;
    }
};

template<class Chart>
class ChartPage : public AxisChartPage<Open<Chart>>
{
public:
    using AxisChartPage<Open<Chart>>::AxisChartPage;

    // Looks the lines up at each call, so a test that loads in between gets the present ones. A
    // view that doesn't exist raises std::out_of_range; the right one is gone while areas are
    // stacked.
    CqLines& lines(std::size_t view = 0) { return *this->chart.views().at(view)->getLines(); }
    /// "a 1 2 - 3 " for a line with a gap.
    std::string text(std::size_t view = 0)
    {
        // The name comes from the last valid point, so a line needs at least one value that isn't
        // missing. An invalid point gives a dash and one that was left out gives nothing: 1,
        // missing, 3 reads "1 - 3 " or "1 3 ".
        std::ostringstream text;
        for (std::size_t i = 0; i < lines(view).getNumberOfLineSegments(); ++i) {
            const CqLineSegment& line = *lines(view).getLineSegmentAtIndex(i);
            text << line.getLastValidPoint()->getDataLabel() << ' ';
            for (const CqLinePoint* point : line.getPoints())
                if (point->getIsValid())
                    text << point->getValue() << ' ';
                else
                    text << "- ";
        }
        return text.str();
    }
};
using LinePage = ChartPage<CqLineChart>;
using AreaPage = ChartPage<CqAreaChart>;

void showLabels(CqXYAxisChart& chart)
{
    // Goes through the chart's JSON. Two entries serve tables of one or two values; tests with
    // three values load a longer list themselves. Callers lay the page out before they read a
    // label.
    chart.loadJsonString(R"({"m_valueShownList":[true,true]})", nullptr);
}

/// Whose labels show, line by line: "101 011 ".
std::string shownLabels(const CqLines& lines)
{
    // A space closes each line, so within the first line the position of a digit is the index of
    // its point. Tests rely on that when they search for the first '0' to find a hidden label.
    std::string text;
    for (std::size_t i = 0; i < lines.getNumberOfLineSegments(); ++i) {
        for (CqLinePoint* point : lines.getLineSegmentAtIndex(i)->getPoints())
            text += point->getLabel()->getVisible() ? '1' : '0';
        text += ' ';
    }
    return text;
}

/// What a reader sees of a point, in the coordinates of the chart.
struct Figure
{
    const CqLinePoint* point;
    CqPoint center;
    CqRect label; ///< empty: doesn't show
};

/// Those of each line.
template<class Chart>
std::vector<std::vector<Figure>> figuresOf(ChartPage<Chart>& page)
{
    // Lines of the left view come first, then those of the right one. With two values the second
    // entry is thus the other line, whether it shares the axis or has its own.
    std::vector<std::vector<Figure>> lines;
    for (std::size_t view = 0; view < page.chart.views().size(); ++view)
        for (std::size_t i = 0; i < page.lines(view).getNumberOfLineSegments(); ++i) {
            lines.emplace_back();
            for (CqLinePoint* point : page.lines(view).getLineSegmentAtIndex(i)->getPoints()) {
                const CqRect place = point->translateRectToParent(point->getBoundingRect(), &page.chart);
                // A label's rectangle counts from its point, so it is moved by the point's place
                // to share coordinates with the centers: a label at (-8, -14) of a point at (100,
                // 60) lands at (92, 46). A hidden one has no size and stays empty through the
                // move.
                const CqRect label =
                    point->getLabel()->getVisible() ? point->getLabel()->getRect() : CqRect();
                lines.back().push_back(
                    {point, {cqMidX(place), cqMidY(place)}, cqOffsetRect(label, place.x, place.y)});
            }
        }
    return lines;
}

/// With a trend and noise.
std::vector<double> makeMonths(std::minstd_rand& random, std::size_t count)
{
    // Callers start the generator without a seed, so each run repeats the same numbers, while the
    // reference lets successive calls go on in the sequence. The level is 300 to 799 and the noise
    // adds at most 318, before the division by 10.
    const double level = 300.0 + random() % 500;
    // The cast comes before the subtraction because the remainder is unsigned and 0 - 10 would
    // wrap round. The factor 12 / count keeps the total drift alike for short and long lines: -10
    // to 29 a step for 12 months, -5 to 14.5 for 24.
    const double growth = (static_cast<double>(random() % 40) - 10.0) * 12.0 / static_cast<double>(count);
    const unsigned noise = 20 + random() % 300;
    std::vector<double> months;
    for (std::size_t i = 0; i < count; ++i)
        months.push_back(
            std::max(level + growth * static_cast<double>(i) + static_cast<double>(random() % noise), 10.0)
            / 10.0);
    return months;
}

// Gives 0 inside the rectangle, otherwise the shortest way to its edge. A point 4 to the right of
// a corner and 3 below it gives hypot(4, 3) = 5.
double distanceTo(CqRect digits, CqPoint point)
{
    return std::hypot(std::max({digits.x - point.x, point.x - cqMaxX(digits), 0}),
                      std::max({digits.y - point.y, point.y - cqMaxY(digits), 0}));
}

/// No marker of its line lies on it, and no point of another one is twice as near.
void expectClearFigure(const Figure& own, const std::vector<Figure>& line,
                       const std::vector<std::vector<Figure>>& lines)
{
    const CqRect digits = cqInsetRect(cqDigitsOf(own.label), 1, 0);
    // Lines are told apart by address, so the second argument has to be an element of the third
    // and not a copy. The own line must keep 3 pixels away, the own point included. Another line
    // must keep half of the digits' distance to their own point: digits 8 pixels from it need 4 to
    // the others.
    for (const std::vector<Figure>& other : lines)
        for (const Figure& figure : other)
            EXPECT_GE(distanceTo(digits, figure.center),
                      &other == &line ? 3.0 : distanceTo(digits, own.center) / 2.0)
                << own.point->getDataValueLabel();
}

} // namespace

TEST(LineChart, hasTheAxesThatItsValuesAskFor)
{
    // Two lines on one axis give two columns, one line on either side gives three, and the legend
    // then tells the sides apart by its symbols. Bars leave both line views hidden. One chart goes
    // through the cases, so each also has to undo the one before.
    const struct
    {
        std::vector<CqAxisChartType> types;
        int columns;
        bool showsLeft, showsRight;
        CqSymbolStyle first, last; ///< in the legend
    } cases[] = {{{Line, Line}, 2, true, false, CqSymbolStyle::Line, CqSymbolStyle::Line},
                 {{SecondaryLine, SecondaryLine}, 2, false, true, CqSymbolStyle::Line, CqSymbolStyle::Line},
                 {{SecondaryLine, Line}, 3, true, true, CqSymbolStyle::LineLeft, CqSymbolStyle::LineRight},
                 {{Bar, Bar}, 2, false, false, CqSymbolStyle::Rectangle, CqSymbolStyle::Rectangle}};
    LinePage page(table({value("a", {1, 2}, Line)}));
    for (const auto& expected : cases) {
        page.provider.m_table =
            table({value("a", {1, 2}, expected.types[0]), value("b", {300, 400}, expected.types[1])});
        page.load();
        EXPECT_EQ(page.chart.getStructure()->obtainGridSize().width, expected.columns);
        EXPECT_EQ(page.chart.views()[0]->getVisible(), expected.showsLeft);
        EXPECT_EQ(page.chart.views()[1]->getVisible(), expected.showsRight);
        EXPECT_EQ(page.chart.obtainLegendSymbolStyle(0), expected.first);
        EXPECT_EQ(page.chart.obtainLegendSymbolStyle(1), expected.last);
    }
}

// Compares the widths of the upright axes' labels in a chart of 300 and of 900 pixels. If the
// narrow chart squeezed its axis, a number as long as 2,000,000,000 would get less room there.
TEST(LineChart, leavesRoomForWholeNumbers)
{
    const std::vector<SampleAxisTable::Value> cases[] = {
        {value("a", {0, 2e9}, Line)},
        {value("a", {0, 2e9}, SecondaryLine)},
        {value("a", {0, 2e7}, Line), value("b", {0, 2e7}, SecondaryLine)}};
    for (const auto& values : cases) {
        LinePage page(table(values));
        const auto widths = [&page] {
            page.layout();
            std::vector<int> widths;
            for (const auto& [axis, view] : page.chart.obtainAxesAndAxisTickLabelViews())
                if (axis->getVectorNotationX() == 0)
                    for (CqObject* label : view->getChildren())
                        widths.push_back(label->getRect().width);
            return widths;
        };
        page.chart.setRect({0, 0, 300, 300});
        const std::vector<int> narrow = widths();
        page.chart.setRect({0, 0, 900, 300});
        EXPECT_EQ(narrow, widths());
    }
}

// Bars and areas that become lines for a while find their stacking as it was.
TEST(LineChart, stacksNothing)
{
    // The two values on either axis are equal, so piling them up would double the second one and
    // alter both heights and ticks.
    const SampleAxisTable data =
        table({value("a", {1, 2}, Line), value("b", {1, 2}, Line), value("c", {3, 4}, SecondaryLine),
               value("d", {3, 4}, SecondaryLine)});
    // Collects what stacking would alter: heights and texts of the points on both axes, and the
    // tick label of 2.0, which would change with a percentage scale.
    const auto drawn = [](LinePage& page) {
        std::ostringstream text;
        for (const std::size_t view : {0, 1})
            for (std::size_t i = 0; i < page.lines(view).getNumberOfLineSegments(); ++i)
                for (const CqLinePoint* point : page.lines(view).getLineSegmentAtIndex(i)->getPoints())
                    text << point->getCenter().y << ' ' << point->getDataValueLabel() << ' ';
        for (const auto& [axis, ticks] : page.chart.obtainAxesAndAxisTickLabelViews())
            text << ticks->obtainTickLabel(2.0) << ' ';
        return text.str();
    };
    const std::function<void(CqLineChart&)> ways[] = {
        [](CqLineChart& chart) {
            for (CqAxisProperty* axis : {chart.getYAxisProperty(), chart.getSecondaryYAxisProperty()}) {
                axis->setIsStacked(true);
                axis->setIs100PercentStacked(true);
            }
        },
        [](CqLineChart& chart) {
            CqAreaChart stacked;
            stacked.setIsStacked(true);
            chart.customResetProperties(CqChartResetType::All, &stacked);
        }};
    const std::string plain = drawn(*std::make_unique<LinePage>(data));
    for (const auto& stack : ways) {
        // One page gets the setting through its constructor, the other when it is already built,
        // followed by a layout. Both must draw the plain picture, while the property still reads
        // as stacked for a later change of the chart's kind.
        LinePage early(data, [&stack](CqLineChart& chart) { stack(chart); });
        LinePage live(data);
        stack(live.chart);
        live.layout();
        for (LinePage* page : {&early, &live}) {
            EXPECT_EQ(drawn(*page), plain);
            EXPECT_TRUE(page->chart.getYAxisProperty()->getIsStacked());
        }
    }
}

// A load with data of the same shape must not scroll back: at an offset of 3000 the first point is
// beyond number 100, and the same number has to be first afterwards. Points exist for the stretch
// around the view, fewer than 60 of 1000.
TEST(LineChart, keepsItsPartsWhereTheySuitTheData)
{
    std::vector<double> numbers(1000, 1.0);
    LinePage page(table({value("a", numbers, Line)}));
    CqVirtualScrollView* const scrollView = page.chart.obtainScrollViews().at(0);
    scrollView->setContentOffsetX(3000);
    page.layout();
    const long long first = page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(0)->getUUID();
    EXPECT_GT(first, 100);
    EXPECT_LT(page.lines().getLineSegmentAtIndex(0)->getPoints().size(), 60u) << "only those on show";
    page.load();
    EXPECT_EQ(page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(0)->getUUID(), first);
}

// A null and a NaN both become invalid points that break the line, so 1, null, NaN, 4, 5 gives two
// dashes. The minimum stays 1: missing values aren't taken for 0. An index path names the value
// first, then the category.
TEST(LineChart, breaksLinesAtGapsOnly)
{
    SampleAxisTable data = table({value("a", {1, 2, NAN, 4, 5}, Line)});
    data.nulls = {{0, 1}};
    LinePage page(data);
    EXPECT_EQ(page.text(), "a 1 - - 4 5 ");
    EXPECT_EQ(page.lines().getLineSegmentAtIndex(0)->getMinValues(), std::vector<double>{1});

    // The cell is still among the nulls, and now a gap as well. It gets no point, so one dash
    // goes, while the NaN beside it still breaks the line.
    page.provider.m_table.gaps = {{0, 1}}; // the host has filled the row: nothing is missing
    page.load();
    EXPECT_EQ(page.text(), "a 1 - 4 5 ");
}

// Categories 20 to 119 are gaps without points, so the next one after the visible stretch is 120.
// It is kept beyond the edge, valid but invisible; without it the line would stop at 19 instead of
// running out of the view.
TEST(LineChart, leavesTheViewWhereALineGoesOnOutside)
{
    std::vector<double> numbers(200, 1.0);
    SampleAxisTable data = table({value("a", numbers, Line)});
    for (std::size_t i = 20; i < 120; ++i)
        data.nulls.insert({0, i});
    data.gaps = data.nulls;
    LinePage page(data);
    CqLineSegment& line = *page.lines().getLineSegmentAtIndex(0);
    CqLinePoint* const beyond = line.getPoints().back();
    EXPECT_EQ(beyond->getUUID(), 120);
    EXPECT_TRUE(beyond->getIsValid());
    EXPECT_FALSE(beyond->getVisible()) << "the pointer can't find it";
    EXPECT_GT(beyond->getCenter().x, 400);
}

// One value is split into a line for each group. Category 0 has Tea and Milk with 4 and 6,
// category 1 has Tea and Rice with 5 and 1, and a group that lacks a category gets a dash there.
TEST(LineChart, namesLinesByTheirGroups)
{
    SampleAxisTable data = table({value("Sales", {0, 0}, Line)});
    data.groups = {"Tea", "Rice", "Milk"};
    data.groupsOfCategories = {{0, 2}, {0, 1}};
    data.values[0].data = {{4, 6}, {5, 1}};
    LinePage page(data);
    // The averages run over both categories: Tea has 9 / 2 = 4.5, Milk 6 / 2 = 3 and Rice 0.5.
    // Over its own category alone Milk would lead with 6. The legend keeps the order of the groups
    // instead, so its second entry is Rice.
    EXPECT_EQ(page.text(), "Tea 4 5 Milk 6 - Rice - 1 ") << "the highest average first";
    EXPECT_EQ(page.chart.obtainLegendLabel(1), "Rice");

    page.chart.getYAxisDataFormat()->setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    page.layout();
    // Category 0 holds 4 and 6, so the total is 10 and Milk's share is 60 percent, written with
    // the comma chosen for the value axis. The total takes a third row after the two groups.
    page.chart.views()[0]->highlight(
        at(page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(0)->getCenter()));
    const CqHintInfo hint = page.chart.getHintInfo();
    ASSERT_EQ(hint.rowInfos.size(), 3u);
    EXPECT_EQ(hint.rowInfos[1].value, "6 (60,00%)");
    EXPECT_EQ(hint.rowInfos[2].value, "Total: 10");
}

// The null at category 1 of the left line makes the two views disagree there: the left one clears
// its highlight, the right one sets its own. A result of Unchanged tells that a call had nothing
// to clear or to set anew.
TEST(LineChart, highlightsACategory)
{
    SampleAxisTable data = table({value("a", {1, 2, 3}, Line), value("b", {300, 400, 500}, SecondaryLine)});
    data.nulls = {{0, 1}};
    LinePage page(data);
    CqLineChartDataView& left = *page.chart.views()[0];
    CqLineChartDataView& right = *page.chart.views()[1];
    const auto placeOf = [&](std::size_t category) {
        return CqPoint(page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(category)->getCenter().x + 4,
                       50);
    };

    EXPECT_EQ(left.highlight(at(placeOf(2))), CqHighlightResult::Highlighted);
    EXPECT_EQ(left.highlight(at(placeOf(2) + CqPoint(1, 1))), CqHighlightResult::Highlighted);
    EXPECT_EQ(page.chart.getDataPaths().size(), 1u) << "the same category";
    EXPECT_EQ(page.chart.getHintInfo().title, "c2");
    page.chart.views()[0]->setRequireToVerifyLayout(true);
    page.layout();
    EXPECT_TRUE(page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(2)->getHighlighted())
        << "it outlives a layout";
    EXPECT_EQ(left.highlight(at(placeOf(1))), CqHighlightResult::Cleared) << "nothing is there";
    EXPECT_EQ(right.highlight(at(placeOf(1))), CqHighlightResult::Highlighted);
    EXPECT_EQ(right.clearHighlights(), CqHighlightResult::Cleared);
    EXPECT_EQ(right.clearHighlights(), CqHighlightResult::Unchanged);

    // From a linked chart, by the category's text.
    CqAxisChartDataPath path;
    auto* const element = new CqAxisChartDataPath;
    element->m_rawValue = "c0";
    path.m_subPaths = {element};
    EXPECT_EQ(left.linkedHighLight(&path), CqHighlightResult::Highlighted);
    EXPECT_EQ(left.linkedHighLight(&path), CqHighlightResult::Unchanged);
    element->m_rawValue = "elsewhere";
    EXPECT_EQ(left.linkedHighLight(&path), CqHighlightResult::Cleared);
    // A path without parts stands for itself, so its own text is looked up among the categories.
    CqAxisChartDataPath itself;
    itself.m_rawValue = "c0";
    EXPECT_EQ(left.linkedHighLight(&itself), CqHighlightResult::Highlighted);
    itself.m_rawValue.clear();
    EXPECT_EQ(left.linkedHighLight(&itself), CqHighlightResult::Cleared) << "the whole chart is no element";

    // As in bars, it is the last of those that have the same one.
    page.provider.m_table.categories = {"Monday", "Sunday", "Monday"};
    // Categories 0 and 2 have the same text now. The last one gives 3 on the left and 500 on the
    // right, the first would give 1 and 300.
    page.load();
    element->m_rawValue = "Monday";
    page.chart.linkedHighlight(&path, false, nullptr);
    std::string told;
    for (const CqHintRowInfo& row : page.chart.getHintInfo().rowInfos)
        told += row.value + " ";
    EXPECT_EQ(told, "3 500 ");
}

// Where it is too high for all of them, too.
TEST(LineChart, tellsOfTheLineThatThePointerIsOn)
{
    // Twenty flat lines from 100 down to 5, more than the hint may list. The ones tried lie at the
    // top, past the middle and near the bottom, so the rows have to be chosen around the pointer
    // and not simply from the start.
    std::vector<SampleAxisTable::Value> values;
    for (int i = 0; i < 20; ++i)
        values.push_back(value("line " + std::to_string(i), {100.0 - 5 * i, 100.0 - 5 * i}, Line));
    LinePage page(table(values));
    CqView view;
    const ViewWindow host(&view, 400, 300);
    page.addView(view);
    for (const std::size_t line : {0, 12, 17}) {
        CqLinePoint& point = *page.lines().getLineSegmentAtIndex(line)->getPointAtIndex(0);
        const CqPoint place = point.translatePointToParent({5, 5}, &page.diagram());
        for (const int distance : {1, 0}) // the first move only enters
            CqDesktop::movePointer(place.x - distance, place.y);
        std::set<std::string> told;
        for (CqObject* const child : cqGlobalHint.getHint()->getChildren())
            if (auto* const row = dynamic_cast<CqHintDetailsRow*>(child); row && row->getVisible())
                told.insert(row->getCategoryLabel()->getText());
        EXPECT_TRUE(told.contains(point.getDataLabel())) << line;
        EXPECT_LT(told.size(), 13u);
    }
}

// Events go to the diagram directly, without a window. The move is sent twice because the first
// one only enters the marker. Leaving must empty the hint even though the pointer was last on a
// point and not on the bare plot.
TEST(LineChart, forgetsItsHighlightWhenThePointerLeavesFromAMarker)
{
    LinePage page(table({value("a", {1, 2, 3}, Line)}));
    CqObject& marker = *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(1);
    const CqRect rect = marker.getRect();
    const CqPoint centre(rect.width / 2, rect.height / 2);
    const CqEvent event = at(marker.translatePoint(centre, &page.diagram()));
    page.diagram().mouseMove(event);
    page.diagram().mouseMove(event);
    EXPECT_EQ(page.chart.getHintInfo().rowInfos.size(), 1u);
    page.diagram().mouseLeave(at({-1, -1}));
    EXPECT_TRUE(page.chart.getHintInfo().rowInfos.empty());
}

// A missing datum has a place only to break its line.
TEST(LineChart, opensMenusOfItsDataOnly)
{
    // The null leaves a point at category 1 that breaks the line but has no datum. A click on it
    // has to open the same menu as one 20 pixels beside it, that of the chart.
    SampleAxisTable data = table({value("a", {1, 2, 3}, Line)});
    data.nulls = {{0, 1}};
    LinePage page(data);
    CqView view;
    const ViewWindow host(&view, 400, 300);
    page.addView(view);
    std::string& told = page.noteMenus();
    // The place counts from the point's own corner. Taking the noted text away after each click
    // makes a click without a menu give an empty string and not the menu before.
    const auto menuAt = [&](std::size_t index, int beside, int above = 0) {
        CqLinePoint& point = *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(index);
        const CqPoint place = point.translatePointToParent({5 + beside, 7 - above}, &page.diagram());
        CqDesktop::movePointer(place.x, place.y);
        CqDesktop::press(VK_RBUTTON);
        CqDesktop::release(VK_RBUTTON);
        return std::exchange(told, {});
    };
    const std::string ofChart = menuAt(1, 20);
    EXPECT_NE(ofChart, "");
    EXPECT_EQ(menuAt(1, 0), ofChart);
    EXPECT_NE(menuAt(0, 0), ofChart);

    // With the null gone, the same place has a value, and its menu must differ from the chart's.
    // The click after that is at (9, 1) of the point, beside the marker, and must not be answered
    // from the point pressed just before.
    page.provider.m_table.nulls = {};
    page.load();
    EXPECT_NE(menuAt(1, 0), ofChart);
    EXPECT_EQ(menuAt(1, 4, 6), ofChart) << "on the line beside the marker, whatever was pressed before";
}

// Where markers cover each other, too. Where the one that it tells of lies above or below the pointer, it is that
// of the chart.
TEST(LineChart, opensTheMenuOfWhatItsTooltipTells)
{
    // One line is flat at 5, the other jumps between 1 and 5. Sixty compact points lie close
    // together, so neighbouring markers compete in the flat one, while in the other point 30 is at
    // 1 and its neighbours are high above it.
    std::vector<double> level(60, 5), steep = level;
    for (std::size_t i = 0; i < steep.size(); i += 2)
        steep[i] = 1;
    for (const auto& [numbers, isChartAllowed] : {std::pair(level, false), std::pair(steep, true)}) {
        LinePage page(table({value("a", numbers, Line)}), [](Open<CqLineChart>& chart) {
            chart.getLineChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        CqView view;
        const ViewWindow host(&view, 400, 300);
        page.addView(view);
        std::string& told = page.noteMenus();
        const auto menuAt = [&](CqPoint place) {
            CqDesktop::movePointer(place.x, place.y);
            CqDesktop::press(VK_RBUTTON);
            CqDesktop::release(VK_RBUTTON);
            return std::exchange(told, {});
        };
        const std::string ofChart = menuAt({200, 5});
        for (const int beside : {0, 2, -2, 1, 3, -3}) {
            CqLinePoint& point = *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(30);
            const CqPoint place = point.translatePointToParent({5 + beside, 5}, &page.diagram());
            page.chart.highlight(at(place));
            const std::string menu = menuAt(place);
            // The space makes the menu end with the title as a whole word. The chart's own menu is
            // accepted for the jumping line alone, where the point named by the hint may lie well
            // above the pointer.
            EXPECT_TRUE(menu.ends_with(" " + page.chart.getHintInfo().title)
                        || (isChartAllowed && menu == ofChart))
                << menu << " at " << page.chart.getHintInfo().title;
        }
    }
}

// At the press, and at the release when new data have come in between.
TEST(LineChart, mayGoWhenItsHostIsAskedForAMenu)
{
    // Stands for a host that deletes the chart from within the callback. The pointer is cleared
    // before the deletion, so a second question deletes nothing, and it is null until the test
    // sets it, so questions during a load leave the chart alone.
    struct Deleting : SampleAxisProvider
    {
        using SampleAxisProvider::SampleAxisProvider;
        bool obtainDataShouldRightClickAction(CqChartDataUser*, CqChartDataPath*) override
        {
            delete std::exchange(chart, nullptr);
            return true;
        }
        CqChart* chart = nullptr;
    };
    for (const bool isRelease : {false, true}) {
        LinePage page(table({value("a", {1, 2, 3}, Line)}));
        Deleting provider(page.provider.m_table);
        page.chart.setDataProvider(&provider);
        page.load();
        CqView view;
        const ViewWindow host(&view, 400, 300);
        page.addView(view);
        CqLinePoint& point = *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(1);
        const CqPoint place = point.translatePointToParent({5, 5}, &page.diagram());
        CqDesktop::movePointer(place.x, place.y);
        if (isRelease) {
            CqDesktop::press(VK_RBUTTON);
            page.load();
        }
        // From here on a click may delete the chart, so neither the page's reference to it nor the
        // point may be used after that. The check therefore counts the children of the diagram,
        // which has to have lost the chart.
        provider.chart = &page.chart;
        if (!isRelease)
            CqDesktop::press(VK_RBUTTON);
        CqDesktop::release(VK_RBUTTON);
        EXPECT_EQ(page.diagram().getChildrenCount(), 0u) << isRelease;
    }
}

// As with data that come several times a second, and a pointer that rests.
TEST(LineChart, keepsTheMarkerUnderThePointerOverNewData)
{
    LinePage page(table({value("a", {1, 2, 3}, Line)}));
    CqView view;
    const ViewWindow host(&view, 400, 300);
    page.addView(view);
    // Looks the marker up at each use, because a load may have put another point in its place and
    // a reference from before could then dangle.
    const auto marker = [&page]() -> CqLinePoint& {
        return *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(1);
    };
    const CqPoint place = marker().translatePointToParent({5, 5}, &page.diagram());
    const auto move = [place](int distance) {
        CqDesktop::movePointer(place.x - distance, place.y);
        CqDesktop::run();
    };
    move(1);
    move(0);
    ASSERT_TRUE(marker().getHighlighted());
    // The highlight has to be there twice in each round: from the load alone, with the pointer at
    // rest, and after a shift of at most one pixel.
    for (int i = 0; i < 3; ++i) {
        page.load();
        page.diagram().repaint();
        CqDesktop::run();
        EXPECT_TRUE(marker().getHighlighted());
        move(i % 2);
        EXPECT_TRUE(marker().getHighlighted());
    }
}

TEST(LineChart, givesEachLineAColorOfItsOwn)
{
    LinePage page(table({value("a", {1}, Line), value("b", {3}, SecondaryLine), value("c", {1}, Line)}));
    // Without colours from the provider the chart uses its own series, axis by axis: a and c on
    // the left have the first two, so b gets the third although it is second in the table.
    page.provider.m_colors.clear();
    page.load();
    const std::vector<CqColor> series = page.chart.getLineChartProperty()->getLineColorSeries();
    CqColor color;
    for (std::size_t i = 0; i < 3; ++i) {
        EXPECT_TRUE(page.chart.obtainLegendSymbolColor(i, color));
        EXPECT_EQ(color, series[i]);
    }
    EXPECT_EQ(page.lines(1).getLineSegmentAtIndex(0)->getColor(), series[2]);
}

TEST(LineChart, placesLabelsInsideThePlot)
{
    LinePage page(table({value("a", {0, 100, 50, 50, 20}, Line)}));
    page.chart.loadJsonString(R"({"m_valueShownList":[true]})", nullptr);
    page.layout();
    std::string sides;
    // A letter is the first of the position's name. The value 0 has its label above because the
    // line rises from there, and 100 has it below because the plot ends above it.
    for (CqLinePoint* point : page.lines().getLineSegmentAtIndex(0)->getPoints()) {
        sides += CqEnum::toString<CqPosition>(point->getLabelPosition())[0];
        const CqRect label = point->getLabel()->getRect();
        EXPECT_GT(label.width, 0);
        EXPECT_GE(point->getRect().x + label.x, 0);
    }
    EXPECT_EQ(sides, "TBBBB") << "up where the line rises, down where it falls or the plot ends";
}

// A label gives way, and comes back: the user's choice stays what it was.
TEST(LineChart, showsNoLabelOverAnother)
{
    // Both axes have the same twelve six-digit values, so the two lines ask for the same room and
    // some labels have to go.
    const std::vector<double> year{460e3, 465e3, 462e3, 470e3, 455e3, 466e3,
                                   471e3, 458e3, 463e3, 467e3, 461e3, 469e3};
    LinePage page(table({value("a", year, Line), value("b", year, SecondaryLine)}));
    showLabels(page.chart);
    page.layout();
    // Counts pairs of visible labels that cover each other, across both axes. Two pixels come off
    // each side first, so labels may touch. A label that gave way still reports getShowLabel() as
    // true: hiding it belongs to the layout and leaves the user's setting alone.
    const auto overlaps = [&page] {
        std::vector<CqRect> seen;
        int count = 0;
        for (const std::size_t view : {0, 1})
            for (CqLinePoint* point : page.lines(view).getLineSegmentAtIndex(0)->getPoints()) {
                EXPECT_TRUE(point->getShowLabel());
                if (!point->getLabel()->getVisible())
                    continue;
                const CqRect rect = cqInsetRect(
                    point->translateRectToParent(point->getLabel()->getRect(), &page.chart), 2, 2);
                count += std::ranges::count_if(
                    seen, [rect](CqRect other) { return !cqIsEmptyRect(cqIntersectionRect(rect, other)); });
                seen.push_back(rect);
            }
        return count;
    };
    const std::string before = shownLabels(page.lines(0)) + shownLabels(page.lines(1));
    EXPECT_NE(before.find('1'), std::string::npos);
    EXPECT_EQ(overlaps(), 0);

    // The position serves as an index because the left line's twelve digits come first, so this
    // relies on a label hidden in that line. Highlighting brings the label back and others have to
    // yield; clearing must restore exactly the former choice.
    const std::size_t hidden = before.find('0');
    CqLinePoint& point = *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(hidden);
    page.chart.highlight(at(page.lines().translatePointToParent(point.getCenter(), &page.chart)));
    page.layout();
    EXPECT_TRUE(point.getLabel()->getVisible());
    EXPECT_EQ(overlaps(), 0);
    page.chart.clearHighlight(at({0, 0}));
    page.layout();
    EXPECT_EQ(shownLabels(page.lines(0)) + shownLabels(page.lines(1)), before);
}

// Of losses, the greatest.
TEST(LineChart, showsTheLastFigureAndTheHighest)
{
    for (const double sign : {1.0, -1.0})
        for (std::size_t count = 8; count < 40; ++count) {
            std::vector<double> numbers;
            // The remainders come in a scattered order, 0, 919, 838 and so on, which gives
            // 460,000, 643,800 and 627,600. As 7919 and 1000 share no factor, no number comes
            // twice among so few, and the highest is unambiguous.
            for (std::size_t i = 0; i < count; ++i)
                numbers.push_back(sign * static_cast<double>(460'000 + i * 7919 % 1000 * 200));
            LinePage page(table({value("a", numbers, Line)}), [](CqLineChart& chart) {
                chart.getLineChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            });
            showLabels(page.chart);
            page.layout();
            const std::vector<Figure> line = figuresOf(page).at(0);
            const auto highest = std::ranges::max_element(
                line, {}, [](const Figure& figure) { return std::fabs(figure.point->getValue()); });
            EXPECT_FALSE(cqIsEmptyRect(line.back().label)) << count;
            EXPECT_FALSE(cqIsEmptyRect(highest->label)) << count;
        }
}

// 55 would stand at 59, and 59 at 55.
TEST(LineChart, showsNoFigureAtThePointOfAnotherLine)
{
    // Both lines start at 80. Then sales alternate between 59 and 80 and the target between 55 and
    // 30, so there is little room between the points at 59 and 55, and a figure easily ends up
    // nearer to the wrong one.
    std::vector<double> sales{80}, target{80};
    for (int i = 0; i < 6; ++i) {
        sales.insert(sales.end(), {59, 80});
        target.insert(target.end(), {55, 30});
    }
    for (const CqAxisChartType type : {Line, SecondaryLine}) {
        LinePage page(table({value("sales", sales, Line), value("target", target, type)}));
        showLabels(page.chart);
        page.layout();
        int both = 0;
        // Looks at categories where both labels show. The product is negative if the labels stand
        // in the opposite order to their points. The second check lets the first line's label be
        // at most twice as far from its own point as from the other: 20 pixels to its own ask for
        // 10 to the other.
        const auto check = [&page, &both](const std::string& when) {
            const std::vector<std::vector<Figure>> lines = figuresOf(page);
            for (std::size_t i = 0; i < lines[0].size(); ++i) {
                const Figure &a = lines[0][i], &b = lines[1][i];
                if (cqIsEmptyRect(a.label) || cqIsEmptyRect(b.label))
                    continue;
                ++both;
                EXPECT_GE((a.center.y - b.center.y) * (a.label.y - b.label.y), 0) << i << when;
                EXPECT_LE(std::abs(cqMidY(a.label) - a.center.y), 2 * std::abs(cqMidY(a.label) - b.center.y))
                    << i << when;
            }
        };
        check("");
        EXPECT_GT(both, 6) << "the other side of a point is free";
        const std::string before = shownLabels(page.lines(0)) + shownLabels(page.lines(1));
        // Taken once before the loop: highlighting may move or hide labels, but the loop needs the
        // centers alone.
        const std::vector<Figure> line = figuresOf(page).at(0);
        for (const Figure& figure : line) {
            page.chart.highlight(at(figure.center));
            page.layout();
            check(" highlighted");
        }
        page.chart.clearHighlight(at({0, 0}));
        page.layout();
        EXPECT_EQ(shownLabels(page.lines(0)) + shownLabels(page.lines(1)), before);
    }
}

// Figures that begin or end at their point would lie on the markers of a line beside it.
TEST(LineChart, writesNoFigureOnPointsOfAnotherLine)
{
    int shown = 0;
    // Forty distances let the markers of one line pass through the heights at which the figures of
    // the other one stand. The count at the end, out of 960 labels, keeps charts that hide their
    // figures from passing.
    for (int distance = 100; distance < 300; distance += 5) {
        std::vector<double> upper, lower;
        for (int i = 0; i < 12; ++i) {
            upper.push_back(1000 + 20 * i);
            lower.push_back(upper.back() - distance);
        }
        LinePage page(table({value("a", upper, Line), value("b", lower, Line)}));
        showLabels(page.chart);
        page.layout();
        const std::vector<std::vector<Figure>> lines = figuresOf(page);
        for (const std::size_t line : {0, 1})
            for (const Figure& figure : lines[line]) {
                shown += !cqIsEmptyRect(figure.label);
                for (const Figure& other : lines[1 - line])
                    EXPECT_FALSE(cqPointInRect(other.center, cqInsetRect(cqDigitsOf(figure.label), 1, 0)))
                        << distance << " " << figure.point->getValue();
            }
    }
    EXPECT_GT(shown, 200);
}

// "1,820" read ",820" there, or stood on the next point. Peaks have room above the plot, but not on titles.
TEST(LineChart, writesNoFigureOverItsOwnLine)
{
    // Steady growth, a jagged line and a zigzag put the line in the way of its labels in different
    // manners. The last case adds an axis title at the end of the axis, which labels above the
    // plot could run into.
    const std::pair<std::string, std::vector<double>> cases[] = {
        {"", {23, 31, 39, 50, 63, 76, 92, 106, 123, 132, 151, 179, 203, 226, 248, 281}},
        {"", {5.2, 9.4, 3.8, 4.3, 4.5, 3.4, 8.9, 4.2, 3.4, 4.3}},
        {"", {71, 12, 74, 15, 73, 11, 72}},
        {"Millions of people", {94.4, 97.2, 96.1, 94.9, 96.6, 94.3, 93.8, 94.2, 95.1, 93.0, 93.0, 92.1}}};
    for (const auto& [axisTitle, values] : cases) {
        LinePage page(table({value("a", values, Line)}), [&axisTitle](CqLineChart& chart) {
            chart.getTitle()->setText("Growth");
            chart.getYAxisProperty()->setTitleValue(axisTitle);
            chart.getYAxisProperty()->setShowTitleAtEndOfAxis(true);
        });
        showLabels(page.chart);
        page.layout();
        std::vector<CqObject*> titles = page.chart.getTitleLayer()->getChildren();
        titles.push_back(page.chart.getTitle());
        const std::vector<Figure> line = figuresOf(page).at(0);
        // Tries points along each segment in steps of a hundredth. On a segment of 200 pixels that
        // is 2 pixels a step, much less than digits are wide.
        const auto isOnLine = [&line](CqRect digits) {
            for (std::size_t i = 1; i < line.size(); ++i)
                for (double share = 0.0; share <= 1.0; share += 0.01)
                    if (cqPointInRect(
                            {cqRoundToInt(std::lerp(line[i - 1].center.x, line[i].center.x, share)),
                             cqRoundToInt(std::lerp(line[i - 1].center.y, line[i].center.y, share))},
                            digits))
                        return true;
            return false;
        };
        std::size_t shown = 0;
        for (const Figure& figure : line) {
            if (cqIsEmptyRect(figure.label))
                continue;
            ++shown;
            EXPECT_FALSE(isOnLine(cqInsetRect(cqDigitsOf(figure.label), 2, 0))) << figure.point->getValue();
            for (CqObject* title : titles)
                EXPECT_FALSE(
                    cqIntersectsRect(cqDigitsOf(figure.label),
                                     title->translateRectToParent(title->getContentRect(), &page.chart)));
        }
        // The lines of seven and ten values have to show their figures without exception; the
        // longer two may drop some, but not below ten.
        EXPECT_GE(shown, std::min<std::size_t>(values.size(), 10));
    }
}

/// Figures that stand above a peak of their line in place of the own point, or below a valley.
template<class Chart>
std::string figuresAtOtherPeaks(ChartPage<Chart>& page)
{
    std::string found;
    for (const std::vector<Figure>& line : figuresOf(page))
        for (const Figure& own : line)
            for (std::size_t i = 0; i < line.size() && !cqIsEmptyRect(own.label); ++i) {
                const CqRect digits = cqInsetRect(cqDigitsOf(own.label), 2, 0);
                const int side = digits.y < own.center.y ? 1 : -1; // up, or down
                // Measures height towards the side on which the figure stands. For a figure above,
                // y = 95 becomes -95 and beats -100; for one below, the sign turns and a greater y
                // is higher, so a valley is handled like a peak.
                const auto heightOf = [side](const Figure& figure) { return -side * figure.center.y; };
                const int height = heightOf(line[i]);
                // An end of the line has one neighbour to compare with, and equal heights are
                // allowed, so points of a plateau count as peaks too.
                const bool isPeak = (i == 0 || heightOf(line[i - 1]) <= height)
                    && (i + 1 == line.size() || heightOf(line[i + 1]) <= height);
                // The point has to lie between the left and right of the digits and on their near
                // side: below the bottom edge of digits that stand above, over the top edge of
                // those below.
                const bool isUnderDigits = digits.x < line[i].center.x && line[i].center.x < cqMaxX(digits)
                    && height < -side * (side > 0 ? cqMaxY(digits) : digits.y);
                // With the own point at y = 100 and digits from 80 to 92, a peak at 95 is
                // reported: it is under the digits and 5 pixels nearer to them, more than the 3
                // allowed. The own point can't be higher than itself, so it needs no exception.
                if (isPeak && isUnderDigits && height > heightOf(own) + 3)
                    found += own.point->getDataValueLabel() + " ";
            }
    return found;
}

template<class Chart>
void expectFiguresAtTheirPeaks(CqAxisChartType type)
{
    std::ptrdiff_t shown = 0;
    // Each start takes twelve values from another place in the scattered sequence, so the peaks
    // differ. The numbers have eleven digits, 60e9 + 919 * 2e7 = 78,380,000,000 for instance, and
    // their labels are wide enough to reach over neighbouring points.
    for (int start = 0; start < 100; ++start) {
        std::vector<double> years;
        for (int i = 0; i < 12; ++i)
            years.push_back(60e9 + (start + i) * 7919 % 1000 * 2e7);
        ChartPage<Chart> page(table({value("a", years, type)}));
        showLabels(page.chart);
        page.layout();
        EXPECT_EQ(figuresAtOtherPeaks(page), "") << start;
        const std::vector<Figure> line = figuresOf(page).at(0);
        shown += std::ranges::count_if(line, [](const Figure& f) { return !cqIsEmptyRect(f.label); });
    }
    EXPECT_GT(shown, 500);
}

// "61,460,682,024" was taken for the figure of the next year.
TEST(LineChart, writesNoFigureAtThePeakOfAnotherPoint)
{
    expectFiguresAtTheirPeaks<CqLineChart>(Line);
    expectFiguresAtTheirPeaks<CqAreaChart>(Area);
}

// "46.4%" read "6.4%" behind a marker of its line, and others stood at the point of another line.
TEST(LineChart, writesNoFigureOnMarkersOrAtAnotherLine)
{
    // Forty charts with two figures a line, the highest and the last one, make 80 at most for one
    // line and 240 for three. Where both are the same point, it counts twice.
    const struct
    {
        std::size_t lines, months;
        int leastKnown; ///< of the highest and the last ones
    } cases[] = {{1, 24, 60}, {1, 100, 45}, {3, 12, 175}};
    for (const auto& c : cases) {
        // Made anew for each case, so the numbers of a case don't depend on those before it.
        std::minstd_rand random;
        int known = 0;
        for (int i = 0; i < 40; ++i) {
            std::vector<SampleAxisTable::Value> values;
            for (std::size_t line = 0; line < c.lines; ++line)
                values.push_back(
                    value(std::string(1, static_cast<char>('a' + line)), makeMonths(random, c.months), Line));
            LinePage page(table(values), [](CqLineChart& chart) {
                chart.setRect({0, 0, 380, 260});
                chart.getYAxisDataFormat()->setSuffix("%");
                chart.getLineChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            });
            page.chart.loadJsonString(R"({"m_valueShownList":[true,true,true]})", nullptr);
            page.layout();
            const std::vector<std::vector<Figure>> lines = figuresOf(page);
            for (const std::vector<Figure>& line : lines) {
                const auto highest =
                    std::ranges::min_element(line, {}, [](const Figure& f) { return f.center.y; });
                known += !cqIsEmptyRect(highest->label) + !cqIsEmptyRect(line.back().label);
                for (const Figure& own : line)
                    if (!cqIsEmptyRect(own.label))
                        expectClearFigure(own, line, lines);
            }
        }
        EXPECT_GT(known, c.leastKnown) << c.lines;
    }
}

// The list of shown values asks for labels, but the property turns their text off, so none may
// appear even at the line's ends. A highlight, which brings a crowded-out label back elsewhere,
// must not do so here.
TEST(LineChart, findsNoPlaceForFiguresWithoutText)
{
    LinePage page(table({value("a", {1, 3, 2}, Line)}), [](CqLineChart& chart) {
        chart.getLineChartProperty()->setShowDataLabels(false);
        chart.getLineChartProperty()->setValueOption(CqAxisChartValueOption::LineEnds);
    });
    showLabels(page.chart);
    page.layout();
    EXPECT_EQ(shownLabels(page.lines()), "000 ");
    page.chart.highlight(at({200, 100}));
    page.layout();
    EXPECT_EQ(shownLabels(page.lines()), "000 ");
}

// The line's own peaks are in the way there, but no other figure can be meant.
TEST(LineChart, tellsBothEndsOfALongLine)
{
    // With 800 values on 380 pixels the line itself takes up much of the room. Two ends in each of
    // 20 charts make 40 figures at most, and more than 30 have to be told.
    std::minstd_rand random;
    int told = 0;
    for (int i = 0; i < 20; ++i) {
        LinePage page(table({value("a", makeMonths(random, 800), Line)}), [](CqLineChart& chart) {
            chart.setRect({0, 0, 380, 260});
            chart.getTitle()->setText("Measured");
            chart.getLineChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            chart.getLineChartProperty()->setValueOption(CqAxisChartValueOption::LineEnds);
        });
        showLabels(page.chart);
        page.layout();
        const std::vector<Figure> line = figuresOf(page).at(0);
        told += !cqIsEmptyRect(line.front().label) + !cqIsEmptyRect(line.back().label);
    }
    EXPECT_GT(told, 30);
}

// Some have no other place. Those that have one stay there: 256,845 took that of the highest figure.
TEST(LineChart, keepsItsOnlyFiguresAtTheirPoints)
{
    LinePage page(table({value("a", {38997, 20896, 31960, 16724, 178304, 256845, 83224}, Line),
                         value("b", {101954, 114147, 123781, 13831, 77515, 12819, 291047}, Line)}),
                  [](CqLineChart& chart) {
                      chart.getLineChartProperty()->setValueOption(CqAxisChartValueOption::MinMax);
                  });
    showLabels(page.chart);
    // One chart is laid out at eleven heights, so its figures gain room step by step. Wherever one
    // shows, its middle may be no further from its point than the label is high, which keeps it
    // directly above or below.
    for (int height = 150; height < 260; height += 10) {
        page.chart.setRect({0, 0, 300, height});
        page.layout();
        for (const std::vector<Figure>& line : figuresOf(page))
            for (const Figure& figure : line)
                if (!cqIsEmptyRect(figure.label))
                    EXPECT_LE(std::abs(cqMidY(figure.label) - figure.center.y), figure.label.height)
                        << height;
    }
}

// The highest of a lower line took its place.
TEST(LineChart, tellsTheHighestFigureOfAllLines)
{
    LinePage page(
        table({value("a", {13391.2, 13366.9, 13415.3, 13324.6, 13141.9, 12925.4, 12901.5, 12990.3}, Line),
               value("b", {9363.6, 9349.6, 9351, 9267.7, 9195.3, 9209.2, 9189, 9256}, Line)}),
        [](CqLineChart& chart) {
            chart.setRect({0, 0, 320, 166});
            chart.setShowChartLegend(false);
            chart.getYAxisDataFormat()->setSuffix(" bn $");
            chart.getYAxisDataFormat()->setDecimals(1);
            chart.getLineChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
    showLabels(page.chart);
    page.layout();
    // In this small chart the suffix makes the figures long, so few fit. The highest of both lines
    // is 13415.3, the third point of a, and it has to be among them whatever b's own highest,
    // 9363.6, claims.
    EXPECT_FALSE(cqIsEmptyRect(figuresOf(page)[0][2].label)) << shownLabels(page.lines());
}

// 14 and 15 would read as 1415.
TEST(LineChart, keepsAGapBetweenFiguresSideBySide)
{
    for (std::size_t count = 20; count < 50; ++count) {
        LinePage page(table({value("a", std::vector<double>(count, 14.0), Line)}));
        showLabels(page.chart);
        page.layout();
        std::map<int, int> ends; // of the last one in each row
        int gap = 100;
        const std::vector<Figure> line = figuresOf(page).at(0);
        for (const Figure& figure : line) {
            if (cqIsEmptyRect(figure.label))
                continue;
            // The first figure of a row finds an end of -100, so its gap can't be the smallest for
            // a label inside the chart. Then the right edge of the label is put in and the former
            // one is subtracted: labels from 10 to 24 and from 40 on give 16.
            const auto end = ends.emplace(figure.label.y, -100).first;
            gap = std::min(gap, figure.label.x - std::exchange(end->second, cqMaxX(figure.label)));
        }
        EXPECT_GE(gap, 3) << count;
    }
}

// The axis is fixed to 0 to 100, so 500 and -300 lie outside it and give the two zeros, while 10,
// 50 and 90 keep their labels.
TEST(LineChart, labelsOnlyWhatItsAxisReaches)
{
    LinePage page(table({value("a", {10, 500, 50, -300, 90}, Line)}), [](CqLineChart& chart) {
        chart.getYAxisProperty()->setAutoAxisRange(false);
        chart.getYAxisProperty()->setCustomMinAxisValue(0);
        chart.getYAxisProperty()->setCustomMaxAxisValue(100);
    });
    showLabels(page.chart);
    page.layout();
    EXPECT_EQ(shownLabels(page.lines()), "10101 ");
}

TEST(LineChart, tellsALossByItsPercentageAlone)
{
    using enum CqAxisChartLabelDisplayOption;
    // A percentage that stands alone is a share of the magnitudes: 200 of 200 + 600 is 25 percent,
    // and the minus marks the loss. Beside the value, the share is left out if the signs differ or
    // the other value is missing. With -600 it is -200 of -800, a share without a minus.
    const struct
    {
        CqAxisChartLabelDisplayOption contents;
        double other; ///< value of the category
        const char* text;
    } cases[] = {{PercentageOnly, 600, "-25.00%"},
                 {ValueAndPercentage, 600, "-200"}, // no share of 400
                 {ValueAndPercentage, -600, "-200 (25.00%)"},
                 {ValueAndPercentage, NAN, "-200"},
                 {ValueOnly, -600, "-200"}};
    for (const auto& [contents, other, text] : cases) {
        LinePage page(table({value("a", {-200}, Line), value("b", {other}, Line)}),
                      [&](CqLineChart& chart) { chart.getLineChartProperty()->setLabelContains(contents); });
        showLabels(page.chart);
        page.layout();
        CqLinePoint* loss = page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(0);
        // The line of 600 comes before that of -200, the line of -600 after it. NaN is unequal to
        // -200 too, so a line without a value would also be passed over.
        if (loss->getValue() != -200) // the order is that of their averages
            loss = page.lines().getLineSegmentAtIndex(1)->getPointAtIndex(0);
        EXPECT_EQ(loss->getLabel()->getText(), text) << other;
    }
}

// At the edge of the view, the last month had the figure of the next one.
TEST(LineChart, tellsOnlyWhatIsInView)
{
    // Scrolling a pixel at a time carries points across the edges of the plot, which covers the
    // moments just before and after one leaves. The rising values make the figures of neighbours
    // differ.
    std::vector<double> months;
    for (int i = 0; i < 360; ++i)
        months.push_back(100 + i);
    LinePage page(table({value("a", months, Line)}));
    showLabels(page.chart);
    for (int offset = 0; offset < 40; ++offset) {
        page.chart.obtainScrollViews().at(0)->setContentOffsetX(1000 + offset);
        page.layout();
        const CqRect plot =
            page.chart.views()[0]->translateRectToParent(page.lines().getScrollRect(), &page.chart);
        const std::vector<Figure> line = figuresOf(page).at(0);
        const Figure* last = nullptr;
        for (const Figure& figure : line) {
            const bool isInView = plot.x <= figure.center.x && figure.center.x <= cqMaxX(plot);
            EXPECT_TRUE(isInView || cqIsEmptyRect(figure.label)) << offset;
            last = isInView ? &figure : last;
        }
        // Guards the access below. The loop has kept the last point within the plot, its edges
        // included.
        ASSERT_TRUE(last);
        EXPECT_FALSE(cqIsEmptyRect(last->label)) << offset << ": it chooses first";
    }
}

// Yellow figures, on white and on yellow, also where the area of the other axis lies over their own one.
TEST(AreaChart, writesLabelsThatCanBeRead)
{
    AreaPage page(table({value("a", {50, 20, 80}, Area), value("b", {4, 5, 4}, SecondaryArea)}),
                  [](CqAreaChart& chart) {
                      chart.getAreaChartProperty()->setLineColorSeries({{255, 221, 0}});
                  });
    page.provider.m_colors.clear();
    page.load();
    showLabels(page.chart);
    page.layout();
    // An RGB24 surface starts black, so it is painted white first. Otherwise the ground could be
    // taken for dark digits.
    PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 400, 300));
    cairo_set_source_rgb(canvas.context(), 1.0, 1.0, 1.0);
    cairo_paint(canvas.context());
    page.diagram().paint(canvas.config(), {0, 0, 400, 300});
    for (CqLinePoint* point : page.lines().getLineSegmentAtIndex(0)->getPoints()) {
        const CqRect label = point->translateRectToParent(point->getLabel()->getRect(), &page.diagram());
        // The type matches std::stoul, as std::min needs two arguments of one type. The series has
        // a green of 221 and white has 255, so a value below 160 comes from neither and needs
        // darker digits.
        unsigned long darkest = 255;
        for (int x = label.x; x < cqMaxX(label); ++x)
            for (int y = label.y; y < cqMaxY(label); ++y)
                darkest = std::min(darkest, std::stoul(canvas.at(x, y).substr(2, 2), nullptr, 16)); // green
        EXPECT_LT(darkest, 160u) << point->getValue();
    }
}

// "1" in place of "-1" is another value.
TEST(AreaChart, paintsNoMarkerOverAValue)
{
    for (const auto& [type, count] : {std::pair(Area, 29), std::pair(SecondaryArea, 21)}) {
        // A marker of "b" lies on the figure of the point before it, which has no room above its own marker.
        constexpr std::size_t place = 12;
        // NaN leaves lone points: a has values at 0 and 12, b at 0, 11 and 13. The label of a at
        // 12 thus has a marker of b on either side, slightly lower than its own point if they
        // share an axis.
        std::vector<double> a(count, NAN), b = a;
        a[0] = b[0] = 500;
        a[place] = 490;
        b[place - 1] = b[place + 1] = 458;
        AreaPage page(table({value("a", a, Area), value("b", b, type)}), [](CqAreaChart& chart) {
            chart.getAreaChartProperty()->setDataDensity(CqChartDataDensity::Compact);
            chart.getAreaChartProperty()->setShowMarker(true);
            chart.getAreaChartProperty()->setUseCustomizeDataLabelColor(true);
            chart.getAreaChartProperty()->setDataLabelPositiveColor({0, 0, 0});
            chart.getYAxisDataFormat()->setSuffix("k");
        });
        page.provider.m_colors = {{255, 221, 0}, {255, 150, 0}};
        page.load();
        showLabels(page.chart);
        page.layout();
        CqLinePoint& point = *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(place);
        CqLineSegment& other =
            type == Area ? *page.lines().getLineSegmentAtIndex(1) : *page.lines(1).getLineSegmentAtIndex(0);
        const CqRect label = point.translateRectToParent(point.getLabel()->getRect(), &page.diagram());
        CqLinePoint& marker = *other.getPointAtIndex(place + 1);
        // Makes sure that this is the case in question, a visible label that the marker reaches
        // into. If they lay apart, hiding the marker would change nothing and the comparison below
        // would prove nothing.
        ASSERT_TRUE(point.getLabel()->getVisible());
        ASSERT_TRUE(
            cqIntersectsRect(label, marker.translateRectToParent(marker.getBoundingRect(), &page.diagram())));
        // Counts pixels with little red where the label is. White and both series colours have a
        // red of 255, so the black digits stand out.
        const auto blackPixels = [&] {
            PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 400, 300));
            cairo_set_source_rgb(canvas.context(), 1.0, 1.0, 1.0);
            cairo_paint(canvas.context());
            page.diagram().paint(canvas.config(), {0, 0, 400, 300});
            int count = 0;
            for (int x = label.x; x < cqMaxX(label); ++x)
                for (int y = label.y; y < cqMaxY(label); ++y)
                    count += std::stoul(canvas.at(x, y).substr(0, 2), nullptr, 16) < 100; // red
            return count;
        };
        // If the marker were painted over the digits, hiding its symbol would uncover black pixels
        // and raise the count. Equal counts mean that the digits were not covered.
        const int seen = blackPixels();
        marker.getSymbol()->setVisible(false);
        EXPECT_EQ(seen, blackPixels());

        page.chart.getAreaChartProperty()->setUseCustomizeDataLabelColor(false);
        page.layout();
        CqLabel& value = *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(place)->getLabel();
        EXPECT_GT(cqContrast(value.obtainPaintedColor(), {255, 150, 0}), 3.0) << "yellow on orange";
    }
}

// Such as a mark for a target. What the host hides goes with its values, which take no room from others.
TEST(LineChart, showsWhatItsHostAddsAndHidesWhatItHides)
{
    for (const std::size_t view : {0, 1}) {
        LinePage page(table({value("a", {50, 40}, Line), value("b", {50, 20}, SecondaryLine)}));
        page.provider.m_colors = {{0, 0, 255}, {0, 255, 0}};
        page.load();
        showLabels(page.chart);
        auto* const mark = new CqObject;
        mark->setBackgroundColor({255, 0, 0});
        page.chart.views()[view]->addChild(mark);
        mark->setRect({100, 100, 20, 20});
        page.layout();
        CqObject& plot = *page.chart.views()[0];
        const CqRect place = plot.translateRectToParent(plot.getBoundingRect(), &page.diagram());
        const auto pixels = [&page, place] {
            PixelCanvas canvas(400, 300);
            page.diagram().paint(canvas.config(), {0, 0, 400, 300});
            std::set<std::string> colors;
            for (int x = place.x; x < cqMaxX(place); ++x)
                for (int y = place.y; y < cqMaxY(place); ++y)
                    colors.insert(canvas.at(x, y));
            return colors;
        };
        const std::string own = view == 0 ? "0000ff" : "00ff00", other = view == 0 ? "00ff00" : "0000ff";
        EXPECT_TRUE(pixels().contains("ff0000"));
        EXPECT_TRUE(pixels().contains(own) && pixels().contains(other));
        // The values stay in the table while their lines are hidden. Both labels of the other view
        // must then show, since hidden lines no longer claim places, not even at the first
        // category, where both have 50.
        page.lines(view).setVisible(false);
        page.layout();
        EXPECT_FALSE(pixels().contains(own));
        EXPECT_TRUE(pixels().contains(other));
        EXPECT_EQ(shownLabels(page.lines(1 - view)), "11 ");
    }
}

// Those of an even paler one were dark.
TEST(LineChart, writesFiguresInTheColorOfAGreySeriesAsDarkAsOthers)
{
    // The point keeps the grey of the series, while its label has to reach a contrast above 3 to
    // white. The paler the series, the further the label has to depart from it.
    for (const int grey : {170, 195, 210}) {
        LinePage page(table({value("a", {5, 3}, Line)}));
        page.provider.m_colors = {{grey, grey, grey}};
        page.load();
        showLabels(page.chart);
        page.layout();
        CqLinePoint& point = *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(0);
        EXPECT_EQ(point.getColor(), CqColor(grey, grey, grey));
        EXPECT_GT(cqContrast(point.getLabel()->obtainPaintedColor(), {255, 255, 255}), 3.0) << grey;
    }
}

// A colour for both of them could hardly be read on the dark page.
TEST(LineChart, choosesNoColorForAMarkerBesideTheDigits)
{
    int shown = 0;
    for (double other = 70; other < 98; other += 0.25) { // below the figure of "b", which has no room above
        LinePage page(table({value("a", {0, other}, Line), value("b", {100, 98}, Line)}));
        page.provider.m_colors = {{91, 192, 242}, {110, 204, 90}};
        page.diagram().setBackgroundColor({20, 24, 30});
        page.load();
        showLabels(page.chart);
        page.layout();
        const auto placeOf = [&page](CqObject& node) {
            return node.getParent()->translateRectToParent(node.getRect(), &page.diagram());
        };
        CqLinePoint& point = *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(1);
        CqLabel& value = *point.getLabel();
        const CqRect label = placeOf(value);
        const CqRect marker = placeOf(*page.lines().getLineSegmentAtIndex(1)->getPointAtIndex(1));
        // Leaves the middle half of the label's height, about where the digits are: of 16 pixels
        // the upper and lower 4 go. A marker that covers a third of it or more may call for
        // another colour, so such charts are skipped.
        const CqRect digits = cqInsetRect(label, 0, label.height / 4);
        const CqRect covered = cqIntersectionRect(marker, digits);
        if (!value.getVisible() || 3 * covered.width * covered.height >= digits.width * digits.height)
            continue;
        ++shown;
        EXPECT_EQ(value.obtainPaintedColor(), point.getColor()) << other;
    }
    EXPECT_GT(shown, 50);
}

// On the areas, the other one is in the way.
TEST(AreaChart, writesItsHighestFigureAboveThePlot)
{
    AreaPage page(table({value("a", {63389041, 50908794, 95593664, 47247859, 51204352, 50179386}, Area),
                         value("b", {94108533, 34239249, 15093940, 20813176, 71909416, 90293680}, Area)}),
                  [](CqAreaChart& chart) {
                      chart.getAreaChartProperty()->setDataDensity(CqChartDataDensity::Compact);
                      chart.setRect({0, 0, 380, 260});
                  });
    showLabels(page.chart);
    page.layout();
    // The peaks are in different categories, a's 95,593,664 in the third and b's 94,108,533 in the
    // first, so neither has to yield to the other. Both lie near the top of the scale, with little
    // of the plot above them.
    for (const std::vector<Figure>& area : figuresOf(page)) {
        const auto highest = std::ranges::min_element(area, {}, [](const Figure& f) { return f.center.y; });
        EXPECT_FALSE(cqIsEmptyRect(highest->label)) << highest->point->getValue();
    }
}

// The page's colour is chosen while the chart lives: each value looks as if it were laid out anew.
TEST(AreaChart, writesLabelsThatCanBeReadOnANewPage)
{
    AreaPage page(
        table({value("a", {50, 20, 80, 30, 70, 10}, Area), value("b", {30, 60, 40, 70, 20, 90}, Area),
               value("c", {4, 5, 4, 6, 5, 6}, SecondaryArea)}));
    page.load();
    page.chart.loadJsonString(R"({"m_valueShownList":[true,true,true]})", nullptr);
    page.layout();
    const auto pixels = [&page] {
        PixelCanvas canvas(400, 300);
        page.diagram().paint(canvas.config(), {0, 0, 400, 300});
        return canvas.pixels();
    };
    // Nothing is laid out between the change of the page's colour and the first picture; the
    // second follows a forced layout. Label colours that were settled at layout would make the two
    // differ.
    for (const CqColor color : {CqColor(20, 24, 30), CqColor(250, 250, 250)}) {
        page.diagram().setBackgroundColor(color);
        const auto live = pixels();
        page.chart.views()[0]->setRequireToVerifyLayout(true);
        page.layout();
        EXPECT_TRUE(live == pixels()) << color.R;
    }
}

TEST(LineChart, exportsNoMarksOfThePointer)
{
    LinePage page(table({value("a", std::vector<double>(16, 460e3), Line)}));
    showLabels(page.chart);
    page.layout();
    const auto pixels = [&page](CqPaintDestination destination) {
        PixelCanvas canvas(400, 300);
        canvas.config()->destination = destination;
        page.diagram().paint(canvas.config(), {0, 0, 400, 300});
        return canvas.pixels();
    };
    const auto before = pixels(CqPaintDestination::Png);
    const std::size_t hidden = shownLabels(page.lines()).find('0');
    CqLinePoint& point = *page.lines().getLineSegmentAtIndex(0)->getPointAtIndex(hidden);
    // The highlight falls on a label that had given way to its neighbours. The window has to show
    // the difference, the PNG must look as before, and painting the PNG must not alter the next
    // picture for the window.
    page.lines().setHighlightedForPoint(&point, true);
    page.layout();
    const auto inWindow = pixels(CqPaintDestination::Window);
    EXPECT_TRUE(inWindow != before);
    EXPECT_TRUE(pixels(CqPaintDestination::Png) == before);
    EXPECT_TRUE(pixels(CqPaintDestination::Window) == inWindow);
}

// Half of a marker on the axis lies below it.
TEST(LineChart, repaintsAllOfItsMarkers)
{
    // Three of the points lie on the axis, and no tick labels stand below it. The lower halves of
    // their markers then reach out of the plot, where a repaint limited to the plot would cut them
    // off.
    LinePage page(table({value("a", {0, 10, 0, 0}, Line)}),
                  [](CqLineChart& chart) { chart.getXAxisProperty()->setShowTickLabels(false); });
    CqView view;
    const ViewWindow host(&view, 400, 300);
    page.addView(view);
    // Markers are shown first and then taken away, since remains of them would be wrong too. The
    // window repaints its dirty area, and a difference of 0 from a full painting means that this
    // area was large enough.
    for (const bool showsMarkers : {true, false}) {
        page.chart.getLineChartProperty()->setShowMarker(showsMarkers);
        page.diagram().flushDirtyRect();
        CqDesktop::run();
        EXPECT_EQ(host.differenceToPaintingAnew(page.diagram()), 0);
    }
}

// Reads the settings of one chart into another that has different data, whose name and values must
// stay. The second axis's settings travel too, although neither chart has a line on it.
TEST(LineChart, readsItselfBack)
{
    LinePage saved(table({value("a", {3, 1}, Line)}), [](CqLineChart& chart) {
        chart.getLineChartProperty()->setLineStyle(CqAxisChartLineStyle::Dash);
        chart.getLineChartProperty()->setDataStyle(CqChartDataStyle::Continuous);
        chart.getLineChartProperty()->setShowDataLabels(false);
        chart.getSecondaryYAxisProperty()->setTitleValue("right");
        chart.getSecondaryYAxisDataFormat()->setDecimals(4);
    });
    LinePage live(table({value("x", {1, 2, 3}, Line)}));
    CqJsonObjectFactory factory;
    EXPECT_TRUE(live.chart.loadJsonString(saved.chart.obtainJsonString(), &factory));
    live.layout();
    EXPECT_EQ(live.text(), "x 1 2 3 ") << "data are the provider's";
    const CqLineChartProperty& property = *live.chart.getLineChartProperty();
    EXPECT_EQ(property.getLineStyle(), CqAxisChartLineStyle::Dash);
    EXPECT_EQ(property.getDataStyle(), CqChartDataStyle::Continuous);
    EXPECT_FALSE(property.getShowDataLabels());
    EXPECT_FALSE(property.getShowDataLabelPercentages()) << "hidden labels stay hidden";
    // This text leaves out what equals the defaults, so the fresh chart has to get the rest from
    // its own. Labels that are switched off must keep their percentages off by this way as well.
    CqLineChart fresh;
    fresh.loadJsonString(saved.chart.obtainJsonStringNoDefaults(), &factory);
    EXPECT_FALSE(fresh.getLineChartProperty()->getShowDataLabelPercentages());
    EXPECT_EQ(live.chart.getSecondaryYAxisProperty()->getTitleValue(), "right");
    EXPECT_EQ(live.chart.getSecondaryYAxisDataFormat()->getDecimals(), 4);
}

// Many points are kept as pixels. What changes them shows at once.
TEST(LineChart, showsManyPointsAsIfPaintedAnew)
{
    // The largest product, 1499 * 7919, is below 12 million and fits an int. The values jump about
    // between 0 and 999, so a picture that is shifted or out of date shows clearly.
    std::vector<double> noise;
    for (int i = 0; i < 1500; ++i)
        noise.push_back(i * 7919 % 1000);
    for (const bool isStacked : {false, true}) {
        AreaPage page(table({value("a", noise, Area), value("b", noise, Area)}), [&](CqAreaChart& chart) {
            chart.setIsStacked(isStacked);
            chart.setShowHint(false);
            chart.getAreaChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        });
        page.provider.m_colors.clear();
        CqView view;
        const ViewWindow host(&view, 400, 300);
        page.addView(view);
        // The window repaints only what was marked as dirty, so a change that failed to mark its
        // area would show up here as a difference from the full painting.
        const auto compare = [&](const std::string& when) {
            page.layout();
            page.diagram().flushDirtyRect();
            CqDesktop::run();
            EXPECT_LE(host.differenceToPaintingAnew(page.diagram()), 6) << when; // blended in another order
        };
        compare("at first");
        for (const int x : {150, 151, 250}) {
            CqDesktop::movePointer(x, 150);
            compare("at " + std::to_string(x));
        }
        EXPECT_NE(page.lines().getReferenceLineRect(), CqRect());
        page.chart.getAreaChartProperty()->setLineColorSeries({{0, 0, 0}, {255, 0, 0}});
        compare("with other colours");
        EXPECT_EQ(page.lines().getLineSegmentAtIndex(0)->getColor(), CqColor(0, 0, 0));
        CqColor color;
        page.chart.obtainLegendSymbolColor(1, color);
        EXPECT_EQ(color, CqColor(255, 0, 0));
        page.lines().getLineSegmentAtIndex(0)->setVisible(false);
        page.lines().invalidate();
        compare("with one of them");
        page.chart.getAreaChartProperty()->setDataDensity(CqChartDataDensity::Loose);
        compare("with few points in view");
    }
}

// On the chart, on the axis, or taken over from another chart.
TEST(AreaChart, hasThePartsOfAStackFromTheFirstLoadOn)
{
    const SampleAxisTable data =
        table({value("a", {1, 2}, Area), value("b", {1, 2}, Area), value("c", {300, 400}, SecondaryArea)});
    const std::function<void(CqAreaChart&)> ways[] = {
        [](CqAreaChart& chart) { chart.setIsStacked(true); },
        [](CqAreaChart& chart) { chart.getYAxisProperty()->setIsStacked(true); },
        [](CqAreaChart& chart) {
            // This chart is gone when the function returns, so whatever the other one takes over
            // has to be a copy.
            CqAreaChart other;
            other.setIsStacked(true);
            chart.customResetProperties(CqChartResetType::All, &other);
        }};
    for (const auto& stack : ways) {
        AreaPage early(data, [&stack](CqAreaChart& chart) { stack(chart); });
        AreaPage live(data);
        // Unstacked there are three legend cells. In a stack, the value of the second axis has no
        // view, no legend cell and no column for its axis; taking the setting back on the left
        // axis alone must bring the second view again.
        EXPECT_EQ(live.chart.obtainLegendCellSize(), 3u);
        stack(live.chart);
        live.layout();
        for (AreaPage* page : {&early, &live}) {
            EXPECT_TRUE(page->chart.getIsStacked());
            EXPECT_EQ(page->chart.views().size(), 1u);
            EXPECT_EQ(page->chart.getStructure()->obtainGridSize().width, 2);
            EXPECT_EQ(page->chart.obtainLegendCellSize(), 2u);
        }
        live.chart.getYAxisProperty()->setIsStacked(false);
        live.layout();
        EXPECT_EQ(live.chart.views().size(), 2u);
    }
}

// The left one decides. What the other one has been told with it may have stayed.
TEST(AreaChart, pilesUpNothingOnASecondAxis)
{
    AreaPage page(
        table({value("a", {1}, Area), value("b", {300}, SecondaryArea), value("c", {400}, SecondaryArea)}),
        [](CqAreaChart& chart) {
            chart.setIsStacked(true);
            chart.getYAxisProperty()->setIsStacked(false);
        });
    // With the stack turned off on the left axis, the second axis must not pile up either: its
    // maximum is 400 and not 300 + 400 = 700.
    EXPECT_EQ(page.chart.obtainAxisCacheData(page.chart.getSecondaryYAxisProperty())->m_axisMaxValue, 400.0);
}

TEST(AreaChart, stacksValuesByTheirSign)
{
    const SampleAxisTable data =
        table({value("a", {10, -3}, Area), value("b", {30, 4}, Area), value("c", {60, -5}, Area)});
    /// The values of the axis that the lines run through.
    const auto heights = [](AreaPage& page) {
        // Turns pixels back into values: the offset from the top of the plot, scaled by the axis
        // range over the plot's height, is taken from the maximum. With an axis from -20 to 100 on
        // 240 pixels, an offset of 180 gives 100 - 90 = 10. Rounding makes up for centers in whole
        // pixels.
        std::ostringstream text;
        const CqRect plot = page.lines().getPaintRect();
        const double min = page.chart.views()[0]->getYAxisCacheData()->m_axisMinValue;
        const double max = page.chart.views()[0]->getYAxisCacheData()->m_axisMaxValue;
        for (std::size_t i = 0; i < 3; ++i)
            for (const CqLinePoint* point : page.lines().getLineSegmentAtIndex(i)->getPoints())
                text << std::round(max - (point->getCenter().y - plot.y) * (max - min) / plot.height) << ' ';
        return text.str();
    };
    AreaPage page(data, [](CqAreaChart& chart) { chart.setIsStacked(true); });
    // Gains and losses pile up apart from each other. In the second category 4 starts at 0 and not
    // at -3, and -5 goes on from -3 to -8. The first category simply adds up to 10, 40 and 100.
    EXPECT_EQ(heights(page), "10 -3 40 4 100 -8 ");
    EXPECT_EQ(page.chart.views().size(), 1u) << "there is one axis only";

    page.chart.getYAxisProperty()->setIs100PercentStacked(true);
    page.layout();
    // In percent the magnitudes count. The second category has 3 + 4 + 5 = 12, so its lines run at
    // 3 / 12 = 25, 7 / 12 = 58 and 100, and its losses no longer go below zero.
    EXPECT_EQ(heights(page), "10 25 40 58 100 100 ");

    page.chart.setIsStacked(false);
    page.load();
    EXPECT_EQ(page.chart.views().size(), 2u);
    // Out of the stack, the lines are ordered by their averages of 27.5, 17 and 3.5; the stack had
    // them in the order of the table.
    EXPECT_EQ(page.text(), "c 60 -5 b 30 4 a 10 -3 ");

    // The axis's own setting says the same.
    CqJsonObjectFactory factory;
    page.chart.loadJsonString(R"({"m_isStacked_YAXIS":true})", &factory);
    EXPECT_TRUE(page.chart.getIsStacked());
}

// On the profit, it would be taken for a part of it.
TEST(AreaChart, writesALossWithoutHeightBelowZero)
{
    AreaPage page(table({value("profit", {5000, 5100}, Area), value("loss", {-2, -1}, Area)}),
                  [](CqAreaChart& chart) { chart.setIsStacked(true); });
    showLabels(page.chart);
    page.layout();
    // Beside 5000, losses of 2 and 1 are less than a pixel high, so their points lie practically
    // on the base line. A label's y counts from its point, so a positive one puts it on the lower
    // side, away from the profit.
    CqLineSegment& losses = *page.lines().getLineSegmentAtIndex(1);
    for (CqLinePoint* const point : losses.getPoints()) {
        ASSERT_TRUE(point->getLabel()->getVisible());
        EXPECT_GT(point->getLabel()->getRect().y, 0) << point->getValue();
    }
}

// 190 and 191 are no 190191.
TEST(AreaChart, keepsTheFiguresOfALayerApart)
{
    AreaPage page(table({value("a", {190, 191, 192, 193, 194, 195, 196, 197, 198, 199}, Area),
                         value("b", std::vector(10, 300.0), Area)}),
                  [](CqAreaChart& chart) { chart.setIsStacked(true); });
    showLabels(page.chart);
    for (int width = 290; width < 400; ++width) {
        page.chart.setRect({0, 0, width, 260});
        page.layout();
        CqRect previous;
        for (CqLinePoint* const point : page.lines().getLineSegmentAtIndex(0)->getPoints()) {
            if (!point->getLabel()->getVisible())
                continue;
            const CqRect figure = point->translateRectToParent(point->getLabel()->getRect(), &page.diagram());
            // Labels whose tops differ by less than a third of their height are read as one row,
            // below 5 pixels for a height of 15. Hidden ones are skipped, so the gap is that to
            // the last figure shown.
            const bool areInOneRow = std::abs(figure.y - previous.y) < figure.height / 3;
            EXPECT_TRUE(!areInOneRow || figure.x - cqMaxX(previous) >= 3) << width;
            previous = figure;
        }
    }
}

// "b" lies on "a" where its values put it, "a" has no height there, and no name.
TEST(AreaChart, leavesNoHoleInAStack)
{
    SampleAxisTable data = table({value("a", {10, 10, 10}, Area), value("b", {20, 20, 20}, Area)});
    data.nulls = {{0, 1}};
    for (const bool isFilledByHost : {false, true}) {
        // In a stack it makes no difference whether the host has filled the missing cell. A plain
        // line would drop the point of such a gap, but here the area above needs something to rest
        // on.
        data.gaps = isFilledByHost ? data.nulls : std::set<CqIndexPath>();
        AreaPage page(data, [](CqAreaChart& chart) { chart.setIsStacked(true); });
        const CqLineSegment& a = *page.lines().getLineSegmentAtIndex(0);
        const CqLineSegment& b = *page.lines().getLineSegmentAtIndex(1);
        ASSERT_EQ(a.getPoints().size(), 3u);
        // The missing value keeps a point at the x of b and on the base line, truncated because
        // centers are whole pixels. b then reaches 20 there instead of 30, which is the greater y
        // in the comparison below.
        EXPECT_EQ(a.getPointAtIndex(1)->getCenter(),
                  CqPoint(b.getPointAtIndex(1)->getCenter().x, cqTruncToInt(a.getZeroReference())));
        EXPECT_FALSE(a.getPointAtIndex(1)->getVisible());
        EXPECT_LT(b.getPointAtIndex(0)->getCenter().y, b.getPointAtIndex(1)->getCenter().y);
        page.chart.views()[0]->highlight(at(b.getPointAtIndex(1)->getCenter()));
        const CqHintInfo hint = page.chart.getHintInfo();
        ASSERT_EQ(hint.rowInfos.size(), 2u);
        EXPECT_EQ(hint.rowInfos[0].category, "b");
    }
}

// "Sales, year to date" in September.
TEST(AreaChart, endsAStackWhereNobodyHasData)
{
    SampleAxisTable data =
        table({value("a", {10, 10, 0, 0, 10}, Area), value("b", {20, 20, 0, 0, 20}, Area)});
    // Categories 2 and 3 have no value in either area and break the stack. Category 4 lacks that
    // of b alone, which counts as 0 on top of a.
    data.nulls = {{0, 2}, {0, 3}, {1, 2}, {1, 3}, {1, 4}};
    AreaPage page(data, [](CqAreaChart& chart) { chart.setIsStacked(true); });
    EXPECT_EQ(page.text(), "a 10 10 - - 10 b 20 20 - - 0 ") << "b is flat beside the last value of a";

    // The two empty categories now get no points, so the areas pass straight from category 1 to 4.
    // The missing value of b beside a's 10 still reads 0.
    data.gaps = data.nulls; // the host has filled the rows
    page.provider.m_table = data;
    page.load();
    EXPECT_EQ(page.text(), "a 10 10 10 b 20 20 0 ");
}

// Two areas through the middle, the red one flatter, whichever way their axes run.
TEST(AreaChart, showsEachStackedAreaOutsideOfThoseBefore)
{
    for (const auto orientation : {CqLineOrientation::Vertical, CqLineOrientation::Horizontal}) {
        for (const bool isReversed : {false, true}) {
            CqLines lines;
            lines.setRect({0, 0, 100, 100});
            lines.setOrientation(orientation);
            lines.setUseStack(true);
            lines.setDrawLine(false);
            lines.setDrawArea(true);
            // Both lines cross the base line in the middle, at (50, 50). Red runs from 20 to 80
            // and blue from 2 to 98, so on either side of the middle red lies within blue.
            const struct
            {
                CqColor color;
                int top;
            } areas[] = {{{255, 0, 0}, 20}, {{0, 0, 255}, 2}};
            for (const auto& [color, top] : areas) {
                CqLineSegment* const area = lines.addLineSegment();
                area->setRect({0, 0, 100, 100});
                area->setColor(color);
                area->setZeroReference(50);
                area->addPoint({isReversed ? 100 : 0, top}, 0);
                area->addPoint({isReversed ? 0 : 100, 100 - top}, 1);
            }
            lines.update();
            PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 100, 100));
            lines.paint(canvas.config(), {0, 0, 100, 100});
            // Undoes the mirroring and, for the horizontal orientation, the exchange of x and y,
            // so one set of expectations serves the four combinations. Pixels count from 0 to 99,
            // hence 99 - x.
            const auto at = [&](int x, int y) {
                x = isReversed ? 99 - x : x;
                return orientation == CqLineOrientation::Vertical ? canvas.at(x, y) : canvas.at(y, x);
            };
            // At x = 10 blue runs at 2 + 0.1 * 96 = 11.6 and red at 20 + 0.1 * 60 = 26. So 5 lies
            // above both, 18 between them, and 40 between red and the base line.
            EXPECT_EQ(at(10, 5), "000000");
            EXPECT_EQ(at(10, 18), "000099");
            EXPECT_EQ(at(10, 40), "990000") << "nothing of the second one shines through";
            // At x = 80 red is at 68 and blue at 78.8, so 60 lies between the base line and red,
            // and 73 between the two lines.
            EXPECT_EQ(at(80, 60), "990000") << "below the base line neither";
            EXPECT_EQ(at(80, 73), "000099");

            // Many programs show an SVG's clips by the other rule.
            std::string text;
            // The string is declared before the canvas and so outlives it, as cairo writes into it
            // through the callback until the surface is finished.
            PixelCanvas document(cairo_svg_surface_create_for_stream(
                [](void* text, const unsigned char* data, unsigned int length) {
                    static_cast<std::string*>(text)->append(reinterpret_cast<const char*>(data), length);
                    return CAIRO_STATUS_SUCCESS;
                },
                &text, 100, 100));
            lines.paint(document.config(), {0, 0, 100, 100});
            // Writes the rest of the document, so the string has to be searched after this.
            cairo_surface_finish(document.surface());
            // A clip has to be there without naming the even-odd rule, so its shape must come out
            // right by the nonzero rule, which is SVG's default.
            EXPECT_NE(text.find("clipPath"), std::string::npos);
            EXPECT_EQ(text.find("evenodd"), std::string::npos);
        }
    }
}

/*
 * Moves the pointer, or a highlight that comes from a linked chart, over axis charts and compares
 * what the tooltip or the menu tells with the data behind that place. Most tables let a figure
 * give away its origin: a datum is the number of its category, or a peak is what differs from a
 * level. The templates build a page for a chart class, sweep it pixel by pixel or name an element,
 * and return or check the hints that they collect.
 */
#include "charts/axis/AxisChartPage.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqTornadoChart.h"
#include "charts/line/CqAreaChart.h"
#include "charts/line/CqLineBarChart.h"
#include "charts/line/CqLineChart.h"
#include "charts/line/CqLineChartProperty.h"
#include "foundation/CqGeometry.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "host/ViewWindow.h"
#include "render/PixelCanvas.h"
#include "widgets/CqVirtualScrollView.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <set>

namespace
{

using enum CqAxisChartType;

/// Each datum is the number of its category.
SampleAxisTable counting(std::size_t count, const std::vector<CqAxisChartType>& types)
{
    std::vector<double> numbers;
    for (std::size_t i = 0; i < count; ++i)
        numbers.push_back(static_cast<double>(i));
    std::vector<SampleAxisTable::Value> values;
    // The values share the same numbers, so a tooltip has the same figure in each row. Two types
    // give the labels "value 0" and "value 1".
    for (const CqAxisChartType type : types)
        values.push_back(value("value " + std::to_string(values.size()), numbers, type));
    return table(values);
}

template<class Chart>
class Open : public Chart
{
public:
    using Chart::getAxisChartDataViews;
    using Chart::obtainScrollViews;
};

/// The figures that a chart tells of an element of a linked one.
template<class Chart>
std::string tellLinked(Chart& chart, const std::string& name, const CqIndexPath& place)
{
    // The element names its category twice, by text and by index path, and the chart has to bring
    // both together. The result has a space behind each figure, as in "8 8 " for two values, and
    // is empty where the chart has no hint.
    CqAxisChartDataPath element;
    element.m_rawValue = name;
    element.m_indexPath = place;
    chart.linkedHighlightClear(&element, nullptr); // else the same one again is no news
    chart.linkedHighlight(&element, false, nullptr);
    std::string told;
    for (const CqHintRowInfo& row : chart.getHintInfo().rowInfos)
        told += row.value + " ";
    return told;
}

SampleAxisTable weekdays(std::size_t count, const std::vector<CqAxisChartType>& types)
{
    SampleAxisTable days = counting(count, types);
    // Each name takes four characters with its space: day 8 gives 8 % 7 * 4 = 4, which is where
    // "Tue" begins.
    for (std::size_t i = 0; i < count; ++i)
        days.categories[i] = std::string("Mon Tue Wed Thu Fri Sat Sun").substr(i % 7 * 4, 3);
    return days;
}

template<class Chart>
void expectDaysOfTheirOwnWeek(const char* name, const std::vector<CqAxisChartType>& types)
{
    AxisChartPage<Open<Chart>> page(weekdays(14, types));
    const auto figuresOf = [&types](const char* figure) {
        std::string all;
        for (std::size_t i = 0; i < types.size(); ++i)
            all += std::string(figure) + " ";
        return all;
    };
    const struct
    {
        CqIndexPath place;
        // Within 14 days "Tue" is at 1 and at 8. An index that has this name decides between them;
        // one that belongs to another day (2 is "Wed"), lies beyond the data (99) or is absent
        // leads to the last of that name, 8.
        const char* told;
    } cases[] = {{{0, 1}, "1"}, {{0, 8}, "8"}, {{0, 2}, "8"}, {{0, 99}, "8"}, {{}, "8"}};
    for (const auto& c : cases)
        EXPECT_EQ(tellLinked(page.chart, "Tue", c.place), figuresOf(c.told))
            << name << " " << (c.place.empty() ? -1 : static_cast<int>(c.place.back()));
    // Of 70 days, 64 is a Tuesday as well (64 % 7 = 1), but lies outside the view at first. The
    // chart must then tell nothing, rather than turn to day 1 or 8.
    AxisChartPage<Open<Chart>> scrolled(weekdays(70, types));
    EXPECT_EQ(tellLinked(scrolled.chart, "Tue", {0, 64}), "") << name << ": others are in view";
}

/// Beside a total that returns take away from, shares would be those of a sum that nobody sees.
template<class Chart>
void expectSharesOfATotal(const char* name, CqAxisChartType type)
{
    const auto stack = [](CqAxisProperty& y) { y.setIsStacked(true); };
    const auto stackTo100 = [](CqAxisProperty& y) {
        y.setIsStacked(true);
        y.setIs100PercentStacked(true);
    };
    const struct
    {
        std::vector<double> amounts;
        std::function<void(CqAxisProperty&)> set;
        // Shares come with a stack whose amounts have one sign: 30 of 40 are 75%, and so are -30
        // of -40. With 30 and -10 they are left out, while -1e-13 counts as zero and does not
        // prevent them. A stack to 100% takes shares of the absolute amounts, 30 / (30 + 10), and
        // so keeps them beside a total of 20.
        const char* told;
    } cases[] = {
        {{30, 10}, stack, "30 (75.00%) 10 (25.00%) Total: 40 "},
        {{-30, -10}, stack, "-30 (75.00%) -10 (25.00%) Total: -40 "},
        {{30, -10}, stack, "30 -10 Total: 20 "},
        {{30, -1e-13}, stack, "30 (100.00%) 0 (0.00%) Total: 30 "},
        {{30, -10}, stackTo100, "30 (75.00%) -10 (25.00%) Total: 20 "},
        {{30, -10}, [](auto&) {}, "30 -10 "},
    };
    for (const auto& c : cases) {
        AxisChartPage<Open<Chart>> page(
            table({value("a", {c.amounts[0]}, type), value("b", {c.amounts[1]}, type)}),
            [&c](Chart& chart) { c.set(*chart.getYAxisProperty()); });
        EXPECT_EQ(tellLinked(page.chart, "c0", {0, 0}), c.told) << name;
    }

    // Here one value is split into two groups, with 30 for "Tea" and -10 for "Rice". Stacking is
    // not set, yet a total is expected, and again no shares.
    SampleAxisTable split = table({value("Sales", {0}, type)});
    split.groups = {"Tea", "Rice"};
    split.groupsOfCategories = {{0, 1}};
    split.values[0].data = {{30, -10}};
    AxisChartPage<Open<Chart>> page(split);
    EXPECT_EQ(tellLinked(page.chart, "c0", {0, 0}), "30 -10 Total: 20 ") << name << ", split by groups";
}

/// In a chart of 60 categories: the pointer and linked charts find what shows, and nothing else.
template<class Chart>
void expectOnlyWhatIsInView(const char* name, const std::vector<CqAxisChartType>& types,
                            bool isUpright = true)
{
    const SampleAxisTable data = counting(60, types);
    AxisChartPage<Open<Chart>> page(data, [isUpright](Chart& chart) { chart.setIsYAxisVertical(isUpright); });
    CqVirtualScrollView& scrollView = *page.chart.obtainScrollViews().at(0);
    for (int offset = 0; offset < 100; offset += 7) {
        isUpright ? scrollView.setContentOffsetX(offset) : scrollView.setContentOffsetY(offset);
        // The layout has to follow the new offset before the plot's rectangle is read, as the
        // pixels below are counted from it.
        page.layout();
        CqAxisChartDataView& view = *page.chart.getAxisChartDataViews().back();
        const CqRect plot = view.translateRectToParent(view.getBoundingRect(), &page.chart);
        const int start = isUpright ? plot.x : plot.y;
        const int length = isUpright ? plot.width : plot.height;
        std::set<std::string> pointed, linked;
        for (int i = 1; i < length; ++i) { // the first pixel may lie before the first bar
            page.chart.highlight(
                at(isUpright ? CqPoint(start + i, cqMidY(plot)) : CqPoint(cqMidX(plot), start + i)));
            const CqHintInfo hint = page.chart.getHintInfo();
            // An upright chart has a row for each value of the category. In a lying one the hint
            // has a single row, also for a tornado with its two values.
            EXPECT_EQ(hint.rowInfos.size(), isUpright ? types.size() : 1u)
                << name << " at " << i << " of " << offset;
            pointed.insert(hint.title);
            // The condition is the part behind the semicolon: the middle of the highlight is
            // checked where the last value is not a bar, as a bar that is cut by the edge may have
            // its middle outside the plot.
            if (const double mark = cqMidDoubleX(view.obtainHighlightRect()); types.back() != Bar) {
                EXPECT_TRUE(0 <= mark && mark <= length) << name << " at " << i << " of " << offset;
            }
        }
        // A linked chart may name any of the 60 categories. Those that get an answer must be the
        // ones that the pointer found, so neither way may reach more than the other.
        for (std::size_t i = 0; i < 60; ++i)
            if (!tellLinked(page.chart, data.categories[i], {0, i}).empty())
                linked.insert(data.categories[i]);
        EXPECT_EQ(pointed, linked) << name << " at " << offset;
    }
}

/// "tooltip, none": whether a linked chart still has its tooltip after a repaint, and after it has scrolled.
template<class Chart>
std::string scrollLinked(CqAxisChartType type)
{
    AxisChartPage<Open<Chart>> page(counting(60, {type}));
    CqView view;
    const ViewWindow host(&view, 400, 300);
    page.addView(view);
    page.diagram().registerGlobalControlSpaceEventDiagram();
    // Repaints the window and works off pending messages, then draws the diagram of the global
    // control space on an empty canvas. The tooltip is drawn there, so a canvas that still equals
    // a blank one means that there is none.
    const auto look = [&page] {
        page.diagram().invalidate();
        page.diagram().flushDirtyRect();
        CqDesktop::run();
        PixelCanvas canvas(400, 300);
        page.diagram().getGlobalControlSpaceEventDiagram()->paint(canvas.config(), {0, 0, 400, 300});
        return canvas.pixels() == PixelCanvas(400, 300).pixels() ? "none" : "tooltip";
    };
    CqAxisChartDataPath path;
    auto* const element = new CqAxisChartDataPath;
    element->m_rawValue = "c5";
    path.m_subPaths = {element};
    page.chart.linkedHighlight(&path, true, &view);
    // Has to be kept before the scroll, since look() tells the state at the time of the call.
    const std::string before = look();
    page.chart.obtainScrollViews().at(0)->setContentOffsetX(30);
    return before + ", " + look();
}

/// All of the data are in view, however many there are.
void compress(CqBarChart& chart)
{
    // The overloads are needed because the density lies behind different getters. The templates
    // below call compress() without knowing the class; ScaleChart takes this one through its base.
    chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
}
void compress(CqLineBarChart& chart)
{
    chart.getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
}
void compress(CqLineChart& chart)
{
    chart.getLineChartProperty()->setDataDensity(CqChartDataDensity::Compact);
}
void compress(CqAreaChart& chart)
{
    chart.getAreaChartProperty()->setDataDensity(CqChartDataDensity::Compact);
}

/// Level data with a few peaks, each of another height.
SampleAxisTable peaks(double level, double peak, CqAxisChartType type)
{
    std::vector<double> numbers(8760, level);
    // The last peak is at 431 * 19 + 100 = 8289, within the 8760 values. The heights go from peak
    // + 0.01 to peak + 0.20, so with a whole level and peak a figure with a decimal point must be
    // a peak, which countPeaks relies on.
    for (std::size_t i = 0; i < 20; ++i)
        numbers[431 * i + 100] = peak + static_cast<double>(i + 1) / 100.0;
    return table({value("a", numbers, type)});
}

class ScaleChart : public CqBarChart
{
public:
    ScaleChart() { getBarChartProperty()->setDataStyle(CqChartDataStyle::Continuous); }
};

/// Goes over the whole chart, and hands over the tooltip of each column or row of pixels that has one.
template<class Chart>
void sweep(Chart& chart, bool isDown, const std::function<void(int, const CqHintInfo&)>& see)
{
    // Upright charts are crossed at a height of 100, lying ones at x = 200. Places without a row
    // in their hint are left out, so callers can rely on at least one.
    for (int place = 0; place < (isDown ? 300 : 400); ++place) {
        chart.highlight(at(isDown ? CqPoint(200, place) : CqPoint(place, 100)));
        if (const CqHintInfo hint = chart.getHintInfo(); !hint.rowInfos.empty())
            see(place, hint);
    }
}

/// What is wrong with the tooltips, and how many there were.
template<class Chart>
std::pair<std::string, int> findMixtures(const SampleAxisTable& data, bool isUpright = true)
{
    AxisChartPage<Chart> page(data, [isUpright](Chart& chart) {
        compress(chart);
        chart.setIsYAxisVertical(isUpright);
    });
    std::pair<std::string, int> found;
    sweep(page.chart, !isUpright, [&found](int place, const CqHintInfo& hint) {
        ++found.second;
        for (const CqHintRowInfo& row : hint.rowInfos) {
            std::string category = "c" + row.value;
            // Figures come with separators: "c1,234" has to become "c1234" to match the title.
            // This needs data from counting(), where figure and category number agree.
            std::erase(category, ',');
            if (category != hint.title)
                found.first = std::to_string(place) + ": " + hint.title + " has " + row.value;
        }
    });
    return found;
}

/// How many of the peaks the tooltips tell.
template<class Chart>
std::size_t countPeaks(const SampleAxisTable& data, bool isUpright = true)
{
    AxisChartPage<Chart> page(data, [isUpright](Chart& chart) {
        compress(chart);
        chart.setIsYAxisVertical(isUpright);
    });
    std::set<std::string> told;
    sweep(page.chart, !isUpright, [&told](int, const CqHintInfo& hint) {
        for (const CqHintRowInfo& row : hint.rowInfos)
            if (row.value.find('.') != std::string::npos)
                told.insert(hint.title);
    });
    return told.size();
}

} // namespace

TEST(PointedCategory, isOneForAllValuesOfAChart)
{
    // 3000 categories share at most 400 pixels, so a pixel stands for several, while 7 leave many
    // pixels for each.
    for (const std::size_t count : {7, 365, 3000}) {
        const auto expectOne = [count](const char* name, const std::pair<std::string, int>& found) {
            EXPECT_EQ(found.first, "") << name << " with " << count;
            // The text of faults is also empty where no tooltip comes at all; the number of
            // tooltips rules that out.
            EXPECT_GT(found.second, 150) << name << " with " << count;
        };
        expectOne("lines with bars", findMixtures<CqLineBarChart>(counting(count, {Bar, Line, Line})));

        // The host fills gaps, and the second line begins later.
        SampleAxisTable filled = counting(count, {Line, SecondaryLine});
        // Every other category has a gap, by turns in the first and the second value: 0 in the
        // first, 2 in the second, 4 in the first.
        for (std::size_t i = 0; i < count; i += 2)
            filled.gaps.insert({(i / 2) % 2, i});
        for (std::size_t i = 0; i < count / 3; ++i)
            filled.nulls.insert({1, i});
        expectOne("two value axes", findMixtures<CqLineChart>(filled));
        for (SampleAxisTable::Value& value : filled.values)
            value.type = value.type == Line ? Area : SecondaryArea;
        expectOne("areas", findMixtures<CqAreaChart>(filled));

        // Bars for what was, a line for what will be.
        SampleAxisTable forecast = counting(count, {Bar, Line});
        // One value is missing in each category: of 7, the line at 0 to 2 and the bars at 3 to 6.
        for (std::size_t i = 0; i < count; ++i)
            forecast.nulls.insert({i < count / 2, i});
        expectOne("a forecast", findMixtures<CqLineBarChart>(forecast));
    }
}

TEST(PointedCategory, isThatOfThePeakThatShows)
{
    // With 8760 data on at most 400 pixels, more than 20 share a pixel, and its tooltip has to
    // tell the peak among them.
    EXPECT_EQ(countPeaks<CqBarChart>(peaks(5, 100, Bar)), 20u);
    EXPECT_EQ(countPeaks<CqBarChart>(peaks(-5, -100, Bar), false), 20u) << "lying";
    EXPECT_EQ(countPeaks<ScaleChart>(onScale(peaks(5, 100, Bar))), 20u);
    EXPECT_EQ(countPeaks<CqLineChart>(peaks(5, 100, Line)), 20u);
    EXPECT_EQ(countPeaks<CqLineChart>(peaks(100, 5, SecondaryLine)), 20u) << "down";
    EXPECT_EQ(countPeaks<CqAreaChart>(peaks(5, 100, Area)), 20u);
    EXPECT_EQ(countPeaks<CqLineBarChart>(peaks(5, 100, Bar)), 20u);
    EXPECT_EQ(countPeaks<CqLineBarChart>(peaks(5, 100, Line)), 20u);
    for (const bool isLine : {false, true}) {
        SampleAxisTable both = peaks(5, 100, isLine ? Line : Bar);
        both.values.push_back(value("level", std::vector<double>(8760, 50), isLine ? Bar : Line));
        EXPECT_EQ(countPeaks<CqLineBarChart>(both), 20u) << "beside another value";
    }
}

// Wherever one shows, its figure can be read.
TEST(PointedCategory, isThatOfTheBarInThePixel)
{
    for (const std::size_t count : {8760, 500, 280, 170}) {
        for (const bool isStacked : {false, true}) {
            std::vector<double> numbers(count, 5);
            // The step keeps the number of peaks at 20 or a little more: 170 gives a step of 8 and
            // 21 peaks, from 3 to 163.
            for (std::size_t i = 3; i < count; i += count / 20)
                numbers[i] = 100;
            AxisChartPage<CqBarChart> page(table({value("a", numbers)}), [isStacked](CqBarChart& chart) {
                compress(chart);
                chart.getYAxisProperty()->setIsStacked(isStacked);
                chart.getYAxisProperty()->setShowGridLine(false);
            });
            PixelCanvas canvas(400, 300);
            page.chart.paint(canvas.config(), {0, 0, 400, 300});
            const CqColor color = page.chart.obtainSeriesColor(Bar, 0);
            char full[8];
            std::snprintf(full, sizeof full, "%02x%02x%02x", color.R, color.G, color.B);
            int peaks = 0;
            sweep(page.chart, false, [&](int x, const CqHintInfo& hint) {
                const bool isPeak = hint.rowInfos.front().value == "100";
                peaks += isPeak;
                const std::string pixel = canvas.at(x, 100); // another colour: a bar that covers a part of it
                // A level bar of 5 does not reach up to this row, so the full colour stands for a
                // peak, and "." for a pixel that was left blank.
                if (pixel == "." || pixel == full) {
                    EXPECT_EQ(isPeak, pixel == full) << x << " of " << count;
                }
            });
            EXPECT_GE(peaks, 20) << count;
        }
    }
}

// Each pixel of the window stands for several of the page.
TEST(PointedCategory, isThatOfThePeakInASmallPicture)
{
    for (const CqAxisChartType type : {Bar, Line}) {
        AxisChartPage<CqLineBarChart> page(peaks(5, 100, type),
                                           [](CqLineBarChart& chart) { compress(chart); });
        CqView view;
        const ViewWindow host(&view, 400, 300);
        page.addView(view);
        // 400 pixels of the page shrink to 160 of the window, so one step of the pointer covers
        // 2.5 of them. The loop up to 200 goes beyond the right edge, and y = 40 is the page's
        // 100.
        ASSERT_TRUE(view.setZoomRatio(0.4, false));
        std::set<std::string> told;
        for (int x = 0; x < 200; ++x) {
            CqDesktop::movePointer(x, 40);
            CqDesktop::run();
            const CqHintInfo hint = page.chart.getHintInfo();
            if (!hint.rowInfos.empty() && hint.rowInfos.front().value != "5")
                told.insert(hint.title);
        }
        EXPECT_EQ(told.size(), 20u) << static_cast<int>(type);
    }
}

TEST(PointedCategory, isThatOfTheMenu)
{
    AxisChartPage<CqBarChart> page(peaks(5, 100, Bar), [](CqBarChart& chart) { compress(chart); });
    CqView view;
    const ViewWindow host(&view, 400, 300);
    page.addView(view);
    const std::string& told = page.noteMenus();
    int peaks = 0;
    sweep(page.chart, false, [&](int x, const CqHintInfo& hint) {
        if (hint.rowInfos.front().value == "5")
            return;
        // The click happens at y = 200 and the hint was taken at 100, which is the same category
        // in an upright chart. A peak told at two pixels would raise the count beyond 20.
        ++peaks;
        CqDesktop::movePointer(x, 200);
        CqDesktop::press(VK_RBUTTON);
        CqDesktop::release(VK_RBUTTON);
        EXPECT_TRUE(told.ends_with(" " + hint.title)) << told << " at " << hint.title;
    });
    EXPECT_EQ(peaks, 20);
}

/// Names the figure that was clicked.
class Figures : public SampleAxisProvider
{
public:
    using SampleAxisProvider::SampleAxisProvider;

    void* obtainDataRightClickContext(CqChartDataUser*, CqChartDataPath* path) override
    {
        // The clicked bar is the first sub-path. Both at() and the cast to a reference throw
        // rather than let a path of another shape pass.
        const auto& bar = *dynamic_cast<CqAxisChartDataPath&>(*path).m_subPaths.at(0);
        const CqIndexPath& figure = bar.m_secondaryIndexPath; // {value, category}
        told = figure.empty() ? "none" : m_table.categories[figure.back()] + " " + std::to_string(figure[0]);
        return nullptr;
    }

    std::string told;
};

// Its bar may begin beside the point that the pixel stands for.
TEST(PointedCategory, isThatOfTheMenuInASmallPicture)
{
    Figures figures(counting(50, {Bar, Bar, Bar}));
    AxisChartPage<CqBarChart> page(figures.m_table, [](CqBarChart& chart) { compress(chart); });
    CqView view;
    const ViewWindow host(&view, 400, 300);
    page.addView(view);
    ASSERT_TRUE(view.setZoomRatio(0.5, false));
    page.chart.setDataProvider(&figures);
    page.load();
    CqDesktop::movePointer(39, 120);
    std::string faults;
    for (int x = 40; x < 130; ++x) {
        CqDesktop::movePointer(x, 120);
        CqDesktop::press(VK_RBUTTON);
        CqDesktop::release(VK_RBUTTON);
        // The space keeps "c1" from matching "c12 0".
        if (!figures.told.starts_with(page.chart.getHintInfo().title + " "))
            faults += std::to_string(x) + ' ';
    }
    EXPECT_EQ(faults, "");
}

// The host scrolls them while the pointer rests elsewhere.
TEST(PointedCategory, takesTheTooltipOfALinkedChartAlong)
{
    EXPECT_EQ(scrollLinked<CqBarChart>(Bar), "tooltip, none");
    EXPECT_EQ(scrollLinked<CqLineChart>(Line), "tooltip, none");
    EXPECT_EQ(scrollLinked<CqLineBarChart>(Bar), "tooltip, none");
}

TEST(PointedCategory, isThatOfTheLinkedElementAlsoWhereNamesRepeat)
{
    expectDaysOfTheirOwnWeek<CqBarChart>("bars", {Bar});
    expectDaysOfTheirOwnWeek<CqTornadoChart>("tornados", {Bar, Bar});
    expectDaysOfTheirOwnWeek<CqLineChart>("lines", {Line, SecondaryLine});
    expectDaysOfTheirOwnWeek<CqAreaChart>("areas", {Area});
    expectDaysOfTheirOwnWeek<CqLineBarChart>("lines with bars", {Bar, Line});
}

TEST(PointedCategory, isInView)
{
    expectOnlyWhatIsInView<CqBarChart>("bars", {Bar});
    expectOnlyWhatIsInView<CqBarChart>("lying bars", {Bar}, false);
    expectOnlyWhatIsInView<CqTornadoChart>("tornados", {Bar, Bar}, false);
    expectOnlyWhatIsInView<CqLineChart>("lines", {Line, SecondaryLine});
    expectOnlyWhatIsInView<CqAreaChart>("areas", {Area});
    expectOnlyWhatIsInView<CqLineBarChart>("lines with bars", {Bar, Line});
}

TEST(PointedCategory, tellsSharesOnlyOfWhatAddsUp)
{
    expectSharesOfATotal<CqBarChart>("bars", Bar);
    expectSharesOfATotal<CqAreaChart>("areas", Area);
}

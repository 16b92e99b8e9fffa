/*
 * Checks a heat map from its data down to its pixels: colours, names, titles, legend, tooltips and
 * saved text. Grid serves a table of numbers as the data provider, and Chart loads it and lays
 * itself out at once, so most tests just compare the places and texts of its parts. After a change
 * to the data a test calls reload(); after a change of size or setting it calls layout(), in
 * places with setRequireToVerifyLayout(true) before it. Many tests go through a whole range of
 * sizes, because names, titles, values and cells compete for the same room.
 */
#include "charts/map/CqHeatMapChart.h"

#include "chart/CqChartLabel.h"
#include "charts/map/CqHeatMapChartDataProvider.h"
#include "charts/map/CqHeatMapColumnHeaderPanel.h"
#include "charts/map/CqHeatMapContentPanel.h"
#include "charts/map/CqHeatMapLabel.h"
#include "charts/map/CqHeatMapLegend.h"
#include "charts/map/CqTreeMapChart.h"
#include "charts/pie/CqPieChart.h"
#include "foundation/showValues.h"
#include "render/CqLayoutHelper.h"
#include "render/PixelCanvas.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqLegend.h"
#include "widgets/LiveDiagramTest.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <numbers>
#include <tuple>

namespace
{

using Values = std::vector<std::vector<double>>;

/// Rows of values; each row and column has the given name and its number.
class Grid : public CqHeatMapChartDataProvider
{
public:
    // The rows have to be equally long, as width() asks the first one and speaks for all. Tests
    // write to the public members later and call reload() on the chart, which then sees the new
    // data.
    explicit Grid(Values values, std::string rowName = "r", std::string columnName = "c")
        : m_values(std::move(values)), m_rowName(std::move(rowName)), m_columnName(std::move(columnName))
    {
    }

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override { return m_values.size(); }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override
    {
        return m_rowName + std::to_string(path.at(1));
    }
    std::string obtainRowTitle() override { return "Rows"; }
    std::string obtainColumnTitle() override { return m_columnTitle; }
    std::string obtainValueTitle() override { return "Value"; }
    std::size_t obtainDimensionDetailCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainDimensionDetailDataCount(CqChartDataUser*, std::size_t) override { return width(); }
    std::string obtainDimensionDetailData(CqChartDataUser*, CqIndexPath path) override
    {
        return m_columnName + std::to_string(path.at(1));
    }
    double obtainDimensionDetailDataNumber(CqChartDataUser*, CqIndexPath path) override
    {
        // With the usual step the columns have the numbers 0, 1000, 2000 and so on. They matter
        // once m_type is Number; the first column is null even then and falls back on its name.
        return m_step * path.at(1);
    }
    CqChartDataType obtainDimensionDetailDataType(CqChartDataUser*, CqIndexPath) override { return m_type; }
    CqChartAggregateType obtainDimensionDetailAggregateType(CqChartDataUser*, CqIndexPath) override
    {
        return {};
    }
    bool obtainDimensionDetailDataIsNull(CqChartDataUser*, CqIndexPath path) override
    {
        return path.at(1) == 0;
    }
    std::size_t obtainValueCount(CqChartDataUser*) override { return m_valueCount; }
    std::size_t obtainValueDataCount(CqChartDataUser*, std::size_t) override
    {
        return m_values.size() * width();
    }
    void obtainValueDataAtIndex(CqChartDataUser*, std::size_t index, std::size_t& x, std::size_t& y,
                                double& value) override
    {
        // The values are numbered row by row. In a grid of three columns, index 7 is x = 1 and y =
        // 2. An empty grid has a count of 0, so no index below the count can lead to a division by
        // a width of 0.
        x = index % width();
        y = index / width();
        value = m_values[y][x];
    }
    std::size_t obtainLegendDataCount(CqChartDataUser*) override { return 0; }
    std::string obtainLegendDataLabel(CqChartDataUser*, std::size_t) override { return {}; }

    Values m_values;
    std::string m_rowName;
    std::string m_columnName;
    std::string m_columnTitle = "Columns";
    std::size_t m_valueCount = 1;
    double m_step = 1000.0; ///< between the numbers of the columns
    CqChartDataType m_type = CqChartDataType::String;

private:
    std::size_t width() const { return m_values.empty() ? 0 : m_values[0].size(); }
};

/// Those of the labels that show in it.
std::string textsOf(CqObject& panel)
{
    // A label adds its text without being asked whether it is visible; other children are searched
    // only if they are. Neither is the panel itself asked, so the texts of a hidden legend can be
    // read too. A label without text still leaves its "|", which tells it from a label that isn't
    // there.
    std::string text;
    for (CqObject* child : panel.getChildren())
        if (const auto* const label = dynamic_cast<CqLabel*>(child))
            text += label->getText() + "|";
        else if (child->getVisible())
            text += textsOf(*child);
    return text;
}

/// With its parts in reach.
class Chart : public CqHeatMapChart
{
public:
    using CqHeatMapChart::obtainDataStringAtIndex;
    using CqHeatMapChart::obtainGradientColor;

    Chart() = default;
    explicit Chart(CqChartDataProvider& provider, int width = 400, int height = 300)
    {
        // Without padding, legend and titles, the place of the cells depends on the names of rows
        // and columns alone: x is the width of the one band, y the height of the other. The
        // provider must be set before reload(), and it has to outlive the chart's use of it, since
        // later reloads ask it again.
        setPadding({});
        setRect({0, 0, width, height});
        setShowChartLegend(false);
        setShowRowTitle(false);
        setShowColumnTitle(false);
        setDataProvider(&provider);
        reload();
    }

    void reload()
    {
        // The data are fetched first, then handed to the parts, and only then can the layout
        // measure the new names.
        prepareData();
        reloadData();
        layout();
    }

    template<class Part>
    Part& part()
    {
        Part* const found = find<Part>(*this);
        // A missing part ends the test with an exception instead of a null reference.
        if (!found)
            throw std::logic_error("a chart without this part");
        return *found;
    }
    // The panel of the row names has no type of its own to search for, so it is found by its place
    // among the children. Its parent is the panel that the titles push down, which some tests use.
    CqObject& rowPanel() { return *part<CqHeatMapPanel>().getChild(1); }
    std::string columnLabels() { return textsOf(part<CqHeatMapColumnHeaderPanel>()); }

private:
    template<class Part>
    static Part* find(CqObject& node)
    {
        // Depth first: a child is tried, then everything below it, then the next child. The first
        // match wins, so a part that occurs twice is found where it comes first in this order.
        for (CqObject* child : node.getChildren()) {
            if (auto* const part = dynamic_cast<Part*>(child))
                return part;
            if (Part* const part = find<Part>(*child))
                return part;
        }
        return nullptr;
    }
};

} // namespace

TEST(HeatMapChart, colorsValuesByTheirPlaceInTheRange)
{
    const double missing = std::numeric_limits<double>::quiet_NaN();
    Grid grid({{0, 100, missing}});
    Chart chart(grid);
    // The range is 0 to 100, and a diverging scale has a middle colour at 50. So 25 is halfway
    // between (40, 135, 180) and (245, 190, 120), and 142.5, 162.5 lose their fractions. Without
    // the middle, 50 is halfway between the two ends, (120, 107, 102). Values outside take the
    // colour of the nearer end, and a missing one takes a grey that is on neither scale.
    const struct
    {
        bool isDiverging;
        double value;
        CqColor color;
    } cases[] = {
        {true, 0, {40, 135, 180}},    {true, -5, {40, 135, 180}},       {true, 25, {142, 162, 150}},
        {true, 50, {245, 190, 120}},  {true, 100, {200, 80, 25}},       {true, 1e300, {200, 80, 25}},
        {false, 50, {120, 107, 102}}, {true, missing, {244, 244, 244}},
    };
    for (const auto& c : cases) {
        chart.setIsDiverging(c.isDiverging);
        EXPECT_EQ(chart.obtainGradientColor(c.value), c.color) << c.value;
    }

    // A range from 7 to 7 has no width to divide by; its value counts as the lower end.
    Grid same({{7, 7}});
    EXPECT_EQ(Chart(same).obtainGradientColor(7), CqColor(40, 135, 180));
}

TEST(HeatMapChart, keepsTheRangeOfItsFirstDataForTheUser)
{
    Grid grid({});
    Chart chart(grid);
    grid.m_values = {{0, 10}};
    chart.reload();
    grid.m_values = {{0, 1000}};
    chart.reload();
    EXPECT_EQ(chart.getMaxValueData(), 1000);
    EXPECT_NE(chart.obtainGradientColor(10), chart.getMaxColor());
    // The range for the user still is 0 to 10, from the first data that had values, though the
    // chart began empty. Once it is switched on, 10 is at its upper end, where a moment ago it was
    // a hundredth of the way.
    chart.updateValue("m_customMinMaxValue", true);
    EXPECT_EQ(chart.obtainGradientColor(10), chart.getMaxColor());

    grid.m_valueCount = 2;
    chart.reload();
    EXPECT_EQ(chart.obtainDataStringAtIndex(1, 0), "") << "which of the two?";
}

TEST(HeatMapChart, takesFromItsDataTheEndThatIsNotSet)
{
    // The user sets one end and the data bring the other. With a minimum of 2, data from 0 to 10
    // give "2|10|", and data from -5 to 70 give "2|70|": the end that was set stays, and the other
    // one follows later data too.
    const struct
    {
        const char* end;
        double value;
        const char* ends;
        const char *otherEnd, *laterEnds;
        double other;
    } cases[] = {{"m_customMinValue", 2, "2|10|", "m_customMaxValue", "2|70|", 70},
                 {"m_customMaxValue", 8, "0|8|", "m_customMinValue", "-5|8|", -5}};
    for (const auto& c : cases) {
        Grid grid({});
        Chart chart(grid);
        chart.updateValue("m_customMinMaxValue", true);
        chart.updateValue(c.end, c.value);
        grid.m_values = {{0, 10}};
        chart.reload();
        EXPECT_EQ(textsOf(chart.part<CqHeatMapLegend>()), c.ends);
        grid.m_values = {{-5, 70}};
        chart.reload();
        EXPECT_EQ(textsOf(chart.part<CqHeatMapLegend>()), c.laterEnds) << "also after the first data";
        double other = 0.0;
        EXPECT_TRUE(chart.obtainValue(c.otherEnd, other));
        EXPECT_EQ(other, c.other);
    }
}

TEST(HeatMapChart, labelsRowsAndColumnsWhereThereIsRoom)
{
    // Longer than a band may grow: in a chart of 900 by 300, names like this get 250 pixels beside
    // the rows and 120 above the columns, and the cells keep the rest.
    const std::string longName(60, 'x');
    const std::vector<double> ten(10, 1.0);
    const struct
    {
        const char* what;
        const std::string rowName, columnName;
        std::size_t rows, columns;
        CqSize size;
        int rowBand, columnBand; ///< -1: as wide as the text
    } cases[] = {
        {"a few", "r", "c", 3, 3, {400, 300}, -1, -1},
        {"long names", longName, longName, 3, 3, {900, 300}, 250, 120},
        {"long times, which can't be shortened", "2024-01-01 12:00:0", "c", 3, 3, {150, 300}, 0, -1},
        {"low rows", "team ", "c", 40, 3, {400, 300}, 0, -1},
        {"low rows with figures, of which some show", "r", "c", 40, 3, {400, 300}, -1, -1},
        {"rows as high as a line", "r", "c", 18, 3, {400, 300}, -1, -1},
        {"columns wide enough for slanted names", "r", "team ", 3, 20, {399, 300}, -1, -1},
        {"narrower ones", "r", "team ", 3, 30, {400, 300}, -1, 0},
        {"figures, of which some show", "r", "c", 3, 90, {400, 300}, -1, -1},
        {"rows lower than a pixel", "team ", "c", 400, 3, {400, 300}, 0, -1},
        {"columns narrower than a pixel", "r", "team ", 3, 400, {300, 300}, -1, 0},
        {"no room at all", "r", "c", 150, 150, {20, 10}, 0, 0},
    };
    for (const auto& c : cases) {
        Grid grid(Values(c.rows, std::vector<double>(c.columns, 1.0)), c.rowName, c.columnName);
        Chart chart(grid, c.size.width, c.size.height);
        // A band that has gone leaves the cells at 0, and one with text moves them by more than 8
        // pixels. In either case the cells must use what remains up to the right and lower edge,
        // without a strip left over.
        const CqRect content = chart.part<CqHeatMapContentPanel>().getRect();
        if (c.rowBand >= 0) {
            EXPECT_EQ(content.x, c.rowBand) << c.what;
        } else {
            EXPECT_GT(content.x, 8) << c.what;
        }
        if (c.columnBand >= 0) {
            EXPECT_EQ(content.y, c.columnBand) << c.what;
        } else {
            EXPECT_GT(content.y, 8) << c.what;
        }
        EXPECT_EQ(content.width, c.size.width - content.x) << c.what;
        EXPECT_EQ(content.height, c.size.height - content.y) << c.what;
    }
}

// A year by day has more columns than pixels, nearly.
TEST(HeatMapChart, showsAYearByDayWithItsNamesAboveTheirDays)
{
    const struct
    {
        std::size_t days;
        int width, fewestNames;
    } cases[] = {{90, 380, 8}, {366, 500, 8}, {366, 730, 12}, {366, 300, 5}, {500, 800, 10}};
    for (const auto& c : cases) {
        Grid grid({std::vector<double>(c.days, 1.0)}, "r", "2");
        Chart chart(grid, c.width);
        // More than 400 columns are drawn as 400 cells, so 500 days share them. From here on,
        // positions count in cells, not in days.
        const int shown = static_cast<int>(std::min<std::size_t>(c.days, 400));
        CqHeatMapContentPanel& cells = chart.part<CqHeatMapContentPanel>();
        EXPECT_EQ(cells.getCellCount(), CqSize(shown, 1));
        int names = 0, end = -1;
        for (CqObject* child : chart.part<CqHeatMapColumnHeaderPanel>().getChildren()) {
            const auto& name = dynamic_cast<CqHeatMapLabel&>(*child);
            if (name.getText().empty())
                continue;
            ++names;
            const CqRect rect = child->getRect();
            // A name belongs above the middle of its cell. If 400 cells were 800 pixels wide, the
            // name with index 100 would have its middle at 100.5 * 2 = 201. Names need more room
            // than a cell of two pixels, so their rectangles reach over the neighbours, and the
            // next check keeps them from overlapping each other.
            EXPECT_NEAR(rect.x + rect.width / 2.0, (name.getIndex() + 0.5) * cells.getRect().width / shown,
                        2.0)
                << name.getText() << " of " << c.days << " in " << c.width;
            EXPECT_GE(rect.x, end) << name.getText();
            end = rect.x + rect.width;
        }
        EXPECT_GE(names, c.fewestNames) << c.days << " in " << c.width;
    }
}

// Of hours, a reader knows those between.
TEST(HeatMapChart, namesSomeHoursWhereNotAllHaveRoom)
{
    constexpr int hours = 24;
    for (const auto& [columns, name] : {std::pair(7, "Day "), {12, "Intensive care unit "}}) {
        Grid grid(Values(hours, std::vector<double>(columns, 1.0)), "12:", name);
        Chart chart(grid);
        chart.setShowRowTitle(true);
        chart.setShowColumnTitle(true);
        for (int width = 120; width <= 600; width += 20)
            for (int height = 100; height <= 440; height += 10) {
                chart.setRect({0, 0, width, height});
                chart.layout();
                // Divided as a double, because rows are rarely a whole number of pixels high; a
                // rounded height would be off by many pixels at the last of 24 hours.
                const double cell =
                    chart.part<CqHeatMapContentPanel>().obtainGridSize().height / double(hours);
                int names = 0, end = 0;
                for (int i = 0; i < hours; ++i) {
                    auto& label = dynamic_cast<CqHeatMapLabel&>(*chart.rowPanel().getChild(i));
                    // A row without a visible name has to offer it in the tooltip, and a row that
                    // shows it must not repeat it.
                    EXPECT_EQ(label.getRowShowLabelHint(), label.getText().empty()) << "the tooltip has it";
                    if (label.getText().empty())
                        continue;
                    ++names;
                    const CqRect rect = label.getRect();
                    EXPECT_NEAR(rect.y + rect.height / 2.0, (i + 0.5) * cell, 1.5) << label.getText();
                    EXPECT_GE(rect.y, end - 1) << "their digits stay apart";
                    end = rect.y + rect.height;
                }
                EXPECT_GE(names, 2) << width << " x " << height << ", " << name;
                // Below these sizes the names of the columns may give way to those of the rows;
                // from there on both have to show.
                const bool hasRoomForColumns = width >= 240 && height >= 120; // without titles
                EXPECT_TRUE(!hasRoomForColumns || !chart.columnLabels().empty())
                    << width << " x " << height << ", " << name;
            }
    }

    Grid grid(Values(hours, std::vector<double>(7, 1.0)), "12:", "Day ");
    Chart chart(grid);
    chart.setShowColumnTitle(true);
    // At 340 pixels the title goes, and with its room all 24 names stand, from the first one on.
    // At 320 even that would not be enough, so the title keeps its 29 pixels and only some hours
    // are named, not beginning with the first.
    for (const auto& [height, titleHeight] : {std::pair(340, 0), {320, 29}}) {
        chart.setRect({0, 0, 400, height});
        chart.layout();
        EXPECT_EQ(chart.rowPanel().getParent()->getRect().y, titleHeight)
            << "all names come before the title";
        EXPECT_EQ(textsOf(chart.rowPanel()).starts_with("12:0|"), titleHeight == 0) << height;
    }
}

// They begin where the first one would stand, which has no room.
TEST(HeatMapChart, goesOnByRoundTimes)
{
    /// From midnight to midnight, down and across.
    struct Clock : Grid
    {
        // The grid is square, with the same times down and across: steps of 15 minutes make 96
        // rows and columns, steps of 60 make 24.
        explicit Clock(int minutes)
            : Grid(Values(1440 / minutes, std::vector<double>(1440 / minutes, 1.0))), minutes(minutes)
        {
        }
        std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override
        {
            const int minute = minutes * static_cast<int>(path.at(1));
            // The leading 1 keeps the zeros in front and is cut off again. Minute 375 gives 10000
            // + 600 + 15 = 10615, then "0615", then "06:15".
            std::string text = std::to_string(10000 + minute / 60 * 100 + minute % 60).substr(1);
            return text.insert(2, ":");
        }
        std::string obtainDimensionDetailData(CqChartDataUser* user, CqIndexPath path) override
        {
            return obtainDimensionData(user, path);
        }
        int minutes;
    };
    // With 96 rows in 100 pixels one name in 24 has room, which is every sixth hour; 200 pixels
    // allow every second hour. Across, 400 pixels allow every third, as a time is wider than it is
    // high. With 24 rows in 54 pixels the names are twelve hours apart and begin at 06:00, since
    // midnight is at the very edge.
    const struct
    {
        int minutes;
        CqSize size;
        const char *rows, *columns;
    } cases[] = {
        {15, {250, 100}, "06:00 12:00 18:00 ", "06:00 12:00 18:00 "},
        {15,
         {400, 200},
         "02:00 04:00 06:00 08:00 10:00 12:00 14:00 16:00 18:00 20:00 22:00 ",
         "03:00 06:00 09:00 12:00 15:00 18:00 21:00 "},
        {60, {130, 54}, "06:00 18:00 ", "06:00 18:00 "},
    };
    for (const auto& c : cases) {
        Clock grid(c.minutes);
        Chart chart(grid, c.size.width, c.size.height);
        // Cells that got no name are left out, so the text lists just what a reader sees.
        const auto shown = [](CqObject& panel) {
            std::string texts;
            for (CqObject* child : panel.getChildren())
                if (const std::string text = dynamic_cast<CqLabel&>(*child).getText(); !text.empty())
                    texts += text + " ";
            return texts;
        };
        EXPECT_EQ(shown(chart.rowPanel()), c.rows) << c.size.height;
        EXPECT_EQ(shown(chart.part<CqHeatMapColumnHeaderPanel>()), c.columns) << c.size.width;
    }
}

// What went because of other labels asks again when those have gone themselves.
TEST(HeatMapChart, sharesItsRoomAmongNamesAndCells)
{
    const struct
    {
        const char* what;
        std::size_t rows, columns;
        CqSize size;
        bool hasRowLabels, hasColumnLabels, isSlanted, isShortened; ///< the last two are about columns
    } cases[] = {
        {"columns are wide without row labels", 7, 2, {280, 100}, false, true, false, false},
        {"rows are high without column labels", 3, 40, {400, 120}, true, false, false, false},
        {"names of rows take half of the width", 4, 2, {280, 130}, true, true, false, false},
        {"names of columns are slanted where they don't fit", 4, 3, {280, 230}, true, true, true, false},
        {"also above rows that get no more than a line", 4, 3, {280, 160}, true, true, true, false},
        {"but leave a line of text to the rows", 4, 3, {280, 130}, true, true, false, true},
        {"even where too little of them would show", 2, 5, {280, 100}, true, true, true, true},
    };
    for (const auto& c : cases) {
        Grid grid(Values(c.rows, std::vector<double>(c.columns, 1.0)), std::string(40, 'r'), "a column ");
        Chart chart(grid, c.size.width, c.size.height);
        const CqRect content = chart.part<CqHeatMapContentPanel>().getRect();
        EXPECT_EQ(content.x > 0, c.hasRowLabels) << c.what;
        // Names may take half of the width at most, and half of the height at most, however long
        // they are. The rest belongs to the cells.
        EXPECT_LE(content.x, c.size.width / 2) << c.what;
        EXPECT_EQ(content.y > 0, c.hasColumnLabels) << c.what;
        EXPECT_GE(content.height, c.size.height / 2) << c.what;
        if (!c.hasColumnLabels)
            continue;
        auto& name = dynamic_cast<CqHeatMapLabel&>(*chart.part<CqHeatMapColumnHeaderPanel>().getChild(0));
        // Slanted names have an angle in their font. The hints are set where a name isn't shown
        // whole, so that the tooltip can tell it; either of the two counts here.
        EXPECT_EQ(name.getTextProperty().font.degree != 0.0, c.isSlanted) << c.what;
        EXPECT_EQ(name.getRowShowLabelHint() || name.getColumnShowLabelHint(), c.isShortened) << c.what;
    }
}

// It ends early, and the title of the columns may go for the others.
TEST(HeatMapChart, letsOneLongNameTakeNoOther)
{
    struct Districts : Grid
    {
        Districts() : Grid(Values(10, std::vector<double>(12, 1.0)), "a row ", "May ") {}
        std::string obtainDimensionData(CqChartDataUser* user, CqIndexPath path) override
        {
            // One row of ten gets a name much longer than the others. It may be cut short, but
            // must neither push out the names of the columns nor make those of the rows disappear.
            return path.at(1) == 4 ? "Herzogtum Lauenburg – Stormarn-Süd"
                                   : Grid::obtainDimensionData(user, path);
        }
    } grid;
    for (int width = 300; width <= 500; width += 20)
        for (int height = 210; height <= 300; height += 10) {
            Chart chart(grid, width, height);
            const CqRect bare = chart.part<CqHeatMapContentPanel>().getRect();
            // The same chart is laid out twice, first without the title of the columns and then
            // with it. The title must not cost the names of the rows any width, so the cells may
            // not move to the left.
            EXPECT_GT(bare.x, 50) << width << " x " << height;
            EXPECT_GT(bare.y, 0) << width << " x " << height;
            chart.setShowColumnTitle(true);
            chart.setRequireToVerifyLayout(true);
            chart.layout();
            EXPECT_GE(chart.part<CqHeatMapContentPanel>().getRect().x, bare.x) << width << " x " << height;
        }
}

// In low charts and narrow ones, names of rows would take the room of the others.
TEST(HeatMapChart, showsNoNamesInPlaceOfOthers)
{
    // Just one kind of names has room in these charts. In 250 by 100 the names of the rows are
    // long and would leave seven columns too narrow for names and values; in 482 by 60 the rows
    // are named instead. The values have to show in both.
    const struct
    {
        std::size_t rows, columns;
        CqSize size;
        const char *rowName, *columnName;
        bool hasRowNames;
    } cases[] = {{3, 7, {250, 100}, "Human resources ", "Ma ", false},
                 {3, 24, {482, 60}, "Team ", "Col a", true}};
    for (const auto& c : cases) {
        Grid grid(Values(c.rows, std::vector<double>(c.columns, 1.0)), c.rowName, c.columnName);
        Chart chart(grid, c.size.width, c.size.height);
        chart.setShowValue(true);
        // The constructor has already laid the chart out without values, so it is marked for
        // another full pass.
        chart.setRequireToVerifyLayout(true);
        chart.layout();
        auto& content = chart.part<CqHeatMapContentPanel>();
        EXPECT_EQ(content.getRect().x > 0, c.hasRowNames) << c.rowName;
        EXPECT_EQ(content.getRect().y > 0, !c.hasRowNames) << c.rowName;
        EXPECT_TRUE(content.getShowValue()) << c.rowName;
    }
}

// Such as in the tiles of a dashboard.
TEST(HeatMapChart, showsNamesAndFiguresOfLowRowsBeforeTheTitleOfTheColumns)
{
    // The title's 29 pixels go to whoever can use them. With 13 rows both fit; with 14 the title
    // goes and saves names and figures; with 18 it would not help, so it stays. An empty title
    // takes no room at all. 180 rows get their one pixel each only without the title, while 400
    // rows can't have that in a height of 220 anyway.
    const struct
    {
        std::size_t rows;
        const char* title;
        bool hasNames;
        int titleHeight; ///< with its margin
    } cases[] = {{13, "Columns", true, 29},  {14, "Columns", true, 0},   {18, "Columns", false, 29},
                 {7, "", true, 0},           {180, "Columns", false, 0}, // which leaves each row a pixel
                 {400, "Columns", false, 29}};
    for (const auto& c : cases) {
        Grid grid(Values(c.rows, std::vector<double>(5, 123.0)), "a row ");
        grid.m_columnTitle = c.title;
        Chart chart(grid, 300, 220);
        chart.setShowColumnTitle(true);
        chart.setShowValue(true);
        chart.setRequireToVerifyLayout(true);
        chart.layout();
        auto& content = chart.part<CqHeatMapContentPanel>();
        EXPECT_EQ(content.getRect().x > 0, c.hasNames) << c.rows;
        EXPECT_GT(content.getRect().y, 0) << c.rows;
        EXPECT_EQ(content.getShowValue(), c.hasNames) << c.rows;
        EXPECT_EQ(content.getParent()->getRect().y, c.titleHeight) << c.rows;
    }
}

// "0…" is another hour, "…" any year, and "19551960" none.
TEST(HeatMapChart, showsFiguresWholeAndApart)
{
    const struct
    {
        const char* what;
        std::string columnName;
        std::size_t columns;
        CqChartDataType type;
        int fewest; ///< sizes that show names
    } cases[] = {{"times", "12:", 24, CqChartDataType::String, 20},
                 {"years", "201", 10, CqChartDataType::String, 50},
                 {"numbers", "", 15, CqChartDataType::Number, 50}};
    for (const auto& c : cases) {
        Grid grid(Values(7, std::vector<double>(c.columns, 1.0)), "a row ", c.columnName);
        grid.m_type = c.type;
        Chart chart(grid);
        // Counts the sizes that show names at all. Without it, a chart that never names its
        // columns would pass all checks on the names themselves.
        int shown = 0;
        for (int width = 200; width <= 800; width += 25)
            for (int height = 60; height <= 300; height += 30) {
                chart.setRect({0, 0, width, height});
                chart.layout();
                const std::vector<CqObject*>& names = chart.part<CqHeatMapColumnHeaderPanel>().getChildren();
                shown += names.empty() ? 0 : 1;
                double end = -100.0; // of the name before
                for (CqObject* child : names) {
                    auto& name = dynamic_cast<CqLabel&>(*child);
                    // A copy of the font without its angle measures the text along its line, which
                    // is then compared with the length that the rectangle offers at the real
                    // angle. A figure that is cut short would need more than that.
                    CqTextProperty level = name.getTextProperty();
                    level.font.degree = 0.0;
                    const CqRect rect = name.getRect();
                    const double length = cqSharedLayoutHelper().getTextSize(name.getText(), level).width;
                    const double degree = name.getTextProperty().font.degree;
                    EXPECT_GE(cqLineRoom({double(rect.width), double(rect.height)}, degree), length)
                        << c.what << ", " << width << " x " << height << ": " << name.getText();
                    if (degree != 0.0 || name.getText().empty())
                        continue;
                    // The text stands in the middle of its rectangle, so the gap is measured
                    // between texts, not between rectangles. A text of 30 pixels in a rectangle
                    // from 10 to 50 covers 15 to 45, and the next one has to begin after 48.
                    const double start = rect.x + (rect.width - length) / 2.0;
                    EXPECT_GT(start - end, 3.0) << c.what << ", " << width << " x " << height;
                    end = start + length;
                }
            }
        EXPECT_GE(shown, c.fewest) << c.what;
    }
}

// Before all go, some figures show, and of words most.
TEST(HeatMapChart, namesColumnsAsFarAsThereIsRoom)
{
    struct Named : Grid
    {
        // The base class comes first and still reads the size of the list; only then is the list
        // moved into the member.
        explicit Named(std::vector<std::string> names)
            : Grid(Values(7, std::vector<double>(names.size(), 1.0)), "a row ", ""), m_names(std::move(names))
        {
        }
        std::string obtainDimensionDetailData(CqChartDataUser*, CqIndexPath path) override
        {
            return m_names.at(path.at(1));
        }
        std::vector<std::string> m_names;
    };
    // An empty string means that the header has no labels, while "||" means that there is one
    // without text. Dates keep every other name when they are too wide for their columns, as a
    // reader can fill the gaps. Words can't be guessed like that, so they go altogether when too
    // many lack room, and a single one such as May is left blank.
    const struct
    {
        std::vector<std::string> names;
        CqSize size;
        std::string shown;
    } cases[] = {
        {{"1 May 24", "2 May 24", "3 May 24", "4 May 24", "5 May 24"}, {213, 95}, "|2 May 24||4 May 24||"},
        {{"1 May 24", "2 May 24", "3 May 24", "4 May 24", "5 May 24"},
         {300, 95},
         "1 May 24|2 May 24|3 May 24|4 May 24|5 May 24|"},
        {{"1 May 24", "2 May 24"}, {60, 95}, ""},
        {{"1 May 24", "2 May 24", "3 May 24", "4 May 24", "5 May 24"}, {213, 40}, ""}, // the cells need it
        {{"Orthopaedics", "Administration", "Research"}, {125, 40}, ""},
        {{"Oslo", "Rome", "New Orleans", "Kyiv", "Lima"}, {220, 110}, "Oslo|Rome|New Orleans|Kyiv|Lima|"},
        {{"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"},
         {290, 110},
         "Jan|Feb|Mar|Apr||Jun|Jul|Aug|Sep|Oct|Nov|Dec|"}, // and no "…" for May
    };
    for (const auto& c : cases) {
        Named grid(c.names);
        Chart chart(grid, c.size.width, c.size.height);
        EXPECT_EQ(chart.columnLabels(), c.shown) << c.size.width;
        // A header without labels gives null here and passes. Where there are labels, even a blank
        // first one has its full name in the hint.
        auto* const first =
            dynamic_cast<CqHeatMapLabel*>(chart.part<CqHeatMapColumnHeaderPanel>().getChild(0));
        EXPECT_TRUE(!first || first->getTextProperty().font.degree == 0.0) << c.size.width;
        EXPECT_TRUE(!first || first->getHintInfo()->title == c.names[0]) << c.size.width;
    }
}

TEST(HeatMapChart, namesRowsThatAreHighEnough)
{
    Grid grid(Values(8, std::vector<double>(8, 1.0)), "a variable ", "a variable ");
    Chart chart(grid);
    constexpr int line = 24; // of text, with its margin
    for (int width = 330; width <= 600; width += 10)
        for (int height = 180; height <= 240; height += 5) {
            chart.setRect({0, 0, width, height});
            chart.layout();
            const CqRect cells = chart.part<CqHeatMapContentPanel>().getRect();
            // The division is one of integers: cells of 191 pixels give rows of 23, which may go
            // without names, and from 192 on they have the 24 that a line needs. The names of the
            // columns have to show at any of these sizes.
            EXPECT_TRUE(cells.x > 0 || cells.height / 8 < line) << width << " x " << height;
            EXPECT_GT(cells.y, 0) << width << " x " << height;
        }
}

TEST(HeatMapChart, endsSlantedNamesInTheirPanel)
{
    for (const CqPosition position : {CqPosition::Top, CqPosition::Bottom})
        for (const std::size_t length : {10, 16, 17, 18, 19, 20, 21, 60}) {
            Grid grid({std::vector<double>(8, 1.0)}, "r", std::string(length, 'x'));
            Chart chart(grid);
            chart.setHorizontalHeaderPosition(position);
            chart.setRequireToVerifyLayout(true);
            chart.layout();
            CqObject& panel = chart.part<CqHeatMapColumnHeaderPanel>();
            double firstWidth = 0.0;
            for (CqObject* child : panel.getChildren()) {
                auto& label = dynamic_cast<CqHeatMapLabel&>(*child);
                const CqRect rect = label.getRect();
                // The length that a line at 60 degrees may have in this rectangle. Measured with
                // it as the limit, the text is as long as it will be shown, cut short or not.
                const double room = cqLineRoom({double(rect.width), double(rect.height)}, 60.0);
                const double width =
                    cqSharedLayoutHelper().getTextSize(label.getText(), label.getTextProperty(), room).width;
                firstWidth = firstWidth > 0.0 ? firstWidth : width;
                EXPECT_NEAR(width, firstWidth, 1.0) << "no name has less room: " << length;
                // A text of 100 pixels at 60 degrees is 86.6 high and 100 * 0.5 = 50 wide. It has
                // to leave 6 pixels of the panel's height free and must not reach beyond the right
                // edge, where the last column is the critical one.
                EXPECT_LE(width * std::sin(std::numbers::pi / 3.0), panel.getRect().height - 6) << length;
                EXPECT_LE(rect.x + width * 0.5, panel.getRect().width) << length;
                // The label keeps the whole name even where it is shown shortened, so it equals
                // the title of the hint.
                EXPECT_EQ(label.getHintInfo()->title, label.getText());
            }
        }
}

TEST(HeatMapChart, formatsLabelsByTheirType)
{
    Grid grid({{1, 2, 3}});
    Chart chart(grid);
    EXPECT_EQ(chart.columnLabels(), "c0|c1|c2|");
    grid.m_type = CqChartDataType::Number;
    chart.reload();
    EXPECT_EQ(chart.columnLabels(), "c0|1,000|2,000|") << "the first one is null";
    // The format belongs to the layout, not to the data: a new prefix needs no reload. The null
    // column has no number to be formatted and keeps its plain name.
    chart.getColumnDataFormat()->setPrefix("No. ");
    chart.layout();
    EXPECT_EQ(chart.columnLabels(), "c0|No. 1,000|No. 2,000|");
    grid.m_step = 0.025;
    chart.reload();
    EXPECT_EQ(chart.columnLabels(), "c0|No. 0.025|No. 0.05|") << "names have all digits";
}

TEST(HeatMapChart, showsValuesOnlyWhereAllFit)
{
    Grid grid({{1, 2}, {3, 4}});
    Chart chart(grid);
    const CqHeatMapContentPanel& content = chart.part<CqHeatMapContentPanel>();
    EXPECT_FALSE(content.getShowValue());
    chart.setShowValue(true);
    chart.setRequireToVerifyLayout(true);
    chart.layout();
    EXPECT_TRUE(content.getShowValue());
    // One figure with 101 digits is enough to hide the values of all four cells, rather than leave
    // one cell without its own.
    grid.m_values[1][1] = 1e100;
    chart.reload();
    EXPECT_FALSE(content.getShowValue());
    EXPECT_EQ(chart.obtainDataStringAtIndex(0, 0), "1") << "for the tooltip";
}

TEST(HeatMapChart, writesValuesSoThatTheyCanBeRead)
{
    // The default colour may be replaced by a dark one where the cell is light, such as on this
    // yellow. A colour that somebody has chosen is kept, even if it is hard to read there.
    for (const CqColor own : {CqHeatMapContentPanel::defaultTextColor, CqColor(250, 250, 250)}) {
        CqHeatMapContentPanel panel;
        panel.setRect({0, 0, 40, 20});
        panel.initCell({1, 1});
        panel.addValueInfo(0, 0, {255, 255, 0}, "88");
        panel.setShowValue(true);
        panel.setTextHeight(14);
        panel.getTextProperty().color = own;
        PixelCanvas image(40, 20);
        panel.paint(image.config(), panel.getBoundingRect());
        bool isDark = false;
        // The pixels are six hexadecimal digits, so comparing the text compares the red part
        // first, and "c00000" is the limit. The yellow ffff00 and the light text are above it. The
        // scan begins inside the cell, because an empty pixel is "." and would count as dark.
        for (int x = 4; x < 20; ++x)
            isDark |= image.at(x, 10) < "c00000";
        EXPECT_EQ(isDark, own == CqHeatMapContentPanel::defaultTextColor);
    }
}

TEST(HeatMapChart, paintsCellsWithoutAValueAsAFaintTrack)
{
    // The track is made from the colour of the page behind it: white goes from 255 down to 244,
    // and the dark page from 30 up to 38. The panel has no colour of its own, so it must have its
    // parent before it is painted.
    for (const auto& [page, cell] :
         {std::pair(CqColor(255, 255, 255), "f4f4f4"), {CqColor(30, 30, 30), "262626"}}) {
        CqObject holder;
        holder.setBackgroundColor(page);
        auto* const panel = new CqHeatMapContentPanel;
        holder.addChild(panel);
        panel->setRect({0, 0, 10, 10});
        panel->initCell({1, 1});
        PixelCanvas image(10, 10);
        panel->paint(image.config(), panel->getBoundingRect());
        EXPECT_EQ(image.at(5, 5), cell);
    }
}

TEST(HeatMapChart, putsItsLegendAlongTheCells)
{
    Grid grid({{1, 2}, {3, 4}});
    Chart chart(grid);
    chart.setShowChartLegend(true);
    chart.setShowRowTitle(true);
    chart.setShowColumnTitle(true);
    for (const CqPosition position :
         {CqPosition::Top, CqPosition::Bottom, CqPosition::Left, CqPosition::Right}) {
        chart.setChartLegendPosition(position);
        chart.layout();
        CqHeatMapContentPanel& cells = chart.part<CqHeatMapContentPanel>();
        // The cells lie deeper in the tree than the legend, which is a child of the chart. Their
        // rectangle has to be brought into the chart's coordinates before the two can be compared.
        const CqRect content = cells.translateRect(cells.getBoundingRect(), &cells, &chart);
        const CqRect legend = chart.part<CqHeatMapLegend>().getRect();
        const bool isHorizontal = position == CqPosition::Top || position == CqPosition::Bottom;
        const bool isBefore = position == CqPosition::Top || position == CqPosition::Left;
        EXPECT_EQ(isHorizontal ? legend.x : legend.y, isHorizontal ? content.x : content.y);
        EXPECT_EQ((isHorizontal ? legend.y < content.y : legend.x < content.x), isBefore);
        // The list of names that other charts have must stay hidden; the heat map shows its scale
        // in place of it.
        EXPECT_FALSE(chart.getChartLegend()->getVisible());
    }
}

TEST(HeatMapChart, writesTheEndsOfItsLegendWholeAndInItsFormat)
{
    Grid grid({{1000, 24420.17}}, "Netherlands "); // beside which narrow cells have too little room
    Chart chart(grid);
    chart.setShowChartLegend(true);
    chart.setFontSize(6); // of the cells, not of the legend
    chart.getValueDataFormat()->setSuffix(" EUR");
    CqHeatMapLegend& legend = chart.part<CqHeatMapLegend>();
    // Beside the cells the legend has to fit into the height, and below them into the width. Both
    // ends show or neither does: 165 pixels are enough for the two figures with their suffix, 100
    // are not, and then they are hidden instead of shortened.
    for (const auto& [position, size, isShown] : {std::tuple(CqPosition::Right, CqSize(400, 300), true),
                                                  {CqPosition::Right, {400, 40}, false},
                                                  {CqPosition::Bottom, {400, 300}, true},
                                                  {CqPosition::Bottom, {165, 300}, true},
                                                  {CqPosition::Bottom, {100, 300}, false}}) {
        chart.setRect({0, 0, size.width, size.height});
        chart.setChartLegendPosition(position);
        chart.layout();
        for (CqObject* child : legend.getChildren()) {
            auto& label = dynamic_cast<CqLabel&>(*child);
            EXPECT_TRUE(label.getText().ends_with(" EUR")) << label.getText();
            const double needed =
                cqSharedLayoutHelper().getTextSize(label.getText(), label.getTextProperty()).width;
            EXPECT_EQ(label.getVisible(), isShown);
            EXPECT_TRUE(needed <= label.getRect().width || !isShown);
        }
    }
}

TEST(HeatMapChart, tellsAnEmptyRangeAsMissing)
{
    Grid grid({});
    Chart chart(grid);
    EXPECT_EQ(textsOf(chart.part<CqHeatMapLegend>()), "--|--|");
}

// A gap of two pixels would leave them a dot of colour, or nothing.
TEST(HeatMapChart, letsSmallCellsShareTheirPanelWithoutAGap)
{
    // Whole cells of 4 pixels have a margin of one on either side, which leaves two of colour.
    // Smaller cells touch, with their edges rounded down: three in 10 pixels have them at 0, 3, 6
    // and 10. Six in 4 pixels have them at 0, 0, 1, 2, 2, 3 and 4, so the first and the fourth
    // cell are empty and "bcef" remains.
    const struct
    {
        const char* what;
        int columns, width;
        const char* pixels; ///< the name of the cell at each
    } cases[] = {
        {"large enough for gaps", 2, 9, ".aa..bb.."},
        {"small", 3, 10, "aaabbbcccc"},
        {"some smaller than a pixel", 6, 4, "bcef"},
    };
    for (const auto& c : cases) {
        CqHeatMapContentPanel panel;
        panel.setRect({0, 0, c.width, 9});
        panel.initCell({c.columns, 1});
        // The letter of a cell is the red part of its colour. Shifting the pixel 610000 right by
        // 16 bits gives 0x61 below, which is 'a' again.
        for (int i = 0; i < c.columns; ++i)
            panel.addValueInfo(i, 0, {'a' + i, 0, 0}, "");
        PixelCanvas image(c.width, 9);
        panel.paint(image.config(), panel.getBoundingRect());
        std::string pixels;
        for (int x = 0; x < c.width; ++x)
            pixels +=
                image.at(x, 4) == "." ? '.' : static_cast<char>(std::stoi(image.at(x, 4), nullptr, 16) >> 16);
        EXPECT_EQ(pixels, c.pixels) << c.what;
    }

    CqHeatMapContentPanel panel;
    panel.setRect({0, 0, 30, 30});
    panel.initCell({10, 10});
    PixelCanvas image(15, 15);
    // Cells of 3 pixels become 1.5 at half size, so every other edge falls into the middle of a
    // pixel. If the two neighbours each covered half of it, the page would shine through.
    cairo_scale(image.context(), 0.5, 0.5);
    panel.paint(image.config(), panel.getBoundingRect());
    for (int x = 0; x < 15; ++x)
        EXPECT_EQ(image.at(x, x), "f4f4f4") << "a seam in a zoomed window at " << x;

    // A hundred rows leave no room for their names, so the cells begin at the left edge and the
    // legend gets the full 190 pixels with them.
    Grid grid(Values(100, std::vector<double>(100, 1.0)), "a row ");
    Chart chart(grid, 190, 150);
    chart.setShowChartLegend(true);
    chart.layout();
    EXPECT_EQ(chart.part<CqHeatMapLegend>().getRect().width, 190);
}

using LiveHeatMap = LiveDiagramTest;

// Such as where a tooltip was.
TEST_F(LiveHeatMap, repaintsAPartOfItsSmallCellsAsTheyWere)
{
    Values values(100, std::vector<double>(100));
    // Neighbours in a row differ by 37 or 64, so a cell that is painted a pixel further changes
    // the picture visibly.
    for (std::size_t i = 0; i < 10'000; ++i)
        values[i / 100][i % 100] = static_cast<double>(i * 37 % 101);
    Grid grid(values);
    diagram->addChild(new Chart(grid, 250, 200));
    const auto pixels = [this] {
        cairo_surface_t* const shown = CqDesktop::getPixels(host.window);
        const unsigned char* const data = cairo_image_surface_get_data(shown);
        // Copies the bytes of the first 200 lines, each as long as the stride, so that they can be
        // compared after the window has changed.
        return std::vector(data, data + 200 * cairo_image_surface_get_stride(shown)); // above the scroll bar
    };
    for (const double zoom : {0.6, 0.75, 1.25, 1.5}) {
        view->setZoomRatio(zoom, false);
        settle();
        const auto before = pixels();
        for (int place = 30; place < 50; ++place) {
            // The dirty rectangle is in the units of the diagram, so its edges often fall between
            // pixels: 31 * 0.75 is 23.25. Cells that are cut by such an edge must come out exactly
            // as in the full picture.
            diagram->addDirtyRect({place, place + 3, 50, 40});
            diagram->repaintDirtyRect();
            CqDesktop::run();
            EXPECT_TRUE(pixels() == before) << "at " << place << ", zoom " << zoom;
            // Everything is painted before the next part, so that one place can't hide or cause a
            // difference at another.
            settle();
        }
    }
}

// The name that is read there may begin somewhere else.
TEST_F(LiveHeatMap, keepsTheTooltipOfASlantedNameOverNewData)
{
    Grid grid({std::vector<double>(8, 1.0)}, "r", std::string(60, 'x'));
    auto* const chart = new Chart(grid);
    diagram->addChild(chart);
    settle();
    CqObject& panel = chart->part<CqHeatMapColumnHeaderPanel>();
    const CqPoint corner = panel.translatePointToParent({}, diagram);
    // At a third of the panel's height the pointer meets slanted names away from the column they
    // belong to. The chart keeps its size, so the line stays right after a reload.
    const int y = corner.y + panel.getRect().height / 3;
    int found = 0;
    for (int x = corner.x; x < corner.x + panel.getRect().width; x += 20) {
        // The pointer comes in two steps, one pixel apart, and the window handles the first before
        // it gets the second.
        for (const int distance : {1, 0}) {
            CqDesktop::movePointer(x - distance, y);
            CqDesktop::run();
        }
        if (!cqGlobalHint.getLastShowingControl())
            continue;
        ++found;
        chart->reload();
        settle();
        EXPECT_TRUE(cqGlobalHint.getLastShowingControl()) << x;
    }
    // Places without a tooltip are passed over above, so this makes sure that enough of them had
    // one.
    EXPECT_GT(found, 5);
}

TEST(HeatMapChart, measuresTheEndsOfItsLegendAgainWhenTheyChange)
{
    Grid grid({{0, 5}});
    Chart chart(grid, 150);
    chart.setShowChartLegend(true);
    chart.layout();
    // The longer suffix comes first: the labels are hidden for lack of room and have to come back
    // when the text gets shorter, although the size of the chart hasn't changed.
    for (const auto& [suffix, isShown] : {std::pair(" thousand EUR", false), {" EUR", true}}) {
        chart.getValueDataFormat()->setSuffix(suffix);
        chart.layout();
        for (CqObject* label : chart.part<CqHeatMapLegend>().getChildren())
            EXPECT_EQ(label->getVisible(), isShown) << suffix;
    }
}

TEST(HeatMapChart, sharesLegendSettingsWithOtherKinds)
{
    CqHeatMapChart map;
    CqTreeMapChart other;
    for (const bool isShown : {false, true}) {
        map.setShowChartLegend(isShown);
        other.customResetProperties(CqChartResetType::Looks, &map);
        EXPECT_EQ(other.getChartLegend()->getVisible(), isShown);
    }
    // The legend is the last child of the chart. It is looked up by type and place, since this
    // chart has had no layout and no data yet.
    const auto* const legend = dynamic_cast<CqHeatMapLegend*>(map.getChildren().back());
    EXPECT_EQ(legend->getLabelColor(), map.getLegendLabelColor()) << "before its first layout";
    other.setChartLegendLabelColor({1, 2, 3});
    other.setShowChartLegend(false);
    map.customResetProperties(CqChartResetType::Looks, &other);
    EXPECT_EQ(map.getLegendLabelColor(), CqColor(1, 2, 3));
    EXPECT_EQ(legend->getLabelColor(), CqColor(1, 2, 3));
    // The loop above has left the map with its legend shown. The other chart's legend is off,
    // which must not switch off the scale, while the colour of the labels is taken over.
    EXPECT_TRUE(map.getShowChartLegend()) << "the scale, not a list of names";
}

// A user may try how the data look as a heat map, save that, and go back.
TEST(HeatMapChart, handsOnWhetherTheKindBeforeItHadALegend)
{
    // Asks through a chart of another kind: a pie takes over all settings, and its own legend then
    // tells what was handed on. Nothing changes in the chart that is asked.
    const auto handsOn = [](CqChart& chart) {
        CqPieChart next;
        next.customResetProperties(CqChartResetType::All, &chart);
        return next.getShowChartLegend();
    };
    CqHeatMapChart fresh;
    EXPECT_TRUE(handsOn(fresh));
    for (const bool isShown : {false, true}) {
        CqPieChart pie;
        CqHeatMapChart map, copy, opened;
        pie.setShowChartLegend(isShown);
        // This choice has to come before the reset, because one that is made later replaces what
        // the pie hands on, as the end of the loop checks. It is the opposite of the pie's, so the
        // two can't be mistaken for each other.
        map.setShowChartLegend(!isShown);
        map.customResetProperties(CqChartResetType::All, &pie);
        EXPECT_EQ(handsOn(map), isShown);
        // What was handed on has to survive two more ways: from one heat map to another, and
        // through saved text.
        copy.customResetProperties(CqChartResetType::All, &map);
        EXPECT_EQ(handsOn(copy), isShown);
        CqJsonObjectFactory factory;
        EXPECT_TRUE(opened.loadJsonString(map.obtainJsonString(), &factory));
        EXPECT_EQ(handsOn(opened), isShown);
        for (CqHeatMapChart* each : {&map, &copy, &opened}) {
            EXPECT_EQ(each->getShowChartLegend(), !isShown) << "its own scale";
            // The value is the one that it already has, and still this counts as a choice: from
            // now on the map hands on its own setting, no longer that of the pie. A setter that
            // returned early for an equal value would break this.
            each->setShowChartLegend(!isShown);
            EXPECT_EQ(handsOn(*each), !isShown) << "somebody has chosen anew";
        }
    }
}

TEST(HeatMapChart, keepsSavedDataUntilAProviderHasOthers)
{
    const double missing = std::numeric_limits<double>::quiet_NaN();
    // The second row is missing throughout, so the text also has to carry cells without a value.
    Grid grid({{1, 2}, {missing, missing}}), others({{3, 4, 5}}, "s", "d");
    Chart source(grid);
    source.setShowChartLegend(true);
    source.setShowRowTitle(true);
    source.setHorizontalHeaderPosition(CqPosition::Bottom);
    source.getValueDataFormat()->setSuffix(" EUR");
    source.layout();

    /// Names, titles, ends of the legend, and the cells with their values and colours.
    const auto describe = [](Chart& chart) {
        auto& cells = chart.part<CqHeatMapContentPanel>();
        return textsOf(chart) + show(cells.getRect()) + cells.obtainJsonStringProperties();
    };
    std::string text = source.obtainJsonString();
    // The first round reads what the source wrote, the second what the first chart wrote. A loss
    // that a single reading doesn't show would appear there.
    for (int i = 0; i < 2; ++i) { // the second one has never had a provider
        Chart chart;
        CqJsonObjectFactory factory;
        EXPECT_TRUE(chart.loadJsonString(text, &factory));
        EXPECT_EQ(textsOf(chart), textsOf(source)) << "also for who writes it again at once";
        chart.layout();
        EXPECT_EQ(describe(chart), describe(source));
        // Written before the new provider takes over below, so it still has the saved data.
        text = chart.obtainJsonString();
        chart.updateValue("m_customMinMaxValue", false);
        chart.layout();
        EXPECT_EQ(describe(chart), describe(source)) << "a setting brings no data";

        // With a provider, names and range come from it and the saved ones go. The suffix is a
        // setting and stays, so the ends read "3 EUR" and "5 EUR".
        chart.setDataProvider(&others);
        chart.reload();
        EXPECT_EQ(chart.columnLabels(), "d0|d1|d2|");
        EXPECT_EQ(textsOf(chart.part<CqHeatMapLegend>()), "3 EUR|5 EUR|");
    }

    const std::string key = ",\"m_horizontalHeaderPosition\":\"Bottom\"";
    // If the key weren't there, find() would give npos and erase() would throw. The comma belongs
    // to the key, so that the text remains valid JSON.
    ASSERT_NE(text.find(key), std::string::npos);
    text.erase(text.find(key), key.size());
    Chart chart;
    CqJsonObjectFactory factory;
    EXPECT_TRUE(chart.loadJsonString(text, &factory)) << "an older text";
}

TEST(HeatMapChart, readsATextAndKeepsItsData)
{
    Grid grid({{1, 2}}), other({{3, 4, 5}}, "r", "d");
    Chart source(other), chart(grid);
    source.setIsDiverging(false);
    source.setMinColor({1, 2, 3});
    source.setChartLegendPosition(CqPosition::Left);
    CqHeatMapContentPanel* const content = &chart.part<CqHeatMapContentPanel>();
    CqJsonObjectFactory factory;
    EXPECT_TRUE(chart.loadJsonString(source.obtainJsonString(), &factory));
    chart.layout();
    // The parts are updated in place. A chart that built new ones while reading would leave
    // pointers such as this one dangling.
    EXPECT_EQ(&chart.part<CqHeatMapContentPanel>(), content);
    // The settings come from the text and the data from the chart's own provider: the names are c,
    // not d. The range is 1 to 2, so 1 has the minimum colour that was read.
    EXPECT_EQ(chart.columnLabels(), "c0|c1|");
    EXPECT_EQ(chart.obtainGradientColor(1), CqColor(1, 2, 3));
    EXPECT_EQ(chart.getChartLegendPosition(), CqPosition::Left);

    // The cells alone do keep what a text brings, as long as its lists match.
    CqHeatMapContentPanel panel, copy;
    // One of four cells gets a value and one row a name for its hint. The other cells stay
    // missing, and they have to come back as such.
    panel.initCell({2, 2});
    panel.addHintLeftInfo(1, "row");
    panel.addValueInfo(1, 0, {1, 2, 3}, "7");
    CqJsonObjectFactory again;
    EXPECT_TRUE(copy.loadJsonString(panel.obtainJsonString(), &again));
    EXPECT_EQ(copy.obtainJsonStringProperties(), panel.obtainJsonStringProperties());
}

#include "charts/table/CqTableChart.h"

#include "SampleTableProvider.h"
#include "foundation/showValues.h"
#include "host/CqDiagram.h"
#include "host/ViewWindow.h"
#include "render/PixelCanvas.h"
#include "scene/CqTreePrinter.h"
#include "widgets/CqChartToolbox.h"

#include <gtest/gtest.h>

#include <limits>
#include <regex>

namespace
{

using Column = SalesColumn;
using Measure = SalesMeasure;

const std::vector<SalesRecord> fourSales{
    {1, "Asia", "India", "Tea", std::chrono::year{2023} / 1 / 5, 10, 4, 0},
    {2, "Asia", "Japan", "Rice", std::chrono::year{2023} / 2 / 6, 20, 5, 0},
    {3, "Asia", "Japan", "Tea", std::chrono::year{2024} / 3 / 7, 30, 60, 0},
    {4, "Europe", "France", "Tea", std::chrono::year{2024} / 4 / 8, 4000.5, 7, 0},
};

void load(CqTableChart& chart, CqChartDataProvider& provider)
{
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
}

/// All that the user can read, cells between bars.
std::string read(CqTableChart& chart)
{
    std::string text;
    for (std::uint64_t level = chart.obtainColumnLevelCount(); level-- > 0;) {
        for (std::uint64_t column = 0; column < chart.getColumnsCount(); ++column)
            text += "|" + chart.obtainColumnHeaderDisplayString(column, level);
        text += "|\n";
    }
    for (std::uint64_t row = 0; row < chart.getRowCount(); ++row) {
        text += chart.obtainRowHeaderDisplayString(row, chart.obtainRowMetricIndex(row));
        for (std::uint64_t column = 0; column < chart.getColumnsCount(); ++column)
            text += "|" + chart.obtainValueDisplayString(column, row);
        text += "|";
        for (std::uint64_t i = 0; chart.hasRowTotal() && i < chart.obtainValueMetricSize(); ++i)
            text += " " + chart.obtainRowTotalDisplayString(row, i);
        text += "\n";
    }
    return text;
}

} // namespace

TEST(TableChart, showsAList)
{
    SampleTableProvider provider({}, {}, {});
    provider.showTable({}, {}, {Measure::Sales}, fourSales);
    CqTableChart chart;
    load(chart, provider);
    EXPECT_EQ(read(chart),
              "|Order|Region|Country|Product|Day|Sales|\n"
              "|1|Asia|India|Tea|2023-01-05|10|\n"
              "|2|Asia|Japan|Rice|2023-02-06|20|\n"
              "|3|Asia|Japan|Tea|2024-03-07|30|\n"
              "|4|Europe|France|Tea|2024-04-08|4,000.50|\n");
}

TEST(TableChart, showsAPivotWithAndWithoutSubtotals)
{
    SampleTableProvider provider({}, {}, {});
    provider.showTable({Column::Region, Column::Country}, {Column::Product, Column::Year},
                       {Measure::Sales, Measure::Profit}, fourSales);
    CqTableChart chart;
    load(chart, provider);
    chart.getDataFormat("field Year")->setDatePresetFormat("YY");
    EXPECT_EQ(read(chart),
              "|Tea|Tea|Tea|Tea|Rice|Rice|\n"
              "|23|23|24|24|23|23|\n"
              "|Sales|Profit|Sales|Profit|Sales|Profit|\n"
              "Asia||||||| 60 -9\n"
              "  India|10|6|0|0|0|0| 10 6\n"
              "  Japan|0|0|30|-30|20|15| 50 -15\n"
              "Europe||||||| 4,000.50 3,993.50\n"
              "  France|0|0|4,000.50|3,993.50|0|0| 4,000.50 3,993.50\n");
    chart.setShowRowSubTotal(true);
    chart.setShowColumnSubTotal(true);
    EXPECT_EQ(read(chart),
              "|Tea|Tea|Tea|Tea|Tea|Tea|Rice|Rice|Rice|Rice|\n"
              "|23|23|24|24|Subtotal|Subtotal|23|23|Subtotal|Subtotal|\n"
              "|Sales|Profit|Sales|Profit|Sales|Profit|Sales|Profit|Sales|Profit|\n"
              "Asia||||||||||| 60 -9\n"
              "  India|10|6|0|0|10|6|0|0||| 10 6\n"
              "  Japan|0|0|30|-30|30|-30|20|15|20|15| 50 -15\n"
              "Subtotal (Total)|10|6|30|-30|40|-24|20|15|20|15| 60 -9\n"
              "Europe||||||||||| 4,000.50 3,993.50\n"
              "  France|0|0|4,000.50|3,993.50|4,000.50|3,993.50|0|0||| 4,000.50 3,993.50\n"
              "Subtotal (Total)|||4,000.50|3,993.50|4,000.50|3,993.50||||| 4,000.50 3,993.50\n");
}

TEST(TableChart, formatsDatesAboveSubtotalsToo)
{
    SampleTableProvider provider({}, {}, {});
    provider.showTable({Column::Region}, {Column::Year, Column::Product}, {Measure::Sales}, fourSales);
    CqTableChart chart;
    load(chart, provider);
    chart.getDataFormat("field Year")->setDatePresetFormat("YY");
    chart.setShowRowSubTotal(true);
    EXPECT_EQ(read(chart).substr(0, 56), "|23|23|23|24|24|\n|Rice|Tea|Subtotal|Tea|Subtotal|\nAsia|2");
}

/// Its values are counts, of whatever the field holds.
class CountingProvider : public SampleTableProvider
{
public:
    explicit CountingProvider(CqChartDataType type) : SampleTableProvider({}, {}, {}), m_type(type)
    {
        showTable({Column::Region, Column::Country}, {Column::Year, Column::Product}, {Measure::Sales},
                  fourSales);
    }
    CqTableMetricInfo obtainValueMetric(CqChartDataUser* user, std::uint64_t index) override
    {
        CqTableMetricInfo info = SampleTableProvider::obtainValueMetric(user, index);
        info.dataType = m_type;
        return info;
    }
    void obtainValueDatas(CqChartDataUser* user, std::vector<std::vector<CqTableChartData*>>& datas) override
    {
        SampleTableProvider::obtainValueDatas(user, datas);
        datas[0][0]->setValueStr("many");
        datas[0][0]->valueNum = cqTableNoNumber;
    }

private:
    CqChartDataType m_type;
};

TEST(TableChart, showsCountsOfAnyFieldAsNumbers)
{
    const auto readCounts = [](CqChartDataType type) {
        CountingProvider provider(type);
        CqTableChart chart;
        load(chart, provider);
        chart.setShowRowSubTotal(true);
        chart.setShowColumnSubTotal(true);
        return read(chart) + chart.obtainTotalOfTotalDisplayString(0);
    };
    const std::string counts = readCounts(CqChartDataType::Number);
    EXPECT_NE(counts.find("  India|many|0|10|"), counts.npos) << counts;
    EXPECT_EQ(readCounts(CqChartDataType::String), counts);
    EXPECT_EQ(readCounts(CqChartDataType::DateTime), counts);
}

TEST(TableChart, keepsTheFormatsOfFieldsThatStay)
{
    SampleTableProvider provider({Column::Region}, {}, {Measure::Sales, Measure::Cost}, 50);
    CqTableChart chart;
    load(chart, provider);
    CqTableDatabarInfo* const cost = chart.getDatabarInfo("field Cost");
    cost->setMaxValue(1.0);
    EXPECT_EQ(cost->getMinValue(), 0.0);
    chart.getDataFormat("field Cost")->setPrefix("$");
    provider.showTable({Column::Region}, {}, {Measure::Cost, Measure::Profit}, salesRecords(50));
    load(chart, provider);
    EXPECT_EQ(chart.getDatabarInfo("field Cost"), cost);
    EXPECT_EQ(cost->getMaxValue(), 1.0);
    EXPECT_EQ(chart.getDataFormat("field Cost")->getPrefix(), "$");
    EXPECT_EQ(chart.getDataFormat("field Sales"), nullptr);
    EXPECT_EQ(chart.getDatabarInfo("field Sales"), nullptr);
    std::map<std::string, CqJsonObject*> formats;
    chart.getDataFormat(formats);
    EXPECT_EQ(formats.size(), 3);
}

/// The text of a table of 100 x 27 pixel cells with two columns and four rows.
constexpr char narrowColumns[] =
    R"({"m_showRowTotal":false,"m_showColumnTotal":false,"m_leftPanelWidth":150,
        "m_columnLabels":["\"field Sales\"","\"field Cost\""],"m_columnWidths":[100,100]})";

TEST(TableChart, placesItsPanelsAndScrollBars)
{
    SampleTableProvider provider({Column::Region}, {}, {Measure::Sales, Measure::Cost}, 50);
    CqTableChart chart;
    load(chart, provider);
    chart.loadJsonString(narrowColumns, nullptr);
    chart.setPadding({0, 0, 0, 0});
    const int row = chart.getCellHeight("Wp");
    const auto layOut = [&](int width, int height) {
        chart.setRect({0, 0, width, height});
        chart.layout();
        const std::string tree = CqTreePrinter::print(chart);
        const std::size_t view = tree.rfind("CqVirtualScrollView");
        return tree.substr(view, tree.find('\n', view) - view);
    };
    EXPECT_EQ(layOut(1000, 800), "CqVirtualScrollView 0 0 350 " + std::to_string(5 * row));
    EXPECT_FALSE(chart.requireScrollBarVertical() || chart.requireScrollBarHorizontal());
    EXPECT_EQ(layOut(300, 100), "CqVirtualScrollView 0 0 300 100");
    EXPECT_TRUE(chart.requireScrollBarVertical() && chart.requireScrollBarHorizontal());
    EXPECT_EQ(layOut(360, 100), "CqVirtualScrollView 0 0 360 90") << "only rows lack room";
    EXPECT_FALSE(chart.requireScrollBarHorizontal());
    layOut(1, 1);

    provider.showTable({Column::Region}, {}, {}, {});
    load(chart, provider);
    EXPECT_EQ(layOut(300, 100), "CqVirtualScrollView 0 0 1 1 hidden");
}

/// Has less to say than it announces.
class SilentProvider : public SampleTableProvider
{
public:
    using SampleTableProvider::SampleTableProvider;
    void obtainColumnHeaderData(CqChartDataUser*, CqTableChartData*) override {}
    void obtainRowHeaderData(CqChartDataUser*, CqTableChartData*) override {}
    void obtainCellMappings(CqChartDataUser*, std::vector<std::vector<CqTableCellMapping>>&) override {}
    void obtainRowTotals(CqChartDataUser*, std::vector<std::vector<double>>& totals) override
    {
        totals = {{}};
    }
    void obtainColumnTotals(CqChartDataUser*, std::vector<double>& totals) override
    {
        totals = {std::numeric_limits<double>::quiet_NaN()};
    }
};

TEST(TableChart, drawsWhatAHostForgetsAsMissing)
{
    const std::vector<Column> none, one{Column::Region}, two{Column::Region, Column::Year};
    PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 400, 300));
    for (const auto& rows : {none, one, two})
        for (const auto& columns : {none, one, two}) {
            SilentProvider provider(rows, columns, {Measure::Sales, Measure::Cost}, 9);
            CqTableChart chart;
            load(chart, provider);
            chart.setShowRowSubTotal(true);
            chart.setRect({0, 0, 400, 300});
            chart.layout();
            chart.paint(canvas.config(), chart.getBoundingRect());
        }
}

TEST(TableChart, readsWidthsOfOlderTexts)
{
    CqTableChart chart;
    chart.loadJsonString(
        R"({"_VER_":"1.0","m_rightPanelWidth":120,"m_columnLabels":["A"],"m_columnWidths":[70]})", nullptr);
    std::string text = chart.obtainJsonString();
    EXPECT_NE(text.find(R"("m_rightPanelWidths":[120])"), text.npos);
    EXPECT_NE(text.find(R"("m_columnLabels":["\"A\""])"), text.npos);
    chart.loadJsonString(R"({"m_rightPanelWidth":5,"m_columnLabels":["B"],"m_columnWidths":[70]})", nullptr);
    text = chart.obtainJsonString();
    EXPECT_NE(text.find(R"("m_rightPanelWidths":[120])"), text.npos);
    EXPECT_NE(text.find(R"("m_columnLabels":["B"])"), text.npos);
}

TEST(TableChart, readsAnotherTablesTextInPlace)
{
    SampleTableProvider provider({Column::Region}, {Column::Year}, {Measure::Sales}, 50);
    CqTableChart source, chart;
    load(source, provider);
    load(chart, provider);
    source.getDatabarInfo("field Sales")->setStyle(CqTableDatabarStyle::RightToLeft);
    source.getDataFormat("field Sales")->setSuffix(" kg");
    source.setRect({0, 0, 500, 300});
    source.layout();
    const CqTableDatabarInfo* const bars = chart.getDatabarInfo("field Sales");
    const std::string text = source.obtainJsonString();
    CqJsonObjectFactory factory;
    chart.loadJsonString(text, &factory);
    EXPECT_EQ(chart.getDatabarInfo("field Sales"), bars);
    EXPECT_EQ(bars->getStyle(), CqTableDatabarStyle::RightToLeft);
    EXPECT_EQ(chart.getDataFormat("field Sales")->getSuffix(), " kg");
    chart.layout();
    EXPECT_EQ(CqTreePrinter::print(chart), CqTreePrinter::print(source));
}

namespace
{

/// A table in a window, and what its host hears of the cursor.
class TableWindow : public testing::Test
{
protected:
    TableWindow()
    {
        load(chart, provider);
        chart.loadJsonString(narrowColumns, nullptr);
        chart.setPadding({0, 0, 0, 0});
        chart.setRect({0, 0, 300, 100});
        context.addDiagram(diagram);
        diagram->setRect({0, 0, 800, 600});
        diagram->addChild(&chart);
        context.addControl(view);
        context.setActiveDiagram(view, diagram);
        CqDesktop::run();
        window.takeLog();
    }
    ~TableWindow() override { diagram->removeChild(&chart); }

    /// Of the row headers and of the columns: "150 [100,100]".
    std::string widths()
    {
        std::smatch found;
        const std::string text = chart.obtainJsonString();
        std::regex_search(text, found, std::regex(R"("m_leftPanelWidth":(\d+).*"m_columnWidths":([^"]*),)"));
        return found[1].str() + " " + found[2].str();
    }

    SampleTableProvider provider{{Column::Region}, {}, {Measure::Sales, Measure::Cost}, 50};
    CqContext context;
    CqDiagram* diagram = new CqDiagram;
    CqView* view = new CqView;
    ViewWindow window{view, 800, 600};
    CqTableChart chart;
};

} // namespace

TEST_F(TableWindow, dragsTheEdgesOfColumns)
{
    const auto drag = [&](int from, int to) {
        CqDesktop::movePointer(from - 1, 10);
        CqDesktop::movePointer(from, 10);
        CqDesktop::press();
        CqDesktop::movePointer((from + to) / 2, 10);
        CqDesktop::movePointer(to, 10);
        CqDesktop::release();
        CqDesktop::run();
        return widths();
    };
    EXPECT_EQ(drag(150, 120), "120 [100,100]");
    EXPECT_EQ(window.takeLog(), "7 ") << "the host hears of the cursor once";
    EXPECT_EQ(drag(220, 225), "120 [105,100]");
    EXPECT_EQ(drag(225, 121), "120 [8,100]");
    EXPECT_EQ(drag(120, 3), "8 [8,100]");
    EXPECT_EQ(drag(60, 200), "8 [8,100]") << "no edge there";
    CqDesktop::movePointer(8, 10);
    CqDesktop::doubleClick();
    CqDesktop::run();
    EXPECT_EQ(widths(), "100 [8,100]");
    window.takeLog();
    CqDesktop::movePointer(700, 500);
    EXPECT_EQ(window.takeLog(), "7 ") << "the cursor is given back";
}

TEST_F(TableWindow, scrollsAndHighlightsARow)
{
    CqDesktop::movePointer(200, 50);
    CqDesktop::turnWheel(-120);
    CqDesktop::movePointer(201, 50);
    CqDesktop::movePointer(202, 50);
    CqDesktop::run();
    EXPECT_EQ(chart.getOffsetY(), 40);
    EXPECT_EQ(window.pixelAt(160, 52), "cde8ff");
    CqDesktop::movePointer(700, 500);
    CqDesktop::run();
    EXPECT_EQ(window.pixelAt(160, 52), "ffffff");
}

/// A host may prepare new data and be interrupted by its user before it reloads them.
TEST_F(TableWindow, scrollsOverDataThatAreNotShownYet)
{
    const std::vector<SalesRecord> records = salesRecords(50);
    provider.showTable({Column::Region}, {Column::Year, Column::Country}, {Measure::Sales, Measure::Cost},
                       records);
    load(chart, provider);
    CqDesktop::run();
    CqDesktop::movePointer(200, 50);
    CqDesktop::tiltWheel(600);
    provider.showTable({Column::Region}, {Column::Year, Column::Region}, {Measure::Sales, Measure::Cost},
                       fourSales);
    chart.prepareData();
    CqDesktop::tiltWheel(240);
    CqDesktop::turnWheel(-120);
    chart.reloadData();
    chart.layout();
    EXPECT_EQ(chart.getOffsetY(), 40) << "the end of the shorter table";
}

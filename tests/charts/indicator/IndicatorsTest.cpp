/*
 * Holds small charts of many kinds to the same rules: they paint inside their place, let a figure
 * go before a title, stay readable on dark pages, pass on only title colours that were chosen, and
 * don't show null as zero. The tests draw their charts from one table of factories, so a kind
 * added there comes under the rules that loop over the whole table. What a chart shows is read by
 * walking its visible children, or by painting it on a canvas and scanning the pixels. The data
 * providers must outlive the charts that are connected to them, which is why the factories keep
 * them static.
 */
#include "IndicatorTestTools.h"
#include "SampleControlProvider.h"
#include "SampleIndicatorProvider.h"
#include "chart/CqChartLabel.h"
#include "charts/bar/CqBarChart.h"
#include "charts/filter/CqControlChart.h"
#include "charts/indicator/CqGaugeChart.h"
#include "charts/indicator/CqHorizontalSegmentBarChart.h"
#include "charts/indicator/CqKpiChart.h"
#include "charts/indicator/CqTrendChart.h"
#include "charts/indicator/CqValueChart.h"
#include "charts/strip/CqDensityChart.h"
#include "charts/strip/CqTimestampChart.h"
#include "charts/strip/CqUniquenessChart.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "host/CqDiagram.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

#include <memory>

namespace
{

std::unique_ptr<CqChart> makeFilter(CqControlChartStyle style)
{
    // Static, because the returned chart is still connected to one of them when this function has
    // ended. All calls share the two.
    static SampleControlProvider countries, orders;
    countries.show({SalesColumn::Country}, {SalesMeasure::Sales}, 10);
    orders.show({SalesColumn::Order}, {SalesMeasure::Sales}, 10);
    auto chart = std::make_unique<CqControlChart>();
    chart->setStyle(style);
    (style == CqControlChartStyle::Range ? orders : countries).connect(*chart);
    return chart;
}

std::unique_ptr<CqChart> makeTimestamps()
{
    auto chart = std::make_unique<CqTimestampChart>();
    for (const char* month : {"January", "June"})
        chart->addXLabel(month);
    return chart;
}

std::unique_ptr<CqChart> makeDensity()
{
    auto chart = std::make_unique<CqDensityChart>();
    chart->setLeftLabel("January");
    chart->setRightLabel("June");
    return chart;
}

std::unique_ptr<CqChart> makeUniqueness()
{
    auto chart = std::make_unique<CqUniquenessChart>();
    // Eight values that add up to 90, with the same name for each, so only the counts tell them
    // apart.
    for (const int count : {60, 20, 5, 1, 1, 1, 1, 1}) {
        chart->addValue(count);
        chart->addLabel("Name");
    }
    return chart;
}

std::unique_ptr<CqChart> makeSegmentBars()
{
    auto chart = std::make_unique<CqHorizontalSegmentBarChart>();
    for (const int row : {-1, 0}) {
        chart->addLabel(row, "Name");
        chart->addValue(row, 1.0);
    }
    return chart;
}

struct Kind
{
    // Goes into the failure messages, to tell which kind broke the rule.
    const char* name;
    // Builds a new chart on each call and hands it to the caller, so tests may change or consume
    // it freely.
    std::function<std::unique_ptr<CqChart>()> make;
};

const std::vector<Kind>& kinds()
{
    // The lambdas below use these without a capture, which works only because they are static. The
    // gauge and the KPI share the one that has a target beside the value.
    static SampleIndicatorProvider reached({}, {SalesMeasure::Sales, SalesMeasure::Target}),
        value({}, {SalesMeasure::Sales}), months({SalesColumn::Month});
    // The order matters: the test of the titles takes the first four entries as those that show a
    // figure. A new kind without one belongs behind them.
    static const std::vector<Kind> all{
        {"value", [] { return makeLoaded<CqValueChart>(value); }},
        {"trend", [] { return makeLoaded<CqTrendChart>(months); }},
        {"gauge", [] { return makeLoaded<CqGaugeChart>(reached); }},
        {"KPI", [] { return makeLoaded<CqKpiChart>(reached); }},
        {"uniqueness", makeUniqueness},
        {"segment bars", makeSegmentBars},
        {"combo box", [] { return makeFilter(CqControlChartStyle::Combo); }},
        {"list", [] { return makeFilter(CqControlChartStyle::List); }},
        {"range", [] { return makeFilter(CqControlChartStyle::Range); }},
        {"timestamps", makeTimestamps},
        {"density", makeDensity},
    };
    return all;
}

// Goes depth first, the text of a node before those of its children, and ends each label with "|".
// A hidden child is left out with all that is below it, but the visibility of `node` itself isn't
// asked for.
std::string shownTexts(CqObject& node)
{
    // Null for anything but a label. The walk goes on below such nodes all the same.
    auto* const label = dynamic_cast<CqLabel*>(&node);
    std::string texts = label ? label->getText() + "|" : "";
    for (CqObject* child : node.getChildren())
        if (child->getVisible())
            texts += shownTexts(*child);
    return texts;
}

/// Of all texts below `node` that show.
void checkContrast(CqObject& node, CqColor page, const char* kind)
{
    if (auto* const label = dynamic_cast<CqLabel*>(&node); label && !label->getText().empty()) {
        // Takes the colour that is really painted, which may differ from the one in the text
        // property. It is compared with the page whatever lies behind the label, so callers must
        // give such areas the colour of the page.
        EXPECT_GE(cqContrast(label->obtainPaintedColor(), page), 1.7) << kind << " " << label->getText();
    }
    for (CqObject* child : node.getChildren())
        if (child->getVisible())
            checkContrast(*child, page, kind);
}

/// The first pixel that `chart` paints beside its place, as "x y".
std::string findSpill(std::unique_ptr<CqChart> chart, CqSize size)
{
    // Leaves 60 pixels free to the left and above, and 120 to the right and below: a chart of 200
    // x 12 gets a canvas of 380 x 192.
    constexpr int margin = 60;
    const CqRect place(margin, margin, size.width, size.height);
    PixelCanvas canvas(size.width + 3 * margin, size.height + 3 * margin);
    CqDiagram page;
    chart->setRect(place);
    // The pointer gives its chart up here, so `chart` is null from now on.
    page.addChild(chart.release());
    page.layout();
    page.paint(canvas.config(), {0, 0, 1000, 1000});
    // Letters and their smooth edges may reach a pixel beyond their box.
    const CqRect around = cqInflateRect(place, 1, 1, 1, 1);
    // Goes row by row from the top, where "." stands for a pixel without paint. The answer counts
    // from the corner of the chart: "-2 5" is two pixels to the left of it and five below its
    // upper edge.
    for (int y = 0; y < size.height + 3 * margin; ++y)
        for (int x = 0; x < size.width + 3 * margin; ++x)
            if (!cqPointInRect({x, y}, around) && canvas.at(x, y) != ".")
                return std::to_string(x - margin) + " " + std::to_string(y - margin);
    return {};
}

} // namespace

TEST(Indicators, leaveTheirNeighboursAloneWhereTheyAreSmall)
{
    // First wide charts that get higher, then charts of height 100 that get wider, as either side
    // can run short by itself.
    const CqSize sizes[] = {{200, 12}, {200, 30}, {200, 45}, {200, 60}, {200, 90},
                            {25, 100}, {40, 100}, {60, 100}, {85, 100}};
    for (const Kind& kind : kinds())
        for (const CqSize size : sizes)
            for (const char* title : {"", "T"}) {
                // A new chart for each size and title, since findSpill() consumes it and no layout
                // may profit from an earlier one.
                std::unique_ptr<CqChart> chart = kind.make();
                chart->getTitle()->setText(title);
                EXPECT_EQ(findSpill(std::move(chart), size), "")
                    << kind.name << " of " << size.width << " x " << size.height << title;
            }
}

TEST(Indicators, giveTheirTitleUpForTheirFigure)
{
    // Must be declared before `figures` and the charts, because the lambda below holds `list` by
    // reference and the charts are loaded from these providers.
    SampleIndicatorProvider list({SalesColumn::Country}, {SalesMeasure::Sales, SalesMeasure::Target}),
        empty({}, {});
    std::vector<Kind> figures(kinds().begin(), kinds().begin() + 4);
    figures.push_back({"KPI list", [&list] { return makeLoaded<CqKpiChart>(list); }});
    for (const Kind& kind : figures) {
        const std::unique_ptr<CqChart> chart = kind.make();
        chart->getTitle()->setText("Title");
        // Lays the chart out anew at this height. A title that has been given up is known by its
        // empty rectangle.
        const auto showsTitle = [&chart](int height) {
            chart->setRect({0, 0, 300, height});
            chart->layout();
            return !cqIsEmptyRect(chart->getTitle()->getRect());
        };
        // Called for the layout alone, whatever becomes of the title. "Title" has no digit, so a
        // digit among the texts must come from something else that shows.
        for (int height = 40; height < 100; ++height) {
            showsTitle(height);
            const std::string texts = shownTexts(*chart);
            EXPECT_NE(texts.find_first_of("0123456789"), texts.npos) << kind.name << " " << height;
        }
        // The same chart goes from 99 down to 45 and up to 100, so the title must also come back
        // after it was given up.
        EXPECT_FALSE(showsTitle(45)) << kind.name;
        EXPECT_TRUE(showsTitle(100)) << kind.name;
        // With neither columns nor measures there is no figure to make room for, and the height of
        // 45 that was too low before now goes to the title.
        reload(*chart->getDataUser(), &empty);
        EXPECT_TRUE(showsTitle(45)) << kind.name << ": there is nothing else";
    }
}

TEST(Indicators, canBeReadOnADarkPage)
{
    const CqColor night(30, 30, 36);
    for (const Kind& kind : kinds()) {
        const std::unique_ptr<CqChart> chart = kind.make();
        chart->getTitle()->setText("Title");
        chart->setBackgroundColor(night);
        if (auto* const gauge = dynamic_cast<CqGaugeChart*>(chart.get()))
            gauge->setPartitionLabelDisplay(CqGaugeChartLabelDisplay::Comparison);
        // The text in the bar can lie on the bar's background, and checkContrast() knows only one
        // colour for everything behind the texts.
        if (auto* const kpi = dynamic_cast<CqKpiChart*>(chart.get()))
            kpi->setBulletBackgroundColor(night);
        chart->setRect({0, 0, 400, 300});
        chart->layout();
        checkContrast(*chart, night, kind.name);
    }
}

// Such as where a user chooses another kind for the same data. The usual colours give way on dark pages.
TEST(Indicators, exchangeOnlyTitleColorsThatSomebodyHasChosen)
{
    const auto colorOf = [](CqChart& chart) { return chart.getTitle()->getTextProperty().color; };
    const CqColor chosen(1, 2, 3);
    for (const Kind& kind : kinds()) {
        const std::unique_ptr<CqChart> chart = kind.make();
        CqBarChart bars;
        // Read before anything is exchanged. The two may differ, and neither chart may end up with
        // the usual colour of the other.
        const CqColor usual = colorOf(*chart), usualOfBars = colorOf(bars);
        chart->customResetProperties(CqChartResetType::Looks, &bars);
        EXPECT_EQ(colorOf(*chart), usual) << kind.name;
        bars.customResetProperties(CqChartResetType::Looks, chart.get());
        EXPECT_EQ(colorOf(bars), usualOfBars) << kind.name;
        // From here on the colour counts as chosen and has to go across. The bars are made anew
        // for each kind, so it can't leak into the next round.
        bars.getTitle()->getTextProperty().color = chosen;
        chart->customResetProperties(CqChartResetType::Looks, &bars);
        EXPECT_EQ(colorOf(*chart), chosen) << kind.name;
    }
}

TEST(Indicators, neverTellWhatIsNullAsZero)
{
    // Says that everything is null but still delivers 0.0, so a chart that forgets to ask for
    // nulls gives itself away by a "0".
    struct Nulls : SampleIndicatorProvider
    {
        using SampleIndicatorProvider::SampleIndicatorProvider;
        bool obtainValueDataIsNull(CqChartDataUser*, CqIndexPath) override { return true; }
        double obtainValueData(CqChartDataUser*, CqIndexPath) override { return 0.0; }
    } value({}, {SalesMeasure::Sales}), months({SalesColumn::Month}),
        reached({}, {SalesMeasure::Sales, SalesMeasure::Target});
    const std::unique_ptr<CqChart> charts[] = {
        makeLoaded<CqValueChart>(value), makeLoaded<CqTrendChart>(months), makeLoaded<CqGaugeChart>(reached),
        makeLoaded<CqKpiChart>(reached)};
    // Depends on the order above, where index 2 is the gauge. The cast to a reference throws if
    // that changes.
    dynamic_cast<CqGaugeChart&>(*charts[2])
        .setMaxMinDisplay(CqGaugeChartLabelDisplay::None); // it may begin at 0
    for (const std::unique_ptr<CqChart>& chart : charts) {
        chart->setRect({0, 0, 400, 300});
        chart->layout();
        // Looks for the digit anywhere, so "0.0%" or "10" would fail as well.
        EXPECT_EQ(shownTexts(*chart).find('0'), std::string::npos)
            << chart->customSerializeTypeID() << shownTexts(*chart);
    }
}

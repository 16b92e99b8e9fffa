/*
 * Lets the pointer rest on a chart while the chart changes under it, then demands what a pointer
 * that came afterwards would find: the same tooltip, the same pixels and the same answer to a
 * click. Most of it runs two histories that end in the same state and compares the results as
 * strings. The pointer, the clock and the tooltip belong to the whole process, not to a chart, so
 * results are copied before the next history starts. The tests at the end look at bars whose data
 * come faster than their layouts.
 */
#include "charts/ShownChart.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <utility>

namespace
{

constexpr CqPoint away{1, 1};
constexpr CqPoint places[] = {{60, 100}, {110, 170}, {180, 140}, {250, 210}, {300, 60}};

/// "": none shows.
std::string tooltip()
{
    // A lambda has no name to call itself by, so it gets itself as its first argument. A hidden
    // node ends the walk there: labels under it don't show either.
    const auto textsOf = [](const auto& self, CqObject& node) -> std::string {
        if (!node.getVisible())
            return {};
        auto* const label = dynamic_cast<CqLabel*>(&node);
        std::string text = label ? label->getText() + '|' : "";
        for (CqObject* child : node.getChildren())
            text += self(self, *child);
        return text;
    };
    return cqGlobalHint.getLastShowingControl() ? textsOf(textsOf, *cqGlobalHint.getHint()) : "";
}

// The largest difference of a color byte, from 0 to 255, over the length that both have. The
// fourth byte of a pixel isn't a color and is left out. Without the casts a char may be negative,
// and 255 against 0 would count as 1.
int differenceOf(const std::string& a, const std::string& b)
{
    int largest = 0;
    for (std::size_t i = 0; i < std::min(a.size(), b.size()); ++i)
        if (i % 4 != 3)
            largest = std::max(largest,
                               std::abs(static_cast<unsigned char>(a[i]) - static_cast<unsigned char>(b[i])));
    return largest;
}

/// Its data are there, and may change.
struct Live : ShownChart
{
    explicit Live(const Kind& kind) : ShownChart(kind), provider(kind.provide())
    {
        load(*provider);
        // The pointer stays where the chart before left it, so it is sent outside before a test
        // begins.
        hover(away.x, away.y);
    }

    /// Comes there and moves.
    void point(CqPoint place)
    {
        // For a place at x = 60 it goes to 58, 59 and 60, and hover paints after each, so the
        // chart sees a movement and not only an arrival.
        for (const int distance : {2, 1, 0})
            hover(place.x - distance, place.y);
    }
    void reload() { load(*provider); }
    void changeUnit()
    {
        auto& properties = dynamic_cast<CqPropertyAccessor&>(chart());
        for (const char* format : {"m_dataFormat", "m_valueDataFormat"})
            properties.updateValue(std::string(format) + ".m_suffix", std::string(" EUR"));
    }
    void changeLegend() { chart().setShowChartLegend(!chart().getShowChartLegend()); }

    std::unique_ptr<CqChartDataProvider> provider;
};

class RestingPointer : public testing::TestWithParam<Kind>
{
protected:
    RestingPointer()
    {
        CqHostWindow::reset();
        CqDesktop::setTime(1'000'000); // it stands still
    }

    static constexpr int trace = 16; ///< that letters may lose at the edge of what is painted
};

struct Change
{
    const char* name;
    void (*make)(Live&);
};

constexpr Change changes[] = {
    {"new data", [](Live& live) { live.reload(); }},
    {"another unit", [](Live& live) { live.changeUnit(); }},
    {"a layout", [](Live& live) { live.chart().setRequireToVerifyLayout(true, true); }},
    {"another legend", [](Live& live) { live.changeLegend(); }},
    {"both",
     [](Live& live) {
         // No painting between the two, so they reach the next layout together.
         live.changeLegend();
         live.reload();
     }},
};

} // namespace

TEST_P(RestingPointer, findsWhatLiesThereAfterALayout)
{
    for (const Change& change : changes)
        for (const CqPoint place : places) {
            std::string shown, shownTooltip;
            bool hadTooltip = false;
            {
                // Ends before the other chart is made, since there is only one tooltip and one
                // pointer for both; the strings outside keep what it showed.
                Live live(GetParam());
                live.point(place);
                hadTooltip = !tooltip().empty();
                change.make(live);
                live.paint();
                // Copied without painting all again, or a place that the layout forgot to repaint
                // would go unnoticed. The other chart is painted in full.
                shown = live.copyPixels();
                shownTooltip = tooltip();
            }
            Live anew(GetParam());
            change.make(anew);
            anew.paint();
            anew.point(place);
            // A layout may change a tooltip that shows, but is not to open one where none was. The
            // new chart, to which the pointer has just come, may have one, so it is hidden before
            // the comparison.
            if (!hadTooltip) {
                cqGlobalHint.hide(true);
                anew.paint();
            }
            EXPECT_EQ(shownTooltip, tooltip()) << change.name << " at " << place.x << ", " << place.y;
            EXPECT_LE(differenceOf(shown, anew.obtainPixels()), trace)
                << change.name << " at " << place.x << ", " << place.y;
        }
}

// Such as the labels beside the plot, where nothing is told.
TEST_P(RestingPointer, leavesWhatALookHasFound)
{
    for (const Change& change : changes)
        for (const CqPoint place : places) {
            // The same way both times but for the first step: the pointer either was at a place
            // before the change or wasn't. Afterwards it moves on to the same spot, so its past
            // must make no difference.
            const auto showAt = [&change](CqPoint next, std::optional<CqPoint> before) {
                Live live(GetParam());
                if (before)
                    live.point(*before);
                change.make(live);
                live.paint();
                live.point(next);
                CqDesktop::run(1000); // scroll bars fade
                return std::pair(tooltip(), live.copyPixels());
            };
            constexpr CqPoint beside{20, 150};
            const auto [shownTooltip, shown] = showAt(beside, place);
            const auto [newTooltip, anew] = showAt(beside, {});
            EXPECT_EQ(shownTooltip, newTooltip) << change.name << " at " << place.x << ", " << place.y;
            EXPECT_LE(differenceOf(shown, anew), trace)
                << change.name << " at " << place.x << ", " << place.y;
        }
}

// It goes by what a new chart shows to which no pointer has come.
TEST_P(RestingPointer, leavesNothingWhereItWas)
{
    const std::string untouched = Live(GetParam()).obtainPixels();
    const Change ways[] = {
        {"another page",
         [](Live& live) {
             auto* const other = new CqDiagram;
             live.context().addDiagram(other);
             live.context().setActiveDiagram(&live.view(), other);
             live.paint();
             live.context().setActiveDiagram(&live.view(), &live.page());
         }},
        {"another context",
         [](Live& live) {
             CqContext other;
             other.addDiagram(&live.page());
             // The page goes back before the other context ends with this lambda.
             live.context().addDiagram(&live.page());
             live.context().setActiveDiagram(&live.view(), &live.page());
         }},
        {"cut and pasted",
         [](Live& live) {
             live.page().removeChild(&live.chart());
             live.paint();
             EXPECT_EQ(tooltip(), "");
             live.page().addChild(&live.chart());
         }},
        {"hidden and shown",
         [](Live& live) {
             live.chart().setVisible(false);
             live.paint();
             EXPECT_EQ(tooltip(), "");
             live.chart().setVisible(true);
         }},
    };
    for (const Change& way : ways)
        for (const CqPoint place : places) {
            Live live(GetParam());
            live.point(place);
            way.make(live);
            live.paint();
            CqDesktop::run(1000); // scroll bars fade
            // The pointer hasn't moved and still lies over the chart, yet nothing may be told or
            // lit until it moves.
            EXPECT_EQ(tooltip(), "") << way.name << " at " << place.x << ", " << place.y;
            EXPECT_LE(differenceOf(live.obtainPixels(), untouched), trace)
                << way.name << " at " << place.x << ", " << place.y;
        }
}

// Only what the pointer was on in the second window: the page stays open in the first.
TEST_P(RestingPointer, goesWithItsWindow)
{
    const std::string untouched = Live(GetParam()).obtainPixels();
    for (const CqPoint place : places)
        for (const bool isDeleted : {true, false}) {
            Live live(GetParam());
            auto second = std::make_unique<CqView>();
            // Beside the first window, so 1060, 100 on the desktop is the place 60, 100 of the
            // second.
            ViewWindow window(second.get(), 360, 260, {1000, 0});
            live.context().addControl(second.get());
            live.context().setActiveDiagram(second.get(), &live.page());
            live.point({1000 + place.x, place.y});
            // A view can go in two ways: by being deleted while the context still has it, or by
            // being taken out of the context.
            if (isDeleted)
                second.reset();
            else
                live.context().removeControl(second.get());
            CqDesktop::run(1000);
            EXPECT_EQ(tooltip(), "");
            EXPECT_LE(differenceOf(live.copyPixels(), untouched), trace) << place.x << ", " << place.y;
        }
}

TEST_P(RestingPointer, clicksWhatNewDataPutInTheSamePlace)
{
    for (const int button : {VK_LBUTTON, VK_RBUTTON})
        for (const CqPoint place : places) {
            // Press and release come at the same place. The listener must hear the same whether or
            // not new data arrive between the two.
            const auto click = [&](bool reloads) {
                Live live(GetParam());
                std::string heard;
                dynamic_cast<SampleProvider&>(*live.provider).m_listener = [&](const std::string& text) {
                    heard += text + '|';
                };
                live.point(place);
                CqDesktop::press(button);
                if (reloads) {
                    live.reload();
                    live.paint();
                }
                CqDesktop::release(button);
                live.paint();
                return heard;
            };
            EXPECT_EQ(click(true), click(false)) << button << " at " << place.x << ", " << place.y;
        }
}

INSTANTIATE_TEST_SUITE_P(All, RestingPointer, testing::ValuesIn(kinds()),
                         [](const testing::TestParamInfo<Kind>& row) { return std::string(row.param.name); });

// Where new data bring longer labels, the plot moves beside them.
TEST(ClickedBar, isTheOneUnderThePressAndTheReleaseWhenThePlotMoves)
{
    CqHostWindow::reset();
    Live live(kinds().front());
    // Relies on the first of kinds() being one with axes; for another provider the cast would
    // throw.
    auto& provider = dynamic_cast<SampleAxisProvider&>(*live.provider);
    std::string heard;
    provider.m_listener = [&heard](const std::string& text) { heard += text; };
    const auto load = [&](double factor) {
        // The factor stays in the table, so factors multiply up over several calls.
        for (auto& value : provider.m_table.values)
            for (auto& data : value.data)
                data.front() *= factor;
        live.reload();
        live.paint();
    };
    constexpr double more = 10'000;
    for (int x = 60; x < 225; x += 4) {
        const auto click = [&](double factor) {
            live.hover(x, 170);
            CqDesktop::press(VK_RBUTTON);
            load(factor);
            CqDesktop::release(VK_RBUTTON);
            live.paint();
            return std::exchange(heard, {});
        };
        // The first click finds the bar in the old layout, the second gets values 10000 times as
        // large between press and release, the third finds the bar in the new layout.
        const std::string before = click(1), now = click(more), after = click(1);
        // Only then is the same bar under both; where the plot moved another one there, nothing is
        // demanded of the second click.
        if (before == after) {
            EXPECT_EQ(now, after) << x;
        }
        // Back to the first values, or the next x would start from the long labels.
        load(1 / more);
    }
}

// Beside a marker of a line, the menu is that of the chart.
TEST(ClickedMarker, hasTheSameMenuWhenNewDataCome)
{
    CqHostWindow::reset();
    const std::vector<Kind> all = kinds();
    Live live(*std::ranges::find(all, std::string_view("Line"), &Kind::name));
    std::string heard;
    dynamic_cast<SampleProvider&>(*live.provider).m_listener = [&heard](const std::string& text) {
        heard += text;
    };
    for (int y = 152; y < 176; y += 4)
        for (int x = 88; x < 112; x += 4) {
            const auto click = [&](bool reloads) {
                live.hover(x, y);
                CqDesktop::press(VK_RBUTTON);
                if (reloads) {
                    live.reload();
                    live.paint();
                }
                CqDesktop::release(VK_RBUTTON);
                return std::exchange(heard, {});
            };
            const std::string before = click(false);
            EXPECT_EQ(click(true), before) << x << ", " << y;
        }
}

// There are more of them than layouts.
TEST(AnimatedBars, showInAllFramesAndExports)
{
    CqHostWindow::reset();
    CqDesktop::setTime(1'000'000);
    Live live(kinds().front());
    live.point({110, 170});
    const std::string shown = live.copyPixels(), exported = live.obtainPng();
    for (CqObject* node : {static_cast<CqObject*>(&live.page()), static_cast<CqObject*>(&live.chart())}) {
        node->beginLayoutWithFPSControl();
        for (int frame = 0; frame < 10; ++frame) {
            // New data and two requests to repaint in each frame, which may be more than get a
            // layout. Each frame must still show exactly the picture from before, without the
            // usual tolerance.
            live.reload();
            live.page().repaint();
            live.context().repaint(&live.page());
            CqDesktop::run(10);
            EXPECT_EQ(differenceOf(live.copyPixels(), shown), 0) << frame;
        }
        // The export comes straight after new data, without a frame between, and must be complete.
        live.reload();
        EXPECT_TRUE(live.obtainPng() == exported);

        live.reload();
        live.page().repaint();
        CqView second;
        // A window opened within the bracket has nothing painted yet. It must get the page itself
        // and not stay black.
        ViewWindow window(&second, 360, 260, {1000, 0});
        live.context().addControl(&second);
        live.context().setActiveDiagram(&second, &live.page());
        CqDesktop::run(1);
        EXPECT_NE(window.pixelAt(20, 20), "000000") << "it has no former picture to show";
        live.context().removeControl(&second);
        node->endLayoutWithFPSControl();
    }
}

// Each has a bracket of its own, and one of them is always too early.
TEST(AnimatedBars, showBesideOthers)
{
    CqHostWindow::reset();
    CqDesktop::setTime(1'000'000);
    Live live(kinds().front());
    auto* const other = new CqBarChart;
    live.page().addChild(other);
    other->setRect({5, 200, 300, 50});
    live.paint();
    const auto feed = [&live](std::initializer_list<CqChart*> charts) {
        for (CqChart* chart : charts)
            ShownChart::load(*chart, *live.provider);
        live.page().repaint();
        CqDesktop::run(17);
    };
    live.chart().beginLayoutWithFPSControl();
    other->beginLayoutWithFPSControl();
    // Each chart gets its data once before the picture is taken, so that what changes later is the
    // red background and not a first appearance.
    feed({&live.chart()});
    feed({other});
    const std::string before = live.copyPixels();
    live.chart().setBackgroundColor({255, 0, 0});
    for (int frame = 0; frame < 10; ++frame)
        feed({&live.chart(), other});
    // Only asks that the red arrives: if each chart made the other wait, the window would keep its
    // picture through all ten frames.
    EXPECT_NE(live.copyPixels(), before);
}

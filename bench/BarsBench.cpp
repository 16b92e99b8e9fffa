/*
 * Times charts with bars in pairs, mostly a large data set beside a small one, and prints their
 * ratios. Each chart sits in a ChartWindow, whose constructor already loads and shows it, so the
 * closures given to measure() repeat work on a chart that is ready. Properties changed after
 * construction therefore need another load(). One pair is different: it paints a whole page and,
 * beside it, draws the bars and texts collected from that page with plain cairo and pango calls.
 */
#include "Bench.h"
#include "ChartWindow.h"

#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/bar/CqBarChart.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/bar/CqWaterfallChart.h"
#include "charts/bar/CqWaterfallChartProperty.h"
#include "foundation/CqGeometry.h"
#include "render/CqLayoutHelper_CAIRO.h"
#include "render/CqTextMeasurer.h"

#include <cairo.h>
#include <cstdio>
#include <pango/pangocairo.h>

namespace
{

template<class Chart>
class BarsOf : public ChartWindow<Chart>
{
public:
    explicit BarsOf(std::size_t count, CqSize size = {800, 600}) : BarsOf(steps(count), size) {}
    // The base calls this function before its first load. Nothing is set here, as each benchmark
    // sets its own properties later.
    BarsOf(SampleAxisTable table, CqSize size) : ChartWindow<Chart>(std::move(table), size, [](Chart&) {}) {}

    /// Only the bars, with their value labels.
    void layoutBars()
    {
        // Nothing changes between two timed runs, so the view is marked on each call to have its
        // layout done again.
        this->getAxisChartDataViews().at(0)->setRequireToVerifyLayout(true);
        this->page().layout();
    }

    // Counts the bars that the first data view holds, not the categories in the table. The cast to
    // a reference throws if that view is of another type.
    std::size_t countBars()
    {
        return dynamic_cast<CqBarChartDataView&>(*this->getAxisChartDataViews().at(0))
            .getStackedBars()
            .size();
    }

private:
    static SampleAxisTable steps(std::size_t count)
    {
        SampleAxisTable table = noise(count, CqAxisChartType::Bar);
        table.makeSteps();
        return table;
    }
};

using Bars = BarsOf<CqBarChart>;

/// What a chart with bars draws, as plain calls.
class BarsByHand
{
public:
    // Takes a snapshot: the page must be laid out by now, and later changes to it don't reach
    // draw(). Finding the nodes and making the pango layouts thus stay out of the timed part.
    explicit BarsByHand(CqObject& page) { collect(page, {0, 0}); }

    void draw(cairo_t* drawing)
    {
        cairo_set_source_rgb(drawing, 0.7, 0.7, 0.7);
        for (int y = 100; y <= 500; y += 100) {
            cairo_move_to(drawing, 50, y);
            cairo_line_to(drawing, 790, y);
            cairo_stroke(drawing);
        }
        for (const CqDoubleRect& bar : m_bars) {
            cairo_set_source_rgba(drawing, 0.3, 0.6, 0.9, 1.0);
            cairo_rectangle(drawing, bar.x, bar.y, bar.width, bar.height);
            cairo_fill(drawing);
        }
        for (const Text& text : m_texts) {
            cairo_set_source_rgba(drawing, 0.4, 0.4, 0.4, 1.0);
            // Without save and restore, the rotation of one text would add to that of the next.
            // The move comes before the rotation, so the text turns about its own place and not
            // about the corner of the picture.
            cairo_save(drawing);
            cairo_move_to(drawing, text.place.x, text.place.y);
            cairo_rotate(drawing, text.angle);
            if (text.angle == 0.0) {
                pango_cairo_show_layout(drawing, text.layout.get());
            } else { // sharper
                pango_cairo_layout_path(drawing, text.layout.get());
                cairo_fill(drawing);
            }
            cairo_restore(drawing);
        }
    }

private:
    struct Text
    {
        CqPoint place;
        double angle;
        CqPangoLayout layout;
    };

    // Depth first, parents before children; an invisible node hides all below it. Rects are
    // relative to the parent, so origin sums up those of the ancestors: a label at (10, 5) in a
    // node at (50, 20) of the page lands at (60, 25).
    void collect(CqObject& node, CqPoint origin)
    {
        if (!node.getVisible())
            return;
        if (auto* const segment = dynamic_cast<CqStackedBarSegment*>(&node))
            m_bars.push_back(cqOffsetDoubleRect(segment->getActualRect(), origin.x, origin.y));
        if (auto* const label = dynamic_cast<CqChartLabel*>(&node); label && !label->getText().empty()) {
            // A copy, because the angle is taken out of it: the layout is made unrotated and
            // draw() does the turning. 90 degrees become about 1.5708 radians, and 0 stays exactly
            // 0.0, which draw() compares with.
            CqFont font = label->getTextProperty().font;
            const double angle = font.degree * 3.14159265 / 180.0;
            font.degree = 0.0;
            const CqPoint place = origin + CqPoint(node.getRect().x, node.getRect().y);
            m_texts.push_back(Text{place, angle,
                                   CqPangoLayout(cqTextMeasurer.createPangoLayout(
                                       m_canvas.context(), font, CqTextOption::SingleLine, 0, false))});
            pango_layout_set_text(m_texts.back().layout.get(), label->getText().c_str(), -1);
        }
        for (CqObject* child : node.getChildren())
            collect(*child, origin + CqPoint(node.getRect().x, node.getRect().y));
    }

    // Only lends its context for making layouts. Declared before m_texts, so it is destroyed after
    // them.
    PixelCanvas m_canvas{cairo_image_surface_create(CAIRO_FORMAT_RGB24, 800, 600)};
    std::vector<CqDoubleRect> m_bars;
    std::vector<Text> m_texts;
};

} // namespace

void benchBars()
{
    Bars hundred(100), tenThousand(10'000), hundredThousand(100'000);
    // Ten times the bars may take eleven times as long: growth should be about linear.
    measure({"load 100,000 bars, beside 10,000", [&] { hundredThousand.load(); }, [&] { tenThousand.load(); },
             11.0});
    // A thousand times the bars for nearly the same time: scrolling should cost what is in view,
    // not what is in the table.
    measure({"scroll over 100,000 bars, beside 100", [&] { hundredThousand.scroll(); },
             [&] { hundred.scroll(); }, 1.1});
    measure({"hover over 100,000 bars, beside 100", [&] { hundredThousand.hover(); },
             [&] { hundred.hover(); }, 1.1});
    BarsOf<CqWaterfallChart> steps(100'000);
    steps.getWaterfallChartProperty()->setShowDataLabels(false); // new bar charts show none either
    measure({"load 100,000 steps of a waterfall, beside as many bars", [&] { steps.load(); },
             [&] { hundredThousand.load(); }, 1.3});
    measure({"scroll over them", [&] { steps.scroll(); }, [&] { hundredThousand.scroll(); }, 1.3});
    measure({"hover over them", [&] { steps.hover(); }, [&] { hundredThousand.hover(); }, 1.3});
    constexpr CqSize large{1200, 800};
    Bars all(10'000, large), few(100, large);
    for (Bars* bars : {&all, &few}) {
        bars->getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        bars->load();
    }
    measure({"hover over 10,000 bars on show, beside 100", [&] { all.hover(); }, [&] { few.hover(); }, 2.0});
    measure({"resize them", [&] { all.resize(); }, [&] { few.resize(); }, 25.0});
    // Both tables share categories and type, only the values differ: 100,000 throughout in one,
    // and 100,000 falling by one per bar down to 1 in the other.
    SampleAxisTable level = noise(100'000, CqAxisChartType::Bar), falling = level;
    for (std::size_t i = 0; i < 100'000; ++i) {
        level.values[0].data[i] = {100'000.0};
        falling.values[0].data[i] = {100'000.0 - static_cast<double>(i)};
    }
    Bars slope(falling, large), plain(level, large); // beside a lower bar, a label may lie on the higher ones
    for (Bars* bars : {&slope, &plain}) {
        bars->getBarChartProperty()->setDataDensity(CqChartDataDensity::Compact);
        bars->updateValue("m_useAllBarSelection", true);
        bars->load();
    }
    measure({"lay out 100,000 falling bars with labels, beside equal ones", [&] { slope.layoutBars(); },
             [&] { plain.layoutBars(); }, 1.5});
    Bars forty(40);
    // Collected from the same page that the other side paints, and nothing changes that page in
    // between.
    BarsByHand byHand(forty.page());
    PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 800, 600));
    measure({"paint a chart of 40 bars",
             [&] { forty.page().paint(canvas.config(), forty.page().getBoundingRect()); },
             [&] { byHand.draw(canvas.context()); }, 1.3});
    // To be read with the ratios for scrolling and hovering: similar numbers here mean that bars
    // exist only for a part of the data.
    std::printf("%-62s %10zu    %10zu\n", "  bars alive", hundredThousand.countBars(), hundred.countBars());
}

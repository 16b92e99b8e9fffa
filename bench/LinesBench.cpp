/*
 * Times line charts: loading, scrolling, hovering, repainting and resizing with many points beside
 * few, and one dense line beside the same line drawn with cairo. Loose charts are wider than their
 * window and scroll, whereas compact ones have all their points on show, so the aims near 1 belong
 * to the loose ones.
 */
#include "Bench.h"
#include "ChartWindow.h"

#include "charts/line/CqLineChart.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"

#include <cairo.h>

namespace
{

class Line : public ChartWindow<CqLineChart>
{
public:
    Line(std::size_t count, CqChartDataDensity density, CqSize size = {800, 600})
        : ChartWindow(noise(count, CqAxisChartType::Line), size, [density](CqLineChart& chart) {
              chart.getLineChartProperty()->setDataDensity(density);
              // Markers go with loose lines only, so the dense line below is a bare stroke, as
              // drawByHand() makes it.
              chart.getLineChartProperty()->setShowMarker(density == CqChartDataDensity::Loose);
          })
    {
    }

    void paintPage(PixelCanvas& canvas) { page().paint(canvas.config(), page().getBoundingRect()); }

    CqLines& lines()
    {
        // The cast isn't checked: the first data view has to be that of a line, as it is with the
        // single value of type Line from noise().
        return *static_cast<CqLineChartDataView*>(getAxisChartDataViews().front())->getLines();
    }
};

void drawByHand(cairo_t* drawing, const CqLineSegment& line)
{
    cairo_set_source_rgba(drawing, 0.3, 0.6, 0.9, 1.0);
    cairo_set_line_width(drawing, 2.0);
    // With no current point, the first cairo_line_to only moves there, so no cairo_move_to is
    // needed. The stroke then empties the path for the next run.
    for (const CqLinePoint* point : line.getPoints())
        cairo_line_to(drawing, point->getCenter().x, point->getCenter().y);
    cairo_stroke(drawing);
}

} // namespace

void benchLines()
{
    constexpr auto loose = CqChartDataDensity::Loose;
    Line hundred(100, loose), tenThousand(10'000, loose), hundredThousand(100'000, loose);
    PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 800, 600));
    measure({"load 100,000 points, beside 10,000", [&] { hundredThousand.load(); },
             [&] { tenThousand.load(); }, 11.0});
    measure({"scroll over 100,000 points, beside 100", [&] { hundredThousand.scroll(); },
             [&] { hundred.scroll(); }, 1.1});
    measure({"hover over 100,000 points, beside 100", [&] { hundredThousand.hover(); },
             [&] { hundred.hover(); }, 1.1});
    measure({"repaint a line of 100,000 points, beside 100", [&] { hundredThousand.paintPage(canvas); },
             [&] { hundred.paintPage(canvas); }, 1.1});

    Line dense(10'000, CqChartDataDensity::Compact);
    // Paints the lines alone, without axes or background, since the other side draws nothing else.
    measure({"paint a line with 10,000 points on show",
             [&] { dense.lines().paint(canvas.config(), dense.lines().getBoundingRect()); },
             [&] { drawByHand(canvas.context(), *dense.lines().getLineSegmentAtIndex(0)); }, 1.3});

    constexpr CqSize large{1200, 800};
    Line all(10'000, CqChartDataDensity::Compact, large), few(100, CqChartDataDensity::Compact, large);
    // A hundred times the points may take up to eight times as long.
    measure(
        {"hover over 10,000 points on show, beside 100", [&] { all.hover(); }, [&] { few.hover(); }, 8.0});
    measure({"resize them", [&] { all.resize(); }, [&] { few.resize(); }, 35.0});
}

#include "Bench.h"

#include "SampleAxisProvider.h"

#include "charts/line/CqLineChart.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "host/CqContext.h"
#include "host/CqDiagram.h"
#include "render/PixelCanvas.h"
#include "widgets/CqVirtualScrollView.h"

#include <cairo.h>

namespace
{

/// Of 800 x 600 pixels in a page, with as many categories as asked for.
class Line : public CqLineChart
{
public:
    Line(std::size_t count, CqChartDataDensity density)
    {
        SampleAxisTable::Value value;
        value.label = "Sales";
        value.type = CqAxisChartType::Line;
        for (std::size_t i = 0; i < count; ++i) {
            m_provider.m_table.categories.push_back("Product " + std::to_string(i));
            value.data.push_back({static_cast<double>(i * 7 % 100)});
        }
        m_provider.m_table.values = {value};
        m_context.addDiagram(m_diagram);
        m_diagram->setRect({0, 0, 800, 600});
        m_diagram->addChild(this);
        setRect({0, 0, 800, 600});
        getLineChartProperty()->setDataDensity(density);
        getLineChartProperty()->setShowMarker(density == CqChartDataDensity::Loose);
        setDataProvider(&m_provider);
        load();
    }
    ~Line() override { m_diagram->removeChild(this); }

    void load()
    {
        prepareData();
        reloadData();
        m_diagram->layout();
    }
    void scroll()
    {
        CqVirtualScrollView* const view = obtainScrollViews().at(0);
        for (int i = 0; i < 100; ++i) {
            view->setContentOffsetX(100 + 37 * i % 600); // as far as the short one scrolls
            m_diagram->layout();
        }
    }
    void hover()
    {
        for (int x = 100; x < 700; ++x) {
            CqEvent event;
            event.type = CqEventType::MouseMove;
            event.setMousePoint({x, 300});
            m_diagram->mouseMove(event);
        }
    }
    void paintPage(PixelCanvas& canvas) { m_diagram->paint(canvas.config(), m_diagram->getBoundingRect()); }

    CqLines& lines()
    {
        return *static_cast<CqLineChartDataView*>(getAxisChartDataViews().front())->getLines();
    }

private:
    SampleAxisProvider m_provider{SampleAxisTable()};
    CqContext m_context;
    CqDiagram* m_diagram = new CqDiagram(&m_context);
};

void drawByHand(cairo_t* drawing, const CqLineSegment& line)
{
    cairo_set_source_rgba(drawing, 0.3, 0.6, 0.9, 1.0);
    cairo_set_line_width(drawing, 2.0);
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
    measure({"paint a line with 10,000 points on show",
             [&] { dense.lines().paint(canvas.config(), dense.lines().getBoundingRect()); },
             [&] { drawByHand(canvas.context(), *dense.lines().getLineSegmentAtIndex(0)); }, 1.3});
}

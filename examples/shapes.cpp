/*
 * Draws lines, corners, fills, curves and a gradient straight through the painter, without a
 * chart. Each helper places its drawings and captions on the page that showShapes passes along and
 * saves at the end. The drawing functions outlive the loops that make them, so they capture what
 * they need by value. Each sets its own colour, width and style before it strokes or fills.
 */
#include "Gallery.h"

namespace
{

constexpr CqColor blue{0, 120, 200};
constexpr CqColor orange{230, 130, 40};

// Only builds the path; colour, fill rule and the fill itself are up to the caller. The five
// corners are visited two apart, so the sides cross and the middle is enclosed twice. For a size
// of 60 it runs 30,0 to 48,60 to 0,22.8 to 60,22.8 to 12,60 and back.
void addStar(CqPainter& painter, double size)
{
    painter.setStartPoint(size * 0.5, 0);
    // The first pair names the type, and the ones in bare braces take it over.
    for (const auto& [x, y] : {std::pair(0.8, 1.0), {0.0, 0.38}, {1.0, 0.38}, {0.2, 1.0}})
        painter.addLinePath(size * x, size * y);
    painter.closePath();
}

void addLines(Page& page)
{
    const struct
    {
        const char* name;
        double width;
        CqLineDashStyle dash;
        CqLineCapStyle cap;
    } lines[] = {
        {"solid, 1", 1, CqLineDashStyle::Solid, CqLineCapStyle::Butt},
        {"solid, 8, butt ends", 8, CqLineDashStyle::Solid, CqLineCapStyle::Butt},
        {"solid, 8, round ends", 8, CqLineDashStyle::Solid, CqLineCapStyle::Round},
        {"solid, 8, square ends", 8, CqLineDashStyle::Solid, CqLineCapStyle::Square},
        {"dashes, 3", 3, CqLineDashStyle::Dash, CqLineCapStyle::Butt},
        {"dots, 3", 3, CqLineDashStyle::Dot, CqLineCapStyle::Butt},
    };
    int y = 20;
    for (const auto& line : lines) {
        page.caption(line.name, 20, y);
        // Captured as a copy, since the reference would point into an array that is gone when the
        // page is saved.
        page.draw({180, y, 180, 16}, [line](CqPainter& painter) {
            painter.setColor(blue);
            painter.setLineWidth(line.width);
            painter.setLineDash(line.dash);
            painter.setLineCap(line.cap);
            // Leaves 10 pixels at both ends. Round and square ends reach half the line width
            // further: at a width of 8 the line starts at 6 instead of 10.
            painter.addLinePath(10, 8, 170, 8);
            painter.stroke();
        });
        y += 26;
    }
}

void addJoins(Page& page)
{
    int x = 400;
    for (const CqLineJoinStyle join :
         {CqLineJoinStyle::Miter, CqLineJoinStyle::Round, CqLineJoinStyle::Bevel}) {
        page.draw({x, 20, 80, 70}, [join](CqPainter& painter) {
            painter.setColor(orange);
            painter.setLineWidth(14);
            painter.setLineJoin(join);
            // An open path of two sides, so the join shows at one corner only, 40,16. With a width
            // of 14 the miter's tip reaches about 12.6 pixels above it, to y 3.4, and so stays
            // inside the drawing.
            painter.setStartPoint(12, 58);
            painter.addLinePath(40, 16);
            painter.addLinePath(68, 58);
            painter.stroke();
        });
        x += 90;
    }
    page.caption("corners: miter, round, bevel", 400, 95);
}

void addFills(Page& page)
{
    int x = 400;
    // The star's middle is enclosed twice in the same direction: winding fills it, even-odd leaves
    // it empty.
    for (const CqFillRule rule : {CqFillRule::Winding, CqFillRule::EvenOdd}) {
        page.draw({x, 120, 60, 60}, [rule](CqPainter& painter) {
            painter.setColor(blue);
            painter.setFillRule(rule);
            addStar(painter, 60);
            painter.fill();
        });
        x += 80;
    }
    page.caption("filled: winding, even-odd", 400, 185);
}

void addCurves(Page& page)
{
    page.draw({20, 200, 340, 80}, [](CqPainter& painter) {
        painter.setLineWidth(2);
        for (int i = 0; i < 4; ++i) {
            painter.setColor({200 - 50 * i, 60, 60 + 50 * i});
            // The outer arc runs forward and the inner one back by the same angle, so the two make
            // a band and not a crossed shape. For i = 1 that is 0 to 180 at radius 30, then 180 to
            // 0 at radius 15; closing the path adds the last straight edge.
            painter.addCircleArcPath(40 + 80 * i, 40, 30, 0, 90 * (i + 1));
            painter.joinCircleArcPath(40 + 80 * i, 40, 15, 90 * (i + 1), -90 * (i + 1));
            painter.closePath();
            painter.stroke();
        }
    });
    page.caption("arcs of 90 to 360 degrees", 20, 285);
    page.draw({400, 210, 240, 70}, [](CqPainter& painter) {
        // The pattern is begun and given its stops before the path, put to use right before the
        // fill, and ended after it.
        painter.beginLinearGradientPattern(0, 0, 240, 0, CqSourceOperator::Over);
        painter.addGradientPatternColorStop(blue, 0.0);
        // Transparent at half the width, x 120, so the page shows through between blue and orange.
        painter.addGradientPatternColorStop({255, 255, 255, 0.0}, 0.5);
        painter.addGradientPatternColorStop(orange, 1.0);
        painter.setStartPoint(0, 60);
        // The control points lie outside the drawing, at y -40 and 120, but the curve itself stays
        // between 10 and 60. The lines after it go down to y 70 and back, to give the fill a flat
        // base.
        painter.addCubicCurvePath(60, -40, 180, 120, 240, 10);
        painter.addLinePath(240, 70);
        painter.addLinePath(0, 70);
        painter.closePath();
        painter.usePattern();
        painter.fill();
        painter.endPattern();
    });
    page.caption("a gradient under a curve", 400, 285);
}

} // namespace

void showShapes()
{
    Page page("shapes", {680, 310});
    addLines(page);
    addJoins(page);
    addFills(page);
    addCurves(page);
    page.saveInAllFormats();
}

/*
 * Draws one page in two parts: an image shown plain, scaled, faded and next to stripes seen
 * through a mask, and below it a grid with one cell for each composition mode. Both parts hand
 * callbacks to the page, which is saved only after they have returned, so a callback has to own or
 * copy what it uses.
 */
#include "Gallery.h"

#include <memory>

namespace
{

constexpr CqColor red{220, 60, 50, 0.8};
constexpr CqColor blue{40, 110, 200, 0.8};

/// A picture as PNG in memory, the way a host hands images to the library.
CqImage drawnImage()
{
    // The context is local and takes the diagram with it at the end. The picture travels through a
    // file, so it has to be printed before CqImage is made from the same path.
    CqContext context;
    auto* const diagram = new CqDiagram(&context);
    context.addDiagram(diagram);
    diagram->setRect({0, 0, 60, 40});
    diagram->addChild(new Drawing({0, 0, 60, 40}, [](CqPainter& painter) {
        painter.setColor({250, 210, 80});
        painter.addRectanglePath(0, 0, 60, 40);
        painter.fill();
        painter.setColor({60, 140, 90});
        painter.addCircleArcPath(30, 40, 24, 180, 180);
        painter.fill();
    }));
    context.printPNG(diagram, "out/image.png");
    return CqImage("out/image.png");
}

// Masks and compositions pass a paint config instead of a painter, so a painter is made for the
// span of this call.
void fillCircle(CqPaintConfig* config, CqColor color, double x, double y, double radius)
{
    const CqScopedPainter painter(config);
    painter->setColor(color);
    painter->addCircleArcPath(x, y, radius, 0, 360);
    painter->fill();
}

void addImages(Page& page)
{
    // Each copy of the callback shares the image, which therefore lives on after this function
    // returns.
    const auto image = std::make_shared<CqImage>(drawnImage());
    page.draw({20, 20, 480, 90}, [image](CqPainter& painter) {
        painter.drawImage(image.get(), CqDoublePoint(0, 0), 1.0);
        painter.drawImage(image.get(), CqDoubleRect(80, 0, 120, 80), 1.0);
        painter.drawImage(image.get(), CqDoubleRect(220, 0, 120, 80), 0.35);
        const auto stripes = [](CqPaintConfig* config) {
            const CqScopedPainter inner(config);
            inner->setLineWidth(6);
            inner->setColor(blue);
            // The lines lean by 80 pixels, so they start at -80: the first one ends in the corner
            // at 0, 0 and no part on the left stays bare.
            for (int x = -80; x < 120; x += 12)
                inner->addLinePath(x, 80, x + 80, 0);
            inner->stroke();
        };
        const auto disc = [](CqPaintConfig* config) { fillCircle(config, {0, 0, 0}, 60, 40, 40); };
        painter.drawMasked(stripes, disc, {360, 0, 120, 80});
    });
    page.caption("an image: as it is, scaled, with an opacity of 0.35; stripes through a mask", 20, 110, 480);
}

void addCompositions(Page& page)
{
    // The index of a name is cast to CqCompositionMode below, so the order here must be that of
    // the enum, or the captions name the wrong modes.
    const char* names[] = {"Normal",    "Union",     "Subtract",  "Intersect",  "Exclude",  "Clear",
                           "Copy",      "Over",      "In",        "Out",        "Atop",     "Dest",
                           "DestOver",  "DestIn",    "DestOut",   "DestAtop",   "Xor",      "Add",
                           "Multiply",  "Screen",    "Overlay",   "Darken",     "Lighten",  "ColorDodge",
                           "ColorBurn", "HardLight", "SoftLight", "Difference", "Exclusion"};
    for (int i = 0; i < static_cast<int>(std::size(names)); ++i) {
        // Eight cells to a row: i = 10 gives column 2 and row 1, thus x = 190 and y = 230.
        const int x = 20 + i % 8 * 85;
        const int y = 145 + i / 8 * 85;
        page.draw({x, y, 70, 55}, [i](CqPainter& painter) {
            // The centres are 20 apart with a radius of 22, so the circles overlap between x = 23
            // and x = 47, where the modes can be compared.
            const auto destination = [](CqPaintConfig* config) { fillCircle(config, red, 25, 27, 22); };
            const auto source = [](CqPaintConfig* config) { fillCircle(config, blue, 45, 27, 22); };
            painter.drawComposited(destination, source, {0, 0, 70, 55}, static_cast<CqCompositionMode>(i));
        });
        page.caption(names[i], x, y + 58, 80);
    }
}

} // namespace

void showImages()
{
    Page page("images", {710, 495});
    addImages(page);
    addCompositions(page);
    page.saveInAllFormats();
}

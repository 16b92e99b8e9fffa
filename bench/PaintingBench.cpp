/*
 * Paints 10,000 coloured rectangles in two ways, as children of a CqObject and with bare cairo
 * calls, and hands both to `measure` side by side. Both ways take place and colour from the same
 * two functions and draw on the same canvas, so a change to either function alters both pictures
 * alike.
 */
#include "Bench.h"

#include "render/PixelCanvas.h"
#include "scene/CqObject.h"

#include <memory>

namespace
{

constexpr int columns = 100;
constexpr int pitch = 10; // pixels from one rectangle to the next
constexpr int pictureSize = columns * pitch;

CqRect placeOf(int index)
{
    // Evaluation runs from left to right, so the remainder gives the column and the whole quotient
    // the row: index 205 lands at x 50, y 20, with 8 pixels a side.
    return {index % columns * pitch, index / columns * pitch, pitch - 2, pitch - 2};
}

CqColor colorOf(int index)
{
    return {index % 256, 100, 200};
}

void addRectangles(CqObject& parent)
{
    for (int i = 0; i < columns * columns; ++i) {
        auto rectangle = std::make_unique<CqObject>();
        rectangle->setRect(placeOf(i));
        rectangle->setBackgroundColor(colorOf(i));
        parent.addChild(rectangle.release());
    }
}

void fillRectangles(cairo_t* drawing)
{
    for (int i = 0; i < columns * columns; ++i) {
        const CqColor color = colorOf(i);
        const CqRect place = placeOf(i);
        cairo_set_source_rgba(drawing, color.R / 255.0, color.G / 255.0, color.B / 255.0, color.A);
        cairo_rectangle(drawing, place.x, place.y, place.width, place.height);
        cairo_fill(drawing);
    }
}

} // namespace

void benchPainting()
{
    PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, pictureSize, pictureSize));

    const CqRect all{0, 0, pictureSize, pictureSize};
    CqObject root;
    root.setRect(all);
    addRectangles(root);
    measure({"paint 10,000 rectangles", [&] { root.paint(canvas.config(), all); },
             [&] { fillRectangles(canvas.context()); }, 1.2});
}

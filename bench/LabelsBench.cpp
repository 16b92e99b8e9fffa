/*
 * Compares painting 1,000 labels through the object tree with showing 1,000 ready pango layouts.
 * Both sides use the same texts, places and canvas, and prepare everything before the clock runs,
 * so the ratio shows what the tree adds to painting.
 */
#include "Bench.h"

#include "render/CqLayoutHelper_CAIRO.h"
#include "render/CqTextMeasurer.h"
#include "render/PixelCanvas.h"
#include "widgets/CqLabel.h"

#include <pango/pangocairo.h>

#include <vector>

namespace
{

constexpr int count = 1000;
constexpr int pictureSize = 1000; // pixels

/// Ten to a row.
CqPoint placeOf(int index)
{
    // Columns are 100 pixels apart and rows 10: index 57 goes to (700, 50), and the last one, 999,
    // to (900, 990), still within the picture.
    return {index % 10 * 100, index / 10 * 10};
}

std::string textOf(int index)
{
    return "Label " + std::to_string(index);
}

void addLabels(CqObject& parent)
{
    for (int i = 0; i < count; ++i) {
        auto* const label = new CqLabel;
        parent.addChild(label);
        label->setText(textOf(i));
        label->setRect({placeOf(i).x, placeOf(i).y, 100, 20});
    }
}

std::vector<CqPangoLayout> makeLayouts(cairo_t* drawing)
{
    std::vector<CqPangoLayout> layouts;
    const CqTextProperty property;
    for (int i = 0; i < count; ++i) {
        layouts.emplace_back(
            cqTextMeasurer.createPangoLayout(drawing, property.font, property.textOption, 0, false));
        // Pango copies the text, so the temporary string may go; -1 means up to its terminating
        // zero.
        pango_layout_set_text(layouts.back().get(), textOf(i).c_str(), -1);
    }
    return layouts;
}

} // namespace

void benchLabels()
{
    PixelCanvas canvas(cairo_image_surface_create(CAIRO_FORMAT_RGB24, pictureSize, pictureSize));
    cairo_t* const drawing = canvas.context();

    CqObject root;
    root.setRect({0, 0, pictureSize, pictureSize});
    addLabels(root);
    root.layout();
    const std::vector<CqPangoLayout> layouts = makeLayouts(drawing);
    measure({"paint 1,000 labels through the tree",
             [&] { root.paint(canvas.config(), root.getBoundingRect()); },
             [&] {
                 for (int i = 0; i < count; ++i) {
                     cairo_set_source_rgba(drawing, 0.0, 0.0, 0.0, 1.0);
                     cairo_move_to(drawing, placeOf(i).x, placeOf(i).y);
                     pango_cairo_show_layout(drawing, layouts[i].get());
                 }
             },
             1.2});
}

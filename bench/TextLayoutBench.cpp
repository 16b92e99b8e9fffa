/*
 * Compares the measuring and drawing of 1,000 texts through the CqLayoutHelper and painter classes
 * with plain pango calls for the same texts. Texts holds the strings, the results kept from
 * drawing and the canvas, and both benches share it. Measuring by hand reuses one layout with
 * changing text, while drawing by hand uses a ready layout for each text.
 */
#include "Bench.h"

#include "render/CqLayoutHelper_CAIRO.h"
#include "render/CqScopedPainter.h"
#include "render/CqTextMeasurer.h"
#include "render/PixelCanvas.h"

#include <pango/pangocairo.h>

#include <memory>
#include <vector>

namespace
{

const CqFont font("Arial", 12);

/// 1,000 texts and a picture to draw them on.
struct Texts
{
    Texts()
    {
        // The factor spreads the numbers, so that the labels differ in digits and length. The
        // largest is 999 * 7919 = 7,911,081, well within an int.
        for (int i = 0; i < 1000; ++i)
            texts.push_back("Label " + std::to_string(i * 7919));
        kept.resize(texts.size());
    }
    Texts(const Texts&) = delete;
    ~Texts()
    {
        // The destructor's body runs before the members go, so the results are reset while the
        // canvas still exists. As the last member, the canvas would otherwise be destroyed before
        // them.
        for (CqDrawTextResult& result : kept)
            result.reset();
    }

    std::vector<std::string> texts;
    std::vector<CqDrawTextResult> kept;
    PixelCanvas canvas{cairo_image_surface_create(CAIRO_FORMAT_RGB24, 400, 100)};
};

CqPangoLayout newLayout(Texts& texts)
{
    return CqPangoLayout(
        cqTextMeasurer.createPangoLayout(texts.canvas.context(), font, CqTextOption::SingleLine, 0, false));
}

void benchMeasuring(Texts& texts)
{
    const CqPangoLayout layout = newLayout(texts);
    pango_layout_set_single_paragraph_mode(layout.get(), true);
    measure({"measure 1,000 different texts",
             [&] {
                 for (const std::string& text : texts.texts)
                     cqSharedLayoutHelper().getTextSize(text, font, CqTextOption::SingleLine, 0);
             },
             [&] {
                 for (const std::string& text : texts.texts) {
                     pango_layout_set_text(layout.get(), text.c_str(), -1);
                     pango_layout_get_pixel_extents(layout.get(), nullptr, nullptr);
                 }
             },
             1.1});
}

void benchDrawing(Texts& texts)
{
    std::vector<CqPangoLayout> layouts;
    for (const std::string& text : texts.texts) {
        // Layouts are made and given their text ahead of the measurement, so that the yardstick
        // contains drawing alone.
        layouts.push_back(newLayout(texts));
        pango_layout_set_text(layouts.back().get(), text.c_str(), -1);
    }
    measure({"draw 1,000 kept texts",
             [&] {
                 const CqScopedPainter painter(texts.canvas.config());
                 // The result of one drawing is passed back in at the next, under the same index.
                 // The first run starts from empty results; later runs start from those it kept.
                 for (std::size_t i = 0; i < texts.texts.size(); ++i)
                     texts.kept[i] =
                         painter->drawText(texts.texts[i], {10, 10, 200, 20}, font, CqTextAlign::Left,
                                           CqTextOption::SingleLine, 0, texts.kept[i]);
             },
             [&] {
                 for (const CqPangoLayout& layout : layouts) {
                     cairo_move_to(texts.canvas.context(), 10, 10);
                     pango_cairo_show_layout(texts.canvas.context(), layout.get());
                 }
             },
             1.3});
}

} // namespace

void benchTextLayout()
{
    Texts texts;
    benchMeasuring(texts);
    benchDrawing(texts);
}

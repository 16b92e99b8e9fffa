/*
 * Finds for each column of pixels how far ink lies above and below the middle: the text is laid
 * out in the shared cached layout, then the ink box of each cluster extends the reach of the
 * columns it covers.
 */
#include "render/CqLetterReach.h"

#include "render/CqTextMeasurer.h"

#include <pango/pango.h>

#include <algorithm>
#include <memory>

std::vector<CqLetterReach> cqLetterReaches(const std::string& text, const CqTextProperty& property)
{
    PangoLayout* const layout = cqTextMeasurer.createPangoLayout(
        cqTextMeasurer.scratchContext(), property.font, property.textOption, property.lineMargin, true);
    CqLayoutHelper_CAIRO::layOutText(layout, text, property.textOption, property.lineMargin, 0.0);
    PangoRectangle lines;
    pango_layout_get_extents(layout, nullptr, &lines);
    const double middle = lines.y + lines.height * 0.5;

    std::vector<CqLetterReach> reaches(std::max(PANGO_PIXELS_CEIL(lines.width), 0));
    // Ink may overhang the logical box on either side; columns out there are cut off.
    const auto column = [&](int x) { return std::clamp<long long>(x, 0, reaches.size()); };
    const std::unique_ptr<PangoLayoutIter, decltype(&pango_layout_iter_free)> letter(
        pango_layout_get_iter(layout), pango_layout_iter_free);
    do {
        PangoRectangle ink;
        pango_layout_iter_get_cluster_extents(letter.get(), &ink, nullptr);
        const auto end = column(PANGO_PIXELS_CEIL(ink.x + ink.width));
        for (auto x = column(PANGO_PIXELS_FLOOR(ink.x)); x < end; ++x) {
            // With the middle at 10 and ink from 3 to 6 pixels, `up` becomes 7, while `down` would
            // be -4 and stays 0.
            reaches[x].up = std::max(reaches[x].up, (middle - ink.y) / PANGO_SCALE);
            reaches[x].down = std::max(reaches[x].down, (ink.y + ink.height - middle) / PANGO_SCALE);
        }
    } while (pango_layout_iter_next_cluster(letter.get()));
    return reaches;
}

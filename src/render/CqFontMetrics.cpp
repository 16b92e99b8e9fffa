/*
 * Measures fonts through pango and places single lines of text by the result. `cqFontMetrics`
 * answers from a shared cache ordered by CqFontOrder and measures on a miss; `cqLineTop` then
 * combines these metrics with the baseline of the actual line.
 */
#include "render/CqFontMetrics.h"

#include "foundation/CqGlobalState.h"
#include "foundation/CqGlobals.h"
#include "render/CqLayoutHelper_CAIRO.h"
#include "render/CqTextMeasurer.h"

#include <pango/pango.h>

#include <algorithm>
#include <tuple>

namespace
{

constexpr std::size_t maxKeptFonts = 1000; // a host may name any number

struct Sample
{
    int baseline;
    PangoRectangle ink;
    PangoRectangle logical;
};

Sample measureSample(PangoLayout* layout, const char* text)
{
    Sample sample;
    pango_layout_set_text(layout, text, -1);
    pango_layout_get_extents(layout, &sample.ink, &sample.logical);
    sample.baseline = pango_layout_get_baseline(layout);
    return sample;
}

CqFontMetrics measureFont(const CqFont& font)
{
    // Not on the drawing that asks: one font has one set of metrics, whether a window or a document was first.
    const CqPangoLayout layout(cqTextMeasurer.createPangoLayout(cqTextMeasurer.scratchContext(), font,
                                                                CqTextOption::SingleLine, 0, false));
    const Sample latin = measureSample(layout.get(), "Wp");
    Sample wide = measureSample(layout.get(), "Wp漢字汉字한국어ひらがな");
    pango_extents_to_pixels(&wide.logical, nullptr);

    // How far East Asian letters push the baseline down. Only what exceeds the free space above
    // the Latin ink counts: with 3 pixels of space, a lowering of 5 gives -2 and one of 2 gives 0.
    const int lowering = wide.baseline - latin.baseline;
    return {latin.ink.y, latin.ink.height, latin.baseline, std::min(latin.ink.y - lowering, 0),
            wide.logical.height};
}

} // namespace

bool CqFontOrder::operator()(const CqFont& a, const CqFont& b) const
{
    return std::tie(a.fontSize, a.isBold, a.isItalic, a.fontName)
        < std::tie(b.fontSize, b.isBold, b.isItalic, b.fontName);
}

CqFontMetrics cqFontMetrics(const CqFont& font)
{
    {
        const std::lock_guard lock(cqGlobalMutex);
        if (const auto known = cqFontMetricsCache.find(font); known != cqFontMetricsCache.end())
            return known->second;
    }
    const CqFontMetrics metrics = measureFont(font); // without the lock: pango may take long to load a font
    const std::lock_guard lock(cqGlobalMutex);
    if (cqFontMetricsCache.size() >= maxKeptFonts)
        cqFontMetricsCache.clear();
    // Another thread may have measured the same font meanwhile; emplace then keeps its entry.
    // Callers get copies, so clearing the cache can't invalidate anything they hold.
    cqFontMetricsCache.emplace(font, metrics);
    return metrics;
}

double cqLineTop(const CqFontMetrics& metrics, int baseline, double degree, double rectHeight)
{
    const double height = degree == 0.0 ? rectHeight : metrics.lineHeight;
    // Pango units until the division. With no correction, Latin baseline 15, ink top 3, ink height
    // 14 and a rectangle of 30 pixels, a line with baseline 15 starts at 8 + 2 - 3 = 7. One with
    // baseline 17 starts at 5, so both baselines lie at 22.
    const int inkTop = (metrics.correction - metrics.baseline + metrics.inkTop + baseline) / PANGO_SCALE;
    return (height - metrics.inkHeight / PANGO_SCALE) * 0.5 + 2.0 - inkTop;
}

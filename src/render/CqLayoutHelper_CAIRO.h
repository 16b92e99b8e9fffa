#pragma once

#include "foundation/CqExport.h"
#include "render/CqFontOrder.h"
#include "render/CqLayoutData_CAIRO.h"
#include "render/CqLayoutHelper.h"

#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>

typedef struct _cairo cairo_t;

/// Measures with pango. Keeps a pango layout for each font, text option and line margin
/// that is in use, and the sizes of short texts: layouts ask for the same ones again and
/// again. For one thread at a time.
class CQ_API CqLayoutHelper_CAIRO : public CqLayoutHelper
{
public:
    using CqLayoutHelper::getTextSize;
    CqDoubleSize getTextSize(const std::string& text, const CqFont& font, CqTextOption option, int lineMargin,
                             double width) override;
    CqDoubleSize getTextSize(const std::string& text, const CqFont& font, CqTextOption option,
                             int lineMargin) override;

    // What measuring and drawing share.

    /// In pixels, on the screen or page: no letters can be made that are larger.
    static constexpr int largestFont = 0xffff;

    /// A layout in `font` for the kind of surface that `context` draws on,
    /// whatever its transformation. With `useCache` this helper keeps it, at least until
    /// it is asked for the next one, and gives the same one again for the same font, option
    /// and margin; else it is new and the caller's, and option and margin don't matter.
    PangoLayout* createPangoLayout(cairo_t* context, const CqFont& font, CqTextOption option, int lineMargin,
                                   bool useCache);

    /// Gives `layout` the text and the way it breaks into lines. A `width` of 0.0
    /// or less is none.
    static void layOutText(PangoLayout* layout, const std::string& text, CqTextOption option, int lineMargin,
                           double width);

    /// Puts a space into each empty line and after a line feed at the end: pango
    /// gives a line without a character no height of its own.
    static std::string padEmptyLines(const std::string& text);

    /// Draws on an image without pixels.
    cairo_t* scratchContext();

private:
    struct DestroyContext
    {
        void operator()(cairo_t* context) const;
    };
    using FontLayouts = std::map<std::pair<CqTextOption, int>, CqPangoLayout>;

    CqDoubleSize measureText(const std::string& text, const CqFont& font, CqTextOption option, int lineMargin,
                             double width);

    std::unique_ptr<cairo_t, DestroyContext> m_scratch;
    std::map<CqFont, FontLayouts, CqFontOrder> m_layouts;
    /// Of texts that aren't turned. The key has all that decides.
    std::unordered_map<std::string, CqDoubleSize> m_textSizes;
};

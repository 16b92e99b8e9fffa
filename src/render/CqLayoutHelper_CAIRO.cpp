/*
 * Measures texts with pango and prepares the layouts that measuring and drawing share. A request
 * goes from `getTextSize` through the size cache to `measureText`, which takes a layout from
 * `createPangoLayout`, fills it with `layOutText` and reads its extents; the angle is applied
 * last, to the finished size. The ink functions do the same without the size cache. A cached
 * layout still has the text and settings of its last use, so `layOutText` has to come before any
 * reading.
 */
#include "render/CqLayoutHelper_CAIRO.h"

#include "foundation/CqAngle.h"
#include "foundation/CqRounding.h"
#include "render/CqFontMetrics.h"
#include "render/CqShownText.h"
#include "render/CqTextMeasurer.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>
#include <string_view>

namespace
{

constexpr int largestUnhintedFont = 10; // pixels: hinting would distort smaller letters

// A host may use any number of fonts and texts. What is forgotten is made again.
constexpr std::size_t maxKeptFonts = 200;
constexpr std::size_t maxKeptSizes = 20'000;
constexpr std::size_t longestKeptText = 100; // bytes

template<class T>
void appendBytes(std::string& key, T value)
{
    // The raw bytes give each number a fixed length, so neighbouring fields can't run into each
    // other. Widths that differ in the last bit get separate entries.
    key.append(reinterpret_cast<const char*>(&value), sizeof value);
}

std::string sizeKey(const std::string& text, const CqFont& font, CqTextOption option, int lineMargin,
                    double width)
{
    std::string key;
    key.reserve(text.size() + font.fontName.size() + 24);
    appendBytes(key, width);
    appendBytes(key, font.fontSize);
    appendBytes(key, lineMargin);
    appendBytes(key, static_cast<int>(option));
    key += static_cast<char>(font.isBold | font.isItalic << 1);
    key += font.fontName;
    // Ends the font name: without it font "A" with text "Bc" and font "AB" with text "c" would
    // share a key.
    key += '\0';
    key += text;
    return key;
}

struct LineBreaking
{
    bool isSingleParagraph; ///< line feeds don't start lines
    bool keepsToWidth;
    PangoWrapMode wrap;
    PangoEllipsizeMode ellipsis;
    bool padsEmptyLines;
};

// Wrapping and ellipsis take effect only with a width, so options that don't keep to one leave
// lines whole, whatever `wrap` says. `PANGO_WRAP_WORD` breaks only between words,
// `PANGO_WRAP_WORD_CHAR` also inside a word that is too long for its line.
LineBreaking lineBreaking(CqTextOption option)
{
    switch (option) {
    case CqTextOption::SingleLine:
        return {true, false, PANGO_WRAP_WORD, PANGO_ELLIPSIZE_NONE, false};
    case CqTextOption::SingleLineWordWrap:
        return {true, true, PANGO_WRAP_WORD_CHAR, PANGO_ELLIPSIZE_NONE, false};
    case CqTextOption::SingleLineEllipsis:
        return {true, true, PANGO_WRAP_WORD, PANGO_ELLIPSIZE_END, false};
    case CqTextOption::MultiLine:
        return {false, false, PANGO_WRAP_WORD, PANGO_ELLIPSIZE_NONE, true};
    case CqTextOption::MultiLineWordWrap:
        return {false, true, PANGO_WRAP_WORD_CHAR, PANGO_ELLIPSIZE_NONE, true};
    }
    return {false, true, PANGO_WRAP_WORD, PANGO_ELLIPSIZE_NONE, false}; // a host may pass any number
}

int toPangoUnits(double pixels)
{
    // 1.5 pixels are 1536 units. Rounding down means that a width never grows by the conversion.
    return cqFloorToInt(pixels * PANGO_SCALE);
}

void setFont(PangoLayout* layout, const CqFont& font)
{
    // The description only borrows this string, which therefore has to live until the layout has
    // made its own copy of the description. The families after the first serve letters that the
    // font lacks.
    const std::string families =
        font.fontName + ",Microsoft JhengHei,Meiryo,Malgun Gothic,Segoe UI Symbol, Sans-Serif";
    PangoFontDescription* description = pango_font_description_new();
    pango_font_description_set_family_static(description, families.c_str());
    pango_font_description_set_weight(description, font.isBold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
    pango_font_description_set_style(description, font.isItalic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);
    const int size = std::clamp(font.fontSize, 1, CqLayoutHelper_CAIRO::largestFont);
    pango_font_description_set_absolute_size(description, toPangoUnits(size));
    pango_layout_set_font_description(layout, description);
    pango_font_description_free(description);
}

void setHinting(PangoLayout* layout, int fontSize)
{
    cairo_font_options_t* options = cairo_font_options_create();
    if (fontSize <= largestUnhintedFont) {
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    } else {
        // Said for documents, whose default is off: lines there are as high as measured.
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_ON);
    }
    pango_cairo_context_set_font_options(pango_layout_get_context(layout), options);
    cairo_font_options_destroy(options);
}

/// Without accents: those with any are never joined.
bool isLatinLetter(char byte)
{
    return (byte >= 'A' && byte <= 'Z') || (byte >= 'a' && byte <= 'z');
}

bool areOnesAt(std::string_view text, std::size_t place)
{
    return text.compare(place, 2, "11") == 0;
}

/// Words, with what stands between them: a stretch for each word would take longer.
std::size_t endOfLatinStretch(std::string_view text, std::size_t start)
{
    constexpr unsigned char otherScripts = 0xCA; // the first bytes of their letters begin there
    // Spaces, digits and accented letters with first bytes up to 0xC9 continue a stretch, and so
    // do later bytes, which are 0x80 to 0xBF. A pair of ones ends it, since that needs another
    // feature.
    std::size_t end = start;
    while (end < text.size() && static_cast<unsigned char>(text[end]) < otherScripts && !areOnesAt(text, end))
        ++end;
    return end;
}

/// Some fonts set two ones closer together than other figures, and columns of numbers wouldn't line up. Many
/// join "fi" and "ff" to one letter, and not every reader of a document finds those words. Other scripts need
/// their joined letters.
void keepLettersApart(PangoLayout* layout, std::string_view text)
{
    PangoAttrList* attributes = nullptr;
    // Pango heeds only one of two that cover the same letters.
    const auto turnOff = [&attributes](const char* feature, std::size_t start, std::size_t end) {
        PangoAttribute* const attribute = pango_attr_font_features_new(feature);
        attribute->start_index = static_cast<guint>(start);
        attribute->end_index = static_cast<guint>(end);
        if (!attributes)
            attributes = pango_attr_list_new();
        pango_attr_list_insert(attributes, attribute);
        return end;
    };
    // Each stretch starts where the last one ended or later, so they never overlap. "office 2110"
    // gets "liga=0" for bytes 0 to 8 and "kern=0" for 8 to 10; the final 0 needs neither.
    for (std::size_t i = 0; i < text.size();) {
        if (areOnesAt(text, i))
            i = turnOff("kern=0", i, std::min(text.find_first_not_of('1', i), text.size()));
        else if (isLatinLetter(text[i]))
            i = turnOff("liga=0", i, endOfLatinStretch(text, i));
        else
            ++i;
    }
    // Null clears what an earlier text has left on a cached layout. The layout takes a reference
    // of its own, so the one held here is dropped afterwards.
    pango_layout_set_attributes(layout, attributes);
    if (attributes)
        pango_attr_list_unref(attributes);
}

CqPangoLayout makeLayout(cairo_t* context, const CqFont& font)
{
    // Without the transformation, or a text would break into other lines at each zoom.
    cairo_save(context);
    cairo_identity_matrix(context);
    CqPangoLayout layout(pango_cairo_create_layout(context));
    cairo_restore(context);

    setFont(layout.get(), font);
    setHinting(layout.get(), font.fontSize);
    return layout;
}

/// The box around a box that is turned.
CqDoubleSize turnSize(CqDoubleSize size, double degree)
{
    if (degree == 0.0)
        return size;
    const double angle = cqToRadians(degree);
    const double c = std::cos(angle), s = std::sin(angle);
    // 100 by 20 turned by 90 degrees becomes about 20 by 100. The absolute values make the
    // direction of the turn irrelevant.
    return {std::fabs(c * size.width) + std::fabs(s * size.height),
            std::fabs(c * size.height) + std::fabs(s * size.width)};
}

/// How long a line may be that takes `share` of its length from `extent`.
double roomAlong(double extent, double share)
{
    if (cqNearlyEqual(share, 0.0)) // at right angles a trace is left
        return std::numeric_limits<double>::infinity();
    return std::fabs(extent / share);
}

} // namespace

CqLayoutHelper& cqSharedLayoutHelper()
{
    return cqTextMeasurer;
}

double cqLineHeight(const CqTextProperty& property)
{
    return cqSharedLayoutHelper().getTextSize("Wp", property).height;
}

double cqInkHeight(const std::string& text, const CqTextProperty& property)
{
    return cqInkOf(text, property).height;
}

// The layout is the cached one that measuring uses too, so its extents are read before another
// text is laid out. The width of 0.0 keeps lines from wrapping.
CqRect cqInkOf(const std::string& text, const CqTextProperty& property)
{
    PangoLayout* const layout = cqTextMeasurer.createPangoLayout(
        cqTextMeasurer.scratchContext(), property.font, property.textOption, property.lineMargin, true);
    CqLayoutHelper_CAIRO::layOutText(layout, text, property.textOption, property.lineMargin, 0.0);
    PangoRectangle ink;
    pango_layout_get_pixel_extents(layout, &ink, nullptr);
    return {ink.x, ink.y, ink.width, ink.height};
}

/// Lines stand on rows of pixels.
CqRect cqInkWithin(const std::string& text, const CqTextProperty& property, int height)
{
    PangoLayout* const layout = cqTextMeasurer.createPangoLayout(
        cqTextMeasurer.scratchContext(), property.font, property.textOption, property.lineMargin, true);
    CqLayoutHelper_CAIRO::layOutText(layout, text, property.textOption, property.lineMargin, 0.0);
    const int baseline = pango_layout_get_baseline(layout);
    PangoRectangle ink;
    pango_layout_get_extents(layout, &ink, nullptr);
    // Taken from the baseline before rounding, because it is the baseline that is put on a whole
    // pixel. With top 3, baseline 12.6 and ink that starts 9.3 above it, the baseline goes to 16
    // and the ink starts at 16 - 10 = 6.
    ink.y -= baseline;
    pango_extents_to_pixels(&ink, nullptr);
    const double top = lineBreaking(property.textOption).isSingleParagraph
        ? std::floor(cqLineTop(cqFontMetrics(property.font), baseline, 0.0, height))
        : 0.0;
    return {ink.x, cqFloorToInt(top + pango_units_to_double(baseline) + 0.5) + ink.y, ink.width, ink.height};
}

double cqLineRoom(CqDoubleSize size, double degree)
{
    if (degree == 0.0)
        return size.width;
    const double angle = cqToRadians(degree);
    // The tighter side decides. In 100 by 50 at 30 degrees the width allows 100 / 0.866 = 115.5
    // and the height 50 / 0.5 = 100, so the line may be 100 long.
    const double room =
        std::min(roomAlong(size.width, std::cos(angle)), roomAlong(size.height, std::sin(angle)));
    return room + cqTolerance; // a hair less would shorten a text that just fits
}

void CqLayoutHelper_CAIRO::DestroyContext::operator()(cairo_t* context) const
{
    cairo_destroy(context);
}

CqDoubleSize CqLayoutHelper_CAIRO::getTextSize(const std::string& text, const CqFont& font,
                                               CqTextOption option, int lineMargin)
{
    return getTextSize(text, font, option, lineMargin, 0.0);
}

CqDoubleSize CqLayoutHelper_CAIRO::getTextSize(const std::string& text, const CqFont& font,
                                               CqTextOption option, int lineMargin, double width)
{
    if (text.empty())
        return {};
    if (text.size() > longestKeptText)
        return turnSize(measureText(text, font, option, lineMargin, width), font.degree);
    // Emptied before the insertion, so that the iterator from `try_emplace` stays valid while the
    // text is measured.
    if (m_textSizes.size() >= maxKeptSizes)
        m_textSizes.clear();
    const auto [size, isNew] = m_textSizes.try_emplace(sizeKey(text, font, option, lineMargin, width));
    if (isNew)
        size->second = measureText(text, font, option, lineMargin, width);
    // The key has no angle: one kept size serves them all and is turned on the way out.
    return turnSize(size->second, font.degree);
}

CqDoubleSize CqLayoutHelper_CAIRO::measureText(const std::string& text, const CqFont& font,
                                               CqTextOption option, int lineMargin, double width)
{
    PangoLayout* layout = createPangoLayout(scratchContext(), font, option, lineMargin, true);
    layOutText(layout, text, option, lineMargin, width);
    // Wrapped lines count as wide as their room. Drawing leaves them ragged.
    pango_layout_set_justify(layout, option == CqTextOption::MultiLineWordWrap);

    PangoRectangle logical;
    pango_layout_get_pixel_extents(layout, nullptr, &logical);
    return cqMakeDoubleSize(logical.width, logical.height);
}

PangoLayout* CqLayoutHelper_CAIRO::createPangoLayout(cairo_t* context, const CqFont& font,
                                                     CqTextOption option, int lineMargin, bool useCache)
{
    // Hands the only reference to the caller, who has to release it.
    if (!useCache)
        return makeLayout(context, font).release();
    // A font that is known already never empties the cache. Emptying it destroys the kept layouts,
    // so pointers from earlier calls are no longer valid.
    if (m_layouts.size() >= maxKeptFonts && !m_layouts.contains(font))
        m_layouts.clear();
    // Both lookups create what is missing, so a null layout marks the first request. Later ones
    // don't look at `context`: callers that share an entry must want the same kind of surface.
    CqPangoLayout& layout = m_layouts[font][{option, lineMargin}];
    if (!layout)
        layout = makeLayout(context, font);
    return layout.get();
}

void CqLayoutHelper_CAIRO::layOutText(PangoLayout* layout, const std::string& text, CqTextOption option,
                                      int lineMargin, double width)
{
    const LineBreaking breaking = lineBreaking(option);
    // A width that is negative, 0 or below the tolerance counts as none. Pango takes -1 for that
    // and then neither wraps nor shortens.
    const bool hasWidth = breaking.keepsToWidth && width >= cqTolerance;
    pango_layout_set_spacing(layout, toPangoUnits(lineMargin));
    pango_layout_set_width(layout, hasWidth ? toPangoUnits(width) : -1);
    pango_layout_set_single_paragraph_mode(layout, breaking.isSingleParagraph);
    pango_layout_set_wrap(layout, breaking.wrap);
    pango_layout_set_ellipsize(layout, breaking.ellipsis);

    // `shown` may point into these strings, so they are declared out here, where they outlast the
    // calls to pango that read it.
    std::string buffer;
    const std::string& valid = cqShownText(text, buffer);
    const bool isPadded = breaking.padsEmptyLines && valid.find_first_of("\r\n") != std::string::npos;
    std::string lines = isPadded ? padEmptyLines(valid) : std::string();
    const char* const shown = isPadded ? lines.c_str()
        : breaking.isSingleParagraph   ? cqTextInOneLine(valid, lines).c_str()
                                       : valid.c_str();
    // Setting a text makes pango shape it again, also when it is the same one.
    if (std::strcmp(pango_layout_get_text(layout), shown) != 0) {
        pango_layout_set_text(layout, shown, -1);
        // The attributes are byte ranges of this very text: they have to be renewed with it, and
        // still fit when it stays the same.
        keepLettersApart(layout, shown);
    }
}

std::string CqLayoutHelper_CAIRO::padEmptyLines(const std::string& text)
{
    const auto endsLine = [&](std::size_t i) {
        return i == text.size() || text[i] == '\r' || text[i] == '\n';
    };
    std::string padded;
    padded.reserve(text.size() + 8);
    if (!text.empty() && endsLine(0))
        padded += ' ';
    // "a\n\nb" becomes "a\n \nb", and "a\n" becomes "a\n " because the end of the text also ends a
    // line. In "\r\n" the space comes after the line feed, so the pair isn't split.
    for (std::size_t i = 0; i < text.size(); ++i) {
        padded += text[i];
        if (text[i] == '\n' && endsLine(i + 1))
            padded += ' ';
    }
    return padded;
}

cairo_t* CqLayoutHelper_CAIRO::scratchContext()
{
    // Made on first use and kept as long as the helper. Measuring needs the context but paints
    // nothing, so an image of 0 by 0 is enough.
    if (!m_scratch) {
        cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, 0, 0);
        m_scratch.reset(cairo_create(surface));
        cairo_surface_destroy(surface); // the context keeps it
    }
    return m_scratch.get();
}

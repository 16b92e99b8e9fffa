/*
 * Sets up text properties and orders them by value so that they can serve as keys in ordered
 * containers.
 */
#include "foundation/CqTextProperty.h"

#include "foundation/CqGlobalState.h"
#include "foundation/CqGlobals.h"

#include <tuple>

CqTextProperty::CqTextProperty() : font(cqDefaultFontName, cqDefaultFontSize) {}

bool operator<(const CqTextProperty& a, const CqTextProperty& b)
{
    // Ties references, not copies; the first differing member decides, starting with the font
    // name.
    const auto key = [](const CqTextProperty& text) {
        const CqFont& font = text.font;
        return std::tie(font.fontName, font.fontSize, font.isBold, font.isItalic, font.degree, text.textAlign,
                        text.lineMargin, text.textOption, text.color);
    };
    return key(a) < key(b);
}

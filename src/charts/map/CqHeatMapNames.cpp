/*
 * Measures a list of names once and keeps the widths, together with whether the names are figures.
 * A later call with the same font, kind and texts returns at once.
 */
#include "charts/map/CqHeatMapNames.h"

#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"

#include <algorithm>
#include <cctype>

namespace
{

/// Whether what is left of a shortened text would read like another figure or time: "2024", "Q3 2024". Names
/// may hold digits, too, such as "Region 12".
bool isFigure(const std::string& text, bool isTyped)
{
    const auto isDigit = [](unsigned char c) { return c >= '0' && c <= '9'; };
    const auto isLetter = [](unsigned char c) { return std::isalpha(c) || c >= 0xC0; }; // one for each code
    // "Q3 2024" has five digits and one letter, so it is a figure; "Region 12" has two against six
    // and is not, unless its type says so.
    const auto digits = std::ranges::count_if(text, isDigit);
    return digits > 0 && (isTyped || digits >= std::ranges::count_if(text, isLetter));
}

} // namespace

void CqHeatMapNames::measure(const std::vector<std::string>& newTexts, CqChartDataType type,
                             const CqTextProperty& property)
{
    const bool isTyped = type != CqChartDataType::String;
    // Of the property, only the font is compared: a new colour or alignment doesn't lead to new
    // widths.
    if (font == property.font && areTyped == isTyped && texts == newTexts)
        return;
    const auto widthOf = [&property](const std::string& text) {
        return cqSharedLayoutHelper().getTextSize(text, property).width;
    };
    *this = {};
    font = property.font;
    areTyped = isTyped;
    texts = newTexts;
    ellipsis = cqCeilToInt(widthOf("…"));
    for (const std::string& text : texts) {
        const double width = widthOf(text);
        widths.push_back(width);
        widest = std::max(widest, cqCeilToInt(width));
        // An empty text is no figure, but doesn't stop the others from being all figures.
        if (isFigure(text, isTyped))
            widestFigure = std::max(widestFigure, cqCeilToInt(width));
        else
            areAllFigures &= text.empty();
    }
}

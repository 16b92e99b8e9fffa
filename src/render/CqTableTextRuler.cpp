/*
 * Answers questions about the width of table texts from the widths of single letters where it can,
 * and asks the shared layout helper otherwise. Those widths are kept for each font in `m_letters`,
 * which the non-const methods share and fill on demand.
 */
#include "render/CqTableTextRuler.h"

#include "foundation/CqRounding.h"
#include "foundation/CqTextProperty.h"
#include "render/CqLayoutHelper.h"
#include "render/CqShownText.h"

#include <algorithm>

int CqTableTextRuler::width(const std::string& text, const CqTextProperty& property) const
{
    std::string buffer;
    return cqTruncToInt(cqSharedLayoutHelper().getTextSize(cqTextInOneLine(text, buffer), property).width);
}

int CqTableTextRuler::height(const std::string& text, const CqTextProperty& property) const
{
    std::string buffer;
    return cqTruncToInt(cqSharedLayoutHelper().getTextSize(cqTextInOneLine(text, buffer), property).height);
}

int CqTableTextRuler::measure(const std::string& text, const CqTextProperty& property)
{
    // Without a value, the letters alone can't tell, and the text is laid out.
    const std::optional<double> letters = lettersOf(property.font).measure(text);
    return letters ? cqTruncToInt(*letters) : width(text, property);
}

bool CqTableTextRuler::isWider(const std::string& cell, const CqTextProperty& property, long long limit)
{
    std::string buffer;
    const std::string& text = cqTextInOneLine(cell, buffer);
    constexpr std::size_t longText = 500; // bytes
    CqLetterWidths& letters = lettersOf(property.font);
    const auto room = static_cast<double>(limit);
    if (text.size() > longText) {
        // However close its letters stand, the beginning tells.
        const std::size_t length = letters.lengthWithin(text, 2 * room + longText);
        if (length < text.size())
            return measure(text.substr(0, length), property) > limit;
    }
    // Letters that stand together only move closer.
    return letters.sumOf(text) > room && measure(text, property) > limit;
}

std::string CqTableTextRuler::cut(const std::string& cell, const CqTextProperty& property, double room)
{
    constexpr char ellipsis[] = "...";
    std::string buffer;
    const std::string& text = cqTextInOneLine(cell, buffer);
    CqLetterWidths& letters = lettersOf(property.font);
    // The dots get their room first: with 30 and dots of 4, 18 are left for the text. They are
    // added even if the whole text fits.
    room -= 3 * letters.widthOf(".");
    return room < 0.0 ? std::string() : text.substr(0, letters.lengthWithin(text, room)) + ellipsis;
}

// The reference holds until a call with a new font, which may move or clear the entries.
CqLetterWidths& CqTableTextRuler::lettersOf(const CqFont& font)
{
    const auto known = std::ranges::find(m_letters, font, &CqLetterWidths::getFont);
    if (known != m_letters.end())
        return *known;
    constexpr std::size_t mostFonts = 8; // a table has four
    if (m_letters.size() == mostFonts)
        m_letters.clear();
    return m_letters.emplace_back(font);
}

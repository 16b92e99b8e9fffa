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

bool CqTableTextRuler::isWider(const std::string& cell, const CqTextProperty& property, long long limit)
{
    std::string buffer;
    const std::string& text = cqTextInOneLine(cell, buffer);
    // Letters that stand together only move closer.
    Letters& letters = lettersOf(property.font);
    double sum = letters.widths.sumOf(text);
    const auto room = static_cast<double>(limit);
    const bool isClose = sum > room && sum * 0.9 <= room;
    if (isClose) // in a list of "Team 1" and so on, each text would seem wider than the widest
        sum += kerningOf(text, letters, property);
    return sum > room && width(text, property) > limit;
}

/// 0 or less. Letters beyond ASCII may change with their neighbours: they count as they are.
double CqTableTextRuler::kerningOf(const std::string& text, Letters& letters, const CqTextProperty& property)
{
    double sum = 0.0;
    for (std::size_t i = 1; i < text.size(); ++i) {
        const char first = text[i - 1], second = text[i];
        if (first < 0 || second < 0)
            continue;
        const std::string both = text.substr(i - 1, 2);
        const auto [pair, isNew] = letters.pairs.try_emplace(CqLetterWidths::codeOf(both));
        if (isNew) {
            const double together = cqSharedLayoutHelper().getTextSize(both, property).width;
            pair->second = std::min(0.0, together - letters.widths.sumOf(both));
        }
        sum += pair->second;
    }
    return sum;
}

std::string CqTableTextRuler::cut(const std::string& cell, const CqTextProperty& property, double room)
{
    constexpr char ellipsis[] = "...";
    std::string buffer;
    const std::string& text = cqTextInOneLine(cell, buffer);
    CqLetterWidths& letters = lettersOf(property.font).widths;
    room -= 3 * letters.widthOf(".");
    if (room < 0.0)
        return {};
    std::size_t end = 0;
    while (end < text.size()) {
        const std::string_view letter = CqLetterWidths::letterAt(text, end);
        room -= letters.widthOf(letter);
        if (room < 0.0)
            break;
        end += letter.size();
    }
    return text.substr(0, end) + ellipsis;
}

CqTableTextRuler::Letters& CqTableTextRuler::lettersOf(const CqFont& font)
{
    const auto known = std::ranges::find_if(
        m_letters, [&font](const Letters& letters) { return letters.widths.getFont() == font; });
    if (known != m_letters.end())
        return *known;
    constexpr std::size_t mostFonts = 8; // a table has four
    if (m_letters.size() == mostFonts)
        m_letters.clear();
    return m_letters.emplace_back(font);
}

#include "render/CqTableTextRuler.h"

#include "foundation/CqRounding.h"
#include "foundation/CqTextProperty.h"
#include "render/CqLayoutHelper.h"

#include <algorithm>

namespace
{

/// The letter that starts there, with all its bytes.
std::string_view letterAt(const std::string& text, std::size_t start)
{
    std::size_t end = start + 1;
    while (end < text.size() && (text[end] & 0xC0) == 0x80)
        ++end;
    return std::string_view(text).substr(start, end - start);
}

char32_t codeOf(std::string_view letter)
{
    char32_t code = 0;
    for (const char byte : letter)
        code = (code << 8) | static_cast<unsigned char>(byte);
    return code;
}

} // namespace

int CqTableTextRuler::width(const std::string& text, const CqTextProperty& property) const
{
    return cqTruncToInt(cqSharedLayoutHelper().getTextSize(text, property).width);
}

int CqTableTextRuler::height(const std::string& text, const CqTextProperty& property) const
{
    return cqTruncToInt(cqSharedLayoutHelper().getTextSize(text, property).height);
}

double CqTableTextRuler::widthOf(std::string_view letter, Letters& letters, const CqTextProperty& property)
{
    const bool isAscii = letter.size() == 1 && letter[0] >= 0;
    double& width = isAscii ? letters.ascii[static_cast<std::size_t>(letter[0])]
                            : letters.others.try_emplace(codeOf(letter), -1.0).first->second;
    if (width < 0.0)
        width = cqSharedLayoutHelper().getTextSize(std::string(letter), property).width;
    return width;
}

bool CqTableTextRuler::isWider(const std::string& text, const CqTextProperty& property, long long limit)
{
    // Letters that stand together only move closer.
    Letters& letters = lettersOf(property.font);
    double sum = 0.0;
    for (std::size_t i = 0; i < text.size();) {
        const std::string_view letter = letterAt(text, i);
        sum += widthOf(letter, letters, property);
        i += letter.size();
    }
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
        const auto [pair, isNew] = letters.pairs.try_emplace(codeOf(std::string_view(text).substr(i - 1, 2)));
        if (isNew) {
            const double alone = letters.ascii[static_cast<std::size_t>(first)]
                + letters.ascii[static_cast<std::size_t>(second)];
            const double together = cqSharedLayoutHelper().getTextSize(text.substr(i - 1, 2), property).width;
            pair->second = std::min(0.0, together - alone);
        }
        sum += pair->second;
    }
    return sum;
}

std::string CqTableTextRuler::cut(const std::string& text, const CqTextProperty& property, double room)
{
    constexpr char ellipsis[] = "...";
    Letters& letters = lettersOf(property.font);
    room -= 3 * widthOf(".", letters, property);
    if (room < 0.0)
        return {};
    std::size_t end = 0;
    while (end < text.size()) {
        const std::string_view letter = letterAt(text, end);
        room -= widthOf(letter, letters, property);
        if (room < 0.0)
            break;
        end += letter.size();
    }
    return text.substr(0, end) + ellipsis;
}

CqTableTextRuler::Letters& CqTableTextRuler::lettersOf(const CqFont& font)
{
    const auto known = std::ranges::find(m_letters, font, &Letters::font);
    if (known != m_letters.end())
        return *known;
    constexpr std::size_t mostFonts = 8; // a table has four
    if (m_letters.size() == mostFonts)
        m_letters.clear();
    return m_letters.emplace_back(font);
}

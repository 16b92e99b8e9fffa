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
    return sum > static_cast<double>(limit) && width(text, property) > limit;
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

#include "render/CqLetterWidths.h"

#include "render/CqLayoutHelper.h"

#include <string>

std::string_view CqLetterWidths::letterAt(std::string_view text, std::size_t start)
{
    std::size_t end = start + 1;
    while (end < text.size() && (text[end] & 0xC0) == 0x80)
        ++end;
    return text.substr(start, end - start);
}

char32_t CqLetterWidths::codeOf(std::string_view letter)
{
    char32_t code = 0;
    for (const char byte : letter)
        code = (code << 8) | static_cast<unsigned char>(byte);
    return code;
}

double CqLetterWidths::widthOf(std::string_view letter)
{
    const bool isAscii = letter.size() == 1 && letter[0] >= 0;
    double& width = isAscii ? m_ascii[static_cast<std::size_t>(letter[0])]
                            : m_others.try_emplace(codeOf(letter), unknown).first->second;
    if (width == unknown)
        width = cqSharedLayoutHelper()
                    .getTextSize(std::string(letter), m_font, CqTextOption::SingleLine, 0)
                    .width;
    return width;
}

double CqLetterWidths::sumOf(std::string_view text)
{
    double sum = 0.0;
    for (std::size_t i = 0; i < text.size();) {
        const std::string_view letter = letterAt(text, i);
        sum += widthOf(letter);
        i += letter.size();
    }
    return sum;
}

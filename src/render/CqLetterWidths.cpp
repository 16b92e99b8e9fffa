/*
 * Adds up the widths of texts from single letters, which are measured once with the shared layout
 * helper and then found by their code. `placeOf` looks a letter up or measures it; `sumOf` and
 * `lengthWithin` add bare widths, while `measure` also adds the kerning between neighbours, for
 * which each pair is laid out once. Letters are only appended, so a place stays valid as an index.
 */
#include "render/CqLetterWidths.h"

#include "render/CqLayoutHelper.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace
{

/// One code for all that are ill-formed.
char32_t codeOf(std::string_view letter)
{
    // One past the last Unicode code point, so no well-formed letter shares its place.
    constexpr char32_t illFormed = 0x110000;
    const auto first = static_cast<unsigned char>(letter[0]);
    const std::size_t size = first < 0x80 ? 1 : first < 0xC0 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    if (size != letter.size())
        return illFormed;
    // Keeps the bits of the first byte that belong to the code: 0xC3 0xA9 gives 3, then 3 << 6 |
    // 0x29 = 0xE9.
    char32_t code = size == 1 ? first : first & (0x7F >> size);
    for (const char byte : letter.substr(1))
        code = (code << 6) | (byte & 0x3F);
    return code;
}

/// Not those that fonts often lack: another font in their place changes with the letters around.
bool isAlwaysAlone(char32_t code)
{
    constexpr std::pair<char32_t, char32_t> ranges[] = {
        {0x20, 0x7E},     {0xA0, 0xAC},     {0xAE, 0x17F}, // Latin
        {0x370, 0x45F},   {0x490, 0x491},                  // Greek and Cyrillic
        {0x2010, 0x2027}, {0x20A0, 0x20C0},                // punctuation and currencies
    };
    return std::ranges::any_of(ranges,
                               [=](auto range) { return range.first <= code && code <= range.second; });
}

} // namespace

std::string_view CqLetterWidths::letterAt(std::string_view text, std::size_t start)
{
    // Takes at least one byte, even a stray continuation byte, so that loops over a text always
    // advance.
    std::size_t end = start + 1;
    while (end < text.size() && (text[end] & 0xC0) == 0x80)
        ++end;
    return text.substr(start, end - start);
}

double CqLetterWidths::layOut(const std::string& text) const
{
    return cqSharedLayoutHelper().getTextSize(text, m_font, CqTextOption::SingleLine, 0).width;
}

std::size_t CqLetterWidths::placeOf(std::string_view letter)
{
    const char32_t code = codeOf(letter);
    std::size_t& place =
        code < m_places.size() ? m_places[code] : m_otherPlaces.try_emplace(code).first->second;
    if (place == 0) {
        std::string text(letter);
        const double width = layOut(text);
        m_letters.push_back({std::move(text), width, isAlwaysAlone(code)});
        // Stored from 1 but returned from 0: the first letter keeps 1 here and is found at index
        // 0.
        place = m_letters.size();
    }
    return place - 1;
}

double CqLetterWidths::sumOf(std::string_view text)
{
    double sum = 0.0;
    for (std::size_t i = 0; i < text.size();) {
        // Most letters are ASCII ones that are known.
        const std::size_t place = text[i] >= 0 ? m_places[static_cast<std::size_t>(text[i])] : 0;
        if (place != 0) {
            sum += m_letters[place - 1].width;
            ++i;
            continue;
        }
        const std::string_view letter = letterAt(text, i);
        sum += widthOf(letter);
        i += letter.size();
    }
    return sum;
}

std::size_t CqLetterWidths::lengthWithin(std::string_view text, double room)
{
    std::size_t end = 0;
    while (end < text.size()) {
        const std::string_view letter = letterAt(text, end);
        room -= widthOf(letter);
        // Letters 8 wide in a room of 20 leave 12, 4 and -4, so two fit. The cut falls between
        // letters, never inside one.
        if (room < 0.0)
            break;
        end += letter.size();
    }
    return end;
}

std::optional<double> CqLetterWidths::measure(std::string_view text)
{
    double sum = 0.0;
    std::size_t before = 0;
    for (std::size_t i = 0; i < text.size();) {
        const std::string_view letter = letterAt(text, i);
        const std::size_t place = placeOf(letter);
        if (!m_letters[place].standsAlone)
            return {};
        // If two letters are 9 wide each and 16 together, their kerning is -2 and the sum is 9 + 9
        // - 2 = 16.
        sum += m_letters[place].width + (i == 0 ? 0.0 : kerningOf(before, place));
        before = place;
        i += letter.size();
    }
    return sum;
}

/// How far the two letters move apart when they stand together: mostly 0 or less.
double CqLetterWidths::kerningOf(std::size_t first, std::size_t second)
{
    Letter& letter = m_letters[first];
    const Letter& next = m_letters[second];
    // Letters that were added since the last call get NaN here, as 0 is a valid kerning.
    if (letter.kerning.size() <= second)
        letter.kerning.resize(m_letters.size(), std::numeric_limits<double>::quiet_NaN());
    double& kerning = letter.kerning[second];
    if (std::isnan(kerning))
        kerning = layOut(letter.text + next.text) - letter.width - next.width;
    return kerning;
}

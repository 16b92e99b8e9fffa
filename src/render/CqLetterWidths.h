#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqFont.h"

#include <array>
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

/// How wide the letters of a font are. Each is measured once, when it is first asked for.
class CQ_API CqLetterWidths
{
public:
    explicit CqLetterWidths(const CqFont& font) : m_font(font) {}

    const CqFont& getFont() const { return m_font; }

    /// The letter that starts there, with all its bytes.
    static std::string_view letterAt(std::string_view text, std::size_t start);

    double widthOf(std::string_view letter) { return m_letters[placeOf(letter)].width; }
    /// Of all letters of a text, each alone. Together they take no more room, but for a rounding.
    double sumOf(std::string_view text);
    /// How many bytes of a text fit there, by that sum.
    std::size_t lengthWithin(std::string_view text, double room);
    /// Of the text as it is drawn, found without a layout. Nothing for letters that may join others: it knows
    /// Latin, Greek and Cyrillic ones, digits, punctuation and currencies.
    std::optional<double> measure(std::string_view text);

private:
    struct Letter
    {
        std::string text;
        double width;
        bool standsAlone;              ///< never joins others, only moves closer
        std::vector<double> kerning{}; ///< with each letter behind it, by its place; NaN: not measured yet
    };

    double layOut(const std::string& text) const;
    std::size_t placeOf(std::string_view letter);
    double kerningOf(std::size_t first, std::size_t second);

    CqFont m_font;
    std::vector<Letter> m_letters;
    // Their places there, from 1, by their codes; 0: not measured yet.
    std::array<std::size_t, 0x530> m_places{}; ///< Latin, Greek and Cyrillic ones
    std::unordered_map<char32_t, std::size_t> m_otherPlaces;
};

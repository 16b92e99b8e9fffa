#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqFont.h"

#include <array>
#include <string_view>
#include <unordered_map>

/// How wide the letters of a font are. Each is measured once, when it is first asked for.
class CQ_API CqLetterWidths
{
public:
    explicit CqLetterWidths(const CqFont& font) : m_font(font) { m_ascii.fill(unknown); }

    const CqFont& getFont() const { return m_font; }

    /// The letter that starts there, with all its bytes.
    static std::string_view letterAt(std::string_view text, std::size_t start);
    /// Tells letters apart, and pairs of them up to four bytes.
    static char32_t codeOf(std::string_view letter);

    double widthOf(std::string_view letter);
    /// Of all letters of a text, each alone. Together they take no more room, but for a rounding.
    double sumOf(std::string_view text);

private:
    static constexpr double unknown = -1.0;

    CqFont m_font;
    std::array<double, 128> m_ascii;
    std::unordered_map<char32_t, double> m_others;
};

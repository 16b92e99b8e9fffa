/*
 * Replaces what can't be shown in a text, and turns line breaks into spaces. For the first,
 * `pieceAt` judges one UTF-8 sequence at a time, and the runs between the bad ones are copied
 * whole. Both public functions return `text` itself and leave `buffer` alone when nothing changes,
 * so the result lives only as long as the string it refers to. The two arguments must be different
 * strings.
 */
#include "render/CqShownText.h"

#include <algorithm>
#include <string_view>

namespace
{

constexpr std::string_view replacement = "\xEF\xBF\xBD";

bool isNoncharacter(unsigned code)
{
    return (code >= 0xFDD0 && code <= 0xFDEF) || (code & 0xFFFE) == 0xFFFE;
}

/// The bytes of one code, or a single byte that belongs to none.
struct Piece
{
    std::size_t length;
    bool isShown;
};

Piece pieceAt(std::string_view text, std::size_t start)
{
    // Gives up one byte only, so that decoding starts again at the next, which may begin a good
    // character.
    constexpr Piece stray{1, false};
    const auto byteAt = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned lead = byteAt(start);
    if (lead < 0x80)
        return {1, true};
    const std::size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    if (lead < 0xC2 || lead > 0xF4 || start + length > text.size())
        return stray;
    // Keeps the lead's own bits: in E2 82 AC, 0x2, 0x02 and 0x2C join to 0x20AC.
    unsigned code = lead & (0xFF >> (length + 1));
    for (std::size_t i = start + 1; i < start + length; ++i) {
        if ((byteAt(i) & 0xC0) != 0x80)
            return stray;
        code = code << 6 | (byteAt(i) & 0x3F);
    }
    constexpr unsigned smallest[] = {0, 0, 0x80, 0x800, 0x10000}; // longer forms hide characters
    const bool isSurrogate = code >= 0xD800 && code <= 0xDFFF;
    if (code < smallest[length] || code > 0x10FFFF || isSurrogate)
        return stray;
    return {length, !isNoncharacter(code)};
}

} // namespace

const std::string& cqShownText(const std::string& text, std::string& buffer)
{
    const auto isAscii = [](char c) { return static_cast<unsigned char>(c) < 0x80; };
    std::size_t i = std::ranges::find_if_not(text, isAscii) - text.begin();
    std::size_t copied = 0;
    while (i < text.size()) {
        const Piece piece = pieceAt(text, i);
        if (!piece.isShown) {
            // 0 means that nothing was replaced yet: a replacement moves `copied` to at least 1.
            if (copied == 0)
                buffer.clear();
            buffer.append(text, copied, i - copied);
            buffer += replacement;
            copied = i + piece.length;
        }
        i += piece.length;
    }
    if (copied == 0)
        return text;
    buffer.append(text, copied);
    return buffer;
}

const std::string& cqTextInOneLine(const std::string& text, std::string& buffer)
{
    if (text.find('\n') == text.npos && text.find('\r') == text.npos)
        return text;
    buffer.clear();
    for (std::size_t i = 0; i < text.size(); ++i) {
        const bool isBreak = text[i] == '\r' || text[i] == '\n';
        buffer += isBreak ? ' ' : text[i];
        // Skips the second half of a pair: "a\r\nb" becomes "a b".
        if (text.compare(i, 2, "\r\n") == 0)
            ++i;
    }
    return buffer;
}

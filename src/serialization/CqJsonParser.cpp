/*
 * Parses a JSON text into a RapidJSON document within the text's own buffer, through a handler
 * that stands between the reader and the document. The handler counts the open containers and
 * turns number texts into integers or doubles itself, passing the other events on as they come.
 * Where it returns false, the reader stops with an error and the whole parse fails.
 */
#include "serialization/CqJsonParserEngine.h"

#include <rapidjson/reader.h>

#include <algorithm>
#include <charconv>

namespace
{

/// Of a number that is no double: whether it is too large, and not too close to zero.
bool isHuge(std::string_view number)
{
    const std::size_t end = std::min(number.find_first_of("eE"), number.size());
    const std::string_view digits = number.substr(0, end);
    const std::size_t first = digits.find_first_of("123456789");
    if (first == std::string_view::npos)
        return false;
    long long exponent = 0;
    if (end < number.size()) {
        // `from_chars` accepts a minus but no plus, so a plus is skipped. An exponent too long for
        // `long long` fails, and then its sign alone decides.
        const char* const begin = number.data() + end + (number[end + 1] == '+' ? 2 : 1);
        if (std::from_chars(begin, number.data() + number.size(), exponent).ec != std::errc())
            return *begin != '-';
    }
    const std::size_t point = std::min(digits.find('.'), digits.size());
    // Counts the places from the first nonzero digit to the shifted point: 123.4e5 gives 5 + 3 - 0
    // = 8, 0.001e-400 gives -400 + 1 - 4 = -403.
    return exponent + static_cast<long long>(point) - static_cast<long long>(first) > 0;
}

/// Hands every event on, and stops the parser where containers nest too deep:
/// readers walk a document recursively.
///
/// Numbers arrive as texts: RapidJSON itself makes tiny numbers of zeros with many digits.
template<class Handler>
class DocumentBuilder
{
public:
    using Ch = char;
    using SizeType = rapidjson::SizeType;

    explicit DocumentBuilder(Handler& handler) : m_handler(handler) {}

    bool Null() { return m_handler.Null(); }
    bool Bool(bool value) { return m_handler.Bool(value); }
    // Never called, but the parser names them.
    bool Int(int) { return false; }
    bool Uint(unsigned) { return false; }
    bool Int64(int64_t) { return false; }
    bool Uint64(uint64_t) { return false; }
    bool Double(double) { return false; }
    bool RawNumber(const Ch* text, SizeType length, bool)
    {
        const std::string_view number(text, length);
        // Whole numbers stay exact as long as they fit: 9223372036854775808 is too large for
        // `int64_t` but not for `uint64_t`, while 18446744073709551616 goes on as a double.
        if (number.find_first_of(".eE") == std::string_view::npos) {
            if (int64_t value = 0; read(number, value))
                return m_handler.Int64(value);
            if (uint64_t value = 0; read(number, value))
                return m_handler.Uint64(value);
        }
        double value = 0.0;
        // `from_chars` reports too large and too small alike and leaves `value` at 0.0. So 1e-400
        // is read as 0.0, while 1e400 ends the parse.
        if (!read(number, value) && isHuge(number))
            return false;
        return m_handler.Double(value);
    }
    bool String(const Ch* text, SizeType length, bool copy) { return m_handler.String(text, length, copy); }
    bool Key(const Ch* text, SizeType length, bool copy) { return m_handler.Key(text, length, copy); }
    bool StartObject() { return enter() && m_handler.StartObject(); }
    bool EndObject(SizeType count) { return leave() && m_handler.EndObject(count); }
    bool StartArray() { return enter() && m_handler.StartArray(); }
    bool EndArray(SizeType count) { return leave() && m_handler.EndArray(count); }

private:
    template<class Number>
    static bool read(std::string_view text, Number& value)
    {
        return std::from_chars(text.data(), text.data() + text.size(), value).ec == std::errc();
    }

    bool enter() { return ++m_depth <= cqJsonDeepestNesting; }
    bool leave()
    {
        --m_depth;
        return true;
    }

    Handler& m_handler;
    int m_depth = 0;
};

} // namespace

bool cqParseJson(std::string& text, rapidjson::Document& document)
{
    bool isParsed = false;
    const auto parse = [&](rapidjson::Document& handler) {
        constexpr unsigned flags =
            cqJsonParseFlags | rapidjson::kParseInsituFlag | rapidjson::kParseNumbersAsStringsFlag;
        rapidjson::InsituStringStream stream(text.data());
        DocumentBuilder<rapidjson::Document> builder(handler);
        rapidjson::Reader reader;
        isParsed = !reader.Parse<flags>(stream, builder).IsError();
        return isParsed;
    };
    // `Populate` takes over the root value only when the callback returns true, and itself returns
    // the document, so the outcome is carried out through `isParsed`.
    document.Populate(parse);
    return isParsed;
}

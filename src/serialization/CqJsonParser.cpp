#include "serialization/CqJsonParserEngine.h"

#include <rapidjson/reader.h>

namespace
{

/// Hands every event on, and stops the parser where containers nest too deep:
/// readers walk a document recursively.
template<class Handler>
class DepthLimit
{
public:
    using Ch = char;
    using SizeType = rapidjson::SizeType;

    explicit DepthLimit(Handler& handler) : m_handler(handler) {}

    bool Null() { return m_handler.Null(); }
    bool Bool(bool value) { return m_handler.Bool(value); }
    bool Int(int value) { return m_handler.Int(value); }
    bool Uint(unsigned value) { return m_handler.Uint(value); }
    bool Int64(int64_t value) { return m_handler.Int64(value); }
    bool Uint64(uint64_t value) { return m_handler.Uint64(value); }
    bool Double(double value) { return m_handler.Double(value); }
    bool RawNumber(const Ch* text, SizeType length, bool copy)
    {
        return m_handler.RawNumber(text, length, copy);
    }
    bool String(const Ch* text, SizeType length, bool copy) { return m_handler.String(text, length, copy); }
    bool Key(const Ch* text, SizeType length, bool copy) { return m_handler.Key(text, length, copy); }
    bool StartObject() { return enter() && m_handler.StartObject(); }
    bool EndObject(SizeType count) { return leave() && m_handler.EndObject(count); }
    bool StartArray() { return enter() && m_handler.StartArray(); }
    bool EndArray(SizeType count) { return leave() && m_handler.EndArray(count); }

private:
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
        constexpr unsigned flags = cqJsonParseFlags | rapidjson::kParseInsituFlag;
        rapidjson::InsituStringStream stream(text.data());
        DepthLimit<rapidjson::Document> limited(handler);
        rapidjson::Reader reader;
        isParsed = !reader.Parse<flags>(stream, limited).IsError();
        return isParsed;
    };
    document.Populate(parse);
    return isParsed;
}

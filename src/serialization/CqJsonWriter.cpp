#include "serialization/CqJsonWriter.h"

#include <rapidjson/writer.h>

#include <algorithm>
#include <cassert>
#include <charconv>
#include <cmath>
#include <cstring>
#include <functional>
#include <utility>

namespace
{

/// What RapidJSON's writer needs to append to a string.
struct StringSink
{
    using Ch = char;

    std::string& text;

    void Put(char character) { text.push_back(character); }
    void Flush() {}
};

/// Escapes as RapidJSON does, without its bookkeeping of containers.
class TextWriter : public rapidjson::Writer<StringSink>
{
public:
    explicit TextWriter(StringSink& sink) : Writer(sink) {}

    using Writer::WriteString;
};

/// Without quotation marks, backslashes and control characters, the zero byte
/// included: such a text stands in JSON as it is.
bool isPlain(std::string_view text)
{
    for (const char character : text)
        if (static_cast<unsigned char>(character) < 0x20 || character == '"' || character == '\\')
            return false;
    return true;
}

/// Texts end at their first zero byte.
std::string_view untilZero(std::string_view text)
{
    return text.substr(0, text.find('\0'));
}

} // namespace

CqJsonWriter::CqJsonWriter(CqJsonObjectFactory& factory) : m_factory(factory)
{
    m_text = "{";
    m_levels.push_back({'}', false, 0, 0});
}

template<class Append>
void CqJsonWriter::putValue(std::string_view key, Append append)
{
    const bool isWrapped = openValue(key);
    append();
    closeValue(isWrapped);
}

void CqJsonWriter::putNull(std::string_view key)
{
    putValue(key, [this] { m_text += "null"; });
}

void CqJsonWriter::put(std::string_view key, bool value)
{
    putValue(key, [this, value] { m_text += value ? "true" : "false"; });
}

void CqJsonWriter::put(std::string_view key, long long value)
{
    putValue(key, [this, value] {
        char digits[24];
        m_text.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
    });
}

void CqJsonWriter::put(std::string_view key, double value)
{
    putValue(key, [this, value] {
        char digits[32];
        m_text.append(digits, rapidjson::internal::dtoa(std::isfinite(value) ? value : 0.0, digits));
    });
}

void CqJsonWriter::put(std::string_view key, const std::string& value)
{
    putValue(key, [this, &value] { appendText(value); });
}

void CqJsonWriter::begin(std::string_view key, char open, char close)
{
    const bool isWrapped = openValue(key);
    m_levels.push_back({close, isWrapped, m_text.size(), m_members.size()});
    m_text += open;
}

void CqJsonWriter::end()
{
    const bool isWrapped = m_levels.back().isWrapped;
    closeLevel();
    closeValue(isWrapped);
}

void CqJsonWriter::beginUnnamed(bool isArray)
{
    m_levels.push_back({isArray ? ']' : '}', false, m_text.size(), m_members.size()});
    m_text += isArray ? '[' : '{';
}

void CqJsonWriter::endUnnamed(std::string_view key)
{
    const std::size_t start = m_levels.back().start;
    closeLevel();
    const std::string value = m_text.substr(start);
    m_text.resize(start);
    putValue(key, [this, &value] { m_text += value; });
}

std::string CqJsonWriter::finish()
{
    assert(m_levels.size() == 1 && "every container that was opened has ended");
    closeLevel();
    return std::move(m_text);
}

/// Writes the key, where the value has one. True when the value needs an object
/// of its own around it.
bool CqJsonWriter::openValue(std::string_view key)
{
    const bool isWrapped = isInArray() && !key.empty();
    if (isInArray() && !isWrapped)
        return false;
    if (isWrapped)
        m_text += '{';
    const std::size_t begin = m_text.size();
    appendText(key);
    m_text += ':';
    if (!isWrapped) {
        m_members.push_back({begin, m_text.size() - begin});
        removeTwinOfLastMember();
    }
    return isWrapped;
}

void CqJsonWriter::closeValue(bool isWrapped)
{
    if (isWrapped)
        m_text += '}';
    m_text += ',';
}

void CqJsonWriter::closeLevel()
{
    const Level level = std::move(m_levels.back());
    m_levels.pop_back();
    m_members.resize(level.firstMember);
    if (m_text.back() == ',')
        m_text.back() = level.close;
    else
        m_text += level.close;
}

void CqJsonWriter::appendText(std::string_view text)
{
    if (!isPlain(text)) {
        text = untilZero(text);
        StringSink sink{m_text};
        TextWriter(sink).WriteString(text.data(), static_cast<rapidjson::SizeType>(text.size()));
        return;
    }
    m_text += '"';
    m_text += text;
    m_text += '"';
}

/// False when no key of the container has this hash yet.
bool CqJsonWriter::noteKey(const Member& member)
{
    std::vector<std::size_t>& seen = m_levels.back().seenKeys;
    const std::string_view key(&m_text[member.begin], member.keyLength);
    const std::size_t hash = std::hash<std::string_view>()(key) | 1; // 0 is a free place
    std::size_t place = hash / 2 % seen.size();
    while (seen[place] != 0 && seen[place] != hash)
        place = (place + 1) % seen.size();
    return std::exchange(seen[place], hash) != 0;
}

/// Notes the last key. False when it surely is a new one.
bool CqJsonWriter::mayHaveTwin()
{
    constexpr std::size_t few = 16; // are compared faster than hashed
    const Level& level = m_levels.back();
    const std::size_t count = m_members.size() - level.firstMember;
    if (count <= few)
        return true;
    if (level.seenKeys.size() < count * 2) {
        m_levels.back().seenKeys.assign(count * 4, 0);
        for (std::size_t i = level.firstMember; i + 1 < m_members.size(); ++i)
            noteKey(m_members[i]);
    }
    return noteKey(m_members.back());
}

/// A derived class may write a key of its base class again: the later value
/// counts, at the later place.
void CqJsonWriter::removeTwinOfLastMember()
{
    if (!mayHaveTwin())
        return;
    const auto last = std::prev(m_members.end());
    const auto isTwin = [this, last](const Member& member) {
        return member.keyLength == last->keyLength
            && std::memcmp(&m_text[member.begin], &m_text[last->begin], member.keyLength) == 0;
    };
    const auto first = m_members.begin() + static_cast<std::ptrdiff_t>(m_levels.back().firstMember);
    const auto twin = std::find_if(first, last, isTwin);
    if (twin == last)
        return;
    const std::size_t length = std::next(twin)->begin - twin->begin;
    m_text.erase(twin->begin, length);
    for (auto member = std::next(twin); member != m_members.end(); ++member)
        member->begin -= length;
    m_members.erase(twin);
}

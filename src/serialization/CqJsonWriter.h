#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class CqJsonObject;
class CqJsonObjectFactory;

/// Writes one JSON text straight into a string: an object and all that it owns
/// share one writer, so nothing is copied from tree to tree.
///
/// A member that is written a second time moves to the end of its object. In an
/// array an empty key appends the value, any other key appends an object that
/// holds just this member.
class CqJsonWriter
{
public:
    /// Starts with the root object open. The factory carries the settings.
    explicit CqJsonWriter(CqJsonObjectFactory& factory);

    CqJsonObjectFactory& factory() const { return m_factory; }

    void putNull(std::string_view key);
    void put(std::string_view key, bool value);
    void put(std::string_view key, int value) { put(key, static_cast<long long>(value)); }
    void put(std::string_view key, long long value);
    /// Numbers that JSON can't hold become 0.0.
    void put(std::string_view key, double value);
    void put(std::string_view key, const std::string& value);

    void beginObject(std::string_view key) { begin(key, '{', '}'); }
    void beginArray(std::string_view key) { begin(key, '[', ']'); }
    void end();

    /// Containers whose key is known only when they end. They cost a copy.
    void beginUnnamed(bool isArray);
    void endUnnamed(std::string_view key);

    bool isInArray() const { return m_levels.back().close == ']'; }

    /// False when another object of the text has this id.
    bool noteId(long long id, const CqJsonObject& object)
    {
        return m_objects.emplace(id, &object).first->second == &object;
    }

    /// Ends the root object and hands the text over.
    std::string finish();

private:
    struct Level
    {
        char close;              ///< the bracket that ends it
        bool isWrapped;          ///< stands in an object made for its key
        std::size_t start;       ///< of its text
        std::size_t firstMember; ///< in `m_members`
        /// Where the container has many members: the hashes of their keys, each at the
        /// first free place from its own, so that no key is compared with all others.
        std::vector<std::size_t> seenKeys = {};
    };
    struct Member
    {
        std::size_t begin;
        std::size_t keyLength; ///< as written, with quotation marks and colon
    };

    template<class Append>
    void putValue(std::string_view key, Append append);
    void begin(std::string_view key, char open, char close);
    bool openValue(std::string_view key);
    void closeValue(bool isWrapped);
    void closeLevel();
    void appendText(std::string_view text);
    bool mayHaveTwin();
    bool noteKey(const Member& member);
    void removeTwinOfLastMember();

    CqJsonObjectFactory& m_factory;
    std::string m_text; ///< every value ends with a comma until its container ends
    std::vector<Level> m_levels;
    std::vector<Member> m_members;                                ///< of all open objects
    std::unordered_map<long long, const CqJsonObject*> m_objects; ///< by id
};

#pragma once

#include "serialization/CqJsonObject.h"

#include <cassert>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

/// The stored members of a class, one row each: the key in texts, the member
/// and, where a new value must go through one, the setter.
///
/// ```cpp
/// const CqFields<CqPaper>& CqPaper::fields()
/// {
///     static const CqFields<CqPaper> rows{
///         {"m_name", &CqPaper::m_name},
///         {"m_paperOrientation", &CqPaper::m_paperOrientation, &CqPaper::setPaperOrientation},
///     };
///     return rows;
/// }
/// ```
///
/// Writing, reading, taking over another object's values and replaying the
/// setters walk the rows in their order. Where a text's reaction is not the
/// setter's, a row names its own: any callable with the object and the value.
/// The setter's parameter decides nothing; the member's type picks reader and
/// writer.
template<class T>
class CqFields
{
public:
    class Row
    {
    public:
        template<class Owner, class Member>
        Row(std::string key, Member Owner::*member) : m_key(std::move(key)), m_write(writerOf(member))
        {
            m_read = [member](CqJsonObject& reader, const std::string& key, T& object) {
                return reader.deserializeValue(key, object.*member);
            };
            m_copy = [member](T& object, const T& source) { object.*member = source.*member; };
        }

        template<class Owner, class Member, class Setter>
        Row(std::string key, Member Owner::*member, Setter setter)
            : m_key(std::move(key)), m_write(writerOf(member))
        {
            m_read = [member, setter](CqJsonObject& reader, const std::string& key, T& object) {
                // A text may name only a part of the value; the rest stays.
                Member value = object.*member;
                if (!reader.deserializeValue(key, value))
                    return false;
                std::invoke(setter, object, value);
                return true;
            };
            m_copy = [member, setter](T& object, const T& source) {
                const Member value = source.*member;
                std::invoke(setter, object, value);
            };
        }

        const std::string& key() const { return m_key; }

    private:
        friend class CqFields;
        using Writer = std::function<void(CqJsonObject&, const std::string&, const T&)>;

        template<class Owner, class Member>
        static Writer writerOf(Member Owner::*member)
        {
            return [member](CqJsonObject& writer, const std::string& key, const T& object) {
                writer.serializeValue(key, object.*member);
            };
        }

        std::string m_key;
        Writer m_write;
        std::function<bool(CqJsonObject&, const std::string&, T&)> m_read;
        std::function<void(T&, const T&)> m_copy;
    };

    CqFields(std::initializer_list<Row> rows) : m_rows(*new std::vector<Row>(rows)) {}

    const std::vector<Row>& rows() const { return m_rows; }

    /// Writes every row into the text that `writer` is writing: the object's own,
    /// or its owner's with a suffix behind each key.
    void serialize(CqJsonObject& writer, const T& object, std::string_view suffix = {}) const
    {
        for (const Row& row : m_rows)
            row.m_write(writer, suffix.empty() ? row.m_key : row.m_key + std::string(suffix), object);
    }

    /// Reads every row that the text holds. True when it held them all.
    bool deserialize(CqJsonObject& reader, T& object, std::string_view suffix = {}) const
    {
        bool isComplete = true;
        for (const Row& row : m_rows)
            isComplete &=
                row.m_read(reader, suffix.empty() ? row.m_key : row.m_key + std::string(suffix), object);
        return isComplete;
    }

    /// Takes over the other object's values, each through its setter.
    void copy(T& object, const T& source) const
    {
        for (const Row& row : m_rows)
            row.m_copy(object, source);
    }

    /// Hands each setter the value that the object has already.
    void replay(T& object) const { copy(object, object); }

    /// The rows with these keys, in this order, for a class that reads, resets or
    /// replays others than it writes. Every key must be there.
    CqFields only(std::initializer_list<std::string_view> keys) const
    {
        CqFields chosen({});
        for (const std::string_view key : keys)
            for (const Row& row : m_rows)
                if (row.m_key == key)
                    chosen.m_rows.push_back(row);
        assert(chosen.m_rows.size() == keys.size() && "a row for each key");
        return chosen;
    }

private:
    /// Never destroyed: a host may save its objects as late as from the destructor
    /// of a static one.
    std::vector<Row>& m_rows;
};

#pragma once

#include "serialization/CqJsonObject.h"

#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

/// The stored members of a class, one row each: the key in texts, the member
/// and, where a value that is read must go through one, the setter.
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
/// Writing, reading and copying walk the rows in their order. Where a text's
/// reaction is not the setter's, a row names its own: any callable with the object
/// and the value. The setter's parameter decides nothing; the member's type picks
/// reader and writer.
template<class T>
class CqFields
{
public:
    class Row
    {
    public:
        template<class Owner, class Member>
        Row(std::string key, Member Owner::*member) : m_key(std::move(key))
        {
            m_write = [member](CqJsonObject& writer, const std::string& key, const T& object) {
                writer.serializeValue(key, object.*member);
            };
            m_read = [member](CqJsonObject& reader, const std::string& key, T& object) {
                return reader.deserializeValue(key, object.*member);
            };
            m_copy = [member](T& object, const T& source) { object.*member = source.*member; };
        }

        template<class Owner, class Member, class Setter>
        Row(std::string key, Member Owner::*member, Setter setter) : Row(std::move(key), member)
        {
            m_read = [member, setter](CqJsonObject& reader, const std::string& key, T& object) {
                // A text may name only a part of the value; the rest stays.
                Member value = object.*member;
                if (!reader.deserializeValue(key, value))
                    return false;
                std::invoke(setter, object, value);
                return true;
            };
        }

    private:
        friend class CqFields;

        std::string m_key;
        std::function<void(CqJsonObject&, const std::string&, const T&)> m_write;
        std::function<bool(CqJsonObject&, const std::string&, T&)> m_read;
        std::function<void(T&, const T&)> m_copy;
    };

    CqFields(std::initializer_list<Row> rows) : m_rows(*new std::vector<Row>(rows)) {}

    /// Writes every row into the text that `writer` is writing.
    void serialize(CqJsonObject& writer, const T& object) const
    {
        for (const Row& row : m_rows)
            row.m_write(writer, row.m_key, object);
    }

    /// Reads every row that the text holds. True when it held them all.
    bool deserialize(CqJsonObject& reader, T& object) const
    {
        bool isComplete = true;
        for (const Row& row : m_rows)
            isComplete &= row.m_read(reader, row.m_key, object);
        return isComplete;
    }

    /// Takes over the other object's values. No setter runs.
    void copy(T& object, const T& source) const
    {
        for (const Row& row : m_rows)
            row.m_copy(object, source);
    }

private:
    /// Never destroyed: a host may save its objects as late as from the destructor
    /// of a static one.
    const std::vector<Row>& m_rows;
};

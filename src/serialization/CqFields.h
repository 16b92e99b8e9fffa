#pragma once

#include "serialization/CqJsonObject.h"

#include <algorithm>
#include <cassert>
#include <concepts>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

/// An object that another one owns as a member for good, such as the data format of a
/// chart. It is read in place, and `endRead` tells it when its owner has read everything.
template<class Member>
concept CqOwnedField = requires(Member& member, const Member& source)
{
    member.get()->customSerialize();
    member.beginRead();
    member.endRead();
    member.copyFrom(source);
};

/// The stored members of a class, one row each: the key in texts, the member
/// and, where a value that is read must go through one, the setter.
///
/// ```cpp
/// const CqFields<CqPaper>& CqPaper::fields()
/// {
///     static const CqFields<CqPaper> rows{
///         {"m_name", &CqPaper::m_name},
///         {"m_paperOrientation", &CqPaper::m_paperOrientation, &CqPaper::setPaperOrientation},
///         {"m_title", &CqPaper::m_title},                            // a part: see below
///         {"m_showTitle", &CqPaper::getShowTitle, &CqPaper::setShowTitle}, // stands elsewhere
///     };
///     return rows;
/// }
/// ```
///
/// Writing, reading and copying walk the rows in their order. Where a text's
/// reaction is not the setter's, a row names its own: any callable with the object
/// and the value. The member's type picks reader and writer, not the setter's parameter.
///
/// - A getter in place of the member serves what stands in a child or in another
///   object. Its type without reference and const picks reader and writer.
/// - A member that points at an object is a reference to a part of this one. Reading
///   never changes it (`CqParts` keeps it true), and only tells whether the text names it.
/// - A class that reads, replays or resets other rows than it writes, or in another
///   order, lists those keys: `fields().only({"m_b", "m_a"})`. One whose values another
///   class writes under keys of its own gives them a suffix: `fields().withSuffix("_2")`.
///   Keep both in a static variable.
template<class T>
class CqFields
{
public:
    class Row
    {
    public:
        template<class Owner, class Member>
        Row(std::string key, Member Owner::*member) requires(!std::is_function_v<Member>)
            : m_key(std::move(key))
        {
            if constexpr (CqOwnedField<Member>) {
                m_write = [member](CqJsonObject& writer, const std::string& key, const T& object) {
                    writer.serializeObject(key, (object.*member).get());
                };
                m_read = [member](CqJsonObject& reader, const std::string& key, T& object) {
                    Member& owned = object.*member;
                    owned.beginRead();
                    const bool isComplete = reader.deserializeExistingObject(key, owned.get());
                    reader.runAfterRead([&owned] { owned.endRead(); });
                    return isComplete;
                };
                m_copy = [member](T& object, const T& source) { (object.*member).copyFrom(source.*member); };
            } else if constexpr (std::is_pointer_v<Member>) {
                m_write = [member](CqJsonObject& writer, const std::string& key, const T& object) {
                    writer.serializeObjectWeakRef(key, object.*member);
                };
                m_read = [member](CqJsonObject& reader, const std::string& key, T& object) {
                    CqJsonObject* named = nullptr;
                    return reader.deserializeObjectWeakRef(key, named) && named == object.*member;
                };
                m_copy = [](T&, const T&) {};
            } else {
                m_write = [member](CqJsonObject& writer, const std::string& key, const T& object) {
                    writer.serializeValue(key, object.*member);
                };
                m_read = [member](CqJsonObject& reader, const std::string& key, T& object) {
                    return reader.deserializeValue(key, object.*member);
                };
                m_copy = [member](T& object, const T& source) { object.*member = source.*member; };
            }
            m_assign = m_copy;
        }

        template<class Owner, class Member, class Setter>
        Row(std::string key, Member Owner::*member, Setter setter) requires(!std::is_function_v<Member>)
            : Row(std::move(key), member)
        {
            setThrough([member](T& object) -> Member& { return object.*member; }, setter);
        }

        template<class Getter, class Setter>
        Row(std::string key, Getter getter, Setter setter) requires(!std::is_member_object_pointer_v<Getter>)
            : m_key(std::move(key))
        {
            // Getters of nodes are virtual functions of the host's interface, and not const.
            m_write = [getter](CqJsonObject& writer, const std::string& key, const T& object) {
                writer.serializeValue(key, std::invoke(getter, const_cast<T&>(object)));
            };
            setThrough(getter, setter);
            m_copy = m_assign;
        }

    private:
        friend class CqFields;

        template<class Getter, class Setter>
        void setThrough(Getter getter, Setter setter)
        {
            using Value = std::remove_cvref_t<std::invoke_result_t<Getter, T&>>;
            m_read = [getter, setter](CqJsonObject& reader, const std::string& key, T& object) {
                // A text may name only a part of the value; the rest stays.
                Value value = std::invoke(getter, object);
                if (!reader.deserializeValue(key, value))
                    return false;
                std::invoke(setter, object, value);
                return true;
            };
            m_assign = [getter, setter](T& object, const T& source) {
                Value value = std::invoke(getter, const_cast<T&>(source));
                std::invoke(setter, object, value);
            };
        }

        std::string m_key;
        std::function<void(CqJsonObject&, const std::string&, const T&)> m_write;
        std::function<bool(CqJsonObject&, const std::string&, T&)> m_read;
        std::function<void(T&, const T&)> m_copy;
        std::function<void(T&, const T&)> m_assign;
    };

    CqFields(std::initializer_list<Row> rows) : CqFields(std::vector<Row>(rows)) {}
    explicit CqFields(std::vector<Row> rows) : m_rows(*new std::vector<Row>(std::move(rows))) {}

    /// Writes every row into the text that `writer` is writing.
    void serialize(CqJsonObject& writer, const T& object) const
    {
        for (const Row& row : m_rows)
            row.m_write(writer, row.m_key, object);
    }

    /// Reads every row that the text holds. True when it held them all. Touches
    /// nothing, and gives false, once the object being read has died of a setter.
    bool deserialize(CqJsonObject& reader, T& object) const
    {
        bool isComplete = true;
        for (const Row& row : m_rows) {
            if (CqJsonObject::hasDiedInRead())
                return false;
            isComplete &= row.m_read(reader, row.m_key, object);
        }
        return isComplete && !CqJsonObject::hasDiedInRead();
    }

    /// Takes over the other object's values. No setter runs but those of rows that have
    /// a getter.
    void copy(T& object, const T& source) const
    {
        for (const Row& row : m_rows)
            row.m_copy(object, source);
    }

    /// The same through the setters, as if a text had brought the values.
    void assign(T& object, const T& source) const
    {
        for (const Row& row : m_rows)
            row.m_assign(object, source);
    }

    /// Calls `visit` with each key, for whoever announces all of them.
    template<class Visit>
    void forEachKey(Visit visit) const
    {
        for (const Row& row : m_rows)
            visit(row.m_key);
    }

    /// The rows with these keys, in this order.
    CqFields only(std::initializer_list<std::string_view> keys) const
    {
        std::vector<Row> rows;
        for (const std::string_view key : keys) {
            const auto row = std::find_if(m_rows.begin(), m_rows.end(),
                                          [key](const Row& row) { return row.m_key == key; });
            assert(row != m_rows.end() && "a key of this class");
            rows.push_back(*row);
        }
        return CqFields(std::move(rows));
    }

    /// All but the rows with these keys.
    CqFields without(std::initializer_list<std::string_view> keys) const
    {
        std::vector<Row> rows = m_rows;
        std::erase_if(rows, [keys](const Row& row) {
            return std::find(keys.begin(), keys.end(), row.m_key) != keys.end();
        });
        assert(rows.size() + keys.size() == m_rows.size() && "keys of this class");
        return CqFields(std::move(rows));
    }

    CqFields withSuffix(std::string_view suffix) const
    {
        std::vector<Row> rows = m_rows;
        for (Row& row : rows)
            row.m_key += suffix;
        return CqFields(std::move(rows));
    }

private:
    /// Never destroyed: a host may save its objects as late as from the destructor
    /// of a static one.
    const std::vector<Row>& m_rows;
};

#pragma once

#include "serialization/CqJsonObject.h"

#include <algorithm>
#include <cassert>
#include <concepts>
#include <functional>
#include <initializer_list>
#include <memory>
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

/// A list of nodes that somebody else owns, such as the rows of a legend.
template<class Member>
concept CqNodeList = std::is_pointer_v<typename Member::value_type>;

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
/// - A member that points at an object, or at a list of them, refers to parts of this one. Reading
///   never changes it (`CqParts` keeps it true), and only tells whether the text names them. With a setter,
///   the row does read: the setter gets what the text names, which may be null or no part.
/// - Entries whose members stand in the text as lists of one length have one row for all of them:
///   `{&CqPie::m_data, lists}`, with `CqEntryLists`.
/// - A class that reads, replays or resets other rows than it writes, or in another
///   order, lists those keys: `fields().only({"m_b", "m_a"})`. One whose values another
///   class writes under keys of its own gives them a suffix: `fields().withSuffix("_2")`.
///   Keep both in a static variable.
template<class T>
class CqFields
{
    /// How a row reaches its value. One class for each type of member and setter: four
    /// function objects in its place took a third of the time to compile a chart.
    class Access
    {
    public:
        virtual ~Access() = default;
        virtual void write(CqJsonObject& writer, const std::string& key, const T& object) const = 0;
        virtual bool read(CqJsonObject& reader, const std::string& key, T& object) const = 0;
        virtual void copy(T& object, const T& source) const = 0;
        /// As if a text had brought the value.
        virtual void assign(T& object, const T& source) const { copy(object, source); }
    };

    static bool hasList(CqJsonObject& reader, const std::string& key)
    {
        const bool isThere = reader.deserializeArrayBegin(key);
        reader.deserializeArrayEnd();
        return isThere;
    }

    template<class Owner, class Member>
    class StoredAccess : public Access
    {
    public:
        explicit StoredAccess(Member Owner::*member) : m_member(member) {}

        void write(CqJsonObject& writer, const std::string& key, const T& object) const override
        {
            if constexpr (CqOwnedField<Member>)
                writer.serializeObject(key, (object.*m_member).get());
            else if constexpr (std::is_pointer_v<Member>)
                writer.serializeObjectWeakRef(key, object.*m_member);
            else if constexpr (CqNodeList<Member>)
                writer.serializeObjectWeakRefList(key, object.*m_member);
            else
                writer.serializeValue(key, object.*m_member);
        }
        bool read(CqJsonObject& reader, const std::string& key, T& object) const override
        {
            if constexpr (CqOwnedField<Member>) {
                Member& owned = object.*m_member;
                owned.beginRead();
                const bool isComplete = reader.deserializeExistingObject(key, owned.get());
                reader.runAfterRead([&owned] { owned.endRead(); });
                return isComplete;
            } else if constexpr (std::is_pointer_v<Member>) {
                return reader.deserializeRefersTo(key, object.*m_member);
            } else if constexpr (CqNodeList<Member>) {
                return hasList(reader, key);
            } else {
                return reader.deserializeValue(key, object.*m_member);
            }
        }
        void copy(T& object, const T& source) const override
        {
            if constexpr (CqOwnedField<Member>)
                (object.*m_member).copyFrom(source.*m_member);
            else if constexpr (!std::is_pointer_v<Member> && !CqNodeList<Member>)
                object.*m_member = source.*m_member;
        }

    private:
        Member Owner::*m_member;
    };

    /// `Getter` is a member or a function that gives the value.
    template<class Getter, class Setter>
    class SetterAccess : public Access
    {
    public:
        SetterAccess(Getter getter, Setter setter) : m_getter(getter), m_setter(setter) {}

        void write(CqJsonObject& writer, const std::string& key, const T& object) const override
        {
            if constexpr (std::is_pointer_v<Value>)
                writer.serializeObjectWeakRef(key, get(object));
            else if constexpr (CqNodeList<Value>)
                writer.serializeObjectWeakRefList(key, get(object));
            else
                writer.serializeValue(key, get(object));
        }
        bool read(CqJsonObject& reader, const std::string& key, T& object) const override
        {
            if constexpr (std::is_pointer_v<Value>) {
                Value named = nullptr;
                if (!reader.deserializeObjectWeakRef(key, named) && !reader.deserializeIsNull(key))
                    return false;
                std::invoke(m_setter, object, named);
                return get(object) == named;
            } else if constexpr (CqNodeList<Value>) {
                Value named;
                const bool isComplete = reader.deserializeObjectWeakRefList(key, named);
                if (hasList(reader, key))
                    std::invoke(m_setter, object, named);
                return isComplete;
            } else {
                Value value = get(object); // a text may name only a part of it; the rest stays
                if (!reader.deserializeValue(key, value))
                    return false;
                std::invoke(m_setter, object, value);
                return true;
            }
        }
        void copy(T& object, const T& source) const override
        {
            if constexpr (std::is_member_object_pointer_v<Getter>)
                object.*m_getter = source.*m_getter;
            else
                assign(object, source);
        }
        void assign(T& object, const T& source) const override
        {
            if constexpr (!std::is_pointer_v<Value> && !CqNodeList<Value>) {
                Value value = get(source);
                std::invoke(m_setter, object, value);
            }
        }

    private:
        using Value = std::remove_cvref_t<std::invoke_result_t<Getter, T&>>;

        /// Getters of nodes are virtual functions of the host's interface, and not const.
        decltype(auto) get(const T& object) const { return std::invoke(m_getter, const_cast<T&>(object)); }

        Getter m_getter;
        Setter m_setter;
    };

    template<class Owner, class Entries, class Entry>
    class ListsAccess : public Access
    {
    public:
        ListsAccess(Entries Owner::*entries, const CqEntryLists<Entry>& lists)
            : m_entries(entries), m_lists(lists)
        {
        }

        void write(CqJsonObject& writer, const std::string&, const T& object) const override
        {
            m_lists.serialize(writer, object.*m_entries);
        }
        bool read(CqJsonObject& reader, const std::string&, T& object) const override
        {
            return m_lists.deserialize(reader, object.*m_entries);
        }
        void copy(T& object, const T& source) const override { object.*m_entries = source.*m_entries; }

    private:
        Entries Owner::*m_entries;
        CqEntryLists<Entry> m_lists;
    };

public:
    class Row
    {
    public:
        template<class Owner, class Member>
        Row(std::string key, Member Owner::*member) requires(!std::is_function_v<Member>)
            : m_key(std::move(key)), m_access(std::make_shared<StoredAccess<Owner, Member>>(member))
        {
        }

        template<class Owner, class Member, class Setter>
        Row(std::string key, Member Owner::*member, Setter setter) requires(!std::is_function_v<Member>)
            : m_key(std::move(key)),
              m_access(std::make_shared<SetterAccess<Member Owner::*, Setter>>(member, setter))
        {
        }

        template<class Getter, class Setter>
        Row(std::string key, Getter getter, Setter setter) requires(!std::is_member_object_pointer_v<Getter>)
            : m_key(std::move(key)), m_access(std::make_shared<SetterAccess<Getter, Setter>>(getter, setter))
        {
        }

        /// Has no key.
        template<class Owner, class Entries, class Entry>
        Row(Entries Owner::*entries, const CqEntryLists<Entry>& lists)
            : m_access(std::make_shared<ListsAccess<Owner, Entries, Entry>>(entries, lists))
        {
        }

    private:
        friend class CqFields;

        std::string m_key;
        std::shared_ptr<const Access> m_access; ///< shared with the rows of other tables
    };

    CqFields(std::initializer_list<Row> rows) : CqFields(std::vector<Row>(rows)) {}
    explicit CqFields(std::vector<Row> rows) : m_rows(*new std::vector<Row>(std::move(rows))) {}

    /// Writes every row into the text that `writer` is writing.
    void serialize(CqJsonObject& writer, const T& object) const
    {
        for (const Row& row : m_rows)
            row.m_access->write(writer, row.m_key, object);
    }

    /// Reads every row that the text holds. True when it held them all. Touches
    /// nothing, and gives false, once the object being read has died of a setter.
    bool deserialize(CqJsonObject& reader, T& object) const
    {
        bool isComplete = true;
        for (const Row& row : m_rows) {
            if (CqJsonObject::hasDiedInRead())
                return false;
            isComplete &= row.m_access->read(reader, row.m_key, object);
        }
        return isComplete && !CqJsonObject::hasDiedInRead();
    }

    /// Takes over the other object's values. No setter runs but those of rows that have
    /// a getter.
    void copy(T& object, const T& source) const
    {
        for (const Row& row : m_rows)
            row.m_access->copy(object, source);
    }

    /// The same through the setters, as if a text had brought the values.
    void assign(T& object, const T& source) const
    {
        for (const Row& row : m_rows)
            row.m_access->assign(object, source);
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

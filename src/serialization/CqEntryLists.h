#pragma once

#include "serialization/CqJsonObject.h"

#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

/// Entries that a text holds as lists of one length: a list for each field.
///
/// ```cpp
/// static const CqEntryLists<CqPlace> lists{{"m_x", &CqPlace::x}, {"m_names", &CqPlace::name}};
/// static const CqFields<CqMap> rows{..., {&CqMap::m_places, lists}, ...};
/// ```
///
/// The entries of a map are pairs; a field within one of their halves takes two members:
/// `{"m_names", &Entry::second, &CqPlace::name}`. Keep the table in a static variable.
template<class Entry>
class CqEntryLists
{
    class List
    {
    public:
        virtual ~List() = default;
        virtual void write(CqJsonObject& writer, const std::string& key,
                           const std::vector<Entry>& entries) const = 0;
        /// False, and nothing is read, unless there are as many values as entries. The first list
        /// says how many that are.
        virtual bool read(CqJsonObject& reader, const std::string& key, std::vector<Entry>& entries,
                          bool isFirst) const = 0;
    };

    /// `Stored` is what stands in the text.
    template<class Stored, class Field>
    class ListOf : public List
    {
    public:
        explicit ListOf(Field field) : m_field(field) {}

        void write(CqJsonObject& writer, const std::string& key,
                   const std::vector<Entry>& entries) const override
        {
            std::vector<Stored> values;
            values.reserve(entries.size());
            for (const Entry& entry : entries)
                values.push_back(static_cast<Stored>(std::invoke(m_field, entry)));
            writer.serializeVector(key, values);
        }
        bool read(CqJsonObject& reader, const std::string& key, std::vector<Entry>& entries,
                  bool isFirst) const override
        {
            std::vector<Stored> values;
            const bool isRead = reader.deserializeVector(key, values);
            if (isFirst)
                entries.resize(values.size());
            if (values.size() != entries.size())
                return false;
            for (std::size_t i = 0; i < values.size(); ++i) {
                auto& field = std::invoke(m_field, entries[i]);
                field = static_cast<std::remove_cvref_t<decltype(field)>>(values[i]);
            }
            return isRead;
        }

    private:
        Field m_field;
    };

public:
    class Column
    {
    public:
        template<class Value>
        Column(std::string key, Value Entry::*field) : Column(std::move(key), Type<Value>(), field)
        {
        }
        template<class Half, class Value>
        Column(std::string key, Half Entry::*half, Value Half::*field)
            : Column(
                std::move(key), Type<Value>(), [=](auto& entry) -> auto& { return entry.*half.*field; })
        {
        }

        /// For a field that texts hold as another type.
        template<class Stored, class Value>
        static Column as(std::string key, Value Entry::*field)
        {
            return Column(std::move(key), Type<Stored>(), field);
        }

    private:
        friend class CqEntryLists;

        template<class Stored>
        struct Type
        {
        };
        template<class Stored, class Field>
        Column(std::string key, Type<Stored>, Field field)
            : m_key(std::move(key)), m_list(std::make_shared<ListOf<Stored, Field>>(field))
        {
        }

        std::string m_key;
        std::shared_ptr<const List> m_list;
    };

    CqEntryLists(std::initializer_list<Column> columns) : m_columns(*new std::vector<Column>(columns)) {}

    /// `entries` is a vector or a map.
    template<class Entries>
    void serialize(CqJsonObject& writer, const Entries& entries) const
    {
        const std::vector<Entry> list(entries.begin(), entries.end());
        for (const Column& column : m_columns)
            column.m_list->write(writer, column.m_key, list);
    }

    /// Replaces the entries. Lists that are absent or of different lengths change nothing.
    template<class Entries>
    bool deserialize(CqJsonObject& reader, Entries& entries) const
    {
        std::vector<Entry> list;
        const std::size_t count = read(reader, list);
        const bool isRead = count == m_columns.size();
        if (isRead || (m_isOptional && count == 0 && list.empty()))
            entries = Entries(std::make_move_iterator(list.begin()), std::make_move_iterator(list.end()));
        return isRead;
    }

    /// The same, but absent lists mean that there are no entries.
    CqEntryLists optional() const
    {
        CqEntryLists lists = *this;
        lists.m_isOptional = true;
        return lists;
    }

private:
    /// Gives the count of lists that were read.
    std::size_t read(CqJsonObject& reader, std::vector<Entry>& list) const
    {
        std::size_t count = 0;
        for (const Column& column : m_columns)
            count += column.m_list->read(reader, column.m_key, list, &column == &m_columns.front());
        return count;
    }

    /// Never destroyed, like the rows of `CqFields`.
    const std::vector<Column>& m_columns;
    bool m_isOptional = false;
};

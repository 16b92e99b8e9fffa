#pragma once

#include "serialization/CqJsonObject.h"

#include <algorithm>
#include <string>
#include <type_traits>
#include <vector>

/// A value, or a whole vector, at its place in an object's JSON text.
///
/// Its text is the template that asks an object for this one member, or the
/// partial text that changes it; and it reads the object's answer. It lives for
/// one operation, and no text creates it.
template<class T>
class CqPropertyCell : public CqJsonObject
{
public:
    /// A vector's cell writes and reads all elements, the others one value.
    void setIsArray(bool isArray) { m_isArray = isArray; }
    /// The member names from the root down to the value.
    std::vector<std::string>& getKeyPath() { return m_keyPath; }
    std::vector<T>& getValues() { return m_values; }

    std::string customSerializeTypeID() override
    {
        return std::is_enum_v<T> ? "CqPropertyAccessorEnumObject" : "CqPropertyAccessorObject";
    }

    /// A single value that is missing counts as the zero of its type.
    void customSerialize() override
    {
        if (m_keyPath.empty())
            return;
        const std::size_t depth = m_keyPath.size() - 1;
        for (std::size_t i = 0; i < depth; ++i)
            serializeObjectBegin();
        if (m_isArray)
            serializeVector(m_keyPath.back(), m_values);
        else
            serializeValue<T>(m_keyPath.back(), m_values.empty() ? T{} : m_values.front());
        for (std::size_t i = depth; i-- > 0;)
            serializeObjectEnd(m_keyPath[i]);
    }

    /// Leaves the values that could be read, so none after a failed read of a
    /// single value.
    bool customDeserialize() override
    {
        if (m_keyPath.empty())
            return true;
        m_values.clear();
        // No member has an empty name, and to the readers it would name the
        // value that they stand in.
        if (std::find(m_keyPath.begin(), m_keyPath.end(), std::string()) != m_keyPath.end())
            return false;

        const std::size_t depth = m_keyPath.size() - 1;
        std::size_t entered = 0;
        bool isFound = true;
        while (isFound && entered < depth)
            isFound = deserializeObjectBegin(m_keyPath[entered++]);
        const bool isRead = isFound && readValues(m_keyPath.back());
        while (entered-- > 0)
            deserializeObjectEnd();
        return isRead;
    }

private:
    bool readValues(const std::string& key)
    {
        if (m_isArray)
            return deserializeVector(key, m_values);
        T value{};
        if (!deserializeValue(key, value))
            return false;
        m_values.push_back(std::move(value));
        return true;
    }

    bool m_isArray = false;
    std::vector<std::string> m_keyPath;
    std::vector<T> m_values;
};

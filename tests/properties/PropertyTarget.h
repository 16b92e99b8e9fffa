/*
 * Supplies the objects whose properties the tests read and write. PropertyTarget lists its plain
 * members in one static table that serialising and deserialising both walk, while parts, friends
 * and children go through calls of their own. TypedTarget does the same for a single type without
 * a table. Both hand themselves to their accessor base, and their members are public so that tests
 * can compare them directly.
 */
#pragma once

#include "properties/CqPropertyAccessor.h"
#include "serialization/CqFields.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

/// An object with members of every kind that is its own property target.
class PropertyTarget : public CqJsonObject, public CqPropertyAccessor
{
public:
    PropertyTarget() : CqPropertyAccessor(this) {}

    std::string customSerializeTypeID() override { return "PropertyTarget"; }
    void customSerialize() override
    {
        fields().serialize(*this, *this);
        serializeObject("m_part", m_part);
        // There is no member behind m_noPart and m_noFriend: they are null each time, so the
        // output also covers absent objects.
        serializeObject("m_noPart", nullptr);
        serializeObjectWeakRef("m_friend", m_friend);
        serializeObjectWeakRef("m_noFriend", nullptr);
        serializeObjectList("m_children", m_children);
    }
    bool customDeserialize() override
    {
        // Counted before anything is read, so a failing read counts as well.
        ++readCount;
        fields().deserialize(*this, *this);
        deserializeObject("m_part", m_part);
        // The list alone decides the result. Friends are written but not read back.
        return deserializeObjectList("m_children", m_children);
    }

    void setNumber(int value)
    {
        // Stored before the callback runs, so that onNumber already sees the new value. The
        // callback may be empty.
        m_number = value;
        if (onNumber)
            onNumber();
    }
    /// Accepts no other vector.
    void setFixedNumbers(const std::vector<int>&) {}

    int m_number = 7;
    std::string m_text = "seven";
    CqAlign m_align = CqAlign::Custom;
    CqRect m_rect{1, 2, 3, 4};
    CqTextProperty m_label;
    CqHintInfo m_hint;
    std::vector<int> m_numbers{1, 2, 3};
    // Its setter drops what it is given, so it leaves 1, 2, 3 in place.
    std::vector<int> m_fixedNumbers{1, 2, 3};
    std::vector<double> m_doubles;
    std::vector<CqAlign> m_aligns{CqAlign::Client};
    /// Looks like the handle of an object.
    long long m_forged = 1LL << 50;

    // This class deletes none of the objects behind these pointers.
    PropertyTarget* m_part = nullptr;
    PropertyTarget* m_friend = nullptr;
    std::vector<PropertyTarget*> m_children;

    std::function<void()> onNumber;
    int readCount = 0;

private:
    static const CqFields<PropertyTarget>& fields()
    {
        // Built once, on first use, and shared by all targets: the rows hold pointers to members,
        // not values.
        static const CqFields<PropertyTarget> rows{
            {"m_number", &PropertyTarget::m_number, &PropertyTarget::setNumber},
            {"m_text", &PropertyTarget::m_text},
            {"m_align", &PropertyTarget::m_align},
            {"m_rect", &PropertyTarget::m_rect},
            {"m_label", &PropertyTarget::m_label},
            {"m_hint", &PropertyTarget::m_hint},
            {"m_numbers", &PropertyTarget::m_numbers},
            {"m_fixedNumbers", &PropertyTarget::m_fixedNumbers, &PropertyTarget::setFixedNumbers},
            {"m_doubles", &PropertyTarget::m_doubles},
            {"m_aligns", &PropertyTarget::m_aligns},
            {"m_forged_PTR_", &PropertyTarget::m_forged},
        };
        return rows;
    }
};

/// Holds one value and one vector of the same type.
template<class T>
class TypedTarget : public CqJsonObject, public CqPropertyAccessor
{
public:
    TypedTarget() : CqPropertyAccessor(this) {}

    std::string customSerializeTypeID() override { return "TypedTarget"; }
    void customSerialize() override
    {
        serializeValue("m_value", value);
        serializeVector("m_values", values);
    }
    bool customDeserialize() override
    {
        // Read on a line of its own, so that a missing m_value doesn't keep the vector from being
        // read: && would skip its right side.
        const bool isValueRead = deserializeValue("m_value", value);
        return deserializeVector("m_values", values) && isValueRead;
    }

    T value{};
    std::vector<T> values;
};

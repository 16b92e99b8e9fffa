/*
 * Provides the objects that the serialization tests write and read back. TestObject passes the
 * same keys to its write and read hooks: plain members go through one shared table, owned objects
 * and weak references through separate calls. It deletes what it owns and leaves its friends
 * alone, and the alive counters let a test see whether objects were leaked. TestFactory turns a
 * type id from a text into one of the two classes.
 */
#pragma once

#include "serialization/CqFields.h"

#include <memory>
#include <string>
#include <vector>

/// A class with a member of each kind. The type id, the version and what a
/// factory creates can be chosen.
class TestObject : public CqJsonObject
{
public:
    explicit TestObject(std::string typeId = "Test") : typeId(std::move(typeId)) { ++alive; }
    ~TestObject() override
    {
        // Owned object and children are deleted here, the friends are not. One object must not
        // stand in both owned and children when this runs, or it would be deleted twice.
        --alive;
        delete owned;
        for (TestObject* child : children)
            delete child;
    }

    static const CqFields<TestObject>& fields()
    {
        // Built once, on the first call, and used for both directions, so a plain member added
        // here is written and read under the same key.
        static const CqFields<TestObject> rows{{"m_number", &TestObject::number},
                                               {"m_ratio", &TestObject::ratio},
                                               {"m_text", &TestObject::text},
                                               {"m_flag", &TestObject::flag},
                                               {"m_align", &TestObject::align},
                                               {"m_point", &TestObject::point},
                                               {"m_color", &TestObject::color},
                                               {"m_style", &TestObject::style},
                                               {"m_hint", &TestObject::hint},
                                               {"m_values", &TestObject::values},
                                               {"m_unsigned", &TestObject::unsignedValues}};
        return rows;
    }

    // Has to name the same keys as customDeserialize, or a member would be lost on the way back.
    void customSerialize() override
    {
        fields().serialize(*this, *this);
        serializeObject("m_owned", owned);
        serializeObjectList("m_children", children);
        serializeObjectWeakRef("m_friend", friendObject);
        serializeObjectWeakRefList("m_friends", friends);
    }
    std::string customSerializeTypeID() override { return typeId; }
    std::string customSerializeVersion() override { return version; }
    bool customDeserialize() override
    {
        // Combining with &= instead of && keeps reading the later members after an earlier one has
        // failed.
        bool isComplete = fields().deserialize(*this, *this);
        isComplete &= deserializeObject("m_owned", owned);
        isComplete &= deserializeObjectList("m_children", children);
        // Reading nested objects can run their onRead, which may delete this one; the references
        // and the callback below are then skipped.
        if (hasDiedInRead())
            return false;
        isComplete &= deserializeObjectWeakRef("m_friend", friendObject);
        isComplete &= deserializeObjectWeakRefList("m_friends", friends);
        // Runs last, when a test's callback can already see the members filled.
        if (onRead)
            onRead();
        return isComplete;
    }

    // The new child belongs to this object; the returned pointer is only valid as long as its
    // parent keeps it.
    TestObject* addChild(std::string childText = {}, std::string childType = "Test")
    {
        children.push_back(new TestObject(std::move(childType)));
        children.back()->text = std::move(childText);
        return children.back();
    }

    int number = 1;
    double ratio = 0.5;
    std::string text = "text";
    bool flag = false;
    CqAlign align = CqAlign::Client;
    CqPoint point{1, 2};
    CqColor color{1, 2, 3, 0.5};
    CqTextProperty style;
    CqHintInfo hint;
    std::vector<double> values;
    std::vector<unsigned long long> unsignedValues;
    TestObject* owned = nullptr;
    std::vector<TestObject*> children;
    TestObject* friendObject = nullptr;
    std::vector<TestObject*> friends;

    std::string typeId;
    std::string version;
    std::function<void()> onRead;

    // Being inline, this is one counter for all test sources that include the header.
    inline static int alive = 0;
};

/// Another class, which no list of TestObject can hold.
class StrangerObject : public CqJsonObject
{
public:
    StrangerObject() { ++alive; }
    ~StrangerObject() override { --alive; }
    void customSerialize() override {}
    std::string customSerializeTypeID() override { return "Stranger"; }
    bool customDeserialize() override { return true; }

    inline static int alive = 0;
};

/// Creates "Test" and "Stranger"; "Fixed" is a type that no text can create.
class TestFactory : public CqJsonObjectFactory
{
protected:
    CqJsonObject* customCreate(const std::string& typeId) override
    {
        // Each call makes a new object, and an id other than these two gives null.
        if (typeId == "Test")
            return new TestObject;
        return typeId == "Stranger" ? new StrangerObject : nullptr;
    }
};

#pragma once

#include "serialization/CqJsonObjectFactory.h"
#include "serialization/CqJsonParserEngine.h"

#include <functional>
#include <stack>
#include <string>
#include <string_view>
#include <vector>

/// One value of a parsed text that is being read; none after a begin that found
/// nothing.
class CqJsonValue
{
public:
    explicit CqJsonValue(const rapidjson::Value* value) : m_value(value) {}

    const rapidjson::Value* value() const { return m_value; }

    /// The empty key names the value itself. Null when there is no such member.
    const rapidjson::Value* member(std::string_view key)
    {
        if (key.empty() || !m_value)
            return m_value;
        if (!m_value->IsObject())
            return nullptr;
        // Classes read their keys in the order in which they write them, so the
        // next member is nearly always the wanted one.
        const rapidjson::SizeType count = m_value->MemberCount();
        for (rapidjson::SizeType i = 0; i < count; ++i) {
            const rapidjson::SizeType index = m_next + i < count ? m_next + i : m_next + i - count;
            const auto member = m_value->MemberBegin() + index;
            if (cqJsonText(member->name) != key)
                continue;
            m_next = index + 1 < count ? index + 1 : 0;
            return &member->value;
        }
        return nullptr;
    }

private:
    const rapidjson::Value* m_value;
    rapidjson::SizeType m_next = 0;
};

/// The read of one object: where in the text it stands, and what serves it.
class CqJsonReader
{
public:
    /// `outer` is the same object's read that this one interrupts, if any.
    CqJsonReader(CqJsonObjectFactory* factory, CqJsonObjectUseCase useCase, const rapidjson::Value* root,
                 CqJsonReader* outer)
        : factory(factory), useCase(useCase), outer(outer), m_root(root)
    {
    }
    ~CqJsonReader()
    {
        while (!levels.empty())
            pop();
    }
    CqJsonReader(const CqJsonReader&) = delete;
    CqJsonReader& operator=(const CqJsonReader&) = delete;

    CqJsonObjectFactory* const factory; ///< may be null
    const CqJsonObjectUseCase useCase;
    CqJsonReader* const outer;
    bool isObjectDead = false; ///< it died while it was read
    bool isWriteByKeyPath = false;
    bool isAnswer = false; ///< to a key path: what is read takes only what is of its own type
    std::vector<std::function<void()>> endActions;
    /// Levels below the root, the current one on top. They are owned.
    std::stack<CqJsonValue*, std::vector<CqJsonValue*>> levels;

    CqJsonValue& current() { return levels.empty() ? m_root : *levels.top(); }
    void push(const rapidjson::Value* value) { levels.push(new CqJsonValue(value)); }
    void pop()
    {
        delete levels.top();
        levels.pop();
    }

private:
    CqJsonValue m_root;
};

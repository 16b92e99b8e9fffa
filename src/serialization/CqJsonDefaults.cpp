#include "serialization/CqJsonDefaults.h"

#include "serialization/CqJsonObject.h"
#include "serialization/CqJsonParserEngine.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

using Value = rapidjson::Value;

namespace
{

bool isReserved(std::string_view name)
{
    return name == "_typeID_" || name == "_ID_" || name == "_VER_" || name.ends_with("_WEAK_")
        || name.ends_with("_PTR_");
}

bool areEqual(const Value& a, const Value& b);

bool areEqualObjects(const Value& a, const Value& b)
{
    return a.MemberCount() == b.MemberCount()
        && std::all_of(b.MemberBegin(), b.MemberEnd(), [&a](const auto& member) {
               const auto twin = a.FindMember(member.name);
               return !isReserved(cqJsonText(member.name)) && twin != a.MemberEnd()
                   && areEqual(twin->value, member.value);
           });
}

/// Numbers compare by value. An object that holds an id or a reference equals
/// nothing: it is somebody, not a setting.
bool areEqual(const Value& a, const Value& b)
{
    if (a.GetType() != b.GetType())
        return false;
    if (a.IsObject())
        return areEqualObjects(a, b);
    if (a.IsArray())
        return std::equal(a.Begin(), a.End(), b.Begin(), b.End(), areEqual);
    return a == b;
}

} // namespace

/// Walks a written text with the parsed defaults of each type at hand.
///
/// Who reads the text may read an object into a part that its new owner has already, whose values aren't
/// those of a new object: a title is large. So with each object go its `likes`, all those of its type that
/// stand in its place in new owners. Which of them it will meet, only the owner knows.
class CqDefaultsRemover
{
public:
    explicit CqDefaultsRemover(CqJsonObjectFactory& factory) : m_factory(factory) {}

    void clean(Value& object, const std::string& typeId) { clean(object, typeId, {}); }

private:
    using Values = std::vector<const Value*>;

    void clean(Value& object, const std::string& typeId, Values likes)
    {
        const rapidjson::Document& defaults = defaultsOf(typeId);
        if (defaults.IsObject())
            likes.push_back(&defaults);
        for (auto& member : object.GetObject())
            cleanOwned(member.value, membersOf(likes, member.name));
        if (!defaults.IsObject())
            return;
        for (const auto& standard : defaults.GetObject()) {
            const auto member = object.FindMember(standard.name);
            if (isReserved(cqJsonText(standard.name)) || member == object.MemberEnd())
                continue;
            const Values standards = membersOf(likes, standard.name);
            if (standards.size() == likes.size() && std::ranges::all_of(standards, [&](auto* value) {
                    return areEqual(member->value, *value);
                }))
                object.EraseMember(member);
        }
    }

    void cleanOwned(Value& value, const Values& likes)
    {
        if (value.IsArray()) {
            const Values elements = elementsOf(likes);
            for (Value& element : value.GetArray())
                cleanOwned(element, elements);
        } else if (value.IsObject()) {
            const auto type = value.FindMember("_typeID_");
            if (type != value.MemberEnd() && type->value.IsString())
                clean(value, type->value.GetString(), ofType(likes, type->value));
            else
                for (auto& member : value.GetObject())
                    cleanOwned(member.value, membersOf(likes, member.name));
        }
    }

    static Values membersOf(const Values& objects, const Value& name)
    {
        Values members;
        for (const Value* object : objects)
            if (object->IsObject())
                if (const auto member = object->FindMember(name); member != object->MemberEnd())
                    members.push_back(&member->value);
        return members;
    }
    static Values elementsOf(const Values& arrays)
    {
        Values elements;
        for (const Value* array : arrays)
            if (array->IsArray())
                for (const Value& element : array->GetArray())
                    elements.push_back(&element);
        return elements;
    }
    static Values ofType(const Values& objects, const Value& typeId)
    {
        Values found;
        for (const Value* object : objects)
            if (const Values types = membersOf({object}, Value("_typeID_"));
                !types.empty() && *types[0] == typeId)
                found.push_back(object);
        return found;
    }

    const rapidjson::Document& defaultsOf(const std::string& typeId)
    {
        std::unique_ptr<rapidjson::Document>& defaults = m_defaults[typeId];
        if (!defaults) {
            defaults = std::make_unique<rapidjson::Document>();
            const std::unique_ptr<CqJsonObject> fresh(m_factory.create(typeId));
            if (fresh)
                defaults->Parse<cqJsonParseFlags>(fresh->writeAsDefaults().c_str());
        }
        return *defaults;
    }

    CqJsonObjectFactory& m_factory;
    std::map<std::string, std::unique_ptr<rapidjson::Document>> m_defaults;
};

std::string cqWithoutDefaults(const std::string& text, CqJsonObject& root, CqJsonObjectFactory& factory)
{
    rapidjson::Document document;
    document.Parse<cqJsonParseFlags>(text.c_str());
    // The root's type is asked, not read: a template may have kept it out.
    CqDefaultsRemover(factory).clean(document, root.customSerializeTypeID());
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    document.Accept(writer);
    return {buffer.GetString(), buffer.GetSize()};
}

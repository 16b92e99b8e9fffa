#include "serialization/CqJsonDefaults.h"

#include "serialization/CqJsonObject.h"
#include "serialization/CqJsonParserEngine.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <map>
#include <memory>
#include <string_view>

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
class CqDefaultsRemover
{
public:
    explicit CqDefaultsRemover(CqJsonObjectFactory& factory) : m_factory(factory) {}

    void clean(Value& object, const std::string& typeId)
    {
        for (auto& member : object.GetObject())
            cleanOwned(member.value);
        const rapidjson::Document& defaults = defaultsOf(typeId);
        if (!defaults.IsObject())
            return;
        for (const auto& standard : defaults.GetObject()) {
            const auto member = object.FindMember(standard.name);
            if (!isReserved(cqJsonText(standard.name)) && member != object.MemberEnd()
                && areEqual(member->value, standard.value))
                object.EraseMember(member);
        }
    }

private:
    void cleanOwned(Value& value)
    {
        if (value.IsArray()) {
            for (Value& element : value.GetArray())
                cleanOwned(element);
        } else if (value.IsObject()) {
            const auto type = value.FindMember("_typeID_");
            if (type != value.MemberEnd() && type->value.IsString())
                clean(value, type->value.GetString());
            else
                for (auto& member : value.GetObject())
                    cleanOwned(member.value);
        }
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

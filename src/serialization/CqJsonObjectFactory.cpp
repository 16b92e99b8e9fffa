/*
 * Keeps the state that one JSON read or write needs beside the text. For a read, objects are
 * created by type id and registered by id, so that references find them; beginRead and endRead
 * bracket each read and stack the tables, so that an inner read doesn't disturb the one it
 * interrupts. For a write, the key paths of a template are gathered first, and then
 * serializePropertyBegin and serializePropertyEnd keep the current path, which
 * hasKeyInJsonTemplate looks up. The id counter is shared by all factories of the process.
 */
#include "serialization/CqJsonObjectFactory.h"

#include "serialization/CqFormerTypeId.h"
#include "serialization/CqJsonObject.h"
#include "serialization/CqJsonParserEngine.h"

#include <atomic>
#include <cassert>
#include <utility>

namespace
{

/// The last id given out or the highest one read, in the whole process.
std::atomic<long long> lastObjectId{0};

/// Ids above this are somebody's own numbers: following them could overflow the
/// counter, while ours would take centuries to get there.
constexpr long long highestFollowedId = 1LL << 62;

constexpr std::string_view typeKey = "_typeID_:";

// Lengths that differ by a multiple of 64 share a bit, for example 6 and 70. A set bit therefore
// means "perhaps", a clear one "certainly not".
std::uint64_t lengthBit(std::size_t length)
{
    return std::uint64_t{1} << (length % 64);
}

const std::unordered_map<std::string_view, CqJsonObject* (*)()>& creators()
{
    // Built once, on the first call, and not deleted, so objects that are destroyed at program
    // exit can still look up a type.
    static const auto* const byTypeId = [] {
        auto* const map = new std::unordered_map<std::string_view, CqJsonObject* (*)()>;
        // If a type id occurs twice, emplace keeps the first entry. The keys are views, so the
        // texts of the table must outlive the map.
        for (const CqObjectType& type : cqObjectTypes())
            map->emplace(type.typeId, type.create);
        return map;
    }();
    return *byTypeId;
}

} // namespace

long long CqJsonObjectFactory::obtainLastObjectID()
{
    // The increment is atomic and comes before the value is taken: the first id is 1, and two
    // threads don't get the same one.
    return m_generateUniqueLastObjectID ? ++lastObjectId : 0;
}

CqJsonObject* CqJsonObjectFactory::customCreate(const std::string& typeId)
{
    const auto found = creators().find(typeId);
    return found == creators().end() ? nullptr : found->second();
}

// Objects read so far.

void CqJsonObjectFactory::registerDeserializedObject(long long id, CqJsonObject* object)
{
    if (id == 0)
        return;
    // Lifts the counter to the id that was read, so that new ids don't collide with it: with the
    // counter at 5, reading id 9 makes the next new id 10.
    if (m_generateUniqueLastObjectID && id <= highestFollowedId) {
        long long last = lastObjectId;
        // A failed exchange loads the current counter into last. If another thread has set it to
        // 12 meanwhile, the loop ends for id 9, and the counter doesn't go back.
        while (last < id && !lastObjectId.compare_exchange_weak(last, id)) {
        }
    }
    m_deserializedObjects.add(id, object);
}

void CqJsonObjectFactory::registerPresentObject(long long id, CqJsonObject* object)
{
    if (id != 0 && !m_deserializedObjects.find(id))
        m_deserializedObjects.add(id, object);
}

bool CqJsonObjectFactory::obtainDeserializedObject(long long id, CqJsonObject** object) const
{
    CqJsonObject* found = m_deserializedObjects.find(id);
    // The innermost read answers first, then the reads it interrupts, from the latest to the
    // earliest. The front entry, with all reads that have ended, is asked last.
    for (auto outer = m_outerObjects.rbegin(); !found && outer != m_outerObjects.rend(); ++outer)
        found = outer->find(id);
    if (found)
        *object = found;
    return found != nullptr;
}

void CqJsonObjectFactory::beginRead()
{
    // The first call puts the table of ended reads at the front; a nested call puts the table of
    // the interrupted read behind it. Either way the new read starts with an empty table.
    m_outerObjects.push_back(std::exchange(m_deserializedObjects, {}));
}

void CqJsonObjectFactory::endRead()
{
    // To those that have ended: the ids of an interrupted read stay its own.
    m_outerObjects.front().takeOver(std::move(m_deserializedObjects));
    // With a single read, back is also front, so the table that has just taken the ids over
    // becomes current again. With a nested one, the interrupted read gets its own table back.
    m_deserializedObjects = std::move(m_outerObjects.back());
    m_outerObjects.pop_back();
}

void CqJsonObjectFactory::ObjectsById::add(long long id, CqJsonObject* object)
{
    m_added.emplace_back(id, object);
}

CqJsonObject* CqJsonObjectFactory::ObjectsById::find(long long id)
{
    // Entries that were only appended go into the table now, so a read without references doesn't
    // pay for hashing.
    sort();
    const auto found = m_objects.find(id);
    return found == m_objects.end() ? nullptr : found->second.get();
}

void CqJsonObjectFactory::ObjectsById::sort()
{
    // Later entries overwrite earlier ones, but dead ones are skipped: if A and then B were added
    // under id 7 and B has died since, A stays reachable.
    for (const auto& [id, added] : m_added)
        if (added)
            m_objects[id] = added;
    m_added.clear();
}

void CqJsonObjectFactory::ObjectsById::takeOver(ObjectsById later)
{
    if (m_added.empty() && m_objects.empty()) { // most factories read once
        *this = std::move(later);
        return;
    }
    sort();
    later.sort();
    // For an id that both hold, the live object of the later read wins; a dead one doesn't
    // displace what is here.
    for (const auto& [id, object] : later.m_objects)
        if (object)
            m_objects[id] = object;
}

void CqJsonObjectFactory::offerObject(const CqJsonObject& owner, long long id, CqJsonObject* object)
{
    if (object)
        m_offeredObjects.emplace(std::pair(&owner, id), object);
    else
        m_offeredObjects.erase({&owner, id});
}

CqJsonObject* CqJsonObjectFactory::takeOfferedObject(const CqJsonObject& owner, long long id,
                                                     const std::string& typeId)
{
    // A multimap keeps entries with equal keys in the order of insertion, which is what gives out
    // several offers of one id first come, first served.
    const auto [begin, end] = m_offeredObjects.equal_range({&owner, id});
    for (auto offer = begin; offer != end; ++offer) {
        CqJsonObject* const object = offer->second.get();
        const std::string own = object ? object->customSerializeTypeID() : std::string();
        // An offer also fits when the text names the type by the id that cqFormerTypeId gives for
        // the object's own. Dead objects and other types stay in the map and are passed over.
        if (!object || (own != typeId && cqFormerTypeId(own) != typeId))
            continue;
        // Erasing invalidates the iterator, so the loop must be left right after it.
        m_offeredObjects.erase(offer);
        return object;
    }
    return nullptr;
}

// The template filter.

/// Gathers the dotted path of every key in a template. An object with a type puts
/// a piece of its own into the paths below it.
class CqTemplateKeyCollector
{
public:
    explicit CqTemplateKeyCollector(CqJsonObjectFactory& factory) : m_factory(factory) {}

    void collect(const rapidjson::Value& value, const std::string& prefix, bool isRoot)
    {
        // Elements get the path of their array, without an index: {"a":[{"b":1}]} yields the paths
        // a and a.b.
        if (value.IsArray())
            for (const rapidjson::Value& element : value.GetArray())
                collect(element, prefix, false);
        if (!value.IsObject())
            return;
        // The root's type adds nothing to the paths.
        const std::string path = isRoot ? prefix : enterType(value, prefix);
        for (const auto& member : value.GetObject()) {
            const std::string name(cqJsonText(member.name));
            const std::string full = path.empty() ? name : path + "." + name;
            m_factory.addTemplateKeyPath(full);
            collect(member.value, full, false);
        }
    }

private:
    std::string enterType(const rapidjson::Value& object, const std::string& prefix)
    {
        std::string type;
        for (const auto& member : object.GetObject())
            if (member.name == "_typeID_")
                type = member.value.IsString() ? member.value.GetString() : "";
        if (type.empty())
            return prefix;
        // In the properties use case the type is left out, so one template path fits objects of
        // any type. serializePropertyBegin must shorten its keys in the same way, or the paths
        // wouldn't match.
        const bool isAnyType = m_factory.getUseCase() == CqJsonObjectUseCase::Properties;
        const std::string path = prefix + "." + std::string(typeKey) + (isAnyType ? "" : type);
        m_factory.addTemplateKeyPath(path);
        return path;
    }

    CqJsonObjectFactory& m_factory;
};

void CqJsonObjectFactory::registerSerializeJsonTemplate(const std::string& templateText)
{
    // Taking c_str() ends the copy at the first null character, if the text holds one.
    std::string buffer = templateText.c_str();
    rapidjson::Document document;
    if (cqParseJson(buffer, document))
        CqTemplateKeyCollector(*this).collect(document, std::string(), true);
}

void CqJsonObjectFactory::addTemplateKeyPath(const std::string& path)
{
    m_templateKeyPaths.insert(path);
    m_templatePathLengths |= lengthBit(path.size());
}

void CqJsonObjectFactory::serializePropertyBegin(const std::string& key)
{
    // The length is noted even for an empty key, since serializePropertyEnd removes one entry per
    // call. With path a and key b, 1 is noted, the path becomes a.b, and the end cuts it back to
    // a.
    m_joinedLengths.push_back(m_joinedPath.size());
    if (key.empty())
        return; // An array's element has no name.
    if (!m_joinedPath.empty())
        m_joinedPath += '.';
    const bool isAnyType = m_useCase == CqJsonObjectUseCase::Properties && key.starts_with(typeKey);
    m_joinedPath += isAnyType ? typeKey : std::string_view(key);
}

void CqJsonObjectFactory::serializePropertyEnd()
{
    assert(!m_joinedLengths.empty() && "one end for each begin");
    m_joinedPath.resize(m_joinedLengths.back());
    m_joinedLengths.pop_back();
}

bool CqJsonObjectFactory::hasKeyInJsonTemplate(const std::string& key) const
{
    if (key.empty() || m_templateKeyPaths.empty())
        return true;
    if (m_useCase == CqJsonObjectUseCase::Properties && key.starts_with(typeKey))
        return true;
    // The bit test spares most lookups the hashing of the path. It may pass wrongly, as for a path
    // of 6 characters when one of 70 is registered, so the set has the last word.
    return (m_templatePathLengths & lengthBit(m_joinedPath.size()))
        && m_templateKeyPaths.contains(m_joinedPath);
}

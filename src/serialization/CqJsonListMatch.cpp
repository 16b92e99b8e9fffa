/*
 * Pairs each element of a text's list, given as an id and a type id, with an object, and sorts the
 * remaining present objects into kept and removed. `cqMatchJsonList` first asks for offered
 * objects, then lets `PresentObjects` index the present ones and hand each out at most once, and
 * creates what is still missing. Because creating may change the host's list, the index is built
 * anew and all elements are filled again after each round. What is free at the end is then judged.
 */
#include "serialization/CqJsonListMatch.h"

#include "serialization/CqFormerTypeId.h"

#include <algorithm>
#include <map>
#include <memory>
#include <unordered_map>
#include <unordered_set>
#include <utility>

namespace
{

/// The present objects, each of which can be taken once.
class PresentObjects
{
public:
    PresentObjects(const std::vector<CqJsonObject*>& objects,
                   const std::function<std::pair<long long, long long>(const CqJsonObject&)>& idsOf)
    {
        for (CqJsonObject* object : objects) {
            if (!object)
                continue;
            const auto [id, formerId] = idsOf(*object);
            // One id above zero is enough to have the whole list matched by id.
            m_hasIds |= id > 0;
            if (formerId != 0 && formerId != id)
                m_byFormerId.emplace(formerId, m_entries.size());
            m_entries.push_back({object, id, object->customSerializeTypeID()});
        }
        // Runs backwards so that `m_byId` ends at the lowest index and each chain follows the
        // list's order. With ids 5, 7, 5 the map holds index 2 for id 5 first, then 0, and entry 0
        // links to 2.
        for (std::size_t i = m_entries.size(); i-- > 0;) {
            const auto [first, isNew] = m_byId.emplace(m_entries[i].id, i);
            if (!isNew)
                m_entries[i].nextWithId = std::exchange(first->second, i);
        }
        // An object stands under its own type and under its former one: a CqCircle is also found
        // by an element that says CqObject.
        for (std::size_t i = 0; i < m_entries.size(); ++i) {
            m_byType[m_entries[i].typeId].push_back(i);
            if (const std::string former = cqFormerTypeId(m_entries[i].typeId); !former.empty())
                m_byType[former].push_back(i);
        }
    }

    bool hasIds() const { return m_hasIds; }

    CqJsonObject* take(long long id, const std::string& typeId)
    {
        return m_hasIds ? takeById(id, typeId) : takeByType(typeId);
    }

    /// The first free one. A text from another session may use the same number for
    /// something else, so the type has to agree too.
    CqJsonObject* takeById(long long id, const std::string& typeId)
    {
        const auto found = m_byId.find(id);
        if (found == m_byId.end())
            return nullptr;
        // Who is taken at the front stays so: no search starts anew.
        std::size_t& first = found->second;
        while (first != none && m_entries[first].isTaken)
            first = m_entries[first].nextWithId;
        // A free object of another type is passed over but stays in the chain, since a later
        // element may ask for that type.
        for (std::size_t i = first; i != none; i = m_entries[i].nextWithId) {
            Entry& entry = m_entries[i];
            if (!entry.isTaken && isOfType(entry, typeId))
                return take(entry);
        }
        return nullptr;
    }

    /// Only once all that have the id itself are taken.
    CqJsonObject* takeByFormerId(long long id, const std::string& typeId)
    {
        const auto [begin, end] = m_byFormerId.equal_range(id);
        for (auto former = begin; former != end; ++former) {
            Entry& entry = m_entries[former->second];
            if (!entry.isTaken && isOfType(entry, typeId))
                return take(entry);
        }
        return nullptr;
    }

    /// The first free one.
    CqJsonObject* takeByType(const std::string& typeId)
    {
        // Who is taken stays so: no search starts anew.
        const std::vector<std::size_t>& indexes = m_byType[typeId];
        // Counts the indexes already passed for this type. An object taken under its other type
        // name gives null from `take` and is skipped.
        std::size_t& next = m_nextOfType[typeId];
        while (next < indexes.size())
            if (CqJsonObject* const object = take(m_entries[indexes[next++]]))
                return object;
        return nullptr;
    }

    static constexpr std::size_t none = static_cast<std::size_t>(-1);
    struct Entry
    {
        CqJsonObject* object;
        long long id;
        std::string typeId;
        std::size_t nextWithId = none;
        bool isTaken = false;
        bool isAddedSince = false;
    };
    const std::vector<Entry>& entries() const { return m_entries; }

    // Handles rather than pointers, because a new object may get the address of one that has died
    // meanwhile.
    std::unordered_set<long long> handles() const
    {
        std::unordered_set<long long> handles;
        for (const Entry& entry : m_entries)
            handles.insert(entry.object->obtainObjectHandle());
        return handles;
    }
    void noteAddedSince(const std::unordered_set<long long>& handles)
    {
        for (Entry& entry : m_entries)
            entry.isAddedSince = !handles.contains(entry.object->obtainObjectHandle());
    }

private:
    static bool isOfType(const Entry& entry, const std::string& typeId)
    {
        return entry.typeId == typeId || cqFormerTypeId(entry.typeId) == typeId;
    }
    static CqJsonObject* take(Entry& entry)
    {
        if (entry.isTaken)
            return nullptr;
        entry.isTaken = true;
        return entry.object;
    }

    std::vector<Entry> m_entries;
    std::unordered_map<long long, std::size_t> m_byId;
    std::multimap<long long, std::size_t> m_byFormerId;
    std::unordered_map<std::string, std::vector<std::size_t>> m_byType;
    std::unordered_map<std::string, std::size_t> m_nextOfType;
    bool m_hasIds = false;
};

bool isComplete(const std::vector<CqJsonObject*>& elements)
{
    return std::count(elements.begin(), elements.end(), nullptr) == 0;
}

/// The types of these objects that `create` could bring back.
std::unordered_set<std::string> findCreatable(const PresentObjects& objects,
                                              const std::function<CqJsonObject*(const std::string&)>& create)
{
    // Each type is tried once, and the object made for the trial is destroyed at once. Only the
    // type ids copied into the entries are read, since the host may have deleted the objects by
    // now.
    std::unordered_set<std::string> tried, creatable;
    for (const PresentObjects::Entry& entry : objects.entries())
        if (tried.insert(entry.typeId).second && std::unique_ptr<CqJsonObject>(create(entry.typeId)))
            creatable.insert(entry.typeId);
    return creatable;
}

} // namespace

std::vector<CqJsonObject*> CqJsonListMatch::list() const
{
    // Null elements are dropped, so positions here may differ from those in `elements`.
    std::vector<CqJsonObject*> objects;
    std::copy_if(elements.begin(), elements.end(), std::back_inserter(objects),
                 [](auto* object) { return object; });
    objects.insert(objects.end(), kept.begin(), kept.end());
    return objects;
}

CqJsonListMatch
cqMatchJsonList(const std::function<std::vector<CqJsonObject*>()>& present, const std::vector<long long>& ids,
                const std::vector<std::string>& typeIds,
                const std::function<std::pair<long long, long long>(const CqJsonObject&)>& idsOf,
                const std::function<CqJsonObject*(long long, const std::string&)>& takeOffered,
                const std::function<CqJsonObject*(const std::string&)>& create, bool replacesNew)
{
    // `typeIds` must be at least as long as `ids`. An offered object goes before any present one.
    std::vector<CqAlive<CqJsonObject>> newElements;
    for (std::size_t i = 0; i < ids.size(); ++i)
        newElements.emplace_back(takeOffered(ids[i], typeIds[i]));
    const auto fill = [&](PresentObjects& objects) {
        std::vector<CqJsonObject*> elements;
        for (std::size_t i = 0; i < ids.size(); ++i) {
            CqJsonObject* const element = newElements[i].get();
            elements.push_back(element ? element : objects.take(ids[i], typeIds[i]));
        }
        // A second pass lets an exact id win whatever the order. With one object of id 8 and
        // former id 3, elements 3 and 8 of its type leave it to 8; in a single pass, 3 would take
        // it first.
        for (std::size_t i = 0; i < ids.size(); ++i)
            if (!elements[i])
                elements[i] = objects.takeByFormerId(ids[i], typeIds[i]);
        return elements;
    };

    CqJsonListMatch match;
    PresentObjects objects(present(), idsOf);
    match.elements = fill(objects);
    // Created before anything is removed: what has no successor must stay. The host may take
    // away others meanwhile, which then need a successor, too.
    std::unordered_set<long long> former;
    if (!isComplete(match.elements))
        former = objects.handles();
    std::unordered_set<std::string> creatable;
    // Goes on until nothing is missing or a round creates nothing. One round may not do, as the
    // host can take away a present object that an element had found.
    for (bool isAnyCreated = true; isAnyCreated && !isComplete(match.elements);) {
        isAnyCreated = false;
        for (std::size_t i = 0; i < ids.size(); ++i)
            if (!match.elements[i])
                isAnyCreated |= static_cast<bool>(newElements[i] = create(typeIds[i]));
        // Done before `present` is asked again, since these trials run constructors too and may
        // change the host's list.
        if (!isAnyCreated)
            creatable = findCreatable(objects, create);
        objects = PresentObjects(present(), idsOf);
        objects.noteAddedSince(former);
        match.elements = fill(objects);
    }
    // The last resort for what can't be created is a free object of the same type, whatever its
    // id. In a list without ids, `fill` has tried this already.
    for (std::size_t i = 0; i < ids.size(); ++i)
        if (!match.elements[i])
            match.elements[i] = objects.takeByType(typeIds[i]);

    const bool isWhole = isComplete(match.elements);
    for (const PresentObjects::Entry& entry : objects.entries()) {
        if (entry.isTaken)
            continue;
        // While an element is still empty, only objects of types that `create` can make may go.
        // `creatable` is filled by then, because the loop ends incomplete only after a round
        // without success.
        const bool isReplaced =
            (replacesNew || objects.hasIds()) && (isWhole || creatable.contains(entry.typeId));
        // What the host added during the creation stays, even where its type would go.
        if (isReplaced && !entry.isAddedSince)
            match.removed.emplace_back(entry.object);
        else
            match.kept.push_back(entry.object);
    }
    return match;
}

#include "serialization/CqJsonListMatch.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

namespace
{

/// The present objects, each of which can be taken once.
class PresentObjects
{
public:
    PresentObjects(const std::vector<CqJsonObject*>& objects,
                   const std::function<long long(const CqJsonObject&)>& idOf)
    {
        for (CqJsonObject* object : objects) {
            if (!object)
                continue;
            const long long id = idOf(*object);
            m_hasIds |= id > 0;
            m_entries.push_back({object, id, object->customSerializeTypeID()});
        }
        for (std::size_t i = 0; i < m_entries.size(); ++i) {
            m_byId.emplace(m_entries[i].id, i);
            m_byType[m_entries[i].typeId].push_back(i);
        }
    }

    bool hasIds() const { return m_hasIds; }

    /// A text from another session may use the same number for something else,
    /// so the type has to agree too.
    CqJsonObject* takeById(long long id, const std::string& typeId)
    {
        const auto found = m_byId.find(id);
        if (found == m_byId.end() || m_entries[found->second].typeId != typeId)
            return nullptr;
        return take(m_entries[found->second]);
    }

    /// The first free one.
    CqJsonObject* takeByType(const std::string& typeId)
    {
        // Who is taken stays so: no search starts anew.
        const std::vector<std::size_t>& indexes = m_byType[typeId];
        std::size_t& next = m_nextOfType[typeId];
        while (next < indexes.size())
            if (CqJsonObject* const object = take(m_entries[indexes[next++]]))
                return object;
        return nullptr;
    }

    std::vector<CqJsonObject*> free() const
    {
        std::vector<CqJsonObject*> objects;
        for (const Entry& entry : m_entries)
            if (!entry.isTaken)
                objects.push_back(entry.object);
        return objects;
    }

private:
    struct Entry
    {
        CqJsonObject* object;
        long long id;
        std::string typeId;
        bool isTaken = false;
    };

    static CqJsonObject* take(Entry& entry)
    {
        if (entry.isTaken)
            return nullptr;
        entry.isTaken = true;
        return entry.object;
    }

    std::vector<Entry> m_entries;
    std::unordered_map<long long, std::size_t> m_byId;
    std::unordered_map<std::string, std::vector<std::size_t>> m_byType;
    std::unordered_map<std::string, std::size_t> m_nextOfType;
    bool m_hasIds = false;
};

} // namespace

std::vector<CqJsonObject*> CqJsonListMatch::list() const
{
    std::vector<CqJsonObject*> objects;
    std::copy_if(elements.begin(), elements.end(), std::back_inserter(objects),
                 [](auto* object) { return object; });
    objects.insert(objects.end(), kept.begin(), kept.end());
    return objects;
}

CqJsonListMatch
cqMatchJsonList(const std::vector<CqJsonObject*>& present, const std::vector<long long>& ids,
                const std::vector<std::string>& typeIds,
                const std::function<long long(const CqJsonObject&)>& idOf,
                const std::function<CqJsonObject*(long long, const std::string&)>& takeOffered,
                const std::function<CqJsonObject*(const std::string&)>& create)
{
    CqJsonListMatch match;
    PresentObjects objects(present, idOf);
    for (std::size_t i = 0; i < ids.size(); ++i) {
        CqJsonObject* element = takeOffered(ids[i], typeIds[i]);
        if (!element)
            element =
                objects.hasIds() ? objects.takeById(ids[i], typeIds[i]) : objects.takeByType(typeIds[i]);
        match.elements.push_back(element);
    }

    // Created before anything is removed: what has no successor must stay.
    for (std::size_t i = 0; i < ids.size(); ++i) {
        CqJsonObject*& element = match.elements[i];
        if (!element)
            element = create(typeIds[i]);
        if (!element)
            element = objects.takeByType(typeIds[i]);
    }

    const bool isComplete = std::count(match.elements.begin(), match.elements.end(), nullptr) == 0;
    std::unordered_map<std::string, bool> canCreate;
    const auto isReplaceable = [&](CqJsonObject& object) {
        const auto [type, isNew] = canCreate.try_emplace(object.customSerializeTypeID());
        if (isNew)
            type->second = std::unique_ptr<CqJsonObject>(create(type->first)) != nullptr;
        return type->second;
    };
    for (CqJsonObject* object : objects.free())
        if (objects.hasIds() && (isComplete || isReplaceable(*object)))
            match.removed.emplace_back(object);
        else
            match.kept.push_back(object);
    return match;
}

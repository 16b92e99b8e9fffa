#include "scene/CqParts.h"

#include "scene/CqRetirement.h"

#include <algorithm>

CqParts& CqParts::addFixed(Fixed part)
{
    m_fixed.push_back(std::move(part));
    return *this;
}

CqParts& CqParts::addDerived(std::function<std::vector<CqObject*>()> take)
{
    m_derived.push_back(std::move(take));
    return *this;
}

CqParts& CqParts::wired(std::function<void()> wire)
{
    m_wires.push_back(std::move(wire));
    return *this;
}

bool CqParts::areNamed() const
{
    return std::all_of(m_fixed.begin(), m_fixed.end(), [this](const Fixed& fixed) {
        CqJsonObject* named = nullptr;
        return fixed.key.empty()
            || (m_node.deserializeObjectWeakRef(fixed.key, named) && named == fixed.part());
    });
}

namespace
{

/// The objects of a text, each of which one part can be.
class Elements
{
public:
    explicit Elements(std::vector<CqJsonObject::PeekedObject> objects) : m_objects(std::move(objects)) {}

    /// 0 when there is none: an object without an id can't be told apart.
    long long takeById(long long id, const std::string& typeId)
    {
        return take([&](const auto& object) { return object.id == id && object.typeId == typeId; });
    }
    long long takeByType(const std::string& typeId, int depth)
    {
        return take([&](const auto& object) { return object.typeId == typeId && object.depth == depth; });
    }

private:
    template<class IsWanted>
    long long take(IsWanted isWanted)
    {
        const auto found = std::find_if(m_objects.begin(), m_objects.end(), [&](const auto& object) {
            return object.id != 0 && isWanted(object);
        });
        return found == m_objects.end() ? 0 : std::exchange(found->id, 0);
    }

    std::vector<CqJsonObject::PeekedObject> m_objects;
};

} // namespace

void CqParts::beforeRead(const std::string& key)
{
    unsigned long long count = 0;
    std::vector<long long> ids;
    std::vector<std::string> typeIds;
    m_isReading = m_node.deserializePeekObjectList(key, count, ids, typeIds);
    if (!m_isReading)
        return;
    retireDerived();
    findParts();
    findElements(key);
    for (const SetAside& aside : m_setAside) {
        aside.holder->removeChild(aside.part.get());
        if (aside.elementId != 0)
            m_node.offerObject(aside.elementId, aside.part.get());
    }
}

void CqParts::afterRead()
{
    if (!std::exchange(m_isReading, false))
        return;
    // In the order of their places, so that each place is right again.
    std::vector<SetAside> parts = std::exchange(m_setAside, {});
    std::stable_sort(parts.begin(), parts.end(),
                     [](const auto& a, const auto& b) { return a.index < b.index; });
    for (const SetAside& aside : parts) {
        if (!aside.part || aside.part->m_holder)
            continue;
        // Nobody read its element. Another list of this text may hold one with the same id.
        m_node.offerObject(aside.elementId, nullptr);
        CqObject* const holder = aside.holder ? aside.holder.get() : &m_node;
        holder->addChild(aside.part.get(), aside.index);
        holder->giveSpace(aside.part.get());
    }
    for (const auto& wire : m_wires)
        wire();
}

void CqParts::retireDerived()
{
    for (const auto& take : m_derived)
        for (CqObject* node : take())
            CqRetirement::retire(node);
}

/// The fixed parts that stand in the tree, and the nodes between them and the
/// composite: whoever points at a part counts on its surroundings, too.
void CqParts::findParts()
{
    m_setAside.clear();
    for (const Fixed& fixed : m_fixed) {
        std::string key = fixed.key;
        for (CqObject* part = fixed.part(); part && part != &m_node; part = part->m_holder)
            addPart(part, std::exchange(key, {}));
    }
}

void CqParts::addPart(CqObject* part, const std::string& key)
{
    const bool isKnown = std::any_of(m_setAside.begin(), m_setAside.end(),
                                     [part](const SetAside& aside) { return aside.part.get() == part; });
    if (isKnown || !part->standsBelow(&m_node))
        return;
    int depth = 0;
    for (const CqObject* above = part->m_holder; above != &m_node; above = above->m_holder)
        ++depth;
    const std::vector<CqObject*>& siblings = part->m_holder->m_children;
    const auto place = std::find(siblings.begin(), siblings.end(), part);
    m_setAside.push_back({part, key, part->m_holder, static_cast<int>(place - siblings.begin()), depth});
}

void CqParts::findElements(const std::string& key)
{
    Elements elements(m_node.deserializePeekObjectTree(key));
    // References first: what they name is no longer free for the others.
    for (SetAside& aside : m_setAside) {
        long long id = 0;
        if (!aside.key.empty() && m_node.deserializeInt64(aside.key + "_WEAK_", id))
            aside.elementId = elements.takeById(id, aside.part->customSerializeTypeID());
    }
    for (SetAside& aside : m_setAside)
        if (aside.elementId == 0)
            aside.elementId = elements.takeByType(aside.part->customSerializeTypeID(), aside.depth);
}

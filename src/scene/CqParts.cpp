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
        const auto found = std::find_if(m_objects.begin(), m_objects.end(),
                                        [&](const auto& object) { return object.id != 0 && isWanted(object); });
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

    Elements elements(m_node.deserializePeekObjectTree(key));
    const std::vector<Fixed> parts = present();
    std::vector<long long> partIds(parts.size());
    // References first: what they name is no longer free for the others.
    for (std::size_t i = 0; i < parts.size(); ++i) {
        long long id = 0;
        if (!parts[i].key.empty() && m_node.deserializeInt64(parts[i].key + "_WEAK_", id))
            partIds[i] = elements.takeById(id, parts[i].part()->customSerializeTypeID());
    }
    const auto depthOf = [this](CqObject* part) {
        int depth = 0;
        for (CqObject* above = part->m_holder; above != &m_node; above = above->m_holder)
            ++depth;
        return depth;
    };
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (partIds[i] == 0)
            partIds[i] = elements.takeByType(parts[i].part()->customSerializeTypeID(), depthOf(parts[i].part()));

    bool isForeign = false;
    for (std::size_t i = 0; i < parts.size(); ++i)
        isForeign |= partIds[i] != 0 && partIds[i] != parts[i].part()->getObjectId();
    if (isForeign)
        forgetOtherIds(m_node, parts);
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (partIds[i] != 0)
            parts[i].part()->setObjectId(partIds[i]);
        else
            setAside(parts[i].part());
}

void CqParts::afterRead()
{
    if (!std::exchange(m_isReading, false))
        return;
    for (const SetAside& aside : std::exchange(m_setAside, {})) {
        if (!aside.part)
            continue;
        CqObject* const holder = aside.holder ? aside.holder.get() : &m_node;
        holder->addChild(aside.part.get(), static_cast<int>(aside.index));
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
/// composite: a part would die with a container that the reader replaces.
std::vector<CqParts::Fixed> CqParts::present() const
{
    std::vector<Fixed> parts;
    const auto add = [&parts](CqObject* node, std::string key) {
        const auto isThere = [node](const Fixed& known) { return known.part() == node; };
        if (std::none_of(parts.begin(), parts.end(), isThere))
            parts.push_back({[node] { return node; }, std::move(key)});
    };
    for (const Fixed& fixed : m_fixed) {
        CqObject* const part = fixed.part();
        std::vector<CqObject*> above;
        for (CqObject* node = part; node && node != &m_node; node = node->m_holder)
            above.push_back(node);
        if (above.empty() || above.back()->m_holder != &m_node)
            continue;
        add(part, fixed.key);
        std::for_each(std::next(above.begin()), above.end(), [&add](CqObject* node) { add(node, {}); });
    }
    return parts;
}

void CqParts::setAside(CqObject* part)
{
    CqObject* const holder = part->m_holder;
    const auto place = std::find(holder->m_children.begin(), holder->m_children.end(), part);
    m_setAside.push_back({part, holder, static_cast<std::size_t>(place - holder->m_children.begin())});
    holder->removeChild(part);
}

/// In a text from another session a number that a present node has by chance means
/// somebody else.
void CqParts::forgetOtherIds(CqObject& node, const std::vector<Fixed>& parts)
{
    for (CqObject* child : node.m_children) {
        if (std::none_of(parts.begin(), parts.end(), [child](const Fixed& fixed) { return fixed.part() == child; }))
            child->setObjectId(0);
        forgetOtherIds(*child, parts);
    }
}

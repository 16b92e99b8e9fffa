/*
 * Keeps a composite's pointers valid while its children are read from a text. beforeRead retires
 * the derived nodes, notes where the fixed parts and the nodes around them stand, matches these
 * with elements of the text, and takes them out of the tree. afterRead puts back those still
 * without a holder, fills the pools from what has arrived, and runs the wires. The two share
 * m_setAside and m_isReading, so they must enclose the same read.
 */
#include "scene/CqParts.h"

#include "scene/CqObjectExtras.h"
#include "scene/CqRetirement.h"
#include "serialization/CqFormerTypeId.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

CqParts::~CqParts()
{
    // A part that has a holder again belongs to the tree; only those still aside are deleted here.
    for (const SetAside& aside : m_setAside)
        if (aside.part && !aside.part->m_holder)
            delete aside.part.get();
}

CqParts& CqParts::addFixed(Fixed part)
{
    m_fixed.push_back(std::move(part));
    return *this;
}

CqParts& CqParts::addDerived(std::function<Nodes()> take)
{
    m_derived.push_back(std::move(take));
    return *this;
}

CqParts& CqParts::addPool(Pool pool)
{
    m_pools.push_back(std::move(pool));
    return *this;
}

CqParts& CqParts::wired(std::function<void()> wire)
{
    m_wires.push_back(std::move(wire));
    return *this;
}

bool CqParts::areNamed() const
{
    const auto isReferredTo = [this](const Fixed& fixed) {
        // front() needs a list that isn't empty: a key comes only with the overload for a single
        // pointer, whose list has exactly one entry.
        return fixed.key.empty() || m_node.deserializeRefersTo(fixed.key, fixed.nodes().front());
    };
    const auto isListed = [this](const Pool& pool) {
        const bool isThere = pool.key.empty() || m_node.deserializeArrayBegin(pool.key);
        if (!pool.key.empty())
            m_node.deserializeArrayEnd();
        return isThere;
    };
    return std::all_of(m_fixed.begin(), m_fixed.end(), isReferredTo)
        && std::all_of(m_pools.begin(), m_pools.end(), isListed);
}

namespace
{

/// The objects of a text, each of which one part can be.
class Elements
{
public:
    explicit Elements(std::vector<CqJsonObject::PeekedObject> objects) : m_objects(std::move(objects)) {}

    /// Both look in the list of the object at the index `parent`, and give an index. An
    /// object without an id can't be told apart.
    std::optional<int> takeById(int parent, const std::string& typeId, long long id)
    {
        return take(parent, typeId, [id](const auto& object) { return object.id == id; });
    }
    std::optional<int> takeByType(int parent, const std::string& typeId)
    {
        return take(parent, typeId, [](const auto&) { return true; });
    }

    long long idOf(int index) const { return m_objects[index].id; }

private:
    template<class IsWanted>
    std::optional<int> take(int parent, const std::string& typeId, IsWanted isWanted)
    {
        const auto found = std::find_if(m_objects.begin(), m_objects.end(), [&](const auto& object) {
            return object.parent == parent && object.id != 0 && object.typeId == typeId && isWanted(object);
        });
        if (found == m_objects.end())
            return std::nullopt;
        // The entry itself has to stay, because objects name their parent by its index in this
        // list.
        found->typeId.clear(); // taken
        return static_cast<int>(found - m_objects.begin());
    }

    std::vector<CqJsonObject::PeekedObject> m_objects;
};

} // namespace

void CqParts::beforeRead(const std::string& key)
{
    unsigned long long count = 0;
    std::vector<long long> ids;
    std::vector<std::string> typeIds;
    m_isReading = m_node.readsObjects() && m_node.deserializePeekObjectList(key, count, ids, typeIds);
    if (!m_isReading)
        return;
    // All places and elements are settled before the first part leaves: each removal shifts the
    // indices of siblings and clears holders.
    retireDerived();
    findParts();
    findElements(key);
    for (const SetAside& aside : m_setAside) {
        const CqAlign align = aside.part->getAlign();
        // Comes before removeChild, which otherwise lets the pointer leave first and gives up if
        // that fails. Whether the pointer was over the part is already noted in isEntered.
        aside.part->forgetPointer();
        aside.holder->removeChild(aside.part.get());
        aside.part->setAlign(align); // some containers give it and take it back
        if (aside.elementId != 0)
            m_node.offerObject(*aside.holder.get(), aside.elementId, aside.part.get());
    }
}

void CqParts::afterRead()
{
    if (!std::exchange(m_isReading, false))
        return;
    // The order counts: the wires run last, when the fixed parts have their holders again and the
    // pools are filled.
    putBack();
    fillPools();
    for (const auto& wire : m_wires)
        wire();
}

bool CqParts::areChildrenInUse(const CqObject& holder)
{
    // Only the topmost node of a read is asked this. If its holder is reading objects too, the
    // node is just a piece of a larger read.
    if (!holder.readsObjects() || !holder.m_holder || holder.m_holder->readsObjects())
        return false;
    for (const CqObject* above = holder.m_holder; above; above = above->m_holder)
        if (above->m_extras && above->m_extras->parts && above->m_extras->parts->pointsInto(holder))
            return true;
    return false;
}

bool CqParts::isClosed(const CqObject& holder)
{
    for (const CqObject* above = holder.m_holder; above; above = above->m_holder)
        if (above->m_extras && above->m_extras->parts
            && std::ranges::any_of(above->m_extras->parts->m_closed,
                                   [&holder](const auto& closed) { return closed() == &holder; }))
            return true;
    return false;
}

bool CqParts::pointsInto(const CqObject& holder) const
{
    // A composite looks after its own parts, wherever it stands.
    const bool isComposite = holder.m_extras && holder.m_extras->parts;
    // The climb starts at the holder itself, so both the closed node and whatever stands below it
    // count. A closed pointer that is null matches nothing.
    const auto holds = [&holder](const auto& closed) {
        const CqObject* above = &holder;
        while (above && above != closed())
            above = above->m_holder;
        return above != nullptr;
    };
    if (!isComposite && std::ranges::any_of(m_closed, holds))
        return true;
    // Looking at direct children is enough, because the set also has the nodes between. If a part
    // stands in B, and B in A, a read of A finds its child B in the set.
    const std::unordered_set<const CqObject*> parts = obtainParts();
    return std::ranges::any_of(holder.m_children,
                               [&parts](const CqObject* child) { return parts.contains(child); });
}

void CqParts::retireDerived()
{
    // A taker made from a list empties it in the same call, so the composite no longer points at
    // these nodes when they are retired.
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
        for (CqObject* part : fixed.nodes()) {
            // The key belongs to the part alone: the first round hands it on and leaves an empty
            // one for the nodes above.
            std::string key = fixed.key;
            for (; part && part != &m_node; part = part->m_holder)
                addPart(part, std::exchange(key, {}));
        }
    }
}

void CqParts::addPart(CqObject* part, const std::string& key)
{
    // A node can turn up twice, as a part and as the surroundings of another. It keeps one entry,
    // which takes the key from whichever visit has one.
    const auto known = std::find_if(m_setAside.begin(), m_setAside.end(),
                                    [part](const SetAside& aside) { return aside.part.get() == part; });
    if (known != m_setAside.end()) {
        if (known->key.empty())
            known->key = key;
        return;
    }
    // Also makes the loop below end: from here on, the way up is sure to meet the composite.
    if (!part->standsBelow(&m_node))
        return;
    int depth = 0;
    for (const CqObject* above = part->m_holder; above != &m_node; above = above->m_holder)
        ++depth;
    const Nodes& siblings = part->m_holder->m_children;
    const auto place = std::find(siblings.begin(), siblings.end(), part);
    m_setAside.push_back(
        {part, key, part->m_holder, static_cast<int>(place - siblings.begin()), depth, part->m_isEntered});
}

/// Only under the element of the node that holds the part: elsewhere it would go with
/// whatever the text has put it into.
void CqParts::findElements(const std::string& key)
{
    Elements elements(m_node.deserializePeekObjectTree(key));
    std::unordered_map<const CqObject*, int> places{{&m_node, -1}}; // of the elements that are found
    std::vector<SetAside*> parts;
    for (SetAside& aside : m_setAside)
        parts.push_back(&aside);
    // Holders come before what they hold, since a part is looked for only under an element already
    // found for its holder. Being stable, the sort keeps the order of declaration within a level,
    // which decides between parts of one type.
    std::stable_sort(parts.begin(), parts.end(),
                     [](const SetAside* a, const SetAside* b) { return a->depth < b->depth; });

    const auto find = [&](SetAside& aside, auto take) {
        const auto holder = places.find(aside.holder.get());
        if (aside.elementId != 0 || holder == places.end())
            return;
        const std::string typeId = aside.part->customSerializeTypeID();
        std::optional<int> found = take(holder->second, typeId);
        // The former type name is tried only if the present one finds nothing.
        if (const std::string former = cqFormerTypeId(typeId); !found && !former.empty())
            found = take(holder->second, former);
        if (found) {
            aside.elementId = elements.idOf(*found);
            places[aside.part.get()] = *found;
        }
    };
    for (auto level = parts.begin(); level != parts.end();) {
        const auto end = std::find_if(
            level, parts.end(), [level](const SetAside* aside) { return aside->depth != (*level)->depth; });
        // References first: what they name is no longer free for the others.
        for (auto part = level; part != end; ++part) {
            long long id = 0;
            if (!(*part)->key.empty() && m_node.deserializeInt64((*part)->key + "_WEAK_", id))
                find(**part, [&](int parent, const std::string& typeId) {
                    return elements.takeById(parent, typeId, id);
                });
        }
        // Take two parts of one type in one holder, where the second has a key that refers to 7,
        // and the text lists 7 and 9. The second has taken 7 by now, so the first gets 9; in a
        // single pass it would have taken 7 itself.
        for (auto part = level; part != end; ++part)
            find(**part,
                 [&](int parent, const std::string& typeId) { return elements.takeByType(parent, typeId); });
        level = end;
    }
}

void CqParts::putBack()
{
    // In the order of their places, so that each place is right again.
    std::vector<SetAside> parts = std::exchange(m_setAside, {});
    // Depth plays no role here: a part may return to a holder that still stands aside itself and
    // follows in its own turn.
    std::stable_sort(parts.begin(), parts.end(),
                     [](const auto& a, const auto& b) { return a.index < b.index; });
    std::unordered_map<const CqObject*, const CqObject*> last; // part that each node holds
    for (const SetAside& aside : parts) {
        if (!aside.part)
            continue;
        // A part that the read has placed stays where it is, but still counts as the last one of
        // its holder for those that follow.
        if (!aside.part->m_holder) {
            // If the former holder has died during the read, the part goes directly under the
            // composite.
            CqObject* const holder = aside.holder ? aside.holder.get() : &m_node;
            // What else the text has brought may have moved the parts before this one on.
            const Nodes& siblings = holder->m_children;
            const auto before = std::find(siblings.begin(), siblings.end(), last[holder]);
            const int place = before == siblings.end() ? 0 : static_cast<int>(before - siblings.begin()) + 1;
            // Nobody read its element. Another list of this text may hold one with the same id.
            m_node.offerObject(*holder, aside.elementId, nullptr);
            // Never before the previous part: with a former index of 2 and the previous part now
            // at 4, it goes to 5. An index past the end appends.
            holder->addChild(aside.part.get(), std::max(place, aside.index));
            // addChild with an index hands out the holder's own space. This call lets a container
            // such as CqPanel replace it by that of its content.
            holder->giveSpace(aside.part.get());
        }
        last[aside.part->m_holder] = aside.part.get();
        if (aside.isEntered && aside.part->m_holder)
            aside.part->m_holder->noteEntered(aside.part.get());
    }
}

void CqParts::fillPools()
{
    for (const Pool& pool : m_pools) {
        CqObject* const holder = pool.holder();
        if (!holder)
            continue;
        // All children are candidates unless the text has a list under the key.
        Nodes found = holder->m_children;
        if (!pool.key.empty() && m_node.deserializeArrayBegin(pool.key))
            m_node.deserializeObjectWeakRefList(std::string(), found);
        if (!pool.key.empty())
            m_node.deserializeArrayEnd();
        // Obtained anew for each pool, so that it includes what the pools before have just taken.
        std::unordered_set<const CqObject*> known = obtainParts();
        for (CqObject* node : found)
            if (holder->isChild(node) && !known.contains(node) && pool.add(node))
                known.insert(node);
    }
}

void CqParts::dropOthers(CqObject& holder, bool (*isMeant)(CqObject*))
{
    const std::unordered_set<const CqObject*> known = obtainParts();
    // Works on a copy, as retiring may change the list. isChild is asked again before the cast
    // looks into a child.
    for (CqObject* child : Nodes(holder.m_children))
        if (holder.isChild(child) && !known.contains(child) && isMeant(child))
            CqRetirement::retire(child);
}

/// With the nodes between them and the composite.
std::unordered_set<const CqObject*> CqParts::obtainParts() const
{
    std::unordered_set<const CqObject*> parts;
    const auto add = [&](const Nodes& nodes) {
        // The climb stops at a node that is already in the set, since those above it were added
        // along with it. Nodes declared only as derived are not included, so dropOthers doesn't
        // spare them.
        for (const CqObject* part : nodes)
            for (; part && part != &m_node && parts.insert(part).second;)
                part = part->m_holder;
    };
    for (const Fixed& fixed : m_fixed)
        add(fixed.nodes());
    for (const Pool& pool : m_pools)
        add(pool.nodes());
    return parts;
}

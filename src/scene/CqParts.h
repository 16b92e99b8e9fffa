#pragma once

#include "foundation/CqExport.h"
#include "scene/CqObject.h"

#include <functional>
#include <map>
#include <string>
#include <unordered_set>
#include <vector>

/// What a composite node consists of, declared once in its constructor, so that
/// reading a text leaves every pointer true.
///
/// Object ids start again in every process: a text from another session names the
/// wrong objects, and reading its children would replace a chart's title by a
/// twin that nobody points at. So before children are read, each fixed part leaves
/// its place and is offered to the reader for its element in the text, which stands
/// directly under that of the node that holds the part. A part that the text lacks
/// comes back to its place. None is ever destroyed or left null.
///
/// ```cpp
/// parts()
///     .fixed(m_title, "m_title")
///     .fixed(m_labelPanel)
///     .pool(m_labels, "m_labels", m_labelPanel)
///     .derived(m_bars)
///     .wired([this] { wireLabels(); });
/// ```
///
/// A read without children or without a factory, as each write by key path is one,
/// does nothing of all this.
class CQ_API CqParts
{
public:
    explicit CqParts(CqObject& node) : m_node(node) {}
    /// What stands aside goes, too: the host may delete the node while a text is read.
    ~CqParts();
    CqParts(const CqParts&) = delete;
    CqParts& operator=(const CqParts&) = delete;

    /// A node below this one that `part` points at. With a key, the text refers to
    /// it under that key followed by "_WEAK_"; without one (or without such a
    /// reference) its element is found by type and order.
    template<class T>
    CqParts& fixed(T*& part, std::string key = {})
    {
        return addFixed({[&part] { return std::vector<CqObject*>{part}; }, std::move(key)});
    }
    /// The same for all nodes that stand in a list, or in a map as its values.
    template<class T>
    CqParts& fixed(std::vector<T*>& parts)
    {
        return addFixed({[&parts] { return std::vector<CqObject*>(parts.begin(), parts.end()); }, {}});
    }
    template<class Key, class T>
    CqParts& fixed(std::map<Key, T*>& parts)
    {
        return addFixed({[&parts] {
                             std::vector<CqObject*> nodes;
                             for (const auto& [key, part] : parts)
                                 nodes.push_back(part);
                             return nodes;
                         },
                         {}});
    }

    /// Nodes that the composite rebuilds anyway. They go before a text is read. What the text brings in their
    /// place stays, unless a `pool` takes it over or `wired` drops it.
    template<class T>
    CqParts& derived(std::vector<T*>& parts)
    {
        return addDerived(taker(parts));
    }
    /// The same for nodes that stand in no such list: `take` hands them out.
    CqParts& derived(std::function<std::vector<CqObject*>()> take) { return addDerived(std::move(take)); }

    /// Nodes that layout fills again, such as labels or rows, all children of `holder`.
    /// They go before a text is read. Afterwards the list takes over what the text has
    /// brought there: the children that it refers to in a list under `key`, else those
    /// of the class T. It never takes a fixed part, or what another pool has taken. So does a chart whose
    /// reload makes all of them anew: that replaces those of the text, too.
    ///
    /// The references have a row among the class's fields (`CqFields`), which leaves reading them to this.
    /// The class wires the nodes where it takes them into use.
    template<class T, class Holder>
    CqParts& pool(std::vector<T*>& nodes, std::string key, Holder*& holder)
    {
        return addPool(makePool(nodes, std::move(key), [&holder]() -> CqObject* { return holder; }));
    }
    /// The same for children of this node itself.
    template<class T>
    CqParts& pool(std::vector<T*>& nodes, std::string key = {})
    {
        return addPool(makePool(nodes, std::move(key), [this] { return &m_node; }));
    }

    /// What stands below `holder` is made anew by the composite, which points at it until
    /// then. Texts leave it out: there may be a node for each datum. What older ones bring there,
    /// a `pool` takes over or `wired` drops.
    template<class Holder>
    CqParts& closed(Holder*& holder)
    {
        m_closed.push_back([&holder]() -> const CqObject* { return holder; });
        return *this;
    }

    /// Runs after each read that brought children: callbacks and delegates that the
    /// constructor has set, and that a text may have touched.
    CqParts& wired(std::function<void()> wire);

    /// For `wired`: deletes the children of `holder` that are no part of this node. A
    /// text has brought them, and nobody points at them.
    void dropOthers(CqObject& holder) { dropOthersOf<CqObject>(holder); }
    /// The same for children of the class T only.
    template<class T>
    void dropOthersOf(CqObject& holder)
    {
        dropOthers(holder, [](CqObject* child) { return dynamic_cast<T*>(child) != nullptr; });
    }

    /// For the result of a read, after the children: whether the text refers to each
    /// fixed part and each pool that has a key. A class whose references are rows of
    /// `CqFields` has that from them.
    bool areNamed() const;

private:
    friend class CqObject;

    using Nodes = std::vector<CqObject*>;
    struct Fixed
    {
        std::function<Nodes()> nodes;
        std::string key;
    };
    struct Pool
    {
        std::string key;
        std::function<CqObject*()> holder;
        std::function<Nodes()> nodes;
        std::function<bool(CqObject*)> add; ///< false for another class
    };
    /// A part that has left the tree for the time of a read.
    struct SetAside
    {
        CqAlive<CqObject> part;
        std::string key;
        CqAlive<CqObject> holder;
        int index;               ///< among the children of the holder
        int depth;               ///< below the composite; 0: its own child
        bool isEntered;          ///< the pointer is over it, and its holder tells it when that leaves
        long long elementId = 0; ///< 0: the text lacks it
    };

    template<class T>
    static std::function<Nodes()> taker(std::vector<T*>& parts)
    {
        return [&parts] {
            const Nodes nodes(parts.begin(), parts.end());
            parts.clear();
            return nodes;
        };
    }
    template<class T>
    Pool makePool(std::vector<T*>& nodes, std::string key, std::function<CqObject*()> holder)
    {
        addDerived(taker(nodes));
        const auto add = [&nodes](CqObject* node) {
            T* const typed = dynamic_cast<T*>(node);
            if (typed)
                nodes.push_back(typed);
            return typed != nullptr;
        };
        return {std::move(key), std::move(holder), [&nodes] { return Nodes(nodes.begin(), nodes.end()); },
                add};
    }

    CqParts& addFixed(Fixed part);
    CqParts& addDerived(std::function<Nodes()> take);
    CqParts& addPool(Pool pool);

    /// Around the read of the children, which stand in the text under `key`. Both
    /// leave the tree alone when the text brings none.
    void beforeRead(const std::string& key);
    void afterRead();

    /// Whether a composite above, which isn't being read itself, points at children of
    /// `holder`. A text for this node alone has to leave them.
    static bool areChildrenInUse(const CqObject& holder);
    /// Whether a composite above has closed `holder`.
    static bool isClosed(const CqObject& holder);
    bool pointsInto(const CqObject& holder) const;

    void dropOthers(CqObject& holder, bool (*isMeant)(CqObject*));
    void retireDerived();
    void findParts();
    void addPart(CqObject* part, const std::string& key);
    void findElements(const std::string& key);
    void putBack();
    void fillPools();
    std::unordered_set<const CqObject*> obtainParts() const;

    CqObject& m_node;
    std::vector<Fixed> m_fixed;
    std::vector<std::function<Nodes()>> m_derived;
    std::vector<Pool> m_pools;
    std::vector<std::function<const CqObject*()>> m_closed;
    std::vector<std::function<void()>> m_wires;
    std::vector<SetAside> m_setAside;
    bool m_isReading = false;
};

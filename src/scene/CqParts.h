#pragma once

#include "foundation/CqExport.h"
#include "scene/CqObject.h"

#include <functional>
#include <string>
#include <vector>

/// What a composite node consists of, declared once in its constructor, so that
/// reading a text leaves every pointer true.
///
/// Object ids start again in every process: a text from another session names the
/// wrong objects, and reading its children would replace a chart's title by a
/// twin that nobody points at. So before children are read, each fixed part leaves
/// its place and is offered to the reader for its element in the text, wherever
/// that stands. A part that the text lacks comes back to its place. None is ever
/// destroyed or left null.
///
/// ```cpp
/// parts().fixed(m_minLabel).fixed(m_maxLabel).wired([this] { wireLabels(); });
/// ```
class CQ_API CqParts
{
public:
    explicit CqParts(CqObject& node) : m_node(node) {}

    /// A node below this one that `part` points at. With a key, the text refers to
    /// it under that key followed by "_WEAK_"; without one (or without such a
    /// reference) its element is found by type and order.
    template<class T>
    CqParts& fixed(T*& part, std::string key = {})
    {
        return addFixed({[&part]() -> CqObject* { return part; }, std::move(key)});
    }

    /// Nodes that the composite rebuilds anyway. They go before a text is read.
    template<class T>
    CqParts& derived(std::vector<T*>& parts)
    {
        return addDerived([&parts] {
            const std::vector<CqObject*> nodes(parts.begin(), parts.end());
            parts.clear();
            return nodes;
        });
    }
    /// The same for nodes that stand in no such list: `take` hands them out.
    CqParts& derived(std::function<std::vector<CqObject*>()> take) { return addDerived(std::move(take)); }

    /// Runs after each read that brought children: callbacks and delegates that the
    /// constructor has set, and that a text may have touched.
    CqParts& wired(std::function<void()> wire);

    /// For the result of a read, after the children: whether the text refers to each
    /// fixed part that has a key.
    bool areNamed() const;

private:
    friend class CqObject;

    struct Fixed
    {
        std::function<CqObject*()> part;
        std::string key;
    };
    /// A part that has left the tree for the time of a read.
    struct SetAside
    {
        CqAlive<CqObject> part;
        std::string key;
        CqAlive<CqObject> holder;
        int index;               ///< among the children of the holder
        int depth;               ///< below the composite; 0: its own child
        long long elementId = 0; ///< 0: the text lacks it
    };

    CqParts& addFixed(Fixed part);
    CqParts& addDerived(std::function<std::vector<CqObject*>()> take);

    /// Around the read of the children, which stand in the text under `key`. Both
    /// leave the tree alone when the text brings none.
    void beforeRead(const std::string& key);
    void afterRead();

    void retireDerived();
    void findParts();
    void addPart(CqObject* part, const std::string& key);
    void findElements(const std::string& key);

    CqObject& m_node;
    std::vector<Fixed> m_fixed;
    std::vector<std::function<std::vector<CqObject*>()>> m_derived;
    std::vector<std::function<void()>> m_wires;
    std::vector<SetAside> m_setAside;
    bool m_isReading = false;
};

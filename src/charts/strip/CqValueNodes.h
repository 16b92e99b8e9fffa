#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <vector>

class CqObject;
struct CqEvent;

/// The nodes that a host gets for single values of a chart, to register its event handlers
/// on. They are in no scene: the chart passes them what happens to the values.
class CqValueNodes
{
public:
    CqValueNodes();
    ~CqValueNodes();

    /// For the value at that index. The chart is its parent, but doesn't show it.
    CqObject* add(CqObject& chart, std::size_t value);
    /// Other values have taken the place of those so far. The nodes stay alive.
    void forgetValues();
    /// To the value that has this name, the first one of several. The handler may delete the
    /// chart. Without such a value, or a node for it, nothing happens.
    void triggerEventHandler(const std::vector<std::string>& names, const std::string& name,
                             const CqEvent& event) const;

private:
    std::vector<std::unique_ptr<CqObject>> m_nodes;
    std::vector<CqObject*> m_nodeOfValue; ///< null: the value came without one
};

#pragma once

#include <cstddef>
#include <memory>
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

    /// For the value at that index, which is the last one: nodes of former values from there on go. The
    /// chart is its parent, but doesn't show it.
    CqObject* add(CqObject& chart, std::size_t value);
    /// Other values have taken the place of those so far, whose nodes go.
    void clear();
    /// The chart shows the present values from now on.
    void valuesShown();
    /// To the node of the value at that index. The handler may delete the chart. Nothing happens without a
    /// node, and while the chart still shows former values.
    void triggerEventHandler(int value, const CqEvent& event) const;

private:
    void retireFrom(std::size_t value);

    std::vector<std::unique_ptr<CqObject>> m_nodes; ///< by value; null: the value came without one
    bool m_areShown = false;
};

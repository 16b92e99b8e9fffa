#include "charts/strip/CqValueNodes.h"

#include "scene/CqObject.h"
#include "scene/CqRetirement.h"

CqValueNodes::CqValueNodes() = default;
CqValueNodes::~CqValueNodes() = default;

CqObject* CqValueNodes::add(CqObject& chart, std::size_t value)
{
    retireFrom(value);
    m_nodes.resize(value);
    CqObject* const node = m_nodes.emplace_back(std::make_unique<CqObject>()).get();
    node->setParent(&chart);
    return node;
}

void CqValueNodes::clear()
{
    retireFrom(0);
    m_areShown = false; // also where the former values had no nodes
}

void CqValueNodes::valuesShown()
{
    m_areShown = true;
}

/// A handler of one of them may be what brings the new values.
void CqValueNodes::retireFrom(std::size_t value)
{
    while (m_nodes.size() > value) {
        CqRetirement::retire(m_nodes.back().release());
        m_nodes.pop_back();
        m_areShown = false;
    }
}

void CqValueNodes::triggerEventHandler(int value, const CqEvent& event) const
{
    if (m_areShown && value >= 0 && static_cast<std::size_t>(value) < m_nodes.size() && m_nodes[value])
        m_nodes[value]->triggerEventHandler(event);
}

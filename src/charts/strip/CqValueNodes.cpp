#include "charts/strip/CqValueNodes.h"

#include "scene/CqObject.h"

#include <algorithm>

CqValueNodes::CqValueNodes() = default;
CqValueNodes::~CqValueNodes() = default;

CqObject* CqValueNodes::add(CqObject& chart, std::size_t value)
{
    CqObject* const node = m_nodes.emplace_back(std::make_unique<CqObject>()).get();
    node->setParent(&chart);
    m_nodeOfValue.resize(value + 1);
    m_nodeOfValue[value] = node;
    return node;
}

void CqValueNodes::forgetValues()
{
    m_nodeOfValue.clear();
}

void CqValueNodes::triggerEventHandler(const std::vector<std::string>& names, const std::string& name,
                                       const CqEvent& event) const
{
    const std::size_t value = std::ranges::find(names, name) - names.begin();
    if (value < m_nodeOfValue.size() && m_nodeOfValue[value])
        m_nodeOfValue[value]->triggerEventHandler(event);
}

#include "chart/CqLinkedHighlightTarget.h"

#include "chart/CqChartDataPath.h"
#include "host/CqControl.h"
#include "scene/CqEvent.h"

#include <unordered_map>

namespace
{

/// How many keep a path beside its first owner. Paths travel as plain pointers through
/// the host's interfaces, so the count can't stand in the pointer.
std::unordered_map<const CqChartDataPath*, int>& furtherOwners()
{
    static auto& owners = *new std::unordered_map<const CqChartDataPath*, int>;
    return owners;
}

void releasePath(CqChartDataPath* path)
{
    const auto found = furtherOwners().find(path);
    if (found == furtherOwners().end())
        delete path;
    else if (--found->second == 0)
        furtherOwners().erase(found);
}

} // namespace

CqLinkedHighlightTarget::CqLinkedHighlightTarget(const CqLinkedHighlightPair& pair)
    : m_chart(pair.first), m_path(pair.second, releasePath)
{
}

CqLinkedHighlightTarget CqLinkedHighlightTarget::share(const CqLinkedHighlightPair& pair)
{
    if (pair.second)
        ++furtherOwners()[pair.second];
    return CqLinkedHighlightTarget(pair);
}

void CqLinkedHighlightTarget::clear(std::vector<CqLinkedHighlightTarget> targets, const CqEvent& event)
{
    event.postAction([targets = std::move(targets), control = CqAlive(event.control)] {
        for (const CqLinkedHighlightTarget& target : targets)
            if (target.chart())
                target.chart()->linkedHighlightClear(target.path(), control.get());
    });
}

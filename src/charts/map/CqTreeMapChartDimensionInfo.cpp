/*
 * Keeps a tree in which a node owns its children and the one node that stands for grouped ones,
 * while a separate list of pointers says what shows. Grouping and ungrouping rewrite that list and
 * the grouped node, never the children. Areas are summed over what shows, so `addUpAreasDeep` has
 * to run after values or grouping change. Sorting belongs before grouping, as it would move the
 * grouped node from the end to the place of its value.
 */
#include "charts/map/CqTreeMapChartDimensionInfo.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{

bool isLarger(const CqTreeMapChartDimensionInfo* a, const CqTreeMapChartDimensionInfo* b)
{
    // Values that aren't finite rank as equal to each other and below numbers, which keeps this a
    // strict weak order; with a NaN, `>` alone would not.
    if (!std::isfinite(a->m_value) || !std::isfinite(b->m_value))
        return std::isfinite(a->m_value) && !std::isfinite(b->m_value);
    return a->m_value > b->m_value;
}

/// Losses, and what is no number, are none.
double obtainGain(double value)
{
    return std::isfinite(value) ? std::max(value, 0.0) : 0.0;
}

} // namespace

CqTreeMapChartDimensionInfo::~CqTreeMapChartDimensionInfo()
{
    deleteOthers();
    for (CqTreeMapChartDimensionInfo* child : m_allChildren)
        delete child;
}

double CqTreeMapChartDimensionInfo::obtainArea() const
{
    // An average of 10 over leaves of 8 and 12 takes 20; a value of 30 made of 50 and -20 takes
    // 50.
    return std::max(obtainGain(m_value), m_areaOfChildren);
}

std::string CqTreeMapChartDimensionInfo::obtainFullName() const
{
    const std::string groups = m_parent ? m_parent->obtainFullName() : std::string();
    return groups + (groups.empty() || m_name.empty() ? "" : ", ") + m_name;
}

std::string CqTreeMapChartDimensionInfo::obtainValueAndPercentage() const
{
    return m_valueText + " (" + m_percentageText + ")";
}

void CqTreeMapChartDimensionInfo::addChild(CqTreeMapChartDimensionInfo* child)
{
    m_allChildren.push_back(child);
    m_visibleChildren.push_back(child);
    child->m_parent = this;
    child->updateDepthDeep();
}

void CqTreeMapChartDimensionInfo::updateDepthDeep()
{
    m_depth = m_parent ? m_parent->m_depth + 1 : 0;
    for (CqTreeMapChartDimensionInfo* child : m_allChildren)
        child->updateDepthDeep();
}

void CqTreeMapChartDimensionInfo::addUpAreasDeep()
{
    m_areaOfChildren = 0.0;
    for (CqTreeMapChartDimensionInfo* child : m_visibleChildren) {
        // Children first, as the parent's sum reads their areas.
        child->addUpAreasDeep();
        m_areaOfChildren += child->obtainArea();
    }
}

void CqTreeMapChartDimensionInfo::sortDeep()
{
    std::ranges::stable_sort(m_allChildren, isLarger);
    std::ranges::stable_sort(m_visibleChildren, isLarger);
    for (CqTreeMapChartDimensionInfo* child : m_allChildren)
        child->sortDeep();
}

// Grouping.

bool CqTreeMapChartDimensionInfo::hasLeaf() const
{
    return std::ranges::any_of(m_allChildren, &CqTreeMapChartDimensionInfo::isLeaf);
}

void CqTreeMapChartDimensionInfo::deleteOthers()
{
    delete std::exchange(m_othersInfo, nullptr);
}

void CqTreeMapChartDimensionInfo::groupDeep(
    const std::function<bool(CqTreeMapChartDimensionInfo*)>& isGrouped,
    const std::function<CqTreeMapChartDimensionInfo*(const double&)>& create)
{
    if (!hasLeaf()) {
        for (CqTreeMapChartDimensionInfo* child : m_allChildren)
            child->groupDeep(isGrouped, create);
        return;
    }
    // Emptied along with `deleteOthers`, as the list may still point to the former grouped node.
    m_visibleChildren.clear();
    deleteOthers();
    double sum = 0.0;
    for (CqTreeMapChartDimensionInfo* child : m_allChildren) {
        if (isGrouped(child))
            sum += obtainGain(child->m_value);
        else
            m_visibleChildren.push_back(child);
    }
    // Grouped values of 3, 2 and -4 give 5. Where they are just losses, zeros or missing, they
    // leave the visible list and nothing takes their place.
    if (sum == 0.0)
        return;
    m_othersInfo = create(sum);
    m_othersInfo->m_parent = this;
    m_othersInfo->updateDepthDeep();
    m_visibleChildren.push_back(m_othersInfo);
}

void CqTreeMapChartDimensionInfo::ungroupDeep()
{
    if (!hasLeaf()) {
        for (CqTreeMapChartDimensionInfo* child : m_allChildren)
            child->ungroupDeep();
        return;
    }
    m_visibleChildren = m_allChildren;
    deleteOthers();
}

void CqTreeMapChartDimensionInfo::forEachDeep(const std::function<void(CqTreeMapChartDimensionInfo*)>& visit)
{
    // Goes over all children and not the visible ones, so those within a group get their shares
    // too.
    for (CqTreeMapChartDimensionInfo* child : m_allChildren) {
        visit(child);
        child->forEachDeep(visit);
    }
    if (m_othersInfo)
        visit(m_othersInfo);
}

/*
 * Copies and frees trees of chart paths, and finds the element that a path tells of; construction
 * by copy goes through assignment, which clones nested sub paths as well.
 */
#include "charts/axis/CqAxisChartDataPath.h"

// The vector starts empty, so the assignment finds nothing to delete.
CqAxisChartDataPath::CqAxisChartDataPath(const CqAxisChartDataPath& other) : CqChartDataPath(other)
{
    *this = other;
}

CqAxisChartDataPath& CqAxisChartDataPath::operator=(const CqAxisChartDataPath& other)
{
    if (this == &other)
        return *this;
    CqChartDataPath::operator=(other);
    m_chartType = other.m_chartType;
    m_isPoint = other.m_isPoint;
    m_value = other.m_value;
    m_rawValue = other.m_rawValue;
    m_index = other.m_index;

    // Copied before the old ones go: `other` may be one of them.
    std::vector<CqChartDataPath*> copies;
    for (const CqChartDataPath* path : other.m_subPaths) {
        if (const auto* const subPath = dynamic_cast<const CqAxisChartDataPath*>(path))
            copies.push_back(subPath->copy());
    }
    deleteSubPaths();
    m_subPaths = std::move(copies);
    return *this;
}

CqAxisChartDataPath::~CqAxisChartDataPath()
{
    deleteSubPaths();
}

void CqAxisChartDataPath::deleteSubPaths()
{
    for (CqChartDataPath* path : m_subPaths)
        delete path;
    m_subPaths.clear();
}

const CqAxisChartDataPath* CqAxisChartDataPath::findElement(const CqChartDataPath* path)
{
    const auto* const own = dynamic_cast<const CqAxisChartDataPath*>(path);
    // The first sub path decides: if it is of another class, the answer is null and the path
    // itself is not tried.
    if (own && !own->m_subPaths.empty())
        return dynamic_cast<const CqAxisChartDataPath*>(own->m_subPaths.front());
    // Either one is enough: a raw value without indexes still names a category.
    const bool isElement = own && !(own->m_indexPath.empty() && own->m_rawValue.empty());
    return isElement ? own : nullptr;
}

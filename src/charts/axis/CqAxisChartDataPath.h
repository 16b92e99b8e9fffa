#pragma once

#include "chart/CqChartDataPath.h"
#include "foundation/CqEnums.h"

/// What charts with axes tell the host and linked charts of a bar, a point or a
/// category. It owns the paths of the elements that it stands for.
///
/// What was clicked?
/// - In bars, tornados and waterfalls, `m_subPaths[0]` is about the bar: {0, category} in
///   `m_indexPath` and {value, category}, with groups {value, category, datum}, in
///   `m_secondaryIndexPath`, which is empty above and below the bar; `m_value` is the sum of all its
///   values. `examples/menus.cpp` shows a menu that names the datum.
/// - The marker of a line is this path itself, without sub paths: {0, category} and {value, category}.
/// - A path without indexes and sub paths stands for the whole chart.
///
/// Bubbles have a `CqScatterChartDataPath`. Other charts have plain paths: pies {row} in
/// `m_indexPath`, tree maps an index for each level. Heat maps, tables and indicators are clicked as a whole, with an
/// empty path.
class CQ_API CqAxisChartDataPath : public CqChartDataPath
{
public:
    CqAxisChartDataPath() = default;
    /// Copies bring copies of the paths that are of this class; others stay behind.
    CqAxisChartDataPath(const CqAxisChartDataPath& other);
    CqAxisChartDataPath& operator=(const CqAxisChartDataPath& other);
    ~CqAxisChartDataPath() override;

    /// The caller deletes it.
    CqAxisChartDataPath* copy() const { return new CqAxisChartDataPath(*this); }

    /// The first element that a path of a linked chart holds, or the path itself; null for one of a whole chart.
    static const CqAxisChartDataPath* findElement(const CqChartDataPath* path);

    CqAxisChartType m_chartType = CqAxisChartType::Unknown;
    bool m_isPoint = false;                   ///< stands for one point of a line
    double m_value = 0.0;                     ///< of all that the path stands for
    std::vector<CqChartDataPath*> m_subPaths; ///< owned
    /// The category as the provider gives it, unformatted: by this, linked charts find
    /// theirs.
    std::string m_rawValue;
    /// Of a bar's segment under a right click: the number of its value, or of its group among the unique ones.
    int m_index = -1;

private:
    void deleteSubPaths();
};

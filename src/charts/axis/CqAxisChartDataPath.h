#pragma once

#include "chart/CqChartDataPath.h"
#include "foundation/CqEnums.h"

/// What charts with axes tell the host and linked charts of a bar, a point or a
/// category. It owns the paths of the elements that it stands for.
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

    CqAxisChartType m_chartType = CqAxisChartType::Unknown;
    bool m_isPoint = false; ///< stands for one point of a line
    double m_value = 0.0;
    std::vector<CqChartDataPath*> m_subPaths; ///< owned
    /// The category as the provider gives it, unformatted: by this, linked charts find
    /// theirs.
    std::string m_rawValue;
    int m_index = -1; ///< for the host's own use

private:
    void deleteSubPaths();
};

#pragma once

#include "chart/CqChartDataUser.h"
#include "charts/map/CqTreeMapChartDimensionInfo.h"

#include <memory>
#include <string>

class CqTreeMapChartDataProvider;

/// The data side of a tree map: it builds the hierarchy from the provider, sorted by value. The
/// chart says how names and values read.
class CQ_API CqTreeMapChartDataUser : public CqChartDataUser
{
public:
    explicit CqTreeMapChartDataUser(CqChart* chart);
    ~CqTreeMapChartDataUser() override;

    void resetData() override;
    void customPrepareData(CqChartDataProvider* provider) override;

    /// Begins with an empty hierarchy. A chart whose nodes point into the former one has them let go
    /// of it first.
    virtual void resetDimensionInfo();

    /// The name of a member; the empty path stands for those that are grouped.
    virtual std::string obtainDimensionFormattedString(const CqIndexPath& path);
    virtual std::string obtainValueFormattedString(const double& value);
    /// A value's share of the whole, which is the area of the root. Small and negative shares read "0.1%".
    virtual std::string obtainPercentageString(const double& value);

protected:
    CqTreeMapChartDimensionInfo& getRootInfo() const { return *m_rootInfo; }
    /// Whoever groups nodes, or shows them again, calls it: the whole is what has a tile.
    void updateShares();

private:
    void setValue(CqTreeMapChartDimensionInfo& info, double value);
    CqTreeMapChartDimensionInfo* createInfo(CqTreeMapChartDataProvider& provider, const CqIndexPath& path);

    std::unique_ptr<CqTreeMapChartDimensionInfo> m_rootInfo; ///< never null
};

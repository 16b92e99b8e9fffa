#pragma once

#include "chart/CqChartDataPath.h"
#include "foundation/CqExport.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

/// A node of the hierarchy that a tree map shows, with all below it.
///
/// The root stands for the whole, and its children are the members of the dimensions. Those may
/// have details, which may have details again. A node without children is a leaf.
///
/// Nodes are plain data: the chart writes them, the tiles read them.
class CQ_API CqTreeMapChartDimensionInfo
{
public:
    CqTreeMapChartDimensionInfo() = default;
    CqTreeMapChartDimensionInfo(const CqTreeMapChartDimensionInfo&) = delete;
    CqTreeMapChartDimensionInfo& operator=(const CqTreeMapChartDimensionInfo&) = delete;
    /// Deletes the nodes below this one, too.
    virtual ~CqTreeMapChartDimensionInfo();

    std::string getName() const { return m_name; }
    void setName(const std::string& name) { m_name = name; }
    std::string getValueText() const { return m_valueText; }
    void setValueText(const std::string& text) { m_valueText = text; }
    std::string getPercentageText() const { return m_percentageText; }
    void setPercentageText(const std::string& text) { m_percentageText = text; }

    /// What the node takes of the map: its value, or what its children take together where that is more. It is more
    /// where the value is an average, or has losses in it: they take nothing.
    double obtainArea() const;
    bool isLeaf() const { return m_allChildren.empty(); }
    /// What a tooltip says: the name behind those of the groups around it, "Europe, France", and "1,234 (12.3%)".
    std::string obtainFullName() const;
    std::string obtainValueAndPercentage() const;

    /// Takes ownership, and shows the child.
    void addChild(CqTreeMapChartDimensionInfo* child);

    // These go down the tree.

    void updateDepthDeep();
    /// Values that have changed, and nodes that show or don't any more, count for the areas above them from then on.
    void addUpAreasDeep();
    /// The largest value comes first, missing ones come last. Equal ones keep their order.
    void sortDeep();
    /// On the first level that has a leaf, puts one new node in the place of all children for which
    /// `isGrouped` holds. `create` makes it for the sum of their values, without losses. Where that is 0, there is none.
    void groupDeep(const std::function<bool(CqTreeMapChartDimensionInfo*)>& isGrouped,
                   const std::function<CqTreeMapChartDimensionInfo*(const double&)>& create);
    /// Shows all children again.
    void ungroupDeep();
    /// Each node below this one, parents first, also those that `groupDeep` has made.
    void forEachDeep(const std::function<void(CqTreeMapChartDimensionInfo*)>& visit);

    std::string m_name;
    double m_value = 0.0;
    std::string m_valueText;
    std::string m_percentageText;                                ///< of the whole, not of the parent
    std::vector<CqTreeMapChartDimensionInfo*> m_allChildren;     ///< owned; from the provider
    CqTreeMapChartDimensionInfo* m_othersInfo = nullptr;         ///< owned; made by `groupDeep`
    std::vector<CqTreeMapChartDimensionInfo*> m_visibleChildren; ///< in the order in which they show
    CqIndexPath m_indexPath; ///< the provider's; empty for the root and for `m_othersInfo`
    std::uint64_t m_depth = 0;
    CqTreeMapChartDimensionInfo* m_parent = nullptr;

private:
    bool hasLeaf() const;
    void deleteOthers();

    double m_areaOfChildren = 0.0;
};

/*
 * Turns the provider's answers into a tree of nodes: built breadth first, then sorted by value,
 * then given areas and finally shares. The order matters, because a share divides a node's area by
 * the root's, and areas are sums over the finished tree. Names and value texts are written as
 * nodes are filled, through virtual methods that a chart overrides; the base versions give empty
 * text.
 */
#include "charts/map/CqTreeMapChartDataUser.h"

#include "chart/CqDataCount.h"
#include "charts/map/CqTreeMapChartDataProvider.h"
#include "foundation/CqDecimals.h"

#include <limits>
#include <queue>
#include <utility>

namespace
{

/// A provider that finds details below everything would never end.
constexpr std::size_t maxLevels = 64;

} // namespace

CqTreeMapChartDataUser::CqTreeMapChartDataUser(CqChart* chart)
    : CqChartDataUser(chart), m_rootInfo(std::make_unique<CqTreeMapChartDimensionInfo>())
{
}

CqTreeMapChartDataUser::~CqTreeMapChartDataUser() = default;

void CqTreeMapChartDataUser::resetData()
{
    resetDimensionInfo();
}

void CqTreeMapChartDataUser::resetDimensionInfo()
{
    m_rootInfo = std::make_unique<CqTreeMapChartDimensionInfo>();
}

/// Level by level. Those of the dimensions together make one level of the map, which has a node
/// for each combination.
void CqTreeMapChartDataUser::customPrepareData(CqChartDataProvider* anyProvider)
{
    // Children are added to the root that is there, so `resetDimensionInfo` has to come first: a
    // second run on the same root would add its members again.
    auto* const provider = dynamic_cast<CqTreeMapChartDataProvider*>(anyProvider);
    const std::size_t dimensions = provider ? cqDataCount(provider->obtainDimensionCount(this)) : 0;
    if (dimensions == 0 || cqDataCount(provider->obtainValueCount(this)) == 0)
        return;
    setValue(*m_rootInfo, provider->obtainValueData(this, {}));
    m_rootInfo->m_percentageText = "100%";

    std::queue<std::pair<CqIndexPath, CqTreeMapChartDimensionInfo*>> open;
    open.emplace(CqIndexPath(), m_rootInfo.get());
    for (; !open.empty(); open.pop()) {
        // These references stay valid while the loop appends, since a deque doesn't move its
        // elements then; the `pop` after each round ends them.
        const auto& [path, info] = open.front();
        const std::size_t level = path.size();
        if (level == maxLevels)
            break; // so are all that follow
        const std::uint64_t count = level < dimensions
            ? cqDataCount(provider->obtainDimensionDataCount(this, path))
            : cqDataCount(provider->obtainDimensionDetailDataCount(this, path));
        // Longer paths begin with a value in other charts: a host that serves these, too, would tell of another datum.
        const bool isPlainMember = level == 1 && dimensions == 1 && count == 0;
        if (isPlainMember && provider->obtainValueDataIsNull(this, path))
            setValue(*info, std::numeric_limits<double>::quiet_NaN());
        for (std::uint64_t i = 0; i < count; ++i) {
            CqIndexPath childPath = path;
            childPath.push_back(i);
            CqTreeMapChartDimensionInfo* child = info;
            // With two dimensions, {0} passes the root on, and {0, 1} gets a node that is a child
            // of the root; a detail {0, 1, 2} then hangs below that node.
            if (childPath.size() >= dimensions) {
                child = createInfo(*provider, childPath);
                info->addChild(child);
            }
            open.emplace(std::move(childPath), child);
        }
    }
    m_rootInfo->sortDeep();
    updateShares();
}

void CqTreeMapChartDataUser::updateShares()
{
    m_rootInfo->addUpAreasDeep();
    m_rootInfo->forEachDeep([this](CqTreeMapChartDimensionInfo* info) {
        // Takes the area and not the value, so a node of value 30 whose children take 50 shows the
        // share of 50. The root isn't visited and keeps its "100%".
        info->m_percentageText = obtainPercentageString(info->obtainArea());
    });
}

void CqTreeMapChartDataUser::setValue(CqTreeMapChartDimensionInfo& info, double value)
{
    info.m_value = value;
    info.m_valueText = obtainValueFormattedString(value);
}

CqTreeMapChartDimensionInfo* CqTreeMapChartDataUser::createInfo(CqTreeMapChartDataProvider& provider,
                                                                const CqIndexPath& path)
{
    auto info = std::make_unique<CqTreeMapChartDimensionInfo>();
    setValue(*info, provider.obtainValueData(this, path));
    info->m_name = obtainDimensionFormattedString(path);
    info->m_indexPath = path;
    return info.release();
}

// Texts.

std::string CqTreeMapChartDataUser::obtainDimensionFormattedString(const CqIndexPath&)
{
    return {};
}

std::string CqTreeMapChartDataUser::obtainValueFormattedString(const double&)
{
    return {};
}

std::string CqTreeMapChartDataUser::obtainPercentageString(const double& value)
{
    const double whole = m_rootInfo->obtainArea();
    if (whole == 0.0)
        return "0%";
    const double percentage = value / whole * 100.0;
    // Negated so that a share that is not a number ends here too, as comparing it gives false. A
    // value of 1 in a whole of 2000 is 0.05 percent and reads "0.1%".
    if (!(percentage >= 0.1))
        return "0.1%";
    return cqShortFigureText(percentage, 1) + "%";
}

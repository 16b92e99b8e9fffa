#include "charts/map/CqTile.h"
#include "charts/map/CqTreeMapChart.h"
#include "charts/map/CqTreeMapChartDimensionInfo.h"
#include "foundation/CqGeometry.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace
{

// Pixels.
constexpr int rootGap = 2;
constexpr int innerGap = 1;
constexpr CqPadding tilePadding{4, 6, 8, 7};

/// Such a rectangle is cut by a vertical line.
bool isWide(CqRect rect)
{
    return rect.width >= 2.0 * rect.height;
}

} // namespace

// Cutting a rectangle into pieces.

/// Cuts it in two, then each part, until every ratio has its own. The ratios count only among each
/// other, and those that sum up to nothing get no rectangle.
std::vector<CqRect> CqTile::_split(CqRect rect, const std::vector<double>& ratios) const
{
    struct Task
    {
        std::size_t first, last;
        CqRect rect;
    };
    std::vector<CqRect> pieces(ratios.size());
    std::vector<Task> open;
    const auto add = [&](const Task& task) {
        if (task.first == task.last)
            pieces[task.first] = task.rect;
        else
            open.push_back(task);
    };
    if (!ratios.empty())
        add({0, ratios.size() - 1, rect});
    while (!open.empty()) {
        const Task task = open.back();
        open.pop_back();
        if (cqIsEmptyRect(task.rect))
            continue; // thousands of tiles may have no room in a small map
        const double sum = std::accumulate(ratios.begin() + task.first, ratios.begin() + task.last + 1, 0.0);
        if (sum == 0.0)
            continue;
        // The first cut that the next one doesn't improve.
        std::size_t cut = task.first;
        double fraction = ratios[cut] / sum;
        double score = _obtainScore(task.rect, fraction);
        while (cut + 1 < task.last) {
            const double nextFraction = fraction + ratios[cut + 1] / sum;
            const double nextScore = _obtainScore(task.rect, nextFraction);
            if (score <= nextScore)
                break;
            ++cut;
            fraction = nextFraction;
            score = nextScore;
        }
        const auto [before, after] = _splitRect(task.rect, fraction);
        add({cut + 1, task.last, after});
        add({task.first, cut, before});
    }
    return pieces;
}

/// How far the cut is from the best one: in the middle of a wide rectangle, near squares in others.
double CqTile::_obtainScore(CqRect rect, double fraction)
{
    return isWide(rect) ? std::fabs(2.0 * fraction - 1.0)
                        : std::fabs(rect.width - 2.0 * rect.height * fraction * (1.0 - fraction));
}

std::pair<CqRect, CqRect> CqTile::_splitRect(CqRect rect, double fraction) const
{
    CqRect before = rect, after = rect;
    if (isWide(rect)) {
        before.width = cqFloorToInt(rect.width * fraction);
        after.x += before.width + m_gap;
        after.width = std::max(0, rect.width - before.width - m_gap);
    } else {
        before.height = cqFloorToInt(rect.height * fraction);
        after.y += before.height + m_gap;
        after.height = std::max(0, rect.height - before.height - m_gap);
    }
    return {before, after};
}

// The tiles.

void CqTile::_layoutChildTile(CqRect rect)
{
    if (!m_dimensionInfo || m_dimensionInfo->m_visibleChildren.empty())
        return;
    m_gap = isRoot() ? rootGap : innerGap;
    const double whole = m_dimensionInfo->obtainArea();
    if (!std::isfinite(whole) || whole == 0.0)
        return;
    std::vector<double> ratios;
    for (const CqTreeMapChartDimensionInfo* child : m_dimensionInfo->m_visibleChildren)
        ratios.push_back(child->obtainArea() / whole);
    if (std::ranges::all_of(ratios, [](double ratio) { return ratio == 0.0; }))
        return; // a single one would take all
    const std::vector<CqRect> places = _split(rect, ratios);
    if (m_childTiles.empty())
        createChildTiles();
    for (std::size_t i = 0; i < m_childTiles.size(); ++i) {
        m_childTiles[i]->setRect(places[i]);
        m_childTiles[i]->setMaxTextAreaHeight(m_childTiles[i]->getContentRect().height);
    }
}

void CqTile::createChildTiles()
{
    for (std::size_t i = 0; i < m_dimensionInfo->m_visibleChildren.size(); ++i) {
        m_childTiles.push_back(createChildTile(i));
        addChild(m_childTiles.back());
    }
}

CqTile* CqTile::createChildTile(std::size_t index)
{
    auto* const tile = new CqTile;
    tile->setColor(isRoot() && m_parentChart ? m_parentChart->getTileColor(index) : m_originalColor);
    tile->setParentChart(m_parentChart);
    tile->setDimensionInfo(m_dimensionInfo->m_visibleChildren[index]);
    tile->setPadding(tilePadding);
    if (tile->isLeaf() && m_parentChart)
        tile->registerRightClickMenu(m_parentChart->getDataUser(), {});
    return tile;
}

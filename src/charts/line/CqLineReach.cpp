/*
 * Boils a line and its points down to one vertical extent per pixel column, then answers from
 * those columns alone. Column i stands for x = m_left + i, and what lies outside the columns is
 * dropped as it is added. An answer counts only what was added before it, and an extent also
 * covers the gaps between its parts.
 */
#include "charts/line/CqLineReach.h"

#include "foundation/CqRounding.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace
{

constexpr int halfWidth = 1;         // pixels, of a line
constexpr int mostColumns = 100'000; // a host may make a chart of any size

} // namespace

CqLineReach::CqLineReach(CqRect seen) : m_left(seen.x), m_columns(std::clamp(seen.width + 1, 0, mostColumns))
{
}

void CqLineReach::Range::add(int from, int to)
{
    start = std::min(start, from);
    end = std::max(end, to);
}

std::span<const CqLineReach::Column> CqLineReach::columnsIn(CqRect rect) const
{
    const int count = static_cast<int>(m_columns.size());
    const int first = std::clamp(rect.x - m_left, 0, count);
    return std::span(m_columns).subspan(first, std::clamp(cqMaxX(rect) - m_left, first, count) - first);
}

void CqLineReach::addPoint(CqPoint point)
{
    if (point.x >= m_left && point.x - m_left < std::ssize(m_columns))
        m_columns[point.x - m_left].points.add(point.y, point.y);
}

void CqLineReach::addLine(std::span<const CqPoint> line)
{
    for (std::size_t i = 1; i < line.size(); ++i)
        addPiece(std::min(line[i - 1], line[i]), std::max(line[i - 1], line[i]));
}

void CqLineReach::addPiece(CqPoint from, CqPoint to)
{
    // A vertical piece has slope 0 and still gets its full height: heightAt gives from.y left of x
    // and to.y right of it.
    const double slope = from.x == to.x ? 0.0 : (static_cast<double>(to.y) - from.y) / (to.x - from.x);
    // Half of the column at either end belongs to the neighbouring piece.
    const auto heightAt = [&](double x) {
        return x <= from.x ? from.y : x >= to.x ? to.y : from.y + slope * (x - from.x);
    };
    const int first = std::max(from.x, m_left);
    const int last = std::min<std::int64_t>(to.x, m_left + std::ssize(m_columns) - 1);
    for (int x = first; x <= last; ++x) {
        const auto [top, bottom] = std::minmax({heightAt(x - 0.5), heightAt(x + 0.5)});
        // `end` is inclusive, hence the - 1. From (0, 0) to (4, 8), column 1 runs from 1 to 3 and
        // is stored as 0 to 3.
        m_columns[x - m_left].line.add(cqFloorToInt(top - halfWidth), cqCeilToInt(bottom + halfWidth) - 1);
    }
}

bool CqLineReach::hasLineIn(CqRect rect) const
{
    return std::ranges::any_of(columnsIn(rect),
                               [rect](const Column& column) { return column.line.isIn(rect); });
}

bool CqLineReach::hasPointIn(CqRect rect) const
{
    return std::ranges::any_of(columnsIn(rect),
                               [rect](const Column& column) { return column.points.isIn(rect); });
}

bool CqLineReach::hasPointNearer(CqPoint from, CqPoint own) const
{
    const long long distance = cqSquaredDistance(from, own);
    const int reach = cqCeilToInt(std::sqrt(distance));
    int x = std::max(from.x - reach, m_left);
    // Column from.x + reach is left out, as nothing there can be nearer than `distance`. From (10,
    // 10) with `own` at (13, 14), reach is 5 and x runs from 5 to 14 at most.
    for (const Column& column : columnsIn({x, 0, from.x + reach - x, 1})) {
        const Range& points = column.points;
        // An empty range has start above end, and std::clamp is undefined for such bounds.
        if (points.start <= points.end
            && cqSquaredDistance(from, {x, std::clamp(from.y, points.start, points.end)}) < distance)
            return true;
        ++x;
    }
    return false;
}

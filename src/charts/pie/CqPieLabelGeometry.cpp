/*
 * Helpers for finding room for labels: they sort angles into quarters, test rectangles and lines
 * for collisions, and work out occupied and free stretches. They keep no state and don't call each
 * other. Shapes that merely touch don't collide.
 */
#include "charts/pie/CqPieLabelGeometry.h"

#include "foundation/CqGeometry.h"

#include <algorithm>

int cqPieQuarter(double angle)
{
    if (angle <= 90.0)
        return 1;
    if (angle <= 180.0)
        return 2;
    // 270 already belongs to the fourth quarter, whereas 90 and 180 still belong to the first and
    // second.
    return angle < 270.0 ? 3 : 4;
}

bool cqOverlap(CqRect a, CqRect b)
{
    return cqMaxX(a) > b.x && cqMaxX(b) > a.x && cqMaxY(a) > b.y && cqMaxY(b) > a.y;
}

bool cqLineCrosses(CqPoint start, CqPoint end, CqRect rect)
{
    const auto [left, right] = std::minmax(start.x, end.x);
    const auto [top, bottom] = std::minmax(start.y, end.y);
    if (rect.x >= right || cqMaxX(rect) <= left || rect.y >= bottom || cqMaxY(rect) <= top)
        return false;
    // The ranges overlap, so a vertical line surely hits; the slope below would divide by zero.
    if (start.x == end.x)
        return true;
    const double slope = (static_cast<double>(end.y) - start.y) / (static_cast<double>(end.x) - start.x);
    const double yLeft = start.y + slope * (rect.x - start.x);
    const double yRight = start.y + slope * (cqMaxX(rect) - start.x);
    const bool passesBelow = yLeft >= cqMaxY(rect) && yRight >= cqMaxY(rect);
    return !passesBelow && (rect.y < yLeft || rect.y < yRight);
}

std::vector<CqPieInterval> cqMergeIntervals(std::vector<CqPieInterval> intervals)
{
    std::sort(intervals.begin(), intervals.end());
    std::vector<CqPieInterval> merged;
    for (const CqPieInterval& interval : intervals) {
        // Sorted by start, an interval can only join the last one. Neighbours join too: 1–3 and
        // 4–6 become 1–6, but 1–3 and 5–6 stay apart.
        if (!merged.empty() && interval[0] <= merged.back()[1] + 1)
            merged.back()[1] = std::max(merged.back()[1], interval[1]);
        else
            merged.push_back(interval);
    }
    return merged;
}

std::vector<int> cqNextStackRows(bool isDownward, const std::vector<CqRect>& rects)
{
    if (rects.empty())
        return {};
    // The last rectangle sets the limit; far edges of the others count from there on. Downward,
    // with a limit of 15 and lower edges at 10 and 30, the rows are 15 and 30, nearest first.
    const int limit = isDownward ? cqMinY(rects.back()) : cqMaxY(rects.back());
    std::vector<int> rows{limit};
    for (std::size_t i = 0; i + 1 < rects.size(); ++i) {
        const int row = isDownward ? cqMaxY(rects[i]) : cqMinY(rects[i]);
        if (isDownward ? row >= limit : row <= limit)
            rows.push_back(row);
    }
    std::sort(rows.begin(), rows.end());
    if (!isDownward)
        std::reverse(rows.begin(), rows.end());
    return rows;
}

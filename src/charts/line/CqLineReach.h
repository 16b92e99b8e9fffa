#pragma once

#include "foundation/CqGeometry.h"

#include <limits>
#include <span>
#include <vector>

constexpr long long cqSquaredDistance(CqPoint a, CqPoint b)
{
    const long long x = static_cast<long long>(a.x) - b.x, y = static_cast<long long>(a.y) - b.y;
    return x * x + y * y;
}

/// How far a line reaches up and down in each column of pixels, and its points with it. So a figure knows at once what
/// of its own line it would cover, however many points there are.
class CqLineReach
{
public:
    /// `seen`: what shows of the line, in the coordinates of all that follows.
    explicit CqLineReach(CqRect seen);

    /// An unbroken piece.
    void addLine(std::span<const CqPoint> line);
    void addPoint(CqPoint point);

    bool hasLineIn(CqRect rect) const;
    bool hasPointIn(CqRect rect) const;
    /// Whether one is nearer to `from` than that.
    bool hasPointNearer(CqPoint from, CqPoint own) const;

private:
    struct Range
    {
        int start = std::numeric_limits<int>::max();
        int end = std::numeric_limits<int>::min();

        void add(int from, int to);
        bool isIn(CqRect rect) const { return start < cqMaxY(rect) && rect.y <= end; }
    };
    struct Column
    {
        Range line, points;
    };

    void addPiece(CqPoint from, CqPoint to);
    std::span<const Column> columnsIn(CqRect rect) const;

    int m_left;
    std::vector<Column> m_columns;
};

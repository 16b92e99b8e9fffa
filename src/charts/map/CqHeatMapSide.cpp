/*
 * Maps cells to pixels along one side of a heat map and back. The factors chosen in the
 * constructor decide between equal cells with gaps and dense ones that share the length, and each
 * method asks isDense for that.
 */
#include "charts/map/CqHeatMapSide.h"

#include <algorithm>

namespace
{

// Pixels.
constexpr int gap = 2; // between cells
constexpr int smallestCellWithGap = 4;

} // namespace

CqHeatMapSide::CqHeatMapSide(int count, int length)
    : m_count(std::max(count, 0)),
      m_length(std::max(length, 0)),
      m_cellLength(m_count > 0 ? m_length / m_count : 0)
{
}

bool CqHeatMapSide::isDense() const
{
    return m_cellLength < smallestCellWithGap;
}

int CqHeatMapSide::startOf(int index) const
{
    return isDense() && m_count > 0 ? static_cast<int>(static_cast<long long>(index) * m_length / m_count)
                                    : index * m_cellLength;
}

int CqHeatMapSide::find(int place) const
{
    if (m_count == 0 || place < 0 || place >= length())
        return -1;
    // Of dense cells that start at the same pixel, the last is found: 5 cells on 3 pixels start at
    // 0, 0, 1, 1 and 2, and place 0 gives (1 * 5 - 1) / 3 = 1.
    return isDense() ? static_cast<int>(((place + 1LL) * m_count - 1) / m_length) : place / m_cellLength;
}

std::vector<CqHeatMapSide::Cell> CqHeatMapSide::obtainCells(int from, int to) const
{
    std::vector<Cell> cells;
    int place = std::max(from, 0);
    for (int index = find(place); index >= 0 && place < to; index = find(place)) {
        const int start = startOf(index);
        // Going on from the next start skips dense cells without a pixel.
        place = startOf(index + 1);
        cells.push_back(isDense() ? Cell{index, start, place - start, place < m_length ? 1 : 0}
                                  : Cell{index, start + gap / 2, m_cellLength - gap, 0});
    }
    return cells;
}

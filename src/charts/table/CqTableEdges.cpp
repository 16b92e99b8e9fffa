/*
 * Converts between the index of a cell and its position in pixels. Cells of different sizes are
 * kept as running sums of their ends, while equal ones are computed from count and size. `visible`
 * combines both directions to find the cells in a scrolled view.
 */
#include "charts/table/CqTableEdges.h"

#include <algorithm>

CqTableEdges::CqTableEdges(long long header, const std::vector<int>& sizes, long long footer)
    : m_count(sizes.size()), m_header(header), m_footer(footer)
{
    m_cellEnds.reserve(sizes.size());
    long long end = 0;
    // Sizes 50, 30 and 20 give the ends 50, 80 and 100.
    for (const int size : sizes)
        m_cellEnds.push_back(end += size);
}

CqTableEdges::CqTableEdges(long long header, std::uint64_t count, long long size, long long footer)
    : m_count(count), m_size(size), m_header(header), m_footer(footer)
{
}

long long CqTableEdges::cellsBefore(std::uint64_t cell) const
{
    cell = std::min(cell, m_count);
    if (m_cellEnds.empty())
        return static_cast<long long>(cell) * m_size;
    return cell == 0 ? 0 : m_cellEnds[cell - 1];
}

/// The nearest cell when the position lies outside them all.
std::uint64_t CqTableEdges::cellAt(long long position) const
{
    if (position < 0 || m_count == 0)
        return 0;
    if (position >= cellsBefore(m_count)) // in a view so low that it has no room for a row
        return m_count - 1;
    // `m_size` is above 0 here: otherwise the total would be at most 0 and the check above would
    // have returned.
    if (m_cellEnds.empty())
        return static_cast<std::uint64_t>(position / m_size);
    // The first end beyond the position: with ends 50, 80 and 100, position 50 is already in cell
    // 1.
    const auto end = std::ranges::upper_bound(m_cellEnds, position);
    return static_cast<std::uint64_t>(end - m_cellEnds.begin());
}

// An empty table also gives {0, 0}, so callers need `isEmpty` to tell it from one with a single
// cell.
CqTableEdges::Range CqTableEdges::visible(long long offset, long long length) const
{
    const std::uint64_t first = cellAt(offset);
    std::uint64_t last = first;
    while (last + 1 < m_count && cellsBefore(last + 1) < offset + length)
        ++last;
    return {first, last};
}

#pragma once

#include "foundation/CqExport.h"

#include <cstdint>
#include <vector>

/// Where the columns of a table start and end, from its left, or its rows from the top:
/// headers, cells, totals, and room for a scroll bar. Of rows there may be millions, all of
/// one height, so nothing is kept for each.
class CQ_API CqTableEdges
{
public:
    /// `header` and `footer` are 0 where they don't show.
    CqTableEdges() = default;
    CqTableEdges(long long header, const std::vector<int>& sizes, long long footer);
    CqTableEdges(long long header, std::uint64_t count, long long size, long long footer);

    void addScrollBar(long long size) { m_scrollBar += size; }

    bool isEmpty() const { return m_count == 0; }
    /// Behind everything.
    long long last() const { return m_header + cellsBefore(m_count) + m_footer + m_scrollBar; }

    long long start(std::uint64_t cell) const { return m_header + cellsBefore(cell); }
    long long end(std::uint64_t cell) const { return start(cell + 1); }

    struct Range
    {
        std::uint64_t first;
        std::uint64_t last;
    };
    /// The cells that `length` shows of the content from `offset` on; at least one.
    Range visible(long long offset, long long length) const;

private:
    long long cellsBefore(std::uint64_t cell) const;
    std::uint64_t cellAt(long long position) const;

    std::uint64_t m_count = 0;
    long long m_size = 0;              ///< of each cell, unless they differ
    std::vector<long long> m_cellEnds; ///< when they do
    long long m_header = 0;
    long long m_footer = 0;
    long long m_scrollBar = 0;
};

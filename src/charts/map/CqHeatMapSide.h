#pragma once

#include <vector>

/// The cells of a heat map along one of its sides. Where a gap would take most of their colour, they have none, and
/// share the whole length: some are a pixel longer than others then, or don't show at all.
class CqHeatMapSide
{
public:
    /// What is painted of a cell.
    struct Cell
    {
        int index;
        int start;
        int length;
        /// How far it may go on below the next cell, which is painted later: else what is behind them shines
        /// through where the drawing is scaled, as in files.
        int overlap;
    };

    CqHeatMapSide(int count, int length);

    /// With the gap to the next one. 0 where not all have a pixel.
    int cellLength() const { return m_cellLength; }
    /// Of all of them.
    int length() const { return isDense() ? m_length : m_count * m_cellLength; }
    /// Of a cell, or of the end of the last one.
    int startOf(int index) const;
    /// The cell at a place, or -1.
    int find(int place) const;
    /// Those of which something shows between two places.
    std::vector<Cell> obtainCells(int from, int to) const;

private:
    bool isDense() const;

    int m_count;
    int m_length;
    int m_cellLength;
};

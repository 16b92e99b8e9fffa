#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqRect.h"

#include <cstddef>
#include <vector>

class CqPainter;
class CqStackedBar;

/// Bars too thin to see more than a line of each, drawn all at once, behind them their grounds. Their
/// ends stand on whole pixels, which is fast, and what isn't 0 is at least one pixel long.
class CqThinBars
{
public:
    /// `areLying`: values run along x.
    explicit CqThinBars(bool areLying) : m_areLying(areLying) {}

    void add(CqStackedBar& bar);
    /// Behind all bars, and over the grounds before this one. In the coordinates of the bars' parent.
    void addGround(CqDoubleRect rect, CqColor color);

    // For bars of which many share a column of pixels (a row, where they lie). Either leaves in each
    // column what a reader looks for.

    /// Stacked bars: the highest one, and below zero the lowest one.
    void keepLongest();
    /// Others: how far each value reaches. Where they cover each other, the shorter one is in front.
    void merge();

    /// In the coordinates of the bars' parent.
    void draw(CqPainter& painter);

private:
    struct Piece
    {
        std::size_t bar = 0;
        std::size_t layer = 0; ///< higher ones are drawn over lower ones
        bool isNegative = false;
        double column = 0.0; ///< of pixels, that it shares with others
        double place = 0.0;
        double thickness = 0.0;
        double start = 0.0;
        double end = 0.0;
        double way = 0.0; ///< how long all are together that were merged into this one
        CqColor color;

        double length() const { return end - start; }
    };

    void fill(CqPainter& painter, const std::vector<Piece>& pieces) const;

    const bool m_areLying;
    std::size_t m_barCount = 0;
    std::vector<Piece> m_grounds;
    std::vector<Piece> m_pieces;
};

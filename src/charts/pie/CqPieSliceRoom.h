#pragma once

#include "charts/pie/CqPieSegmentInfo.h"
#include "foundation/CqPoint.h"
#include "foundation/CqRect.h"

#include <optional>
#include <utility>

/// Finds where in a slice lines of text have room. Lines are level, and a ring is narrow at its sides and wide at its
/// top and bottom: what doesn't fit in the middle of a slice may fit elsewhere in it.
class CqPieSliceRoom
{
public:
    struct Ring
    {
        CqDoublePoint center;
        double outerRadius;
        double innerRadius; ///< 0: a full pie
    };

    /// `middle` is where labels stand best.
    CqPieSliceRoom(const CqPieSegmentInfo& slice, Ring ring, CqPoint middle);

    /// The place of a block of lines that is `height` high: as near to the middle as it can be `width` wide, else where
    /// it is widest. Empty where that is less than `least`.
    CqRect find(int height, int least, int width) const;
    /// The place of one more line below those at `above`, as near to their middle as it has room. Empty where it would
    /// reach beyond them on one side only.
    CqRect findBelow(CqRect above, int height, int width) const;

private:
    using Columns = std::pair<double, double>; ///< first and last, from the centre

    bool isTooNarrow(int height, int width) const;
    std::pair<double, double> obtainRows() const;
    CqRect findInRow(int y, int height, int width) const;
    CqRect placeIn(CqRect room, int width) const;
    std::optional<Columns> obtainColumns(CqDoublePoint edge, double top, double bottom) const;

    const Ring m_ring;
    const CqPoint m_middle;
    const double m_startDegree;
    const double m_endDegree;
    const CqDoublePoint m_startEdge; ///< where it leads to from the centre
    const CqDoublePoint m_endEdge;
};

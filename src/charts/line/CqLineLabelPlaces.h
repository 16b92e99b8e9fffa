#pragma once

#include "charts/axis/CqCells.h"

#include <map>

class CqLinePoint;

/// Where the point of a line lies, in the coordinates of its chart.
struct CqLineMarker
{
    CqRect rect;
    CqLinePoint* point;
};

/// By their middle.
using CqLineMarkers = CqCells<CqLineMarker, 16, 16>;

/// The places that the labels of a chart have found, in its coordinates. None lies on another one, and
/// nobody takes the figure of one point for that of another.
class CqLineLabelPlaces
{
public:
    /// `markers`: of all points that a figure could be taken for.
    explicit CqLineLabelPlaces(const CqLineMarkers& markers) : m_markers(markers) {}

    /// For the label of that point, or of the end of a bar. Without a height that could be compared, `marker` is empty.
    void take(CqRect label, CqRect marker);
    /// Whether the label of that point finds room there. It may stand up to `timesNearer` as near to the point of
    /// another line.
    bool isFree(CqRect label, const CqLineMarker& marker, int timesNearer) const;
    bool isTaken(CqRect label) const;

private:
    struct Heights
    {
        int ofPoint, ofLabel;
    };

    bool isOutOfOrder(CqRect label, CqRect marker) const;
    bool standsAtAnother(CqRect label, const CqLineMarker& own, int timesNearer) const;

    const CqLineMarkers& m_markers;
    CqCells<CqRect, 64, 16> m_taken;
    /// Of the labels of each category, by its place. They stand one above the other, so it has few.
    std::map<int, std::vector<Heights>> m_heights;
};

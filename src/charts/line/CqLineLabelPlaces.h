#pragma once

#include "charts/axis/CqCells.h"
#include "charts/line/CqLineReach.h"

#include <map>
#include <optional>
#include <utility>
#include <vector>

class CqLinePoint;
enum class CqPosition;

/// What a stacked area covers at one of its points: all from there to `base`.
struct CqLineLayer
{
    int base; ///< the edge of the layer before it, or zero
    bool growsUp;
    bool isOutermost;
};

/// Where the point of a line lies, in the coordinates of its chart.
struct CqLineMarker
{
    CqRect rect;
    CqLinePoint* point;
    std::optional<CqLineLayer> layer{}; ///< of stacked areas
};

/// By their middle.
using CqLineMarkers = CqCells<CqLineMarker, 16, 16>;

/// A line as its labels see it, in the coordinates of the chart.
struct CqLabelledLine
{
    CqRect seen;
    std::vector<CqLineMarker> markers{}; ///< of the points that show
    std::optional<CqLineReach> reach{};  ///< none: an area, on which figures stand
    bool tellsOnlyItsEnds = false;       ///< so that its figures can't be meant for a peak
    bool tellsFewValues = false;         ///< its lowest, its highest or both
};

/// The places that the labels of a chart have found, in its coordinates. None lies on another one, and
/// nobody takes the figure of one point for that of another.
class CqLineLabelPlaces
{
public:
    /// What speaks against a place. Each weighs more than all before it.
    enum Trouble
    {
        NoTrouble = 0,
        EndOfBarUnderDigits = 1, ///< the page may have to show there, for them to be read
        OtherLineIsNearer = 2,
        OwnPointIsNearer = 4, ///< another one of the line
        OtherLineUnderDigits = 8,
        LineUnderDigits = 16,
        BendUnderDigits = 32,   ///< a point without a marker
        AtOtherPeak = 64,       ///< of the line: readers take the figure for that of the peak
        PointUnderDigits = 128, ///< its marker makes another number of them
        AnyTrouble = 255        ///< more: nothing may stand there
    };

    /// `lines`: all that show, and `markers`: those of their points. `barEnds`: has them as points.
    /// `words`: on which no figure may stand.
    CqLineLabelPlaces(const std::vector<CqLabelledLine>& lines, const CqLineMarkers& markers,
                      const CqLineReach& barEnds, std::vector<CqRect> words)
        : m_lines(lines), m_markers(markers), m_barEnds(barEnds), m_words(std::move(words))
    {
    }

    /// For the label of that point, or of the end of a bar. Without a height that could be compared, `marker` is empty.
    void take(CqRect label, CqRect marker);
    /// Moves the label of that point to where least speaks against it, and takes that place: unless more than `most`
    /// does. Returns how much that is, at least. `isLookedFor`: it may leave the row of the others. `isLeftOver`: it may
    /// also stand farther from its point, unless another line is nearer there.
    int find(CqRect& label, const CqLineMarker& marker, const CqLabelledLine& line, int most,
             bool isLookedFor, bool isLeftOver = false);
    /// The same for a figure that has to stand on its layer. False: there is no room.
    bool findOnLayer(CqRect& label, const CqLineMarker& marker, const CqLabelledLine& area);
    bool isTaken(CqRect label, const CqLineMarker& marker) const;

private:
    struct Heights
    {
        int ofPoint, ofLabel;
    };

    bool coversWords(CqRect digits) const;
    int obtainTrouble(CqRect label, const CqLineMarker& marker, const CqLabelledLine& line, int most) const;
    bool isOutOfOrder(CqRect label, CqRect marker) const;
    bool standsBeyondAnother(CqRect label, const CqLineMarker& own) const;
    bool standsAtPeak(CqRect label, const CqLineMarker& own, const CqLabelledLine& line) const;
    bool standsAtAnother(CqRect place, const CqLineMarker& own, int timesNearer) const;
    bool coversAnother(CqRect digits, const CqLineMarker& own) const;
    bool coversAnotherLine(CqRect digits, const CqLabelledLine& own) const;

    const std::vector<CqLabelledLine>& m_lines;
    const CqLineMarkers& m_markers;
    const CqLineReach& m_barEnds;
    std::vector<CqRect> m_words;
    CqCells<CqRect, 64, 16> m_taken;
    /// Of the labels of each category, by its place. They stand one above the other, so it has few.
    std::map<int, std::vector<Heights>> m_heights;
};

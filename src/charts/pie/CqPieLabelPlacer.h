#pragma once

#include "charts/pie/CqPieLabelGeometry.h"
#include "foundation/CqEnums.h"
#include "foundation/CqPoint.h"
#include "foundation/CqRect.h"

#include <cstddef>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

/// Finds room for the labels beside a pie, so that no two overlap, and draws the
/// lines that lead to them.
///
/// Labels are numbered clockwise from 12 o'clock. Those of the slices whose middle
/// lies up to 180 degrees stand on the right, the others on the left. Where labels of
/// a side overlap, they are first stacked in each quarter, from 12 and from 6 o'clock
/// to the pie's centre line; when that leaves one without a place, in the whole half.
/// What finds no place at all is hidden. While that is a large slice's label, the smaller
/// ones of its side make room for it.
///
/// Its code stands in one file for each subject: the lines in
/// CqPieLabelPlacerLines.cpp, the two ways to stack in CqPieLabelPlacerHalves.cpp and
/// CqPieLabelPlacerQuarters.cpp, what both share in CqPieLabelPlacer.cpp, and who makes
/// room for whom in CqPieLabelPlacerSizes.cpp. None of it but `arrange` is anybody else's
/// business.
class CqPieLabelPlacer
{
public:
    /// The pie and its labels, in the pie's coordinates.
    struct Setting
    {
        CqDoublePoint center;
        double radius = 0.0;
        double pathLength = 0.0;  ///< from the pie to the circle where lines turn to their labels
        double pathLength2 = 0.0; ///< from there to the circle on which moved labels start
        CqRect content;           ///< no label leaves it
        int labelGap = 0;         ///< between stacked labels
        int spaceWidth = 0;       ///< between labels in a row
        double labelHeight = 0.0;
        std::vector<double> midDegrees;  ///< of each label's slice
        std::vector<double> degrees;     ///< that it takes
        std::vector<double> labelWidths; ///< what each label's text needs
    };
    struct LabelRect
    {
        CqRect rect;
        bool visible = true;
    };
    using Line = std::vector<CqPoint>;
    struct Placement
    {
        std::vector<LabelRect> labels;
        std::vector<Line> lines; ///< from the slice to the label; one for each label
    };

    explicit CqPieLabelPlacer(Setting setting);

    /// Moves and hides the labels of both sides as far as it takes, and draws all lines.
    void arrange(Placement& placement) const;

private:
    using Labels = std::vector<std::size_t>;
    /// The labels of one side, each from 12 or 6 o'clock to the centre line.
    struct Side
    {
        bool isRight;
        Labels upper;
        Labels lower;

        Labels clockwise() const;
    };
    /// Whether to take a place; `hits` are the placed rectangles in its row, and
    /// `firstFree` the first one that is not, or -1.
    using Accept = std::function<bool(CqRect, const std::vector<std::size_t>& hits, int firstFree)>;
    struct Obstacles;
    struct Leader;

    // Who makes room for whom.

    struct Attempt;
    Attempt arrangeOnly(Labels labels, const Placement& initial) const;
    void nameLargeSlices(const Labels& side, const Placement& initial, Attempt& best) const;
    void bringBack(const Labels& hidden, const Placement& initial, Attempt& best) const;
    std::optional<std::size_t> findSmallestInTheWay(const Labels& side, const Placement& placement) const;
    std::pair<double, double> compare(const Placement& now, const Placement& before) const;

    double reach() const; ///< the radius on which moved labels start
    double turnRadius() const { return m_setting.radius + m_setting.pathLength; }

    // Shared by both ways to stack.

    void arrangeSides(Placement& placement) const;
    void handleOverlapping(bool isRight, Placement& placement) const;
    bool isLabelRight(const std::vector<LabelRect>& labels, std::size_t label) const;
    /// Moves a label along its row to the circle of that radius. `reference` is the edge
    /// that has to lie on it, `fallback` the one for rows beyond the circle.
    void updateXPosition(bool isRight, CqPosition reference, CqPosition fallback, double radius,
                         std::size_t label, CqRect& rect) const;
    Side obtainSide(bool isRight) const;
    Labels labelsFromSideStart(bool isRight, const std::vector<LabelRect>& labels) const;
    bool hasOverlap(bool isRight, const std::vector<LabelRect>& labels) const;
    void drawLines(bool isRight, Placement& placement) const;
    void hideWhatIsInTheWay(Placement& placement) const;
    Obstacles findObstacles(CqRect region, std::size_t label, const std::vector<LabelRect>* labels,
                            const std::vector<CqRect>& placed) const;
    static std::vector<CqPieInterval> findGaps(bool isRight, CqRect region,
                                               const std::vector<CqPieInterval>& occupied);
    void findAvailableInterval(bool isRight, std::size_t label, bool checkLabels,
                               const std::vector<LabelRect>& labels, const std::vector<CqRect>& placed,
                               CqRect region, const Accept& accept) const;
    CqRect obtainRowRegion(bool isRight, CqRect row, double distance) const;
    CqRect obtainRowRegion(bool isRight, CqRect row) const;
    static std::vector<CqRect> sortedByRow(std::vector<CqRect> rects, bool isDownward);
    void moveTo(CqRect rect, bool isRight, std::size_t label, Placement& placement) const;
    /// Into the next free gap of a row, beside what has been tuned and all labels.
    bool moveIntoRow(CqRect row, bool isRight, std::size_t label, const std::vector<CqRect>& tuned,
                     Placement& placement) const;
    static const LabelRect* findBlocking(CqRect rect, std::size_t label, const Labels& side,
                                         const std::vector<LabelRect>& labels);
    bool updateLineOverlapping(bool isRight, Placement& placement, bool stopEarly) const;

    // Halves.

    void handleLabelsInHalf(const Side& side, Placement& placement) const;
    bool updateRectInHalf(bool isRight, std::size_t label, Placement& placement,
                          std::vector<CqRect>& placed) const;
    bool isHalfFull(bool isRight, CqRect last) const;
    bool isBeyondHalf(bool isRight, int y) const;
    CqRect obtainRowRegionInHalf(bool isRight, CqRect row) const;
    bool placeInRowOfHalf(bool isRight, CqRect row, std::size_t label, Placement& placement,
                          std::vector<CqRect>& placed) const;
    bool placeBehindHalf(bool isRight, CqRect last, std::size_t label, Placement& placement,
                         std::vector<CqRect>& placed) const;
    void fineTuneRectsInHalf(const Side& side, const std::vector<LabelRect>& initial,
                             Placement& placement) const;
    void fineTuneInHalf(bool isRight, CqRect wanted, const CqRect* previous, std::size_t label,
                        const std::vector<CqRect>& tuned, Placement& placement) const;

    // Quarters.

    bool handleLabelsInQuarter(const Side& side, Placement& placement) const;
    std::vector<CqRect> stackQuarter(bool isRight, bool isUpper, const Labels& labels,
                                     Placement& placement) const;
    bool updateRectInQuarter(bool isRight, bool isUpper, std::size_t label, const CqRect* next,
                             Placement& placement, std::vector<CqRect>& placed) const;
    bool isBeyondQuarter(bool isUpper, CqRect rect) const;
    bool placeBeforeNext(bool isRight, bool isUpper, CqRect last, const CqRect* next, std::size_t label,
                         Placement& placement) const;
    bool placeInRowOfQuarter(bool isRight, CqRect row, std::size_t label, Placement& placement,
                             std::vector<CqRect>& placed) const;
    void fillMiddleBand(const Side& side, int top, int bottom, Placement& placement) const;
    bool stackInBand(std::vector<CqRect>& rects, int top, int bottom) const;
    void fineTuneRectsInQuarter(const Side& side, const std::vector<LabelRect>& initial,
                                Placement& placement) const;
    void fineTuneQuarter(bool isUpper, const Side& side, const std::vector<LabelRect>& initial,
                         Placement& placement) const;

    // Lines.

    void getPointAtPie(double radius, double angle, int& x, int& y) const;
    /// The line to a label that stands at `rect`; empty when the pie is in between.
    Line obtainLinePoints(bool isRight, std::size_t label, CqRect rect) const;
    /// The same with a bend right beside the slice.
    Line obtainLinePointsWithTurning(bool isRight, std::size_t label, CqRect rect) const;
    /// Whether a label may stand at `rect`, judged by the line there.
    bool isLabelVisibleByDrawingLine(bool isRight, std::size_t label, CqRect rect, Line& points,
                                     bool checkVerticalDistance, bool checkSide) const;
    bool drawLine(bool isRight, std::size_t label, CqRect rect, Line& points, bool pointsOnly,
                  bool withTurning, bool checkVerticalDistance, bool checkSide) const;
    bool drawStraight(const Leader& leader, Line& points) const;
    bool drawDirect(const Leader& leader, Line& points) const;
    bool drawTurning(const Leader& leader, Line& points, bool pointsOnly, bool checkVerticalDistance,
                     bool checkSide) const;
    bool isPieBetween(CqPoint start, CqPoint end) const;

    const Setting m_setting;
};

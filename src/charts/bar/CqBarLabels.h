#pragma once

#include "charts/bar/CqBarLabelPlaces.h"
#include "foundation/CqEnums.h"

#include <cstddef>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

class CqBarChartDataView;
class CqBarChartProperty;
class CqChartLabel;
class CqStackedBar;
class CqStackedBarSegment;

/// One layout of the value labels in a view of bars: which of them show, and in which colours.
///
/// Only those on show exist. The view says where each belongs, at its segment.
class CqBarLabels
{
public:
    /// Takes over the labels of the last layout.
    explicit CqBarLabels(CqBarChartDataView& view);
    ~CqBarLabels();
    CqBarLabels(const CqBarLabels&) = delete;
    CqBarLabels& operator=(const CqBarLabels&) = delete;

    void layout();

private:
    struct Figure
    {
        CqStackedBar* bar;
        CqStackedBarSegment* segment;
        CqRect rect;       ///< of the segment, in the view
        std::size_t index; ///< of the segment
        double size;       ///< of the value, without its sign
        bool isWhole;      ///< in view
        bool isStep;       ///< of a waterfall: it begins where another one ends
        bool isNamed;      ///< its bar has a name of its own, or doesn't need one
        std::size_t name;  ///< the number of the last one up to the bar, from 1 on
        std::size_t value; ///< of those that stand side by side
        bool isHighest;    ///< of its bar
        bool hasShare;     ///< which is worth telling beside the value

        std::pair<bool, double> rank() const { return {isWhole, size}; }
    };

    using Place = CqBarLabelPlace;
    using Standing = CqBarLabelPlace::Standing;
    using Contents = CqAxisChartLabelDisplayOption;
    /// Where along its bar a label is tried first.
    enum class Side
    {
        End,
        Inside,
        Foot
    };

    static CqBarLabelPlaces obtainPlaces(CqBarChartDataView& view);

    std::vector<Figure> listFigures();
    bool isWhole(CqRect segment) const;
    bool canBeMistaken() const;
    std::vector<std::size_t> orderChoice(const std::vector<Figure>& figures);
    bool isKnown(const Figure& figure) const;
    bool isColumn(const Figure& figure) const;
    bool towersOverSteps(const Figure& figure) const;
    bool isOpening(const Figure& figure) const;
    bool isTakenForAnother(const Figure& figure) const;

    // Those that answer false have left the place as it was.

    std::optional<Place> findPlace(const Figure& figure, Contents contents);
    bool placeAnywhere(const Figure& figure, Place& place);
    bool placeBeforeLegend(const Figure& figure, Place& place);
    void addPercentage(const Figure& figure, Place& value);
    void take(const Figure& figure, const Place& place);
    bool placeAtBar(const Figure& figure, Place& place, Side side);
    bool placeAtFoot(const Figure& figure, Place& place) const;
    bool placeAtCorner(const Figure& figure, Place& place);
    bool beginsAtUntoldOpening(const Figure& figure) const;
    bool placeBeforeTotal(const Figure& figure, Place& place);
    bool isAtOtherSum(const Figure& figure, CqRect label) const;
    bool putBeside(const Figure& figure, Place& place, CqPoint corner, CqSize gap);
    bool findRoom(const Figure& figure, CqRect& rect) const;
    bool placeOnBars(const Figure& figure, Place& place, bool outsideAllowed);
    bool putOnGround(const Figure& figure, Place& place, double mostTimes);
    bool putOverNeighbors(const Figure& figure, Place& place);
    bool putBetweenEnds(const Figure& figure, Place& place);
    bool placeAcrossEnd(const Figure& figure, Place& place);

    bool needsGround(const Figure& figure, const Place& place);
    bool isOnOtherBars(const Figure& figure, CqRect label) const;
    bool isAtNextBar(const Figure& figure, int shift) const;
    bool isOverOwnBar(const Figure& figure, CqRect ground) const;
    bool standsAloneInPlace(const Figure& figure, CqRect ground) const;

    struct Colors
    {
        CqColor text;
        CqColor ground; ///< what the label lies on
        CqColor usual;  ///< of a text there, if the host has chosen none
        bool isOfSeries;
    };
    Colors obtainColors(const Figure& figure, Standing standing, bool hasGround) const;
    bool canBeReadAcrossEnd(const Figure& figure) const;
    CqColor obtainOwnColor(const Figure& figure) const;
    CqSize obtainSize(const Figure& figure, Contents contents);
    std::string obtainText(CqStackedBarSegment& segment, Contents contents);
    void write(const Figure& figure, const Place& place);

    CqBarChartDataView& m_view;
    CqBarChartProperty* const m_property;
    const bool m_staysInside; ///< labels don't leave their segment
    CqBarLabelPlaces m_places;
    std::vector<CqChartLabel*> m_spare; ///< children of the view
    bool m_hasSteps = false;            ///< as a waterfall has
    std::size_t m_nameCount = 0;
    std::set<std::pair<std::size_t, std::size_t>> m_told; ///< names with a figure, and of which value
    bool m_areStepsTold = false;                          ///< of a waterfall
    bool m_areValuesTold = false;                         ///< only percentages are left
    const CqStackedBarSegment* m_largest = nullptr;
    const CqStackedBarSegment* m_largestStep = nullptr; ///< of a waterfall
    CqStackedBarSegment* m_untoldOpening = nullptr;     ///< of a waterfall, until it has its figure
    bool m_hasOneFigureEach = false;                    ///< bars that all stand on zero, with one value each
};

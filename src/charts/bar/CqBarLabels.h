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
        std::size_t index; ///< of the segment
        double size;       ///< of the value, without its sign
        bool isWhole;      ///< in view
        bool isStep;       ///< of a waterfall: it begins where another one ends
        bool isNamed;      ///< its bar has a name of its own, or doesn't need one
        std::size_t name;  ///< the number of the last one up to the bar, from 1 on
        std::size_t value; ///< of those that stand side by side
        bool isHighest;    ///< of its bar

        std::pair<bool, double> rank() const { return {isWhole, size}; }
    };

    /// How a label stands to its bar.
    enum class Standing
    {
        Beside,
        Inside,
        AcrossEnd
    };

    static CqBarLabelPlaces obtainPlaces(CqBarChartDataView& view);

    std::vector<Figure> listFigures();
    bool isWhole(CqStackedBar& bar, CqStackedBarSegment& segment) const;
    bool canBeMistaken() const;
    std::vector<std::size_t> orderChoice(const std::vector<Figure>& figures);
    bool isKnown(const Figure& figure) const;
    bool isColumn(const Figure& figure) const;
    bool towersOverSteps(const Figure& figure) const;
    bool isOpening(const Figure& figure) const;
    bool isTakenForAnother(const Figure& figure) const;
    CqChartLabel* obtainLabel(const Figure& figure, CqAxisChartLabelDisplayOption contents);
    CqChartLabel* addPercentage(CqChartLabel* value, const Figure& figure);
    bool place(CqChartLabel& label, const Figure& figure, CqAxisChartLabelDisplayOption contents,
               bool outsideAllowed);
    void write(CqChartLabel& label, const Figure& figure, CqAxisChartLabelDisplayOption contents);
    bool placeAtCorner(CqChartLabel& label, const Figure& figure, CqAxisChartLabelDisplayOption contents);
    bool placeBeforeTotal(CqChartLabel& label, const Figure& figure, CqAxisChartLabelDisplayOption contents);
    bool putBeside(CqChartLabel& label, const Figure& figure, CqRect place, CqSize gap);
    bool findRoom(CqChartLabel& label, const Figure& figure, CqRect& rect) const;
    CqRect placeAtSegment(CqChartLabel& label, const Figure& figure, CqSize size, bool outsideAllowed);
    bool placeAtFoot(const Figure& figure, CqRect& rect) const;
    CqSize obtainSize(CqChartLabel& label, const Figure& figure, CqAxisChartLabelDisplayOption contents);
    std::string obtainText(CqStackedBarSegment& segment, CqAxisChartLabelDisplayOption contents);

    bool needsGround(const Figure& figure, CqRect label, Standing standing);
    bool placeOnBars(CqChartLabel& label, const Figure& figure, CqRect& rect, Standing& standing,
                     bool outsideAllowed);
    bool isOnOtherBars(const Figure& figure, CqRect label) const;
    bool putOnGround(CqChartLabel& label, const Figure& figure, CqRect& rect, double mostTimes);
    bool putBetweenEnds(CqChartLabel& label, const Figure& figure, CqRect& rect);
    bool isAtNextBar(const Figure& figure, int shift) const;
    bool isOverOwnBar(const Figure& figure, CqRect ground) const;
    bool standsAloneInPlace(const Figure& figure, CqRect ground) const;
    bool placeAcrossEnd(CqChartLabel& label, const Figure& figure, CqRect& rect);
    void color(CqChartLabel& label, const Figure& figure, Standing standing);
    bool canBeReadAcrossEnd(CqChartLabel& label, const Figure& figure);
    std::optional<CqColor> obtainColor(CqChartLabel& label, CqStackedBarSegment& segment) const;

    CqBarChartDataView& m_view;
    CqBarChartProperty* const m_property;
    const bool m_staysInside; ///< labels don't leave their segment
    CqBarLabelPlaces m_places;
    std::vector<CqChartLabel*> m_spare; ///< children of the view
    bool m_hasSteps = false;            ///< as a waterfall has
    std::size_t m_nameCount = 0;
    std::set<std::pair<std::size_t, std::size_t>> m_told; ///< names with a figure, and of which value
    bool m_areValuesTold = false;                         ///< only percentages are left
    const CqStackedBarSegment* m_largest = nullptr;
    const CqStackedBarSegment* m_largestStep = nullptr; ///< of a waterfall
    bool m_hasOneFigureEach = false;                    ///< bars that all stand on zero, with one value each
};

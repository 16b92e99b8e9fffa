#pragma once

#include "charts/bar/CqBarLabelPlaces.h"

#include <cstddef>
#include <optional>
#include <string>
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
        bool isStep;       ///< of a waterfall: it begins where another one ends
        bool isNamed;      ///< its bar has a name beside it, or stands upright
        std::size_t name;  ///< the number of the last one up to the bar, from 1 on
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
    std::vector<std::size_t> orderChoice(const std::vector<Figure>& figures);
    bool isTakenForAnother(const Figure& figure) const;
    CqChartLabel* obtainLabel(const Figure& figure);
    bool place(CqChartLabel& label, const Figure& figure);
    CqRect placeAtSegment(CqChartLabel& label, const Figure& figure);
    CqSize obtainSize(CqChartLabel& label, const Figure& figure);
    std::string obtainText(CqStackedBarSegment& segment);

    bool needsGround(const Figure& figure, CqRect label, Standing standing);
    bool putOnGround(CqChartLabel& label, const Figure& figure, CqRect& rect);
    bool isAtNextBar(const Figure& figure, int shift) const;
    bool isOverOwnBar(const Figure& figure, CqRect ground) const;
    bool placeAcrossEnd(const Figure& figure, CqRect& rect);
    void color(CqChartLabel& label, const Figure& figure, Standing standing);
    bool canBeReadAcrossEnd(CqChartLabel& label, const Figure& figure);
    std::optional<CqColor> obtainColor(CqChartLabel& label, CqStackedBarSegment& segment) const;

    CqBarChartDataView& m_view;
    CqBarChartProperty* const m_property;
    const bool m_staysInside; ///< labels don't leave their segment
    CqBarLabelPlaces m_places;
    std::vector<CqChartLabel*> m_spare; ///< children of the view
    std::vector<bool> m_hasFigure; ///< for each name, whether its bar has one; true before and behind them
    const CqStackedBarSegment* m_largest = nullptr;
    bool m_hasOneFigureEach = false; ///< bars that all stand on zero, with one value each
};

#pragma once

#include "charts/line/CqLineLabelPlaces.h"
#include "foundation/CqColor.h"

class CqBarChartDataView;
class CqLines;
class CqObject;

/// What a label needs to be read.
struct CqLineLabelGround
{
    CqColor color;          ///< behind it
    bool needsPage = false; ///< no colour can be read on all that lies there
};

/// What the labels of lines lie on: areas, or bars, and markers.
class CqLineLabelGrounds
{
public:
    /// All that shows, with the markers in the coordinates of the chart.
    CqLineLabelGrounds(CqObject& chart, const std::vector<CqLines*>& lines,
                       const std::vector<CqBarChartDataView*>& bars, const CqLineMarkers& markers)
        : m_chart(chart), m_lines(lines), m_bars(bars), m_markers(markers)
    {
    }

    /// For that label of a point. Of several colours, the one that decides whether it can be read.
    CqLineLabelGround obtain(CqRect label, const CqLineMarker& marker) const;
    /// For a label in front of all markers, which else lies on `ground`. Where no colour can be read on both, that
    /// stays.
    CqColor obtainBehind(CqRect label, CqColor text, CqColor ground) const;

private:
    std::vector<CqColor> listColors(CqRect label, const CqLineMarker& marker) const;
    void addBars(CqRect digits, std::size_t category, std::vector<CqColor>& grounds) const;

    CqObject& m_chart;
    const std::vector<CqLines*>& m_lines;
    const std::vector<CqBarChartDataView*>& m_bars;
    const CqLineMarkers& m_markers;
};

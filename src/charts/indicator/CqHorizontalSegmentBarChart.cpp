/*
 * Stacks bars of segments, one for each row number, and puts a legend for the default row below
 * them. Bars come into being with the first label or value of their row; the chart keeps them in a
 * map and as children. Each layout hands down state and colours, fills the legend and then sets
 * the rectangles. Colours must come before the legend, which asks the default bar for the colours
 * of its segments.
 */
#include "charts/indicator/CqHorizontalSegmentBarChart.h"

#include "charts/indicator/CqHorizontalBar.h"
#include "foundation/CqRounding.h"
#include "scene/CqParts.h"
#include "widgets/CqLegend.h"

#include <algorithm>

namespace
{

// Pixels.
constexpr int rowGap = 5;
constexpr int legendGap = 10;

/// The colours from this one on, then those before it.
std::vector<CqColor> startAt(std::size_t first, std::vector<CqColor> colors)
{
    // The remainder keeps the iterator within the series, so 7 of 5 colours starts at the third.
    // An empty series would mean a division by 0.
    if (!colors.empty())
        std::ranges::rotate(colors, colors.begin() + static_cast<std::ptrdiff_t>(first % colors.size()));
    return colors;
}

/// In its place.
void turnToMostNames(CqLegend& legend)
{
    // Both counts depend on the legend's entries and rectangle, so this comes last in the layout.
    const std::size_t inRow = legend.obtainWholeCount(CqArrangement::Horizontal);
    const std::size_t inColumn = legend.obtainWholeCount(CqArrangement::Vertical);
    const bool isRow = inRow > inColumn || (inRow == inColumn && legend.isColumnDense());
    legend.setArrangement(isRow ? CqArrangement::Horizontal : CqArrangement::Vertical);
    legend.setRequireToVerifyLayout(true);
}

} // namespace

CqHorizontalSegmentBarChart::CqHorizontalSegmentBarChart() : m_legend(new CqLegend)
{
    addChild(m_legend);
    m_legend->setDelegate(&m_legendEntries);
    m_legend->setShowHint(true); // tells the names that it cuts
    parts().fixed(m_bars).fixed(m_legend).wired([this] {
        parts().dropOthers(*this);
        m_legend->setShowHint(true); // older texts have it off
    });
}

std::string CqHorizontalSegmentBarChart::customSerializeTypeID()
{
    return "CqHorizontalSegmentBarChart";
}

// Data.

CqHorizontalBar& CqHorizontalSegmentBarChart::barOf(int row)
{
    // A reference into the map: a row asked for the first time gets a null entry, which is filled
    // at once, so that no other method meets a null bar.
    CqHorizontalBar*& bar = m_bars[row];
    if (!bar) {
        bar = new CqHorizontalBar;
        addChild(bar);
    }
    return *bar;
}

void CqHorizontalSegmentBarChart::addLabel(int row, const std::string& label)
{
    m_initSelection = false;
    barOf(row).addLabel(label);
}

CqObject* CqHorizontalSegmentBarChart::addValue(int row, double value)
{
    m_initSelection = false;
    return barOf(row).addValue(value);
}

// Looks.

void CqHorizontalSegmentBarChart::setColorSeries(std::vector<CqColor> colors)
{
    // The legend gets its copy before the series is moved away.
    m_legend->setColorSeries(colors);
    m_colorSeries = std::move(colors);
}

void CqHorizontalSegmentBarChart::setLegendSymbolLength(double length)
{
    m_legend->setSymbolLength(length);
    m_legend->setDataUpdated(true);
}

void CqHorizontalSegmentBarChart::setLegendTextProperty(const CqTextProperty& property)
{
    m_legend->setTextProperty(property);
    m_legend->setDataUpdated(true);
}

// Layout.

void CqHorizontalSegmentBarChart::_customLayout(CqRect rect)
{
    const auto first = m_bars.find(defaultRow);
    if (first == m_bars.end())
        return;
    passStateOn();
    selectFirstSegment(*first->second);
    colorBars();
    fillLegend(*first->second);
    placeParts(rect, *first->second);
    turnToMostNames(*m_legend);
}

void CqHorizontalSegmentBarChart::passStateOn()
{
    // Repeated in each layout, because a segment that is added later gets these flags from the
    // bar's setters alone.
    for (const auto& [row, bar] : m_bars) {
        bar->setSelectable(getSelectable());
        bar->setHighlightable(getHighlightable());
    }
}

void CqHorizontalSegmentBarChart::selectFirstSegment(CqHorizontalBar& bar)
{
    // Adding a label or value clears the flag, and the first layout after that sets it again.
    // Later layouts therefore leave the user's selection alone.
    if (!std::exchange(m_initSelection, true))
        bar.setSelection(0);
}

void CqHorizontalSegmentBarChart::colorBars()
{
    std::size_t segmentCount = 0;
    for (const auto& [row, bar] : m_bars) {
        // The default colours run on across the rows: after a row of 3 segments, the next one
        // begins with the fourth colour.
        bar->setDefaultColorSeries(startAt(segmentCount, getDefaultColorSeries()));
        segmentCount += bar->getValues().size();
    }
    if (m_colorSeries.empty())
        return;
    // The default row exists here, as _customLayout has checked; otherwise the brackets would
    // insert a null bar. With 3 labels and 3 colours, the offset of 3 leads back to the first
    // colour.
    std::size_t offset = m_bars[defaultRow]->getLabels().size();
    for (const auto& [row, bar] : m_bars) {
        const std::size_t labelCount = bar->getLabels().size();
        if (row != defaultRow && labelCount == 0)
            continue; // its segments have the colours that the host has given them
        bar->setColorSeries(startAt(offset, m_colorSeries));
        offset += labelCount;
    }
}

void CqHorizontalSegmentBarChart::placeParts(CqRect rect, CqHorizontalBar& first)
{
    const double wanted = m_barWidth == -1.0 ? rect.width : m_barWidth;
    const int width = cqFloorToInt(m_minBarWidth == -1.0 ? wanted : std::max(m_minBarWidth, wanted));
    const int height = cqFloorToInt(m_barHeight);
    int y = rect.y;
    const auto place = [&](CqHorizontalBar& bar) {
        bar.setRect({rect.x, y, width, height});
        // A bar that doesn't fit as a whole is hidden, but still moves y on.
        bar.setVisible(y + height <= rect.y + rect.height);
        bar.setRequireToVerifyLayout(true); // for other colours
        y += height + rowGap;
    };
    // Placed by hand, since the map sorts by number and a row below -1 would come before the
    // default one.
    place(first);
    for (const auto& [row, bar] : m_bars)
        if (bar != &first)
            place(*bar);
    // Two bars of height 10 from 0 on leave y at 30. Without the last gap they end at 25, where
    // the legend's room begins.
    const int end = y - rowGap;
    m_legend->placeBelow({rect.x, end, width, rect.y + rect.height - end}, legendGap);
}

void CqHorizontalSegmentBarChart::fillLegend(const CqHorizontalBar& bar)
{
    const std::vector<std::string>& labels = bar.getLabels();
    std::vector<CqLegendEntries::Entry> entries;
    // A value without a label still gets an entry, with an empty name, so that entries and
    // segments keep the same positions.
    for (std::size_t i = 0; i < bar.getValues().size(); ++i)
        entries.push_back({i < labels.size() ? labels[i] : "", bar.obtainSegmentColor(i)});
    m_legendEntries.assign(std::move(entries));
    m_legend->setDataUpdated(true);
}

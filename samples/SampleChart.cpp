/*
 * Draws one column for each entry of the first dimension. Data arrive in two steps: preparing
 * fills a waiting list, and a reload copies that list and makes new columns, which the layout then
 * sizes. Pointer moves set the hovered column and leave a mark when it changes; the mouse handler
 * picks up that mark and tells linked charts. Highlights from here and from linked charts end in
 * the same recolouring.
 */
#include "SampleChart.h"

#include <algorithm>
#include <utility>

SampleChart::SampleChart()
    : CqChart(this), CqChartDataUser(this), CqChartDataAction(this), CqHintDelegate(this)
{
    // The colours come later in the text than the children. What it brings goes with the next reload.
    parts().pool(m_columns).wired([this] { runAfterRead([this] { reloadData(); }); });
}

SampleChart::~SampleChart() = default;

// Data.

void SampleChart::customPrepareData(CqChartDataProvider* provider)
{
    // Appends without clearing, so `resetData` has to run before a repeated preparation, or the
    // entries would double.
    for (std::size_t i = 0; i < provider->obtainDimensionDataCount(this, 0); ++i)
        m_preparedData.push_back(
            {provider->obtainDimensionData(this, {i}), provider->obtainValueData(this, {i})});
}

void SampleChart::customReloadData()
{
    // The old index may lie beyond the new data.
    m_hovered = none;
    m_data = m_preparedData;
    // Empties the member before the old columns retire, so that nothing can reach them through it.
    for (CqRectangle* column : std::exchange(m_columns, {}))
        CqRetirement::retire(column);
    for (std::size_t i = 0; i < m_data.size(); ++i) {
        m_columns.push_back(new CqRectangle);
        addChild(m_columns.back());
    }
    highlight(none);
    registerRightClickMenu(this, {});
    registerLeftClickAction(this, {});
}

bool SampleChart::obtainLegendSymbolColor(std::size_t index, CqColor& color)
{
    // The colours start again when entries outnumber them: with 10 colours, entry 10 gets colour
    // 0.
    color = m_defaultColorSeries[index % m_defaultColorSeries.size()];
    return true;
}

// Layout.

void SampleChart::_customLayout(CqRect plot)
{
    // Stays 0 when no value is positive; the check below then gives flat columns instead of
    // dividing by zero.
    double highest = 0.0;
    for (const Datum& datum : m_data)
        highest = std::max(highest, datum.value);
    const double slot =
        static_cast<double>(plot.width) / static_cast<double>(std::max<std::size_t>(m_data.size(), 1));
    for (std::size_t i = 0; i < m_columns.size(); ++i) {
        const int height = highest > 0.0 ? cqRoundToInt(m_data[i].value / highest * plot.height) : 0;
        // A tenth of the slot stays free on each side. With a width of 400 and 4 entries, a slot
        // is 100, and column 1 begins at 110 and is 80 wide.
        m_columns[i]->setRect({plot.x + cqFloorToInt(slot * (static_cast<double>(i) + 0.1)),
                               plot.y + plot.height - height, cqCeilToInt(slot * 0.8), height});
    }
}

// The pointer.

bool SampleChart::customMouseMove(CqEvent event, bool& route)
{
    const CqAlive<CqChart> self = this;
    const bool mustRepaint = CqChart::customMouseMove(event, route);
    // `self` is tested first because the mark is gone with the chart. The exchange clears the
    // mark, so each change is told once.
    if (!self || !std::exchange(m_isLinkDue, false))
        return mustRepaint;
    triggerLinkedHighlightClearAction(this, this, event);
    if (m_hovered != none)
        triggerLinkedHighlightAction(this, this, event); // last: the host may delete the chart in it
    return mustRepaint;
}

bool SampleChart::pointerMoved(CqEvent event)
{
    const CqAlive<CqChart> self = this;
    const CqAlive<CqControl> window = event.control;
    CqChart::pointerMoved(event); // asks the host about the toolbox, who may close the window
    if (!self)
        return false;
    // The window may have gone during the call above, so the pointer is taken from the guard
    // again.
    event.control = window.get();
    const CqPoint point = event.getMousePoint();
    const auto hit = std::find_if(m_columns.begin(), m_columns.end(), [point](CqRectangle* column) {
        return cqPointInRect(point, column->getRect());
    });
    const std::size_t column = hit == m_columns.end() ? none : hit - m_columns.begin();
    // Adds to the mark rather than replacing it: a second call without a change must not drop news
    // that is still due.
    m_isLinkDue |= column != m_hovered;
    if (column != m_hovered)
        highlight(m_hovered = column);
    if (column == none) {
        setHintHidden();
    } else {
        CqHintInfo hint = hintOf(column);
        setHintVisible(point, &event, &hint);
    }
    return true;
}

bool SampleChart::customMouseLeave(CqEvent event, bool& route)
{
    triggerLinkedHighlightClearAction(this, this, event);
    setHintHidden();
    return CqChart::customMouseLeave(event, route);
}

void SampleChart::pointerLost()
{
    CqChart::pointerLost();
    highlight(m_hovered = none);
}

void SampleChart::highlight(std::size_t column)
{
    // Recolours all columns, which also removes the previous highlight. `none` matches no index.
    m_highlighted = column;
    for (std::size_t i = 0; i < m_columns.size(); ++i) {
        CqColor color;
        obtainLegendSymbolColor(i, color);
        if (i == column)
            color = {color.R * 2 / 3, color.G * 2 / 3, color.B * 2 / 3, color.A};
        m_columns[i]->setColor(color);
    }
}

CqHintInfo SampleChart::hintOf(std::size_t column) const
{
    CqHintInfo hint(true);
    hint.addRow(m_data[column].name, cqDoubleToString(m_data[column].value, 0));
    return hint;
}

// Actions and links.

CqChartDataPath* SampleChart::createDataPath()
{
    auto* const path = new CqChartDataPath;
    if (m_hovered != none)
        path->m_indexPath = {m_hovered};
    return path;
}

void SampleChart::linkedHighlight(CqChartDataPath* path, bool showHint, CqControl* control)
{
    const std::size_t column = path->m_indexPath.empty() ? none : path->m_indexPath[0];
    highlight(column);
    // The index may come from another chart with more entries. This check also rules out `none`,
    // the largest value of its type.
    if (column < m_columns.size() && showHint) {
        m_linkedHint = hintOf(column);
        const CqRect place = m_columns[column]->getRect();
        showLinkedHighlightHint(&m_linkedHint, this, {place.x + place.width / 2, place.y}, control);
    }
    repaintDirtyRect();
}

void SampleChart::linkedHighlightClear(CqChartDataPath*, CqControl* control)
{
    highlight(none);
    hideLinkedHighlightHint(&m_linkedHint, control);
    repaintDirtyRect();
}

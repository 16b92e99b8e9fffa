#include "chart/CqDataCount.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqXYAxisChart.h"
#include "foundation/CqAlive.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "host/CqControl.h"
#include "host/CqRestingPointer.h"

#include <algorithm>

namespace
{

/// How many pixels of the page one of the window stands for: in small pictures, several.
int obtainPointerWidth(CqControl* window)
{
    constexpr double most = 10.0;
    const double zoomRatio = window ? window->getZoomRatioWithScalingFactor() : 1.0;
    return cqCeilToInt(std::clamp(1.0 / zoomRatio, 1.0, most));
}

bool isHolderHidden(CqAxisChartDataView& view)
{
    for (CqObject* holder = view.getParent(); holder && holder != view.getXYAxisChart();
         holder = holder->getParent())
        if (!holder->getVisible())
            return true;
    return false;
}

/// The category at an element's own place, if it has the same text.
std::optional<std::size_t> findNamesake(CqAxisChartDataUser* user, const CqAxisChartDataPath& element)
{
    const CqAxisChartDataSource data(user);
    if (!data || element.m_indexPath.empty())
        return {};
    const std::size_t place = element.m_indexPath.back();
    const bool isSame = place < cqDataCount(data->obtainDimensionDataCount(user, 0))
        && data->obtainDimensionData(user, {0, place}) == element.m_rawValue;
    return isSame ? std::optional(place) : std::nullopt;
}

/// Counts what linked charts may lack: highlights that a look has found, which tells nobody, and those that new
/// data have ended. The chart that the pointer is on tells them again.
int lostHighlights = 0;

} // namespace

void CqXYAxisChart::showHint(CqEvent event)
{
    CqHintInfo hint = obtainStyledHint();
    setHintVisible(event.getMousePoint(), &event, &hint);
}

CqHintInfo CqXYAxisChart::obtainStyledHint()
{
    CqHintInfo hint = m_hintInfo;
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        if (view->getVisible() && !cqIsEmptyDoubleRect(view->obtainHighlightRect()))
            view->styleHint(hint);
    return hint;
}

void CqXYAxisChart::hideHint()
{
    setOwnHintHidden();
}

/// Has each visible data view highlight or clear something, and shows their highlight layers as they
/// answer. Where the chart has no room for a view and hides what holds it, that only clears.
template<class Ask>
CqXYAxisChart::Found CqXYAxisChart::askDataViews(Ask ask)
{
    m_hintInfo.clearRows();
    m_hintInfo.highlightedRow = -1;
    Found found = Found::Nothing;
    std::vector<CqAxisChartBaseLayer*> layersWithItems;
    for (CqAxisChartDataView* view : getAxisChartDataViews()) {
        CqHighlightResult result = CqHighlightResult::Unchanged;
        if (view->getVisible())
            result = isHolderHidden(*view) ? view->clearHighlights() : ask(*view);
        CqAxisChartBaseLayer* const layer = view->getHighlightLayer();
        if (result == CqHighlightResult::Highlighted) {
            found = Found::Item;
            layersWithItems.push_back(layer);
        } else if (result == CqHighlightResult::Cleared) {
            found = found == Found::Item ? found : Found::OnlyFormer;
            if (layer)
                layer->setVisible(false);
        }
    }
    // After the others: data views may share a layer.
    for (CqAxisChartBaseLayer* layer : layersWithItems) {
        if (layer)
            layer->setVisible(true);
    }
    return found;
}

std::optional<std::size_t> CqXYAxisChart::obtainCategoryAt(const CqEvent& event, CqObject* node)
{
    const bool isUpright = m_xAxis && m_xAxis->getVectorNotationX() == 0;
    const int width = obtainPointerWidth(event.control);
    std::optional<CqCategoryAtPoint> best;
    for (CqAxisChartDataView* view : getAxisChartDataViews()) {
        const CqPoint point = translatePoint(event.getMousePoint(), node, view);
        for (int i = 0; i < width && view->getVisible(); ++i) {
            const auto found = view->findCategory(point + (isUpright ? CqPoint(0, i) : CqPoint(i, 0)));
            if (found && (!best || found->isBefore(*best)))
                best = found;
        }
    }
    return best ? std::optional(best->category) : std::nullopt;
}

void CqXYAxisChart::highlight(CqEvent event)
{
    // What linked charts have missed or lost, they hear of like of any other item.
    Found former = Found::Nothing;
    if (!cqRestingPointer.isQuiet() && std::exchange(m_lostHighlights, lostHighlights) != lostHighlights)
        former = askDataViews([](CqAxisChartDataView& view) { return view.clearHighlights(); });
    forgetDataPaths();
    Found found = askDataViews([this, &event](CqAxisChartDataView& view) {
        CqEvent viewEvent = event;
        viewEvent.setMousePoint(translatePoint(event.getMousePoint(), this, &view));
        return view.highlight(viewEvent);
    });
    if (found == Found::Nothing)
        found = former;
    if (found == Found::Nothing)
        return;

    const bool isOther = found == Found::OnlyFormer || !m_dataPaths.empty();
    if (isOther)
        _triggerRegisteredLinkedHighlightClearAction(getDataUser(), this, true, event, Condition());
    if (found == Found::OnlyFormer) {
        hideHint();
        return;
    }
    // The host is asked which charts are linked, and may delete this one or close the window.
    const CqAlive<CqObject> self = this;
    const CqAlive<CqControl> control = event.control;
    lostHighlights += isOther && cqRestingPointer.isQuiet();
    if (isOther)
        _triggerRegisteredLinkedHighlightAction(getDataUser(), this, true, event, Condition());
    if (!self)
        return;
    forgetDataPaths(); // a condition may have left them
    event.control = control.get();
    showHint(event);
}

void CqXYAxisChart::clearHighlight(CqEvent event)
{
    askDataViews([](CqAxisChartDataView& view) { return view.clearHighlights(); });
    // Also when a reload has cleared this chart's own highlight.
    _triggerRegisteredLinkedHighlightClearAction(getDataUser(), this, true, event, Condition());
    hideHint();
}

/// Without an event, linked charts keep their highlight until the next one.
void CqXYAxisChart::forgetHighlight()
{
    if (askDataViews([](CqAxisChartDataView& view) { return view.clearHighlights(); }) != Found::Nothing)
        ++lostHighlights;
    hideHint();
}

void CqXYAxisChart::beforePrepareData()
{
    forgetHighlight();
    CqAxisChart::beforePrepareData();
}

void CqXYAxisChart::afterReloadData()
{
    forgetHighlight();
    CqAxisChart::afterReloadData();
}

void CqXYAxisChart::addTotalRow(CqHintInfo& hint, const std::string& total) const
{
    CqHintRowInfo& row =
        hint.addRow({0, 0, 0, 0.0}, CqSymbolStyle::Rectangle, {}, m_totalWord + ": " + total);
    row.showSymbol = false;
    row.categoryProperty.font.isBold = true;
}

// From linked charts.

std::optional<std::size_t> CqXYAxisChart::obtainLinkedCategory(const CqChartDataPath* path)
{
    const CqAxisChartDataPath* const element = CqAxisChartDataPath::findElement(path);
    if (!element)
        return {};
    // Also out of view: one with the same text that shows is another one.
    const std::optional<std::size_t> place = findNamesake(obtainPreparedUser(), *element);
    std::optional<std::size_t> found;
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        if (view->getVisible())
            found = std::max(found, view->findLinkedCategory(element->m_rawValue, place));
    return found;
}

void CqXYAxisChart::linkedHighlight(CqChartDataPath* path, bool showHint, CqControl* control)
{
    const Found found =
        askDataViews([path](CqAxisChartDataView& view) { return view.linkedHighLight(path); });
    if (found == Found::Nothing)
        return;
    const CqAlive<CqObject> alive(this);
    if (found == Found::OnlyFormer) {
        hideLinkedHighlightHint(&m_linkedHintInfo, control);
    } else if (showHint) {
        m_linkedHintInfo = obtainStyledHint();
        const CqPoint place = placeLinkedHint(obtainHighlightRect(), m_linkedHintInfo);
        CqObject* const node = obtainHighlightedNode();
        showLinkedHighlightHint(&m_linkedHintInfo, node, translatePoint(place, this, node), control);
    }
    if (alive)
        flushDirtyRect();
}

void CqXYAxisChart::linkedHighlightClear(CqChartDataPath*, CqControl* control)
{
    const Found found = askDataViews([](CqAxisChartDataView& view) { return view.clearHighlights(); });
    const CqAlive<CqObject> alive(this);
    // Also when the pointer has been here since, and has taken the highlight along.
    hideLinkedHighlightHint(&m_linkedHintInfo, control);
    if (!alive || found == Found::Nothing)
        return;
    // The pointer's own highlight has gone, too, and its next move would find none to end with the tooltip.
    if (ownsHint())
        cqRestingPointer.requireLook(*this);
    flushDirtyRect();
}

CqDoubleRect CqXYAxisChart::obtainHighlightRect()
{
    CqDoubleRect all;
    for (CqAxisChartDataView* view : getAxisChartDataViews()) {
        const CqPoint origin = translatePoint({0, 0}, view, this);
        if (view->getVisible())
            all = cqUnionDoubleRect(all, cqOffsetDoubleRect(view->obtainHighlightRect(), origin.x, origin.y));
    }
    return all;
}

/// The chart itself where its data views have none.
CqObject* CqXYAxisChart::obtainHighlightedNode()
{
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        if (CqObject* const node = view->getVisible() ? view->obtainHighlightedNode() : nullptr)
            return node;
    return this;
}

CqPoint CqXYAxisChart::placeLinkedHint(CqDoubleRect rect, CqHintInfo& hint)
{
    const bool areBarsUpright = m_yAxis && m_yAxis->getVectorNotationY() != 0;
    hint.defaultDirection = areBarsUpright ? CqPosition::Right : CqPosition::Bottom;
    hint.offset = cqRoundToInt((areBarsUpright ? rect.width : rect.height) * 0.5);
    return {cqRoundToInt(rect.x + rect.width * 0.5), cqRoundToInt(rect.y + rect.height * 0.5)};
}

/*
 * Holds one entry per hint, each with its own holder that does the showing, and looks entries up
 * by the address of their info. Showing a hint stores where its point lies on the page;
 * hideLostHints later works that place out again and drops the entries for which it differs or is
 * no longer visible. An entry leaves the list before its holder is told to hide, because hiding
 * can paint or run host code that comes back to this list.
 */
#include "host/CqGlobalControlSpaceEventDiagram.h"

#include "chart/CqChart.h"
#include "foundation/CqGeometry.h"
#include "host/CqControl.h"
#include "render/CqPaintConfig.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqScrollView.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <utility>

namespace
{

/// Other nodes let their children reach beyond them.
bool cutsOff(CqObject& node, CqPoint point)
{
    if (auto* const view = dynamic_cast<CqVirtualScrollView*>(&node))
        return !cqPointInRect(point, view->obtainClipRect());
    return dynamic_cast<CqScrollView*>(&node) && !cqPointInRect(point, node.getBoundingRect());
}

} // namespace

CqGlobalControlSpaceEventDiagram::CqGlobalControlSpaceEventDiagram() = default;
CqGlobalControlSpaceEventDiagram::~CqGlobalControlSpaceEventDiagram() = default;

std::string CqGlobalControlSpaceEventDiagram::customSerializeTypeID()
{
    return "CqGlobalControlSpaceEventDiagram";
}

std::vector<CqGlobalControlSpaceEventDiagram::Hint>::iterator
CqGlobalControlSpaceEventDiagram::find(const CqHintInfo* info)
{
    // Compares addresses and never reads through them, so an info that has died can still be
    // looked up. An unknown one gives end(), which hide accepts.
    return std::ranges::find(m_hints, info, &Hint::name);
}

void CqGlobalControlSpaceEventDiagram::showHint(CqHintInfo* info, CqObject* object, CqPoint point,
                                                CqRect rect, CqControl* control)
{
    if (!info || !object || !control)
        return;
    const CqPoint spot = object->translatePointToParent(point, nullptr);
    const CqRect view = object->translateRectToParent(rect, nullptr);
    // A hint already up under this info goes as well, instead of staying at its former place.
    if (!isInView(*object, point))
        return hideHint(info, control);
    if (const auto found = find(info); found != m_hints.end()) {
        // Moves the entry to the end and keeps the order of the others: A, B, C with A shown again
        // becomes B, C, A. Either branch thus leaves the wanted entry at the back.
        std::rotate(found, found + 1, m_hints.end());
    } else {
        m_hints.push_back({info, std::make_unique<CqGlobalHint>(), {}, {}, {}});
        m_hints.back().holder->beginUse();
    }
    Hint& hint = m_hints.back();
    hint.object = object;
    hint.point = point;
    hint.spot = spot;
    hint.holder->show(spot, control, true, info, false, view);
}

/// Nothing is hidden or cuts the point off on the way up to the page.
bool CqGlobalControlSpaceEventDiagram::isInView(CqObject& object, CqPoint point) const
{
    for (CqObject* node = &object; node; node = node->getParent()) {
        if (!node->getVisible() || cutsOff(*node, object.translatePointToParent(point, node)))
            return false;
        if (node == getActiveDiagram())
            return true;
    }
    // The walk ended without meeting the active diagram. With one set, the object is on no page or
    // on another one; with none, having passed every ancestor is enough.
    return !getActiveDiagram();
}

bool CqGlobalControlSpaceEventDiagram::isLost(const Hint& hint) const
{
    CqObject* const object = hint.object.get();
    // An object that scrolls up by 20 takes its point from (15, 30) to (15, 10), which no longer
    // equals the stored spot, so the hint counts as lost even if the point is still in view.
    return !object || object->translatePointToParent(hint.point, nullptr) != hint.spot
        || !isInView(*object, hint.point);
}

void CqGlobalControlSpaceEventDiagram::hideHint(CqHintInfo* info, CqControl*)
{
    hide(find(info), false);
}

void CqGlobalControlSpaceEventDiagram::setHintHidden(const CqHintInfo* info)
{
    hide(find(info), true);
}

void CqGlobalControlSpaceEventDiagram::hide(std::vector<Hint>::iterator hint, bool deferUpdate)
{
    if (hint == m_hints.end())
        return;
    // Out of the list first: the window paints before the hint is gone.
    const std::unique_ptr<CqGlobalHint> holder = std::move(hint->holder);
    // Erasing ends the iterator, but the holder lives on in the local until its hide has returned.
    m_hints.erase(hint);
    holder->hide(deferUpdate);
}

template<class Condition>
void CqGlobalControlSpaceEventDiagram::hideWhere(Condition condition)
{
    const CqAlive<CqObject> self(this);
    // Looked for each time: the host is asked for the window meanwhile.
    while (self) {
        const auto found = std::ranges::find_if(m_hints, condition);
        if (found == m_hints.end())
            return;
        // Each round takes one entry out, so the search runs dry in the end.
        hide(found, true);
    }
}

void CqGlobalControlSpaceEventDiagram::hideForControl(CqControl* control)
{
    hideWhere([control](const Hint& hint) { return hint.holder->shouldShowForControl(control); });
}

/// Each chart knows its own.
void CqGlobalControlSpaceEventDiagram::hideLinkedHints()
{
    std::vector<CqAlive<CqChart>> charts; // the host is asked for the window, and may delete anybody
    for (const Hint& hint : m_hints)
        for (CqObject* node = hint.object.get(); node; node = node->getParent())
            if (auto* const chart = dynamic_cast<CqChart*>(node))
                charts.push_back(chart);
    // The list of hints isn't walked any more, so a chart may change it here. A chart with two
    // hints is in here twice and is asked twice.
    for (const CqAlive<CqChart>& chart : charts)
        if (chart)
            chart->withdrawHints();
}

void CqGlobalControlSpaceEventDiagram::hideLostHints()
{
    hideWhere([this](const Hint& hint) { return isLost(hint); });
}

void CqGlobalControlSpaceEventDiagram::endActions()
{
    // The list is empty before the first holder hides, so a paint in between draws none of them,
    // and the loop touches no member.
    const std::vector<Hint> hints = std::exchange(m_hints, {});
    for (const Hint& hint : hints)
        hint.holder->hide(false);
}

void CqGlobalControlSpaceEventDiagram::paint(CqPaintConfig* config, CqRect dirty)
{
    // From first to last, so that the hint shown last covers the others. Without a control in the
    // config, all are painted.
    for (const Hint& hint : m_hints)
        if (!config->control || hint.holder->shouldShowForControl(config->control))
            hint.holder->paint(config, dirty);
}

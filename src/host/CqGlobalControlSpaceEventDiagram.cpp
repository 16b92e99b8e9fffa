#include "host/CqGlobalControlSpaceEventDiagram.h"

#include "render/CqPaintConfig.h"
#include "widgets/CqGlobalHint.h"

#include <algorithm>
#include <utility>

CqGlobalControlSpaceEventDiagram::CqGlobalControlSpaceEventDiagram() = default;
CqGlobalControlSpaceEventDiagram::~CqGlobalControlSpaceEventDiagram() = default;

std::string CqGlobalControlSpaceEventDiagram::customSerializeTypeID()
{
    return "CqGlobalControlSpaceEventDiagram";
}

std::vector<CqGlobalControlSpaceEventDiagram::Hint>::iterator
CqGlobalControlSpaceEventDiagram::find(const CqHintInfo* info)
{
    return std::ranges::find(m_hints, info, &Hint::name);
}

void CqGlobalControlSpaceEventDiagram::showHint(CqHintInfo* info, CqObject* object, CqPoint point,
                                                CqRect rect, CqControl* control)
{
    if (!info || !object || !control)
        return;
    if (const auto found = find(info); found != m_hints.end()) {
        std::rotate(found, found + 1, m_hints.end());
    } else {
        m_hints.push_back({info, std::make_unique<CqGlobalHint>()});
        m_hints.back().holder->beginUse();
    }
    const CqPoint spot = object->translatePointToParent(point, nullptr);
    const CqRect view = object->translateRectToParent(rect, nullptr);
    m_hints.back().holder->show(spot, control, true, info, false, view);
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
    m_hints.erase(hint);
    holder->hide(deferUpdate);
}

void CqGlobalControlSpaceEventDiagram::hideForControl(CqControl* control)
{
    const CqAlive<CqObject> self(this);
    // Looked for each time: the host is asked for the window meanwhile.
    while (self) {
        const auto shown = std::ranges::find_if(
            m_hints, [control](const Hint& hint) { return hint.holder->shouldShowForControl(control); });
        if (shown == m_hints.end())
            return;
        hide(shown, true);
    }
}

void CqGlobalControlSpaceEventDiagram::endActions()
{
    const std::vector<Hint> hints = std::exchange(m_hints, {});
    for (const Hint& hint : hints)
        hint.holder->hide(false);
}

void CqGlobalControlSpaceEventDiagram::paint(CqPaintConfig* config, CqRect dirty)
{
    for (const Hint& hint : m_hints)
        if (!config->control || hint.holder->shouldShowForControl(config->control))
            hint.holder->paint(config, dirty);
}

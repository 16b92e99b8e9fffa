/*
 * Carries scrolling and highlighting from one chart to those that the host links with it. Both ask
 * a registered handler for the charts and then tell them in a posted action. Charts, control or
 * this object may be gone by either point, so pointers are held in `CqAlive` guards and tested
 * again before use. A highlight that reaches at least one chart raises a flag and the clearings
 * lower it, so a mouse wheel without linked highlights asks nobody.
 */
#include "chart/CqChartLinkedActionGlobalEventDiagram.h"

#include "chart/CqChartDataPath.h"
#include "chart/CqProviderUse.h"
#include "host/CqControl.h"
#include "host/CqSpaceConversions.h"

#include <utility>

namespace
{

using LivingCharts = std::vector<CqAlive<CqChartLinkedAction>>;

/// The host is asked which charts belong to the source. Before it answers it may delete that one,
/// and close the window that the event comes from.
class Question
{
public:
    // Has to be made before the handler is called, while both pointers are still valid.
    Question(CqChartLinkedAction* source, const CqEvent& event)
        : m_source(source), m_control(event.control), m_livingSource(source), m_livingControl(event.control)
    {
    }
    /// Whether the answer still concerns anybody.
    bool isStillOpen() const
    {
        // The raw pointers are compared here, not followed. A null source or control equals its
        // empty guard, so having none doesn't count as closed.
        return m_livingSource.get() == m_source && m_livingControl.get() == m_control;
    }

private:
    CqChartLinkedAction* m_source;
    CqControl* m_control;
    CqAlive<CqChartLinkedAction> m_livingSource;
    CqAlive<CqControl> m_livingControl;
};

/// Linked charts hear of it after the event, and some may be gone by then.
LivingCharts keep(const CqChartLinkedActionGlobalEventDiagram::Charts& charts)
{
    // A null in the set stays in the list, so whoever walks it has to test each chart.
    return {charts.begin(), charts.end()};
}

void clearHighlights(const LivingCharts& charts, CqControl* control)
{
    for (const auto& chart : charts) {
        // An empty path ends all highlights of a chart. Each chart gets a fresh one, as the
        // pointer lets it change the path.
        CqChartDataPath all;
        if (chart)
            chart->linkedHighlightClear(&all, control);
    }
}

} // namespace

std::vector<CqAlive<CqChartLinkedActionGlobalEventDiagram>>
CqChartLinkedActionGlobalEventDiagram::findAll(CqObject* object)
{
    std::vector<CqAlive<CqChartLinkedActionGlobalEventDiagram>> links;
    // The search starts at the parent. A null object, or one without a diagram around it, gives an
    // empty list.
    const CqDiagram* const diagram = object ? cqDiagramAround(object->getParent()) : nullptr;
    if (!diagram)
        return links;
    for (CqGlobalEventDiagram* overlay : diagram->getGlobalEventDiagrams())
        if (auto* const link = dynamic_cast<CqChartLinkedActionGlobalEventDiagram*>(overlay))
            links.emplace_back(link);
    return links;
}

CqChartLinkedActionGlobalEventDiagram* CqChartLinkedActionGlobalEventDiagram::find(CqObject* object)
{
    const auto links = findAll(object);
    return links.empty() ? nullptr : links.front().get();
}

void CqChartLinkedActionGlobalEventDiagram::registerObtainLinkedChartsHandler_Scroll(
    std::function<Charts(CqChartLinkedAction*)> handler)
{
    // A later call replaces the former handler, and an empty one turns linked scrolling off.
    m_obtainLinkedChartsHandlerScroll = std::move(handler);
}

void CqChartLinkedActionGlobalEventDiagram::registerObtainLinkedChartsHandler_Highlight(
    std::function<Charts(CqChartLinkedAction*, bool&)> handler)
{
    m_obtainLinkedChartsHandlerHighlight = std::move(handler);
}

void CqChartLinkedActionGlobalEventDiagram::registerObtainLinkedChartsHandler_HighlightClear(
    std::function<Charts()> handler)
{
    m_obtainLinkedChartsHandlerHighlightClear = std::move(handler);
}

// Scrolling.

void CqChartLinkedActionGlobalEventDiagram::linkedScroll(CqChartLinkedAction* source, CqEvent event,
                                                         double ratio, bool vertical)
{
    // A copy, because the handler may delete this object, and the member with it, while it still
    // runs.
    const auto obtainCharts = m_obtainLinkedChartsHandlerScroll;
    if (!obtainCharts)
        return;
    const CqAlive self = this;
    const Question question(source, event);
    const Charts charts = obtainCharts(source);
    if (!question.isStillOpen()) // first: the source may stand in the answer
        return;
    event.postAction([self, charts = keep(charts), source = CqAlive(source), ratio, vertical] {
        // The source has already scrolled, so it is passed over even if the handler names it.
        for (const auto& chart : charts)
            if (chart && !(chart == source))
                chart->linkedScroll(ratio, vertical);
        if (self && !charts.empty())
            self->flushDirtyRect();
    });
}

// Highlights.

std::vector<CqLinkedHighlightPair>
CqChartLinkedActionGlobalEventDiagram::linkedHighlight(CqChartLinkedAction* source, CqEvent event,
                                                       CqChartDataPath* path)
{
    const auto obtainCharts = m_obtainLinkedChartsHandlerHighlight;
    if (!obtainCharts || !source)
        return {};
    const CqAlive self = this;
    const Question question(source, event);
    bool showHint = false;
    const Charts charts = obtainCharts(source, showHint);
    // Unlike in `linkedScroll`, `self` is tested at once: the flag below is a member and is
    // written before this returns.
    if (!self || !question.isStillOpen())
        return {};
    CqChartDataUser* const sourceUser = source->obtainDataUser();
    const CqProviderUse sourceProvider(sourceUser);
    // The source's provider can refuse the path, and then no other chart is asked.
    if (!sourceProvider || !sourceProvider->obtainDataShouldLinkedHighlightAction(sourceUser, path))
        return {};

    std::vector<CqLinkedHighlightPair> taken;
    for (CqChartLinkedAction* chart : charts) {
        CqChartDataUser* const user = chart ? chart->obtainDataUser() : nullptr;
        // Leaves out the source itself and any chart that shares its data user.
        if (user == sourceUser)
            continue;
        const CqProviderUse provider(user);
        if (!provider)
            continue;
        // The source's provider translates its path into one for the other provider, which may
        // still refuse it. A refused path is deleted at the end of this round; an accepted one is
        // released into the pair and belongs to the caller from then on.
        std::unique_ptr<CqChartDataPath> target(
            sourceProvider->obtainDataLinkedHighlightTargetPath(sourceUser, path, provider.get()));
        if (target && provider->obtainDataShouldLinkedHighlightAction(user, target.get()))
            taken.emplace_back(chart, target.release());
    }
    if (taken.empty())
        return taken;

    // Raised only when some chart takes part; otherwise the wheel would have the host asked for
    // nothing.
    m_isLinkedHighlightActive = true;
    std::vector<CqLinkedHighlightTarget> targets;
    for (const CqLinkedHighlightPair& pair : taken)
        targets.push_back(CqLinkedHighlightTarget::share(pair));
    // Runs after the caller has the pairs, so it works on targets of its own and looks again
    // whether each chart still lives.
    event.postAction([targets = std::move(targets), showHint, control = CqAlive(event.control)] {
        for (const CqLinkedHighlightTarget& target : targets)
            if (target.chart())
                target.chart()->linkedHighlight(target.path(), showHint, control.get());
    });
    return taken;
}

void CqChartLinkedActionGlobalEventDiagram::linkedHighlightClear(CqChartLinkedAction*, CqEvent event,
                                                                 std::vector<CqLinkedHighlightPair> pairs)
{
    linkedHighlightClear(event, std::vector<CqLinkedHighlightTarget>(pairs.begin(), pairs.end()));
}

void CqChartLinkedActionGlobalEventDiagram::linkedHighlightClear(CqEvent event,
                                                                 std::vector<CqLinkedHighlightTarget> targets)
{
    // Lowered even when `targets` is empty: the wheel then does nothing until the next highlight.
    m_isLinkedHighlightActive = false;
    CqLinkedHighlightTarget::clear(std::move(targets), event);
}

void CqChartLinkedActionGlobalEventDiagram::linkedHighlightClear(CqEvent event, bool post)
{
    const auto obtainCharts = m_obtainLinkedChartsHandlerHighlightClear;
    if (!obtainCharts || !m_isLinkedHighlightActive)
        return;
    // Lowered before the handler runs, as the handler may delete this object; no member is touched
    // after that call.
    m_isLinkedHighlightActive = false;
    const CqAlive<CqControl> control = event.control; // the host may close the window before it answers
    const auto clear = [charts = keep(obtainCharts()), control] { clearHighlights(charts, control.get()); };
    // The event may still hold a pointer to a closed window's control, so it gets the guard's
    // answer, null if the control is gone, before anything is posted.
    event.control = control.get();
    if (post)
        event.postAction(clear);
    else
        clear();
}

/// The charts scroll away below their highlights.
bool CqChartLinkedActionGlobalEventDiagram::customMouseWheel(CqEvent event, bool&)
{
    linkedHighlightClear(event, true);
    return false;
}

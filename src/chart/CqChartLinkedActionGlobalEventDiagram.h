#pragma once

#include "chart/CqLinkedHighlightTarget.h"
#include "foundation/CqAlive.h"
#include "host/CqGlobalEventDiagram.h"

#include <functional>
#include <set>
#include <vector>

class CqChartDataPath;
class CqChartLinkedAction;

/// Links the charts of a page: they highlight the same data and scroll together. The
/// host makes one, registers it with the page's diagram, and answers which charts
/// belong together.
///
/// Linked charts are told after the event, except by `linkedHighlightClear(event, false)`.
class CQ_API CqChartLinkedActionGlobalEventDiagram : public CqGlobalEventDiagram
{
public:
    using Charts = std::set<CqChartLinkedAction*>;

    /// Those that are registered with the diagram that `object` stands in.
    static std::vector<CqAlive<CqChartLinkedActionGlobalEventDiagram>> findAll(CqObject* object);
    /// The first of them, or null.
    static CqChartLinkedActionGlobalEventDiagram* find(CqObject* object);

    bool customMouseWheel(CqEvent event, bool& route) override;

    /// Ends all linked highlights of the charts that the handler names.
    virtual void linkedHighlightClear(CqEvent event, bool post);
    void linkedHighlightClear(CqEvent event) { linkedHighlightClear(event, false); }

    /// The linked charts follow where the user scrolls one of them. With new data, each stays at its own pixel: then
    /// call `linkedScroll` of all of them.
    void registerObtainLinkedChartsHandler_Scroll(std::function<Charts(CqChartLinkedAction*)> handler);
    /// The handler may set its second argument: then the linked charts show tooltips, on pages that had
    /// `registerGlobalControlSpaceEventDiagram` called once.
    void
    registerObtainLinkedChartsHandler_Highlight(std::function<Charts(CqChartLinkedAction*, bool&)> handler);
    void registerObtainLinkedChartsHandler_HighlightClear(std::function<Charts()> handler);

    void linkedScroll(CqChartLinkedAction* source, CqEvent event, double ratio, bool vertical);
    /// Highlights what stands for the same data in the linked charts. The paths in the
    /// result are the caller's, who hands them back to the clearing.
    std::vector<CqLinkedHighlightPair> linkedHighlight(CqChartLinkedAction* source, CqEvent event,
                                                       CqChartDataPath* path);
    void linkedHighlightClear(CqChartLinkedAction* source, CqEvent event,
                              std::vector<CqLinkedHighlightPair> pairs);
    /// The same for targets that were kept.
    void linkedHighlightClear(CqEvent event, std::vector<CqLinkedHighlightTarget> targets);

private:
    std::function<Charts(CqChartLinkedAction*)> m_obtainLinkedChartsHandlerScroll;
    std::function<Charts(CqChartLinkedAction*, bool&)> m_obtainLinkedChartsHandlerHighlight;
    std::function<Charts()> m_obtainLinkedChartsHandlerHighlightClear;
    bool m_isLinkedHighlightActive = false; ///< since the last clearing
};

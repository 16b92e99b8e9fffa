#pragma once

#include "chart/CqChartLinkedAction.h"
#include "foundation/CqAlive.h"
#include "foundation/CqExport.h"

#include <memory>
#include <utility>
#include <vector>

class CqChartDataPath;
struct CqEvent;

/// A linked chart and the element that is highlighted there.
using CqLinkedHighlightPair = std::pair<CqChartLinkedAction*, CqChartDataPath*>;

/// The same for whoever keeps it beyond a call. The chart may die meanwhile. The path is
/// deleted with the last one that keeps it: the highlight itself is posted, and its end may
/// come first.
class CQ_API CqLinkedHighlightTarget
{
public:
    /// Takes over the caller's share in the path.
    explicit CqLinkedHighlightTarget(const CqLinkedHighlightPair& pair);
    /// Leaves the caller its own.
    static CqLinkedHighlightTarget share(const CqLinkedHighlightPair& pair);
    /// Ends the highlights, after the event.
    static void clear(std::vector<CqLinkedHighlightTarget> targets, const CqEvent& event);

    /// Null when the chart has died.
    CqChartLinkedAction* chart() const { return m_chart.get(); }
    CqChartDataPath* path() const { return m_path.get(); }

private:
    CqAlive<CqChartLinkedAction> m_chart;
    std::shared_ptr<CqChartDataPath> m_path;
};

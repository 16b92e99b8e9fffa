#include "host/CqContext.h"

#include "foundation/CqFinally.h"
#include "foundation/CqGeometry.h"
#include "host/CqUseCaseDiagram.h"

#include <algorithm>
#include <exception>
#include <iterator>
#include <utility>

namespace
{

/// Each gets its turn, also when the host throws in one before it. Its first exception comes in the end.
template<class List, class Visit>
void visitAll(const List& list, Visit visit)
{
    std::exception_ptr first;
    for (const auto& entry : list) {
        try {
            visit(entry);
        } catch (...) {
            if (!first)
                first = std::current_exception();
        }
    }
    if (first)
        std::rethrow_exception(first);
}

} // namespace

// A control's brackets are counted. Ends without a beginning make the count
// negative, and later beginnings make up for them.

void CqContext::beginUpdate(CqControl* control)
{
    ++m_updateCounts[handleOf(control)];
}

void CqContext::endUpdate(CqControl* control)
{
    if (--m_updateCounts[handleOf(control)] != 0)
        return;
    // The diagram may have another size then, which moves the origin. Whatever
    // happens, nothing was painted since the bracket was opened.
    const CqFinally renewed([viewer = CqAlive(control)] {
        if (viewer)
            viewer->renewDiagramOrigin();
    });
    tellHeldBack(control ? takeHeldBack(control) : dirtyDiagrams(), false);
}

bool CqContext::isUpdating(CqControl* control) const
{
    const auto count = m_updateCounts.find(handleOf(control));
    return count != m_updateCounts.end() && count->second > 0;
}

// What a bracket holds back: the changes of all diagrams that its control has shown since
// the beginning. Other windows may show them, too.

/// The one that the control shows, and the one that it shows through that.
std::vector<CqAlive<CqDiagram>> CqContext::seenDiagrams(CqControl* control) const
{
    CqDiagram* const shown = getActiveDiagram(control);
    if (!shown)
        return {};
    const auto* const useCaseDiagram = dynamic_cast<CqUseCaseDiagram*>(shown);
    return {shown, useCaseDiagram ? useCaseDiagram->getSourceDiagram() : nullptr};
}

std::vector<CqAlive<CqDiagram>> CqContext::dirtyDiagrams() const
{
    std::vector<CqAlive<CqDiagram>> diagrams;
    for (const auto& [handle, rect] : m_dirtyRects)
        diagrams.push_back(dynamic_cast<CqDiagram*>(CqLiving::obtainLivingByHandle(handle)));
    return diagrams;
}

/// Before the control shows something else.
void CqContext::keepHeldBack(CqControl* control)
{
    if (isUpdating(control))
        std::ranges::copy(seenDiagrams(control), std::back_inserter(m_heldBackDiagrams[handleOf(control)]));
}

std::vector<CqAlive<CqDiagram>> CqContext::takeHeldBack(CqControl* control)
{
    std::vector<CqAlive<CqDiagram>> diagrams = seenDiagrams(control);
    if (const auto left = m_heldBackDiagrams.extract(handleOf(control)))
        std::ranges::copy(left.mapped(), std::back_inserter(diagrams));
    return diagrams;
}

void CqContext::tellHeldBack(const std::vector<CqAlive<CqDiagram>>& diagrams, bool hasWindowGone)
{
    const CqAlive<CqContext> self(this);
    visitAll(diagrams, [&](const CqAlive<CqDiagram>& diagram) {
        if (self && hasWindowGone)
            fitToNextWindow(diagram.get());
        if (!self || !diagram || viewersOf(diagram.get()).empty())
            return;
        diagram->layout(); // tells the windows when it was due
        if (self && diagram)
            notifyDirtyRect(diagram.get());
    });
}

// A diagram's bracket opens one for each control that shows it. The end closes
// just those: what the controls show may have changed, and a window whose bracket
// stays open never paints again. So these also outlive the diagram; the context
// takes its place as the subject of what is posted.

void CqContext::beginUpdate(CqDiagram* diagram)
{
    const std::vector<Viewer> viewers = viewersOf(diagram);
    m_diagramBrackets[handleOf(diagram)].push_back(viewers);
    for (const Viewer& viewer : viewers)
        tell(viewer, this, [this](CqControl& control) { beginUpdate(&control); });
}

void CqContext::endUpdate(CqDiagram* diagram)
{
    const News end = [this](CqControl& control) { endUpdate(&control); };
    const auto brackets = m_diagramBrackets.find(handleOf(diagram));
    if (brackets == m_diagramBrackets.end()) {
        tellViewers(diagram, end);
        return;
    }
    const std::vector<Viewer> viewers = std::move(brackets->second.back());
    brackets->second.pop_back();
    if (brackets->second.empty())
        m_diagramBrackets.erase(brackets);
    const CqAlive<CqContext> self(this);
    visitAll(viewers, [&](const Viewer& viewer) {
        if (self)
            tell(viewer, this, end);
    });
}

/// A diagram that leaves may die before the host ends its brackets. Those that it still
/// ends close nothing then. Returns the controls that may paint again.
std::vector<CqAlive<CqControl>> CqContext::endBrackets(const CqDiagram* diagram)
{
    std::vector<CqAlive<CqControl>> controls;
    const auto brackets = m_diagramBrackets.find(handleOf(diagram));
    if (brackets == m_diagramBrackets.end())
        return controls;
    for (std::vector<Viewer>& bracket : brackets->second)
        for (const Viewer& viewer : std::exchange(bracket, {}))
            if (viewer.control && --m_updateCounts[handleOf(viewer.control.get())] == 0)
                controls.push_back(viewer.control);
    return controls;
}

bool CqContext::isUpdating(CqDiagram* diagram) const
{
    const std::vector<CqAlive<CqControl>> controls = directViewersOf(diagram);
    return isUpdating(controls.empty() ? nullptr : controls.back().get());
}

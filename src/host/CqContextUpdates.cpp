#include "host/CqContext.h"

#include "foundation/CqGeometry.h"

// A control's brackets are counted. Ends without a beginning make the count
// negative, and later beginnings make up for them.

void CqContext::beginUpdate(CqControl* control)
{
    ++m_updateCounts[handleOf(control)];
}

void CqContext::endUpdate(CqControl* control)
{
    if (--m_updateCounts[handleOf(control)] != 0 || !control)
        return;
    const CqAlive<CqContext> self(this);
    const CqAlive<CqControl> viewer(control);
    const CqAlive<CqDiagram> diagram(getActiveDiagram(control));
    const bool hasChanged =
        diagram && (diagram->requireLayout() || !cqIsEmptyRect(getDirtyRect(diagram.get())));
    if (diagram)
        diagram->layout();
    // The bracket has kept it from everybody.
    if (self && diagram && hasChanged)
        tellViewers(diagram.get(), [control](CqControl& other) {
            if (&other != control)
                other.notifyDiagramSizeChanged();
        });
    // The diagram may have another size now, which moves the origin. Whatever
    // happened, nothing was painted since the bracket was opened.
    if (viewer)
        viewer->renewDiagramOrigin();
}

bool CqContext::isUpdating(CqControl* control) const
{
    const auto count = m_updateCounts.find(handleOf(control));
    return count != m_updateCounts.end() && count->second > 0;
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
    for (const Viewer& viewer : viewers)
        if (self)
            tell(viewer, this, end);
}

bool CqContext::isUpdating(CqDiagram* diagram) const
{
    const std::vector<CqAlive<CqControl>> controls = directViewersOf(diagram);
    return isUpdating(controls.empty() ? nullptr : controls.back().get());
}

/*
 * Keeps a context's lists and maps right while controls and diagrams join, leave or die. Leaving
 * has two stages: `takeOut` cuts all links without calling anybody back and returns whom it
 * concerns, and the caller tells them once everything is consistent. Callbacks may delete a
 * control, a diagram or the context itself, so `CqAlive` guards are checked after them.
 * `forgetControl` and `forgetDiagram` use the same first stage and also erase what a mere removal
 * leaves behind.
 */
#include "host/CqContext.h"

#include "host/CqRestingPointer.h"
#include "host/CqUseCaseDiagram.h"
#include "host/CqWindowMessages.h"
#include "scene/CqRetirement.h"
#include "widgets/CqGlobalHint.h"

#include <algorithm>
#include <iterator>
#include <unordered_set>

namespace
{

bool isUseCaseDiagram(const CqDiagram* diagram)
{
    return dynamic_cast<const CqUseCaseDiagram*>(diagram) != nullptr;
}

/// A list may hold a diagram more than once.
std::vector<CqDiagram*> withoutRepetitions(const std::vector<CqDiagram*>& diagrams)
{
    std::unordered_set<CqDiagram*> seen;
    std::vector<CqDiagram*> unique;
    // `insert` reports true only for the first occurrence, so the order stays: {A, B, A} gives {A,
    // B}.
    std::ranges::copy_if(diagrams, std::back_inserter(unique),
                         [&seen](CqDiagram* diagram) { return seen.insert(diagram).second; });
    return unique;
}

/// Nobody sees a release in a window that goes, and what it has posted would be lost.
void finishInput(CqControl& control)
{
    // Every call below can run host code that deletes the control, so `self` is tested before each
    // further use.
    const CqAlive<CqControl> self(&control);
    const HWND window = control.getMousePressed() ? control.getWin32Handle() : nullptr;
    if (self && control.getMousePressed())
        cq_controlHandleMessage(&control, window, WM_KILLFOCUS, 0, 0);
    if (self)
        control.customEvent();
}

/// What was kept for null stays.
template<class T>
void dropDead(std::map<long long, T>& entries)
{
    // Keys are handles, not addresses, so asking about a dead object touches no freed memory.
    std::erase_if(entries, [](const auto& entry) {
        return entry.first != 0 && !CqLiving::obtainLivingByHandle(entry.first);
    });
}

} // namespace

CqContext::CqContext()
{
    cqGlobalHint.beginUse();
}

CqContext::~CqContext()
{
    cqGlobalHint.endUse();
    // From here on no control and no diagram reports its own end to this context.
    for (CqControl* control : m_controls)
        control->setContext(nullptr);
    // The member list is emptied first, and repetitions go because a diagram listed twice would be
    // deleted twice.
    std::vector<CqDiagram*> diagrams = withoutRepetitions(std::exchange(m_diagrams, {}));
    for (CqDiagram* diagram : diagrams)
        diagram->setContext(nullptr);

    // Use-case diagrams let go of their sources, which must still live then.
    std::ranges::stable_partition(diagrams, isUseCaseDiagram);
    // Starts only after every diagram has lost its context, so no destructor finds its way back
    // into this half-destroyed object.
    for (CqDiagram* diagram : diagrams)
        delete diagram;
}

// Text. Use-case diagrams are no part of it: they belong to the windows that are open.

void CqContext::customSerialize()
{
    serializeObjectList("diagrams", writtenDiagrams());
}

std::string CqContext::customSerializeTypeID()
{
    return "CqContext";
}

bool CqContext::customDeserialize()
{
    // Reading starts from the present diagrams, which lets `deserializeObjectList` work on them.
    // The use-case diagrams, left out here, are put back by `store` behind those read: with U as a
    // use-case diagram, {A, U, B} read as {A, B, C} becomes {A, B, C, U}.
    std::vector<CqDiagram*> diagrams = writtenDiagrams();
    std::vector<CqAlive<CqControl>> leftControls;
    const auto store = [&] {
        std::vector<CqDiagram*> stored = diagrams;
        std::ranges::copy_if(m_diagrams, std::back_inserter(stored), isUseCaseDiagram);
        m_diagrams = std::move(stored);
        // Before they are read: the host may delete them meanwhile, or give them to another context.
        for (CqDiagram* diagram : m_diagrams)
            adoptDiagram(diagram);
    };
    // The controls are only collected here and told after the read, when the list is complete.
    const auto remove = [&](CqDiagram* diagram) {
        std::ranges::copy(takeOut(diagram), std::back_inserter(leftControls));
        diagram->setContext(nullptr);
        CqRetirement::retire(diagram);
    };
    const bool isRead = deserializeObjectList<CqDiagram>("diagrams", diagrams, {}, remove, store);
    // Reading can end this context's life; after that no member may be touched.
    if (hasDiedInRead())
        return false;
    // Also done after a failed read, since diagrams may have been removed by then.
    tellDiagramHasLeft(leftControls);
    return isRead;
}

std::vector<CqDiagram*> CqContext::writtenDiagrams() const
{
    std::vector<CqDiagram*> diagrams = withoutRepetitions(m_diagrams);
    std::erase_if(diagrams, isUseCaseDiagram);
    return diagrams;
}

// Controls.

void CqContext::addControl(CqControl* control)
{
    if (!control)
        return;
    // Taken before `removeControl`, which finishes input and runs posted actions that may delete
    // either object.
    const CqAlive<CqContext> self(this);
    const CqAlive<CqControl> added(control);
    if (CqContext* const former = control->getContext(); former && former != this)
        former->removeControl(control);
    if (!self || !added)
        return;
    dropDeadEntries();
    m_controls.insert(control);
    control->setContext(this);
    for (CqDiagram* diagram : m_diagrams)
        addCoordinateMap(control, diagram);
    // Comes last: these calls reach the control and the host, and nothing after them relies on
    // either object.
    control->doInTurn({&CqControl::notifyResetScroller, &CqControl::screenDidResize});
}

void CqContext::removeControl(CqControl* control)
{
    if (!control)
        return;
    const CqAlive<CqContext> self(this);
    const CqAlive<CqControl> removed(control);
    // Must happen while the control is still attached, so that its last messages find this
    // context.
    if (control->getContext() == this)
        finishInput(*control);
    if (removed)
        cqGlobalHint.hideForControl(control);
    if (!self || !removed)
        return;
    const CqAlive<CqDiagram> left = cqRestingPointer.forgetWindow(control);
    std::vector<CqAlive<CqDiagram>> heldBack = takeOut(control);
    heldBack.push_back(left); // other windows may show it
    // Finishing the input may have moved the control to another context, whose link must stay.
    if (control->getContext() == this)
        control->setContext(nullptr);
    tellHeldBack(heldBack, true);
}

std::vector<CqAlive<CqDiagram>> CqContext::forgetControl(CqControl* control)
{
    std::vector<CqAlive<CqDiagram>> heldBack = takeOut(control);
    // `takeOut` leaves this count, so a control that is removed but lives on keeps its open
    // brackets.
    m_updateCounts.erase(handleOf(control));
    return heldBack;
}

/// Calls nobody back. Returns the diagrams whose changes its update bracket held back from
/// others, and the one whose size it decided on.
std::vector<CqAlive<CqDiagram>> CqContext::takeOut(CqControl* control)
{
    std::vector<CqAlive<CqDiagram>> heldBack;
    if (isUpdating(control))
        heldBack = takeHeldBack(control);
    // Asked before the showing is erased below, because the turn that decides the size is stored
    // there.
    heldBack.push_back(diagramSizedBy(control));
    m_controls.erase(control);
    std::erase_if(m_coordinateMaps, [control](const auto& entry) { return entry.first.first == control; });
    const auto showing = m_showings.find(handleOf(control));
    if (showing == m_showings.end())
        return heldBack;
    // Copied out, since the reference lives in the entry that the next line erases. The preview
    // can be judged unused only once that entry is gone.
    const CqAlive<CqDiagram> diagram = showing->second.diagram;
    m_showings.erase(showing);
    deleteUnusedPreview(diagram.get());
    return heldBack;
}

double CqContext::getScalingFactor() const
{
    return m_controls.empty() ? 1.0 : (*m_controls.begin())->getScalingFactor();
}

// Diagrams.

void CqContext::addDiagram(CqDiagram* diagram)
{
    addDiagram(diagram, -1);
}

void CqContext::addDiagram(CqDiagram* diagram, int index)
{
    if (!diagram)
        return;
    std::vector<CqAlive<CqControl>> leftControls;
    // Within the same context nothing is taken out, so adding a diagram again lists it twice.
    if (CqContext* const former = diagram->getContext(); former && former != this) {
        cqRestingPointer.forgetPage(diagram);
        leftControls = former->takeOut(diagram);
    }
    dropDeadEntries();
    // The sign is tested before the cast, which would turn -1 into a huge number. With three
    // diagrams, 0 to 2 insert, while 3 and -1 append.
    const bool isInside = index >= 0 && static_cast<std::size_t>(index) < m_diagrams.size();
    m_diagrams.insert(isInside ? m_diagrams.begin() + index : m_diagrams.end(), diagram);
    adoptDiagram(diagram);
    // The former context's controls hear of it only now, when the diagram already belongs here.
    tellDiagramHasLeft(leftControls);
}

void CqContext::adoptDiagram(CqDiagram* diagram)
{
    diagram->setContext(this);
    for (CqControl* control : m_controls)
        addCoordinateMap(control, diagram);
}

void CqContext::removeDiagram(CqDiagram* diagram)
{
    // A diagram that isn't listed here is left alone, and the host's action doesn't run.
    if (indexOfDiagram(diagram) < 0)
        return;
    const CqAlive<CqContext> self(this);
    const CqAlive<CqDiagram> removed(diagram);
    cqRestingPointer.forgetPage(diagram);
    const std::vector<CqAlive<CqControl>> leftControls = takeOut(diagram);
    diagram->setContext(nullptr);
    tellDiagramHasLeft(leftControls);
    if (!self || !removed)
        return;
    // Called through a copy, because the host may register another action from inside this one. It
    // may also delete the diagram, so nothing follows.
    if (const auto action = m_diagramRemovedAction)
        action(diagram);
}

void CqContext::forgetDiagram(CqDiagram* diagram)
{
    takeOut(diagram);
    const long long handle = handleOf(diagram);
    // These entries survive a mere removal: a diagram that is added again finds its dirty
    // rectangle and its action under the same handle.
    m_diagramBrackets.erase(handle);
    m_dirtyRects.erase(handle);
    m_activeDiagramActions.erase(handle);
}

/// Calls nobody back. Returns the controls that showed the diagram in any way and now
/// show nothing, and those that only its update brackets kept from painting.
std::vector<CqAlive<CqControl>> CqContext::takeOut(CqDiagram* diagram)
{
    // Removes every repetition, so one call is enough for a diagram listed twice.
    std::erase(m_diagrams, diagram);
    std::erase(m_previews, diagram);
    std::erase_if(m_coordinateMaps, [diagram](const auto& entry) { return entry.first.second == diagram; });
    std::vector<CqAlive<CqControl>> leftControls = clearControls(diagram);
    std::ranges::copy(endBrackets(diagram), std::back_inserter(leftControls));
    // Walks a list of its own, as deleting a preview changes `m_diagrams`. Previews the context
    // made go with their source; those of the host stay and only lose it.
    for (CqUseCaseDiagram* useCaseDiagram : getUseCaseDiagrams(diagram)) {
        if (indexOfDiagram(useCaseDiagram) < 0)
            continue; // listed twice, and deleted the first time
        std::ranges::copy(clearControls(useCaseDiagram), std::back_inserter(leftControls));
        if (isOwnPreview(useCaseDiagram))
            deletePreview(useCaseDiagram);
        else
            useCaseDiagram->setSourceDiagram(nullptr);
    }
    return leftControls;
}

std::vector<CqAlive<CqControl>> CqContext::clearControls(const CqDiagram* diagram)
{
    std::vector<CqAlive<CqControl>> controls;
    for (const CqAlive<CqControl>& control : showingControls())
        if (getActiveDiagram(control.get()) == diagram) {
            // Safe during the loop, which runs over a separate list and not over `m_showings`.
            m_showings.erase(handleOf(control.get()));
            controls.push_back(control);
        }
    return controls;
}

/// Lets the controls and the host see what they show now, mostly nothing.
void CqContext::tellDiagramHasLeft(const std::vector<CqAlive<CqControl>>& controls)
{
    // Uses no member, since one of these calls may delete the context. Each control is tested at
    // its turn because an earlier one may have ended it.
    for (const CqAlive<CqControl>& control : controls)
        if (control)
            control->doInTurn({&CqControl::notifyResetScroller, &CqControl::screenDidResize,
                               &CqControl::notifyFullScreenDirtyRect});
}

/// What was kept for somebody who had left before he died.
void CqContext::dropDeadEntries()
{
    // Swept whenever something is added, which keeps leftovers from piling up.
    dropDead(m_showings);
    dropDead(m_dirtyRects);
    dropDead(m_updateCounts);
    dropDead(m_diagramBrackets);
    dropDead(m_heldBackDiagrams);
    dropDead(m_activeDiagramActions);
}

CqDiagram* CqContext::diagramAtIndex(std::size_t index) const
{
    // A negative argument arrives as a huge unsigned number and so gives null too.
    return index < m_diagrams.size() ? m_diagrams[index] : nullptr;
}

int CqContext::indexOfDiagram(CqDiagram* diagram) const
{
    const auto found = std::ranges::find(m_diagrams, diagram);
    // The first position counts: in {A, B, A}, A is at 0.
    return found == m_diagrams.end() ? -1 : static_cast<int>(found - m_diagrams.begin());
}

std::vector<CqUseCaseDiagram*> CqContext::getUseCaseDiagrams(CqDiagram* source) const
{
    std::vector<CqUseCaseDiagram*> diagrams;
    // Repetitions are kept, so callers that delete must check each entry again. A null source
    // finds the use-case diagrams that have none.
    for (CqDiagram* diagram : m_diagrams)
        if (auto* const useCaseDiagram = dynamic_cast<CqUseCaseDiagram*>(diagram);
            useCaseDiagram && useCaseDiagram->getSourceDiagram() == source)
            diagrams.push_back(useCaseDiagram);
    return diagrams;
}

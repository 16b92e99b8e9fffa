/*
 * Connects mouse clicks and highlights on one data element with the host's provider and with
 * linked charts. A registration remembers the user and, for clicks, leaves a mouse-up responder
 * with the owner. When that fires, the release is tested, then the conditions, and then the
 * provider is asked for a menu context or an action. Host code may delete the chart or close its
 * window during such calls, so what is used afterwards is watched and tested again. Highlights
 * collect their targets until a clear or the destructor hands them back.
 */
#include "chart/CqChartDataAction.h"

#include "chart/CqChart.h"
#include "chart/CqChartLinkedActionGlobalEventDiagram.h"
#include "chart/CqProviderUse.h"
#include "host/CqControl.h"
#include "host/CqMessage.h"
#include "host/CqRestingPointer.h"

#include <utility>

namespace
{

constexpr int chartElementMenu = 1;

} // namespace

// The path stays null and the target list empty, so two actions never own the same path.
CqChartDataAction::CqChartDataAction(const CqChartDataAction& other) : m_owner(other.m_owner)
{
    *this = other;
}

CqChartDataAction& CqChartDataAction::operator=(const CqChartDataAction& other)
{
    // An assigned-to action keeps its own path and highlights, as neither is touched here.
    m_rightClickMenuTriggerCondition = other.m_rightClickMenuTriggerCondition;
    m_leftClickActionTriggerCondition = other.m_leftClickActionTriggerCondition;
    m_linkedHighlightActionTriggerCondition = other.m_linkedHighlightActionTriggerCondition;
    m_owner = other.m_owner;
    m_dataUser = other.m_dataUser;
    return *this;
}

CqChartDataAction::~CqChartDataAction()
{
    // Targets still highlighted have no other clear to wait for once this action is gone.
    if (!m_linkedHighlightTargets.empty()) {
        const CqRestingPointer::Quiet quiet;
        CqLinkedHighlightTarget::clear(std::move(m_linkedHighlightTargets),
                                       CqRestingPointer::makeQuietLeave());
    }
    delete m_dataPath;
}

// Paths and conditions.

CqChartDataPath* CqChartDataAction::createDataPath()
{
    return new CqChartDataPath;
}

/// Hosts hand over the same path for each interaction.
void CqChartDataAction::keepDataPath(CqChartDataPath* path)
{
    // Deleting on an equal pointer would leave the member dangling. A null path drops the kept
    // one, and `createDataPath` serves again.
    if (path != m_dataPath)
        delete std::exchange(m_dataPath, path);
}

CqChartDataAction::PathInUse CqChartDataAction::getDataPath()
{
    // The kept path is only lent, so its deleter does nothing.
    if (m_dataPath)
        return {m_dataPath, [](CqChartDataPath*) {}};
    // A null from `createDataPath` gives an empty result, which callers test for.
    return {createDataPath(), [](CqChartDataPath* path) { delete path; }};
}

// `standing` is a member pointer so that the same kind of condition can be read from this action
// and from the chart. A condition passed in decides alone: if it returns true, a standing one that
// would return false isn't asked.
bool CqChartDataAction::isAllowed(Condition CqChartDataAction::*standing, CqChartDataUser* user,
                                  const Condition& condition) const
{
    const auto holds = [](const Condition& asked) { return !asked || asked(); };
    if (condition)
        return condition();
    // Null when the user is no data action. When the chart is this very object, its condition
    // isn't asked twice.
    const auto* const chart = dynamic_cast<const CqChartDataAction*>(user);
    return holds(this->*standing) && (!chart || chart == this || holds(chart->*standing));
}

bool CqChartDataAction::isClick(const CqEvent& release)
{
    return !release.isMadeUp && m_owner->ptInRect(release.getMousePoint());
}

void CqChartDataAction::registerRightClickMenuTriggerCondition(Condition condition)
{
    // An empty function lifts the veto, since `isAllowed` takes it for a yes. The same goes for
    // the other two conditions.
    m_rightClickMenuTriggerCondition = std::move(condition);
}

void CqChartDataAction::registerLeftClickActionTriggerCondition(Condition condition)
{
    m_leftClickActionTriggerCondition = std::move(condition);
}

void CqChartDataAction::registerLinkedHighlightActionTriggerCondition(Condition condition)
{
    m_linkedHighlightActionTriggerCondition = std::move(condition);
}

// Right click.

void CqChartDataAction::registerRightClickMenu(CqChartDataUser* user, CqChartDataPath* path,
                                               Condition condition)
{
    // Must come first: the registration below already shows the path to the provider.
    keepDataPath(path);
    registerRightClickMenu(user, std::move(condition));
}

void CqChartDataAction::registerRightClickMenu(CqChartDataUser* user, Condition condition)
{
    m_dataUser = user;
    const PathInUse path = getDataPath();
    if (!path)
        return;
    const CqProviderUse provider(user);
    const CqAlive<CqChartDataAction> asking(this); // the host may delete the chart instead
    // `asking` is tested last, after the provider's answer, because `m_owner` is read next.
    if (!provider || !provider->obtainDataShouldRightClickAction(user, path.get()) || !asking)
        return;
    // The responder may outlive this action, so it holds a watched pointer and returns true once
    // that is empty.
    m_owner->registerEventResponder(
        CqEventResponderType::MouseUp, {CqEventKey::RightButton},
        [self = CqAlive<CqChartDataAction>(this), condition = std::move(condition)](CqEvent event) {
            return !self || !self->isClick(event) || self->_triggerRightClickMenu(event, condition);
        });
}

// The host may close the event's window while it is asked.

bool CqChartDataAction::_triggerRightClickMenu(CqEvent event, const Condition& condition)
{
    // Watched from before the first condition runs, as that is host code already.
    const CqAlive<CqControl> window = event.control;
    if (!isAllowed(&CqChartDataAction::m_rightClickMenuTriggerCondition, m_dataUser, condition))
        return true;
    // Only the context leaves the block: a path made for this click is deleted before the menu
    // opens.
    void* context = nullptr;
    {
        const PathInUse path = getDataPath();
        const CqProviderUse provider(m_dataUser, CqProviderUse::For::Click);
        if (!path || !provider || !window)
            return true;
        context = provider->obtainDataRightClickContext(m_dataUser, path.get());
    }
    if (!window)
        return false;
    // Points to the local event, so it is good only until this function returns.
    CqMessageRightClickParam param(&event, context);
    param.kind = chartElementMenu;
    // The host shows its menu meanwhile, and may delete the chart.
    event.control->notifyRightClickMenu(&param, {});
    // No member may be read after the notification.
    return false;
}

// Left click.

void CqChartDataAction::registerLeftClickAction(CqChartDataUser* user, CqChartDataPath* path,
                                                Condition condition)
{
    keepDataPath(path);
    registerLeftClickAction(user, std::move(condition));
}

void CqChartDataAction::registerLeftClickAction(CqChartDataUser* user, Condition condition)
{
    m_dataUser = user;
    m_owner->registerEventResponder(
        CqEventResponderType::MouseUp, {CqEventKey::LeftButton},
        [self = CqAlive<CqChartDataAction>(this), condition = std::move(condition)](CqEvent event) {
            // The user is read at the click, so a later registration with another user also counts
            // for this responder.
            return !self || !self->isClick(event)
                || self->_triggerRegisteredLeftClickAction(self->m_dataUser, true, event, condition);
        });
}

bool CqChartDataAction::_triggerRegisteredLeftClickAction(CqChartDataUser* user, bool post,
                                                          const CqEvent& event, const Condition& condition)
{
    const CqAlive<CqControl> window = event.control;
    if (!isAllowed(&CqChartDataAction::m_leftClickActionTriggerCondition, user, condition))
        return true;
    std::function<void()> action;
    {
        const PathInUse path = getDataPath();
        const CqProviderUse provider(user, CqProviderUse::For::Click);
        // The first answer may cost the user its life, and the second question needs it.
        const CqAlive<CqChartDataUser> asking(user);
        if (!path || !provider || !provider->obtainDataShouldLeftClickAction(user, path.get()) || !asking)
            return true;
        action = provider->obtainDataLeftClickAction(user, path.get());
    }
    // The path and the provider are released by now. A posted action is dropped when the window
    // has closed; a direct one runs regardless. Without an action the result is still false.
    if (action && !post)
        action(); // the host may delete the chart in it
    else if (action && window)
        event.postAction(action);
    return false;
}

void CqChartDataAction::triggerLeftClickAction(CqChartDataUser* user)
{
    _triggerRegisteredLeftClickAction(user, false, CqEvent(), {});
}

// Linked highlights.

void CqChartDataAction::registerLinkedHighlightAction(CqChartDataUser* user, CqChartDataPath* path,
                                                      Condition condition)
{
    keepDataPath(path);
    registerLinkedHighlightAction(user, std::move(condition));
}

void CqChartDataAction::registerLinkedHighlightAction(CqChartDataUser* user, Condition condition)
{
    m_dataUser = user;
    // No responder is registered, as charts trigger highlights themselves. The condition becomes
    // the standing one, unless the element has no path.
    if (condition && getDataPath())
        m_linkedHighlightActionTriggerCondition = std::move(condition);
}

void CqChartDataAction::triggerLinkedHighlightAction(CqChartDataUser* user, CqObject* object, CqEvent event)
{
    _triggerRegisteredLinkedHighlightAction(user, object, true, event, {});
}

void CqChartDataAction::triggerLinkedHighlightClearAction(CqChartDataUser* user, CqObject* object,
                                                          CqEvent event)
{
    _triggerRegisteredLinkedHighlightClearAction(user, object, true, event, {});
}

bool CqChartDataAction::_triggerRegisteredLinkedHighlightAction(CqChartDataUser* user, CqObject* object, bool,
                                                                CqEvent event, const Condition& condition)
{
    // A load in a linked chart may bring another item under a resting pointer, and so on for ever.
    if (cqRestingPointer.isQuiet())
        return true;
    // The user can't be null, since its chart is asked for below.
    if (!user || !isAllowed(&CqChartDataAction::m_linkedHighlightActionTriggerCondition, user, condition))
        return true;
    // Held until the loop ends, because the linked charts are given the bare pointer.
    const PathInUse path = getDataPath();
    auto* const link = CqChartLinkedActionGlobalEventDiagram::find(object);
    if (!path || !link)
        return true;
    // Nothing comes back when the host has deleted the chart before it answered.
    for (const CqLinkedHighlightPair& pair : link->linkedHighlight(user->getChart(), event, path.get()))
        m_linkedHighlightTargets.emplace_back(pair);
    return false;
}

bool CqChartDataAction::_triggerRegisteredLinkedHighlightClearAction(CqChartDataUser*, CqObject* object, bool,
                                                                     CqEvent event, const Condition&)
{
    // Conditions aren't asked: a veto here would leave the highlight standing.
    auto* const link =
        m_linkedHighlightTargets.empty() ? nullptr : CqChartLinkedActionGlobalEventDiagram::find(object);
    // The targets are kept, for a later clear or the destructor.
    if (!link)
        return true;
    // The list is emptied before the call, so a clear that comes back in during it finds nothing
    // to do.
    link->linkedHighlightClear(event, std::exchange(m_linkedHighlightTargets, {}));
    return false;
}

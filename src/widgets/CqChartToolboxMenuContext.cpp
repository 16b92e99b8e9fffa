/*
 * Keeps entries in the order they were added, each with a shared owner, and hands them out as
 * plain pointers that are good while some owner lives.
 */
#include "widgets/CqChartToolboxMenuContext.h"

#include "widgets/CqChartToolboxMenuContextAction.h"

CqChartToolboxMenuContext::~CqChartToolboxMenuContext()
{
    for (auto& action : m_actions) // a vector alone promises no order
        action.reset();
}

void CqChartToolboxMenuContext::addAction(CqChartToolboxMenuContextAction* action)
{
    std::shared_ptr<CqChartToolboxMenuContextAction> owner;
    if (action)
        owner = action->weak_from_this().lock(); // somebody may own it already
    // A first owner made here also sets the action's weak reference, so a later addAction joins it
    // rather than deleting twice.
    if (!owner)
        owner.reset(action);
    m_actions.push_back(std::move(owner));
}

void CqChartToolboxMenuContext::addActions(std::vector<CqChartToolboxMenuContextAction*> actions)
{
    for (CqChartToolboxMenuContextAction* action : actions)
        addAction(action);
}

std::vector<CqChartToolboxMenuContextAction*> CqChartToolboxMenuContext::getActions() const
{
    std::vector<CqChartToolboxMenuContextAction*> actions;
    for (const auto& action : m_actions)
        actions.push_back(action.get());
    return actions;
}

#pragma once

#include "chart/CqLinkedHighlightTarget.h"
#include "foundation/CqAlive.h"
#include "foundation/CqExport.h"
#include "scene/CqEvent.h"

#include <functional>
#include <memory>
#include <vector>

class CqChartDataPath;
class CqChartDataProvider;
class CqChartDataUser;
class CqObject;

/// Mixed into charts and into what they draw: what the user can do with one element of
/// the data. The host's provider supplies a click action and a menu, and linked charts
/// highlight the same element.
///
/// The provider is asked whether the element takes part: at each registration, for left clicks at each
/// click. Conditions can veto each single time. A condition that is handed to a registration
/// replaces the standing one, which else holds together with that of the chart, when
/// that is a data action, too.
class CQ_API CqChartDataAction
{
public:
    using Condition = std::function<bool()>;

    /// The events of `owner` trigger the actions. It outlives this part of itself.
    explicit CqChartDataAction(CqObject* owner) : m_owner(owner) {}
    /// Copies have the conditions, but neither the path nor the highlights.
    CqChartDataAction(const CqChartDataAction& other);
    CqChartDataAction& operator=(const CqChartDataAction& other);
    virtual ~CqChartDataAction();

    /// The element that this action stands for, as a new path for the caller. Null: none. By
    /// default an empty path: all of the chart.
    virtual CqChartDataPath* createDataPath();

    // With a path, an action takes ownership of it and uses it from then on, for all of
    // its interactions, in place of `createDataPath`.

    virtual void registerRightClickMenu(CqChartDataUser* user, CqChartDataPath* path, Condition condition);
    virtual void registerRightClickMenu(CqChartDataUser* user, Condition condition);
    virtual void registerRightClickMenuTriggerCondition(Condition condition);
    virtual void registerLeftClickAction(CqChartDataUser* user, CqChartDataPath* path, Condition condition);
    virtual void registerLeftClickAction(CqChartDataUser* user, Condition condition);
    virtual void registerLeftClickActionTriggerCondition(Condition condition);
    /// Runs the host's action at once, as if the element had been clicked.
    virtual void triggerLeftClickAction(CqChartDataUser* user);
    virtual void registerLinkedHighlightAction(CqChartDataUser* user, CqChartDataPath* path,
                                               Condition condition);
    /// An empty condition leaves the standing one alone.
    virtual void registerLinkedHighlightAction(CqChartDataUser* user, Condition condition);
    virtual void registerLinkedHighlightActionTriggerCondition(Condition condition);
    /// Charts call it when the element becomes highlighted. `object` stands in the page.
    virtual void triggerLinkedHighlightAction(CqChartDataUser* user, CqObject* object, CqEvent event);
    virtual void triggerLinkedHighlightClearAction(CqChartDataUser* user, CqObject* object, CqEvent event);

protected:
    /// Whether the end of a press is a click: one that is made up isn't, nor one beside the owner. Who
    /// drags the pointer away takes the press back.
    virtual bool isClick(const CqEvent& release);

    // The same for charts that bring a condition of their own. False when something
    // was done. The flag is always true: linked charts are told after the event.

    bool _triggerRegisteredLinkedHighlightAction(CqChartDataUser* user, CqObject* object, bool post,
                                                 CqEvent event, const Condition& condition);
    bool _triggerRegisteredLinkedHighlightClearAction(CqChartDataUser* user, CqObject* object, bool post,
                                                      CqEvent event, const Condition& condition);

private:
    using PathInUse = std::unique_ptr<CqChartDataPath, void (*)(CqChartDataPath*)>;

    void keepDataPath(CqChartDataPath* path);
    /// The kept path, or a new one that goes with the result.
    PathInUse getDataPath();
    bool isAllowed(Condition CqChartDataAction::*standing, CqChartDataUser* user,
                   const Condition& condition) const;
    bool _triggerRightClickMenu(CqEvent event, const Condition& condition);
    bool _triggerRegisteredLeftClickAction(CqChartDataUser* user, bool post, const CqEvent& event,
                                           const Condition& condition);

    CqChartDataPath* m_dataPath = nullptr; ///< owned
    Condition m_rightClickMenuTriggerCondition;
    Condition m_leftClickActionTriggerCondition;
    Condition m_linkedHighlightActionTriggerCondition;
    std::vector<CqLinkedHighlightTarget> m_linkedHighlightTargets; ///< until they are cleared
    CqObject* m_owner;
    CqChartDataUser* m_dataUser = nullptr;
};

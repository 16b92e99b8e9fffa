#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqRestored.h"
#include "scene/CqEvent.h"

#include <functional>
#include <vector>

class CqDiagram;
class CqObject;

/// The pointer between two of its moves: data come, layouts move things and pages change while it rests.
///
/// There is one for all windows. When a chart under it lays out anew, the window looks once what lies there
/// now, before it paints. The nodes then show the marks of a pointer that has come there and moved; a tooltip
/// comes back only in the chart that had one. A press, a menu, another page, or a host that hides the tooltip
/// end that until the next move.
///
/// A look is no event: the host hears of nothing, and what it was told stays true until the next move. Only what
/// the library shows follows: `CqObject::pointerCame` and its neighbours, and the responders that are registered
/// with `cqRegisterOwnResponder`.
class CqRestingPointer
{
public:
    /// A page got an event in one of its windows. It has passed it on to its objects when `isForwarded`.
    void note(CqEventResponderType type, CqDiagram& page, const CqEvent& event, bool isForwarded);
    /// After a page has passed an event on to its objects.
    void noteEnd(CqEventResponderType type, CqDiagram& page);
    /// The tooltip that shows now is the one that may come back.
    void noteHint();
    /// One was shown: it is right until its object changes or moves.
    void hintShown();
    /// The host hides the tooltip, or what would come back of it.
    void hintHidden();
    /// Nothing comes up by itself until the pointer moves.
    void stopLooking();
    /// The tooltip of this window has gone for another reason than what lies under the pointer.
    void forgetHint(const CqControl* window);

    /// What the node shows has changed, or has moved: its page looks before it paints.
    void requireLook(CqObject& node);
    /// What the page does for it once it has laid out. It paints only afterwards.
    void look(CqDiagram& page);
    /// Since the last move: objects may show something for the pointer of which no event has told them.
    bool hasLooked() const { return m_seenPage.get() != nullptr; }
    static bool isChart(CqObject& node);

    // What goes away from under the pointer is left by it.

    /// Hears of it with the host, like of any other leave, when the pointer is in a window of its page. That
    /// may delete anybody.
    void leave(CqObject& node);
    /// The same for the page that the window shows, unless it is `next`.
    void leavePage(const CqControl* window, const CqDiagram* next);
    /// Calls no host. Returns the page that the pointer was on in this window; null: on none.
    CqDiagram* forgetWindow(const CqControl* window);
    /// The same for a page that its windows lose.
    void forgetPage(CqDiagram* page);
    /// For nodes of which the host hears nothing.
    static CqEvent makeQuietLeave();
    /// What such a leave brings about elsewhere, such as in linked charts, waits for the next layout of a page.
    void postAction(std::function<void()> action);
    void runActions();

    /// While true, only the library hears of the pointer, and windows paint later.
    bool isQuiet() const { return m_isQuiet; }
    /// Whether a tooltip may come up for the node in this window: a look brings none where none was, and none covers
    /// the menu of the node's page.
    bool mayShowHint(CqObject* owner, const CqControl* window) const;

    /// Keeps `isQuiet` true.
    class Quiet : public CqRestored<bool>
    {
    public:
        Quiet();
    };

private:
    enum class HintState
    {
        Outdated, ///< something around the tooltip's object has changed since it was shown
        New,      ///< an event has shown it, whose own changes are yet to be laid out: they leave it true
        True
    };

    CqEvent makeLeave() const;
    void forgetLostHint();

    CqAlive<CqControl> m_window;   ///< that the pointer is in
    CqAlive<CqDiagram> m_page;     ///< whose objects know of it
    CqAlive<CqDiagram> m_seenPage; ///< that has looked since the last move
    CqEvent m_lastMove;
    bool m_isWatching = false;
    bool m_mustLook = false;
    bool m_isLooking = false;
    bool m_isQuiet = false;
    bool m_hasHint = false;
    HintState m_hintState = HintState::Outdated;
    bool m_awaitedLayout = false; ///< the move under way has come before the layout of new data
    std::vector<std::function<void()>> m_actions;
    CqAlive<CqObject> m_hintedChart; ///< null: none comes back
};

extern CqRestingPointer cqRestingPointer;

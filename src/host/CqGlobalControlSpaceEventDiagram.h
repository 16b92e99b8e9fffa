#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqPoint.h"
#include "host/CqGlobalEventDiagram.h"

#include <memory>
#include <vector>

class CqGlobalHint;
struct CqHintInfo;

/// Shows any number of hints above all else, in window pixels. It gets no events.
class CQ_API CqGlobalControlSpaceEventDiagram : public CqGlobalEventDiagram
{
public:
    CqGlobalControlSpaceEventDiagram();
    ~CqGlobalControlSpaceEventDiagram() override;

    std::string customSerializeTypeID() override;

    /// `point` and `rect` are in the object's coordinates; the hint stays inside the
    /// rectangle. The address of `info` names the hint: shown again, it moves, and
    /// comes to the front. None shows where the object doesn't: hidden, scrolled out of view,
    /// or on no page.
    void showHint(CqHintInfo* info, CqObject* object, CqPoint point, CqRect rect, CqControl* control);
    void hideHint(CqHintInfo* info, CqControl* control);

    // These leave the painting to the next repaint.

    void setHintHidden(const CqHintInfo* info);
    /// Those whose objects no longer show where they did.
    void hideLostHints();
    void hideForControl(CqControl* control);
    /// Those that charts show for the pointer in another one. The host's own stay.
    void hideLinkedHints();

    /// Hides all hints.
    void endActions() override;

    /// The hints of the control that is painted. `dirty` is in its pixels.
    void paint(CqPaintConfig* config, CqRect dirty) override;

private:
    struct Hint
    {
        const CqHintInfo* name; ///< may have died
        std::unique_ptr<CqGlobalHint> holder;
        CqAlive<CqObject> object;
        CqPoint point; ///< of the object
        CqPoint spot;  ///< of the page, where that was
    };
    bool isInView(CqObject& object, CqPoint point) const;
    bool isLost(const Hint& hint) const;
    template<class Condition>
    void hideWhere(Condition condition);
    std::vector<Hint>::iterator find(const CqHintInfo* info);
    void hide(std::vector<Hint>::iterator hint, bool deferUpdate);

    std::vector<Hint> m_hints; ///< the last one is in front
};

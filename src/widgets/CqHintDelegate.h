#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqExport.h"
#include "foundation/CqPoint.h"

class CqObject;
enum class CqJsonObjectUseCase;
struct CqEvent;
struct CqHintInfo;

/// Mixed into charts and widgets that show the tooltip which all share.
///
/// The functions that end in "Hint" paint the window before they return, which may
/// run any code of the host; the others leave that to the next repaint.
class CQ_API CqHintDelegate
{
public:
    /// `owner` gives the coordinates; mostly it is the object itself, whose node must
    /// be constructed before this part of it.
    explicit CqHintDelegate(CqObject* owner);
    CqHintDelegate(const CqHintDelegate&) = default;
    CqHintDelegate& operator=(const CqHintDelegate&) = default;
    /// The hint goes with the object that shows it.
    virtual ~CqHintDelegate();

    /// Shows it at a point of the owner, on the view that the event comes from. Other
    /// controls, such as printers, show none. The info is copied. Without any words, it hides the hint.
    void showHint(CqPoint point, CqEvent* event, CqHintInfo* info);
    void setHintVisible(CqPoint point, CqEvent* event, CqHintInfo* info);
    /// Whoever has shown it.
    void hideHint();
    void setHintHidden();
    /// Whether the hint that shows now is this object's. One that reloads leaves the hint of
    /// its neighbour alone.
    bool ownsHint() const;
    void setOwnHintHidden();

    /// False makes all of the above do nothing, and hides the hint, whoever has shown it.
    void setShowHint(bool show);
    bool getShowHint() const { return m_showHint; }
    /// The same for who is being built: no hint but this object's own is hidden.
    void setShowOwnHint(bool show);
    /// For all: the hint then lives in the diagram and zooms with it.
    void setIsDiagramZoomedHint(bool zoomed);

protected:
    /// What a text has of a tooltip that is filled as the pointer moves: its looks. With the last datum, it would
    /// differ wherever the pointer has been. Whoever reads properties gets all.
    static CqHintInfo obtainSavedHint(CqHintInfo info, CqJsonObjectUseCase useCase);

private:
    void show(CqPoint point, const CqEvent* event, CqHintInfo* info, bool deferUpdate);

    CqAlive<CqObject> m_hintOwner;
    bool m_showHint = true;
};

/*
 * Passes the tooltip requests of one owner on to the shared cqGlobalHint, which remembers that
 * owner. A private show() does the checks and the conversion to diagram space for both public ways
 * of showing. Hiding either takes away whatever hint is there or, through ownsHint, just the
 * owner's.
 */
#include "widgets/CqHintDelegate.h"

#include "foundation/CqHintInfo.h"
#include "host/CqView.h"
#include "scene/CqObject.h"
#include "widgets/CqGlobalHint.h"

CqHintDelegate::CqHintDelegate(CqObject* owner) : m_hintOwner(owner) {}

// Defers the update, so that no window paints in the middle of the destruction.
CqHintDelegate::~CqHintDelegate()
{
    setOwnHintHidden();
}

void CqHintDelegate::showHint(CqPoint point, CqEvent* event, CqHintInfo* info)
{
    show(point, event, info, false);
}

void CqHintDelegate::setHintVisible(CqPoint point, CqEvent* event, CqHintInfo* info)
{
    show(point, event, info, true);
}

void CqHintDelegate::show(CqPoint point, const CqEvent* event, CqHintInfo* info, bool deferUpdate)
{
    CqObject* const owner = m_hintOwner.get();
    if (!m_showHint || !owner || !event || !info || !dynamic_cast<CqView*>(event->control))
        return;
    // Without words the shared hint goes, even one that another owner has shown.
    if (info->hasWords())
        cqGlobalHint.show(owner->translatePointToParent(point, nullptr), event->control, false, info,
                          deferUpdate, {}, m_hintOwner);
    else
        cqGlobalHint.withdraw(deferUpdate); // it tells of something else
}

void CqHintDelegate::hideHint()
{
    if (m_showHint)
        cqGlobalHint.withdraw(false);
}

void CqHintDelegate::setHintHidden()
{
    if (m_showHint)
        cqGlobalHint.withdraw(true);
}

bool CqHintDelegate::ownsHint() const
{
    return cqGlobalHint.isShownFor(m_hintOwner);
}

void CqHintDelegate::setOwnHintHidden()
{
    if (ownsHint())
        cqGlobalHint.withdraw(true);
}

CqHintInfo CqHintDelegate::obtainSavedHint(CqHintInfo info, CqJsonObjectUseCase useCase)
{
    if (useCase != CqJsonObjectUseCase::Properties) {
        info.title.clear();
        info.clearRows();
    }
    return info;
}

void CqHintDelegate::setShowHint(bool show)
{
    // A repeated false hides nothing again.
    if (m_showHint == show)
        return;
    m_showHint = show;
    if (!show)
        cqGlobalHint.hide(true);
}

void CqHintDelegate::setShowOwnHint(bool show)
{
    m_showHint = show;
    // Works although m_showHint is false by now, because setOwnHintHidden does not ask for it;
    // setHintHidden would do nothing here.
    if (!show)
        setOwnHintHidden();
}

void CqHintDelegate::setIsDiagramZoomedHint(bool zoomed)
{
    cqGlobalHint.setIsDiagramZoomedHint(zoomed);
}

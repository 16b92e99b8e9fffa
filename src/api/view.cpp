/*
 * Passes plain functions on to the members of a `CqView`; only freeing takes more care, as leaving
 * the context can already end the view.
 */
#include "api/view.h"

#include "foundation/CqFinally.h"
#include "host/CqContext.h"

CqView* cq_viewCreate()
{
    return new CqView;
}

void cq_viewFree(CqView* view)
{
    if (!view)
        return;
    // Deletion goes through `freed` rather than `view`. It is declared before `deleted`, hence
    // destroyed after it, and still there when the lambda runs at the end.
    const CqAlive<CqView> freed(view);
    const CqFinally deleted([&freed] { delete freed.get(); }); // the host may have done so meanwhile
    if (CqContext* const context = view->getContext())
        context->removeControl(view);
}

void cq_viewZoomIn(CqView* view)
{
    view->zoomIn(false);
}

void cq_viewZoomOut(CqView* view)
{
    view->zoomOut(false);
}

void cq_viewZoomReset(CqView* view)
{
    view->zoomReset();
}

bool cq_viewSetZoomRatio(CqView* view, double zoomRatio)
{
    return view->setZoomRatio(zoomRatio, false);
}

double cq_viewGetZoomRatio(CqView* view)
{
    return view->getZoomRatio();
}

void cq_viewBeginExternalDrag(CqView* view)
{
    view->beginExternalDrag();
}

void cq_viewUpdateExternalDrag(CqView* view, CqControlPoint point, bool drop)
{
    view->updateExternalDrag(point, drop);
}

void cq_viewEndExternalDrag(CqView* view)
{
    view->endExternalDrag();
}

/*
 * Drives a view, its context and a diagram through the cq_ functions, as a host would that has
 * only these. The view is put into a window, joined to the context and given a diagram, in this
 * order, before it can zoom or take a drag. It leaves the context before it is freed. The second
 * test needs neither view nor context, as a diagram can be created with a null one.
 */
#include "api/context.h"
#include "api/diagram.h"
#include "api/view.h"

#include "host/ViewWindow.h"

#include <gtest/gtest.h>

TEST(ViewFunctions, serveAHostThatCallsNoMembers)
{
    cq_viewFree(nullptr);
    CqContext* const context = cq_contextCreate();
    CqDiagram* const diagram = cq_diagramCreate(context);
    diagram->setZoomMode(CqZoomMode::KeepCursor);
    diagram->setRect({0, 0, 2000, 2000});
    cq_contextAddDiagram(context, diagram);
    CqView* const view = cq_viewCreate();
    {
        ViewWindow host(view, 817, 617);
        cq_contextAddControl(context, view);
        cq_contextSetActiveDiagram(context, view, diagram);
        host.takeLog();

        // The ratio is 1.0 already, so nothing changes and the result is false. The log taken
        // below therefore holds the trace of the second call alone.
        EXPECT_FALSE(cq_viewSetZoomRatio(view, 1.0));
        EXPECT_TRUE(cq_viewSetZoomRatio(view, 0.5));
        EXPECT_EQ(host.takeLog(), "8 ");
        cq_viewZoomOut(view);
        EXPECT_DOUBLE_EQ(cq_viewGetZoomRatio(view), 0.3);
        cq_viewZoomReset(view);
        EXPECT_DOUBLE_EQ(cq_viewGetZoomRatio(view), 1.0);

        // About the centre of 800 x 600, wherever the cursor is.
        view->setDiagramOrigin({0, 0});
        CqDesktop::movePointer(10, 10);
        cq_viewZoomIn(view);
        // One step in from 1.0 is a factor of 1.2: the centre (400, 300) stays, and the origin
        // goes to 400 - 400 * 1.2 = -80 and 300 - 300 * 1.2 = -60.
        EXPECT_EQ(view->getDiagramOrigin(), CqPoint(-80, -60));

        cq_contextBeginUpdate(context, view);
        EXPECT_TRUE(cq_contextIsUpdating(context, view));
        cq_contextEndUpdate(context, view);
        EXPECT_FALSE(cq_contextIsUpdating(context, view));
        cq_contextBeginUpdateDiagram(context, diagram);
        EXPECT_TRUE(cq_contextIsUpdatingDiagram(context, diagram));
        cq_contextEndUpdateDiagram(context, diagram);
        EXPECT_FALSE(cq_contextIsUpdatingDiagram(context, diagram));

        // Three updates are sent, but just the one between begin and end may raise the event.
        int drops = 0;
        diagram->registerEventHandler(CqEventType::ExternalDrop, [&] { ++drops; });
        cq_viewUpdateExternalDrag(view, {1, 2}, true);
        cq_viewBeginExternalDrag(view);
        cq_viewUpdateExternalDrag(view, {1, 2}, true);
        cq_viewEndExternalDrag(view);
        cq_viewUpdateExternalDrag(view, {1, 2}, true);
        EXPECT_EQ(drops, 1);
        cq_contextRemoveControl(context, view);
        cq_viewFree(view);
    }
    cq_contextFree(context);
    CqHostWindow::reset();
}

TEST(DiagramFunctions, setTheModesOfADiagram)
{
    cq_diagramFree(nullptr);
    CqDiagram* const diagram = cq_diagramCreate(nullptr);
    EXPECT_EQ(cq_diagramGetContext(diagram), nullptr);
    cq_diagramActivateDiagramMode(diagram, 4);
    cq_diagramSetDiagramMode(diagram, 5);
    cq_diagramActivateDiagramMode(diagram, 7);
    // Activating adds a mode, while setting replaces those there were: 4 gives way to 5, and 7
    // then joins it.
    EXPECT_EQ(diagram->getDiagramModes(), (std::vector{5, 7}));
    cq_diagramDeactivateDiagramMode(diagram, 5);
    EXPECT_EQ(diagram->getDiagramModes(), std::vector{7});
    cq_diagramResetDiagramModes(diagram);
    EXPECT_TRUE(diagram->isDefaultDiagramMode());
    cq_diagramFree(diagram);
}

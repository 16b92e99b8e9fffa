/*
 * Shows a source diagram scaled and centred in a control. One calculation yields zoom and origin
 * together, and the conversions in both directions derive from it, so they agree as long as the
 * window and the source keep their sizes. Layout decides separately whether the source keeps the
 * size it has.
 */
#include "host/CqPreviewDiagram.h"

#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "host/CqControl.h"

#include <algorithm>

CqPreviewDiagram::CqPreviewDiagram(CqContext* context, CqDiagram* source) : CqUseCaseDiagram(context, source)
{
    setAlign(CqAlign::Client);
}

void CqPreviewDiagram::customLayout()
{
    const auto sizeOf = [](CqDiagram& page) {
        const CqRect rect = page.getRect();
        return CqSize(rect.width, rect.height);
    };
    CqDiagram* const source = getSourceDiagram();
    const CqSize size = source ? sizeOf(*source) : CqSize();
    // The tests of the area come first: without a source they must hold already, as the last one
    // dereferences it.
    const bool hasNone = size.width < 1 || size.height < 1 || size == source->getMinimumSize();
    // A size that no preview has left behind is kept, by going past the layout of the direct base
    // class.
    if (!hasNone && size != source->m_previewSize)
        return CqDiagram::customLayout();
    CqUseCaseDiagram::customLayout();
    // Fetched again, as the layout has run in between. The size noted here lets the next preview
    // recognise it as one it may replace.
    if (CqDiagram* const fitted = getSourceDiagram())
        fitted->m_previewSize = sizeOf(*fitted);
}

CqPreviewDiagram::Fit CqPreviewDiagram::fitInto(CqControl* control) const
{
    CqRect shown;
    if (CqDiagram* const source = getSourceDiagram())
        shown = m_useContentRect ? source->getContentRect() : source->getBoundingRect();
    Fit fit{1.0, {-shown.x, -shown.y}};
    if (!control)
        return fit;
    const CqControlSize own(m_rect.width, m_rect.height); // that of the window
    // Asked last: the host may delete this diagram meanwhile.
    CqControlSize window = control->getControlSizeWithoutScalingFactor();
    if (window.width <= 0 || window.height <= 0) // such as a printer that writes a file
        window = own;
    // The smaller ratio lets both sides fit. A source of 400 by 200 at (10, 20) in a window of 800
    // by 600 has ratios 2 and 3, so it gets 2. The test for an empty rectangle prevents a division
    // by zero.
    if (window.width > 0 && window.height > 0 && !cqIsEmptyRect(shown))
        fit.zoomRatio = std::min(static_cast<double>(window.width) / shown.width,
                                 static_cast<double>(window.height) / shown.height);
    const auto center = [&](int room, int extent) {
        return cqFloorToInt((room / fit.zoomRatio - extent) * 0.5);
    };
    // The room is halved in source units, before zooming. In the example that is 0 across and (600
    // / 2 - 200) / 2 = 50 down, so the origin becomes (-10, 30).
    fit.origin += CqPoint(center(window.width, shown.width), center(window.height, shown.height));
    return fit;
}

double CqPreviewDiagram::getUseCaseZoomRatio(CqControl* control)
{
    return fitInto(control).zoomRatio;
}

CqPoint CqPreviewDiagram::getUseCaseOrigin(CqControl* control)
{
    return fitInto(control).origin;
}

CqSize CqPreviewDiagram::diagramSpaceToUseCaseDiagramSpace(CqControl* control, CqSize size)
{
    const double zoomRatio = getUseCaseZoomRatio(control);
    // Rounded up, so that a partly covered pixel counts.
    return {cqCeilToInt(size.width * zoomRatio), cqCeilToInt(size.height * zoomRatio)};
}

CqPoint CqPreviewDiagram::diagramSpaceToUseCaseDiagramSpace(CqControl* control, CqPoint point)
{
    // One fit for both values, so the host is asked once. In the example (10, 20) goes to (0,
    // 100).
    const auto [zoomRatio, origin] = fitInto(control);
    return {cqFloorToInt((point.x + origin.x) * zoomRatio), cqFloorToInt((point.y + origin.y) * zoomRatio)};
}

CqSize CqPreviewDiagram::useCaseDiagramSpaceToDiagramSpace(CqControl* control, CqSize size)
{
    const double zoomRatio = getUseCaseZoomRatio(control);
    return {cqCeilToInt(size.width / zoomRatio), cqCeilToInt(size.height / zoomRatio)};
}

CqPoint CqPreviewDiagram::useCaseDiagramSpaceToDiagramSpace(CqControl* control, CqPoint point)
{
    const auto [zoomRatio, origin] = fitInto(control);
    // Undoes the steps in reverse: (0, 100) becomes (0, 50), and less the origin (10, 20).
    return CqPoint(cqFloorToInt(point.x / zoomRatio), cqFloorToInt(point.y / zoomRatio)) - origin;
}

/*
 * Converts points, sizes, rectangles and lengths between surface pixels and two diagram spaces.
 * Going inwards, a value is divided by zoom ratio times scaling factor and, if it is a position,
 * freed of the diagram origin; that gives use-case diagram space. Diagram space takes a second
 * step of the same kind with the zoom and origin from useCaseView. That call may delete the
 * control, so members are read before it and rectangles check in between.
 */
#include "host/CqControl.h"

#include "foundation/CqRounding.h"
#include "host/CqUseCaseDiagram.h"

namespace
{

// Rectangles travel as corner and extent, because the origin shifts only the corner and the two
// are rounded in different directions.
CqPoint cornerOf(CqRect rect)
{
    return {rect.x, rect.y};
}

CqControlPoint cornerOf(CqControlRect rect)
{
    return {rect.x, rect.y};
}

CqSize extentOf(CqRect rect)
{
    return {rect.width, rect.height};
}

CqControlSize extentOf(CqControlRect rect)
{
    return {rect.width, rect.height};
}

CqRect join(CqPoint corner, CqSize extent)
{
    return {corner.x, corner.y, extent.width, extent.height};
}

CqControlRect join(CqControlPoint corner, CqControlSize extent)
{
    return {corner.x, corner.y, extent.width, extent.height};
}

} // namespace

CqUseCaseDiagram* CqControl::getUseCaseDiagram()
{
    return isDefaultUseCase() ? nullptr : dynamic_cast<CqUseCaseDiagram*>(getActiveDiagram());
}

/// May ask the host, which may delete the control: whoever calls this has read all else
/// that it needs of it.
CqControl::UseCaseView CqControl::useCaseView()
{
    const CqAlive<CqUseCaseDiagram> diagram(getUseCaseDiagram());
    // The default view has ratio 1 and, like any control without a use-case diagram, leaves the
    // second step of the formulas without effect.
    if (!diagram)
        return {};
    const CqAlive<CqControl> self(this);
    UseCaseView view;
    view.zoomRatio = diagram->getUseCaseZoomRatio(this);
    // The first question may have ended the control or the diagram; the origin then keeps its
    // default.
    if (self && diagram)
        view.origin = diagram->getUseCaseOrigin(this);
    return view;
}

// From the surface to the diagram that it shows, and back.

CqPoint CqControl::controlSpaceToDiagramSpace(CqControlPoint point)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    const CqPoint diagramOrigin = m_diagramOrigin;
    const UseCaseView view = useCaseView();
    // With a ratio of 3, origin -20, use-case zoom 0.5 and use-case origin 4, pixel 100 gives
    // (33.33 + 20) / 0.5 - 4 = 102.67, so 102. Rounding down also holds left of zero, where
    // cutting off decimals would put -0.5 and 0.5 on the same unit.
    const auto convert = [&](int position, int origin, int useCaseOrigin) {
        return cqFloorToInt((position / zoomRatio - origin) / view.zoomRatio - useCaseOrigin);
    };
    return {convert(point.x, diagramOrigin.x, view.origin.x),
            convert(point.y, diagramOrigin.y, view.origin.y)};
}

CqSize CqControl::controlSpaceToDiagramSpace(CqControlSize size)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    const double useCaseZoomRatio = useCaseView().zoomRatio;
    // Rounded up so that a unit seen in part still counts: 100 pixels at ratio 3 and use-case zoom
    // 0.5 are 66.67, so 67. Origins play no part in a length.
    const auto convert = [&](int length) { return cqCeilToInt(length / zoomRatio / useCaseZoomRatio); };
    return {convert(size.width), convert(size.height)};
}

CqRect CqControl::controlSpaceToDiagramSpace(CqControlRect rect)
{
    const CqAlive<CqControl> self(this);
    const CqPoint corner = controlSpaceToDiagramSpace(cornerOf(rect));
    // The second conversion is a call on this control, so after its death the extent stays at its
    // default.
    return join(corner, self ? controlSpaceToDiagramSpace(extentOf(rect)) : CqSize());
}

double CqControl::controlSpaceToDiagramSpace(double length)
{
    // Held in a local variable, because useCaseView may end the control before the division is
    // done.
    const double zoomRatio = getZoomRatioWithScalingFactor();
    return length / zoomRatio / useCaseView().zoomRatio;
}

CqControlPoint CqControl::diagramSpaceToControlSpace(CqPoint point)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    const CqPoint diagramOrigin = m_diagramOrigin;
    const UseCaseView view = useCaseView();
    // The inverse order: use-case origin, use-case zoom, diagram origin, ratio. With the numbers
    // of the other direction, 102 gives (106 x 0.5 - 20) x 3 = 99, so a pixel need not come back
    // as itself. The position is a double so that adding the origin cannot overflow an int.
    const auto convert = [&](double position, int origin, int useCaseOrigin) {
        return cqFloorToInt(zoomRatio * ((position + useCaseOrigin) * view.zoomRatio + origin));
    };
    return {convert(point.x, diagramOrigin.x, view.origin.x),
            convert(point.y, diagramOrigin.y, view.origin.y)};
}

CqControlSize CqControl::diagramSpaceToControlSpace(CqSize size)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    const double useCaseZoomRatio = useCaseView().zoomRatio;
    const auto convert = [&](int length) { return cqCeilToInt(length * useCaseZoomRatio * zoomRatio); };
    return {convert(size.width), convert(size.height)};
}

CqControlRect CqControl::diagramSpaceToControlSpace(CqRect rect)
{
    const CqAlive<CqControl> self(this);
    const CqControlPoint corner = diagramSpaceToControlSpace(cornerOf(rect));
    return join(corner, self ? diagramSpaceToControlSpace(extentOf(rect)) : CqControlSize());
}

double CqControl::diagramSpaceToControlSpace(double length)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    return length * useCaseView().zoomRatio * zoomRatio;
}

// From the surface to the diagram object that the control holds as active, and back.

CqPoint CqControl::controlSpaceToUseCaseDiagramSpace(CqControlPoint point)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    // Subtracting the whole-numbered origin after rounding gives the same as before it: 100 / 3 is
    // 33, and with origin -20 the result is 53.
    return {cqFloorToInt(point.x / zoomRatio) - m_diagramOrigin.x,
            cqFloorToInt(point.y / zoomRatio) - m_diagramOrigin.y};
}

CqSize CqControl::controlSpaceToUseCaseDiagramSpace(CqControlSize size)
{
    // setDiagramOrigin takes its view from here. Because of the rounding up, 601 pixels at ratio 2
    // count as 301 units.
    return {cqCeilToInt(controlSpaceToUseCaseDiagramSpace(static_cast<double>(size.width))),
            cqCeilToInt(controlSpaceToUseCaseDiagramSpace(static_cast<double>(size.height)))};
}

CqRect CqControl::controlSpaceToUseCaseDiagramSpace(CqControlRect rect)
{
    // No check between the two halves, unlike in the diagram-space version: neither of them goes
    // through useCaseView.
    return join(controlSpaceToUseCaseDiagramSpace(cornerOf(rect)),
                controlSpaceToUseCaseDiagramSpace(extentOf(rect)));
}

double CqControl::controlSpaceToUseCaseDiagramSpace(double length)
{
    return length / getZoomRatioWithScalingFactor();
}

CqControlPoint CqControl::useCaseDiagramSpaceToControlSpace(CqPoint point)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    // Adds the origin before scaling, since the origin is in diagram units, not pixels.
    const auto convert = [&](double position, int origin) {
        return cqFloorToInt(zoomRatio * (position + origin));
    };
    return {convert(point.x, m_diagramOrigin.x), convert(point.y, m_diagramOrigin.y)};
}

CqControlSize CqControl::useCaseDiagramSpaceToControlSpace(CqSize size)
{
    return {cqCeilToInt(useCaseDiagramSpaceToControlSpace(static_cast<double>(size.width))),
            cqCeilToInt(useCaseDiagramSpaceToControlSpace(static_cast<double>(size.height)))};
}

CqControlRect CqControl::useCaseDiagramSpaceToControlSpace(CqRect rect)
{
    return join(useCaseDiagramSpaceToControlSpace(cornerOf(rect)),
                useCaseDiagramSpaceToControlSpace(extentOf(rect)));
}

double CqControl::useCaseDiagramSpaceToControlSpace(double length)
{
    return getZoomRatioWithScalingFactor() * length;
}

CqControlRect CqControl::getDiagramRectInControlSpace()
{
    CqDiagram* const diagram = getActiveDiagram();
    if (!diagram)
        return {};
    const CqRect rect = diagram->getRect();
    // A use-case diagram's own rectangle already lies in its own space, so its zoom and origin
    // must not be applied again. For another diagram useCaseView returns its default, and the
    // ratio and the diagram origin are all that counts.
    return dynamic_cast<CqUseCaseDiagram*>(diagram) ? useCaseDiagramSpaceToControlSpace(rect)
                                                    : diagramSpaceToControlSpace(rect);
}

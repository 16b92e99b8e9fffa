#include "host/CqControl.h"

#include "foundation/CqRounding.h"
#include "host/CqUseCaseDiagram.h"

namespace
{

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

CqControl::UseCaseView CqControl::useCaseView()
{
    CqUseCaseDiagram* const diagram = getUseCaseDiagram();
    return diagram ? UseCaseView{diagram->getUseCaseZoomRatio(this), diagram->getUseCaseOrigin(this)}
                   : UseCaseView{};
}

// From the surface to the diagram that it shows, and back.

CqPoint CqControl::controlSpaceToDiagramSpace(CqControlPoint point)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    const UseCaseView view = useCaseView();
    const auto convert = [&](int position, int origin, int useCaseOrigin) {
        return cqFloorToInt((position / zoomRatio - origin) / view.zoomRatio - useCaseOrigin);
    };
    return {convert(point.x, m_diagramOrigin.x, view.origin.x),
            convert(point.y, m_diagramOrigin.y, view.origin.y)};
}

CqSize CqControl::controlSpaceToDiagramSpace(CqControlSize size)
{
    return {cqCeilToInt(controlSpaceToDiagramSpace(static_cast<double>(size.width))),
            cqCeilToInt(controlSpaceToDiagramSpace(static_cast<double>(size.height)))};
}

CqRect CqControl::controlSpaceToDiagramSpace(CqControlRect rect)
{
    return join(controlSpaceToDiagramSpace(cornerOf(rect)), controlSpaceToDiagramSpace(extentOf(rect)));
}

double CqControl::controlSpaceToDiagramSpace(double length)
{
    return length / getZoomRatioWithScalingFactor() / useCaseView().zoomRatio;
}

CqControlPoint CqControl::diagramSpaceToControlSpace(CqPoint point)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    const UseCaseView view = useCaseView();
    const auto convert = [&](double position, int origin, int useCaseOrigin) {
        return cqFloorToInt(zoomRatio * ((position + useCaseOrigin) * view.zoomRatio + origin));
    };
    return {convert(point.x, m_diagramOrigin.x, view.origin.x),
            convert(point.y, m_diagramOrigin.y, view.origin.y)};
}

CqControlSize CqControl::diagramSpaceToControlSpace(CqSize size)
{
    return {cqCeilToInt(diagramSpaceToControlSpace(static_cast<double>(size.width))),
            cqCeilToInt(diagramSpaceToControlSpace(static_cast<double>(size.height)))};
}

CqControlRect CqControl::diagramSpaceToControlSpace(CqRect rect)
{
    return join(diagramSpaceToControlSpace(cornerOf(rect)), diagramSpaceToControlSpace(extentOf(rect)));
}

double CqControl::diagramSpaceToControlSpace(double length)
{
    return length * useCaseView().zoomRatio * getZoomRatioWithScalingFactor();
}

// From the surface to the diagram object that the control holds as active, and back.

CqPoint CqControl::controlSpaceToUseCaseDiagramSpace(CqControlPoint point)
{
    const double zoomRatio = getZoomRatioWithScalingFactor();
    return {cqFloorToInt(point.x / zoomRatio) - m_diagramOrigin.x,
            cqFloorToInt(point.y / zoomRatio) - m_diagramOrigin.y};
}

CqSize CqControl::controlSpaceToUseCaseDiagramSpace(CqControlSize size)
{
    return {cqCeilToInt(controlSpaceToUseCaseDiagramSpace(static_cast<double>(size.width))),
            cqCeilToInt(controlSpaceToUseCaseDiagramSpace(static_cast<double>(size.height)))};
}

CqRect CqControl::controlSpaceToUseCaseDiagramSpace(CqControlRect rect)
{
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
    return dynamic_cast<CqUseCaseDiagram*>(diagram) ? useCaseDiagramSpaceToControlSpace(rect)
                                                    : diagramSpaceToControlSpace(rect);
}

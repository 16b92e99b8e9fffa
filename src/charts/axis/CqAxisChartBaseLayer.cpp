/*
 * A node of the scene that holds other layers and counts them as part of itself. Two switches,
 * both off at first, decide whether pointer moves and drags go on to its children. The hit tests
 * ask the child layers in turn, translating the coordinates at each step, so that one reaching
 * beyond its container is still found. Layers share `m_children` with other objects, and
 * `getLayers` picks them out by type.
 */
#include "charts/axis/CqAxisChartBaseLayer.h"

#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"
#include "scene/CqChildWalk.h"
#include "serialization/CqFields.h"

#include <algorithm>

CqAxisChartBaseLayer::~CqAxisChartBaseLayer() = default;

const CqFields<CqAxisChartBaseLayer>& CqAxisChartBaseLayer::fields()
{
    // The paint function has no row here, so the text doesn't carry it; whoever draws on the layer
    // registers it in the running program.
    static const CqFields<CqAxisChartBaseLayer> rows{
        {"m_shouldForwardMouseMoveEvent", &CqAxisChartBaseLayer::m_shouldForwardMouseMoveEvent},
        {"m_shouldForwardMouseDraggingEvent", &CqAxisChartBaseLayer::m_shouldForwardMouseDraggingEvent},
    };
    return rows;
}

void CqAxisChartBaseLayer::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqAxisChartBaseLayer::customSerializeTypeID()
{
    return "CqAxisChartBaseLayer";
}

bool CqAxisChartBaseLayer::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    return fields().deserialize(*this, *this) && isComplete;
}

// Events.

bool CqAxisChartBaseLayer::customMouseMove(CqEvent event, bool& route)
{
    // Set before the base class runs, which gets the switch as its starting value and has the last
    // word on it. `CqAxisChartBase` does it the other way round.
    route = m_shouldForwardMouseMoveEvent;
    return CqObject::customMouseMove(event, route);
}

bool CqAxisChartBaseLayer::customMouseLeave(CqEvent event, bool& route)
{
    route = m_shouldForwardMouseMoveEvent;
    return CqObject::customMouseLeave(event, route);
}

// The base class isn't asked about drags: the switch alone decides the route, for drops, too.
bool CqAxisChartBaseLayer::customMouseDragging(CqEvent, bool& route)
{
    route = m_shouldForwardMouseDraggingEvent;
    return false;
}

bool CqAxisChartBaseLayer::customMouseDrop(CqEvent, bool& route)
{
    route = m_shouldForwardMouseDraggingEvent;
    return false;
}

bool CqAxisChartBaseLayer::customMouseDragEnter(CqEvent, bool& route)
{
    route = m_shouldForwardMouseDraggingEvent;
    return false;
}

bool CqAxisChartBaseLayer::customMouseDragOver(CqEvent, bool& route)
{
    route = m_shouldForwardMouseDraggingEvent;
    return false;
}

bool CqAxisChartBaseLayer::customMouseDragLeave(CqEvent, bool& route)
{
    route = m_shouldForwardMouseDraggingEvent;
    return false;
}

// Painting and hit tests.

bool CqAxisChartBaseLayer::inRect(CqRect rect)
{
    const auto reaches = [this, rect](CqAxisChartBaseLayer* layer) {
        return layer->inRect(translateRectToChild(rect, layer));
    };
    // A hidden layer answers false for everything inside it. Otherwise one hit is enough: where a
    // layer is 100 wide and a child layer covers 90 to 120, a rectangle at 110 misses the first
    // but meets the second.
    return getVisible()
        && (cqIntersectsRect(customDirtyRect(), rect) || std::ranges::any_of(getLayers(), reaches));
}

bool CqAxisChartBaseLayer::ptInRect(CqPoint point)
{
    const auto reaches = [this, point](CqAxisChartBaseLayer* layer) {
        return layer->ptInRect(translatePointToChild(point, layer));
    };
    // Visibility is checked here for the child layers; for the layer itself, the answer of the
    // base class stands.
    return CqObject::ptInRect(point) || (getVisible() && std::ranges::any_of(getLayers(), reaches));
}

void CqAxisChartBaseLayer::paint(CqPaintConfig* config, CqRect dirty)
{
    {
        // The block ends this painter before the paint function below gets the same `config`.
        CqScopedPainter painter(config, this);
        paintBackground(*painter);
        // All of them: tick labels also draw outside their rectangles.
        CqChildWalk walk(*this, m_children);
        while (CqObject* child = walk.next()) {
            if (child->getVisible())
                child->paint(config, translateRectToChild(dirty, child));
        }
    }
    // The check for a function is needed: calling an empty `std::function` throws.
    if (getVisible() && m_paintFunction)
        m_paintFunction(config);
}

// Layers.

std::vector<CqAxisChartBaseLayer*> CqAxisChartBaseLayer::getLayers()
{
    // A new list at each call, in the order of `m_children`, which is the order of painting.
    std::vector<CqAxisChartBaseLayer*> layers;
    for (CqObject* child : m_children) {
        if (auto* const layer = dynamic_cast<CqAxisChartBaseLayer*>(child))
            layers.push_back(layer);
    }
    return layers;
}

void CqAxisChartBaseLayer::addLayer(CqAxisChartBaseLayer* layer)
{
    addChild(layer);
}

void CqAxisChartBaseLayer::addLayerToFront(CqAxisChartBaseLayer* layer)
{
    addChild(layer, 0);
}

void CqAxisChartBaseLayer::addLayerToBack(CqAxisChartBaseLayer* layer)
{
    addChild(layer, -1);
}

void CqAxisChartBaseLayer::insertLayer(CqAxisChartBaseLayer* layer, int index)
{
    // The index counts all children, also those that aren't layers, so it may differ from the
    // place in `getLayers`.
    addChild(layer, index);
}

void CqAxisChartBaseLayer::removeLayer(CqAxisChartBaseLayer* layer)
{
    removeChild(layer);
}

void CqAxisChartBaseLayer::removeLayers()
{
    removeChildren();
}

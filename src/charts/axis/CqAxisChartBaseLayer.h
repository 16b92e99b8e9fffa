#pragma once

#include "scene/CqObject.h"

#include <functional>
#include <vector>

/// Everything that a chart with axes puts into its grid is a layer: axes, tick
/// labels, grid lines, data views, and the containers around them.
///
/// A layer lets pointer moves and drags through to its children only where that
/// was switched on; other events go on as in every node. "Front" and "back" count
/// as in painting: the first layer is painted first and lies beneath the others.
class CQ_API CqAxisChartBaseLayer : public CqObject
{
public:
    using PaintFunction = std::function<void(CqPaintConfig*)>;

    CqAxisChartBaseLayer() = default;
    ~CqAxisChartBaseLayer() override;

    void customSerialize() override;
    /// Also that of derived classes without an id of their own.
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    bool customMouseMove(CqEvent event, bool& route) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    bool customMouseDragging(CqEvent event, bool& route) override;
    bool customMouseDrop(CqEvent event, bool& route) override;
    bool customMouseDragEnter(CqEvent event, bool& route) override;
    bool customMouseDragOver(CqEvent event, bool& route) override;
    bool customMouseDragLeave(CqEvent event, bool& route) override;

    // Layers in it count, too: markers and bubbles at the ends of an axis reach beyond it.

    bool inRect(CqRect rect) override;
    bool ptInRect(CqPoint point) override;
    /// Paints all visible children, wherever `dirty` lies, then runs the paint
    /// function of a visible layer.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// The children that are layers.
    virtual std::vector<CqAxisChartBaseLayer*> getLayers();
    virtual void addLayer(CqAxisChartBaseLayer* layer);
    /// Becomes the first child, beneath all others.
    virtual void addLayerToFront(CqAxisChartBaseLayer* layer);
    /// Becomes the last child, on top of all others.
    virtual void addLayerToBack(CqAxisChartBaseLayer* layer);
    virtual void insertLayer(CqAxisChartBaseLayer* layer, int index);
    /// Hands the layer back undeleted.
    virtual void removeLayer(CqAxisChartBaseLayer* layer);
    /// Deletes none of them; other children leave, too.
    virtual void removeLayers();

    bool getShouldForwardMouseMoveEvent() const { return m_shouldForwardMouseMoveEvent; }
    void setShouldForwardMouseMoveEvent(bool forward) { m_shouldForwardMouseMoveEvent = forward; }
    bool getShouldForwardMouseDraggingEvent() const { return m_shouldForwardMouseDraggingEvent; }
    void setShouldForwardMouseDraggingEvent(bool forward) { m_shouldForwardMouseDraggingEvent = forward; }

    /// What somebody else draws on this layer, over its children.
    void registerPaint(PaintFunction function) { m_paintFunction = std::move(function); }
    void deregisterPaint() { m_paintFunction = nullptr; }

private:
    static const CqFields<CqAxisChartBaseLayer>& fields();

    PaintFunction m_paintFunction;
    bool m_shouldForwardMouseMoveEvent = false;
    bool m_shouldForwardMouseDraggingEvent = false;
};

#pragma once

#include "scene/CqChartSelectableObject.h"

/// The mark of a series: in front of its name in a legend or a hint, or at its
/// values. It fills the content rectangle.
///
/// Rectangles and circles answer the mouse where they are seen. The other styles
/// are pictures only.
class CQ_API CqSymbol : public CqChartSelectableObject
{
public:
    CqSymbol() = default;
    /// Copies have the settings.
    CqSymbol(const CqSymbol& other);
    CqSymbol& operator=(const CqSymbol& other);

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    // clang-format off
    bool shouldTriggerMouseDown(CqEvent event) override { return isOver(event); }
    bool shouldTriggerMouseMove(CqEvent event) override { return isOver(event); }
    bool shouldTriggerMouseUp(CqEvent event) override { return isOver(event); }
    bool shouldTriggerMouseEnter(CqEvent event) override { return isOver(event); }
    bool shouldTriggerMouseLeave(CqEvent event) override { return !isOver(event); }
    bool shouldTriggerMouseWheel(CqEvent event) override { return isOver(event); }
    bool shouldTriggerMouseDoubleClick(CqEvent event) override { return isOver(event); }
    bool shouldTriggerMouseDragging(CqEvent event) override { return isOver(event); }
    bool shouldTriggerMouseDrop(CqEvent event) override { return isOver(event); }
    bool shouldTriggerMouseDragEnter(CqEvent event) override { return isOver(event); }
    bool shouldTriggerMouseDragOver(CqEvent event) override { return isOver(event); }
    bool shouldTriggerMouseDragLeave(CqEvent event) override { return !isOver(event); }
    bool shouldTriggerKeyDown(CqEvent event) override { return isOver(event); }
    bool shouldTriggerKeyUp(CqEvent event) override { return isOver(event); }
    // clang-format on

    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Whether the shape covers the point, in the symbol's own coordinates.
    virtual bool ptInShape(CqPoint point);

    CqSymbolStyle getSymbolStyle() const { return m_symbolStyle; }
    /// Neither lays out nor repaints.
    void setSymbolStyle(CqSymbolStyle style) { m_symbolStyle = style; }

protected:
    void copySettings(const CqSymbol& other);

    CqSymbolStyle m_symbolStyle = CqSymbolStyle::Rectangle;

private:
    bool isOver(const CqEvent& event) { return ptInShape(event.getMousePoint()); }
};

#pragma once

#include "scene/CqObject.h"

#include <functional>

/// A node that takes another colour while the pointer is over it, and while it is
/// selected. A click selects it, with any button, and never deselects it. While a
/// button is held on it, the highlight is more transparent.
///
/// The highlight wins over the selection; both only where the node is highlightable
/// or selectable.
class CQ_API CqSelectableObject : public CqObject
{
public:
    CqSelectableObject() = default;

    void customSerialize() override;
    bool customDeserialize() override;

    void highlightChanged() override { recolor(); }
    void selectionChanged() override { recolor(); }

    bool customMouseDown(CqEvent event, bool& route) override;
    bool customMouseDoubleClick(CqEvent event, bool& route) override;
    bool customMouseUp(CqEvent event, bool& route) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void pointerLost() override;
    bool pointerCame(CqEvent event) override;
    void mouseDoubleClick(CqEvent event) override;

    /// The colour without highlight and selection. Those stay on top of it. Texts hold
    /// it as `m_originalColor`, and what shows now as `m_color`.
    void setColor(CqColor color) override;
    /// With `setSelectionToAllChildren`, the selectable descendants too.
    void setSelected(bool selected) override;

protected:
    virtual void setSelected(bool selected, bool toChildren);

public:
    // Shown from the next change of the state on. Without one, a selected node keeps its own colour.

    virtual void setHighlightColor(CqColor color) { m_highlightColor = color; }
    virtual CqColor getHighlightColor() { return m_highlightColor; }
    virtual void setSelectedColor(CqColor color) { m_selectedColor = color; }
    virtual CqColor getSelectedColor() { return m_selectedColor; }

    void setSelectionToAllChildren(bool toAll) { m_selectionToAllChildren = toAll; }

    /// As files show it, and windows unless the pointer is there.
    CqColor obtainColorWithoutPointer();

protected:
    /// The colour to paint with: outside windows, nothing is under the pointer.
    CqColor obtainPaintColor(const CqPaintConfig& config);

    /// Calls `action` for each descendant of this class, parents first.
    void applyToChildren(const std::function<void(CqSelectableObject*)>& action);

    void copySettings(const CqSelectableObject& other);

    CqColor m_originalColor = m_color;
    CqColor m_highlightColor{-1, -1, -1, 1.0};
    CqColor m_selectedColor{-1, -1, -1, 1.0};
    bool m_selectionToAllChildren = false;

private:
    static const CqFields<CqSelectableObject>& fields();
    void recolor();
    CqColor obtainStateColor();
    bool highlight(bool highlighted);
};

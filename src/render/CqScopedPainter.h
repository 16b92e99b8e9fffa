#pragma once

#include "render/CqBackEnd.h"
#include "render/CqPainter.h"

#include <memory>

/// A painter for the rest of the scope, in which it also leaves its space:
///
///     CqScopedPainter painter(config, this);
///     painter->setColor(getColor());
class CqScopedPainter
{
public:
    /// Takes coordinates as they are.
    explicit CqScopedPainter(CqPaintConfig* config) : m_painter(cqCreatePainter(config)) {}
    /// Takes the object's own coordinates.
    CqScopedPainter(CqPaintConfig* config, CqObject* object)
        : m_painter(cqCreatePainterWithObject(config, object))
    {
    }
    /// Takes the coordinates of `space`.
    CqScopedPainter(CqPaintConfig* config, CqSpace* space)
        : m_painter(cqCreatePainterWithSpace(config, space))
    {
    }

    CqPainter* operator->() const { return m_painter.get(); }
    CqPainter& operator*() const { return *m_painter; }
    CqPainter* get() const { return m_painter.get(); }

private:
    struct Destroy
    {
        void operator()(CqPainter* painter) const { cqDestroyPainter(painter); }
    };
    std::unique_ptr<CqPainter, Destroy> m_painter;
};

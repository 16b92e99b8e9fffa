#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqPoint.h"
#include "foundation/CqRect.h"

#include <memory>

/// A coordinate system inside another one: moved by an origin, scaled along
/// each axis. A space without a parent lies in diagram coordinates.
///
/// The point (x, y) lies at (x * x scale + origin.x, y * y scale + origin.y) in
/// the parent.
class CQ_API CqSpace
{
protected:
    /// True while a painter draws in this space.
    virtual bool isInitialized() const;

public:
    CqSpace() = default;
    CqSpace(const CqSpace&) = default;
    CqSpace& operator=(const CqSpace&) = default;
    virtual ~CqSpace();

    /// Not owned.
    virtual void setParent(CqSpace* parent);
    virtual CqSpace* getParent() const;

    /// Where (0, 0) lies in the parent. Changes nothing while a painter draws
    /// in this space: the painter has moved its drawing there already.
    virtual void setRelativeOrigin(CqPoint origin);
    virtual CqPoint getRelativeOrigin() const;

    /// Parent units for one unit of this space.
    virtual void setXScale(double scale);
    virtual double getXScale() const;
    virtual void setYScale(double scale);
    virtual double getYScale() const;

    // From one space to another that encloses it or lies in it. Null stands for
    // diagram coordinates; from there the way into a space counts that space's
    // own origin and scales only, not those of its parents.

    /// Rounds down at every space on the way. {-1, -1, -1, -1} when neither
    /// space encloses the other.
    static CqRect translateRectToTarget(CqRect rect, const CqSpace* source, const CqSpace* target);
    static CqPoint translatePointToTarget(CqPoint point, const CqSpace* source, const CqSpace* target);
    /// A horizontal length, not rounded. -1.0 when neither encloses the other.
    static double translateDimensionToTarget(double length, const CqSpace* source, const CqSpace* target);

private:
    friend class CqPainter; // counts itself in and out

    /// Shared with the painters, for they may outlive the space. A copy of it has none.
    struct PainterCount
    {
        PainterCount() = default;
        PainterCount(const PainterCount&) {}
        PainterCount& operator=(const PainterCount&) { return *this; }

        std::shared_ptr<int> shared = std::make_shared<int>(0);
    };

    CqSpace* m_parent = nullptr;
    CqPoint m_relativeOrigin;
    double m_xScale = 1.0;
    double m_yScale = 1.0;
    PainterCount m_painterCount; ///< those that draw in this space now
};

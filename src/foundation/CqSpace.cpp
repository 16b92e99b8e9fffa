/*
 * Carries rectangles, points and lengths from one nested coordinate system to another. The public
 * static functions hand `translate` a value and the answer for unrelated spaces. It picks the
 * direction, and `walk` then climbs the parents and applies `enterSpace` or `leaveSpace` at each.
 * Nesting is known from the parent pointers alone, so these must not form a loop.
 */
#include "foundation/CqSpace.h"

#include "foundation/CqRounding.h"

#include <optional>

namespace
{

CqRect enterSpace(CqRect rect, const CqSpace& space)
{
    const CqPoint origin = space.getRelativeOrigin();
    const double xScale = space.getXScale();
    const double yScale = space.getYScale();
    return {cqFloorToInt((rect.x - origin.x) / xScale), cqFloorToInt((rect.y - origin.y) / yScale),
            cqFloorToInt(rect.width / xScale), cqFloorToInt(rect.height / yScale)};
}

CqRect leaveSpace(CqRect rect, const CqSpace& space)
{
    const CqPoint origin = space.getRelativeOrigin();
    const double xScale = space.getXScale();
    const double yScale = space.getYScale();
    // Width and height are rounded apart from the corner, so a right edge can shift: with a scale
    // of 1.5 and an origin of 0, x = 1 and width = 1 give 1 and 1, ending at 2, not at 3.
    return {cqFloorToInt(rect.x * xScale) + origin.x, cqFloorToInt(rect.y * yScale) + origin.y,
            cqFloorToInt(rect.width * xScale), cqFloorToInt(rect.height * yScale)};
}

double enterSpace(double length, const CqSpace& space)
{
    return length / space.getXScale();
}

double leaveSpace(double length, const CqSpace& space)
{
    return length * space.getXScale();
}

/// Takes `step` at `inner` and at each space around it that lies in `outer`.
/// Nothing when `outer` doesn't enclose `inner`.
template<class Value, class Step>
std::optional<Value> walk(Value value, const CqSpace* inner, const CqSpace* outer, Step step)
{
    for (const CqSpace* space = inner; space; space = space->getParent()) {
        value = step(value, *space);
        // Tested after the step, so a space is counted before its parent is matched. With a null
        // `outer` the walk ends at the outermost space.
        if (space->getParent() == outer)
            return value;
    }
    return std::nullopt;
}

template<class Value>
Value translate(Value value, const CqSpace* source, const CqSpace* target, Value unrelated)
{
    const auto enter = [](Value v, const CqSpace& space) { return enterSpace(v, space); };
    const auto leave = [](Value v, const CqSpace& space) { return leaveSpace(v, space); };

    if (target == source)
        return value;
    // Handled before the walks: to `walk`, a null `source` would be the parent of the outermost
    // space, and it would step through all parents of `target`.
    if (!source)
        return enter(value, *target);
    // The way in takes the innermost space first, as the way out does. Callers may rely on the results.
    if (const auto inside = walk(value, target, source, enter))
        return *inside;
    return walk(value, source, target, leave).value_or(unrelated);
}

} // namespace

bool CqSpace::isInitialized() const
{
    return *m_painterCount.shared > 0;
}

CqSpace::~CqSpace() = default;

void CqSpace::setParent(CqSpace* parent)
{
    m_parent = parent;
}

CqSpace* CqSpace::getParent() const
{
    return m_parent;
}

void CqSpace::setRelativeOrigin(CqPoint origin)
{
    if (!isInitialized())
        m_relativeOrigin = origin;
}

CqPoint CqSpace::getRelativeOrigin() const
{
    return m_relativeOrigin;
}

void CqSpace::setXScale(double scale)
{
    m_xScale = scale;
}

double CqSpace::getXScale() const
{
    return m_xScale;
}

void CqSpace::setYScale(double scale)
{
    m_yScale = scale;
}

double CqSpace::getYScale() const
{
    return m_yScale;
}

CqRect CqSpace::translateRectToTarget(CqRect rect, const CqSpace* source, const CqSpace* target)
{
    return translate(rect, source, target, {-1, -1, -1, -1});
}

CqPoint CqSpace::translatePointToTarget(CqPoint point, const CqSpace* source, const CqSpace* target)
{
    // An extent of 0 stays 0 on the way; unrelated spaces give (-1, -1).
    const CqRect rect = translateRectToTarget({point.x, point.y, 0, 0}, source, target);
    return {rect.x, rect.y};
}

double CqSpace::translateDimensionToTarget(double length, const CqSpace* source, const CqSpace* target)
{
    return translate(length, source, target, -1.0);
}

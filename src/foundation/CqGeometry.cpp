/*
 * Computes with rectangles held as a corner and a size: moves, resizes, unites, intersects, splits
 * and tests them. The public functions are thin typed fronts; the templates get right and bottom
 * edges by addition and turn edges back into sizes by subtraction. Nothing is kept between calls.
 * Two edge rules differ on purpose of use: a point on the right or bottom edge is outside, while
 * rectangles that share just an edge do meet.
 */
#include "foundation/CqGeometry.h"

#include <algorithm>
#include <tuple>
#include <utility>

// The three kinds of rectangles share one set of templates. They differ in how
// two coordinates compare and in what is empty; the overloads below know.

namespace
{

bool isBeyond(int a, int b)
{
    return a > b;
}

// Differences up to the tolerance don't count, so the traces of earlier sums don't push a point or
// an edge across a border.
bool isBeyond(double a, double b)
{
    return a - b > cqTolerance;
}

bool isAtOrBeyond(int a, int b)
{
    return a >= b;
}

bool isAtOrBeyond(double a, double b)
{
    return isBeyond(a, b) || cqNearlyEqual(a, b);
}

template<class Rect>
bool isEmpty(const Rect& r)
{
    return r.width < 1 || r.height < 1;
}

// Preferred to the template for this type. Only the width is looked at: a flat rectangle with a
// positive width is not empty, and a width of 0.5 is enough.
bool isEmpty(const CqDoubleRect& r)
{
    return !(r.width > 0.0); // true for NaN too
}

template<class Rect>
auto rightOf(const Rect& r)
{
    return r.x + r.width;
}

template<class Rect>
auto bottomOf(const Rect& r)
{
    return r.y + r.height;
}

template<class Rect, class Number>
Rect fromEdges(Number left, Number top, Number right, Number bottom)
{
    return {left, top, right - left, bottom - top};
}

template<class Rect>
Rect offset(const Rect& r, int dx, int dy)
{
    return {r.x + dx, r.y + dy, r.width, r.height};
}

// Each side moves, so the size shrinks by twice the distance. It may go negative: a width of 10
// inset by 6 becomes -2, which counts as empty.
template<class Rect>
Rect inset(const Rect& r, int dx, int dy)
{
    return {r.x + dx, r.y + dy, r.width - 2 * dx, r.height - 2 * dy};
}

template<class Rect, class Number>
Rect inflate(const Rect& r, Number top, Number bottom, Number left, Number right)
{
    return {r.x - left, r.y - top, r.width + left + right, r.height + top + bottom};
}

template<class Rect>
Rect withoutEmpty(const Rect& r)
{
    return isEmpty(r) ? Rect() : r;
}

// Keeps the same area but makes both sizes positive: x 30 with width -10 becomes x 20 with width
// 10.
template<class Rect>
Rect flip(Rect r)
{
    if (r.width < 0) {
        r.x += r.width;
        r.width = -r.width;
    }
    if (r.height < 0) {
        r.y += r.height;
        r.height = -r.height;
    }
    return r;
}

// Left and top edges belong to the rectangle, right and bottom ones don't. With x 0 and width 10,
// the integers 0 to 9 are inside, so of two neighbours only one has a point on their common edge.
template<class Point, class Rect>
bool hasPoint(const Rect& r, const Point& p)
{
    return isAtOrBeyond(p.x, r.x) && isAtOrBeyond(p.y, r.y) && isBeyond(rightOf(r), p.x)
        && isBeyond(bottomOf(r), p.y);
}

// Edges count as part of both, and emptiness isn't tested: 0 to 10 and 10 to 20 meet.
template<class Rect>
bool meet(const Rect& a, const Rect& b)
{
    return !isBeyond(b.x, rightOf(a)) && !isBeyond(a.x, rightOf(b)) && !isBeyond(b.y, bottomOf(a))
        && !isBeyond(a.y, bottomOf(b));
}

template<class Rect>
bool holds(const Rect& outer, const Rect& inner)
{
    return isAtOrBeyond(inner.x, outer.x) && isAtOrBeyond(inner.y, outer.y)
        && isAtOrBeyond(rightOf(outer), rightOf(inner)) && isAtOrBeyond(bottomOf(outer), bottomOf(inner));
}

template<class Rect>
Rect unite(const Rect& a, const Rect& b)
{
    // Empty rectangles must not stretch the result towards their corner. If both are empty, a
    // default rectangle comes out.
    if (isEmpty(a))
        return withoutEmpty(b);
    if (isEmpty(b))
        return a;
    return fromEdges<Rect>(std::min(a.x, b.x), std::min(a.y, b.y), std::max(rightOf(a), rightOf(b)),
                           std::max(bottomOf(a), bottomOf(b)));
}

template<class Rect>
Rect intersect(const Rect& a, const Rect& b)
{
    // Without this, rectangles that lie apart would give negative sizes. Those that only touch go
    // on and give a size of 0 at the common edge.
    if (!meet(a, b))
        return {};
    return fromEdges<Rect>(std::max(a.x, b.x), std::max(a.y, b.y), std::min(rightOf(a), rightOf(b)),
                           std::min(bottomOf(a), bottomOf(b)));
}

/// Moves one side of a rectangle into one side of its bounds.
void shiftAndBound(int& start, int& extent, int boundsStart, int boundsExtent)
{
    // First moves the start up to the bounds, keeping the extent. If the end then sticks out, the
    // side is laid against the far end: in bounds 0 to 100, start 90 with extent 20 becomes start
    // 80. An extent of 150 is cut to 100 and starts at 0.
    start = std::max(start, boundsStart);
    if (start + extent <= boundsStart + boundsExtent)
        return;
    extent = std::min(extent, boundsExtent);
    start = boundsStart + boundsExtent - extent;
}

/// The parts left and right of a line, `distance` from the left edge.
std::pair<CqRect, CqRect> splitAtX(CqRect r, int distance)
{
    return {{r.x, r.y, distance, r.height}, {r.x + distance, r.y, r.width - distance, r.height}};
}

/// The parts above and below a line, `distance` from the top edge.
std::pair<CqRect, CqRect> splitAtY(CqRect r, int distance)
{
    return {{r.x, r.y, r.width, distance}, {r.x, r.y + distance, r.width, r.height - distance}};
}

} // namespace

CqRect cqMakeRect(RECT r)
{
    return fromEdges<CqRect>(r.left, r.top, r.right, r.bottom);
}

CqControlRect cqMakeControlRect(RECT r)
{
    return fromEdges<CqControlRect>(r.left, r.top, r.right, r.bottom);
}

CqRect cqOffsetRect(CqRect r, int dx, int dy)
{
    return offset(r, dx, dy);
}

CqControlRect cqOffsetControlRect(CqControlRect r, int dx, int dy)
{
    return offset(r, dx, dy);
}

CqDoubleRect cqOffsetDoubleRect(CqDoubleRect r, int dx, int dy)
{
    return offset(r, dx, dy);
}

CqRect cqInsetRect(CqRect r, int dx, int dy)
{
    return inset(r, dx, dy);
}

CqControlRect cqInsetControlRect(CqControlRect r, int dx, int dy)
{
    return inset(r, dx, dy);
}

CqDoubleRect cqInsetDoubleRect(CqDoubleRect r, int dx, int dy)
{
    return inset(r, dx, dy);
}

CqRect cqInflateRect(CqRect r, int dx, int dy)
{
    // `inflate` takes top and bottom before left and right, hence `dy` first.
    return inflate(r, dy, dy, dx, dx);
}

CqRect cqInflateRect(CqRect r, int top, int bottom, int left, int right)
{
    return inflate(r, top, bottom, left, right);
}

CqDoubleRect cqInflateDoubleRect(CqDoubleRect r, int dx, int dy)
{
    // The casts select the overload for doubles; with plain ints this function would call itself
    // without end.
    return cqInflateDoubleRect(r, double(dx), double(dy));
}

CqDoubleRect cqInflateDoubleRect(CqDoubleRect r, double dx, double dy)
{
    return inflate(r, dy, dy, dx, dx);
}

CqDoubleRect cqInflateDoubleRect(CqDoubleRect r, int top, int bottom, int left, int right)
{
    return inflate(r, top, bottom, left, right);
}

CqDoubleRect cqInflateDoubleRect(CqDoubleRect r, double top, double bottom, double left, double right)
{
    return inflate(r, top, bottom, left, right);
}

CqRect cqIntegralRect(CqRect r)
{
    // Rounds nothing: an empty rectangle becomes the default one, any other comes back as it is.
    return withoutEmpty(r);
}

CqDoubleRect cqIntegralDoubleRect(CqDoubleRect r)
{
    return withoutEmpty(r);
}

CqRect cqFlipRect(CqRect r)
{
    return flip(r);
}

CqDoubleRect cqFlipDoubleRect(CqDoubleRect r)
{
    return flip(r);
}

CqRect cqUnionRect(CqRect a, CqRect b)
{
    return unite(a, b);
}

CqControlRect cqUnionControlRect(CqControlRect a, CqControlRect b)
{
    return unite(a, b);
}

CqDoubleRect cqUnionDoubleRect(CqDoubleRect a, CqDoubleRect b)
{
    return unite(a, b);
}

CqRect cqIntersectionRect(CqRect a, CqRect b)
{
    return intersect(a, b);
}

CqControlRect cqIntersectionControlRect(CqControlRect a, CqControlRect b)
{
    return intersect(a, b);
}

CqDoubleRect cqIntersectionDoubleRect(CqDoubleRect a, CqDoubleRect b)
{
    return intersect(a, b);
}

CqRect cqShiftAndBoundInRect(CqRect bounds, CqRect r)
{
    // The two directions are independent, so a rectangle may be cut in width and merely moved in
    // height.
    shiftAndBound(r.x, r.width, bounds.x, bounds.width);
    shiftAndBound(r.y, r.height, bounds.y, bounds.height);
    return r;
}

// `r` is a copy, so the caller may pass the same variable as `r` and as one of the results. An
// `edge` outside the four values leaves both results untouched.
void cqDivideRect(CqRect r, int amount, CqRectEdge edge, CqRect& slice, CqRect& remainder)
{
    if (isEmpty(r)) {
        slice = remainder = {};
        return;
    }
    switch (edge) {
    case CqRectEdge::MinXEdge:
        // An amount beyond the width is capped: the slice is then everything and the remainder has
        // width 0.
        std::tie(slice, remainder) = splitAtX(r, std::min(amount, r.width));
        break;
    case CqRectEdge::MinYEdge:
        std::tie(slice, remainder) = splitAtY(r, std::min(amount, r.height));
        break;
    case CqRectEdge::MaxXEdge:
        // Cut from the far side, the slice is the second part, so the targets swap. With width 100
        // and amount 30 the line is at 70: the remainder gets the first 70, the slice the last 30.
        std::tie(remainder, slice) = splitAtX(r, r.width - std::min(amount, r.width));
        break;
    case CqRectEdge::MaxYEdge:
        std::tie(remainder, slice) = splitAtY(r, r.height - std::min(amount, r.height));
        break;
    }
}

bool cqIsEmptyRect(CqRect r)
{
    return isEmpty(r);
}

bool cqIsEmptyControlRect(CqControlRect r)
{
    return isEmpty(r);
}

bool cqIsEmptyDoubleRect(CqDoubleRect r)
{
    return isEmpty(r);
}

bool cqPointInRect(CqPoint p, CqRect r)
{
    return hasPoint(r, p);
}

bool cqControlPointInControlRect(CqControlPoint p, CqControlRect r)
{
    return hasPoint(r, p);
}

bool cqPointInDoubleRect(CqDoublePoint p, CqDoubleRect r)
{
    return hasPoint(r, p);
}

// True for a shared edge or corner too, so a true result doesn't promise that `cqIntersectionRect`
// has an area.
bool cqIntersectsRect(CqRect a, CqRect b)
{
    return meet(a, b);
}

bool cqIntersectsControlRect(CqControlRect a, CqControlRect b)
{
    return meet(a, b);
}

bool cqIntersectsDoubleRect(CqDoubleRect a, CqDoubleRect b)
{
    return meet(a, b);
}

// Equal rectangles contain each other. An inner one of width 0 on the right edge is contained as
// well, although `cqPointInRect` refuses a point there.
bool cqContainsRect(CqRect outer, CqRect inner)
{
    return holds(outer, inner);
}

bool cqContainsControlRect(CqControlRect outer, CqControlRect inner)
{
    return holds(outer, inner);
}

// An inner edge that `cqNearlyEqual` takes for the outer one still passes, even if it lies
// slightly outside.
bool cqContainsDoubleRect(CqDoubleRect outer, CqDoubleRect inner)
{
    return holds(outer, inner);
}

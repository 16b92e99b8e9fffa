#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"
#include "foundation/CqRect.h"
#include "foundation/CqRounding.h"
#include "platform/win32.h"

#include <algorithm>

// Functions over rectangles in diagram space (`CqRect`), in window pixels
// (`CqControlRect`) and with fractions (`CqDoubleRect`).
//
// The left and top edges belong to a rectangle, the right and bottom edges lie
// just outside. Integer rectangles are empty when a side is below 1, those with
// fractions when the width is not above 0. Fractions compare within
// `cqTolerance`.

// One line each: they read as a table.
// clang-format off

// Edges and centres

constexpr int cqMinX(CqRect r) { return r.x; }
constexpr int cqMinY(CqRect r) { return r.y; }
constexpr int cqMaxX(CqRect r) { return r.x + r.width; }
constexpr int cqMaxY(CqRect r) { return r.y + r.height; }
/// Truncated toward zero, also left of and above the origin.
constexpr int cqMidX(CqRect r) { return cqTruncToInt(r.x + r.width * 0.5); }
constexpr int cqMidY(CqRect r) { return cqTruncToInt(r.y + r.height * 0.5); }
constexpr int cqWidth(CqRect r) { return r.width; }
constexpr int cqHeight(CqRect r) { return r.height; }
/// Where something of this size starts that is to lie within start and end: as near to `position` as
/// can be. What is too large shows its beginning.
constexpr int cqMoveInto(int position, int size, int start, int end) { return std::max(std::min(position, end - size), start); }

constexpr double cqMinDoubleX(CqDoubleRect r) { return r.x; }
constexpr double cqMinDoubleY(CqDoubleRect r) { return r.y; }
constexpr double cqMaxDoubleX(CqDoubleRect r) { return r.x + r.width; }
constexpr double cqMaxDoubleY(CqDoubleRect r) { return r.y + r.height; }
constexpr double cqMidDoubleX(CqDoubleRect r) { return r.x + r.width * 0.5; }
constexpr double cqMidDoubleY(CqDoubleRect r) { return r.y + r.height * 0.5; }
constexpr double cqDoubleWidth(CqDoubleRect r) { return r.width; }
constexpr double cqDoubleHeight(CqDoubleRect r) { return r.height; }

// Equality

constexpr bool cqEqualPoints(CqPoint a, CqPoint b) { return a == b; }
constexpr bool cqEqualControlPoints(CqControlPoint a, CqControlPoint b) { return a == b; }
constexpr bool cqEqualSizes(CqSize a, CqSize b) { return a == b; }
constexpr bool cqEqualControlSizes(CqControlSize a, CqControlSize b) { return a == b; }
constexpr bool cqEqualRects(CqRect a, CqRect b) { return a == b; }
constexpr bool cqEqualControlRects(CqControlRect a, CqControlRect b) { return a == b; }
inline bool cqEqualDoubleRects(CqDoubleRect a, CqDoubleRect b) { return a == b; }

// clang-format on

// Making, moving and resizing

CQ_API CqRect cqMakeRect(RECT r);
CQ_API CqControlRect cqMakeControlRect(RECT r);

CQ_API CqRect cqOffsetRect(CqRect r, int dx, int dy);
CQ_API CqControlRect cqOffsetControlRect(CqControlRect r, int dx, int dy);
CQ_API CqDoubleRect cqOffsetDoubleRect(CqDoubleRect r, int dx, int dy);

/// Moves each edge inwards, the left and right ones by `dx`, the others by `dy`.
CQ_API CqRect cqInsetRect(CqRect r, int dx, int dy);
CQ_API CqControlRect cqInsetControlRect(CqControlRect r, int dx, int dy);
CQ_API CqDoubleRect cqInsetDoubleRect(CqDoubleRect r, int dx, int dy);

/// Moves each edge outwards.
CQ_API CqRect cqInflateRect(CqRect r, int dx, int dy);
CQ_API CqRect cqInflateRect(CqRect r, int top, int bottom, int left, int right);
CQ_API CqDoubleRect cqInflateDoubleRect(CqDoubleRect r, int dx, int dy);
CQ_API CqDoubleRect cqInflateDoubleRect(CqDoubleRect r, double dx, double dy);
CQ_API CqDoubleRect cqInflateDoubleRect(CqDoubleRect r, int top, int bottom, int left, int right);
CQ_API CqDoubleRect cqInflateDoubleRect(CqDoubleRect r, double top, double bottom, double left, double right);

/// All zero in place of an empty rectangle. Rounds nothing.
CQ_API CqRect cqIntegralRect(CqRect r);
CQ_API CqDoubleRect cqIntegralDoubleRect(CqDoubleRect r);

/// The same area without a negative width or height.
CQ_API CqRect cqFlipRect(CqRect r);
CQ_API CqDoubleRect cqFlipDoubleRect(CqDoubleRect r);

// Combining and dividing

/// The smallest rectangle that holds both. Empty ones don't count.
CQ_API CqRect cqUnionRect(CqRect a, CqRect b);
CQ_API CqControlRect cqUnionControlRect(CqControlRect a, CqControlRect b);
CQ_API CqDoubleRect cqUnionDoubleRect(CqDoubleRect a, CqDoubleRect b);

/// The common part: all zero for rectangles that lie apart, without a width or
/// height but in its place for those that only touch.
CQ_API CqRect cqIntersectionRect(CqRect a, CqRect b);
CQ_API CqControlRect cqIntersectionControlRect(CqControlRect a, CqControlRect b);
CQ_API CqDoubleRect cqIntersectionDoubleRect(CqDoubleRect a, CqDoubleRect b);

/// `r` moved into `bounds`, and shrunk along a side that doesn't fit.
CQ_API CqRect cqShiftAndBoundInRect(CqRect bounds, CqRect r);

/// Cuts a strip, `amount` wide, off one edge of `r`; at most all of it. Both
/// parts of an empty rectangle are all zero.
CQ_API void cqDivideRect(CqRect r, int amount, CqRectEdge edge, CqRect& slice, CqRect& remainder);

// Questions

CQ_API bool cqIsEmptyRect(CqRect r);
CQ_API bool cqIsEmptyControlRect(CqControlRect r);
CQ_API bool cqIsEmptyDoubleRect(CqDoubleRect r);

CQ_API bool cqPointInRect(CqPoint p, CqRect r);
CQ_API bool cqControlPointInControlRect(CqControlPoint p, CqControlRect r);
CQ_API bool cqPointInDoubleRect(CqDoublePoint p, CqDoubleRect r);

/// Also true for rectangles that only touch, and for empty ones.
CQ_API bool cqIntersectsRect(CqRect a, CqRect b);
CQ_API bool cqIntersectsControlRect(CqControlRect a, CqControlRect b);
CQ_API bool cqIntersectsDoubleRect(CqDoubleRect a, CqDoubleRect b);

/// Also true for an empty `inner` within the edges of `outer`.
CQ_API bool cqContainsRect(CqRect outer, CqRect inner);
CQ_API bool cqContainsControlRect(CqControlRect outer, CqControlRect inner);
CQ_API bool cqContainsDoubleRect(CqDoubleRect outer, CqDoubleRect inner);

/*
 * Turns drawing calls in an object's own coordinates into back end calls in the coordinates of its
 * space. A painter made for an object sums the positions of its parents, keeps the sum in
 * `m_origin` and `m_state.offset`, and shifts the places it is given before it calls the matching
 * custom hook. `saveState` and `restoreState` keep `m_state` in step with the back end's own
 * stack. Painters on one configuration share its origin cache. Painters on one space share a
 * count, so that the space's transformation is applied once and undone when the count is back at
 * zero.
 */
#include "render/CqPainter.h"

#include "foundation/CqSpace.h"
#include "render/CqImage.h"
#include "render/CqPaintConfig.h"
#include "render/CqPicture.h"
#include "scene/CqObject.h"

#include <exception>

namespace
{

/// Whether there is anything to draw: images and pictures may be null or empty.
template<class Drawable>
bool hasData(const Drawable* drawable)
{
    // A drawable without painter info counts as empty, so callers need no null check of their own.
    return drawable && drawable->getPainterInfo();
}

} // namespace

CqPainter::CqPainter(CqPaintConfig* config) : m_config(config) {}

// Without an object no origin is collected; the space still gives its transformation in
// `initializeSpace`.
CqPainter::CqPainter(CqPaintConfig* config, CqSpace* space) : m_config(config), m_space(space) {}

CqPainter::CqPainter(CqPaintConfig* config, CqObject* object) : m_config(config), m_object(object)
{
    // Collecting the origin uses the configuration's cache without another check, so a null
    // configuration has to stop here.
    if (!config || !object)
        return;
    m_space = object->getSpace();
    m_origin = collectObjectRelativePoint(*object, m_space);
    // The offset can change with `translate`, while `m_origin` keeps the starting value for
    // `restoreState`.
    m_state.offset = m_origin;
}

CqPainter::~CqPainter() = default;

// From the object's coordinates to those of its space

/// The sum of the positions of the object and of all parents up to the first
/// one in another space.
CqPoint CqPainter::collectObjectRelativePoint(CqObject& object, CqSpace* space)
{
    const CqRect rect = object.getRect();
    const CqPoint position{rect.x, rect.y};
    CqObject* parent = object.getParent();
    // An object at (5, 5) in a parent at (10, 20) of the same space gives (15, 25). If the parent
    // belongs to another space, the result is (5, 5), because the space's own transformation
    // covers the rest.
    return parent && parent->getSpace() == space ? obtainParentOrigin(*parent, space) + position : position;
}

/// Only parents are remembered: most nodes are leaves, and an entry for each
/// would cost more than the sum.
CqPoint CqPainter::obtainParentOrigin(CqObject& parent, CqSpace* space)
{
    // The cache outlives this painter. A parent that moves after its origin was stored keeps the
    // old one until `preparePaintConfig` empties the cache.
    CqOriginCache& cache = m_config->originCache;
    const long long node = parent.obtainObjectHandle();
    // Siblings drawn one after the other share a parent, so they get by without a lookup. The
    // handle is enough as a key: the caller has checked that the parent lies in `space`, so a node
    // isn't asked for with two different spaces.
    if (node != cache.lastNode) {
        auto entry = cache.origins.find(node);
        if (entry == cache.origins.end())
            entry = cache.origins.emplace(node, collectObjectRelativePoint(parent, space)).first;
        // Set only after the lookup: the recursion above may have left an ancestor in these two
        // fields.
        cache.lastNode = node;
        cache.lastOrigin = entry->second;
    }
    return cache.lastOrigin;
}

// The pass

bool CqPainter::isPaintConfigValid()
{
    return m_config && customIsPaintConfigValid();
}

void CqPainter::preparePaintConfig()
{
    if (!m_config)
        return;
    // Emptied for unmanaged configurations too, since objects may have moved since the last pass.
    m_config->originCache = {};
    if (m_config->isManaged)
        customPreparePaintConfig();
}

void CqPainter::finishPaintConfig()
{
    // Mirrors `preparePaintConfig`: a configuration that isn't managed gets neither hook, so its
    // surface is left to whoever set it up.
    if (m_config && m_config->isManaged)
        customFinishPaintConfig();
}

void CqPainter::initializeSpace()
{
    if (!m_space)
        return;
    // Kept in the painter, so that `finalizeSpace` lowers the same count that is raised here.
    m_painterCount = m_space->m_painterCount.shared;
    // Only the step from 0 to 1 goes on. With a second painter the count goes from 1 to 2 and the
    // transformation isn't applied twice; on the way back, 2 to 1 does nothing and 1 to 0
    // restores.
    if ((*m_painterCount)++ > 0)
        return;
    const CqPoint origin = m_space->getRelativeOrigin();
    // Calls the hook and not `saveState`, because the restore may fall to another painter, whose
    // `m_savedStates` knows nothing of this one.
    customSaveState();
    // Moving comes before scaling, so the origin itself isn't scaled. With cairo's order of
    // transformations, origin 10 and scale 2 put a local 5 at 20, not at 30.
    customTranslate(origin.x, origin.y);
    customScale(m_space->getXScale(), m_space->getYScale());
}

// Call it once for each `initializeSpace`: a further call would take away the count of another
// painter that is still drawing.
void CqPainter::finalizeSpace()
{
    // The host may have thrown at a node between `saveState` and `restoreState`, and go on with the others.
    while (std::uncaught_exceptions() > 0 && !m_savedStates.empty())
        restoreState();
    // The states saved above the space's own have to be gone by now, or this would restore one of
    // them instead.
    if (m_painterCount && *m_painterCount > 0 && --*m_painterCount == 0)
        customRestoreState();
}

// Style

void CqPainter::setColor(CqColor color)
{
    // Remembered so that `drawText` can put the colour back after using one of its own.
    m_state.color = color;
    customSetColor(color);
}

void CqPainter::setFillRule(CqFillRule rule)
{
    // Unlike the colour, this goes to the back end alone, so only `customRestoreState` can bring
    // the former rule back.
    customSetFillRule(rule);
}

void CqPainter::setAntialias(CqAntialiasStyle style)
{
    customSetAntialias(style);
}

void CqPainter::setCompositionMode(CqCompositionMode mode)
{
    customSetCompositionMode(mode);
}

void CqPainter::setLineWidth(double width)
{
    customSetLineWidth(width);
}

void CqPainter::setLineJoin(CqLineJoinStyle style)
{
    customSetLineJoin(style);
}

void CqPainter::setLineCap(CqLineCapStyle style)
{
    customSetLineCap(style);
}

void CqPainter::setLineDash(const std::vector<double>& lengths, double offset)
{
    customSetLineDash(lengths, offset);
}

void CqPainter::setLineDash(const std::vector<double>& lengths)
{
    customSetLineDash(lengths);
}

void CqPainter::setLineDash(CqLineDashStyle style)
{
    customSetLineDash(style);
}

// The path

void CqPainter::setStartPoint(double x, double y)
{
    const CqDoublePoint point = getRelativePoint({x, y});
    customSetStartPoint(point.x, point.y);
}

void CqPainter::addLinePath(double x1, double y1, double x2, double y2)
{
    const CqDoublePoint start = getRelativePoint({x1, y1});
    const CqDoublePoint end = getRelativePoint({x2, y2});
    customAddLinePath(start.x, start.y, end.x, end.y);
}

void CqPainter::addLinePath(double x, double y)
{
    const CqDoublePoint end = getRelativePoint({x, y});
    customAddLinePath(end.x, end.y);
}

void CqPainter::addRelativeLinePath(double dx, double dy)
{
    // A distance needs no shift: from (5, 5), a step of (10, 0) leads to (15, 5) wherever the
    // object lies.
    customAddRelativeLinePath(dx, dy);
}

void CqPainter::addRectanglePath(CqDoubleRect rect)
{
    customAddRectanglePath(getRelativeRect(rect));
}

void CqPainter::addRectanglePath(double x, double y, double width, double height)
{
    // Only the corner is a place. Width and height are lengths and pass unchanged, as radius and
    // angles do for arcs.
    const CqDoublePoint corner = getRelativePoint({x, y});
    customAddRectanglePath(corner.x, corner.y, width, height);
}

void CqPainter::addCircleArcPath(double centerX, double centerY, double radius, double startAngle,
                                 double sweepAngle)
{
    const CqDoublePoint center = getRelativePoint({centerX, centerY});
    customAddCircleArcPath(center.x, center.y, radius, startAngle, sweepAngle);
}

void CqPainter::joinCircleArcPath(double centerX, double centerY, double radius, double startAngle,
                                  double sweepAngle)
{
    const CqDoublePoint center = getRelativePoint({centerX, centerY});
    customJoinCircleArcPath(center.x, center.y, radius, startAngle, sweepAngle);
}

void CqPainter::addCubicCurvePath(double x1, double y1, double x2, double y2, double x3, double y3)
{
    // Control points are shifted along with the end, or the curve would change its shape with the
    // object's position.
    const CqDoublePoint control1 = getRelativePoint({x1, y1});
    const CqDoublePoint control2 = getRelativePoint({x2, y2});
    const CqDoublePoint end = getRelativePoint({x3, y3});
    customAddCubicCurvePath(control1.x, control1.y, control2.x, control2.y, end.x, end.y);
}

void CqPainter::startNewSubPath()
{
    customStartNewSubPath();
}

void CqPainter::closePath()
{
    customClosePath();
}

// Gradients

void CqPainter::beginLinearGradientPattern(double x1, double y1, double x2, double y2,
                                           CqSourceOperator sourceOperator)
{
    // The gradient's line is shifted like a path, so the colours stay in place on the object when
    // it moves.
    const CqDoublePoint start = getRelativePoint({x1, y1});
    const CqDoublePoint end = getRelativePoint({x2, y2});
    customBeginLinearGradientPattern(start.x, start.y, end.x, end.y, sourceOperator);
}

void CqPainter::usePattern()
{
    customUsePattern();
}

void CqPainter::endPattern()
{
    customEndPattern();
}

void CqPainter::addGradientPatternColorStop(CqColor color, double offset)
{
    // This offset is a position along the gradient, not a coordinate, and so isn't shifted.
    customAddGradientPatternColorStop(color, offset);
}

// Text

CqDoubleSize CqPainter::getTextSize(const std::string& text, const CqTextProperty& property, double width)
{
    return getTextSize(text, property.font, property.textOption, property.lineMargin, width);
}

CqDoubleSize CqPainter::getTextSize(const std::string& text, const CqTextProperty& property)
{
    return getTextSize(text, property, 0.0);
}

CqDoubleSize CqPainter::getTextSize(const std::string& text, const CqFont& font, CqTextOption option,
                                    int lineMargin, double width)
{
    // The other overloads end up here, with 0.0 for a width that the caller left out. Nothing is
    // shifted, as a size doesn't depend on the place.
    return customGetTextSize(text, font, option, lineMargin, width);
}

CqDoubleSize CqPainter::getTextSize(const std::string& text, const CqFont& font, CqTextOption option,
                                    int lineMargin)
{
    return getTextSize(text, font, option, lineMargin, 0.0);
}

CqDrawTextResult CqPainter::drawText(const std::string& text, CqDoubleRect rect,
                                     const CqTextProperty& property, CqDrawTextResult& result)
{
    // The text's colour is only borrowed: if red was set and the property says blue, the text is
    // drawn in blue and the next fill is red again.
    const CqColor color = m_state.color;
    setColor(property.color);
    CqDrawTextResult drawn = drawText(text, rect, property.font, property.textAlign, property.textOption,
                                      property.lineMargin, result);
    setColor(color);
    return drawn;
}

CqDrawTextResult CqPainter::drawText(const std::string& text, CqDoubleRect rect, const CqFont& font,
                                     CqTextAlign align, CqTextOption option, int lineMargin,
                                     CqDrawTextResult& result)
{
    // `true` asks the back end for the result; the overloads that return nothing pass `false`.
    return customDrawText(text, getRelativeRect(rect), font, align, option, lineMargin, true, result);
}

void CqPainter::drawText(const std::string& text, CqDoubleRect rect, const CqTextProperty& property)
{
    const CqColor color = m_state.color;
    setColor(property.color);
    drawText(text, rect, property.font, property.textAlign, property.textOption, property.lineMargin);
    setColor(color);
}

void CqPainter::drawText(const std::string& text, CqDoubleRect rect, const CqFont& font, CqTextAlign align,
                         CqTextOption option, int lineMargin)
{
    // The hook takes the result by reference, so it needs an object even when nobody reads it.
    CqDrawTextResult none;
    customDrawText(text, getRelativeRect(rect), font, align, option, lineMargin, false, none);
}

// Images and pictures

void CqPainter::drawImage(CqImage* image, CqDoubleRect rect, double alpha)
{
    if (hasData(image))
        customDrawImage(image, getRelativeRect(rect), alpha);
}

void CqPainter::drawImage(CqImage* image, CqDoublePoint point, double alpha)
{
    if (hasData(image))
        customDrawImage(image, getRelativePoint(point), alpha);
}

void CqPainter::drawPicture(CqPicture* picture, CqDoubleRect rect, double alpha)
{
    if (hasData(picture))
        customDrawPicture(picture, getRelativeRect(rect), alpha);
}

void CqPainter::drawPicture(CqPicture* picture, CqDoublePoint point, double alpha)
{
    if (hasData(picture))
        customDrawPicture(picture, getRelativePoint(point), alpha);
}

void CqPainter::drawMaskedPicture(CqPicture* picture, CqImage* mask, CqDoubleRect rect)
{
    drawThroughMask(picture, mask, rect);
}

void CqPainter::drawMaskedPicture(CqPicture* picture, CqImage* mask, CqDoublePoint point)
{
    drawThroughMask(picture, mask, point);
}

void CqPainter::drawMaskedPicture(CqPicture* picture, CqPicture* mask, CqDoubleRect rect)
{
    drawThroughMask(picture, mask, rect);
}

void CqPainter::drawMaskedPicture(CqPicture* picture, CqPicture* mask, CqDoublePoint point)
{
    drawThroughMask(picture, mask, point);
}

template<class Mask, class Place>
void CqPainter::drawThroughMask(CqPicture* picture, Mask* mask, Place place)
{
    // Without a usable mask the picture is drawn whole. Without a usable picture `drawPicture`
    // draws nothing, so this branch serves both cases.
    if (!hasData(picture) || !hasData(mask))
        drawPicture(picture, place, 1.0);
    else if constexpr (std::is_same_v<Place, CqDoubleRect>)
        customDrawMaskedPicture(picture, mask, getRelativeRect(place));
    else
        customDrawMaskedPicture(picture, mask, getRelativePoint(place));
}

void CqPainter::drawMasked(const CqPaintAction& content, const CqPaintAction& mask, CqDoubleRect rect)
{
    // Both pictures get the size of `rect` and no position. They are locals and end with this
    // call.
    const CqDoubleSize size{rect.width, rect.height};
    CqPicture contentPicture;
    CqPicture maskPicture;
    contentPicture.registerPaintAction(content, size);
    maskPicture.registerPaintAction(mask, size);
    // The corner goes in unshifted, because the masked drawing adds the offset itself; shifting
    // here would count it twice.
    drawMaskedPicture(&contentPicture, &maskPicture, CqDoublePoint(rect.x, rect.y));
}

void CqPainter::drawCompositedPicture(CqPicture* destination, CqPicture* source, CqDoubleRect rect,
                                      CqCompositionMode mode)
{
    // The mode needs two pictures. If just one has data, it is drawn as it is, whatever the mode;
    // if neither has, `drawPicture` turns the destination down.
    if (hasData(destination) && hasData(source))
        customDrawCompositedPicture(destination, source, getRelativeRect(rect), mode);
    else
        drawPicture(hasData(source) ? source : destination, rect, 1.0);
}

void CqPainter::drawComposited(const CqPaintAction& destination, const CqPaintAction& source,
                               CqDoubleRect rect, CqCompositionMode mode)
{
    const CqDoubleSize size{rect.width, rect.height};
    CqPicture destinationPicture;
    CqPicture sourcePicture;
    destinationPicture.registerPaintAction(destination, size);
    sourcePicture.registerPaintAction(source, size);
    drawCompositedPicture(&destinationPicture, &sourcePicture, rect, mode);
}

// State and transformations

void CqPainter::saveState()
{
    // Offset and colour are saved along with the back end's state. Both stacks have to grow and
    // shrink together, or the offset would no longer fit the transformation.
    m_savedStates.push_back(m_state);
    customSaveState();
}

void CqPainter::restoreState()
{
    if (m_savedStates.empty()) {
        m_state.offset = m_origin; // another painter has saved this one
    } else {
        m_state = m_savedStates.back();
        m_savedStates.pop_back();
    }
    customRestoreState();
}

void CqPainter::scale(double sx, double sy)
{
    // The offset stays as it is and is scaled too: with cairo, offset 10 and scale 2 put a local 5
    // at 30. After `translate(0, 0)` it lands at 20, because scaling then starts from the object's
    // corner. The same goes for `rotate`.
    customScale(sx, sy);
}

void CqPainter::translate(double dx, double dy)
{
    // Moves the offset into the transformation: with offset (10, 20), a call with (5, 5)
    // translates by (15, 25).
    const CqDoublePoint distance = getRelativePoint({dx, dy});
    customTranslate(distance.x, distance.y);
    // Otherwise the next point would be shifted twice. A second `translate` therefore moves by its
    // plain arguments, until `restoreState` brings the offset back.
    m_state.offset = {};
}

void CqPainter::rotate(double degrees)
{
    customRotate(degrees);
}

void CqPainter::scalePath(double sx, double sy)
{
    customScalePath(sx, sy);
}

void CqPainter::translatePath(double dx, double dy)
{
    const CqDoublePoint distance = getRelativePoint({dx, dy});
    customTranslatePath(distance.x, distance.y);
    // Cleared as in `translate`, and for the same reason: the translation above already contains
    // it.
    m_state.offset = {};
}

void CqPainter::rotatePath(double degrees)
{
    customRotatePath(degrees);
}

void CqPainter::fill()
{
    // Filling, stroking and clipping take no coordinates. The points were shifted when they were
    // added to the path, so the offset no longer matters here.
    customFill();
}

void CqPainter::fillPreserve()
{
    customFillPreserve();
}

void CqPainter::stroke()
{
    customStroke();
}

void CqPainter::strokePreserve()
{
    customStrokePreserve();
}

void CqPainter::clip()
{
    // The painter itself keeps no note of the clip; a caller who needs it for a while puts
    // `saveState` before and `restoreState` after.
    customClip();
}

void CqPainter::clipPreserve()
{
    customClipPreserve();
}

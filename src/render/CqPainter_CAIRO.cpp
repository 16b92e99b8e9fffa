#include "render/CqPainter_CAIRO.h"

#include "foundation/CqAngle.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqImage.h"
#include "render/CqPaintConfig.h"
#include "render/CqPaintPass.h"
#include "render/CqPicture.h"
#include "render/CqScopedPainter.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <utility>
#include <vector>

namespace
{

/// The row of an enumeration's value; `other` for numbers that have none.
template<class Choice, class Value, std::size_t count>
Value lookUp(Choice choice, const Value (&rows)[count], Value other)
{
    const auto index = static_cast<std::size_t>(choice);
    return index < count ? rows[index] : other;
}

constexpr cairo_fill_rule_t fillRules[] = {CAIRO_FILL_RULE_WINDING, CAIRO_FILL_RULE_EVEN_ODD};
constexpr cairo_antialias_t antialiasStyles[] = {CAIRO_ANTIALIAS_DEFAULT, CAIRO_ANTIALIAS_NONE,
                                                 CAIRO_ANTIALIAS_SUBPIXEL};
constexpr cairo_line_join_t lineJoins[] = {CAIRO_LINE_JOIN_MITER, CAIRO_LINE_JOIN_ROUND,
                                           CAIRO_LINE_JOIN_BEVEL};
constexpr cairo_line_cap_t lineCaps[] = {CAIRO_LINE_CAP_BUTT, CAIRO_LINE_CAP_ROUND, CAIRO_LINE_CAP_SQUARE};
constexpr cairo_operator_t sourceOperators[] = {CAIRO_OPERATOR_CLEAR, CAIRO_OPERATOR_SOURCE,
                                                CAIRO_OPERATOR_OVER};
constexpr cairo_operator_t compositionModes[] = {
    // Areas
    CAIRO_OPERATOR_OVER, CAIRO_OPERATOR_OVER, CAIRO_OPERATOR_DEST_OUT, CAIRO_OPERATOR_IN, CAIRO_OPERATOR_XOR,
    CAIRO_OPERATOR_CLEAR, CAIRO_OPERATOR_SOURCE,
    // Porter and Duff
    CAIRO_OPERATOR_OVER, CAIRO_OPERATOR_IN, CAIRO_OPERATOR_OUT, CAIRO_OPERATOR_ATOP, CAIRO_OPERATOR_DEST,
    CAIRO_OPERATOR_DEST_OVER, CAIRO_OPERATOR_DEST_IN, CAIRO_OPERATOR_DEST_OUT, CAIRO_OPERATOR_DEST_ATOP,
    CAIRO_OPERATOR_XOR, CAIRO_OPERATOR_ADD,
    // Blend modes
    CAIRO_OPERATOR_MULTIPLY, CAIRO_OPERATOR_SCREEN, CAIRO_OPERATOR_OVERLAY, CAIRO_OPERATOR_DARKEN,
    CAIRO_OPERATOR_LIGHTEN, CAIRO_OPERATOR_COLOR_DODGE, CAIRO_OPERATOR_COLOR_BURN, CAIRO_OPERATOR_HARD_LIGHT,
    CAIRO_OPERATOR_SOFT_LIGHT, CAIRO_OPERATOR_DIFFERENCE, CAIRO_OPERATOR_EXCLUSION};

/// cairo stops all drawing for lengths that make no dash, such as those of a
/// line without a width.
bool areDashes(const std::vector<double>& lengths)
{
    return std::ranges::all_of(lengths, [](double length) { return length >= 0.0; })
        && std::ranges::any_of(lengths, [](double length) { return length > 0.0; });
}

/// In place of a transformation for which cairo would stop all drawing for good: nothing shows until the state
/// is restored. A path that is begun here and drawn after that collapses, too.
void showNothing(cairo_t* context)
{
    cairo_path_t* path = cairo_copy_path(context);
    cairo_new_path(context);
    cairo_clip(context);
    cairo_append_path(context, path);
    cairo_path_destroy(path);
    constexpr double nearlyNothing = 1e-6; // of a pixel, also after a hundred of these
    cairo_matrix_t toTarget;
    cairo_get_matrix(context, &toTarget);
    cairo_matrix_init(&toTarget, nearlyNothing, 0.0, 0.0, nearlyNothing, toTarget.x0, toTarget.y0);
    cairo_set_matrix(context, &toTarget);
}

/// Cuts a range off that far from `middle`.
void cutRange(double& start, double& length, double middle, double reach)
{
    const double end = start + length;
    if (std::max(std::fabs(start - middle), std::fabs(end - middle)) <= reach)
        return; // stays as it is, to the last bit
    start = std::clamp(start, middle - reach, middle + reach);
    length = std::clamp(end, middle - reach, middle + reach) - start;
}

/// In pixels of the target. cairo's coordinates start anew some 8 million of them away, and where two are
/// further apart it may sort them forever.
constexpr double reach = 4e6;

/// The part of a rectangle that cairo can place.
CqDoubleRect cutToReach(cairo_t* context, CqDoubleRect rect)
{
    cairo_matrix_t toTarget;
    cairo_get_matrix(context, &toTarget);
    CqDoublePoint origin;
    cairo_device_to_user(context, &origin.x, &origin.y);
    // The sums are never less than the true scales, and each rectangle pays for this.
    cutRange(rect.x, rect.width, origin.x, reach / (std::fabs(toTarget.xx) + std::fabs(toTarget.yx)));
    cutRange(rect.y, rect.height, origin.y, reach / (std::fabs(toTarget.xy) + std::fabs(toTarget.yy)));
    return rect;
}

/// Brings a point that is too far away nearer, as seldom as that is: a slanted line to it may turn.
CqDoublePoint cutToReach(cairo_t* context, CqDoublePoint point, double limit = reach)
{
    CqDoublePoint place = point;
    cairo_user_to_device(context, &place.x, &place.y);
    if (std::max(std::fabs(place.x), std::fabs(place.y)) <= limit)
        return point; // to the last bit
    place = {std::clamp(place.x, -limit, limit), std::clamp(place.y, -limit, limit)};
    cairo_device_to_user(context, &place.x, &place.y);
    return place;
}

/// Images and pictures are both surfaces to cairo. Null when there is none.
template<class Drawable>
cairo_surface_t* surfaceOf(const Drawable* drawable)
{
    const CqPainterInfo* info = drawable ? drawable->getPainterInfo() : nullptr;
    return info ? info->surface : nullptr;
}

/// The image with that opacity. It stays with the image: a document stores each surface once, however often it
/// is drawn.
cairo_surface_t* obtainFadedImage(cairo_surface_t* image, double alpha)
{
    // Pixels know no finer steps.
    constexpr int steps = 256;
    static const cairo_user_data_key_t opacities[steps]{};
    const cairo_user_data_key_t* const opacity =
        &opacities[std::clamp(cqFloorToInt(alpha * steps), 0, steps - 1)];
    if (void* const kept = cairo_surface_get_user_data(image, opacity))
        return static_cast<cairo_surface_t*>(kept);

    cairo_surface_t* const faded = cairo_image_surface_create(
        CAIRO_FORMAT_ARGB32, cairo_image_surface_get_width(image), cairo_image_surface_get_height(image));
    cairo_t* const drawing = cairo_create(faded);
    cairo_set_source_surface(drawing, image, 0.0, 0.0);
    cairo_paint_with_alpha(drawing, alpha);
    cairo_destroy(drawing);
    const auto release = [](void* surface) { cairo_surface_destroy(static_cast<cairo_surface_t*>(surface)); };
    cairo_surface_set_user_data(image, opacity, faded, release);
    return faded;
}

/// Gives the source, which is an image, the opacity of its own.
void fadeImageSource(cairo_t* context, cairo_surface_t* image, double alpha)
{
    cairo_pattern_t* const source = cairo_get_source(context);
    cairo_pattern_t* const pattern = cairo_pattern_create_for_surface(obtainFadedImage(image, alpha));
    cairo_matrix_t place;
    cairo_pattern_get_matrix(source, &place);
    cairo_pattern_set_matrix(pattern, &place);
    cairo_pattern_set_filter(pattern, cairo_pattern_get_filter(source));
    cairo_set_source(context, pattern);
    cairo_pattern_destroy(pattern);
}

/// Paints the source, which is an image or a picture.
///
/// In an SVG, opacity reaches as far as the page, but in the units of the source: a large one that is drawn small
/// would be cut off. So images get it before, and pictures go through a group, which has the units of the page.
/// Not so images: cairo never frees what an SVG has got of a group. What is recorded may come to an SVG, too.
///
/// A PDF stores a picture as it is drawn first. One that was whole then would be so each time: a group is stored anew.
void paintWithAlpha(cairo_t* context, double alpha)
{
    const cairo_surface_type_t target = cairo_surface_get_type(cairo_get_target(context));
    const bool isForSvg = target == CAIRO_SURFACE_TYPE_SVG || target == CAIRO_SURFACE_TYPE_RECORDING;
    cairo_surface_t* source = nullptr;
    if (alpha >= 1.0 || (!isForSvg && target != CAIRO_SURFACE_TYPE_PDF)
        || cairo_pattern_get_surface(cairo_get_source(context), &source) != CAIRO_STATUS_SUCCESS)
        return cairo_paint_with_alpha(context, alpha);
    if (cairo_surface_get_type(source) == CAIRO_SURFACE_TYPE_IMAGE) {
        if (!isForSvg)
            return cairo_paint_with_alpha(context, alpha);
        fadeImageSource(context, source, alpha);
        return cairo_paint(context);
    }
    cairo_push_group(context);
    cairo_set_operator(context, CAIRO_OPERATOR_OVER);
    cairo_paint(context);
    cairo_pop_group_to_source(context);
    cairo_paint_with_alpha(context, alpha);
}

void drawSurface(cairo_t* context, cairo_surface_t* surface, CqDoublePoint point, double alpha)
{
    if (!surface)
        return;
    cairo_save(context); // or the surface would stay the colour of what is drawn next
    cairo_set_source_surface(context, surface, point.x, point.y);
    paintWithAlpha(context, alpha);
    cairo_restore(context);
}

/// Draws what a surface shows inside of `part` as an image.
void drawAsPixels(cairo_t* context, cairo_surface_t* surface, CqDoublePoint point, CqDoubleRect part)
{
    constexpr double pixelsPerPoint = 300.0 / 72.0;
    constexpr double mostPixels = 10'000.0; // on each side
    cairo_matrix_t toPage;
    cairo_get_matrix(context, &toPage);
    const auto pixelsPerUnit = [](double x, double y, double length) {
        return std::min(std::hypot(x, y) * pixelsPerPoint, mostPixels / length);
    };
    const double xScale = pixelsPerUnit(toPage.xx, toPage.yx, part.width);
    const double yScale = pixelsPerUnit(toPage.xy, toPage.yy, part.height);
    cairo_surface_t* const pixels = cairo_image_surface_create(
        CAIRO_FORMAT_ARGB32, cqCeilToInt(part.width * xScale), cqCeilToInt(part.height * yScale));
    cairo_t* const drawing = cairo_create(pixels);
    cairo_scale(drawing, xScale, yScale);
    drawSurface(drawing, surface, {point.x - part.x, point.y - part.y}, 1.0);
    cairo_destroy(drawing);

    cairo_save(context);
    cairo_translate(context, part.x, part.y);
    cairo_scale(context, 1.0 / xScale, 1.0 / yScale);
    drawSurface(context, pixels, {}, 1.0);
    cairo_restore(context);
    cairo_surface_destroy(pixels);
}

CqDoubleRect clipExtents(cairo_t* context)
{
    double left, top, right, bottom;
    cairo_clip_extents(context, &left, &top, &right, &bottom);
    return {left, top, right - left, bottom - top};
}

void drawMaskedSurface(cairo_t* context, cairo_surface_t* surface, cairo_surface_t* mask, CqDoublePoint point)
{
    if (!surface || !mask)
        return;
    cairo_save(context);
    cairo_set_source_surface(context, surface, point.x, point.y);
    cairo_mask_surface(context, mask, point.x, point.y);
    cairo_restore(context);
}

/// cairo's smallest step. A document that is written with something narrower ends the process.
constexpr double smallestExtent = 1.0 / 256.0;

bool hasVisibleArea(CqDoubleRect rect)
{
    return rect.width >= smallestExtent && rect.height >= smallestExtent;
}

/// Runs `draw` with the drawing scaled so that the picture, drawn at (0, 0),
/// fills the rectangle. Not at all when either has no area.
template<class Draw>
void drawScaled(CqPainter& painter, const CqPicture* picture, CqDoubleRect rect, Draw draw)
{
    const CqDoubleSize size = picture ? picture->getSize() : CqDoubleSize();
    if (!(size.width > 0.0 && size.height > 0.0 && hasVisibleArea(rect)))
        return;
    painter.customSaveState();
    painter.customTranslate(rect.x, rect.y);
    painter.customScale(rect.width / size.width, rect.height / size.height);
    draw();
    painter.customRestoreState();
}

} // namespace

CqPainter_CAIRO::~CqPainter_CAIRO()
{
    if (m_restoreLineStyle)
        m_restoreLineStyle();
}

void CqPainter_CAIRO::rememberLineStyle()
{
    if (m_restoreLineStyle)
        return;
    std::vector<double> dashes(cairo_get_dash_count(context()));
    double offset = 0.0;
    cairo_get_dash(context(), dashes.data(), &offset);
    m_restoreLineStyle = [this, dashes = std::move(dashes), offset, width = cairo_get_line_width(context()),
                          cap = cairo_get_line_cap(context()), join = cairo_get_line_join(context())] {
        cairo_set_line_width(context(), width);
        cairo_set_line_cap(context(), cap);
        cairo_set_line_join(context(), join);
        cairo_set_dash(context(), dashes.data(), static_cast<int>(dashes.size()), offset);
    };
}

cairo_t* CqPainter_CAIRO::context() const
{
    const CqPaintConfig* config = getPaintConfig();
    if (config && config->cairo && config->cairo->context)
        return config->cairo->context;
    static cairo_t* const nowhere = cairo_create(nullptr); // cairo's own constant, never released
    return nowhere;
}

// The pass

bool CqPainter_CAIRO::customIsPaintConfigValid()
{
    const CqPaintConfig* config = getPaintConfig();
    return config && config->cairo && config->cairo->context;
}

void CqPainter_CAIRO::customPreparePaintConfig()
{
    cqPreparePaintPass(*getPaintConfig());
}

void CqPainter_CAIRO::customFinishPaintConfig()
{
    cqFinishPaintPass(*getPaintConfig());
}

// Style

void CqPainter_CAIRO::customSetColor(CqColor color)
{
    cairo_set_source_rgba(context(), color.R / 255.0, color.G / 255.0, color.B / 255.0, color.A);
}

void CqPainter_CAIRO::customSetFillRule(CqFillRule rule)
{
    cairo_set_fill_rule(context(), lookUp(rule, fillRules, CAIRO_FILL_RULE_WINDING));
}

void CqPainter_CAIRO::customSetAntialias(CqAntialiasStyle style)
{
    cairo_set_antialias(context(), lookUp(style, antialiasStyles, CAIRO_ANTIALIAS_DEFAULT));
}

void CqPainter_CAIRO::customSetCompositionMode(CqCompositionMode mode)
{
    cairo_set_operator(context(), lookUp(mode, compositionModes, CAIRO_OPERATOR_OVER));
}

void CqPainter_CAIRO::customSetLineWidth(double width)
{
    rememberLineStyle();
    cairo_set_line_width(context(), width);
}

void CqPainter_CAIRO::customSetLineJoin(CqLineJoinStyle style)
{
    rememberLineStyle();
    cairo_set_line_join(context(), lookUp(style, lineJoins, CAIRO_LINE_JOIN_MITER));
}

void CqPainter_CAIRO::customSetLineCap(CqLineCapStyle style)
{
    rememberLineStyle();
    cairo_set_line_cap(context(), lookUp(style, lineCaps, CAIRO_LINE_CAP_BUTT));
}

void CqPainter_CAIRO::customSetLineDash(const std::vector<double>& lengths, double offset)
{
    rememberLineStyle();
    const int count = areDashes(lengths) ? static_cast<int>(lengths.size()) : 0;
    cairo_set_dash(context(), lengths.data(), count, offset);
}

void CqPainter_CAIRO::customSetLineDash(const std::vector<double>& lengths)
{
    customSetLineDash(lengths, 0.0);
}

void CqPainter_CAIRO::customSetLineDash(CqLineDashStyle style)
{
    const double width = cairo_get_line_width(context());
    switch (style) {
    case CqLineDashStyle::Dash:
        return customSetLineDash({4 * width}, 0.0);
    case CqLineDashStyle::Dot:
        return customSetLineDash({width, 4 * width}, 0.0);
    case CqLineDashStyle::Solid:
        break;
    }
    customSetLineDash({}, 0.0);
}

// The path

void CqPainter_CAIRO::customSetStartPoint(double x, double y)
{
    const CqDoublePoint point = cutToReach(context(), CqDoublePoint(x, y));
    cairo_move_to(context(), point.x, point.y);
}

void CqPainter_CAIRO::customAddLinePath(double x1, double y1, double x2, double y2)
{
    customSetStartPoint(x1, y1);
    customAddLinePath(x2, y2);
}

void CqPainter_CAIRO::customAddLinePath(double x, double y)
{
    const CqDoublePoint point = cutToReach(context(), CqDoublePoint(x, y));
    cairo_line_to(context(), point.x, point.y);
}

void CqPainter_CAIRO::customAddRelativeLinePath(double dx, double dy)
{
    if (cairo_has_current_point(context())) // or cairo stops all drawing
        cairo_rel_line_to(context(), dx, dy);
}

void CqPainter_CAIRO::customAddRectanglePath(CqDoubleRect rect)
{
    const CqDoubleRect part = cutToReach(context(), rect);
    cairo_rectangle(context(), part.x, part.y, part.width, part.height);
}

void CqPainter_CAIRO::customAddRectanglePath(double x, double y, double width, double height)
{
    customAddRectanglePath(CqDoubleRect(x, y, width, height));
}

void CqPainter_CAIRO::customAddCircleArcPath(double centerX, double centerY, double radius, double startAngle,
                                             double sweepAngle)
{
    cairo_new_sub_path(context());
    customJoinCircleArcPath(centerX, centerY, radius, startAngle, sweepAngle);
}

void CqPainter_CAIRO::customJoinCircleArcPath(double centerX, double centerY, double radius,
                                              double startAngle, double sweepAngle)
{
    if (!std::isfinite(startAngle) || std::isnan(sweepAngle))
        return;
    // cairo draws each further turn again, which may take minutes.
    const double start = std::fmod(startAngle, 360.0);
    const double sweep = std::clamp(sweepAngle, -360.0, 360.0);
    const auto addArc = sweep >= 0 ? cairo_arc : cairo_arc_negative;
    cairo_matrix_t toTarget;
    cairo_get_matrix(context(), &toTarget);
    const double scale = std::max(std::hypot(toTarget.xx, toTarget.yx), std::hypot(toTarget.xy, toTarget.yy));
    const CqDoublePoint center = cutToReach(context(), CqDoublePoint(centerX, centerY), reach / 2);
    addArc(context(), center.x, center.y, std::min(radius, reach / 2 / scale), cqToRadians(start),
           cqToRadians(start + sweep));
}

void CqPainter_CAIRO::customAddCubicCurvePath(double x1, double y1, double x2, double y2, double x3,
                                              double y3)
{
    const CqDoublePoint control1 = cutToReach(context(), CqDoublePoint(x1, y1));
    const CqDoublePoint control2 = cutToReach(context(), CqDoublePoint(x2, y2));
    const CqDoublePoint end = cutToReach(context(), CqDoublePoint(x3, y3));
    cairo_curve_to(context(), control1.x, control1.y, control2.x, control2.y, end.x, end.y);
}

void CqPainter_CAIRO::customStartNewSubPath()
{
    cairo_new_sub_path(context());
}

void CqPainter_CAIRO::customClosePath()
{
    cairo_close_path(context());
}

// Gradients

void CqPainter_CAIRO::customBeginLinearGradientPattern(double x1, double y1, double x2, double y2,
                                                       CqSourceOperator sourceOperator)
{
    if (!customIsPaintConfigValid())
        return;
    customEndPattern();
    getPaintConfig()->cairo->pattern = cairo_pattern_create_linear(x1, y1, x2, y2);
    cairo_set_operator(context(), lookUp(sourceOperator, sourceOperators, CAIRO_OPERATOR_SOURCE));
}

void CqPainter_CAIRO::customUsePattern()
{
    if (cairo_pattern_t* pattern = currentPattern())
        cairo_set_source(context(), pattern);
}

void CqPainter_CAIRO::customEndPattern()
{
    if (cairo_pattern_t* pattern = currentPattern()) {
        cairo_pattern_destroy(pattern);
        getPaintConfig()->cairo->pattern = nullptr;
    }
}

void CqPainter_CAIRO::customAddGradientPatternColorStop(CqColor color, double offset)
{
    if (cairo_pattern_t* pattern = currentPattern())
        cairo_pattern_add_color_stop_rgba(pattern, offset, color.R / 255.0, color.G / 255.0, color.B / 255.0,
                                          color.A);
}

cairo_pattern_t* CqPainter_CAIRO::currentPattern() const
{
    const CqPaintConfig* config = getPaintConfig();
    return config && config->cairo ? config->cairo->pattern : nullptr;
}

// Images and pictures

void CqPainter_CAIRO::customDrawImage(CqImage* image, CqDoubleRect rect, double alpha)
{
    cairo_surface_t* surface = surfaceOf(image);
    if (!surface || !hasVisibleArea(rect))
        return;

    cairo_matrix_t fromRectToImage;
    cairo_matrix_init_scale(&fromRectToImage, cairo_image_surface_get_width(surface) / rect.width,
                            cairo_image_surface_get_height(surface) / rect.height);
    cairo_matrix_translate(&fromRectToImage, -rect.x, -rect.y);
    cairo_pattern_t* pattern = cairo_pattern_create_for_surface(surface);
    cairo_pattern_set_matrix(pattern, &fromRectToImage);
    cairo_pattern_set_filter(pattern, CAIRO_FILTER_GOOD);

    cairo_save(context());
    cairo_set_source(context(), pattern);
    cairo_rectangle(context(), rect.x, rect.y, rect.width, rect.height);
    cairo_clip(context());
    paintWithAlpha(context(), alpha);
    cairo_restore(context());
    cairo_pattern_destroy(pattern);
}

void CqPainter_CAIRO::customDrawImage(CqImage* image, CqDoublePoint point, double alpha)
{
    drawSurface(context(), surfaceOf(image), point, alpha);
}

void CqPainter_CAIRO::customDrawPicture(CqPicture* picture, CqDoubleRect rect, double alpha)
{
    drawScaled(*this, picture, rect, [&] { customDrawPicture(picture, CqDoublePoint(), alpha); });
}

void CqPainter_CAIRO::customDrawPicture(CqPicture* picture, CqDoublePoint point, double alpha)
{
    drawSurface(context(), surfaceOf(picture), point, alpha);
}

void CqPainter_CAIRO::customDrawMaskedPicture(CqPicture* picture, CqImage* mask, CqDoubleRect rect)
{
    drawScaled(*this, picture, rect, [&] { customDrawMaskedPicture(picture, mask, CqDoublePoint()); });
}

void CqPainter_CAIRO::customDrawMaskedPicture(CqPicture* picture, CqImage* mask, CqDoublePoint point)
{
    drawMaskedSurface(context(), surfaceOf(picture), surfaceOf(mask), point);
}

void CqPainter_CAIRO::customDrawMaskedPicture(CqPicture* picture, CqPicture* mask, CqDoubleRect rect)
{
    drawScaled(*this, picture, rect, [&] { customDrawMaskedPicture(picture, mask, CqDoublePoint()); });
}

void CqPainter_CAIRO::customDrawMaskedPicture(CqPicture* picture, CqPicture* mask, CqDoublePoint point)
{
    drawMaskedSurface(context(), surfaceOf(picture), surfaceOf(mask), point);
}

/// In a picture of its own, so that the mode sees nothing but the two.
void CqPainter_CAIRO::customDrawCompositedPicture(CqPicture* destination, CqPicture* source,
                                                  CqDoubleRect rect, CqCompositionMode mode)
{
    const auto compose = [&](CqPaintConfig* config) {
        CqScopedPainter painter(config);
        painter->drawPicture(destination, CqDoublePoint(), 1.0);
        painter->setCompositionMode(mode);
        painter->drawPicture(source, CqDoublePoint(), 1.0);
    };
    CqPicture composed;
    composed.registerPaintAction(compose, {rect.width, rect.height});
    const CqDoublePoint corner(rect.x, rect.y);
    if (cairo_surface_get_type(cairo_get_target(context())) != CAIRO_SURFACE_TYPE_PDF)
        return customDrawPicture(&composed, corner, 1.0);
    // Readers of PDFs would blend the two with the page, and lose parts.
    const CqDoubleRect seen = cqIntersectionDoubleRect(rect, clipExtents(context()));
    if (hasVisibleArea(seen))
        drawAsPixels(context(), surfaceOf(&composed), corner, seen);
}

// State and transformations

void CqPainter_CAIRO::customSaveState()
{
    cairo_save(context());
}

void CqPainter_CAIRO::customRestoreState()
{
    cairo_restore(context());
}

void CqPainter_CAIRO::customScale(double sx, double sy)
{
    if (std::isnormal(sx * sy))
        cairo_scale(context(), sx, sy);
    else
        showNothing(context());
}

void CqPainter_CAIRO::customTranslate(double dx, double dy)
{
    if (std::isfinite(dx + dy))
        cairo_translate(context(), dx, dy);
    else
        showNothing(context());
}

void CqPainter_CAIRO::customRotate(double degrees)
{
    if (std::isfinite(degrees))
        cairo_rotate(context(), cqToRadians(degrees));
    else
        showNothing(context());
}

void CqPainter_CAIRO::customScalePath(double sx, double sy)
{
    customScale(sx, sy);
}

void CqPainter_CAIRO::customTranslatePath(double dx, double dy)
{
    customTranslate(dx, dy);
}

void CqPainter_CAIRO::customRotatePath(double degrees)
{
    customRotate(degrees);
}

void CqPainter_CAIRO::customFill()
{
    cairo_fill(context());
}

void CqPainter_CAIRO::customFillPreserve()
{
    cairo_fill_preserve(context());
}

void CqPainter_CAIRO::customStroke()
{
    cairo_stroke(context());
}

void CqPainter_CAIRO::customStrokePreserve()
{
    cairo_stroke_preserve(context());
}

void CqPainter_CAIRO::customClip()
{
    cairo_clip(context());
}

void CqPainter_CAIRO::customClipPreserve()
{
    cairo_clip_preserve(context());
}

/*
 * Gives the base painter its cairo side as a set of overrides. Path, transformation and clip live
 * in the cairo context and not in the object, so the order of calls matters: a path is built first
 * and then filled, stroked or made a clip. The only field of its own serves to put the line style
 * back. Text cuts into this order, since drawing it strokes a path that was already begun.
 */
#pragma once

#include "render/CqPainter.h"

#include <functional>

// The same typedefs as in cairo.h, which C++ allows to be repeated. Pointers are all that is
// needed here, so users of this header can do without cairo's own.
typedef struct _cairo cairo_t;
typedef struct _cairo_pattern cairo_pattern_t;

/// The back end of all painters: draws with cairo into the configuration's
/// drawing, and makes and delivers the surfaces of a pass. Its text functions
/// stand in CqPainter_CAIROText.cpp.
///
/// All painters of a pass share one drawing. One that ends puts line width, dash, cap
/// and join back as it found them.
class CQ_API CqPainter_CAIRO : public CqPainter
{
public:
    using CqPainter::CqPainter;
    // Painters on one drawing must end in the reverse order of their making; otherwise the inner
    // one puts back the line style that the outer one had set.
    ~CqPainter_CAIRO() override;

    bool customIsPaintConfigValid() override;
    void customPreparePaintConfig() override;
    void customFinishPaintConfig() override;

    void customSetColor(CqColor color) override;
    void customSetFillRule(CqFillRule rule) override;
    void customSetAntialias(CqAntialiasStyle style) override;
    void customSetCompositionMode(CqCompositionMode mode) override;
    void customSetLineWidth(double width) override;
    void customSetLineJoin(CqLineJoinStyle style) override;
    void customSetLineCap(CqLineCapStyle style) override;
    // Cairo takes an empty list as a solid line. A negative length, or lengths that are all zero,
    // put its context into an error state that ends all drawing.
    void customSetLineDash(const std::vector<double>& lengths, double offset) override;
    void customSetLineDash(const std::vector<double>& lengths) override;
    void customSetLineDash(CqLineDashStyle style) override;

    void customSetStartPoint(double x, double y) override;
    void customAddLinePath(double x1, double y1, double x2, double y2) override;
    void customAddLinePath(double x, double y) override;
    void customAddRelativeLinePath(double dx, double dy) override;
    void customAddRectanglePath(CqDoubleRect rect) override;
    void customAddRectanglePath(double x, double y, double width, double height) override;
    void customAddCircleArcPath(double centerX, double centerY, double radius, double startAngle,
                                double sweepAngle) override;
    void customJoinCircleArcPath(double centerX, double centerY, double radius, double startAngle,
                                 double sweepAngle) override;
    void customAddCubicCurvePath(double x1, double y1, double x2, double y2, double x3, double y3) override;
    void customStartNewSubPath() override;
    void customClosePath() override;

    void customBeginLinearGradientPattern(double x1, double y1, double x2, double y2,
                                          CqSourceOperator sourceOperator) override;
    void customUsePattern() override;
    void customEndPattern() override;
    void customAddGradientPatternColorStop(CqColor color, double offset) override;

    CqDoubleSize customGetTextSize(const std::string& text, const CqFont& font, CqTextOption option,
                                   int lineMargin, double width) override;
    // Takes the layout out of `result` in any case; with `reuse` the returned result owns it,
    // without it the returned one is empty. A measured `result` lends its size and baseline
    // unchecked, so it must stem from the same text, font and option. Centred or right-aligned
    // text that keeps to no width is shifted by whole pixels: 41 in a room of 100 moves by
    // floor(29.5) = 29 when centred, and by 59 to the right.
    CqDrawTextResult customDrawText(const std::string& text, CqDoubleRect rect, const CqFont& font,
                                    CqTextAlign align, CqTextOption option, int lineMargin, bool reuse,
                                    CqDrawTextResult& result) override;

    void customDrawImage(CqImage* image, CqDoubleRect rect, double alpha) override;
    void customDrawImage(CqImage* image, CqDoublePoint point, double alpha) override;
    void customDrawPicture(CqPicture* picture, CqDoubleRect rect, double alpha) override;
    void customDrawPicture(CqPicture* picture, CqDoublePoint point, double alpha) override;
    void customDrawMaskedPicture(CqPicture* picture, CqImage* mask, CqDoubleRect rect) override;
    void customDrawMaskedPicture(CqPicture* picture, CqImage* mask, CqDoublePoint point) override;
    void customDrawMaskedPicture(CqPicture* picture, CqPicture* mask, CqDoubleRect rect) override;
    void customDrawMaskedPicture(CqPicture* picture, CqPicture* mask, CqDoublePoint point) override;
    void customDrawCompositedPicture(CqPicture* destination, CqPicture* source, CqDoubleRect rect,
                                     CqCompositionMode mode) override;

    // Cairo's saved state doesn't include the current path.
    void customSaveState() override;
    void customRestoreState() override;
    // A factor of zero leaves cairo a matrix that can't be inverted, which is an error and stops
    // the drawing.
    void customScale(double sx, double sy) override;
    void customTranslate(double dx, double dy) override;
    void customRotate(double degrees) override;
    void customScalePath(double sx, double sy) override;
    void customTranslatePath(double dx, double dy) override;
    void customRotatePath(double degrees) override;

    void customFill() override;
    void customFillPreserve() override;
    void customStroke() override;
    void customStrokePreserve() override;
    // Cairo intersects a new clip with the present one, so a passing clip belongs between saving
    // and restoring the state.
    void customClip() override;
    void customClipPreserve() override;

private:
    /// The configuration's drawing; without one, a context that ignores all drawing.
    cairo_t* context() const;
    /// The gradient that was begun and not yet ended, or null.
    cairo_pattern_t* currentPattern() const;

    /// Before the first change.
    void rememberLineStyle();

    // Must be tested before it is called, since an empty function throws.
    std::function<void()> m_restoreLineStyle; ///< empty: it is as it was found
};

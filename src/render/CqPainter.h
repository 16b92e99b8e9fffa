#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqDrawTextResult.h"
#include "foundation/CqExport.h"
#include "foundation/CqRect.h"
#include "foundation/CqTextProperty.h"
#include "render/CqPaintTypes.h"

#include <memory>
#include <string>
#include <vector>

class CqImage;
class CqObject;
class CqPicture;
class CqSpace;

/// Draws into a paint configuration. All drawing of the library goes through
/// this class.
///
/// A painter made for an object takes that object's own coordinates: it adds
/// the object's origin in its space, and its space is entered while the painter
/// works. Other painters take coordinates as they are. Angles are in degrees,
/// from the x axis towards the y axis, which is clockwise on the screen.
///
/// Paint routines use a `CqScopedPainter`. The functions that start with
/// "custom" are the back end: they get coordinates that are already moved.
class CQ_API CqPainter
{
public:
    virtual bool customIsPaintConfigValid() = 0;
    virtual void customPreparePaintConfig() = 0;
    virtual void customFinishPaintConfig() = 0;

    virtual void customSetColor(CqColor color) = 0;
    virtual void customSetFillRule(CqFillRule rule) = 0;
    virtual void customSetAntialias(CqAntialiasStyle style) = 0;
    virtual void customSetCompositionMode(CqCompositionMode mode) = 0;
    virtual void customSetLineWidth(double width) = 0;
    virtual void customSetLineJoin(CqLineJoinStyle style) = 0;
    virtual void customSetLineCap(CqLineCapStyle style) = 0;
    virtual void customSetLineDash(const std::vector<double>& lengths, double offset) = 0;
    virtual void customSetLineDash(const std::vector<double>& lengths) = 0;
    virtual void customSetLineDash(CqLineDashStyle style) = 0;

    virtual void customSetStartPoint(double x, double y) = 0;
    virtual void customAddLinePath(double x1, double y1, double x2, double y2) = 0;
    virtual void customAddLinePath(double x, double y) = 0;
    virtual void customAddRelativeLinePath(double dx, double dy) = 0;
    virtual void customAddRectanglePath(CqDoubleRect rect) = 0;
    virtual void customAddRectanglePath(double x, double y, double width, double height) = 0;
    virtual void customAddCircleArcPath(double centerX, double centerY, double radius, double startAngle,
                                        double sweepAngle) = 0;
    virtual void customJoinCircleArcPath(double centerX, double centerY, double radius, double startAngle,
                                         double sweepAngle) = 0;
    virtual void customAddCubicCurvePath(double x1, double y1, double x2, double y2, double x3,
                                         double y3) = 0;
    virtual void customStartNewSubPath() = 0;
    virtual void customClosePath() = 0;

    virtual void customBeginLinearGradientPattern(double x1, double y1, double x2, double y2,
                                                  CqSourceOperator sourceOperator) = 0;
    virtual void customUsePattern() = 0;
    virtual void customEndPattern() = 0;
    virtual void customAddGradientPatternColorStop(CqColor color, double offset) = 0;

    virtual CqDoubleSize customGetTextSize(const std::string& text, const CqFont& font, CqTextOption option,
                                           int lineMargin, double width) = 0;
    /// With `reuse`, what `result` holds of an earlier drawing of this text is
    /// used again, and the returned one holds the layout.
    virtual CqDrawTextResult customDrawText(const std::string& text, CqDoubleRect rect, const CqFont& font,
                                            CqTextAlign align, CqTextOption option, int lineMargin,
                                            bool reuse, CqDrawTextResult& result) = 0;

    virtual void customDrawImage(CqImage* image, CqDoubleRect rect, double alpha) = 0;
    virtual void customDrawImage(CqImage* image, CqDoublePoint point, double alpha) = 0;
    virtual void customDrawPicture(CqPicture* picture, CqDoubleRect rect, double alpha) = 0;
    virtual void customDrawPicture(CqPicture* picture, CqDoublePoint point, double alpha) = 0;
    virtual void customDrawMaskedPicture(CqPicture* picture, CqImage* mask, CqDoubleRect rect) = 0;
    virtual void customDrawMaskedPicture(CqPicture* picture, CqImage* mask, CqDoublePoint point) = 0;
    virtual void customDrawMaskedPicture(CqPicture* picture, CqPicture* mask, CqDoubleRect rect) = 0;
    virtual void customDrawMaskedPicture(CqPicture* picture, CqPicture* mask, CqDoublePoint point) = 0;
    virtual void customDrawCompositedPicture(CqPicture* destination, CqPicture* source, CqDoubleRect rect,
                                             CqCompositionMode mode) = 0;

    virtual void customSaveState() = 0;
    virtual void customRestoreState() = 0;
    virtual void customScale(double sx, double sy) = 0;
    virtual void customTranslate(double dx, double dy) = 0;
    virtual void customRotate(double degrees) = 0;
    virtual void customScalePath(double sx, double sy) = 0;
    virtual void customTranslatePath(double dx, double dy) = 0;
    virtual void customRotatePath(double degrees) = 0;

    virtual void customFill() = 0;
    virtual void customFillPreserve() = 0;
    virtual void customStroke() = 0;
    virtual void customStrokePreserve() = 0;
    virtual void customClip() = 0;
    virtual void customClipPreserve() = 0;

    // Nothing given to a constructor is owned, and each may be null. None of
    // them enters the space: `cqCreatePainterWithObject` and
    // `cqCreatePainterWithSpace` do.

    explicit CqPainter(CqPaintConfig* config);
    CqPainter(CqPaintConfig* config, CqSpace* space);
    CqPainter(CqPaintConfig* config, CqObject* object);
    CqPainter(const CqPainter&) = default;
    CqPainter& operator=(const CqPainter&) = default;
    virtual ~CqPainter();

    // The pass. Its owner prepares the configuration, lets the scene paint, and
    // finishes it: the result goes to the window or is written out.

    /// Whether there is anything to draw into.
    virtual bool isPaintConfigValid();
    virtual void preparePaintConfig();
    virtual void finishPaintConfig();

    /// Enters the painter's space. Only the first painter in a space moves and
    /// scales the drawing; others that come before it leaves share that.
    virtual void initializeSpace();
    /// Leaves it. Call it once for each `initializeSpace`.
    virtual void finalizeSpace();

    // Style. Lengths are in drawing units.

    virtual void setColor(CqColor color);
    virtual void setFillRule(CqFillRule rule);
    virtual void setAntialias(CqAntialiasStyle style);
    virtual void setCompositionMode(CqCompositionMode mode);
    virtual void setLineWidth(double width);
    virtual void setLineJoin(CqLineJoinStyle style);
    virtual void setLineCap(CqLineCapStyle style);
    /// Lengths of dashes and gaps in turn, starting `offset` into them. None
    /// makes lines solid.
    virtual void setLineDash(const std::vector<double>& lengths, double offset);
    virtual void setLineDash(const std::vector<double>& lengths);
    /// Takes the lengths from the line width as it is now.
    virtual void setLineDash(CqLineDashStyle style);

    // The path. `fill`, `stroke` and `clip` use it up.

    virtual void setStartPoint(double x, double y);
    /// A line of its own.
    virtual void addLinePath(double x1, double y1, double x2, double y2);
    /// A line from the current point; without one, (x, y) becomes it.
    virtual void addLinePath(double x, double y);
    virtual void addRelativeLinePath(double dx, double dy);
    virtual void addRectanglePath(CqDoubleRect rect);
    virtual void addRectanglePath(double x, double y, double width, double height);
    /// An arc of its own. A negative sweep runs counter-clockwise.
    virtual void addCircleArcPath(double centerX, double centerY, double radius, double startAngle,
                                  double sweepAngle);
    /// The same, with a line from the current point to its start.
    virtual void joinCircleArcPath(double centerX, double centerY, double radius, double startAngle,
                                   double sweepAngle);
    /// From the current point to (x3, y3); the other two are control points.
    virtual void addCubicCurvePath(double x1, double y1, double x2, double y2, double x3, double y3);
    virtual void startNewSubPath();
    virtual void closePath();

    // Gradients: begin one, add its stops, use it as the colour, end it. There is
    // one at a time; beginning the next one ends it.

    /// From the first point to the second. The operator stays in effect after
    /// the gradient, until `setCompositionMode` or `restoreState`.
    virtual void beginLinearGradientPattern(double x1, double y1, double x2, double y2,
                                            CqSourceOperator sourceOperator);
    virtual void usePattern();
    /// A gradient in use stays the colour until the next `setColor`.
    virtual void endPattern();
    /// `offset` runs from 0.0 at the first point to 1.0 at the second.
    virtual void addGradientPatternColorStop(CqColor color, double offset);

    // Text. A text with a property is drawn in the property's colour, and the
    // painter's colour is set again afterwards. Where a result is passed, store
    // the returned one back into it and pass it again to draw the same text at
    // less cost; whoever keeps it resets it in the end.

    /// `width` is the room for lines that wrap; 0.0 or none leaves them whole.
    virtual CqDoubleSize getTextSize(const std::string& text, const CqTextProperty& property, double width);
    virtual CqDoubleSize getTextSize(const std::string& text, const CqTextProperty& property);
    virtual CqDoubleSize getTextSize(const std::string& text, const CqFont& font, CqTextOption option,
                                     int lineMargin, double width);
    virtual CqDoubleSize getTextSize(const std::string& text, const CqFont& font, CqTextOption option,
                                     int lineMargin);
    virtual CqDrawTextResult drawText(const std::string& text, CqDoubleRect rect,
                                      const CqTextProperty& property, CqDrawTextResult& result);
    virtual CqDrawTextResult drawText(const std::string& text, CqDoubleRect rect, const CqFont& font,
                                      CqTextAlign align, CqTextOption option, int lineMargin,
                                      CqDrawTextResult& result);
    virtual void drawText(const std::string& text, CqDoubleRect rect, const CqTextProperty& property);
    virtual void drawText(const std::string& text, CqDoubleRect rect, const CqFont& font, CqTextAlign align,
                          CqTextOption option, int lineMargin);

    // Images and pictures: scaled into a rectangle, or at their own size with
    // their top left corner at a point. `alpha` is an opacity from 0.0 to 1.0.
    // Null, empty ones and rectangles without an area draw nothing.

    virtual void drawImage(CqImage* image, CqDoubleRect rect, double alpha);
    virtual void drawImage(CqImage* image, CqDoublePoint point, double alpha);
    virtual void drawPicture(CqPicture* picture, CqDoubleRect rect, double alpha);
    virtual void drawPicture(CqPicture* picture, CqDoublePoint point, double alpha);

    // The picture shows where the mask is opaque; all of it without a mask.

    virtual void drawMaskedPicture(CqPicture* picture, CqImage* mask, CqDoubleRect rect);
    virtual void drawMaskedPicture(CqPicture* picture, CqImage* mask, CqDoublePoint point);
    virtual void drawMaskedPicture(CqPicture* picture, CqPicture* mask, CqDoubleRect rect);
    virtual void drawMaskedPicture(CqPicture* picture, CqPicture* mask, CqDoublePoint point);
    /// Runs both actions at once, each in coordinates that start at the corner
    /// of `rect`.
    virtual void drawMasked(const CqPaintAction& content, const CqPaintAction& mask, CqDoubleRect rect);

    /// Draws the source onto the destination with the mode, and the result at the
    /// corner of `rect` in its own size. One without the other is drawn into `rect`.
    virtual void drawCompositedPicture(CqPicture* destination, CqPicture* source, CqDoubleRect rect,
                                       CqCompositionMode mode);
    virtual void drawComposited(const CqPaintAction& destination, const CqPaintAction& source,
                                CqDoubleRect rect, CqCompositionMode mode);

    // State and transformations. The state is all but the path: colour, style,
    // clip and transformation. What is scaled by 0 draws nothing, nor does what is
    // turned or moved by no number or an infinite one.

    virtual void saveState();
    virtual void restoreState();
    virtual void scale(double sx, double sy);
    /// Moves the object's origin too: from here on, coordinates count from there.
    virtual void translate(double dx, double dy);
    virtual void rotate(double degrees);
    virtual void scalePath(double sx, double sy);
    virtual void translatePath(double dx, double dy);
    virtual void rotatePath(double degrees);

    virtual void fill();
    virtual void fillPreserve();
    virtual void stroke();
    virtual void strokePreserve();
    virtual void clip();
    virtual void clipPreserve();

protected:
    CqPaintConfig* getPaintConfig() const { return m_config; }

private:
    /// What `saveState` keeps besides the back end's state.
    struct State
    {
        CqColor color{0, 0, 0, 1.0};
        /// From given coordinates to those of the drawing: the origin, or nothing
        /// once the drawing itself has been moved by it.
        CqDoublePoint offset;
    };

    CqDoublePoint getRelativePoint(CqDoublePoint point) const { return point + m_state.offset; }
    CqDoubleRect getRelativeRect(CqDoubleRect rect) const
    {
        return {rect.x + m_state.offset.x, rect.y + m_state.offset.y, rect.width, rect.height};
    }
    CqPoint collectObjectRelativePoint(CqObject& object, CqSpace* space);
    CqPoint obtainParentOrigin(CqObject& parent, CqSpace* space);
    template<class Mask, class Place>
    void drawThroughMask(CqPicture* picture, Mask* mask, Place place);

    State m_state;
    std::vector<State> m_savedStates;
    CqPaintConfig* m_config = nullptr;
    CqSpace* m_space = nullptr;
    std::shared_ptr<int> m_painterCount; ///< of the space, which may die meanwhile
    CqObject* m_object = nullptr;
    CqPoint m_origin; ///< of the object in its space
};

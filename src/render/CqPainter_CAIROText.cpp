#include "render/CqPainter_CAIRO.h"

#include "foundation/CqAngle.h"
#include "render/CqFontMetrics.h"
#include "render/CqLayoutHelper_CAIRO.h"
#include "render/CqTextMeasurer.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <cmath>

namespace
{

constexpr double largestKeptLetter = 500.0; // pixels of the font

/// Takes over what `result` keeps of an earlier drawing, or starts anew. `result`
/// keeps nothing in either case.
std::unique_ptr<CqLayoutData_CAIRO> takeLayoutData(CqDrawTextResult& result, bool reuse)
{
    std::unique_ptr<CqLayoutData> kept(std::exchange(result.layoutData, nullptr));
    auto* data = dynamic_cast<CqLayoutData_CAIRO*>(kept.get());
    if (!reuse || !data || !data->layout)
        return std::make_unique<CqLayoutData_CAIRO>();
    kept.release();
    return std::unique_ptr<CqLayoutData_CAIRO>(data);
}

/// Makes the layout, or fits a kept one to another kind of target: fonts are
/// hinted for pixels, and not for documents.
void prepareLayout(CqLayoutData_CAIRO& data, cairo_t* drawing, const CqFont& font)
{
    const int surfaceType = cairo_surface_get_type(cairo_get_target(drawing));
    if (!data.layout) {
        data.layout.reset(
            cqTextMeasurer.createPangoLayout(drawing, font, CqTextOption::SingleLine, 0, false));
    } else if (data.surfaceType != surfaceType) { // not always: pango shapes the text again
        cairo_save(drawing);
        cairo_identity_matrix(drawing);
        pango_cairo_update_layout(drawing, data.layout.get());
        cairo_restore(drawing);
    }
    data.surfaceType = surfaceType;
}

void setAlignment(PangoLayout* layout, CqTextAlign align)
{
    switch (align) {
    case CqTextAlign::Left:
        return pango_layout_set_alignment(layout, PANGO_ALIGN_LEFT);
    case CqTextAlign::Center:
        return pango_layout_set_alignment(layout, PANGO_ALIGN_CENTER);
    case CqTextAlign::Right:
        return pango_layout_set_alignment(layout, PANGO_ALIGN_RIGHT);
    }
}

bool isSingleLine(CqTextOption option)
{
    return option == CqTextOption::SingleLine || option == CqTextOption::SingleLineWordWrap
        || option == CqTextOption::SingleLineEllipsis;
}

/// Pango aligns in the width that a text keeps to. These keep to none.
bool alignsInRect(CqTextOption option, CqTextAlign align)
{
    return (option == CqTextOption::SingleLine || option == CqTextOption::MultiLine)
        && (align == CqTextAlign::Center || align == CqTextAlign::Right);
}

double shiftInRoom(double room, double textWidth, CqTextAlign align)
{
    const double rest = room - textWidth;
    if (cqNearlyEqual(rest, 0.0))
        return 0.0;
    return std::floor(align == CqTextAlign::Center ? rest * 0.5 : rest);
}

CqDoubleSize laidOutSize(PangoLayout* layout)
{
    int width, height;
    pango_layout_get_pixel_size(layout, &width, &height);
    return cqMakeDoubleSize(width, height);
}

/// In pixels of the target. Of the diagonal, since a stretched drawing makes some turned texts
/// larger than level ones.
double shownFontSize(const cairo_matrix_t& toTarget, int fontSize)
{
    return fontSize * std::hypot(std::hypot(toTarget.xx, toTarget.yx), std::hypot(toTarget.xy, toTarget.yy));
}

enum class Letters
{
    Text,     ///< which a reader of the document can find and copy
    Pictures, ///< that cairo keeps, and puts on whole pixels
    Outlines, ///< which stand just where they belong
};

bool isDocument(cairo_t* drawing)
{
    const cairo_surface_type_t type = cairo_surface_get_type(cairo_get_target(drawing));
    return type == CAIRO_SURFACE_TYPE_PDF || type == CAIRO_SURFACE_TYPE_PS || type == CAIRO_SURFACE_TYPE_SVG;
}

/// Neither askew nor upside down.
bool isLevel(const cairo_matrix_t& toTarget)
{
    return toTarget.xy == 0.0 && toTarget.yx == 0.0 && toTarget.xx > 0.0 && toTarget.yy > 0.0;
}

Letters suitingLetters(cairo_t* drawing, const cairo_matrix_t& toTarget, double size)
{
    if (size > largestKeptLetter) // cairo would keep them for ever
        return Letters::Outlines;
    if (isDocument(drawing))
        return Letters::Text;
    // Whole pixels are too coarse for letters on a slope, and for those that are reduced.
    constexpr double unreduced = 1.0 - cqTolerance;
    return isLevel(toTarget) && std::min(toTarget.xx, toTarget.yy) >= unreduced ? Letters::Pictures
                                                                                : Letters::Outlines;
}

/// Where the line at `place` starts. Pango exchanges left and right for lines that run from right to left;
/// this exchanges them back.
int lineStart(PangoLayout* layout, PangoLayoutIter* place)
{
    PangoRectangle line;
    pango_layout_iter_get_line_extents(place, nullptr, &line);
    const PangoDirection direction =
        pango_layout_line_get_resolved_direction(pango_layout_iter_get_line_readonly(place));
    if (direction != PANGO_DIRECTION_RTL)
        return line.x;
    int room = pango_layout_get_width(layout);
    if (room < 0)
        pango_layout_get_size(layout, &room, nullptr);
    return room - line.x - line.width;
}

const std::vector<CqLayoutData_CAIRO::Line>& linesOf(CqLayoutData_CAIRO& data)
{
    PangoLayout* const layout = data.layout.get();
    const unsigned serial = pango_layout_get_serial(layout);
    if (std::exchange(data.serial, serial) == serial)
        return data.lines;
    data.lines.clear();
    PangoLayoutIter* const place = pango_layout_get_iter(layout);
    do {
        data.lines.push_back({pango_layout_iter_get_line_readonly(place),
                              {pango_units_to_double(lineStart(layout, place)),
                               pango_units_to_double(pango_layout_iter_get_baseline(place))}});
    } while (pango_layout_iter_next_line(place));
    pango_layout_iter_free(place);
    return data.lines;
}

/// Each at its place in the layout, whose corner is given. Uses up the current path.
void showLines(cairo_t* drawing, CqLayoutData_CAIRO& data, const CqFont& font, CqDoublePoint corner)
{
    cairo_matrix_t toTarget;
    cairo_get_matrix(drawing, &toTarget);
    const double size = shownFontSize(toTarget, font.fontSize);
    // cairo stops all drawing when it fails to make a letter, and may fail with smaller ones then, too.
    if (size > CqLayoutHelper_CAIRO::largestFont)
        return;
    const Letters letters = suitingLetters(drawing, toTarget, size);
    const bool keepsToRows = letters != Letters::Text && isLevel(toTarget);

    // What cairo makes of a point may be a hair less, and half a pixel would go down for some letters of a word.
    const double hair = letters == Letters::Pictures ? 1.0 / 256.0 / toTarget.xx : 0.0;
    for (const auto& [line, start] : linesOf(data)) {
        double y = corner.y + start.y;
        // Letters are sharpest on a row of pixels, and cairo may cut off pictures of them between two.
        if (keepsToRows)
            y = (std::floor(toTarget.yy * y + toTarget.y0 + 0.5) - toTarget.y0) / toTarget.yy;
        cairo_new_path(drawing);
        cairo_move_to(drawing, corner.x + start.x + hair, y);
        if (letters == Letters::Outlines) {
            pango_cairo_layout_line_path(drawing, line);
            cairo_fill(drawing);
        } else {
            pango_cairo_show_layout_line(drawing, line);
        }
    }
    cairo_new_path(drawing);
}

/// Turned about `corner`.
void showText(cairo_t* drawing, CqLayoutData_CAIRO& data, const CqFont& font, CqDoublePoint corner,
              double shift)
{
    // A place or an angle that doesn't exist ends all drawing, too.
    if (!std::isfinite(corner.x + corner.y + shift) || !std::isfinite(font.degree))
        return;
    if (font.degree == 0.0)
        return showLines(drawing, data, font, {std::floor(corner.x + shift), std::floor(corner.y)});
    cairo_save(drawing);
    cairo_translate(drawing, corner.x, corner.y);
    cairo_rotate(drawing, cqToRadians(font.degree));
    showLines(drawing, data, font, {shift, 0.0});
    cairo_restore(drawing);
}

} // namespace

CqDoubleSize CqPainter_CAIRO::customGetTextSize(const std::string& text, const CqFont& font,
                                                CqTextOption option, int lineMargin, double width)
{
    return cqTextMeasurer.getTextSize(text, font, option, lineMargin, width);
}

CqDrawTextResult CqPainter_CAIRO::customDrawText(const std::string& text, CqDoubleRect rect,
                                                 const CqFont& font, CqTextAlign align, CqTextOption option,
                                                 int lineMargin, bool reuse, CqDrawTextResult& result)
{
    std::unique_ptr<CqLayoutData_CAIRO> data = takeLayoutData(result, reuse);
    CqDrawTextResult drawn;
    if (font.fontSize > 0) {
        cairo_t* drawing = context();
        prepareLayout(*data, drawing, font);
        PangoLayout* layout = data->layout.get();
        const double room = cqLineRoom({rect.width, rect.height}, font.degree);
        CqLayoutHelper_CAIRO::layOutText(layout, text, option, lineMargin, room);
        setAlignment(layout, align);

        if (isSingleLine(option)) {
            drawn.isMeasured = true;
            drawn.baseline = result.isMeasured ? result.baseline : pango_layout_get_baseline(layout);
            rect.y += cqLineTop(cqFontMetrics(font), drawn.baseline, font.degree, rect.height);
        }
        drawn.textSize = result.isMeasured ? result.textSize : laidOutSize(layout);
        const double shift =
            alignsInRect(option, align) ? shiftInRoom(room, drawn.textSize.width, align) : 0.0;
        if (cairo_has_current_point(drawing)) // to stroke nothing takes long
            stroke();                         // what the caller has begun is drawn with the text
        showText(drawing, *data, font, {rect.x, rect.y}, shift);
    }
    if (!reuse)
        return {};
    drawn.layoutData = data.release();
    return drawn;
}

/*
 * Keeps a text with its style, works out where it lands and paints it over an optional box. A
 * change of text or style drops the kept draw result and asks for a layout. The layout settles the
 * text's place and alignment, and in m_textPlace a box around what may reach beyond the label;
 * repainting and hit tests build on that box. Painting uses the place and alignment of the last
 * layout, then replaces the estimated box of a level text with one from the drawn size.
 */
#include "widgets/CqLabel.h"

#include "foundation/CqAngle.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "render/CqLayoutHelper.h"
#include "render/CqScopedPainter.h"
#include "render/CqTurnedText.h"
#include "scene/CqGround.h"
#include "serialization/CqFields.h"
#include "widgets/CqShape.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{

/// How far letters reach beyond their line.
double letterMargin(CqDoubleSize text)
{
    // A text 20 high gets a margin of 7 on each side.
    return 2.0 + text.height * 0.25;
}

CqRect boxAround(CqDoublePoint topLeft, CqDoublePoint bottomRight)
{
    // Rounds outwards, so that no partly covered pixel is lost: from 1.2 to 3.1 becomes x = 1 with
    // a width of 3.
    const int x = cqFloorToInt(topLeft.x), y = cqFloorToInt(topLeft.y);
    return {x, y, cqCeilToInt(bottomRight.x) - x, cqCeilToInt(bottomRight.y) - y};
}

double shiftInLine(double room, double length, CqTextAlign align)
{
    // Negative for a text longer than its room, which then sticks out before the start: 80 in a
    // room of 50 gives -15 when centred and -30 when aligned right.
    return align == CqTextAlign::Left  ? 0.0
        : align == CqTextAlign::Center ? (room - length) * 0.5
                                       : room - length;
}

/// The box around a text of the length and height `text` that is turned about the start
/// of its line, which may be `room` long.
CqRect boxOfTurned(CqDoublePoint start, CqDoubleSize text, CqTextAlign align, double room, double degree)
{
    const double angle = cqToRadians(degree);
    const double c = std::cos(angle), s = std::sin(angle);
    const double margin = letterMargin(text);
    const double shift = shiftInLine(room, text.width, align);
    // The four corners of the text with its margins are turned, and their extremes make the box.
    // For 40 by 12, aligned left and turned by 90 degrees, the margin is 5, and the box reaches
    // from -17 to 5 across and from -5 to 45 down, seen from the start.
    const double along[] = {shift - margin, shift + text.width + margin};
    const double across[] = {-margin, text.height + margin};
    // Given a list, std::minmax returns values rather than references, so they outlive the list.
    const auto [left, right] = std::minmax({along[0] * c - across[0] * s, along[0] * c - across[1] * s,
                                            along[1] * c - across[0] * s, along[1] * c - across[1] * s});
    const auto [top, bottom] = std::minmax({along[0] * s + across[0] * c, along[0] * s + across[1] * c,
                                            along[1] * s + across[0] * c, along[1] * s + across[1] * c});
    return boxAround({start.x + left, start.y + top}, {start.x + right, start.y + bottom});
}

/// Any other text has the middle of its first line in the middle of its label.
bool startsAtTop(const CqTextProperty& property)
{
    return property.textOption == CqTextOption::MultiLine
        || property.textOption == CqTextOption::MultiLineWordWrap;
}

/// The box around a level text that runs out of `content`, by its alignment to the sides. Empty when it doesn't.
CqRect boxOfLevel(CqDoubleRect content, CqDoubleSize text, const CqTextProperty& property, CqTextAlign align)
{
    if (text.width <= content.width && text.height <= content.height)
        return {};
    const double margin = letterMargin(text);
    const double left = content.x + shiftInLine(content.width, text.width, align);
    const double middle = content.y + content.height * 0.5;
    // A text that doesn't start at the top may reach its whole height both ways from the middle,
    // which is more than it needs. In a content 20 high at y = 0, a text 30 high counts from -20
    // to 40, before the margin.
    const double top = startsAtTop(property) ? content.y : middle - text.height;
    const double bottom = text.height + (startsAtTop(property) ? content.y : middle);
    return boxAround({left - margin, top - margin}, {left + text.width + margin, bottom + margin});
}

/// What a level text takes at most, told by its length: to measure each would take nearly all time of a layout.
CqDoubleSize largestSize(const std::string& text, const CqTextProperty& property, double room)
{
    const double letter = property.font.fontSize; // hardly one is wider than its font is high
    // Counts bytes, so a letter of several bytes counts several times; that only makes the
    // estimate larger.
    const double length = static_cast<double>(text.size()) * letter;
    double lines = 1.0 + static_cast<double>(std::ranges::count(text, '\n'));
    const CqTextOption option = property.textOption;
    // A room of 0 sets no limit, and it must not get to the division below.
    const bool keepsToWidth =
        option != CqTextOption::SingleLine && option != CqTextOption::MultiLine && room > 0.0;
    if (keepsToWidth && option != CqTextOption::SingleLineEllipsis)
        lines += length / room;
    // In the middle of a label, a line does without what fonts leave free above it.
    const double line = letter * (startsAtTop(property) ? 1.4 : 1.1);
    // For example, 30 letters of size 10 that wrap in a room of 100 have a length of 300: they
    // count as 1 + 3 lines and a width of 100. A room narrower than a letter still counts as one
    // letter.
    return {keepsToWidth ? std::min(length, std::max(room, letter)) : length,
            lines * (line + property.lineMargin)};
}

/// Owners leave labels none that don't fit. Their texts aren't painted: without a width, they would be whole.
bool hasRoom(CqRect rect)
{
    // One side is enough: a label 0 wide and 12 high still counts as having room.
    return rect.width > 0 || rect.height > 0;
}

} // namespace

CqLabel::CqLabel()
{
    setAutoResize(true);
}

CqLabel::CqLabel(const CqLabel& other) : CqLabel()
{
    // The base is built afresh, not copied; what the copy takes over comes through here.
    copySettings(other);
}

CqLabel& CqLabel::operator=(const CqLabel& other)
{
    copySettings(other);
    return *this;
}

CqLabel::~CqLabel()
{
    m_drawTextResult.reset();
}

void CqLabel::copySettings(const CqLabel& other)
{
    CqObject::copySettings(other);
    m_text = other.m_text;
    m_textProperty = other.m_textProperty;
    m_drawTextAlign = other.m_drawTextAlign;
    m_rotateByTopLeft = other.m_rotateByTopLeft;
    m_drawRoundRect = other.m_drawRoundRect;
    m_rotateRect = other.m_rotateRect;
    // Has to come last: it drops the result drawn for the former text, and the layout it asks for
    // works out place and alignment anew. The ground, the series flag and whether the label was
    // drawn aren't taken over here.
    textChanged();
}

// Text.

/// A text's values count as new also where they equal the present ones.
const CqFields<CqLabel>& CqLabel::fields()
{
    static const CqFields<CqLabel> rows{
        {"m_text", &CqLabel::m_text,
         [](CqLabel& label, const std::string& text) {
             label.m_text = text;
             label.textChanged();
         }},
        {"m_textProperty", &CqLabel::m_textProperty,
         [](CqLabel& label, const CqTextProperty& property) {
             label.m_textProperty = property;
             label.textChanged();
         }},
        {"m_rotateByTopLeft", &CqLabel::m_rotateByTopLeft,
         [](CqLabel& label, bool rotateByTopLeft) {
             label.m_rotateByTopLeft = rotateByTopLeft;
             label.setRequireToVerifyLayout(true);
         }},
        {"m_drawRoundRect", &CqLabel::m_drawRoundRect,
         [](CqLabel& label, bool drawRoundRect) {
             label.m_drawRoundRect = drawRoundRect;
             label.invalidate();
         }},
    };
    return rows;
}

void CqLabel::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqLabel::customSerializeTypeID()
{
    return "CqLabel";
}

bool CqLabel::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    // The label's own fields are read even after an incomplete base, and the result stays false.
    return fields().deserialize(*this, *this) && isComplete;
}

// Properties.

void CqLabel::textChanged()
{
    // The result is handed back to the painter at the next drawing, so it must not outlive the
    // text or style it was made for.
    m_drawTextResult.reset();
    setRequireToVerifyLayout(true);
}

void CqLabel::setText(const std::string& text)
{
    // Owners may set the same text again at no cost: no layout follows, and the draw result stays.
    if (m_text == text)
        return;
    m_text = text;
    textChanged();
}

void CqLabel::setTextProperty(CqTextProperty property)
{
    if (m_textProperty == property)
        return;
    m_textProperty = std::move(property);
    textChanged();
}

void CqLabel::setRotateByTopLeft(bool rotateByTopLeft)
{
    if (m_rotateByTopLeft == rotateByTopLeft)
        return;
    m_rotateByTopLeft = rotateByTopLeft;
    // Moves the text, so a repaint alone wouldn't do; the shape of the box, below, needs no
    // layout.
    setRequireToVerifyLayout(true);
}

void CqLabel::setDrawRoundRect(bool drawRoundRect)
{
    if (m_drawRoundRect == drawRoundRect)
        return;
    m_drawRoundRect = drawRoundRect;
    invalidate();
}

void CqLabel::setGround(CqColor ground, CqColor defaultColor)
{
    const Ground given{ground, defaultColor};
    if (m_ground == given)
        return;
    m_ground = given;
    invalidate();
}

void CqLabel::setHasColorOfSeries(bool hasColorOfSeries)
{
    if (std::exchange(m_hasColorOfSeries, hasColorOfSeries) != hasColorOfSeries)
        invalidate();
}

CqColor CqLabel::obtainPaintedColor()
{
    const CqColor own = m_textProperty.color;
    // Only a text that still has the default colour is adapted to its ground. Any other colour, or
    // a label without a ground, is painted as set.
    if (!m_ground || own != m_ground->defaultTextColor)
        return own;
    const CqColor page = cqGroundOf(getParent());
    // The layers from the bottom up: the page, the given ground, then the label's own background.
    // The colour has to be readable on their mix.
    const CqColor behind = cqMixColors(m_ground->color, page);
    return cqReadableColor(own, cqMixColors(getBackgroundColor(), behind), page, m_hasColorOfSeries);
}

// Layout.

void CqLabel::customLayout()
{
    m_drawTextResult.reset(); // knows the measures of the former alignment
    // Kept before updateRotateRect() clears it: the place that the text leaves has to be repainted
    // as well as the new one.
    const CqRect former = m_textPlace;
    updateRotateRect();
    // A host may change a text and repaint nothing. New level labels are left to their owners: there may be
    // thousands.
    CqRect changed = cqUnionRect(former, m_textPlace);
    if (m_wasDrawn)
        changed = cqUnionRect(changed, getBoundingRect());
    if ((m_wasDrawn || isTurned()) && !cqIsEmptyRect(changed))
        addDirtyRect(changed);
}

void CqLabel::autoResize()
{
    if (!getAutoResize())
        return;
    CqRect rect = getRect();
    // Without a text, or hidden, the label shrinks to nothing at its old position, and paint()
    // then leaves it out.
    rect.width = 0;
    rect.height = 0;
    const std::string text = obtainText();
    if (getVisible() && !text.empty()) {
        const CqDoubleSize size = cqSharedLayoutHelper().getTextSize(text, m_textProperty);
        const CqPadding padding = getPadding();
        // Rounded up after the sum, so the text isn't cut: 40.2 with paddings of 3 and 3 gives 47.
        rect.width = cqCeilToInt(size.width + padding.left + padding.right);
        rect.height = cqCeilToInt(size.height + padding.top + padding.bottom);
    }
    invalidate(); // where it was
    setRect(rect);
}

CqDoubleSize CqLabel::obtainTextSize(const CqTextProperty& property) const
{
    return cqSharedLayoutHelper().getTextSize(m_text, property);
}

CqDoubleSize CqLabel::measureLine(const std::string& text, double width) const
{
    CqTextProperty level = m_textProperty;
    // Measured level, as length along the line and height across it; the callers do the turning
    // themselves.
    level.font.degree = 0.0;
    return cqSharedLayoutHelper().getTextSize(text, level, width);
}

void CqLabel::updateRotateRect()
{
    // Cleared first, so that an empty text leaves no place behind. To paintText(), an empty
    // m_rotateRect means the content rectangle.
    m_rotateRect = {};
    m_textPlace = {};
    m_drawTextAlign = m_textProperty.textAlign;
    const std::string text = obtainText();
    if (text.empty())
        return;

    const CqDoubleRect content = getContentRect();
    CqDoubleRect place = content;
    const double degree = cqNormalizeDegree(m_textProperty.font.degree);
    // A text that turns about the upper left corner keeps the content's own corner as its start.
    // Any other is placed by its full size; the width of 0 sets no limit.
    if (!m_rotateByTopLeft && degree > 0.0) {
        const CqDoubleSize size = measureLine(text, 0.0);
        place = cqPlaceTurnedText(content, {std::ceil(size.width), std::ceil(size.height)}, m_drawTextAlign,
                                  degree);
    }
    // Keeps the start from lying beyond the right or lower edge: with content from 10 to 60, an x
    // of 75 becomes 60.
    place.x = std::min(place.x, cqMaxDoubleX(content));
    place.y = std::min(place.y, cqMaxDoubleY(content));
    m_rotateRect = place;

    const double room = cqLineRoom({place.width, place.height}, degree);
    // A shortened text shows its start.
    if (m_drawTextAlign != CqTextAlign::Left && m_textProperty.textOption == CqTextOption::SingleLineEllipsis
        && measureLine(text, 0.0).width > room)
        m_drawTextAlign = CqTextAlign::Left;
    // Level texts, of which there may be many, are only estimated; turned ones are measured.
    if (degree == 0.0)
        m_textPlace = obtainLevelPlace(text, m_drawTextAlign);
    else if (hasRoom(getRect()))
        m_textPlace = boxOfTurned({place.x, place.y}, measureLine(text, room), m_drawTextAlign, room, degree);
}

bool CqLabel::isTurned() const
{
    return cqNormalizeDegree(m_textProperty.font.degree) > 0.0;
}

/// At most.
CqRect CqLabel::obtainLevelPlace(const std::string& text, CqTextAlign align)
{
    if (!hasRoom(getRect()))
        return {};
    const CqDoubleRect content = getContentRect();
    return boxOfLevel(content, largestSize(text, m_textProperty, content.width), m_textProperty, align);
}

// Painting.

CqRect CqLabel::customDirtyRect()
{
    const CqRect place = cqUnionRect(getBoundingRect(), m_textPlace);
    // A level text that waits for its layout isn't in m_textPlace yet, so its new place is
    // estimated here, with the alignment that was set, as m_drawTextAlign is still the former one.
    // For a turned text, customLayout() marks the new place itself.
    if (!getRequireToVerifyLayout() || isTurned())
        return place;
    return cqUnionRect(place, obtainLevelPlace(obtainText(), m_textProperty.textAlign)); // of a new text
}

bool CqLabel::inRect(CqRect rect)
{
    // Tests the text's reach too, so a label counts when only its overhanging text touches the
    // rectangle.
    return getVisible() && cqIntersectsRect(customDirtyRect(), rect);
}

void CqLabel::paint(CqPaintConfig* config, CqRect)
{
    m_wasDrawn = true; // also without a text: it may get one
    if (!hasRoom(getRect()))
        return;
    CqScopedPainter painter(config, this);
    paintBox(*painter);
    paintText(*painter);
}

void CqLabel::addOutline(CqPainter& painter)
{
    const CqDoubleRect bounds = getBoundingRect();
    if (!m_drawRoundRect)
        return painter.addRectanglePath(bounds);
    cqAddPill(painter, bounds);
}

void CqLabel::paintBox(CqPainter& painter)
{
    const CqColor background = getBackgroundColor();
    // A fully transparent background is left out. The border comes second and so lies over the
    // fill.
    if (background.A > 0.0) {
        addOutline(painter);
        painter.setColor(background);
        painter.fill();
    }
    if (getShowBorder()) {
        addOutline(painter);
        painter.setColor(getBorderColor());
        painter.stroke();
    }
}

void CqLabel::paintText(CqPainter& painter)
{
    const std::string text = obtainText();
    if (text.empty())
        return;
    // Before the first layout there is no place yet, and the content rectangle stands in.
    const bool isMoved = !m_rotateByTopLeft && m_rotateRect != CqDoubleRect();
    const CqDoubleRect place = isMoved ? m_rotateRect : CqDoubleRect(getContentRect());
    painter.setColor(obtainPaintedColor());
    m_drawTextResult =
        painter.drawText(text, place, m_textProperty.font, m_drawTextAlign, m_textProperty.textOption,
                         m_textProperty.lineMargin, m_drawTextResult);
    // The drawn size is known now and replaces the estimate; the box becomes empty where the text
    // fits. A turned text keeps the box that the layout measured.
    if (!isTurned())
        m_textPlace = boxOfLevel(place, m_drawTextResult.textSize, m_textProperty, m_drawTextAlign);
}

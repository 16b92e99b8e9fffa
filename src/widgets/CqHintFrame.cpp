/*
 * Draws a hint's bubble as one closed path and saves its settings. The path runs clockwise from
 * the upper right corner: for each side it adds the corner before it and then, where the tail
 * stands, three points that jut out. The body gives up the tail's height on that side, so that
 * both together fill the bounding rectangle. One table of fields serves writing and reading.
 */
#include "widgets/CqHintFrame.h"

#include "render/CqScopedPainter.h"
#include "serialization/CqFields.h"
#include "widgets/CqShape.h"

namespace
{

constexpr double cornerRadius = 4.0;

/// A side of the bubble, seen from its middle, and the corner that comes before it
/// on the way round.
struct Side
{
    CqPosition position;
    int outX, outY;
    int cornerX, cornerY;
    double cornerAngle; ///< where the corner's arc starts
};

// This is the order of the path; with two rows swapped, the outline would cross itself.
constexpr Side clockwiseSides[] = {
    {CqPosition::Right, 1, 0, 1, -1, 270.0},
    {CqPosition::Bottom, 0, 1, 1, 1, 0.0},
    {CqPosition::Left, -1, 0, -1, 1, 90.0},
    {CqPosition::Top, 0, -1, -1, -1, 180.0},
};

/// The bubble without its tail.
CqRect withoutTail(CqRect bounds, const Side& side, int tailHeight)
{
    if (side.outX != 0)
        bounds.width -= tailHeight;
    if (side.outY != 0)
        bounds.height -= tailHeight;
    // With bounds of 100 by 45 and a tail of 5, a tail at the bottom leaves a height of 40; one at
    // the top also moves y down by 5.
    bounds.x += side.outX < 0 ? tailHeight : 0;
    bounds.y += side.outY < 0 ? tailHeight : 0;
    return bounds;
}

void addCorner(CqPainter& painter, CqRect body, const Side& side, bool isRound, double inset)
{
    const double distance = isRound ? inset + cornerRadius : inset;
    const double x = (side.cornerX > 0 ? body.x + body.width : body.x) - side.cornerX * distance;
    const double y = (side.cornerY > 0 ? body.y + body.height : body.y) - side.cornerY * distance;
    if (isRound)
        painter.joinCircleArcPath(x, y, cornerRadius, side.cornerAngle, 90.0);
    else
        painter.addLinePath(x, y);
}

// Takes the full bounds, as the tip lies on their edge. It counts from zero, so they have to start
// at the origin.
void addTail(CqPainter& painter, CqRect bounds, const Side& side, CqSize tail, double inset)
{
    // The middle of the side; halves are whole pixels.
    const double x = side.outX == 0 ? bounds.width / 2 : side.outX > 0 ? bounds.width - inset : inset;
    const double y = side.outY == 0 ? bounds.height / 2 : side.outY > 0 ? bounds.height - inset : inset;
    // A tail of 10 by 5 at the bottom of 100 by 45, inset by 0.5, gives (55, 39.5), (50, 44.5) and
    // (45, 39.5): right to left, as the path goes there.
    const double baseX = x - side.outX * tail.height, baseY = y - side.outY * tail.height;
    const int alongX = -side.outY * (tail.width / 2), alongY = side.outX * (tail.width / 2);
    painter.addLinePath(baseX - alongX, baseY - alongY);
    painter.addLinePath(x, y);
    painter.addLinePath(baseX + alongX, baseY + alongY);
}

} // namespace

CqHintFrame::CqHintFrame()
{
    const CqColor dark(66, 78, 84, 0.9);
    setBackgroundColor(dark);
    setBorderColor(dark);
}

const CqFields<CqHintFrame>& CqHintFrame::fields()
{
    static const CqFields<CqHintFrame> rows{
        {"m_tailSize", &CqHintFrame::m_tailSize},
        {"m_tailPosition", &CqHintFrame::m_tailPosition},
        {"m_showTail", &CqHintFrame::m_showTail},
        {"m_roundCorner", &CqHintFrame::m_roundCorner},
    };
    return rows;
}

void CqHintFrame::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqHintFrame::customSerializeTypeID()
{
    return "CqHintFrame";
}

bool CqHintFrame::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    // The frame's own fields are read even where the base's were incomplete; the result is false
    // all the same.
    return fields().deserialize(*this, *this) && isComplete;
}

void CqHintFrame::addOutline(CqPainter& painter)
{
    const CqRect bounds = getBoundingRect();
    const double inset = getShowBorder() ? 0.5 : 0.0; // a line of one pixel then fills whole pixels
    const auto hasTail = [this](const Side& side) { return m_showTail && side.position == m_tailPosition; };
    CqRect body = bounds;
    for (const Side& side : clockwiseSides)
        if (hasTail(side))
            body = withoutTail(bounds, side, m_tailSize.height);

    painter.startNewSubPath();
    for (const Side& side : clockwiseSides) {
        addCorner(painter, body, side, m_roundCorner, inset);
        if (hasTail(side))
            addTail(painter, bounds, side, m_tailSize, inset);
    }
    painter.closePath();
}

void CqHintFrame::paint(CqPaintConfig* config, CqRect)
{
    CqScopedPainter painter(config, this);
    addOutline(*painter);
    painter->setLineWidth(1.0);
    painter->setColor(getBackgroundColor());
    cqPaintShape(*painter, *this);
}

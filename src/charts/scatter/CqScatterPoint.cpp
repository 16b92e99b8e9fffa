/*
 * Shows one record as a circle with an optional figure, cuts it to a clip rectangle, and answers
 * the pointer in a square of at least 16 pixels. The symbol exists from the start, while
 * `getLabel` makes the label on first use, so code that should not create one tests `m_label`
 * instead. Layout fits both into the node, and the plot data supplies the figure's text and the
 * path for the host.
 */
#include "charts/scatter/CqScatterPoint.h"

#include "chart/CqChartLabel.h"
#include "charts/scatter/CqScatterChartDataPath.h"
#include "foundation/CqColorModels.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqSymbol.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr int labelMargin = 4;  // pixels that a text leaves free in the width of its bubble
constexpr int leastTarget = 16; // pixels: what is smaller is hard to hit, and its border hard to see
constexpr int coveredEnd = 3;   // pixels of a figure: bubbles are so clear that it can be read all the same
constexpr int coveredRow = 2;   // the same above and below
constexpr CqColor labelColor{255, 255, 255};
constexpr double borderDarkness = 0.2; // of the brightness, which is at most 1

// Lowers the brightness and keeps hue and saturation: 0.9 becomes 0.7, and 0.1 stops at 0.
CqColor darker(CqColor color)
{
    double hue = 0.0, saturation = 0.0, value = 0.0;
    cqColorToHSV(color, hue, saturation, value);
    return cqHSVToColor(hue, saturation, std::max(value - borderDarkness, 0.0));
}

} // namespace

CqScatterPoint::CqScatterPoint(CqScatterPlotData data)
    : CqHintDelegate(this), CqChartDataAction(this), m_symbol(new CqSymbol), m_plotData(std::move(data))
{
    m_symbol->setSymbolStyle(CqSymbolStyle::Circle);
    m_symbol->setShowBorder(false);
    // Added before any label, so that the figure lies on top of the disc.
    addChild(m_symbol, -1);
}

CqChartLabel* CqScatterPoint::getLabel()
{
    if (m_label)
        return m_label;
    m_label = new CqChartLabel;
    CqTextProperty property = m_label->getTextProperty();
    property.textOption = CqTextOption::SingleLineEllipsis;
    property.color = labelColor;
    m_label->setTextProperty(property);
    m_label->setText(m_plotData.m_sizeStrValue);
    // `setShowLabel` and `setColor` pass their values on only to a label that exists, so a new one
    // catches up with both here.
    m_label->setVisible(m_showLabel);
    m_label->setGround(getColor(), labelColor);
    addChild(m_label, -1);
    // Only now: bubbles are read so seldom that the other ones go without.
    parts().fixed(m_symbol, "m_symbol").fixed(m_label, "m_label");
    return m_label;
}

void CqScatterPoint::setShowLabel(bool show)
{
    m_showLabel = show;
    if (m_label)
        m_label->setVisible(show);
}

// Text.

const CqFields<CqScatterPoint>& CqScatterPoint::fields()
{
    static const CqFields<CqScatterPoint> rows{
        {"m_symbol", &CqScatterPoint::m_symbol},
        {"m_label", &CqScatterPoint::m_label},
    };
    return rows;
}

void CqScatterPoint::customSerialize()
{
    // The field table refers to the label, so there must be one, even if it never showed.
    getLabel();
    CqObject::customSerialize();
    fields().serialize(*this, *this);
    serializeObject("m_plotData", &m_plotData);
}

std::string CqScatterPoint::customSerializeTypeID()
{
    return "CqScatterPoint";
}

bool CqScatterPoint::customDeserialize()
{
    getLabel();
    bool isComplete = CqObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    // With `&=`, the call on the right runs whatever came before, so one incomplete part doesn't
    // keep the next from being read.
    isComplete &= fields().deserialize(*this, *this);
    isComplete &= deserializeExistingObject("m_plotData", &m_plotData);
    // The visibility was read into the label; layout goes by `m_showLabel`, which has to follow.
    m_showLabel = m_label->getVisible();
    return isComplete;
}

// Looks.

void CqScatterPoint::setRectWithCoordinate(CqPoint centre, CqSize size)
{
    // Halves round up, towards the top left: a width of 7 around 50 starts at 46 and ends at 53.
    setRect({centre.x - cqCeilToInt(size.width * 0.5), centre.y - cqCeilToInt(size.height * 0.5), size.width,
             size.height});
}

void CqScatterPoint::customLayout()
{
    m_symbol->setRect(getBoundingRect());
    if (m_showLabel)
        layoutLabel();
}

void CqScatterPoint::layoutLabel()
{
    const CqRect bubble = getBoundingRect();
    CqChartLabel& label = *getLabel();
    // Set again at each layout, because the plot data may have changed since the label was made.
    label.setText(m_plotData.m_sizeStrValue);
    label.autoResize();
    const CqRect text = label.getRect();
    const CqRect place{bubble.width / 2 - text.width / 2, bubble.height / 2 - text.height / 2, text.width,
                       text.height};
    // A figure shows whole or not at all.
    const bool hasRoom = text.width <= bubble.width - labelMargin && text.height <= bubble.height;
    // In a bubble 30 wide, a text of 26 still fits and one of 27 doesn't. The area takes the empty
    // rectangle as no figure.
    label.setRect(hasRoom ? place : CqRect());
}

void CqScatterPoint::setColor(CqColor color)
{
    CqObject::setColor(color);
    m_symbol->setColor(color);
    m_symbol->setBorderColor(darker(color));
    if (m_label)
        m_label->setGround(color, labelColor);
}

CqRect CqScatterPoint::obtainSeenRect()
{
    return cqIsEmptyRect(m_clipRect) ? getRect() : cqIntersectionRect(getRect(), m_clipRect);
}

bool CqScatterPoint::liesOver(CqRect digits)
{
    // Digits of 20 by 12 keep a core of 14 by 8; a single digit 6 wide gives up 2 on each side,
    // not 3. Taking at most a third keeps the core from turning inside out, which `std::clamp`
    // below relies on.
    const CqRect core = cqInsetRect(digits, std::min(coveredEnd, digits.width / 3), // a single digit, too
                                    std::min(coveredRow, digits.height / 3));
    if (!cqIntersectsRect(obtainSeenRect(), core))
        return false;
    // Clamping the middle to the core gives the core's nearest point; the disc covers some of it
    // if that point is closer than the radius.
    const double x = cqMidX(getRect()), y = cqMidY(getRect());
    return std::hypot(x - std::clamp<double>(x, core.x, cqMaxX(core)),
                      y - std::clamp<double>(y, core.y, cqMaxY(core)))
        < getRect().width * 0.5;
}

void CqScatterPoint::paint(CqPaintConfig* config, CqRect dirty)
{
    const CqRect clip = cqOffsetRect(m_clipRect, -getRect().x, -getRect().y);
    // The clip is now in the node's own coordinates. If it holds the whole target square, ring
    // included, there is nothing to cut and the painter's state needn't be saved.
    if (cqIsEmptyRect(clip) || cqContainsRect(clip, obtainLeastRect()))
        return paintBubble(config, dirty);
    CqScopedPainter painter(config, this);
    painter->saveState();
    painter->addRectanglePath(clip);
    painter->clip();
    paintBubble(config, dirty);
    painter->restoreState();
}

void CqScatterPoint::paintBubble(CqPaintConfig* config, CqRect dirty)
{
    CqObject::paint(config, dirty);
    const CqRect ring = obtainLeastRect();
    // The ring's square is at least 16 wide, so bubbles up to 8 wide get a ring and one of 9
    // doesn't.
    if (!m_symbol->getShowBorder() || getRect().width > ring.width / 2)
        return; // larger ones are easy to see by their own border
    CqScopedPainter painter(config, this);
    painter->setColor(m_symbol->getBorderColor());
    painter->setLineWidth(1.0);
    // A radius 1 pixel short of the square's half keeps the line, half a pixel to each side,
    // within the dirty rectangle.
    painter->addCircleArcPath(ring.x + ring.width * 0.5, ring.y + ring.height * 0.5, ring.width * 0.5 - 1.0,
                              0.0, 360.0);
    painter->stroke();
}

// The pointer.

/// As large as the pointer needs it, around the same middle.
CqRect CqScatterPoint::obtainLeastRect()
{
    const CqRect bubble = getBoundingRect();
    // A bubble 6 wide gets 10 more: its target starts at -5 and is 16 wide. From 16 on, nothing is
    // added.
    const int more = std::max(leastTarget - bubble.width, 0);
    return {-(more / 2), -(more / 2), bubble.width + more, bubble.height + more};
}

bool CqScatterPoint::ptInRect(CqPoint point)
{
    // The point is in the node's coordinates, the clip in the parent's. A bubble that is cut off
    // entirely doesn't answer, even where its target square reaches into the clip.
    const CqPoint place(getRect().x + point.x, getRect().y + point.y);
    return getVisible() && cqPointInRect(point, obtainLeastRect())
        && (cqIsEmptyRect(m_clipRect)
            || (cqPointInRect(place, m_clipRect) && !cqIsEmptyRect(obtainSeenRect())));
}

bool CqScatterPoint::inRect(CqRect rect)
{
    return getVisible() && cqIntersectsRect(obtainLeastRect(), rect);
}

CqRect CqScatterPoint::customDirtyRect()
{
    // Takes in the ring's room; with the bubble's square alone, a ring that goes away could leave
    // pixels behind.
    return obtainLeastRect();
}

// The host.

CqChartDataPath* CqScatterPoint::createDataPath()
{
    // Each call makes a new path with copies, so later changes of the plot data don't reach it.
    auto* const path = new CqScatterChartDataPath;
    path->m_rawIndex = m_plotData.m_rawIndex;
    path->m_groupIndexPath = m_plotData.m_groupIndexPath;
    path->m_subGroupIndexPath = m_plotData.m_subGroupIndexPath;
    return path;
}

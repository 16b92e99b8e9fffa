/*
 * Keeps one point of a line with its marker and its value label, and answers the pointer. The
 * centre is stored in `m_center`, with x and y not yet exchanged for horizontal lines;
 * `customLayout` turns it into the rectangle, fits the symbol into it, puts the label beside it
 * and sets the colours, in that order. Changes of the label or the highlight ask for another
 * layout. The label is made when it is first needed, and may be null before.
 */
#include "charts/line/CqLinePoint.h"

#include "chart/CqChartLabel.h"
#include "chart/CqChartValueText.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/line/CqLineSegment.h"
#include "foundation/CqColorModels.h"
#include "foundation/CqGeometry.h"
#include "scene/CqOwnResponder.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqSymbol.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr int labelDistance = 3; // pixels from the marker
constexpr CqColor transparent{0, 0, 0, 0.0};

/// Painted when its point says so, not as one child among others.
class ValueLabel : public CqChartLabel
{
    void paint(CqPaintConfig*, CqRect) override {}
};

/// A darker shade of the marker's colour.
CqColor outlineOf(CqColor fill)
{
    constexpr double shade = 0.2;
    double hue = 0.0, saturation = 0.0, value = 0.0;
    cqColorToHSV(fill, hue, saturation, value);
    // A value of 0.9 becomes 0.7, and one of 0.1 becomes 0 rather than negative.
    return cqHSVToColor(hue, saturation, std::max(value - shade, 0.0));
}

} // namespace

CqLinePoint::CqLinePoint() : CqChartDataAction(this), m_symbol(new CqSymbol)
{
    m_symbol->setSymbolStyle(CqSymbolStyle::Circle);
    m_symbol->setShowBorder(true);
    addChild(m_symbol);
    parts().fixed(m_symbol, "m_symbol").fixed(m_label, "m_label");

    const auto respond = [this](CqEventResponderType type, auto answer) {
        cqRegisterOwnResponder(*this, type, answer);
    };
    respond(CqEventResponderType::MouseEnter, [this](const CqEvent& event) {
        // The shape of the marker counts, not the rectangle, which includes the label.
        const bool isMeant = m_isHighlightEnabled && ptInShape(event.getMousePoint());
        if (isMeant)
            setHighlighted(true);
        return !isMeant; // else the host would miss that the pointer has come to the chart
    });
    respond(CqEventResponderType::MouseLeave, [this](const CqEvent& event) {
        // The highlight stays if the pointer is still on the marker when this event comes.
        if (m_isHighlightEnabled && !ptInShape(event.getMousePoint()))
            setHighlighted(false);
        return true; // the pointer may leave the chart from here, which then hides its tooltip
    });
    respond(CqEventResponderType::MouseDown, [this](const CqEvent& event) {
        if (ptInShape(event.getMousePoint()))
            setSelected(true);
        return true;
    });
    respond(CqEventResponderType::MouseDoubleClick, [this](const CqEvent& event) {
        if (ptInShape(event.getMousePoint()))
            setSelected(true);
        return false;
    });
}

CqLinePoint::~CqLinePoint() = default;

// Text.

const CqFields<CqLinePoint>& CqLinePoint::fields()
{
    using P = CqLinePoint;
    // The same table serves writing and reading, so a changed name would no longer match what has
    // been stored. The two colours are read apart from it, and the centre is derived from the
    // rectangle.
    static const CqFields<P> rows{
        {"m_symbol", &P::m_symbol},
        {"m_label", &P::m_label},
        {"m_selectionColor", &P::m_selectionColor},
        {"m_labelPosition", &P::m_labelPosition},
        {"m_orientation", &P::m_orientation},
        {"m_weight", &P::m_weight},
        {"m_dataLabel", &P::m_dataLabel},
        {"m_dataValueLabel", &P::m_dataValueLabel},
        {"m_columnLabel", &P::m_columnLabel},
        {"m_columnRawValue", &P::m_columnRawValue},
        {"m_isValid", &P::m_isValid},
        {"m_showLabel", &P::m_showLabel},
        {"m_showValueLabel", &P::m_showValueLabel},
        {"m_showPercentageLabel", &P::m_showPercentageLabel},
        {"m_autoHideMarker", &P::m_autoHideMarker},
        {"m_isHighlightEnabled", &P::m_isHighlightEnabled},
        {"m_value", &P::m_value},
        {"m_uuid", &P::m_uuid},
        {"m_valueIndex", &P::m_valueIndex},
    };
    return rows;
}

void CqLinePoint::customSerialize()
{
    // The table has a row for the label, so it has to exist first; the same holds for reading.
    getLabel();
    CqChartSelectableObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqLinePoint::customSerializeTypeID()
{
    return "CqLinePoint";
}

bool CqLinePoint::customDeserialize()
{
    getLabel();
    bool isComplete = CqChartSelectableObject::customDeserialize();
    // Nothing of the point may be touched after this, so it returns at once.
    if (hasDiedInRead())
        return false;
    // The border's colour has come through its setter, which colours all of the point.
    deserializeCqColor("m_color", m_color);
    deserializeCqColor("m_borderColor", m_borderColor);
    isComplete &= fields().deserialize(*this, *this);
    const CqPoint middle = getRectCenter();
    // It needs the orientation, which the fields have just brought. For a horizontal line, a
    // rectangle around (30, 80) gives the centre (80, 30), which the next layout turns back into
    // (30, 80).
    m_center = obtainPlace(middle); // exchanged twice, it is as it was
    setRequireToVerifyLayout(true);
    return isComplete;
}

// The label.

CqLabel* CqLinePoint::getLabel()
{
    // Most uses check for null instead of calling this, so that points without a figure don't get
    // a label.
    if (!m_label) {
        m_label = new ValueLabel;
        m_label->setAutoResize(true);
        m_label->setVisible(m_showLabel);
        addChild(m_label);
    }
    return m_label;
}

void CqLinePoint::setShowLabel(bool show)
{
    if (m_showLabel == show)
        return;
    m_showLabel = show;
    // Hiding a label that doesn't exist must not create it.
    if (show || m_label)
        getLabel()->setVisible(show);
    setRequireToVerifyLayout(true);
}

std::string CqLinePoint::getLabelValue(bool showValue, bool showPercentage) const
{
    // With neither asked for, the text is empty.
    if (!showPercentage)
        return showValue ? m_dataValueLabel : std::string();
    const auto format = [this](double percentage) {
        return cqPercentageText(percentage, 2, m_decimalSeparator);
    };
    // Alone, a share has to tell a loss.
    return showValue ? m_dataValueLabel + " (" + format(m_weight) + ")"
                     : format(m_value < 0.0 ? -m_weight : m_weight);
}

/// Labels that are not wanted are placed when they are.
void CqLinePoint::_updateLabelRect()
{
    if (!m_showLabel && !getHighlighted())
        return;
    // This also makes the label if there is none, so `m_label` can be used below.
    getLabel()->setVisible(true); // until it has to give way to others
    // The order matters: the text gives the size, and the size gives the place.
    m_label->setText(getLabelValue(m_showValueLabel, m_showPercentageLabel));
    m_label->autoResize();
    // The visible part is known in the parent's coordinates, while the label is placed in those of
    // the point.
    const CqRect seen = getParent() ? getParent()->translateRectToChild(m_scrollRect, this) : m_scrollRect;
    m_label->setRect(obtainLabelPlace(m_label->getRect(), m_labelPosition, getBoundingRect(), seen));
}

CqRect CqLinePoint::obtainLabelPlace(CqRect label, CqPosition side, CqRect marker, CqRect seen) const
{
    // For a marker of 8 by 8 at (0, 0) and a label of 30 by 12, Top gives x = 4 - 15 = -11 and y =
    // 0 - 12 - 3 = -15.
    switch (side) {
    case CqPosition::Top:
        label.x = cqMidX(marker) - label.width / 2;
        label.y = marker.y - label.height - labelDistance;
        break;
    case CqPosition::Bottom:
        label.x = cqMidX(marker) - label.width / 2;
        label.y = cqMaxY(marker) + labelDistance;
        break;
    case CqPosition::Left:
        label.x = marker.x - label.width - labelDistance;
        label.y = cqMidY(marker) - label.height / 2;
        break;
    case CqPosition::Right:
        label.x = cqMaxX(marker) + labelDistance;
        label.y = cqMidY(marker) - label.height / 2;
        break;
    // These sides leave the label where it is, but it still has to be within the view.
    case CqPosition::Center:
    case CqPosition::TopRight:
    case CqPosition::BottomRight:
        break;
    }

    // Only one direction decides: x for an upright line, y for a horizontal one. A point that is
    // out of view in the other direction keeps its figure, moved to the edge.
    const bool isUpright = m_orientation == CqLineOrientation::Vertical;
    // At the edge of the view, a figure is taken for that of the nearest point in it.
    const bool isInView = isUpright ? seen.x <= cqMidX(marker) && cqMidX(marker) <= cqMaxX(seen)
                                    : seen.y <= cqMidY(marker) && cqMidY(marker) <= cqMaxY(seen);
    // A figure shows whole or not at all.
    const bool hasRoom = isInView && label.width <= seen.width && label.height <= seen.height;
    // The empty rectangle is a signal: when the labels of a chart are placed, such a label gets no
    // better rank and its node isn't moved.
    return hasRoom ? cqShiftAndBoundInRect(seen, label) : CqRect();
}

// States.

CqColor CqLinePoint::obtainHighlightColor()
{
    CqColor color = getColor();
    // A translucent colour becomes solid, so that a marked point stands out.
    color.A = 1.0;
    return color;
}

void CqLinePoint::setBorderColor(CqColor color)
{
    m_markerBorderColor = color;
    // This colours the point itself as well, which is why `customDeserialize` reads `m_color`
    // after the base has read its part.
    CqChartSelectableObject::setColor(color);
}

void CqLinePoint::setAutoHideMarker(bool autoHide)
{
    m_autoHideMarker = autoHide;
    m_symbol->setColor(autoHide ? transparent : m_originalColor);
    m_symbol->setBorderColor(autoHide ? transparent : m_markerBorderColor);
    invalidate();
}

CqSymbolStyle CqLinePoint::getMarkerSymbolStyle() const
{
    return m_symbol->getSymbolStyle();
}

void CqLinePoint::setMarkerSymbolStyle(CqSymbolStyle style)
{
    m_symbol->setSymbolStyle(style);
}

void CqLinePoint::switchColor()
{
    // A marked point shows its marker even if markers are hidden, and it alone has an outline
    // here.
    if (isMarked()) {
        m_symbol->setColor(obtainHighlightColor());
        m_symbol->setBorderColor(outlineOf(obtainHighlightColor()));
    } else {
        m_symbol->setColor(m_autoHideMarker ? transparent : getColor());
        m_symbol->setBorderColor(transparent);
    }
    if (m_label)
        m_label->getTextProperty().color = m_labelColor;
}

void CqLinePoint::setHighlighted(bool highlighted)
{
    if (!getHighlightable() || getHighlighted() == highlighted)
        return;
    invalidate(); // the label, where it was
    // The base has to know the new state before the label is updated, since `_updateLabelRect`
    // asks for it.
    CqChartSelectableObject::setHighlighted(highlighted);
    // Back to what is wanted without a highlight. If the point is highlighted now, the next call
    // shows the label in any case; if not, a label that came with the highlight disappears here.
    if (m_label)
        m_label->setVisible(m_showLabel);
    _updateLabelRect();
    switchColor();
    invalidate();
    setRequireToVerifyLayout(true); // labels around it give way, or come back
}

void CqLinePoint::setSelected(bool selected)
{
    if (getSelected() == selected)
        return;
    CqChartSelectableObject::setSelected(selected);
    // The state is asked for again, so that the colour follows what the base has made of it. The
    // way back is left to `switchColor`, at the next layout or paint.
    if (getSelected())
        m_symbol->setColor(obtainHighlightColor());
}

// Place.

CqPoint CqLinePoint::obtainPlace(CqPoint center) const
{
    return m_orientation == CqLineOrientation::Horizontal ? CqPoint(center.y, center.x) : center;
}

void CqLinePoint::setPointWithCenter(CqPoint center, int width, int height)
{
    // The centre is only noted: the size changes now, but the point moves in `customLayout`.
    m_center = center;
    const CqRect rect = getRect();
    setRect({rect.x, rect.y, width, height});
}

void CqLinePoint::setRectWithCenter(CqPoint center, int width, int height)
{
    // Halves are rounded down: around 50, a width of 8 starts at 46 and one of 7 at 47.
    setRect({center.x - width / 2, center.y - height / 2, width, height});
}

CqPoint CqLinePoint::getRectCenter()
{
    return {cqMidX(getRect()), cqMidY(getRect())};
}

double CqLinePoint::distance(CqPoint point) const
{
    // It is measured from the centre before any exchange, so `point` has to be given that way too.
    // In double, the difference can't overflow.
    return std::hypot(static_cast<double>(point.x) - m_center.x, static_cast<double>(point.y) - m_center.y);
}

void CqLinePoint::customLayout()
{
    const CqRect rect = getRect();
    // The rectangle comes first, since both the symbol and the label go by its size.
    setRectWithCenter(obtainPlace(m_center), rect.width, rect.height);
    m_symbol->setRect(getBoundingRect());
    _updateLabelRect();
    switchColor(); // now, since painting must not ask for another repaint
}

CqRect CqLinePoint::obtainRectWithLabel()
{
    // The label stands outside of the point's own rectangle. Without it here, hits on it would be
    // missed and its place not painted again.
    return m_label && m_label->getVisible() ? cqUnionRect(getBoundingRect(), m_label->getRect())
                                            : getBoundingRect();
}

bool CqLinePoint::ptInShape(CqPoint point)
{
    return m_symbol->ptInShape(translatePointToChild(point, m_symbol));
}

bool CqLinePoint::ptInRect(CqPoint point)
{
    // The label counts as part of the point here, but not in `ptInShape`: the pointer on a figure
    // reaches the point without highlighting it.
    return getVisible() && cqPointInRect(point, obtainRectWithLabel());
}

bool CqLinePoint::inRect(CqRect rect)
{
    return getVisible() && cqIntersectsRect(rect, obtainRectWithLabel());
}

void CqLinePoint::invalidate()
{
    if (m_label && m_label->getVisible())
        addDirtyRect(obtainRectWithLabel());
    else
        CqChartSelectableObject::invalidate();
}

void CqLinePoint::paint(CqPaintConfig* config, CqRect dirty)
{
    if (!m_isValid)
        return;
    switchColor();
    // A visible label is a reason to go on even if the marker is hidden.
    const bool isSeen = isMarked() || !m_autoHideMarker || (m_label && m_label->getVisible())
        || getShowBorder() || getBackgroundColor().A > 0.0;
    if (!isSeen) // of thousands of points, most only carry the line
        return;
    CqChartSelectableObject::paint(config, dirty);
    // The label is painted from here only if the point doesn't belong to a line segment.
    if (!dynamic_cast<CqLineSegment*>(getParent()))
        paintLabel(config, dirty);
}

void CqLinePoint::paintLabel(CqPaintConfig* config, CqRect dirty)
{
    if (!m_isValid || !m_label)
        return;
    const CqRect inLabel = translateRectToChild(dirty, m_label);
    // The class is named on purpose: an ordinary call would end in `ValueLabel::paint`, which does
    // nothing.
    if (m_label->inRect(inLabel))
        m_label->CqChartLabel::paint(config, inLabel);
}

// What the host hears.

CqChartDataPath* CqLinePoint::createDataPath()
{
    auto* const path = new CqAxisChartDataPath;
    // The UUID serves as the column and must not be negative, or the cast would make a huge index
    // of it. With a UUID of 4 and a value index of 2, the paths are {0, 4} and {2, 4}.
    const auto column = static_cast<std::size_t>(m_uuid);
    path->m_rawValue = m_columnRawValue;
    path->m_indexPath = {0, column};
    path->m_secondaryIndexPath = {static_cast<std::size_t>(m_valueIndex), column};
    path->m_chartType = CqAxisChartType::Line;
    path->m_isPoint = true;
    return path;
}

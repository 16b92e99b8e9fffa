/*
 * Draws the slices, then their leader lines, then what the base class paints, all from the angles,
 * colours and lines that the last layout stored. Each slice is one path filled in one colour: the
 * outer arc clockwise, then back along the hole or through the centre. With separators on, the
 * edges are first moved inwards, which takes a path of its own. Slice angles count from 12 o'clock
 * and go through painterAngle before they are drawn.
 */
#include "chart/CqChartLabel.h"
#include "charts/pie/CqPie.h"
#include "charts/pie/CqPieAngle.h"
#include "foundation/CqGeometry.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"

#include <cmath>
#include <numbers>

namespace
{

/// Painters count their angles from 3 o'clock.
double painterAngle(const CqPieSegmentInfo& slice)
{
    // 12 o'clock, 0 for a slice, becomes 270, and 90 becomes 0. Starts from 0 up to 360 stay
    // within that range.
    const double degree = slice.getStartDegree();
    return degree >= 90.0 ? degree - 90.0 : degree + 270.0;
}

} // namespace

void CqPie::paint(CqPaintConfig* config, CqRect dirty)
{
    if (m_radiusOuter > 0.0
        && !cqIsEmptyRect(getContentRect())) { // else there was no room at the last layout
        // The painter ends with this block, before the base class paints with the same config.
        CqScopedPainter painter(config, this);
        paintSlices(*painter, *config);
        paintLeaderLines(*painter);
    }
    CqChartSelectableObject::paint(config, dirty);
}

void CqPie::paintSlices(CqPainter& painter, const CqPaintConfig& config) const
{
    const bool hasGaps = m_showSliceSeparator && m_separatorDegree > 0.0;
    painter.setLineWidth(0.5);
    const bool showsHover = m_highlightable && config.isForWindow();
    for (std::size_t i = 0; i < m_slices.size(); ++i) {
        const Slice& slice = m_slices[i];
        if (!slice.isShown())
            continue;
        // The hovered index counts hidden slices too, so it is compared with the loop's index.
        // Outputs other than a window show no highlight.
        const bool isHovered =
            showsHover && m_currentMouseOverSegmentIndex == static_cast<int>(i) && !isOthers(i);
        painter.setColor(isHovered ? m_highlightColor : slice.getColor());
        if (hasGaps) {
            addSliceBetweenGaps(painter, slice);
        } else {
            addSlice(painter, slice);
            painter.strokePreserve(); // covers the seam between neighbours
        }
        painter.fill();
    }
}

void CqPie::addSlice(CqPainter& painter, const CqPieSegmentInfo& slice) const
{
    const double start = painterAngle(slice);
    const double sweep = slice.getDegree();
    // The second arc starts where the first one ends and sweeps back, which makes the outline of a
    // ring piece. A slice from 300 over 100 degrees ends at 400, which fmod turns into 40.
    painter.joinCircleArcPath(m_centerX, m_centerY, m_radiusOuter, start, sweep);
    if (m_radiusInner > 0.0)
        painter.joinCircleArcPath(m_centerX, m_centerY, m_radiusInner, std::fmod(start + sweep, 360.0),
                                  -sweep);
    else
        painter.addLinePath(m_centerX, m_centerY);
}

/// Both edges move in by half a gap, which is as wide everywhere. Where the gap is wider than the slice,
/// nothing is left of it.
void CqPie::addSliceBetweenGaps(CqPainter& painter, const CqPieSegmentInfo& slice) const
{
    const double start = painterAngle(slice);
    const double sweep = slice.getDegree();
    // With a separator of 2 degrees, a slice of 3 has less than the 4 that both sides take. Its
    // path stays empty.
    if (sweep <= 2.0 * m_separatorDegree)
        return;
    // The gap is kept as a distance, not as an angle, so that it doesn't narrow towards the
    // centre. A radius of 100 and 1 degree give about 1.75 pixels.
    const double halfGap = m_radiusOuter * std::sin(cqPieRadians(m_separatorDegree));
    const auto addPoint = [&](double distance, double angle) {
        painter.addLinePath(m_centerX + distance * std::cos(cqPieRadians(angle)),
                            m_centerY + distance * std::sin(cqPieRadians(angle)));
    };

    painter.joinCircleArcPath(m_centerX, m_centerY, m_radiusOuter, start + m_separatorDegree,
                              sweep - 2.0 * m_separatorDegree);
    // From the centre to where the edges meet.
    const double tip = sweep < 180.0 ? halfGap / std::sin(cqPieRadians(sweep * 0.5)) : 0.0;
    // The hole cuts the edges off before they meet. The same half gap takes a larger angle on the
    // smaller circle: 1.75 pixels are 1 degree at radius 100 but about 2 at radius 50.
    if (m_radiusInner > tip) {
        const double inset = std::asin(halfGap / m_radiusInner) * 180.0 / std::numbers::pi;
        painter.joinCircleArcPath(m_centerX, m_centerY, m_radiusInner, start + sweep - inset,
                                  2.0 * inset - sweep);
    } else if (sweep < 180.0) {
        addPoint(tip, start + sweep * 0.5);
    } else { // they only meet far behind the centre, and gaps end there
        // These two points lie half a gap from the centre, at right angles to the end edge and to
        // the start edge. That is where the shifted edges pass the centre.
        addPoint(halfGap, start + sweep - 90.0);
        addPoint(0.0, 0.0);
        addPoint(halfGap, start + 90.0);
    }
}

void CqPie::paintLeaderLines(CqPainter& painter) const
{
    if (!areLabelsOutside() || m_labelPathLength <= 0.0)
        return;
    const auto isVisible = [](CqChartLabel* label) { return label && label->getVisible(); };
    painter.setLineWidth(1.0);
    for (std::size_t i = 0; i < m_slices.size(); ++i) {
        const Slice& slice = m_slices[i];
        // One visible label is enough to keep the line.
        if (!isVisible(slice.categoryLabel) && !isVisible(slice.valueLabel))
            continue;
        painter.setColor(isOthers(i) ? m_defaultOuterValueLabelColor : slice.getColor());
        for (const CqPoint point : slice.line)
            painter.addLinePath(point.x, point.y);
        // Stroked slice by slice, as each line has its own colour.
        painter.stroke();
    }
}

#include "chart/CqChartDataPath.h"
#include "chart/CqChartLabel.h"
#include "charts/pie/CqPie.h"
#include "charts/pie/CqPieAngle.h"
#include "charts/pie/CqPieSegmentInfo.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqHintInfo.h"
#include "render/CqScopedPainter.h"

#include <cmath>

namespace
{

constexpr int hintOffset = 10; // pixels beside the pointer

/// Painters count their angles from 3 o'clock.
double painterAngle(const CqPieSegmentInfo& slice)
{
    const double degree = slice.getStartDegree();
    return degree >= 90.0 ? degree - 90.0 : degree + 270.0;
}

} // namespace

// Painting.

void CqPie::paint(CqPaintConfig* config, CqRect dirty)
{
    if (m_radiusOuter > 0.0
        && !cqIsEmptyRect(getContentRect())) { // else there was no room at the last layout
        CqScopedPainter painter(config, this);
        paintSlices(*painter);
        paintLeaderLines(*painter);
    }
    CqChartSelectableObject::paint(config, dirty);
}

/// Separators are cut out of the slices, so that the background shows through.
void CqPie::paintSlices(CqPainter& painter) const
{
    if (!m_showSliceSeparator || m_separatorDegree <= 0.0) {
        paintSegments(&painter);
        return;
    }
    const CqRect bounds(0, 0, m_rect.width, m_rect.height);
    painter.drawComposited([this](CqPaintConfig* config) { paintSegments(CqScopedPainter(config).get()); },
                           [this](CqPaintConfig* config) { paintSeparators(*CqScopedPainter(config)); },
                           bounds, CqCompositionMode::Subtract);
}

void CqPie::paintSegments(CqPainter* painter) const
{
    for (std::size_t i = 0; i < m_segmentInfos.size(); ++i) {
        const CqPieSegmentInfo& slice = *m_segmentInfos[i];
        if (slice.getDegree() <= 0.0)
            continue;
        const bool isHovered =
            m_highlightable && m_currentMouseOverSegmentIndex == static_cast<int>(i) && !isOthers(i);
        paintSlice(*painter, slice, isHovered ? m_highlightColor : slice.getColor());
    }
}

void CqPie::paintSlice(CqPainter& painter, const CqPieSegmentInfo& slice, CqColor color) const
{
    const double start = painterAngle(slice);
    const double sweep = slice.getDegree();
    painter.joinCircleArcPath(m_centerX, m_centerY, m_radiusOuter, start, sweep);
    if (m_radiusInner > 0.0)
        painter.joinCircleArcPath(m_centerX, m_centerY, m_radiusInner, std::fmod(start + sweep, 360.0),
                                  -sweep);
    else
        painter.addLinePath(m_centerX, m_centerY);
    painter.setColor(color);
    painter.setLineWidth(0.5); // covers the seam between neighbours
    painter.strokePreserve();
    painter.fill();
}

void CqPie::paintSeparators(CqPainter& painter) const
{
    painter.setColor({255, 255, 255, 1.0});
    painter.setLineWidth(std::sin(cqPieRadians(m_separatorDegree)) * 2.0 * m_radiusOuter);
    for (const CqPieSegmentInfo* slice : m_segmentInfos) {
        if (slice->getDegree() <= 0.0)
            continue;
        const double angle = painterAngle(*slice);
        painter.addCircleArcPath(m_centerX, m_centerY, m_radiusOuter, angle, 0.0);
        if (m_isDonut)
            painter.joinCircleArcPath(m_centerX, m_centerY, m_radiusInner, angle, 0.0);
        else
            painter.addLinePath(m_centerX, m_centerY);
        painter.stroke();
    }
}

void CqPie::paintLeaderLines(CqPainter& painter) const
{
    if (!areLabelsOutside() || m_labelPathLength <= 0.0)
        return;
    const auto isShown = [](const std::vector<CqChartLabel*>& labels, std::size_t index) {
        return index < labels.size() && labels[index]->getVisible();
    };
    painter.setLineWidth(1.0);
    std::size_t label = 0;
    for (std::size_t i = 0; i < m_segmentInfos.size() && label < m_linePoints.size(); ++i) {
        if (m_segmentInfos[i]->getDegree() <= 0.0)
            continue;
        if (isShown(m_categoryLabels, label) || isShown(m_valueLabels, label)) {
            painter.setColor(isOthers(i) ? m_defaultOuterValueLabelColor : m_segmentInfos[i]->getColor());
            for (const CqPoint point : m_linePoints[label])
                painter.addLinePath(point.x, point.y);
            painter.stroke();
        }
        ++label;
    }
}

// The mouse.

bool CqPie::shouldTriggerMouseMove(CqEvent event)
{
    const CqPoint point = event.getMousePoint();
    const double distance = std::hypot(point.x - m_centerX, point.y - m_centerY);
    return m_radiusInner < distance && distance < m_radiusOuter;
}

bool CqPie::shouldTriggerMouseEnter(CqEvent event)
{
    return shouldTriggerMouseMove(event);
}

bool CqPie::customMouseDown(CqEvent event, bool&)
{
    m_currentMouseDownSegmentIndex = -1;
    if (event.containsEventKey(CqEventKey::RightButton)) {
        m_currentMouseOverSegmentIndex = -1;
        setHintHidden();
    }
    if (!shouldTriggerMouseMove(event))
        return false;
    CqPieSegmentInfo* slice = nullptr;
    const bool isHit = obtainSegmentAtPt(event.getMousePoint(), &slice, &m_currentMouseDownSegmentIndex);
    const bool mustRepaint = isHit || getSelectable() || getHighlightable();
    if (getSelectable())
        setSelected(true);
    if (getHighlightable())
        setHighlighted(true);
    return mustRepaint;
}

bool CqPie::customMouseMove(CqEvent event, bool&)
{
    m_currentMouseOverSegmentIndex = -1;
    if (event.containsEventKey(CqEventKey::RightButton))
        return false;
    CqPieSegmentInfo* slice = nullptr;
    if (!obtainSegmentAtPt(event.getMousePoint(), &slice, &m_currentMouseOverSegmentIndex)
        || m_currentMouseOverSegmentIndex >= static_cast<int>(m_labels.size()))
        return false;

    CqHintInfo hint(true);
    hint.defaultDirection = CqPosition::Right;
    hint.offset = hintOffset;
    hint.showTitleSymbol = true;
    hint.titleSymbolColor = slice->getColor();
    hint.titleSymbolStyle = CqSymbolStyle::Circle;
    hint.title = slice->getLabel();
    hint.addRow(slice->getValue() + " (" + slice->getPercentage() + ")", "");
    showHint(event.getMousePoint(), &event, &hint);
    return true;
}

bool CqPie::customMouseLeave(CqEvent, bool&)
{
    m_currentMouseOverSegmentIndex = -1;
    const bool isHighlightable = getHighlightable();
    if (isHighlightable)
        setHighlighted(false);
    hideHint();
    return isHighlightable;
}

CqChartDataPath* CqPie::createDataPath()
{
    auto* const path = new CqChartDataPath;
    const auto pressed = static_cast<std::size_t>(m_currentMouseDownSegmentIndex);
    if (m_currentMouseDownSegmentIndex < 0 || pressed >= m_segmentInfos.size() || isOthers(pressed)
        || pressed >= m_groupIndexes.size())
        return path;
    path->m_indexPath = {static_cast<CqIndexPath::value_type>(m_groupIndexes[pressed])};
    path->m_secondaryIndexPath = path->m_indexPath;
    return path;
}

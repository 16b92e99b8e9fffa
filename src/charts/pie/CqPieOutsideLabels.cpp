/*
 * Gives the labels outside the pie their places, in two passes. placeOutside places the labels of
 * one slice by that slice's angle alone, so those of neighbours may still overlap. resolveOverlaps
 * then reads the rectangles back from the labels, lets a CqPieLabelPlacer rearrange them together
 * and stores the results through fillPlace, so the labels must have a place before it runs. It
 * also fills the leader line of each shown slice.
 */
#include "chart/CqChartLabel.h"
#include "charts/pie/CqPie.h"
#include "charts/pie/CqPieLabelPlacer.h"
#include "foundation/CqGeometry.h"

#include <algorithm>
#include <cmath>

namespace
{

/// How far labels stand above the point where their line arrives, so that lines from the
/// top and from the bottom meet the edge that faces the pie.
int liftOf(double mid, int height)
{
    // With labels 20 high, a slice with its middle at 30 degrees lifts them by 20, so they stand
    // on the point; at 90 degrees they are lifted by 10 and centred on it; at 180 degrees they
    // hang below it.
    if (mid <= 40.0 || mid >= 320.0)
        return height;
    if (mid <= 140.0 || mid >= 220.0)
        return cqCeilToInt(height * 0.5);
    return 0;
}

} // namespace

/// On the outer circle, whatever stands there already.
void CqPie::placeOutside(const CqPieSegmentInfo& slice, SliceLabels& labels)
{
    const double mid = slice.getMidDegree();
    const bool isRight = mid <= 180.0;
    const double turnRadius = m_radiusOuter + m_labelPathLength;
    CqPoint anchor = obtainPointOutward(turnRadius, mid);
    if (m_labelPathLength2 > 0.0) {
        const double radius = turnRadius + m_labelPathLength2;
        // The second piece of the line is level: y stays, and x moves out to a circle wider by
        // that piece. With a turn radius of 100 and a second piece of 25, a slice at the very top
        // gets x at sqrt(125² - 100²) = 75 from the centre.
        const double distance = anchor.y - m_centerY;
        const double extent = std::sqrt(std::max(radius * radius - distance * distance, 0.0));
        anchor.x = isRight ? cqCeilToInt(m_centerX + extent) : cqFloorToInt(m_centerX - extent);
    }

    const int wanted = std::max(labels.showCategory ? cqCeilToInt(labels.categoryWidth) : 0,
                                labels.showValue ? cqCeilToInt(labels.valueWidth) : 0);
    // Labels on the left end at the anchor and can't start before pixel 0, so an anchor at 30 with
    // 50 wanted leaves a width of 30. Those on the right are cut at the content's edge.
    const int x = isRight ? anchor.x : std::max(anchor.x - wanted, 0);
    const int width = isRight ? std::min(wanted, cqMaxX(getContentRect()) - x) : anchor.x - x;
    labels.stack({x, anchor.y - liftOf(mid, labels.height()), width, labels.height()});
}

void CqPie::resolveOverlaps()
{
    CqPieLabelPlacer::Setting setting;
    setting.center = {m_centerX, m_centerY};
    setting.radius = m_radiusOuter;
    setting.pathLength = m_labelPathLength;
    setting.pathLength2 = m_labelPathLength2;
    setting.content = getContentRect();
    setting.labelGap = m_labelGap;
    setting.spaceWidth = m_spaceWidth;
    setting.labelHeight = obtainLabelHeight();

    std::vector<Slice*> slices;
    CqPieLabelPlacer::Placement placement;
    for (Slice& slice : m_slices) {
        if (!slice.isShown())
            continue;
        // Slices that aren't shown are skipped, so from here on an index counts shown slices only.
        // All these lists must grow together, as the placer's results are matched by index.
        slices.push_back(&slice);
        setting.midDegrees.push_back(slice.getMidDegree());
        setting.degrees.push_back(slice.getDegree());
        setting.labelWidths.push_back(
            std::max(m_showDataCategoryLabel ? slice.categoryWidth : 0.0, obtainValueLabelWidth(slice)));
        CqRect rect = (m_showDataCategoryLabel ? slice.categoryLabel : slice.valueLabel)->getRect();
        if (m_showDataCategoryLabel && showsValueLabel())
            rect.height += slice.valueLabel->getRect().height;
        placement.labels.push_back({rect, true});
    }
    placement.lines.resize(slices.size());
    CqPieLabelPlacer(std::move(setting)).arrange(placement);

    for (std::size_t i = 0; i < slices.size(); ++i) {
        fillPlace(*slices[i], placement.labels[i].rect, placement.labels[i].visible);
        slices[i]->line = std::move(placement.lines[i]);
    }
}

void CqPie::fillPlace(const Slice& slice, CqRect place, bool isVisible)
{
    CqChartLabel& category = *slice.categoryLabel;
    CqChartLabel& figures = *slice.valueLabel;
    category.setVisible(isVisible && m_showDataCategoryLabel);
    // The figures depend on the final width, and empty ones hide their label, so the text must be
    // set before the visibility.
    figures.setText(obtainFigures(slice, place.width));
    figures.setVisible(isVisible && showsValueLabel() && !figures.getText().empty());
    int y = place.y;
    // With a category 16 high and figures 14 high, moving down by 7 puts the category's middle at
    // 15, the middle of the block of 30.
    if (!figures.getVisible())
        y += figures.getRect().height / 2; // the line leads to the middle
    for (CqChartLabel* shown : {&category, &figures}) {
        if (!shown->getVisible())
            continue;
        const int height = shown->getRect().height;
        shown->setRect({place.x, y, place.width, height});
        y += height;
    }
}

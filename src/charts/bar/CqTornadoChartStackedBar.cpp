/*
 * Lays out and paints a bar that starts at the middle of a two-sided chart. The base class lays
 * out the segments first, with placeSegment stretching those outside of a pile; then the shares
 * are computed, and last the gap, which is measured from where the segments ended up. Painting
 * reuses the gap of the last layout.
 */
#include "charts/bar/CqTornadoChartStackedBar.h"

#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqTolerance.h"
#include "render/CqScopedPainter.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <cmath>

CqTornadoChartStackedBar::~CqTornadoChartStackedBar() = default;

// Text.

const CqFields<CqTornadoChartStackedBar>& CqTornadoChartStackedBar::fields()
{
    static const CqFields<CqTornadoChartStackedBar> rows{
        {"m_tornadoIsStacked", &CqTornadoChartStackedBar::m_tornadoIsStacked},
        {"m_stackedBarGrayBarColor", &CqTornadoChartStackedBar::m_stackedBarGrayBarColor},
    };
    return rows;
}

void CqTornadoChartStackedBar::customSerialize()
{
    CqStackedBar::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqTornadoChartStackedBar::customSerializeTypeID()
{
    return "CqTornadoChartStackedBar";
}

bool CqTornadoChartStackedBar::customDeserialize()
{
    const bool isComplete = CqStackedBar::customDeserialize();
    return fields().deserialize(*this, *this) && isComplete;
}

// Layout.

void CqTornadoChartStackedBar::customLayout()
{
    CqStackedBar::customLayout();
    // Cleared at each layout, or a bar that is no longer a pile, or has lost its segments, would
    // keep its old grey.
    m_grayRect = {};
    updateShares();
    if (isPile() && !getIs100PercentStacked() && !getSegments().empty())
        fillGap(obtainActualContentRect());
}

/// Of what the labels say: segments may be shorter or longer by the smallest value.
void CqTornadoChartStackedBar::updateShares()
{
    double sum = 0.0;
    for (const CqStackedBarSegment* segment : getSegments())
        sum += std::fabs(segment->getDisplayValue());
    // Avoids a division by zero, and the negated form also catches a NaN sum. The percentages then
    // stay as they were.
    if (!(sum > 0.0))
        return;
    // Magnitudes count, not signs: 30 and -10 give 75 and 25.
    for (CqStackedBarSegment* segment : getSegments())
        segment->setPercentage(std::fabs(segment->getDisplayValue()) / sum * 100.0);
}

bool CqTornadoChartStackedBar::isPile() const
{
    return m_tornadoIsStacked && getIsStacked();
}

/// Outside of a pile, from the middle to the value: a negative one ends where it would have begun.
void CqTornadoChartStackedBar::placeSegment(CqStackedBarSegment& segment, CqDoubleRect rect,
                                            CqDoubleRect content)
{
    if (!isPile()) {
        const bool growsToTheLeft = getPosition() == CqPosition::Right;
        const bool isNegative = segment.getValue() < 0.0;
        // With the middle at 0 and the bar growing to the right, a positive segment from 20 to 50
        // ends at 50 and comes to fill 0 to 50. A negative one from 5 to 20 ends at 5 and fills 0
        // to 5.
        const double end = growsToTheLeft != isNegative ? rect.x : rect.x + rect.width;
        rect.x = growsToTheLeft ? end : content.x;
        rect.width = growsToTheLeft ? content.x + content.width - end : end - content.x;
        if (rect.width < -cqTolerance)
            rect = {}; // below the range
    }
    CqStackedBar::placeSegment(segment, rect, content);
}

void CqTornadoChartStackedBar::fillGap(CqDoubleRect content)
{
    const double contentEnd = content.x + content.width;
    const bool growsToTheLeft = getPosition() == CqPosition::Right;
    // Starts at the side far from the middle and moves to the segment edge nearest to it. In a
    // content from 0 to 100 with segments from 20 to 50 and 50 to 80, growing to the right, it
    // goes from 100 to 20, and the grey fills 0 to 20.
    double start = growsToTheLeft ? content.x : contentEnd;
    for (const CqStackedBarSegment* segment : getSegments()) {
        const CqDoubleRect rect = segment->getActualRect();
        start = growsToTheLeft ? std::max(start, rect.x + rect.width) : std::min(start, rect.x);
    }
    // Needs at least one segment, which customLayout checks before the call.
    const CqDoubleRect last = getSegments().back()->getActualRect();
    m_grayRect = growsToTheLeft ? CqDoubleRect(start, last.y, contentEnd - start, last.height)
                                : CqDoubleRect(content.x, last.y, start - content.x, last.height);
}

void CqTornadoChartStackedBar::paint(CqPaintConfig* config, CqRect dirty)
{
    CqStackedBar::paint(config, dirty);
    if (cqIsEmptyDoubleRect(m_grayRect))
        return;
    CqScopedPainter painter(config, this);
    painter->setColor(m_stackedBarGrayBarColor);
    painter->addRectanglePath(m_grayRect);
    painter->fill();
}

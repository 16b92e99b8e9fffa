/*
 * Draws bins as vertical lines, scaled between the results of `findMinY` and `findMaxY`, and shows
 * a tooltip for the bin under the pointer. A bin's index is its place: painting moves one pixel on
 * per bin, and the pointer's x indexes the list directly. Reading takes the base class first, then
 * the fields, then the bins.
 */
#include "charts/strip/CqTimestampChartPanel.h"

#include "charts/strip/CqStripHint.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "foundation/CqTolerance.h"
#include "render/CqScopedPainter.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <cmath>

CqTimestampChartPanel::CqTimestampChartPanel() : CqHintDelegate(this)
{
    setBackgroundColor({247, 247, 247, 1.0});
}

// Text.

const CqFields<CqTimestampChartPanel>& CqTimestampChartPanel::fields()
{
    static const CqFields<CqTimestampChartPanel> rows{
        {"m_useInputtedYMinMax", &CqTimestampChartPanel::m_useInputtedYMinMax},
        {"m_useZeroMin", &CqTimestampChartPanel::m_useZeroMin},
        {"m_useRoundedMax", &CqTimestampChartPanel::m_useRoundedMax},
        {"m_minX", &CqTimestampChartPanel::m_minX},
        {"m_maxX", &CqTimestampChartPanel::m_maxX},
        {"m_minY", &CqTimestampChartPanel::m_minY},
        {"m_maxY", &CqTimestampChartPanel::m_maxY},
    };
    return rows;
}

void CqTimestampChartPanel::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    fields().serialize(*this, *this);
    std::vector<CqTimestampChartData*> bins;
    for (CqTimestampChartData& bin : m_data)
        bins.push_back(&bin);
    serializeObjectList("m_data", bins);
}

std::string CqTimestampChartPanel::customSerializeTypeID()
{
    return "CqTimestampChartPanel";
}

bool CqTimestampChartPanel::customDeserialize()
{
    bool isComplete = CqChartSelectableObject::customDeserialize();
    isComplete &= fields().deserialize(*this, *this);
    if (hasDiedInRead())
        return false;
    // `readData` stands first so that it runs even where a part before it was incomplete.
    return readData() && isComplete;
}

bool CqTimestampChartPanel::readData()
{
    unsigned long long count = 0;
    std::vector<long long> ids;
    std::vector<std::string> typeIds;
    if (!deserializePeekObjectList("m_data", count, ids, typeIds))
        return false;
    // Sized before the pointers are taken, since growth would move the bins. They are filled apart
    // from `m_data`, which keeps its old bins when the list can't be read.
    std::vector<CqTimestampChartData> data(count);
    std::vector<CqJsonObject*> bins;
    for (CqTimestampChartData& bin : data)
        bins.push_back(&bin);
    if (!deserializeExistingObjectList("m_data", bins))
        return false;
    m_data = std::move(data);
    return true;
}

// Scales.

double CqTimestampChartPanel::getUnitX()
{
    return (m_maxX - m_minX) / getContentRect().width;
}

double CqTimestampChartPanel::findMinY() const
{
    if (m_useInputtedYMinMax)
        return m_minY;
    // An empty list has to end here, since `min` needs at least one element.
    if (m_useZeroMin || m_data.empty())
        return 0.0;
    return std::ranges::min(m_data, {}, &CqTimestampChartData::m_accumulatedFrequency).m_accumulatedFrequency;
}

double CqTimestampChartPanel::findMaxY() const
{
    if (m_useInputtedYMinMax)
        return m_maxY;
    if (m_data.empty())
        return 0.0;
    const double highest = std::ranges::max_element(m_data, {}, &CqTimestampChartData::m_accumulatedFrequency)
                               ->m_accumulatedFrequency;
    // Up to the next ten: 42 gives ceil(4.2) * 10 = 50, while 40 stays 40.
    return m_useRoundedMax ? std::ceil(highest / 10.0) * 10.0 : highest;
}

// The tooltip. It paints the window, in which the host may delete the panel.

bool CqTimestampChartPanel::pointerMoved(CqEvent event)
{
    const int x = event.getMousePoint().x;
    // The negated comparison turns away NaN as well as bins without values.
    if (x < 0 || static_cast<std::size_t>(x) >= m_data.size() || !(m_data[x].m_accumulatedFrequency > 0.0)) {
        hideHint();
        return false;
    }
    CqHintInfo info =
        cqStripHint(m_data[x].m_description, cqToString(cqCeilToInt64(m_data[x].m_accumulatedFrequency)));
    // The texts are built before this call, and no member may be used after it.
    showHint({x, 0}, &event, &info);
    return false;
}

bool CqTimestampChartPanel::customMouseLeave(CqEvent, bool&)
{
    const bool wasHighlighted = getHighlighted();
    if (wasHighlighted)
        setHighlighted(false);
    hideHint();
    return wasHighlighted;
}

// Looks.

void CqTimestampChartPanel::paint(CqPaintConfig* config, CqRect dirty)
{
    CqChartSelectableObject::paint(config, dirty);
    const CqScopedPainter painter(config, this);
    const CqRect content = getContentRect();
    const double lowest = findMinY();
    const double range = findMaxY() - lowest;
    // With content 100 pixels high and a range from 0 to 50 the scale is 2, so a bin of 42 gets a
    // line of 84 pixels. Where the range is about zero, 0 avoids the division and leaves the lines
    // without height.
    const double scale = std::fabs(range) >= cqTolerance ? content.height / range : 0.0;
    const double base = cqMaxY(content);
    painter->saveState();
    painter->setColor(getColor());
    painter->setLineWidth(1.0);
    // Half a pixel in, a line of width 1 covers exactly one pixel column.
    double x = content.x + 0.5;
    for (const CqTimestampChartData& bin : m_data) {
        if (bin.m_accumulatedFrequency != lowest)
            painter->addLinePath(x, base, x, base - scale * (bin.m_accumulatedFrequency - lowest));
        // Also after a bin that draws nothing, so that the next ones keep their columns.
        x += 1.0;
    }
    painter->stroke();
    painter->restoreState();
}

/*
 * Works out how many partitions the ring has, where each one ends and which colour it gets, which
 * is what paintPartitions asks for. Starts and colours set by the host count only in the Custom
 * style, and each of the two falls back on its own to an even distribution while it is unset.
 */
#include "charts/indicator/CqGaugeChart.h"

#include "foundation/CqRounding.h"

#include <algorithm>

int CqGaugeChart::obtainPipePartition() const
{
    // At least 1, as obtainEvenPercentage divides by it.
    return static_cast<int>(std::clamp<long long>(m_pipePartition, 1, mostPartitions));
}

double CqGaugeChart::obtainPartitionLabelPercentage(int boundary) const
{
    const int count = obtainPipePartition();
    if (m_partitionStyle != CqGaugeChartPartitionStyle::Custom || !hasCustomStarts())
        return obtainEvenPercentage(boundary);
    // Entry i is where partition i starts; the boundary after the last one is 100, so the ring is
    // filled to its end.
    return boundary < count ? std::min(100.0, m_customParititonSegment[boundary]) : 100.0;
}

double CqGaugeChart::obtainEvenPercentage(int boundary) const
{
    return 100.0 * boundary / obtainPipePartition();
}

double CqGaugeChart::obtainPartitionAngle(int partition) const
{
    // A partition ends where the next one starts: the first of four even ones at 25 percent, or 45
    // degrees.
    return obtainPartitionLabelPercentage(partition + 1) / 100.0 * 180.0;
}

// Colours.

CqColor CqGaugeChart::_obtainPipePartitionColor(int partition) const
{
    if (m_partitionStyle == CqGaugeChartPartitionStyle::Custom && hasCustomColors())
        return m_customPartitionColor[partition];
    return _obtainPipePartitionColor_EventDistributed(obtainPipePartition(), partition);
}

namespace
{

CqColor mix(CqColor from, CqColor to, double share)
{
    // Rounds down in both directions: halfway between 5 and 10 is 7, and so it is from 10 to 5.
    const auto between = [share](int a, int b) { return a + cqFloorToInt((b - a) * share); };
    return {between(from.R, to.R), between(from.G, to.G), between(from.B, to.B), 1.0};
}

} // namespace

CqColor CqGaugeChart::_obtainPipePartitionColor_EventDistributed(int count, int partition) const
{
    const int half = count / 2;
    if (partition == 0)
        return m_pipeValueMinColor;
    if (partition == count - 1)
        return m_pipeValueMaxColor;
    if (count % 2 == 1 && partition == half)
        return m_pipeValueMiddleColor;
    // With a single partition half is 0, but that one has returned above. Of five, half is 2:
    // partition 1 lies midway between minimum and middle, partition 3 midway between middle and
    // maximum.
    const auto shareOf = [half](int steps) { return static_cast<double>(steps) / half; };
    return partition <= half ? mix(m_pipeValueMinColor, m_pipeValueMiddleColor, shareOf(partition))
                             : mix(m_pipeValueMiddleColor, m_pipeValueMaxColor, shareOf(partition - half));
}

// Custom partitions.

void CqGaugeChart::setCustomPartitionColor(std::vector<double> starts, std::vector<CqColor> colors)
{
    // The shorter list decides; entries beyond it keep what they had.
    const std::size_t count = std::min({starts.size(), colors.size(), mostPartitions});
    std::copy_n(starts.begin(), count, m_customParititonSegment.begin());
    std::copy_n(colors.begin(), count, m_customPartitionColor.begin());
}

bool CqGaugeChart::hasCustomStarts() const
{
    // Default values passed by the host look the same as none set.
    return m_initPartition || std::ranges::count(m_customParititonSegment, defaultPartitionStart) < 8;
}

bool CqGaugeChart::hasCustomColors() const
{
    return m_initPartition || std::ranges::count(m_customPartitionColor, defaultPartitionColor) < 8;
}

/// Starts from the evenly distributed ones, where the host hasn't set any. They show until then, too.
void CqGaugeChart::_initCustomPartition()
{
    if (m_initPartition)
        return;
    // Asked before the flag is set, since with it both answer true and nothing would be filled in.
    const bool hasStarts = hasCustomStarts(), hasColors = hasCustomColors();
    m_initPartition = true;
    const int count = obtainPipePartition();
    for (int i = 0; i < count; ++i) {
        if (!hasStarts)
            m_customParititonSegment[i] = obtainEvenPercentage(i);
        if (!hasColors)
            m_customPartitionColor[i] = _obtainPipePartitionColor_EventDistributed(count, i);
    }
}

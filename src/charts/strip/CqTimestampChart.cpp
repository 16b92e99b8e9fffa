/*
 * Counts values by pixel column and gives the counts to a panel, with two axes laid over and below
 * it. The values come from a reload or from the host, while the range is kept in the panel. The
 * order of a layout matters: the panel is placed, the bins are filled, the y labels are renewed
 * from them, and only then are the axes measured. Other y labels are set aside while the chart's
 * own stand on the axis, and a flag remembers which are there.
 */
#include "charts/strip/CqTimestampChart.h"

#include "charts/strip/CqStripColor.h"
#include "charts/strip/CqStripPlace.h"
#include "charts/strip/CqTimestampChartAxes.h"
#include "charts/strip/CqTimestampChartAxis.h"
#include "charts/strip/CqTimestampChartPanel.h"
#include "foundation/CqRounding.h"
#include "foundation/CqText.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <utility>

namespace
{

constexpr double panelShare = 0.7; // of the height, as far as the labels below leave it
constexpr int maxBins = 100'000;   // a text may set any width

void addLabelAndValue(CqTimestampChartAxis& axis, const std::string& text)
{
    axis.addLabel(text);
    axis.addValue(static_cast<double>(axis.getLabelsSize()));
}

} // namespace

CqTimestampChart::CqTimestampChart()
    : CqTimestampChartDataUser(this),
      CqPropertyAccessor(this),
      m_panel(new CqTimestampChartPanel),
      m_xyAxes(new CqTimestampChartAxes)
{
    setDataUser(this);
    addChild(m_panel);
    addChild(m_xyAxes);
    for (const CqAxisType type : {CqAxisType::XAxis, CqAxisType::YAxis}) {
        m_xyAxes->setShowGridLine(type, false);
        m_xyAxes->setShowAxis(type, false);
        m_xyAxes->setDrawLabelInBound(type, true);
    }
    // The labels that a text brings are those of its own setting.
    parts().fixed(m_xyAxes, "m_xyAxes").fixed(m_panel, "m_panel").wired([this] {
        m_hasOwnYLabels = m_showYLabels;
        deserializeBool("m_showYLabels", m_hasOwnYLabels);
        m_otherYLabels.clear();
    });
}

// Text.

const CqFields<CqTimestampChart>& CqTimestampChart::fields()
{
    static const CqFields<CqTimestampChart> rows{
        {"m_showYLabels", &CqTimestampChart::m_showYLabels},
        {"m_xyAxes", &CqTimestampChart::m_xyAxes},
        {"m_panel", &CqTimestampChart::m_panel},
    };
    return rows;
}

/// The text says whether the labels are the chart's own: they have to be those of the present setting.
void CqTimestampChart::customSerialize()
{
    if (m_showYLabels != m_hasOwnYLabels) {
        updateYLabels();
        setRequireToVerifyLayout(true);
    }
    CqChart::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqTimestampChart::customSerializeTypeID()
{
    return "CqTimestampChart";
}

bool CqTimestampChart::customDeserialize()
{
    // Asked before the read, which may replace the panel's range. Only a range that was that of
    // the data is put back; any other gives way to the text.
    const bool hasRangeOfData =
        !m_valueRows.empty() && m_panel->getMinX() == m_minValue && m_panel->getMaxX() == m_maxValue;
    bool isComplete = CqChart::customDeserialize();
    if (hasDiedInRead())
        return false;
    isComplete &= fields().deserialize(*this, *this);
    if (hasRangeOfData) { // the text has that of the data from which it was written
        m_panel->setMinX(m_minValue);
        m_panel->setMaxX(m_maxValue);
    }
    setRequireToVerifyLayout(true);
    return isComplete;
}

// Data.

void CqTimestampChart::customReloadData()
{
    m_panel->setMinX(m_minValue);
    m_panel->setMaxX(m_maxValue);
    m_descriptions = m_labels;
    // Only the first row counts; without rows the chart ends up with no values.
    m_values = m_valueRows.empty() ? std::vector<double>() : m_valueRows.front();
}

void CqTimestampChart::addXLabel(const std::string& text)
{
    addLabelAndValue(*m_xyAxes->getXAxis(), text);
}

void CqTimestampChart::addYLabel(const std::string& text)
{
    // While the chart's own labels are on the axis, a new one waits with those set aside and is
    // numbered on from them: after two it gets 3.
    if (m_hasOwnYLabels)
        m_otherYLabels.emplace_back(text, static_cast<double>(m_otherYLabels.size() + 1));
    else
        addLabelAndValue(*m_xyAxes->getYAxis(), text);
}

// Layout.

void CqTimestampChart::_customLayout(CqRect rect)
{
    rect.x = cqStripLeft(*this, rect);
    m_panel->setRect({rect.x, rect.y, rect.width, cqCeilToInt(rect.height * panelShare)});
    m_panel->setColor(cqStripColor(*this));
    fillBins(std::clamp(rect.width, 0, maxBins));
    updateYLabels();
    layoutAxes(rect);
}

/// The strip is their plot: what stands below it takes up to half of the height.
void CqTimestampChart::layoutAxes(CqRect room)
{
    // Labels over the strip get its background behind them, so that its lines don't run through
    // the text.
    for (CqTimestampChartAxis* axis : {m_xyAxes->getXAxis(), m_xyAxes->getYAxis()})
        axis->setLabelGround(axis->getPosition() == CqPosition::Bottom ? CqColor()
                                                                       : m_panel->getBackgroundColor());
    m_xyAxes->setHasLabelsInPlot(true);
    m_xyAxes->setRect(room);
    // The axes need their rectangle first, as the labels are measured within it. In a room of 100
    // the strip has 70 and the labels may take 50: if they need 40 the strip shrinks to 60, if
    // they need 20 it keeps its 70.
    const int below = m_xyAxes->obtainLengthBelow(room.height / 2);
    CqRect strip = m_panel->getRect();
    strip.height = std::min(strip.height, room.height - below);
    m_panel->setRect(strip);
    m_xyAxes->setRect({strip.x, strip.y, strip.width, strip.height + below});
}

void CqTimestampChart::fillBins(int count)
{
    std::vector<CqTimestampChartData> bins(count);
    const double least = m_panel->getMinX(), most = m_panel->getMaxX();
    const double unit = m_panel->getUnitX();
    for (std::size_t i = 0; count > 0 && i < m_values.size(); ++i) {
        const double value = m_values[i];
        // One moment alone stands at the end.
        const double position = value == most ? count : std::floor((value - least) / unit);
        // Has to precede the cast below, which C++ leaves undefined for a number that no int can
        // hold.
        if (!(position >= 0.0 && position <= count)) // also not-a-number
            continue;
        // With a least value of 0, a unit of 2 and 50 bins, 7 goes to bin 3. The greatest value
        // has position 50 and is moved into bin 49.
        CqTimestampChartData& bin = bins[std::min(static_cast<int>(position), count - 1)];
        bin.m_accumulatedFrequency += 1.0;
        if (bin.m_timestamp == 0)
            bin.m_timestamp = cqFloorToInt(value);
        // The first text that isn't empty stays, so a later value may supply it.
        if (bin.m_description.empty() && i < m_descriptions.size())
            bin.m_description = m_descriptions[i];
    }
    m_panel->setData(std::move(bins));
}

void CqTimestampChart::updateYLabels()
{
    if (!m_showYLabels && !m_hasOwnYLabels)
        return;
    CqTimestampChartAxis& axis = *m_xyAxes->getYAxis();
    // Only labels of others are saved. On a further layout the chart's own are on the axis already
    // and just give way to new counts.
    if (!m_hasOwnYLabels)
        for (std::size_t i = 0; i < axis.getLabelsSize(); ++i)
            m_otherYLabels.emplace_back(axis.getLabel(i), axis.getValue(i));
    axis.clearValuesAndLabels();
    m_hasOwnYLabels = m_showYLabels;
    // With counts from 2 to 9, "2" stands at 0 and "9" at 1. Hiding them takes the saved labels
    // and leaves that list empty for the next time.
    const Labels labels = m_showYLabels ? Labels{{cqToString(cqCeilToInt64(m_panel->findMinY())), 0.0},
                                                 {cqToString(cqCeilToInt64(m_panel->findMaxY())), 1.0}}
                                        : std::exchange(m_otherYLabels, {});
    for (const auto& [text, value] : labels) {
        axis.addLabel(text);
        axis.addValue(value);
    }
}

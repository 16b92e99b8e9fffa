/*
 * Turns a list of values into one bin for each pixel of the strip's width and hands the bins to
 * the panel that draws them. A layout splits the height between strip and texts, then counts the
 * values into new bins, so changed values, descriptions or ranges take effect there. A bin keeps
 * the index of the value that speaks for it: a press goes from the point to the bin, to that index
 * and on to the value's node.
 */
#include "charts/strip/CqDensityChart.h"

#include "charts/strip/CqDensityChartBottomLabels.h"
#include "charts/strip/CqDensityChartPanel.h"
#include "charts/strip/CqStripColor.h"
#include "foundation/CqGeometry.h"
#include "scene/CqParts.h"

#include <algorithm>

namespace
{

constexpr int labelsHeight = 50; // pixels, below a strip whose height is set
constexpr int maxBins = 100'000; // a text may set any width

/// Searches the bounds: a division would put some values beside their bins. Null: the value is outside.
CqDensityChartFrequency* findBin(std::vector<CqDensityChartFrequency>& bins, double value)
{
    // Written as a negation so that not-a-number, for which the comparisons fail, is turned away
    // too.
    if (bins.empty() || !(bins.front().m_lowerBound <= value && value <= bins.back().m_upperBound))
        return nullptr;
    if (value == bins.back().m_upperBound)
        return &bins.back();
    // Finds the first bin whose upper bound is above the value: with bounds 0, 2, 4 and 6, the
    // value 2 skips the first bin and lands in the second. The last bin needs no test, as it is
    // the answer when no other fits.
    const auto bin = std::partition_point(bins.begin(), bins.end() - 1,
                                          [value](const auto& bin) { return bin.m_upperBound <= value; });
    return &*bin;
}

/// The bin speaks for its first value with a description.
void addToBin(CqDensityChartFrequency& bin, std::size_t value, const std::string& description)
{
    // The count goes up whichever way the test ends. A first value is taken even without a
    // description; a later one replaces it only while the bin has no text.
    if (bin.m_frequency++ == 0 || (bin.m_description.empty() && !description.empty())) {
        bin.m_value = static_cast<int>(value);
        bin.m_description = description;
    }
}

} // namespace

CqDensityChart::CqDensityChart()
    : m_panel(new CqDensityChartPanel), m_bottomLabels(new CqDensityChartBottomLabels)
{
    addChild(m_panel);
    addChild(m_bottomLabels);
    parts().fixed(m_panel).fixed(m_bottomLabels);
}

CqDensityChart::~CqDensityChart() = default;

std::string CqDensityChart::customSerializeTypeID()
{
    return "CqDensityChart";
}

/// A new colour may be one of the settings, and the strip has it only from the chart.
bool CqDensityChart::customDeserialize()
{
    const bool isComplete = CqChart::customDeserialize();
    if (!hasDiedInRead())
        m_panel->setColor(cqStripColor(*this));
    return isComplete;
}

// Values.

CqObject* CqDensityChart::addValue(double value)
{
    m_values.push_back(value);
    return m_valueNodes.add(*this, m_values.size() - 1);
}

void CqDensityChart::setValues(std::vector<double> values)
{
    m_values = std::move(values);
    m_valueNodes.clear();
}

bool CqDensityChart::customMouseDown(CqEvent event, bool&)
{
    const CqPoint point = event.getMousePoint();
    if (!cqPointInRect(point, m_panel->getRect()))
        return false;
    // Outside the bins the panel gives an empty one, so the test below covers both a miss and a
    // pixel without values.
    const CqDensityChartFrequency bin =
        m_panel->obtainFrequencyAtPt(translatePointToChild(point, m_panel), nullptr);
    if (bin.m_frequency < 1)
        return false;
    m_valueNodes.triggerEventHandler(bin.m_value, event); // may delete the chart
    return true;
}

// State and looks.

void CqDensityChart::setHighlightable(bool highlightable)
{
    CqChart::setHighlightable(highlightable);
    m_panel->setHighlightable(highlightable);
}

void CqDensityChart::setHighlighted(bool highlighted)
{
    CqChart::setHighlighted(highlighted);
    m_panel->setHighlighted(highlighted);
}

std::string CqDensityChart::getLeftLabel() const
{
    return m_bottomLabels->getLeftLabelStr();
}

void CqDensityChart::setLeftLabel(const std::string& text)
{
    m_bottomLabels->setLeftLabelStr(text);
}

std::string CqDensityChart::getRightLabel() const
{
    return m_bottomLabels->getRightLabelStr();
}

void CqDensityChart::setRightLabel(const std::string& text)
{
    m_bottomLabels->setRightLabelStr(text);
}

void CqDensityChart::setBarsBackgroundColor(CqColor color)
{
    m_barsBackgroundColor = color;
    m_panel->setBarsBackgroundColor(color);
}

// Layout.

void CqDensityChart::_customLayout(CqRect rect)
{
    CqRect strip = rect;
    int labelRoom = labelsHeight;
    if (m_chartHeight > 0) {
        strip.height = m_chartHeight;
    } else {
        labelRoom = m_bottomLabels->obtainHeight();
        // Texts that would take the whole height get none of it. Otherwise, of 100 pixels with
        // texts that need 20, the strip keeps 80.
        if (labelRoom >= rect.height)
            labelRoom = 0;
        strip.height -= labelRoom;
    }
    // The panel finds a bin by its pixel offset, hence one for each pixel. A negative width gives
    // none.
    fillBins(std::clamp(strip.width, 0, maxBins));
    m_valueNodes.valuesShown();
    m_panel->setColor(cqStripColor(*this));
    m_panel->setRect(strip);
    m_bottomLabels->setVisible(labelRoom > 0);
    m_bottomLabels->setRect({rect.x, cqMaxY(strip), rect.width, labelRoom});
    m_bottomLabels->setRequireToVerifyLayout(true); // the texts may be others
}

void CqDensityChart::fillBins(int count)
{
    std::vector<CqDensityChartFrequency> bins(m_values.empty() ? 0 : count);
    // With a width of 200, a minimum of 5 and a maximum of 0, the maximum becomes 205 and a bin
    // spans 1. The member itself changes, so the getter returns the new value.
    if (!bins.empty() && m_minValue > m_maxValue)
        m_maxValue = count + m_minValue;
    const double step = (m_maxValue - m_minValue) / count;
    double bound = m_minValue;
    for (CqDensityChartFrequency& bin : bins) {
        bin.m_lowerBound = bound;
        // The sum is this bin's upper bound and then the next one's lower bound, so neighbours
        // meet without a gap.
        bin.m_upperBound = bound += step;
    }
    if (!bins.empty())
        bins.back().m_upperBound = m_maxValue; // the sum may be a trace beside it

    const std::string none;
    for (std::size_t i = 0; i < m_values.size(); ++i)
        if (CqDensityChartFrequency* const bin = findBin(bins, m_values[i]))
            addToBin(*bin, i, i < m_descriptions.size() ? m_descriptions[i] : none);
    m_panel->setFrequency(std::move(bins));
}

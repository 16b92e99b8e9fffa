/*
 * Saves, reads and copies the settings of a gauge, and turns its numbers into places on the scale.
 * One table of fields serves the first three: serializing and deserializing run through it, and a
 * reset picks rows from it by their keys. The numbers come from the inherited data members or,
 * where switched on, from the custom ones. At each layout, initParam() has to run first, since
 * label texts and their places depend on the ratios and on m_isEmpty.
 */
#include "charts/indicator/CqGaugeChart.h"

#include "chart/CqChartLabel.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "serialization/CqFiniteField.h"

#include <algorithm>
#include <utility>

namespace
{

/// What a chart takes over only together with its data.
const std::initializer_list<std::string_view> contentKeys{
    "m_targetCaption",  "m_customTargetValue", "m_targetValueCache", "m_customMaxValue", "m_maxValueCache",
    "m_customMinValue", "m_minValueCache",     "m_dataFormat",       "m_initPartition"};

} // namespace

CqGaugeChart::CqGaugeChart()
    : CqGaugeChartDataUser(this),
      CqPropertyAccessor(this),
      CqHintDelegate(this),
      CqChartDataAction(this),
      m_mainLabel(new CqChartLabel),
      m_maxLabel(new CqChartLabel),
      m_minLabel(new CqChartLabel),
      m_targetLabel(new CqChartLabel),
      m_dataFormat(this, [this] { setRequireToVerifyLayout(true); })
{
    setDataUser(this);
    addWord(m_targetCaption, "Target", ": ");
    addWord(m_valueWord, "Value");
    addWord(m_targetWord, "Target");
    addWord(m_minimumWord, "Minimum");
    addWord(m_maximumWord, "Maximum");
    for (CqChartLabel* label : {m_mainLabel, m_maxLabel, m_minLabel, m_targetLabel})
        addChild(label);
    parts()
        .fixed(m_mainLabel, "m_mainLabel")
        .fixed(m_maxLabel, "m_maxLabel")
        .fixed(m_minLabel, "m_minLabel")
        .fixed(m_targetLabel, "m_targetLabel")
        .pool(m_partitionLabelsPool, "m_partitionLabelsPool");
    m_hintInfo.defaultDirection = CqPosition::BottomRight;
    // styleLabels() writes these names into the text properties at each layout, so they start from
    // the default font's name; empty ones would overwrite it.
    m_fontName = m_targetFontName = m_maxMinFontName = m_partitionLabelFontName =
        m_partitionLabelTextProperty.font.fontName;
}

CqGaugeChart::~CqGaugeChart() {}

// Text.

const CqFields<CqGaugeChart>& CqGaugeChart::fields()
{
    using Chart = CqGaugeChart;
    /// Only the custom partitions in use are in a text.
    constexpr auto first = [](auto Chart::*list) {
        // Works on a copy: the chart's list keeps its eight entries, while the text gets, with 3
        // partitions, the first three.
        return [list](const Chart& chart) {
            auto used = chart.*list;
            used.resize(static_cast<std::size_t>(chart.obtainPipePartition()));
            return used;
        };
    };
    constexpr auto setFirst = [](auto Chart::*list) {
        // Entries beyond the eighth are dropped, and those that the text doesn't bring keep their
        // values, so the list doesn't change its length.
        return [list](Chart& chart, const auto& values) {
            auto& all = chart.*list;
            std::copy_n(values.begin(), std::min(values.size(), all.size()), all.begin());
        };
    };
    // contentKeys, hasMatchingPartitions() and the calls of without() name rows by these keys, so
    // a key renamed here must be renamed there.
    static const CqFields<Chart> rows{
        {"m_mainLabel", &Chart::m_mainLabel},
        {"m_maxLabel", &Chart::m_maxLabel},
        {"m_minLabel", &Chart::m_minLabel},
        {"m_targetLabel", &Chart::m_targetLabel},
        {"m_partitionLabelsPool", &Chart::m_partitionLabelsPool},
        {"m_showPointer", &Chart::m_showPointer},
        {"m_mainDisplay", &Chart::m_mainDisplay},
        {"m_fontColor", &Chart::m_fontColor},
        {"m_fontName", &Chart::m_fontName},
        {"m_fontSize", &Chart::m_fontSize},
        {"m_targetDisplay", &Chart::m_targetDisplay},
        {"m_targetFontColor", &Chart::m_targetFontColor},
        {"m_targetFontSize", &Chart::m_targetFontSize},
        {"m_targetFontName", &Chart::m_targetFontName},
        {"m_targetCaption", &Chart::m_targetCaption},
        {"m_maxMinDisplay", &Chart::m_maxMinDisplay},
        {"m_maxMinFontColor", &Chart::m_maxMinFontColor},
        {"m_maxMinFontName", &Chart::m_maxMinFontName},
        {"m_maxMinFontSize", &Chart::m_maxMinFontSize},
        {"m_customTargetValue", &Chart::m_customTargetValue},
        {"m_targetValueCache", &Chart::m_targetValueCache, cqSetFinite(&Chart::m_targetValueCache)},
        {"m_customMaxValue", &Chart::m_customMaxValue},
        {"m_maxValueCache", &Chart::m_maxValueCache, cqSetFinite(&Chart::m_maxValueCache)},
        {"m_customMinValue", &Chart::m_customMinValue},
        {"m_minValueCache", &Chart::m_minValueCache, cqSetFinite(&Chart::m_minValueCache)},
        {"m_dataFormat", &Chart::m_dataFormat},
        {"m_pipePartition", &Chart::m_pipePartition},
        {"m_pipeBackgroundColor", &Chart::m_pipeBackgroundColor},
        {"m_pipeTargetColor", &Chart::m_pipeTargetColor},
        {"m_pointerColor", &Chart::m_pointerColor},
        {"m_partitionStyle", &Chart::m_partitionStyle},
        {"m_pipeValueMaxColor", &Chart::m_pipeValueMaxColor},
        {"m_pipeValueMiddleColor", &Chart::m_pipeValueMiddleColor},
        {"m_pipeValueMinColor", &Chart::m_pipeValueMinColor},
        {"m_initPartition", &Chart::m_initPartition},
        {"m_customParititonSegment", first(&Chart::m_customParititonSegment),
         setFirst(&Chart::m_customParititonSegment)},
        {"m_customPartitionColor", first(&Chart::m_customPartitionColor),
         setFirst(&Chart::m_customPartitionColor)},
        {"m_partitionLabelDisplay", &Chart::m_partitionLabelDisplay},
        {"m_partitionLabelFontColor", &Chart::m_partitionLabelFontColor},
        {"m_partitionLabelFontName", &Chart::m_partitionLabelFontName},
        {"m_partitionLabelFontSize", &Chart::m_partitionLabelFontSize},
        {"m_pipeWithPercentage", &Chart::m_pipeWithPercentage, cqSetFinite(&Chart::m_pipeWithPercentage)},
        {"m_hintInfo", &Chart::m_hintInfo},
    };
    return rows;
}

void CqGaugeChart::customSerialize()
{
    CqChart::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqGaugeChart::customSerializeTypeID()
{
    return "CqGaugeChart";
}

std::string CqGaugeChart::customSerializeVersion()
{
    return "1.0";
}

bool CqGaugeChart::customDeserialize()
{
    // Lists of unequal length are left out together, since a start could otherwise be paired with
    // a colour that wasn't meant for it.
    static const CqFields<CqGaugeChart> withoutPartitions =
        fields().without({"m_customParititonSegment", "m_customPartitionColor"});
    bool isComplete = CqChart::customDeserialize();
    if (hasDiedInRead())
        return false;
    // The fields are read even where the base class reported a failure; the &= keeps that failure
    // in the result.
    isComplete &= (hasMatchingPartitions() ? fields() : withoutPartitions).deserialize(*this, *this);
    if (m_partitionStyle == CqGaugeChartPartitionStyle::Custom)
        _initCustomPartition();
    // Ratios, label texts and the ring's place are worked out in _customLayout(), so what was just
    // read needs a new layout.
    setRequireToVerifyLayout(true, true);
    return isComplete;
}

/// Starts and colours of the custom partitions come in pairs, or only one of the lists comes.
bool CqGaugeChart::hasMatchingPartitions()
{
    // Reads both lists only to compare their lengths and stores nothing: 3 starts with 2 colours
    // fail, 3 starts without colours pass.
    std::vector<double> starts;
    std::vector<CqColor> colors;
    deserializeVector("m_customParititonSegment", starts);
    deserializeVector("m_customPartitionColor", colors);
    return starts.empty() || colors.empty() || starts.size() == colors.size();
}

// Takes over the looks of another gauge and, for All, its content and custom partitions, too. The
// tooltip's settings are in neither set of rows and stay as they are. Null or a chart of another
// kind changes nothing.
void CqGaugeChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    const auto* const source = dynamic_cast<const CqGaugeChart*>(other);
    if (!source)
        return;
    static const CqFields<CqGaugeChart> contents = fields().only(contentKeys);
    static const CqFields<CqGaugeChart> rest = fields().without(contentKeys);
    static const CqFields<CqGaugeChart> looks =
        rest.without({"m_customParititonSegment", "m_customPartitionColor", "m_hintInfo"});
    looks.copy(*this, *source);
    if (type != CqChartResetType::All)
        return;
    contents.copy(*this, *source);
    setCustomPartitionColor(source->m_customParititonSegment, source->m_customPartitionColor);
}

// Data.

void CqGaugeChart::customReloadData() {}

// The switch alone decides: a custom target counts even where the provider has none, and the
// provider's number is ignored while it is on.
double CqGaugeChart::obtainTargetValueData() const
{
    return m_customTargetValue ? m_targetValueCache : m_targetValue;
}

double CqGaugeChart::obtainMaxValueData() const
{
    return m_customMaxValue ? m_maxValueCache : m_maxValue;
}

double CqGaugeChart::obtainMinValueData() const
{
    return m_customMinValue ? m_minValueCache : m_minValue;
}

void CqGaugeChart::initParam()
{
    // Comes before the early return below, or ratios of earlier data would outlive their scale.
    m_valueRatio = m_targetRatio = -cqMissingNumber;
    const double minimum = obtainMinValueData(), maximum = obtainMaxValueData();
    const double range = maximum - minimum;
    // Equal or reversed ends make no scale, which also keeps ratioOf from dividing by 0. The range
    // has a test of its own because the difference of two huge ends can overflow.
    const bool hasScale = cqIsNumber(minimum) && cqIsNumber(maximum) && cqIsNumber(range) && range > 0.0;
    // A value without a scale still shows as text; without any data from the provider, custom ends
    // alone don't show a gauge.
    m_isEmpty = m_valueCount == 0 || (!hasScale && !cqIsNumber(m_value));
    if (!hasScale || m_isEmpty)
        return;
    const auto ratioOf = [=](double value) { return (value - minimum) / range; };
    // Not clamped, so that a percentage can tell how far the value lies beyond the ends: on a
    // scale from 0 to 200, 250 gives 1.25, which is 125 %.
    if (cqIsNumber(m_value))
        m_valueRatio = ratioOf(m_value);
    // Clamped, unlike the value: a target of 250 on that scale gives 1.0. obtainTargetLabelRect()
    // counts on a ratio from 0 to 1 for its angle.
    if (const double target = obtainTargetValueData(); cqIsNumber(target))
        m_targetRatio = std::clamp(ratioOf(target), 0.0, 1.0);
}

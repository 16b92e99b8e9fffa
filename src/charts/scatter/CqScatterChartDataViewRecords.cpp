/*
 * Turns the provider's records into bubbles and keeps their texts current. A reload counts the
 * records, empties the plot area and adds a point for each: `obtainPlotData` collects what stays
 * the same, such as labels and group paths, then `updatePlotDataTexts` reads the values and writes
 * them as text. That second step also runs alone, over points that exist, when a format or the
 * ticks change. The record number in each point leads back to the provider, so it must be set
 * before any text is made.
 */
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartValueText.h"
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/scatter/CqScatterChartDataView.h"
#include "charts/scatter/CqScatterChartProperty.h"
#include "charts/scatter/CqScatterPlotArea.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <utility>

namespace
{

/// Takes the number that `text` begins with, and makes the text of it, as the ticks of its axis are written.
/// False when there is none.
bool takeNumber(const CqChartDataFormat* format, const CqAxisChartAxisCacheData* axis, std::string& text,
                double& number)
{
    // The number has to be read before `text` is overwritten. If there is none, `number` keeps its
    // former value, and the text is written from that.
    const std::optional<double> found = cqLeadingFiniteNumber(text);
    number = found.value_or(number);
    if (format)
        text = axis ? format->formatNumberInSteps(number, axis->m_axisTickInterval, axis->obtainFirstTick())
                    : format->formatNumber(number);
    return found.has_value();
}

} // namespace

bool CqScatterChartDataView::hasNumbersAlongX() const
{
    // Before the X axis has cache data, X counts as categories.
    return m_xAxisCacheData && m_xAxisCacheData->m_isContinuousAxis;
}

void CqScatterChartDataView::reloadData()
{
    const CqAxisChartDataSource source(m_xyAxisChart ? m_xyAxisChart->getDataUser() : nullptr);
    m_metadata = obtainMetadata(source);
    m_plotArea->clear();
    // Noted together with the texts written below, so that the next layout, which compares the
    // ticks, writes them again only if the axes have changed since.
    m_writtenTicks = obtainTicks();
    // The data volume limits only an axis of numbers. With a volume of 9,000 and 12,000 records,
    // that one gets 9,000 points, while categories get all 12,000.
    const unsigned long long count = hasNumbersAlongX() ? m_metadata.dataVolume : m_metadata.attributeCount;
    if (source)
        for (std::size_t record = 0; record < count; ++record)
            addPointAtAttributeIndex(source, record);
    // From here on, a point's place in the plot area need not be its record number; `m_rawIndex`
    // still is.
    if (!m_metadata.noSizeValues)
        m_plotArea->sortPointsBySizeValue();
}

CqScatterChartMetadata CqScatterChartDataView::obtainMetadata(const CqAxisChartDataSource& source) const
{
    CqScatterChartMetadata metadata;
    if (!source)
        return metadata;
    metadata.attributeCount = cqDataCount(source->obtainAttributeCount(source.user()));
    metadata.groupDataCount = cqDataCount(source->obtainGroupDataCount(source.user(), 0));
    metadata.subGroupDataCount = cqDataCount(source->obtainSubGroupDataCount(source.user(), 0));
    metadata.noSizeValues = cqDataCount(source->obtainZValueCount(source.user())) == 0;
    if (m_scatterChartProperty)
        metadata.dataVolume = m_scatterChartProperty->getDataVolume();
    // Keeps the loop in `reloadData` within the records there are: a volume of 9,000 over 200
    // records becomes 200.
    metadata.dataVolume = std::min(metadata.dataVolume, metadata.attributeCount);
    return metadata;
}

void CqScatterChartDataView::addPointAtAttributeIndex(const CqAxisChartDataSource& source, std::size_t record)
{
    CqScatterPlotData data = obtainPlotData(source, record);
    updatePlotDataTexts(source, data);
    auto point = std::make_unique<CqScatterPoint>(std::move(data));
    point->setColor(obtainPointColor(point->getPlotData())); // first: the page needn't hear of each
    m_plotArea->addPoint(point.release());
}

CqScatterPlotData CqScatterChartDataView::obtainPlotData(const CqAxisChartDataSource& source,
                                                         std::size_t record) const
{
    CqChartDataUser* const user = source.user();
    CqScatterPlotData data;
    if (cqDataCount(source->obtainXValueCount(user)) != 0)
        data.m_xLabel = source->obtainXValueLabel(user, 0);
    // The label is that of the provider's value behind the chart's first series, which need not be
    // the provider's first.
    if (cqDataCount(source->obtainValueCount(user)) != 0)
        data.m_yLabel = source->obtainValueLabel(
            user, source.user()->obtainProviderPath(CqAxisChartType::Scatter, {0}).front());
    if (cqDataCount(source->obtainZValueCount(user)) != 0)
        data.m_sizeLabel = source->obtainZValueLabel(user, 0);
    if (cqDataCount(source->obtainGroupCount(user)) != 0) {
        // Without groups the path stays empty, and `obtainPointColor` falls back to the default
        // colour for paths of fewer than two indexes.
        data.m_groupIndexPath = source->obtainAttributeGroupIndex(user, record);
        data.m_groupLabel = source->obtainGroupLabel(user, 0);
    }
    if (cqDataCount(source->obtainSubGroupCount(user)) != 0) {
        data.m_subGroupIndexPath = source->obtainAttributeSubGroupIndex(user, record);
        data.m_subGroupLabel = source->obtainSubGroupLabel(user, 0);
    }
    data.m_rawIndex = static_cast<long long>(record);
    return data;
}

void CqScatterChartDataView::updatePlotDataTexts(const CqAxisChartDataSource& source,
                                                 CqScatterPlotData& data) const
{
    CqAxisChartDataUser* const user = source.user();
    const auto record = static_cast<std::size_t>(data.m_rawIndex);
    // Validity is decided anew on each call. Without X values, the Y value alone decides. A record
    // that fails keeps its point, but the layout hides it and leaves it out when fitting
    // diameters.
    data.m_isValid = cqDataCount(source->obtainXValueCount(user)) == 0 || updateX(source, data);
    if (cqDataCount(source->obtainValueCount(user)) != 0) {
        // Fetched again each time, because `takeNumber` replaces the text: if 2.46 had been
        // written as 2.5, reading that back would move the bubble.
        data.m_yStrValue = source->obtainAttributeY(user, record, true);
        data.m_isValid &= !source->obtainAttributeYIsNull(user, record)
            && takeNumber(m_yAxisDataFormat, m_yAxisCacheData, data.m_yStrValue, data.m_yValue);
    }
    if (cqDataCount(source->obtainZValueCount(user)) != 0) {
        data.m_sizeStrValue = source->obtainAttributeZ(user, record, true);
        // The result is ignored on purpose of the rule that a size never decides validity: a
        // record without one still has its place. Sizes have no axis here, so no tick steps shape
        // their text.
        if (!source->obtainAttributeZIsNull(user, record))
            takeNumber(m_secondaryYAxisDataFormat, nullptr, data.m_sizeStrValue, data.m_sizeValue);
    }
    // Asked of the data user, not the provider, so that the chart's own way of naming groups
    // applies.
    if (cqDataCount(source->obtainGroupCount(user)) != 0)
        user->obtainFormattedDataWithSortedIndexPath(data.m_groupIndexPath, data.m_groupValue);
    if (cqDataCount(source->obtainSubGroupCount(user)) != 0) {
        data.m_subGroupValue = source->obtainSubGroupData(user, data.m_subGroupIndexPath, true);
        // An empty or null subgroup keeps the provider's text as it is.
        if (!data.m_subGroupValue.empty()
            && !source->obtainSubGroupDataIsNull(user, data.m_subGroupIndexPath))
            data.m_subGroupValue = cqChartNameText(*m_xyAxisChart->getGroupDataFormat(), data.m_subGroupValue,
                                                   source->obtainSubGroupDataType(user, 0),
                                                   source->obtainSubGroupAggregateType(user, 0));
    }
}

/// False for a record that has no place on an axis of numbers.
bool CqScatterChartDataView::updateX(const CqAxisChartDataSource& source, CqScatterPlotData& data) const
{
    CqChartDataUser* const user = source.user();
    const auto record = static_cast<std::size_t>(data.m_rawIndex);
    const bool isNull = source->obtainAttributeXIsNull(user, record);
    data.m_xStrValue = source->obtainAttributeX(user, record, true);
    if (hasNumbersAlongX())
        return !isNull && takeNumber(m_xAxisDataFormat, m_xAxisCacheData, data.m_xStrValue, data.m_xValue);
    // A record without a category stands before the first one, where nobody sees it.
    const CqIndexPath category = source->obtainAttributeXValueIndexIfString(user, record);
    // Categories stand at 1, 2 and so on: a path that ends in 0 gives 1.0, one that ends in 4
    // gives 5.0. That leaves 0.0 for records without any.
    data.m_xValue = category.empty() ? 0.0 : static_cast<double>(category.back()) + 1.0;
    const CqChartDataType type = source->obtainDimensionDataType(user, 0);
    // Null, empty and plain number categories keep the provider's text; others, such as dates, go
    // through the format of the axis.
    if (!isNull && !source->obtainAttributeXIsEmpty(user, record) && type != CqChartDataType::Number
        && m_xAxisDataFormat)
        data.m_xStrValue = cqChartValueText(*m_xAxisDataFormat, data.m_xStrValue, type,
                                            source->obtainDimensionAggregateType(user, 0), {});
    return true;
}

/// The start and the step of those along X, then along Y.
std::array<double, 4> CqScatterChartDataView::obtainTicks() const
{
    // Stands in for an axis without cache data, so that the result can be compared at any time.
    const CqAxisChartAxisCacheData none;
    const CqAxisChartAxisCacheData& x = m_xAxisCacheData ? *m_xAxisCacheData : none;
    const CqAxisChartAxisCacheData& y = m_yAxisCacheData ? *m_yAxisCacheData : none;
    return {x.obtainFirstTick(), x.m_axisTickInterval, y.obtainFirstTick(), y.m_axisTickInterval};
}

void CqScatterChartDataView::dataFormatChanged()
{
    // Noted even if there is no source, or else every layout would find the ticks changed and call
    // this again.
    m_writtenTicks = obtainTicks();
    const CqAxisChartDataSource source(m_xyAxisChart ? m_xyAxisChart->getDataUser() : nullptr);
    if (!source)
        return;
    for (std::size_t i = 0; i < m_plotArea->getNumberOfPoints(); ++i)
        updatePlotDataTexts(source, m_plotArea->getPointAtIndex(i)->getPlotData());
    // The values were read again along with the texts, so bubbles may have to move or hide.
    setRequireToVerifyLayout(true);
}

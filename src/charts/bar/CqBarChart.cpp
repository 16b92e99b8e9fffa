/*
 * Connects the general X/Y chart with what is special to bars: their settings, data user,
 * structure and view. The base calls the overrides to make parts, load data and read or write
 * text, and most of them let the base do its share first. One property object, owned by the chart,
 * serves text, resets and the view, which gets a plain pointer to it. hasGroups decides whether
 * sorted paths, their texts and the legend count groups or values.
 */
#include "charts/bar/CqBarChart.h"

#include "chart/CqDataCount.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisChartLayer.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqBarChartReactions.h"
#include "charts/bar/CqBarChartStructure.h"
#include "serialization/CqFields.h"

namespace
{

/// The settings that the chart's own text has, too.
const CqFields<CqBarChartProperty>& barFields()
{
    // Writing and reading share this list, so a setting left out here is neither written nor read
    // with the chart's own text.
    static const CqFields<CqBarChartProperty> rows =
        CqBarChartProperty::chartFields().without({"m_barColorForNegativeValue"});
    return rows;
}

} // namespace

// Bases are constructed in the order of their declaration, so CqXYAxisChart receives a pointer to
// a data user that isn't constructed yet. It may keep the pointer, but must not call through it in
// its constructor.
CqBarChart::CqBarChart()
    : CqXYAxisChart(static_cast<CqBarChartDataUser*>(this)),
      CqBarChartDataUser(this),
      m_barChartProperty(std::make_unique<CqBarChartProperty>())
{
    listenTo(*m_barChartProperty, cqBarChartReactions);
}

CqBarChart::~CqBarChart() = default;

// Text.

void CqBarChart::customSerializeChartProperties()
{
    CqBarLabelCommands::fields().serialize(*this, m_labelCommands);
    barFields().serialize(*this, *m_barChartProperty);
}

std::string CqBarChart::customSerializeTypeID()
{
    return "CqBarChart";
}

bool CqBarChart::customDeserializeChartProperties()
{
    bool isComplete = CqBarLabelCommands::fields().deserialize(*this, m_labelCommands);
    // With &= this part is read even if the one before was incomplete; && would skip it.
    isComplete &= barFields().deserialize(*this, *m_barChartProperty);
    deserializeHiddenLabels(*m_barChartProperty, "m_bar");
    return isComplete;
}

void CqBarChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    CqXYAxisChart::_customResetProperties(type, other);
    // Another kind of chart, or none, gives null here, and the bars' own settings stay as they
    // are.
    if (auto* const source = dynamic_cast<CqBarChart*>(other))
        m_barChartProperty->customResetProperties(type, source->m_barChartProperty.get());
}

// Parts.

CqAxisChartStructure* CqBarChart::createStructure()
{
    auto* const structure = new CqBarChartStructure(getIsYAxisVertical());
    structure->setIsXAxisReversed(getXAxisUserData()->m_settingFlag3);
    structure->setXAxisProperty(getXAxisProperty());
    structure->setYAxisProperty(getYAxisProperty());
    return structure;
}

void CqBarChart::beforeReloadData()
{
    const auto* const structure = dynamic_cast<CqXYAxisChartStructure*>(getStructure());
    // createStructure copies the flag into the structure, so one made before the flag changed has
    // the old direction and must be replaced.
    if (structure && structure->getIsXAxisReversed() != getXAxisUserData()->m_settingFlag3)
        requestUpdateStructure();
    CqXYAxisChart::beforeReloadData();
}

CqAxisChartBaseLayer* CqBarChart::createDataViewLayer(std::size_t, std::size_t)
{
    // Each call points the member at the newest view.
    m_barDataView = new CqBarChartDataView;
    m_barDataView->setBarChartProperty(m_barChartProperty.get());
    m_barDataView->setIsLastInChart(true);
    return createLayerWithHighlights(m_barDataView, getYAxisProperty());
}

// Data.

void CqBarChart::reloadChartCacheData()
{
    CqXYAxisChart::reloadChartCacheData();
    loadContinuousXAxis(CqAxisChartType::Bar, *m_barChartProperty);
}

/// Bars on a scale of numbers begin and end with the data.
bool CqBarChart::calculateSuitableMinMaxIfNumberData(CqAxisProperty* property)
{
    return property != getXAxisProperty();
}

void CqBarChart::syncValueVisibleMap()
{
    CqXYAxisChart::syncValueVisibleMap();
    // The base brings the list of shown values up to date first, as the commands work on its whole
    // length. Without value names they aren't run.
    if (!getValueNames().empty() && m_labelCommands.execute(m_valueShownList, 0, m_valueShownList.size()))
        forgetMissingValues();
}

CqChartDataPath* CqBarChart::createDataPath()
{
    CqChartDataPath* const path = CqXYAxisChart::createDataPath();
    // A path of another type passes through unchanged.
    if (auto* const axisPath = dynamic_cast<CqAxisChartDataPath*>(path))
        axisPath->m_chartType = CqAxisChartType::Bar;
    return path;
}

bool CqBarChart::hasGroups()
{
    const CqAxisChartDataSource data(this);
    // The order matters: the provider is dereferenced last, once there is data and it is prepared.
    return data && getPreparedData() && findSplitBar(*data.provider());
}

bool CqBarChart::obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths)
{
    return obtainGroupPaths(hasGroups(), paths);
}

bool CqBarChart::obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text)
{
    return obtainGroupOrCategoryText(hasGroups(), path, text);
}

std::vector<CqAxisChartLegendSection> CqBarChart::obtainLegendSections()
{
    const CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(getXAxisProperty());
    const CqAxisChartDataSource data(this);
    // Where values could be stacked and aren't, bars on a scale of numbers show the first one only.
    if (!data
        || (cache && cache->m_isContinuousAxis && canStack(getYAxisProperty())
            && !getYAxisProperty()->getIsStacked()))
        return {};
    const bool isGrouped = hasGroups();
    CqAxisChartLegendSection section;
    section.type = CqAxisChartType::Bar;
    // With groups, the unique ones are counted: a first value split into four gives 4, however
    // many values the chart has.
    section.count = isGrouped ? cqDataCount(data->obtainUniqueGroupDataCount(this))
                              : obtainValueCount(CqAxisChartType::Bar);
    section.hasGroupNames = section.hasGroupColors = isGrouped;
    return {section};
}

/*
 * Runs a waterfall chart by mapping slots on the category axis to categories, their groups and the
 * total. reloadChartCacheData works out the slots from the prepared data and writes their numbers
 * into the axis cache; index lookups, tick labels, label colors and the legend read them
 * afterwards, so they depend on that reload. The settings live in a property object that the
 * constructor connects to tables of reactions, and two tables of fields carry them to and from the
 * chart's text.
 */
#include "charts/bar/CqWaterfallChart.h"

#include "chart/CqChartDataFormat.h"
#include "chart/CqChartValueText.h"
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisChartLayer.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/bar/CqBarChartReactions.h"
#include "charts/bar/CqWaterfallChartDataView.h"
#include "charts/bar/CqWaterfallChartProperty.h"
#include "charts/bar/CqWaterfallChartStructure.h"
#include "foundation/CqColorModels.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <cmath>

namespace
{

/// How much lighter or darker the names of groups are than those of categories.
constexpr double groupShade = 0.2;

using enum CqAxisChartReaction;
// Showing the total needs more than a repaint: it adds or removes a slot, and the number of slots
// is only worked out when the cache is reloaded. Its title just renames something that is already
// there.
constexpr CqAxisChartSettingReaction reactions[] = {
    {"m_barColor", ReloadColors},
    {"m_barColorSeries", ReloadColors},
    {"m_barColorForSubtotal", ReloadColors},
    {"m_barColorForTotal", ReloadColors},
    {"m_waterfallConnectLineColor", ReloadColors},
    {"m_groupValueSortOrder", LayoutChart},
    {"m_showTotalBar", ReloadData},
    {"m_barTitleForTotal", RenameGroups},
    {"m_usePositiveNegativeColor", ChangeLegend},
};

/// The bar's settings that the chart's own text has, too.
const CqFields<CqBarChartProperty>& barFields()
{
    // Writing and reading share this table, so a field left out here is missing from both.
    static const CqFields<CqBarChartProperty> rows =
        CqBarChartProperty::chartFields().without({"m_barLabelContains"});
    return rows;
}

} // namespace

CqWaterfallChart::CqWaterfallChart()
    : CqXYAxisChart(static_cast<CqWaterfallChartDataUser*>(this)),
      CqWaterfallChartDataUser(this),
      m_waterfallChartProperty(std::make_unique<CqWaterfallChartProperty>())
{
    addWord(m_subtotalWord, "Subtotal");
    addWord(m_increaseWord, "Increase");
    addWord(m_decreaseWord, "Decrease");
    addWord(m_changeWord, "change");
    // Two tables listen to the same property: the one for bar charts in general and the one above
    // for what only this chart has.
    listenTo(*m_waterfallChartProperty, cqBarChartReactions);
    listenTo(*m_waterfallChartProperty, reactions);
}

CqWaterfallChart::~CqWaterfallChart() = default;

// Text.

std::string CqWaterfallChart::customSerializeTypeID()
{
    return "CqWaterfallChart";
}

void CqWaterfallChart::customSerializeChartProperties()
{
    barFields().serialize(*this, *m_waterfallChartProperty);
    CqWaterfallChartProperty::waterfallFields().serialize(*this, *m_waterfallChartProperty);
}

bool CqWaterfallChart::customDeserializeChartProperties()
{
    // Kept in a variable so that the second table is read even if the first one was incomplete.
    const bool isComplete = barFields().deserialize(*this, *m_waterfallChartProperty);
    return CqWaterfallChartProperty::waterfallFields().deserialize(*this, *m_waterfallChartProperty)
        && isComplete;
}

void CqWaterfallChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    CqXYAxisChart::_customResetProperties(type, other);
    // From a chart of another kind, only what the base class handles is taken over; the bar
    // settings stay.
    if (auto* const source = dynamic_cast<CqWaterfallChart*>(other))
        m_waterfallChartProperty->customResetProperties(type, source->m_waterfallChartProperty.get());
}

// Parts.

CqAxisChartStructure* CqWaterfallChart::createStructure()
{
    auto* const structure = new CqWaterfallChartStructure(getIsYAxisVertical());
    structure->setXAxisProperty(getXAxisProperty());
    structure->setYAxisProperty(getYAxisProperty());
    return structure;
}

CqAxisChartBaseLayer* CqWaterfallChart::createDataViewLayer(std::size_t, std::size_t)
{
    auto* const view = new CqWaterfallChartDataView;
    view->setWaterfallChart(this);
    view->setIsLastInChart(true);
    return createLayerWithHighlights(view, getYAxisProperty());
}

// Settings.

/// Groups and the total have their names on the axis, too.
void CqWaterfallChart::groupAxisDataFormatUpdated()
{
    // An axis without a tick label view is skipped.
    for (CqAxis* axis : obtainAxesByAxisProperty(getXAxisProperty())) {
        if (CqAxisTickLabelView* const view = obtainAxisTickLabelViewByAxis(axis))
            view->reloadData();
    }
    CqXYAxisChart::groupAxisDataFormatUpdated();
}

// Slots.

void CqWaterfallChart::reloadChartCacheData()
{
    CqXYAxisChart::reloadChartCacheData();
    // Emptied before the early return, so that a reload without data does not leave the slots of
    // the previous data behind.
    m_slots = {};
    CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(getXAxisProperty());
    const CqAxisChartDataSource data(this);
    if (!getPreparedData() || !cache || !data)
        return;
    m_slots = obtainSlots(*data.provider());
    // Has to be set before count() is asked, because the total stands on a slot of its own.
    m_slots.hasTotal = m_waterfallChartProperty->getShowTotalBar();
    cache->m_categoryCount = m_slots.count();
    // With 3 groups, a category takes 4 slots: one for each group and one for the category itself.
    cache->m_groupLength = m_slots.groupCount + 1;
    cache->m_firstGroupEnd = m_slots.areChanges ? 0 : m_slots.groupCount;
}

bool CqWaterfallChart::obtainDimensionGroupDataIndexByAxisIndex(std::size_t slot, std::size_t& category,
                                                                std::int64_t& group, std::size_t& rest)
{
    // The outputs are filled in whatever the slot is, so the result has to be checked: false means
    // the total, which belongs to no category. A negative group means the category itself.
    const CqWaterfallSlots::Place place = m_slots.placeOf(slot);
    category = place.category;
    group = place.group;
    rest = place.rest;
    return place.isCategory;
}

std::size_t CqWaterfallChart::obtainAxisIndexByDimensionGroupDataIndex(std::size_t category,
                                                                       std::int64_t group)
{
    return m_slots.slotOf(category, group);
}

bool CqWaterfallChart::obtainPreviousDimensionDataIndex(std::size_t category, std::size_t& previous)
{
    return m_slots.findPrevious(category, previous);
}

// Texts.

std::string CqWaterfallChart::obtainTotalTitle() const
{
    // The axis and the legend both take the name from here, so they agree on the fallback to the
    // chart's own word when no title is set.
    const std::string title = m_waterfallChartProperty->getBarTitleForTotal();
    return title.empty() ? getTotalWord() : title;
}

std::string CqWaterfallChart::obtainFormattedStringForGroup(CqAxisChartDataProvider* provider,
                                                            CqAxisChartDataUser* user,
                                                            const std::string& text)
{
    return cqChartNameText(*getGroupDataFormat(), text, provider->obtainGroupDataType(user, 0),
                           provider->obtainGroupAggregateType(user, 0));
}

std::string CqWaterfallChart::obtainSlotText(std::size_t slot)
{
    // Three kinds of slots are told apart in turn: the total, the category itself with a negative
    // group, and a single group. The total has to go first, as the lookups that follow need a real
    // category.
    const CqWaterfallSlots::Place place = m_slots.placeOf(slot);
    if (!place.isCategory)
        return obtainTotalTitle();
    if (place.group < 0) {
        std::string text = obtainDimensionDataLabelForIndexPath({place.category});
        // A blank name is kept where there are several categories. With just one, the name of the
        // value takes its place further down, so that the lone bar is not left without a label.
        if (!text.empty() || m_slots.categoryCount > 1)
            return text;
    }
    const CqAxisChartDataSource data(this);
    if (!data)
        return {};
    if (place.group < 0)
        return obtainValueLabel(CqAxisChartType::Bar, m_slots.value);
    const auto group = static_cast<std::size_t>(place.group);
    // The path names value, category and group. Where the datum at this path is generated, the
    // name is looked up by the group's index alone, otherwise by the full path.
    const CqIndexPath path = obtainProviderPath(CqAxisChartType::Bar, {m_slots.value, place.category, group});
    return obtainFormattedStringForGroup(data.provider(), this,
                                         data->obtainValueDataIsGenerated(this, path)
                                             ? data->obtainUniqueGroupData(this, group, true)
                                             : data->obtainGroupData(this, path, true));
}

void CqWaterfallChart::axisTickLabelViewObtainTickLabel(CqAxisTickLabelView* view, double value,
                                                        std::string& text)
{
    const CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(getXAxisProperty());
    // Axis values count slots from 1: 1.0 is slot 0 and 3.0 is slot 2. A value between 0 and 1,
    // such as 0.5, would give -1 and is raised to slot 0 before the cast to an unsigned type.
    // Outside of the range the text stays unchanged, and other axes or a continuous one are left
    // to the base class.
    if (view->getAxis()->getAxisProperty() != getXAxisProperty() || !cache || cache->m_isContinuousAxis)
        CqXYAxisChart::axisTickLabelViewObtainTickLabel(view, value, text);
    else if (value > 0.0 && value <= static_cast<double>(cache->m_categoryCount) && getPreparedData())
        text = obtainSlotText(static_cast<std::size_t>(std::max(std::floor(value - 1.0), 0.0)));
}

bool CqWaterfallChart::axisTickLabelViewObtainTickLabelColor(CqAxisTickLabelView* view, double value,
                                                             CqColor& color)
{
    // Only names of groups get another color. The negated comparison turns away NaN as well, which
    // must not reach the cast.
    if (view->getAxis()->getAxisProperty() != getXAxisProperty() || !(value >= 1.0)
        || value > static_cast<double>(m_slots.count())
        || m_slots.placeOf(static_cast<std::size_t>(value - 1.0)).group < 0)
        return false;
    double hue = 0.0;
    double saturation = 0.0;
    double lightness = 0.0;
    cqColorToHSL(color, hue, saturation, lightness);
    // Shifts towards the middle of the scale, so the difference shows on dark and on light colors:
    // 0.3 becomes 0.5, 0.8 becomes 0.6, and black and white become 0.2 and 0.8. Exactly 0.5 counts
    // as dark and becomes 0.7.
    lightness += lightness > 0.5 ? -groupShade : groupShade;
    color = cqHSLToColor(hue, saturation, std::clamp(lightness, 0.0, 1.0));
    return true;
}

bool CqWaterfallChart::obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths)
{
    const CqAxisChartDataSource data(this);
    // The data source is tested first, because the count is read through it; without data the
    // answer is that of an ungrouped chart.
    return obtainGroupPaths(data && cqDataCount(data->obtainGroupCount(this)) == 1, paths);
}

bool CqWaterfallChart::obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text)
{
    const CqAxisChartDataSource data(this);
    return obtainGroupOrCategoryText(data && cqDataCount(data->obtainGroupCount(this)) > 0, path, text);
}

std::vector<CqAxisChartLegendSection> CqWaterfallChart::obtainLegendSections()
{
    const CqWaterfallChartProperty& property = *m_waterfallChartProperty;
    CqAxisChartLegendSection totals;
    // Subtotals take precedence: a grouped chart lists their color here and not that of the total,
    // even if the total is shown.
    if (m_slots.isGrouped)
        totals.ownEntries = {{m_subtotalWord, property.getBarColorForSubtotal()}};
    else if (property.getShowTotalBar())
        totals.ownEntries = {{obtainTotalTitle(), property.getBarColorForTotal()}};
    totals.count = totals.ownEntries.size();

    CqAxisChartLegendSection steps;
    // With colors by sign, the legend explains rise and fall, not groups or values, and it appears
    // even for a single value since there are two colors to tell apart.
    if (property.getUsePositiveNegativeColor()) {
        steps.ownEntries = {{m_increaseWord, property.getBarColor()},
                            {m_decreaseWord, property.getBarColorForNegativeValue()}};
        steps.count = steps.ownEntries.size();
        return {steps, totals};
    }
    steps.type = CqAxisChartType::Bar;
    // Grouped data with 3 groups give 3 entries with the groups' names and colors, followed by the
    // one for subtotals. Ungrouped data give one entry for each bar value.
    steps.count = m_slots.isGrouped ? m_slots.groupCount : obtainValueCount(CqAxisChartType::Bar);
    steps.hasGroupNames = steps.hasGroupColors = m_slots.isGrouped;
    if (steps.count == 1)
        return {}; // all steps look the same, and the total has its name on the axis
    return {steps, totals};
}

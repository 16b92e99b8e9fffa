#include "charts/bar/CqTornadoChart.h"

#include "chart/CqChartLabel.h"
#include "chart/CqChartResetType.h"
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisChartLayer.h"
#include "charts/axis/CqAxisChartLegendSection.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/axis/CqXYAxisGridLayer.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqTornadoChartDataView.h"
#include "charts/bar/CqTornadoChartProperty.h"
#include "charts/bar/CqTornadoChartStructure.h"
#include "foundation/CqGeometry.h"
#include "render/CqLayoutHelper.h"
#include "serialization/CqFields.h"
#include "widgets/CqLegend.h"

#include <algorithm>
#include <cmath>

namespace
{

/// Pixels at the left for what sticks out of the last label. At the right, charts keep room for a
/// scroll bar.
constexpr int tickLabelRoom = 10;

using enum CqAxisChartReaction;
constexpr CqAxisChartSettingReaction reactions[] = {
    {"m_xAxisPosition", ReloadData},
    {"m_stackedBarStyle", ReloadData},
    {"m_stackedBarStyleMinValue", ReloadData},
    {"m_stackedGrayBarColor", ReloadColors},
};

constexpr const char* otherKindsKey = "m_hasStackingOfOtherKinds";
constexpr const char* hostMinValueKey = "m_isStackedBarStyleMinValueHosts";
/// Texts without defaults lack what the right side has of a new one.
constexpr const char* apartKey = "m_isApart_YAXIS_SECONDARY";

/// A table for each row. Like those, they are never destroyed.
const std::vector<CqFields<CqAxisProperty>>& splitUp(const CqFields<CqAxisProperty>& fields)
{
    auto& rows = *new std::vector<CqFields<CqAxisProperty>>;
    fields.forEachKey([&](const std::string& key) { rows.push_back(fields.only({key})); });
    return rows;
}

/// Setters tell only of changes.
bool haveSame(const CqFields<CqAxisProperty>& settings, const CqAxisProperty& a, const CqAxisProperty& b)
{
    bool isSame = true;
    CqAxisProperty copy = a;
    copy.setUpdatedEvent([&isSame](const std::string&) { isSame = false; });
    settings.assign(copy, b);
    return isSame;
}

} // namespace

CqTornadoChart::CqTornadoChart()
    : m_secondaryYAxisProperty(std::make_unique<CqAxisProperty>()),
      m_tornadoChartProperty(std::make_unique<CqTornadoChartProperty>()),
      m_knownScale(std::make_unique<CqAxisProperty>())
{
    getXAxisProperty()->setShowAxis(false);
    getYAxisProperty()->setIsStacked(true);
    m_secondaryYAxisProperty->setShowAxis(false);
    m_secondaryYAxisProperty->setShowGridLine(true);
    m_secondaryYAxisProperty->setShowTickLabels(true);
    m_secondaryYAxisProperty->setIsStacked(true);
    listenTo(*m_tornadoChartProperty, reactions);
    listenToSides();
}

CqTornadoChart::~CqTornadoChart() = default;

// Text.

std::string CqTornadoChart::customSerializeTypeID()
{
    return "CqTornadoChart";
}

/// Of the settings of the second side, those that all texts have.
const CqFields<CqAxisProperty>& CqTornadoChart::secondaryTitleKeys()
{
    static const CqFields<CqAxisProperty> keys =
        axisFields("_YAXIS_SECONDARY")
            .only({"m_axisTitleValue_YAXIS_SECONDARY", "m_axisDefaultTitleValue_YAXIS_SECONDARY"});
    return keys;
}

/// What both sides read of the settings of the first one. Older texts have no others. Range and ticks are shared by
/// whoever sets them.
const CqFields<CqAxisProperty>& CqTornadoChart::sharedAxisKeys()
{
    static const CqFields<CqAxisProperty> keys = axisFields("_YAXIS").without(
        {"m_axisTickLabelRotationType_YAXIS", "m_axisTitleValue_YAXIS", "m_axisDefaultTitleValue_YAXIS",
         "m_autoAxisRange_YAXIS", "m_customMinAxisValue_YAXIS", "m_customMaxAxisValue_YAXIS",
         "m_customAxisRange_YAXIS", "m_autoAxisTicks_YAXIS", "m_customAxisTickInterval_YAXIS",
         "m_customAxisTickIntervalFor100PercentStacked_YAXIS", "m_axisPossibleTickCount_YAXIS",
         "m_customAxisTicks_YAXIS"});
    return keys;
}

/// These hold for both sides, whatever older texts say of the second one.
const CqFields<CqAxisProperty>& CqTornadoChart::stackingKeys()
{
    static const CqFields<CqAxisProperty> keys =
        axisFields("_YAXIS").only({"m_isStacked_YAXIS", "m_is100PercentStacked_YAXIS"});
    return keys;
}

void CqTornadoChart::customSerializeChartProperties()
{
    shareSettings();
    CqBarChart::customSerializeChartProperties();
    CqTornadoChartProperty::tornadoFields().serialize(*this, *m_tornadoChartProperty);
    if (m_tornadoChartProperty->isStackedBarStyleMinValueHosts())
        serializeValue(hostMinValueKey, true);
    customSerializeAxisProperty(m_secondaryYAxisProperty.get(), "_YAXIS_SECONDARY");
    const auto [left, right] = sides();
    if (!right->hasScaleOf(*left) || !haveSame(sharedAxisKeys(), *left, *right))
        serializeValue(apartKey, true);
    if (m_hasStackingOfOtherKinds)
        serializeValue(otherKindsKey, true);
}

bool CqTornadoChart::customDeserializeChartProperties()
{
    static const CqFields<CqTornadoChartProperty> settings =
        CqTornadoChartProperty::tornadoFields().without({"m_stackedBarStyleMinValue"});
    if (readsWholeText())
        deserializeScales();
    bool isComplete = CqBarChart::customDeserializeChartProperties();
    isComplete &= settings.deserialize(*this, *m_tornadoChartProperty);
    if (double minValue = 0.0; deserializeDouble("m_stackedBarStyleMinValue", minValue)) {
        bool isHosts = !readsWholeText(); // a write by key path
        deserializeValue(hostMinValueKey, isHosts);
        m_tornadoChartProperty->restoreStackedBarStyleMinValue(minValue, isHosts);
    } else {
        isComplete = false;
    }
    isComplete &= deserializeSharedAxisKeys();
    isComplete &= secondaryTitleKeys().deserialize(*this, *m_secondaryYAxisProperty);
    customDeserializeAxisProperty(m_secondaryYAxisProperty.get(), "_YAXIS_SECONDARY");
    stackingKeys().deserialize(*this, *m_secondaryYAxisProperty);
    if (readsWholeText())
        m_hasStackingOfOtherKinds = false;
    deserializeValue(otherKindsKey, m_hasStackingOfOtherKinds);
    return isComplete;
}

/// A single setting goes only to a right side that had the same as the left one.
bool CqTornadoChart::deserializeSharedAxisKeys()
{
    static const auto& settings = splitUp(sharedAxisKeys());
    const auto [left, right] = sides();
    bool isApart = false;
    deserializeValue(apartKey, isApart);
    CqAxisProperty read = *left;
    bool isComplete = true;
    for (const CqFields<CqAxisProperty>& setting : settings) {
        if (!setting.deserialize(*this, read))
            isComplete = false;
        else if (readsWholeText() ? !isApart : haveSame(setting, *left, *right))
            setting.assign(*right, read);
    }
    return isComplete;
}

/// A whole text has a scale for each side, which may differ, or that of bars for both.
void CqTornadoChart::deserializeScales()
{
    bool value = false;
    const bool hasBoth =
        deserializeValue(apartKey, value) || deserializeValue("m_autoAxisRange_YAXIS_SECONDARY", value);
    runAfterRead([this, hasBoth] {
        const auto [left, right] = sides();
        *m_knownScale = *left;
        if (!hasBoth)
            right->shareScale(*left);
    });
}

void CqTornadoChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    CqBarChart::_customResetProperties(type, other);
    auto* const chart = dynamic_cast<CqXYAxisChart*>(other);
    if (auto* const source = dynamic_cast<CqTornadoChart*>(other)) { // maybe a host's own kind
        getXAxisProperty()->setShowAxis(source->getXAxisProperty()->getShowAxis());
        if (type == CqChartResetType::All) {
            getYAxisProperty()->setIsStacked(source->getYAxisProperty()->getIsStacked());
            m_hasStackingOfOtherKinds = source->m_hasStackingOfOtherKinds;
        }
        m_secondaryYAxisProperty->customResetProperties(type, source->m_secondaryYAxisProperty.get());
        m_tornadoChartProperty->customResetProperties(type, source->m_tornadoChartProperty.get());
    } else if (chart) {
        // Both sides look alike, as after a text.
        const std::string title = m_secondaryYAxisProperty->getTitleValue();
        m_secondaryYAxisProperty->customResetProperties(type, chart->getYAxisProperty());
        m_secondaryYAxisProperty->setTitleValue(title);
        // Side by side is only the default of others, as piles are here.
        if (type == CqChartResetType::All) {
            m_hasStackingOfOtherKinds = chart->getIsStackedOfOtherKinds();
            for (CqAxisProperty* side : sides())
                side->setIsStacked(true);
        }
    }
}

// Parts.

CqAxisChartStructure* CqTornadoChart::createStructure()
{
    auto* const structure = new CqTornadoChartStructure(m_tornadoChartProperty->getXAxisPosition());
    structure->setIsXAxisReversed(getXAxisUserData()->m_settingFlag3);
    structure->setXAxisProperty(getXAxisProperty());
    structure->setYAxisProperty(getYAxisProperty());
    structure->setSecondaryYAxisProperty(m_secondaryYAxisProperty.get());
    return structure;
}

CqTornadoChartStructure* CqTornadoChart::getTornadoStructure() const
{
    return dynamic_cast<CqTornadoChartStructure*>(getStructure());
}

void CqTornadoChart::beforeReloadData()
{
    const CqTornadoChartStructure* const structure = getTornadoStructure();
    if (structure && structure->getXAxisPosition() != m_tornadoChartProperty->getXAxisPosition())
        requestUpdateStructure();
    CqBarChart::beforeReloadData();
}

CqAxisChartBaseLayer* CqTornadoChart::createGridLayer(std::size_t row, std::size_t column)
{
    CqAxisChartBaseLayer* const layer = CqBarChart::createGridLayer(row, column);
    auto* const grid = dynamic_cast<CqXYAxisGridLayer*>(layer);
    if (!grid || getTornadoStructure()->obtainSide(column) != 1)
        return layer;
    const std::vector<CqAxis*> axes = obtainAxesByAxisProperty(m_secondaryYAxisProperty.get());
    CqAxis* const axis = axes.empty() ? nullptr : axes.front();
    grid->setYAxis(axis);
    grid->setYAxisTickLabelView(obtainAxisTickLabelViewByAxis(axis));
    return layer;
}

CqAxisChartBaseLayer* CqTornadoChart::createDataViewLayer(std::size_t, std::size_t column)
{
    const int side = getTornadoStructure()->obtainSide(column);
    if (side < 0)
        return new CqAxisChartLayer;
    auto* const view = new CqTornadoChartDataView;
    view->setBarChartProperty(getBarChartProperty());
    view->setSide(side, m_tornadoChartProperty.get());
    return createLayerWithHighlights(view, side == 0 ? getYAxisProperty() : m_secondaryYAxisProperty.get());
}

/// The second side has the texts of the first one.
CqAxisChart::AxisFormats CqTornadoChart::obtainAxisPropertiesWithLinkedDataFormats()
{
    AxisFormats axes = CqBarChart::obtainAxisPropertiesWithLinkedDataFormats();
    axes.emplace(m_secondaryYAxisProperty.get(), getYAxisDataFormat());
    return axes;
}

std::array<CqAxisProperty*, 2> CqTornadoChart::sides() const
{
    return {getYAxisProperty(), m_secondaryYAxisProperty.get()};
}

/// Which one the figures are of. None: they are names.
std::optional<std::size_t> CqTornadoChart::findSide(const CqAxisTickLabelView& figures) const
{
    return findSide(figures.getAxis()->getAxisProperty());
}

std::optional<std::size_t> CqTornadoChart::findSide(const CqAxisProperty* property) const
{
    for (std::size_t side = 0; side < sides().size(); ++side)
        if (sides()[side] == property)
            return side;
    return std::nullopt;
}

// Settings.

/// Also while the chart itself doesn't: what is set at a side holds from then on, before the first load, too.
void CqTornadoChart::listenToSides()
{
    for (CqAxisProperty* side : sides())
        side->setUpdatedEvent([this](const std::string&) { runAfterRead([this] { shareSettings(); }); });
}

void CqTornadoChart::resetPropertyUpdatedEvents()
{
    CqBarChart::resetPropertyUpdatedEvents();
    listenToSides();
}

/// Gives both sides what has been set at one of them since they last agreed. False: nothing has. Whoever puts a copy in
/// place of a side's settings tells nobody: so this is asked at other times, too.
bool CqTornadoChart::shareSettings()
{
    shareScale();
    using P = CqAxisProperty;
    const bool isShared = share(m_isStacked, &P::getIsStacked, &P::setIsStacked);
    return share(m_is100PercentStacked, &P::getIs100PercentStacked, &P::setIs100PercentStacked) || isShared;
}

/// Bars of one length would mean two numbers. A right side with a range of its own has it from the host, but other
/// ticks are no other range.
void CqTornadoChart::shareScale()
{
    const auto [left, right] = sides();
    if (left->hasScaleOf(*m_knownScale))
        return;
    const bool hadScale = right->hasScaleOf(*m_knownScale), hadRange = right->hasRangeOf(*m_knownScale);
    *m_knownScale = *left;
    if (hadScale)
        right->shareScale(*left);
    else if (hadRange)
        right->shareRange(*left);
}

bool CqTornadoChart::share(bool& agreed, bool (CqAxisProperty::*get)() const,
                           void (CqAxisProperty::*set)(bool))
{
    const auto [first, second] = sides();
    const bool value = (first->*get)() == agreed ? (second->*get)() : !agreed;
    if (std::exchange(agreed, value) == value)
        return false;
    for (CqAxisProperty* side : sides())
        if ((side->*get)() != value) // one that takes over settings tells of each, and would lead here again
            (side->*set)(value);
    return true;
}

void CqTornadoChart::beforeSettingsAreTakenOver()
{
    shareSettings();
}

bool CqTornadoChart::getIsStackedOfOtherKinds()
{
    const CqAxisProperty* const left = getYAxisProperty();
    return left->getIsStacked()
        && (m_hasStackingOfOtherKinds || (left->getIs100PercentStacked() && canStack(left)));
}

void CqTornadoChart::setUpPropertyUpdatedEvents()
{
    shareSettings();
    CqBarChart::setUpPropertyUpdatedEvents();
}

void CqTornadoChart::axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key)
{
    CqBarChart::axisPropertyEventUpdated(property, key);
    runAfterRead([this] { // a whole text has both sides
        if (shareSettings())
            reloadData(); // the room for piles is worked out with the data
    });
}

// Layout.

void CqTornadoChart::_customLayout(CqRect rect)
{
    if (getTornadoChartProperty()->getXAxisPosition() != CqPosition::Left) {
        rect.x += tickLabelRoom;
        rect.width -= tickLabelRoom;
    }
    _updateAxesAndTickLabelViews(); // where the sides begin
    updateMiddle();
    m_hidesNamesOfSides = !hasRoomForNamesOfSides(rect.height);
    const CqRect legend = m_chartLegend->getRect();
    layoutSides(rect);
    if (updateMiddle()) {               // names have found room there, or lost it
        m_chartLegend->setRect(legend); // which may have given way
        layoutSides(rect);
    }
}

void CqTornadoChart::layoutSides(CqRect rect)
{
    forgetRoomBehindSides();
    CqBarChart::_customLayout(rect);
}

/// Each side would go on from the room that the other one needed in the last layout.
void CqTornadoChart::forgetRoomBehindSides()
{
    for (CqAxisProperty* side : sides())
        for (CqAxis* axis : obtainAxesByAxisProperty(side))
            if (CqAxisTickLabelView* const figures = obtainAxisTickLabelViewByAxis(axis)) {
                figures->setSharesRoomAtEnd(true);
                axisTickLabelViewRequestExtraLengthAtTheEnd(figures, 0.0);
            }
}

/// Without names between the sides, their first figures stand at one place. One does for both where they are
/// the same, and neither tells anything where they differ. True: figures have changed, and need other room.
bool CqTornadoChart::updateMiddle()
{
    CqAxisTickLabelView* const names = obtainAxisTickLabelViewByAxis(m_xAxis);
    const bool areNamesBetween =
        m_tornadoChartProperty->getXAxisPosition() == CqPosition::Center && (!names || names->getVisible());
    const bool doTouch = !areNamesBetween && std::ranges::all_of(sides(), &CqAxisProperty::getShowTickLabels);
    const CqAxisChartAxisCacheData* const first = obtainAxisCacheData(getYAxisProperty());
    const CqAxisChartAxisCacheData* const second = obtainAxisCacheData(m_secondaryYAxisProperty.get());
    const bool doDiffer = first && second && first->obtainFirstTick() != second->obtainFirstTick();
    const std::array hidden{doTouch && doDiffer, doTouch};
    if (std::exchange(m_hideFirstFigures, hidden) == hidden)
        return false;
    for (CqAxisProperty* side : sides())
        for (CqAxis* axis : obtainAxesByAxisProperty(side))
            if (CqAxisTickLabelView* const figures = obtainAxisTickLabelViewByAxis(axis))
                figures->reloadData();
    return true;
}

/// The host hasn't asked for them: the names of the rows come first.
bool CqTornadoChart::hasRoomForNamesOfSides(int height)
{
    constexpr double leastParts = 5.0; // of the height, one of which they may take
    constexpr double leastRow = 0.7;   // lines, for a name to show
    const double title = cqLineHeight(getYAxisProperty()->getTitleProperty());
    if (height < leastParts * title)
        return false;
    const CqAxisChartAxisCacheData* const rows = obtainAxisCacheData(getXAxisProperty());
    CqAxisTickLabelView* const names = obtainAxisTickLabelViewByAxis(m_xAxis);
    if (!rows || !names || getBarChartProperty()->getDataDensity() != CqChartDataDensity::Compact)
        return true; // else, rows scroll
    const double line = cqLineHeight(names->getLabelTextProperty());
    return height - title - line >= leastRow * line * static_cast<double>(rows->m_categoryCount);
}

std::string CqTornadoChart::obtainDefaultTitle(CqAxisProperty* property)
{
    return m_hidesNamesOfSides && findSide(property) ? CqBarChart::obtainDefaultTitle(property)
                                                     : obtainNameOfSide(property);
}

std::string CqTornadoChart::obtainNameOfSide(CqAxisProperty* property)
{
    const std::string title = CqBarChart::obtainDefaultTitle(property);
    const std::optional<std::size_t> side = findSide(property);
    const bool needsName = title.empty() && side && getPreparedData() && canStack(property);
    return needsName ? obtainValueLabel(CqAxisChartType::Bar, *side) : title;
}

/// Above the names, the title stands in the middle between the sides.
void CqTornadoChart::customLayoutTitle(CqAxisProperty* property, CqAxis* axis, CqAxisChartBaseLayer* layer,
                                       CqChartLabel* label, CqPosition position, bool rotated)
{
    CqBarChart::customLayoutTitle(property, axis, layer, label, position, rotated);
    CqAxisTickLabelView* const names = obtainAxisTickLabelViewByAxis(m_xAxis);
    if (axis != m_xAxis || !names || position != CqPosition::Top)
        return;
    const CqRect place = translateRect(names->getRect(), names->getParent(), label->getParent());
    CqRect rect = label->getRect();
    rect.x = place.x + place.width / 2 - rect.width / 2;
    label->setRect(cqShiftAndBoundInRect(layer->getContentRect(), rect));
}

void CqTornadoChart::axisTickLabelViewObtainTickLabel(CqAxisTickLabelView* view, double value,
                                                      std::string& text)
{
    CqBarChart::axisTickLabelViewObtainTickLabel(view, value, text);
    const std::optional<std::size_t> side = findSide(*view);
    const CqAxisChartAxisCacheData* const scale = obtainAxisCacheData(view->getAxis()->getAxisProperty());
    const bool isFirst = scale && value < scale->m_axisMinValue + scale->m_axisTickInterval / 2.0;
    if (side && m_hideFirstFigures[*side] && isFirst)
        text.clear();
}

bool CqTornadoChart::axisTickLabelViewShouldConsiderStartEndLabelLength(CqAxisTickLabelView* view,
                                                                        bool& atEnd)
{
    if (!findSide(*view))
        return false;
    atEnd = true;
    return true;
}

void CqTornadoChart::axisTickLabelViewRequestExtraLengthAtTheEnd(CqAxisTickLabelView* view, double length)
{
    const std::optional<std::size_t> side = findSide(*view);
    if (!side) {
        CqBarChart::axisTickLabelViewRequestExtraLengthAtTheEnd(view, length);
        return;
    }
    m_roomBehindSides[*side] = length;
    for (CqAxisProperty* property : sides()) {
        for (CqAxis* axis : obtainAxesByAxisProperty(property))
            axis->setExtraLength(view->getExtraLengthKey(), std::ranges::max(m_roomBehindSides));
    }
}

// Data.

/// Only both sides with groups have piles. Elsewhere each bar stands alone. True also while nobody can tell.
bool CqTornadoChart::canStack(const CqAxisProperty*)
{
    const CqAxisChartDataSource data(this);
    return !data || !getPreparedData()
        || (findGroupedBar(*data.provider()) && obtainValueCount(CqAxisChartType::Bar) >= 2);
}

void CqTornadoChart::customPrepareDataForYAxis(CqChartDataProvider* dataProvider)
{
    CqBarChart::customPrepareDataForYAxis(dataProvider);
    auto* const provider = dynamic_cast<CqAxisChartDataProvider*>(dataProvider);
    const std::size_t barCount = obtainValueCount(CqAxisChartType::Bar);
    if (!provider || barCount == 0)
        return;
    double lowest = 0.0;
    double highest = 0.0;
    // Alone, a value has one group at each side, and no piles.
    const auto hasSide = [&](const CqIndexPath& path) {
        const int group = barCount == 1 ? provider->obtainUniqueGroupDataIndex(this, path) : 0;
        return 0 <= group && group < static_cast<int>(sides().size());
    };
    for (const std::size_t value : getYAxisUserData()->m_valueIndexes.at(CqAxisChartType::Bar)) {
        const bool isGrouped = isValueSplit(*provider, value);
        const std::size_t categoryCount = cqDataCount(provider->obtainDimensionDataCount(this, value));
        for (std::size_t category = 0; category < categoryCount; ++category) {
            const std::size_t count =
                isGrouped ? cqDataCount(provider->obtainGroupDataCount(this, category)) : 1;
            double negative = 0.0;
            double positive = 0.0;
            for (std::size_t i = 0; i < count; ++i) {
                const CqIndexPath path =
                    isGrouped ? CqIndexPath{value, category, i} : CqIndexPath{value, category};
                if ((path.size() == 3 && !hasSide(path)) || provider->obtainValueDataIsNull(this, path)
                    || provider->obtainValueDataIsGenerated(this, path))
                    continue;
                const double datum = provider->obtainValueData(this, path);
                if (!std::isfinite(datum))
                    continue;
                if (barCount > 1) {
                    (datum < 0.0 ? negative : positive) += datum;
                } else {
                    lowest = std::min(lowest, datum);
                    highest = std::max(highest, datum);
                }
            }
            lowest = std::min(lowest, negative);
            highest = std::max(highest, positive);
        }
    }
    for (CqAxisChartDataUserAxisData* data : {getYAxisUserData(), getChosenYAxisUserData()})
        if (data) {
            data->m_minStackedValue[CqAxisChartType::Bar] = lowest;
            data->m_maxStackedValue[CqAxisChartType::Bar] = highest;
        }
}

std::vector<CqAxisChartLegendSection> CqTornadoChart::obtainLegendSections()
{
    std::vector<CqAxisChartLegendSection> sections = CqBarChart::obtainLegendSections();
    if (!canStack(getYAxisProperty()))
        for (CqAxisChartLegendSection& section : sections)
            section.count = std::min(section.count, sides().size());
    return sections;
}

void CqTornadoChart::reloadChartCacheData()
{
    CqBarChart::reloadChartCacheData();
    loadContinuousXAxis(CqAxisChartType::Bar, *getBarChartProperty(), sides().size());
    CqAxisChartAxisCacheData* const first = obtainAxisCacheData(getYAxisProperty());
    CqAxisChartAxisCacheData* const second = obtainAxisCacheData(m_secondaryYAxisProperty.get());
    const CqAxisChartDataSource data(this);
    if (!getPreparedData() || !first || !second)
        return;
    const bool isGrouped = data && findGroupedBar(*data.provider());
    const std::size_t barCount = obtainValueCount(CqAxisChartType::Bar);
    if (isGrouped && barCount == 1) { // each side shows one of the groups
        first->m_minValue = first->m_minStackedValue;
        first->m_maxValue = first->m_maxStackedValue;
    }
    CqTornadoChartProperty& property = *m_tornadoChartProperty;
    property.initStackedBarStyleMinValue(std::min(first->m_minStackedValue, 0.0));

    if (isGrouped && barCount == 2 && getYAxisProperty()->getIsStacked()
        && property.getStackedBarStyle() == CqTornadoChartStackStyle::Difference) {
        // Each group in a pile is longer by the smallest value.
        first->m_minStackedValue = 0.0;
        first->m_maxStackedValue +=
            std::fabs(property.getStackedBarStyleMinValue()) * static_cast<double>(first->m_maxValueCount);
    }
    *second = *first;
}

/*
 * Draws bars and lines in one chart: bars on the Y axis, lines on the second one, or on the Y axis
 * when they stand alone and the right axis has nothing of its own to say. `createStructure` and
 * `createDataViewLayer` build the parts, and `obtainBindings` ties each view to its axis. A load
 * first notes whether the right axis matters, as the axis of the lines depends on that flag until
 * the next load. The bar property leads for the settings in common, and `shareSettings` hands its
 * changes to the lines.
 */
#include "charts/line/CqLineBarChart.h"

#include "chart/CqChartResetType.h"
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisChartLayer.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqBarChartReactions.h"
#include "charts/line/CqLineBarChartStructure.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLineChartReactions.h"
#include "foundation/CqGeometry.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <functional>
#include <ranges>

namespace
{

constexpr int leastLinkedHintDistance = 4; // pixels

/// The settings that bars and lines share. The bars have them, also in texts.
const std::initializer_list<std::string_view> sharedKeys{
    "m_dataStyle", "m_dataDensity", "m_useCustomizeDataLabelColor", "m_dataLabelPositiveColor",
    "m_dataLabelNegativeColor"};

const CqFields<CqBarChartProperty>& barKeys()
{
    // The shared keys are left to `commonKeys`; kept here as well, they would go into the same
    // text twice.
    static const CqFields<CqBarChartProperty> all = CqBarChartProperty::chartFields().without(sharedKeys);
    static const CqFields<CqBarChartProperty> rows = all.without({"m_barColorForNegativeValue"});
    return rows;
}

const CqFields<CqBarChartProperty>& commonKeys()
{
    static const CqFields<CqBarChartProperty> rows = CqBarChartProperty::chartFields().only(sharedKeys);
    return rows;
}

const CqFields<CqLineChartProperty>& lineKeys()
{
    static const CqFields<CqLineChartProperty> rows = CqLineChartProperty::lineKeys().without(sharedKeys);
    return rows;
}

/// Of the lines, which may have their own.
const CqFields<CqAxisChartProperty>& labelColorKeys()
{
    using P = CqAxisChartProperty;
    // The "m_line" in these names keeps them apart from the bars' keys for the same settings,
    // which stand in the same text.
    static const CqFields<P> rows{
        {"m_lineUseCustomizeDataLabelColor", &P::getUseCustomizeDataLabelColor,
         &P::setUseCustomizeDataLabelColor},
        {"m_lineDataLabelPositiveColor", &P::getDataLabelPositiveColor, &P::setDataLabelPositiveColor},
        {"m_lineDataLabelNegativeColor", &P::getDataLabelNegativeColor, &P::setDataLabelNegativeColor},
    };
    return rows;
}

bool hasFiguresOfLines(CqLineBarChart& chart)
{
    const CqLineChartProperty& property = *chart.getLineChartProperty();
    const auto isShown = [&](std::size_t line) {
        return chart.obtainValueVisibility(CqAxisChartType::Line, line);
    };
    // Needs labels at the points, a figure or percentage in them, and a visible line. Without
    // lines the range is empty and the answer is false.
    return property.getShowPointLabel()
        && (property.getShowDataLabels() || property.getShowDataLabelPercentages())
        && std::ranges::any_of(std::views::iota(std::size_t(), chart.obtainValueCount(CqAxisChartType::Line)),
                               isShown);
}

/// Lines would run through the figures of the bars: these stand in front.
class LayerOfBoth : public CqAxisChartLayer
{
public:
    // The view must stop painting its figures itself, or they would be drawn twice, once under the
    // lines.
    explicit LayerOfBoth(CqBarChartDataView& bars) : m_bars(bars) { m_bars.setPaintsLabels(false); }

    void paint(CqPaintConfig* config, CqRect dirty) override
    {
        CqAxisChartLayer::paint(config, dirty);
        // The figures are painted outside the view's own turn, so a hidden view has to be left out
        // here, and the dirty area must be put in its coordinates.
        if (m_bars.getVisible())
            m_bars.paintLabels(config, translateRect(dirty, this, &m_bars));
    }

private:
    CqBarChartDataView& m_bars; ///< in this layer
};

/// What tells a figure from the same one of the bars. Separators are alike in all of a host's formats.
bool hasUnit(const CqChartDataFormat& format)
{
    constexpr int automaticDecimals = -1;
    // One mark is enough: without prefix and suffix and with a divider of 0, two fixed decimals
    // already make it true.
    return !format.getPrefix().empty() || !format.getSuffix().empty() || format.getDivider() > 0.0
        || format.getDecimals() != automaticDecimals;
}

} // namespace

CqLineBarChart::CqLineBarChart()
    : CqTwoAxisChart(static_cast<CqLineBarChartDataUser*>(this)),
      CqLineBarChartDataUser(this),
      m_barChartProperty(std::make_unique<CqBarChartProperty>()),
      m_lineChartProperty(std::make_unique<CqLineChartProperty>()),
      m_sharedSettings(std::make_unique<CqAxisChartProperty>())
{
    listenTo(*m_barChartProperty, cqBarChartReactions);
    listenTo(*m_lineChartProperty, cqLineChartReactions);
}

CqLineBarChart::~CqLineBarChart() = default;

// Text.

void CqLineBarChart::customSerializeChartProperties()
{
    CqBarLabelCommands::fields().serialize(*this, m_labelCommands);
    CqTwoAxisChart::customSerializeChartProperties();
    barKeys().serialize(*this, *m_barChartProperty);
    commonKeys().serialize(*this, *m_barChartProperty);
    labelColorKeys().serialize(*this, *m_lineChartProperty);
    serializeLineProperty(*m_lineChartProperty, lineKeys(), "line");
}

std::string CqLineBarChart::customSerializeTypeID()
{
    return "CqLineBarChart";
}

bool CqLineBarChart::customDeserializeChartProperties()
{
    bool isComplete = CqBarLabelCommands::fields().deserialize(*this, m_labelCommands);
    isComplete &= CqTwoAxisChart::customDeserializeChartProperties();
    isComplete &= barKeys().deserialize(*this, *m_barChartProperty);
    isComplete &= commonKeys().deserialize(*this, *m_barChartProperty);
    // Has to run before the lines' own colours are read, as it may overwrite them with those of
    // the bars.
    shareSettings();
    if (readsWholeText()) // older ones only have the colours of bars, and are complete
        labelColorKeys().assign(*m_lineChartProperty, *m_barChartProperty);
    labelColorKeys().deserialize(*this, *m_lineChartProperty);
    deserializeHiddenLabels(*m_barChartProperty, "m_bar");
    // The call stands left of `&&`, or the line settings would be skipped whenever something
    // before was incomplete.
    return deserializeLineProperty(*m_lineChartProperty, lineKeys(), "line") && isComplete;
}

void CqLineBarChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    CqTwoAxisChart::_customResetProperties(type, other);
    auto* const source = dynamic_cast<CqLineBarChart*>(other);
    if (!source)
        return;
    m_barChartProperty->customResetProperties(type, source->m_barChartProperty.get());
    // The record of shared settings must follow, in the next line. With the old one,
    // `shareSettings` could take the bars' colours for changed and put them over the colours just
    // copied to the lines.
    m_lineChartProperty->customResetProperties(type, source->m_lineChartProperty.get());
    *m_sharedSettings = *source->m_sharedSettings;
}

// Parts.

CqAxisChartStructure* CqLineBarChart::createStructure()
{
    auto* const structure = new CqLineBarChartStructure;
    structure->setIsXAxisReversed(getXAxisUserData()->m_settingFlag3);
    structure->setXAxisProperty(getXAxisProperty());
    structure->setYAxisProperty(getYAxisProperty());
    structure->setSecondaryYAxisProperty(getSecondaryYAxisProperty());
    return structure;
}

CqAxisChartBaseLayer* CqLineBarChart::createDataViewLayer(std::size_t, std::size_t)
{
    m_barDataView = new CqBarChartDataView;
    m_barDataView->setBarChartProperty(m_barChartProperty.get());
    // A callback rather than a fixed answer, because lines can be hidden or labels switched on
    // while the view lives.
    m_barDataView->setHasFiguresOfLines([this] { return hasFiguresOfLines(*this); });
    m_lineDataView = new CqLineChartDataView;
    m_lineDataView->setLineChartProperty(m_lineChartProperty.get());
    m_lineDataView->setSupportGroup(false); // groups split the bars only

    auto* const layer = new LayerOfBoth(*m_barDataView);
    layer->setShouldForwardMouseMoveEvent(true);
    layer->addLayer(createLayerWithHighlights(m_barDataView, getYAxisProperty()));
    layer->addLayer(createLayerWithHighlights(m_lineDataView, getSecondaryYAxisProperty()));
    return layer;
}

std::vector<CqTwoAxisChart::Binding> CqLineBarChart::obtainBindings()
{
    return {{m_barDataView, CqAxisChartType::Bar, getYAxisProperty()},
            {m_lineDataView, CqAxisChartType::Line, obtainAxisOfLines()}};
}

CqAxisProperty* CqLineBarChart::obtainAxisOfLines() const
{
    // Goes by the flag of the last load instead of asking the axis afresh; `beforeCustomLayout`
    // finds out when the two no longer agree.
    return hasOnlyLines() && !m_isRightAxisMeaningful ? getYAxisProperty() : getSecondaryYAxisProperty();
}

/// The host may have changed that since the last load.
void CqLineBarChart::beforeCustomLayout()
{
    if (hasOnlyLines() && m_isRightAxisMeaningful != hasMeaningfulRightAxis())
        requestUpdateStructure();
    CqTwoAxisChart::beforeCustomLayout();
}

bool CqLineBarChart::axisTickLabelViewShouldConsiderStartEndLabelLength(CqAxisTickLabelView* view,
                                                                        bool& atEnd)
{
    // The base is asked first, since it may also write `atEnd`. With lines present, its yes
    // becomes a no for an axis whose X notation isn't 0; other axes, and charts without lines,
    // keep its answer.
    const bool isConsidered = CqTwoAxisChart::axisTickLabelViewShouldConsiderStartEndLabelLength(view, atEnd);
    const bool isLevel = isConsidered && view->getAxis()->getVectorNotationX() != 0;
    return isConsidered && !(isLevel && hasValues(CqAxisChartType::Line));
}

// Settings.

void CqLineBarChart::setUpPropertyUpdatedEvents()
{
    CqTwoAxisChart::setUpPropertyUpdatedEvents();
    m_barChartProperty->setUpdatedEvent([this](const std::string& key) {
        // The lines take the new value first, so that whatever `settingUpdated` sets off finds
        // both properties up to date.
        shareSettings();
        settingUpdated(*m_barChartProperty, key);
    });
    // Until now, nobody has told of changes.
    shareSettings();
}

void CqLineBarChart::shareSettings()
{
    const auto share = [this](auto get, auto set) {
        const auto value = std::invoke(get, *m_barChartProperty);
        // Compares with the value last shared and not with that of the lines, which may have label
        // colours of their own. If both are red and the lines are then set to blue, a new density
        // of the bars leaves the blue alone; only a new label colour of the bars replaces it.
        if (value == std::invoke(get, *m_sharedSettings))
            return;
        std::invoke(set, *m_sharedSettings, value);
        std::invoke(set, *m_lineChartProperty, value);
    };
    using P = CqAxisChartProperty;
    share(&P::getDataStyle, &P::setDataStyle);
    share(&P::getDataDensity, &P::setDataDensity);
    share(&P::getUseCustomizeDataLabelColor, &P::setUseCustomizeDataLabelColor);
    share(&P::getDataLabelPositiveColor, &P::setDataLabelPositiveColor);
    share(&P::getDataLabelNegativeColor, &P::setDataLabelNegativeColor);
}

// Stacking.

bool CqLineBarChart::hasOnlyLines() const
{
    return hasValues(CqAxisChartType::Line) && !hasValues(CqAxisChartType::Bar);
}

bool CqLineBarChart::hasMeaningfulRightAxis() const
{
    const CqAxisProperty& axis = *getSecondaryYAxisProperty();
    return !axis.getTitleValue().empty() || !axis.getDefaultTitleValue().empty() || !axis.getAutoAxisRange()
        || hasUnit(*getSecondaryYAxisDataFormat());
}

bool CqLineBarChart::canStack(const CqAxisProperty* valueAxisProperty)
{
    // The second condition is for lines alone, which may be bound to the Y axis and would
    // otherwise count as stackable there.
    return valueAxisProperty != getSecondaryYAxisProperty() && !hasOnlyLines();
}

// Data.

void CqLineBarChart::reloadChartCacheData()
{
    m_isRightAxisMeaningful = hasMeaningfulRightAxis();
    CqTwoAxisChart::reloadChartCacheData();
    const bool hasBars = hasValues(CqAxisChartType::Bar);
    const bool hasLines = hasValues(CqAxisChartType::Line);
    if (hasBars && !hasLines)
        loadContinuousXAxis(CqAxisChartType::Bar, *m_barChartProperty);
    if (auto* const structure = dynamic_cast<CqLineBarChartStructure*>(getStructure())) {
        // Bars alone leave the second axis idle. Lines alone leave idle whichever axis
        // `obtainAxisOfLines` doesn't name. With both kinds or neither, null is set, which also
        // clears the idle axis of an earlier load.
        const bool isLeftInUse = hasBars || obtainAxisOfLines() == getYAxisProperty();
        CqAxisProperty* const other = isLeftInUse ? getSecondaryYAxisProperty() : getYAxisProperty();
        structure->setIdleAxis(hasBars != hasLines ? other : nullptr);
    }
}

/// Bars on a scale of numbers begin and end with the data.
bool CqLineBarChart::calculateSuitableMinMaxIfNumberData(CqAxisProperty* property)
{
    return property != getXAxisProperty();
}

void CqLineBarChart::syncValueVisibleMap()
{
    CqTwoAxisChart::syncValueVisibleMap();
    if (getValueNames().empty())
        return;
    const auto bars = getValueNames().find(CqAxisChartType::Bar);
    const bool hasBars = bars != getValueNames().end();
    // The commands get the place of the first bar value among all values and the number of bar
    // names, such as 2 and 3 for three bars after two other values. Without bars, both are 0.
    if (m_labelCommands.execute(m_valueShownList, hasBars ? obtainRealValueIndex(CqAxisChartType::Bar, 0) : 0,
                                hasBars ? bars->second.size() : 0))
        forgetMissingValues();
}

bool CqLineBarChart::hasGroups()
{
    const CqAxisChartDataSource data(this);
    if (!data || !getPreparedData())
        return false;
    // Lines count as groups only when they stand alone. Next to bars, one split bar decides.
    return hasOnlyLines() ? areLinesSplit(*data.provider()) : findSplitBar(*data.provider()).has_value();
}

bool CqLineBarChart::obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths)
{
    const CqAxisChartDataSource data(this);
    return obtainGroupPaths(data && getPreparedData() && cqDataCount(data->obtainGroupCount(this)) == 1,
                            paths);
}

bool CqLineBarChart::obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text)
{
    return obtainGroupOrCategoryText(hasGroups(), path, text);
}

// Legend.

std::size_t CqLineBarChart::obtainBarEntryCount()
{
    const std::size_t count = obtainValueCount(CqAxisChartType::Bar);
    const CqAxisChartDataSource data(this);
    // Split bars have an entry for each group: one value over four groups gives 4, not 1.
    // `hasGroups` is true only with a provider, so `data` can be used after it.
    return count > 0 && hasGroups() ? cqDataCount(data->obtainUniqueGroupDataCount(this)) : count;
}

std::vector<CqAxisChartLegendSection> CqLineBarChart::obtainLegendSections()
{
    CqAxisChartLegendSection bars;
    bars.type = CqAxisChartType::Bar;
    bars.count = obtainBarEntryCount();
    bars.hasGroupNames = bars.hasGroupColors = hasGroups();
    CqAxisChartLegendSection lines;
    lines.type = CqAxisChartType::Line;
    lines.count = obtainValueCount(CqAxisChartType::Line);
    lines.symbolStyle = CqSymbolStyle::Line;
    return {bars, lines};
}

/// Bars that have no neighbours in their category show losses in a colour of their own.
bool CqLineBarChart::hasOnlyLosses()
{
    const CqAxisChartDataUserAxisData& data = *getYAxisUserData();
    // `hasValues` comes first because `at` needs an entry for the bars. Values of -5 and 0 pass,
    // -5 and 1 don't, and neither do zeros alone, as the minimum must be below 0.
    return hasValues(CqAxisChartType::Bar) && data.m_minValue.at(CqAxisChartType::Bar) < 0.0
        && data.m_maxValue.at(CqAxisChartType::Bar) <= 0.0 && obtainBarEntryCount() == 1;
}

CqColor CqLineBarChart::obtainSeriesColor(CqAxisChartType type, std::size_t index)
{
    const CqColor lossColor = m_barChartProperty->getBarColorForNegativeValue();
    // A fully transparent black stands for no loss colour, and the bar then gets its usual one.
    if (type == CqAxisChartType::Bar && lossColor != CqColor(0, 0, 0, 0.0) && hasOnlyLosses())
        return lossColor;
    if (type != CqAxisChartType::Line)
        return CqTwoAxisChart::obtainSeriesColor(type, index);
    const std::vector<CqColor> series = m_lineChartProperty->getLineColorSeries();
    std::vector<CqColor> free = series;
    const std::size_t barCount = std::min(obtainBarEntryCount(), getDefaultColorSeries().size());
    for (std::size_t bar = 0; bar < barCount; ++bar)
        std::erase(free, CqTwoAxisChart::obtainSeriesColor(CqAxisChartType::Bar, bar));
    const std::vector<CqColor>& colors = free.empty() ? series : free;
    return colors.empty() ? CqTwoAxisChart::obtainSeriesColor(type, index) : colors[index % colors.size()];
}

// Highlights.

CqPoint CqLineBarChart::placeLinkedHint(CqDoubleRect rect, CqHintInfo& hint)
{
    hint.defaultDirection = CqPosition::Right;
    // Counted from the middle, which is returned below: half the width reaches the edge. A width
    // of 20 gives 10, but a width of 4 gives 4 instead of 2.
    hint.offset = std::max(leastLinkedHintDistance, cqRoundToInt(rect.width * 0.5));
    return {cqRoundToInt(cqMidDoubleX(rect)), cqRoundToInt(cqMidDoubleY(rect))};
}

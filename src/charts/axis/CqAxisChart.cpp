/*
 * Keeps the axes, tick labels, data views and legend of a chart in step with its data and
 * settings. beforeCreateAxisComponents makes one record for each axis property, and later steps
 * walk these records. After new data, afterReloadData fills the records, hands them on and replays
 * the settings. Between reloads, events of properties and formats come in, mark what is stale and
 * ask for a layout, which renews the records first. Calls that reach the host may end the chart,
 * so CqAlive is tested behind them.
 */
#include "charts/axis/CqAxisChart.h"

#include "chart/CqChartLinkedActionGlobalEventDiagram.h"
#include "chart/CqChartResetType.h"
#include "chart/CqChartValueText.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataUser.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "foundation/CqAlive.h"
#include "foundation/CqDecimals.h"
#include "foundation/CqRestored.h"
#include "foundation/CqRounding.h"
#include "serialization/CqFields.h"
#include "widgets/CqLegend.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

CqAxisChart::CqAxisChart(CqChartDataUser* dataUser)
    : CqAxisChartBase(dataUser), CqPropertyAccessor(this), CqHintDelegate(this)
{
    m_hintInfo.defaultDirection = CqPosition::BottomRight;
    setUsualLegendPosition(CqPosition::Right);
    setPadding({4, 4, 4, 4});
    setHighlightable(false);
}

CqAxisChart::~CqAxisChart() = default;

// Text.

const CqFields<CqAxisChart>& CqAxisChart::fields()
{
    static const CqFields<CqAxisChart> rows{
        {"m_hintInfo", &CqAxisChart::m_hintInfo},
        {"m_gridLineOpacity", &CqAxisChart::m_gridLineOpacity, &CqAxisChart::setGridLineOpacity},
        {"m_colorDataFormat", &CqAxisChart::m_colorDataFormat},
        {"m_groupDataFormat", &CqAxisChart::m_groupDataFormat},
    };
    return rows;
}

void CqAxisChart::customSerialize()
{
    CqAxisChartBase::customSerialize();
    // The hint is swapped for the form that its use case saves, for the duration of the write;
    // CqRestored puts the live one back on leaving.
    const CqRestored saved(m_hintInfo, obtainSavedHint(m_hintInfo, getSerializeUseCase()));
    fields().serialize(*this, *this);
}

std::string CqAxisChart::customSerializeTypeID()
{
    return "CqAxisChart";
}

std::string CqAxisChart::customSerializeVersion()
{
    return "1.0";
}

bool CqAxisChart::customDeserialize()
{
    const bool isComplete = CqAxisChartBase::customDeserialize();
    return fields().deserialize(*this, *this) && isComplete;
}

bool CqAxisChart::readsWholeText()
{
    std::string version;
    return deserializeObjectVersion(version);
}

void CqAxisChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    // A missing chart or one of another kind leaves the formats as they are, and so does any type
    // but All.
    auto* const source = dynamic_cast<CqAxisChart*>(other);
    if (!source || type != CqChartResetType::All)
        return;
    m_colorDataFormat.copyFrom(source->m_colorDataFormat);
    m_groupDataFormat.copyFrom(source->m_groupDataFormat);
    // The reactions come after both copies, so a data view that hears of one format already finds
    // the other one new.
    dataFormatUpdated(m_colorDataFormat);
    dataFormatUpdated(m_groupDataFormat);
}

// Replaces what the hint shows, and leaves its other settings, such as the default direction,
// alone.
void CqAxisChart::setHintContent(const CqHintInfo& content)
{
    m_hintInfo.title = content.title;
    m_hintInfo.rowInfos = content.rowInfos;
    m_hintInfo.highlightedRow = content.highlightedRow;
}

// Logical axes.

const CqAxisChart::LogicalAxis* CqAxisChart::findLogicalAxis(CqAxisProperty* property) const
{
    // Null for a property without a record, as after requestUpdateStructure has moved the records
    // away. obtainAxisDataFormats and obtainAxisCacheData pass that null on. The pointer holds
    // only until the records are rebuilt.
    const auto found = std::ranges::find(m_logicalAxes, property, &LogicalAxis::property);
    return found == m_logicalAxes.end() ? nullptr : &*found;
}

std::vector<CqAxisProperty*> CqAxisChart::getAxisProperties() const
{
    std::vector<CqAxisProperty*> properties;
    for (const LogicalAxis& axis : m_logicalAxes)
        properties.push_back(axis.property);
    return properties;
}

CqChartDataFormat* CqAxisChart::obtainAxisDataFormats(CqAxisProperty* property) const
{
    const LogicalAxis* const axis = findLogicalAxis(property);
    return axis ? axis->format : nullptr;
}

CqAxisChartAxisCacheData* CqAxisChart::obtainAxisCacheData(CqAxisProperty* property) const
{
    const LogicalAxis* const axis = findLogicalAxis(property);
    return axis ? axis->cache.get() : nullptr;
}

void CqAxisChart::requestUpdateStructure()
{
    CqAxisChartBase::requestUpdateStructure();
    // Must come before the exchange, as it finds the properties through the records. A second
    // request meets an empty list and so leaves the former records in place.
    resetPropertyUpdatedEvents();
    // Until the parts are made anew, the old data views read the old records.
    if (!m_logicalAxes.empty())
        m_formerLogicalAxes = std::exchange(m_logicalAxes, {});
}

void CqAxisChart::beforeCreateAxisComponents()
{
    m_logicalAxes.clear();
    for (const auto& [property, format] : obtainAxisPropertiesWithLinkedDataFormats())
        m_logicalAxes.push_back({property, format, std::make_unique<CqAxisChartAxisCacheData>()});
    // The map has them by their addresses, which differ from run to run.
    std::ranges::sort(m_logicalAxes, {},
                      [](const LogicalAxis& axis) { return axis.property->getSerialNumber(); });
}

void CqAxisChart::afterUpdateStructure()
{
    setUpPropertyUpdatedEvents();
}

// Data.

bool CqAxisChart::isDataUserPrepared()
{
    const auto* const user = dynamic_cast<CqAxisChartDataUser*>(getDataUser());
    return user && user->getPreparedData();
}

void CqAxisChart::init()
{
    _updateStructure();
    // The content stays hidden until afterReloadData finds prepared data.
    if (!isDataUserPrepared())
        getContentLayer()->setVisible(false);
}

void CqAxisChart::beforePrepareData()
{
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        view->reset();
    // While the data is prepared, changed settings get no answer. afterReloadData listens again,
    // but only once the data is there.
    resetPropertyUpdatedEvents();
}

// The order matters: the records are renewed before the axes and labels take them over, data views
// reload on top of those, and the settings are replayed last, when their receivers have the new
// data. Without prepared data the content is hidden and the rest is left out.
void CqAxisChart::afterReloadData()
{
    const bool isPrepared = isDataUserPrepared();
    getContentLayer()->setVisible(isPrepared);
    if (!isPrepared)
        return;
    setUpPropertyUpdatedEvents();
    reloadChartCacheData();
    _reloadAxesAndTickLabelViews();
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        view->reloadData();
    reloadLegend();
    replayAxisProperties();
}

// Does nothing here; afterReloadData calls it before the axis records are filled.
void CqAxisChart::reloadChartCacheData() {}

void CqAxisChart::reloadChartColors()
{
    updateAxisColorByTickLabelColor();
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        view->reloadColors();
}

void CqAxisChart::reloadLegend()
{
    getChartLegend()->setDataUpdated(true);
    getChartLegend()->setRequireToVerifyLayout(true);
}

void CqAxisChart::_reloadAxesAndTickLabelViews()
{
    // All records are worked out before the first axis hears of one. The result is ignored: after
    // new data, axes are told whether or not their record changed.
    for (const LogicalAxis& axis : m_logicalAxes)
        updateAxisCacheData(axis.property, axis.cache.get());
    // No label view goes along, as the loop below reloads the label views.
    for (const LogicalAxis& axis : m_logicalAxes)
        for (CqAxis* shown : obtainAxesByAxisProperty(axis.property))
            updateAxesAndTickLabelViews(shown, nullptr, axis.property, axis.cache.get());
    for (const auto& [axis, view] : obtainAxesAndAxisTickLabelViews()) {
        if (view)
            view->reloadData();
    }
}

void CqAxisChart::_updateAxesAndTickLabelViews()
{
    for (const LogicalAxis& axis : m_logicalAxes) {
        // Called at the start of a layout, so records without news are passed over here.
        if (!updateAxisCacheData(axis.property, axis.cache.get()))
            continue;
        axis.cache->m_needsUpdate = true; // until all have heard of it: the host may throw
        for (CqAxis* shown : obtainAxesByAxisProperty(axis.property))
            updateAxesAndTickLabelViews(shown, obtainAxisTickLabelViewByAxis(shown), axis.property,
                                        axis.cache.get());
        axis.cache->m_needsUpdate = false;
    }
}

void CqAxisChart::_customLayout(CqRect rect)
{
    // Before the base lays out the parts, so that they are placed by the renewed scales.
    _updateAxesAndTickLabelViews();
    CqAxisChartBase::_customLayout(rect);
}

void CqAxisChart::customLayout()
{
    // The layout may end the chart; then its missed scrolling must not be touched.
    const CqAlive<CqAxisChart> self = this;
    CqAxisChartBase::customLayout();
    if (self)
        catchUpWithLinkedCharts();
}

double CqAxisChart::obtainMinXAxisValueSpacing() const
{
    // The most demanding data view decides: needs of 12 and 30 pixels give 30. Without views it is
    // 0.0.
    double spacing = 0.0;
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        spacing = std::max(spacing, view->obtainMinXAxisValueSpacing());
    return spacing;
}

void CqAxisChart::spaceCategories(CqAxis& axis) const
{
    axis.setMinValueSpacing(obtainMinXAxisValueSpacing());
    const bool beginAtPlaces =
        std::ranges::any_of(getAxisChartDataViews(), &CqAxisChartDataView::beginsAtPlaces);
    // Places lie in the middle of the categories, which hold their items.
    axis.setTrailingSpacings(beginAtPlaces ? 0.5 : 0.0);
}

void CqAxisChart::updateAxisMinSpacing()
{
    // replayAxisProperties does this once itself, after the flag is down.
    if (m_isReplaying)
        return;
    for (const LogicalAxis& axis : m_logicalAxes) {
        // Only axes of categories are spaced by what their items need.
        if (axis.cache->m_isContinuousAxis)
            continue;
        for (CqAxis* shown : obtainAxesByAxisProperty(axis.property))
            spaceCategories(*shown);
    }
}

void CqAxisChart::setGridLineOpacity(double opacity)
{
    if (std::exchange(m_gridLineOpacity, opacity) != opacity)
        requireColors();
}

void CqAxisChart::updateAxisColorByTickLabelColor()
{
    for (const auto& [axis, view] : obtainAxesAndAxisTickLabelViews())
        updateAxisColorByTickLabelColor(view, axis);
}

void CqAxisChart::updateAxisColorByTickLabelColor(CqAxisTickLabelView* view, CqAxis* axis)
{
    // An axis without a label view keeps the color it has.
    if (view && axis)
        axis->setColor(axis->getAxisProperty()->obtainLineColor(m_gridLineOpacity));
}

std::string CqAxisChart::formatPercentage(double value, const CqChartDataFormat* format) const
{
    constexpr double digits = 3.0;
    // Three digits count in all: 12.345 has its first digit in the tens, which leaves 3 - 1 - 1 =
    // 1 decimal; 0.01234 gets 4. From 100 on there are none, and 0, whose logarithm is minus
    // infinity, ends at the limit of 15.
    const double decimals = digits - 1.0 - std::floor(std::log10(std::fabs(value)));
    const int most = cqTruncToInt(std::clamp(decimals, 0.0, 15.0));
    return cqWithDecimalSeparator(cqShortFigureText(value, most), format) + "%";
}

// Linked scrolling.

bool CqAxisChart::shouldLinkScrolling(CqVirtualScrollView* view)
{
    return view->hasScrollBars();
}

void CqAxisChart::linkedScrollingRequested(CqVirtualScrollView*, double ratio, CqEvent event, bool isVertical)
{
    const CqAlive<CqAxisChart> self = this; // each link asks the host
    for (const auto& link : CqChartLinkedActionGlobalEventDiagram::findAll(this)) {
        // Asked again for each link, as the one before may have ended the chart or this link.
        if (self && link)
            link->linkedScroll(this, event, ratio, isVertical);
    }
}

void CqAxisChart::linkedScroll(double ratio, bool vertical)
{
    // Of several requests for one direction only the latest is kept; customLayout catches up with
    // it after the chart is laid out again.
    if (!getVisible()) { // it isn't laid out: its lengths may be those of former data
        (vertical ? m_missedRatioY : m_missedRatioX) = ratio;
        return;
    }
    const CqAlive<CqAxisChart> self = this;
    layout(); // after new data, the views don't know their length yet
    if (self)
        scrollTo(ratio, vertical);
}

void CqAxisChart::afterScroll(CqVirtualScrollView*, CqEvent)
{
    if (!getVisible()) // no layout: the host has scrolled it since
        m_missedRatioX = m_missedRatioY = {};
}

/// Only after the layout: until then, the scroll bars have the lengths of when the chart was hidden.
void CqAxisChart::catchUpWithLinkedCharts()
{
    // Without prepared data the ratios stay kept for a later layout.
    if (!isDataUserPrepared())
        return;
    const CqAlive<CqAxisChart> self = this;
    // Both are taken out before the first scroll, so a layout that it sets off finds nothing left
    // to catch up with, and y survives in a local.
    const std::optional<double> x = std::exchange(m_missedRatioX, {});
    const std::optional<double> y = std::exchange(m_missedRatioY, {});
    if (x)
        scrollTo(*x, false);
    if (self && y)
        scrollTo(*y, true);
}

void CqAxisChart::scrollTo(double ratio, bool isVertical)
{
    const CqAlive<CqAxisChart> self = this; // the host hears what to repaint
    for (CqVirtualScrollView* view : obtainScrollViews())
        if (self)
            view->linkedScroll(ratio, isVertical);
}

// Listening to settings.

void CqAxisChart::setUpPropertyUpdatedEvents()
{
    setUpAxisPropertyEvents();
    setUpAxisDataFormatUpdatedEvents();
    setUpColorAxisDataFormatUpdatedEvent();
    setUpGroupAxisDataFormatUpdatedEvent();
}

void CqAxisChart::resetPropertyUpdatedEvents()
{
    // Both kinds of reactions call back into this chart and hold plain pointers, so they have to
    // go before the records do.
    for (const LogicalAxis& axis : m_logicalAxes)
        axis.property->setUpdatedEvent({});
    m_formatReactions.clear();
}

void CqAxisChart::setUpAxisPropertyEvents()
{
    for (const LogicalAxis& axis : m_logicalAxes)
        axis.property->setUpdatedEvent([this, property = axis.property](const std::string& key) {
            axisPropertyEventUpdated(property, key);
        });
}

void CqAxisChart::setUpAxisDataFormatUpdatedEvents()
{
    for (const LogicalAxis& axis : m_logicalAxes) {
        // An axis may have no format. Where axes share one, the later reaction replaces an equal
        // one, and axisDataFormatUpdated looks for all axes with that format.
        if (axis.format)
            setDataFormatReaction(axis.format,
                                  [this, format = axis.format] { axisDataFormatUpdated(format); });
    }
}

void CqAxisChart::setUpColorAxisDataFormatUpdatedEvent()
{
    setDataFormatReaction(m_colorDataFormat, [this] { groupOrColorFormatUpdated(); });
}

void CqAxisChart::setUpGroupAxisDataFormatUpdatedEvent()
{
    setDataFormatReaction(m_groupDataFormat, [this] { groupAxisDataFormatUpdated(); });
}

void CqAxisChart::setDataFormatReaction(CqChartDataFormat* format, std::function<void()> reaction)
{
    m_formatReactions[format] = std::move(reaction);
}

void CqAxisChart::dataFormatUpdated(CqChartDataFormat* format)
{
    const auto found = m_formatReactions.find(format);
    if (found == m_formatReactions.end())
        return;
    const std::function<void()> reaction = found->second; // may remove itself
    if (reaction)
        reaction();
}

void CqAxisChart::axisDataFormatUpdated(CqChartDataFormat* format)
{
    for (const LogicalAxis& axis : m_logicalAxes) {
        // The search goes on after a hit, since several axes may share the format.
        if (axis.format != format)
            continue;
        axis.cache->m_needsUpdate = true; // ticks are as far apart as their decimals want it
        forTickLabelViews(*axis.property, [](CqAxisTickLabelView& view) { view.reloadData(); });
    }
    getDataViewLayer()->setRequireToVerifyLayout(true, true);
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        view->dataFormatChanged();
    setRequireToVerifyLayout(true);
}

void CqAxisChart::groupAxisDataFormatUpdated()
{
    groupOrColorFormatUpdated();
}

void CqAxisChart::groupOrColorFormatUpdated()
{
    // Unlike a change of an axis format, this marks no axis record, but renews the legend.
    getDataViewLayer()->setRequireToVerifyLayout(true, true);
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        view->dataFormatChanged();
    reloadLegend();
    setRequireToVerifyLayout(true);
}

// Answers to the settings of an axis.

struct CqAxisChart::Reaction
{
    // The name that the property reports, compared as text: a name that differs from the
    // property's finds no answer and raises no error.
    std::string_view key;
    void (CqAxisChart::*answer)(CqAxisProperty& property);
};

void CqAxisChart::axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key)
{
    // What is not here is only stored.
    static constexpr Reaction reactions[] = {
        {"m_autoAxisRange", &CqAxisChart::changeScale},
        {"m_customMinAxisValue", &CqAxisChart::changeScale},
        {"m_customMaxAxisValue", &CqAxisChart::changeScale},
        {"m_autoAxisTicks", &CqAxisChart::changeScale},
        {"m_customAxisTickInterval", &CqAxisChart::changeScale},
        {"m_customAxisTickIntervalFor100PercentStacked", &CqAxisChart::changeScale},
        {"m_axisPossibleTickCount", &CqAxisChart::changeScale},
        {"m_isStacked", &CqAxisChart::changeStacking},
        {"m_is100PercentStacked", &CqAxisChart::changeStacking},
        {"m_axisTickFormat", &CqAxisChart::changeLayout},
        {"m_isContinuous", &CqAxisChart::changeLayout},
        {"m_isCustomizedIsContinuous", &CqAxisChart::changeLayout},
        {"m_titleValue", &CqAxisChart::changeLayout},
        {"m_defaultTitleValue", &CqAxisChart::changeLayout},
        {"m_titleProperty", &CqAxisChart::changeLayout},
        {"m_showTitle", &CqAxisChart::changeLayout},
        {"m_showTitleAtEndOfAxis", &CqAxisChart::changeLayout},
        {"m_showAxis", &CqAxisChart::changeAxisLine},
        {"m_showGridLine", &CqAxisChart::changeGridLines},
        {"m_axisColor", &CqAxisChart::changeColors},
        {"m_tickLabelFontColor", &CqAxisChart::changeColors},
        {"m_axisAndTickLabelColor", &CqAxisChart::changeColors},
        {"m_showTickLabels", &CqAxisChart::changeTickLabels},
        {"m_tickLabelRotationType", &CqAxisChart::changeTickLabelPlaces},
        {"m_tickLabelIntervalMode", &CqAxisChart::changeTickLabelPlaces},
        {"m_useFixedTickLabelIntervalForAutoIntervalMode", &CqAxisChart::changeTickLabelPlaces},
        {"m_tickLabelInterval", &CqAxisChart::changeTickLabelPlaces},
        {"m_scrollBarColor", &CqAxisChart::changeScrollBar},
        {"m_scrollBarSliderColor", &CqAxisChart::changeScrollBar},
    };
    const auto found = std::ranges::find(reactions, key, &Reaction::key);
    if (found != std::end(reactions))
        (this->*found->answer)(*property);
}

/// Tells axes and labels all that they have to know. The records are fresh, and data views
/// hear of their scales only once, at the end: they may rebuild all their items for that.
void CqAxisChart::replayAxisProperties()
{
    {
        // While the flag is up, changeScale and updateAxisMinSpacing return at once, where
        // otherwise each replayed range or tick setting would make the data views rebuild. The
        // other answers do their work. The inner block puts the flag down before
        // updateAxisMinSpacing is called below, which would do nothing otherwise.
        const CqRestored replaying(m_isReplaying, true);
        for (const LogicalAxis& axis : m_logicalAxes)
            axis.property->triggerAllPropertiesEvents();
    }
    updateAxisMinSpacing();
    tellScaleChanged();
}

void CqAxisChart::tellScaleChanged()
{
    // First the views learn of the scale, then layouts are asked for: those of the views and the
    // chart's own.
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        view->axisScaleChanged();
    requestDataViewLayout();
    setRequireToVerifyLayout(true, true);
}

// Runs the action for the tick labels of each axis that shows the property; axes without labels
// are left out.
template<class Action>
void CqAxisChart::forTickLabelViews(CqAxisProperty& property, Action action)
{
    for (CqAxis* axis : obtainAxesByAxisProperty(&property)) {
        if (CqAxisTickLabelView* const view = obtainAxisTickLabelViewByAxis(axis))
            action(*view);
    }
}

void CqAxisChart::requestDataViewLayout()
{
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        view->setRequireToVerifyLayout(true);
}

void CqAxisChart::changeScale(CqAxisProperty& property)
{
    if (m_isReplaying)
        return;
    // A property without a record has nothing to mark, but the data views are told all the same.
    // Marking is enough: the layout that tellScaleChanged asks for runs
    // _updateAxesAndTickLabelViews, which renews the record.
    if (CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(&property))
        cache->m_needsUpdate = true;
    tellScaleChanged();
}

void CqAxisChart::changeStacking(CqAxisProperty& property)
{
    // In a replay only the legend is reloaded: the calls before and after it turn back on the
    // flag.
    updateAxisMinSpacing();
    reloadLegend(); // bars on a scale have one only where they are stacked
    changeScale(property);
}

void CqAxisChart::changeLayout(CqAxisProperty&)
{
    // No record is marked and no data view told: the next layout takes up the new value.
    setRequireToVerifyLayout(true);
}

void CqAxisChart::changeGridLines(CqAxisProperty&)
{
    invalidate();
}

void CqAxisChart::changeAxisLine(CqAxisProperty& property)
{
    for (CqAxis* axis : obtainAxesByAxisProperty(&property))
        axis->setShowAxis(property.getShowAxis());
    invalidate();
}

void CqAxisChart::changeColors(CqAxisProperty& property)
{
    forTickLabelViews(property, [&property](CqAxisTickLabelView& view) {
        view.setLabelColor(property.obtainTickLabelColor());
    });
    // Goes over all axes, not only those of the property.
    updateAxisColorByTickLabelColor();
    setRequireToVerifyLayout(true);
    invalidate(); // grid lines, too
}

void CqAxisChart::changeTickLabels(CqAxisProperty& property)
{
    forTickLabelViews(property, [&property](CqAxisTickLabelView& view) {
        view.setShowTickLabels(property.getShowTickLabels());
    });
    setRequireToVerifyLayout(true);
}

void CqAxisChart::changeTickLabelPlaces(CqAxisProperty& property)
{
    // Passes on all four settings whichever has changed, so one answer serves their four keys and
    // the views get a matching set.
    forTickLabelViews(property, [&property](CqAxisTickLabelView& view) {
        view.setTickLabelRotationType(property.getTickLabelRotationType());
        view.setTickLabelIntervalMode(property.getTickLabelIntervalMode());
        view.setUseFixedTickLabelIntervalForAutoIntervalMode(
            property.getUseFixedTickLabelIntervalForAutoIntervalMode());
        view.setTickLabelInterval(property.getTickLabelInterval());
    });
    // The data views get a new layout without hearing of a new scale, so nothing here makes them
    // rebuild their items.
    requestDataViewLayout();
    setRequireToVerifyLayout(true);
}

void CqAxisChart::changeScrollBar(CqAxisProperty& property)
{
    for (CqAxis* axis : obtainAxesByAxisProperty(&property)) {
        if (CqVirtualScrollView* const view = obtainScrollView(axis)) {
            view->setScrollBarColor(property.getScrollBarColor());
            view->setScrollBarSliderColor(property.getScrollBarSliderColor());
            view->invalidate();
        }
    }
}

/*
 * Carries what charts with an X and a Y axis share: their text, the takeover of settings, the
 * making of layers, and the answers to changed settings. `beforeCreateDataViewLayers` has to run
 * before the layers of the grid cells are made, because it notes the axes that grid and data views
 * are then given. A changed setting arrives as a key, is looked up in the rows given to
 * `listenTo`, and ends in a reload, a layout or a repaint. Data paths gather in `m_dataPaths`
 * until `createDataPath` moves them on or the destructor deletes them.
 */
#include "charts/axis/CqXYAxisChart.h"

#include "chart/CqChartDataUser.h"
#include "chart/CqChartResetType.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataPath.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqAxisChartLayer.h"
#include "charts/axis/CqAxisChartProperty.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqXYAxisChartStructure.h"
#include "charts/axis/CqXYAxisGridLayer.h"
#include "scene/CqOwnResponder.h"
#include "serialization/CqFields.h"

#include <algorithm>

namespace
{

// These two keys stand outside the field tables because they are written only when their lists
// hold something.
constexpr char missingIDsKey[] = "m_missingValueIDList";
constexpr char missingNamesKey[] = "m_missingValueNameList";

} // namespace

CqXYAxisChart::CqXYAxisChart(CqChartDataUser* dataUser)
    : CqAxisChart(dataUser),
      CqChartDataAction(this),
      m_xAxisProperty(std::make_unique<CqAxisProperty>()),
      m_yAxisProperty(std::make_unique<CqAxisProperty>())
{
    addWord(m_totalWord, "Total");
    m_yAxisProperty->setShowAxis(false);
    m_yAxisProperty->setShowGridLine(true);

    CqAxisChartBaseLayer* const layer = getDataViewLayer();
    cqRegisterOwnResponder(*layer, CqEventResponderType::MouseMove, [this, layer](CqEvent event) {
        // `highlight` takes points in the chart's coordinates, while the event arrives in those of
        // the layer.
        event.setMousePoint(translatePoint(event.getMousePoint(), layer, this));
        highlight(event);
        return true;
    });
    cqRegisterOwnResponder(*layer, CqEventResponderType::MouseLeave, [this](CqEvent event) {
        clearHighlight(event);
        return true;
    });
}

CqXYAxisChart::~CqXYAxisChart()
{
    // Paths that `createDataPath` has moved on are no longer in the list, so only the remaining
    // ones are deleted.
    forgetDataPaths();
}

// Text.

const CqFields<CqXYAxisChart>& CqXYAxisChart::fields()
{
    // Built at the first call and shared by all charts: the rows hold pointers to members, not to
    // one chart's data.
    static const CqFields<CqXYAxisChart> rows{
        {"m_isYAxisVertical", &CqXYAxisChart::m_isYAxisVertical, &CqXYAxisChart::setIsYAxisVertical},
        {"m_xAxisDataFormat", &CqXYAxisChart::m_xAxisDataFormat},
        {"m_yAxisDataFormat", &CqXYAxisChart::m_yAxisDataFormat},
    };
    return rows;
}

const CqFields<CqXYAxisChart>& CqXYAxisChart::valueFields()
{
    // The row of the shown list does more than store its value: it also reads the missing values
    // and then syncs the lists.
    static const CqFields<CqXYAxisChart> rows{
        {"m_valueIDList", &CqXYAxisChart::m_valueIDList},
        {"m_valueNameList", &CqXYAxisChart::m_valueNameList},
        {"m_valueDisplayNameList", &CqXYAxisChart::m_valueDisplayNameList},
        {"m_valueShownList", &CqXYAxisChart::m_valueShownList,
         [](CqXYAxisChart& chart, const std::vector<bool>& shown) {
             chart.m_valueShownList = shown;
             // Has to come before the sync, which needs to know the values that are to be shown
             // though the data lack them.
             chart.deserializeMissingValues();
             chart.syncValueVisibleMap(); // the text may name values that are gone
         }},
    };
    return rows;
}

void CqXYAxisChart::customSerialize()
{
    // The base comes first, then own fields, the chart kind's settings, the value lists, and the
    // axes last. `customDeserialize` follows the same order, except that the missing values are
    // read by the setter of the shown list.
    CqAxisChart::customSerialize();
    fields().serialize(*this, *this);
    customSerializeChartProperties();
    valueFields().serialize(*this, *this);
    serializeMissingValues();
    customSerializeAxisProperty(m_xAxisProperty.get(), "_XAXIS");
    customSerializeAxisProperty(m_yAxisProperty.get(), "_YAXIS");
}

std::string CqXYAxisChart::customSerializeTypeID()
{
    return "CqXYAxisChart";
}

bool CqXYAxisChart::customDeserialize()
{
    bool isComplete = CqAxisChart::customDeserialize();
    // `&=` does not cut short: the parts below are read even when an earlier one was incomplete,
    // and the answer is false in the end.
    isComplete &= fields().deserialize(*this, *this);
    // Leaves at once, as everything below goes on using the chart's members.
    if (hasDiedInRead())
        return false;
    isComplete &= customDeserializeChartProperties();
    isComplete &= valueFields().deserialize(*this, *this);
    // Older texts lack some of these keys and are complete all the same.
    customDeserializeAxisProperty(m_xAxisProperty.get(), "_XAXIS");
    customDeserializeAxisProperty(m_yAxisProperty.get(), "_YAXIS");
    return isComplete;
}

/// Not in the lists beside them: hosts offer those to the user. Most texts have none.
void CqXYAxisChart::serializeMissingValues()
{
    // An empty list leaves no key in the text.
    if (!m_missingValues.ids.empty())
        serializeVector(missingIDsKey, m_missingValues.ids);
    if (!m_missingValues.names.empty())
        serializeVector(missingNamesKey, m_missingValues.names);
}

void CqXYAxisChart::deserializeMissingValues()
{
    // Both results are ignored, since a text without these keys is complete as well.
    deserializeVector(missingIDsKey, m_missingValues.ids);
    deserializeVector(missingNamesKey, m_missingValues.names);
}

void CqXYAxisChart::customSerializeChartProperties() {}

bool CqXYAxisChart::customDeserializeChartProperties()
{
    // True leaves the result of `customDeserialize` as it is for chart kinds without settings of
    // their own.
    return true;
}

void CqXYAxisChart::deserializeHiddenLabels(CqAxisChartProperty& property, const std::string& prefix)
{
    // Both start as shown, so that a text has to say expressly that something is off. Example:
    // "ShowDataLabels" is false, the key for percentages is absent and "LabelContains" reads
    // `PercentageOnly`. Then both flags end as false, and the percentages are switched off. With
    // `ValueOnly` instead, the second flag stays true and the property is left alone.
    bool showsLabels = true;
    bool showsPercentages = true;
    auto contains = CqAxisChartLabelDisplayOption::ValueOnly;
    deserializeBool(prefix + "ShowDataLabels", showsLabels);
    // Texts without defaults lack the one that is off, but not the third key.
    if (!deserializeBool(prefix + "ShowDataLabelPercentages", showsPercentages)
        && deserializeEnum(prefix + "LabelContains", contains))
        showsPercentages = contains != CqAxisChartLabelDisplayOption::PercentageOnly;
    // A property that shows its labels by now keeps its percentages, whatever the text says.
    if (!showsLabels && !showsPercentages && !property.getShowDataLabels())
        property.setShowDataLabelPercentages(false);
}

void CqXYAxisChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    CqAxisChart::_customResetProperties(type, other);
    // Null, or a chart without these axes, has nothing more to give: then the base's reset is all
    // that happens.
    auto* const source = dynamic_cast<CqXYAxisChart*>(other);
    if (!source)
        return;
    // Comes before the first setting is read from the source, so that a chart kind can still bring
    // its settings up to date.
    source->beforeSettingsAreTakenOver();
    m_xAxisProperty->customResetProperties(type, source->m_xAxisProperty.get());
    m_yAxisProperty->customResetProperties(type, source->m_yAxisProperty.get());
    const bool isOtherKind = source->customSerializeTypeID() != customSerializeTypeID();
    // Has to follow the reset of the X property, or that could overwrite it. The source is asked
    // by a virtual method, as its kind may answer other than its stored flag says.
    if (isOtherKind)
        m_xAxisProperty->setShowAxis(source->getShowsXAxisOfOtherKinds());
    // Other types of reset take over the axis settings only; formats, stacking and the choice of
    // values stay as they are.
    if (type != CqChartResetType::All)
        return;
    if (isOtherKind)
        m_yAxisProperty->setIsStacked(source->getIsStackedOfOtherKinds());
    m_xAxisDataFormat.copyFrom(source->m_xAxisDataFormat);
    dataFormatUpdated(m_xAxisDataFormat);
    m_yAxisDataFormat.copyFrom(source->m_yAxisDataFormat);
    dataFormatUpdated(m_yAxisDataFormat);
    // Keeps the length, as the list runs parallel to those of ids and names, and hides every
    // value.
    m_valueShownList.assign(m_valueShownList.size(), false);
    // Otherwise a value that was wished for earlier would show again as soon as the data bring it
    // back.
    forgetMissingValues();
    updateVisibleValueMap();
}

bool CqXYAxisChart::getIsStackedOfOtherKinds()
{
    return m_yAxisProperty->getIsStacked();
}

bool CqXYAxisChart::getShowsXAxisOfOtherKinds() const
{
    return m_xAxisProperty->getShowAxis();
}

// The parts.

void CqXYAxisChart::setIsYAxisVertical(bool isVertical)
{
    // The direction goes into the structure when that is made, so a change needs a new one, and an
    // equal value must not cause that work.
    if (m_isYAxisVertical == isVertical)
        return;
    m_isYAxisVertical = isVertical;
    requestUpdateStructure();
}

CqAxisChart::AxisFormats CqXYAxisChart::obtainAxisPropertiesWithLinkedDataFormats()
{
    return {{m_xAxisProperty.get(), m_xAxisDataFormat}, {m_yAxisProperty.get(), m_yAxisDataFormat}};
}

CqAxisChartStructure* CqXYAxisChart::createStructure()
{
    auto* const structure = new CqXYAxisChartStructure(m_isYAxisVertical);
    // The structure gets plain pointers; both properties still belong to the chart.
    structure->setXAxisProperty(m_xAxisProperty.get());
    structure->setYAxisProperty(m_yAxisProperty.get());
    return structure;
}

void CqXYAxisChart::beforeCreateDataViewLayers()
{
    // Several axes may share one property; the first stands for all of them, and null means that
    // there is none.
    const auto firstAxis = [this](CqAxisProperty* property) {
        const std::vector<CqAxis*> axes = obtainAxesByAxisProperty(property);
        return axes.empty() ? nullptr : axes.front();
    };
    m_xAxis = firstAxis(m_xAxisProperty.get());
    m_yAxis = firstAxis(m_yAxisProperty.get());
}

CqAxisChartLayer* CqXYAxisChart::createDataViewLayerForGridCell(std::size_t row, std::size_t column)
{
    auto* const layer = new CqAxisChartLayer;
    // Whether items hear of moves is up to the data view and its own layer.
    layer->setShouldForwardMouseMoveEvent(true);
    // The grid goes in first so that it lies beneath the data view.
    layer->addLayer(createGridLayer(row, column));
    layer->addLayer(createDataViewLayer(row, column));
    return layer;
}

CqAxisChartBaseLayer* CqXYAxisChart::createGridLayer(std::size_t, std::size_t)
{
    // The cell does not matter here: each one gets the same two axes, as noted before the layers
    // were made.
    auto* const layer = new CqXYAxisGridLayer;
    layer->setXAxis(m_xAxis);
    layer->setXAxisTickLabelView(obtainAxisTickLabelViewByAxis(m_xAxis));
    layer->setYAxis(m_yAxis);
    layer->setYAxisTickLabelView(obtainAxisTickLabelViewByAxis(m_yAxis));
    return layer;
}

CqAxisChartLayer* CqXYAxisChart::createLayerWithHighlights(CqAxisChartDataView* view,
                                                           CqAxisProperty* valueAxisProperty)
{
    auto* const layer = new CqAxisChartLayer;
    layer->setShouldForwardMouseMoveEvent(true);
    auto* const highlightLayer = new CqAxisChartBaseLayer;
    // Added before the view so that highlights lie beneath the data. The view is told of this
    // layer separately, because it is the view that shows highlights there.
    layer->addLayer(highlightLayer);
    layer->addLayer(view);
    view->setHighlightLayer(highlightLayer);
    updateAxisChartDataViewAxisRelatedPointers(view, valueAxisProperty);
    return layer;
}

void CqXYAxisChart::updateAxisChartDataViewAxisRelatedPointers(CqAxisChartDataView* view)
{
    updateAxisChartDataViewAxisRelatedPointers(view, m_yAxisProperty.get());
}

void CqXYAxisChart::updateAxisChartDataViewAxisRelatedPointers(CqAxisChartDataView* view,
                                                               CqAxisProperty* valueAxisProperty)
{
    if (!view)
        return;
    view->setXYAxisChart(this);

    view->setXAxis(m_xAxis);
    view->setXAxisTickLabelView(obtainAxisTickLabelViewByAxis(m_xAxis));
    view->setXAxisProperty(m_xAxisProperty.get());
    view->setXAxisCacheData(obtainAxisCacheData(m_xAxisProperty.get()));
    view->setXAxisDataFormat(m_xAxisDataFormat);
    view->setScrollView(obtainScrollView(m_xAxis));

    // Looked up here instead of taken from `m_yAxis`, which holds the axis of the Y property only.
    // For a second value axis, cache and format must come from the same property, or the view
    // would mix two scales.
    const std::vector<CqAxis*> axes = obtainAxesByAxisProperty(valueAxisProperty);
    CqAxis* const axis = axes.empty() ? nullptr : axes.front();
    view->setYAxis(axis);
    view->setYAxisTickLabelView(obtainAxisTickLabelViewByAxis(axis));
    view->setYAxisProperty(valueAxisProperty);
    view->setYAxisCacheData(obtainAxisCacheData(valueAxisProperty));
    view->setYAxisDataFormat(obtainAxisDataFormats(valueAxisProperty));
}

void CqXYAxisChart::_customLayout(CqRect rect)
{
    // The provider is asked each time whether the chart takes part.
    registerRightClickMenu(getDataUser(), Condition());
    registerLinkedHighlightAction(getDataUser(), Condition());
    // Comes before the base's layout, so that the labels know what they stand for by then.
    tellTickLabelsTheirMeaning();
    CqAxisChart::_customLayout(rect);
}

void CqXYAxisChart::afterScroll(CqVirtualScrollView* scrollView, CqEvent event)
{
    CqAxisChart::afterScroll(scrollView, event);
    // Only a scroll that comes from a control with a real event clears the highlight; one with an
    // event of type `None` keeps it.
    if (event.control && event.type != CqEventType::None)
        clearHighlight(event);
}

// Settings.

void CqXYAxisChart::axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key)
{
    CqAxisChart::axisPropertyEventUpdated(property, key);
    // Both keys bear on whether the axis is continuous, and the least spacing depends on that.
    if (key == "m_isContinuous" || key == "m_isCustomizedIsContinuous")
        updateAxisMinSpacing();
}

void CqXYAxisChart::groupAxisDataFormatUpdated()
{
    CqAxisChart::groupAxisDataFormatUpdated();
    syncValueVisibleMap(); // groups are shown by their formatted names
}

void CqXYAxisChart::listenTo(CqAxisChartProperty& property,
                             std::span<const CqAxisChartSettingReaction> reactions)
{
    // Keeps a pointer and a span, not copies. Changes are heard only from the next
    // `setUpPropertyUpdatedEvents` on, so constructors have to call this before that.
    m_listenedSettings.push_back({&property, reactions});
}

void CqXYAxisChart::setUpPropertyUpdatedEvents()
{
    CqAxisChart::setUpPropertyUpdatedEvents();
    for (const ListenedSettings& settings : m_listenedSettings)
        settings.property->setUpdatedEvent(
            [this, property = settings.property](const std::string& key) { settingUpdated(*property, key); });
}

void CqXYAxisChart::resetPropertyUpdatedEvents()
{
    CqAxisChart::resetPropertyUpdatedEvents();
    // Changes made from now on are dropped, not kept for later.
    for (const ListenedSettings& settings : m_listenedSettings)
        settings.property->setUpdatedEvent({});
}

void CqXYAxisChart::settingUpdated(CqAxisChartProperty& property, const std::string& key)
{
    // Goes through all entries without stopping, since a property may be listed twice, say by a
    // base and by a chart kind. It still has one event only, so a change is answered once by each
    // list.
    for (const ListenedSettings& settings : m_listenedSettings)
        if (settings.property == &property)
            reactToSetting(settings.reactions, key);
}

void CqXYAxisChart::reactToSetting(std::span<const CqAxisChartSettingReaction> reactions,
                                   const std::string& key)
{
    // The first row with the key counts; a key without a row has no effect.
    const auto found = std::ranges::find(reactions, key, &CqAxisChartSettingReaction::key);
    if (found == reactions.end())
        return;
    switch (found->reaction) {
    // Spacing comes first, since both layouts are to work with the new one.
    case CqAxisChartReaction::ResizeCategories:
        updateAxisMinSpacing();
        requestDataViewLayout();
        setRequireToVerifyLayout(true);
        break;
    case CqAxisChartReaction::LayoutChart:
        setRequireToVerifyLayout(true);
        break;
    case CqAxisChartReaction::LayoutDataViews:
        requestDataViewLayout();
        break;
    case CqAxisChartReaction::RemeasureLabels:
        for (CqAxisChartDataView* view : getAxisChartDataViews())
            view->dataFormatChanged();
        break;
    // The layout is requested even if no data are prepared and the reload therefore does nothing.
    case CqAxisChartReaction::ReloadDataViews:
        reloadDataViews();
        requestDataViewLayout();
        break;
    // New colours leave all sizes as they are, so painting again is enough, unlike in
    // `ChangeLegend`, where the entries themselves may change and with them the room for the
    // legend.
    case CqAxisChartReaction::ReloadColors:
        for (CqAxisChartDataView* view : getAxisChartDataViews())
            view->reloadColors();
        invalidate();
        break;
    case CqAxisChartReaction::ReloadData:
        setRequireToVerifyLayout(true);
        getDataUser()->reloadData();
        break;
    case CqAxisChartReaction::RenameGroups:
        groupAxisDataFormatUpdated();
        break;
    case CqAxisChartReaction::Repaint:
        invalidate();
        break;
    case CqAxisChartReaction::ChangeDataStyle:
        changeDataStyle();
        break;
    case CqAxisChartReaction::ChangeLegend:
        for (CqAxisChartDataView* view : getAxisChartDataViews())
            view->reloadColors();
        reloadLegend();
        setRequireToVerifyLayout(true);
        break;
    }
}

void CqXYAxisChart::reloadDataViews()
{
    if (isDataUserPrepared())
        for (CqAxisChartDataView* view : getAxisChartDataViews())
            view->reloadData();
}

void CqXYAxisChart::changeDataStyle()
{
    // With the style, the X axis may turn from categories to numbers or back.
    if (isDataUserPrepared()) {
        // The order matters: axes and data views are given the cache data, so these are renewed
        // first, then the axes with their tick labels, and only then the views that draw along
        // them.
        reloadChartCacheData();
        _reloadAxesAndTickLabelViews();
        reloadDataViews();
        reloadLegend();
    }
    // Outside the condition, as spacing and layout have to follow the new style even before there
    // are data.
    updateAxisMinSpacing();
    requestDataViewLayout();
    setRequireToVerifyLayout(true);
}

// Data paths.

void CqXYAxisChart::addDataPath(CqChartDataPath* path)
{
    // From here on the chart owns the path, so callers must not delete it.
    m_dataPaths.push_back(path);
}

std::vector<CqChartDataPath*> CqXYAxisChart::getDataPaths()
{
    // The list is a copy, but its pointers still belong to the chart and are valid only as long as
    // it keeps the paths.
    return m_dataPaths;
}

CqChartDataPath* CqXYAxisChart::createDataPath()
{
    auto* const path = new CqAxisChartDataPath;
    // Moves the paths over and leaves an empty list, so that the chart neither deletes them nor
    // hands them out a second time.
    path->m_subPaths = std::exchange(m_dataPaths, {});
    return path;
}

void CqXYAxisChart::forgetDataPaths()
{
    // The list is emptied before anything is deleted, so it never holds a dangling pointer, and a
    // second call finds nothing to do.
    for (CqChartDataPath* path : std::exchange(m_dataPaths, {}))
        delete path;
}

/*
 * A chart of points or bubbles on two axes, with its own settings kept in a property object.
 * Loading data passes the size range to the data view and widens the scales where there are sizes.
 * Each layout is followed by a pass that recolours the tick labels covered by bubbles, which needs
 * the points in place; painting repeats it when the ground behind the chart has changed. Settings
 * pass to and from text through one field table, and legend and group names are read from the data
 * source.
 */
#include "charts/scatter/CqScatterChart.h"

#include "chart/CqChartLabel.h"
#include "chart/CqChartResetType.h"
#include "chart/CqChartValueText.h"
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisChartLayer.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/scatter/CqScatterChartDataView.h"
#include "charts/scatter/CqScatterChartProperty.h"
#include "charts/scatter/CqScatterChartStructure.h"
#include "charts/scatter/CqScatterPlotArea.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqReadableColor.h"
#include "render/CqDigits.h"
#include "scene/CqGround.h"
#include "serialization/CqFields.h"
#include "serialization/CqFiniteField.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace
{

using enum CqAxisChartReaction;
// Ties each setting to the work that its change causes. The names are the keys that scatterFields
// uses too.
constexpr CqAxisChartSettingReaction reactions[] = {
    {"m_scatterShowValue", LayoutDataViews},
    {"m_scatterDataVolume", ReloadDataViews},
    {"m_dataStyle", ChangeDataStyle},
    {"m_dataDensity", ChangeDataStyle},
};

/// Bubbles at the ends of a range want room beside them: a share of their distance from 0, but no more than
/// that of the range, or years would stand in one heap.
void widen(double& min, double& max)
{
    constexpr double share = 0.1;
    // Each end moves only away from 0. From -50 to 50 becomes -55 to 55, while 2000 to 2020
    // becomes 2000 to 2022: a tenth of 2020 would be 202, but a tenth of the range is 2. The lower
    // limit of 0 also keeps the bounds of clamp in order if max is below min.
    const double most = std::max(max - min, 0.0) * share;
    min -= std::clamp(-min * share, 0.0, most);
    max += std::clamp(max * share, 0.0, most);
}

void widen(CqAxisChartAxisCacheData* cache)
{
    // The cache of the y axis arrives here unchecked, so null must be accepted.
    if (!cache)
        return;
    widen(cache->m_minValue, cache->m_maxValue);
    widen(cache->m_minStackedValue, cache->m_maxStackedValue);
}

/// Where the letters of a tick label stand. Those of a slanted one go down to the left from the middle of the line's
/// end, which is not the corner of the label.
std::vector<CqRect> listLetters(CqRect label, const CqFont& font)
{
    const bool isSlanted = font.degree < 0.0;
    if (!isSlanted)
        return {cqDigitsOf(label)};
    const int size = font.fontSize;
    const int start = size / 2;
    // Each letter is taken as a square of the font size, one step further left and down than the
    // last. A label of 60 by 40 in size 12 has (40 - 6) / 12 = 2 of them, starting 18 and 30
    // pixels left of its right edge and 6 and 18 below its top. There is at least one, and a size
    // of 0 doesn't divide by zero.
    const int count = std::max((std::min(label.width, label.height) - start) / std::max(size, 1), 1);
    std::vector<CqRect> letters;
    for (int i = 0; i < count; ++i)
        letters.push_back({cqMaxX(label) - start - (i + 1) * size, label.y + start + i * size, size, size});
    return letters;
}

} // namespace

CqScatterChart::CqScatterChart()
    : CqXYAxisChart(static_cast<CqScatterChartDataUser*>(this)),
      CqScatterChartDataUser(this),
      m_scatterChartProperty(std::make_unique<CqScatterChartProperty>())
{
    listenTo(*m_scatterChartProperty, reactions);
}

CqScatterChart::~CqScatterChart() = default;

// Text.

const CqFields<CqScatterChart>& CqScatterChart::scatterFields()
{
    using C = CqScatterChart;
    using P = CqScatterChartProperty;
    // These wrap an accessor of the property object so that a row of the table can be used with
    // the chart. The object is looked up at each call, so the shared table holds no chart.
    constexpr auto get = [](auto getter) {
        return [getter](C& chart) { return std::invoke(getter, *chart.m_scatterChartProperty); };
    };
    constexpr auto set = [](auto setter) {
        return [setter](C& chart, const auto& value) {
            std::invoke(setter, *chart.m_scatterChartProperty, value);
        };
    };
    static const CqFields<C> rows{
        {"m_secondaryYAxisDataFormat", &C::m_secondaryYAxisDataFormat},
        {"m_minZ", &C::m_minZ, cqSetFinite(&C::m_minZ)},
        {"m_maxZ", &C::m_maxZ, cqSetFinite(&C::m_maxZ)},
        {"m_scatterShowValue", get(&P::getShowValue), set(&P::setShowValue)},
        {"m_scatterDataVolume",
         [](C& chart) { return static_cast<long long>(chart.m_scatterChartProperty->getDataVolume()); },
         [](C& chart, long long volume) { chart.m_scatterChartProperty->setDataVolume(volume); }},
        {"m_dataStyle", get(&P::getDataStyle), set(&P::setDataStyle)},
        {"m_dataDensity", get(&P::getDataDensity), set(&P::setDataDensity)},
    };
    return rows;
}

void CqScatterChart::customSerializeChartProperties()
{
    scatterFields().serialize(*this, *this);
}

std::string CqScatterChart::customSerializeTypeID()
{
    return "CqScatterChart";
}

bool CqScatterChart::customDeserializeChartProperties()
{
    // Must be taken before the fields are read, which overwrites both.
    const auto sizes = std::pair(m_minZ, m_maxZ);
    const bool isComplete = scatterFields().deserialize(*this, *this);
    // If the loaded data gave sizes from 5 to 80 and the text says 1 to 10, 5 to 80 stays. Without
    // prepared data, or when only part of the settings is read, the values from the text are kept.
    if (readsWholeText() && getPreparedData()) // those in the text were of the data that the chart had then
        std::tie(m_minZ, m_maxZ) = sizes;
    return isComplete;
}

void CqScatterChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    CqXYAxisChart::_customResetProperties(type, other);
    auto* const source = dynamic_cast<CqScatterChart*>(other);
    // Null or a chart of another kind ends here, with only the base class's settings reset.
    if (!source)
        return;
    m_scatterChartProperty->customResetProperties(type, source->m_scatterChartProperty.get());
    if (type != CqChartResetType::All)
        return;
    // The format is copied only in a full reset, and the update is reported after the copy so that
    // it finds the new values.
    m_secondaryYAxisDataFormat.copyFrom(source->m_secondaryYAxisDataFormat);
    dataFormatUpdated(m_secondaryYAxisDataFormat);
}

// Parts.

CqAxisChartStructure* CqScatterChart::createStructure()
{
    auto* const structure = new CqScatterChartStructure;
    structure->setXAxisProperty(getXAxisProperty());
    structure->setYAxisProperty(getYAxisProperty());
    return structure;
}

CqAxisChartBaseLayer* CqScatterChart::createDataViewLayer(std::size_t, std::size_t)
{
    auto* const layer = new CqAxisChartLayer;
    auto* const view = new CqScatterChartDataView;
    layer->addLayer(view);
    // The view gets a bare pointer. The chart goes on owning the property object.
    view->setScatterChartProperty(m_scatterChartProperty.get());
    updateAxisChartDataViewAxisRelatedPointers(view);
    view->setSecondaryYAxisDataFormat(m_secondaryYAxisDataFormat);
    // Layout, painting and loading reach the view through this pointer and test it for null first.
    m_dataView = view;
    return layer;
}

// Layout.

void CqScatterChart::layout()
{
    const CqAlive<CqObject> self = this;
    CqXYAxisChart::layout();
    // The base layout may end the chart's life, so self is tested before any member is read.
    if (self && getVisible() && m_dataView)
        colorTickLabels();
}

void CqScatterChart::paint(CqPaintConfig* config, CqRect dirty)
{
    if (m_dataView && m_page != cqGroundOf(this)) // the page may change without a layout
        colorTickLabels();
    CqXYAxisChart::paint(config, dirty);
}

/// The usual grey can't be read on bubbles of all colours.
void CqScatterChart::colorTickLabels()
{
    constexpr CqColor white{255, 255, 255};
    m_page = cqGroundOf(this);
    // Whichever of the two stands out more from the page: white on a dark one, the title colour on
    // a light one or at a tie.
    const CqColor strong =
        cqContrast(white, m_page) > cqContrast(cqTitleColor, m_page) ? white : cqTitleColor;
    CqScatterPlotArea& area = *m_dataView->getPlotArea();
    const std::vector<CqScatterPoint*> bubbles = area.listPointsOverEdges();
    const auto isCovered = [&bubbles](CqRect letters) {
        return std::ranges::any_of(bubbles,
                                   [letters](CqScatterPoint* point) { return point->liesOver(letters); });
    };
    bool isChanged = false;
    for (const auto& [axis, view] : obtainAxesAndAxisTickLabelViews()) {
        // This asks for the colour of the view, not of its labels. Labels that an earlier pass
        // made strong are therefore still handled, and go back to the caption colour once no
        // bubble covers them.
        if (!view || view->getLabelColor() != cqCaptionColor) // the host's own stays
            continue;
        for (CqObject* const child : view->getChildren()) {
            auto* const label = dynamic_cast<CqChartLabel*>(child);
            if (!label || !label->getVisible())
                continue;
            CqTextProperty property = label->getTextProperty();
            // A label's rectangle is relative to its view, while the bubbles are compared in the
            // plot area, so it must be translated first.
            const CqRect place = translateRect(label->getRect(), view, &area);
            const bool isOnBubbles = std::ranges::any_of(listLetters(place, property.font), isCovered);
            const CqColor color = isOnBubbles ? strong : cqCaptionColor;
            // exchange returns the old colour, so the flag is set by the first label that really
            // changes and stays set.
            isChanged |= std::exchange(property.color, color) != color;
            label->setTextProperty(property);
            label->setGround({}, color);
        }
    }
    // Calls the base class's layout on purpose: the chart's own would start this pass again.
    if (isChanged)
        CqXYAxisChart::layout();
}

// Settings.

void CqScatterChart::setUpAxisDataFormatUpdatedEvents()
{
    CqXYAxisChart::setUpAxisDataFormatUpdatedEvents();
    setUpSecondaryYAxisDataFormatUpdatedEvent();
}

void CqScatterChart::setUpScatterChartPropertyEvent()
{
    // The callback holds the chart itself, which is sound because the chart owns the property
    // object.
    m_scatterChartProperty->setUpdatedEvent(
        [this](const std::string& key) { settingUpdated(*m_scatterChartProperty, key); });
}

void CqScatterChart::setUpSecondaryYAxisDataFormatUpdatedEvent()
{
    setDataFormatReaction(m_secondaryYAxisDataFormat, [this] { groupOrColorFormatUpdated(); });
}

// Data.

void CqScatterChart::reloadChartCacheData()
{
    CqXYAxisChart::reloadChartCacheData();
    CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(getXAxisProperty());
    const CqAxisChartDataSource data(this);
    if (!getPreparedData() || !cache)
        return;
    // The view gets the range even if there is no data source, as that is only tested further
    // down.
    if (m_dataView)
        m_dataView->setSizeRange(m_minZ, m_maxZ);
    // Only numbers make a continuous x axis. This is set before the scale is loaded from the same
    // cache.
    cache->m_isContinuousAxis = getXAxisUserData()->m_dataType == CqChartDataType::Number;
    if (!data)
        return;
    loadScale(*cache, *getXAxisUserData());
    // Only data with sizes needs the room. Widening changes the cache in place, so it belongs
    // after loadScale and once per load: a range from 0 to 50 grows to 55, and a second time would
    // make it 60.5.
    if (cqDataCount(data->obtainZValueCount(this)) != 0) {
        widen(cache);
        widen(obtainAxisCacheData(getYAxisProperty()));
    }
}

// Groups.

std::vector<CqAxisChartLegendSection> CqScatterChart::obtainLegendSections()
{
    const CqAxisChartDataSource data(this);
    if (!data || cqDataCount(data->obtainGroupCount(this)) == 0)
        return {};
    CqAxisChartLegendSection section;
    section.type = CqAxisChartType::Scatter;
    // All groups share one section, with an entry for each value of the first group field.
    section.count = cqDataCount(data->obtainGroupDataCount(this, 0));
    section.symbolStyle = CqSymbolStyle::Circle;
    section.hasGroupNames = true;
    return {section};
}

bool CqScatterChart::obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths)
{
    if (!getPreparedData())
        return false;
    // Without prepared data the caller's list is left as it was. From here on it is emptied, even
    // if the missing source then makes the result false.
    paths.clear();
    const CqAxisChartDataSource data(this);
    if (!data)
        return false;
    const std::size_t count = cqDataCount(data->obtainGroupDataCount(this, 0));
    // Three groups give {0, 0}, {0, 1} and {0, 2}, in the order of the data source.
    for (std::size_t group = 0; group < count; ++group)
        paths.push_back({0, group});
    return true;
}

bool CqScatterChart::obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text)
{
    const CqAxisChartDataSource data(this);
    if (!getPreparedData() || !data || path.empty())
        return false;
    // The text is overwritten before null and empty data are turned down, so a caller must go by
    // the result and not by the text.
    text = data->obtainGroupData(this, path, true);
    if (data->obtainGroupDataIsNull(this, path) || data->obtainGroupDataIsEmpty(this, path))
        return false;
    // An empty text that counts as neither null nor empty data is left unformatted, and the result
    // is still true.
    if (!text.empty())
        text = cqChartNameText(*getColorDataFormat(), text, data->obtainGroupDataType(this, 0),
                               data->obtainGroupAggregateType(this, 0));
    return true;
}

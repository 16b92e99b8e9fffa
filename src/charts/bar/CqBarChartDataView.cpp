/*
 * Keeps the state of the bar view between layouts: bars by category, labels, cached texts and the
 * value whose groups are shown. Loads and changes of format or scale drop cached texts and the
 * record of the last layout, so that the next one builds anew; new colours ask for a layout but
 * keep both. Bars and labels leave their containers before they are retired. Reading a text puts
 * bars and categories together again from two parallel lists.
 */
#include "charts/bar/CqBarChartDataView.h"

#include "chart/CqChartDataFormat.h"
#include "chart/CqChartLabel.h"
#include "chart/CqChartValueText.h"
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "render/CqPixelCache.h"
#include "scene/CqParts.h"
#include "scene/CqRetirement.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <ranges>
#include <utility>

CqBarChartDataView::CqBarChartDataView() : m_thinBars(std::make_unique<CqPixelCache>())
{
    setShouldForwardMouseMoveEvent(true); // bars tell which of their segments is under the pointer
    parts()
        .derived([this] { return takeBars(); })
        .pool(m_readBars, "cqStackedBars_values")
        .pool(m_cqLabels, "m_cqLabels");
}

CqBarChartDataView::~CqBarChartDataView() = default;

// Text.

const CqFields<CqBarChartDataView>& CqBarChartDataView::fields()
{
    using View = CqBarChartDataView;
    static const CqFields<View> rows{
        {"cqStackedBars_values",
         [](const View& view) {
             // The map runs in ascending order of categories, here and where customSerialize
             // collects the keys, so the bar at place i belongs to the key at place i.
             std::vector<CqStackedBar*> bars;
             for (const auto& [category, bar] : view.m_stackedBars)
                 bars.push_back(bar);
             return bars;
         },
         [](View&, const auto&) {}}, // see m_readBars
        {"m_cqLabels", &View::m_cqLabels},
    };
    return rows;
}

void CqBarChartDataView::customSerialize()
{
    CqAxisChartDataView::customSerialize();
    std::vector<std::size_t> categories;
    for (const auto& [category, bar] : m_stackedBars)
        categories.push_back(category);
    serializeVector("cqStackedBars_keys", categories);
    fields().serialize(*this, *this);
}

std::string CqBarChartDataView::customSerializeTypeID()
{
    return "CqBarChartDataView";
}

bool CqBarChartDataView::customDeserialize()
{
    bool isComplete = CqAxisChartDataView::customDeserialize();
    // A view that died while the base was reading must not touch its members any more.
    if (hasDiedInRead())
        return false;
    isComplete &= fields().deserialize(*this, *this);
    std::vector<std::size_t> categories;
    isComplete &= deserializeVector("cqStackedBars_keys", categories);
    const std::vector<CqStackedBar*> bars = std::exchange(m_readBars, {});
    for (std::size_t i = 0; i < bars.size(); ++i) {
        // Keys 3 and 3 for two bars keep the first bar and retire the second, as emplace refuses a
        // duplicate. Two bars with one key are both retired, since no pairing can be relied on.
        const bool isOwned =
            categories.size() == bars.size() && m_stackedBars.emplace(categories[i], bars[i]).second;
        if (!isOwned)
            CqRetirement::retire(bars[i]); // nobody knows whose bar it is
    }
    forgetLayout();
    setRequireToVerifyLayout(true);
    return isComplete;
}

// What the chart tells the view.

void CqBarChartDataView::reset()
{
    removeAllLabels(); // which lie before the bars
    removeAllStackedBars();
    m_groupedValue.reset();
    m_highlightRect = {};
    forgetTexts();
    forgetLayout();
}

void CqBarChartDataView::reloadData()
{
    m_groupedValue = findGroupedValue();
    forgetTexts();
    forgetLayout();
}

void CqBarChartDataView::reloadColors()
{
    // The last layout isn't forgotten, so bars that stay in view keep their values and get new
    // colours.
    setRequireToVerifyLayout(true);
}

void CqBarChartDataView::dataFormatChanged()
{
    forgetTexts();
    forgetLayout();
    setRequireToVerifyLayout(true);
}

void CqBarChartDataView::axisScaleChanged()
{
    reloadData();
    setRequireToVerifyLayout(true);
}

void CqBarChartDataView::forgetTexts()
{
    m_valueTextCache.clear();
    m_groupLabelCache.clear();
    // Sizes are stored by a label's bar, segment and content, not by its text, so they would go
    // stale when the texts change.
    m_labelSizeCache.clear();
}

void CqBarChartDataView::forgetLayout()
{
    m_lastVisibleTicks.clear();
    m_lastFirstIndex = m_lastLastIndex = 0;
}

/// The front one first: each is the last child then, and found at once.
std::vector<CqObject*> CqBarChartDataView::takeBars()
{
    // The map is empty before anything happens to the bars, so it never holds one that is being
    // retired.
    const Bars taken = std::exchange(m_stackedBars, {});
    std::vector<CqObject*> bars;
    for (const auto& [category, bar] : std::views::reverse(taken))
        bars.push_back(bar);
    return bars;
}

void CqBarChartDataView::removeAllStackedBars()
{
    for (CqObject* bar : takeBars())
        CqRetirement::retire(bar);
}

void CqBarChartDataView::removeAllLabels()
{
    for (CqChartLabel* label : std::exchange(m_cqLabels, {}))
        CqRetirement::retire(label);
}

std::optional<std::size_t> CqBarChartDataView::findGroupedValue()
{
    // Empty means that bars are built from values. That holds without data, without a grouped
    // value, and for unstacked bars on a scale of numbers. A negative index counts as 0.
    const CqAxisChartDataSource data(m_xyAxisChart ? m_xyAxisChart->getDataUser() : nullptr);
    if (!data || (!isStacked() && isContinuousLayout()) || !data.user()->findGroupedBar(*data.provider()))
        return {};
    // Of a tornado, one side may have groups, and the other one none.
    if (data.user()->findSplitBar(*data.provider()) && !isSplit(data))
        return {};
    return static_cast<std::size_t>(std::max(obtainDataIndex(data.user(), data.provider()), 0));
}

bool CqBarChartDataView::isSplit(const CqAxisChartDataSource& data)
{
    // The index counts among the bars; obtainProviderPath turns it into the host's count, which
    // isValueSplit expects.
    const auto shown = static_cast<std::size_t>(std::max(obtainDataIndex(data.user(), data.provider()), 0));
    return data.user()->isValueSplit(*data.provider(),
                                     data.user()->obtainProviderPath(CqAxisChartType::Bar, {shown}).front());
}

// Texts.

std::string CqBarChartDataView::obtainValueText(double value)
{
    // One lookup serves both cases: try_emplace adds an empty text for a new value, which is
    // filled at once, and otherwise finds the finished one.
    const auto [text, isNew] = m_valueTextCache.try_emplace(value);
    if (isNew)
        text->second = formatValue(value);
    return text->second;
}

std::string CqBarChartDataView::obtainGroupLabelText(CqAxisChartDataProvider& provider,
                                                     CqAxisChartDataUser& user, const std::string& rawText)
{
    const CqChartDataType type = provider.obtainGroupDataType(&user, 0);
    if (type == CqChartDataType::String)
        return rawText;
    // The key is the raw text alone, without type or format. A change of either needs forgetTexts
    // first, as reloadData and dataFormatChanged do.
    const auto [text, isNew] = m_groupLabelCache.try_emplace(rawText);
    if (isNew)
        text->second = cqChartNameText(*m_xyAxisChart->getGroupDataFormat(), rawText, type,
                                       provider.obtainGroupAggregateType(&user, 0));
    return text->second;
}

/*
 * Shows a hierarchy of values as nested tiles, and supplies the texts and colours for them and for
 * the legend. The chart holds one root tile, whose layout makes the others from the nodes. A
 * reload takes the nodes from that tile, groups small ones or undoes it, updates the shares and
 * hands the root back. New formats are written into the nodes first, and labels and tooltips then
 * read them again. Tiles don't own their nodes, so the root tile must let go of them before any
 * are deleted.
 */
#include "charts/map/CqTreeMapChart.h"

#include "chart/CqChartDataPath.h"
#include "chart/CqChartValueText.h"
#include "chart/CqDataCount.h"
#include "chart/CqProviderUse.h"
#include "charts/map/CqTile.h"
#include "charts/map/CqTreeMapChartDataProvider.h"
#include "foundation/CqChartColors.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqLegend.h"

#include <cmath>
#include <utility>

using Info = CqTreeMapChartDimensionInfo;

CqTreeMapChart::CqTreeMapChart()
    : CqTreeMapChartDataUser(this),
      CqPropertyAccessor(this),
      CqChartDataAction(this),
      m_tile(new CqTile),
      m_dimensionDataFormat(this, [this] { dimensionDataFormatUpdated(); }),
      m_detailDataFormat(this, [this] { detailDataFormatUpdated(); }),
      m_valueDataFormat(this, [this] { valueDataFormatUpdated(); })
{
    addWord(m_othersWord, "Others");
    setDataUser(this);
    // Stays hidden until customReloadData has prepared the nodes and shows it.
    m_tile->setVisible(false);
    m_tile->setParentChart(this);
    m_tile->setDimensionInfo(&getRootInfo());
    m_tile->setColor(getBackgroundColor());
    addChild(m_tile);
    m_chartLegend->setShowHint(true);
    setUsualLegendPosition(CqPosition::Right);
    parts().fixed(m_tile, "m_tile").closed(m_tile);
}

CqTreeMapChart::~CqTreeMapChart()
{
    m_tile->setDimensionInfo(nullptr); // the hierarchy goes before the children do
}

// Text.

const CqFields<CqTreeMapChart>& CqTreeMapChart::fields()
{
    static const CqFields<CqTreeMapChart> rows{
        {"m_tile", &CqTreeMapChart::m_tile},
        {"m_showLabel", &CqTreeMapChart::m_showLabel, &CqTreeMapChart::setShowLabel},
        {"m_showValue", &CqTreeMapChart::m_showValue, &CqTreeMapChart::setShowValue},
        {"m_showPercentage", &CqTreeMapChart::m_showPercentage, &CqTreeMapChart::setShowPercentage},
        {"m_tileStyle", &CqTreeMapChart::m_tileStyle,
         [](CqTreeMapChart& chart, CqTreeMapChartTileStyle style) {
             // While fields are read, regrouping is only noted: style and threshold then cost one
             // reload at the end of customDeserialize, not one each as with their setters.
             chart.m_tileStyle = style;
             chart.m_mustRegroup = true;
         }},
        {"m_groupValueLessThan", &CqTreeMapChart::m_groupValueLessThan,
         [](CqTreeMapChart& chart, double percentage) {
             if (std::isnan(percentage))
                 return; // no threshold at all
             chart.m_groupValueLessThan = percentage;
             // The threshold matters in this style alone. The order in which the two are read
             // makes no difference, since a style that is read sets the flag itself.
             chart.m_mustRegroup |= chart.m_tileStyle == CqTreeMapChartTileStyle::GroupValueLessThan;
         }},
        {"m_textColor", &CqTreeMapChart::m_textColor, &CqTreeMapChart::setTextColor},
        {"m_dimensionDataFormat", &CqTreeMapChart::m_dimensionDataFormat},
        {"m_detailDataFormat", &CqTreeMapChart::m_detailDataFormat},
        {"m_valueDataFormat", &CqTreeMapChart::m_valueDataFormat},
    };
    return rows;
}

void CqTreeMapChart::customSerialize()
{
    CqChart::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqTreeMapChart::customSerializeTypeID()
{
    return "CqTreeMapChart";
}

std::string CqTreeMapChart::customSerializeVersion()
{
    return "1.0";
}

bool CqTreeMapChart::customDeserialize()
{
    bool isComplete = CqChart::customDeserialize();
    isComplete &= fields().deserialize(*this, *this);
    // Comes before the flag is looked at, so that nothing is reloaded after such a read.
    if (hasDiedInRead())
        return false;
    // The flag is cleared before the reload, and a later read starts without it.
    if (std::exchange(m_mustRegroup, false))
        reloadData();
    return isComplete;
}

// Layout.

void CqTreeMapChart::_customLayout(CqRect rect)
{
    registerRightClickMenu(this, {});
    m_tile->setRect(rect);
}

// Data.

void CqTreeMapChart::resetDimensionInfo()
{
    // The tiles point into the hierarchy that the base class resets next, so they go before it and
    // get the root again afterwards.
    m_tile->setDimensionInfo(nullptr);
    CqTreeMapChartDataUser::resetDimensionInfo();
    m_tile->setDimensionInfo(&getRootInfo());
}

/// Grouping deletes nodes, so the tiles go first.
void CqTreeMapChart::customReloadData()
{
    Info& root = getRootInfo();
    m_tile->setVisible(false);
    m_tile->setDimensionInfo(nullptr);
    switch (m_tileStyle) {
    case CqTreeMapChartTileStyle::Default:
        root.ungroupDeep();
        break;
    case CqTreeMapChartTileStyle::GroupValueLessThan:
        // A percentage of the root's value, which serves as the limit at whatever depth: with 5
        // percent and a root of 200 it is 10, so a node of 8 is small and one of 12 isn't, even if
        // 12 is little within its own group.
        const double smallest = m_groupValueLessThan / 100.0 * root.m_value;
        root.groupDeep(
            [smallest](const Info* info) {
                // A value that is NaN or infinite counts as 0, and is small as soon as the limit
                // is above 0. A comparison with NaN itself would be false and keep the node out of
                // the group.
                return (std::isfinite(info->m_value) ? info->m_value : 0.0) < smallest;
            },
            [this](const double& sum) {
                auto* const others = new Info;
                // An empty path gives the word for "Others". The node gets no index path of its
                // own, by which obtainColorSeries tells it from the groups of the provider.
                others->m_name = obtainDimensionFormattedString({});
                others->m_value = sum;
                others->m_valueText = obtainValueFormattedString(sum);
                return others;
            });
        break;
    }
    // Has to follow the grouping: the new nodes got a value and its text above, but no percentage.
    updateShares();
    m_tile->setDimensionInfo(&root);
    m_tile->setVisible(true);
}

void CqTreeMapChart::setTileStyle(CqTreeMapChartTileStyle style)
{
    // Reloads even if the style is the same as before.
    m_tileStyle = style;
    reloadData();
}

void CqTreeMapChart::setGroupValueLessThan(double percentage)
{
    // Kept in the other style, too, where it takes effect once the style changes.
    m_groupValueLessThan = percentage;
    if (m_tileStyle == CqTreeMapChartTileStyle::GroupValueLessThan)
        reloadData();
}

// Colours.

/// The provider knows the groups by their place among those that show. "Others" has none.
std::vector<CqColor> CqTreeMapChart::obtainColorSeries()
{
    const CqProviderUse provider(this);
    const std::vector<CqColor> series = getDefaultColorSeries();
    std::vector<CqColor> colors;
    // Counts groups with an index path and passes over "Others". If A, "Others" and B show, A asks
    // for place 0 and B for place 1, though B is the third in the list and its colour the third in
    // the result.
    CqIndexPath place{0};
    for (const Info* info : getRootInfo().m_visibleChildren) {
        CqColor color = cqOthersColor;
        if (!info->m_indexPath.empty()) {
            // The provider's colour comes first, then the default series in turn, and the single
            // default colour if that series is empty. Where the provider has none, whatever it
            // left in the variable is replaced.
            if (!provider || !provider->obtainValueDataColor(this, place, color))
                color = series.empty() ? getDefaultColor() : series[place[0] % series.size()];
            ++place[0];
        }
        colors.push_back(color);
    }
    // Without groups that show, the plain series goes to the tiles and the legend.
    return colors.empty() ? series : colors;
}

void CqTreeMapChart::customReloadColors()
{
    // Stored before it is handed on, because setColorSeries reaches just the tiles that exist.
    // Those which a later layout makes ask getTileColor, which reads this member.
    m_colorSeries = obtainColorSeries();
    m_tile->setColorSeries(m_colorSeries);
    m_chartLegend->setColorSeries(m_colorSeries);
}

CqColor CqTreeMapChart::getTileColor(std::size_t index) const
{
    // There may be more tiles than colours, as before the colours were first loaded.
    return index < m_colorSeries.size() ? m_colorSeries[index] : getDefaultColor();
}

// Legend.

std::size_t CqTreeMapChart::obtainLegendCellSize()
{
    // The legend counts the same list, in the same order, as obtainColorSeries and the tiles in
    // the root, so one index means the same group in each of them.
    return getRootInfo().m_visibleChildren.size();
}

std::string CqTreeMapChart::obtainLegendLabel(std::size_t index)
{
    const std::vector<Info*>& groups = getRootInfo().m_visibleChildren;
    return index < groups.size() ? groups[index]->m_name : std::string();
}

CqSymbolStyle CqTreeMapChart::obtainLegendSymbolStyle(std::size_t)
{
    return CqSymbolStyle::Rectangle;
}

// Questions about the data.

bool CqTreeMapChart::obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths)
{
    paths.clear();
    // Goes through m_allChildren, not the groups that show, so the paths needn't match the entries
    // of the legend.
    for (const Info* info : getRootInfo().m_allChildren)
        paths.push_back(info->m_indexPath);
    return true;
}

bool CqTreeMapChart::obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text)
{
    // Without a provider the text is left as it was.
    if (!CqProviderUse(this))
        return false;
    text = obtainDimensionFormattedString(path);
    return true;
}

// Texts.

std::string CqTreeMapChart::obtainValueFormattedString(const double& value)
{
    return m_valueDataFormat->formatNumber(value);
}

std::string CqTreeMapChart::obtainPercentageString(const double& value)
{
    // Percentages take the decimal separator of the value format. That is why
    // valueDataFormatUpdated works them out again, too.
    return cqWithDecimalSeparator(CqTreeMapChartDataUser::obtainPercentageString(value), m_valueDataFormat);
}

std::string CqTreeMapChart::obtainDimensionFormattedString(const CqIndexPath& path)
{
    if (path.empty())
        return m_othersWord;
    const CqProviderUse use(this);
    auto* const provider = use.as<CqTreeMapChartDataProvider>();
    if (!provider)
        return {};
    const std::size_t dimensions = cqDataCount(provider->obtainDimensionCount(this));
    // A path has one index for each dimension, then one for each level of detail. With 2
    // dimensions, a path of 2 is a dimension text, one of 3 is detail level 3 - 2 - 1 = 0, and one
    // of 4 is level 1. The test keeps the unsigned subtraction from going below 0.
    return path.size() > dimensions ? obtainDetailText(*provider, path, path.size() - dimensions - 1)
                                    : obtainDimensionText(*provider, path);
}

std::string CqTreeMapChart::obtainDetailText(CqTreeMapChartDataProvider& provider, const CqIndexPath& path,
                                             std::size_t level)
{
    const std::string text = provider.obtainDimensionDetailData(this, path);
    // Null and empty data keep the provider's text, and no number is asked of them.
    if (provider.obtainDimensionDetailDataIsNull(this, path)
        || provider.obtainDimensionDetailDataIsEmpty(this, path))
        return text;
    return cqChartNameText(*m_detailDataFormat.get(), text,
                           provider.obtainDimensionDetailDataType(this, {level}),
                           provider.obtainDimensionDetailAggregateType(this, {level}),
                           provider.obtainDimensionDetailDataNumber(this, path));
}

/// The members of all dimensions in one line. Only the first has a format.
std::string CqTreeMapChart::obtainDimensionText(CqTreeMapChartDataProvider& provider, const CqIndexPath& path)
{
    const CqIndexPath first{path.front()};
    std::string text = provider.obtainDimensionData(this, first);
    if (!provider.obtainDimensionDataIsNull(this, first) && !provider.obtainDimensionDataIsEmpty(this, first))
        text = cqChartNameText(*m_dimensionDataFormat.get(), text, provider.obtainDimensionDataType(this, 0),
                               provider.obtainDimensionAggregateType(this, 0),
                               provider.obtainDimensionDataAsNumber(this, first));
    // Each longer beginning of the path adds one member: {3, 1} gives the formatted text of {3}, a
    // blank, and the provider's text of {3, 1}.
    for (std::size_t length = 2; length <= path.size(); ++length)
        text += " " + provider.obtainDimensionData(this, {path.begin(), path.begin() + length});
    return text;
}

// What the tiles say.

void CqTreeMapChart::layoutLabels()
{
    // Places the labels anew within the tiles as they are. Areas follow values, so what is shown
    // as text doesn't move a tile.
    m_tile->layoutLabelsDeep();
    m_tile->invalidate();
}

void CqTreeMapChart::setShowLabel(bool show)
{
    m_showLabel = show;
    layoutLabels();
}

void CqTreeMapChart::setShowValue(bool show)
{
    m_showValue = show;
    layoutLabels();
}

void CqTreeMapChart::setShowPercentage(bool show)
{
    m_showPercentage = show;
    layoutLabels();
}

void CqTreeMapChart::setTextColor(CqColor color)
{
    // Set before the tiles are told: labels made later take the colour from the chart.
    m_textColor = color;
    m_tile->setTextColorDeep(color);
    m_tile->invalidate();
}

// Formats.

void CqTreeMapChart::setDimensionDataFormat(CqChartDataFormat* format)
{
    // The callback passed in the constructor leads to the same handler, so a change reported by
    // the format and a new format have the same effect.
    if (m_dimensionDataFormat.set(format))
        dimensionDataFormatUpdated();
}

void CqTreeMapChart::setDetailDataFormat(CqChartDataFormat* format)
{
    if (m_detailDataFormat.set(format))
        detailDataFormatUpdated();
}

void CqTreeMapChart::setValueDataFormat(CqChartDataFormat* format)
{
    if (m_valueDataFormat.set(format))
        valueDataFormatUpdated();
}

void CqTreeMapChart::textsChanged()
{
    layoutLabels();
    // Tooltips hold copies of the texts, which a new layout of the labels doesn't reach.
    m_tile->refreshHintRowInfoDeep();
    setRequireToVerifyLayout(true); // a resting pointer may show one of them
}

/// Without a provider the names stay as they are.
template<class IsRenamed>
void CqTreeMapChart::rename(IsRenamed isRenamed)
{
    if (!CqProviderUse(this))
        return;
    getRootInfo().forEachDeep([&](Info* info) {
        // Nodes for "Others" have an empty path, and get their word again instead of a name from
        // the provider.
        if (isRenamed(info->m_depth))
            info->m_name = obtainDimensionFormattedString(info->m_indexPath);
    });
    textsChanged();
}

void CqTreeMapChart::dimensionDataFormatUpdated()
{
    // Depth 1 holds the groups right below the root. Their names stand in the legend as well,
    // which is why it is updated here and not after a change of the detail format.
    rename([](std::uint64_t depth) { return depth == 1; });
    m_chartLegend->setDataUpdated(true);
    m_chartLegend->setRequireToVerifyLayout(true);
    setRequireToVerifyLayout(true);
}

void CqTreeMapChart::detailDataFormatUpdated()
{
    rename([](std::uint64_t depth) { return depth > 1; });
}

void CqTreeMapChart::valueDataFormatUpdated()
{
    const auto rewrite = [this](Info* info) {
        info->m_valueText = obtainValueFormattedString(info->m_value);
    };
    // The root gets its text in a call of its own, besides the walk through the nodes below it.
    rewrite(&getRootInfo());
    getRootInfo().forEachDeep(rewrite);
    // Must come before textsChanged, or labels and tooltips would take the old percentages.
    updateShares(); // they have the same decimal separator
    textsChanged();
}

// From another chart.

void CqTreeMapChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    // Null, or a chart of another kind, has nothing to copy from, and this one stays as it is.
    const auto* const source = dynamic_cast<const CqTreeMapChart*>(other);
    if (!source)
        return;
    // These keys split the fields in two. What they name decides how data is grouped and written,
    // and is copied for a reset of everything; the rest is copied for each type of reset.
    static const std::initializer_list<std::string_view> contentKeys{
        "m_tileStyle", "m_groupValueLessThan", "m_dimensionDataFormat", "m_detailDataFormat",
        "m_valueDataFormat"};
    static const CqFields<CqTreeMapChart> contents = fields().only(contentKeys);
    static const CqFields<CqTreeMapChart> looks = fields().without(contentKeys);
    looks.copy(*this, *source);
    layoutLabels();
    setTextColor(m_textColor);
    if (type != CqChartResetType::All)
        return;
    contents.copy(*this, *source);
    // Regroups by the copied style and threshold first. The format handlers then write names and
    // values into the nodes that result, and refresh legend, labels and tooltips.
    reloadData();
    dimensionDataFormatUpdated();
    detailDataFormatUpdated();
    valueDataFormatUpdated();
}

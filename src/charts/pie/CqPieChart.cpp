/*
 * Joins a pie with a legend and a title below it, and passes the host's settings on to them. One
 * table of fields serves texts and copies from another chart alike. Two kinds of change are at
 * first just marked: label colours wait for layout, unless a read applies them sooner, and a new
 * grouping of the data waits for one reload at the end of a read. A changed format marks chart and
 * pie for layout, and for labels the legend too.
 */
#include "charts/pie/CqPieChart.h"

#include "chart/CqChartLabel.h"
#include "chart/CqTitleSize.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqGeometry.h"
#include "scene/CqParts.h"
#include "serialization/CqTextLooks.h"
#include "widgets/CqLegend.h"

#include <cmath>
#include <functional>
#include <utility>

namespace
{

constexpr CqColor groupTitleColor(112, 112, 112);
constexpr const char* otherKindsKey = "m_showLegendOfOtherKinds";

// Pixels.
constexpr int titleMargin = 8; // between pie and title
constexpr int pieMargin = 4;   // around the smallest pie that may have a title

} // namespace

CqPieChart::CqPieChart()
    : CqPieChartDataUser(this),
      CqPropertyAccessor(this),
      CqChartDataAction(this),
      m_pie(new CqPie),
      m_labelDataFormat(this, [this] { labelFormatChanged(); }),
      m_valueDataFormat(this, [this] { valueFormatChanged(); }),
      m_groupTitle(new CqChartLabel)
{
    setDataUser(this);
    addWord(m_othersWord, "Others");
    m_pie->setOthersColor(cqOthersColor);
    m_pie->setLabelDataFormat(m_labelDataFormat);
    m_pie->setValueDataFormat(m_valueDataFormat);
    addChild(m_pie);

    CqTextProperty& title = m_groupTitle->getTextProperty();
    title.font.fontSize = 18;
    title.textAlign = CqTextAlign::Center;
    title.textOption = CqTextOption::SingleLineEllipsis;
    title.color = groupTitleColor;
    m_groupTitle->setGround({}, groupTitleColor);
    addChild(m_groupTitle);
    m_groupTitle->setVisible(false);

    // The same colour as the pie's slice for "Others", so that entry and slice match.
    m_chartLegend->setOthersColor(cqOthersColor);
    m_chartLegend->setShowHint(true);
    setUsualLegendPosition(CqPosition::Right);
    m_chartLegend->setVisible(false);
    parts().fixed(m_pie, "m_pie").fixed(m_groupTitle, "m_groupTitle");
}

CqPieChart::~CqPieChart() = default;

// Text.

/// Most values stand in the pie and in the title. What a text brings goes the same way as
/// what the host sets, but for the data: those are read anew only once, at the end.
const CqFields<CqPieChart>& CqPieChart::fields()
{
    const CqTextLooks<CqPieChart> groupTitle{
        [](CqPieChart& chart) { return chart.m_groupTitle->getTextProperty(); },
        [](CqPieChart& chart, const CqTextProperty& looks) { chart.m_groupTitle->setTextProperty(looks); }};
    static const CqFields<CqPieChart> rows{
        {"m_valueDatas", &CqPieChart::m_valueDatas},
        {"m_pie", &CqPieChart::m_pie},
        {"m_isDonut", &CqPieChart::getIsDonut, &CqPieChart::setIsDonut},
        {"m_labelDataFormat", &CqPieChart::m_labelDataFormat},
        {"m_valueDataFormat", &CqPieChart::m_valueDataFormat},
        {"m_minRadius", &CqPieChart::m_minRadius},
        {"m_showChartLegend", [](CqPieChart& chart) { return chart.m_chartLegend->getVisible(); },
         &CqPieChart::setShowLegend},
        {"m_showSliceSeparator", &CqPieChart::getShowSliceSeparator, &CqPieChart::setShowSliceSeparator},
        {"m_showDataCategoryLabel", [](CqPieChart& chart) { return chart.m_pie->getShowDataCategoryLabel(); },
         &CqPieChart::setShowDataCategoryLabel},
        {"m_showDataValueLabel", [](CqPieChart& chart) { return chart.m_pie->getShowDataValueLabel(); },
         &CqPieChart::setShowDataValueLabel},
        {"m_showDataPercentageLabel",
         [](CqPieChart& chart) { return chart.m_pie->getShowDataPercentageLabel(); },
         &CqPieChart::setShowDataPercentageLabel},
        {"m_dataLabelColor", &CqPieChart::getDataLabelColor, &CqPieChart::setDataLabelColor},
        {"m_groupTitle", &CqPieChart::m_groupTitle},
        {"m_showGroupTitle", [](CqPieChart& chart) { return chart.m_groupTitle->getVisible(); },
         &CqPieChart::setShowGroupTitle},
        {"m_groupTitleValue", [](CqPieChart& chart) { return chart.m_groupTitle->getText(); },
         &CqPieChart::setGroupTitleValue},
        {"m_groupDefaultTitleValue", [](CqPieChart& chart) { return chart.m_groupTitle->getDefaultText(); },
         [](CqPieChart& chart, const std::string& text) { chart.m_groupTitle->setDefaultText(text); }},
        groupTitle.fontSize("m_groupTitleFontSize"),
        groupTitle.fontName("m_groupTitleFontName"),
        groupTitle.color("m_groupTitleFontColor"),
        {"m_showLabelInsideSlice", &CqPieChart::m_showLabelInsideSlice,
         [](CqPieChart& chart, bool show) {
             chart.setShowLabelInsideSlice(show);
             // Applies at once what the setter before it has just marked, instead of leaving it to
             // layout.
             chart.updateLabelColors();
         }},
        {"m_sliceStyle", &CqPieChart::m_sliceStyle,
         [](CqPieChart& chart, CqPieChartSliceStyle style) {
             chart.m_sliceStyle = style;
             // Several rows may set this mark; customDeserialize takes it back and reloads once,
             // after the rows.
             chart.m_mustReload = true;
         }},
        {"m_numOfSliceDisplay", &CqPieChart::m_numOfSliceDisplay,
         [](CqPieChart& chart, int count) {
             chart.m_numOfSliceDisplay = count;
             // The number counts under its own style alone. The |= keeps an earlier mark, and a
             // style that arrives after the number sets the mark itself, so either order of the
             // two works.
             chart.m_mustReload |= chart.m_sliceStyle == CqPieChartSliceStyle::NumOfSliceDisplay;
         }},
        {"m_groupValueLessThan", &CqPieChart::m_groupValueLessThan,
         [](CqPieChart& chart, double percentage) {
             if (std::isnan(percentage))
                 return; // would group everything
             chart.m_groupValueLessThan = percentage;
             chart.m_mustReload |= chart.m_sliceStyle == CqPieChartSliceStyle::GroupValueLessThan;
         }},
        {"m_labelIndexes", &CqPieChart::m_labelIndexes},
    };
    return rows;
}

void CqPieChart::customSerialize()
{
    CqChart::customSerialize();
    fields().serialize(*this, *this);
    // Written just when false, since a whole text without the key reads as true.
    if (!m_showLegendOfOtherKinds)
        serializeValue(otherKindsKey, false);
}

std::string CqPieChart::customSerializeTypeID()
{
    return "CqPieChart";
}

std::string CqPieChart::customSerializeVersion()
{
    // customDeserialize takes the mere presence of a version as the sign of a whole text; its
    // number has no effect there.
    return "1.0";
}

bool CqPieChart::customDeserialize()
{
    bool isComplete = CqChart::customDeserialize();
    isComplete &= fields().deserialize(*this, *this);
    if (hasDiedInRead())
        return false;
    // A whole text always has the pie's own legend: nobody need have set that.
    if (std::string version; deserializeObjectVersion(version))
        m_showLegendOfOtherKinds = true;
    // Has to follow the rows, because m_showChartLegend goes through setShowChartLegend, which
    // sets this flag to the legend's visibility. A whole text with a hidden legend thus gives
    // false, then true for its version, and false again if the key says so. Without a version, the
    // flag stays as the rows left it unless the key is there.
    deserializeValue(otherKindsKey, m_showLegendOfOtherKinds);
    // After the rows of the slices, which a text may bring from other data.
    if (std::exchange(m_mustReload, false))
        reload();
    return isComplete;
}

// State.

void CqPieChart::setHighlightable(bool highlightable)
{
    CqChart::setHighlightable(highlightable);
    m_pie->setHighlightable(highlightable);
}

void CqPieChart::setHighlighted(bool highlighted)
{
    CqChart::setHighlighted(highlighted);
    m_pie->setHighlighted(highlighted);
}

// Layout.

void CqPieChart::_customLayout(CqRect rect)
{
    fitCaption(m_groupTitle, {rect.x, rect.y});
    cqWrapTitle(*m_groupTitle, rect.width);
    // Taken with the title wrapped in full, before cqFitTitle may shorten it, so that a low area
    // drops the title rather than keep a piece of it. With a title 30 high and an m_minRadius of
    // 20, the area must be higher than 30 + 2 * (20 + 4) = 78.
    const int least = m_groupTitle->getRect().height + 2 * (m_minRadius + pieMargin);
    cqFitTitle(*m_groupTitle, rect.width, rect.height / 2);
    CqRect title = m_groupTitle->getRect();
    CqRect pie = rect;
    // A line alone would still leave a low pie as a dot.
    if (m_groupTitle->getVisible() && rect.height > least && title.height <= rect.height / 2) {
        // The title stands at the foot and the pie above it, less the margin: in a height of 200,
        // a title of 30 starts at 170 and the pie gets 162.
        title = {rect.x, cqMaxY(rect) - title.height, rect.width, title.height};
        pie.height -= title.height + titleMargin;
    } else {
        // The visible flag isn't touched, so the title can come back when the area grows.
        title = {};
    }
    m_groupTitle->setRect(title);
    m_pie->setRect(pie);
    updateLabelColors();
}

// Settings.

void CqPieChart::setShowLegend(bool show)
{
    m_pie->setShowLegend(show);
    setShowChartLegend(show);
}

void CqPieChart::setShowChartLegend(bool show)
{
    CqChart::setShowChartLegend(show);
    m_showLegendOfOtherKinds = show;
}

void CqPieChart::setShowLabelInsideSlice(bool show)
{
    m_showLabelInsideSlice = show;
    m_pie->setShowLabelInsideSlice(show);
    // Beside the pie, colours may be replaced and figures get a shade of their own; in the slices
    // neither happens. So the labels need their colours anew.
    m_labelColorsChanged = true;
    setRequireToVerifyLayout(true);
}

void CqPieChart::setShowGroupTitle(bool show)
{
    m_groupTitle->setVisible(show);
    setRequireToVerifyLayout(true);
}

void CqPieChart::setGroupTitleValue(const std::string& text)
{
    m_groupTitle->setText(text);
}

// Colours of the labels.

template<class Getter, class Setter, class Value>
void CqPieChart::changeLabelColors(Getter getter, Setter setter, const Value& value)
{
    // An equal value leaves no mark. A new one is stored in the pie, but existing labels show it
    // only once updateLabelColors runs, and layout isn't marked here.
    if (std::invoke(getter, m_pie) == value)
        return;
    std::invoke(setter, m_pie, value);
    m_labelColorsChanged = true;
}

void CqPieChart::setAbnormalLabelColors(const std::vector<CqColor>& colors)
{
    changeLabelColors(&CqPie::getAbnormalLabelColors, &CqPie::setAbnormalLabelColors, colors);
}

void CqPieChart::setDefaultInnerLabelColor(CqColor color)
{
    changeLabelColors(&CqPie::getDefaultInnerLabelColor, &CqPie::setDefaultInnerLabelColor, color);
}

void CqPieChart::setDefaultOuterCatalogLabelColor(CqColor color)
{
    changeLabelColors(&CqPie::getDefaultOuterCatalogLabelColor, &CqPie::setDefaultOuterCatalogLabelColor,
                      color);
}

void CqPieChart::setDefaultOuterValueLabelColor(CqColor color)
{
    changeLabelColors(&CqPie::getDefaultOuterValueLabelColor, &CqPie::setDefaultOuterValueLabelColor, color);
}

void CqPieChart::updateLabelColors()
{
    // Setting the colour to itself is not idle: setDataLabelColor repeats replacement and shading
    // with the present defaults. That works because the pie keeps the colour as asked for, not as
    // replaced. The exchange clears the mark, so later layouts don't colour the labels again
    // without need.
    if (std::exchange(m_labelColorsChanged, false))
        m_pie->setDataLabelColor(m_pie->getDataLabelColor());
}

// Formats.

void CqPieChart::setLabelDataFormat(CqChartDataFormat* format)
{
    if (!m_labelDataFormat.set(format))
        return;
    m_pie->setLabelDataFormat(format);
    labelFormatChanged();
}

void CqPieChart::setValueDataFormat(CqChartDataFormat* format)
{
    if (!m_valueDataFormat.set(format))
        return;
    m_pie->setValueDataFormat(format);
    valueFormatChanged();
}

void CqPieChart::labelFormatChanged()
{
    setRequireToVerifyLayout(true);
    m_chartLegend->setDataUpdated(true);
    m_chartLegend->setRequireToVerifyLayout(true);
    // The layout mark alone doesn't say that texts are out of date; this flag makes the pie's next
    // layout write the labels anew.
    m_pie->setLabelDataFormatUpdated(true);
    m_pie->setRequireToVerifyLayout(true);
}

void CqPieChart::valueFormatChanged()
{
    setRequireToVerifyLayout(true); // a resting pointer may show a value
    m_pie->setValueDataFormatUpdated(true);
    m_pie->setRequireToVerifyLayout(true);
}

// From another chart.

void CqPieChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    // Read before the cast, as charts of other kinds have this flag too; from those, nothing more
    // is taken here. The other chart must not be null.
    m_showLegendOfOtherKinds = other->getShowLegendOfOtherKinds();
    const auto* const source = dynamic_cast<const CqPieChart*>(other);
    if (!source)
        return;
    // Goes straight to the legend, because setShowChartLegend would overwrite the flag just taken:
    // a hidden legend would turn a flag of true into false.
    m_chartLegend->setVisible(source->getShowChartLegend());
    static const std::initializer_list<std::string_view> contentKeys{
        "m_groupTitleValue",    "m_sliceStyle",      "m_numOfSliceDisplay",
        "m_groupValueLessThan", "m_labelDataFormat", "m_valueDataFormat"};
    // The table is split once. Contents go over with a full reset alone, looks with the other
    // types as well. The keys taken out of the looks below, such as the data and m_minRadius, have
    // no part in either.
    static const CqFields<CqPieChart> contents = fields().only(contentKeys);
    static const CqFields<CqPieChart> rest = fields().without(contentKeys);
    static const CqFields<CqPieChart> looks =
        rest.without({"m_valueDatas", "m_labelIndexes", "m_isDonut", "m_minRadius", "m_showChartLegend",
                      "m_groupDefaultTitleValue"});
    // These three have no row in the table. They go first, so that label colours worked out from
    // here on start from the source's defaults.
    setDefaultInnerLabelColor(source->getDefaultInnerLabelColor());
    setDefaultOuterCatalogLabelColor(source->getDefaultOuterCatalogLabelColor());
    setDefaultOuterValueLabelColor(source->getDefaultOuterValueLabelColor());
    looks.assign(*this, *source);
    // The title's rows carry font size, font name and colour; this brings the other text
    // properties, such as bold and alignment.
    m_groupTitle->setTextProperty(source->m_groupTitle->getTextProperty());
    if (type != CqChartResetType::All)
        return;
    contents.copy(*this, *source);
    // The format rows name members, not setters, so the marks that a setter would leave are made
    // here.
    labelFormatChanged();
    valueFormatChanged();
    // Comes last, because the style, number and threshold that group the data have only now been
    // copied.
    reload();
}

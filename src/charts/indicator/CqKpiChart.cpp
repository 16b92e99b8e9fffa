/*
 * Shows values, optionally with targets and groups, as tiles in a scroll view, with tiles for the
 * rows in view only. Layout sets the view's rectangle, measures all rows, fits the font of the
 * group names and sets the size of the content. The scroll view then reports its offset, and that
 * call fills the tiles. Measured extremes are kept between layouts and shared by all tiles;
 * resetData drops them. Missing numbers travel as cqMissingNumber and become dashes only when
 * formatted.
 */
#include "charts/indicator/CqKpiChart.h"

#include "chart/CqChartLabel.h"
#include "chart/CqChartValueText.h"
#include "charts/indicator/CqFittingCaption.h"
#include "charts/indicator/CqFittingFont.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "charts/indicator/CqKpiPanel.h"
#include "foundation/CqDecimals.h"
#include "foundation/CqRounding.h"
#include "foundation/CqText.h"
#include "render/CqLayoutHelper.h"
#include "render/CqTableTextRuler.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "serialization/CqFiniteField.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <cmath>

// Built once for each pass of fillPanels and shared by its tiles.
struct CqKpiChart::Looks
{
    CqTextProperty main;
    CqTextProperty sub;
    CqTextProperty target;
};

CqKpiChart::CqKpiChart()
    : CqKpiChartDataUser(this),
      CqPropertyAccessor(this),
      CqChartDataAction(this),
      m_scrollView(new CqVirtualScrollView),
      m_contentView(m_scrollView->getContentView()),
      m_fontName(CqTextProperty().font.fontName),
      m_dataFormat(this, [this] { setRequireToVerifyLayout(true); })
{
    setDataUser(this);
    addWord(m_targetCaption, "Target", ": ");
    addWord(m_valueWord, "Value");
    addWord(m_valueTargetWord, "Value Target");
    addWord(m_groupWord, "Group");
    m_scrollView->setDelegate(this);
    m_scrollView->setAlwaysShowScrollBar(true);
    m_scrollView->setAutoJumpOut(true);
    addChild(m_scrollView);
    parts()
        .fixed(m_scrollView, "m_scrollView")
        .pool(m_panels, "m_panels", m_contentView)
        .closed(m_contentView);
}

// Text.

const CqFields<CqKpiChart>& CqKpiChart::fields()
{
    // One table for all charts of this type. Its keys serve reading and writing as well as the
    // choice of what _customResetProperties copies, so a key that changes here must change there
    // too.
    static const CqFields<CqKpiChart> rows{
        {"m_scrollView", &CqKpiChart::m_scrollView},
        {"m_panels", // those that stand in the text
         [](const CqKpiChart& chart) {
             // Other uses get an empty list. The setter below does nothing, so reading through
             // this row changes no tile.
             const bool isForProperties = chart.getSerializeUseCase() == CqJsonObjectUseCase::Properties;
             return isForProperties ? chart.m_panels : std::vector<CqKpiPanel*>();
         },
         [](CqKpiChart&, const auto&) {}},
        {"m_fontColor", &CqKpiChart::m_fontColor},
        {"m_fontName", &CqKpiChart::m_fontName},
        {"m_fontSize", &CqKpiChart::m_fontSize},
        {"m_subFontColor", &CqKpiChart::m_subFontColor},
        {"m_indicatorThickness", &CqKpiChart::m_indicatorThickness},
        {"m_targetFontColor", &CqKpiChart::m_targetFontColor},
        {"m_targetFontSize", &CqKpiChart::m_targetFontSize},
        {"m_targetCaption", &CqKpiChart::m_targetCaption},
        {"m_customTargetValue", &CqKpiChart::m_customTargetValue},
        {"m_targetValueCache", &CqKpiChart::m_targetValueCache, cqSetFinite(&CqKpiChart::m_targetValueCache)},
        {"m_dataFormat", &CqKpiChart::m_dataFormat},
        {"m_increaseColor", &CqKpiChart::m_increaseColor},
        {"m_decreaseColor", &CqKpiChart::m_decreaseColor},
        {"m_bulletBackgroundColor", &CqKpiChart::m_bulletBackgroundColor},
        {"m_bulletTargetColor", &CqKpiChart::m_bulletTargetColor},
        {"m_bulletZeroColor", &CqKpiChart::m_bulletZeroColor},
        {"m_mainDisplay", &CqKpiChart::m_mainDisplay},
        {"m_offsetY", &CqKpiChart::m_offsetY},
    };
    return rows;
}

void CqKpiChart::customSerialize()
{
    CqChart::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqKpiChart::customSerializeTypeID()
{
    return "CqKpiChart";
}

std::string CqKpiChart::customSerializeVersion()
{
    return "1.1";
}

bool CqKpiChart::customDeserialize()
{
    bool isComplete = CqChart::customDeserialize();
    // Must come before the fields are touched.
    if (hasDiedInRead())
        return false;
    // Not short-circuited: the fields are read even if the base class has reported something
    // incomplete.
    isComplete &= fields().deserialize(*this, *this);
    setRequireToVerifyLayout(true, true);
    return isComplete;
}

void CqKpiChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    const auto* const source = dynamic_cast<const CqKpiChart*>(other);
    if (!source)
        return;
    // What belongs to the data rather than the looks, copied only for a full reset. The target's
    // font size and the scroll offset are in neither set, so they stay as they are with both
    // types.
    static const std::initializer_list<std::string_view> contentKeys{"m_targetCaption", "m_customTargetValue",
                                                                     "m_targetValueCache", "m_dataFormat"};
    static const CqFields<CqKpiChart> contents = fields().only(contentKeys);
    static const CqFields<CqKpiChart> rest = fields().without(contentKeys);
    static const CqFields<CqKpiChart> looks = rest.without({"m_targetFontSize", "m_offsetY"});
    looks.copy(*this, *source);
    if (type == CqChartResetType::All)
        contents.copy(*this, *source);
}

// Data.

void CqKpiChart::resetData()
{
    CqKpiChartDataUser::resetData();
    // measureRows compares settings but not values, so without this new data would be drawn with
    // the old extremes.
    m_isMeasured = false;
}

void CqKpiChart::customReloadData() {}

std::string CqKpiChart::getGroupData(std::size_t row) const
{
    return useGroup() ? m_groups[row] : std::string();
}

double CqKpiChart::getValueData(std::size_t row) const
{
    return m_values.empty() ? cqMissingNumber : m_values[row];
}

bool CqKpiChart::hasTargets() const
{
    // Either one target that the host has set for all rows, or a second value column with one for
    // each.
    return m_customTargetValue || m_valueCount == 2;
}

double CqKpiChart::getTargetValueData(std::size_t row) const
{
    if (m_customTargetValue)
        return m_targetValueCache;
    // Without a target column every row counts as missing, which spares the callers a check before
    // they index.
    return m_targetValues.empty() ? cqMissingNumber : m_targetValues[row];
}

std::string CqKpiChart::formatValue(double value) const
{
    return cqIsNumber(value) ? m_dataFormat->formatNumber(value) : "--";
}

// Layout. The scroll view calls for the tiles when it has found its offset.

bool CqKpiChart::customMouseDragging(CqEvent, bool& route)
{
    route = true;
    return false;
}

void CqKpiChart::_customLayout(CqRect rect)
{
    m_scrollView->setVisible(m_valueCount != 0);
    if (m_valueCount == 0)
        return;
    // The rectangle comes first, since row heights, and through them the size of the names, follow
    // from the height of the view. Measuring comes before fitting, which reads its results.
    m_scrollView->setRect(takeRoomOfTitle(rect, obtainLeastHeight()));
    measureRows();
    fitGroupFont();
    const CqEqualRows rows = obtainRows();
    m_scrollView->setContentWidth(rect.width);
    m_scrollView->setContentHeight(rows.count * std::max(rows.height, 0));
    m_scrollView->setRequireToVerifyLayout(true);
    registerRightClickMenu(this, {});
}

void CqKpiChart::virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view)
{
    if (m_valueCount == 0)
        return;
    const long long offset = std::max(0LL, view->getContentOffsetY());
    // Tiles are reused for other rows when the view scrolls, so an open hint would belong to a row
    // that has moved away.
    if (offset != m_offsetY)
        for (CqKpiPanel* panel : m_panels)
            panel->setOwnHintHidden();
    m_offsetY = offset;
    fillPanels();
}

/// For one figure: in a list, it stands in the upper half of its row.
int CqKpiChart::obtainLeastHeight() const
{
    return useGroup() ? obtainUsualRowHeight() / 2 : cqLeastValueHeight(m_fontName, m_fontSize);
}

int CqKpiChart::obtainUsualRowHeight() const
{
    return CqKpiPanel::obtainHeight(m_indicatorThickness, m_targetFontSize);
}

/// Without groups there is one tile, also when there is no row. Those of a list get lower together, but only where all
/// show by that: one that scrolls is easier to read with its usual rows.
CqEqualRows CqKpiChart::obtainRows() const
{
    const int room = m_scrollView->getRect().height;
    if (!useGroup())
        return {.count = 1, .height = room};
    CqEqualRows rows{.count = static_cast<long long>(m_groups.size()), .height = obtainUsualRowHeight()};
    // With a room of 300, a usual height of 60 and a least one of 40, 3 groups keep 60, as 100 is
    // more than usual. 6 groups shrink to 50. 10 groups would get 30, which is too low, so they
    // keep 60 and scroll.
    const long long fitting = room / rows.count;
    if (fitting >= CqKpiPanel::obtainLeastHeight(m_indicatorThickness, m_targetFontSize))
        rows.height = static_cast<int>(std::min<long long>(rows.height, fitting));
    return rows;
}

int CqKpiChart::obtainTileWidth() const
{
    const CqRect view = m_scrollView->getRect();
    const CqEqualRows rows = obtainRows();
    // Rows that all fit leave the full width to the tiles; otherwise twice the width of the scroll
    // bar is kept free.
    const bool isScrolled = rows.count * rows.height > view.height;
    return view.width - (isScrolled ? 2 * m_scrollView->getScrollBarWidth() : 0);
}

/// Goes through all rows, but not again for each scroll step and layout.
void CqKpiChart::measureRows()
{
    // These three settings are the key of the cache. The font is in it because its size follows
    // from the height of the tiles: a resized chart may have to measure its names again.
    Measured next{.customTargetValue = m_customTargetValue,
                  .targetValueCache = m_targetValueCache,
                  .font = CqFont(m_fontName, obtainLargestGroupSize())};
    const Measured& last = m_measured;
    if (m_isMeasured && last.customTargetValue == next.customTargetValue
        && last.targetValueCache == next.targetValueCache && last.font == next.font)
        return;

    const std::size_t count = useGroup() ? m_groups.size() : 1;
    for (std::size_t row = 0; row < count; ++row) {
        const double value = getValueData(row), target = getTargetValueData(row);
        // Values and targets share one scale, so that bars of different tiles can be compared.
        // Missing numbers must not stretch it.
        for (const double number : {value, target})
            if (cqIsNumber(number)) {
                next.maximum = std::max(next.maximum, number);
                next.minimum = std::min(next.minimum, number);
            }
        // The number with the longest text need not be an extreme: of 12.5, 99.25 and 100 the
        // maximum is 100, but 99.25 has more digits. So the largest number with decimals is kept
        // as well.
        if (cqIsNumber(value) && !cqIsWhole(value) && std::fabs(value) > std::fabs(next.fraction))
            next.fraction = value;
        // A target of 0 makes the share infinite or not a number, and a missing value overflows to
        // infinity. cqIsNumber rejects them all.
        if (const double share = value * 100.0 / target;
            cqIsNumber(share) && std::fabs(share) > std::fabs(next.share))
            next.share = share;
    }
    measureGroups(next);
    m_measured = next;
    m_isMeasured = true;
}

void CqKpiChart::measureGroups(Measured& measured) const
{
    const CqTextProperty property = makeTextProperty(measured.font.fontSize, m_fontColor, CqTextAlign::Left);
    CqTableTextRuler ruler;
    for (std::size_t row = 0; row < m_groups.size(); ++row) {
        // The ruler sorts out names that are no wider than the widest so far, so that the exact
        // measuring is done for few of many rows.
        if (!ruler.isWider(m_groups[row], property, measured.groupWidth))
            continue;
        measured.widestGroup = row;
        measured.groupWidth = cqCeilToInt(cqSharedLayoutHelper().getTextSize(m_groups[row], property).width);
    }
}

/// A name is no higher than its tile, and takes half of one that is low.
int CqKpiChart::obtainLargestGroupSize() const
{
    const int height = obtainRows().height;
    // With a font size of 30 and a usual height of 60, a tile of 60 allows 52 and so keeps 30,
    // while one lowered to 40 allows 20.
    return std::min(m_fontSize, height < obtainUsualRowHeight() ? height / 2 : height - 8);
}

/// Names get a quarter of a tile. They shrink to it together, but not below the target's text. What the longest lacks
/// then, they get, up to a third, as far as the figures can spare it.
void CqKpiChart::fitGroupFont()
{
    m_groupFontSize = obtainLargestGroupSize();
    m_groupWidth = m_measured.groupWidth;
    const int width = obtainTileWidth(), usual = width / 4;
    // Short names take just their own width, and the figures get the rest of the quarter.
    if (!useGroup() || m_groupWidth <= usual)
        return;
    CqTextProperty property = makeTextProperty(m_groupFontSize, m_fontColor, CqTextAlign::Left);
    const std::string& widest = m_groups[m_measured.widestGroup];
    // Reads property by reference, so it measures with the size that cqShrinkFont has just tried.
    const auto measure = [&] {
        return cqCeilToInt(cqSharedLayoutHelper().getTextSize(widest, property).width);
    };
    const auto fits = [&] { return measure() <= usual; };
    cqShrinkFont(property.font, obtainRows().height, fits, std::max(9, m_targetFontSize));
    m_groupFontSize = property.font.fontSize;
    const int most = std::min(width / 3, width - obtainFigureRoom());
    // In a tile of 300 the quarter is 75 and the third 100. If the figures need 180, a name of 90
    // gets 90 and one of 110 gets 100. If they need 230, only 70 would be left, and the inner
    // maximum holds the limit at 75: std::clamp needs an upper bound that isn't below the lower
    // one.
    m_groupWidth = std::clamp(measure(), usual, std::max(usual, most));
}

/// A value and its percentage need all that the names leave.
int CqKpiChart::obtainFigureRoom() const
{
    // The full width leaves nothing to spare, so fitGroupFont stays at a quarter.
    if (hasTargets() && m_mainDisplay == CqKpiChartMainDisplay::Both)
        return obtainTileWidth();
    const CqTextProperty property = makeTextProperty(std::min(m_indicatorThickness, cqReadableFontSize),
                                                     m_subFontColor, CqTextAlign::Left);
    std::vector<std::string> figures;
    if (hasTargets() && m_mainDisplay == CqKpiChartMainDisplay::Comparison)
        figures = {cqPercentageText(m_measured.share, 1, m_dataFormat)};
    else
        for (const double figure : {m_measured.minimum, m_measured.maximum, m_measured.fraction})
            figures.push_back(formatValue(figure));
    double widest = 0.0;
    for (const std::string& figure : figures)
        widest = std::max(widest, cqSharedLayoutHelper().getTextSize(figure, property).width);
    return CqKpiPanel::obtainFigureRoom(cqCeilToInt(widest));
}

// Tiles.

CqTextProperty CqKpiChart::makeTextProperty(int size, CqColor color, CqTextAlign align) const
{
    CqTextProperty property;
    property.font = CqFont(m_fontName, size);
    property.textOption = CqTextOption::SingleLineEllipsis;
    property.textAlign = align;
    property.color = color;
    return property;
}

void CqKpiChart::fillPanels()
{
    const CqRect view = m_scrollView->getRect();
    const CqEqualRows rows = obtainRows();
    const CqEqualRows::Range inView = rows.obtainInView(m_offsetY, view.height);
    const int width = obtainTileWidth();
    // With groups the main label holds the name, and the figure moves to the sub label. Without
    // groups the main label holds the figure itself.
    const int mainSize = useGroup() ? m_groupFontSize : m_fontSize;
    const CqTextAlign mainAlign = useGroup() ? CqTextAlign::Left : CqTextAlign::Center;
    const Looks looks{
        .main = makeTextProperty(mainSize, m_fontColor, mainAlign),
        .sub = makeTextProperty(m_indicatorThickness, m_subFontColor, CqTextAlign::Center),
        .target = makeTextProperty(m_targetFontSize, m_targetFontColor, CqTextAlign::Center),
    };

    cqShowPooledNodes(m_panels, inView.size(), *m_contentView);
    for (std::size_t i = 0; i < inView.size(); ++i) {
        const long long row = inView.first + static_cast<long long>(i);
        CqKpiPanel& panel = *m_panels[i];
        // Set before the texts, because fillTexts asks the panel how much room it has.
        panel.setRect({0, rows.obtainTop(row, m_offsetY), width, rows.height});
        fillPanel(panel, static_cast<std::size_t>(row), looks);
        panel.setRequireToVerifyLayout(true);
    }
}

void CqKpiChart::fillPanel(CqKpiPanel& panel, std::size_t row, const Looks& looks) const
{
    // The panel may have shown another row before, so everything that depends on the row is set
    // again, here and in the two calls at the end.
    panel.setValueData(getValueData(row));
    panel.setTargetValueData(getTargetValueData(row));
    panel.setIndicatorMaxValue(m_measured.maximum);
    panel.setIndicatorMinValue(m_measured.minimum);
    panel.setIncreaseColor(m_increaseColor);
    panel.setDecreaseColor(m_decreaseColor);
    panel.setBulletBackgroundColor(m_bulletBackgroundColor);
    panel.setBulletTargetColor(m_bulletTargetColor);
    panel.setBulletZeroColor(m_bulletZeroColor);
    fillTexts(panel, row, looks);
    fillHint(panel, row);
}

/// Without targets there is nothing to compare with. Where not all has room, the value itself comes first.
void CqKpiChart::fillTexts(CqKpiPanel& panel, std::size_t row, const Looks& looks) const
{
    const double value = getValueData(row), target = getTargetValueData(row);
    double share = value * 100.0 / target;
    // With a target of 100, a value of -0.0004 that reads as zero has a share that rounds to 0,
    // and its sign is dropped. With a target of -0.001 the share is 40 and stays.
    if (m_dataFormat->readsAsZero(value) && cqRoundToDecimals(share, 1) == 0.0)
        share = 0.0; // neither -0 nor the trace of a settled account is a loss
    // The target needs its own test: divided by cqMissingNumber, an ordinary value gives a share
    // near 0 that would pass as a number. A target of 0 fails through the share.
    const bool hasShare = cqIsNumber(value) && cqIsNumber(target) && cqIsNumber(share);
    const std::string actual = formatValue(value);
    const std::string comparison = hasShare ? cqPercentageText(share, 1, m_dataFormat) : "--";
    // In a list the name takes the main label, so just the first figure is shown and the other is
    // dropped.
    const auto setFigures = [&](const std::string& figure, const std::string& other) {
        panel.setMainLabelText(useGroup() ? getGroupData(row) : figure, looks.main,
                               useGroup() ? CqPosition::Left : CqPosition::Top, m_groupWidth);
        panel.setSubLabelText(useGroup() ? figure : other, looks.sub);
    };
    // For 50 with a target of 200, Actual puts the value first and its 25 percent second,
    // Comparison swaps them, and Both writes the percentage in brackets behind the value. Without
    // targets it is the value alone.
    switch (hasTargets() ? m_mainDisplay : CqKpiChartMainDisplay::Actual) {
    case CqKpiChartMainDisplay::Actual:
        setFigures(actual, hasTargets() ? comparison : "");
        break;
    case CqKpiChartMainDisplay::Comparison:
        setFigures(comparison, actual);
        break;
    case CqKpiChartMainDisplay::Both:
        setFigures(actual + " (" + comparison + ")", comparison);
        // The panel judges the text that it holds, so the long form is set first and replaced if
        // it doesn't fit.
        if (!panel.hasRoomForFigure())
            setFigures(actual, comparison);
        break;
    }

    // A missing target shows its dashes without the caption.
    const std::string caption = cqIsNumber(target) ? m_targetCaption : "";
    const std::string targetText = hasTargets()
        ? cqFitCaption(caption, formatValue(target), looks.target, panel.obtainTargetRoom())
        : "";
    panel.setTargetLabelText(targetText, looks.target);
    // Asked after all labels are set. Under Comparison the percentage would be the main figure;
    // here the value takes its place in both labels.
    if (!useGroup() && !panel.hasRoomForTwoFigures())
        setFigures(actual, actual);
}

void CqKpiChart::fillHint(CqKpiPanel& panel, std::size_t row) const
{
    CqHintInfo& hint = *panel.getHintInfo();
    // The hint belongs to a reused panel and still holds the lines of the row before, to which
    // addRow would add.
    hint.title.clear();
    hint.clearRows();
    hint.addRow(m_valueWord, formatValue(getValueData(row)));
    if (hasTargets())
        hint.addRow(m_valueTargetWord, formatValue(getTargetValueData(row)));
    if (useGroup())
        hint.addRow(m_groupWord, getGroupData(row));
}

// Colours.

void CqKpiChart::setScrollBarColor(CqColor color)
{
    // The scroll view keeps the colours of its bar: fields() has no row of their own for them.
    m_scrollView->setScrollBarColor(color);
}

void CqKpiChart::setScrollBarSliderColor(CqColor color)
{
    m_scrollView->setScrollBarSliderColor(color);
}

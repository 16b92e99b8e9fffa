/*
 * Fills and lays out one side of a two-sided bar chart. A reload settles two things that the other
 * methods build on: whether this side piles up groups, and whether it stands unsplit beside a side
 * that has groups. The filters for values and groups, the series index, the subtraction of the
 * smallest value and the display of shares follow from these. Tornado bars receive the pile flag
 * and the grey when they are prepared, so both the data and the property from setSide have to be
 * there before bars are built.
 */
#include "charts/bar/CqTornadoChartDataView.h"

#include "chart/CqDataCount.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/bar/CqBarLabelPlaces.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "charts/bar/CqThinBars.h"
#include "charts/bar/CqTornadoChart.h"
#include "charts/bar/CqTornadoChartProperty.h"
#include "charts/bar/CqTornadoChartStackedBar.h"
#include "foundation/CqGeometry.h"
#include "serialization/CqFields.h"

CqTornadoChartDataView::~CqTornadoChartDataView() = default;

void CqTornadoChartDataView::setSide(int dataIndex, CqTornadoChartProperty* property)
{
    m_dataIndex = dataIndex;
    m_tornadoChartProperty = property;
}

// Text.

const CqFields<CqTornadoChartDataView>& CqTornadoChartDataView::fields()
{
    // The count of the other side's groups is left out because reloadData derives it anew, and the
    // property because setSide supplies it.
    static const CqFields<CqTornadoChartDataView> rows{
        {"m_dataIndex", &CqTornadoChartDataView::m_dataIndex},
        {"m_enableLabelStackedStyle", &CqTornadoChartDataView::m_enableLabelStackedStyle},
    };
    return rows;
}

void CqTornadoChartDataView::customSerialize()
{
    CqBarChartDataView::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqTornadoChartDataView::customSerializeTypeID()
{
    return "CqTornadoChartDataView";
}

bool CqTornadoChartDataView::customDeserialize()
{
    const bool isComplete = CqBarChartDataView::customDeserialize();
    // The own fields come first in the condition: with the operands swapped, an incomplete base
    // class would keep them from being read at all.
    return fields().deserialize(*this, *this) && isComplete;
}

// Data.

void CqTornadoChartDataView::reset()
{
    CqBarChartDataView::reset();
    m_enableLabelStackedStyle = false;
    m_groupsOfOtherSide = 0;
}

void CqTornadoChartDataView::reloadData()
{
    CqBarChartDataView::reloadData();
    const CqAxisChartDataSource data(m_xyAxisChart ? m_xyAxisChart->getDataUser() : nullptr);
    if (!data)
        return;
    CqAxisChartDataUser& user = *data.user();
    // Piles need groups and exactly two bar values. With one grouped value the flag stays false,
    // and each side picks a single group by its index instead.
    m_enableLabelStackedStyle =
        user.findGroupedBar(*data.provider()) && user.obtainValueCount(CqAxisChartType::Bar) == 2;
    m_groupsOfOtherSide = 0;
    if (m_enableLabelStackedStyle && user.findSplitBar(*data.provider()) && !isSplit(data))
        m_groupsOfOtherSide = cqDataCount(data->obtainUniqueGroupDataCount(&user));
    m_hasShares = m_groupsOfOtherSide == 0; // beside the shares of groups, "100%" would be taken for one
}

/// Bars take the grey only when they are built.
void CqTornadoChartDataView::reloadColors()
{
    forgetLayout();
    CqBarChartDataView::reloadColors();
}

// What is in a bar.

CqStackedBar* CqTornadoChartDataView::createStackedBar()
{
    return new CqTornadoChartStackedBar;
}

void CqTornadoChartDataView::prepareStackedBar(CqStackedBar* bar)
{
    CqBarChartDataView::prepareStackedBar(bar);
    // A bar of another kind keeps what the base class gave it. Without a property, neither the
    // pile flag nor the grey is passed on.
    auto* const tornadoBar = dynamic_cast<CqTornadoChartStackedBar*>(bar);
    if (!tornadoBar || !m_tornadoChartProperty)
        return;
    tornadoBar->setTornadoIsStacked(m_enableLabelStackedStyle);
    tornadoBar->setStackedBarGrayBarColor(m_tornadoChartProperty->getStackedGrayBarColor());
}

bool CqTornadoChartDataView::shouldIncludeGroupValue(CqAxisChartDataUser* user,
                                                     CqAxisChartDataProvider* provider, int valueIndex)
{
    // With 3 groups, a piled side accepts 0, 1 and 2. Otherwise side 0 takes only group 0 and side
    // 1 only group 1, so with a single group side 1 stays empty.
    return valueIndex >= 0
        && static_cast<std::size_t>(valueIndex) < cqDataCount(provider->obtainUniqueGroupDataCount(user))
        && (m_enableLabelStackedStyle || valueIndex == m_dataIndex);
}

int CqTornadoChartDataView::obtainDataIndex(CqAxisChartDataUser* user, CqAxisChartDataProvider*)
{
    // With a single value both sides read value 0, and the group index tells them apart; with two
    // values, side 1 reads value 1.
    return user->obtainValueCount(CqAxisChartType::Bar) < 2 ? 0 : m_dataIndex;
}

double CqTornadoChartDataView::obtainSegmentValue(double datum)
{
    // With a smallest value of 20, a datum of 50 becomes 30 and one of 20 becomes 0. The test for
    // notSet matters because that is the largest double: subtracting it would turn the datum into
    // a huge negative number.
    const bool isDifference = m_enableLabelStackedStyle && isStacked()
        && !isStackedTo100() // shares are those of the whole values
        && m_tornadoChartProperty
        && m_tornadoChartProperty->getStackedBarStyle() == CqTornadoChartStackStyle::Difference
        && m_tornadoChartProperty->getStackedBarStyleMinValue() != CqTornadoChartProperty::notSet;
    return isDifference ? datum - m_tornadoChartProperty->getStackedBarStyleMinValue() : datum;
}

std::size_t CqTornadoChartDataView::obtainSeries(std::size_t valueIndex)
{
    // Beside 3 groups this gives 3, one past their indices 0 to 2, whatever index was asked for.
    return m_groupsOfOtherSide > 0 ? m_groupsOfOtherSide : valueIndex;
}

bool CqTornadoChartDataView::isStacked() const
{
    // obtainSegmentValue asks this too, so a change here affects which values are reduced, not
    // just how thick bars are.
    return CqBarChartDataView::isStacked() || (m_xyAxisChart && !m_xyAxisChart->canStack(m_yAxisProperty));
}

std::string CqTornadoChartDataView::obtainBarLabel(std::string label)
{
    auto* const chart = dynamic_cast<CqTornadoChart*>(m_xyAxisChart);
    if (!m_yAxisProperty || !chart)
        return label;
    // The axis's own title wins over the name of the side: "North" on an axis titled "Sales"
    // becomes "North (Sales)". Without either, no empty parentheses are added.
    const std::string own = m_yAxisProperty->getTitleValue();
    const std::string title = own.empty() ? chart->obtainNameOfSide(m_yAxisProperty) : own;
    return title.empty() ? label : label + " (" + title + ")";
}

void CqTornadoChartDataView::addGrounds(CqThinBars& bars)
{
    CqBarChartDataView::addGrounds(bars);
    for (const auto& [category, bar] : getStackedBars()) {
        if (const auto* const pile = dynamic_cast<CqTornadoChartStackedBar*>(bar))
            bars.addGround(cqOffsetDoubleRect(pile->getGrayRect(), bar->getRect().x, bar->getRect().y),
                           m_tornadoChartProperty->getStackedGrayBarColor());
    }
}

// Labels.

/// Behind the end of the bar, or inside of it at the end.
bool CqTornadoChartDataView::layoutLabelForHorizontalBar(bool outsideAllowed, CqStackedBar& bar,
                                                         CqStackedBarSegment& segment, int margin,
                                                         CqBarLabelPlace& place)
{
    // Say a bar spans 100 to 160 and grows to the right, the label is 30 wide and the margin 4, so
    // 34 are needed. If the content ends at 200, there is room for 40 and the label starts outside
    // at 164. If it ends at 180, the label goes inside and starts at 126.
    const CqRect rect = bar.obtainRectInParent(segment), content = getContentRect();
    const bool growsToTheLeft = m_yAxis && m_yAxis->getVectorNotationX() < 0;
    const int room = growsToTheLeft ? rect.x - content.x : cqMaxX(content) - cqMaxX(rect);
    const int needed = place.rect.width + margin;

    const bool isOutside = outsideAllowed && room >= needed;
    // Neither place is big enough: the caller gets false and an unchanged place.
    if (!isOutside && rect.width < needed)
        return false;
    if (isOutside)
        place.rect.x = growsToTheLeft ? rect.x - needed : cqMaxX(rect) + margin;
    else
        place.rect.x = growsToTheLeft ? rect.x + margin : cqMaxX(rect) - needed;
    // In all four cases the text is aligned towards the end of the bar: outside of a bar that
    // grows to the right it is left-aligned, inside of it right-aligned.
    place.align = growsToTheLeft == isOutside ? CqTextAlign::Right : CqTextAlign::Left;
    return true;
}

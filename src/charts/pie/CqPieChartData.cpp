/*
 * Turns the provider's rows into slices, legend entries and colours. A reload empties the pie and
 * the row lists, reads one value for each row, and lets the slice style decide which rows get a
 * slice and which are summed up in "Others". The index list grows in step with the pie's labels
 * and values, so a slice's position leads back to its row, and -1, if it is there, comes last.
 * Colours and legend are worked out from that list, so they fit the slices only once the data are
 * loaded.
 */
#include "chart/CqChartValueText.h"
#include "chart/CqDataCount.h"
#include "chart/CqProviderUse.h"
#include "charts/pie/CqPie.h"
#include "charts/pie/CqPieChart.h"
#include "charts/pie/CqPieChartDataProvider.h"
#include "widgets/CqLegend.h"

#include <cmath>
#include <utility>

namespace
{

constexpr double smallestValue = 1e-8; // below it counts as 0
constexpr int othersIndex = -1;

// Negative values add nothing and take nothing away: 50, -10 and 30 give 80, which is the whole
// that percentages are taken of.
double sumOf(const std::vector<double>& values)
{
    double sum = 0.0;
    for (const double value : values)
        sum += value > smallestValue ? value : 0.0;
    return sum;
}

/// Gives a slice the next colour of the series that neither neighbour has, if there is one.
void tellApart(CqColor& color, CqColor before, CqColor after, const std::vector<CqColor>& series,
               std::size_t index)
{
    // Starting at 1 passes over the colour the slice has now. With three colours and four slices,
    // the slice at index 3 has colour 0 like the first one; index 1 differs from both neighbours
    // and is taken. With two colours and three slices none fits, and the colour stays.
    for (std::size_t i = 1; i < series.size(); ++i) {
        const CqColor next = series[(index + i) % series.size()];
        if (next != before && next != after) {
            color = next;
            return;
        }
    }
}

} // namespace

// Slices.

/// Without a provider there is nothing that could take the place of the present data: they
/// may come from a text.
void CqPieChart::reload()
{
    if (!CqProviderUse(this))
        return;
    reloadData();
}

void CqPieChart::setSliceStyle(CqPieChartSliceStyle style)
{
    m_sliceStyle = style;
    reload();
}

void CqPieChart::setNumOfSliceDisplay(int count)
{
    m_numOfSliceDisplay = count;
    if (m_sliceStyle == CqPieChartSliceStyle::NumOfSliceDisplay)
        reload();
}

void CqPieChart::setGroupValueLessThan(double percentage)
{
    m_groupValueLessThan = percentage;
    if (m_sliceStyle == CqPieChartSliceStyle::GroupValueLessThan)
        reload();
}

void CqPieChart::customReloadData()
{
    // Emptied before the provider is asked, so that the early return below leaves an empty pie and
    // not the slices of former data.
    m_pie->clearLabelAndValue();
    m_pie->setContainOthers(false);
    m_chartLegend->setContainOthers(false);
    m_valueDatas.clear();
    m_labelIndexes.clear();

    const CqProviderUse use(this);
    auto* const provider = use.as<CqPieChartDataProvider>();
    const std::size_t rows = provider && cqDataCount(provider->obtainDimensionCount(this)) > 0
        ? cqDataCount(provider->obtainDimensionDataCount(this, 0))
        : 0;
    if (rows == 0)
        return;
    m_pie->setLabelDataType(provider->obtainDimensionDataType(this, 0));
    m_pie->setLabelAggregateType(provider->obtainDimensionAggregateType(this, 0));
    if (cqDataCount(provider->obtainValueCount(this)) > 0) {
        for (std::size_t row = 0; row < rows; ++row) {
            // Each row gets an entry, also a null one, because the position in the list is the row
            // number. Infinity and NaN become 0: a single infinite value would make the sum
            // infinite, and with it every share.
            const bool isNull = provider->obtainValueDataIsNull(this, {row});
            const double value = isNull ? 0.0 : provider->obtainValueData(this, {row});
            m_valueDatas.push_back(std::isfinite(value) ? value : 0.0);
        }
        addSlices(*provider);
    }
}

void CqPieChart::addSlices(CqPieChartDataProvider& provider)
{
    switch (m_sliceStyle) {
    case CqPieChartSliceStyle::Default:
        for (std::size_t row = 0; row < m_valueDatas.size(); ++row)
            addSlice(provider, row);
        break;
    case CqPieChartSliceStyle::NumOfSliceDisplay:
        addFirstRows(provider);
        break;
    case CqPieChartSliceStyle::GroupValueLessThan:
        addLargeRows(provider);
        break;
    }
}

// Label, value and row number must be added together; the legend and the colours look up slices by
// their position.
void CqPieChart::addSlice(CqPieChartDataProvider& provider, std::size_t row)
{
    const CqIndexPath path{row};
    m_pie->addLabel(provider.obtainDimensionData(this, path), static_cast<long long>(row),
                    provider.obtainDimensionDataIsNull(this, path),
                    provider.obtainDimensionDataIsEmpty(this, path));
    m_pie->addValue(m_valueDatas[row]);
    m_labelIndexes.push_back(static_cast<int>(row));
}

void CqPieChart::addOthers(double sum)
{
    m_pie->addLabel(m_othersWord, othersIndex, false, false);
    m_pie->addValue(sum);
    m_pie->setContainOthers(true);
    m_chartLegend->setContainOthers(true);
    m_labelIndexes.push_back(othersIndex);
}

// Rows that count as 0 use up no place. With 40, 0, 30, 20, 10 and a count of 2, the slices are 40
// and 30, and at the fourth row the remaining 30 goes to "Others". A count of 0 or less gives no
// slices at all.
void CqPieChart::addFirstRows(CqPieChartDataProvider& provider)
{
    if (m_numOfSliceDisplay <= 0)
        return;
    double rest = sumOf(m_valueDatas);
    for (std::size_t row = 0; row < m_valueDatas.size(); ++row) {
        if (m_valueDatas[row] <= smallestValue)
            continue;
        // Checked only at a further row with a value, so "Others" doesn't appear when nothing but
        // zeros is left.
        if (m_labelIndexes.size() == static_cast<std::size_t>(m_numOfSliceDisplay)) {
            addOthers(rest);
            return;
        }
        addSlice(provider, row);
        rest -= m_valueDatas[row];
    }
}

void CqPieChart::addLargeRows(CqPieChartDataProvider& provider)
{
    const double sum = sumOf(m_valueDatas);
    // From 100 percent on no row is compared, and even a row that makes up the whole sum goes into
    // "Others".
    if (m_groupValueLessThan >= 100.0) {
        addOthers(sum);
        return;
    }
    const bool isEachShown = m_groupValueLessThan <= 0.0;
    // With 150, 48, 1.5 and 0.5 at 1 percent, the sum is 200 and the limit 2: the first two get
    // slices, and "Others" gets 2. If all values are 0, so is the limit, and each row keeps its
    // slice.
    const double smallest = sum * m_groupValueLessThan / 100.0;
    double others = 0.0;
    for (std::size_t row = 0; row < m_valueDatas.size(); ++row) {
        const double value = m_valueDatas[row];
        // The tolerance lets a row that lies just at the limit have its slice in spite of
        // rounding. Negative rows get one only if the limit is 0 or less; otherwise they are in no
        // slice.
        if (isEachShown || (value >= -smallestValue && smallest - value <= smallestValue))
            addSlice(provider, row);
        else if (value >= -smallestValue)
            others += value;
    }
    if (others > smallestValue)
        addOthers(others);
}

// Colours.

std::vector<CqColor> CqPieChart::obtainColors()
{
    const CqProviderUse provider(this);
    const std::vector<CqColor> series = getDefaultColorSeries();
    if (!provider || m_valueDatas.empty())
        return series;
    std::vector<CqColor> colors;
    std::vector<std::size_t> shown; // the slices that stand side by side
    // A colour from the provider stays as it is, even if it equals that of the first slice.
    bool isLastGiven = false;
    for (const int row : m_labelIndexes) {
        // "Others" stands between the last row and the first, so these two needn't be told apart.
        if (row < 0)
            return colors;
        CqColor color;
        const bool isGiven =
            provider->obtainValueDataColor(this, {static_cast<CqIndexPath::value_type>(row)}, color);
        // Goes by the slice's position, not by its row: row 7 as the third slice gets the third
        // colour.
        if (!isGiven)
            color = series.empty() ? getDefaultColor() : series[colors.size() % series.size()];
        const bool isShown = std::cmp_less(row, m_valueDatas.size()) && m_valueDatas[row] > smallestValue;
        if (isShown) { // a text may bring rows that there are no values for
            shown.push_back(colors.size());
            isLastGiven = isGiven;
        }
        colors.push_back(color);
    }
    // The last one stands beside the first one, too.
    if (shown.size() > 1 && !isLastGiven && colors[shown.back()] == colors[shown.front()])
        tellApart(colors[shown.back()], colors[shown.end()[-2]], colors[shown.front()], series, shown.back());
    return colors;
}

void CqPieChart::customReloadColors()
{
    // Pie and legend get the same list, so that an entry has the colour of its slice.
    const std::vector<CqColor> colors = obtainColors();
    m_pie->setColorSeries(colors);
    m_chartLegend->setColorSeries(colors);
    invalidate();
}

// Legend.

std::size_t CqPieChart::obtainLegendCellSize()
{
    // Counts "Others" too, which has a legend entry like the rest.
    return m_labelIndexes.size();
}

/// What the slices say, also when they come from a text and there is no provider.
std::string CqPieChart::obtainLegendLabel(std::size_t index)
{
    return index < m_labelIndexes.size() ? m_pie->obtainCategoryText(index) : std::string();
}

CqSymbolStyle CqPieChart::obtainLegendSymbolStyle(std::size_t)
{
    return CqSymbolStyle::Circle;
}

// Questions about the data.

bool CqPieChart::obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths)
{
    paths.clear();
    for (std::size_t row = 0; row < m_valueDatas.size(); ++row)
        paths.push_back({row});
    return true;
}

bool CqPieChart::obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text)
{
    const CqProviderUse provider(this);
    if (!provider || path.empty())
        return false;
    text = provider->obtainDimensionData(this, path);
    // Null and empty names keep the provider's text; only real ones go through the label format.
    if (!provider->obtainDimensionDataIsNull(this, path) && !provider->obtainDimensionDataIsEmpty(this, path))
        text = cqChartNameText(*m_labelDataFormat.get(), text, provider->obtainDimensionDataType(this, 0),
                               provider->obtainDimensionAggregateType(this, 0));
    return true;
}

CqChartDataPath* CqPieChart::createDataPath()
{
    return nullptr;
}

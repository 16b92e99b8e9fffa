/*
 * Lays out a bar of rectangles for the values and a legend below it. Each layout clears its lists
 * and first tries `addAll`, which also updates the statistics; where not all values can show,
 * `addSome` places a head, dots and perhaps a tail. These steps only fill `m_bars` and
 * `m_legendColors`, which `showBars` and `layoutLegend` then turn into rectangles, hints and
 * legend entries. Each hint carries the index of its value, by which a press finds the node.
 */
#include "charts/strip/CqUniquenessChart.h"

#include "charts/strip/CqStripPlace.h"
#include "charts/strip/CqUniquenessChartEllipsis.h"
#include "charts/strip/CqUniquenessChartHintLayer.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "render/CqLayoutHelper.h"
#include "scene/CqParts.h"
#include "widgets/CqEqualRows.h"
#include "widgets/CqLegend.h"
#include "widgets/CqRectangle.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numeric>

namespace
{

constexpr CqColor palette[] = {{2, 144, 130, 1.0},  {12, 183, 166, 1.0},  {44, 207, 191, 1.0},
                               {94, 230, 217, 1.0}, {156, 245, 236, 1.0}, {215, 249, 246, 1.0}};

// Pixels.
constexpr double plainWidth = 10.0; // of a rectangle that stands for one slot
constexpr double gap = 1.0;         // after each rectangle
constexpr double slot = plainWidth + gap;
constexpr int leftMargin = 25;
constexpr int topMargin = 15;
constexpr int barHeight = 50;
constexpr int lowestBar = 10;
constexpr int legendMargin = 10;

constexpr double headShare = 0.9; // of the bar; the dots get the rest
// Also the number of first values in the mode `Diverse`. Up to this many values, `addAll` doesn't
// depend on the head count.
constexpr std::size_t tailCount = 5;
constexpr std::size_t firstUncoloredValue = 9; // from there on, values add no legend colour

} // namespace

CqUniquenessChart::CqUniquenessChart()
    : m_legend(new CqLegend),
      m_hintLayer(new CqUniquenessChartHintLayer),
      m_ellipsis(new CqUniquenessChartEllipsis)
{
    m_legend->setDelegate(&m_legendEntries);
    addChild(m_legend);
    addChild(m_hintLayer);
    addChild(m_ellipsis);
    parts().fixed(m_legend).fixed(m_hintLayer).fixed(m_ellipsis).pool(m_rectangles);
}

CqUniquenessChart::~CqUniquenessChart() = default;

std::string CqUniquenessChart::customSerializeTypeID()
{
    return "CqUniquenessChart";
}

// Values.

CqObject* CqUniquenessChart::addValue(double value)
{
    m_values.push_back(value);
    return m_valueNodes.add(*this, m_values.size() - 1);
}

void CqUniquenessChart::setValues(std::vector<double> values)
{
    m_values = std::move(values);
    // Nodes go by index, so those of the old values would answer for the new ones.
    m_valueNodes.clear();
}

void CqUniquenessChart::setLegendShowHint(bool show)
{
    m_legend->setShowHint(show);
}

bool CqUniquenessChart::customMouseDown(CqEvent event, bool&)
{
    CqUniquenessChartRect bar;
    if (!m_hintLayer->obtainRectAtPt(translatePointToChild(event.getMousePoint(), m_hintLayer), bar))
        return false;
    m_valueNodes.triggerEventHandler(bar.m_index, event); // may delete the chart
    return true;
}

std::size_t CqUniquenessChart::obtainCount() const
{
    // With 5 values and 3 labels, 3 show. Below this count both lists can be indexed.
    return std::min(m_values.size(), m_labels.size());
}

/// What is no number counts nothing.
double CqUniquenessChart::obtainValue(std::size_t index) const
{
    return std::isfinite(m_values[index]) ? m_values[index] : 0.0;
}

void CqUniquenessChart::updateStatistics()
{
    // Needs at least one value, as it reads the first and divides by the count. For 4 and 2 the
    // mean is 3 and the squares add up to 2, so the deviation is sqrt(2 / 2) = 1.
    const std::size_t count = obtainCount();
    double sum = 0.0;
    m_minValue = obtainValue(0);
    for (std::size_t i = 0; i < count; ++i) {
        sum += obtainValue(i);
        m_minValue = std::min(m_minValue, obtainValue(i));
    }
    const double mean = sum / static_cast<double>(count);
    double squares = 0.0;
    for (std::size_t i = 0; i < count; ++i)
        squares += (obtainValue(i) - mean) * (obtainValue(i) - mean);
    m_standardDeviation = std::sqrt(squares / static_cast<double>(count));
}

// Colours.

CqColor CqUniquenessChart::determineColor(double value)
{
    // The result depends on the calls before, so values have to come in order. Equal neighbours
    // share a colour and a change moves one on: 9, 9, 5, 1 take the palette indices 1, 1, 2 and,
    // for the smallest, the last.
    if (value == m_minValue)
        return *std::rbegin(palette);
    if (value != m_lastColoredValue)
        ++m_colorIndex;
    m_lastColoredValue = value;
    return palette[std::min(m_colorIndex, std::size(palette) - 1)];
}

void CqUniquenessChart::addLegendColor(std::size_t index, CqColor color, std::size_t most)
{
    if (m_legendColors.size() < most && index < firstUncoloredValue)
        m_legendColors.push_back({m_labels[index], color});
}

// Layout. Each step adds its rectangles and says where the next one starts.

void CqUniquenessChart::_customLayout(CqRect rect)
{
    m_barRect = {cqStripLeft(*this, rect) + leftMargin, rect.y + topMargin, rect.width - leftMargin,
                 std::min(barHeight, rect.height - topMargin)};
    m_bars.clear();
    m_legendColors.clear();
    m_colorIndex = 0;
    m_lastColoredValue = 0.0;
    // A height of 25 leaves 25 - 15 = 10 for the bar, just enough to show values. The count is
    // checked here because the statistics in `addAll` need a value.
    const bool hasValues = obtainCount() > 0 && m_barRect.height >= lowestBar && m_barRect.width >= slot;
    // `addAll` has to run before `addSome`, which relies on its statistics.
    m_ellipsis->setVisible(hasValues && !addAll());
    if (m_ellipsis->getVisible())
        addSome();
    // Runs without values too, so that the hints of the last layout go.
    showBars();

    layoutLegend(cqMaxY(rect));
}

/// Where head or tail show all values, these share the bar by their size. False, and nothing is added, where they
/// don't.
bool CqUniquenessChart::addAll()
{
    updateStatistics();
    const std::size_t count = obtainCount();
    if (std::max(obtainHeadCount(obtainHeadWidth()), tailCount) < count
        || slot * static_cast<double>(count) > m_barRect.width)
        return false;
    std::vector<double> sizes;
    for (std::size_t i = 0; i < count; ++i)
        sizes.push_back(std::max(obtainValue(i), 0.0));

    // The smallest ones keep a slot, so that the pointer finds them.
    double room = m_barRect.width, sum = std::accumulate(sizes.begin(), sizes.end(), 0.0);
    std::vector<double> ascending = sizes;
    std::ranges::sort(ascending);
    // Smallest first, a value whose share is below a slot takes a slot from the room and leaves
    // the sum. For 90, 9, 1 in 100 pixels, 1 leaves 89 for a sum of 99, then 9 leaves 78 for 90,
    // so the widths become 78, 11 and 11.
    for (const double size : ascending) {
        if (size > 0.0 && size * room >= slot * sum)
            break;
        room -= slot;
        sum -= size;
    }
    double x = 0.0;
    for (std::size_t i = 0; i < count; ++i) {
        const CqColor color = determineColor(obtainValue(i));
        addLegendColor(i, color, std::min<std::size_t>(count, 3) + 1);
        // A size of 0 stays out of the division, as the sum may be 0 too.
        const double width = sizes[i] > 0.0 ? std::max(sizes[i] / sum * room, slot) : slot;
        m_bars.push_back({i, x, width - gap, color});
        x += width;
    }
    return true;
}

/// The first ones, dots for what is left out, and the last ones.
void CqUniquenessChart::addSome()
{
    const double width = obtainHeadWidth();
    // With a tail, 400 pixels split into up to 360 - 55 = 305 for the head, 40 for the dots and 55
    // for the tail.
    const double dotsWidth = m_barRect.width * (1.0 - headShare);
    const double x = m_mode == CqUniquenessChartMode::Unique && m_standardDeviation == 0.0
        ? addUniqueHead(width)
        : addDiverseHead(width, obtainHeadCount(width));
    m_ellipsis->setRect(
        {cqTruncToInt(m_barRect.x + x), m_barRect.y, cqTruncToInt(dotsWidth), m_barRect.height});
    // The gap before the tail makes up for the one that its last rectangle doesn't need: 305 + 40
    // + 1 + 4 * 11 + 10 = 400.
    if (hasTail())
        addTail(x + dotsWidth + gap);
}

bool CqUniquenessChart::hasTail() const
{
    // Without this room the tail would make the head width negative.
    return m_mode == CqUniquenessChartMode::Unique && m_barRect.width * headShare >= slot * tailCount;
}

double CqUniquenessChart::obtainHeadWidth() const
{
    return m_barRect.width * headShare - (hasTail() ? slot * tailCount : 0.0);
}

/// In a row where that has room, else upright: a column starts higher, and scrolls.
void CqUniquenessChart::layoutLegend(int bottom)
{
    m_legendEntries.assign(m_legendColors);
    m_legend->setDataUpdated(true);
    const int top = cqMaxY(m_barRect);
    m_legend->placeBelow({m_barRect.x, top, m_barRect.width, bottom - top}, legendMargin);
    const bool fitsInRow =
        m_legend->obtainWholeCount(CqArrangement::Horizontal) == m_legendEntries.get().size();
    m_legend->setArrangement(fitsInRow ? CqArrangement::Horizontal : CqArrangement::Vertical);
    m_legend->setRequireToVerifyLayout(true);
}

/// All values are the same, so each gets as much as the smallest one.
double CqUniquenessChart::addUniqueHead(double width)
{
    long long remaining = cqFloorToInt64(width / slot);
    double x = 0.0;
    for (std::size_t i = 0; i < obtainCount() && remaining > 0; ++i, --remaining) {
        const CqColor color = determineColor(obtainValue(i));
        addLegendColor(i, color, 3);
        m_bars.push_back({i, x, plainWidth, color});
        x += slot;
    }
    return x;
}

/// The more the values differ, the fewer.
std::size_t CqUniquenessChart::obtainHeadCount(double width) const
{
    if (m_mode == CqUniquenessChartMode::Diverse)
        return tailCount;
    if (m_standardDeviation == 0.0)
        return static_cast<std::size_t>(width / slot);
    if (m_standardDeviation >= 100.0)
        return 2;
    if (m_standardDeviation >= 10.0)
        return 3;
    if (m_standardDeviation >= 1.0)
        return 5;
    // For small differences, a value takes as many slots as its whole part, at least one, until
    // the next has no room. 110 pixels are 10 slots, so of 4, 3, 3, 3 the first three fit exactly.
    std::size_t count = 0;
    double room = std::floor(width / slot);
    for (; count < obtainCount(); ++count) {
        const double slots = std::max(std::floor(obtainValue(count)), 1.0);
        if (room < slots)
            break;
        room -= slots;
    }
    return std::max<std::size_t>(count, 3);
}

/// Values above the last one share the room that plain rectangles leave.
double CqUniquenessChart::addDiverseHead(double width, std::size_t count)
{
    count = std::min(count, obtainCount());
    const double last = obtainValue(obtainCount() - 1);
    double sum = 0.0;
    for (std::size_t i = 0; i < count; ++i)
        sum += obtainValue(i) > last ? obtainValue(i) : 0.0;
    // A slot for each rectangle is set aside first. In 305 pixels, 50, 30 and 20 with a last value
    // of 10 share 305 - 33 = 272, which makes them 146, 91 and 64 wide. With their gaps that is
    // 304, as rounding down keeps them within the width.
    const double shared = std::max(width - slot * static_cast<double>(count), 0.0);
    double x = 0.0;
    for (std::size_t i = 0; i < count && x + plainWidth <= width; ++i) {
        const double value = obtainValue(i);
        const bool isPlain = value <= last || !(sum > 0.0);
        const double barWidth = isPlain ? plainWidth : std::floor(value / sum * shared + plainWidth);
        const CqColor color = determineColor(value);
        addLegendColor(i, color, std::min<std::size_t>(count, 3) + 1);
        m_bars.push_back({i, x, barWidth, color});
        x += barWidth + gap;
    }
    return x;
}

/// None that stands in the head already.
void CqUniquenessChart::addTail(double x)
{
    const std::size_t count = obtainCount();
    // `m_bars` holds just the head here, so its size is the first index not shown: with 6 of 8
    // values in the head, 6 and 7 follow. The inner `min` keeps the unsigned difference from
    // wrapping below five values.
    for (std::size_t i = std::max(m_bars.size(), count - std::min(tailCount, count)); i < count;
         ++i, x += slot)
        m_bars.push_back({i, x, plainWidth, *std::rbegin(palette)});
}

void CqUniquenessChart::showBars()
{
    m_valueNodes.valuesShown();
    m_hintLayer->setRect(m_barRect);
    m_hintLayer->clear();
    // Has to come before the loop, which indexes one rectangle for each bar.
    cqShowPooledNodes(m_rectangles, m_bars.size(), *this);
    for (std::size_t i = 0; i < m_bars.size(); ++i) {
        // `bar.value` is an index into values and labels, not the count itself.
        const Bar& bar = m_bars[i];
        const int x = cqTruncToInt(m_barRect.x + bar.x);
        const int width = cqTruncToInt(bar.width);
        m_rectangles[i]->setRect({x, m_barRect.y, width, m_barRect.height});
        m_rectangles[i]->setColor(bar.color);
        m_rectangles[i]->setHighlightable(getHighlightable());
        m_hintLayer->registerHint({x - m_barRect.x, 0, width, m_barRect.height}, m_labels[bar.value],
                                  cqToString(cqTruncToInt64(obtainValue(bar.value))));
        // The hint just registered is the last one; `customMouseDown` reads this index.
        m_hintLayer->getBarRects().back().m_index = static_cast<int>(bar.value);
    }
}

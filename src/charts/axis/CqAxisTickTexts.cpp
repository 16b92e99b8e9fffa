/*
 * Keeps the ticks of an axis in ascending order and tells how much room their texts take,
 * measuring as few of them as it can. A first pass asks the source for each text, bounds its width
 * by its letters, and marks repeats. Questions about ticks go to the current row, either all ticks
 * or the first of each run of equal texts. Exact sizes come from measure(), which keeps them until
 * reset(), whereas setTicks() drops only what depends on the set of ticks.
 */
#include "charts/axis/CqAxisTickTexts.h"

#include "charts/axis/CqCategoryOrder.h"
#include "foundation/CqAngle.h"
#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <numeric>

namespace
{

constexpr double turnedMargin = 4.0; // pixels

CqSize roundUp(double width, double height)
{
    return {cqCeilToInt(width), cqCeilToInt(height)};
}

/// Of the box around a turned text.
CqSize turnedSize(CqDoubleSize size, double degree)
{
    // The sign of the angle doesn't matter. A text of 40 by 10 turned by 30 degrees takes 0.5 * 10
    // + 0.87 * 40 = 39.6 in width, with the margin 44 after rounding up, and 8.7 + 20 = 28.7 in
    // height, so 29. Without any width there is no margin either.
    const double c = std::fabs(std::cos(cqToRadians(degree)));
    const double s = std::fabs(std::sin(cqToRadians(degree)));
    const double width = s * size.height + c * size.width;
    return roundUp(width > 0.0 ? width + turnedMargin : width, c * size.height + s * size.width);
}

/// Whether `text` has digits and signs where `shape` has them, as far as it goes.
bool hasShape(std::string_view text, std::string_view shape)
{
    // A text longer than the shape fails, because the sizes then differ. An empty one fits.
    return std::ranges::equal(text, shape.substr(0, text.size()), [](char byte, char expected) {
        if (expected == '0')
            return byte >= '0' && byte <= '9';
        return byte == expected || (expected == '-' && (byte == '/' || byte == '.'));
    });
}

/// Such as "2024-03" and "2024/03/01 12:30", but not the article "4711-081".
bool isDateOrTime(std::string_view text)
{
    // Beginnings count too, so "2024" is a date and "12:30" a time. "4711-081" fails at its last
    // digit, where the shape has a sign.
    return hasShape(text, "0000-00-00 00:00:00") || hasShape(text, "00:00:00");
}

} // namespace

// m_letters is made from m_property, which therefore has to stay declared before it.
CqAxisTickTexts::CqAxisTickTexts(Source source, Core core, SecondsPerTick secondsPerTick)
    : m_source(std::move(source)),
      m_core(std::move(core)),
      m_secondsPerTick(std::move(secondsPerTick)),
      m_letters(m_property.font)
{
}

// The ticks.

void CqAxisTickTexts::Row::compareDistances()
{
    // Relies on ascending ticks. Fewer than two leave both distances at 0.0, which counts as
    // equal.
    leastDistance = ticks.size() < 2 ? 0.0 : std::numeric_limits<double>::max();
    double most = 0.0;
    for (std::size_t i = 1; i < ticks.size(); ++i) {
        leastDistance = std::min(leastDistance, ticks[i] - ticks[i - 1]);
        most = std::max(most, ticks[i] - ticks[i - 1]);
    }
    haveEqualDistances = most - leastDistance <= leastDistance * 1e-6; // rounding
}

void CqAxisTickTexts::setTicks(std::vector<double> ticks)
{
    // NaN has to go before sorting, since it has no place in the order that sort() requires.
    std::erase_if(ticks, [](double tick) { return std::isnan(tick); });
    std::ranges::sort(ticks);
    ticks.erase(std::unique(ticks.begin(), ticks.end()), ticks.end());
    m_all.ticks = std::move(ticks);
    m_all.compareDistances();
    // Skipping ends here because m_first still holds former ticks until gauge() empties it.
    m_isGauged = m_isSkipping = false;
    m_inkHeight.reset();
    m_duration.reset();
}

bool CqAxisTickTexts::setMeaning(CqChartDataType type, bool isScale, bool areRanges)
{
    const bool isOther = type != m_type || isScale != m_isScale || areRanges != m_areRanges;
    m_type = type;
    m_isScale = isScale;
    m_areRanges = areRanges;
    return isOther;
}

void CqAxisTickTexts::reset(const CqTextProperty& property, double degree)
{
    m_property = property;
    // Texts are measured upright; turnedSize() works out the turned box from that with m_degree.
    m_property.font.degree = 0.0;
    if (m_letters.getFont() != m_property.font)
        m_letters = CqLetterWidths(m_property.font);
    m_degree = degree;
    m_isGauged = m_isSkipping = false;
    m_inkHeight.reset();
    m_infos.clear();
}

bool CqAxisTickTexts::skipRepeated()
{
    // Has to come first: it finds the repeats and empties an outdated m_first, which is then
    // filled at most once until the next gauging.
    gauge();
    if (m_hasRepeated && m_first.ticks.empty())
        findFirst();
    m_isSkipping = m_hasRepeated;
    return m_isSkipping;
}

// What texts tell without being measured.

void CqAxisTickTexts::gauge()
{
    if (m_isGauged)
        return;
    // Everything starts afresh, as an earlier run may have ended halfway with an exception.
    m_all.maxWidths.clear();
    m_all.maxWidths.reserve(m_all.ticks.size());
    m_first = {};
    m_isRepeated.assign(m_all.ticks.size(), false);
    m_hasRepeated = false;
    m_areAscending = true;
    std::string former;
    for (std::size_t i = 0; i < m_all.ticks.size(); ++i) {
        std::string text = m_source(m_all.ticks[i]);
        // Letters take no more room together than alone, but for a rounding.
        m_all.maxWidths.push_back(text.empty() ? 0.0F : static_cast<float>(m_letters.sumOf(text) + 1.0));
        const int order = former.compare(text);
        // The first text is compared with an empty one, so without the check of the index an empty
        // first text would count as repeated.
        if (order == 0 && i > 0)
            m_isRepeated[i] = m_hasRepeated = true;
        m_areAscending &= order <= 0;
        former = std::move(text);
    }
    findLongest(m_all);
    m_isGauged = true; // not before: the host may have thrown
}

void CqAxisTickTexts::findFirst()
{
    std::vector<std::size_t> indexes;
    for (std::size_t i = 0; i < m_isRepeated.size(); ++i)
        if (!m_isRepeated[i])
            indexes.push_back(i);
    // The first tick is never repeated, so indexes[1] is the length of the first run, and the
    // second run goes from there to `end`. With runs that begin at 0, 2 and 14, the first has 2
    // ticks and the second 12, so the first is dropped.
    const std::size_t end = indexes.size() > 2 ? indexes[2] : m_isRepeated.size();
    if (indexes.size() > 1 && indexes[1] < end - indexes[1])
        indexes.erase(indexes.begin()); // they would all keep the distance that this one has to the next
    for (const std::size_t i : indexes) {
        m_first.ticks.push_back(m_all.ticks[i]);
        m_first.maxWidths.push_back(m_all.maxWidths[i]);
        // Counts up from -1. If ticks 2, 14 and 26 are kept and 15 is the longest of all, this
        // ends at 1, which is tick 14. The cast keeps a `longest` of -1 from turning into a huge
        // unsigned number.
        if (static_cast<long long>(i) <= m_all.longest)
            ++m_first.longest; // ends at the one with the same text
    }
    m_first.compareDistances();
    // Still -1 when the longest text was in the dropped run, or when there are no texts.
    if (m_first.longest < 0)
        findLongest(m_first);
}

/// Some letters move closer together than others, so a few of the widest are measured.
void CqAxisTickTexts::findLongest(Row& row)
{
    constexpr std::size_t most = 12;
    std::vector<std::size_t> indexes(row.ticks.size());
    std::iota(indexes.begin(), indexes.end(), 0);
    const std::size_t count = std::min(most, indexes.size());
    std::ranges::partial_sort(indexes, indexes.begin() + static_cast<std::ptrdiff_t>(count),
                              std::ranges::greater(), [&row](std::size_t i) { return row.maxWidths[i]; });
    row.longest = -1;
    int widest = 0;
    // The bounds descend, so behind the first empty text there are only empty ones.
    for (std::size_t i = 0; i < count && row.maxWidths[indexes[i]] > 0.0F; ++i) {
        const int width = measure(row.ticks[indexes[i]]).size.width;
        if (row.longest < 0 || width > widest) {
            widest = width;
            row.longest = static_cast<long long>(indexes[i]);
        }
    }
}

// The pointer leads into the current row and is invalid once setTicks() replaces the ticks.
const double* CqAxisTickTexts::longest()
{
    gauge();
    return row().longest < 0 ? nullptr : &row().ticks[row().longest];
}

const double* CqAxisTickTexts::shortest()
{
    if (!longest())
        return nullptr;
    // Empty texts count as the widest, so they never win; longest() has made sure that there is
    // another.
    const auto lengthOf = [](float width) {
        return width > 0.0F ? width : std::numeric_limits<float>::max();
    };
    const std::vector<float>& widths = row().maxWidths;
    return &row().ticks[std::ranges::min_element(widths, {}, lengthOf) - widths.begin()];
}

double CqAxisTickTexts::maxWidth(std::size_t index)
{
    gauge();
    return row().maxWidths[index];
}

bool CqAxisTickTexts::areDatesFromDigits()
{
    const double* const tick = areDates() && !m_areRanges ? longest() : nullptr;
    const std::string text = tick ? measure(*tick).text : "";
    return !text.empty() && text[0] >= '0' && text[0] <= '9';
}

bool CqAxisTickTexts::areNames()
{
    // Without any text, the type alone decides.
    if (m_type != CqChartDataType::String || !longest())
        return m_type == CqChartDataType::String;
    const std::string text = measure(*longest()).text;
    if (!isDateOrTime(text))
        return true;
    if (m_areAscending)
        return false;
    // Times such as 22:00, 23:00, 00:00 don't ascend as texts, yet they are no names, because each
    // is a short step on the clock after the one before.
    const bool areTimes = text.find(':') == 2;
    const auto textAt = [this](std::size_t i) { return textOf(m_all.ticks[i]); };
    return !areTimes
        || cqAreInAnyOrder(m_all.ticks.size(), textAt, CqChartDataType::Time, CqChartAggregateType::None);
}

// Measuring.

CqDoubleSize CqAxisTickTexts::sizeOf(const std::string& text) const
{
    return cqSharedLayoutHelper().getTextSize(text, m_property);
}

std::string CqAxisTickTexts::textOf(double tick) const
{
    const auto info = m_infos.find(tick);
    return info == m_infos.end() ? m_source(tick) : info->second.text;
}

CqVirtualAxisLabelInfo CqAxisTickTexts::measure(double tick)
{
    const auto known = m_infos.find(tick);
    if (known != m_infos.end())
        return known->second;
    CqVirtualAxisLabelInfo info;
    info.text = m_source(tick);
    const CqDoubleSize size = sizeOf(info.text);
    info.size = roundUp(size.width, size.height);
    info.rotatedSize = turnedSize(size, m_degree);
    return m_infos.emplace(tick, std::move(info)).first->second;
}

// `core` counts bytes, so it has to end between two characters. The whole text wins where the
// ellipsis would take more room than what it replaces.
double CqAxisTickTexts::leastWidth(double tick)
{
    const CqVirtualAxisLabelInfo& info = measure(tick);
    const std::size_t core = m_core(tick, info.text);
    const double whole = info.size.width;
    return core < info.text.size() ? std::min(whole, sizeOf(info.text.substr(0, core) + "…").width) : whole;
}

double CqAxisTickTexts::inkHeight()
{
    if (m_inkHeight)
        return *m_inkHeight;
    double sum = 0.0;
    // Goes through all ticks, even while some are skipped, so the result holds for both rows.
    for (const double tick : m_all.ticks)
        sum += cqInkHeight(measure(tick).text, m_property);
    m_inkHeight = m_all.ticks.empty() ? 0.0 : sum / static_cast<double>(m_all.ticks.size());
    return *m_inkHeight;
}

bool CqAxisTickTexts::doTouch(std::size_t step, double valueSpacing, double gap)
{
    gauge();
    const std::size_t count = row().ticks.size();
    // A step of 0 would compare a text with itself, and from `count` on there are no pairs.
    if (row().longest < 0 || step == 0 || step >= count)
        return false;
    // Most likely there, and then no other text has to be measured.
    const std::size_t longest = row().longest;
    if (longest + step < count && doTouch(longest, longest + step, valueSpacing, gap))
        return true;
    if (longest >= step && doTouch(longest - step, longest, valueSpacing, gap))
        return true;
    for (std::size_t i = 0; i + step < count; ++i)
        if (doTouch(i, i + step, valueSpacing, gap))
            return true;
    return false;
}

// `first` has to be before `second`. Ticks 3 and 5 with a spacing of 20 and a gap of 4 are 36
// apart; bounds of 30 and 40 need 15.5 + 20.5 = 36, so they don't touch, and nothing is measured.
bool CqAxisTickTexts::doTouch(std::size_t first, std::size_t second, double valueSpacing, double gap)
{
    const std::vector<double>& ticks = row().ticks;
    const std::vector<float>& maxWidths = row().maxWidths;
    const double distance = (ticks[second] - ticks[first]) * valueSpacing - gap;
    const auto isTooClose = [distance](double a, double b) { return distance < a * 0.5 + b * 0.5; };
    // The measured widths are rounded up.
    return isTooClose(maxWidths[first] + 1.0, maxWidths[second] + 1.0)
        && isTooClose(measure(ticks[first]).size.width, measure(ticks[second]).size.width);
}

// Needs at least two ticks, as it divides by their least distance. The duration of a tick is asked
// for once and kept until setTicks().
long long CqAxisTickTexts::roundUpTimes(long long count, long long step, long long most)
{
    if (!m_duration)
        m_duration = CqCategoryDuration(m_secondsPerTick());
    // Of neighbours with the same text, one stands for all.
    const long long ticks = cqRoundToInt(row().leastDistance / m_all.leastDistance);
    // With months of which only the first of each year is kept, a kept tick stands for 12, so a
    // step of 2 is rounded as 24 ticks.
    return m_duration->times(ticks * step).roundUp(count, most);
}

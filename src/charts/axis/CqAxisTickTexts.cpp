#include "charts/axis/CqAxisTickTexts.h"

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
    const double c = std::fabs(std::cos(cqToRadians(degree)));
    const double s = std::fabs(std::sin(cqToRadians(degree)));
    const double width = s * size.height + c * size.width;
    return roundUp(width > 0.0 ? width + turnedMargin : width, c * size.height + s * size.width);
}

} // namespace

CqAxisTickTexts::CqAxisTickTexts(Source source, Core core)
    : m_source(std::move(source)), m_core(std::move(core)), m_letters(m_property.font)
{
}

void CqAxisTickTexts::setTicks(std::vector<double> ticks)
{
    std::erase_if(ticks, [](double tick) { return std::isnan(tick); });
    std::ranges::sort(ticks);
    ticks.erase(std::unique(ticks.begin(), ticks.end()), ticks.end());
    m_ticks = std::move(ticks);
    m_isGauged = false;
    const auto isAsFar = [this](double first, double second) {
        const double distance = m_ticks[1] - m_ticks[0];
        return std::fabs(second - first - distance) <= distance * 1e-6; // rounding
    };
    m_haveEqualDistances = std::ranges::adjacent_find(m_ticks, std::not_fn(isAsFar)) == m_ticks.end();
}

void CqAxisTickTexts::reset(const CqTextProperty& property, double degree)
{
    m_property = property;
    m_property.font.degree = 0.0;
    if (m_letters.getFont() != m_property.font)
        m_letters = CqLetterWidths(m_property.font);
    m_degree = degree;
    m_isGauged = false;
    m_infos.clear();
}

// What texts tell without being measured.

void CqAxisTickTexts::gauge()
{
    if (m_isGauged)
        return;
    m_maxWidths.clear();
    m_maxWidths.reserve(m_ticks.size());
    for (const double tick : m_ticks) {
        const std::string text = m_source(tick);
        // Letters take no more room together than alone, but for a rounding.
        m_maxWidths.push_back(text.empty() ? 0.0F : static_cast<float>(m_letters.sumOf(text) + 1.0));
    }
    findLongest();
    m_isGauged = true; // not before: the host may have thrown
}

/// Some letters move closer together than others, so a few of the widest are measured.
void CqAxisTickTexts::findLongest()
{
    constexpr std::size_t most = 12;
    std::vector<std::size_t> indexes(m_ticks.size());
    std::iota(indexes.begin(), indexes.end(), 0);
    const std::size_t count = std::min(most, indexes.size());
    std::ranges::partial_sort(indexes, indexes.begin() + static_cast<std::ptrdiff_t>(count),
                              std::ranges::greater(), [this](std::size_t i) { return m_maxWidths[i]; });
    m_longest = -1;
    int widest = 0;
    for (std::size_t i = 0; i < count && m_maxWidths[indexes[i]] > 0.0F; ++i) {
        const int width = measure(m_ticks[indexes[i]]).size.width;
        if (m_longest < 0 || width > widest) {
            widest = width;
            m_longest = static_cast<long long>(indexes[i]);
        }
    }
}

const double* CqAxisTickTexts::longest()
{
    gauge();
    return m_longest < 0 ? nullptr : &m_ticks[m_longest];
}

const double* CqAxisTickTexts::shortest()
{
    if (!longest())
        return nullptr;
    const auto lengthOf = [](float width) {
        return width > 0.0F ? width : std::numeric_limits<float>::max();
    };
    return &m_ticks[std::ranges::min_element(m_maxWidths, {}, lengthOf) - m_maxWidths.begin()];
}

double CqAxisTickTexts::maxWidth(std::size_t index)
{
    gauge();
    return m_maxWidths[index];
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

const CqVirtualAxisLabelInfo& CqAxisTickTexts::measure(double tick)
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

double CqAxisTickTexts::leastWidth(double tick)
{
    const CqVirtualAxisLabelInfo& info = measure(tick);
    const std::size_t core = m_core(tick, info.text);
    const double whole = info.size.width;
    return core < info.text.size() ? std::min(whole, sizeOf(info.text.substr(0, core) + "…").width) : whole;
}

bool CqAxisTickTexts::doTouch(std::size_t step, double valueSpacing, double gap)
{
    gauge();
    if (m_longest < 0 || step == 0 || step >= m_ticks.size())
        return false;
    // Most likely there, and then no other text has to be measured.
    const std::size_t longest = m_longest;
    if (longest + step < m_ticks.size() && doTouch(longest, longest + step, valueSpacing, gap))
        return true;
    if (longest >= step && doTouch(longest - step, longest, valueSpacing, gap))
        return true;
    for (std::size_t i = 0; i + step < m_ticks.size(); ++i)
        if (doTouch(i, i + step, valueSpacing, gap))
            return true;
    return false;
}

bool CqAxisTickTexts::doTouch(std::size_t first, std::size_t second, double valueSpacing, double gap)
{
    const double distance = (m_ticks[second] - m_ticks[first]) * valueSpacing - gap;
    const auto isTooClose = [distance](double a, double b) { return distance < a * 0.5 + b * 0.5; };
    // The measured widths are rounded up.
    return isTooClose(m_maxWidths[first] + 1.0, m_maxWidths[second] + 1.0)
        && isTooClose(measure(m_ticks[first]).size.width, measure(m_ticks[second]).size.width);
}

#include "foundation/CqReadableColor.h"

#include "foundation/CqRounding.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace
{

// Below the first, letters vanish; below the second, coloured ones are pale. The third is what a changed colour
// gets. On dark grounds, the eye needs that of each.
constexpr double poorContrast = 1.7;
constexpr double paleContrast = 2.5;
constexpr double goodContrast = 3.5;

constexpr int fullChannel = 255;
constexpr int mostBleaching = fullChannel * 2 / 3; // steps on the way to white: after more, no hue is left

double linearLight(int channel)
{
    static const auto lights = [] {
        std::array<double, fullChannel + 1> table{};
        for (int i = 0; i <= fullChannel; ++i) {
            const double share = static_cast<double>(i) / fullChannel;
            table[i] = share <= 0.04045 ? share / 12.92 : std::pow((share + 0.055) / 1.055, 2.4);
        }
        return table;
    }();
    return lights[std::clamp(channel, 0, fullChannel)];
}

double luminance(CqColor color)
{
    return 0.2126 * linearLight(color.R) + 0.7152 * linearLight(color.G) + 0.0722 * linearLight(color.B);
}

/// White and greys aren't.
bool isColored(CqColor color)
{
    constexpr int leastDifference = 32;
    const auto [least, most] = std::minmax({color.R, color.G, color.B});
    return most - least >= leastDifference;
}

/// Black can't be read there.
bool isDark(CqColor ground)
{
    return cqContrast({0, 0, 0}, ground) < goodContrast;
}

/// `channel` brought nearer to `end`, by `step` of 255 steps.
int shifted(int channel, int end, int step)
{
    return channel + (end - channel) * step / fullChannel;
}

/// The first colour on the way from `text` to black or white, `end`, that can be read well. Else the one after the
/// last of these steps.
CqColor firstReadable(CqColor text, int end, CqColor ground, int steps = fullChannel)
{
    const auto at = [&](int step) {
        return CqColor(shifted(text.R, end, step), shifted(text.G, end, step), shifted(text.B, end, step));
    };
    int poor = 0, good = steps;
    while (good - poor > 1) {
        const int middle = (poor + good) / 2;
        (cqContrast(at(middle), ground) < goodContrast ? poor : good) = middle;
    }
    return at(good);
}

} // namespace

CqColor cqMixColors(CqColor color, CqColor ground)
{
    const double share = std::clamp(color.A, 0.0, 1.0);
    const auto mix = [share](int over, int below) {
        return cqRoundToInt(over * share + below * (1 - share));
    };
    return {mix(color.R, ground.R), mix(color.G, ground.G), mix(color.B, ground.B)};
}

double cqContrast(CqColor a, CqColor b)
{
    constexpr double glare = 0.05; // of a screen that shows black
    const auto [darker, lighter] = std::minmax({luminance(a), luminance(b)});
    return (lighter + glare) / (darker + glare);
}

bool cqStandsOut(CqColor text, CqColor ground)
{
    return cqContrast(cqMixColors(text, ground), ground) >= (isDark(ground) ? goodContrast : poorContrast);
}

CqColor cqReadableColor(CqColor text, CqColor ground, CqColor page, bool isOfSeries)
{
    const CqColor seen = cqMixColors(text, ground);
    const bool isPale = (isOfSeries || isColored(seen)) && cqContrast(seen, ground) < paleContrast;
    if (text.A <= 0.0 || (cqStandsOut(seen, ground) && !isPale))
        return text;
    if (isPale && isDark(page) && !isDark(ground)) {
        const CqColor lighter = firstReadable(seen, fullChannel, ground, mostBleaching);
        if (cqStandsOut(lighter, ground))
            return lighter;
    }
    // On the way to black, a text lighter than its ground passes it: only the far side of that counts.
    return firstReadable(seen, isDark(ground) ? fullChannel : 0, ground);
}

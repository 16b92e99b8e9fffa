/*
 * Converts colours between RGB channels and the HSV and HSL models. Both directions from RGB build
 * a `Channels`, which finds the largest and smallest channel and the hue, and then scale that hue
 * to their own unit. On the way back, HSV picks one of six sectors, while HSL reads one curve
 * three times, a third of a turn apart. Opacity is not read.
 */
#include "foundation/CqColorModels.h"

#include "foundation/CqRounding.h"

#include <algorithm>
#include <limits>

namespace
{

constexpr double fullChannel = 255.0;

/// A colour's channels from 0 to 1 and what both models compute from them.
struct Channels
{
    double r, g, b;
    // Members are initialised in the order of declaration, so `max` and `min` have to stay below
    // `r, g, b`.
    double max = std::max({r, g, b});
    double min = std::min({r, g, b});

    explicit Channels(CqColor color)
        : r(color.R / fullChannel), g(color.G / fullChannel), b(color.B / fullChannel)
    {
    }

    double spread() const { return max - min; }

    /// The hue in sixths of a turn, from 0 to below 6. Not for greys.
    double hueSixths() const
    {
        // Between red and blue the result is negative, and the callers add a full turn: (255, 0,
        // 255) gives -1, which ends as 300 degrees.
        if (r == max)
            return (g - b) / spread();
        if (g == max)
            return (b - r) / spread() + 2;
        return (r - g) / spread() + 4;
    }
};

/// One channel of an HSL colour, `turn` being the hue seen from that channel.
int channelFromHSL(double p, double q, double turn)
{
    // One turn is put right at most, which is enough for a hue from 0 to 1 shifted by a third.
    if (turn < 0)
        turn += 1;
    else if (turn > 1)
        turn -= 1;

    double share = p;
    // The curve climbs from `p` to `q` in the first sixth, stays there up to a half and is back at
    // `p` by two thirds.
    if (6 * turn < 1)
        share = (q - p) * turn * 6 + p;
    else if (2 * turn < 1)
        share = q;
    else if (3 * turn < 2)
        share = (q - p) * (2.0 / 3 - turn) * 6 + p;
    return cqRoundToInt(share * fullChannel);
}

} // namespace

CqColor cqHSVToColor(double hue, double saturation, double value)
{
    const auto channel = [value](double share) { return cqTruncToInt(share * value * fullChannel); };
    const int v = channel(1);
    if (saturation <= 0)
        return {v, v, v};

    // Hue 90 at full saturation and value gives 1.5: sector 1, fraction 0.5, and so {127, 255, 0}.
    const double sixths = hue >= 360 ? 0 : hue / 60;
    const int sector = cqTruncToInt(sixths);
    const double fraction = sixths - sector;
    const int p = channel(1 - saturation);
    const int q = channel(1 - fraction * saturation);
    const int t = channel(1 - (1 - fraction) * saturation);
    switch (sector) {
    case 0:
        return {v, t, p};
    case 1:
        return {q, v, p};
    case 2:
        return {p, v, t};
    case 3:
        return {p, q, v};
    case 4:
        return {t, p, v};
    default:
        return {v, p, q};
    }
}

void cqColorToHSV(CqColor color, double& hue, double& saturation, double& value)
{
    constexpr double greySpread = 1e-5;
    const Channels channels(color);
    value = channels.max;
    saturation = 0;
    hue = 0;
    // Greys leave here with hue and saturation 0, before anything divides by the spread.
    if (channels.spread() < greySpread)
        return;
    if (channels.max <= 0) { // only with channels below 0
        hue = std::numeric_limits<double>::quiet_NaN();
        return;
    }
    saturation = channels.spread() / channels.max;
    hue = channels.hueSixths() * 60;
    if (hue < 0)
        hue += 360;
}

CqColor cqHSLToColor(double hue, double saturation, double lightness)
{
    if (saturation == 0) {
        const int grey = cqRoundToInt(lightness * fullChannel);
        return {grey, grey, grey};
    }
    const double q =
        lightness <= 0.5 ? lightness * (1 + saturation) : lightness + saturation - lightness * saturation;
    const double p = 2 * lightness - q;
    const double third = 1.0 / 3;
    return {channelFromHSL(p, q, hue + third), channelFromHSL(p, q, hue), channelFromHSL(p, q, hue - third)};
}

void cqColorToHSL(CqColor color, double& hue, double& saturation, double& lightness)
{
    const Channels channels(color);
    const double sum = channels.max + channels.min;
    lightness = sum * 0.5;
    saturation = 0;
    hue = 0;
    if (channels.spread() == 0)
        return;
    // The divisor is the widest spread possible at this lightness, so a full saturation is 1 for
    // dark and light colours alike.
    saturation = channels.spread() / (lightness < 0.5 ? sum : 2 - channels.max - channels.min);
    hue = channels.hueSixths() / 6;
    if (hue < 0)
        hue += 1;
}

/*
 * Tests the conversions between CqColor and two colour models, and the choice of a text colour
 * that can be read on a given ground. HSV has its hue in degrees, HSL as a fraction of a full
 * turn; saturation, value and lightness run from 0 to 1. The readability tests use the HSV
 * conversion to see that a corrected colour keeps its hue. Contrast against black serves them as a
 * measure of brightness.
 */
#include "foundation/CqColorModels.h"

#include "foundation/CqReadableColor.h"

#include <gtest/gtest.h>

#include <cmath>
#include <string>

namespace
{

struct ModelCase
{
    double hue, saturation, lightness; ///< or value
    CqColor color;
};

std::string channels(CqColor color)
{
    // Opacity is included, so a conversion that changed it would fail as well.
    return std::to_string(color.R) + "," + std::to_string(color.G) + "," + std::to_string(color.B) + "/"
        + std::to_string(color.A);
}

} // namespace

TEST(ColorModels, colorsFromHSV)
{
    const ModelCase cases[] = {
        {30, 0.5, 1, {255, 191, 127}}, // 127.5 is cut
        {90, 0.5, 1, {191, 255, 127}},     {90, 1, 1, {127, 255, 0}},  {150, 1, 1, {0, 255, 127}},
        {210, 1, 1, {0, 127, 255}},        {270, 1, 1, {127, 0, 255}}, {330, 1, 1, {255, 0, 127}},
        {360, 1, 1, {255, 0, 0}},          {400, 1, 1, {255, 0, 0}},   {90, 0, 0.5, {127, 127, 127}},
        {std::nan(""), 1, 1, {255, 0, 0}},
    };
    // Hues from 360 on aren't wrapped: 400 gives red, not the orange of 40. NaN must end in red
    // too, instead of reaching the channels.
    for (const auto& c : cases)
        EXPECT_EQ(channels(cqHSVToColor(c.hue, c.saturation, c.lightness)), channels(c.color)) << c.hue;
}

TEST(ColorModels, colorsFromHSL)
{
    const ModelCase cases[] = {
        {0, 0, 0.5, {128, 128, 128}}, // 127.5 is rounded
        {0, 1, 0.5, {255, 0, 0}},         {1.0 / 3, 1, 0.5, {0, 255, 0}},    {0.7, 1, 0.5, {51, 0, 255}},
        {0.5, 0.5, 0.6, {102, 204, 204}}, {0.05, 0.5, 0.6, {204, 133, 102}}, {0.3, 0.5, 0.6, {122, 204, 102}},
    };
    // For saturation 0.5 and lightness 0.6 the channels lie between 0.4 and 0.8, that is 102 and
    // 204. Hue 0.05 puts green at 0.4 + 0.4 * 0.3 = 0.52, and 132.6 is rounded to 133.
    for (const auto& c : cases)
        EXPECT_EQ(channels(cqHSLToColor(c.hue, c.saturation, c.lightness)), channels(c.color)) << c.hue;
}

TEST(ColorModels, colorsComeBackFromBothModels)
{
    // {204, 255, 255} shows how the models differ. Its HSV saturation is (255 - 204) / 255 = 0.2,
    // while HSL divides the same 0.2 by 2 - 1 - 0.8 and gets 1.
    const struct
    {
        CqColor color;
        double degrees, saturationHSV, value, saturationHSL, lightness;
    } cases[] = {
        {{128, 128, 128}, 0, 0, 128 / 255.0, 0, 128 / 255.0},
        {{255, 0, 0}, 0, 1, 1, 1, 0.5},
        {{0, 255, 0}, 120, 1, 1, 1, 0.5},
        {{0, 0, 255}, 240, 1, 1, 1, 0.5},
        {{255, 0, 255}, 300, 1, 1, 1, 0.5},
        {{204, 255, 255}, 180, 0.2, 1, 1, 0.9},
        {{0, 0, 51}, 240, 1, 0.2, 1, 0.1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(channels(c.color));
        // -1 is no valid result, so an output left unset, such as the hue of a grey, would be
        // noticed.
        double hue = -1, saturation = -1, third = -1;
        cqColorToHSV(c.color, hue, saturation, third);
        EXPECT_NEAR(hue, c.degrees, 1e-9);
        EXPECT_NEAR(saturation, c.saturationHSV, 1e-9);
        EXPECT_NEAR(third, c.value, 1e-9);
        hue = saturation = third = -1;
        cqColorToHSL(c.color, hue, saturation, third);
        EXPECT_NEAR(hue, c.degrees / 360, 1e-9);
        EXPECT_NEAR(saturation, c.saturationHSL, 1e-9);
        EXPECT_NEAR(third, c.lightness, 1e-9);
    }
}

TEST(ReadableColor, changesOnlyWhatHardlyStandsOut)
{
    const CqColor white{255, 255, 255}, black{0, 0, 0}, yellow{255, 221, 0}, blue{40, 70, 190};
    const struct
    {
        CqColor text, ground;
        bool isChanged, isDarker;
    } cases[] = {
        {white, yellow, true, true},         // as on the third slice of each pie
        {yellow, white, true, true},         // a figure beside its bar
        {{90, 195, 242}, white, true, true}, // pale, where a grey as light will do
        {{194, 194, 194}, white, false, false},
        {white, {90, 195, 242}, false, false},
        {{252, 99, 96}, white, false, false},
        {white, blue, false, false},
        {{120, 120, 120}, white, false, false},
        {{16, 16, 16}, {40, 40, 44}, true, false}, // even black can't be read there
        {black, black, true, false},
        {{64, 64, 64}, black, true, false}, // would do on a light ground
        {{120, 120, 120}, black, false, false},
        {white, white, true, true},
        {{255, 255, 255, 0.0}, white, false, false}, // hidden on purpose
        {{0, 0, 0, 0.1}, white, true, true},         // a breath of black counts as what it shows
    };
    for (const auto& c : cases) {
        const CqColor color = cqReadableColor(c.text, c.ground);
        SCOPED_TRACE(channels(c.text) + " on " + channels(c.ground) + " becomes " + channels(color));
        EXPECT_EQ(color != c.text, c.isChanged);
        // The narrow range of contrast below holds for corrected colours; one that is returned as
        // it was need not lie in it.
        if (!c.isChanged)
            continue;
        // No more than it needs: a good contrast, but for the rounding of channels.
        EXPECT_GE(cqContrast(color, c.ground), 3.5);
        EXPECT_LT(cqContrast(color, c.ground), 3.7);
        EXPECT_EQ(cqContrast(color, black) < cqContrast(c.ground, black), c.isDarker);
    }
    double hue, saturation, value, newHue;
    cqColorToHSV(yellow, hue, saturation, value);
    // Overwrites saturation and value, as just the hues are compared. That of the yellow is 60 *
    // 221 / 255 = 52 degrees, and rounding the darker channels may shift it a little.
    cqColorToHSV(cqReadableColor(yellow, white), newHue, saturation, value);
    EXPECT_NEAR(newHue, hue, 1.0);
}

TEST(ReadableColor, lightensColoredLettersOnDarkPagesAndKeepsTheirHue)
{
    const CqColor black{0, 0, 0};
    const struct
    {
        CqColor page, series;
        double opacity; ///< of what the letters lie on, in their own colour
        bool isLighter;
    } cases[] = {
        {{30, 30, 34}, {90, 195, 242}, 0.6, true},
        {{30, 30, 34}, {227, 104, 161}, 0.6, true}, // black can't be read there
        {{70, 70, 75}, {255, 221, 0}, 0.6, true},
        {{70, 70, 75}, {255, 221, 0}, 1.0, false}, // nor can white there
        {{120, 120, 120}, {252, 99, 96}, 0.6, false},
        {{255, 255, 255}, {90, 195, 242}, 0.6, false},
    };
    for (const auto& c : cases) {
        // Lays the series colour over the page: {90, 195, 242} at 0.6 on {30, 30, 34} has a red of
        // 0.6 * 90 + 0.4 * 30 = 66. At 1.0 the letters start in the very colour beneath them.
        const CqColor ground = cqMixColors({c.series.R, c.series.G, c.series.B, c.opacity}, c.page);
        const CqColor color = cqReadableColor(c.series, ground, c.page);
        SCOPED_TRACE(channels(c.series) + " on " + channels(c.page) + " becomes " + channels(color));
        EXPECT_EQ(cqContrast(color, black) > cqContrast(ground, black), c.isLighter);
        EXPECT_TRUE(cqStandsOut(color, ground));
        double hue, newHue, saturation, value;
        cqColorToHSV(c.series, hue, saturation, value);
        cqColorToHSV(color, newHue, saturation, value);
        EXPECT_NEAR(newHue, hue, 3.0);
        // A hue means little near white or grey, so some saturation must remain for the letters to
        // be recognised as those of their series.
        EXPECT_GE(saturation, 0.19);
    }
}

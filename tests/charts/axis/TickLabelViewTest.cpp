#include "charts/axis/LabelledAxis.h"
#include "foundation/CqGeometry.h"
#include "foundation/showValues.h"

#include <gtest/gtest.h>

namespace
{

using Mode = CqAxisTickLabelIntervalMode;

constexpr CqRect below{50, 200, 400, 60};

std::string number(double value)
{
    return std::to_string(static_cast<int>(value));
}

} // namespace

TEST(CqAxisTickLabelView, showsTheLabelsThatItsModeWants)
{
    const struct
    {
        const char* what;
        const char* shown;
        std::function<void(LabelledAxis&)> change;
    } cases[] = {
        {"room for all", "1 2 3 4 5 6 7 8 9 10", {}},
        {"every third", "1 4 7 10",
         [](LabelledAxis& a) {
             a.view.setTickLabelIntervalMode(Mode::Custom);
             a.view.setTickLabelInterval(3.0);
         }},
        {"every fourth from the end", "2 6 10",
         [](LabelledAxis& a) {
             a.view.setTickLabelIntervalMode(Mode::Custom);
             a.view.setTickLabelInterval(4.0);
             a.axis.setApplyExtralengthToTheEnd(false);
         }},
        {"an interval below one", "1",
         [](LabelledAxis& a) {
             a.view.setTickLabelIntervalMode(Mode::Custom);
             a.view.setTickLabelInterval(0.5);
         }},
        {"hidden", "", [](LabelledAxis& a) { a.view.setShowTickLabels(false); }},
        {"scrolled", "5 6 7 8",
         [](LabelledAxis& a) {
             a.axis.setValueSpacing(100.0);
             a.axis.setOffset(450);
         }},
    };
    for (const auto& c : cases) {
        LabelledAxis axis(below, 10, number);
        axis.shown();
        if (c.change)
            c.change(axis);
        EXPECT_EQ(axis.shown(), c.shown) << c.what;
    }
}

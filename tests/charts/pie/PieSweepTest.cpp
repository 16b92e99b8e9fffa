/*
 * Lays out thousands of random pies and checks rules that must hold for each of them, whatever
 * their data, style and size. The seed alone determines a pie, and failures print it, so a single
 * pie can be built again. This works only while the draws keep their order: fill() comes first,
 * then style(), then the size, all from one generator. Layout follows once everything is set, and
 * the tests then read the rectangles of the visible children. Totals at the end keep a layout that
 * hides its labels from passing.
 */
#include "charts/pie/CqPie.h"

#include "chart/CqChartDataFormat.h"
#include "foundation/CqGeometry.h"
#include "foundation/showValues.h"
#include "render/CqLayoutHelper.h"
#include "serialization/CqJsonObjectFactory.h"
#include "widgets/CqLabel.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

namespace
{

using Random = std::mt19937; // the same numbers everywhere, which its distributions don't promise

// The result may equal most, which must not be negative: 5 leads to % 6 and thus to 0 to 5.
int upTo(Random& random, int most)
{
    return static_cast<int>(random() % (most + 1u));
}

/// Alike, of very different sizes, a few large ones among many small, and with gaps.
double drawValue(Random& random, int kind)
{
    switch (kind) {
    case 0:
        return 10.0 + upTo(random, 5);
    case 1:
        return std::pow(10.0, upTo(random, 6));
    case 2:
        return upTo(random, 9) == 0 ? 1000.0 : 1.0 + upTo(random, 9);
    default:
        // This gives -1, 0, 1 or 2, and the first two get no slice, which makes the gaps.
        return upTo(random, 3) - 1.0;
    }
}

void fill(CqPie& pie, Random& random)
{
    const int kind = upTo(random, 3);
    const int longest = 1 + upTo(random, 30);
    // One pie in ten has 0 to 300 values, so that empty and overfull ones occur; the others have 1
    // to 41.
    const int count = upTo(random, 9) == 0 ? upTo(random, 300) : 1 + upTo(random, 40);
    for (int i = 0; i < count; ++i) {
        pie.addLabel(std::string(1 + upTo(random, longest), 'n'), i, false, false);
        pie.addValue(drawValue(random, kind));
    }
}

void style(CqPie& pie, Random& random)
{
    pie.setIsDonut(random() % 2);
    pie.setShowLabelInsideSlice(random() % 4 == 0);
    pie.setShowDataCategoryLabel(random() % 4 != 0);
    pie.setShowDataValueLabel(random() % 2);
    pie.setShowDataPercentageLabel(random() % 2);
    pie.setLabelPathLength(upTo(random, 30));
    pie.setLabelPathLength2(upTo(random, 30));
    // Names and figures share one font size from 6 to 36.
    const std::string font = R"({"font":{"fontSize":)" + std::to_string(6 + upTo(random, 30)) + "}}";
    CqJsonObjectFactory factory;
    pie.loadJsonStringProperties(R"({"m_categoryLabelTextProperty":)" + font
                                     + R"(,"m_valueLabelTextProperty":)" + font + "}",
                                 &factory);
}

std::vector<CqRect> visibleLabels(CqPie& pie)
{
    std::vector<CqRect> rects;
    for (CqObject* label : pie.getChildren())
        if (label->getVisible())
            rects.push_back(label->getRect());
    return rects;
}

struct OpenPie : CqPie
{
    using CqPie::obtainSegmentAtPt;

    /// The slice that holds all of the rectangle, among those that show; -1: none does. It may touch edges.
    int sliceOf(CqRect rect)
    {
        int found = -1;
        // Six points stand for the rectangle. Its maxima already lie outside, hence the - 1, and
        // the first row is left out so that the top may touch an edge. For {10, 20, 30, 8} the
        // columns are 10, 25 and 39, the rows 21 and 27.
        for (const int x : {rect.x, cqMidX(rect), cqMaxX(rect) - 1})
            for (const int y : {rect.y + 1, cqMaxY(rect) - 1}) {
                CqPieSegmentInfo* slice = nullptr;
                int index = -1;
                if (!obtainSegmentAtPt({x, y}, &slice, &index) || (found >= 0 && found != index))
                    return -1;
                found = index;
            }
        return found;
    }
};

bool overlap(CqRect a, CqRect b)
{
    // Strict comparisons let neighbours share an edge: if a ends at 10 where b begins, 10 > 10 is
    // false.
    return cqMaxX(a) > b.x && cqMaxX(b) > a.x && cqMaxY(a) > b.y && cqMaxY(b) > a.y;
}

} // namespace

TEST(PieSweep, labelsNeitherOverlapNorLeaveThePie)
{
    std::size_t shown = 0;
    for (unsigned seed = 0; seed < 2500; ++seed) {
        Random random(seed);
        CqPie pie;
        fill(pie, random);
        style(pie, random);
        // Braces guarantee that the width is drawn before the height, which the arguments of a
        // call in parentheses would not.
        pie.setRect({0, 0, 20 + upTo(random, 900), 20 + upTo(random, 700)});
        pie.layout();
        const std::vector<CqRect> labels = visibleLabels(pie);
        shown += labels.size();
        for (std::size_t i = 0; i < labels.size(); ++i) {
            EXPECT_TRUE(cqContainsRect(pie.getContentRect(), labels[i])) << seed << ": " << show(labels[i]);
            for (std::size_t j = 0; j < i; ++j)
                EXPECT_FALSE(overlap(labels[i], labels[j]))
                    << seed << ": " << show(labels[i]) << " and " << show(labels[j]);
        }
    }
    EXPECT_GT(shown, 15000u) << "hiding them all is no solution";
}

// Beside the pie, all figures show, or none. Labels that have moved into the slices find room one by one.
TEST(PieSweep, figuresShowWholeOrNotAtAll)
{
    std::size_t shown = 0;
    for (unsigned seed = 0; seed < 1000; ++seed) {
        Random random(seed);
        OpenPie pie;
        CqChartDataFormat format;
        pie.setValueDataFormat(&format);
        fill(pie, random);
        style(pie, random);
        pie.setRect({0, 0, 20 + upTo(random, 900), 20 + upTo(random, 700)});
        pie.layout();
        bool isAnyMissing = false, isAnyShown = false, isAnyInside = false;
        for (std::size_t i = 1; i < pie.getChildrenCount(); i += 2) { // below the name of each slice
            auto& label = dynamic_cast<CqLabel&>(*pie.getChild(static_cast<int>(i)));
            // A figure is missing only where the name of its slice shows; a slice without either
            // label breaks no rule.
            isAnyMissing |= !label.getVisible() && pie.getChild(i - 1)->getVisible();
            isAnyShown |= label.getVisible();
            if (!label.getVisible())
                continue;
            // A single figure that lies wholly in a slice tells that the labels have moved inside.
            isAnyInside |= pie.sliceOf(label.getRect()) >= 0;
            // Measured anew in the label's own font, the text must fit its rectangle, or the
            // figure would be cut short.
            const double width =
                cqSharedLayoutHelper().getTextSize(label.getText(), label.getTextProperty()).width;
            EXPECT_LE(width, label.getRect().width) << seed << ": " << label.getText();
            ++shown;
        }
        // Beside the pie, a mixture of shown and missing figures is an error. Inside, each slice
        // decides for itself, so there the mixture is allowed.
        EXPECT_FALSE(isAnyMissing && isAnyShown && !isAnyInside) << seed;
    }
    EXPECT_GT(shown, 3000u);
}

TEST(PieSweep, labelsInsideStayInTheirSlices)
{
    std::size_t shown = 0;
    for (unsigned seed = 0; seed < 1000; ++seed) {
        Random random(seed);
        OpenPie pie;
        const int count = 2 + upTo(random, 6); // a single one has an edge, too, which labels may cross
        for (int i = 0; i < count; ++i) {
            pie.addLabel(std::string(1 + upTo(random, 20), 'n'), i, false, false);
            // Powers of two from 1 to 32 are all positive, so each value has a slice.
            pie.addValue(std::pow(2.0, upTo(random, 5)));
        }
        pie.setIsDonut(random() % 2);
        pie.setShowDataValueLabel(random() % 2);
        pie.setRect({0, 0, 60 + upTo(random, 600), 60 + upTo(random, 600)});
        pie.layout();
        for (std::size_t i = 0; i < pie.getChildrenCount(); ++i) // two labels for each slice
            if (CqObject* const label = pie.getChild(i); label->getVisible()) {
                // Children 4 and 5 both belong to slice 2. A label that leaves its slice yields -1
                // and fails here as well.
                EXPECT_EQ(pie.sliceOf(label->getRect()), static_cast<int>(i / 2)) << seed;
                ++shown;
            }
    }
    EXPECT_GT(shown, 3000u);
}

/*
 * Builds small pies with known geometry and reads the results back in four ways: by asking which
 * slice lies at a point, by joining the texts of the visible labels, by looking at painted pixels,
 * and by way of JSON text. The children of a pie come in pairs, the name of a slice at an even
 * index and its figure at the next one, and many tests rely on that. Pie lays itself out in its
 * constructor, so tests that change which labels show, their format or the size call layout()
 * again before they look.
 */
#include "charts/pie/CqPie.h"

#include "chart/CqChartDataFormat.h"
#include "chart/CqChartDataPath.h"
#include "chart/CqChartLabel.h"
#include "charts/pie/CqPieSegmentInfo.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "foundation/showValues.h"
#include "render/PixelCanvas.h"
#include "serialization/CqJsonObjectFactory.h"

#include <gtest/gtest.h>

#include <cairo-svg.h>

#include <cmath>
#include <limits>
#include <memory>

namespace
{

/// 200 pixels wide, with the centre at (100, 100) while labels are inside.
struct Pie : CqPie
{
    explicit Pie(const std::vector<double>& values = {})
    {
        setRect({0, 0, 200, 200});
        for (std::size_t i = 0; i < values.size(); ++i) {
            // The second argument comes back as the index path of a pressed slice. Steps of ten
            // keep it distinct from the index: the second slice has index 1 but path 10.
            addLabel(std::string(1, static_cast<char>('a' + i)), static_cast<long long>(10 * i), false,
                     false);
            addValue(values[i]);
        }
        layout();
    }

    /// The slice that lies there, as number, start, sweep and percentage.
    std::string sliceAt(double degree, double radius = 80.0)
    {
        // Degrees run clockwise from the top, hence the sine for x and the subtracted cosine for
        // y: 90 degrees at radius 80 is the point (180, 100).
        const double angle = degree * 3.14159265 / 180.0;
        const CqPoint point(cqRoundToInt(100.0 + std::sin(angle) * radius),
                            cqRoundToInt(100.0 - std::cos(angle) * radius));
        CqPieSegmentInfo* slice = nullptr;
        int index = -1;
        if (!obtainSegmentAtPt(point, &slice, &index))
            return "none";
        // Angles are rounded to whole degrees, while the percentage is the text that the slice
        // itself holds.
        return cqToString(index) + ": " + cqDoubleToString(slice->getStartDegree(), 0) + " "
            + cqDoubleToString(slice->getDegree(), 0) + " " + slice->getPercentage();
    }
};

CqEvent eventAt(int x, int y)
{
    CqEvent event;
    event.setMousePoint({x, y});
    return event;
}

std::string visibleTexts(CqPie& pie)
{
    std::string texts;
    for (CqObject* child : pie.getChildren())
        if (child->getVisible())
            texts += dynamic_cast<CqLabel&>(*child).getText() + "|";
    return texts;
}

CqColor labelColor(CqPie& pie, std::size_t child)
{
    return dynamic_cast<CqLabel&>(*pie.getChild(child)).getTextProperty().color;
}

} // namespace

TEST(Pie, sharesTheCircleAmongThePositiveValues)
{
    const double missing = std::numeric_limits<double>::quiet_NaN();
    const double infinite = std::numeric_limits<double>::infinity();
    // A slice sweeps its value's share of 360 degrees: 1 of 1 + 7 gives 45 and 12.5%. Values that
    // get no slice still count in the numbering, so the last of {1, 0, 1} is slice 2. NaN and
    // infinity must stay out of the sum, since one of them would spoil the shares of all others.
    const struct
    {
        const char* what;
        std::vector<double> values;
        double degree;
        const char* slice;
    } cases[] = {
        {"a quarter", {1, 3}, 45, "0: 0 90 25%"},
        {"the rest", {1, 3}, 200, "1: 90 270 75%"},
        {"a part with a decimal", {1, 7}, 20, "0: 0 45 12.5%"},
        {"after one without a slice", {1, 0, 1}, 270, "2: 180 180 50%"},
        {"among what is no number", {missing, 2, infinite, -5}, 10, "1: 0 360 100%"},
        {"no positive value", {0, -1}, 10, "none"},
        {"no value", {}, 10, "none"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Pie(c.values).sliceAt(c.degree), c.slice) << c.what;
    CqChartDataFormat format;
    format.setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    Pie eighth({1, 7});
    eighth.setValueDataFormat(&format);
    // The constructor has already laid out this pie without the format, so the change is announced
    // with both flags before the second layout writes the percentage anew.
    eighth.setValueDataFormatUpdated(true);
    eighth.setRequireToVerifyLayout(true);
    eighth.layout();
    EXPECT_EQ(eighth.sliceAt(20), "0: 0 45 12,5%");
    // Radius 30 is still within the hole and 110 beyond the rim, so the same angle that finds a
    // slice at 80 finds none here.
    EXPECT_EQ(Pie({1, 3}).sliceAt(45, 30), "none") << "in the hole";
    EXPECT_EQ(Pie({1, 3}).sliceAt(45, 110), "none") << "outside";
}

TEST(Pie, tellsDerivedOnesWhereARowLiesInASlice)
{
    // The using declarations make these members callable from the test; a derived pie would call
    // them from within.
    struct Rows : Pie
    {
        using CqPie::reachAngel;
        using CqPie::updateLeftAndRightX;
    } pie;
    pie.setIsDonut(false);
    pie.addValue(1);
    pie.layout();
    // A circle of radius 100 meets a row 40 away from the centre at 8.35 and 191.65, and the
    // expected 9 and 192 are the next whole numbers. Where an edge of the slice runs straight up
    // from the centre, the row ends at 100 instead. The slice from 90 to 360 covers the whole row
    // below the centre but only the left half of the one above.
    const struct
    {
        CqPoint point;
        double start, end;
        std::vector<int> left, right;
    } cases[] = {
        {{150, 60}, 0, 90, {100}, {192}},
        {{50, 140}, 90, 360, {9}, {192}},
        {{50, 60}, 90, 360, {9}, {100}},
    };
    for (const auto& c : cases) {
        std::vector<int> left, right;
        pie.updateLeftAndRightX(c.point.x, c.point.y, left, right, c.start, c.end);
        EXPECT_EQ(left, c.left) << c.start;
        EXPECT_EQ(right, c.right) << c.start;
    }
    // Only the second number differs: 150 gets as far as the x of the point, while 90 falls short
    // of it.
    EXPECT_TRUE(pie.reachAngel(50, 150, 90, {150, 100}));
    EXPECT_FALSE(pie.reachAngel(50, 90, 90, {150, 100}));
}

TEST(Pie, givesBackOnlyWhatItWasGiven)
{
    CqPie pie;
    pie.addValue(2.0);
    pie.addValue(3.0);
    // There are fewer labels than values, and nothing may be filled in for the second one.
    pie.addLabel("a", 0, false, false);
    EXPECT_EQ(pie.getValues(), std::vector({2.0, 3.0}));
    EXPECT_EQ(pie.getLabels(), std::vector<std::string>{"a"});
}

TEST(Pie, showsInASliceWhatFits)
{
    // Without a format, values have six decimals. In {20, 3, 0.1} the sum is 23.1: the first slice
    // has room for everything, the second, of about 47 degrees, only for its name, and the third,
    // of less than 2 degrees, for nothing.
    const struct
    {
        const char* what;
        std::vector<double> values;
        bool category, value, percentage;
        const char* texts;
    } cases[] = {
        {"all", {3, 3}, true, true, true, "a|3.000000 (50%)|b|3.000000 (50%)|"},
        {"no value", {3, 3}, true, false, true, "a|50%|b|50%|"},
        {"the value alone", {3, 3}, false, true, false, "3.000000|3.000000|"},
        {"nothing", {3, 3}, false, false, false, ""},
        {"only what isn't too narrow", {20, 3, 0.1}, true, true, true, "a|20.000000 (86.6%)|b|"},
        {"the whole pie", {3}, true, true, true, "a|3.000000 (100%)|"},
    };
    for (const auto& c : cases) {
        Pie pie(c.values);
        pie.setIsDonut(false);
        pie.setShowDataCategoryLabel(c.category);
        pie.setShowDataValueLabel(c.value);
        pie.setShowDataPercentageLabel(c.percentage);
        pie.layout();
        EXPECT_EQ(visibleTexts(pie), c.texts) << c.what;
    }
}

// At its sides, a ring is narrower than its labels, and at its top and bottom as high as two lines.
TEST(Pie, findsRoomForLabelsInARing)
{
    const struct
    {
        const char* what;
        int size;
        const char* name;
        const char* texts;
    } cases[] = {
        {"in the middle of the slice", 300, "Yes", "Yes|1 (50%)|Yes|1 (50%)|"},
        {"nearer to the top or the bottom", 240, "Yes", "Yes|1 (50%)|Yes|1 (50%)|"},
        {"without the percentage", 180, "Yes", "Yes|1|Yes|1|"},
        {"a figure alone, up to the edges", 58, "", "1|1|"},
        {"a figure below a name that has more room", 200, "Together", "Together|1|Together|1|"},
        {"a name that is shortened anyway", 260, "All of them together",
         "All of them together|1 (50%)|All of them together|1 (50%)|"},
    };
    for (const auto& c : cases) {
        // A plain CqPie gets its size before its first layout, whereas Pie would already have been
        // laid out at 200 by 200.
        CqPie pie;
        CqChartDataFormat format;
        pie.setValueDataFormat(&format);
        for (int i = 0; i < 2; ++i) {
            pie.addLabel(c.name, i, false, false);
            pie.addValue(1.0);
        }
        // The first character serves as the switch, which is zero, and so false, if the name is
        // empty.
        pie.setShowDataCategoryLabel(*c.name);
        pie.setRect({0, 0, c.size, c.size});
        pie.layout();
        // getText() returns the whole name even where it is drawn shortened, so this tells which
        // labels show and whether a figure has kept its percentage, not how much of a name can be
        // read.
        EXPECT_EQ(visibleTexts(pie), c.texts) << c.what;
    }
}

TEST(Pie, shortensANameForTheFigureOfItsLargestSlice)
{
    CqPie pie;
    CqChartDataFormat format;
    pie.setValueDataFormat(&format);
    for (int i = 0; const double value : {4200.0, 3100.0, 2700.0}) {
        pie.addLabel("Northern regions", i++, false, false);
        pie.addValue(value);
    }
    pie.setRect({0, 0, 190, 190});
    pie.layout();
    // The slices sweep about 151, 112 and 97 degrees. The two larger ones show figures, though
    // without percentages, and the smallest keeps only its name.
    EXPECT_EQ(visibleTexts(pie), "Northern regions|4,200|Northern regions|3,100|Northern regions|");
}

// Each figure has the room that it needs, or none shows. What stands beside the pie leaves it a quarter.
TEST(Pie, keepsItsSizeBesideItsLabels)
{
    // One pie goes through all sizes in turn. The last repeats the second after names have moved
    // inside at 110 by 110, so a layout that kept anything from that move would fail there.
    const struct
    {
        int width, height;
        bool areFiguresShown, areNamesInside;
    } cases[] = {{400, 300, true, false},
                 {280, 180, true, false},
                 {240, 240, false, false},
                 {110, 110, false, true},
                 {280, 180, true, false}};
    Pie pie({4321765.5, 1234567.25, 2345678.5});
    CqChartDataFormat format;
    pie.setIsDonut(false);
    pie.setValueDataFormat(&format);
    pie.setValueDataFormatUpdated(true);
    pie.setShowLabelInsideSlice(false);
    // White stays white on a slice but is replaced beside the pie, so the colour of a name tells
    // below where it stands.
    pie.setDataLabelColor({255, 255, 255});
    for (const auto& c : cases) {
        pie.setRect({0, 0, c.width, c.height});
        pie.layout();
        for (std::size_t i = 0; i < pie.getChildrenCount(); i += 2) {
            EXPECT_TRUE(pie.getChild(i)->getVisible()) << c.width;
            EXPECT_EQ(pie.getChild(i + 1)->getVisible(), c.areFiguresShown) << c.width;
            EXPECT_EQ(labelColor(pie, i) == CqColor(255, 255, 255), c.areNamesInside) << c.width;
        }
        // Moving names inside for want of room must leave the host's own setting alone, or they
        // would not come out again in a larger pie.
        EXPECT_FALSE(pie.getShowLabelInsideSlice());
    }
}

TEST(Pie, findsRoomForFiguresInSlicesThatTakeUpTheLabelsBesideIt)
{
    Pie pie({60, 38, 2});
    CqChartDataFormat format;
    pie.setIsDonut(false);
    pie.setValueDataFormat(&format);
    pie.setValueDataFormatUpdated(true);
    pie.setShowLabelInsideSlice(false);
    pie.setRect({0, 0, 120, 120});
    pie.layout();
    // Labels are set to stand beside the pie but move inside at this size, where each slice takes
    // what fits: the first a figure with its percentage, the second one without, and the third, of
    // 7.2 degrees, nothing.
    EXPECT_EQ(visibleTexts(pie), "a|60 (60%)|b|38|");
}

TEST(Pie, colorsLabelsBesideItSoThatTheyCanBeRead)
{
    const CqColor white(255, 255, 255), black(0, 0, 0), others(194, 194, 194);
    // Inside, the colour that was set applies to names and figures alike. Beside the pie, white
    // gives way to greys while the other two colours stay for names, and figures are lighter than
    // names in each case.
    const struct
    {
        bool isInside;
        CqColor set, category, value;
    } cases[] = {
        {true, white, white, white},
        {false, white, {120, 120, 120}, {194, 194, 194}},
        {false, black, black, {51, 51, 51}},
        {false, {230, 230, 230}, {230, 230, 230}, {238, 238, 238}},
    };
    for (const auto& c : cases) {
        Pie pie({5, 4, 3});
        pie.setContainOthers(true);
        pie.setShowLabelInsideSlice(c.isInside);
        pie.setDataLabelColor(c.set);
        // The getter returns what the host has set, even where the labels use another colour.
        EXPECT_EQ(pie.getDataLabelColor(), c.set);
        EXPECT_EQ(labelColor(pie, 0), c.category);
        EXPECT_EQ(labelColor(pie, 1), c.value);
        // Children 4 and 5 belong to the third slice, which holds the others. Its labels have a
        // grey of their own, whatever was set and wherever they stand.
        EXPECT_EQ(labelColor(pie, 4), others);
        EXPECT_EQ(labelColor(pie, 5), others);
    }
}

TEST(Pie, paintsLabelsDarkerOnLightSlices)
{
    const CqColor white(255, 255, 255), blue(0, 0, 200), yellow(255, 221, 0), own(230, 230, 230);
    Pie pie({5, 4, 3});
    pie.setContainOthers(true);
    pie.setOthersColor({240, 240, 240, 0.7});
    pie.setColorSeries({blue, yellow});
    // This asks for the colour used in painting, which depends on the slice beneath, and not for
    // the one in the text property.
    const auto paintedColor = [&](std::size_t child) {
        return dynamic_cast<CqLabel&>(*pie.getChild(child)).obtainPaintedColor();
    };
    pie.setDataLabelColor(white);
    EXPECT_EQ(paintedColor(0), white);
    // Children 2 and 3 lie on the second slice, 4 and 5 on the third. White has a green part of
    // 255, so less than 150 means that it was replaced.
    for (const std::size_t child : {2, 3, 4, 5}) // on yellow, and on the light grey of the others
        EXPECT_LT(paintedColor(child).G, 150);
    pie.setColorSeries({yellow, blue});
    // No layout runs in between: the painted colour has to follow the present colour of the slice,
    // without a darker one being stored in the label.
    EXPECT_EQ(paintedColor(2), white) << "as soon as the slice has another colour";
    pie.setDataLabelColor(own);
    // The first slice is yellow by now, where white would be replaced, but 230 is not white and
    // therefore stays.
    EXPECT_EQ(paintedColor(0), own) << "the host's own stays";
}

TEST(Pie, namesTheSliceThatWasPressed)
{
    // The slices sweep 60, 120 and 180 degrees, so (180, 100), at 90 degrees, lies in the second
    // and (20, 100), at 270, in the third, which holds the others and names no datum.
    const struct
    {
        const char* what;
        int x, y;
        CqIndexPath path;
    } presses[] = {
        {"the second slice", 180, 100, {10}},
        {"the hole", 100, 90, {}},
        {"the others", 20, 100, {}},
        {"a corner", 1, 1, {}},
    };
    Pie pie({1, 2, 3});
    pie.setContainOthers(true);
    // All presses go to the same pie, so each one that hits no datum must also clear the path of
    // the slice pressed before.
    for (const auto& press : presses) {
        pie.mouseDown(eventAt(press.x, press.y));
        // The caller owns the path that createDataPath() returns.
        const std::unique_ptr<CqChartDataPath> path(pie.createDataPath());
        EXPECT_EQ(path->m_indexPath, press.path) << press.what;
        EXPECT_EQ(path->m_secondaryIndexPath, press.path) << press.what;
    }
}

TEST(Pie, paintsSlicesWithGapsBetweenThem)
{
    const CqColor colors[] = {{255, 0, 0}, {0, 0, 255}};
    for (const bool isDonut : {true, false})
        for (const bool hasSeparator : {true, false}) {
            // Each slice sweeps 120 degrees. The pixels read below lie at 90, 180 and 270 degrees,
            // at least 30 degrees from the nearest edge, so a separator doesn't change them.
            Pie pie({1, 1, 1});
            pie.setIsDonut(isDonut);
            pie.setShowSliceSeparator(hasSeparator);
            pie.setColorSeries({std::begin(colors), std::end(colors)});
            pie.setOthersColor({0, 255, 0});
            pie.setContainOthers(true);
            // Labels could cover the pixels that are read.
            pie.setShowDataCategoryLabel(false);
            pie.setShowDataValueLabel(false);
            pie.setShowDataPercentageLabel(false);
            pie.layout();
            PixelCanvas image(200, 200);
            pie.paint(image.config(), pie.getBoundingRect());
            EXPECT_EQ(image.at(190, 100), "ff0000");
            EXPECT_EQ(image.at(100, 190), "0000ff");
            EXPECT_EQ(image.at(10, 100), "00ff00");
            // This point is about 42 from the centre, in the direction of the first slice: within
            // the hole of a ring, but red in a full pie.
            EXPECT_EQ(image.at(130, 70) == "ff0000", !isDonut);
        }
}

// A pie so large that its gaps are ten pixels wide, seen around its centre.
TEST(Pie, endsTheGapsBetweenSlicesAtItsCentre)
{
    // Half a gap is five pixels, so 3 from an edge is unpainted and 8 is not. With {3, 1} the
    // edges run up and to the left from the centre. They end there: (3, 3) is painted although it
    // is less than five from the centre. With {1, 1e6} the first slice is lost in its own gap,
    // which must not continue on the opposite side.
    const struct
    {
        std::vector<double> values;
        const char* what;
        int x, y; ///< from the centre
        const char* color;
    } points[] = {
        {{3, 1}, "an edge", 3, -20, "."},
        {{3, 1}, "beside it", 8, -20, "ff0000"},
        {{3, 1}, "the other edge", -20, 3, "."},
        {{3, 1}, "behind both, in the larger slice", 3, 3, "ff0000"},
        {{3, 1}, "the tip of the smaller one", -8, -8, "0000ff"},
        {{3, 1}, "between the tip and the centre", -2, -8, "."},
        {{1, 1e6}, "a slice narrower than the gap", 0, -40, "."},
        {{1, 1e6}, "opposite that", 0, 8, "0000ff"},
    };
    for (const auto& point : points) {
        Pie pie(point.values);
        pie.setRect({0, 0, 4000, 4000});
        pie.setIsDonut(false);
        pie.setShowSliceSeparator(true);
        pie.setShowDataCategoryLabel(false);
        pie.setColorSeries({{255, 0, 0}, {0, 0, 255}});
        pie.layout();
        PixelCanvas image;
        // This moves the centre of the pie from (2000, 2000) to (50, 50), where the small canvas
        // shows it.
        cairo_translate(image.context(), -1950, -1950);
        pie.paint(image.config(), pie.getBoundingRect());
        EXPECT_EQ(image.at(50 + point.x, 50 + point.y), point.color) << point.what;
    }
}

// Pictures would take their labels with them, which nobody could find or copy then.
TEST(Pie, keepsItsSlicesSharpInFiles)
{
    // The text is declared outside the block because the canvas writes to it until its end. Cairo
    // delivers the last of a stream only when the surface is finished, so the text is searched
    // after the block.
    std::string text;
    {
        // Without captures, the lambda converts to the plain function pointer that cairo takes;
        // the text reaches it as target. The data has no terminating zero, hence the size in
        // append().
        PixelCanvas file(cairo_svg_surface_create_for_stream(
            [](void* target, const unsigned char* data, unsigned size) {
                static_cast<std::string*>(target)->append(reinterpret_cast<const char*>(data), size);
                return CAIRO_STATUS_SUCCESS;
            },
            &text, 200, 200));
        Pie pie({1, 1});
        pie.setShowSliceSeparator(true);
        pie.paint(file.config(), pie.getBoundingRect());
    }
    EXPECT_NE(text.find("<path"), std::string::npos);
    // An image element would mean that something was painted as pixels instead of shapes.
    EXPECT_EQ(text.find("<image"), std::string::npos);
}

TEST(Pie, highlightsTheSliceUnderThePointer)
{
    const struct
    {
        const char* what;
        int x, y;
        bool isHighlighted;
    } places[] = {
        {"a slice", 170, 60, true},
        {"the hole", 100, 100, false},
        {"the others, which are no datum", 30, 60, false},
    };
    Pie pie({1, 1});
    pie.setHighlightable(true);
    pie.setContainOthers(true);
    // All slices are red, the others included, so a different colour at a place can come only from
    // the highlight.
    pie.setColorSeries({{255, 0, 0}});
    pie.setOthersColor({255, 0, 0});
    for (const auto& place : places) {
        CqObject parent;
        parent.setRect({0, 0, 200, 200});
        // The pointer reaches the pie through a parent, as in a chart. The pie outlives each of
        // these parents and is therefore taken out again at the end of the round.
        parent.addChild(&pie);
        for (int i = 0; i < 2; ++i) // the first move only enters
            parent.mouseMove(eventAt(place.x, place.y));
        PixelCanvas image(200, 200);
        pie.paint(image.config(), pie.getBoundingRect());
        EXPECT_EQ(image.at(place.x, place.y) == "e093e4", place.isHighlighted) << place.what;
        parent.removeChild(&pie);
    }
}

// Ids of other processes name other objects here, and labels that were read belong to
// nobody's data.
TEST(Pie, livesOnWithWhatATextHasBrought)
{
    Pie source({1, 2, 3});
    source.setShowLabelInsideSlice(false);
    source.layout();
    const std::string text = source.obtainJsonString();
    // The empty part leaves the text as it is, and this must load. Each other one makes a member
    // unknown, and loading must report that but leave a pie that can still be painted and laid
    // out.
    for (const char* part :
         {"", "m_labels", "m_values", "m_segmentInfos", "m_children", "m_labelIsNullList"}) {
        std::string changed = text;
        // Three characters replace three, so m_labels becomes x_xabels and the text is otherwise
        // intact. If a member were no longer written at all, replace() would throw and the test
        // would fail.
        if (*part)
            changed.replace(changed.find(part), 3, "x_x");
        Pie pie({7, 7});
        CqJsonObjectFactory factory;
        EXPECT_EQ(pie.loadJsonString(changed, &factory), !*part) << part;
        PixelCanvas image(200, 200);
        pie.paint(image.config(), pie.getBoundingRect()); // before its labels exist
        // Loading may have replaced the data after the layout in the constructor, so another one
        // is requested explicitly before the second painting.
        pie.setRequireToVerifyLayout(true);
        pie.layout();
        pie.paint(image.config(), pie.getBoundingRect());
        if (!*part) {
            EXPECT_EQ(visibleTexts(pie), visibleTexts(source));
        }
    }
}

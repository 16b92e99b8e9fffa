/*
 * Draws texts on canvases of 300 x 300 and judges them by the pixels they leave. Position and
 * extent come from the box around the ink, shifts of less than a pixel from the centre of its
 * mass, and equality of looks from the raw bytes. Several tests draw a plain rectangle after the
 * text: if it appears where expected, the text has left the painter usable and its transformation
 * unchanged.
 */
#include "foundation/showValues.h"
#include "render/CqLayoutHelper.h"
#include "render/CqScopedPainter.h"
#include "render/PixelCanvas.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <set>

#include <cairo-pdf.h>
#include <cairo.h>

namespace
{

using enum CqTextOption;

const CqFont font("Arial", 20);

// The format has one byte of coverage for each pixel, so a byte's place in its row is its column.
// Reading ink needs an image surface of 300 x 300; a PDF surface can be handed over too, but only
// to be drawn on. The base class destroys the surface.
class Canvas : public PixelCanvas
{
public:
    explicit Canvas(cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, 300, 300))
        : PixelCanvas(surface)
    {
    }

    // Used as canvas.painter()->..., the painter is a temporary that lasts until the end of the
    // statement. Tests that need its state for longer keep it in a variable.
    CqScopedPainter painter() { return CqScopedPainter(config()); }

    /// The box around all that is drawn between two columns.
    CqRect ink(int left = 0, int right = 300)
    {
        // Cairo requires a flush before the pixels of a surface are read directly.
        cairo_surface_flush(surface());
        // Starts beyond the last pixel, so that the first one with ink sets both minimums.
        CqRect box{300, 300, 0, 0};
        int end = 0, bottom = 0;
        for (int y = 0; y < 300; ++y) {
            const unsigned char* row =
                cairo_image_surface_get_data(surface()) + y * cairo_image_surface_get_stride(surface());
            for (int x = left; x < right; ++x) {
                // Less than a quarter of full coverage counts as the soft edge of a letter and not
                // as ink, which keeps boxes from growing by a faint pixel.
                if (row[x] < 64)
                    continue;
                box.x = std::min(box.x, x);
                box.y = std::min(box.y, y);
                // The end is exclusive: ink in the columns 10 to 29 gives x 10, end 30 and width
                // 20.
                end = std::max(end, x + 1);
                bottom = std::max(bottom, y + 1);
            }
        }
        // With any ink the end is at least 1, so zero means a blank canvas, whose box is empty and
        // not the reversed one from above.
        return end ? CqRect(box.x, box.y, end - box.x, bottom - box.y) : CqRect();
    }
};

CqRect inkOf(const std::string& text, CqDoubleRect rect, const CqFont& font, CqTextAlign align,
             CqTextOption option)
{
    Canvas canvas;
    canvas.painter()->drawText(text, rect, font, align, option, 0);
    return canvas.ink();
}

/// All that is drawn, as a weight and its distance from the left.
struct Mass
{
    double weight = 0.0;
    double x = 0.0;
};

// Adds up the coverage and weights each column with it, which shows shifts of a fraction of a
// pixel that a box of whole pixels can't. Something must have been drawn: on a blank canvas the
// division is zero by zero.
Mass massOf(Canvas& canvas)
{
    const std::vector<unsigned char> pixels = canvas.pixels();
    const int stride = cairo_image_surface_get_stride(canvas.surface());
    Mass mass;
    for (std::size_t i = 0; i < pixels.size(); ++i) {
        mass.weight += pixels[i];
        mass.x += static_cast<double>(pixels[i]) * (i % stride);
    }
    mass.x /= mass.weight;
    return mass;
}

// Two pixels of tolerance leave room for the side bearings of letters and for rounding.
bool isNear(int a, int b)
{
    return std::abs(a - b) <= 2;
}

} // namespace

// Accents and letters from other fonts can make a line taller, which must not move the H that each
// text begins with. Only the columns 0 to 23 are looked at, so that the letters behind it don't
// enlarge the box compared with that of a lone H.
TEST(TextDrawing, singleLinesShareTheirBaseline)
{
    const CqDoubleRect rect(10, 100, 280, 40);
    for (const char* text : {"H", "Hop", "HÉ", "H漢字", "H1", "Hひらがな"}) {
        Canvas canvas;
        canvas.painter()->drawText(text, rect, font, CqTextAlign::Left, SingleLine, 0);
        EXPECT_EQ(show(canvas.ink(0, 24)), show(inkOf("H", rect, font, CqTextAlign::Left, SingleLine)))
            << text;
    }
}

TEST(TextDrawing, standsWhereItsInkIsSaidToBe)
{
    for (const CqTextOption option : {SingleLineEllipsis, MultiLine})
        for (const int size : {12, 18, 31})
            for (const char* text : {"low", "Japan", "1,204"}) {
                CqTextProperty property;
                property.font = {"Arial", size};
                property.textOption = option;
                const CqRect said = cqInkWithin(text, property, 40);
                const CqRect drawn = inkOf(text, {0, 100, 300, 40}, property.font, CqTextAlign::Left, option);
                // The promised box is measured from the top of the space of height 40, the drawn
                // one from the top of the canvas, where that space begins at 100.
                EXPECT_EQ(said.y, drawn.y - 100) << text << size;
                EXPECT_EQ(said.height, drawn.height) << text << size;
            }
}

TEST(TextDrawing, alignmentPlacesTheTextInItsRectangle)
{
    // Spans 50 to 250 across and 50 to 150 down. The ink of an H begins a little inside its own
    // width, hence 52 and 248 instead of 50 and 250; the centre is 50 + 200 / 2 = 150.
    const CqDoubleRect rect(50, 50, 200, 100);
    for (const CqTextOption option :
         {SingleLine, SingleLineWordWrap, SingleLineEllipsis, MultiLine, MultiLineWordWrap}) {
        const CqRect left = inkOf("HHHH", rect, font, CqTextAlign::Left, option);
        const CqRect center = inkOf("HHHH", rect, font, CqTextAlign::Center, option);
        const CqRect right = inkOf("HHHH", rect, font, CqTextAlign::Right, option);
        // Relies on the order of the options, in which the single-line ones come before MultiLine.
        // Those are centred vertically, while several lines begin at the top.
        const bool isCentered = option < MultiLine;

        EXPECT_TRUE(isNear(left.x, 52)) << show(left);
        EXPECT_TRUE(isNear(center.x + center.width / 2, 150)) << show(center);
        EXPECT_TRUE(isNear(right.x + right.width, 248)) << show(right);
        EXPECT_TRUE(isNear(left.y, isCentered ? 95 : 54)) << show(left) << ", option " << int(option);
    }
}

// Pango swaps left and right for a paragraph that it finds to run from right to left, so the side
// asked for has to be kept against that. The samples include digits in front of Arabic, Latin
// behind Hebrew, and two lines of opposite directions.
TEST(TextDrawing, linesThatRunFromRightToLeftStandAtTheSideAskedFor)
{
    const CqDoubleRect rect(50, 50, 200, 100);
    for (const char* text : {"שלום", "2024 مصر", "שלום, Köln", "WWW\nשלום"})
        for (const CqTextOption option : {SingleLine, SingleLineEllipsis, MultiLine, MultiLineWordWrap}) {
            const CqRect left = inkOf(text, rect, font, CqTextAlign::Left, option);
            const CqRect right = inkOf(text, rect, font, CqTextAlign::Right, option);
            EXPECT_TRUE(isNear(left.x, 51)) << text << ", option " << int(option) << ": " << show(left);
            EXPECT_TRUE(isNear(right.x + right.width, 249))
                << text << ", option " << int(option) << ": " << show(right);
            // If one of two lines stood at the opposite side, the box would span nearly the whole
            // rectangle instead of being as wide as the longer line.
            EXPECT_EQ(left.width, right.width) << "no line stands elsewhere";
        }
}

// Positive degrees turn clockwise, as y grows downwards: at 90 the text runs down from the corner
// at (150, 150), at -90 up, at 180 to the left.
TEST(TextDrawing, aTurnedTextTurnsAboutTheCornerOfItsRectangle)
{
    const struct
    {
        double degree;
        int x, y;
    } directions[] = {{90, 0, 1}, {-90, 0, -1}, {180, -1, 0}, {45, 1, 1}};
    for (const auto& d : directions) {
        const CqFont turned("Arial", 20, false, false, d.degree);
        const CqRect ink = inkOf("HHHHHHHH", {150, 150, 100, 100}, turned, CqTextAlign::Left, MultiLine);
        // Gives -1, 0 or 1 for ink whose middle lies before, at or behind the corner. The margin
        // of 20 makes the thickness of a line count as 0, while the length of eight letters
        // exceeds it even at 45 degrees.
        const auto side = [](int start, int extent) {
            const int middle = start + extent / 2 - 150;
            return (middle > 20) - (middle < -20);
        };
        EXPECT_EQ(side(ink.x, ink.width), d.x) << d.degree << ": " << show(ink);
        EXPECT_EQ(side(ink.y, ink.height), d.y) << d.degree << ": " << show(ink);
    }
}

TEST(TextDrawing, aTurnedTextEndsWithTheRoomInItsDirection)
{
    // At 90 degrees the height is the room: from 50 down by 100 to about 150. At 45 degrees a line
    // from the corner leaves both rectangles when it is 70 further down, at 170, and the rest up
    // to 183 is left to the turned height of the letters. Swapping the sides therefore changes
    // nothing.
    const struct
    {
        double degree;
        CqDoubleRect rect;
        int bottom;
    } cases[] = {
        {90, {150, 50, 20, 100}, 151}, {45, {100, 100, 100, 70}, 183}, {45, {100, 100, 70, 100}, 183}};
    for (const auto& c : cases) {
        const CqFont turned("Arial", 20, false, false, c.degree);
        const CqRect ink = inkOf("HHHH", c.rect, turned, CqTextAlign::Right, SingleLine);
        EXPECT_TRUE(isNear(ink.y + ink.height, c.bottom)) << c.degree << ": " << show(ink);
    }
}

TEST(TextDrawing, aPropertyBringsItsColorAndLineMargin)
{
    CqTextProperty property;
    property.font = font;
    property.textOption = MultiLine;
    property.lineMargin = 30;
    property.color = {255, 0, 0};
    for (const bool isKept : {false, true}) {
        // Has colours, unlike the Canvas of the other tests, whose pixels are coverage alone.
        PixelCanvas canvas;
        CqScopedPainter painter(canvas.config());
        painter->setColor({0, 0, 255});
        const CqDoubleRect rect(0, 0, 100, 100);
        CqDrawTextResult result;
        if (isKept)
            result = painter->drawText("█\n█", rect, property, result);
        else
            painter->drawText("█\n█", rect, property);
        // Releases the kept text. In the first pass nothing was kept, so a result that was never
        // filled must bear it too.
        result.reset();
        painter->addRectanglePath(50, 0, 10, 10);
        painter->fill();
        // Full blocks fill their line, so the pixels are pure red at 10 and 65, and the one at 40
        // lies in the margin of 30 between them. The blue rectangle then shows that the property's
        // colour has not replaced the painter's own.
        EXPECT_EQ(canvas.at(5, 10) + ' ' + canvas.at(5, 40) + ' ' + canvas.at(5, 65), "ff0000 . ff0000");
        EXPECT_EQ(canvas.at(55, 5), "0000ff");
    }
}

// The fraction is dropped, not rounded: 20.9 becomes 20 and not 21.
TEST(TextDrawing, lettersStartOnWholePixels)
{
    EXPECT_EQ(show(inkOf("H", {20.9, 30.9, 50, 50}, font, CqTextAlign::Left, MultiLine)),
              show(inkOf("H", {20, 30, 50, 50}, font, CqTextAlign::Left, MultiLine)));
}

// A letter that cairo puts on a whole pixel stands too near to one neighbour and too far from the other.
TEST(TextDrawing, reducedLettersStandWhereTheyBelong)
{
    // At a quarter of the size, a step of one unit moves the text by 0.25 pixels, so an offset of
    // 3 must shift its centre by 0.75. The weight may change by 2 percent at most, which shows
    // that the letters stay equally strong wherever they land between pixels.
    const auto draw = [](int x, int y) {
        Canvas canvas;
        CqScopedPainter painter = canvas.painter();
        painter->scale(0.25, 0.25);
        painter->drawText("Profit", {100.0 + x, 100.0 + y, 500, 100}, {"Arial", 40}, CqTextAlign::Left,
                          SingleLine, 0);
        return massOf(canvas);
    };
    const Mass first = draw(0, 0);
    for (const int x : {0, 1, 2, 3})
        for (const int y : {0, 1, 2, 3}) {
            const Mass moved = draw(x, y);
            EXPECT_NEAR(moved.x, first.x + x * 0.25, 0.05) << x << ' ' << y;
            EXPECT_NEAR(moved.weight, first.weight, first.weight * 0.02) << x << ' ' << y;
        }
}

TEST(TextDrawing, eachStyleOfAFontLooksDifferent)
{
    std::set<std::vector<unsigned char>> looks;
    for (const char* name : {"Arial", "Segoe UI"}) {
        // The two bits of the style set the two flags of the font, which gives four combinations
        // for each of two names. The set drops equal pixels, so it reaches 8 only if no look
        // occurs twice.
        for (const int style : {0, 1, 2, 3}) {
            Canvas canvas;
            canvas.painter()->drawText("Hh", {0, 0, 100, 50}, {name, 20, style % 2 == 1, style / 2 == 1, 0.0},
                                       CqTextAlign::Left, SingleLine, 0);
            looks.insert(canvas.pixels());
        }
    }
    EXPECT_EQ(looks.size(), 8u);
}

TEST(TextDrawing, leavesTheDrawingAsItWasButForTheOpenPath)
{
    for (const double degree : {0.0, 30.0}) {
        Canvas canvas;
        CqScopedPainter painter = canvas.painter();
        painter->translate(100, 100);
        painter->setLineWidth(10);
        // Moved by 100, the line runs from 100 to 200 at y 150 and is 10 thick, hence the box "100
        // 145 100 10". The blank text adds no ink, so drawing it must have stroked the path.
        painter->addLinePath(0, 50, 100, 50);
        painter->drawText(" ", {0, 0, 50, 50}, {"Arial", 20, false, false, degree}, CqTextAlign::Left,
                          SingleLine, 0);
        EXPECT_EQ(show(canvas.ink()), "100 145 100 10") << "the path is drawn";
        EXPECT_FALSE(cairo_has_current_point(canvas.context())) << "and used up";
        painter->addRectanglePath(0, 0, 10, 10);
        painter->fill();
        // The rectangle at the painter's origin lands at (100, 100), so the box now reaches from
        // 100 down to 155. After the text of 30 degrees this also shows that its rotation was
        // taken back.
        EXPECT_EQ(show(canvas.ink()), "100 100 100 55") << "where the painter was moved";
    }
}

TEST(TextDrawing, aKeptTextLooksTheSameOnEveryTarget)
{
    const CqDoubleRect rect(10, 10, 250, 40);
    const auto draw = [&](Canvas& canvas, CqDrawTextResult& result) {
        result =
            canvas.painter()->drawText("Kept 漢字", rect, font, CqTextAlign::Right, SingleLine, 0, result);
    };
    // Without a file name cairo makes a PDF surface that writes no file.
    Canvas first, second, document(cairo_pdf_surface_create(nullptr, 300, 300));
    CqDrawTextResult result;
    draw(first, result);
    ASSERT_TRUE(result.isMeasured && result.layoutData);
    // Remembered to show that the later drawings use the same layout and don't make a new one.
    const CqLayoutData* layout = result.layoutData;

    draw(document, result);
    // Drawn after the document, so anything the PDF changed in the shared layout would show up
    // here.
    draw(second, result);
    EXPECT_EQ(result.layoutData, layout);
    EXPECT_EQ(show(second.ink()), show(first.ink()));
    result.reset();

    // The other way round.
    Canvas third, otherDocument(cairo_pdf_surface_create(nullptr, 300, 300));
    draw(otherDocument, result);
    draw(third, result);
    EXPECT_EQ(show(third.ink()), show(first.ink()));
    result.reset();
}

TEST(TextDrawing, oddInputDrawsNothingAndHarmsNothing)
{
    const double infinite = std::numeric_limits<double>::infinity();
    const double nan = std::numeric_limits<double>::quiet_NaN();
    EXPECT_EQ(show(inkOf("█", {0, 0, 100, 100}, {"Arial", 0}, CqTextAlign::Left, SingleLine)), "0 0 0 0");
    EXPECT_EQ(show(inkOf("", {0, 0, 100, 100}, font, CqTextAlign::Center, MultiLine)), "0 0 0 0");
    // Nothing is compared for these widths; the calls just have to return.
    for (const double width : {0.0, -5.0, infinite, nan})
        for (const CqTextAlign align : {CqTextAlign::Left, CqTextAlign::Right})
            for (const CqTextOption option : {SingleLine, SingleLineEllipsis, MultiLineWordWrap})
                inkOf("text", {0, 0, width, 100}, font, align, option);

    // An invalid matrix puts a cairo context into an error state that it never leaves, and nothing
    // drawn later would appear. The rectangle proves that such an angle never reached it, and its
    // box that no text was drawn.
    for (const double degree : {nan, infinite, -infinite})
        for (const CqTextOption option : {SingleLine, SingleLineEllipsis, MultiLineWordWrap}) {
            Canvas canvas;
            CqScopedPainter painter = canvas.painter();
            painter->drawText("text", {0, 0, 100, 100}, {"Arial", 20, false, false, degree},
                              CqTextAlign::Center, option, 0);
            painter->addRectanglePath(10, 10, 20, 20);
            painter->fill();
            EXPECT_EQ(show(canvas.ink()), "10 10 20 20");
        }

    // A painter without a configuration has to accept calls as well.
    CqScopedPainter nowhere(nullptr);
    nowhere->drawText("text", {0, 0, 100, 100}, font, CqTextAlign::Left, SingleLine, 0);
}

// The letters would be up to 120000 pixels large with a size of 12 and a scale of 1e4, and the
// last case takes the largest int as its size.
TEST(TextDrawing, lettersTooLargeToBeMadeStopNothing)
{
    const struct
    {
        int fontSize;
        double degree, xScale, yScale, rotation;
    } cases[] = {{12, 0, 1e4, 1, 0}, {12, 30, 1, 1e4, 0}, {12, -45, 7e3, 1, 45}, {0x7fffffff, 0, 1, 1, 0}};
    for (const auto& c : cases) {
        Canvas canvas;
        CqScopedPainter painter = canvas.painter();
        painter->saveState();
        painter->scale(c.xScale, c.yScale);
        painter->rotate(c.rotation);
        // GLib, on which Pango is built, reports warnings on the standard error stream, so any
        // output there fails the case. Each capture must be ended before the next one begins.
        testing::internal::CaptureStderr();
        painter->drawText("text", {0, 0, 50, 50}, {"Arial", c.fontSize, false, false, c.degree},
                          CqTextAlign::Right, SingleLine, 0);
        EXPECT_EQ(testing::internal::GetCapturedStderr(), "") << c.fontSize;
        // Takes back scale and rotation; otherwise the rectangle below would not be at 10, 10.
        painter->restoreState();
        painter->addRectanglePath(10, 10, 20, 20);
        painter->fill();
        EXPECT_EQ(show(canvas.ink()), "10 10 20 20") << c.fontSize;
    }
}

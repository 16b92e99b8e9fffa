/*
 * Checks how a label places, turns, shortens and repaints its text, mainly by painting it on a
 * canvas and looking at where ink lies. Two paintings are compared with each other, so no expected
 * image has to be kept. The helpers build a label with a fixed rectangle, and a test then changes
 * a setting, lays the label out and paints it, in that order. The LiveLabel tests put the label
 * into a running diagram instead, and compare what its host shows after a change with a complete
 * new painting.
 */
#include "widgets/CqLabel.h"

#include "foundation/CqGeometry.h"
#include "render/CqLayoutHelper.h"
#include "render/PixelCanvas.h"
#include "scene/SceneTestTools.h"
#include "widgets/LiveDiagramTest.h"

#include <gtest/gtest.h>

#include <memory>

namespace
{

using enum CqTextAlign;
using enum CqTextOption;

// On the canvas of 200 by 200 that pixelsOf uses, this leaves 50 free pixels on each side, where
// text that runs out of its label can be seen.
const CqRect place{50, 50, 100, 100};
constexpr const char* tooLong = "A text that is far too long for a label, also when it is turned";

// The angle travels inside the font, so whoever replaces the whole font also replaces the turn of
// the text.
CqTextProperty property(CqTextOption option, CqTextAlign align = Left, double degree = 0.0)
{
    CqTextProperty property;
    property.font = {"Arial", 14, false, false, degree};
    property.textOption = option;
    property.textAlign = align;
    return property;
}

// Doesn't lay the label out, so a test can still change it first. Tests that hand the label to a
// parent release the pointer.
std::unique_ptr<CqLabel> makeLabel(const std::string& text, const CqTextProperty& property)
{
    auto label = std::make_unique<CqLabel>();
    label->setText(text);
    label->setTextProperty(property);
    label->setRect(place);
    return label;
}

/// Lays the label out and paints it.
void paint(CqLabel& label, PixelCanvas& canvas)
{
    // Has to come before painting, as the setters only note that a new layout is needed.
    label.layout();
    label.paint(canvas.config(), label.getBoundingRect());
}

// Starts with a new canvas each time, so two results are equal only if both labels paint the same
// pixels. It also leaves the label laid out and painted once, which drawsAChangedTextLikeANewOne
// needs.
std::vector<unsigned char> pixelsOf(CqLabel& label)
{
    PixelCanvas canvas(200, 200);
    paint(label, canvas);
    return canvas.pixels();
}

// The canvas answers "." for a pixel that nobody has painted. The far edges are excluded: a
// rectangle of 200 by 200 at 0 covers the places 0 to 199.
int inkWithin(PixelCanvas& canvas, CqRect rect)
{
    int count = 0;
    for (int y = cqMinY(rect); y < cqMaxY(rect); ++y)
        for (int x = cqMinX(rect); x < cqMaxX(rect); ++x)
            count += canvas.at(x, y) != ".";
    return count;
}

} // namespace

TEST(Label, takesTheSizeOfItsTextWhenAsked)
{
    const CqDoubleSize text = cqSharedLayoutHelper().getTextSize("Sales", property(SingleLine));
    // The padding 1, 2, 3, 4 set below adds 1 + 2 to the height and 3 + 4 to the width. The text
    // size is rounded up before, as a fraction of a pixel still needs a whole one.
    const CqSize padded(cqCeilToInt(text.width) + 7, cqCeilToInt(text.height) + 3);
    // An empty text and a hidden label shrink to nothing, even without their padding, while the
    // corner stays at 50, 50. Without automatic resizing the rectangle of makeLabel remains.
    const struct
    {
        const char* text;
        bool isVisible;
        bool isAutomatic;
        CqSize size;
    } cases[] = {
        {"Sales", true, true, padded},
        {"", true, true, {0, 0}},
        {"Sales", false, true, {0, 0}},
        {"Sales", true, false, {100, 100}},
    };
    for (const auto& c : cases) {
        const auto label = makeLabel(c.text, property(SingleLine));
        label->setPadding(CqPadding(1, 2, 3, 4));
        label->setVisible(c.isVisible);
        label->setAutoResize(c.isAutomatic);
        label->autoResize();
        EXPECT_EQ(show(label->getRect()), show(CqRect(50, 50, c.size.width, c.size.height))) << c.text;
    }
}

TEST(Label, keepsATurnedTextInside)
{
    // The angles include negative ones and some beyond a full turn: -90 points like 270, and 450
    // like 90.
    for (const double degree : {-90.0, 0.0, 30.0, 60.0, 90.0, 135.0, 180.0, 210.0, 270.0, 300.0, 450.0})
        for (const CqTextAlign align : {Left, Center, Right}) {
            const auto label = makeLabel("Turned", property(MultiLine, align, degree));
            // Turned about its corner, a text at 180 degrees would run out to the left of the
            // label. Only the other mode moves the text so that it stays inside.
            label->setRotateByTopLeft(false);
            PixelCanvas canvas(200, 200);
            paint(*label, canvas);
            const int all = inkWithin(canvas, {0, 0, 200, 200});
            // Without this, a label that paints nothing would pass the next check with 0 equal to
            // 0.
            EXPECT_GT(all, 100);
            EXPECT_EQ(inkWithin(canvas, place), all) << degree << " degrees, alignment " << int(align);
        }
}

// The rectangle from getRotateRect is relative to the label, and its corner is the point about
// which the text turns. At 90 degrees the line hangs to the left of that point, so the point moves
// right by the line's height. At 180 degrees it moves by width and height, and the text fills the
// upper left corner again.
TEST(Label, turnsAboutItsCornerUnlessToldOtherwise)
{
    const CqDoubleSize text = cqSharedLayoutHelper().getTextSize("Turned", property(SingleLine));
    const double width = std::ceil(text.width), height = std::ceil(text.height);
    // The cosine of 30 degrees, about 0.866; the sine is one half. They give the extent of a
    // slanted line of text across and down.
    const double cos30 = std::sqrt(0.75);
    const struct
    {
        double degree;
        bool byTopLeft;
        CqDoubleRect rect;
        // Used by the rows that name no text of their own.
        const char* text = "Turned";
    } cases[] = {
        {90.0, true, {0, 0, 100, 100}},
        {360.0, false, {0, 0, 100, 100}},
        {90.0, false, {height, 0, 100 - height, 100}},
        {180.0, false, {width, height, 100, 100}},
        {270.0, false, {0, width, 100, 100}},
        {210.0, false, {100 - height / 2, 100, 100 - height / 2, 100}, tooLong},
        {300.0, false, {0, 100 - height / 2, 100 - height * cos30, 100}, tooLong},
    };
    // The last two rows have no room for the whole text, so it starts in a corner of the label. At
    // 210 degrees it runs left and up from the lower right: its line reaches height / 2 to the
    // right of the turning point, which therefore lies at 100 - height / 2. At 300 degrees it runs
    // right and up from the lower left.
    for (const auto& c : cases) {
        const auto label = makeLabel(c.text, property(SingleLine, Left, c.degree));
        label->setRotateByTopLeft(c.byTopLeft);
        label->layout();
        EXPECT_EQ(label->getRotateRect(), c.rect) << c.degree << ": " << show(label->getRotateRect());
    }
}

// A window repaints only what lies in the dirty rectangle, and calls only those who say that it touches them.
TEST(Label, answersForAllOfATurnedText)
{
    for (const bool byTopLeft : {true, false})
        for (const CqTextAlign align : {Left, Center, Right})
            for (const double degree : {-90.0, -60.0, 30.0, 60.0, 90.0, 180.0, 225.0})
                for (const char* text : {"Wg", tooLong}) {
                    const auto label = makeLabel(text, property(SingleLine, align, degree));
                    // The small label lies in the middle of a large canvas, with at least 440
                    // pixels free on every side for the long text.
                    label->setRect({500, 500, 60, 20});
                    label->setRotateByTopLeft(byTopLeft);
                    PixelCanvas canvas(1000, 1000);
                    paint(*label, canvas);
                    // Relative to the label's corner, hence the offset of 500 before it is
                    // compared with places on the canvas.
                    const CqRect dirty = label->customDirtyRect();
                    // Equal counts mean that no ink lies outside the dirty rectangle.
                    EXPECT_EQ(inkWithin(canvas, {0, 0, 1000, 1000}),
                              inkWithin(canvas, cqOffsetRect(dirty, 500, 500)))
                        << text << " at " << degree << ", align " << static_cast<int>(align);
                    // A single pixel just inside the far corner of the dirty rectangle. For a text
                    // that runs out, this can lie well away from the label's own 60 by 20 pixels,
                    // and the label still has to answer for it.
                    EXPECT_TRUE(label->inRect({cqMaxX(dirty) - 2, cqMaxY(dirty) - 2, 1, 1}));
                }
}

class LiveLabel : public LiveDiagramTest
{
protected:
    /// As hosts change what shows.
    void change(CqLabel& label, const std::function<void()>& how)
    {
        // Comes before the change, while the label still knows the area that its former text
        // covers. Afterwards that area could no longer be found, and old ink would stay.
        label.invalidate();
        how();
        // Asks for the area that the label covers now; the run that follows lets the window paint
        // both.
        label.repaint();
        CqDesktop::run();
    }
};

// Whatever a text has painted beside its label goes with it, and shows at its new place.
TEST_F(LiveLabel, isRepaintedWithAllThatRunsOutOfIt)
{
    // The functions below hold references to these two, so they act on whichever label and looks
    // the loops have set last.
    CqTextProperty looks;
    CqLabel* label = nullptr;
    // The changes build on each other and depend on their order: "a smaller font" ends the size of
    // 40, and "shown again" needs "hidden" before it.
    const struct
    {
        const char* what;
        std::function<void()> change;
    } changes[] = {
        {"moved",
         [&] {
             label->setRect({180, 110, 40, 12});
         }},
        {"resized",
         [&] {
             label->setRect({180, 110, 20, 8});
         }},
        {"a longer text", [&] { label->setText("Sales by region and year, Åland"); }},
        {"a shorter text", [&] { label->setText("Sold"); }},
        {"two lines", [&] { label->setText("Sales\ngrow"); }},
        {"a larger font",
         [&] {
             // Writing through the reference goes past setTextProperty, so the layout has to be
             // requested by hand.
             label->getTextProperty().font.fontSize = 40;
             label->setRequireToVerifyLayout(true);
         }},
        {"a smaller font",
         [&] {
             looks.font.fontSize = 11;
             label->setTextProperty(looks);
         }},
        {"a font with higher lines",
         [&] {
             label->setRect({180, 110, 40, 17});
             // Takes over the angle from the former font, or the text would be straight from here
             // on.
             looks.font = {"Segoe UI", 14, false, false, looks.font.degree};
             label->setTextProperty(looks);
         }},
        {"hidden", [&] { label->setVisible(false); }},
        {"shown again", [&] { label->setVisible(true); }},
    };
    // Three angles, five options and three alignments make 45 labels, each with ten changes in
    // turn.
    for (const double degree : {0.0, -90.0, 30.0})
        for (const CqTextOption option :
             {SingleLine, SingleLineWordWrap, SingleLineEllipsis, MultiLine, MultiLineWordWrap})
            for (const CqTextAlign align : {Left, Center, Right}) {
                looks = property(option, align, degree);
                // The diagram gets the bare pointer, and the test deletes the label itself at the
                // end of each turn.
                label = &add(makeLabel("Sales by region", looks).release(), {150, 130, 40, 12});
                label->repaint();
                CqDesktop::run();
                EXPECT_EQ(host.differenceToPaintingAnew(*diagram), 0) << "new";
                for (const auto& [what, how] : changes) {
                    change(*label, how);
                    EXPECT_EQ(host.differenceToPaintingAnew(*diagram), 0)
                        << what << ", option " << static_cast<int>(option) << ", align "
                        << static_cast<int>(align) << " at " << degree;
                    settle();
                }
                delete label;
                // Lets the window deal with the removal before the next label comes to the same
                // place.
                settle();
            }
}

TEST_F(LiveLabel, showsATextThatAHostHasChangedWithoutAWord)
{
    CqLabel& label = add(makeLabel("", property(SingleLine)).release(), {150, 130, 100, 20});
    settle();
    for (const char* text : {"Saving", "Saved", "Saved all of it in a long sentence", ""}) {
        // Unlike in the test above, neither invalidate nor repaint is called: setText alone must
        // lead to the painting. The third text is longer than the label, and the empty one must
        // leave nothing of it behind.
        label.setText(text);
        diagram->flushDirtyRect(); // as after each event
        CqDesktop::run();
        EXPECT_EQ(host.differenceToPaintingAnew(*diagram), 0) << text;
    }
}

// Ticks and axis titles are such labels.
TEST(Label, showsAllOfATurnedTextThatFits)
{
    for (const CqTextAlign align : {Left, Center, Right})
        for (const double degree : {-90.0, 90.0, 180.0, 270.0})
            for (const char* text : {"I", "Q1", "January", "Revenue of 2024"})
                for (const int longer : {0, 30}) { // then it stands in its place on the line
                    const auto label = makeLabel(text, property(SingleLineEllipsis, align, degree));
                    label->setRotateByTopLeft(false);
                    const CqDoubleSize line = cqSharedLayoutHelper().getTextSize(text, property(SingleLine));
                    // With 0 added, the label is just as long as its text rounded up, the tightest
                    // case in which nothing may be shortened.
                    const int length = cqCeilToInt(line.width) + longer, height = cqCeilToInt(line.height);
                    // At 180 degrees the text runs along the width, at the other angles along the
                    // height.
                    label->setRect(
                        {50, 50, degree == 180.0 ? length : height, degree == 180.0 ? height : length});
                    const std::vector<unsigned char> pixels = pixelsOf(*label);
                    // Without the ellipsis option nothing can be shortened, so equal pixels prove
                    // that the first painting showed the whole text at the same place.
                    label->setTextProperty(property(SingleLine, align, degree));
                    EXPECT_EQ(pixels, pixelsOf(*label)) << text << " at " << degree << ", align "
                                                        << static_cast<int>(align) << ", " << longer;
                }
}

// A text that is cut with an ellipsis begins at the same place for either alignment, so left and
// right look alike. A short text, or one on several lines, still follows its alignment, and the
// two differ.
TEST(Label, showsTheStartOfAShortenedText)
{
    const struct
    {
        const char* text;
        CqTextOption option;
        bool isAligned;
    } cases[] = {
        {"far too long for a label", SingleLineEllipsis, false},
        {"short", SingleLineEllipsis, true},
        {"far too long for a label", MultiLine, true},
    };
    for (const auto& c : cases) {
        const auto left = makeLabel(c.text, property(c.option, Left));
        const auto right = makeLabel(c.text, property(c.option, Right));
        EXPECT_EQ(pixelsOf(*left) != pixelsOf(*right), c.isAligned) << c.text << int(c.option);
    }
}

// What is kept of a drawing knows the baseline and size of the former text.
TEST(Label, drawsAChangedTextLikeANewOne)
{
    const auto label = makeLabel("Former text", property(SingleLine, Left));
    // Painted only to make the label keep something of the former text, which the changes below
    // must not use.
    pixelsOf(*label);
    CqLabel copy(*label); // has to lay out its text itself
    EXPECT_EQ(pixelsOf(copy), pixelsOf(*label));

    CqTextProperty changed = property(SingleLine, Right);
    changed.font.fontSize = 24;
    const auto fresh = makeLabel("漢字", changed);
    // Arial has no glyphs for these characters, so another font with its own measures steps in,
    // and a kept baseline would show.
    label->setText("漢字");
    label->setTextProperty(changed);
    EXPECT_EQ(pixelsOf(*label), pixelsOf(*fresh));

    // The copy has been painted already, so the assignment must also replace what it has kept.
    copy = *label;
    EXPECT_EQ(pixelsOf(copy), pixelsOf(*fresh));
    // The text names no other member, and the expected label shows that the text property stays as
    // it was.
    copy.loadJsonString(R"({"m_text":"from a text"})", nullptr);
    EXPECT_EQ(pixelsOf(copy), pixelsOf(*makeLabel("from a text", changed)));

    copy.getTextProperty().font.fontSize = changed.font.fontSize = 10;
    copy.setRequireToVerifyLayout(true);
    EXPECT_EQ(pixelsOf(copy), pixelsOf(*makeLabel("from a text", changed)));
}

// The setters compare before they act: an equal value causes nothing, a change of text or its
// property a layout, and a change of the box only a repaint.
TEST(Label, laysOutAndRepaintsOnlyWhatHasChanged)
{
    RootNode root;
    CqLabel* const label = makeLabel("text", property(SingleLine)).release();
    root.addChild(label);
    // Each row starts from what the rows before it have left, so "same property" relies on
    // SingleLine still being set.
    const struct
    {
        const char* what;
        std::function<void()> change;
        const char* effect;
    } cases[] = {
        {"same text", [&] { label->setText("text"); }, ""},
        {"other text", [&] { label->setText("other"); }, "layout "},
        {"same property", [&] { label->setTextProperty(property(SingleLine)); }, ""},
        {"other property", [&] { label->setTextProperty(property(MultiLine)); }, "layout "},
        {"same corner", [&] { label->setRotateByTopLeft(true); }, ""},
        {"other corner", [&] { label->setRotateByTopLeft(false); }, "layout "},
        {"pill", [&] { label->setDrawRoundRect(true); }, "repaint 50 50 100 100; "},
        {"text that is read", [&] { label->loadJsonString(R"({"m_text":"x"})", nullptr); }, "layout "},
        {"pill that is read", [&] { label->loadJsonString(R"({"m_drawRoundRect":true})", nullptr); },
         "repaint 50 50 100 100; "},
        {"its size", [&] { label->autoResize(); }, "layout repaint 50 50 100 100; "},
    };
    for (const auto& c : cases) {
        // Clears the need for a layout left by the row before. The log is emptied only afterwards,
        // so that nothing from this layout counts as an effect.
        root.layout();
        root.log.clear();
        c.change();
        const std::string layout = label->requireLayout() ? "layout " : "";
        EXPECT_EQ(layout + (root.log.empty() ? "" : "repaint " + root.log), c.effect) << c.what;
    }
}

TEST(Label, hasABoxWithRoundEndsAsAPill)
{
    CqLabel label;
    label.setRect({10, 10, 100, 20});
    label.setBackgroundColor({255, 0, 0, 1.0});
    label.setBorderColor({0, 0, 255, 1.0});
    label.setShowBorder(true);
    PixelCanvas box(120, 40);
    paint(label, box);
    // Close to the corner but inside the border, so a box with square corners is filled here.
    EXPECT_EQ(box.at(12, 12), "ff0000");
    EXPECT_EQ(box.at(10, 10), "0000ff");

    label.setDrawRoundRect(true);
    PixelCanvas canvas(120, 40);
    CqLabel copy(label); // has all of that
    paint(copy, canvas);
    // With ends of radius 10, the left one is centred on 20, 20. This pixel is about 12 away from
    // there, so it stays unpainted.
    EXPECT_EQ(canvas.at(11, 11), ".");
    EXPECT_EQ(canvas.at(108, 28), ".");
    EXPECT_EQ(canvas.at(60, 20), "ff0000");
    // The middle of each side; the last pixels of the box are 10 + 100 - 1 = 109 and 10 + 20 - 1 =
    // 29.
    for (const CqPoint edge : {CqPoint(60, 10), CqPoint(60, 29), CqPoint(10, 20), CqPoint(109, 20)})
        EXPECT_EQ(canvas.at(edge.x, edge.y), "0000ff") << show(edge);
}

// Charts take all room from a title that doesn't fit, and leave it visible.
TEST(Label, paintsNothingWhereItHasNoRoomAtAll)
{
    CqLabel label;
    label.setText("MMM");
    for (const bool hasRoom : {true, false}) {
        label.setRect({0, 0, hasRoom ? 60 : 0, hasRoom ? 30 : 0});
        label.layout();
        PixelCanvas image(60, 30);
        const auto empty = image.pixels();
        // Passes the whole canvas as dirty instead of using the helper, whose rectangle comes from
        // the label. So the label itself has to refrain from painting.
        label.paint(image.config(), {0, 0, 60, 30});
        EXPECT_EQ(image.pixels() != empty, hasRoom);
    }
}

TEST(Label, isPaintedReadableOnWhatItLiesOn)
{
    const CqColor white{255, 255, 255}, yellow{255, 221, 0}, blue{40, 70, 190}, red{250, 60, 60};
    CqObject chart, plot;
    chart.setBackgroundColor(blue);
    chart.addChild(&plot);
    CqLabel label;
    label.getTextProperty().color = white;
    plot.addChild(&label);

    // Tells whether the label is painted in the colour that was set, or in a replacement for the
    // sake of contrast.
    const auto isOwn = [&] { return label.obtainPaintedColor() == label.getTextProperty().color; };
    chart.setBackgroundColor(white);
    EXPECT_TRUE(isOwn()) << "nobody has asked for another colour";
    // The first colour is what the label lies on, here nothing; then the backgrounds of the
    // parents count. The plot has none, so that of the chart does. The second is the colour that
    // may be replaced: the label adapts only while its own colour equals it.
    label.setGround({}, white);
    EXPECT_FALSE(isOwn()) << "the nearest background that shows is white";
    chart.setBackgroundColor(blue);
    EXPECT_TRUE(isOwn()) << "now it is blue";
    label.setGround(yellow, white);
    EXPECT_FALSE(isOwn()) << "it lies on something yellow";
    // One tenth of yellow over blue gives about 62, 85, 171, on which white can still be read.
    label.setGround({yellow.R, yellow.G, yellow.B, 0.1}, white);
    EXPECT_TRUE(isOwn()) << "the blue below shows through";
    label.setGround(yellow, red);
    EXPECT_TRUE(isOwn()) << "the host has chosen this colour";
    label.setGround(yellow, white);
    label.setBackgroundColor(blue);
    EXPECT_TRUE(isOwn()) << "its own box covers the ground";

    // These objects live on the stack, so they are taken out of their parents before any of them
    // goes out of scope.
    plot.removeChild(&label);
    chart.removeChild(&plot);
}

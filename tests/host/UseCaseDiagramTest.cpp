/*
 * Checks diagrams that show another diagram, their source: previews that fit it into a window, and
 * a doubled one that passes input on. The source is only referred to, so the tests delete either
 * side and expect the other to go on. Sizes flow from windows to the source, and several tests
 * settle which window decides when a preview and a main window show the same page. Painting is
 * checked by reading pixels of the simulated host window. The last tests draw text images on a
 * canvas without a window.
 */
#include "host/CqUseCaseDiagram.h"

#include "foundation/showValues.h"
#include "host/CqPreviewDiagram.h"
#include "host/CqTextImageDiagram.h"
#include "host/DoubledDiagram.h"
#include "host/ViewWindow.h"

#include <gtest/gtest.h>

#include <memory>

namespace
{

class UseCaseDiagramTest : public testing::Test
{
protected:
    ~UseCaseDiagramTest() override { CqHostWindow::reset(); }

    CqView view;
    // Declared after the view, so it is destroyed before it.
    ViewWindow host{&view, 800, 800};
};

} // namespace

TEST_F(UseCaseDiagramTest, fitsAPreviewIntoTheWindow)
{
    CqDiagram source;
    CqPreviewDiagram preview(nullptr, &source);
    // With 400 x 200 in 800 x 800 pixels the width decides: 800 / 400 = 2. The window is then 400
    // units high, 200 are left over, and half of them make the origin 0 100, so (10, 10) appears
    // at 20, (10 + 100) * 2 = 220. Using the content takes 20 units of padding off each side: 800
    // / 360, and the origin starts at -20. A source without width is shown at 1.0.
    const struct
    {
        double scalingFactor;
        CqSize source;
        bool usesContent;
        double zoomRatio;
        const char* origin;
        const char* point; ///< where (10, 10) is shown
    } cases[] = {
        {1.0, {400, 200}, false, 2.0, "0 100", "20 220"},
        {2.0, {400, 200}, false, 1.0, "0 100", "10 110"},
        {1.0, {400, 200}, true, 800.0 / 360, "-20 80", "-23 200"},
        {1.0, {0, 200}, false, 1.0, "400 300", "410 310"},
    };
    source.setPadding({10, 10, 20, 20});
    for (const auto& c : cases) {
        SCOPED_TRACE(c.origin);
        view.setScalingFactor(c.scalingFactor);
        source.setRect({0, 0, c.source.width, c.source.height});
        preview.setUseContentRect(c.usesContent);
        EXPECT_DOUBLE_EQ(preview.getUseCaseZoomRatio(&view), c.zoomRatio);
        EXPECT_EQ(show(preview.getUseCaseOrigin(&view)), c.origin);
        EXPECT_EQ(show(preview.diagramSpaceToUseCaseDiagramSpace(&view, CqPoint(10, 10))), c.point);
    }

    // Points are rounded down and sizes up, both ways.
    preview.setUseContentRect(false);
    view.setScalingFactor(1.0);
    // The ratio is 800 / 300 and the origin 0 100. The point (1, 1) lands at 2.67, 269.33 and
    // becomes 2 269, while the size 2.67 becomes 3. On the way back 3 pixels are 1.125 units,
    // which become 2.
    source.setRect({0, 0, 300, 100});
    EXPECT_EQ(show(preview.diagramSpaceToUseCaseDiagramSpace(&view, CqRect(1, 1, 1, 1))), "2 269 3 3");
    EXPECT_EQ(show(preview.useCaseDiagramSpaceToDiagramSpace(&view, CqRect(2, 269, 3, 3))), "0 0 2 2");

    CqDesktop::resizeWindow(host.window, 0, 0); // minimised
    EXPECT_DOUBLE_EQ(preview.getUseCaseZoomRatio(&view), 1.0);
    // Without a window size the ratio is 1.0, but the source is still centred: its middle at 150,
    // 50 lies on the window's corner, so 1, 2 becomes 151, 52.
    EXPECT_EQ(show(preview.useCaseDiagramSpaceToDiagramSpace(&view, CqRect(1, 2, 3, 4))), "151 52 3 4");
    EXPECT_EQ(show(preview.getUseCaseOrigin(nullptr)), "0 0");
}

TEST_F(UseCaseDiagramTest, survivesWhatItsHostDeletesWhenAsked)
{
    struct Asked
    {
        std::unique_ptr<CqPreviewDiagram> preview;
        std::unique_ptr<CqView> window;
        bool closesWindow;
    } asked;
    const std::function<void()> questions[] = {
        [&] { asked.preview->useCaseDiagramSpaceToDiagramSpace(asked.window.get(), CqRect(1, 2, 3, 4)); },
        [&] {
            asked.preview->translateEventPointToUseCaseSource(asked.window.get(), {1, 2});
        },
    };
    CqDiagram source;
    for (const auto& ask : questions)
        for (const bool closesWindow : {false, true}) {
            // Both are made anew for each round, because the round before has deleted one of them.
            asked = {std::make_unique<CqPreviewDiagram>(nullptr, &source), std::make_unique<CqView>(),
                     closesWindow};
            // The address of the struct comes back as a number, since this callback captures
            // nothing. It runs while the preview is still working out its answer, so the preview
            // must not touch itself or the view afterwards without checking.
            asked.window->registerCallback(&asked, [](std::uint64_t self, auto...) {
                auto& [preview, window, closesWindow] = *reinterpret_cast<Asked*>(self);
                closesWindow ? window.reset() : preview.reset();
            });
            ask();
            EXPECT_EQ(asked.window == nullptr, closesWindow);
            EXPECT_EQ(asked.preview == nullptr, !closesWindow);
        }
}

TEST_F(UseCaseDiagramTest, hasItsSourceBelowItWithoutOwningIt)
{
    CqContext context;
    auto source = std::make_unique<CqDiagram>();
    auto first = std::make_unique<CqPreviewDiagram>(&context, source.get());
    DoubledDiagram second(&context, source.get());
    EXPECT_EQ(first->getChildrenCount(), 1u);
    EXPECT_EQ(first->getChild(0), source.get());
    EXPECT_EQ(second.getChild(0), source.get());
    // The source shows up as a child of both diagrams but has no parent itself, which is why
    // several can share it.
    EXPECT_EQ(source->getParent(), nullptr);

    first.reset(); // leaves the source to the others
    auto* const part = new CqObject;
    part->setAlign(CqAlign::Client);
    source->addChild(part);
    source->setRect({0, 0, 30, 40});
    // Laying out the diagram that shows the source reaches the source's own children: the part is
    // aligned to fill it and takes its 30 x 40.
    second.layout();
    EXPECT_EQ(show(part->getRect()), "0 0 30 40");
    source->layout();
    // The mark, too, has to travel through the source down to the part.
    second.setRequireToVerifyLayout(true, true);
    EXPECT_TRUE(part->getRequireToVerifyLayout());

    // Without a source, everything goes on doing nothing.
    source.reset();
    CqPreviewDiagram preview(&context, nullptr);
    // The first diagram has lost its source by deletion, the second never had one. Both must take
    // the same path.
    for (CqUseCaseDiagram* diagram : std::initializer_list<CqUseCaseDiagram*>{&second, &preview}) {
        EXPECT_EQ(diagram->getSourceDiagram(), nullptr);
        EXPECT_EQ(diagram->getChildrenCount(), 0u);
        EXPECT_EQ(diagram->getChild(0), nullptr);
        context.addControl(&view);
        context.setActiveDiagram(&view, diagram);
        diagram->mouseDown({});
        diagram->controlSize({});
        CqEvent wheel;
        wheel.wheelDeltaY = 120;
        view.mouseWheel(wheel);
        view.repaint();
        EXPECT_EQ(host.pixelAt(5, 5), "ffffff");
    }
    EXPECT_DOUBLE_EQ(preview.getUseCaseZoomRatio(&view), 1.0);
}

// Two windows would go on taking the size from each other.
TEST_F(UseCaseDiagramTest, leavesTheSizeOfASourceToTheWindowThatShowsIt)
{
    CqView main;
    ViewWindow mainWindow(&main, 400, 200);
    CqContext context;
    auto* const source = new CqDiagram;
    source->setAlign(CqAlign::Client);
    context.addDiagram(source);
    context.addControl(&main);
    context.addControl(&view);
    view.setUseCase(3);
    context.setActiveDiagram(&view, source);
    CqDesktop::resizeWindow(host.window, 800, 700);
    // As long as no other window shows the source, even the preview's window gives it a size.
    EXPECT_EQ(show(source->getRect()), "0 0 800 700");
    context.setActiveDiagram(&main, source);
    CqDesktop::resizeWindow(host.window, 800, 800);
    CqDesktop::run();
    // The main window has taken over with its 400 x 200. The later resize of the preview's window
    // no longer counts.
    EXPECT_EQ(show(source->getRect()), "0 0 400 200");
}

// Previews show all pages, also those that the main window doesn't at the moment.
TEST_F(UseCaseDiagramTest, leavesAPageTheSizeThatItHasFromAWindow)
{
    CqView main;
    const ViewWindow mainWindow(&main, 400, 200);
    CqContext context;
    context.addControl(&main);
    context.addControl(&view);
    view.setUseCase(3);
    const auto newPage = [&](CqSize minimum) {
        auto* const page = new CqDiagram;
        page->setMinimumSize(minimum);
        page->setAlign(CqAlign::Client);
        context.addDiagram(page);
        return page;
    };
    CqDiagram* const opened = newPage({0, 0});
    CqDiagram* const next = newPage({0, 0});
    CqDiagram* const neverOpened = newPage({0, 0});
    CqDiagram* const wide = newPage({300, 100});
    context.setActiveDiagram(&main, opened);
    context.setActiveDiagram(&main, next);
    // A page that no main window has shown takes the size of the preview's window, but not less
    // than its minimum: 160 x 112 with a minimum of 300 x 100 gives 300 x 112. The second size
    // exceeds the minimum both ways and is taken as it is.
    const struct
    {
        CqSize window; ///< of the preview
        const char* neverOpened;
        const char* wide;
    } cases[] = {{{160, 112}, "0 0 160 112", "0 0 300 112"}, {{350, 150}, "0 0 350 150", "0 0 350 150"}};
    for (const auto& c : cases) {
        CqDesktop::resizeWindow(host.window, c.window.width, c.window.height);
        for (CqDiagram* const page : {opened, neverOpened, wide}) {
            context.setActiveDiagram(&view, page);
            CqDesktop::run();
        }
        // The main window has moved on to another page, yet this one keeps the size that it got
        // there.
        EXPECT_EQ(show(opened->getRect()), "0 0 400 200");
        EXPECT_EQ(show(neverOpened->getRect()), c.neverOpened);
        EXPECT_EQ(show(wide->getRect()), c.wide);
    }
    context.setActiveDiagram(&main, neverOpened);
    context.setActiveDiagram(&view, neverOpened);
    context.setActiveDiagram(&main, next);
    CqDesktop::resizeWindow(host.window, 160, 112);
    CqDesktop::run();
    EXPECT_EQ(show(neverOpened->getRect()), "0 0 400 200") << "it was opened";
}

TEST_F(UseCaseDiagramTest, passesInputOnUnlessItIsAPreview)
{
    CqDiagram source;
    std::string log;
    const std::pair<CqEventResponderType, const char*> kinds[] = {
        {CqEventResponderType::MouseDown, "down "},
        {CqEventResponderType::KeyUp, "key up "},
        {CqEventResponderType::ControlSize, "size "},
    };
    for (const auto& [type, name] : kinds)
        source.registerEventResponder(type, [&log, name = name](CqEvent) {
            log += name;
            return true;
        });
    DoubledDiagram doubled(nullptr, &source);
    CqPreviewDiagram preview(nullptr, &source);
    for (CqUseCaseDiagram* diagram : std::initializer_list<CqUseCaseDiagram*>{&doubled, &preview}) {
        diagram->mouseDown({});
        diagram->keyUp({});
        diagram->controlSize({});
        log += "; ";
    }
    // The doubled diagram passes all three on. The preview passes only the change of size, so a
    // click or key in it does not operate the source.
    EXPECT_EQ(log, "down key up size ; size ; ");
    EXPECT_EQ(show(doubled.translateEventPointToUseCaseSource(nullptr, {21, -1})), "5 -1");
}

TEST_F(UseCaseDiagramTest, paintsAPreviewAndWhatChangesInIt)
{
    CqContext context;
    auto* const source = new CqDiagram;
    source->setRect({0, 0, 400, 200});
    source->setBackgroundColor({0, 0, 255});
    auto* const part = new CqObject;
    part->setRect({10, 10, 20, 20});
    part->setBackgroundColor({255, 0, 0});
    source->addChild(part);
    context.addDiagram(source);
    context.addControl(&view);
    view.setUseCase(3);
    context.setActiveDiagram(&view, source);
    CqDesktop::run();
    // The source is shown at twice its size and starts 200 pixels down, so row 199 is still empty.
    // The part at 10 to 30 covers the pixels 20 to 60 across and 220 to 260 down.
    EXPECT_EQ(host.pixelAt(5, 199), "ffffff");
    EXPECT_EQ(host.pixelAt(5, 201), "0000ff");
    EXPECT_EQ(host.pixelAt(21, 221), "ff0000");
    EXPECT_EQ(host.pixelAt(61, 221), "0000ff");

    part->setBackgroundColor({0, 255, 0});
    source->flushDirtyRect();
    CqDesktop::run(); // windows of previews hear of it later
    EXPECT_EQ(host.pixelAt(21, 221), "00ff00");
}

// A part of a unit at its edge holds whole objects of a source that is shown small.
TEST_F(UseCaseDiagramTest, repaintsAPartOfAPreviewLikeTheWhole)
{
    CqContext context;
    auto* const source = new CqDiagram;
    source->setRect({0, 0, 4000, 4000});
    // 4000 units on 800 pixels make 5 units a pixel, so each pixel holds one whole stripe of 4
    // units and its gap. An object left out of a partial repaint therefore changes the colour of a
    // pixel.
    for (int x = 0; x < 4000; x += 5) {
        auto* const stripe = new CqObject;
        stripe->setRect({x, 0, 4, 4000});
        stripe->setBackgroundColor({255, 0, 0});
        source->addChild(stripe);
    }
    context.addDiagram(source);
    context.addControl(&view);
    view.setUseCase(3);
    view.setScalingFactor(1.5);
    context.setActiveDiagram(&view, source);
    const auto row = [this] {
        std::string pixels;
        for (int x = 300; x < 330; ++x)
            pixels += host.pixelAt(x, 300) + ' ';
        return pixels;
    };
    view.repaint();
    const std::string whole = row();
    // With a scaling factor of 1.5 a unit of the view is 1.5 pixels wide, so the moving right edge
    // ends both on and between whole units. The whole row is compared, so pixels beside the
    // repainted part must stay as they were, too.
    for (int end = 310; end < 330; ++end) {
        const RECT part{301, 300, end, 301};
        InvalidateRect(host.window, &part, false);
        CqDesktop::run();
        EXPECT_EQ(row(), whole) << "up to " << end;
    }
}

TEST(CqTextImageDiagram, paintsItsTextOnItsColour)
{
    CqTextImageDiagram diagram;
    diagram.setTextImageSize({300, 40});
    EXPECT_EQ(show(diagram.getRect()), "0 0 300 40");
    diagram.setTextImageColor({0, 0, 255});
    CqTextProperty property;
    property.color = {255, 0, 0};
    property.font.fontSize = 30;
    diagram.setTextProperty(property);
    diagram.setText("IIIIII");
    // Larger than the image, so that paint beyond its edge would be seen.
    PixelCanvas canvas(320, 50);
    diagram.paint(canvas.config(), {0, 0, 300, 40});
    EXPECT_EQ(canvas.at(299, 39), "0000ff");
    EXPECT_EQ(canvas.at(301, 39), ".");
    int textPixels = 0;
    // Counts only pure red, so pixels blended at the edges of letters are left out.
    for (int x = 0; x < 300; ++x)
        textPixels += canvas.at(x, 20) == "ff0000";
    EXPECT_GT(textPixels, 0);
}

TEST(CqTextImageDiagram, keepsATurnedTextInTheImage)
{
    // Includes turns beyond a right angle, negative ones, and 450 degrees, which is a full turn
    // and 90.
    for (const double degree : {0.0, 45.0, 90.0, 180.0, -45.0, -90.0, 270.0, 450.0})
        for (const CqTextAlign align : {CqTextAlign::Left, CqTextAlign::Center, CqTextAlign::Right}) {
            CqTextProperty property;
            property.font.degree = degree;
            property.textAlign = align;
            CqTextImageDiagram image;
            image.setText("Turnover");
            image.setTextProperty(property);
            image.setTextImageSize({100, 100});

            PixelCanvas canvas(300, 300); // with the image in its middle
            cairo_translate(canvas.context(), 100, 100);
            image.paint(canvas.config(), image.getBoundingRect());
            const std::vector<unsigned char> pixels = canvas.pixels();
            int inside = 0, outside = 0;
            // Starts at the fourth byte of a pixel, its alpha, and steps from pixel to pixel. A
            // row has 300 * 4 = 1200 bytes: i = 144603 is column 36150 % 300 = 150 of row 120, and
            // both divided by 100 give 1, so it lies in the middle square that the image covers.
            for (std::size_t i = 3; i < pixels.size(); i += 4)
                if (pixels[i] > 0)
                    ++(i / 4 % 300 / 100 == 1 && i / 1200 / 100 == 1 ? inside : outside);
            EXPECT_GT(inside, 200) << degree;
            EXPECT_EQ(outside, 0) << degree << " " << static_cast<int>(align);
        }
}

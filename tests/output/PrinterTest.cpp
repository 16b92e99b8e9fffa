/*
 * Prints small diagrams to files, memory buffers and a device that paints on cairo surfaces, then
 * reads back pixels, text and the state of the files. Host passes a printer's callbacks on to
 * functions that a test sets; Device answers the question for settings with its current page, so
 * startPage has to come before printNext. Several checks are generic lambdas that take a null
 * pointer just to learn the printer's type. The later tests throw or delete objects during a job
 * and check what is left of files, lists and active diagrams.
 */
#include "output/CqPrinter.h"

#include "foundation/showValues.h"
#include "host/CqContext.h"
#include "output/CqPrinterHelper.h"
#include "output/CqPrinterJPG.h"
#include "output/CqPrinterPDF.h"
#include "output/CqPrinterPNG.h"
#include "output/CqPrinterSVG.h"
#include "output/CqPrinterSnapshot.h"
#include "platform/CqDesktop.h"
#include "render/CqBackEnd.h"
#include "render/CqImage.h"
#include "render/PixelCanvas.h"
#include "widgets/CqLabel.h"
#include "widgets/CqRectangle.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <limits>
#include <memory>
#include <regex>
#include <set>
#include <stdexcept>
#include <utility>

namespace
{

constexpr CqColor red{255, 0, 0, 1.0};
constexpr CqColor blue{0, 0, 255, 1.0};

/// Says what its printer shall do when the library calls back.
struct Host
{
    // Both defaults do nothing, since calling an empty std::function would throw in tests that set
    // just one of them.
    std::function<void(CqPrintConfig_WIN&)> settings = [](CqPrintConfig_WIN&) {};
    std::function<void(CqPrinter*, CqPrintReadyParam&)> ready = [](CqPrinter*, CqPrintReadyParam&) {};

    // The printer is given this object's address as a number, so the Host must stay in its place
    // while callbacks can come.
    void attach(CqPrinter& printer)
    {
        printer.registerCallback(this, [](std::uint64_t self, CqMessage message, auto wParam, auto lParam) {
            const Host& host = *reinterpret_cast<Host*>(self);
            if (message == CqMessage::PrintSettings)
                host.settings(*reinterpret_cast<CqPrintConfig_WIN*>(wParam));
            else if (message == CqMessage::PrintReady)
                host.ready(reinterpret_cast<CqPrinter*>(wParam),
                           *reinterpret_cast<CqPrintReadyParam*>(lParam));
        });
    }
};

/// A device with a small page, for which a host asks page by page.
class Device
{
public:
    static constexpr CqSize size{200, 200};

    // Called while a page is being printed. The page number and context are those of the last
    // startPage; before the first one they are 0 and null.
    void answer(CqPrintConfig_WIN& settings) const
    {
        settings.dpi = 150;
        settings.printableWidth = size.width;
        settings.printableHeight = size.height;
        settings.hdc = m_context;
        settings.page = m_page;
    }
    // Gives a fresh, fully transparent surface, so that pixels nobody has painted can be told from
    // white ones. Pages count from 1.
    void startPage()
    {
        endPage();
        m_surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size.width, size.height);
        m_context = CqDesktop::createDeviceContext(m_surface);
        ++m_page;
    }
    std::string at(int x, int y) { return pixelAt(m_surface, x, y); }
    ~Device() { endPage(); }

private:
    void endPage()
    {
        // The context goes before the surface it draws on. Before the first page both are still
        // null, which cairo_surface_destroy accepts. The members are stale afterwards, so
        // startPage fills them again at once.
        DeleteDC(m_context);
        cairo_surface_destroy(m_surface);
    }

    cairo_surface_t* m_surface = nullptr;
    HDC m_context = nullptr;
    int m_page = 0;
};

/// A context with diagrams of 400 x 200 and a padding, whose content starts at
/// (40, 20) and is 300 x 150: red there, blue in its far quarter.
class PrinterTest : public testing::Test
{
protected:
    PrinterTest()
    {
        for (CqDiagram*& diagram : diagrams) {
            diagram = new CqDiagram;
            diagram->setRect({0, 0, 400, 200});
            // Top, bottom, left and right: 400 - 40 - 60 leaves a width of 300, 200 - 20 - 30 a
            // height of 150. The blue rectangle starts at 40 + 150 and 20 + 75, the middle of that
            // content.
            diagram->setPadding({20, 30, 40, 60});
            addRectangle(diagram, {40, 20, 30, 15}, red);
            addRectangle(diagram, {190, 95, 150, 75}, blue);
            context.addDiagram(diagram);
        }
    }
    ~PrinterTest() override { std::filesystem::remove_all(folder); }

    static void addRectangle(CqDiagram* diagram, CqRect rect, CqColor color)
    {
        auto rectangle = std::make_unique<CqRectangle>();
        rectangle->setRect(rect);
        rectangle->setColor(color);
        // The diagram takes the rectangle over from here.
        diagram->addChild(rectangle.release());
    }

    // Makes a printer that knows the fixture's context, as a host would use it. Tests of a printer
    // without a context call the constructor directly.
    template<class Printer, class... Arguments>
    std::unique_ptr<Printer> make(Arguments... arguments)
    {
        auto printer = std::make_unique<Printer>(arguments...);
        printer->setContext(&context);
        return printer;
    }

    /// Throws when it is painted.
    struct Thrower : CqRectangle
    {
        void paint(CqPaintConfig*, CqRect) override
        {
            if (isThrowing)
                throw std::runtime_error("no connection");
        }
        // Switched off to print the same diagram successfully after a failure; it then paints
        // nothing.
        bool isThrowing = true;
    };
    static Thrower* addThrower(CqDiagram* diagram)
    {
        auto* const thrower = new Thrower;
        thrower->setRect({100, 100, 10, 10});
        diagram->addChild(thrower);
        return thrower;
    }

    std::string pathOf(const std::string& name) const { return folder / name; }
    // Binary, because images are compared byte by byte. A file that can't be opened gives an empty
    // text.
    std::string textOf(const std::string& name) const
    {
        std::ifstream file(pathOf(name), std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    const std::filesystem::path folder = [] {
        // mkdtemp replaces the six X in place and creates the folder, so each test has one of its
        // own and can count the files in it.
        std::string name = std::filesystem::temp_directory_path() / "cq-printer-XXXXXX";
        return std::filesystem::path(mkdtemp(name.data()));
    }();
    CqContext context;
    CqDiagram* diagrams[3];
    // Another name for the first slot, not a copy of its pointer.
    CqDiagram*& diagram = diagrams[0];
};

/// Red, blue or white, as far as JPEG keeps them.
char colorAt(cairo_surface_t* surface, int x, int y)
{
    // Compares just the first hex digit of red and of blue, so fe0000 from a JPEG is still 'r'.
    // Needs a painted pixel with its six digits.
    const std::string pixel = pixelAt(surface, x, y);
    const bool isRed = pixel[0] == 'f';
    const bool isBlue = pixel[4] == 'f';
    return isRed && isBlue ? 'w' : isRed ? 'r' : isBlue ? 'b' : '?';
}

int countOf(const std::string& part, const std::string& text)
{
    int count = 0;
    // Goes on one character behind a hit, so overlapping ones count too.
    for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1))
        ++count;
    return count;
}

} // namespace

TEST_F(PrinterTest, startsWithItsPaperAndUseCases)
{
    CqPrinter printer(CqPaintDestination::Printer);
    EXPECT_EQ(printer.getPaper().getName(), "A4");
    EXPECT_EQ(printer.getUseCases(), std::vector{1});
    const CqPrinterSnapshot snapshot(10, 10, "");
    EXPECT_EQ(snapshot.getUseCases(), (std::vector{1, 2}));

    printer.setDiagram(diagram);
    printer.getDiagrams() = {diagram, diagram};
    printer.setPaper(CqPaper("B5"));
    printer.setContext(&context);
    // The copy takes over diagram, list and paper, but no context: a context must not find a
    // printer that was never added to it.
    CqPrinter copy(printer);
    EXPECT_EQ(copy.getDiagram(), diagram);
    EXPECT_EQ(copy.getDiagrams().size(), 2u);
    EXPECT_EQ(copy.getPaper().getName(), "B5");
    EXPECT_EQ(copy.getContext(), nullptr);
    EXPECT_EQ(CqPrinterSnapshot(snapshot).getUseCases(), snapshot.getUseCases());
}

TEST_F(PrinterTest, zoomsWithoutLimitsButNotToNothing)
{
    CqPrinter printer(CqPaintDestination::Printer);
    printer.setScalingFactor(2);
    // Larger than the maximum of 999.999 that the printer itself reports, and accepted all the
    // same. Zero, infinity and NaN are refused and leave the 5000 in place.
    EXPECT_TRUE(printer.setZoomRatio(5000, true));
    EXPECT_FALSE(printer.setZoomRatio(0, true));
    EXPECT_FALSE(printer.setZoomRatioWithScalingFactor(std::numeric_limits<double>::infinity(), true));
    EXPECT_FALSE(printer.setZoomRatio(std::numeric_limits<double>::quiet_NaN(), true));
    // The scaling factor of 2 has no influence on a printer's ratio.
    EXPECT_EQ(printer.getZoomRatioWithScalingFactor(), 5000);
    EXPECT_EQ(printer.getMaxZoomRatio(), 999.999);
    EXPECT_EQ(printer.getMinZoomRatio(), 0.001);
}

TEST_F(PrinterTest, takesTheMarginsOffTheDevicesPage)
{
    CqPrinter printer(CqPaintDestination::Printer);
    const auto pageRect = [&](int page, int printableWidth) {
        return show(printer.obtainRectOfPage(diagram, page, 300, printableWidth, 3300, 10, 10, 15, 15));
    };
    // At 300 dots per inch, 10 mm are 118.1 dots and count as 119, 15 mm are 177.2 and count as
    // 178. So 2400 - 2 * 119 is 2162 and 3300 - 2 * 178 is 2944.
    EXPECT_EQ(pageRect(1, 2400), "0 0 2162 2944");
    // 9999 - 238 is far more than the 21 cm of A4, which are 2480 dots, and the width ends there.
    EXPECT_EQ(pageRect(1, 9999), "0 0 2480 2944"); // no wider than the paper
    // Pages count from 1. Without a list the given diagram is the single page, so 0 and 2 give an
    // empty rectangle; a list of two makes page 2 valid.
    EXPECT_EQ(pageRect(0, 2400), "0 0 0 0");
    EXPECT_EQ(pageRect(2, 2400), "0 0 0 0");
    printer.getDiagrams() = {diagram, diagram};
    EXPECT_EQ(pageRect(2, 2400), "0 0 2162 2944");
}

TEST_F(PrinterTest, writesAsMuchAsTheContent)
{
    ASSERT_TRUE(make<CqPrinterPNG>(pathOf("image.png"))->print(diagram));
    ASSERT_TRUE(make<CqPrinterJPG>(pathOf("image.jpg"))->print(diagram));
    ASSERT_TRUE(make<CqPrinterSVG>(pathOf("image.svg"))->print(diagram));
    // The padding is left out: the drawing starts at the content's corner and is 300 x 150.
    EXPECT_NE(textOf("image.svg").find("viewBox=\"0 0 300 150\""), std::string::npos);
    EXPECT_TRUE(std::regex_search(textOf("image.svg"), std::regex("width=\"300(px)?\"")));

    for (const char* name : {"image.png", "image.jpg"}) {
        CqImage image(pathOf(name));
        ASSERT_EQ(image.getSize(), CqSize(300, 150)) << name;
        cairo_surface_t* const pixels = image.getPainterInfo()->surface;
        // Points of the image are those of the diagram less (40, 20). Red ends at (30, 15) and
        // blue begins at (150, 75), so (130, 70) is still white and (160, 85) blue.
        const struct
        {
            int x, y;
            char color;
        } cases[] = {{2, 2, 'r'},    {2, 40, 'w'},    {60, 2, 'w'},
                     {130, 70, 'w'}, {299, 149, 'b'}, {160, 85, 'b'}};
        for (const auto& c : cases)
            EXPECT_EQ(colorAt(pixels, c.x, c.y), c.color) << name << ' ' << c.x << ' ' << c.y;
    }
}

TEST_F(PrinterTest, writesTheSameIntoMemory)
{
    const auto expectSame = [&]<class Printer>(Printer*, const std::string& name) {
        // Not null on purpose: the printer must overwrite the pointer without reading or freeing
        // what it pointed to. The same holds for the size of 5.
        unsigned char* buffer = reinterpret_cast<unsigned char*>(this); // replaced, whatever it was
        std::int64_t size = 5;
        EXPECT_TRUE(make<Printer>(pathOf(name))->print(diagram));
        ASSERT_TRUE(make<Printer>(&buffer, &size)->print(diagram));
        const std::string text(reinterpret_cast<char*>(buffer), static_cast<std::size_t>(size));
        EXPECT_EQ(text, textOf(name));
        // The caller owns the buffer, and it comes from malloc.
        std::free(buffer);
    };
    expectSame(static_cast<CqPrinterPNG*>(nullptr), "a.png");
    expectSame(static_cast<CqPrinterJPG*>(nullptr), "a.jpg");
    expectSame(static_cast<CqPrinterSVG*>(nullptr), "a.svg");
}

TEST_F(PrinterTest, writesOneDiagramOnEachPageOfAPdf)
{
    const auto printer = make<CqPrinterPDF>(pathOf("three.pdf"));
    EXPECT_TRUE(printer->printMultiple({diagrams[0], diagrams[1], diagrams[2]}));
    // A4 is 595.3 x 841.9 points, rounded up to 596 x 842, and each of the three pages has it.
    EXPECT_EQ(countOf("/MediaBox [ 0 0 596 842 ]", textOf("three.pdf")), 3);
    // The end of a job must take back the active diagram it has set in the context.
    EXPECT_EQ(context.getActiveDiagram(printer.get()), nullptr);
    // The same printer again: its file is replaced, not extended, and has one page.
    EXPECT_TRUE(printer->printSingle(diagram));
    EXPECT_EQ(countOf("/MediaBox", textOf("three.pdf")), 1);
    // 72 points over 150 units for the inch. The offset moves the content's corner from (40, 20)
    // to the corner of the page.
    EXPECT_EQ(printer->getZoomRatio(), 0.48); // points for each unit
    EXPECT_EQ(printer->getPaintConfig()->offset, CqPoint(-40, -20));
    EXPECT_FALSE(printer->printMultiple({}));
}

TEST_F(PrinterTest, writesTurnedTextsAsText)
{
    auto* const label = new CqLabel;
    CqTextProperty slanted;
    slanted.font.degree = -45.0;
    label->setText("oooooooo");
    label->setTextProperty(slanted);
    label->setRect({100, 100, 200, 100});
    diagram->addChild(label);
    ASSERT_TRUE(make<CqPrinterPDF>(pathOf("a.pdf"))->print(diagram));
    ASSERT_TRUE(make<CqPrinterSVG>(pathOf("a.svg"))->print(diagram));
    // An embedded font shows that the letters were written as text and not as outlines.
    EXPECT_EQ(countOf("/FontDescriptor\n", textOf("a.pdf")), 1);
    // Eight equal letters refer to a shape that is stored once.
    EXPECT_EQ(countOf("<use ", textOf("a.svg")), 8) << "of one shape";
}

TEST_F(PrinterTest, fitsASnapshot)
{
    diagram->setPadding({}); // 400 x 200
    const auto printer = make<CqPrinterSnapshot>(100, 100, pathOf("snapshot.png"));
    ASSERT_TRUE(printer->print(diagram));
    // The smaller of 100 / 400 and 100 / 200. The drawing is then 50 pixels high and is centred,
    // with 25 pixels above it; these are 100 units, which is the offset.
    EXPECT_EQ(printer->getZoomRatio(), 0.25);
    EXPECT_EQ(printer->getPaintConfig()->offset, CqPoint(0, 100));
    const CqImage image(pathOf("snapshot.png"));
    ASSERT_EQ(image.getSize(), CqSize(100, 100));
    // Pixel (12, 32) is the point (48, 28) of the diagram, inside the red rectangle: 32 / 0.25 -
    // 100 is 28. Without the centring, red would be found at (12, 7) instead, which must be white.
    EXPECT_EQ(pixelAt(image.getPainterInfo()->surface, 12, 32), "ff0000");
    EXPECT_EQ(pixelAt(image.getPainterInfo()->surface, 12, 7), "ffffff");

    diagram->setRect({0, 0, 44, 10}); // 100 / (100.0 / 44) is a trace below 44
    const auto exact = make<CqPrinterSnapshot>(100, 100, pathOf("snapshot.png"));
    EXPECT_TRUE(exact->print(diagram));
    EXPECT_EQ(exact->getPaintConfig()->offset.x, 0);
}

TEST_F(PrinterTest, laysOutWhatNoWindowShows)
{
    auto* const filling = new CqRectangle;
    // Has no size of its own until the diagram is laid out. No window has done that, so the
    // printer must; otherwise the pixel below stays white.
    filling->setAlign(CqAlign::Client);
    filling->setColor(blue);
    diagram->addChild(filling);
    ASSERT_TRUE(make<CqPrinterPNG>(pathOf("a.png"))->print(diagram));
    EXPECT_EQ(pixelAt(CqImage(pathOf("a.png")).getPainterInfo()->surface, 100, 50), "0000ff");
}

TEST_F(PrinterTest, saysWhenAnOutputFailed)
{
    auto* const huge = new CqDiagram;
    // Beyond the 32767 pixels that cairo allows for the side of an image.
    huge->setRect({0, 0, 100000, 100000});
    context.addDiagram(huge);
    auto* const empty = new CqDiagram;
    context.addDiagram(empty);

    auto* const label = new CqLabel; // whose letters a PDF writes at its end
    label->setRect({40, 20, 280, 40});
    label->setText("Sales by region and quarter");
    diagram->addChild(label);
    const auto expectFailures = [&]<class Printer>(Printer*) {
        EXPECT_FALSE(make<Printer>("")->print(diagram));
        EXPECT_FALSE(make<Printer>(pathOf("missing/file"))->print(diagram));
        // Linux lets this device be opened but fails each write for want of space, so the error
        // shows up while writing or as late as closing.
        EXPECT_FALSE(make<Printer>("/dev/full")->print(diagram));
        // Without a diagram, the printer must refuse before it creates a file.
        EXPECT_FALSE(make<Printer>(pathOf("nothing"))->print(nullptr));
        EXPECT_FALSE(std::filesystem::exists(pathOf("nothing")));
    };
    expectFailures(static_cast<CqPrinterPDF*>(nullptr));
    expectFailures(static_cast<CqPrinterPNG*>(nullptr));
    expectFailures(static_cast<CqPrinterJPG*>(nullptr));
    expectFailures(static_cast<CqPrinterSVG*>(nullptr));

    EXPECT_FALSE(make<CqPrinterPNG>(nullptr, nullptr)->print(diagram));
    EXPECT_FALSE(make<CqPrinterPNG>(pathOf("a"))->print(huge));
    EXPECT_FALSE(make<CqPrinterJPG>(pathOf("a"))->print(huge));
    EXPECT_FALSE(make<CqPrinterPNG>(pathOf("a"))->print(empty));
    // A document needs one diagram with an area. Two empty ones fail, while the one between two
    // empty ones further down is enough.
    EXPECT_FALSE(make<CqPrinterPDF>(pathOf("a"))->printMultiple({empty, empty}));
    // None of the failures so far may leave a file behind, not even an empty one.
    EXPECT_FALSE(std::filesystem::exists(pathOf("a")));
    EXPECT_TRUE(make<CqPrinterPDF>(pathOf("document"))->printMultiple({empty, diagram, empty}));
    EXPECT_FALSE(make<CqPrinterSnapshot>(10, 10, pathOf("a"))->print(empty));
    EXPECT_FALSE(make<CqPrinterSnapshot>(0, 10, pathOf("a"))->print(diagram));
    EXPECT_FALSE(make<CqPrinterSnapshot>(100000, 100000, pathOf("a"))->print(diagram));
    auto* const stray = new CqRectangle;
    stray->setAlign(CqAlign::Custom);
    stray->setRect({296, 0, 100, 100});
    stray->setShowBorder(true);
    huge->addChild(stray);
    huge->setRect({0, 0, 9'000'000, 100});
    EXPECT_FALSE(make<CqPrinterSVG>(pathOf("a"))->print(huge));
}

TEST_F(PrinterTest, keepsTheFormerFileUntilTheNewOneIsWhole)
{
    namespace fs = std::filesystem;
    // One cairo_restore more than there were saves puts the context into an error, and cairo keeps
    // such an error to the end. The output fails after it has begun, which is the moment when a
    // former file is in danger.
    struct Fault : CqRectangle
    {
        void paint(CqPaintConfig* config, CqRect) override { cairo_restore(config->cairo->context); }
    };
    auto* const faulty = new CqDiagram;
    faulty->setRect({0, 0, 100, 100});
    auto* const fault = new Fault;
    fault->setRect({0, 0, 10, 10});
    faulty->addChild(fault);
    context.addDiagram(faulty);

    // Not what a new file would usually get, so a replaced file that lost its rights is noticed.
    const fs::perms rights = fs::perms::owner_read | fs::perms::owner_write | fs::perms::group_read;
    std::ofstream(pathOf("report")) << "old";
    fs::permissions(pathOf("report"), rights);
    // A temporary file that stays behind would raise this number.
    const std::size_t fileCount = std::distance(fs::directory_iterator(folder), {});
    const auto expectKept = [&]<class Printer>(Printer*) {
        const std::string before = textOf("report");
        EXPECT_FALSE(make<Printer>(pathOf("report"))->print(faulty));
        // Compared as a bool, so that a failure doesn't print whole images into the test's log.
        EXPECT_EQ(textOf("report") == before, true);
        EXPECT_TRUE(make<Printer>(pathOf("report"))->print(diagram));
        // The former content comes from another format or is "old", so it has to differ after a
        // success.
        EXPECT_EQ(textOf("report") == before, false);
        EXPECT_EQ(fs::status(pathOf("report")).permissions(), rights);
        EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), fileCount) << "nothing is left behind";
        // A device must be written to and not replaced by an ordinary file of that name.
        EXPECT_TRUE(make<Printer>("/dev/null")->print(diagram));
        EXPECT_TRUE(fs::is_character_file("/dev/null"));
    };
    expectKept(static_cast<CqPrinterPDF*>(nullptr));
    expectKept(static_cast<CqPrinterPNG*>(nullptr));
    expectKept(static_cast<CqPrinterJPG*>(nullptr));
    expectKept(static_cast<CqPrinterSVG*>(nullptr));

    fs::create_symlink("report", pathOf("link"));
    // Its target doesn't exist yet. Printing has to create "new" and leave the link a link.
    fs::create_symlink("new", pathOf("early link"));
    // Two names of one file: replacing the file under one of them would separate them and bring
    // the link count down to 1.
    fs::create_hard_link(pathOf("report"), pathOf("other name"));
    for (const char* name : {"link", "early link", "other name"})
        ASSERT_TRUE(make<CqPrinterPNG>(pathOf(name))->print(diagram)) << name;
    const std::string image = textOf("new");
    EXPECT_EQ(image.substr(1, 3), "PNG");
    EXPECT_TRUE(fs::is_symlink(pathOf("link")) && fs::is_symlink(pathOf("early link")));
    EXPECT_EQ(textOf("report") == image, true);
    EXPECT_EQ(fs::hard_link_count(pathOf("report")), 2u);
}

// As a provider may that has lost its database.
TEST_F(PrinterTest, leavesNothingOfAnOutputInWhichTheHostThrows)
{
    namespace fs = std::filesystem;
    // In the second diagram, so that printMultiple has already written a page when the exception
    // comes.
    Thrower* const thrower = addThrower(diagrams[1]);
    // Reading /proc/self/fd opens a descriptor itself; as both counts include it, they can still
    // be compared.
    const auto countIn = [](const fs::path& place) {
        return std::distance(fs::directory_iterator(place), fs::directory_iterator());
    };
    std::ofstream(pathOf("report")) << "old";
    const auto fileCount = countIn(folder), openCount = countIn("/proc/self/fd");
    unsigned char* buffer = nullptr;
    std::int64_t size = 0;
    // The last three share one buffer, which is freed and set back to null after each round.
    const std::unique_ptr<CqPrinter> printers[] = {
        make<CqPrinterPDF>(pathOf("report")),
        make<CqPrinterPNG>(pathOf("report")),
        make<CqPrinterJPG>(pathOf("report")),
        make<CqPrinterSVG>(pathOf("report")),
        make<CqPrinterSnapshot>(100, 100, pathOf("report")),
        make<CqPrinterPNG>(&buffer, &size),
        make<CqPrinterJPG>(&buffer, &size),
        make<CqPrinterSVG>(&buffer, &size),
    };
    for (const auto& printer : printers) {
        // Read anew in each round, since the round before ended with a successful print.
        const std::string before = textOf("report");
        thrower->isThrowing = true;
        // The exception must reach the caller. Before it does, the former file, the number of
        // files and descriptors, the buffer and the context's active diagram have to be as they
        // were.
        EXPECT_THROW(printer->print(diagrams[1]), std::runtime_error);
        if (dynamic_cast<CqPrinterPDF*>(printer.get())) {
            EXPECT_THROW(printer->printMultiple({diagrams[0], diagrams[1]}), std::runtime_error);
        }
        EXPECT_EQ(textOf("report") == before, true);
        EXPECT_EQ(countIn(folder), fileCount);
        EXPECT_EQ(countIn("/proc/self/fd"), openCount);
        EXPECT_EQ(buffer, nullptr);
        EXPECT_EQ(size, 0);
        EXPECT_EQ(context.getActiveDiagram(printer.get()), nullptr);

        thrower->isThrowing = false;
        // The printer that failed must work again without being made anew.
        EXPECT_TRUE(printer->printSingle(diagrams[1]));
        // Null for the printers that write files, which free accepts.
        std::free(std::exchange(buffer, nullptr));
        size = 0;
    }
}

// Made with `mkstemp`, for example, and read from what that has opened.
TEST_F(PrinterTest, writesIntoAnEmptyFileThatTheHostHoldsOpen)
{
    std::ofstream(pathOf("a.svg"));
    // Opened before the printing. If the printer put a new file in the place of the empty one,
    // this stream would go on reading the old file and find nothing.
    std::ifstream held(pathOf("a.svg"));
    ASSERT_TRUE(make<CqPrinterSVG>(pathOf("a.svg"))->print(diagram));
    const std::string read{std::istreambuf_iterator<char>(held), {}};
    EXPECT_EQ(read.substr(0, 5), "<?xml");
    EXPECT_EQ(read == textOf("a.svg"), true);
}

// In a web page, an id counts for all drawings.
TEST_F(PrinterTest, givesEachSvgItsOwnIds)
{
    // The word is both the label's text and the name of the file. The label is deleted again, so
    // the calls differ in that word alone.
    const auto print = [&](const std::string& word) {
        auto* const label = new CqLabel;
        label->setRect({100, 100, 80, 20});
        label->setText(word);
        diagram->addChild(label);
        EXPECT_TRUE(make<CqPrinterSVG>(pathOf(word))->print(diagram));
        delete label;
        return textOf(word);
    };
    const auto find = [](const std::string& svg, const char* pattern) {
        std::set<std::string> found;
        const std::regex regex(pattern);
        for (std::sregex_iterator match(svg.begin(), svg.end(), regex), end; match != end; ++match)
            found.insert((*match)[1]);
        return found;
    };
    const std::string sales = print("Sales"), profit = print("Profit");
    const std::set<std::string> ids = find(sales, " id=\"([^\"]+)\"");
    EXPECT_FALSE(ids.empty());
    for (const std::string& id : find(profit, " id=\"([^\"]+)\""))
        EXPECT_FALSE(ids.contains(id)) << id;
    // References inside the drawing, as `"#id"` or `url(#id)`, must lead to ids of the same
    // drawing, so both places have to be renamed alike.
    for (const std::string& id : find(sales, "#([^\")]+)[\")]"))
        EXPECT_TRUE(ids.contains(id)) << id;
    // The ids follow from the content: the same drawing gives the same text, which a counter or a
    // random number would spoil.
    EXPECT_EQ(print("Sales"), sales);
}

TEST_F(PrinterTest, opensOnlyWhatADestinationHas)
{
    const std::unique_ptr<CqPaintConfig, void (*)(CqPaintConfig*)> config(cqCreatePainterConfig(nullptr),
                                                                          cqDestroyPainterConfig);
    const std::unique_ptr<CqPrinterHelper> helper(cqCreatePrinterHelper(config.get()));
    unsigned char* buffer = nullptr;
    std::int64_t size = 7;
    // A printer has no file and a PDF no buffer here. The refusal must come before a file is
    // created or the size of 7 is touched.
    EXPECT_FALSE(helper->initPaintConfig(CqPaintDestination::Printer, pathOf("a")));
    EXPECT_FALSE(helper->initPaintConfig_ImageBuffer(CqPaintDestination::Pdf, &buffer, &size));
    EXPECT_FALSE(std::filesystem::exists(pathOf("a")));
    EXPECT_EQ(size, 7);
    EXPECT_TRUE(helper->initPaintConfig(CqPaintDestination::Pdf, pathOf("a")));
    EXPECT_TRUE(helper->finalizePaintConfig(CqPaintDestination::Pdf));
    // Finishing twice is allowed, and the second time reports success again.
    EXPECT_TRUE(helper->finalizePaintConfig(CqPaintDestination::Pdf));
}

TEST_F(PrinterTest, printsPageByPageOnADevice)
{
    Device device;
    Host host;
    std::string log;
    host.settings = [&](CqPrintConfig_WIN& settings) { device.answer(settings); };
    // Runs inside print. The host starts a page of its device, then asks for the next diagram;
    // hasMore comes back false with the last one and ends the loop.
    host.ready = [&](CqPrinter* printer, CqPrintReadyParam& job) {
        log += std::to_string(job.pageCount) + " pages";
        for (bool hasMore = true; hasMore;) {
            device.startPage();
            const bool isPrinted = printer->printNext(job.diagram, hasMore);
            // 300 x 150 become 200 x 100.
            log += isPrinted ? "; " + device.at(1, 1) + ' ' + device.at(198, 98) + ' ' + device.at(198, 101)
                             : "; -";
        }
    };
    CqPrinter printer(CqPaintDestination::Printer);
    host.attach(printer);
    context.addControl(&printer);
    // Covers the red corner of the second diagram, so that the log shows which of the two is on
    // which page.
    addRectangle(diagrams[1], {40, 20, 30, 15}, blue);

    EXPECT_TRUE(context.print({diagrams[0], diagrams[1]}, printer.getPaper()));
    EXPECT_EQ(log, "2 pages; ff0000 0000ff .; 0000ff 0000ff .");
    // When the last page is done, the job leaves neither list nor diagram behind.
    EXPECT_TRUE(printer.getDiagrams().empty());
    EXPECT_EQ(printer.getDiagram(), nullptr);
    EXPECT_EQ(context.getActiveDiagram(&printer), nullptr);

    log.clear();
    // The device numbers its pages on, but this job has just one, so nothing is printed and
    // hasMore still has to become false, or the host would loop for ever.
    EXPECT_TRUE(printer.print(diagram)); // the device is at page 3 now
    EXPECT_EQ(log, "1 pages; -");
}

TEST_F(PrinterTest, goesOnWithTheNextPageWhenTheHostHasThrownInOne)
{
    Device device;
    Host host;
    host.settings = [&](CqPrintConfig_WIN& settings) { device.answer(settings); };
    CqPrinter printer(CqPaintDestination::Printer);
    host.attach(printer);
    context.addControl(&printer);
    addThrower(diagrams[0]);
    addThrower(diagrams[2]);
    // This host does nothing when the job is ready, so the list waits and the test asks for the
    // pages itself.
    ASSERT_TRUE(printer.printMultiple({diagrams[0], diagrams[1], diagrams[2]}));
    // True when a page was printed and another one follows, which the second page must fulfil.
    const auto printNext = [&] {
        bool hasMore = false;
        device.startPage();
        return printer.printNext(diagrams[0], hasMore) && hasMore;
    };
    // A page that throws is used up. The next call prints the second diagram, and after the third
    // has thrown, the job is cleared as after a normal end.
    EXPECT_THROW(printNext(), std::runtime_error);
    EXPECT_TRUE(printNext());
    EXPECT_EQ(device.at(198, 98), "0000ff");
    EXPECT_THROW(printNext(), std::runtime_error);
    EXPECT_TRUE(printer.getDiagrams().empty());
    EXPECT_EQ(printer.getDiagram(), nullptr);
    EXPECT_EQ(context.getActiveDiagram(&printer), nullptr);
}

TEST_F(PrinterTest, printsTheSameWithoutAContext)
{
    // Belongs to no context. Having no padding, it is printed with its full 400 x 200.
    CqDiagram loose;
    loose.setRect({0, 0, 400, 200});
    addRectangle(&loose, {190, 95, 150, 75}, blue);
    const auto expectSame = [&]<class Printer>(Printer*) {
        ASSERT_TRUE(make<Printer>(pathOf("with"))->print(&loose));
        ASSERT_TRUE(Printer(pathOf("without")).print(&loose));
        // Only a PDF says when it was made.
        const std::regex date("/CreationDate [^\n]*");
        // The PDFs differ in the time of their making, so the date is cut out of both before the
        // comparison.
        EXPECT_EQ(std::regex_replace(textOf("without"), date, "")
                      == std::regex_replace(textOf("with"), date, ""),
                  true);
    };
    expectSame(static_cast<CqPrinterPDF*>(nullptr));
    expectSame(static_cast<CqPrinterJPG*>(nullptr));
    expectSame(static_cast<CqPrinterSVG*>(nullptr));
    expectSame(static_cast<CqPrinterPNG*>(nullptr));

    Device device;
    Host host;
    host.settings = [&](CqPrintConfig_WIN& settings) { device.answer(settings); };
    CqPrinter printer(CqPaintDestination::Printer);
    host.attach(printer);
    device.startPage();
    bool hasMore = false;
    EXPECT_TRUE(printer.printNext(&loose, hasMore));
    // The ratio is 200 / 400, so blue begins at (95, 47.5) and covers (100, 60). The point outside
    // it stays transparent: unlike an image file, a device gets no white ground.
    EXPECT_EQ(device.at(100, 60) + ' ' + device.at(10, 10), "0000ff .")
        << "a device may have a ground already";
}

TEST_F(PrinterTest, keepsTheListOfAJobThatTheHostDidNotPrint)
{
    CqPrinter printer(CqPaintDestination::Printer);
    EXPECT_TRUE(printer.printMultiple({diagrams[0], diagrams[1]}));
    // No page was printed, so the list is still there. The number counts from 1 and chooses the
    // diagram; 0 and 3 are refused.
    EXPECT_TRUE(printer.printRect(2, {}));
    EXPECT_EQ(printer.getDiagram(), diagrams[1]);
    EXPECT_FALSE(printer.printRect(0, {}));
    EXPECT_FALSE(printer.printRect(3, {}));

    // The list may be replaced between jobs, and the number then refers to the new one.
    printer.getDiagrams() = {diagrams[2], diagrams[0]};
    EXPECT_TRUE(printer.printRect(1, {}));
    EXPECT_EQ(printer.getDiagram(), diagrams[2]);

    // The list still holds the deleted diagram. The new job must drop the entry without looking at
    // it, and page 2 is gone.
    delete diagrams[0]; // listed, but never printed
    EXPECT_TRUE(printer.print(diagrams[1]));
    EXPECT_FALSE(printer.printRect(2, {}));
}

TEST_F(PrinterTest, skipsPagesWithoutAreaAndWhileUpdating)
{
    Device device;
    Host host;
    device.startPage();
    host.settings = [&](CqPrintConfig_WIN& settings) { device.answer(settings); };
    CqPrinter printer(CqPaintDestination::Printer);
    host.attach(printer);
    context.addControl(&printer);
    bool hasMore = true;
    // Succeeds, to show that the failures below come from what is changed there and not from the
    // device.
    EXPECT_TRUE(printer.printNext(diagram, hasMore));

    // While the host is changing things, a page is refused; after endUpdate the next reason is
    // tested alone.
    context.beginUpdate(&printer);
    EXPECT_FALSE(printer.printNext(diagram, hasMore));
    context.endUpdate(&printer);
    // 100 - 40 - 60 leaves no width for the content.
    diagram->setRect({0, 0, 100, 200}); // all padding
    EXPECT_FALSE(printer.printNext(diagram, hasMore));
    // Starts as true, so that the false below must have been written by printNext: a host that
    // loops on it would not end otherwise.
    EXPECT_FALSE(printer.printNext(nullptr, hasMore = true));
    EXPECT_FALSE(hasMore);
}

namespace
{

/// Two pages and a printer, of which the host deletes one when it is called for the
/// n-th time.
class Accident
{
public:
    Accident(CqPrinter* printer, bool hitsPrinter, int fatalCall)
        : printer(printer), m_hitsPrinter(hitsPrinter), m_callsLeft(fatalCall)
    {
        for (CqDiagram*& page : pages) {
            page = new Page(*this);
            page->setRect({0, 0, 100, 100});
            m_context.addDiagram(page);
        }
        m_context.addControl(printer);
        // Registered last, so that adding the pages and the printer is not counted as a call.
        m_context.registerCallback(this, [](std::uint64_t self, auto, auto, auto) {
            reinterpret_cast<Accident*>(self)->callHost();
        });
    }
    ~Accident()
    {
        // Before the printer goes, so that deleting it can't call back into an object that is
        // being destroyed. The printer may be null here, if it has been hit.
        m_context.registerCallback(nullptr, nullptr);
        delete printer;
    }

    void callHost()
    {
        // Hits once, when the count goes from 1 to 0; later calls make it negative and return
        // here. The pointer is set to null before the object is deleted, so a test can see that it
        // is gone.
        if (--m_callsLeft != 0)
            return;
        if (m_hitsPrinter)
            delete std::exchange(printer, nullptr);
        else
            delete std::exchange(pages[1], nullptr);
    }
    // Also true long after the accident. False means that there were fewer calls than fatalCall.
    bool hasHappened() const { return m_callsLeft <= 0; }

    CqPrinter* printer;
    CqDiagram* pages[2];

private:
    struct Page : CqDiagram
    {
        explicit Page(Accident& accident) : accident(accident) {}
        // Lets the host act during the layout as well, which counts as a call just when the
        // printer is the victim.
        void layout() override
        {
            if (accident.m_hitsPrinter) // no node may be deleted within its own layout
                accident.callHost();
        }
        Accident& accident;
    };

    CqContext m_context;
    bool m_hitsPrinter;
    int m_callsLeft;
};

} // namespace

TEST_F(PrinterTest, writesNoDocumentOfWhatTheHostHasDeleted)
{
    for (const bool hitsPrinter : {true, false}) {
        // The last call is about the end, when all is written.
        const int lastCall = hitsPrinter ? 5 : 3;
        for (int fatalCall = 1; fatalCall <= lastCall; ++fatalCall) {
            Accident accident(new CqPrinterPDF(pathOf("a.pdf")), hitsPrinter, fatalCall);
            const bool isWritten = accident.printer->printMultiple({accident.pages[0], accident.pages[1]});
            // Makes sure that the chosen call took place; otherwise the numbers above no longer
            // fit the calls that a print makes.
            EXPECT_TRUE(accident.hasHappened());
            // A PDF that lost its printer or a page on the way is reported as a failure. At the
            // last call the document is whole, so the deletion comes too late to matter.
            EXPECT_EQ(isWritten, fatalCall == lastCall) << hitsPrinter << ' ' << fatalCall;
        }
    }
}

TEST_F(PrinterTest, forgetsAContextThatItWasNeverAddedTo)
{
    CqPrinterPNG printer(pathOf("a.png"));
    {
        // Dies before the printer. Though addControl was not called, the context has to clear the
        // printer's pointer, or it would dangle.
        CqContext shortLived;
        printer.setContext(&shortLived);
    }
    EXPECT_EQ(printer.getContext(), nullptr);
}

TEST_F(PrinterTest, endsTheJobOfWhatTheHostHasDeleted)
{
    for (const bool hitsPrinter : {true, false}) {
        bool hasHappened = true;
        // Tries one call after the other as the fatal one, and ends with the first round that has
        // fewer calls than that. So no number of calls has to be known here.
        for (int fatalCall = 1; hasHappened; ++fatalCall) {
            Accident accident(new CqPrinter(CqPaintDestination::Printer), hitsPrinter, fatalCall);
            Device device;
            Host host;
            int printedPages = 0;
            host.settings = [&](CqPrintConfig_WIN& settings) {
                device.answer(settings);
                // The host's own callbacks count too, so the deletion can strike while printNext
                // is waiting for its settings.
                accident.callHost();
            };
            host.ready = [&](CqPrinter*, CqPrintReadyParam& job) {
                accident.callHost();
                // The printer is looked at again before each page, since the accident may have
                // deleted it in the call before.
                for (bool hasMore = true; hasMore && accident.printer;) {
                    device.startPage();
                    printedPages += accident.printer->printNext(job.diagram, hasMore);
                }
            };
            host.attach(*accident.printer);
            // True even if the printer is deleted meanwhile: the result must not be read from the
            // printer after the callback.
            EXPECT_TRUE(accident.printer->printMultiple({accident.pages[0], accident.pages[1]}));
            hasHappened = accident.hasHappened();
            // The round without an accident has to print both pages, which shows that the loop has
            // gone through a whole job.
            EXPECT_TRUE(hasHappened || printedPages == 2);
        }
    }
}

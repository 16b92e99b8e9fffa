/*
 * Checks the context's printing functions against files, a printer that the host supplies, and
 * images in memory. The fixture gives each test a context with a 40 x 30 diagram; outputs are
 * recognised by their first bytes, and failures by the returned false. The printer test works
 * through two globals, which steer the callback that the library calls, so it has to reset them
 * before it ends.
 */
#include "api/context.h"

#include "api/general.h"
#include "foundation/CqPrintConfig.h"
#include "output/CqPrinter.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>
#include <memory>
#include <string>
#include <utility>

namespace
{

using Context = std::unique_ptr<CqContext, decltype(&cq_contextFree)>;

/// A context with a diagram that has something to print.
class ContextFunctions : public testing::Test
{
protected:
    // The members are initialised before this body runs, the context first, so both exist when
    // they are joined.
    ContextFunctions()
    {
        diagram->setRect({0, 0, 40, 30});
        diagram->setBackgroundColor({200, 0, 0, 1.0});
        cq_contextAddDiagram(context.get(), diagram);
    }

    Context context{cq_contextCreate(), cq_contextFree};
    CqDiagram* diagram = new CqDiagram;
};

CqPrinter* hostPrinter = nullptr;
CqDiagram* closedPage = nullptr;

// Answers a request for a printer only while `hostPrinter` is set. A waiting `closedPage` is
// deleted on whichever call comes next; the exchange clears the pointer first, so a further call
// deletes null, which does nothing.
void addHostPrinter(const char* name, std::uint64_t context, std::uint64_t)
{
    if (std::string(name) == "cqCreatePrinterControl" && hostPrinter)
        cq_contextAddControl(reinterpret_cast<CqContext*>(context), hostPrinter);
    delete std::exchange(closedPage, nullptr);
}

} // namespace

TEST_F(ContextFunctions, sayWhetherAFileWasWritten)
{
    const struct
    {
        // Starts with zero bytes need their length given, or the string would end at the first
        // zero. The PNG start has 24 bytes: 8 of signature, 4 of length, 4 of chunk name, then 4
        // each for width and height, so 0x28 and 0x1e check 40 and 30.
        std::string start;
        std::function<bool(CqDiagram*, const char*)> print;
    } formats[] = {
        {"%PDF",
         [&](auto* page, auto* path) {
             return cq_contextPrintPDF(context.get(), page, CqPaper("A4"), path);
         }},
        {{"\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\0\x28\0\0\0\x1e", 24}, // 40 x 30
         [&](auto* page, auto* path) { return cq_contextPrintPNG(context.get(), page, path); }},
        {"\xff\xd8\xff",
         [&](auto* page, auto* path) { return cq_contextPrintJPG(context.get(), page, path); }},
        {"<?xml", [&](auto* page, auto* path) { return cq_contextPrintSVG(context.get(), page, path); }},
        {{"\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\0\x14\0\0\0\x0a", 24}, // 20 x 10
         [&](auto* page, auto* path) { return cq_contextPrintSnapshot(context.get(), page, 20, 10, path); }},
    };
    const std::string path = testing::TempDir() + "cq_context_output";
    for (const auto& format : formats) {
        SCOPED_TRACE(format.start);
        // Otherwise the file of the previous format could pass for this one's.
        std::filesystem::remove(path);
        EXPECT_TRUE(format.print(diagram, path.c_str()));
        EXPECT_GT(std::filesystem::file_size(path), 50u);
        // A file shorter than the expected start leaves spaces at the end, so the comparison
        // fails.
        std::string start(format.start.size(), ' ');
        std::ifstream(path, std::ios::binary).read(start.data(), static_cast<std::streamsize>(start.size()));
        EXPECT_EQ(start, format.start);
        EXPECT_FALSE(format.print(nullptr, path.c_str()));
        EXPECT_FALSE(format.print(diagram, ""));
        EXPECT_FALSE(format.print(diagram, nullptr));
        // On Linux this device opens but refuses what is written, so the error shows up only in
        // writing or closing. The next path already fails at opening.
        EXPECT_FALSE(format.print(diagram, "/dev/full"));
        EXPECT_FALSE(format.print(diagram, "/no such folder/file"));
    }
    std::filesystem::remove(path);
    EXPECT_EQ(cq_contextGetActiveDiagram(context.get(), nullptr), nullptr);
}

TEST_F(ContextFunctions, printThroughAControlOfTheHost)
{
    const CqPaper paper("A5", CqPaperOrientation::Landscape);
    EXPECT_FALSE(cq_contextPrint(context.get(), diagram, paper));
    cq_registerCallback(addHostPrinter);
    EXPECT_FALSE(cq_contextPrint(context.get(), diagram, paper)); // the host has none

    CqPrinter printer(CqPaintDestination::Printer);
    // The lambda captures nothing, so the address of `ready` travels as the target. The record is
    // copied, to be looked at after printing.
    CqPrintReadyParam ready{};
    printer.registerCallback(&ready, [](std::uint64_t target, CqMessage message, auto, auto record) {
        if (message == CqMessage::PrintReady)
            *reinterpret_cast<CqPrintReadyParam*>(target) = *reinterpret_cast<CqPrintReadyParam*>(record);
    });
    hostPrinter = &printer;
    EXPECT_TRUE(cq_contextPrint(context.get(), diagram, paper));
    EXPECT_EQ(ready.diagram, diagram);
    EXPECT_EQ(ready.pageCount, 1);
    EXPECT_EQ(ready.orientation, CqPaperOrientation::Landscape);
    EXPECT_FALSE(cq_contextPrint(context.get(), nullptr, paper));

    // The host closes the page over the question for its printer.
    cq_contextRemoveControl(context.get(), &printer);
    // With the printer removed, printing has to ask the host again, and the callback deletes the
    // diagram during that question. Printing must notice this and answer false. `diagram` dangles
    // from here on.
    closedPage = diagram;
    EXPECT_FALSE(cq_contextPrint(context.get(), diagram, paper));
    // The printer is a local, so no global may point to it once the test ends.
    hostPrinter = nullptr;
    cq_registerCallback(nullptr);
}

TEST_F(ContextFunctions, makeImagesOfTexts)
{
    const struct
    {
        decltype(&cq_contextPrintTextImagePNG) print;
        // In the PNG start the width is 0x012c, that is 256 + 44 = 300.
        std::string start;
    } formats[] = {
        {cq_contextPrintTextImagePNG, {"\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\1\x2c\0\0\0\x28", 24}}, // 300 x 40
        {cq_contextPrintTextImageJPG, "\xff\xd8\xff"},
        {cq_contextPrintTextImageSVG, "<?xml"},
    };
    CqContext* const texts = cq_contextCreateTextImage();
    for (const auto& format : formats) {
        unsigned char* buffer = nullptr;
        std::int64_t length = 0;
        // Copies the image into a string before the buffer is freed. After a failure the buffer is
        // null and the length 0, which makes an empty string.
        const auto print = [&](CqContext* printing, const char* text, CqColor color, CqColor background,
                               CqSize size = {300, 40}) {
            CqTextProperty property;
            property.color = color;
            const bool isMade = format.print(printing, text, property, background, size, &buffer, &length);
            const std::string image(buffer, buffer + length);
            cq_contextFreeTextImageBuffer(texts, buffer);
            return isMade ? image : "failed";
        };
        const CqColor black(0, 0, 0), white(255, 255, 255), red(255, 0, 0);
        // The next three calls each change one argument, the text, its color or the background,
        // and must give another image; an ignored argument would show as an equal one.
        const std::string image = print(texts, "Total", black, white);
        EXPECT_EQ(image.substr(0, format.start.size()), format.start);
        EXPECT_NE(print(texts, "Sum", black, white), image);
        EXPECT_NE(print(texts, "Total", red, white), image);
        EXPECT_NE(print(texts, "Total", black, red), image);
        EXPECT_EQ(print(context.get(), "Total", black, white), "failed"); // its first diagram is no text
        EXPECT_EQ(buffer, nullptr); // or the host would free the last image twice
        // Makes an image again, so that the null checked below comes from the failure in between
        // and not from the one before.
        print(texts, "Total", black, white);
        EXPECT_EQ(print(texts, "Total", black, white, {0, 0}), "failed");
        EXPECT_EQ(buffer, nullptr);
        EXPECT_EQ(length, 0);
    }
    cq_contextFreeTextImage(texts);
}

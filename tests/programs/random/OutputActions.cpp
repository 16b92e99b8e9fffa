/*
 * Random steps that render a diagram to memory, to a path, on the printing control or as a text
 * image, and that add or delete that control. The steps that need a context draw it from the World
 * and do nothing when there is none; the text image makes its own. The table at the end pairs each
 * function with a name and a number, and outputActions hands it out as a span.
 */
#include "Steps.h"

#include "api/context.h"
#include "api/printer.h"
#include "output/CqPrinterJPG.h"
#include "output/CqPrinterPNG.h"
#include "output/CqPrinterSVG.h"
#include "output/CqPrinterSnapshot.h"

#include <cstdlib>

namespace
{

template<class Printer>
void printToMemoryWith(CqContext* context, CqDiagram* diagram)
{
    // Starts as null, so that freeing it is harmless when the printer has written nothing.
    unsigned char* buffer = nullptr;
    std::int64_t size = 0;
    Printer printer(&buffer, &size);
    printer.setContext(context);
    printer.print(diagram);
    std::free(buffer); // the context may have died
}

void printToMemory(World& world)
{
    // The instances share one signature, so one draw from the array chooses the format.
    constexpr void (*prints[])(CqContext*, CqDiagram*) = {
        printToMemoryWith<CqPrinterPNG>, printToMemoryWith<CqPrinterJPG>, printToMemoryWith<CqPrinterSVG>};
    if (CqContext* const context = world.any<CqContext>())
        world.dice.pick(prints)(context, world.anyDiagram());
}

void printToFile(World& world)
{
    CqContext* const context = world.any<CqContext>();
    CqDiagram* const diagram = world.anyDiagram();
    if (!context)
        return;
    // Opening the first path fails where there is no such directory; the other swallows the
    // output, so no run leaves files behind.
    const char* const path = world.dice.oneIn(5) ? "/nowhere/file" : "/dev/null";
    switch (world.dice.below(6)) {
    case 0:
        cq_contextPrintPDF(context, diagram, CqPaper("A4"), path);
        return;
    case 1:
        // The second page is drawn on its own, so the same diagram can be in the list twice.
        context->printPDF({diagram, world.anyDiagram()}, CqPaper("A5", CqPaperOrientation::Landscape), path);
        return;
    case 2:
        cq_contextPrintSVG(context, diagram, path);
        return;
    case 3:
        cq_contextPrintPNG(context, diagram, path);
        return;
    case 4:
        cq_contextPrintJPG(context, diagram, path);
        return;
    default:
        // Either side may be 0, which asks for an empty picture.
        cq_contextPrintSnapshot(context, diagram, world.dice.between(0, 300), world.dice.between(0, 300),
                                path);
        return;
    }
}

void printOnDevice(World& world)
{
    CqContext* const context = world.any<CqContext>();
    CqDiagram* const diagram = world.anyDiagram();
    if (!context)
        return;
    if (world.dice.oneIn(3))
        context->print({diagram, world.anyDiagram()}, CqPaper("A4"));
    else
        cq_contextPrint(context, diagram, CqPaper("Letter"));
}

void addPrinter(World& world)
{
    if (CqContext* const context = world.any<CqContext>(); context && !world.any<Device>())
        context->addControl(world.keep(new Device));
}

void deletePrinter(World& world)
{
    // Deleting null does nothing, so a world without a Device needs no check.
    delete world.any<Device>();
}

void printText(World& world)
{
    // Made and freed here, so this step also runs when the world holds no context. The buffer is
    // freed through the context and therefore has to go first.
    CqContext* const context = cq_contextCreateTextImage();
    unsigned char* buffer = nullptr;
    std::int64_t length = 0;
    const CqSize size{world.dice.between(0, 300), world.dice.between(0, 100)};
    cq_contextPrintTextImagePNG(context, someText(world.dice), CqTextProperty(), world.dice.color(), size,
                                &buffer, &length);
    cq_contextFreeTextImageBuffer(context, buffer);
    cq_contextFreeTextImage(context);
}

constexpr Action actions[] = {
    {"print to memory", 2, printToMemory},           {"print to a file", 2, printToFile},
    {"print on a device", 4, printOnDevice},         {"add a printer", 2, addPrinter},
    {"delete a printer", 1, deletePrinter, NotBusy}, {"print a text", 1, printText},
};

} // namespace

std::span<const Action> outputActions()
{
    // The array has static storage, so the span stays valid after the return.
    return actions;
}

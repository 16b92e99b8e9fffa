/*
 * Prints diagrams on paper, into files or into memory. Paper jobs use a printer that is one of the
 * context's controls, and the host is asked for one when there is none; the other jobs build a
 * printer on the stack that lives for one call. Texts become images by filling a
 * CqTextImageDiagram and printing it like any other diagram. Asking the host may delete diagrams
 * or the context itself, so the paper jobs check again before they print.
 */
#include "host/CqContext.h"

#include "foundation/CqGlobalState.h"
#include "foundation/CqGlobals.h"
#include "host/CqTextImageDiagram.h"
#include "output/CqPrinter.h"
#include "output/CqPrinterJPG.h"
#include "output/CqPrinterPDF.h"
#include "output/CqPrinterPNG.h"
#include "output/CqPrinterSVG.h"
#include "output/CqPrinterSnapshot.h"

#include <algorithm>
#include <cstdlib>

namespace
{

/// The oldest one; null without any.
CqPrinter* findPrinter(const CqControlSet& controls)
{
    for (CqControl* control : controls)
        if (auto* const printer = dynamic_cast<CqPrinter*>(control))
            return printer;
    return nullptr;
}

/// With a printer for this one call, which belongs to the context but isn't one of
/// its controls.
template<class Printer, class... Target>
bool printWith(CqContext* context, CqDiagram* diagram, const Target&... target)
{
    // The target is whatever the printer's constructor takes: a path, a size and a path, or the
    // caller's buffer and length.
    Printer printer(target...);
    printer.setContext(context);
    return printer.print(diagram);
}

/// Null stays null, and no printer prints that.
CqTextImageDiagram* fill(CqTextImageDiagram* diagram, const std::string& text,
                         const CqTextProperty& textProperty, CqColor backgroundColor, CqSize size)
{
    if (diagram) {
        diagram->setText(text);
        diagram->setTextProperty(textProperty);
        diagram->setTextImageColor(backgroundColor);
        diagram->setTextImageSize(size);
    }
    return diagram;
}

} // namespace

// The host returns no printer from the callback. It is expected to add one to the context's
// controls, which are searched afterwards; null comes back when it added none, or when the context
// died in the call.
CqPrinter* cqCreatePrinterControl(CqContext* context)
{
    if (!cqHostCallback)
        return nullptr;
    const CqAlive<CqContext> asker(context);
    cqHostCallback("cqCreatePrinterControl", cqToParameter(context), 0);
    return asker ? findPrinter(context->getControls()) : nullptr;
}

// Pages.

CqPrinter* CqContext::obtainPrinter(const CqPaper& paper)
{
    CqPrinter* printer = findPrinter(m_controls);
    if (!printer)
        printer = cqCreatePrinterControl(this);
    // Set for each job, also on a printer that was there before, or it would keep the paper of the
    // job before. No member is touched from here on, as the host may have deleted the context.
    if (printer)
        printer->setPaper(paper);
    return printer;
}

bool CqContext::print(CqDiagram* diagram, CqPaper paper)
{
    // Watched from before the printer is obtained, since the host may delete the diagram then. For
    // a null diagram the host isn't even asked.
    const CqAlive<CqDiagram> printed(diagram);
    CqPrinter* const printer = diagram ? obtainPrinter(paper) : nullptr;
    return printer && printed && printer->printSingle(diagram);
}

bool CqContext::print(std::vector<CqDiagram*> diagrams, CqPaper paper)
{
    // Deleted diagrams turn into null and keep their place: if the second of A, B and C dies, the
    // printer gets A, null and C.
    const std::vector<CqAlive<CqDiagram>> printed(diagrams.begin(), diagrams.end());
    CqPrinter* const printer = obtainPrinter(paper);
    // The host may delete some of them when it is asked for the printer.
    std::ranges::transform(printed, diagrams.begin(), &CqAlive<CqDiagram>::get);
    return printer && printer->printMultiple(std::move(diagrams));
}

// Files.

bool CqContext::printPDF(CqDiagram* diagram, CqPaper paper, const std::string& path)
{
    return printPDF(std::vector{diagram}, std::move(paper), path);
}

// Doesn't use printWith, because a PDF takes several diagrams and needs its paper set before it
// prints.
bool CqContext::printPDF(std::vector<CqDiagram*> diagrams, CqPaper paper, const std::string& path)
{
    CqPrinterPDF printer(path);
    printer.setContext(this);
    printer.setPaper(paper);
    return printer.printMultiple(std::move(diagrams));
}

bool CqContext::printPNG(CqDiagram* diagram, const std::string& path)
{
    return printWith<CqPrinterPNG>(this, diagram, path);
}

bool CqContext::printJPG(CqDiagram* diagram, const std::string& path)
{
    return printWith<CqPrinterJPG>(this, diagram, path);
}

bool CqContext::printSVG(CqDiagram* diagram, const std::string& path)
{
    return printWith<CqPrinterSVG>(this, diagram, path);
}

bool CqContext::printSnapshot(CqDiagram* diagram, int width, int height, const std::string& path)
{
    return printWith<CqPrinterSnapshot>(this, diagram, width, height, path);
}

// Texts as images.

CqTextImageDiagram* CqContext::createTextImageDiagram()
{
    // The caller owns the diagram and hands it back to freeTextImageDiagram. It can be filled
    // again for further texts, as each print sets text, properties, colour and size anew.
    return new CqTextImageDiagram;
}

void CqContext::freeTextImageDiagram(CqTextImageDiagram* diagram)
{
    delete diagram;
}

bool CqContext::printTextImagePNG(CqTextImageDiagram* diagram, const std::string& text,
                                  CqTextProperty textProperty, CqColor backgroundColor, CqSize size,
                                  unsigned char** buffer, std::int64_t* length)
{
    // The printer gets the caller's own pointers for the buffer and its length. The buffer is the
    // caller's to release, with freeTextImageBuffer.
    return printWith<CqPrinterPNG>(this, fill(diagram, text, textProperty, backgroundColor, size), buffer,
                                   length);
}

bool CqContext::printTextImageJPG(CqTextImageDiagram* diagram, const std::string& text,
                                  CqTextProperty textProperty, CqColor backgroundColor, CqSize size,
                                  unsigned char** buffer, std::int64_t* length)
{
    return printWith<CqPrinterJPG>(this, fill(diagram, text, textProperty, backgroundColor, size), buffer,
                                   length);
}

bool CqContext::printTextImageSVG(CqTextImageDiagram* diagram, const std::string& text,
                                  CqTextProperty textProperty, CqColor backgroundColor, CqSize size,
                                  unsigned char** buffer, std::int64_t* length)
{
    return printWith<CqPrinterSVG>(this, fill(diagram, text, textProperty, backgroundColor, size), buffer,
                                   length);
}

// The buffer needs free and not delete[], so callers must release it here. Null does nothing.
void CqContext::freeTextImageBuffer(unsigned char* buffer)
{
    std::free(buffer); // grown by the writer of the encoders
}

int CqContext::save(std::string)
{
    return 0;
}

int CqContext::load(std::string)
{
    return 0;
}

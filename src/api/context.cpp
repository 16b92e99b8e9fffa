/*
 * Opens the context to hosts through plain functions with C linkage, which take the context as
 * their first argument and forward to its members. File paths pass through `cqToString` on the
 * way. Contexts are made with `new` and end with `delete` here, taking their diagrams along.
 * Images of texts need a context from `cq_contextCreateTextImage`: its first diagram does the
 * work, and one helper serves the three formats.
 */
#include "api/context.h"

#include "foundation/CqText.h"
#include "host/CqTextImageDiagram.h"

namespace
{

/// One of the context's three ways to make an image of a text, for its first diagram.
bool printTextImage(CqContext* context, decltype(&CqContext::printTextImagePNG) print,
                    const std::string& text, const CqTextProperty& textProperty, CqColor backgroundColor,
                    CqSize size, unsigned char** buffer, std::int64_t* length)
{
    // Any other diagram counts as none.
    auto* const diagram = dynamic_cast<CqTextImageDiagram*>(context->diagramAtIndex(0));
    // `print` points to a member, so `->*` calls the chosen format on this context. The parameter
    // has the type of the PNG member; the JPG and SVG members fit only because their signatures
    // are the same. When the cast fails, the member gets a null diagram.
    return (context->*print)(diagram, text, textProperty, backgroundColor, size, buffer, length);
}

} // namespace

CqContext* cq_contextCreate()
{
    return new CqContext;
}

// The host's pointers to diagrams that it added are dead after this, so it must not free those
// diagrams itself.
void cq_contextFree(CqContext* context)
{
    delete context;
}

int cq_contextRegisterCallback(CqContext* context, void* userData, CqHostCallback callback)
{
    context->registerCallback(userData, callback);
    return 1;
}

void cq_contextAddControl(CqContext* context, CqControl* control)
{
    context->addControl(control);
}

void cq_contextRemoveControl(CqContext* context, CqControl* control)
{
    context->removeControl(control);
}

void cq_contextAddDiagram(CqContext* context, CqDiagram* diagram)
{
    context->addDiagram(diagram);
}

// From here on the context no longer deletes the diagram: the host passes it to `cq_diagramFree`
// or adds it to a context again.
void cq_contextRemoveDiagram(CqContext* context, CqDiagram* diagram)
{
    context->removeDiagram(diagram);
}

void cq_contextSetActiveDiagram(CqContext* context, CqControl* control, CqDiagram* diagram)
{
    context->setActiveDiagram(control, diagram);
}

CqDiagram* cq_contextGetActiveDiagram(CqContext* context, CqControl* control)
{
    return context->getActiveDiagram(control);
}

// The parameter's type picks the member's overload, so a null control still reaches the one for
// controls and not the one for diagrams.
void cq_contextBeginUpdate(CqContext* context, CqControl* control)
{
    context->beginUpdate(control);
}

void cq_contextEndUpdate(CqContext* context, CqControl* control)
{
    context->endUpdate(control);
}

bool cq_contextIsUpdating(CqContext* context, CqControl* control)
{
    return context->isUpdating(control);
}

// C linkage allows no overloads, so the variants for a diagram need names of their own.
void cq_contextBeginUpdateDiagram(CqContext* context, CqDiagram* diagram)
{
    context->beginUpdate(diagram);
}

void cq_contextEndUpdateDiagram(CqContext* context, CqDiagram* diagram)
{
    context->endUpdate(diagram);
}

bool cq_contextIsUpdatingDiagram(CqContext* context, CqDiagram* diagram)
{
    return context->isUpdating(diagram);
}

int cq_contextSave(CqContext* context, const char* path)
{
    return context->save(cqToString(path));
}

int cq_contextLoad(CqContext* context, const char* path)
{
    return context->load(cqToString(path));
}

bool cq_contextPrint(CqContext* context, CqDiagram* diagram, CqPaper paper)
{
    return context->print(diagram, paper);
}

bool cq_contextPrintPDF(CqContext* context, CqDiagram* diagram, CqPaper paper, const char* path)
{
    return context->printPDF(diagram, paper, cqToString(path));
}

bool cq_contextPrintPNG(CqContext* context, CqDiagram* diagram, const char* path)
{
    return context->printPNG(diagram, cqToString(path));
}

bool cq_contextPrintJPG(CqContext* context, CqDiagram* diagram, const char* path)
{
    return context->printJPG(diagram, cqToString(path));
}

bool cq_contextPrintSVG(CqContext* context, CqDiagram* diagram, const char* path)
{
    return context->printSVG(diagram, cqToString(path));
}

bool cq_contextPrintSnapshot(CqContext* context, CqDiagram* diagram, int width, int height, const char* path)
{
    return context->printSnapshot(diagram, width, height, cqToString(path));
}

// The context owns the diagram once it is added, so the host has only the context to free. The
// diagram has to stay the first one, as `printTextImage` looks at index 0 and nowhere else.
CqContext* cq_contextCreateTextImage()
{
    auto* const context = new CqContext;
    context->addDiagram(context->createTextImageDiagram());
    return context;
}

// The text is a `std::string` in spite of the C linkage, so the caller has to be C++ with a
// matching standard library. The image and its size come back through `buffer` and `length`.
bool cq_contextPrintTextImagePNG(CqContext* context, const std::string& text, CqTextProperty textProperty,
                                 CqColor backgroundColor, CqSize size, unsigned char** buffer,
                                 std::int64_t* length)
{
    return printTextImage(context, &CqContext::printTextImagePNG, text, textProperty, backgroundColor, size,
                          buffer, length);
}

bool cq_contextPrintTextImageJPG(CqContext* context, const std::string& text, CqTextProperty textProperty,
                                 CqColor backgroundColor, CqSize size, unsigned char** buffer,
                                 std::int64_t* length)
{
    return printTextImage(context, &CqContext::printTextImageJPG, text, textProperty, backgroundColor, size,
                          buffer, length);
}

bool cq_contextPrintTextImageSVG(CqContext* context, const std::string& text, CqTextProperty textProperty,
                                 CqColor backgroundColor, CqSize size, unsigned char** buffer,
                                 std::int64_t* length)
{
    return printTextImage(context, &CqContext::printTextImageSVG, text, textProperty, backgroundColor, size,
                          buffer, length);
}

// Goes through a member of the context, so buffers are to be freed before
// `cq_contextFreeTextImage` ends it.
void cq_contextFreeTextImageBuffer(CqContext* context, unsigned char* buffer)
{
    context->freeTextImageBuffer(buffer);
}

void cq_contextFreeTextImage(CqContext* context)
{
    delete context; // and with it the diagram
}

#pragma once

#include "host/CqContext.h"

// The context for hosts that call no members. Every function needs a living
// context but for those that make or free one. Paths are UTF-8.

extern "C" {

/// The host frees it.
CQ_API CqContext* cq_contextCreate();
/// Deletes the context and its diagrams; null is fine.
CQ_API void cq_contextFree(CqContext* context);

/// Returns 1, also when a null function turns the callback off.
CQ_API int cq_contextRegisterCallback(CqContext* context, void* userData, CqHostCallback callback);

CQ_API void cq_contextAddControl(CqContext* context, CqControl* control);
/// Ends a press in the control's window, and runs what it has posted: the host may hear of both.
CQ_API void cq_contextRemoveControl(CqContext* context, CqControl* control);
/// The diagram now belongs to the context.
CQ_API void cq_contextAddDiagram(CqContext* context, CqDiagram* diagram);
/// The diagram belongs to the host again.
CQ_API void cq_contextRemoveDiagram(CqContext* context, CqDiagram* diagram);
CQ_API void cq_contextSetActiveDiagram(CqContext* context, CqControl* control, CqDiagram* diagram);
CQ_API CqDiagram* cq_contextGetActiveDiagram(CqContext* context, CqControl* control);

/// A null control stands for the whole context.
CQ_API void cq_contextBeginUpdate(CqContext* context, CqControl* control);
CQ_API void cq_contextEndUpdate(CqContext* context, CqControl* control);
CQ_API bool cq_contextIsUpdating(CqContext* context, CqControl* control);
CQ_API void cq_contextBeginUpdateDiagram(CqContext* context, CqDiagram* diagram);
CQ_API void cq_contextEndUpdateDiagram(CqContext* context, CqDiagram* diagram);
CQ_API bool cq_contextIsUpdatingDiagram(CqContext* context, CqDiagram* diagram);

/// Do nothing and return 0; `CqContext::save` says how a page is saved and opened.
CQ_API int cq_contextSave(CqContext* context, const char* path);
CQ_API int cq_contextLoad(CqContext* context, const char* path);

// Output. False when it failed.

/// Through the context's printer control; asks the host for one when there is none.
CQ_API bool cq_contextPrint(CqContext* context, CqDiagram* diagram, CqPaper paper);
/// What is wider or higher than the paper is cut; a `CqPaper` of the page's size (`setSize`) holds all.
CQ_API bool cq_contextPrintPDF(CqContext* context, CqDiagram* diagram, CqPaper paper, const char* path);
CQ_API bool cq_contextPrintPNG(CqContext* context, CqDiagram* diagram, const char* path);
CQ_API bool cq_contextPrintJPG(CqContext* context, CqDiagram* diagram, const char* path);
CQ_API bool cq_contextPrintSVG(CqContext* context, CqDiagram* diagram, const char* path);
CQ_API bool cq_contextPrintSnapshot(CqContext* context, CqDiagram* diagram, int width, int height,
                                    const char* path);

// Texts as images in memory, with a context made for that. Other contexts give
// false.

CQ_API CqContext* cq_contextCreateTextImage();
/// The host frees the image that comes back in `buffer`.
CQ_API bool cq_contextPrintTextImagePNG(CqContext* context, const std::string& text,
                                        CqTextProperty textProperty, CqColor backgroundColor, CqSize size,
                                        unsigned char** buffer, std::int64_t* length);
CQ_API bool cq_contextPrintTextImageJPG(CqContext* context, const std::string& text,
                                        CqTextProperty textProperty, CqColor backgroundColor, CqSize size,
                                        unsigned char** buffer, std::int64_t* length);
CQ_API bool cq_contextPrintTextImageSVG(CqContext* context, const std::string& text,
                                        CqTextProperty textProperty, CqColor backgroundColor, CqSize size,
                                        unsigned char** buffer, std::int64_t* length);
/// Null is fine.
CQ_API void cq_contextFreeTextImageBuffer(CqContext* context, unsigned char* buffer);
CQ_API void cq_contextFreeTextImage(CqContext* context);
}

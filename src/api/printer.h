#pragma once

#include "output/CqPrinter.h"

// Printing on a device, for hosts that call no members. The host adds the printer to
// a context and registers a callback with `cq_controlRegisterCallback`. Every function
// needs a living printer but for those that make or free one.

extern "C" {

/// The host frees it.
CQ_API CqPrinter* cq_printerCreate();
/// Null is fine.
CQ_API void cq_printerFree(CqPrinter* printer);

/// Announces the job with `CqMessage::PrintReady`, within which the host prints it.
/// Always true.
CQ_API bool cq_printerPrint(CqPrinter* printer, CqDiagram* diagram);
/// Prints the next page; call it until `hasMore` is false. False when the page could
/// not be printed. The last page ends the job: for copies, print all of it again, from
/// `cq_printerPrint` on.
CQ_API bool cq_printerPrintNext(CqPrinter* printer, CqDiagram* diagram, bool* hasMore);
}

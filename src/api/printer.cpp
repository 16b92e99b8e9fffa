/*
 * Lets hosts drive a `CqPrinter` through plain functions, which pass their arguments on unchecked,
 * so `hasMore` must point to a bool.
 */
#include "api/printer.h"

CqPrinter* cq_printerCreate()
{
    return new CqPrinter(CqPaintDestination::Printer);
}

void cq_printerFree(CqPrinter* printer)
{
    delete printer;
}

bool cq_printerPrint(CqPrinter* printer, CqDiagram* diagram)
{
    printer->forgetUnprintedJob();
    return printer->print(diagram);
}

bool cq_printerPrintNext(CqPrinter* printer, CqDiagram* diagram, bool* hasMore)
{
    return printer->printNext(diagram, *hasMore);
}

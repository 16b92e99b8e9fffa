#include "api/printer.h"

#include <gtest/gtest.h>

TEST(PrinterFunctions, workWithoutAHost)
{
    CqPrinter* const printer = cq_printerCreate();
    CqDiagram diagram;
    EXPECT_TRUE(cq_printerPrint(printer, &diagram));
    bool hasMore = true;
    EXPECT_FALSE(cq_printerPrintNext(printer, nullptr, &hasMore));
    EXPECT_FALSE(hasMore);
    cq_printerFree(printer);
    cq_printerFree(nullptr);
}

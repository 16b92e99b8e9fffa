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

    // A list job that the host has cancelled is no part of the next one; its own list is.
    CqDiagram other;
    printer->printMultiple({&diagram, &other});
    EXPECT_TRUE(cq_printerPrint(printer, &other));
    EXPECT_TRUE(printer->getDiagrams().empty());
    printer->getDiagrams() = {&diagram, &other};
    EXPECT_TRUE(cq_printerPrint(printer, &other));
    EXPECT_EQ(printer->getDiagrams().size(), 2u);
    cq_printerFree(printer);
    cq_printerFree(nullptr);
}

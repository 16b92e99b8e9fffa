#pragma once

#include "output/CqPrinter.h"

/// Writes a PDF file with one diagram on each page of the printer's paper, 150
/// diagram units to the inch. What doesn't fit the paper is cut off. The file holds the time
/// of its creation, so two of the same page differ.
class CQ_API CqPrinterPDF : public CqPrinter
{
public:
    explicit CqPrinterPDF(const std::string& path);

    /// False when anything failed, or when no diagram has an area.
    bool print(CqDiagram* diagram) override;

private:
    bool writeDocument();

    CqPrinterOutput m_output;
};

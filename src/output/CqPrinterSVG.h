#pragma once

#include "output/CqPrinter.h"

/// Writes the content of a diagram as an SVG drawing, one unit for each diagram unit.
class CQ_API CqPrinterSVG : public CqPrinter
{
public:
    explicit CqPrinterSVG(const std::string& path);
    /// Into the caller's variables, which must live until the printer has printed.
    CqPrinterSVG(unsigned char** buffer, std::int64_t* size);

    /// False when anything failed.
    bool print(CqDiagram* diagram) override;

private:
    CqPrinterOutput m_output;
};

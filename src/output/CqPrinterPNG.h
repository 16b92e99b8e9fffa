#pragma once

#include "output/CqPrinter.h"

/// Writes the content of a diagram as a PNG image, one pixel for each diagram unit.
class CQ_API CqPrinterPNG : public CqPrinter
{
public:
    explicit CqPrinterPNG(const std::string& path);
    /// Into the caller's variables, which must live until the printer has printed.
    CqPrinterPNG(unsigned char** buffer, std::int64_t* size);

    /// False when anything failed.
    bool print(CqDiagram* diagram) override;
    /// Writes the diagram that is set; for `print`.
    virtual bool render();

protected:
    CqPrinterOutput m_output;
};

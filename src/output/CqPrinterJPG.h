#pragma once

#include "output/CqPrinter.h"

/// Writes the content of a diagram as a JPEG image, one pixel for each diagram unit.
class CQ_API CqPrinterJPG : public CqPrinter
{
public:
    explicit CqPrinterJPG(const std::string& path);
    /// Into the caller's variables, which must live until the printer has printed.
    CqPrinterJPG(unsigned char** buffer, std::int64_t* size);

    /// False when anything failed.
    bool print(CqDiagram* diagram) override;

private:
    CqPrinterOutput m_output;
};

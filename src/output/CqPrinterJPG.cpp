/*
 * Makes the given diagram the current one and writes its content to the path or buffer chosen at
 * construction.
 */
#include "output/CqPrinterJPG.h"

CqPrinterJPG::CqPrinterJPG(const std::string& path) : CqPrinter(CqPaintDestination::Jpeg), m_output{path} {}

CqPrinterJPG::CqPrinterJPG(unsigned char** buffer, std::int64_t* size)
    : CqPrinter(CqPaintDestination::Jpeg), m_output{{}, buffer, size}
{
}

bool CqPrinterJPG::print(CqDiagram* diagram)
{
    setDiagram(diagram);
    return writeContent(m_output);
}

/*
 * Prints a diagram as SVG: makes it the current one, then writes its content to a path or the
 * caller's buffer.
 */
#include "output/CqPrinterSVG.h"

CqPrinterSVG::CqPrinterSVG(const std::string& path) : CqPrinter(CqPaintDestination::Svg), m_output{path} {}

CqPrinterSVG::CqPrinterSVG(unsigned char** buffer, std::int64_t* size)
    : CqPrinter(CqPaintDestination::Svg), m_output{{}, buffer, size}
{
}

bool CqPrinterSVG::print(CqDiagram* diagram)
{
    setDiagram(diagram);
    return writeContent(m_output);
}

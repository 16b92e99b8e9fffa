/*
 * Sets the diagram in `print`, then has `render` write the content of the current diagram to the
 * path or buffer chosen at construction.
 */
#include "output/CqPrinterPNG.h"

CqPrinterPNG::CqPrinterPNG(const std::string& path) : CqPrinter(CqPaintDestination::Png), m_output{path} {}

CqPrinterPNG::CqPrinterPNG(unsigned char** buffer, std::int64_t* size)
    : CqPrinter(CqPaintDestination::Png), m_output{{}, buffer, size}
{
}

bool CqPrinterPNG::print(CqDiagram* diagram)
{
    setDiagram(diagram);
    return render();
}

bool CqPrinterPNG::render()
{
    return writeContent(m_output);
}

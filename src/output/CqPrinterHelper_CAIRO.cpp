#include "output/CqPrinterHelper_CAIRO.h"

#include "foundation/CqFile.h"
#include "render/CqPaintConfig.h"

#include <cairo.h>

#include <cstdio>
#include <utility>

void CqPrinterHelper_CAIRO::customShowPage()
{
    if (cairo_t* const context = getPaintConfig()->cairo->context)
        cairo_show_page(context);
}

bool CqPrinterHelper_CAIRO::openFile(const std::string& path)
{
    std::FILE* const file = cqOpenFile(path, "wb");
    getPaintConfig()->target.file = file;
    return file != nullptr;
}

bool CqPrinterHelper_CAIRO::closeFile()
{
    std::FILE* const file = std::exchange(getPaintConfig()->target.file, nullptr);
    return !file || std::fclose(file) == 0;
}

bool CqPrinterHelper_CAIRO::openBuffer(unsigned char** buffer, std::int64_t* size)
{
    if (!buffer || !size)
        return false;
    *buffer = nullptr;
    *size = 0;
    getPaintConfig()->target.memory = {buffer, size};
    return true;
}

bool CqPrinterHelper_CAIRO::closeBuffer()
{
    getPaintConfig()->target.memory = {};
    return true;
}

/*
 * Puts a file or the caller's two variables into the target of the paint configuration, and takes
 * them out again on closing. Painting must lie between the two, since `hasFailed`, cleared when a
 * file is opened, decides what `closeFile` passes to the draft.
 */
#include "output/CqPrinterHelper_CAIRO.h"

#include "foundation/CqFileDraft.h"
#include "render/CqPaintConfig.h"

#include <cairo.h>

#include <utility>

void CqPrinterHelper_CAIRO::customShowPage()
{
    if (cairo_t* const context = getPaintConfig()->cairo->context)
        cairo_show_page(context);
}

bool CqPrinterHelper_CAIRO::openFile(const std::string& path)
{
    m_draft = std::make_shared<CqFileDraft>();
    getPaintConfig()->hasFailed = false; // of what the last pass has written
    getPaintConfig()->target.file = m_draft->open(path);
    return getPaintConfig()->target.file != nullptr;
}

bool CqPrinterHelper_CAIRO::closeFile()
{
    getPaintConfig()->target.file = nullptr;
    // Leaves `m_draft` null, so closing twice, or without a file, returns true.
    const std::shared_ptr<CqFileDraft> draft = std::exchange(m_draft, nullptr);
    return !draft || draft->close(!getPaintConfig()->hasFailed);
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

/*
 * Looks up, for a destination, the virtual functions that open and close it as a file or in
 * memory, and calls the one asked for. The public functions differ only in the column of the table
 * that they take; the derived class supplies the steps themselves. Opening and closing are looked
 * up separately and nothing is remembered between them, so both need the same destination.
 */
#include "output/CqPrinterHelper.h"

#include "output/CqPrinterHelper_CAIRO.h"

/// What opens and closes a destination; null where that is not possible.
struct CqPrinterHelper::Steps
{
    CqPaintDestination destination;
    bool (CqPrinterHelper::*openFile)(const std::string& path);
    bool (CqPrinterHelper::*closeFile)();
    bool (CqPrinterHelper::*openBuffer)(unsigned char** buffer, std::int64_t* size);
    bool (CqPrinterHelper::*closeBuffer)();
};

CqPrinterHelper::Steps CqPrinterHelper::stepsFor(CqPaintDestination destination)
{
    using Helper = CqPrinterHelper;
    // Pdf has no buffer steps: asking for a PDF in memory returns false and leaves the caller's
    // variables untouched.
    static constexpr Steps rows[] = {
        {CqPaintDestination::Pdf, &Helper::initPaintConfig_PDF, &Helper::finalizePaintConfig_PDF, nullptr,
         nullptr},
        {CqPaintDestination::Png, &Helper::initPaintConfig_PNG, &Helper::finalizePaintConfig_PNG,
         &Helper::initPaintConfig_ImageBuffer_PNG, &Helper::finalizePaintConfig_ImageBuffer_PNG},
        {CqPaintDestination::Svg, &Helper::initPaintConfig_SVG, &Helper::finalizePaintConfig_SVG,
         &Helper::initPaintConfig_ImageBuffer_SVG, &Helper::finalizePaintConfig_ImageBuffer_SVG},
        {CqPaintDestination::Jpeg, &Helper::initPaintConfig_JPG, &Helper::finalizePaintConfig_JPG,
         &Helper::initPaintConfig_ImageBuffer_JPG, &Helper::finalizePaintConfig_ImageBuffer_JPG},
    };
    for (const Steps& row : rows)
        if (row.destination == destination)
            return row;
    // With four null steps, each public function answers false for a destination that has no row.
    return {destination, nullptr, nullptr, nullptr, nullptr};
}

// Two packs, because a step takes `const std::string&` while the argument is deduced as
// `std::string`; a single pack would get conflicting types and not compile.
template<class... Parameters, class... Arguments>
bool CqPrinterHelper::run(bool (CqPrinterHelper::*step)(Parameters...), const Arguments&... arguments)
{
    return step && (this->*step)(arguments...);
}

bool CqPrinterHelper::initPaintConfig(CqPaintDestination destination, const std::string& path)
{
    return run(stepsFor(destination).openFile, path);
}

bool CqPrinterHelper::finalizePaintConfig(CqPaintDestination destination)
{
    return run(stepsFor(destination).closeFile);
}

bool CqPrinterHelper::initPaintConfig_ImageBuffer(CqPaintDestination destination, unsigned char** buffer,
                                                  std::int64_t* size)
{
    return run(stepsFor(destination).openBuffer, buffer, size);
}

bool CqPrinterHelper::finalizePaintConfig_ImageBuffer(CqPaintDestination destination)
{
    return run(stepsFor(destination).closeBuffer);
}

CqPrinterHelper* cqCreatePrinterHelper(CqPaintConfig* config)
{
    return new CqPrinterHelper_CAIRO(config);
}

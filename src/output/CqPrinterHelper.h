#pragma once

#include "foundation/CqExport.h"
#include "render/CqPaintTypes.h"

#include <cstdint>
#include <string>

struct CqPaintConfig;

/// Ties a paint configuration to its output: open it before `preparePaintConfig`,
/// and close it after `finishPaintConfig`, which still writes. False from any of
/// them means that the output is not to be trusted.
class CQ_API CqPrinterHelper
{
private:
    virtual bool initPaintConfig_PDF(const std::string& path) = 0;
    virtual bool finalizePaintConfig_PDF() = 0;
    virtual bool initPaintConfig_PNG(const std::string& path) = 0;
    virtual bool finalizePaintConfig_PNG() = 0;
    virtual bool initPaintConfig_SVG(const std::string& path) = 0;
    virtual bool finalizePaintConfig_SVG() = 0;
    virtual bool initPaintConfig_JPG(const std::string& path) = 0;
    virtual bool finalizePaintConfig_JPG() = 0;
    virtual bool initPaintConfig_ImageBuffer_PNG(unsigned char** buffer, std::int64_t* size) = 0;
    virtual bool finalizePaintConfig_ImageBuffer_PNG() = 0;
    virtual bool initPaintConfig_ImageBuffer_SVG(unsigned char** buffer, std::int64_t* size) = 0;
    virtual bool finalizePaintConfig_ImageBuffer_SVG() = 0;
    virtual bool initPaintConfig_ImageBuffer_JPG(unsigned char** buffer, std::int64_t* size) = 0;
    virtual bool finalizePaintConfig_ImageBuffer_JPG() = 0;
    virtual void customNewPage() = 0;
    virtual void customShowPage() = 0;

public:
    /// The configuration is not owned.
    explicit CqPrinterHelper(CqPaintConfig* config) : m_config(config) {}
    CqPrinterHelper(const CqPrinterHelper&) = default;
    CqPrinterHelper& operator=(const CqPrinterHelper&) = default;
    virtual ~CqPrinterHelper() = default;

    /// Documents and images; the path is UTF-8.
    virtual bool initPaintConfig(CqPaintDestination destination, const std::string& path);
    /// Closes the file. Harmless when there is none.
    virtual bool finalizePaintConfig(CqPaintDestination destination);
    /// Images and SVG, into the caller's variables. They start as null and 0 and must
    /// live until the output is closed.
    virtual bool initPaintConfig_ImageBuffer(CqPaintDestination destination, unsigned char** buffer,
                                             std::int64_t* size);
    virtual bool finalizePaintConfig_ImageBuffer(CqPaintDestination destination);

    // Pages of a document.

    virtual void newPage() { customNewPage(); }
    /// Ends the page.
    virtual void showPage() { customShowPage(); }

protected:
    CqPaintConfig* getPaintConfig() const { return m_config; }

private:
    struct Steps;
    static Steps stepsFor(CqPaintDestination destination);
    template<class... Parameters, class... Arguments>
    bool run(bool (CqPrinterHelper::*step)(Parameters...), const Arguments&... arguments);

    CqPaintConfig* m_config;
};

/// The caller owns it.
CQ_API CqPrinterHelper* cqCreatePrinterHelper(CqPaintConfig* config);

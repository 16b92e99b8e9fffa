/*
 * Leads the steps of each format to one of two pairs, `openFile` with `closeFile` or `openBuffer`
 * with `closeBuffer`, which differ by where the output goes and not by its format. The base class
 * picks the step, and between opening and closing the helper itself keeps only the draft of a
 * file.
 */
#pragma once

#include "output/CqPrinterHelper.h"

#include <memory>

// Declaring it is enough here: a `shared_ptr` gets its deleter where the draft is made.
class CqFileDraft;

/// Leaves the open output in the configuration, where the paint pass finds it. All
/// destinations are opened and closed alike.
class CQ_API CqPrinterHelper_CAIRO : public CqPrinterHelper
{
private:
    bool initPaintConfig_PDF(const std::string& path) override { return openFile(path); }
    bool finalizePaintConfig_PDF() override { return closeFile(); }
    bool initPaintConfig_PNG(const std::string& path) override { return openFile(path); }
    bool finalizePaintConfig_PNG() override { return closeFile(); }
    bool initPaintConfig_SVG(const std::string& path) override { return openFile(path); }
    bool finalizePaintConfig_SVG() override { return closeFile(); }
    bool initPaintConfig_JPG(const std::string& path) override { return openFile(path); }
    bool finalizePaintConfig_JPG() override { return closeFile(); }
    bool initPaintConfig_ImageBuffer_PNG(unsigned char** buffer, std::int64_t* size) override
    {
        return openBuffer(buffer, size);
    }
    bool finalizePaintConfig_ImageBuffer_PNG() override { return closeBuffer(); }
    bool initPaintConfig_ImageBuffer_SVG(unsigned char** buffer, std::int64_t* size) override
    {
        return openBuffer(buffer, size);
    }
    bool finalizePaintConfig_ImageBuffer_SVG() override { return closeBuffer(); }
    bool initPaintConfig_ImageBuffer_JPG(unsigned char** buffer, std::int64_t* size) override
    {
        return openBuffer(buffer, size);
    }
    bool finalizePaintConfig_ImageBuffer_JPG() override { return closeBuffer(); }
    /// The next page begins with whatever is drawn next.
    void customNewPage() override {}
    void customShowPage() override;

public:
    using CqPrinterHelper::CqPrinterHelper;

private:
    // Replaces the draft of an earlier file. False when there is no file to write to.
    bool openFile(const std::string& path);
    bool closeFile();
    // False if either pointer is null, before anything is changed.
    bool openBuffer(unsigned char** buffer, std::int64_t* size);
    bool closeBuffer();

    // Shared, so a copy of the helper refers to the same draft.
    std::shared_ptr<CqFileDraft> m_draft; ///< of the open file
};

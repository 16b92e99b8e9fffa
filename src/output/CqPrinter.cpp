#include "output/CqPrinter.h"

#include "foundation/CqFinally.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "foundation/CqSpace.h"
#include "host/CqContext.h"
#include "output/CqPrinterHelper.h"
#include "render/CqPaintConfig.h"
#include "render/CqPaintPass.h"
#include "render/CqScopedPainter.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <utility>

namespace
{

constexpr int printUseCase = 1;
constexpr double smallestZoomRatio = 0.001;
constexpr double largestZoomRatio = 999.999;
constexpr double paperDpi = 150.0; // of the pixels in which papers are measured
constexpr double millimetresPerInch = 25.4;

/// What two margins leave of a printable length, at most the paper's.
int usableLength(int paperLength, int printableLength, int dpi, double margin1, double margin2)
{
    const auto toPixels = [dpi](double margin) { return cqCeilToInt(margin * dpi / millimetresPerInch); };
    return std::min(cqCeilToInt(paperLength * static_cast<double>(dpi) / paperDpi),
                    printableLength - toPixels(margin1) - toPixels(margin2));
}

/// The part of the diagram that lies under `rect` of the surface.
CqRect underneath(CqControlRect rect, const CqPaintConfig& config)
{
    const auto convert = [&](int position, int offset) { return position / config.scale - offset; };
    const int left = cqFloorToInt(convert(rect.x, config.offset.x));
    const int top = cqFloorToInt(convert(rect.y, config.offset.y));
    return {left, top, cqCeilToInt(convert(rect.x + rect.width, config.offset.x)) - left,
            cqCeilToInt(convert(rect.y + rect.height, config.offset.y)) - top};
}

/// Paper has its own ground, maybe with a letterhead.
bool isOnPaper(const CqPaintConfig& config)
{
    return config.destination == CqPaintDestination::Printer || config.destination == CqPaintDestination::Pdf;
}

/// One pass over the surface of the configuration's destination.
bool runPass(CqPaintConfig& config, const std::function<bool()>& paintPages)
{
    const CqScopedPainter painter(&config);
    const CqFinally ended([&config] { cqAbandonPaintPass(config); });
    painter->preparePaintConfig();
    const bool isPainted = paintPages();
    painter->finishPaintConfig();
    config.hasFailed |= !isPainted; // nobody is to trust the file
    return !config.hasFailed;
}

} // namespace

void CqPrinterOutput::resetBuffer() const
{
    if (buffer)
        *buffer = nullptr;
    if (size)
        *size = 0;
}

/// While something is painted and written through the printer's paint configuration. The
/// host may delete the printer meanwhile.
class CqPrinter::Rendering
{
public:
    explicit Rendering(CqPrinter& printer) : m_printer(&printer), m_config(printer.m_paintConfig)
    {
        printer.m_isRendering = true;
    }
    ~Rendering()
    {
        if (CqPrinter* const printer = m_printer.get())
            printer->m_isRendering = false;
    }
    CqPaintConfig& config() const { return *m_config; }

private:
    CqAlive<CqPrinter> m_printer;
    std::shared_ptr<CqPaintConfig> m_config;
};

CqPrinter::CqPrinter(CqPaintDestination destination) : CqControl(false), m_paper("A4")
{
    m_paintConfig->destination = destination;
    activateUseCase(printUseCase);
}

CqPrinter::CqPrinter(const CqPrinter& other) : CqPrinter(other.m_paintConfig->destination)
{
    *this = other;
}

CqPrinter& CqPrinter::operator=(const CqPrinter& other)
{
    m_diagram = other.m_diagram;
    m_diagrams = other.m_diagrams;
    m_paper = other.m_paper;
    return *this;
}

CqPrinter::~CqPrinter() = default;

// Zoom.

bool CqPrinter::setZoomRatio(double zoomRatio, bool)
{
    if (!std::isfinite(zoomRatio) || zoomRatio <= 0.0)
        return false;
    m_zoomRatio = zoomRatio;
    return true;
}

bool CqPrinter::setZoomRatioWithScalingFactor(double zoomRatio, bool atCursor)
{
    return setZoomRatio(zoomRatio, atCursor);
}

double CqPrinter::getMaxZoomRatio()
{
    return largestZoomRatio;
}

double CqPrinter::getMaxZoomRatioWithScalingFactor()
{
    return largestZoomRatio;
}

double CqPrinter::getMinZoomRatio()
{
    return smallestZoomRatio;
}

double CqPrinter::getMinZoomRatioWithScalingFactor()
{
    return smallestZoomRatio;
}

// Painting.

void CqPrinter::paint(CqPaintConfig* config, CqControlRect rect)
{
    const CqScopedPainter painter(config);
    if (!painter->isPaintConfigValid())
        return;
    if (!isOnPaper(*config))
        CqControl::paint(config, rect);

    const CqAlive<CqDiagram> diagram = m_diagram;
    if (!diagram)
        return;
    const CqRect seen = cqIntersectionRect(diagram->getContentRect(), underneath(rect, *config));
    if (cqIsEmptyRect(seen))
        return;
    painter->saveState();
    painter->scale(config->scale, config->scale);
    painter->translate(config->offset.x, config->offset.y);
    diagram->layoutAtOnce(); // no window has done so for a diagram that none shows
    if (diagram)
        diagram->paint(config, CqSpace::translateRectToTarget(seen, nullptr, diagram->getSpace()));
    painter->restoreState();
}

bool CqPrinter::paintPage(CqPaintConfig& config, const Page& page)
{
    const CqAlive<CqPrinter> self(this);
    config.offset = page.offset;
    config.scale = page.scale;
    setDiagramOrigin(page.offset);
    if (self)
        paint(&config, {0, 0, page.size.width, page.size.height});
    return self && m_diagram;
}

// Files and buffers. The output comes as a copy: the printer that keeps it may die.

bool CqPrinter::write(CqSize size, CqPrinterOutput output, const PaintPages& paintPages)
{
    if (m_isRendering || !m_diagram || size.width < 1 || size.height < 1)
        return false;
    const Rendering rendering(*this);
    CqPaintConfig& config = rendering.config();
    config.cairo->surfaceWidth = size.width;
    config.cairo->surfaceHeight = size.height;

    const std::unique_ptr<CqPrinterHelper> helper(cqCreatePrinterHelper(&config));
    const bool isFile = !output.path.empty();
    const auto close = [&] {
        return isFile ? helper->finalizePaintConfig(config.destination)
                      : helper->finalizePaintConfig_ImageBuffer(config.destination);
    };
    const CqFinally closed(close); // once more does no harm
    const bool isOpen = isFile
        ? helper->initPaintConfig(config.destination, output.path)
        : helper->initPaintConfig_ImageBuffer(config.destination, output.buffer, output.size);
    const bool isPainted = isOpen && runPass(config, [&] { return paintPages(config, *helper); });
    if (const bool isClosed = close(); isPainted && isClosed)
        return true;
    if (isOpen && output.buffer) { // nobody would free half an image
        std::free(*output.buffer);
        output.resetBuffer();
    }
    return false;
}

bool CqPrinter::writePage(const Page& page, CqPrinterOutput output)
{
    return write(page.size, std::move(output),
                 [&](CqPaintConfig& config, CqPrinterHelper&) { return paintPage(config, page); });
}

bool CqPrinter::writeContent(CqPrinterOutput output)
{
    if (!m_isRendering) // or it is being written to
        output.resetBuffer();
    if (!m_diagram)
        return false;
    const CqRect content = m_diagram->getContentRect();
    return writePage({{content.width, content.height}, {-content.x, -content.y}}, std::move(output));
}

double CqPrinter::fit(CqSize size)
{
    const CqRect content = m_diagram ? m_diagram->getContentRect() : CqRect();
    if (cqIsEmptyRect(content) || size.width < 1 || size.height < 1)
        return 0.0;
    return std::min(static_cast<double>(size.height) / content.height,
                    static_cast<double>(size.width) / content.width);
}

// The diagrams and the context.

bool CqPrinter::showInContext(CqDiagram* diagram)
{
    if (!m_context)
        return true;
    const CqAlive<CqPrinter> self(this);
    m_context->setActiveDiagram(this, diagram);
    return self && m_context;
}

bool CqPrinter::activate(CqDiagram* diagram)
{
    setDiagram(diagram);
    return diagram && showInContext(diagram) && m_diagram;
}

void CqPrinter::beginJob()
{
    // What an earlier job has left unprinted may have died, so its notes stay.
    for (CqDiagram* const diagram : m_diagrams)
        m_listed.try_emplace(diagram, diagram);
}

void CqPrinter::endJob()
{
    m_listed.clear();
    showInContext(nullptr);
}

CqDiagram* CqPrinter::diagramOfPage(int page)
{
    if (page < 1 || page > static_cast<int>(m_diagrams.size()))
        return nullptr;
    CqDiagram* const diagram = m_diagrams[static_cast<std::size_t>(page - 1)];
    const auto listed = m_listed.find(diagram);
    return listed == m_listed.end() ? diagram : listed->second.get();
}

// Pages.

int CqPrinter::obtainTotalNumOfPage(CqDiagram* diagram, double, double, double, double)
{
    if (obtainIsPrintMultipleDiagrams())
        return static_cast<int>(m_diagrams.size());
    return diagram ? 1 : 0;
}

CqControlRect CqPrinter::obtainRectOfPage(CqDiagram* diagram, int page, int dpi, int printableWidth,
                                          int printableHeight, double horizontalMargin1,
                                          double horizontalMargin2, double verticalMargin1,
                                          double verticalMargin2)
{
    const int pages =
        obtainTotalNumOfPage(diagram, horizontalMargin1, horizontalMargin2, verticalMargin1, verticalMargin2);
    if (page < 1 || page > pages)
        return {};
    const CqSize paper = m_paper.getSize();
    return {0, 0, usableLength(paper.width, printableWidth, dpi, horizontalMargin1, horizontalMargin2),
            usableLength(paper.height, printableHeight, dpi, verticalMargin1, verticalMargin2)};
}

// A job on a device, which the host runs.

CqPrintConfig_WIN CqPrinter::askSettings()
{
    CqPrintConfig_WIN settings;
    doCallback(CqMessage::PrintSettings, cqToParameter(&settings), 0);
    return settings;
}

int CqPrinter::countPages(const CqPrintConfig_WIN& settings, CqDiagram* diagram)
{
    return obtainTotalNumOfPage(diagram, settings.horizontalMargins[0], settings.horizontalMargins[1],
                                settings.verticalMargins[0], settings.verticalMargins[1]);
}

bool CqPrinter::print(CqDiagram* diagram)
{
    const CqAlive<CqPrinter> self(this);
    const CqAlive<CqDiagram> printed(diagram);
    beginJob();
    const CqPrintConfig_WIN settings = askSettings();
    if (!self)
        return true;
    CqPrintReadyParam job{printed.get(), countPages(settings, printed.get()), m_paper.getPaperOrientation()};
    doCallback(CqMessage::PrintReady, cqToParameter(this), cqToParameter(&job));
    return true;
}

bool CqPrinter::printNext(CqDiagram* diagram, bool& hasMore)
{
    hasMore = false;
    const CqAlive<CqPrinter> self(this);
    CqAlive<CqDiagram> printed(diagram);
    if (obtainIsPrintMultipleDiagrams()) {
        const int page = askSettings().page;
        if (!self)
            return false;
        if (page >= 1 && page <= static_cast<int>(m_diagrams.size()))
            printed = diagramOfPage(page);
    }
    const CqFinally ended([&] {
        if (!self) {
            hasMore = false;
        } else if (!hasMore) {
            setDiagram(nullptr);
            m_diagrams.clear();
            endJob();
        }
    });
    return activate(printed.get()) && printWithPainter(hasMore);
}

bool CqPrinter::printWithPainter(bool& hasMore)
{
    hasMore = false;
    if (m_context && m_context->isUpdating(this))
        return false;
    if (m_paintConfig->destination != CqPaintDestination::Printer)
        return true;
    const CqAlive<CqPrinter> self(this);
    const CqPrintConfig_WIN settings = askSettings();
    if (!self || !m_diagram)
        return false;
    const int pages = countPages(settings, m_diagram.get());
    if (settings.page < 1 || settings.page > pages)
        return false;
    hasMore = settings.page < pages;
    return printPage(settings);
}

bool CqPrinter::printPage(const CqPrintConfig_WIN& settings)
{
    const CqControlRect rect = obtainRectOfPage(m_diagram.get(), settings.page, settings.dpi,
                                                settings.printableWidth, settings.printableHeight,
                                                settings.horizontalMargins[0], settings.horizontalMargins[1],
                                                settings.verticalMargins[0], settings.verticalMargins[1]);
    const CqSize size(rect.width, rect.height);
    const double scale = fit(size);
    if (m_isRendering || !setZoomRatio(scale, false))
        return false;
    const CqRect content = m_diagram->getContentRect();
    const Rendering rendering(*this);
    CqPaintConfig& config = rendering.config();
    config.target.targetContext = settings.hdc;
    return runPass(config, [&] { return paintPage(config, {size, {-content.x, -content.y}, scale}); });
}

// Other ways to start.

bool CqPrinter::printSingle(CqDiagram* diagram)
{
    m_diagrams.clear();
    return print(diagram);
}

bool CqPrinter::printMultiple(std::vector<CqDiagram*> diagrams)
{
    if (diagrams.empty())
        return false;
    m_diagrams = std::move(diagrams);
    m_jobDiagrams = m_diagrams;
    m_listed.clear();
    return print(m_diagrams.front());
}

void CqPrinter::forgetUnprintedJob()
{
    if (m_diagrams == std::exchange(m_jobDiagrams, {}))
        m_diagrams.clear();
}

bool CqPrinter::printRect(CqDiagram* diagram, CqControlRect rect)
{
    setDiagram(diagram);
    return printWithPainter(rect);
}

bool CqPrinter::printRect(int index, CqControlRect rect)
{
    CqDiagram* const diagram = diagramOfPage(index);
    return diagram && printRect(diagram, rect);
}

#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqPrintConfig.h"
#include "foundation/CqSize.h"
#include "host/CqControl.h"
#include "host/CqDiagram.h"
#include "output/CqPaper.h"
#include "render/CqPaintTypes.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

class CqPrinterHelper;

/// Where an output goes: to a file or, without a path, into the caller's two
/// variables. The buffer is the caller's, who frees it with
/// `cq_contextFreeTextImageBuffer`.
struct CqPrinterOutput
{
    std::string path; ///< UTF-8
    unsigned char** buffer = nullptr;
    std::int64_t* size = nullptr;

    /// Null and 0: a host may use its variables again.
    void resetBuffer() const;
};

/// A control that shows its diagram on paper or in a file in place of a window.
///
/// This class prints on a device together with the host: `print` tells the host
/// what there is to print; the host then starts its job and calls `printNext` for
/// each page, with a device context that it hands over when asked. The diagram's
/// content is scaled to fit the page. The derived classes write a whole document at
/// once.
///
/// Printers lay out what they paint, with or without a context. Diagrams stay their owner's; one
/// that dies meanwhile, or the death of the printer itself, ends the output with false. What the
/// host throws comes through, and a former file stays.
class CQ_API CqPrinter : public CqControl
{
public:
    explicit CqPrinter(CqPaintDestination destination);
    /// Takes over diagram, diagrams and paper; as a control the copy is a new one.
    CqPrinter(const CqPrinter& other);
    CqPrinter& operator=(const CqPrinter& other);
    ~CqPrinter() override;

    void screenDidResize() override {}

    // Any finite ratio above 0 is accepted, also beyond the limits. There is no
    // scaling factor.

    bool setZoomRatio(double zoomRatio, bool) override;
    bool setZoomRatioWithScalingFactor(double zoomRatio, bool) override;
    double getMaxZoomRatio() override;
    double getMaxZoomRatioWithScalingFactor() override;
    double getMinZoomRatio() override;
    double getMinZoomRatioWithScalingFactor() override;
    double getZoomRatio() override { return m_zoomRatio; }
    double getZoomRatioWithScalingFactor() override { return m_zoomRatio; }

    void paintWin32(HWND, HDC) override {}
    void paintWin32(HWND) override {}
    /// Paints what of the diagram's content lies within `rect`, as offset and scale
    /// of the configuration place it.
    void paint(CqPaintConfig* config, CqControlRect rect) override;

    void mouseDown(CqEvent) override {}
    void mouseMove(CqEvent) override {}
    void mouseUp(CqEvent) override {}
    void mouseEnter(CqEvent) override {}
    void mouseLeave(CqEvent) override {}
    void mouseWheel(CqEvent) override {}
    void mouseDoubleClick(CqEvent) override {}
    void mouseDragging(CqEvent) override {}
    void mouseDrop(CqEvent) override {}
    void keyDown(CqEvent) override {}
    void keyUp(CqEvent) override {}
    void controlSize(CqEvent) override {}
    void gainedFocus(CqEvent) override {}
    void lostFocus(CqEvent) override {}

private:
    /// For printing a part of the diagram; prints nothing.
    virtual bool printWithPainter(CqControlRect) { return true; }
    /// Prints the page that the host asks for; `hasMore` tells whether others follow.
    virtual bool printWithPainter(bool& hasMore);

public:
    /// Whether there is a list of diagrams, each a page, in place of a single one.
    virtual bool obtainIsPrintMultipleDiagrams() { return !m_diagrams.empty(); }
    virtual int obtainTotalNumOfPage(CqDiagram* diagram, double horizontalMargin1, double horizontalMargin2,
                                     double verticalMargin1, double verticalMargin2);
    /// The paper in device pixels, as far as it lies within the margins. It starts at
    /// (0, 0); all zero for a page that there isn't. The first page is 1, lengths are
    /// in device pixels, margins in millimetres.
    virtual CqControlRect obtainRectOfPage(CqDiagram* diagram, int page, int dpi, int printableWidth,
                                           int printableHeight, double horizontalMargin1,
                                           double horizontalMargin2, double verticalMargin1,
                                           double verticalMargin2);
    /// Announces the job to the host, which prints it within this call. Always true:
    /// how the job went is the host's to know.
    virtual bool print(CqDiagram* diagram);

    /// Prints the next page of the job that the host runs: the given diagram or,
    /// when there is a list, the one on the page that the host names. False when the
    /// page could not be printed. The last page ends the job, also when the host throws.
    bool printNext(CqDiagram* diagram, bool& hasMore);
    /// Forgets the list first.
    bool printSingle(CqDiagram* diagram);
    /// One diagram on each page. False without any.
    bool printMultiple(std::vector<CqDiagram*> diagrams);
    bool printRect(CqDiagram* diagram, CqControlRect rect);
    /// Drops the list of a `printMultiple` that the host hasn't printed; its own in
    /// `getDiagrams` stays.
    void forgetUnprintedJob();
    /// The diagram at `index` of the list, from 1 on; false when there is none.
    bool printRect(int index, CqControlRect rect);

    /// What is being printed; null when it has died.
    CqDiagram* getDiagram() const { return m_diagram.get(); }
    void setDiagram(CqDiagram* diagram) { m_diagram = diagram; }
    std::vector<CqDiagram*>& getDiagrams() { return m_diagrams; }
    CqPaper getPaper() const { return m_paper; }
    void setPaper(CqPaper paper) { m_paper = paper; }

protected:
    /// A surface, and how the diagram lies on it.
    struct Page
    {
        CqSize size;        ///< pixels, or points of a document
        CqPoint offset;     ///< moves the diagram, in its own units
        double scale = 1.0; ///< surface units for one of the diagram
    };
    /// Paints into an open output. False when a page could not be painted.
    using PaintPages = std::function<bool(CqPaintConfig&, CqPrinterHelper&)>;

    /// Opens the output, paints and closes it. False when anything failed; without a
    /// diagram or an area to paint on, nothing is opened.
    bool write(CqSize size, CqPrinterOutput output, const PaintPages& paintPages);
    /// A single page.
    bool writePage(const Page& page, CqPrinterOutput output);
    /// An image as large as the diagram's content.
    bool writeContent(CqPrinterOutput output);

    /// The largest scale at which the diagram's content fits; 0 when that or the size
    /// is empty.
    double fit(CqSize size);
    /// False when the printer or its diagram has died.
    bool paintPage(CqPaintConfig& config, const Page& page);

    /// Prints the diagram from here on and has the context show it here. False without
    /// one, and when the printer, the diagram or the context has died meanwhile.
    bool activate(CqDiagram* diagram);

    /// Notes the list, of which the host may delete diagrams before their page comes.
    void beginJob();
    /// The context shows nothing here any more.
    void endJob();
    /// Of the list, from 1 on; null when it has died since the job began or there is
    /// none.
    CqDiagram* diagramOfPage(int page);

private:
    class Rendering;

    bool showInContext(CqDiagram* diagram);
    CqPrintConfig_WIN askSettings();
    int countPages(const CqPrintConfig_WIN& settings, CqDiagram* diagram);
    bool printPage(const CqPrintConfig_WIN& settings);

    CqAlive<CqDiagram> m_diagram;
    std::vector<CqDiagram*> m_diagrams;
    CqPaper m_paper;
    std::map<CqDiagram*, CqAlive<CqDiagram>> m_listed; ///< since the job began
    bool m_isRendering = false;
    std::vector<CqDiagram*> m_jobDiagrams; ///< the list that `printMultiple` got
};

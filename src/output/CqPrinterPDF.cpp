/*
 * Prints a job page by page into one document: `print` activates the first diagram, then
 * `writeDocument` counts the pages and activates the diagram of each later page before painting
 * it. The first page that can't be activated or painted ends the output with false.
 */
#include "output/CqPrinterPDF.h"

#include "foundation/CqFinally.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "output/CqPrinterHelper.h"

namespace
{

constexpr double scale = 72.0 / 150.0; // points for each pixel of a paper, which are also the diagram's units

} // namespace

CqPrinterPDF::CqPrinterPDF(const std::string& path) : CqPrinter(CqPaintDestination::Pdf), m_output{path} {}

bool CqPrinterPDF::print(CqDiagram* diagram)
{
    // The printer may die during the job; `endJob` must not run on it then.
    const CqAlive<CqPrinter> self(this);
    const CqFinally ended([&] {
        if (self)
            endJob();
    });
    beginJob();
    return activate(diagram) && writeDocument();
}

bool CqPrinterPDF::writeDocument()
{
    const int pages = obtainTotalNumOfPage(getDiagram(), 0, 0, 0, 0);
    const CqSize paper = getPaper().getSize();
    // Rounded up to whole points: a paper 1240 pixels wide gives 595.2, hence 596.
    const CqSize size(cqCeilToInt(paper.width * scale), cqCeilToInt(paper.height * scale));
    bool hasArea = false; // or the whole document would be blank
    return write(size, m_output, [&](CqPaintConfig& config, CqPrinterHelper& helper) {
        for (int page = 1; page <= pages; ++page) {
            if (page > 1) {
                helper.newPage();
                if (!activate(diagramOfPage(page)))
                    return false;
            }
            // Negated below, the content's corner moves to the corner of the page.
            const CqRect content = getDiagram()->getContentRect();
            hasArea |= !cqIsEmptyRect(content);
            setZoomRatio(scale, false);
            if (!paintPage(config, {size, {-content.x, -content.y}, scale}))
                return false;
            helper.showPage();
        }
        return hasArea;
    });
}

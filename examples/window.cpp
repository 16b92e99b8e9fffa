/*
 * Shows a diagram of hand-made bars in a window that is too small for it, drives the window with
 * pointer, wheel and keys, and saves a picture after each stage. fill() puts Bar nodes on the
 * page, showMenu() opens a context menu over them, and printOnDevice() sends the same diagram to a
 * memory page through PrintJob's callback. The stages build on each other: scroll position, zoom
 * and pointer carry over from one to the next until showMenu resets the zoom.
 */
#include "Gallery.h"
#include "HostWindow.h"

#include <cstdio>
#include <memory>

namespace
{

/// A bar with a tooltip: what a host's own node looks like.
class Bar : public CqRectangle, public CqHintDelegate
{
public:
    // CqRectangle comes first among the bases, so it is already built when the hint delegate
    // receives `this`; the name and the value are not set yet at that moment.
    Bar(std::string name, int value) : CqHintDelegate(this), m_name(std::move(name)), m_value(value)
    {
        setColor({90, 160, 215});
        setHighlightable(true);
        setHighlightColor({240, 160, 70});
    }

    // Builds the hint anew on each move, so it follows the pointer, and then leaves the event to
    // the rectangle.
    bool customMouseMove(CqEvent event, bool& route) override
    {
        CqHintInfo info(true);
        info.title = m_name;
        info.addRow(getColor(), CqSymbolStyle::Rectangle, "Value", cqToString(m_value));
        // Whole-number division drops the rest: a value of 93 gives 23%.
        info.addRow("Share", cqToString(m_value / 4) + "%");
        showHint(event.getMousePoint(), &event, &info);
        return CqRectangle::customMouseMove(event, route);
    }
    bool customMouseLeave(CqEvent event, bool& route) override
    {
        // Takes down what customMouseMove has put up.
        hideHint();
        return CqRectangle::customMouseLeave(event, route);
    }

private:
    std::string m_name;
    int m_value;
};

/// Prints on a device: the library tells when it is ready, then the host goes through
/// the pages.
struct PrintJob
{
    // Made with the job but not freed by it; printOnDevice deletes it after the picture is
    // written.
    HDC page = CqDesktop::createPage(800, 600);
    bool isPrinted = false;

    // userData is the address given at registration, so the job must stay where it is while the
    // printer can still call. What wParam and lParam point to depends on the message.
    static void answer(std::uint64_t userData, CqMessage message, std::uint64_t wParam, std::uint64_t lParam)
    {
        auto* const job = reinterpret_cast<PrintJob*>(userData);
        if (message == CqMessage::PrintSettings) {
            auto* const settings = reinterpret_cast<CqPrintConfig_WIN*>(wParam);
            settings->dpi = 100;
            settings->hdc = job->page;
            // The size of the page created above; both have to change together.
            settings->printableWidth = 800;
            settings->printableHeight = 600;
            settings->page = 1;
        } else if (message == CqMessage::PrintReady) {
            // Starts as true so that at least one page is asked for; cq_printerPrintNext then
            // clears it to end the loop.
            bool hasMore = true;
            auto* const ready = reinterpret_cast<CqPrintReadyParam*>(lParam);
            while (hasMore)
                job->isPrinted =
                    cq_printerPrintNext(reinterpret_cast<CqPrinter*>(wParam), ready->diagram, &hasMore);
        }
    }
};

void fill(Page& page)
{
    for (int i = 0; i < 24; ++i) {
        // Multiplied first, then the remainder, then 40 added: values stay between 40 and 299. For
        // i = 5, 265 % 260 is 5 and the value 45.
        const int value = 40 + i * 53 % 260;
        const std::string name = "Month " + cqToString(i + 1);
        // Top and height add up to 340, so all bars stand on one line. The last one ends at 1109,
        // far outside a window 520 wide.
        page.add(new Bar(name, value), {40 + i * 45, 340 - value, 34, value});
        page.caption(cqToString(value), 42 + i * 45, 322 - value, 34);
    }
    page.caption("A diagram that is wider than its window: scroll, zoom, hover and right-click", 40, 360,
                 600);
}

void showMenu(Page& page, HostWindow& window)
{
    const struct
    {
        const char* label;
        int indent;
        bool hasTick;
    } rows[] = {{"Sort", 0, false},
                {"Ascending", 1, true},
                {"Descending", 1, false},
                {"Show values", 0, true},
                {"Copy", 0, false}};
    CqChartToolboxMenuContext entries;
    for (const auto& row : rows) {
        auto* const entry = new CqChartToolboxMenuContextAction;
        entry->setLabel(row.label);
        entry->setShowLabel(true);
        // The indent alone makes "Ascending" and "Descending" entries below "Sort".
        entry->setIndent(row.indent);
        entry->setShowIcon(row.hasTick);
        entries.addAction(entry);
    }
    auto actions = entries.getActions();
    CqMenu menu;
    menu.prepareMenu(actions);
    page.diagram().registerGlobalContextMenuEventDiagram();
    // The window arrives here zoomed by the wheel, and the pointer positions below count on the
    // normal size.
    cq_viewZoomReset(window.view());
    CqPoint point;
    cq_controlSpaceToDiagramSpacePoint(window.view(), {120, 90}, &point);
    page.diagram().getGlobalContextMenuEventDiagram()->show(point, window.view(), &menu, true, {});
    CqDesktop::movePointer(150, 105); // onto the first row, which opens its sub menu
    CqDesktop::movePointer(152, 106);
    window.save("menu");
    // Has to come before the end of the function, as the menu shown is a local object.
    page.diagram().unregisterGlobalContextMenuEventDiagram();
}

void printOnDevice(Page& page)
{
    PrintJob job;
    CqPrinter* const printer = cq_printerCreate();
    // Registered before printing starts, because the answers to its messages supply the device and
    // do the printing.
    cq_controlRegisterCallback(printer, &job, PrintJob::answer);
    cq_contextAddControl(&page.context(), printer);
    cq_contextPrint(&page.context(), &page.diagram(), CqPaper("A4", CqPaperOrientation::Landscape));
    // Relies on the callback having run by the time cq_contextPrint returns. Without a printed
    // page no picture is written and the line below reports a failure.
    const bool isWritten = job.isPrinted && CqDesktop::writePng(job.page, "out/window-printer.png");
    std::printf("%s out/window-printer.png\n", isWritten ? "wrote" : "FAILED to write");
    // Taken out of the context before it is freed, so that the context isn't left with a dead
    // control.
    cq_contextRemoveControl(&page.context(), printer);
    cq_printerFree(printer);
    DeleteDC(job.page);
}

} // namespace

void showWindow()
{
    Page page("window", {1140, 400});
    fill(page);
    page.diagram().setZoomMode(CqZoomMode::KeepCursor);
    {
        // The inner block closes both windows before the page is saved and printed.
        HostWindow window(&page.context(), &page.diagram(), 520, 330);
        window.save("opened");

        CqDesktop::movePointer(300, 200);
        CqDesktop::tiltWheel(120);
        CqDesktop::turnWheel(-120);
        window.save("scrolled");

        CqDesktop::pressKey(VK_CONTROL);
        CqDesktop::turnWheel(120);
        CqDesktop::turnWheel(120);
        // Left down, the key would also count for the hover and the menu that follow.
        CqDesktop::releaseKey(VK_CONTROL);
        window.save("zoomed");

        window.hover("hint", 302, 230);
        showMenu(page, window);

        constexpr int previewUseCase = 3;
        HostWindow preview(&page.context(), &page.diagram(), 300, 200, previewUseCase);
        preview.save("preview");
    }
    page.saveInAllFormats();
    page.context().printSnapshot(&page.diagram(), 300, 120, "out/window-snapshot.png");
    printOnDevice(page);
}

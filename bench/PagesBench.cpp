/*
 * Times pages of deeply nested nodes and the start of a whole process. Events go through the
 * desktop to two windows, one with a small tree and one with a large one; trees are also made and
 * deleted without a window, and their memory is counted. For the process, runProcess() starts this
 * same executable with a word that benchProcess() turns into a chart or into plain cairo
 * rectangles, both written to the same picture.
 */
#include "Bench.h"

#include "SampleAxisProvider.h"

#include "chart/CqChartLabel.h"
#include "charts/bar/CqBarChart.h"
#include "host/ViewWindow.h"

#include <cairo.h>
#include <cstdio>
#include <cstdlib>
#include <malloc.h>
#include <memory>
#include <unistd.h>

namespace
{

constexpr int pageSize = 600;
constexpr int depth = 8;

/// Nodes within nodes, as pages are: the children of each share its area.
void grow(CqObject& node, CqSize size, int levels, int fanOut)
{
    // Ends at levels 0. Eight levels give 510 nodes for a fan-out of 2, 9,840 for 3 and 87,380 for
    // 4, which the names of the measurements round.
    for (int i = 0; levels > 0 && i < fanOut; ++i) {
        auto child = std::make_unique<CqObject>();
        child->setRect({i * size.width / fanOut, 0, size.width / fanOut, size.height});
        // Almost transparent, so the nodes beneath still show through and count in painting.
        child->setBackgroundColor({i * 60 % 256, levels * 30, 200, 0.1});
        grow(*child, {size.height, size.width / fanOut}, levels - 1, fanOut);
        // The subtree is complete before it is attached; from here on node owns the child.
        node.addChild(child.release());
    }
}

/// A window that shows a corner of a nested page.
class NestedPage
{
public:
    NestedPage(int fanOut, int left) : m_left(left)
    {
        CqDesktop::moveWindow(m_host.window, left, 0);
        // Twice as high as the window, so a part of the page is always out of view.
        m_page->setRect({0, 0, pageSize, 2 * pageSize});
        grow(*m_page, {pageSize, 2 * pageSize}, depth, fanOut);
        m_context.addDiagram(m_page);
        m_context.addControl(&m_view);
        m_context.setActiveDiagram(&m_view, m_page);
        CqDesktop::run();
        // One more on top, which is what changes.
        m_page->addChild(m_changing);
        m_changing->setRect({20, 20, 10, 10});
        m_page->repaint();
        CqDesktop::run();
    }

    void hover()
    {
        // Both places lie within m_changing, which covers 20 to 30 each way, and they take turns,
        // so the pointer really moves on each call.
        CqDesktop::movePointer(m_left + (alternate() ? 22 : 25), 25);
        CqDesktop::run();
    }
    void drag()
    {
        CqDesktop::movePointer(m_left + 22, 25);
        CqDesktop::press();
        CqDesktop::movePointer(m_left + 24, 26);
        CqDesktop::release();
        CqDesktop::run();
    }
    void click()
    {
        CqDesktop::movePointer(m_left + 22, 25);
        CqDesktop::click();
        CqDesktop::run();
    }
    void change()
    {
        // Takes turns between two colours, so each repaint has something new to show.
        m_changing->setBackgroundColor({alternate() ? 250 : 150, 0, 0});
        m_changing->repaint();
        CqDesktop::run();
    }

private:
    bool alternate() { return m_isOdd = !m_isOdd; }

    CqContext m_context;
    CqView m_view;
    ViewWindow m_host{&m_view, pageSize, pageSize};
    CqDiagram* m_page = new CqDiagram; ///< the context's
    CqObject* m_changing = new CqObject;
    const int m_left;
    bool m_isOdd = false;
};

void measureEvents()
{
    // The second window starts where the first one ends, so each gets its own pointer events.
    NestedPage small(2, 0), large(4, pageSize);
    const struct
    {
        const char* name;
        void (NestedPage::*act)();
    } steps[] = {{"hover over 90,000 nested nodes, beside 500", &NestedPage::hover},
                 {"drag over them", &NestedPage::drag},
                 {"click on them", &NestedPage::click},
                 {"change one of them", &NestedPage::change}};
    for (const auto& step : steps) {
        // Turns an action into a closure that does it 20 times. The page is captured by reference
        // and has to outlive the measurement.
        const auto often = [act = step.act](NestedPage& page) {
            return [act, &page] {
                for (int i = 0; i < 20; ++i)
                    (page.*act)();
            };
        };
        measure({step.name, often(large), often(small), 2.0});
    }
}

void measureNodes()
{
    const auto make = [](int fanOut) {
        auto root = std::make_unique<CqObject>();
        grow(*root, {pageSize, pageSize}, depth, fanOut);
        return root;
    };
    // The tree that make() returns is dropped at once, so deleting it is timed too.
    measure({"make and delete 90,000 nested nodes, beside 10,000", [&] { make(4); }, [&] { make(3); }, 10.0});
    // Bytes that malloc has handed out. They are read before the tree is made and again while root
    // still holds it.
    const std::size_t before = mallinfo2().uordblks;
    const auto root = make(4);
    // The sum of 4 to the power of 0 up to 8, 87,381, with the root included. It has to follow the
    // depth and the fan-out above.
    constexpr int count = (4 * 4 * 4 * 4 * 4 * 4 * 4 * 4 * 4 - 1) / 3;
    std::printf("%-62s %10zu\n", "  bytes for each node", (mallinfo2().uordblks - before) / count);
}

// A whole process, from its start to a picture of 50 bars with labels.

constexpr const char* picturePath = "/tmp/cq_bench_picture.png";

int writeChart()
{
    SampleAxisTable table;
    SampleAxisTable::Value value;
    for (int i = 0; i < 50; ++i) {
        table.categories.push_back("Product " + std::to_string(i));
        // From 1 to 99 in a mixed order: 15 gives 105 % 100 + 1 = 6.
        value.data.push_back({i * 7 % 100 + 1.0});
    }
    table.values = {value};
    SampleAxisProvider provider(table);
    CqContext context;
    auto* const page = new CqDiagram(&context);
    context.addDiagram(page);
    page->setRect({0, 0, 1600, 600});
    auto* const chart = new CqBarChart;
    page->addChild(chart);
    chart->setRect({0, 0, 1600, 600});
    chart->setDataProvider(&provider);
    chart->prepareData();
    chart->updateValue("m_useAllBarSelection", true);
    chart->reloadData();
    // The exit status is how runProcess() learns of a failure.
    return context.printPNG(page, picturePath) ? EXIT_SUCCESS : EXIT_FAILURE;
}

int writeRectangles()
{
    cairo_surface_t* const surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, 1600, 600);
    cairo_t* const drawing = cairo_create(surface);
    cairo_select_font_face(drawing, "Open Sans", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(drawing, 13);
    for (int i = 0; i < 50; ++i) {
        // The same values as in writeChart(), five pixels for each unit: bar 14 has 99 and is 495
        // high, so its top is at 25 and its upper text at 20.
        const int height = (i * 7 % 100 + 1) * 5;
        cairo_set_source_rgb(drawing, 0.3, 0.7, 0.9);
        cairo_rectangle(drawing, 50 + 31 * i, 520 - height, 25, height);
        cairo_fill(drawing);
        // Two texts for each bar, one just above it and one below the base line at 520.
        for (const int y : {515 - height, 540}) {
            cairo_move_to(drawing, 50 + 31 * i, y);
            cairo_show_text(drawing, std::to_string(i).c_str());
        }
    }
    const bool isWritten = cairo_surface_write_to_png(surface, picturePath) == CAIRO_STATUS_SUCCESS;
    cairo_destroy(drawing);
    cairo_surface_destroy(surface);
    return isWritten ? EXIT_SUCCESS : EXIT_FAILURE;
}

/// This program again.
void runProcess(const char* what)
{
    // The process number is spelled out because /proc/self would mean the shell that std::system
    // starts. The word goes into the command as it is, so it must be a plain one.
    if (std::system(("/proc/" + std::to_string(getpid()) + "/exe " + what).c_str()) != 0)
        std::printf("FAILED to draw with %s\n", what);
}

} // namespace

int benchProcess(const std::string& what)
{
    // Any word but "chart" draws the rectangles.
    return what == "chart" ? writeChart() : writeRectangles();
}

void benchPages()
{
    measureEvents();
    measureNodes();
    measure({"a process that writes a picture of 50 bars with labels", [] { runProcess("chart"); },
             [] { runProcess("rectangles"); }, 2.0});
}

/*
 * Checks that painting in parts gives the same picture as painting everything. play alternates a
 * few random steps with a look, which closes the open update brackets, lets the desktop paint, and
 * compares each window's pixels with those after a full repaint. Pages, windows and brackets carry
 * over from one round to the next, so later looks judge a longer history. The context holds the
 * pages and the World keeps the context and the windows, so nothing is freed here.
 */
#pragma once

#include "Hosts.h"

#include "output/CqPrinterPNG.h"
#include "widgets/CqLabel.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include <cairo.h>

/// A host that does as it is told to, with several windows on a few pages. Whatever it holds back, exports
/// or switches: afterwards each window shows what painting it anew gives.
class Showroom
{
public:
    explicit Showroom(World& world) : m_dice(world.dice), m_context(world.keep(new CqContext))
    {
        for (int i = 0; i < 3; ++i) {
            CqDiagram* const page = m_pages.emplace_back(new CqDiagram(m_context));
            page->setRect({0, 0, m_dice.between(50, 900), m_dice.between(50, 700)});
            m_context->addDiagram(page);
            // Each page starts with a label, so even the first look has something to compare.
            addNode(*page);
        }
        for (int i = 0; i < 3; ++i) {
            Window* const window = m_windows.emplace_back(world.keep(new Window));
            m_context->addControl(window);
            // The pages have to exist by now. Each window draws its own, so two windows can share
            // a page and a page can be shown nowhere.
            m_context->setActiveDiagram(window, m_dice.pick(m_pages));
        }
    }

    /// False when a window shows something else than it should.
    bool play()
    {
        // With 1 to 6 steps before each look, a full run takes 30 to 180 steps. It ends at the
        // first window that differs.
        for (int i = 0; i < looks; ++i) {
            for (int steps = m_dice.between(1, 6); steps > 0; --steps)
                act();
            if (!look())
                return false;
        }
        return true;
    }

private:
    struct Step
    {
        const char* name;
        // One signature for all steps; those that need only the page or only the window leave the
        // other parameter unnamed.
        void (Showroom::*run)(CqDiagram& page, Window& window);
    };

    /// An update bracket, of a window or of a page.
    struct Bracket
    {
        // Exactly one of the two is set. endUpdate looks at the page to tell which.
        Window* window;
        CqDiagram* page;
    };

    void act()
    {
        // A row that is listed twice is drawn twice as often: a change of a node comes up in 2 of
        // 19 draws, a deletion in 1. Updates begin twice as often as they end, so brackets pile up
        // and nest until look closes them.
        static constexpr Step steps[] = {
            {"add a node", &Showroom::addNodeTo},
            {"change a node", &Showroom::changeNode},
            {"change a node", &Showroom::changeNode},
            {"delete a node", &Showroom::deleteNode},
            {"resize a page", &Showroom::resizePage},
            {"align a page", &Showroom::alignPage},
            {"flush a page", &Showroom::flushPage},
            {"take a page out and back", &Showroom::returnPage},
            {"begin an update", &Showroom::beginUpdate},
            {"begin an update", &Showroom::beginUpdate},
            {"end an update", &Showroom::endUpdate},
            {"export a page", &Showroom::exportPage},
            {"show a page", &Showroom::showPage},
            {"show a page", &Showroom::showPage},
            {"show a preview", &Showroom::showPreview},
            {"resize a window", &Showroom::resizeWindow},
            {"zoom", &Showroom::zoom},
            {"scroll", &Showroom::scroll},
            {"let time pass", &Showroom::letTimePass},
        };
        const Step& step = m_dice.pick(steps);
        // Noted before the step runs, so the last note names the step that was under way when
        // something stops the program.
        Diary::note(0, "in the showroom", step.name);
        CqDiagram& page = *m_dice.pick(m_pages);
        (this->*step.run)(page, *m_dice.pick(m_windows));
    }

    CqRect somePlace()
    {
        // Nodes may stick out at the top and left, and at the right too: 300 plus a width of 300
        // ends at 600, while a page can be only 50 wide.
        const int x = m_dice.between(-20, 300);
        const int y = m_dice.between(-20, 300);
        const int width = m_dice.between(60, 300);
        return {x, y, width, m_dice.between(20, 200)};
    }

    void addNode(CqDiagram& page)
    {
        auto* const label = new CqLabel;
        label->setRect(somePlace());
        label->setBackgroundColor(m_dice.color());
        label->setText("Revenue");
        page.addChild(label);
        label->invalidate();
    }
    void addNodeTo(CqDiagram& page, Window&) { addNode(page); }

    void changeNode(CqDiagram& page, Window&)
    {
        if (page.getChildren().empty())
            return;
        CqObject& node = *m_dice.pick(page.getChildren());
        // Marks the old place, and the call at the end marks the new one. Without this one, a
        // label that moves from x 0 to x 200 would leave its old picture behind.
        node.invalidate();
        switch (m_dice.below(3)) {
        case 0:
            node.setRect(somePlace());
            break;
        case 1:
            node.setBackgroundColor(m_dice.color());
            break;
        default:
            node.setVisible(!node.getVisible());
            break;
        }
        node.invalidate();
    }

    void deleteNode(CqDiagram& page, Window&)
    {
        if (page.getChildren().empty())
            return;
        CqObject* const node = m_dice.pick(page.getChildren());
        // Has to happen while the node still exists, as its rectangle is gone with it.
        node->invalidate();
        delete node;
    }

    void resizePage(CqDiagram& page, Window&)
    {
        // Marks the old area first. When the width goes from 900 to 50, the 850 that are given up
        // still have to be painted over.
        page.invalidate();
        page.setRect({0, 0, m_dice.between(50, 900), m_dice.between(50, 700)});
    }

    void alignPage(CqDiagram& page, Window&)
    {
        constexpr CqAlign aligns[] = {CqAlign::Client, CqAlign::Center, CqAlign::Custom};
        page.setAlign(m_dice.pick(aligns));
    }

    void flushPage(CqDiagram& page, Window&) { page.flushDirtyRect(); }

    void returnPage(CqDiagram& page, Window&)
    {
        // m_pages keeps pointing to the page while the context does not hold it, so it has to be
        // added again before the step ends.
        m_context->removeDiagram(&page);
        m_context->addDiagram(&page);
    }

    void beginUpdate(CqDiagram& page, Window& window)
    {
        const bool isOfPage = m_dice.oneIn(2);
        // Each begin is recorded, even when the same page or window already has one open, because
        // look has to end every one of them.
        m_brackets.push_back(isOfPage ? Bracket{nullptr, &page} : Bracket{&window, nullptr});
        if (isOfPage)
            m_context->beginUpdate(&page);
        else
            m_context->beginUpdate(&window);
    }

    void endUpdate()
    {
        // Needs an open bracket, which both callers check. The latest is ended first, and it is
        // copied because pop_back destroys it.
        const Bracket bracket = m_brackets.back();
        m_brackets.pop_back();
        if (bracket.page)
            m_context->endUpdate(bracket.page);
        else
            m_context->endUpdate(bracket.window);
    }
    void endUpdate(CqDiagram&, Window&)
    {
        if (!m_brackets.empty())
            endUpdate();
    }

    void exportPage(CqDiagram& page, Window&)
    {
        // The image is thrown away. What matters is that the export uses the windows' own context
        // and must leave no trace in them.
        unsigned char* buffer = nullptr;
        std::int64_t size = 0;
        CqPrinterPNG printer(&buffer, &size);
        printer.setContext(m_context);
        printer.print(&page);
        std::free(buffer);
    }

    void showPage(CqDiagram& page, Window& window) { m_context->setActiveDiagram(&window, &page); }

    void showPreview(CqDiagram& page, Window& window)
    {
        constexpr int previewUseCase = 3;
        // Switches back and forth: a window that already has the use case loses it again, so both
        // directions get tested.
        if (window.containUseCase(previewUseCase))
            window.resetUseCases();
        else
            window.setUseCase(previewUseCase);
        showPage(page, window);
    }

    void resizeWindow(CqDiagram&, Window& window)
    {
        CqDesktop::resizeWindow(window.handle, m_dice.between(1, 400), m_dice.between(1, 300));
    }

    void zoom(CqDiagram&, Window& window)
    {
        // Ratios go from 0.25 to 3 in steps of a quarter.
        window.setZoomRatio(0.25 * m_dice.between(1, 12), m_dice.oneIn(2));
    }

    void scroll(CqDiagram&, Window& window)
    {
        // Can move further than the page is large, for example 900 on a page that is 50 wide, and
        // so leave the window empty.
        window.setDiagramOrigin({-m_dice.between(0, 900), -m_dice.between(0, 700)});
    }

    void letTimePass(CqDiagram&, Window&) { CqDesktop::run(m_dice.below(40)); }

    // Looking.

    static std::vector<unsigned char> pixelsOf(const Window& window)
    {
        cairo_surface_t* const surface = CqDesktop::getPixels(window.handle);
        // Cairo may hold drawing back, so the surface has to be flushed before its bytes are read
        // directly.
        cairo_surface_flush(surface);
        const unsigned char* const begin = cairo_image_surface_get_data(surface);
        if (!begin)
            return {};
        // A copy, so later painting does not change it. The stride can be larger than a row of
        // pixels, so the bytes may include padding.
        return {begin,
                begin + cairo_image_surface_get_stride(surface) * cairo_image_surface_get_height(surface)};
    }

    /// Letters that are a few pixels large may lose a trace of their edge when a part is painted, and a word that
    /// is smaller than a pixel its only trace.
    static bool lookAlike(const std::vector<unsigned char>& one, const std::vector<unsigned char>& other)
    {
        // Applies to each byte, so to one colour channel of a pixel: 255 against 215 passes, 255
        // against 214 does not. Vectors of different sizes are never alike.
        constexpr int trace = 40; // less than a border on white
        return std::ranges::equal(one, other, [](int a, int b) { return std::abs(a - b) <= trace; });
    }

    bool look()
    {
        Diary::note(0, "in the showroom", "look");
        // The order matters: an open bracket can hold painting back, so all are ended before the
        // pages are flushed, and the desktop runs last to do the painting.
        while (!m_brackets.empty())
            endUpdate();
        for (CqDiagram* page : m_pages)
            page->flushDirtyRect();
        CqDesktop::run();
        for (std::size_t i = 0; i < m_windows.size(); ++i) {
            Window& window = *m_windows[i];
            // Has to be taken before the full repaint below, which would cover up whatever the
            // partial painting missed.
            const std::vector<unsigned char> shown = pixelsOf(window);
            window.notifyDiagramSizeChanged(); // brings it back when it has been left beyond the page
            window.notifyFullScreenDirtyRect();
            CqDesktop::run();
            if (lookAlike(pixelsOf(window), shown))
                continue;
            std::fprintf(stderr, "Window %zu did not show what its page looks like.\n", i);
            return false;
        }
        return true;
    }

    static constexpr int looks = 30;

    Dice& m_dice;
    CqContext* m_context;
    std::vector<CqDiagram*> m_pages; ///< the context's
    std::vector<Window*> m_windows;
    std::vector<Bracket> m_brackets;
};

/*
 * Puts a chart into a window of its own and offers the actions that benchmarks time. The
 * constructor connects chart, page, view and host window, then loads and shows the chart, so each
 * action starts from a finished picture. Pointer moves go through the desktop, so m_left is added
 * to places within the window.
 */
#pragma once

#include "SampleAxisProvider.h"
#include "host/ViewWindow.h"
#include "widgets/CqVirtualScrollView.h"

#include <random>

/// A value in so many categories, without any pattern.
inline SampleAxisTable noise(std::size_t count, CqAxisChartType type)
{
    // Seeded by default, so each run gets the same values, from 0 to 999.
    std::minstd_rand random;
    SampleAxisTable table;
    SampleAxisTable::Value& value = table.values.emplace_back();
    value.label = "Sales";
    value.type = type;
    for (std::size_t i = 0; i < count; ++i) {
        table.categories.push_back("Product " + std::to_string(i));
        value.data.push_back({static_cast<double>(random() % 1000)});
    }
    return table;
}

/// A chart with axes that fills a window.
template<class Chart>
class ChartWindow : public Chart
{
public:
    ChartWindow(SampleAxisTable table, CqSize size, const std::function<void(Chart&)>& set)
        : m_provider(std::move(table)), m_size(size), m_left(s_end)
    {
        // Leaves a gap of 100: a window 800 wide moves s_end on by 900.
        s_end += size.width + 100;
        m_context.addDiagram(m_page);
        m_page->setRect({0, 0, size.width, size.height});
        m_page->addChild(this);
        this->setRect(m_page->getRect());
        set(*this);
        this->setDataProvider(&m_provider);
        load();
        CqDesktop::moveWindow(m_host.window, m_left, 0);
        m_context.addControl(&m_view);
        m_context.setActiveDiagram(&m_view, m_page);
        CqDesktop::run();
    }
    // The chart is this object itself, so the page has to let go of it before the context is
    // destroyed.
    ~ChartWindow() override { m_page->removeChild(this); }

    void load()
    {
        this->prepareData();
        this->reloadData();
        m_page->layout();
    }
    void scroll()
    {
        CqVirtualScrollView* const view = this->obtainScrollViews().at(0);
        for (int i = 0; i < 100; ++i) {
            // The offsets run from 100 to 699 and wrap: 692 for i = 16, then 129 for i = 17.
            view->setContentOffsetX(100 + 37 * i % 600); // as far as 100 categories scroll
            m_page->layout();
        }
    }
    /// Across the middle.
    void hover()
    {
        for (int x = 100; x < 700; x += 20) {
            CqDesktop::movePointer(m_left + x, m_size.height / 2);
            CqDesktop::run();
        }
    }
    /// To one of two sizes by turns.
    void resize()
    {
        // Flipped on each call, so the height does change every time, 600 to 550 and back.
        m_isOdd = !m_isOdd;
        this->setRect({0, 0, m_size.width, m_size.height - (m_isOdd ? 50 : 0)});
        m_page->layout();
        m_page->invalidate();
        m_page->flushDirtyRect();
        CqDesktop::run();
    }
    CqDiagram& page() { return *m_page; }

private:
    static inline int s_end = 0; ///< of all windows: the pointer is over one at a time

    SampleAxisProvider m_provider;
    const CqSize m_size;
    const int m_left;
    bool m_isOdd = false;
    CqContext m_context;
    CqDiagram* m_page = new CqDiagram(&m_context);
    CqView m_view;
    // After m_view, which it points to, so that it is destroyed first.
    ViewWindow m_host{&m_view, m_size.width, m_size.height};
};

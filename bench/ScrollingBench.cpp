#include "Bench.h"

#include "host/ViewWindow.h"
#include "widgets/CqEqualRows.h"
#include "widgets/CqLabel.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqVirtualScrollView.h"
#include "widgets/CqVirtualScrollViewDelegate.h"

#include <string>

namespace
{

constexpr int width = 300;
constexpr int height = 600;
constexpr int rowHeight = 25;

/// A window with nothing but a list of labels.
class ListWindow : public CqVirtualScrollViewDelegate
{
public:
    ListWindow(long long rowCount, int left) : m_rows{.count = rowCount, .height = rowHeight}, m_left(left)
    {
        CqDesktop::moveWindow(m_host.window, left, 0);
        auto* const page = new CqDiagram;
        page->setRect({0, 0, width, height});
        m_context.addDiagram(page);
        m_list->setDelegate(this);
        m_list->setRect({0, 0, width, height});
        m_list->setContentHeight(rowCount * rowHeight);
        page->addChild(m_list);
        m_context.addControl(&m_view);
        m_context.setActiveDiagram(&m_view, page);
        CqDesktop::run();
    }

    /// Down and up again.
    void turnWheel()
    {
        CqDesktop::movePointer(m_left + 100, 100);
        CqDesktop::turnWheel((m_isOdd = !m_isOdd) ? -120 : 120);
        CqDesktop::run();
    }

    void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, std::int64_t, std::int64_t y,
                                               CqEvent) override
    {
        const CqEqualRows::Range inView = m_rows.obtainInView(y, height);
        cqShowPooledNodes(m_labels, inView.size(), *view->getContentView());
        for (std::size_t i = 0; i < inView.size(); ++i) {
            const long long row = inView.first + i;
            m_labels[i]->setText("Row " + std::to_string(row));
            m_labels[i]->setRect({0, m_rows.obtainTop(row, y), width, rowHeight});
        }
    }

private:
    CqContext m_context;
    CqView m_view;
    ViewWindow m_host{&m_view, width, height};
    CqVirtualScrollView* m_list = new CqVirtualScrollView; ///< the page's
    std::vector<CqLabel*> m_labels;                        ///< the list's
    const CqEqualRows m_rows;
    const int m_left;
    bool m_isOdd = false;
};

} // namespace

void benchScrolling()
{
    ListWindow small(1000, 0);
    ListWindow large(100'000, width);
    const auto often = [](ListWindow& window) {
        return [&window] {
            for (int i = 0; i < 20; ++i)
                window.turnWheel();
        };
    };
    measure({"20 wheel steps in a list of 100,000 rows, beside 1,000", often(large), often(small), 1.1});
}

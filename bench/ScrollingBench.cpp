/*
 * Turns the wheel over two windows whose lists have 100,000 and 1,000 rows. When a list's offset
 * changes, its delegate works out which rows are in view and fills a pool of labels with them, so
 * the work follows the window's height and not the row count.
 */
#include "Bench.h"
#include "WheeledWindow.h"

#include "widgets/CqEqualRows.h"
#include "widgets/CqLabel.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqVirtualScrollView.h"
#include "widgets/CqVirtualScrollViewDelegate.h"

#include <string>

namespace
{

constexpr int width = WheeledWindow::width;
constexpr int height = WheeledWindow::height;
constexpr int rowHeight = 25;

/// A window with nothing but a list of labels.
class ListWindow : public CqVirtualScrollViewDelegate
{
public:
    ListWindow(long long rowCount, int left) : m_rows{.count = rowCount, .height = rowHeight}, window(left)
    {
        m_list->setDelegate(this);
        m_list->setRect({0, 0, width, height});
        m_list->setContentHeight(rowCount * rowHeight);
        window.show(m_list);
    }

    void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, std::int64_t, std::int64_t y,
                                               CqEvent) override
    {
        const CqEqualRows::Range inView = m_rows.obtainInView(y, height);
        cqShowPooledNodes(m_labels, inView.size(), *view->getContentView());
        for (std::size_t i = 0; i < inView.size(); ++i) {
            // A label belongs to a place in the view, not to a row, so both text and rectangle are
            // set anew at each change: with `first` at 40, label 2 shows row 42.
            const long long row = inView.first + i;
            m_labels[i]->setText("Row " + std::to_string(row));
            m_labels[i]->setRect({0, m_rows.obtainTop(row, y), width, rowHeight});
        }
    }

private:
    CqVirtualScrollView* m_list = new CqVirtualScrollView; ///< the page's
    std::vector<CqLabel*> m_labels;                        ///< the list's
    const CqEqualRows m_rows;

public:
    // Declared last and so destroyed first, while the rows and labels that the delegate works with
    // still exist.
    WheeledWindow window;
};

} // namespace

void benchScrolling()
{
    ListWindow small(1000, 0);
    ListWindow large(100'000, width);
    const auto turnWheel = &WheeledWindow::turnWheel;
    measure({"20 wheel steps in a list of 100,000 rows, beside 1,000", large.window.often(turnWheel),
             small.window.often(turnWheel), 1.1});
}

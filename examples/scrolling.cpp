/*
 * Shows scrolling in three ways: tables that only fill labels for the rows in view, a scroll view
 * that holds its whole content, and bare scroll bars. OrderTable is its own delegate: a change of
 * offset calls it back, and it lays a pool of labels over the rows now visible. The cost of a
 * table thus depends on its view and not on its number of rows. Offsets are set after a layout,
 * and the page is saved at the end.
 */
#include "Gallery.h"

namespace
{

// Used for the content height, for finding the rows in view and for the labels, which have to
// agree or rows and bar drift apart.
constexpr int rowHeight = 24;
constexpr int columnWidth = 110;

// Makes up a text from the cell's position alone, so a row reads the same whenever it scrolls back
// into view. Row 0, column 1 gives 104,729 % 9973 = 4999, "4999 pieces"; row 1, column 2 gives
// 217,377 % 9973 = 7944, "7944 kg".
std::string textOf(long long row, int column)
{
    if (column == 0)
        return "Order " + cqToString(row + 1);
    return cqToString((row * 7919 + column * 104'729) % 9973) + (column % 2 == 1 ? " pieces" : " kg");
}

/// A table as long as you like: only the rows in view have labels.
class OrderTable : public CqVirtualScrollView, public CqVirtualScrollViewDelegate
{
public:
    OrderTable(long long rows, int columns) : m_rows{.count = rows, .height = rowHeight}, m_columns(columns)
    {
        setDelegate(this);
        setShowBorder(true);
        // As rows is a long long, the product is too: 100,000 rows are 2,400,000 pixels high.
        setContentHeight(rows * rowHeight);
        setContentWidth(columns * columnWidth);
        // Texts leave the labels out, but for older ones.
        parts().closed(m_content).wired([this] {
            // The pointers go before the labels they point to, so the pool never holds labels that
            // have been destroyed.
            m_labels.clear();
            m_content->clearChildren();
        });
    }

    void virtualScrollViewContentOffsetChanged(CqVirtualScrollView*, std::int64_t x, std::int64_t y,
                                               CqEvent) override
    {
        // At an offset of 1,200,010 the first row is 50,000, as 1,200,010 / 24 is 50,000.4. That
        // row is cut by 10 pixels at the top.
        const CqEqualRows::Range inView = m_rows.obtainInView(y, getContentRect().height);
        // Provides a label for each cell in view. The loops below take exactly as many, so the
        // iterator stays within the pool.
        cqShowPooledNodes(m_labels, inView.size() * m_columns, *getContentView());
        auto label = m_labels.begin();
        for (long long row = inView.first; row < inView.end; ++row)
            for (int column = 0; column < m_columns; ++column, ++label) {
                (*label)->setText(textOf(row, column));
                (*label)->setBackgroundColor(row % 2 == 0 ? CqColor(255, 255, 255) : CqColor(240, 246, 252));
                (*label)->setRect({column * columnWidth - static_cast<int>(x), m_rows.obtainTop(row, y),
                                   columnWidth, rowHeight});
            }
    }

private:
    CqEqualRows m_rows;
    int m_columns;
    // Initialized before the constructor's body, which needs it for the wiring.
    CqScrollContentView* m_content = getContentView();
    std::vector<CqLabel*> m_labels; ///< owned by the content view
};

void addTables(Page& page)
{
    const struct
    {
        const char* caption;
        std::int64_t rows;
        int columns;
        std::int64_t x, y;
    } tables[] = {{"100,000 rows, at their start", 100'000, 2, 0, 0},
                  {"in the middle, and to the right", 100'000, 6, 170, 1'200'010},
                  {"at their end", 100'000, 2, 0, 100'000 * rowHeight},
                  {"few rows need no bar", 5, 2, 0, 0}};
    int x = 15;
    for (const auto& row : tables) {
        page.caption(row.caption, x, 12, 230);
        OrderTable& table = page.add(new OrderTable(row.rows, row.columns), {x, 35, 230, 200});
        table.setAlwaysShowScrollBar(true);
        table.layout(); // offsets need a size
        table.setContentOffsetX(row.x);
        table.setContentOffsetY(row.y);
        x += 250;
    }
}

/// A content that is there as a whole, and larger than its view.
void addScrollView(Page& page)
{
    page.caption("a scroll view moves what it holds", 15, 252, 230);
    CqScrollView& view = page.add(new CqScrollView, {15, 275, 230, 130});
    view.setShowBorder(true);
    view.setContentSize({600, 400});
    // Ten symbols to a row: number 37 stands at 10 + 7 * 60 = 430 and 10 + 3 * 65 = 205. The last
    // ends at 595,380, just inside the content of 600 by 400.
    for (int i = 0; i < 60; ++i) {
        auto* const symbol = new CqSymbol;
        symbol->setSymbolStyle(i % 2 == 0 ? CqSymbolStyle::Circle : CqSymbolStyle::Rectangle);
        symbol->setColor({60 + i * 3, 140, 230 - i * 3});
        symbol->setRect({10 + i % 10 * 60, 10 + i / 10 * 65, 45, 45});
        view.getContentView()->addChild(symbol);
    }
    view.layout();
    CqEvent event;
    event.type = CqEventType::MouseWheel;
    // One notch of a wheel is 120, and a negative delta turns it towards the user, which scrolls
    // down.
    event.wheelDeltaY = -120;
    view.mouseWheel(event);
    view.setAlwaysShowScrollBar(true);
}

void addBars(Page& page)
{
    page.caption("bars of a content 2, 5 and 1,000 times as long, in other colours", 265, 252, 480);
    int y = 280;
    for (const int share : {2, 5, 1000}) {
        // The bars get thicker on their way down: 6, 13 and 20 pixels for y at 280, 315 and 350.
        CqScrollBar& bar = page.add(new CqScrollBar, {265, y, 480, 6 + (y - 280) / 5});
        bar.setIsVertical(false);
        // In true proportion the sliders would be 240, 96 and 0.48 pixels long, so the last bar
        // shows what happens when almost nothing is left.
        bar.setContentSize(480 * share);
        bar.setContentOffsetPercentage(0.3);
        bar.setBackgroundColor({225, 238, 250});
        bar.getSlider()->setColor({90, 160, 215});
        y += 35;
    }
}

} // namespace

void showScrolling()
{
    Page page("scrolling", {1015, 420});
    addTables(page);
    addScrollView(page);
    addBars(page);
    page.saveInAllFormats();
}

#pragma once

#include "foundation/CqExport.h"
#include "scene/CqObject.h"

#include <cstddef>
#include <vector>

/// Rows of one height, one below the other, of which a scroll view shows a part. Only
/// those in view need nodes, and a pool keeps them:
///
/// ```cpp
/// const CqEqualRows rows{.count = m_dataCount, .height = rowHeight};
/// const CqEqualRows::Range inView = rows.obtainInView(offset, view->getContentRect().height);
/// cqShowPooledNodes(m_rows, inView.size(), *view->getContentView());
/// for (std::size_t i = 0; i < inView.size(); ++i)
///     fillRow(*m_rows[i], inView.first + i, rows.obtainTop(inView.first + i, offset));
/// ```
///
/// Texts must leave the rows out, or one from before lacks some that the pool still has. The node that has the
/// pool, which is the view or stands above it, says so once, with a member that points at the content view:
///
/// ```cpp
/// parts().closed(m_content).wired([this] { // older texts bring some
///     m_rows.clear();
///     m_content->clearChildren();
/// });
/// ```
///
/// A delegate that is no such node empties the content view and its pool before each read of a text, and after it.
struct CQ_API CqEqualRows
{
    /// `end` is the first row after it.
    struct Range
    {
        long long first = 0;
        long long end = 0;

        std::size_t size() const { return static_cast<std::size_t>(end - first); }
        friend bool operator==(const Range&, const Range&) = default;
    };

    long long count = 0;
    int height = 0; ///< with the gap to the next row; below 1 no row shows
    int margin = 0; ///< above the first row

    /// The rows of which something shows in a view of that length.
    Range obtainInView(long long offset, int viewLength) const;
    /// Where a row starts in the view.
    int obtainTop(long long row, long long offset) const;
};

/// Shows the first `count` nodes of a pool and hides the others. Where it has too few,
/// `make` makes new ones, which `holder` owns.
template<class T, class Make>
void cqShowPooledNodes(std::vector<T*>& pool, std::size_t count, CqObject& holder, Make make)
{
    while (pool.size() < count) {
        T* const node = make();
        pool.push_back(node);
        holder.addChild(node);
    }
    for (std::size_t i = 0; i < pool.size(); ++i)
        pool[i]->setVisible(i < count);
}

template<class T>
void cqShowPooledNodes(std::vector<T*>& pool, std::size_t count, CqObject& holder)
{
    cqShowPooledNodes(pool, count, holder, [] { return new T; });
}

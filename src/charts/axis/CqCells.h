#pragma once

#include "foundation/CqGeometry.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

/// What lies in a chart, by its place there: with thousands, most is out of the question. Cells should be about as
/// large as what is looked for.
template<class Entry, int width, int height>
class CqCells
{
public:
    void add(CqRect rect, const Entry& entry)
    {
        anyCell(rect, [&](long long cell) {
            m_entries[cell].push_back(entry);
            return false;
        });
    }
    /// Of those near `rect`, the last ones first. May ask for one more than once.
    template<class Test>
    bool anyOf(CqRect rect, Test test) const
    {
        return anyCell(rect, [&](long long cell) {
            const auto found = m_entries.find(cell);
            return found != m_entries.end()
                && std::any_of(found->second.rbegin(), found->second.rend(), test);
        });
    }

private:
    template<class Test>
    static bool anyCell(CqRect rect, Test test)
    {
        for (int row = rect.y / height; row <= cqMaxY(rect) / height; ++row)
            for (int column = rect.x / width; column <= cqMaxX(rect) / width; ++column)
                if (test((static_cast<long long>(row) << 32) + column))
                    return true;
        return false;
    }

    std::unordered_map<long long, std::vector<Entry>> m_entries;
};

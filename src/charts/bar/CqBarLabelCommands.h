#pragma once

#include "foundation/CqExport.h"

#include <cstddef>
#include <vector>

template<class T>
class CqFields;

/// What a host asks of a chart once, by its text or a key path: to show or hide the value labels of all
/// bars, at the next reload that has values. The later command wins.
class CQ_API CqBarLabelCommands
{
public:
    static const CqFields<CqBarLabelCommands>& fields();

    /// Does it for `count` values from the first one on, and forgets it. True when it has hidden them.
    bool execute(std::vector<bool>& shownValues, std::size_t first, std::size_t count);

private:
    void showAll(bool isWanted);

    bool m_useAllBarSelection = false;
    bool m_resetAllBarSelection = false; ///< wins over the other one
};

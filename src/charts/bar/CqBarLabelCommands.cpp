/*
 * Keeps two one-time requests, to show or to hide the labels of all bars, until `execute` can
 * apply them to a range of flags.
 */
#include "charts/bar/CqBarLabelCommands.h"

#include "serialization/CqFields.h"

#include <algorithm>
#include <utility>

const CqFields<CqBarLabelCommands>& CqBarLabelCommands::fields()
{
    static const CqFields<CqBarLabelCommands> rows{
        {"m_useAllBarSelection", &CqBarLabelCommands::m_useAllBarSelection, &CqBarLabelCommands::showAll},
        {"m_resetAllBarSelection", &CqBarLabelCommands::m_resetAllBarSelection},
    };
    return rows;
}

void CqBarLabelCommands::showAll(bool isWanted)
{
    m_useAllBarSelection = isWanted;
    if (isWanted) // a text that hides them, too, says so after this
        m_resetAllBarSelection = false;
}

bool CqBarLabelCommands::execute(std::vector<bool>& shownValues, std::size_t first, std::size_t count)
{
    // Without values the requests stay pending for a later call.
    if (shownValues.empty() || !(m_useAllBarSelection || m_resetAllBarSelection))
        return false;
    // The range must lie within `shownValues`. With a hide pending, false is written, whatever the
    // other flag says.
    std::fill_n(shownValues.begin() + static_cast<std::ptrdiff_t>(first), count, !m_resetAllBarSelection);
    m_useAllBarSelection = false;
    return std::exchange(m_resetAllBarSelection, false);
}

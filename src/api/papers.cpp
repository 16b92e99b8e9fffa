#include "api/papers.h"

#include "foundation/CqGlobals.h"
#include "foundation/CqText.h"
#include "output/CqPaper.h"

#include <utility>

namespace
{

bool isMade(const std::vector<std::string>& list)
{
    const std::lock_guard lock(cqGlobalMutex);
    return !list.empty();
}

/// Whoever comes first fills the list.
const std::vector<std::string>* makeOnce(std::vector<std::string>& list, std::vector<std::string> names)
{
    const std::lock_guard lock(cqGlobalMutex);
    if (list.empty())
        list = std::move(names);
    return &list;
}

} // namespace

const std::vector<std::string>* cq_getSupportedPapersNames()
{
    return makeOnce(cqPaperNames, CqPaper::obtainSupportedNames());
}

const std::vector<std::string>* cq_getSupportedPapersNamesLocalized()
{
    if (isMade(cqLocalizedPaperNames))
        return &cqLocalizedPaperNames;
    std::vector<std::string> names = CqPaper::obtainSupportedNames();
    // The A and B series have the same names everywhere. No lock is held here:
    // the host may take it while it answers.
    names.front() = cqLocalizeString(names.front());
    return makeOnce(cqLocalizedPaperNames, std::move(names));
}

#include "api/papers.h"

#include "foundation/CqGlobalState.h"
#include "foundation/CqGlobals.h"
#include "foundation/CqText.h"
#include "output/CqPaper.h"

#include <utility>

namespace
{

using Names = std::vector<std::string>;

const Names* obtainOnce(Names& list, Names (*make)())
{
    {
        const std::lock_guard lock(cqGlobalMutex);
        if (!list.empty())
            return &list;
    }
    // Without the lock: the host may take it while it is asked for a text.
    Names names = make();

    const std::lock_guard lock(cqGlobalMutex);
    if (list.empty()) // whoever comes first fills it
        list = std::move(names);
    return &list;
}

Names localizedNames()
{
    Names names = CqPaper::obtainSupportedNames();
    names.front() = cqLocalizeString(names.front()); // the A and B series are called so everywhere
    return names;
}

} // namespace

const std::vector<std::string>* cq_getSupportedPapersNames()
{
    return obtainOnce(cqPaperNames, CqPaper::obtainSupportedNames);
}

const std::vector<std::string>* cq_getSupportedPapersNamesLocalized()
{
    return obtainOnce(cqLocalizedPaperNames, localizedNames);
}

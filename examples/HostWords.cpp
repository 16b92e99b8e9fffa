/*
 * Answers the library's requests for localized texts from one map that the whole program shares,
 * so a second HostWords replaces the words of the first.
 */
#include "HostWords.h"

#include <cq.h>

#include <cstdio>

namespace
{

HostWords::Words present;

void answer(const char* name, std::uint64_t request, std::uint64_t)
{
    if (std::string(name) != "cqLocalizeString")
        return;
    auto& word = *reinterpret_cast<CqLocalizationInfo*>(request);
    // A text without an entry is left as it came, and a translation that is too long is cut to the
    // buffer.
    if (const auto found = present.find(word.text); found != present.end())
        std::snprintf(word.localizedText, sizeof word.localizedText, "%s", found->second.c_str());
}

} // namespace

HostWords::HostWords(Words words)
{
    // Filled before the callback is registered, so that no request meets the old words.
    present = std::move(words);
    cq_registerCallback(answer);
}

HostWords::~HostWords()
{
    cq_registerCallback(nullptr);
}

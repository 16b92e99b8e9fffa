#pragma once

#include <map>
#include <string>

/// A host's own words for those of the library, as long as this lives.
class HostWords
{
public:
    using Words = std::map<std::string, std::string>;

    explicit HostWords(Words words);
    ~HostWords();
    HostWords(const HostWords&) = delete;
    HostWords& operator=(const HostWords&) = delete;
};

#pragma once

#include "foundation/CqEnum.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <regex>
#include <string>
#include <vector>

/// The names of each enumeration that is stored by name.
inline const std::vector<std::vector<std::string>>& storedEnumerations()
{
    static const auto all = [] {
        std::ifstream file(CQ_SOURCE_DIR "/src/foundation/CqEnums.h");
        const std::string text(std::istreambuf_iterator<char>(file), {});
        const std::regex declaration(R"(CQ_ENUM\(\w+,([^)]*)\))");
        std::vector<std::vector<std::string>> found;
        for (std::sregex_iterator match(text.begin(), text.end(), declaration), end; match != end; ++match)
            found.push_back(CqEnum::splitString((*match)[1]));
        return found;
    }();
    return all;
}

/// The other names in all enumerations that have this one.
inline std::vector<std::string> otherNames(const std::string& name)
{
    std::vector<std::string> others;
    for (const std::vector<std::string>& names : storedEnumerations())
        if (std::ranges::count(names, name))
            std::ranges::copy_if(names, std::back_inserter(others),
                                 [&name](const std::string& other) { return other != name; });
    return others;
}

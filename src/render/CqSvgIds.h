#pragma once

#include <string>
#include <string_view>

/// The same drawing with other ids, which follow from what it shows. Two different ones can then
/// stand in one web page: there, an id counts for the whole page.
std::string cqGiveSvgItsOwnIds(std::string_view svg);

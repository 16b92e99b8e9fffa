/*
 * Splits a list of names at its commas and keeps it twice: by position for value to name, and in a
 * map for name to value.
 */
#include "foundation/CqEnum.h"

#include <algorithm>
#include <sstream>

namespace CqEnum
{

std::string trimString(std::string text)
{
    constexpr const char* blanks = " \t\r\n";
    // For a text of blanks only, `npos + 1` wraps to 0 and everything is erased.
    text.erase(text.find_last_not_of(blanks) + 1);
    text.erase(0, text.find_first_not_of(blanks));
    return text;
}

std::vector<std::string> splitString(const std::string& text)
{
    std::vector<std::string> pieces;
    std::istringstream stream(text);
    for (std::string piece; std::getline(stream, piece, ',');)
        pieces.push_back(trimString(piece));
    return pieces;
}

void CqEnumTable::parse(const std::string& names)
{
    const std::vector<std::string> pieces = splitString(names);
    // The list never shrinks: a shorter second one leaves the later names in place.
    m_names.resize(std::max(m_names.size(), pieces.size()));
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        m_names[i] = pieces[i];
        m_values[pieces[i]] = static_cast<int>(i);
    }
}

std::string CqEnumTable::toString(int value) const
{
    return value < 0 || value >= static_cast<int>(m_names.size()) ? std::string() : m_names[value];
}

const int* CqEnumTable::find(const std::string& name) const
{
    const auto found = m_values.find(name);
    // Points into the map, whose nodes stay put when others are added.
    return found == m_values.end() ? nullptr : &found->second;
}

} // namespace CqEnum

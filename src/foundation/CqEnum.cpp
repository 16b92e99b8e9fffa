#include "foundation/CqEnum.h"

#include <sstream>

namespace CqEnum
{

std::string trimString(std::string text)
{
    constexpr const char* blanks = " \t\r\n";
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

} // namespace CqEnum

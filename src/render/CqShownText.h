#pragma once

#include <string>

/// The text as it can be shown: each byte that is no UTF-8, and each code that stands for no
/// character, becomes U+FFFD. A single one of them would make a whole document fail when it is
/// finished. Gives `text` itself when there is none, else `buffer`.
const std::string& cqShownText(const std::string& text, std::string& buffer);

/// The same with a space for each line break, a Windows one being one: for places that have one line.
const std::string& cqTextInOneLine(const std::string& text, std::string& buffer);

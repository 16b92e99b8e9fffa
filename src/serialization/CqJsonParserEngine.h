#pragma once

#include <rapidjson/document.h>

#include <string>
#include <string_view>

/// Numbers come back as the same bits, and no text can use up the stack.
constexpr unsigned cqJsonParseFlags = rapidjson::kParseFullPrecisionFlag | rapidjson::kParseIterativeFlag;

/// Parses the text in place: strings of the document point into `text`, which
/// must outlive it unchanged. False for an ill-formed text and for one that nests
/// deeper than `cqJsonDeepestNesting`.
bool cqParseJson(std::string& text, rapidjson::Document& document);

constexpr int cqJsonDeepestNesting = 1000;

/// The text of a string value, with any zero bytes in it.
inline std::string_view cqJsonText(const rapidjson::Value& value)
{
    return {value.GetString(), value.GetStringLength()};
}

#pragma once

#include <rapidjson/document.h>

#include <string>

/// Numbers come back as the same bits, and no text can use up the stack.
constexpr unsigned cqJsonParseFlags = rapidjson::kParseFullPrecisionFlag | rapidjson::kParseIterativeFlag;

/// Parses the text in place: strings of the document point into `text`, which
/// must outlive it unchanged. False for an ill-formed text and for one that nests
/// deeper than `cqJsonDeepestNesting`.
bool cqParseJson(std::string& text, rapidjson::Document& document);

constexpr int cqJsonDeepestNesting = 1000;

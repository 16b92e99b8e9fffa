/*
 * Helpers that turn JSON text into a rapidjson document, a value back into text, and a value into
 * a document of its own.
 */
#pragma once

#include <gtest/gtest.h>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <string>

inline rapidjson::Document parse(const std::string& text)
{
    rapidjson::Document document;
    /* Full precision rounds each double correctly, which the faster default does not promise. */
    document.Parse<rapidjson::kParseFullPrecisionFlag>(text.c_str());
    EXPECT_FALSE(document.HasParseError()) << text;
    return document;
}

inline std::string textOf(const rapidjson::Value& value)
{
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    value.Accept(writer);
    return buffer.GetString();
}

inline rapidjson::Document copyOf(const rapidjson::Value& value)
{
    rapidjson::Document copy;
    /* A deep copy, independent of the source's memory. */
    copy.CopyFrom(value, copy.GetAllocator());
    return copy;
}

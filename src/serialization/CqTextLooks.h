/*
 * Builds rows that expose one part of a caption's text property under a key of its own. Each row
 * reads through `get` and writes through `set`, which deal in the whole property, so a finder
 * picks the part out of a local copy.
 */
#pragma once

#include "foundation/CqTextProperty.h"
#include "serialization/CqFields.h"

#include <string>
#include <type_traits>
#include <utility>

/// Rows for the looks of a caption, where texts have its font size, font and colour one by one.
template<class T>
struct CqTextLooks
{
    using Row = typename CqFields<T>::Row;

    CqTextProperty (*get)(T&);
    void (*set)(T&, const CqTextProperty&);

    Row fontSize(std::string key) const
    {
        return part(std::move(key), [](CqTextProperty& text) -> int& { return text.font.fontSize; });
    }
    Row fontName(std::string key) const
    {
        return part(std::move(key), [](CqTextProperty& text) -> std::string& { return text.font.fontName; });
    }
    Row color(std::string key) const
    {
        return part(std::move(key), [](CqTextProperty& text) -> CqColor& { return text.color; });
    }

private:
    template<class Find>
    Row part(std::string key, Find find) const
    {
        using Value = std::remove_cvref_t<std::invoke_result_t<Find, CqTextProperty&>>;
        return {std::move(key),
                [get = get, find](T& object) {
                    CqTextProperty text = get(object);
                    // Returned as a value, since the finder's reference points into the local
                    // `text`.
                    return Value(find(text));
                },
                [get = get, set = set, find](T& object, const Value& value) {
                    // Starts from the object's current property, so that setting the colour keeps
                    // the font size and name.
                    CqTextProperty text = get(object);
                    find(text) = value;
                    set(object, text);
                }};
    }
};

/*
 * Lists, for each value type here, the text key and the member pointer of what is stored, so that
 * generic code can walk a value without code of its own per type. The overloads of
 * `cqValueMembers` are told apart by the type of their argument, whose value is never read. What
 * comes back is a reference to a tuple in a function-local static, built on the first call and
 * shared by later ones. The order of rows in a tuple is the order of the text, so moving a row
 * changes the text.
 */
#pragma once

#include "foundation/CqHintInfo.h"
#include "foundation/CqInsets.h"
#include "foundation/CqRect.h"

#include <string>
#include <tuple>

/// One member of a value type in its text.
template<class Owner, class Member>
struct CqValueMember
{
    // Owner and Member are deduced from the member pointer, so the rows below needn't name them.
    // The string is deliberately left on the heap: it stays valid for code that still runs while
    // statics are destroyed at exit.
    CqValueMember(const char* key, Member Owner::*member) : key(*new std::string(key)), member(member) {}

    // A row that is copied or moved into a tuple refers to the same string. The reference also
    // leaves rows without assignment, so a tuple is built in one go.
    const std::string& key; ///< never destroyed, as the rows of `CqFields`
    Member Owner::*member;
};

// The members of each value type in the order of their text. The argument only
// picks the type. Members of a type that don't stand here are not stored.

inline const auto& cqValueMembers(const CqPoint&)
{
    // The function's return type is deduced from this tuple, so the body has to be visible to
    // callers and can't move to a source file.
    static const std::tuple members{CqValueMember{"x", &CqPoint::x}, CqValueMember{"y", &CqPoint::y}};
    return members;
}

inline const auto& cqValueMembers(const CqSize&)
{
    static const std::tuple members{CqValueMember{"width", &CqSize::width},
                                    CqValueMember{"height", &CqSize::height}};
    return members;
}

inline const auto& cqValueMembers(const CqRect&)
{
    // Four rows side by side, not a nested point and size: the text of a rectangle has the same
    // depth as that of a point.
    static const std::tuple members{CqValueMember{"x", &CqRect::x}, CqValueMember{"y", &CqRect::y},
                                    CqValueMember{"width", &CqRect::width},
                                    CqValueMember{"height", &CqRect::height}};
    return members;
}

inline const auto& cqValueMembers(const CqColor&)
{
    static const std::tuple members{CqValueMember{"R", &CqColor::R}, CqValueMember{"G", &CqColor::G},
                                    CqValueMember{"B", &CqColor::B}, CqValueMember{"A", &CqColor::A}};
    return members;
}

// Shared by margin and padding, which name their sides alike. No argument tells the type, so
// callers must spell it out. The sides stand in opposite pairs, not clockwise.
template<class Insets>
const auto& cqInsetsMembers()
{
    static const std::tuple members{
        CqValueMember{"top", &Insets::top}, CqValueMember{"bottom", &Insets::bottom},
        CqValueMember{"left", &Insets::left}, CqValueMember{"right", &Insets::right}};
    return members;
}
inline const auto& cqValueMembers(const CqMargin&)
{
    return cqInsetsMembers<CqMargin>();
}
inline const auto& cqValueMembers(const CqPadding&)
{
    return cqInsetsMembers<CqPadding>();
}

inline const auto& cqValueMembers(const CqFont&)
{
    // The rows may have members of different types, which a tuple can hold and an array couldn't.
    static const std::tuple members{
        CqValueMember{"fontName", &CqFont::fontName}, CqValueMember{"fontSize", &CqFont::fontSize},
        CqValueMember{"isBold", &CqFont::isBold}, CqValueMember{"isItalic", &CqFont::isItalic},
        CqValueMember{"degree", &CqFont::degree}};
    return members;
}

inline const auto& cqValueMembers(const CqTextProperty&)
{
    static const std::tuple members{CqValueMember{"font", &CqTextProperty::font},
                                    CqValueMember{"textAlign", &CqTextProperty::textAlign},
                                    CqValueMember{"lineMargin", &CqTextProperty::lineMargin},
                                    CqValueMember{"textOption", &CqTextProperty::textOption},
                                    CqValueMember{"color", &CqTextProperty::color}};
    return members;
}

inline const auto& cqValueMembers(const CqHintRowInfo&)
{
    // The keys are literals, so renaming a member leaves the text as it was, while changing a
    // literal changes the text.
    static const std::tuple members{CqValueMember{"showSymbol", &CqHintRowInfo::showSymbol},
                                    CqValueMember{"symbolColor", &CqHintRowInfo::symbolColor},
                                    CqValueMember{"showSymbolBorder", &CqHintRowInfo::showSymbolBorder},
                                    CqValueMember{"symbolBorderColor", &CqHintRowInfo::symbolBorderColor},
                                    CqValueMember{"symbolStyle", &CqHintRowInfo::symbolStyle},
                                    CqValueMember{"category", &CqHintRowInfo::category},
                                    CqValueMember{"value", &CqHintRowInfo::value},
                                    CqValueMember{"categoryProperty", &CqHintRowInfo::categoryProperty},
                                    CqValueMember{"valueProperty", &CqHintRowInfo::valueProperty}};
    return members;
}

inline const auto& cqValueMembers(const CqHintInfo&)
{
    // `rowInfos` stands between `title` and `titleProperty`. Sorting the rows by topic would
    // change the order of the text.
    static const std::tuple members{
        CqValueMember{"chartStyle", &CqHintInfo::chartStyle},
        CqValueMember{"showTitleSymbol", &CqHintInfo::showTitleSymbol},
        CqValueMember{"titleSymbolColor", &CqHintInfo::titleSymbolColor},
        CqValueMember{"showTitleSymbolBorder", &CqHintInfo::showTitleSymbolBorder},
        CqValueMember{"titleSymbolBorderColor", &CqHintInfo::titleSymbolBorderColor},
        CqValueMember{"titleSymbolStyle", &CqHintInfo::titleSymbolStyle},
        CqValueMember{"title", &CqHintInfo::title},
        CqValueMember{"rowInfos", &CqHintInfo::rowInfos},
        CqValueMember{"titleProperty", &CqHintInfo::titleProperty},
        CqValueMember{"defaultDirection", &CqHintInfo::defaultDirection},
        CqValueMember{"offset", &CqHintInfo::offset},
        CqValueMember{"backgroundColor", &CqHintInfo::backgroundColor},
        CqValueMember{"showBorder", &CqHintInfo::showBorder},
        CqValueMember{"borderColor", &CqHintInfo::borderColor},
        CqValueMember{"showTail", &CqHintInfo::showTail},
        CqValueMember{"roundCorner", &CqHintInfo::roundCorner}};
    return members;
}

#pragma once

#include "foundation/CqExport.h"

#include <map>
#include <string>
#include <vector>

/// The names of enumeration values. JSON text and property access write every
/// enumeration by name, never by number.
namespace CqEnum
{

/// Without the spaces, tabs and line ends around it.
CQ_API std::string trimString(std::string text);

/// The trimmed pieces between commas. A comma at the very end adds nothing.
CQ_API std::vector<std::string> splitString(const std::string& text);

/// The names of E, value 0 first, separated by commas. `CQ_ENUM` defines it.
template<class E>
struct Names;

/// For lists that hold the maps of different enumerations.
class CqEnumBase
{
public:
    virtual ~CqEnumBase() = default;
};

/// Both directions, for values as numbers: compiled once, not for each enumeration
/// in each file.
class CQ_API CqEnumTable
{
public:
    void parse(const std::string& names);
    std::string toString(int value) const;
    /// Null unless `name` is exactly one of the names.
    const int* find(const std::string& name) const;

private:
    std::vector<std::string> m_names; ///< value i has name i
    std::map<std::string, int> m_values;
};

template<class E>
class CqEnumMap : public CqEnumBase
{
public:
    explicit CqEnumMap(const char* names) { parseNames(names); }

    /// The one map of E, made when it is first asked for.
    static CqEnumMap* instance()
    {
        // Not guarded by the library's own lock: a host may hold that while it
        // reads or writes objects. Never destroyed: a host may save its objects
        // as late as from the destructor of a static one.
        static auto* const map = new CqEnumMap(Names<E>::text);
        return map;
    }

    void parseNames(const std::string& names) { m_table.parse(names); }

    /// Empty for a value without a name.
    std::string toString(E value) const { return m_table.toString(static_cast<int>(value)); }

    /// False, and `value` stays, unless `name` is exactly one of the names.
    bool fromString(const std::string& name, E& value) const
    {
        const int* const found = m_table.find(name);
        if (found)
            value = static_cast<E>(*found);
        return found != nullptr;
    }

private:
    CqEnumTable m_table;
};

template<class E>
std::string toString(E value)
{
    return CqEnumMap<E>::instance()->toString(value);
}

template<class E>
bool fromString(const std::string& name, E& value)
{
    return CqEnumMap<E>::instance()->fromString(name, value);
}

} // namespace CqEnum

/// Declares an enumeration and its names from one list, so that they can't
/// disagree. Values count from 0. The type is fixed: the host passes any int.
#define CQ_ENUM(Type, ...)                                \
    enum class Type : int                                 \
    {                                                     \
        __VA_ARGS__                                       \
    };                                                    \
    template<>                                            \
    struct CqEnum::Names<Type>                            \
    {                                                     \
        static constexpr const char* text = #__VA_ARGS__; \
    }

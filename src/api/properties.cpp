/*
 * Lets hosts read and write properties by key path without calling a C++ class. Macros make the
 * functions of each value type; these wrap the accessor's operation in a lambda and pass it to
 * `obtain` or `update`, which hold the null checks. A read goes from the accessor into a local
 * value, and from there through an overload of `give` to the host's outputs; a write first builds
 * the value from the host's inputs. Counts and clears go straight to the accessor once it and the
 * key are known not to be null.
 */
#include "api/properties.h"

#include "foundation/CqText.h"
#include "properties/CqPropertyAccessor.h"

CqPropertyAccessor* cq_getPropertyAccessor(CqJsonObject* object)
{
    // The accessor may lie at another address than the object, which this cast works out at run
    // time; a reinterpreted pointer would miss it.
    return dynamic_cast<CqPropertyAccessor*>(object);
}

void cq_markOldProperty(CqPropertyAccessor* accessor)
{
    if (accessor)
        accessor->markOldProperty();
}

void cq_propertyChanged(CqPropertyAccessor* accessor)
{
    if (accessor)
        accessor->propertyChanged(true);
}

namespace
{

// A value as the host's outputs.

template<class T>
void give(const T& value, T* output)
{
    *output = value;
}

// The constraint leaves plain `int` values to the template above, which in turn can't take an
// enumeration: `T` would have to be its type and `int` at once.
template<class E>
requires std::is_enum_v<E>
void give(E value, int* output)
{
    *output = static_cast<int>(value);
}

void give(const std::string& value, char** output)
{
    *output = cqCopyToHost(value);
}

void give(CqPoint value, int* x, int* y)
{
    *x = value.x;
    *y = value.y;
}

void give(CqSize value, int* width, int* height)
{
    *width = value.width;
    *height = value.height;
}

void give(CqRect value, int* x, int* y, int* width, int* height)
{
    give(CqPoint(value.x, value.y), x, y);
    give(CqSize(value.width, value.height), width, height);
}

void give(const CqColor& value, int* red, int* green, int* blue, double* alpha)
{
    *red = value.R;
    *green = value.G;
    *blue = value.B;
    *alpha = value.A;
}

template<class T, class Read, class... Outputs>
bool obtain(CqPropertyAccessor* accessor, const char* key, Read read, Outputs*... outputs)
{
    // All outputs are checked before the first is set, so a point with a null `y` leaves `x` alone
    // too. The key must not be null below, where it becomes a `std::string`.
    if (!accessor || !key || !(outputs && ...))
        return false;
    // A local takes the result, so that a failed read can't touch the host's outputs.
    T value{};
    if (!read(key, value))
        return false;
    // The type and the number of outputs select the overload. Those for built-in and standard
    // types must stand above this template, or the lookup would miss them.
    give(value, outputs...);
    return true;
}

// Of all inputs only texts can be missing.

bool isMissing(const char* text)
{
    return !text;
}

// For a `const char*` the plain function above wins over this template. Numbers are never missing,
// so 0 and false get written like other values.
template<class T>
bool isMissing(T)
{
    return false;
}

// Inputs are checked first, since a `std::string` can't be made from null. `T(inputs...)` is a
// conversion for a single input and builds the value from its parts for several; a number becomes
// an enumeration value without a check that it has a name.
template<class T, class Write, class... Inputs>
void update(CqPropertyAccessor* accessor, const char* key, Write write, Inputs... inputs)
{
    if (accessor && key && !(isMissing(inputs) || ...))
        write(key, T(inputs...));
}

} // namespace

// `Value` is the type that the accessor takes, `Operation` the end of the names
// of its operations.
#define CQ_ARGUMENTS(...) __VA_ARGS__
// `OUTPUTS`, `INPUTS` and `NAMES` come in parentheses to count as one macro argument each;
// `CQ_ARGUMENTS` takes these off. `NAMES` serves outputs and inputs alike, so both must use the
// same names, and none may be `accessor`, `key` or `index`. With `CqPoint` and `Value`, the first
// function is `cq_propertyAccessorObtainCqPoint(accessor, key, x, y)` and calls
// `accessor->obtainValue`. The lambdas use the accessor only after the null check, and hand the
// index on as it is.
#define CQ_PROPERTY(Type, Value, Operation, OUTPUTS, INPUTS, NAMES)                                          \
    bool cq_propertyAccessorObtain##Type(CqPropertyAccessor* accessor, const char* key,                      \
                                         CQ_ARGUMENTS OUTPUTS)                                               \
    {                                                                                                        \
        const auto read = [&](const std::string& path, Value& result) {                                      \
            return accessor->obtain##Operation(path, result);                                                \
        };                                                                                                   \
        return obtain<Value>(accessor, key, read, CQ_ARGUMENTS NAMES);                                       \
    }                                                                                                        \
    bool cq_propertyAccessorObtainVector##Type(CqPropertyAccessor* accessor, const char* key,                \
                                               CQ_ARGUMENTS OUTPUTS, int index)                              \
    {                                                                                                        \
        const auto read = [&](const std::string& path, Value& result) {                                      \
            return accessor->obtainVector##Operation(path, result, index);                                   \
        };                                                                                                   \
        return obtain<Value>(accessor, key, read, CQ_ARGUMENTS NAMES);                                       \
    }                                                                                                        \
    void cq_propertyAccessorUpdate##Type(CqPropertyAccessor* accessor, const char* key, CQ_ARGUMENTS INPUTS) \
    {                                                                                                        \
        const auto write = [&](const std::string& path, const Value& input) {                                \
            accessor->update##Operation(path, input);                                                        \
        };                                                                                                   \
        update<Value>(accessor, key, write, CQ_ARGUMENTS NAMES);                                             \
    }                                                                                                        \
    void cq_propertyAccessorUpdateVector##Type(CqPropertyAccessor* accessor, const char* key,                \
                                               CQ_ARGUMENTS INPUTS, int index)                               \
    {                                                                                                        \
        const auto write = [&](const std::string& path, const Value& input) {                                \
            accessor->updateVector##Operation(path, input, index);                                           \
        };                                                                                                   \
        update<Value>(accessor, key, write, CQ_ARGUMENTS NAMES);                                             \
    }

#define CQ_SCALAR_PROPERTY(Type, T) CQ_PROPERTY(Type, T, Value, (T * value), (T value), (value))
// Makes two sets of functions: for `CqAlign`, one with an `int` through the accessor's
// `obtainEnum`, and one ending in `CqAlignString` with a text through `obtainCqAlignString`.
#define CQ_ENUM_PROPERTY(Type)                                        \
    CQ_PROPERTY(Type, Type, Enum, (int* value), (int value), (value)) \
    CQ_PROPERTY(Type##String, std::string, Type##String, (char** name), (const char* name), (name))

// Types and parameters must match the header, whose declarations give these definitions C linkage.
// With other parameters, a definition would be a new overload under a C++ name, and the function
// that hosts look for would be missing.
CQ_SCALAR_PROPERTY(Bool, bool)
CQ_PROPERTY(String, std::string, Value, (char** value), (const char* value), (value))
CQ_SCALAR_PROPERTY(Int, int)
CQ_SCALAR_PROPERTY(UInt, unsigned int)
CQ_SCALAR_PROPERTY(Int64, std::int64_t)
CQ_SCALAR_PROPERTY(UInt64, std::uint64_t)
CQ_SCALAR_PROPERTY(Double, double)
CQ_PROPERTY(CqPoint, CqPoint, Value, (int* x, int* y), (int x, int y), (x, y))
CQ_PROPERTY(CqSize, CqSize, Value, (int* width, int* height), (int width, int height), (width, height))
CQ_PROPERTY(CqRect, CqRect, Value, (int* x, int* y, int* width, int* height),
            (int x, int y, int width, int height), (x, y, width, height))
CQ_PROPERTY(CqColor, CqColor, Value, (int* red, int* green, int* blue, double* alpha),
            (int red, int green, int blue, double alpha), (red, green, blue, alpha))
CQ_ENUM_PROPERTY(CqRectEdge)
CQ_ENUM_PROPERTY(CqTextOption)
CQ_ENUM_PROPERTY(CqAlign)
CQ_ENUM_PROPERTY(CqPosition)
CQ_ENUM_PROPERTY(CqHintPosition)
CQ_ENUM_PROPERTY(CqArrangement)
CQ_ENUM_PROPERTY(CqSymbolStyle)

#undef CQ_ENUM_PROPERTY
#undef CQ_SCALAR_PROPERTY
#undef CQ_PROPERTY
#undef CQ_ARGUMENTS

#define CQ_COUNT(Type)                                                                              \
    int cq_propertyAccessorObtain##Type##VectorCount(CqPropertyAccessor* accessor, const char* key) \
    {                                                                                               \
        return accessor && key ? accessor->obtain##Type##VectorCount(key) : 0;                      \
    }

CQ_COUNT(Bool)
CQ_COUNT(String)
CQ_COUNT(Int)
CQ_COUNT(UInt)
CQ_COUNT(Int64)
CQ_COUNT(UInt64)
CQ_COUNT(Double)
CQ_COUNT(CqPoint)
CQ_COUNT(CqSize)
CQ_COUNT(CqRect)
CQ_COUNT(CqColor)
CQ_COUNT(CqRectEdge)
CQ_COUNT(CqTextOption)
CQ_COUNT(CqAlign)
CQ_COUNT(CqPosition)
CQ_COUNT(CqHintPosition)
CQ_COUNT(CqArrangement)
CQ_COUNT(CqSymbolStyle)

#undef CQ_COUNT

#define CQ_CLEAR(Type)                                                                       \
    void cq_propertyAccessorClearVector##Type(CqPropertyAccessor* accessor, const char* key) \
    {                                                                                        \
        if (accessor && key)                                                                 \
            accessor->clearVector##Type(key);                                                \
    }

CQ_CLEAR(Bool)
CQ_CLEAR(String)
CQ_CLEAR(Int)
CQ_CLEAR(UInt)
CQ_CLEAR(Int64)
CQ_CLEAR(UInt64)
CQ_CLEAR(Double)

#undef CQ_CLEAR

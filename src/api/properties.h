#pragma once

#include "foundation/CqExport.h"

#include <cstdint>

class CqJsonObject;
class CqPropertyAccessor;

// Properties of any object by key path, for hosts that can't call the classes;
// `CqPropertyAccessor` says what a key reaches. A null accessor, key, text or
// output counts as a property that isn't there: reads give false or 0, writes do
// nothing.
//
// Some settings have a second key further down in a saved text, and that one wins: `m_customAxisRange` over
// `m_autoAxisRange`, `m_barLabelContains` over `m_barShowDataLabels`, `m_axisTitleProperty` over font and colour
// of a title. So don't change saved texts by hand: open the text, write the partial text into the chart
// (`loadJsonStringProperties`), and save again.

extern "C" {

/// Null for null and for an object without properties. The accessor is a part
/// of the object: don't free it, and don't cast the object to it.
CQ_API CqPropertyAccessor* cq_getPropertyAccessor(CqJsonObject* object);

/// Starts a batch of writes: keeps the properties as they are now for the
/// handler.
CQ_API void cq_markOldProperty(CqPropertyAccessor* accessor);
/// Ends the batch and tells the handler what was written. Each batch must end with it, also
/// without a handler: until then, writes of elements start from the list that the last one left.
CQ_API void cq_propertyChanged(CqPropertyAccessor* accessor);

// For each type of value, with `Int` as the example:
//
//     bool cq_propertyAccessorObtainInt(accessor, key, int* value);
//     bool cq_propertyAccessorObtainVectorInt(accessor, key, int* value, int index);
//     void cq_propertyAccessorUpdateInt(accessor, key, int value);
//     void cq_propertyAccessorUpdateVectorInt(accessor, key, int value, int index);
//
// Outputs change only when the read gives true. Texts that it gives are copies:
// release them with `cq_freeString`. Enumerations travel as numbers, or by name
// through the functions that end in `String`.

#define CQ_ARGUMENTS(...) __VA_ARGS__
#define CQ_PROPERTY(Type, OUTPUTS, INPUTS)                                                           \
    CQ_API bool cq_propertyAccessorObtain##Type(CqPropertyAccessor* accessor, const char* key,       \
                                                CQ_ARGUMENTS OUTPUTS);                               \
    CQ_API bool cq_propertyAccessorObtainVector##Type(CqPropertyAccessor* accessor, const char* key, \
                                                      CQ_ARGUMENTS OUTPUTS, int index);              \
    CQ_API void cq_propertyAccessorUpdate##Type(CqPropertyAccessor* accessor, const char* key,       \
                                                CQ_ARGUMENTS INPUTS);                                \
    CQ_API void cq_propertyAccessorUpdateVector##Type(CqPropertyAccessor* accessor, const char* key, \
                                                      CQ_ARGUMENTS INPUTS, int index);

CQ_PROPERTY(Bool, (bool* value), (bool value))
CQ_PROPERTY(String, (char** value), (const char* value))
CQ_PROPERTY(Int, (int* value), (int value))
CQ_PROPERTY(UInt, (unsigned int* value), (unsigned int value))
CQ_PROPERTY(Int64, (std::int64_t * value), (std::int64_t value))
CQ_PROPERTY(UInt64, (std::uint64_t * value), (std::uint64_t value))
CQ_PROPERTY(Double, (double* value), (double value))
CQ_PROPERTY(CqPoint, (int* x, int* y), (int x, int y))
CQ_PROPERTY(CqSize, (int* width, int* height), (int width, int height))
CQ_PROPERTY(CqRect, (int* x, int* y, int* width, int* height), (int x, int y, int width, int height))
CQ_PROPERTY(CqColor, (int* red, int* green, int* blue, double* alpha),
            (int red, int green, int blue, double alpha))

#define CQ_ENUM_PROPERTY(Type)                   \
    CQ_PROPERTY(Type, (int* value), (int value)) \
    CQ_PROPERTY(Type##String, (char** name), (const char* name))

CQ_ENUM_PROPERTY(CqRectEdge)
CQ_ENUM_PROPERTY(CqTextOption)
CQ_ENUM_PROPERTY(CqAlign)
CQ_ENUM_PROPERTY(CqPosition)
CQ_ENUM_PROPERTY(CqHintPosition)
CQ_ENUM_PROPERTY(CqArrangement)
CQ_ENUM_PROPERTY(CqSymbolStyle)

#undef CQ_ENUM_PROPERTY
#undef CQ_PROPERTY
#undef CQ_ARGUMENTS

// The number of elements, such as `cq_propertyAccessorObtainIntVectorCount`.

#define CQ_COUNT(Type) \
    CQ_API int cq_propertyAccessorObtain##Type##VectorCount(CqPropertyAccessor* accessor, const char* key);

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

CQ_API void cq_propertyAccessorClearVectorBool(CqPropertyAccessor* accessor, const char* key);
CQ_API void cq_propertyAccessorClearVectorString(CqPropertyAccessor* accessor, const char* key);
CQ_API void cq_propertyAccessorClearVectorInt(CqPropertyAccessor* accessor, const char* key);
CQ_API void cq_propertyAccessorClearVectorUInt(CqPropertyAccessor* accessor, const char* key);
CQ_API void cq_propertyAccessorClearVectorInt64(CqPropertyAccessor* accessor, const char* key);
CQ_API void cq_propertyAccessorClearVectorUInt64(CqPropertyAccessor* accessor, const char* key);
CQ_API void cq_propertyAccessorClearVectorDouble(CqPropertyAccessor* accessor, const char* key);
}

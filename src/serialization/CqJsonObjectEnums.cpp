/*
 * Gives each enum listed below its own pair of methods for writing and reading; both pass key and
 * value on to serializeEnum and deserializeEnum unchanged.
 */
#include "serialization/CqJsonObject.h"

// The type is pasted into the method names, so it must be a single identifier: CqAlign gives
// serializeCqAlign and deserializeCqAlign, which CqJsonObject has to declare.
#define CQ_NAMED_FORMS(Type)                                                  \
    void CqJsonObject::serialize##Type(const std::string& key, Type value)    \
    {                                                                         \
        serializeEnum(key, value);                                            \
    }                                                                         \
    bool CqJsonObject::deserialize##Type(const std::string& key, Type& value) \
    {                                                                         \
        return deserializeEnum(key, value);                                   \
    }

CQ_NAMED_FORMS(CqRectEdge)
CQ_NAMED_FORMS(CqTextAlign)
CQ_NAMED_FORMS(CqTextOption)
CQ_NAMED_FORMS(CqAlign)
CQ_NAMED_FORMS(CqPosition)
CQ_NAMED_FORMS(CqHintPosition)
CQ_NAMED_FORMS(CqArrangement)
CQ_NAMED_FORMS(CqSymbolStyle)
CQ_NAMED_FORMS(CqUniquenessChartMode)

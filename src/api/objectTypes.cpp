#include "chart/CqChartDataFormat.h"
#include "output/CqPaper.h"
#include "serialization/CqJsonObjectFactory.h"

namespace
{

template<class T>
CqJsonObject* create()
{
    return new T;
}

} // namespace

/// A type id is the name of its class.
#define CQ_OBJECT_TYPE(Class)   \
    {                           \
#Class, create < Class> \
    }

std::span<const CqObjectType> cqObjectTypes()
{
    static constexpr CqObjectType types[] = {
        CQ_OBJECT_TYPE(CqChartDataFormat),
        CQ_OBJECT_TYPE(CqPaper),
    };
    return types;
}

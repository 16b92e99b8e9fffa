/*
 * Copies, writes and reads the settings of data bars through one list of fields, so that all three
 * cover the same members. Assignment and reading from a text end in `notifyUpdated`, while
 * `copyFrom` and the two init methods change values silently.
 */
#include "charts/table/CqTableDatabarInfo.h"

#include "serialization/CqFields.h"

#include <cmath>

namespace
{

// `lowest()` is the negative of `max()`, so one test covers both defaults. A maximum still at its
// default becomes 40 with `initMaxValue(40)`; a later call with 70 leaves it at 40.
void init(double& end, double value)
{
    if (std::abs(end) == std::numeric_limits<double>::max())
        end = value;
}

} // namespace

CqTableDatabarInfo::CqTableDatabarInfo() : CqPropertyAccessor(this) {}

CqTableDatabarInfo::CqTableDatabarInfo(const CqTableDatabarInfo& other)
    : CqJsonObject(other), CqPropertyAccessor(other)
{
    copyFrom(&other);
}

/// Its id stays, too: texts from before mean this object.
CqTableDatabarInfo& CqTableDatabarInfo::operator=(const CqTableDatabarInfo& other)
{
    // Comparing texts from before and after finds a change in any listed field, and assigning an
    // object to itself raises no event.
    const std::string former = obtainJsonStringProperties();
    copyFrom(&other);
    if (obtainJsonStringProperties() != former)
        notifyUpdated();
    return *this;
}

const CqFields<CqTableDatabarInfo>& CqTableDatabarInfo::fields()
{
    // A setting without a row here is neither copied, written nor read.
    static const CqFields<CqTableDatabarInfo> rows{
        {"m_style", &CqTableDatabarInfo::m_style},
        {"m_showBarOnly", &CqTableDatabarInfo::m_showBarOnly},
        {"m_customMinMaxValues", &CqTableDatabarInfo::m_customMinMaxValues},
        {"m_minValue", &CqTableDatabarInfo::m_minValue},
        {"m_maxValue", &CqTableDatabarInfo::m_maxValue},
        {"m_positiveBarColor", &CqTableDatabarInfo::m_positiveBarColor},
        {"m_negativeBarColor", &CqTableDatabarInfo::m_negativeBarColor},
        {"m_axisColor", &CqTableDatabarInfo::m_axisColor},
    };
    return rows;
}

void CqTableDatabarInfo::customSerialize()
{
    fields().serialize(*this, *this);
}

std::string CqTableDatabarInfo::customSerializeTypeID()
{
    return "CqTableDatabarInfo";
}

bool CqTableDatabarInfo::customDeserialize()
{
    // Kept in a local, since the event may delete this object.
    const bool isComplete = fields().deserialize(*this, *this);
    notifyUpdated();
    return isComplete;
}

void CqTableDatabarInfo::initMinValue(double value)
{
    init(m_minValue, value);
}

void CqTableDatabarInfo::initMaxValue(double value)
{
    init(m_maxValue, value);
}

void CqTableDatabarInfo::copyFrom(const CqTableDatabarInfo* other)
{
    if (other)
        fields().copy(*this, *other);
}

void CqTableDatabarInfo::notifyUpdated() const
{
    if (const auto updated = m_updatedEvent) // a copy: it may delete this
        updated();
}

/*
 * Writes a slice to text and reads it back through one table that pairs each key with its member.
 * Both directions use the same table, so a member without a row is neither stored nor restored,
 * and a changed key no longer matches text written earlier.
 */
#include "charts/pie/CqPieSegmentInfo.h"

#include "serialization/CqFields.h"

CqPieSegmentInfo::CqPieSegmentInfo(CqColor color, double startDegree, double degree, const std::string& label,
                                   const std::string& value, const std::string& percentage)
    : m_color(color),
      m_startDegree(startDegree),
      m_degree(degree),
      m_label(label),
      m_value(value),
      m_percentage(percentage)
{
}

CqPieSegmentInfo::~CqPieSegmentInfo() = default;

const CqFields<CqPieSegmentInfo>& CqPieSegmentInfo::fields()
{
    // Built at the first call and shared by all slices, as the rows hold member pointers and no
    // object.
    static const CqFields<CqPieSegmentInfo> rows{
        {"m_color", &CqPieSegmentInfo::m_color},   {"m_startDegree", &CqPieSegmentInfo::m_startDegree},
        {"m_degree", &CqPieSegmentInfo::m_degree}, {"m_label", &CqPieSegmentInfo::m_label},
        {"m_value", &CqPieSegmentInfo::m_value},   {"m_percentage", &CqPieSegmentInfo::m_percentage},
    };
    return rows;
}

void CqPieSegmentInfo::customSerialize()
{
    fields().serialize(*this, *this);
}

std::string CqPieSegmentInfo::customSerializeTypeID()
{
    return "CqPieSegmentInfo";
}

bool CqPieSegmentInfo::customDeserialize()
{
    return fields().deserialize(*this, *this);
}

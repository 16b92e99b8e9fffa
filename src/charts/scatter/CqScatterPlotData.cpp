/*
 * Writes and reads a record through one table of keys and members. The value texts of Y and size
 * have no row there, so neither is written nor read; the sub group's value is written, but left
 * out on reading.
 */
#include "charts/scatter/CqScatterPlotData.h"

#include "serialization/CqFields.h"

CqScatterPlotData::~CqScatterPlotData() = default;

const CqFields<CqScatterPlotData>& CqScatterPlotData::fields()
{
    using D = CqScatterPlotData;
    static const CqFields<D> rows{
        {"isValid", &D::m_isValid},
        {"xLabel", &D::m_xLabel},
        {"xStrValue", &D::m_xStrValue},
        {"yLabel", &D::m_yLabel},
        {"sizeLabel", &D::m_sizeLabel},
        {"groupLabel", &D::m_groupLabel},
        {"groupValue", &D::m_groupValue},
        {"subGroupLabel", &D::m_subGroupLabel},
        {"subGroupValue", &D::m_subGroupValue},
        {"xValue", &D::m_xValue},
        {"yValue", &D::m_yValue},
        {"sizeValue", &D::m_sizeValue},
        {"groupIndexPath", &D::m_groupIndexPath},
        {"subGroupIndexPath", &D::m_subGroupIndexPath},
        {"rawIndex", &D::m_rawIndex},
    };
    return rows;
}

void CqScatterPlotData::customSerialize()
{
    fields().serialize(*this, *this);
}

std::string CqScatterPlotData::customSerializeTypeID()
{
    return "CqScatterPlotData";
}

bool CqScatterPlotData::customDeserialize()
{
    // Derived once from the full table, so a row added there is read too without a change here.
    static const CqFields<CqScatterPlotData> readFields = fields().without({"subGroupValue"});
    return readFields.deserialize(*this, *this);
}

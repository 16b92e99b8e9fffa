#pragma once

#include "chart/CqChartDataPath.h"
#include "serialization/CqJsonObject.h"

#include <string>

/// One record of a scatter chart, as the user sees it: where its bubble is and how large, and
/// what its tooltip says. Captions are empty for what the records don't have.
class CQ_API CqScatterPlotData : public CqJsonObject
{
public:
    CqScatterPlotData() = default;
    CqScatterPlotData(const CqScatterPlotData&) = default;
    CqScatterPlotData(CqScatterPlotData&&) = default;
    CqScatterPlotData& operator=(const CqScatterPlotData&) = default;
    CqScatterPlotData& operator=(CqScatterPlotData&&) = default;
    ~CqScatterPlotData() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    /// Texts of values are no settings: whoever shows them asks the provider again.
    bool customDeserialize() override;

    bool m_isValid = false; ///< it comes from a provider
    std::string m_xLabel;
    std::string m_xStrValue;
    std::string m_yLabel;
    std::string m_yStrValue;
    std::string m_sizeLabel;
    std::string m_sizeStrValue;
    std::string m_groupLabel;
    std::string m_groupValue;
    std::string m_subGroupLabel;
    std::string m_subGroupValue;
    double m_xValue = 0.0; ///< a number, or 1 for the first category
    double m_yValue = 0.0;
    double m_sizeValue = 0.0;
    CqIndexPath m_groupIndexPath; ///< the second index picks the colour
    CqIndexPath m_subGroupIndexPath;
    long long m_rawIndex = 0; ///< the provider's number of the record

private:
    static const CqFields<CqScatterPlotData>& fields();
};

#pragma once

#include "chart/CqChartAggregateType.h"
#include "chart/CqChartDataUser.h"
#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"

#include <cstddef>
#include <limits>
#include <map>
#include <string>
#include <utility>
#include <vector>

/// A row or a column as the provider names it.
struct CqHeatMapLabelData
{
    std::string label;
    double number = 0.0;
    bool isNull = false;
    bool isEmpty = false;
};

struct CqHeatMapLegendItem
{
    std::string label;
    double value = 0.0;
    CqColor color{255, 255, 255, 1.0};
};

/// The data side of a heat map: a copy of what the provider has.
///
/// The lowest and the highest number of all stand for "no value", as the ends of a range do that is
/// still empty.
class CQ_API CqHeatMapChartDataUser : public CqChartDataUser
{
public:
    static constexpr double lowest = std::numeric_limits<double>::lowest();
    static constexpr double highest = std::numeric_limits<double>::max();
    static constexpr bool isValue(double value) { return value > lowest && value < highest; }

    explicit CqHeatMapChartDataUser(CqChart* chart) : CqChartDataUser(chart) {}

    void resetData() override;
    void customPrepareData(CqChartDataProvider* provider) override;
    void customReloadColors() override;

protected:
    std::vector<CqHeatMapLabelData> m_rowData;
    std::vector<CqHeatMapLabelData> m_columnData;
    CqChartDataType m_rowDataType{};
    CqChartDataType m_columnDataType{};
    CqChartAggregateType m_rowAggregateType{};
    CqChartAggregateType m_columnAggregateType{};
    std::string m_valueTitleText;
    std::map<std::pair<std::size_t, std::size_t>, double> m_values; ///< by column and row
    std::string m_rowTitleText;
    std::string m_columnTitleText;
    double m_maxValueData = lowest;
    double m_minValueData = highest;
    std::vector<CqHeatMapLegendItem> m_legendItems;
};

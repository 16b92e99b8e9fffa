#pragma once

#include "chart/CqChartAggregateType.h"
#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"

#include <limits>
#include <string>
#include <utility>

/// One dimension or one value of a table, as the host describes it.
struct CQ_API CqTableMetricInfo
{
    CqTableMetricInfo() = default;
    CqTableMetricInfo(std::string name, std::string displayName, std::string chartFieldUUID,
                      CqChartDataType dataType, CqChartAggregateType aggregateType, double maxValue,
                      double minValue)
        : name(std::move(name)),
          displayName(std::move(displayName)),
          chartFieldUUID(std::move(chartFieldUUID)),
          dataType(dataType),
          aggregateType(aggregateType),
          maxValue(maxValue),
          minValue(minValue)
    {
    }

    std::string getName() const { return name; }
    std::string getDisplayName() const { return displayName; }
    std::string getChartFieldUUID() const { return chartFieldUUID; }
    CqChartDataType getDataType() const { return dataType; }
    CqChartAggregateType getAggregateType() const { return aggregateType; }
    double getMaxValue() const { return maxValue; }
    double getMinValue() const { return minValue; }

    std::string name;           ///< tells the columns of several values apart
    std::string displayName;    ///< the caption in headers and hints
    std::string chartFieldUUID; ///< names the field towards the host: formats are kept under it
    CqChartDataType dataType = CqChartDataType::String;
    CqChartAggregateType aggregateType = CqChartAggregateType::None;

    // The range of a value. These two mean that none has been seen yet: then its data bars don't show, unless they
    // have a range of their own.
    double maxValue = std::numeric_limits<double>::lowest();
    double minValue = std::numeric_limits<double>::max();
};

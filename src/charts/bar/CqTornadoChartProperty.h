#pragma once

#include "charts/axis/CqAxisChartProperty.h"

#include <limits>

/// The settings of a tornado chart, beside those of its bars.
///
/// Its own text has only those of all charts with axes: the chart writes the others, see
/// `tornadoFields`.
class CQ_API CqTornadoChartProperty : public CqAxisChartProperty
{
public:
    /// Stands for a smallest value that nobody has chosen yet.
    static constexpr double notSet = std::numeric_limits<double>::max();

    CqTornadoChartProperty() = default;
    ~CqTornadoChartProperty() override;

    std::string customSerializeTypeID() override;
    /// The smallest value only with `CqChartResetType::All`.
    void customResetProperties(CqChartResetType type, CqAxisChartProperty* other) override;

    /// Where the categories have their names: `Left`, `Center` or `Right`. With anything else, the
    /// chart shows no data.
    CqPosition getXAxisPosition() const { return m_xAxisPosition; }
    void setXAxisPosition(CqPosition position);
    /// How the groups of two values are piled up: as they are, or each by how much it exceeds the
    /// smallest value, which lets none of them run back.
    CqTornadoChartStackStyle getStackedBarStyle() const { return m_stackedBarStyle; }
    void setStackedBarStyle(CqTornadoChartStackStyle style);
    /// That of the data, unless the host sets one.
    double getStackedBarStyleMinValue() const { return m_stackedBarStyleMinValue; }
    void setStackedBarStyleMinValue(double value);
    /// For the chart, at each load: the smallest value of the data. Tells nobody, and changes none
    /// that the host has set.
    void initStackedBarStyleMinValue(double value);
    /// For the chart, when the value comes with a whole text. Unless it `isHosts`, the next load replaces it.
    void restoreStackedBarStyleMinValue(double value, bool isHosts);
    bool isStackedBarStyleMinValueHosts() const { return m_isMinValueHosts; }
    /// Between the middle and where piled bars begin.
    CqColor getStackedGrayBarColor() const { return m_stackedGrayBarColor; }
    void setStackedGrayBarColor(CqColor color);

    static const CqFields<CqTornadoChartProperty>& tornadoFields();

private:
    CqPosition m_xAxisPosition = CqPosition::Center;
    CqTornadoChartStackStyle m_stackedBarStyle = CqTornadoChartStackStyle::Difference;
    double m_stackedBarStyleMinValue = notSet;
    CqColor m_stackedGrayBarColor{127, 127, 127, 1.0};
    bool m_isMinValueHosts = false;
};

#pragma once

#include "charts/bar/CqBarChartDataView.h"

class CqTornadoChartProperty;

/// One side of a tornado chart.
///
/// It shows one of the values. Of a single value that is split by groups, it shows one group, and
/// of two such values all groups of its own one, piled up.
class CqTornadoChartDataView : public CqBarChartDataView
{
public:
    CqTornadoChartDataView() = default;
    ~CqTornadoChartDataView() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void reset() override;
    void reloadData() override;
    void reloadColors() override;

    CqStackedBar* createStackedBar() override;
    void prepareStackedBar(CqStackedBar* bar) override;
    /// Whether groups are piled up at this side.
    bool getEnableLabelStackedStyle() override
    {
        return m_enableLabelStackedStyle && m_groupsOfOtherSide == 0;
    }
    bool shouldIncludeGroupValue(CqAxisChartDataUser* user, CqAxisChartDataProvider* provider,
                                 int valueIndex) override;
    int obtainDataIndex(CqAxisChartDataUser* user, CqAxisChartDataProvider* provider) override;
    double obtainSegmentValue(double datum) override;
    /// Beside a side with groups, one without is none of these.
    std::size_t obtainSeries(std::size_t valueIndex) override;
    bool shouldIncludeValue(int valueIndex) override { return valueIndex == m_dataIndex; }
    /// A bar that stands alone is as thick as a pile.
    bool isStacked() const override;
    std::string obtainBarLabel(std::string label) override;
    bool layoutLabelForHorizontalBar(bool outsideAllowed, CqStackedBar& bar, CqStackedBarSegment& segment,
                                     int margin, CqBarLabelPlace& place) override;

    /// Which value, and whose settings; the chart keeps these.
    void setSide(int dataIndex, CqTornadoChartProperty* property);

protected:
    /// Also what fills the gap between the middle and the piles.
    void addGrounds(CqThinBars& bars) override;

private:
    static const CqFields<CqTornadoChartDataView>& fields();

    int m_dataIndex = 0;
    bool m_enableLabelStackedStyle = false;
    std::size_t m_groupsOfOtherSide = 0;
    CqTornadoChartProperty* m_tornadoChartProperty = nullptr;
};

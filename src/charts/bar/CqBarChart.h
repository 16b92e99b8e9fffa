#pragma once

#include "charts/axis/CqXYAxisChart.h"
#include "charts/bar/CqBarChartDataUser.h"
#include "charts/bar/CqBarLabelCommands.h"

#include <memory>

class CqBarChartDataView;
class CqBarChartProperty;

/// Bars over categories, or over ranges of numbers and dates: for each value or group one, side by
/// side, stacked, or stacked to 100 %. Where groups split the values, only the first one shows; over
/// ranges, too, unless bars are stacked.
///
/// `CqAxisProperty::setIsStacked` of the Y axis stacks, `setIsYAxisVertical(false)` lays the bars
/// down, and `CqBarChartProperty` has all that is about the bars themselves. A new chart shows no
/// value labels: `updateValue("m_useAllBarSelection", true)` before `reloadData` shows them all. It
/// holds for the values of that load: say it again before one that brings new ones. `m_resetAllBarSelection`
/// hides them in the same way, `CqBarChartProperty::setShowDataLabels(false)` without a load. Writing `false` to
/// `m_useAllBarSelection` hides nothing.
class CQ_API CqBarChart : public CqXYAxisChart, public CqBarChartDataUser
{
public:
    CqBarChart();
    ~CqBarChart() override;

    std::string customSerializeTypeID() override;
    void beforeReloadData() override;
    void syncValueVisibleMap() override;
    CqChartDataPath* createDataPath() override;

    // Each group as {0, group}.

    bool obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths) override;
    bool obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text) override;

    // Answers to the base.

    CqAxisChartStructure* createStructure() override;
    CqAxisChartBaseLayer* createDataViewLayer(std::size_t row, std::size_t column) override;
    void reloadChartCacheData() override;
    bool calculateSuitableMinMaxIfNumberData(CqAxisProperty* property) override;
    void customSerializeChartProperties() override;
    bool customDeserializeChartProperties() override;

    CqBarChartProperty* getBarChartProperty() const { return m_barChartProperty.get(); }

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;
    std::vector<CqAxisChartLegendSection> obtainLegendSections() override;

    /// Whether the first value is split by groups.
    bool hasGroups();

    CqBarChartDataView* m_barDataView = nullptr; ///< of the parts that were made last

private:
    CqBarLabelCommands m_labelCommands;
    std::unique_ptr<CqBarChartProperty> m_barChartProperty;
};

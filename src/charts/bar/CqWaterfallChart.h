#pragma once

#include "charts/axis/CqXYAxisChart.h"
#include "charts/bar/CqWaterfallChartDataUser.h"
#include "charts/bar/CqWaterfallSlots.h"

#include <cstdint>
#include <memory>

class CqWaterfallChartProperty;

/// How a value came about: a floating bar for each step up or down, from the total before it to
/// the total after it, and a dashed line from each end to the next step.
///
/// The host does the sums: `obtainValueDataOpen` says where a step begins, `obtainValueData` by how
/// much it rises or, below 0, falls.
///
/// Data that are split by groups have a step for each group of each category, and
/// one for the category's subtotal, which {0, category} addresses; the others may end with a bar
/// for the total. All groups have their place in every category, so the provider lists all of
/// them everywhere, and absent ones as generated.
///
/// Along the X axis stand slots instead of categories; see `CqWaterfallSlots`.
class CQ_API CqWaterfallChart : public CqXYAxisChart, public CqWaterfallChartDataUser
{
public:
    CqWaterfallChart();
    ~CqWaterfallChart() override;

    std::string customSerializeTypeID() override;
    CqAxisChartStructure* createStructure() override;
    void reloadChartCacheData() override;

    void axisTickLabelViewObtainTickLabel(CqAxisTickLabelView* view, double value,
                                          std::string& text) override;
    /// Steps of groups stand back behind the subtotals.
    bool axisTickLabelViewObtainTickLabelColor(CqAxisTickLabelView* view, double value,
                                               CqColor& color) override;

    // Each group as {0, group}.

    bool obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths) override;
    bool obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text) override;

    // Slots, as of the last reload. The first two give what `CqWaterfallSlots` says.

    bool obtainDimensionGroupDataIndexByAxisIndex(std::size_t slot, std::size_t& category,
                                                  std::int64_t& group, std::size_t& rest);
    std::size_t obtainAxisIndexByDimensionGroupDataIndex(std::size_t category, std::int64_t group);
    /// The category on show before this one. False for the first.
    bool obtainPreviousDimensionDataIndex(std::size_t category, std::size_t& previous);
    const CqWaterfallSlots& getSlots() const { return m_slots; }
    /// "change", in the host's language.
    std::string getChangeWord() const { return m_changeWord; }

    CqWaterfallChartProperty* getWaterfallChartProperty() const { return m_waterfallChartProperty.get(); }

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;
    CqAxisChartBaseLayer* createDataViewLayer(std::size_t row, std::size_t column) override;
    void groupAxisDataFormatUpdated() override;
    void customSerializeChartProperties() override;
    bool customDeserializeChartProperties() override;
    std::vector<CqAxisChartLegendSection> obtainLegendSections() override;
    bool canStack(const CqAxisProperty*) override { return false; }

    /// A group's name as the user is to see it on the axis.
    std::string obtainFormattedStringForGroup(CqAxisChartDataProvider* provider, CqAxisChartDataUser* user,
                                              const std::string& text);

private:
    std::string obtainTotalTitle() const;
    std::string obtainSlotText(std::size_t slot);

    std::unique_ptr<CqWaterfallChartProperty> m_waterfallChartProperty;
    CqWaterfallSlots m_slots;

    // In the host's language.
    std::string m_subtotalWord;
    std::string m_increaseWord;
    std::string m_decreaseWord;
    std::string m_changeWord;
};

#pragma once

#include "charts/bar/CqBarChartProperty.h"

#include <string>

/// The settings of a waterfall: those of bars, and its colours, subtotals and total.
///
/// `getBarColor` is that of increases here, `getBarColorForNegativeValue` that of decreases.
class CQ_API CqWaterfallChartProperty : public CqBarChartProperty
{
public:
    CqWaterfallChartProperty();
    ~CqWaterfallChartProperty() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    /// Order of groups, total and its title only with `CqChartResetType::All`.
    void customResetProperties(CqChartResetType type, CqAxisChartProperty* other) override;

    /// Of the lines that carry the end of each step over to the next one.
    CqColor getWaterfallConnectLineColor() const { return m_waterfallConnectLineColor; }
    void setWaterfallConnectLineColor(CqColor color);
    /// Steps are coloured as increases and decreases. Off, they have the colours that the host
    /// gives its values or groups.
    bool getUsePositiveNegativeColor() const { return m_usePositiveNegativeColor; }
    void setUsePositiveNegativeColor(bool use);
    /// For the host, which orders the groups within a category.
    CqWaterfallChartGroupValueSortOrder getGroupValueSortOrder() const { return m_groupValueSortOrder; }
    void setGroupValueSortOrder(CqWaterfallChartGroupValueSortOrder order);
    /// Only without groups: these end in subtotals.
    bool getShowTotalBar() const { return m_showTotalBar; }
    void setShowTotalBar(bool show);
    CqColor getBarColorForSubtotal() const { return m_barColorForSubtotal; }
    void setBarColorForSubtotal(CqColor color);
    CqColor getBarColorForTotal() const { return m_barColorForTotal; }
    void setBarColorForTotal(CqColor color);
    /// Empty: "Total", in the host's language.
    std::string getBarTitleForTotal() const { return m_barTitleForTotal; }
    void setBarTitleForTotal(const std::string& title);

    /// The settings above. The chart's own text has them under the same keys.
    static const CqFields<CqWaterfallChartProperty>& waterfallFields();

private:
    CqColor m_waterfallConnectLineColor{151, 151, 151, 1.0};
    bool m_usePositiveNegativeColor = true;
    CqWaterfallChartGroupValueSortOrder m_groupValueSortOrder = CqWaterfallChartGroupValueSortOrder::None;
    bool m_showTotalBar = true;
    CqColor m_barColorForSubtotal{207, 199, 255, 1.0};
    CqColor m_barColorForTotal{207, 199, 255, 1.0};
    std::string m_barTitleForTotal;
};

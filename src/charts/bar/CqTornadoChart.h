#pragma once

#include "charts/bar/CqBarChart.h"

#include <array>
#include <optional>

class CqTornadoChartProperty;
class CqTornadoChartStructure;

/// Two values of the same categories against each other: the bars of the first one grow to the
/// left, those of the second one to the right, from where the names of the categories stand.
///
/// A single value that is split by groups shows the first two of them instead. Two values that are
/// split pile up their groups; one that isn't, beside one that is, has a colour of its own. Both
/// sides have the same range.
///
/// The right side has value axis settings of its own, but for the two of stacking: whichever side they are set
/// at, they hold for both. What a text doesn't say of the others is as at the left side, except the titles. Range and
/// ticks that are set at the left side hold for both, too, until the right one gets others. So do other settings that
/// are written by their key path, where both sides had the same.
class CQ_API CqTornadoChart : public CqBarChart
{
public:
    CqTornadoChart();
    ~CqTornadoChart() override;

    std::string customSerializeTypeID() override;
    CqAxisChartStructure* createStructure() override;
    void reloadChartCacheData() override;
    void beforeReloadData() override;
    void _customLayout(CqRect rect) override;
    /// Where the sides touch, one figure does for both if they begin with the same.
    void axisTickLabelViewObtainTickLabel(CqAxisTickLabelView* view, double value,
                                          std::string& text) override;
    bool axisTickLabelViewShouldConsiderStartEndLabelLength(CqAxisTickLabelView* view, bool& atEnd) override;

    /// The name of a side, as far as there is room for it.
    std::string obtainDefaultTitle(CqAxisProperty* property) override;
    /// What a side shows as long as the host has set no title. With piles of groups, which the legend explains, it is
    /// the name of its value.
    std::string obtainNameOfSide(CqAxisProperty* property);
    /// Both sides get the same room, so that their bars compare.
    void axisTickLabelViewRequestExtraLengthAtTheEnd(CqAxisTickLabelView* view, double length) override;

    // Of the data user.

    /// Piles hold the groups of one value only.
    void customPrepareDataForYAxis(CqChartDataProvider* provider) override;
    /// Without the groups that have no side.
    std::vector<CqAxisChartLegendSection> obtainLegendSections() override;

    CqAxisProperty* getSecondaryYAxisProperty() const { return m_secondaryYAxisProperty.get(); }
    /// What tornados have beside other bars. Density and value labels are set at `getBarChartProperty`: here, they
    /// are only stored.
    CqTornadoChartProperty* getTornadoChartProperty() const { return m_tornadoChartProperty.get(); }

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;
    CqAxisChartBaseLayer* createGridLayer(std::size_t row, std::size_t column) override;
    CqAxisChartBaseLayer* createDataViewLayer(std::size_t row, std::size_t column) override;
    void customLayoutTitle(CqAxisProperty* property, CqAxis* axis, CqAxisChartBaseLayer* layer,
                           CqChartLabel* label, CqPosition position, bool rotated) override;
    AxisFormats obtainAxisPropertiesWithLinkedDataFormats() override;
    void setUpPropertyUpdatedEvents() override;
    void resetPropertyUpdatedEvents() override;
    void axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key) override;
    void customSerializeChartProperties() override;
    bool customDeserializeChartProperties() override;
    bool canStack(const CqAxisProperty* valueAxisProperty) override;
    void beforeSettingsAreTakenOver() override;
    /// Piles are only its default, unless it has taken them over, or they are of 100 %.
    bool getIsStackedOfOtherKinds() override;
    /// Only tornados hide it by default: their bars begin at names.
    bool getShowsXAxisOfOtherKinds() const override { return true; }

private:
    static const CqFields<CqAxisProperty>& secondaryTitleKeys();
    static const CqFields<CqAxisProperty>& sharedAxisKeys();
    static const CqFields<CqAxisProperty>& stackingKeys();

    CqTornadoChartStructure* getTornadoStructure() const;
    std::array<CqAxisProperty*, 2> sides() const;
    std::optional<std::size_t> findSide(const CqAxisTickLabelView& figures) const;
    std::optional<std::size_t> findSide(const CqAxisProperty* property) const;
    bool deserializeSharedAxisKeys();
    void deserializeScales();
    void listenToSides();
    bool shareSettings();
    void shareScale();
    bool share(bool& agreed, bool (CqAxisProperty::*get)() const, void (CqAxisProperty::*set)(bool));
    void layoutSides(CqRect rect);
    bool hasRoomForNamesOfSides(int height);
    void forgetRoomBehindSides();
    bool updateMiddle();

    std::unique_ptr<CqAxisProperty> m_secondaryYAxisProperty;
    std::unique_ptr<CqTornadoChartProperty> m_tornadoChartProperty;
    std::unique_ptr<CqAxisProperty> m_knownScale; ///< of the left side, as the right one has heard of it
    std::array<double, 2> m_roomBehindSides{};    ///< as their labels have asked for it
    bool m_hidesNamesOfSides = false;
    std::array<bool, 2> m_hideFirstFigures{}; ///< those of each side in the middle
    bool m_isStacked = true;                  ///< as both sides had it when they last agreed
    bool m_is100PercentStacked = false;
    bool m_hasStackingOfOtherKinds = false; ///< has taken over from a chart that piled up its values
};

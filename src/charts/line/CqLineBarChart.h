#pragma once

#include "charts/bar/CqBarLabelCommands.h"
#include "charts/line/CqLineBarChartDataUser.h"
#include "charts/line/CqTwoAxisChart.h"

#include <memory>

class CqAxisChartProperty;
class CqBarChartDataView;
class CqBarChartProperty;
class CqLineChartDataView;
class CqLineChartProperty;

/// Bars with lines over them. Then the left axis measures the bars, the right one the lines. A target in the
/// unit of the bars needs the same ends on both axes, or it lies above bars that exceed it. Beside a line, ranges
/// of numbers and dates become categories.
///
/// Bars alone use the left axis. So do lines, in the unit and the range of the bars, unless the right axis has a
/// title, a range or a unit of its own: set one where the user may take the bars away. A unit is a prefix, a
/// suffix, a divider or a number of decimals in `getSecondaryYAxisDataFormat()`.
///
/// The provider says for each value which it is: `CqAxisChartType::Bar` or `Line`. Bars can be stacked
/// by the Y axis's settings, lines never are. Data style, density and the colours of value labels hold
/// for both when they are set for the bars; set for the lines, for those alone.
///
/// A new chart shows no value labels of its lines until the host says whose, as `CqLineChartBase` tells. In
/// `m_valueShownList`, the values of the bars come before those of the lines.
class CQ_API CqLineBarChart : public CqTwoAxisChart, public CqLineBarChartDataUser
{
public:
    CqLineBarChart();
    ~CqLineBarChart() override;

    std::string customSerializeTypeID() override;
    void beforeCustomLayout() override;
    void syncValueVisibleMap() override;
    /// Level tick labels may reach beyond the ends of their axis where lines do.
    bool axisTickLabelViewShouldConsiderStartEndLabelLength(CqAxisTickLabelView* view, bool& atEnd) override;

    // Each group as {0, group}.

    bool obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths) override;
    bool obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text) override;

    /// Lines take the colours of their series that no bar has.
    CqColor obtainSeriesColor(CqAxisChartType type, std::size_t index) override;

    /// The bars have gone, and the right axis says what the lines are.
    bool hasOnlyLinesOnTheRight() const { return hasOnlyLines() && hasMeaningfulRightAxis(); }

    CqBarChartProperty* getBarChartProperty() const { return m_barChartProperty.get(); }
    CqLineChartProperty* getLineChartProperty() const { return m_lineChartProperty.get(); }

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;
    CqAxisChartStructure* createStructure() override;
    CqAxisChartBaseLayer* createDataViewLayer(std::size_t row, std::size_t column) override;
    std::vector<Binding> obtainBindings() override;
    /// Only bars: what the user wants for those outlives a time with nothing but lines.
    bool canStack(const CqAxisProperty* valueAxisProperty) override;
    void setUpPropertyUpdatedEvents() override;
    void reloadChartCacheData() override;
    bool calculateSuitableMinMaxIfNumberData(CqAxisProperty* property) override;
    void customSerializeChartProperties() override;
    bool customDeserializeChartProperties() override;
    std::vector<CqAxisChartLegendSection> obtainLegendSections() override;
    CqPoint placeLinkedHint(CqDoubleRect rect, CqHintInfo& hint) override;

private:
    /// Lines take over what has changed for the bars.
    void shareSettings();
    bool hasOnlyLines() const;
    bool hasMeaningfulRightAxis() const;
    CqAxisProperty* obtainAxisOfLines() const;
    bool hasGroups();
    std::size_t obtainBarEntryCount();
    bool hasOnlyLosses();

    std::unique_ptr<CqBarChartProperty> m_barChartProperty;
    std::unique_ptr<CqLineChartProperty> m_lineChartProperty;
    // Of the parts that were made last.
    CqBarChartDataView* m_barDataView = nullptr;
    CqLineChartDataView* m_lineDataView = nullptr;
    bool m_isRightAxisMeaningful = false; ///< as far as the present parts know

    CqBarLabelCommands m_labelCommands;

    /// What the lines took over last: settings that the host has given them since are theirs.
    std::unique_ptr<CqAxisChartProperty> m_sharedSettings;
};

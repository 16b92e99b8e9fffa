#pragma once

#include "charts/line/CqLineChartDataUser.h"
#include "charts/line/CqTwoAxisChart.h"

#include <memory>

class CqLineChartDataView;
class CqLineChartProperty;
class CqLineChartStructure;

/// What line and area charts have in common, which is nearly everything: a line for each value, or
/// for each group that splits the data, measured by the value axis that its chart type names.
///
/// A new chart shows no value labels until the host says whose. Once data are loaded:
/// `chart.updateVectorValue("m_valueShownList", true, i)` for line i. Call `propertyChanged` afterwards, or the next
/// such write goes on from the list of former data. Before the first load, the list is empty, and such a write only
/// appends to it: write the whole list then, `chart.loadJsonStringProperties(R"({"m_valueShownList":[false,true]})",
/// nullptr)` for the second of two lines.
///
/// Each 1,000 points in view take some milliseconds at each load. Rows out of view cost time, too: 100,000 dates take a
/// third of a second, and 300 MB where all are in view. So hosts thin out what no one can see.
///
/// In a tile, hours want a short pattern of dates, such as "HH": two of "2021-03-04 14:--:--" fill it.
class CQ_API CqLineChartBase : public CqTwoAxisChart, public CqLineChartDataUser
{
public:
    ~CqLineChartBase() override;

    std::string customSerializeVersion() override;

    // Each group as {0, group}.

    bool obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths) override;
    bool obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text) override;

protected:
    /// How a chart kind names and marks its lines.
    struct Kind
    {
        CqAxisChartType type; ///< of lines that the left axis measures
        CqAxisChartType secondaryType;
        CqSymbolStyle symbol;
        CqSymbolStyle leftSymbol; ///< while both axes are in use
        CqSymbolStyle rightSymbol;
        const char* name; ///< in the keys of its settings
        const CqFields<CqLineChartProperty>& keys;
    };
    explicit CqLineChartBase(const Kind& kind);

    CqLineChartProperty* getLineProperty() const { return m_lineProperty.get(); }
    /// Stacked values have one axis only.
    virtual bool hasSecondaryView() { return true; }

    void _customResetProperties(CqChartResetType type, CqChart* other) override;
    CqAxisChartStructure* createStructure() override;
    /// Gives it the axes that are in use.
    void setUpStructure(CqLineChartStructure& structure);
    CqAxisChartBaseLayer* createDataViewLayer(std::size_t row, std::size_t column) override;
    std::vector<Binding> obtainBindings() override;
    void reloadChartCacheData() override;
    void customSerializeChartProperties() override;
    bool customDeserializeChartProperties() override;
    std::vector<CqAxisChartLegendSection> obtainLegendSections() override;
    /// The left axis decides for both.
    CqAxisProperty* obtainStackingProperty(CqAxisProperty* valueAxisProperty) override;
    CqPoint placeLinkedHint(CqDoubleRect rect, CqHintInfo& hint) override;

public:
    /// Goes on over both axes, so that no two lines look the same.
    CqColor obtainSeriesColor(CqAxisChartType type, std::size_t index) override;

private:
    CqLineChartDataView* addDataView(CqAxisChartBaseLayer& layer, CqAxisChartBaseLayer* highlightLayer,
                                     CqAxisChartType type);
    bool usesBothAxes();
    std::size_t obtainGroupingMode();
    CqAxisChartLegendSection obtainLegendSection(CqAxisChartType type, CqSymbolStyle symbol);

    Kind m_kind;
    std::unique_ptr<CqLineChartProperty> m_lineProperty;
    // Of the parts that were made last.
    CqLineChartDataView* m_dataView = nullptr;
    CqLineChartDataView* m_secondaryDataView = nullptr;
};

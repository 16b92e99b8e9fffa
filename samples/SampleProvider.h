#pragma once

#include "SalesRecords.h"

#include "chart/CqChartDataProvider.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

/// A host's data provider over the sample records. It answers what all chart kinds
/// ask alike, so that the provider of a kind is its own interface plus little more:
///
///     class SamplePieProvider : public CqPieChartDataProvider, public SampleProvider
///     {
///     public:
///         using SampleProvider::SampleProvider;
///     };
///
///     SamplePieProvider provider({SalesColumn::Country}, {SalesMeasure::Sales});
///
/// An entry is one of the distinct values of a column, such as "Europe" of the regions,
/// in sorted order. The index paths that it understands:
/// - of dimension data: {entry} of the first dimension, or {dimension, entry};
/// - of value data: {entry}, or {value, entry, entry of the second dimension, ...}. Fewer
///   entries than dimensions sum up the rest;
/// - in data paths: {entry, entry of the second dimension, ...}.
/// A kind that composes them otherwise overrides the questions concerned, with the help
/// of the protected functions. Indices that don't exist give nothing: "", 0, null.
class SampleProvider : public virtual CqChartDataProvider
{
public:
    explicit SampleProvider(std::vector<SalesColumn> dimensions = {SalesColumn::Region},
                            std::vector<SalesMeasure> values = {SalesMeasure::Sales},
                            std::size_t recordCount = 1000);
    ~SampleProvider() override;
    SampleProvider(const SampleProvider&) = delete;
    SampleProvider& operator=(const SampleProvider&) = delete;

    /// Other data from now on: let the charts prepare and reload theirs.
    void show(std::vector<SalesColumn> dimensions, std::vector<SalesMeasure> values,
              std::size_t recordCount = 1000);
    void show(std::vector<SalesColumn> dimensions, std::vector<SalesMeasure> values,
              const std::vector<SalesRecord>& records);

    /// Hears what users do, in words such as "click [2] Asia" or "menu Ascending [2] Asia".
    std::function<void(const std::string&)> m_listener;

    /// What the elements offer. Right clicks are asked for while a chart is laid out.
    struct Offers
    {
        bool leftClick = true;
        bool rightClick = true;
        bool linkedHighlight = true;
        bool toolbox = true;
        bool dropDownMenu = true;
    } m_offers;

    /// The colours of the values, or of the entries of a chart with one value, over and over. Without
    /// any, charts use their own.
    std::vector<CqColor> m_colors;

    // Links between charts.

    /// What an element of a chart is about: {Region: "Asia", Product: "Tea"}.
    using Element = std::map<SalesColumn, std::string>;
    virtual Element elementAt(const CqChartDataPath& path) const;
    /// The path to the element of this provider's chart that shows the same data, or null.
    virtual std::unique_ptr<CqChartDataPath> pathTo(const Element& element) const;
    /// For a reader. Null stands for the whole chart.
    virtual std::string describe(const CqChartDataPath* path) const;

    // The questions, as the interface says.

    void beforePrepareData(CqChartDataUser* user) override;
    void afterPrepareData(CqChartDataUser* user) override;

    std::size_t obtainDimensionCount(CqChartDataUser* user) override;
    std::string obtainDimensionLabel(CqChartDataUser* user, std::size_t dimension) override;
    /// Without any dimension there is one entry, which stands for all records.
    std::size_t obtainDimensionDataCount(CqChartDataUser* user, std::size_t dimension) override;
    CqChartDataType obtainDimensionDataType(CqChartDataUser* user, std::size_t dimension) override;
    CqChartAggregateType obtainDimensionAggregateType(CqChartDataUser* user, std::size_t dimension) override;
    std::string obtainDimensionData(CqChartDataUser* user, CqIndexPath path) override;
    std::vector<std::size_t> obtainDimensionDataAsIndexRange(CqChartDataUser* user, double from,
                                                             double to) override;
    double obtainDimensionDataAsNumber(CqChartDataUser* user, CqIndexPath path) override;
    std::string obtainDimensionDataAsDateTime(CqChartDataUser* user, double number) override;

    std::size_t obtainValueCount(CqChartDataUser* user) override;
    std::string obtainValueLabel(CqChartDataUser* user, std::size_t value) override;
    /// No record has this combination of entries.
    bool obtainValueDataIsNull(CqChartDataUser* user, CqIndexPath path) override;
    double obtainValueData(CqChartDataUser* user, CqIndexPath path) override;
    std::string obtainValueDataString(CqChartDataUser* user, CqIndexPath path) override;
    bool obtainValueDataColor(CqChartDataUser* user, CqIndexPath path, CqColor& color) override;
    bool obtainValueDataColorForGroup(CqChartDataUser* user, std::size_t group, CqColor& color) override;

    bool obtainDataShouldRightClickAction(CqChartDataUser* user, CqChartDataPath* path) override;
    /// A std::string that describes the element, until the next right click.
    void* obtainDataRightClickContext(CqChartDataUser* user, CqChartDataPath* path) override;
    bool obtainDataShouldLeftClickAction(CqChartDataUser* user, CqChartDataPath* path) override;
    std::function<void()> obtainDataLeftClickAction(CqChartDataUser* user, CqChartDataPath* path) override;
    bool obtainDataShouldLinkedHighlightAction(CqChartDataUser* user, CqChartDataPath* path) override;
    CqChartDataPath* obtainDataLinkedHighlightTargetPath(CqChartDataUser* user, CqChartDataPath* path,
                                                         CqChartDataProvider* target) override;
    bool obtainDataShouldShowToolbox(CqChartDataUser* user, CqChartDataPath* path) override;
    CqChartToolboxMenuContext* obtainDataToolboxContext(CqChartDataUser* user,
                                                        CqChartDataPath* path) override;
    bool obtainDataShouldDropDownMenu(CqChartDataUser* user, CqChartDataPath* path) override;
    CqChartToolboxMenuContext* obtainDataDropDownMenuContext(CqChartDataUser* user,
                                                             CqChartDataPath* path) override;

protected:
    // What the columns hold, for the questions of a kind.

    const std::vector<SalesColumn>& dimensions() const { return m_dimensions; }
    const std::vector<SalesMeasure>& values() const { return m_values; }
    std::size_t entryCount(std::size_t dimension) const;
    SalesValue entry(std::size_t dimension, std::size_t index) const;
    /// The records that have these entries, from the first dimension on; null: none has.
    const SalesGroup* group(const CqIndexPath& entries) const;
    /// Their sum, or 0.
    double total(std::size_t value, const CqIndexPath& entries) const;

private:
    struct KeptMenu;
    struct MenuEntry;

    CqChartToolboxMenuContext* keptMenu(const std::string& name, const CqChartDataPath* path,
                                        const std::vector<MenuEntry>& entries);
    void tell(const std::string& what) const;

    std::vector<SalesColumn> m_dimensions;
    std::vector<SalesMeasure> m_values;
    std::vector<std::vector<SalesValue>> m_entries; ///< of each dimension
    std::map<CqIndexPath, SalesGroup> m_groups;     ///< by entries: also of the first dimensions only
    std::map<std::string, std::unique_ptr<KeptMenu>> m_menus; ///< charts point into them
    std::string m_rightClicked;
};

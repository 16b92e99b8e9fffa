#pragma once

#include "chart/CqChartDataAction.h"
#include "chart/CqChartDataPath.h"
#include "charts/axis/CqAxisChart.h"
#include "charts/axis/CqAxisChartLegendSection.h"
#include "charts/axis/CqAxisChartReaction.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class CqAxisChartDataProvider;
class CqAxisChartDataUser;
class CqAxisChartProperty;
struct CqAxisChartDataUserAxisData;

/// A chart with categories or numbers along X and values along Y: the base of bar, line, area,
/// scatter, waterfall and tornado charts.
///
/// It does for all of them what they share: ranges and ticks, the texts of categories and
/// groups, the legend, highlights and tooltips, and which values are shown. A chart kind makes
/// its data view (`createDataViewLayer`), lists its legend entries (`obtainLegendSections`) and
/// its settings. One with a second Y axis adds that to the logical axes
/// (`obtainAxisPropertiesWithLinkedDataFormats`), fills its record (`loadCacheData`), and has
/// ticks and labels for it by that. On an axis of categories, the first one stands at 1.0. The
/// factory of a read must know the type of the kind's data view (`customCreate`), or the read
/// answers false.
///
/// Its code stands in CqXYAxisChart.cpp (parts, settings, texts), CqXYAxisChartAxes.cpp (ranges
/// and ticks), CqXYAxisChartData.cpp (names of categories, values and groups; legend) and
/// CqXYAxisChartHighlight.cpp.
class CQ_API CqXYAxisChart : public CqAxisChart, public CqChartDataAction
{
public:
    CqXYAxisChart() : CqXYAxisChart(nullptr) {}
    explicit CqXYAxisChart(CqChartDataUser* dataUser);
    ~CqXYAxisChart() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void beforePrepareData() override;
    void afterReloadData() override;
    void _customLayout(CqRect rect) override;

    // Ticks. A value axis has them where its record says so.

    int axisTickLabelViewObtainTickLabelCount(CqAxisTickLabelView* view) override;
    double axisTickLabelViewObtainTick(CqAxisTickLabelView* view, int index) override;
    void axisTickLabelViewObtainTickLabel(CqAxisTickLabelView* view, double value,
                                          std::string& text) override;

    // The legend lists the sections one after the other. A single entry explains nothing: then it
    // is empty.

    std::size_t obtainLegendCellSize() override;
    std::string obtainLegendLabel(std::size_t index) override;
    CqSymbolStyle obtainLegendSymbolStyle(std::size_t index) override;
    bool obtainLegendSymbolColor(std::size_t index, CqColor& color) override;

    // Highlights. Each data view that is visible takes part, and shows its highlight layer while it
    // has found something. Points are in the chart's coordinates.

    void linkedHighlight(CqChartDataPath* path, bool showHint, CqControl* control) override;
    void linkedHighlightClear(CqChartDataPath* path, CqControl* control) override;
    /// Shows the present hint info. Does not paint yet.
    virtual void showHint(CqEvent event);
    /// Only a hint that this chart has shown.
    virtual void hideHint();
    /// The tooltip follows each move. Linked charts hear only of another item.
    virtual void highlight(CqEvent event);
    virtual void clearHighlight(CqEvent event);
    /// The category that all data views tell of: that of the bar under the pointer, else the nearest one of any
    /// line. Of those that share a pixel, it is the one that stands out. None: there are no data. The event's
    /// point is in the coordinates of `node`, a part of the chart.
    std::optional<std::size_t> obtainCategoryAt(const CqEvent& event, CqObject* node);
    /// The same for the element that a linked chart names. Of several categories with its text, it is the one at the
    /// element's own place, or else the last one in view. None: nothing of it is in view.
    std::optional<std::size_t> obtainLinkedCategory(const CqChartDataPath* path);

    // Making the parts.

    CqAxisChartStructure* createStructure() override;
    void beforeCreateDataViewLayers() override;
    CqAxisChartLayer* createDataViewLayerForGridCell(std::size_t row, std::size_t column) override;
    /// Beneath the data. Null: none.
    virtual CqAxisChartBaseLayer* createGridLayer(std::size_t row, std::size_t column);
    /// The data view of a cell, alone or in a layer with others.
    virtual CqAxisChartBaseLayer* createDataViewLayer(std::size_t row, std::size_t column) = 0;

    /// Whether an automatic range ends at whole ticks, and those of a host's range count from 0 where it has that.
    virtual bool calculateSuitableMinMaxIfNumberData(CqAxisProperty* property);

    // The chart kind's own settings, in the chart's text. See `deserializeHiddenLabels`.

    virtual void customSerializeChartProperties();
    virtual bool customDeserializeChartProperties();

    /// Lists the values anew after a preparation. Those that were shown stay so, also when the data lack
    /// them for a while; new ones are not shown until the host says it. What it has said before the first data
    /// goes by position.
    virtual void syncValueVisibleMap();
    virtual void setIsYAxisVertical(bool isVertical);
    /// The category's text as the provider gives it. Unchanged without prepared data.
    virtual void obtainXAxisRawValue(CqIndexPath path, std::string& text);
    /// An item that was highlighted or clicked. The chart owns the path; the next data path of the
    /// chart takes it along.
    virtual void addDataPath(CqChartDataPath* path);
    virtual std::vector<CqChartDataPath*> getDataPaths();
    /// Whether the user wants to see the labels of a value.
    virtual bool obtainValueVisibility(CqAxisChartType type, std::size_t index);
    /// A category's text as the user is to see it.
    virtual std::string obtainDimensionDataLabelForIndexPath(CqIndexPath path);

    /// The colour that the chart draws a value or a group in where the host gives none.
    virtual CqColor obtainSeriesColor(CqAxisChartType type, std::size_t index);
    /// That of a line, and of a value in the legend: the host's, unless it has only marked single data.
    CqColor obtainColorOfValue(CqAxisChartType type, std::size_t index);

    CqChartDataPath* createDataPath() override;

    // Answers to the base.

    void afterScroll(CqVirtualScrollView* scrollView, CqEvent event) override;
    AxisFormats obtainAxisPropertiesWithLinkedDataFormats() override;
    void setUpPropertyUpdatedEvents() override;
    void resetPropertyUpdatedEvents() override;
    void axisPropertyEventUpdated(CqAxisProperty* property, const std::string& key) override;
    void groupAxisDataFormatUpdated() override;
    bool updateAxisCacheData(CqAxisProperty* property, CqAxisChartAxisCacheData* cache) override;
    void updateAxesAndTickLabelViews(CqAxis* axis, CqAxisTickLabelView* view, CqAxisProperty* property,
                                     CqAxisChartAxisCacheData* cache) override;
    void reloadChartCacheData() override;

    CqAxisProperty* getXAxisProperty() const { return m_xAxisProperty.get(); }
    CqAxisProperty* getYAxisProperty() const { return m_yAxisProperty.get(); }
    CqChartDataFormat* getXAxisDataFormat() const { return m_xAxisDataFormat; }
    CqChartDataFormat* getYAxisDataFormat() const { return m_yAxisDataFormat; }
    /// Off, categories stand one below the other.
    bool getIsYAxisVertical() const { return m_isYAxisVertical; }
    /// "Total", in the host's language.
    std::string getTotalWord() const { return m_totalWord; }
    /// The last row of a tooltip: the sum of those above it, as it reads.
    void addTotalRow(CqHintInfo& hint, const std::string& total) const;

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;

    // Hooks for what chart kinds do each in its own way.

    /// None by default.
    virtual std::vector<CqAxisChartLegendSection> obtainLegendSections();
    /// Whose stacking says that the labels of a value axis are percentages: its own by default.
    virtual CqAxisProperty* obtainStackingProperty(CqAxisProperty* valueAxisProperty);
    /// Where the tooltip of a linked highlight points, in the chart's coordinates, and in `hint` its
    /// side and distance. `rect` holds all that is highlighted. By default beside a bar.
    virtual CqPoint placeLinkedHint(CqDoubleRect rect, CqHintInfo& hint);

public:
    /// Whether the values of this axis may stack. Otherwise its flags, which other chart kinds may have
    /// set, are only stored. True by default.
    virtual bool canStack(const CqAxisProperty* valueAxisProperty);
    std::size_t axisTickLabelViewObtainCoreLength(CqAxisTickLabelView* view, double value,
                                                  const std::string& text) override;

protected:
    /// Another chart is about to take over the settings of this one, which may never have had data.
    virtual void beforeSettingsAreTakenOver() {}

public:
    /// Whether a chart of another kind that takes over from this one piles up its values.
    virtual bool getIsStackedOfOtherKinds();
    /// The same for the line of the X axis.
    virtual bool getShowsXAxisOfOtherKinds() const;
    double axisTickLabelViewObtainSecondsPerTick(CqAxisTickLabelView* view) override;

protected:
    // For chart kinds.

    /// A layer with a new data view, and with one for its highlights beneath it. Tells the view its
    /// axes, as the next ones do.
    CqAxisChartLayer* createLayerWithHighlights(CqAxisChartDataView* view, CqAxisProperty* valueAxisProperty);
    /// Tells a new data view its axes and all that belongs to them; with a value axis other than Y,
    /// of that one.
    void updateAxisChartDataViewAxisRelatedPointers(CqAxisChartDataView* view);
    void updateAxisChartDataViewAxisRelatedPointers(CqAxisChartDataView* view,
                                                    CqAxisProperty* valueAxisProperty);
    /// For constructors: when one of these settings changes, the chart answers by the row that has
    /// its key. Both live as long as the chart.
    void listenTo(CqAxisChartProperty& property, std::span<const CqAxisChartSettingReaction> reactions);
    /// The answer.
    void settingUpdated(CqAxisChartProperty& property, const std::string& key);
    /// After the chart's text was read: with `prefix` + "ShowDataLabels" and "ShowDataLabelPercentages" off, a
    /// text hides the labels, though "LabelContains" (see `CqAxisChartProperty`) reads "PercentageOnly" then.
    void deserializeHiddenLabels(CqAxisChartProperty& property, const std::string& prefix);
    /// Fills a record with what was prepared for a chart type.
    static void loadCacheData(CqAxisChartAxisCacheData& cache, const CqAxisChartDataUserAxisData& data,
                              CqAxisChartType type);
    static void loadScale(CqAxisChartAxisCacheData& x, const CqAxisChartDataUserAxisData& data);
    /// Makes the X axis a scale of numbers, where the provider's ranges and the data style want it.
    /// The Y axis then has the ranges of this chart type, as far as they belong to the categories on show. Values that
    /// don't stack have no room beside each other there: only the first `shownValues` show, each as the sum of its
    /// groups.
    void loadContinuousXAxis(CqAxisChartType type, const CqAxisChartProperty& property,
                             std::size_t shownValues = 1);
    void updateVisibleValueMap();
    /// Those that come back to the data are not shown, then.
    void forgetMissingValues() { m_missingValues = {}; }

    /// Null when the data user is of another kind or has prepared nothing.
    CqAxisChartDataUser* obtainPreparedUser() const;
    /// A group's name as the user is to see it.
    std::string obtainGroupText(CqAxisChartDataProvider& provider, std::size_t uniqueGroup, std::string name);
    // Both answer the functions of the same name in the data user; `hasGroups` is the chart kind's
    // business.
    bool obtainGroupPaths(bool hasGroups, std::vector<CqIndexPath>& paths);
    bool obtainGroupOrCategoryText(bool hasGroups, const CqIndexPath& path, std::string& text);

    CqAxis* m_xAxis = nullptr; ///< the first one with the X settings, like the next
    CqAxis* m_yAxis = nullptr;

    // What the user sees of the values, in the order of their names: chart types ascending, then the
    // provider's order. `CqAxisChartDataUser::obtainRealValueIndex` gives the index.

    std::vector<std::string> m_valueIDList;
    std::vector<std::string> m_valueNameList;
    std::vector<std::string> m_valueDisplayNameList;
    std::vector<bool> m_valueShownList;

private:
    struct LegendEntry
    {
        CqAxisChartLegendSection section;
        std::size_t index;
    };

    static const CqFields<CqXYAxisChart>& fields();
    static const CqFields<CqXYAxisChart>& valueFields();

    void serializeMissingValues();
    void deserializeMissingValues();
    void forgetDataPaths();
    void forgetHighlight();

    // Axes.
    static double _calculateSuitableRange(double value, bool isRounded);
    void updateContinuousRange(CqAxisProperty& property, CqAxisChartAxisCacheData& cache);
    void updateScale(CqAxisProperty& property, CqAxisChartAxisCacheData& cache, bool isStacked,
                     bool isPercentage);
    void loadXAxisCacheData(CqAxisChartAxisCacheData& cache, const CqAxisChartDataUserAxisData& data);
    const CqChartDataFormat* obtainNumberFormat(CqAxisProperty& property) const;
    void tellTickLabelsTheirMeaning();
    std::string obtainContinuousXTickText(const CqAxisChartAxisCacheData& cache, double value);
    void reloadDataViews();
    void changeDataStyle();

    void reactToSetting(std::span<const CqAxisChartSettingReaction> reactions, const std::string& key);

    // Data.
    static constexpr std::string_view rangeSign = " - "; ///< between both ends
    std::string obtainRangeText(CqChartDataType type, const CqIndexPath& path);
    bool findLegendEntry(std::size_t index, LegendEntry& entry);

    // Highlights.
    enum class Found
    {
        Nothing,
        Item,
        OnlyFormer, ///< and that is gone
    };
    template<class Ask>
    Found askDataViews(Ask ask);
    CqDoubleRect obtainHighlightRect();
    CqHintInfo obtainStyledHint();
    CqObject* obtainHighlightedNode();

    std::string m_totalWord;
    bool m_isYAxisVertical = true;
    std::vector<CqChartDataPath*> m_dataPaths; ///< owned
    std::unique_ptr<CqAxisProperty> m_xAxisProperty;
    std::unique_ptr<CqAxisProperty> m_yAxisProperty;
    CqChartFormatMember m_xAxisDataFormat{this, [this] { dataFormatUpdated(m_xAxisDataFormat); }};
    CqChartFormatMember m_yAxisDataFormat{this, [this] { dataFormatUpdated(m_yAxisDataFormat); }};
    /// Of linked highlights. Stands beside the bar, unlike the one at the pointer.
    CqHintInfo m_linkedHintInfo;

    struct ListenedSettings
    {
        CqAxisChartProperty* property;
        std::span<const CqAxisChartSettingReaction> reactions;
    };
    std::vector<ListenedSettings> m_listenedSettings;

    /// Values that are to be shown, and that the data lack: a filter may bring them back, or a text be about the
    /// data that are loaded next.
    struct MissingValues
    {
        std::vector<std::string> ids;   ///< the latest last, like `names`
        std::vector<std::string> names; ///< of texts that know no ids, or others than the host
    };
    MissingValues m_missingValues;
    int m_lostHighlights = 0; ///< of all charts, when the pointer last came or moved here
};

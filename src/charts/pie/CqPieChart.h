#pragma once

#include "chart/CqChart.h"
#include "chart/CqChartDataAction.h"
#include "chart/CqChartFormatMember.h"
#include "charts/pie/CqPie.h"
#include "charts/pie/CqPieChartDataUser.h"
#include "properties/CqPropertyAccessor.h"

#include <cstddef>
#include <string>
#include <vector>

class CqPieChartDataProvider;

/// A pie or donut, with a legend and a title below the pie where they are wanted.
///
/// It takes a `CqPieChartDataProvider` and makes a slice of each row. The slice style says
/// which rows are too many or too small: those become one slice, "Others", at the end.
///
/// Its code stands in CqPieChart.cpp and, for what has to do with the data, in
/// CqPieChartData.cpp.
class CQ_API CqPieChart : public CqChart,
                          public CqPieChartDataUser,
                          public CqPropertyAccessor,
                          public CqChartDataAction
{
public:
    CqPieChart();
    ~CqPieChart() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;

    /// These reach the pie, too.
    void setHighlightable(bool highlightable) override;
    void setHighlighted(bool highlighted) override;

    void _customLayout(CqRect rect) override;

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;

public:
    // Data.

    void customReloadData() override;
    void customReloadColors() override;
    /// One path for each row, also for those within "Others".
    bool obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths) override;
    bool obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text) override;
    /// The colours of the slices in turn, without that of "Others".
    std::vector<CqColor> obtainColors();

    std::size_t obtainLegendCellSize() override;
    std::string obtainLegendLabel(std::size_t index) override;
    CqSymbolStyle obtainLegendSymbolStyle(std::size_t index) override;

    /// Null: the slices have data paths, the chart has none.
    CqChartDataPath* createDataPath() override;

    // Which rows get a slice of their own. A change reloads the data where it matters.

    CqPieChartSliceStyle getSliceStyle() const { return m_sliceStyle; }
    void setSliceStyle(CqPieChartSliceStyle style);
    /// For `NumOfSliceDisplay`: the first rows, as many as that.
    int getNumOfSliceDisplay() const { return m_numOfSliceDisplay; }
    void setNumOfSliceDisplay(int count);
    /// For `GroupValueLessThan`: the rows with at least that many percent of the sum.
    double getGroupValueLessThan() const { return m_groupValueLessThan; }
    void setGroupValueLessThan(double percentage);

    // What is shown. These mark layout.

    bool getIsDonut() const { return m_pie->getIsDonut(); }
    void setIsDonut(bool isDonut) { m_pie->setIsDonut(isDonut); }
    void setShowLegend(bool show);
    void setShowChartLegend(bool show) override;
    /// What a chart of another kind takes over. A pie does without a legend, and others need one: so this is true
    /// until somebody sets it here, or as the chart had it that this one has taken over from.
    bool getShowLegendOfOtherKinds() const override { return m_showLegendOfOtherKinds; }
    void setShowDataCategoryLabel(bool show) { m_pie->setShowDataCategoryLabel(show); }
    void setShowDataValueLabel(bool show) { m_pie->setShowDataValueLabel(show); }
    void setShowDataPercentageLabel(bool show) { m_pie->setShowDataPercentageLabel(show); }
    /// False puts the labels beside the pie. In a small chart, more of them show there.
    bool getShowLabelInsideSlice() const { return m_showLabelInsideSlice; }
    void setShowLabelInsideSlice(bool show);
    bool getShowSliceSeparator() const { return m_pie->getShowSliceSeparator(); }
    void setShowSliceSeparator(bool show) { m_pie->setShowSliceSeparator(show); }

    // The title below the pie. Whether it shows, and its text, mark layout.

    CqChartLabel* getGroupTitle() const { return m_groupTitle; }
    void setShowGroupTitle(bool show);
    void setGroupTitleValue(const std::string& text);
    /// The title shows only where it leaves the pie more than this, and a margin, on both
    /// sides, and half of the height. Marks no layout.
    int getMinRadius() const { return m_minRadius; }
    void setMinRadius(int radius) { m_minRadius = radius; }

    // Colours of the labels: see `CqPie`. The default colours take effect at the next layout
    // or with `updateLabelColors`.

    CqColor getDataLabelColor() const { return m_pie->getDataLabelColor(); }
    void setDataLabelColor(CqColor color) { m_pie->setDataLabelColor(color); }
    std::vector<CqColor> getAbnormalLabelColors() const { return m_pie->getAbnormalLabelColors(); }
    void setAbnormalLabelColors(const std::vector<CqColor>& colors);
    CqColor getDefaultInnerLabelColor() const { return m_pie->getDefaultInnerLabelColor(); }
    void setDefaultInnerLabelColor(CqColor color);
    CqColor getDefaultOuterCatalogLabelColor() const { return m_pie->getDefaultOuterCatalogLabelColor(); }
    void setDefaultOuterCatalogLabelColor(CqColor color);
    CqColor getDefaultOuterValueLabelColor() const { return m_pie->getDefaultOuterValueLabelColor(); }
    void setDefaultOuterValueLabelColor(CqColor color);
    void updateLabelColors();

    // How labels and values read. The setters take ownership, and the former format is the
    // caller's. Null changes nothing.

    CqChartDataFormat* getLabelDataFormat() const { return m_labelDataFormat; }
    void setLabelDataFormat(CqChartDataFormat* format);
    CqChartDataFormat* getValueDataFormat() const { return m_valueDataFormat; }
    void setValueDataFormat(CqChartDataFormat* format);

private:
    static const CqFields<CqPieChart>& fields();

    template<class Getter, class Setter, class Value>
    void changeLabelColors(Getter getter, Setter setter, const Value& value);
    void labelFormatChanged();
    void valueFormatChanged();

    // Data.

    void reload();
    void addSlices(CqPieChartDataProvider& provider);
    void addSlice(CqPieChartDataProvider& provider, std::size_t row);
    void addOthers(double sum);
    void addFirstRows(CqPieChartDataProvider& provider);
    void addLargeRows(CqPieChartDataProvider& provider);

    std::vector<double> m_valueDatas; ///< of each row
    CqPie* m_pie;                     ///< a child, like the title
    CqChartFormatMember m_labelDataFormat;
    CqChartFormatMember m_valueDataFormat;
    CqChartLabel* m_groupTitle;
    int m_minRadius = -1;
    bool m_showLabelInsideSlice = true;
    CqPieChartSliceStyle m_sliceStyle = CqPieChartSliceStyle::GroupValueLessThan;
    int m_numOfSliceDisplay = 5;
    double m_groupValueLessThan = 1.0; ///< percent
    std::vector<int> m_labelIndexes;   ///< the row of each slice; -1 for "Others"
    bool m_labelColorsChanged = true;  ///< since the last layout
    bool m_mustReload = false;         ///< a text has brought other slices
    bool m_showLegendOfOtherKinds = true;
    std::string m_othersWord; ///< in the host's language
};

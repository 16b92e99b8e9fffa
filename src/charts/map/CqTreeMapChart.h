#pragma once

#include "chart/CqChart.h"
#include "chart/CqChartDataAction.h"
#include "chart/CqChartFormatMember.h"
#include "charts/map/CqTreeMapChartDataUser.h"
#include "properties/CqPropertyAccessor.h"

#include <cstddef>
#include <string>
#include <vector>

class CqTile;

/// A tree map: rectangles whose areas follow the values of a whole hierarchy, with a legend of the
/// groups on its outermost level. A loss has no rectangle, and makes the whole no smaller.
///
/// It takes a `CqTreeMapChartDataProvider`. The data are no part of its text: one that was read shows
/// nothing before it has a provider.
class CQ_API CqTreeMapChart : public CqChart,
                              public CqTreeMapChartDataUser,
                              public CqPropertyAccessor,
                              public CqChartDataAction
{
public:
    CqTreeMapChart();
    ~CqTreeMapChart() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;

    void _customLayout(CqRect rect) override;

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;

public:
    // Data.

    void customReloadData() override;
    void customReloadColors() override;
    /// The groups from the largest to the smallest, also those within "Others".
    bool obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths) override;
    bool obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text) override;
    void resetDimensionInfo() override;
    std::string obtainDimensionFormattedString(const CqIndexPath& path) override;
    std::string obtainValueFormattedString(const double& value) override;
    std::string obtainPercentageString(const double& value) override;

    std::size_t obtainLegendCellSize() override;
    std::string obtainLegendLabel(std::size_t index) override;
    CqSymbolStyle obtainLegendSymbolStyle(std::size_t index) override;

    /// Of a group, in the order in which they show.
    CqColor getTileColor(std::size_t index) const;

    // What the tiles say. These repaint.

    bool getShowLabel() const { return m_showLabel; }
    void setShowLabel(bool show);
    bool getShowValue() const { return m_showValue; }
    void setShowValue(bool show);
    bool getShowPercentage() const { return m_showPercentage; }
    void setShowPercentage(bool show);
    /// The default one is painted darker on tiles where it couldn't be read.
    static constexpr CqColor defaultTextColor{255, 255, 255, 1.0};
    CqColor getTextColor() const { return m_textColor; }
    void setTextColor(CqColor color);

    // Whether small values become one tile, "Others". A change that matters builds all tiles anew.

    CqTreeMapChartTileStyle getTileStyle() const { return m_tileStyle; }
    void setTileStyle(CqTreeMapChartTileStyle style);
    /// In percent of the provider's total, on every level.
    double getGroupValueLessThan() const { return m_groupValueLessThan; }
    void setGroupValueLessThan(double percentage);

    // How names and values read. The setters take ownership, and the former format is the
    // caller's. Null changes nothing.

    /// For the first dimension; the others are shown as the provider gives them.
    CqChartDataFormat* getDimensionDataFormat() const { return m_dimensionDataFormat; }
    void setDimensionDataFormat(CqChartDataFormat* format);
    CqChartDataFormat* getDetailDataFormat() const { return m_detailDataFormat; }
    void setDetailDataFormat(CqChartDataFormat* format);
    CqChartDataFormat* getValueDataFormat() const { return m_valueDataFormat; }
    void setValueDataFormat(CqChartDataFormat* format);

private:
    static const CqFields<CqTreeMapChart>& fields();

    std::vector<CqColor> obtainColorSeries();
    std::string obtainDetailText(CqTreeMapChartDataProvider& provider, const CqIndexPath& path,
                                 std::size_t level);
    std::string obtainDimensionText(CqTreeMapChartDataProvider& provider, const CqIndexPath& path);
    void layoutLabels();
    template<class IsRenamed>
    void rename(IsRenamed isRenamed);
    void textsChanged();
    void dimensionDataFormatUpdated();
    void detailDataFormatUpdated();
    void valueDataFormatUpdated();

    CqTile* m_tile;           ///< a child; it holds all others
    std::string m_othersWord; ///< in the host's language
    bool m_showLabel = true;
    bool m_showValue = true;
    bool m_showPercentage = false;
    CqTreeMapChartTileStyle m_tileStyle = CqTreeMapChartTileStyle::Default;
    double m_groupValueLessThan = 1.0; ///< percent
    CqColor m_textColor = defaultTextColor;
    std::vector<CqColor> m_colorSeries; ///< of the groups that show
    CqChartFormatMember m_dimensionDataFormat;
    CqChartFormatMember m_detailDataFormat;
    CqChartFormatMember m_valueDataFormat;
    bool m_mustRegroup = false; ///< a text has brought another grouping
};

#pragma once

#include "chart/CqChart.h"
#include "chart/CqChartDataAction.h"
#include "chart/CqChartFormatMember.h"
#include "charts/map/CqHeatMapChartDataUser.h"
#include "charts/map/CqHeatMapContentPanel.h"
#include "charts/map/CqHeatMapNames.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqFont.h"
#include "properties/CqPropertyAccessor.h"

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

class CqHeatMapColumnHeaderPanel;
class CqHeatMapLegend;
class CqHeatMapPanel;
class CqLabel;
class CqTableTextRuler;
struct CqHeatMapBands;

/// A heat map: a grid of cells whose colours follow their values, with the labels of its rows and
/// columns, a title for each of them, and the colour scale as its legend.
///
/// It takes a `CqHeatMapChartDataProvider` and shows at most 400 rows and columns. One that was read from a
/// text shows what the text has, until it has a provider and `prepareData` is called. Most setters only store:
/// call `setRequireToVerifyLayout(true)` afterwards, or not even a new colour shows.
///
/// Its code stands in CqHeatMapChart.cpp and CqHeatMapChartLayout.cpp.
class CQ_API CqHeatMapChart : public CqChart,
                              public CqHeatMapChartDataUser,
                              public CqPropertyAccessor,
                              public CqChartDataAction
{
public:
    CqHeatMapChart();
    ~CqHeatMapChart() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;

    void _customLayout(CqRect area) override;

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;

public:
    void resetData() override;
    void customReloadData() override;

    // Row and column labels, and the values in the cells.

    std::string getFontName() const { return m_fontName; }
    void setFontName(std::string name) { m_fontName = std::move(name); }
    int getFontSize() const { return m_fontSize; }
    void setFontSize(int size) { m_fontSize = size; }
    /// Of the values.
    CqColor getFontColor() const { return m_fontColor; }
    void setFontColor(CqColor color) { m_fontColor = color; }

    // Kept for texts: there is no such title.

    bool getShowHeaderTitle() const { return m_showHeaderTitle; }
    void setShowHeaderTitle(bool show) { m_showHeaderTitle = show; }
    std::string getHeaderTitleFontName() const { return m_headerTitleFontName; }
    void setHeaderTitleFontName(std::string name) { m_headerTitleFontName = std::move(name); }
    int getHeaderTitleSize() const { return m_headerTitleSize; }
    void setHeaderTitleSize(int size) { m_headerTitleSize = size; }
    CqColor getHeaderTitleColor() const { return m_headerTitleColor; }
    void setHeaderTitleColor(CqColor color) { m_headerTitleColor = color; }

    // Rows. The title's text is the provider's, unless the key "m_rowTitleValue" has another one. In narrow charts, it
    // gives way to names. Where not all figures or times have room, some show.

    bool getShowRowTitle() const { return m_showRowTitle; }
    void setShowRowTitle(bool show) { m_showRowTitle = show; }
    std::string getRowTitleFontName() const { return m_rowTitleFontName; }
    void setRowTitleFontName(std::string name) { m_rowTitleFontName = std::move(name); }
    int getRowTitleSize() const { return m_rowTitleSize; }
    void setRowTitleSize(int size) { m_rowTitleSize = size; }
    CqColor getRowTitleColor() const { return m_rowTitleColor; }
    void setRowTitleColor(CqColor color) { m_rowTitleColor = color; }
    bool getShowRowLabel() const { return m_showRowLabel; }
    void setShowRowLabel(bool show) { m_showRowLabel = show; }
    CqColor getRowLabelColor() const { return m_rowLabelColor; }
    void setRowLabelColor(CqColor color) { m_rowLabelColor = color; }

    // Columns, with the same for "m_columnTitleValue". In low charts, the title gives way to names.

    bool getShowColumnTitle() const { return m_showColumnTitle; }
    void setShowColumnTitle(bool show) { m_showColumnTitle = show; }
    std::string getColumnTitleFontName() const { return m_columnTitleFontName; }
    void setColumnTitleFontName(std::string name) { m_columnTitleFontName = std::move(name); }
    int getColumnTitleSize() const { return m_columnTitleSize; }
    void setColumnTitleSize(int size) { m_columnTitleSize = size; }
    CqColor getColumnTitleColor() const { return m_columnTitleColor; }
    void setColumnTitleColor(CqColor color) { m_columnTitleColor = color; }
    bool getShowColumnLabel() const { return m_showColumnLabel; }
    void setShowColumnLabel(bool show) { m_showColumnLabel = show; }
    CqColor getColumnLabelColor() const { return m_columnLabelColor; }
    void setColumnLabelColor(CqColor color) { m_columnLabelColor = color; }
    /// Whether columns have title and labels at the top or at the bottom.
    CqPosition getHorizontalHeaderPosition() const { return m_horizontalHeaderPosition; }
    void setHorizontalHeaderPosition(CqPosition position) { m_horizontalHeaderPosition = position; }

    // Values and their colours.

    /// They show where all of them fit.
    bool getShowValue() const { return m_showValue; }
    void setShowValue(bool show) { m_showValue = show; }
    /// Whether the scale goes through the centre colour.
    bool getIsDiverging() const { return m_isDiverging; }
    void setIsDiverging(bool isDiverging) { m_isDiverging = isDiverging; }
    CqColor getMinColor() const { return m_minColor; }
    void setMinColor(CqColor color) { m_minColor = color; }
    CqColor getCenterColor() const { return m_centerColor; }
    void setCenterColor(CqColor color) { m_centerColor = color; }
    CqColor getMaxColor() const { return m_maxColor; }
    void setMaxColor(CqColor color) { m_maxColor = color; }
    /// The range of the data. That of the colours may be another one: see "m_customMinMaxValue".
    double getMaxValueData() const { return m_maxValueData; }
    void setMaxValueData(double value) { m_maxValueData = value; }
    double getMinValueData() const { return m_minValueData; }
    void setMinValueData(double value) { m_minValueData = value; }

    // The legend. These mark layout, but for `setLegendLabelColor`.

    bool getShowChartLegend() const override { return m_showChartLegend; }
    void setShowChartLegend(bool show) override;
    /// What a chart of another kind takes over: whether the one that this one has taken over from showed its
    /// legend, until somebody calls `setShowChartLegend`.
    bool getShowLegendOfOtherKinds() const override
    {
        return m_showLegendOfOtherKinds.value_or(m_showChartLegend);
    }
    void setChartLegendPosition(CqPosition position) override;
    CqColor getLegendLabelColor() const { return m_chartLegendLabelColor; }
    void setLegendLabelColor(CqColor color);
    CqColor getChartLegendLabelColor() override { return m_chartLegendLabelColor; }
    void setChartLegendLabelColor(CqColor color) override;

    // How labels and values read. The setters take ownership, and the former format is the caller's.
    // Null changes nothing.

    CqChartDataFormat* getRowDataFormat() const { return m_rowDataFormat; }
    void setRowDataFormat(CqChartDataFormat* format);
    CqChartDataFormat* getColumnDataFormat() const { return m_columnDataFormat; }
    void setColumnDataFormat(CqChartDataFormat* format);
    CqChartDataFormat* getValueDataFormat() const { return m_valueDataFormat; }
    void setValueDataFormat(CqChartDataFormat* format);

protected:
    // Data, as the layout wants them.

    std::size_t obtainRowLabelCount() const;
    std::size_t obtainColumnLabelCount() const;
    std::string obtainRowLabelAtIndex(std::size_t index) const;
    std::string obtainColumnLabelAtIndex(std::size_t index) const;
    /// Columns and rows of the grid, which has at least one of each.
    std::size_t obtainDataCountX() const;
    std::size_t obtainDataCountY() const;
    /// `lowest` for a cell without a value.
    double obtainDataAtIndex(std::size_t x, std::size_t y) const;
    std::string obtainDataStringAtIndex(std::size_t x, std::size_t y) const;

    // The colour scale.

    double obtainMinValue() const { return m_customMinMaxValue ? obtainCustomMinValue() : m_minValueData; }
    double obtainMaxValue() const { return m_customMinMaxValue ? obtainCustomMaxValue() : m_maxValueData; }
    CqColor obtainGradientColor(double value) const;
    /// The colour at `position`, from 0.0 for the low end to 1.0 for the high one.
    static CqColor _obtainGradientColor(CqColor high, CqColor center, CqColor low, double position,
                                        bool isDiverging);

    // Steps of the layout, in their order.

    /// Leaves in `chartRect` what titles and legend don't take from the area.
    void _layoutChartRectLegendRectAndTitle(CqRect area, CqRect& chartRect, CqRect& legendRect);
    void _layoutChart(CqRect chartRect);
    void _layoutChartPanel(CqRect chartRect);
    void _layoutRowLabel(CqLabel* label, int textHeight, int textWidth, CqTextProperty property,
                         const std::string& text, CqRect rect);
    void _layoutColumnLabel(CqLabel* label, int textHeight, int textWidth, CqTextProperty property,
                            const std::string& text, CqRect rect, bool isSlanted, long long index);
    void _layoutChartContent();
    void _layoutContentCell(std::size_t x, std::size_t y, double value, const std::string& valueText);
    void _layoutLegend(CqRect legendRect);
    /// Gives the panel as many labels, which are its children.
    const std::vector<CqObject*>& prepareLabelsAtPanel(CqHeatMapPanel* panel, std::size_t count);
    void prepareContentCells(CqSize cells);

private:
    static const CqFields<CqHeatMapChart>& fields();

    // An end that isn't set is that of the present data.

    double obtainCustomMinValue() const
    {
        return m_customMinValue == highest ? m_minValueData : m_customMinValue;
    }
    double obtainCustomMaxValue() const
    {
        return m_customMaxValue == lowest ? m_maxValueData : m_customMaxValue;
    }

    void clearLabels();
    void dropOtherThanLabels();
    void adoptSavedCells();
    void fillCells();
    /// Of row and column labels and of the values.
    CqTextProperty obtainLabelProperty() const;
    static CqTextProperty obtainTextProperty(const std::string& fontName, int size, CqColor color);
    void updateLabelTexts();
    void separateLegend(CqRect area, CqRect& chartRect, CqRect& legendRect) const;
    static int obtainTitleThickness(bool isWanted, const std::string& text, const CqTextProperty& property,
                                    CqSize room);
    static bool costsNamesOrRows(const CqHeatMapBands& with, const CqHeatMapBands& without);
    const std::string& obtainRowTitleText() const;
    int obtainRowTitleWidth(CqSize room) const;
    void placeColumnTitle(CqRect& chartRect, CqRect& legendRect);
    void placeRowTitle(CqRect& chartRect);
    CqHeatMapBands obtainBands(CqSize size) const;
    void placePanels(const CqHeatMapBands& bands, CqSize size);
    void layoutLabels(const CqHeatMapBands& bands, const CqTextProperty& property, int lineHeight);
    std::string obtainShownName(const std::string& name, int width, double room);
    bool fitsValues(int width);

    std::vector<std::string> m_rowLabels; ///< as they read; of each layout
    std::vector<std::string> m_columnLabels;
    bool m_customMinMaxValue = false; ///< whether the colours have a range of their own
    double m_customMaxValue = lowest;
    double m_customMinValue = highest;
    std::string m_fontName;
    int m_fontSize = 12;
    CqColor m_fontColor = CqHeatMapContentPanel::defaultTextColor;
    bool m_showHeaderTitle = true;
    std::string m_headerTitleFontName;
    int m_headerTitleSize = 18;
    CqColor m_headerTitleColor{0, 0, 0, 1.0};
    bool m_showRowTitle = true;
    std::string m_rowTitleValue;
    std::string m_rowTitleFontName;
    int m_rowTitleSize = 18;
    CqColor m_rowTitleColor = cqCaptionColor;
    bool m_showRowLabel = true;
    CqColor m_rowLabelColor = cqCaptionColor;
    bool m_showColumnTitle = true;
    std::string m_columnTitleValue;
    std::string m_columnTitleFontName;
    int m_columnTitleSize = 18;
    CqColor m_columnTitleColor = cqCaptionColor;
    bool m_showColumnLabel = true;
    CqColor m_columnLabelColor = cqCaptionColor;
    bool m_showValue = false;
    bool m_isDiverging = true;
    CqColor m_minColor = cqLowColor;
    CqColor m_centerColor = cqMiddleColor;
    CqColor m_maxColor = cqHighColor;
    CqPosition m_horizontalHeaderPosition = CqPosition::Top;
    CqChartFormatMember m_rowDataFormat;
    CqChartFormatMember m_columnDataFormat;
    CqChartFormatMember m_valueDataFormat;
    CqHeatMapPanel* m_backgroundPanel;              ///< a child, like both titles and the legend
    CqHeatMapColumnHeaderPanel* m_columnLabelPanel; ///< within it, like the next two
    CqHeatMapPanel* m_rowLabelPanel;
    CqHeatMapContentPanel* m_contentPanel;
    CqChartLabel* m_rowTitle;
    CqChartLabel* m_columnTitle;
    CqHeatMapLegend* m_legend;
    bool m_showChartLegend = true;
    CqColor m_chartLegendLabelColor = cqCaptionColor;
    int m_contentHeight = 0; ///< of all cells
    int m_contentWidth = 0;
    CqHeatMapNames m_rowNames;
    CqHeatMapNames m_columnNames;
    std::unique_ptr<CqTableTextRuler> m_ruler;
    bool m_isSaved = false; ///< whether the cells are those of a text
    std::optional<bool> m_showLegendOfOtherKinds;
};

#pragma once

#include "charts/table/CqTablePanelTypes.h"
#include "foundation/CqHintInfo.h"
#include "scene/CqPanel.h"
#include "widgets/CqHintDelegate.h"

#include <map>
#include <utility>

class CqTableChart;

/// One of the ten regions of a table, with all that its picture needs: the cells in
/// sight, and how they look.
///
/// The chart fills it, again whenever the table is scrolled, and the background panel
/// draws it. Columns and rows are those of the whole table; positions are the panel's.
/// Nothing here lays out or repaints.
class CQ_API CqTablePanel : public CqPanel, public CqHintDelegate
{
public:
    CqTablePanel() : CqTablePanel(nullptr) {}
    /// `chart` hears which row the pointer is on; it may be null.
    explicit CqTablePanel(CqTableChart* chart);

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    /// False for every text of a panel: its list of colours stands under the key of the
    /// node's own.
    bool customDeserialize() override;

    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void pointerLost() override;

    using CqPanel::addChild;
    bool addChild(CqObject* child) override;

    // Filling. What is there already is replaced.

    /// Empties the panel for these columns and rows, the last ones included. Keeps the
    /// captions and texts of the second dimension's hints, save those of the columns.
    void initCell(std::uint64_t xStart, std::uint64_t xEnd, std::uint64_t yStart, std::uint64_t yEnd);
    void addValueInfo(std::uint64_t column, std::uint64_t row, std::string displayString, double value,
                      bool showHint);
    void addHintLeftInfo(std::uint64_t row, std::string text);
    /// With a caption of its own where that isn't the panel's.
    void addHintSubleftInfo(std::uint64_t row, std::string text, std::string caption = {});
    void clearHintSubleftInfo();
    void addHintTopInfo(std::uint64_t column, std::string text);
    /// With a caption of its own, as above.
    void addHintSubtopInfo(std::uint64_t column, std::string text, std::string caption = {});
    // Of the dimensions between those two. `initCell` forgets them, and no text has them.
    void addHintInnerLeftInfo(std::uint64_t row, std::string caption, std::string text);
    void addHintInnerTopInfo(std::uint64_t column, std::string caption, std::string text);
    void addColumnBackgroundColor(std::uint64_t column, CqColor color);
    void addColumnDataType(std::uint64_t column, CqChartDataType dataType);
    void addColumnDatabarInfo(std::uint64_t column, bool showbar, bool showbarOnly, double leftValue,
                              double rightValue, CqColor positiveBarColor, CqColor negativeBarColor,
                              CqColor axisColor);
    void addIsSubTotal(std::uint64_t column, bool isSubTotal);
    void addIsGroupRow(std::uint64_t row, long long groupIndex, CqTableColumnHeaderInfoType type);
    /// One for each column, or a single one for all.
    void addValueHeader(std::string caption);
    void addGridLineXPosition(long long position, bool isGroupBoundery);
    void addGridLineYPosition(long long position, bool isGroupBoundery);

    // Settings.

    CqTablePanelType getPanelType() const { return m_panelType; }
    void setPanelType(CqTablePanelType type) { m_panelType = type; }
    std::string getTopHeader() const { return m_topHeader; }
    void setTopHeader(std::string caption) { m_topHeader = std::move(caption); }
    std::string getSubTopHeader() const { return m_subTopHeader; }
    void setSubTopHeader(std::string caption) { m_subTopHeader = std::move(caption); }
    std::string getLeftHeader() const { return m_leftHeader; }
    void setLeftHeader(std::string caption) { m_leftHeader = std::move(caption); }
    std::string getSubleftHeader() const { return m_subleftHeader; }
    void setSubleftHeader(std::string caption) { m_subleftHeader = std::move(caption); }
    std::vector<std::string> getValueHeaders() const { return m_valueHeaders; }
    CqTextProperty& getTextProperty() { return m_textProperty; }
    CqTextProperty& getRowSubtotalTextProperty() { return m_rowSubtotalTextProperty; }
    CqTextProperty& getColumnSubtotalTextProperty() { return m_columnSubtotalTextProperty; }
    bool getShowTopEdge() const { return m_showTopEdge; }
    void setShowTopEdge(bool show) { m_showTopEdge = show; }
    bool getShowBottomEdge() const { return m_showBottomEdge; }
    void setShowBottomEdge(bool show) { m_showBottomEdge = show; }
    bool getShowLeftEdge() const { return m_showLeftEdge; }
    void setShowLeftEdge(bool show) { m_showLeftEdge = show; }
    bool getShowRightEdge() const { return m_showRightEdge; }
    void setShowRightEdge(bool show) { m_showRightEdge = show; }
    CqColor getGroupBorderColor() const { return m_groupBorderColor; }
    void setGroupBorderColor(CqColor color) { m_groupBorderColor = color; }
    bool getShowVerticalGridLine() const { return m_showVerticalGridLine; }
    void setShowVerticalGridLine(bool show) { m_showVerticalGridLine = show; }
    bool getShowHorizontialGridLine() const { return m_showHorizontialGridLine; }
    void setShowHorizontialGridLine(bool show) { m_showHorizontialGridLine = show; }
    bool getPaintAsAlternateRowColor() const { return m_paintAsAlternateRowColor; }
    void setPaintAsAlternateRowColor(bool paint) { m_paintAsAlternateRowColor = paint; }
    CqColor getColumnSubTotalBackgroundColor() const { return m_columnSubTotalBackgroundColor; }
    void setColumnSubTotalBackgroundColor(CqColor color) { m_columnSubTotalBackgroundColor = color; }
    CqColor getRowSubTotalBackgroundColor() const { return m_rowSubTotalBackgroundColor; }
    void setRowSubTotalBackgroundColor(CqColor color) { m_rowSubTotalBackgroundColor = color; }
    std::uint64_t getXIndexStart() const { return m_xIndexStart; }
    std::uint64_t getXIndexEnd() const { return m_xIndexEnd; }
    std::uint64_t getYIndexStart() const { return m_yIndexStart; }
    std::uint64_t getYIndexEnd() const { return m_yIndexEnd; }

    // What the picture needs. Unless said otherwise, asking for a column or row without
    // an entry adds the default one, which then stands in the text too.

    std::uint64_t getGridLineXPositionCount() const { return m_gridLineXPosition.size(); }
    std::uint64_t getGridLineYPositionCount() const { return m_gridLineYPosition.size(); }
    /// 0 and false beyond the last line.
    long long getGridLineXPositionAtIndex(std::uint64_t index) const;
    long long getGridLineYPositionAtIndex(std::uint64_t index) const;
    bool getGridLineXIsGroupAtIndex(std::uint64_t index) const;
    bool getGridLineYIsGroupAtIndex(std::uint64_t index) const;
    /// Adds nothing.
    CqTableValueInfo obtainTableData(std::uint64_t column, std::uint64_t row) const;
    CqChartDataType obtainDataType(std::uint64_t column) { return m_dataType[column]; }
    bool getIsSubtotalAtIndex(std::uint64_t column) { return m_isSubTotal[column]; }
    CqTableColumnDataBarInfo getColumnDatabarInfoAtIndex(std::uint64_t column)
    {
        return m_columnDatabarInfos[column];
    }
    long long getIsGroupRowGroupIndexAtIndex(std::uint64_t row) { return m_isGroupRow[row].first; }
    CqTableColumnHeaderInfoType getIsGroupRowTypeAtIndex(std::uint64_t row)
    {
        return m_isGroupRow[row].second;
    }
    std::uint64_t obtainIsSubtotalCount() const { return m_isSubTotal.size(); }
    std::uint64_t obtainIsGroupRowCount() const { return m_isGroupRow.size(); }
    /// Whether some row, from row 0 on, stands in a group of another number than its own.
    bool hasGroupRow();
    /// With the colours of subtotals, of every other row and of the row under the pointer.
    CqColor obtainBackground(std::uint64_t column, std::uint64_t row, bool isForWindow = true);

    /// With the lines around it; empty for one that is out of sight.
    CqRect obtainRowRect(std::uint64_t row) const;

    /// The row to highlight. True when that is news.
    bool setMouseOver(bool over, std::uint64_t row);
    /// For new data: no row is highlighted, and this panel's hint goes.
    void forgetPointer();
    bool getMouseOver() const { return m_mouseOver; }
    std::uint64_t getMouseOverIndex() const { return m_mouseOverIndex; }

protected:
    void giveSpace(CqObject* child) override;

    CqHintInfo m_hintInfo{true};

private:
    static const CqFields<CqTablePanel>& fields();

    void findHoveredCell(CqPoint point);
    void reportHoveredRow();
    void showCellHint(CqEvent event);
    void describeCell(const std::string& text);
    void addHintRow(const std::string& caption, const std::map<std::uint64_t, std::string>& captions,
                    const std::map<std::uint64_t, std::string>& texts, std::uint64_t index);
    bool isRowRegion() const;
    bool isShaded(std::uint64_t row);

    CqTableChart* m_tableChart; ///< the chart that this is a part of
    CqTablePanelType m_panelType = CqTablePanelType::Background;
    bool m_showTopEdge = false;
    bool m_showBottomEdge = false;
    bool m_showLeftEdge = false;
    bool m_showRightEdge = false;
    CqColor m_groupBorderColor;
    std::uint64_t m_xIndexStart = 0;
    std::uint64_t m_xIndexEnd = 0;
    std::uint64_t m_yIndexStart = 0;
    std::uint64_t m_yIndexEnd = 0;

    // Hints: the captions of their rows, and the texts for each column or row.
    std::string m_topHeader;
    std::string m_subTopHeader;
    std::string m_leftHeader;
    std::string m_subleftHeader;
    std::vector<std::string> m_valueHeaders;
    std::map<std::uint64_t, std::string> m_hintLeftInfo;
    std::map<std::uint64_t, std::string> m_hintSubleftInfo;
    std::map<std::uint64_t, std::string> m_hintTopInfo;
    std::map<std::uint64_t, std::string> m_hintSubtopInfo;

    std::map<std::uint64_t, CqColor> m_columnBackgroundColors;
    std::map<std::pair<std::uint64_t, std::uint64_t>, CqTableValueInfo> m_tableData;
    std::map<std::uint64_t, CqChartDataType> m_dataType;
    std::map<std::uint64_t, bool> m_isSubTotal;
    std::map<std::uint64_t, CqTableColumnDataBarInfo> m_columnDatabarInfos;
    /// The number of a row's group, and what the row is there.
    std::map<std::uint64_t, std::pair<long long, CqTableColumnHeaderInfoType>> m_isGroupRow;

    CqTextProperty m_textProperty;
    CqTextProperty m_rowSubtotalTextProperty;
    CqTextProperty m_columnSubtotalTextProperty;
    std::vector<CqTableGridLinePosition> m_gridLineYPosition;
    std::vector<CqTableGridLinePosition> m_gridLineXPosition;
    bool m_showVerticalGridLine = false;
    bool m_showHorizontialGridLine = false;
    bool m_paintAsAlternateRowColor = false;
    CqColor m_columnSubTotalBackgroundColor;
    CqColor m_rowSubTotalBackgroundColor;

    long long m_hoverColumnIndex = -1; ///< from the first column in sight; -1: none
    long long m_hoverRowIndex = -1;
    bool m_mouseOver = false;
    std::uint64_t m_mouseOverIndex = 0;
    std::map<std::uint64_t, std::string> m_subleftHeaders; ///< of rows that don't have `m_subleftHeader`
    std::map<std::uint64_t, std::string> m_subTopHeaders;  ///< of columns that don't have `m_subTopHeader`
    /// Captions and texts of hints, in their order.
    using HintRows = std::vector<std::pair<std::string, std::string>>;
    std::map<std::uint64_t, HintRows> m_innerLeftHints; ///< by row
    std::map<std::uint64_t, HintRows> m_innerTopHints;  ///< by column
};

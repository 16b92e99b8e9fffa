#pragma once

#include "chart/CqChart.h"
#include "chart/CqChartDataAction.h"
#include "chart/CqChartFormatMember.h"
#include "charts/table/CqTableChartDataUser.h"
#include "charts/table/CqTableDatabarInfo.h"
#include "charts/table/CqTableEdges.h"
#include "charts/table/CqTablePanelTypes.h"
#include "foundation/CqTextProperty.h"
#include "properties/CqPropertyAccessor.h"
#include "render/CqTableTextRuler.h"
#include "widgets/CqVirtualScrollViewDelegate.h"

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

class CqTableBackgroundPanel;
class CqTableColumnHeaderPanel;
class CqTablePanel;
class CqTableWidths;
class CqVirtualScrollView;

/// What a table has set for each field, by its key.
template<class T>
using CqTableSettings = std::map<std::string, std::unique_ptr<T>>;
/// Entries whose fields are away; the last to go comes last.
template<class T>
using CqTableAbsent = std::vector<typename CqTableSettings<T>::node_type>;

/// A pivot table of any size: headers, values, subtotals, totals and data bars.
///
/// Its provider is a `CqTableChartDataProvider`. Only the cells in sight exist; the table
/// fills its ten panels anew when it is laid out and when it is scrolled. Users drag the
/// edges of columns, or click them twice to fit them to their texts.
///
/// A row total is the total of one row and stands at the right, a column total stands at
/// the bottom; subtotals are named the same way. But for offsets, the setters only store: a text, a
/// format, or `setRequireToVerifyLayout` brings the change to the screen.
///
/// Texts keep the widths of columns: with column dimensions under the words of their headers, so that each
/// language has its own, and without under the UUIDs of their fields.
class CQ_API CqTableChart : public CqChart,
                            public CqTableChartDataUser,
                            public CqPropertyAccessor,
                            public CqVirtualScrollViewDelegate,
                            public CqChartDataAction
{
public:
    CqTableChart();
    ~CqTableChart() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;

    void _customLayout(CqRect rect) override;
    bool customMouseDown(CqEvent event, bool& route) override;
    bool customMouseLeave(CqEvent event, bool& route) override;

    // The pointer on the edges of columns. False ends the event here.

    virtual bool reponderMouseDragging(CqEvent event, bool& handled);
    virtual bool reponderMouseMove(CqEvent event, bool& handled);
    virtual bool reponderMouseDoubleClick(CqEvent event, bool& handled);

    void customPrepareData(CqChartDataProvider* provider) override;
    void beforeReloadData() override;
    void customReloadData() override;
    void customReloadColors() override;
    std::string obtainFormattedDataForColorSeries(std::string text, bool isNullOrBlank) override;
    bool isDefaultColorGround() const override { return true; }

    using CqVirtualScrollViewDelegate::virtualScrollViewContentOffsetChanged;
    void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, CqEvent event) override;

    // Looks.

    std::string getFontName() const { return m_fontName; }
    void setFontName(std::string name) { m_fontName = std::move(name); }
    int getFontSize() const { return m_fontSize; }
    void setFontSize(int size) { m_fontSize = size; }
    CqColor getFontColor() const { return m_fontColor; }
    void setFontColor(CqColor color) { m_fontColor = color; }
    bool getShowAlternateRowColors() const { return m_showAlternateRowColors; }
    void setShowAlternateRowColors(bool show) { m_showAlternateRowColors = show; }
    bool getShowVerticalGridLine() const { return m_showVerticalGridLine; }
    void setShowVerticalGridLine(bool show) { m_showVerticalGridLine = show; }
    bool getShowHorizontalGridLine() const { return m_showHorizontalGridLine; }
    void setShowHorizontalGridLine(bool show) { m_showHorizontalGridLine = show; }
    CqColor getCellBorderColor() const { return m_cellBorderColor; }
    void setCellBorderColor(CqColor color) { m_cellBorderColor = color; }
    CqColor getGroupBorderColor() const { return m_groupBorderColor; }
    void setGroupBorderColor(CqColor color) { m_groupBorderColor = color; }

    // Totals at the right and at the bottom.

    bool getShowRightTotal() const { return m_showRowTotal; }
    void setShowRightTotal(bool show) { m_showRowTotal = show; }
    std::string getTotalRightLabel() const { return m_totalRowLabel; }
    void setTotalRightLabel(std::string label) { m_totalRowLabel = std::move(label); }
    CqColor getTotalRightColor() const { return m_totalRowColor; }
    void setTotalRightColor(CqColor color) { m_totalRowColor = color; }
    CqColor getRowTotalBackgroundColor() const { return m_rowTotalBackgroundColor; }
    void setRowTotalBackgroundColor(CqColor color) { m_rowTotalBackgroundColor = color; }
    bool getShowBottomTotal() const { return m_showColumnTotal; }
    void setShowBottomTotal(bool show) { m_showColumnTotal = show; }
    std::string getTotalBottomLabel() const { return m_totalColumnLabel; }
    void setTotalBottomLabel(std::string label) { m_totalColumnLabel = std::move(label); }
    CqColor getTotalBottomColor() const { return m_totalColumnColor; }
    void setTotalBottomColor(CqColor color) { m_totalColumnColor = color; }
    CqColor getColumnTotalBackgroundColor() const { return m_columnTotalBackgroundColor; }
    void setColumnTotalBackgroundColor(CqColor color) { m_columnTotalBackgroundColor = color; }

    // Subtotals: columns along the rows, rows down the columns.

    bool getShowRowSubTotal() const { return m_showRowSubTotal; }
    void setShowRowSubTotal(bool show) { m_showRowSubTotal = show; }
    std::string getRowSubtotalLabel() const { return m_rowSubtotalLabel; }
    void setRowSubtotalLabel(std::string label) { m_rowSubtotalLabel = std::move(label); }
    CqColor getRowSubtotalColor() const { return m_rowSubtotalColor; }
    void setRowSubtotalColor(CqColor color) { m_rowSubtotalColor = color; }
    CqColor getRowSubtotalBackgroundColor() const { return m_rowSubtotalBackgroundColor; }
    void setRowSubtotalBackgroundColor(CqColor color) { m_rowSubtotalBackgroundColor = color; }
    bool getShowColumnSubTotal() const { return m_showColumnSubTotal; }
    void setShowColumnSubTotal(bool show) { m_showColumnSubTotal = show; }
    std::string getColumnSubtotalLabel() const { return m_columnSubtotalLabel; }
    void setColumnSubtotalLabel(std::string label) { m_columnSubtotalLabel = std::move(label); }
    CqColor getColumnSubtotalColor() const { return m_columnSubtotalColor; }
    void setColumnSubtotalColor(CqColor color) { m_columnSubtotalColor = color; }
    CqColor getColumnSubtotalBackgroundColor() const { return m_columnSubtotalBackgroundColor; }
    void setColumnSubtotalBackgroundColor(CqColor color) { m_columnSubtotalBackgroundColor = color; }

    // Formats and data bars, by the UUID of a field. They stay the table's own. Each change of a format lays the
    // table out. The setters of data bars only store: `setRequireToVerifyLayout(true)` and the layout that follows
    // show the change, or the next load does. A write by key path, or a text, asks for that layout by itself.

    /// Null when no dimension or value has this UUID. A field keeps its settings wherever it stands, also
    /// while it is away. The first row dimension always has the same object, and so has the first column
    /// dimension: it takes over the settings of whichever field comes there.
    CqChartDataFormat* getDataFormat(const std::string& uuid);
    /// Adds all of them.
    void getDataFormat(std::map<std::string, CqJsonObject*>& formats);
    /// Null when there is no such value. Its settings are kept while it is away.
    CqTableDatabarInfo* getDatabarInfo(const std::string& valueUUID);
    /// Adds all of them, under "m_databars." and the UUID.
    void getDatabarInfo(std::map<std::string, CqJsonObject*>& infos);

    // Scrolling.

    /// How far the content is scrolled. An offset outside it goes back to 0.
    long long getOffsetX();
    /// Shows with the next `repaint`, and on the next page of a print.
    void setOffsetX(long long offset);
    long long getOffsetY();
    void setOffsetY(long long offset);
    bool requireScrollBarVertical();
    bool requireScrollBarHorizontal();
    void setScrollBarColor(CqColor color);
    void setScrollBarSliderColor(CqColor color);

    /// Of cells, for measuring them.
    CqTextProperty getTextProperty() const;
    /// Of a row with this text.
    int getCellHeight(const std::string& text);

    /// The panels of rows tell which row the pointer is on; all three highlight it.
    void contentCellMouseOver(CqTablePanelType type, std::uint64_t row, bool mouseOver);

    // Texts as the user reads them (CqTableChartTexts.cpp). `level` is the row dimension,
    // or the header row counted from the bottom.

    std::string obtainRowHeaderDisplayString(std::uint64_t row, std::uint64_t level);
    /// The same with another value in the place of the row's own.
    std::string obtainRowHeaderDisplayString(std::uint64_t row, std::uint64_t level, std::string text);
    std::string obtainRowGroupHeaderDisplayString(std::uint64_t row, std::uint64_t level);
    std::string obtainColumnHeaderDisplayString(std::uint64_t column, std::uint64_t level);
    std::string obtainValueDisplayString(std::uint64_t column, std::uint64_t row);
    std::string obtainTotalDisplayString(std::uint64_t column, double value);
    std::string obtainRowTotalDisplayString(std::uint64_t row, std::uint64_t valueMetric);
    std::string obtainColumnTotalDisplayString(std::uint64_t column);
    std::string obtainTotalOfTotalDisplayString(std::uint64_t valueMetric);

    // The same for measuring many: true with a text that is long enough to matter and not in
    // `seen` yet. `extra` starts at -1 and keeps how many bytes formatting adds.

    bool obtainRowHeaderDisplayStringForResize(std::uint64_t row, std::uint64_t level,
                                               std::set<std::string>& seen, long long& extra,
                                               std::string& text);
    bool obtainRowHeaderDisplayStringForResize(std::uint64_t row, std::uint64_t level,
                                               std::set<std::string>& seen, long& extra, std::string& text)
    {
        return obtainRowHeaderDisplayStringForResize(row, level, seen, CqLongAsLongLong(extra), text);
    }
    bool obtainValueDisplayStringForResize(std::uint64_t column, std::uint64_t row,
                                           std::set<std::string>& seen, long long& extra, std::string& text);
    bool obtainValueDisplayStringForResize(std::uint64_t column, std::uint64_t row,
                                           std::set<std::string>& seen, long& extra, std::string& text)
    {
        return obtainValueDisplayStringForResize(column, row, seen, CqLongAsLongLong(extra), text);
    }

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;

    // Layout, in this order (CqTableChartLayout.cpp and CqTableChartFilling.cpp).

    /// Whether there is anything to lay out.
    bool isDrawable() const;
    void _setPanelVisible();
    void _calculateTableRect();
    void _paintPanel(CqRect rect);
    /// Fills the panels with what is visible at the offsets.
    void _paintContent();

    /// Fits a column to its texts: the row headers (LeftTop), a column (Top) or a column of
    /// row totals (RightTop).
    void autoResizeColumn(CqTablePanelType type, std::uint64_t index);
    void paintTablePanel(CqTablePanel* panel, CqTablePanelType type, CqRect rect);

private:
    struct Sight;
    struct FirstFields;

    static const CqFields<CqTableChart>& fields();
    static const CqFields<CqTableChart>& borderFields();

    // CqTableChartStorage.cpp
    void writeFormats();
    void writeFirstFields();
    void writeDatabars();
    bool readFirstFields();
    bool readFormats();
    bool readDatabars();
    bool readWidths();
    template<class T, class Make>
    bool readNamedObjects(const std::string& labelsKey, const std::string& listKey,
                          CqTableSettings<T>& objects, CqTableAbsent<T>& absent, Make make);
    void dropForeignPanels();

    // CqTableChart.cpp
    void formatHasChanged();
    std::unique_ptr<CqChartDataFormat> makeFormat();
    std::unique_ptr<CqTableDatabarInfo> makeDatabarInfo();
    void initDatabarRange(const std::string& key, CqTableDatabarInfo& info);
    std::set<std::string> obtainFields() const;
    std::set<std::string> obtainDatabarKeys() const;
    void reloadDatabars();
    void reloadFormats(const std::set<std::string>& fields);
    void bringBackFormats(const std::set<std::string>& fields);
    CqChartDataFormat& formatOf(const std::string& field);
    FirstFields obtainFirstFields(const std::set<std::string>& fields) const;
    void passOnFirstFormats(const FirstFields& present);
    void resetDatabars();
    void resetFormats();
    std::vector<CqTablePanel*> regions() const;

    // CqTableChartTexts.cpp
    std::string formatNumber(double value, const std::string& raw, const std::string& uuid);
    std::string formatMoment(const std::string& text, CqChartDataType type, CqChartAggregateType aggregate,
                             const std::string& uuid);

    // CqTableChartLayout.cpp
    void shareRoom(CqRect rect);
    void shareWidth(int width);
    void shareHeight(int height);
    long long columnsWidth() const;
    bool showsRowTotals() const { return m_showRowTotal && hasRowTotal(); }

    // CqTableChartFilling.cpp
    bool _cellShouldShowHint(const std::string& text, const CqTextProperty& property, long long width);
    void fillCorner(CqTablePanel& corner, const std::string& text);
    Sight obtainSight();
    void initPanels(const Sight& sight);
    void fillColumnHeaders(const Sight& sight);
    void fillColumnHeader(const Sight& sight, std::uint64_t column, std::uint64_t level, bool startsGroup);
    void fillRowTotalHeaders();
    void fillColumns(const Sight& sight);
    void fillColumnHints(std::uint64_t column);
    void fillDatabar(std::uint64_t column);
    void fillRows(const Sight& sight);
    void fillRowHints(std::uint64_t row, const std::string& text);
    void fillRowTotals();
    void fillValues(const Sight& sight);
    void fillCaptions();

    // CqTableChartPointer.cpp
    struct Edge
    {
        CqTablePanel* panel = nullptr;
        std::uint64_t column = 0;
        std::pair<std::string, int> name{}; ///< of a column with values: its index changes with the data
        std::optional<int> columnStart{};   ///< when the drag began, from the left of the table
    };
    bool isOnTable(CqPoint point);
    Edge findEdge(CqPoint point);
    void setCursor(int cursor, const CqEvent& event);
    int startOf(const Edge& edge) const;
    void dragEdge(CqPoint point);
    void scrollToNewOffset();

    std::string m_fontName;
    int m_fontSize = 12;
    CqColor m_fontColor = cqTableTextColor;
    bool m_showAlternateRowColors = true;
    bool m_showVerticalGridLine = true;
    bool m_showHorizontalGridLine = true;
    bool m_showRowTotal = true;
    std::string m_totalRowLabel;
    CqColor m_totalRowColor = cqTableTextColor;
    CqColor m_rowTotalBackgroundColor{229, 247, 255};
    bool m_showColumnTotal = true;
    std::string m_totalColumnLabel;
    CqColor m_totalColumnColor = cqTableTextColor;
    CqColor m_columnTotalBackgroundColor{229, 247, 255};
    CqColor m_rowSubtotalColor = cqTableSubtotalColor;
    CqColor m_rowSubtotalBackgroundColor{231, 248, 232};
    CqColor m_columnSubtotalColor = cqTableSubtotalColor;
    CqColor m_columnSubtotalBackgroundColor{231, 248, 232};
    CqChartFormatMember m_rowDataFormat;    ///< of the first row dimension
    CqChartFormatMember m_columnDataFormat; ///< of the first column dimension
    CqTableSettings<CqChartDataFormat> m_valueDataFormats;
    CqColor m_cellBorderColor{217, 217, 217};
    CqColor m_groupBorderColor{121, 121, 121};
    CqTableSettings<CqTableDatabarInfo> m_databarInfos;

    CqVirtualScrollView* m_scrollView; ///< a child, and in it the panels
    CqTableBackgroundPanel* m_backgroundPanel;
    CqTablePanel* m_leftTopPanel;
    CqTablePanel* m_leftBottomPanel;
    CqTableColumnHeaderPanel* m_rightTopPanel;
    CqTablePanel* m_rightBottomPanel;
    CqTableColumnHeaderPanel* m_topPanel;
    CqTablePanel* m_leftPanel;
    CqTablePanel* m_bottomPanel;
    CqTablePanel* m_rightPanel;
    CqTablePanel* m_contentPanel;

    long long m_offsetX = 0;
    long long m_offsetY = 0;
    CqTableEdges m_columnEdges;
    CqTableEdges m_rowEdges;
    CqTableTextRuler m_ruler;

    int m_topPanelHeight = -1;
    int m_bottomPanelHeight = -1;
    std::unique_ptr<CqTableWidths> m_widths;

    int m_cursor = 0;
    Edge m_resizeEdge; ///< under the pointer

    // What a chart shows that may be too small for it all; 0 hides a region.
    int m_shownLeftWidth = 0;
    int m_shownRowTotalsWidth = 0;
    int m_shownColumnTotalsHeight = 0;
    int m_barBelow = 0;
    int m_barAtRight = 0;
    int m_roomForRowTotals = 0;

    bool m_hasNewOffset = false; ///< from the host, for the scroll view

    struct FirstFields
    {
        std::optional<std::string> row;
        std::optional<std::string> column;
    };
    /// Whose settings the formats of the first dimensions have; none: of those that come first at the next
    /// load.
    std::optional<FirstFields> m_firstFields;
    CqTableAbsent<CqChartDataFormat> m_absentFormats;
    CqTableAbsent<CqTableDatabarInfo> m_absentDatabars;
};

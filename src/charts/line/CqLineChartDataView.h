#pragma once

#include "charts/axis/CqAxisChartDataView.h"
#include "foundation/CqEnums.h"

#include <string>
#include <vector>

class CqAxisChartDataSource;
class CqLineChartProperty;
class CqLinePoint;
class CqLines;
class CqLineSegment;

/// The lines or areas that one value axis measures.
///
/// Each layout makes all of them anew from the data, with points for the categories on show. So
/// whatever changes, it is enough to ask for a layout.
///
/// Its code stands in CqLineChartDataView.cpp (state, highlights) and CqLineChartDataViewBuilding.cpp
/// (from data to lines).
class CqLineChartDataView : public CqAxisChartDataView
{
public:
    CqLineChartDataView();
    ~CqLineChartDataView() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    // Markers on the edges of the plot reach beyond it.

    CqRect customDirtyRect() override;
    /// Cuts off what scrolls out of the view.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    void reloadColors() override;
    double obtainMinXAxisValueSpacing() override;

    std::optional<CqCategoryAtPoint> findCategory(CqPoint point) override;
    CqHighlightResult highlight(CqEvent event) override;
    CqHighlightResult linkedHighLight(CqChartDataPath* path) override;
    CqHighlightResult clearHighlights() override;
    /// A narrow band at the highlighted category.
    CqDoubleRect obtainHighlightRect() override;
    void styleHint(CqHintInfo& hint) override;
    CqObject* obtainHighlightedNode() override;
    std::optional<std::size_t> findLinkedCategory(const std::string& rawValue,
                                                  std::optional<std::size_t> place) override;

    CqLines* getLines() const { return m_lines; }
    /// The lines whose points are painted right after `lines`. Areas would cover them, so the last view of a
    /// chart has those of all its views.
    std::vector<CqLines*> obtainLinesToMark(CqLines* lines);
    /// `Line` or `Area`, or one of the secondary ones. Unlike the next three, it decides what
    /// is drawn.
    CqAxisChartType getChartType() const { return m_chartType; }
    void setChartType(CqAxisChartType type) { m_chartType = type; }
    /// Of the rows in tooltips.
    CqSymbolStyle getLineSymbolStyle() const { return m_lineSymbolStyle; }
    void setLineSymbolStyle(CqSymbolStyle style) { m_lineSymbolStyle = style; }
    /// Whether lines are named by the groups that split the data.
    bool getSupportGroup() const { return m_supportGroup; }
    void setSupportGroup(bool support) { m_supportGroup = support; }
    /// Stays the chart's.
    CqLineChartProperty* getLineChartProperty() const { return m_lineChartProperty; }
    void setLineChartProperty(CqLineChartProperty* property) { m_lineChartProperty = property; }

private:
    /// What a line has in a category.
    struct Datum
    {
        bool isMissing = true;
        bool isGenerated = false; ///< the line goes on over it
        bool isFlat = false;      ///< missing in a stack that has others
        double value = 0.0;
        double height = 0.0;     ///< where it is drawn on the axis: with stacking, on those before
        double percentage = 0.0; ///< of the category
    };
    struct Column
    {
        std::size_t category = 0;
        std::string label;
        std::string rawValue;
        std::vector<Datum> data; ///< of each line
        bool hasShares = false;  ///< worth telling beside values
    };

    static const CqFields<CqLineChartDataView>& fields();

    bool isStacked() const;
    bool isStackedTo100() const;
    std::vector<CqLineChartDataView*> obtainShownViews();
    void updateDrawing();
    void _registerReferenceLinePaint();
    bool _paintReferenceLine(CqPaintConfig* config);

    // Making the lines.
    void _updateLines();
    void prepareLines(bool isGrouped);
    Datum obtainDatum(const CqAxisChartDataSource& data, std::size_t line, std::size_t category) const;
    std::vector<Datum> obtainColumnData(const CqAxisChartDataSource& data, std::size_t category) const;
    bool hasShares(const std::vector<Datum>& column) const;
    std::vector<Column> obtainVisibleColumns(const CqAxisChartDataSource& data);
    std::string obtainLineName(const CqAxisChartDataSource& data, std::size_t line, bool isGrouped) const;
    CqLineSegment* addLine(std::size_t line);
    void addPoints(const CqAxisChartDataSource& data, const std::vector<Column>& columns, std::size_t line,
                   const std::string& name, CqLineSegment& segment);
    CqLinePoint* addPoint(const Column& column, std::size_t line, CqLineSegment& segment);
    void addFlatPlace(const Column& column, std::size_t line, CqLineSegment& segment);
    void addPointBeyond(const CqAxisChartDataSource& data, const Column& column, int direction,
                        std::size_t line, CqLineSegment& segment);
    int obtainX(std::size_t category) const;
    int obtainY(double value) const;

    CqLines* m_lines; ///< a child
    CqAxisChartType m_chartType = CqAxisChartType::Line;
    CqSymbolStyle m_lineSymbolStyle = CqSymbolStyle::Line;
    CqLineChartProperty* m_lineChartProperty = nullptr;
    bool m_drawLine = true;
    bool m_drawArea = false;
    bool m_supportGroup = true;

    // Of the present layout.
    CqPoint m_xAxisOffset;
    CqPoint m_yAxisOffset;
    CqRect m_paintRect; ///< the plot
};

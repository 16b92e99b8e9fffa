#pragma once

#include "charts/axis/CqHighlightResult.h"
#include "foundation/CqAlive.h"
#include "scene/CqObject.h"
#include "widgets/CqHintDelegate.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class CqChartDataPath;
class CqLineChartDataView;
struct CqLineDrawing;
class CqLinePoint;
class CqLineSegment;
class CqXYAxisChart;
struct CqCategoryAtPoint;
struct CqHintRowInfo;

/// All lines of a data view: draws them and highlights their points, a category at a time.
///
/// Whoever fills it calls `clear`, then the settings, `addLineSegment` for each line with its
/// points, and in the end `update`. The highlighted category stays the same over that.
///
/// Its code stands in CqLines.cpp (lines, settings, painting) and CqLinesHighlight.cpp.
class CQ_API CqLines : public CqObject, public CqHintDelegate
{
public:
    /// Pixels around the plot: markers on its edge reach beyond it, and figures stand above them.
    static constexpr int roomAround = 16;

    CqLines();
    ~CqLines() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;
    // Both count the markers.

    CqRect customDirtyRect() override;
    bool inRect(CqRect rect) override;
    /// Before a right click, the points under the pointer ask the host for a menu.
    void preparePress(CqEvent event) override;
    /// Lines and areas, then all markers, then all labels. That holds for all data views of a chart: the last
    /// one paints the points of the others, too.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // Lines.

    /// A new line with the settings of this node, which owns it.
    CqLineSegment* addLineSegment();
    /// Deletes the lines.
    void clear();
    void update();
    /// For linked highlights: the point stands in the category with this text.
    void updateColRawValueLinePointsMap(const char* rawValue, CqLinePoint* point);
    std::size_t getNumberOfLineSegments() const { return m_lineSegments.size(); }
    /// Unless stacked, those with the highest average come first. Null: no such line.
    CqLineSegment* getLineSegmentAtIndex(std::size_t index) const;

    /// The area that shows at a point of a stack, which is in this node's coordinates. Null: none.
    CqLineSegment* findLayerAt(CqPoint point);
    /// How `below` looks through the areas at a point, which is in this node's coordinates.
    CqColor obtainColorAt(CqPoint point, CqColor below);

    /// Where the page shows in place of bars and lines, behind figures that couldn't be read on these. In this node's
    /// coordinates, until `clear`.
    void setPlacesOfPage(std::vector<CqRect> places) { m_placesOfPage = std::move(places); }

    // Highlights. What is found goes into `hint`.

    /// The event's point is in the parent's coordinates.
    std::vector<CqLinePoint*> updateHighlights(CqEvent event, CqHintInfo& hint, CqAxisChartType type);
    std::vector<CqLinePoint*> updateHighlights(CqChartDataPath* path, CqHintInfo& hint, CqAxisChartType type);
    CqHighlightResult clearHighlights();
    /// Those of the category nearest to the point, which is in this node's coordinates.
    void highlightNearestPoints(CqPoint point);
    /// The one nearest to a point in this node's coordinates, also beside others.
    std::optional<CqCategoryAtPoint> findCategory(CqPoint point);
    /// See `CqAxisChartDataView`.
    std::optional<std::size_t> findLinkedCategory(const std::string& rawValue,
                                                  std::optional<std::size_t> place) const;
    /// Below 0: none.
    void highlightWithHighlightPointUUID(long long uuid);
    void setHighlightedForPoint(CqLinePoint* point, bool highlighted);
    /// The points at this place in each line.
    void setHighlightedForSegmentsAtIndex(bool highlighted, std::size_t index);
    /// Takes the marks of the highlight from the points, and gives them back. False: there are none.
    bool showHighlights(bool show);
    /// Of all lines that have one there.
    std::vector<CqLinePoint*> obtainHighlightedPoints() const;
    /// The highlighted category: a narrow band across the plot. All zero: none, or it is out of view.
    CqRect getReferenceLineRect() const { return m_referenceLineRect; }

    // Settings that all lines follow.

    CqAxisChartValueOption getValueOption() const { return m_valueOption; }
    /// Shows at the next `update`.
    void setValueOption(CqAxisChartValueOption option);
    bool getAutoHideMarkers() const { return m_autoHideMarkers; }
    void setAutoHideMarkers(bool autoHide);
    /// Off, there are no points to see, and none to highlight.
    bool getShowMarkers() const { return m_showMarkers; }
    void setShowMarkers(bool show);
    CqAxisChartLineStyle getLineStyle() const { return m_lineStyle; }
    void setLineStyle(CqAxisChartLineStyle style);
    CqSymbolStyle getMarkerStyle() const { return m_markerStyle; }
    void setMarkerStyle(CqSymbolStyle style);
    CqLineOrientation getOrientation() const { return m_orientation; }
    void setOrientation(CqLineOrientation orientation);

    // These are only stored.

    /// For painting, and for lines that are added later.
    bool getDrawArea() const { return m_drawArea; }
    void setDrawArea(bool draw) { m_drawArea = draw; }
    bool getDrawLine() const { return m_drawLine; }
    void setDrawLine(bool draw) { m_drawLine = draw; }
    /// Each area shows only where none before it does.
    bool getUseStack() const { return m_useStack; }
    void setUseStack(bool useStack) { m_useStack = useStack; }
    /// Areas are as high as their shares, so that tooltips tell these in any case.
    bool getUsePercentStack() const { return m_usePercentStack; }
    void setUsePercentStack(bool usePercent) { m_usePercentStack = usePercent; }
    /// Tooltips have a total, and percentages where these are shares of it.
    bool getShowColumnTotal() const { return m_showColumnTotal; }
    void setShowColumnTotal(bool show) { m_showColumnTotal = show; }
    /// Of the rows in tooltips.
    CqSymbolStyle getLineSymbolStyle() const { return m_lineSymbolStyle; }
    void setLineSymbolStyle(CqSymbolStyle style) { m_lineSymbolStyle = style; }
    /// The plot, and what is seen of it, in this node's coordinates.
    CqRect getPaintRect() const { return m_paintRect; }
    void setPaintRect(CqRect rect) { m_paintRect = rect; }
    CqRect getScrollRect() const { return m_scrollRect; }
    void setScrollRect(CqRect rect) { m_scrollRect = rect; }
    /// Both may be null, and stay the caller's.
    CqXYAxisChart* getParentChart() const { return m_parentChart; }
    void setParentChart(CqXYAxisChart* chart) { m_parentChart = chart; }
    CqLineChartDataView* getParentDataView() const { return m_parentDataView; }
    void setParentDataView(CqLineChartDataView* view) { m_parentDataView = view; }

private:
    static const CqFields<CqLines>& fields();

    template<class T>
    void changeForLines(T& setting, T value, void (CqLineSegment::*set)(T));
    void paintLines(CqPaintConfig* config, CqRect dirty);
    void paintPage(CqPaintConfig* config);
    void paintMarkers(CqPaintConfig* config, CqRect dirty);
    void paintLabels(CqPaintConfig* config, CqRect dirty);
    std::vector<CqLineDrawing> obtainDrawings();
    void paintDrawings(CqPaintConfig* config, const std::vector<CqLineDrawing>& drawings);
    void paintStackedLines(CqPaintConfig* config, const std::vector<CqLineDrawing>& drawings);

    std::vector<CqLinePoint*> obtainPointsOf(std::size_t category) const;
    std::vector<CqLinePoint*> findPoints(CqChartDataPath* path) const;
    bool isOver(CqPoint point);
    bool isInView(const CqLinePoint& point) const;
    void highlightCategory(std::optional<std::size_t> category);
    void unhighlightPoints();
    void _updateReferenceLine();
    /// The line that the pointer is on is told of in any case, however many there are.
    void _updateHint(CqHintInfo& hint, const CqPoint* pointer = nullptr);
    CqHintRowInfo& addHintRow(CqHintInfo& hint, CqLinePoint& point, bool hasShare);
    bool isOnLineOf(CqLinePoint& marker, CqPoint point);
    void addTotalRow(CqHintInfo& hint, double total);

    long long m_highlightPointUUID = -1;
    std::vector<CqAlive<CqLinePoint>> m_highlightedPoints;
    /// The last category in view with a text, as in bars, by the id that its points share.
    std::map<std::string, long long> m_categoriesByRawValue;
    std::vector<CqLineSegment*> m_lineSegments; ///< children after `update`
    CqXYAxisChart* m_parentChart = nullptr;
    CqLineChartDataView* m_parentDataView = nullptr;
    bool m_drawArea = false;
    bool m_drawLine = true;
    bool m_showMarkers = false;
    bool m_showColumnTotal = false;
    bool m_autoHideMarkers = false;
    bool m_useStack = false;
    bool m_usePercentStack = false;
    CqRect m_scrollRect;
    CqRect m_paintRect;
    CqRect m_referenceLineRect;
    CqAxisChartLineStyle m_lineStyle = CqAxisChartLineStyle::None;
    CqSymbolStyle m_markerStyle = CqSymbolStyle::Circle;
    CqSymbolStyle m_lineSymbolStyle = CqSymbolStyle::Line;
    CqLineOrientation m_orientation = CqLineOrientation::Vertical;
    CqAxisChartValueOption m_valueOption = CqAxisChartValueOption::All;

    /// Of many points: painted when they change, not for each move of the pointer over them.
    struct KeptLines;
    std::unique_ptr<KeptLines> m_keptLines;
    std::vector<CqRect> m_placesOfPage;
};

#pragma once

#include "scene/CqChartSelectableObject.h"

#include <functional>
#include <map>
#include <utility>
#include <vector>

struct CqLineDrawing;
class CqLinePoint;
class CqPainter;

/// One line of a chart, with its points: drawn as a line, as an area down to a base line, or as
/// both. A point without a datum breaks it.
///
/// It owns its points, and is drawn by `CqLines`; by itself it paints only the markers and
/// labels. The centres of points have x along the categories and y along the values, whatever
/// the orientation: `Horizontal` exchanges the two where something is drawn or hit.
///
/// Its code stands in CqLineSegment.cpp (points, settings, labels), CqLineSegmentHits.cpp and
/// CqLineSegmentPainting.cpp.
class CQ_API CqLineSegment : public CqChartSelectableObject
{
public:
    using ColorFunction = std::function<CqColor()>;

    CqLineSegment();
    ~CqLineSegment() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;
    // Neither state has a colour of its own.
    void highlightChanged() override {}
    void selectionChanged() override {}
    /// Counts the markers on its edges, too.
    bool inRect(CqRect rect) override;
    /// Where the line or the area is.
    bool ptInRect(CqPoint point) override;
    /// Only the points. Among other lines, their labels come when all markers are there.
    void paint(CqPaintConfig* config, CqRect dirty) override;
    void paintLabels(CqPaintConfig* config, CqRect dirty);

    // Points, in the order of the line.

    /// A new point, which the segment owns.
    CqLinePoint* addPoint(CqPoint center, long long uuid);
    /// Only lists the point. Null changes nothing.
    void addPoint(CqLinePoint* point);
    /// Deletes all points.
    void clear();
    const std::vector<CqLinePoint*>& getPoints() const { return m_line; }
    /// -1: none.
    int getPointIndex(CqLinePoint* point) const;
    /// This and the next ones give null for what there isn't.
    CqLinePoint* getPointAtIndex(std::size_t index) const;
    CqLinePoint* getPointByName(const std::string& name) const;
    /// The first valid point, whatever the name says.
    CqLinePoint* getLastValidPoint() const;
    CqLinePoint* lookUpPoint(long long uuid) const;
    CqLinePoint* setHighlightPointAtIndex(bool highlighted, std::size_t index);
    CqLinePoint* setSelectedPointAtIndex(bool selected, std::size_t index);

    // Hits, in this node's coordinates. Points without a datum count, too.

    bool pointOnLine(CqPoint point);
    bool pointOnArea(CqPoint point);
    /// Whether the area is painted there. Unlike `pointOnArea`, it looks only at the points beside that place:
    /// they must follow each other along x.
    bool hasAreaAt(CqPoint point) const;
    /// The nearer end of the first piece of the line that is hit, and in `ends` both; or null.
    CqLinePoint* nearestPointOnLine(CqPoint point, std::pair<CqLinePoint*, CqLinePoint*>& ends);
    /// `point` is in the coordinates of the centres.
    CqLinePoint* nearestPoint(CqPoint point) const;
    /// The same among those in view, by x alone. `distance` is along x. Of several there, the one that is seen: it
    /// lies farthest above or below the one before them, by `height`.
    CqLinePoint* nearestPointBasedOnXAxis(CqPoint point, int& distance) const;
    CqLinePoint* nearestPointBasedOnXAxis(CqPoint point, int& distance, double& height) const;

    /// Shows or hides the labels, as the value option wants it.
    void updateValueOption();
    void updateValueOptionForPoint(CqLinePoint* point);

    /// Draws line and area from the origin of `config` on.
    void drawSegment(CqPaintConfig* config, bool connectGaps, bool drawLine, bool drawArea);
    /// The same with a painter of this node.
    void drawSegment(CqPainter& painter, bool connectGaps, bool drawLine, bool drawArea);
    /// What `drawSegment` draws.
    CqLineDrawing obtainDrawing(bool connectGaps, bool drawLine, bool drawArea);
    /// Adds the shape of the area to the path of a painter of this node: as holes, where there is a
    /// rectangle.
    void addAreaPath(CqPainter& painter);
    CqColor obtainAreaColor();
    CqColor obtainHighlightColor() { return getColor(); }
    CqColor obtainSelectionColor() { return getColor(); }

    // Settings that all points follow.

    bool getShowMarkers() const { return m_showMarkers; }
    /// Markers and labels.
    void setShowMarkers(bool show);
    bool getAutoHideMarkers() const { return m_autoHideMarkers; }
    void setAutoHideMarkers(bool autoHide);
    double getPointRadius() const { return m_pointRadius; }
    void setPointRadius(double radius);
    bool getShowPointLabel() const { return m_showPointLabel; }
    void setShowPointLabel(bool show);
    CqSymbolStyle getMarkerStyle() const { return m_markerStyle; }
    void setMarkerStyle(CqSymbolStyle style);
    CqLineOrientation getOrientation() const { return m_orientation; }
    void setOrientation(CqLineOrientation orientation);

    // These are only stored. Painting and labels follow when they are next made.

    /// Whether the line, and the area, can be hit.
    bool getDrawLine() const { return m_drawLine; }
    void setDrawLine(bool draw) { m_drawLine = draw; }
    bool getDrawArea() const { return m_drawArea; }
    void setDrawArea(bool draw) { m_drawArea = draw; }
    bool getDrawWithFullOpacity() const { return m_drawWithFullOpacity; }
    void setDrawWithFullOpacity(bool full) { m_drawWithFullOpacity = full; }
    double getLineWidth() const { return m_lineWidth; }
    void setLineWidth(double width) { m_lineWidth = width; }
    CqAxisChartLineStyle getLineStyle() const { return m_lineStyle; }
    void setLineStyle(CqAxisChartLineStyle style) { m_lineStyle = style; }
    CqAxisChartValueOption getValueOption() const { return m_valueOption; }
    void setValueOption(CqAxisChartValueOption option) { m_valueOption = option; }
    /// What counts as the smallest and the largest value.
    std::vector<double>& getMinValues() { return m_minValues; }
    std::vector<double>& getMaxValues() { return m_maxValues; }
    /// The y of the area's base line.
    double getZeroReference() const { return m_zeroReference; }
    void setZeroReference(double y) { m_zeroReference = y; }
    double getAverage() const { return m_average; }
    void setAverage(double average) { m_average = average; }
    /// What is seen of the line, in this node's coordinates.
    CqRect getScrollRect() const { return m_scrollRect; }
    void setScrollRect(CqRect rect) { m_scrollRect = rect; }
    /// Whether its middle is, along the categories. Empty, the rectangle leaves out nothing.
    bool isInView(const CqLinePoint& point) const;

    // For the host's own use.

    ColorFunction getObtainColorFunction() const { return m_obtainColorFunction; }
    void setObtainColorFunction(ColorFunction function) { m_obtainColorFunction = std::move(function); }
    unsigned long long getMaxTick() const { return m_maxTick; }
    void setMaxTick(unsigned long long tick) { m_maxTick = tick; }
    CqColor getAreaColor() const { return m_areaColor; }
    void setAreaColor(CqColor color) { m_areaColor = color; }

private:
    static const CqFields<CqLineSegment>& fields();

    /// From drawn positions to those of the centres, and back.
    CqPoint exchanged(CqPoint point) const;
    CqRect obtainRectWithMarkers();
    void mapPoints();
    bool isValidAt(std::size_t index) const;
    std::pair<int, int> obtainEndsOfView() const;
    CqLinePoint* findSeenPoint(std::size_t last, double& height) const;
    bool isLineEnd(std::size_t index) const;
    void updateLabelAt(std::size_t index);
    bool isMarkerHit(CqLinePoint* marker, CqPoint point);

    std::map<long long, CqLinePoint*> m_uuidPointMap;
    std::map<int, std::size_t> m_lastIndexAtX; ///< of the points that are in both maps
    ColorFunction m_obtainColorFunction;
    std::vector<double> m_minValues;
    std::vector<double> m_maxValues;
    std::vector<CqLinePoint*> m_line; ///< children, unless the host has listed its own
    CqColor m_areaColor{0, 0, 0, 1.0};
    CqLineOrientation m_orientation = CqLineOrientation::Vertical;
    CqAxisChartLineStyle m_lineStyle = CqAxisChartLineStyle::None;
    CqSymbolStyle m_markerStyle = CqSymbolStyle::Circle;
    CqAxisChartValueOption m_valueOption = CqAxisChartValueOption::All;
    bool m_drawLine = true;
    bool m_drawArea = false;
    bool m_drawWithFullOpacity = false;
    bool m_autoHideMarkers = false;
    bool m_showMarkers = false;
    bool m_showPointLabel = false;
    double m_lineWidth = 2.0;
    double m_pointRadius = 5.0;
    double m_zeroReference = 0.0;
    double m_average = 0.0;
    unsigned long long m_maxTick = 0;
    CqRect m_scrollRect;
};

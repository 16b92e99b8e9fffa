#pragma once

#include "charts/axis/CqHighlightResult.h"
#include "charts/scatter/CqScatterPoint.h"

#include <memory>
#include <vector>

class CqPixelCache;
struct CqHintInfo;

/// Holds the bubbles of a scatter chart, and knows the one under the pointer. The last bubble
/// lies on top. Points are in the area's coordinates.
class CQ_API CqScatterPlotArea : public CqObject
{
public:
    CqScatterPlotArea();
    ~CqScatterPlotArea() override;

    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    void addDirtyRect(CqRect rect) override;
    // Bubbles at its edges reach beyond it.

    bool inRect(CqRect rect) override;
    bool ptInRect(CqPoint point) override;
    /// Before a right click, the bubble under the pointer asks the host for a menu.
    void preparePress(CqEvent event) override;
    /// Thousands of bubbles are painted when they change, not for each tooltip over them.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Takes ownership; the new bubble lies on top.
    void addPoint(CqScatterPoint* point);
    CqScatterPoint* addPointWithPlotData(CqScatterPlotData data);
    /// Deletes all bubbles.
    void clear();
    /// Large ones first, so that they cover no small ones.
    void sortPointsBySizeValue();

    std::size_t getNumberOfPoints() const { return m_points.size(); }
    /// Null for an index beyond the end.
    CqScatterPoint* getPointAtIndex(std::size_t index) const;
    /// The topmost bubble at the point. Where there is none, the one whose middle is nearest, up to 8 pixels away,
    /// or null.
    CqScatterPoint* findPoint(CqPoint point) const;

    /// Those that show and reach beyond this node, where axes have their figures.
    std::vector<CqScatterPoint*> listPointsOverEdges();
    /// All that bubbles may cover. Empty: only this node.
    CqRect obtainReach();
    void setReach(CqRect rect) { m_reach = rect; }

    // The highlight: a border around one bubble.

    CqScatterPoint* getHighlightedPoint() const { return m_highlightedPoint.get(); }
    /// Moves the highlight to the bubble under the event's point, if there is one. Leaves the hint
    /// alone.
    void highlightPoint(CqHintInfo& hint, CqEvent event);
    CqHighlightResult clearHighlight();
    /// Says what a bubble is. Without valid data, nothing changes.
    void setUpHintForHighlightPoint(CqHintInfo& hint, CqScatterPoint* point);

private:
    void layoutFigures();
    void paintPoints(CqPaintConfig* config, CqRect dirty);

    std::vector<CqScatterPoint*> m_points; ///< children, in their order
    CqAlive<CqScatterPoint> m_highlightedPoint;
    std::unique_ptr<CqPixelCache> m_pixels;
    CqRect m_reach;
};

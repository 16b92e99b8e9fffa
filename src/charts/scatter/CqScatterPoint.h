#pragma once

#include "chart/CqChartDataAction.h"
#include "charts/scatter/CqScatterPlotData.h"
#include "scene/CqObject.h"
#include "widgets/CqHintDelegate.h"

class CqChartLabel;
class CqSymbol;

/// A bubble: a disc that fills the node, and the record's size as a text in it.
///
/// Charts have thousands of them, and mostly show no texts. So the label is made when it is
/// first shown, asked for or written.
class CQ_API CqScatterPoint : public CqObject, public CqHintDelegate, public CqChartDataAction
{
public:
    CqScatterPoint() : CqScatterPoint(CqScatterPlotData()) {}
    explicit CqScatterPoint(CqScatterPlotData data);

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // Small bubbles answer the pointer beside them, too. The smallest have a ring around them while they are
    // highlighted.

    bool ptInRect(CqPoint point) override;
    bool inRect(CqRect rect) override;
    CqRect customDirtyRect() override;

    /// That of the disc, whose border is a shade darker.
    void setColor(CqColor color) override;

    CqChartDataPath* createDataPath() override;

    /// Pure geometry: `centre` is in the parent's coordinates.
    void setRectWithCoordinate(CqPoint centre, CqSize size);

    /// Where the bubble may be seen, in the parent's coordinates; what lies outside is cut off. Empty:
    /// everywhere.
    void setClipRect(CqRect rect) { m_clipRect = rect; }
    /// The part of its square that is not cut off, in the parent's coordinates.
    CqRect obtainSeenRect();
    /// Whether its disc covers more than the ends of these digits, which are in the parent's coordinates.
    bool liesOver(CqRect digits);

    /// Both stay this node's.
    CqSymbol* getSymbol() const { return m_symbol; }
    CqChartLabel* getLabel();
    bool getShowLabel() const { return m_showLabel; }
    void setShowLabel(bool show);

    /// Whoever changes it in place marks layout.
    CqScatterPlotData& getPlotData() { return m_plotData; }
    void setPlotData(CqScatterPlotData data) { m_plotData = std::move(data); }

private:
    static const CqFields<CqScatterPoint>& fields();

    CqRect obtainLeastRect();
    void paintBubble(CqPaintConfig* config, CqRect dirty);
    void layoutLabel();

    CqSymbol* m_symbol;
    CqChartLabel* m_label = nullptr; ///< null: not needed so far
    bool m_showLabel = true;
    CqScatterPlotData m_plotData;
    CqRect m_clipRect;
};

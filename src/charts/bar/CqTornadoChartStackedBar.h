#pragma once

#include "charts/bar/CqStackedBar.h"

/// A bar of one side of a tornado chart, which always begins at the middle.
///
/// On a value axis that begins below 0, segments are longer by that; where groups are piled up, the
/// gap between the middle and the pile is grey instead.
class CQ_API CqTornadoChartStackedBar : public CqStackedBar
{
public:
    CqTornadoChartStackedBar() = default;
    ~CqTornadoChartStackedBar() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // Both show at the next layout.

    /// Whether groups are piled up.
    void setTornadoIsStacked(bool isStacked) { m_tornadoIsStacked = isStacked; }
    void setStackedBarGrayBarColor(CqColor color) { m_stackedBarGrayBarColor = color; }

    /// In the bar's coordinates; empty for none.
    CqDoubleRect getGrayRect() const { return m_grayRect; }

protected:
    void placeSegment(CqStackedBarSegment& segment, CqDoubleRect rect, CqDoubleRect content) override;

private:
    static const CqFields<CqTornadoChartStackedBar>& fields();

    bool isPile() const;
    void updateShares();
    void fillGap(CqDoubleRect content);

    bool m_tornadoIsStacked = false;
    CqColor m_stackedBarGrayBarColor{127, 127, 127, 1.0};
    CqDoubleRect m_grayRect; ///< of the last layout
};

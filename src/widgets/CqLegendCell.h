#pragma once

#include "foundation/CqAlive.h"
#include "scene/CqObject.h"
#include "widgets/CqHintDelegate.h"

#include <cstddef>

class CqChartLabel;
class CqLabel;
class CqLegend;
class CqSymbol;

/// An entry of a legend as it is seen: a symbol and its label.
///
/// The legend places both, and gives the cell another entry when it scrolls. While the
/// pointer is over it, the cell can show them in a tooltip.
class CQ_API CqLegendCell : public CqObject, public CqHintDelegate
{
public:
    CqLegendCell();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    /// In the colour that the legend has for the entry now. On paper, nobody scrolls to the rest of a name that is cut:
    /// there, it doesn't show.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // Children.

    CqSymbol* getSymbol() const { return m_symbol; }
    CqLabel* getLabel() const;

    // What the legend sets. None of these repaints.

    CqLegend* getLegend() const { return m_legend.get(); }
    void setLegend(CqLegend* legend);
    /// Of the entry.
    std::size_t getIndex() const { return m_index; }
    void setIndex(std::size_t index) { m_index = index; }
    double getLabelIndent() const { return m_labelIndent; }
    void setLabelIndent(double indent) { m_labelIndent = indent; }

private:
    static const CqFields<CqLegendCell>& fields();

    CqSymbol* m_symbol;
    CqChartLabel* m_label;
    CqAlive<CqLegend> m_legend;
    std::size_t m_index = 0;
    double m_labelIndent = 6.0;
};

/*
 * Shows one legend entry as a symbol and a label, both created here and added as children. The
 * legend is asked for the colour at m_index on each paint, so a changed index or colour series
 * takes effect with the next one. Pointer moves build a tooltip from what the two children hold at
 * that moment, and leaving hides it.
 */
#include "widgets/CqLegendCell.h"

#include "chart/CqChartLabel.h"
#include "foundation/CqHintInfo.h"
#include "render/CqPaintConfig.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqLegend.h"
#include "widgets/CqSymbol.h"

CqLegendCell::CqLegendCell() : CqHintDelegate(this), m_symbol(new CqSymbol), m_label(new CqChartLabel)
{
    addChild(m_symbol);
    addChild(m_label);
    parts().fixed(m_symbol, "m_symbol").fixed(m_label, "m_label");
}

// Text.

const CqFields<CqLegendCell>& CqLegendCell::fields()
{
    static const CqFields<CqLegendCell> rows{
        {"m_label", &CqLegendCell::m_label},
        {"m_symbol", &CqLegendCell::m_symbol},
        {"m_index", &CqLegendCell::m_index},
        {"m_labelIndent", &CqLegendCell::m_labelIndent},
    };
    return rows;
}

void CqLegendCell::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqLegendCell::customSerializeTypeID()
{
    return "CqLegendCell";
}

bool CqLegendCell::customDeserialize()
{
    bool isComplete = CqObject::customDeserialize();
    // A cell that has died in the base read must not have its fields filled.
    if (hasDiedInRead())
        return false;
    // The fields stand left of the && so that they are read even when the base part was
    // incomplete.
    return fields().deserialize(*this, *this) && isComplete;
}

// The legend.

void CqLegendCell::setLegend(CqLegend* legend)
{
    m_legend = legend;
}

CqLabel* CqLegendCell::getLabel() const
{
    return m_label;
}

// The tooltip. It paints the window, in which the host may do anything: nothing here
// touches the cell afterwards.

bool CqLegendCell::pointerMoved(CqEvent event)
{
    if (!getShowHint())
        return false;
    CqHintInfo info(true);
    info.defaultDirection = CqPosition::Right;
    info.offset = 10;
    info.addRow(m_symbol->getColor(), m_symbol->getSymbolStyle(), m_label->getText(), "");
    showHint(event.getMousePoint(), &event, &info);
    return false;
}

bool CqLegendCell::customMouseLeave(CqEvent, bool&)
{
    hideHint();
    return false;
}

void CqLegendCell::paint(CqPaintConfig* config, CqRect dirty)
{
    CqLegend* const legend = getLegend();
    if (legend && !config->isForWindow() && !legend->isNameInView(*this))
        return;
    // Set before the base paint, or the symbol could show the colour of the entry the cell had
    // before. Without a legend it keeps its last colour.
    if (legend)
        m_symbol->setColor(legend->obtainLegendCellColor(m_index));
    CqObject::paint(config, dirty);
}

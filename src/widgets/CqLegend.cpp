#include "widgets/CqLegend.h"

#include "widgets/CqLegendDelegate.h"

CqLegend::CqLegend()
{
    m_textProperty.font = {"Segoe UI", 13};
    m_textProperty.textOption = CqTextOption::SingleLineEllipsis;
    m_textProperty.color = {120, 120, 120, 1.0};
}

void CqLegend::customSerialize()
{
    CqObject::customSerialize();
}

std::string CqLegend::customSerializeTypeID()
{
    return "CqLegend";
}

bool CqLegend::customDeserialize()
{
    return CqObject::customDeserialize();
}

void CqLegend::customLayout() {}

void CqLegend::paint(CqPaintConfig* config, CqRect dirty)
{
    CqObject::paint(config, dirty);
}

void CqLegend::setDelegate(CqLegendDelegate* delegate)
{
    m_delegate = delegate;
}

double CqLegend::obtainLegendWidth()
{
    return 0.0;
}

double CqLegend::obtainLegendHeight()
{
    return 0.0;
}

CqColor CqLegend::obtainLegendCellColor(std::size_t index)
{
    CqLegendDelegate* const delegate = getDelegate();
    if (m_containOthers && delegate && index + 1 == delegate->obtainLegendCellSize())
        return m_othersColor;
    CqColor color{0, 0, 0, 0.0};
    if (delegate && delegate->obtainLegendSymbolColor(index, color))
        return color;
    return m_colorSeries.empty() ? CqColor(0, 0, 0, 0.0) : m_colorSeries[index % m_colorSeries.size()];
}

void CqLegend::setColorSeries(CqColor color, int index)
{
    if (index >= 0 && static_cast<std::size_t>(index) < m_colorSeries.size())
        m_colorSeries[index] = color;
}

void CqLegend::setArrangement(CqArrangement arrangement)
{
    if (m_arrangement == arrangement)
        return;
    m_arrangement = arrangement;
    setRequireToVerifyLayout(true);
}

void CqLegend::setHorizontalAlign(CqPosition align)
{
    m_horizontalAlign = align;
    setRequireToVerifyLayout(true);
}

void CqLegend::setVerticalAlign(CqPosition align)
{
    m_verticalAlign = align;
    setRequireToVerifyLayout(true);
}

void CqLegend::setScrollBarColor(CqColor) {}

void CqLegend::setScrollBarSliderColor(CqColor) {}

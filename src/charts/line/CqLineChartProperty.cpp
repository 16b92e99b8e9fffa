/*
 * Writes, reads, copies and changes the settings of lines, mostly by tables of fields. One table
 * serves the object's own text and, without the chart type, the copying from another object; two
 * more hold the keys for the text of a chart. Values that are read go through the setters, apart
 * from the chart type and the point radius, so a setting takes the same path whether text or code
 * changes it.
 */
#include "charts/line/CqLineChartProperty.h"

#include "charts/axis/CqChange.h"
#include "foundation/CqChartColors.h"
#include "serialization/CqFields.h"

#include <iterator>

namespace
{

/// The keys in a chart's text. They name the lines in two ways.
CqFields<CqLineChartProperty> chartKeys(const std::string& name, const std::string& Name)
{
    using P = CqLineChartProperty;
    // With "line", keys are such as `m_lineLineColorSeries` and `m_showLinePointLabel`; with
    // "area", `m_areaLineColorSeries` and `m_showAreaPointLabel`. The doubled "Line" belongs to
    // the key. Rows without a name in them have the same key in both tables.
    return {
        {"m_" + name + "LineColorSeries", &P::getLineColorSeries, &P::setLineColorSeries},
        {"m_show" + Name + "PointLabel", &P::getShowPointLabel, &P::setShowPointLabel},
        {"m_show" + Name + "Marker", &P::getShowMarker, &P::setShowMarker},
        {"m_" + name + "ValueSpacing", &P::getValueSpacing, &P::setValueSpacing},
        {"m_" + name + "PointRadius", &P::getPointRadius, [](P&, double) {}}, // nothing changes it
        {"m_" + name + "LineStyle", &P::getLineStyle, &P::setLineStyle},
        {"m_" + name + "MarkerStyle", &P::getMarkerStyle, &P::setMarkerStyle},
        {"m_" + name + "ValueOption", &P::getValueOption, &P::setValueOption},
        {"m_dataStyle", &P::getDataStyle, &P::setDataStyle},
        {"m_dataDensity", &P::getDataDensity, &P::setDataDensity},
        {"m_useCustomizeDataLabelColor", &P::getUseCustomizeDataLabelColor,
         &P::setUseCustomizeDataLabelColor},
        {"m_dataLabelPositiveColor", &P::getDataLabelPositiveColor, &P::setDataLabelPositiveColor},
        {"m_dataLabelNegativeColor", &P::getDataLabelNegativeColor, &P::setDataLabelNegativeColor},
        {"m_" + name + "LabelContains", &P::getLabelContains, &P::setLabelContains},
    };
}

} // namespace

CqLineChartProperty::CqLineChartProperty()
    : m_lineColorSeries(std::begin(cqSeriesColors), std::end(cqSeriesColors))
{
}

// Text.

const CqFields<CqLineChartProperty>& CqLineChartProperty::fields()
{
    using P = CqLineChartProperty;
    // `m_chartType` is listed without a setter, so reading sets the member itself.
    static const CqFields<P> rows{
        {"m_lineColorSeries", &P::m_lineColorSeries, &P::setLineColorSeries},
        {"m_chartType", &P::m_chartType},
        {"m_lineStyle", &P::m_lineStyle, &P::setLineStyle},
        {"m_markerStyle", &P::m_markerStyle, &P::setMarkerStyle},
        {"m_valueOption", &P::m_valueOption, &P::setValueOption},
        {"m_showPointLabel", &P::m_showPointLabel, &P::setShowPointLabel},
        {"m_showMarker", &P::m_showMarker, &P::setShowMarker},
        {"m_valueSpacing", &P::m_valueSpacing, &P::setValueSpacing},
        {"m_valueSpacingForContinuous", &P::m_valueSpacingForContinuous, &P::setValueSpacingForContinuous},
    };
    return rows;
}

void CqLineChartProperty::customSerialize()
{
    CqAxisChartProperty::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqLineChartProperty::customSerializeTypeID()
{
    return "CqLineChartProperty";
}

bool CqLineChartProperty::customDeserialize()
{
    const bool isComplete = CqAxisChartProperty::customDeserialize();
    // The own fields stand first in the condition: the other way round, `&&` would skip reading
    // them once the base had reported false.
    return fields().deserialize(*this, *this) && isComplete;
}

void CqLineChartProperty::customResetProperties(CqChartResetType type, CqAxisChartProperty* other)
{
    CqAxisChartProperty::customResetProperties(type, other);
    static const CqFields<CqLineChartProperty> copied = fields().without({"m_chartType"});
    // If `other` is null or of another class, the cast gives null and nothing is copied beyond
    // what the base has done. `type` plays no part in the copying here.
    if (const auto* const source = dynamic_cast<CqLineChartProperty*>(other))
        forceEvents([this, source] { copied.assign(*this, *source); });
}

const CqFields<CqLineChartProperty>& CqLineChartProperty::lineKeys()
{
    static const CqFields<CqLineChartProperty> all = chartKeys("line", "Line");
    // The name has to match the key that `chartKeys` builds from "m_", "line" and "PointRadius".
    // With this table the radius is thus neither written nor read.
    static const CqFields<CqLineChartProperty> rows = all.without({"m_linePointRadius"});
    return rows;
}

const CqFields<CqLineChartProperty>& CqLineChartProperty::areaKeys()
{
    // Keeps the radius: it is written with the others, and what is read for it is dropped.
    static const CqFields<CqLineChartProperty> rows = chartKeys("area", "Area");
    return rows;
}

// One line each: they read as a table.
// clang-format off

void CqLineChartProperty::setLineColorSeries(std::vector<CqColor> colors) { CQ_CHANGE(m_lineColorSeries, colors); }
void CqLineChartProperty::setLineStyle(CqAxisChartLineStyle style) { CQ_CHANGE(m_lineStyle, style); }
void CqLineChartProperty::setMarkerStyle(CqSymbolStyle style) { CQ_CHANGE(m_markerStyle, style); }
void CqLineChartProperty::setValueOption(CqAxisChartValueOption option) { CQ_CHANGE(m_valueOption, option); }
void CqLineChartProperty::setShowPointLabel(bool show) { CQ_CHANGE(m_showPointLabel, show); }
void CqLineChartProperty::setShowMarker(bool show) { CQ_CHANGE(m_showMarker, show); }
// `cqLineChartReactions` answers this one by resizing the categories, not by a mere layout of the
// data views, since the spacing is the least distance between points.
void CqLineChartProperty::setValueSpacing(double spacing) { CQ_CHANGE(m_valueSpacing, spacing); }
void CqLineChartProperty::setValueSpacingForContinuous(double spacing) { CQ_CHANGE(m_valueSpacingForContinuous, spacing); }

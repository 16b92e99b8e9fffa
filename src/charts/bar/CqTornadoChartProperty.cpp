/*
 * Keeps the settings of a two-sided bar chart and copies them from another instance on a reset. A
 * table of fields drives the copying, except for the smallest value, which travels together with a
 * flag that says whether the host chose it. That flag decides whether a later load may overwrite
 * the value.
 */
#include "charts/bar/CqTornadoChartProperty.h"

#include "chart/CqChartResetType.h"
#include "charts/axis/CqChange.h"
#include "serialization/CqFields.h"

CqTornadoChartProperty::~CqTornadoChartProperty() = default;

const CqFields<CqTornadoChartProperty>& CqTornadoChartProperty::tornadoFields()
{
    using P = CqTornadoChartProperty;
    static const CqFields<P> rows{
        {"m_xAxisPosition", &P::m_xAxisPosition, &P::setXAxisPosition},
        {"m_stackedBarStyle", &P::m_stackedBarStyle, &P::setStackedBarStyle},
        {"m_stackedBarStyleMinValue", &P::m_stackedBarStyleMinValue, &P::setStackedBarStyleMinValue},
        {"m_stackedGrayBarColor", &P::m_stackedGrayBarColor, &P::setStackedGrayBarColor},
    };
    return rows;
}

std::string CqTornadoChartProperty::customSerializeTypeID()
{
    return "CqTornadoChartProperty";
}

void CqTornadoChartProperty::customResetProperties(CqChartResetType type, CqAxisChartProperty* other)
{
    // The row of the smallest value names a setter that marks it as the host's. Copied that way, a
    // value found in the data would no longer follow the data.
    static const CqFields<CqTornadoChartProperty> looks =
        tornadoFields().without({"m_stackedBarStyleMinValue"});

    CqAxisChartProperty::customResetProperties(type, other);
    const auto* const source = dynamic_cast<CqTornadoChartProperty*>(other);
    if (!source)
        return;
    forceEvents([&] {
        looks.assign(*this, *source);
        if (type == CqChartResetType::All)
            restoreStackedBarStyleMinValue(source->m_stackedBarStyleMinValue, source->m_isMinValueHosts);
    });
}

// The smallest value.

void CqTornadoChartProperty::setStackedBarStyleMinValue(double value)
{
    restoreStackedBarStyleMinValue(value, true);
}

void CqTornadoChartProperty::restoreStackedBarStyleMinValue(double value, bool isHosts)
{
    // Passing notSet hands the value back to the data, since the flag becomes false. The flag is
    // written even if the value stays equal: a host that sets 5 where the data gave 5 keeps its 5
    // at the next load.
    m_isMinValueHosts = isHosts && value != notSet;
    CQ_CHANGE(m_stackedBarStyleMinValue, value);
}

void CqTornadoChartProperty::initStackedBarStyleMinValue(double value)
{
    if (!m_isMinValueHosts)
        m_stackedBarStyleMinValue = value;
}

// One line each: they read as a table.
// clang-format off

void CqTornadoChartProperty::setXAxisPosition(CqPosition position) { CQ_CHANGE(m_xAxisPosition, position); }
void CqTornadoChartProperty::setStackedBarStyle(CqTornadoChartStackStyle style) { CQ_CHANGE(m_stackedBarStyle, style); }
void CqTornadoChartProperty::setStackedGrayBarColor(CqColor color) { CQ_CHANGE(m_stackedGrayBarColor, color); }

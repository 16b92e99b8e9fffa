#include "charts/bar/CqWaterfallChartProperty.h"

#include "chart/CqChartResetType.h"
#include "serialization/CqFields.h"

CqWaterfallChartProperty::CqWaterfallChartProperty()
{
    setBarColor({51, 217, 208, 1.0});
    setBarColorForNegativeValue({255, 142, 139, 1.0});
}

CqWaterfallChartProperty::~CqWaterfallChartProperty() = default;

const CqFields<CqWaterfallChartProperty>& CqWaterfallChartProperty::waterfallFields()
{
    using P = CqWaterfallChartProperty;
    static const CqFields<P> rows{
        {"m_waterfallConnectLineColor", &P::m_waterfallConnectLineColor, &P::setWaterfallConnectLineColor},
        {"m_usePositiveNegativeColor", &P::m_usePositiveNegativeColor, &P::setUsePositiveNegativeColor},
        {"m_groupValueSortOrder", &P::m_groupValueSortOrder, &P::setGroupValueSortOrder},
        {"m_showTotalBar", &P::m_showTotalBar, &P::setShowTotalBar},
        {"m_barColorForSubtotal", &P::m_barColorForSubtotal, &P::setBarColorForSubtotal},
        {"m_barColorForTotal", &P::m_barColorForTotal, &P::setBarColorForTotal},
        {"m_barTitleForTotal", &P::m_barTitleForTotal, &P::setBarTitleForTotal},
    };
    return rows;
}

void CqWaterfallChartProperty::customSerialize()
{
    CqBarChartProperty::customSerialize();
    waterfallFields().serialize(*this, *this);
}

std::string CqWaterfallChartProperty::customSerializeTypeID()
{
    return "CqWaterfallChartProperty";
}

bool CqWaterfallChartProperty::customDeserialize()
{
    const bool isComplete = CqBarChartProperty::customDeserialize();
    return waterfallFields().deserialize(*this, *this) && isComplete;
}

void CqWaterfallChartProperty::customResetProperties(CqChartResetType type, CqAxisChartProperty* other)
{
    static const CqFields<CqWaterfallChartProperty> looks =
        waterfallFields().without({"m_groupValueSortOrder", "m_showTotalBar", "m_barTitleForTotal"});

    CqBarChartProperty::customResetProperties(type, other);
    const auto* const source = dynamic_cast<CqWaterfallChartProperty*>(other);
    if (!source)
        return;
    // Unlike those of bars, these only tell of real changes: some make the chart reload.
    (type == CqChartResetType::All ? waterfallFields() : looks).assign(*this, *source);
}

// One line each: they read as a table.
// clang-format off

void CqWaterfallChartProperty::setWaterfallConnectLineColor(CqColor color) { change(m_waterfallConnectLineColor, color, "m_waterfallConnectLineColor"); }
void CqWaterfallChartProperty::setUsePositiveNegativeColor(bool use) { change(m_usePositiveNegativeColor, use, "m_usePositiveNegativeColor"); }
void CqWaterfallChartProperty::setGroupValueSortOrder(CqWaterfallChartGroupValueSortOrder order) { change(m_groupValueSortOrder, order, "m_groupValueSortOrder"); }
void CqWaterfallChartProperty::setShowTotalBar(bool show) { change(m_showTotalBar, show, "m_showTotalBar"); }
void CqWaterfallChartProperty::setBarColorForSubtotal(CqColor color) { change(m_barColorForSubtotal, color, "m_barColorForSubtotal"); }
void CqWaterfallChartProperty::setBarColorForTotal(CqColor color) { change(m_barColorForTotal, color, "m_barColorForTotal"); }
void CqWaterfallChartProperty::setBarTitleForTotal(const std::string& title) { change(m_barTitleForTotal, title, "m_barTitleForTotal"); }

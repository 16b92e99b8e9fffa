/*
 * Describes the settings that a waterfall adds to those of bars in one table of key, field and
 * setter, and lets writing, reading and resetting run over that table. In each of the three, the
 * base class does its share first. A setting without a row in the table would be neither saved nor
 * taken over by a reset.
 */
#include "charts/bar/CqWaterfallChartProperty.h"

#include "chart/CqChartResetType.h"
#include "charts/axis/CqChange.h"
#include "serialization/CqFields.h"

CqWaterfallChartProperty::CqWaterfallChartProperty()
{
    // These two colours belong to the base class, so they can't get their defaults from
    // initialisers in the header as the others do.
    setBarColor({51, 217, 208, 1.0});
    setBarColorForNegativeValue({255, 142, 139, 1.0});
}

CqWaterfallChartProperty::~CqWaterfallChartProperty() = default;

const CqFields<CqWaterfallChartProperty>& CqWaterfallChartProperty::waterfallFields()
{
    using P = CqWaterfallChartProperty;
    // Built at the first call and shared by all waterfalls: the rows hold pointers to members, not
    // values. The keys are what stands in saved texts, so a renamed one no longer finds its old
    // value.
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
    // The own fields stand to the left of `&&` so that they are read even when the base has
    // reported something incomplete. The other way round, one gap among the settings of bars would
    // skip all of these.
    return waterfallFields().deserialize(*this, *this) && isComplete;
}

void CqWaterfallChartProperty::customResetProperties(CqChartResetType type, CqAxisChartProperty* other)
{
    // A row added to the table counts as a look, and is taken over by each kind of reset, unless
    // its key is named here.
    static const CqFields<CqWaterfallChartProperty> looks =
        waterfallFields().without({"m_groupValueSortOrder", "m_showTotalBar", "m_barTitleForTotal"});

    CqBarChartProperty::customResetProperties(type, other);
    // Null when there is no other property or when it is of another chart type. The settings of
    // bars have been dealt with by then, and those of the waterfall stay as they are.
    const auto* const source = dynamic_cast<CqWaterfallChartProperty*>(other);
    if (!source)
        return;
    // Unlike those of bars, these only tell of real changes: some make the chart reload.
    (type == CqChartResetType::All ? waterfallFields() : looks).assign(*this, *source);
}

// One line each: they read as a table.
// clang-format off

void CqWaterfallChartProperty::setWaterfallConnectLineColor(CqColor color) { CQ_CHANGE(m_waterfallConnectLineColor, color); }
void CqWaterfallChartProperty::setUsePositiveNegativeColor(bool use) { CQ_CHANGE(m_usePositiveNegativeColor, use); }
void CqWaterfallChartProperty::setGroupValueSortOrder(CqWaterfallChartGroupValueSortOrder order) { CQ_CHANGE(m_groupValueSortOrder, order); }
void CqWaterfallChartProperty::setShowTotalBar(bool show) { CQ_CHANGE(m_showTotalBar, show); }
void CqWaterfallChartProperty::setBarColorForSubtotal(CqColor color) { CQ_CHANGE(m_barColorForSubtotal, color); }
void CqWaterfallChartProperty::setBarColorForTotal(CqColor color) { CQ_CHANGE(m_barColorForTotal, color); }
void CqWaterfallChartProperty::setBarTitleForTotal(const std::string& title) { CQ_CHANGE(m_barTitleForTotal, title); }

/*
 * Keeps the data style, density and label settings of a chart, and runs copying, serialization and
 * resetting through the one table in `fields()`. Label content is stored as two flags, which
 * `getLabelContains` and `setLabelContains` translate from and to a single option. Label colours
 * depend on the sign of the shown value and are handed out only if customizing is switched on.
 */
#include "charts/axis/CqAxisChartProperty.h"

#include "charts/axis/CqChange.h"
#include "serialization/CqFields.h"

CqAxisChartProperty::CqAxisChartProperty(const CqAxisChartProperty& other) : CqChartSettings(other)
{
    // The base copies its own part first; the table covers only the members declared in this
    // class.
    fields().copy(*this, other);
}

CqAxisChartProperty& CqAxisChartProperty::operator=(const CqAxisChartProperty& other)
{
    CqChartSettings::operator=(other);
    fields().copy(*this, other);
    return *this;
}

CqAxisChartProperty::~CqAxisChartProperty() = default;

const CqFields<CqAxisChartProperty>& CqAxisChartProperty::fields()
{
    using P = CqAxisChartProperty;
    // Built at the first call and shared by all objects. Each row ties a stored name to its member
    // and setter. A member without a row would be left out of copies, saved text and resets, and a
    // changed name would no longer match text saved before.
    static const CqFields<P> rows{
        {"m_dataStyle", &P::m_dataStyle, &P::setDataStyle},
        {"m_dataDensity", &P::m_dataDensity, &P::setDataDensity},
        {"m_showDataLabels", &P::m_showDataLabels, &P::setShowDataLabels},
        {"m_showDataLabelPercentages", &P::m_showDataLabelPercentages, &P::setShowDataLabelPercentages},
        {"m_useCustomizeDataLabelColor", &P::m_useCustomizeDataLabelColor, &P::setUseCustomizeDataLabelColor},
        {"m_dataLabelPositiveColor", &P::m_dataLabelPositiveColor, &P::setDataLabelPositiveColor},
        {"m_dataLabelNegativeColor", &P::m_dataLabelNegativeColor, &P::setDataLabelNegativeColor},
    };
    return rows;
}

void CqAxisChartProperty::customSerialize()
{
    fields().serialize(*this, *this);
}

std::string CqAxisChartProperty::customSerializeTypeID()
{
    return "CqAxisChartProperty";
}

bool CqAxisChartProperty::customDeserialize()
{
    return fields().deserialize(*this, *this);
}

void CqAxisChartProperty::customResetProperties(CqChartResetType, CqAxisChartProperty* other)
{
    // Takes the values of `other` whatever the reset type is; with null, nothing happens.
    if (other)
        forceEvents([this, other] { fields().assign(*this, *other); });
}

// Labels.

CqAxisChartLabelDisplayOption CqAxisChartProperty::getLabelContains() const
{
    // The second flag isn't asked here, so the answer is the same whether or not it is set.
    if (!m_showDataLabels)
        return CqAxisChartLabelDisplayOption::PercentageOnly;
    return m_showDataLabelPercentages ? CqAxisChartLabelDisplayOption::ValueAndPercentage
                                      : CqAxisChartLabelDisplayOption::ValueOnly;
}

void CqAxisChartProperty::setLabelContains(CqAxisChartLabelDisplayOption option)
{
    // `ValueOnly` sets the flags to true and false, `PercentageOnly` to false and true, and
    // `ValueAndPercentage` sets both to true.
    setShowDataLabels(option != CqAxisChartLabelDisplayOption::PercentageOnly);
    setShowDataLabelPercentages(option != CqAxisChartLabelDisplayOption::ValueOnly);
}

std::optional<CqColor> CqAxisChartProperty::obtainDataLabelColor(double shownValue) const
{
    return m_useCustomizeDataLabelColor ? std::optional(obtainColorOfSign(shownValue)) : std::nullopt;
}

CqColor CqAxisChartProperty::obtainDefaultDataLabelColor(double shownValue)
{
    // A default object that nobody changes, so its colours are the initial ones, whatever the host
    // has set elsewhere.
    static const CqAxisChartProperty untouched;
    return untouched.obtainColorOfSign(shownValue);
}

CqColor CqAxisChartProperty::obtainColorOfSign(double value) const
{
    // 0.0 gets the positive colour, while NaN fails the comparison and gets the negative one.
    return value >= 0.0 ? m_dataLabelPositiveColor : m_dataLabelNegativeColor;
}

// One line each: they read as a table.
// clang-format off

void CqAxisChartProperty::setDataStyle(CqChartDataStyle style) { CQ_CHANGE(m_dataStyle, style); }
void CqAxisChartProperty::setDataDensity(CqChartDataDensity density) { CQ_CHANGE(m_dataDensity, density); }
void CqAxisChartProperty::setShowDataLabels(bool show) { CQ_CHANGE(m_showDataLabels, show); }
void CqAxisChartProperty::setShowDataLabelPercentages(bool show) { CQ_CHANGE(m_showDataLabelPercentages, show); }
void CqAxisChartProperty::setUseCustomizeDataLabelColor(bool useCustomized) { CQ_CHANGE(m_useCustomizeDataLabelColor, useCustomized); }
// Shows in `obtainDataLabelColor` only while `m_useCustomizeDataLabelColor` is set, which has its
// own setter.
void CqAxisChartProperty::setDataLabelPositiveColor(CqColor color) { CQ_CHANGE(m_dataLabelPositiveColor, color); }
void CqAxisChartProperty::setDataLabelNegativeColor(CqColor color) { CQ_CHANGE(m_dataLabelNegativeColor, color); }

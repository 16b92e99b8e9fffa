/*
 * Keeps the bar settings and moves them in and out of text by two tables, whose rows hold a key, a
 * way to read and a setter. `fields()` covers the settings that this class stores itself, and
 * serves saving, loading and copying at a reset. `chartFields()` offers charts a flat selection
 * that also reaches inherited settings. The setters defined here hand their new value to
 * `CQ_CHANGE`, whether a host or a table row calls them.
 */
#include "charts/bar/CqBarChartProperty.h"

#include "charts/axis/CqChange.h"
#include "foundation/CqChartFont.h"
#include "serialization/CqFields.h"

CqBarChartProperty::CqBarChartProperty()
    : m_barColorSeries{{15, 193, 199, 1.0}, {191, 233, 229, 1.0}, {90, 195, 242, 1.0}, {112, 202, 87, 1.0},
                       {255, 221, 0, 1.0},  {247, 165, 80, 1.0},  {252, 99, 96, 1.0},  {227, 104, 161, 1.0},
                       {144, 61, 133, 1.0}, {171, 124, 80, 1.0}}
{
    // Assigning the font replaces it whole, so the bold flag has to be set after it.
    m_labelTextProperty.font = CqFont(cqChartFontName, 13);
    m_labelTextProperty.font.isBold = true;
    m_labelTextProperty.textOption = CqTextOption::SingleLineEllipsis;
    m_labelTextProperty.color = defaultLabelColor;
}

const CqFields<CqBarChartProperty>& CqBarChartProperty::fields()
{
    using P = CqBarChartProperty;
    // Built once, at the first call, and shared by all objects. A member of this class without a
    // row here would be neither saved, loaded nor copied at a reset.
    static const CqFields<P> rows{
        {"m_barWidth", &P::m_barWidth, &P::setBarWidth},
        {"m_barWidthForContinuous", &P::m_barWidthForContinuous, &P::setBarWidthForContinuous},
        {"m_barSpacing", &P::m_barSpacing, &P::setBarSpacing},
        {"m_barSpacingForContinuous", &P::m_barSpacingForContinuous, &P::setBarSpacingForContinuous},
        {"m_barAlignToRight", &P::m_barAlignToRight, &P::setBarAlignToRight},
        {"m_barColor", &P::m_barColor, &P::setBarColor},
        {"m_barColorForNegativeValue", &P::m_barColorForNegativeValue, &P::setBarColorForNegativeValue},
        {"m_barBackgroundColor", &P::m_barBackgroundColor, &P::setBarBackgroundColor},
        {"m_barColorSeries", &P::m_barColorSeries, &P::setBarColorSeries},
        {"m_labelTextProperty", &P::m_labelTextProperty, &P::setLabelTextProperty},
    };
    return rows;
}

const CqFields<CqBarChartProperty>& CqBarChartProperty::chartFields()
{
    using P = CqBarChartProperty;
    static const CqFields<P> rows{
        {"m_barWidth", &P::getBarWidth, &P::setBarWidth},
        {"m_barColor", &P::getBarColor, &P::setBarColor},
        {"m_barColorForNegativeValue", &P::getBarColorForNegativeValue, &P::setBarColorForNegativeValue},
        {"m_barColorSeries", &P::getBarColorSeries, &P::setBarColorSeries},
        {"m_barShowDataLabels", &P::getShowDataLabels, &P::setShowDataLabels},
        {"m_barShowDataLabelPercentages", &P::getShowDataLabelPercentages, &P::setShowDataLabelPercentages},
        {"m_barDataLabelColor", [](const P& property) { return property.m_labelTextProperty.color; },
         [](P& property, CqColor color) {
             // The setter takes the whole text property, so the current one is copied and only its
             // colour replaced. With the constructor's values, a new colour leaves the bold font
             // of size 13 and the ellipsis in place.
             CqTextProperty text = property.m_labelTextProperty;
             text.color = color;
             property.setLabelTextProperty(text);
         }},
        {"m_dataStyle", &P::getDataStyle, &P::setDataStyle},
        {"m_dataDensity", &P::getDataDensity, &P::setDataDensity},
        {"m_useCustomizeDataLabelColor", &P::getUseCustomizeDataLabelColor,
         &P::setUseCustomizeDataLabelColor},
        {"m_dataLabelPositiveColor", &P::getDataLabelPositiveColor, &P::setDataLabelPositiveColor},
        {"m_dataLabelNegativeColor", &P::getDataLabelNegativeColor, &P::setDataLabelNegativeColor},
        {"m_barLabelContains", &P::getLabelContains, &P::setLabelContains},
    };
    return rows;
}

void CqBarChartProperty::customSerialize()
{
    CqAxisChartProperty::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqBarChartProperty::customSerializeTypeID()
{
    return "CqBarChartProperty";
}

bool CqBarChartProperty::customDeserialize()
{
    const bool isComplete = CqAxisChartProperty::customDeserialize();
    // `deserialize` stands on the left so that it runs even when the base class returned false;
    // the other way round, `&&` would skip these fields. The result is true only if both calls
    // returned true.
    return fields().deserialize(*this, *this) && isComplete;
}

void CqBarChartProperty::customResetProperties(CqChartResetType type, CqAxisChartProperty* other)
{
    CqAxisChartProperty::customResetProperties(type, other);
    // The cast gives null when `other` is null or not a bar property; then only the base class's
    // reset takes place.
    if (const auto* const source = dynamic_cast<CqBarChartProperty*>(other))
        forceEvents([this, source] { fields().assign(*this, *source); });
}

// One line each: they read as a table.
// clang-format off

void CqBarChartProperty::setBarWidth(int width) { CQ_CHANGE(m_barWidth, width); }
void CqBarChartProperty::setBarWidthForContinuous(int width) { CQ_CHANGE(m_barWidthForContinuous, width); }
void CqBarChartProperty::setBarSpacing(double spacing) { CQ_CHANGE(m_barSpacing, spacing); }
void CqBarChartProperty::setBarSpacingForContinuous(double spacing) { CQ_CHANGE(m_barSpacingForContinuous, spacing); }
void CqBarChartProperty::setBarAlignToRight(bool alignToRight) { CQ_CHANGE(m_barAlignToRight, alignToRight); }
void CqBarChartProperty::setBarColor(CqColor color) { CQ_CHANGE(m_barColor, color); }
// In `cqBarChartReactions` this name leads to `ReloadColors`, while `m_barColor` leads to
// `Repaint`.
void CqBarChartProperty::setBarColorForNegativeValue(CqColor color) { CQ_CHANGE(m_barColorForNegativeValue, color); }
void CqBarChartProperty::setBarBackgroundColor(CqColor color) { CQ_CHANGE(m_barBackgroundColor, color); }
void CqBarChartProperty::setBarColorSeries(std::vector<CqColor> colors) { CQ_CHANGE(m_barColorSeries, colors); }
// Replaces font, colour and text option together; to change one, start from a copy of
// `getLabelTextProperty()`.
void CqBarChartProperty::setLabelTextProperty(CqTextProperty property) { CQ_CHANGE(m_labelTextProperty, property); }

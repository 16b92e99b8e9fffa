#pragma once

#include "charts/axis/CqChartSettings.h"
#include "foundation/CqColor.h"

#include <optional>
#include <string>

enum class CqChartResetType : int;

/// The settings that all kinds of charts with axes share: how data are packed and
/// labelled. Each chart kind derives its own from it.
class CQ_API CqAxisChartProperty : public CqChartSettings
{
public:
    CqAxisChartProperty() = default;
    /// Copies have the values, and tell nobody of changes.
    CqAxisChartProperty(const CqAxisChartProperty& other);
    /// Keeps telling whom it told. Not of this change.
    CqAxisChartProperty& operator=(const CqAxisChartProperty& other);
    ~CqAxisChartProperty() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    /// Goes through the setters.
    bool customDeserialize() override;
    /// Takes over the other's values and tells every key, changed or not. Null changes
    /// nothing. Derived classes call it first, then `assign` their own rows.
    virtual void customResetProperties(CqChartResetType type, CqAxisChartProperty* other);

    CqChartDataStyle getDataStyle() const { return m_dataStyle; }
    void setDataStyle(CqChartDataStyle style);
    /// `Compact` shows all data at once, as pictures and papers want it; with the others, the chart scrolls
    /// where they have no room.
    CqChartDataDensity getDataDensity() const { return m_dataDensity; }
    void setDataDensity(CqChartDataDensity density);
    /// Of the values that are to have labels, which in a new chart are none: `CqBarChart` and `CqLineChartBase` say how
    /// a host chooses them.
    bool getShowDataLabels() const { return m_showDataLabels; }
    void setShowDataLabels(bool show);
    bool getShowDataLabelPercentages() const { return m_showDataLabelPercentages; }
    void setShowDataLabelPercentages(bool show);
    /// On, labels take the next two colours.
    bool getUseCustomizeDataLabelColor() const { return m_useCustomizeDataLabelColor; }
    void setUseCustomizeDataLabelColor(bool useCustomized);
    CqColor getDataLabelPositiveColor() const { return m_dataLabelPositiveColor; }
    void setDataLabelPositiveColor(CqColor color);
    CqColor getDataLabelNegativeColor() const { return m_dataLabelNegativeColor; }
    void setDataLabelNegativeColor(CqColor color);
    /// That for a value which a label or a tooltip shows; nothing where the colours are off.
    std::optional<CqColor> obtainDataLabelColor(double shownValue) const;
    /// What that is until the host sets other colours, for `CqLabel::setGround`.
    static CqColor obtainDefaultDataLabelColor(double shownValue);

    /// The two label settings in one. It has no value for "neither", which reads as
    /// `PercentageOnly`.
    CqAxisChartLabelDisplayOption getLabelContains() const;
    void setLabelContains(CqAxisChartLabelDisplayOption option);

private:
    static const CqFields<CqAxisChartProperty>& fields();

    CqColor obtainColorOfSign(double value) const;

    CqChartDataStyle m_dataStyle = CqChartDataStyle::Discrete;
    CqChartDataDensity m_dataDensity = CqChartDataDensity::Medium;
    bool m_showDataLabels = true;
    bool m_showDataLabelPercentages = false;
    bool m_useCustomizeDataLabelColor = false;
    CqColor m_dataLabelPositiveColor{72, 72, 72, 1.0};
    CqColor m_dataLabelNegativeColor{255, 110, 110, 1.0};
};

#pragma once

#include "foundation/CqColor.h"
#include "serialization/CqJsonObject.h"

#include <functional>
#include <optional>
#include <string>

enum class CqChartResetType : int;

/// The settings that all kinds of charts with axes share: how data are packed and
/// labelled. Each chart kind derives its own from it.
///
/// Each setter tells the chart the key of what has changed; the key is the member's name
/// in texts too. A value that equals the present one tells nothing.
class CQ_API CqAxisChartProperty : public CqJsonObject
{
public:
    using UpdatedEvent = std::function<void(const std::string& key)>;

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

    /// Empty: nobody hears of changes.
    void setUpdatedEvent(UpdatedEvent event) { m_updatedEvent = std::move(event); }

    CqChartDataStyle getDataStyle() const { return m_dataStyle; }
    void setDataStyle(CqChartDataStyle style);
    CqChartDataDensity getDataDensity() const { return m_dataDensity; }
    void setDataDensity(CqChartDataDensity density);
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

    /// The two label settings in one. It has no value for "neither", which reads as
    /// `PercentageOnly`.
    CqAxisChartLabelDisplayOption getLabelContains() const;
    void setLabelContains(CqAxisChartLabelDisplayOption option);

protected:
    /// What every setter does.
    template<class T>
    void change(T& field, const T& value, const char* key)
    {
        if (field == value && !m_forceTriggerEvents)
            return;
        field = value;
        tell(key);
    }
    /// For `customResetProperties`: in `assign`, setters tell also what is no change.
    void forceEvents(const std::function<void()>& assign);

private:
    static const CqFields<CqAxisChartProperty>& fields();

    void tell(const char* key);

    UpdatedEvent m_updatedEvent;
    bool m_forceTriggerEvents = false;

    CqChartDataStyle m_dataStyle = CqChartDataStyle::Discrete;
    CqChartDataDensity m_dataDensity = CqChartDataDensity::Medium;
    bool m_showDataLabels = true;
    bool m_showDataLabelPercentages = false;
    bool m_useCustomizeDataLabelColor = false;
    CqColor m_dataLabelPositiveColor{72, 72, 72, 1.0};
    CqColor m_dataLabelNegativeColor{255, 110, 110, 1.0};
};

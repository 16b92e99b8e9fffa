#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"
#include "properties/CqPropertyAccessor.h"
#include "serialization/CqJsonObject.h"

#include <functional>
#include <limits>
#include <utility>

/// How a table draws one of its values as bars. They need a range: that in the value's `CqTableMetricInfo`, or one
/// of their own. The setters only store.
class CQ_API CqTableDatabarInfo : public CqJsonObject, public CqPropertyAccessor
{
public:
    CqTableDatabarInfo();
    /// Takes the settings, and the handler of `registerPropertyChangedHandler`, but no updated event.
    CqTableDatabarInfo(const CqTableDatabarInfo& other);
    /// Takes the settings. Keeps its own updated event, which is called once at the end where one has changed, and
    /// its own handler.
    CqTableDatabarInfo& operator=(const CqTableDatabarInfo& other);

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    /// Ends with the updated event, whatever the text held.
    bool customDeserialize() override;

    CqTableDatabarStyle getStyle() const { return m_style; }
    void setStyle(CqTableDatabarStyle style) { m_style = style; }
    /// Whether bars replace the texts.
    bool getShowBarOnly() const { return m_showBarOnly; }
    void setShowBarOnly(bool showBarOnly) { m_showBarOnly = showBarOnly; }
    /// Whether bars span the range below, and not that of the data.
    bool getCustomMinMaxValues() const { return m_customMinMaxValues; }
    void setCustomMinMaxValues(bool custom) { m_customMinMaxValues = custom; }
    double getMinValue() const { return m_minValue; }
    void setMinValue(double value) { m_minValue = value; }
    double getMaxValue() const { return m_maxValue; }
    void setMaxValue(double value) { m_maxValue = value; }
    CqColor getPositiveBarColor() const { return m_positiveBarColor; }
    void setPositiveBarColor(CqColor color) { m_positiveBarColor = color; }
    CqColor getNegativeBarColor() const { return m_negativeBarColor; }
    void setNegativeBarColor(CqColor color) { m_negativeBarColor = color; }
    CqColor getAxisColor() const { return m_axisColor; }
    void setAxisColor(CqColor color) { m_axisColor = color; }

    // Both store only where nothing has been set yet: the largest number of either sign
    // stands for that.

    void initMinValue(double value);
    void initMaxValue(double value);

    /// Takes over all settings, but not the updated event.
    void copyFrom(const CqTableDatabarInfo* other);
    void setUpdatedEvent(std::function<void()> event) { m_updatedEvent = std::move(event); }

private:
    static const CqFields<CqTableDatabarInfo>& fields();
    void notifyUpdated() const;

    CqTableDatabarStyle m_style = CqTableDatabarStyle::None;
    bool m_showBarOnly = false;
    bool m_customMinMaxValues = false;
    double m_minValue = std::numeric_limits<double>::max();
    double m_maxValue = std::numeric_limits<double>::lowest();
    CqColor m_positiveBarColor{138, 211, 255};
    CqColor m_negativeBarColor{237, 162, 218};
    CqColor m_axisColor{150, 150, 150};
    std::function<void()> m_updatedEvent;
};

#pragma once

#include "chart/CqChartDataPath.h"
#include "foundation/CqRect.h"
#include "scene/CqChartSelectableObject.h"

/// One value of a bar: a filled rectangle, outlined while it is highlighted. The bar places it.
class CQ_API CqStackedBarSegment : public CqChartSelectableObject
{
public:
    CqStackedBarSegment();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// What the segment is as long as. Its sign decides to which side it grows.
    double getValue() const { return m_value; }
    void setValue(double value) { m_value = value; }
    /// What its label says.
    double getDisplayValue() const { return m_displayValue; }
    void setDisplayValue(double value) { m_displayValue = value; }
    /// How far above the bar's open value it begins, where the bar isn't stacked.
    double getOpenOffset() const { return m_openOffset; }
    void setOpenOffset(double offset) { m_openOffset = offset; }
    /// Its share in the bar, as of the bar's last layout.
    double getPercentage() const { return m_percentage; }
    void setPercentage(double percentage) { m_percentage = percentage; }
    /// Which value or group it is, counted over all bars.
    std::size_t getValueIndex() const { return m_valueIndex; }
    void setValueIndex(std::size_t index) { m_valueIndex = index; }
    CqIndexPath getDimensionPath() const { return m_dimensionPath; }
    void setDimensionPath(CqIndexPath path) { m_dimensionPath = std::move(path); }
    CqIndexPath getValuePath() const { return m_valuePath; }
    void setValuePath(CqIndexPath path) { m_valuePath = std::move(path); }
    /// In the bar's coordinates, not rounded. It is painted like this.
    CqDoubleRect getActualRect() const { return m_actualRect; }
    void setActualRect(CqDoubleRect rect) { m_actualRect = rect; }

protected:
    /// The exact rectangle in the segment's own coordinates, within the padding.
    CqDoubleRect obtainActualContentRect();

    double m_value = 0.0;
    double m_displayValue = 0.0;
    double m_openOffset = 0.0;
    double m_percentage = 0.0;
    std::size_t m_valueIndex = 0;
    CqIndexPath m_dimensionPath;
    CqIndexPath m_valuePath;
    CqDoubleRect m_actualRect;

private:
    static const CqFields<CqStackedBarSegment>& fields();
};

/// `actualRect` is that of `object`, in its parent's coordinates; the result is in its own.
CqDoubleRect cqObtainActualContentRect(CqObject& object, CqDoubleRect actualRect);

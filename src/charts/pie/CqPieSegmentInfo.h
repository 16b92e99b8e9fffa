#pragma once

#include "foundation/CqColor.h"
#include "serialization/CqJsonObject.h"

#include <string>

/// One slice of a pie, as the pie's last layout has left it.
///
/// Angles are in degrees, clockwise from 12 o'clock.
class CQ_API CqPieSegmentInfo : public CqJsonObject
{
public:
    CqPieSegmentInfo() = default;
    CqPieSegmentInfo(CqColor color, double startDegree, double degree, const std::string& label,
                     const std::string& value, const std::string& percentage);
    ~CqPieSegmentInfo() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    CqColor getColor() const { return m_color; }
    void setColor(CqColor color) { m_color = color; }
    double getStartDegree() const { return m_startDegree; }
    void setStartDegree(double degree) { m_startDegree = degree; }
    /// How far the slice reaches from its start. 0: its value takes no part in the pie.
    double getDegree() const { return m_degree; }
    void setDegree(double degree) { m_degree = degree; }
    double getMidDegree() const { return m_startDegree + m_degree * 0.5; }
    std::string getLabel() const { return m_label; }
    void setLabel(const std::string& label) { m_label = label; }
    std::string getValue() const { return m_value; }
    void setValue(const std::string& value) { m_value = value; }
    std::string getPercentage() const { return m_percentage; }
    void setPercentage(const std::string& percentage) { m_percentage = percentage; }

private:
    static const CqFields<CqPieSegmentInfo>& fields();

    CqColor m_color{0, 0, 0, 1.0};
    double m_startDegree = 0.0;
    double m_degree = 0.0;
    std::string m_label;
    std::string m_value;
    std::string m_percentage;
};

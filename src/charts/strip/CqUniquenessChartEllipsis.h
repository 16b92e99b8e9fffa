#pragma once

#include "scene/CqObject.h"

/// A row of dots for the values that a uniqueness chart leaves out.
class CQ_API CqUniquenessChartEllipsis : public CqObject
{
public:
    void paint(CqPaintConfig* config, CqRect dirty) override;

    double getDotRadius() const { return m_dotRadius; }
    void setDotRadius(double radius) { m_dotRadius = radius; }
    int getNumOfDots() const { return m_numOfDots; }
    void setNumOfDots(int count) { m_numOfDots = count; }

private:
    double m_dotRadius = 1.0;
    int m_numOfDots = 6;
};

#pragma once

#include "foundation/CqTextProperty.h"
#include "scene/CqObject.h"

#include <string>

class CqLabel;

/// A text at the left and one at the right, below a density chart.
class CQ_API CqDensityChartBottomLabels : public CqObject
{
public:
    CqDensityChartBottomLabels();

    /// The longer text is cut where both don't fit side by side, but not below half of the width.
    void customLayout() override;
    /// What the texts need; 0 without any.
    int obtainHeight();

    // These show at the next layout.

    std::string getLeftLabelStr() const { return m_leftText; }
    void setLeftLabelStr(std::string text) { m_leftText = std::move(text); }
    std::string getRightLabelStr() const { return m_rightText; }
    void setRightLabelStr(std::string text) { m_rightText = std::move(text); }
    CqTextProperty getLeftTextProperty() const { return m_leftTextProperty; }
    CqTextProperty getRightTextProperty() const { return m_rightTextProperty; }

private:
    std::string m_leftText;
    std::string m_rightText;
    CqLabel* m_leftLabel; ///< a child, like the next one
    CqLabel* m_rightLabel;
    CqTextProperty m_leftTextProperty;
    CqTextProperty m_rightTextProperty;
};

#pragma once

#include "scene/CqChartSelectableObject.h"

#include <string>

class CqChartLabel;

/// The closed combo box of a control chart: a text, and an arrow where there is room for
/// it. Whoever owns it opens the list.
class CQ_API CqControlChartComboBox : public CqChartSelectableObject
{
public:
    CqControlChartComboBox();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    virtual void setText(std::string text);
    virtual void setTextColor(CqColor color);

    std::string getText() const { return m_text; }
    /// A lower box can't hold the text.
    int obtainLeastHeight() const;

private:
    std::string m_text;
    CqColor m_arrowColor{112, 112, 112, 1.0};
    CqRect m_arrowRect{0, 0, 6, 6};
    bool m_showArrow = false;  ///< as the last layout has decided
    CqChartLabel* m_textLabel; ///< a child
};

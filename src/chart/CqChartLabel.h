#pragma once

#include "widgets/CqLabel.h"

/// A label in the charts' font that shows another text while its own is empty.
class CQ_API CqChartLabel : public CqLabel
{
public:
    CqChartLabel();
    /// Copies have the settings, and lay out their text themselves.
    CqChartLabel(const CqChartLabel& other);
    CqChartLabel& operator=(const CqChartLabel& other);

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Shows a text that has several lines in one, which ends in "..." where it is too long: for who places the label
    /// and has no more room. Texts, copies and getters know nothing of it.
    void setIsInOneLine(bool isInOneLine);

protected:
    std::string obtainText() override;

public:
    virtual void setDefaultText(const std::string& text);
    std::string getDefaultText() const { return m_defaultText; }

protected:
    void copySettings(const CqChartLabel& other);

    std::string m_defaultText;

private:
    CqTextOption obtainShownOption() const;

    bool m_isInOneLine = false;
};

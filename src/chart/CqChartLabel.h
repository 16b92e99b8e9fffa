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

protected:
    std::string obtainText() override;

public:
    virtual void setDefaultText(const std::string& text);
    std::string getDefaultText() const { return m_defaultText; }

protected:
    void copySettings(const CqChartLabel& other);

    std::string m_defaultText;
};

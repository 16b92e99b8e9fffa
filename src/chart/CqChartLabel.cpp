#include "chart/CqChartLabel.h"

#include "foundation/CqChartFont.h"

CqChartLabel::CqChartLabel()
{
    m_textProperty.font.fontName = cqChartFontName;
}

CqChartLabel::CqChartLabel(const CqChartLabel& other) : CqChartLabel()
{
    copySettings(other);
}

CqChartLabel& CqChartLabel::operator=(const CqChartLabel& other)
{
    copySettings(other);
    return *this;
}

void CqChartLabel::copySettings(const CqChartLabel& other)
{
    CqLabel::copySettings(other);
    m_defaultText = other.m_defaultText;
}

void CqChartLabel::customSerialize()
{
    CqLabel::customSerialize();
    serializeString("m_defaultText", m_defaultText);
}

std::string CqChartLabel::customSerializeTypeID()
{
    return "CqChartLabel";
}

bool CqChartLabel::customDeserialize()
{
    const bool isComplete = CqLabel::customDeserialize();
    if (hasDiedInRead() || !deserializeString("m_defaultText", m_defaultText))
        return false;
    textChanged();
    return isComplete;
}

std::string CqChartLabel::obtainText()
{
    return m_text.empty() ? m_defaultText : m_text;
}

void CqChartLabel::setDefaultText(const std::string& text)
{
    if (m_defaultText == text)
        return;
    m_defaultText = text;
    textChanged();
}

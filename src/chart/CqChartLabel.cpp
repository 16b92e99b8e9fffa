/*
 * Works out what the label shows only when it is needed, so the stored text and text option stay
 * as the host set them. Layout and painting each borrow the shown option for the length of the
 * call.
 */
#include "chart/CqChartLabel.h"

#include "foundation/CqChartFont.h"
#include "foundation/CqRestored.h"

#include <utility>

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

// The one-line mode is left out: a new copy starts without it, and an assigned label keeps its
// own.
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
    // Asked first, as the members may be gone once the base has read.
    if (hasDiedInRead() || !deserializeString("m_defaultText", m_defaultText))
        return false;
    textChanged();
    // An incomplete base read still gets its default text.
    return isComplete;
}

void CqChartLabel::setIsInOneLine(bool isInOneLine)
{
    if (std::exchange(m_isInOneLine, isInOneLine) != isInOneLine)
        textChanged();
}

CqTextOption CqChartLabel::obtainShownOption() const
{
    return m_isInOneLine ? CqTextOption::SingleLineEllipsis : m_textProperty.textOption;
}

void CqChartLabel::customLayout()
{
    const CqRestored option(m_textProperty.textOption, obtainShownOption());
    CqLabel::customLayout();
}

void CqChartLabel::paint(CqPaintConfig* config, CqRect dirty)
{
    // Must match the option used in customLayout, or the text is painted otherwise than it was
    // laid out.
    const CqRestored option(m_textProperty.textOption, obtainShownOption());
    CqLabel::paint(config, dirty);
}

std::string CqChartLabel::obtainText()
{
    // Only an empty text gives way: a single space hides the default.
    return m_text.empty() ? m_defaultText : m_text;
}

void CqChartLabel::setDefaultText(const std::string& text)
{
    if (m_defaultText == text)
        return;
    m_defaultText = text;
    textChanged();
}

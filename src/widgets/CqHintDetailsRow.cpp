/*
 * Holds one line of a hint: fills its symbol and two labels, measures the texts and places all
 * three. The measures and column widths are kept between calls, so order matters: fill, then
 * updateLabelSize, then the hint sets the column widths, and only then customLayout can place
 * anything. The free functions do the same filling and measuring for the title and the footer of
 * the hint.
 */
#include "widgets/CqHintDetailsRow.h"

#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqLabel.h"
#include "widgets/CqSymbol.h"

#include <algorithm>

namespace
{

constexpr int margin = 3; // pixels above and below the texts

/// Where a text of this height starts, beside one of the other height.
int topBeside(double height, double otherHeight)
{
    // The taller text starts at the margin. For heights 13 and 20, the shorter one starts at 3 +
    // floor(3.5) = 6.
    return margin + cqFloorToInt(std::max(otherHeight - height, 0.0) * 0.5);
}

} // namespace

void cqFillHintLabel(CqLabel& label, const std::string& text, const CqTextProperty& property)
{
    label.setText(text);
    label.setTextProperty(property);
    // Measuring and layout go by this visibility later, so an empty text takes no place of its
    // own.
    label.setVisible(!text.empty());
}

void cqFillHintSymbol(CqSymbol& symbol, CqColor color, CqColor borderColor, CqSymbolStyle style, bool visible,
                      bool showBorder)
{
    symbol.setColor(color);
    symbol.setBorderColor(borderColor);
    symbol.setSymbolStyle(style);
    symbol.setVisible(visible);
    symbol.setShowBorder(showBorder);
}

CqDoubleSize cqMeasureHintLabel(CqLayoutHelper& measurer, const CqLabel& label)
{
    CqDoubleSize size = measurer.getTextSize(label.getText(), label.getTextProperty());
    // The sample has a tall letter and one that reaches below the line, so it stands for a full
    // line. Only its height is used; the width stays that of the text itself.
    if (size.height == 0.0)
        size.height = measurer.getTextSize("Wp", label.getTextProperty()).height;
    return size;
}

CqHintDetailsRow::CqHintDetailsRow()
    : m_symbol(new CqSymbol), m_categoryLabel(new CqLabel), m_valueLabel(new CqLabel)
{
    m_rowType = CqHintRowType::Details;
    addChild(m_symbol);
    addChild(m_categoryLabel);
    addChild(m_valueLabel);
    parts()
        .fixed(m_symbol, "m_symbol")
        .fixed(m_categoryLabel, "m_categoryLabel")
        .fixed(m_valueLabel, "m_valueLabel");
}

// Text.

const CqFields<CqHintDetailsRow>& CqHintDetailsRow::fields()
{
    static const CqFields<CqHintDetailsRow> rows{
        {"m_symbol", &CqHintDetailsRow::m_symbol},
        {"m_categoryLabel", &CqHintDetailsRow::m_categoryLabel},
        {"m_valueLabel", &CqHintDetailsRow::m_valueLabel},
        {"m_customHeight", &CqHintDetailsRow::m_customHeight},
        {"m_isSkippable", &CqHintDetailsRow::m_isSkippable},
    };
    return rows;
}

void CqHintDetailsRow::customSerialize()
{
    CqHintRow::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqHintDetailsRow::customSerializeTypeID()
{
    return "CqHintDetailsRow";
}

bool CqHintDetailsRow::customDeserialize()
{
    // Not through CqHintRow: no text changes what kind of row this is.
    bool isComplete = CqObject::customDeserialize();
    // No member may be touched once the object has died while reading.
    if (hasDiedInRead())
        return false;
    // The fields are read first, so they are filled even when the base part was incomplete.
    return fields().deserialize(*this, *this) && isComplete;
}

// Content.

void CqHintDetailsRow::updateCategoryLabel(const std::string& text, CqTextProperty property)
{
    cqFillHintLabel(*m_categoryLabel, text, property);
}

void CqHintDetailsRow::updateValueLabel(const std::string& text, CqTextProperty property)
{
    cqFillHintLabel(*m_valueLabel, text, property);
}

void CqHintDetailsRow::updateSymbol(CqColor color, CqColor borderColor, CqSymbolStyle style, bool visible,
                                    bool showBorder)
{
    cqFillHintSymbol(*m_symbol, color, borderColor, style, visible, showBorder);
}

// Layout.

void CqHintDetailsRow::updateLabelSize(CqLayoutHelper* measurer)
{
    // Also sets the column widths to zero, as they belong to the old texts. The hint has to set
    // them again before the layout.
    resetLabelSize();
    m_categoryLabelSize = cqMeasureHintLabel(*measurer, *m_categoryLabel);
    m_valueLabelSize = cqMeasureHintLabel(*measurer, *m_valueLabel);
}

void CqHintDetailsRow::resetLabelSize()
{
    m_categoryLabelSize = {};
    m_valueLabelSize = {};
    m_categoryWidth = 0;
    m_valueWidth = 0;
}

int CqHintDetailsRow::obtainRowHeight() const
{
    // Zero is a fixed height too; only a negative one lets the texts decide. Texts of heights 14.2
    // and 15 give 15 + 2 * 3 = 21.
    if (m_customHeight >= 0)
        return m_customHeight;
    return cqCeilToInt(std::max(m_categoryLabelSize.height, m_valueLabelSize.height)) + 2 * margin;
}

void CqHintDetailsRow::customLayout()
{
    const double categoryHeight = m_categoryLabelSize.height, valueHeight = m_valueLabelSize.height;
    int categoryX = 0;
    if (m_symbol->getVisible()) {
        // Centres the symbol on the taller text. With heights 16 and 20 the middle is 10, and the
        // symbol starts at 3 + 10 - 6 = 7.
        const int middle = cqFloorToInt(std::max(categoryHeight, valueHeight) * 0.5);
        m_symbol->setRect({0, margin + middle - symbolSize / 2, symbolSize, symbolSize});
        categoryX = symbolIndent;
    }
    // The category column includes the indent of the symbol. With a column of 80 and a symbol, the
    // text starts at 19 and is 61 wide.
    if (m_categoryLabel->getVisible())
        m_categoryLabel->setRect({categoryX, topBeside(categoryHeight, valueHeight),
                                  m_categoryWidth - categoryX, cqCeilToInt(categoryHeight)});
    // The gap is there only beside a category column: a width of 80 puts the value at 88, and a
    // width of 0 puts it at the left edge.
    if (m_valueLabel->getVisible())
        m_valueLabel->setRect({m_categoryWidth > 0 ? m_categoryWidth + columnGap : 0,
                               topBeside(valueHeight, categoryHeight), m_valueWidth,
                               cqCeilToInt(valueHeight)});
}

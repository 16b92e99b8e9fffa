#pragma once

#include "foundation/CqSize.h"
#include "foundation/CqTextProperty.h"
#include "widgets/CqHintRow.h"

class CqLabel;
class CqLayoutHelper;
class CqSymbol;

/// One line of a hint: a symbol and the category's text in one column, the value in
/// the other. All three are children.
///
/// The hint gives the columns of all its rows the same widths, after it has measured
/// the texts.
class CQ_API CqHintDetailsRow : public CqHintRow
{
public:
    // Pixels.
    static constexpr int symbolSize = 13;
    static constexpr int symbolIndent = 19; ///< of a text behind a symbol
    static constexpr int columnGap = 8;

    CqHintDetailsRow();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    /// Centres the shorter text against the taller one.
    void customLayout() override;

    // Content. An empty text hides its label.

    void updateCategoryLabel(const std::string& text, CqTextProperty property);
    void updateValueLabel(const std::string& text, CqTextProperty property);
    void updateSymbol(CqColor color, CqColor borderColor, CqSymbolStyle style, bool visible, bool showBorder);

    // Measures. An empty text counts as one line high.

    /// Forgets the column widths.
    void updateLabelSize(CqLayoutHelper* measurer);
    /// As if the texts were never measured.
    void resetLabelSize();
    int obtainRowHeight() const;

    CqSymbol* getSymbol() const { return m_symbol; }
    CqLabel* getCategoryLabel() const { return m_categoryLabel; }
    CqLabel* getValueLabel() const { return m_valueLabel; }
    CqDoubleSize getCategoryLabelSize() const { return m_categoryLabelSize; }
    CqDoubleSize getValueLabelSize() const { return m_valueLabelSize; }
    /// Negative: the height follows the texts.
    int getCustomHeight() const { return m_customHeight; }
    void setCustomHeight(int height) { m_customHeight = height; }
    /// Whether the hint may leave the row out when it gets too high.
    bool getIsSkippable() const { return m_isSkippable; }
    void setIsSkippable(bool skippable) { m_isSkippable = skippable; }
    int getCategoryWidth() const { return m_categoryWidth; }
    void setCategoryWidth(int width) { m_categoryWidth = width; }
    int getValueWidth() const { return m_valueWidth; }
    void setValueWidth(int width) { m_valueWidth = width; }

protected:
    CqSymbol* m_symbol;
    CqLabel* m_categoryLabel;
    CqLabel* m_valueLabel;
    int m_customHeight = 0;
    bool m_isSkippable = false;
    CqDoubleSize m_categoryLabelSize;
    CqDoubleSize m_valueLabelSize;
    int m_categoryWidth = 0;
    int m_valueWidth = 0;

private:
    static const CqFields<CqHintDetailsRow>& fields();
};

// What the title and the footer of a hint share with its rows.

/// An empty text hides the label.
void cqFillHintLabel(CqLabel& label, const std::string& text, const CqTextProperty& property);
void cqFillHintSymbol(CqSymbol& symbol, CqColor color, CqColor borderColor, CqSymbolStyle style, bool visible,
                      bool showBorder);
/// An empty text is as high as one line, and has no width.
CqDoubleSize cqMeasureHintLabel(CqLayoutHelper& measurer, const CqLabel& label);

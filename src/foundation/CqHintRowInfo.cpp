#include "foundation/CqHintRowInfo.h"

#include "foundation/CqChartFont.h"

#include <tuple>

CqHintRowInfo::CqHintRowInfo()
{
    categoryProperty.color = CqColor(225, 225, 225);
    valueProperty.font.fontName = "Arial"; // also where the host chose another default font
    valueProperty.font.isBold = true;
    valueProperty.color = CqColor(255, 255, 255);
}

CqHintRowInfo::CqHintRowInfo(const std::string& category, const std::string& value) : CqHintRowInfo()
{
    this->category = category;
    this->value = value;
}

CqHintRowInfo::CqHintRowInfo(CqColor symbolColor, CqSymbolStyle style, const std::string& category,
                             const std::string& value)
    : CqHintRowInfo(category, value)
{
    showSymbol = true;
    this->symbolColor = symbolColor;
    symbolStyle = style;
}

CqHintRowInfo::CqHintRowInfo(CqColor symbolColor, CqColor borderColor, CqSymbolStyle style,
                             const std::string& category, const std::string& value)
    : CqHintRowInfo(symbolColor, style, category, value)
{
    showSymbolBorder = true;
    symbolBorderColor = borderColor;
}

CqHintRowInfo::CqHintRowInfo(int customHeight) : CqHintRowInfo()
{
    this->customHeight = customHeight;
}

void CqHintRowInfo::applyChartStyle()
{
    cqApplyChartHintStyle(categoryProperty, CqTextAlign::Left);
    categoryProperty.font.isBold = false;
    cqApplyChartHintStyle(valueProperty, CqTextAlign::Right);
    valueProperty.font.isBold = true;
}

bool operator==(const CqHintRowInfo& a, const CqHintRowInfo& b)
{
    const auto key = [](const CqHintRowInfo& row) {
        return std::tie(row.showSymbol, row.symbolColor, row.showSymbolBorder, row.symbolBorderColor,
                        row.symbolStyle, row.category, row.value, row.categoryProperty, row.valueProperty,
                        row.customHeight);
    };
    return key(a) == key(b);
}

void cqApplyChartHintStyle(CqTextProperty& text, CqTextAlign align)
{
    text.font.fontName = cqChartFontName;
    text.font.fontSize = 13;
    text.textAlign = align;
    text.textOption = CqTextOption::SingleLine;
    text.color = CqColor(72, 72, 72);
}

#pragma once

#include "foundation/CqTextProperty.h"

#include <string>

/// One row of a hint: a symbol, a text at the left and one at the right.
struct CQ_API CqHintRowInfo
{
    bool showSymbol = false;
    CqColor symbolColor{255, 255, 255, 1.0};
    bool showSymbolBorder = false;
    CqColor symbolBorderColor{255, 255, 255, 1.0};
    CqSymbolStyle symbolStyle = CqSymbolStyle::Rectangle;
    std::string category;
    std::string value;
    CqTextProperty categoryProperty;
    CqTextProperty valueProperty;
    int customHeight = -1;    ///< negative: the height follows the texts
    bool isSkippable = false; ///< may be left out when the hint gets too high

    CqHintRowInfo();
    CqHintRowInfo(CqColor symbolColor, CqSymbolStyle style, const std::string& category,
                  const std::string& value);
    /// The same with a border around the symbol.
    CqHintRowInfo(CqColor symbolColor, CqColor borderColor, CqSymbolStyle style, const std::string& category,
                  const std::string& value);
    CqHintRowInfo(const std::string& category, const std::string& value);
    /// An empty row that keeps others apart.
    explicit CqHintRowInfo(int customHeight);

    /// Turns the texts dark, for the light hint of charts.
    void applyChartStyle();

    /// `isSkippable` takes no part.
    CQ_API friend bool operator==(const CqHintRowInfo& a, const CqHintRowInfo& b);
};

/// The light look that all texts of a chart's hint share, whatever their weight.
void cqApplyChartHintStyle(CqTextProperty& text, CqTextAlign align);

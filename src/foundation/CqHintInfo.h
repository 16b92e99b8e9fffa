#pragma once

#include "foundation/CqHintRowInfo.h"

#include <string>
#include <vector>

/// The whole content and look of a hint (tooltip).
struct CQ_API CqHintInfo
{
    bool chartStyle = false; ///< rows added by their parts get the chart style too
    bool showTitleSymbol = false;
    CqColor titleSymbolColor{255, 255, 255, 1.0};
    bool showTitleSymbolBorder = false;
    CqColor titleSymbolBorderColor{255, 255, 255, 1.0};
    CqSymbolStyle titleSymbolStyle = CqSymbolStyle::Rectangle;
    std::string title;
    CqTextProperty titleProperty;
    int titleSpacing = 2;
    std::vector<CqHintRowInfo> rowInfos;
    std::string footer;
    CqTextProperty footerProperty;
    CqPosition defaultDirection = CqPosition::Top; ///< the side to try first
    int offset = 0;
    CqColor backgroundColor{66, 78, 84, 0.9};
    bool showBorder = true;
    CqColor borderColor{66, 78, 84, 0.9};
    bool showTail = true;
    bool roundCorner = true;
    int highlightedRow = -1; ///< index of the row with a bold category; -1: none

    CqHintInfo();
    /// True gives the light style of charts, false the same as the default.
    explicit CqHintInfo(bool chartStyle);

    /// Appends the row as it is, also to a hint in chart style.
    void addRow(const CqHintRowInfo& row);
    /// The others build the row, in chart style where the hint has it. The
    /// reference holds until the rows change again.
    CqHintRowInfo& addRow(CqColor symbolColor, CqSymbolStyle style, const std::string& category,
                          const std::string& value);
    CqHintRowInfo& addRow(CqColor symbolColor, CqColor borderColor, CqSymbolStyle style,
                          const std::string& category, const std::string& value);
    CqHintRowInfo& addRow(const std::string& category, const std::string& value);
    CqHintRowInfo& addRow(int customHeight);
    /// One of any number of rows: a hint that gets too high leaves out those beyond the first ten.
    CqHintRowInfo& addListedRow(CqColor symbolColor, CqSymbolStyle style, const std::string& category,
                                const std::string& value);
    /// Figures that need no name. They look like one, but stay whole where names are cut.
    CqHintRowInfo& addFigures(const std::string& text);
    void clearRows() { rowInfos.clear(); }
    /// Without any, charts show no hint: a symbol alone tells nothing.
    bool hasWords() const;

    friend bool operator==(const CqHintInfo&, const CqHintInfo&) = default;
};

#pragma once

#include "charts/table/CqTableChartData.h"
#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"

#include <string>

// The colours of a table's texts until the host sets others.
CQ_API inline constexpr CqColor cqTableTextColor{48, 48, 48};
CQ_API inline constexpr CqColor cqTableSubtotalColor{0, 0, 0};
// The ground of the row under the pointer, where cells are dark. These texts are white on it.
CQ_API inline constexpr CqColor cqTableDarkHighlight{0, 105, 191};

// What a table's panels hold.

struct CqTableValueInfo
{
    std::string displayString;
    double value = cqTableNoNumber;
    bool showHint = false;
};

/// How a column draws its values as bars. The two values stand at the ends of the
/// room for them.
struct CqTableColumnDataBarInfo
{
    bool showbar = false;
    bool showbarOnly = false; ///< without the text
    double leftValue = cqTableNoNumber;
    double rightValue = cqTableNoNumber;
    CqColor positiveBarColor;
    CqColor negativeBarColor;
    CqColor axisColor;
};

/// The edge of a column or row, in the panel's coordinates.
struct CqTableGridLinePosition
{
    long long position = 0;
    bool isGroupBoundery = false;
};

/// A cell of the column headers.
struct CqTableColumnHeaderInfo
{
    std::string displayString;
    CqTableColumnHeaderInfoType infoType = CqTableColumnHeaderInfoType::Normal;
    /// The header row, counted from the bottom; that of a subtotal, which spans
    /// several, counts from the top.
    std::uint64_t levelFromBelow = 0;
    std::uint64_t contentColumnIndex = 0;
    CqChartDataType dataType = CqChartDataType::String;
    long long xPost = 0; ///< the left edge, in the panel's coordinates
    long long width = 0;
    CqColor backgroundColor;
    bool isGroupLeftMostCell = false;
    bool showHint = false;
};

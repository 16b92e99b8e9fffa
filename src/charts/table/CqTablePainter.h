#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"
#include "foundation/CqRect.h"
#include "foundation/CqTextProperty.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

class CqPainter;
class CqTableColumnHeaderPanel;
class CqTablePanel;
class CqTableTextCache;
struct CqPaintConfig;
struct CqTableColumnDataBarInfo;

/// Where a data bar and its zero line stand in a column.
struct CqTableBarArea
{
    double left = 0.0; ///< of what shows of the column
    double right = 0.0;
    double zero = 0.0;
    bool hasAxis = false;

    CqTableBarArea(const CqTableColumnDataBarInfo& info, double left, double right);
    /// Left end and width; no width when the value has no bar.
    std::pair<double, double> barOf(const CqTableColumnDataBarInfo& info, double value) const;

private:
    double room() const { return std::max(right - left - 4.0, 0.0); }
};

/// One picture of a table, region by region. Lines come last, above all cells, because
/// cells overlap by the width of a line.
class CqTablePainter
{
public:
    /// Paints only what `dirty` touches, in the painter's coordinates. `ground` lies behind the table.
    CqTablePainter(CqPainter& painter, const CqPaintConfig& config, CqTableTextCache& texts, CqRect dirty,
                   CqColor ground);

    void paintRegion(CqTablePanel& region);
    void strokeLines(CqColor gridColor, CqColor groupColor);

private:
    struct Line
    {
        double x1, y1, x2, y2;
    };
    struct AxisLine
    {
        Line line;
        CqColor color;
    };
    /// Behind the text of a cell.
    struct Bar
    {
        double start, length;
        CqColor color;
    };
    /// A column or row in sight.
    struct Span
    {
        std::uint64_t index;
        double start, end;
        CqTableColumnHeaderInfoType rowType = CqTableColumnHeaderInfoType::Normal;
        bool hasTexts = true;
    };

    void collectEdges(const CqTablePanel& region);
    void paintCorner(CqTablePanel& region);
    void paintCells(CqTablePanel& region);
    static std::string obtainTextsOf(CqTablePanel& region, std::uint64_t row);
    bool isLineInView(CqTablePanel& region, const Span& row) const;
    void paintColumn(CqTablePanel& region, const Span& column, const std::vector<Span>& rows);
    const CqTextProperty& textPropertyOf(CqTablePanel& region, bool isSubTotalColumn,
                                         CqTableColumnHeaderInfoType rowType) const;
    void paintHeaders(CqTableColumnHeaderPanel& region);
    void paintCellText(const std::string& text, CqDoubleRect cell, const CqTextProperty& property,
                       CqTextAlign align, CqColor usual, CqColor background, const Bar& bar);
    CqColor readableColor(CqColor text, CqColor usual, CqColor background);
    void collectGridLines(const CqTablePanel& region);

    bool isDirty(double left, double top, double right, double bottom) const;
    void beginClip(CqDoubleRect rect);
    void fill(CqDoubleRect rect, CqColor color);
    void addLine(std::vector<Line>& lines, Line line);
    void strokeAll(const std::vector<Line>& lines, CqColor color);

    CqPainter& m_painter;
    const bool m_isForWindow;
    CqTableTextCache& m_texts;
    CqDoubleRect m_dirty;
    CqColor m_ground;
    CqDoubleRect m_frame; ///< of the region under way, on the grid of pixels
    bool m_hasGroupRow = false;
    CqTextProperty m_groupMember; ///< of the region's texts, when it has group rows
    CqTextProperty m_groupHeader;
    struct ReadableColor
    {
        CqColor text, background, shown;
    };
    std::vector<ReadableColor> m_readableColors; ///< found so far: a table has few
    std::vector<Line> m_gridLines;
    std::vector<Line> m_groupLines; ///< and the edges of the regions
    std::vector<AxisLine> m_axisLines;
};

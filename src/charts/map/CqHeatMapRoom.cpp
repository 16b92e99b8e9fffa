#include "charts/map/CqHeatMapRoom.h"

#include "charts/map/CqHeatMapNames.h"
#include "charts/map/CqHeatMapSide.h"
#include "foundation/CqAngle.h"
#include "foundation/CqRounding.h"

#include <algorithm>
#include <cmath>

namespace
{

using Bands = CqHeatMapBands;

// Pixels.
constexpr int maxRowBand = 250;
constexpr int maxColumnBand = 120;
constexpr int slantedNameMargin = 2; // of a column, beside the line of its name
constexpr int wideNameGap = 6;       // between names that reach over their columns

constexpr int smallestPartForRows = 5; // a fifth of the width

int shareOf(int length, int count)
{
    return cqFloorToInt(static_cast<double>(length) / count);
}

/// The cells get at least half of it.
bool leavesHalf(int thickness, int length)
{
    return 2 * thickness <= length;
}

/// A pixel for each. Where there are hundreds, half of the length is enough.
bool leavesCells(int thickness, int length, int count)
{
    return length - thickness >= count || leavesHalf(thickness, length);
}

/// How much of a slanted length lies upwards, and how much along the columns.
double rise(double length)
{
    return length * std::sin(cqToRadians(Bands::slant));
}

double run(double length)
{
    return length * std::cos(cqToRadians(Bands::slant));
}

/// Of years and the like, a reader knows those between. False where there is no room for two.
bool nameSome(CqHeatMapStep& step, const CqHeatMapNames& names, int nameLength, int count, int length)
{
    const int cells = std::max(CqHeatMapSide(count, length).length(), 1);
    step = {.nameLength = nameLength * count / cells + 1};
    return names.areAllFigures && step.hasTwoNames(count);
}

} // namespace

int CqHeatMapBands::obtainLean(CqPosition sideOfColumnNames, int lineHeight)
{
    return sideOfColumnNames == CqPosition::Top ? cqFloorToInt(rise(lineHeight)) : lineHeight;
}

/// One long name of a row may not take those of all others, or of all columns: where these would have none, it ends
/// earlier.
CqHeatMapBands CqHeatMapRoom::share(CqSize size) const
{
    Bands best = shareAll(size);
    const bool isComplete = best.row > 0 && best.column > 0, isBare = best.row == 0 && best.column == 0;
    CqHeatMapRoom narrower = *this;
    while (rowNames && !isComplete && ++narrower.partForRows <= smallestPartForRows) {
        const Bands bands = narrower.shareAll(size);
        if (bands.row == 0 || !tellsMostRows(bands) || (bands.column == 0 && !isBare))
            continue;
        best = bands;
        if (!shortensLevelNames(bands)) // else the next one leaves these more letters
            break;
    }
    return best;
}

bool CqHeatMapRoom::shortensLevelNames(const CqHeatMapBands& bands) const
{
    return bands.column > 0 && !bands.isSlanted && bands.columnStep.length == 1
        && bands.cellWidth < columnNames->widest + Bands::wordGap;
}

/// By half of their names, or more. Else these aren't worth what they take from those of the columns.
bool CqHeatMapRoom::tellsMostRows(const CqHeatMapBands& bands) const
{
    const int room = bands.row - Bands::lineMargin;
    const auto told =
        std::ranges::count_if(rowNames->widths, [room](double width) { return width <= 2 * room; });
    return 2 * told > std::ssize(rowNames->widths);
}

CqHeatMapBands CqHeatMapRoom::shareAll(CqSize size) const
{
    Bands bands;
    const auto show = [&](Rows rows, Columns columns) {
        return (rowNames || rows == Rows::None) && (columnNames || columns == Columns::None)
            && share(size, {rows, columns}, bands);
    };
    const bool isNarrow = lacksWidth(size);
    const bool areNamed =
        // Both are named, as well as that is possible.
        show(Rows::All, Columns::All) || show(Rows::All, Columns::Short) || show(Rows::All, Columns::Some)
        || show(Rows::Some, Columns::All)
        // But no column's name ends early for those of the rows, if all would have room without them.
        || show(Rows::None, Columns::Level) || show(Rows::All, Columns::Cut)
        || show(Rows::Some, Columns::Some) || show(Rows::Some, Columns::Cut)
        || show(Rows::Some, Columns::Short)
        // Else those go that lack room.
        || (isNarrow && !areRowsLow(size.height) && show(Rows::All, Columns::None))
        || (isNarrow && show(Rows::Some, Columns::None)) || show(Rows::None, Columns::Cut)
        || show(Rows::None, Columns::Some) || show(Rows::All, Columns::None)
        || show(Rows::Some, Columns::None);
    if (!areNamed)
        show(Rows::None, Columns::None);
    return bands;
}

/// Whether columns are too narrow for names beside those of the rows.
bool CqHeatMapRoom::lacksWidth(CqSize size) const
{
    return rowNames && columnNames
        && shareOf(size.width - obtainRowBand(size.width), columnCount) < lineHeight + slantedNameMargin;
}

/// Whether slanted names would leave them no line with its margins.
bool CqHeatMapRoom::areRowsLow(int height) const
{
    return shareOf(height - obtainSlantedHeight(), rowCount) < lineHeight + Bands::lineMargin;
}

/// Whether slanted names would leave them any height.
bool CqHeatMapRoom::areRowsLeft(int height) const
{
    return height - obtainSlantedHeight() >= rowCount;
}

/// Whether slanted names have room, and leave the rows a line.
bool CqHeatMapRoom::areSlantedWhole(int height) const
{
    const int band = obtainSlantedHeight();
    return leavesHalf(band, height) && shareOf(height - band, rowCount) >= lineHeight;
}

/// Whether all that shows has room.
bool CqHeatMapRoom::share(CqSize size, Wanted wanted, CqHeatMapBands& bands) const
{
    const auto [rows, columns] = wanted;
    bands = {.rowPart = partForRows};
    bands.row = rows == Rows::None ? 0 : obtainRowBand(size.width);
    bands.cellsWidth = size.width - bands.row;
    bands.cellWidth = shareOf(bands.cellsWidth, columnCount);
    const bool hasRoomForColumns = columns == Columns::None || addColumnBand(bands, size.height, wanted);
    bands.cellHeight = shareOf(size.height - bands.column, rowCount);
    const bool hasRoomForRows = rows == Rows::None
        || (bands.row > 0 && nameRows(bands, size.height, rows)
            && leavesCells(bands.row, size.width, columnCount));
    return hasRoomForColumns && hasRoomForRows
        && (columns == Columns::None || leavesCells(bands.column, size.height, rowCount));
}

/// Words may be shortened, figures show whole or not at all.
int CqHeatMapRoom::obtainRowBand(int width) const
{
    const int forWords = std::min({rowNames->widest + Bands::lineMargin, maxRowBand, width / partForRows});
    const int forFigures = rowNames->widestFigure + Bands::lineMargin;
    if (forWords >= forFigures)
        return forWords;
    return 3 * forFigures <= 2 * width ? forFigures : 0;
}

bool CqHeatMapRoom::nameRows(CqHeatMapBands& bands, int height, Rows rows) const
{
    const int needed = Bands::leastRowHeight(lineHeight);
    return rows == Rows::All ? bands.cellHeight >= needed
                             : nameSome(bands.rowStep, *rowNames, needed, rowCount, height - bands.column);
}

/// Names are slanted where they don't fit side by side. Where that would leave the rows no line of text with its
/// margins, they stay level as long as enough of them shows.
bool CqHeatMapRoom::addColumnBand(CqHeatMapBands& bands, int height, Wanted wanted) const
{
    bands.column = lineHeight + Bands::lineMargin;
    if (bands.cellWidth >= columnNames->widest + Bands::lineMargin)
        return true;
    if (wanted.columns == Columns::Some)
        return leavesHalf(bands.column, height)
            && nameSome(bands.columnStep, *columnNames, columnNames->widest + wideNameGap, columnCount,
                        bands.cellsWidth);
    if (wanted.columns == Columns::Level || bands.cellWidth < lineHeight + slantedNameMargin)
        return false;
    return showsEnoughLevel(bands, height, wanted) || slantNames(bands, height, wanted);
}

/// That is all names, or most of them. Where slanted ones have no room either, a third of the widest one is enough, or
/// a fifth if names may be short.
bool CqHeatMapRoom::showsEnoughLevel(const CqHeatMapBands& bands, int height, Wanted wanted) const
{
    const auto [rows, columns] = wanted;
    const CqHeatMapNames& names = *columnNames;
    if (!areRowsLow(height) || bands.cellWidth < names.widestFigure + Bands::nameGap)
        return false;
    const int room = bands.cellWidth - Bands::lineMargin;
    const auto wholeCount = std::ranges::count_if(
        names.widths, [&bands](double width) { return width + Bands::wordGap <= bands.cellWidth; });
    const auto count = std::ssize(names.widths);
    if (wholeCount == count)
        return true;
    if (rows == Rows::Some && columns == Columns::All) // so low rows lose little to slanted ones
        return false;
    const bool leavesLetters = bands.cellWidth - Bands::nameGap >= 2 * names.ellipsis; // to the others
    const bool mayLackOthers = columns == Columns::Short || rows == Rows::None;
    if (2 * wholeCount > count && 2 * room >= names.widest && (leavesLetters || mayLackOthers))
        return true;
    if (areSlantedWhole(height))
        return false;
    const bool mayBeShort = columns == Columns::Short || !areRowsLeft(height);
    const int shortest =
        leavesHalf(bands.column, height) ? names.widest / 5 : names.widest / 2 - names.ellipsis;
    return room - names.ellipsis >= (mayBeShort ? std::max(shortest, names.ellipsis) : names.widest / 3);
}

/// In low charts, they end within half of the height. Where not even cells would be left, names go: unless these are the
/// last that could stand beside some of the rows, and half of them shows.
bool CqHeatMapRoom::slantNames(CqHeatMapBands& bands, int height, Wanted wanted) const
{
    const int width = bands.cellsWidth;
    const int whole = obtainSlantedHeight();
    bands.isSlanted = true;
    bands.isSqueezed = wanted.rows == Rows::Some && wanted.columns == Columns::Short && whole <= height;
    const bool endsWithinHalf = areRowsLow(height) && (areRowsLeft(height) || bands.isSqueezed);
    bands.column = endsWithinHalf ? std::min(whole, height / 2) : whole;
    if (bands.column < whole && wanted.columns != Columns::Cut && !bands.isSqueezed)
        return false;
    leaveRoomForOverhang(bands);
    if (columnNames->widestFigure == 0)
        return true;
    const int forFigures = lineHeight + cqCeilToInt(rise(columnNames->widestFigure));
    return bands.column >= forFigures && areRowsLeft(height) && hasRoomForLastFigure(bands, width);
}

int CqHeatMapRoom::obtainSlantedHeight() const
{
    const CqHeatMapNames& names = *columnNames;
    const int whole = lineHeight + Bands::lineMargin + cqTruncToInt(rise(names.widest + Bands::lineMargin));
    const int forFigures = names.widestFigure > 0 ? lineHeight + cqCeilToInt(rise(names.widestFigure)) : 0;
    return std::max(std::min(whole, maxColumnBand), forFigures);
}

/// Slanted names lean over the columns after theirs, and the last ones over what lies beside the cells.
void CqHeatMapRoom::leaveRoomForOverhang(CqHeatMapBands& bands) const
{
    const double longest = (bands.column - lineHeight) / rise(1.0);
    const int room = bands.cellsWidth;
    int cellWidth = bands.cellWidth;
    for (int i = 1; i < static_cast<int>(columnNames->widths.size()); ++i) {
        const double overhang = run(std::min(columnNames->widths[i], longest));
        cellWidth = std::min(cellWidth, shareOf(room - lineHeight - cqCeilToInt(overhang), i));
    }
    if (cellWidth == bands.cellWidth)
        return;
    // The last names rather end earlier than cost all columns theirs.
    bands.cellWidth = std::max(cellWidth, std::min(bands.cellWidth, lineHeight + Bands::lineMargin));
    bands.cellsWidth = bands.cellWidth * columnCount;
}

bool CqHeatMapRoom::hasRoomForLastFigure(const CqHeatMapBands& bands, int width) const
{
    const int start = (columnCount - 1) * bands.cellWidth + Bands::obtainLean(sideOfColumnNames, lineHeight);
    return start + run(columnNames->widestFigure) <= width;
}

#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqSize.h"

struct CqHeatMapNames;

/// Which names of rows or columns show where not all have room.
struct CqHeatMapStep
{
    bool hasName(int index, int count) const
    {
        return index >= first && (index - first) % length == 0 && 2 * index + 1 + nameLength <= 2 * count;
    }
    /// A single one would name all.
    bool hasTwoNames(int count) const { return hasName(first + length, count); }

    // Numbers of cells.
    int nameLength = 1;      ///< which a name needs; it stands in their middle
    int length = nameLength; ///< from one name to the next
    int first = length / 2;
};

/// What the names of a heat map's rows and columns take from its cells. A band of 0 shows none.
struct CqHeatMapBands
{
    // Pixels.
    static constexpr int lineMargin = 8; ///< of both sides of a line together
    /// Between names that stand side by side: wider than a blank, or 1955 and 1960 would read as one.
    static constexpr int nameGap = 4;
    static constexpr int wordGap = 2; ///< the same for words, which begin with a capital letter

    static constexpr double slant = 60.0; ///< degrees

    /// Of a row that shows its name and its figures. Around their letters, a line has more room than they need.
    static constexpr int leastRowHeight(int lineHeight) { return lineHeight - lineHeight / 8; }
    /// How far from the start of its column a slanted name stands.
    static int obtainLean(CqPosition sideOfColumnNames, int lineHeight);

    int row = 0;     ///< its width
    int rowPart = 2; ///< of the whole width, that it may take: half of it, or a third, and so on
    int column = 0;  ///< its height
    int cellWidth = 0;
    int cellHeight = 0;
    int cellsWidth = 0; ///< of all columns
    bool isSlanted = false;
    bool isSqueezed = false; ///< slanted names end early, or there would be none
    CqHeatMapStep rowStep{};
    CqHeatMapStep columnStep{};
};

/// What a heat map has for its cells and for the names of its rows and columns, which share it.
class CqHeatMapRoom
{
public:
    /// The first way to show them that leaves room for the letters to each row that has a name.
    CqHeatMapBands share(CqSize size) const;

    const CqHeatMapNames* rowNames = nullptr; ///< null where none are wanted
    const CqHeatMapNames* columnNames = nullptr;
    int rowCount = 1;
    int columnCount = 1;
    int lineHeight = 0; ///< of the names
    CqPosition sideOfColumnNames{};

private:
    /// What is enough of the names of rows.
    enum class Rows
    {
        All,
        Some, ///< of years and the like
        None
    };
    /// The same of columns.
    enum class Columns
    {
        All,   ///< or nearly: a third of the widest one
        Short, ///< level ones
        Cut,   ///< slanted ones that end early, too
        Level, ///< all of them, and whole
        Some,  ///< as of rows
        None
    };
    struct Wanted
    {
        Rows rows;
        Columns columns;
    };

    CqHeatMapBands shareAll(CqSize size) const;
    bool tellsMostRows(const CqHeatMapBands& bands) const;
    bool shortensLevelNames(const CqHeatMapBands& bands) const;
    bool share(CqSize size, Wanted wanted, CqHeatMapBands& bands) const;
    bool lacksWidth(CqSize size) const;
    bool areRowsLow(int height) const;
    bool areRowsLeft(int height) const;
    bool areSlantedWhole(int height) const;
    int obtainRowBand(int width) const;
    bool nameRows(CqHeatMapBands& bands, int height, Rows rows) const;
    bool addColumnBand(CqHeatMapBands& bands, int height, Wanted wanted) const;
    bool showsEnoughLevel(const CqHeatMapBands& bands, int height, Wanted wanted) const;
    bool slantNames(CqHeatMapBands& bands, int height, Wanted wanted) const;
    int obtainSlantedHeight() const;
    void leaveRoomForOverhang(CqHeatMapBands& bands) const;
    bool hasRoomForLastFigure(const CqHeatMapBands& bands, int width) const;

    int partForRows = CqHeatMapBands().rowPart;
};

#pragma once

#include "chart/CqChartDataAction.h"
#include "foundation/CqHintInfo.h"
#include "scene/CqChartSelectableObject.h"
#include "widgets/CqHintDelegate.h"

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

class CqChartLabel;
class CqTreeMapChart;
class CqTreeMapChartDimensionInfo;

/// A rectangle of a tree map: one node of the hierarchy, with a tile in it for each child that shows.
/// Their areas follow their values.
///
/// A leaf is filled, has a name, a value and a tooltip. Any other tile shows its name over its first
/// child, but for the root, which only holds the others. Tiles and labels are made by the layout.
///
/// Its code stands in CqTile.cpp, CqTileTiling.cpp and CqTileLabels.cpp.
class CQ_API CqTile : public CqChartSelectableObject, public CqHintDelegate, public CqChartDataAction
{
public:
    CqTile();

    std::string customSerializeTypeID() override;

    void customLayout() override;
    bool pointerCame(CqEvent event) override;
    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // Drags are the whole map's.

    bool shouldTriggerMouseDragging(CqEvent event) override;
    bool shouldTriggerMouseDragEnter(CqEvent event) override;
    bool shouldTriggerMouseDragOver(CqEvent event) override;

    CqChartDataPath* createDataPath() override;

    /// Shows another node, or none. It stays the caller's, and all tiles and labels in this one go.
    void setDimensionInfo(CqTreeMapChartDimensionInfo* info);
    /// Without a chart, a tile has neither labels nor a menu.
    CqTreeMapChart* getParentChart() const { return m_parentChart; }
    void setParentChart(CqTreeMapChart* chart) { m_parentChart = chart; }
    /// What its own labels may take of its height, beside the title of the tile around it.
    int getMaxTextAreaHeight() const { return m_maxTextAreaHeight; }
    void setMaxTextAreaHeight(int height) { m_maxTextAreaHeight = height; }

    // For this tile and all in it, without a new layout of the map. Only `setColorSeries` repaints.

    /// After a change of names, of values or of what the chart shows.
    void layoutLabelsDeep();
    void refreshHintRowInfoDeep();
    void setTextColorDeep(const CqColor& color);
    /// Gives the tiles in this one the colours in turn, and all that they hold. An empty series changes
    /// nothing.
    void setColorSeries(std::vector<CqColor> series);

private:
    /// A label that is made when it is first needed.
    struct Caption
    {
        CqChartLabel* label = nullptr; ///< a child
        int textWidth = 0;             ///< of the whole text
        int width = 0;                 ///< without less than that it doesn't show
        int height = 0;
    };

    /// How name and value of a leaf stand.
    enum class Texts
    {
        Stacked,
        SideBySide,
        Name, ///< alone, as the next one
        Value
    };

    bool isRoot() const;
    bool isLeaf() const; ///< never for the root

    // CqTileTiling.cpp
    std::vector<CqRect> _split(CqRect rect, const std::vector<double>& ratios) const;
    static double _obtainScore(CqRect rect, double fraction);
    std::pair<CqRect, CqRect> _splitRect(CqRect rect, double fraction) const;
    void _layoutChildTile(CqRect rect);
    void createChildTiles();
    CqTile* createChildTile(std::size_t index);

    // CqTileLabels.cpp
    void _layoutLabel(CqRect rect);
    bool showTexts(CqRect rect);
    bool showTexts(CqRect rect, Texts texts);
    std::optional<int> obtainTextTop(CqRect rect, int height) const;
    void _layoutDimensionLabel(CqRect rect);
    void updateCaption(Caption& caption, const std::string& text, bool isValue);
    void updateGrounds();
    bool isUnderTitle(CqRect place);
    std::vector<std::string> obtainFigures() const;

    void _prepareHintInfo();
    void _setColorDeep(CqColor color);

    CqTreeMapChartDimensionInfo* m_dimensionInfo = nullptr; ///< not owned
    int m_gap = 0;                                          ///< between tiles in this one
    int m_maxTextAreaHeight = 0;
    Caption m_dimensionLabel; ///< over the first child
    Caption m_nameLabel;      ///< of a leaf, as the next one
    Caption m_valueLabel;
    std::unique_ptr<CqHintInfo> m_hintInfo; ///< made when it first shows
    std::vector<CqTile*> m_childTiles;      ///< children; one for each child of the node that shows
    CqTreeMapChart* m_parentChart = nullptr;
};

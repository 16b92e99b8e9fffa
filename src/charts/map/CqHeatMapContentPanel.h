#pragma once

#include "charts/map/CqHeatMapPanel.h"
#include "foundation/CqHintInfo.h"
#include "foundation/CqTextProperty.h"
#include "widgets/CqHintDelegate.h"

#include <cstddef>
#include <map>
#include <string>
#include <utility>

struct CqHeatMapValueInfo
{
    CqColor color;
    std::string text;
};

/// The cells of a heat map. They are no nodes: this panel paints them, and shows their tooltips, from
/// what the chart's layout has left here.
class CQ_API CqHeatMapContentPanel : public CqHeatMapPanel, public CqHintDelegate
{
public:
    /// Of cells without a value, on a white page. On others, they stand out as little.
    static constexpr CqColor emptyColor{244, 244, 244, 1.0};
    /// Of texts, which are painted darker where this couldn't be read.
    static constexpr CqColor defaultTextColor{255, 255, 255, 1.0};

    CqHeatMapContentPanel();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    bool pointerCame(CqEvent event) override;
    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // What the tooltip calls column, row and value. It has no line for a column or row without this.

    std::string getTopHeader() const { return m_topHeader; }
    void setTopHeader(std::string header) { m_topHeader = std::move(header); }
    std::string getLeftHeader() const { return m_leftHeader; }
    void setLeftHeader(std::string header) { m_leftHeader = std::move(header); }
    std::string getValueHeader() const { return m_valueHeader; }
    void setValueHeader(std::string header) { m_valueHeader = std::move(header); }

    // The texts in the cells.

    bool getShowValue() const { return m_showValue; }
    void setShowValue(bool show) { m_showValue = show; }
    CqTextProperty& getTextProperty() { return m_textProperty; }
    int getTextHeight() const { return m_textHeight; }
    void setTextHeight(int height) { m_textHeight = height; }
    /// Whether the cells have less room beside their texts than usual.
    void setIsTight(bool isTight) { m_isTight = isTight; }

    /// As many columns and rows, all of them empty.
    void initCell(CqSize cells);
    void addHintLeftInfo(std::size_t row, const std::string& label);
    void addHintTopInfo(std::size_t column, const std::string& label);
    void addValueInfo(std::size_t x, std::size_t y, CqColor color, const std::string& text);
    CqSize getCellCount() const { return m_cellCount; }
    /// Of a row; empty when it has none.
    std::string obtainHintLeftInfo(std::size_t row) const;
    std::string obtainHintTopInfo(std::size_t column) const;
    using Values = std::map<std::pair<std::size_t, std::size_t>, CqHeatMapValueInfo>; ///< by column and row
    const Values& getValueInfo() const { return m_valueInfo; }
    /// With the gap to the next cell. 0 where the panel is too small, or without cells.
    CqSize obtainHeatMapCellSize();
    /// Of all cells. Small ones share the whole panel, others may leave some pixels of it.
    CqSize obtainGridSize();

private:
    static const CqFields<CqHeatMapContentPanel>& fields();

    const CqHeatMapValueInfo* findValue(std::size_t x, std::size_t y) const;
    void paintText(CqPainter& painter, const CqHeatMapValueInfo& value, CqRect rect);
    void fillHint(std::size_t x, std::size_t y, const std::string& text);

    CqSize m_cellCount;
    std::string m_topHeader;
    std::string m_leftHeader;
    std::string m_valueHeader;
    bool m_showValue = false;
    std::map<std::size_t, std::string> m_leftInfo; ///< by row
    std::map<std::size_t, std::string> m_topInfo;  ///< by column
    Values m_valueInfo;
    CqTextProperty m_textProperty;
    int m_textHeight = 0;
    CqHintInfo m_hintInfo;
    bool m_isTight = false; ///< of each layout
};

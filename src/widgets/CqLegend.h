#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqTextProperty.h"
#include "scene/CqObject.h"
#include "widgets/CqEqualRows.h"
#include "widgets/CqVirtualScrollViewDelegate.h"

#include <cstddef>
#include <utility>
#include <vector>

class CqLabel;
class CqLegendCell;
class CqLegendDelegate;
class CqScrollContentView;

/// Explains the colours of a chart: a symbol and a label for each entry, in one column or
/// in one row. Entries of a column move together where all show by that. Where they don't fit,
/// they scroll.
///
/// The entries come from a delegate. Only those in view have nodes, so that a legend of
/// 100,000 entries scrolls like a short one.
///
/// Whoever changes the entries calls `setDataUpdated(true)`, which the setters of font and lengths do themselves,
/// and marks the legend for layout: labels are measured only then.
class CQ_API CqLegend : public CqObject, public CqVirtualScrollViewDelegate
{
public:
    CqLegend();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;

    using CqVirtualScrollViewDelegate::virtualScrollViewContentOffsetChanged;
    /// Gives the cells the entries that are in view now.
    void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, CqEvent event) override;
    /// Only cells.
    bool shouldClipInScrollArea(CqVirtualScrollView* view, CqObject* object) override;

    // Entries.

    /// Not owned. Without one, the legend is empty.
    CqLegendDelegate* getDelegate() const { return m_delegate.get(); }
    void setDelegate(CqLegendDelegate* delegate);
    bool getDataUpdated() const { return m_dataUpdated; }
    /// True has the next layout measure the labels.
    void setDataUpdated(bool updated) { m_dataUpdated = updated; }

    /// The others' colour for the last entry where there is one; else the delegate's; else one
    /// of the series. Transparent when there is none.
    CqColor obtainLegendCellColor(std::size_t index);

    // The room that the legend needs beside a chart.

    /// As a column.
    double obtainLegendWidth();
    /// As a row.
    double obtainLegendHeight();
    /// At least, as a row of that width: for its padding, its tallest words, and the scroll bar below them where it
    /// needs one.
    int obtainLeastRowHeight(int width);
    /// As a row that shows all entries.
    double obtainRowWidth();
    /// How many entries show whole in the legend's place, in a row or in a column, before it scrolls.
    std::size_t obtainWholeCount(CqArrangement arrangement);
    /// Whether a column only fits into the legend's place because its entries move together.
    bool isColumnDense();
    /// Whether all letters of an entry show, from top to bottom. The others can only be scrolled into view.
    bool isNameInView(CqLegendCell& cell);
    /// For a legend below something that ends where `place` begins: keeps `gap` pixels free at the top, but
    /// fewer where a line needs them. Where there is no room for a line at all, the legend gets no height.
    void placeBelow(CqRect place, int gap);

    // Arrangement. These mark layout.

    CqArrangement getArrangement() const { return m_arrangement; }
    void setArrangement(CqArrangement arrangement);
    /// Where a row stands that is narrower than the legend: left, in the centre or right.
    CqPosition getHorizontalAlign() const { return m_horizontalAlign; }
    void setHorizontalAlign(CqPosition align);
    /// Where a column stands that is shorter than the legend: at the top, in the centre or at
    /// the bottom.
    CqPosition getVerticalAlign() const { return m_verticalAlign; }
    void setVerticalAlign(CqPosition align);

    // Looks. These neither lay out nor repaint.

    CqTextProperty getTextProperty() const { return m_textProperty; }
    void setTextProperty(CqTextProperty property)
    {
        m_dataUpdated |= std::exchange(m_textProperty, property) != property;
    }
    CqColor getLabelColor() const { return m_textProperty.color; }
    void setLabelColor(CqColor color) { m_textProperty.color = color; }
    /// Between the cells of a row.
    double getColumnSpacing() const { return m_columnSpacing; }
    void setColumnSpacing(double spacing) { m_columnSpacing = spacing; }
    /// Between the cells of a column, and above a row. Both may get less where room is short.
    double getRowSpacing() const { return m_rowSpacing; }
    void setRowSpacing(double spacing) { m_rowSpacing = spacing; }
    double getSymbolLength() const { return m_symbolLength; }
    void setSymbolLength(double length) { m_dataUpdated |= std::exchange(m_symbolLength, length) != length; }
    /// Between symbol and label.
    double getLabelIndent() const { return m_labelIndent; }
    void setLabelIndent(double indent) { m_dataUpdated |= std::exchange(m_labelIndent, indent) != indent; }
    /// Longer labels end in an ellipsis.
    double getMaxCellWidth() const { return m_maxCellWidth; }
    void setMaxCellWidth(double width) { m_dataUpdated |= std::exchange(m_maxCellWidth, width) != width; }
    /// Whether cells show a tooltip.
    bool getShowHint() const { return m_showHint; }
    void setShowHint(bool show) { m_showHint = show; }

    // Colours. Those of the entries follow at the next repaint.

    /// Used again from the start where there are more entries.
    void setColorSeries(const std::vector<CqColor>& colors) { m_colorSeries = colors; }
    /// Changes one of them; an index outside of the series changes nothing.
    void setColorSeries(CqColor color, int index);
    /// Whether the last entry stands for all others, and has a colour of its own.
    bool getContainOthers() const { return m_containOthers; }
    void setContainOthers(bool contain) { m_containOthers = contain; }
    CqColor getOthersColor() const { return m_othersColor; }
    void setOthersColor(CqColor color) { m_othersColor = color; }
    void setScrollBarColor(CqColor color);
    void setScrollBarSliderColor(CqColor color);

private:
    static const CqFields<CqLegend>& fields();

    // Measuring.

    void calculateCellWidth();
    double measureTextHeight() const;
    void addCellWidth(double width);
    /// How far the tallest words stand out of their cells, above and below: Thai ones have marks over their letters.
    int obtainOverhang() const;
    /// The entries that are there and measured.
    std::size_t obtainCount();

    double obtainStart(std::size_t index) const;
    double obtainEnd(std::size_t index) const;
    CqEqualRows::Range obtainInRow();
    int obtainRowTop();
    CqRect obtainPlaceInRow(std::size_t index);
    CqRect obtainNameInRow(CqRect cell, CqRect name, const std::string& text);

    CqEqualRows obtainRows();
    int obtainUsualRowHeight() const;
    long long obtainColumnHeight();
    int obtainColumnRoom();
    CqEqualRows::Range obtainInColumn();
    CqRect obtainPlaceInColumn(std::size_t index);

    void showCells(CqEqualRows::Range entries);
    void fillCell(CqLegendCell& cell, CqRect place);
    void placeName(CqLabel& label, CqRect cell);
    bool hasRoomForName(int width, const std::string& text) const;

    CqVirtualScrollView* m_scrollView;  ///< a child
    CqScrollContentView* m_contentView; ///< within the scroll view; it holds the cells
    std::vector<CqLegendCell*> m_cells; ///< a pool; those that aren't needed are hidden
    CqAlive<CqLegendDelegate> m_delegate;

    // As measured last.
    bool m_dataUpdated = true;
    double m_textHeight = 0.0;
    double m_cellHeight = 0.0;
    double m_widestCellWidth = 0.0;
    double m_tallestLabel = 0.0;
    std::vector<double> m_cellWidths;       ///< of all entries
    std::vector<double> m_cellWidthsBefore; ///< the sum of those before each entry

    CqTextProperty m_textProperty;
    CqArrangement m_arrangement = CqArrangement::Vertical;
    CqPosition m_horizontalAlign = CqPosition::Left;
    CqPosition m_verticalAlign = CqPosition::Top;
    double m_columnSpacing = 20.0;
    double m_rowSpacing = 13.0;
    double m_symbolLength = 14.0;
    CqSymbolStyle m_symbolStyle = CqSymbolStyle::Rectangle; ///< only kept for texts
    double m_labelIndent = 6.0;
    double m_maxCellWidth = 200.0;
    bool m_showHint = false;
    bool m_containOthers = false;
    CqColor m_othersColor{0, 0, 0, 0.0};
    std::vector<CqColor> m_colorSeries;
};

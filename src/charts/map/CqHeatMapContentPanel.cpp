/*
 * Holds the cells of a heat map, paints them and shows a tooltip for the one under the pointer.
 * The chart calls initCell, then adds names and values; a cell without a value has no entry.
 * Painting, hit testing and the sizes reported to the chart divide the content rectangle anew
 * through columnsOf and rowsOf, so they agree on where a cell lies and follow a change of size.
 * The names and values are also saved and restored through fields().
 */
#include "charts/map/CqHeatMapContentPanel.h"

#include "charts/map/CqHeatMapSide.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "foundation/CqRestored.h"
#include "render/CqScopedPainter.h"
#include "scene/CqGround.h"
#include "serialization/CqEntryLists.h"
#include "serialization/CqFields.h"

#include <vector>

namespace
{

// Pixels.
constexpr int textIndent = 4;
// For figures that fit only with the smaller gap. In a cell 40 wide they are at most 36 wide and
// get a rectangle of 39.
constexpr int tightTextIndent = 1;

/// Laid over white, it gives `emptyColor`.
constexpr CqColor emptyTint{128, 128, 128, 11.0 / 127.0};

CqHeatMapSide columnsOf(CqSize count, CqRect content)
{
    return {count.width, content.width};
}

CqHeatMapSide rowsOf(CqSize count, CqRect content)
{
    return {count.height, content.height};
}

} // namespace

CqHeatMapContentPanel::CqHeatMapContentPanel() : CqHintDelegate(this), m_hintInfo(true)
{
    m_hintInfo.defaultDirection = CqPosition::BottomRight;
}

// Text.

const CqFields<CqHeatMapContentPanel>& CqHeatMapContentPanel::fields()
{
    using Header = std::pair<std::size_t, std::string>;
    using Place = std::pair<std::size_t, std::size_t>;
    using Value = std::pair<Place, CqHeatMapValueInfo>;
    // A map is written as parallel lists, in which the same position belongs to the same entry.
    static const CqEntryLists<Header> left{{"m_leftIndex", &Header::first}, {"m_leftInfo", &Header::second}};
    static const CqEntryLists<Header> top{{"m_topIndex", &Header::first}, {"m_topInfo", &Header::second}};
    // The cell at {2, 5} puts 2 into the first list and 5 into the second, with its text and
    // colour at the same position in the other two.
    static const CqEntryLists<Value> values{
        {"m_valueXIndex", &Value::first, &Place::first},
        {"m_valueYIndex", &Value::first, &Place::second},
        {"m_valueStrInfo", &Value::second, &CqHeatMapValueInfo::text},
        {"m_valueColorInfo", &Value::second, &CqHeatMapValueInfo::color},
    };
    static const CqFields<CqHeatMapContentPanel> rows{
        {"m_cellCount", &CqHeatMapContentPanel::m_cellCount},
        {"m_topHeader", &CqHeatMapContentPanel::m_topHeader},
        {"m_leftHeader", &CqHeatMapContentPanel::m_leftHeader},
        {"m_valueHeader", &CqHeatMapContentPanel::m_valueHeader},
        {"m_showValue", &CqHeatMapContentPanel::m_showValue},
        {"m_textProperty", &CqHeatMapContentPanel::m_textProperty},
        {"m_textHeight", &CqHeatMapContentPanel::m_textHeight},
        {"m_hintInfo", &CqHeatMapContentPanel::m_hintInfo},
        {&CqHeatMapContentPanel::m_leftInfo, left},
        {&CqHeatMapContentPanel::m_topInfo, top},
        {&CqHeatMapContentPanel::m_valueInfo, values},
    };
    return rows;
}

void CqHeatMapContentPanel::customSerialize()
{
    CqHeatMapPanel::customSerialize();
    // Puts the hint's saved form in its place while the fields are written. The object has to live
    // until then, so it needs its name and must stay above the call.
    const CqRestored saved(m_hintInfo, obtainSavedHint(m_hintInfo, getSerializeUseCase()));
    fields().serialize(*this, *this);
}

std::string CqHeatMapContentPanel::customSerializeTypeID()
{
    return "CqHeatMapContentPanel";
}

bool CqHeatMapContentPanel::customDeserialize()
{
    const bool isComplete = CqHeatMapPanel::customDeserialize();
    // The fields are read first, so that they are restored even if the base class reported
    // something incomplete.
    return fields().deserialize(*this, *this) && isComplete;
}

// Cells.

void CqHeatMapContentPanel::initCell(CqSize cells)
{
    // The count is kept apart from the entries: cells without a value still take their place in
    // the grid and are painted.
    m_cellCount = cells;
    m_leftInfo.clear();
    m_topInfo.clear();
    m_valueInfo.clear();
}

void CqHeatMapContentPanel::addHintLeftInfo(std::size_t row, const std::string& label)
{
    m_leftInfo[row] = label;
}

void CqHeatMapContentPanel::addHintTopInfo(std::size_t column, const std::string& label)
{
    m_topInfo[column] = label;
}

std::string CqHeatMapContentPanel::obtainHintLeftInfo(std::size_t row) const
{
    const auto label = m_leftInfo.find(row);
    // An unknown row gives an empty text, for which fillHint leaves out the line.
    return label == m_leftInfo.end() ? std::string() : label->second;
}

std::string CqHeatMapContentPanel::obtainHintTopInfo(std::size_t column) const
{
    const auto label = m_topInfo.find(column);
    return label == m_topInfo.end() ? std::string() : label->second;
}

/// The chart adds them in the order in which they stand here.
void CqHeatMapContentPanel::addValueInfo(std::size_t x, std::size_t y, CqColor color, const std::string& text)
{
    // The place at the end is only a hint. In ascending order of {x, y} it saves the search; in
    // another order the entry still lands where it belongs, and a cell that is added twice keeps
    // the later value.
    m_valueInfo.insert_or_assign(m_valueInfo.end(), {x, y}, CqHeatMapValueInfo{color, text});
}

CqSize CqHeatMapContentPanel::obtainHeatMapCellSize()
{
    const CqRect content = getContentRect();
    return {columnsOf(m_cellCount, content).cellLength(), rowsOf(m_cellCount, content).cellLength()};
}

CqSize CqHeatMapContentPanel::obtainGridSize()
{
    const CqRect content = getContentRect();
    return {columnsOf(m_cellCount, content).length(), rowsOf(m_cellCount, content).length()};
}

const CqHeatMapValueInfo* CqHeatMapContentPanel::findValue(std::size_t x, std::size_t y) const
{
    const auto found = m_valueInfo.find({x, y});
    // Null means an empty cell. The pointer leads into the map, so it must not be kept beyond
    // initCell.
    return found == m_valueInfo.end() ? nullptr : &found->second;
}

// Painting.

/// Only the cells that `dirty` touches, or nearly: where the drawing is scaled, those beside it reach into its
/// outermost pixels.
void CqHeatMapContentPanel::paint(CqPaintConfig* config, CqRect dirty)
{
    dirty = cqInflateRect(dirty, 1, 1);
    const CqRect content = getContentRect();
    const CqHeatMapSide columns = columnsOf(m_cellCount, content), rows = rowsOf(m_cellCount, content);
    // The rows are the same for each column, so they are worked out once.
    const std::vector<CqHeatMapSide::Cell> rowsInView = rows.obtainCells(cqMinY(dirty), cqMaxY(dirty));
    const CqColor empty = cqMixColors(emptyTint, cqGroundOf(this)); // opaque, as dense cells overlap
    CqScopedPainter painter(config, this);
    for (const CqHeatMapSide::Cell& column : columns.obtainCells(cqMinX(dirty), cqMaxX(dirty)))
        for (const CqHeatMapSide::Cell& row : rowsInView) {
            const CqHeatMapValueInfo* const value = findValue(column.index, row.index);
            const CqColor color = value ? value->color : empty;
            // Only opaque cells may extend over their neighbours. Translucent ones would show a
            // seam: where two at 0.5 overlap, they cover 0.75 of the ground.
            const bool mayOverlap = color.A >= 1.0;
            painter->setColor(color);
            painter->addRectanglePath(column.start, row.start,
                                      column.length + (mayOverlap ? column.overlap : 0),
                                      row.length + (mayOverlap ? row.overlap : 0));
            painter->fill();
            // The text gets the cell without its overlap, so that it is centred in the cell's own
            // place.
            if (value && m_showValue && !value->text.empty())
                paintText(*painter, *value, {column.start, row.start, column.length, row.length});
        }
}

void CqHeatMapContentPanel::paintText(CqPainter& painter, const CqHeatMapValueInfo& value, CqRect rect)
{
    CqTextProperty property = m_textProperty;
    // Only the default colour is adapted; one that was chosen stays. The cell may be translucent,
    // so its colour is mixed with the ground before the contrast is judged.
    if (property.color == defaultTextColor)
        property.color = cqReadableColor(property.color, cqMixColors(value.color, cqGroundOf(this)));
    // The difference may be negative: a line of 16 in a cell 12 high starts 2 pixels above it.
    const int top = rect.y + (rect.height - m_textHeight) / 2; // in low cells, the digits stay in the middle
    const int indent = m_isTight ? tightTextIndent : textIndent;
    painter.drawText(value.text, CqDoubleRect(rect.x + indent, top, rect.width - indent, m_textHeight),
                     property);
}

// The tooltip.

void CqHeatMapContentPanel::fillHint(std::size_t x, std::size_t y, const std::string& text)
{
    // The same hint serves one cell after another, so the rows of the last one have to go first.
    // Names without a header or text are left out, while the value has its row in any case.
    m_hintInfo.title.clear();
    m_hintInfo.clearRows();
    const auto add = [this](const std::string& header, const std::string& label) {
        if (!header.empty() && !label.empty())
            m_hintInfo.addRow(header, label);
    };
    add(m_topHeader, obtainHintTopInfo(x));
    add(m_leftHeader, obtainHintLeftInfo(y));
    m_hintInfo.addRow(m_valueHeader, text);
}

/// The first move over the panel is an enter.
bool CqHeatMapContentPanel::pointerCame(CqEvent event)
{
    return pointerMoved(event);
}

bool CqHeatMapContentPanel::pointerMoved(CqEvent event)
{
    const CqPoint point = event.getMousePoint();
    const CqRect content = getContentRect();
    const int column = columnsOf(m_cellCount, content).find(point.x);
    const int row = rowsOf(m_cellCount, content).find(point.y);
    // The signs are checked before the lookup, because findValue takes unsigned indexes and a
    // negative one would turn into a huge number.
    const CqHeatMapValueInfo* const value = column >= 0 && row >= 0 ? findValue(column, row) : nullptr;
    // Between values the tooltip goes away, also over a cell whose value has no text.
    if (!value || value->text.empty()) {
        hideHint();
        return false;
    }
    // Filled before it is shown, as showHint is given a pointer to this very hint.
    fillHint(column, row, value->text);
    showHint(point, &event, &m_hintInfo);
    return false;
}

bool CqHeatMapContentPanel::customMouseLeave(CqEvent, bool&)
{
    hideHint();
    return false;
}

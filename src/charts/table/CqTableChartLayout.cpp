#include "charts/table/CqTableBackgroundPanel.h"
#include "charts/table/CqTableChart.h"
#include "charts/table/CqTableColumnHeaderPanel.h"
#include "foundation/CqText.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

using Region = CqTablePanelType;

namespace
{

// Pixels.
constexpr int heightAroundText = 12;
constexpr int widthAroundText = 32;
constexpr int leastWidth = 100;
constexpr int greatestWidth = 1000;
constexpr int widthWithoutColumns = 100;

constexpr char rowHeightSample[] = "Wp";
constexpr char momentSample[] = "2000-01-01 01:01:01";
/// Shorter texts fit into every column.
constexpr std::size_t longestUnmeasured = 8; // bytes
/// Every column has room for these.
const std::vector<std::string> placeholders{"(Blank)", "(Null)", "(N/A)"};

} // namespace

// The pass

void CqTableChart::_customLayout(CqRect rect)
{
    registerRightClickMenu(this, Condition());
    m_scrollView->setVisible(isDrawable());
    if (!m_scrollView->getVisible())
        return;
    _setPanelVisible();
    _calculateTableRect();
    _paintPanel(rect);
    _paintContent();
}

bool CqTableChart::isDrawable() const
{
    return getRowCount() > 0 && hasValueData() && getColumnsCount() > 0 && getValueDataCount() > 0;
}

void CqTableChart::_setPanelVisible()
{
    const bool hasLeft = hasDimensionLeft();
    const bool hasBottom = m_showColumnTotal && hasColumnTotal();
    const bool hasRight = m_showRowTotal && hasRowTotal();
    m_topPanel->setVisible(true);
    m_leftPanel->setVisible(hasLeft);
    m_rightPanel->setVisible(hasRight);
    m_bottomPanel->setVisible(hasBottom);
    m_leftTopPanel->setVisible(hasLeft);
    m_leftBottomPanel->setVisible(hasLeft && hasBottom);
    m_rightTopPanel->setVisible(hasRight);
    m_rightBottomPanel->setVisible(hasRight && hasBottom);
    m_contentPanel->setVisible(true);
}

// Measuring

int CqTableChart::getCellHeight(const std::string& text)
{
    return m_ruler.height(text, getTextProperty()) + heightAroundText;
}

/// So that the text fits, which has `extraWidth` more once it is formatted.
void CqTableChart::widen(int& width, const std::string& text, int extraWidth)
{
    const CqTextProperty property = getTextProperty();
    if (m_ruler.isWider(text, property, width - extraWidth - widthAroundText))
        width = m_ruler.width(text, property) + widthAroundText + extraWidth;
}

int CqTableChart::leastColumnWidth()
{
    int width = leastWidth;
    for (const std::string& text : placeholders)
        widen(width, text);
    return width;
}

/// What formatting adds to the raw texts of a value. It stands in for formatting them all.
struct CqTableChart::ValueWidths
{
    long long extraLength = 0;
    int extraWidth = 0;
    bool isNumeric = false;

    /// A format that shortens texts may still show wide letters.
    bool isLong(const std::string& text) const
    {
        return static_cast<std::uint64_t>(extraLength) + text.size() > longestUnmeasured;
    }
};

void CqTableChart::_calculateTableRect()
{
    const int rowHeight = getCellHeight(rowHeightSample);
    m_topPanelHeight = static_cast<int>(obtainColumnLevelCount()) * rowHeight;
    m_bottomPanelHeight = rowHeight;
    if (m_leftPanelWidth < 1 && hasDimensionLeft())
        fitRowHeaders();
    if (hasRowTotal())
        fitNewRowTotals();

    // Users' widths stay with their columns, whatever comes between those.
    std::unordered_map<std::string, int> known;
    for (std::size_t i = 0; i < std::min(m_columnLabels.size(), m_columnWidths.size()); ++i)
        known[m_columnLabels[i]] = m_columnWidths[i];
    m_columnLabels.clear();
    m_columnWidths.clear();
    std::vector<ValueWidths> values;
    const int least = leastColumnWidth();
    for (std::uint64_t column = 0; column < getColumnsCount(); ++column) {
        m_columnLabels.push_back(obtainColumnUUID(column, 0));
        const auto width = known.find(m_columnLabels.back());
        const bool isKnown = width != known.end() && width->second > 0;
        m_columnWidths.push_back(isKnown ? width->second : measureColumn(column, values, least));
    }
}

void CqTableChart::fitNewRowTotals()
{
    if (m_rightPanelWidths.size() != obtainValueMetricSize())
        m_rightPanelWidths.assign(obtainValueMetricSize(), 0);
    int start = 0;
    for (std::size_t i = 0; i < m_rightPanelWidths.size(); ++i) {
        if (m_rightPanelWidths[i] <= start)
            fitRowTotals(i);
        start = m_rightPanelWidths[i];
    }
}

/// `values` is filled when a column asks first: mostly, all widths are known.
int CqTableChart::measureColumn(std::uint64_t column, std::vector<ValueWidths>& values, int least)
{
    const CqTextProperty property = getTextProperty();
    const auto cellWidth = [&](const std::string& text) {
        return m_ruler.width(text, property) + widthAroundText;
    };
    for (std::uint64_t i = values.size(); i < obtainValueMetricSize(); ++i) {
        const auto index = static_cast<long long>(i);
        const CqChartDataType type = obtainValueDataType(index);
        const CqChartAggregateType aggregate = obtainValueAggregateType(index);
        const CqChartDataFormat* const format = getDataFormat(obtainValueMetricChartFieldUUIDAtIndex(i));
        ValueWidths& value = values.emplace_back();
        value.isNumeric = CqTableChartDataProvider::dataIsNumber(type, aggregate);
        if (!format || type == CqChartDataType::String)
            continue;
        if (type == CqChartDataType::Number) {
            const std::string sample = format->formatNumber(0.0);
            value.extraLength = static_cast<long long>(sample.size());
            value.extraWidth = cellWidth(sample);
        } else {
            const std::string sample = format->formatDateTime(momentSample, type, aggregate);
            value.extraLength = static_cast<long long>(sample.size()) - std::ssize(momentSample) + 1;
            value.extraWidth = cellWidth(sample) - cellWidth(momentSample);
        }
    }

    const long long valueIndex = obtainValueMetricLevel(column, 0);
    const ValueWidths value =
        static_cast<std::size_t>(valueIndex) < values.size() ? values[valueIndex] : ValueWidths();
    int width = least;
    const std::string header = obtainColumnHeaderDisplayString(column, 0);
    if (header.size() > longestUnmeasured)
        widen(width, header);
    const auto fit = [&](const std::string& text) {
        if (value.isLong(text) && text != header
            && std::ranges::find(placeholders, text) == placeholders.end())
            widen(width, text, value.extraWidth);
        return width < greatestWidth;
    };
    if (const double total = obtainColumnTotal(column); std::abs(total) < -cqTableNoNumber)
        fit(cqDoubleToString(total, 2));
    if (width < greatestWidth)
        _visitColumnTexts(_obtainColumnIndex(column), valueIndex, value.isNumeric, isSubTotal(column), fit);
    return std::min(width, greatestWidth);
}

// Fitting one column

void CqTableChart::autoResizeColumn(Region type, std::uint64_t index)
{
    if (type == Region::LeftTop)
        fitRowHeaders();
    else if (type == Region::Top)
        fitColumn(index);
    else if (type == Region::RightTop)
        fitRowTotals(index);
    else
        return;
    setRequireToVerifyLayout(true);
}

void CqTableChart::fitRowHeaders()
{
    int width = leastColumnWidth();
    for (const std::string& text : {m_totalColumnLabel, obtainRowMetricDisplayName(0)})
        if (text.size() > longestUnmeasured)
            widen(width, text);
    std::set<std::string> seen(placeholders.begin(), placeholders.end());
    long long extra = -1;
    std::string text;
    for (std::uint64_t row = 0; row < getRowCount() && width < greatestWidth; ++row)
        if (obtainRowHeaderDisplayStringForResize(row, obtainRowMetricIndex(row), seen, extra, text))
            widen(width, text);
    m_leftPanelWidth = std::min(width, greatestWidth);
}

void CqTableChart::fitColumn(std::uint64_t column)
{
    if (column >= m_columnWidths.size())
        return;
    int width = leastColumnWidth();
    for (const std::string& text :
         {obtainColumnHeaderDisplayString(column, 0), obtainColumnTotalDisplayString(column)})
        if (text.size() > longestUnmeasured)
            widen(width, text);
    std::set<std::string> seen(placeholders.begin(), placeholders.end());
    long long extra = -1;
    std::string text;
    for (std::uint64_t row = 0; row < getRowCount() && width < greatestWidth; ++row)
        if (obtainValueDisplayStringForResize(column, row, seen, extra, text))
            widen(width, text);
    m_columnWidths[column] = std::min(width, greatestWidth);
}

void CqTableChart::fitRowTotals(std::uint64_t valueMetric)
{
    if (!hasRowTotal() || valueMetric >= m_rightPanelWidths.size())
        return;
    int width = leastWidth;
    widen(width, obtainValueMetricSize() == 1 ? m_totalRowLabel : obtainValueMetricDisplayName(valueMetric));
    widen(width, obtainTotalOfTotalDisplayString(valueMetric));
    for (std::uint64_t row = 0; row < getRowCount(); ++row)
        if (const std::string text = obtainRowTotalDisplayString(row, valueMetric);
            text.size() > longestUnmeasured)
            widen(width, text);
    width = std::min(width, greatestWidth);

    // The list holds edges: those behind this column move along.
    const int start = valueMetric == 0 ? 0 : m_rightPanelWidths[valueMetric - 1];
    const int change = start + width - m_rightPanelWidths[valueMetric];
    for (std::size_t i = valueMetric; i < m_rightPanelWidths.size(); ++i)
        m_rightPanelWidths[i] += change;
}

// Placing the panels

void CqTableChart::_paintPanel(CqRect rect)
{
    const int barWidth = m_scrollView->getScrollBarWidth();
    const int rowHeight = getCellHeight(rowHeightSample);
    const int left = m_leftPanel->getVisible() ? m_leftPanelWidth : 0;
    const int top = m_topPanel->getVisible() ? m_topPanelHeight : 0;
    const int right = m_rightPanel->getVisible() ? rightBandWidth() : 0;
    const int bottom = m_bottomPanel->getVisible() ? m_bottomPanelHeight : 0;
    m_columnEdges = CqTableEdges(left, m_columnWidths, right);
    m_rowEdges = CqTableEdges(top, getRowCount(), rowHeight, bottom);

    // The bands at the sides always show. What they leave may be less than nothing.
    const long long tableWidth = m_columnEdges.last(), tableHeight = m_rowEdges.last();
    const int viewWidth = static_cast<int>(std::min<long long>(tableWidth, rect.width - barWidth));
    const int viewHeight = static_cast<int>(std::min<long long>(tableHeight, rect.height - barWidth));
    const int contentWidth = viewWidth - left - right;
    const int contentHeight = viewHeight - top - bottom;

    // A bar lies beside the table, and the content reaches under it.
    const bool hasVerticalBar = tableHeight > viewHeight;
    const bool hasHorizontalBar = tableWidth > viewWidth;
    if (hasVerticalBar)
        m_columnEdges.addScrollBar(barWidth);
    if (hasHorizontalBar)
        m_rowEdges.addScrollBar(barWidth);
    m_scrollView->setRect({rect.x, rect.y, viewWidth + (hasVerticalBar ? barWidth : 0),
                           viewHeight + (hasHorizontalBar ? barWidth : 0)});
    m_scrollView->setContentWidth(m_columnEdges.last());
    m_scrollView->setContentHeight(m_rowEdges.last());

    const int rightX = left + contentWidth, bottomY = top + contentHeight;
    const int leftWidth = m_leftPanelWidth, rightWidth = rightBandWidth();
    const int topHeight = m_topPanelHeight, bottomHeight = m_bottomPanelHeight;
    paintTablePanel(m_backgroundPanel, Region::Background, {0, 0, viewWidth, viewHeight});
    paintTablePanel(m_leftTopPanel, Region::LeftTop, {0, 0, leftWidth, topHeight});
    paintTablePanel(m_topPanel, Region::Top, {left, 0, contentWidth, topHeight});
    paintTablePanel(m_rightTopPanel, Region::RightTop, {rightX, 0, rightWidth, topHeight});
    paintTablePanel(m_leftPanel, Region::Left, {0, top, leftWidth, contentHeight});
    paintTablePanel(m_contentPanel, Region::Content, {left, top, contentWidth, contentHeight});
    paintTablePanel(m_rightPanel, Region::Right, {rightX, top, rightWidth, contentHeight});
    paintTablePanel(m_leftBottomPanel, Region::LeftBottom, {0, bottomY, leftWidth, bottomHeight});
    paintTablePanel(m_bottomPanel, Region::Bottom, {left, bottomY, contentWidth, bottomHeight});
    paintTablePanel(m_rightBottomPanel, Region::RightBottom, {rightX, bottomY, rightWidth, bottomHeight});
}

void CqTableChart::paintTablePanel(CqTablePanel* panel, Region type, CqRect rect)
{
    panel->setRect(rect);
    panel->setPanelType(type);

    // An edge of the table shows with both grids, one between two regions with its own.
    const bool both = m_showHorizontalGridLine && m_showVerticalGridLine;
    const auto between = [=](const CqObject* neighbour, bool grid) {
        return const_cast<CqObject*>(neighbour)->getVisible() ? grid : both;
    };
    const bool isLeft = type == Region::LeftTop || type == Region::Left || type == Region::LeftBottom;
    const bool isRight = type == Region::RightTop || type == Region::Right || type == Region::RightBottom;
    const bool isTop = type == Region::LeftTop || type == Region::Top || type == Region::RightTop;
    const bool isBottom = type == Region::LeftBottom || type == Region::Bottom || type == Region::RightBottom;
    const bool isRegion = type != Region::Background;
    const bool isBetweenColumns = isRegion && !isLeft && !isRight;
    const bool isBetweenRows = isRegion && !isTop && !isBottom;
    panel->setShowTopEdge(isTop ? both : isBetweenRows && between(m_topPanel, m_showHorizontalGridLine));
    panel->setShowBottomEdge(isBottom ? both
                                      : isBetweenRows && between(m_bottomPanel, m_showHorizontalGridLine));
    panel->setShowLeftEdge(isLeft ? both : isBetweenColumns && between(m_leftPanel, m_showVerticalGridLine));
    panel->setShowRightEdge(isRight ? both
                                    : isBetweenColumns && between(m_rightPanel, m_showVerticalGridLine));

    panel->setShowVerticalGridLine(m_showVerticalGridLine);
    panel->setShowHorizontialGridLine(m_showHorizontalGridLine);
    panel->setPaintAsAlternateRowColor(m_showAlternateRowColors);
    panel->setBorderColor(m_cellBorderColor);
    panel->setGroupBorderColor(m_groupBorderColor);
    panel->setColumnSubTotalBackgroundColor(m_columnSubtotalBackgroundColor);
    panel->setRowSubTotalBackgroundColor(m_rowSubtotalBackgroundColor);

    const bool isRowTotal = type == Region::Right || type == Region::RightBottom;
    const auto setText = [this](CqTextProperty& property, CqColor color, bool isBold) {
        property.font.fontName = m_fontName;
        property.font.fontSize = m_fontSize;
        property.font.isBold = isBold;
        property.color = color;
    };
    setText(panel->getTextProperty(),
            isRowTotal                   ? m_totalRowColor
                : type == Region::Bottom ? m_totalColumnColor
                                         : m_fontColor,
            type != Region::Content);
    const CqColor total = type == Region::Bottom ? m_totalColumnColor : m_totalRowColor;
    const bool isTotal = isRowTotal || type == Region::Bottom;
    setText(panel->getRowSubtotalTextProperty(), isTotal ? total : m_rowSubtotalColor, true);
    setText(panel->getColumnSubtotalTextProperty(), isTotal ? total : m_columnSubtotalColor, true);
}

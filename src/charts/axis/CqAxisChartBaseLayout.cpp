#include "chart/CqChartLabel.h"
#include "chart/CqTitleSize.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartBase.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqSide.h"
#include "widgets/CqLegend.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <optional>

namespace
{

constexpr int scrollBarRoom = 14; // pixels, at the right, and at the bottom of what may scroll sideways
constexpr int tickLabelPadding = 4;
constexpr int titlePadding = 4;

/// What is left of `rect` when the band `cut` is taken away. Of a corner, the opposite one
/// is left.
CqRect excludeRect(CqRect rect, CqRect cut)
{
    if (cqIsEmptyRect(cut) || !cqIntersectsRect(rect, cut))
        return rect;
    const CqRect common = cqIntersectionRect(rect, cut);
    const auto exclude = [](int start, int length, int cutStart, int cutLength, int& newStart,
                            int& newLength) {
        if (cutStart == start && cutLength == length)
            return;
        const bool isAtEnd = start < cutStart;
        newStart = isAtEnd ? start : cutStart + cutLength;
        newLength = isAtEnd ? cutStart - start : start + length - newStart;
    };
    CqRect rest = rect;
    exclude(rect.x, rect.width, common.x, common.width, rest.x, rest.width);
    exclude(rect.y, rect.height, common.y, common.height, rest.y, rest.height);
    return rest;
}

/// Until the next layout: its lines would take more room than there is.
void endWrappedInEllipsis(CqChartLabel& title)
{
    CqTextProperty looks = title.getTextProperty();
    if (looks.textOption != CqTextOption::MultiLineWordWrap)
        return;
    looks.textOption = CqTextOption::SingleLineEllipsis;
    title.setTextProperty(looks);
}

/// Moves the border between them.
void takeFromLegend(CqRect& legend, CqRect& plot, CqPosition legendPosition, int width)
{
    if (legendPosition == CqPosition::Left)
        plot.x -= width;
    else
        legend.x += width;
    legend.width -= width;
    plot.width += width;
}

bool isLevel(const CqAxisTickLabelView& view)
{
    return cqIsAboveOrBelow(view.getPosition());
}

/// Across a band of tick labels, where it touches its neighbours.
CqPadding paddingOf(const CqAxisTickLabelView& view)
{
    return isLevel(view) ? CqPadding(tickLabelPadding, tickLabelPadding, 0, 0)
                         : CqPadding(0, 0, tickLabelPadding, tickLabelPadding);
}

/// `size` within what the constraint allows. None stays none, unless a constraint names a size.
std::optional<double> constrain(std::optional<double> size, const CqAxisChartGridCellConstraint& constraint,
                                double length)
{
    const double share = constraint.maximumRatio * length;
    if (constraint.maximumRatio > 0.0)
        size = size ? std::min(*size, share) : share;
    if (size && constraint.maximumSize > 0.0)
        size = std::min(*size, constraint.maximumSize);
    if (constraint.minimumSize > 0.0)
        size = std::max(size.value_or(0.0), constraint.minimumSize);
    if (size && *size < constraint.minimumVisibleSize)
        size = 0.0;
    return size;
}

/// Where the lines of a grid run in one direction. Rows and columns that nobody asks room for
/// share what the others leave: they have the data, which show something also where labels couldn't be read.
std::vector<int> obtainLines(int start, int length,
                             const std::vector<CqAxisChartGridCellConstraint>& constraints,
                             const std::map<int, int>& requests)
{
    std::vector<std::optional<double>> sizes;
    double rest = length;
    int openCount = 0;
    for (std::size_t i = 0; i < constraints.size(); ++i) {
        const auto request = requests.find(static_cast<int>(i));
        const bool isRequested = request != requests.end() && request->second > 0;
        CqAxisChartGridCellConstraint constraint = constraints[i];
        if (isRequested) // by tick labels, which know their room
            constraint.maximumRatio = std::max(constraint.maximumRatio, constraint.maximumRatioOfFigures);
        sizes.push_back(constrain(isRequested ? std::optional<double>(request->second) : std::nullopt,
                                  constraint, length));
        rest -= sizes.back().value_or(0.0);
        openCount += !sizes.back();
    }

    std::vector<int> lines{start};
    for (std::size_t i = 0; i < constraints.size(); ++i) {
        double size = 0.0;
        if (sizes[i]) {
            size = *sizes[i];
        } else {
            CqAxisChartGridCellConstraint constraint = constraints[i];
            constraint.minimumVisibleSize = 0.0;
            const double share = rest / openCount;
            size = share > 0.0 ? *constrain(share, constraint, length) : 0.0;
        }
        lines.push_back(lines.back() + cqRoundToInt(size));
    }
    return lines;
}

} // namespace

/// The grid in pixels, in the coordinates of the axis layer, which are those of the data
/// views' layer, too.
class CqAxisChartBase::GridLines
{
public:
    GridLines() = default;
    GridLines(std::vector<int> columns, std::vector<int> rows)
        : m_columns(std::move(columns)), m_rows(std::move(rows))
    {
    }

    /// Between two grid points. A line has no width or no height.
    CqRect span(CqPoint a, CqPoint b) const
    {
        const CqPoint from{m_columns[a.x], m_rows[a.y]};
        const CqPoint to{m_columns[b.x], m_rows[b.y]};
        return {std::min(from.x, to.x), std::min(from.y, to.y), std::abs(to.x - from.x),
                std::abs(to.y - from.y)};
    }
    CqRect span(CqRect cells) const
    {
        return span({cells.x, cells.y}, {cells.x + cells.width, cells.y + cells.height});
    }

private:
    std::vector<int> m_columns;
    std::vector<int> m_rows;
};

void CqAxisChartBase::_customLayout(CqRect rect)
{
    _updateStructure();
    makeRoomForFigures(rect);
    const CqRect grid = obtainGridRect();
    showAxes(!cqIsEmptyRect(grid));
    const GridLines lines = settleGrid(grid);
    scrollToFormerOffset();
    _customLayoutAxisChartDataViewLayers(lines);
    for (const Title& title : m_axisTitleLabels)
        _customLayoutTitle(title);
    separateTitles();
}

/// Where figures beside the plot have no room, or leave it none, a long legend gives way to them, until it takes a fourth of
/// the chart, and then the titles beside them.
void CqAxisChartBase::makeRoomForFigures(CqRect rect)
{
    const int leastLegend = getContentRect().width / 4;
    for (const bool hasTitlesBeside : {true, false}) {
        CqRect plot = rect;
        CqRect legend = m_chartLegend->getRect();
        int lacking = placeLayers(plot, hasTitlesBeside);
        while (lacking > 0 && cqIsBeside(m_chartLegendPosition) && legend.width - lacking >= leastLegend) {
            takeFromLegend(legend, plot, m_chartLegendPosition, lacking);
            lacking = placeLayers(plot, hasTitlesBeside); // a title may have taken a part of that
        }
        if (lacking == 0) {
            m_chartLegend->setRect(legend);
            return;
        }
    }
    const auto isScale = [](const TickLabelCell& labels) {
        return !isLevel(*labels.view) && labels.view->hasLabels();
    };
    const bool isOnlyScale = std::ranges::count_if(m_tickLabelViewCells, isScale) == 1;
    placeLayers(rect, isOnlyScale); // its title tells what the bars are
}

/// Returns how much width figures lack.
int CqAxisChartBase::placeLayers(CqRect rect, bool hasTitlesBeside)
{
    m_contentLayer->setRect(rect);
    const CqRect content = m_contentLayer->getContentRect();
    m_titleLayer->setRect(content);
    const CqRect plot = layoutTitleAreas(content, hasTitlesBeside);
    m_axisLayer->setRect(plot);
    m_dataViewLayer->setRect(plot);
    return tellTickLabelsTheirRoom(obtainGridRect());
}

// Titles.

CqAxisChartBase::TitlePlace CqAxisChartBase::obtainTitlePlace(CqAxisProperty* property) const
{
    TitlePlace place;
    place.isShown = property->getShowTitle()
        && m_structure->obtainTitlePosition(property, place.position, place.isRotated);
    return place;
}

/// Gives the titles their texts and sizes, and returns what they leave of `rect`. Those at the
/// same side share a band.
CqRect CqAxisChartBase::layoutTitleAreas(CqRect rect, bool hasTitlesBeside)
{
    std::map<CqPosition, CqRect> areas;
    for (const Title& title : m_axisTitleLabels) {
        const TitlePlace place = obtainTitlePlace(title.property);
        const bool isShown = place.isShown && (hasTitlesBeside || !cqIsBeside(place.position));
        title.label->setVisible(isShown);
        if (!isShown)
            continue;
        const CqRect own = _predictTitleArea(rect, title, place);
        const CqRect text = title.label->getRect();
        const int lineHeight = place.isRotated ? text.width : text.height;
        if (cqIsEmptyRect(rect) || std::min(rect.width, rect.height) < lineHeight) {
            title.label->setVisible(false); // also cut to its first letter, it would leave the chart
            continue;
        }
        CqRect& area = areas[place.position];
        area = cqUnionRect(area, own);
    }
    for (const auto& [position, area] : areas)
        rect = excludeRect(rect, area);
    return rect;
}

std::string CqAxisChartBase::obtainDefaultTitle(CqAxisProperty* property)
{
    return property->getDefaultTitleValue();
}

/// Where a title wraps: hardly longer than its axis, whose length nobody knows yet.
int CqAxisChartBase::obtainTitleLength(CqRect rect, const TitlePlace& place)
{
    if (place.isRotated)
        return rect.height / 2; // names below the axis may take the rest
    if (cqIsBeside(place.position))
        return rect.width / 3; // the rest is for the data
    const auto isAtSameSide = [&](const Title& title) {
        const TitlePlace other = obtainTitlePlace(title.property);
        const bool isEmpty =
            title.property->getTitleValue().empty() && obtainDefaultTitle(title.property).empty();
        return other.isShown && other.position == place.position && !isEmpty;
    };
    const auto count = static_cast<int>(std::ranges::count_if(m_axisTitleLabels, isAtSameSide));
    return count > 1 ? rect.width / (count + 1) : rect.width * 3 / 4;
}

CqRect CqAxisChartBase::_predictTitleArea(CqRect rect, const Title& title, const TitlePlace& place)
{
    CqChartLabel& label = *title.label;
    label.setText(title.property->getTitleValue());
    label.setDefaultText(obtainDefaultTitle(title.property));
    label.setPadding({titlePadding, titlePadding, titlePadding, titlePadding});
    CqTextProperty text = title.property->getTitleProperty();
    text.font.degree = place.isRotated ? 270.0 : 0.0;
    label.setTextProperty(text);
    label.autoResize();
    const int length = obtainTitleLength(rect, place);
    const bool isBeside = cqIsBeside(place.position);
    const auto isTooThick = [&] {
        const CqRect lines = label.getRect();
        return isBeside ? lines.width > rect.width / 3 : lines.height > rect.height / 3;
    };
    if (cqWrapTitle(label, length) && isTooThick()) {
        endWrappedInEllipsis(label);
        label.autoResize();
    }
    label.layout();

    CqRect size = label.getRect();
    if (isBeside && !place.isRotated)
        size.width = std::min(size.width, length);
    CqRect area = rect;
    switch (place.position) {
    case CqPosition::Bottom:
        area.y += rect.height - size.height;
        [[fallthrough]];
    case CqPosition::Top:
        area.height = size.height;
        break;
    case CqPosition::Right:
        area.x += rect.width - size.width;
        [[fallthrough]];
    case CqPosition::Left:
        area.width = size.width;
        break;
    case CqPosition::Center:
    case CqPosition::TopRight:
    case CqPosition::BottomRight:
        break;
    }
    label.setRect({area.x, area.y, size.width, size.height});
    return area;
}

void CqAxisChartBase::_customLayoutTitle(const Title& title)
{
    const TitlePlace place = obtainTitlePlace(title.property);
    const std::vector<CqAxis*> axes = obtainAxesByAxisProperty(title.property);
    if (place.isShown && !axes.empty())
        customLayoutTitle(title.property, axes.front(), m_titleLayer, title.label, place.position,
                          place.isRotated);
}

void CqAxisChartBase::customLayoutTitle(CqAxisProperty*, CqAxis* axis, CqAxisChartBaseLayer* layer,
                                        CqChartLabel* label, CqPosition position, bool)
{
    CqRect rect = label->getRect();
    const CqRect bounds = layer->getContentRect();
    const CqRect beside = translateRect(axis->getRect(), axis->getParent(), label->getParent());
    if (cqIsAboveOrBelow(position)) {
        rect.x = beside.x + beside.width / 2 - rect.width / 2;
        rect.y = position == CqPosition::Top ? bounds.y : cqMaxY(bounds) - rect.height;
    } else if (cqIsBeside(position)) {
        rect.x = position == CqPosition::Left ? bounds.x : cqMaxX(bounds) - rect.width;
        rect.y = beside.y + beside.height / 2 - rect.height / 2;
    }
    label->setRect(cqShiftAndBoundInRect(bounds, rect));
}

/// A title may be longer than its axis, until it meets another one: in a corner, or above the two sides of a
/// tornado.
void CqAxisChartBase::separateTitles()
{
    for (const Title& title : m_axisTitleLabels)
        keepClearOfNames(title);
    const auto meetsAnother = [this](const Title& title) {
        return std::ranges::any_of(m_axisTitleLabels, [&title](const Title& other) {
            const bool areBothShown = title.label->getVisible() && other.label->getVisible();
            return areBothShown && title.label != other.label
                && !cqIsEmptyRect(cqIntersectionRect(title.label->getRect(), other.label->getRect()));
        });
    };
    std::vector<Title> meeting;
    std::ranges::copy_if(m_axisTitleLabels, std::back_inserter(meeting), meetsAnother);
    for (const Title& title : meeting) {
        shortenToAxis(title);
        _customLayoutTitle(title);
    }
}

/// Names below an axis may begin under the title at its left: that moves up then, and ends earlier where it can't.
void CqAxisChartBase::keepClearOfNames(const Title& title)
{
    const CqRect former = title.label->getRect();
    if (!title.label->getVisible() || cqIsEmptyRect(former)
        || obtainTitlePlace(title.property).position != CqPosition::Left)
        return;
    CqRect rect = former;
    for (const auto& [cell, names] : m_tickLabelViewCells) {
        const CqRect text = cqInflateRect(rect, 0, 0, -titlePadding, -titlePadding);
        const CqRect place = translateRect(text, m_titleLayer, names);
        rect.y -= std::max(cqMaxY(place) - names->obtainTopOfLabels(place), 0);
    }
    const int top = m_titleLayer->getContentRect().y;
    rect.height -= std::max(top - rect.y, 0);
    rect.y = std::max(rect.y, top);
    if (rect.height < former.height)
        endWrappedInEllipsis(*title.label);
    title.label->setRect(rect);
    title.label->setVisible(rect.height > 0); // a text without a height is painted whole
}

void CqAxisChartBase::shortenToAxis(const Title& title)
{
    const AxisParts& parts = *std::ranges::find(
        m_axes, title.property, [](const AxisParts& parts) { return parts.axis->getAxisProperty(); });
    const bool isLevel = parts.axis->getVectorNotationX() != 0;
    const CqPosition position = obtainTitlePlace(title.property).position;
    CqRect rect = title.label->getRect();
    if (cqIsAboveOrBelow(position)) {
        int room = m_titleLayer->getContentRect().width / 2; // shared by two axes that end there
        if (isLevel)
            room = parts.axis->getRect().width;
        else if (parts.tickLabelView && parts.tickLabelView->getPosition() == CqPosition::Center)
            room = parts.tickLabelView->getRect().width; // names between two sides
        rect.width = std::min(rect.width, room);
    } else if (!isLevel) {
        rect.height = std::min(rect.height, parts.axis->getRect().height);
    }
    if (rect != title.label->getRect())
        endWrappedInEllipsis(*title.label);
    title.label->setRect(rect);
    title.label->setVisible(!cqIsEmptyRect(rect)); // a text without a width is painted whole
}

// The grid.

/// What the scroll bars leave of the axis layer, wherever one may come with more data. `Compact` shows all of them
/// at once: its data views want no distance.
CqRect CqAxisChartBase::obtainGridRect() const
{
    const bool isLevel = std::ranges::any_of(m_axes, [](const AxisParts& parts) {
        return parts.scrollView && parts.axis->getVectorNotationX() != 0;
    });
    const auto mayScroll = [](CqAxisChartDataView* view) { return view->obtainMinXAxisValueSpacing() > 0.0; };
    CqRect grid = m_axisLayer->getContentRect();
    grid.width = std::max(0, grid.width - scrollBarRoom);
    if (isLevel && std::ranges::any_of(getAxisChartDataViews(), mayScroll))
        grid.height = std::max(0, grid.height - scrollBarRoom);
    return grid;
}

CqAxisChartBase::GridLines CqAxisChartBase::_obtainGridOrigins(CqRect grid, int margin, const Requests& rows,
                                                               const Requests& columns) const
{
    const CqSize size = m_structure->obtainGridSize();
    std::vector<CqAxisChartGridCellConstraint> rowInfos;
    for (int row = 0; row < size.height; ++row)
        rowInfos.push_back(m_structure->obtainRowInfo(row));
    std::vector<CqAxisChartGridCellConstraint> columnInfos;
    for (int column = 0; column < size.width; ++column)
        columnInfos.push_back(m_structure->obtainColumnInfo(column));
    // The padding of the layer stands at both sides of the grid.
    return {obtainLines(grid.x + margin, grid.width - grid.x - margin, columnInfos, columns),
            obtainLines(grid.y, grid.height - grid.y, rowInfos, rows)};
}

/// Figures can't be cut, so that beside a legend they may take more than names, if the plot keeps its part then. Two value
/// axes share their room, and have figures both or neither: all data would be read on the only ones. Returns by how much
/// the grid is too narrow for that, and for a plot between the two.
int CqAxisChartBase::tellTickLabelsTheirRoom(CqRect grid)
{
    struct Column
    {
        CqAxisTickLabelView* view;
        int usual;
        int needed;
    };
    const int width = grid.width - grid.x;
    std::vector<Column> columns;
    int needed = 0;
    double share = 0.0;
    double shareOfFigures = 0.0;
    for (const auto& [cell, view] : m_tickLabelViewCells) {
        const int length = isLevel(*view) ? grid.height - grid.y : width;
        const CqAxisChartGridCellConstraint constraint =
            isLevel(*view) ? m_structure->obtainRowInfo(cell.y) : m_structure->obtainColumnInfo(cell.x);
        const int usual = cqRoundToInt(*constrain(length, constraint, length));
        view->setPadding(paddingOf(*view));
        if (isLevel(*view) || !view->hasLabels()) {
            view->setRoomAcross(usual, false);
            continue;
        }
        columns.push_back({view, usual, view->obtainLeastLength()});
        needed += columns.back().needed;
        share += constraint.maximumRatio > 0.0 ? constraint.maximumRatio : 1.0;
        shareOfFigures = std::max(shareOfFigures, constraint.maximumRatioOfFigures);
    }
    if (cqIsBeside(m_chartLegendPosition) && m_chartLegend->getRect().width > 0)
        share = std::max(share, shareOfFigures);

    const int lacking = columns.empty() ? 0 : std::max(cqCeilToInt(needed / share - cqTolerance) - width, 0);
    const bool areSeveral = columns.size() > 1;
    for (const Column& column : columns) {
        const int left = cqFloorToInt(share * width) - (needed - column.needed); // by the others
        int room = std::max(std::min(column.usual, left), column.needed);
        if (lacking > 0)
            room = areSeveral ? 0 : column.usual;
        column.view->setRoomAcross(room, areSeveral);
    }
    // Rounded where the least legend isn't: while the chart grows, it wouldn't have room for both and then not again.
    const int leastPlot = (getContentRect().width + 2) / 4;
    return areSeveral ? std::max(lacking, needed + leastPlot - width) : lacking;
}

/// How much room the first names want at the left of the grid, which has `margin` there. Beside figures, they have that
/// of these.
int CqAxisChartBase::obtainMargin(CqRect grid, int margin) const
{
    constexpr int part = 3; // of the width, at most: the rest is for the data
    int needed = 0;
    for (const auto& [cell, view] : m_tickLabelViewCells) {
        const bool hasFiguresBeside =
            std::ranges::any_of(m_tickLabelViewCells, [&](const TickLabelCell& other) {
                return !isLevel(*other.view) && other.cell.x < cell.x && other.view->hasLabels()
                    && other.view->obtainLabelLength() > 1;
            });
        const int free = m_axisLayer->getRect().x + view->getRect().x - margin;
        if (isLevel(*view) && !hasFiguresBeside)
            needed = std::max(needed, view->obtainLengthBeforeAxis() - free);
    }
    return std::min(needed, (grid.width - grid.x) / part);
}

/// Places everything until nobody asks for other room than it has. Level labels that find too
/// little room turn, and turn back when the labels beside them have taken less than expected; so
/// each pass asks anew. Should that go round in circles, the most that anybody asked for holds.
CqAxisChartBase::GridLines CqAxisChartBase::settleGrid(CqRect grid)
{
    constexpr int freePasses = 4;
    Requests rows;
    Requests columns;
    int margin = 0;
    for (int pass = 0;; ++pass) {
        Requests newRows;
        Requests newColumns;
        if (pass >= freePasses) {
            newRows = rows;
            newColumns = columns;
        }
        const GridLines lines = _obtainGridOrigins(grid, margin, rows, columns);
        _customLayoutAxesAndTickLabelViews(lines, newRows, newColumns);
        const int newMargin = std::max(obtainMargin(grid, margin), pass >= freePasses ? margin : 0);
        if (newRows == rows && newColumns == columns && newMargin == margin)
            return lines;
        rows = newRows;
        columns = newColumns;
        margin = newMargin;
    }
}

/// Adds the room that the tick labels ask for at their places.
void CqAxisChartBase::_customLayoutAxesAndTickLabelViews(const GridLines& lines, Requests& rows,
                                                         Requests& columns)
{
    for (const AxisParts& parts : m_axes) {
        parts.axis->setRect(lines.span(parts.start, parts.end));
        parts.axis->setPadding({});
    }
    for (const auto& [cell, view] : m_tickLabelViewCells) {
        const CqRect rect = lines.span(cell);
        view->setVisible(!cqIsEmptyRect(rect));
        view->setRect(rect);
        view->setPadding(paddingOf(*view));
        view->update(true);
    }
    for (const AxisParts& parts : m_axes) {
        if (parts.scrollView)
            placeScrollView(parts, lines);
    }
    // Two sides may share the room at their ends: the first one hears of what the second one has asked for.
    for (const auto& [cell, view] : m_tickLabelViewCells)
        view->obtainLabelLength();
    for (const auto& [cell, view] : m_tickLabelViewCells) {
        int& request = isLevel(*view) ? rows[cell.y] : columns[cell.x];
        request = std::max(request, view->obtainLabelLength());
    }
}

/// With the room for its bar, as far as that is kept.
void CqAxisChartBase::placeScrollView(const AxisParts& parts, const GridLines& lines)
{
    CqRect rect = lines.span(parts.scrollViewCell);
    (parts.axis->getVectorNotationX() == 0 ? rect.width : rect.height) += scrollBarRoom;
    parts.scrollView->setRect(cqIntersectionRect(rect, m_axisLayer->getContentRect()));
}

/// Without a plot, they would be lines without data, or even lie outside of the chart.
void CqAxisChartBase::showAxes(bool hasPlot)
{
    for (const AxisParts& parts : m_axes) {
        showWithRoom(*parts.axis, hasPlot);
        if (parts.scrollView)
            showWithRoom(*parts.scrollView, hasPlot);
    }
}

/// One that somebody else has hidden stays so.
void CqAxisChartBase::showWithRoom(CqObject& part, bool hasRoom)
{
    const CqAlive<CqObject> shown = &part;
    const auto hidden = std::ranges::find(m_partsWithoutRoom, shown);
    if (hasRoom && hidden != m_partsWithoutRoom.end()) {
        m_partsWithoutRoom.erase(hidden);
        part.setVisible(true);
    } else if (!hasRoom && part.getVisible()) {
        if (hidden == m_partsWithoutRoom.end())
            m_partsWithoutRoom.push_back(shown);
        part.setVisible(false);
    }
}

void CqAxisChartBase::_customLayoutAxisChartDataViewLayers(const GridLines& lines)
{
    for (CqObject* layer : m_dataViewLayer->getChildren()) {
        const auto found =
            std::ranges::find(m_dataViewLayerCells, layer, &std::pair<CqObject*, CqRect>::first);
        const CqRect rect = lines.span(found == m_dataViewLayerCells.end() ? CqRect() : found->second);
        showWithRoom(*layer, !cqIsEmptyRect(rect)); // lines would be one flat stroke
        layer->setRect(rect);
    }
}

// Scrolling. Data views stay where they are: they lay out their items anew, for the axis then gives
// other positions.

void CqAxisChartBase::afterScroll(CqVirtualScrollView*, CqEvent) {}

void CqAxisChartBase::virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, std::int64_t offsetX,
                                                            std::int64_t offsetY, CqEvent event)
{
    const auto found = std::ranges::find(m_axes, view, &AxisParts::scrollView);
    if (!view || found == m_axes.end())
        return;
    CqAxis& axis = *found->axis;
    if (axis.getVectorNotationX() != 0)
        axis.setOffset(offsetX);
    else if (axis.getVectorNotationY() != 0)
        axis.setOffset(offsetY);
    invalidate();
    axis.update();
    afterScroll(view, event);
}

/// Once their lengths are known: the parts are new, but the user hasn't scrolled.
void CqAxisChartBase::scrollToFormerOffset()
{
    if (!m_contentLayer->getVisible()) // without data, nothing has its length yet
        return;
    const long long offset = std::exchange(m_formerOffset, 0);
    for (const AxisParts& parts : m_axes) {
        if (!parts.scrollView || offset == 0)
            continue;
        if (parts.axis->getVectorNotationX() != 0)
            parts.scrollView->setContentOffsetX(offset);
        else
            parts.scrollView->setContentOffsetY(offset);
    }
}

void CqAxisChartBase::axisVisibleValuesChanged(CqAxis* axis)
{
    if (CqAxisTickLabelView* const view = obtainAxisTickLabelViewByAxis(axis))
        view->setRequireToVerifyLayout(true);
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        view->setRequireToVerifyLayout(true);
    invalidate();
}

void CqAxisChartBase::axisAxisLengthChanged(CqAxis* axis, double length)
{
    if (CqVirtualScrollView* const scrollView = obtainScrollView(axis)) {
        const CqRect visible = scrollView->getContentRect();
        const bool isScrollable = axis->isScrollable();
        if (axis->getVectorNotationX() != 0)
            scrollView->setContentWidth(isScrollable ? cqCeilToInt64(length) : visible.width);
        else if (axis->getVectorNotationY() != 0)
            scrollView->setContentHeight(isScrollable ? cqCeilToInt64(length) : visible.height);
    }
    if (CqAxisTickLabelView* const view = obtainAxisTickLabelViewByAxis(axis))
        view->update(true);
}

void CqAxisChartBase::axisTickLabelViewRequestExtraLengthAtTheEnd(CqAxisTickLabelView* view, double length)
{
    CqAxis* const axis = view->getAxis();
    axis->setExtraLength(view->getExtraLengthKey(), length);
    for (CqAxis* other : obtainAxesByAxisProperty(axis->getAxisProperty())) {
        if (other != axis)
            other->setExtraLength("AXIS", length);
    }
}

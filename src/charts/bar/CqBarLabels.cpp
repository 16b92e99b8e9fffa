#include "charts/bar/CqBarLabels.h"

#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqBarChartProperty.h"
#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqReadableColor.h"
#include "foundation/CqRounding.h"
#include "render/CqDigits.h"
#include "render/CqLayoutHelper.h"
#include "scene/CqGround.h"
#include "scene/CqRetirement.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <numeric>
#include <utility>

namespace
{

// Pixels.
constexpr int labelMargin = 5; // between a label and its segment's end
constexpr int groundPad = 5;   // beside the text on a ground
constexpr int gapAtCorner = 2; // between the digits and the end of their step
constexpr int stepsAside[]{-2, 2, -4, 4};
constexpr CqColor groundColor{142, 142, 142, 0.7};
constexpr CqColor noGround{0, 0, 0, 0.0};
/// Times as thick as its bar: more ground would hide the ends of the bars beside it.
constexpr double mostGround = 3.0;
constexpr double anyGround = std::numeric_limits<double>::infinity();

CqRect inView(CqStackedBarSegment& segment, CqStackedBar& bar)
{
    return cqOffsetRect(segment.getRect(), bar.getRect().x, bar.getRect().y);
}

void setTextColor(CqChartLabel& label, CqColor color)
{
    CqTextProperty property = label.getTextProperty();
    property.color = color;
    label.setTextProperty(property);
}

} // namespace

CqBarLabels::CqBarLabels(CqBarChartDataView& view)
    : m_view(view),
      m_property(view.m_barChartProperty),
      m_staysInside(view.isStacked() && view.getEnableLabelStackedStyle()),
      m_places(obtainPlaces(view)),
      m_spare(std::exchange(view.m_cqLabels, {}))
{
}

CqBarLabels::~CqBarLabels()
{
    for (CqChartLabel* label : m_spare)
        CqRetirement::retire(label);
}

CqBarLabelPlaces CqBarLabels::obtainPlaces(CqBarChartDataView& view)
{
    const CqRect bounds = view.getBoundingRect();
    const bool isScrolled = view.m_xAxis->isScrollable();
    CqRect clip = view.m_scrollView
        ? view.translateRect(view.m_scrollView->obtainScrollContentRect(), view.m_scrollView, &view)
        : bounds;
    if (view.m_isLastInChart && !view.m_isYAxisHorizontal && !isScrolled)
        clip.width += CqBarChartDataView::roomBehind;
    return {{bounds, clip, isScrolled, view.m_isYAxisHorizontal}, [&view](const auto& add) {
                for (const auto& [category, bar] : view.m_stackedBars)
                    for (CqStackedBarSegment* segment : bar->getSegments())
                        add(inView(*segment, *bar));
            }};
}

void CqBarLabels::layout()
{
    using enum CqAxisChartLabelDisplayOption;
    if (!m_property
        || !(m_property->getShowDataLabels()
             || (m_view.m_hasShares && m_property->getShowDataLabelPercentages())))
        return;
    const CqAxisChartLabelDisplayOption contents =
        m_view.m_hasShares ? m_property->getLabelContains() : ValueOnly;
    const std::vector<Figure> figures = listFigures();
    const std::vector<std::size_t> order = orderChoice(figures);
    std::vector<CqChartLabel*> labels(figures.size());
    for (const std::size_t i : order) {
        const Figure& figure = figures[i];
        if (isTakenForAnother(figure))
            continue;
        labels[i] = obtainLabel(figure, contents == ValueAndPercentage ? ValueOnly : contents);
        if (figure.isNamed && labels[i])
            m_told.emplace(figure.name, figure.value);
    }
    m_areValuesTold = true;
    if (contents == ValueAndPercentage) // no percentage takes the room of another value
        for (const std::size_t i : order)
            labels[i] = addPercentage(labels[i], figures[i]);
    for (CqChartLabel* label : labels) {
        if (!label)
            continue;
        m_view.m_cqLabels.push_back(label);
        label->bringToFront();
        label->layout();
    }
}

// Which figures there are, and whose they seem to be.

std::vector<CqBarLabels::Figure> CqBarLabels::listFigures()
{
    const auto& bars = m_view.m_stackedBars;
    const auto isStep = [](CqStackedBar* bar, CqStackedBarSegment* segment) {
        return bar->getOpenValue() + segment->getOpenOffset() != 0.0;
    };
    m_hasSteps = std::ranges::any_of(bars, [&](const auto& entry) {
        return std::ranges::any_of(entry.second->getSegments(), [&](CqStackedBarSegment* segment) {
            return isStep(entry.second, segment);
        });
    });
    const bool isNameNeeded = canBeMistaken();
    const std::vector<double> names =
        isNameNeeded ? m_view.m_xAxisTickLabelView->obtainLabeledTicks() : std::vector<double>();
    std::vector<Figure> figures;
    for (const auto& [category, bar] : bars) {
        const bool isNamed =
            !isNameNeeded || std::ranges::binary_search(names, static_cast<double>(category + 1));
        m_nameCount += isNamed;
        const std::vector<CqStackedBarSegment*>& segments = bar->getSegments();
        const auto first = static_cast<std::ptrdiff_t>(figures.size());
        for (std::size_t i = 0; i < segments.size(); ++i) {
            CqStackedBarSegment* const segment = segments[i];
            const CqRect rect = segment->getRect();
            if ((rect.width <= 0 && rect.height <= 0) || !m_view.isSegmentValueVisible(bar, segment))
                continue;
            figures.push_back({bar, segment, i, std::fabs(segment->getDisplayValue()),
                               isWhole(*bar, *segment), isStep(bar, segment), isNamed, m_nameCount,
                               m_view.isGroupedLayout() ? segment->getValueIndex() : 0, false});
        }
        if (const auto own = std::ranges::subrange(figures.begin() + first, figures.end()); !own.empty())
            std::ranges::max_element(own, {}, &Figure::rank)->isHighest = true;
    }
    return figures;
}

/// What a scrolled chart cuts shows no figure, or not at its middle.
bool CqBarLabels::isWhole(CqStackedBar& bar, CqStackedBarSegment& segment) const
{
    constexpr int rounding = 1; // pixel
    if (!m_view.m_xAxis->isScrollable())
        return true;
    const CqRect rect = inView(segment, bar),
                 view = cqInflateRect(m_view.getBoundingRect(), rounding, rounding);
    return m_view.m_isYAxisHorizontal ? view.y <= rect.y && cqMaxY(rect) <= cqMaxY(view)
                                      : view.x <= rect.x && cqMaxX(rect) <= cqMaxX(view);
}

/// Whether a reader looks for a figure beside the name of its bar: in rows that are closer than lines of text, and at
/// the steps of a waterfall, which stand at any height. Over numbers and dates, readers count.
bool CqBarLabels::canBeMistaken() const
{
    if (m_view.isContinuousLayout())
        return false;
    if (m_view.m_isYAxisHorizontal)
        return m_view.m_xAxis->obtainCurrentValueSpacing()
            <= cqLineHeight(m_property->getLabelTextProperty());
    const CqAxisChartAxisCacheData* const categories = m_view.m_xAxisCacheData;
    return m_hasSteps && categories && (!categories->m_hasNumberData || categories->m_isRanking);
}

/// Where not all have room, a reader looks for the largest value and the last bar: these choose their places first.
/// Side by side, the highest bar of each group comes before the others. Of a waterfall, the opening comes next, and
/// then the largest step: many subtotals would take its room. All of them wait for the bars that have a name, unless
/// they are known without.
std::vector<std::size_t> CqBarLabels::orderChoice(const std::vector<Figure>& figures)
{
    std::vector<std::size_t> order(figures.size());
    std::iota(order.begin(), order.end(), std::size_t{0});
    if (figures.empty())
        return order;
    m_largest = std::ranges::max_element(figures, {}, &Figure::rank)->segment;
    m_hasOneFigureEach =
        std::ranges::none_of(figures, [](const Figure& figure) { return figure.index > 0 || figure.isStep; });
    const auto stepSize = [](const Figure& figure) { return std::pair(figure.isStep, figure.rank()); };
    m_largestStep =
        std::ranges::max_element(figures, {}, stepSize)->segment; // where there are none, any will do

    const auto prefer = [&](auto isPreferred) {
        std::ranges::stable_partition(order, [&](std::size_t i) { return isPreferred(figures[i]); });
    };
    prefer([this](const Figure& figure) { return figure.segment == m_largestStep; });
    prefer([&](const Figure& figure) { return figure.bar == figures.front().bar && !figure.isStep; });
    prefer([&](const Figure& figure) { return figure.bar == figures.back().bar; });
    if (m_view.isGroupedLayout()) // colours tell those of a group apart
        prefer([](const Figure& figure) { return figure.isHighest; });
    prefer([this](const Figure& figure) { return figure.segment == m_largest; });
    prefer([this](const Figure& figure) { return figure.isNamed || isKnown(figure); });
    return order;
}

/// Between two names, a figure is taken for that of one that lacks its own.
bool CqBarLabels::isTakenForAnother(const Figure& figure) const
{
    const auto lacksOwn = [&](std::size_t name) {
        return 0 < name && name <= m_nameCount && !m_told.contains({name, figure.value});
    };
    return !figure.isNamed && !isKnown(figure) && (lacksOwn(figure.name) || lacksOwn(figure.name + 1));
}

/// Of a waterfall, colour, place and size tell the total, the opening and the largest step.
bool CqBarLabels::isKnown(const Figure& figure) const
{
    return m_hasSteps && (isColumn(figure) || figure.segment == m_largest || figure.segment == m_largestStep);
}

/// The opening or the total of a waterfall, which stand on zero.
bool CqBarLabels::isColumn(const Figure& figure) const
{
    return isOpening(figure) || (m_hasSteps && figure.segment->getDimensionPath().empty());
}

/// Its figure can't be that of a step then, wherever the edge of the view has moved it.
bool CqBarLabels::towersOverSteps(const Figure& figure) const
{
    constexpr double times = 3.0;
    return isColumn(figure) && figure.size > times * std::fabs(m_largestStep->getDisplayValue());
}

bool CqBarLabels::isOpening(const Figure& figure) const
{
    return m_hasSteps && !figure.isStep && figure.bar == m_view.m_stackedBars.begin()->second;
}

// Where they stand.

/// Null where there is no room. Its label is tried for the next one.
CqChartLabel* CqBarLabels::obtainLabel(const Figure& figure, CqAxisChartLabelDisplayOption contents)
{
    if (m_spare.empty()) {
        m_spare.push_back(new CqChartLabel);
        m_view.addChild(m_spare.back());
    }
    CqChartLabel* const label = m_spare.back();
    // Steps go up from their opening, or down to the total: one side of its end is always free.
    if (!place(*label, figure, contents, !m_staysInside)
        && !(isColumn(figure) && place(*label, figure, contents, false))
        && !placeAtCorner(*label, figure, contents) && !placeBeforeTotal(*label, figure, contents))
        return nullptr;
    m_spare.pop_back();
    return label;
}

/// It is tried on a label of its own: without room, the value stays as it is.
CqChartLabel* CqBarLabels::addPercentage(CqChartLabel* value, const Figure& figure)
{
    if (!value)
        return nullptr;
    m_places.release(value->getRect());
    if (CqChartLabel* const both = obtainLabel(figure, CqAxisChartLabelDisplayOption::ValueAndPercentage)) {
        m_spare.push_back(value);
        return both;
    }
    m_places.take(value->getRect(), obtainColor(*value, *figure.segment));
    return value;
}

void CqBarLabels::write(CqChartLabel& label, const Figure& figure, CqAxisChartLabelDisplayOption contents)
{
    label.setVisible(true);
    label.setText(obtainText(*figure.segment, contents));
    label.setTextProperty(m_property->getLabelTextProperty());
    label.setBackgroundColor(noGround);
    label.setDrawRoundRect(true);
}

bool CqBarLabels::place(CqChartLabel& label, const Figure& figure, CqAxisChartLabelDisplayOption contents,
                        bool outsideAllowed)
{
    write(label, figure, contents);
    CqRect rect = placeAtSegment(label, figure, obtainSize(label, figure, contents), outsideAllowed);
    if (!label.getVisible() && !placeAtFoot(figure, rect))
        return false;
    label.setVisible(true);
    const int wanted = rect.x;
    if (!findRoom(label, figure, rect) || isAtNextBar(figure, rect.x - wanted))
        return false;

    Standing standing = cqIntersectsRect(cqDigitsOf(rect), inView(*figure.segment, *figure.bar))
        ? Standing::Inside
        : Standing::Beside;
    if (needsGround(figure, rect, standing) && !placeOnBars(label, figure, rect, standing, outsideAllowed))
        return false;
    color(label, figure, standing);
    m_places.take(rect, obtainColor(label, *figure.segment));
    label.setRect(rect);
    return true;
}

/// Above or below its bar, it may step aside for the figure of a neighbour, as long as it stands over its own.
bool CqBarLabels::findRoom(CqChartLabel& label, const Figure& figure, CqRect& rect) const
{
    const std::optional<CqColor> textColor = obtainColor(label, *figure.segment);
    if (figure.isWhole && !m_view.m_isYAxisHorizontal && m_view.m_xAxis->isScrollable()) {
        const CqRect view = m_view.getBoundingRect(); // which cuts off what reaches beyond it
        rect.x = std::max(std::min(rect.x, cqMaxX(view) - rect.width), view.x);
    }
    if (m_places.find(rect, textColor))
        return true;
    const CqRect middle = rect;
    if (m_view.m_isYAxisHorizontal
        || cqIntersectsRect(cqDigitsOf(middle), inView(*figure.segment, *figure.bar)))
        return false;
    return std::ranges::any_of(stepsAside, [&](int step) {
        rect = cqOffsetRect(middle, step, 0);
        return isOverOwnBar(figure, rect) && m_places.find(rect, textColor);
    });
}

/// In the view's coordinates. It hides the label where there is no room.
CqRect CqBarLabels::placeAtSegment(CqChartLabel& label, const Figure& figure, CqSize size,
                                   bool outsideAllowed)
{
    const CqRect segment = inView(*figure.segment, *figure.bar);
    CqRect rect{segment.x, segment.y, size.width, size.height};
    if (m_view.m_isYAxisHorizontal) {
        rect.y = CqBarChartDataView::centerLine(*figure.segment, figure.bar->getRect(), size.height);
        m_view.layoutLabelForHorizontalBar(outsideAllowed, figure.segment, labelMargin, &label,
                                           figure.bar->getRect(), rect);
    } else {
        rect.x -= cqCeilToInt((size.width - segment.width) * 0.5);
        rect.y = std::max(rect.y, 0);
        m_view.layoutLabelForVerticalBar(outsideAllowed, figure.segment, labelMargin, &label,
                                         figure.bar->getRect(), rect);
    }
    return rect;
}

/// A bar that is alone in its category leaves it empty at the other side of its foot. In a narrow plot, a figure may
/// also fill a lying bar from end to end, or reach from its foot over its end.
bool CqBarLabels::placeAtFoot(const Figure& figure, CqRect& rect) const
{
    if (m_staysInside || figure.bar->obtainPlaceCount() > 1)
        return false;
    const CqRect segment = inView(*figure.segment, *figure.bar), bar = figure.bar->getRect();
    const bool isLoss = figure.segment->getValue() < 0.0;
    if (!m_view.m_isYAxisHorizontal) {
        const int room = isLoss ? segment.y - bar.y : cqMaxY(bar) - cqMaxY(segment);
        const auto distance = m_view.obtainLabelDistance(room, rect.height, labelMargin);
        rect.y =
            isLoss ? segment.y - distance.value_or(0) - rect.height : cqMaxY(segment) + distance.value_or(0);
        return distance.has_value();
    }
    const bool growsToTheLeft = isLoss != (figure.bar->getPosition() == CqPosition::Right);
    const int foot = growsToTheLeft ? cqMaxX(segment) : segment.x;
    const auto place = [&](bool isAtTheLeft, int margin) {
        rect.x = isAtTheLeft ? foot - margin - rect.width : foot + margin;
        return rect.x - margin >= bar.x && cqMaxX(rect) + margin <= cqMaxX(bar);
    };
    if (place(!growsToTheLeft, labelMargin))
        return true;
    if (segment.width < rect.width) // on a ground
        return place(growsToTheLeft, groundPad);
    rect.x = cqMidX(segment) - rect.width / 2;
    return true;
}

/// Its neighbours begin and end where it does, and none is longer: beyond its start, the largest step of a waterfall has
/// nothing behind it, and beyond its end nothing before it. There, its figure stands closer to it than to a neighbour.
bool CqBarLabels::placeAtCorner(CqChartLabel& label, const Figure& figure,
                                CqAxisChartLabelDisplayOption contents)
{
    if (figure.segment != m_largestStep || !figure.isStep || m_view.m_isYAxisHorizontal)
        return false;
    write(label, figure, contents);
    const CqSize size = obtainSize(label, figure, contents);
    const CqRect step = inView(*figure.segment, *figure.bar);
    const int spare = cqSpareOfLine(size.height) - gapAtCorner;
    const auto isFree = [&](bool isAtEnd, int gap) {
        const bool isBelow = isAtEnd == (figure.segment->getValue() < 0.0);
        const bool isToTheLeft = isAtEnd == (m_view.m_xAxis->getVectorNotationX() > 0);
        return putBeside(label, figure,
                         {isToTheLeft ? cqMaxX(step) - size.width : step.x,
                          isBelow ? cqMaxY(step) - spare : step.y + spare - size.height, size.width,
                          size.height},
                         {gap, 0});
    };
    // There is more room where the neighbour turns back.
    return isFree(true, labelMargin) || isFree(false, labelMargin) || isFree(true, 0) || isFree(false, 0);
}

/// Before the total, there is room nearer to zero than the steps. These keep a line for their own figures; that of the
/// total is known by its colour.
bool CqBarLabels::placeBeforeTotal(CqChartLabel& label, const Figure& figure,
                                   CqAxisChartLabelDisplayOption contents)
{
    if (!isColumn(figure) || isOpening(figure) || m_view.m_isYAxisHorizontal)
        return false;
    write(label, figure, contents);
    const CqSize size = obtainSize(label, figure, contents);
    const CqRect column = inView(*figure.segment, *figure.bar);
    const bool isLoss = figure.segment->getValue() < 0.0;
    const bool isToTheLeft = m_view.m_xAxis->getVectorNotationX() > 0;
    const int x = isToTheLeft ? column.x - gapAtCorner - size.width : cqMaxX(column) + gapAtCorner;
    const int halfLine = std::max(size.height / 2, 1); // a host may choose letters of any size
    for (int passed = 0; passed + size.height <= column.height; passed += halfLine) {
        const int y = isLoss ? cqMaxY(column) - size.height - passed : column.y + passed;
        if (putBeside(label, figure, {x, y, size.width, size.height}, {0, size.height}))
            return true;
    }
    return false;
}

/// Just there, if no bar is nearer than `gap`.
bool CqBarLabels::putBeside(CqChartLabel& label, const Figure& figure, CqRect place, CqSize gap)
{
    const std::optional<CqColor> textColor = obtainColor(label, *figure.segment);
    CqRect rect = place;
    if (!m_places.find(rect, textColor) || rect != place
        || m_places.isOnBars(cqInflateRect(place, gap.width, gap.height)))
        return false;
    color(label, figure, Standing::Beside);
    m_places.take(place, textColor);
    label.setRect(place);
    return true;
}

CqSize CqBarLabels::obtainSize(CqChartLabel& label, const Figure& figure,
                               CqAxisChartLabelDisplayOption contents)
{
    const auto [size, isNew] =
        m_view.m_labelSizeCache.try_emplace({figure.bar->getBarIndex(), figure.index, contents});
    if (isNew) {
        label.autoResize();
        const CqRect rect = label.getRect();
        size->second = {rect.width, rect.height};
    }
    return size->second;
}

std::string CqBarLabels::obtainText(CqStackedBarSegment& segment, CqAxisChartLabelDisplayOption contents)
{
    using enum CqAxisChartLabelDisplayOption;
    const double value = segment.getDisplayValue();
    if (contents == ValueOnly)
        return m_view.obtainValueText(value);
    const auto format = [this](double percentage) {
        return m_view.m_xyAxisChart->formatPercentage(percentage, m_view.m_yAxisDataFormat);
    };
    // Alone, a share has to tell a loss.
    if (contents == PercentageOnly)
        return format(value < 0.0 ? -segment.getPercentage() : segment.getPercentage());
    return m_view.obtainValueText(value) + " (" + format(segment.getPercentage()) + ")";
}

/// For a label that stands on other bars than its own, or reaches beyond that. A host that has chosen the colours of
/// both can't keep a figure off its bar.
bool CqBarLabels::needsGround(const Figure& figure, CqRect label, Standing standing)
{
    if (standing == Standing::Beside)
        return m_places.isOnBars(label);
    const CqRect segment = figure.segment->getRect();
    if (label.width > segment.width
        || (m_view.m_isYAxisHorizontal && cqDigitsOf(label).height > segment.height))
        return true;
    const auto color = m_property->obtainDataLabelColor(figure.segment->getDisplayValue());
    return color && !m_staysInside
        && !cqStandsOut(*color, cqMixColors(figure.segment->getColor(), cqGroundOf(&m_view)));
}

/// On a ground, or where that would hide too much, across the end of the bar. The largest figure gets a ground of any
/// size where nothing else is left. False: none of them has room.
bool CqBarLabels::placeOnBars(CqChartLabel& label, const Figure& figure, CqRect& rect, Standing& standing,
                              bool outsideAllowed)
{
    if (m_staysInside)
        return putOnGround(label, figure, rect, mostGround)
            || (figure.segment == m_largest && !m_view.m_isYAxisHorizontal
                && putBetweenEnds(label, figure, rect));
    const bool isLargest = figure.segment == m_largest && !m_view.leavesTopToLines();
    const auto reachesAcrossEnd = [&] {
        if (!isLargest || !outsideAllowed || standing == Standing::Beside
            || !placeAcrossEnd(label, figure, rect))
            return false;
        standing = Standing::AcrossEnd;
        return true;
    };
    if (!isColumn(figure))
        return putOnGround(label, figure, rect, mostGround)
            || (isLargest && (reachesAcrossEnd() || putOnGround(label, figure, rect, anyGround)));
    // Beside its column, it would hide the steps there. Within, nothing else is in the way.
    return standing != Standing::Beside
        && (reachesAcrossEnd()
            || putOnGround(label, figure, rect, isOnOtherBars(figure, rect) ? mostGround : anyGround));
}

bool CqBarLabels::isOnOtherBars(const Figure& figure, CqRect label) const
{
    return std::ranges::any_of(m_view.m_stackedBars, [&](const auto& entry) {
        return entry.second != figure.bar
            && std::ranges::any_of(entry.second->getSegments(), [&](CqStackedBarSegment* segment) {
                   return cqIntersectsRect(inView(*segment, *entry.second), label);
               });
    });
}

/// False where it would be more than `mostTimes` times as thick as its bar, or has no place. For the percentage of a
/// value that shows, no ground hides more bars than usual.
bool CqBarLabels::putOnGround(CqChartLabel& label, const Figure& figure, CqRect& rect, double mostTimes)
{
    if (m_areValuesTold)
        mostTimes = std::min(mostTimes, mostGround);
    CqRect ground = cqInflateRect(rect, groundPad, 0);
    const CqDoubleRect bar = figure.segment->getActualRect();
    const bool hidesBars = m_view.m_isYAxisHorizontal ? ground.height > mostTimes * bar.height
                                                      : ground.width > mostTimes * bar.width;
    const bool hidesSegments = m_staysInside && ground.height > bar.height;
    if (hidesBars || hidesSegments || !m_places.find(ground, {})
        || !(isOverOwnBar(figure, ground) || towersOverSteps(figure) || standsAloneInPlace(figure, ground)
             || (m_hasOneFigureEach && figure.segment == m_largest)))
        return false;
    rect = ground;
    label.setBackgroundColor(groundColor);
    CqBarChartDataView::setTextAlign(label, CqTextAlign::Center);
    return true;
}

/// In its own part of a pile, where a ground of any size hides the end of no bar: from the end of the part on.
bool CqBarLabels::putBetweenEnds(CqChartLabel& label, const Figure& figure, CqRect& rect)
{
    const CqRect part = inView(*figure.segment, *figure.bar);
    const auto isWithin = [&] { return part.y <= rect.y && cqMaxY(rect) <= cqMaxY(part); };
    while (isWithin()) {
        const std::optional<int> end = m_places.findEndBehind(cqInflateRect(rect, groundPad, 0));
        if (!end)
            return putOnGround(label, figure, rect, anyGround) && isOverOwnBar(figure, rect);
        rect.y = figure.segment->getValue() < 0.0 ? *end - rect.height - 1 : *end + 1;
    }
    return false;
}

/// Whether the edge of the view has moved the label so far that it is taken for that of a nearer bar: one of another
/// colour, or on the other side of zero, has no such figure. The largest is that of the longest bar, wherever it
/// stands, and a waterfall begins with its opening.
bool CqBarLabels::isAtNextBar(const Figure& figure, int shift) const
{
    if (m_view.m_isYAxisHorizontal || figure.segment == m_largest || isOpening(figure))
        return false;
    // On a scale, the spacing is that of the numbers, and each bar fills its range.
    const double distance =
        std::max(m_view.m_xAxis->obtainCurrentValueSpacing(), figure.bar->getActualRect().width);
    const auto isAlike = [own = figure.segment](CqStackedBarSegment* other) {
        return other->getColor() == own->getColor() && (other->getValue() < 0.0) == (own->getValue() < 0.0);
    };
    const auto& bars = m_view.m_stackedBars;
    const bool isBackwards = (shift < 0) == (m_view.m_xAxis->getVectorNotationX() > 0);
    auto bar = bars.find(figure.bar->getBarIndex());
    for (double passed = distance; passed < 2.0 * std::abs(shift); passed += distance) {
        if (bar == (isBackwards ? bars.begin() : bars.end()))
            return false;
        isBackwards ? --bar : ++bar;
        if (bar != bars.end() && std::ranges::any_of(bar->second->getSegments(), isAlike))
            return true;
    }
    return false;
}

/// Nothing but its place tells whose a figure on a ground is.
bool CqBarLabels::isOverOwnBar(const Figure& figure, CqRect ground) const
{
    const CqRect segment = inView(*figure.segment, *figure.bar);
    return m_view.m_isYAxisHorizontal ? segment.y <= cqMidY(ground) && cqMidY(ground) < cqMaxY(segment)
                                      : segment.x <= cqMidX(ground) && cqMidX(ground) < cqMaxX(segment);
}

/// At the edge of the view, the ground of an opening or a total may stand beside its column, as long as it hides no step
/// and comes no closer to another one.
bool CqBarLabels::standsAloneInPlace(const Figure& figure, CqRect ground) const
{
    const int middle = cqMidX(inView(*figure.segment, *figure.bar));
    return isColumn(figure) && !m_view.m_isYAxisHorizontal && !isOnOtherBars(figure, ground)
        && 2 * std::abs(cqMidX(ground) - middle) < m_view.m_xAxis->obtainCurrentValueSpacing();
}

/// As far from zero as the view allows, with its feet in the bar. Only the largest value has no other bar behind it
/// there. False where it can't be read on both.
bool CqBarLabels::placeAcrossEnd(CqChartLabel& label, const Figure& figure, CqRect& rect)
{
    if (m_view.m_isYAxisHorizontal)
        return false;
    color(label, figure, Standing::AcrossEnd);
    if (!canBeReadAcrossEnd(label, figure)) {
        label.setTextProperty(m_property->getLabelTextProperty());
        return false;
    }
    const CqRect bounds = m_view.getBoundingRect();
    const int spare = cqSpareOfLine(rect.height);
    rect.y = figure.segment->getValue() < 0.0 ? cqMaxY(bounds) + spare - rect.height : bounds.y - spare;
    return true;
}

/// In the host's colour for its value, or else beside a bar in that of the bar. On the grey ground neither could
/// be read.
void CqBarLabels::color(CqChartLabel& label, const Figure& figure, Standing standing)
{
    const double value = figure.segment->getDisplayValue();
    CqColor usual = CqBarChartProperty::defaultLabelColor;
    bool isOfSeries = false;
    if (label.getBackgroundColor() == noGround) {
        if (const auto color = m_property->obtainDataLabelColor(value)) {
            setTextColor(label, *color);
            usual = CqBarChartProperty::obtainDefaultDataLabelColor(value);
        } else if (standing != Standing::Inside) {
            usual = figure.segment->getColor();
            isOfSeries = true;
            setTextColor(label, usual);
        }
    }
    label.setGround(
        standing == Standing::Beside ? figure.bar->getBackgroundColor() : figure.segment->getColor(), usual);
    label.setHasColorOfSeries(isOfSeries);
}

/// On dark pages, no colour may stand out from the page and from a light bar.
bool CqBarLabels::canBeReadAcrossEnd(CqChartLabel& label, const Figure& figure)
{
    const CqColor text = label.obtainPaintedColor(), page = cqGroundOf(&m_view);
    const auto canBeReadOn = [=](CqColor ground) { return cqStandsOut(text, cqMixColors(ground, page)); };
    return canBeReadOn(figure.bar->getBackgroundColor()) && canBeReadOn(figure.segment->getColor());
}

/// None for those on a ground, whose edges keep them apart from others.
std::optional<CqColor> CqBarLabels::obtainColor(CqChartLabel& label, CqStackedBarSegment& segment) const
{
    if (label.getBackgroundColor() != noGround)
        return std::nullopt;
    return m_property->obtainDataLabelColor(segment.getDisplayValue()).value_or(segment.getColor());
}

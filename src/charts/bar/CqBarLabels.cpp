#include "charts/bar/CqBarLabels.h"

#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisProperty.h"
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
#include "widgets/CqLegend.h"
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

/// Of another colour, or on the other side of zero, a bar has no such figure.
bool areAlike(CqStackedBarSegment& one, CqStackedBarSegment& other)
{
    return one.getColor() == other.getColor() && (one.getValue() < 0.0) == (other.getValue() < 0.0);
}

} // namespace

CqBarLabels::CqBarLabels(CqBarChartDataView& view)
    : m_view(view),
      m_property(view.m_barChartProperty),
      m_staysInside(view.isStacked() && view.getEnableLabelStackedStyle()),
      m_places(obtainPlaces(view)),
      m_spare(std::exchange(view.m_cqLabels, {}))
{
    view.m_labelsBesideBars.clear();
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
                        add(bar->obtainRectInParent(*segment));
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
    std::vector<std::optional<Place>> places(figures.size());
    const auto choose = [&](std::size_t i) {
        const Figure& figure = figures[i];
        if (isTakenForAnother(figure))
            return;
        places[i] = findPlace(figure, contents == ValueAndPercentage ? ValueOnly : contents);
        if (figure.isNamed && places[i])
            m_told.emplace(figure.name, figure.value);
    };
    for (const std::size_t i : order) {
        choose(i);
        if (figures[i].segment != m_untoldOpening || !places[i])
            continue;
        m_untoldOpening = nullptr;
        if (const std::size_t largest = order.front(); !places[largest])
            choose(largest); // it may have room only now
    }
    m_areStepsTold = m_hasSteps;
    for (const std::size_t i : order)
        if (!places[i] && isColumn(figures[i]))
            places[i] = findPlace(figures[i], ValueOnly);
    m_areValuesTold = true;
    if (contents == ValueAndPercentage) // no percentage takes the room of another value
        for (const std::size_t i : order)
            if (places[i] && figures[i].hasShare)
                addPercentage(figures[i], *places[i]);
    for (std::size_t i = 0; i < figures.size(); ++i)
        if (places[i])
            write(figures[i], *places[i]);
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
        const bool hasShares = bar->hasShares();
        for (std::size_t i = 0; i < segments.size(); ++i) {
            CqStackedBarSegment* const segment = segments[i];
            const CqRect rect = bar->obtainRectInParent(*segment);
            if ((rect.width <= 0 && rect.height <= 0) || !m_view.isSegmentValueVisible(bar, segment))
                continue;
            figures.push_back({bar, segment, rect, i, std::fabs(segment->getDisplayValue()), isWhole(rect),
                               isStep(bar, segment), isNamed, m_nameCount,
                               m_view.isGroupedLayout() ? segment->getValueIndex() : 0, false, hasShares});
        }
        if (const auto own = std::ranges::subrange(figures.begin() + first, figures.end()); !own.empty())
            std::ranges::max_element(own, {}, &Figure::rank)->isHighest = true;
    }
    return figures;
}

/// What a scrolled chart cuts shows no figure, or not at its middle.
bool CqBarLabels::isWhole(CqRect segment) const
{
    constexpr int rounding = 1; // pixel
    if (!m_view.m_xAxis->isScrollable())
        return true;
    const CqRect view = cqInflateRect(m_view.getBoundingRect(), rounding, rounding);
    return m_view.m_isYAxisHorizontal ? view.y <= segment.y && cqMaxY(segment) <= cqMaxY(view)
                                      : view.x <= segment.x && cqMaxX(segment) <= cqMaxX(view);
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
    if (isOpening(figures.front()))
        m_untoldOpening = figures.front().segment;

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

/// The opening or the total of a waterfall, which stand on zero. Where that has groups, its last subtotal is the total.
/// This and the largest one get the room of a column when the steps have taken theirs.
bool CqBarLabels::isColumn(const Figure& figure) const
{
    const auto isResult = [&] {
        return figure.segment->getValuePath().empty()
            && (figure.segment == m_largest || figure.bar == m_view.m_stackedBars.rbegin()->second);
    };
    return isOpening(figure) || (m_hasSteps && figure.segment->getDimensionPath().empty())
        || (m_areStepsTold && isResult());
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

std::optional<CqBarLabelPlace> CqBarLabels::findPlace(const Figure& figure, Contents contents)
{
    const CqSize size = obtainSize(figure, contents);
    Place place{{figure.rect.x, figure.rect.y, size.width, size.height}, contents};
    if (!placeAnywhere(figure, place) && !placeBeforeLegend(figure, place))
        return std::nullopt;
    take(figure, place);
    return place;
}

bool CqBarLabels::placeAnywhere(const Figure& figure, Place& place)
{
    // Steps go up from their opening, or down to the total: one side of its end is always free.
    return placeAtBar(figure, place, m_staysInside ? Side::Inside : Side::End)
        || (isColumn(figure) && placeAtBar(figure, place, Side::Inside)) || placeAtCorner(figure, place)
        || placeBeforeTotal(figure, place) || (isColumn(figure) && placeAtBar(figure, place, Side::Foot));
}

/// Where others stay away from its squares.
bool CqBarLabels::placeBeforeLegend(const Figure& figure, Place& place)
{
    constexpr int usual = CqBarChartDataView::roomBehind, most = CqBarChartDataView::roomBeforeLegend;
    const CqXYAxisChart& chart = *m_view.m_xyAxisChart;
    const bool isLegendBehind = m_view.m_isLastInChart && chart.getChartLegendPosition() == CqPosition::Right
        && chart.getChartLegend()->getRect().width > 0; // it may have given way, or have nothing to list
    const int end = cqMidX(figure.rect) + place.rect.width / 2 + groundPad;
    if (!isLegendBehind || m_areValuesTold || m_view.m_isYAxisHorizontal || m_view.m_xAxis->isScrollable()
        || end <= cqMaxX(m_view.getBoundingRect()) + usual)
        return false;
    Place tried = place;
    m_places.widen(most - usual);
    const bool hasPlace = placeAnywhere(figure, tried);
    m_places.widen(usual - most);
    const bool isTitleBehind = chart.getXAxisProperty()->getShowTitleAtEndOfAxis()
        && cqMidY(tried.rect) > cqMidY(m_view.getBoundingRect()); // farther up, there is none
    if (!hasPlace || isTitleBehind)
        return false;
    place = tried;
    return true;
}

/// Without room, the value stays as it is.
void CqBarLabels::addPercentage(const Figure& figure, Place& value)
{
    m_places.release(value.rect);
    if (const auto both = findPlace(figure, Contents::ValueAndPercentage))
        value = *both;
    else
        take(figure, value);
}

/// Those on a ground have edges that keep them apart from others, and need no colour for that.
void CqBarLabels::take(const Figure& figure, const Place& place)
{
    m_places.take(place.rect, place.hasGround ? std::nullopt : std::optional(obtainOwnColor(figure)));
}

bool CqBarLabels::placeAtBar(const Figure& figure, Place& place, Side side)
{
    Place tried = place;
    CqRect& rect = tried.rect;
    if (m_view.m_isYAxisHorizontal) {
        rect.y = CqBarChartDataView::centerLine(*figure.bar, *figure.segment, rect.height);
    } else {
        rect.x -= cqCeilToInt((rect.width - figure.rect.width) * 0.5);
        rect.y = std::max(rect.y, 0);
    }
    const auto move = m_view.m_isYAxisHorizontal ? &CqBarChartDataView::layoutLabelForHorizontalBar
                                                 : &CqBarChartDataView::layoutLabelForVerticalBar;
    const bool isMoved = side != Side::Foot
        && (m_view.*move)(side == Side::End, *figure.bar, *figure.segment, labelMargin, tried);
    if (!isMoved && !placeAtFoot(figure, tried))
        return false;
    const int wanted = rect.x;
    if (!findRoom(figure, rect) || isAtNextBar(figure, rect.x - wanted))
        return false;

    tried.standing = cqIntersectsRect(cqDigitsOf(rect), figure.rect) ? Standing::Inside : Standing::Beside;
    if (needsGround(figure, tried) && !placeOnBars(figure, tried, side == Side::End))
        return false;
    place = tried;
    return true;
}

/// A bar that is alone in its category leaves it empty at the other side of its foot, unless that is the middle of a
/// tornado. In a narrow plot, a figure may also fill a lying bar from end to end, or reach from its foot over its end.
bool CqBarLabels::placeAtFoot(const Figure& figure, Place& place) const
{
    if (m_staysInside || figure.bar->obtainPlaceCount() > 1)
        return false;
    const CqRect segment = figure.rect, bar = figure.bar->getRect();
    CqRect& rect = place.rect;
    const bool isLoss = figure.segment->getValue() < 0.0;
    if (!m_view.m_isYAxisHorizontal) {
        const int room = isLoss ? segment.y - bar.y : cqMaxY(bar) - cqMaxY(segment);
        const auto distance = m_view.obtainLabelDistance(room, rect.height, labelMargin);
        if (distance)
            rect.y = isLoss ? segment.y - *distance - rect.height : cqMaxY(segment) + *distance;
        return distance.has_value();
    }
    const bool isOfTornado = m_view.isStacked(); // whose losses begin in the middle, too
    const bool growsToTheLeft = (isLoss && !isOfTornado) != (figure.bar->getPosition() == CqPosition::Right);
    const int foot = growsToTheLeft ? cqMaxX(segment) : segment.x;
    const CqRect room = isOfTornado ? m_view.getContentRect() : bar; // its scale may end before that
    const auto put = [&](bool isAtTheLeft, int margin) {
        const int x = isAtTheLeft ? foot - margin - rect.width : foot + margin;
        const bool fits = x - margin >= room.x && x + rect.width + margin <= cqMaxX(room);
        if (fits)
            rect.x = x;
        return fits;
    };
    if (!isOfTornado && put(!growsToTheLeft, labelMargin))
        return true;
    if (segment.width < rect.width) // on a ground
        return put(growsToTheLeft, groundPad);
    rect.x = cqMidX(segment) - rect.width / 2;
    return true;
}

/// Its neighbours begin and end where it does, and none is longer: beyond its start, the largest step of a waterfall has
/// nothing behind it, and beyond its end nothing before it. There, its figure stands closer to it than to a neighbour.
bool CqBarLabels::placeAtCorner(const Figure& figure, Place& place)
{
    if (figure.segment != m_largestStep || !figure.isStep || m_view.m_isYAxisHorizontal)
        return false;
    const CqRect step = figure.rect;
    const int spare = cqSpareOfLine(place.rect.height) - gapAtCorner;
    const auto isFree = [&](bool isAtEnd, int gap) {
        const bool isBelow = isAtEnd == (figure.segment->getValue() < 0.0);
        const bool isToTheLeft = isAtEnd == (m_view.m_xAxis->getVectorNotationX() > 0);
        return (isAtEnd || !beginsAtUntoldOpening(figure))
            && putBeside(figure, place,
                         {isToTheLeft ? cqMaxX(step) - place.rect.width : step.x,
                          isBelow ? cqMaxY(step) - spare : step.y + spare - place.rect.height},
                         {gap, 0});
    };
    // There is more room where the neighbour turns back.
    return isFree(true, labelMargin) || isFree(false, labelMargin) || isFree(true, 0) || isFree(false, 0);
}

/// Where the second bar of a waterfall goes on from the first one, a figure at its start stands beside that column, and
/// is taken for the one that this lacks.
bool CqBarLabels::beginsAtUntoldOpening(const Figure& figure) const
{
    return m_untoldOpening && figure.bar->getBarIndex() == m_view.m_stackedBars.begin()->first + 1
        && areAlike(*m_untoldOpening, *figure.segment);
}

/// Before the total, there is room nearer to zero than the steps. These keep a line for their own figures; that of the
/// total is known by its colour.
bool CqBarLabels::placeBeforeTotal(const Figure& figure, Place& place)
{
    if (!isColumn(figure) || isOpening(figure) || m_view.m_isYAxisHorizontal)
        return false;
    const CqRect column = figure.rect;
    const int width = place.rect.width, height = place.rect.height;
    const bool isLoss = figure.segment->getValue() < 0.0;
    const bool isToTheLeft = m_view.m_xAxis->getVectorNotationX() > 0;
    const int x = isToTheLeft ? column.x - gapAtCorner - width : cqMaxX(column) + gapAtCorner;
    const int halfLine = std::max(height / 2, 1); // a host may choose letters of any size
    for (int passed = 0; passed + height <= column.height; passed += halfLine) {
        const int y = isLoss ? cqMaxY(column) - height - passed : column.y + passed;
        Place tried = place;
        if (putBeside(figure, tried, {x, y}, {0, height}) && !isAtOtherSum(figure, tried.rect)) {
            place = tried;
            return true;
        }
    }
    return false;
}

/// Between two subtotals, a figure is taken for that of either.
bool CqBarLabels::isAtOtherSum(const Figure& figure, CqRect label) const
{
    return std::ranges::any_of(m_view.m_stackedBars, [&](const auto& entry) {
        return entry.second != figure.bar
            && std::ranges::any_of(entry.second->getSegments(), [&](CqStackedBarSegment* segment) {
                   return segment->getValuePath().empty()
                       && cqIntersectsRect(entry.second->obtainRectInParent(*segment),
                                           cqInflateRect(label, label.height, 0));
               });
    });
}

/// Just there, if no bar is nearer than `gap`.
bool CqBarLabels::putBeside(const Figure& figure, Place& place, CqPoint corner, CqSize gap)
{
    const CqRect wanted{corner.x, corner.y, place.rect.width, place.rect.height};
    CqRect rect = wanted;
    const CqRect plot = m_view.getBoundingRect(), digits = cqDigitsOf(wanted);
    if (digits.y < plot.y || cqMaxY(digits) > cqMaxY(plot) // names stand below
        || !m_places.find(rect, obtainOwnColor(figure)) || rect != wanted
        || m_places.isOnBars(cqInflateRect(wanted, gap.width, gap.height)))
        return false;
    place.rect = wanted;
    return true;
}

/// Above or below its bar, it may step aside for the figure of a neighbour, as long as it stands over its own.
bool CqBarLabels::findRoom(const Figure& figure, CqRect& rect) const
{
    const CqColor textColor = obtainOwnColor(figure);
    if (figure.isWhole && !m_view.m_isYAxisHorizontal && m_view.m_xAxis->isScrollable()) {
        const CqRect view = m_view.getBoundingRect(); // which cuts off what reaches beyond it
        rect.x = std::max(std::min(rect.x, cqMaxX(view) - rect.width), view.x);
    }
    if (m_places.find(rect, textColor))
        return true;
    const CqRect middle = rect;
    if (m_view.m_isYAxisHorizontal || cqIntersectsRect(cqDigitsOf(middle), figure.rect))
        return false;
    return std::ranges::any_of(stepsAside, [&](int step) {
        rect = cqOffsetRect(middle, step, 0);
        return isOverOwnBar(figure, rect) && m_places.find(rect, textColor);
    });
}

/// For a label that stands on other bars than its own, or reaches beyond that. A host that has chosen the colours of
/// both can't keep a figure off its bar.
bool CqBarLabels::needsGround(const Figure& figure, const Place& place)
{
    if (place.standing == Standing::Beside)
        return m_places.isOnBars(place.rect);
    if (place.rect.width > figure.rect.width
        || (m_view.m_isYAxisHorizontal && cqDigitsOf(place.rect).height > figure.rect.height))
        return true;
    const auto color = m_property->obtainDataLabelColor(figure.segment->getDisplayValue());
    return color && !m_staysInside
        && !cqStandsOut(*color, cqMixColors(figure.segment->getColor(), cqGroundOf(&m_view)));
}

/// On a ground, or where that would hide too much, across the end of the bar. The largest figure gets a ground of any
/// size where nothing else is left. False: none of them has room.
bool CqBarLabels::placeOnBars(const Figure& figure, Place& place, bool outsideAllowed)
{
    if (m_staysInside)
        return putOnGround(figure, place, mostGround)
            || (figure.segment == m_largest && !m_view.m_isYAxisHorizontal && putBetweenEnds(figure, place));
    const bool isLargest = figure.segment == m_largest && !m_view.leavesTopToLines();
    const auto reachesAcrossEnd = [&] {
        return isLargest && outsideAllowed && place.standing != Standing::Beside
            && placeAcrossEnd(figure, place);
    };
    if (!isColumn(figure))
        return putOnGround(figure, place, mostGround)
            || (isLargest && (reachesAcrossEnd() || putOnGround(figure, place, anyGround)))
            || putOverNeighbors(figure, place);
    // Beside its column, it would hide the steps there. Within, nothing else is in the way.
    return place.standing != Standing::Beside
        && (reachesAcrossEnd()
            || putOnGround(figure, place, isOnOtherBars(figure, place.rect) ? mostGround : anyGround));
}

bool CqBarLabels::isOnOtherBars(const Figure& figure, CqRect label) const
{
    return std::ranges::any_of(m_view.m_stackedBars, [&](const auto& entry) {
        return entry.second != figure.bar
            && std::ranges::any_of(entry.second->getSegments(), [&](CqStackedBarSegment* segment) {
                   return cqIntersectsRect(entry.second->obtainRectInParent(*segment), label);
               });
    });
}

/// False where it would be more than `mostTimes` times as thick as its bar, or has no place. For the percentage of a
/// value that shows, no ground hides more bars than usual.
bool CqBarLabels::putOnGround(const Figure& figure, Place& place, double mostTimes)
{
    if (m_areValuesTold)
        mostTimes = std::min(mostTimes, mostGround);
    CqRect ground = cqInflateRect(place.rect, groundPad, 0);
    const CqDoubleRect bar = figure.segment->getActualRect();
    const bool hidesBars = m_view.m_isYAxisHorizontal ? ground.height > mostTimes * bar.height
                                                      : ground.width > mostTimes * bar.width;
    const bool hidesSegments = m_staysInside && ground.height > bar.height;
    if (hidesBars || hidesSegments || !m_places.find(ground, {})
        || !(isOverOwnBar(figure, ground) || towersOverSteps(figure) || standsAloneInPlace(figure, ground)
             || (m_hasOneFigureEach && figure.segment == m_largest)))
        return false;
    place.rect = ground;
    place.align = CqTextAlign::Center;
    place.hasGround = true;
    return true;
}

/// Of a peak that ends close to the end of the axis, the ground may have any width, as long as it hides no other bar, and
/// no figure of a line.
bool CqBarLabels::putOverNeighbors(const Figure& figure, Place& place)
{
    Place tried = place;
    if (m_view.m_isYAxisHorizontal || m_hasSteps || place.standing == Standing::Beside
        || m_view.hasFiguresOfLines() || !putOnGround(figure, tried, anyGround))
        return false;
    const CqRect ground = tried.rect;
    const auto hidesBars = [&](int start, int end) {
        constexpr int spare = cqMostSpareOfLine; // which no digits need
        return m_places.isOnBars({start, ground.y - spare, end - start, ground.height + 2 * spare});
    };
    if (hidesBars(ground.x, figure.rect.x) || hidesBars(cqMaxX(figure.rect), cqMaxX(ground)))
        return false;
    place = tried;
    return true;
}

/// In its own part of a pile, where a ground of any size hides the end of no bar: from the end of the part on.
bool CqBarLabels::putBetweenEnds(const Figure& figure, Place& place)
{
    const CqRect part = figure.rect;
    Place tried = place;
    while (part.y <= tried.rect.y && cqMaxY(tried.rect) <= cqMaxY(part)) {
        const std::optional<int> end = m_places.findEndBehind(cqInflateRect(tried.rect, groundPad, 0));
        if (!end) {
            const bool hasRoom = putOnGround(figure, tried, anyGround) && isOverOwnBar(figure, tried.rect);
            if (hasRoom)
                place = tried;
            return hasRoom;
        }
        tried.rect.y = figure.segment->getValue() < 0.0 ? *end - tried.rect.height - 1 : *end + 1;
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
        return areAlike(*other, *own);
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
    const CqRect segment = figure.rect;
    return m_view.m_isYAxisHorizontal ? segment.y <= cqMidY(ground) && cqMidY(ground) < cqMaxY(segment)
                                      : segment.x <= cqMidX(ground) && cqMidX(ground) < cqMaxX(segment);
}

/// At the edge of the view, the ground of an opening or a total may stand beside its column, as long as it hides no step
/// and comes no closer to another one.
bool CqBarLabels::standsAloneInPlace(const Figure& figure, CqRect ground) const
{
    const int middle = cqMidX(figure.rect);
    return isColumn(figure) && !m_view.m_isYAxisHorizontal && !isOnOtherBars(figure, ground)
        && 2 * std::abs(cqMidX(ground) - middle) < m_view.m_xAxis->obtainCurrentValueSpacing();
}

/// As far from zero as the view allows, with its feet in the bar. Only the largest value has no other bar behind it
/// there. False where it can't be read on both, or where its neighbour's figure stands.
bool CqBarLabels::placeAcrossEnd(const Figure& figure, Place& place)
{
    if (m_view.m_isYAxisHorizontal || !canBeReadAcrossEnd(figure))
        return false;
    const CqRect bounds = m_view.getBoundingRect();
    const int spare = cqSpareOfLine(place.rect.height);
    CqRect rect = place.rect;
    rect.y = figure.segment->getValue() < 0.0 ? cqMaxY(bounds) + spare - rect.height : bounds.y - spare;
    if (!m_places.find(rect, obtainOwnColor(figure)))
        return false;
    place.rect = rect;
    place.standing = Standing::AcrossEnd;
    return true;
}

// What they look like.

/// In the host's colour for its value, or else beside a bar in that of the bar. On the grey ground neither could
/// be read.
CqBarLabels::Colors CqBarLabels::obtainColors(const Figure& figure, Standing standing, bool hasGround) const
{
    const double value = figure.segment->getDisplayValue();
    const CqColor bar = figure.segment->getColor();
    const CqColor ground = standing == Standing::Beside ? figure.bar->getBackgroundColor() : bar;
    if (const auto color = hasGround ? std::nullopt : m_property->obtainDataLabelColor(value))
        return {*color, ground, CqBarChartProperty::obtainDefaultDataLabelColor(value), false};
    if (!hasGround && standing != Standing::Inside)
        return {bar, ground, bar, true};
    return {m_property->getLabelTextProperty().color, ground, CqBarChartProperty::defaultLabelColor, false};
}

/// On dark pages, no colour may stand out from the page and from a light bar.
bool CqBarLabels::canBeReadAcrossEnd(const Figure& figure) const
{
    const Colors colors = obtainColors(figure, Standing::AcrossEnd, false);
    const CqColor page = cqGroundOf(&m_view), bar = cqMixColors(colors.ground, page);
    const CqColor text = colors.text == colors.usual
        ? cqReadableColor(colors.text, bar, page, colors.isOfSeries)
        : colors.text;
    return cqStandsOut(text, bar) && cqStandsOut(text, cqMixColors(figure.bar->getBackgroundColor(), page));
}

/// Of a label beside its bar.
CqColor CqBarLabels::obtainOwnColor(const Figure& figure) const
{
    return m_property->obtainDataLabelColor(figure.segment->getDisplayValue())
        .value_or(figure.segment->getColor());
}

CqSize CqBarLabels::obtainSize(const Figure& figure, Contents contents)
{
    const auto [size, isNew] =
        m_view.m_labelSizeCache.try_emplace({figure.bar->getBarIndex(), figure.index, contents});
    if (isNew) {
        const CqDoubleSize text = cqSharedLayoutHelper().getTextSize(obtainText(*figure.segment, contents),
                                                                     m_property->getLabelTextProperty());
        size->second = {cqCeilToInt(text.width), cqCeilToInt(text.height)};
    }
    return size->second;
}

std::string CqBarLabels::obtainText(CqStackedBarSegment& segment, Contents contents)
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

void CqBarLabels::write(const Figure& figure, const Place& place)
{
    if (m_spare.empty()) {
        m_spare.push_back(new CqChartLabel);
        m_view.addChild(m_spare.back());
    }
    CqChartLabel* const label = m_spare.back();
    m_spare.pop_back();
    m_view.m_cqLabels.push_back(label);
    if (place.standing == Standing::Beside && !place.hasGround)
        m_view.m_labelsBesideBars.insert(label);

    const Colors colors = obtainColors(figure, place.standing, place.hasGround);
    CqTextProperty looks = m_property->getLabelTextProperty();
    looks.textAlign = place.align;
    looks.color = colors.text;
    label->setVisible(true);
    label->setText(obtainText(*figure.segment, place.contents));
    label->setTextProperty(looks);
    label->setBackgroundColor(place.hasGround ? groundColor : noGround);
    label->setDrawRoundRect(true);
    label->setGround(colors.ground, colors.usual);
    label->setHasColorOfSeries(colors.isOfSeries);
    label->setRect(place.rect);
    label->bringToFront();
    label->layout();
}

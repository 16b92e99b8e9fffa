#include "charts/bar/CqBarLabels.h"

#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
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
#include "scene/CqGround.h"
#include "scene/CqRetirement.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numeric>
#include <utility>

namespace
{

// Pixels.
constexpr int labelMargin = 5; // between a label and its segment's end
constexpr int groundPad = 5;   // beside the text on a ground
constexpr CqColor groundColor{142, 142, 142, 0.7};
constexpr CqColor noGround{0, 0, 0, 0.0};
/// Times as thick as its bar: more ground would hide the ends of the bars beside it.
constexpr double mostGround = 3.0;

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
    if (!m_property || !(m_property->getShowDataLabels() || m_property->getShowDataLabelPercentages()))
        return;
    const std::vector<Figure> figures = listFigures();
    std::vector<CqChartLabel*> labels(figures.size());
    for (const std::size_t i : orderChoice(figures)) {
        const Figure& figure = figures[i];
        if (isTakenForAnother(figure))
            continue;
        labels[i] = obtainLabel(figure);
        if (figure.isNamed && labels[i])
            m_hasFigure[figure.name] = true;
    }
    for (CqChartLabel* label : labels) {
        if (!label)
            continue;
        m_view.m_cqLabels.push_back(label);
        label->bringToFront();
        label->layout();
    }
}

std::vector<CqBarLabels::Figure> CqBarLabels::listFigures()
{
    const bool hasRows = m_view.m_isYAxisHorizontal && !m_view.isContinuousLayout();
    const std::vector<double> names =
        hasRows ? m_view.m_xAxisTickLabelView->obtainLabeledTicks() : std::vector<double>();
    std::vector<Figure> figures;
    std::size_t name = 0;
    for (const auto& [category, bar] : m_view.m_stackedBars) {
        const bool isNamed = !hasRows || std::ranges::binary_search(names, static_cast<double>(category + 1));
        name += isNamed;
        const std::vector<CqStackedBarSegment*>& segments = bar->getSegments();
        for (std::size_t i = 0; i < segments.size(); ++i) {
            CqStackedBarSegment* const segment = segments[i];
            const CqRect rect = segment->getRect();
            if ((rect.width <= 0 && rect.height <= 0) || !m_view.isSegmentValueVisible(bar, segment))
                continue;
            const bool isStep = bar->getOpenValue() + segment->getOpenOffset() != 0.0;
            figures.push_back(
                {bar, segment, i, std::fabs(segment->getDisplayValue()), isStep, isNamed, name});
        }
    }
    m_hasFigure.assign(name + 2, false);
    m_hasFigure.front() = m_hasFigure.back() = true;
    return figures;
}

/// Where not all have room, a reader looks for the largest value and the last bar: these choose their places first.
/// Of a waterfall, the opening comes next, and then the largest step: many subtotals would take its room. All of them
/// wait for the bars that have a name.
std::vector<std::size_t> CqBarLabels::orderChoice(const std::vector<Figure>& figures)
{
    std::vector<std::size_t> order(figures.size());
    std::iota(order.begin(), order.end(), std::size_t{0});
    if (figures.empty())
        return order;
    m_largest = std::ranges::max_element(figures, {}, &Figure::size)->segment;
    m_hasOneFigureEach =
        std::ranges::none_of(figures, [](const Figure& figure) { return figure.index > 0 || figure.isStep; });
    const auto stepSize = [](const Figure& figure) { return figure.isStep ? figure.size : -1.0; };
    const CqStackedBarSegment* const largestStep = // where there are none, any will do
        std::ranges::max_element(figures, {}, stepSize)->segment;

    const auto prefer = [&](auto isPreferred) {
        std::ranges::stable_partition(order, [&](std::size_t i) { return isPreferred(figures[i]); });
    };
    prefer([=](const Figure& figure) { return figure.segment == largestStep; });
    prefer([&](const Figure& figure) { return figure.bar == figures.front().bar && !figure.isStep; });
    prefer([&](const Figure& figure) { return figure.bar == figures.back().bar; });
    prefer([&](const Figure& figure) { return figure.segment == m_largest; });
    prefer([](const Figure& figure) { return figure.isNamed; });
    return order;
}

/// Between two names, a figure is taken for that of one that lacks its own.
bool CqBarLabels::isTakenForAnother(const Figure& figure) const
{
    return !figure.isNamed && !(m_hasFigure[figure.name] && m_hasFigure[figure.name + 1]);
}

/// Null where there is no room. Its label is tried for the next one.
CqChartLabel* CqBarLabels::obtainLabel(const Figure& figure)
{
    if (m_spare.empty()) {
        m_spare.push_back(new CqChartLabel);
        m_view.addChild(m_spare.back());
    }
    CqChartLabel* const label = m_spare.back();
    if (!place(*label, figure))
        return nullptr;
    m_spare.pop_back();
    return label;
}

bool CqBarLabels::place(CqChartLabel& label, const Figure& figure)
{
    label.setVisible(true);
    label.setText(obtainText(*figure.segment));
    label.setTextProperty(m_property->getLabelTextProperty());
    label.setBackgroundColor(noGround);
    label.setDrawRoundRect(true);
    const CqRect wanted = placeAtSegment(label, figure);
    CqRect rect = wanted;
    if (!label.getVisible() || !m_places.find(rect, obtainColor(label, *figure.segment))
        || isAtNextBar(figure, rect.x - wanted.x))
        return false;

    Standing standing = cqIntersectsRect(cqDigitsOf(rect), inView(*figure.segment, *figure.bar))
        ? Standing::Inside
        : Standing::Beside;
    if (needsGround(figure, rect, standing) && !putOnGround(label, figure, rect)) {
        if (standing == Standing::Beside || !placeAcrossEnd(figure, rect))
            return false;
        standing = Standing::AcrossEnd;
    }
    color(label, figure, standing);
    if (standing == Standing::AcrossEnd && !canBeReadAcrossEnd(label, figure))
        return false;
    m_places.take(rect, obtainColor(label, *figure.segment));
    label.setRect(rect);
    return true;
}

/// In the view's coordinates. It hides the label where there is no room.
CqRect CqBarLabels::placeAtSegment(CqChartLabel& label, const Figure& figure)
{
    const CqRect segment = inView(*figure.segment, *figure.bar);
    const CqSize size = obtainSize(label, figure);
    CqRect rect{segment.x, segment.y, size.width, size.height};
    if (m_view.m_isYAxisHorizontal) {
        rect.y = CqBarChartDataView::centerLine(*figure.segment, figure.bar->getRect(), size.height);
        m_view.layoutLabelForHorizontalBar(!m_staysInside, figure.segment, labelMargin, &label,
                                           figure.bar->getRect(), rect);
    } else {
        rect.x -= cqCeilToInt((size.width - segment.width) * 0.5);
        rect.y = std::max(rect.y, 0);
        m_view.layoutLabelForVerticalBar(!m_staysInside, figure.segment, labelMargin, &label,
                                         figure.bar->getRect(), rect);
    }
    return rect;
}

CqSize CqBarLabels::obtainSize(CqChartLabel& label, const Figure& figure)
{
    const auto [size, isNew] = m_view.m_labelSizeCache.try_emplace(
        {figure.bar->getBarIndex(), figure.index, m_property->getLabelContains()});
    if (isNew) {
        label.autoResize();
        const CqRect rect = label.getRect();
        size->second = {rect.width, rect.height};
    }
    return size->second;
}

std::string CqBarLabels::obtainText(CqStackedBarSegment& segment)
{
    const std::string value =
        m_property->getShowDataLabels() ? m_view.obtainValueText(segment.getDisplayValue()) : std::string();
    if (!m_property->getShowDataLabelPercentages())
        return value;
    const std::string percentage =
        m_view.m_xyAxisChart->formatPercentage(segment.getPercentage(), m_view.m_yAxisDataFormat);
    return value.empty() ? percentage : value + " (" + percentage + ")";
}

/// For a label that stands on other bars than its own, or reaches beyond that at its sides.
bool CqBarLabels::needsGround(const Figure& figure, CqRect label, Standing standing)
{
    if (standing == Standing::Beside)
        return m_places.isOnBars(label);
    const CqRect segment = figure.segment->getRect();
    return m_view.m_isYAxisHorizontal ? cqDigitsOf(label).height > segment.height
                                      : label.width > segment.width;
}

/// False where it would be too large for its bar, or has no place.
bool CqBarLabels::putOnGround(CqChartLabel& label, const Figure& figure, CqRect& rect)
{
    CqRect ground = cqInflateRect(rect, groundPad, 0);
    const CqDoubleRect bar = figure.segment->getActualRect();
    const bool hidesBars = m_view.m_isYAxisHorizontal ? ground.height > mostGround * bar.height
                                                      : ground.width > mostGround * bar.width;
    const bool hidesSegments = m_staysInside && ground.height > bar.height;
    if (hidesBars || hidesSegments || !m_places.find(ground, {})
        || !(isOverOwnBar(figure, ground) || (m_hasOneFigureEach && figure.segment == m_largest)))
        return false;
    rect = ground;
    label.setBackgroundColor(groundColor);
    CqBarChartDataView::setTextAlign(label, CqTextAlign::Center);
    return true;
}

/// Whether the edge of the view has moved the label so far that it is taken for that of a nearer bar: one of another
/// colour, or on the other side of zero, has no such figure. The largest is that of the longest bar, wherever it stands.
bool CqBarLabels::isAtNextBar(const Figure& figure, int shift) const
{
    if (m_view.m_isYAxisHorizontal || figure.segment == m_largest)
        return false;
    // On a scale, the spacing is that of the numbers, and each bar fills its range.
    const double distance =
        std::max(m_view.m_xAxis->obtainCurrentValueSpacing(), figure.bar->getActualRect().width);
    const auto isAlike = [own = figure.segment](CqStackedBarSegment* other) {
        return other->getColor() == own->getColor() && (other->getValue() < 0.0) == (own->getValue() < 0.0);
    };
    const auto& bars = m_view.m_stackedBars;
    auto bar = bars.find(figure.bar->getBarIndex());
    for (double passed = distance; passed < 2.0 * std::abs(shift); passed += distance) {
        if (bar == (shift < 0 ? bars.begin() : bars.end()))
            return false;
        shift < 0 ? --bar : ++bar;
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

/// As far from zero as the view allows, with its feet in the bar. Only the largest value has no other bar behind it
/// there.
bool CqBarLabels::placeAcrossEnd(const Figure& figure, CqRect& rect)
{
    if (figure.segment != m_largest || m_view.m_isYAxisHorizontal || m_staysInside
        || m_view.m_xAxis->isScrollable())
        return false;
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
    if (label.getBackgroundColor() == noGround) {
        if (const auto color = m_property->obtainDataLabelColor(value)) {
            setTextColor(label, *color);
            usual = CqBarChartProperty::obtainDefaultDataLabelColor(value);
        } else if (standing != Standing::Inside) {
            usual = figure.segment->getColor();
            setTextColor(label, usual);
        }
    }
    label.setGround(
        standing == Standing::Beside ? figure.bar->getBackgroundColor() : figure.segment->getColor(), usual);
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

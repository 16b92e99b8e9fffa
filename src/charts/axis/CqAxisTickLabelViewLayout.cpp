#include "chart/CqChart.h"
#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/axis/CqAxisTickLabelViewDelegate.h"
#include "charts/axis/CqAxisTickTexts.h"
#include "foundation/CqAngle.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqGeometry.h"
#include "render/CqLayoutHelper.h"
#include "render/CqScopedPainter.h"
#include "widgets/CqLegend.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace
{

constexpr int labelGap = 4;         // pixels that a label leaves to its neighbour when it moves towards it
constexpr double smallestGap = 2.0; // pixels between labels that are thinned out one by one
constexpr std::size_t crowd = 1000; // more ticks than labels can stand side by side

/// Rounded down, as halves of sizes are everywhere here.
int half(int length)
{
    return length / 2;
}

} // namespace

// Where a label belongs.

CqAxisTickLabelView::Placement CqAxisTickLabelView::placeLabel(double value,
                                                               const CqVirtualAxisLabelInfo& info,
                                                               int labelLength, CqRect rect, long long offset)
{
    const CqPoint tick = translatePoint(m_axis->obtainValuePositionInAxis(value, offset), m_axis, this);
    if (m_axis->getVectorNotationX() != 0)
        return placeOnLevelAxis(info, rect, tick);
    if (m_axis->getVectorNotationY() != 0)
        return placeOnUprightAxis(info, labelLength, rect, tick);
    return {};
}

/// Level texts stand in the middle of their tick, sloping ones end or start there.
CqAxisTickLabelView::Placement CqAxisTickLabelView::placeOnLevelAxis(const CqVirtualAxisLabelInfo& info,
                                                                     CqRect rect, CqPoint tick) const
{
    if (!isLevelBand())
        return {};
    Placement place;
    CqSize size = info.size;
    int shift = 0;
    if (m_currentRotationType == CqAxisTickLabelRotationType::Degrees45) {
        size = info.rotatedSize;
        const double corner = std::fabs(std::cos(cqToRadians(rotationDegree())) * info.size.height);
        const int overlap = cqFloorToInt(2.0 * corner / 3.0);
        shift = m_position == CqPosition::Top ? overlap - size.width : -overlap;
    } else if (m_currentRotationType == CqAxisTickLabelRotationType::Vertical) {
        std::swap(size.width, size.height);
        shift = -half(size.width);
    } else {
        place.align = CqTextAlign::Center;
        shift = -half(size.width);
    }
    const int y = m_position == CqPosition::Top ? rect.y : cqMaxY(rect) - size.height;
    place.rect = {rect.x + tick.x + shift, y, size.width, size.height};
    return place;
}

CqAxisTickLabelView::Placement CqAxisTickLabelView::placeOnUprightAxis(const CqVirtualAxisLabelInfo& info,
                                                                       int labelLength, CqRect rect,
                                                                       CqPoint tick) const
{
    const int width = std::min(info.size.width, labelLength), height = info.size.height;
    Placement place{{0, 0, info.size.width, height}, CqTextAlign::Left};
    const int y = rect.y + tick.y - half(height);
    if (m_position == CqPosition::Left)
        place = {{rect.x, y, width, height}, CqTextAlign::Right};
    else if (m_position == CqPosition::Right)
        place.rect = {cqMaxX(rect) - width, y, width, height};
    else if (m_position == CqPosition::Center)
        place.rect = {rect.x + half(rect.width - width), y, width, height};
    return place;
}

// Layout.

void CqAxisTickLabelView::customLayout()
{
    updateVisibleTicksCache();
    invalidate(); // where labels were
    m_labelsRect = {};
    m_nearestShown = {};
    if (m_showTickLabels) {
        layoutLabels();
        m_labelsRect = cqUnionRect(m_labelsRect, getContentRect());
    } else {
        requestLabels(0);
    }
    invalidate();
}

/// The chart, as far as no entry of a legend stands beside the labels. Two views that share a part of their band, as the
/// sides of a tornado do above the names, have half of that each.
CqRect CqAxisTickLabelView::obtainLabelBounds()
{
    if (!m_chart)
        return {};
    CqRect bounds = m_chart->translateRectToChild(m_chart->getBoundingRect(), this);
    if (!hasLevelTexts())
        return bounds;
    const CqRect content = getContentRect();
    CqLegend& legend = *m_chart->getChartLegend();
    for (CqObject* entries : legend.getChildren()) {
        const CqRect shown = cqIntersectionRect(entries->getRect(), legend.getBoundingRect());
        const CqRect place = translateRect(shown, &legend, this);
        if (cqIsEmptyRect(place) || place.y >= cqMaxY(content) || cqMaxY(place) <= content.y)
            continue;
        const bool isBehind = place.x >= cqMaxX(content);
        const int start = isBehind ? bounds.x : std::max(bounds.x, cqMaxX(place) + labelGap);
        const int end = isBehind ? std::min(cqMaxX(bounds), place.x - labelGap) : cqMaxX(bounds);
        bounds.x = start;
        bounds.width = end - start;
    }
    for (CqObject* sibling : getParent()->getChildren()) {
        auto* const other = dynamic_cast<CqAxisTickLabelView*>(sibling);
        if (!other || other == this)
            continue;
        const CqRect shared = cqIntersectionRect(other->getRect(), getRect());
        if (cqIsEmptyRect(shared))
            continue;
        const int middle = shared.x + half(shared.width) - getRect().x;
        const int start = other->getRect().x < getRect().x ? middle + half(labelGap) : bounds.x;
        const int end = other->getRect().x < getRect().x ? cqMaxX(bounds) : middle - half(labelGap);
        bounds.x = start;
        bounds.width = std::max(end - start, 0);
    }
    return bounds;
}

void CqAxisTickLabelView::layoutLabels()
{
    m_chartRect = obtainLabelBounds();
    m_wantedLabels = m_axis ? listLabels() : std::vector<WantedLabel>();
    requestLabels(m_wantedLabels.size());
    CqRect previous;
    for (std::size_t i = 0; i < m_wantedLabels.size(); ++i) {
        CqChartLabel& label = *m_cqLabels[i];
        label.setVisible(m_wantedLabels[i].isShown && showLabel(label, m_wantedLabels[i].tick, previous));
        if (label.getVisible())
            previous = label.getRect();
    }

    // Where the chart cuts the first one, it moves towards the next one, which has its place by now.
    const std::size_t first =
        std::ranges::find_if(m_wantedLabels, &WantedLabel::isShown) - m_wantedLabels.begin();
    if (first < m_wantedLabels.size()
        && (!m_cqLabels[first]->getVisible() || m_cqLabels[first]->getRect().x <= m_chartRect.x))
        showBeforeNext(first);
    if (m_axis && mayTellBeginning())
        tellBeginning();
}

void CqAxisTickLabelView::showBeforeNext(std::size_t index)
{
    CqChartLabel& label = *m_cqLabels[index];
    const auto next = std::find_if(m_cqLabels.begin() + static_cast<std::ptrdiff_t>(index) + 1,
                                   m_cqLabels.end(), std::mem_fn(&CqObject::getVisible));
    CqRect neighbor{cqMaxX(m_chartRect) + labelGap, 0, 0, 0};
    if (next != m_cqLabels.end())
        neighbor = (*next)->getRect();
    label.setVisible(showLabel(label, m_wantedLabels[index].tick, neighbor));
}

/// Whether ticks are skipped, or long dates may stand so far apart that none is in view.
bool CqAxisTickLabelView::mayTellBeginning() const
{
    return m_texts->isSkipping()
        || (m_axis->isScrollable() && m_texts->areDates() && hasLevelTexts()
            && m_currentTickLabelInterval > 1.0);
}

/// Of neighbours with the same text whose label is out of view, left out or cut, the first one in view has one that
/// leaves the next label its room. Where no label is in view, any tick may have it. So a scrolled scale always says
/// where it is.
void CqAxisTickLabelView::tellBeginning()
{
    const std::size_t next = std::ranges::find_if(m_cqLabels, &CqObject::getVisible) - m_cqLabels.begin();
    const bool isNoneInView = next == m_cqLabels.size();
    if (!m_texts->isSkipping() && !isNoneInView)
        return;
    for (std::size_t i = m_visibleTicksBegin; i < m_visibleTicksEnd; ++i) {
        const double tick = m_texts->allTicks()[i];
        const bool isNeighbor = m_axis->isScrollable() && (isNoneInView || m_texts->isRepeated(i));
        if ((i > m_visibleTicksBegin && !isNeighbor)
            || (next < m_wantedLabels.size() && !hasRoomBefore(m_wantedLabels[next].tick, tick)))
            return;
        m_wantedLabels[0].tick = tick;
        showBeforeNext(0);
        if (m_cqLabels[0]->getVisible())
            return;
    }
}

bool CqAxisTickLabelView::hasRoomBefore(double next, double tick)
{
    const double room = hasLevelTexts()
        ? (m_texts->measure(tick).size.width + m_texts->measure(next).size.width) / 2.0 + labelGap
        : obtainLineDistance();
    return (next - tick) * m_axis->obtainCurrentValueSpacing() >= room;
}

/// Each tick has a label, hidden or not; among many only those that show. The first one may be for `tellBeginning`.
std::vector<CqAxisTickLabelView::WantedLabel> CqAxisTickLabelView::listLabels()
{
    const std::size_t begin = findLabel(m_visibleTicksBegin), end = findLabel(m_visibleTicksEnd);
    std::vector<WantedLabel> labels;
    if (mayTellBeginning())
        labels.push_back({0.0, false});
    const bool isCrowded = end - begin > crowd;
    for (std::size_t i = begin; i < end; ++i)
        if (const bool isShown = shouldShowTick(i); isShown || !isCrowded)
            labels.push_back({m_texts->ticks()[i], isShown});
    return labels;
}

std::vector<double> CqAxisTickLabelView::obtainLabeledTicks()
{
    layout();
    std::vector<double> ticks;
    for (std::size_t i = 0; getVisible() && i < std::min(m_wantedLabels.size(), m_cqLabels.size()); ++i)
        if (m_cqLabels[i]->getVisible())
            ticks.push_back(m_wantedLabels[i].tick);
    return ticks;
}

/// The first one from this tick on.
std::size_t CqAxisTickLabelView::findLabel(std::size_t tick) const
{
    const std::vector<double>&all = m_texts->allTicks(), &ticks = m_texts->ticks();
    return tick < all.size() ? std::ranges::lower_bound(ticks, all[tick]) - ticks.begin() : ticks.size();
}

bool CqAxisTickLabelView::shouldShowTick(std::size_t index)
{
    if (showsAll())
        return true;
    if (isAutoWithoutInterval())
        return findNearestShown(index) == index;
    const auto distance = static_cast<double>(static_cast<long long>(index) - m_firstTickLabelToShow);
    return std::fmod(distance, atLeastOne(m_currentTickLabelInterval)) == 0.0;
}

/// From the anchor on, each label shows that keeps its distance to the last one shown.
std::size_t CqAxisTickLabelView::findNearestShown(std::size_t index)
{
    const std::vector<double>& ticks = m_texts->ticks();
    const auto anchor = static_cast<std::size_t>(m_firstTickLabelToShow);
    const bool isUpward = index >= anchor;
    const std::size_t rank = isUpward ? index - anchor : anchor - index;
    const double spacing = m_axis->obtainCurrentValueSpacing();
    std::vector<std::size_t>& known = m_nearestShown[isUpward ? 0 : 1];
    if (known.empty())
        known.push_back(anchor);
    while (known.size() <= rank) {
        const std::size_t present = isUpward ? anchor + known.size() : anchor - known.size();
        const std::size_t shown = known.back();
        const double distance = std::fabs(ticks[present] - ticks[shown]) * spacing;
        const double room = hasLevelTexts()
            ? (m_texts->maxWidth(present) + m_texts->maxWidth(shown)) / 2.0 + smallestGap
            : obtainLineDistance();
        known.push_back(distance >= room ? present : shown);
    }
    return known[rank];
}

/// False when nothing of the label is to be seen.
bool CqAxisTickLabelView::showLabel(CqChartLabel& label, double tick, CqRect previous)
{
    const CqRect bound = obtainDrawingRect();
    const CqVirtualAxisLabelInfo& info = m_texts->measure(tick);
    const Placement place = placeLabel(tick, info, m_labelLength, getContentRect(), m_axis->getOffset());
    CqRect rect = place.rect;
    if (m_showLabelInBound) {
        rect.x = std::min(std::max(rect.x, bound.x), cqMaxX(bound) - rect.width);
        rect.y = std::min(std::max(rect.y, bound.y), cqMaxY(bound) - rect.height);
    }
    if (!cqIntersectsRect(cqInsetRect(rect, 1, 1), getContentRect()) || !keepInScrolledView(tick, rect))
        return false;
    rect = clipLabel(bound, rect, previous);
    const double room = obtainLineRoom(rect, info.size.height);
    if (cqIsEmptyRect(rect) || (info.size.width > room && m_texts->leastWidth(tick) > room)
        || isLineCovered(rect, previous))
        return false;

    CqTextProperty property = m_labelTextProperty;
    property.font.degree = rotationDegree();
    property.textAlign = place.align;
    if (m_delegate)
        m_delegate->axisTickLabelViewObtainTickLabelColor(this, tick, property.color);
    label.setTextProperty(property);
    label.setText(info.text);
    label.setRect(rect);
    m_labelsRect = cqUnionRect(m_labelsRect, rect);
    return true;
}

/// Whether the chart is lower than letters, or the first name, which was moved into it, stands where this one belongs.
bool CqAxisTickLabelView::isLineCovered(CqRect rect, CqRect previous)
{
    constexpr int tolerance = 2; // pixels: few letters hang down or have marks
    if (isLevelBand() || m_chartRect == CqRect())
        return false;
    if (m_chartRect.height < m_labelTextProperty.font.fontSize)
        return true;
    if (m_texts->isScale())
        return false; // all figures stand at their ticks
    const double own =
        obtainLabelDistance(std::max(m_currentTickLabelInterval, 1.0), m_axis->obtainCurrentValueSpacing());
    const int distance = std::abs(cqMidY(rect) - cqMidY(previous));
    return !cqIsEmptyRect(previous) && distance + tolerance < std::min(own, obtainLineDistance());
}

// Clipping.

/// A name beside a scrolled scale moves towards its neighbour where the end of the view would cut it. False
/// where that one is too close: unless this is the first of all, to which others give way.
bool CqAxisTickLabelView::keepInScrolledView(double tick, CqRect& rect)
{
    if (isLevelBand() || !m_axis->isScrollable())
        return true;
    const CqRect content = getContentRect();
    const int y = std::max(content.y, std::min(rect.y, cqMaxY(content) - rect.height));
    const double distance =
        obtainLabelDistance(std::max(m_currentTickLabelInterval, 1.0), m_axis->obtainCurrentValueSpacing());
    const int fontSize = m_labelTextProperty.font.fontSize;
    const int reach = std::max(cqFloorToInt(distance) - rect.height, 0) + labelGap;
    const int room =
        std::clamp(cqFloorToInt(distance - fontSize), 0, reach); // beside the neighbour's letters
    const int spareAbove = (rect.height - fontSize) / 2;         // of the line, without letters
    const int spareBelow = labelGap; // the view ends above other labels, but begins with its first one
    if (tick == m_texts->ticks().front() && m_axis->getOffset() == 0) {
        rect.y = std::max(rect.y, content.y - spareAbove);
        return true;
    }
    if (y - rect.y > std::min(reach, room + spareAbove) || rect.y - y > room + spareBelow)
        return false;
    rect.y = std::clamp(y, rect.y - room, rect.y + room);
    return true;
}

/// Along the axis a label may leave the view by a little, across it only within the chart.
/// Where it would be cut, it moves towards its neighbour instead.
CqRect CqAxisTickLabelView::clipLabel(CqRect bound, CqRect rect, CqRect previous)
{
    if (m_chartRect == CqRect())
        return rect;
    const bool isLevel = m_axis->getVectorNotationX() != 0;
    CqRect limit = m_chartRect;
    if (isLevel) {
        limit.y = bound.y;
        limit.height = bound.height;
    } else {
        limit.x = bound.x;
        limit.width = bound.width;
    }
    int room = 0;
    if (isLevel && m_currentRotationType == CqAxisTickLabelRotationType::Horizontal
        && (!m_axis->isScrollable() || previous.x > rect.x))
        room = previous.x < rect.x ? rect.x - cqMaxX(previous) : previous.x - cqMaxX(rect);
    room = std::max(room - labelGap, 0);
    return intersectLabelRect(m_chartRect, intersectLabelRect(limit, rect, room), room);
}

CqRect CqAxisTickLabelView::intersectLabelRect(CqRect limit, CqRect rect, int room) const
{
    CqRect rest = cqIntersectionRect(rect, limit);
    const int lostWidth = rect.width - rest.width, lostHeight = rect.height - rest.height;
    if (lostWidth == 0 && lostHeight == 0)
        return rest;
    if (m_currentRotationType == CqAxisTickLabelRotationType::Degrees45) {
        // A sloping text that loses some of its height loses as much of its width.
        if (lostWidth <= lostHeight) {
            rest.width = rect.width - lostHeight;
            if (m_position == CqPosition::Top)
                rest.x += lostHeight - lostWidth;
        } else {
            rest.height -= lostWidth - lostHeight;
            if (m_position == CqPosition::Bottom)
                rest.y += lostWidth - lostHeight;
        }
        return rest;
    }
    const int moved = std::min(lostWidth, room);
    if (moved <= 0 || rest == CqRect())
        return rest;
    if (rest.x == rect.x)
        rest.x -= moved;
    rest.width += moved;
    return rest;
}

/// How long the line of a label may be; a sloping one needs some of the width for its height.
double CqAxisTickLabelView::obtainLineRoom(CqRect rect, int lineHeight) const
{
    const double degree = rotationDegree();
    const bool isSloping = m_currentRotationType == CqAxisTickLabelRotationType::Degrees45;
    const double corner = isSloping ? std::fabs(std::sin(cqToRadians(degree))) * lineHeight : 0.0;
    return cqLineRoom({rect.width - corner, static_cast<double>(rect.height)}, degree);
}

// Labels.

void CqAxisTickLabelView::requestLabels(std::size_t count)
{
    while (m_cqLabels.size() < count) {
        auto* const label = new CqChartLabel;
        label->setGround({}, cqCaptionColor);
        label->setRotateByTopLeft(false);
        addChild(label);
        m_cqLabels.push_back(label);
    }
    while (m_cqLabels.size() > count) {
        delete m_cqLabels.back(); // leaves the children
        m_cqLabels.pop_back();
    }
}

/// After a text has changed the children.
void CqAxisTickLabelView::findLabels()
{
    m_cqLabels.clear();
    for (CqObject* child : getChildren())
        if (auto* const label = dynamic_cast<CqChartLabel*>(child))
            m_cqLabels.push_back(label);
}

// Painting.

CqRect CqAxisTickLabelView::customDirtyRect()
{
    return m_labelsRect;
}

bool CqAxisTickLabelView::inRect(CqRect rect)
{
    return getVisible() && cqIntersectsRect(rect, m_labelsRect);
}

void CqAxisTickLabelView::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    paintBackground(*painter);
    for (CqChartLabel* label : m_cqLabels) {
        const CqRect part = translateRectToChild(dirty, label);
        if (label->inRect(part))
            label->paint(config, part);
    }
}

#include "charts/scatter/CqScatterChartDataView.h"

#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/scatter/CqScatterChartProperty.h"
#include "charts/scatter/CqScatterPlotArea.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqLegend.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace
{

// Pixels.
constexpr int fewDiameter = 16;         // of the smallest bubble among few, and of all without sizes
constexpr int leastDiameter = 6;        // of which two pixels stay empty
constexpr int leastColoredDiameter = 7; // that tells colours apart
constexpr double diameterRange = 84.0;  // from the smallest among few to the largest, at a scale of 1
constexpr double usualViewSize = 300.0;
constexpr double largestScale = 10.0;
/// Bubbles further away can't be seen, and the renderer can't count as far.
constexpr double farthestPosition = 1e6;

// Shares of the plot.
constexpr double largestCover = 0.25; // by bubbles of the smallest size
constexpr double furtherCover = 0.6;  // by what larger ones have beyond it
constexpr int fewBubbles = 40;        // which may be as large as they like, and twice as many may not
constexpr double bubbleOpacity = 0.7;

/// Where what lies above that height ends: title and legend, or else the chart itself.
int obtainCeiling(CqChart& chart, int height)
{
    int ceiling = chart.getContentRect().y;
    for (CqObject* const words : std::array<CqObject*, 2>{chart.getTitle(), chart.getChartLegend()})
        if (const int end = cqMaxY(words->getRect()); words->getVisible() && end <= height)
            ceiling = std::max(ceiling, end);
    return ceiling;
}

bool isOnAxis(const CqAxis& axis, double value)
{
    return value >= axis.getMinValue() && value <= axis.getMaxValue();
}

} // namespace

CqScatterChartDataView::CqScatterChartDataView() : m_plotArea(new CqScatterPlotArea)
{
    addChild(m_plotArea, -1);
    parts().fixed(m_plotArea, "m_plotArea");
}

CqScatterChartDataView::~CqScatterChartDataView() = default;

// Text.

const CqFields<CqScatterChartDataView>& CqScatterChartDataView::fields()
{
    static const CqFields<CqScatterChartDataView> rows{
        {"m_colorSeries", &CqScatterChartDataView::m_colorSeries},
        {"m_plotArea", &CqScatterChartDataView::m_plotArea},
    };
    return rows;
}

void CqScatterChartDataView::customSerialize()
{
    CqAxisChartDataView::customSerialize();
    fields().serialize(*this, *this);
    serializeObjectBegin();
    const auto write = [this](const char* key, unsigned long long count) {
        serializeInt64(key, static_cast<long long>(count));
    };
    write("attributeCount", m_metadata.attributeCount);
    write("groupDataCount", m_metadata.groupDataCount);
    write("subGroupDataCount", m_metadata.subGroupDataCount);
    write("dataVolume", m_metadata.dataVolume);
    serializeObjectEnd("m_metadata");
}

std::string CqScatterChartDataView::customSerializeTypeID()
{
    return "CqScatterChartDataView";
}

bool CqScatterChartDataView::customDeserialize()
{
    bool isComplete = CqAxisChartDataView::customDeserialize();
    if (hasDiedInRead())
        return false;
    isComplete &= fields().deserialize(*this, *this);
    const bool hasMetadata = deserializeObjectBegin("m_metadata");
    const auto read = [this, hasMetadata](const char* key, unsigned long long& count) {
        long long value = 0;
        const bool isRead = hasMetadata && deserializeInt64(key, value);
        if (isRead)
            count = static_cast<unsigned long long>(value);
        return isRead;
    };
    isComplete &= read("attributeCount", m_metadata.attributeCount);
    isComplete &= read("groupDataCount", m_metadata.groupDataCount);
    isComplete &= read("subGroupDataCount", m_metadata.subGroupDataCount);
    isComplete &= read("dataVolume", m_metadata.dataVolume);
    deserializeObjectEnd();
    return isComplete;
}

// What the chart tells the view.

void CqScatterChartDataView::setSizeRange(double min, double max)
{
    m_minZ = min;
    m_maxZ = max;
}

void CqScatterChartDataView::reset()
{
    m_plotArea->clear(); // the provider no longer knows their records
}

void CqScatterChartDataView::reloadColors()
{
    const CqAxisChartDataSource source(m_xyAxisChart ? m_xyAxisChart->getDataUser() : nullptr);
    if (!source)
        return;
    m_colorSeries.clear();
    for (std::size_t group = 0; group < m_metadata.groupDataCount; ++group) {
        CqColor color;
        if (!source.user()->obtainValueColor(CqAxisChartType::Scatter, {group}, color))
            color = m_xyAxisChart->obtainSeriesColor(CqAxisChartType::Scatter, group);
        m_colorSeries.push_back(color);
    }
    if (m_colorSeries.empty())
        m_colorSeries = m_xyAxisChart->getDefaultColorSeries();
    for (std::size_t i = 0; i < m_plotArea->getNumberOfPoints(); ++i) {
        CqScatterPoint* const point = m_plotArea->getPointAtIndex(i);
        const CqColor color = obtainPointColor(point->getPlotData());
        if (point->getColor() != color) // mostly right since the reload
            point->setColor(color);
    }
}

CqColor CqScatterChartDataView::obtainPointColor(const CqScatterPlotData& data) const
{
    CqColor color = data.m_groupIndexPath.size() < 2 || m_colorSeries.empty()
        ? m_xyAxisChart->getDefaultColor()
        : m_colorSeries[data.m_groupIndexPath[1] % m_colorSeries.size()];
    color.A = bubbleOpacity;
    return color;
}

double CqScatterChartDataView::obtainMinXAxisValueSpacing()
{
    if (!m_xyAxisChart || !m_scatterChartProperty)
        return 0.0;
    switch (m_scatterChartProperty->getDataDensity()) {
    case CqChartDataDensity::Loose:
        return 20.0;
    case CqChartDataDensity::Medium:
        return 15.0;
    case CqChartDataDensity::Compact:
        break;
    }
    return 0.0;
}

// Layout.

void CqScatterChartDataView::customLayout()
{
    const CqRect bounds = getBoundingRect();
    m_sizeScale = std::min(std::min(bounds.width, bounds.height) / usualViewSize, largestScale);
    m_plotArea->setRect(bounds);
    m_plotArea->setReach(obtainReach());
    m_plotArea->setRequireToVerifyLayout(true); // its bubbles move
    if (m_writtenTicks != obtainTicks())
        dataFormatChanged();
    if (m_xAxis && m_yAxis)
        layoutPoints();
    invalidate();
}

void CqScatterChartDataView::layoutPoints()
{
    fitDiameters();
    const CqPoint xOffset = obtainAxisOffset(m_xAxis);
    const CqPoint yOffset = obtainAxisOffset(m_yAxis);
    for (std::size_t i = 0; i < m_plotArea->getNumberOfPoints(); ++i) {
        CqScatterPoint& point = *m_plotArea->getPointAtIndex(i);
        const CqScatterPlotData& data = point.getPlotData();
        const CqDoublePoint x = m_xAxis->obtainDoubleValuePositionInAxis(data.m_xValue) + xOffset;
        const CqDoublePoint y = m_yAxis->obtainDoubleValuePositionInAxis(data.m_yValue) + yOffset;
        layoutPoint(point, {x.x, y.y});
    }
}

void CqScatterChartDataView::layoutPoint(CqScatterPoint& point, CqDoublePoint centre)
{
    const bool isNear = std::fabs(centre.x) < farthestPosition && std::fabs(centre.y) < farthestPosition;
    point.setVisible(isNear && point.getPlotData().m_isValid);
    if (!point.getVisible())
        return;
    const CqPoint middle(cqRoundToInt(centre.x), cqRoundToInt(centre.y));
    const int diameter = obtainDiameter(point.getPlotData().m_sizeValue);
    point.setRectWithCoordinate(middle, {diameter, diameter});
    // With the host's own range, some lie outside: what the axes don't show is cut off.
    const CqRect plot = getBoundingRect();
    const bool isInPlot = middle.x >= 0 && middle.x <= plot.width && middle.y >= 0 && middle.y <= plot.height;
    point.setClipRect(isInPlot ? m_plotArea->obtainReach() : plot);
    point.setShowLabel(m_scatterChartProperty && m_scatterChartProperty->getShowValue());
    point.setRequireToVerifyLayout(true);
}

/// How far a size is from the smallest to the largest.
double CqScatterChartDataView::obtainShare(double size) const
{
    // The provider may have other data by now.
    return m_maxZ > m_minZ ? std::clamp((size - m_minZ) / (m_maxZ - m_minZ), 0.0, 1.0) : 0.0;
}

int CqScatterChartDataView::obtainDiameter(double size) const
{
    return cqCeilToInt(obtainShare(size) * m_diameterRange) + m_smallestDiameter;
}

/// Hundreds of bubbles would be one blob. Those that the axes show count, also while they are scrolled away.
void CqScatterChartDataView::fitDiameters()
{
    int count = 0;
    double shares = 0.0, squares = 0.0;
    for (std::size_t i = 0; i < m_plotArea->getNumberOfPoints(); ++i) {
        const CqScatterPlotData& data = m_plotArea->getPointAtIndex(i)->getPlotData();
        if (!data.m_isValid || !isOnAxis(*m_xAxis, data.m_xValue) || !isOnAxis(*m_yAxis, data.m_yValue))
            continue;
        const double share = obtainShare(data.m_sizeValue);
        ++count;
        shares += share;
        squares += share * share;
    }
    const double plot = m_xAxis->obtainAxisLength() * m_yAxis->obtainAxisLength();
    const int least = m_metadata.groupDataCount > 1 ? leastColoredDiameter : leastDiameter;
    m_smallestDiameter = std::clamp(cqFloorToInt(std::sqrt(plot * largestCover / count)), least, fewDiameter);
    m_diameterRange = diameterRange * m_sizeScale + fewDiameter - m_smallestDiameter;
    if (count <= fewBubbles || shares <= 0.0)
        return;
    // The range for which the squares around all bubbles have that much more than those of the smallest size. The
    // pixel less is for diameters that are rounded up.
    const double half = m_smallestDiameter * shares;
    const double room = plot * furtherCover;
    const double most = room / (half + std::sqrt(half * half + squares * room)) - 1.0;
    // It takes hold little by little: a single new bubble doesn't shrink all others.
    const double weight = std::min(static_cast<double>(count) / fewBubbles - 1.0, 1.0);
    m_diameterRange = std::lerp(m_diameterRange, std::clamp(most, 0.0, m_diameterRange), weight);
}

/// Over the axes and what they say, as long as nothing scrolls there, and over the gap above the plot. Title and
/// legend stay free.
CqRect CqScatterChartDataView::obtainReach()
{
    CqObject* layer = this;
    while (layer->getParent() && layer->getParent() != m_xyAxisChart)
        layer = layer->getParent();
    const bool isScrollable = m_xAxis && m_xAxis->isScrollable();
    CqRect reach = isScrollable ? getBoundingRect() : translateRect(layer->getBoundingRect(), layer, this);
    if (m_xyAxisChart) {
        const int top = layer->getRect().y;
        const int free = top - obtainCeiling(*m_xyAxisChart, top);
        reach.y -= free;
        reach.height += free;
    }
    return reach;
}

CqRect CqScatterChartDataView::customDirtyRect()
{
    return m_plotArea->obtainReach();
}

bool CqScatterChartDataView::inRect(CqRect rect)
{
    return getVisible() && m_plotArea->inRect(rect);
}

bool CqScatterChartDataView::ptInRect(CqPoint point)
{
    return getVisible() && m_plotArea->ptInRect(point);
}

// The pointer.

CqHighlightResult CqScatterChartDataView::highlight(CqEvent event)
{
    const CqScatterPoint* const former = m_plotArea->getHighlightedPoint();
    CqHintInfo hint = m_xyAxisChart->getHintInfo();
    m_plotArea->highlightPoint(hint, event);
    CqScatterPoint* const point = m_plotArea->getHighlightedPoint();
    if (!point)
        return former ? CqHighlightResult::Cleared : CqHighlightResult::Unchanged;

    if (const CqAxisChartDataSource source(m_xyAxisChart->getDataUser()); source)
        updatePlotDataTexts(source, point->getPlotData());
    m_plotArea->setUpHintForHighlightPoint(hint, point);
    m_xyAxisChart->setHintContent(hint);
    if (point != former)
        m_xyAxisChart->addDataPath(point->createDataPath());
    return CqHighlightResult::Highlighted;
}

CqHighlightResult CqScatterChartDataView::clearHighlights()
{
    return m_plotArea->clearHighlight();
}

CqDoubleRect CqScatterChartDataView::obtainHighlightRect()
{
    CqScatterPoint* const point = m_plotArea->getHighlightedPoint();
    if (!point)
        return {};
    const CqRect rect = point->getRect();
    return {double(rect.x), double(rect.y), double(rect.width), double(rect.height)};
}

void CqScatterChartDataView::styleHint(CqHintInfo& hint)
{
    constexpr int distance = 3; // pixels
    CqScatterPoint* const point = m_plotArea->getHighlightedPoint();
    if (!point)
        return;
    hint.showTitleSymbol = !hint.title.empty();
    hint.titleSymbolStyle = CqSymbolStyle::Circle;
    hint.titleSymbolColor = point->getColor();
    if (hint.offset == 0)
        hint.offset = distance;
}

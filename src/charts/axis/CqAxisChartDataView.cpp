/*
 * Supplies the neutral behaviour that concrete data views build on, along with painting, number
 * formatting and positions on axes. The hooks for highlights find and change nothing until a
 * subclass overrides them, and changes of format or scale merely ask for a new layout. Axes,
 * formats and cache data are plain pointers that may be null, so the helpers test those they use
 * and fall back to an empty or default result.
 */
#include "charts/axis/CqAxisChartDataView.h"

#include "chart/CqChartDataFormat.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartProperty.h"
#include "foundation/CqHintRowInfo.h"
#include "render/CqScopedPainter.h"

CqAxisChartDataView::~CqAxisChartDataView() = default;

void CqAxisChartDataView::customSerialize()
{
    // Goes straight to `CqObject`, so none of the pointers that the chart sets are written.
    CqObject::customSerialize();
}

std::string CqAxisChartDataView::customSerializeTypeID()
{
    return "CqAxisChartDataView";
}

bool CqAxisChartDataView::customDeserialize()
{
    return CqObject::customDeserialize();
}

void CqAxisChartDataView::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    // Decided once, so that saving and restoring the painter's state stay paired. Background and
    // children are both painted inside the clip.
    const bool isClipped = m_xAxis && m_xAxis->isScrollable();
    if (isClipped) {
        painter->saveState();
        painter->addRectanglePath(getBoundingRect());
        painter->clip();
    }
    paintBackground(*painter);
    paintChildren(config, dirty);
    if (isClipped)
        painter->restoreState();
}

// What the chart tells the view.

void CqAxisChartDataView::init() {}

void CqAxisChartDataView::reset() {}

void CqAxisChartDataView::reloadData() {}

void CqAxisChartDataView::reloadColors() {}

void CqAxisChartDataView::dataFormatChanged()
{
    setRequireToVerifyLayout(true);
}

void CqAxisChartDataView::axisScaleChanged()
{
    setRequireToVerifyLayout(true);
}

double CqAxisChartDataView::obtainMinXAxisValueSpacing()
{
    // Asks for no room.
    return 0.0;
}

bool CqAxisChartDataView::beginsAtPlaces()
{
    return false;
}

// Highlights.

std::optional<CqCategoryAtPoint> CqAxisChartDataView::findCategory(CqPoint)
{
    return {};
}

CqHighlightResult CqAxisChartDataView::highlight(CqEvent)
{
    return CqHighlightResult::Unchanged;
}

CqHighlightResult CqAxisChartDataView::linkedHighLight(CqChartDataPath*)
{
    return CqHighlightResult::Unchanged;
}

CqHighlightResult CqAxisChartDataView::clearHighlights()
{
    return CqHighlightResult::Unchanged;
}

void CqAxisChartDataView::styleHint(CqHintInfo&) {}

CqObject* CqAxisChartDataView::obtainHighlightedNode()
{
    return nullptr;
}

std::optional<std::size_t> CqAxisChartDataView::findLinkedCategory(const std::string&,
                                                                   std::optional<std::size_t>)
{
    return {};
}

CqDoubleRect CqAxisChartDataView::obtainHighlightRect()
{
    return {};
}

void CqAxisChartDataView::updateHintRowInfoValueColor(CqAxisChartProperty* property, double value,
                                                      CqHintRowInfo& row)
{
    // No colour comes back without a property or if it doesn't customize its label colours; then a
    // dark grey is used.
    const auto color = property ? property->obtainDataLabelColor(value) : std::nullopt;
    row.valueProperty.color = color.value_or(CqColor(72, 72, 72, 1.0));
}

std::string CqAxisChartDataView::formatValue(double value) const
{
    if (!m_yAxisDataFormat)
        return {};
    // Without cache data there are no steps to go by, and the number is formatted on its own.
    const CqAxisChartAxisCacheData* const axis = m_yAxisCacheData;
    if (!axis)
        return m_yAxisDataFormat->formatNumber(value);
    // The interval of the figures goes first if it is set, that is, above 0.0. Otherwise the
    // distance of the ticks decides.
    const double interval = axis->m_figureInterval > 0.0 ? axis->m_figureInterval : axis->m_axisTickInterval;
    return m_yAxisDataFormat->formatNumberInSteps(value, interval, axis->obtainFirstTick());
}

// Positions.

CqPoint CqAxisChartDataView::obtainAxisOffset(CqAxis* axis)
{
    // Translates the axis's own origin, so the result can be added to any position that the axis
    // gives in its coordinates.
    return axis ? translatePoint({0, 0}, axis, this) : CqPoint();
}

CqPoint CqAxisChartDataView::obtainValuePositionOnAxis(CqAxis* axis, double value)
{
    return axis ? axis->obtainValuePositionInAxis(value) + obtainAxisOffset(axis) : CqPoint();
}

CqDoublePoint CqAxisChartDataView::obtainDoubleValuePositionOnAxis(CqAxis* axis, double value)
{
    return axis ? axis->obtainDoubleValuePositionInAxis(value) + obtainAxisOffset(axis) : CqDoublePoint();
}

/*
 * Lays out and paints the lines or areas of one chart type, leaving the points themselves to its
 * CqLines child. A layout first settles what to draw, then registers the reference line and
 * updates the lines. Highlighting changes the band that m_lines keeps; the results reported to the
 * chart and the reference line are both read from that band. Views of one chart share a highlight
 * layer, so one of them paints and marks for all that are shown.
 */
#include "charts/line/CqLineChartDataView.h"

#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqXYAxisChart.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLines.h"
#include "foundation/CqGeometry.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <iterator>

CqLineChartDataView::CqLineChartDataView() : m_lines(new CqLines)
{
    addChild(m_lines);
    parts().fixed(m_lines, "m_lines");
}

CqLineChartDataView::~CqLineChartDataView() = default;

// Text.

const CqFields<CqLineChartDataView>& CqLineChartDataView::fields()
{
    // One table serves writing and reading, so a key changed here no longer matches text that was
    // saved before.
    static const CqFields<CqLineChartDataView> rows{
        {"m_lines", &CqLineChartDataView::m_lines},
        {"m_drawLine", &CqLineChartDataView::m_drawLine},
        {"m_drawArea", &CqLineChartDataView::m_drawArea},
        {"m_supportGroup", &CqLineChartDataView::m_supportGroup},
        {"m_chartType", &CqLineChartDataView::m_chartType},
    };
    return rows;
}

void CqLineChartDataView::customSerialize()
{
    CqAxisChartDataView::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqLineChartDataView::customSerializeTypeID()
{
    return "CqLineChartDataView";
}

bool CqLineChartDataView::customDeserialize()
{
    // Queued ahead of both reads, the request for a new layout takes effect once they are through
    // and the fields have their final values.
    runAfterRead([this] { setRequireToVerifyLayout(true); });
    const bool isComplete = CqAxisChartDataView::customDeserialize();
    // Reads the view's own fields even if the base was incomplete, since the call comes before the
    // && test.
    return fields().deserialize(*this, *this) && isComplete;
}

// What the chart tells the view.

void CqLineChartDataView::reloadColors()
{
    // Nothing is recoloured at once; the next layout takes the colours up.
    setRequireToVerifyLayout(true);
}

double CqLineChartDataView::obtainMinXAxisValueSpacing()
{
    if (!m_xyAxisChart || !m_lineChartProperty)
        return 0.0;
    switch (m_lineChartProperty->getDataDensity()) {
    case CqChartDataDensity::Loose:
        return m_lineChartProperty->getValueSpacing();
    case CqChartDataDensity::Medium:
        return m_lineChartProperty->getValueSpacingForContinuous();
    case CqChartDataDensity::Compact:
        // Compact asks for no spacing and shares the 0.0 of a view without chart or settings.
        break;
    }
    return 0.0;
}

// Layout.

bool CqLineChartDataView::isStacked() const
{
    // Both the axis and the chart must agree: CqLineChart refuses, whatever the axis says. The
    // chart is not tested for null, so it has to be set wherever a stacked axis is; customLayout()
    // makes sure of that before it gets here.
    return m_yAxisProperty && m_yAxisProperty->getIsStacked() && m_xyAxisChart->canStack(m_yAxisProperty);
}

bool CqLineChartDataView::isStackedTo100() const
{
    return isStacked() && m_yAxisProperty->getIs100PercentStacked();
}

void CqLineChartDataView::customLayout()
{
    if (!m_xyAxisChart)
        return;
    // Comes before _updateLines() so that the drawing flags fit the present type and stacking. As
    // stacking can change between layouts, they are worked out each time.
    updateDrawing();
    _registerReferenceLinePaint();
    _updateLines();
    invalidate();
}

void CqLineChartDataView::updateDrawing()
{
    // For a type that is neither line nor area, both flags stay as they were.
    if (m_chartType == CqAxisChartType::Line || m_chartType == CqAxisChartType::SecondaryLine) {
        m_drawLine = true;
        m_drawArea = false;
    } else if (m_chartType == CqAxisChartType::Area || m_chartType == CqAxisChartType::SecondaryArea) {
        m_drawLine = !isStacked(); // an outline would cover the next area
        m_drawArea = true;
    }
}

CqRect CqLineChartDataView::customDirtyRect()
{
    // Lines and their symbols may reach past the bounding rectangle; without this margin, a
    // repaint would leave traces there.
    return cqInflateRect(getBoundingRect(), CqLines::roomAround, CqLines::roomAround);
}

void CqLineChartDataView::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    painter->saveState();
    // Only a scrollable axis needs the clip, as points out of view would else show beside the
    // plot. It is tight at the left and right but leaves room above and below, where marks at the
    // ends of the value axis stick out. restoreState() lifts it again.
    if (m_xAxis && m_xAxis->isScrollable()) {
        painter->addRectanglePath(cqInflateRect(getBoundingRect(), 0, CqLines::roomAround));
        painter->clip();
    }
    paintBackground(*painter);
    paintChildren(config, dirty);
    painter->restoreState();
}

/// Those that share their place and their highlight layer, the last one on top.
std::vector<CqLineChartDataView*> CqLineChartDataView::obtainShownViews()
{
    std::vector<CqLineChartDataView*> views;
    // A view without a parent looks at itself alone.
    for (CqObject* const sibling : getParent() ? getParent()->getChildren() : std::vector<CqObject*>{this})
        if (auto* const view = dynamic_cast<CqLineChartDataView*>(sibling); view && view->getVisible()
            && view->m_lines->getVisible() && view->m_highlightLayer == m_highlightLayer)
            views.push_back(view);
    return views;
}

std::vector<CqLines*> CqLineChartDataView::obtainLinesToMark(CqLines* lines)
{
    const std::vector<CqLineChartDataView*> views = obtainShownViews();
    if (lines != m_lines || views.empty()) // the host's own, or painted by it
        return {lines};
    std::vector<CqLines*> marked;
    // Only the topmost shown view answers for the rest. With views A and B, B on top, A gets an
    // empty list and B gets the lines of both, so no line is marked twice. A hidden view gets an
    // empty list as well, if others are shown.
    if (views.back() == this)
        std::ranges::transform(views, std::back_inserter(marked), &CqLineChartDataView::getLines);
    return marked;
}

// The line through the highlighted category.

/// The views of a chart share the layer, which keeps one paint function: that of the view that
/// was laid out last. So it paints for all of them.
void CqLineChartDataView::_registerReferenceLinePaint()
{
    if (!m_highlightLayer)
        return;
    // The function holds a bare pointer to this view, so it must not be called once the view is
    // gone. The shown views are looked up at each paint, which takes in those hidden or shown
    // since the layout.
    m_highlightLayer->registerPaint([this](CqPaintConfig* config) {
        if (!config->isForWindow())
            return;
        for (CqLineChartDataView* const view : obtainShownViews())
            if (view->_paintReferenceLine(config))
                return; // the others would paint the same one
    });
}

/// False when there is none.
bool CqLineChartDataView::_paintReferenceLine(CqPaintConfig* config)
{
    // An empty rectangle means that no category is highlighted.
    const CqRect band = m_lines->getReferenceLineRect();
    if (!getVisible() || !m_xAxis || band == CqRect())
        return false;
    // The band is in the coordinates of m_lines, hence the painter for that object and not for the
    // view.
    CqScopedPainter painter(config, m_lines);
    painter->setLineWidth(2.0);
    // Runs along the middle of the band, across the X axis. Where that axis is horizontal, a band
    // at x 20 and 10 wide gives a vertical line at x 25, from the band's top to its bottom.
    if (m_xAxis->getVectorNotationX() != 0)
        painter->addLinePath(cqMidX(band), band.y, cqMidX(band), cqMaxY(band));
    else
        painter->addLinePath(band.x, cqMidY(band), cqMaxX(band), cqMidY(band));
    painter->setColor(m_xAxis->getColor());
    painter->stroke();
    return true;
}

// Highlights.

std::optional<CqCategoryAtPoint> CqLineChartDataView::findCategory(CqPoint point)
{
    return m_lines->findCategory(translatePointToChild(point, m_lines));
}

CqHighlightResult CqLineChartDataView::highlight(CqEvent event)
{
    // Read before the update, which overwrites it: only the old band tells Cleared from Unchanged
    // when there is none afterwards.
    const CqRect before = m_lines->getReferenceLineRect();
    CqHintInfo hint = m_xyAxisChart->getHintInfo();
    m_lines->updateHighlights(event, hint, m_chartType);
    m_xyAxisChart->setHintContent(hint);
    // Reports Highlighted even if the band has not moved, because the hint may differ with the
    // event; linkedHighLight() says Unchanged then.
    if (m_lines->getReferenceLineRect() != CqRect())
        return CqHighlightResult::Highlighted;
    return before == CqRect() ? CqHighlightResult::Unchanged : CqHighlightResult::Cleared;
}

std::optional<std::size_t> CqLineChartDataView::findLinkedCategory(const std::string& rawValue,
                                                                   std::optional<std::size_t> place)
{
    return m_lines->findLinkedCategory(rawValue, place);
}

CqHighlightResult CqLineChartDataView::linkedHighLight(CqChartDataPath* path)
{
    const CqRect before = m_lines->getReferenceLineRect();
    CqHintInfo hint = m_xyAxisChart->getHintInfo();
    m_lines->updateHighlights(path, hint, m_chartType);
    m_xyAxisChart->setHintContent(hint);
    const CqRect after = m_lines->getReferenceLineRect();
    // Also covers the case of no band before and none after, so Cleared means that a highlight
    // really went away.
    if (after == before)
        return CqHighlightResult::Unchanged;
    return after == CqRect() ? CqHighlightResult::Cleared : CqHighlightResult::Highlighted;
}

CqHighlightResult CqLineChartDataView::clearHighlights()
{
    return m_lines->clearHighlights();
}

CqDoubleRect CqLineChartDataView::obtainHighlightRect()
{
    const CqRect band = translateRect(m_lines->getReferenceLineRect(), m_lines, this);
    // Tests the band before translation: an empty one moved by an offset of {12, 8} would no
    // longer equal CqRect() and would pass for a highlight.
    return m_lines->getReferenceLineRect() == CqRect() ? CqDoubleRect() : CqDoubleRect(band);
}

void CqLineChartDataView::styleHint(CqHintInfo& hint)
{
    constexpr int titleSize = 14;
    // Enlarges the title only while it has the default size, so another size set by the host
    // stays. A host that sets exactly the default gets 14 too.
    if (hint.titleProperty.font.fontSize == CqHintInfo(true).titleProperty.font.fontSize)
        hint.titleProperty.font.fontSize = titleSize;
}

CqObject* CqLineChartDataView::obtainHighlightedNode()
{
    const std::vector<CqLinePoint*> points = m_lines->obtainHighlightedPoints();
    // Several points can be highlighted in one category; the first stands for them, and null means
    // none.
    return points.empty() ? nullptr : points.front();
}

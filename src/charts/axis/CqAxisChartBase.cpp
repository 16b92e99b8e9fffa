/*
 * Makes the parts of a chart with axes from the structure that a derived class supplies, and keeps
 * them in four nested layers. `m_requireUpdateStructure` says whether they are due: `init` and the
 * starts of a layout and of a reload go to `_updateStructure`, which returns at once unless the
 * flag is up. Axes come first, with their scroll views and tick label views, then data views, then
 * titles, which are derived from the list of axes. The lists hold plain pointers to objects that
 * stand in the layers, so a list must not outlast what its layer holds. The queries search these
 * lists.
 */
#include "charts/axis/CqAxisChartBase.h"

#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "charts/axis/CqAxisChartLayer.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqChartFont.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>

namespace
{

CqAxisChartBaseLayer* createLayer(bool forwardsMoves, bool forwardsDrags)
{
    auto* const layer = new CqAxisChartBaseLayer;
    layer->setShouldForwardMouseMoveEvent(forwardsMoves);
    layer->setShouldForwardMouseDraggingEvent(forwardsDrags);
    return layer;
}

// Works on its own copy: what isn't set here stays as the caller passed it. For a title that is
// shown, the layout later puts the looks from its axis property in place of these.
CqTextProperty titleProperty(CqTextProperty property)
{
    property.font.fontName = cqChartFontName;
    property.font.fontSize = 18;
    property.font.isBold = false;
    property.textAlign = CqTextAlign::Center;
    property.textOption = CqTextOption::SingleLineEllipsis;
    property.color = cqCaptionColor;
    return property;
}

// Each comparison counts as 0 or 1: -7 gives 0 - 1 = -1, 0 gives 0 - 0 = 0, and 5 gives 1 - 0 = 1.
int sign(int value)
{
    return (value > 0) - (value < 0);
}

} // namespace

// The content layer forwards both moves and drags, because they pass through it on their way to
// the other three. Of these, titles get neither, axes get drags and data views get moves.
CqAxisChartBase::CqAxisChartBase(CqChartDataUser* dataUser)
    : CqChart(dataUser),
      m_contentLayer(createLayer(true, true)),
      m_titleLayer(createLayer(false, false)),
      m_axisLayer(createLayer(false, true)),
      m_dataViewLayer(createLayer(true, false))
{
    addChild(m_contentLayer, -1);
    m_contentLayer->addLayer(m_titleLayer);
    m_contentLayer->addLayer(m_dataViewLayer);
    m_contentLayer->addLayer(m_axisLayer); // over the data

    parts()
        .fixed(m_contentLayer, "m_contentLayer")
        .fixed(m_titleLayer, "m_titleLayer")
        .fixed(m_dataViewLayer, "m_dataViewLayer")
        .fixed(m_axisLayer, "m_axisLayer")
        .closed(m_titleLayer)
        .closed(m_dataViewLayer)
        .closed(m_axisLayer)
        .derived([this] {
            forgetParts(); // now: the read may take them out of their layers
            return std::vector<CqObject*>();
        })
        .wired([this] {
            // Axes and data views that the text has brought know nothing of this chart.
            for (CqAxisChartBaseLayer* layer : {m_titleLayer, m_axisLayer, m_dataViewLayer})
                layer->clearChildren();
            // A build before the read may have lowered the flag. Unless it is raised again, the
            // layers just emptied would stay empty.
            requestUpdateStructure();
        });
}

CqAxisChartBase::~CqAxisChartBase() = default;

// Text. The structure and its parts are made anew, never stored.

const CqFields<CqAxisChartBase>& CqAxisChartBase::fields()
{
    // Built once, at the first call. Writing and reading share this table, so that they agree on
    // the names.
    static const CqFields<CqAxisChartBase> rows{
        {"m_contentLayer", &CqAxisChartBase::m_contentLayer},
        {"m_titleLayer", &CqAxisChartBase::m_titleLayer},
        {"m_axisLayer", &CqAxisChartBase::m_axisLayer},
        {"m_dataViewLayer", &CqAxisChartBase::m_dataViewLayer},
    };
    return rows;
}

void CqAxisChartBase::customSerialize()
{
    CqChart::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqAxisChartBase::customSerializeTypeID()
{
    return "CqAxisChartBase";
}

std::string CqAxisChartBase::customSerializeVersion()
{
    return "1.0";
}

bool CqAxisChartBase::customDeserialize()
{
    const bool isComplete = CqChart::customDeserialize();
    // The own fields stand left of `&&`, so that they are read even where the base class has
    // reported an incomplete text.
    return fields().deserialize(*this, *this) && isComplete;
}

// Events.

bool CqAxisChartBase::customMouseMove(CqEvent event, bool& route)
{
    const bool needsRepaint = CqChart::customMouseMove(event, route);
    // Set after the base class has run, whose choice of route is overwritten; its answer about
    // repainting is kept.
    route = true;
    return needsRepaint;
}

bool CqAxisChartBase::customMouseLeave(CqEvent event, bool& route)
{
    const bool needsRepaint = CqChart::customMouseLeave(event, route);
    route = true;
    return needsRepaint;
}

// Unlike moves, drags and drops aren't shown to the base class: the chart passes them on and asks
// for no repaint of its own.
bool CqAxisChartBase::customMouseDragging(CqEvent, bool& route)
{
    route = true;
    return false;
}

bool CqAxisChartBase::customMouseDrop(CqEvent, bool& route)
{
    route = true;
    return false;
}

bool CqAxisChartBase::customMouseDragEnter(CqEvent, bool& route)
{
    route = true;
    return false;
}

bool CqAxisChartBase::customMouseDragOver(CqEvent, bool& route)
{
    route = true;
    return false;
}

bool CqAxisChartBase::customMouseDragLeave(CqEvent, bool& route)
{
    route = true;
    return false;
}

bool CqAxisChartBase::customKeyDown(CqEvent, bool& route)
{
    route = false;
    return false;
}

bool CqAxisChartBase::customKeyUp(CqEvent, bool& route)
{
    route = false;
    return false;
}

// Making the parts.

void CqAxisChartBase::init()
{
    // The flag starts raised, so the first build happens here at the latest call for it. The
    // constructor couldn't do it: `createStructure` is pure virtual, and the derived class doesn't
    // exist yet at that time.
    _updateStructure();
}

void CqAxisChartBase::beforeCustomLayout()
{
    _updateStructure();
}

void CqAxisChartBase::beforeReloadData()
{
    _updateStructure();
}

void CqAxisChartBase::beforeUpdateStructure() {}

void CqAxisChartBase::beforeCreateAxisComponents() {}

void CqAxisChartBase::afterCreateAxisComponents() {}

void CqAxisChartBase::beforeCreateDataViewLayers() {}

void CqAxisChartBase::afterCreateDataViewLayers() {}

void CqAxisChartBase::afterUpdateStructure() {}

// Makes nothing itself. It raises the flag, drops the lists and asks for a layout, whose first
// step then builds. Several requests in a row therefore cost one build.
void CqAxisChartBase::requestUpdateStructure()
{
    m_requireUpdateStructure = true;
    forgetParts(); // they stand in the layers until new ones are made
    setRequireToVerifyLayout(true);
}

/// Those that are made next scroll to where these were.
void CqAxisChartBase::forgetParts()
{
    // Must run while the axes still exist, for it reads their offsets. The first offset other than
    // 0 is kept. Say an axis stands at 240 when new parts are requested: 240 is noted and the
    // lists are emptied. The build calls this again, finds no axes and leaves the 240 for
    // `scrollToFormerOffset`.
    for (const AxisParts& parts : m_axes) {
        if (parts.scrollView && m_formerOffset == 0) // else it has had no layout to go there itself
            m_formerOffset = parts.axis->getOffset();
    }
    m_axisTitleLabels.clear();
    m_axes.clear();
    m_tickLabelViewCells.clear();
    m_dataViewLayerCells.clear();
    m_partsWithoutRoom.clear();
}

void CqAxisChartBase::_updateStructure()
{
    // Lowered before the work begins: a nested call from one of the hooks returns here, and a
    // request that a hook makes meanwhile raises the flag again for another build.
    if (!std::exchange(m_requireUpdateStructure, false))
        return;
    beforeUpdateStructure();
    // The chart owns the new structure from here on, and the former one is deleted. This comes
    // before the axes, because they are made from its list, and tick label views ask it for the
    // grid's size.
    m_structure.reset(createStructure());

    beforeCreateAxisComponents();
    // Before the layers are emptied, since the offsets are read from the axes in them.
    forgetParts();
    for (CqAxisChartBaseLayer* layer : {m_titleLayer, m_axisLayer, m_dataViewLayer})
        layer->clearChildren();
    for (const CqAxisChartGridAxisInfo& info : m_structure->obtainAxisVectorInGrid())
        createAxis(info);
    afterCreateAxisComponents();

    beforeCreateDataViewLayers();
    createDataViewLayers();
    afterCreateDataViewLayers();

    _updateAxisTitles();
    afterUpdateStructure();
    afterReloadData();
    reloadChartColors();
}

void CqAxisChartBase::createAxis(const CqAxisChartGridAxisInfo& info)
{
    // The direction comes from the signs of the differences between the grid points. From (1, 3)
    // to (1, 0) that is sign(0) = 0 across and sign(3 - 0) = 1 upward.
    auto* const axis = new CqAxis;
    axis->setDelegate(this);
    axis->setAxisProperty(info.axisProperty);
    // The grid's rows count downward, values upward.
    axis->setVectorNotation(sign(info.endPoint.x - info.startPoint.x),
                            sign(info.startPoint.y - info.endPoint.y));

    CqVirtualScrollView* scrollView = nullptr;
    if (info.hasScrollView) {
        scrollView = new CqVirtualScrollView;
        // Scrolling comes back to this chart, which looks the axis up by its scroll view in
        // `m_axes`. Until the entry is added below, such a call finds nothing and has no effect.
        scrollView->setDelegate(this);
        scrollView->setAlwaysShowScrollBar(true);
        scrollView->setRestrictMouseActionInClipArea(true);
        scrollView->setAutoJumpOut(true);
        m_axisLayer->addChild(scrollView);
    }
    // Added after its scroll view, as the last child, and so painted over it.
    m_axisLayer->addLayerToBack(axis);

    // A default rectangle as the cell means that the axis has no tick labels.
    const bool hasTickLabels = info.tickLabelCell != CqRect();
    // Axes that name the same cell share one view. It is made for the first of them and stays tied
    // to that one; the later ones just refer to it.
    if (hasTickLabels && !findTickLabelView(info.tickLabelCell))
        createTickLabelView(info, *axis);
    m_axes.push_back({axis, info.startPoint, info.endPoint,
                      hasTickLabels ? findTickLabelView(info.tickLabelCell) : nullptr, scrollView,
                      info.scrollViewCell});
}

CqAxisTickLabelView* CqAxisChartBase::findTickLabelView(CqRect cell) const
{
    // The whole rectangle has to match: cells that merely overlap get a view each.
    const auto found = std::ranges::find(m_tickLabelViewCells, cell, &TickLabelCell::cell);
    return found == m_tickLabelViewCells.end() ? nullptr : found->view;
}

void CqAxisChartBase::createTickLabelView(const CqAxisChartGridAxisInfo& info, CqAxis& axis)
{
    auto* const view = new CqAxisTickLabelView;
    m_axisLayer->addLayerToBack(view);
    view->setDelegate(this);
    view->setAxis(&axis);
    view->setPosition(info.tickLabelPosition);
    m_tickLabelViewCells.push_back({info.tickLabelCell, view});

    // The last label may need room beyond its tick, unless the grid ends there.
    const bool isLeftward = axis.getVectorNotationX() < 0;
    const bool isDownward = axis.getVectorNotationY() < 0;
    const CqRect cell = info.tickLabelCell;
    const bool endsAtBorder =
        isLeftward ? cell.x + cell.width == m_structure->obtainGridSize().width : isDownward && cell.y == 0;
    axis.setApplyExtralengthToTheEnd(!endsAtBorder);
}

void CqAxisChartBase::createDataViewLayers()
{
    for (const CqRect cell : m_structure->obtainGridCellForDataViews()) {
        // Rows come first here, so `y` stands before `x`: a cell at x = 2, y = 0 asks for row 0,
        // column 2. A cell that spans several columns or rows is asked for once, by its first
        // ones.
        CqAxisChartLayer* const layer = createDataViewLayerForGridCell(cell.y, cell.x);
        if (!layer)
            continue;
        m_dataViewLayer->addLayerToBack(layer);
        // The layout finds the cell of a layer in this list. A child of the data view layer
        // without an entry gets an empty rectangle and is hidden.
        m_dataViewLayerCells.push_back({layer, cell});
    }
    // Once all layers stand in place, because the views are gathered by walking down from
    // `m_dataViewLayer`, which also finds those nested in a cell's layer.
    for (CqAxisChartDataView* view : getAxisChartDataViews()) {
        view->init();
        view->reset();
    }
}

void CqAxisChartBase::_updateAxisTitles()
{
    m_titleLayer->clearChildren();
    m_axisTitleLabels.clear();
    for (const AxisParts& parts : m_axes) {
        CqAxisProperty* const property = parts.axis->getAxisProperty();
        // One title for each axis property, however many axes share it. The layout places it
        // beside the first of these axes.
        if (std::ranges::count(m_axisTitleLabels, property, &Title::property))
            continue;
        auto* const label = new CqChartLabel;
        label->setGround({}, cqCaptionColor);
        label->setRotateByTopLeft(false);
        label->setTextProperty(titleProperty(label->getTextProperty()));
        m_titleLayer->addChild(label);
        // Still without a text: the layout sets text, padding and size each time it shows the
        // title, so a changed title needs no new parts.
        m_axisTitleLabels.push_back({property, label});
    }
}

// Queries.

const CqAxisChartBase::AxisParts* CqAxisChartBase::findAxis(const CqAxis* axis) const
{
    // The result points into `m_axes` and ends as soon as that list grows or is cleared.
    const auto found = std::ranges::find(m_axes, axis, &AxisParts::axis);
    return found == m_axes.end() ? nullptr : &*found;
}

std::vector<CqAxis*> CqAxisChartBase::obtainAxesByAxisProperty(CqAxisProperty* property) const
{
    std::vector<CqAxis*> axes;
    for (const AxisParts& parts : m_axes) {
        // Compares addresses: two properties with equal settings are still different ones.
        if (parts.axis->getAxisProperty() == property)
            axes.push_back(parts.axis);
    }
    return axes;
}

CqAxisTickLabelView* CqAxisChartBase::obtainAxisTickLabelViewByAxis(CqAxis* axis) const
{
    const AxisParts* const parts = findAxis(axis);
    return parts ? parts->tickLabelView : nullptr;
}

std::vector<std::pair<CqAxis*, CqAxisTickLabelView*>> CqAxisChartBase::obtainAxesAndAxisTickLabelViews() const
{
    std::vector<std::pair<CqAxis*, CqAxisTickLabelView*>> pairs;
    for (const AxisParts& parts : m_axes)
        pairs.emplace_back(parts.axis, parts.tickLabelView);
    return pairs;
}

CqVirtualScrollView* CqAxisChartBase::obtainScrollView(CqAxis* axis) const
{
    const AxisParts* const parts = findAxis(axis);
    // Null has two meanings here: the axis isn't in this chart, or it doesn't scroll.
    return parts ? parts->scrollView : nullptr;
}

std::vector<CqVirtualScrollView*> CqAxisChartBase::obtainScrollViews() const
{
    std::vector<CqVirtualScrollView*> views;
    for (const AxisParts& parts : m_axes) {
        if (parts.scrollView)
            views.push_back(parts.scrollView);
    }
    return views;
}

namespace
{

// Goes depth first, in the order of the children, and doesn't look inside a data view that it has
// found. `depth` counts the levels still to be searched: with 5, the children of `layer` are the
// first level, a view on the fifth is found, and one on the sixth isn't.
void collectDataViews(CqAxisChartBaseLayer& layer, int depth, std::vector<CqAxisChartDataView*>& views)
{
    for (CqAxisChartBaseLayer* child : layer.getLayers()) {
        if (auto* const view = dynamic_cast<CqAxisChartDataView*>(child))
            views.push_back(view);
        else if (depth > 1)
            collectDataViews(*child, depth - 1, views);
    }
}

} // namespace

std::vector<CqAxisChartDataView*> CqAxisChartBase::getAxisChartDataViews() const
{
    constexpr int maxDepth = 5; // below the layer of all data views
    std::vector<CqAxisChartDataView*> views;
    collectDataViews(*m_dataViewLayer, maxDepth, views);
    return views;
}

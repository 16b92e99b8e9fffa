/*
 * Carries the behaviour that line-like chart kinds share, steered by the Kind that a subclass
 * passes in. createStructure() and createDataViewLayer() build the parts, and the views made there
 * are what obtainBindings() pairs with a chart type and a value axis. After each reload, the views
 * get the symbols that suit the axes in use. Legend and colours ask for the same types and counts,
 * so they follow the views.
 */
#include "charts/line/CqLineChartBase.h"

#include "chart/CqChartResetType.h"
#include "chart/CqDataCount.h"
#include "charts/axis/CqAxisChartDataSource.h"
#include "charts/axis/CqAxisChartLayer.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/line/CqLineBarChart.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLineChartReactions.h"
#include "charts/line/CqLineChartStructure.h"
#include "foundation/CqGeometry.h"
#include "serialization/CqFields.h"

namespace
{

constexpr int linkedHintDistance = 4; // pixels
// Stands in when the line settings hold no colours at all.
constexpr CqColor colorWithoutSeries{200, 200, 200, 1.0};

using enum CqAxisChartReaction;
/// Where lines share them with bars, those tell.
constexpr CqAxisChartSettingReaction dataReactions[] = {
    {"m_dataStyle", ChangeDataStyle},
    {"m_dataDensity", ChangeDataStyle},
};

} // namespace

// CqTwoAxisChart is constructed before CqLineChartDataUser, so its constructor may keep the
// pointer it gets here but not call through it.
CqLineChartBase::CqLineChartBase(const Kind& kind)
    : CqTwoAxisChart(static_cast<CqLineChartDataUser*>(this)),
      CqLineChartDataUser(this),
      m_kind(kind),
      m_lineProperty(std::make_unique<CqLineChartProperty>())
{
    listenTo(*m_lineProperty, cqLineChartReactions);
    listenTo(*m_lineProperty, dataReactions);
}

CqLineChartBase::~CqLineChartBase() = default;

// Text.

std::string CqLineChartBase::customSerializeVersion()
{
    return "1.1";
}

void CqLineChartBase::customSerializeChartProperties()
{
    CqTwoAxisChart::customSerializeChartProperties();
    serializeLineProperty(*m_lineProperty, m_kind.keys, m_kind.name);
}

bool CqLineChartBase::customDeserializeChartProperties()
{
    const bool isComplete = CqTwoAxisChart::customDeserializeChartProperties();
    // The call stands left of && so that the line settings are read even when the base could not
    // read all of its own.
    return deserializeLineProperty(*m_lineProperty, m_kind.keys, m_kind.name) && isComplete;
}

void CqLineChartBase::_customResetProperties(CqChartResetType type, CqChart* other)
{
    CqTwoAxisChart::_customResetProperties(type, other);
    auto* const source = dynamic_cast<CqLineChartBase*>(other);
    // Line settings pass only between charts with the same main type; from a line to an area chart
    // they stay behind.
    if (source && source->m_kind.type == m_kind.type)
        m_lineProperty->customResetProperties(type, source->m_lineProperty.get());
    // What the right axis measured there, the left one does here.
    auto* const lostBars = dynamic_cast<CqLineBarChart*>(other);
    // Only a full reset from a line-bar chart that has lost its bars goes on, and only if its
    // right axis says something about the lines. Otherwise the left axis keeps what the base gave
    // it.
    if (type != CqChartResetType::All || !lostBars || !lostBars->hasOnlyLinesOnTheRight())
        return;
    const CqAxisProperty& right = *lostBars->getSecondaryYAxisProperty();
    getYAxisProperty()->setTitleValue(right.getTitleValue());
    getYAxisProperty()->takeOverScale(right);
    getYAxisDataFormat()->copyFrom(lostBars->getSecondaryYAxisDataFormat());
    dataFormatUpdated(getYAxisDataFormat());
}

// Parts.

CqAxisChartStructure* CqLineChartBase::createStructure()
{
    auto* const structure = new CqLineChartStructure;
    setUpStructure(*structure);
    return structure;
}

void CqLineChartBase::setUpStructure(CqLineChartStructure& structure)
{
    structure.setIsXAxisReversed(getXAxisUserData()->m_settingFlag3);
    structure.setXAxisProperty(getXAxisProperty());
    // A null property stands for an axis whose chart type has no values. The structure keeps these
    // pointers, so a change in which types have values needs them set again.
    structure.setYAxisProperty(hasValues(m_kind.type) ? getYAxisProperty() : nullptr);
    structure.setSecondaryYAxisProperty(hasValues(m_kind.secondaryType) ? getSecondaryYAxisProperty()
                                                                        : nullptr);
}

CqLineChartDataView* CqLineChartBase::addDataView(CqAxisChartBaseLayer& layer,
                                                  CqAxisChartBaseLayer* highlightLayer, CqAxisChartType type)
{
    auto* const view = new CqLineChartDataView;
    // Type, highlight layer and settings are set before the view joins the layer; the pointers to
    // its axes follow once it is in there.
    view->setChartType(type);
    view->setHighlightLayer(highlightLayer);
    view->setLineChartProperty(m_lineProperty.get());
    layer.addLayer(view);
    updateAxisChartDataViewAxisRelatedPointers(view);
    return view;
}

CqAxisChartBaseLayer* CqLineChartBase::createDataViewLayer(std::size_t, std::size_t)
{
    auto* const layer = new CqAxisChartLayer;
    auto* const highlightLayer = new CqAxisChartBaseLayer;
    // The highlight layer goes in before the views and so lies beneath the lines. Both views get
    // the same one, by which CqLineChartDataView::obtainShownViews() knows that they belong
    // together.
    layer->addLayer(highlightLayer);
    m_dataView = addDataView(*layer, highlightLayer, m_kind.type);
    // Null without a secondary view, so that the member does not go on pointing to a view of an
    // earlier layer.
    m_secondaryDataView =
        hasSecondaryView() ? addDataView(*layer, highlightLayer, m_kind.secondaryType) : nullptr;
    return layer;
}

// Settings.

CqAxisProperty* CqLineChartBase::obtainStackingProperty(CqAxisProperty*)
{
    return getYAxisProperty();
}

// Data.

std::vector<CqTwoAxisChart::Binding> CqLineChartBase::obtainBindings()
{
    // A view may be null here: the second one where hasSecondaryView() is false, both before the
    // first layer is made.
    return {{m_dataView, m_kind.type, getYAxisProperty()},
            {m_secondaryDataView, m_kind.secondaryType, getSecondaryYAxisProperty()}};
}

void CqLineChartBase::reloadChartCacheData()
{
    CqTwoAxisChart::reloadChartCacheData();
    // The symbols come after the base's reload because usesBothAxes() depends on which types have
    // values. One type gaining or losing its values changes the symbol of the other as well.
    if (m_dataView)
        m_dataView->setLineSymbolStyle(usesBothAxes() ? m_kind.leftSymbol : m_kind.symbol);
    if (m_secondaryDataView)
        m_secondaryDataView->setLineSymbolStyle(usesBothAxes() ? m_kind.rightSymbol : m_kind.symbol);
}

bool CqLineChartBase::usesBothAxes()
{
    return hasSecondaryView() && hasValues(m_kind.type) && hasValues(m_kind.secondaryType);
}

std::size_t CqLineChartBase::obtainGroupingMode()
{
    // Zero without a provider or prepared data, which callers treat like data without groups.
    const CqAxisChartDataSource data(this);
    return data && getPreparedData() ? cqDataCount(data->obtainGroupCount(this)) : 0;
}

bool CqLineChartBase::obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths)
{
    // Takes exactly one grouping, whereas the text below is that of a group for any number above
    // zero.
    return obtainGroupPaths(obtainGroupingMode() == 1, paths);
}

bool CqLineChartBase::obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text)
{
    return obtainGroupOrCategoryText(obtainGroupingMode() != 0, path, text);
}

// Legend.

CqAxisChartLegendSection CqLineChartBase::obtainLegendSection(CqAxisChartType type, CqSymbolStyle symbol)
{
    const CqAxisChartDataSource data(this);
    CqAxisChartLegendSection section;
    section.type = type;
    section.count = obtainValueCount(type);
    section.symbolStyle = symbol;
    // The count is tested first, as at() throws for a type that has no entry.
    section.hasGroupNames = section.count > 0 && data && areLinesSplit(*data.provider());
    if (section.hasGroupNames)
        section.groups = getYAxisUserData()->m_valueIndexes.at(type);
    return section;
}

std::vector<CqAxisChartLegendSection> CqLineChartBase::obtainLegendSections()
{
    std::vector sections{
        obtainLegendSection(m_kind.type, usesBothAxes() ? m_kind.leftSymbol : m_kind.symbol)};
    if (hasSecondaryView())
        sections.push_back(
            obtainLegendSection(m_kind.secondaryType, usesBothAxes() ? m_kind.rightSymbol : m_kind.symbol));
    return sections;
}

CqColor CqLineChartBase::obtainSeriesColor(CqAxisChartType type, std::size_t index)
{
    const std::vector<CqColor> colors = m_lineProperty->getLineColorSeries();
    if (type == m_kind.secondaryType)
        index += obtainValueCount(m_kind.type);
    return colors.empty() ? colorWithoutSeries : colors[index % colors.size()];
}

// Highlights.

CqPoint CqLineChartBase::placeLinkedHint(CqDoubleRect rect, CqHintInfo& hint)
{
    // The hint starts from the middle of the highlighted area and opens to the right. For an area
    // at x 10, 6 wide, y 0 and 40 high, that is the point {13, 20}.
    hint.defaultDirection = CqPosition::Right;
    hint.offset = linkedHintDistance;
    return {cqRoundToInt(cqMidDoubleX(rect)), cqRoundToInt(cqMidDoubleY(rect))};
}

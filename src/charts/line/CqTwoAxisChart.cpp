#include "charts/line/CqTwoAxisChart.h"

#include "chart/CqChartResetType.h"
#include "charts/axis/CqAxisChartAxisCacheData.h"
#include "charts/axis/CqAxisChartBaseLayer.h"
#include "charts/axis/CqAxisChartDataUser.h"
#include "charts/axis/CqAxisChartStructure.h"
#include "charts/axis/CqAxisProperty.h"
#include "charts/axis/CqXYAxisGridLayer.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLineChartProperty.h"
#include "charts/line/CqLineLabels.h"
#include "charts/line/CqLines.h"
#include "foundation/CqAlive.h"
#include "foundation/CqGeometry.h"
#include "render/CqPaintConfig.h"
#include "scene/CqGround.h"
#include "serialization/CqFields.h"

#include <utility>

namespace
{

constexpr int hintDistance = 5; // pixels from the highlighted category

} // namespace

CqTwoAxisChart::CqTwoAxisChart(CqChartDataUser* dataUser)
    : CqXYAxisChart(dataUser), m_secondaryYAxisProperty(std::make_unique<CqAxisProperty>())
{
    m_secondaryYAxisProperty->setShowAxis(false);
    m_secondaryYAxisProperty->setShowGridLine(true);
    m_secondaryYAxisProperty->setShowTickLabels(true);
}

CqTwoAxisChart::~CqTwoAxisChart() = default;

// Text.

const CqFields<CqTwoAxisChart>& CqTwoAxisChart::fields()
{
    static const CqFields<CqTwoAxisChart> rows{
        {"m_secondaryYAxisDataFormat", &CqTwoAxisChart::m_secondaryYAxisDataFormat},
    };
    return rows;
}

void CqTwoAxisChart::customSerializeChartProperties()
{
    fields().serialize(*this, *this);
    customSerializeAxisProperty(m_secondaryYAxisProperty.get(), "_YAXIS_SECONDARY");
}

bool CqTwoAxisChart::customDeserializeChartProperties()
{
    customDeserializeAxisProperty(m_secondaryYAxisProperty.get(), "_YAXIS_SECONDARY");
    return fields().deserialize(*this, *this);
}

void CqTwoAxisChart::serializeLineProperty(const CqLineChartProperty& property,
                                           const CqFields<CqLineChartProperty>& keys, const std::string& name)
{
    // The setting that joins them can't say that neither is on.
    serializeBool("m_" + name + "ShowDataLabels", property.getShowDataLabels());
    serializeBool("m_" + name + "ShowDataLabelPercentages", property.getShowDataLabelPercentages());
    keys.serialize(*this, property);
}

bool CqTwoAxisChart::deserializeLineProperty(CqLineChartProperty& property,
                                             const CqFields<CqLineChartProperty>& keys,
                                             const std::string& name)
{
    // Texts without these two are complete.
    if (bool shows = false; deserializeBool("m_" + name + "ShowDataLabels", shows))
        property.setShowDataLabels(shows);
    if (bool shows = false; deserializeBool("m_" + name + "ShowDataLabelPercentages", shows))
        property.setShowDataLabelPercentages(shows);
    const bool isComplete = keys.deserialize(*this, property);
    deserializeHiddenLabels(property, "m_" + name);
    return isComplete;
}

void CqTwoAxisChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    CqXYAxisChart::_customResetProperties(type, other);
    auto* const source = dynamic_cast<CqTwoAxisChart*>(other);
    if (!source)
        return;
    m_secondaryYAxisProperty->customResetProperties(type, source->m_secondaryYAxisProperty.get());
    if (type != CqChartResetType::All)
        return;
    m_secondaryYAxisDataFormat.copyFrom(source->m_secondaryYAxisDataFormat);
    dataFormatUpdated(m_secondaryYAxisDataFormat);
}

// Axes.

CqAxisChart::AxisFormats CqTwoAxisChart::obtainAxisPropertiesWithLinkedDataFormats()
{
    AxisFormats axes = CqXYAxisChart::obtainAxisPropertiesWithLinkedDataFormats();
    axes.emplace(m_secondaryYAxisProperty.get(), m_secondaryYAxisDataFormat);
    return axes;
}

CqAxisChartBaseLayer* CqTwoAxisChart::createGridLayer(std::size_t row, std::size_t column)
{
    CqAxisChartBaseLayer* const layer = CqXYAxisChart::createGridLayer(row, column);
    const std::vector<CqAxis*> axes = obtainAxesByAxisProperty(m_secondaryYAxisProperty.get());
    if (auto* const grid = dynamic_cast<CqXYAxisGridLayer*>(layer); grid && !axes.empty()) {
        grid->setSecondaryYAxis(axes.front());
        grid->setSecondaryYAxisTickLabelView(obtainAxisTickLabelViewByAxis(axes.front()));
    }
    return layer;
}

// Data.

/// The parts stay where they suit the data: with them goes the highlight.
void CqTwoAxisChart::beforeReloadData()
{
    const std::unique_ptr<CqAxisChartStructure> wanted(createStructure());
    if (getStructure() && getStructure()->obtainAxisVectorInGrid() != wanted->obtainAxisVectorInGrid())
        requestUpdateStructure();
    CqXYAxisChart::beforeReloadData();
}

bool CqTwoAxisChart::hasValues(CqAxisChartType type) const
{
    CqAxisChartDataUser* const user = obtainPreparedUser();
    return user && user->obtainValueCount(type) > 0;
}

void CqTwoAxisChart::reloadChartCacheData()
{
    CqXYAxisChart::reloadChartCacheData();
    const CqAxisChartDataUser* const user = obtainPreparedUser();
    if (!user)
        return;
    // The base has filled the first of them from whatever values come first.
    for (CqAxisProperty* property : {getYAxisProperty(), getSecondaryYAxisProperty()})
        if (CqAxisChartAxisCacheData* const cache = obtainAxisCacheData(property))
            *cache = {};
    for (const auto& [view, type, valueAxis] : obtainBindings()) {
        if (!view)
            continue;
        view->setVisible(hasValues(type));
        updateAxisChartDataViewAxisRelatedPointers(view, hasValues(type) ? valueAxis : nullptr);
        CqAxisChartAxisCacheData* const cache = view->getYAxisCacheData();
        if (!cache)
            continue;
        loadCacheData(*cache, *user->getYAxisUserData(), type);
        cache->m_isContinuousAxis = true;
        cache->m_hasNumberData = true;
    }
}

// Layout.

void CqTwoAxisChart::layout()
{
    const CqAlive<CqObject> self = this;
    CqXYAxisChart::layout();
    if (!self || !getVisible())
        return;
    m_page = cqGroundOf(this);
    if (cqPlaceLineLabels(*this, getAxisChartDataViews(), getTitleLayer()->getChildren()))
        CqXYAxisChart::layout();
}

// Highlights.

/// False: there are none.
bool CqTwoAxisChart::showLineHighlights(bool show)
{
    bool hasAny = false;
    for (CqAxisChartDataView* view : getAxisChartDataViews())
        if (auto* const lines = dynamic_cast<CqLineChartDataView*>(view))
            hasAny |= lines->getLines()->showHighlights(show);
    if (hasAny)
        cqPlaceLineLabels(*this, getAxisChartDataViews(), getTitleLayer()->getChildren());
    return hasAny;
}

void CqTwoAxisChart::paint(CqPaintConfig* config, CqRect dirty)
{
    if (const CqColor page = cqGroundOf(this); std::exchange(m_page, page) != page)
        cqColorLineLabels(*this, getAxisChartDataViews());
    const bool hidesMarks = !config->isForWindow() && showLineHighlights(false);
    CqXYAxisChart::paint(config, dirty);
    if (hidesMarks)
        showLineHighlights(true);
}

void CqTwoAxisChart::showHint(CqEvent event)
{
    CqDoubleRect highlighted;
    for (CqAxisChartDataView* view : getAxisChartDataViews()) {
        if (!view->getVisible() || !dynamic_cast<CqLineChartDataView*>(view))
            continue;
        const CqPoint origin = translatePoint({0, 0}, view, this);
        highlighted = cqUnionDoubleRect(highlighted,
                                        cqOffsetDoubleRect(view->obtainHighlightRect(), origin.x, origin.y));
    }
    if (!cqIsEmptyDoubleRect(highlighted))
        event.setMousePoint(
            {cqTruncToInt(cqMidDoubleX(highlighted)) + hintDistance, event.getMousePoint().y});
    CqXYAxisChart::showHint(event);
}

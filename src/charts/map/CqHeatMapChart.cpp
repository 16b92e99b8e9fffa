#include "charts/map/CqHeatMapChart.h"

#include "chart/CqChartDataPath.h"
#include "chart/CqChartLabel.h"
#include "chart/CqProviderUse.h"
#include "charts/map/CqHeatMapColumnHeaderPanel.h"
#include "charts/map/CqHeatMapContentPanel.h"
#include "charts/map/CqHeatMapLabel.h"
#include "charts/map/CqHeatMapLegend.h"
#include "foundation/CqRounding.h"
#include "foundation/CqSide.h"
#include "render/CqTableTextRuler.h"
#include "scene/CqParts.h"
#include "scene/CqRetirement.h"
#include "serialization/CqFields.h"
#include "serialization/CqFiniteField.h"
#include "widgets/CqLegend.h"

#include <algorithm>

namespace
{

constexpr std::size_t mostLabels = 400; // rows, and columns: texts hold each cell
constexpr const char* positionKey = "m_horizontalHeaderPosition";
constexpr const char* otherKindsKey = "m_showLegendOfOtherKinds";

} // namespace

CqHeatMapChart::CqHeatMapChart()
    : CqHeatMapChartDataUser(this),
      CqPropertyAccessor(this),
      CqChartDataAction(this),
      m_rowDataFormat(this, [this] { setRequireToVerifyLayout(true); }),
      m_columnDataFormat(this, [this] { setRequireToVerifyLayout(true); }),
      m_valueDataFormat(this, [this] { setRequireToVerifyLayout(true); }),
      m_backgroundPanel(new CqHeatMapPanel),
      m_columnLabelPanel(new CqHeatMapColumnHeaderPanel),
      m_rowLabelPanel(new CqHeatMapPanel),
      m_contentPanel(new CqHeatMapContentPanel),
      m_rowTitle(new CqChartLabel),
      m_columnTitle(new CqChartLabel),
      m_legend(new CqHeatMapLegend),
      m_ruler(std::make_unique<CqTableTextRuler>())
{
    setDataUser(this);
    m_fontName = m_headerTitleFontName = m_rowTitleFontName = m_columnTitleFontName =
        CqTextProperty().font.fontName;
    addChild(m_backgroundPanel);
    m_backgroundPanel->addChild(m_columnLabelPanel);
    m_backgroundPanel->addChild(m_rowLabelPanel);
    m_backgroundPanel->addChild(m_contentPanel);
    addChild(m_rowTitle);
    addChild(m_columnTitle);
    for (CqChartLabel* title : {m_rowTitle, m_columnTitle})
        title->setGround({}, cqCaptionColor);
    m_chartLegend->setVisible(false);
    addChild(m_legend);
    setUsualLegendPosition(CqPosition::Bottom);
    m_legend->setLabelColor(m_chartLegendLabelColor);

    parts()
        .fixed(m_backgroundPanel, "m_backgroundPanel")
        .fixed(m_columnLabelPanel, "m_columnLabelPanel")
        .fixed(m_rowLabelPanel, "m_rowLabelPanel")
        .fixed(m_contentPanel, "m_contentPanel")
        .fixed(m_rowTitle, "m_rowTitle")
        .fixed(m_columnTitle, "m_columnTitle")
        .fixed(m_legend, "m_legend")
        .derived([this] {
            clearLabels();
            return std::vector<CqObject*>();
        })
        .wired([this] {
            adoptSavedCells();
            dropOtherThanLabels();
        });
}

CqHeatMapChart::~CqHeatMapChart() = default;

// Text.

const CqFields<CqHeatMapChart>& CqHeatMapChart::fields()
{
    // Who reads a property wants the end in force; a text keeps that it isn't set.
    static constexpr auto isForProperties = [](const CqHeatMapChart& chart) {
        return chart.getSerializeUseCase() == CqJsonObjectUseCase::Properties;
    };
    static const CqFields<CqHeatMapChart> rows{
        {"m_backgroundPanel", &CqHeatMapChart::m_backgroundPanel},
        {"m_columnLabelPanel", &CqHeatMapChart::m_columnLabelPanel},
        {"m_rowLabelPanel", &CqHeatMapChart::m_rowLabelPanel},
        {"m_contentPanel", &CqHeatMapChart::m_contentPanel},
        {"m_rowTitle", &CqHeatMapChart::m_rowTitle},
        {"m_columnTitle", &CqHeatMapChart::m_columnTitle},
        {"m_legend", &CqHeatMapChart::m_legend},
        {"m_customMinMaxValue", &CqHeatMapChart::m_customMinMaxValue},
        {"m_customMaxValue",
         [](const CqHeatMapChart& chart) {
             return isForProperties(chart) ? chart.obtainCustomMaxValue() : chart.m_customMaxValue;
         },
         cqSetFinite(&CqHeatMapChart::m_customMaxValue)},
        {"m_customMinValue",
         [](const CqHeatMapChart& chart) {
             return isForProperties(chart) ? chart.obtainCustomMinValue() : chart.m_customMinValue;
         },
         cqSetFinite(&CqHeatMapChart::m_customMinValue)},
        {"m_rowDataFormat", &CqHeatMapChart::m_rowDataFormat},
        {"m_columnDataFormat", &CqHeatMapChart::m_columnDataFormat},
        {"m_valueDataFormat", &CqHeatMapChart::m_valueDataFormat},
        {"m_fontName", &CqHeatMapChart::m_fontName},
        {"m_fontSize", &CqHeatMapChart::m_fontSize},
        {"m_fontColor", &CqHeatMapChart::m_fontColor},
        {"m_showHeaderTitle", &CqHeatMapChart::m_showHeaderTitle},
        {"m_headerTitleFontName", &CqHeatMapChart::m_headerTitleFontName},
        {"m_headerTitleSize", &CqHeatMapChart::m_headerTitleSize},
        {"m_headerTitleColor", &CqHeatMapChart::m_headerTitleColor},
        {"m_showValue", &CqHeatMapChart::m_showValue},
        {"m_isDiverging", &CqHeatMapChart::m_isDiverging},
        {"m_minColor", &CqHeatMapChart::m_minColor},
        {"m_centerColor", &CqHeatMapChart::m_centerColor},
        {"m_maxColor", &CqHeatMapChart::m_maxColor},
        {"m_showChartLegend", &CqHeatMapChart::m_showChartLegend, &CqHeatMapChart::setShowChartLegend},
        {"m_chartLegendPosition", &CqHeatMapChart::m_chartLegendPosition,
         &CqHeatMapChart::setChartLegendPosition},
        {"m_chartLegendLabelColor", &CqHeatMapChart::m_chartLegendLabelColor,
         &CqHeatMapChart::setLegendLabelColor},
        {"m_showRowTitle", &CqHeatMapChart::m_showRowTitle},
        {"m_rowTitleValue", &CqHeatMapChart::m_rowTitleValue},
        {"m_rowTitleFontName", &CqHeatMapChart::m_rowTitleFontName},
        {"m_rowTitleSize", &CqHeatMapChart::m_rowTitleSize},
        {"m_rowTitleColor", &CqHeatMapChart::m_rowTitleColor},
        {"m_showRowLabel", &CqHeatMapChart::m_showRowLabel},
        {"m_rowLabelColor", &CqHeatMapChart::m_rowLabelColor},
        {"m_showColumnTitle", &CqHeatMapChart::m_showColumnTitle},
        {"m_columnTitleValue", &CqHeatMapChart::m_columnTitleValue},
        {"m_columnTitleFontName", &CqHeatMapChart::m_columnTitleFontName},
        {"m_columnTitleSize", &CqHeatMapChart::m_columnTitleSize},
        {"m_columnTitleColor", &CqHeatMapChart::m_columnTitleColor},
        {"m_showColumnLabel", &CqHeatMapChart::m_showColumnLabel},
        {"m_columnLabelColor", &CqHeatMapChart::m_columnLabelColor},
    };
    return rows;
}

void CqHeatMapChart::customSerialize()
{
    CqChart::customSerialize();
    fields().serialize(*this, *this);
    serializeValue(positionKey, m_horizontalHeaderPosition);
    if (m_showLegendOfOtherKinds)
        serializeValue(otherKindsKey, *m_showLegendOfOtherKinds);
}

std::string CqHeatMapChart::customSerializeTypeID()
{
    return "CqHeatMapChart";
}

std::string CqHeatMapChart::customSerializeVersion()
{
    return "1.0";
}

/// Nearly every value shows through the layout, colours too.
bool CqHeatMapChart::customDeserialize()
{
    runAfterRead([this] { setRequireToVerifyLayout(true); });
    bool isComplete = CqChart::customDeserialize();
    isComplete &= fields().deserialize(*this, *this);
    if (hasDiedInRead())
        return false;
    deserializeValue(positionKey, m_horizontalHeaderPosition); // older texts are complete without it
    if (bool isShown = false; deserializeValue(otherKindsKey, isShown))
        m_showLegendOfOtherKinds = isShown;
    return isComplete;
}

// Data.

void CqHeatMapChart::clearLabels()
{
    m_columnLabelPanel->clearChildren();
    m_rowLabelPanel->clearChildren();
    m_contentPanel->clearChildren();
}

/// Layout fills the labels that a text has brought.
void CqHeatMapChart::dropOtherThanLabels()
{
    m_contentPanel->clearChildren();
    for (CqObject* panel :
         {static_cast<CqObject*>(m_columnLabelPanel), static_cast<CqObject*>(m_rowLabelPanel)})
        for (CqObject* child : std::vector<CqObject*>(panel->getChildren()))
            if (!dynamic_cast<CqHeatMapLabel*>(child))
                CqRetirement::retire(child);
}

/// Numbers and types stay with the provider: cells and names are taken over as they read, and the range from
/// the legend.
void CqHeatMapChart::adoptSavedCells()
{
    const CqSize cells = m_contentPanel->getCellCount();
    const bool isEmpty = cells.width <= 1 && cells.height <= 1 && m_contentPanel->getValueInfo().empty();
    if (CqProviderUse(this) || isEmpty)
        return;
    resetData();
    const auto adopt = [](std::vector<CqHeatMapLabelData>& labels, int count, auto obtainText) {
        labels.resize(std::clamp<std::size_t>(std::max(count, 0), 1, mostLabels));
        for (std::size_t i = 0; i < labels.size(); ++i)
            labels[i] = {.label = obtainText(i), .isNull = true};
    };
    adopt(m_columnData, cells.width, [this](std::size_t i) { return m_contentPanel->obtainHintTopInfo(i); });
    adopt(m_rowData, cells.height, [this](std::size_t i) { return m_contentPanel->obtainHintLeftInfo(i); });
    m_columnTitleText = m_contentPanel->getTopHeader();
    m_rowTitleText = m_contentPanel->getLeftHeader();
    m_valueTitleText = m_contentPanel->getValueHeader();
    m_minValueData = m_legend->getMinLabelValue();
    m_maxValueData = m_legend->getMaxLabelValue();
    m_isSaved = true;
}

void CqHeatMapChart::resetData()
{
    CqHeatMapChartDataUser::resetData();
    m_isSaved = false;
}

/// The first data set the range that the user can change from then on, unless an end of it is set already.
void CqHeatMapChart::customReloadData()
{
    clearLabels();
    if (m_customMaxValue != lowest || m_customMinValue != highest)
        return;
    m_customMaxValue = m_maxValueData;
    m_customMinValue = m_minValueData;
}

std::size_t CqHeatMapChart::obtainRowLabelCount() const
{
    return std::min(m_rowLabels.size(), mostLabels);
}

std::size_t CqHeatMapChart::obtainColumnLabelCount() const
{
    return std::min(m_columnLabels.size(), mostLabels);
}

std::string CqHeatMapChart::obtainRowLabelAtIndex(std::size_t index) const
{
    return index < m_rowLabels.size() ? m_rowLabels[index] : std::string();
}

std::string CqHeatMapChart::obtainColumnLabelAtIndex(std::size_t index) const
{
    return index < m_columnLabels.size() ? m_columnLabels[index] : std::string();
}

std::size_t CqHeatMapChart::obtainDataCountX() const
{
    return std::clamp<std::size_t>(m_columnData.size(), 1, mostLabels);
}

std::size_t CqHeatMapChart::obtainDataCountY() const
{
    return std::clamp<std::size_t>(m_rowData.size(), 1, mostLabels);
}

double CqHeatMapChart::obtainDataAtIndex(std::size_t x, std::size_t y) const
{
    const auto found = m_values.find({x, y});
    return found == m_values.end() ? lowest : found->second;
}

std::string CqHeatMapChart::obtainDataStringAtIndex(std::size_t x, std::size_t y) const
{
    const double value = obtainDataAtIndex(x, y);
    return isValue(value) ? m_valueDataFormat->formatNumber(value) : std::string();
}

// The colour scale.

CqColor CqHeatMapChart::obtainGradientColor(double value) const
{
    if (!isValue(value))
        return CqHeatMapContentPanel::emptyColor;
    const double min = obtainMinValue();
    const double max = obtainMaxValue();
    if (value <= min || min == max)
        return m_minColor;
    if (value >= max)
        return m_maxColor;
    return _obtainGradientColor(m_maxColor, m_centerColor, m_minColor, (value - min) / (max - min),
                                m_isDiverging);
}

CqColor CqHeatMapChart::_obtainGradientColor(CqColor high, CqColor center, CqColor low, double position,
                                             bool isDiverging)
{
    if (isDiverging && position == 0.5)
        return center;
    if (isDiverging) {
        (position < 0.5 ? high : low) = center;
        position = position < 0.5 ? 2.0 * position : 2.0 * (position - 0.5);
    }
    const auto mix = [position](int from, int to) { return from + cqFloorToInt((to - from) * position); };
    return {mix(low.R, high.R), mix(low.G, high.G), mix(low.B, high.B), (high.A - low.A) * position + low.A};
}

// Legend.

void CqHeatMapChart::setShowChartLegend(bool show)
{
    m_showChartLegend = show;
    m_showLegendOfOtherKinds.reset();
    setRequireToVerifyLayout(true);
}

void CqHeatMapChart::setChartLegendPosition(CqPosition position)
{
    m_chartLegendPosition = position;
    m_legend->setStyle(cqIsAboveOrBelow(position) ? CqArrangement::Horizontal : CqArrangement::Vertical);
    m_legend->setRequireToVerifyLayout(true);
    setRequireToVerifyLayout(true);
}

void CqHeatMapChart::setLegendLabelColor(CqColor color)
{
    m_chartLegendLabelColor = color;
    m_legend->setLabelColor(color);
}

void CqHeatMapChart::setChartLegendLabelColor(CqColor color)
{
    setLegendLabelColor(color);
    setRequireToVerifyLayout(true);
}

// Formats.

void CqHeatMapChart::setRowDataFormat(CqChartDataFormat* format)
{
    if (m_rowDataFormat.set(format))
        setRequireToVerifyLayout(true);
}

void CqHeatMapChart::setColumnDataFormat(CqChartDataFormat* format)
{
    if (m_columnDataFormat.set(format))
        setRequireToVerifyLayout(true);
}

void CqHeatMapChart::setValueDataFormat(CqChartDataFormat* format)
{
    if (m_valueDataFormat.set(format))
        setRequireToVerifyLayout(true);
}

// From another chart.

void CqHeatMapChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    m_chartLegend->setVisible(false); // that of other kinds shows
    const auto* const source = dynamic_cast<const CqHeatMapChart*>(other);
    m_showLegendOfOtherKinds = source ? source->m_showLegendOfOtherKinds : other->getShowLegendOfOtherKinds();
    if (!source)
        return;
    static const CqFields<CqHeatMapChart> looks = fields().without(
        {"m_customMinMaxValue", "m_customMaxValue", "m_customMinValue", "m_rowDataFormat",
         "m_columnDataFormat", "m_valueDataFormat", "m_rowTitleValue", "m_columnTitleValue"});
    looks.copy(*this, *source);
    m_horizontalHeaderPosition = source->m_horizontalHeaderPosition;
    if (type == CqChartResetType::All) {
        m_customMaxValue = m_maxValueData;
        m_customMinValue = m_minValueData;
        m_rowDataFormat.copyFrom(source->m_rowDataFormat);
        m_columnDataFormat.copyFrom(source->m_columnDataFormat);
        m_valueDataFormat.copyFrom(source->m_valueDataFormat);
    }
    setChartLegendPosition(source->m_chartLegendPosition);
}

#include "charts/pie/CqPie.h"

#include "chart/CqChartLabel.h"
#include "charts/pie/CqPieSegmentInfo.h"
#include "foundation/CqChartFont.h"
#include "foundation/CqColorModels.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <utility>

namespace
{

CqTextProperty labelProperty()
{
    CqTextProperty property;
    property.font = CqFont(cqChartFontName, 13);
    property.font.isBold = true;
    property.textOption = CqTextOption::SingleLineEllipsis;
    property.color = {255, 255, 255, 1.0};
    return property;
}

double lightnessOf(CqColor color)
{
    double hue, saturation, lightness;
    cqColorToHSL(color, hue, saturation, lightness);
    return lightness;
}

// Near the end of the scale a step takes only a part of what is left.

double lightened(double lightness)
{
    return lightness + 0.2 < 1.0 ? lightness + 0.2 : lightness + 0.3 * (1.0 - lightness);
}

double darkened(double lightness)
{
    return lightness - 0.2 > 0.0 ? lightness - 0.2 : lightness - 0.3 * lightness;
}

} // namespace

CqPie::CqPie()
    : CqHintDelegate(this),
      CqChartDataAction(this),
      m_categoryLabelTextProperty(labelProperty()),
      m_valueLabelTextProperty(labelProperty())
{
    parts().pool(m_categoryLabels, "m_categoryLabels").pool(m_valueLabels, "m_valueLabels");
}

CqPie::~CqPie()
{
    forgetHover();
    deleteSegmentInfos();
}

void CqPie::deleteSegmentInfos()
{
    for (CqPieSegmentInfo* slice : std::exchange(m_segmentInfos, {}))
        delete slice;
}

// Text.

const CqFields<CqPie>& CqPie::fields()
{
    static const CqFields<CqPie> rows{
        {"m_categoryLabelHeight", &CqPie::m_categoryLabelHeight},
        {"m_valueLabelHeight", &CqPie::m_valueLabelHeight},
        {"m_valueLabelsWidth", &CqPie::m_valueLabelsWidth},
        {"m_categoryLabelsWidth", &CqPie::m_categoryLabelsWidth},
        {"m_valuePercentageLabelsWidth", &CqPie::m_valuePercentageLabelsWidth},
        {"m_maxLeftSideCategoryLabelWidth", &CqPie::m_maxLeftSideCategoryLabelWidth},
        {"m_maxRightSideCategoryLabelWidth", &CqPie::m_maxRightSideCategoryLabelWidth},
        {"m_maxLeftSideValueLabelWidth", &CqPie::m_maxLeftSideValueLabelWidth},
        {"m_maxRightSideValueLabelWidth", &CqPie::m_maxRightSideValueLabelWidth},
        {"m_minLabelWidth", &CqPie::m_minLabelWidth},
        {"m_valueLabelExtraWidth", &CqPie::m_valueLabelExtraWidth},
        {"m_categoryLabelTextProperty", &CqPie::m_categoryLabelTextProperty},
        {"m_valueLabelTextProperty", &CqPie::m_valueLabelTextProperty},
        {"m_dataChanged", &CqPie::m_dataChanged},
        {"m_currentMouseOverSegmentIndex", &CqPie::m_currentMouseOverSegmentIndex},
        {"m_currentMouseDownSegmentIndex", &CqPie::m_currentMouseDownSegmentIndex},
        {"m_radiusOuter", &CqPie::m_radiusOuter},
        {"m_radiusInner", &CqPie::m_radiusInner},
        {"m_centerX", &CqPie::m_centerX},
        {"m_centerY", &CqPie::m_centerY},
        {"m_separatorDegree", &CqPie::m_separatorDegree},
        {"m_totalValue", &CqPie::m_totalValue},
        {"m_isDonut", &CqPie::m_isDonut},
        {"m_labels", &CqPie::m_labels, &CqPie::readLabels},
        {"m_values", &CqPie::m_values},
        {"m_groupIndexes", &CqPie::m_groupIndexes},
        {"m_labelIsNullList", &CqPie::m_labelIsNullList},
        {"m_labelIsEmptyList", &CqPie::m_labelIsEmptyList},
        {"m_colorSeries", &CqPie::m_colorSeries},
        {"m_showDataCategoryLabel", &CqPie::m_showDataCategoryLabel},
        {"m_showDataValueLabel", &CqPie::m_showDataValueLabel},
        {"m_showDataPercentageLabel", &CqPie::m_showDataPercentageLabel},
        {"m_showLabelInsideSlice", &CqPie::m_showLabelInsideSlice},
        {"m_showLegend", &CqPie::m_showLegend},
        {"m_containOthers", &CqPie::m_containOthers},
        {"m_othersColor", &CqPie::m_othersColor},
        {"m_otherLabelColor", &CqPie::m_otherLabelColor},
        {"m_showSliceSeparator", &CqPie::m_showSliceSeparator},
        {"m_abnormalLabelColors", &CqPie::m_abnormalLabelColors},
        {"m_defaultInnerLabelColor", &CqPie::m_defaultInnerLabelColor},
        {"m_defaultOuterCatalogLabelColor", &CqPie::m_defaultOuterCatalogLabelColor},
        {"m_defaultOuterValueLabelColor", &CqPie::m_defaultOuterValueLabelColor},
    };
    return rows;
}

void CqPie::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    serializeObjectList("m_segmentInfos", m_segmentInfos);
    serializeObjectWeakRefList("m_categoryLabels", m_categoryLabels);
    serializeObjectWeakRefList("m_valueLabels", m_valueLabels);
    fields().serialize(*this, *this);
}

std::string CqPie::customSerializeTypeID()
{
    return "CqPie";
}

bool CqPie::customDeserialize()
{
    deleteSegmentInfos();
    bool isComplete = CqChartSelectableObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    isComplete &= deserializeObjectList("m_segmentInfos", m_segmentInfos);
    isComplete &= parts().areNamed();
    isComplete &= fields().deserialize(*this, *this);
    m_wasRead = true;
    return isComplete;
}

/// A text has the labels as the provider gave them, without their type, and in the slices as they read.
void CqPie::readLabels(const std::vector<std::string>& labels)
{
    m_labels = labels;
    m_readLabelTexts.clear();
    if (m_dataChanged)
        return; // the slices are still those of earlier data
    for (const CqPieSegmentInfo* slice : m_segmentInfos)
        m_readLabelTexts.push_back(slice->getLabel());
}

// Data.

void CqPie::addLabel(const std::string& label, long long groupIndex, bool isNull, bool isEmpty)
{
    m_labels.push_back(label);
    m_groupIndexes.push_back(groupIndex);
    m_labelIsNullList.push_back(isNull);
    m_labelIsEmptyList.push_back(isEmpty);
    markDataChanged();
}

void CqPie::addValue(double value)
{
    m_values.push_back(value);
    markDataChanged();
}

void CqPie::clearLabelAndValue()
{
    m_labels.clear();
    m_readLabelTexts.clear();
    m_groupIndexes.clear();
    m_labelIsNullList.clear();
    m_labelIsEmptyList.clear();
    m_values.clear();
    markDataChanged();
    forgetHover();
}

/// The slice that a tooltip names is gone.
void CqPie::forgetHover()
{
    m_currentMouseOverSegmentIndex = -1;
    setOwnHintHidden();
}

// Colours.

void CqPie::setColorSeries(const std::vector<CqColor>& series)
{
    m_colorSeries = series;
    for (std::size_t i = 0; i < m_segmentInfos.size(); ++i)
        colorSlice(i);
}

void CqPie::colorSlice(std::size_t value)
{
    if (isOthers(value))
        m_segmentInfos[value]->setColor(m_othersColor);
    else if (!m_colorSeries.empty())
        m_segmentInfos[value]->setColor(m_colorSeries[value % m_colorSeries.size()]);
}

void CqPie::setDataLabelColor(CqColor color)
{
    m_categoryLabelTextProperty.color = color;
    invalidate();
    if (m_showLabelInsideSlice) {
        colorLabels(m_categoryLabels, color);
        colorLabels(m_valueLabels, color);
        return;
    }
    if (std::find(m_abnormalLabelColors.begin(), m_abnormalLabelColors.end(), color)
        != m_abnormalLabelColors.end())
        color = m_defaultOuterCatalogLabelColor;
    colorLabels(m_categoryLabels, color);
    colorLabels(m_valueLabels, obtainOuterValueLabelColor(color));
}

/// As far from the category's colour, and in the same direction, as the defaults are.
CqColor CqPie::obtainOuterValueLabelColor(CqColor categoryColor) const
{
    if (categoryColor == m_defaultOuterCatalogLabelColor)
        return m_defaultOuterValueLabelColor;
    double hue, saturation, lightness;
    cqColorToHSL(categoryColor, hue, saturation, lightness);
    const bool isLighter =
        lightnessOf(m_defaultOuterValueLabelColor) > lightnessOf(m_defaultOuterCatalogLabelColor);
    return cqHSLToColor(hue, saturation, isLighter ? lightened(lightness) : darkened(lightness));
}

/// The label of "Others" keeps a colour of its own.
void CqPie::colorLabels(const std::vector<CqChartLabel*>& labels, CqColor color) const
{
    for (CqChartLabel* label : labels) {
        CqTextProperty property = label->getTextProperty();
        property.color = m_containOthers && label == labels.back() ? m_defaultOuterValueLabelColor : color;
        label->setTextProperty(property);
    }
}

/*
 * Keeps what the host tells a pie: its data, its colours, and the text it is written to and read
 * from. Labels and values fill one row of data but are counted apart, and a change there marks
 * layout; the slices stay those of the last layout until then. Colours go another way and reach
 * existing slices or labels at once. Since a label in a slice lies on that slice's colour, new
 * slice colours also renew the grounds of the labels.
 */
#include "charts/pie/CqPie.h"

#include "chart/CqChartLabel.h"
#include "foundation/CqChartFont.h"
#include "foundation/CqColorModels.h"
#include "scene/CqParts.h"
#include "serialization/CqEntryLists.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <memory>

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
    // Can't pass 1: 0.5 becomes 0.7, while 0.9 takes 0.3 of the remaining 0.1 and becomes 0.93.
    return lightness + 0.2 < 1.0 ? lightness + 0.2 : lightness + 0.3 * (1.0 - lightness);
}

double darkened(double lightness)
{
    // Mirrors lightened towards 0: 0.5 becomes 0.3, 0.1 gives up 0.3 of itself and becomes 0.07,
    // and black stays black.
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
    // No tooltip may outlive the slice it names.
    forgetHover();
}

// Text.

const CqFields<CqPie>& CqPie::fields()
{
    static const CqEntryLists<Slice> widths{
        {"m_valueLabelsWidth", &Slice::valueWidth},
        {"m_categoryLabelsWidth", &Slice::categoryWidth},
        {"m_valuePercentageLabelsWidth", &Slice::percentageWidth},
    };
    static const CqEntryLists<Datum> data{
        {"m_labels", &Datum::label},
        {"m_values", &Datum::value},
        {"m_groupIndexes", &Datum::groupIndex},
        {"m_labelIsNullList", &Datum::isNull},
        {"m_labelIsEmptyList", &Datum::isEmpty},
    };
    static const CqFields<CqPie> rows{
        {"m_categoryLabels", &CqPie::m_categoryLabels},
        {"m_valueLabels", &CqPie::m_valueLabels},
        {"m_categoryLabelHeight", &CqPie::m_categoryLabelHeight},
        {"m_valueLabelHeight", &CqPie::m_valueLabelHeight},
        {&CqPie::m_slices, widths},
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
        {&CqPie::m_data, data},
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
    // Just the CqPieSegmentInfo part of a slice goes out as an object; the widths of its texts go
    // with the rows of fields().
    std::vector<CqPieSegmentInfo*> slices;
    for (Slice& slice : m_slices)
        slices.push_back(&slice);
    serializeObjectList("m_segmentInfos", slices);
    fields().serialize(*this, *this);
}

std::string CqPie::customSerializeTypeID()
{
    return "CqPie";
}

bool CqPie::customDeserialize()
{
    // Slices from before must not remain when the read breaks off early.
    m_slices.clear();
    bool isComplete = CqChartSelectableObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    isComplete &= fields().deserialize(*this, *this);
    // Data are read with label and value together, so both counts stand at their end. After a text
    // with 5 data, the next addLabel and the next addValue both land in the sixth.
    m_labelCount = m_valueCount = m_data.size();
    m_wasRead = true;
    // readSlices stands first, so that an incomplete earlier part can't short-circuit it away.
    return readSlices() && isComplete;
}

/// Data have their labels as the provider gave them, without their type, and slices as they read.
bool CqPie::readSlices()
{
    std::vector<CqPieSegmentInfo*> slices;
    const bool isComplete = deserializeObjectList("m_segmentInfos", slices);
    if (hasDiedInRead())
        return false;
    // Slices that are kept here still have the widths that the rows put there; the assignment
    // below replaces only their base part.
    m_slices.resize(slices.size());
    for (std::size_t i = 0; i < slices.size(); ++i) {
        const std::unique_ptr<CqPieSegmentInfo> slice(slices[i]);
        m_slices[i].CqPieSegmentInfo::operator=(*slice);
        if (!m_dataChanged && i < m_data.size()) // else they are those of earlier data
            m_data[i].readText = slice->getLabel();
    }
    return isComplete;
}

// Data.

/// Labels and values come in calls of their own, and find their datum by their number.
CqPie::Datum& CqPie::obtainNext(std::size_t& count)
{
    // The count is m_labelCount or m_valueCount, and whichever call comes first makes the datum.
    // From empty, addLabel finds 0 equal to 0 and appends; addValue then finds 0 against a size of
    // 1 and fills the same datum. Neither count can pass the size, which the indexing here and in
    // obtainList relies on. The reference holds until the next append.
    if (count == m_data.size())
        m_data.emplace_back();
    markDataChanged();
    return m_data[count++];
}

void CqPie::addLabel(const std::string& label, long long groupIndex, bool isNull, bool isEmpty)
{
    Datum& datum = obtainNext(m_labelCount);
    datum.label = label;
    datum.groupIndex = groupIndex;
    datum.isNull = isNull;
    datum.isEmpty = isEmpty;
}

void CqPie::addValue(double value)
{
    obtainNext(m_valueCount).value = value;
}

void CqPie::clearLabelAndValue()
{
    m_data.clear();
    // The counts have to fall with the data, or obtainNext would index past their end.
    m_labelCount = m_valueCount = 0;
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
    for (std::size_t i = 0; i < m_slices.size(); ++i)
        colorSlice(i);
    updateGrounds();
}

void CqPie::colorSlice(std::size_t index)
{
    // Tested first, so that "Others" keeps its colour whatever the series. The rest take the
    // series in turn: with 3 colours, index 3 gets the first again. The test for an empty series
    // also prevents a remainder by 0.
    if (isOthers(index))
        m_slices[index].setColor(m_othersColor);
    else if (!m_colorSeries.empty())
        m_slices[index].setColor(m_colorSeries[index % m_colorSeries.size()]);
}

void CqPie::setDataLabelColor(CqColor color)
{
    // Stored as asked for, before any replacement below, so that CqPieChart can read it and set it
    // again once other settings have changed.
    m_categoryLabelTextProperty.color = color;
    invalidate();
    // Also true when the last layout found no room beside the pie, whatever the setting says.
    if (areLabelsInside()) {
        colorLabels(m_categoryLabels, color);
        colorLabels(m_valueLabels, color);
        return;
    }
    // At first the list holds innerColor alone: white labels beside the pie become
    // m_defaultOuterCatalogLabelColor, and their values then get the matching default through the
    // first test in obtainOuterValueLabelColor.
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
    // The defaults decide just the direction; the step is that of lightened or darkened. Defaults
    // of equal lightness lead to darker.
    const bool isLighter =
        lightnessOf(m_defaultOuterValueLabelColor) > lightnessOf(m_defaultOuterCatalogLabelColor);
    return cqHSLToColor(hue, saturation, isLighter ? lightened(lightness) : darkened(lightness));
}

/// The label of "Others" keeps a colour of its own.
void CqPie::colorLabels(const std::vector<CqChartLabel*>& labels, CqColor color) const
{
    for (CqChartLabel* label : labels) {
        CqTextProperty property = label->getTextProperty();
        // An empty list never gets here, so back() has an element. "Others" takes this colour for
        // its name and its figures, in a slice too.
        property.color = m_containOthers && label == labels.back() ? m_defaultOuterValueLabelColor : color;
        label->setTextProperty(property);
    }
}

/// Labels lie on their slice or on the page.
void CqPie::updateGrounds()
{
    const bool isInside = areLabelsInside();
    for (std::size_t i = 0; i < m_slices.size(); ++i) {
        const Slice& slice = m_slices[i];
        // Null while the slice shows no label. The value label is used below without a test of its
        // own, so both pointers have to be set and cleared together.
        if (!slice.categoryLabel)
            continue;
        const CqColor ground = isInside ? slice.getColor() : CqColor();
        const CqColor name = isInside ? innerColor : cqCaptionColor;
        const CqColor figure = isInside ? innerColor : outerFigureColor;
        slice.categoryLabel->setGround(ground, isOthers(i) ? outerFigureColor : name);
        slice.valueLabel->setGround(ground, isOthers(i) ? outerFigureColor : figure);
    }
}

/*
 * Lays out the pie: turns data into slices, chooses the circle and gives the labels their texts
 * and places. Each step uses what earlier ones left in the members: texts are measured along with
 * the slices, their widths per side set the border, the border sets the circle, and only then can
 * labels be placed. The flags for changed data and formats decide how much is measured again, and
 * are cleared at the end.
 */
#include "chart/CqChartDataFormat.h"
#include "chart/CqChartLabel.h"
#include "chart/CqChartLinkedAction.h"
#include "chart/CqChartValueText.h"
#include "charts/pie/CqPie.h"
#include "charts/pie/CqPieAngle.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "render/CqLayoutHelper.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{

constexpr double smallestValue = 1e-8;    // what isn't above it has no slice
constexpr double separatorDegree = 0.15;  // half the width of a separator
constexpr double holeRadius = 0.6;        // of a donut's radius
constexpr double largestLabelShare = 0.2; // of the width, for the names of one side
constexpr double smallestPieShare = 0.25; // of the smaller side of its room, beside labels

// Also refuses negative values, NaN and infinity; a single infinite value would make the total
// infinite and leave no usable share for the others.
bool hasSlice(double value)
{
    return value > smallestValue && std::isfinite(value);
}

double widthOf(const std::string& text, const CqTextProperty& property)
{
    return cqSharedLayoutHelper().getTextSize(text, property).width;
}

} // namespace

void CqPie::customLayout()
{
    const CqRect content = getContentRect();
    // Returns with the change flags still set, so the next layout that has room does the work they
    // ask for.
    if (cqIsEmptyRect(content)) {
        for (CqObject* label : getChildren())
            label->setVisible(false); // would stand beside the pie
        m_radiusOuter = 0.0;          // or the pointer would still find its slices
        return;
    }
    if (std::exchange(m_wasRead, false))
        m_dataChanged = true;
    if (m_dataChanged)
        forgetData();
    measureFixedTexts();
    updateSlices();
    updateSideWidths();
    // Has to be read before chooseLabels, which may move the labels into the slices or out again;
    // the text colour is set anew when that happens.
    const bool wereInside = areLabelsInside();
    chooseLabels(content);
    invalidate();

    if (m_dataChanged)
        createLabels();
    updateLabels();
    if (areLabelsOutside())
        resolveOverlaps();
    if (m_dataChanged || wereInside != areLabelsInside())
        setDataLabelColor(m_categoryLabelTextProperty.color);
    updateGrounds();
    // Cleared last, because the steps above read them to tell what to create or measure again.
    m_dataChanged = false;
    m_labelDataFormatUpdated = false;
    m_valueDataFormatUpdated = false;
    registerMenu();
}

bool CqPie::areLabelsOutside() const
{
    return !areLabelsInside() && (m_showDataCategoryLabel || showsValueLabel());
}

// The two lists and the slices hold pointers to the labels among the children, so all of them go
// together. A total of 0 makes updateSlices sum the values again.
void CqPie::forgetData()
{
    clearChildren();
    m_categoryLabels.clear();
    m_valueLabels.clear();
    m_slices.clear();
    m_totalValue = 0.0;
}

void CqPie::measureFixedTexts()
{
    // Measured once and then kept, even when the data changes; 0 means not measured yet.
    if (m_spaceWidth == 0)
        m_spaceWidth = cqCeilToInt(widthOf("   ", m_categoryLabelTextProperty));
    if (!m_dataChanged)
        return;
    m_categoryLabelHeight = cqLineHeight(m_categoryLabelTextProperty);
    m_valueLabelHeight = m_valueLabelTextProperty == m_categoryLabelTextProperty
        ? m_categoryLabelHeight
        : cqLineHeight(m_valueLabelTextProperty);
    m_minLabelWidth = widthOf("WW", m_categoryLabelTextProperty);
    // The characters that obtainFigures puts around a percentage that follows a value.
    m_valueLabelExtraWidth = widthOf(" ()", m_valueLabelTextProperty);
}

// Slices.

void CqPie::updateSlices()
{
    // Values without a slice add nothing: 1, 3 and -2 give a total of 4, and so 90, 270 and 0
    // degrees.
    if (m_totalValue == 0.0)
        for (const Datum& datum : m_data)
            m_totalValue += hasSlice(datum.value) ? datum.value : 0.0;
    m_slices.resize(m_data.size());

    int shown = 0;
    double startDegree = 0.0;
    for (std::size_t i = 0; i < m_data.size(); ++i) {
        const double value = m_data[i].value;
        Slice& slice = m_slices[i];
        if (m_dataChanged || m_labelDataFormatUpdated) // for the legend of a saved pie, also without a slice
            slice.setLabel(obtainCategoryText(i));
        // When no value has a slice, the total stays 0; asking hasSlice first avoids dividing by
        // it.
        const double degree = hasSlice(value) ? value / m_totalValue * 360.0 : 0.0;
        if (degree <= 0.0)
            continue;
        slice.setStartDegree(startDegree);
        slice.setDegree(degree);
        slice.line.clear();
        colorSlice(i);
        updateTexts(slice, value);
        startDegree += degree;
        ++shown;
    }
    // A lone slice fills the circle and has no neighbour to be separated from.
    m_separatorDegree = shown > 1 ? separatorDegree : 0.0;
}

/// Measures only what has changed: it is most of a layout's work.
void CqPie::updateTexts(Slice& slice, double value)
{
    if (m_dataChanged || m_labelDataFormatUpdated)
        slice.categoryWidth = widthOf(slice.getLabel(), m_categoryLabelTextProperty);
    if (m_dataChanged || m_valueDataFormatUpdated) {
        slice.setValue(obtainValueText(value));
        slice.valueWidth = widthOf(slice.getValue(), m_valueLabelTextProperty);
        slice.setPercentage(obtainPercentageText(value));
        slice.percentageWidth = widthOf(slice.getPercentage(), m_valueLabelTextProperty);
    }
}

std::string CqPie::obtainCategoryText(std::size_t index) const
{
    if (index >= m_data.size())
        return {};
    const Datum& datum = m_data[index];
    // A text that was read wins over the format. The label of the others, of null and of empty
    // data is used as it is, since the format is meant for real names.
    if (!datum.readText.empty())
        return datum.readText;
    if (!m_labelDataFormat || isOthers(index) || datum.isNull || datum.isEmpty)
        return datum.label;
    return cqChartNameText(*m_labelDataFormat, datum.label, m_labelDataType, m_labelAggregateType);
}

std::string CqPie::obtainValueText(double value) const
{
    return m_valueDataFormat ? m_valueDataFormat->formatNumber(value) : cqDoubleToString(value, 6);
}

std::string CqPie::obtainPercentageText(double value) const
{
    // Rounded to one decimal before the decimals are chosen: 1 of 3 gives 33.3 with one decimal,
    // while a share of 24.96 becomes 25 and has none. The total isn't 0 here, as only values with
    // a slice get this far.
    const double percentage = std::round(value / m_totalValue * 1000.0) / 10.0;
    const int decimals = std::floor(percentage) == percentage ? 0 : 1;
    return cqPercentageText(percentage, decimals, m_valueDataFormat);
}

// The room that labels need.

double CqPie::obtainValueLabelWidth(const Slice& slice) const
{
    return (m_showDataValueLabel ? slice.valueWidth : 0.0)
        + (m_showDataPercentageLabel ? slice.percentageWidth : 0.0)
        + (m_showDataValueLabel && m_showDataPercentageLabel ? m_valueLabelExtraWidth : 0.0);
}

/// Without the percentage, unless that stands alone.
double CqPie::obtainShortestFigures(const Slice& slice) const
{
    return m_showDataValueLabel ? slice.valueWidth : slice.percentageWidth;
}

/// As much as the room takes: a shortened figure would be a wrong one. The percentage gives way first.
std::string CqPie::obtainFigures(const Slice& slice, int room) const
{
    if (obtainShortestFigures(slice) > room)
        return {};
    if (!m_showDataValueLabel)
        return slice.getPercentage();
    // With a value of 40, a percentage of 30 and 10 for the characters between, a room of 80 takes
    // both, 79 only the value and 39 nothing.
    const bool hasPercentage = m_showDataPercentageLabel && obtainValueLabelWidth(slice) <= room;
    return hasPercentage ? slice.getValue() + " (" + slice.getPercentage() + ")" : slice.getValue();
}

// The maxima start from 0 in each layout, and obtainBorder reads them, so this has to run before
// chooseLabels.
void CqPie::updateSideWidths()
{
    m_maxLeftSideCategoryLabelWidth = m_maxRightSideCategoryLabelWidth = 0.0;
    m_maxLeftSideValueLabelWidth = m_maxRightSideValueLabelWidth = 0.0;
    for (const Slice& slice : m_slices) {
        if (!slice.isShown())
            continue;
        const bool isLeft = slice.isLeft();
        double& category = isLeft ? m_maxLeftSideCategoryLabelWidth : m_maxRightSideCategoryLabelWidth;
        double& figures = isLeft ? m_maxLeftSideValueLabelWidth : m_maxRightSideValueLabelWidth;
        category = std::max(category, slice.categoryWidth);
        // With both, whatever is shown: so the pie keeps its size when one is switched off.
        figures = std::max(figures, slice.valueWidth + slice.percentageWidth + m_valueLabelExtraWidth);
    }
}

/// Of the widest one on a side.
int CqPie::obtainFigureWidth(bool isLeft) const
{
    double widest = 0.0;
    for (const Slice& slice : m_slices)
        if (slice.isShown() && slice.isLeft() == isLeft)
            widest = std::max(widest, obtainShortestFigures(slice));
    // Rounded up, or the widest figure would lack a fraction of a pixel and obtainFigures would
    // drop it.
    return cqCeilToInt(widest);
}

/// Names may be shortened, figures may not.
CqPie::Border CqPie::obtainBorder(CqRect content) const
{
    if (!areLabelsOutside())
        return {};
    const auto sideWidth = [&](double category, double figures, int shortest) {
        const double width =
            std::max(m_showDataCategoryLabel ? category : 0.0, showsValueLabel() ? figures : 0.0);
        // In a content 500 wide, a side gets at most 100, so a name of 150 has to be shortened; if
        // its figures need 120, the side gets 120.
        return std::max(cqFloorToInt(std::min(width, content.width * largestLabelShare)), shortest);
    };
    const int path = std::max(cqFloorToInt(m_labelPathLength), 0);
    Border border;
    if (showsValueLabel()) {
        border.leftFigures = obtainFigureWidth(true);
        border.rightFigures = obtainFigureWidth(false);
    }
    border.horizontal = path + std::max(cqFloorToInt(m_labelPathLength2), 0);
    border.vertical = path + cqCeilToInt(obtainLabelHeight());
    border.left =
        sideWidth(m_maxLeftSideCategoryLabelWidth, m_maxLeftSideValueLabelWidth, border.leftFigures);
    border.right =
        sideWidth(m_maxRightSideCategoryLabelWidth, m_maxRightSideValueLabelWidth, border.rightFigures);
    return border;
}

double CqPie::obtainLabelHeight() const
{
    return (m_showDataCategoryLabel ? m_categoryLabelHeight : 0.0)
        + (showsValueLabel() ? m_valueLabelHeight : 0.0);
}

// Takes the largest circle that fits within the border; a border larger than the content gives a
// radius of 0, not a negative one.
void CqPie::updateCircle(CqRect content)
{
    const Border border = obtainBorder(content);
    const int width = std::max(content.width - 2 * border.horizontal - border.right - border.left, 0);
    const int height = std::max(content.height - 2 * border.vertical, 0);
    m_radiusOuter = std::min(width, height) * 0.5;
    m_radiusInner = m_isDonut ? m_radiusOuter * holeRadius : 0.0;
    const double reach = m_radiusOuter + border.horizontal;
    // If the width limits the pie, it stands midway between the room for the labels of both sides.
    // If the height does, there is width to spare, and the pie stays in the middle of the content
    // unless figures on one side need it to shift. The bounds can't cross, as std::clamp requires:
    // width is then larger than the diameter, and each side is at least as wide as its figures.
    m_centerX = width <= height
        ? content.x + border.left + (content.width - border.right - border.left) * 0.5
        : std::clamp(content.x + content.width * 0.5, content.x + border.leftFigures + reach,
                     cqMaxX(content) - border.rightFigures - reach);
    m_centerY = content.y + content.height * 0.5;
}

/// What stands beside the pie must leave enough of it. Else the figures go first, and names go into the slices, where
/// each finds its own room, and so does each figure.
void CqPie::chooseLabels(CqRect content)
{
    // Each call also sets the circle, from the flags as they are at that moment. In a content of
    // 400 by 300, a diameter below 75 is too small.
    const auto isTooSmall = [&] {
        updateCircle(content);
        return 2.0 * m_radiusOuter < smallestPieShare * std::min(content.width, content.height);
    };
    // Starts from the full set each time, so labels return beside the pie once there is room
    // again.
    m_hasRoomBeside = m_hasRoomForFigures = true;
    if (!isTooSmall())
        return;
    // Figures give way only to names; without names there is nothing to gain, and the second try
    // fails like the first.
    m_hasRoomForFigures = !m_showDataCategoryLabel;
    m_hasRoomBeside = !isTooSmall();
    // Once the labels are inside, the figures no longer take room beside the pie and may come
    // back. The circle must then be set again, as the last try used the old flags.
    m_hasRoomForFigures |= !m_hasRoomBeside;
    updateCircle(content);
}

// Labels.

void CqPie::createLabels()
{
    const auto create = [this](std::vector<CqChartLabel*>& labels, const CqTextProperty& property) {
        auto* const label = new CqChartLabel;
        label->setTextProperty(property);
        label->getTextProperty().textAlign = CqTextAlign::Center;
        addChild(label);
        labels.push_back(label);
        return label;
    };
    // Both labels are made, whatever is shown, so that switching one on later needs no new data
    // and updateLabels can rely on both pointers.
    for (Slice& slice : m_slices) {
        if (!slice.isShown())
            continue;
        slice.categoryLabel = create(m_categoryLabels, m_categoryLabelTextProperty);
        slice.valueLabel = create(m_valueLabels, m_valueLabelTextProperty);
    }
}

void CqPie::updateLabels()
{
    for (const Slice& slice : m_slices) {
        if (!slice.isShown())
            continue;
        SliceLabels place{m_showDataCategoryLabel, showsValueLabel(), slice.categoryWidth,
                          obtainValueLabelWidth(slice)};
        place.categoryHeight = place.showCategory ? cqFloorToInt(m_categoryLabelHeight) : 0;
        place.valueHeight = place.showValue ? cqFloorToInt(m_valueLabelHeight) : 0;
        if (areLabelsInside())
            placeInside(slice, place);
        else
            placeOutside(slice, place);
        showLabel(*slice.categoryLabel, slice.getLabel(), place.categoryRect, place.showCategory);
        // Needs the final rectangle, as its width decides which figures fit.
        showLabel(*slice.valueLabel, obtainFigures(slice, place.valueRect.width), place.valueRect,
                  place.showValue);
    }
}

void CqPie::showLabel(CqChartLabel& label, const std::string& text, CqRect rect, bool show)
{
    label.setText(text);
    label.setRect(rect);
    label.setVisible(show);
}

void CqPie::registerMenu()
{
    // A parent of another type gives null, and the pie then goes without this menu.
    auto* const chart = dynamic_cast<CqChartLinkedAction*>(getParent());
    if (CqChartDataUser* const user = chart ? chart->obtainDataUser() : nullptr)
        registerRightClickMenu(user, {});
}

/// Rounded away from the centre.
CqPoint CqPie::obtainPointOutward(double radius, double degree) const
{
    // Degrees run clockwise from 12 o'clock while y grows downwards, so each quarter has its own
    // signs and rounding. With the centre at 100.5, 100.5 and a radius of 10, 30 degrees give
    // 105.5 and 91.84, rounded to 106 and 91.
    if (degree <= 90.0) {
        const double angle = cqPieRadians(90.0 - degree);
        return {cqCeilToInt(m_centerX + std::cos(angle) * radius),
                cqFloorToInt(m_centerY - std::sin(angle) * radius)};
    }
    if (degree <= 180.0) {
        const double angle = cqPieRadians(degree - 90.0);
        return {cqCeilToInt(m_centerX + std::cos(angle) * radius),
                cqCeilToInt(m_centerY + std::sin(angle) * radius)};
    }
    // The angle is now measured from 6 o'clock, which is why sine and cosine change places: 210
    // degrees give 95.5 and 109.16, rounded to 95 and 110.
    if (degree <= 270.0) {
        const double angle = cqPieRadians(degree - 180.0);
        return {cqFloorToInt(m_centerX - std::sin(angle) * radius),
                cqCeilToInt(m_centerY + std::cos(angle) * radius)};
    }
    const double angle = cqPieRadians(degree - 270.0);
    return {cqFloorToInt(m_centerX - std::cos(angle) * radius),
            cqFloorToInt(m_centerY - std::sin(angle) * radius)};
}

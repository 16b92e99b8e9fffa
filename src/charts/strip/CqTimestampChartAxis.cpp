/*
 * Lays out and paints one chart axis: a range of values is mapped to pixels, a band of the node is
 * set aside for labels, and a label is placed at its value. An update measures the band, the range
 * and the pixels per unit, and the layout begins with one, since the plot is what the band leaves
 * over. Layout then decides whether the labels turn, places them and hides those that would be
 * covered. Painting and hit tests measure nothing themselves and rely on what the last layout or
 * update stored. Labels are children, matched with texts and values by index alone.
 */
#include "charts/strip/CqTimestampChartAxis.h"

#include "chart/CqChartLabel.h"
#include "foundation/CqAngle.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqSide.h"
#include "foundation/CqText.h"
#include "foundation/CqTolerance.h"
#include "render/CqDigits.h"
#include "render/CqLayoutHelper.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <optional>

namespace
{

// Measuring, layout and the spacing of turned labels share this angle. With different ones the
// band would not fit the labels in it.
constexpr double turnedDegree = 45.0;

// `side` picks width or height, so one loop serves upright and horizontal axes. An empty list
// gives 0.
double highestOf(const std::vector<CqDoubleSize>& sizes, double CqDoubleSize::*side)
{
    double highest = 0.0;
    for (const CqDoubleSize& size : sizes)
        highest = std::max(highest, size.*side);
    return highest;
}

} // namespace

CqTimestampChartAxis::CqTimestampChartAxis()
{
    setColor({0, 0, 0, 1.0});
    m_labelTextProperty.textAlign = CqTextAlign::Center;
    m_labelTextProperty.textOption = CqTextOption::SingleLineEllipsis;
    parts().derived([this] { return getChildren(); }); // the labels: a text brings its own
}

// Text.

const CqFields<CqTimestampChartAxis>& CqTimestampChartAxis::fields()
{
    using Axis = CqTimestampChartAxis;
    // Measured results such as the range, the spacing and the band are not listed. After reading
    // they are stale until the next layout, which customDeserialize() asks for.
    static const CqFields<Axis> rows{
        {"m_position", &Axis::m_position},
        {"m_labels", &Axis::m_labels},
        {"m_values", &Axis::m_values},
        {"m_maxValue", &Axis::m_maxValue},
        {"m_minValue", &Axis::m_minValue},
        {"m_valueSpacing", &Axis::m_valueSpacing},
        {"m_valueScale", &Axis::m_valueScale},
        {"m_offset", &Axis::m_offset},
        {"m_showAxis", &Axis::m_showAxis},
        {"m_coordinate", &Axis::m_coordinate},
        {"m_showAxisAtCoordinate", &Axis::m_showAxisAtCoordinate},
        {"m_showGridLine", &Axis::m_showGridLine},
        {"m_labelOffsetFromAxis", &Axis::m_labelOffsetFromAxis},
        {"m_showLabelInBound", &Axis::m_showLabelInBound},
        {"m_customLabelLength", &Axis::m_customLabelLength},
        {"m_labelTextProperty", &Axis::m_labelTextProperty},
    };
    return rows;
}

void CqTimestampChartAxis::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqTimestampChartAxis::customSerializeTypeID()
{
    return "CqTimestampChartAxis";
}

bool CqTimestampChartAxis::customDeserialize()
{
    runAfterRead([this] { markLayout(); });
    const bool isComplete = CqObject::customDeserialize();
    // The fields are read first, even when the base reported a failure. With the operands swapped,
    // such a failure would skip them.
    return fields().deserialize(*this, *this) && isComplete;
}

// Labels and values.

CqLabel* CqTimestampChartAxis::addLabel(const std::string& text)
{
    // The new label gets no text here: placeLabel() sets it from m_labels during layout, so a text
    // given to the label directly is overwritten. Text and child are added together to keep their
    // indexes equal.
    m_labels.push_back(text);
    auto* const label = new CqChartLabel;
    addChild(label);
    return label;
}

// Children, texts and values go together. If one list stayed, the next labels would be matched
// with the wrong values.
void CqTimestampChartAxis::clearValuesAndLabels()
{
    clearChildren();
    m_labels.clear();
    m_values.clear();
}

std::string CqTimestampChartAxis::getLabel(std::size_t index) const
{
    return index < m_labels.size() ? m_labels[index] : std::string();
}

double CqTimestampChartAxis::getValue(std::size_t index) const
{
    return index < m_values.size() ? m_values[index] : 0.0;
}

// Settings.

/// Not-a-number counts as different from everything.
void CqTimestampChartAxis::change(double& member, double value)
{
    // The comparison is negated for the sake of not-a-number. Both ends start as that, and a plain
    // test for a large enough difference would be false for them, so they could never be set.
    if (!(std::fabs(member - value) < cqTolerance))
        member = value;
}

// Only the line and the labels move. The band stays reserved at the side given by the position.
void CqTimestampChartAxis::setCoordinateToShowAxis(int coordinate)
{
    m_coordinate = coordinate;
    m_showAxisAtCoordinate = true;
}

bool CqTimestampChartAxis::isHorizontal() const
{
    return cqIsAboveOrBelow(m_position);
}

bool CqTimestampChartAxis::isVertical() const
{
    return cqIsBeside(m_position);
}

// The scale.

int CqTimestampChartAxis::obtainLength()
{
    const CqRect content = getContentRect();
    return isVertical() ? content.height : content.width;
}

// Values that are not-a-number count as gaps and are skipped. An end that was set wins over the
// values: with 3 and 7, no minimum and a maximum of 10, the range is 3 to 10. Without values an
// open end is 0.
void CqTimestampChartAxis::updateRange()
{
    std::optional<double> lowest, highest;
    for (const double value : m_values) {
        if (std::isnan(value))
            continue;
        lowest = std::min(lowest.value_or(value), value);
        highest = std::max(highest.value_or(value), value);
    }
    m_lowest = std::isnan(m_minValue) ? lowest.value_or(0.0) : m_minValue;
    m_highest = std::isnan(m_maxValue) ? highest.value_or(0.0) : m_maxValue;
}

// A fixed spacing wins over the length. Otherwise the range fills the axis: 0 to 50 on 200 pixels
// at scale 1 gives 4 pixels per unit. An empty or inverted range takes the whole length for one
// unit, which avoids dividing by 0.
double CqTimestampChartAxis::obtainSpacing(double length) const
{
    if (m_valueSpacing > 0.0)
        return m_valueSpacing;
    const double units = (m_highest - m_lowest) / m_valueScale;
    return units > 0.0 ? length / units : length;
}

void CqTimestampChartAxis::update()
{
    m_labelLength = obtainLabelLength();
    // Measuring the labels updates the range only when there is no custom length, so it is done
    // here in either case. The spacing comes last because it needs the range.
    updateRange();
    m_spacing = obtainSpacing(obtainLength());
}

// Rounds down, also below the low end: with a low end of 5 and 2.5 pixels per unit, 7 gives 5 and
// 4 gives -3.
int CqTimestampChartAxis::obtainDistance(double value, double scale) const
{
    return cqFloorToInt((value - m_lowest) * m_spacing * scale);
}

int CqTimestampChartAxis::obtainValueCoordinate(double value)
{
    if (!(m_spacing > 0.0) || !(isHorizontal() || isVertical()))
        return -1;
    const CqRect content = getContentRect();
    const int distance = obtainDistance(value, 1.0);
    // The whole content serves here in place of the plot, because the band takes nothing along the
    // axis. Upright axes count from the bottom: height 200, y 10, offset 5 and distance 40 give
    // 165.
    return isHorizontal() ? distance + m_offset + content.x
                          : content.height - m_offset - distance + content.y;
}

// Room for the labels.

/// Those without a text need none.
std::vector<CqDoubleSize> CqTimestampChartAxis::measureLabels(double degree) const
{
    // A copy is turned, so that measuring leaves the rotation chosen by the layout alone. Labels
    // without a text still get an entry, which keeps the sizes in step with m_labels.
    CqTextProperty property = m_labelTextProperty;
    property.font.degree = degree;
    std::vector<CqDoubleSize> sizes;
    for (const std::string& label : m_labels)
        sizes.push_back(label.empty() ? CqDoubleSize() : cqSharedLayoutHelper().getTextSize(label, property));
    return sizes;
}

/// Where a label of that width stays on an axis of that length. Both begin at the same place.
int CqTimestampChartAxis::keepInBound(int start, int width, int length) const
{
    // On a length of 100, a width of 30 moves from 85 back to 70, and from -10 to 0. The upper
    // bound is applied last, so a label wider than the axis starts below 0 and ends at the axis
    // end.
    return m_showLabelInBound ? std::min(std::max(start, 0), length - width) : start;
}

/// Whether level labels have too little room on an axis of that length. `spacing` is what a value of 1 has
/// between two of them.
bool CqTimestampChartAxis::doLabelsOverlap(const std::vector<CqDoubleSize>& sizes, double spacing,
                                           int length) const
{
    struct Label
    {
        double value;
        int width, start;
    };
    // Neighbours are compared in the order of the list, not of their values. Labels without a text
    // are passed over, and the next one is compared with the last that had one.
    std::optional<Label> last;
    for (std::size_t i = 0; i < std::min(sizes.size(), m_values.size()); ++i) {
        if (m_labels[i].empty())
            continue;
        const int width = cqCeilToInt(sizes[i].width);
        const int middle = m_offset + cqFloorToInt((m_values[i] - m_lowest) * spacing);
        const Label label{m_values[i], width, keepInBound(middle - width / 2, width, length)};
        if (last) {
            // Two tests, as either can miss a case. Widths 40 and 10 at a distance of 30 don't
            // touch when centred, but 40 exceeds 30. Widths of 25 at 70 and 95 on a length of 100
            // pass that test, yet keeping them in bound moves the second start from 83 to 75,
            // under the first, which ends at 83.
            const int distance = cqCeilToInt(spacing * std::fabs(label.value - last->value));
            const bool isCovered =
                label.start < last->start + last->width && last->start < label.start + label.width;
            if (last->width > distance || isCovered)
                return true;
        }
        last = label;
    }
    return false;
}

int CqTimestampChartAxis::obtainLabelLength()
{
    // A custom length of 0 counts as set; a negative one means measuring. Both ways pass through
    // the same limit.
    if (m_customLabelLength >= 0)
        return limitLabelLength(m_customLabelLength);
    const CqRect content = getContentRect();
    return limitLabelLength(calcMaxLabelLengthWithAxisLength(
        m_position == CqPosition::Bottom ? content.width - content.x : content.height - content.y));
}

int CqTimestampChartAxis::limitLabelLength(int length) const
{
    if (m_maxLabelLength < 0 || length <= m_maxLabelLength)
        return length;
    // A cut band must hold two lines besides the offset, or it shrinks to 0 and placeLabel() hides
    // the labels. With a limit of 40 and an offset of 8, a line height of 14 keeps 40, since 32 is
    // at least 28; a line height of 18 gives 0.
    return m_maxLabelLength - m_labelOffsetFromAxis >= 2.0 * obtainLineHeight() ? m_maxLabelLength : 0;
}

double CqTimestampChartAxis::obtainLineHeight() const
{
    // The stored property may still carry the rotation of the last layout, so a copy is set level
    // first.
    CqTextProperty level = m_labelTextProperty;
    level.font.degree = 0.0;
    return cqLineHeight(level);
}

int CqTimestampChartAxis::calcMaxLabelLengthWithAxisLength(int axisLength)
{
    // The range is brought up to date here, as the question may come before any layout. The
    // spacing for the given length is only passed on, and m_spacing stays as it was.
    updateRange();
    const int length = axisLength == -1 ? obtainLength() : axisLength;
    return calcLabelLength(obtainSpacing(length), length);
}

int CqTimestampChartAxis::calcMaxLabelLengthWithValueSpacing(double spacing)
{
    // The range is not updated here, so values added since the last update don't count towards it.
    return calcLabelLength(std::fabs(spacing + 1.0) < cqTolerance ? m_spacing : spacing, obtainLength());
}

// Upright axes need the widest level label, horizontal ones the highest. The offset is added even
// when there are no labels. The overlap test has to match the one in customLayout(), or turned
// labels would get a band measured for level ones.
int CqTimestampChartAxis::calcLabelLength(double spacing, int length) const
{
    const std::vector<CqDoubleSize> level = measureLabels(0.0);
    if (isVertical())
        return cqCeilToInt(highestOf(level, &CqDoubleSize::width)) + m_labelOffsetFromAxis;
    if (!isHorizontal())
        return 0;
    double height = highestOf(level, &CqDoubleSize::height);
    if (doLabelsOverlap(level, spacing * m_valueScale, length))
        height = std::max(height, highestOf(measureLabels(turnedDegree), &CqDoubleSize::height));
    return cqCeilToInt(height) + m_labelOffsetFromAxis;
}

// Needs an update before it, since m_labelLength is taken as it stands. A band at the top or left
// also moves the origin: content 300 wide from 0 with a band of 50 at the left gives a plot from
// 50, 250 wide.
CqRect CqTimestampChartAxis::getContentRectWithoutLabel()
{
    CqRect plot = getContentRect();
    if (isHorizontal())
        plot.height -= m_labelLength;
    else if (isVertical())
        plot.width -= m_labelLength;
    if (m_position == CqPosition::Top)
        plot.y += m_labelLength;
    else if (m_position == CqPosition::Left)
        plot.x += m_labelLength;
    return plot;
}

// Layout.

void CqTimestampChartAxis::customLayout()
{
    update();
    const CqRect plot = getContentRectWithoutLabel();
    std::vector<CqDoubleSize> sizes = measureLabels(0.0);
    const bool isTurned = isHorizontal() && doLabelsOverlap(sizes, m_spacing * m_valueScale, plot.width);
    // Stored in the member because placing and fitting the labels read the angle from there. It is
    // set back to 0 as well, so labels turn level again once they have room.
    m_labelTextProperty.font.degree = isTurned ? turnedDegree : 0.0;
    if (isTurned)
        sizes = measureLabels(turnedDegree);
    // Values beyond the last label get an empty size, and sizes beyond the last value are dropped,
    // so the loop can index both lists.
    sizes.resize(m_values.size());
    for (std::size_t i = 0; i < m_values.size(); ++i)
        placeLabel(i, sizes[i], plot);
    // Level labels on a horizontal axis have just passed the overlap test and need no hiding.
    if (isTurned || isVertical())
        hideCoveredLabels();

    // Starts from the plot, so hit tests cover it even without labels.
    m_labelBounds = plot;
    for (CqObject* child : getChildren()) {
        child->layout();
        m_labelBounds = cqUnionRect(m_labelBounds, child->getRect());
    }
}

/// A value may have no label: both lists are the host's.
void CqTimestampChartAxis::placeLabel(std::size_t index, CqDoubleSize measured, CqRect plot)
{
    auto* const label = dynamic_cast<CqLabel*>(getChild(index));
    if (!label)
        return;
    CqSize size(cqCeilToInt(measured.width), cqCeilToInt(measured.height));
    if (m_customLabelLength >= 0 && isHorizontal())
        size.height = std::min(size.height, m_customLabelLength);
    else if (m_customLabelLength >= 0 && m_position == CqPosition::Left)
        size.width = std::min(size.width, m_customLabelLength);
    size = fitLabel(size, plot);

    CqTextProperty property = m_labelTextProperty;
    // Level labels are centred on their value, while turned ones begin at it. Beside the plot, the
    // text is aligned to the side that faces the axis.
    if (isHorizontal())
        property.textAlign = property.font.degree == 0.0 ? CqTextAlign::Center : CqTextAlign::Left;
    else if (isVertical())
        property.textAlign = m_position == CqPosition::Left ? CqTextAlign::Right : CqTextAlign::Left;
    label->setTextProperty(property);
    label->setGround(m_labelGround, m_defaultLabelColor);
    label->setRotateByTopLeft(!m_showLabelInBound);
    // The index decides, not the text: an empty string in the list stays empty, and the number
    // stands in only when the list is too short.
    label->setText(index < m_labels.size() ? m_labels[index] : cqDoubleToString(m_values[index], 6));
    label->setRect(obtainLabelPlace(m_values[index], size, plot));
    const bool hasRoom = m_maxLabelLength < 0 || m_labelLength > 0;
    // Visibility is set anew at each layout, so labels hidden by an earlier one can return.
    // hideCoveredLabels() must run after this, as it only hides.
    label->setVisible(hasRoom && cqIntersectsRect(label->getRect(), getContentRect()));
}

/// Turned labels lie beside each other, those of an upright axis one above the other. Near the end of the axis
/// they move back to stay within it, over those before them, which give way then.
void CqTimestampChartAxis::hideCoveredLabels()
{
    std::vector<std::pair<int, CqObject*>> labels; // with their places on the scale
    for (std::size_t i = 0; i < m_values.size(); ++i)
        if (CqObject* const label = getChild(i); label && label->getVisible() && !getLabel(i).empty())
            labels.emplace_back(obtainDistance(m_values[i], m_valueScale), label);
    // The furthest label comes first and therefore stays. Of several at the same place, the one
    // with the lowest index wins.
    std::ranges::stable_sort(labels, std::greater<>(), &std::pair<int, CqObject*>::first);
    constexpr double figureHeight = 0.75; // of a line
    // Parallel lines at 45 degrees need their line height divided by the sine between their
    // starts: a height of 14 gives 19 pixels. Upright axes take three quarters of a line, here 10.
    const int distance = cqFloorToInt(
        obtainLineHeight() * (isVertical() ? figureHeight : 1.0 / std::sin(cqToRadians(turnedDegree))));
    std::optional<int> free; // up to here
    for (const auto& [place, label] : labels) {
        // The negated y grows upwards, so on both kinds of axis a greater start lies further
        // along.
        const int start = isVertical() ? -label->getRect().y : label->getRect().x;
        // Starts of 100, 90 and 70 at a distance of 19: 100 stays and frees the room up to 81, 90
        // is hidden, 70 stays. A hidden label does not move the limit.
        if (free && start > *free)
            label->setVisible(false);
        else
            free = start - distance;
    }
}

/// As far as the room is limited.
CqSize CqTimestampChartAxis::fitLabel(CqSize size, CqRect plot) const
{
    if (!isHorizontal())
        return size;
    if (m_showLabelInBound)
        size.width = std::min(size.width, std::max(plot.width, 0));
    const int room = m_labelLength - m_labelOffsetFromAxis;
    if (m_maxLabelLength < 0 || size.height <= room)
        return size;
    // A turned line that is cut ends at the bottom of its label, but its letters go on below.
    const double angle = cqToRadians(m_labelTextProperty.font.degree);
    // With room for 32 and a line height of 14, a label turned by 45 degrees is cut to 22, a level
    // one to 32. The room is negative when the band is 0, hence the lower bound.
    size.height = std::max(cqFloorToInt(room - std::sin(angle) * obtainLineHeight()), 0);
    return size;
}

CqRect CqTimestampChartAxis::obtainLabelPlace(double value, CqSize size, CqRect plot) const
{
    const int distance = obtainDistance(value, m_valueScale);
    const auto lineAt = [this](int edge) { return m_showAxisAtCoordinate ? m_coordinate : edge; };
    CqRect place(plot.x, plot.y, size.width, size.height);
    if (isHorizontal()) {
        place.x += m_offset + distance;
        if (m_labelTextProperty.font.degree == 0.0)
            place.x -= size.width / 2; // level: the middle stands at the value
        place.y = m_position == CqPosition::Top ? lineAt(plot.y) - m_labelOffsetFromAxis - size.height
                                                : lineAt(cqMaxY(plot)) + m_labelOffsetFromAxis;
        // keepInBound() counts from the start of the axis, so the plot's x is taken off before and
        // added after.
        place.x = plot.x + keepInBound(place.x - plot.x, size.width, plot.width);
    } else if (isVertical()) {
        // The middle of the label stands at the value, counted up from the bottom: a plot ending
        // at 200, a distance of 50 and a height of 14 give a top of 143.
        place.y = cqMaxY(plot) - m_offset - distance - size.height / 2;
        place.x = m_position == CqPosition::Left ? lineAt(plot.x) - m_labelOffsetFromAxis - size.width
                                                 : lineAt(cqMaxX(plot)) + m_labelOffsetFromAxis;
        if (m_showLabelInBound)
            place.y = std::min(std::max(place.y, plot.y), cqMaxY(plot) - size.height);
    }
    return place;
}

bool CqTimestampChartAxis::inRect(CqRect rect)
{
    return getVisible() && cqIntersectsRect(rect, m_labelBounds);
}

bool CqTimestampChartAxis::ptInRect(CqPoint point)
{
    return getVisible() && cqPointInRect(point, m_labelBounds);
}

// Painting.

void CqTimestampChartAxis::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    CqDoubleRect plot = getContentRectWithoutLabel();
    painter->setColor(getColor());
    painter->setLineWidth(1.0);
    if (m_showAxis) {
        // A line is centred on its path, so half a pixel lets one of width 1 fill whole pixels
        // instead of two halves.
        plot.x += 0.5;
        plot.y += 0.5;
        paintAxis(*painter, plot);
    }
    if (m_showGridLine && m_spacing > 0.0)
        paintGridLines(*painter, plot);
    // The grounds cover axis and grid lines and must come before the children, or they would veil
    // the labels.
    paintLabelGrounds(*painter);
    paintChildren(config, dirty);
}

/// The bars of a strip stand behind the labels, too. They shimmer through: none of them looks shorter than it is.
void CqTimestampChartAxis::paintLabelGrounds(CqPainter& painter)
{
    constexpr int besides = 2, above = 1; // pixels
    constexpr double opacity = 0.8;
    CqColor ground = m_labelGround;
    ground.A *= opacity;
    painter.setColor(ground);
    for (CqObject* label : getChildren())
        if (label->getVisible())
            painter.addRectanglePath(cqIntersectionRect(
                cqInflateRect(cqDigitsOf(label->getRect()), besides, above), getContentRect()));
    // The rectangles form one path and are filled once, so where two overlap the translucent
    // colour is not laid on twice.
    painter.fill();
}

void CqTimestampChartAxis::paintAxis(CqPainter& painter, CqDoubleRect plot) const
{
    const double right = plot.x + plot.width;
    const double bottom = plot.y + plot.height;
    if (isHorizontal()) {
        const double edge = m_position == CqPosition::Top ? plot.y : bottom;
        const double y = m_showAxisAtCoordinate ? m_coordinate : edge;
        painter.addLinePath(plot.x, y, right, y);
    } else if (isVertical()) {
        const double edge = m_position == CqPosition::Left ? plot.x : right;
        const double x = m_showAxisAtCoordinate ? m_coordinate : edge;
        painter.addLinePath(x, bottom, x, plot.y);
    }
    painter.stroke();
}

void CqTimestampChartAxis::paintGridLines(CqPainter& painter, CqDoubleRect plot) const
{
    for (const double value : m_values) {
        // Scale 1, as in obtainValueCoordinate(), so grid lines agree with the places the host is
        // told.
        const int distance = obtainDistance(value, 1.0) + m_offset;
        if (isHorizontal()) {
            const double x = plot.x + distance + 0.5;
            painter.addLinePath(x, plot.y + plot.height, x, plot.y);
        } else if (isVertical()) {
            const double y = plot.y + plot.height - distance + 0.5;
            painter.addLinePath(plot.x, y, plot.x + plot.width, y);
        }
    }
    painter.stroke();
}

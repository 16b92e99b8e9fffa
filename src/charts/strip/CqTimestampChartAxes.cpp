/*
 * Holds an x and a y axis, lays them out against each other and passes calls on to the one that is
 * asked for. The layout works with the axis below and the one at the left rather than with x and
 * y, as the two can change places. The lower one is placed first, because the length of its labels
 * decides how high the other may be; then both are updated, and only after that are coordinates
 * read from them. A content width of at least 1 replaces the width that the labels would leave.
 */
#include "charts/strip/CqTimestampChartAxes.h"

#include "charts/strip/CqTimestampChartAxis.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqGeometry.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"

#include <functional>

CqTimestampChartAxes::CqTimestampChartAxes()
    : m_xAxis(new CqTimestampChartAxis), m_yAxis(new CqTimestampChartAxis)
{
    // An x axis at the bottom is what counts as not reversed; any other place of it means
    // reversed.
    m_xAxis->setPosition(CqPosition::Bottom);
    m_xAxis->setDefaultLabelColor(cqCaptionColor);
    m_yAxis->setDefaultLabelColor({194, 194, 194, 1.0});
    for (CqTimestampChartAxis* axis : {m_xAxis, m_yAxis}) {
        axis->setColor({241, 241, 242, 1.0});
        addChild(axis);
    }
    parts().fixed(m_xAxis, "m_xAxis").fixed(m_yAxis, "m_yAxis");
}

// Text.

const CqFields<CqTimestampChartAxes>& CqTimestampChartAxes::fields()
{
    // The content width alone names a setter too, which marks a new layout besides storing the
    // number.
    static const CqFields<CqTimestampChartAxes> rows{
        {"m_xAxis", &CqTimestampChartAxes::m_xAxis},
        {"m_yAxis", &CqTimestampChartAxes::m_yAxis},
        {"m_showAxisAtOrigin", &CqTimestampChartAxes::m_showAxisAtOrigin},
        {"m_contentWidth", &CqTimestampChartAxes::m_contentWidth, &CqTimestampChartAxes::setContentWidth},
    };
    return rows;
}

void CqTimestampChartAxes::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqTimestampChartAxes::customSerializeTypeID()
{
    return "CqTimestampChartAxes";
}

bool CqTimestampChartAxes::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    // The fields stand before the &&, so they are read even when the base was incomplete.
    return fields().deserialize(*this, *this) && isComplete;
}

// One axis.

CqTimestampChartAxis* CqTimestampChartAxes::getAxis(CqAxisType type) const
{
    switch (type) {
    case CqAxisType::XAxis:
        return m_xAxis;
    case CqAxisType::YAxis:
        return m_yAxis;
    }
    // Reached only by a number outside the enumerators, as from a cast.
    return nullptr;
}

// Calls a member function of the chosen axis with copies of the arguments. Without an axis the
// result is a default one: 0, false or null, and nothing for void. It has to stand above its
// callers, since its return type is deduced from the body.
template<class Function, class... Arguments>
auto CqTimestampChartAxes::tell(CqAxisType type, Function function, Arguments... arguments) const
{
    using Result = std::invoke_result_t<Function, CqTimestampChartAxis*, Arguments...>;
    CqTimestampChartAxis* const axis = getAxis(type);
    return axis ? std::invoke(function, axis, arguments...) : Result();
}

// They read as a table.
// clang-format off
using Axes = CqTimestampChartAxes;
using Axis = CqTimestampChartAxis;
using Type = CqAxisType;

CqLabel* Axes::addLabel(Type type, const std::string& text) { return tell(type, &Axis::addLabel, text); }
void Axes::addValue(Type type, double value)                { tell(type, &Axis::addValue, value); }
void Axes::clearValuesAndLabels(Type type)                  { tell(type, &Axis::clearValuesAndLabels); }
double Axes::getMaxValue(Type type) const                   { return tell(type, &Axis::getMaxValue); }
void Axes::setMaxValue(Type type, double value)             { tell(type, &Axis::setMaxValue, value); }
double Axes::getMinValue(Type type) const                   { return tell(type, &Axis::getMinValue); }
void Axes::setMinValue(Type type, double value)             { tell(type, &Axis::setMinValue, value); }
double Axes::getValueSpacing(Type type) const               { return tell(type, &Axis::getValueSpacing); }
void Axes::setValueSpacing(Type type, double spacing)       { tell(type, &Axis::setValueSpacing, spacing); }
int Axes::getCustomLabelLength(Type type) const             { return tell(type, &Axis::getCustomLabelLength); }
void Axes::setCustomLabelLength(Type type, int length)      { tell(type, &Axis::setCustomLabelLength, length); }
bool Axes::getShowAxis(Type type) const                     { return tell(type, &Axis::getShowAxis); }
void Axes::setShowAxis(Type type, bool show)                { tell(type, &Axis::setShowAxis, show); }
bool Axes::getShowGridLine(Type type) const                 { return tell(type, &Axis::getShowGridLine); }
void Axes::setShowGridLine(Type type, bool show)            { tell(type, &Axis::setShowGridLine, show); }
bool Axes::getDrawLabelInBound(Type type) const             { return tell(type, &Axis::getDrawLabelInBound); }
void Axes::setDrawLabelInBound(Type type, bool inBound)     { tell(type, &Axis::setDrawLabelInBound, inBound); }
int Axes::getOffset(Type type) const                        { return tell(type, &Axis::getOffset); }
void Axes::setOffset(Type type, int offset)                 { tell(type, &Axis::setOffset, offset); }

int Axes::calcMaxLabelLengthWithAxisLength(Type type, int axisLength)
{
    return tell(type, &Axis::calcMaxLabelLengthWithAxisLength, axisLength);
}

int Axes::calcMaxLabelLengthWithValueSpacing(Type type, double spacing)
{
    return tell(type, &Axis::calcMaxLabelLengthWithValueSpacing, spacing);
}
// clang-format on

// Both.

void CqTimestampChartAxes::setContentWidth(int width)
{
    m_contentWidth = width;
    setRequireToVerifyLayout(true, true);
}

void CqTimestampChartAxes::reverseXYAxes(bool reversed)
{
    // Both positions change together, so that one axis is at the bottom and the other at the left.
    m_xAxis->setPosition(reversed ? CqPosition::Left : CqPosition::Bottom);
    m_yAxis->setPosition(reversed ? CqPosition::Bottom : CqPosition::Left);
}

bool CqTimestampChartAxes::isReversed() const
{
    return m_xAxis->getPosition() != CqPosition::Bottom;
}

void CqTimestampChartAxes::update()
{
    m_xAxis->update();
    m_yAxis->update();
}

CqRect CqTimestampChartAxes::obtainRectWithoutLabel()
{
    return obtainRect(getRect(), false, false);
}

CqRect CqTimestampChartAxes::obtainRect(CqRect rect, bool skipX, bool skipY)
{
    // A skipped axis counts as one without labels.
    const int x = skipX ? 0 : m_xAxis->getLabelLength();
    const int y = skipY ? 0 : m_yAxis->getLabelLength();
    // With labels in the plot, the left side gives up nothing. Otherwise a 300 by 100 rectangle
    // with 30 for y labels and 20 for x labels leaves 270 by 80, starting 30 further right; when
    // reversed, the two lengths change sides.
    const int left = m_hasLabelsInPlot ? 0 : isReversed() ? x : y;
    const int below = isReversed() ? y : x;
    return {rect.x + left, rect.y, m_contentWidth >= 1 ? m_contentWidth : rect.width - left,
            rect.height - below};
}

// More than a query: it sets the label limits of both axes and places the lower one, whose labels
// depend on its width. This object needs its rectangle before the call.
int CqTimestampChartAxes::obtainLengthBelow(int most)
{
    axisAtLeft().setMaxLabelLength(-1);
    axisBelow().setMaxLabelLength(most);
    placeAxisBelow();
    return axisBelow().obtainLabelLength();
}

int CqTimestampChartAxes::obtainRoomAtLeft() const
{
    return m_hasLabelsInPlot ? 0 : axisAtLeft().obtainLabelLength();
}

/// Each axis gets the room that the other's labels leave. Those of the lower one depend on
/// its width, those of the one at the left on nothing.
void CqTimestampChartAxes::placeAxisBelow()
{
    const CqRect content = getContentRect();
    const int left = obtainRoomAtLeft();
    const int width = m_contentWidth >= 1 ? m_contentWidth : content.width - left;
    axisBelow().setRect({content.x + left, content.y, width, content.height});
}

void CqTimestampChartAxes::customLayout()
{
    placeAxisBelow();
    const CqRect content = getContentRect();
    const CqRect below = axisBelow().getRect();
    // Reaches from the content's left edge to the right end of the lower axis. In a 300 by 100
    // content with 30 at the left and 20 below, the lower axis is 270 by 100 from 30 on, and this
    // one is 300 by 80.
    axisAtLeft().setRect(
        {content.x, content.y, cqMaxX(below) - content.x, content.height - axisBelow().obtainLabelLength()});
    // Needs the rectangles set above, and has to come before the origins are read from the axes.
    update();

    if (m_showAxisAtOrigin) {
        // Each axis is shown where the other has its 0. Both coordinates are read before either
        // axis is changed.
        const int xOrigin = m_xAxis->obtainValueCoordinate(0.0);
        const int yOrigin = m_yAxis->obtainValueCoordinate(0.0);
        m_xAxis->setCoordinateToShowAxis(yOrigin);
        m_yAxis->setCoordinateToShowAxis(xOrigin);
    } else {
        // Undoes the origin of an earlier layout, in case the flag was switched off since.
        m_xAxis->resetCoordinateToShowAxis();
        m_yAxis->resetCoordinateToShowAxis();
    }
    for (CqTimestampChartAxis* axis : {m_xAxis, m_yAxis}) {
        axis->setRequireToVerifyLayout(true); // its size may be the same, but not its scale
        axis->layout();
    }
}

bool CqTimestampChartAxes::inRect(CqRect rect)
{
    // Only the axes count, each tested in its own coordinates; a spot that neither of them claims
    // is a miss.
    return getVisible()
        && (m_xAxis->inRect(translateRectToChild(rect, m_xAxis))
            || m_yAxis->inRect(translateRectToChild(rect, m_yAxis)));
}

bool CqTimestampChartAxes::ptInRect(CqPoint point)
{
    return getVisible()
        && (m_xAxis->ptInRect(translatePointToChild(point, m_xAxis))
            || m_yAxis->ptInRect(translatePointToChild(point, m_yAxis)));
}

/// Nothing of its own.
void CqTimestampChartAxes::paint(CqPaintConfig* config, CqRect dirty)
{
    // Lives until the children are painted, so that its scope spans them.
    const CqScopedPainter painter(config, this);
    paintChildren(config, dirty);
}

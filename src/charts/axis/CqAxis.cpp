/*
 * Works out where values lie on a scrolling scale and which values are on show. Setters that
 * change the scale only mark the cache; updateCache renews it when a question or a layout next
 * needs it, and tells the delegate of new lengths. The offset stays out of the cache and is
 * applied when places are asked for. At layout, update tells the delegate if offset or spacing
 * differ from what it last heard.
 */
#include "charts/axis/CqAxis.h"

#include "charts/axis/CqAxisDelegate.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqRestored.h"
#include "foundation/CqRounding.h"
#include "render/CqScopedPainter.h"
#include "serialization/CqEntryLists.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <cmath>

CqAxis::CqAxis()
{
    setColor(cqTrackColor);
}

// Text.

const CqFields<CqAxis>& CqAxis::fields()
{
    using ExtraLength = std::pair<std::string, double>;
    // The map goes into the text as two lists, one for the keys and one for the lengths.
    static const CqEntryLists<ExtraLength> extraLengths{
        {"m_extraLengths_key", &ExtraLength::first},
        {"m_extraLengths_value", &ExtraLength::second},
    };
    // The trailing spacings have no row, nor do delegate and property: reading these rows leaves
    // them as they are.
    static const CqFields<CqAxis> rows{
        {"m_xVectorNotation", &CqAxis::m_xVectorNotation},
        {"m_yVectorNotation", &CqAxis::m_yVectorNotation},
        {"m_maxValue", &CqAxis::m_maxValue},
        {"m_minValue", &CqAxis::m_minValue},
        {"m_valueSpacing", &CqAxis::m_valueSpacing},
        {"m_minValueSpacing", &CqAxis::m_minValueSpacing},
        {"m_valueScale", &CqAxis::m_valueScale},
        {"m_offset", &CqAxis::m_offset},
        {"m_shiftHalfValueSpacing", &CqAxis::m_shiftHalfValueSpacing},
        {"m_showAxis", &CqAxis::m_showAxis},
        {"m_applyExtralengthToTheEnd", &CqAxis::m_applyExtralengthToTheEnd},
        {&CqAxis::m_extraLengths, extraLengths.optional()},
    };
    return rows;
}

void CqAxis::customSerialize()
{
    CqObject::customSerialize(); // an axis lets no event through: the layers' switches mean nothing
    fields().serialize(*this, *this);
}

std::string CqAxis::customSerializeTypeID()
{
    return "CqAxis";
}

bool CqAxis::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    fields().deserialize(*this, *this);
    if (hasDiedInRead())
        return false;
    m_requireUpdateCache = true;
    return isComplete;
}

// Properties.

void CqAxis::markStale()
{
    // The flag serves the next question, the layout serves the delegate, which update tells.
    m_requireUpdateCache = true;
    setRequireToVerifyLayout(true);
}

/// Size and padding may have changed.
void CqAxis::requireLayoutMarked()
{
    m_requireUpdateCache = true;
}

void CqAxis::reloadData()
{
    markStale();
}

void CqAxis::setVectorNotation(int x, int y)
{
    if (m_xVectorNotation == x && m_yVectorNotation == y)
        return;
    m_xVectorNotation = x;
    m_yVectorNotation = y;
    markStale();
}

void CqAxis::setVectorNotationRight()
{
    m_xVectorNotation = 1;
    m_yVectorNotation = 0;
    markStale();
}

/// Exactly: the whole range may be some billionths.
void CqAxis::changeMeasure(double& measure, double value)
{
    if (measure == value)
        return;
    measure = value;
    markStale();
}

void CqAxis::setMaxValue(double value)
{
    changeMeasure(m_maxValue, value);
}

void CqAxis::setMinValue(double value)
{
    changeMeasure(m_minValue, value);
}

void CqAxis::setValueSpacing(double spacing)
{
    changeMeasure(m_valueSpacing, spacing);
}

void CqAxis::setMinValueSpacing(double spacing)
{
    changeMeasure(m_minValueSpacing, spacing);
}

void CqAxis::setValueScale(double scale)
{
    changeMeasure(m_valueScale, scale);
}

// No cached length depends on the offset, so the cache stays valid; m_offsetChanged makes the next
// update tell the delegate although the spacing is the same.
void CqAxis::setOffset(long long offset)
{
    if (m_offset == offset)
        return;
    m_offset = offset;
    m_offsetChanged = true;
    setRequireToVerifyLayout(true);
}

void CqAxis::setShiftHalfValueSpacing(bool shift)
{
    if (m_shiftHalfValueSpacing == shift)
        return;
    m_shiftHalfValueSpacing = shift;
    setRequireToVerifyLayout(true);
    invalidate();
}

void CqAxis::setExtraLength(const std::string& key, double length)
{
    double& present = m_extraLengths[key];
    if (present == length)
        return;
    present = length;
    markStale();
}

void CqAxis::clearExtraLengths()
{
    // The cached total still holds the old lengths while places subtract the present ones:
    // something must mark the cache afterwards, as reloadData does.
    m_extraLengths.clear();
}

void CqAxis::setTrailingSpacings(double count)
{
    changeMeasure(m_trailingSpacings, count);
}

void CqAxis::setApplyExtralengthToTheEnd(bool apply)
{
    if (m_applyExtralengthToTheEnd == apply)
        return;
    m_applyExtralengthToTheEnd = apply;
    markStale();
}

void CqAxis::setShowAxis(bool show)
{
    if (m_showAxis == show)
        return;
    m_showAxis = show;
    invalidate();
}

double CqAxis::getExtraLength(const std::string& key) const
{
    const auto found = m_extraLengths.find(key);
    return found == m_extraLengths.end() ? 0.0 : found->second;
}

double CqAxis::obtainTotalExtraLength() const
{
    double total = m_trailingLength;
    for (const auto& [key, length] : m_extraLengths)
        total += length;
    return total;
}

// The cache.

double CqAxis::obtainValueSpacing(double extraLength)
{
    if (m_valueSpacing > 0.0)
        return m_valueSpacing;
    // Width and height serve as the far edges here, as in updateCache, so their distance from x
    // and y is the room.
    const CqRect content = getContentRect();
    const double room = std::hypot(m_xVectorNotation * double(content.width - content.x),
                                   m_yVectorNotation * double(content.height - content.y))
        - extraLength;
    const double range = (m_maxValue - m_minValue) / m_valueScale;
    // An empty range gets the whole room as its spacing. 380 pixels for 0 to 9 with half a
    // trailing spacing give 380 / 9.5 = 40; a minimum of 80 would win over that.
    return std::max({m_minValueSpacing, range > 0.0 ? room / (range + m_trailingSpacings) : room, 0.0});
}

void CqAxis::updateCache()
{
    if (!m_requireUpdateCache || m_isUpdatingCache)
        return;
    // Cleared before the work: a change that the delegate makes when told marks the cache again
    // for the next question. Its own questions meanwhile get the values just worked out, because
    // m_isUpdatingCache turns the renewal back.
    m_requireUpdateCache = false;
    const CqRestored updating(m_isUpdatingCache, true);
    const double former[] = {m_totalLength, m_cachedValueSpacing, m_visibleLength};

    const CqRect content = getContentRect();
    m_maxValue = std::max(m_minValue, m_maxValue);
    m_startPoint = {content.x, content.y};
    m_endPoint = {content.x + std::abs(m_xVectorNotation) * (content.width - content.x),
                  content.y + std::abs(m_yVectorNotation) * (content.height - content.y)};
    // The trailing length depends on the spacing, so it is left out first and only its count goes
    // into the division. With a spacing of 40, half a spacing is 20: 360 for the range and 20
    // behind it fill 380 pixels.
    m_trailingLength = 0.0;
    m_cachedValueSpacing = obtainValueSpacing(obtainTotalExtraLength());
    m_trailingLength = m_trailingSpacings * m_cachedValueSpacing;
    const double extraLength = obtainTotalExtraLength();
    m_visibleLength = std::hypot(m_endPoint.x - m_startPoint.x, m_endPoint.y - m_startPoint.y);
    m_totalLength = (m_maxValue - m_minValue) * m_cachedValueSpacing * m_valueScale;
    // An empty scale gets no extra room; its length stays 0.0.
    if (m_totalLength > 0.0 && extraLength > 0.0)
        m_totalLength += extraLength;
    updateFullSegment(extraLength);

    const double present[] = {m_totalLength, m_cachedValueSpacing, m_visibleLength};
    if (m_delegate && !std::ranges::equal(former, present))
        m_delegate->axisAxisLengthChanged(this, m_totalLength);
}

/// The scale starts where the axis starts, and runs on in the same direction.
void CqAxis::updateFullSegment(double extraLength)
{
    m_fullStartPoint = m_startPoint;
    m_fullEndPoint = m_startPoint;
    const double length = m_totalLength - extraLength;
    if (m_visibleLength <= 0.0 || length <= 0.0)
        return;
    // A scale of 720 on an axis of 360 gives 2: the full end lies twice as far from the start.
    const double ratio = length / m_visibleLength;
    m_fullEndPoint.x += (m_endPoint.x - m_startPoint.x) * ratio;
    m_fullEndPoint.y += (m_endPoint.y - m_startPoint.y) * ratio;
}

// Questions.

double CqAxis::obtainCurrentValueSpacing()
{
    updateCache();
    return m_cachedValueSpacing;
}

double CqAxis::obtainAxisLength()
{
    updateCache();
    return m_totalLength;
}

bool CqAxis::isScrollable()
{
    updateCache();
    return m_totalLength - std::trunc(m_visibleLength) > 1.0;
}

long long CqAxis::obtainShiftHalfValueSpacingOffset() const
{
    if (!m_shiftHalfValueSpacing)
        return 0;
    // Uses the cached spacing as it is, so callers renew the cache first. With 40 it is 20, and
    // value 1 on a scale from 0 moves from 40 back to 20, the middle of the first slot.
    const long long shift = cqFloorToInt(m_cachedValueSpacing * 0.5);
    return isReversed() ? -shift : shift;
}

long long CqAxis::obtainActualOffset(long long offset) const
{
    return offset + obtainShiftHalfValueSpacingOffset();
}

CqDoublePoint CqAxis::obtainDoubleValuePositionInAxis(double value, long long offset)
{
    updateCache();
    const double extraLength = obtainTotalExtraLength();
    const double length = m_totalLength - extraLength;
    if (m_maxValue == m_minValue || length <= 0.0)
        return m_fullStartPoint;

    // Value 3 of 0 to 9 at 40 pixels each lies at 120 / 360, a third along; on a reversed axis it
    // is two thirds from the start.
    const double fraction = (value - m_minValue) * m_cachedValueSpacing / length;
    const double toEnd = isReversed() ? 1.0 - fraction : fraction;
    double shift = -static_cast<double>(obtainActualOffset(offset));
    // Here the largest value lies at the start, so extra room behind it pushes the scale along.
    // The trailing part lies at the other end and moves nothing.
    if (isReversed() && m_applyExtralengthToTheEnd)
        shift += extraLength - m_trailingLength;
    const auto place = [=](double start, double end, int direction) {
        return (1.0 - toEnd) * start + toEnd * end + (direction == 0 ? 0.0 : shift);
    };
    return {place(m_fullStartPoint.x, m_fullEndPoint.x, m_xVectorNotation),
            place(m_fullStartPoint.y, m_fullEndPoint.y, m_yVectorNotation)};
}

CqDoublePoint CqAxis::obtainDoubleValuePositionInAxis(double value)
{
    return obtainDoubleValuePositionInAxis(value, m_offset);
}

CqPoint CqAxis::obtainValuePositionInAxis(double value, long long offset)
{
    const CqDoublePoint point = obtainDoubleValuePositionInAxis(value, offset);
    return {cqRoundToInt(point.x), cqRoundToInt(point.y)};
}

CqPoint CqAxis::obtainValuePositionInAxis(double value)
{
    return obtainValuePositionInAxis(value, m_offset);
}

std::pair<double, double> CqAxis::obtainCurrentFirstLastValues()
{
    updateCache();
    const double spacing = m_cachedValueSpacing;
    if (!(spacing > 0.0))
        return {m_minValue, m_minValue};
    const double offset = static_cast<double>(obtainActualOffset(m_offset));
    const double visible = m_visibleLength / spacing;
    if (isReversed()) {
        // The start of a reversed axis shows its largest value. With a length of 720, an offset of
        // 80, a spacing of 40 and 360 visible pixels, a scale from 0 shows 7 to 16.
        const double last = (m_totalLength - m_trailingLength - offset) / spacing + m_minValue;
        return {last - visible, last};
    }
    const double first = offset / spacing + m_minValue;
    return {first, first + visible};
}

// Layout and painting.

void CqAxis::customLayout()
{
    update();
}

void CqAxis::update()
{
    updateCache();
    const bool isChanged = m_offsetChanged || m_toldValueSpacing != m_cachedValueSpacing;
    m_toldValueSpacing = m_cachedValueSpacing;
    if (isChanged && m_delegate)
        m_delegate->axisVisibleValuesChanged(this);
    // Cleared after the delegate has answered, so an offset that it sets meanwhile isn't told
    // again.
    m_offsetChanged = false;
}

void CqAxis::paint(CqPaintConfig* config, CqRect)
{
    CqScopedPainter painter(config, this);
    paintBackground(*painter);
    if (m_showAxis) {
        painter->setColor(getColor());
        painter->setLineWidth(1.0);
        // The half pixels put the thin line onto one row or column of pixels instead of the border
        // between two.
        painter->addLinePath(m_startPoint.x - 0.5, m_startPoint.y + 0.5, m_endPoint.x - 0.5,
                             m_endPoint.y + 0.5);
        painter->stroke();
    }
}

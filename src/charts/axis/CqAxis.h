#pragma once

#include "charts/axis/CqAxisChartBaseLayer.h"
#include "foundation/CqPoint.h"

#include <map>
#include <string>
#include <utility>

class CqAxisDelegate;
class CqAxisProperty;

/// The scale of an axis: where a value lies, and which values are on show.
///
/// It spans its content rectangle from the top left, to the right or downward. The
/// vector notation tells where values grow: (1, 0) to the right, (0, 1) upward, (-1, 0)
/// to the left, (0, -1) downward. An axis with a scale longer than itself scrolls: its
/// offset hides so many pixels at the start.
///
/// Positions are in the axis's own coordinates. They are worked out from a cache, which
/// the next question renews when range, spacing or size have changed.
class CQ_API CqAxis : public CqAxisChartBaseLayer
{
public:
    CqAxis();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    /// The same as `update`.
    void customLayout() override;
    void requireLayoutMarked() override;
    /// The line and the box around it; no children.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Delegate and property stay the caller's.
    void setDelegate(CqAxisDelegate* delegate) { m_delegate = delegate; }
    void setAxisProperty(CqAxisProperty* property) { m_axisProperty = property; }
    void setVectorNotation(int x, int y);
    void setVectorNotationRight();
    /// A minimum above the maximum takes that along.
    void setMaxValue(double value);
    void setMinValue(double value);
    /// Pixels for each whole value; 0.0 or less: what makes the range fill the axis.
    void setValueSpacing(double spacing);
    /// Only for a spacing that is worked out. It makes an axis scroll.
    void setMinValueSpacing(double spacing);
    void setValueScale(double scale);
    /// Is not clamped. Data views hear of it at the next layout.
    void setOffset(long long offset);
    /// Puts values in the middle of their slots, as categories want it.
    void setShiftHalfValueSpacing(bool shift);
    /// Room beyond the range, for each who asks under a key of its own.
    void setExtraLength(const std::string& key, double length);
    /// Marks nothing.
    void clearExtraLengths();
    /// An extra length at the right or lower end, whatever the direction: so many value spacings, for
    /// what begins at its value instead of standing around it.
    void setTrailingSpacings(double count);
    /// Whether the extra room lies behind the largest value of a reversed axis. It
    /// always does on others.
    void setApplyExtralengthToTheEnd(bool apply);
    void setShowAxis(bool show);
    /// Everything is worked out anew when next asked for.
    void reloadData();

    CqAxisDelegate* getDelegate() const { return m_delegate; }
    CqAxisProperty* getAxisProperty() const { return m_axisProperty; }
    int getVectorNotationX() const { return m_xVectorNotation; }
    int getVectorNotationY() const { return m_yVectorNotation; }
    double getMaxValue() const { return m_maxValue; }
    double getMinValue() const { return m_minValue; }
    double getValueSpacing() const { return m_valueSpacing; }
    double getMinValueSpacing() const { return m_minValueSpacing; }
    double getValueScale() const { return m_valueScale; }
    long long getOffset() const { return m_offset; }
    bool getShiftHalfValueSpacing() const { return m_shiftHalfValueSpacing; }
    bool getApplyExtralengthToTheEnd() const { return m_applyExtralengthToTheEnd; }
    bool getShowAxis() const { return m_showAxis; }
    /// From right to left or upward: against the coordinates.
    bool isReversed() const { return m_xVectorNotation <= 0 && m_yVectorNotation >= 0; }
    /// 0.0 for an unknown key.
    double getExtraLength(const std::string& key) const;
    double obtainTotalExtraLength() const;

    // Questions.

    double obtainCurrentValueSpacing();
    /// Of the whole scale, also what is scrolled away, and the extra room.
    double obtainAxisLength();
    bool isScrollable();
    /// The spacing that would hold with this much extra room.
    double obtainValueSpacing(double extraLength);

    /// Where a value lies. Values outside the range lie outside the axis.
    CqDoublePoint obtainDoubleValuePositionInAxis(double value, long long offset);
    CqDoublePoint obtainDoubleValuePositionInAxis(double value);
    /// The same in whole pixels; halves go away from zero.
    CqPoint obtainValuePositionInAxis(double value, long long offset);
    CqPoint obtainValuePositionInAxis(double value);
    /// The values at the two ends of what is on show.
    std::pair<double, double> obtainCurrentFirstLastValues();

    /// Tells the delegate when other values are on show than at the last time.
    void update();

protected:
    /// Tells the delegate when the length has changed.
    void updateCache();
    long long obtainShiftHalfValueSpacingOffset() const;
    long long obtainActualOffset(long long offset) const;

private:
    static const CqFields<CqAxis>& fields();

    void markStale();
    void changeMeasure(double& measure, double value);
    void updateFullSegment(double extraLength);

    CqAxisDelegate* m_delegate = nullptr;
    CqAxisProperty* m_axisProperty = nullptr;
    int m_xVectorNotation = 0;
    int m_yVectorNotation = 0;
    double m_maxValue = 0.0;
    double m_minValue = 0.0;
    double m_valueSpacing = -1.0;
    double m_minValueSpacing = -1.0;
    double m_valueScale = 1.0;
    long long m_offset = 0;
    bool m_shiftHalfValueSpacing = false;
    std::map<std::string, double> m_extraLengths;
    bool m_applyExtralengthToTheEnd = true;
    bool m_showAxis = true;

    // The cache. A full segment is as long as the scale, the other one as the axis.
    bool m_requireUpdateCache = true;
    bool m_isUpdatingCache = false;
    double m_cachedValueSpacing = -1.0;
    CqPoint m_startPoint;
    CqPoint m_endPoint;
    CqDoublePoint m_fullStartPoint;
    CqDoublePoint m_fullEndPoint;
    double m_visibleLength = 0.0;
    double m_totalLength = 0.0;

    bool m_offsetChanged = false;     ///< since the last layout
    double m_toldValueSpacing = -1.0; ///< the one that the delegate knows

    double m_trailingSpacings = 0.0;
    double m_trailingLength = 0.0; ///< of the cache
};

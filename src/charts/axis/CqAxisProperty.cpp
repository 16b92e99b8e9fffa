/*
 * Keeps the settings of one axis, tells listeners of changes, and turns the settings into text and
 * back. One table ties each key to its member and setter; texts, copies, resets and replayed
 * events all work on it or on a selection of its keys. Two flags outside the table say which ends
 * of the custom range are the host's. The setters of the ends raise them whoever calls, so code
 * that sets ends for other reasons has to put the flags right afterwards. `updateRange` then
 * combines flags, ends and the data's range into the one that holds.
 */
#include "charts/axis/CqAxisProperty.h"

#include "chart/CqChartResetType.h"
#include "charts/axis/CqChange.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqChartFont.h"
#include "serialization/CqFields.h"

#include <atomic>
#include <tuple>

CqAxisProperty::CqAxisProperty()
{
    m_titleProperty.font.fontName = cqChartFontName;
    m_titleProperty.font.fontSize = 18;
    m_titleProperty.textAlign = CqTextAlign::Center;
    m_titleProperty.textOption = CqTextOption::SingleLineEllipsis;
    m_titleProperty.color = cqCaptionColor;
}

// The serial number isn't copied: its member initializer runs here too and gives the copy a new
// one.
CqAxisProperty::CqAxisProperty(const CqAxisProperty& other) : CqChartSettings(other)
{
    copySettings(other);
}

CqAxisProperty& CqAxisProperty::operator=(const CqAxisProperty& other)
{
    CqChartSettings::operator=(other);
    // The serial number stays as it was, so an axis keeps its own through assignments.
    copySettings(other);
    return *this;
}

void CqAxisProperty::copySettings(const CqAxisProperty& other)
{
    fields().copy(*this, other);
    // The flags have no row in the table. Without these lines, a copy of an axis with a custom
    // range and only the lower end set would count as having none set, and its upper end would
    // stop following the data.
    m_isCustomMinSet = other.m_isCustomMinSet;
    m_isCustomMaxSet = other.m_isCustomMaxSet;
}

// Text.

/// In the order in which they are read.
const CqFields<CqAxisProperty>& CqAxisProperty::fields()
{
    using P = CqAxisProperty;
    // A new setting needs a row here to be stored, copied and replayed. If a reset is to take it
    // over, its key also has to go into a list in `customResetProperties`.
    static const CqFields<P> rows{
        {"m_autoAxisRange", &P::m_autoAxisRange, &P::setAutoAxisRange},
        {"m_customMinAxisValue", &P::m_customMinAxisValue, &P::setCustomMinAxisValue},
        {"m_customMaxAxisValue", &P::m_customMaxAxisValue, &P::setCustomMaxAxisValue},
        {"m_autoAxisTicks", &P::m_autoAxisTicks, &P::setAutoAxisTicks},
        {"m_customAxisTickInterval", &P::m_customAxisTickInterval, &P::setCustomAxisTickInterval},
        {"m_customAxisTickIntervalFor100PercentStacked", &P::m_customAxisTickIntervalFor100PercentStacked,
         &P::setCustomAxisTickIntervalFor100PercentStacked},
        {"m_axisPossibleTickCount", &P::m_axisPossibleTickCount, &P::setAxisPossibleTickCount},
        {"m_axisTickFormat", &P::m_axisTickFormat, &P::setAxisTickFormat},
        {"m_isStacked", &P::m_isStacked, &P::setIsStacked},
        {"m_is100PercentStacked", &P::m_is100PercentStacked, &P::setIs100PercentStacked},
        {"m_isContinuous", &P::m_isContinuous, &P::setIsContinuous},
        {"m_isCustomizedIsContinuous", &P::m_isCustomizedIsContinuous, &P::setIsCustomizedIsContinuous},
        {"m_showAxis", &P::m_showAxis, &P::setShowAxis},
        {"m_showGridLine", &P::m_showGridLine, &P::setShowGridLine},
        {"m_axisColor", &P::m_axisColor, &P::setAxisColor},
        {"m_axisLength", &P::m_axisLength, &P::setAxisLength},
        {"m_showTickLabels", &P::m_showTickLabels, &P::setShowTickLabels},
        {"m_tickLabelFontColor", &P::m_tickLabelFontColor, &P::setTickLabelFontColor},
        {"m_axisAndTickLabelColor", &P::m_axisAndTickLabelColor, &P::setAxisAndTickLabelColor},
        {"m_tickLabelRotationType", &P::m_tickLabelRotationType, &P::setTickLabelRotationType},
        {"m_tickLabelIntervalMode", &P::m_tickLabelIntervalMode, &P::setTickLabelIntervalMode},
        {"m_useFixedTickLabelIntervalForAutoIntervalMode", &P::m_useFixedTickLabelIntervalForAutoIntervalMode,
         &P::setUseFixedTickLabelIntervalForAutoIntervalMode},
        {"m_tickLabelInterval", &P::m_tickLabelInterval, &P::setTickLabelInterval},
        {"m_titleValue", &P::m_titleValue, &P::setTitleValue},
        {"m_defaultTitleValue", &P::m_defaultTitleValue, &P::setDefaultTitleValue},
        {"m_titleProperty", &P::m_titleProperty, &P::setTitleProperty},
        {"m_showTitle", &P::m_showTitle, &P::setShowTitle},
        {"m_showTitleAtEndOfAxis", &P::m_showTitleAtEndOfAxis, &P::setShowTitleAtEndOfAxis},
        {"m_scrollBarColor", &P::m_scrollBarColor, &P::setScrollBarColor},
        {"m_scrollBarSliderColor", &P::m_scrollBarSliderColor, &P::setScrollBarSliderColor},
    };
    return rows;
}

void CqAxisProperty::customSerialize()
{
    // The default title comes from the chart, each time anew.
    static const auto written = fields().without({"m_defaultTitleValue"});
    // This object is both the one that writes the text and the one whose values are written.
    written.serialize(*this, *this);
    if (hasHostEndsInTexts())
        serializeValue(hostEndsKey, getHostEnds());
}

std::string CqAxisProperty::customSerializeTypeID()
{
    return "CqAxisProperty";
}

bool CqAxisProperty::customDeserialize()
{
    fields().deserialize(*this, *this);
    // Nothing of this object may be used before this check, since the setters above have told
    // listeners.
    if (hasDiedInRead())
        return false;
    // The setters have made both ends the host's. A key path names a single setting, a whole text the class, too.
    std::string typeId;
    // A key path that sets just `m_customMinAxisValue` brings no type ID, so that end stays the
    // host's even while the range is automatic.
    if (std::vector<bool> areHosts; deserializeValue(hostEndsKey, areHosts))
        restoreHostEnds(areHosts);
    else if (m_autoAxisRange && deserializeString("_typeID_", typeId) && typeId == customSerializeTypeID())
        releaseCustomRange();
    return true;
}

// Events.

void CqAxisProperty::triggerAllPropertiesEvents()
{
    // The axis takes its colour from the labels.
    static const auto replayed = fields().without({"m_axisColor", "m_defaultTitleValue"});
    // Only keys are told. The values stay, and listeners read the present ones.
    replayed.forEachKey([this](const std::string& key) { tell(key); });
}

void CqAxisProperty::customResetProperties(CqChartResetType type, CqAxisProperty* other)
{
    // Taken over with `All` alone. `m_isContinuous`, `m_isCustomizedIsContinuous` and
    // `m_defaultTitleValue` are in neither list nor in the scale, so a reset leaves them as they
    // are.
    static const auto contents = fields().only({
        "m_axisLength",
        "m_axisTickFormat",
        "m_isStacked",
        "m_is100PercentStacked",
        "m_titleValue",
        "m_tickLabelRotationType",
        "m_tickLabelIntervalMode",
        "m_useFixedTickLabelIntervalForAutoIntervalMode",
        "m_tickLabelInterval",
    });
    static const auto looks = fields().only({
        "m_titleProperty",
        "m_showTitle",
        "m_showAxis",
        "m_showGridLine",
        "m_showTickLabels",
        "m_showTitleAtEndOfAxis",
        "m_axisAndTickLabelColor",
        "m_scrollBarColor",
        "m_scrollBarSliderColor",
    });
    if (!other)
        return;
    // Setters tell their keys in here even where the value stays the same, so listeners follow the
    // reset as a whole.
    forceEvents([this, type, other] {
        if (type == CqChartResetType::All) {
            takeOverScale(*other);
            contents.assign(*this, *other);
        }
        // Told with the colour for both, which they override.
        m_axisColor = other->m_axisColor;
        // Both members have to be written before `looks` is assigned: whoever hears of
        // `m_axisAndTickLabelColor` may ask `obtainTickLabelColor` and `obtainLineColor`, which
        // look at these two first.
        m_tickLabelFontColor = other->m_tickLabelFontColor;
        looks.assign(*this, *other);
    });
}

// For the chart.

void CqAxisProperty::takeOverScale(const CqAxisProperty& other)
{
    // Releasing comes second, since sharing also brings the other's flags. If the other axis is
    // automatic with an upper end of 80 set for later, 80 arrives here but no longer as the
    // host's, and the next `updateRange` replaces it.
    shareScale(other);
    if (m_autoAxisRange)
        releaseCustomRange();
}

void CqAxisProperty::shareScale(const CqAxisProperty& other)
{
    static const auto ticks =
        fields().only({"m_autoAxisTicks", "m_customAxisTickInterval",
                       "m_customAxisTickIntervalFor100PercentStacked", "m_axisPossibleTickCount"});
    shareRange(other);
    // After the range, so that listeners which load data on a tick setting find the ends and their
    // flags already in place.
    ticks.assign(*this, other);
}

void CqAxisProperty::shareRange(const CqAxisProperty& other)
{
    static const auto range =
        fields().only({"m_autoAxisRange", "m_customMinAxisValue", "m_customMaxAxisValue"});
    // The setters of the ends raise both flags here, even if one of the other's ends follows its
    // data. The two lines below put the other's flags in their place.
    range.assign(*this, other);
    // Before more is told: a chart may load its data for that.
    m_isCustomMinSet = other.m_isCustomMinSet;
    m_isCustomMaxSet = other.m_isCustomMaxSet;
}

bool CqAxisProperty::hasScaleOf(const CqAxisProperty& other) const
{
    // The values are compared exactly, without a tolerance.
    const auto ticksOf = [](const CqAxisProperty& axis) {
        return std::tuple(axis.m_autoAxisTicks, axis.m_customAxisTickInterval,
                          axis.m_customAxisTickIntervalFor100PercentStacked, axis.m_axisPossibleTickCount);
    };
    return hasRangeOf(other) && ticksOf(*this) == ticksOf(other);
}

bool CqAxisProperty::hasRangeOf(const CqAxisProperty& other) const
{
    const auto rangeOf = [](const CqAxisProperty& axis) {
        // A custom range with both ends set, or neither, holds as it stands, so its numbers count
        // whoever wrote them.
        const bool isStanding = !axis.m_autoAxisRange && axis.m_isCustomMinSet == axis.m_isCustomMaxSet;
        // An end that follows the data counts as 0.0. Two automatic axes without host's ends are
        // thus equal even if their data have written 0 to 50 in one and 0 to 80 in the other. The
        // flags are compared too, so an end that the host has set to 0.0 still differs from one
        // that follows the data.
        const auto endOf = [&](double end, bool isHosts) { return isHosts || isStanding ? end : 0.0; };
        return std::tuple(axis.m_autoAxisRange, endOf(axis.m_customMinAxisValue, axis.m_isCustomMinSet),
                          endOf(axis.m_customMaxAxisValue, axis.m_isCustomMaxSet), axis.m_isCustomMinSet,
                          axis.m_isCustomMaxSet);
    };
    return rangeOf(*this) == rangeOf(other);
}

long long CqAxisProperty::nextSerialNumber()
{
    // Atomic, so that axes made on several threads at once get different numbers. The first one is
    // 1.
    static std::atomic<long long> last = 0;
    return ++last;
}

CqColor CqAxisProperty::obtainTickLabelColor() const
{
    // The default stands for "not set". Setting exactly that colour therefore gives the labels
    // back to the shared one.
    return m_tickLabelFontColor == defaultLabelColor ? m_axisAndTickLabelColor : m_tickLabelFontColor;
}

CqColor CqAxisProperty::obtainLineColor(double opacity) const
{
    // The host's colour keeps its own opacity; the parameter replaces only that of the shared
    // colour.
    if (m_axisColor != CqColor())
        return m_axisColor;
    CqColor color = m_axisAndTickLabelColor;
    color.A = opacity;
    return color;
}

std::pair<double, double> CqAxisProperty::updateRange(double dataMin, double dataMax)
{
    // Nothing is written in this case, so the stored ends stay as they are from load to load.
    if (!m_autoAxisRange && m_isCustomMinSet == m_isCustomMaxSet)
        return obtainStandingRange(dataMin, dataMax);
    const double min = m_isCustomMinSet ? m_customMinAxisValue : dataMin;
    const double max = m_isCustomMaxSet ? m_customMaxAxisValue : dataMax;
    // With only a lower end of 100 and data from 0 to 80, 100 to 80 is no range: the data's holds
    // and nothing is written. The negated comparison also catches ends that are not numbers.
    if (!m_autoAxisRange && !(min < max))
        return {dataMin, dataMax};
    // Written past the setters, which would make these ends the host's and tell a change at each
    // load.
    m_customMinAxisValue = min;
    m_customMaxAxisValue = max;
    // An automatic range still notes the host's ends. With an upper end of 100 and data from 0 to
    // 80, the members become 0 and 100 and the axis shows 0 to 80; once the range is custom, 0 to
    // 100 holds.
    return m_autoAxisRange ? std::pair(dataMin, dataMax) : std::pair(min, max);
}

/// Both ends are the host's, or neither is.
std::pair<double, double> CqAxisProperty::obtainStandingRange(double dataMin, double dataMax) const
{
    // This comes before 0.0 is read as "not chosen", so a custom range of 0 to 100 keeps its 0.
    if (m_customMinAxisValue < m_customMaxAxisValue)
        return {m_customMinAxisValue, m_customMaxAxisValue};
    // Hosts that pass on stored settings also set an end that nobody has ever chosen.
    const double min = m_customMinAxisValue == 0.0 ? dataMin : m_customMinAxisValue;
    // Ends of 50 and 0 with data up to 80 give 50 to 80. Ends of 90 and 0 would give 90 to 80, so
    // there the data's range holds.
    const double max = m_customMaxAxisValue == 0.0 ? dataMax : m_customMaxAxisValue;
    return min < max ? std::pair(min, max) : std::pair(dataMin, dataMax);
}

// Callers make sure first that the range is automatic. With a custom one, two lowered flags would
// make `updateRange` keep the ends as they stand instead of following the data.
void CqAxisProperty::releaseCustomRange()
{
    // Nothing to release, so listeners aren't told without need.
    if (!m_isCustomMinSet && !m_isCustomMaxSet)
        return;
    m_isCustomMinSet = m_isCustomMaxSet = false;
    tell("m_customMinAxisValue"); // the axis writes that of its data there
}

void CqAxisProperty::restoreHostEnds(const std::vector<bool>& areHosts)
{
    // Any other count can't be matched to the two ends, so the flags stay as the setters have left
    // them.
    if (areHosts.size() != 2)
        return;
    // What the text has left out is as in a new chart, to which no data have written their ends.
    if (!m_isCustomMinSet)
        m_customMinAxisValue = 0.0;
    // On entry, a lowered flag means that no setter has brought this end. A text with just an
    // upper end of 80 and the flags false and true thus gives 0.0 and 80, whatever this axis had
    // from earlier data.
    if (!m_isCustomMaxSet)
        m_customMaxAxisValue = 0.0;
    m_isCustomMinSet = areHosts[0];
    m_isCustomMaxSet = areHosts[1];
    // One event stands for both ends. It comes last, when ends and flags fit together.
    tell("m_customMinAxisValue");
}

void CqAxisProperty::setCustomEnd(double& end, bool& isHosts, double value, const char* key)
{
    // Raises the flag and tells whether it was down before.
    const bool becomesHosts = !std::exchange(isHosts, true);
    // The same value can still change the range. If neither end was set and 0 to 80 stands,
    // setting the lower end to 0 lets the upper one follow the data, perhaps to 120. An unchanged
    // value alone would tell nobody. While the range is automatic, the flag changes nothing that
    // shows.
    if (becomesHosts && !m_autoAxisRange && end == value)
        tell(key); // the other one may follow the data from here on
    else
        change(end, value, key);
}

// Setters.

// One line each: they read as a table.
// clang-format off

void CqAxisProperty::setAutoAxisRange(bool autoRange) { CQ_CHANGE(m_autoAxisRange, autoRange); }
void CqAxisProperty::setCustomMinAxisValue(double value) { setCustomEnd(m_customMinAxisValue, m_isCustomMinSet, value, "m_customMinAxisValue"); }
void CqAxisProperty::setCustomMaxAxisValue(double value) { setCustomEnd(m_customMaxAxisValue, m_isCustomMaxSet, value, "m_customMaxAxisValue"); }
void CqAxisProperty::setAutoAxisTicks(bool autoTicks) { CQ_CHANGE(m_autoAxisTicks, autoTicks); }
void CqAxisProperty::setCustomAxisTickInterval(double interval) { CQ_CHANGE(m_customAxisTickInterval, interval); }
void CqAxisProperty::setCustomAxisTickIntervalFor100PercentStacked(double interval) { CQ_CHANGE(m_customAxisTickIntervalFor100PercentStacked, interval); }
void CqAxisProperty::setAxisPossibleTickCount(int count) { CQ_CHANGE(m_axisPossibleTickCount, count); }
void CqAxisProperty::setAxisTickFormat(const std::string& format) { CQ_CHANGE(m_axisTickFormat, format); }
void CqAxisProperty::setIsStacked(bool isStacked) { CQ_CHANGE(m_isStacked, isStacked); }
void CqAxisProperty::setIs100PercentStacked(bool is100PercentStacked) { CQ_CHANGE(m_is100PercentStacked, is100PercentStacked); }
void CqAxisProperty::setIsContinuous(bool isContinuous) { CQ_CHANGE(m_isContinuous, isContinuous); }
void CqAxisProperty::setIsCustomizedIsContinuous(bool isCustomized) { CQ_CHANGE(m_isCustomizedIsContinuous, isCustomized); }
void CqAxisProperty::setShowAxis(bool show) { CQ_CHANGE(m_showAxis, show); }
void CqAxisProperty::setShowGridLine(bool show) { CQ_CHANGE(m_showGridLine, show); }
// Setting `CqColor()` gives the lines back to the colour shared with the labels.
void CqAxisProperty::setAxisColor(CqColor color) { CQ_CHANGE(m_axisColor, color); }
void CqAxisProperty::setAxisLength(int length) { CQ_CHANGE(m_axisLength, length); }
void CqAxisProperty::setShowTickLabels(bool show) { CQ_CHANGE(m_showTickLabels, show); }
void CqAxisProperty::setTickLabelFontColor(CqColor color) { CQ_CHANGE(m_tickLabelFontColor, color); }
void CqAxisProperty::setAxisAndTickLabelColor(CqColor color) { CQ_CHANGE(m_axisAndTickLabelColor, color); }
void CqAxisProperty::setTickLabelRotationType(CqAxisTickLabelRotationType type) { CQ_CHANGE(m_tickLabelRotationType, type); }
void CqAxisProperty::setTickLabelIntervalMode(CqAxisTickLabelIntervalMode mode) { CQ_CHANGE(m_tickLabelIntervalMode, mode); }
void CqAxisProperty::setUseFixedTickLabelIntervalForAutoIntervalMode(bool useFixed) { CQ_CHANGE(m_useFixedTickLabelIntervalForAutoIntervalMode, useFixed); }
void CqAxisProperty::setTickLabelInterval(double interval) { CQ_CHANGE(m_tickLabelInterval, interval); }
void CqAxisProperty::setTitleValue(const std::string& title) { CQ_CHANGE(m_titleValue, title); }
// Neither stored in this class's text nor replayed by `triggerAllPropertiesEvents`.
void CqAxisProperty::setDefaultTitleValue(const std::string& title) { CQ_CHANGE(m_defaultTitleValue, title); }
// Replaces the looks as a whole. To change one part, get them, alter the copy and set it.
void CqAxisProperty::setTitleProperty(CqTextProperty property) { CQ_CHANGE(m_titleProperty, property); }
void CqAxisProperty::setShowTitle(bool show) { CQ_CHANGE(m_showTitle, show); }
void CqAxisProperty::setShowTitleAtEndOfAxis(bool show) { CQ_CHANGE(m_showTitleAtEndOfAxis, show); }
// This class's own text keeps both scroll bar colours, but the table of chart keys has no rows for
// them.
void CqAxisProperty::setScrollBarColor(CqColor color) { CQ_CHANGE(m_scrollBarColor, color); }
void CqAxisProperty::setScrollBarSliderColor(CqColor color) { CQ_CHANGE(m_scrollBarSliderColor, color); }

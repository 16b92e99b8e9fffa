#include "charts/axis/CqAxisTickLabelView.h"

#include "chart/CqChart.h"
#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisTickLabelViewDelegate.h"
#include "charts/axis/CqAxisTickTexts.h"
#include "foundation/CqAngle.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqChartFont.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRestored.h"
#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr int labelGap = 4;         // pixels between neighbours, and beside upright texts
constexpr int spareAcross = 6;      // a label may come close to the axis, and leave the view by a little
constexpr int usualBandBeside = 50; // pixels that also short labels of an upright axis take
constexpr double defaultInterval = 10.0;
constexpr double noInterval = -1.0;
constexpr double slopingDegree = -45.0;
constexpr double uprightDegree = 270.0;
constexpr std::size_t few = 100; ///< labels, so that each can be measured

} // namespace

CqAxisTickLabelView::CqAxisTickLabelView()
    : m_texts(std::make_unique<CqAxisTickTexts>(
        [this](double tick) {
            std::string text;
            if (m_delegate)
                m_delegate->axisTickLabelViewObtainTickLabel(this, tick, text);
            return text;
        },
        [this](double tick, const std::string& text) {
            return m_delegate ? m_delegate->axisTickLabelViewObtainCoreLength(this, tick, text) : 0;
        },
        [this] { return m_delegate ? m_delegate->axisTickLabelViewObtainSecondsPerTick(this) : 0.0; }))
{
    setColor(cqTrackColor);
    m_labelTextProperty.font.fontName = cqChartFontName;
    m_labelTextProperty.font.fontSize = 13;
    m_labelTextProperty.textAlign = CqTextAlign::Center;
    m_labelTextProperty.textOption = CqTextOption::SingleLineEllipsis;
    m_labelTextProperty.color = cqCaptionColor;
    updateTickLabelInfos();
    parts().derived(m_cqLabels).wired([this] { findLabels(); });
}

CqAxisTickLabelView::~CqAxisTickLabelView() = default;

// Text.

const CqFields<CqAxisTickLabelView>& CqAxisTickLabelView::fields()
{
    static const CqFields<CqAxisTickLabelView> rows{
        {"m_showTickLabels", &CqAxisTickLabelView::m_showTickLabels},
        {"m_showLabelInBound", &CqAxisTickLabelView::m_showLabelInBound},
        {"m_customLabelLength", &CqAxisTickLabelView::m_customLabelLength},
        {"m_maxLabelLength", &CqAxisTickLabelView::m_maxLabelLength},
        {"m_autoRotateLabels", &CqAxisTickLabelView::m_autoRotateLabels},
        {"m_tickLabelRotationType", &CqAxisTickLabelView::m_tickLabelRotationType},
        {"m_tickLabelIntervalMode", &CqAxisTickLabelView::m_tickLabelIntervalMode},
        {"m_useFixedTickLabelIntervalForAutoIntervalMode",
         &CqAxisTickLabelView::m_useFixedTickLabelIntervalForAutoIntervalMode},
        {"m_tickLabelInterval", &CqAxisTickLabelView::m_tickLabelInterval},
        {"m_labelTextProperty", &CqAxisTickLabelView::m_labelTextProperty},
    };
    return rows;
}

void CqAxisTickLabelView::customSerialize()
{
    CqObject::customSerialize();
    serializeValue("m_position", m_position);
    serializeValue("m_tickInterval", m_tickInterval);
    serializeObjectList("m_cqLabels", m_cqLabels);
    fields().serialize(*this, *this);
}

std::string CqAxisTickLabelView::customSerializeTypeID()
{
    return "CqAxisTickLabelView";
}

bool CqAxisTickLabelView::customDeserialize()
{
    bool isComplete = CqObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    isComplete &= deserializeValue("m_position", m_position);
    isComplete &= deserializeValue("m_tickInterval", m_tickInterval);
    // The labels are children: a second read would make second owners.
    unsigned long long count = 0;
    std::vector<long long> ids;
    std::vector<std::string> typeIds;
    isComplete &= deserializePeekObjectList("m_cqLabels", count, ids, typeIds);
    isComplete &= fields().deserialize(*this, *this);
    updateTickLabelInfos();
    requireUpdate();
    return isComplete;
}

// Properties.

void CqAxisTickLabelView::requireUpdate()
{
    m_needsUpdate = true;
    setRequireToVerifyLayout(true);
}

template<class T>
void CqAxisTickLabelView::changeMeasure(T& field, T value)
{
    if (field == value)
        return;
    field = value;
    requireUpdate();
}

void CqAxisTickLabelView::setShowTickLabels(bool show)
{
    changeMeasure(m_showTickLabels, show);
}

void CqAxisTickLabelView::setShowLabelInBound(bool inBound)
{
    changeMeasure(m_showLabelInBound, inBound);
}

void CqAxisTickLabelView::setAutoRotateLabels(bool autoRotate)
{
    changeMeasure(m_autoRotateLabels, autoRotate);
}

void CqAxisTickLabelView::setTickLabelRotationType(CqAxisTickLabelRotationType type)
{
    changeMeasure(m_tickLabelRotationType, type);
}

void CqAxisTickLabelView::setTickLabelIntervalMode(CqAxisTickLabelIntervalMode mode)
{
    changeMeasure(m_tickLabelIntervalMode, mode);
}

void CqAxisTickLabelView::setTickLabelInterval(double interval)
{
    changeMeasure(m_tickLabelInterval, interval);
}

void CqAxisTickLabelView::setUseFixedTickLabelIntervalForAutoIntervalMode(bool useFixed)
{
    changeMeasure(m_useFixedTickLabelIntervalForAutoIntervalMode, useFixed);
}

void CqAxisTickLabelView::setCustomLabelLength(int length)
{
    changeMeasure(m_customLabelLength, length);
}

void CqAxisTickLabelView::setLabelColor(CqColor color)
{
    if (m_labelTextProperty.color == color)
        return;
    m_labelTextProperty.color = color;
    setRequireToVerifyLayout(true); // each label has its own looks
}

void CqAxisTickLabelView::setLabelTextProperty(CqTextProperty property)
{
    CqTextProperty recolored = m_labelTextProperty;
    recolored.color = property.color;
    const bool isOnlyRecolored = property == recolored && property != m_labelTextProperty;
    m_labelTextProperty = std::move(property);
    if (!isOnlyRecolored) {
        requireUpdate();
        updateTickLabelInfos();
        return;
    }
    for (CqChartLabel* label : m_cqLabels) {
        CqTextProperty own = label->getTextProperty();
        own.color = m_labelTextProperty.color;
        label->setTextProperty(own);
    }
    invalidate();
}

// Ticks.

void CqAxisTickLabelView::reloadData()
{
    m_chart = nullptr;
    for (CqObject* node = getParent(); node && !m_chart; node = node->getParent())
        m_chart = dynamic_cast<CqChart*>(node);
    reloadTicks();
    updateTickLabelInfos();
    requireUpdate();
}

void CqAxisTickLabelView::reloadTicks()
{
    std::vector<double> ticks;
    const int count = m_delegate ? m_delegate->axisTickLabelViewObtainTickLabelCount(this) : 0;
    for (int i = 0; i < count; ++i)
        ticks.push_back(m_delegate->axisTickLabelViewObtainTick(this, i));
    m_texts->setTicks(std::move(ticks));
    m_visibleTicksBegin = m_visibleTicksEnd = 0;
}

/// Texts are asked for once they are needed: a chart reloads several times in a row.
void CqAxisTickLabelView::updateTickLabelInfos()
{
    m_texts->reset(m_labelTextProperty, isLevelBand() ? slopingDegree : 0.0);
}

void CqAxisTickLabelView::updateVisibleTicksCache()
{
    constexpr std::size_t fewTicks = 3;
    updateCache();
    const std::vector<double>& ticks = m_texts->allTicks();
    m_visibleTicksBegin = 0;
    m_visibleTicksEnd = ticks.size();
    if (!m_axis || ticks.size() <= fewTicks || !m_axis->isScrollable())
        return;
    const auto [first, last] = m_axis->obtainCurrentFirstLastValues();
    m_visibleTicksBegin = std::ranges::lower_bound(ticks, first) - ticks.begin();
    m_visibleTicksEnd = std::ranges::upper_bound(ticks, last) - ticks.begin();
}

std::vector<double> CqAxisTickLabelView::obtainVisibleTicks()
{
    updateVisibleTicksCache();
    const std::vector<double>& ticks = m_texts->allTicks();
    if (ticks.empty() || m_visibleTicksBegin > m_visibleTicksEnd)
        return {};
    const std::size_t begin = m_visibleTicksBegin - std::min<std::size_t>(m_visibleTicksBegin, 1);
    const std::size_t end = std::min(m_visibleTicksEnd + 1, ticks.size());
    return {ticks.begin() + begin, ticks.begin() + end};
}

std::string CqAxisTickLabelView::obtainTickLabel(double value)
{
    return m_texts->textOf(value);
}

// Measures.

int CqAxisTickLabelView::obtainPaddingAcross() const
{
    const CqPadding padding = getPadding();
    return isLevelBand() ? padding.top + padding.bottom : padding.left + padding.right;
}

void CqAxisTickLabelView::setMeaning(CqChartDataType type, bool isScale, bool areRanges)
{
    if (m_texts->setMeaning(type, isScale, areRanges))
        requireUpdate();
}

void CqAxisTickLabelView::setGroups(std::size_t firstEnd, std::size_t length)
{
    changeMeasure(m_firstGroupEnd, firstEnd);
    changeMeasure(m_groupLength, std::max<std::size_t>(length, 1));
}

bool CqAxisTickLabelView::hasLabels()
{
    return m_showTickLabels && m_texts->longest();
}

void CqAxisTickLabelView::setRoomAcross(int length, bool isShared)
{
    changeMeasure(m_roomAcross, length);
    changeMeasure(m_isRoomShared, isShared);
}

int CqAxisTickLabelView::obtainLabelLength()
{
    updateCache();
    if (!m_showTickLabels)
        return obtainPaddingAcross();
    if (!m_texts->longest() || !hasRoomForSome())
        return 1;
    int least = isLevelBand() ? 0 : usualBandBeside;
    if (m_isRoomShared)
        least = std::min(least, m_roomAcross / 2);
    return std::clamp(std::max(obtainPaddingAcross() + m_labelLength, least), 1, std::max(m_roomAcross, 1));
}

/// Of names, it is the first letter that needs room, so that the shortest may need the most.
int CqAxisTickLabelView::obtainLeastLength()
{
    return std::max(obtainLeastLength(*m_texts->longest()), obtainLeastLength(*m_texts->shortest()));
}

bool CqAxisTickLabelView::hasRoomForAll()
{
    return hasLevelTexts() || obtainLeastLength() <= m_roomAcross;
}

bool CqAxisTickLabelView::hasRoomForSome()
{
    return hasRoomFor(*m_texts->longest()) || hasRoomFor(*m_texts->shortest());
}

int CqAxisTickLabelView::obtainLeastLength(double tick)
{
    const double cut = m_texts->measure(tick).size.width - m_texts->leastWidth(tick);
    return cqCeilToInt(obtainPaddingAcross() + measureLabelLength(tick) - cut * steepness() - spareAcross);
}

/// Whether the label would tell something with all the room that the view can get.
bool CqAxisTickLabelView::hasRoomFor(double tick)
{
    return hasLevelTexts() || obtainLeastLength(tick) <= m_roomAcross;
}

void CqAxisTickLabelView::update(bool force)
{
    if (force && !m_updating)
        m_needsUpdate = true;
    setRequireToVerifyLayout(true);
}

void CqAxisTickLabelView::updateCache()
{
    // What the view asks for changes the axis, which has its chart call `update` again.
    if (!m_axis || m_updating)
        return;
    m_axis->update();
    if (!m_needsUpdate)
        return;
    const CqRestored updating(m_updating, true);
    recalculate();
    m_needsUpdate = false; // not before: the host may have thrown
    m_axis->update();
}

/// From the axis, the texts and the settings only, and nothing that was worked out before: or the chart would
/// move when it is laid out again.
void CqAxisTickLabelView::recalculate()
{
    const int formerLength = m_labelLength;
    const bool isAuto = isLevelBand() && m_tickLabelRotationType == CqAxisTickLabelRotationType::Auto;
    m_currentRotationType =
        isLevelBand() && !isAuto ? m_tickLabelRotationType : CqAxisTickLabelRotationType::Horizontal;
    m_isThinned = false;
    m_texts->skipNone();
    settleRoomAtEnd();
    const bool mayRepeat =
        m_tickLabelIntervalMode != CqAxisTickLabelIntervalMode::Auto || !m_texts->areDates();
    if (!mayRepeat && (m_texts->isScale() || isAnyLeftOut()) && m_texts->skipRepeated())
        settleRoomAtEnd();
    if (isAuto && isAnyLeftOut())
        turnLabels();
    if (doLabelsOverlap(m_axis->obtainCurrentValueSpacing())) {
        m_isThinned = true;
        settleRoomAtEnd();
    }
    constexpr bool mayShrink = true;
    if (m_axis->isScrollable())
        settleRoomAtEnd(mayShrink);
    updateLabelLength();
    if (m_delegate && m_labelLength != formerLength)
        m_delegate->axisTickLabelLabelLengthChanged(this);
}

/// The room that labels need at the end narrows the spacing, the spacing decides which labels there are, and
/// these decide on the room. So it grows from nothing until it is enough. Where fewer labels are left then, the
/// last one may be another, and the room begins anew for that. A scale that scrolls keeps its spacing, and must
/// not be shorter for a moment: the user may have scrolled to its end. So it only grows, until `mayShrink` says that
/// the labels are those that stay.
void CqAxisTickLabelView::settleRoomAtEnd(bool mayShrink)
{
    constexpr int mostRounds = 10;
    if (!m_axis->isScrollable())
        requestRoomAtEnd(0.0);
    const double most = m_axis->obtainAxisLength() / 2.0; // the rest is for the data
    m_currentTickLabelInterval = noInterval;
    for (int round = 0; round < mostRounds; ++round) {
        const double fitting = calcTickLabelInterval(m_axis->obtainCurrentValueSpacing());
        if (fitting > m_currentTickLabelInterval) {
            m_currentTickLabelInterval = fitting;
            if (!m_axis->isScrollable() && !m_sharesRoomAtEnd)
                requestRoomAtEnd(0.0);
        }
        updateFirstTickLabelToShow();
        const double present = m_axis->getExtraLength(getExtraLengthKey());
        const double required = std::max(0.0, std::min(present + calcExtraLengthRequired(), most));
        if (required == present || (required < present && !mayShrink))
            return;
        requestRoomAtEnd(required);
    }
}

void CqAxisTickLabelView::requestRoomAtEnd(double length)
{
    if (m_delegate)
        m_delegate->axisTickLabelViewRequestExtraLengthAtTheEnd(this, length);
}

void CqAxisTickLabelView::updateLabelLength()
{
    m_labelLength = 0;
    if (m_showTickLabels)
        m_labelLength = m_customLabelLength > 0 ? m_customLabelLength : measureShownLabels();
    if (m_customLabelLength <= 0 && m_maxLabelLength > 0 && getVisible())
        m_labelLength = std::min(m_labelLength, m_maxLabelLength);
}

/// What the labels take across the axis. Of names, the longest may be one that is left out. Figures of a scale are
/// alike, and of neighbours with the same text, any may come into view.
int CqAxisTickLabelView::measureShownLabels()
{
    const std::vector<double>& ticks = m_texts->ticks();
    const double interval = m_currentTickLabelInterval;
    const bool areSomeLeftOut = interval > 1.0 && !m_texts->isScale() && !m_texts->isSkipping();
    if (hasLevelTexts() || !areSomeLeftOut || static_cast<double>(ticks.size()) / interval > few)
        return measureLabelLength();
    int length = 0;
    for (std::size_t i = 0; i < ticks.size(); ++i)
        if (shouldShowTick(i) && hasRoomFor(ticks[i]))
            length = std::max(length, measureLabelLength(ticks[i]));
    return length;
}

/// What the longest label takes across the axis; of few figures, the longest one that has room there.
int CqAxisTickLabelView::measureLabelLength()
{
    const double* const found = m_texts->longest();
    if (!found)
        return 0;
    const double longest = *found; // a copy, like the ticks: with another format, the host brings new ones
    if (m_texts->ticks().size() > few || hasRoomFor(longest))
        return measureLabelLength(longest);
    int length = 0;
    for (const double tick : std::vector<double>(m_texts->ticks()))
        if (hasRoomFor(tick))
            length = std::max(length, measureLabelLength(tick));
    return length;
}

int CqAxisTickLabelView::measureLabelLength(double tick)
{
    const CqVirtualAxisLabelInfo& info = m_texts->measure(tick);
    if (!isLevelBand())
        return info.size.width + labelGap;
    switch (m_currentRotationType) {
    case CqAxisTickLabelRotationType::Auto:
        return 0;
    case CqAxisTickLabelRotationType::Horizontal:
        return info.size.height;
    case CqAxisTickLabelRotationType::Vertical:
        return info.size.width + labelGap;
    case CqAxisTickLabelRotationType::Degrees45:
        return info.rotatedSize.height;
    }
    return 0;
}

// Rotation.

bool CqAxisTickLabelView::doLabelsTouch(double valueSpacing)
{
    if (!m_showTickLabels)
        return false;
    return m_texts->doTouch(cqFloorToInt(obtainOwnInterval()), valueSpacing, labelGap);
}

/// Whether labels can't be read that the host has chosen. Lines may come close: letters take half of their
/// height.
bool CqAxisTickLabelView::doLabelsOverlap(double valueSpacing)
{
    if (m_tickLabelIntervalMode == CqAxisTickLabelIntervalMode::Auto || !m_texts->longest())
        return false;
    if (hasLevelTexts())
        return doLabelsTouch(valueSpacing);
    const double letters = m_texts->measure(*m_texts->longest()).size.height * 0.5;
    const double distance = obtainLabelDistance(obtainOwnInterval(), valueSpacing);
    return distance > 0.0 && distance * steepness() < letters;
}

/// Whether some of the labels that the host wants have no room.
bool CqAxisTickLabelView::isAnyLeftOut()
{
    const double spacing = m_axis->obtainCurrentValueSpacing();
    const double interval = obtainOwnInterval();
    // Those that are left out would have touched the others, and might have wanted more room at the end.
    if (hasLevelTexts())
        return m_currentTickLabelInterval > interval || doLabelsTouch(spacing);
    const double distance = obtainLabelDistance(interval, spacing);
    return distance > 0.0 && distance < obtainLineDistance();
}

/// Unless level ones tell enough.
void CqAxisTickLabelView::turnLabels()
{
    const bool mayStayLevel =
        m_tickLabelIntervalMode == CqAxisTickLabelIntervalMode::Auto && !isOnlyLabel(m_firstTickLabelToShow);
    m_currentRotationType = CqAxisTickLabelRotationType::Degrees45;
    if (doesTurningHideLabels() || (mayStayLevel && isTurningTooDear()))
        m_currentRotationType = CqAxisTickLabelRotationType::Horizontal;
    else
        settleRoomAtEnd();
}

/// Between two labels of a scale, a reader finds those that are left out, and the room tells more as a part of the
/// data. Days and amounts in a row are as good as a scale, once turning doesn't show all of them either. Of ranges,
/// each tells where its neighbours end. And often turning shows no more than before.
bool CqAxisTickLabelView::isTurningTooDear()
{
    constexpr int leastPart = 6;     // of the chart's height
    constexpr double longText = 2.5; // lines; of shorter ones, turning shows many more
    constexpr int enoughRanges = 3;
    const double levelInterval = m_currentTickLabelInterval;
    if (m_texts->isScale()
        || (levelInterval > 1.0
            && calcTickLabelInterval(m_axis->obtainCurrentValueSpacing()) >= levelInterval))
        return true;
    const CqSize longest = m_texts->measure(*m_texts->longest()).size;
    if (!m_chart || measureLabelLength() * leastPart <= m_chart->getRect().height
        || longest.width <= longText * longest.height)
        return false;
    return !m_texts->areNames()
        && (isAnyLeftOut() || (m_texts->areRanges() && countInView(levelInterval) >= enoughRanges));
}

/// Then it is better that some of them go, and the others stay level: unless that leaves a single one, and
/// turning several whole ones. What is left of a shortened date that begins with its day reads like another one.
bool CqAxisTickLabelView::doesTurningHideLabels()
{
    if (m_tickLabelIntervalMode != CqAxisTickLabelIntervalMode::Auto)
        return !hasRoomForSome();
    const int room = m_roomAcross + spareAcross - obtainPaddingAcross();
    const auto isWhole = [&](double tick) { return measureLabelLength(tick) <= room; };
    if (hasRoomForAll() && (!m_texts->areDatesFromDigits() || isWhole(*m_texts->longest())))
        return false;
    const std::vector<double>& ticks = m_texts->ticks();
    return ticks.size() > few || !isOnlyLabel(m_firstTickLabelToShow)
        || std::ranges::count_if(ticks, isWhole) < 2;
}

double CqAxisTickLabelView::rotationDegree() const
{
    if (!isLevelBand())
        return 0.0;
    if (m_currentRotationType == CqAxisTickLabelRotationType::Degrees45)
        return slopingDegree;
    return m_currentRotationType == CqAxisTickLabelRotationType::Vertical ? uprightDegree : 0.0;
}

/// How much of a text's length lies across the axis.
double CqAxisTickLabelView::steepness() const
{
    return isLevelBand() ? std::fabs(std::sin(cqToRadians(rotationDegree()))) : 1.0;
}

// The interval.

double CqAxisTickLabelView::atLeastOne(double interval)
{
    return interval >= 1.0 ? interval : defaultInterval;
}

bool CqAxisTickLabelView::showsAll() const
{
    return m_tickLabelIntervalMode == CqAxisTickLabelIntervalMode::All && !m_isThinned;
}

/// Also where ticks are not as far from each other, such as the beginnings of years: every second one would
/// be too many here and too few there.
bool CqAxisTickLabelView::isAutoWithoutInterval() const
{
    return m_tickLabelIntervalMode == CqAxisTickLabelIntervalMode::Auto
        && (!m_useFixedTickLabelIntervalForAutoIntervalMode || !m_texts->haveEqualDistances());
}

/// The least that the host wants.
double CqAxisTickLabelView::obtainOwnInterval() const
{
    return m_tickLabelIntervalMode == CqAxisTickLabelIntervalMode::Custom ? atLeastOne(m_tickLabelInterval)
                                                                          : 1.0;
}

double CqAxisTickLabelView::obtainLabelDistance(double interval, double valueSpacing) const
{
    return m_texts->leastDistance() * interval * valueSpacing;
}

double CqAxisTickLabelView::calcTickLabelInterval(double valueSpacing)
{
    if (!(valueSpacing > 0.0) || isAutoWithoutInterval() || !m_texts->longest())
        return noInterval;
    const bool isFree = m_tickLabelIntervalMode == CqAxisTickLabelIntervalMode::Auto || m_isThinned;
    return isFree ? calcFittingInterval(valueSpacing) : obtainOwnInterval();
}

/// The smallest multiple of the host's that leaves a gap between labels as long as the longest.
double CqAxisTickLabelView::calcFittingInterval(double valueSpacing)
{
    const double own = obtainOwnInterval();
    const double step = obtainLabelDistance(own, valueSpacing);
    if (!(step > 0.0))
        return own;
    const double room =
        hasLevelTexts() ? m_texts->measure(*m_texts->longest()).size.width + labelGap : obtainLineDistance();
    const double count = std::max(1.0, std::ceil(room / step - cqTolerance));
    // Beside shorter ones, the longest may have room all the same.
    const bool doAllFit = count > 1.0 && hasLevelTexts() && !doLabelsTouch(valueSpacing);
    if (doAllFit || count == 1.0)
        return own;
    const double interval = keepGroups(keepRoundTimes(count) * own);
    // Turned ones would shorten both sides of a tornado to half. Its ends tell the scale, too.
    const auto last = static_cast<double>(m_texts->ticks().size() - 1);
    const bool doEndsFit = m_sharesRoomAtEnd && hasLevelTexts() && interval > last
        && !m_texts->doTouch(m_texts->ticks().size() - 1, valueSpacing, labelGap);
    return doEndsFit ? last : interval;
}

/// Of dates and times, the next larger number that people count in, as long as two names stay in view.
double CqAxisTickLabelView::keepRoundTimes(double count)
{
    const double own = obtainOwnInterval();
    const int inView = countInView(own);
    const int most = m_axis->isScrollable() ? inView / 2 : inView - 1;
    return m_texts->roundUpTimes(cqTruncToInt(count), cqTruncToInt(own), most);
}

/// How many labels show at least, wherever the axis is scrolled.
int CqAxisTickLabelView::countInView(double interval)
{
    if (!m_axis->isScrollable())
        return cqCeilToInt(static_cast<double>(m_texts->ticks().size()) / interval);
    const CqRect view = m_axis->getContentRect();
    const double length = isLevelBand() ? view.width : view.height;
    return cqFloorToInt(length / obtainLabelDistance(interval, m_axis->obtainCurrentValueSpacing()));
}

/// The next larger interval that names the same ticks of each group.
double CqAxisTickLabelView::keepGroups(double interval) const
{
    const auto length = static_cast<double>(m_groupLength);
    const auto isKept = [&] {
        return std::fmod(length, interval) == 0.0 || std::fmod(interval, length) == 0.0;
    };
    for (std::size_t i = 1; i < m_groupLength && !isKept(); ++i)
        interval += obtainOwnInterval();
    return interval;
}

/// Whether labels stand side by side, each as long as its text. Others have their lines next to each other:
/// those of an upright axis, and turned ones.
bool CqAxisTickLabelView::hasLevelTexts() const
{
    return isLevelBand() && m_currentRotationType == CqAxisTickLabelRotationType::Horizontal;
}

/// A line has some room of its own above and below its letters, which names one below the other may share, as long as
/// most of their letters have theirs: for the worst pair, each second name would go. Figures of a scale stay further
/// apart.
double CqAxisTickLabelView::obtainLineDistance()
{
    constexpr int spareHeight = 2; // pixels, of turned ones
    constexpr double spareShare = 0.3;
    constexpr double closest = 0.86; // of the usual distance: capitals over letters that hang down
    const double* const longest = m_texts->longest();
    if (!longest)
        return 0.0;
    const double height = m_texts->measure(*longest).size.height;
    if (isLevelBand())
        return std::max(height - spareHeight, 0.0);
    // Korean letters are as high as the font is large.
    const double usual = std::max<double>(height - spareShare * cqLineHeight(m_labelTextProperty),
                                          m_labelTextProperty.font.fontSize);
    const bool areClose = obtainLabelDistance(1.0, m_axis->obtainCurrentValueSpacing()) < usual;
    if (!areClose || m_texts->isScale() || m_texts->ticks().size() > few)
        return usual;
    return std::clamp(m_texts->inkHeight(), closest * usual, usual);
}

/// From this label on, the others are counted: from 0, or else from one end, where that of the outermost group is.
/// Downward, that is the first one: a ranking without its number 1 is none.
void CqAxisTickLabelView::updateFirstTickLabelToShow()
{
    m_firstTickLabelToShow = -1;
    m_nearestShown = {};
    const std::vector<double>& ticks = m_texts->ticks();
    if (!m_showTickLabels || ticks.empty() || showsAll())
        return;
    const auto zero = std::ranges::lower_bound(ticks, 0.0);
    if (zero != ticks.end() && *zero == 0.0) {
        m_firstTickLabelToShow = zero - ticks.begin();
        if (!isOnlyLabel(m_firstTickLabelToShow))
            return;
        m_nearestShown = {};
    }
    const bool isFromStart = m_axis->getApplyExtralengthToTheEnd() || m_axis->getVectorNotationY() < 0;
    const long long last = static_cast<long long>(ticks.size()) - 1;
    const long long firstEnd = std::min(static_cast<long long>(m_firstGroupEnd), last);
    m_firstTickLabelToShow =
        isFromStart ? firstEnd : last - (last - firstEnd) % static_cast<long long>(m_groupLength);
    if (ticks[m_firstTickLabelToShow] == 0.0 && hasRoomFor(ticks[last - m_firstTickLabelToShow]))
        m_firstTickLabelToShow = last - m_firstTickLabelToShow;
}

bool CqAxisTickLabelView::isOnlyLabel(std::size_t index)
{
    const std::size_t last = m_texts->ticks().size() - 1;
    if (isAutoWithoutInterval())
        return findNearestShown(0) == index && findNearestShown(last) == index;
    return static_cast<double>(std::max(index, last - index)) < atLeastOne(m_currentTickLabelInterval);
}

// Room.

/// How far labels may stick out of the view.
CqPadding CqAxisTickLabelView::obtainExtraPaddingForDrawing()
{
    CqPadding padding;
    const bool isScrollable = m_axis->isScrollable();
    if (m_axis->getVectorNotationX() != 0) {
        padding.top = padding.bottom = 2;
        if (!isScrollable)
            padding.left = padding.right = 10;
    }
    if (m_axis->getVectorNotationY() != 0) {
        padding.left = padding.right = 2;
        if (!isScrollable)
            padding.top = padding.bottom = 8;
    }
    return padding;
}

CqRect CqAxisTickLabelView::obtainDrawingRect()
{
    const CqPadding padding = obtainExtraPaddingForDrawing();
    return cqInflateRect(getContentRect(), padding.top, padding.bottom, padding.left, padding.right);
}

/// The first or last label that is shown.
std::size_t CqAxisTickLabelView::outermostLabel(bool atEnd) const
{
    const long long last = static_cast<long long>(m_texts->ticks().size()) - 1;
    const long long anchor = m_firstTickLabelToShow;
    if (anchor < 0 || isAutoWithoutInterval() || !(m_currentTickLabelInterval > 0.0))
        return atEnd ? last : 0;
    const double interval = atLeastOne(m_currentTickLabelInterval);
    const long long room = atEnd ? last - anchor : anchor;
    const auto distance = static_cast<long long>(std::floor(std::floor(room / interval) * interval));
    return atEnd ? anchor + distance : anchor - distance;
}

/// By how much the outermost label leaves the drawing rectangle; what is left of that
/// when negative.
double CqAxisTickLabelView::calcExtraLengthRequired()
{
    if (!m_showTickLabels || !getVisible() || m_texts->ticks().empty())
        return -m_axis->getExtraLength(getExtraLengthKey()); // give it back
    bool atEnd = m_axis->getApplyExtralengthToTheEnd();
    bool isConsidered =
        m_delegate && m_delegate->axisTickLabelViewShouldConsiderStartEndLabelLength(this, atEnd);
    isConsidered &= !isAutoWithoutInterval(); // it leaves out a label that doesn't fit
    // Room at the other end would never be enough, and each round would ask for more.
    atEnd = m_axis->getApplyExtralengthToTheEnd() || !m_axis->isReversed();

    const double tick = m_texts->ticks()[outermostLabel(atEnd)];
    CqRect label = placeLabel(tick, m_texts->measure(tick), measureLabelLength(), getContentRect(), 0).rect;
    if (!isConsidered)
        label = {std::max(label.x, 0), std::max(label.y, 0), 0, 0};

    const CqRect axis = translateRect(m_axis->getContentRect(), m_axis, this);
    const double length = m_axis->obtainAxisLength();
    const CqPadding padding = obtainExtraPaddingForDrawing();
    const int x = m_axis->getVectorNotationX(), y = m_axis->getVectorNotationY();
    if (x != 0 && (x > 0) == atEnd)
        return cqMaxX(label) - (axis.x + length) - padding.right;
    if (x != 0)
        return -label.x - padding.left;
    if (y != 0 && (y > 0) == atEnd)
        return -label.y - padding.top;
    if (y != 0)
        return cqMaxY(label) - (axis.y + length) - padding.bottom;
    return 0.0;
}

/// It is the first one or a longer one behind it. A level one moves towards the next instead, as far as there is room.
/// Figures of a scale are short, and tell as much where the first one is missing.
int CqAxisTickLabelView::obtainLengthBeforeAxis()
{
    updateCache();
    const bool areFigures = m_texts->isScale() && !m_texts->areDates();
    if (!m_axis || !hasLabels() || !isLevelBand() || areFigures)
        return 0;
    const CqRect content = getContentRect();
    const std::vector<CqRect> labels = listLabelsFromLeft(content);
    if (hasLevelTexts()) {
        const int room = labels.size() < 2 ? content.width : labels[1].x - cqMaxX(labels[0]) - labelGap;
        return labels.empty() ? 0 : std::max(-labels[0].x - std::max(room, 0), 0);
    }
    int length = 0;
    for (const CqRect label : labels) // what is too high is cut at its lower end, and as much at its left
        length = std::max(length, -label.x - std::max(label.height - content.height, 0));
    return length;
}

int CqAxisTickLabelView::obtainTopOfLabels(CqRect rect)
{
    updateCache();
    int top = cqMaxY(rect);
    if (!m_axis || !getVisible() || !hasLabels() || m_position != CqPosition::Top)
        return top;
    const CqRect content = getContentRect();
    const int halfLine = cqRoundToInt(std::sqrt(0.5) * m_labelTextProperty.font.fontSize);
    for (const CqRect label : listLabelsFromLeft(content)) {
        if (label.x >= cqMaxX(rect) || cqMaxX(label) <= rect.x)
            continue;
        int start = label.y;
        // A sloping text crosses its box from the lower left corner to the upper right one.
        if (m_currentRotationType == CqAxisTickLabelRotationType::Degrees45)
            start = std::max(start, cqMidX(label) + cqMidY(label) - halfLine - cqMaxX(rect));
        if (start < cqMaxY(content)) // what is lower is cut
            top = std::min(top, start);
    }
    return top;
}

/// Two, and more as long as they might reach beyond the axis.
std::vector<CqRect> CqAxisTickLabelView::listLabelsFromLeft(CqRect content)
{
    m_nearestShown = {};
    const std::vector<double>& ticks = m_texts->ticks();
    const bool isRightward = m_axis->getVectorNotationX() > 0;
    const auto place = [&](double tick) {
        return placeLabel(tick, m_texts->measure(tick), m_labelLength, content, 0).rect;
    };
    const int longest = place(*m_texts->longest()).width;
    std::vector<CqRect> labels;
    for (std::size_t i = 0; i < ticks.size(); ++i) {
        const std::size_t index = isRightward ? i : ticks.size() - 1 - i;
        if (!shouldShowTick(index))
            continue;
        labels.push_back(place(ticks[index]));
        if (labels.size() > 1 && cqMaxX(labels.back()) > longest)
            break;
    }
    return labels;
}

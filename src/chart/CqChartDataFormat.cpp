#include "chart/CqChartDataFormat.h"

#include "chart/CqCalendarWords.h"
#include "chart/CqChartDateTimeFormatting.h"
#include "chart/CqGroupCharacter.h"
#include "foundation/CqAlive.h"
#include "foundation/CqDecimals.h"
#include "foundation/CqFinally.h"
#include "foundation/CqRestored.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>
#include <utility>

namespace
{

constexpr int automaticDecimals = -1;
/// More than any double has; a text from outside may ask for billions.
constexpr int maxDecimals = 1100;

constexpr int usualDecimals = 2;
constexpr int mostAutomaticDecimals = 6;

/// As many as the step has, up to six digits: a third has no end.
int decimalsForStep(double step)
{
    constexpr int maxDigits = 6;
    constexpr double tolerance = 1e-9; // of the step: it may come from a subtraction
    if (!(step > 0.0) || !std::isfinite(step))
        return 0;
    const int most = maxDigits - 1 - static_cast<int>(std::floor(std::log10(step)));
    return cqCountDecimals(step, step * tolerance, most);
}

/// Nobody sees less than a hundredth of a step. What rounding has left in the start is far less.
int decimalsForStart(double start, double step)
{
    constexpr double tolerance = 0.01;
    return step > 0.0 && std::isfinite(start) ? cqCountDecimals(start, step * tolerance) : 0;
}

} // namespace

CqChartDataFormat::CqChartDataFormat() : CqPropertyAccessor(this) {}

CqChartDataFormat::CqChartDataFormat(const CqChartDataFormat& other)
    : CqJsonObject(other), CqPropertyAccessor(other), m_calendarWords(other.m_calendarWords)
{
    copyFrom(&other);
}

/// Its id stays, too: texts from before mean this format.
CqChartDataFormat& CqChartDataFormat::operator=(const CqChartDataFormat& other)
{
    const bool isChanged = !hasSameSettings(other);
    copyFrom(&other);
    if (!m_calendarWords)
        m_calendarWords = other.m_calendarWords;
    // Some charts ask their host in the event, and hosts also assign while they answer: one that does so with
    // another format each time would never come to an end.
    if (isChanged && !std::exchange(m_tellsOfAssignment, true)) {
        const CqFinally told([self = CqAlive(this)] {
            if (self)
                self->m_tellsOfAssignment = false;
        });
        notifyUpdated();
    }
    return *this;
}

const CqFields<CqChartDataFormat>& CqChartDataFormat::fields()
{
    using Format = CqChartDataFormat;
    static const CqFields<Format> rows{
        {"m_prefix", &Format::m_prefix, &Format::setPrefix},
        {"m_useCustomUnit", &Format::m_useCustomUnit, &Format::setUseCustomUnit},
        {"m_suffix", &Format::m_suffix, &Format::setSuffix},
        {"m_divider", &Format::m_divider, &Format::setDivider},
        {"m_thousandsSeparator", &Format::m_thousandsSeparator, &Format::setThousandsSeparator},
        {"m_decimalSeparator", &Format::m_decimalSeparator, &Format::setDecimalSeparator},
        {"m_decimals", &Format::m_decimals, &Format::setDecimals},
        {"m_negative", &Format::m_negative, &Format::setNegative},
        {"m_dateTimeMode", &Format::m_dateTimeMode, &Format::setDateTimeMode},
        {"m_datePresetFormat", &Format::m_datePresetFormat, &Format::setDatePresetFormat},
        {"m_timePresetFormat", &Format::m_timePresetFormat, &Format::setTimePresetFormat},
        {"m_customDateTimeFormat", &Format::m_customDateTimeFormat, &Format::setCustomDateTimeFormat},
    };
    return rows;
}

void CqChartDataFormat::customSerialize()
{
    fields().serialize(*this, *this);
}

std::string CqChartDataFormat::customSerializeTypeID()
{
    return "CqChartDataFormat";
}

bool CqChartDataFormat::customDeserialize()
{
    // The owner lays itself out at each event: one has to do for all settings.
    bool isUpdated = false;
    bool isComplete = false;
    {
        const CqRestored collecting(m_updatedEvent, [&isUpdated] { isUpdated = true; });
        isComplete = fields().deserialize(*this, *this);
    }
    if (isUpdated)
        notifyUpdated();
    return isComplete;
}

void CqChartDataFormat::copyFrom(const CqChartDataFormat* other)
{
    fields().copy(*this, *other);
}

/// Of those whose setters notify. Not by the texts: a host may assign in each of a hundred thousand answers.
bool CqChartDataFormat::hasSameSettings(const CqChartDataFormat& other) const
{
    const auto settings = [](const CqChartDataFormat& format) {
        return std::tie(format.m_prefix, format.m_suffix, format.m_thousandsSeparator,
                        format.m_decimalSeparator, format.m_decimals, format.m_negative,
                        format.m_dateTimeMode, format.m_datePresetFormat, format.m_timePresetFormat,
                        format.m_customDateTimeFormat);
    };
    // One that is no number doesn't equal itself, and divides nothing.
    const bool hasSameDivider = std::max(0.0, m_divider) == std::max(0.0, other.m_divider);
    return hasSameDivider && settings(*this) == settings(other);
}

void CqChartDataFormat::notifyUpdated() const
{
    // Called as a copy: the owner may replace its event in it.
    if (const auto event = m_updatedEvent)
        event();
}

std::string CqChartDataFormat::formatNumber(double value) const
{
    if (m_decimals != automaticDecimals)
        return formatNumber(value, fixedDecimals());
    const bool isWhole = cqIsWhole(divide(value)) || readsAsZero(value);
    return formatNumber(value, isWhole ? 0 : usualDecimals);
}

bool CqChartDataFormat::readsAsZero(double value, double trace) const
{
    return std::fabs(value) < trace
        && showsNoDigit(value, m_decimals == automaticDecimals ? usualDecimals : fixedDecimals());
}

bool CqChartDataFormat::showsNoDigit(double value, int decimals) const
{
    return cqRoundToDecimals(divide(value), decimals) == 0.0;
}

std::string CqChartDataFormat::formatNumberInSteps(double value, double step, double start) const
{
    const double distance = std::fabs(divide(step));
    const int decimals = std::max(decimalsForStep(distance), decimalsForStart(divide(start), distance));
    return m_decimals == automaticDecimals && decimals > usualDecimals ? formatNumber(value, decimals)
                                                                       : formatNumber(value);
}

std::string CqChartDataFormat::formatNumberExactly(double value) const
{
    const double magnitude = std::fabs(divide(value));
    if (m_decimals != automaticDecimals || cqIsWhole(magnitude) || !std::isfinite(magnitude))
        return formatNumber(value);
    // There may be a hundred thousand names: no text is made to see where its zeros begin.
    int decimals = usualDecimals;
    double scale = std::pow(10.0, usualDecimals);
    const double rounding = 0.5 * std::pow(10.0, -mostAutomaticDecimals);
    while (decimals < mostAutomaticDecimals
           && std::fabs(magnitude * scale - std::round(magnitude * scale)) >= rounding * scale) {
        scale *= 10.0;
        ++decimals;
    }
    return formatNumber(value, decimals);
}

double CqChartDataFormat::obtainSmallestStep() const
{
    if (m_decimals == automaticDecimals)
        return 0.0;
    return std::pow(10.0, -fixedDecimals()) * (m_divider > 0.0 ? m_divider : 1.0);
}

int CqChartDataFormat::fixedDecimals() const
{
    return m_decimals < 0 ? mostAutomaticDecimals : std::min(m_decimals, maxDecimals);
}

std::size_t CqChartDataFormat::obtainFigureLength(const std::string& text) const
{
    if (divide(1.0) != 1.0)
        return text.size();
    return text.substr(0, text.rfind(m_suffix)).find_last_of("0123456789") + 1; // none: 0
}

std::string CqChartDataFormat::formatNumber(double value, int decimals) const
{
    const double magnitude = obtainMagnitude(value, decimals);
    // A prefix that is just a doubled yen sign shows as one.
    const std::string prefix = m_prefix == "¥¥" ? "¥" : m_prefix;
    const std::string text = prefix + _doubleToString(magnitude, decimals) + m_suffix;

    // By the raw value: what rounds to zero keeps its sign, but for the trace of a sum.
    if (!(value < 0) || (value > -cqSumTrace && showsNoDigit(value, decimals)))
        return text;
    return m_negative == CqChartDataFormatNegative::RoundBrackets ? "(" + text + ")" : "-" + text;
}

/// By the unit. An exact half stays one: 1,150 are 1.15 k, for which a double holds a little less.
double CqChartDataFormat::obtainMagnitude(double value, int decimals) const
{
    const double magnitude = std::fabs(divide(value));
    const double lastDigit = m_divider / std::pow(10.0, decimals);
    const bool isHalf = std::fmod(std::fabs(value), lastDigit) == lastDigit / 2.0;
    return isHalf ? std::nextafter(magnitude, std::numeric_limits<double>::infinity()) : magnitude;
}

/// Takes no sign: `value` is a magnitude.
std::string CqChartDataFormat::_doubleToString(double value, int precision) const
{
    std::string text = cqFigureText(value, precision);
    const std::size_t wholeLength = std::min(text.find('.'), text.size());
    if (wholeLength < text.size() && m_decimalSeparator == CqChartDataFormatDecimalSeparator::Comma)
        text[wholeLength] = ',';
    if (m_thousandsSeparator != CqChartDataFormatThousandsSeparator::None) {
        constexpr std::size_t groupLength = 3; // "inf" and "nan" are just one group
        for (std::size_t end = wholeLength; end > groupLength;)
            text.insert(end -= groupLength, 1, cqGroupCharacter(m_thousandsSeparator));
    }
    return text;
}

std::string CqChartDataFormat::formatDateTime(std::string text, CqChartDataType dataType,
                                              CqChartAggregateType aggregateType) const
{
    const bool isPreset = m_dateTimeMode != CqChartDataFormatDateTimeMode::Custom;
    if (isPreset && m_datePresetFormat.empty() && m_timePresetFormat.empty())
        return text;
    const std::string pattern = dateTimePattern(dataType);
    const bool isMoment = dataType != CqChartDataType::String && dataType != CqChartDataType::Number;
    if (isPreset && isMoment && pattern.empty())
        return text;
    static const CqCalendarWords english;
    return cqFormatDateTime(std::move(text), dataType, aggregateType, pattern,
                            m_calendarWords ? *m_calendarWords : english);
}

std::string CqChartDataFormat::dateTimePattern(CqChartDataType dataType) const
{
    if (m_dateTimeMode == CqChartDataFormatDateTimeMode::Custom)
        return m_customDateTimeFormat;
    switch (dataType) {
    case CqChartDataType::Date:
        return m_datePresetFormat;
    case CqChartDataType::Time:
        return m_timePresetFormat;
    case CqChartDataType::DateTime: {
        const bool hasBoth = !m_datePresetFormat.empty() && !m_timePresetFormat.empty();
        return m_datePresetFormat + (hasBoth ? " " : "") + m_timePresetFormat;
    }
    case CqChartDataType::String:
    case CqChartDataType::Number:
        break;
    }
    return {};
}

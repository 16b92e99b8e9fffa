#pragma once

#include "chart/CqChartAggregateType.h"
#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"
#include "properties/CqPropertyAccessor.h"
#include "serialization/CqJsonObject.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>

struct CqCalendarWords;

/// How one field of a chart becomes text: numbers, dates and times.
///
/// The texts are the same in every locale of the host. Months and weekdays have the names that the host gives for
/// the English ones (`cqLocalizeString`), long and short, when the chart prepares its data. A format is its own
/// property target, copies too. Charts also take over one of a class of the host's own, but have a
/// `CqChartDataFormat` again in a page that is opened.
class CQ_API CqChartDataFormat : public CqJsonObject, public CqPropertyAccessor
{
public:
    CqChartDataFormat();
    /// Takes the settings, the words for months and weekdays, and the handler of `registerPropertyChangedHandler`: a
    /// host may put the copy in the place of its source. Nobody else hears of its changes, as it has no updated event.
    CqChartDataFormat(const CqChartDataFormat& other);
    /// Takes the settings, and the words only where there are none. Keeps its own updated event, which is called once
    /// at the end where a setting other than the custom unit flag has changed, and its own handler. What is assigned
    /// in that event calls it no more.
    CqChartDataFormat& operator=(const CqChartDataFormat& other);

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    /// Calls the updated event once at the end when it has read a setting other
    /// than the custom unit flag.
    bool customDeserialize() override;

    /// Takes over all settings, but not the updated event, and notifies nobody.
    void copyFrom(const CqChartDataFormat* other);

    // Formatting.

    /// The magnitude, divided and grouped, between prefix and suffix, and the
    /// mark of a negative value around it all. Exact halves round up: 2,500 are 3 k.
    std::string formatNumber(double value) const;
    /// Whether a value is no more than a trace that sums leave of a settled account, such as -0.0000000000002. It
    /// reads as 0 does, without a sign. What shows digits in a small unit is none.
    bool readsAsZero(double value, double trace = 0.5e-6) const;
    /// One of several numbers that lie `step` apart, from `start` on. Automatic decimals are as many for all
    /// of them as that takes, where it takes more than two. They tell the start to a hundredth of a step.
    std::string formatNumberInSteps(double value, double step, double start = 0.0) const;
    /// With as many automatic decimals as the number has, up to six, and not fewer than `formatNumber` has.
    std::string formatNumberExactly(double value) const;
    /// How far apart two numbers have to be at least for their texts to differ; 0.0 with automatic decimals.
    double obtainSmallestStep() const;
    /// How much of a number's text, in bytes from its start, must not be cut off: the digits, and with a
    /// divider the unit, too. 20 is not 20 M€.
    std::size_t obtainFigureLength(const std::string& text) const;
    /// Fills the date and time tokens of the pattern in force from `text`, which is as the
    /// provider delivered it: "2021-03-04 17:06:07.250" or parts of that, "2021 Q3", "2021 W05".
    /// Tokens for parts that the aggregate cuts off become "--"; one that is no part of a date or
    /// time cuts off none. The text comes back unchanged where there is no preset pattern for it, and where the
    /// pattern has no token for what it names, such as a quarter: "2021 Q3" is no "2021-----".
    std::string formatDateTime(std::string text, CqChartDataType dataType,
                               CqChartAggregateType aggregateType) const;

    // Settings. Each setter calls the updated event, also for an equal value.

    std::string getPrefix() const { return m_prefix; }
    void setPrefix(std::string prefix) { change(m_prefix, std::move(prefix)); }
    /// For the host's own use: no text depends on it, and its setter notifies
    /// nobody.
    bool getUseCustomUnit() const { return m_useCustomUnit; }
    void setUseCustomUnit(bool useCustomUnit) { m_useCustomUnit = useCustomUnit; }
    std::string getSuffix() const { return m_suffix; }
    void setSuffix(std::string suffix) { change(m_suffix, std::move(suffix)); }
    /// 0 or less: values are not divided.
    double getDivider() const { return m_divider; }
    void setDivider(double divider) { change(m_divider, divider); }
    CqChartDataFormatThousandsSeparator getThousandsSeparator() const { return m_thousandsSeparator; }
    void setThousandsSeparator(CqChartDataFormatThousandsSeparator separator)
    {
        change(m_thousandsSeparator, separator);
    }
    CqChartDataFormatDecimalSeparator getDecimalSeparator() const { return m_decimalSeparator; }
    void setDecimalSeparator(CqChartDataFormatDecimalSeparator separator)
    {
        change(m_decimalSeparator, separator);
    }
    /// -1: none for whole numbers, two for others: 0.004 reads "0.00", so small figures want a smaller unit. A lower
    /// value gives six.
    int getDecimals() const { return m_decimals; }
    void setDecimals(int decimals) { change(m_decimals, decimals); }
    CqChartDataFormatNegative getNegative() const { return m_negative; }
    void setNegative(CqChartDataFormatNegative negative) { change(m_negative, negative); }

    // Patterns of dates and times. The tokens are YYYY YY, QQ (Q3) q, MMMM (March) MMM
    // (Mar) MM M, WD (Thursday) Wd (Thu) wd (T), WW (W05) ww w, DD D; HH H, hh h (of 12
    // hours), mm m, SS S, p (PM). They have no marks: other words lose
    // those letters, and "Day DD" reads "4ay 04". The weeks of dates begin on Mondays, the first one with the
    // year's first Monday; the days before it are in week 0. Hosts that count others, such as those of ISO 8601,
    // deliver them as text, with the aggregate `Week`: "2021 W05". Durations of an hour or more need HH or H: with
    // "mm:SS", 75 minutes read "15:00".

    CqChartDataFormatDateTimeMode getDateTimeMode() const { return m_dateTimeMode; }
    void setDateTimeMode(CqChartDataFormatDateTimeMode mode) { change(m_dateTimeMode, mode); }
    std::string getDatePresetFormat() const { return m_datePresetFormat; }
    void setDatePresetFormat(const std::string& pattern) { change(m_datePresetFormat, pattern); }
    std::string getTimePresetFormat() const { return m_timePresetFormat; }
    void setTimePresetFormat(const std::string& pattern) { change(m_timePresetFormat, pattern); }
    std::string getCustomDateTimeFormat() const { return m_customDateTimeFormat; }
    void setCustomDateTimeFormat(const std::string& pattern) { change(m_customDateTimeFormat, pattern); }

    std::function<void()> getUpdatedEvent() const { return m_updatedEvent; }
    /// Called after each change of a setting; an empty function turns it off.
    void setUpdatedEvent(std::function<void()> event) { m_updatedEvent = std::move(event); }
    /// Whether the event tells of an assignment just now, and of no setter.
    bool isBeingAssigned() const { return m_tellsOfAssignment; }

    /// The chart's own, which it keeps in the host's language. Without any, names are English.
    void setCalendarWords(std::shared_ptr<const CqCalendarWords> words)
    {
        m_calendarWords = std::move(words);
    }

private:
    static const CqFields<CqChartDataFormat>& fields();

    template<class T>
    void change(T& setting, T value)
    {
        setting = std::move(value);
        notifyUpdated();
    }
    void notifyUpdated() const;
    bool hasSameSettings(const CqChartDataFormat& other) const;

    double divide(double value) const { return m_divider > 0 ? value / m_divider : value; }
    double obtainMagnitude(double value, int decimals) const;
    int fixedDecimals() const;
    bool showsNoDigit(double value, int decimals) const;
    std::string formatNumber(double value, int decimals) const;
    std::string _doubleToString(double value, int precision) const;
    std::string dateTimePattern(CqChartDataType dataType) const;

    std::string m_prefix;
    bool m_useCustomUnit = false;
    bool m_tellsOfAssignment = false; ///< just now; stands where no other member moves for it
    std::string m_suffix;
    double m_divider = 0.0;
    CqChartDataFormatThousandsSeparator m_thousandsSeparator = CqChartDataFormatThousandsSeparator::Comma;
    CqChartDataFormatDecimalSeparator m_decimalSeparator = CqChartDataFormatDecimalSeparator::Dot;
    int m_decimals = -1;
    CqChartDataFormatNegative m_negative = CqChartDataFormatNegative::Dash;
    CqChartDataFormatDateTimeMode m_dateTimeMode = CqChartDataFormatDateTimeMode::Preset;
    std::string m_datePresetFormat = "YYYY-MM-DD";
    std::string m_timePresetFormat = "HH:mm:SS";
    std::string m_customDateTimeFormat;
    std::function<void()> m_updatedEvent;
    std::shared_ptr<const CqCalendarWords> m_calendarWords;
};

#pragma once

#include "chart/CqCategoryDuration.h"
#include "charts/axis/CqVirtualAxisLabelInfo.h"
#include "foundation/CqEnums.h"
#include "foundation/CqTextProperty.h"
#include "render/CqLetterWidths.h"

#include <functional>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

/// The ticks of an axis, and how large the texts of their labels are.
///
/// A chart may have a hundred thousand categories, and measuring is dear. So each text is
/// asked for once, and its letters tell the most that it can take; only texts that somebody
/// has to know exactly are measured, and none twice.
class CqAxisTickTexts
{
public:
    using Source = std::function<std::string(double tick)>;
    /// How many bytes of a text must not be cut off.
    using Core = std::function<std::size_t(double tick, const std::string& text)>;

    /// How long it is from one tick to the next, where they are dates or times; 0.0: unknown.
    using SecondsPerTick = std::function<double()>;

    CqAxisTickTexts(Source source, Core core, SecondsPerTick secondsPerTick);

    /// Any order; equal ones count once, and what is no number doesn't count.
    void setTicks(std::vector<double> ticks);
    /// Ascending, and without those that are skipped. The functions below that name no tick are about these.
    const std::vector<double>& ticks() const { return row().ticks; }
    const std::vector<double>& allTicks() const { return m_all.ticks; }
    bool haveEqualDistances() const { return row().haveEqualDistances; }
    /// Of two neighbours; 0.0 where there are none.
    double leastDistance() const { return row().leastDistance; }
    /// Of neighbours with the same text, such as days that are told by their year, only the first one is among the
    /// ticks from now on; and none of those at the beginning of the axis, where it begins within a year. False: there
    /// are no such neighbours.
    bool skipRepeated();
    void skipNone() { m_isSkipping = false; }
    bool isSkipping() const { return m_isSkipping; }
    /// Of all ticks, whether one has the text of the one before.
    bool isRepeated(std::size_t index) const { return m_isRepeated[index]; }

    /// What the ticks are in the host's data, and whether they are places on a scale rather than categories, or
    /// categories that have both ends of a range as their text. False: as before. Without it, they are names.
    bool setMeaning(CqChartDataType type, bool isScale, bool areRanges);
    bool isScale() const { return m_isScale; }
    bool areDates() const { return m_type != CqChartDataType::String && m_type != CqChartDataType::Number; }
    bool areRanges() const { return m_areRanges; }
    /// Dates and times whose end is left out would read like others: "31 J", "5:00". "Janu" doesn't.
    bool areDatesFromDigits();
    /// Not so are texts that ascend and look like dates, and times that go on behind midnight.
    bool areNames();

    /// Texts or their looks have changed. `degree` is how far a text may be turned.
    void reset(const CqTextProperty& property, double degree);

    /// The tick with the longest text; null when no tick has a text.
    const double* longest();
    /// The same of the shortest, judged by its letters.
    const double* shortest();
    std::string textOf(double tick) const;
    /// A copy: whoever asks the host next may get other texts.
    CqVirtualAxisLabelInfo measure(double tick);
    /// How long the line of a text has to be at least, so that it tells something: as its core and an
    /// ellipsis, or the whole text.
    double leastWidth(double tick);
    /// How high the letters of the texts are on average. Measures all of them, once.
    double inkHeight();
    /// At most this wide is a text, and hardly less, without its being measured.
    double maxWidth(std::size_t index);
    /// Whether two texts that are `step` ticks apart come closer than `gap`.
    bool doTouch(std::size_t step, double valueSpacing, double gap);
    /// Of dates and times, the next number from `count` to `most` that is round when each counts `step` ticks, if there
    /// is one close to it; else `count`.
    long long roundUpTimes(long long count, long long step, long long most);

private:
    struct Row
    {
        void compareDistances();

        std::vector<double> ticks;
        std::vector<float> maxWidths; ///< one for each tick; 0: no text
        long long longest = -1;       ///< index; -1: none
        double leastDistance = 0.0;
        bool haveEqualDistances = true;
    };

    const Row& row() const { return m_isSkipping ? m_first : m_all; }
    void gauge();
    void findFirst();
    void findLongest(Row& row);
    CqDoubleSize sizeOf(const std::string& text) const;
    bool doTouch(std::size_t first, std::size_t second, double valueSpacing, double gap);

    Source m_source;
    Core m_core;
    SecondsPerTick m_secondsPerTick;
    CqTextProperty m_property;
    double m_degree = 0.0;
    CqChartDataType m_type = CqChartDataType::String;
    bool m_isScale = false;
    bool m_areRanges = false;
    Row m_all;
    Row m_first; ///< of neighbours with the same text, once somebody has asked for them
    bool m_isSkipping = false;

    bool m_isGauged = false;
    std::vector<bool> m_isRepeated; ///< for each tick, whether the one before has the same text
    bool m_hasRepeated = false;
    bool m_areAscending = true; ///< the texts
    CqLetterWidths m_letters;
    std::unordered_map<double, CqVirtualAxisLabelInfo> m_infos;
    // Once somebody has asked.
    std::optional<double> m_inkHeight;
    std::optional<CqCategoryDuration> m_duration; ///< of a tick
};

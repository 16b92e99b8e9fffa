#pragma once

#include "charts/axis/CqVirtualAxisLabelInfo.h"
#include "foundation/CqTextProperty.h"
#include "render/CqLetterWidths.h"

#include <functional>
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

    CqAxisTickTexts(Source source, Core core);

    /// Any order; equal ones count once, and what is no number doesn't count.
    void setTicks(std::vector<double> ticks);
    /// Ascending.
    const std::vector<double>& ticks() const { return m_ticks; }
    bool haveEqualDistances() const { return m_haveEqualDistances; }

    /// Texts or their looks have changed. `degree` is how far a text may be turned.
    void reset(const CqTextProperty& property, double degree);

    /// The tick with the longest text; null when no tick has a text.
    const double* longest();
    /// The same of the shortest, judged by its letters.
    const double* shortest();
    std::string textOf(double tick) const;
    const CqVirtualAxisLabelInfo& measure(double tick);
    /// How long the line of a text has to be at least, so that it tells something: as its core and an
    /// ellipsis, or the whole text.
    double leastWidth(double tick);
    /// At most this wide is a text, and hardly less, without its being measured.
    double maxWidth(std::size_t index);
    /// Whether two texts that are `step` ticks apart come closer than `gap`.
    bool doTouch(std::size_t step, double valueSpacing, double gap);

private:
    void gauge();
    void findLongest();
    CqDoubleSize sizeOf(const std::string& text) const;
    bool doTouch(std::size_t first, std::size_t second, double valueSpacing, double gap);

    Source m_source;
    Core m_core;
    CqTextProperty m_property;
    double m_degree = 0.0;
    std::vector<double> m_ticks;
    bool m_haveEqualDistances = true;

    bool m_isGauged = false;
    std::vector<float> m_maxWidths; ///< one for each tick; 0: no text
    long long m_longest = -1;       ///< index; -1: none
    CqLetterWidths m_letters;
    std::unordered_map<double, CqVirtualAxisLabelInfo> m_infos;
};

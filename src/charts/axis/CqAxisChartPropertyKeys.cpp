/*
 * Reads and writes the settings of an axis as part of a chart's text, under keys that end in a
 * suffix which the caller chooses. One table ties keys to getters and setters; a variant of it for
 * each suffix is made at first use and serves both directions. One more entry beside the table
 * says which ends of the range are the host's. It has to be read after the table, whose setters
 * mark each end that they set as the host's.
 */
#include "charts/axis/CqAxisChart.h"
#include "charts/axis/CqAxisProperty.h"
#include "serialization/CqTextLooks.h"

#include <map>

namespace
{

/// Turns a flag into its opposite, which stands in texts for a second time.
template<bool (CqAxisProperty::*get)() const, void (CqAxisProperty::*set)(bool)>
CqFields<CqAxisProperty>::Row inverted(std::string key)
{
    // A stored `m_customAxisRange` of true thus calls `setAutoAxisRange(false)`, and an automatic
    // range is written as false.
    return {std::move(key), [](CqAxisProperty& p) { return !(p.*get)(); },
            [](CqAxisProperty& p, bool value) { (p.*set)(!value); }};
}

/// The settings of an axis as a chart stores them. Some stand there twice, since texts of
/// other ages have one or the other; of two that disagree the later one wins.
const CqFields<CqAxisProperty>& chartKeys()
{
    using P = CqAxisProperty;
    // The getter hands out a copy of the looks, so a change to one part counts only once the whole
    // is set again.
    const CqTextLooks<P> title{[](P& p) { return p.getTitleProperty(); },
                               [](P& p, const CqTextProperty& looks) { p.setTitleProperty(looks); }};
    // The title's size, name and colour stand before `m_axisTitleProperty`, and the inverted flags
    // at the end. A text with both `m_autoAxisRange` and `m_customAxisRange` true thus ends with
    // the automatic range off.
    static const CqFields<P> rows{
        {"m_customAxisDisplayLength", &P::getAxisLength, &P::setAxisLength},
        {"m_autoAxisRange", &P::getAutoAxisRange, &P::setAutoAxisRange},
        {"m_customMinAxisValue", &P::getCustomMinAxisValue, &P::setCustomMinAxisValue},
        {"m_customMaxAxisValue", &P::getCustomMaxAxisValue, &P::setCustomMaxAxisValue},
        {"m_autoAxisTicks", &P::getAutoAxisTicks, &P::setAutoAxisTicks},
        {"m_customAxisTickInterval", &P::getCustomAxisTickInterval, &P::setCustomAxisTickInterval},
        {"m_customAxisTickIntervalFor100PercentStacked", &P::getCustomAxisTickIntervalFor100PercentStacked,
         &P::setCustomAxisTickIntervalFor100PercentStacked},
        {"m_axisPossibleTickCount", &P::getAxisPossibleTickCount, &P::setAxisPossibleTickCount},
        {"m_axisTickFormat", &P::getAxisTickFormat, &P::setAxisTickFormat},
        {"m_isStacked", &P::getIsStacked, &P::setIsStacked},
        {"m_is100PercentStacked", &P::getIs100PercentStacked, &P::setIs100PercentStacked},
        {"m_isContinuous", &P::getIsContinuous, &P::setIsContinuous},
        {"m_isCustomizedIsContinuous", &P::getIsCustomizedIsContinuous, &P::setIsCustomizedIsContinuous},
        {"m_axisColor", &P::getAxisColor, &P::setAxisColor},
        {"m_showAxis", &P::getShowAxis, &P::setShowAxis},
        {"m_showAxisGridLine", &P::getShowGridLine, &P::setShowGridLine},
        {"m_showAxisLabels", &P::getShowTickLabels, &P::setShowTickLabels},
        {"m_axisLabelFontColor", &P::getTickLabelFontColor, &P::setTickLabelFontColor},
        {"m_axisAndLabelsColor", &P::getAxisAndTickLabelColor, &P::setAxisAndTickLabelColor},
        {"m_axisTickLabelRotationType", &P::getTickLabelRotationType, &P::setTickLabelRotationType},
        {"m_axisTickLabelIntervalMode", &P::getTickLabelIntervalMode, &P::setTickLabelIntervalMode},
        {"m_useFixedAxisTickLabelIntervalForAutoIntervalMode",
         &P::getUseFixedTickLabelIntervalForAutoIntervalMode,
         &P::setUseFixedTickLabelIntervalForAutoIntervalMode},
        {"m_axisTickLabelInterval", &P::getTickLabelInterval, &P::setTickLabelInterval},
        {"m_axisTitleValue", &P::getTitleValue, &P::setTitleValue},
        {"m_axisDefaultTitleValue", &P::getDefaultTitleValue, &P::setDefaultTitleValue},
        title.fontSize("m_axisTitleFontSize"),
        title.fontName("m_axisTitleFontName"),
        title.color("m_axisTitleFontColor"),
        {"m_axisTitleProperty", &P::getTitleProperty, &P::setTitleProperty},
        {"m_showAxisTitle", &P::getShowTitle, &P::setShowTitle},
        {"m_showAxisTitleAtEndOfAxis", &P::getShowTitleAtEndOfAxis, &P::setShowTitleAtEndOfAxis},
        inverted<&P::getAutoAxisRange, &P::setAutoAxisRange>("m_customAxisRange"),
        inverted<&P::getAutoAxisTicks, &P::setAutoAxisTicks>("m_customAxisTicks"),
    };
    return rows;
}

} // namespace

const CqFields<CqAxisProperty>& CqAxisChart::axisFields(const std::string& suffix)
{
    // Never deleted, so the tables are still there for charts that go at program exit. Entries of
    // a map don't move when others are added, so references handed out earlier stay valid.
    static auto& known = *new std::map<std::string, CqFields<CqAxisProperty>>;
    const auto found = known.find(suffix);
    return found != known.end() ? found->second
                                : known.emplace(suffix, chartKeys().withSuffix(suffix)).first->second;
}

void CqAxisChart::customSerializeAxisProperty(CqAxisProperty* property, const std::string& suffix)
{
    if (!property)
        return;
    axisFields(suffix).serialize(*this, *property);
    // Left out where the axis is like a new one in this: automatic range, no end set by the host.
    if (property->hasHostEndsInTexts())
        serializeValue(CqAxisProperty::hostEndsKey + suffix, property->getHostEnds());
}

bool CqAxisChart::customDeserializeAxisProperty(CqAxisProperty* property, const std::string& suffix)
{
    if (!property)
        return false;
    const bool isComplete = axisFields(suffix).deserialize(*this, *property);
    // Has to come before any further use of chart or property: the setters have told listeners by
    // now.
    if (hasDiedInRead())
        return false;
    // Older texts don't say it: there, both ends are, but automatic ranges come with what another chart's data had.
    std::vector<bool> areHosts;
    // Without the entry, ends that the setters have marked stay the host's if the range is custom.
    // If it is automatic, a stored upper end of 80 would stay fixed as well, so the marks are
    // dropped and the next load writes over it. A read of less than the whole text keeps them.
    if (deserializeValue(CqAxisProperty::hostEndsKey + suffix, areHosts))
        property->restoreHostEnds(areHosts);
    else if (property->getAutoAxisRange() && readsWholeText())
        property->releaseCustomRange();
    return isComplete;
}

#pragma once

#include "chart/CqChartAggregateType.h"
#include "chart/CqChartDataPath.h"
#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class CqChartDataUser;
class CqChartToolboxMenuContext;

/// How the host wants one dimension to be treated. Axis charts read it.
struct CQ_API CqChartDataProviderDimensionSetting
{
    /// Each category is a range of numbers or dates, and the axis runs from
    /// `m_minimum` to `m_maximum`.
    bool m_hasFixedRange = false;
    /// On an axis of numbers, the ticks stand at the host's own: see `obtainUniqueXValueLabel`.
    bool m_settingFlag2 = false;
    /// The axis runs from the last category to the first. Changes nothing over names of type `String`.
    bool m_settingFlag3 = false;
    /// The value axis fits only the categories between `m_minimum` and `m_maximum`, which the provider names
    /// in `obtainDimensionDataAsIndexRange`. Counts only where the axis is continuous, as `m_hasFixedRange` and
    /// the data style of bars make it: elsewhere all categories show.
    bool m_restrictToRange = false;
    double m_minimum = 0.0;
    double m_maximum = 100.0;
    /// Above 0: the distance of the ticks on a continuous axis. On one of dates and times, it counts in the host's
    /// numbers, and takes the place of round steps such as 6 hours.
    double m_settingValue = 0.0;
    std::vector<std::string> m_texts;
};

/// What a tooltip says about one datum, in the words of the host.
struct CQ_API CqChartDataProviderHintData
{
    CqChartDataProviderHintData() = default;
    CqChartDataProviderHintData(std::string first, std::string third);
    CqChartDataProviderHintData(std::string first, std::string second, std::string third);

    std::string m_first;
    std::string m_second;
    std::string m_third;
};

/// Through this interface a chart asks its host for data. The host implements it,
/// mostly by way of the interface of a chart kind, which derives from this one
/// virtually.
///
/// A dimension is a field of categories, a value a field of figures. An index path
/// names one datum; the chart kind says what each of its indices selects. A data path
/// names an element of the chart when an action is in question; it may be null, which
/// means the chart as a whole. `user` is the one that asks, so that one provider can
/// serve several charts. The library never deletes a provider.
///
/// An answer is no place to delete the chart, to change its provider or to prepare its
/// data: the chart goes on with what it was asking for.
class CQ_API CqChartDataProvider
{
public:
    virtual ~CqChartDataProvider();

    // Around each preparation. It isn't the last time that the chart asks: it does again at layout, while
    // it scrolls and for tooltips. So change the data and call the user's `prepareData` in one go.

    virtual void beforePrepareData(CqChartDataUser* user) = 0;
    virtual void afterPrepareData(CqChartDataUser* user) = 0;
    virtual void prepareData(CqChartDataUser* user);

    // Dimensions.

    /// 0: there is nothing to show.
    virtual std::size_t obtainDimensionCount(CqChartDataUser* user) = 0;
    virtual std::string obtainDimensionLabel(CqChartDataUser* user, std::size_t dimension);
    virtual CqChartDataProviderDimensionSetting obtainDimensionSetting(CqChartDataUser* user,
                                                                       std::size_t dimension);
    virtual std::size_t obtainDimensionDataCount(CqChartDataUser* user, std::size_t dimension);
    /// As a `Number`, a year reads "2,020": give years as `String`, or their format no thousands separator.
    virtual CqChartDataType obtainDimensionDataType(CqChartDataUser* user, std::size_t dimension);
    virtual CqChartAggregateType obtainDimensionAggregateType(CqChartDataUser* user, std::size_t dimension);
    /// Dates are read as "2021-03-04", with a time as "2021-03-04 17:06:07.250", and aggregated ones also as
    /// "2021-03", "2021 Q3" and "2021 W05". Times are read as "17:06:07.250" and "17:06", durations also as
    /// "36:15:00" and "-00:30:00". Other forms, such as "5:06 PM", show as they are.
    virtual std::string obtainDimensionData(CqChartDataUser* user, CqIndexPath path);
    virtual std::vector<std::size_t> obtainDimensionDataAsIndexRange(CqChartDataUser* user, double from,
                                                                     double to);
    virtual bool obtainDimensionDataIsNull(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainDimensionDataIsEmpty(CqChartDataUser* user, CqIndexPath path);
    /// The host has filled a gap with this datum: there is no record behind it.
    virtual bool obtainDimensionDataIsGenerated(CqChartDataUser* user, CqIndexPath path);
    virtual double obtainDimensionDataAsNumber(CqChartDataUser* user, CqIndexPath path);
    /// The width of a category that is a range.
    virtual double obtainDimensionDataAsRangeDifference(CqChartDataUser* user, CqIndexPath path);
    virtual std::string obtainDimensionDataAsDateTime(CqChartDataUser* user, double number);

    // Values.

    virtual std::size_t obtainValueCount(CqChartDataUser* user);
    virtual std::string obtainValueLabel(CqChartDataUser* user, std::size_t value);
    /// The label, unless the host knows better. Charts remember by it whose figures show: a host that translates
    /// its labels gives one that stays.
    virtual std::string obtainValueID(CqChartDataUser* user, std::size_t value);
    virtual CqChartDataType obtainValueDataType(CqChartDataUser* user, CqIndexPath path);
    virtual CqChartAggregateType obtainValueAggregateType(CqChartDataUser* user, CqIndexPath path);
    virtual bool validateValueData(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainValueDataIsNull(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainValueDataIsEmpty(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainValueDataIsGenerated(CqChartDataUser* user, CqIndexPath path);
    virtual double obtainValueData(CqChartDataUser* user, CqIndexPath path);
    virtual std::string obtainValueDataString(CqChartDataUser* user, CqIndexPath path);
    /// False, and no colour, leaves the choice to the chart. A line, and an entry in the legend of a chart with axes,
    /// has that of more than half of its data: others are marked. Lines that would be alike keep their own ones.
    /// An alarm belongs in a series of its own.
    virtual bool obtainValueDataColor(CqChartDataUser* user, CqIndexPath path, CqColor& color);
    /// Asked by bars, tornados and waterfalls. For their groups, lines and areas ask `obtainValueDataColor` with
    /// {group, category}, and bubbles with {group}. There are ten default colours, which repeat.
    virtual bool obtainValueDataColorForGroup(CqChartDataUser* user, std::size_t group, CqColor& color);

    // Actions. Whether an element takes part is asked when the chart lays it out, but for left clicks at each
    // click. Only filters ask for left clicks, and only charts with axes for linked highlights. The paths are the
    // chart's, and die after the call: an action keeps a copy of what it needs.

    virtual bool obtainDataShouldRightClickAction(CqChartDataUser* user, CqChartDataPath* path);
    /// Comes back to the host with the message of the right click.
    virtual void* obtainDataRightClickContext(CqChartDataUser* user, CqChartDataPath* path);
    virtual bool obtainDataShouldLeftClickAction(CqChartDataUser* user, CqChartDataPath* path);
    virtual std::function<void()> obtainDataLeftClickAction(CqChartDataUser* user, CqChartDataPath* path);
    /// Asked of the chart under the pointer and of each chart that is linked with it.
    virtual bool obtainDataShouldLinkedHighlightAction(CqChartDataUser* user, CqChartDataPath* path);
    /// The element of the target's chart that stands for the same data. The library
    /// deletes the path. Null: none. Of categories with the same text, `m_indexPath` tells which one is meant: only the
    /// host knows its place where charts differ in length or order.
    virtual CqChartDataPath* obtainDataLinkedHighlightTargetPath(CqChartDataUser* user, CqChartDataPath* path,
                                                                 CqChartDataProvider* target);
    virtual bool obtainDataShouldShowToolbox(CqChartDataUser* user, CqChartDataPath* path);
    /// Stays the host's, and alive while the toolbox shows it.
    virtual CqChartToolboxMenuContext* obtainDataToolboxContext(CqChartDataUser* user, CqChartDataPath* path);
    virtual bool obtainDataShouldDropDownMenu(CqChartDataUser* user, CqChartDataPath* path);
    virtual CqChartToolboxMenuContext* obtainDataDropDownMenuContext(CqChartDataUser* user,
                                                                     CqChartDataPath* path);
};

#pragma once

#include "chart/CqChartDataProvider.h"
#include "charts/axis/CqChartValueOperation.h"

/// What charts with axes ask their host for, beyond what all charts do. Each function has
/// a default that means "none", so a host implements only what its charts need.
///
/// Dimension 0 has the categories of the X axis: their data are addressed as
/// {0, category}, for tick labels as {category}, so read the last index. Those of values are
/// addressed as {value, category}, and where a value drawn as bars is split by groups, as
/// {value, category, group datum}. The groups of a category are counted within it; unique
/// groups are those that differ over all categories. `obtainDimensionDataCount` is asked with
/// the number of a value, too: answer it with the count of categories.
///
/// Scatter charts read records instead, which the texts call attributes: each has an X, a Y
/// and a Z value, a group and a sub group.
///
/// What a chart needs to show its data, besides the pure functions; each class says the rest:
/// - bars, lines, areas: `obtainDimensionDataCount`, `obtainDimensionData`, `obtainValueCount`,
///   `obtainValueData`, `obtainChartTypeForValue` (by default nothing is drawn) and, from two
///   values on, `obtainValueLabel`;
/// - tornados: the same, with two values of type `Bar`; waterfalls: `obtainValueDataOpen`, too;
/// - bars on a scale of numbers or dates, which the data style `Continuous` makes of categories that are ranges:
///   what bars need, `obtainDimensionDataType`, and `obtainDimensionSetting` with `m_hasFixedRange` and the ends
///   of the scale. `obtainDimensionDataAsIndexRange` names every range that overlaps the asked one, also those
///   that begin before it; `obtainDimensionDataAsNumber` says where a range begins, and
///   `obtainDimensionDataAsRangeDifference` how wide it is. Dates need `obtainDimensionDataAsDateTime`, too;
/// - bubbles: `obtainDimensionDataCount`, `obtainValueCount`, `obtainChartTypeForValue` with
///   `Scatter`, `obtainAttributeCount`, `obtainAttributeX`, `obtainAttributeY` and
///   `obtainXValueCount` of 1 or more. Along an axis of numbers also `obtainDimensionDataType`
///   with `Number` and `obtainDimensionDataAsNumber`, and for sizes `obtainZValueCount` and
///   `obtainAttributeZ`. Along texts also `obtainDimensionData` and
///   `obtainAttributeXValueIndexIfString`. Tooltips tell only what has a name: `obtainXValueLabel`,
///   `obtainValueLabel` and, with sizes, `obtainZValueLabel`.
///
/// Tooltips add up the groups of a category, so averages should come as several values instead. Data that are split
/// by groups need `obtainGroupCount`: where that is 0, values are plain, whatever `obtainIsGroupAppliedForValue` says
/// (lines and areas only where `obtainUniqueGroupDataCount` is 0, too). And besides:
/// - bars, tornados: `obtainIsGroupAppliedForValue`, `obtainGroupDataCount`, `obtainUniqueGroupDataCount`,
///   `obtainUniqueGroupDataIndex`, `obtainUniqueGroupData` and, for the names in tooltips, `obtainGroupData`.
///   Values stand at {value, category, datum}. Of several, bars show the first that is split, and no other;
/// - lines, areas: `obtainIsGroupAppliedForValue`, `obtainUniqueGroupDataCount` and `obtainUniqueGroupData`.
///   Values stand at {group, category}. `obtainValueLabel` and `obtainChartTypeForValue` are asked with the
///   group's number, beyond `obtainValueCount`, too: a column of type `Unknown` would take the group of its number
///   away, and totals would lack that. So leave hidden columns out of the values there. Without `obtainGroupCount`,
///   the legend has the names of categories;
/// - waterfalls: `obtainIsGroupAppliedForValue`, `obtainGroupDataCount`, `obtainGroupData` and
///   `obtainUniqueGroupDataCount`. Values stand at {value, category, datum}, subtotals at {value, category},
///   and `obtainValueDataOpen` is asked for both. In colours of groups, the legend needs `obtainUniqueGroupData`;
/// - bubbles: `obtainGroupDataCount`, `obtainGroupData`, and `obtainAttributeGroupIndex` with {0, group}.
///
/// Groups that are numbers or dates also need `obtainGroupDataType` and, but for bubbles, false from
/// `obtainUniqueGroupDataIsNull` and `obtainUniqueGroupDataIsEmpty`: else the legend names them as they come.
class CQ_API CqAxisChartDataProvider : public virtual CqChartDataProvider
{
public:
    /// Values of type `Unknown` are not drawn.
    virtual CqAxisChartType obtainChartTypeForValue(CqChartDataUser* user, std::size_t value);

    // Groups. `isFormatted` asks for the text as the user is to see it. Numbers that are given as texts
    // have a decimal point and no separators even then, in each locale.

    virtual bool obtainIsGroupAppliedForValue(CqChartDataUser* user, std::size_t value);
    /// True unless the host says otherwise: then no format touches the group's name.
    virtual bool obtainUniqueGroupDataIsNull(CqChartDataUser* user, std::size_t uniqueGroup);
    virtual bool obtainUniqueGroupDataIsEmpty(CqChartDataUser* user, std::size_t uniqueGroup);
    virtual std::size_t obtainUniqueGroupDataCount(CqChartDataUser* user);
    /// -1: none.
    virtual int obtainUniqueGroupDataIndex(CqChartDataUser* user, CqIndexPath path);
    virtual std::string obtainUniqueGroupData(CqChartDataUser* user, std::size_t uniqueGroup,
                                              bool isFormatted);
    virtual bool obtainGroupDataIsNull(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainGroupDataIsEmpty(CqChartDataUser* user, CqIndexPath path);
    virtual std::size_t obtainGroupCount(CqChartDataUser* user);
    virtual std::size_t obtainGroupDataCount(CqChartDataUser* user, std::size_t category);
    virtual std::string obtainGroupLabel(CqChartDataUser* user, std::size_t group);
    virtual std::string obtainGroupData(CqChartDataUser* user, CqIndexPath path, bool isFormatted);
    virtual CqChartDataType obtainGroupDataType(CqChartDataUser* user, std::size_t group);
    virtual CqChartAggregateType obtainGroupAggregateType(CqChartDataUser* user, std::size_t group);

    virtual bool obtainSubGroupDataIsNull(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainSubGroupDataIsEmpty(CqChartDataUser* user, CqIndexPath path);
    virtual std::size_t obtainSubGroupCount(CqChartDataUser* user);
    virtual std::size_t obtainSubGroupDataCount(CqChartDataUser* user, std::size_t index);
    virtual std::string obtainSubGroupLabel(CqChartDataUser* user, std::size_t index);
    virtual std::string obtainSubGroupData(CqChartDataUser* user, CqIndexPath path, bool isFormatted);
    virtual CqChartDataType obtainSubGroupDataType(CqChartDataUser* user, std::size_t index);
    virtual CqChartAggregateType obtainSubGroupAggregateType(CqChartDataUser* user, std::size_t index);

    // Values.

    /// Where a step of a waterfall begins.
    virtual double obtainValueDataOpen(CqChartDataUser* user, CqIndexPath path);
    /// What a change was made of: the value of the category, or of the one before it.
    virtual double obtainRawValueData(CqChartDataUser* user, CqIndexPath path, bool ofPrevious);
    virtual bool obtainRawValueDataIsNull(CqChartDataUser* user, CqIndexPath path, bool ofPrevious);
    virtual CqChartValueOperation obtainValueOperation(CqChartDataUser* user);

    // X and Z values. The unique ones are the places of ticks on a continuous axis whose
    // setting asks for that.

    virtual std::size_t obtainUniqueXValueCount(CqChartDataUser* user);
    virtual double obtainUniqueXValueLabel(CqChartDataUser* user, std::size_t uniqueX);
    virtual bool obtainXValueDataIsNull(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainXValueDataIsEmpty(CqChartDataUser* user, CqIndexPath path);
    virtual std::size_t obtainXValueCount(CqChartDataUser* user);
    virtual std::size_t obtainXValueDataCount(CqChartDataUser* user, std::size_t index);
    virtual std::string obtainXValueLabel(CqChartDataUser* user, std::size_t index);
    virtual std::string obtainXValueData(CqChartDataUser* user, CqIndexPath path, bool isFormatted);
    virtual CqChartDataType obtainXValueDataType(CqChartDataUser* user, std::size_t index);
    virtual CqChartAggregateType obtainXValueDataAggregateType(CqChartDataUser* user, std::size_t index);
    virtual std::size_t obtainZValueCount(CqChartDataUser* user);
    virtual std::size_t obtainZValueDataCount(CqChartDataUser* user, std::size_t index);
    virtual std::string obtainZValueLabel(CqChartDataUser* user, std::size_t index);
    virtual std::string obtainZValueData(CqChartDataUser* user, CqIndexPath path);
    virtual bool obtainZValueDataIsNull(CqChartDataUser* user, CqIndexPath path);

    // Records.

    virtual bool obtainAttributeIsValid(CqChartDataUser* user, std::size_t attribute);
    virtual std::size_t obtainAttributeCount(CqChartDataUser* user);
    virtual std::string obtainAttributeX(CqChartDataUser* user, std::size_t attribute, bool isFormatted);
    virtual bool obtainAttributeXIsNull(CqChartDataUser* user, std::size_t attribute);
    virtual bool obtainAttributeXIsEmpty(CqChartDataUser* user, std::size_t attribute);
    virtual CqChartDataType obtainAttributeXDataType(CqChartDataUser* user, std::size_t attribute);
    virtual std::string obtainAttributeY(CqChartDataUser* user, std::size_t attribute, bool isFormatted);
    virtual bool obtainAttributeYIsNull(CqChartDataUser* user, std::size_t attribute);
    virtual std::string obtainAttributeZ(CqChartDataUser* user, std::size_t attribute, bool isFormatted);
    virtual bool obtainAttributeZIsNull(CqChartDataUser* user, std::size_t attribute);
    virtual std::string obtainAttributeGroup(CqChartDataUser* user, std::size_t attribute, bool isFormatted);
    virtual bool obtainAttributeGroupIsNull(CqChartDataUser* user, std::size_t attribute);
    virtual bool obtainAttributeGroupIsEmpty(CqChartDataUser* user, std::size_t attribute);
    virtual std::string obtainAttributeSubGroup(CqChartDataUser* user, std::size_t attribute,
                                                bool isFormatted);
    virtual bool obtainAttributeSubGroupIsNull(CqChartDataUser* user, std::size_t attribute);
    virtual bool obtainAttributeSubGroupIsEmpty(CqChartDataUser* user, std::size_t attribute);
    virtual CqIndexPath obtainAttributeGroupIndex(CqChartDataUser* user, std::size_t attribute);
    virtual CqIndexPath obtainAttributeSubGroupIndex(CqChartDataUser* user, std::size_t attribute);
    /// The last index is that of a text among all X texts.
    virtual CqIndexPath obtainAttributeXValueIndexIfString(CqChartDataUser* user, std::size_t attribute);
};

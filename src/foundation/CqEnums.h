/*
 * Declares enumerations together with the text of their names, from which `CqEnumMap` builds its
 * table on first use. Entries must be bare names, as an explicit value such as `= 5` would become
 * part of the stored name. The macro specialises a template of `CqEnum`, so these lines belong
 * outside any other namespace.
 */
#pragma once

#include "foundation/CqEnum.h"

// Every enumeration that is stored by name. The i-th name is value i; texts
// and hosts rely on both, so new names go to the end.

CQ_ENUM(CqAlign, Client, Center, Custom);
CQ_ENUM(CqArrangement, Horizontal, Vertical);
CQ_ENUM(CqAxisChartLabelDisplayOption, ValueOnly, PercentageOnly, ValueAndPercentage);
CQ_ENUM(CqAxisChartLineStyle, None, Dot, Dash);
// A value-initialised variable is `Unknown`, as that is 0; `Bar` is 1.
CQ_ENUM(CqAxisChartType, Unknown, Bar, Line, SecondaryLine, Area, SecondaryArea, Scatter);
// The line break in the list does no harm: it turns into a single space in the text, which
// `trimString` removes.
CQ_ENUM(CqAxisChartValueOption, All, LineEnds, MinOnly, MaxOnly, MinMax, PositiveOnly, NegativeOnly,
        TurningPoint);
CQ_ENUM(CqAxisTickLabelIntervalMode, Auto, All, Custom);
CQ_ENUM(CqAxisTickLabelRotationType, Auto, Horizontal, Vertical, Degrees45);
CQ_ENUM(CqChartDataDensity, Loose, Medium, Compact);
CQ_ENUM(CqChartDataFormatDateTimeMode, Preset, Custom);
CQ_ENUM(CqChartDataFormatDecimalSeparator, Dot, Comma);
CQ_ENUM(CqChartDataFormatNegative, Dash, RoundBrackets);
// `Dot` is 2 here but 0 in the decimal separator, so numbers can't be carried from one to the
// other.
CQ_ENUM(CqChartDataFormatThousandsSeparator, None, Comma, Dot, Space);
CQ_ENUM(CqChartDataStyle, Discrete, Continuous);
CQ_ENUM(CqChartDataType, String, Number, Date, Time, DateTime);
CQ_ENUM(CqChartSliderType, Val, Min, Max, Range);
CQ_ENUM(CqControlChartStyle, Default, List, Range, Combo);
CQ_ENUM(CqGaugeChartLabelDisplay, None, Actual, Comparison, Both);
CQ_ENUM(CqGaugeChartPartitionStyle, EvenlyDistributed, Custom);
CQ_ENUM(CqHintPosition, AboveValue, Top);
CQ_ENUM(CqHintRowType, Default, Details);
CQ_ENUM(CqKpiChartMainDisplay, Actual, Comparison, Both);
CQ_ENUM(CqLineOrientation, Horizontal, Vertical);
CQ_ENUM(CqPaperOrientation, Portrait, Landscape);
CQ_ENUM(CqPieChartSliceStyle, Default, NumOfSliceDisplay, GroupValueLessThan);
// The corners follow `Center`, so the numbers don't run around the rectangle.
CQ_ENUM(CqPosition, Top, Bottom, Left, Right, Center, TopRight, BottomRight);
// `cqDivideRect` cuts its slice from this side: MinX is left, MinY top, MaxX right and MaxY
// bottom.
CQ_ENUM(CqRectEdge, MinXEdge, MinYEdge, MaxXEdge, MaxYEdge);
CQ_ENUM(CqSymbolStyle, Rectangle, Circle, Line, LineLeft, LineRight, Area, AreaLeft, AreaRight,
        ThreeVerticalDots);
CQ_ENUM(CqTableColumnHeaderInfoType, Normal, ValueHeader, SubTotal, SubTotalValueHeader);
CQ_ENUM(CqTableDatabarStyle, None, LeftToRight, RightToLeft);
CQ_ENUM(CqTablePanelType, Background, LeftTop, Top, RightTop, Left, Content, Right, LeftBottom, Bottom,
        RightBottom);
CQ_ENUM(CqTextAlign, Left, Center, Right);
CQ_ENUM(CqTextOption, SingleLine, SingleLineWordWrap, SingleLineEllipsis, MultiLine, MultiLineWordWrap);
CQ_ENUM(CqTornadoChartStackStyle, StackedBar, Difference);
// `GroupValueLessThan` is 1 here and 2 for pie charts.
CQ_ENUM(CqTreeMapChartTileStyle, Default, GroupValueLessThan);
CQ_ENUM(CqTrendChartDiffDisplay, Value, Percentage);
CQ_ENUM(CqUniquenessChartMode, Unique, Diverse);
CQ_ENUM(CqWaterfallChartGroupValueSortOrder, None, IncreaseToDecrease, DecreaseToIncrease);

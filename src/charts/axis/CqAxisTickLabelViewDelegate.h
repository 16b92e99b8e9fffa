#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqExport.h"

#include <string>

class CqAxisTickLabelView;

/// What tick labels ask their chart for. The defaults are a chart without ticks.
class CQ_API CqAxisTickLabelViewDelegate
{
public:
    virtual ~CqAxisTickLabelViewDelegate() = default;

    virtual int axisTickLabelViewObtainTickLabelCount(CqAxisTickLabelView* view);
    /// The value of a tick. Any order; equal ones count once.
    virtual double axisTickLabelViewObtainTick(CqAxisTickLabelView* view, int index);
    virtual void axisTickLabelViewObtainTickLabel(CqAxisTickLabelView* view, double value, std::string& text);
    /// False: the colour of all labels.
    virtual bool axisTickLabelViewObtainTickLabelColor(CqAxisTickLabelView* view, double value,
                                                       CqColor& color);
    /// Whether the last label (`atEnd`) or the first one may stick out of the axis, so
    /// that it needs room there. By default the last one of an axis that runs to the
    /// right or upward, the first one of any other.
    virtual bool axisTickLabelViewShouldConsiderStartEndLabelLength(CqAxisTickLabelView* view, bool& atEnd);

    /// The labels need this many pixels beyond the range.
    virtual void axisTickLabelViewRequestExtraLengthAtTheEnd(CqAxisTickLabelView* view, double length);
    /// `obtainLabelLength` gives another answer than before.
    virtual void axisTickLabelLabelLengthChanged(CqAxisTickLabelView* view);

    /// How many bytes from the start of a text must be readable: where there is less room, the label is
    /// hidden. By default the first letter, as of a name. A figure needs all its digits.
    virtual std::size_t axisTickLabelViewObtainCoreLength(CqAxisTickLabelView* view, double value,
                                                          const std::string& text);
    /// How long it is from one tick to the next, where they are dates or times in a row. 0.0: it isn't known, or
    /// differs. By default, that is so.
    virtual double axisTickLabelViewObtainSecondsPerTick(CqAxisTickLabelView* view);
};

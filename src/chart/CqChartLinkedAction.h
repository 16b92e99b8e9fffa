#pragma once

#include "foundation/CqExport.h"

class CqChartDataPath;
class CqChartDataUser;
class CqControl;

/// A chart as the charts that are linked with it see it.
class CQ_API CqChartLinkedAction
{
public:
    virtual ~CqChartLinkedAction();

    virtual CqChartDataUser* obtainDataUser() = 0;
    /// `ratio` is the position within what can be scrolled, from 0.0 to 1.0; `vertical`
    /// says which bar moved.
    virtual void linkedScroll(double ratio, bool vertical);
    /// Highlights the element that the path names, and shows its tooltip on `control`
    /// when asked to. The path belongs to the caller.
    virtual void linkedHighlight(CqChartDataPath* path, bool showHint, CqControl* control);
    /// The path is that of the highlight, or an empty one: then all of them end.
    virtual void linkedHighlightClear(CqChartDataPath* path, CqControl* control);
};

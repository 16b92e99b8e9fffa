/*
 * Answers for a chart that overrides nothing: no ticks, texts and colours left as passed in,
 * requests for room dropped. Two answers are worked out instead, from the axis' direction and from
 * a text's first letter.
 */
#include "charts/axis/CqAxisTickLabelViewDelegate.h"

#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "render/CqLetterWidths.h"

int CqAxisTickLabelViewDelegate::axisTickLabelViewObtainTickLabelCount(CqAxisTickLabelView*)
{
    return 0;
}

double CqAxisTickLabelViewDelegate::axisTickLabelViewObtainTick(CqAxisTickLabelView*, int)
{
    return 0.0;
}

void CqAxisTickLabelViewDelegate::axisTickLabelViewObtainTickLabel(CqAxisTickLabelView*, double, std::string&)
{
}

bool CqAxisTickLabelViewDelegate::axisTickLabelViewObtainTickLabelColor(CqAxisTickLabelView*, double,
                                                                        CqColor&)
{
    // `showLabel` passes in the common label colour and ignores this result, so leaving `color`
    // untouched keeps it.
    return false;
}

bool CqAxisTickLabelViewDelegate::axisTickLabelViewShouldConsiderStartEndLabelLength(
    CqAxisTickLabelView* view, bool& atEnd)
{
    const CqAxis* axis = view ? view->getAxis() : nullptr;
    // Here and without a direction, `atEnd` stays unset, so it counts only after true.
    if (!axis)
        return false;
    const int x = axis->getVectorNotationX();
    // The level part wins; x = 0 and y = -1 give -1, hence the first label.
    const int direction = x != 0 ? x : axis->getVectorNotationY();
    if (direction == 0)
        return false;
    atEnd = direction > 0;
    return true;
}

void CqAxisTickLabelViewDelegate::axisTickLabelViewRequestExtraLengthAtTheEnd(CqAxisTickLabelView*, double) {}

void CqAxisTickLabelViewDelegate::axisTickLabelLabelLengthChanged(CqAxisTickLabelView*) {}

std::size_t CqAxisTickLabelViewDelegate::axisTickLabelViewObtainCoreLength(CqAxisTickLabelView*, double,
                                                                           const std::string& text)
{
    // Counts bytes, not letters; an empty text has no letter 0 to ask for.
    return text.empty() ? 0 : CqLetterWidths::letterAt(text, 0).size();
}

double CqAxisTickLabelViewDelegate::axisTickLabelViewObtainSecondsPerTick(CqAxisTickLabelView*)
{
    return 0.0;
}

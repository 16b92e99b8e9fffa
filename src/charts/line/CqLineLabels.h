#pragma once

#include <vector>

class CqAxisChartDataView;
class CqChart;
class CqObject;

/// Hides the value labels of lines that would lie on others: those of bars have their places first, then
/// it goes category by category. For each chart, once all that its data views show has been laid out.
///
/// A highlighted point shows its label in any case, and hides those that it meets. Without a highlight,
/// the next call gives each its place back. None stands on `axisTitles`, nor on title and legend. True: some
/// labels wait for a layout now.
bool cqPlaceLineLabels(CqChart& chart, const std::vector<CqAxisChartDataView*>& views,
                       const std::vector<CqObject*>& axisTitles);

/// Chooses the colours of those that show anew: they depend on the page, which may change without a layout.
void cqColorLineLabels(CqChart& chart, const std::vector<CqAxisChartDataView*>& views);

/*
 * Lets a chart ignore linked scrolling and highlighting unless it overrides these empty defaults.
 */
#include "chart/CqChartLinkedAction.h"

CqChartLinkedAction::~CqChartLinkedAction() = default;

void CqChartLinkedAction::linkedScroll(double, bool) {}

void CqChartLinkedAction::linkedHighlight(CqChartDataPath*, bool, CqControl*) {}

void CqChartLinkedAction::linkedHighlightClear(CqChartDataPath*, CqControl*) {}

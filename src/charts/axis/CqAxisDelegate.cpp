/*
 * Both notifications do nothing by default, so delegates override just what they need.
 */
#include "charts/axis/CqAxisDelegate.h"

CqAxisDelegate::~CqAxisDelegate() = default;

void CqAxisDelegate::axisAxisLengthChanged(CqAxis*, double) {}

void CqAxisDelegate::axisVisibleValuesChanged(CqAxis*) {}

/*
 * Both steps are empty, as nothing is kept here between reloads.
 */
#include "charts/pie/CqPieChartDataUser.h"

void CqPieChartDataUser::resetData() {}

void CqPieChartDataUser::customPrepareData(CqChartDataProvider*) {}

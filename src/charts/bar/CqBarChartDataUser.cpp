/*
 * Defines the destructor, which adds nothing to the base's.
 */
#include "charts/bar/CqBarChartDataUser.h"

CqBarChartDataUser::~CqBarChartDataUser() = default;

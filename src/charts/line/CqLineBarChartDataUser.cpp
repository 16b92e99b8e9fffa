/*
 * Holds only the out-of-line destructor of the line-bar chart's data user.
 */
#include "charts/line/CqLineBarChartDataUser.h"

CqLineBarChartDataUser::~CqLineBarChartDataUser() = default;

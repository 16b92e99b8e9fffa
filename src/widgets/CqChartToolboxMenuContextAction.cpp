/*
 * Defines the virtual destructor through which derived entries can be deleted.
 */
#include "widgets/CqChartToolboxMenuContextAction.h"

CqChartToolboxMenuContextAction::~CqChartToolboxMenuContextAction() = default;

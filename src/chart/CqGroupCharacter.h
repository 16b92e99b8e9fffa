/*
 * Maps the separator setting to the character itself; a value beyond the four listed ends at 0 as
 * well, just as None does.
 */
#pragma once

#include "foundation/CqEnums.h"

/// Between groups of three digits; 0 where there is none.
inline char cqGroupCharacter(CqChartDataFormatThousandsSeparator separator)
{
    switch (separator) {
    case CqChartDataFormatThousandsSeparator::None:
        break;
    case CqChartDataFormatThousandsSeparator::Comma:
        return ',';
    case CqChartDataFormatThousandsSeparator::Dot:
        return '.';
    case CqChartDataFormatThousandsSeparator::Space:
        return ' ';
    }
    return 0;
}

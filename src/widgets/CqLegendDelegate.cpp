/*
 * By default no entry has a colour; the argument stays untouched.
 */
#include "widgets/CqLegendDelegate.h"

bool CqLegendDelegate::obtainLegendSymbolColor(std::size_t, CqColor&)
{
    return false;
}

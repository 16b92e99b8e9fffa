/*
 * Sets the library's global callback and default font, and frees strings that were handed to the
 * host.
 */
#include "api/general.h"
#include "foundation/CqGlobalState.h"

void cq_registerCallback(CqNamedCallback callback)
{
    cqHostCallback = callback;
}

void cq_setDefaultFont(const char* name, int size)
{
    if (name)
        cqDefaultFontName = name;
    cqDefaultFontSize = size;
}

void cq_freeString(char* string)
{
    delete[] string; // made by `cqCopyToHost`
}

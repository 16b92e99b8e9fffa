/*
 * Drops a provider's cached images when the provider is destroyed.
 */
#include "render/CqImageResourceProvider.h"

#include "render/CqImageHelper.h"

CqImageResourceProvider::~CqImageResourceProvider()
{
    CqImageHelper::forgetProvider(this);
}

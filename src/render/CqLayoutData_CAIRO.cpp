/*
 * Drops the one reference that a `CqPangoLayout` holds.
 */
#include "render/CqLayoutData_CAIRO.h"

#include <pango/pango.h>

void CqReleasePangoLayout::operator()(PangoLayout* layout) const
{
    g_object_unref(layout);
}

/*
 * Goes up the parents and stops at the first background with full alpha, or at white past the
 * root.
 */
#include "scene/CqGround.h"

#include "foundation/CqReadableColor.h"
#include "scene/CqObject.h"

CqColor cqGroundOf(CqObject* node)
{
    if (!node)
        return {255, 255, 255};
    const CqColor background = node->getBackgroundColor();
    return background.A >= 1.0 ? background : cqMixColors(background, cqGroundOf(node->getParent()));
}

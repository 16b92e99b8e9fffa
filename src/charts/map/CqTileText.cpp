/*
 * Mixes the background of a label with the ground of its parent, at a fixed opacity, unless it is
 * fully transparent.
 */
#include "charts/map/CqTileText.h"

#include "foundation/CqReadableColor.h"
#include "scene/CqGround.h"

namespace
{

constexpr double opacity = 0.8; // the tiles still show

} // namespace

CqColor CqTileText::getBackgroundColor()
{
    if (m_backgroundColor.A <= 0.0)
        return m_backgroundColor;
    CqColor color = cqMixColors(m_backgroundColor, cqGroundOf(getParent()));
    color.A = opacity;
    return color;
}

/*
 * Fills the node's bounding rectangle in the colour that obtainPaintColor gives; copy construction
 * and assignment both go through copySettings, the former on a newly built node.
 */
#include "widgets/CqRectangle.h"

#include "render/CqScopedPainter.h"

CqRectangle::CqRectangle(const CqRectangle& other) : CqRectangle()
{
    copySettings(other);
}

CqRectangle& CqRectangle::operator=(const CqRectangle& other)
{
    copySettings(other);
    return *this;
}

std::string CqRectangle::customSerializeTypeID()
{
    return "CqRectangle";
}

void CqRectangle::paint(CqPaintConfig* config, CqRect)
{
    CqScopedPainter painter(config, this);
    painter->setColor(obtainPaintColor(*config));
    painter->addRectanglePath(getBoundingRect());
    painter->fill();
}

/*
 * Draws one value of a bar as a filled rectangle, outlined where obtainPaintBorder asks for it,
 * and reads and writes the segment's fields. The bar sets an exact rectangle in its own
 * coordinates; cqObtainActualContentRect, which the bar uses for itself too, turns it into those
 * of the segment for paint.
 */
#include "charts/bar/CqStackedBarSegment.h"

#include "render/CqScopedPainter.h"
#include "serialization/CqFields.h"

#include <algorithm>

namespace
{

constexpr double outlineShade = 0.3;
constexpr int nearlyWhite = 251; // too light to show a lighter outline

// Lightens each channel by 30 percent of what it lacks to 255: 90 becomes 139. With all channels
// at 251 or more it darkens instead, and 255 becomes 179.
CqColor outlineOf(CqColor fill)
{
    const bool isLight = std::min({fill.R, fill.G, fill.B}) >= nearlyWhite;
    const auto shade = [isLight](int channel) {
        return isLight ? channel - static_cast<int>(channel * outlineShade)
                       : channel + static_cast<int>((255 - channel) * outlineShade);
    };
    return {shade(fill.R), shade(fill.G), shade(fill.B), fill.A};
}

} // namespace

CqDoubleRect cqObtainActualContentRect(CqObject& object, CqDoubleRect actualRect)
{
    // Subtracting the whole-pixel corner keeps the fraction: an actual x of 10.4 in a rectangle at
    // 10, with a left padding of 2, gives 2.4.
    const CqRect rect = object.getRect();
    const CqPadding padding = object.getPadding();
    return {actualRect.x - rect.x + padding.left, actualRect.y - rect.y + padding.top,
            actualRect.width - padding.left - padding.right,
            actualRect.height - padding.top - padding.bottom};
}

CqStackedBarSegment::CqStackedBarSegment()
{
    setShowBorderWhenhighlighted(true);
    setColor({90, 195, 242, 1.0});
}

const CqFields<CqStackedBarSegment>& CqStackedBarSegment::fields()
{
    static const CqFields<CqStackedBarSegment> rows{
        {"m_value", &CqStackedBarSegment::m_value},
        {"m_percentage", &CqStackedBarSegment::m_percentage},
        {"m_dimensionPath", &CqStackedBarSegment::m_dimensionPath},
        {"m_valuePath", &CqStackedBarSegment::m_valuePath},
        {"m_valueIndex", &CqStackedBarSegment::m_valueIndex},
    };
    return rows;
}

void CqStackedBarSegment::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqStackedBarSegment::customSerializeTypeID()
{
    return "CqStackedBarSegment";
}

bool CqStackedBarSegment::customDeserialize()
{
    const bool isComplete = CqChartSelectableObject::customDeserialize();
    // The fields stand first, so they are read even if the base class was incomplete.
    return fields().deserialize(*this, *this) && isComplete;
}

CqDoubleRect CqStackedBarSegment::obtainActualContentRect()
{
    return cqObtainActualContentRect(*this, m_actualRect);
}

void CqStackedBarSegment::paint(CqPaintConfig* config, CqRect)
{
    CqScopedPainter painter(config, this);
    const CqDoubleRect rect = obtainActualContentRect();
    const CqColor color = obtainPaintColor(*config);
    painter->setColor(color);
    painter->addRectanglePath(rect);
    painter->fill();
    if (obtainPaintBorder(*config)) {
        painter->addRectanglePath(rect);
        painter->setColor(outlineOf(color));
        painter->stroke();
    }
}

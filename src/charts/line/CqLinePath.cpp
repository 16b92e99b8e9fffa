#include "charts/line/CqLinePath.h"

#include "render/CqPainter.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace
{

/// Pixels in each direction: far outside of every chart, and near enough for high zooms.
constexpr double border = 100000.0;

bool isInside(CqDoublePoint point)
{
    return std::fabs(point.x) <= border && std::fabs(point.y) <= border;
}

} // namespace

void CqLinePath::addPoint(CqDoublePoint point)
{
    if (!m_hasStarted || (isInside(m_last) && isInside(point)))
        draw(std::clamp(point.x, -border, border), std::clamp(point.y, -border, border));
    else
        addCut(point);
    m_last = point;
}

/// Between two crossings of the border's lines, the line is either inside or beyond the same
/// sides. So it is enough to move the crossings and the end onto the border.
void CqLinePath::addCut(CqDoublePoint point)
{
    const double dx = point.x - m_last.x, dy = point.y - m_last.y;
    std::array<double, 5> places{(-border - m_last.x) / dx, (border - m_last.x) / dx,
                                 (-border - m_last.y) / dy, (border - m_last.y) / dy, 1.0};
    for (double& place : places)
        place = place > 0.0 && place < 1.0 ? place : 1.0; // also where the line runs along a side
    std::ranges::sort(places);
    for (const double place : places)
        draw(std::clamp(m_last.x + place * dx, -border, border),
             std::clamp(m_last.y + place * dy, -border, border));
}

void CqLinePath::draw(double x, double y)
{
    if (m_isExchanged)
        std::swap(x, y);
    if (std::exchange(m_hasStarted, true))
        m_painter.addLinePath(x, y);
    else
        m_painter.setStartPoint(x, y);
}

#include "output/CqPrinterSnapshot.h"

#include "foundation/CqRounding.h"
#include "foundation/CqTolerance.h"

namespace
{

constexpr int snapshotUseCase = 2;

/// Half of what the content leaves free. Where it fits exactly, the division may
/// come out a trace below 0, which must not become -1.
int center(int length, double scale, int contentLength)
{
    return cqFloorToInt((length / scale - contentLength) * 0.5 + cqTolerance);
}

} // namespace

CqPrinterSnapshot::CqPrinterSnapshot(int width, int height, const std::string& path)
    : CqPrinterPNG(path), m_width(width), m_height(height)
{
    activateUseCase(snapshotUseCase);
}

CqPrinterSnapshot::CqPrinterSnapshot(const CqPrinterSnapshot& other)
    : CqPrinterPNG(other), m_width(other.m_width), m_height(other.m_height)
{
    activateUseCase(snapshotUseCase);
}

bool CqPrinterSnapshot::render()
{
    const CqSize size(m_width, m_height);
    const double scale = fit(size);
    if (!setZoomRatio(scale, false))
        return false;
    const CqRect content = getDiagram()->getContentRect();
    const CqPoint offset(center(m_width, scale, content.width), center(m_height, scale, content.height));
    return writePage({size, offset, scale}, m_output);
}

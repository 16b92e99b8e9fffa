#pragma once

#include "output/CqPrinterPNG.h"

/// Writes a PNG file of a given size, into which the diagram's content is fitted.
/// Content that doesn't start at the diagram's corner is not moved there.
class CQ_API CqPrinterSnapshot : public CqPrinterPNG
{
public:
    /// The size is in pixels.
    CqPrinterSnapshot(int width, int height, const std::string& path);
    CqPrinterSnapshot(const CqPrinterSnapshot& other);
    CqPrinterSnapshot& operator=(const CqPrinterSnapshot& other) = default;

    bool render() override;

private:
    int m_width;
    int m_height;
};

#pragma once

#include <string>
#include <utility>

/// A font family in a size. An empty name stands for no particular family.
struct CqFont
{
    std::string fontName; ///< UTF-8
    int fontSize = 12;    ///< diagram units, not points
    bool isBold = false;
    bool isItalic = false;
    double degree = 0.0; ///< rotation of the text

    CqFont() = default;
    CqFont(std::string name, int size) : fontName(std::move(name)), fontSize(size) {}
    CqFont(std::string name, int size, bool isBold, bool isItalic, double degree)
        : fontName(std::move(name)), fontSize(size), isBold(isBold), isItalic(isItalic), degree(degree)
    {
    }

    friend bool operator==(const CqFont&, const CqFont&) = default;
};

#pragma once

#include <functional>

struct CqPaintConfig;

/// Something that draws: it makes painters on the configuration that it is given.
using CqPaintAction = std::function<void(CqPaintConfig*)>;

// The choices of a painter. Hosts pass some of them as numbers, so the values stay.

enum class CqPaintDestination
{
    Window, ///< through a back buffer
    Printer,
    Pdf,
    Png,
    Svg,
    Jpeg
};

enum class CqFillRule
{
    Winding, ///< non-zero
    EvenOdd
};

enum class CqAntialiasStyle
{
    Default,
    None,
    Subpixel
};

enum class CqLineJoinStyle
{
    Miter,
    Round,
    Bevel
};

enum class CqLineCapStyle
{
    Butt,
    Round,
    Square
};

enum class CqLineDashStyle
{
    Solid,
    Dash, ///< four line widths long, with gaps of the same length
    Dot   ///< one line width long, with gaps of four
};

/// How a gradient covers what is there.
enum class CqSourceOperator
{
    Clear,
    Source, ///< replaces it, also where the gradient is transparent
    Over
};

/// How a drawing (the source) combines with what is there (the destination).
enum class CqCompositionMode
{
    // As operations on the two areas.
    Normal,
    Union,
    Subtract, ///< erases the destination where the source covers it
    Intersect,
    Exclude,
    Clear,
    Copy,
    // By the rules of Porter and Duff, and the blend modes of image editors.
    Over,
    In,
    Out,
    Atop,
    Dest,
    DestOver,
    DestIn,
    DestOut,
    DestAtop,
    Xor,
    Add,
    Multiply,
    Screen,
    Overlay,
    Darken,
    Lighten,
    ColorDodge,
    ColorBurn,
    HardLight,
    SoftLight,
    Difference,
    Exclusion
};

#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"
#include "foundation/CqFont.h"

/// How a text looks and how it fills its box.
struct CQ_API CqTextProperty
{
    CqFont font;
    CqTextAlign textAlign = CqTextAlign::Left;
    int lineMargin = 0; ///< between the lines of a text
    CqTextOption textOption = CqTextOption::MultiLine;
    CqColor color{0, 0, 0, 1.0};

    /// Takes the default font as it is now; later changes of the default don't
    /// reach this property.
    CqTextProperty();

    friend bool operator==(const CqTextProperty&, const CqTextProperty&) = default;

    /// Orders the keys of text caches. Colours that differ only in opacity are
    /// equivalent.
    CQ_API friend bool operator<(const CqTextProperty& a, const CqTextProperty& b);
};

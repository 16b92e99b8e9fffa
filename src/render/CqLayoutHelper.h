#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqRect.h"
#include "foundation/CqSize.h"
#include "foundation/CqTextProperty.h"

#include <string>

/// Tells how large texts are, without anything to draw them on: the answer is
/// the same for every destination.
///
/// A text that wraps needs a `width`; 0.0 or none leaves its lines whole. The
/// result is the box around the text, also when the font is turned. An empty
/// text has the size (0, 0); a font size below 1 counts as 1.
class CQ_API CqLayoutHelper
{
public:
    virtual ~CqLayoutHelper() = default;

    virtual CqDoubleSize getTextSize(const std::string& text, const CqTextProperty& property, double width)
    {
        return getTextSize(text, property.font, property.textOption, property.lineMargin, width);
    }
    virtual CqDoubleSize getTextSize(const std::string& text, const CqTextProperty& property)
    {
        return getTextSize(text, property.font, property.textOption, property.lineMargin);
    }
    virtual CqDoubleSize getTextSize(const std::string& text, const CqFont& font, CqTextOption option,
                                     int lineMargin, double width) = 0;
    virtual CqDoubleSize getTextSize(const std::string& text, const CqFont& font, CqTextOption option,
                                     int lineMargin) = 0;
};

/// The measurer of the user-interface thread. It knows the fonts in use already,
/// which one from `cqCreateLayoutHelper` has to look up again.
CQ_API CqLayoutHelper& cqSharedLayoutHelper();

/// Of a line of text, whatever its letters.
CQ_API double cqLineHeight(const CqTextProperty& property);

/// From the top of the highest letter of a text to the bottom of the lowest one. Its lines have room of their own
/// above and below that.
CQ_API double cqInkHeight(const std::string& text, const CqTextProperty& property);
/// The box around the letters of a level text, from the top left corner of its first line.
CQ_API CqRect cqInkOf(const std::string& text, const CqTextProperty& property);
/// The same where the text is drawn into a rectangle of this height, from the top of that: a single line stands in the
/// middle, whatever the room that its font has above and below.
CQ_API CqRect cqInkWithin(const std::string& text, const CqTextProperty& property, int height);

/// How long a line that is turned by `degree` may be to stay within a rectangle of this
/// size, thickness aside.
CQ_API double cqLineRoom(CqDoubleSize size, double degree);

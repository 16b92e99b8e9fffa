/*
 * Sizes chart titles to the room they get. cqFitTitle lets cqWrapTitle break the lines first, then
 * judges the height that came of it and cuts a level title down to one line if need be.
 */
#include "chart/CqTitleSize.h"

#include "chart/CqChartLabel.h"
#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"

#include <algorithm>

bool cqWrapTitle(CqChartLabel& title, int length)
{
    const CqTextProperty& looks = title.getTextProperty();
    const bool isUpright = looks.font.degree != 0.0; // no title slopes
    CqRect rect = title.getRect();
    if (looks.textOption != CqTextOption::MultiLineWordWrap
        || (isUpright ? rect.height : rect.width) <= length)
        return false;
    const CqPadding padding = title.getPadding();
    const int across = padding.left + padding.right, down = padding.top + padding.bottom;
    const std::string text = title.getText().empty() ? title.getDefaultText() : title.getText();
    // The padding counts into the length: 100 with 4 at either end leaves 92 for the text.
    const int line = std::max(length - (isUpright ? down : across), 1); // 0 would leave it whole
    const CqDoubleSize size = cqSharedLayoutHelper().getTextSize(text, looks, line);
    rect.width = cqCeilToInt(size.width) + across;
    rect.height = cqCeilToInt(size.height) + down;
    title.setRect(rect);
    return true;
}

void cqFitTitle(CqChartLabel& title, int length, int height)
{
    cqWrapTitle(title, length);
    const CqTextProperty& looks = title.getTextProperty();
    const bool isInOneLine = looks.textOption == CqTextOption::MultiLineWordWrap && looks.font.degree == 0.0
        && title.getRect().height > height;
    // Set in either case, so a title that fits again loses the mark of an earlier call.
    title.setIsInOneLine(isInOneLine);
    if (!isInOneLine)
        return;
    const CqPadding padding = title.getPadding();
    CqRect rect = title.getRect();
    // Only the height shrinks; the width stays as cqWrapTitle left it.
    rect.height = cqCeilToInt(cqLineHeight(looks)) + padding.top + padding.bottom;
    title.setRect(rect);
}

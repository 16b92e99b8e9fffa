/*
 * Builds tooltips that share one look; the variant with a row starts from the plain one and makes
 * its texts white.
 */
#include "charts/strip/CqStripHint.h"

CqHintInfo cqStripHint()
{
    CqHintInfo info;
    info.backgroundColor = {66, 78, 84, 0.9};
    info.showBorder = false;
    info.showTail = true;
    info.defaultDirection = CqPosition::Top;
    return info;
}

CqHintInfo cqStripHint(const std::string& category, const std::string& value)
{
    constexpr CqColor white{255, 255, 255, 1.0};
    CqHintInfo info = cqStripHint();
    // A reference into the hint, so the settings below reach what is returned.
    CqHintRowInfo& row = info.addRow(category, value);
    row.categoryProperty.color = white;
    row.categoryProperty.textOption = CqTextOption::SingleLine; // as high as the value beside it
    row.valueProperty.color = white;
    return info;
}

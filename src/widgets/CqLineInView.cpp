/*
 * Climbs to the nearest scroll view and compares the text's ink with its clip, vertically only;
 * touching an edge counts as seen, and without such a view the answer is true.
 */
#include "widgets/CqLineInView.h"

#include "foundation/CqGeometry.h"
#include "render/CqLayoutHelper.h"
#include "widgets/CqLabel.h"
#include "widgets/CqVirtualScrollView.h"

bool cqIsLineInView(CqLabel& label)
{
    for (CqObject* node = label.getParent(); node; node = node->getParent()) {
        auto* const view = dynamic_cast<CqVirtualScrollView*>(node);
        if (!view)
            continue;
        const CqRect clip = view->obtainClipRect(), content = label.getContentRect();
        CqRect ink = cqInkWithin(label.getText(), label.getTextProperty(), content.height);
        // Only the height was passed above, so the content's top is added before translating.
        ink.y += content.y;
        ink = label.translateRectToParent(ink, view);
        return ink.y >= clip.y && cqMaxY(ink) <= cqMaxY(clip);
    }
    return true;
}

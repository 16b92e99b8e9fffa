#include "charts/filter/CqControlChartComboBoxScrollView.h"

#include "render/CqPaintConfig.h"
#include "scene/CqOwnResponder.h"
#include "scene/CqParts.h"
#include "scene/CqRetirement.h"
#include "widgets/CqScrollBar.h"
#include "widgets/CqScrollContentView.h"

CqControlChartComboBoxScrollView::CqControlChartComboBoxScrollView()
{
    using Type = CqEventResponderType;
    for (const Type type : {Type::MouseDown, Type::MouseMove, Type::MouseUp, Type::MouseDoubleClick,
                            Type::MouseDragging, Type::MouseDrop, Type::MouseDragEnter, Type::MouseDragOver,
                            Type::MouseDragLeave, Type::KeyDown, Type::KeyUp})
        cqRegisterOwnResponder(*this, type, [](CqEvent) { return false; });
    // These take the place of the view's own, which show its bars.
    cqRegisterOwnResponder(*this, Type::MouseEnter, [this](CqEvent) {
        if (!getAlwaysShowScrollBar())
            getVerticalScrollBar()->showScrollBar();
        return false;
    });
    cqRegisterOwnResponder(*this, Type::MouseLeave, [this](CqEvent event) {
        if (!getAlwaysShowScrollBar())
            getVerticalScrollBar()->showScrollBarForMoment(event.control);
        return false;
    });
    // The chart fills the list at the next layout.
    parts().wired([this] { parts().dropOthers(*getContentView()); });
}

std::string CqControlChartComboBoxScrollView::customSerializeTypeID()
{
    return "CqControlChartComboBoxScrollView";
}

bool CqControlChartComboBoxScrollView::customDeserialize()
{
    // With the text of its page: whoever reads one into the list alone, or writes by key path, still has it.
    constexpr auto reads = &CqControlChartComboBoxScrollView::readsObjects;
    const CqObject* const page = getParent();
    if (page && (page->*reads)())
        runAfterRead([this] {
            if (!getDelegate() && getParent())
                CqRetirement::retire(this);
        });
    return CqVirtualScrollView::customDeserialize();
}

bool CqControlChartComboBoxScrollView::shouldForwardEventToNeighbors(CqEvent)
{
    return false;
}

void CqControlChartComboBoxScrollView::paint(CqPaintConfig* config, CqRect dirty)
{
    if (config->isForWindow())
        CqVirtualScrollView::paint(config, dirty);
}

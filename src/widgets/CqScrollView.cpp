/*
 * Scrolls by moving a content node of full size beneath a clip. The offsets live in the two bars:
 * a turn of the wheel goes to one of them, its callback calls placeContent, and that reads both
 * offsets back and moves the content the opposite way. The layout decides which bars are needed
 * and then places the content by the same method.
 */
#include "widgets/CqScrollView.h"

#include "foundation/CqRounding.h"
#include "host/CqControl.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqScrollBar.h"
#include "widgets/CqScrollContentView.h"

namespace
{

constexpr int barWidth = 10; // pixels

} // namespace

CqScrollView::CqScrollView()
    : m_contentView(new CqScrollContentView),
      m_verticalScrollBar(new CqScrollBar),
      m_horizontalScrollBar(new CqScrollBar)
{
    addChild(m_contentView);
    m_horizontalScrollBar->setIsVertical(false);
    for (CqScrollBar* bar : {m_verticalScrollBar, m_horizontalScrollBar}) {
        bar->hideScrollBar(false);
        addChild(bar);
    }
    parts()
        .fixed(m_contentView, "m_contentView")
        .fixed(m_horizontalScrollBar, "m_horizontalScrollBar")
        .fixed(m_verticalScrollBar, "m_verticalScrollBar");
    setupCallbacks();
}

void CqScrollView::setupCallbacks()
{
    for (CqScrollBar* bar : {m_verticalScrollBar, m_horizontalScrollBar})
        bar->registerScroll([this](double, CqEvent) {
            // Reads the offsets from the bars and not from the argument, so one callback serves
            // both directions.
            placeContent();
            return false;
        });
    registerEventResponder(CqEventResponderType::MouseWheel,
                           [this](CqEvent event) { return turnWheel(event); });
}

// Text.

const CqFields<CqScrollView>& CqScrollView::fields()
{
    static const CqFields<CqScrollView> rows{
        {"m_contentView", &CqScrollView::m_contentView},
        {"m_horizontalScrollBar", &CqScrollView::m_horizontalScrollBar},
        {"m_verticalScrollBar", &CqScrollView::m_verticalScrollBar},
    };
    return rows;
}

void CqScrollView::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
    serializeBool("m_alwaysShowScrollBar", m_alwaysShowScrollBar);
}

std::string CqScrollView::customSerializeTypeID()
{
    return "CqScrollView";
}

bool CqScrollView::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    bool alwaysShow = m_alwaysShowScrollBar;
    deserializeBool("m_alwaysShowScrollBar", alwaysShow); // older texts lack it
    setAlwaysShowScrollBar(alwaysShow); // no wheel turns as it did when the text was written
    // The fields come first in the condition, so they are read even when the base was incomplete.
    return fields().deserialize(*this, *this) && isComplete;
}

// Content.

CqSize CqScrollView::getContentSize()
{
    const CqRect rect = m_contentView->getRect();
    return {rect.width, rect.height};
}

void CqScrollView::setContentSize(CqSize size)
{
    const CqRect rect = m_contentView->getRect();
    m_contentView->setRect({rect.x, rect.y, size.width, size.height});
    m_verticalScrollBar->setContentSize(size.height);
    m_horizontalScrollBar->setContentSize(size.width);
    markLayout(); // whether there are bars
}

void CqScrollView::placeContent()
{
    const CqSize size = getContentSize();
    // Invalidated before and after the move: first the area the content leaves, then the one it
    // takes.
    m_contentView->invalidate();
    // An offset of 30.7 puts the content at -30: the fraction is dropped, so the content stands on
    // whole pixels.
    m_contentView->setRect({-cqTruncToInt(m_horizontalScrollBar->getContentOffset()),
                            -cqTruncToInt(m_verticalScrollBar->getContentOffset()), size.width, size.height});
    m_contentView->invalidate();
}

void CqScrollView::customLayout()
{
    const CqRect content = getContentRect();
    const CqSize size = getContentSize();
    // A bar lies over the content and takes no room from it, so needing one doesn't make the other
    // needed. With 300 by 200 to fill and a content of 300 by 500, the vertical bar gets x 290,
    // width 10 and height 200, and the horizontal one is made invisible.
    placeBar(*m_verticalScrollBar, content.height < size.height,
             {content.width - barWidth, 0, barWidth, content.height});
    placeBar(*m_horizontalScrollBar, content.width < size.width,
             {0, content.height - barWidth, content.width, barWidth});
    // Last, because placeBar may have put an offset back to 0.
    placeContent();
}

// Bars.

/// Shows the bar only for a content that needs it; any other stands at its start.
void CqScrollView::placeBar(CqScrollBar& bar, bool isNeeded, CqRect place)
{
    if (!isNeeded)
        bar.hideScrollBar(false); // an invisible one stays as it is
    bar.setVisible(isNeeded);
    if (isNeeded)
        bar.setRect(place);
    else
        bar.setContentOffset(0.0);
    // After setVisible, since showing has no effect on an invisible bar.
    if (m_alwaysShowScrollBar)
        bar.showScrollBar();
}

void CqScrollView::setAlwaysShowScrollBar(bool alwaysShow)
{
    m_alwaysShowScrollBar = alwaysShow;
    for (CqScrollBar* bar : {m_verticalScrollBar, m_horizontalScrollBar})
        if (alwaysShow)
            bar->showScrollBar();
        else
            bar->hideScrollBar(false);
}

/// Whether others may have the event, too.
bool CqScrollView::turnWheel(CqEvent event)
{
    // These handles are taken before the bar is shown, as that can end the view too. From there on
    // the code uses locals and no member.
    const CqAlive<CqControl> control = event.control;
    const CqAlive<CqScrollBar> bar =
        event.containsEventKey(CqEventKey::Shift) ? m_horizontalScrollBar : m_verticalScrollBar;
    if (!bar->getVisible() || event.containsEventKey(CqEventKey::Ctrl))
        return true;
    if (!m_alwaysShowScrollBar)
        bar->showScrollBarForMoment(event.control); // may delete both
    // Taken from the handle again, because the event's plain pointer doesn't notice when the
    // control goes.
    event.control = control.get();
    if (bar)
        bar->mouseWheel(event);
    return false;
}

// Painting.

void CqScrollView::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    // The content is usually larger than the view, so the clip has to stay in place until the
    // children are painted.
    painter->saveState();
    painter->addRectanglePath(getBoundingRect());
    painter->clip();
    const auto paintNode = [&] { CqObject::paint(config, dirty); };
    if (m_alwaysShowScrollBar || config->isForWindow())
        paintNode();
    else
        m_horizontalScrollBar->doHidden([&] { m_verticalScrollBar->doHidden(paintNode); });
    painter->restoreState();
}

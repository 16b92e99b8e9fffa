#include "charts/filter/CqControlChart.h"
#include "charts/filter/CqControlChartComboBox.h"
#include "charts/filter/CqControlChartComboBoxScrollView.h"
#include "charts/filter/CqControlChartGlobalEventDiagram.h"
#include "charts/filter/CqControlChartRow.h"
#include "foundation/CqGeometry.h"
#include "host/CqControl.h"
#include "host/CqDiagram.h"
#include "host/CqSpaceConversions.h"

#include <algorithm>

// The list is a child of the page while it is open, above everything else. An overlay on
// that page then sees each click. Both leave the page by themselves when that dies.

namespace
{

constexpr int popUpHeight = 200; // pixels

bool showsChart(CqObject& node)
{
    return node.getVisible()
        && (dynamic_cast<CqChart*>(&node)
            || std::ranges::any_of(node.getChildren(), [](CqObject* child) { return showsChart(*child); }));
}

} // namespace

CqDiagram* CqControlChart::obtainRootDiagram()
{
    return cqDiagramAround(getParent());
}

CqControlChartComboBoxScrollView& CqControlChart::obtainPopUpScrollView()
{
    if (!m_popUpScrollView) {
        auto* const view = new CqControlChartComboBoxScrollView;
        view->setShowBorder(true);
        view->setContentHeight(static_cast<std::int64_t>(m_dataCount) * CqControlChartRow::height);
        view->setDelegate(this);
        m_popUpScrollView = view;
        colorPopUp();
    }
    return *m_popUpScrollView.get();
}

// Colours.

void CqControlChart::colorPopUp()
{
    if (!m_popUpScrollView)
        return;
    m_popUpScrollView->setBackgroundColor(m_popUpColors.background);
    if (m_popUpColors.scrollBar)
        m_popUpScrollView->setScrollBarColor(*m_popUpColors.scrollBar);
    if (m_popUpColors.scrollBarSlider)
        m_popUpScrollView->setScrollBarSliderColor(*m_popUpColors.scrollBarSlider);
}

void CqControlChart::setPopUpBackgroundColor(CqColor color)
{
    m_popUpColors.background = color;
    m_hasOwnPopUpBackground = true;
    colorPopUp();
}

namespace
{

constexpr char backgroundKey[] = "m_popUpBackgroundColor";
constexpr char scrollBarKey[] = "m_popUpScrollBarColor";
constexpr char scrollBarSliderKey[] = "m_popUpScrollBarSliderColor";

} // namespace

/// The list itself is in no text. Colours that nobody has set aren't either, or later versions couldn't choose
/// others.
void CqControlChart::serializePopUpColors()
{
    if (m_hasOwnPopUpBackground)
        serializeValue(backgroundKey, m_popUpColors.background);
    if (m_popUpColors.scrollBar)
        serializeValue(scrollBarKey, *m_popUpColors.scrollBar);
    if (m_popUpColors.scrollBarSlider)
        serializeValue(scrollBarSliderKey, *m_popUpColors.scrollBarSlider);
}

void CqControlChart::deserializePopUpColors()
{
    m_hasOwnPopUpBackground |= deserializeValue(backgroundKey, m_popUpColors.background);
    const auto read = [this](const char* key, std::optional<CqColor>& color) {
        CqColor value = color.value_or(CqColor());
        if (deserializeValue(key, value))
            color = value;
    };
    read(scrollBarKey, m_popUpColors.scrollBar);
    read(scrollBarSliderKey, m_popUpColors.scrollBarSlider);
    colorPopUp();
}

// Clicks.

bool CqControlChart::comboBoxClick(CqEvent event)
{
    if (!event.containsEventKey(CqEventKey::LeftButton))
        return true;
    if (m_popUpScrollView && m_popUpScrollView->getParent())
        closePopUp(&event);
    else
        openPopup(&event);
    return false;
}

/// One on the box is the box's own.
bool CqControlChart::popUpDiagramClick(CqEvent event)
{
    if (!event.containsEventKey(CqEventKey::LeftButton))
        return true;
    const CqAlive<CqControlChart> self(this);
    const CqPoint point =
        event.control ? event.control->controlSpaceToDiagramSpace(event.point) : event.getMousePoint();
    CqDiagram* const page = self ? obtainRootDiagram() : nullptr;
    if (!page)
        return true;
    const auto isOn = [&](CqObject* node) {
        return node && cqPointInRect(point, node->translateRectToParent(node->getBoundingRect(), page));
    };
    if (!isOn(m_comboBox) && !isOn(m_popUpScrollView.get()))
        closePopUp(&event);
    return true;
}

// Opening and closing.

void CqControlChart::openPopup(CqEvent* event)
{
    if ((m_popUpDiagram->getControlChart() && m_popUpScrollView) || !obtainRootDiagram())
        return;
    const CqAlive<CqControlChart> self(this);
    layout(); // the box may be about to move
    if (!self)
        return;
    m_popUpAnchor = obtainPopUpAnchor();
    if (m_popUpAnchor.empty())
        return;
    const CqRect place = obtainPopUpPlace(event);
    if (!self)
        return;
    CqControlChartComboBoxScrollView& view = obtainPopUpScrollView();
    view.setContentWidth(place.width);
    view.setRect(place);
    view.setRequireToVerifyLayout(true);
    m_popUpDiagram->setControlChart(this);
    updatePopUp(event);
}

void CqControlChart::closePopUp(CqEvent* event)
{
    if (!m_popUpDiagram->getControlChart())
        return;
    m_popUpDiagram->setControlChart(nullptr);
    updatePopUp(event);
}

/// Where chart and box stand on the page; nothing where the box can't be seen.
std::vector<CqRect> CqControlChart::obtainPopUpAnchor()
{
    CqDiagram* const page = obtainRootDiagram();
    for (CqObject* node = m_comboBox; node != page; node = node->getParent())
        if (!node->getVisible())
            return {};
    const auto obtainPlace = [page](CqObject& node) {
        return node.translateRectToParent(node.getBoundingRect(), page);
    };
    return {obtainPlace(*this), obtainPlace(*m_comboBox)};
}

/// The page calls this after each layout, whatever has moved or hidden the box.
void CqControlChart::closeStrayPopUp()
{
    const bool isOnPage = obtainRootDiagram() == m_popUpDiagram->getActiveDiagram();
    if (!isOnPage || obtainPopUpAnchor() != m_popUpAnchor)
        closePopUp(nullptr);
    else
        bringPopUpForward();
}

/// Over charts that the host has made anew with a choice, or brought to the front. What else it shows over the
/// list, such as a message, is meant to be there.
void CqControlChart::bringPopUpForward()
{
    CqObject* const page = m_popUpScrollView ? m_popUpScrollView->getParent() : nullptr;
    if (!page)
        return;
    const CqRect place = m_popUpScrollView->getRect();
    const std::vector<CqObject*>& nodes = page->getChildren();
    const auto covering = std::find_if(nodes.rbegin(), nodes.rend(), [&](CqObject* node) {
        return node == m_popUpScrollView.get()
            || (cqIntersectsRect(place, node->getRect()) && showsChart(*node));
    });
    if (covering == nodes.rend() || *covering == m_popUpScrollView.get())
        return;
    page->bringChildOverChild(m_popUpScrollView.get(), *covering);
    m_popUpScrollView->invalidate();
}

/// Below the box, or above it where only that has room in the window. Where neither has, the list is cut to the
/// larger room, but not below one row, which may then lie over the edge of the box. Asks the host for the size of
/// its window.
CqRect CqControlChart::obtainPopUpPlace(const CqEvent* event)
{
    const CqRect box = m_comboBox->translateRectToParent(m_comboBox->getBoundingRect(), obtainRootDiagram());
    CqRect place(box.x, cqMaxY(box), box.width, popUpHeight);
    const CqAlive<CqControl> control(event ? event->control : nullptr);
    if (!control)
        return place;
    const int top = control->controlSpaceToDiagramSpace(CqControlPoint()).y;
    const int height = control ? event->getControlSize().height : 0;
    const int roomAbove = box.y - top;
    const int roomBelow = top + height - cqMaxY(box);
    if (height <= 0 || roomBelow >= popUpHeight)
        return place;
    const bool isAbove = roomAbove > roomBelow;
    place.height = std::clamp(isAbove ? roomAbove : roomBelow, CqControlChartRow::height, popUpHeight);
    place.y = isAbove ? box.y - place.height : cqMaxY(box);
    place.y = std::max(std::min(place.y, top + height - place.height), top);
    return place;
}

/// Brings the page in line with what is wanted. An event has to end first: it may be the
/// list's own. Nobody else paints after that.
void CqControlChart::updatePopUp(const CqEvent* event)
{
    const auto update = [](CqControlChart& chart) {
        return chart.m_popUpDiagram->getControlChart() ? chart.attachPopUp() : chart.detachPopUp();
    };
    if (!event || !event->control) {
        update(*this);
        return;
    }
    event->postAction([self = CqAlive<CqControlChart>(this), update] {
        if (CqDiagram* const page = self ? update(*self.get()) : nullptr)
            page->repaint();
    });
}

CqDiagram* CqControlChart::attachPopUp()
{
    CqDiagram* const page = obtainRootDiagram();
    if (!page) {
        m_popUpDiagram->setControlChart(nullptr);
        return nullptr;
    }
    page->registerGlobalEventDiagram(m_popUpDiagram.get());
    page->addChild(&obtainPopUpScrollView());
    m_popUpScrollView->invalidate();
    return page;
}

CqDiagram* CqControlChart::detachPopUp()
{
    CqDiagram* const page = m_popUpDiagram->getActiveDiagram();
    if (page)
        page->unregisterGlobalEventDiagram(m_popUpDiagram.get());
    if (CqObject* const holder = m_popUpScrollView ? m_popUpScrollView->getParent() : nullptr) {
        m_popUpScrollView->invalidate();
        holder->removeChild(m_popUpScrollView.get());
    }
    return page;
}

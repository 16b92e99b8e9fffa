#include "chart/CqChart.h"
#include "chart/CqChartDataUser.h"
#include "chart/CqChartLabel.h"
#include "chart/CqProviderUse.h"
#include "chart/CqTitleSize.h"
#include "foundation/CqRounding.h"
#include "foundation/CqSide.h"
#include "host/CqRestingPointer.h"
#include "scene/CqChildWalk.h"
#include "widgets/CqChartToolbox.h"
#include "widgets/CqLegend.h"

#include <algorithm>

namespace
{

// Pixels.
constexpr int gap = 15;     // between title, legend and plot
constexpr int leastGap = 6; // below a legend: the highest figure of an axis stands out of the plot
constexpr int minLegendWidth = 100, maxLegendWidth = 200;
constexpr int minHeightForLegend = 100, minWidthForLegend = 300;
constexpr int toolboxHeight = 25;

/// In a small chart, the legend takes no more than this part of its width, or of its height with the gap to the plot,
/// unless the words need it.
constexpr int legendPart = 6; // a sixth

CqRect withoutNegativeSize(CqRect rect)
{
    rect.width = std::max(rect.width, 0);
    rect.height = std::max(rect.height, 0);
    return rect;
}

CqRect fitToText(CqLabel& label, CqPoint corner)
{
    label.setRect({corner.x, corner.y, 0, 0});
    label.autoResize();
    return label.getRect();
}

bool doesWrap(const CqLabel& label)
{
    return label.getTextProperty().textOption == CqTextOption::MultiLineWordWrap;
}

/// A legend above or below the plot.
struct LegendRow
{
    int height;
    int gap; ///< to the plot
};

/// In a low chart, what is free around the words gives way to the plot: first within the legend, then between them.
LegendRow fitLegendRow(CqLegend& legend, CqPosition position, int width, int chartHeight)
{
    // A scroll bar shows only under the pointer: else its room is a gap, too.
    const bool needsGap = position == CqPosition::Top && legend.obtainRowWidth() <= width;
    const int least = legend.obtainLeastRowHeight(width);
    const int usual = std::max(cqFloorToInt(legend.obtainLegendHeight()), least);
    const int taken = std::clamp(chartHeight / legendPart, least + (needsGap ? leastGap : 0), usual + gap);
    const int height = std::max(taken - gap, least);
    return {height, taken - height};
}

int fitLegendColumn(CqLegend& legend, int chartWidth)
{
    const int least = std::min(chartWidth / legendPart, minLegendWidth);
    return std::clamp(cqFloorToInt(legend.obtainLegendWidth()), least, maxLegendWidth);
}

} // namespace

// Captions: the host may change the text and the looks of one at any time.

CqRect CqChart::fitCaption(CqLabel* caption, CqPoint corner)
{
    const CqRect place = fitToText(*caption, corner);
    // Where lines wrap, each new text may need another room.
    const Caption current{caption, doesWrap(*caption) ? CqRect() : place};
    const auto known = std::ranges::find(m_captions, caption, &Caption::label);
    if (known == m_captions.end())
        m_captions.push_back(current);
    else
        *known = current;
    return place;
}

/// Whether a caption needs another room than the last layout has made for it.
bool CqChart::hasOutgrownCaption()
{
    bool isOutgrown = false;
    for (const Caption& caption : m_captions) {
        if (!caption.label->requireLayout())
            continue;
        caption.label->invalidate(); // which only a layout of the chart would do
        const CqRect shown = caption.label->getRect();
        const CqRect needed = fitToText(*caption.label, {shown.x, shown.y});
        caption.label->setRect(shown);
        // One above or below the plot has all of the width.
        isOutgrown |= needed.height != caption.place.height || (doesWrap(*caption.label) && needed.height > 0)
            || (needed.width != caption.place.width && !cqIsAboveOrBelow(m_titlePosition));
    }
    return isOutgrown;
}

void CqChart::layout()
{
    // The legend may need another room than the last layout has made for it.
    const bool hasNewLegend = m_chartLegend->getVisible() && m_chartLegend->requireLayout();
    if (!requireLayout() && (hasNewLegend || hasOutgrownCaption()))
        setRequireToVerifyLayout(true);
    CqObject::layout();
}

// Layout.

/// What title and legend get, and what they leave.
struct CqChart::Room
{
    CqRect content;
    CqRect plot;
    CqRect title;
    CqRect legend;
};

void CqChart::customLayout()
{
    beforeCustomLayout();
    // A chart that was read from a text has the colours of that until it gets data.
    if (m_requireColors && CqProviderUse(m_dataUser))
        m_dataUser->reloadColors();
    m_requireColors = false; // not before: the host may have thrown
    const CqRect content = getContentRect();
    fitCaption(m_title, {content.x, content.y});
    cqFitTitle(*m_title, cqIsBeside(m_titlePosition) ? content.width / 2 - gap : content.width,
               cqIsAboveOrBelow(m_titlePosition) ? content.height / 2 : content.height);
    Room room{content, content, m_title->getRect(), {}};
    const CqSize titleSize(room.title.width, room.title.height);
    const bool showTitle = m_title->getVisible() && titleSize.height <= content.height
        && (cqIsAboveOrBelow(m_titlePosition) ? titleSize.height : titleSize.width) > 0;
    const bool showLegend = m_chartLegend->getVisible() && obtainLegendCellSize() != 0
        && hasRoomForLegend(room, showTitle ? titleSize : CqSize());
    if (showTitle)
        placeTitle(room);
    if (showLegend)
        placeLegend(room);
    if (!showTitle)
        room.title = {};
    m_title->setRect(withoutNegativeSize(room.title));
    m_chartLegend->setRect(withoutNegativeSize(room.legend));
    // Chart kinds ask the host for words and actions here, who may delete the chart.
    const CqChildWalk life(*this, {});
    _customLayout(withoutNegativeSize(room.plot));
    if (!life.isNodeAlive())
        return;

    m_toolbox->setRect(withoutNegativeSize({content.x + 1, content.y + 1, content.width - 2, toolboxHeight}));
    CqChildWalk walk(*this, m_children);
    while (CqObject* child = walk.next())
        if (child->getVisible())
            child->layout();
    if (!walk.isNodeAlive())
        return;
    invalidate();
    cqRestingPointer.requireLook(*this);
}

/// Whether the plot keeps a sensible size beside the legend. `title` is empty when none shows.
bool CqChart::hasRoomForLegend(const Room& room, CqSize title) const
{
    const bool hasTitle = title != CqSize();
    if (cqIsAboveOrBelow(m_chartLegendPosition)) {
        const int height = room.content.height;
        if (hasTitle && cqIsAboveOrBelow(m_titlePosition))
            return height - title.height - gap >= minHeightForLegend;
        return (hasTitle && !cqIsBeside(m_titlePosition)) || height >= minHeightForLegend;
    }
    if (cqIsBeside(m_chartLegendPosition)) {
        const int width = room.content.width;
        if (hasTitle && cqIsBeside(m_titlePosition))
            return width - std::min(title.width, width / 2 - gap) - gap >= minWidthForLegend;
        return (hasTitle && !cqIsAboveOrBelow(m_titlePosition)) || width >= minWidthForLegend;
    }
    return true;
}

void CqChart::placeTitle(Room& room)
{
    CqTextAlign align = CqTextAlign::Left;
    if (cqIsAboveOrBelow(m_titlePosition)) {
        if (m_titleHorizontalAlign == CqPosition::Center)
            align = CqTextAlign::Center;
        else if (m_titleHorizontalAlign == CqPosition::Right)
            align = CqTextAlign::Right;
        room.title.width = room.content.width;
        const int taken = room.title.height + gap;
        room.plot.height -= taken;
        if (m_titlePosition == CqPosition::Top)
            room.plot.y = room.title.y + taken;
        else
            room.title.y = room.content.y + room.content.height - room.title.height;
    } else if (cqIsBeside(m_titlePosition)) {
        placeTitleBeside(room);
    }
    CqTextProperty property = m_title->getTextProperty();
    property.textAlign = align;
    m_title->setTextProperty(property);
}

/// At the left or at the right, up to half of the chart.
void CqChart::placeTitleBeside(Room& room)
{
    const CqRect content = room.content;
    const int width = std::min(room.title.width, content.width / 2 - gap);
    if (m_titlePosition == CqPosition::Right)
        room.title.x += content.width - width;
    room.title.width = width;
    if (m_titleVerticalAlign == CqPosition::Top)
        room.title.y = content.y;
    else if (m_titleVerticalAlign == CqPosition::Center)
        room.title.y = content.y + content.height / 2 - room.title.height / 2;
    else if (m_titleVerticalAlign == CqPosition::Bottom)
        room.title.y = content.y + content.height - room.title.height;
    if (width < 0)
        return;
    room.plot.width -= width + gap;
    if (m_titlePosition == CqPosition::Left)
        room.plot.x += width + gap;
}

CqRect CqChart::takeRoomOfTitle(CqRect plot, int least)
{
    const CqRect content = getContentRect();
    if (plot.height >= least || content.height < least)
        return plot;
    m_title->setRect({});
    return {plot.x, content.y, plot.width, content.height};
}

void CqChart::placeLegend(Room& room)
{
    CqRect& plot = room.plot;
    const LegendRow row =
        fitLegendRow(*m_chartLegend, m_chartLegendPosition, plot.width, room.content.height);
    const int width = fitLegendColumn(*m_chartLegend, room.content.width);
    switch (m_chartLegendPosition) {
    case CqPosition::Top:
        room.legend = {plot.x, plot.y, plot.width, row.height};
        plot.y += row.height + row.gap;
        plot.height -= row.height + row.gap;
        break;
    case CqPosition::Bottom:
        room.legend = {plot.x, plot.y + plot.height - row.height, plot.width, row.height};
        plot.height -= row.height + row.gap;
        break;
    case CqPosition::Left:
        room.legend = {plot.x, plot.y, width, plot.height};
        plot.x += width + gap;
        plot.width -= width + gap;
        break;
    case CqPosition::Right:
        room.legend = {plot.x + plot.width - width, plot.y, width, plot.height};
        plot.width -= width + gap;
        break;
    case CqPosition::Center:
    case CqPosition::TopRight:
    case CqPosition::BottomRight:
        break;
    }
}

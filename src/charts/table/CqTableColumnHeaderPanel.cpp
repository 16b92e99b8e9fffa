/*
 * Lays out the header cells above a table's columns, shows the hint of the cell under the pointer,
 * and writes and reads the panel as text. `init` empties the cell list and sets the number of
 * header rows; cells are then added one by one. A cell stores its horizontal place in pixels but
 * its vertical one as a level, which `obtainSpan` turns into pixels for a given panel height.
 * `pointerMoved` relies on that for its hit test.
 */
#include "charts/table/CqTableColumnHeaderPanel.h"

#include "foundation/CqGeometry.h"
#include "serialization/CqEntryLists.h"

#include <algorithm>

using Info = CqTableColumnHeaderInfo;

void CqTableColumnHeaderPanel::init(std::uint64_t level, std::uint64_t xStart, std::uint64_t xEnd,
                                    bool hasValueHeader)
{
    initCell(xStart, xEnd, 0, 0);
    m_hasValueHeader = hasValueHeader;
    m_level = level;
    m_tableColumnInfo.clear();
}

void CqTableColumnHeaderPanel::addTableColumnInfo(Info info)
{
    m_tableColumnInfo.push_back(std::move(info));
}

// Levels count up from the bottom row, which is 0. With 3 levels and a height of 100, a row is 33
// high: level 0 starts at 67, level 2 at 1, so the pixel lost in the division stays at the top.
CqTableColumnHeaderPanel::Span CqTableColumnHeaderPanel::obtainSpan(const Info& info, int panelHeight) const
{
    // A text may say any number of rows: more than pixels leave no height.
    if (m_level == 0 || panelHeight <= 0 || m_level > static_cast<std::uint64_t>(panelHeight))
        return {panelHeight, 0};
    const int levels = static_cast<int>(m_level);
    // Capped before the cast, since a huge level read from a text would not fit an `int`.
    const int level = static_cast<int>(std::min(info.levelFromBelow, m_level));
    const int rowHeight = panelHeight / levels;
    if (info.infoType != CqTableColumnHeaderInfoType::SubTotal)
        return {panelHeight - (level + 1) * rowHeight, rowHeight};
    // For a subtotal the level counts the rows above it. With 3 levels, a height of 90 and level
    // 1, it starts at 30 and is 60 high, or 30 with a value header. The `max` keeps the height
    // from going negative when no row is left.
    const int rows = levels - level; // down to the bottom, or to the captions of the values
    return {panelHeight - rows * rowHeight, std::max(rows - m_hasValueHeader, 0) * rowHeight};
}

bool CqTableColumnHeaderPanel::pointerMoved(CqEvent event)
{
    if (getPanelType() == CqTablePanelType::Background)
        return false;
    const CqPoint point = event.getMousePoint();
    const int height = getContentRect().height;
    const auto found = std::ranges::find_if(m_tableColumnInfo, [&](const Info& info) {
        const Span span = obtainSpan(info, height);
        // Edges belong to no cell, and a span without height is never hit.
        return info.xPost < point.x && point.x < info.xPost + info.width && span.top < point.y
            && point.y < span.top + span.height;
    });
    if (found == m_tableColumnInfo.end() || !found->showHint) {
        hideHint();
    } else if (!found->displayString.empty()) {
        m_hintInfo.title = found->displayString;
        m_hintInfo.clearRows();
        showHint(event.getMousePoint(), &event, &m_hintInfo);
    }
    return false;
}

// Text. Three lists of the cells displace lists of the base class, which stand under the same keys.

namespace
{

const CqEntryLists<Info>& cellLists()
{
    using List = CqEntryLists<Info>::Column;
    static const CqEntryLists<Info> lists{
        {"m_displayString", &Info::displayString},
        List::as<int>("m_infoType", &Info::infoType), // names everywhere else
        {"m_showHint", &Info::showHint},
        {"m_levelFromBelow", &Info::levelFromBelow},
        {"m_contentColumnIndex", &Info::contentColumnIndex},
        {"m_xPost", &Info::xPost},
        {"m_width", &Info::width},
        {"m_backgroundColor", &Info::backgroundColor},
        {"m_isGroupLeftMostCell", &Info::isGroupLeftMostCell},
        {"m_dataType", &Info::dataType},
    };
    return lists;
}

} // namespace

std::string CqTableColumnHeaderPanel::customSerializeTypeID()
{
    return "CqTableColumnHeaderPanel";
}

void CqTableColumnHeaderPanel::customSerialize()
{
    CqTablePanel::customSerialize();
    serializeValue("m_level", m_level);
    serializeBool("m_hasValueHeader", m_hasValueHeader);
    cellLists().serialize(*this, m_tableColumnInfo);
}

bool CqTableColumnHeaderPanel::customDeserialize()
{
    bool isComplete = CqTablePanel::customDeserialize();
    if (hasDiedInRead())
        return false;
    // `&=` doesn't short-circuit, so a value that fails to read doesn't keep the later ones from
    // being read.
    isComplete &= deserializeValue("m_level", m_level);
    isComplete &= deserializeBool("m_hasValueHeader", m_hasValueHeader);
    isComplete &= cellLists().deserialize(*this, m_tableColumnInfo);
    return isComplete;
}

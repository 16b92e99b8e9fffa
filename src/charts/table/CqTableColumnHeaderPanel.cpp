#include "charts/table/CqTableColumnHeaderPanel.h"

#include "foundation/CqGeometry.h"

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

CqTableColumnHeaderPanel::Span CqTableColumnHeaderPanel::obtainSpan(const Info& info, int panelHeight) const
{
    // A text may say any number of rows: more than pixels leave no height.
    if (m_level == 0 || panelHeight <= 0 || m_level > static_cast<std::uint64_t>(panelHeight))
        return {panelHeight, 0};
    const int levels = static_cast<int>(m_level);
    const int level = static_cast<int>(std::min(info.levelFromBelow, m_level));
    const int rowHeight = panelHeight / levels;
    if (info.infoType != CqTableColumnHeaderInfoType::SubTotal)
        return {panelHeight - (level + 1) * rowHeight, rowHeight};
    const int rows = levels - level; // down to the bottom, or to the captions of the values
    return {panelHeight - rows * rowHeight, std::max(rows - m_hasValueHeader, 0) * rowHeight};
}

bool CqTableColumnHeaderPanel::customMouseMove(CqEvent event, bool&)
{
    if (getPanelType() == CqTablePanelType::Background)
        return false;
    const CqPoint point = event.getMousePoint();
    const int height = getContentRect().height;
    const auto found = std::ranges::find_if(m_tableColumnInfo, [&](const Info& info) {
        const Span span = obtainSpan(info, height);
        return info.xPost < point.x && point.x < info.xPost + info.width && span.top < point.y
            && point.y < span.top + span.height;
    });
    if (found == m_tableColumnInfo.end() || !found->showHint) {
        withdrawHint();
    } else if (!found->displayString.empty()) {
        m_hintInfo.title = found->displayString;
        m_hintInfo.clearRows();
        presentHint(event);
    }
    return false;
}

// Text: the cells as lists of the same length. Three of them displace lists of the base
// class, which stand under the same keys.

std::string CqTableColumnHeaderPanel::customSerializeTypeID()
{
    return "CqTableColumnHeaderPanel";
}

void CqTableColumnHeaderPanel::customSerialize()
{
    const auto write = [this]<class T>(const char* key, T Info::*member) {
        std::vector<T> values;
        for (const Info& info : m_tableColumnInfo)
            values.push_back(info.*member);
        serializeVector(key, values);
    };
    CqTablePanel::customSerialize();
    serializeValue("m_level", m_level);
    serializeBool("m_hasValueHeader", m_hasValueHeader);
    write("m_displayString", &Info::displayString);
    std::vector<int> types; // numbers here, names everywhere else
    for (const Info& info : m_tableColumnInfo)
        types.push_back(static_cast<int>(info.infoType));
    serializeVector("m_infoType", types);
    write("m_showHint", &Info::showHint);
    write("m_levelFromBelow", &Info::levelFromBelow);
    write("m_contentColumnIndex", &Info::contentColumnIndex);
    write("m_xPost", &Info::xPost);
    write("m_width", &Info::width);
    write("m_backgroundColor", &Info::backgroundColor);
    write("m_isGroupLeftMostCell", &Info::isGroupLeftMostCell);
    write("m_dataType", &Info::dataType);
}

bool CqTableColumnHeaderPanel::customDeserialize()
{
    bool isComplete = CqTablePanel::customDeserialize();
    if (hasDiedInRead())
        return false;
    m_level = 0;
    isComplete &= deserializeValue("m_level", m_level);
    isComplete &= deserializeBool("m_hasValueHeader", m_hasValueHeader);

    std::vector<Info> infos;
    bool isFirst = true;
    bool isPaired = true;
    const auto read = [&]<class T>(const char* key, T Info::*member) {
        std::vector<T> values;
        isComplete &= deserializeVector(key, values);
        if (std::exchange(isFirst, false))
            infos.resize(values.size());
        isPaired &= values.size() == infos.size();
        for (std::size_t i = 0; i < std::min(values.size(), infos.size()); ++i)
            infos[i].*member = values[i];
    };
    read("m_displayString", &Info::displayString);
    std::vector<int> types;
    isComplete &= deserializeVector("m_infoType", types);
    isPaired &= types.size() == infos.size();
    for (std::size_t i = 0; i < std::min(types.size(), infos.size()); ++i)
        infos[i].infoType = static_cast<CqTableColumnHeaderInfoType>(types[i]);
    read("m_showHint", &Info::showHint);
    read("m_levelFromBelow", &Info::levelFromBelow);
    read("m_contentColumnIndex", &Info::contentColumnIndex);
    read("m_xPost", &Info::xPost);
    read("m_width", &Info::width);
    read("m_backgroundColor", &Info::backgroundColor);
    read("m_isGroupLeftMostCell", &Info::isGroupLeftMostCell);
    read("m_dataType", &Info::dataType);
    m_tableColumnInfo = isPaired ? std::move(infos) : std::vector<Info>();
    return isComplete;
}

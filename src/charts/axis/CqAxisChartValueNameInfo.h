#pragma once

#include <string>

/// How one value of a chart is called, or one of the groups that its data are split by.
struct CqAxisChartValueNameInfo
{
    std::string m_name;
    std::string m_id; ///< of a group: its name again
    bool m_isGroup = false;
    int m_groupIndex = -1; ///< -1 unless this is a group
};

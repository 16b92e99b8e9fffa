#pragma once

#include "foundation/CqExport.h"

#include <functional>
#include <memory>
#include <string>

class CqChartDataPath;

/// An entry of a toolbox or of a menu, as the host's data provider describes it.
///
/// Contexts that hold the same entry share it: see CqChartToolboxMenuContext.
class CQ_API CqChartToolboxMenuContextAction
    : public std::enable_shared_from_this<CqChartToolboxMenuContextAction>
{
public:
    CqChartToolboxMenuContextAction() = default;
    CqChartToolboxMenuContextAction(const CqChartToolboxMenuContextAction&) = default;
    CqChartToolboxMenuContextAction& operator=(const CqChartToolboxMenuContextAction&) = default;
    virtual ~CqChartToolboxMenuContextAction();

    /// Whether there is room for an icon. In a menu, one such entry gives it to
    /// all of its level.
    bool getIncludeIcon() const { return m_includeIcon; }
    void setIncludeIcon(bool include) { m_includeIcon = include; }
    /// A menu shows a tick where there is no image.
    bool getShowIcon() const { return m_showIcon; }
    void setShowIcon(bool show) { m_showIcon = show; }
    /// The name of the image at the image resource provider; empty: none.
    std::string getResourceID() const { return m_resourceID; }
    void setResourceID(std::string resourceID) { m_resourceID = std::move(resourceID); }
    bool getShowLabel() const { return m_showLabel; }
    void setShowLabel(bool show) { m_showLabel = show; }
    std::string getLabel() const { return m_label; }
    void setLabel(std::string label) { m_label = std::move(label); }
    /// In a menu, the entries that follow with a larger indent are this one's sub
    /// menu.
    int getIndent() const { return m_indent; }
    void setIndent(int indent) { m_indent = indent; }
    /// The data that the entry is about. Not owned.
    CqChartDataPath* getDataPath() const { return m_dataPath; }
    void setDataPath(CqChartDataPath* dataPath) { m_dataPath = dataPath; }
    /// What a click does. May be empty: a toolbox then opens a menu.
    std::function<void()> getAction() const { return m_action; }
    void setAction(std::function<void()> action) { m_action = std::move(action); }

private:
    bool m_includeIcon = false;
    bool m_showIcon = false;
    std::string m_resourceID;
    bool m_showLabel = false;
    std::string m_label;
    int m_indent = 0;
    CqChartDataPath* m_dataPath = nullptr;
    std::function<void()> m_action;
};

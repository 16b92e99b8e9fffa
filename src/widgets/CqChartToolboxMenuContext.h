#pragma once

#include "foundation/CqExport.h"

#include <memory>
#include <vector>

class CqChartDataPath;
class CqChartToolboxMenuContextAction;

/// The entries of a toolbox or of a menu, in display order.
///
/// A context owns its entries. One that several contexts hold, or one context
/// several times, is deleted with the last of them; copies share theirs, too.
class CQ_API CqChartToolboxMenuContext
{
public:
    CqChartToolboxMenuContext() = default;
    CqChartToolboxMenuContext(const CqChartToolboxMenuContext&) = default;
    CqChartToolboxMenuContext& operator=(const CqChartToolboxMenuContext&) = default;
    virtual ~CqChartToolboxMenuContext();

    /// The data that the whole list is about. Not owned.
    CqChartDataPath* getDataPath() const { return m_dataPath; }
    void setDataPath(CqChartDataPath* dataPath) { m_dataPath = dataPath; }

    /// Takes ownership.
    void addAction(CqChartToolboxMenuContextAction* action);
    void addActions(std::vector<CqChartToolboxMenuContextAction*> actions);
    std::vector<CqChartToolboxMenuContextAction*> getActions() const;

private:
    CqChartDataPath* m_dataPath = nullptr;
    std::vector<std::shared_ptr<CqChartToolboxMenuContextAction>> m_actions;
};

#include "widgets/CqChartToolbox.h"

#include "host/CqDiagram.h"
#include "scene/CqParts.h"
#include "scene/CqRetirement.h"
#include "widgets/CqMenu.h"
#include "widgets/CqToolboxItem.h"

CqChartToolbox::CqChartToolbox() : m_menu(new CqMenu)
{
    m_menu->setRootMenu(m_menu);
    m_menu->setDelegate(this);
}

CqChartToolbox::~CqChartToolbox()
{
    CqRetirement::retire(m_menu);
}

void CqChartToolbox::customSerialize()
{
    CqToolbox::customSerialize();
    serializeObject("m_menu", m_menu);
}

std::string CqChartToolbox::customSerializeTypeID()
{
    return "CqChartToolbox";
}

bool CqChartToolbox::customDeserialize()
{
    const bool isComplete = CqToolbox::customDeserialize();
    return deserializeExistingObject("m_menu", m_menu) && isComplete;
}

void CqChartToolbox::prepare()
{
    m_selectedItemIndex = -1;
}

void CqChartToolbox::toolboxItemMouseDown(CqToolboxItem* item, CqEvent event)
{
    CqToolbox::toolboxItemMouseDown(item, event);
}

void CqChartToolbox::toolboxItemMouseEnter(CqToolboxItem* item, CqEvent event)
{
    CqToolbox::toolboxItemMouseEnter(item, event);
}

void CqChartToolbox::menuItemClick(CqPoint)
{
    m_selectedItemIndex = -1;
}

void CqChartToolbox::updateMenuColorSetting()
{
    m_menu->applyColorSetting();
}

CqDiagram* CqChartToolbox::obtainRootDiagram()
{
    for (CqObject* above = getParent(); above; above = above->getParent())
        if (auto* const diagram = dynamic_cast<CqDiagram*>(above))
            return diagram;
    return nullptr;
}

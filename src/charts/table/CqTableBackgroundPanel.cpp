/*
 * Paints the whole table in one pass: the panel's own look, then its visible regions through one
 * table painter, and the lines last, on top of them. The text cache outlives single paints.
 */
#include "charts/table/CqTableBackgroundPanel.h"

#include "charts/table/CqTablePainter.h"
#include "charts/table/CqTableTextCache.h"
#include "render/CqScopedPainter.h"
#include "scene/CqGround.h"

CqTableBackgroundPanel::CqTableBackgroundPanel() : m_texts(std::make_unique<CqTableTextCache>()) {}

// Stands here because `unique_ptr` needs the complete cache type to delete it.
CqTableBackgroundPanel::~CqTableBackgroundPanel() = default;

std::string CqTableBackgroundPanel::customSerializeTypeID()
{
    return "CqTableBackgroundPanel";
}

void CqTableBackgroundPanel::paint(CqPaintConfig* config, CqRect dirty)
{
    CqTablePanel::paint(config, dirty);
    CqScopedPainter painter(config, this);
    CqTablePainter table(*painter, *config, *m_texts, dirty, cqGroundOf(this));
    for (CqObject* child : getChildren())
        if (auto* const region = dynamic_cast<CqTablePanel*>(child); region && region->getVisible())
            table.paintRegion(*region);
    table.strokeLines(getBorderColor(), getGroupBorderColor());
}

#pragma once

#include "charts/table/CqTablePanel.h"

#include <memory>

class CqTableTextCache;

/// Draws the whole table: it holds the nine regions, and they draw nothing themselves.
class CQ_API CqTableBackgroundPanel : public CqTablePanel
{
public:
    CqTableBackgroundPanel();
    ~CqTableBackgroundPanel() override;

    /// No text can create one.
    std::string customSerializeTypeID() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

private:
    std::unique_ptr<CqTableTextCache> m_texts;
};

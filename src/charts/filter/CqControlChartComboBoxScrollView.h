#pragma once

#include "widgets/CqVirtualScrollView.h"

/// The open list of a combo box, which lies over the page. What happens there reaches
/// nobody beneath it.
///
/// A page that is saved while the list is open brings one back that belongs to no chart:
/// that one goes at once.
class CQ_API CqControlChartComboBoxScrollView : public CqVirtualScrollView
{
public:
    CqControlChartComboBoxScrollView();

    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    /// Never.
    bool shouldForwardEventToNeighbors(CqEvent event) override;
    /// In windows only: an open list is no part of the page.
    void paint(CqPaintConfig* config, CqRect dirty) override;
};

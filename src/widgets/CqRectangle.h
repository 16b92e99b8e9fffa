#pragma once

#include "scene/CqChartSelectableObject.h"

/// A rectangle filled in the node's colour. It never draws a border.
class CQ_API CqRectangle : public CqChartSelectableObject
{
public:
    CqRectangle() = default;
    /// Copies have the settings.
    CqRectangle(const CqRectangle& other);
    CqRectangle& operator=(const CqRectangle& other);

    std::string customSerializeTypeID() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Without highlight and selection.
    CqColor getOwnColor() const { return m_originalColor; }
};

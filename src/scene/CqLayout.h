#pragma once

#include "scene/CqContentSpace.h"
#include "scene/CqObject.h"

#include <memory>
#include <vector>

/// How a `CqLayout` divides its content area. Any other value places nothing.
enum class CqLayoutType : int
{
    SideBySide = 0, ///< from left to right
    Stacked = 1,    ///< from top to bottom
};

/// A container that gives each child an equal slice of its content area, and a
/// space of its own that starts at the slice's corner. What the division leaves
/// over stays empty at the end.
///
/// Children with the alignment `Client`, which `addChild(child)` gives them, fill
/// their slice; others keep their size. The layout itself paints nothing.
///
/// Older texts hold it as a plain `CqObject`, without its type.
class CQ_API CqLayout : public CqObject
{
public:
    CqLayout();
    ~CqLayout() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    using CqObject::addChild;
    bool addChild(CqObject* child) override;

    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    virtual void setLayoutType(CqLayoutType type);
    CqLayoutType getLayoutType() const { return m_layoutType; }

protected:
    void takeSpace(CqObject* child) override;

private:
    void divideSpace(CqPoint step);

    CqLayoutType m_layoutType = CqLayoutType::SideBySide;
    /// One for each child; renewed by every layout.
    std::vector<std::unique_ptr<CqContentSpace>> m_childSpaces;
};

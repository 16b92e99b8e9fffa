#pragma once

#include "scene/CqContentSpace.h"
#include "scene/CqObject.h"

/// A container that places its children by their alignment. They live in a space
/// of their own, whose (0, 0) is the corner of the panel's content area.
///
/// Only `addChild(child)` gives them that space; `addChild(child, index)` leaves
/// them in the panel's own, at coordinates that count from the panel's corner. A
/// panel that wants all its children there overrides `giveSpace` with
/// `CqObject::giveSpace`: then adding and reading agree.
class CQ_API CqPanel : public CqObject
{
public:
    CqPanel() = default;
    ~CqPanel() override;

    std::string customSerializeTypeID() override;

    void setSpace(CqSpace* space) override;
    using CqObject::addChild;
    /// A child that comes with a space of its own keeps that one, now within the
    /// panel's content.
    bool addChild(CqObject* child) override;

    void layout() override;
    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

protected:
    void giveSpace(CqObject* child) override;
    void takeSpace(CqObject* child) override;

private:
    CqContentSpace m_contentSpace{*this};
};

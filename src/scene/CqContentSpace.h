#pragma once

#include "foundation/CqSpace.h"

class CqObject;

/// The space that a container gives to its children: (0, 0) is the corner of the
/// container's content area, or lies beside it by the relative origin that was
/// set.
///
/// Its place in the container's own space is worked out when asked for. That
/// space counts from its topmost node, so a move of any node between would
/// otherwise leave the children behind.
class CQ_API CqContentSpace : public CqSpace
{
public:
    explicit CqContentSpace(CqObject& container) : m_container(container) {}
    CqContentSpace(const CqContentSpace&) = delete;
    CqContentSpace& operator=(const CqContentSpace&) = delete;

    CqPoint getRelativeOrigin() const override;
    const CqObject& getContainer() const { return m_container; }

private:
    CqObject& m_container;
};

/// Where the node's corner lies in the node's own space.
CqPoint cqPlaceInSpace(CqObject& node);

/// Whether `inner` is `outer` or lies somewhere in it. All lie in null.
bool cqIsSpaceWithin(const CqSpace* inner, const CqSpace* outer);

/// Puts `inner` into `outer`, unless it encloses that: spaces in a circle would
/// have no way out.
void cqNestSpace(CqSpace& inner, CqSpace* outer);

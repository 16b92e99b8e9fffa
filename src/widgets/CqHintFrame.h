#pragma once

#include "foundation/CqSize.h"
#include "scene/CqObject.h"

class CqPainter;

/// The bubble behind a hint's texts. It has no children; whoever changes its looks
/// also repaints.
class CQ_API CqHintFrame : public CqObject
{
public:
    CqHintFrame();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    /// A tail takes its height from the side that it stands on.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Width of the tail's base, and its height; whichever side it stands on.
    CqSize getTailSize() const { return m_tailSize; }
    void setTailSize(CqSize size) { m_tailSize = size; }
    /// `Top`, `Bottom`, `Left` or `Right`; others have no tail.
    CqPosition getTailPosition() const { return m_tailPosition; }
    void setTailPosition(CqPosition position) { m_tailPosition = position; }
    bool getShowTail() const { return m_showTail; }
    void setShowTail(bool show) { m_showTail = show; }
    bool getRoundCorner() const { return m_roundCorner; }
    void setRoundCorner(bool round) { m_roundCorner = round; }

protected:
    CqSize m_tailSize{10, 5};
    CqPosition m_tailPosition = CqPosition::Bottom;
    bool m_showTail = false;
    bool m_roundCorner = false;

private:
    static const CqFields<CqHintFrame>& fields();

    void addOutline(CqPainter& painter);
};

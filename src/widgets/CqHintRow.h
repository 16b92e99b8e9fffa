#pragma once

#include "scene/CqObject.h"

/// A row of a hint; the kinds derive from it. It draws nothing of its own.
class CQ_API CqHintRow : public CqObject
{
public:
    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    CqHintRowType getRowType() const { return m_rowType; }
    void setRowType(CqHintRowType type) { m_rowType = type; }

protected:
    CqHintRowType m_rowType = CqHintRowType::Default;
};

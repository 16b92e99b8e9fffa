/*
 * Saves and loads a hint row: the base's data first, then the row's type, in the same order.
 */
#include "widgets/CqHintRow.h"

void CqHintRow::customSerialize()
{
    CqObject::customSerialize();
    serializeEnum("m_rowType", m_rowType);
}

std::string CqHintRow::customSerializeTypeID()
{
    return "CqHintRow";
}

bool CqHintRow::customDeserialize()
{
    const bool isComplete = CqObject::customDeserialize();
    return !hasDiedInRead() && deserializeEnum("m_rowType", m_rowType) && isComplete;
}

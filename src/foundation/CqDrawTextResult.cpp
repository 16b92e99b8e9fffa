/*
 * Frees a layout on `reset`, before the assignment overwrites its only pointer here.
 */
#include "foundation/CqDrawTextResult.h"

CqLayoutData::~CqLayoutData() = default;

CqDrawTextResult::~CqDrawTextResult() = default;

void CqDrawTextResult::reset()
{
    delete layoutData;
    *this = CqDrawTextResult();
}

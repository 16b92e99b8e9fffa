#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqSize.h"

/// A text that a painter's back end has laid out and can draw again.
class CQ_API CqLayoutData
{
public:
    virtual ~CqLayoutData();
};

/// What drawing a text gives back, to draw the same text again at less cost.
///
/// Copies share the layout and no destructor releases it: whoever keeps the
/// result calls `reset` on exactly one of the copies.
struct CQ_API CqDrawTextResult
{
    CqDrawTextResult() = default;
    CqDrawTextResult(const CqDrawTextResult&) = default;
    CqDrawTextResult& operator=(const CqDrawTextResult&) = default;
    virtual ~CqDrawTextResult();

    /// Deletes the layout and empties the result.
    virtual void reset();

    bool isMeasured = false; ///< a single line: the next drawing takes over both measures
    int baseline = 0;        ///< of the first line, in pango units
    CqDoubleSize textSize;   ///< of all lines, in pixels
    CqLayoutData* layoutData = nullptr;
};

#pragma once

#include "foundation/CqExport.h"
#include "foundation/CqSize.h"
#include "render/CqPaintTypes.h"

#include <memory>

struct CqPainterInfo;

/// A drawing that is recorded once and replayed by painters. Copies share the
/// recording, which goes with the last of them.
class CQ_API CqPicture
{
public:
    CqPicture() = default;
    virtual ~CqPicture() = default;

    CqPicture(const CqPicture&) = default;
    CqPicture& operator=(const CqPicture&) = default;

    /// Runs `action` at once and records what it draws on the configuration that
    /// it gets, inside (0, 0, width, height). Replaces an earlier recording; an
    /// empty action changes nothing.
    virtual void registerPaintAction(CqPaintAction action, CqDoubleSize size);

    /// The size given with the recording; when that was as good as zero, the
    /// extent of what was drawn inside it.
    virtual CqDoubleSize getSize() const;

    /// For painters; null before a recording. Stays the picture's.
    CqPainterInfo* getPainterInfo() const { return m_info.get(); }

private:
    std::shared_ptr<CqPainterInfo> m_info;
    CqDoubleSize m_size;
};

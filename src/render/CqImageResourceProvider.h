#pragma once

#include "foundation/CqExport.h"

#include <cstdint>
#include <string>

/// The host's source of named images, for charts, menus and toolboxes.
class CQ_API CqImageResourceProvider
{
public:
    /// The library forgets its images: another provider may get the same address.
    virtual ~CqImageResourceProvider();

    /// Points `data` at the PNG bytes of the named image and returns their
    /// count; 0 when there is no such image. The bytes stay the provider's, and
    /// must last until its next call.
    virtual std::uint64_t obtainResource(const std::string& name, const unsigned char** data) = 0;
};

#pragma once

#include "render/CqBackEnd.h"
#include "render/CqPaintConfig.h"

/// Keeps a paint configuration for the rest of the scope, even if its owner destroys it
/// meanwhile: painting may call the host, and the host may delete what is painted.
class CqKeptPaintConfig
{
public:
    explicit CqKeptPaintConfig(CqPaintConfig& config) : m_config(config) { ++m_config.keeperCount; }
    CqKeptPaintConfig(const CqKeptPaintConfig&) = delete;
    CqKeptPaintConfig& operator=(const CqKeptPaintConfig&) = delete;
    ~CqKeptPaintConfig()
    {
        if (--m_config.keeperCount == 0 && m_config.isAbandoned)
            cqDestroyPainterConfig(&m_config);
    }

    CqPaintConfig& operator*() const { return m_config; }

private:
    CqPaintConfig& m_config;
};

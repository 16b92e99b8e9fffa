#pragma once

struct CqPaintConfig;

// The cairo surfaces of a paint pass, for `CqPainter_CAIRO`.

/// Makes the surface that the configuration's destination asks for. For a window
/// that has nothing to repaint, drawing goes nowhere.
void cqPreparePaintPass(CqPaintConfig& config);

/// Shows or writes what was drawn. `CqPaintConfig::hasFailed` tells how it went.
void cqFinishPaintPass(CqPaintConfig& config);

/// Drops what was drawn when nobody finishes the pass: the host has thrown. After the finish,
/// nothing is left to do.
void cqAbandonPaintPass(CqPaintConfig& config);

/// Drops all surfaces, also those that a window keeps from pass to pass.
void cqReleaseSurfaces(CqPaintConfig& config);

/*
 * Anchors the virtual destructor, so that deleting through the base works.
 */
#include "render/CqPaintConfigController.h"

CqPaintConfigController::~CqPaintConfigController() = default;

#pragma once

#include "scene/CqObject.h"

/// Holds what a scroll view shows. Scrolling moves it, and lays nothing out.
class CQ_API CqScrollContentView : public CqObject
{
public:
    std::string customSerializeTypeID() override;
    void setRect(CqRect rect) override;
};

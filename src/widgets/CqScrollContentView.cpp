/*
 * Sets the rectangle as the base does, then clears the layout request if the size is unchanged.
 */
#include "widgets/CqScrollContentView.h"

std::string CqScrollContentView::customSerializeTypeID()
{
    return "CqScrollContentView";
}

void CqScrollContentView::setRect(CqRect rect)
{
    const CqRect former = getRect();
    CqObject::setRect(rect);
    if (former.width == rect.width && former.height == rect.height)
        setRequireToVerifyLayout(false);
}

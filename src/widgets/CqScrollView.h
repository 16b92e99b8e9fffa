#pragma once

#include "scene/CqObject.h"

class CqScrollBar;
class CqScrollContentView;

/// Shows a part of a content that is there as a whole: the children of its content
/// view. For a long content take `CqVirtualScrollView`.
///
/// The wheel scrolls, sideways with Shift, and goes no further than this view; but for others
/// around it where there is nothing to scroll, or with Ctrl. A bar shows while it turns.
class CQ_API CqScrollView : public CqObject
{
public:
    CqScrollView();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    virtual void setAlwaysShowScrollBar(bool alwaysShow);
    virtual CqSize getContentSize();
    virtual void setContentSize(CqSize size);

    bool getAlwaysShowScrollBar() const { return m_alwaysShowScrollBar; }
    /// Add the content here.
    CqScrollContentView* getContentView() const { return m_contentView; }

protected:
    void setupCallbacks();

private:
    static const CqFields<CqScrollView>& fields();

    void placeContent();
    void placeBar(CqScrollBar& bar, bool isNeeded, CqRect place);
    bool turnWheel(CqEvent event);

    CqScrollContentView* m_contentView; ///< a child, like the bars
    CqScrollBar* m_verticalScrollBar;
    CqScrollBar* m_horizontalScrollBar;
    bool m_alwaysShowScrollBar = false;
};

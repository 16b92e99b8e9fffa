#pragma once

#include "chart/CqChartDataAction.h"
#include "scene/CqChartSelectableObject.h"
#include "widgets/CqCheckBox.h"
#include "widgets/CqHintDelegate.h"

#include <cstdint>
#include <string>

class CqChartLabel;

/// One entry in the list of a control chart: a check box, which takes the clicks of the
/// whole row, and a caption. A caption that is cut off stands in full in a tooltip.
class CQ_API CqControlChartRow : public CqChartSelectableObject,
                                 public CqHintDelegate,
                                 public CqChartDataAction
{
public:
    static constexpr int height = 25; ///< pixels

    CqControlChartRow();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;
    // The row takes the mouse only on controls that present it: see below.
    bool shouldTriggerMouseDown(CqEvent event) override;
    bool shouldTriggerMouseDoubleClick(CqEvent event) override;
    bool shouldTriggerMouseUp(CqEvent event) override;
    bool shouldTriggerMouseDragging(CqEvent event) override;
    bool pointerCame(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void pointerLost() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Of the entry that the row stands for.
    std::int64_t getIndex() const;
    void setIndex(const std::int64_t& index);
    void setCaption(const std::string& text);
    void setTextColor(const CqColor& color);
    /// Has the caption painted in a readable colour also where its own one was chosen by the host: the list may lie
    /// on another ground than the rest of the filter. Ends with the next other text colour.
    void adaptTextColor();
    bool getChecked() const;
    /// Tells nobody.
    void setChecked(const bool& checked);

    // The check box's.

    void setCheckStatusChangeCallback(CqCheckBox::CheckStatusChangeCallback callback);
    void setupLeftClickAction(CqChartDataUser* user, CqCheckBox::DataPathCreator creator);

    /// The use case of the controls on which the row takes the mouse; -1: on none.
    int getPresentationUseCaseType() const { return m_presentationUseCaseType; }
    void setPresentationUseCaseType(int type) { m_presentationUseCaseType = type; }
    /// For the host.
    int getReadOnlyUseCaseType() const { return m_readOnlyUseCaseType; }
    void setReadOnlyUseCaseType(int type) { m_readOnlyUseCaseType = type; }

private:
    static const CqFields<CqControlChartRow>& fields();

    void showCaptionHint(CqEvent event);

    CqCheckBox* m_checkBox; ///< a child, like the caption
    CqChartLabel* m_captionLabel;
    int m_presentationUseCaseType = -1;
    int m_readOnlyUseCaseType = -1;
};

#pragma once

#include "chart/CqChartDataAction.h"
#include "scene/CqChartSelectableObject.h"

#include <functional>

class CqChartDataUser;

/// A square that a click checks and unchecks. It stands at the left of its content
/// rectangle and is as high.
class CQ_API CqCheckBox : public CqChartSelectableObject, public CqChartDataAction
{
public:
    using CheckStatusChangeCallback = std::function<void(CqCheckBox*, CqEvent&)>;
    using DataPathCreator = std::function<CqChartDataPath*()>;

    CqCheckBox();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;
    /// A click with the left button toggles the box. A double click, which comes in place of a
    /// second press, does so too.
    bool customMouseUp(CqEvent event, bool& route) override;
    bool customMouseDoubleClick(CqEvent event, bool& route) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// From the creator, or an empty path.
    CqChartDataPath* createDataPath() override;

    bool getChecked() const { return m_checked; }
    /// Repaints, and tells nobody.
    void setChecked(bool checked);
    /// For the owner's use: the box never reads it.
    long long getIndex() const { return m_index; }
    void setIndex(long long index) { m_index = index; }

    /// Hears of each toggle by the mouse, before the left click action runs. It may delete
    /// the box.
    void setCheckStatusChangeCallback(CheckStatusChangeCallback callback);
    /// Offers the host's left click action for the path that the creator makes.
    void setupLeftClickAction(CqChartDataUser* user, DataPathCreator creator);

private:
    static const CqFields<CqCheckBox>& fields();

    /// False: the box has died of it.
    bool toggle(CqEvent& event);

    bool m_checked = false;
    long long m_index = -1;
    CheckStatusChangeCallback m_checkStatusChangeCallback;
    DataPathCreator m_dataPathCreator;
    CqDoubleRect m_boxRect;
    CqDoubleRect m_markRect;
};

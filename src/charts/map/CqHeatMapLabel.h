#pragma once

#include "chart/CqChartLabel.h"
#include "foundation/CqHintInfo.h"
#include "widgets/CqHintDelegate.h"

#include <string>

/// The label of a row or a column of a heat map. Where it is cut off, a tooltip shows it whole.
class CQ_API CqHeatMapLabel : public CqChartLabel, public CqHintDelegate
{
public:
    CqHeatMapLabel();
    CqHeatMapLabel(const CqHeatMapLabel&) = delete;
    CqHeatMapLabel& operator=(const CqHeatMapLabel&) = delete;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    bool pointerCame(CqEvent event) override;
    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;

    CqHintInfo* getHintInfo() { return &m_hintInfo; }
    /// Of its column.
    long long getIndex() const { return m_index; }
    void setIndex(long long index) { m_index = index; }
    /// Whether the label shows its tooltip under the pointer.
    bool getRowShowLabelHint() const { return m_rowShowLabelHint; }
    void setRowShowLabelHint(bool show) { m_rowShowLabelHint = show; }
    /// Whether the panel of the columns does: slanted labels leave their rectangles.
    bool getColumnShowLabelHint() const { return m_columnShowLabelHint; }
    void setColumnShowLabelHint(bool show) { m_columnShowLabelHint = show; }

    /// In any case, at a point of the label.
    void showLabelHint(CqPoint point, CqEvent event);

private:
    static const CqFields<CqHeatMapLabel>& fields();

    CqHintInfo m_hintInfo;
    long long m_index = 0;
    bool m_rowShowLabelHint = false;
    bool m_columnShowLabelHint = false;
};

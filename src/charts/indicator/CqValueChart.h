#pragma once

#include "chart/CqChart.h"
#include "chart/CqChartDataAction.h"
#include "chart/CqChartFormatMember.h"
#include "charts/indicator/CqIndicatorColors.h"
#include "charts/indicator/CqValueChartDataUser.h"
#include "properties/CqPropertyAccessor.h"
#include "widgets/CqHintDelegate.h"

#include <string>

/// A single value in large type: a number, a date or a text. The font shrinks until the
/// value fits. Where not even the smallest one does, a text ends in an ellipsis, and a
/// number or date isn't shown.
///
/// It takes a `CqValueChartDataProvider`. The setters only store: call
/// `setRequireToVerifyLayout(true)` afterwards, or not even a new colour shows.
class CQ_API CqValueChart : public CqChart,
                            public CqValueChartDataUser,
                            public CqPropertyAccessor,
                            public CqHintDelegate,
                            public CqChartDataAction
{
public:
    CqValueChart();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;

    void _customLayout(CqRect rect) override;

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;

public:
    void customReloadData() override;

    std::string getFontName() const { return m_fontName; }
    void setFontName(std::string name) { m_fontName = std::move(name); }
    /// The largest size; the value shrinks down to 9. Smaller ones stay as they are.
    int getFontSize() const { return m_fontSize; }
    void setFontSize(int size) { m_fontSize = size; }
    CqColor getFontColor() const { return m_fontColor; }
    void setFontColor(CqColor color) { m_fontColor = color; }
    CqColor getNegativeFontColor() const { return m_negativeFontColor; }
    void setNegativeFontColor(CqColor color) { m_negativeFontColor = color; }
    CqTextAlign getMainLabelAlign() const { return m_mainLabelAlign; }
    void setMainLabelAlign(CqTextAlign align) { m_mainLabelAlign = align; }
    CqChartDataFormat* getDataFormat() const { return m_dataFormat; }
    /// Takes ownership; the former format is the caller's. Null changes nothing.
    void setDataFormat(CqChartDataFormat* format) { m_dataFormat.set(format); }

private:
    static const CqFields<CqValueChart>& fields();

    std::string obtainValueText() const;
    bool isNegative() const;
    CqTextProperty obtainFittingProperty(const std::string& text, CqRect rect) const;

    CqChartLabel* m_valueLabel; ///< a child
    CqColor m_fontColor = cqFigureColor;
    std::string m_fontName;
    int m_fontSize = 36;
    CqTextAlign m_mainLabelAlign = CqTextAlign::Left;
    CqColor m_negativeFontColor = cqNegativeFigureColor;
    CqChartFormatMember m_dataFormat;
};

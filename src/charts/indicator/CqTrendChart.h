#pragma once

#include "chart/CqChart.h"
#include "chart/CqChartDataAction.h"
#include "chart/CqChartFormatMember.h"
#include "charts/indicator/CqIndicatorColors.h"
#include "charts/indicator/CqTrendChartDataUser.h"
#include "foundation/CqChartColors.h"
#include "properties/CqPropertyAccessor.h"
#include "widgets/CqHintDelegate.h"

#include <string>

class CqLabel;

/// The latest value of a series in large type, the one before it below, and beside them
/// an arrow with the change. What has no room isn't shown.
///
/// It takes a `CqTrendChartDataProvider`. The setters only store: call
/// `setRequireToVerifyLayout(true)` afterwards, or not even a new colour shows.
class CQ_API CqTrendChart : public CqChart,
                            public CqTrendChartDataUser,
                            public CqPropertyAccessor,
                            public CqHintDelegate,
                            public CqChartDataAction
{
public:
    CqTrendChart();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    void _customLayout(CqRect rect) override;

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;

public:
    void customReloadData() override;

    // The current value.

    /// Of all texts.
    std::string getFontName() const { return m_fontName; }
    void setFontName(std::string name) { m_fontName = std::move(name); }
    /// The largest size; the value shrinks down to 9. Smaller ones stay as they are.
    int getFontSize() const { return m_fontSize; }
    void setFontSize(int size) { m_fontSize = size; }
    CqColor getFontColor() const { return m_fontColor; }
    void setFontColor(CqColor color) { m_fontColor = color; }

    // The previous value.

    bool getShowPreviousValue() const { return m_showPreviousValue; }
    void setShowPreviousValue(bool show) { m_showPreviousValue = show; }
    /// Each layout sets it to the size of the change.
    int getPreviousFontSize() const { return m_previousFontSize; }
    void setPreviousFontSize(int size) { m_previousFontSize = size; }
    CqColor getPreviousFontColor() const { return m_previousFontColor; }
    void setPreviousFontColor(CqColor color) { m_previousFontColor = color; }
    /// Stands before the value. Ends in an ellipsis where it is too long.
    std::string getPreviousCaption() const { return m_previousCaption; }
    void setPreviousCaption(std::string caption) { m_previousCaption = std::move(caption); }

    // The change, and the arrow.

    bool getShowDifference() const { return m_showDifference; }
    void setShowDifference(bool show) { m_showDifference = show; }
    CqTrendChartDiffDisplay getDiffDisplay() const { return m_diffDisplay; }
    void setDiffDisplay(CqTrendChartDiffDisplay display) { m_diffDisplay = display; }
    int getDiffFontSize() const { return m_diffFontSize; }
    void setDiffFontSize(int size) { m_diffFontSize = size; }
    bool getShowIndicator() const { return m_showIndicator; }
    void setShowIndicator(bool show) { m_showIndicator = show; }
    /// Only of the text: the dash in place of an arrow has the colour of a rise.
    CqColor getNoChangeColor() const { return m_noChangeColor; }
    void setNoChangeColor(CqColor color) { m_noChangeColor = color; }
    CqColor getIncreaseColor() const { return m_increaseColor; }
    void setIncreaseColor(CqColor color) { m_increaseColor = color; }
    CqColor getDecreaseColor() const { return m_decreaseColor; }
    void setDecreaseColor(CqColor color) { m_decreaseColor = color; }

    /// Of the values and of their difference.
    CqChartDataFormat* getDataFormat() const { return m_dataFormat; }
    /// Takes ownership; the former format is the caller's. Null changes nothing.
    void setDataFormat(CqChartDataFormat* format) { m_dataFormat.set(format); }

private:
    struct Sizes;

    static const CqFields<CqTrendChart>& fields();

    std::string formatValue(double value) const;
    std::string obtainPreviousCaption() const;
    double obtainDifference() const;
    std::string obtainChangeText() const;
    CqColor chooseByChange(CqColor increase, CqColor decrease, CqColor none) const;
    void styleLabel(CqLabel& label, int fontSize, CqColor color) const;
    Sizes fitParts(CqRect rect);
    bool fitMainLabel(CqRect rect, Sizes& sizes);
    CqTextProperty obtainPropertyBeside(const CqLabel& label, int mainFontSize) const;
    CqDoubleSize measureBeside(CqLabel& label, int mainFontSize) const;
    bool fitPreviousLabel(CqRect rect, Sizes& sizes);
    void placeParts(CqRect rect, const Sizes& sizes);
    void paintIndicator(CqPainter& painter) const;

    CqChartLabel* m_mainLabel; ///< a child, like the next two
    CqChartLabel* m_previousLabel;
    CqChartLabel* m_diffLabel;
    double m_percentageChange = 0.0; ///< 0 also when there is none
    CqRect m_indicatorRect;          ///< of the arrow
    std::string m_fontName;
    int m_fontSize = 36;
    CqColor m_fontColor = cqFigureColor;
    int m_previousFontSize = 18;
    CqColor m_previousFontColor = cqCaptionColor;
    std::string m_previousCaption;
    int m_diffFontSize = 18;
    CqChartFormatMember m_dataFormat;
    CqColor m_noChangeColor = cqNoChangeColor;
    CqColor m_increaseColor = cqIncreaseColor;
    CqColor m_decreaseColor = cqDecreaseColor;
    CqTrendChartDiffDisplay m_diffDisplay = CqTrendChartDiffDisplay::Percentage;
    bool m_showPreviousValue = true;
    bool m_showDifference = true;
    bool m_showIndicator = true;
};
